/*
 * Keeps the list of possible targets, picks one and tests whether it can be seen. UpdateTarget
 * drops a target that is no longer valid, follows it into and out of vehicles and otherwise lets
 * ScanTargets look for a better one; changes of person go through SetTarget, which resets the
 * state of the fight. SightTest reports through its Hit and through targetVisible, a flag it only
 * raises, so callers that want a fresh answer clear it first. Crew members share playerEnemies on
 * top of their own list.
 */
#include "characters/ai_aggressive.h"

#include "characters/ai_character.h"
#include "characters/grim_reaper_controller.h"
#include "characters/single_player_characters.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/time.h"
#include "houses/interiors.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/ik_controller.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "vehicles/vehicle_info.h"
#include "weapons/character_weapons.h"

#include <algorithm>

/// Whom somebody fights, and whether he sees him.
namespace game {

namespace {

constexpr float Eyes = 1.5f; // metres above the feet
// What is left out here doesn't block the view, bodies on the ground among it.
constexpr LayerMask Sight =
    AllLayers & ~Bits(layer::VehicleColliderFC, layer::PlayerPosition, layer::IgnoreRaycast, layer::Ragdoll);

/// The player's own place is the middle of his body, everybody else's the feet.
bool IsPlayer(const CharacterInfo &character) { return character.configType == CharacterConfigType::Player; }
bool IsLow(const CharacterInfo &character) { return character.IsCrouching() || !character.IsAlive(); }

}

// The list

int AggressiveTargetList::Count() const {
    const int own = static_cast<int>(characters.size());
    const SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    // The shared enemies follow the own ones, so a character may turn up twice.
    return owner.IsTeammate() ? own + static_cast<int>(crew.playerEnemies.size()) : own;
}

CharacterInfo *AggressiveTargetList::Get(int index) const {
    // The index has to be below Count: for anybody outside the crew a higher one would reach into
    // the crew's enemies.
    const auto place = static_cast<std::size_t>(index);
    return place < characters.size()
               ? characters[place].Get()
               : SinglePlayerCharacters::Instance->playerEnemies.at(place - characters.size()).Get();
}

void AggressiveTargetList::Add(CharacterInfo &character) {
    if (std::find(characters.begin(), characters.end(), &character) == characters.end())
        characters.emplace_back(character);
}

/// Whoever fights the player fights his crew as well, and becomes their enemy.
void AIAggressive::AddTarget(CharacterInfo &character) {
    targets.Add(character);
    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    if (!IsPlayer(character)) return;
    std::vector<Ref<CharacterInfo>> &enemies = crew.playerEnemies;
    // Entered once, however often he is set on the player.
    if (std::find(enemies.begin(), enemies.end(), characterInfo) == enemies.end()) enemies.push_back(characterInfo);
    for (const Ref<Player3RDCharacter> &member : crew.playerCharacters)
        if (member) targets.Add(*member->characterInfo);
}

// Choosing

bool AIAggressive::IsValidTarget(const CharacterInfo *character) const {
    if (!character || !character->IsAlive()) return false;
    // Somebody in a vehicle skips these checks, since his own object may be switched off there. On
    // foot, a character with weapons but none in hand is no threat and no target.
    if (!character->InVehicle() &&
        (!character->Object().IsActive() || (character->weapons && !character->weapons->currentWeapon)))
        return false;
    // The crew member the player is steering is left out.
    const Player3RDCharacter *controlled = PlayerController::Instance->current3RDCharacter.Get();
    return !controlled || controlled->characterInfo != character;
}

CharacterInfo *AIAggressive::NearestTarget(bool vehiclesFirst) const {
    // With vehiclesFirst somebody on foot counts as this far away, so he is chosen only if nobody
    // sits within about 1000 metres.
    constexpr float LastOfAll = 999999;
    CharacterInfo *nearest = nullptr;
    float best = std::numeric_limits<float>::infinity();
    for (int i = 0; i < targets.Count(); ++i) {
        CharacterInfo *character = targets.Get(i);
        if (!IsValidTarget(character)) continue;
        const SceneObject *seat = character->InVehicle() ? character->GetVehicleSeatTransform() : nullptr;
        const float far = !seat && vehiclesFirst
                              ? LastOfAll
                              : SquaredDistance(Position(), seat ? seat->Position() : character->Position());
        // On a tie the earlier entry stays. An empty list, or one without valid targets, gives
        // null.
        if (far >= best) continue;
        best = far;
        nearest = character;
    }
    return nearest;
}

void AIAggressive::SetTarget(CharacterInfo *character) {
    targetTransform = character ? &character->Object() : nullptr;
    destinationKind = DestinationKind::None;
    engaging = targetVisible = false;
    // Without a new character target keeps its old value; the next UpdateTarget clears it if
    // nobody is found.
    if (!character) return;
    target = character;
    // Also for somebody who is sitting in a vehicle: UpdateTarget corrects the kind on its next
    // pass.
    targetKind = TargetKind::Character;
    if (IsTeammate() && characterInfo->weapons && !characterInfo->weapons->currentWeapon &&
        SinglePlayerCharacters::Instance) {
        constexpr int TheBest = -1;
        if (Player3RDCharacter *member = SinglePlayerCharacters::Instance->GetPlayer3RDCharacter(characterAI.Get()))
            member->SelectWeapon(TheBest);
    }
    if (characterInfo->ikController) characterInfo->ikController->SetAimAngle(0.0f);
}

/// True when it has changed.
bool AIAggressive::UpdateTarget() {
    constexpr float LosesSightOf = 2; // seconds
    // In the middle of a burst the target stays the same, so the shots aren't spread over several
    // people.
    if (burstShotsLeft >= 1 || objective == AggressiveObjective::FallBack) return false;
    if (!targetTransform) {
        if (CharacterInfo *nearest = NearestTarget(false)) {
            SetTarget(nearest);
            return true;
        }
        target = nullptr;
    } else if (!IsValidTarget(target.Get())) {
        SetTarget(NearestTarget(false));
        turnDelay = LosesSightOf;
        // He has got out: aim and way go back from the vehicle to himself.
        return true;
    } else if (targetKind == TargetKind::Vehicle && target->Object().IsActive()) {
        targetTransform = target->Object();
        targetKind = TargetKind::Character;
        // His own object is switched off inside, so from now on the vehicle stands for him.
        return true;
    } else if (targetKind == TargetKind::Character && target->InVehicle() && !target->Object().IsActive()) {
        targetVehicle = target->GetVehicle();
        targetTransform = targetVehicle->Object();
        targetKind = TargetKind::Vehicle;
        return true;
    }
    // As long as he sees his target and is fighting it, nobody else is considered.
    if ((!targetVisible || !engaging) && ScanTargets()) return true;
    if (!HaveTarget()) PutOff(0.2f, 0.5f);
    return false;
}

/// Looks now and then whether somebody else is easier to hit.
bool AIAggressive::ScanTargets() {
    constexpr float Pause = 2, AfterNothing = 1; // seconds
    if (Time::Now() - lastTargetScanTime < Pause || targets.Count() <= 1) return false;
    const auto choose = [this](CharacterInfo *character) {
        SetTarget(character);
        lastTargetScanTime = Time::Now();
        return true;
    };
    // Cleared so that each test below speaks for its own character; the old value is put back if
    // nobody is chosen.
    const bool before = std::exchange(targetVisible, false);
    for (int i = 0; i < targets.Count(); ++i) {
        CharacterInfo *character = targets.Get(i);
        if (!IsValidTarget(character) ||
            SquaredDistance(character->Position(), Position()) >= shootingDistance * shootingDistance)
            continue;
        SightTest(character);
        if (!targetVisible) continue;
        // The list goes in order: with A, B and C and B as the target, a visible A takes over, but
        // if only B is seen he stays with B and C isn't tested.
        if (character == target.Get()) break;
        return choose(character);
    }
    targetVisible |= before;
    // A guard prefers the player even unseen.
    if (objective == AggressiveObjective::ProtectArea && !TargetIsPlayer())
        for (int i = 0; i < targets.Count(); ++i)
            if (CharacterInfo *character = targets.Get(i);
                character && IsPlayer(*character) && IsValidTarget(character))
                return choose(character);
    // Backdated by a second, so after a vain search the next comes after 1 second instead of 2.
    lastTargetScanTime = Time::Now() - AfterNothing;
    return false;
}

bool AIAggressive::TargetIsPlayer() const { return target && IsPlayer(*target); }

bool AIAggressive::IsReaper() const {
    return GrimReaperController::Instance && &GrimReaperController::Instance->Object() == targetTransform.Get();
}

int AIAggressive::TargetHouseInterior() const {
    if (!target || !HaveTarget() || IsReaper() || !target->InInterior() ||
        !GameManager::IsHouseInterior(target->GetInteriorId()) || !target->GetInterior())
        return -1;
    return target->GetInteriorId();
}

// Seeing

/// Where to aim at him, or to walk to.
Vec3 AIAggressive::TargetPoint(bool walking) const {
    constexpr float AboveGround = 0.1f;
    // Falls back to the bare transform, then to his own place, so callers get a usable point
    // without a target.
    if (!target) return targetTransform ? targetTransform->Position() : Position();
    if (const VehicleInfo *vehicle = target->GetVehicle()) {
        Vec3 point = vehicle->Position();
        // Takes the height of the front seat, where people sit, and keeps the middle of the
        // vehicle otherwise.
        if (!vehicle->seats.empty() && vehicle->seats.front()) point.y = vehicle->seats.front()->Position().y;
        return point;
    }
    if (!walking) return SightPoint(*target);
    if (IsPlayer(*target)) return PlayerPosition::Instance->GetPlayerPosition(true) + Up * AboveGround;
    return target->Position() + Up * AboveGround;
}

Vec3 AIAggressive::SightPoint(const CharacterInfo &character) const {
    if (const VehicleInfo *vehicle = character.GetVehicle()) return vehicle->Position();
    // The player's heights are those of the others less one metre, because his position lies that
    // much higher in the body.
    const float height = IsPlayer(character) ? (IsLow(character) ? -0.5f : 0.5f) : IsLow(character) ? 0.5f : Eyes;
    return character.Position() + Up * height;
}

bool AIAggressive::IsTargetHit(const Hit &hit, const CharacterInfo &character) const {
    // Parts hanging below the wanted object count as hits too, such as a door of the vehicle.
    const SceneObject &wanted = character.InVehicle() ? character.GetVehicle()->Object() : character.Object();
    return &hit.Object() == &wanted || hit.Object().IsBelow(wanted);
}

Hit AIAggressive::SightTest(CharacterInfo *character) {
    if (!character) return {};
    const Vec3 eyes = Position() + Up * Eyes;
    const Vec3 way = Normalized(SightPoint(*character) - eyes);
    Hit hit = Physics::Ray(eyes, way, sightDistance, Sight);
    if (hit && hit.Object().Tag() == tag::Glass) { // one sees and shoots through it
        const float pane = hit.distance;
        // Starts a millimetre behind the pane, or it would hit the same glass again. With a
        // sightDistance of 40 and a pane at 10 metres, 30 remain; a hit 12 metres further on is
        // returned as 22. A second pane blocks the view.
        hit = Physics::Ray(hit.point + way * 0.001f, way, sightDistance - pane, Sight);
        hit.distance += pane;
    }
    // Both have to be in the same interior; whatever is hit, the caller still gets its distance.
    if (hit && character->GetInteriorId() == characterInfo->GetInteriorId() && IsTargetHit(hit, *character))
        targetVisible = true;
    return hit;
}

}
