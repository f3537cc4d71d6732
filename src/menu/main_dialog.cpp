#include "menu/main_dialog.h"

#include "ads/custom_ads_manager.h"
#include "core/game_controller.h"
#include "engine/device.h"
#include "engine/settings.h"
#include "engine/ui.h"
#include "menu/main_menu.h"

namespace game {

constexpr const char *Reviewed = "GameReviewed", *Wins = "GameReviewWins";
constexpr int EveryWins = 3;

void MainDialog::OnStart() {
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

bool MainDialog::CanShowReviewDialog_AfterWin() {
    return !IsActive() && Settings::GetInt(Reviewed) != 1 && Settings::GetInt(Wins) % EveryWins == 0;
}

void MainDialog::ShowReviewDialog_AfterWin() {
    if (CanShowReviewDialog_AfterWin()) Show(reviewDialog.Get());
}

void MainDialog::GoToReview() {
    Show(nullptr);
    Settings::SetInt(Reviewed, 1);
    Device::OpenStorePage();
}

void MainDialog::ReviewLater() {
    if (GameController::Instance->adsConsent) GameController::Instance->adsConsent->NeedConsent();
    Show(nullptr);
}

}
