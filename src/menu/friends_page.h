#pragma once

#include "core/game.h"

namespace game {

class MenuButton;
class MPFriendInfoDialog;
class MPMainMenu;
struct MasterServerAnswer;

/// One friend in the list.
class FriendRowInfo : public Component {
public:
    // Set with the scene
    Ref<UiRect> mainRect;
    Ref<Label> friendName, friendStatus;

    bool used = false;
    bool friendStatusVal = false; // as last shown
    int friendId = 0, friendCurrentServer = 0;
    int friendLastActive = 0;    // second of the game clock
    int lastUpdateTimestamp = 0; // the service's clock
    Ref<MPMainMenu> mpMainMenu;

    void UpdateFriendRowInfo(MPMainMenu &menu, int id, const std::string &name, int secondsSinceActive, int server);
    bool IsOnline() const;
    bool IsOnlineEx(int timestamp) const; // as far as the newest list tells
    void AdjustStatus(bool online);
    void ShowInfo();
};

/// The player's friends.
class FriendsPage : public Component {
public:
    // Set with the scene
    Ref<SceneObject> friendsListPage, friendsListPanel; // the page is shared with the blocked players
    Ref<UiRect> friendsContainer;
    Ref<MenuButton> friendsListSmallButton, blockedListSmallButton;
    Template friendRow;
    Ref<MPFriendInfoDialog> friendInfoDialog;

    std::vector<Ref<FriendRowInfo>> friendRows;
    int friendsCount = -1; // -1 until the first list has come
    Ref<FriendRowInfo> selectedFriend;
    RoutineHandle friendActionRoutine;

    void ShowFriendInfo(FriendRowInfo &row);
    void HideFriendInfo(); // a clan member's, too
    void ConnectToFriendGame();
    void ShowUnfriendConfirmation();
    void ConfirmUnfriend();
    void RemoveFriendRow(); // of the selected one

    // From the list's answer. An optimized one only refreshes friends that are listed already.
    bool TakeSome(const MasterServerAnswer &answer, bool optimized, std::size_t &next); // whether more are left
    void EndTaking(const MasterServerAnswer &answer, bool optimized);

private:
    MPMainMenu &Menu() const;
    void OnFrame() override;
    Routine SendUnfriendRequest();
    std::size_t taken = 0; // rows filled from the present answer
};

}
