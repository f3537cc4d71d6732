/*
 * Takes each message from the server, picks a handler by its first byte and applies it to the
 * client's records of players, vehicles and clans, and from there to characters, cars, the map and
 * dialogs. HandleMessage reads the bytes into a typed message and calls the handler only if that
 * succeeds. Records are kept even when a character or car is not shown yet, so handlers test the
 * streamers and spawned objects before they touch them. Most player data is taken only for
 * connected numbers, and OnPlayerInfoReceived is what connects the others. UpdateMyPlayerInfo
 * works the other way and tells the server what has changed about oneself.
 */
#include "multiplayer/mp_client.h"

#include "admin/admin_panel.h"
#include "characters/grim_reaper_controller.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "heists/mp_heists.h"
#include "houses/house_heists.h"
#include "menu/main_dialog.h"
#include "menu/team_lobby.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_floating_nickname.h"
#include "multiplayer/mp_objects.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "multiplayer/protocol/world_messages.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/ik_controller.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"
#include "ui/pm_chat_dialog.h"
#include "ui/vehicle_fuel_ui.h"
#include "vehicles/firetruck_cannon.h"
#include "weapons/character_weapon_info.h"
#include "weapons/character_weapons.h"
#include "weapons/grenade.h"
#include "weapons/shooting_controller.h"
#include "weapons/weaps_manager.h"
#include "world/halloween_candy.h"
#include "world/pool_manager.h"

#include <algorithm>

namespace game {

namespace {

// Goes to HPUpdate for shots as well as for explosions.
constexpr int ExplosionCause = PlayerHealthMessage::Player;
constexpr float SeatsWait = 10; // seconds for a vehicle that is still to be listed

/// Reads the message and hands it over; a damaged one is dropped whole.
template <class Message> bool Read(Message &message, std::span<const std::uint8_t> bytes) {
    return message.Deserialize(bytes, NetMsg::Sender::Server);
}

// Null when the character is not shown, carries no weapons or holds none, so callers must test the
// result.
CharacterWeaponInfo *WeaponOf(const MPPlayerData &player) {
    const MPCharacterIdentity *shown = player.controlledCharacter.Get();
    return shown && shown->characterInfo->weapons ? shown->characterInfo->weapons->currentWeapon.Get() : nullptr;
}

}

// False means empty, too long or of an unknown kind. A damaged message of a known kind still gives
// true, although no handler runs.
bool MPClient::HandleMessage(std::span<const std::uint8_t> bytes) {
    if (bytes.empty() || bytes.size() > BUFFER_SIZE) return false;
    // The message type is deduced from the handler's parameter, so a case needs only the handler's
    // name. The message lives on this stack frame: a handler that needs it later must copy it.
    const auto take = [&]<class Message>(void (MPClient::*handle)(const Message &)) {
        Message message;
        if (Read(message, bytes)) (this->*handle)(message);
        return true;
    };
    switch (bytes[0]) {
    case ServerCommandMessage::Number:
        return take(&MPClient::OnServerCommand);
    case ServerInfoMessage::Number: {
        // The present values are filled in before reading, so a field that the message leaves out
        // does not fall back to a default.
        ServerInfoMessage message; // what it lacks stays as it is
        message.serverInfo = serverInfo;
        message.accountId = PlayerData::Instance->GetMultiplayerId();
        if (Read(message, bytes)) OnServerInfo(message);
        return true;
    }
    case PlayerInfoListMessage::Number:
        return take(&MPClient::OnPlayerInfoList);
    case PositionsUpdateMessage::Number:
        // This message object is kept from call to call, while the others are built anew, so the
        // last update must be cleared out of it first.
        positionsReadMessage->Clear();
        if (Read(*positionsReadMessage, bytes)) ApplyReceivedPositions();
        return true;
    case PlayerStatusListMessage::Number:
        return take(&MPClient::OnPlayerStatusList);
    case VehicleListMessage::Number:
        return take(&MPClient::OnVehicleList);
    case VehicleActionMessage::Number:
        return take(&MPClient::OnVehicleAction);
    case ShootingInfoMessage::Number:
        return take(&MPClient::OnShootingInfo);
    case KillMessage::Number:
        return take(&MPClient::OnKill);
    case ChatMessage::Number:
        return take(&MPClient::OnChat);
    case PrivateMessage::Number:
        return take(&MPClient::OnPrivateMessage);
    case ObjectStatusListMessage::Number:
        return take(&MPClient::OnObjectStatusList);
    case HeistsUpdateMessage::Number:
        return take(&MPClient::OnHeistsUpdate);
    case PlayerHealthMessage::Number:
        return take(&MPClient::OnPlayerHealth);
    case HeistMoneyListMessage::Number:
        return take(&MPClient::OnHeistMoneyList);
    case GrenadeThrowMessage::Number:
        return take(&MPClient::OnGrenadeThrow);
    case GrenadeExplosionMessage::Number:
        return take(&MPClient::OnGrenadeExplosion);
    case PingListMessage::Number:
        return take(&MPClient::OnPingList);
    case AdminCommandMessage::Number:
        return take(&MPClient::OnAdminCommand);
    case BannedPlayersMessage::Number:
        return take(&MPClient::OnBannedPlayers);
    case ClanListMessage::Number:
        return take(&MPClient::OnClanList);
    case ClanRanksMessage::Number:
        return take(&MPClient::OnClanRanks);
    case ClanMemberRanksMessage::Number:
        return take(&MPClient::OnClanMemberRanks);
    case HouseHeistsDataMessage::Number:
        // Gets the raw bytes and reads them itself, so Read is not used here.
        Tell(&HouseHeists::DeserializeHouseHeistsData, bytes.data(), bytes.size());
        return true;
    case FiretruckCannonMessage::Number:
        return take(&MPClient::OnFiretruckCannon);
    case TeleportMessage::Number:
        return take(&MPClient::OnTeleport);
    case GrimReaperUpdateMsg::Number:
        return take(&MPClient::OnGrimReaperUpdate);
    case CandySpawnMessage::Number:
        return take(&MPClient::OnCandySpawn);
    default:
        return false; // a newer server may say more
    }
}

// Players

void MPClient::OnPlayerInfoList(const PlayerInfoListMessage &message) {
    for (const MPPlayerInfo &entry : message.players)
        OnPlayerInfoReceived(entry);
}

// An entry holds only the fields marked as changed. A number not seen before is added as a player
// first, and one outside 1 to Count is ignored.
void MPClient::OnPlayerInfoReceived(const MPPlayerInfo &entry) {
    const int number = entry.connId;
    if (number < 1 || number > playersList->Count()) return;
    if (!playersList->IsPlayerConnected(number)) {
        playersList->AddPlayer(number);
        playersList->GetPlayerData(number).fullyConnected = true;
    }
    MPPlayerData &player = playersList->GetPlayerData(number);
    using Field = MPPlayerInfoField;
    // The mark must be set before OnPlayerInfoUpdated at the end, which leads to the streamer's
    // sync of the characters.
    if (entry.HasChange(Field::playerCharacter) && player.controlledCharacter)
        player.controlledCharacter->outdated = true;
    player.mpPlayerInfo->TakeChanges(entry);
    if (entry.HasChange(Field::isFriend)) player.isFriend = entry.isFriend;
    // Someone who has joined a clan no longer needs the invitation: his bit alone is cleared and
    // the other invitations stay.
    if (entry.HasChange(Field::playerClan) && entry.playerClan > 0)
        myPlayerData().clanInvites &= ~MPPlayerData::InviteBit(number);
    OnPlayerInfoUpdated(number);
}

// Brings everything that shows a player into line with his record: character, name tag, map icon,
// colour and lobby. It works from the stored record and not from the changes, so it can be called
// again at any time.
void MPClient::OnPlayerInfoUpdated(int playerNumber) {
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    if (!player.mpPlayerInfo) return;
    MPPlayerInfo &info = *player.mpPlayerInfo;
    MPCharacterIdentity *shown = player.controlledCharacter.Get();
    MPFloatingNickname *tag = shown ? shown->floatingName.Get() : nullptr;
    // A player who is not spawned keeps his character, which is parked away from the city with its
    // tag hidden. Setting lastUpdate to 0 keeps his last place from passing for a recent one, and
    // the icon is moved along with the parked character.
    if (info.isSpawned == 0) {
        player.waitingRevive = 0;
        if (shown) {
            shown->Object().SetPosition(parked::OthersOnline);
            player.newestPosition().lastUpdate = 0;
            if (tag) {
                tag->SetActive(false);
                tag->SetWaitingRevive(false);
            }
            if (shown->iconId != -1) {
                Tell(&MapUIManager::UpdateMPlayerStatus, shown->iconId, 100.0f);
                Tell(&MapUIManager::SetMPlayerPosition, shown->iconId, shown->Position(), false, false, false);
            }
            shown->Initialize();
        }
    }
    if (playerNumber != myPlayerId) {
        // The false name is written over the stored one. Its number is made from PlayerSalt and
        // never equals it: a salt of 700 gives Player577, while 600 would give 477, below 500, and
        // so becomes Player723. All hidden players get the same name, level and badges.
        if (playersList->IsIdentityHidden(playerNumber)) {
            constexpr int Apart = 123;
            const int number = PlayerSalt - Apart >= 500 ? PlayerSalt - Apart : PlayerSalt + Apart;
            info.playerName = "Player" + std::to_string(number);
            info.playerLevel = 1;
            info.levelBadges = 0;
        }
        if (tag) tag->UpdateNameTag(playersList->GetDisplayName(playerNumber, true, true));
    }
    // A zero does not clear the wanted state here. This has to come before the colour, because
    // ColorOf reads the wanted level.
    if (info.playerWanted > 0) player.SetWanted(info.playerWanted);
    if (GameManager::Instance) player.SetPlayerColor(ColorOf(player));
    if (playerNumber == myPlayerId) {
        // The clan is taken only when its number differs, since TakeOwnClan may put a fresh
        // ClanInfo in place of the one that already holds ranks.
        if (myClanInfo->clanId != info.playerClan) TakeOwnClan(info.playerClan);
        if (teamLobby) teamLobby->TeamConfirmation(info.playerTeam);
    }
    OnPlayersChanged();
}

// Being wanted outranks the team, so a wanted player is red whichever team he is in. The player
// must have his mpPlayerInfo by now, as it is read unchecked.
Color MPClient::ColorOf(const MPPlayerData &player) {
    const GameColors *colors = GameColors::Instance.Get();
    if (!colors) return colors::White;
    if (player.wanted >= 1) return colors->robberRed;
    const int team = player.mpPlayerInfo->playerTeam;
    return team == Number(Team::Robbers) ? colors->robberGrey
           : team == Number(Team::Cops)  ? colors->copBlueBrighter
                                         : colors::White;
}

/// The lists that show players, and their characters.
void MPClient::OnPlayersChanged() {
    if (teamLobby) teamLobby->UpdatePlayersLists();
    if (charactersStreamer) charactersStreamer->SyncCharactersWithPlayersList(false);
}

/// The server lists the clan itself before or after it tells who belongs to it.
void MPClient::TakeOwnClan(int clanId) {
    const auto listed = clanId > 0 ? clanList.FindClanById(clanId) : nullptr;
    myClanInfo = listed ? listed : std::make_shared<ClanInfo>();
    if (clanId <= 0) return;
    myClanInfo->clanId = clanId;
    myClanInfo->members.resize(static_cast<std::size_t>(MAX_PLAYERS)); // ranks may have been told already
}

// A number of -1 means that the player is already known and only his changes are to be sent; any
// other value becomes his own number. Each field is compared with the stored record, and those
// that differ are copied into a second one that is sent.
void MPClient::UpdateMyPlayerInfo(int playerNumber) {
    if (playerNumber != -1) {
        myPlayerId = playerNumber;
        playersList->AddPlayer(playerNumber);
        myPlayerData().fullyConnected = true;
    }
    MPPlayerInfo *mine = myPlayerInfo();
    if (!mine) return;
    MPPlayerInfo changes(0); // the server knows who sends
    PlayerData *progress = PlayerData::Instance.Get();
    GameController *controller = GameController::Instance.Get();
    // Copies a field and marks its bit only if it differs from the stored record; an unmarked
    // field is not taken by the receiver.
    const auto update = [&](auto MPPlayerInfo::*field, const auto &value, MPPlayerInfoField bit) {
        if (mine->*field == value) return;
        changes.*field = value;
        changes.MarkChanged(bit);
    };
    if (progress) update(&MPPlayerInfo::playerName, progress->GetMultiplayerName(), MPPlayerInfoField::playerName);
    const int team = controller ? controller->tmpTeam : -1;
    update(&MPPlayerInfo::playerTeam, team, MPPlayerInfoField::playerTeam);
    if (controller && progress && mine->playerCharacter != controller->tmpCharacter) {
        // One's own characters come first in the choice, ready-made ones after them, as negative numbers.
        const int chosen = controller->tmpCharacter;
        // With two characters of his own, choice 1 takes the data of the second, while choice 5 is
        // ready-made and becomes -5. The absolute value keeps -5 at -5 when this runs again, and
        // -1 is left alone.
        if (chosen >= 0 && chosen < progress->CustomCharactersCount(team)) {
            changes.playerCharacterData = progress->GetCustomCharacterData(team, chosen);
            controller->tmpCharacter = progress->GetCustomCharacterDataCount(team, chosen);
        } else if (chosen != -1) {
            controller->tmpCharacter = -std::abs(chosen);
        }
        // The number is read after it has been converted, so the record and the controller agree
        // and the next call finds no difference.
        changes.playerCharacter = controller->tmpCharacter;
        changes.MarkChanged(MPPlayerInfoField::playerCharacter);
        SendClientMessage(client_command::ChangedCharacter, 0, client_command::CharacterChange);
    }
    const int spawned = Multiplayer::Instance && Multiplayer::Instance->isSpawned ? 1 : 0;
    update(&MPPlayerInfo::isSpawned, spawned, MPPlayerInfoField::isSpawned);
    const int badges = progress && progress->AchievementsCompleted(team) ? 1 : 0;
    update(&MPPlayerInfo::levelBadges, badges, MPPlayerInfoField::levelBadges);

    // The stored record takes the changes too; otherwise the next call would find and send the
    // same differences again.
    mine->TakeChanges(changes);
    PlayerInfoListMessage message;
    message.players = {changes};
    Send(message, OwnRecord);
}

/// Nothing is shown before the city is there, and places grow old quickly.
void MPClient::ApplyReceivedPositions() {
    if (!charactersStreamer) return;
    const PositionsUpdateMessage &message = *positionsReadMessage;
    const float now = Time::Now();
    for (int i = 0; i < message.playerCount; i++) {
        const PlayerPositionInfo &record = message.players[static_cast<std::size_t>(i)];
        if (!playersList->IsPlayerConnected(record.forPlayer)) continue;
        MPPlayerData &player = playersList->GetPlayerData(record.forPlayer);
        // A record that AddPosition refuses does not renew lastUpdate, so it cannot make an old
        // place look fresh.
        if (player.AddPosition(record)) player.newestPosition().lastUpdate = now;
    }
    for (int i = 0; i < message.vehicleCount; i++) {
        // A copy, because the rotation is scaled below and the message is read-only here.
        VehiclePositionInfo record = message.vehicles[static_cast<std::size_t>(i)];
        const auto vehicle = vehiclesList->GetVehicleInfo(record.forVehicle);
        const float turn = glm::length(record.rotation);
        // A rotation of length zero cannot be scaled to length one. Written this way round, the
        // test also turns away a length that is not a number, which a plain comparison with zero
        // would let through.
        if (!vehicle || !(turn > 0)) continue;
        record.rotation = record.rotation / turn;
        // This client decides where the vehicle is, so the server's word about it is ignored. The
        // exception is a vehicle that vanishes: authority is given up and the record is applied.
        if (vehicle->authority() == 1) {
            if (!(record.actions & driving::Vanishes)) continue;
            vehicle->SetAuthority(0);
        }
        if (!vehicle->AddPosition(record)) continue;
        vehicle->newestPosition().lastUpdate = now;
        // Seats hold player numbers, with 0 for an empty one. Those seated send no place of their
        // own, so the vehicle's place and time are copied to them.
        for (int number : vehicle->seats) { // they travel with it
            if (!playersList->IsPlayerConnected(number)) continue;
            PlayerPositionInfo &seated = playersList->GetPlayerData(number).currentPosition();
            seated.position = record.position;
            seated.lastUpdate = now;
            seated.timestamp = 0;
        }
    }
    PoolManager *pool = PoolManager::Instance.Get();
    for (int i = 0; pool && i < message.objectCount; i++) {
        const ObjectPositionInfo &record = message.objects[static_cast<std::size_t>(i)];
        Grenade *grenade =
            record.kind == ObjectPositionInfo::Grenade       ? pool->GetGrenadeById(record.objectId, record.ownerId)
            : record.kind == ObjectPositionInfo::StunGrenade ? pool->GetStunGrenadeById(record.objectId, record.ownerId)
                                                             : nullptr;
        // One's own grenades are moved by this client and reported by it, so their echo is
        // skipped. Kinds other than the two grenades have found nothing above and end here as
        // well.
        if (grenade && record.ownerId != myPlayerId) grenade->UpdateMultiplayerPosition(record);
    }
}

void MPClient::OnPlayerStatusList(const PlayerStatusListMessage &message) {
    for (const PlayerStatusEntry &entry : message.players) {
        if (!playersList->IsPlayerConnected(entry.player)) continue;
        MPPlayerData &player = playersList->GetPlayerData(entry.player);
        // Health comes first, since IsAlive further down decides between animating the character
        // and letting him die.
        player.SetHealthAndArmour(entry.health, entry.armour);
        OnPlayerWeaponChanged(entry.player, entry.weapon);
        OnPlayerDrugged(entry.player, entry.drugged);
        OnPlayerHandcuffed(entry.player, entry.handcuffed);

        const MPCharacterIdentity *shown = player.controlledCharacter.Get();
        // The records above are brought up to date in any case; only the animation needs a
        // character that is shown and active.
        if (!shown || !shown->Object().IsActive()) continue;
        CharacterInfo &character = *shown->characterInfo;
        CharacterAnimations &body = *character.animations;
        if (player.IsAlive(false)) {
            const PlayerPositionInfo &newest = player.newestPosition();
            body.UpdateAnimatorParameters();
            if (character.ikController) character.ikController->SetAimAngle(newest.aim);
            const auto other = static_cast<OtherAnimation>(newest.otherAnimation);
            // The animation comes as a bare number, so values past Ragdoll, the highest one
            // accepted, are ignored. One that is already playing is not started again.
            if (other != body.CurrentOtherAnimation() && other <= OtherAnimation::Ragdoll)
                body.PlayOtherAnimation(other);
        } else if (body.CurrentOtherAnimation() != OtherAnimation::Ragdoll) {
            character.TriggerDeath(Zero);
        }
    }
}

void MPClient::OnPingList(const PingListMessage &message) {
    // Players and pings are parallel lists: the same index belongs to the same player.
    for (std::size_t i = 0; i < message.players.size(); i++) {
        if (!playersList->IsPlayerConnected(message.players[i])) continue;
        MPPlayerData &player = playersList->GetPlayerData(message.players[i]);
        player.SetLastPing(message.pings[i]);
        player.lastPingTime = Time::Now();
    }
    PingListMessage answer;
    // The probe is handed back unchanged, and no players are filled in.
    answer.probe = message.probe;
    Send(answer, Unreliable);
}

void MPClient::OnHeistMoneyList(const HeistMoneyListMessage &message) {
    // Everyone else is set to zero first, so a player missing from the list ends up with no money.
    // One's own amount is left out of both loops, and a negative amount counts as zero.
    for (int number = 1; number <= playersList->Count(); number++)
        if (number != myPlayerId) playersList->GetPlayerData(number).heistMoney = 0;
    for (const HeistMoneyListMessage::Entry &entry : message.players)
        if (entry.player != myPlayerId && entry.player <= playersList->Count())
            playersList->GetPlayerData(entry.player).heistMoney = std::max(entry.money, 0.0f);
}

// Fights

void MPClient::OnShootingInfo(const ShootingInfoMessage &message) {
    if (!playersList->IsPlayerConnected(message.shooter)) return;
    MPPlayerData &player = playersList->GetPlayerData(message.shooter);
    // Only a clear drop counts as a new clock. After a shot at 100, a time of 95 is just late, but
    // 80 is below 90 and starts again from zero.
    if (message.time < 0.9f * player.lastShooting) player.lastShooting = 0; // his clock began anew
    // A late message cannot start the firing again, but an end of firing is obeyed whatever its
    // time, or the weapon might go on shooting. One's own weapon is not touched, as it is already
    // handled here.
    if (player.lastShooting < message.time || !message.firing) {
        player.lastShooting = message.time;
        CharacterWeaponInfo *weapon = message.shooter == myPlayerId ? nullptr : WeaponOf(player);
        if (weapon) weapon->ToggleAutoFire(message.firing);
    }
    HPUpdate(message.shooter, message.health, ExplosionCause, message.time, Zero);
}

void MPClient::OnKill(const KillMessage &message) {
    // The killer need not be a player: 0 and the Reaper are accepted too. The victim must be
    // connected.
    const bool known = message.killer == 0 || message.killer == ShootingInfoMessage::Reaper ||
                       playersList->IsPlayerConnected(message.killer);
    if (!known || !playersList->IsPlayerConnected(message.victim)) return;
    Tell(&MultiplayerUI::AddDeathMessage, message.killer, message.weapon, message.victim);
    // One's own kill ends here with the reward, so the screen below appears only when somebody
    // else has killed the local player.
    if (message.killer == myPlayerId) return OnKillReward(1, message.weapon, message.victim);
    const MPPlayerInfo *killer = playersList->GetPlayerInfo(message.killer);
    if (message.victim != myPlayerId || !killer) return;
    Tell(&DeathUI::ShowMPKilledBy,
        fmt::format("{} {} {}", playersList->GetDisplayName(message.killer, true, true),
            LevelBadgesSprites(killer->levelBadges), killer->playerLevel),
        message.weapon);
}

// Only the lowest bit of the badges is looked at; it is the one that UpdateMyPlayerInfo sets for
// completed achievements.
std::string MPClient::LevelBadgesSprites(int badges) { return badges & 1 ? "<sprite=13>" : "<sprite=0>"; }

void MPClient::OnPlayerHealth(const PlayerHealthMessage &message) {
    // There is no attacker in this message, so 0 is passed in his place.
    HPUpdate(0, message.players, message.cause, message.time, Zero);
}

void MPClient::OnGrenadeThrow(const GrenadeThrowMessage &message) {
    if (!playersList->IsPlayerConnected(message.thrower)) return;
    // The throw is dropped when the thrower's character is not shown or holds no weapon.
    if (CharacterWeaponInfo *weapon = WeaponOf(playersList->GetPlayerData(message.thrower)))
        weapon->ThrowGrenade(&message);
}

// Finds the grenade by its number and owner, sets it off, then applies the harm. An explosion at a
// place has no grenade, so one is created there unless it is one's own.
void MPClient::OnGrenadeExplosion(const GrenadeExplosionMessage &message) {
    if (!GameManager::Instance) return;
    PoolManager *pool = PoolManager::Instance.Get();
    Grenade *grenade = nullptr;
    if (message.kind == explosion::Grenade && pool)
        grenade = pool->GetGrenadeById(message.grenadeId, message.owner);
    else if (message.kind == explosion::StunGrenade && pool)
        grenade = pool->GetStunGrenadeById(message.grenadeId, message.owner);
    else if (message.kind == explosion::AtAPlace && pool && message.owner != myPlayerId)
        pool->CreateGrenadeExplosion(message.position, 5);
    // The place is noted before Explode runs, so the harm below is reckoned from where the grenade
    // lay. With neither a grenade nor a given place it is zero.
    const Vec3 place = grenade ? grenade->Position() : message.kind == explosion::AtAPlace ? message.position : Zero;
    // A grenade that is no longer active is not set off a second time.
    if (grenade && grenade->Object().IsActive()) grenade->Explode();

    // A stun grenade takes no health. The loop below applies its effect instead, and only to the
    // local player.
    if (message.kind != explosion::StunGrenade)
        HPUpdate(message.owner, message.health, ExplosionCause, message.time, place);
    bool hitOther = false;
    for (const PlayerHealthEntry &entry : message.health) {
        hitOther = hitOther || entry.player != myPlayerId;
        if (message.kind == explosion::StunGrenade && grenade && entry.player == myPlayerId)
            Tell(&Multiplayer::ApplyStunGrenadeDamage, place);
    }
    // The hit mark is for one's own explosion that reached somebody else; hurting only oneself
    // does not show it.
    if (message.owner == myPlayerId && hitOther && Multiplayer::Instance && Multiplayer::Instance->weapsManager)
        Multiplayer::Instance->weapsManager->shootingController->ShowHitCrosshair();
}

// Vehicles

/// While the city still loads, only the records are made.
void MPClient::OnVehicleList(const VehicleListMessage &message) {
    for (const VehicleListMessage::Entry &entry : message.vehicles) {
        // A vehicle that is already known keeps its record, so a repeated list does not throw it
        // back to its spawn place.
        if (vehiclesList->HasVehicle(entry.vehicle)) continue;
        MPVehicleInfo *vehicle =
            vehiclesList->AddVehicle(entry.vehicle, entry.model, entry.spawn.position, entry.spawn.angles, entry.color);
        if (!vehicle) continue;
        // The place it has moved to is stored before the vehicle is spawned; the place given to
        // AddVehicle is only where it started.
        if (entry.hasMoved) {
            vehicle->newestPosition().position = entry.now.position;
            vehicle->newestPosition().rotation = FromAngles(entry.now.angles);
        }
        if (vehiclesStreamer) vehiclesStreamer->SpawnVehicle(*vehicle, message.spawnNow);
    }
}

// Seat lists go to a routine that can wait for missing vehicles. Every other kind is applied at
// once and reads only the first entry, which must exist.
void MPClient::OnVehicleAction(const VehicleActionMessage &message) {
    if (message.kind == VehicleActionMessage::SeatLists) {
        // The routine may run on for several frames, long after this message is gone, so it gets
        // its own copy.
        Start(ApplySeatLists(std::make_shared<VehicleActionMessage>(message)));
        return;
    }
    const VehicleActionEntry &entry = message.vehicles.front();
    const auto vehicle = vehiclesList->GetVehicleInfo(entry.vehicle);
    // Comes before the test for a missing vehicle, because the player has to be freed from his
    // seat even when the vehicle is unknown.
    if (message.kind == VehicleActionMessage::Exit) return OnPlayerLeftSeat(entry.player, vehicle.get(), entry.seat);
    if (!vehicle) return;
    switch (message.kind) {
    case VehicleActionMessage::Enter:
        if (!TakeSeat(*vehicle, entry.seat, entry.player)) return;
        // Whoever takes seat 0 drives. If it is the local player, authority becomes 1 and this
        // client starts to send the vehicle's place; for any other driver it stops.
        if (entry.seat == 0) vehicle->SetAuthority(entry.player == myPlayerId ? 1 : 0);
        break;
    case VehicleActionMessage::State:
        for (std::size_t seat = 0; seat < entry.seats.size(); seat++)
            TakeSeat(*vehicle, static_cast<int>(seat), entry.seats[seat]);
        vehicle->SetAuthority(entry.authority);
        ApplySirenStatus(entry.vehicle, entry.siren);
        break;
    case VehicleActionMessage::Siren:
        ApplySirenStatus(entry.vehicle, entry.siren);
        break;
    case VehicleActionMessage::Authority:
        vehicle->SetAuthority(entry.authority);
        break;
    case VehicleActionMessage::Fuel:
        vehicle->SetFuel(entry.fuel);
        // The car and the gauge are given the stored fuel and not the one in the message, so all
        // three show the same amount.
        if (vehicle->spawnedCar) vehicle->spawnedCar->SetFuel(vehicle->fuelInfo.fuel);
        if (!vehicle->spawnedCar || vehicle->spawnedCar != player::Car()) return; // all hear of all vehicles
        // Police cars show the gauge only to robbers, and police helicopters show it to nobody.
        // Every other vehicle shows it to whoever is in it.
        if (!vehicle->IsPoliceVehicle() || (!vehicle->IsHelicopter() && player::Team() == Team::Robbers)) {
            Tell(&VehicleFuelUI::ShowCarFuel);
            Tell(&VehicleFuelUI::UpdateCarFuel, vehicle->fuelInfo.fuel);
        }
    }
}

/// False when there is no such player or seat.
bool MPClient::TakeSeat(MPVehicleInfo &vehicle, int seat, int playerNumber) {
    if (seat < 0 || seat >= static_cast<int>(vehicle.seats.size()) || !playersList->IsPlayerConnected(playerNumber))
        return false;
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    // One is added because 0 means on foot: vehicle 0 is stored as 1. The records are written
    // before the car is looked at, so a seat can be taken while the car is not spawned yet.
    player.inVehicle = vehicle.vehicleId + 1;
    vehicle.seats[static_cast<std::size_t>(seat)] = static_cast<std::uint8_t>(playerNumber);
    VehicleInfo *car = vehicle.spawnedCar.Get();
    // Only the driver's seat prepares the car and starts its engine, and only on an active car.
    // OnPlayerLeftSeat undoes both.
    if (seat == 0 && car && car->Object().IsActive()) {
        car->PrepareForMultiplayerDrive();
        car->PowerEngine(true);
    }
    MPCharacterIdentity *shown = player.controlledCharacter.Get();
    if (shown && shown->iconId != -1 && car && seat < static_cast<int>(car->seats.size()))
        Tell(&MapUIManager::SetMPlayerPosition, shown->iconId, car->seats[static_cast<std::size_t>(seat)]->Position(),
            true, true, false);
    if (charactersStreamer) charactersStreamer->SyncCharacterWithVehicle(shown);
    return true;
}

// The counterpart of TakeSeat. The vehicle may be null: the player is then put on foot and no seat
// is cleared.
void MPClient::OnPlayerLeftSeat(int playerNumber, MPVehicleInfo *vehicle, int seat) {
    if (!playersList->IsPlayerConnected(playerNumber)) return;
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    player.inVehicle = 0;
    if (vehicle && seat < static_cast<int>(vehicle->seats.size())) {
        vehicle->seats[static_cast<std::size_t>(seat)] = 0;
        VehicleInfo *car = vehicle->spawnedCar.Get();
        if (seat == 0 && car && car->Object().IsActive()) {
            car->ClearAfterMultiplayerDrive();
            car->PowerEngine(false);
        }
    }
    if (charactersStreamer) charactersStreamer->SyncCharacterWithVehicle(player.controlledCharacter.Get());
}

/// A vehicle may be listed a little after who sits in it.
Routine MPClient::ApplySeatLists(std::shared_ptr<VehicleActionMessage> message) {
    const int joined = PlayerSalt;
    float left = SeatsWait;
    // The index moves on only once the vehicle is found or its number is out of range, so each
    // pass through the wait tries the same entry again.
    for (std::size_t i = 0; i < message->vehicles.size();) {
        const VehicleActionEntry &entry = message->vehicles[i];
        const auto vehicle = vehiclesList->GetVehicleInfo(entry.vehicle);
        // A number beyond the slots can never be listed, so it is skipped without waiting.
        if (!vehicle && entry.vehicle < MPVehiclesList::Slots) {
            // The ten seconds are shared by the whole list and do not start again for each
            // vehicle. When they run out, the remaining entries are dropped.
            left -= Time::Delta();
            if (left <= 0) co_return;
            co_await NextFrame();
            if (joined != PlayerSalt) co_return; // another server by now
            continue;
        }
        i++;
        if (!vehicle) continue;
        vehicle->newestPosition().lastUpdate = Time::Now();
        for (std::size_t seat = 0; seat < vehicle->seats.size(); seat++) {
            // Emptied first, because TakeSeat leaves the seat as it was when nobody valid is
            // listed for it. Seats beyond the end of the list stay empty.
            vehicle->seats[seat] = 0;
            if (seat < entry.seats.size()) TakeSeat(*vehicle, static_cast<int>(seat), entry.seats[seat]);
        }
    }
}

void MPClient::OnFiretruckCannon(const FiretruckCannonMessage &message) {
    const auto vehicle = vehiclesList->GetVehicleInfo(message.vehicle);
    // A vehicle that is unknown, not spawned or no firetruck gives null here, and the update is
    // dropped.
    VehicleInfo *car = vehicle && vehicle->IsFiretruck() ? vehicle->spawnedCar.Get() : nullptr;
    if (car && car->firetruckCannon)
        car->firetruckCannon->MpUpdateReceived(message.time, message.turn, message.lift, message.spraying);
}

void MPClient::OnTeleport(const TeleportMessage &message) {
    Tell(static_cast<void (GameManager::*)(Vec3, bool)>(&GameManager::TeleportPlayer), message.position,
        message.withVehicle);
}

// Talk and clans

void MPClient::OnChat(const ChatMessage &message) {
    // Sender 0 is no player and is let through; any other sender must be connected.
    if (message.sender != 0 && !playersList->IsPlayerConnected(message.sender)) return;
    Tell(&MultiplayerUI::AddChatMessage, message.sender, static_cast<ChatColor>(message.color), ShownText(message.text),
        message.chat);
}

void MPClient::OnPrivateMessage(const PrivateMessage &message) {
    if (!playersList->IsPlayerConnected(message.player)) return;
    // Without the dialog the message is not kept for later.
    if (PlayersDialogs::Instance && PlayersDialogs::Instance->pmChatDialog)
        PlayersDialogs::Instance->pmChatDialog->OnPrivateMessageReceived(message.player, ShownText(message.text));
}

void MPClient::OnClanList(const ClanListMessage &message) {
    for (const ClanListMessage::Entry &entry : message.clans) {
        ClanInfo clan;
        clan.summaryReceived = true;
        clan.clanId = entry.clanId;
        clan.updates = entry.updates;
        clan.name = entry.name;
        clan.tag = entry.tag;
        clan.color = entry.color;
        clan.totalLevel = entry.totalLevel;
        clanList.AddOrUpdateClan(clan);
        // The local player's clan number may have come before this list. If the listed clan is not
        // yet the object that myClanInfo points to, it is taken now, so that both share one
        // object.
        if (entry.clanId > 0 && entry.clanId == myClanInfo->clanId && clanList.FindClanById(entry.clanId) != myClanInfo)
            TakeOwnClan(entry.clanId);
    }
    if (teamLobby) teamLobby->UpdatePlayersLists();
}

void MPClient::OnClanRanks(const ClanRanksMessage &message) {
    // Without a clan there is nothing to attach ranks to. A clan that is known only by its number
    // passes, since TakeOwnClan has set it.
    if (myClanInfo->clanId < 1) return;
    // The count follows the permissions; a rank's name stands at the same index as its
    // permissions.
    myClanInfo->rankCount = static_cast<int>(message.permissions.size());
    myClanInfo->rankPermissions = message.permissions;
    myClanInfo->rankNames = message.names;
}

void MPClient::OnClanMemberRanks(const ClanMemberRanksMessage &message) {
    if (myClanInfo->clanId < 1) return;
    for (const ClanMemberRanksMessage::Entry &entry : message.members) {
        // Rank 0 means that the player is no longer a member.
        if (entry.rank == 0)
            MPClanList::RemoveMember(*myClanInfo, entry.player);
        else
            MPClanList::SetMemberRank(*myClanInfo, entry.player, entry.rank);
    }
}

// Administration

void MPClient::OnAdminCommand(const AdminCommandMessage &message) {
    if (message.command != AdminCommandMessage::KickOrBan) return;
    // The reason is optional and is the value at index 1. Without one the dialog shows just the
    // standard sentence and is lower, 150 instead of 180.
    const std::string reason = Label::Plain(message.data.GetValue<std::string>(1));
    // The connection is closed before the dialog is looked for, so the kick takes effect even when
    // there is none to show it.
    DisconnectFromServer(KickedByAdmin);
    if (!GameController::Instance->mainDialog) return;
    const std::string decided = "The game admin has decided to kick you!";
    GameController::Instance->mainDialog->ShowMessage("<color=red>You have been kicked!</color>",
        reason.empty() ? decided : decided + "\nREASON: " + reason, "OK", 400, reason.empty() ? 150.0f : 180.0f,
        MainDialog::LoadsMainMenu);
}

// A replacing list clears the old entries and then adds its own through the same branch as a plain
// addition. An empty one therefore leaves the panel empty.
void MPClient::OnBannedPlayers(const BannedPlayersMessage &message) {
    if (message.kind == BannedPlayersMessage::Replace) Tell(&AdminPanel::ClearBannedPlayers);
    for (const BannedPlayersMessage::Entry &entry : message.players) {
        if (message.kind == BannedPlayersMessage::Remove)
            Tell(&AdminPanel::RemoveBannedPlayer, entry.number);
        else
            Tell(&AdminPanel::AddBannedPlayer, entry.number, entry.name);
    }
}

// The world

void MPClient::OnObjectStatusList(const ObjectStatusListMessage &message) {
    for (const ObjectStatusListMessage::Entry &entry : message.objects)
        if (entry.object < MPObjects::Count) Tell(&MPObjects::ObjectStatusChanged, entry.object, entry.status);
}

void MPClient::OnHeistsUpdate(const HeistsUpdateMessage &message) { Tell(&MPHeists::HeistsUpdateReceived, message); }

void MPClient::OnCandySpawn(const CandySpawnMessage &message) {
    Tell(&HalloweenCandyManager::SpawnNewCandy, message.candy, message.type, message.place, message.reward);
}

void MPClient::OnGrimReaperUpdate(const GrimReaperUpdateMsg &message) {
    GrimReaperController *reaper = GrimReaperController::Instance.Get();
    if (!reaper) return;
    // The reaper gets a copy because the message ends with this call. It has to be stored first,
    // since OnStateUpdateReceived takes no argument.
    reaper->updateMsg = std::make_shared<GrimReaperUpdateMsg>(message);
    reaper->OnStateUpdateReceived();
}

}
