#pragma once

#include "core/game.h"
#include "engine/device.h"

#include <chrono>

namespace game {

/// Loads adverts and shows them when the game finds the moment right. On a desk there are none, and nothing waits for
/// them.
class CustomAdsManager : public Component {
public:
    enum class BannerPosition { Top, Bottom };
    static inline Ref<CustomAdsManager> Instance;

    // Game clock, seconds; 0: never
    float lastInterstitialTime = 0, lastRewardedRequest = 0;
    float ensureInterstitialReadyTime = 0; // of the game's own check

    void StartInitialization(); // once the player has been asked

    // Between two moments of play
    bool RequestInterstitialAd(float delay); // whether loading has begun with this very call
    void ShowInterstitialAd(float delay);
    bool InterstitialLoaded() const;

    // For a reward
    void RequestRewardedAd();
    void ShowRewardedAd();
    bool RewardedAvailable() const;

    // When the player comes back to the game
    bool IsAppOpenAdAvailable() const;

    // No banner is ever loaded; its place is kept for a partner who has one
    void ShowBannerAd(BannerPosition position);
    void HideBannerAd();

private:
    using Kind = Adverts::Kind;
    using WallClock = std::chrono::system_clock;

    void OnCreated() override;
    template <class... More>
    void Hear(Event<Kind, More...> &event, Kind kind, void (CustomAdsManager::*heard)(More...));
    void CreateAdRequest(Kind kind); // in place of an earlier one
    void OnInitializationComplete();
    void OnAppStateChanged(bool foreground);
    void InterstitialOnAdLoaded();
    void InterstitialOnAdFailedToLoad(const std::string &message);
    void InterstitialOnAdClosed();
    void HandleUserEarnedReward();
    void HandleRewardedAdFailedToShow(const std::string &message);
    void HandleRewardedAdClosed();
    void RequestAndLoadAppOpenAd();
    void ShowAppOpenAd();
    void OnAppOpenAdLoaded();
    void OnAppOpenAdDismissed();
    void OnAppOpenAdFailedToPresent(const std::string &message);
    Routine RequestInterstitialAfterDelay(float delay);
    Routine ShowInterstitialAfterDelay(float delay);

    bool initialized = false, initializing = false;
    bool interstitialRequested = false;
    std::string refusal; // why the last one was not loaded: a desk always says the same
    float interstitialRequestTime = 0;
    bool rewardedAd = false; // one was asked for, and not yet used up
    bool appOpenAd = false, isShowingAppOpenAd = false;
    WallClock::time_point appOpenAdExpireTime;
    BannerPosition bannerPosition = BannerPosition::Top;
};

}
