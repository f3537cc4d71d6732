/*
 * Keeps a table of the shared objects by number and brings the pieces of the world that are loaded
 * into the states the server reports. ObjectLoaded links a piece to its entry and asks for its
 * status; the answer arrives through statuses at ObjectStatusChanged, which stores it and has
 * ApplyObjectStatus show it. statusReceived tells the first answer after loading, shown at once,
 * from later changes, which may be seen to happen.
 */
#include "multiplayer/mp_objects.h"

#include "engine/time.h"
#include "heists/mp_heists.h"
#include "houses/door.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/world_messages.h"
#include "player/interactable_object.h"
#include "world/small_components.h"

namespace game {

// lastChangeTime starts at -1000, so an object that has never changed does not count as new.
bool MPObject::HasJustChanged() const { return Time::Now() - lastChangeTime < 1; }

void MPObjects::OnCreated() {
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
    mpObjects.resize(Count);
    for (int id = 0; id < Count; id++) {
        MPObject &object = mpObjects[static_cast<std::size_t>(id)];
        // Copies only the SharedObject part; the fields that MPObject adds keep their defaults.
        static_cast<SharedObject &>(object) = SharedObjectAt(id);
        object.objectId = id;
    }
}

/// The first status since its piece of the world came in is how it has stood for a while.
void MPObjects::ObjectStatusChanged(int objectId, int status) {
    if (!ValidObject(objectId)) return Log::Warning("The server speaks of shared object {}", objectId);
    MPObject &object = mpObjects[static_cast<std::size_t>(objectId)];
    object.status = status;
    const bool first = !std::exchange(object.statusReceived, true);
    // The first status leaves the time alone, or each piece that loads would seem to have just
    // changed.
    if (!first) object.lastChangeTime = Time::Now();
    ApplyObjectStatus(objectId, first);
}

static void Apply(Door &door, int status, bool instant) {
    enum { Closed = 0, Open = 1, Locked = 2 };
    const bool leadsElsewhere = door.HaveInterior(); // is never seen to stand open
    // Locking shuts the door at once, even for a change that is not instant. Any other status
    // unlocks it before it moves.
    if (status == Locked) {
        if (!leadsElsewhere) door.FastClose();
        door.LockDoor();
    } else {
        door.UnlockDoor();
    }
    if (leadsElsewhere) return;
    // A door that is not active skips the movement too.
    const bool atOnce = instant || !door.IsActiveAndEnabled();
    if (status == Open && !door.IsOpen()) atOnce ? door.FastOpen() : door.OpenDoor();
    if (status == Closed && door.IsOpen()) atOnce ? door.FastClose() : door.CloseDoor();
}

void MPObjects::ApplyObjectStatus(int objectId, bool instant) {
    const MPObject &object = mpObjects.at(static_cast<std::size_t>(objectId));
    SpecialObject *seen = object.specialObject.Get();
    // Without a loaded piece the status just stays in the table.
    if (!seen) return;
    switch (object.type) {
    case MPObjectType::Door:
        if (seen->door) Apply(*seen->door, object.status, instant);
        break;
    case MPObjectType::Interactable:
        if (InteractableObject *thing = seen->interactable.Get())
            thing->TransitionToState(object.status, instant || !thing->IsActiveAndEnabled());
        break;
    case MPObjectType::Other:
        if (MPHeists::Instance) MPHeists::Instance->ElementStatusChanged(object.heistId, object.elementId);
        break;
    }
}

// Pieces of the world come and go

void MPObjects::ObjectLoaded(SpecialObject &object) {
    if (!ValidObject(object.objectId))
        return Log::Warning("{} has no number among shared objects: {}", object.Describe(), object.objectId);
    MPObject &entry = mpObjects[static_cast<std::size_t>(object.objectId)];
    entry.specialObject = object;
    // Cleared before the request, so that its answer counts as the first.
    entry.statusReceived = false;
    Tell(&MPClient::RequestMPObjectStatus, object.objectId);
}

void MPObjects::ObjectUnloaded(SpecialObject &object) {
    if (!ValidObject(object.objectId)) return;
    MPObject &entry = mpObjects[static_cast<std::size_t>(object.objectId)];
    if (entry.specialObject == &object) entry.specialObject = nullptr; // its successor may be here already
}

// Online

const Hears<ObjectStatusListMessage> statuses([](const ObjectStatusListMessage &message) {
    // Numbers beyond the table are dropped here, without the warning that ObjectStatusChanged
    // would log.
    for (const ObjectStatusListMessage::Entry &entry : message.objects)
        if (entry.object < MPObjects::Count) Tell(&MPObjects::ObjectStatusChanged, entry.object, entry.status);
});

}
