#pragma once

/// Areas of the navigation mesh.
namespace game::area {

enum : int { Walkable = 0, CivilianSpawn = 3, Carriageway = 5, NoCars = 7, BuildingInterior = 8, MansionInterior = 9 };

}
