#pragma once

#include "core/game.h"

namespace content {

/// Fits the actors manager to the city: how busy its districts are, and where cops wait before the businesses.
class StreetLife : public engine::Component {
private:
    void OnStep() override;
    void SetDensity(game::ActorsManager &actors) const;
    void SetPatrols() const;
    void MakeWaitingSpots();

    float nextLook = 0; // game time
    bool spotsMade = false;
};

}
