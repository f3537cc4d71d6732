/*
 * Takes the server's word on stolen money and tools and passes it to the player's own record and
 * the screen. Each constant enters its function under one command number, and the function runs
 * when that command is delivered. The carried sum is the player's own heistMoney: the loot
 * commands raise it, and Escaped ends it. While a loading bar runs, gains are summed in StatsUI,
 * and a status of zero turns that sum into one reward.
 */
#include "core/game_colors.h"
#include "core/items.h"
#include "core/player_data.h"
#include "engine/text.h"
#include "heists/mp_businesses.h"
#include "heists/mp_heists.h"
#include "houses/house_heists.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/server_commands.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "ui/death_ui.h"
#include "ui/objectives_ui.h"
#include "ui/stats_ui.h"
#include "ui/win_screen_ui.h"
#include "weapons/weaps_manager.h"

/// What is taken in robberies, and the tools for it.
namespace game {

namespace {

float &Carried() { return Client().myPlayerData().heistMoney; }

void ShowReward(const std::string &amount) {
    constexpr float Shows = 2; // seconds
    Tell(&DeathUI::ShowKillReward, "$" + amount, GameColors::Instance->heistMoneyColor(), Shows);
}

/// What has been counted while the bar filled is shown as one sum.
void ShowSummedReward() {
    // Reading the sum also resets it, so a second zero status shows no second reward.
    const int sum = StatsUI::Instance ? StatsUI::Instance->GetAndResetHeistMoneySum() : 0;
    if (sum >= 1) ShowReward(std::to_string(sum));
    Tell(&StatsUI::SetHeistMoney, static_cast<int>(Carried()), sum >= 1);
}

void CountForHouse(int dollars) {
    // Without a GameManager there is no interior to name, so nothing is counted.
    if (GameManager::Instance)
        Tell(&HouseHeists::GiveHeistStolenMoney, GameManager::Instance->PlayerInHouseInterior(), dollars);
}

}

/// The message tells the robbery's whole loot, of which whoever began it gets his share, to the dollar. While money is
/// loaded, the status is the share done in percent, 0 at its end; above 100 it names the player who took it.
const Obeys heistMoney(server_command::HeistMoney, [](int status, int money) {
    MPHeists *heists = MPHeists::Instance.Get();
    if (!heists) return;
    const int me = Client().myPlayerId;
    MPHeist *heist = heists->HeistInfo(heists->FindPlayerHeistId(me)); // wherever he stands
    if (!heist) return;
    float &carried = Carried();
    // Taken before stolenMoney is overwritten below. A repeated or lower total gives no positive
    // difference and so adds nothing.
    const float more = static_cast<float>(money) - heist->stolenMoney;
    // Player 3's piece arrives as status 103.
    const bool ownPiece = status - 100 == me;
    if (more > 0) {
        if (ownPiece || (status >= 1 && status <= 100)) heist->business->HearMoney(ownPiece);
        // Dividing both totals before subtracting keeps rounding losses from piling up: for a crew
        // of 3, totals of 100, 200 and 300 add 33, 33 and 34, exactly 100 together. With a crew of
        // zero the division is skipped and nothing is added.
        if (const int crew = heist->startCrewCount; crew > 0)
            carried += static_cast<float>(money / crew - static_cast<int>(heist->stolenMoney) / crew);
        heist->stolenMoney = static_cast<float>(money);
        if (status >= 1 && status <= 100) {
            Tell(&StatsUI::SumHeistMoney, static_cast<int>(more));
            Tell(&StatsUI::SetHeistMoney, static_cast<int>(carried), false);
        }
    }
    if (status == 0) {
        ShowSummedReward();
        Tell(&ObjectivesUI::MPHideCashLoading);
    } else if (status <= 100) {
        Tell(&ObjectivesUI::MPShowCashLoading, static_cast<std::uint8_t>(status));
    } else {
        if (ownPiece) ShowReward(ToText(more));
        Tell(&StatsUI::SetHeistMoney, static_cast<int>(carried), true);
    }
});

// The dollars are one piece, added to what is carried, so the same command twice counts twice.
const Obeys houseLoot(server_command::HouseLoot, [](int, int dollars) {
    Carried() += static_cast<float>(dollars);
    Tell(&StatsUI::SetHeistMoney, static_cast<int>(Carried()), true);
    ShowReward(std::to_string(dollars));
    CountForHouse(dollars);
});

// Here the dollars are the new carried total, not a piece: with 500 carried, 800 adds 300, and
// another 800 adds nothing.
const Obeys safeLoot(server_command::SafeLoot, [](int percent, int dollars) {
    const float more = static_cast<float>(dollars) - Carried();
    if (more > 0) {
        Carried() = static_cast<float>(dollars);
        Tell(&StatsUI::SetHeistMoney, dollars, false);
        Tell(&StatsUI::SumHeistMoney, static_cast<int>(more));
        CountForHouse(static_cast<int>(more));
    }
    if (percent != 0) return Tell(&ObjectivesUI::MPShowCashLoading, static_cast<std::uint8_t>(percent));
    ShowSummedReward();
    Tell(&ObjectivesUI::MPHideCashLoading);
});

// The carried sum is zeroed here, so a repeated command stops at the first check and pays nothing.
// Off public servers the win screen still shows the sum, but no money is given.
const Obeys escaped(server_command::Escaped, [](int, int) {
    if (Carried() <= 0) return;
    const int dollars = static_cast<int>(Carried());
    if (Client().serverInfo.serverType == ServerType::Public) PlayerData::Instance->GivePlayerMoney(dollars);
    Tell(&WinScreenUI::Clear);
    Tell(&WinScreenUI::Show, "Robbery Complete!", "You are richer!", dollars);
    Carried() = 0;
    Tell(&StatsUI::ClearHeistMoney);
    Tell(&HouseHeists::ResetHousesStolenCash, false);
});

const Obeys money(server_command::Money, [](int team, int dollars) {
    PlayerData *progress = PlayerData::Instance.Get();
    // Teams 1 and 2 become indexes 0 and 1; other numbers are ignored.
    if (progress && (team == 1 || team == 2)) progress->GivePlayerMoney(dollars, team - 1);
});

// Tools

const Obeys progress(server_command::Progress, [](int work, int percent) {
    constexpr const char *works[] = {"MOUNTING DRILL", "PLANTING C4", "HACKING"};
    Tell(&ObjectivesUI::HideNotification);
    // Work counts from 1, so 2 picks the second name, and 45 percent becomes 0.45. Any other
    // number only hides the notification.
    if (work >= 1 && work <= 3)
        Tell(&ObjectivesUI::MPShowBasicLoading, works[work - 1], static_cast<float>(percent) / 100,
            GameColors::Instance->robberRed);
});

const Obeys safeNotice(server_command::SafeNotice, [](int notice, int) {
    if (notice == 1) Tell(&WeapsManager::AskForTool, int(item::Drill));
    if (notice == 2) Tell(&WeapsManager::AskForTool, int(item::C4));
    if (notice == 3)
        Tell(
            &ObjectivesUI::ShowNotification, Colored("The safe is open!", GameColors::Instance->robberGreen), "", 4.0f);
});

// Only items 102 and 103 change anything, and only for them are the weapons data updated
// afterwards.
const Obeys itemCount(server_command::ItemCount, [](int item, int count) {
    PlayerData *progress = PlayerData::Instance.Get();
    if (!progress || !progress->playerWeapons) return;
    if (item == 102) progress->playerWeapons->SetC4(count);
    if (item == 103) progress->playerWeapons->SetDrill(count);
    if (item == 102 || item == 103) progress->UpdateWeaponsData();
});

}
