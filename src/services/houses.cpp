/*
 * Runs robberies inside houses on the server. A client's command passes a bounds check in
 * OnCommand and then lets a guest enter, leave, take loot or report that he stands at a safe,
 * while OnFrame moves on what takes time: drilling, opening, emptying and the final reset. The
 * start time in `begun` is the switch for a house: while it is 0 nothing can be taken there, and a
 * robber's entry sets it. A safe goes from Available through Cracking and Cracked to Stolen, until
 * Reset makes it Available again. Tell sends a house's state after such changes.
 */
#include "services/houses.h"

#include "core/items.h"
#include "engine/time.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/world_messages.h"
#include "services/festivals.h"
#include "services/game_server.h"
#include "services/purse.h"
#include "services/rights.h"
#include "services/wanted.h"

#include <algorithm>
#include <cmath>

namespace services {

namespace {

// In order: how long a robbery runs before the house is reset, how long a report of standing at a
// safe stays valid, how long the drill must be held there, and how long the safe then takes to
// open by itself.
constexpr float Lasts = 600, Stands = 2.5f, Drilled = 10, Opens = 50; // seconds

// Gives a pointer into the list itself, so callers change the stored object through it; null if no
// entry has that id.
template <class List> auto *FindObject(List &list, int object) {
    const auto found = std::ranges::find_if(list, [=](const auto &one) { return one.objectId == object; });
    return found == list.end() ? nullptr : &*found;
}

}

// `begun` runs parallel to `houses`, so one index serves both.
Houses::Houses(GameServer &server) : Subject(server) {
    HouseHeistTable::Create(houses);
    begun.resize(houses.size());
}

// Tells the newcomer which guests are already inside a house. The state of loot and safes is not
// sent here; a client gets that by asking with WantsHouse.
void Houses::OnJoined(Guest &guest) {
    for (const Guest &other : server.guests)
        if (other.house >= 0 && &other != &guest)
            server.Command(guest, server_command::HouseInterior, other.Number(), other.house);
}

void Houses::OnGone(Guest &guest) { Leave(guest); }

// Does nothing for a guest who is in no house, so OnGone and a change of house can call it without
// asking first. His own `house` is cleared before the guests are searched, so he doesn't count as
// somebody still inside.
void Houses::Leave(Guest &guest) {
    const int house = std::exchange(guest.house, -1);
    if (house < 0) return;
    server.CommandAll(server_command::HouseInterior, guest.Number(), -1, guest.Number());
    // Where nothing was touched everything is as before.
    const HouseHeistData &data = houses[static_cast<std::size_t>(house)];
    // A safe that is being drilled is still Available and so counts as untouched: if the last
    // guest walks out after 6 of the 10 seconds, the house is reset and that progress is gone.
    const bool touched =
        std::ranges::any_of(data.loot, [](const auto &one) { return one.state == HouseLootState::Stolen; }) ||
        std::ranges::any_of(data.safes, [](const auto &one) { return one.state != HouseSafeState::Available; });
    const bool anybody = std::ranges::any_of(server.guests, [=](const Guest &one) { return one.house == house; });
    if (!touched && !anybody && begun[static_cast<std::size_t>(house)] != 0) Reset(house);
}

void Houses::OnCommand(Guest &from, const ClientCommandMessage &message) {
    using namespace client_command;
    constexpr int Enters = 1;
    // Entering names the house by its value, all others by their argument.
    const int house = message.command == client_command::HouseInterior ? message.value : message.argument;
    // The number comes from the client, and the methods called below index `houses` and `begun`
    // with it unchecked.
    if (house < 0 || house >= static_cast<int>(houses.size())) return;
    switch (message.command) {
    case client_command::HouseInterior:
        if (message.argument != Enters) {
            if (from.house == house) Leave(from);
        } else if (from.Lives() && from.house != house) {
            // Going straight from one house into another first leaves the old one, which may reset
            // it.
            Leave(from);
            Enter(from, house);
        }
        return;
    case StealsLoot:
        return Steal(from, house, message.value);
    case CollectsSafe:
        return StandAtSafe(from, house, message.value);
    case WantsHouse:
        return Tell(house, &from);
    default:
        return;
    }
}

void Houses::Enter(Guest &guest, int house) {
    constexpr float WantedFor = 60;
    guest.house = house;
    server.CommandAll(server_command::HouseInterior, guest.Number(), house, guest.Number());
    // Cops and guests of a haunted house are let in too, but they neither start a robbery nor
    // become wanted by entering.
    if (!guest.IsRobber() || server.info.heistsMode != HeistsMode::Allow || server.festivals->IsHaunted(house)) return;
    // The first robber starts the clock; later ones join the running robbery and get no new time,
    // though each entry makes them wanted.
    double &since = begun[static_cast<std::size_t>(house)];
    if (since == 0) {
        since = Time::Precise();
        Tell(house);
    }
    server.wanted->Seek(guest, WantedFor);
}

void Houses::Steal(Guest &guest, int house, int object) {
    constexpr float Pause = 0.5f; // many things lie side by side
    HouseLootData *loot = FindObject(houses[static_cast<std::size_t>(house)].loot, object);
    // The time limit is asked last, so a try that fails for another reason doesn't reach it. Once
    // the state is Stolen, a second request for the same object ends here.
    if (!loot || loot->state != HouseLootState::Available || guest.house != house || !guest.IsFree() ||
        !guest.IsRobber() || begun[static_cast<std::size_t>(house)] == 0 || server.festivals->IsHaunted(house) ||
        !rights::InTime(guest, client_command::StealsLoot, Pause))
        return;
    loot->state = HouseLootState::Stolen;
    server.wanted->AddLoot(guest, loot->cashValue);
    server.Command(guest, server_command::HouseLoot, 0, loot->cashValue);
    Tell(house);
}

// Safes

void Houses::StandAtSafe(Guest &guest, int house, int object) {
    constexpr float Near = 3;
    HouseHeistData &data = houses[static_cast<std::size_t>(house)];
    HouseSafeData *safe = FindObject(data.safes, object);
    // Distance counts only while the server knows the places; otherwise being in the right house
    // is enough.
    if (!safe || guest.house != house || !guest.IsFree() || !guest.IsRobber() ||
        begun[static_cast<std::size_t>(house)] == 0 || server.festivals->IsHaunted(house) ||
        (server.places.Known() && !rights::Near(guest, safe->safePosition, Near)))
        return;
    // The key holds the safe's index in its list, not its object id, because WorkAtSafe looks the
    // drill up by index. The entry is created here if missing, and OnFrame works only at safes
    // that have one.
    Drill &drill = drills[{house, static_cast<int>(safe - data.safes.data())}];
    // A drill is needed only while the safe is still Available; anybody who passed the checks
    // above can help to empty it later.
    if (safe->state == HouseSafeState::Available && server.purse->Count(guest, item::DrillAt) == 0) {
        constexpr int NeedsDrill = 1;
        if (rights::InTime(guest, client_command::CollectsSafe, 3))
            server.Command(guest, server_command::SafeNotice, NeedsDrill, 0);
        return;
    }
    // The clock starts with the first to stand there, and others who come share it. When the last
    // one has dropped out of `seen`, the next starts from zero.
    if (drill.seen.empty()) drill.since = Time::Precise();
    drill.seen[guest.Number()] = Time::Precise();
}

// Moves one safe on by `seconds`: goes through those who stand at it, drops the ones who no longer
// do, then opens the safe if its time has come.
void Houses::WorkAtSafe(int house, std::size_t number, float seconds) {
    enum { DrillProgress = 1, Drills = 103, Open = 3 };
    constexpr float EmptiedIn = 30;
    const double now = Time::Precise();
    HouseSafeData &safe = houses[static_cast<std::size_t>(house)].safes[number];
    Drill &drill = drills[{house, static_cast<int>(number)}];
    for (auto seen = drill.seen.begin(); seen != drill.seen.end();) {
        const auto [player, when] = *seen;
        Guest *guest = server.Find(player);
        // Clients must keep reporting: after 2.5 seconds of silence a guest counts as gone, as he
        // does when he leaves the house or loses his freedom.
        const bool there = guest && guest->house == house && guest->IsFree() && now - when < Stands;
        if (there) {
            if (safe.state == HouseSafeState::Available) {
                // After 4 of 10 seconds this gives 0.4 and the guest is sent 40; at the full time
                // he is sent 0, as is one who walks away.
                const float done = std::min(static_cast<float>(now - drill.since) / Drilled, 1.0f);
                server.Command(
                    *guest, server_command::Progress, DrillProgress, done < 1 ? static_cast<int>(done * 100) : 0);
                // The drill is taken from the first guest in the list who can give one. If none
                // can, the safe stays Available and the next round tries again.
                if (done >= 1 && server.purse->UseItem(*guest, item::DrillAt)) {
                    server.Command(*guest, server_command::ItemCount, Drills, 0);
                    safe.state = HouseSafeState::Cracking;
                    drill.opens = now + Opens;
                    drill.seen.clear();
                    // `seen` was just cleared, so the iterator is no longer valid and the loop
                    // must not go on.
                    return Tell(house);
                }
            } else if (safe.state == HouseSafeState::Cracked) {
                const auto whole = static_cast<float>(safe.cashValue);
                const auto dollars = [&] { return static_cast<int>(std::round(safe.availableCash)); };
                const int before = dollars();
                // Each guest takes his own share, so more of them empty it faster: from 3000
                // dollars one takes 25 in a quarter second and needs 30 seconds, two need 15.
                safe.availableCash = std::max(safe.availableCash - whole / EmptiedIn * seconds, 0.0f);
                // Paying the difference of rounded remainders loses no dollar. With 1000 in the
                // safe the rest goes 992, 983, 975, so he gets 8, 9 and 8.
                server.wanted->AddLoot(*guest, before - dollars());
                // At least 1, since 0 tells the client that the emptying has ended.
                const int percent = std::max(static_cast<int>((1 - safe.availableCash / whole) * 100), 1);
                const bool empty = dollars() == 0;
                server.Command(*guest, server_command::SafeLoot, empty ? 0 : percent, guest->loot);
                if (empty) {
                    safe.availableCash = 0;
                    safe.state = HouseSafeState::Stolen;
                    drill.seen.clear();
                    return Tell(house);
                }
            }
            ++seen;
            continue;
        }
        if (guest && safe.state == HouseSafeState::Available)
            server.Command(*guest, server_command::Progress, DrillProgress, 0);
        if (guest && safe.state == HouseSafeState::Cracked)
            server.Command(*guest, server_command::SafeLoot, 0, guest->loot);
        seen = drill.seen.erase(seen);
    }
    // The safe opens by time alone, whether or not somebody still stands there.
    if (safe.state != HouseSafeState::Cracking || now < drill.opens) return;
    safe.state = HouseSafeState::Cracked;
    safe.availableCash = static_cast<float>(safe.cashValue);
    for (const Guest &guest : server.guests)
        if (guest.house == house && guest.IsRobber()) server.Command(guest, server_command::SafeNotice, Open, 0);
    Tell(house);
}

void Houses::OnFrame() {
    constexpr float Often = 0.25f, Seldom = 5; // seconds
    const double now = Time::Precise();
    const auto passed = static_cast<float>(now - lastWork);
    if (passed < Often) return;
    lastWork = now;
    // Clients hear of a slowly shrinking safe only every five seconds or so; changes of state are
    // told at once.
    const bool tells = now - lastTold > Seldom;
    if (tells) lastTold = now;
    for (int house = 0; house < static_cast<int>(houses.size()); house++) {
        const double since = begun[static_cast<std::size_t>(house)];
        if (since == 0) continue;
        if (now - since > Lasts) {
            Reset(house);
            continue;
        }
        const auto &safes = houses[static_cast<std::size_t>(house)].safes;
        for (std::size_t safe = 0; safe < safes.size(); safe++) {
            // After a long gap between frames a guest is paid for one second at most.
            if (drills.contains({house, static_cast<int>(safe)})) WorkAtSafe(house, safe, std::min(passed, 1.0f));
            if (tells && safes[safe].state == HouseSafeState::Cracked &&
                safes[safe].availableCash < static_cast<float>(safes[safe].cashValue))
                Tell(house);
        }
    }
}

// Puts everything back and forgets the house's drills. If a robber is still inside, a new robbery
// begins at once, as he won't enter again to start it.
void Houses::Reset(int house) {
    HouseHeistData &data = houses[static_cast<std::size_t>(house)];
    for (HouseLootData &loot : data.loot)
        loot.state = HouseLootState::Available;
    for (HouseSafeData &safe : data.safes) {
        safe.state = HouseSafeState::Available;
        safe.availableCash = 0;
    }
    std::erase_if(drills, [=](const auto &one) { return one.first.first == house; });
    const bool robbed = std::ranges::any_of(
        server.guests, [=](const Guest &guest) { return guest.house == house && guest.IsRobber(); });
    begun[static_cast<std::size_t>(house)] = robbed ? Time::Precise() : 0;
    Tell(house);
}

void Houses::Tell(int house, const Guest *to) const {
    constexpr int SecondsAtZero = 100;
    std::vector<HouseHeistsDataMessage::Layout> layouts;
    // The message needs the sizes of all houses, though it carries the state of just one.
    for (const HouseHeistData &data : houses)
        layouts.push_back({static_cast<int>(data.loot.size()), static_cast<int>(data.safes.size())});
    HouseHeistsDataMessage message(std::move(layouts));
    HouseHeistsDataMessage::House &told = message.houses.emplace_back();
    const HouseHeistData &data = houses[static_cast<std::size_t>(house)];
    const double since = begun[static_cast<std::size_t>(house)];
    told.house = house;
    // 0 means no robbery, so a running one is shifted by 100: just begun gives 100, after 25
    // seconds 125.
    told.begun = since == 0 ? 0 : static_cast<int>(Time::Precise() - since) + SecondsAtZero;
    for (const HouseLootData &loot : data.loot)
        told.loot.push_back(static_cast<std::uint8_t>(loot.state));
    // `availableCash` is 0 until a safe opens, so an untouched one is told with its full value.
    for (const HouseSafeData &safe : data.safes)
        told.safes.push_back({static_cast<int>(safe.state),
            safe.state == HouseSafeState::Available ? static_cast<float>(safe.cashValue) : safe.availableCash});
    if (to)
        server.Send(*to, message);
    else
        server.SendToAll(message);
}

}
