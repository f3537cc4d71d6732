#pragma once

#include "ui/players_list_row_info.h"
#include "ui/rows.h"

namespace game {

/// Everybody on the server by teams, and their clans.
class PlayersListDialog : public Component {
public:
    // Set with the scene
    Ref<Canvas> myCanvas;
    Ref<UiRect> contentRect;
    Ref<Label> subTitleText;
    Template playerRow; // `PlayersListRowInfo`
    Ref<UiRect> robbersHeader, copsHeader, clansHeader;
    Ref<SceneObject> adminButton; // for administrators

    bool active = false;
    Rows<PlayersListRowInfo> rows;

    void Show();
    void Hide();
    void UpdatePlayersList();

private:
    void OnDisabled() override { active = false; }
    PlayersListRowInfo &AddRow(PlayersListRowInfo::RowSelectAction action, int id);
    void AddTeam(int team, UiRect &header);
    void AddClans();
};

}
