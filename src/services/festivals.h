#pragma once

#include "engine/math.h"
#include "engine/random.h"
#include "services/subject.h"

#include <map>

namespace services {

/// Fireworks at Christmas; the haunted house with its candies and its reaper at Halloween.
class Festivals : public Subject {
public:
    using Subject::Subject;
    void OnFrame() override;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override;

    bool IsHaunted(int house) const;
    void HitReaper(Guest &by, float damage);

private:
    int Hunters() const;
    void HideCandy();
    void TellCandy(const Guest *to = nullptr) const;
    void TakeCandy(Guest &guest, int number);
    void MoveReaper();
    void BuyFireworks(Guest &guest, int which);

    std::map<int, double> fireworks; // when they began
    struct {
        int number = 0, type = 0, place = 0; // 0: none is out
    } candy;
    double nextStep = 0; // of what follows a found candy
    int countdown = 0;   // seconds; 0: none
    struct {
        bool out = false;
        engine::Vec3 place = engine::Zero;
        float heading = 0, health = 0;
        double returns = 0, lastTold = 0, lastBlow = 0;
        int update = 0;
    } reaper;
    engine::Random luck{7};
};

}
