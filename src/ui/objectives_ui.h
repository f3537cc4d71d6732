/*
 * Declares one shared component that holds the widgets laid over the world, with methods to show
 * and hide each kind. A kind has a single set of widgets, so a second call to show it works with
 * the same image, label and stored position as the first. Widgets tied to a place keep a rect, a
 * Vec3 and a routine handle. The routines for the marker, the two buttons and the text take no
 * arguments, so whatever they need has to reach them through these fields.
 */
#pragma once

#include "core/game.h"

namespace game {

// The name is enough for the Ref below, so whoever includes this header does not pull in the hold
// script as well.
class HoldToLoad;

/// Markers, action buttons, notifications and progress bars over the world.
class ObjectivesUI : public Component {
public:
    // Being inline, it is defined right here, and all files that include the header share the one
    // Ref.
    static inline Ref<ObjectivesUI> Instance;

    Ref<Canvas> myCanvas;
    Ref<UiRect> canvasRect;
    Ref<Camera> uiCamera;
    Ref<Image> objectiveMarker;
    Ref<UiRect> markerRect;
    Vec3 markerPosition = Zero;
    Ref<Image> buttonImage;
    Ref<Button> buttonButton;
    Ref<Label> buttonInfo;
    Ref<UiRect> buttonRect;
    Vec3 buttonPosition = Zero;
    Ref<SceneObject> buttonOwner;
    Ref<Image> holdButtonImage;
    Ref<Button> holdButtonButton;
    Ref<Label> holdButtonInfo;
    Ref<HoldToLoad> holdButtonScript;
    Ref<UiRect> holdButtonRect;
    Vec3 holdButtonPosition = Zero;
    Ref<Label> objectiveText;
    Ref<UiRect> objectiveTextRect;
    Vec3 objectiveTextPosition = Zero;
    float objectiveTextTimeLeft = 0;
    bool haveObjectiveTimer = false;
    Ref<Image> notification;
    Ref<Label> notificationTitle, notificationInfo;
    Ref<Image> cashLoading, cashLoadingEmpty, cashLoadingFull;
    float lastCashOverflow = 0;
    Ref<Image> basicLoading, basicLoadingBar;
    Ref<Label> basicLoadingText;
    Ref<Image> grenadeDistanceBg, grenadeDistanceFill;
    Ref<Label> grenadeDistanceTitle, countdownText;
    // One handle for each of the six routines below, so that one can be stopped or restarted
    // without touching the others.
    RoutineHandle markerRoutine, buttonRoutine, holdButtonRoutine, objectiveTextRoutine, notificationRoutine,
        countdownRoutine;

    void ShowObjectiveMarker(Vec3 position, Color colour);
    void StopObjectiveMarker();
    void ShowObjectiveButton(Vec3 position, const std::string &text, Color colour, SceneObject *owner, bool follow);
    void UpdateButtonLocation(Vec3 position);
    void HideObjectiveButton();
    bool ObjectiveButtonVisible() const;
    void OnButtonPress();
    void ShowHoldButton(Vec3 position, const std::string &text, Color colour);
    void HideHoldButton();
    void ShowObjectiveText(Vec3 position, const std::string &text, float seconds);
    void HideObjectiveText();
    bool ObjectiveTextActive() const;
    void ShowObjectiveTimer(const std::string &text, Color colour);
    void ObjectiveTimerUpdate(const std::string &text);
    void HideObjectiveTimer();
    void ShowNotification(const std::string &title, const std::string &info, float seconds);
    void HideNotification();
    bool NotificationVisible() const;
    void ShowCashLoading(float fill, float steppedFill);
    // The percentage comes as a whole number in one byte, whereas ShowCashLoading takes two
    // floats.
    void MPShowCashLoading(std::uint8_t percent);
    void HideCashLoading();
    void MPHideCashLoading();
    void ShowBasicLoading(const std::string &text, Color colour);
    void UpdateBasicLoading(float progress);
    void MPShowBasicLoading(const std::string &text, float progress, Color colour);
    void HideBasicLoading();
    void ShowGrenadeDistance(float fill);
    void HideGrenadeDistance();
    void ShowCountdownText(const std::string &text, float seconds, float animationPercent);
    void HideCountdown();
    void HideAll();

private:
    void OnCreated() override;
    void OnStart() override;
    void FollowAtHand(UiRect &rect, Vec3 position); // what is to be read or pressed
    void KeepBetweenThumbs();
    Routine ObjectiveMarkerRoutine();
    Routine ObjectiveButtonRoutine();
    Routine HoldButtonRoutine();
    Routine ObjectiveTextRoutine();
    Routine NotificationTimer(float seconds);
    Routine CountdownTextRoutine(float seconds, float animationPercent);
};

}
