#pragma once

#include "menu/menu_request.h"

namespace game {

class MPMainMenu;
struct MasterServerAnswer;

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
    int blockedId = 0;
    int blockType = 0; // the relation less 10
    Ref<MPMainMenu> mpMainMenu;

    void UpdateBlockedRowInfo(MPMainMenu &menu, const std::string &id, const std::string &relation,
        const std::string &nameThen, const std::string &nameNow);
    void ShowConfirmPanel();
    void HideConfirmPanel(); // not while it is asked for
    void ClosePanel();
    void ConfirmButtonPressed();
    void ConfirmMessage(const std::string &text);

private:
    void ShowMessage(const std::string &text) override { ConfirmMessage(text); }
    void SetInteractable(bool on) override;
};

/// The players whom this one has blocked.
class BlockedPage : public Component {
public:
    enum BlockType : int { Unblock = 0, FromFriends = 40 };

    // Set with the scene
    Ref<SceneObject> blockedListPanel;
    Ref<UiRect> blockedContainer;
    Template blockedRow;

    std::vector<Ref<BlockedRowInfo>> blockedRows;
    int blockedCount = -1; // -1 until the first list has come
    Ref<BlockedRowInfo> selectedBlockedRow;
    RoutineHandle blockActionRoutine;

    // A friend, from his dialog
    void ShowBlockConfirmation();
    void ConfirmBlockPlayer();

    // A row of the list
    bool ShowUnblockConfirm(BlockedRowInfo &row); // whether it may open its question
    void ConfirmUnblockPlayer();
    bool CancelUnblockPlayer();

    void TakeBlocked(const MasterServerAnswer &answer);

private:
    MPMainMenu &Menu() const;
    void OnFrame() override;
    Routine SendBlockPlayerRequest(int blockType);
    void RemoveBlockedRow();
    void AddBlocked(int id, const std::string &name, int blockType);
    BlockedRowInfo &RowAt(std::size_t number, int id);
};

}
