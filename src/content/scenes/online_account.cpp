/*
 * Builds the account page of the online menu and the questions asked before an account is replaced
 * or deleted. MakeAccount makes the page with its four cards, and FinishAccount adds what belongs
 * outside it: a warning on the settings key and the two dialogs. Neither decides anything. They
 * store references to the widgets in MPSettingsPage and bind keys and fields to its methods, and
 * through these references it can show, hide and fill them. `menu.settingsPage` must therefore be
 * set before either runs, and the page has to outlive the widgets.
 */
#include "content/scenes/online_menu.h"

#include "menu/loading_screen.h"
#include "menu/mp_main_menu.h"
#include "menu/mp_settings_page.h"
#include "ui/single_button.h"

namespace content::online_menu {

using namespace kit;
using namespace look;
using game::MPSettingsPage;
using game::SingleButton;

namespace {

constexpr float MessageSize = 13;

/// One matter: its name, how things stand, and below that room for what one can do.
struct Matter {
    // References, not copies: a Matter is only good while its card exists, and is used up within
    // the function that asked for it.
    SceneObject &card, &head;
    Ref<Label> message;
};
Matter AddMatter(SceneObject &row, const char *name, Icon icon) {
    SceneObject &card = Card(row, "Matter");
    SceneObject &head = Across(card, "Head", {0, 24});
    Sign(head, icons::Get(icon), 20);
    Words(head, name, 16, {0, 0, 1}).bold = true;
    return {card, head, Words(card, "", MessageSize, {0, 0, 1})};
}

/// Held by the rules, 48 high with its gap.
SingleButton &ActionKey(SceneObject &parent, const char *text, Color color, MPSettingsPage &page,
    void (MPSettingsPage::*action)(), float width = 0) {
    // Without a width the cell is {0, 48, 1}, which takes a share of the spare room. With a width
    // of 110 it is {110, 48, 0} and stays as it is.
    return Hold<SingleButton>(
        Key(parent, text, color, page, action, Icon::Count, {width, 48, width > 0 ? 0.0f : 1.0f}));
}

void MakeNickname(SceneObject &row, MPSettingsPage &page) {
    const Matter matter = AddMatter(row, "Nickname", Icon::Edit);
    page.nicknameMessage = matter.message;
    SceneObject &line = Across(matter.card, "Line", {0, 48});
    // Field returns the TextInput, while the page wants the MenuInputField on the same object.
    page.nicknameInput = Field(line, "", "3 to 24 letters", 40).Get<game::MenuInputField>();
    Key(line, "Save", Yes, page, &MPSettingsPage::SaveMultiplayerName, Icon::Count, {84, 48});
}

void MakeTransfer(SceneObject &row, MPSettingsPage &page) {
    // The line below holds five things, three keys and two panels, for the steps of one transfer:
    // first the key that offers it, then the choice between getting and using a code, then the
    // panel for either. This function switches none of them, so the page has to.
    const Matter matter = AddMatter(row, "Transfer account", Icon::Devices);
    page.transferAccountMessage = matter.message;
    SceneObject &line = Across(matter.card, "Line", {0, 48}); // what is active shares it
    page.transferAccountButton =
        ActionKey(line, "Transfer account", Plain, page, &MPSettingsPage::ShowTransferAccountOptions);
    page.generateCodeButton = ActionKey(line, "Get a code", Plain, page, &MPSettingsPage::GenerateTransferCode);
    page.useOtherCodeButton = ActionKey(line, "Use a code", Plain, page, &MPSettingsPage::ShowUseOtherCodePanel);

    SceneObject &code = Across(line, "Code", {0, 44, 1});
    Paint(code, Well);
    page.generateCodePanel = code;
    // The dash stands there until the page writes a code.
    page.generateCodeResultCodeText = Words(code, "-", 26, {0, 0, 1}, Label::Align::Middle);
    // Busy returns an inner part of the sign. The page keeps its parent, so that switching it
    // takes the whole sign along.
    page.generateCodeLoading = *Busy(code).Object().Parent();

    SceneObject &other = Across(line, "Code of another device", {0, 48, 1});
    page.useOtherCodePanel = other;
    TextInput &field = Field(other, "", "6 letters, digits", 8);
    // Checked at each change and not just at the end of typing. ValidateUseOtherCode takes no
    // argument, so the text that comes with the event is dropped.
    field.Changed.Add(&page, [&page](const std::string &) { page.ValidateUseOtherCode(); });
    page.useOtherCodeInput = field.Get<game::MenuInputField>();
    // A fixed width of 110 leaves the rest of the line to the field.
    page.useOtherCodeProceedButton =
        ActionKey(other, "Continue", Yes, page, &MPSettingsPage::UseOtherProceedButtonPressed, 110);
    page.useOtherCodeProceedLoading = *Busy(other).Object().Parent();
}

void MakeSignIn(SceneObject &row, MPSettingsPage &page) {
    const Matter matter = AddMatter(row, "Save your progress", Icon::Person);
    page.signInMessage = matter.message;
    // Kept by itself, so that the page can switch the warning without touching the rest of the
    // head.
    page.signInWarningIcon = Sign(matter.head, icons::Get(Icon::Danger), 22, Gold);
    page.signInButton =
        ActionKey(Across(matter.card, "Line", {0, 48}), "Sign In", Yes, page, &MPSettingsPage::SignInButtonPressed);
}

void MakeDeletion(SceneObject &row, MPSettingsPage &page) {
    const Matter matter = AddMatter(row, "Delete account", Icon::Bin);
    page.deleteAccountMessage = matter.message;
    SceneObject &line = Across(matter.card, "Line", {0, 48});
    // This key just asks. ConfirmAccountDelete hangs on the dialog that FinishAccount makes.
    page.deleteAccountButton =
        ActionKey(line, "Delete account", No, page, &MPSettingsPage::ShowAccountDeleteConfirmDialog);
    page.deleteAccountLoading = *Busy(line).Object().Parent();
}

SceneObject &MakeQuestion(game::MPMainMenu &menu, const char *title, const char *text, const char *yes, Color color,
    void (MPSettingsPage::*confirm)(), void (MPSettingsPage::*cancel)()) {
    SceneObject &question = Ask(menu.Object(), title, text, yes, "Cancel", color);
    const auto bind = [&](const std::string &key, void (MPSettingsPage::*action)()) {
        // Ask's keys are found by their words, so `yes` is both the label and the path, as in
        // "Keys/Transfer". It must differ from "Cancel", or both actions would land on one key,
        // and must contain no slash.
        question.Find("Keys/" + key)->Get<Button>()->Pressed.Add(menu.settingsPage.Get(), action);
    };
    bind(yes, confirm);
    bind("Cancel", cancel);
    question.SetActive(false);
    return question;
}

}

static void MakeAccount(SceneObject &mainPanel, game::MPMainMenu &menu) {
    MPSettingsPage &page = *menu.settingsPage;
    page.page = Page(mainPanel, "Account page");
    // The phone's keyboard covers the lower half, so what one types stands above
    SceneObject &above = Across(*page.page, "Above", {0, 0, 1}, 6), &below = Across(*page.page, "Below", {0, 0, 1}, 6);
    // The two cards with fields to type in go above, the two that have just a key go below.
    MakeNickname(above, page);
    MakeTransfer(above, page);
    MakeSignIn(below, page);
    MakeDeletion(below, page);
}

// Apart from MakeAccount because it draws on the menu's settings key, which has to exist by now.
static void FinishAccount(SceneObject &, game::MPMainMenu &menu) {
    MPSettingsPage &page = *menu.settingsPage;
    Image &warning = Picture(menu.mainButtons.settings->buttonImage->Object(), "Warning", UpperRight, {-4, -4},
        {16, 16}, icons::Get(Icon::Danger), Gold);
    // Only the picture is disabled; its object stays active, so enabling the picture is enough to
    // show it.
    warning.SetEnabled(false);
    page.settingsButtonWarningIcon = warning;
    page.transferAccountConfirmDialog = MakeQuestion(menu, "Transfer account",
        "The account of the other device replaces the one on this device. Its progress here is lost.", "Transfer", No,
        &MPSettingsPage::ConfirmAccountTransfer, &MPSettingsPage::CancelAccountTransfer);
    page.deleteAccountConfirmDialog = MakeQuestion(menu, "Delete account",
        "Everything that you have reached is lost, alone and online. Nobody can bring it back.", "Delete", No,
        &MPSettingsPage::ConfirmAccountDelete, &MPSettingsPage::CancelAccountDelete);
}

static const PagePart part{40, MakeAccount, FinishAccount};

}
