#pragma once

#include "core/game.h"
#include "core/web_service.h"

namespace game {

class MenuInputField;
class SingleButton;

/// The online account: its name, sign-in, transfer to another device and deletion.
class MPSettingsPage : public Component {
public:
    // Set with the scene
    Ref<SceneObject> page;
    Ref<MenuInputField> nicknameInput;
    Ref<Label> nicknameMessage;
    Ref<SingleButton> signInButton;
    Ref<Label> signInMessage;
    Ref<Image> signInWarningIcon, settingsButtonWarningIcon; // the second on the online menu's key
    Ref<SingleButton> transferAccountButton;
    Ref<Label> transferAccountMessage;
    Ref<SingleButton> generateCodeButton;
    Ref<SceneObject> generateCodePanel, generateCodeLoading;
    Ref<Label> generateCodeResultCodeText;
    Ref<SingleButton> useOtherCodeButton;
    Ref<SceneObject> useOtherCodePanel;
    Ref<MenuInputField> useOtherCodeInput;
    Ref<SingleButton> useOtherCodeProceedButton;
    Ref<SceneObject> transferAccountConfirmDialog, useOtherCodeProceedLoading;
    Ref<SingleButton> deleteAccountButton;
    Ref<Label> deleteAccountMessage;
    Ref<SceneObject> deleteAccountConfirmDialog, deleteAccountLoading;

    int nameSaveAttempts = 0;
    float nameSaveLockTime = 0; // game clock; 0: not locked
    // What goes on when this page is gone. While an account is signed in, transferred or deleted, the menu waits
    static inline RoutineHandle accountRoutine, nameRoutine;

    void Show();
    void Hide();
    void UpdateSettingsPage();

    void SaveMultiplayerName();
    void SignInButtonPressed();

    // A code made on one device brings the account to another
    void ShowTransferAccountOptions();
    void GenerateTransferCode();
    void ShowUseOtherCodePanel();
    void ValidateUseOtherCode();
    void UseOtherProceedButtonPressed();
    void CancelAccountTransfer();
    void ConfirmAccountTransfer();

    void ShowAccountDeleteConfirmDialog();
    void CancelAccountDelete();
    void ConfirmAccountDelete();

private:
    void UpdateName();
    void UpdateSignIn();
    void UpdateTransfer();
    void UpdateDeletion();
    void ShowQuestion(SceneObject &dialog, bool on);
    Routine AwaitAccount();
    RoutineHandle waiting;
    static Routine SignInOrOut(Ref<MPSettingsPage> page);
    void OnAccountReplaced(); // by another, or by a new one
    static Ref<MPSettingsPage> Current(const Ref<MPSettingsPage> &asked);
    static Routine SaveNameRequest(Ref<MPSettingsPage> page, std::string name);
    std::string nameShown; // what the field said before he typed
    RoutineHandle codeRoutine;
    Routine GenerateTransferCodeRequest();
    using Teller = void (MPSettingsPage::*)(const ServiceAnswer &answer);
    static Routine ReplaceAccount(Ref<MPSettingsPage> page, WebAnswer request, Teller tell);
    void TellOfTransfer(const ServiceAnswer &answer);
    void TellOfDeletion(const ServiceAnswer &answer);
};

}
