/*
 * Applies what the server tells of fights to the players' data and to the bodies that stand for
 * them. Messages name players by number, and the small helpers turn a number into data, body or
 * weapon, with null where nothing is shown. The player himself is treated apart: his taser and
 * handcuffs go to PlayerController, those of others to their animations. Health from shots,
 * explosions and health messages goes through the client's HPUpdate, while the status list sets it
 * directly. Rewards for kills depend on Progress, which gives null away from public servers.
 */
#include "core/game_colors.h"
#include "core/player_data.h"
#include "core/weapons.h"
#include "engine/time.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_floating_nickname.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/team_rules.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/ik_controller.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "weapons/character_weapon_info.h"
#include "weapons/character_weapons.h"
#include "weapons/grenade.h"
#include "weapons/shooting_controller.h"
#include "weapons/weaps_manager.h"
#include "world/pool_manager.h"

/// Shots, grenades, handcuffs, and what they do to anybody.
namespace game {

namespace {

constexpr int ExplosionCause = PlayerHealthMessage::Player;

bool IsMe(int playerNumber) { return playerNumber == Client().myPlayerId; }
MPPlayerData &DataOf(int playerNumber) { return Client().playersList->GetPlayerData(playerNumber); }
// Null while no body stands for this player, so callers must check.
MPCharacterIdentity *Shown(int playerNumber) { return DataOf(playerNumber).controlledCharacter.Get(); }

// Null when he has no body, the body has no weapons, or none is in hand.
CharacterWeaponInfo *WeaponOf(int playerNumber) {
    const MPCharacterIdentity *shown = Shown(playerNumber);
    return shown && shown->characterInfo->weapons ? shown->characterInfo->weapons->currentWeapon.Get() : nullptr;
}

// Gives the animations if the player is alive and his body is both there and active; otherwise
// null, and the callers leave him alone.
CharacterAnimations *LivingBody(int playerNumber) {
    const MPCharacterIdentity *shown = DataOf(playerNumber).IsAlive(false) ? Shown(playerNumber) : nullptr;
    return shown && shown->Object().IsActive() ? shown->characterInfo->animations.Get() : nullptr;
}

}

// What he carries, and his state

static void TakeWeapon(int playerNumber, int weapon) {
    if (MPCharacterIdentity *shown = Shown(playerNumber)) shown->SetWeapon(weapon);
}
const ObeysOfPlayer weaponChanged(server_command::WeaponChanged, TakeWeapon);

const ObeysOfPlayer reload(server_command::Reload, [](int playerNumber, int rounds) {
    CharacterWeaponInfo *weapon = WeaponOf(playerNumber);
    if (!weapon) return;
    constexpr int SomeLeft = 10;
    // One number carries two facts. Up to 10 it is the rounds of a reload from empty; above that,
    // 10 has been added to say that some were left: 7 means 7 from empty, 35 means 25 with some
    // left.
    const bool fromEmpty = rounds <= SomeLeft;
    weapon->Reload(fromEmpty ? rounds : rounds - SomeLeft, fromEmpty);
});

static void TakeDrugged(int playerNumber, int drugged) {
    // The data is set even without a body; the name above the head follows if there is one.
    DataOf(playerNumber).drugged = static_cast<float>(drugged);
    const MPCharacterIdentity *shown = Shown(playerNumber);
    if (shown && shown->floatingName) shown->floatingName->SetDrugged(drugged > 0);
}
const ObeysOfPlayer drugged(server_command::Drugged, TakeDrugged);

const Obeys drugsOver(server_command::DrugsOver, [](int, int) {
    PlayerController *player = PlayerController::Instance.Get();
    // Clears the player's own effect on his character, not in the players list.
    if (player && player->playerCharacterInfo) player->playerCharacterInfo->health->drugged = 0;
    Tell(&ObjectivesUI::ShowNotification, Colored("Drugs effect is over!", GameColors::Instance->robberRed), "", 3.0f);
});

const ObeysOfPlayer tasered(server_command::Tasered, [](int playerNumber, int tenths) {
    // His own taser state is handled by PlayerController and ends here, before the part about
    // bodies and kills.
    if (IsMe(playerNumber)) {
        if (tenths > 0)
            Tell(&PlayerController::StartTaserOnPlayer, 0.0f);
        else
            Tell(&PlayerController::StopTaserOnPlayer);
        return;
    }
    CharacterAnimations *body = LivingBody(playerNumber);
    if (!body) return;
    body->SetAdditive(AdditiveFlag::Tasered, tenths > 0);
    const Multiplayer *rules = Multiplayer::Instance.Get();
    constexpr float HitWithin = 5; // seconds
    // The kill counts for the taser if this is the player noted in Multiplayer and the note is
    // less than 5 seconds old: after 4 seconds it counts, after 6 it does not.
    if (tenths > 0 && rules && rules->waitingTaserKillId == playerNumber &&
        Time::Now() - rules->waitingTaserKillTime < HitWithin)
        Tell(&PlayerData::GiveWeaponKill, static_cast<int>(weapon::Taser));
});

static void TakeHandcuffed(int playerNumber, int handcuffed) {
    const bool on = handcuffed == 1;
    if (IsMe(playerNumber)) {
        const PlayerController *player = PlayerController::Instance.Get();
        // Asked before SetHandcuffed is told below. The status list repeats the state again and
        // again, and the notice should come when he is first arrested, not with each list.
        if (on && player && !player->IsHandcuffed())
            Tell(&ObjectivesUI::ShowNotification, "<color=red>You are under arrest!</color>",
                "You will be taken away, unless a cop frees you!", 5.0f);
        return Tell(&PlayerController::SetHandcuffed, on);
    }
    CharacterAnimations *body = LivingBody(playerNumber);
    // The same state again does nothing, so a repeated status does not put the handcuffs on a
    // second time.
    if (!body || body->IsHandcuffed() == on) return;
    on ? body->SetHandcuffs() : body->RemoveHandcuffs();
}
const ObeysOfPlayer handcuffed(server_command::Handcuffed, TakeHandcuffed);

const Obeys handcuffing(server_command::Handcuffing, [](int status, int) {
    PlayerController *player = PlayerController::Instance.Get();
    if (player && player->weapsManager) player->weapsManager->shootingController->UpdateMPHandcuffingStatus(status);
});

const Obeys handcuffWarning(
    server_command::HandcuffWarning, [](int, int) { Tell(&PlayerController::ShowHandcuffsWarning); });

// Brings the players named in the list to the server's state. It uses the same functions as the
// single commands, so that a change has the same effect whichever way it comes.
const Hears<PlayerStatusListMessage> states([](const PlayerStatusListMessage &message) {
    for (const PlayerStatusEntry &entry : message.players) {
        // The list may name somebody who is not connected here; he is passed over, and the rest
        // still count.
        if (!Client().playersList->IsPlayerConnected(entry.player)) continue;
        MPPlayerData &player = DataOf(entry.player);
        player.SetHealthAndArmour(entry.health, entry.armour);
        TakeWeapon(entry.player, entry.weapon);
        TakeDrugged(entry.player, entry.drugged);
        TakeHandcuffed(entry.player, entry.handcuffed);

        const MPCharacterIdentity *shown = player.controlledCharacter.Get();
        // From here on it is about the body; the data above is taken in even when none is shown.
        if (!shown || !shown->Object().IsActive()) continue;
        CharacterInfo &character = *shown->characterInfo;
        CharacterAnimations &body = *character.animations;
        if (player.IsAlive(false)) {
            const PlayerPositionInfo &newest = player.newestPosition();
            body.UpdateAnimatorParameters();
            if (character.ikController) character.ikController->SetAimAngle(newest.aim);
            const auto other = static_cast<OtherAnimation>(newest.otherAnimation);
            // An animation already playing is not started afresh, and numbers beyond Ragdoll are
            // ignored.
            if (other != body.CurrentOtherAnimation() && other <= OtherAnimation::Ragdoll)
                body.PlayOtherAnimation(other);
        } else if (body.CurrentOtherAnimation() != OtherAnimation::Ragdoll) {
            // Dead by the list, but his body does not lie there yet. The test for Ragdoll keeps
            // later lists from triggering the death again once he is down.
            character.TriggerDeath(Zero);
        }
    }
});

// Shots

const Hears<ShootingInfoMessage> shots([](const ShootingInfoMessage &message) {
    if (!Client().playersList->IsPlayerConnected(message.shooter)) return;
    MPPlayerData &player = DataOf(message.shooter);
    // A time far below the last one means a new clock, a time slightly below it a late message.
    // With 100 as the last, 95 is late and 3 starts anew.
    if (message.time < 0.9f * player.lastShooting) player.lastShooting = 0; // his clock began anew
    // A late message cannot start the firing again, but a stop is obeyed whatever its time, or the
    // weapon would go on firing.
    if (player.lastShooting < message.time || !message.firing) {
        player.lastShooting = message.time;
        // The player's own weapon is left alone; this moves the weapons of others.
        CharacterWeaponInfo *weapon = IsMe(message.shooter) ? nullptr : WeaponOf(message.shooter);
        if (weapon) weapon->ToggleAutoFire(message.firing);
    }
    // Health is passed on even if the shot itself came late; its time goes along.
    Client().HPUpdate(message.shooter, message.health, ExplosionCause, message.time, Zero);
});

const Hears<PlayerHealthMessage> health([](const PlayerHealthMessage &message) {
    // No shooter is named here, so 0 stands in his place.
    Client().HPUpdate(0, message.players, message.cause, message.time, Zero);
});

// Kills

/// Where they count: on public servers.
static PlayerData *Progress() {
    // Null elsewhere, so callers must check before they count or pay anything.
    return Client().serverInfo.serverType == ServerType::Public ? PlayerData::Instance.Get() : nullptr;
}

// Kills count for both sides, but the reward in dollars is for cops: RobberWithLoot if the victim
// carries heist money, AnybodyElse if not.
static void CountOwnKill(int weapon, int victim) {
    PlayerData *progress = Progress();
    if (!progress) return;
    progress->GivePlayerKills(1);
    progress->GiveWeaponKill(weapon);
    if (!player::IsCop()) return;
    constexpr int RobbersWithLoot = 1;
    const int dollars = DataOf(victim).heistMoney > 0 ? KillRewards::RobberWithLoot : KillRewards::AnybodyElse;
    constexpr float Shows = 3; // seconds
    Tell(&DeathUI::ShowKillReward, fmt::format("+${}", dollars), GameColors::Instance->copBlueBrighter, Shows);
    progress->GivePlayerMoney(dollars);
    if (progress->multiplayerStats) progress->multiplayerStats->AddScoreAchievement(RobbersWithLoot, 1);
}

const Obeys participation(server_command::Participation, [](int, int) {
    PlayerData *progress = Progress();
    // Both are needed: a server where progress counts, and a player who is a cop.
    if (!progress || !player::IsCop()) return;
    Say(fmt::format("You received +${} for participating in catching a robber!", KillRewards::Help),
        ChatColor::CopBlueBr);
    progress->GivePlayerMoney(KillRewards::Help);
});

const Hears<KillMessage> kills([](const KillMessage &message) {
    MPPlayersList &players = *Client().playersList;
    // 0 and Reaper are no players and would fail the test for being connected, yet their kills
    // belong in the list of deaths.
    const bool known = message.killer == 0 || message.killer == ShootingInfoMessage::Reaper ||
                       players.IsPlayerConnected(message.killer);
    if (!known || !players.IsPlayerConnected(message.victim)) return;
    Tell(&MultiplayerUI::AddDeathMessage, message.killer, message.weapon, message.victim);
    // His own kill ends here; what follows is for the one who was killed.
    if (IsMe(message.killer)) return CountOwnKill(message.weapon, message.victim);
    const MPPlayerInfo *killer = players.GetPlayerInfo(message.killer);
    // Without info on the killer there is no name to show, so the line about him is left out.
    if (!IsMe(message.victim) || !killer) return;
    Tell(&DeathUI::ShowMPKilledBy,
        fmt::format("{} {} {}", players.GetDisplayName(message.killer, true, true),
            MPClient::LevelBadgesSprites(killer->levelBadges), killer->playerLevel),
        message.weapon);
});

// Grenades

const Hears<GrenadeThrowMessage> throws([](const GrenadeThrowMessage &message) {
    if (!Client().playersList->IsPlayerConnected(message.thrower)) return;
    if (CharacterWeaponInfo *weapon = WeaponOf(message.thrower)) weapon->ThrowGrenade(&message);
});

const ObeysOfPlayer confirmGrenade(server_command::ConfirmGrenade,
    [](int thrower, int grenade) { Client().SendGrenadeConfirmation(nullptr, thrower, grenade); });

const Hears<GrenadeExplosionMessage> explosions([](const GrenadeExplosionMessage &message) {
    if (!GameManager::Instance) return;
    PoolManager *pool = PoolManager::Instance.Get();
    // Stays null if the grenade is not found or the explosion has none; the health in the message
    // is applied all the same.
    Grenade *grenade = nullptr;
    if (message.kind == explosion::Grenade && pool)
        grenade = pool->GetGrenadeById(message.grenadeId, message.owner);
    else if (message.kind == explosion::StunGrenade && pool)
        grenade = pool->GetStunGrenadeById(message.grenadeId, message.owner);
    else if (message.kind == explosion::AtAPlace && pool && !IsMe(message.owner))
        pool->CreateGrenadeExplosion(message.position, 5);
    // Taken before Explode, so that nothing it does to the grenade can change the place. Zero if
    // there is neither a grenade nor a place in the message.
    const Vec3 place = grenade ? grenade->Position() : message.kind == explosion::AtAPlace ? message.position : Zero;
    // One that is no longer active has had its turn and is not set off again.
    if (grenade && grenade->Object().IsActive()) grenade->Explode();

    // For a stun grenade the list of health tells who was reached, and no health is taken from it.
    if (message.kind != explosion::StunGrenade)
        Client().HPUpdate(message.owner, message.health, ExplosionCause, message.time, place);
    bool hitOther = false;
    for (const PlayerHealthEntry &entry : message.health) {
        hitOther = hitOther || !IsMe(entry.player);
        // Needs the grenade itself, since the place of the effect comes from it; without one the
        // player is not stunned.
        if (message.kind == explosion::StunGrenade && grenade && IsMe(entry.player))
            Tell(&Multiplayer::ApplyStunGrenadeDamage, place);
    }
    // Shown once however many were hit, and not if he hit nobody but himself.
    if (IsMe(message.owner) && hitOther && Multiplayer::Instance && Multiplayer::Instance->weapsManager)
        Multiplayer::Instance->weapsManager->shootingController->ShowHitCrosshair();
});

}
