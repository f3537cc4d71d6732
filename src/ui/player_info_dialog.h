#pragma once

#include "core/game.h"
#include "ui/known_player.h"

namespace engine {
class Dropdown;
class TextInput;
}

namespace game {

class ClanInfo;
class SingleButton;
struct ClanMember;

/// Who a player on the server is, and what one can do with him.
class PlayerInfoDialog : public Component {
public:
    struct MainButtons {
        Ref<SceneObject> panel;
        Ref<SingleButton> chaseButton, pmButton, friendButton, clanButton, blockButton, reportButton;
    };
    struct ClanMemberOptions {
        Ref<SceneObject> panel;
        Ref<SingleButton> promoteButton, demoteButton, kickButton;
        Ref<SceneObject> promotePanel, demotePanel, kickPanel;
        Ref<Dropdown> promoteRanks, demoteRanks;
        Ref<TextInput> kickReason;
        Ref<Label> messageText;
        Ref<SingleButton> backButton;
    };
    enum ClanOption : int { Promote = 1, Demote = 2, Kick = 4 }; // bits; the sub-panels are numbered 1, 2, 3

    // Set with the scene
    Ref<UiRect> dialogRect;
    Ref<Label> playerNameText, playerInfoText;
    MainButtons mainButtons;
    ClanMemberOptions clanOptions;

    bool active = false;
    int player = 0;
    int panelMode = 0;        // 1: what one may do with a member of the clan
    int clanOptionsPanel = 0; // 0 choice, 1 promotion, 2 demotion, 3 kick
    int clanOptionFlags = 0;
    int clanButtonAction = 0; // -1 invites, above 0 opens the options
    bool waitingClanResponse = false;
    bool rankSelectionChanged = false;

    void Show(int player);
    void Hide(int next); // see `PlayersDialogs::Next`
    void UpdateInfo(int player);

    // Buttons
    void ChaseButtonPressed();
    void PMButtonPressed();
    void AddFriendPressed();
    void ClanButtonPressed();
    void BlockButtonPressed();
    void ReportButtonPressed();
    void ShowClanOptionsPanel(int panel);
    void ClanOptionsConfirmButton(int action); // 1 promotes, 2 demotes, 3 kicks
    void ClanOptionsCancelButton();
    void ClanOptionsBackButton();
    void OnClanOptionsValueChanged() { rankSelectionChanged = true; }
    void ClanOptionsResponseReceived(bool success);

private:
    void OnDisabled() override { active = false; }
    bool IsOther() const; // somebody else, and still the one whom the dialog was opened for
    bool IsReachable() const;
    int Relation() const;
    ClanMember *Member() const;
    void UpdateButtons();
    void UpdateClanButton();
    bool OfferClan(SingleButton &button); // whether there is something to offer
    void LayOut();
    void UpdateClanOptions(ClanInfo &clan);
    void PlaceClanOptions();
    void SetClanOptionsUsable(bool on);
    int GetSelectedPromoteRank(ClanInfo &clan) const;
    int GetSelectedDemoteRank(ClanInfo &clan) const;
    std::string GetKickReason() const;

    KnownPlayer known;
};

}
