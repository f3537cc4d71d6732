/*
 * Covers the game with a loading text whose dots count up, or with a title that fades in and out
 * while logo and text give way to it. OnFrame drives both, and disabling the object takes the
 * title down so that the next plain showing starts with logo and text. The small turning sign
 * keeps its own time.
 */
#include "menu/loading_screen.h"

#include "engine/rehearsal.h"
#include "engine/time.h"
#include "engine/ui.h"

#include <algorithm>
#include <array>

namespace game {

namespace {

std::string WithLineBreaks(std::string text) {
    // Turns a backslash followed by n, two characters, into a real line break.
    for (std::size_t at; (at = text.find("\\n")) != std::string::npos;)
        text.replace(at, 2, "\n");
    return text;
}

}

void LoadingScreen::ShowLoadingScreen() { Object().SetActive(true); }
void LoadingScreen::HideLoadingScreen() { Object().SetActive(false); }
bool LoadingScreen::IsShown() const { return Object().IsActive(); }

void LoadingScreen::OnEnabled() {
    Rehearsal::LeaveWorldOut();
    loadingTextString = WithLineBreaks(loadingTextString);
    loadingText->SetText(loadingTextString);
    dotsText.clear();
    dotsIndex = 0;
}

void LoadingScreen::OnDisabled() {
    ShowTitle(false);
    Rehearsal::End();
}

void LoadingScreen::ShowTitle(bool on) {
    if (logo) logo->SetEnabled(!on);
    if (loadingText) loadingText->SetEnabled(!on);
    if (titleText) titleText->SetEnabled(on);
}

void LoadingScreen::ShowLoadingTitle(const std::string &title, float duration, float fadeDuration) {
    titleTimeLeft = duration;
    titleFadeDuration = fadeDuration;
    // A negative value starts the fade in; with a fade of 0 that phase is skipped and the title
    // begins opaque.
    titleFade = -fadeDuration;
    titleText->SetText(title);
    titleText->color = colors::White.WithAlpha(fadeDuration == 0 ? 1 : 0);
    ShowTitle(true);
    Object().SetActive(true);
}

void LoadingScreen::OnFrame() {
    CountDots();
    if (titleTimeLeft > 0) FadeTitle();
}

/// Once a second, always three characters wide.
void LoadingScreen::CountDots() {
    constexpr std::array dots{"   ", ".  ", ".. ", "..."};
    if (Time::Now() < lastDotsTime + 1) return;
    lastDotsTime = Time::Now();
    if (dotsIndex >= static_cast<int>(dots.size())) dotsIndex = 0;
    dotsText = dots.at(static_cast<std::size_t>(dotsIndex++));
    loadingText->SetText(WithLineBreaks(loadingTextString) + dotsText);
}

// The sign of titleFade tells the phase. With a fade of 0.5 s, -0.2 gives -0.2 / 0.5 + 1 = 0.6; at
// 0 the title is opaque; once no more than 0.5 s remain, titleFade takes over the time left and
// falls to 0, so 0.2 gives 0.4.
void LoadingScreen::FadeTitle() {
    titleTimeLeft -= Time::Delta();
    float alpha = 1;
    if (titleFade < 0) {
        titleFade = std::min(titleFade + Time::Delta(), 0.0f);
        alpha = titleFade / titleFadeDuration + 1;
    } else if (titleFade > 0) {
        titleFade = std::max(titleFade - Time::Delta(), 0.0f);
        alpha = titleFade / titleFadeDuration;
    } else if (titleTimeLeft <= titleFadeDuration) {
        titleFade = titleTimeLeft;
    }
    titleText->color = colors::White.WithAlpha(alpha);
}

void Loading1::OnSetUp() {
    if (!myRect) myRect = Get<UiRect>();
}

void Loading1::OnFrame() {
    constexpr float Step = 0.1f; // seconds
    // The absolute difference keeps the sign turning after the clock has jumped back, where a
    // plain one would stay negative.
    if (std::abs(Time::Now() - lastRot) < Step) return;
    lastRot = Time::Now();
    const Vec3 angles = ToAngles(Object().LocalRotation());
    Object().SetLocalRotation(FromAngles(angles.x, angles.y, angles.z - stepDegrees));
}

}
