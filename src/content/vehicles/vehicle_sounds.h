#pragma once

#include "core/game.h"

namespace content {

using namespace game;

enum class EngineSound { Small, Strong, Diesel, Motorcycle, Electric, Helicopter };
enum class CrashSound { Light, Hard, Heavy };

/// What vehicles are heard by. Each clip is computed once, when first asked for.
///
/// An engine plays at a quarter of its clip's pitch when idle and at one and a half at full revs.
class VehicleSounds {
public:
    static ClipPtr Engine(EngineSound kind);  // these four repeat
    static ClipPtr Clatter(EngineSound kind); // of its valves and chain; none where nothing burns
    static ClipPtr Tyres();                   // on the road, at speed
    static ClipPtr Skid();
    static ClipPtr Crash(CrashSound kind);

    static ClipPtr Wail(); // sirens repeat
    static ClipPtr Yelp();
    static ClipPtr Priority();
    static ClipPtr TwoTone();
    static ClipPtr WarningBeep(); // of the helicopter; repeats
};

}
