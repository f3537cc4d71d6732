#include "ads/custom_ads_manager.h"

namespace game {

void CustomAdsManager::RequestInterstitialAd(float) { Unbuilt("CustomAdsManager::RequestInterstitialAd"); }

void CustomAdsManager::ShowInterstitialAd(float) { Unbuilt("CustomAdsManager::ShowInterstitialAd"); }

void CustomAdsManager::ShowBannerAd(BannerPosition) { Unbuilt("CustomAdsManager::ShowBannerAd"); }

void CustomAdsManager::HideBannerAd() { Unbuilt("CustomAdsManager::HideBannerAd"); }

void CustomAdsManager::RequestRewardedAd() { Unbuilt("CustomAdsManager::RequestRewardedAd"); }

void CustomAdsManager::ShowRewardedAd() { Unbuilt("CustomAdsManager::ShowRewardedAd"); }

bool CustomAdsManager::RewardedAvailable() const {
    Unbuilt("CustomAdsManager::RewardedAvailable");
    return false;
}

bool AdsConsent::NeedConsent() {
    Unbuilt("AdsConsent::NeedConsent");
    return false;
}

}
