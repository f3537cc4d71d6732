/*
 * Loads and shows three kinds of full-screen advert through the device's advert partner: between
 * moments of play, for a reward, and on return to the game. Nothing is loaded at start-up until
 * StartInitialization has been called and the partner has answered. The partner's events are
 * passed on to the game's own frame before they change any state here. Flags and times then decide
 * what may be asked for or shown, while the partner itself is asked whether an advert is loaded.
 */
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
    Hear(partner.LoadDone, Kind::Interstitial, &CustomAdsManager::InterstitialOnAdLoaded);
    Hear(partner.FailedToLoad, Kind::Interstitial, &CustomAdsManager::InterstitialOnAdFailedToLoad);
    Hear(partner.Closed, Kind::Interstitial, &CustomAdsManager::InterstitialOnAdClosed);
    Hear(partner.RewardEarned, Kind::Rewarded, &CustomAdsManager::HandleUserEarnedReward);
    Hear(partner.FailedToShow, Kind::Rewarded, &CustomAdsManager::HandleRewardedAdFailedToShow);
    Hear(partner.Closed, Kind::Rewarded, &CustomAdsManager::HandleRewardedAdClosed);
    Hear(partner.LoadDone, Kind::AppOpen, &CustomAdsManager::OnAppOpenAdLoaded);
    Hear(partner.Closed, Kind::AppOpen, &CustomAdsManager::OnAppOpenAdDismissed);
    Hear(partner.FailedToShow, Kind::AppOpen, &CustomAdsManager::OnAppOpenAdFailedToPresent);
}

/// The partner speaks in threads of his own; the game hears him at the start of its next frame.
template <class... More>
void CustomAdsManager::Hear(Event<Kind, More...> &event, Kind kind, void (CustomAdsManager::*heard)(More...)) {
    // Each event reports every kind, so the handler sorts out its own. The reference is looked at
    // only when the job runs, because the manager may be gone by then; the values are copied along
    // for the same reason.
    event.Add(this, [me = Ref<CustomAdsManager>(*this), kind, heard](Kind of, More... more) {
        if (of != kind) return;
        Jobs::Post([=] {
            if (me) (me.Get()->*heard)(more...);
        });
    });
}

// The consent is read at each request, so one made after the player has answered follows that
// answer.
void CustomAdsManager::CreateAdRequest(Kind kind) {
    Device::Adverts().Discard(kind);
    Device::Adverts().Load(kind, AdsConsent::CurrentConsent());
}

void CustomAdsManager::StartInitialization() {
    // May be called again at no cost. Both flags are needed, as the partner answers later and a
    // second call in between would subscribe twice.
    if (initialized || initializing) return;
    initializing = true;
    // Not through Hear, since this event carries no kind. Subscribing only here also means that no
    // return to the game before consent brings up an advert.
    Device::Adverts().ForegroundChanged.Add(this, [me = Ref<CustomAdsManager>(*this)](bool foreground) {
        Jobs::Post([me, foreground] {
            if (me) me->OnAppStateChanged(foreground);
        });
    });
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

// Interstitials

bool CustomAdsManager::InterstitialLoaded() const { return Device::Adverts().Loaded(Kind::Interstitial); }

// A false answer has several meanings: one is loaded already, one is on its way, or the request
// was put off.
bool CustomAdsManager::RequestInterstitialAd(float delay) {
    if (delay > 0) {
        Start(RequestInterstitialAfterDelay(delay));
        return false;
    }
    if (InterstitialLoaded()) return false;
    // If the partner reports neither success nor failure, the flag would block for good; after 120
    // seconds a new request is let through.
    if (interstitialRequested && Time::Now() - interstitialRequestTime < LoadGivenUp) return false;
    // Waits a full 30 seconds from now, not just the rest: shown at 100 and asked for at 110, it
    // is tried again at 140. As the last time starts at 0, the same holds for the first 30 seconds
    // of the clock.
    if (Time::Now() - lastInterstitialTime < BetweenInterstitials) return RequestInterstitialAd(BetweenInterstitials);
    interstitialRequested = true;
    interstitialRequestTime = Time::Now();
    CreateAdRequest(Kind::Interstitial);
    return true;
}

void CustomAdsManager::InterstitialOnAdLoaded() { interstitialRequested = false; }

void CustomAdsManager::InterstitialOnAdFailedToLoad(const std::string &message) {
    // The exchange stores the new reason and gives back the old one, so a repeated refusal is
    // logged once.
    if (std::exchange(refusal, message) != message) Log::Info("An advert could not be loaded: {}", message);
    interstitialRequested = false; // callers ask again
}

void CustomAdsManager::InterstitialOnAdClosed() { Device::Adverts().Discard(Kind::Interstitial); }

Routine CustomAdsManager::RequestInterstitialAfterDelay(float delay) {
    co_await Seconds(delay);
    RequestInterstitialAd(0);
}

void CustomAdsManager::ShowInterstitialAd(float delay) {
    if (delay > 0) {
        Start(ShowInterstitialAfterDelay(delay));
        return;
    }
    // Nothing is queued: an advert that is not ready by this moment is simply skipped.
    if (!InterstitialLoaded()) return;
    // The pause between two counts from the showing, not from the closing.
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
    CreateAdRequest(Kind::Rewarded);
}

void CustomAdsManager::HandleUserEarnedReward() {
    rewardedAd = false;
    // Noted before the reward is given and the dialog opens, so both already find the new time.
    GameController::Instance->delayRewardsVideo = Time::Now();
    GameController::Instance->GiveReward();
    ShowRewardsDialog();
}

/// The next video may come sooner than after a watched one.
void CustomAdsManager::HandleRewardedAdFailedToShow(const std::string &message) {
    Log::Info("A video could not be shown: {}", message);
    rewardedAd = false;
    // A failure at 500 is noted as 460, so a wait counted from it ends 40 seconds earlier.
    GameController::Instance->delayRewardsVideo = Time::Now() - AfterFailedVideo;
    ShowRewardsDialog();
}

void CustomAdsManager::HandleRewardedAdClosed() { ShowRewardsDialog(); }

void CustomAdsManager::ShowRewardedAd() {
    if (RewardedAvailable()) Device::Adverts().Show(Kind::Rewarded);
}

// The flag goes down once the reward is earned or showing fails, so that video is no longer
// offered even if the partner still holds it.
bool CustomAdsManager::RewardedAvailable() const { return rewardedAd && Device::Adverts().Loaded(Kind::Rewarded); }

// When the player comes back

bool CustomAdsManager::IsAppOpenAdAvailable() const {
    // The flag comes first because the expiry time means nothing until one has loaded. Wall time
    // is used since the hours away from the game count too: loaded at 10:00, it may be shown until
    // 14:00.
    return !isShowingAppOpenAd && appOpenAd && WallClock::now() < appOpenAdExpireTime;
}

void CustomAdsManager::RequestAndLoadAppOpenAd() {
    if (!IsAppOpenAdAvailable()) CreateAdRequest(Kind::AppOpen);
}

void CustomAdsManager::OnAppOpenAdLoaded() {
    appOpenAd = true;
    appOpenAdExpireTime = WallClock::now() + AppOpenAdLifetime;
}

void CustomAdsManager::OnAppStateChanged(bool foreground) {
    if (foreground) ShowAppOpenAd();
}

void CustomAdsManager::ShowAppOpenAd() {
    if (!IsAppOpenAdAvailable()) return;
    // Raised before showing, so that a further change to the foreground while it is up does not
    // ask for another.
    isShowingAppOpenAd = true;
    Device::Adverts().Show(Kind::AppOpen);
}

void CustomAdsManager::OnAppOpenAdDismissed() {
    appOpenAd = isShowingAppOpenAd = false;
    Device::Adverts().Discard(Kind::AppOpen);
}

void CustomAdsManager::OnAppOpenAdFailedToPresent(const std::string &message) {
    Log::Info("An advert could not be shown: {}", message);
    // Clears up just as after a closing; otherwise the showing flag would stay up and block later
    // ones.
    OnAppOpenAdDismissed();
}

// Banners

void CustomAdsManager::ShowBannerAd(BannerPosition position) { bannerPosition = position; }
void CustomAdsManager::HideBannerAd() {}

}
