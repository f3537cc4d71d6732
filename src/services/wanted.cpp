/*
 * Counts down how long robbers are wanted and turns their loot into their own money once the time
 * is over. Other subjects call Seek and AddLoot; OnFrame lets the time run once a second and ends
 * it through Escape. Who loses the connection while wanted or carrying loot has both kept by
 * account for a minute, and OnSpawned gives them back.
 */
#include "services/wanted.h"

#include "engine/time.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "services/game_server.h"
#include "services/purse.h"
#include "services/robberies.h"

#include <algorithm>
#include <cmath>

namespace services {

void Wanted::OnFrame() {
    const double now = Time::Precise();
    if (now - lastSecond < 1) return;
    const auto passed = static_cast<float>(std::min(now - lastSecond, 2.0));
    lastSecond = now;
    for (Guest &guest : server.guests) {
        // Resting only stops the clock; the time left stays as it is.
        if (guest.wanted <= 0 || Rests(guest)) continue;
        if (guest.wanted > passed)
            guest.wanted -= passed;
        else if (guest.IsFree()) // who lies there or is in handcuffs has not got away yet
            Escape(guest);
    }
    std::erase_if(lost, [=](const auto &one) { return one.second.until < now; });

    // Gathered after the countdown, because Escape may have just emptied somebody's loot.
    // Everybody hears the list only if it differs from the last one told.
    std::map<int, int> loot;
    for (const Guest &guest : server.guests)
        if (guest.Number() != 0 && guest.loot > 0) loot[guest.Number()] = guest.loot;
    if (std::exchange(toldLoot, loot) != loot) TellLoot();
}

void Wanted::OnJoined(Guest &guest) {
    if (!toldLoot.empty()) TellLoot(&guest);
}

/// Who is not in it carries nothing.
void Wanted::TellLoot(const Guest *to) {
    HeistMoneyListMessage message;
    for (const Guest &guest : server.guests)
        if (guest.Number() != 0 && guest.loot > 0)
            message.players.push_back({guest.Number(), static_cast<float>(guest.loot)});
    if (to)
        server.Send(*to, message);
    else
        server.SendToAll(message);
}

void Wanted::OnSpawned(Guest &guest) {
    const auto found = lost.find(guest.account);
    // As a cop he gets nothing yet, but the entry stays until it runs out, so he may still come
    // back as a robber.
    if (found == lost.end() || !guest.IsRobber()) return;
    // A copy, since erasing the entry would leave a reference to nothing.
    const Lost kept = found->second;
    lost.erase(found);
    guest.loot = kept.loot;
    if (kept.wanted > 0) Seek(guest, kept.wanted);
    if (guest.loot > 0 && !server.robberies->ComesBack(guest)) // his crew's robbery tells him itself
        server.Command(guest, server_command::SafeLoot, 0, guest.loot);
}

void Wanted::OnGone(Guest &guest) {
    constexpr float KeptFor = 60; // seconds
    // Has to be noted before both values are cleared below. Who leaves on purpose or is dead keeps
    // nothing.
    if (guest.going == Guest::Going::Lost && guest.Lives() && (guest.wanted > 0 || guest.loot > 0))
        lost[guest.account] = {guest.loot, guest.wanted, Time::Precise() + KeptFor};
    if (guest.wanted > 0) server.CommandAll(server_command::Wanted, guest.Number(), 0);
    guest.wanted = 0;
    guest.loot = 0;
}

void Wanted::Seek(Guest &guest, float seconds) {
    // Time is only ever lengthened: 30 seconds asked for while 45 remain change nothing.
    if (!guest.IsRobber() || seconds <= guest.wanted) return;
    guest.wanted = seconds;
    server.CommandAll(server_command::Wanted, guest.Number(), static_cast<int>(std::ceil(seconds)));
}

void Wanted::AddLoot(Guest &guest, int dollars) {
    constexpr float AtLeast = 30; // seconds: or he would carry it for ever
    guest.loot += dollars;
    if (guest.wanted <= 0) Seek(guest, AtLeast);
}

/// As every game counts, too.
bool Wanted::Rests(const Guest &guest) const {
    const rights::Ground ground = GroundOf(guest);
    const bool robberies = server.info.heistsMode == HeistsMode::Allow;
    const auto vehicle = server.vehicles.GetVehicleInfo(guest.vehicle);
    return ground.highRisk || ground.station || (robberies && guest.house >= 0) ||
           (vehicle && vehicle->IsPoliceVehicle());
}

rights::Ground Wanted::GroundOf(const Guest &guest) const {
    constexpr float HighRisk = 60; // metres
    const Vec3 place = guest.place.position;
    rights::Ground ground;
    ground.highRisk = server.info.heistsMode == HeistsMode::Allow &&
                      std::ranges::any_of(server.places.businesses,
                          [&](Vec3 middle) { return SquaredDistance(middle, place) < HighRisk * HighRisk; });
    for (std::size_t i = 0; i < server.places.stations.size(); i++) {
        if (!server.places.stations[i].Holds(place)) continue;
        ground.station = true;
        // The place in the list is also the station's number for the robberies.
        ground.raided = server.robberies->IsRaided(static_cast<int>(i));
    }
    return ground;
}

/// His time is over, and whatever he carries is his.
void Wanted::Escape(Guest &guest) {
    // Runs before the loot is paid out, while it is still on him. If the purse fails below, loot
    // and time remain and the subjects hear this again at the next try.
    server.EachSubject([&](Subject &subject) { subject.OnEscaped(guest); });
    if (guest.loot > 0) {
        if (!server.purse->Escaped(guest)) return; // he tries again in a second
        server.Command(guest, server_command::Escaped, 0, 0);
    }
    guest.loot = 0;
    guest.wanted = 0;
    server.CommandAll(server_command::Wanted, guest.Number(), 0);
}

}
