/*
 * Decides whether somebody stands and shoots, closes in or goes back to his car, and settles each
 * shot. UpdateRanges has to run before Engage, which compares destinationDistanceSqr with the
 * engageDistanceSqr set there. Engage keeps its state between calls in engaging and hands single
 * rounds to Shoot, which counts the burst down in burstShotsLeft, pays through TakeAmmo and asks
 * HitRoll for the outcome. The sight test reaches HitRoll through targetVisible, and actionDelay
 * carries the pause before the next action.
 */
#include "characters/ai_aggressive.h"

#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/custom_agent.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "core/player_data.h"
#include "core/weapons.h"
#include "engine/random.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "vehicles/vehicle_info.h"
#include "weapons/character_weapon_info.h"
#include "weapons/character_weapons.h"
#include "weapons/weapon_shop.h"
#include "weapons/weaps_manager.h"

#include <cmath>

/// Standing to fight, and what becomes of the shots.
namespace game {

namespace {

constexpr float FastCar = 100, CarDrivesOff = 25; // squared speeds, see VehicleInfo::GetSpeed
constexpr int Misses = 99;

bool RobberyInProgress() { return Singleplayer::Instance->RobberyInProgress(); }

}

// A guard engages by the radius of his area, others by how far they see. With a shootingDistance
// of 20, a vehicle at squared speed 121 is seen from 40 and engaged within 1600 squared; at 81 it
// is 10 and 100.
void AIAggressive::UpdateRanges() {
    if (objective == AggressiveObjective::ProtectArea) {
        sightDistance = shootingDistance;
        engageDistanceSqr = protectRadius * protectRadius;
        return;
    }
    sightDistance = shootingDistance;
    if (targetKind == TargetKind::Vehicle && targetVehicle)
        sightDistance *= targetVehicle->GetSpeed() > FastCar ? 2.0f : 0.5f;
    engageDistanceSqr = sightDistance * sightDistance;
}

/// Stands and shoots as long as he sees the target, else looks for it.
void AIAggressive::Engage() {
    const bool hunts = objective == AggressiveObjective::SeekAndDestroy;
    const bool near = destinationDistanceSqr <= engageDistanceSqr;
    if (engaging && (near || targetVisible)) {
        // SightTest raises this flag but doesn't lower it, so an old sighting would pass for a new
        // one if it weren't cleared here.
        targetVisible = false;
        const Hit seen = SightTest(target.Get());
        if (targetVisible) {
            if (characterInfo->IsAiming() && IsFacingTarget()) Shoot(seen.distance);
            // Replaces the pause Shoot may just have set, as long as he isn't aiming yet or hasn't
            // come to a halt.
            if (!characterInfo->IsAiming() || Movement() != MovementState::Idle) PutOff(0.5f, 1);
            SetAnimation(MovementState::Idle, true);
        } else if (burstShotsLeft >= 1 && characterInfo->IsAiming()) {
            // The rest of a burst is still fired and paid for, but it can't hit: HitRoll answers
            // Misses while targetVisible is false.
            Shoot(OutOfSight);
        } else if (hunts) {
            if (increasedAggressivity)
                PutOff(0.2f, 0.6f);
            else
                PutOff(0.4f, 0.8f);
            constexpr float CloseBy = 50; // square metres
            // Halves the delay just drawn, so it has to follow PutOff: within about 7 metres 0.4
            // to 0.8 becomes 0.2 to 0.4.
            if (destinationDistanceSqr < CloseBy) actionDelay /= 2;
            Approach();
            engaging = false;
        }
        return;
    }
    if (engaging) {
        // Too far off and out of sight, he still empties the burst; a later call ends the
        // engagement.
        if (burstShotsLeft >= 1 && characterInfo->IsAiming())
            Shoot(OutOfSight);
        else
            engaging = false;
        return;
    }
    if (ShouldReturnToCar()) {
        MoveTo(hasVehicle->Position(), DestinationKind::Vehicle);
        SetAnimation(MovementState::Jogging, false);
    } else if (near) {
        // Only the state changes here; the sight test and the first shot are left to the next
        // call.
        engaging = true;
    } else {
        SightTest(target.Get());
        if (targetVisible) {
            engaging = true;
            SetAnimation(MovementState::Idle, true);
        } else if (hunts) {
            Approach();
        }
    }
    if (increasedAggressivity)
        PutOff(0.2f, 0.8f);
    else
        PutOff(0.5f, 1.5f);
}

// Heads for the target's walking point, not the point one aims at. When MoveTo declines he stands
// idle, without aiming.
void AIAggressive::Approach() {
    MoveOrStand(MoveTo(TargetPoint(true), DestinationKind::Target), MovementState::Jogging, false);
}

/// Nobody fires past his own shoulder.
bool AIAggressive::IsFacingTarget() const {
    // Height is left out, so somebody far above or below still counts as ahead if the bearing
    // fits.
    constexpr float Aside = 35; // degrees
    return Angle(Flat(targetTransform->Position() - Position()), Flat(ForwardAxis())) < Aside;
}

/// The target drives away and nobody sits in the police car.
bool AIAggressive::ShouldReturnToCar() const {
    if (objective != AggressiveObjective::SeekAndDestroy || !hasVehicle || targetKind != TargetKind::Vehicle ||
        !targetVehicle || destinationDistanceSqr <= engageDistanceSqr * 0.5f)
        return false;
    const CarAI *car = hasVehicle->carAI.Get();
    if (car && car->vehicleInfo && car->vehicleInfo->GetDriver()) return false;
    // With a shootingDistance of 20 and a squared speed of 36, engageDistanceSqr is 100: he turns
    // back from just over 50, since 36 exceeds CarDrivesOff. A standing vehicle sends him back
    // only beyond 300.
    return targetVehicle->GetSpeed() > CarDrivesOff || destinationDistanceSqr > engageDistanceSqr * 3;
}

// Shots

int AIAggressive::BurstLength() const {
    // Needs a weapon in hand; Shoot has checked that before it asks.
    const CharacterWeaponInfo &weapon = *characterInfo->weapons->currentWeapon;
    if (weapon.weaponType == CharacterWeaponType::Shotgun || weapon.weaponId == weapon::Sniper) return 1;
    Random &dice = Random::Shared();
    const int shots = weapon.weaponType == CharacterWeaponType::Automatic ? dice.Below(5, 10)
                      : TargetIsPlayer()                                  ? dice.Below(2, 6)
                                                                          : dice.Below(4, 8);
    return shots + (increasedAggressivity ? 3 : 0);
}

/// What hits is decided by distance and by how the target moves: below 3 hits, 3 grazes with a shotgun.
int AIAggressive::HitRoll(float distance) const {
    const bool atVehicle = targetKind == TargetKind::Vehicle && targetVehicle;
    // Hidden, dead or behind armor, the target can't be hit from any distance, as 99 lies above
    // both limits.
    if (!targetVisible || !target || !target->IsAlive() || (atVehicle && targetVehicle->armored)) return Misses;
    // Every full 3 metres raise the upper limit of the roll by one. A runner 12 metres off gets 4
    // + 4 = 8, cut to 5 on an ordinary day; somebody standing 5 metres away gets 1, raised to 2,
    // and a roll that low hits.
    int chance = static_cast<int>(distance / 3);
    if (atVehicle)
        chance += targetVehicle->GetSpeed() > FastCar ? 2 : 0;
    else if (const MovementState moves = IsReaper() ? MovementState::Idle : target->animations->CurrentMovement();
             moves != MovementState::Idle)
        chance += moves == MovementState::Running ? 4 : moves == MovementState::Jogging ? 3 : 2;
    const bool sniper = characterInfo->weapons->CurrentWeaponId() == weapon::Sniper;
    const bool harder = atVehicle || RobberyInProgress();
    const int lower = harder && !sniper ? 3 : 2, upper = harder ? 6 : 5;
    return Random::Shared().Below(1, std::clamp(chance, lower, upper));
}

void AIAggressive::Shoot(float distance) {
    CharacterWeaponInfo *weapon = characterInfo->weapons ? characterInfo->weapons->currentWeapon.Get() : nullptr;
    if (!weapon) return;
    Ref<CharacterInfo> victim = target;
    const bool shotgun = weapon->weaponType == CharacterWeaponType::Shotgun;
    // A new burst is opened only against a living target; one already begun goes on regardless.
    if (burstShotsLeft == 0) {
        if (!target || !target->IsAlive()) {
            PutOff(1, 3);
            return;
        }
        burstShotsLeft = BurstLength();
        // The opening shot goes to whoever sits nearest in a vehicle, the later ones to target
        // again.
        if (targetKind == TargetKind::Vehicle) victim = NearestTarget(true);
    }
    // Has to come before the shot: on false the crew member may have changed weapons, and the
    // pointer above would be out of date.
    if (!TakeAmmo()) {
        burstShotsLeft = 0;
        return;
    }
    weapon->Fire();
    --burstShotsLeft;
    // A shotgun's burst is a single shot, so without this exception it would take the long pause
    // after each round.
    if (burstShotsLeft > 0 || shotgun)
        actionDelay = weapon->fireRate;
    else
        PutOff(1, increasedAggressivity ? 2.0f : 3.0f);

    const int roll = HitRoll(distance);
    const bool hits = victim && (roll < 3 || (roll == 3 && shotgun));
    if (hits) {
        // With a damage of 40 a hit takes 20 to 40, a graze exactly 20.
        const float damage = roll < 3 ? Random::Shared().Real(weapon->damage / 2, weapon->damage) : weapon->damage / 2;
        victim->health->TakeDamage(
            damage, GameManager::Instance->CalculateDamageForce(characterInfo.Get()), characterInfo.Get(), false);
    }
    if (victim) victim->ShowShotInfo(&Object(), characterInfo->CharacterID(), hits);
    CharacterInfo *driver = targetKind == TargetKind::Vehicle && targetVehicle ? targetVehicle->GetDriver() : nullptr;
    // The driver is told as well when the shot was meant for somebody else, but as a miss.
    if (driver && victim != driver) driver->ShowShotInfo(&Object(), characterInfo->CharacterID(), false);
    Tell(&ActorsManager::AlertPeds, player::Himself(), Position(), false);
}

/// The crew shoots with what it has bought, and buys more as long as the money lasts.
bool AIAggressive::TakeAmmo() {
    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    Player3RDCharacter *member = IsTeammate() ? crew.GetPlayer3RDCharacter(characterAI.Get()) : nullptr;
    // Only crew members draw on a stock; for others a shot costs nothing.
    if (!member) return true;
    constexpr int MostMagazines = 3, AnyWeapon = -1;
    PlayerData &data = *PlayerData::Instance;
    const int team = Number(player::Team()), slot = crew.GetCharacterId(member);
    const CharacterWeaponInfo &weapon = *characterInfo->weapons->currentWeapon;
    if (data.GetWeaponAmmo(weapon.weaponId, team, slot) >= 1) {
        data.AdjustWeaponAmmo(weapon.weaponId, -1, team, slot);
        return true;
    }
    const WeaponShopList *shop = WeapsManager::Instance->weapsShopPanel.Get();
    ShopWeaponInfo *entry = shop ? shop->GetWeaponShopInfo(weapon.weaponId) : nullptr;
    int bought = 0;
    if (entry) entry->AdjustMagPrice();
    // With 250 in hand and a magPrice of 100 he buys two magazines and keeps 50. The cap of three
    // also ends the loop when the price is 0.
    for (; entry && bought < MostMagazines && data.GetPlayerMoney(slot) >= entry->magPrice; ++bought) {
        data.SetPlayerMoney(data.GetPlayerMoney(slot) - entry->magPrice, slot);
        data.AdjustWeaponAmmo(weapon.weaponId, weapon.maxAmmo, team, slot);
    }
    if (bought > 0) {
        data.UpdateWeaponsData(team);
        return true;
    }
    // Neither stock nor money, or nothing on sale: he changes weapons, and false makes Shoot drop
    // the burst.
    member->SelectWeapon(AnyWeapon);
    actionDelay = 1;
    return false;
}

}
