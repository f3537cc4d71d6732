#pragma once

#include "heists/business_robbery.h"

namespace game {

/// A raid on a police station: through three guarded rooms to the evidence room, and wave after wave against those who
/// stay.
class RobberDeathWish : public BusinessRobbery {
public:
    enum Step : int { FirstRoom = FirstStep, SecondRoom, ThirdRoom, SwatWave, FbiWave, PoliceWave, Emptied = 420 };

    RobberDeathWish();

    Ref<CustomTrigger> customTrigger1, customTrigger2, customTrigger3; // the rooms, open one at a time
    Ref<CustomTrigger> collectTrigger;                                 // the evidence room
    Ref<SceneObject> theCash, theCashChange;
    float wavesTimer = 0; // seconds

    int EnemiesAlive() const; // of the waves, in this world

private:
    void MakeZones() override;
    void Reset(bool offered) override;
    void TakePiece(SpecialObject &piece) override;
    void Begin() override;
    void OnZoneEntered(CustomTrigger &zone) override;
    void OnZoneLeft(CustomTrigger &zone) override;
    void OnObjectiveReached() override;
    void AllCollected() override;
    void EverySecond() override;

    void EnterRoom(CustomTrigger &room, CustomTrigger &next, int step);
    void Guard(std::size_t post, int weapon, bool stays);
    void SendWave();
    void SendAttacker(CharacterConfigType kind, const HeistSpot &from);
    void SendCops(int count, bool counted);
    HeistSpot CopSpawn(std::size_t number) const;

    struct Enemy {
        Ref<CharacterInfo> character;
        int life; // his body serves others later
    };
    std::vector<Enemy> enemies;
};

}
