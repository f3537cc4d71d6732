/*
 * Declares the status display together with the state that outlives its hiding. Wanted level and
 * robbery amount stay set while the parts are off, so showing them again needs no new data. The
 * robbery sum is a separate tally that is read and emptied in one call.
 */
#pragma once

#include "core/game.h"

namespace game {

/// Health, armour, money, wanted stars and robbery money.
class StatsUI : public Component {
public:
    static inline Ref<StatsUI> Instance;

    Ref<Image> healthUI, armourUI;
    Ref<Label> playerMoney;
    Ref<Image> wantedStats, wantedStars, wantedStars2;
    Ref<Label> wantedTimeText;
    Ref<Image> heistMoney;
    Ref<Label> heistMoneyText;
    Ref<Image> objectiveTimer;
    Ref<Label> objectiveTimerText;
    // Wanted stats, their blinking and the armour bar come on only while this is true.
    bool statsShown = false;
    float shownHealth = 0, shownArmour = 0;
    int shownWantedLevel = 0, heistMoneyAmount = 0, heistMoneySum = 0;
    // A set handle also tells other methods to leave the blinking or pulsing part alone.
    RoutineHandle wantedBlinkRoutine, heistMoneyBlinkRoutine, drugsRoutine;

    void ShowStats();
    void HideStats();
    void ShowWantedStats(int kind);
    void HideWantedStats();
    void SetWantedLevel(int level);
    void UpdateWantedLevel(float percent);
    void ClearWantedLevel(bool animate);
    void ShowWantedTimer(int seconds);
    void UpdateWantedTimer(int seconds);
    void AnimateDrugsEffect();
    void ShowHeistMoney();
    void HideHeistMoney();
    int GetHeistMoney() const { return heistMoneyAmount; }
    void SetHeistMoney(int amount, bool animate);
    void GiveHeistMoney(int amount, bool animate);
    void SumHeistMoney(int amount) {
        constexpr int Most = 1'000'000'000;
        // Both terms stay within a billion either way, so their sum fits a 32-bit int before the
        // outer clamp. 900 million plus 300 million ends at one billion.
        heistMoneySum = std::clamp(heistMoneySum + std::clamp(amount, -Most, Most), -Most, Most);
    }
    int GetAndResetHeistMoneySum();
    void ClearHeistMoney();

private:
    void OnCreated() override;
    void OnStart() override;
    void UpdateHealthBars();
    Routine DrugsEffectRoutine();
    void Blink(Routine routine);
    Routine BlinkWantedStars();
    Routine BlinkClearedStars();
    Routine BlinkWantedTimer();
    void WriteHeistMoney(int amount);
    void AnnounceHeistMoney(bool animate);
    Routine BlinkHeistMoney(bool visible);
};

}
