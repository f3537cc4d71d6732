/*
 * Keeps the robbery panel in step with the current heist and turns a press of its button into a
 * crew command for the server. OnEnabled starts a routine that calls UpdateInfo once a second
 * until there is no current heist, then hides the dialog. UpdateInfo lists the crew first, because
 * the row count places the button and sizes the list, then lets OfferOf choose advice and action,
 * which ShowButton puts on the button. ButtonPressed sends the stored action and freezes the
 * button until UnfreezeButton or the next OnEnabled.
 */
#include "heists/robber_heist_dialog.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "heists/mp_heists.h"
#include "heists/online_robberies.h"
#include "houses/property_bid_panel.h"
#include "menu/menu_button.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_property_owners.h"
#include "multiplayer/protocol/client_commands.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/players_list_row_info.h"

#include <algorithm>

namespace game {

namespace {

constexpr float RowStep = 24, Height = 235, BidsHeight = 38; // units

std::string Money(int amount) { return Colored(Dollars(amount), GameColors::Instance->heistMoneyColor()); }
std::string Red(const std::string &text) { return Colored(text, GameColors::Instance->robberRed); }

// Both divisions drop the remainder: three members and $1000 give 33% and $333. The member count
// must not be zero; OfferOf asks for a split only when it is at least two.
std::string Split(int members, int money) {
    return Red(std::to_string(100 / members) + "%") + " split. Your cut: up to " + Money(money / members) + "!";
}

bool MayRob() {
    return player::Team() == Team::Robbers && MPClient::Instance->serverInfo.heistsMode != HeistsMode::Disabled &&
           !PlayerController::Instance->IsHandcuffed();
}

}

void RobberHeistDialog::OnEnabled() {
    // An answer still missing when the dialog was last closed must not keep the button frozen. The
    // old routine stops before the new one starts, or two would refresh side by side.
    buttonFrozen = false;
    Stop(refreshRoutine);
    Start(refreshRoutine, RefreshRoutine());
}

Routine RobberHeistDialog::RefreshRoutine() {
    for (;;) {
        co_await Seconds(1);
        // Checked after the wait, so that a heist left during that second ends the loop instead of
        // being drawn again.
        if (!MPHeists::Instance || MPHeists::Instance->currentHeistInfo == -1) break;
        UpdateInfo();
    }
    Tell(&DialogsUI::HideRobberHeistDialog);
}

void RobberHeistDialog::UpdateInfo() {
    const MPHeist *heist = MPHeists::Instance ? MPHeists::Instance->CurrentHeistInfo() : nullptr;
    if (!heist) return;
    if (MPPropertyOwners *owners = MPPropertyOwners::Instance.Get(); owners && !owners->IsOwnersUpdated())
        owners->RequestUpdatedOwners();

    heistName->SetText(heist->heistName);
    heistInfo->SetText(Stakes(*heist));
    crewText->SetText(player::IsCop() ? "Robbers" : "Crew");
    crewCountText->SetText(std::to_string(heist->CrewCount()) + "/" + std::to_string(MPHeist::MAX_CREW_MEMBERS));

    const auto rows = static_cast<float>(ListCrew(*heist));
    float height = Height;
    const bool offers = MayRob();
    someInfo->SetEnabled(offers);
    if (offers) {
        const Offer offer = OfferOf(*heist);
        someInfo->SetText(offer.advice);
        ShowButton(offer);
        joinButton->rect->SetAnchoredPosition({0, -rows * RowStep - 20});
        // Measured after SetText, since the height depends on the new advice. With 40 units of
        // advice and a bid panel the dialog becomes 235 + 40 + 38 = 313 high.
        height += someInfo->PreferredHeight();
    } else {
        joinButton->Hide();
        buttonAction = Nothing;
    }
    const bool bids = bidPanel && bidPanel->UpdateBidPanel(MPPropertyOwners::Business, heist->heistId);
    const bool robber = player::Team() == Team::Robbers;
    crewContent->SetHeight(rows * RowStep + RowStep + (robber ? joinButton->rect->Size().y : 0));
    mainRect->SetHeight(height + (bids ? BidsHeight : 0));
}

std::string RobberHeistDialog::Stakes(const MPHeist &heist) const {
    std::string text = "<sprite=2>" + Money(heist.currentMoney);
    if (player::IsCop()) return text;
    text += " <sprite=0>";
    const int crew = heist.CrewCount();
    const std::string red = GameColors::ColorToHexString(GameColors::Instance->robberRed);
    // One icon per place of the minimum crew, red when filled: two members with a minimum of three
    // give two red and one grey. Members beyond the minimum add none.
    for (int place = 0; place < heist.minCrew; place++)
        text += "<sprite=3 color=#" + (place < crew ? red : "737373") + ">";
    if (heist.IsMember(MPClient::Instance->myPlayerId) && heist.heistStep >= MPHeist::Begins &&
        heist.stolenMoney > static_cast<float>(crew))
        text += " <sprite=1>" + Money(static_cast<int>(heist.stolenMoney));
    return text;
}

int RobberHeistDialog::ListCrew(const MPHeist &heist) {
    // Rows are reused between refreshes: hidden first, then filled from the front, and copied from
    // the template when the crew outgrows them.
    for (const Ref<PlayersListRowInfo> &row : crewRows) {
        row->selectId = -1;
        row->Object().SetActive(false);
    }
    std::size_t shown = 0;
    for (const int player : heist.crew) {
        if (player == 0 || !MPClient::Instance->playersList->IsPlayerConnected(player)) continue;
        if (shown == crewRows.size())
            crewRows.emplace_back(crewRowTemplate.Copy(&crewContent->Object()).Need<PlayersListRowInfo>());
        PlayersListRowInfo &row = *crewRows[shown];
        // Half a step below the start of its strip: the third row, with two shown before it, lies
        // at -48 - 12 = -60.
        row.rect->SetAnchoredPosition({0, static_cast<float>(shown) * -RowStep - RowStep / 2});
        row.selectId = 0;
        row.UpdatePlayerInfo(player);
        row.Object().SetActive(true);
        ++shown;
    }
    return static_cast<int>(shown);
}

// What a robber can do

RobberHeistDialog::Offer RobberHeistDialog::OfferOf(const MPHeist &heist) const {
    // The stages are tested from the last one back. An offer that keeps the default action leaves
    // a greyed "Join" button; the false at the end, for members of a running robbery, hides the
    // button altogether.
    const GameColors &colors = *GameColors::Instance;
    const bool member = heist.IsMember(MPClient::Instance->myPlayerId);
    const int crew = heist.CrewCount();
    const std::string complete = Colored("Robbery Complete! Escape the police to keep the money!", colors.robberGreen);
    if (heist.heistStep == MPHeist::Finished) {
        if (member)
            return {heist.startCrewCount > 1 ? Split(heist.startCrewCount, heist.currentMoney) + "\n" + complete
                                             : complete};
        // With a finish at 1000, a cooldown of 300 and the time at 1100, 200 seconds are left and
        // the text says minutes; from 59 down it says seconds. The clamp stops at 0 once the
        // cooldown is over.
        const int left =
            static_cast<int>(std::clamp(heist.finishTime - Time::Precise() + heist.robberyCooldown, 0.0, 99999.0));
        return {"This place was robbed recently! Please wait for " + Red(GameController::TimeToString(left, false)) +
                (left > 59 ? " minutes!" : " seconds!")};
    }
    if (heist.heistStep >= MPHeist::Begins) {
        if (!member) return {"The robbery has already started! Come later!"};
        return {heist.startCrewCount > 1 ? Split(heist.startCrewCount, heist.currentMoney)
                                         : "Robbery Started! Hurry and steal all the money!",
            "Leave", Nothing, false};
    }

    Offer offer{"Gather your crew to increase your chances!"};
    // Membership is tested before the crew's size, so that a member of a full crew can still
    // leave.
    if (heist.heistStep == MPHeist::Gathers && member) {
        if (crew > 1) offer.advice = Split(crew, heist.currentMoney);
        offer.button = "Leave";
        offer.action = Leave;
    } else if (crew == MPHeist::MAX_CREW_MEMBERS) {
        offer.advice = "<color=red>The crew is full!</color>";
    } else if (heist.currentMoney <= FreeWithoutCops || MPClient::Instance->TeamsBalanced()) {
        offer.action = Join;
    } else {
        offer.advice =
            "<color=red>There are not enough " + Colored("COPS", colors.copBlueBrighter) + " online!</color>";
    }
    // Added to whichever advice was chosen above. The countdown is held between 0 and startTime,
    // so a late refresh shows 0 and not a negative number.
    if (heist.heistStep == MPHeist::Gathers) {
        const auto wait = static_cast<float>(heist.startTime);
        const int left = static_cast<int>(Clamp(heist.startTimer - Time::Now(), 0, wait));
        offer.advice += crew < heist.minCrew ? "\nThe robbery will begin starting when the " +
                                                   Colored("MIN CREW", {1, 0, 0}) + " is reached!"
                                             : "\nThe robbery will start in " + Red(std::to_string(left)) + " seconds!";
    }
    return offer;
}

/// A key that waits for its answer is left alone.
void RobberHeistDialog::ShowButton(const Offer &offer) {
    if (!offer.shown) {
        buttonAction = Nothing;
        return joinButton->Hide();
    }
    // An offer without an action passes even while frozen, so the button still changes when, say,
    // the robbery begins before the answer arrives.
    if (buttonFrozen && offer.action != Nothing) return;
    const GameColors &colors = *GameColors::Instance;
    buttonAction = offer.action;
    joinButton->buttonText->SetText(offer.button);
    joinButton->buttonImage->color = offer.action == Join    ? colors.robberRed
                                     : offer.action == Leave ? colors.robberGrey
                                                             : buttonImageDisabled;
    joinButton->Show(offer.action != Nothing);
}

void RobberHeistDialog::ButtonPressed() {
    if (!MPHeists::Instance || MPHeists::Instance->currentHeistInfo == -1 || buttonAction == Nothing) return;
    MPClient::Instance->SendClientMessage(client_command::Crew, buttonAction, MPHeists::Instance->currentHeistInfo);
    joinButton->buttonImage->color = buttonImageDisabled;
    joinButton->SetInteractable(false);
    // Cleared after sending, so that a second press returns at the top instead of sending the
    // command twice.
    buttonAction = Nothing;
    buttonFrozen = true;
}

}
