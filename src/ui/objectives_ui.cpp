/*
 * Shows what a mission tells the player: a marker, buttons and a text over places in the world,
 * and a timer, notifications, bars and a countdown at places on the screen. The Show methods fill
 * and enable the parts. For what hangs over a place they also start a routine that puts it there
 * again at each step, as the camera moves; the tapped button follows only on request. The Hide
 * methods stop the routine and switch the parts off. Each routine has a handle of its own, so
 * these displays can run side by side. OnStart must have looked up the rectangles before anything
 * is placed.
 */
#include "ui/objectives_ui.h"

#include "core/game_controller.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/hold_to_load.h"
#include "menu/loading_screen.h"
#include "ui/enable.h"
#include "ui/map_ui_manager.h"
#include "ui/stats_ui.h"
#include "ui/world_point.h"
#include "weapons/weaps_manager.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

// The marker's side swings between 24 units and 0.7 of that, 16.8.
constexpr float MarkerSize = 24, MarkerLeast = 0.7f, MarkerTurn = 40; // units, share, degrees a second
constexpr float BoxMargin = 22, BoxHeight = 25, BoxPlace = 90;

bool BigMapShown() { return MapUIManager::Instance && MapUIManager::Instance->BigMapActive(); }

/// The map, the weapons menu and the shop cover the middle of the screen.
bool IsCovered() {
    const WeapsManager &weapons = *WeapsManager::Instance;
    return BigMapShown() || weapons.IsWeapsShopVisible() || weapons.IsWeapsMenuVisible();
}

}

void ObjectivesUI::OnCreated() { Instance = *this; }

void ObjectivesUI::OnStart() {
    // A part not set in the scene gives a null rectangle instead of failing here.
    const auto rectOf = [](const auto &part) { return part ? part->template Get<UiRect>() : nullptr; };
    markerRect = rectOf(objectiveMarker);
    buttonRect = rectOf(buttonImage);
    holdButtonRect = rectOf(holdButtonImage);
    objectiveTextRect = rectOf(objectiveText);
}

/// Whoever stands right over it and looks ahead has it below the screen: then it is shown at the lower edge.
void ObjectivesUI::FollowAtHand(UiRect &rect, Vec3 position) {
    constexpr float AboveEdge = 44, Underfoot = 1; // units: a bar may hang below; metres
    // Positions count from the middle of the canvas, so on one 600 units high the lowest place is
    // 44 - 300 = -256.
    const float lowest = AboveEdge - canvasRect->Size().y / 2;
    if (!PutOver(rect, position, *canvasRect, *uiCamera)) {
        if (Length(Flat(position - uiCamera->Position())) < Underfoot) rect.SetAnchoredPosition({0, lowest});
        return;
    }
    const Vec2 place = rect.AnchoredPosition();
    // Both coordinates shrink by the same factor, which keeps the direction from the middle of the
    // screen. With the lowest place at -256, a point at (100, -512) moves to (50, -256).
    if (place.y < lowest) rect.SetAnchoredPosition(place * (lowest / place.y));
}

// Marker

void ObjectivesUI::ShowObjectiveMarker(Vec3 position, Color colour) {
    markerPosition = position;
    objectiveMarker->color = colour;
    objectiveMarker->SetEnabled(true);
    Stop(markerRoutine);
    Start(markerRoutine, ObjectiveMarkerRoutine());
}

Routine ObjectivesUI::ObjectiveMarkerRoutine() {
    float size = 1, direction = -1;
    while (true) {
        if (PutOver(*markerRect, markerPosition, *canvasRect, *uiCamera)) {
            size += Time::Step * direction;
            // The direction is set by the end that was passed, not just turned round, so a size
            // still outside the range after one step keeps heading back. From 1 to 0.7 takes 0.3
            // seconds. While PutOver fails, pulse and turning both wait.
            if (size < MarkerLeast || size > 1) direction = size > 1 ? -1.0f : 1.0f;
            markerRect->SetSizeDelta(Vec2(MarkerSize * size));
            markerRect->Object().SetLocalRotation(
                markerRect->Object().LocalRotation() * AngleAxis(MarkerTurn * Time::Step, Forward));
        }
        co_await NextStep();
    }
}

void ObjectivesUI::StopObjectiveMarker() {
    Stop(markerRoutine);
    Enable(false, objectiveMarker);
}

// Button to tap

void ObjectivesUI::ShowObjectiveButton(
    Vec3 position, const std::string &text, Color colour, SceneObject *owner, bool follow) {
    // A routine left from an earlier button has to end even if this one does not follow, or it
    // would go on moving the button.
    Stop(buttonRoutine);
    buttonPosition = position;
    buttonInfo->SetText(text);
    buttonImage->color = colour;
    Enable(true, buttonImage, buttonButton, buttonInfo);
    buttonOwner = owner;
    // Placed once at once, since without `follow` no routine does it.
    UpdateButtonLocation(position);
    if (follow) Start(buttonRoutine, ObjectiveButtonRoutine());
}

Routine ObjectivesUI::ObjectiveButtonRoutine() {
    while (true) {
        UpdateButtonLocation(buttonPosition);
        co_await NextStep();
    }
}

void ObjectivesUI::UpdateButtonLocation(Vec3 position) { FollowAtHand(*buttonRect, position); }
bool ObjectivesUI::ObjectiveButtonVisible() const { return buttonImage && buttonImage->IsEnabled(); }

void ObjectivesUI::HideObjectiveButton() {
    Stop(buttonRoutine);
    Enable(false, buttonImage, buttonButton, buttonInfo);
    // Without an owner OnButtonPress reaches nobody.
    buttonOwner = nullptr;
}

void ObjectivesUI::OnButtonPress() {
    if (buttonOwner) buttonOwner->Send("OnButtonPress");
}

// Button to hold

void ObjectivesUI::ShowHoldButton(Vec3 position, const std::string &text, Color colour) {
    Stop(holdButtonRoutine);
    holdButtonPosition = position;
    holdButtonInfo->SetText(text);
    holdButtonImage->color = colour;
    Enable(true, holdButtonImage, holdButtonButton, holdButtonInfo, holdButtonScript);
    // Listeners of an earlier use are dropped here, so a caller has to add his own after this
    // call, not before.
    if (holdButtonScript) holdButtonScript->ClearCompleteListeners();
    Start(holdButtonRoutine, HoldButtonRoutine());
}

Routine ObjectivesUI::HoldButtonRoutine() {
    while (true) {
        FollowAtHand(*holdButtonRect, holdButtonPosition);
        // The two are equal just when the button is in the wrong state: on while covered, or off
        // while the view is free. So parts are switched and the hold is reset only at a change,
        // not at every step.
        if (const bool covered = IsCovered(); holdButtonImage->IsEnabled() == covered) {
            Enable(!covered, holdButtonInfo, holdButtonButton, holdButtonImage);
            if (holdButtonScript) holdButtonScript->ResetHold(); // switched off it would forget whom it helps
        }
        co_await NextStep();
    }
}

void ObjectivesUI::HideHoldButton() {
    Stop(holdButtonRoutine);
    Enable(false, holdButtonImage, holdButtonButton, holdButtonInfo, holdButtonScript);
}

// Text over a place

void ObjectivesUI::ShowObjectiveText(Vec3 position, const std::string &text, float seconds) {
    objectiveTextPosition = position;
    objectiveText->SetText(text);
    objectiveTextTimeLeft = seconds;
    // A running routine takes up the new place, text and time by itself; a second one is not
    // started.
    if (ObjectiveTextActive()) return;
    objectiveText->SetEnabled(true);
    Start(objectiveTextRoutine, ObjectiveTextRoutine());
}

/// No words lie on keys.
void ObjectivesUI::KeepBetweenThumbs() {
    constexpr float Keys = 220; // units at each side
    // On a canvas 1000 wide a text of 200 may have its middle up to 500 - 100 - 220 = 180 from the
    // centre. For a text too wide to fit the result would be negative, so it becomes 0 and the
    // text is centred.
    const float most = std::max(0.0f, (canvasRect->Size().x - objectiveText->PreferredWidth()) / 2 - Keys);
    const Vec2 place = objectiveTextRect->AnchoredPosition();
    // A text whose middle is off the screen stays there; clamping would pull it in from a place
    // out of view.
    const bool seen = std::abs(place.x) < canvasRect->Size().x / 2;
    if (seen) objectiveTextRect->SetAnchoredPosition({Clamp(place.x, -most, most), place.y});
}

Routine ObjectivesUI::ObjectiveTextRoutine() {
    while (true) {
        FollowAtHand(*objectiveTextRect, objectiveTextPosition);
        KeepBetweenThumbs();
        if (const bool covered = IsCovered(); objectiveText->IsEnabled() == covered)
            objectiveText->SetEnabled(!covered);
        // Time runs on while the text is covered. A text shown with 0 seconds never enters this
        // branch and stays until it is hidden. The test comes after the switching above, which
        // would otherwise turn an expired text on again.
        if (objectiveTextTimeLeft > 0) {
            objectiveTextTimeLeft -= Time::Step;
            if (objectiveTextTimeLeft <= 0) HideObjectiveText();
        }
        co_await NextStep();
    }
}

void ObjectivesUI::HideObjectiveText() {
    Stop(objectiveTextRoutine);
    Enable(false, objectiveText);
    objectiveTextTimeLeft = 0;
}

// Asks the routine and not the label, because the label is also off while something covers it.
bool ObjectivesUI::ObjectiveTextActive() const { return objectiveTextRoutine.Running(); }

// Timer, which stands among the statistics

void ObjectivesUI::ShowObjectiveTimer(const std::string &text, Color colour) {
    haveObjectiveTimer = true;
    StatsUI &stats = *StatsUI::Instance;
    stats.objectiveTimerText->SetText(text);
    stats.objectiveTimer->color = colour;
    Enable(true, stats.objectiveTimer, stats.objectiveTimerText);
}

void ObjectivesUI::ObjectiveTimerUpdate(const std::string &text) {
    // Changes the words only; whether the timer shows is up to ShowObjectiveTimer and
    // HideObjectiveTimer.
    StatsUI::Instance->objectiveTimerText->SetText(text);
}

void ObjectivesUI::HideObjectiveTimer() {
    haveObjectiveTimer = false;
    Enable(false, StatsUI::Instance->objectiveTimer, StatsUI::Instance->objectiveTimerText);
}

// Notifications

void ObjectivesUI::ShowNotification(const std::string &title, const std::string &info, float seconds) {
    Enable(true, notification, notificationTitle, notificationInfo);
    notificationTitle->SetText(title);
    notificationInfo->SetText(info);
    // The box takes the wider of the two texts plus a margin. A title alone is 25 high, an info
    // alone has its own height plus 12.5, and both together the info's height plus 25.
    float width = title.empty() ? 0 : notificationTitle->PreferredWidth() + BoxMargin;
    if (!info.empty()) width = std::max(width, notificationInfo->PreferredWidth() + BoxMargin);
    const float height = info.empty()
                             ? (title.empty() ? 0 : BoxHeight)
                             : notificationInfo->PreferredHeight() + (title.empty() ? BoxHeight / 2 : BoxHeight);
    auto &rect = *notification->Get<UiRect>();
    rect.SetSizeDelta({width, height});
    rect.SetAnchoredPosition({0, BoxPlace});
    // With 0 no timer is started here.
    if (seconds == 0) return;
    Stop(notificationRoutine);
    Start(notificationRoutine, NotificationTimer(seconds));
}

/// Its time counts from when one can read it.
Routine ObjectivesUI::NotificationTimer(float seconds) {
    const Ref<LoadingScreen> loading = GameController::Instance->loading;
    // The loading screen may be missing; then the seconds count at once.
    while (loading && loading->IsShown())
        co_await NextFrame();
    co_await Seconds(seconds);
    HideNotification();
}

void ObjectivesUI::HideNotification() {
    Stop(notificationRoutine);
    if (NotificationVisible()) Enable(false, notification, notificationTitle, notificationInfo);
}

bool ObjectivesUI::NotificationVisible() const { return notification && notification->IsEnabled(); }

// Cash bag

void ObjectivesUI::ShowCashLoading(float fill, float steppedFill) {
    const bool covered = BigMapShown();
    // Equal means the wrong state, so the parts are switched only when the big map opens or
    // closes. Switching them on at each call would undo the blinking below.
    if (cashLoading->IsEnabled() == covered) Enable(!covered, cashLoading, cashLoadingEmpty, cashLoadingFull);
    cashLoadingEmpty->fill = fill;
    cashLoadingFull->fill = steppedFill;
    // Only a growing overflow blinks: after 1.05, a fill of 1.055 changes nothing, while 1.07
    // turns the full bar on or off.
    if (fill <= 1 || fill <= lastCashOverflow + 0.01f) return;
    lastCashOverflow = fill; // fuller than full: it blinks
    cashLoadingEmpty->SetEnabled(false);
    cashLoadingFull->SetEnabled(!cashLoadingFull->IsEnabled());
}

void ObjectivesUI::MPShowCashLoading(std::uint8_t percent) {
    // The division by 20 is one of whole numbers and gives the steps: 59 percent fills one bar to
    // 0.59 and the other to 2 * 0.2 = 0.4.
    ShowCashLoading(static_cast<float>(percent) / 100, static_cast<float>(percent / 20) * 0.2f);
}

void ObjectivesUI::HideCashLoading() {
    if (!cashLoading || !cashLoading->IsEnabled()) return;
    Enable(false, cashLoading, cashLoadingEmpty, cashLoadingFull);
    // Lets the next overflow blink from its start instead of from the height of this one.
    lastCashOverflow = 0;
}

void ObjectivesUI::MPHideCashLoading() { HideCashLoading(); }

// Progress bar

void ObjectivesUI::ShowBasicLoading(const std::string &text, Color colour) {
    basicLoadingBar->color = colour.WithAlpha(0.9f);
    basicLoadingText->SetText(text);
    Enable(true, basicLoading, basicLoadingBar, basicLoadingText);
}

void ObjectivesUI::UpdateBasicLoading(float progress) {
    // Clears away a notification only while the progress is beginning; one that appears at 0.05 or
    // later stays beside the bar.
    if (progress > 0 && progress < 0.05f && NotificationVisible()) HideNotification();
    basicLoadingBar->fill = progress;
}

void ObjectivesUI::MPShowBasicLoading(const std::string &text, float progress, Color colour) {
    const bool shown = basicLoading->IsEnabled();
    // Progress of 0 or less is the sign to hide the bar, so no call of its own is needed for that.
    if (progress <= 0) {
        if (shown) HideBasicLoading();
        return;
    }
    // Text and colour are taken when the bar appears. While it stands, later calls only move the
    // fill.
    if (!shown) ShowBasicLoading(text, colour);
    UpdateBasicLoading(progress);
}

void ObjectivesUI::HideBasicLoading() { Enable(false, basicLoading, basicLoadingBar, basicLoadingText); }

// Reach of a throw

void ObjectivesUI::ShowGrenadeDistance(float fill) {
    if (grenadeDistanceFill) grenadeDistanceFill->fill = fill;
    Enable(true, grenadeDistanceBg, grenadeDistanceFill, grenadeDistanceTitle);
}

void ObjectivesUI::HideGrenadeDistance() {
    Enable(false, grenadeDistanceBg, grenadeDistanceFill, grenadeDistanceTitle);
}

// Countdown

void ObjectivesUI::ShowCountdownText(const std::string &text, float seconds, float animationPercent) {
    countdownText->SetText(text);
    countdownText->SetEnabled(true);
    // Starts from nothing, so the label does not flash at full size before the routine makes it
    // grow.
    countdownText->Object().SetLocalScale(Zero);
    Stop(countdownRoutine);
    Start(countdownRoutine, CountdownTextRoutine(seconds, animationPercent));
}

Routine ObjectivesUI::CountdownTextRoutine(float seconds, float animationPercent) {
    float grown = 0;
    while (seconds > 0) {
        seconds -= Time::Delta();
        if (grown < 1) {
            // Despite its name animationPercent works as a time in seconds: with 0.25 the text has
            // its full size after a quarter of a second. This growth is part of `seconds`, not
            // added to it.
            grown += Time::Delta() / animationPercent;
            countdownText->Object().SetLocalScale(One * Clamp01(grown));
        }
        co_await NextFrame();
    }
    countdownText->SetEnabled(false);
}

void ObjectivesUI::HideCountdown() {
    Stop(countdownRoutine);
    Enable(false, countdownText);
}

// Leaves the marker, notification, cash bag and progress bar as they are; those have to be hidden
// by their own methods.
void ObjectivesUI::HideAll() {
    HideObjectiveButton();
    HideObjectiveText();
    HideObjectiveTimer();
    HideHoldButton();
    HideGrenadeDistance();
    HideCountdown();
}

}
