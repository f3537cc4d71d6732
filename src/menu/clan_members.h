#pragma once

#include "menu/clan_stats_row.h"

namespace game {

class MPMainMenu;

/// One member in the lists of the clan page.
class ClanMemberRow : public ClanStatsRow {
public:
    // Set with the scene
    Ref<Label> memberName, memberRank, memberStatus;
    Ref<SceneObject> infoButton, leaveButton;

    int memberId = 0, memberCurrentServer = 0;
    int memberLastActive = 0; // second of the game clock

    void UpdateMemberInfo(
        int id, const std::string &name, const std::string &tag, const std::string &color, const std::string &rankName);
    void UpdateActiveStatus(int secondsSinceActive, int server); // of other members of the own clan
    bool IsOnline() const;
    void InfoButtonPressed();
    void LeaveButtonPressed();
};

/// What the player does with members of his clan, and leaving it. The friends' dialog serves them, too.
class ClanMembers : public Component {
public:
    enum Action : int { Promote = 1, Demote, Kick };

    // Set with the scene
    Ref<SceneObject> leaveClanDialog;

    Ref<ClanMemberRow> selectedClanMember; // shown in the friends' dialog
    RoutineHandle clanActionRoutine, leaveClanRoutine;

    void ShowClanMember(ClanMemberRow &row);
    void ShowPromoteConfirmation();
    void ShowDemoteConfirmation();
    void ShowKickConfirmation();
    void ConfirmClanOption(int action);

    void ShowLeaveClanDialog();
    void LeaveClanCancel();
    void LeaveClanConfirm();

private:
    MPMainMenu &Menu() const;
    void AskFirst(int panel);
    Routine ClanMemberAction(int action);
    Routine LeaveClanRequest();
};

}
