#include "ads/custom_ads_manager.h"

#include "ads/ads_consent.h"
#include "core/game_controller.h"
#include "engine/jobs.h"
#include "engine/time.h"
#include "ui/dialogs_ui.h"
#include "ui/rewards_dialog.h"

namespace game {

namespace {

constexpr float BetweenInterstitials = 30, LoadGivenUp = 120, AfterFailedVideo = 40; // seconds
constexpr std::chrono::hours AppOpenAdLifetime{4};

void ShowRewardsDialog() {
    if (DialogsUI::Instance && DialogsUI::Instance->rewardsDialog) DialogsUI::Instance->rewardsDialog->Show();
}

}

void CustomAdsManager::OnCreated() {
    Instance = this;
    Adverts &partner = Device::Adverts();
    Hear(partner.LoadDone, &CustomAdsManager::OnAdLoaded);
    Hear(partner.FailedToLoad, &CustomAdsManager::OnAdFailedToLoad);
    Hear(partner.FailedToShow, &CustomAdsManager::OnAdFailedToShow);
    Hear(partner.Closed, &CustomAdsManager::OnAdClosed);
    Hear(partner.RewardEarned, &CustomAdsManager::OnRewardEarned);
}

/// The partner speaks in threads of his own; the game hears him at the start of its next frame.
template <class... Args> void CustomAdsManager::Hear(Event<Args...> &event, void (CustomAdsManager::*heard)(Args...)) {
    event.Add(this, [me = Ref<CustomAdsManager>(*this), heard](Args... args) {
        Jobs::Post([=] {
            if (me) (me.Get()->*heard)(args...);
        });
    });
}

void CustomAdsManager::StartInitialization() {
    if (initialized || initializing) return;
    initializing = true;
    Hear(Device::Adverts().ForegroundChanged, &CustomAdsManager::OnAppStateChanged);
    Device::Adverts().Initialize([me = Ref<CustomAdsManager>(*this)] {
        Jobs::Post([me] {
            if (me) me->OnInitializationComplete();
        });
    });
}

void CustomAdsManager::OnInitializationComplete() {
    initialized = true;
    Log::Info("Adverts are ready");
    RequestAndLoadAppOpenAd();
}

// What the partner says

void CustomAdsManager::OnAdLoaded(Kind kind) {
    if (kind == Kind::Interstitial) interstitialRequested = false;
    if (kind != Kind::AppOpen) return;
    appOpenAd = true;
    appOpenAdExpireTime = WallClock::now() + AppOpenAdLifetime;
}

void CustomAdsManager::OnAdFailedToLoad(Kind kind, const std::string &message) {
    if (std::exchange(refusal, message) != message) Log::Info("An advert could not be loaded: {}", message);
    if (kind == Kind::Interstitial) interstitialRequested = false; // callers ask again
}

void CustomAdsManager::OnAdFailedToShow(Kind kind, const std::string &message) {
    Log::Info("An advert could not be shown: {}", message);
    if (kind == Kind::AppOpen) OnAdClosed(kind);
    if (kind != Kind::Rewarded) return;
    rewardedAd = false;
    GameController::Instance->delayRewardsVideo = Time::Now() - AfterFailedVideo;
    ShowRewardsDialog();
}

void CustomAdsManager::OnAdClosed(Kind kind) {
    if (kind == Kind::Rewarded) {
        ShowRewardsDialog();
        return;
    }
    Device::Adverts().Discard(kind);
    if (kind == Kind::AppOpen) appOpenAd = isShowingAppOpenAd = false;
}

void CustomAdsManager::OnRewardEarned(Kind) {
    rewardedAd = false;
    GameController::Instance->delayRewardsVideo = Time::Now();
    GameController::Instance->GiveReward();
    ShowRewardsDialog();
}

// Interstitials

bool CustomAdsManager::InterstitialLoaded() const { return Device::Adverts().Loaded(Kind::Interstitial); }

bool CustomAdsManager::RequestInterstitialAd(float delay) {
    if (delay > 0) {
        Start(RequestInterstitialAfterDelay(delay));
        return false;
    }
    if (InterstitialLoaded()) return false;
    if (interstitialRequested && Time::Now() - interstitialRequestTime < LoadGivenUp) return false;
    if (Time::Now() - lastInterstitialTime < BetweenInterstitials) return RequestInterstitialAd(BetweenInterstitials);
    interstitialRequested = true;
    interstitialRequestTime = Time::Now();
    Device::Adverts().Discard(Kind::Interstitial);
    Device::Adverts().Load(Kind::Interstitial, AdsConsent::CurrentConsent());
    return true;
}

Routine CustomAdsManager::RequestInterstitialAfterDelay(float delay) {
    co_await Seconds(delay);
    RequestInterstitialAd(0);
}

void CustomAdsManager::ShowInterstitialAd(float delay) {
    if (delay > 0) {
        Start(ShowInterstitialAfterDelay(delay));
        return;
    }
    if (!InterstitialLoaded()) return;
    lastInterstitialTime = Time::Now();
    Device::Adverts().Show(Kind::Interstitial);
}

Routine CustomAdsManager::ShowInterstitialAfterDelay(float delay) {
    co_await Seconds(delay);
    ShowInterstitialAd(0);
}

// For a reward

void CustomAdsManager::RequestRewardedAd() {
    lastRewardedRequest = Time::Now();
    rewardedAd = true;
    Device::Adverts().Discard(Kind::Rewarded);
    Device::Adverts().Load(Kind::Rewarded, AdsConsent::CurrentConsent());
}

void CustomAdsManager::ShowRewardedAd() {
    if (RewardedAvailable()) Device::Adverts().Show(Kind::Rewarded);
}

bool CustomAdsManager::RewardedAvailable() const { return rewardedAd && Device::Adverts().Loaded(Kind::Rewarded); }

// When the player comes back

bool CustomAdsManager::IsAppOpenAdAvailable() const {
    return !isShowingAppOpenAd && appOpenAd && WallClock::now() < appOpenAdExpireTime;
}

void CustomAdsManager::RequestAndLoadAppOpenAd() {
    if (!IsAppOpenAdAvailable()) Device::Adverts().Load(Kind::AppOpen, AdsConsent::CurrentConsent());
}

void CustomAdsManager::OnAppStateChanged(bool foreground) {
    if (foreground) ShowAppOpenAd();
}

void CustomAdsManager::ShowAppOpenAd() {
    if (!IsAppOpenAdAvailable()) return;
    isShowingAppOpenAd = true;
    Device::Adverts().Show(Kind::AppOpen);
}

// Banners

void CustomAdsManager::ShowBannerAd(BannerPosition position) { bannerPosition = position; }
void CustomAdsManager::HideBannerAd() {}

}
