/*
 * Steps an object through its list of states, either at once or with a coroutine that blends
 * position and rotation frame by frame. TransitionToState picks the target and clears isAvailable;
 * whichever way the change ends, isAvailable is set again and Apply then writes the exact target
 * values. Disabling the object midway completes the change on the spot, so it does not stay
 * between two states.
 */
#include "player/interactable_object.h"

#include "engine/physics.h"
#include "engine/time.h"

namespace game {

void InteractableObject::OnSetUp() {
    if (!objCollider) objCollider = Get<Collider>();
}

// Wraps round: with three states, index 2 leads to 0. An empty list gives 0 too, which
// TransitionToState rejects as out of range.
int InteractableObject::NextStateId() const {
    return currentStateIndex + 1 < static_cast<int>(states.size()) ? currentStateIndex + 1 : 0;
}
std::string InteractableObject::NextTransitionName() const {
    return currentState ? currentState->transitionName : std::string();
}

bool InteractableObject::IsCoolDown() const { return Time::Now() - lastCommandTime <= 2; }
void InteractableObject::CoolDown() { lastCommandTime = Time::Now(); }
// With the stamp in the future the difference in IsCoolDown() is negative, so it holds until
// UnblockCommands() or CoolDown() overwrites the stamp, or 6002 has passed.
void InteractableObject::BlockCommands() { lastCommandTime = Time::Now() + 6000; }

void InteractableObject::TransitionToState(int index, bool instant) {
    if (index < 0 || index >= static_cast<int>(states.size())) return;
    previousState = currentState;
    currentState = &states[static_cast<std::size_t>(index)];
    currentStateIndex = index;
    isAvailable = false;
    transitionRoutine.Stop();
    if (!instant && IsActiveAndEnabled() && previousState && previousState != currentState &&
        currentState->transitionSpeed != 0) {
        Start(transitionRoutine, Move());
        return;
    }
    isAvailable = true; // first: the state may switch the object off, which would end a transition
    Apply(*currentState);
}

void InteractableObject::Apply(const StateInfo &state) {
    if (state.transitionType & transition::Move) Object().SetLocalPosition(state.position);
    if (state.transitionType & transition::Rotate) Object().SetLocalAngles(state.rotation);
    if (state.transitionType & transition::Hide) Object().SetActive(!state.objectHidden);
    if (state.transitionType & transition::Message && state.messageReceiver)
        state.messageReceiver->Send("OnInteractableSelected");
}

Routine InteractableObject::Move() {
    if (currentState->transitionType & (transition::Move | transition::Rotate)) Slides(*this);
    // A state that only hides has nothing to blend and goes straight to Apply.
    for (float progress = 0; currentState->transitionType != transition::Hide;) {
        progress += Time::Delta() * currentState->transitionSpeed;
        if (progress >= 1) break;
        if (currentState->transitionType & transition::Move)
            Object().SetLocalPosition(Lerp(previousState->position, currentState->position, progress));
        if (currentState->transitionType & transition::Rotate)
            Object().SetLocalRotation(
                Slerp(FromAngles(previousState->rotation), FromAngles(currentState->rotation), progress));
        co_await NextFrame();
    }
    isAvailable = true;
    Apply(*currentState);
}

void InteractableObject::OnDisabled() {
    if (isAvailable || !currentState) return;
    transitionRoutine.Stop();
    isAvailable = true;
    Apply(*currentState);
}

}
