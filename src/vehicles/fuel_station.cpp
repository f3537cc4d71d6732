/*
 * Sells fuel in two ways: into the car at a pump, and as canisters from a floating button. Trigger
 * events drive the pump: entering picks the car, staying fills it after a short wait, and leaving
 * or a full tank brings up the bill, which ends in payment or theft. Offline the station itself
 * counts fuel and dollars; online it asks the server, whose commands come back through
 * currentFuelStation. An open bill outlives the serving, so that driving off without paying can
 * still be noticed.
 */
#include "vehicles/fuel_station.h"

#include "characters/singleplayer.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "heists/mp_heists.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/server_commands.h"
#include "player/fp_weapon_list.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/floating_shops.h"
#include "ui/game_screen.h"
#include "ui/vehicle_fuel_ui.h"
#include "vehicles/vehicle_info.h"

namespace game {

namespace {

constexpr float ServeAfter = 2; // seconds
// 200 dollars over 30 seconds, about 6.67 a second.
constexpr float DollarsPerSecond = FuelStation::fullTankPrice / FuelStation::fullTankSeconds;
constexpr int Paid = 1, Stole = 2;
constexpr int FuelCanister = -4, Buy = 1, MostCanisters = 2;
constexpr float ConfirmationSeconds = 3;

bool IsPlayer(const Collider &collider) { return collider.Object().Tag() == tag::PlayerPosition; }
float Money() { return static_cast<float>(player::Money()); }

void BecomeWanted() {
    if (!player::IsCop() && player::WantedLevel() == 0) Singleplayer::Instance->SetWantedLevel(1);
}

// The driver is whoever holds the first seat in the shared vehicle list, so a passenger doesn't
// start a serving.
bool DrivesOnline(const VehicleInfo &vehicle) {
    const MPVehicleIdentity *identity = vehicle.mpVehicleIdentity.Get();
    return identity && identity->mpVehicleInfo && !identity->mpVehicleInfo->seats.empty() &&
           identity->mpVehicleInfo->seats.front() == MPClient::Instance->myPlayerId;
}

void Pay(int amount) { PlayerData::Instance->GivePlayerMoney(-amount); }

std::string InTeamColour(const std::string &text) { return Colored(text, GameColors::Instance->teamColor()); }

}

// Serving

void FuelStation::OnTriggerEnter(Collider &other) {
    VehicleInfo *vehicle = IsPlayer(other) ? player::Car() : nullptr;
    if (!vehicle || vehicle->electricVehicle != electric) return;
    if (!Alone()) {
        if (!DrivesOnline(*vehicle)) return;
        refuelRequested = false;
        if (awaitingPayment && !DialogsUI::Instance->smallDialog.active)
            awaitingPayment = false; // the question ended with his last life
        // The server's fuel commands name no station; they go to the one stored here.
        MPClient::Instance->currentFuelStation = this;
    }
    refuelingVehicle = vehicle;
    refuelingCollider = other;
    refuelStartTime = lastStayTime = Time::Now();
}

void FuelStation::OnTriggerStay(Collider &other) {
    if (!refuelingVehicle) {
        // A serving can stop while the player stays in the trigger, and then no new enter event
        // comes. Entering is therefore tried again here once ServeAfter has passed; zero in
        // exitTime means that there is nothing to retry.
        if (exitTime <= 0 || Time::Now() - exitTime <= ServeAfter || (Alone() && awaitingPayment)) return;
        OnTriggerEnter(other);
        if (refuelingVehicle) exitTime = 0;
        return;
    }
    if (refuelingCollider != &other) return;
    // He may get out, or online change seats, without leaving the trigger.
    driverPresent = Alone() ? refuelingVehicle == player::Car() : DrivesOnline(*refuelingVehicle);
    if (!driverPresent) {
        StopServing();
    } else if (!awaitingPayment && Time::Now() - refuelStartTime > ServeAfter) {
        if (Alone()) {
            Fill();
        } else if (!refuelRequested) {
            refuelRequested = true;
            MPClient::Instance->SendClientMessage(client_command::WantsFuel, id, 0);
        }
    }
    // Kept up during the wait as well, so that the first step of filling doesn't charge for the
    // two seconds before it.
    lastStayTime = Time::Now();
}

void FuelStation::OnTriggerLeave(Collider &other) {
    if (!refuelingVehicle || refuelingCollider != &other) return;
    StopServing();
    refuelRequested = false;
}

// Ends the serving but doesn't itself clear amountDue or awaitingPayment, so an open bill survives
// the driver getting out.
void FuelStation::StopServing() {
    if (Alone() && amountDue > 0) RefuelingPayment();
    RefuelingStopped();
    refuelingVehicle = nullptr;
    refuelingCollider = nullptr;
    exitTime = Time::Now();
}

// Adds one step of fuel and its price until the tank is full or the money is used up. Three
// seconds at a plain pump add 10 percent and 20 dollars; a whole tank takes 60 seconds at a
// supercharger and 120 at another electric pump. Those who fill up free run up an amount too,
// which RefuelingPayment drops.
void FuelStation::Fill() {
    VehicleInfo &vehicle = *refuelingVehicle;
    const bool free = electric || player::IsCop() || player::WantedLevel() > 0;
    if (vehicle.GetFuel() < 100) {
        stepTime = Time::Now() - lastStayTime;
        if (free || amountDue < Money()) {
            const float slower = supercharger ? 2 : electric ? 4 : 1;
            amountDue += stepTime * DollarsPerSecond;
            vehicle.SetFuel(vehicle.GetFuel() + stepTime * 100 / (fullTankSeconds * slower));
            Tell(&VehicleFuelUI::UpdateCarFuel, vehicle.GetFuel());
        }
    }
    if (vehicle.GetFuel() < 100 && (free || amountDue < Money())) return;
    if (amountDue > 0) RefuelingPayment();
    // Restarts the wait, so a car that stays with a full tank is looked at again only after
    // ServeAfter.
    refuelStartTime = Time::Now();
}

void FuelStation::RefuelingStopped() { Tell(&VehicleFuelUI::StopRefuelingAnim); }

// The bill

void FuelStation::Reset() {
    awaitingPayment = false;
    amountDue = refuelStartTime = lastStayTime = 0;
    refuelingVehicle = nullptr;
    refuelingCollider = nullptr;
}

// Offline the sum is held between 1 and 200 dollars and loses its cents: 0.7 gives 1, 12.9 gives
// 12 and 203 gives 200. Online amountDue already holds the server's figure.
int FuelStation::Bill() const { return static_cast<int>(Alone() ? Clamp(amountDue, 1, fullTankPrice) : amountDue); }

/// A page or another question has put his away, and driving off would be theft.
void FuelStation::OnFrame() {
    const DialogsUI *dialogs = awaitingPayment ? DialogsUI::Instance.Get() : nullptr;
    if (!dialogs || dialogs->smallDialog.active || GameScreen::Covered() || !player::Lives()) return;
    // Online the question returns only while a car is being served; offline it returns wherever he
    // is.
    if (Alone() || refuelingVehicle) ShowPaymentDialog(Bill());
}

// A debt below 50 cents is let go, as is that of an officer, a wanted player or an electric car.
// While a question is open, further calls do nothing.
void FuelStation::RefuelingPayment() {
    if (!Alone() || awaitingPayment || amountDue <= 0) return;
    RefuelingStopped();
    if (player::IsCop() || player::WantedLevel() > 0 || amountDue < 0.5f || electric) {
        Reset();
        return;
    }
    ShowPaymentDialog(Bill());
    // Set even if there was no dialog to show it in, so that OnFrame asks later.
    awaitingPayment = true;
}

void FuelStation::ShowPaymentDialog(int amount) {
    if (!Alone()) {
        // The server's amount replaces the station's own, and OnDialogConfirm charges it.
        amountDue = static_cast<float>(amount);
        awaitingPayment = true;
    }
    RefuelingStopped();
    DialogsUI *dialogs = DialogsUI::Instance.Get();
    if (!dialogs) return;
    dialogs->ShowSmallDialog("You need to pay\n" + InTeamColour(Dollars(amount)) + " for the gas!", "Pay", "Steal");
    dialogs->SmallDialogConfirmEvent.Add(this, &FuelStation::OnDialogConfirm);
    dialogs->SmallDialogCancelEvent.Add(this, &FuelStation::OnDialogCancel);
}

void FuelStation::OnDialogConfirm() {
    // Must come before Reset, which sets amountDue to zero.
    if (amountDue > 0) Pay(Bill());
    if (!Alone()) {
        MPClient::Instance->SendClientMessage(client_command::FuelBill, Paid, 0);
        // From here on the server's fuel commands are ignored until he drives up to a pump again.
        MPClient::Instance->currentFuelStation = nullptr;
    }
    RefuelingStopped();
    Reset();
}

void FuelStation::OnDialogCancel() {
    if (!Alone()) {
        // Online the theft is only reported from here; offline it raises the wanted level
        // directly.
        MPClient::Instance->SendClientMessage(client_command::FuelBill, Stole, 0);
        MPClient::Instance->currentFuelStation = nullptr;
    } else if (amountDue > 0) {
        BecomeWanted();
    }
    RefuelingStopped();
    Reset();
}

// Treats leaving as theft, but only with a question still open. Without the Reset, OnFrame would
// put the hidden question up again.
void FuelStation::PaymentLeave() {
    if (amountDue <= 0 || !awaitingPayment) return;
    if (Alone()) BecomeWanted();
    Tell(&DialogsUI::HideSmallDialog);
    Reset();
}

// Answer 1 brings the bill, 2 closes it as unpaid and 3 only stops the refuelling display.
const Obeys fuelStation(server_command::FuelStation, [](int answer, int dollars) {
    FuelStation *station = Client().currentFuelStation.Get();
    if (!station) return;
    if (answer == 1) station->ShowPaymentDialog(dollars);
    if (answer == 2) station->PaymentLeave();
    if (answer == 3) station->RefuelingStopped();
});

// Works offline only; online the same step comes from the server as answer 2.
void FuelStationPayCheck::OnTriggerLeave(Collider &other) {
    if (IsPlayer(other) && Alone() && fuelStation) fuelStation->PaymentLeave();
}

// Canisters

namespace {

/// Online, robbers are served while no robbery around them is going on.
bool SellsToPlayer() {
    if (Alone()) return player::WantedLevel() < 1;
    if (player::IsCop()) return true;
    if (Multiplayer::Instance->PlayerWantedTime() >= 1) return false;
    const MPHeist *heist = MPHeists::Instance ? MPHeists::Instance->CurrentHeistInfo() : nullptr;
    return !heist || !heist->IsRunning();
}

FloatingFuelShopUI *ShopButton() { return FloatingShopsCanvas::Instance->fuelShopUI.Get(); }

void Refuse(const std::string &text) { DialogsUI::Instance->ShowSmallDialog(text, "OK", ""); }

}

int FloatingFuelShopArea::Price() const { return player::IsCop() ? 0 : price; }

void FloatingFuelShopArea::OnSetUp() {
    Receive("OnMPResponse", &FloatingFuelShopArea::OnMPResponse);
    if (!floatingLocation) floatingLocation = Object();
}

void FloatingFuelShopArea::OnTriggerEnter(Collider &other) {
    if (IsPlayer(other) && SellsToPlayer()) Offer();
}

void FloatingFuelShopArea::Offer() {
    FloatingFuelShopUI *button = ShopButton();
    if (!button) return;
    button->ShowButton(price);
    button->OnButtonPressEvent.Add(this, &FloatingFuelShopArea::OnBuyPressed);
    buttonShown = true;
}

void FloatingFuelShopArea::OnTriggerStay(Collider &other) {
    if (!buttonShown || !IsPlayer(other)) return;
    // Checked again while he stands there: a player who becomes wanted loses the button and must
    // enter anew to get it back.
    if (SellsToPlayer())
        ShopButton()->UpdatePosition(floatingLocation->Position());
    else
        HideButton();
}

void FloatingFuelShopArea::OnTriggerLeave(Collider &other) {
    if (buttonShown && IsPlayer(other)) HideButton();
}

void FloatingFuelShopArea::HideButton() {
    buttonShown = false;
    if (FloatingFuelShopUI *button = ShopButton()) button->Hide();
}

// Money and the limit of two are checked before anything is sent. Online nothing is charged yet:
// Sell runs once OnMPResponse brings a 1.
void FloatingFuelShopArea::OnBuyPressed() {
    if (Money() < static_cast<float>(Price())) {
        Refuse("You don't have enough money");
    } else if (FP_WeaponList::Instance->HaveFuel() >= MostCanisters) {
        Refuse("You can't carry more than 2 fuel canisters!");
    } else if (Alone()) {
        return Sell();
    } else if (MPClient::Instance->SendWeaponShopCommand(Buy, FuelCanister, Object())) {
        ShopButton()->ShowConfirmation("...");
        awaitingAnswer = true;
        return;
    }
    if (buttonShown) Offer(); // a press takes the button's handler away
}

void FloatingFuelShopArea::Sell() {
    Pay(Price());
    FP_WeaponList::Instance->SetFuel(FP_WeaponList::Instance->HaveFuel() + 1);
    PlayerData::Instance->UpdateWeaponsData();
    if (FloatingFuelShopUI *button = ShopButton())
        button->ShowConfirmation("+1 Fuel Canister\n" + InTeamColour("-$" + std::to_string(Price())));
    Start(OfferAgain());
}

Routine FloatingFuelShopArea::OfferAgain() {
    co_await Seconds(ConfirmationSeconds);
    // He may have left during the three seconds; HideButton has then cleared the flag.
    if (buttonShown) Offer();
}

// With a result other than 1 nothing is charged, and he must enter the area again for a new offer.
void FloatingFuelShopArea::OnMPResponse(std::uint8_t result) {
    awaitingAnswer = false;
    if (result == 1)
        Sell();
    else
        HideButton();
}

}
