#pragma once

#include "core/game.h"

namespace game {

class InteractableObject;

/// A volume in which the object under the player's gaze offers its action.
class InteractArea : public Component {
public:
    std::vector<Ref<InteractableObject>> interactableObjects;
    bool playerInside = false;
    float lastScanTime = 0;
    Ref<InteractableObject> target;
    bool buttonShown = false;
    std::string shownName; // on the button

    void PlayerEnteredArea();
    void PlayerExitedArea();
    void OnButtonPress();
    void ShowButton(Vec3 position, const std::string &label);
    void HideButton();

private:
    void OnSetUp() override;
    void OnFrame() override;
    void OnDisabled() override;
    void Scan();
    bool MayUse(const InteractableObject &object) const;
};

class AutoInteractArea : public Component {};

/// Tells its owner what enters and leaves.
class CustomTrigger : public Component {
public:
    bool triggerEnabled = true;
    Ref<SceneObject> owner;
    bool sendInfo = false;

private:
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
    void Tell(const char *message, Collider &other);
};

}
