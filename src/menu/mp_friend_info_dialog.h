/*
 * Declares a dialog shared by friends and clan members, driven by a row and, if known, the row of
 * the server played on. The caller shows it with a row, moves between panels with ShowPanel, and
 * reads back the chosen rank or kick reason. currentPanel and clanOptions hold its state between
 * these calls until Hide(true) resets them.
 */
#pragma once

#include "engine/ui.h"
#include "menu/menu_request.h"

namespace game {

class ClanMemberRow;
class FriendRowInfo;
class MenuButton;
class ServerRowInfo;

/// Tells about a friend or a clan member, and offers what can be done with him.
class MPFriendInfoDialog : public RequestPanel {
public:
    // The order counts: the values index the list in PanelOf, and HeightOf treats everything from
    // Promote on as a form.
    enum Panel : int { Info, Unfriend, Block, Promote, Demote, Kick, PanelCount };
    // Separate bits, so they add up: 5 means promote and kick, but not demote.
    enum ClanOption : int { CanPromote = 1, CanDemote = 2, CanKick = 4 };

    struct MainButtons {
        Ref<MenuButton> unfriend, block, clanOptions, promote, demote, kick, backButton;
    };
    struct Panels {
        Ref<SceneObject> infoParent, subServerInfo, subLastActive, unfriendConfirm, blockConfirm, promoteConfirm,
            demoteConfirm, kickConfirm;
    };

    // Set with the scene
    Ref<UiRect> mainRect;
    Ref<Label> nameAndStatus;
    MainButtons mainButtons;
    Panels panels;
    Ref<Label> messageText, serverInfoText, lastActiveText;
    Ref<Dropdown> promoteRanks, demoteRanks;
    Ref<TextInput> kickReason;

    // Stays unchanged while a message covers the panel.
    int currentPanel = Info;
    int clanOptions = 0; // what may be done with the member shown

    void Show();
    void Show(const FriendRowInfo &row, const ServerRowInfo *server);
    void Show(const ClanMemberRow &row, const ServerRowInfo *server);
    void Hide(bool reset);
    void UpdateInfo(const FriendRowInfo &row, const ServerRowInfo *server);
    void UpdateInfo(const ClanMemberRow &row, const ServerRowInfo *server);
    void ShowPanel(int panel);
    void HidePanel(int panel);
    void ShowMessage(const std::string &text) override;
    void HideMessage();
    void SetInteractable(bool on) override;
    void ConfirmationCancel();
    void ShowClanOptions();

    // What was chosen for a clan member; a rank of 0: none
    int GetSelectedPromoteRank(const ClanMemberRow &row) const;
    int GetSelectedDemoteRank(const ClanMemberRow &row) const;
    std::string GetKickReason() const;

private:
    void Tell(const Label &name, const Label &status, bool online, int lastActive, int serverId,
        const ServerRowInfo *server, float leastWidth);
    SceneObject *PanelOf(int panel) const;
    float HeightOf(int panel) const;
    void PrepareClanOptions(const ClanMemberRow &row);
};

}
