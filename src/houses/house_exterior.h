#pragma once

#include "core/game.h"

namespace game {

class InteriorConfig;

/// The surroundings of a house. Who comes near has its inside built.
class HouseExterior : public Component {
public:
    Ref<game::InteriorConfig> interiorConfig;
    RoutineHandle loadingRoutine;

    void StartInteriorLoading();
    int InteriorId() const;
    void LinkLoadedInterior();

private:
    Routine LoadInterior();
};

}
