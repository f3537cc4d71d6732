/*
 * Takes a safe from a mounted drill to an empty box. SetState gives drill, cash, cover and door
 * the look of each state and reports it to HouseHeists. The trigger methods do the player's part:
 * alone, standing near mounts the drill and later fills his bag bit by bit, and BookCash pays out
 * once he leaves or the safe is empty. Online they send collect requests instead. mountProgress
 * and currentStolenCash carry the unfinished work from step to step.
 */
#include "houses/house_safe.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/items.h"
#include "core/layers.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "heists/heist_props.h"
#include "houses/house_heists.h"
#include "houses/house_object.h"
#include "multiplayer/mp_client.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/interactable_object.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "ui/objectives_ui.h"
#include "weapons/weaps_manager.h"

namespace game {

namespace {

constexpr float OpenYaw = -85, DoorSpeed = 63.75f; // degrees; a second
constexpr float MountSpeed = 0.1f;                 // a second
constexpr float SecondsToEmpty = 30;
constexpr float NoticeInterval = 1, RequestInterval = 1;
constexpr float MeterStep = 0.2f;

bool IsPlayer(const Collider &other) { return GameManager::Instance->Player == &other.Object(); }
bool PlayerHasDrill() { return FP_WeaponList::Instance->HaveDrill() > 0; }

void Show(const Ref<SceneObject> &object, bool on) {
    if (object) object->SetActive(on);
}

/// What others see the player do.
void ShowAtWork(CharacterTask task) {
    const CharacterInfo *player = player::Himself();
    CharacterAnimations *body = player ? player->animations.Get() : nullptr;
    if (body && body->currentTask != task) body->SetTask(task);
}

}

void HouseSafe::SetState(HouseSafeState state) {
    // A swing still running would go on turning the door after the new state has set it.
    if (doorRoutine) EndSwing();
    houseSafeState = state;
    Tell(&HouseHeists::SetHouseSafeState, interiorId, houseObject->objectId, state);
    Object().SetActive(true);
    switch (state) {
    case HouseSafeState::Unavailable:
    case HouseSafeState::Available:
        if (theDrill) theDrill->HideDrill();
        Show(cash, false);
        Show(singleCash, false);
        // Unavailable leaves the cover and the door as they are.
        if (state == HouseSafeState::Unavailable) break;
        if (interactableBlocker) interactableBlocker->UnblockCommands();
        SetDoor(0);
        break;
    case HouseSafeState::Mounted:
    case HouseSafeState::Cracking:
        PlaceDrill(false, state == HouseSafeState::Cracking);
        Show(cash, false);
        Show(singleCash, false);
        OpenBlocker();
        SetDoor(0);
        break;
    case HouseSafeState::Cracked:
        PlaceDrill(true, false);
        Show(cash, true);
        Show(singleCash, false);
        OpenBlocker();
        // If the house is hidden the door cannot swing, so it is put open directly.
        if (IsActiveAndEnabled())
            Start(doorRoutine, OpenDoorRoutine());
        else
            SetDoor(OpenYaw);
        break;
    case HouseSafeState::Stolen:
        PlaceDrill(true, false);
        Show(cash, false);
        Show(singleCash, true);
        OpenBlocker();
        SetDoor(OpenYaw);
        break;
    }
}

void HouseSafe::SetDoor(float yaw) { safeDoor->Object().SetLocalAngles({0, yaw, 0}); }

// The cover is moved to state 1, open, and held there, so that it cannot be shut over a safe that
// is being worked on. SetState releases it when the safe is Available again.
void HouseSafe::OpenBlocker() {
    if (!interactableBlocker) return;
    interactableBlocker->TransitionToState(1, true);
    interactableBlocker->BlockCommands();
}

void HouseSafe::PlaceDrill(bool cracked, bool running) {
    if (!theDrill) return;
    if (drillCrackedLocation) {
        if (cracked)
            theDrill->MoveDrill(drillCrackedLocation->Position(), drillCrackedLocation->Angles());
        else
            theDrill->MoveDrill(drillHomePosition, drillHomeRotation);
    }
    theDrill->ShowDrill();
    if (running)
        theDrill->StartDrill();
    else
        theDrill->StopDrill();
}

// The next state tells the present one: a cover that would go to 1 is still shut. As long as no
// cover has been met, a safe marked as hidden counts as covered.
bool HouseSafe::HiddenByInteractable() const {
    return hiddenByInteractable && (!interactableBlocker || interactableBlocker->NextStateId() == 1);
}

Routine HouseSafe::OpenDoorRoutine() {
    safeDoor->SetDetectCollisions(false);
    while (true) {
        const float yaw = safeDoor->Object().LocalAngles().y;
        // Angles are read back from 0 to 360, so a door turning below 0 comes down from 360. From
        // 0 it passes 359, 358 and so on, stops at 280 or less after 80 degrees, about 1.25
        // seconds, and is then set to -85, which is 275. A door that is open already stops at
        // once.
        if (yaw <= 280 && yaw >= 10) break;
        SetDoor(yaw - DoorSpeed * Time::Step);
        co_await NextStep();
    }
    SetDoor(OpenYaw);
    safeDoor->SetDetectCollisions(true);
}

/// Whatever ends it, the door is solid again.
void HouseSafe::EndSwing() {
    Stop(doorRoutine);
    if (safeDoor) safeDoor->SetDetectCollisions(true);
}

void HouseSafe::OnStart() {
    if (!theDrill) return;
    drillHomePosition = theDrill->Position();
    drillHomeRotation = theDrill->Object().Angles();
}

// Who comes near

void HouseSafe::OnTriggerEnter(Collider &other) {
    if (other.Object().Layer() == layer::InteriorProps) {
        auto *cover = other.Object().Get<InteractableObject>();
        // The desk around the safe is no cover, nor is a drawer that is pulled out towards it later
        if (!cover || (interactableBlocker && interactableBlocker != cover)) return;
        interactableBlocker = cover;
        // SetState may have run before this cover was known, so the cover is opened now. The
        // comparison relies on the states being declared in the order of the robbery.
        if (houseSafeState > HouseSafeState::Available) OpenBlocker();
        return;
    }
    if (!Alone() || !IsPlayer(other)) return;
    safeDoor->SetDetectCollisions(true);
    if (!player::IsCop() && houseSafeState == HouseSafeState::Available && PlayerHasDrill()) mountProgress = 0;
}

void HouseSafe::OnTriggerStay(Collider &other) {
    if (!IsPlayer(other) || player::IsCop() || PlayerController::Instance->IsHandcuffed()) return;
    if (houseSafeState == HouseSafeState::Available) {
        if (!PlayerHasDrill())
            AskForDrill();
        else if (Alone() && player::Lives())
            MountDrill();
        else if (BlockerIsReady())
            RequestCollect();
    } else if (houseSafeState == HouseSafeState::Cracked) {
        if (Alone())
            TakeCash();
        else if (availableCash > 0)
            RequestCollect();
    }
}

void HouseSafe::OnTriggerLeave(Collider &other) {
    if (Alone() && IsPlayer(other)) {
        // The bars go first: HideBars looks at currentStolenCash to see whether the player's task
        // must end, and BookCash sets it to zero.
        HideBars();
        BookCash();
    }
    collectRequested = false;
}

void HouseSafe::OnDisabled() {
    if (houseSafeState == HouseSafeState::Cracked && safeDoor) { // its movement ended with the house's
        EndSwing();
        SetDoor(OpenYaw);
    }
    // A house that has just been built is hidden too, and the bars may be those of another robbery
    if (collectRequested || mountProgress > 0 || currentStolenCash > 0) HideBars();
    collectRequested = false;
    lastCollectRequestTime = 0;
}

void HouseSafe::HideBars() {
    // The exchange stands first so that mountProgress is cleared even when there is no stolen cash
    // to check.
    if (std::exchange(mountProgress, 0.0f) > 0 || currentStolenCash > 0) ShowAtWork(CharacterTask::None);
    Tell(&ObjectivesUI::HideCashLoading);
    Tell(&ObjectivesUI::HideBasicLoading);
}

// Ready means open and at rest: an open cover has 0 as its next state. A safe without a cover is
// always ready.
bool HouseSafe::BlockerIsReady() const {
    return !interactableBlocker || (interactableBlocker->available() && interactableBlocker->NextStateId() == 0 &&
                                       !interactableBlocker->IsCoolDown());
}

void HouseSafe::AskForDrill() {
    if (!BlockerIsReady() || Time::Now() - lastDrillNoticeTime <= NoticeInterval || collectRequested) return;
    lastDrillNoticeTime = Time::Now();
    Tell(&WeapsManager::AskForTool, int(item::Drill));
}

void HouseSafe::MountDrill() {
    ObjectivesUI *screen = ObjectivesUI::Instance.Get();
    // Shutting the cover halfway loses the progress, and mounting starts again from zero.
    if (!BlockerIsReady()) {
        if (std::exchange(mountProgress, 0.0f) > 0) ShowAtWork(CharacterTask::None);
        if (screen) screen->HideBasicLoading();
        SetState(HouseSafeState::Available);
        return;
    }
    if (screen && mountProgress != 0) {
        screen->UpdateBasicLoading(mountProgress);
    } else if (screen) {
        screen->HideNotification();
        screen->UpdateBasicLoading(0);
        screen->ShowBasicLoading("MOUNTING DRILL", GameColors::Instance->robberRed);
    }
    // At 0.1 a second it takes ten seconds to reach 1, whatever the length of a step.
    mountProgress += Time::Step * MountSpeed;
    ShowAtWork(mountProgress < 1 ? CharacterTask::Drilling : CharacterTask::None);
    if (mountProgress < 1) return;
    mountProgress = 0;
    if (screen) screen->HideBasicLoading();
    FP_WeaponList::Instance->UseUpDrill();
    if (screen) screen->ShowNotification("Drill Mounted!", "Please wait for the safe to break!", 6);
    SetState(HouseSafeState::Cracking);
    Tell(&HouseHeists::StartSafeCracking, interiorId, *houseObject);
}

void HouseSafe::TakeCash() {
    if (!player::Lives()) {
        currentStolenCash = 0; // or whoever plays on would carry it away
        return;
    }
    if (availableCash > 0) {
        const auto full = static_cast<float>(cashValue);
        // The whole value takes 30 seconds: 3000 dollars flow at 100 a second, or 2 in a step of
        // 0.02 seconds. The minimum keeps the last step from going below zero.
        const float taken = std::min(availableCash, Time::Step * full / SecondsToEmpty);
        availableCash -= taken;
        currentStolenCash += taken;
        ShowAtWork(availableCash > 0 ? CharacterTask::FillingBag : CharacterTask::None);
        // The rest is written to the house's record too, so that it matches what is left here.
        if (HouseSafeData *record = HouseHeists::Instance->GetSafeData(interiorId, houseObject->objectId))
            record->availableCash = availableCash;
        const float progress = (full - availableCash) / full;
        // The second figure moves in fifths: a progress of 0.47 gives 2 * 0.2 = 0.4.
        Tell(&ObjectivesUI::ShowCashLoading, progress, std::floor(progress / MeterStep) * MeterStep);
    }
    if (availableCash > 0) return;
    SetState(HouseSafeState::Stolen);
    Tell(&ObjectivesUI::HideCashLoading);
    BookCash();
}

// Called for as long as the player stands there. The first request goes out at once, later ones
// after more than a second, until leaving clears collectRequested.
void HouseSafe::RequestCollect() {
    if (collectRequested && Time::Now() - lastCollectRequestTime <= RequestInterval) return;
    collectRequested = true;
    lastCollectRequestTime = Time::Now();
    Tell(&MPClient::SendHouseSafeCollectCommand, interiorId, houseObject->objectId);
}

void HouseSafe::BookCash() {
    // Emptied as it is read, so that no amount is booked twice. Cents are dropped, 1234.7 becoming
    // 1234, and a player who is dead gets nothing for what he had taken.
    const float taken = std::exchange(currentStolenCash, 0.0f);
    if (taken <= 0 || !player::Lives()) return;
    const int dollars = static_cast<int>(taken);
    Tell(&HouseHeists::RecordHouseHeist, interiorId, dollars);
    Tell(&DeathUI::ShowKillReward, Dollars(dollars), GameColors::Instance->heistMoneyColor(), 2.0f);
}

}
