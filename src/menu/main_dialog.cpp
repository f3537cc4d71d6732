/*
 * Puts one of two panels over the screen: a message, or a request to rate the game. Show switches
 * between them and, given null, closes both together with their layer, whose state is what
 * IsActive reports. Closing either panel also brings the menu back. Whether to ask for a rating
 * depends on a stored win count, a stored flag and the presence of a store.
 */
#include "menu/main_dialog.h"

#include "ads/ads_consent.h"
#include "core/game_controller.h"
#include "engine/device.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/main_menu.h"

namespace game {

constexpr const char *Reviewed = "GameReviewed", *Wins = "GameReviewWins";
constexpr int EveryWins = 3, FirstWins = 2;
constexpr float JustStarted = 60; // seconds

void MainDialog::OnStart() {
    startedAt = Time::Now();
    button->Pressed.Add(this, &MainDialog::CloseMessage);
    reviewButton->Pressed.Add(this, &MainDialog::GoToReview);
    laterButton->Pressed.Add(this, &MainDialog::ReviewLater);
}

bool MainDialog::IsActive() const { return layer && layer->IsActive(); }

void MainDialog::Show(SceneObject *panel) {
    dialog->Object().SetActive(panel == &dialog->Object());
    reviewDialog->SetActive(panel == reviewDialog.Get());
    layer->SetActive(panel != nullptr);
}

// Messages

void MainDialog::ShowMessage(const std::string &title, const std::string &message, const std::string &buttonLabel,
    float width, float height, int action) {
    titleText->SetText(title);
    messageText->SetText(message);
    buttonText->SetText(buttonLabel);
    dialog->SetWidth(width);
    dialog->SetHeight(height);
    // Overwritten by each message, so the action of an earlier one can't carry over.
    closeAction = action;
    Show(&dialog->Object());
    Tell(&MainMenu::TempHideMenu);
}

void MainDialog::CloseMessage() {
    Show(nullptr);
    Tell(&MainMenu::ShowMenu, nullptr);
    if (closeAction == LoadsMainMenu) GameController::Instance->LoadMainMenu();
}

// The request to rate the game

bool MainDialog::CanAskForReview() const {
    return !IsActive() && Settings::GetInt(Reviewed) != 1 && Device::Store().Available();
}

// Passes at 3, 6 and 9 wins but also at 0, so the win has to be counted before this is asked.
bool MainDialog::CanShowReviewDialog_AfterWin() { return CanAskForReview() && Settings::GetInt(Wins) % EveryWins == 0; }

void MainDialog::ShowReviewDialog_AfterWin() {
    if (CanShowReviewDialog_AfterWin()) Show(reviewDialog.Get());
}

bool MainDialog::CanShowReviewDialog_MainMenu() {
    return CanAskForReview() && Settings::GetInt(Wins) >= FirstWins && Time::Now() - startedAt <= JustStarted;
}

bool MainDialog::ShowReviewDialog_MainMenu() {
    // An open message counts as well, so the caller gets true though no request is shown.
    if (IsActive()) return true;
    if (!CanShowReviewDialog_MainMenu()) return false;
    Show(reviewDialog.Get());
    Tell(&MainMenu::TempHideMenu);
    return true;
}

void MainDialog::CloseReviewDialog() {
    Show(nullptr);
    Tell(&MainMenu::ForceActiveMenuAnimation);
}

void MainDialog::GoToReview() {
    CloseReviewDialog();
    // Set on the way to the store page, whether or not a rating follows; both kinds of request
    // check it.
    Settings::SetInt(Reviewed, 1);
    Device::Store().OpenPage();
}

void MainDialog::ReviewLater() {
    if (GameController::Instance->adsConsent) GameController::Instance->adsConsent->NeedConsent();
    CloseReviewDialog();
}

}
