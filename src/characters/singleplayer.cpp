/*
 * Runs the upkeep of the player's game, clears and builds a team's content, and turns hits into
 * damage, blinding and alarm. SingleplayerUpdate drives the upkeep: the player's set-up, the
 * wanted state and drugs of a robber, and healing. ChangePlayerTeam clears the old content and
 * leaves the game paused, SetPlayerTeam builds the new content, and ResumeSingleplayer lifts the
 * pause. Gunshots and both kinds of grenade end in ApplyHits, which hands each hit to ApplyHit and
 * then decides whether the police heard it.
 */
#include "characters/singleplayer.h"

#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/grim_reaper_controller.h"
#include "characters/single_player_characters.h"
#include "core/game_colors.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "heists/heists_manager.h"
#include "houses/house_heists.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/traffic_manager.h"
#include "ui/death_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/shooting_controller.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr int CityManagers = 3;                             // actors, vehicles, robberies
constexpr float HealPause = 0.5f, HealPauseDrugged = 0.15f; // seconds for each point of health
constexpr float FullHealth = 100;

// Grenades
constexpr float MostBlast = 150, BlastLostPerMetre = 15, ShareOfOwnBlast = 1.0f / 3;
// Stun grenades
constexpr float MostBlinding = 15, BlindingRadius = 30, LeastBlinding = 0.5f, LongestBlinding = 10; // seconds, metres
constexpr float LooksAway = 120, LooksAside = 80, NearAllTheSame = 5;                               // degrees, metres

bool HoldsTaser() {
    const WeaponInfo *weapon = WeapsManager::Instance->CurrentWeapon();
    return weapon && weapon->isTaser;
}

// Leaves null, dead and fully healed characters alone, so callers can pass whatever they have.
void HealOnePoint(CharacterInfo *character) {
    if (character && character->IsAlive() && character->health->GetHealth() < FullHealth)
        character->health->SetHealth(character->health->GetHealth() + 1);
}

}

void Singleplayer::OnCreated() { Instance = *this; }

void Singleplayer::OnStart() {
    if (player::Himself()) player::Himself()->health->OnTakeDamage.Add(this, &Singleplayer::OnPlayerDamaged);
    Physics::SetLayersMeet(layer::Character, layer::Character, true);
    // Sees takes the first hit of a ray through these two layers: Default blocks the view,
    // PlayerPosition means he is in sight. Characters on their own layer are not in the mask and
    // so do not hide him.
    copSightMask = Bits(layer::Default, layer::PlayerPosition);
}

void Singleplayer::OnPlayerDamaged(CharacterInfo *attacker) {
    SinglePlayerCharacters::Instance->AskForHelp(&PlayerPosition::Instance->Object(), attacker);
}

// The game of a team

void Singleplayer::SingleplayerUpdate() {
    // The count must be seen at exactly three. Setting it back to zero keeps the set-up from
    // running again at the next update.
    if (readyToSetupPlayer == CityManagers) {
        GameManager::Instance->SetupPlayer();
        readyToSetupPlayer = 0;
    }
    if (player::Team() == Team::Robbers) {
        // The pause stops the wanted state alone; drugs still wear off and health still grows.
        if (!paused) UpdateWanted();
        WearOffDrugs();
    }
    RegenerateHealth();
}

void Singleplayer::WearOffDrugs() {
    CharacterHealth &health = *player::Himself()->health;
    if (health.drugged <= 0) return;
    health.drugged -= Time::Delta();
    // Passing zero happens in one update, and the clamp to zero makes the first test return from
    // then on, so the message appears once for each dose.
    if (health.drugged > 0) return;
    health.drugged = 0;
    Tell(&ObjectivesUI::ShowNotification, Colored("Drugs effect is over!", {1, 0.5f, 0, 1}), "", 3);
}

void Singleplayer::RegenerateHealth() {
    if (Time::Now() - lastRegenTime < HealPause) return;
    // Drugs shorten the wait by dating the stamp back. Healed at 10 s, a drugged player gets the
    // stamp 9.65 and his next point after 10.15 s instead of 10.5 s. The teammates share this
    // clock, so they heal faster as well.
    lastRegenTime = Time::Now() - (player::Himself()->health->drugged > 0 ? HealPause - HealPauseDrugged : 0);
    HealOnePoint(player::Himself());
    // The controlled member is skipped because the player has had his point already.
    for (const Ref<Player3RDCharacter> &member : SinglePlayerCharacters::Instance->playerCharacters)
        if (member && member != PlayerController::Instance->current3RDCharacter)
            HealOnePoint(member->characterInfo.Get());
}

// Passes the team on to the heists and the crew but does not store it.
void Singleplayer::SetPlayerTeam(Team team) {
    Tell(&MapUIManager::SetPlayerArrowColor,
        team == Team::Cops ? GameColors::Instance->copBlue : GameColors::Instance->robberGrey);
    GameManager::Instance->UpdatePlayerMoney(false, 0);
    GameManager::Instance->currentMoney = static_cast<float>(player::Money());
    if (WeapsManager *weapons = PlayerController::Instance->weapsManager.Get()) weapons->SyncWithTeamWeapons();
    Tell(&HeistsManager::CreateHeists, team);
    Tell(&SinglePlayerCharacters::CreatePlayerCharacters, team);
}

// The heists hear of the change before they are removed, and the weapon data is updated while the
// crew still exists. The game stays paused afterwards until ResumeSingleplayer is called.
void Singleplayer::ChangePlayerTeam() {
    Tell(&HeistsManager::OnPlayerChangeTeam);
    Tell(&HouseHeists::OnPlayerChangeTeam);
    PauseSingleplayer();
    PlayerData::Instance->UpdateWeaponsData();
    Tell(&HeistsManager::RemoveAllHeists);
    Tell(&SinglePlayerCharacters::DeletePlayerCharacters);
}

// New cars and people are refused first, so that none are requested while the present ones are
// being streamed out.
void Singleplayer::PauseSingleplayer() {
    paused = true;
    TrafficManager::Instance->requestCars = false;
    ActorsManager::Instance->requestPeds = false;
    if (VehicleStreamer::Instance) {
        VehicleStreamer::Instance->PauseVehicleStreaming();
        VehicleStreamer::Instance->UnstreamAllVehicles();
    }
    Tell(&ActorsManager::ForceStreamOutAllActors);
}

// The streamer's object is activated before streaming resumes, and requests for cars and people
// are allowed last.
void Singleplayer::ResumeSingleplayer() {
    paused = false;
    if (VehicleStreamer::Instance) {
        VehicleStreamer::Instance->Object().SetActive(true);
        VehicleStreamer::Instance->ResumeVehicleStreaming();
    }
    TrafficManager::Instance->requestCars = true;
    ActorsManager::Instance->requestPeds = true;
}

// The player's shots

/// Applies one hit. True when it leaves a shot quiet that was quiet before.
bool Singleplayer::ApplyHit(const TargetHitInfo &hit, bool stun, bool taser) {
    SceneObject &target = *hit.transform;
    CharacterInfo *player = player::Himself();
    // The car itself takes no damage here; an ordinary driver flees, while police and other kinds
    // of driver are left alone.
    if (target.Tag() == tag::Car) {
        auto *driver = target.GetBelow<CarAI>();
        if (driver && driver->IsEnabled() && driver->currentAIType == CarAIType::TrafficCar && !driver->IsCopCar())
            driver->MakeRunFromPlayer(&PlayerPosition::Instance->Object());
        return true;
    }
    if (target.Tag() == tag::Player) {
        // For stun hits the damage field carries the strength of the blinding in seconds, not
        // health points.
        if (stun) {
            Tell(&DeathUI::ShowBlindScreen, hit.damage);
        } else {
            // The player was caught by his own shot or blast, so no attacker is named.
            player->health->TakeDamage(hit.damage, hit.force, nullptr, false);
        }
        return true;
    }
    if (target.Tag() != tag::Character && target.Tag() != tag::GrimReaper) return true;

    Tell(&ShootingController::ShowHitCrosshair);
    if (target.Tag() == tag::GrimReaper) {
        Tell(&GrimReaperController::GetHit, hit.damage, true);
        return true;
    }
    auto *character = target.Get<CharacterInfo>();
    if (!character) return true;
    auto *mind = target.Get<AICharacter>();
    // Stun grenades and tasers start out quiet. Hitting a character returns false, which makes
    // them loud, while a taser shot that hits nobody alerts no one.
    if (stun) {
        if (mind) mind->GetBlinded(hit.damage, player);
        return false;
    }
    if (taser) {
        if (mind) mind->GetTasered(hit.damage, player);
        return false;
    }
    // Returning true does not hush an ordinary shot: ApplyHits lets a hit turn quiet off but never
    // on.
    if (!GameManager::Instance->CanDamageCharacter(character)) return true;
    character->health->TakeDamage(hit.damage, hit.force, player, false);
    SinglePlayerCharacters::Instance->AskForHelp(&PlayerPosition::Instance->Object(), character);
    return true;
}

void Singleplayer::OnPlayerShoot(const std::vector<TargetHitInfo> &hits, bool stun) {
    ApplyHits(hits, stun, HoldsTaser());
}

void Singleplayer::ApplyHits(const std::vector<TargetHitInfo> &hits, bool stun, bool taser) {
    // Inside the Halloween mansion even gunfire starts out quiet, and an ordinary hit there leaves
    // it so.
    bool quiet = stun || taser || HouseHeists::IsHalloweenMansion(GameManager::Instance->PlayerInHouseInterior());
    Vec3 point = Zero;
    for (const TargetHitInfo &hit : hits) {
        if (!hit.transform) continue;
        point = hit.point;
        if (!ApplyHit(hit, stun, taser)) quiet = false;
    }
    if (player::Team() != Team::Robbers || quiet) return;

    // Zero means that nothing was hit, so the noise is placed where the player stands. With
    // several hits the last valid one gives the place.
    if (point == Zero) point = player::Place();
    CharacterInfo *player = player::Himself();
    int cops = 0;
    // Both calls are needed for their effect on people and cars, not just for the count. Police
    // who notice raise an unwanted player to level one; a higher level is left as it is.
    cops += ActorsManager::Instance->AlertPeds(player, point, false);
    cops += VehicleStreamer::Instance->AlertCopCars(player, point, false);
    if (wantedLevel == 0 && cops > 0) SetWantedLevel(1);
}

void Singleplayer::ApplyGrenadeExplosionDamage(std::vector<TargetHitInfo> hits) {
    for (TargetHitInfo &hit : hits) {
        if (!hit.transform) continue;
        // Closer than one metre counts as no distance and gives the full 150. At 4 m the blast
        // does 150 - 60 = 90, or 30 to the player himself, and from 10 m on nothing.
        const float distance = hit.sqrDistance < 1 ? 0 : std::sqrt(hit.sqrDistance);
        hit.damage = Clamp(MostBlast - BlastLostPerMetre * distance, 0, MostBlast);
        if (hit.transform->Tag() == tag::Player) hit.damage *= ShareOfOwnBlast;
    }
    ApplyHits(hits, false, false); // whatever the thrower holds by now
}

void Singleplayer::ApplyStunGrenadeExplosionDamage(Vec3 point, std::vector<TargetHitInfo> hits) {
    for (TargetHitInfo &hit : hits) {
        if (!hit.transform) continue;
        // The loss grows with the square of the distance: at 15 m it is 15 * 225 / 900 = 3.75,
        // which leaves 11.25. Somebody facing the flash then gets the limit of 10 seconds,
        // somebody turned aside 3.75.
        float strength = MostBlinding - MostBlinding * hit.sqrDistance / (BlindingRadius * BlindingRadius);
        const float angle = Angle(point - hit.transform->Position(), hit.transform->ForwardAxis());
        // The angle is 0 for somebody who looks straight at the flash and 180 for somebody with
        // his back to it.
        if (angle > LooksAway) {
            if (hit.sqrDistance > NearAllTheSame * NearAllTheSame) {
                // An emptied hit has no transform, so ApplyHits passes over it. Within 5 m a
                // turned back still leaves a quarter of the effect.
                hit = {};
                continue;
            }
            strength /= 4;
        } else if (angle > LooksAside) {
            strength /= 3;
        }
        // The lower limit also lifts negative strengths from beyond 30 m, so a hit that was not
        // emptied blinds for at least half a second.
        hit.damage = Clamp(strength, LeastBlinding, LongestBlinding);
    }
    ApplyHits(hits, true, false);
}

}
