/*
 * Keeps the flag and routines of a component and hands switching, destruction and the first run of
 * a routine to Lifecycle. Until object is set, SetEnabled changes just the flag and starting a
 * routine yields an empty handle. The pose getters use object without a test, so a constructor
 * must not call them.
 */
#include "engine/component.h"

#include "engine/lifecycle.h"

namespace engine {

Component::~Component() = default;

std::string Component::Describe() const {
    return object ? fmt::format("{} of {}", TypeName(typeid(*this)), object->Describe()) : TypeName(typeid(*this));
}

void Component::SetEnabled(bool on) {
    if (enabled == on) return;
    enabled = on;
    if (!object) return; // in the constructor
    if (on)
        Lifecycle::SwitchOn(*this);
    else
        Lifecycle::SwitchOff(*this);
}

bool Component::IsActiveAndEnabled() const { return enabled && object && object->inTree; }
void Component::Destroy() { Lifecycle::Doom(*this); }

Vec3 Component::Position() const { return object->Position(); }
Quat Component::Rotation() const { return object->Rotation(); }
Vec3 Component::ForwardAxis() const { return object->ForwardAxis(); }

void Component::Start(RoutineHandle &handle, Routine routine) {
    if (!object || !object->inTree) {
        handle = {};
        return;
    }
    routines.Start(handle, std::move(routine), this);
    Lifecycle::AdvanceRoutinesOf(*this);
}

// The caller gets its handle after AdvanceRoutinesOf has returned; a routine that reads its own
// handle in its first stretch needs the other overload.
RoutineHandle Component::Start(Routine routine) {
    RoutineHandle handle;
    Start(handle, std::move(routine));
    return handle;
}

void Component::StopAllRoutines() { routines.StopAll(); }

void Component::AddReceiver(const char *name, std::function<void(const Message &)> call) {
    receivers.push_back({name, std::move(call)});
}

}
