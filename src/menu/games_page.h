#pragma once

#include "core/game.h"
#include "engine/ui.h"

#include <array>

namespace game {

class MPCreateGameDialog;
class MPMainMenu;
struct MasterServerAnswer;

/// One game server in a list.
class ServerRowInfo : public Component {
public:
    // Set with the scene
    Ref<UiRect> mainRect;
    std::array<Ref<Image>, 3> serverIcons; // public, clans only, private
    Ref<Label> serverName, serverPlayers, serverMode, serverPing;
    Ref<SceneObject> pingLoading;
    Ref<Image> serverLockedImage;
    Ref<UiGroup> joinButton;

    bool used = false;
    int serverId = 0, serverVpsId = 0; // and its region's
    bool privateServer = false, clansOnlyServer = false;
    std::string serverAddress;
    int serverPort = 0, serverPlayersOnline = 0, serverMaxPlayers = 0;
    int recommendedScore = 0;
    bool serverLocked = false; // asks for a password
    std::array<int, 6> transportSettings{};

    bool IsFull() const { return serverPlayersOnline == serverMaxPlayers; }
    void UpdateServerRowInfo(int id, int region, const std::string &name, const std::string &online,
        const std::string &most, const std::string &mode, const std::string &address, int port, bool isPrivate,
        bool locked, bool clansOnly);
    void UpdateClanAvailability();
    void UpdatePing();
    void CopyServerInfo(ServerRowInfo &target) const; // not its score
    void Unused();
    void ConnectToServer();

private:
    void ShowKind();
};

/// On the way into a game, an object of the routine that leads there. When that ends, the loading screen goes, unless
/// there is a connection that carries on.
class WayIntoGame {
public:
    WayIntoGame() = default;
    ~WayIntoGame();
    WayIntoGame(const WayIntoGame &) = delete;
    WayIntoGame &operator=(const WayIntoGame &) = delete;
};

/// The online menu's first page: recommended, public, private and clans' games, and every way to join one.
class GamesPage : public Component {
public:
    enum Tab : int { Recommended, Public, Private, ClansOnly, TabCount };
    struct GamesPanelInfo {
        Ref<UiRect> listPanel, listContainer;
        Ref<Image> listButton;
    };
    struct GamePasswordPanel {
        Ref<SceneObject> panel;
        Ref<TextInput> passwordInput;
        Ref<Image> passwordInputImage;
    };

    // Set with the scene
    Ref<SceneObject> gamesListPage;
    GamesPanelInfo recommendedGamesPanel, publicGamesPanel, privateGamesPanel, clansOnlyPanel;
    Template serverRow;
    GamePasswordPanel gamePasswordPanel;
    Ref<MPCreateGameDialog> mpCreateGameDialog;

    std::vector<Ref<ServerRowInfo>> serverRows, recommendedRows; // the latter are copies
    int currentGamesTab = Recommended;
    int recommendedGamesCount = 0, publicGamesCount = 0, privateGamesCount = 0, clansOnlyGamesCount = 0;

    void ShowGamesList(int tab);
    void HideGamesList();
    bool AnyListed() const;
    void ListRecommendedServers(bool onlyWhenEmpty);
    void UpdateServersPing(int region);
    ServerRowInfo *FindPrivateServer(int serverId) const; // any listed server of that number

    // From the list's answer
    void BeginFilling();                               // the next lists scroll past their full games
    bool TakeSome(const MasterServerAnswer &answer, std::size_t &next); // whether more are left
    void EndTaking(const MasterServerAnswer &answer);
    void UpdateClansOnly();

    // Joining: games_page_joining.cpp
    void QuickConnectPressed();
    void ShowGamePasswordPanel(int serverId);
    void HideGamePasswordPanel();
    void ConnectToGamePassword();
    void ShowCreateGameDialog();
    void HideCreateGameDialog();
    RoutineHandle quickConnectRoutine;
    int passwordServerId = 0; // 0: the panel is closed

private:
    struct Recommendation {
        ServerRowInfo *server;
        int score;
    };
    void OnCreated() override;
    void OnFrame() override;
    MPMainMenu &Menu() const;
    GamesPanelInfo &PanelOf(int tab);
    int &CountOf(int tab);
    void ScrollPast(int tab, float jump);

    std::vector<Recommendation> Recommend(int &freeSeats);
    static void Trim(std::vector<Recommendation> &list, int freeSeats);
    void ShowRecommended(const std::vector<Recommendation> &list);

    Routine QuickConnectRoutine();
    ServerRowInfo *ChooseServer(bool recommended, const std::vector<int> &tried) const;
    void EnableQuickJoin(bool on);
    bool ComesFromSomebody() const;

    bool firstGamesListFill = true, firstRecommendedFill = true;
    std::array<float, TabCount> firstJump{};
};

}
