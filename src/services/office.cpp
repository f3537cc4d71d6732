#include "services/office.h"

#include "multiplayer/protocol/commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/social_messages.h"
#include "services/game_server.h"
#include "services/people.h"
#include "services/vehicles.h"

#include <algorithm>

namespace services {

bool Office::TurnsAway(const Guest &) { return false; }

void Office::Appoint(Guest &guest) {
    guest.info.isAdmin = server.info.serverType == ServerType::Private &&
                         (server.owner != 0 ? guest.account == server.owner : server.Online() == 1);
}

void Office::Answer(const Guest &to, int page) { server.Command(to, server_command::AdminAnswer, 0, page); }

void Office::OnCommand(Guest &from, const ClientCommandMessage &message) {
    using namespace client_command;
    if (!from.info.isAdmin) return;
    Guest *other = server.Find(message.argument);
    switch (message.command) {
    case MakesAdmin:
    case UnmakesAdmin: {
        const bool made = message.command == MakesAdmin;
        if (other) {
            other->info.isAdmin = made;
            server.CommandAll(
                made ? server_command::AdminMade : server_command::AdminUnmade, message.argument, 0);
        }
        return Answer(from, 1);
    }
    case PaintsVehicle:
        if (const auto vehicle = server.vehicles.GetVehicleInfo(message.value)) {
            vehicle->color = static_cast<std::int8_t>(message.argument);
            server.CommandAll(server_command::VehicleColor, message.argument, message.value);
        }
        return Answer(from, 6);
    case RemovesVehicle:
        if (server.vehicles.IsVehicleCreated(message.argument)) server.cars->Remove(message.argument);
        return Answer(from, 7);
    default:
        return;
    }
}

void Office::OnOrder(Guest &from, const AdminCommandMessage &message) {
    const DnmData &data = message.data;
    const auto byte = [&](std::size_t at) { return static_cast<int>(data.GetValue<std::uint8_t>(at)); };
    if (message.command == AdminCommandMessage::ClanKick)
        return server.people->KickFromClan(from, byte(0), data.GetValue<std::string>(1));
    if (!from.info.isAdmin) return;
    ServerInfo &info = server.info;
    switch (message.command) {
    case AdminCommandMessage::GameSettings:
        info.gameName = data.GetValue<std::string>(0);
        info.gamePassword = data.GetValue<std::string>(1);
        info.deathmatchType = static_cast<DeathmatchType>(std::min(byte(2), 2));
        info.teamBalance = byte(3) == 1;
        info.heistsMode = static_cast<HeistsMode>(std::min(byte(4), 1));
        info.muteChatMode = static_cast<MuteChatMode>(std::min(byte(5), 3));
        info.hideNicknames = byte(6) == 1;
        info.hidePlayersMapIcon = byte(7) == 1;
        info.disablePlayerTracking = byte(8) == 1;
        info.disableVehicleRespawn = byte(9) == 1;
        server.TellSettings();
        break;
    case AdminCommandMessage::TimeWeather: {
        const int hour = data.GetValue<int>(0), minute = data.GetValue<int>(1), speed = data.GetValue<int>(2);
        if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || speed < 0 || speed > 1000) return;
        info.gameTime = static_cast<float>(hour) + static_cast<float>(minute) / 60;
        info.gameTimeSpeed = static_cast<float>(speed) / 1000;
        ServerCommandMessage time;
        time.command = server_command::TimeOfDay;
        time.values = {static_cast<int>(info.gameTime * 100), speed};
        server.SendToAll(time);
        break;
    }
    case AdminCommandMessage::KickOrBan: {
        Guest *other = server.Find(byte(1));
        if (!other || other == &from) return;
        AdminCommandMessage out(AdminCommandMessage::KickOrBan);
        out.data.values = {std::uint8_t{0}, data.GetValue<std::string>(2)};
        server.Send(*other, out);
        server.Drop(*other);
        return Answer(from, 2);
    }
    case AdminCommandMessage::SpawnVehicle:
        server.AddVehicle(data.GetValue<int>(0),
            {data.GetValue<float>(1), data.GetValue<float>(2), data.GetValue<float>(3)}, data.GetValue<float>(4));
        break;
    default:
        return;
    }
    constexpr int Pages[] = {0, 0, 4, 0, 5};
    Answer(from, Pages[message.command]);
}

void Office::OnTeleport(Guest &from, const TeleportMessage &message) {
    if (!from.info.isAdmin) return;
    if (const Guest *other = server.Find(message.player)) server.Send(*other, message);
    Answer(from, 8);
}

}
