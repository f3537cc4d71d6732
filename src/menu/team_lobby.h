#pragma once

#include "core/game.h"

#include <array>

namespace game {

class LobbyPlayerInfoRow;
class MenuButton;
class MPPlayerData;

/// Where players of an online game choose side and character, before they enter the city and whenever they change
/// sides.
class TeamLobby : public Component {
public:
    struct joinButtonInfo {
        Ref<Image> image;
        Ref<Button> button;
        Ref<Label> text;
    };
    struct myLobbyStats {
        Ref<Label> money, level;
    };

    // Set with the scene
    Ref<SceneObject> _Camera; // hangs on the stage, from which its poses are measured
    Ref<UiRect> exitToMainMenu, teamSelect, characterSelect;
    Ref<Canvas> loadingUI;
    myLobbyStats myRobberStats, myCopStats;
    Ref<UiRect> robbersListContainer, copsListContainer;
    Template playerRow;
    joinButtonInfo robbersJoinButton, copsJoinButton;
    std::vector<Ref<MenuButton>> selectionButtons;
    Ref<SceneObject> robberSelectionPos, copSelectionPos;

    std::vector<Ref<LobbyPlayerInfoRow>> robberRows, copRows;
    std::vector<Ref<CharacterInfo>> selectionCharacters; // one's own, then the ready-made ones; none until needed
    int currentCharacter = 0;
    bool awaitingTeamConfirmation = false;

    void UpdatePlayersLists();
    void OnTeamSelected(int team);
    void TeamConfirmation(int team);     // as the server has it; -1 none
    void ChangeCharacter(int direction); // -1 previous, 1 next
    void RequestSpawn();
    void ExitToMainMenu();

private:
    struct CameraPose {
        Vec3 position, angles;
    };
    struct TeamView {
        CameraPose start, end;
    };
    static const CameraPose JoinPanelPose;
    static const std::array<TeamView, 2> CarouselPoses;

    void OnStart() override;
    void OnDisabled() override;

    // Choosing a side
    Routine Open();
    void ShowTeamSelect();
    void ShowStats(const myLobbyStats &labels, Team team) const;
    void ShowPlayers(Team team);
    void ShowJoinButton(const joinButtonInfo &key, Team team, int available) const;
    Routine AwaitConfirmation();
    Routine PopInTeamSelect();
    Routine PopOutTeamSelect();
    void ShowExitButton();
    Routine SlideInExitButton();

    // Choosing a character
    int CharacterCount(int team) const;
    std::string GetCharacterData(int entry, int team) const;
    int Neighbour(int entry, int direction) const; // round in a circle
    Routine SetupCharacterSelect();
    void CreateCharacter(int entry);
    void ShowCurrentCharacter(bool on);
    bool IsDressed(int entry) const;
    Routine FlyCameraToCharacters();
    Routine PreloadCharacter(int entry);

    void Look(const CameraPose &pose);
    void ShowLoading(bool on);
    RoutineHandle panelRoutine, characterRoutine, confirmationRoutine;
};

/// A player's line in the lobby.
class LobbyPlayerInfoRow : public Component {
public:
    Ref<UiRect> mainRect;
    Ref<Label> nameText, levelText;

    void UpdateInfo(const MPPlayerData &player);
};

}
