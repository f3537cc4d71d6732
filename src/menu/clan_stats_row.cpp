/*
 * Writes the deeds of both sides into one row and lays the row out for the sides that count.
 * SetFocusTeam decides what is visible and how high the row is; the two setters only replace
 * texts, even on a hidden side, so neither has to come first.
 */
#include "menu/clan_stats_row.h"

#include "core/game_controller.h"
#include "engine/ui.h"

namespace game {

namespace {

std::string TextOf(const ClanStatsRow::Deeds &month, const ClanStatsRow::Deeds &total) {
    const auto money = [](int dollars) { return GameController::ShortMoney(dollars, -1); };
    return fmt::format("<size=11><color=#999999>month<pos=50%>total</color></size>\n"
                       "<sprite=6>{}<pos=15.7%><sprite=7>{}<pos=33%><sprite=4>{}"
                       "<pos=50%><sprite=6>{}<pos=66.7%><sprite=7>{}<pos=85.5%><sprite=4>{}",
        month.kills, money(month.money), month.trophies, total.kills, money(total.money), total.trophies);
}

}

float ClanStatsRow::SetFocusTeam(int focusTeam) {
    constexpr float First = -63, Second = -93, OneSide = 90, BothSides = 120;
    if (focusTeam < 0 || focusTeam > 2) return 0;
    // 1 leaves only the robbers, 2 only the cops and 0 both. Cops alone move up from -93 to -63,
    // and the row is 90 high instead of 120.
    const bool robbers = focusTeam != 2, cops = focusTeam != 1;
    const auto place = [](UiRect &rect, bool shown, float y) {
        rect.Object().SetActive(shown);
        if (shown) rect.SetAnchoredPosition({rect.AnchoredPosition().x, y});
    };
    place(*robberStatsRect, robbers, First);
    place(*copStatsRect, cops, robbers ? Second : First);
    const float height = robbers && cops ? BothSides : OneSide;
    mainRect->SetHeight(height);
    return height;
}

void ClanStatsRow::SetRobberStats(const Deeds &month, const Deeds &total) {
    robberStats->SetText(TextOf(month, total));
}
void ClanStatsRow::SetCopStats(const Deeds &month, const Deeds &total) { copStats->SetText(TextOf(month, total)); }

}
