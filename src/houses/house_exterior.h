#pragma once

#include "core/game.h"

namespace game {

class InteriorConfig;

/// The surroundings of a house. Who comes near has its inside built.
class HouseExterior : public Component {
public:
    Ref<game::InteriorConfig> interiorConfig;
    bool doorstep = false; // who waits there gets the inside, also when it was taken down for another house
    RoutineHandle loadingRoutine;

    void StartInteriorLoading();
    int InteriorId() const;
    void LinkLoadedInterior();

private:
    void OnTriggerStay(Collider &other) override;
    Routine LoadInterior();
};

}
