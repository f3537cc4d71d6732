#pragma once

#include "engine/math.h"
#include "multiplayer/server_info.h"

namespace services {

struct CityPlaces;
struct Guest;

/// What the server grants, judged by what it has seen itself.
namespace rights {

/// Takes note when he goes further than anybody can, unless he was brought there.
void Moves(Guest &guest, engine::Vec3 to, double now, const CityPlaces &places);
/// He stands there, and did not jump there just now.
bool Near(const Guest &guest, engine::Vec3 place, float metres);
bool Granted(const Guest &guest); // anything that needs a place

/// So many seconds have passed since he did it last; a little less will do, since messages bunch up.
bool InTime(Guest &guest, int deed, float seconds);
constexpr int OfMessage = 100; // deeds are numbered as client commands, or as messages from here on

/// What the ground under the victim means.
struct Ground {
    bool highRisk = false;
    bool station = false, raided = false; // of the police; a robbery goes on in it
};
bool MayHurt(const game::ServerInfo &settings, const Guest &shooter, const Guest &victim, Ground ground);
bool MayCuff(const game::ServerInfo &settings, const Guest &cop, const Guest &other);

}

}
