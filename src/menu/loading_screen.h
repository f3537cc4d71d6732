#pragma once

#include "core/game.h"

namespace game {

/// Covers every change of scenes. Instead of its text it can show a title for some seconds.
class LoadingScreen : public Component {
public:
    Ref<Image> logo;
    Ref<Label> loadingText, titleText;
    std::string loadingTextString = "Loading"; // \n in it breaks the line
    int dotsIndex = 0;
    std::string dotsText;
    float lastDotsTime = 0;                         // game clock
    float titleTimeLeft = 0, titleFadeDuration = 0; // seconds
    float titleFade = 0;                            // seconds left: below 0 fading in, above 0 fading out

    void ShowLoadingScreen();
    void HideLoadingScreen();
    void ShowLoadingTitle(const std::string &title, float duration, float fadeDuration);
    bool ShowingLoadingTitle() const { return titleTimeLeft > 0; }
    bool IsShown() const;

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;
    void CountDots();
    void FadeTitle();
    void ShowTitle(bool on);
};

/// A small sign that turns in steps while one waits.
class Loading1 : public Component {
public:
    Ref<UiRect> myRect;
    float stepDegrees = 30;
    float lastRot = 0; // game clock

private:
    void OnSetUp() override;
    void OnFrame() override;
};

}
