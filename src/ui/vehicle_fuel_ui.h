/*
 * Declares the fuel gauge, which remembers its last reading and the state of its blinking and
 * pulsing between calls.
 */
#pragma once

#include "core/game.h"

namespace game {

class VehicleFuelUI : public Component {
public:
    static inline Ref<VehicleFuelUI> Instance;

    std::vector<SpritePtr> carFuelBgSprites; // fuel, electric
    Ref<Image> carFuelBgImage, carFuelValImage;
    Ref<UiRect> carFuelValRect;
    bool lowFuelBlink = true, refuelAnimating = false;
    RoutineHandle refuelRoutine;
    // lastFuel is in percent, 0 before the first reading; lastRefuelTime is when fuel last rose.
    float lastFuel = 0, lastRefuelTime = 0;

    void ShowCarFuel();
    void HideCarFuel();
    void UpdateCarFuel(float fuel);
    void StopRefuelingAnim();

private:
    void OnCreated() override;
    void TellEmpty();
    Routine RefuelAnimation();

    bool toldEmpty = false;
};

}
