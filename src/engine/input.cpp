/*
 * Turns SDL events into fingers and tells the controls of the interface what these do. A touch,
 * the left mouse button, the caught mouse and a held key become numbered fingers that pass through
 * FingerDown, FingerMove and FingerUp, so a control needs to know one kind of input. ReadInput
 * handles the waiting events, publishes the mouse's movement for the frame, then lets CatchMouse
 * and HoldOn look for controls that came or went. They share the one State behind Now(). A control
 * that is told of an event may let go of fingers, so callers keep their own pointer to a finger
 * and look at its gone flag before they go on.
 */
#include "engine/input.h"

#include "engine/app.h"
#include "engine/drawing.h"
#include "engine/holders.h"
#include "engine/key_controls.h"
#include "engine/lifecycle.h"
#include "engine/log.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui_frame.h"

#include <SDL2/SDL.h>

namespace engine {

namespace {

// Shared, so that a function which is still telling controls about a finger keeps it alive after a
// handler has dropped it from the list.
struct HeldFinger {
    int id = 0;
    Vec2 position{0, 0}, pressedAt{0, 0};
    Ref<SceneObject> pressed;             // the control it went down on
    Vec2 placeOnPressed{0, 0};            // and where on it
    std::vector<Ref<SceneObject>> inside; // who was told that it came, from the uppermost on
    bool onControl = false, dragging = false;
    bool gone = false; // lifted or let go of, perhaps by a control that was told of it just now
};
using HeldFingerPtr = std::shared_ptr<HeldFinger>;

struct State {
    Holders heldOff;
    std::vector<HeldFingerPtr>
        held; // one that was let go of is not among them, so it counts again only after it was lifted
    std::vector<Input::Finger> fingers;

    // Filled even while input is held off: IsHeld hides them then, and HoldOn can take them up
    // afterwards.
    std::set<std::string> keys;
    std::set<std::string> typed; // of those that are down: they meant a letter
    // The new values gather while events come in; ReadInput moves them over, so what the game
    // reads stays the same for the whole frame.
    Vec2 mouse{0, 0}, mouseMoved{0, 0}, newMouseMoved{0, 0};
    float wheel = 0, newWheel = 0;

    // The desk
    std::vector<Input::KeyFinger> table;
    // A control that keys hold down, with the finger that does it. The finger is lifted when the
    // last of its keys comes up.
    struct Played {
        Ref<SceneObject> control;
        std::vector<std::string> keys;
        int finger;
    };
    std::vector<Played> played;
    std::vector<std::string> mouseControls;
    float pixelsPerCount = 1;
    Ref<SceneObject> mouseControl; // that the moving mouse drags
    bool mouseFreed = false;       // by Esc
    bool elsewhere = false;        // another window has the keys, and the mouse
    bool mouseDown = false;
    bool keysInUse = false; // no finger has touched the screen since
    double nextLook = 0;    // when to look for such a control again
    double nextHold = 0;    // likewise for what held keys could hold
};

State &Now() {
    // Allocated and not deleted, so that it outlives other statics when the program ends.
    static auto &state = *new State;
    return state;
}

// Touches count from 0 and skip numbers in use: one that comes while the mouse button holds 0 gets
// 1. Keys search upward from 100.
constexpr int mouseFinger = 0, lookFinger = 90, firstKeyFinger = 100;

HeldFingerPtr Find(int id) {
    for (const HeldFingerPtr &finger : Now().held)
        if (finger->id == id) return finger;
    return nullptr;
}

Input::Finger Seen(const HeldFinger &finger) {
    return {finger.id, finger.position, finger.pressedAt, finger.onControl};
}

// Fingers() hands out this copy, so it has to be rebuilt after a change to the held fingers or
// their positions.
void ListFingers() {
    State &state = Now();
    state.fingers.clear();
    for (const HeldFingerPtr &finger : state.held)
        state.fingers.push_back(Seen(*finger));
}

bool WentDownOn(const HeldFinger &finger, const SceneObject &control) {
    return finger.pressed && (finger.pressed == &control || finger.pressed->IsBelow(control));
}

// The caller must hold a shared pointer of its own, since the list may have had the last one.
void Drop(HeldFinger &finger) {
    finger.gone = true;
    std::erase_if(Now().held, [&](const HeldFingerPtr &one) { return one.get() == &finger; });
    ListFingers();
}

// In pixels: a screen 1080 high allows 27, one 300 high would allow 7.5 and gets 10.
float LongestClick() { return std::max(10.0f, static_cast<float>(App::ScreenHeight()) * 0.025f); }

/// Tells an object and whoever it lies on, until one of them has used the event.
void Tell(SceneObject *object, SceneObject *end, std::uint32_t hook, void (Component::*method)(PointerEvent &),
    PointerEvent &event) {
    // Reset here because one event may go out twice: FingerUp sends the same one as PointerUp and
    // then as PointerClick.
    event.used = false;
    // The end itself is not told. An inactive object is passed over, but the way up goes on.
    for (; object && object != end && !event.used; object = object->Parent()) {
        if (object->IsActiveInTree())
            Lifecycle::Tell(*object, hook, [&](Component &component) { (component.*method)(event); });
    }
}

PointerEvent EventOf(const HeldFinger &finger, SceneObject *over, Vec2 moved = {0, 0}) {
    PointerEvent event;
    event.finger = finger.id;
    event.position = finger.position;
    event.pressedAt = finger.pressedAt;
    event.moved = moved;
    event.pressed = finger.pressed.Get();
    event.over = over;
    event.dragging = finger.dragging;
    return event;
}

// The nearest object from the touched one upward that listens to some pointer event; null if there
// is none.
SceneObject *ControlAt(SceneObject *touched) {
    while (touched && !Lifecycle::Listens(*touched, hook::AnyPointer))
        touched = touched->Parent();
    return touched;
}

// Takes the event by value, so what one listener sets in it does not reach the next object.
// Parents are not told.
void TellOne(SceneObject &object, std::uint32_t hook, void (Component::*method)(PointerEvent &), PointerEvent event) {
    if (object.IsActiveInTree())
        Lifecycle::Tell(object, hook, [&](Component &component) { (component.*method)(event); });
}

/// Tells whom the finger has left and whom it has reached; none: it was lifted.
void MoveOnto(HeldFinger &finger, SceneObject *touched) {
    std::vector<Ref<SceneObject>> now;
    // Collects the whole chain from the touched object up, because a finger on a button is also
    // inside the panel around it.
    for (SceneObject *object = touched; object; object = object->Parent()) {
        if (Lifecycle::Listens(*object, hook::PointerEnter | hook::PointerLeave)) now.emplace_back(object);
    }
    const std::vector<Ref<SceneObject>> before = std::exchange(finger.inside, now);
    const PointerEvent event = EventOf(finger, touched);
    auto has = [](const auto &list, const Ref<SceneObject> &object) {
        return std::find(list.begin(), list.end(), object) != list.end();
    };
    // Whoever is in both lists hears nothing: from one button to another on the same panel, the
    // buttons are told but the panel is not. Those left are told before those reached.
    for (const Ref<SceneObject> &object : before) {
        if (object && !has(now, object)) TellOne(*object, hook::PointerLeave, &Component::OnPointerLeave, event);
    }
    for (const Ref<SceneObject> &object : now) {
        if (object && !has(before, object)) TellOne(*object, hook::PointerEnter, &Component::OnPointerEnter, event);
    }
}

/// The controls are told that the finger is gone, but not that it clicked.
void LetGo(const HeldFingerPtr &finger) {
    // ReleaseAll and its like walk a copy of the list, and a handler may already have let go of a
    // finger further on in it.
    if (finger->gone) return;
    // Dropped before anybody is told, so handlers no longer find it among the fingers, and letting
    // go of it again does nothing.
    Drop(*finger);
    PointerEvent event = EventOf(*finger, nullptr);
    Tell(finger->pressed.Get(), nullptr, hook::PointerUp, &Component::OnPointerUp, event);
    MoveOnto(*finger, nullptr);
}

/// A control that slides away beneath a resting finger was meant all the same.
bool RestsOnPressed(const HeldFinger &finger, SceneObject *touched) {
    // A finger that went down on nothing, or whose control was destroyed, has no control to ask
    // for its place below.
    if (!finger.pressed) return false;
    if (ControlAt(touched) == finger.pressed) return true;
    // Looks where the spot that was first touched is now. If a list scrolls by 40 pixels under a
    // still finger, another row lies beneath it, but the spot on the old row still leads to that
    // row, so it counts. After dragging, just the place under the finger decides.
    return !finger.dragging &&
           ControlAt(TouchedAt(UiFrame::Of(*finger.pressed).ToScreen(finger.placeOnPressed))) == finger.pressed;
}

/// A scroll area takes the finger over from the row it went down on.
void HandOver(HeldFinger &finger) {
    // A control that listens to dragging itself keeps the finger.
    if (!finger.pressed || Lifecycle::Listens(*finger.pressed, hook::PointerDrag)) return;
    SceneObject *taker = finger.pressed->Parent();
    while (taker && !Lifecycle::Listens(*taker, hook::PointerDrag))
        taker = taker->Parent();
    if (!taker) return;
    // Built before the exchange, so the row's PointerUp still names the row as pressed.
    PointerEvent event = EventOf(finger, nullptr);
    SceneObject *before = std::exchange(finger.pressed, Ref<SceneObject>(taker)).Get();
    // Stops short of the taker, which keeps the finger and gets its own PointerUp later. The row
    // gets no click, as it is no longer the pressed control.
    Tell(before, taker, hook::PointerUp, &Component::OnPointerUp, event);
    // Objects below the taker are told that the finger left; the taker and those above it stay in
    // the list, since the finger is still inside them.
    for (const Ref<SceneObject> &object : std::exchange(finger.inside, {})) {
        if (!object) continue;
        if (object != taker && object->IsBelow(*taker))
            TellOne(*object, hook::PointerLeave, &Component::OnPointerLeave, event);
        else
            finger.inside.push_back(object);
    }
}

}

// Fingers

void Input::HoldOff(const Component &by) {
    // Asked before adding, so just the change from on to off lets go of the fingers. The holder is
    // added before the release, so a handler told of it cannot put down a new finger.
    const bool before = IsEnabled();
    Now().heldOff.Add(by);
    if (before) ReleaseAll();
}

// Takes back this component's hold alone; input stays off while another one lasts.
void Input::Allow(const Component &by) { Now().heldOff.Remove(by); }
bool Input::IsEnabled() { return !Now().heldOff.Any(); }
const std::vector<Input::Finger> &Input::Fingers() { return Now().fingers; }

std::vector<Input::Finger> Input::FingersOn(const SceneObject &control) {
    std::vector<Finger> fingers;
    for (const HeldFingerPtr &finger : Now().held)
        if (WentDownOn(*finger, control)) fingers.push_back(Seen(*finger));
    return fingers;
}

void Input::FingerDown(int id, Vec2 position) {
    FingerUp(id); // in case that its lifting was lost
    // A finger refused here is not listed, so its later moves and its lifting find nothing and do
    // nothing, even if input has come on meanwhile.
    if (!IsEnabled()) return;
    const HeldFingerPtr finger = Now().held.emplace_back(std::make_shared<HeldFinger>());
    SceneObject *touched = TouchedAt(position);
    finger->id = id;
    finger->position = finger->pressedAt = position;
    finger->pressed = ControlAt(touched);
    // Kept in the control's own coordinates, so that RestsOnPressed can find the spot again after
    // the control has moved.
    if (finger->pressed) finger->placeOnPressed = UiFrame::Of(*finger->pressed).FromScreen(position);
    // True for whatever was touched, even if nothing there listens; pressed may then be null.
    finger->onControl = touched != nullptr;
    ListFingers();

    TextInput *typing = TextInput::Focused();
    // A touch anywhere but on the text field ends the typing, before the new control hears of the
    // finger.
    if (typing && finger->pressed != &typing->Object()) typing->Leave();
    MoveOnto(*finger, touched);
    // A handler of PointerEnter may have held input off or released the fingers.
    if (finger->gone) return;
    PointerEvent event = EventOf(*finger, touched);
    Tell(finger->pressed.Get(), nullptr, hook::PointerDown, &Component::OnPointerDown, event);
}

void Input::FingerMove(int id, Vec2 position) {
    const HeldFingerPtr finger = Find(id);
    // A finger that rests sends no drag events, so moved is not zero in those that are sent.
    if (!finger || position == finger->position) return;
    const Vec2 moved = position - finger->position;
    finger->position = position;
    ListFingers();
    SceneObject *touched = TouchedAt(position);
    MoveOnto(*finger, touched);
    if (finger->gone) return;
    // Measured from where it went down, not from the last place, so slow dragging counts too. It
    // stays a drag even if the finger returns.
    if (!finger->dragging && glm::distance(position, finger->pressedAt) > LongestClick()) {
        finger->dragging = true;
        HandOver(*finger);
        if (finger->gone) return;
    }
    // Built after HandOver, so a scroll area gets this first drag and finds itself named as
    // pressed.
    PointerEvent event = EventOf(*finger, touched, moved);
    Tell(finger->pressed.Get(), nullptr, hook::PointerDrag, &Component::OnPointerDrag, event);
}

void Input::FingerUp(int id) {
    const HeldFingerPtr finger = Find(id);
    if (!finger) return;
    SceneObject *touched = TouchedAt(finger->position);
    SceneObject *pressed = finger->pressed.Get();
    // Where dragging has a meaning, whoever dragged has not clicked.
    const bool dragged = finger->dragging && pressed && Lifecycle::Listens(*pressed, hook::PointerDrag);
    // Decided before anybody is told, since a handler of PointerUp may move or hide the control.
    const bool clicks = !dragged && RestsOnPressed(*finger, touched);
    PointerEvent event = EventOf(*finger, touched);
    Drop(*finger);
    Tell(pressed, nullptr, hook::PointerUp, &Component::OnPointerUp, event);
    // Asked again here: the PointerUp just sent may have led somebody to hold input off.
    if (clicks && IsEnabled()) Tell(pressed, nullptr, hook::PointerClick, &Component::OnPointerClick, event);
    MoveOnto(*finger, nullptr);
}

void Input::ReleaseAll() {
    // A copy, because LetGo takes fingers out of the list.
    for (const HeldFingerPtr &finger : std::vector<HeldFingerPtr>(Now().held))
        LetGo(finger);
}

void Input::ReleaseBelow(SceneObject &control) {
    for (const HeldFingerPtr &finger : std::vector<HeldFingerPtr>(Now().held)) {
        if (WentDownOn(*finger, control)) LetGo(finger);
    }
}

// Starts afresh: fingers, holders, key table and mouse controls are dropped, and no control is
// told.
void phase::CloseInput() { Now() = State(); }

void phase::ForgetFingers(SceneObject &object) {
    for (const HeldFingerPtr &finger : std::vector<HeldFingerPtr>(Now().held)) {
        // Just fingers pressed on this very object; those on objects below it are left to
        // ReleaseBelow.
        if (finger->pressed == &object) LetGo(finger);
    }
}

// Keys and mouse

bool Input::KeysInUse() { return Now().keysInUse; }
// While input is off a key reads as not held, though it stays in the set until it comes up.
bool Input::IsHeld(const std::string &key) { return IsEnabled() && Now().keys.contains(key); }
Vec2 Input::MouseMoved() { return IsEnabled() ? Now().mouseMoved : Vec2(0); }
Vec2 Input::MousePosition() { return Now().mouse; }
float Input::Wheel() { return IsEnabled() ? Now().wheel : 0; }

void Input::UseKeys(std::vector<KeyFinger> table) { Now().table = std::move(table); }

void Input::UseMouseFor(std::vector<std::string> controls, float pixelsPerCount) {
    Now().mouseControls = std::move(controls);
    Now().pixelsPerCount = pixelsPerCount;
    // With names given, catching the pointer is left to CatchMouse. Without, there is nothing to
    // drag, so the look finger is lifted and the pointer set free at once.
    if (!Now().mouseControls.empty()) return;
    Now().mouseControl = nullptr;
    FingerUp(lookFinger);
    if (drawing::Window()) SDL_SetRelativeMouseMode(SDL_FALSE);
}

// Finds a point on the screen where a touch would really reach the control. Nothing is returned if
// it has no canvas or if none of the tried points leads to it, so keys do not press what a dialog
// covers.
std::optional<Vec2> PlaceToTouch(const SceneObject &control) {
    const UiFrame frame = UiFrame::Of(control);
    if (!frame.canvas) return std::nullopt;
    const Vec2 screen{App::ScreenWidth(), App::ScreenHeight()};
    // The middle first, then points halfway towards the edges, for controls that are partly
    // covered or partly off the screen. For a size of 200 by 100 these lie at (100, 50), (100,
    // 75), (100, 25), (50, 50) and (150, 50) from its low corner.
    for (Vec2 share : {Vec2(0.5f, 0.5f), Vec2(0.5f, 0.75f), Vec2(0.5f, 0.25f), Vec2(0.25f, 0.5f), Vec2(0.75f, 0.5f)}) {
        const Vec2 place = frame.ToScreen(frame.Low() + share * frame.size);
        if (glm::any(glm::lessThan(place, Vec2(0))) || glm::any(glm::greaterThan(place, screen))) continue;
        const SceneObject *touched = TouchedAt(place);
        if (touched && (touched == &control || touched->IsBelow(control))) return place;
    }
    return std::nullopt;
}

// Searches depth first through the shown canvases for an active object of that name that can be
// touched, and fills in the place. One that is covered does not end the search, so another of the
// same name can still be found.
static SceneObject *ControlNamed(std::string_view name, std::optional<Vec2> &place) {
    SceneObject *found = nullptr;
    auto search = [&](auto &self, SceneObject &object) -> void {
        if (found || !object.IsActive()) return;
        if (object.Name() == name && (place = PlaceToTouch(object))) {
            found = &object;
            return;
        }
        for (SceneObject *child : object.Children())
            self(self, *child);
    };
    for (Canvas *canvas : ShownCanvases())
        search(search, canvas->Object());
    return found;
}

/// Where the keys that are held push the control: several add up, as up and right on a stick.
static Vec2 PushOf(const State::Played &played) {
    Vec2 push{0, 0};
    for (const Input::KeyFinger &entry : Now().table) {
        bool held = std::find(played.keys.begin(), played.keys.end(), entry.key) != played.keys.end();
        if (held && played.control && entry.control == played.control->Name()) push += entry.push;
    }
    // Pushes of (0, 1) and (1, 0) add up to (1, 1), 1.41 long, which is cut to (0.71, 0.71) so
    // that a diagonal is no stronger than a straight push. A shorter one, as (0, 0.5), stays as it
    // is.
    float length = glm::length(push);
    return length > 1 ? push / length : push;
}

static void Push(const State::Played &played) {
    if (!played.control) return;
    const UiFrame frame = UiFrame::Of(*played.control);
    const HeldFingerPtr finger = Find(played.finger);
    // In the control's own directions and counted from where the finger went down, so pushing
    // again does not add up. For a width of 200, a push of (1, 0) goes 100 to the right.
    const Vec2 push = PushOf(played) * frame.size * 0.5f;
    if (finger) Input::FingerMove(played.finger, finger->pressedAt + frame.right * push.x + frame.up * push.y);
}

/// Several keys may hold the same control, as those of a stick.
static void Hold(SceneObject &control, Vec2 place, const std::string &key) {
    // Entries whose finger is gone must be cleared out before this is called, as KeyDown and
    // HoldOn do, because the search uses what Find returns without asking.
    State &state = Now();
    const auto played = std::find_if(state.played.begin(), state.played.end(),
        [&](const State::Played &one) { return Find(one.finger)->pressed == &control; });
    if (played != state.played.end()) {
        played->keys.push_back(key);
        // Pushes with a copy, since handlers may change the list while the finger moves.
        return Push(State::Played(*played));
    }
    int finger = firstKeyFinger;
    while (Find(finger))
        finger++;
    const State::Played added{&control, {key}, finger};
    state.played.push_back(added);
    Input::FingerDown(finger, place);
    Push(added);
}

void Input::KeyDown(const std::string &key) {
    State &state = Now();
    if (!state.keys.insert(key).second) return; // repeated
    // A mouse button counts as a key just while the mouse looks around; otherwise it may be a
    // click.
    if (!StartsWith(key, "Mouse") || state.mouseControl) state.keysInUse = true;
    if (TextInput::Focused() && !StartsWith(key, "Mouse")) {
        // Remembered, so that a letter still down after the field is left does not start to steer
        // something in HoldOn.
        state.typed.insert(key);
        return;
    }
    std::erase_if(state.played, [](const State::Played &played) { return !Find(played.finger); }); // was let go of
    // FollowArrow is asked first, unless the mouse is looking around; a key it takes goes no
    // further.
    if (!state.mouseControl && FollowArrow(key)) return;
    SceneObject *answering = ControlAnswering(key), *framed = key == "Return" ? FramedControl() : nullptr;
    const auto layer = [](const SceneObject &control) { return UiFrame::Of(control).canvas->order; };
    // On equal layers the framed control wins. If a dialog of order 10 answers to Return and the
    // frame is on order 5, the dialog gets the key.
    if (framed && (!answering || layer(*answering) <= layer(*framed))) answering = framed; // not behind a question
    std::optional<Vec2> place = answering ? PlaceToTouch(*answering) : std::nullopt;
    if (place) return Hold(*answering, *place, key);
    // Entries are tried in the table's order until one has a control that can be touched, so one
    // key may serve several controls that are shown in turn.
    for (const KeyFinger &entry : state.table)
        if (SceneObject *control = entry.key == key ? ControlNamed(entry.control, place) : nullptr)
            return Hold(*control, *place, key);
    if (key == "Escape" && state.mouseControl) state.mouseFreed = true; // nothing was left to close
}

void Input::KeyUp(const std::string &key) {
    State &state = Now();
    state.keys.erase(key);
    state.typed.erase(key);
    // Collected first and acted on after the loop, because lifting and pushing tell controls,
    // whose handlers may change the list. With W and D on a stick, releasing D leaves the finger
    // down and pushes it W's way; releasing W too lifts it.
    std::vector<int> lifted;
    std::vector<State::Played> pushed;
    for (State::Played &played : state.played) {
        if (!std::erase(played.keys, key)) continue;
        if (played.keys.empty())
            lifted.push_back(played.finger);
        else
            pushed.push_back(played);
    }
    std::erase_if(state.played, [](const State::Played &played) { return played.keys.empty(); });
    for (int finger : lifted)
        FingerUp(finger);
    for (const State::Played &played : pushed)
        Push(played);
}

/// A key that is still down goes on with what has come instead: the gas pedal for the stick, or the stick again after a
/// dialog. What is tapped counts once.
static void HoldOn() {
    State &state = Now();
    const double now = Time::Precise();
    // Looks at most ten times a second, as it searches the canvases for the held keys.
    if (state.keys.empty() || now < state.nextHold || !Input::IsEnabled() || TextInput::Focused()) return;
    state.nextHold = now + 0.1;
    for (const std::string &key : std::set<std::string>(state.keys)) {
        const auto holds = [&](const State::Played &one) {
            return std::ranges::count(one.keys, key) > 0 && Find(one.finger) && one.control &&
                   PlaceToTouch(*one.control);
        };
        // A key is left alone while it holds a control that can still be touched; once that is
        // covered or gone, the table is searched anew.
        if (state.typed.contains(key) || std::ranges::any_of(state.played, holds)) continue;
        for (const Input::KeyFinger &entry : state.table) {
            std::optional<Vec2> place;
            SceneObject *control = entry.key == key ? ControlNamed(entry.control, place) : nullptr;
            if (!control) continue;
            // Ends the search for this key, so no later entry is tried in its place: a key that is
            // merely still down must not press such a control.
            if (control->GetAbove<Control>()) break;
            for (const State::Played &one : state.played)
                if (const HeldFingerPtr finger = Find(one.finger); finger && std::ranges::count(one.keys, key) > 0)
                    LetGo(finger);
            std::erase_if(state.played, [](const State::Played &one) { return !Find(one.finger); });
            Hold(*control, *place, key);
            break;
        }
    }
}

void Input::MoveMouse(Vec2 pixels) {
    State &state = Now();
    state.mouse += pixels;
    state.newMouseMoved += pixels;
    if (state.mouseControl) state.keysInUse = true; // who looks round by mouse has keys at hand
    // Goes on from the finger's last place, not from the pointer's: 10 pixels at 1.5 per count
    // move it by 15, even beyond the screen's edge.
    if (const HeldFingerPtr finger = Find(lookFinger))
        FingerMove(lookFinger, finger->position + pixels * state.pixelsPerCount);
}

/// While there is something to look around with, the pointer is caught and drags it.
static void CatchMouse() {
    State &state = Now();
    if (state.mouseControls.empty()) return;
    const bool lost =
        state.mouseControl && (state.mouseFreed || state.elsewhere || !state.mouseControl->IsActiveInTree());
    const double now = Time::Precise();
    // A lost control is dealt with at once; the search for a new one waits a tenth of a second
    // between tries.
    if (!lost && now < state.nextLook) return;
    state.nextLook = now + 0.1;

    SceneObject *control = nullptr;
    std::optional<Vec2> place;
    if (Input::IsEnabled()) {
        for (const std::string &name : state.mouseControls) {
            if ((control = ControlNamed(name, place))) break;
        }
    }
    // Who freed the pointer wants it on this screen. After a menu or the map he looks around again.
    if (!control && Input::IsEnabled()) state.mouseFreed = false;
    if (state.mouseFreed || state.elsewhere) control = nullptr;
    // Nothing has changed. If the control is the same but its finger was let go of, as after input
    // was held off, the finger is put down again below.
    if (control == state.mouseControl.Get() && (!control || Find(lookFinger))) return;
    state.mouseControl = control;
    // The mouse changes its role here, so a button held as a finger is lifted first. With
    // mouseDown cleared, its later release goes to KeyUp.
    if (std::exchange(state.mouseDown, false)) Input::FingerUp(mouseFinger);
    Input::FingerUp(lookFinger);
    if (control) Input::FingerDown(lookFinger, *place);
    if (drawing::Window()) SDL_SetRelativeMouseMode(control ? SDL_TRUE : SDL_FALSE);
}

// The machine's events

static Vec2 PixelsOf(int x, int y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(drawing::Window(), &width, &height);
    // Window coordinates count from the top and may differ in scale from the screen's pixels. In a
    // window of 800 by 600 with a screen of 1600 by 1200, (200, 150) becomes (400, 900).
    return {static_cast<float>(x) * static_cast<float>(App::ScreenWidth()) / static_cast<float>(std::max(width, 1)),
        static_cast<float>(App::ScreenHeight()) *
            (1 - static_cast<float>(y) / static_cast<float>(std::max(height, 1)))};
}

/// Real fingers get the lowest free numbers: the first one that touches is 0.
static int NumberOf(SDL_FingerID finger, bool forgets = false) {
    static auto &numbers = *new std::map<SDL_FingerID, int>;
    auto known = numbers.find(finger);
    int number = 0;
    if (known != numbers.end()) {
        number = known->second;
    } else {
        auto taken = [&](const auto &one) { return one.second == number; };
        // Looks at the known touches as well as the held fingers, since one that was refused while
        // input was off still has its number.
        while (Find(number) || std::any_of(numbers.begin(), numbers.end(), taken))
            number++;
        numbers[finger] = number;
    }
    // Forgotten when lifted, so the number is free for the next touch; the caller still gets it
    // for this last event.
    if (forgets) numbers.erase(finger);
    return number;
}

static void TypeKey(const SDL_Keysym &key) {
    TextInput *input = TextInput::Focused();
    if (!input || !Input::IsEnabled()) return;
    switch (key.sym) {
    case SDLK_BACKSPACE:
        input->Erase();
        break;
    case SDLK_DELETE:
        input->EraseNext();
        break;
    case SDLK_LEFT:
        input->MoveCaret(-1);
        break;
    case SDLK_RIGHT:
        input->MoveCaret(1);
        break;
    case SDLK_HOME:
        input->MoveCaret(-100000);
        break;
    case SDLK_END:
        input->MoveCaret(100000);
        break;
    case SDLK_TAB:
        input->FocusNext();
        break;
    case SDLK_ESCAPE:
        input->Leave();
        break;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        input->manyLines ? input->Type("\n") : input->Submit();
        break;
    default:
        break;
    }
}

/// Digits, and letters of another script than ours, go by the key's place.
static std::string KeyName(const SDL_Keysym &key) {
    if (key.sym == SDLK_KP_ENTER) return "Return";
    // The scancodes from 1 to 0 follow one another in that order. Keycodes below 0x80 are ASCII,
    // and those with the mask are keys without a character, such as F1; a Cyrillic letter is
    // neither and gets the name of its place.
    const bool digit = key.scancode >= SDL_SCANCODE_1 && key.scancode <= SDL_SCANCODE_0,
               known = key.sym < 0x80 || key.sym & SDLK_SCANCODE_MASK;
    return known && !digit ? SDL_GetKeyName(key.sym) : SDL_GetScancodeName(key.scancode);
}

static std::string ButtonName(int button) {
    return button == SDL_BUTTON_LEFT     ? "Mouse Left"
           : button == SDL_BUTTON_RIGHT  ? "Mouse Right"
           : button == SDL_BUTTON_MIDDLE ? "Mouse Middle"
                                         : fmt::format("Mouse {}", button);
}

static void PressMouse(const SDL_MouseButtonEvent &button) {
    State &state = Now();
    const bool down = button.type == SDL_MOUSEBUTTONDOWN;
    if (!state.mouseControl) ForgetFrame(PixelsOf(button.x, button.y)); // else he shoots
    // A press is a finger while the pointer is free and a key while it is caught. A release asks
    // mouseDown instead, so it ends what the press began even if the pointer's state has changed.
    if (button.button == SDL_BUTTON_LEFT && (down ? !state.mouseControl : state.mouseDown)) {
        state.mouseDown = down;
        if (!down) return Input::FingerUp(mouseFinger);
        Input::FingerDown(mouseFinger, PixelsOf(button.x, button.y));
        // A click on what it drags catches the freed pointer again.
        const HeldFingerPtr finger = Find(mouseFinger);
        if (!finger || !finger->pressed) return;
        for (const std::string &name : state.mouseControls)
            if (finger->pressed->Name() == name) state.mouseFreed = false;
        return;
    }
    if (down)
        Input::KeyDown(ButtonName(button.button));
    else
        Input::KeyUp(ButtonName(button.button));
}

/// F11, or Alt and Enter.
static bool SwitchesFullScreen(const SDL_Keysym &key) {
    if (key.sym != SDLK_F11 && !(key.sym == SDLK_RETURN && key.mod & KMOD_ALT)) return false;
    const bool full = SDL_GetWindowFlags(drawing::Window()) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    SDL_SetWindowFullscreen(drawing::Window(), full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    return true;
}

static void Handle(const SDL_Event &event) {
    State &state = Now();
    const Vec2 screen(App::ScreenWidth(), App::ScreenHeight());
    switch (event.type) {
    case SDL_QUIT:
        App::Quit();
        break;
    case SDL_WINDOWEVENT:
        if (!App::Options().window) break; // hidden, and as large as its pictures shall be
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
            int width = 0, height = 0;
            // The drawable size is in pixels and can be larger than the window's size on dense
            // displays.
            SDL_GL_GetDrawableSize(drawing::Window(), &width, &height);
            App::SetScreenSize(width, height);
        } else if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
            state.elsewhere = false;
        } else if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
            state.elsewhere = true;
            Input::ReleaseAll(); // first: nobody has clicked
            // The fingers are gone by now, so these keys come up without clicking. KeyUp erases
            // from the set, hence the copy.
            for (const std::string &key : std::set<std::string>(state.keys))
                Input::KeyUp(key);
        }
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        // SDL gives touches as shares from the top: 0.25 on a screen 1080 high becomes 810 from
        // the bottom.
        const Vec2 place(event.tfinger.x * screen.x, (1 - event.tfinger.y) * screen.y);
        const int finger = NumberOf(event.tfinger.fingerId, event.type == SDL_FINGERUP);
        state.keysInUse = false;
        ForgetFrame();
        // A lifted finger is first moved to where it left the screen, so that the click is judged
        // there.
        if (event.type == SDL_FINGERDOWN)
            Input::FingerDown(finger, place);
        else
            Input::FingerMove(finger, place);
        if (event.type == SDL_FINGERUP) Input::FingerUp(finger);
        break;
    }
    case SDL_MOUSEMOTION:
        // SDL also reports touches as mouse events; without this check they would count twice.
        if (event.motion.which == SDL_TOUCH_MOUSEID) break;
        Input::MoveMouse(Vec2(event.motion.xrel, -event.motion.yrel));
        // Set from the event itself, in place of the sum that MoveMouse has just made.
        state.mouse = PixelsOf(event.motion.x, event.motion.y);
        if (state.mouseDown) Input::FingerMove(mouseFinger, state.mouse);
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.which != SDL_TOUCH_MOUSEID) PressMouse(event.button);
        break;
    case SDL_MOUSEWHEEL:
        state.newWheel += event.wheel.preciseY;
        break;
    case SDL_KEYDOWN:
        if (event.key.repeat == 0 && SwitchesFullScreen(event.key.keysym)) break;
        // KeyDown comes first, while the field still has the focus: an Enter that submits the text
        // counts as typed and presses nothing. Repeats skip it but reach TypeKey, so a held
        // Backspace goes on erasing.
        if (event.key.repeat == 0) Input::KeyDown(KeyName(event.key.keysym));
        TypeKey(event.key.keysym);
        break;
    case SDL_KEYUP:
        Input::KeyUp(KeyName(event.key.keysym));
        break;
    case SDL_TEXTINPUT:
        if (TextInput *input = TextInput::Focused(); input && Input::IsEnabled()) input->Type(event.text.text);
        break;
    default:
        break;
    }
}

void phase::ReadInput() {
    State &state = Now();
    if (drawing::Window()) {
        SDL_Event event;
        while (SDL_PollEvent(&event))
            Handle(event);
    }
    // Taken after the events, and the gathering starts again from zero, so a frame without
    // movement reads as none.
    state.mouseMoved = std::exchange(state.newMouseMoved, {0, 0});
    state.wheel = std::exchange(state.newWheel, 0);
    CatchMouse();
    HoldOn();
}

}
