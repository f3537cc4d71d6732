/*
 * Opens and closes the dialogs that share one canvas. DialogOpened and DialogClosed keep the set
 * of open ones, which decides whether the canvas is drawn, and collect the hide methods that
 * HideAllDialogs calls. The small dialog is one reusable box: showing it lays it out and clears
 * its events, callers then add handlers, and a press runs them and closes the box unless they
 * asked something new. Questions asked from the map cover the game screen, and closing the small
 * dialog uncovers it. A separate component shortens panels on tall screens.
 */
#include "ui/dialogs_ui.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "ui/characters_dialog.h"
#include "ui/game_screen.h"
#include "ui/map_ui_manager.h"
#include "ui/rewards_dialog.h"
#include "ui/single_button.h"
#include "ui/stats_ui.h"

#include <algorithm>

namespace game {

namespace {

constexpr const char *Green = "38DB2080", *White = "FFFFFF80", *Red = "FF2F2F80";
// These numbers arrive as plain ints in SmallDialogButtonPressed, so whoever passes them relies on
// the values.
enum SmallButton { Confirm = 1, Cancel = 2, Big = 3, Close = 4 };

constexpr float Frame = 71, WithoutButtons = 40, InfoPlace = 74; // height around the texts
constexpr float TextMargin = 34, PairWidth = 275, LeastWidth = 100, MostWidth = 334;
constexpr float StarStep = -10.65f, StarMiddle = 21.3f, StarHeight = -50.3f, StarShare = 0.33f;
constexpr float SlideFrom = -600, SlidesPerSecond = 0.8f;

void HideBigMap() { Tell(&MapUIManager::HideBigMap, false); }
void ShowBigMap() { Tell(&MapUIManager::ShowBigMap); }
void Activate(const Ref<SingleButton> &button, bool on) {
    if (button) button->Object().SetActive(on);
}
void Dress(SingleButton &button, const std::string &text, const std::string &color) {
    button.buttonText->SetText(text);
    button.buttonImage->color = GameColors::HexStringToColor(color);
    button.Object().SetActive(true);
}

/// What he carries is not his before the police give up.
std::string LossOfLoot() {
    // Gives an empty string when there are no stats or no loot, so callers can append the result
    // without a check.
    const StatsUI *stats = StatsUI::Instance.Get();
    const int loot = stats ? stats->GetHeistMoney() : 0;
    if (loot <= 0) return "";
    return "\nYou will lose the " + Colored(Dollars(loot), GameColors::Instance->heistMoneyColor()) + " you stole!";
}

}

void DialogsUI::OnCreated() { Instance = *this; }

// What is open. The layer is drawn as long as anything is.

void DialogsUI::DialogOpened(const void *dialog, Operation hide) {
    // A set, so opening the same dialog twice still needs just one close.
    openDialogs.insert(dialog);
    if (!dialogsCanvas->IsEnabled()) dialogsCanvas->SetEnabled(true);
    if (!hide) return;
    // Removed before it is added, so that a dialog opened again without being closed is not
    // registered twice.
    HideAllDialogsEvent.Remove(this, hide);
    HideAllDialogsEvent.Add(this, hide);
}

void DialogsUI::DialogClosed(const void *dialog, Operation hide) {
    openDialogs.erase(dialog);
    // With a small dialog over a full-screen one, closing the first leaves one entry and the
    // canvas stays on.
    if (openDialogs.empty()) dialogsCanvas->SetEnabled(false);
    if (hide) HideAllDialogsEvent.Remove(this, hide);
}

void DialogsUI::HideAllDialogs() {
    HideAllDialogsEvent();
    // A hide method that returns early, because its dialog is already inactive, does not take
    // itself off the list; this drops it too. Dialogs opened without a hide method, such as the
    // cop heist one, are not reached.
    HideAllDialogsEvent.Clear();
}

// The small dialog

void DialogsUI::ShowSmallDialog(
    const std::string &title, const std::string &button1Text, const std::string &button2Text) {
    ShowSmallDialog(title, "", button1Text, button2Text, {}, false);
}

void DialogsUI::ShowSmallDialog(const std::string &title, const std::string &info, const std::string &button1Text,
    const std::string &button2Text, bool allowClose) {
    ShowSmallDialog(title, info, button1Text, button2Text, {}, allowClose);
}

void DialogsUI::ShowSmallDialog(const std::string &title, const std::string &info, const std::string &button1Text,
    const std::string &button2Text, const std::vector<std::string> &buttonColors, bool allowClose) {
    smallDialog.dialogRect->Object().SetActive(true);
    DialogOpened(&smallDialog, &DialogsUI::HideSmallDialog);
    LayOutSmallDialog(title, info, button1Text, button2Text, buttonColors);
    if (smallDialog.closeButton) smallDialog.closeButton->SetActive(allowClose);
    smallDialog.active = true;
    // Lets SmallDialogButtonPressed tell a new question from the one that was answered.
    ++smallDialogsShown;
    smallDialog.allowClose = allowClose;
    // Drops the handlers of the question before, which would otherwise answer this one as well.
    ClearSmallDialogEvents();
}

void DialogsUI::LayOutSmallDialog(const std::string &title, const std::string &info, const std::string &button1Text,
    const std::string &button2Text, const std::vector<std::string> &buttonColors) {
    const SmallDialog &dialog = smallDialog;
    dialog.titleText->SetText(title);
    dialog.infoText->SetText(info);
    dialog.titleText->SetEnabled(!title.empty());
    dialog.infoText->SetEnabled(!info.empty());
    UiRect &infoRect = *dialog.infoText->Get<UiRect>();
    // The height starts with the frame and grows by the texts: a title of 20 and an info of 30
    // give 121 with buttons and 81 without.
    float width = 0, height = Frame;
    if (!title.empty()) height += dialog.titleText->PreferredHeight();
    if (!info.empty()) {
        infoRect.SetAnchoredPosition({0, InfoPlace});
        height += dialog.infoText->PreferredHeight();
    }

    // All are switched off first, since the box may still carry the buttons of the last question;
    // Dress turns on those needed.
    for (const Ref<SingleButton> &button : {dialog.button1, dialog.button2, dialog.bigButton})
        Activate(button, false);
    // A list of colours may be short or empty; missing entries fall back to the button's usual
    // colour.
    const auto color = [&](std::size_t index, const char *otherwise) {
        return index < buttonColors.size() ? buttonColors[index] : std::string(otherwise);
    };
    // The second text decides: with it both buttons of the pair are shown, even if the first text
    // is empty. With just the first text the big button stands alone.
    if (!button2Text.empty()) {
        Dress(*dialog.button1, button1Text, color(0, Green));
        Dress(*dialog.button2, button2Text, color(1, White));
        width = PairWidth;
    } else if (!button1Text.empty()) {
        Dress(*dialog.bigButton, button1Text, color(0, White));
    } else {
        height -= WithoutButtons;
        // The info text moves down by the height saved, from 74 to 34, to fill the place of the
        // buttons.
        if (!info.empty()) infoRect.SetAnchoredPosition({0, InfoPlace - WithoutButtons});
    }
    if (!title.empty()) width = std::max(width, dialog.titleText->PreferredWidth() + TextMargin);
    if (!info.empty()) width = std::max(width, dialog.infoText->PreferredWidth() + TextMargin);
    // The wider text plus its margin counts, within limits: a title 320 wide asks for 354 and gets
    // 334, so longer texts do not widen the box further.
    dialog.dialogRect->SetSizeDelta({Clamp(width, LeastWidth, MostWidth), height});
}

void DialogsUI::ClearSmallDialogEvents() {
    SmallDialogConfirmEvent.Clear();
    SmallDialogCancelEvent.Clear();
    SmallDialogCloseEvent.Clear();
}

/// The answer may open the next question, which stays.
void DialogsUI::SmallDialogButtonPressed(int button) {
    // If a handler shows another question, the count goes from, say, 4 to 5 and the box is left
    // open. The active flag could not tell, as it is true in both cases. If a handler has already
    // hidden the box, the count is unchanged and the hide below returns at once.
    const int asked = smallDialogsShown;
    switch (button) {
    case Confirm:
    case Big:
        SmallDialogConfirmEvent();
        break;
    case Cancel:
        SmallDialogCancelEvent();
        break;
    case Close:
        SmallDialogCloseEvent();
        break;
    default:
        break;
    }
    if (asked == smallDialogsShown) HideSmallDialog();
}

void DialogsUI::HideSmallDialog() {
    // Without this, a stray call would uncover the game screen although no question was open.
    if (!smallDialog.active) return;
    smallDialog.dialogRect->Object().SetActive(false);
    smallDialog.active = false;
    ClearSmallDialogEvents();
    DialogClosed(&smallDialog, &DialogsUI::HideSmallDialog);
    // Lifts the cover laid by AskInsteadOfMap or TempHide, whichever led to this question.
    GameScreen::Uncover(*this);
}

/// The screen stays hidden beneath the question, and comes back with the answer.
void DialogsUI::AskInsteadOfMap() {
    GameScreen::Cover(*this);
    HideBigMap();
}

// To the main menu

void DialogsUI::ShowExitHome() {
    // A question already open is left alone; showing this one would clear its handlers.
    if (smallDialog.active) return;
    AskInsteadOfMap();
    std::string info = "Are you sure you want to exit to main menu?";
    if (Online()) info += "\nYou will be disconnected from the server!";
    info += LossOfLoot();
    if (Alone() || Online()) ShowSmallDialog("Main Menu", info, "Yes", "No", {Red, White}, false);
    SmallDialogConfirmEvent.Add(this, &DialogsUI::ExitToMainMenu);
    SmallDialogCancelEvent.Add(this, &DialogsUI::HideExitHome);
}

void DialogsUI::HideExitHome() {
    // As the cancel handler this runs while the question is still active. The map comes back here,
    // and SmallDialogButtonPressed then closes the box.
    if (smallDialog.active) ShowBigMap();
}

void DialogsUI::ExitToMainMenu() {
    GameScreen::Uncover(*this, false);
    // Online play leaves by way of the server; alone, the menu is loaded directly.
    if (Online())
        MPClient::Instance->DisconnectFromServer(MPClient::Voluntarily);
    else if (Alone())
        GameController::Instance->LoadMainMenu();
}

// To the other side

void DialogsUI::ShowChangeTeam() {
    if (smallDialog.active) return;
    AskInsteadOfMap();
    // Names the side to be joined, so a cop reads ROBBERS. The online text does not use it.
    const std::string other = player::IsCop() ? "<color=#C12222>ROBBERS</color>" : "<color=#2F64BC>COPS</color>";
    const std::string info = Online()
                                 ? "Are you sure that you want to change your team/character? You will be respawned!"
                                 : "You will join the " + other + " team!\nAre you sure you want to continue?";
    ShowSmallDialog("Change Team", info + LossOfLoot(), "Yes", "No", {Red, White}, false);
    SmallDialogConfirmEvent.Add(this, &DialogsUI::ChangeTeam);
    SmallDialogCancelEvent.Add(this, &DialogsUI::HideChangeTeam);
}

void DialogsUI::HideChangeTeam() {
    // Like HideExitHome, this has an effect only while the question is still open.
    if (smallDialog.active) ShowBigMap();
}

void DialogsUI::ChangeTeam() {
    GameScreen::Uncover(*this, false);
    GameManager::Instance->ChangePlayerTeam();
}

// Robbery alarm for cops

void DialogsUI::ShowCopHeistDialog(SceneObject *owner, Camera *camera, const std::string &title,
    const std::string &info, int difficultyStars, int earnedStars) {
    // Kept so that CopHeistStart knows whom to tell.
    copHeistOwner = owner;
    // The whole canvas is drawn by this camera until HideCopHeistDialog puts the default one back.
    dialogsCanvas->camera = camera;
    copHeistDialog.titleText->SetText(title);
    copHeistDialog.infoText->SetText(info);

    // The place follows the difficulty alone, so earned stars lie exactly over the clear ones. One
    // star stands at 21.3, two at 10.65 and three at 0.
    const Vec2 place{static_cast<float>(difficultyStars - 1) * StarStep + StarMiddle, StarHeight};
    const auto showRow = [place](Image &row, int stars) {
        row.fill = static_cast<float>(stars) * StarShare;
        row.Get<UiRect>()->SetAnchoredPosition(place);
        row.SetEnabled(true);
    };
    // With one of three stars earned, the clear row is filled to 0.99 and the earned row to 0.33.
    // With none earned the upper row is off, and with all earned the clear row is.
    if (earnedStars < difficultyStars) showRow(*copHeistDialog.starsClear, difficultyStars);
    if (earnedStars < 1)
        copHeistDialog.stars->SetEnabled(false);
    else
        showRow(*copHeistDialog.stars, earnedStars);
    if (earnedStars == difficultyStars) copHeistDialog.starsClear->SetEnabled(false);

    // Moved out before it is activated, so it does not show at the place where the last slide
    // ended.
    copHeistDialog.dialog->Get<UiRect>()->SetAnchoredPosition({0, SlideFrom});
    copHeistDialog.dialog->SetActive(true);
    DialogOpened(&copHeistDialog);
    Start(SlideInCopHeistDialog());
}

Routine DialogsUI::SlideInCopHeistDialog() {
    UiRect &rect = *copHeistDialog.dialog->Get<UiRect>();
    for (float left = 1; left > 0;) {
        // The way left shrinks by 0.8 a second, so the slide takes 1.25 s; at 0.5 the dialog is at
        // -300. The max below makes the last frame land on 0 exactly.
        left -= Time::Delta() * SlidesPerSecond;
        rect.SetAnchoredPosition({0, std::max(left, 0.0f) * SlideFrom});
        co_await NextFrame();
    }
}

void DialogsUI::UpdateCopHeistCountdown(const std::string &text) { copHeistDialog.countdownText->SetText(text); }

void DialogsUI::CopHeistStart() {
    if (copHeistOwner) copHeistOwner->Send("StartPressed");
    // Forgetting the owner makes a second press do nothing.
    copHeistOwner = nullptr;
}

void DialogsUI::HideCopHeistDialog() {
    copHeistDialog.dialog->SetActive(false);
    dialogsCanvas->camera = defaultUICamera;
    DialogClosed(&copHeistDialog);
}

// Dialogs that take the whole screen

void DialogsUI::ShowFullScreen(SceneObject *dialog, Operation hide) {
    // Checking the state here and in HideFullScreen keeps opening and closing in pairs. A dialog
    // under an inactive parent counts as closed.
    if (!dialog || dialog->IsActiveInTree()) return;
    dialog->SetActive(true);
    DialogOpened(dialog, hide);
}

void DialogsUI::HideFullScreen(SceneObject *dialog, Operation hide) {
    if (!dialog || !dialog->IsActiveInTree()) return;
    dialog->SetActive(false);
    // Must be given the same hide method as at the opening, or that one would stay in
    // HideAllDialogsEvent.
    DialogClosed(dialog, hide);
}

/// A small dialog takes its place for a moment; the rest of the screen stays hidden.
void DialogsUI::TempHide(SceneObject *dialog, Operation hide) {
    if (!dialog || !dialog->IsActiveInTree()) return;
    // HideSmallDialog is what lifts this cover, so a small dialog has to follow.
    GameScreen::Cover(*this);
    dialog->SetActive(false);
    DialogClosed(dialog, hide);
}

// The hide method passed along is also the key under which the dialog is registered, so the three
// methods of a dialog must name the same one.
void DialogsUI::ShowRobberHeistDialog() { ShowFullScreen(robberHeistDialog.Get(), &DialogsUI::HideRobberHeistDialog); }
void DialogsUI::HideRobberHeistDialog() { HideFullScreen(robberHeistDialog.Get(), &DialogsUI::HideRobberHeistDialog); }
void DialogsUI::TempHideRobberHeistDialog() { TempHide(robberHeistDialog.Get(), &DialogsUI::HideRobberHeistDialog); }
void DialogsUI::ShowHouseHeistDialog() { ShowFullScreen(houseHeistDialog.Get(), &DialogsUI::HideHouseHeistDialog); }
void DialogsUI::HideHouseHeistDialog() { HideFullScreen(houseHeistDialog.Get(), &DialogsUI::HideHouseHeistDialog); }
void DialogsUI::TempHideHouseHeistDialog() { TempHide(houseHeistDialog.Get(), &DialogsUI::HideHouseHeistDialog); }

void DialogsUI::ShowCharactersDialog() {
    // This dialog is a component with its own Show and Hide, so it keeps the open set itself
    // instead of going through ShowFullScreen.
    if (!charactersDialog || charactersDialog->IsActiveAndEnabled()) return;
    charactersDialog->Show();
    DialogOpened(charactersDialog.Get(), &DialogsUI::HideCharactersDialog);
}

void DialogsUI::HideCharactersDialog() {
    if (!charactersDialog || !charactersDialog->IsActiveAndEnabled()) return;
    charactersDialog->Hide();
    DialogClosed(charactersDialog.Get(), &DialogsUI::HideCharactersDialog);
}

void DialogsUI::ShowHalloweenMansionDialog() {
    // The map goes away even if the dialog is not set or is already open, and hiding the dialog
    // does not bring it back.
    HideBigMap();
    ShowFullScreen(halloweenMansionDialog.Get(), &DialogsUI::HideHalloweenMansionDialog);
}

void DialogsUI::HideHalloweenMansionDialog() {
    HideFullScreen(halloweenMansionDialog.Get(), &DialogsUI::HideHalloweenMansionDialog);
}

void DialogsUI::ShowRewardsDialog() {
    if (!rewardsDialog || rewardsDialog->IsActiveAndEnabled()) return;
    HideBigMap();
    rewardsDialog->Show();
    DialogOpened(rewardsDialog.Get(), &DialogsUI::HideRewardsDialog);
}

void DialogsUI::HideRewardsDialog() {
    if (!rewardsDialog || !rewardsDialog->IsActiveAndEnabled()) return;
    // Unlike the mansion dialog, this one gives the map back, but only if it was really open.
    ShowBigMap();
    rewardsDialog->Hide();
    DialogClosed(rewardsDialog.Get(), &DialogsUI::HideRewardsDialog);
}

// Panels on screens that are taller than they were made for

void DialogResponsiveSize::OnSetUp() {
    if (!myRect) myRect = Get<UiRect>();
}

void DialogResponsiveSize::OnStart() {
    // Read before the first fit, which overwrites these offsets. Starting from the stored values,
    // repeated calls do not add up.
    defLeftBottom = myRect->OffsetLow();
    defRightTop = myRect->OffsetHigh();
    ApplyResponsiveSize();
}

void DialogResponsiveSize::ApplyResponsiveSize() {
    const Vec2 screen = myCanvasRect->Size();
    const bool wide = screen.x / screen.y > maxWidth / maxHeight;
    // For a limit of 1280 by 720, a screen of 1280 by 960 has a ratio of 1.33 against 1.78, so 120
    // is taken off at the bottom and at the top. A wider screen leaves the panel as it was.
    const Vec2 less{0, wide ? 0 : (screen.y - maxHeight) * 0.5f};
    myRect->SetOffsetLow(defLeftBottom + less);
    myRect->SetOffsetHigh(defRightTop - less);
}

}
