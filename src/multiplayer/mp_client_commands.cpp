/*
 * Carries out the short commands of the server, each a number with an argument and a list of
 * values. OnServerCommand first has MakesSense refuse what names absent players, vehicles or
 * pages, then either acts at once or hands over to a method that updates the players' and
 * vehicles' records and passes the news to the screens. Loot adds up in the player's own
 * heistMoney until OnWantedEscape pays it out and clears it. WaitForRevive is the one routine that
 * lasts over many frames; it learns of the server's decisions only through waitingRevive, which
 * OnReviveStatus writes.
 */
#include "multiplayer/mp_client.h"

#include "admin/admin_panel.h"
#include "admin/movie_camera.h"
#include "ads/custom_ads_manager.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/items.h"
#include "core/player_data.h"
#include "core/weapons.h"
#include "core/world_numbers.h"
#include "engine/text.h"
#include "engine/time.h"
#include "heists/mp_businesses.h"
#include "heists/mp_heists.h"
#include "houses/house_heists.h"
#include "menu/hold_to_load.h"
#include "menu/main_dialog.h"
#include "menu/team_lobby.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client_positions_update.h"
#include "multiplayer/mp_floating_nickname.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_property_owners.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/team_rules.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "ui/dialogs_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "ui/players_dialogs.h"
#include "ui/report_dialog.h"
#include "ui/rewards_dialog.h"
#include "ui/stats_ui.h"
#include "ui/win_screen_ui.h"
#include "vehicles/fuel_station.h"
#include "weapons/character_weapon_info.h"
#include "weapons/character_weapons.h"
#include "weapons/shooting_controller.h"
#include "weapons/weaps_manager.h"
#include "world/fireworks.h"
#include "world/halloween_candy.h"
#include "world/map_streamer.h"
#include "world/sky_manager.h"

namespace game {

namespace {

constexpr int MostCandyRewards = 1000;
constexpr float RewardShows = 2, KillRewardShows = 3;           // seconds
// The message carries tenths, so -1000 arrives here as -100. The marks are whole numbers and
// survive the division exactly, which is why they can be compared with ==. Being negative, they
// never pass for time left.
constexpr float Respawn = -100, AllDead = -200, Revived = -300; // instead of the seconds that somebody waits for help

void ShowReviveWait(float seconds) {
    Tell(&DeathUI::UpdateWaitForRevive,
        fmt::format("Waiting for revive\n<color=red>{}</color>", static_cast<int>(seconds)));
}

void Say(const std::string &text, ChatColor color) { Tell(&MultiplayerUI::AddChatMessage, 0, color, text, 0); }

Color HeistMoneyColor() { return GameColors::Instance->heistMoneyColor(); }
Color Red() { return GameColors::Instance->robberRed; }

void ShowReward(const std::string &amount) {
    Tell(&DeathUI::ShowKillReward, "$" + amount, HeistMoneyColor(), RewardShows);
}

/// What has been counted while the bar filled is shown as one sum.
void ShowSummedReward(float carried) {
    const int sum = StatsUI::Instance ? StatsUI::Instance->GetAndResetHeistMoneySum() : 0;
    if (sum >= 1) ShowReward(std::to_string(sum));
    Tell(&StatsUI::SetHeistMoney, static_cast<int>(carried), sum >= 1);
}

}

/// Whether the players, vehicles and things that a command names exist.
bool MPClient::MakesSense(int command, int argument, int value) const {
    using namespace server_command;
    // Most handlers use these numbers as indices without asking again, so a new command that names
    // a player or vehicle needs a case here. Whether the number is in the argument or in the value
    // differs: PlayerLeft has the player in the value, Wanted in the argument.
    switch (command) {
    case PlayerLeft:
        return playersList->IsPlayerConnected(value);
    case WeaponChanged:
    case Reload:
    case Wanted:
    case Tasered:
    case Friendship:
    case Revive:
    case ConfirmGrenade:
    case Drugged:
    case Blocked:
    case AdminMade:
    case AdminUnmade:
    case ClanInvitation:
    case Handcuffed:
        return playersList->IsPlayerConnected(argument);
    case HouseInterior:
        // -1 is let through besides the numbers 0 to Count - 1.
        return playersList->IsPlayerConnected(argument) && value >= -1 && value < house::Count;
    case TakeAuthority:
    case VehicleDeleted:
        return vehiclesList->IsVehicleCreated(argument);
    case VehicleColor:
    case SitInVehicle:
        // Here the vehicle is in the value; for VehicleColor the argument is taken by the colour.
        return vehiclesList->IsVehicleCreated(value);
    case Money:
        return argument == 1 || argument == 2;
    case AdminAnswer:
        return value >= 0 && value < admin_page::Count;
    case CandyReward:
        // Only the upper end is checked. Zero or less passes and merely hides the candies, without
        // a reward.
        return value <= MostCandyRewards;
    default:
        // Commands without a case of their own are refused only when their number lies above Last.
        return command <= Last;
    }
}

void MPClient::OnServerCommand(const ServerCommandMessage &message) {
    using namespace server_command;
    // Needs at least one value in the message, as front() of an empty vector is undefined. Only
    // TimeOfDay looks at the further values.
    const int argument = message.argument, value = message.values.front();
    if (!MakesSense(message.command, argument, value)) return;
    // This and the next pointer can be null, so each case below tests the one it uses.
    PlayerData *progress = PlayerData::Instance.Get();
    PlayerController *player = PlayerController::Instance.Get();
    switch (Command(message.command)) {
    case Account:
        if (progress) progress->SetMultiplayerId(value);
        break;
    case Disconnect:
        // 1 and 2 are translated to the client's own reasons, 3 and 4. From 5 on the argument is
        // itself a Reason, such as 6 for WrongPassword or 10 for KickedByAdmin; other numbers do
        // nothing.
        if (argument == 1) DisconnectFromServer(NoTalk);
        if (argument == 2) DisconnectFromServer(LoggedOut);
        if (argument >= 5) DisconnectFromServer(argument);
        break;
    case PlayerLeft:
        return OnPlayerLeft(value);
    case WeaponChanged:
        return OnPlayerWeaponChanged(argument, value);
    case Reload:
        return OnPlayerReload(argument, value);
    case LeaveVehicle:
        if (player) player->LoseSeat();
        break;
    case TimeOfDay:
        return OnTimeOfDay(message.values);
    // Written with its namespace because the class FuelStation has the same name.
    case server_command::FuelStation:
        if (!currentFuelStation) break;
        if (argument == 1) currentFuelStation->ShowPaymentDialog(value);
        if (argument == 2) currentFuelStation->PaymentLeave();
        if (argument == 3) currentFuelStation->RefuelingStopped();
        break;
    case Wanted:
        return OnWanted(argument, value);
    case HeistMoney:
        return OnHeistMoney(argument, value);
    case Progress: {
        Tell(&ObjectivesUI::HideNotification);
        constexpr const char *works[] = {"MOUNTING DRILL", "PLANTING C4", "HACKING"};
        // The argument counts from 1, so 3 picks "HACKING", and the value is in percent: 45
        // becomes 0.45. With another argument the command only hides the notification.
        if (argument >= 1 && argument <= 3)
            Tell(&ObjectivesUI::MPShowBasicLoading, works[argument - 1], static_cast<float>(value) / 100, Red());
        break;
    }
    case ShopAnswer:
        return AnswerRequest(shopRequest, value, argument);
    case RewardAnswer:
        return AnswerRequest(rewardRequest, value, argument);
    case SafeNotice:
        if (argument == 1) Tell(&WeapsManager::AskForTool, int(item::Drill));
        if (argument == 2) Tell(&WeapsManager::AskForTool, int(item::C4));
        if (argument == 3)
            Tell(&ObjectivesUI::ShowNotification, Colored("The safe is open!", GameColors::Instance->robberGreen), "",
                4.0f);
        break;
    case ItemCount:
        if (!progress || !progress->playerWeapons) break;
        if (argument == 102) progress->playerWeapons->SetC4(value);
        if (argument == 103) progress->playerWeapons->SetDrill(value);
        if (argument == 102 || argument == 103) progress->UpdateWeaponsData();
        break;
    case Escaped:
        return OnWantedEscape();
    case Participation:
        // Kind 2 reads neither the weapon nor the victim, so -1 and 0 are mere fillers.
        return OnKillReward(2, -1, 0);
    case Acknowledge:
        return SendClientMessage(client_command::Acknowledges, 0, 0);
    case OtherHolds:
        // Percent again, handed on as a fraction: 50 becomes 0.5.
        if (currentHoldToLoad) currentHoldToLoad->Multiplayer_HoldLoading(static_cast<float>(value) / 100);
        break;
    case Tasered:
        // Sent in tenths of a second, so 35 means 3.5. Zero ends the effect.
        return OnPlayerTasered(argument, static_cast<float>(value) / 10);
    case Friendship:
        return OnFriendStatus(argument, value);
    case Revive:
        return OnReviveStatus(argument, value);
    case DrugsOver:
        if (player && player->playerCharacterInfo) player->playerCharacterInfo->health->drugged = 0;
        Tell(&ObjectivesUI::ShowNotification, Colored("Drugs effect is over!", GameColors::Instance->robberRed), "",
            3.0f);
        break;
    case ConfirmGrenade:
        return SendGrenadeConfirmation(nullptr, argument, value);
    case Drugged:
        return OnPlayerDrugged(argument, value);
    case ShowVideo:
        if (DialogsUI::Instance && DialogsUI::Instance->rewardsDialog)
            DialogsUI::Instance->rewardsDialog->ShowRewardedVideo();
        break;
    case TeleportArrived:
        if (clientPositionsUpdate) clientPositionsUpdate->ServerTeleportConfirmation();
        break;
    case TakeAuthority:
        // Not tested for null, because MakesSense lets only created vehicles come this far.
        vehiclesList->GetVehicleInfo(argument)->SetAuthority(0);
        break;
    case DisableMap:
        Tell(&MapStreamer::DisableMap, 20.0f);
        break;
    case Blocked:
        return OnBlockStatus(argument, value);
    case AdminAnswer:
        return Tell(&AdminPanel::StopPageLoading, value, argument == 1);
    case AdminMade:
    case AdminUnmade: {
        const bool made = message.command == AdminMade;
        // The record changes for whichever player is named; what follows concerns only the player
        // of this device.
        playersList->GetPlayerInfo(argument)->isAdmin = made ? 1 : 0;
        if (argument != myPlayerId) break;
        Say(made ? "Promoted to Admin!" : "Demoted from Admin!", made ? ChatColor::RobberGreen : ChatColor::Red);
        if (!made && AdminPanel::Instance && AdminPanel::Instance->IsOpen())
            Tell(&PlayersDialogs::HideAdminPanel, false);
        if (!made && MovieCamera::Filming()) // he can't reach the key that ends it any more
            PlayerController::Instance->ToggleMovieCamera(false);
        break;
    }
    case VehicleColor:
        // The cast reads the argument as a signed byte, so 255 becomes -1.
        return OnVehicleColorChanged(value, static_cast<std::int8_t>(argument));
    case SitInVehicle:
        return PutPlayerInVehicle(value);
    case VehicleDeleted:
        return OnVehicleDeleted(argument);
    case ClanGone:
        return clanList.RemoveClan(value);
    case ClanLeft:
        return OnClanLeaveResult(argument);
    case ClanAnswer:
        // The pending action ends whatever the answer is, and before the dialog hears of it.
        myPlayerData().clanAction = clan_action::None;
        Tell(&PlayersDialogs::ClanOptionsResponseReceived, argument);
        break;
    case ClanInvitation:
        return OnClanInvitation(argument);
    case ClanKick:
        return OnClanKick();
    case ClanRank:
        // Only announces the change; the rank itself is not touched here.
        if (myPlayerInfo() && myPlayerInfo()->playerClan > 0)
            Say("CLAN: Your clan rank has been updated! Check main menu for more info!", ChatColor::Orange);
        break;
    case ReportAnswer:
        if (PlayersDialogs::Instance && PlayersDialogs::Instance->reportDialog)
            PlayersDialogs::Instance->reportDialog->ReportResponseReceived(argument);
        break;
    case HouseLoot:
        return OnHouseLoot(value);
    case HouseInterior:
        playersList->GetPlayerData(argument).currentHouseInterior = value;
        break;
    case SafeLoot:
        return OnSafeLoot(argument, value);
    case PropertyOwners:
        return Tell(&MPPropertyOwners::SetUpdates, value);
    case Money:
        // The argument is 1 or 2, as MakesSense demands, and is passed on counted from 0.
        if (progress) progress->GivePlayerMoney(value, argument - 1);
        break;
    case Handcuffing:
        if (player && player->weapsManager)
            player->weapsManager->shootingController->UpdateMPHandcuffingStatus(argument);
        break;
    case Handcuffed:
        return OnPlayerHandcuffed(argument, value);
    case HandcuffWarning:
        if (player) player->ShowHandcuffsWarning();
        break;
    case Fireworks:
        return OnFireworksStatus(argument, value);
    case CandyRespawn:
        return Tell(&HalloweenCandyManager::RespawnPlayer, argument);
    case CandyReward:
        if (value > 0) Tell(&HalloweenCandyManager::GiveCandyReward, value);
        return Tell(&HalloweenCandyManager::HideAllCandies);
    case CandyCountdown:
        return Tell(&HalloweenCandyManager::NewCandyCountdown, argument);
    }
}

/// `begunAgo` in seconds, or one of two marks.
void MPClient::OnFireworksStatus(int group, int begunAgo) {
    // Both marks are negative, so they can't be mistaken for seconds that have passed.
    constexpr int BeginNow = -420, Bought = -1337;
    FireworksGroup *fireworks = FireworksGroups::Instance ? FireworksGroups::Instance->Item(group) : nullptr;
    if (!fireworks) return;
    if (begunAgo != Bought)
        fireworks->StartFireworks(Time::Now() - (begunAgo == BeginNow ? 0 : static_cast<float>(begunAgo)));
    else if (fireworks->floatingShopArea)
        fireworks->floatingShopArea->OnMPResponse(1);
}

void MPClient::OnTimeOfDay(const std::vector<int> &values) {
    if (!SkyManager::Instance) return;
    constexpr float Unseen = 0.05f; // hours: the server repeats the time, and nothing shall twitch
    // The hour comes in hundredths and the speed in thousandths: 1350 and 500 mean 13.5, half past
    // one, at speed 0.5. Without a second value the present speed stays.
    const float hour = static_cast<float>(values[0]) / 100,
                speed = values.size() > 1 ? static_cast<float>(values[1]) / 1000 : serverInfo.gameTimeSpeed;
    // Skipped only while the clock runs at an unchanged speed: 13.50 against a shown 13.47 is 0.03
    // off and ignored. If time stands still, the hour is set even for a small difference, since
    // nothing would move it there.
    if (speed == serverInfo.gameTimeSpeed && speed != 0 && std::abs(hour - SkyManager::Instance->GetTime()) < Unseen)
        return;
    serverInfo.gameTime = hour;
    serverInfo.gameTimeSpeed = speed;
    SkyManager::Instance->SetTime(serverInfo.gameTime, serverInfo.gameTimeSpeed == 0);
}

void MPClient::OnWanted(int playerNumber, int seconds) {
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    player.SetWanted(seconds);
    // Any time left makes the player red, and 0 turns him grey again. The lists and the characters
    // are refreshed last, once the record holds both the time and the colour.
    if (GameManager::Instance)
        player.SetPlayerColor(seconds > 0 ? GameColors::Instance->robberRed : GameColors::Instance->robberGrey);
    if (playerNumber == myPlayerId) Tell(&Multiplayer::SetWantedTime, seconds);
    if (teamLobby) teamLobby->UpdatePlayersLists();
    if (charactersStreamer) charactersStreamer->UpdateCharactersWithPlayerInfo();
}

// Money from robberies

/// The message tells the robbery's whole loot, of which whoever began it gets his share, to the dollar. While money is
/// loaded, the status is the share done in percent, 0 at its end; above 100 it names the player who took it.
void MPClient::OnHeistMoney(int status, int money) {
    MPHeists *heists = MPHeists::Instance.Get();
    if (!heists) return;
    MPHeist *heist = heists->HeistInfo(heists->FindPlayerHeistId(myPlayerId)); // wherever he stands
    if (!heist) return;
    float &carried = myPlayerData().heistMoney;
    // The message tells a total, so one that is repeated or comes late gives 0 or less and adds no
    // money.
    const float more = static_cast<float>(money) - heist->stolenMoney;
    // 107 means that player 7 took the piece.
    const bool ownPiece = status - 100 == myPlayerId;
    if (more > 0) {
        if (ownPiece || (status >= 1 && status <= 100)) heist->business->HearMoney(ownPiece);
        if (const int crew = heist->startCrewCount; crew > 0)
            carried += static_cast<float>(money / crew - static_cast<int>(heist->stolenMoney) / crew);
        // Has to follow the share, which still needs the previous total. It advances even if the
        // crew count is 0.
        heist->stolenMoney = static_cast<float>(money);
        if (status >= 1 && status <= 100) {
            // Gathers the growth of the whole loot, not the share, for ShowSummedReward to show
            // when status 0 arrives. Single pieces, above 100, stay out of this sum.
            Tell(&StatsUI::SumHeistMoney, static_cast<int>(more));
            Tell(&StatsUI::SetHeistMoney, static_cast<int>(carried), false);
        }
    }
    if (status == 0) {
        ShowSummedReward(carried);
        Tell(&ObjectivesUI::MPHideCashLoading);
    } else if (status <= 100) {
        Tell(&ObjectivesUI::MPShowCashLoading, static_cast<std::uint8_t>(status));
    } else {
        // Only whoever took the piece sees the reward pop up, but the carried total is refreshed
        // for the others too.
        if (ownPiece) ShowReward(ToText(more));
        Tell(&StatsUI::SetHeistMoney, static_cast<int>(carried), true);
    }
}

// Books the dollars to the house the player is in at this moment, so the loot has to be counted
// while he is still inside. Without a GameManager nothing is booked.
static void CountForHouse(int dollars) {
    if (GameManager::Instance)
        Tell(&HouseHeists::GiveHeistStolenMoney, GameManager::Instance->PlayerInHouseInterior(), dollars);
}

void MPClient::OnHouseLoot(int dollars) {
    float &carried = myPlayerData().heistMoney;
    // Here the message tells only what was added, so each one counts.
    carried += static_cast<float>(dollars);
    Tell(&StatsUI::SetHeistMoney, static_cast<int>(carried), true);
    ShowReward(std::to_string(dollars));
    CountForHouse(dollars);
}

void MPClient::OnSafeLoot(int percent, int dollars) {
    float &carried = myPlayerData().heistMoney;
    // Unlike in OnHouseLoot, the message tells the total carried. With 500 carried and 800 told,
    // 300 are summed up and booked to the house; the same message again adds nothing.
    const float more = static_cast<float>(dollars) - carried;
    if (more > 0) {
        carried = static_cast<float>(dollars);
        Tell(&StatsUI::SetHeistMoney, dollars, false);
        Tell(&StatsUI::SumHeistMoney, static_cast<int>(more));
        CountForHouse(static_cast<int>(more));
    }
    // While the bar fills, only its state is shown. 0 is the end, when the gathered sum appears
    // and the bar goes.
    if (percent != 0) return Tell(&ObjectivesUI::MPShowCashLoading, static_cast<std::uint8_t>(percent));
    ShowSummedReward(carried);
    Tell(&ObjectivesUI::MPHideCashLoading);
}

void MPClient::OnWantedEscape() {
    float &carried = myPlayerData().heistMoney;
    // Since the loot is cleared below, a repeated command finds 0 here and pays nothing twice.
    if (carried <= 0) return;
    const int dollars = static_cast<int>(carried);
    // The win screen comes on every type of server, but money is added only on a public one. The
    // amount was copied beforehand because carried refers to the record itself and is set to 0
    // below.
    if (serverInfo.serverType == ServerType::Public) PlayerData::Instance->GivePlayerMoney(dollars);
    Tell(&WinScreenUI::Clear);
    Tell(&WinScreenUI::Show, "Robbery Complete!", "You are richer!", dollars);
    carried = 0;
    Tell(&StatsUI::ClearHeistMoney);
    Tell(&HouseHeists::ResetHousesStolenCash, false);
}

/// Kind 1: the player's own kill. Kind 2: he helped to catch a robber.
void MPClient::OnKillReward(int kind, int weapon, int victim) {
    PlayerData *progress = PlayerData::Instance.Get();
    if (serverInfo.serverType != ServerType::Public || !progress) return;
    if (kind == 1) {
        // Kills count for both teams; everything after the next test is for cops only.
        progress->GivePlayerKills(1);
        progress->GiveWeaponKill(weapon);
    }
    if (!GameManager::Instance || !player::IsCop()) return;
    constexpr int RobbersWithLoot = 1;
    if (kind == 1) {
        const int dollars =
            playersList->GetPlayerData(victim).heistMoney > 0 ? KillRewards::RobberWithLoot : KillRewards::AnybodyElse;
        Tell(&DeathUI::ShowKillReward, fmt::format("+${}", dollars), GameColors::Instance->copBlueBrighter,
            KillRewardShows);
        progress->GivePlayerMoney(dollars);
        if (progress->multiplayerStats) progress->multiplayerStats->AddScoreAchievement(RobbersWithLoot, 1);
    } else {
        Say(fmt::format("You received +${} for participating in catching a robber!", KillRewards::Help),
            ChatColor::CopBlueBr);
        progress->GivePlayerMoney(KillRewards::Help);
    }
}

// Players

void MPClient::OnPlayerLeft(int playerNumber) {
    // The name and the clan must be read before ClearSlot below empties the record.
    Say(playersList->GetDisplayName(playerNumber, true, false) + " left the game!", ChatColor::White);
    if (myClanInfo->clanId > 0 && playersList->GetPlayerInfo(playerNumber)->playerClan == myClanInfo->clanId)
        MPClanList::RemoveMember(*myClanInfo, playerNumber);
    // Otherwise OnClanInvitation would take an invitation from the next player with this number
    // for a repeated one.
    myPlayerData().clanInvites &= ~MPPlayerData::InviteBit(playerNumber);
    playersList->ClearSlot(playerNumber);
    OnPlayersChanged();
}

void MPClient::OnPlayerWeaponChanged(int playerNumber, int weapon) {
    if (MPCharacterIdentity *shown = playersList->GetPlayerData(playerNumber).controlledCharacter.Get())
        shown->SetWeapon(weapon);
}

void MPClient::OnPlayerReload(int playerNumber, int rounds) {
    const MPCharacterIdentity *shown = playersList->GetPlayerData(playerNumber).controlledCharacter.Get();
    const CharacterWeapons *weapons = shown ? shown->characterInfo->weapons.Get() : nullptr;
    if (!weapons || !weapons->currentWeapon) return;
    // One number tells two things: up to 10 it is the count of rounds loaded into an empty weapon,
    // above that 10 has been added. So 7 loads 7 from empty, and 17 loads 7 with some left.
    constexpr int SomeLeft = 10;
    const bool fromEmpty = rounds <= SomeLeft;
    weapons->currentWeapon->Reload(fromEmpty ? rounds : rounds - SomeLeft, fromEmpty);
}

void MPClient::OnPlayerDrugged(int playerNumber, int value) {
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    // Kept in the record even if the player isn't shown here; the name tag changes only if there
    // is one.
    player.drugged = static_cast<float>(value);
    const MPCharacterIdentity *shown = player.controlledCharacter.Get();
    if (shown && shown->floatingName) shown->floatingName->SetDrugged(value > 0);
}

// Gives null if the player is dead, has no character here or has an inactive one, so callers must
// test it. They deal with the device's own player beforehand, through PlayerController.
CharacterAnimations *MPClient::LivingBody(int playerNumber) const {
    const MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    const MPCharacterIdentity *shown = player.IsAlive(false) ? player.controlledCharacter.Get() : nullptr;
    return shown && shown->Object().IsActive() ? shown->characterInfo->animations.Get() : nullptr;
}

void MPClient::OnPlayerHandcuffed(int playerNumber, int value) {
    if (playerNumber == myPlayerId) return Tell(&PlayerController::SetHandcuffed, value == 1);
    CharacterAnimations *body = LivingBody(playerNumber);
    // A repeated state is ignored, so handcuffs are not put on a second time.
    if (!body || body->IsHandcuffed() == (value == 1)) return;
    value == 1 ? body->SetHandcuffs() : body->RemoveHandcuffs();
}

void MPClient::OnPlayerTasered(int playerNumber, float seconds) {
    if (playerNumber == myPlayerId) {
        if (seconds > 0)
            Tell(&PlayerController::StartTaserOnPlayer, 0.0f);
        else
            Tell(&PlayerController::StopTaserOnPlayer);
        return;
    }
    CharacterAnimations *body = LivingBody(playerNumber);
    if (!body) return;
    body->SetAdditive(AdditiveFlag::Tasered, seconds > 0);
    const Multiplayer *rules = Multiplayer::Instance.Get();
    constexpr float HitWithin = 5; // seconds
    // The hit counts for the player's taser only when the server confirms that the very player he
    // is waiting for was stunned, and within 5 seconds.
    if (seconds > 0 && rules && rules->waitingTaserKillId == playerNumber &&
        Time::Now() - rules->waitingTaserKillTime < HitWithin)
        Tell(&PlayerData::GiveWeaponKill, static_cast<int>(weapon::Taser));
}

void MPClient::OnFriendStatus(int playerNumber, int value) {
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    const std::string name = playersList->GetDisplayName(playerNumber, true, false);
    if (value == relation::Friends) {
        player.isFriend = relation::Friends;
        Say("You are now friends with " + name + "!", ChatColor::RobberGreen);
    } else if (value == relation::RequestReceived &&
               (player.isFriend == relation::None || player.isFriend == relation::RequestSent)) {
        player.isFriend = relation::RequestReceived;
        Say("You have received a new friend request from " + name + "!", ChatColor::RobberGreen);
    }
    Tell(&PlayersDialogs::UpdateMiniNotifications);
}

void MPClient::OnBlockStatus(int playerNumber, int value) {
    playersList->GetPlayerData(playerNumber).isFriend = value;
    const std::string name = playersList->GetDisplayName(playerNumber, true, false);
    if (value == relation::None) Say(name + " has been unblocked!", ChatColor::RobberGreen);
    // Blocked itself is stored without a message; only values above it are announced.
    if (value > relation::Blocked) Say(name + " has been blocked!", ChatColor::Red);
    if (playersList->IsIdentityHidden(playerNumber)) OnPlayerInfoUpdated(playerNumber);
}

// Waiting for help

void MPClient::OnReviveStatus(int playerNumber, int value) {
    constexpr int UsedMedicalKit = -5000;
    // Handled before the value is read as a time: it uses up one kit and leaves waitingRevive
    // alone.
    if (value == UsedMedicalKit && playerNumber == myPlayerId) {
        PlayerData *progress = PlayerData::Instance.Get();
        if (!progress || !progress->playerWeapons) return;
        progress->playerWeapons->SetMedKit(progress->playerWeapons->HaveMedKit() - 1);
        progress->UpdateWeaponsData();
        return;
    }
    const float seconds = static_cast<float>(value) / 10;
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    const MPCharacterIdentity *shown = player.controlledCharacter.Get();
    // Respawn and AllDead stay in the record on purpose, for WaitForRevive to find. Only Revived
    // is replaced by 0, as the routine is stopped then and nobody would clear it.
    player.waitingRevive = seconds;
    if (seconds == Revived) {
        player.waitingRevive = 0;
        if (playerNumber == myPlayerId) {
            // Stopped first, or the countdown would go on and end by telling the revived player
            // that his time ran out.
            reviveRoutine.Stop();
            Tell(&GameManager::RevivePlayer);
        }
    } else if (player.waitingRevive == 0 && playerNumber != myPlayerId && player.mpPlayerInfo->isSpawned == 1 &&
               shown && shown->iconId != -1) {
        // The wait of another player is over, so his icon shows his health again. This needs him
        // spawned and an icon on the map; -1 means none.
        Tell(&MapUIManager::UpdateMPlayerStatus, shown->iconId, static_cast<float>(player.health));
    }
    if (playerNumber != myPlayerId && shown && shown->floatingName)
        shown->floatingName->SetWaitingRevive(player.waitingRevive > 0);
    // Gets the seconds as they came, with the mark Revived, and not the cleaned record.
    if (charactersStreamer) charactersStreamer->OnReviveStatusChanged(playerNumber, seconds);
}

Routine MPClient::WaitForRevive() {
    constexpr float Step = 0.1f, AnswerWithin = 5; // seconds
    // Cleared before asking, or a value left from the last death would pass for the answer.
    myPlayerData().waitingRevive = 0;
    SendClientMessage(client_command::WaitsForRevive, 0, 0);
    Tell(&CustomAdsManager::ShowBannerAd, CustomAdsManager::BannerPosition::Bottom);
    co_await Seconds(Step);
    // Looks every tenth of a second, for up to 5 seconds. A positive time ends the loop and begins
    // the countdown; the mark Respawn or silence makes him respawn at once.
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
    // Counts down here by itself, though the server may set a new time meanwhile. The value is
    // tested right after the pause, before 1 is taken off, so a mark written during it ends the
    // loop unchanged and can still be recognised below.
    while (myPlayerData().waitingRevive > 0) {
        ShowReviveWait(myPlayerData().waitingRevive -= 1);
        co_await Seconds(1);
    }
    // Anything but this mark counts as time run out. The routine then ends with the text and does
    // not itself call RespawnNow.
    const bool allDead = myPlayerData().waitingRevive == AllDead;
    myPlayerData().waitingRevive = 0;
    Tell(&DeathUI::UpdateWaitForRevive,
        allDead ? "\n<color=red>All crew members are dead!</color>" : "\n<color=red>You ran out of time!</color>");
}

// Vehicles

void MPClient::OnVehicleColorChanged(int vehicleNumber, int color) {
    const auto vehicle = vehiclesList->GetVehicleInfo(vehicleNumber);
    if (!vehicle || !vehicle->spawnedCar) return;
    vehicle->color = color;
    vehicle->spawnedCar->SetColor(color);
}

void MPClient::PutPlayerInVehicle(int vehicleNumber) {
    const auto vehicle = vehiclesList->GetVehicleInfo(vehicleNumber);
    VehicleInfo *car = vehicle ? vehicle->spawnedCar.Get() : nullptr;
    PlayerController *player = PlayerController::Instance.Get();
    if (!player || !car || !car->Object().IsActive()) return;
    if (player->currentVehicle) player->RemoveFromVehicle(true); // he may sit in another
    player->PutPlayerInVehicle(&car->Object(), 0);
}

void MPClient::OnVehicleDeleted(int vehicleNumber) {
    const auto vehicle = vehiclesList->GetVehicleInfo(vehicleNumber);
    if (!vehicle) return;
    PlayerController *player = PlayerController::Instance.Get(); // his seat may have been taken from him already
    // The player gets out first, while the car still exists. Then the occupants' records are
    // freed, the car is deleted, and last the slot is cleared, which the earlier steps still read.
    if (player && player->currentVehicle && player->currentVehicle.Get() == vehicle->spawnedCar.Get())
        player->RemoveFromVehicle(true);
    // This player is a number from the seats and hides the controller of the same name above.
    // Numbers of nobody connected are skipped.
    for (int player : vehicle->seats)
        if (playersList->IsPlayerConnected(player)) playersList->GetPlayerData(player).inVehicle = 0;
    if (vehiclesStreamer) vehiclesStreamer->DeleteVehicle(vehicle->spawnedCar.Get());
    vehiclesList->ClearSlot(vehicleNumber);
}

// Clans

void MPClient::OnClanLeaveResult(int result) {
    // Ends the pending action for any result. 0 and 1 are announced, and only 1 really gives up
    // the clan.
    myPlayerData().clanAction = clan_action::None;
    if (result == 0) Say("Failed to leave the clan! Please try again later!", ChatColor::Orange);
    if (result != 1) return;
    Say("You left the clan!", ChatColor::RobberGreen);
    ForgetClan();
}

void MPClient::ForgetClan() {
    // A new record instead of an emptied one: the old may be the clan list's own entry, shared by
    // TakeOwnClan, and has to stay intact for everybody else.
    myClanInfo = std::make_shared<ClanInfo>();
    if (MPPlayerInfo *me = myPlayerInfo()) me->playerClan = 0;
}

void MPClient::OnClanInvitation(int playerNumber) {
    const std::uint32_t open = MPPlayerData::InviteBit(playerNumber);
    // Each player has one bit, so a second invitation from the same one stays silent while the
    // first is open.
    if (myPlayerData().clanInvites & open) return;
    Say("You have received a new clan invitation from " + playersList->GetDisplayName(playerNumber, true, false) + "!",
        ChatColor::RobberGreen);
    myPlayerData().clanInvites |= open;
    Tell(&PlayersDialogs::UpdateMiniNotifications);
}

void MPClient::OnClanKick() {
    // ForgetClan sets playerClan to 0, so a repeated kick stops here and the message appears once.
    if (!myPlayerInfo() || myPlayerInfo()->playerClan <= 0) return;
    myPlayerData().clanAction = clan_action::None;
    ForgetClan();
    if (GameController::Instance->mainDialog)
        GameController::Instance->mainDialog->ShowMessage("<color=red>Clan Kick</color>",
            "You were kicked out of the clan!\nFor more information, visit clan page from the main menu!", "OK", 320,
            180, MainDialog::Nothing);
}

}
