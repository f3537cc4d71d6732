/*
 * Keeps the player's crew: makes and deletes its members, moves control from one to another,
 * respawns them, seats them in cars and shares out the loot. One member is the controlled one and
 * stands for the player; the others have minds of their own and are driven from OnStep. A member's
 * place in playerCharacters is his id and also his slot in PlayerData, so the order of that list
 * must not change while the crew lives. The controlled member is known twice, by reference in
 * PlayerController and by number in PlayerData, and TakeControl sets both.
 */
#include "characters/single_player_characters.h"

#include "appearance/characters_manager.h"
#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/ai_character_map_icon.h"
#include "characters/ai_character_movement.h"
#include "characters/player_teammate_ai.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "houses/interiors.h"
#include "multiplayer/mp_floating_nickname.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/ragdoll.h"
#include "player/teammate_self_heal.h"
#include "player/the_player.h"
#include "ui/characters_dialog.h"
#include "ui/first_steps.h"
#include "ui/stats_ui.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"
#include "weapons/character_weapons.h"
#include "weapons/weaps_manager.h"

#include <algorithm>

namespace game {

namespace {

constexpr float SpawnWithin = 100, ControlWithin = 100; // metres
// Squared already, unlike the distances above, which are squared where they are used: help reaches
// about 7 metres.
constexpr float HelpWithinSquared = 50;
constexpr int FollowMe = 1; // command to a teammate

// Gives the reference itself, not a copy, so that DeletePlayerCharacters can empty it through this
// call.
Ref<Player3RDCharacter> &Controlled() { return PlayerController::Instance->current3RDCharacter; }
int ControlledIndex() { return PlayerData::Instance->GetCurrentCharacter(Number(player::Team())); }

}

void SinglePlayerCharacters::OnCreated() {
    Instance = *this;
    if (!GameController::Instance->isSingleplayer) SetEnabled(false);
}

void SinglePlayerCharacters::OnStart() {
    GameManager::Instance->OnPlayerEnterVehicleEvent.Add(this, &SinglePlayerCharacters::OnControlledEnterVehicle);
    GameManager::Instance->OnPlayerExitVehicleEvent.Add(this, &SinglePlayerCharacters::OnControlledExitVehicle);
}

void SinglePlayerCharacters::OnStep() {
    // One member who is still being generated holds up the whole crew, the count of carStands
    // included.
    if (!CharactersReady()) return;
    constexpr float Rolls = 4; // squared speed
    const VehicleInfo *ride = player::Car();
    const bool stands = ride && ride->carController && ride->GetSpeed() < Rolls; // a helicopter hovers
    // Seconds without a break: one step of driving, or of sitting in no car, starts the count
    // again. CarStays reads it.
    carStands = stands ? carStands + Time::Step : 0;
    for (const Ref<Player3RDCharacter> &member : playerCharacters) {
        if (member == Controlled() || !member->teammateAI) continue;
        // Called in each step without harm, since UpdateTeammate returns at once until his pause
        // is over.
        member->teammateAI->UpdateTeammate();
        const SceneObject *seat = member->characterInfo->GetVehicleSeatTransform();
        if (seat && member->characterMapIcon)
            member->characterMapIcon->IconPositionUpdate(seat->Position(), false, true, true);
    }
}

void SinglePlayerCharacters::OnLateFrame() {
    for (const Ref<Player3RDCharacter> &member : playerCharacters) {
        // Healing goes on for the controlled member too; only the name is left off him.
        if (member->selfHeal && member->selfHeal->IsHealing()) member->selfHeal->SelfHealUpdate();
        if (member != Controlled() && member->floatingInfo) PlaceName(*member);
    }
}

// The name hangs over the head of one on foot and over the seat of one who rides. Whoever is
// neither active nor in a vehicle gets no update here.
void SinglePlayerCharacters::PlaceName(Player3RDCharacter &member) {
    const CharacterInfo &character = *member.characterInfo;
    if (member.IsActiveAndEnabled() && !character.InVehicle()) {
        if (member.characterHead)
            member.floatingInfo->UpdatePosition(
                member.characterHead->Position(), member.characterHead->UpAxis(), character.isVisible, false);
    } else if (const SceneObject *seat = character.InVehicle() ? character.GetVehicleSeatTransform() : nullptr) {
        // Raised along the seat's own up axis, so the name leans with a car that lies on its side.
        // Here the car's visibility counts, not that of the man.
        member.floatingInfo->UpdatePosition(
            seat->Position(), seat->UpAxis() * 1.3f, character.GetVehicle()->visibleToCamera, true);
    }
}

// The crew

void SinglePlayerCharacters::CreatePlayerCharacters(Team team) {
    PlayerData &data = *PlayerData::Instance;
    for (int slot = 0; slot < data.CustomCharactersCount(Number(team)); ++slot) {
        CharacterInfo *character =
            CharactersManager::Instance->CreateCharacter(data.GetCustomCharacterData(Number(team), slot),
                CharacterConfigType::Player3RD, true, false, Object().Scene(), true);
        auto *member = character ? character->Get<Player3RDCharacter>() : nullptr;
        // A slot that gives no character, or one without the crew component, is passed over.
        if (!member) continue;
        character->team = team;
        member->Initialize();
        playerCharacters.emplace_back(*member);
        if (slot == ControlledIndex())
            ConfigControlled(*member);
        else
            member->ConfigPlayerTeammate();
    }
    // Told once after the loop, when all the members are in the list.
    Tell(&CharactersDialog::CreateCharacterViews);
}

void SinglePlayerCharacters::DeletePlayerCharacters() {
    for (const Ref<Player3RDCharacter> &member : playerCharacters) {
        if (!member) continue;
        // The mind is taken from the actors first, while the member it belongs to still exists.
        if (member->characterAI) ActorsManager::Instance->DisposeActor(*member->characterAI, false, false);
        member->Dispose();
        member->characterInfo->DeleteCharacter();
    }
    playerCharacters.clear();
    // The controller holds its own reference to one of these members, so clearing the list alone
    // would leave it behind.
    Controlled() = nullptr;
}

// An empty crew counts as ready, for all_of is true when there is nobody to ask.
bool SinglePlayerCharacters::CharactersReady() const {
    return std::all_of(playerCharacters.begin(), playerCharacters.end(),
        [](const Ref<Player3RDCharacter> &member) { return member->characterInfo->GenerationComplete(); });
}

// A null brain finds nobody. Without that check it would match the first member who has no mind,
// such as one whose mind was never given to him.
Player3RDCharacter *SinglePlayerCharacters::GetPlayer3RDCharacter(AICharacter *brain) const {
    for (const Ref<Player3RDCharacter> &member : playerCharacters)
        if (brain && member->characterAI == brain) return member.Get();
    return nullptr;
}

// The id is the place in playerCharacters; -1 stands for null and for strangers, so ask before
// using it as an index.
int SinglePlayerCharacters::GetCharacterId(Player3RDCharacter *member) const {
    for (std::size_t i = 0; i < playerCharacters.size(); ++i)
        if (member && playerCharacters[i] == member) return static_cast<int>(i);
    return -1;
}

int SinglePlayerCharacters::GetCharacterId(AICharacter *brain) const {
    return GetCharacterId(GetPlayer3RDCharacter(brain));
}

// The controlled member is no teammate here, as he is the player himself; any other object, null
// too, gives false.
bool SinglePlayerCharacters::IsTeammate(SceneObject *object) const {
    return std::any_of(
        playerCharacters.begin(), playerCharacters.end(), [object](const Ref<Player3RDCharacter> &member) {
            return member != Controlled() && &member->Object() == object;
        });
}

void SinglePlayerCharacters::ForceUpdateTeammates() {
    // Only clears the pause: the thinking itself is done in the next step that gets as far as
    // UpdateTeammate.
    for (const Ref<Player3RDCharacter> &member : playerCharacters)
        if (member != Controlled() && member->teammateAI) member->teammateAI->ForceUpdate();
}

void SinglePlayerCharacters::AskForHelp(SceneObject *victim, CharacterInfo *attacker) {
    if (!attacker || !victim) return;
    const bool atCar = CarStays() && SquaredDistance(victim->Position(), player::Place()) < HelpWithinSquared;
    // Done before the loop below, so that those who have just been put on the street can be asked
    // for help as well. An attacker who is not among the player's enemies gets nobody out of the
    // car.
    if (atCar && std::ranges::count(playerEnemies, attacker)) GetOutToFight();
    for (const Ref<Player3RDCharacter> &member : playerCharacters) {
        if (&member->Object() == victim || member == Controlled() || !member->IsActiveAndEnabled() ||
            !member->characterInfo->IsAlive())
            continue;
        // Measured from the victim, not from the player, and the edge is outside: 5 metres east
        // and 5 north make 50, which is too far.
        if (SquaredDistance(member->Position(), victim->Position()) >= HelpWithinSquared) continue;
        if (member->characterAI && member->characterAI->aiAggressive)
            member->characterAI->aiAggressive->HelpOther(attacker);
    }
}

// Who is controlled

void SinglePlayerCharacters::ConfigControlled(Player3RDCharacter &member) {
    // From here on the player moves him, so his mind must leave the actors before the controller
    // takes him.
    if (member.characterAI) ActorsManager::Instance->DisposeActor(*member.characterAI, true, false);
    PlayerController &player = *PlayerController::Instance;
    player.current3RDCharacter = member;
    member.ConfigPlayerControlled();

    // Read before the revival and written after it, so the player goes on with the health and
    // armour of this member, whatever the revival sets.
    const float health = member.characterInfo->health->GetHealth(), armour = member.characterInfo->health->GetArmour();
    if (!player.playerCharacterInfo->IsAlive()) GameManager::Instance->RevivePlayer();
    GameManager::Instance->SetPlayerHealth(health, armour);
    player.SetPlayerInterior(member.characterInfo->GetInterior()); // once he lives: a drill there goes on for him
}

bool SinglePlayerCharacters::AvailableForControl(Player3RDCharacter &member) const {
    const CharacterInfo &character = *member.characterInfo;
    const CharacterInfo &player = *PlayerController::Instance->playerCharacterInfo;
    // A living player cannot change over while he sits in a vehicle, but a dead one can, or he
    // would be stuck with the body in the car.
    if (!character.IsAlive() || (player.InVehicle() && player.IsAlive())) return false;
    // The distance is asked only of those on foot; a rider may be taken over however far he has
    // got.
    if (!character.InVehicle() && Distance(member.Position(), player::Place()) >= ControlWithin) return false;
    if (!character.InInterior()) return true;
    const InteriorConfig *inside = character.GetInterior();
    // One who is inside can be taken only if his interior is known and its config has the interior
    // itself to put the player into.
    return inside && inside->interior;
}

int SinglePlayerCharacters::AvailableForControlCount() const {
    // The controlled member is not left out, so he adds one to the count as long as he passes the
    // same test.
    return static_cast<int>(std::count_if(playerCharacters.begin(), playerCharacters.end(),
        [this](const Ref<Player3RDCharacter> &member) { return AvailableForControl(*member); }));
}

void SinglePlayerCharacters::TakeControl(Player3RDCharacter &member) {
    // Must come before ConfigControlled: HandOver still needs the player's vehicle, camera and
    // life as the previous member left them, and ConfigControlled may revive the player.
    if (Player3RDCharacter *previous = Controlled().Get()) HandOver(*previous, member);
    ConfigControlled(member);
    PlayerData::Instance->SetCurrentCharacter(Number(player::Team()), GetCharacterId(&member));
    // HandOver may have put the player into the vehicle of the new member; then the seat gives the
    // place and he must not be moved to the member's position.
    if (!PlayerController::Instance->playerCharacterInfo->InVehicle())
        PlayerPosition::Instance->SetPlayerPosition(member.Position(), member.Object().Angles(), true, false);

    WeapsManager &weapons = *PlayerController::Instance->weapsManager;
    weapons.SyncWithTeamWeapons();
    GameManager::Instance->UpdatePlayerMoney(true, player::Money());
    // Each member carries his own loot, so the display changes with the man; one without the
    // teammate component shows 0.
    Tell(&StatsUI::SetHeistMoney, member.teammateAI ? member.teammateAI->heistMoney : 0, false);
    weapons.SelectWeapon(
        member.characterInfo->weapons ? member.characterInfo->weapons->CurrentWeaponId() : 0, true, true);
    ForceUpdateTeammates();
    Tell(&FirstSteps::TakesControl);
}

/// The member who was controlled goes on by himself, where the player was; or the two swap their seats.
void SinglePlayerCharacters::HandOver(Player3RDCharacter &previous, Player3RDCharacter &next) {
    PlayerController &player = *PlayerController::Instance;
    // Kept in a local, because the calls below change the player's vehicle while the choice
    // between the cases still rests on it.
    const Ref<VehicleInfo> playersVehicle = player.playerCharacterInfo->vehicle;
    if (!playersVehicle) {
        if (player.playerCameraState == PlayerCameraState::ThirdPerson) player.SwitchPlayerCamera(true);
        // The player died on foot, so the body he leaves falls where it is, without a push.
        if (!player.playerCharacterInfo->IsAlive()) previous.characterInfo->TriggerDeath(Zero);
    }
    previous.ConfigPlayerTeammate();
    if (previous.characterAI) ActorsManager::Instance->AddToStatic(*previous.characterAI);

    // Noted before the player is put into this vehicle, as the previous member may need the same
    // seat afterwards.
    const Ref<VehicleInfo> vehicle = next.characterInfo->vehicle;
    const int seat = next.characterInfo->GetVehicleSeat();
    if (!playersVehicle && previous.characterAI) {
        const PlayerPosition &place = *PlayerPosition::Instance;
        ActorsManager::Instance->SpawnActor(
            *previous.characterAI, place.GetPlayerPosition(true), {0, place.GetPlayerRotation(), 0});
        if (previous.characterAI->aiCharacterMovement) // the floor under him may go with the player
            previous.characterAI->aiCharacterMovement->SetInHouseInterior(
                GameManager::IsHouseInterior(previous.characterInfo->GetInteriorId()));
    }
    // With both on foot nothing is left to do. If only the player rode, both he and the previous
    // member leave the car. If the new one rides, the player joins him there, and the previous
    // member gets his old seat only if he came out of a vehicle himself.
    if (!vehicle) {
        if (playersVehicle) {
            // Comes before the player leaves: the exit event would reach OnControlledExitVehicle,
            // which clears the vehicle of this same member, and then there would be no exit place
            // to find.
            TakeOutOfVehicle(previous, true);
            player.RemoveFromVehicle(true);
        }
    } else {
        // Set ahead of ConfigControlled, because OnControlledEnterVehicle writes the seat to
        // whoever is controlled at that moment, and that must not be the previous member.
        player.current3RDCharacter = next; // he is the one who sits in it
        player.PutPlayerInVehicle(&vehicle->Object(), -1);
        if (playersVehicle) previous.characterInfo->SetInVehicle(vehicle.Get(), seat);
    }
    previous.OnTeammateSpawned();
    if (GameManager::IsHouseInterior(previous.characterInfo->GetInteriorId()))
        previous.TeammateCommand(FollowMe); // the house goes when nobody is left to see it
}

// Respawning

void SinglePlayerCharacters::RespawnPlayerCharacters(Vec3 position) {
    const auto &spawns = player::Team() == Team::Cops ? copSpawns : robberSpawns;
    // A random start for the whole crew; each search then goes on from where the last one ended,
    // so the members get different places while there are enough near by.
    spawnCursor = Random::Shared().Below(static_cast<int>(spawns.size()));
    const int controlled = ControlledIndex();
    for (std::size_t i = 0; i < playerCharacters.size(); ++i) {
        Player3RDCharacter &member = *playerCharacters[i];
        if (static_cast<int>(i) != controlled) {
            // Whether he is out of the world is asked here, since RespawnPlayerCharacter switches
            // him off before it does anything else with him.
            RespawnPlayerCharacter(member, position, !member.Object().IsActive());
            continue;
        }
        // The controlled member takes the given position itself, with the player's heading; only
        // the others look for a spawn point.
        member.Object().SetPose(position, FromAngles(0, PlayerPosition::Instance->GetPlayerRotation(), 0));
        member.characterInfo->Initialize();
        member.ConfigPlayerControlled();
        const bool throughOwnEyes = PlayerController::Instance->playerCameraState == PlayerCameraState::FirstPerson;
        if (throughOwnEyes && member.Object().IsActive()) member.ShowBody(false); // he was killed on the way back
    }
}

void SinglePlayerCharacters::RespawnPlayerCharacter(Player3RDCharacter &member, Vec3 position, bool streamIn) {
    // These stay as they are when no spawn point is near enough, so he then waits at the parking
    // place for people.
    Vec3 place = parked::People, angles = Zero;
    member.Object().SetActive(false);
    FindTeammateSpawn(position, player::Team(), place, angles);
    ActorsManager *actors = member.characterAI ? ActorsManager::Instance.Get() : nullptr;
    if (streamIn && actors)
        actors->SpawnActor(*member.characterAI, place, angles);
    else
        member.Object().SetPose(place, FromAngles(angles));
    if (actors) {
        actors->DisposeActor(*member.characterAI, false, false);
        actors->AddToStatic(*member.characterAI);
    }
    member.characterInfo->Initialize();
    member.ConfigPlayerTeammate();
    member.OnTeammateSpawned();
}

// Goes round the list once at most: with 5 points and the cursor at 3 it tries 3, 4, 0, 1, 2. The
// first one within 100 metres is taken. If there is none, place and angles are left untouched, so
// the caller must fill them beforehand.
void SinglePlayerCharacters::FindTeammateSpawn(Vec3 position, Team team, Vec3 &place, Vec3 &angles) {
    const auto &spawns = team == Team::Cops ? copSpawns : robberSpawns;
    for (std::size_t tried = 0; tried < spawns.size(); ++tried) {
        const SceneObject &spawn = *spawns[static_cast<std::size_t>(spawnCursor) % spawns.size()];
        // Moved on before the distance is tested, so the point found is not the first one offered
        // to the next member.
        ++spawnCursor;
        if (SquaredDistance(spawn.Position(), position) >= SpawnWithin * SpawnWithin) continue;
        place = spawn.Position();
        angles = spawn.Angles();
        return;
    }
}

// Vehicles

void SinglePlayerCharacters::OnControlledEnterVehicle(VehicleInfo *vehicle, int seat) {
    if (Controlled()) Controlled()->characterInfo->SetInVehicle(vehicle, seat);
}

void SinglePlayerCharacters::OnControlledExitVehicle(VehicleInfo *vehicle) {
    // When the player gets out, all who ride with him do too: thrown off if it is a crashed bike,
    // otherwise set down beside it.
    for (const Ref<Player3RDCharacter> &member : playerCharacters)
        if (member != Controlled() && member->characterInfo->vehicle == vehicle &&
            !ThrowOffCrashedBike(vehicle, *member))
            TakeOutOfVehicle(*member, true);
    if (Controlled()) Controlled()->characterInfo->RemoveVehicle();
}

void SinglePlayerCharacters::TakeOutOfVehicle(Player3RDCharacter &member, bool spawn) {
    // A reference of its own, since RemoveVehicle takes the member's away and the push for a dead
    // rider still needs the car's position.
    const Ref<VehicleInfo> vehicle = member.characterInfo->vehicle;
    if (!vehicle) return;
    Vec3 place = Zero, angles = Zero;
    // Asked while he still has his seat, as the way out depends on it.
    vehicle->GetExitPosition(member.characterInfo->GetVehicleSeat(), place, angles, -1);
    member.characterInfo->RemoveVehicle();
    if (member.characterAI) {
        // With spawn he is brought into the world as an actor; without it only his position is
        // set.
        if (spawn)
            ActorsManager::Instance->SpawnActor(*member.characterAI, place, angles);
        else
            ActorsManager::Instance->SetActorPosition(*member.characterAI, place, angles);
    }
    if (member.characterInfo->IsAlive())
        member.TeammateCommand(FollowMe);
    else
        member.characterInfo->TriggerDeath((place - vehicle->Position()) * 10.0f);
}

// False means that nothing was done, and the caller must take him out in the usual way. True means
// he is already off the bike, and getting up is left to RagdollRecovery.
bool SinglePlayerCharacters::ThrowOffCrashedBike(VehicleInfo *vehicle, Player3RDCharacter &member) {
    const CarController *bike = vehicle ? vehicle->carController.Get() : nullptr;
    if (!bike || bike->CarControllerType() != ControllerKind::Motorcycle) return false;
    if (!bike->MotoIsCrashed() && !bike->motoCrashData.justCrashed) return false;
    member.characterInfo->RemoveVehicle();
    member.characterInfo->animations->PlayRagdollAnimation(bike->motoCrashData.justCrashedForce * 0.5f);
    Start(RagdollRecovery(member));
    return true;
}

// The reference is held by value because the routine lives on after its caller, and it is tested
// again after each wait, as the member may be deleted meanwhile.
Routine SinglePlayerCharacters::RagdollRecovery(Ref<Player3RDCharacter> member) {
    // Lets the fall begin, or he might be found lying still before he has moved. Later looks come
    // every 3 seconds, so after 1, 4 and 7 seconds.
    co_await Seconds(1);
    while (member) {
        CharacterAnimations &body = *member->characterInfo->animations;
        const Ragdoll *ragdoll = body.ragdollController ? body.ragdollController->ragdoll.Get() : nullptr;
        if (!ragdoll || ragdoll->bodies.empty()) co_return;
        if (SquaredLength(ragdoll->bodies.front()->rigidBody->Velocity()) > 1) {
            co_await Seconds(3);
            continue;
        }
        // The dead are left lying; only the living drop the ragdoll and get up.
        if (member->characterInfo->IsAlive()) body.PlayOtherAnimation(OtherAnimation::None);
        co_return;
    }
}

void SinglePlayerCharacters::PutTeammateInVehicle(CharacterInfo &character, VehicleInfo &vehicle, int seat) {
    for (const Ref<Player3RDCharacter> &member : playerCharacters) {
        if (member->characterInfo != &character) continue;
        // His walking self leaves the world before he gets the seat, so he is not on the street
        // and in the car at once.
        if (member->characterAI) ActorsManager::Instance->StreamOutActor(*member->characterAI, false);
        character.SetInVehicle(&vehicle, seat);
        // The wait starts afresh with each one who boards, so that GetOutToFight does not send him
        // straight out again.
        carStands = 0;
    }
}

/// A seat belongs to who sits on it, or lives and runs to it.
int SinglePlayerCharacters::GetVehicleFreePassengerSeat(AICharacter *brain, VehicleInfo &vehicle) const {
    const auto claims = [&](const Player3RDCharacter &member) {
        const CharacterInfo &character = *member.characterInfo;
        if (character.InVehicle()) return character.GetVehicle() == &vehicle;
        const AIAggressive *fighter = member.characterAI ? member.characterAI->aiAggressive.Get() : nullptr;
        return character.IsAlive() && fighter && fighter->boardingVehicle == &vehicle;
    };
    // Starts at 1 because 0 is the answer for a full car. With four seats, a rider on 1 and a
    // runner bound for 2, the answer is 3.
    for (int seat = 1; seat < static_cast<int>(vehicle.seats.size()); ++seat) {
        const bool taken =
            std::any_of(playerCharacters.begin(), playerCharacters.end(), [&](const Ref<Player3RDCharacter> &member) {
                // Whoever asks is passed over, or the seat he has already claimed would count as
                // taken against him.
                return member->characterAI != brain && member->characterInfo->GetVehicleSeat() == seat &&
                       claims(*member);
            });
        if (!taken) return seat;
    }
    return 0;
}

bool SinglePlayerCharacters::CarStays() const {
    constexpr float Waits = 8, Dead = 1; // seconds: for the others of the crew, or for nobody
    // After 5 seconds at a stand this is false for a living player and true for a dead one.
    return carStands > (player::Lives() ? Waits : Dead);
}

/// Rather than be shot on their seats. They come back when it is quiet, when the player drives on or calls them.
void SinglePlayerCharacters::GetOutToFight() {
    for (const Ref<Player3RDCharacter> &member : playerCharacters) {
        if (member == Controlled() || !member->characterInfo->InVehicle() || !member->characterInfo->IsAlive())
            continue;
        TakeOutOfVehicle(*member, true);
        member->characterAI->aiAggressive->ChangeObjective(AggressiveObjective::FollowTarget);
    }
}

void SinglePlayerCharacters::WaterDamage() {
    for (const Ref<Player3RDCharacter> &member : playerCharacters) {
        CharacterInfo &character = *member->characterInfo;
        // The controlled member is left out here, and so are the dead.
        if (member == Controlled() || !character.IsAlive()) continue;
        if (character.InVehicle()) {
            const SceneObject *seat = character.GetVehicleSeatTransform();
            // A rider is judged by the height of his seat, against a level of its own, and loses
            // half as much per call as one on foot.
            if (seat && seat->Position().y < drowning::Seated) character.health->TakeDamage(10, Zero, nullptr, true);
        } else if (member->IsActiveAndEnabled() && !character.InInterior() && member->Position().y < drowning::OnFoot) {
            character.health->TakeDamage(20, Zero, nullptr, true);
        }
    }
}

// Money

bool SinglePlayerCharacters::IsNearbyTeammate(int index, float radius) const {
    // The index must be a valid place in the list. The edge of the radius counts as near, and
    // nobody asks whether he is alive, so a fallen teammate close by counts too.
    return index != ControlledIndex() && SquaredDistance(playerCharacters[static_cast<std::size_t>(index)]->Position(),
                                             player::Place()) <= radius * radius;
}

int SinglePlayerCharacters::GetNearbyTeammatesCount(float radius) const {
    int count = 0;
    for (int i = 0; i < static_cast<int>(playerCharacters.size()); ++i)
        count += IsNearbyTeammate(i, radius);
    return count;
}

// Each one near gets the full amount; nothing is divided here, and the player gets nothing.
void SinglePlayerCharacters::GiveMoneyToNearbyTeammates(int amount, float radius) {
    for (int i = 0; i < static_cast<int>(playerCharacters.size()); ++i)
        if (IsNearbyTeammate(i, radius)) PlayerData::Instance->GivePlayerMoney(amount, CurrentTeam, i);
}

std::vector<int> SinglePlayerCharacters::ShareHeistMoneyWithNearbyTeammates(
    std::vector<int> &totals, int amount, float radius) {
    // The one added is the player, so there is no division by zero when he is alone.
    const int sharers = GetNearbyTeammatesCount(radius) + 1;
    // What does not divide evenly goes to the player: 1000 among three makes 333 for each teammate
    // and 334 for him, so no dollar is lost.
    const int share = amount / sharers, own = share + amount % sharers;
    Tell(&StatsUI::GiveHeistMoney, own, true);

    std::vector<int> ids;
    const int controlled = PlayerData::Instance->GetCurrentCharacter(Number(Team::Robbers));
    // Only ever grows, so that each id fits and sums from earlier calls are kept; new places begin
    // at 0.
    totals.resize(std::max(totals.size(), playerCharacters.size()));
    for (int i = 0; i < static_cast<int>(playerCharacters.size()); ++i) {
        if (i != controlled && !IsNearbyTeammate(i, radius)) continue;
        const int part = i == controlled ? own : share;
        // Adds to what he already carries from this robbery; it becomes real money only in
        // RewardEveryoneHeistMoney.
        if (PlayerTeammateAI *teammate = playerCharacters[static_cast<std::size_t>(i)]->teammateAI.Get())
            teammate->heistMoney += part;
        totals[static_cast<std::size_t>(i)] += part;
        ids.push_back(i);
    }
    // The ids of all who got a part, the player's among them, in the order of the list.
    return ids;
}

int SinglePlayerCharacters::LootOfPlayer() const {
    const Ref<Player3RDCharacter> &player = Controlled();
    return player && player->teammateAI ? player->teammateAI->heistMoney : 0;
}

void SinglePlayerCharacters::RewardEveryoneHeistMoney() {
    // Read before the loop, which sets the player's loot to 0 along with that of the others.
    const int own = LootOfPlayer();
    int sharers = 0;
    for (std::size_t i = 0; i < playerCharacters.size(); ++i) {
        PlayerTeammateAI *teammate = playerCharacters[i]->teammateAI.Get();
        if (!teammate || teammate->heistMoney <= 0) continue;
        PlayerData::Instance->GivePlayerMoney(teammate->heistMoney, Number(Team::Robbers), static_cast<int>(i));
        // Emptied as soon as it is paid, so a second call pays nobody twice.
        teammate->heistMoney = 0;
        // Drops those who wait to hear of lost loot: his next life must not report money that was
        // paid out.
        teammate->OnHeistMoneyRewarded();
        ++sharers;
    }
    // The player is one of the sharers whenever own is above 0, so more than one means that a
    // teammate was paid too.
    if (own > 0) Tell(&FirstSteps::IsPaid, int(own), sharers > 1);
}

}
