#pragma once

#include "core/game.h"

namespace game {

class CustomAdsManager : public Component {
public:
    enum class BannerPosition { Top, Bottom };
    static inline Ref<CustomAdsManager> Instance;
    float lastInterstitialTime = 0, ensureInterstitialReadyTime = 0, lastRewardedRequest = 0;
    void RequestInterstitialAd(float delay);
    void ShowInterstitialAd(float delay);
    void ShowBannerAd(BannerPosition position);
    void HideBannerAd();
    void RequestRewardedAd();
    void ShowRewardedAd();
    bool RewardedAvailable() const;
};

class AdsConsent : public Component {
public:
    bool NeedConsent();
};

}
