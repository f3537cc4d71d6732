#pragma once

#include "core/game.h"

namespace game {

/// One member in the lists of the clan page.
class ClanMemberRow : public Component {
public:
    // Set with the scene
    Ref<UiRect> mainRect;
    Ref<Label> memberName, memberRank, memberStatus;

    int memberId = 0, memberCurrentServer = 0;
    int memberLastActive = 0; // second of the game clock

    bool IsOnline() const;
};

/// What the player does with members of his clan, and leaving it.
class ClanMembers : public Component {
public:
    // Set with the scene
    Ref<SceneObject> leaveClanDialog;

    Ref<ClanMemberRow> selectedClanMember; // shown in the friends' dialog
    RoutineHandle clanActionRoutine, leaveClanRoutine;

    void ShowClanMember(ClanMemberRow &row);

    // Keys of the friends' dialog
    enum Action : int { Promote = 1, Demote, Kick };
    void ShowPromoteConfirmation();
    void ShowDemoteConfirmation();
    void ShowKickConfirmation();
    void ConfirmClanOption(int action);
};

}
