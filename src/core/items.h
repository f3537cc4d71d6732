#pragma once

/// Items have negative numbers where weapons have positive ones.
namespace game::item {

enum : int { Armour = -1, C4 = -2, Drill = -3, Fuel = -4, MedKit = -5, Drugs = -6 };
/// Digit of the packed item counts, from the left.
constexpr int PositionOf(int item) { return 8 + item; }
enum Position : int {
    DrugsAt = PositionOf(Drugs),
    MedKitAt = PositionOf(MedKit),
    FuelAt = PositionOf(Fuel),
    DrillAt = PositionOf(Drill),
    C4At = PositionOf(C4),
    ArmourAt = PositionOf(Armour)
};

}
