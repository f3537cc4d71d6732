/*
 * Turns what a shot struck into the player numbers reported to the server. Each hit is resolved to
 * a character, a vehicle's occupant or the reaper, and is then judged by the weapon in hand, the
 * server's mode, both teams, the wanted state and the place. A refused hit is left out of the
 * report and often shows a warning. The taser also leaves the time and number of its latest target
 * in the shared component.
 */
#include "core/game_colors.h"
#include "core/tags.h"
#include "engine/time.h"
#include "heists/mp_businesses.h"
#include "heists/mp_heists.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/combat_messages.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/ragdoll.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "vehicles/car_controller.h"
#include "weapons/shooting_controller.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

/// Whom the player may hit online.
namespace game {

namespace {

std::string Hex(Color GameColors::*color) { return GameColors::ColorToHexString((*GameColors::Instance).*color); }

// Gives false so that a rule can return it directly. Where the result is dropped, the player is
// warned but the hit still counts.
bool Refuse(const std::string &warning) {
    Tell(&DeathUI::ShowShootingWarning, warning);
    return false;
}

// Null without a weapons manager or a current weapon, so callers must test it.
const WeaponInfo *Weapon() {
    const Multiplayer &rules = *Multiplayer::Instance;
    return rules.weapsManager ? rules.weapsManager->currentWeapon.Get() : nullptr;
}
bool HoldsHandcuffs() { return Weapon() && Weapon()->isHandcuffs; }
bool HoldsTaser() { return Weapon() && Weapon()->isTaser; }

/// Also of a ragdoll's limb.
MPCharacterIdentity *IdentityOf(const SceneObject &hit, CharacterInfo *&character) {
    character = hit.Get<CharacterInfo>();
    // A limb carries no CharacterInfo itself; the ragdoll is looked for on its direct parent. The
    // character may be found while the identity is null, and TargetOf relies on telling these
    // apart.
    if (!character && hit.Tag() == tag::Ragdoll) {
        const SceneObject *root = hit.Parent();
        const Ragdoll *ragdoll = root ? root->Get<Ragdoll>() : nullptr;
        character = ragdoll ? ragdoll->characterInfo.Get() : nullptr;
    }
    return character ? character->Get<MPCharacterIdentity>() : nullptr;
}

}

bool Multiplayer::CanHandcuffPlayer(int playerNumber) {
    if (!player::IsCop()) return false;
    // Comes before the team test, so in a free-for-all a cop may handcuff other cops too.
    if (MPClient::Instance->serverInfo.deathmatchType == DeathmatchType::FreeForAll) return true;
    const MPPlayerData &player = MPClient::Instance->playersList->GetPlayerData(playerNumber);
    if (player.mpPlayerInfo && player.mpPlayerInfo->playerTeam == Number(Team::Cops))
        return Refuse("You cannot handcuff your teammates!");
    if (player.wanted <= 0) // the server decides, and says nothing
        Refuse("You can only handcuff <color=#" + Hex(&GameColors::robberRed) + ">wanted</color> robbers!");
    return true;
}

// Not a silent query: it may put a warning on the screen, so call it for real hits.
bool Multiplayer::CanDamagePlayer(int playerNumber) {
    // Handcuffs follow their own rules, even on a server without killing.
    if (HoldsHandcuffs()) return CanHandcuffPlayer(playerNumber);
    const ServerInfo &server = MPClient::Instance->serverInfo;
    if (server.deathmatchType == DeathmatchType::NoKilling) return false;
    if (server.deathmatchType == DeathmatchType::FreeForAll) return true;

    const MPPlayerData &player = MPClient::Instance->playersList->GetPlayerData(playerNumber);
    // -1 equals neither team, so a player whose info has not arrived may be hit by cops and
    // robbers alike.
    const int team = player.mpPlayerInfo ? player.mpPlayerInfo->playerTeam : -1;
    const std::string stop = "<color=red>STOP</color> shooting",
                      robbers = "!\nFocus on the <color=#" + Hex(&GameColors::robberRed) + ">wanted</color> robbers!";
    if (player::IsCop()) {
        if (team == Number(Team::Cops)) return Refuse(stop + " your team" + robbers);
        // Among robbers just the wanted ones may be shot: with wanted at 0 the shot is refused as
        // one at civilians.
        return team != Number(Team::Robbers) || player.wanted > 0 ? true : Refuse(stop + " civilians" + robbers);
    }
    if (team == Number(Team::Robbers)) {
        // The result is dropped on purpose: robbers are warned about hitting each other but may do
        // it.
        Refuse(stop + " your team!\nFocus on the <color=#" + Hex(&GameColors::copBlue) + ">cops</color>!");
        return true;
    }
    // From here on a robber aims at a cop; private servers skip the limits on place.
    if (team != Number(Team::Cops) || server.serverType == ServerType::Private) return true;

    // Police stations are safe until they are robbed.
    const MPHeists *heists = MPHeists::Instance.Get();
    const Ref<MPDeathWishHeist> robberies[] = {
        heists ? heists->mpDeathWishHeistA : nullptr, heists ? heists->mpDeathWishHeistB : nullptr};
    bool robbed = false;
    for (int station : {0, 1}) {
        // The target's place decides, not the shooter's. A cop inside station 0 is protected until
        // that station's own robbery runs; a robbery at station 1 does not help.
        if (!InOtherArea(playerNumber, station)) continue;
        if (!robberies[station] || !robberies[station]->InProgress())
            return Refuse(stop + "! This area is protected until the robbery starts!");
        robbed = true;
    }
    // One of three is enough: the shooter is wanted, the cop stands in a station being robbed, or
    // he is in a high-risk area.
    if (wantedTimeLeft >= 1 || robbed || InHighRiskArea(playerNumber)) return true;
    return Refuse(stop +
                  "! Deathmatch with cops\nis only allowed on <sprite=5> High-Risk Areas\nor when you are <color=#" +
                  Hex(&GameColors::robberRed) + ">wanted</color>!");
}

void Multiplayer::OnPlayerShoot(const std::vector<TargetHitInfo> &hits) {
    // The two lists run in parallel, so both must grow together. Two hits on one player give two
    // entries.
    std::vector<std::uint8_t> targets;
    std::vector<Vec3> points;
    for (const TargetHitInfo &hit : hits) {
        const int target = hit.transform ? TargetOf(*hit.transform, hit.point) : 0;
        if (target == 0) continue;
        // A target travels as one byte, so its number must fit in 0 to 255.
        targets.push_back(static_cast<std::uint8_t>(target));
        points.push_back(hit.point);
    }
    const ShootingController *gun = weapsManager ? weapsManager->shootingController.Get() : nullptr;
    // A shot that hit nobody is held back while the gun is still shooting; hits are sent at once.
    if (!targets.empty() || !gun || !gun->shooting) MPClient::Instance->SendShootingInfo(true, targets, points, false);
}

/// The player who is hit there and may be, or 0.
int Multiplayer::TargetOf(SceneObject &hit, Vec3 point) {
    const auto showHit = [this] {
        if (weapsManager) weapsManager->shootingController->ShowHitCrosshair();
    };
    if (hit.Tag() == tag::Car) {
        VehicleInfo *vehicle = hit.Get<VehicleInfo>();
        if (!vehicle || !CanShootIntoVehicle(*vehicle)) return 0;
        const int player = FindVehicleHitPlayer(*vehicle, point);
        // Below 1 covers both -1 for nobody and an empty seat's 0.
        if (player < 1 || !CanDamagePlayer(player)) return 0;
        showHit();
        return player;
    }
    if (hit.Tag() == tag::GrimReaper) {
        if (HoldsHandcuffs() || HoldsTaser()) return 0;
        showHit();
        return ShootingInfoMessage::Reaper;
    }
    if (hit.Tag() != tag::Character && hit.Tag() != tag::Ragdoll) return 0;
    CharacterInfo *character = nullptr;
    const MPCharacterIdentity *identity = IdentityOf(hit, character);
    // A character without an online identity has no player number, so the call is made for its
    // warning and the result stays 0.
    if (character && !identity) GameManager::Instance->CanDamageCharacter(character); // which warns
    if (!identity || !CanDamagePlayer(identity->owner)) return 0;
    // Handcuffs leave early, so they cause neither the hit crosshair nor the flinch.
    if (HoldsHandcuffs()) return identity->owner;
    showHit();
    if (HoldsTaser()) {
        // One target is remembered; a later taser hit replaces it.
        waitingTaserKillTime = Time::Now();
        waitingTaserKillId = identity->owner;
    }
    character->animations->TriggerHit();
    return identity->owner;
}

bool Multiplayer::CanShootIntoVehicle(const VehicleInfo &vehicle) const {
    const CarController *car = vehicle.carController.Get();
    return !vehicle.armored && !HoldsTaser() && !(car && car->CarControllerType() == ControllerKind::Motorcycle);
}

/// Whoever sits nearest to the hole, or behind it in the bullet's way; -1: nobody.
int Multiplayer::FindVehicleHitPlayer(const VehicleInfo &vehicle, Vec3 point) const {
    constexpr float MostDegrees = 10;
    const MPVehicleInfo *record = vehicle.mpVehicleIdentity ? vehicle.mpVehicleIdentity->mpVehicleInfo.get() : nullptr;
    if (!record) return -1;
    // The model's seats and the server's record may differ in number; the smaller count keeps the
    // index valid in both.
    const std::size_t seats = std::min(vehicle.seats.size(), record->seats.size());
    std::size_t nearest = seats;
    // Squared metres: a hole must lie within about 1.4 metres of a seat, or 2 in a helicopter. The
    // limit shrinks with each nearer seat.
    float nearestSquared = vehicle.helicopter() ? 4 : 2;
    for (std::size_t seat = 0; seat < seats; seat++) {
        const float squared = SquaredDistance(vehicle.seats[seat]->Position(), point);
        if (squared >= nearestSquared) continue;
        nearest = seat;
        nearestSquared = squared;
    }
    if (nearest == seats) return -1;
    if (record->seats[nearest] != 0) return record->seats[nearest];
    // The nearest seat is empty, so the bullet is followed from the player through the hole. An
    // occupied seat less than 10 degrees off that line is hit; with several, the lowest seat
    // number wins, not the closest.
    const Vec3 way = point - player::Place();
    for (std::size_t seat = 0; seat < seats; seat++)
        if (record->seats[seat] != 0 && Angle(vehicle.seats[seat]->Position() - point, way) < MostDegrees)
            return record->seats[seat];
    return -1;
}

}
