#pragma once

#include "core/game.h"
#include "engine/ui.h"

#include <array>

namespace game {

class MPCreateGameDialog;
class MPMainMenu;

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

    void ConnectToServer();
};

/// The online menu's first page: recommended, public, private and clans' games, and every way to join one.
class GamesPage : public Component {
public:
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

    std::vector<Ref<ServerRowInfo>> serverRows, recommendedRows;
    int currentGamesTab = 0;

    void ShowGamesList(int tab);
    void HideGamesList();
    void ListRecommendedServers(bool onlyWhenEmpty);
    void UpdateServersPing(int region);
    ServerRowInfo *FindPrivateServer(int serverId) const; // any listed server of that number

    void QuickConnectPressed();
    void ShowGamePasswordPanel(int serverId);
    void HideGamePasswordPanel();
    void ConnectToGamePassword();
    void ShowCreateGameDialog();
    void HideCreateGameDialog();
};

}
