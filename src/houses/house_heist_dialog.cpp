/*
 * Shows what there is to take in the house the player stands in, refreshed every second from the
 * time the dialog is enabled until he leaves. UpdateInfo gathers rows, sums and a status line,
 * from the candy in the Halloween mansion or from safes and loot elsewhere, and then fits the
 * height to what is shown. The listing methods both add rows and return an amount, so they must
 * run between the beginning and the end of the rows and before the cash text is complete.
 */
#include "houses/house_heist_dialog.h"

#include "appearance/preview_generator.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "houses/house_creator.h"
#include "houses/house_heists.h"
#include "houses/house_interior.h"
#include "houses/house_loot.h"
#include "houses/house_safe.h"
#include "houses/property_bid_panel.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_property_owners.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/weaps_stats_ui.h"
#include "world/halloween_candy.h"

#include <fmt/format.h>

namespace game {

namespace {

// A status line takes 15 and the bids 36, so a dialog with both is 315 high and one with bids
// alone 300.
constexpr float Height = 279, HeightWithoutStatus = 264, BidsHeight = 36;
constexpr float StolenOpacity = 0.3f;

}

void HouseLootItem::SetStolen(bool stolen) {
    // Both states are written in full, so a row marked as stolen earlier is restored when it is
    // used for something else.
    canvasGroup->opacity = stolen ? StolenOpacity : 1;
    statusText->SetEnabled(stolen);
    if (stolen) statusText->SetText(Colored("Stolen", GameColors::Instance->robberRed));
}

void HouseHeistDialog::OnEnabled() {
    // Being enabled again must not leave two loops refreshing the same rows.
    Stop(refreshRoutine);
    Start(refreshRoutine, RefreshRoutine());
}

Routine HouseHeistDialog::RefreshRoutine() {
    // The number is -1 when the player is in no house, which ends the loop and hides both the
    // button and the dialog.
    while (GameManager::Instance->PlayerInHouseInterior() != -1) {
        UpdateInfo();
        co_await Seconds(1);
    }
    co_await NextFrame();
    Tell(&WeapsStatsUI::HideHouseHeistButton);
    Tell(&DialogsUI::HideHouseHeistDialog);
}

void HouseHeistDialog::UpdateInfo() {
    const int number = GameManager::Instance->PlayerInHouseInterior();
    HouseHeists &heists = *HouseHeists::Instance;
    if (number == -1 || !heists.ValidInterior(number)) return;
    // As this runs every second, the request is repeated until the owners are up to date.
    if (MPPropertyOwners *owners = MPPropertyOwners::Instance.Get(); owners && Online() && !owners->IsOwnersUpdated())
        owners->RequestUpdatedOwners();

    rows.Begin(lootItem, *lootListContentRect);
    std::string cash, status;
    if (HouseHeists::IsHalloweenMansion(number)) {
        if (const HalloweenCandyManager *candies = HalloweenCandyManager::Instance.Get()) {
            cash = "<sprite=2>" + Colored(Dollars(ListCandy(*candies)), GameColors::Instance->teamColor());
            status = "First to find the candy will receive the cash reward!";
        }
    } else {
        const HouseInterior *inside = HouseCreator::Instance ? HouseCreator::Instance->Interior(number) : nullptr;
        // An inside that is not built yet gives no rows and nothing to subtract; the remaining
        // cash is shown all the same.
        const int hidden = inside ? ListThings(heists.houseHeists.at(static_cast<std::size_t>(number)), *inside) : 0;
        const Color money = GameColors::Instance->heistMoneyColor();
        // Cash in concealed safes is left out of the sum: with 5000 remaining and 1200 behind a
        // picture, 3800 is shown and that safe has no row.
        cash = "<sprite=2>" + Colored(Dollars(heists.GetHouseRemainingCash(number) - hidden), money);
        if (const int stolen = heists.GetHeistStolenMoney(number); stolen > 0)
            cash += " <sprite=1>" + Colored(Dollars(stolen), money);
        status = Status(number);
    }
    rows.End();
    infoText->SetText(cash);
    someInfoText->SetEnabled(!status.empty());
    someInfoText->SetText(status);
    // The panel is updated here and also tells whether it needs room. Without a panel no height is
    // added.
    const bool bids = bidPanel && bidPanel->UpdateBidPanel(MPPropertyOwners::House, number);
    mainRect->SetHeight((status.empty() ? HeightWithoutStatus : Height) + (bids ? BidsHeight : 0));
}

int HouseHeistDialog::ListCandy(const HalloweenCandyManager &candies) {
    // With no candy chosen there is no row, and the sum shown is 0.
    if (candies.CurrentCandyType == -1) return 0;
    const HalloweenCandy &candy = *candies.candyTypes.at(static_cast<std::size_t>(candies.CurrentCandyType));
    std::string value = Dollars(candy.reward);
    if (Online()) value += " <font=\"LiberationSans SDF\"><color=#FFFFFF>x</color> players inside mansion</font>";
    AddRow(candy.preview ? candy.preview->generatedPreview : nullptr, candy.candyName, value,
        GameColors::Instance->teamColor(), false);
    // The row names the reward for one player, the sum above covers all hunters: a reward of 500
    // with three of them makes 1500.
    return Online() ? candy.reward * candies.HuntersCount() : candy.reward;
}

int HouseHeistDialog::ListThings(const HouseHeistData &house, const HouseInterior &inside) {
    const auto pictureOf = [](const Ref<GeneratePreview> &preview) {
        return preview ? preview->generatedPreview : nullptr;
    };
    const Color money = GameColors::Instance->heistMoneyColor();
    int hidden = 0;
    for (const HouseSafeData &record : house.safes) {
        const HouseSafe *safe = inside.objectList.at(static_cast<std::size_t>(record.objectId))->houseSafe.Get();
        // The record names an object in the built house, but that object may have no safe on it.
        // Such a record is passed over, as is an unavailable safe, and neither counts as hidden.
        if (!safe || record.state == HouseSafeState::Unavailable) continue;
        // A concealed safe adds its recorded cash to the hidden sum instead of getting a row. Once
        // nothing conceals it any more, the next refresh lists it.
        if (safe->HiddenByInteractable())
            hidden += static_cast<int>(record.availableCash);
        else
            AddRow(pictureOf(safe->preview), safe->safeName, Dollars(safe->cashValue), money,
                safe->houseSafeState == HouseSafeState::Stolen);
    }
    for (const HouseLootData &record : house.loot) {
        const HouseLoot *loot = inside.objectList.at(static_cast<std::size_t>(record.objectId))->houseLoot.Get();
        // Hidden loot gets no row either, but unlike a concealed safe it takes nothing off the
        // sum.
        if (loot && record.state != HouseLootState::Hidden)
            AddRow(pictureOf(loot->preview), loot->lootName, Dollars(loot->cashValue), money,
                loot->houseLootState == HouseLootState::Stolen);
    }
    return hidden;
}

void HouseHeistDialog::AddRow(const std::shared_ptr<Texture> &picture, const std::string &name,
    const std::string &value, Color valueColor, bool stolen) {
    HouseLootItem &row = rows.Next();
    // Set either way, since the row may have shown another thing's picture before.
    row.previewImage->SetEnabled(picture != nullptr);
    if (picture) row.previewImage->sprite = std::make_shared<Sprite>(Sprite{picture});
    row.nameText->SetText(name);
    row.valueText->SetText(Colored(value, valueColor));
    row.SetStolen(stolen);
}

std::string HouseHeistDialog::Status(int number) const {
    const HouseHeists &heists = *HouseHeists::Instance;
    const HouseHeistData &house = heists.houseHeists.at(static_cast<std::size_t>(number));
    // Alone, a robbery is allowed at any time. Online it needs a server that allows heists and a
    // house where none has started, which a start time of 0 means.
    const bool allowed = Alone() || (Online() && house.heistStartTime == 0 &&
                                        MPClient::Instance->serverInfo.heistsMode == HeistsMode::Allow);
    if (player::Team() == Team::Robbers && allowed) {
        const bool untouched = heists.GetHeistStolenMoney(number) < 1;
        // Online the invitation stands whatever cash remains. Alone it ends when less than 1 is
        // left, and the stolen sum then decides between a house found empty and a robbery
        // completed.
        if (!Alone() || heists.GetHouseRemainingCash(number) >= 1)
            return std::string("Steal the cash and jewelry you find!") +
                   (untouched ? " Look straight at things to take them!" : "");
        if (untouched) return "This house has already been robbed!";
        return Colored("Robbery Complete! Escape the police to keep the money!", GameColors::Instance->robberGreen);
    }
    // Police get here, and so do robbers who may not rob at present. An empty text makes
    // UpdateInfo hide the line and use the smaller height.
    if (!Online() || house.heistStartTime == 0) return {};
    // With an interval of 600 and a start 60 seconds ago, 540 are left. From 60 upwards the text
    // speaks of minutes, from 59 down of seconds.
    const int seconds = static_cast<int>(heists.houseHeistResetInterval - (Time::Now() - house.heistStartTime));
    return "This house will be reset in " +
           Colored(GameController::TimeToString(seconds, false), GameColors::Instance->robberRed) +
           (seconds > 59 ? " minutes!" : " seconds!");
}

}
