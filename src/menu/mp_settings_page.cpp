/*
 * Runs the settings page of the online account: saving a name, signing in, moving the account by a
 * code and deleting it. Saving the name, signing in, transfer and deletion run as routines on the
 * player's data with static handles, so they finish even if the page goes away; each then looks up
 * the page to report to through Current. While accountRoutine is set, UpdateSettingsPage leaves
 * the sections as they are and holds the menu's keys locked. The routines therefore clear their
 * handle before they touch a page, or it would not be refreshed.
 */
#include "menu/mp_settings_page.h"

#include "core/game_controller.h"
#include "core/name_validator.h"
#include "core/player_data.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/menu_button.h"
#include "menu/menu_input_field.h"
#include "menu/mp_main_menu.h"
#include "ui/key_lock.h"

namespace game {

namespace {

constexpr Color White, Yellow{1, 0.92156863f, 0.015686275f}, Red{1, 0, 0}, Green{0.3f, 0.88f, 0.35f},
    Faded{1, 1, 1, 0.5f}, Wanted{0.03f, 0.44f, 0.21f}, Quiet{0.2f, 0.2f, 0.2f};
constexpr int ShortestName = 3, LongestName = 24, CodeLength = 6, MostSaves = 10;
constexpr float LockSeconds = 60;
constexpr const char *LoginFailed = "Failed log in to multiplayer!\nPlease make sure that your internet connection is "
                                    "working properly or try again later!";
constexpr const char *SignInFirst = "You have to <color=red>Sign In</color> to transfer an account on this device!";

PlayerData &Player() { return *PlayerData::Instance; }
MPMainMenu &Menu() { return *MPMainMenu::Instance; }

// Also switches the label on, which the label of the transfer code needs, as it is hidden while a
// code is being made.
void Say(const Ref<Label> &label, Color color, const std::string &text) {
    label->color = color;
    label->SetText(text);
    label->SetEnabled(true);
}

// Counts characters, not bytes: "Zoë" takes 4 bytes in UTF-8 but has a length of 3, just enough
// for a name.
int Length(const std::string &text) { return static_cast<int>(ToUtf32(text).size()); }

Fields Account() { return {{"pid", ToText(Player().GetMultiplayerId())}, {"aid", Player().GetMultiplayerUId()}}; }

/// None until it is known.
using Outcome = std::shared_ptr<std::optional<bool>>;
// The result is shared between the callback and the waiting routine, so either may go first. Call
// this before starting the operation, or a quick completion would be missed.
Outcome OutcomeOf(std::function<void(bool)> &completion) {
    const auto outcome = std::make_shared<std::optional<bool>>();
    completion = [outcome](bool ok) { *outcome = ok; };
    return outcome;
}

/// Why it did not happen.
std::string Reason(const ServiceAnswer &answer, int number) {
    // A refusal carries the service's own words. Otherwise the number tells which step failed: 4
    // for making a code, 12 for a transfer, 22 for a deletion.
    return answer.kind == ServiceAnswer::Kind::Refusal
               ? answer.message
               : fmt::format("Unexpected error occurred! Please try again later! #{}", number);
}

}

void MPSettingsPage::Show() {
    UpdateSettingsPage();
    page->SetActive(true);
}

void MPSettingsPage::Hide() { page->SetActive(false); }

void MPSettingsPage::UpdateSettingsPage() {
    // An empty sign-in line means that this page has never been filled. It is then filled even
    // while an account routine runs, as it would otherwise show nothing useful.
    const bool first = signInMessage->Text().empty();
    if (!accountRoutine || first) { // else whoever comes back to the page finds it as he left it
        UpdateName();
        UpdateSignIn();
        UpdateTransfer();
        UpdateDeletion();
    }
    // The old wait ends before a new one starts, so that repeated calls don't pile up locks on the
    // keys.
    waiting.Stop();
    if (!accountRoutine) return;
    Start(waiting, AwaitAccount());
    // Comes after UpdateSignIn, which has just written its own text to the same line.
    if (first) Say(signInMessage, White, "Please wait...");
}

/// He would join a game as somebody who is no more.
Routine MPSettingsPage::AwaitAccount() {
    // The lock lives as long as this routine: it goes when accountRoutine is cleared, or earlier
    // when waiting is stopped.
    const KeyLock lock(page, Menu().mainButtons.All());
    co_await Until([] { return !accountRoutine; });
}

/// What he has typed stays until it is saved.
void MPSettingsPage::UpdateName() {
    const std::string &typed = nicknameInput->input->Text();
    // Text that differs from nameShown is the player's own and is left alone, as is the field
    // during a save. An emptied field is filled with the stored name again.
    if (nameRoutine || (!typed.empty() && typed != nameShown)) return;
    nameShown = Player().GetMultiplayerName();
    nicknameInput->input->Set(nameShown);
    Say(nicknameMessage, White, "Inappropriate names will lead to account ban!");
}

void MPSettingsPage::UpdateSignIn() {
    // GSAuthenticated is asked only where game services exist; without them the player counts as
    // not signed in, and both warning icons show.
    const bool available = Player().GSAvailable(), signedIn = available && Player().GSAuthenticated();
    signInButton->buttonText->SetText("Sign In");
    signInButton->SetButtonColor(available && !signedIn ? Wanted : Quiet);
    signInButton->SetInteractable(available && !signedIn);
    if (signedIn)
        Say(signInMessage, Green,
            "You are signed in to <color=white>" + Label::Plain(Player().GSAccountName()) + "</color> account!");
    else
        Say(signInMessage, Yellow,
            available ? "Please sign in with your game services account to have your progress saved!"
                      : "Game services are not available on your device! Your progress will be lost at uninstall!");
    signInWarningIcon->SetEnabled(!signedIn);
    settingsButtonWarningIcon->SetEnabled(!signedIn);
}

// Puts the section back to its first step, closing any panel left open. Either a registered
// account or a sign-in is enough to go on, because making a code needs the first and using one
// needs the second.
void MPSettingsPage::UpdateTransfer() {
    const bool may = Player().GetMultiplayerId() != 0 || Player().GSAuthenticated();
    useOtherCodeProceedLoading->SetActive(false);
    transferAccountButton->Show();
    transferAccountButton->SetInteractable(may);
    generateCodeButton->Hide();
    useOtherCodeButton->Hide();
    generateCodePanel->SetActive(false);
    useOtherCodePanel->SetActive(false);
    if (may)
        Say(transferAccountMessage, White, "You can transfer your progress between devices if you need to!");
    else
        Say(transferAccountMessage, Yellow, SignInFirst);
}

void MPSettingsPage::UpdateDeletion() {
    const bool registered = Player().GetMultiplayerId() != 0;
    deleteAccountLoading->SetActive(false);
    deleteAccountButton->SetInteractable(registered);
    if (registered)
        Say(deleteAccountMessage, White, "If you want to start over or if you just want to delete your account.");
    else
        Say(deleteAccountMessage, Faded,
            "You are not yet registered! Play in multiplayer and you will be automatically registered.");
}

// The dialog and the main panel take turns, so that nothing behind an open question can be
// pressed.
void MPSettingsPage::ShowQuestion(SceneObject &dialog, bool on) {
    Menu().mainPanel->SetActive(!on);
    dialog.SetActive(on);
}

// The name

void MPSettingsPage::SaveMultiplayerName() {
    // Counts each press, even with a name that turns out invalid. The first ten just count; the
    // eleventh sets the lock but is still carried out itself. Further presses are refused for 60
    // seconds, and the first one after that starts the count at 1.
    if (nameSaveLockTime != 0 && Time::Now() - nameSaveLockTime < LockSeconds) {
        Say(nicknameMessage, Yellow, "Name not saved! Try again in 1 minute!");
        return;
    }
    if (nameSaveLockTime != 0) {
        nameSaveAttempts = 1;
        nameSaveLockTime = 0;
    } else if (++nameSaveAttempts > MostSaves) {
        nameSaveLockTime = Time::Now();
    }
    const std::string name = nicknameInput->input->Text();
    if (Length(name) < ShortestName || Length(name) > LongestName) {
        Say(nicknameMessage, Yellow, "Invalid name! Enter a name between 3 and 24 characters!");
        return;
    }
    if (!NameValidator::IsValidPlayerName(name) || GameController::Instance->BadWordFilter(name)) {
        Say(nicknameMessage, Yellow, "Invalid name! Please try something else!");
        return;
    }
    Say(nicknameMessage, White, "Please wait...");
    // Started on the player rather than on the page, so that a save under way outlives the menu.
    Player().Start(nameRoutine, SaveNameRequest(Ref(*this), name));
}

Routine MPSettingsPage::SaveNameRequest(Ref<MPSettingsPage> page, std::string name) {
    bool saved = true;
    // A player who is not registered yet has no name at the service, so it is stored on the device
    // alone and counts as saved.
    if (Player().GetMultiplayerId() > 0) {
        const Fields query{{"accountId", ToText(Player().GetMultiplayerId())},
            {"accountUId", Player().GetMultiplayerUId()}, {"nickname", name}};
        const WebAnswer request = WebService::Get("setname.php", query);
        co_await Answered(request);
        const ServiceAnswer answer(request, ServiceAnswer::Form::Value);
        saved = answer && answer.Int(1) == 1;
    }
    // Done before looking for a page: the name has changed at the service, whether or not anybody
    // still sees this menu.
    if (saved) Player().SetMultiplayerName(name);
    // Must precede Current, whose refresh of another page runs UpdateName, and that leaves the
    // field untouched while nameRoutine is set.
    nameRoutine = {};
    if (!(page = Current(page))) co_return;
    if (!saved) co_return Say(page->nicknameMessage, Yellow, "Unable to save! Please try again later!");
    Say(page->nicknameMessage, Green, "Nickname saved successfully!");
    // Both are set to the same text, so that UpdateName doesn't take the saved name for something
    // typed and unsaved.
    page->nameShown = name;
    page->nicknameInput->input->Set(name);
}

// Signing in

void MPSettingsPage::SignInButtonPressed() {
    if (!Player().multiplayerLoggedIn || accountRoutine) return;
    Say(signInMessage, White, "Please wait...");
    // The routine starts before the update, so that UpdateSettingsPage finds accountRoutine set:
    // it locks the keys and leaves "Please wait..." standing.
    Player().Start(accountRoutine, SignInOrOut(Ref(*this)));
    UpdateSettingsPage();
}

/// Who can't be signed in is signed out again, and waits until the device's own account is back.
Routine MPSettingsPage::SignInOrOut(Ref<MPSettingsPage> page) {
    // Decides the direction once at the start, as the state changes on the way. A player who is
    // signed in goes straight to signing out.
    const bool leaves = Player().GSAuthenticated();
    const char *failure = "Something went wrong! Please try again later!";
    bool done = false;
    if (!leaves) {
        const Outcome signedIn = OutcomeOf(Player().GSSignInComplete);
        Player().GSSignIn();
        co_await Until([&signedIn] { return signedIn->has_value(); });
        done = **signedIn;
        failure = "Failed to sign in! Please try again later!";
        if (!done && page) Say(page->signInMessage, Yellow, failure);
    }
    // Reached when leaving and after a failed sign-in. In the second case done stays false even if
    // signing out succeeds, because leaves is false, so the failure to sign in is what gets
    // reported.
    if (!done) {
        const Outcome signedOut = OutcomeOf(Player().GSSignOutComplete);
        Player().GSSignOut();
        co_await Until([&signedOut] { return signedOut->has_value(); });
        done = leaves && **signedOut;
    }
    // Cleared before the update below, which would otherwise skip the sections and lock the keys
    // again.
    accountRoutine = {};
    if (!(page = Current(page))) co_return;
    page->UpdateSettingsPage();
    // A failed attempt may also have ended the login. Then the menu has to be told as well, and
    // OnAccountReplaced shows the logged-out message.
    if (done || !Player().multiplayerLoggedIn)
        page->OnAccountReplaced();
    else
        Say(page->signInMessage, Yellow, failure);
}

// Transfer to another device

void MPSettingsPage::ShowTransferAccountOptions() {
    transferAccountButton->Hide();
    generateCodeButton->Show();
    useOtherCodeButton->Show();
    // Each way has its own condition: a code can be made for a registered account, and using one
    // takes a sign-in. One of the two keys may thus stay grey.
    generateCodeButton->SetInteractable(Player().GetMultiplayerId() != 0);
    useOtherCodeButton->SetInteractable(Player().GSAuthenticated());
    if (!Player().GSAuthenticated()) Say(transferAccountMessage, Yellow, SignInFirst);
}

void MPSettingsPage::GenerateTransferCode() {
    generateCodeButton->Hide();
    useOtherCodeButton->Hide();
    generateCodePanel->SetActive(true);
    generateCodeResultCodeText->SetEnabled(false);
    generateCodeLoading->SetActive(true);
    Say(transferAccountMessage, White, "Please wait for the code to be generated!");
    codeRoutine.Stop(); // a second code makes the first worthless
    // Started on the page itself, unlike the account routines: a code is of use only to somebody
    // who sees it.
    Start(codeRoutine, GenerateTransferCodeRequest());
}

Routine MPSettingsPage::GenerateTransferCodeRequest() {
    const WebAnswer request = WebService::Get("generatetransfercode.php", Account());
    co_await Answered(request);
    const ServiceAnswer answer(request, ServiceAnswer::Form::Value);
    // UpdateTransfer closes this panel when the section is reset, and a late answer must not write
    // over the new texts.
    if (!generateCodePanel->IsActive()) co_return; // he has gone on to something else
    generateCodeLoading->SetActive(false);
    Say(generateCodeResultCodeText, White, answer ? Label::Plain(answer.Text(1)) : "-");
    if (answer)
        Say(transferAccountMessage, Yellow, "Use this code on your new device! The code will expire in 1 hour!");
    else
        Say(transferAccountMessage, Red, Reason(answer, 4));
}

void MPSettingsPage::ShowUseOtherCodePanel() {
    generateCodeButton->Hide();
    useOtherCodeButton->Hide();
    useOtherCodePanel->SetActive(true);
    useOtherCodeInput->input->Set("");
    const bool signedIn = Player().GSAuthenticated();
    useOtherCodeInput->SetInteractable(signedIn);
    // Called directly because the field has just been emptied: the key to proceed must be off
    // until six characters are there.
    ValidateUseOtherCode();
    if (signedIn)
        Say(transferAccountMessage, White,
            "Use the code generated on the other device to receive the account on this device!");
    else
        Say(transferAccountMessage, Yellow, SignInFirst);
}

void MPSettingsPage::ValidateUseOtherCode() {
    useOtherCodeProceedButton->SetInteractable(Length(useOtherCodeInput->input->Text()) == CodeLength);
}

void MPSettingsPage::UseOtherProceedButtonPressed() {
    // The length is checked again, so that the question never opens on an incomplete code.
    if (Length(useOtherCodeInput->input->Text()) == CodeLength) ShowQuestion(*transferAccountConfirmDialog, true);
}

void MPSettingsPage::CancelAccountTransfer() {
    ShowQuestion(*transferAccountConfirmDialog, false);
    useOtherCodeInput->input->Set("");
    ValidateUseOtherCode();
}

void MPSettingsPage::ConfirmAccountTransfer() {
    ShowQuestion(*transferAccountConfirmDialog, false);
    useOtherCodeProceedLoading->SetActive(true);
    // The ids and the code are read now, while they still belong to the old account;
    // ReplaceAccount wipes the local account later. The request is sent here and handed over, so
    // the routine needs nothing more from this page.
    Fields query = Account();
    query.emplace_back("code", useOtherCodeInput->input->Text());
    const WebAnswer request = WebService::Get("transferaccount.php", query);
    Player().Start(accountRoutine, ReplaceAccount(Ref(*this), request, &MPSettingsPage::TellOfTransfer));
    UpdateSettingsPage();
}

// What the service has done becomes true on this device, even when he has left the menu meanwhile.

/// The page that asked, or that of the menu to which he has come back since.
Ref<MPSettingsPage> MPSettingsPage::Current(const Ref<MPSettingsPage> &asked) {
    // A page that still exists is returned without a refresh. If it is gone and there is no menu
    // either, the result is null and the caller stops silently.
    if (asked || !MPMainMenu::Instance) return asked;
    // The new page was opened while the routine ran, so its sections may be out of date or locked.
    // That is why callers clear their handle first.
    MPMainMenu::Instance->settingsPage->UpdateSettingsPage();
    return MPMainMenu::Instance->settingsPage;
}

/// Logs in anew once the service has given him another account or taken his away.
Routine MPSettingsPage::ReplaceAccount(Ref<MPSettingsPage> page, WebAnswer request, Teller tell) {
    co_await Answered(request);
    const ServiceAnswer answer(request, ServiceAnswer::Form::Value);
    if (answer) {
        // Only after the service has agreed is the local account dropped, since a refusal must
        // leave the player as he was. The wait ends when the login does, successful or not;
        // OnAccountReplaced tells the two apart.
        Player().DeletePlayerAccount();
        Player().LoginToMultiplayer();
        co_await Until([] { return !Player().loginRoutine.Running(); });
    }
    accountRoutine = {};
    if (!(page = Current(page))) co_return;
    // After a refusal nothing is refreshed, so stopping the wait here gives the keys back at once.
    // The teller then resets just its own section and says why.
    if (answer)
        page->OnAccountReplaced();
    else
        page->waiting.Stop();
    std::invoke(tell, *page, answer);
}

// A refusal keeps the panel open with the typed code, so only the loading sign is taken away
// before the reason is shown.
void MPSettingsPage::TellOfTransfer(const ServiceAnswer &answer) {
    if (answer) return Say(transferAccountMessage, White, "Account transfered successfully!");
    useOtherCodeProceedLoading->SetActive(false);
    Say(transferAccountMessage, Red, Reason(answer, 12));
}

void MPSettingsPage::OnAccountReplaced() {
    // The menu takes in the change first and the logged-out message follows, so that it has the
    // last word if the new login failed.
    Menu().OnAccountChange();
    if (!Player().multiplayerLoggedIn) Menu().ShowLoggedOut(LoginFailed);
}

// Deletion

void MPSettingsPage::ShowAccountDeleteConfirmDialog() { ShowQuestion(*deleteAccountConfirmDialog, true); }
void MPSettingsPage::CancelAccountDelete() { ShowQuestion(*deleteAccountConfirmDialog, false); }

void MPSettingsPage::ConfirmAccountDelete() {
    ShowQuestion(*deleteAccountConfirmDialog, false);
    deleteAccountLoading->SetActive(true);
    // Sent with the ids of the account to be deleted, before ReplaceAccount removes them from the
    // device.
    const WebAnswer request = WebService::Get("deleteaccount.php", Account());
    Player().Start(accountRoutine, ReplaceAccount(Ref(*this), request, &MPSettingsPage::TellOfDeletion));
    UpdateSettingsPage();
}

/// The page shows a new account by itself.
void MPSettingsPage::TellOfDeletion(const ServiceAnswer &answer) {
    if (answer) return;
    deleteAccountLoading->SetActive(false);
    Say(deleteAccountMessage, Red, Reason(answer, 22));
}

}
