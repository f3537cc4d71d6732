#pragma once

#include "core/game.h"

namespace game {

class ClanInfo;

/// What everybody may know of a clan whose members play on this server.
class ClanInfoDialog : public Component {
public:
    // Set with the scene
    Ref<UiRect> dialogRect, contentRect;
    Ref<SceneObject> loading;
    Ref<Image> loadingError;
    Ref<Label> nameAndTagText, mottoText, clanStatsText;
    Ref<UiRect> clanDescriptionRect;
    Ref<Label> clanDescriptionText;
    Ref<UiRect> teamStatsRect, robberStatsRect, copStatsRect;
    Ref<Label> robberStatsText, copStatsText;
    Ref<UiRect> leaveButton;

    bool active = false;
    int lastClanId = 0;

    void Show(int clanId); // 0: the same once more, as it is now
    void Hide(bool close); // without `close`: its parts only
    void LeaveButtonPressed();
    void OnDialogConfirm();
    void OnDialogCancel();

private:
    void OnDisabled() override { active = false; }
    void LayOut(const ClanInfo &clan);
    void ShowTeams(const ClanInfo &clan);
};

}
