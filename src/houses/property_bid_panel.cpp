/*
 * Shows a property's price and owner and takes the player's bid on it. UpdateBidPanel refreshes
 * the texts and, through ResetBidPanel, returns to the value view when the situation has changed
 * or an offer was answered. The offer button opens the entry, the pay button checks the amount and
 * asks, and only the confirmation sends it. From then on offerWaitUntil marks the offer as under
 * way.
 */
#include "houses/property_bid_panel.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/menu_button.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_property_owners.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"

namespace game {

namespace {

constexpr float AnswerWithin = 60; // seconds

int Me() { return PlayerData::Instance->GetMultiplayerId(); }
Color Own() { return GameColors::Instance->teamColor(); }

}

bool PropertyBidPanel::UpdateBidPanel(int type, int id) {
    const MPPropertyOwners *owners = MPPropertyOwners::Instance.Get();
    const bool known = Online() && owners && owners->IsOwnersUpdated() && owners->IsPropertyValid(type, id);
    panelRect->Object().SetActive(known);
    // Past this line the owners exist and know the property, which ResetBidPanel relies on without
    // checking again.
    if (!known) return false;
    ResetBidPanel(type, id);
    valueCashText->SetText("$" + GameController::ShortMoney(owners->GetPropertyValue(type, id), -1));
    valueCashText->color = Own();
    const bool owned = owners->IsPropertyOwned(type, id);
    ownedByRect->Object().SetActive(owned);
    offerMoreButton->buttonText->SetText(owned ? "Offer more" : "Buy");
    if (!owned) return true;
    const GameColors &colors = *GameColors::Instance;
    ownerText->SetText(owners->GetPropertyOwnerName(type, id));
    ownerText->color =
        owners->GetPropertyOwnerTeam(type, id) == Number(Team::Robbers) ? colors.robberRed : colors.copBlue;
    // The owner's part stands just behind the price, so the price text has to be set before its
    // width is read.
    constexpr float Gap = 5;
    ownedByRect->SetAnchoredPosition(
        {valueRect->AnchoredPosition().x + valueCashText->PreferredWidth() + Gap, ownedByRect->AnchoredPosition().y});
    return true;
}

void PropertyBidPanel::ResetBidPanel(int type, int id) {
    const MPPropertyOwners &owners = *MPPropertyOwners::Instance;
    const int team = Number(player::Team()), owner = owners.GetPropertyOwnerId(type, id),
              value = owners.GetPropertyValue(type, id), least = owners.GetPropertyMinimumOffer(type, id);
    // Taking AnswerWithin off the limit gives the moment of sending. For an offer sent at 100 the
    // limit is 160: owners told after 100 count as the answer, and so does the clock passing 160.
    const bool answered =
        offerWaitUntil != 0 && (Time::Now() > offerWaitUntil || owners.toldAt > offerWaitUntil - AnswerWithin);
    if (id != currentInteriorId || team != currentPlayerTeam || owner != currentOwner || value != currentValue ||
        answered) {
        // A new owner or value makes the prefilled amount outdated, so the entry is given up. The
        // remembered values are also what the offer is later calculated with.
        currentView = Value;
        currentInteriorType = type;
        currentInteriorId = id;
        currentPlayerTeam = team;
        currentOwner = owner;
        currentValue = value;
        offerWaitUntil = 0;
    } else if (offerWaitUntil != 0) {
        loading->SetActive(true);
    }
    const bool mine = owners.IsPropertyOwned(type, id) && owner == Me();
    // What the owner has already paid counts towards his offer: with 300 in hand and 500 paid he
    // can meet a least offer of 800.
    const bool canOffer = player::Money() + (mine ? value : 0) >= least;
    // Showing the value view at every refresh would close the entry while the player types.
    // Outside that view it is shown only when the button disagrees with canOffer.
    if (currentView == Value || canOffer != offerMoreButton->Interactable()) ShowValueView(canOffer);
}

void PropertyBidPanel::ShowValueView(bool canOffer) {
    loading->SetActive(false);
    offerMoreButton->Show(canOffer);
    offerInput->Object().SetActive(false);
    payButton->Hide();
}

bool PropertyBidPanel::AddsToOwn() const {
    const MPPropertyOwners &owners = *MPPropertyOwners::Instance;
    return owners.IsPropertyOwned(currentInteriorType, currentInteriorId) && currentOwner == Me() &&
           owners.GetPropertyOwnerTeam(currentInteriorType, currentInteriorId) == currentPlayerTeam;
}

void PropertyBidPanel::OfferMoreButtonPressed() {
    if (!panelRect->Object().IsActive()) return;
    currentView = Entry;
    offerMoreButton->Hide();
    const int least = MPPropertyOwners::Instance->GetPropertyMinimumOffer(currentInteriorType, currentInteriorId);
    offerInput->Object().SetActive(true);
    // Prefills the smallest amount that passes: for a least offer of 800 on his own property worth
    // 500 it is 300, because ValidateOffer adds the 500 again.
    offerInput->Set(std::to_string(AddsToOwn() ? least - currentValue : least));
    offerInput->label->color = Own();
    payButton->Show(true);
}

void PropertyBidPanel::OnOfferInputChange() { payButton->SetInteractable(ValidateOffer().valid); }

PropertyBidPanel::Offer PropertyBidPanel::ValidateOffer() const {
    Offer offer;
    offer.typed = offer.total = ToInt(offerInput->Text(), 0);
    long long money = player::Money();
    // Added up in 64 bits, as the typed amount and the old value together may exceed an int; the
    // check below turns such a total down.
    const long long added = AddsToOwn() ? currentValue : 0, total = offer.typed + added;
    money += added;
    const int least = MPPropertyOwners::Instance->GetPropertyMinimumOffer(currentInteriorType, currentInteriorId);
    // The old value is in both money and total, so the typed part can't exceed the cash in hand.
    // Typing 300 with 300 in hand on top of 500 gives 800 against 800. An invalid offer has a
    // total of 0.
    offer.valid =
        money >= std::max<long long>(total, least) && total >= least && total <= std::numeric_limits<int>::max();
    offer.total = offer.valid ? static_cast<int>(total) : 0;
    return offer;
}

// Asking first

void PropertyBidPanel::ShowDialog(bool on) const {
    const bool business = currentInteriorType == MPPropertyOwners::Business;
    if (on)
        Tell(business ? &DialogsUI::ShowRobberHeistDialog : &DialogsUI::ShowHouseHeistDialog);
    else
        Tell(business ? &DialogsUI::TempHideRobberHeistDialog : &DialogsUI::TempHideHouseHeistDialog);
}

void PropertyBidPanel::BuyButtonPressed() {
    const Offer offer = ValidateOffer();
    if (!offer.valid) return;
    // The property's dialog makes way for the question; both answers bring it back.
    ShowDialog(false);
    // The total goes to the server, including what was paid before, while the question names only
    // the typed part.
    pendingOffer = offer.total;
    DialogsUI &dialogs = *DialogsUI::Instance;
    dialogs.ShowSmallDialog("Are you sure?",
        "You will pay " + Colored(Dollars(offer.typed), Own()) +
            "!\nYou won't be able to sell it later!\nAll you will receive is your name displayed as the one "
            "that paid the most, so players will know this is your territory!\nYou will get your money back only when "
            "someone makes a better offer.",
        "Confirm", "Cancel", false);
    dialogs.SmallDialogConfirmEvent.Add(this, &PropertyBidPanel::OnDialogConfirm);
    dialogs.SmallDialogCancelEvent.Add(this, &PropertyBidPanel::OnDialogCancel);
}

void PropertyBidPanel::OnDialogConfirm() {
    loading->SetActive(true);
    // Starts the wait that ResetBidPanel ends; the time limit makes sure that an answer that never
    // comes does not keep it going.
    offerWaitUntil = Time::Now() + AnswerWithin;
    offerInput->Object().SetActive(false);
    payButton->Hide();
    MPClient::Instance->SendPropertyOffer(currentInteriorType, currentInteriorId, pendingOffer);
    ShowDialog(true);
}

void PropertyBidPanel::OnDialogCancel() { ShowDialog(true); }

}
