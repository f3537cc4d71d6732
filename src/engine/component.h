#pragma once

#include "engine/math.h"
#include "engine/message.h"
#include "engine/ref.h"
#include "engine/routine.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

class Animator;
class Collider;
class Scene;
class SceneObject;
struct CapsuleTouch;
struct Contact;
struct PointerEvent;

/// What a component is to the interface, which asks every object of a canvas in every frame.
enum class UiRole : std::uint8_t { None, Rect, Canvas, Group, Control, Clipping, Image, Label };

/// One behaviour of a scene object. Override the hooks that are needed: the others cost nothing.
///
/// Order: set up, created, enabled, start, then step, frame and late frame, then disabled and destroyed.
class Component : public Referable {
public:
    Component() = default;
    virtual ~Component();
    std::string Describe() const override;

    SceneObject &Object() const { return *object; }
    template <class T> T *Get() const; // component of the same object, or none; include engine/object.h

    bool IsEnabled() const { return enabled; } // the component's own flag
    void SetEnabled(bool on);
    bool IsActiveAndEnabled() const; // own flag, object and every parent
    void Destroy();                  // this component only, at the end of the frame

    // The object's place, for short
    Vec3 Position() const;
    Quat Rotation() const;
    Vec3 ForwardAxis() const;

    // Routines end when the object is no longer active or is destroyed, not when only the component is disabled.
    // One started on an inactive object does not run and reads as finished.
    void Start(RoutineHandle &handle, Routine routine); // the handle is stored before the first stretch runs
    RoutineHandle Start(Routine routine);
    void Stop(RoutineHandle &handle) { handle.Stop(); }
    void StopAllRoutines();

    // Hooks. All are public here, so that the test for an override works; override them privately.
    virtual void OnSetUp() {}   // the whole tree has just been built: find neighbours, register on them
    virtual void OnCreated() {} // once, when first active in the tree, also when disabled
    virtual void OnEnabled() {} // every time, inside the call that switches
    virtual void OnStart() {}   // once, before the first step or frame
    virtual void OnStep() {}    // every physics step, before the simulation
    virtual void OnFrame() {}
    virtual void OnLateFrame() {} // after all frames, routines and the animation
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}

    virtual void OnTriggerEnter(Collider &) {} // told to both sides, once for each object
    virtual void OnTriggerStay(Collider &) {}  // every physics step
    virtual void OnTriggerLeave(Collider &) {}
    virtual void OnContactBegin(const Contact &) {}
    virtual void OnContactEnd(Collider &) {}
    virtual void OnCapsuleTouch(const CapsuleTouch &) {} // while the player's capsule on this object moves

    virtual void OnSeen() {} // by any camera, judged by the views
    virtual void OnUnseen() {}
    virtual void OnInverseKinematics(Animator &) {} // once a frame, after the clips
    virtual void OnPlaceChanged() {} // pose, parent or layer were written: for the layer's own parts, to take note only

    virtual void OnPointerDown(PointerEvent &) {}
    virtual void OnPointerDrag(PointerEvent &) {}
    virtual void OnPointerUp(PointerEvent &) {}
    virtual void OnPointerClick(PointerEvent &) {}
    virtual void OnPointerEnter(PointerEvent &) {}
    virtual void OnPointerLeave(PointerEvent &) {} // also when the finger is lifted

    virtual UiRole Role() const { return UiRole::None; }

protected:
    /// Registers a named message, in the constructor or in "set up". The method takes nothing, one value, or an
    /// optional one.
    template <class T> void Receive(const char *name, void (T::*method)()) {
        AddReceiver(name, [this, method](const Message &) { (static_cast<T *>(this)->*method)(); });
    }
    template <class T, class Value> void Receive(const char *name, void (T::*method)(Value)) {
        AddReceiver(name, [this, method](const Message &message) {
            const auto *value = message.Get<std::decay_t<Value>>();
            (static_cast<T *>(this)->*method)(value ? *value : std::decay_t<Value>{}); // no value reads as zero or none
        });
    }
    template <class T, class Value> void Receive(const char *name, void (T::*method)(std::optional<Value>)) {
        AddReceiver(name, [this, method](const Message &message) {
            const auto *value = message.Get<Value>();
            (static_cast<T *>(this)->*method)(value ? std::optional<Value>(*value) : std::nullopt);
        });
    }

private:
    friend class SceneObject;
    friend class Lifecycle;
    struct Receiver {
        std::string name;
        std::function<void(const Message &)> call;
    };
    void AddReceiver(const char *name, std::function<void(const Message &)> call);

    SceneObject *object = nullptr;
    std::uint32_t hooks = 0;  // which ones the class overrides
    int order = 0;            // of its class among others
    std::uint32_t serial = 0; // of all components, in the order in which they were added
    bool enabled = true;
    bool created = false, switchedOn = false, started = false, doomed = false;
    bool waking = false;   // "created" has its turn, "enabled" will have
    bool wasOn = false;    // "enabled" has been called at least once
    bool listed = false;   // among those called every frame
    bool advanced = false; // among those whose routines go on
    bool gone = false;     // about to be deleted
    std::vector<Receiver> receivers;
    RoutineList routines;
};

namespace hook {
enum : std::uint32_t {
    SetUp = 1 << 0,
    Created = 1 << 1,
    Enabled = 1 << 2,
    Start = 1 << 3,
    Step = 1 << 4,
    Frame = 1 << 5,
    LateFrame = 1 << 6,
    Disabled = 1 << 7,
    Destroyed = 1 << 8,
    TriggerEnter = 1 << 9,
    TriggerStay = 1 << 10,
    TriggerLeave = 1 << 11,
    ContactBegin = 1 << 12,
    ContactEnd = 1 << 13,
    CapsuleTouch = 1 << 14,
    Seen = 1 << 15,
    Unseen = 1 << 16,
    InverseKinematics = 1 << 17,
    PointerDown = 1 << 18,
    PointerDrag = 1 << 19,
    PointerUp = 1 << 20,
    PointerClick = 1 << 21,
    PointerEnter = 1 << 22,
    PointerLeave = 1 << 23,
    PlaceChanged = 1 << 24,
    AnyPointer = PointerDown | PointerDrag | PointerUp | PointerClick | PointerEnter | PointerLeave
};

// A class overrides a hook unless `&T::OnX` is accessible and still of the base's type: a private override is not
// accessible.
#define ENGINE_HOOK(name)                                                                                              \
    (requires { requires std::is_same_v<decltype(&T::On##name), decltype(&Component::On##name)>; }                     \
            ? 0u                                                                                                       \
            : std::uint32_t(name))
template <class T> constexpr std::uint32_t OverriddenBy() {
    return ENGINE_HOOK(SetUp) | ENGINE_HOOK(Created) | ENGINE_HOOK(Enabled) | ENGINE_HOOK(Start) | ENGINE_HOOK(Step) |
           ENGINE_HOOK(Frame) | ENGINE_HOOK(LateFrame) | ENGINE_HOOK(Disabled) | ENGINE_HOOK(Destroyed) |
           ENGINE_HOOK(TriggerEnter) | ENGINE_HOOK(TriggerStay) | ENGINE_HOOK(TriggerLeave) |
           ENGINE_HOOK(ContactBegin) | ENGINE_HOOK(ContactEnd) | ENGINE_HOOK(CapsuleTouch) | ENGINE_HOOK(Seen) |
           ENGINE_HOOK(Unseen) | ENGINE_HOOK(InverseKinematics) | ENGINE_HOOK(PointerDown) | ENGINE_HOOK(PointerDrag) |
           ENGINE_HOOK(PointerUp) | ENGINE_HOOK(PointerClick) | ENGINE_HOOK(PointerEnter) | ENGINE_HOOK(PointerLeave) |
           ENGINE_HOOK(PlaceChanged);
}
#undef ENGINE_HOOK
}

}
