/*
 * Shows the timed supplies, claims them from the server and offers a video. Each item reads its
 * remaining time from the player's multiplayer stats and is refreshed every frame. A claim only
 * sends a request: the goods are added and the next waiting time is set when OnMPResponse gets a
 * 1. The video likewise starts with a command from the server, not with the press.
 */
#include "ui/rewards_dialog.h"

#include "ads/custom_ads_manager.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/server_commands.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/weaps_stats_ui.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

#include <algorithm>

namespace game {

namespace {

constexpr float WithVideo = 250, WithoutVideo = 190; // height
constexpr float VideoAfter = 5, AnswerWithin = 5;    // seconds
constexpr float BlinkFor = 2, BlinkStep = 0.1f;
constexpr Color Green{0, 1, 0}, Watches{37 / 255.0f, 173 / 255.0f, 0}, Loads{0.41f, 0.41f, 0.41f};

MPPlayerStats *Stats() { return PlayerData::Instance->multiplayerStats.get(); }

int WeaponOf(int reward) { return TimedRewardDefinitions::All().at(static_cast<std::size_t>(reward)).weapon; }

void ShowAmmo() {
    const WeapsManager *manager = WeapsManager::Instance.Get();
    if (const WeaponInfo *weapon = manager ? manager->CurrentWeapon() : nullptr)
        Tell(&WeapsStatsUI::UpdateWeaponAmmo, weapon->ammo, weapon->GetReserveAmmo());
}

}

// One supply

void RewardItemInfo::OnSetUp() { Component::Receive("OnMPResponse", &RewardItemInfo::OnMPResponse); }

// A blink that stops halfway can leave its label switched off, so both are switched on again.
void RewardItemInfo::OnEnabled() {
    timeText->SetEnabled(true);
    ammoText->SetEnabled(true);
}

// Drugs are counted in the weapon list, the other supplies as ammunition in the player's data.
// Without a weapon list, or for a supply with weapon 0, the amount is 0.
int RewardItemInfo::GetCurrentAmount() const {
    FP_WeaponList *list = FP_WeaponList::Instance.Get();
    if (!list) return 0;
    if (rewardId == Drugs) return list->HaveDrugs();
    const int weapon = WeaponOf(rewardId);
    return weapon == 0 ? 0 : std::max(0, PlayerData::Instance->GetWeaponAmmo(weapon));
}

void RewardItemInfo::UpdateRewardInfo() {
    const int team = Number(player::Team());
    const bool serves = team == Number(Team::Robbers) ? availableForRobbers : availableForCops;
    // The dialog refreshes hidden items too, so one that is switched off here comes back when the
    // team or the stats change.
    Object().SetActive(serves && Stats());
    if (!serves || !Stats()) return;
    const int left = Stats()->GetRewardProgress(team, rewardId), spedUp = Stats()->GetRewardValue(team, rewardId);
    // Keeps the dots that ClaimReward has set, which the next frame would otherwise overwrite.
    if (!WaitingMpResponse()) {
        const int amount = GetCurrentAmount();
        ammoText->SetText(amount < maxAmmo ? std::to_string(std::clamp(amount, 0, 999)) : "full");
    }
    // A value of 1 shows the sign only while time is left, a higher one also beside READY. With 1
    // and 120 left the sign appears, with 1 and 0 left it does not, with 2 and 0 left it does.
    const bool showsSpeed = spedUp > 0 && (left > 0 || spedUp != 1);
    timeText->SetText(
        (showsSpeed ? "<sprite=14>" : "") + (left > 0 ? GameController::TimeToStringFull(left) : "READY"));
    timeText->color = left < 1 ? Green : colors::White;
}

void RewardItemInfo::CheckIfFull() {
    // Written to the shared definitions, so the result can be read without this dialog.
    TimedRewardDefinitions::All().at(static_cast<std::size_t>(rewardId)).full = GetCurrentAmount() >= maxAmmo;
}

void RewardItemInfo::ClaimReward() {
    if (!Online() || !Stats()) return;
    const bool full = GetCurrentAmount() >= maxAmmo;
    // Needs both room and a waiting time that has run out. When neither is given, the blink below
    // names the lack of room.
    if (!full && Stats()->GetRewardProgress(Number(player::Team()), rewardId) < 1) {
        // The wait begins only once the request has gone out; if sending fails, the item stays as
        // it was and can be pressed again.
        if (WaitingMpResponse() || !MPClient::Instance->SendRewardsClaim(rewardId, Object())) return;
        ammoText->SetText("...");
        SetWaitingMpResponse(true);
    } else if (!blinkRoutine) {
        Start(blinkRoutine, Blink(full ? Full : NotYet));
    }
}

/// Shows why there is none.
Routine RewardItemInfo::Blink(int reason) {
    Label &text = reason == Full ? *ammoText : *timeText;
    bool on = true;
    // Two seconds in steps of a tenth give about twenty switches, the first one to off. A blinking
    // time stops early when the supply becomes ready.
    for (float left = BlinkFor; left > 0; left -= BlinkStep) {
        if (reason == NotYet && Stats()->GetRewardProgress(Number(player::Team()), rewardId) <= 0) break;
        text.SetEnabled(on = !on);
        co_await Seconds(BlinkStep);
    }
    text.SetEnabled(true);
}

void RewardItemInfo::OnMPResponse(std::optional<std::uint8_t> result) {
    SetWaitingMpResponse(false);
    // A missing result or one above 1 changes nothing but the wait, which has ended already. A 0
    // only refreshes the item.
    if (!result || *result > 1 || !Stats()) return;
    if (*result == 1) {
        // With a maximum of 100, 80 in hand and a reward of 30, this gives 20. If more than the
        // maximum is held, the number is negative and Receive ignores it.
        Receive(std::min(rewardAmmo, maxAmmo - GetCurrentAmount())); // as much as there is room for
        const int team = Number(player::Team()), now = MPClient::Instance->currentMsTimestamp();
        Stats()->AddRewardClaimState(team, rewardId, -1);
        // A price of 20 puts the next one 1200 after now, or 300 when HasReward holds for this
        // team and supply.
        Stats()->SetRewardProgress(team, rewardId, now + price * 60 / (Stats()->HasReward(team, rewardId) ? 4 : 1));
        Stats()->AdjustRewardEntries(now);
    }
    UpdateRewardInfo();
}

void RewardItemInfo::Receive(int count) {
    FP_WeaponList *list = FP_WeaponList::Instance.Get();
    if (!list || count <= 0) return;
    if (rewardId == Drugs) {
        list->SetDrugs(list->HaveDrugs() + count);
    } else if (WeaponInfo *weapon = list->GetWeapon(WeaponOf(rewardId))) {
        weapon->AdjustAmmo(count);
        weapon->available = true;
    }
    // Comes after the change, since GetCurrentAmount reads ammunition from the player's data and
    // not from the weapon adjusted above.
    PlayerData::Instance->UpdateWeaponsData(Number(player::Team()));
    ShowAmmo();
}

bool RewardItemInfo::WaitingMpResponse() const {
    // The wait runs out by itself: after five seconds without an answer the flag is still set but
    // counts no more, and the supply can be claimed again.
    return waitingResponse && Time::Now() - waitStartTime <= AnswerWithin;
}

void RewardItemInfo::SetWaitingMpResponse(bool waiting) {
    waitingResponse = waiting;
    waitStartTime = waiting ? Time::Now() : 0;
}

// The dialog

void RewardsDialog::Show() {
    // The entries are adjusted before the items read them.
    if (Stats()) Stats()->AdjustRewardEntries(MPClient::Instance->currentMsTimestamp());
    for (const Ref<RewardItemInfo> &item : rewardsList)
        item->UpdateRewardInfo();
    const bool video = GameController::Instance->RewardsVideoAvailable();
    mainRect->SetHeight(video ? WithVideo : WithoutVideo);
    OfferVideo();
    watchVideoButton->Object().SetActive(video);
    Object().SetActive(true);
}

/// Again after a while, whether or not one came.
void RewardsDialog::OfferVideo() {
    constexpr const char *Offer = "WATCH\nVIDEO";
    // Called every frame, so it leaves at once when the offer already stands there.
    if (Time::Now() - lastVideoPressTime <= VideoAfter || watchVideoButtonText->Text() == Offer) return;
    watchVideoButton->color = Watches;
    watchVideoButtonText->SetText(Offer);
}

void RewardsDialog::Hide() {
    Object().SetActive(false);
    ShowAmmo();
}

// Judged by the height that Show has set: 250 is above the limit, 190 below.
bool RewardsDialog::HaveVideo() const { return mainRect->Size().y > 245; }

void RewardsDialog::CheckIfFull() {
    for (const Ref<RewardItemInfo> &item : rewardsList)
        item->CheckIfFull();
}

void RewardsDialog::WatchVideoPressed() {
    // The same five seconds hold off both a second press and the return of the offer: pressed at
    // 12, the button answers again after 17.
    if (Time::Now() - lastVideoPressTime <= VideoAfter || !GameController::Instance->RewardsVideoAvailable()) return;
    lastVideoPressTime = Time::Now();
    watchVideoButton->color = Loads;
    watchVideoButtonText->SetText("loading\n...");
    // Only asks for the video. It is shown when the server sends the command that is handled
    // below.
    MPClient::Instance->SendClientMessage(client_command::WantsVideo, 1, 0);
}

void RewardsDialog::ShowRewardedVideo() { Tell(&CustomAdsManager::ShowRewardedAd); }

const Obeys showVideo(server_command::ShowVideo, [](int, int) {
    if (DialogsUI::Instance && DialogsUI::Instance->rewardsDialog)
        DialogsUI::Instance->rewardsDialog->ShowRewardedVideo();
});

void RewardsDialog::OnFrame() {
    for (const Ref<RewardItemInfo> &item : rewardsList)
        item->UpdateRewardInfo();
    OfferVideo();
}

}
