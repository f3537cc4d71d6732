#pragma once

/// Weapons by their number in the catalogue.
namespace game::weapon {

enum : int {
    Hands,
    Glock,
    Pistol2,
    Deagle,
    MicroSmg,
    Mp7,
    Mp5,
    R90,
    Shotgun,
    CopShotgun,
    M416,
    M4,
    Scar,
    Sniper,
    Taser,
    Ak47u,
    GrenadeGun,
    Grenade,
    StunGrenade,
    G36c,
    Ump,
    Handcuffs,
    Count
};
constexpr int NotOwned = -1337, OwnedFromStart = 990; // ammunition

}
