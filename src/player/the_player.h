#pragma once

#include "core/game.h"

/// What any rule may ask about the player himself. Without one, as in the menu: `false`, zero or none.
namespace game::player {

CharacterInfo *Himself();
Vec3 Place(); // the middle of his body, or of the vehicle he sits in
game::Team Team();
bool IsCop();
bool Lives();
bool Rides(); // in a vehicle, on any seat
VehicleInfo *Car();
bool Inside(); // a building that one enters by a door
bool Wanted();
int WantedLevel(); // 1 to 3 for a robber who plays alone and is hunted
int Money();
int Stars(); // earned on his side

}
