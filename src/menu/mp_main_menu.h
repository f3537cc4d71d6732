#pragma once

#include "core/game.h"

namespace game {

class BlockedPage;
class ClanInfo;
class ClanMembers;
class FriendsPage;
class GamesPage;
class Leaderboards;
class MainMenuClanPage;
class MenuButton;
class MenuRequest;
class MPSettingsPage;
struct MasterServerAnswer;
class StatsPage;

/// The online part of the menu: its pages, the keys that open them, a line of text, and the list of games, friends and
/// clan mates that is asked for again and again. What the pages do stands in components beside this one, so that their
/// routines outlive a page that is left. What changes something runs on the player's data, and outlives the menu, too.
class MPMainMenu : public Component {
public:
    static inline Ref<MPMainMenu> Instance;

    static constexpr Color SomebodyOnline{57 / 255.0f, 130 / 255.0f, 42 / 255.0f, 150 / 255.0f},
        NobodyOnline{171 / 255.0f, 171 / 255.0f, 171 / 255.0f, 64 / 255.0f};

    enum Page : int { OfGames, OfLeaderboards, OfSettings, OfMyStats, OfFriends, OfBlocked, OfClan };

    /// A twin of a label takes a new text first; once its width is known, the visible one and its key follow.
    struct ClanButtonInfo {
        Ref<MenuButton> button;
        Ref<Label> nameText, nameDemoText, defaultText;
        Ref<Image> badgeImage;
        Ref<Label> badgeText;
        Ref<UiRect> notsRect;
        Ref<Label> notsText, notsDemoText;
        Ref<SceneObject> loading;
    };
    struct StatsButtonInfo {
        Ref<MenuButton> button;
        Ref<Label> nameText, nameDemoText;
        Ref<SceneObject> loading;
    };
    struct MainButtons {
        Ref<MenuButton> gamesList, friends, leaderboards, settings;
        ClanButtonInfo clan;
        StatsButtonInfo myStats;
        Ref<MenuButton> quickJoin;
        Ref<Component> quickJoinShiny;

        std::vector<Ref<MenuButton>> All() const; // but the way back
    };

    // Set with the scene
    Ref<UiRect> mainCanvasRect;
    Ref<SceneObject> mainPanel; // all but the dialogs
    MainButtons mainButtons;
    Ref<Label> totalPlayersOnline, messageText;
    Ref<SceneObject> updateButton;
    Ref<SceneObject> friendsLoading;
    Ref<Image> friendsOnlineBadge;
    Ref<Label> friendsOnlineText;

    // Components of the same object, so that what they ask for goes on when they are left
    Ref<GamesPage> games;
    Ref<FriendsPage> friends;
    Ref<BlockedPage> blocked;
    Ref<StatsPage> stats;
    Ref<Leaderboards> leaderboards;
    Ref<ClanMembers> clanMembers;
    Ref<MainMenuClanPage> clanPage;
    Ref<MPSettingsPage> settingsPage;

    int currentPage = OfGames;
    void ShowPage(int page);
    void HideCurrentPage();
    void ShowMessage(const std::string &text, bool showUpdate);
    void HideMessage();
    void LayoutMainButtons();
    void OpenUpdatePage();
    void ShowLoggedOut(const std::string &why);
    void OnAccountChange(); // after a sign-in, a transfer or a deletion
    void ShowFriendsOnline(std::ptrdiff_t online);

    // Changes of the own clan that are not loaded yet; below 0: the player was removed from it
    int clanUpdatesCount = 0;
    int oldClanUpdatesCount = 0;  // shown on its key
    void TakeClanNews(int count); // that the service has told

    static constexpr float Never = -999999;
    // The list, asked for every fifteen seconds or so. Other requests of the menu wait until it rests: see MenuRequest
    bool PauseMasterServer(bool force); // whether it rests now; by force: as soon as its answer has been read
    void ResumeMasterServer();
    void RestartMasterServer(); // for a fresh list as soon as possible
    RoutineHandle masterServerRoutine;
    float masterServerInterval = 15;                                    // seconds
    float lastMasterServerRequest = Never, lastFullFriendsList = Never; // game clock
    bool masterServerIdle = false;                                      // between two requests
    bool masterServerPauseRequested = false;
    const MenuRequest *request = nullptr; // of a page: the list rests meanwhile

    // Of every list
    float rowHeight = 40;
    int visibleRows = 0;

    static std::string TimeToString(int seconds); // "2 minutes ago"

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;
    Routine AwaitLogin();
    MenuButton *KeyOf(int page) const;
    void HidePage();
    void ShowFriendsPage(bool ofFriends);

    // Keys on the right, laid edge to edge
    void LayoutStatsButton();
    void LayoutClanButton();
    void ShowClan(const ClanInfo &clan);
    void ShowNoClan();
    void ShowClanUnavailable();
    void UpdateFriendsBadge();
    int mainButtonsLayoutCountdown = 0; // frames
    RoutineHandle loginRoutine;

    // The list: mp_main_menu_list.cpp
    Routine MasterServerRoutine();
    Routine RestartMasterServerRoutine();
    void MeasureLists();
    void TakeSeasons(const MasterServerAnswer &answer);
    void CountFriends(const MasterServerAnswer &answer, bool optimizedFriends);
    void TakeClan(const MasterServerAnswer &answer);
    void TakeMembersOnline(ClanInfo &own, const MasterServerAnswer &answer);
    void ComplainAboutServers();
    int lastListTime = 0; // the service's clock, seconds
    RoutineHandle restartRoutine;
};

}
