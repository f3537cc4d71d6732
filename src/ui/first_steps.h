#pragma once

#include "core/game.h"

#include <optional>

namespace game {

/// Tells who plays alone for the first time what he may do next: a notice of two lines, once for each step, and a frame
/// round the key for it. Never two at once, and nothing while he is hunted or fights.
class FirstSteps : public Component {
public:
    enum class Step { Weapon, House, Garage, Crew, Call };
    static inline Ref<FirstSteps> Instance;

    static bool Invites(Step step); // whether the key for it is framed now

    // What he comes upon; told as soon as nothing else is said, if he is still there
    void StandsUnarmed(); // in a shop that he could rob
    void SeesHouse();     // that he could rob
    void Parked(Vec3 place);

private:
    void OnCreated() override;
    void OnFrame() override;
    bool MayAdvise(Step step) const;
    void Advise(Step step, const std::string &title, const std::string &info, float noticeSeconds, float frameSeconds);
    void ComeUpon(Step step, Vec3 place);
    void TellOfFound();
    bool IsDone(Step step) const;
    bool CrewWaits() const;

    int known = 0; // steps of which he has been told, by bits
    std::optional<Step> found;
    Vec3 foundAt = Zero;
    Step current = Step::Weapon;
    Vec3 toldAt = Zero;
    float framedUntil = 0, nextLook = 0, inStreetSince = 0; // game time
};

}
