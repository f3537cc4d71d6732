#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// What weapons are heard by. Each clip is computed once, when first asked for. Weapon numbers are the catalogue's.
class WeaponSounds {
public:
    static const std::vector<ClipPtr> &Shots(int weapon);   // hand grenades: the pin, then the throw
    static const std::vector<ClipPtr> &Reloads(int weapon); // the whole magazine change or the pump, then one shell

    static ClipPtr Bounce(); // of a grenade
    static ClipPtr Blast();
    static ClipPtr StunBlast();
    static ClipPtr TaserHit();
};

}
