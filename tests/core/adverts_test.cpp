/*
 * Drives the adverts manager against a partner made for the test, with time passed by hand. The
 * fixture gives the partner to Device and keeps a pointer to him. Each test asks through the
 * manager, lets time pass, and compares what the manager reports with what the partner has written
 * down.
 */
#include "support/world.h"

#include "ads/ads_consent.h"
#include "ads/custom_ads_manager.h"
#include "core/game_controller.h"
#include "engine/settings.h"
#include "engine/time.h"

#include <thread>

namespace game {

/// An advert partner as on a phone: he answers in a thread of his own.
class Partner : public Adverts {
public:
    void Load(Kind kind, bool personalized) override {
        ++loads;
        lastPersonalized = personalized;
        // The request is counted, but LoadDone is never called, so the manager is left waiting.
        if (!answers) return;
        loaded[kind] = true;
        // The answer comes from another thread, but join ends it before Load returns, so the
        // outcome does not depend on timing.
        std::thread([&, kind] { LoadDone(kind); }).join();
    }
    bool Loaded(Kind kind) override { return loaded[kind]; }
    void Show(Kind kind) override {
        ++shown;
        std::thread([&, kind] { Closed(kind); }).join();
    }
    void Discard(Kind kind) override { loaded[kind] = false; }

    bool answers = true, lastPersonalized = true;
    int loads = 0, shown = 0;
    std::map<Kind, bool> loaded;
};

class AdvertsTest : public World {
protected:
    AdvertsTest() {
        auto made = std::make_unique<Partner>();
        // The pointer is taken before the move, which leaves made empty.
        partner = made.get();
        Device::Use(std::move(made));
        SceneObject &controller = SceneObject::New("controller");
        controller.Add<GameController>().SetEnabled(false);
        adverts = &controller.Add<CustomAdsManager>();
    }
    // Device is reached by static calls, so this partner must not stay there for the next test.
    ~AdvertsTest() override { Device::Use(std::unique_ptr<Adverts>()); }

    Partner *partner = nullptr;
    CustomAdsManager *adverts = nullptr;
};

TEST_F(AdvertsTest, TwoInterstitialsAreHalfAMinuteApart) {
    // lastInterstitialTime begins at 0, so the first request has to come later than half a minute.
    Pass(40);
    EXPECT_TRUE(adverts->RequestInterstitialAd(0));
    EXPECT_FALSE(adverts->RequestInterstitialAd(0)) << "there is one";
    PassFrame();
    adverts->ShowInterstitialAd(0);
    EXPECT_FLOAT_EQ(adverts->lastInterstitialTime, Time::Now());
    PassFrame();
    EXPECT_FALSE(adverts->InterstitialLoaded()) << "used up";
    Pass(10);
    // Only some 10 seconds after the show this is refused, and loads stays 1. After 31 more the
    // half minute is over, and the second load comes without a request from the test.
    EXPECT_FALSE(adverts->RequestInterstitialAd(0));
    EXPECT_EQ(partner->loads, 1);
    Pass(31);
    EXPECT_EQ(partner->loads, 2) << "it asks again by itself";
}

TEST_F(AdvertsTest, ALoadThatNeverAnswersIsGivenUp) {
    partner->answers = false;
    Pass(40);
    EXPECT_TRUE(adverts->RequestInterstitialAd(0));
    // At 119 seconds the load still counts as under way and blocks a new one; at 121 it is given
    // up. The show in between must leave lastInterstitialTime alone, or the wait between adverts
    // would start for nothing.
    Pass(119);
    EXPECT_FALSE(adverts->RequestInterstitialAd(0));
    adverts->ShowInterstitialAd(0);
    EXPECT_EQ(adverts->lastInterstitialTime, 0) << "nothing was shown";
    Pass(2);
    EXPECT_TRUE(adverts->RequestInterstitialAd(0));
}

TEST_F(AdvertsTest, EveryAdvertFollowsTheAnswerAboutPersonalOnes) {
    AdsConsent &consent = SceneObject::New("consent").Add<AdsConsent>();
    consent.SetEnabled(false);
    // lastPersonalized starts as true, so the first round proves that a load was asked with false.
    // In the second round an advert is already there, and only a new load can turn the value to
    // true again.
    for (int status : {AdsConsent::NotPersonalized, AdsConsent::Personalized}) {
        Settings::SetInt("ConsentStatus", status);
        EXPECT_FALSE(consent.NeedConsent());
        adverts->RequestRewardedAd();
        EXPECT_EQ(partner->lastPersonalized, status == AdsConsent::Personalized);
        EXPECT_TRUE(adverts->RewardedAvailable());
    }
}

}
