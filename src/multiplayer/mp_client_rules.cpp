/*
 * Applies the server's word on health, revival and vehicles to the local game, and reports back
 * what this client sees. Health entries pass a lateness check into the player list, then go to the
 * local player's rules or to another player's shown character. Revival is a conversation through
 * one field, waitingRevive: OnReviveStatus and StopWaiting write it while the WaitForRevive
 * routine polls it and counts it down. Team sizes are counted from the same player list to decide
 * which side a player may join. The grenade and vehicle methods look up objects in the local
 * world, message the server about them and update map icons and sirens.
 */
#include "multiplayer/mp_client.h"

#include "ads/custom_ads_manager.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/time.h"
#include "heists/mp_heists.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_floating_nickname.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "multiplayer/team_rules.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "ui/map_ui_manager.h"
#include "vehicles/vehicle_siren.h"
#include "weapons/grenade.h"
#include "weapons/shooting_controller.h"
#include "world/pool_manager.h"

namespace game {

namespace {
constexpr float FreshHealth = 5;   // seconds
constexpr float SeesGrenade = 200; // metres
// All are negative, so every test for waitingRevive > 0 reads them as not waiting. They arrive as
// tenths: -1000 from the server becomes Respawn.
constexpr float Respawn = -100, AllDead = -200, Revived = -300; // instead of the seconds that somebody waits for help

void ShowReviveWait(float seconds) {
    Tell(&DeathUI::UpdateWaitForRevive,
        fmt::format("Waiting for revive\n<color=red>{}</color>", static_cast<int>(seconds)));
}

}

// Team balance

int MPClient::TeamSize(Team team, int clan) const {
    // Player numbers start at 1, and a number without player info counts as nobody. Clan 0 means
    // that the clan doesn't matter.
    int count = 0;
    for (int number = 1; number <= playersList->Count(); number++) {
        const MPPlayerInfo *player = playersList->GetPlayerInfo(number);
        count += player && player->playerTeam == Number(team) && (clan == 0 || player->playerClan == clan);
    }
    return count;
}

int MPClient::CopsOnline() const { return TeamSize(Team::Cops); }
int MPClient::RobbersOnline() const { return TeamSize(Team::Robbers); }

bool MPClient::TeamsBalanced() const {
    return deebug || AreTeamsBalanced(serverInfo, MAX_PLAYERS, RobbersOnline(), CopsOnline());
}

int MPClient::TeamAvailableToJoin(int playerNumber, bool ignoreClans) const {
    // Works on a copy, so that the two relaxations below never reach serverInfo.
    ServerInfo settings = serverInfo;
    settings.teamBalance &= !deebug;
    settings.clansOnly &= !ignoreClans;
    const MPPlayerInfo *player = playersList->GetPlayerInfo(playerNumber);
    // An unknown player is treated as one without a clan, and then the clan sizes below are not
    // counted.
    const int clan = player ? player->playerClan : 0;
    TeamSizes sizes{RobbersOnline(), CopsOnline()};
    if (clan > 0) {
        sizes.clanRobbers = TeamSize(Team::Robbers, clan);
        sizes.clanCops = TeamSize(Team::Cops, clan);
    }
    return AvailableTeam(settings, MAX_PLAYERS, sizes, clan);
}

// Health

void MPClient::HPUpdate(
    int attacker, const std::vector<PlayerHealthEntry> &entries, int cause, float time, Vec3 explosion) {
    for (const PlayerHealthEntry &entry : entries)
        HPUpdate(attacker, entry, cause, time, explosion);
}

bool MPClient::HPUpdate(int attacker, const PlayerHealthEntry &entry, int cause, float time, Vec3 explosion) {
    if (!playersList->IsPlayerConnected(entry.player)) return false;
    MPPlayerData &player = playersList->GetPlayerData(entry.player);
    // The clock runs in a circle: what lies a little behind the newest stamp is late.
    constexpr float LateWithin = 0.05f;
    // Example with a maxLocalTime of 1000: after stamp 10, stamp 8 is 2 behind and is dropped, as
    // 2 is under 50. Stamp 12 gives -2, which wraps to 998 and passes as new. An equal stamp gives
    // 0 and passes too, so several entries with one time all count.
    const float behind = Repeat(player.lastHPUpdate - time, maxLocalTime);
    // Lateness is judged only within five local seconds of the last accepted update. After a
    // longer silence whatever stamp comes is taken, so an old stamp can't block a player for good.
    const bool fresh = player.lastHPUpdate2 > 0 && Time::Now() - player.lastHPUpdate2 < FreshHealth;
    if (fresh && behind > 0 && behind < maxLocalTime * LateWithin) return false;
    player.lastHPUpdate = time;
    player.lastHPUpdate2 = Time::Now();

    const bool mine = entry.player == myPlayerId;
    MPCharacterIdentity *shown = player.controlledCharacter.Get();
    // Has to come before SetHealthAndArmour, because IsAlive is asked about the state that this
    // entry is about to replace.
    if (!mine && !player.IsAlive(false) && entry.health != 0 && shown) shown->characterInfo->TriggerRevive();
    player.SetHealthAndArmour(entry.health, entry.armour);
    if (mine)
        TakeOwnHealth(attacker, entry, cause, explosion);
    else if (shown && shown->Object().IsActive() && player.health <= 0)
        shown->characterInfo->TriggerDeath(DeathForce(attacker, cause, explosion, *shown->characterInfo));
    return true;
}

// Gives null when the player has no character here, so callers must check the result.
CharacterInfo *MPClient::CharacterOf(int playerNumber) const {
    if (playerNumber == myPlayerId) return GameManager::Instance ? player::Himself() : nullptr;
    const MPCharacterIdentity *shown = playersList->GetPlayerData(playerNumber).controlledCharacter.Get();
    return shown ? shown->characterInfo.Get() : nullptr;
}

void MPClient::TakeOwnHealth(int attacker, const PlayerHealthEntry &entry, int cause, Vec3 explosion) {
    Multiplayer *rules = Multiplayer::Instance.Get();
    if (!rules) return;
    // Damage by one's own hand has no foreign shooter, so it is moved to the branch that works
    // with the explosion's position.
    if (attacker == myPlayerId && cause == PlayerHealthMessage::Player) cause = PlayerHealthMessage::Reaper;
    if (attacker != 0 && cause == PlayerHealthMessage::Player) {
        rules->OnTakeDamage(CharacterOf(attacker), entry.health, entry.armour);
    } else if (cause >= PlayerHealthMessage::Reaper) {
        GameManager *manager = GameManager::Instance.Get();
        const Vec3 force =
            manager ? manager->CalculateExplosionForce(explosion, manager->playerCharacterInfo.Get()) : Zero;
        rules->OnTakeDamage(entry.health, entry.armour, force);
    } else if (cause == PlayerHealthMessage::News) {
        rules->OnHPUpdate(entry.health, entry.armour);
    }
}

Vec3 MPClient::DeathForce(int attacker, int cause, Vec3 explosion, CharacterInfo &victim) const {
    GameManager *manager = GameManager::Instance.Get();
    if (!manager) return Zero;
    // A zero vector stands for no explosion. Otherwise the explosion decides the force, even when
    // an attacker is known.
    if (!(explosion == Zero)) return manager->CalculateExplosionForce(explosion, &victim);
    CharacterInfo *shooter = attacker != 0 && cause == PlayerHealthMessage::Player ? CharacterOf(attacker) : nullptr;
    return shooter ? manager->CalculateDamageForce(shooter) : Zero;
}

// Reviving

bool MPClient::ShouldWaitForRevive() {
    const bool cop = GameManager::Instance && player::IsCop();
    const MPHeist *heist = MPHeists::Instance ? MPHeists::Instance->CurrentHeistInfo() : nullptr;
    if (cop || !heist || heist->CrewCount() < 2 || !heist->IsMember(myPlayerId)) return false;
    // A routine left from an earlier death would share waitingRevive with the new one, and both
    // would count it down.
    reviveRoutine.Stop();
    Start(reviveRoutine, WaitForRevive());
    return true;
}

Routine MPClient::WaitForRevive() {
    constexpr float Step = 0.1f, AnswerWithin = 5; // seconds
    // Cleared before the request goes out, so that a value left from an earlier wait isn't taken
    // for the answer.
    myPlayerData().waitingRevive = 0;
    SendClientMessage(client_command::WaitsForRevive, 0, 0);
    Tell(&CustomAdsManager::ShowBannerAd, CustomAdsManager::BannerPosition::Bottom);
    co_await Seconds(Step);
    // Polls every 0.1 seconds for about five seconds. A positive value is the answer and ends the
    // loop; Respawn or running out of time respawns the player at once.
    for (float left = AnswerWithin; myPlayerData().waitingRevive <= 0;) {
        left -= Step;
        if (myPlayerData().waitingRevive == Respawn || left <= 0) {
            myPlayerData().waitingRevive = 0;
            Tell(&GameManager::RespawnNow);
            co_return;
        }
        co_await Seconds(Step);
    }
    ShowReviveWait(myPlayerData().waitingRevive);
    Tell(&DeathUI::ShowWaitForRevive);
    co_await Seconds(1);
    // The field is read anew each second because OnReviveStatus may change it meanwhile: a new
    // positive value continues the count from there, and AllDead ends it. From 2.5 the screen
    // shows 2, 1, 0 and 0, the last for -0.5, which also ends the loop.
    while (myPlayerData().waitingRevive > 0) {
        ShowReviveWait(myPlayerData().waitingRevive -= 1);
        co_await Seconds(1);
    }
    const bool allDead = myPlayerData().waitingRevive == AllDead;
    myPlayerData().waitingRevive = 0;
    Tell(&DeathUI::UpdateWaitForRevive,
        allDead ? "\n<color=red>All crew members are dead!</color>" : "\n<color=red>You ran out of time!</color>");
}

void MPClient::StopWaiting(int playerNumber) {
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    player.waitingRevive = 0;
    const MPCharacterIdentity *shown = player.controlledCharacter.Get();
    if (shown && shown->floatingName) shown->floatingName->SetWaitingRevive(false);
}

void MPClient::ClearPlayersReviveInfo() {
    for (int number = 1; number <= playersList->Count(); number++)
        if (playersList->IsPlayerConnected(number)) StopWaiting(number);
}

void MPClient::OnReviveStatus(int playerNumber, int value) {
    constexpr int UsedMedicalKit = -5000;
    // Takes one kit from the local player's stock and leaves before waitingRevive is touched, so a
    // running countdown goes on.
    if (value == UsedMedicalKit && playerNumber == myPlayerId) {
        PlayerData *progress = PlayerData::Instance.Get();
        if (!progress || !progress->playerWeapons) return;
        progress->playerWeapons->SetMedKit(progress->playerWeapons->HaveMedKit() - 1);
        progress->UpdateWeaponsData();
        return;
    }
    // The value comes in tenths of a second: 300 means 30 seconds, and -3000 gives exactly -300,
    // so comparing with Revived by equality works.
    const float seconds = static_cast<float>(value) / 10;
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    const MPCharacterIdentity *shown = player.controlledCharacter.Get();
    player.waitingRevive = seconds;
    if (seconds == Revived) {
        player.waitingRevive = 0;
        if (playerNumber == myPlayerId) {
            // Stopped before the revival, since the routine would take the zero just stored for
            // the end of the countdown and announce that time ran out.
            reviveRoutine.Stop();
            Tell(&GameManager::RevivePlayer);
        }
    } else if (player.waitingRevive == 0 && playerNumber != myPlayerId && player.mpPlayerInfo->isSpawned == 1 &&
               shown && shown->iconId != -1) {
        Tell(&MapUIManager::UpdateMPlayerStatus, shown->iconId, static_cast<float>(player.health));
    }
    if (playerNumber != myPlayerId && shown && shown->floatingName)
        shown->floatingName->SetWaitingRevive(player.waitingRevive > 0);
    // Gets the seconds as received, so it can still see Revived although the stored field is
    // already 0.
    if (charactersStreamer) charactersStreamer->OnReviveStatusChanged(playerNumber, seconds);
}

const ObeysOfPlayer revive(
    server_command::Revive, [](int player, int status) { Client().OnReviveStatus(player, status); });

void MPClient::ReviveLoadingComplete() {
    if (!charactersStreamer) return;
    charactersStreamer->ReviveLoadingComplete();
    SendClientMessage(client_command::Revived, 0, charactersStreamer->GetReviveId());
}

void MPClient::OnPlayerRevived(int playerNumber) {
    if (!playersList->IsPlayerConnected(playerNumber)) return;
    StopWaiting(playerNumber);
    if (playerNumber == myPlayerId) Tell(&GameManager::RevivePlayer);
}

// Explosions

/// Tells the server whom an explosion reaches here.
void MPClient::SendGrenadeConfirmation(Grenade *grenade, int owner, int number) {
    PoolManager *pool = PoolManager::Instance.Get();
    // A caller without the object can pass null: the number and owner find it in the pool, first
    // among ordinary grenades, then among stun grenades.
    if (owner > 0 && !grenade && pool) {
        grenade = pool->GetGrenadeById(number, owner);
        if (!grenade) grenade = pool->GetStunGrenadeById(number, owner);
    }
    if (!grenade || !GameManager::Instance || !PlayerPosition::Instance) return;
    const bool impact = grenade->grenadeType == GrenadeType::ImpactGrenade;
    // An impact grenade counts even when its object is no longer active. Distances are compared
    // squared, which spares a square root.
    if ((!impact && !grenade->Object().IsActive()) ||
        SquaredDistance(grenade->Position(), player::Place()) >= SeesGrenade * SeesGrenade)
        return;

    GrenadeConfirmationMessage message;
    message.kind = static_cast<int>(grenade->grenadeType) + 1;
    message.owner = owner;
    message.grenadeId = number;
    message.hasPosition = impact;
    message.position = grenade->Position();
    const float radius = grenade->grenadeType == GrenadeType::StunGrenade ? 30 : 10;
    for (const TargetHitInfo &hit : GameManager::Instance->GetExplosionHits(grenade->Position(), radius)) {
        const SceneObject *target = hit.transform.Get();
        if (!target) continue;
        // Kinds and ids are pushed in pairs, so both lists keep the same length and order. A car
        // without multiplayer info stays Other with id 0, and a character without an identity is
        // sent with id 0.
        int kind = GrenadeConfirmationMessage::Other, id = 0;
        if (target->Tag() == tag::Car) {
            const auto *vehicle = target->Get<MPVehicleIdentity>();
            if (vehicle && vehicle->mpVehicleInfo) {
                kind = GrenadeConfirmationMessage::Vehicle;
                id = vehicle->mpVehicleInfo->vehicleId;
            }
        } else if (target->Tag() == tag::Character || target->Tag() == tag::Player) {
            const auto *character = target->Get<MPCharacterIdentity>();
            kind = GrenadeConfirmationMessage::Character;
            id = target->Tag() == tag::Player ? myPlayerId : character ? character->owner : 0;
        }
        message.targetKinds.push_back(kind);
        message.targetIds.push_back(id);
    }
    Send(message);
}

// Vehicles that appear and disappear here

void MPClient::ShowOccupants(const MPVehicleInfo &vehicle, bool near) {
    const VehicleInfo *car = vehicle.spawnedCar.Get();
    // Stops at the shorter of the two seat lists, and doesn't run at all without a spawned car.
    // Seat value 0 means nobody sits there.
    for (std::size_t seat = 0; car && seat < std::min(vehicle.seats.size(), car->seats.size()); seat++) {
        const int player = vehicle.seats[seat];
        const MPCharacterIdentity *shown = playersList->GetPlayerData(player).controlledCharacter.Get();
        if (player != 0 && shown && shown->iconId != -1)
            Tell(&MapUIManager::SetMPlayerPosition, shown->iconId, car->seats[seat]->Position(), near,
                near || IsShownOnBigMap(player), false);
    }
}

void MPClient::OnVehicleStreamedIn(int vehicleNumber) {
    // Does nothing until the car object exists, so the server hears SeesVehicle only for a car
    // that is really here.
    const auto vehicle = vehiclesList->GetVehicleInfo(vehicleNumber);
    VehicleInfo *car = vehicle ? vehicle->spawnedCar.Get() : nullptr;
    if (!car) return;
    if (vehicle->HasDriver())
        car->PrepareForMultiplayerDrive();
    else
        car->ClearAfterMultiplayerDrive();
    car->PowerEngine(vehicle->HasDriver());
    SendClientMessage(client_command::SeesVehicle, vehicleNumber, 0);
    ShowOccupants(*vehicle, true);
}

void MPClient::OnVehicleStreamedOut(int vehicleNumber) {
    const auto vehicle = vehiclesList->GetVehicleInfo(vehicleNumber);
    // The car must still exist at this point, because its cleanup, its siren and the seat
    // positions for the map are all taken from it.
    if (!vehicle || !vehicle->spawnedCar) return;
    vehicle->spawnedCar->ClearAfterMultiplayerDrive();
    vehicle->SetAuthority(0);
    ApplySirenStatus(vehicleNumber, 0);
    SendClientMessage(client_command::LosesVehicle, vehicleNumber, 0);
    ShowOccupants(*vehicle, false);
}

void MPClient::ApplySirenStatus(int vehicleNumber, int status) {
    const auto vehicle = vehiclesList->GetVehicleInfo(vehicleNumber);
    if (!vehicle) return;
    // A status with the Moment bit reaches the siren but isn't stored, so the vehicle keeps its
    // last lasting status. Without that bit it is stored even if no car is spawned; 0 from
    // OnVehicleStreamedOut therefore clears both.
    if (!(status & VehicleActionMessage::Moment)) vehicle->siren = static_cast<std::uint8_t>(status);
    if (vehicle->spawnedCar && vehicle->spawnedCar->vehicleSiren) vehicle->spawnedCar->vehicleSiren->SetStatus(status);
}

}
