/*
 * Turns what a guest sends into changes of the server's state and into messages for the others.
 * Take picks a handler by the first byte and decodes the message as a client's. The handler checks
 * it against guest records, vehicle slots and grenades, then answers through Send, SendToAll or
 * Command. Until OnJoin has given a guest his number, nothing else from him is answered. Positions
 * are only gathered in lists here. A grenade passes through three steps: the throw is noted,
 * AskForExplosions asks the thrower once the fuse is out, and his confirmation does the damage.
 */
#include "services/game_server.h"

#include "core/weapons_catalog.h"
#include "engine/text.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_objects.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "multiplayer/protocol/world_messages.h"

#include <algorithm>
#include <cmath>

/// How the stand-in game server answers what its guests send.
namespace services {

namespace {

// Houses and candy places count from 0, so the last ones are 51 and 9.
constexpr int FullHealth = 100, Houses = 52, Robberies = 10, CandyPlaces = 10;
// The field's value is the bit's place in the changes mask: a field of value 3 gives 8.
constexpr int Bit(MPPlayerInfoField field) { return 1 << static_cast<int>(field); }
// The ten lowest bits, 1023: marks a record in which fields 0 to 9 all count.
constexpr int AllFields = (1 << 10) - 1;

// What a client may say of himself; the rest is the server's to know.
constexpr int OwnFields = Bit(MPPlayerInfoField::playerName) | Bit(MPPlayerInfoField::playerTeam) |
                          Bit(MPPlayerInfoField::playerCharacter) | Bit(MPPlayerInfoField::isSpawned) |
                          Bit(MPPlayerInfoField::levelBadges);

}

void GameServer::Take(Guest &from, std::span<const std::uint8_t> bytes) {
    if (bytes.empty() || bytes.size() > NetMsg::Longest) return;
    // Comes before decoding, so it also hears messages that are then ignored, such as those of
    // guests who have not joined.
    if (overhears) overhears(bytes);
    // The message type follows from the handler's second parameter, so a case need only name the
    // method. What does not decode is dropped without an answer.
    const auto take = [&]<class Message>(void (GameServer::*answer)(Guest &, const Message &)) {
        Message message;
        if (message.Deserialize(bytes, NetMsg::Sender::Client)) (this->*answer)(from, message);
    };
    // Must stand before the check of the number, since a guest who asks to join still has number
    // 0.
    if (bytes[0] == 3) return take(&GameServer::OnJoin);
    if (from.Number() == 0) return; // nothing before he has joined
    switch (bytes[0]) {
    case 2:
        return take(&GameServer::OnCommand);
    case 5:
        return take(&GameServer::OnOwnRecord);
    case 6: {
        // Needs an argument when it is made, so it cannot go through take, which makes its message
        // without any.
        PositionsUpdateMessage message(1);
        if (message.Deserialize(bytes, NetMsg::Sender::Client)) OnPositions(from, message);
        return;
    }
    case 10:
        return take(&GameServer::OnVehicleAction);
    case 11:
        return take(&GameServer::OnShooting);
    case 13:
        return take(&GameServer::OnChat);
    case 14:
        return take(&GameServer::OnPrivateMessage);
    case 17:
        return take(&GameServer::OnHealth);
    case 20:
        return take(&GameServer::OnGrenadeThrow);
    case 21:
        return take(&GameServer::OnGrenadeConfirmation);
    case 23:
        return take(&GameServer::OnObjectRequest);
    case 24:
        return take(&GameServer::OnPing);
    case 25:
        return take(&GameServer::OnAdminCommand);
    case 34:
        return take(&GameServer::OnTeleport);
    default:
        break;
    }
}

// Players

void GameServer::OnJoin(Guest &from, const JoinRequestMessage &message) {
    // A second request is ignored, or he would get a new number while the others still know him by
    // the old one.
    if (from.Number() != 0) return;
    // An empty password in the settings lets everybody in. Who is refused keeps number 0, so he
    // still counts as not joined.
    if (!info.gamePassword.empty() && message.password != info.gamePassword) {
        constexpr int WrongPassword = 6;
        return Command(from, server_command::Disconnect, WrongPassword, 0);
    }
    // The lowest free number, so numbers of those who left are used again: with 1, 2 and 4 taken
    // he gets 3.
    int number = 1;
    while (Find(number))
        number++;
    // The number itself is the limit: with mostPlayers at 24 and 1 to 24 taken, the search ends at
    // 25 and he is turned away.
    if (number > mostPlayers) return Drop(from.connection);
    from.info = MPPlayerInfo(number);
    from.info.playerLevel = 1;
    from.info.playerClan = std::max(message.clanId, 0);
    from.info.isAdmin = info.serverType == ServerType::Private && Online() == 1;

    // The account is derived from the number, 1003 for player 3. TellSettings uses the same sum,
    // and the two must stay alike or his account would seem to change with the settings.
    ServerInfoMessage answer;
    answer.playerNumber = number;
    answer.accountId = 1000 + number;
    answer.serverInfo = info;
    // Clears only the copy in the answer. The password goes to admins alone, here as in
    // TellSettings.
    if (!from.info.isAdmin) answer.serverInfo.gamePassword.clear();
    Send(from, answer);
    for (const Guest &guest : guests) {
        if (guest.Number() == 0) continue;
        PlayerInfoListMessage list;
        list.players = {guest.info};
        // Marks the copy in the message, so the guest's own record stays as it was. Somebody new
        // knows nothing yet and needs all fields.
        list.players[0].changes = AllFields;
        Send(from, list);
    }
    // The other direction: those already here learn of him.
    TellRecord(from, AllFields, number);
    TellVehicles(from);
    VehicleActionMessage seats;
    seats.kind = VehicleActionMessage::SeatLists;
    for (int i = 0; i < MPVehiclesList::Slots; i++) {
        const auto vehicle = vehicles.GetVehicleInfo(i);
        // Vehicles in which every seat holds 0 are left out; for these the newcomer gets no seat
        // list.
        if (!vehicle || std::ranges::all_of(vehicle->seats, [](int player) { return player == 0; })) continue;
        seats.vehicles.emplace_back().vehicle = i;
        seats.vehicles.back().seats = vehicle->seats;
    }
    if (!seats.vehicles.empty()) Send(from, seats);
}

// Sends the whole record, but changes says which fields count. The mask is set on the copy, so a
// caller can tell of one field without touching the guest's own mask. With except at 0 nobody is
// left out, as no player has that number.
void GameServer::TellRecord(const Guest &about, int changes, int except) {
    PlayerInfoListMessage message;
    message.players = {about.info};
    message.players[0].changes = changes;
    SendToAll(message, except);
}

// Cuts the mask down to OwnFields before anything is read, so a level or admin flag sent along has
// no effect. Whatever remains goes into his record and on to the others. If nothing remains, no
// record is sent.
void GameServer::OnOwnRecord(Guest &from, const PlayerInfoListMessage &message) {
    if (message.players.size() != 1) return;
    MPPlayerInfo changes = message.players[0];
    changes.changes &= OwnFields;
    const bool spawns = changes.HasChange(MPPlayerInfoField::isSpawned) && changes.isSpawned == 1;
    from.info.TakeChanges(changes);
    // Only a message that sets isSpawned to 1 fills his health. It has to happen before TellHealth
    // below, which sends what the guest record holds.
    if (spawns) from.health = FullHealth;
    if (changes.changes) TellRecord(from, changes.changes, from.Number());
    if (spawns) TellHealth(from, PlayerHealthMessage::News);
}

void GameServer::OnPositions(Guest &from, const PositionsUpdateMessage &message) {
    if (message.playerCount == 1) {
        from.place = message.players[0];
        // Overwrites the number in the message, so nobody can move another player.
        from.place.forPlayer = static_cast<std::uint8_t>(from.Number());
        movedPlayers.push_back(from.place);
        // The stamp in hundredths serves as the teleport's name: 12.34 becomes 1234. A record that
        // repeats the flag with the same stamp is not confirmed again.
        const int teleport = static_cast<int>(std::lround(from.place.timestamp * 100));
        if (from.place.movementType & movement::Teleport && teleport != from.confirmedTeleport) {
            from.confirmedTeleport = teleport;
            Command(from, server_command::TeleportArrived, 0, 0);
        }
    }
    for (int i = 0; i < message.vehicleCount; i++) {
        VehiclePositionInfo record = message.vehicles[static_cast<std::size_t>(i)];
        const auto vehicle = vehicles.GetVehicleInfo(record.forVehicle);
        // Only the guest who holds authority over a vehicle may say where it is. One with
        // authority 0 takes reports from nobody.
        if (!vehicle || vehicle->authority() != from.Number()) continue;
        // A client may not make a vehicle vanish for the others, so the flag is removed before the
        // record is kept and passed on.
        record.actions &= ~driving::Vanishes;
        // The server's time of arrival, which LendParked compares to see how long the vehicle has
        // been still.
        record.lastUpdate = Time::Now();
        vehicle->newestPosition() = record;
        movedVehicles.push_back(record);
        // Only for the car he drives. Reports on cars merely lent to him do not borrow further
        // ones, or the loans would spread from car to car.
        if (vehicle->seats[0] == from.Number()) LendParked(from, record.position);
    }
    for (int i = 0; i < message.objectCount; i++) {
        ObjectPositionInfo record = message.objects[static_cast<std::size_t>(i)];
        record.ownerId = static_cast<std::uint8_t>(from.Number());
        // Other kinds of objects are not passed on.
        if (record.kind == ObjectPositionInfo::Grenade || record.kind == ObjectPositionInfo::StunGrenade)
            movedObjects.push_back(record);
    }
}

void GameServer::OnPing(Guest &from, const PingListMessage &) {
    if (from.probed == 0) return;
    // The time there and back in milliseconds: asked at 10.000 and answered at 10.045 gives 45. It
    // is at least 1, even on the same machine.
    from.ping = std::max(static_cast<int>(std::lround((Time::Precise() - from.probed) * 1000)), 1);
    // 0 means that no question is open, so a second answer to the same one is ignored.
    from.probed = 0;
}

// Commands

void GameServer::OnCommand(Guest &from, const ClientCommandMessage &message) {
    using namespace client_command;
    const int argument = message.argument, value = message.value, number = from.Number();
    // The argument is a player only in some commands. It may be nobody's number, so each case that
    // uses other checks it first.
    Guest *other = Find(argument);
    switch (message.command) {
    case HoldsWeapon:
        if (value < 0 || value > WeaponsCatalog::WeaponsCount) return;
        from.weapon = value;
        return CommandAll(server_command::WeaponChanged, number, value, number);
    case SeesCharacter: {
        if (!other) return;
        PlayerStatusListMessage status;
        status.players = {
            {other->Number(), other->health, other->armour, other->weapon, other->drugged, other->handcuffed}};
        return Send(from, status);
    }
    case Reloaded:
        return CommandAll(server_command::Reload, number, value, number);
    case UsesObject:
    case MovesDoor:
        // Here the value names the object and the argument its new status.
        if (value >= 0 && value < MPObjects::Count) SetObject(value, argument);
        return;
    case SeesVehicle:
        if (const auto vehicle = vehicles.GetVehicleInfo(argument)) TellState(from, *vehicle);
        return;
    case LosesVehicle:
        // He gives the vehicle up, unless he sits in seat 0: a driver has to go on reporting it.
        // With authority 0 it has no holder, so LendParked may lend it at once.
        if (const auto vehicle = vehicles.GetVehicleInfo(argument);
            vehicle && vehicle->authority() == number && vehicle->seats[0] != number)
            vehicle->SetAuthority(0);
        return;
    case Leaves:
        return Drop(from.connection);
    case Buys:
        return Command(from, server_command::ShopAnswer, argument, value);
    case ClaimsReward:
        return Command(from, server_command::RewardAnswer, 1, argument);
    case StartsHolding:
        return Command(from, server_command::OtherHolds, 0, 100);
    case Friendship: {
        if (!other || other == &from) return;
        // Both sides change together. If 2 asks 5, then 2 holds RequestSent for 5 and 5 holds
        // RequestReceived for 2. Only 5, who holds RequestReceived, can accept, and then both
        // become Friends.
        int &mine = from.relations[argument], &his = other->relations[number];
        if (value == AsksFriendship && mine == relation::None) {
            mine = relation::RequestSent;
            his = relation::RequestReceived;
            Command(*other, server_command::Friendship, number, relation::RequestReceived);
        } else if (value == AcceptsFriendship && mine == relation::RequestReceived) {
            mine = his = relation::Friends;
            Command(*other, server_command::Friendship, number, relation::Friends);
            Command(from, server_command::Friendship, argument, relation::Friends);
        }
        return;
    }
    case Blocks:
        if (!other || other == &from) return;
        // Changes his side alone. Lifting a block leads to None, not back to what was there
        // before.
        from.relations[argument] = value ? relation::BlockAll : relation::None;
        return Command(from, server_command::Blocked, argument, from.relations[argument]);
    case WaitsForRevive:
        return CommandAll(server_command::Revive, number, 150);
    case Revived:
        // The value names who is helped. He must be down, so a second helper changes nothing; he
        // rises with half health, 50.
        if (Guest *down = Find(value); down && down->health <= 0) {
            down->health = FullHealth / 2;
            CommandAll(server_command::Revive, value, -3000);
            TellHealth(*down, PlayerHealthMessage::News);
        }
        return;
    case HouseInterior:
        if (value < 0 || value >= Houses || argument < 1 || argument > 2) return;
        // With value 7, argument 1 puts him in house 7 and argument 2 stores -1, for outside. The
        // value must name a house even when he leaves.
        from.house = argument == 1 ? value : -1;
        return CommandAll(server_command::HouseInterior, number, from.house, number);
    case Uncuffs:
        if (!other || !other->handcuffed) return;
        other->handcuffed = false;
        return CommandAll(server_command::Handcuffed, argument, 0);
    case BuysFireworks: {
        constexpr int BeginNow = -420, Bought = -1337;
        // Kept by the argument, so that WantsFireworks can tell somebody who comes later how far
        // the show has got.
        fireworks[argument] = Time::Now();
        Command(from, server_command::Fireworks, argument, Bought);
        return CommandAll(server_command::Fireworks, argument, BeginNow, number);
    }
    case WantsFireworks:
        // Shows count for 120 seconds. Who asks 45.6 seconds after the start is told 45; later
        // than that he gets no answer.
        if (const auto begun = fireworks.find(argument); begun != fireworks.end() && Time::Now() - begun->second < 120)
            Command(from, server_command::Fireworks, argument, static_cast<int>(Time::Now() - begun->second));
        return;
    case WantsCandy:
        return Send(from, candy);
    case TakesCandy:
        // Only the candy now lying there can be taken. The number moves on below, so of two who
        // grab the same one the first gets it and the second is ignored.
        if (argument != candy.candy) return;
        CommandAll(server_command::CandyReward, 0, 0, number);
        Command(from, server_command::CandyReward, 0, 1);
        // Runs from 1 to 99 and begins again: 98 gives 99, and 99 gives 1. The place below goes
        // round from 0 to 9.
        candy.candy = candy.candy % 99 + 1;
        candy.place = (candy.place + 1) % CandyPlaces;
        return SendToAll(candy);
    case MakesAdmin:
    case UnmakesAdmin: {
        if (!from.info.isAdmin || !other) return;
        const bool made = message.command == MakesAdmin;
        other->info.isAdmin = made;
        CommandAll(made ? server_command::AdminMade : server_command::AdminUnmade, argument, 0);
        return Command(from, server_command::AdminAnswer, 0, 1);
    }
    case PaintsVehicle:
        // Here the value is the vehicle and the argument its colour; in RemovesVehicle the
        // argument is the vehicle. The check that it exists must precede the use of the pointer.
        if (!from.info.isAdmin || !vehicles.IsVehicleCreated(value)) return;
        vehicles.GetVehicleInfo(value)->color = static_cast<std::int8_t>(argument);
        return CommandAll(server_command::VehicleColor, argument, value);
    case RemovesVehicle:
        if (!from.info.isAdmin || !vehicles.IsVehicleCreated(argument)) return;
        vehicles.ClearSlot(argument);
        return CommandAll(server_command::VehicleDeleted, argument, 0);
    default:
        return; // nothing here needs it yet
    }
}

// Only admins get past the first line. A case that ends with break is answered at the bottom; one
// that returns has answered by itself or refused without a word.
void GameServer::OnAdminCommand(Guest &from, const AdminCommandMessage &message) {
    if (!from.info.isAdmin) return;
    const DnmData &data = message.data;
    const auto byte = [&](std::size_t at) { return static_cast<int>(data.GetValue<std::uint8_t>(at)); };
    switch (message.command) {
    case AdminCommandMessage::GameSettings:
        info.gameName = data.GetValue<std::string>(0);
        info.gamePassword = data.GetValue<std::string>(1);
        // Caps a number that is too high at the last mode: 7 becomes 2.
        info.deathmatchType = static_cast<DeathmatchType>(std::min(byte(2), 2));
        info.teamBalance = byte(3) == 1;
        info.heistsMode = static_cast<HeistsMode>(std::min(byte(4), 1));
        info.muteChatMode = static_cast<MuteChatMode>(std::min(byte(5), 3));
        info.hideNicknames = byte(6) == 1;
        info.hidePlayersMapIcon = byte(7) == 1;
        info.disablePlayerTracking = byte(8) == 1;
        info.disableVehicleRespawn = byte(9) == 1;
        TellSettings();
        break;
    case AdminCommandMessage::TimeWeather: {
        const int hour = data.GetValue<int>(0), minute = data.GetValue<int>(1), speed = data.GetValue<int>(2);
        // All three are checked before anything is stored, so a bad value leaves the time as it
        // was.
        if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || speed < 0 || speed > 1000) return;
        // Hours with a fraction: 14 and 30 give 14.5, which goes out below as 1450. A speed of 500
        // is kept as 0.5 but sent as 500.
        info.gameTime = static_cast<float>(hour) + static_cast<float>(minute) / 60;
        info.gameTimeSpeed = static_cast<float>(speed) / 1000;
        ServerCommandMessage time;
        time.command = server_command::TimeOfDay;
        time.values = {static_cast<int>(info.gameTime * 100), speed};
        SendToAll(time);
        break;
    }
    case AdminCommandMessage::KickOrBan: {
        Guest *other = Find(byte(1));
        if (!other || other == &from) return;
        AdminCommandMessage out(AdminCommandMessage::KickOrBan);
        out.data.values = {std::uint8_t{0}, data.GetValue<std::string>(2)};
        // Has to go out before Drop, which ends the connection once all is sent; afterwards he
        // could not be told the reason.
        Send(*other, out);
        Command(from, server_command::AdminAnswer, 0, 2);
        return Drop(other->connection);
    }
    case AdminCommandMessage::SpawnVehicle:
        AddVehicle(data.GetValue<int>(0), {data.GetValue<float>(1), data.GetValue<float>(2), data.GetValue<float>(3)},
            data.GetValue<float>(4));
        break;
    default:
        return;
    }
    // Indexed by the command's own value. A new case that ends with break needs an entry at its
    // place here.
    constexpr int Pages[] = {0, 0, 4, 0, 5};
    Command(from, server_command::AdminAnswer, 0, Pages[message.command]);
}

// The index goes up once, before the loop, so everybody gets the same one for the same settings.
// The messages are made singly because number, account and password differ from guest to guest.
void GameServer::TellSettings() {
    info.index++;
    for (const Guest &guest : guests) {
        if (guest.Number() == 0) continue;
        ServerInfoMessage message;
        message.playerNumber = guest.Number();
        message.accountId = 1000 + guest.Number();
        message.serverInfo = info;
        if (!guest.info.isAdmin) message.serverInfo.gamePassword.clear();
        Send(guest, message);
    }
}

// The order is passed on as it came and no place changes here. The move shows up when that
// player's own positions carry the teleport flag, which OnPositions confirms.
void GameServer::OnTeleport(Guest &from, const TeleportMessage &message) {
    if (!from.info.isAdmin) return;
    if (const Guest *other = Find(message.player)) Send(*other, message);
    Command(from, server_command::AdminAnswer, 0, 8);
}

// Keeps the status for those who ask later through OnObjectRequest, and tells everybody now, also
// the one who caused it.
void GameServer::SetObject(int object, int status) {
    objects[object] = status;
    ObjectStatusListMessage message;
    message.objects = {{object, status}};
    SendToAll(message);
}

void GameServer::OnObjectRequest(Guest &from, const ObjectStatusRequestMessage &message) {
    ObjectStatusListMessage answer;
    for (int object : message.objects) {
        if (object >= MPObjects::Count) continue;
        const auto found = objects.find(object);
        // An object that nobody has changed has no entry and is answered with 0.
        answer.objects.push_back({object, found == objects.end() ? 0 : found->second});
        // Sends whenever a message is full and begins again with an empty one. If 10 fitted, 25
        // objects would go out as 10, 10 and 5, the last by the line after the loop.
        if (answer.objects.size() < ObjectStatusListMessage::MostThatFit) continue;
        Send(from, answer);
        answer.objects.clear();
    }
    if (!answer.objects.empty()) Send(from, answer);
}

// Vehicles

void GameServer::LeaveSeat(const Guest &guest) {
    // The seats are the only record of who sits where, so all slots are searched. The guest must
    // have a number: an empty seat holds 0, and somebody with number 0 would seem to sit in it.
    // Authority stays with him, so he still reports a car he has just left.
    for (int i = 0; i < MPVehiclesList::Slots; i++) {
        const auto vehicle = vehicles.GetVehicleInfo(i);
        if (!vehicle) continue;
        const auto seat = std::ranges::find(vehicle->seats, guest.Number());
        if (seat == vehicle->seats.end()) continue;
        VehicleActionMessage message;
        message.kind = VehicleActionMessage::Exit;
        message.vehicles.resize(1);
        message.vehicles[0].vehicle = i;
        message.vehicles[0].player = guest.Number();
        message.vehicles[0].seat = static_cast<int>(seat - vehicle->seats.begin());
        *seat = 0;
        SendToAll(message);
    }
}

/// Who drives also moves what stands in his way, or everybody would see it pushed elsewhere.
void GameServer::LendParked(const Guest &driver, Vec3 place) {
    constexpr float Near = 15, Keeps = 3; // metres; seconds since it moved or was lent
    for (int i = 0; i < MPVehiclesList::Slots; i++) {
        const auto vehicle = vehicles.GetVehicleInfo(i);
        if (!vehicle || vehicle->HasDriver() || vehicle->authority() == driver.Number()) continue;
        VehiclePositionInfo &newest = vehicle->newestPosition();
        const Guest *holder = Find(vehicle->authority());
        // Who holds a car keeps it while it has moved or been lent within 3 seconds: after 1
        // second it stays, after 4 it can go. Without a holder it is lent at once.
        if (Distance(newest.position, place) > Near || (holder && Time::Now() - newest.lastUpdate < Keeps)) continue;
        if (holder) Command(*holder, server_command::TakeAuthority, i, 0);
        vehicle->SetAuthority(driver.Number());
        // Lending counts as a movement. Otherwise two drivers near the same still car would take
        // it from each other with every position they send.
        newest.lastUpdate = Time::Now();
        VehicleActionMessage lent;
        lent.kind = VehicleActionMessage::Authority;
        lent.vehicles.resize(1);
        lent.vehicles[0].vehicle = i;
        // For the receiver this is yes or no, not a player's number, as in TellState.
        lent.vehicles[0].authority = 1;
        Send(driver, lent);
    }
}

void GameServer::OnVehicleAction(Guest &from, const VehicleActionMessage &message) {
    // The choice yields a copy in either case, and the reference keeps it alive until the method
    // ends.
    const VehicleActionEntry &entry = message.vehicles.empty() ? VehicleActionEntry() : message.vehicles[0];
    const auto vehicle = vehicles.GetVehicleInfo(entry.vehicle);
    if (!vehicle) return;
    // A negative seat turns into a huge number here, so the one comparison with the size in Enter
    // refuses it too.
    const std::size_t seat = static_cast<std::size_t>(entry.seat);
    switch (message.kind) {
    case VehicleActionMessage::Enter: {
        if (seat >= vehicle->seats.size() || vehicle->seats[seat] != 0) return;
        // Has to come before he takes the new seat, or it would clear that one as well. It also
        // keeps him from sitting in two places.
        LeaveSeat(from);
        vehicle->seats[seat] = static_cast<std::uint8_t>(from.Number());
        if (seat == 0) {
            // Who reported the car until now is told to stop before the driver takes over, so that
            // two games do not move it.
            if (const Guest *before = Find(vehicle->authority()); before && before != &from)
                Command(*before, server_command::TakeAuthority, entry.vehicle, 0);
            vehicle->SetAuthority(from.Number()); // here: who reports it
        }
        VehicleActionMessage told = message;
        // Names the sender, whatever the message said. It goes to him as well, which tells him
        // that the seat is his.
        told.vehicles[0].player = from.Number();
        return SendToAll(told);
    }
    case VehicleActionMessage::Exit:
        return LeaveSeat(from);
    case VehicleActionMessage::Siren:
        if (vehicle->authority() != from.Number()) return;
        // A value with the Moment bit is passed on but not kept, so TellState does not repeat it
        // to somebody who sees the car later.
        if (!(entry.siren & VehicleActionMessage::Moment)) vehicle->siren = static_cast<std::uint8_t>(entry.siren);
        return SendToAll(message, from.Number());
    }
}

// Sends two messages from one object: first authority, siren and seats, then the fuel. The entry
// refers into the message, so what is set between the two is in the second.
void GameServer::TellState(const Guest &to, const MPVehicleInfo &vehicle) {
    VehicleActionMessage message;
    message.kind = VehicleActionMessage::State;
    message.vehicles.resize(1);
    VehicleActionEntry &entry = message.vehicles[0];
    entry.vehicle = vehicle.vehicleId;
    entry.authority = vehicle.authority() == to.Number();
    entry.siren = vehicle.siren;
    entry.seats = vehicle.seats;
    Send(to, message);
    message.kind = VehicleActionMessage::Fuel;
    entry.fuel = vehicle.fuelInfo.fuel;
    Send(to, message);
}

// Fights

void GameServer::TellHealth(const Guest &about, int cause) {
    PlayerHealthMessage message;
    message.time = clock;
    message.cause = cause;
    message.players = {{about.Number(), about.health, about.armour}};
    SendToAll(message);
}

// The dead are not heard, so nobody comes back to life this way. Somebody with 70 who reports 90
// stays at 70; if he reports 55, he has 55.
void GameServer::OnHealth(Guest &from, const PlayerHealthMessage &message) {
    if (message.players.size() != 1 || from.health <= 0) return;
    // He may lose health by his own account, but not win any.
    from.health = std::min(from.health, message.players[0].health);
    from.armour = std::min(from.armour, message.players[0].armour);
    TellHealth(from, PlayerHealthMessage::News);
}

// Lowers the health but tells only of a death; callers must put the new health into their own
// message. Damage is rounded: 30 less 12.5 leaves 17. It stops at 0, and as the dead are turned
// away at the top, further hits do not announce the same death again.
void GameServer::Hurt(Guest &victim, int killer, int weapon, float damage) {
    if (victim.health <= 0 || victim.info.isSpawned != 1 || info.deathmatchType == DeathmatchType::NoKilling) return;
    victim.health = std::max(victim.health - static_cast<int>(std::lround(damage)), 0);
    if (victim.health > 0) return;
    KillMessage message;
    message.killer = killer;
    message.weapon = weapon;
    message.victim = victim.Number();
    SendToAll(message);
}

void GameServer::OnShooting(Guest &from, const ShootingInfoMessage &message) {
    if (from.health <= 0) return;
    static const WeaponsCatalog catalog;
    ShootingInfoMessage told;
    told.shooter = from.Number();
    told.firing = message.firing;
    told.time = clock; // one clock for shots and health, or misses after a hit would seem late
    for (const ShootingInfoMessage::Hit &hit : message.hits) {
        Guest *victim = Find(hit.target);
        if (!victim || victim == &from) continue;
        // What counts is the weapon he last said he holds, not anything in this message. One
        // beyond the catalog does no damage.
        const auto weapon = static_cast<std::size_t>(from.weapon);
        Hurt(*victim, from.Number(), from.weapon, weapon < catalog.weapons.size() ? catalog.weapons[weapon].damage : 0);
        told.health.push_back({victim->Number(), victim->health, victim->armour});
    }
    // With hits it goes to the shooter too, as he needs the new health of those he hit. Without
    // any he is left out, since he knows that he fired.
    SendToAll(told, told.health.empty() ? from.Number() : 0);
}

/// The thrower's game knows where it lies, and whom it reaches there.
void GameServer::AskForExplosions() {
    // A grenade thrown at 10 is due at 14. It is asked about once, in the first call from then on,
    // and forgotten after 16 if no answer came. If the thrower has gone, nobody is asked and it is
    // forgotten just the same.
    constexpr float AnswersWithin = 2; // seconds
    for (Thrown &grenade : grenades) {
        const Guest *thrower = Find(grenade.thrower);
        if (!thrower || grenade.asked || Time::Now() < grenade.explodes) continue;
        grenade.asked = true;
        Command(*thrower, server_command::ConfirmGrenade, grenade.thrower, grenade.number);
    }
    std::erase_if(grenades, [](const Thrown &grenade) { return Time::Now() > grenade.explodes + AnswersWithin; });
}

void GameServer::OnGrenadeThrow(Guest &from, const GrenadeThrowMessage &message) {
    constexpr float Fuse = 4; // seconds
    constexpr std::size_t MostInFlight = 200;
    // Beyond 200 waiting grenades a throw is ignored altogether, and the others do not see it
    // either.
    if (from.health <= 0 || grenades.size() >= MostInFlight) return;
    // Only these two kinds wait for a confirmation; the rest are merely shown to the others.
    if (message.kind == explosion::Grenade || message.kind == explosion::StunGrenade)
        grenades.push_back({from.Number(), message.grenadeId, Time::Now() + Fuse});
    GrenadeThrowMessage told = message;
    told.thrower = from.Number();
    SendToAll(told, from.Number());
}

// Except for explosions at a place, which have no throw behind them, it must match a grenade of
// this sender that AskForExplosions has asked about. A confirmation that comes too early or too
// late finds none.
void GameServer::OnGrenadeConfirmation(Guest &from, const GrenadeConfirmationMessage &message) {
    constexpr float Damage = 60;
    if (message.kind != explosion::AtAPlace) {
        const auto asked = std::ranges::find_if(grenades, [&](const Thrown &grenade) {
            return grenade.asked && grenade.thrower == from.Number() && grenade.number == message.grenadeId;
        });
        if (asked == grenades.end()) return; // each explodes once
        grenades.erase(asked);
    }
    GrenadeExplosionMessage told;
    told.kind = message.kind;
    told.time = clock;
    told.owner = from.Number();
    told.grenadeId = message.grenadeId;
    told.hasPosition = message.hasPosition;
    told.position = message.position;
    for (std::size_t i = 0; i < message.targetIds.size(); i++) {
        // Ids and kinds belong together by index. Targets that are not characters are passed over.
        Guest *victim =
            message.targetKinds[i] == GrenadeConfirmationMessage::Character ? Find(message.targetIds[i]) : nullptr;
        if (!victim) continue;
        // A stun grenade takes no health, but those it reached are still listed below. Hurt runs
        // first, so the list holds the health after the blast.
        if (message.kind != explosion::StunGrenade) Hurt(*victim, told.owner, weapon::Grenade, Damage);
        told.health.push_back({victim->Number(), victim->health, victim->armour});
    }
    SendToAll(told);
}

// Talk

void GameServer::OnChat(Guest &from, const ChatMessage &message) {
    if (message.chat != ChatMessage::Public && message.chat != ChatMessage::Team) return;
    const MuteChatMode muted = info.muteChatMode;
    const bool mute = muted == MuteChatMode::All ||
                      (muted == MuteChatMode::Public && message.chat == ChatMessage::Public) ||
                      (muted == MuteChatMode::Team && message.chat == ChatMessage::Team);
    // Muting does not hold for admins. What is muted is neither sent nor kept in talk.
    if (mute && !from.info.isAdmin) return;
    ChatMessage told = message;
    told.sender = from.Number();
    told.color = static_cast<int>(from.info.playerTeam == Number(Team::Cops) ? ChatColor::CopBlueBr : ChatColor::White);
    talk.push_back(message.text);
    // The sender is not left out, so he gets his own words back with the number and colour set
    // here.
    for (const Guest &guest : guests)
        if (guest.Number() != 0 &&
            (message.chat == ChatMessage::Public || guest.info.playerTeam == from.info.playerTeam))
            Send(guest, told);
}

void GameServer::OnPrivateMessage(Guest &from, const PrivateMessage &message) {
    Guest *other = Find(message.player);
    // Compares by the order of the relation constants: whatever ranks above Blocked shuts him out,
    // and so would a new one placed there. The sender is not told.
    if (!other || other->relations[from.Number()] > relation::Blocked) return;
    PrivateMessage told = message;
    // The field changes its meaning on the way: it arrives with the receiver and leaves with the
    // sender. If 3 writes to 5, it comes in with 5 and goes out with 3.
    told.player = from.Number();
    Send(*other, told);
}

}
