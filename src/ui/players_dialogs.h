#pragma once

#include "core/game.h"
#include "ui/known_player.h"

namespace game {

class AdminPanel;
class BlockDialog;
class ClanInfoDialog;
class PlayerInfoDialog;
class PlayersListDialog;
class PMChatDialog;
class ReportDialog;

/// What one does with the other players: messages, requests and invitations on both maps, the players list, and the
/// way between the dialogs that open from it.
class PlayersDialogs : public Component {
public:
    static inline Ref<PlayersDialogs> Instance;

    // What waits for an answer: a line below the small map, keys on the big one
    void UpdateMiniNotifications();
    int FriendRequestCount() const;
    int ClanInviteCount() const;
    void ShowFriendRequest();
    void OnFriendRequestDialogAccept();
    void OnFriendRequestDialogReject();
    void OnFriendRequestDialogClose();
    void ShowClanInvite();
    void OnClanInviteDialogAccept();
    void OnClanInviteDialogReject();
    void OnClanInviteDialogClose();
    void ShowRewardsDialog();
    void ShowUnreadPM();

    // The players list and what opens from it
    void ShowPlayersList();
    void HidePlayersList(bool reopenMap);
    void ShowPlayerInfoDialog(int player);
    void ShowPMChatDialog(int player);
    void ShowBlockDialog(int player);
    void ShowReportDialog(int player);
    void ShowClanInfoDialog(int clan);
    void ClanOptionsResponseReceived(int code);
    enum Next : int { AnotherDialog = 0, BackToPlay = 1, PlayersList = 2, PlayerInformation = 3 };
    void PlayersListDialogClosed(int next);
    void ShowAdminPanel();
    void HideAdminPanel(bool reopenMap);

    // Set with the scene
    Ref<SceneObject> playersListButton; // online only, as all keys below
    Ref<Canvas> canvasPlayersList;
    std::vector<Ref<SceneObject>> dialogs; // all that open on it
    Ref<PlayersListDialog> playersListDialog;
    Ref<PlayerInfoDialog> playerInfoDialog;
    Ref<ClanInfoDialog> clanInfoDialog;
    Ref<PMChatDialog> pmChatDialog;
    Ref<BlockDialog> blockDialog;
    Ref<ReportDialog> reportDialog;
    Ref<AdminPanel> adminPanelDialog;
    Ref<SceneObject> bigMapHighRiskLabel;
    Ref<ScrollArea> buttonsScroll;
    Ref<UiRect> buttonsScrollContent;
    Ref<UiRect> newMessagesButton, newFriendsButton, clanInvitesButton, rewardsButton, adminButton;
    Ref<Label> newMessagesButtonText, newFriendsButtonText, clanInvitesButtonText, rewardsButtonText;

    // As they are now
    bool playersListShown = false;
    KnownPlayer pendingRequestPlayer; // whose question is open

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;
    struct Rewards {
        int ready = 0, mark = 0; // the second without those of which he can carry no more
    };
    Rewards CountRewards() const;
    void Ask(const char *title, const std::string &text, void (PlayersDialogs::*accept)(),
        void (PlayersDialogs::*reject)(), void (PlayersDialogs::*close)());
    void OpenLayer();
    void CloseDialogs();
    void UpdatePlayersDialogs();
    void GiveUpWaiting();
    struct Standing {
        int relation = 0; // the last one that waited for nothing
        float since = 0;
    };
    std::vector<Standing> standings; // of the players, by their numbers
    float lastSecondTick = 0, clanActionSince = 0;
};

}
