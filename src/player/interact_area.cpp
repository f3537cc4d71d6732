/*
 * Offers the player a button for the interactable object he looks at while he is inside the area.
 * Entering switches the frame work on; a scan at intervals picks the target, and each frame shows
 * or hides the button to match. A press changes the object's state or asks the server to. The
 * trigger at the end is separate and reports to its owner what enters and leaves.
 */
#include "player/interact_area.h"

#include "core/game_controller.h"
#include "core/layers.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "player/interactable_object.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/objectives_ui.h"
#include "world/small_components.h"

namespace game {

namespace {

constexpr float ScanInterval = 0.25f, LookDistance = 10;
constexpr Color ActionColour{2.07f, 0, 0.22f, 0.7f};

}

void InteractArea::OnSetUp() { Receive("OnButtonPress", &InteractArea::OnButtonPress); }

void InteractArea::PlayerEnteredArea() { playerInside = true; }

void InteractArea::PlayerExitedArea() {
    // Does nothing if he is already out, so leaving and then being disabled is harmless.
    if (!std::exchange(playerInside, false) || !target) return;
    target = nullptr;
    Tell(&ObjectivesUI::HideObjectiveButton);
    HideButton();
}

void InteractArea::OnDisabled() { PlayerExitedArea(); }

void InteractArea::OnFrame() {
    if (!playerInside) return;
    if (Time::Now() - lastScanTime > ScanInterval) Scan();
    // Checked each frame, because the target may become unavailable between two scans.
    if (target && target->available() && !target->IsCoolDown()) {
        if (!ObjectivesUI::Instance->ObjectiveButtonVisible() && !target->NextTransitionName().empty() &&
            MayUse(*target))
            ShowButton(target->objCollider->Bounds().Centre(), target->NextTransitionName());
        return;
    }
    HideButton();
}

/// Finds the object that the player looks at.
void InteractArea::Scan() {
    lastScanTime = Time::Now();
    // With nothing in view the target stays empty, and OnFrame then hides the button.
    const Ref<InteractableObject> before = std::exchange(target, nullptr);
    const Camera &view = *PlayerController::Instance->PlayerCamera;
    const Hit hit = Physics::Ray(view.Position(), view.ForwardAxis(), LookDistance,
        SeenLayers & ~Bit(layer::PlayerPosition)); // his own marker is in the way when he looks down
    if (!hit) return;
    for (const Ref<InteractableObject> &object : interactableObjects) {
        if (!object || &object->Object() != &hit.Object()) continue;
        if (object->available() && !object->IsCoolDown()) target = object;
        // Same object, same label: the button stays. After another label it is hidden here and
        // shown anew in the same frame.
        if (!target || target != before || target->NextTransitionName() != shownName)
            HideButton(); // else a finger may lie on it
        return;
    }
}

bool InteractArea::MayUse(const InteractableObject &object) const {
    const bool cop = player::IsCop();
    if (cop ? !object.availableForCops : !object.availableForRobbers) return false;
    // With heists disabled, robbers online lose the objects that are theirs alone.
    if (Online() && !cop && !object.availableForCops &&
        MPClient::Instance->serverInfo.heistsMode == HeistsMode::Disabled)
        return false;
    // In handcuffs he may still use what is open to cops as well.
    return !PlayerController::Instance->IsHandcuffed() || object.availableForCops;
}

void InteractArea::ShowButton(Vec3 position, const std::string &label) {
    ObjectivesUI::Instance->ShowObjectiveButton(position, label, ActionColour, &Object(), true);
    shownName = label;
    buttonShown = true;
}

void InteractArea::HideButton() {
    // Only a button shown by this area is taken away.
    if (std::exchange(buttonShown, false)) Tell(&ObjectivesUI::HideObjectiveButton);
}

void InteractArea::OnButtonPress() {
    if (!target) return;
    if (Online() && target->specialObject) {
        if (target->IsCoolDown()) return;
        MPClient::Instance->SendInteractableCommand(
            target->specialObject->objectId, target->NextStateId()); // the answer moves it
    } else {
        target->ChangeState(false);
    }
    // A second press finds no target until the next scan picks one.
    target = nullptr;
    HideButton();
}

// Custom trigger

void CustomTrigger::OnTriggerEnter(Collider &other) { Tell("OnCustomTriggerEnter", other); }
void CustomTrigger::OnTriggerLeave(Collider &other) { Tell("OnCustomTriggerExit", other); }

// Within the class this name hides the free Tell used above.
void CustomTrigger::Tell(const char *message, Collider &other) {
    if (!triggerEnabled || !owner) return;
    // The order matters to the owner: first who touched the trigger, then, with sendInfo, this
    // object and its children.
    std::vector<Ref<SceneObject>> objects{other.Object()};
    if (sendInfo) {
        objects.emplace_back(Object());
        for (SceneObject *child : Object().Children())
            objects.emplace_back(child);
    }
    owner->Send(message, objects);
}

}
