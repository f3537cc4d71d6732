#include "engine/key_controls.h"

#include "engine/app.h"
#include "engine/ui_frame.h"

#include <algorithm>

namespace engine {

namespace {

/// Around the control where the arrow keys have arrived. Whoever leaves the page finds it there again.
struct Frame {
    Ref<Control> control;
    Ref<Image> image;
    std::optional<Vec2> place; // pixels
};
Frame &Now() {
    static auto &frame = *new Frame;
    return frame;
}

bool Answers(const Control &control, const std::string &key) {
    return std::ranges::find(control.keys, key) != control.keys.end();
}

/// What is scrolled out of sight counts, too.
bool InReach(const SceneObject &control) {
    if (PlaceToTouch(control)) return true;
    const ScrollArea *list = control.GetAbove<ScrollArea>();
    return list && PlaceToTouch(list->Object());
}

void BringIntoView(const SceneObject &control) {
    if (ScrollArea *list = control.GetAbove<ScrollArea>()) list->Reveal(control.Need<UiRect>());
}

/// From the uppermost on, until one of them is what is looked for.
template <class Found> bool Search(SceneObject &object, const Found &found) {
    if (!object.IsActive()) return false;
    const std::vector<SceneObject *> &children = object.Children();
    return std::any_of(children.rbegin(), children.rend(), [&](SceneObject *child) { return Search(*child, found); }) ||
           (object.Get<Control>() && found(*object.Get<Control>()));
}
template <class Found> void Search(const Found &found) {
    const std::vector<Canvas *> canvases = ShownCanvases();
    std::any_of(canvases.rbegin(), canvases.rend(), [&](Canvas *canvas) { return Search(canvas->Object(), found); });
}

Vec2 MiddleOf(const Control &control) {
    const UiFrame frame = UiFrame::Of(control.Object());
    return frame.ToScreen(frame.Low() + frame.size * 0.5f);
}

/// Sheets behind dialogs take fingers, too.
bool FillsScreen(const Control &control) {
    Vec2 low, high;
    UiFrame::Of(control.Object()).Bounds(low, high);
    const Vec2 share = (high - low) / Vec2(App::ScreenWidth(), App::ScreenHeight());
    return share.x > 0.8f && share.y > 0.5f;
}

void Surround(Control &control) {
    ForgetFrame();
    SceneObject &shown = control.face ? control.face->Object() : control.Object();
    Image &image = ui::NewImage(shown, "Frame", {0.5f, 0.5f}, {0, 0}, {0, 0}, {1, 0.8f, 0.25f});
    image.Get<UiRect>()->Fill(-3, -3, -3, -3);
    image.corner = 12;
    image.ring = 3;
    image.takesFingers = false;
    Now() = {control, image, MiddleOf(control)};
}

}

SceneObject *ControlAnswering(const std::string &key) {
    SceneObject *answering = nullptr;
    Search([&](Control &control) {
        if (!Answers(control, key) || !InReach(control.Object())) return false;
        answering = &control.Object();
        return true;
    });
    if (answering) BringIntoView(*answering);
    return answering;
}

void ForgetFrame() {
    if (Now().image) Now().image->Object().Destroy();
    Now() = {};
}

SceneObject *FramedControl() {
    const Control *control = Now().control.Get();
    return control && PlaceToTouch(control->Object()) ? &control->Object() : nullptr;
}

bool FollowArrow(const std::string &key) {
    constexpr float Endless = std::numeric_limits<float>::infinity();
    const Vec2 direction = key == "Up"      ? Vec2(0, 1)
                           : key == "Down"  ? Vec2(0, -1)
                           : key == "Left"  ? Vec2(-1, 0)
                           : key == "Right" ? Vec2(1, 0)
                                            : Vec2(0);
    if (direction == Vec2(0)) return false;
    const SceneObject *before = FramedControl();
    if (Slider *slider = before ? before->Get<Slider>() : nullptr; slider && direction.x != 0) {
        slider->Change(slider->Value() + direction.x * (slider->high - slider->low) / 20);
        return true;
    }
    // The first arrow only shows where one is: near the control that has gone, or at the upper left.
    const Vec2 from = before ? MiddleOf(*Now().control) : Now().place.value_or(Vec2(0, App::ScreenHeight()));
    const auto way = [&](const Control &control) {
        constexpr float Aside = 2.5f; // counts more than what lies ahead
        const Vec2 apart = MiddleOf(control) - from;
        const float ahead = glm::dot(apart, direction);
        if (!before) return Answers(control, "Escape") ? Endless : glm::length(apart);
        return ahead > 2 ? ahead + Aside * glm::length(apart - direction * ahead) : Endless;
    };
    Control *next = nullptr;
    float nearest = Endless;
    Search([&](Control &control) {
        if (const float far = way(control);
            far < nearest && control.IsUsable() && !FillsScreen(control) && InReach(control.Object())) {
            nearest = far;
            next = &control;
        }
        return false;
    });
    if (!next) return true;
    BringIntoView(next->Object());
    Surround(*next);
    return true;
}

}
