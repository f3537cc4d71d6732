/*
 * Decides whether the player must be asked about personalized adverts, shows the dialog if so, and
 * stores the answer in the settings. Either way ends in ApplyConsent, which sets the shared flag
 * and only then lets the advert manager start.
 */
#include "ads/ads_consent.h"

#include "ads/custom_ads_manager.h"
#include "engine/device.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/main_menu.h"

#include <algorithm>

namespace game {

namespace {

constexpr const char *ConsentStatus = "ConsentStatus";
constexpr float Height = 275, WithOptions = 300, AboveScreen = 600, SlideSpeed = 1000; // units, units a second

}

void AdsConsent::OnStart() {
    androidAcceptButton->Pressed.Add(this, &AdsConsent::GiveAndroidConsent);
    optionsButton->Pressed.Add(this, &AdsConsent::OptionsButtonPressed);
}

bool AdsConsent::NeedConsent() {
    // Where the device asks for no consent the status stays NotAsked, which ApplyConsent reads as
    // not personalized.
    if (Settings::GetInt(ConsentStatus) != NotAsked || !Device::Adverts().ConsentNeeded()) {
        ApplyConsent();
        return false;
    }
    // Undoes what OptionsButtonPressed may have changed at an earlier showing.
    consentDialogRect->SetHeight(Height);
    optionsButton->Object().SetActive(true);
    optionsPanel->SetActive(false);
    Object().SetActive(true);
    Start(SlideInDialog());
    return true;
}

Routine AdsConsent::SlideInDialog() {
    float y = AboveScreen;
    while (y > 0) {
        // 600 units at 1000 a second take 0.6 seconds; the limit keeps a long frame from carrying
        // it past its place.
        y = std::max(0.0f, y - SlideSpeed * Time::Delta());
        consentDialogRect->SetAnchoredPosition({0, y});
        co_await NextFrame();
    }
}

void AdsConsent::OptionsButtonPressed() {
    consentDialogRect->SetHeight(WithOptions);
    optionsButton->Object().SetActive(false);
    optionsPanel->SetActive(true);
}

void AdsConsent::GiveAndroidConsent() {
    Settings::SetInt(ConsentStatus, allowPersonalizedToggle->IsOn() ? Personalized : NotPersonalized);
    Object().SetActive(false);
    Tell(&MainMenu::ForceActiveMenuAnimation);
    ApplyConsent();
}

void AdsConsent::ApplyConsent() {
    // Must precede the start below, since requests read this flag when they are made.
    currentConsent = Settings::GetInt(ConsentStatus) == Personalized;
    Tell(&CustomAdsManager::StartInitialization);
}

}
