/*
 * Draws the player's status display from values that it keeps even while hidden. `statsShown` is
 * the gate: hiding clears it and turns the parts off, and showing sets it and rebuilds them from
 * the kept levels and amounts. Health arrives through an event, while wanted state and robbery
 * money are pushed in by calls. Blinking runs in routines whose handles are stopped before a new
 * one of the same kind starts, so two never toggle the same image. Offline play shows wanted
 * stars, online play a countdown.
 */
#include "ui/stats_ui.h"

#include "ads/custom_ads_manager.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/multiplayer.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "ui/enable.h"
#include "ui/game_screen.h"
#include "ui/objectives_ui.h"
#include "ui/weaps_stats_ui.h"
#include "weapons/shooting_controller.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr Color HealthRed{171 / 255.0f, 0, 0, 1};
constexpr float BarHeight = 20, WantedHeight = 128, StarShare = 0.33f;
constexpr float WantedPause = 0.2f, MoneyPause = 0.25f; // seconds between blinks
constexpr int StarsOnly = 1, TimeOnly = 2;

std::string WantedTime() {
    return GameController::TimeToString(std::max(0, Multiplayer::Instance->PlayerWantedTime()), true);
}

}

void StatsUI::OnCreated() { Instance = *this; }

void StatsUI::OnStart() {
    // The event tells only of later changes, so the bars are also filled once by hand.
    player::Himself()->health->OnHealthUpdate.Add(this, &StatsUI::UpdateHealthBars);
    UpdateHealthBars();
}

// All together

void StatsUI::ShowStats() {
    if (GameScreen::Covered()) return;
    // Must come before the wanted stats below, which refuse to show while this is false.
    statsShown = true;
    // A running drugs effect owns the colour, and a reset here would make it jump.
    if (healthUI && !drugsRoutine) healthUI->color = HealthRed;
    Enable(true, healthUI, playerMoney);
    Enable(shownArmour > 0, armourUI);
    if (!Online() && shownWantedLevel != 0) ShowWantedStats(StarsOnly);
    if (Online() && Multiplayer::Instance->PlayerWantedTime() > 0) ShowWantedStats(TimeOnly);
    Tell(&WeapsStatsUI::ShowWeapsStats);
    ShowHeistMoney();
    Enable(ObjectivesUI::Instance && ObjectivesUI::Instance->haveObjectiveTimer, objectiveTimer, objectiveTimerText);
    if (CustomAdsManager::Instance && GameController::Instance->CanViewBannerAd())
        CustomAdsManager::Instance->ShowBannerAd(CustomAdsManager::BannerPosition::Top);
}

void StatsUI::HideStats() {
    statsShown = false;
    Enable(false, healthUI, armourUI, playerMoney, objectiveTimer, objectiveTimerText);
    HideWantedStats();
    Tell(&WeapsStatsUI::HideWeapsStats);
    Tell(&DeathUI::HideShootingWarning);
    // The amount itself is kept, so `ShowStats` can bring the money back.
    HideHeistMoney();
    if (ShootingController::Instance->ScopeActive()) ShootingController::Instance->HideSniperScope();
    Tell(&CustomAdsManager::HideBannerAd);
}

// Health and armour

void StatsUI::UpdateHealthBars() {
    shownHealth = Clamp(player::Himself()->health->GetHealth(), 0, 100);
    shownArmour = Clamp(player::Himself()->health->GetArmour(), 0, 100);
    // One point is one unit of width: 75 health gives a bar of 75 by 20, and anything above 100
    // stays at 100.
    if (healthUI) healthUI->Get<UiRect>()->SetSizeDelta({shownHealth, BarHeight});
    if (!armourUI) return;
    armourUI->Get<UiRect>()->SetSizeDelta({shownArmour, BarHeight});
    // An empty armour bar goes off at once, but a filled one may come on only while the stats are
    // shown; otherwise `ShowStats` does it later from `shownArmour`.
    if (shownArmour <= 0)
        armourUI->SetEnabled(false);
    else if (statsShown)
        armourUI->SetEnabled(true);
}

void StatsUI::AnimateDrugsEffect() {
    if (!drugsRoutine) Start(drugsRoutine, DrugsEffectRoutine());
}

Routine StatsUI::DrugsEffectRoutine() {
    constexpr float Darkest = 120 / 255.0f, PerSecond = 1.3f;
    float red = HealthRed.r, direction = 1;
    while (player::Himself()->health->drugged > 0) {
        red += direction * PerSecond * Time::Delta();
        // Red swings between about 0.47 and 1 and turns at either end. At 1.3 per second one sweep
        // takes about 0.4 seconds, and the clamp below keeps a slow frame from overshooting.
        if (red >= 1 || red <= Darkest) direction = red >= 1 ? -1.0f : 1.0f;
        red = Clamp(red, Darkest, 1);
        healthUI->color = {red, 0, 0, 1};
        co_await NextFrame();
    }
    healthUI->color = HealthRed;
}

// Wanted by the police

void StatsUI::ShowWantedStats(int kind) {
    if (!statsShown) return;
    Enable(true, wantedStats);
    if (kind == TimeOnly) Enable(true, wantedTimeText);
    if (kind == StarsOnly) Enable(true, wantedStars, wantedStars2);
}

void StatsUI::HideWantedStats() {
    Stop(wantedBlinkRoutine);
    Enable(false, wantedStats, wantedStars, wantedStars2, wantedTimeText);
}

void StatsUI::Blink(Routine routine) {
    // The old routine ends even when the new one is dropped because the stats are hidden.
    Stop(wantedBlinkRoutine);
    if (statsShown) Start(wantedBlinkRoutine, std::move(routine));
}

void StatsUI::SetWantedLevel(int level) {
    shownWantedLevel = level;
    if (level == 0) {
        HideWantedStats();
        return;
    }
    ShowWantedStats(StarsOnly);
    wantedStats->Get<UiRect>()->SetSizeDelta({level == 1 ? 220 : level == 2 ? 290 : 360, WantedHeight});
    // Each star is about a third of the image: level 2 fills 0.66. Both layers start equal, and
    // `UpdateWantedLevel` then changes only the second.
    wantedStars->fill = wantedStars2->fill = static_cast<float>(level) * StarShare;
    Blink(BlinkWantedStars());
}

void StatsUI::UpdateWantedLevel(float percent) {
    // With level 2 and 50 percent the second layer falls to 0.33, while the first still shows the
    // whole level.
    wantedStars2->fill = static_cast<float>(shownWantedLevel) * StarShare * percent * 0.01f;
}

Routine StatsUI::BlinkWantedStars() {
    const float end = Time::Now() + 5;
    // Starts with off, so the change is seen at once; the line after the loop leaves the stars on
    // wherever the blinking stopped.
    for (bool on = false; Time::Now() < end; on = !on) {
        Enable(on, wantedStars, wantedStars2);
        co_await Seconds(WantedPause);
    }
    Enable(true, wantedStars, wantedStars2);
}

void StatsUI::ClearWantedLevel(bool animate) {
    shownWantedLevel = 0;
    if (animate)
        Blink(BlinkClearedStars());
    else
        HideWantedStats();
}

Routine StatsUI::BlinkClearedStars() {
    const float end = Time::Now() + 3;
    for (bool on = false; Time::Now() < end; on = !on) {
        // A new level set meanwhile must keep its stars, so this routine leaves without hiding
        // them.
        if (shownWantedLevel != 0) co_return;
        Enable(on, wantedStars, wantedStars2);
        co_await Seconds(WantedPause);
    }
    if (shownWantedLevel == 0) HideWantedStats();
}

void StatsUI::ShowWantedTimer(int) {
    if (!Online()) return;
    // The argument is ignored: the text comes from the multiplayer clock, held at zero or above.
    wantedStats->Get<UiRect>()->SetSizeDelta({260, WantedHeight});
    wantedTimeText->SetText(WantedTime());
    ShowWantedStats(TimeOnly);
    Blink(BlinkWantedTimer());
}

void StatsUI::UpdateWantedTimer(int) {
    if (Online()) wantedTimeText->SetText(WantedTime());
}

Routine StatsUI::BlinkWantedTimer() {
    const float end = Time::Now() + 3;
    for (bool on = false; Time::Now() < end; on = !on) {
        Enable(on, wantedTimeText);
        co_await Seconds(WantedPause);
    }
    Enable(true, wantedTimeText);
}

// Money of a robbery

void StatsUI::WriteHeistMoney(int amount) {
    if (!heistMoneyText) return;
    const std::string digits = std::to_string(amount);
    heistMoneyText->SetText("$" + digits);
    heistMoneyText->color = GameColors::Instance->heistMoneyColor();
    // The panel grows by 10.2 for each character after the first: 500 has three digits and gets 2
    // * 10.2 + 105 = 125.4.
    heistMoney->Get<UiRect>()->SetSizeDelta({static_cast<float>(digits.size() - 1) * 10.2f + 105, 64});
}

void StatsUI::ShowHeistMoney() {
    if (heistMoneyAmount == 0) return;
    Enable(true, heistMoney);
    // While blinking runs, its routine decides when the text is seen.
    if (!heistMoneyBlinkRoutine) Enable(true, heistMoneyText);
}

void StatsUI::HideHeistMoney() {
    Enable(false, heistMoney, heistMoneyText);
    Stop(heistMoneyBlinkRoutine);
}

void StatsUI::AnnounceHeistMoney(bool animate) {
    // Read before `ShowHeistMoney`, which may turn the text on. Text that was hidden begins the
    // blinking with off, text that was visible with on.
    const bool visible = heistMoneyText && heistMoneyText->IsEnabled();
    ShowHeistMoney();
    if (!animate) return;
    Stop(heistMoneyBlinkRoutine);
    Start(heistMoneyBlinkRoutine, BlinkHeistMoney(visible));
}

Routine StatsUI::BlinkHeistMoney(bool visible) {
    // Eight steps of a quarter second make two seconds. Hiding the panel ends the loop early, and
    // the last line then matches the text to the panel.
    for (int step = 0; step < 8 && heistMoney->IsEnabled(); ++step, visible = !visible) {
        heistMoneyText->SetEnabled(visible);
        co_await Seconds(MoneyPause);
    }
    heistMoneyText->SetEnabled(heistMoney->IsEnabled());
}

void StatsUI::SetHeistMoney(int amount, bool animate) {
    WriteHeistMoney(amount);
    // Needs the old amount, so it stands before the assignment. Money that was held but hidden
    // stays hidden; its text is already updated for the next showing.
    const bool free = player::Lives() && (heistMoneyAmount == 0 || (heistMoney && heistMoney->IsEnabled()));
    heistMoneyAmount = amount;
    if (amount == 0) {
        HideHeistMoney();
        heistMoneySum = 0;
    } else if (amount > 0 && free) {
        AnnounceHeistMoney(animate);
    }
}

void StatsUI::GiveHeistMoney(int amount, bool animate) {
    // Taken before the addition for the same reason: a first sum, coming from zero, does not count
    // as hidden. Adding 200 to 300 writes 500, whether or not it is announced.
    const bool hidden = heistMoneyAmount != 0 && heistMoney && !heistMoney->IsEnabled();
    heistMoneyAmount += amount;
    WriteHeistMoney(heistMoneyAmount);
    if (player::Lives() && !hidden) AnnounceHeistMoney(animate);
}

int StatsUI::GetAndResetHeistMoneySum() { return std::exchange(heistMoneySum, 0); }

void StatsUI::ClearHeistMoney() {
    // Unlike `SetHeistMoney(0, ...)`, this leaves `heistMoneySum` as it is.
    heistMoneyAmount = 0;
    HideHeistMoney();
}

}
