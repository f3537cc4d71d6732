#pragma once

#include "core/game.h"

#include <optional>

namespace game {

/// A supply that is free once in a while.
class RewardItemInfo : public Component {
public:
    enum Reward : int { Drugs = 0, StunGrenades = 1, Grenades = 2, GunGrenades = 3 };

    // Set with the scene
    int rewardId = Drugs;
    int price = 0; // minutes until the next one
    int rewardAmmo = 1, maxAmmo = 1;
    bool availableForRobbers = true, availableForCops = true;
    Ref<Label> timeText, ammoText;

    void UpdateRewardInfo();
    void ClaimReward();
    void CheckIfFull();                                    // so that full ones are not announced
    void OnMPResponse(std::optional<std::uint8_t> result); // none: no answer came
    bool WaitingMpResponse() const;

private:
    void OnSetUp() override;
    void OnEnabled() override;
    enum Reason : int { NotYet = 1, Full = 2 };
    int GetCurrentAmount() const;
    void Receive(int count);
    void SetWaitingMpResponse(bool waiting);
    Routine Blink(int reason);

    bool waitingResponse = false;
    float waitStartTime = 0;
    RoutineHandle blinkRoutine;
};

/// The player's free supplies and how long they take. A video shortens the wait.
class RewardsDialog : public Component {
public:
    // Set with the scene
    Ref<UiRect> mainRect;
    Ref<Image> watchVideoButton;
    Ref<Label> watchVideoButtonText;
    std::vector<Ref<RewardItemInfo>> rewardsList;

    void Show();
    void Hide();
    bool HaveVideo() const;
    void CheckIfFull();
    void WatchVideoPressed();
    void ShowRewardedVideo(); // the server allows it

private:
    void OnFrame() override;
    void OfferVideo();
    float lastVideoPressTime = -10; // seconds
};

}
