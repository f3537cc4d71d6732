#include "services/things.h"

#include "multiplayer/mp_objects.h"
#include "multiplayer/protocol/commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/world_messages.h"
#include "services/game_server.h"
#include "services/rights.h"

namespace services {

Things::Things(GameServer &server) : Subject(server) {
    for (int object = 0; object < SharedObject::Count; object++)
        if (const int status = SharedObjectAt(object).status) statuses[object] = status;
}

int Things::StatusOf(int object) const {
    const auto found = statuses.find(object);
    return found == statuses.end() ? 0 : found->second;
}

void Things::Set(int object, int status) {
    statuses[object] = status;
    ObjectStatusListMessage message;
    message.objects = {{object, status}};
    server.SendToAll(message);
}

void Things::OnCommand(Guest &from, const ClientCommandMessage &message) {
    constexpr float Pause = 1;
    if (message.value < 0 || message.value >= MPObjects::Count || message.argument > 1 || !from.IsFree()) return;
    if (MayMove(from, message.value) && rights::InTime(from, message.command * MPObjects::Count + message.value, Pause))
        Set(message.value, message.argument);
}

bool Things::MayMove(const Guest &from, int object) const {
    constexpr float Near = 4;
    constexpr int Locked = 2;
    if (StatusOf(object) == Locked) return false;
    const auto door = server.places.doors.find(object);
    return door == server.places.doors.end() || rights::Near(from, door->second, Near);
}

void Things::OnRequest(Guest &from, const ObjectStatusRequestMessage &message) {
    ObjectStatusListMessage answer;
    for (const int object : message.objects) {
        if (object >= MPObjects::Count) continue;
        answer.objects.push_back({object, StatusOf(object)});
        if (answer.objects.size() < ObjectStatusListMessage::MostThatFit) continue;
        server.Send(from, answer);
        answer.objects.clear();
    }
    if (!answer.objects.empty()) server.Send(from, answer);
}

}
