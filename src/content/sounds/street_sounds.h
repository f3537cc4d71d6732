#pragma once

#include "core/game.h"

namespace content {

using namespace game;

enum class CarHorn { Small, Saloon, Sports, Truck };
enum class Debris { Wood, Tin, Glass };

/// The city and what lies around it.
class StreetSounds {
public:
    static ClipPtr Horn(CarHorn kind);
    static ClipPtr CarDoorOpens();
    static ClipPtr CarDoorSlams();

    // The traffic light's tick for the blind; both repeat
    static ClipPtr CrossingWait();
    static ClipPtr CrossingWalk();

    static const std::vector<ClipPtr> &Breaks(Debris material); // benches, bins and booths run over

    // All around; these repeat
    static ClipPtr CityAir();
    static ClipPtr Surf();
    static ClipPtr Crickets();
    static ClipPtr Birds();
};

}
