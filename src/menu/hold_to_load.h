#pragma once

#include "core/game.h"

namespace game {

/// A button that must be held until its bar has filled. Online, the server fills it.
class HoldToLoad : public Component {
public:
    enum class Action : int { Armour = 1, MedKit = 2, Revive = 3, Drugs = 4 };

    Action eventType = Action::Armour;
    float holdTime = 5; // seconds
    Ref<SceneObject> holdInfo;
    Ref<Image> holdLoadingBar;
    Ref<ScrollArea> scrollRect; // the list it lies in; stands still meanwhile
    bool savedHorizontal = false, savedVertical = false, holding = false;
    float heldTime = 0;
    RoutineHandle holdRoutine, delayedStartRoutine;
    Event<> OnLoadingComplete; // of a revival
    float lastStartRequestTime = 0;
    bool startRequestSent = false;

    void BeginHold();
    void ResetHold();
    void ClearCompleteListeners();
    void Multiplayer_HoldLoading(float progress);

private:
    void OnCreated() override;
    void OnDisabled() override;
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerDrag(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    bool IsHeld() const;
    Routine HoldRoutine();
    Routine DelayedStartRequest();
    void RequestStart();
    bool IsWanted() const;
    void Complete(bool online);
    void LetScroll(bool on);
};

}
