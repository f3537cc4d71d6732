/*
 * Declares the component that owns the game's dialogs, the records of widgets it fills in, and a
 * helper that fits panels to the screen. Dialogs are opened and closed through matching Show and
 * Hide methods, which all report to the same two private methods, so a new dialog should do so
 * too. The small dialog passes its answers on through events that last for one question.
 */
#pragma once

#include "core/game.h"

#include <set>

namespace game {

class CharactersDialog;
class RewardsDialog;
class SingleButton;

struct SmallDialog {
    // The first flag guards against closing twice and against asking over an open question.
    bool active = false, allowClose = false;
    Ref<UiRect> dialogRect;
    Ref<Label> titleText, infoText;
    // Either the pair or the big button is shown, or none of them.
    Ref<SingleButton> button1, button2, bigButton;
    Ref<SceneObject> closeButton;
};

struct CopHeistDialog {
    Ref<SceneObject> dialog;
    Ref<Label> titleText, infoText;
    // The two rows lie over each other: the clear one shows the difficulty and the other what has
    // been earned.
    Ref<Image> starsClear, stars;
    Ref<Label> countdownText;
};

/// Opens and closes the game's dialogs.
class DialogsUI : public Component {
public:
    static inline Ref<DialogsUI> Instance;

    // The first holds the hide methods of open dialogs. The other three are emptied whenever the
    // small dialog is shown or hidden, so handlers do not outlive their question.
    Event<> HideAllDialogsEvent, SmallDialogConfirmEvent, SmallDialogCancelEvent, SmallDialogCloseEvent;
    Ref<Canvas> dialogsCanvas;
    Ref<Camera> defaultUICamera;
    // Holds addresses used purely as keys; they are never followed.
    std::set<const void *> openDialogs;
    Ref<SceneObject> robberHeistDialog, houseHeistDialog;
    Ref<CharactersDialog> charactersDialog;
    Ref<SceneObject> halloweenMansionDialog;
    CopHeistDialog copHeistDialog;
    // Set while a heist can be started, and cleared once the start has been sent.
    Ref<SceneObject> copHeistOwner;
    SmallDialog smallDialog;
    // Only ever grows; a change during a press means that another question was opened.
    int smallDialogsShown = 0;
    Ref<RewardsDialog> rewardsDialog;

    void HideAllDialogs();

    // The small dialog: show it first, then add the handlers
    void ShowSmallDialog(const std::string &title, const std::string &info, const std::string &button1Text,
        const std::string &button2Text, const std::vector<std::string> &buttonColors, bool allowClose);
    // The short forms differ in their arguments: three texts mean no info and no closing, while
    // four texts need the flag as well.
    void ShowSmallDialog(const std::string &title, const std::string &button1Text, const std::string &button2Text);
    void ShowSmallDialog(const std::string &title, const std::string &info, const std::string &button1Text,
        const std::string &button2Text, bool allowClose);
    void HideSmallDialog();
    // Takes 1 for confirm, 2 for cancel, 3 for the big button, which also confirms, and 4 for
    // close; other numbers run no handler but still close the box.
    void SmallDialogButtonPressed(int button);

    void AskInsteadOfMap(); // before a question that the map's keys open
    void ShowExitHome();
    void HideExitHome();
    void ExitToMainMenu();
    void ShowChangeTeam();
    void HideChangeTeam();
    void ChangeTeam();

    void ShowCopHeistDialog(SceneObject *owner, Camera *camera, const std::string &title, const std::string &info,
        int difficultyStars, int earnedStars);
    void UpdateCopHeistCountdown(const std::string &text);
    void CopHeistStart();
    void HideCopHeistDialog();
    void ShowRobberHeistDialog();
    void HideRobberHeistDialog();
    // Closes the dialog for a small one; it is not reopened by itself afterwards.
    void TempHideRobberHeistDialog();
    void ShowHouseHeistDialog();
    void HideHouseHeistDialog();
    void TempHideHouseHeistDialog();
    void ShowCharactersDialog();
    void HideCharactersDialog();
    void ShowHalloweenMansionDialog();
    void HideHalloweenMansionDialog();
    void ShowRewardsDialog();
    void HideRewardsDialog();

private:
    void OnCreated() override;
    using Operation = void (DialogsUI::*)();
    // Without a hide method the dialog counts as open but is passed over by HideAllDialogs.
    void DialogOpened(const void *dialog, Operation hide = nullptr);
    void DialogClosed(const void *dialog, Operation hide = nullptr);
    void LayOutSmallDialog(const std::string &title, const std::string &info, const std::string &button1Text,
        const std::string &button2Text, const std::vector<std::string> &buttonColors);
    void ClearSmallDialogEvents();
    void ShowFullScreen(SceneObject *dialog, Operation hide);
    void HideFullScreen(SceneObject *dialog, Operation hide);
    void TempHide(SceneObject *dialog, Operation hide);
    Routine SlideInCopHeistDialog();
};

/// Fits a dialog panel to the screen.
class DialogResponsiveSize : public Component {
public:
    Ref<UiRect> myRect, myCanvasRect;
    // The size the panel was laid out for. The height must not be 0, as the ratio is divided by
    // it.
    float maxWidth = 0, maxHeight = 0;
    // The panel's offsets as they were at the start, from which each fit is worked out.
    Vec2 defLeftBottom{0, 0}, defRightTop{0, 0};

    // Can be called again after the screen's size has changed, once OnStart has stored the
    // offsets.
    void ApplyResponsiveSize();

private:
    void OnSetUp() override;
    void OnStart() override;
};

}
