/*
 * Runs the shared vehicles: who sits where, which player's game reports the position, how fuel
 * burns and is paid for, and when an abandoned vehicle goes home. Messages from players are
 * checked against the server's own record, which is then changed and passed on to the others. Once
 * a second OnFrame burns fuel, sends vehicles back and advances the fuel bills. Seats and
 * authority are separate: a driver who gets out keeps the authority until somebody else needs it,
 * he loses sight of the vehicle or he leaves the server.
 */
#include "services/vehicles.h"

#include "core/items.h"
#include "engine/time.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "services/game_server.h"
#include "services/purse.h"
#include "services/rights.h"
#include "services/wanted.h"

#include <algorithm>
#include <cmath>

namespace services {

namespace {

constexpr float FullTank = 60; // percent, at its place

VehicleActionMessage About(int kind, int vehicle) {
    VehicleActionMessage message;
    message.kind = kind;
    message.vehicles.resize(1);
    message.vehicles[0].vehicle = vehicle;
    return message;
}

}

void Vehicles::OnFrame() {
    const double now = Time::Precise();
    const auto passed = static_cast<float>(now - lastSecond);
    // Time adds up over the frames until a second is full, and the steps below get what really
    // passed, 1.02 for example. More than 2 is cut, so that a long halt does not empty a tank at
    // one stroke.
    if (passed < 1) return;
    lastSecond = now;
    for (int number = 0; number < MPVehiclesList::Slots; number++) {
        if (!server.vehicles.IsVehicleCreated(number)) continue;
        Burn(number, std::min(passed, 2.0f));
        Return(number);
    }
    // Fill may reset a bill but must not erase it, or this loop would lose its place in the map.
    for (auto &[player, bill] : bills)
        if (Guest *guest = server.Find(player)) Fill(*guest, bill, std::min(passed, 2.0f));
}

void Vehicles::OnJoined(Guest &guest) {
    // The vehicles go first, because the seat lists refer to them by number.
    TellVehicles(guest);
    VehicleActionMessage seats;
    seats.kind = VehicleActionMessage::SeatLists;
    for (int i = 0; i < MPVehiclesList::Slots; i++) {
        const auto vehicle = server.vehicles.GetVehicleInfo(i);
        if (!vehicle || std::ranges::all_of(vehicle->seats, [](int player) { return player == 0; })) continue;
        seats.vehicles.emplace_back().vehicle = i;
        seats.vehicles.back().seats = vehicle->seats;
    }
    if (!seats.vehicles.empty()) server.Send(guest, seats);
}

/// Places are not heard while the city loads.
void Vehicles::OnSpawned(Guest &guest) {
    PositionsUpdateMessage message(server.mostPlayers);
    const auto flush = [&] {
        if (message.vehicleCount > 0) server.Send(guest, message);
        message.Clear();
    };
    for (int number = 0; number < MPVehiclesList::Slots; number++) {
        const auto vehicle = server.vehicles.GetVehicleInfo(number);
        // A vanished vehicle is left out, as Return tells everybody its place when it is back. One
        // that stands exactly at its spawn is known from the list already.
        if (!vehicle || states[number].returns != 0 ||
            vehicle->newestPosition().position == vehicle->spawnPosition.position)
            continue;
        VehiclePositionInfo place = vehicle->newestPosition();
        place.forVehicle = static_cast<std::uint8_t>(number);
        // False means that the message is full: it is sent, cleared, and the same vehicle is added
        // again, so none is lost in between.
        if (message.AddVehicle(place)) continue;
        flush();
        message.AddVehicle(place);
    }
    flush();
}

/// The next to get his number must not inherit anything.
void Vehicles::OnGone(Guest &guest) {
    LeaveSeat(guest);
    bills.erase(guest.Number());
    // After a respawn or a change of team he keeps his number, and with it what he moves.
    if (guest.going != Guest::Going::Leaves && guest.going != Guest::Going::Lost) return;
    for (int i = 0; i < MPVehiclesList::Slots; i++)
        if (const auto vehicle = server.vehicles.GetVehicleInfo(i); vehicle && vehicle->authority() == guest.Number())
            vehicle->SetAuthority(0);
}

// The list

int Vehicles::Add(int model, Vec3 position, float heading) {
    int number = 1; // 0 is easily mistaken for none
    // With every number from 1 up taken this ends at Slots, and it is left to AddVehicle to refuse
    // that.
    while (number < MPVehiclesList::Slots && server.vehicles.IsVehicleCreated(number))
        number++;
    if (!server.vehicles.AddVehicle(number, model, position, {0, heading, 0}, MPVehiclesList::RandomColor)) return -1;
    server.vehicles.GetVehicleInfo(number)->SetFuel(FullTank);
    // A whole new state, so nothing remains of an earlier vehicle with this number, and the time
    // it counts as empty starts now.
    states[number] = {.empty = Time::Precise()};
    for (const Guest &guest : server.guests)
        if (guest.Number() != 0) TellVehicles(guest, number);
    return number;
}

void Vehicles::Remove(int number) {
    // Before the slot is cleared, because LeaveSeat needs the vehicle to find the seat and tell
    // the others. It also writes to the state, which is therefore erased last.
    for (Guest &guest : server.guests)
        if (guest.vehicle == number) LeaveSeat(guest);
    server.vehicles.ClearSlot(number);
    states.erase(number);
    server.CommandAll(server_command::VehicleDeleted, number, 0);
}

// Without `only` the whole list goes out in parts: 60 vehicles make messages of 28, 28 and 4. With
// a number just that one is sent, marked to spawn now.
void Vehicles::TellVehicles(const Guest &to, int only) {
    constexpr std::size_t MostThatFit = 28; // of 36 bytes each
    VehicleListMessage message;
    message.spawnNow = only != -1;
    const auto flush = [&] {
        if (!message.vehicles.empty()) server.Send(to, message);
        message.vehicles.clear();
    };
    for (int number = 0; number < MPVehiclesList::Slots; number++) {
        const auto vehicle = server.vehicles.GetVehicleInfo(number);
        if (!vehicle || (only != -1 && only != number)) continue;
        VehicleListMessage::Entry entry;
        entry.vehicle = number;
        entry.model = vehicle->modelInfo.modelId;
        entry.color = vehicle->color;
        entry.spawn = {vehicle->spawnPosition.position, ToAngles(vehicle->spawnPosition.rotation)};
        entry.hasMoved = true;
        entry.now = {vehicle->newestPosition().position, ToAngles(vehicle->newestPosition().rotation)};
        message.vehicles.push_back(entry);
        if (message.vehicles.size() == MostThatFit) flush();
    }
    flush();
}

// Sends one entry twice, first as state and then as fuel, for a player whose game has just begun
// to show the vehicle. The authority in it is a yes or no for this player, not a number.
void Vehicles::TellState(const Guest &to, const MPVehicleInfo &vehicle) {
    VehicleActionMessage message = About(VehicleActionMessage::State, vehicle.vehicleId);
    VehicleActionEntry &entry = message.vehicles[0];
    entry.authority = vehicle.authority() == to.Number();
    entry.siren = vehicle.siren;
    entry.seats = vehicle.seats;
    server.Send(to, message);
    message.kind = VehicleActionMessage::Fuel;
    entry.fuel = vehicle.fuelInfo.fuel;
    server.Send(to, message);
}

// Seats, and who moves it

void Vehicles::LeaveSeat(Guest &guest) {
    // He counts as outside from here on, even if the vehicle or his seat is not found. For
    // somebody on foot the number is -1 already, and nothing more happens.
    const int number = std::exchange(guest.vehicle, -1);
    const auto vehicle = server.vehicles.GetVehicleInfo(number);
    if (!vehicle) return;
    const auto seat = std::ranges::find(vehicle->seats, guest.Number());
    if (seat == vehicle->seats.end()) return;
    VehicleActionMessage message = About(VehicleActionMessage::Exit, number);
    message.vehicles[0].player = guest.Number();
    message.vehicles[0].seat = static_cast<int>(seat - vehicle->seats.begin());
    *seat = 0;
    // Set whenever anybody gets out, even if others stay seated; Return moves it on as long as a
    // seat is taken.
    states[number].empty = Time::Precise();
    guest.place.lastUpdate = 0; // the next place stands beside it
    guest.placeRepeated = true; // this one does not
    server.SendToAll(message);
}

/// One moves it and tells where it is: its driver, and after him whoever was the last, until somebody else needs it.
void Vehicles::MovedBy(int number, int player) {
    const auto vehicle = server.vehicles.GetVehicleInfo(number);
    if (vehicle->authority() == player) return;
    if (const Guest *before = server.Find(vehicle->authority()))
        server.Command(*before, server_command::TakeAuthority, number, 0);
    vehicle->SetAuthority(player);
    // Counts as a fresh position: OnPlace measures the new player's first step from now, and
    // LendParked leaves the vehicle alone for a while.
    vehicle->newestPosition().lastUpdate = Time::Precise();
}

/// His game shows him in his seat already, so a refusal is said.
void Vehicles::Enter(Guest &from, int number, int seat) {
    constexpr float Near = 10;
    const auto vehicle = server.vehicles.GetVehicleInfo(number);
    if (!vehicle || !from.Lives() || seat < 0 || seat >= static_cast<int>(vehicle->seats.size())) return;
    std::uint8_t &place = vehicle->seats[static_cast<std::size_t>(seat)];
    // He sits there already, so there is nothing to refuse or repeat.
    if (place == from.Number()) return;
    // In handcuffs he may ride along but not drive. Distance is measured to the vehicle's last
    // known position.
    if (place != 0 || (from.handcuffed && seat == 0) || !rights::Near(from, vehicle->newestPosition().position, Near))
        return server.Command(from, server_command::LeaveVehicle, 0, 0);
    // Has to come before the new seat is taken. If he moves from seat 2 to seat 0 of the same
    // vehicle, LeaveSeat searches from the front and would otherwise find and clear the new one.
    LeaveSeat(from);
    place = static_cast<std::uint8_t>(from.Number());
    from.vehicle = number;
    from.seat = seat;
    if (seat == 0) MovedBy(number, from.Number());
    VehicleActionMessage told = About(VehicleActionMessage::Enter, number);
    told.vehicles[0].player = from.Number();
    told.vehicles[0].seat = seat;
    server.SendToAll(told);
    if (seat == 0) TellFuel(number); // for his gauge
}

void Vehicles::OnAction(Guest &from, const VehicleActionMessage &message) {
    // Only the first entry counts. An empty message becomes a default entry; either way this is a
    // copy that the reference keeps alive.
    const VehicleActionEntry &entry = message.vehicles.empty() ? VehicleActionEntry() : message.vehicles[0];
    const auto vehicle = server.vehicles.GetVehicleInfo(entry.vehicle);
    if (!vehicle) return;
    switch (message.kind) {
    case VehicleActionMessage::Enter:
        return Enter(from, entry.vehicle, entry.seat);
    case VehicleActionMessage::Exit:
        // An exit that names another vehicle than his present one is dropped, so a late message
        // does not throw him out of the next.
        if (from.vehicle == entry.vehicle) LeaveSeat(from);
        return;
    case VehicleActionMessage::Siren:
        if (vehicle->authority() != from.Number()) return;
        // What carries the Moment flag is passed on but not kept, so TellState does not repeat it
        // to those who come later.
        if (!(entry.siren & VehicleActionMessage::Moment)) vehicle->siren = static_cast<std::uint8_t>(entry.siren);
        return server.SendToAll(message, from.Number());
    }
}

// Takes a position only from the player with authority, and never while the vehicle is vanished.
// What comes back is the stored record, with the server's time in it.
std::optional<VehiclePositionInfo> Vehicles::OnPlace(Guest &from, const VehiclePositionInfo &told) {
    constexpr float Fastest = 90, Slack = 45, AfterTeleport = 5; // metres a second, metres, seconds
    const auto vehicle = server.vehicles.GetVehicleInfo(told.forVehicle);
    if (!vehicle || vehicle->authority() != from.Number() || states[told.forVehicle].returns != 0) return std::nullopt;
    const double now = Time::Precise();
    VehiclePositionInfo &newest = vehicle->newestPosition();
    const auto passed = static_cast<float>(std::min(now - newest.lastUpdate, 10.0));
    // Half a second after the last position 45 + 90 * 0.5 = 90 metres are allowed, and after ten
    // seconds or more 945. Whoever was teleported in the last five seconds may jump further.
    if (Distance(told.position, newest.position) > Slack + Fastest * passed && now - from.teleported > AfterTeleport) {
        server.Command(from, server_command::TakeAuthority, told.forVehicle, 0);
        // The last good position stays, and further ones from him are refused until he gets the
        // authority again.
        vehicle->SetAuthority(0);
        return std::nullopt;
    }
    VehiclePositionInfo record = told;
    // Only Return may let a vehicle vanish, not a player's report.
    record.actions &= ~driving::Vanishes;
    record.lastUpdate = now;
    newest = record;
    // Everybody on board moves along, so checks of distance hold for passengers too.
    for (Guest &guest : server.guests)
        if (guest.vehicle == record.forVehicle) {
            guest.place.position = record.position;
            guest.place.lastUpdate = now;
        }
    if (vehicle->seats[0] == from.Number()) LendParked(from, record.position);
    return record;
}

/// Who drives also moves what stands in his way, or everybody would see it pushed elsewhere.
void Vehicles::LendParked(const Guest &driver, Vec3 place) {
    constexpr float Near = 15, Keeps = 3; // metres; seconds since it moved or was lent
    for (int i = 0; i < MPVehiclesList::Slots; i++) {
        const auto vehicle = server.vehicles.GetVehicleInfo(i);
        if (!vehicle || vehicle->HasDriver() || vehicle->authority() == driver.Number()) continue;
        VehiclePositionInfo &newest = vehicle->newestPosition();
        // One that nobody moves is lent at once. Otherwise it must have been still for three
        // seconds, so two drivers side by side do not pull it back and forth with every position.
        if (SquaredDistance(newest.position, place) > Near * Near ||
            (server.Find(vehicle->authority()) && Time::Precise() - newest.lastUpdate < Keeps))
            continue;
        MovedBy(i, driver.Number());
        VehicleActionMessage lent = About(VehicleActionMessage::Authority, i);
        lent.vehicles[0].authority = 1;
        server.Send(driver, lent);
    }
}

void Vehicles::OnWater(Guest &from, const FiretruckCannonMessage &message) {
    constexpr float Seen = 200, Pause = 0.1f; // metres, seconds
    const auto vehicle = server.vehicles.GetVehicleInfo(from.vehicle);
    if (!vehicle || from.seat != 0 || !vehicle->IsFiretruck() ||
        !rights::InTime(from, rights::OfMessage + message.OP, Pause))
        return;
    FiretruckCannonMessage told = message;
    // The vehicle is the one he sits in by the server's record, whatever his message says.
    told.vehicle = from.vehicle;
    for (const Guest &to : server.guests)
        if (to.Number() != 0 && &to != &from && SquaredDistance(to.place.position, from.place.position) < Seen * Seen)
            server.Send(to, told, 1);
}

/// Long empty and far from everybody, it goes back to where it belongs.
void Vehicles::Return(int number) {
    constexpr float EmptyFor = 120, Unseen = 60, Away = 10, Vanished = 1; // seconds, metres
    const auto vehicle = server.vehicles.GetVehicleInfo(number);
    State &state = states[number];
    const double now = Time::Precise();
    const auto tell = [&](int actions) {
        PositionsUpdateMessage message(server.mostPlayers);
        VehiclePositionInfo record = vehicle->newestPosition();
        record.forVehicle = static_cast<std::uint8_t>(number);
        record.timestamp = server.clock;
        record.actions = static_cast<std::uint8_t>(actions);
        message.AddVehicle(record);
        server.SendToAll(message);
    };
    // Second step: the vehicle has vanished and its second is over. Position, speed and fuel are
    // reset, and the new state has returns at 0, which lets OnPlace and OnSpawned count it again.
    if (state.returns != 0) {
        if (now < state.returns) return;
        state = {.empty = now};
        VehiclePositionInfo &newest = vehicle->newestPosition();
        newest.position = vehicle->spawnPosition.position;
        newest.rotation = vehicle->spawnPosition.rotation;
        newest.velocity = newest.avelocity = Zero;
        vehicle->SetFuel(FullTank);
        tell(0);
        return TellFuel(number);
    }
    const bool taken = std::ranges::any_of(vehicle->seats, [](int player) { return player != 0; });
    // Pushed on every second while somebody sits inside, so the 120 seconds begin with the last
    // one to leave.
    if (taken) state.empty = now;
    const Vec3 place = vehicle->newestPosition().position;
    // First step: left at 1000 and more than 10 metres from its spawn, it may vanish from 1120 on,
    // once no spawned player is within 60 metres. It then stands at its place again from 1121, at
    // the next round of OnFrame.
    if (server.info.disableVehicleRespawn || now - state.empty < EmptyFor ||
        SquaredDistance(place, vehicle->spawnPosition.position) < Away * Away ||
        std::ranges::any_of(server.guests, [&](const Guest &guest) {
            return guest.IsSpawned() && SquaredDistance(guest.place.position, place) < Unseen * Unseen;
        }))
        return;
    // Nobody moves it from now on, and the player who did is told.
    MovedBy(number, 0);
    state.returns = now + Vanished;
    tell(driving::Vanishes);
}

// Fuel

void Vehicles::TellFuel(int number) {
    const auto vehicle = server.vehicles.GetVehicleInfo(number);
    VehicleActionMessage message = About(VehicleActionMessage::Fuel, number);
    // toldFuel keeps what everybody heard last; Burn compares with it.
    message.vehicles[0].fuel = states[number].toldFuel = vehicle->fuelInfo.fuel;
    server.SendToAll(message);
}

void Vehicles::Burn(int number, float seconds) {
    constexpr float Thirst = 0.6f, Least = 100, Most = 6000; // percent a second; revs
    const auto vehicle = server.vehicles.GetVehicleInfo(number);
    const Guest *driver = vehicle->HasDriver() ? server.Find(vehicle->seats[0]) : nullptr;
    // Helicopters burn nothing, nor does a police vehicle with a cop at the wheel. A robber in the
    // same vehicle pays with fuel.
    if (!driver || vehicle->IsHelicopter() || (driver->IsCop() && vehicle->IsPoliceVehicle())) return;
    const float revs = std::clamp(vehicle->newestPosition().revs, Least, Most);
    // At 6000 revs 0.6 percent a second, so the 60 percent at its place last 100 seconds; at 100
    // revs or fewer it is 0.01.
    vehicle->SetFuel(vehicle->fuelInfo.fuel - Thirst * revs / Most * seconds);
    // Small changes wait until they add up to one percent, which spares everybody a message a
    // second for each idling vehicle.
    if (std::abs(states[number].toldFuel - vehicle->fuelInfo.fuel) >= 1) TellFuel(number);
}

// A bill passes through three stages: station -1 is none, filling adds fuel and dollars each
// second, and after that the dollars are owed until FuelBill settles them or he drives off.
void Vehicles::Fill(Guest &guest, Bill &bill, float seconds) {
    enum { Owes = 1, Settled = 2, Stop = 3 };
    // From empty to full takes 30 seconds and 200 dollars. Electric ones take 60 or 120 seconds
    // and cost nothing.
    constexpr float WantedFor = 30, Percent = 100.0f / 30, Dollars = 200.0f / 30, FreeBelow = 0.5f;
    if (bill.station < 0) return;
    const CityPlaces::Pump &pump = server.places.pumps[static_cast<std::size_t>(bill.station)];
    if (!bill.filling) {
        // He may think about it as long as he stays where one pays.
        if (bill.dollars == 0 || pump.pays.Holds(guest.place.position)) return;
        bill = {}; // he drives off with an open bill
        server.Command(guest, server_command::FuelStation, Settled, 0);
        return server.wanted->Seek(guest, WantedFor);
    }
    const auto vehicle = server.vehicles.GetVehicleInfo(guest.vehicle);
    const bool there = vehicle && guest.seat == 0 && pump.fills.Holds(guest.place.position, 1);
    if (there) {
        const bool electric = vehicle->modelInfo.electric;
        const float speed = !electric ? 1 : pump.fast ? 0.5f : 0.25f;
        vehicle->SetFuel(vehicle->fuelInfo.fuel + Percent * speed * seconds);
        if (!electric && !guest.IsCop() && guest.wanted <= 0) bill.dollars += Dollars * seconds;
        TellFuel(guest.vehicle);
        const int money = server.purse->Money(guest);
        // Stops when full or when another second would reach what he has. With 50 dollars that is
        // after seven seconds: 46.67 + 6.67 is too much, and 47 are due. If nothing is charged,
        // money does not matter.
        if (vehicle->fuelInfo.fuel < 100 && (bill.dollars == 0 || bill.dollars + Dollars < static_cast<float>(money)))
            return;
    }
    bill.filling = false;
    // At least 1, and at most 200 or his money. The inner clamp keeps the upper bound from falling
    // below 1, as std::clamp needs its bounds in order.
    const int due =
        std::clamp(static_cast<int>(std::lround(bill.dollars)), 1, std::clamp(server.purse->Money(guest), 1, 200));
    const bool free = bill.dollars < FreeBelow;
    // Kept as whole dollars, so FuelBill later takes exactly the sum he was told.
    bill.dollars = free ? 0 : static_cast<float>(due);
    server.Command(guest, server_command::FuelStation, free ? Stop : Owes, free ? 0 : due);
    if (free) bill = {};
}

void Vehicles::OnCommand(Guest &from, const ClientCommandMessage &message) {
    using namespace client_command;
    const int argument = message.argument, number = from.Number();
    // Only the first two commands mean a vehicle by their argument. For the fuel commands it is a
    // pump or an answer, and `driven` is what counts.
    const auto vehicle = server.vehicles.GetVehicleInfo(argument);
    const auto driven = from.seat == 0 && from.Lives() ? server.vehicles.GetVehicleInfo(from.vehicle) : nullptr;
    switch (message.command) {
    case SeesVehicle:
        if (vehicle) TellState(from, *vehicle);
        return;
    case LosesVehicle:
        // A driver keeps the authority even if his game says it has lost the vehicle.
        if (vehicle && vehicle->authority() == number && vehicle->seats[0] != number) vehicle->SetAuthority(0);
        return;
    case WantsFuel: {
        const auto &pumps = server.places.pumps;
        if (!driven || argument >= static_cast<int>(pumps.size())) return;
        const CityPlaces::Pump &pump = pumps[static_cast<std::size_t>(argument)];
        Bill &bill = bills[number];
        // An open bill has to be settled first, and the kind of pump must suit the vehicle. The
        // pump is only noted here; Fill does the rest each second.
        if (bill.dollars > 0 || pump.electric != (driven->modelInfo.electric != 0) ||
            !pump.fills.Holds(from.place.position, 2))
            return;
        bill = {argument, 0, true};
        return;
    }
    case FuelBill: {
        constexpr int Pays = 1, WantedFor = 30;
        const auto bill = bills.find(number);
        if (bill == bills.end() || bill->second.dollars <= 0 || bill->second.filling) return;
        const int dollars = static_cast<int>(bill->second.dollars);
        // Erased before the money or the search, so a repeated answer finds no bill.
        bills.erase(bill);
        if (argument == Pays)
            server.purse->Spend(from, dollars);
        else
            server.wanted->Seek(from, WantedFor);
        return;
    }
    case EmptiesFuelCan: {
        constexpr float Can = 15, Nearly = 90; // percent
        // UseItem stands last, because it uses up the can: nothing is lost if one of the other
        // conditions fails.
        if (!driven || driven->modelInfo.electric || driven->fuelInfo.fuel >= Nearly ||
            !server.purse->UseItem(from, item::FuelAt))
            return;
        driven->SetFuel(driven->fuelInfo.fuel + Can);
        return TellFuel(from.vehicle);
    }
    default:
        return;
    }
}

}
