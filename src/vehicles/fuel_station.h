/*
 * Declares a pump that fills cars and bills for it, a trigger that treats leaving with an open
 * bill as theft, and an area that sells canisters. The trigger keeps no bill of its own: it holds
 * a station and calls its PaymentLeave.
 */
#pragma once

#include "core/game.h"

namespace game {

class VehicleInfo;

/// Fills the tank of the vehicle at its pump, then asks for the money.
class FuelStation : public Component {
public:
    int id = 0;
    bool electric = false, supercharger = false;
    static constexpr float fullTankPrice = 200, fullTankSeconds = 30;
    Ref<VehicleInfo> refuelingVehicle;
    Ref<Collider> refuelingCollider;
    // amountDue keeps fractions of a dollar, since a single step of filling adds only cents.
    float refuelStartTime = 0, lastStayTime = 0, stepTime = 0, amountDue = 0;
    bool awaitingPayment = false, driverPresent = false, refuelRequested = false;
    // The moment the last serving stopped; zero keeps OnTriggerStay from trying to enter again.
    float exitTime = 0;

    void RefuelingPayment();
    void RefuelingStopped();
    void ShowPaymentDialog(int amount);
    void OnDialogConfirm();
    void OnDialogCancel();
    void PaymentLeave();

private:
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerStay(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
    void OnFrame() override;
    void StopServing();
    void Fill();
    void Reset();
    int Bill() const;
};

class FuelStationPayCheck : public Component {
public:
    Ref<FuelStation> fuelStation;

private:
    void OnTriggerLeave(Collider &other) override;
};

class FloatingFuelShopArea : public Component {
public:
    Ref<SceneObject> floatingLocation;
    int price = 100;
    // buttonShown also tells the delayed offer after a sale whether he is still there.
    bool buttonShown = false, awaitingAnswer = false;

    void OnBuyPressed();
    void OnMPResponse(std::uint8_t result);

private:
    void OnSetUp() override;
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerStay(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
    int Price() const;
    void Offer();
    void HideButton();
    void Sell();
    Routine OfferAgain();
};

}
