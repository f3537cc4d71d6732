/*
 * Runs one game server, from accepting connections to passing on what the players do. Every frame
 * it reads the transport, lets the services work and, each at its own pace, sends positions,
 * probes the pings and does the housekeeping of a second. A connection gets a Guest at once but
 * keeps player number 0 until OnJoin accepts it, and nearly everything here skips number 0. Take
 * and OnCommand hand messages to the service concerned, and answers go out through Carry, which
 * can imitate a slow or lossy line. Positions are written once into moved and copied from there
 * into the datagrams of each reader.
 */
#include "services/game_server.h"

#include "engine/app.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "multiplayer/protocol/world_messages.h"
#include "services/festivals.h"
#include "services/fights.h"
#include "services/houses.h"
#include "services/office.h"
#include "services/people.h"
#include "services/purse.h"
#include "services/rights.h"
#include "services/robberies.h"
#include "services/things.h"
#include "services/vehicles.h"
#include "services/wanted.h"

#include <algorithm>
#include <cmath>

namespace services {

namespace {

constexpr double PositionsEvery = 0.06, ProbeEvery = 2; // seconds
constexpr float JoinsWithin = 5, IdleFor = 600;
constexpr int MostWaiting = 64; // connections that have not joined yet

/// Why a game is sent away.
enum Refusal : int { Unknown = 1, ElsewhereToo = 2, Idle = 5, WrongPassword = 6, TalksWrongly = 7 };

}

/// Somebody has told of it: its record as it travels, written once for all readers.
struct GameServer::Moved {
    // Also the index into moved, into the counters of PassOnPositions and into the count bytes of
    // the header, so the three must keep the same order.
    enum Kind : std::uint8_t { Player, Vehicle, Object }; // in the order of the message
    int mover;                                            // he is not told again
    int vehicle;
    Vec3 place;
    std::size_t length = 0;
    // Only the first length bytes count, but the whole array is copied when a datagram is filled.
    std::array<std::uint8_t, PositionsUpdateMessage::LongestRecord> record{};
};

// Each service gets this server while others may not exist yet, so its constructor must not reach
// for them.
GameServer::GameServer()
    : wanted(std::make_unique<Wanted>(*this)), fights(std::make_unique<Fights>(*this)),
      robberies(std::make_unique<Robberies>(*this)), houses(std::make_unique<Houses>(*this)),
      cars(std::make_unique<Vehicles>(*this)), things(std::make_unique<Things>(*this)),
      purse(std::make_unique<Purse>(*this)), people(std::make_unique<People>(*this)),
      office(std::make_unique<Office>(*this)), festivals(std::make_unique<Festivals>(*this)) {}

// Defined here, where the headers of all services are included, because a unique_ptr can delete
// only a complete type.
GameServer::~GameServer() = default;

/// In the order in which somebody who joins hears of them.
void GameServer::EachSubject(const std::function<void(Subject &)> &call) {
    for (Subject *subject : {static_cast<Subject *>(people.get()), static_cast<Subject *>(cars.get()),
             static_cast<Subject *>(houses.get()), static_cast<Subject *>(robberies.get()),
             static_cast<Subject *>(wanted.get()), static_cast<Subject *>(fights.get()),
             static_cast<Subject *>(things.get()), static_cast<Subject *>(purse.get()),
             static_cast<Subject *>(office.get()), static_cast<Subject *>(festivals.get())})
        call(*subject);
}

void GameServer::OnCreated() {
    welcomesAll = App::Options().handDriven;
    // Without an id of its own the server takes the lowest one from 1 upwards that is not in the
    // records. Announcing it right away keeps the next server from choosing the same.
    if (id == 0)
        while (records->servers.contains(++id)) {
        }
    if (info.gameName == "-") info.gameName = "Night drive";
    Announce();
}

// Replaces the whole entry, so it can be repeated at will. Of the password it tells only whether
// there is one.
void GameServer::Announce() {
    records->servers[id] = {id, region, info.gameName, mostPlayers, port, info.serverType == ServerType::Private,
        !info.gamePassword.empty(), info.clansOnly, owner};
}

void GameServer::OnStart() {
    // A speed of 0 means that nobody has set the clock: only then does hour 0 become 9 in the
    // morning. With a speed of its own a server may start at midnight.
    if (info.gameTimeSpeed == 0) {
        info.gameTime = info.gameTime == 0 ? 9 : info.gameTime;
        info.gameTimeSpeed = 0.012f; // a day in half an hour
    }
    info.index = std::max(info.index, 1);
    // Taken as known already, so that the first EverySecond does not announce a change of owners
    // that never happened.
    info.property_owners_updates = records->PropertiesRevision();
    emptySince = Time::Precise();
    TransportSettings settings;
    settings.channels = {MPClient::ChannelKinds.begin(), MPClient::ChannelKinds.end()};
    // Leaves room for connections beyond the player limit: a game must get in before it can be
    // answered, even if OnJoin then finds no free number.
    settings.mostConnections = mostPlayers + 2 * MostWaiting; // who is too much is told so
    settings.pingTimeout = Transport[1];                      // both ends give up a broken connection at the same time
    settings.disconnectTimeout = Transport[2];
    settings.onlyHere = true;
    transport = std::make_unique<TransportHost>(settings, port);
    // Read back from the transport, and made public by EverySecond at the end.
    port = transport->Port();
    if (furnish) furnish(*this);
    EverySecond();
}

void GameServer::OnDestroyed() {
    // The guests go first, so that the services hear of each departure and the records let go of
    // the accounts while the server is still listed.
    HangUp();
    records->servers.erase(id);
}

void GameServer::OnFrame() {
    clock = std::fmod(clock + Time::Delta(), MPClient::maxLocalTime);
    info.gameTime = std::fmod(info.gameTime + Time::Delta() * info.gameTimeSpeed, 24.0f);
    info.msTimestamp = static_cast<int>(Time::UniversalSeconds());
    // Messages are read before the services have their turn, and positions go out after it, so
    // what arrives in this frame can already be taken into account.
    Poll();
    // Ordered by the time of leaving, so the loop can stop at the first message that is not yet
    // due.
    while (!underWay.empty() && underWay.begin()->first <= Time::Precise()) {
        const Late message = std::move(underWay.extract(underWay.begin()).mapped());
        transport->Send(message.connection, message.channel, message.bytes);
    }
    EachSubject([](Subject &subject) { subject.OnFrame(); });
    if (Time::Precise() - lastPositions >= PositionsEvery) PassOnPositions();
    if (Time::Precise() - lastProbe >= ProbeEvery) Probe();
    if (Time::Precise() - lastSecond >= 1) EverySecond();
}

void GameServer::EverySecond() {
    lastSecond = Time::Precise();
    Announce();
    // The games are told of a new revision only, and just once for each.
    if (const int revision = records->PropertiesRevision(); revision != info.property_owners_updates) {
        info.property_owners_updates = revision;
        CommandAll(server_command::PropertyOwners, 0, revision);
    }
    const bool full = Online() >= mostPlayers;
    // Connections are noted and dropped after the loop, because Drop erases from the list that is
    // being walked. Numbers instead of references also allow for one guest being noted twice: the
    // second time he is simply not found.
    std::vector<int> gone;
    for (Guest &guest : guests) {
        const int elsewhere = guest.Number() == 0 ? 0 : records->ServerOf(guest.account);
        // The records name another server for his account, so this one gives him up. With 0 or
        // this server's own id he stays, and is recorded here again.
        if (elsewhere != 0 && elsewhere != id) {
            Command(guest, server_command::Disconnect, ElsewhereToo, 0);
            gone.push_back(guest.connection);
        } else if (guest.Number() != 0) {
            records->Seen(guest.account, id);
        }
        // Who connects but does not join within five seconds loses his place in the queue.
        if (guest.Number() == 0 && Time::Precise() - guest.arrived > JoinsWithin) gone.push_back(guest.connection);
        RepeatPlace(guest);
        // Idle players are sent away only when the server is full and others may need the place.
        if (full && Time::Precise() - guest.active > IdleFor) {
            Command(guest, server_command::Disconnect, Idle, 0);
            gone.push_back(guest.connection);
        }
    }
    for (const int connection : gone)
        if (const auto guest = std::ranges::find(guests, connection, &Guest::connection); guest != guests.end())
            Drop(*guest);

    constexpr double KeptFor = 120;
    // Connections that have not joined count as well, so a server is not removed while somebody is
    // just arriving. Servers without an owner stay even when empty.
    if (!guests.empty()) emptySince = Time::Precise();
    if (owner != 0 && Time::Precise() - emptySince > KeptFor) Object().Destroy();
}

// Guests

int GameServer::Online() const {
    return static_cast<int>(std::ranges::count_if(guests, [](const Guest &guest) { return guest.Number() != 0; }));
}

// Number 0 finds nobody, because all who have not joined yet share it.
Guest *GameServer::Find(int playerNumber) {
    const auto found = std::ranges::find_if(guests, [=](const Guest &guest) { return guest.Number() == playerNumber; });
    return playerNumber == 0 || found == guests.end() ? nullptr : &*found;
}

void GameServer::Poll() {
    for (TransportEvent event = transport->Next(); event.kind != TransportEvent::Kind::None;
         event = transport->Next()) {
        if (event.kind == TransportEvent::Kind::Connected) {
            Guest &guest = guests.emplace_back();
            // Keeps the address of an element in guests, so that container must not move its
            // elements when others are added or erased.
            connected[event.connection] = &guest;
            guest.connection = event.connection;
            guest.arrived = Time::Precise();
            const auto waits = [](const Guest &one) { return one.Number() == 0; };
            // New guests are added at the end, so the first without a number has waited longest.
            // The sixty-fifth connection that waits pushes him out.
            if (std::ranges::count_if(guests, waits) > MostWaiting) // who has waited longest makes room
                Drop(*std::ranges::find_if(guests, waits));
        } else if (event.kind == TransportEvent::Kind::Disconnected) {
            Left(event.connection);
        } else if (!quiet && (event.channel != MPClient::Unreliable || !luck.Chance(line.loses))) {
            // Looked up for each message, since an earlier one in the same loop may have led to
            // his removal.
            const auto from = connected.find(event.connection);
            // MaySend may drop the guest, and then returns false, so that Take never gets a
            // reference to somebody already erased.
            if (from != connected.end() && MaySend(*from->second)) Take(*from->second, event.data);
        }
    }
}

/// Who talks without pause is not listened to, and sent away when he goes on.
bool GameServer::MaySend(Guest &from) {
    constexpr float EachSecond = 60, AtOnce = 120, GoesOnFor = 10, Pause = 1; // messages, seconds
    const double now = Time::Precise();
    // The allowance grows by 60 a second up to 120, and each message costs one. After half a
    // second of silence 30 more are allowed; a burst after a long pause may have 120.
    from.allowance = std::min(from.allowance + static_cast<float>(now - from.lastMessage) * EachSecond, AtOnce);
    from.lastMessage = now;
    if (from.allowance >= 1) {
        from.allowance--;
        return true;
    }
    // More than a second without a refusal starts a new count, so only a flood that goes on for
    // over ten seconds ends in a disconnection. Compared before lastTooMany is renewed, or the
    // pause could not be seen.
    if (now - from.lastTooMany > Pause) from.tooManySince = now;
    from.lastTooMany = now;
    if (now - from.tooManySince > GoesOnFor) {
        Command(from, server_command::Disconnect, TalksWrongly, 0);
        Drop(from);
    }
    return false;
}

void GameServer::Gone(Guest &guest, Guest::Going why) {
    // The reason can be read from the guest only while the services handle OnGone.
    guest.going = why;
    EachSubject([&](Subject &subject) { subject.OnGone(guest); });
    guest.going = Guest::Going::No;
}

void GameServer::Left(int connection) {
    const auto guest = std::ranges::find(guests, connection, &Guest::connection);
    // Normal when the transport reports the end of a connection that Drop has already removed.
    if (guest == guests.end()) return;
    const int number = guest->Number();
    if (number != 0) {
        // The services are told while he is still in the list, so they can still find him by his
        // number.
        Gone(*guest, guest->saidGoodbye ? Guest::Going::Leaves : Guest::Going::Lost);
        // If he already plays on another server, the records name that one, and clearing the entry
        // would lose it.
        if (records->ServerOf(guest->account) == id) records->Seen(guest->account, 0);
    }
    connected.erase(connection);
    guests.erase(guest);
    // Uses the copied number, because the guest no longer exists; the others are told after he is
    // gone, so nothing is sent to him.
    if (number != 0) CommandAll(server_command::PlayerLeft, 0, number);
}

/// Without waiting for his goodbye.
void GameServer::Drop(Guest &guest) {
    const int connection = guest.connection;
    // On a delayed line the command that gives the reason may still be waiting in underWay. It has
    // to go out before the connection is closed.
    for (const auto &[when, message] : underWay)
        if (message.connection == connection) transport->Send(connection, message.channel, message.bytes);
    if (transport) transport->Disconnect(connection);
    // Makes Left report that he leaves, not that the connection was lost.
    guest.saidGoodbye = true;
    Left(connection);
}

void GameServer::HangUp() {
    // Each Drop erases the first guest, which is what ends the loop.
    while (!guests.empty())
        Drop(guests.front());
}

void GameServer::OnJoin(Guest &from, const JoinRequestMessage &message) {
    // A second request from somebody who has already joined changes nothing.
    if (from.Number() != 0) return;
    // Drop erases the guest, so whoever calls this must return at once and not touch from again.
    const auto refuse = [&](int why) {
        Command(from, server_command::Disconnect, why, 0);
        Drop(from);
    };
    constexpr int LeastNumber = 500, MostNumber = 9998;
    if (message.joinNumber < LeastNumber || message.joinNumber > MostNumber) return refuse(TalksWrongly);
    int account = records->AccountOfGuest(message.userId);
    // A new account is made only where everybody is welcome; elsewhere an unknown user is refused.
    if (account == 0 && welcomesAll) account = records->Welcome(message.userId);
    if (account == 0) return refuse(Unknown);
    from.account = account;
    if (office->TurnsAway(from)) return Drop(from);
    if (!info.gamePassword.empty() && message.password != info.gamePassword) return refuse(WrongPassword);
    // The same account on an older connection gives way to the new one. This must happen before
    // the account is recorded below, because the twin's departure sets its server to 0. It also
    // frees his number for the search that follows.
    if (const auto twin = std::ranges::find_if(
            guests, [&](const Guest &other) { return &other != &from && other.account == account; });
        twin != guests.end()) {
        Command(*twin, server_command::Disconnect, ElsewhereToo, 0);
        Drop(*twin);
    }
    // The lowest free number: with 1, 2 and 4 taken he becomes 3. A result above mostPlayers means
    // that the server is full.
    int number = 1;
    while (Find(number))
        number++;
    if (number > mostPlayers) return Drop(from);
    // With his number he counts as joined, and from here on Online, Find and SendToAll include
    // him.
    from.info = MPPlayerInfo(number);
    from.info.playerName = records->NameOf(account);
    from.active = Time::Precise();
    records->Seen(account, id);
    office->Appoint(from);
    // His game learns its own player number from the settings, so they are sent before the
    // services tell him about the rest. Whether the password goes along depends on info.isAdmin,
    // which therefore has to be settled by now.
    SendSettings(from);
    EachSubject([&](Subject &subject) { subject.OnJoined(from); });
}

// What arrives

bool GameServer::Take(Guest &from, std::span<const std::uint8_t> bytes) {
    if (bytes.empty() || bytes.size() > NetMsg::Longest) return false;
    if (overhears) overhears(bytes);
    // The type of the message follows from the parameter of the handler, so a new kind needs only
    // its case below.
    const auto take = [&]<class Owner, class Message>(Owner &owner, void (Owner::*answer)(Guest &, const Message &)) {
        Message message;
        if (message.Deserialize(bytes, NetMsg::Sender::Client)) (owner.*answer)(from, message);
        return true;
    };
    if (bytes[0] == JoinRequestMessage::Number) return take(*this, &GameServer::OnJoin);
    if (from.Number() == 0) return true; // nothing before he has joined
    // Answers to Probe come without the player doing anything; if they counted, nobody would ever
    // be idle.
    if (bytes[0] != PingListMessage::Number) from.active = Time::Precise();
    switch (bytes[0]) {
    case ClientCommandMessage::Number:
        return take(*this, &GameServer::OnCommand);
    case PlayerInfoListMessage::Number:
        return take(*people, &People::OnOwnRecord);
    case PositionsUpdateMessage::Number: {
        // One object is used again for every positions update, so whoever handles it must copy
        // what he wants to keep.
        static PositionsUpdateMessage message(1);
        if (message.Deserialize(bytes, NetMsg::Sender::Client)) OnPositions(from, message);
        return true;
    }
    case VehicleActionMessage::Number:
        return take(*cars, &Vehicles::OnAction);
    case ShootingInfoMessage::Number:
        return take(*fights, &Fights::OnShooting);
    case ChatMessage::Number:
        return take(*people, &People::OnChat);
    case PrivateMessage::Number:
        return take(*people, &People::OnPrivateMessage);
    case PlayerHealthMessage::Number:
        return take(*fights, &Fights::OnOwnDamage);
    case WeaponsDataMessage::Number:
        return take(*purse, &Purse::OnWeaponsData);
    case GrenadeThrowMessage::Number:
        return take(*fights, &Fights::OnGrenadeThrow);
    case GrenadeConfirmationMessage::Number:
        return take(*fights, &Fights::OnGrenadeConfirmation);
    case ObjectStatusRequestMessage::Number:
        return take(*things, &Things::OnRequest);
    case PingListMessage::Number:
        return take(*this, &GameServer::OnPing);
    case AdminCommandMessage::Number:
        return take(*office, &Office::OnOrder);
    case PlayerReportMessage::Number:
        return take(*people, &People::OnReport);
    case FiretruckCannonMessage::Number:
        return take(*cars, &Vehicles::OnWater);
    case PropertyOfferMessage::Number:
        return take(*purse, &Purse::OnOffer);
    case TeleportMessage::Number:
        return take(*office, &Office::OnTeleport);
    case ClientReportMessage::Number:
        return true; // how fast his device is: nothing follows from it
    default:
        return false;
    }
}

void GameServer::OnCommand(Guest &from, const ClientCommandMessage &message) {
    using namespace client_command;
    // Chooses the one service that answers a command. Unknown numbers give null, like those from
    // which nothing follows, and are ignored.
    const auto subject = [&]() -> Subject * {
        switch (client_command::Command(message.command)) {
        case HoldsWeapon:
        case SeesCharacter:
        case Reloaded:
        case StartsHolding:
        case StopsHolding:
        case WaitsForRevive:
        case Revived:
        case Uncuffs:
            return fights.get();
        case UsesObject:
        case MovesDoor:
            return things.get();
        case SeesVehicle:
        case LosesVehicle:
        case WantsFuel:
        case FuelBill:
        case EmptiesFuelCan:
            return cars.get();
        case Crew:
        case JewelryStore:
        case WatchShop:
            return robberies.get();
        case Buys:
        case ClaimsReward:
        case WantsVideo:
        case WatchedVideo:
            return purse.get();
        case Friendship:
        case Blocks:
        case ClanInvitation:
        case ClanPromotes:
        case ClanDemotes:
        case ClanKicks:
        case LeavesClan:
            return people.get();
        case MakesAdmin:
        case UnmakesAdmin:
        case LiftsBan:
        case PaintsVehicle:
        case RemovesVehicle:
            return office.get();
        case HouseInterior:
        case StealsLoot:
        case CollectsSafe:
        case WantsHouse:
            return houses.get();
        case BuysFireworks:
        case WantsFireworks:
        case WantsCandy:
        case TakesCandy:
            return festivals.get();
        case Leaves:
        case Acknowledges:
        case ChangedCharacter:
            break; // nothing follows from them there
        }
        return nullptr;
    }();
    // Drop erases the sender, so this returns without passing the command on.
    if (message.command == Leaves) return Drop(from);
    if (subject) subject->OnCommand(from, message);
}

void GameServer::OnPositions(Guest &from, const PositionsUpdateMessage &message) {
    // Scratch space for a single record, apart from the message that is being read. Each use
    // clears it first, since passOn takes everything behind the header for one record.
    static PositionsUpdateMessage one(1);
    const auto passOn = [&](Moved::Kind kind, Vec3 place, int vehicle = -1) {
        const std::vector<std::uint8_t> bytes = one.Serialize(NetMsg::Sender::Server);
        Moved &told = moved.at(kind).emplace_back(Moved{from.Number(), vehicle, place});
        // The header is cut off, because PassOnPositions puts records from many players behind a
        // header of its own.
        told.length = bytes.size() - PositionsUpdateMessage::Header;
        std::copy_n(bytes.begin() + PositionsUpdateMessage::Header, told.length, told.record.begin());
    };
    if (message.playerCount == 1) { // also before the news of his spawn, which may have been lost at first
        PlayerPositionInfo place = message.players[0];
        // The server enters the number itself, whatever the message says, so a game can report
        // only its own player.
        place.forPlayer = static_cast<std::uint8_t>(from.Number());
        place.lastUpdate = Time::Precise();
        // Called before from.place is replaced, so the guest still carries his previous place.
        rights::Moves(from, place.position, place.lastUpdate, places);
        from.place = place;
        // A new place may be repeated once by RepeatPlace when he stops sending.
        from.placeRepeated = false;
        one.Clear().AddPlayer(place);
        passOn(Moved::Player, place.position);
        // Whole hundredths can be compared exactly: 12.34 becomes 1234. Further updates with the
        // same stamp are then not confirmed again.
        const int teleport = static_cast<int>(std::lround(place.timestamp * 100));
        if (place.movementType & movement::Teleport && teleport != from.confirmedTeleport) {
            from.confirmedTeleport = teleport;
            Command(from, server_command::TeleportArrived, 0, 0);
        }
    }
    for (int i = 0; i < message.vehicleCount; i++)
        if (const auto record = cars->OnPlace(from, message.vehicles[static_cast<std::size_t>(i)])) {
            one.Clear().AddVehicle(*record);
            passOn(Moved::Vehicle, record->position, record->forVehicle);
        }
    for (int i = 0; i < message.objectCount; i++) {
        ObjectPositionInfo record = message.objects[static_cast<std::size_t>(i)];
        record.ownerId = static_cast<std::uint8_t>(from.Number());
        // The camera is only remembered here; the check below lets nothing but grenades through to
        // the others.
        if (record.kind == ObjectPositionInfo::MovieCamera) {
            from.camera = record.position;
            from.filmed = Time::Precise();
        }
        if (record.kind != ObjectPositionInfo::Grenade && record.kind != ObjectPositionInfo::StunGrenade) continue;
        fights->OnGrenadePlace(record);
        one.Clear().AddObject(record);
        passOn(Moved::Object, record.position);
    }
}

/// Everybody hears of all others, but not of himself or of what he drives. What he is too far away to see stands for
/// him at its newest place: every third time will do. Of a crowd one in four is left out in turn, which nobody sees, so
/// that the others go into one datagram.
void GameServer::PassOnPositions() {
    constexpr float Seen = 250; // metres; games show nobody beyond 200
    constexpr int FarEvery = 3, LeftOutEvery = 4;
    constexpr int Crowd = 75; // players whose places go into a datagram
    // With 1.00 as the last time and 1.07 now, it becomes 1.06, so a late frame does not shift the
    // rhythm. After a standstill until 2.00 it becomes 1.94: at most one missed round is made up
    // for.
    lastPositions = std::max(lastPositions + PositionsEvery, Time::Precise() - PositionsEvery); // evenly
    round++;
    // The mover was noted when the record arrived. Whoever has authority over the vehicle now is
    // the one to be left out; for a vehicle that no longer exists it is 0, so nobody is.
    for (Moved &one : moved[Moved::Vehicle]) { // somebody else may drive it by now
        const auto vehicle = vehicles.GetVehicleInfo(one.vehicle);
        one.mover = vehicle ? vehicle->authority() : 0;
    }
    const std::array most{mostPlayers, PositionsUpdateMessage::MostVehicles, PositionsUpdateMessage::MostObjects};
    for (const Guest &to : guests) {
        if (to.Number() == 0) continue;
        // One record longer than a datagram may be, because the copy below writes a whole array
        // even if only its first bytes count.
        std::array<std::uint8_t, NetMsg::Longest + PositionsUpdateMessage::LongestRecord> bytes;
        bytes[0] = PositionsUpdateMessage::Number;
        std::size_t length = PositionsUpdateMessage::Header;
        std::array counts{0, 0, 0};
        // Writes the three counts behind the message number, sends what has gathered and starts
        // anew. With nothing behind the header it sends nothing.
        const auto flush = [&] {
            for (std::size_t kind = 0; kind < counts.size(); kind++)
                bytes[1 + kind] = static_cast<std::uint8_t>(std::exchange(counts[kind], 0));
            if (length > PositionsUpdateMessage::Header)
                Carry(to.connection, MPClient::Unreliable, std::span(bytes).first(length));
            length = PositionsUpdateMessage::Header;
        };
        // The larger of the two distances along x and z decides, so the border is a square, and
        // height plays no part.
        const auto isFar = [eyes = to.Eyes()](const Moved &one) {
            return std::max(std::abs(one.place.x - eyes.x), std::abs(one.place.z - eyes.z)) > Seen;
        };
        const auto &players = moved[Moved::Player];
        const bool crowded = std::ssize(players) - std::ranges::count_if(players, isFar) > Crowd;
        for (std::size_t kind = 0; kind < moved.size(); kind++)
            for (const Moved &one : moved[kind]) {
                if (one.mover == to.Number()) continue;
                // Adding the mover's number spreads the omissions over the rounds. In round 10
                // player 2 has turn 12: from afar he is sent, since 12 divides by 3, but in a
                // crowd nearby he is left out, since it also divides by 4.
                const int turn = round + one.mover;
                if (isFar(one) ? turn % FarEvery != 0 : crowded && turn % LeftOutEvery == 0) continue;
                // Checked before the record is added, so neither the length nor the number of one
                // kind goes beyond what a message may hold.
                if (length + one.length > NetMsg::Longest || counts[kind] == most[kind]) flush();
                std::ranges::copy(one.record, bytes.begin() + length); // more than its length: a fixed size is faster
                length += one.length;
                counts[kind]++;
            }
        flush();
    }
    // Nothing is kept for the next round; a place that was skipped is made good by a newer one or
    // by RepeatPlace.
    for (std::vector<Moved> &kind : moved)
        kind.clear();
}

// Collects the latest known places of all others who have spawned into one message. A guest whose
// place has forPlayer 0 has not reported any yet.
void GameServer::TellPlaces(const Guest &to) {
    PositionsUpdateMessage message(mostPlayers);
    for (const Guest &guest : guests)
        if (guest.Number() != to.Number() && guest.IsSpawned() && guest.place.forPlayer != 0)
            message.AddPlayer(guest.place);
    if (message.playerCount > 0) Send(to, message);
}

/// Places may be lost, and who stands sends no more. Or they overtook the news of his spawn and counted for nothing.
void GameServer::RepeatPlace(Guest &guest) {
    // Repeated once, after a second without news, and only for who is on foot; the next place he
    // sends allows it again.
    if (guest.placeRepeated || !guest.IsSpawned() || guest.place.forPlayer == 0 || guest.vehicle >= 0 ||
        Time::Precise() - guest.place.lastUpdate < 1)
        return;
    guest.placeRepeated = true;
    PositionsUpdateMessage message(1);
    PlayerPositionInfo place = guest.place;
    place.movementType &= ~movement::Teleport; // or games that know this jump would not listen
    message.AddPlayer(place);
    SendToAll(message, guest.Number());
}

void GameServer::Probe() {
    lastProbe = Time::Precise();
    PingListMessage message;
    // Only the lowest eight bits, so the value stays between 0 and 255: second 300 gives 44.
    message.probe = static_cast<int>(lastProbe) & 0xFF;
    // The list is completed first, so everybody gets the same pings, those measured in earlier
    // rounds.
    for (const Guest &guest : guests) {
        if (guest.Number() == 0) continue;
        message.players.push_back(guest.Number());
        message.pings.push_back(guest.ping);
    }
    for (Guest &guest : guests) {
        if (guest.Number() == 0) continue;
        guest.probed = Time::Precise();
        Send(guest, message, MPClient::Unreliable);
    }
}

void GameServer::OnPing(Guest &from, const PingListMessage &) {
    // Zero means that no probe is open, so one probe gives at most one measurement and further
    // answers do not count.
    if (from.probed == 0) return;
    // In milliseconds and at least 1: an answer after 0.0428 seconds gives 43.
    from.ping = std::max(static_cast<int>(std::lround((Time::Precise() - from.probed) * 1000)), 1);
    from.probed = 0;
}

// Sending

void GameServer::Send(const Guest &to, const NetMsg &message, int channel) {
    Carry(to.connection, channel, message.Serialize(NetMsg::Sender::Server));
}

// Sends at once on a perfect line. Otherwise the message may be lost, if its channel allows that,
// or waits in underWay until OnFrame sends it.
void GameServer::Carry(int connection, int channel, std::span<const std::uint8_t> bytes) {
    sent++;
    if (!transport) return;
    if (line.delay + line.varies + line.loses == 0) {
        transport->Send(connection, channel, bytes);
        return;
    }
    const bool reliable = channel != MPClient::Unreliable;
    if (!reliable && luck.Chance(line.loses)) return;
    double leaves = Time::Precise() + line.delay + luck.Real(0, line.varies);
    // Random delays must not let a later reliable message overtake an earlier one. If the last one
    // leaves at 5.30 and this one would at 5.25, it waits until 5.30 too. The limit is shared by
    // all connections.
    if (reliable) leaves = lastReliable = std::max(leaves, lastReliable); // in their order
    // The bytes are copied, because the span points to memory that the caller may give up right
    // after this call.
    underWay.emplace(leaves, Late{connection, channel, {bytes.begin(), bytes.end()}});
}

// Who has not joined hears nothing, so 0 as the exception leaves out nobody.
void GameServer::SendToAll(const NetMsg &message, int except, int channel) {
    for (const Guest &guest : guests)
        if (guest.Number() != 0 && guest.Number() != except) Send(guest, message, channel);
}

static ServerCommandMessage Order(int command, int argument, int value) {
    ServerCommandMessage message;
    message.command = command;
    message.argument = argument;
    message.values = {value};
    return message;
}

void GameServer::Command(const Guest &to, int command, int argument, int value) {
    Send(to, Order(command, argument, value));
}

void GameServer::CommandAll(int command, int argument, int value, int except) {
    SendToAll(Order(command, argument, value), except);
}

void GameServer::SendSettings(const Guest &to) {
    ServerInfoMessage message;
    message.playerNumber = to.Number();
    message.accountId = to.account;
    message.serverInfo = info;
    // Cleared in the copy that travels, so the server keeps its password and only admins see it.
    if (!to.info.isAdmin) message.serverInfo.gamePassword.clear();
    Send(to, message);
}

// The index rises once for each change, before anybody is told, so all guests get the same number
// with the same settings.
void GameServer::TellSettings() {
    info.index++;
    for (const Guest &guest : guests)
        if (guest.Number() != 0) SendSettings(guest);
}

int GameServer::AddVehicle(int model, Vec3 position, float heading) { return cars->Add(model, position, heading); }

}
