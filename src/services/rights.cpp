/*
 * Judges what a player may do by the positions and times the server holds for him. Moves marks a
 * guest whose reported step is too long by setting jumped, and Granted, and Near through it, then
 * refuse for three seconds whatever depends on a place. InTime keeps a pace for each deed in the
 * guest's lastTime, while MayHurt and MayCuff decide from the server's settings and the two
 * players' teams and wanted levels. Moves measures from the stored position, so it has to run
 * before the new one overwrites it.
 */
#include "services/rights.h"

#include "engine/time.h"
#include "services/guest.h"
#include "services/places.h"

#include <algorithm>

namespace services {

Vec3 Guest::Eyes() const { return Time::Precise() - filmed < 1 ? camera : place.position; }
bool Guest::IsFree() const { return Lives() && !handcuffed && Time::Precise() >= tasered; }

namespace rights {

using namespace game;

namespace {
constexpr float AfterAJump = 3, Early = 0.8f; // seconds; share of a pause that must have passed
}

/// By a house's own door, an administrator or his crew's robbery.
static bool WasBrought(const Guest &guest, Vec3 to, double now, const CityPlaces &places) {
    constexpr float There = 3, Within = 5, Aside = 12; // metres, seconds, metres
    const Vec3 from = guest.place.position;
    const auto there = [=](Vec3 place) { return SquaredDistance(place, to) < There * There; };
    return (now - guest.teleported < Within && there(guest.teleportedTo)) ||
           (from.y < 0 && Length(Flat(to - from)) < Aside && std::ranges::any_of(places.houseExits, there));
}

/// Messages bunch up, so what he did not use of his pace lately counts, too.
void Moves(Guest &guest, Vec3 to, double now, const CityPlaces &places) {
    constexpr float Runs = 12, Falls = 60, Slack = 2, Saved = 1; // metres a second, metres, seconds
    const auto passed = static_cast<float>(now - guest.place.lastUpdate);
    if (guest.place.lastUpdate > 0 && guest.vehicle < 0) {
        const Vec3 way = to - guest.place.position;
        // Credit grows by 12 metres a second up to 12, then the step comes off: from 0, half a
        // second and a step of 7 metres give 6 - 7 = -1, still within the slack of 2.
        guest.stride = std::min(guest.stride + passed * Runs, Saved * Runs) - Length(Flat(way));
        const float rise = way.y > 0 ? way.y / Runs : -way.y / Falls; // seconds that it takes
        if ((guest.stride < -Slack || rise > passed + Saved + Slack / Runs) && !WasBrought(guest, to, now, places))
            guest.jumped = now;
        guest.stride = std::max(guest.stride, 0.0f);
    }
}

bool Granted(const Guest &guest) { return Time::Precise() - guest.jumped > AfterAJump; }

bool Near(const Guest &guest, Vec3 place, float metres) {
    return Granted(guest) && SquaredDistance(guest.place.position, place) <= metres * metres;
}

bool InTime(Guest &guest, int deed, float seconds) {
    const double now = Time::Precise();
    const auto [last, first] = guest.lastTime.try_emplace(deed, now);
    // A pause of 3 seconds lets the next try through after 2.4. A refused try leaves the stored
    // time alone, so asking often doesn't lengthen the wait.
    if (!first && now - last->second < seconds * Early) return false;
    last->second = now;
    return true;
}

bool MayHurt(const ServerInfo &settings, const Guest &shooter, const Guest &victim, Ground ground) {
    switch (settings.deathmatchType) {
    case DeathmatchType::FreeForAll:
        return true;
    case DeathmatchType::NoKilling:
        return false;
    default:
        break;
    }
    if (shooter.IsCop()) return victim.IsRobber() && victim.wanted > 0;
    if (!victim.IsCop() || settings.serverType == ServerType::Private) return true;
    // Comes before the wanted level: in a station where no robbery goes on, even a wanted shooter
    // can't hurt a cop.
    if (ground.station && !ground.raided) return false;
    return shooter.wanted > 0 || ground.highRisk || ground.raided;
}

bool MayCuff(const ServerInfo &settings, const Guest &cop, const Guest &other) {
    if (!cop.IsCop() || &cop == &other || cop.vehicle >= 0) return false;
    return settings.deathmatchType == DeathmatchType::FreeForAll || (other.IsRobber() && other.wanted > 0);
}

}

}
