#pragma once

#include "core/game.h"

namespace content {

using namespace game;

enum class Alarm { Bell, TwoTone, Whoop, Buzzer };

/// What is heard while a business or a safe is robbed.
class RobberySounds {
public:
    static ClipPtr AlarmRings(Alarm kind); // repeats

    // The safe drill: bites, cuts until it is stopped, falls through
    static ClipPtr DrillStarts();
    static ClipPtr Drills(); // repeats
    static ClipPtr DrillBreaksThrough();

    static ClipPtr Hacking(); // these two repeat
    static ClipPtr Copying();
    static ClipPtr ConsoleDone();
    static ClipPtr ConsoleRefuses();

    static ClipPtr VaultSwings();
    static ClipPtr VaultSlams();
    static ClipPtr Drawer();
    static ClipPtr Till();
    static const std::vector<ClipPtr> &Cash(); // bundles into the bag
    static const std::vector<ClipPtr> &Jewels();
    static ClipPtr GlassCaseBreaks();

    static ClipPtr ChargeSet();
    static ClipPtr ChargeBeep();
    static ClipPtr ChargeCountdown(); // the last five seconds

    static ClipPtr ReelsSpin(); // of a slot machine; repeats
    static ClipPtr ReelStops();
    static ClipPtr SlotPays();
    static ClipPtr SlotKeeps();
};

}
