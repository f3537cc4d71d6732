/*
 * Runs a button that acts once it has been held long enough. A press clears the old hold, freezes
 * the surrounding list and, if the item is wanted, starts filling the bar: alone by a local
 * routine, online by percentages the server sends after a start request. Both ways end in
 * Complete, which resets before it acts. Letting go, moving off or being disabled leads to
 * ResetHold, the one place that ends a hold and tells the server to stop.
 */
#include "menu/hold_to_load.h"

#include "core/game_controller.h"
#include "engine/app.h"
#include "engine/input.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/server_commands.h"
#include "weapons/weaps_manager.h"

#include <algorithm>

namespace game {

namespace {

constexpr float StartPause = 3, StartDelay = 2; // seconds

bool MenuVisible() { return WeapsManager::Instance && WeapsManager::Instance->IsWeapsMenuVisible(); }

}

void HoldToLoad::OnCreated() {
    if (!scrollRect) return;
    savedHorizontal = scrollRect->horizontal;
    savedVertical = scrollRect->vertical;
}

void HoldToLoad::OnPointerDown(PointerEvent &) {
    if (!holding) BeginHold(); // else by another finger
}

void HoldToLoad::OnPointerDrag(PointerEvent &event) {
    event.used = true; // else the list takes a rolling finger over
    if (holding && !IsHeld()) ResetHold();
}

void HoldToLoad::OnPointerUp(PointerEvent &) {
    if (holding && !IsHeld()) ResetHold();
}

/// A thumb rolls, and the button may slide away beneath it while one looks round: only who moves off it lets go.
bool HoldToLoad::IsHeld() const {
    // On a screen 1080 high a finger may stray just under 108 from where it pressed; farther off
    // it still counts while over the button. One such finger is enough.
    const float far = static_cast<float>(App::ScreenHeight()) * 0.1f;
    return std::ranges::any_of(Input::FingersOn(Object()), [&](const Input::Finger &finger) {
        return glm::distance(finger.position, finger.pressedAt) < far || Get<UiRect>()->ContainsScreen(finger.position);
    });
}

// Listeners go too, so whoever waits for a completion must add itself again after each disabling.
void HoldToLoad::OnDisabled() {
    ResetHold();
    delayedStartRoutine = {};
    ClearCompleteListeners();
}

void HoldToLoad::LetScroll(bool on) {
    if (!scrollRect) return;
    // Gives back only the directions the list had at creation, so one that scrolled just
    // vertically doesn't start to move sideways.
    scrollRect->horizontal = on && savedHorizontal;
    scrollRect->vertical = on && savedVertical;
}

void HoldToLoad::ResetHold() {
    holding = false;
    LetScroll(true);
    Stop(holdRoutine);
    heldTime = 0;
    if (holdInfo) holdInfo->SetActive(false);
    if (holdLoadingBar) holdLoadingBar->fill = 0;
    // The flag lets a stop follow only a start that was really sent; a hold still waiting for its
    // delayed request ends without a word to the server.
    if (Online() && startRequestSent) MPClient::Instance->SendOtherLoadingStopRequest(static_cast<int>(eventType));
    startRequestSent = false;
}

void HoldToLoad::BeginHold() {
    // Must come before holding is set, as it clears that flag and lets the list scroll again.
    ResetHold();
    holding = true;
    LetScroll(false);
    if (!IsWanted()) return;
    if (Alone()) {
        Start(holdRoutine, HoldRoutine());
    } else if (Online()) {
        // Presses in quick succession share one delayed request. After a press at 10 s sends one,
        // a press at 11 s falls under the 3 s pause and waits till 13 s; another at 12 s starts no
        // second wait and is served by the first if still held.
        if (Time::Now() - lastStartRequestTime >= StartPause)
            RequestStart();
        else if (!delayedStartRoutine)
            Start(delayedStartRoutine, DelayedStartRequest());
        lastStartRequestTime = Time::Now();
    }
    if (holdInfo) holdInfo->SetActive(true);
}

bool HoldToLoad::IsWanted() const {
    switch (eventType) {
    case Action::Armour:
        return WeapsManager::Instance->NeedArmour();
    case Action::MedKit:
        return WeapsManager::Instance->NeedMedKit();
    case Action::Revive:
    case Action::Drugs:
        return true;
    }
    return false;
}

Routine HoldToLoad::HoldRoutine() {
    while (heldTime < holdTime) {
        heldTime += Time::Delta();
        if (holdLoadingBar) holdLoadingBar->fill = heldTime / holdTime;
        co_await NextFrame();
    }
    Complete(false);
}

void HoldToLoad::Complete(bool online) {
    // Resetting stops the routine that may be running this, so the action comes from copies.
    const Event<> listeners = OnLoadingComplete;
    ResetHold();
    WeapsManager *weapons = WeapsManager::Instance.Get();
    switch (eventType) {
    case Action::Revive:
        if (online)
            MPClient::Instance->ReviveLoadingComplete();
        else if (listeners.Empty())
            Log::Info("OnLoadingComplete is null");
        else
            listeners();
        return;
    case Action::Armour:
        weapons->UseArmour();
        break;
    case Action::MedKit:
        weapons->UseMedKit();
        break;
    case Action::Drugs:
        weapons->UseDrugs();
        break;
    }
    weapons->HideWeapsMenu();
}

// Online

void HoldToLoad::RequestStart() {
    MPClient::Instance->SetCurrentHoldToLoadScript(this);
    MPClient::Instance->SendOtherLoadingStartRequest(static_cast<int>(eventType));
    startRequestSent = true;
}

Routine HoldToLoad::DelayedStartRequest() {
    co_await Seconds(StartDelay);
    if (!holding || (scrollRect && !MenuVisible())) co_return;
    lastStartRequestTime = Time::Now();
    RequestStart();
}

// The larger value wins, so a bar at 0.5 stays there when 0.4 arrives late; 1 completes the hold.
void HoldToLoad::Multiplayer_HoldLoading(float progress) {
    if (!MenuVisible() && scrollRect)
        ResetHold();
    else if (progress >= 1)
        Complete(true);
    else if (holdLoadingBar)
        holdLoadingBar->fill = std::max(holdLoadingBar->fill, progress);
}

void HoldToLoad::ClearCompleteListeners() {
    if (!OnLoadingComplete.Empty()) Log::Info("Cleared Listeners");
    OnLoadingComplete.Clear();
}

const Obeys otherHolds(server_command::OtherHolds, [](int, int percent) {
    if (HoldToLoad *held = Client().currentHoldToLoad.Get())
        held->Multiplayer_HoldLoading(static_cast<float>(percent) / 100);
});

}
