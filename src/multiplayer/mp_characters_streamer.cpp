/*
 * Decides which connected players have a character here, and which of those are shown.
 * SyncCharactersWithPlayersList deletes and creates them, hidden at first. OnStep then looks at
 * one per step through streamCursor, renewing its looks, seating it in its car and showing or
 * hiding it by distance, before MoveAll moves the characters. Shown ones get a solid body when
 * near, and an offer to revive when their player waits for it. OnLateFrame places names and map
 * icons. The distance limits are squared, and OnStart squares streamDistance, so it must run
 * before the first step.
 */
#include "multiplayer/mp_characters_streamer.h"

#include "appearance/characters_manager.h"
#include "core/game_colors.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_client_positions_update.h"
#include "multiplayer/mp_floating_nickname.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/multiplayer.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "vehicles/vehicle_info.h"
#include "weapons/character_weapons.h"

#include <algorithm>
#include <limits>

namespace game {

namespace {

constexpr float SolidWithin = 2500;                   // squared metres: bodies that can be bumped into
constexpr float PauseAfterRevival = 15;               // seconds
constexpr float ReviveHeight = 0.7f;                  // of the way from the feet to the head
constexpr float TextShows = 3, NotificationShows = 4; // seconds

MPPlayersList &Players() { return *MPClient::Instance->playersList; }
MPPlayerData &PlayerOf(const MPCharacterIdentity &character) { return Players().GetPlayerData(character.owner); }
// Without a player, distances are measured from the origin.
Vec3 Here() { return PlayerPosition::Instance ? player::Place() : Zero; }
bool IsSpawned() { return Multiplayer::Instance && Multiplayer::Instance->isSpawned; }
bool OnFoot() { return PlayerController::Instance && PlayerController::Instance->playerState == PlayerState::OnFoot; }
Color RobberRed() { return GameColors::Instance->robberRed; }

bool HasMedKit() {
    const PlayerData *progress = PlayerData::Instance.Get();
    return progress && progress->playerWeapons && progress->playerWeapons->HaveMedKit() > 0;
}

/// With a place of this life: where he has died he does not stand up again.
bool SpawnedThere(MPPlayerData &player) {
    return player.mpPlayerInfo && player.mpPlayerInfo->isSpawned == 1 && player.newestPosition().lastUpdate > 0;
}

}

void MPCharactersStreamer::OnCreated() { Instance = this; }

void MPCharactersStreamer::OnStart() {
    MPClient::Instance->charactersStreamer = this;
    streamDistance *= streamDistance;
    // The share of positionsUpdateRate that one step covers: 0.02 seconds against 0.1 gives 0.2.
    // MoveOne passes it to AdvancePosition.
    positionStep = Time::Step / MPClientPositionsUpdate::positionsUpdateRate;
    SyncCharactersWithPlayersList(true);
}

void MPCharactersStreamer::OnStep() {
    // Streaming comes first so that a character shown now is already moved in the same step.
    StreamNext();
    MoveAll();
}

// Who has a character

void MPCharactersStreamer::SyncCharactersWithPlayersList(bool createAll) {
    if (!IsActiveAndEnabled()) return;
    // DeleteCharacter erases from the list being walked, so the loop has to end after it. Further
    // leavers wait for later calls.
    for (const Ref<MPCharacterIdentity> &character : spawnedCharacters)
        if (!Players().IsPlayerConnected(character->owner)) {
            DeleteCharacter(*character);
            break; // one at a time
        }
    // Player numbers run from 1 to Count() inclusive; 0 stands for nobody.
    for (int number = 1; number <= Players().Count(); number++) {
        MPPlayerData &player = Players().GetPlayerData(number);
        if (!player.connected || number == MPClient::Instance->myPlayerId || player.controlledCharacter) continue;
        MPCharacterIdentity *identity = Dress(number);
        // A player whose character cannot be built is passed over and tried again at the next
        // call, so he does not hold up those after him.
        if (!identity) continue;
        player.controlledCharacter = identity;
        spawnedCharacters.emplace_back(identity);
        if (!createAll) break;
    }
    UpdateCharactersWithPlayerInfo();
}

/// None when there is no such character. He stays hidden until he is near.
MPCharacterIdentity *MPCharactersStreamer::Dress(int playerNumber) {
    const MPPlayerInfo &info = *Players().GetPlayerInfo(playerNumber);
    CharacterInfo *character = CreateCharacter(info, CharacterConfigType::MultiPlayer);
    auto *identity = character ? character->Get<MPCharacterIdentity>() : nullptr;
    if (!identity) return nullptr;
    // The result is not entered in spawnedCharacters: the caller does that, or keeps it as a
    // successor.
    identity->owner = static_cast<std::uint8_t>(playerNumber);
    identity->outdated = false;
    character->team = static_cast<Team>(info.playerTeam);
    character->Object().SetActive(false);
    return identity;
}

/// Who changes his looks is seen in the old ones until the new ones are ready. What he changes meanwhile comes after
/// them: begun anew each time, none would ever be.
void MPCharactersStreamer::Renew(int index) {
    MPCharacterIdentity &character = *spawnedCharacters[static_cast<std::size_t>(index)];
    // One that is still being built is left to finish; its outdated mark waits.
    if (!character.characterInfo->GenerationComplete() || !Players().IsPlayerConnected(character.owner)) return;
    const bool lies = character.Object().IsActive() && PlayerOf(character).health <= 0; // as he fell
    if (!character.successor) {
        // The mark is cleared as the successor is begun. A mark set meanwhile is handed on by
        // Replace, and the successor then gets one of his own. If Dress finds none, the old looks
        // stay.
        if (std::exchange(character.outdated, false)) character.successor = Dress(character.owner);
    } else if (character.successor->characterInfo->GenerationComplete() && !lies) {
        Replace(index, *character.successor);
    }
}

void MPCharactersStreamer::Replace(int index, MPCharacterIdentity &successor) {
    // The successor takes the same slot, so the length of the list and the meaning of `index` do
    // not change.
    MPCharacterIdentity &old = *spawnedCharacters[static_cast<std::size_t>(index)];
    MPPlayerData &player = PlayerOf(old);
    const bool shown = old.Object().IsActive();
    const bool cuffed = old.characterInfo->animations->IsHandcuffed();
    successor.Object().SetPose(old.Position(), old.Rotation());
    // Mark, icon and name are moved rather than copied, so the player keeps a single tag and icon
    // and the old character has none left to clear up.
    successor.outdated = std::exchange(old.outdated, false);
    successor.iconId = std::exchange(old.iconId, -1);
    successor.floatingName = std::exchange(old.floatingName, nullptr);
    if (old.characterInfo->InVehicle()) old.characterInfo->RemoveVehicle(); // or he would throw the other out later
    const int weapon = old.characterInfo->weapons->CurrentWeaponId();
    old.DisableMPCharacterCollider();
    old.successor = nullptr;
    old.owner = 0;
    old.characterInfo->DeleteCharacter();

    player.controlledCharacter = successor;
    spawnedCharacters[static_cast<std::size_t>(index)] = successor;
    successor.characterInfo->team = static_cast<Team>(player.mpPlayerInfo->playerTeam);
    // The seat is looked up by owner, which the successor already has from Dress; the old one has
    // left the car above.
    SyncCharacterWithVehicle(&successor);
    player.SetHealthAndArmour(player.health, player.armour);
    // A hidden one is shown later by StreamHidden, which reports it as well.
    if (!shown) return;
    successor.Object().SetActive(true);
    successor.SetWeapon(weapon);
    if (cuffed) successor.characterInfo->animations->SetHandcuffs();
    if (player.inVehicle == 0) Animate(successor, player);
    MPClient::Instance->OnCharacterStreamedIn(index); // for the rest
}

CharacterInfo *MPCharactersStreamer::CreateCharacter(const MPPlayerInfo &info, CharacterConfigType kind) const {
    const bool own = kind == CharacterConfigType::Player3RD;
    const auto make = [=](const PlayerData::Look &look) {
        return CharactersManager::Instance->CreateCharacter(look, kind, true, own, own, false, true);
    };
    if (info.playerCharacter >= 1) return make(info.playerCharacterData);
    // From 1 up the player's own looks are used, 0 and -1 have none, and -2 and below pick a
    // ready-made one.
    if (info.playerCharacter > -2) return nullptr;
    // Ready-made ones are numbered after the player's own.
    const auto index = static_cast<std::size_t>(
        -(info.playerCharacter + PlayerData::Instance->CustomCharactersCount(info.playerTeam)));
    // With 2 custom characters, -2 gives index 0 and -5 gives 3. A negative result wraps to a huge
    // number, so the one comparison below covers both ends.
    const auto &looks = info.playerTeam == Number(Team::Cops) ? defaultCopCharacters : defaultRobberCharacters;
    return index < looks.size() ? make(PlayerData::ParseNumbers(looks[index], {})) : nullptr;
}

void MPCharactersStreamer::UpdateCharactersWithPlayerInfo() {
    for (const Ref<MPCharacterIdentity> &character : spawnedCharacters) {
        if (!Players().IsPlayerConnected(character->owner)) continue;
        const MPPlayerData &player = PlayerOf(*character);
        // A missing tag or icon, such as when its screen is not there yet, is made at a later
        // call; an iconId of -1 means none.
        if (!character->floatingName) CreateNameTag(*character);
        if (character->floatingName) {
            character->floatingName->UpdateNameTag(Players().GetDisplayName(character->owner, true, true));
            character->floatingName->SetNameColor(player.playerColor);
        }
        if (!MapUIManager::Instance) continue;
        if (character->iconId == -1)
            character->iconId = MapUIManager::Instance->CreateMPlayerIcon(character->owner, player.playerColor, 1);
        else
            MapUIManager::Instance->SetMPlayerColor(character->iconId, player.playerColor);
    }
}

void MPCharactersStreamer::CreateNameTag(MPCharacterIdentity &character) {
    const MultiplayerUI *screen = MultiplayerUI::Instance.Get();
    if (!screen || !screen->nameTag || !PlayerController::Instance) return;
    SceneObject &tag = screen->nameTag.Copy(&screen->Object());
    character.floatingName = tag.Get<MPFloatingNickname>();
    if (!character.floatingName) return;
    character.floatingName->uiCamera = PlayerController::Instance->UICamera;
    if (screen->myCanvas) character.floatingName->canvasRect = screen->myCanvas->Get<UiRect>();
    character.floatingName->SetActive(false);
}

void MPCharactersStreamer::DeleteCharacter(MPCharacterIdentity &character) {
    const Ref<MPCharacterIdentity> gone = character;
    if (std::ranges::find(spawnedCharacters, gone) == spawnedCharacters.end()) return;
    // The player is found through `owner`, so this has to come before owner is set to 0.
    PlayerOf(character).controlledCharacter = nullptr;
    if (character.successor) character.successor->characterInfo->DeleteCharacter();
    character.successor = nullptr;
    character.DisableMPCharacterCollider();
    if (character.floatingName) character.floatingName->SetActive(false);
    Tell(&MapUIManager::DeleteMPlayerIcon, character.iconId);
    character.iconId = -1;
    character.owner = 0;
    std::erase(spawnedCharacters, gone);
    character.characterInfo->DeleteCharacter();
}

// Who is shown: one is looked at in each step

void MPCharactersStreamer::StreamNext() {
    if (spawnedCharacters.empty()) {
        streamCursor = 0;
        return;
    }
    // The list may have shrunk since the last step. With 30 characters a round takes 30 steps.
    if (streamCursor >= static_cast<int>(spawnedCharacters.size())) streamCursor = 0;
    const int index = streamCursor++;
    Renew(index);
    // Taken after Renew, because Renew can put a successor into this slot.
    MPCharacterIdentity &character = *spawnedCharacters[static_cast<std::size_t>(index)];
    const float distance = SquaredDistance(Here(), character.Position());
    // The tests below ask whether he is seated, so the seat has to be set first.
    SyncCharacterWithVehicle(&character);
    if (PlayerOf(character).inVehicle != 0 && IsSeatedInVehicle(*character.characterInfo)) {
        if (!character.Object().IsActive()) return;
        lastSqrDistance = distance;
        character.characterInfo->animations->SkinnedMeshQuality(distance);
    } else if (character.Object().IsActive()) {
        StreamShown(character, index, distance);
    } else {
        StreamHidden(character, index, distance);
    }
}

void MPCharactersStreamer::StreamShown(MPCharacterIdentity &character, int index, float distance) {
    MPPlayerData &player = PlayerOf(character);
    CharacterAnimations &body = *character.characterInfo->animations;
    // A player in a car that is not here has no seat either, and is hidden without the
    // streamed-out report.
    if (!SpawnedThere(player) || player.inVehicle != 0 || distance > streamDistance || !IsSpawned()) {
        character.Object().SetActive(false);
        if (character.floatingName) character.floatingName->SetActive(false);
        body.ChangeMovement(MovementState::Idle);
        character.DisableMPCharacterCollider();
        lastSqrDistance = std::numeric_limits<float>::infinity();
        if (player.inVehicle == 0) MPClient::Instance->OnCharacterStreamedOut(index);
        return;
    }
    lastSqrDistance = distance;
    if (CanRevive() && player.waitingRevive > 0) CheckRevive(character);
    body.SkinnedMeshQuality(distance);
    // Beyond 50 metres, or lying as a ragdoll, he needs no body and gives it back to the pool.
    if (distance >= SolidWithin || body.CurrentOtherAnimation() == OtherAnimation::Ragdoll)
        return character.DisableMPCharacterCollider();
    if (character.mpCharacterCollider) return;
    MPCharacterCollider &collider = GetFreeCollider();
    // Claimed first, because Teleport sizes the capsule through `used`, and switched on last, so
    // that it appears in its place.
    collider.used = character;
    character.mpCharacterCollider = collider;
    collider.Teleport(character.Position());
    collider.Object().SetActive(true);
}

void MPCharactersStreamer::StreamHidden(MPCharacterIdentity &character, int index, float distance) {
    MPPlayerData &player = PlayerOf(character);
    // Someone exactly at the limit stays as he is, since the tests here and in StreamShown are
    // strict.
    if (SpawnedThere(player) && player.inVehicle == 0 && distance < streamDistance && IsSpawned() &&
        character.characterInfo->GenerationComplete()) {
        character.Object().SetActive(true);
        MPClient::Instance->OnCharacterStreamedIn(index);
    } else if (reviveTarget == character.owner && CanRevive()) {
        // A target who is no longer shown takes his button with him.
        Tell(&ObjectivesUI::HideHoldButton);
        reviveTarget = 0;
        reviveTargetSqrDistance = 0;
    }
}

// Vehicles

bool MPCharactersStreamer::IsSeatedInVehicle(const CharacterInfo &character) const {
    const VehicleInfo *vehicle = character.GetVehicle();
    return vehicle && character.GetVehicleSeat() >= 0 &&
           character.GetVehicleSeat() < static_cast<int>(vehicle->vehicleCharacters.size());
}

void MPCharactersStreamer::SyncCharacterWithVehicle(MPCharacterIdentity *character) {
    if (!character || !character->characterInfo->GenerationComplete()) return;
    CharacterInfo &info = *character->characterInfo;
    // inVehicle counts from 1, with 0 for on foot, and the list from 0.
    const auto vehicle = MPClient::Instance->vehiclesList->GetVehicleInfo(PlayerOf(*character).inVehicle - 1);
    int seat = -1;
    if (vehicle) {
        const auto found = std::ranges::find(vehicle->seats, character->owner);
        if (found != vehicle->seats.end()) seat = static_cast<int>(found - vehicle->seats.begin());
    }
    // A seat other than -1 means that `vehicle` is there, so it is not asked again.
    if (seat == -1 || !vehicle->spawnedCar) {
        if (info.InVehicle()) info.RemoveVehicle();
        return;
    }
    if (info.vehicle != vehicle->spawnedCar) info.SetInVehicle(vehicle->spawnedCar.Get(), seat);
    if (info.GetVehicleSeat() != seat) info.SetVehicleSeat(seat);
}

// Reviving others

bool MPCharactersStreamer::CanRevive() const {
    const GameManager *manager = GameManager::Instance.Get();
    // A lastReviveTime of 0 means no pause. One set at 100 seconds holds offers back until 115.
    const bool paused = lastReviveTime > 0 && Time::Now() - lastReviveTime < PauseAfterRevival;
    return !paused && manager && manager->playerCharacterInfo && manager->playerCharacterInfo->IsAlive() && IsSpawned();
}

void MPCharactersStreamer::WithdrawRevive() {
    // Unlike ClearReviveInfo this leaves lastReviveTime alone, so a running pause goes on.
    Tell(&ObjectivesUI::HideObjectiveText);
    Tell(&ObjectivesUI::HideHoldButton);
    reviveTarget = 0;
    reviveTargetSqrDistance = 0;
}

/// With a medical kit a button is offered, without one a hint. A prompt that no longer fits goes, and comes back right.
void MPCharactersStreamer::CheckRevive(MPCharacterIdentity &character) {
    const ObjectivesUI *objectives = ObjectivesUI::Instance.Get();
    if (!objectives) return;
    if (reviveTarget == character.owner || !OnFoot()) {
        const bool hint = objectives->ObjectiveTextActive();
        // The prompt is wrong when the hint shows although he has a kit, or when no hint shows and
        // he has none. Withdrawing clears the target, so a later check offers the right one.
        if (SquaredDistance(Here(), revivePoint) > reviveSqrRange || !OnFoot() || hint == HasMedKit()) WithdrawRevive();
        return;
    }
    const Vec3 head = character.characterHead ? character.characterHead->Position() : character.Position();
    // With the feet at 0 and the head at 1.5 metres the point lies at 1.05. Without a head bone it
    // is the character's position.
    const Vec3 point = Lerp(character.Position(), head, ReviveHeight);
    const float distance = SquaredDistance(Here(), point);
    // Another fallen player takes over only if he is nearer than the present target was when
    // chosen; that distance is not updated while the player walks.
    if (distance > reviveSqrRange || (reviveTarget != 0 && distance >= reviveTargetSqrDistance)) return;
    reviveTargetSqrDistance = distance;
    revivePoint = point;
    reviveTarget = character.owner;
    if (HasMedKit()) {
        Tell(&ObjectivesUI::HideObjectiveText);
        Tell(&ObjectivesUI::ShowHoldButton, point, "Revive", RobberRed());
    } else {
        Tell(&ObjectivesUI::HideHoldButton);
        Tell(&ObjectivesUI::ShowObjectiveText, point, "<sprite=12> You need a medkit to revive!", TextShows);
    }
}

void MPCharactersStreamer::ReviveLoadingComplete() {
    Tell(&ObjectivesUI::HideHoldButton);
    // Starts the pause, while the target stays set for OnReviveStatusChanged.
    lastReviveTime = Time::Now();
}

void MPCharactersStreamer::OnReviveStatusChanged(int playerNumber, float seconds) {
    constexpr float Revived = -300;
    // Zero is excluded, for a playerNumber of 0 would equal an empty target.
    if (playerNumber != reviveTarget || reviveTarget == 0) return;
    Tell(&ObjectivesUI::HideHoldButton);
    // Exactly 0 means died and -300 revived; other values take the prompt away without a notice.
    if (seconds == 0)
        Tell(&ObjectivesUI::ShowNotification, "<sprite=5>" + Colored("Player Died!", RobberRed()), "",
            NotificationShows);
    if (seconds == Revived) Tell(&ObjectivesUI::ShowNotification, "Player resurrected!", "", NotificationShows);
    ClearReviveInfo();
}

void MPCharactersStreamer::ClearReviveInfo() {
    // Ends a running pause too, so the next player can be offered at once.
    lastReviveTime = 0;
    reviveTarget = 0;
    reviveTargetSqrDistance = 0;
}

// Names and map icons

void MPCharactersStreamer::OnLateFrame() {
    for (const Ref<MPCharacterIdentity> &character : spawnedCharacters) {
        if (!SpawnedThere(PlayerOf(*character))) continue;
        if (character->floatingName && IsSpawned()) PlaceName(*character);
        if (PlayerOf(*character).inVehicle == 0 && character->iconId != -1) {
            const bool near = character->Object().IsActive();
            Tell(&MapUIManager::SetMPlayerPosition, character->iconId, character->Position(), near,
                near || MPClient::Instance->IsShownOnBigMap(character->owner), false);
        }
    }
}

void MPCharactersStreamer::PlaceName(MPCharacterIdentity &character) {
    character.floatingName->SetFriend(character.characterInfo->SameTeam());
    const int inVehicle = PlayerOf(character).inVehicle;
    // On foot or seated, the name goes by the head. Otherwise he is in a vehicle but not put on
    // its seat here, and the place of the seat is used if the car is there.
    if (inVehicle == 0 || IsSeatedInVehicle(*character.characterInfo)) {
        if (character.characterHead)
            character.floatingName->UpdatePosition(character.characterHead->Position(),
                character.characterHead->UpAxis(), character.characterInfo->isVisible, inVehicle != 0, false);
        return;
    }
    const auto vehicle = MPClient::Instance->vehiclesList->GetVehicleInfo(inVehicle - 1);
    const VehicleInfo *car = vehicle ? vehicle->spawnedCar.Get() : nullptr;
    if (!car) return;
    const auto seat =
        static_cast<std::size_t>(std::ranges::find(vehicle->seats, character.owner) - vehicle->seats.begin());
    // A player missing from the seats gives the size of the list, which this test turns away; the
    // car itself may have fewer seats.
    if (seat < vehicle->seats.size() && seat < car->seats.size())
        character.floatingName->UpdatePosition(car->seats[seat]->Position(), car->seats[seat]->UpAxis(),
            car->visibleToCamera, true, vehicle->IsHelicopter());
}

}
