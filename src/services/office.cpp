/*
 * Carries out what a game's administrators order. Most orders take one path: the handler names a
 * page, MayOrder checks the right and the pace, further conditions follow, and Answer goes out
 * whether or not anything was done. Settings and time are written into server.info first and told
 * to the guests afterwards. Bans and appointments are kept by account, so they still hold for
 * somebody who comes back under another number. OnFrame does what has to wait: it repeats the time
 * and seats guests in vehicles brought for them.
 */
#include "services/office.h"

#include "core/name_validator.h"
#include "engine/time.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/panel_pages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "services/game_server.h"
#include "services/people.h"
#include "services/rights.h"
#include "services/vehicles.h"

namespace services {

namespace {

// Indexed by page number, so the order must follow admin_page. A page added there without a number
// here would get 0.
constexpr std::array<float, admin_page::Count> Pauses{
    3, 2, 2, 2, 1, 3, 2, 2, 1};   // seconds between two orders of each page
constexpr int OrderOfPage = 1000; // above all other deeds

constexpr float Reach = 10, FarthestPlace = 5000; // metres

// One test covers all three coordinates: a NaN or an infinity in any of them leaves the sum not
// finite, even when two infinities have opposite signs. Comparing squares spares the root.
bool IsPlace(Vec3 place) {
    return std::isfinite(place.x + place.y + place.z) && SquaredLength(place) < FarthestPlace * FarthestPlace;
}

// The bytes are unsigned, so the result is never negative and callers need to test only the upper
// end.
int ByteAt(const AdminCommandMessage &order, std::size_t at) {
    return static_cast<int>(order.data.GetValue<std::uint8_t>(at));
}

}

// Who may give orders

/// The founder always, and whom he or another has appointed. A private game without one belongs to its first guest.
void Office::Appoint(Guest &guest) {
    // An owner of 0 means that nobody has the game yet. The first guest's account is stored then,
    // so later guests do not take it over, and whoever was appointed is an administrator again
    // when he rejoins.
    if (server.info.serverType != ServerType::Private) return;
    if (server.owner == 0) server.owner = guest.account;
    guest.info.isAdmin = guest.account == server.owner || appointed.contains(guest.account);
}

// Each page counts as a deed of its own, so page 2 is deed 1002 with a pause of 2 seconds and does
// not hold up page 3. The callers ask this before their other conditions, so InTime has been asked
// even if the order then fails.
bool Office::MayOrder(Guest &from, int page) {
    return from.info.isAdmin && rights::InTime(from, OrderOfPage + page, Pauses.at(static_cast<std::size_t>(page)));
}

void Office::Answer(const Guest &to, int page) { server.Command(to, server_command::AdminAnswer, 0, page); }

void Office::OnSpawned(Guest &guest) {
    if (guest.info.isAdmin) TellBans(guest);
}

void Office::OnCommand(Guest &from, const ClientCommandMessage &message) {
    using namespace client_command;
    const int argument = message.argument, value = message.value;
    // Looked up before the command is known. For bans and vehicles the argument is no guest's
    // number, and those cases leave this pointer alone.
    Guest *other = server.Find(argument);
    switch (message.command) {
    case MakesAdmin:
        if (MayOrder(from, admin_page::Admins) && other) Promote(*other);
        return Answer(from, admin_page::Admins);
    case UnmakesAdmin:
        if (MayOrder(from, admin_page::Admins) && other && other->account != server.owner) Demote(*other);
        return Answer(from, admin_page::Admins);
    case LiftsBan:
        if (MayOrder(from, admin_page::Banned)) LiftBan(argument);
        return Answer(from, admin_page::Banned);
    case PaintsVehicle:
        // Here the argument is the colour and the value is the vehicle, while in RemovesVehicle
        // the argument is the vehicle. Both work only on the one the administrator sits in.
        if (const auto vehicle = server.vehicles.GetVehicleInfo(value); MayOrder(from, admin_page::VehicleColor) &&
                                                                        vehicle && from.vehicle == value &&
                                                                        argument < vehicle->modelInfo.colors) {
            vehicle->color = argument;
            server.CommandAll(server_command::VehicleColor, argument, value);
        }
        return Answer(from, admin_page::VehicleColor);
    case RemovesVehicle:
        if (MayOrder(from, admin_page::DeleteVehicle) && from.vehicle == argument &&
            server.vehicles.IsVehicleCreated(argument))
            server.cars->Remove(argument);
        return Answer(from, admin_page::DeleteVehicle);
    default:
        return;
    }
}

void Office::OnOrder(Guest &from, const AdminCommandMessage &order) {
    switch (order.command) {
    case AdminCommandMessage::GameSettings:
        if (MayOrder(from, admin_page::GameSettings)) ChangeSettings(order);
        return Answer(from, admin_page::GameSettings);
    case AdminCommandMessage::TimeWeather:
        if (MayOrder(from, admin_page::TimeWeather)) ChangeTime(order);
        return Answer(from, admin_page::TimeWeather);
    case AdminCommandMessage::KickOrBan: {
        constexpr int Ban = 2;
        constexpr float Known = 3; // seconds: the order names a number, and its owner may have changed meanwhile
        Guest *other = server.Find(ByteAt(order, 1));
        // Another administrator has to be unmade before he can be sent away. Byte 0 makes it a ban
        // if it is 2 and a mere kick otherwise.
        if (MayOrder(from, admin_page::KickBan) && other && !other->info.isAdmin &&
            Time::Precise() - other->arrived > Known)
            SendAway(*other, order.data.GetValue<std::string>(2), ByteAt(order, 0) == Ban);
        return Answer(from, admin_page::KickBan);
    }
    case AdminCommandMessage::SpawnVehicle:
        if (MayOrder(from, admin_page::SpawnVehicle)) BringVehicle(from, order);
        return Answer(from, admin_page::SpawnVehicle);
    case AdminCommandMessage::ClanKick:
        // Passed on without MayOrder and without Answer. People::OnCommand uses the same method
        // with an empty reason.
        return server.people->KickFromClan(from, ByteAt(order, 0), order.data.GetValue<std::string>(1));
    default:
        return;
    }
}

// Administrators

void Office::Promote(Guest &other) {
    if (other.info.isAdmin) return;
    // Set before the settings are told, since what he hears of the password hangs on it.
    other.info.isAdmin = true;
    appointed.insert(other.account);
    server.CommandAll(server_command::AdminMade, other.Number(), 0);
    server.TellSettings(); // he may know the password now
    TellBans(other);
}

void Office::Demote(Guest &other) {
    if (!other.info.isAdmin) return;
    other.info.isAdmin = false;
    // Without this, Appoint would make him an administrator again the next time he joins.
    appointed.erase(other.account);
    server.CommandAll(server_command::AdminUnmade, other.Number(), 0);
    server.TellSettings();
}

// Settings and time

void Office::ChangeSettings(const AdminCommandMessage &order) {
    const auto name = order.data.GetValue<std::string>(0), password = order.data.GetValue<std::string>(1);
    if (!NameValidator::IsValidGameName(name) || NameValidator::IsRude(name) ||
        !NameValidator::IsValidGamePassword(password))
        return;
    constexpr int Choices[]{3, 2, 2, 4, 2, 2, 2, 2}; // of each value after the texts
    // Choices[i] belongs to value i + 2: Choices[3] is 4, so value 5, the chat mode, may be 0 to
    // 3. All values are checked before the first is written, so an order is taken whole or not at
    // all.
    for (std::size_t i = 0; i < std::size(Choices); ++i)
        if (ByteAt(order, i + 2) >= Choices[i]) return;
    ServerInfo &info = server.info;
    info.gameName = name;
    info.gamePassword = password;
    info.deathmatchType = static_cast<DeathmatchType>(ByteAt(order, 2));
    info.teamBalance = ByteAt(order, 3) == 1;
    info.heistsMode = static_cast<HeistsMode>(ByteAt(order, 4));
    info.muteChatMode = static_cast<MuteChatMode>(ByteAt(order, 5));
    info.hideNicknames = ByteAt(order, 6) == 1;
    info.hidePlayersMapIcon = ByteAt(order, 7) == 1;
    info.disablePlayerTracking = ByteAt(order, 8) == 1;
    info.disableVehicleRespawn = ByteAt(order, 9) == 1;
    server.TellSettings();
}

/// A slider at n makes n² + 11 thousandths of an hour a second; at 0 time stands still.
void Office::ChangeTime(const AdminCommandMessage &order) {
    constexpr int Fastest = 31;
    const int hour = order.data.GetValue<int>(0), minute = order.data.GetValue<int>(1),
              slider = order.data.GetValue<int>(2);
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || slider < 0 || slider > Fastest) return;
    // Slider 7 gives 49 + 11 = 60, which is 0.06 hours or 3.6 game minutes a second. The fastest,
    // 31, gives 972, nearly an hour a second.
    const int speed = slider == 0 ? 0 : slider * slider + 11;
    server.info.gameTime = static_cast<float>(hour) + static_cast<float>(minute) / 60;
    server.info.gameTimeSpeed = static_cast<float>(speed) / 1000;
    TellTime();
}

void Office::TellTime() {
    // Any telling, also one after an order, starts the minute until OnFrame's next one afresh.
    timeTold = Time::Precise();
    ServerCommandMessage time;
    time.command = server_command::TimeOfDay;
    constexpr float Rounding = 0.01f; // upwards: clocks show whole minutes, and would show the one before
    // Time goes out in hundredths of an hour. 8:20 is 833.33 and becomes 834, which is 8:20:24;
    // cut down to 833 it would be 8:19:48 and show 8:19.
    time.values = {static_cast<int>(std::ceil(server.info.gameTime * 100 + Rounding)),
        static_cast<int>(std::lround(server.info.gameTimeSpeed * 1000))};
    server.SendToAll(time);
}

// Out of the game

namespace {

AdminCommandMessage Dismissal(const std::string &reason) {
    AdminCommandMessage message(AdminCommandMessage::KickOrBan);
    message.data.values = {std::uint8_t{0}, reason};
    return message;
}

}

void Office::SendAway(Guest &other, const std::string &reason, bool forGood) {
    constexpr int Numbers = 256;
    // Numbers run from 0 to 255 and start again at 0. The loop ends only because fewer than 256
    // are taken, which this test ensures; with a full list he is sent away without a ban.
    if (forGood && bans.size() < Numbers) {
        do
            lastBan = (lastBan + 1) % Numbers;
        while (bans.contains(lastBan));
        bans[lastBan] = {other.account, other.info.playerName};
        BannedPlayersMessage message;
        message.kind = BannedPlayersMessage::Add;
        message.players = {{lastBan, other.info.playerName}};
        TellAdmins(message);
    }
    // The reason goes out before he is dropped, while he is still a guest.
    server.Send(other, Dismissal(reason));
    server.Drop(other);
}

// Only the account counts, not the name. This tells him why, but does not drop him: that is left
// to the caller.
bool Office::TurnsAway(const Guest &guest) {
    const auto banned = [&](const auto &entry) { return entry.second.account == guest.account; };
    if (std::none_of(bans.begin(), bans.end(), banned)) return false;
    server.Send(guest, Dismissal("You are banned from this game."));
    return true;
}

void Office::LiftBan(int number) {
    // Two administrators may lift the same ban; the second finds nothing, and nobody is told
    // twice.
    if (bans.erase(number) == 0) return;
    BannedPlayersMessage message;
    message.kind = BannedPlayersMessage::Remove;
    message.players = {{number, ""}};
    TellAdmins(message);
}

void Office::TellAdmins(const BannedPlayersMessage &message) {
    for (const Guest &guest : server.guests)
        if (guest.info.isAdmin) server.Send(guest, message);
}

void Office::TellBans(const Guest &to) {
    BannedPlayersMessage message;
    message.kind = BannedPlayersMessage::Replace;
    for (const auto &[number, ban] : bans)
        message.players.push_back({number, ban.name});
    server.Send(to, message);
}

// Vehicles and places

/// On foot, beside him; half a second later he sits in it.
void Office::BringVehicle(const Guest &from, const AdminCommandMessage &order) {
    constexpr float BeforeHeSits = 0.5f;
    const auto number = [&](std::size_t at) { return order.data.GetValue<float>(at); };
    const int model = order.data.GetValue<int>(0);
    const Vec3 place(number(1), number(2), number(3));
    if (from.vehicle >= 0 || !from.Lives() || !server.vehicles.Model(model) || !IsPlace(place) ||
        !std::isfinite(number(4)) || !rights::Near(from, place, Reach))
        return;
    const int vehicle = server.cars->Add(model, place, number(4));
    // Kept by number and not by pointer, since he may leave within the half second. OnFrame looks
    // him up again.
    if (vehicle >= 0) brought.push_back({from.Number(), vehicle, Time::Precise() + BeforeHeSits});
}

void Office::OnFrame() {
    constexpr double TellsAgain = 60; // seconds: for those whose game has stood still meanwhile
    if (Time::Precise() - timeTold > TellsAgain) TellTime();
    std::erase_if(brought, [this](const Brought &one) {
        if (Time::Precise() < one.due) return false;
        const Guest *guest = server.Find(one.player);
        if (guest && guest->Lives() && guest->vehicle < 0)
            server.Command(*guest, server_command::SitInVehicle, 0, one.vehicle);
        // A due entry goes in any case: if he has died, left or taken another vehicle meanwhile,
        // the seat is not offered again.
        return true;
    });
}

void Office::OnTeleport(Guest &from, const TeleportMessage &message) {
    Guest *other = server.Find(message.player);
    if (MayOrder(from, admin_page::Teleport) && other && IsPlace(message.position)) {
        // The server notes when and where to on the guest himself, besides sending him the
        // message.
        other->teleported = Time::Precise();
        other->teleportedTo = message.position;
        server.Send(*other, message);
    }
    Answer(from, admin_page::Teleport);
}

}
