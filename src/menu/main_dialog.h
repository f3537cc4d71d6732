#pragma once

#include "core/game.h"

namespace game {

/// What is said over everything, in the menu and while playing: one message with one button, or the request to rate the
/// game.
class MainDialog : public Component {
public:
    enum CloseAction : int { Nothing = 0, LoadsMainMenu = 1 };

    // Set with the scene
    Ref<SceneObject> layer; // active while something is shown
    Ref<UiRect> dialog;
    Ref<Label> titleText, messageText, buttonText;
    Ref<Button> button;
    Ref<SceneObject> reviewDialog;
    Ref<Button> reviewButton, laterButton;

    int closeAction = Nothing;
    float startedAt = 0; // game clock: the program's start

    bool IsActive() const;
    void ShowMessage(const std::string &title, const std::string &message, const std::string &buttonLabel, float width,
        float height, int action);
    void CloseMessage();

    // Where there is a store: after every third victory, and right after a start, until the player has rated the game
    bool CanShowReviewDialog_AfterWin();
    void ShowReviewDialog_AfterWin();
    bool ShowReviewDialog_MainMenu(); // whether this dialog covers the menu, for whatever reason
    void GoToReview();
    void ReviewLater();

private:
    void OnStart() override;
    bool CanAskForReview() const;
    bool CanShowReviewDialog_MainMenu();
    void CloseReviewDialog();
    void Show(SceneObject *panel);
};

}
