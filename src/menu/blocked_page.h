#pragma once

#include "menu/menu_request.h"

namespace game {

class MPMainMenu;

/// One blocked player in the list.
class BlockedRowInfo : public RequestPanel {
public:
    struct ConfirmPanelUI {
        bool used = false; // open
        Ref<SceneObject> confirmPanel, confirmButton, cancelButton;
        Ref<Label> confirmMessage;
    };

    // Set with the scene
    Ref<UiRect> mainRect;
    Ref<Label> blockedName;
    Ref<SceneObject> unblockButton;
    ConfirmPanelUI confirmPanelUI;

    bool used = false;
    int blockedId = 0, blockType = 0;
    Ref<MPMainMenu> mpMainMenu;

    void ShowMessage(const std::string &text) override;
    void SetInteractable(bool on) override;
};

/// The players whom this one has blocked.
class BlockedPage : public Component {
public:
    // Set with the scene
    Ref<SceneObject> blockedListPanel;
    Ref<UiRect> blockedContainer;
    Template blockedRow;

    std::vector<Ref<BlockedRowInfo>> blockedRows;
    int blockedCount = -1; // -1 until the first list has come
    int firstVisibleBlockedRow = 0, lastVisibleBlockedRow = 0;
    Ref<BlockedRowInfo> selectedBlockedRow;
    RoutineHandle blockActionRoutine;
};

}
