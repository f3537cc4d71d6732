/*
 * Keeps a character's body in step with the part it plays: the player's own body seen from
 * outside, or a teammate run by his AI. ConfigPlayerControlled switches the AI off and subscribes
 * to the player's health, animation and weapon events, whose handlers copy each change onto this
 * body. ConfigPlayerTeammate ends that, wakes the AI and sets up a map icon and a name tag.
 * Portrait and first-person hands may have to wait for OnCharacterGenerated. Getting into and out
 * of a vehicle takes a different course for the player's body, which is the one PlayerController
 * holds as current3RDCharacter.
 */
#include "player/player_3rd_character.h"

#include "appearance/generated_character_assets.h"
#include "appearance/preview_generator.h"
#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/ai_character_map_icon.h"
#include "characters/ai_character_movement.h"
#include "characters/player_teammate_ai.h"
#include "characters/single_player_characters.h"
#include "core/game_colors.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/weapons.h"
#include "core/weapons_catalog.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/random.h"
#include "engine/ui.h"
#include "houses/house_interior_ai.h"
#include "multiplayer/mp_floating_nickname.h"
#include "multiplayer/sync_player_controlled_position.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/fps_hands_rig.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/ragdoll.h"
#include "player/teammate_self_heal.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "vehicles/vehicle_info.h"
#include "weapons/character_weapons.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

namespace game {

void Player3RDCharacter::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    characterAI = Get<AICharacter>();
    teammateAI = Get<PlayerTeammateAI>();
    characterMapIcon = Get<AICharacterMapIcon>();
    if (!preview) preview = Get<GeneratePreview>();
    if (!preview)
        preview = Object().Add<GeneratePreview>([this](GeneratePreview &portrait) { // head and shoulders
            portrait.previewSize = {128, 128};
            portrait.cameraPosition = {0.175f, 1.68f, 0.65f};
            portrait.cameraRotation = {0, 195, 0};
            portrait.useLight = true;
            // Upright as he was made: he may lie or sit, or have lain dead in the life before
            if (const Animator *body = Object().GetBelow<Animator>())
                for (const Ref<SceneObject> &bone : body->bones)
                    if (bone) portrait.posture.push_back({bone, {bone->LocalPosition(), bone->LocalRotation()}});
        });
}

void Player3RDCharacter::OnCreated() {
    characterInfo->OnCharacterVehicleChange.Add(this, &Player3RDCharacter::OnVehicleChange);
}

void Player3RDCharacter::OnStart() {
    if (characterInfo->boneHierarchy) characterHead = (*characterInfo->boneHierarchy)[bone::Head];
    characterInfo->health->OnHealthUpdate.Add(this, &Player3RDCharacter::RefreshNameTag);
}

void Player3RDCharacter::Initialize() {
    RequestPortrait();
    if (syncPosition) syncPosition->SetEnabled(false);
    if (selfHeal) selfHeal->CancelSelfHeal();
}

// Undoes what outlives a single role: the pending portrait, the icon, the tag and the
// subscriptions. The player's events belong to other objects, so without ListenToPlayer(false)
// they would go on driving this body.
void Player3RDCharacter::Dispose() {
    characterInfo->OnCharacterGenerated.Remove(this, &Player3RDCharacter::OnGenerated);
    Tell(&PreviewGenerator::DeletePreview, preview.Get());
    if (characterMapIcon) characterMapIcon->DeleteIcon();
    if (floatingInfo) floatingInfo->SetActive(false);
    ListenToPlayer(false);
    characterInfo->OnCharacterStreamOut.Remove(this, &Player3RDCharacter::OnStreamedOut);
}

// Portrait and hands

void Player3RDCharacter::RequestPortrait() {
    // The portrait stays marked as not ready until OnGenerated says otherwise.
    preview->waitReadyCall = true;
    preview->isReady = false;
    // Removing before adding leaves one subscription however often a portrait is asked for. The
    // queued preview is dropped for the same reason, before it gets its new id and is queued
    // again.
    characterInfo->OnCharacterGenerated.Remove(this, &Player3RDCharacter::OnGenerated);
    characterInfo->OnCharacterGenerated.Add(this, &Player3RDCharacter::OnGenerated);
    PreviewGenerator::Instance->DeletePreview(preview.Get());
    preview->previewId = characterInfo->CharacterID() + PreviewGenerator::characterId;
    PreviewGenerator::Instance->AddForGenerate(preview.Get());
}

// Runs once for each request, as it unsubscribes itself. It releases the portrait and makes up for
// an ApplyHands() that came before the hands mesh existed.
void Player3RDCharacter::OnGenerated() {
    characterInfo->OnCharacterGenerated.Remove(this, &Player3RDCharacter::OnGenerated);
    preview->isReady = true;
    if (handsPending) ApplyHands();
}

/// The first-person hands wear what this body wears.
void Player3RDCharacter::ApplyHands() {
    // Without a mesh the wish is only remembered, and OnGenerated calls this again.
    // ConfigPlayerTeammate clears the flag, so that a body which has passed to the AI in the
    // meantime does not dress the player's hands.
    handsPending = !characterInfo->handsMesh;
    FP_WeaponList &list = *FP_WeaponList::Instance;
    if (handsPending) return;
    const std::vector<int> *codes = characterInfo->generatedData ? &characterInfo->generatedData->data : nullptr;
    // The first generated code selects the hands; a body without codes falls back on its skeleton
    // type.
    list.SetCurrentHandsType(codes && !codes->empty() ? codes->front() : static_cast<int>(characterInfo->skeletonType));
    for (int handSet : {0, 1}) {
        FPSHandsRig *rig = list.GetHands(handSet);
        if (!rig || !rig->skin) continue;
        rig->skin->mesh = characterInfo->handsMesh;
        const SkinnedRenderer *body =
            characterInfo->renderers.empty() ? nullptr : characterInfo->renderers.front().Get();
        if (!body || body->materials.empty()) continue;
        // Texture and dye come from the first material of the body's first renderer, so the hands
        // match what others see.
        rig->skin->OwnMaterial().SetTexture(body->materials.front()->GetTexture());
        rig->skin->OwnMaterial().SetNumber("_Dyed", body->materials.front()->GetNumber("_Dyed"));
    }
}

// Being the player's body

void Player3RDCharacter::ConfigPlayerControlled() {
    // Everything that would move or steer the body by itself is switched off here, since from now
    // on it follows the player.
    Object().SetLayer(layer::Ragdoll);
    if (characterInfo->collider) characterInfo->collider->ToggleCollider(false);
    if (syncPosition) syncPosition->SetEnabled(true);
    if (characterAI) {
        if (characterAI->aiCharacterMovement) characterAI->aiCharacterMovement->ToggleMovement(false);
        characterAI->SetEnabled(false);
        characterAI->SetAutoDisposeBody(false);
    }
    if (selfHeal) selfHeal->CancelSelfHeal();
    if (characterMapIcon) characterMapIcon->DeleteIcon();
    if (floatingInfo) floatingInfo->SetActive(false);
    ApplyHands();
    ListenToPlayer(true);
    // OnStreamedOut respawns a dead character, which is meant for teammates; ConfigPlayerTeammate
    // subscribes it again.
    characterInfo->OnCharacterStreamOut.Remove(this, &Player3RDCharacter::OnStreamedOut);
}

// Unsubscribes first in either case, so calling it twice with true still leaves one subscription
// to each event, and calling it with false needs no earlier true.
void Player3RDCharacter::ListenToPlayer(bool on) {
    CharacterInfo &player = *player::Himself();
    player.health->OnTakeDamage.Remove(this, &Player3RDCharacter::OnPlayerControlledGetHit);
    player.health->OnHealthUpdate.Remove(this, &Player3RDCharacter::CopyHealth);
    player.animations->OnAnimationChange.Remove(this, &Player3RDCharacter::CopyAnimations);
    WeapsManager::Instance->OnWeaponChangeEvent.Remove(this, &Player3RDCharacter::CopyWeapon);
    if (!on) return;
    player.health->OnTakeDamage.Add(this, &Player3RDCharacter::OnPlayerControlledGetHit);
    player.health->OnHealthUpdate.Add(this, &Player3RDCharacter::CopyHealth);
    player.animations->OnAnimationChange.Add(this, &Player3RDCharacter::CopyAnimations);
    WeapsManager::Instance->OnWeaponChangeEvent.Add(this, &Player3RDCharacter::CopyWeapon);
}

void Player3RDCharacter::OnPlayerControlledGetHit(CharacterInfo *) {
    characterInfo->animations->TriggerHit();
    // The damage was dealt to the player's health, not to this body's, so the force of the hit has
    // to be carried over by hand.
    characterInfo->health->lastDamageForce = player::Himself()->health->lastDamageForce;
}

void Player3RDCharacter::CopyAnimations() { characterInfo->animations->CopyStates(*player::Himself()->animations); }

// Copies health and armour, then compares before and after. From 0 to 100 is a revival, which
// hides the body again in first person; from 50 to 0 is a death, which goes on to the fall below;
// from 50 to 30, or from 0 to 0, nothing more happens. Both `before` and `seated` must be read
// ahead of SetHealth, which changes what they are read from.
void Player3RDCharacter::CopyHealth() {
    const CharacterHealth &player = *player::Himself()->health;
    const float before = characterInfo->health->GetHealth();
    const bool seated = characterInfo->InVehicle(); // death takes him off a motorcycle
    const bool throughOwnEyes = PlayerController::Instance->playerCameraState == PlayerCameraState::FirstPerson;
    characterInfo->health->SetHealth(player.GetHealth(), player.GetArmour());
    if (before <= 0 && characterInfo->IsAlive() && throughOwnEyes && !seated) ShowBody(false);
    if (before <= 0 || characterInfo->IsAlive() || seated) return;
    if (throughOwnEyes) ShowBody(true); // that lies there while his head rolls away
    const PlayerPosition &place = *PlayerPosition::Instance;
    // The body is put where the player stands before the ragdoll starts, so that the fall begins
    // at the right place and facing the right way.
    Object().SetPose(place.GetPlayerPosition(true), FromAngles(0, place.GetPlayerRotation(), 0));
    characterInfo->animations->PreStartRagdoll();
    const RagdollController *fall = characterInfo->animations->ragdollController.Get();
    PlayerController::Instance->IgnoreRagdollColliders(fall ? fall->ragdoll.Get() : nullptr, true);
}

void Player3RDCharacter::ShowBody(bool on) {
    Object().SetActive(on);
    if (on)
        characterInfo->CharacterStreamedIn();
    else
        characterInfo->CharacterStreamedOut();
}

/// His head rolls about his own dead body, whose inside would fill the picture.
void Player3RDCharacter::OnLateFrame() {
    constexpr float Near = 0.75f; // metres
    const PlayerController &player = *PlayerController::Instance;
    const bool sees = player.current3RDCharacter == this && !characterInfo->IsAlive() &&
                      player.playerCameraState == PlayerCameraState::FirstPerson;
    // The body is left undrawn as long as one bone is too close to the camera. Squares are
    // compared: a bone 0.7 metres away gives 0.49, which is below 0.5625, and hides it. When
    // `sees` is false the bones are not looked at and the body is drawn, so it comes back by
    // itself after a revival or a change of view.
    Draw(!sees || std::ranges::none_of(characterInfo->boneHierarchy->bones, [&](const Ref<SceneObject> &bone) {
        return bone && SquaredDistance(bone->Position(), player.PlayerCamera->Position()) < Near * Near;
    }));
}

void Player3RDCharacter::Draw(bool on) {
    // Stores the new value and compares it with the old one, so this can be called each frame and
    // touches the renderers only when something changes.
    if (std::exchange(drawn, on) == on) return;
    for (const Ref<SkinnedRenderer> &renderer : characterInfo->renderers)
        if (renderer && renderer->mesh) renderer->SetEnabled(on);
}

// Empty hands count as weapon 0. The dead keep what they held.
void Player3RDCharacter::CopyWeapon() {
    if (!characterInfo->IsAlive() || !characterInfo->weapons) return;
    const WeaponInfo *held = WeapsManager::Instance->CurrentWeapon();
    characterInfo->weapons->SetWeapon(held ? held->weapIndex : 0, false);
    if (held) characterInfo->animations->SetAdditive(AdditiveFlag::Aiming, true);
}

// Being a teammate

void Player3RDCharacter::ConfigPlayerTeammate() {
    Object().SetLayer(layer::Character);
    const bool alive = characterInfo->IsAlive();
    // A dead teammate may be configured too: he gets his icon and tag, but his collider, legs and
    // AI are not woken.
    if (alive && characterInfo->collider) characterInfo->collider->ToggleCollider(true);
    if (characterAI) {
        if (alive && characterAI->aiCharacterMovement) characterAI->aiCharacterMovement->ToggleMovement(true);
        if (alive) characterAI->SetEnabled(true);
        characterAI->SetAutoDisposeBody(false);
    }
    characterInfo->animations->SetAdditive(AdditiveFlag::Crouching, false);
    characterInfo->animations->SetTask(CharacterTask::None);
    if (syncPosition) syncPosition->SetEnabled(false);

    if (characterMapIcon) {
        // The old icon goes first, so that a second call does not leave two on the map.
        characterMapIcon->DeleteIcon();
        characterMapIcon->SetupIcon(player::IsCop() ? GameColors::Instance->copBlue : GameColors::Instance->robberGrey);
        characterMapIcon->UpdateIconStatus();
        // Comes after SetupIcon, as it needs a valid icon id; it turns the grey of a wanted robber
        // to red.
        UpdateWantedIcon();
    }
    SetUpNameTag();
    // This body is no longer the player's, so a put-off ApplyHands() must not run when its mesh
    // arrives.
    handsPending = false;
    ListenToPlayer(false);
    characterInfo->OnCharacterStreamOut.Remove(this, &Player3RDCharacter::OnStreamedOut);
    characterInfo->OnCharacterStreamOut.Add(this, &Player3RDCharacter::OnStreamedOut);
}

// The tag is made once and kept: Dispose and ConfigPlayerControlled only switch it off, and later
// calls refresh the same one.
void Player3RDCharacter::SetUpNameTag() {
    constexpr Color Mate{0.2f, 0.72f, 1}; // enemies have none: one knows a friend at ten metres
    if (!floatingInfo && MultiplayerUI::Instance && MultiplayerUI::Instance->nameTag) {
        SceneObject &tag = MultiplayerUI::Instance->nameTag.Copy(&MultiplayerUI::Instance->Object());
        floatingInfo = tag.Need<MPFloatingNickname>();
        floatingInfo->uiCamera = PlayerController::Instance->UICamera;
        floatingInfo->canvasRect = MultiplayerUI::Instance->myCanvas->Get<UiRect>();
        floatingInfo->UpdateNameTag("");
        floatingInfo->health->color = Mate;
        floatingInfo->SetActive(false);
    }
    // OnStart may have run before there were any bones, so the head is looked up again here.
    if (!characterHead && characterInfo->boneHierarchy) characterHead = (*characterInfo->boneHierarchy)[bone::Head];
    RefreshNameTag();
}

void Player3RDCharacter::RefreshNameTag() {
    if (!floatingInfo) return;
    floatingInfo->UpdateHealth(characterInfo->health->GetHealth());
    floatingInfo->UpdateArmour(characterInfo->health->GetArmour());
    floatingInfo->dead = !characterInfo->IsAlive();
}

// A teammate who died comes back at the next spawn point once his body has been streamed out; a
// living one is left alone.
void Player3RDCharacter::OnStreamedOut() {
    if (!characterInfo->IsAlive())
        SinglePlayerCharacters::Instance->RespawnPlayerCharacter(
            *this, GameManager::Instance->GetNextPlayerSpawn(), false);
}

void Player3RDCharacter::UpdateWantedIcon() {
    // An id of -1 means there is no icon to colour. For cops the colour chosen in
    // ConfigPlayerTeammate stays.
    if (!characterMapIcon || characterMapIcon->IconId == -1) return;
    if (player::Team() == Team::Robbers)
        MapUIManager::Instance->SetMPlayerColor(characterMapIcon->IconId,
            teammateAI && teammateAI->isWanted ? GameColors::Instance->robberRed : GameColors::Instance->robberGrey);
    characterMapIcon->UpdateIconStatus();
}

void Player3RDCharacter::OnTeammateSpawned() {
    if (characterMapIcon) {
        characterMapIcon->IconPositionUpdate(true);
        characterMapIcon->UpdateIconStatus();
    }
    RefreshNameTag();
}

// Sends him after the leader again. TeammateCommand ignores the dead, so he must count as alive by
// the time it is reached.
void Player3RDCharacter::OnRevive() {
    if (characterAI) characterAI->OnRevive();
    if (characterMapIcon) characterMapIcon->UpdateIconStatus();
    TeammateCommand(1);
}

void Player3RDCharacter::TeammateCommand(int command) {
    if (!characterInfo->IsAlive() || !characterAI) return;
    // Comes before aiAggressive is read, so that the order finds a fighter even if he was peaceful
    // until now; if there is still none, the order is dropped.
    characterAI->MakeAggressive(nullptr, characterInfo->weapons ? characterInfo->weapons->CurrentWeaponId() : 0);
    AIAggressive *fighter = characterAI->aiAggressive.Get();
    if (!fighter) return;
    using Objective = AggressiveObjective;
    CharacterInfo &leader = *GameManager::Instance->playerCharacterInfo;
    switch (command) {
    case 1: // follow me
        fighter->alwaysAim = false;
        // The order to follow, given to one who already follows, calls him back to the leader for
        // a while instead of setting the same objective again.
        if (fighter->realObjective() == Objective::FollowTarget) {
            fighter->SetToFallback(leader);
            fighter->SetTemporaryObjective(Objective::FallBack, 5);
        } else {
            fighter->followTarget = leader;
            fighter->ChangeObjective(Objective::FollowTarget);
        }
        break;
    case 2:
        fighter->ChangeObjective(Objective::SeekAndDestroy);
        break; // lead the way
    case 3:    // fall back
        fighter->alwaysAim = false;
        fighter->SetToFallback(leader);
        fighter->ChangeObjective(Objective::FallBack);
        break;
    case 4: { // stay here
        // The place to hold is player::Place(), where the order is given, not where the teammate
        // happens to be.
        const Vec3 here = player::Place();
        // The limit is a squared distance, so 30 means about 5.5 metres. Someone that close is
        // first told to make room.
        if (SquaredDistance(Position(), here) < 30) fighter->ForceMoveAway();
        fighter->SetProtectedArea(here, 2, false, here + GameManager::Instance->Player->ForwardAxis() * 3.0f);
        break;
    }
    default:
        break;
    }
}

// Weapons

void Player3RDCharacter::SelectWeapon(int weapon) {
    // ChooseWeapon() may answer 0, when there is no ammunition for anything.
    if (weapon == -1) weapon = ChooseWeapon();
    if (characterInfo->weapons) characterInfo->weapons->SetWeapon(weapon, false);
    // Told last, so that the fighter finds the new weapon already in hand.
    if (characterAI && characterAI->aiAggressive) characterAI->aiAggressive->WeaponChanged();
}

/// The best kind there is ammunition for, any of that kind.
int Player3RDCharacter::ChooseWeapon() {
    const int team = Number(player::Team());
    const int character = SinglePlayerCharacters::Instance->GetCharacterId(this);
    const auto counts = [&](int weapon) { return PlayerData::Instance->GetWeaponAmmo(weapon, team, character) > 0; };
    const auto pick = [&](std::initializer_list<int> kind) {
        for (int weapon : kind)
            if (counts(weapon)) weaponCandidates.push_back(weapon);
        return weaponCandidates.empty() ? 0 : Random::Shared().Pick(weaponCandidates);
    };
    const bool robber = team == Number(Team::Robbers);
    // Clearing once is enough: the first kind to add a candidate also returns, so the list is
    // still empty whenever the next kind begins.
    weaponCandidates.clear();
    if (const int rifle = pick({10, 11, 12, 15, 19})) return rifle;
    // Weapon 4 ranks with its kind for robbers only; others take it when 5, 6, 7 and 20 are all
    // out of ammunition.
    if (const int machinePistol = robber ? pick({4, 5, 6, 7, 20}) : pick({5, 6, 7, 20})) return machinePistol;
    if (counts(4)) return 4;
    if (const int shotgun = pick({8, 9})) return shotgun;
    // Each side tries one pistol of its own first, 2 for robbers and 1 for the rest; the other
    // side's comes next, on equal terms with 3.
    if (counts(robber ? 2 : 1)) return robber ? 2 : 1;
    if (const int pistol = pick({robber ? 1 : 2, 3})) return pistol;
    // The last resort is anything else in the catalog, whose ids run from 1 to WeaponsCount
    // inclusive. Handcuffs are left out even if they are counted as ammunition.
    for (int weapon = 1; weapon <= WeaponsCatalog::WeaponsCount; ++weapon)
        if (weapon != weapon::Handcuffs && counts(weapon)) weaponCandidates.push_back(weapon);
    return weaponCandidates.empty() ? 0 : Random::Shared().Pick(weaponCandidates);
}

// Vehicles

void Player3RDCharacter::OnVehicleChange(VehicleInfo *vehicle, int seat) {
    if (seat < 0) return;
    const bool players = PlayerController::Instance->current3RDCharacter == this;
    AICharacterMovement *legs = characterAI ? characterAI->aiCharacterMovement.Get() : nullptr;
    // Gives null for no vehicle and for a seat past the end of the list, such as seat 4 where
    // there are four places.
    const auto seatOf = [seat](const VehicleInfo *of) {
        return of && seat < static_cast<int>(of->vehicleCharacters.size())
                   ? of->vehicleCharacters[static_cast<std::size_t>(seat)].Get()
                   : nullptr;
    };
    if (vehicle) {
        VehicleCharacter *place = seatOf(vehicle);
        if (!place) return;
        // Getting out passes no vehicle, so the one he sits in has to be remembered here.
        mountedOn = vehicle;
        // Whatever he was doing on foot ends before he is seated, or he would crouch or go on with
        // another animation in the seat.
        characterInfo->animations->ChangeMovement(MovementState::Idle);
        characterInfo->animations->SetAdditive(AdditiveFlag::Crouching, false);
        characterInfo->animations->PlayOtherAnimation(OtherAnimation::None);
        place->Mount(*characterInfo);
        if (players) {
            // The reverse of being on foot, where the player's body has its collider off and its
            // position synchronised.
            characterInfo->collider->ToggleCollider(true);
            if (syncPosition) syncPosition->SetEnabled(false);
        } else {
            if (characterAI) characterAI->SetEnabled(false);
            if (legs) legs->ToggleMovement(false);
        }
        // A seated body must neither bump into the vehicle around it nor fall out of it.
        characterInfo->collider->SetIgnoreCollisions(true);
        characterInfo->collider->SetIgnoreGravity(true);
        Object().SetActive(true);
        if (players) characterInfo->CharacterStreamedIn();
        return;
    }
    // Takes the vehicle and clears the field in one step, so a second message about getting out
    // finds nothing and returns.
    VehicleCharacter *place = seatOf(std::exchange(mountedOn, nullptr).Get());
    if (!place) return;
    place->Dismount();
    if (players) {
        // Back to the state ConfigPlayerControlled sets up, with the body hidden as for first
        // person.
        characterInfo->collider->ToggleCollider(false);
        if (syncPosition) syncPosition->SetEnabled(true);
        Object().SetActive(false);
        characterInfo->CharacterStreamedOut();
        return;
    }
    // A man who was killed in his seat gets neither his collisions and gravity nor his legs back
    // here.
    if (characterInfo->IsAlive()) {
        characterInfo->collider->SetIgnoreCollisions(false);
        characterInfo->collider->SetIgnoreGravity(false);
        if (legs) legs->ToggleMovement(true);
    }
    if (!characterAI) return;
    characterAI->SetEnabled(true);
    if (Object().IsActive()) // thrown off or shot, he belongs to the world again, and may be left behind there
        ActorsManager::Instance->SpawnActor(*characterAI, Position(), Object().Angles());
}

}
