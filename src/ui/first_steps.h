#pragma once

#include "core/game.h"

#include <optional>

namespace game {

class HouseExterior;

/// Tells who plays alone for the first time what he may do next: a notice of two lines, once for each step, and a frame
/// round the key for it. Never two at once. Who comes out of a fight or a chase without a first success is told
/// again how to begin.
class FirstSteps : public Component {
public:
    // Stored by number: new ones go last
    enum class Step { Weapon, House, Garage, Crew, Call, City, Share, Shop, Till, Arms, Out, Safe, Ammo, Paid };
    static inline Ref<FirstSteps> Instance;

    static bool Invites(std::initializer_list<Step> steps); // whether the key for one of them is framed now
    /// `item::Drill` … or a weapon, which a robbery lacks, is empty, or what the first money is for; 0: nothing
    static int ThingToBuy();

    // What he comes upon; told as soon as nothing else is said, if he is still there
    void StandsUnarmed(); // in a shop that he could rob
    void SeesHouse(const HouseExterior &house);
    void Parked(Vec3 place);
    void RobsTill();
    void IsPaid(int dollars, bool withMates); // for a robbery, maybe without a star

    void TakesControl(); // of a mate, who has money and things of his own

private:
    void OnCreated() override;
    void OnFrame() override;
    void Know(Step step, bool known = true);
    bool MayAdvise(Step step) const;
    void Advise(Step step, const std::string &title, const std::string &info, float noticeSeconds, float frameSeconds);
    void ComeUpon(Step step, Vec3 place);
    void EndAdvice();
    bool IsAtFound();
    void TellInDanger();
    void TellOfFound();
    void TellOfShare();
    void TellOfMoney();
    void TellOfSafe();
    void TellHowToBegin();
    bool IsDone(Step step) const;
    bool HasRobbed() const;
    bool CrewWaits() const;
    bool IsHitInStandingCar();

    int known = 0; // steps of which he has been told, by bits
    std::optional<Step> found;
    Vec3 foundAt = Zero;
    Step current = Step::Weapon;
    std::string told; // the last notice's title
    Vec3 toldAt = Zero, lastPlace = Zero;
    int share = 0;                                      // dollars of which he is to be told
    float health = 0;                                   // with armour, at the last look
    float framedUntil = 0, nextLook = 0, calmSince = 0; // game time
};

}
