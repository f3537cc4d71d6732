#pragma once

#include "menu/clan_stats_row.h"
#include "ui/rows.h"

#include <array>

namespace game {

class MenuButton;
class MPMainMenu;
class ServiceAnswer;

/// One clan among the best.
class ClanRowInfo : public ClanStatsRow {
public:
    // Set with the scene
    Ref<Label> clanName, clanLevel;

    int clanId = 0;

    void SetClanName(int rank, const std::string &tag, const std::string &color, const std::string &name);
    void SetClanLevel(const std::string &score, const std::string &level);
    void InfoButtonPressed();
};

/// The best players and clans, this month and of all time.
class Leaderboards : public Component {
public:
    enum View : int { Players, Clans };
    enum Sort : int { Month, Total };
    enum Type : int { Overall, Cops, Robbers };

    /// One list of players, in two variants.
    struct TopElements {
        Ref<Label> namesText, pointsText, loadingText;
        Ref<Image> button1, button2;
    };
    struct TopClansPanels {
        Ref<SceneObject> main, topClansOverall, topClansCops, topClansRobbers;
        Ref<UiRect> overallContentRect, copsContentRect, robbersContentRect;
    };

    // Set with the scene
    Ref<SceneObject> leaderboardsPage, topPlayersPanel;
    TopClansPanels topClansMonthPanel, topClansTotalPanel;
    TopElements richestTopElements, topRobbersElements, topCopsElements;
    Ref<UiRect> topMainButtons, topClansButtons;
    Ref<MenuButton> topPlayersButton, topClansButton, topClansBackButton, topClansTotalButton, topClansMonthButton,
        topClansOverallButton, topClansCopsButton, topClansRobbersButton;
    Template clanRowInfo;
    Color topSelectedColor{48 / 255.0f, 61 / 255.0f, 91 / 255.0f, 0.5f},
        topUnselectedColor{48 / 255.0f, 48 / 255.0f, 48 / 255.0f, 0.5f};

    int leaderboardView = Players;
    int topClansSort = Month, topClansType = Overall;
    int topCurrentButtons = Players; // the row of keys that slid in last
    int richestTopVariant = 1, robbersTopVariant = 1, copsTopVariant = 1;
    bool topPlayersLoaded = false, topClansLoaded = false;
    std::array<std::string, 2> richestNames, richestValues, topRobbersNames, topRobbersValues, topCopsNames,
        topCopsValues;                         // by variant, a line for each player
    std::array<Rows<ClanRowInfo>, 6> clanRows; // month, then total; each overall, cops, robbers
    RoutineHandle leaderboardRoutine, topButtonsRoutine;

    // What is shown
    void ShowLeaderboard(int view);
    void HideLeaderboardView();
    void ShowTopClansView(int sort, int type);
    void SetTopClansSort(int sort);
    void SetTopClansType(int type);
    void TopClansBackButton();
    void ShowClanInfo(int clanId);

    // Players
    void ChangeRichestTop(int variant);
    void ChangeRobbersTop(int variant);
    void ChangeCopsTop(int variant);
    void RefreshTopPlayers(int which); // 0 all, 1 richest, 2 robbers, 3 cops

private:
    MPMainMenu &Menu() const;
    void Say(const std::string &text);
    TopClansPanels *PanelsOf(int sort);
    void SlideTo(int buttons);
    Routine SlideTopButtons(int show);

    void SayOfPlayers(const std::string &text); // until their lists are there
    Routine LoadLeaderboards();
    void TakePlayers(const ServiceAnswer &answer);
    void TakeClans(std::size_t list, const std::string &text);
};

}
