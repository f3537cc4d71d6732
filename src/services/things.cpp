/*
 * Keeps the status of shared objects and decides who may change it. Only changed objects are
 * stored; the rest answer with the status from the fixed object table. A player's command passes
 * the checks on range, freedom, place and pace before it is stored and sent to everybody, while
 * Set called from other code skips them all.
 */
#include "services/things.h"

#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/world_messages.h"
#include "multiplayer/shared_objects.h"
#include "services/game_server.h"
#include "services/rights.h"

namespace services {

int Things::StatusOf(int object) const {
    const auto found = statuses.find(object);
    return found == statuses.end() ? SharedObjectAt(object).status : found->second;
}

void Things::Set(int object, int status) {
    statuses[object] = status;
    ObjectStatusListMessage message;
    message.objects = {{object, status}};
    server.SendToAll(message);
}

void Things::OnCommand(Guest &from, const ClientCommandMessage &message) {
    constexpr float Pause = 1;
    const int object = message.value, status = message.argument;
    if (object < 0 || object >= SharedObject::Count || status > 1 || !from.IsFree() || !MayMove(from, object)) return;
    // The key is different for every pair of command and object, because object is below Count. So
    // the pause holds back the same door, not the next one.
    if (rights::InTime(from, message.command * SharedObject::Count + object, Pause)) Set(object, status);
}

/// What belongs to robberies is none of a game's wishes.
bool Things::MayMove(const Guest &from, int object) const {
    constexpr float Near = 4;
    // Players cannot send this status, since OnCommand refuses anything above 1, nor can they end
    // it: only Set and SetForLatecomers can.
    constexpr int Locked = 2;
    const SharedObject &thing = SharedObjectAt(object);
    if (thing.type == MPObjectType::Other || StatusOf(object) == Locked ||
        (from.IsRobber() && !thing.availableForRobbers))
        return false;
    // Inside a house the house itself decides, and no distance is measured.
    if (thing.house >= 0) return from.house == thing.house;
    const auto door = server.places.doors.find(object);
    return door == server.places.doors.end() || rights::Near(from, door->second, Near);
}

void Things::OnRequest(Guest &from, const ObjectStatusRequestMessage &message) {
    ObjectStatusListMessage answer;
    for (const int object : message.objects) {
        if (object >= SharedObject::Count) continue;
        answer.objects.push_back({object, StatusOf(object)});
        // A full message goes out at once and the list starts again, so a long request gets
        // several answers.
        if (answer.objects.size() < ObjectStatusListMessage::MostThatFit) continue;
        server.Send(from, answer);
        answer.objects.clear();
    }
    if (!answer.objects.empty()) server.Send(from, answer);
}

}
