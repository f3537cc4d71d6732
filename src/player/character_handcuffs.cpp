/*
 * Fastens handcuffs to a character's chest, draws the hands to them by inverse kinematics and
 * offers a cop nearby a button to take them off. Setup must run before the other methods, since
 * the IK controller and the animator are both reached through the cuffed character. Dispose
 * returns the object to the pool for another use. A press on the button arrives as a message:
 * single player frees the character at once, while multiplayer only sends a command to ask for it.
 */
#include "player/character_handcuffs.h"

#include "characters/ai_character.h"
#include "characters/ai_pedestrian.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "engine/animation.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/ik_controller.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/objectives_ui.h"
#include "world/pool_manager.h"

namespace game {

void CharacterHandcuffsV2::OnSetUp() { Receive("OnButtonPress", &CharacterHandcuffsV2::OnButtonPress); }

IKController *CharacterHandcuffsV2::ikController() const {
    return handcuffedCharacter ? handcuffedCharacter->ikController.Get() : nullptr;
}
Animator *CharacterHandcuffsV2::animator() const {
    return handcuffedCharacter && handcuffedCharacter->animations ? handcuffedCharacter->animations->animator.Get()
                                                                  : nullptr;
}

void CharacterHandcuffsV2::Setup(CharacterInfo &character) {
    // Comes first because ikController() and TakeHands find their way through this reference.
    handcuffedCharacter = character;
    Object().SetParent((*character.boneHierarchy)[bone::Chest], false);
    // The pose is relative to the chest bone, so it can be set only after the parent.
    Object().SetLocalPose(handcuffsPos, handcuffsRot);
    // IK is stopped before the hands get new targets and started again only when all four are in
    // place.
    ikController()->DeactivateIK(true);
    TakeHands();
    ikController()->handcuffs = this;
    ikController()->ActivateIK();
    // Activated last, so no frame runs on half-prepared cuffs.
    Object().SetActive(true);
}

void CharacterHandcuffsV2::TakeHands() {
    IKController &ik = *ikController();
    ik.SetIKWeight(IKGoal::RightHand, rightHandIKH.Get(), 1);
    ik.SetIKWeight(IKGoal::LeftHand, leftHandIKH.Get(), 1);
    ik.SetIKWeight(IKHint::RightElbow, rightElbowIKH.Get(), 1);
    ik.SetIKWeight(IKHint::LeftElbow, leftElbowIKH.Get(), 1);
}

void CharacterHandcuffsV2::Dispose() {
    // The character or its IK controller may be gone already; the object still goes back to the
    // pool.
    if (IKController *ik = ikController()) {
        ik->DeactivateIK(true);
        ik->handcuffs = nullptr;
    }
    Object().SetParent(&PoolManager::Instance->Object(), false);
    Object().SetActive(false);
}

void CharacterHandcuffsV2::UpdateHandcuffs() {
    // The right hand speaks for all four targets, because TakeHands sets them together.
    if (ikController()->rightHandIKH != rightHandIKH) TakeHands(); // something else took the hands
    animator()->SetBoneRotation(bone::LeftShoulder, leftShoulderRot);
    animator()->SetBoneRotation(bone::RightShoulder, rightShoulderRot);
}

/// Offers a cop who stands beside to take them off.
void CharacterHandcuffsV2::OnFrame() {
    if (!handcuffedCharacter) return;
    if (handcuffedCharacter->InVehicle() || !handcuffedCharacter->IsAlive() ||
        PlayerController::Instance->IsHandcuffed()) { // perhaps by these
        HideUncuffButton();
        return;
    }
    const bool cop = player::IsCop();
    // For two seconds after a multiplayer request no new offer is made: sent at 10 s, the button
    // can return after 12 s. This gives the command time to take effect.
    if (cop && Time::Now() - lastUncuffTime > 2) {
        // Compares squares to save a root: 0.8 units away gives 0.64 and counts as near.
        if (SquaredDistance(player::Place(), Position()) < 1) {
            if (!uncuffButtonShown) {
                uncuffButtonShown = true;
                ObjectivesUI::Instance->ShowObjectiveButton(
                    Position(), "Uncuff", GameColors::Instance->robberRed, &Object(), false);
            }
            if (ObjectivesUI::Instance->ObjectiveButtonVisible())
                ObjectivesUI::Instance->UpdateButtonLocation(Position());
        } else {
            HideUncuffButton();
        }
    }
    // Something may have switched IK off since Setup; it is started afresh so the hands do not
    // leave the cuffs.
    if (IKController *ik = ikController(); ik && !ik->ikActive) {
        ik->DeactivateIK(true);
        ik->ActivateIK();
    }
}

void CharacterHandcuffsV2::HideUncuffButton() {
    // Only a button shown by this pair is hidden, so other cuffed characters, who run this every
    // frame, do not remove it.
    if (!uncuffButtonShown) return;
    uncuffButtonShown = false;
    Tell(&ObjectivesUI::HideObjectiveButton);
}

void CharacterHandcuffsV2::OnDisabled() { HideUncuffButton(); }

void CharacterHandcuffsV2::OnButtonPress() {
    if (GameController::Instance->isSingleplayer) {
        // Keeps hold of the character, so the steps after the removal do not depend on what the
        // cuffs still refer to.
        const Ref<CharacterInfo> freed = handcuffedCharacter;
        freed->animations->RemoveHandcuffs();
        freed->animations->currentOtherAnimation = OtherAnimation::None;
        // The animation was written straight into its field, so the animator has to be told here.
        freed->animations->UpdateAnimatorParameters();
        if (AICharacter *mind = freed->Get<AICharacter>(); mind && mind->aiPedestrian) {
            mind->MakePedestrian();
            mind->SetAlerted(player::Himself(), false);
        }
    } else if (GameController::Instance->isMultiplayer) {
        // Nothing is unlocked here: the button goes, the command is sent and the wait starts.
        HideUncuffButton();
        MPClient::Instance->SendUncuffCommand(MPClient::Instance->PlayerNumberOf(*handcuffedCharacter));
        lastUncuffTime = Time::Now();
    }
}

}
