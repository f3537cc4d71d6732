#include "engine/key_controls.h"

#include "engine/app.h"
#include "engine/ui_frame.h"

#include <algorithm>

namespace engine {

namespace {

/// Around the control or text where the arrow keys have arrived. Whoever leaves the page finds it there again.
struct Frame {
    Ref<SceneObject> object;
    Ref<Image> image;
    std::optional<Vec2> place; // pixels
};
Frame &Now() {
    static auto &frame = *new Frame;
    return frame;
}

bool Answers(const SceneObject &object, const std::string &key) {
    const Control *control = object.Get<Control>();
    return control && std::ranges::find(control->keys, key) != control->keys.end();
}

/// What can be scrolled and holds nothing to choose.
ScrollArea *TextAt(const SceneObject &object) {
    ScrollArea *area = object.Get<ScrollArea>();
    const bool hides =
        area && (area->Hides({0, 1}) || area->Hides({0, -1}) || area->Hides({1, 0}) || area->Hides({-1, 0}));
    return hides && object.AllBelow<Control>(false).empty() ? area : nullptr;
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
           found(object);
}
template <class Found> void Search(const Found &found) {
    const std::vector<Canvas *> canvases = ShownCanvases();
    std::any_of(canvases.rbegin(), canvases.rend(), [&](Canvas *canvas) { return Search(canvas->Object(), found); });
}

Vec2 MiddleOf(const SceneObject &object) {
    const UiFrame frame = UiFrame::Of(object);
    return frame.ToScreen(frame.Low() + frame.size * 0.5f);
}

/// Sheets behind dialogs take fingers, too.
bool FillsScreen(const SceneObject &object) {
    Vec2 low, high;
    UiFrame::Of(object).Bounds(low, high);
    const Vec2 share = (high - low) / Vec2(App::ScreenWidth(), App::ScreenHeight());
    return share.x > 0.8f && share.y > 0.5f;
}

bool CanBeFramed(const SceneObject &object) {
    const Control *control = object.Get<Control>();
    return (control ? control->IsUsable() && !FillsScreen(object) : TextAt(object) != nullptr) && InReach(object);
}

void Surround(SceneObject &object) {
    ForgetFrame();
    const Control *control = object.Get<Control>();
    SceneObject &shown = control && control->face ? control->face->Object() : object;
    Image &image = ui::NewImage(shown, "Frame", {0.5f, 0.5f}, {0, 0}, {0, 0}, {1, 0.8f, 0.25f});
    const float beside = control ? -3 : 0; // a text is cut off at its edge
    image.Get<UiRect>()->Fill(beside, beside, beside, beside);
    image.corner = 12;
    image.ring = 3;
    image.takesFingers = false;
    Now() = {object, image, MiddleOf(object)};
}

}

SceneObject *ControlAnswering(const std::string &key) {
    SceneObject *answering = nullptr;
    Search([&](SceneObject &object) {
        if (!Answers(object, key) || !InReach(object)) return false;
        answering = &object;
        return true;
    });
    if (answering) BringIntoView(*answering);
    return answering;
}

void ForgetFrame() {
    if (Now().image) Now().image->Object().Destroy();
    Now() = {};
}

static SceneObject *Framed() {
    SceneObject *object = Now().object.Get();
    return object && PlaceToTouch(*object) ? object : nullptr;
}

SceneObject *FramedControl() {
    SceneObject *object = Framed();
    return object && object->Get<Control>() ? object : nullptr;
}

bool FollowArrow(const std::string &key) {
    constexpr float Endless = std::numeric_limits<float>::infinity();
    const bool page = key == "PageUp" || key == "PageDown"; // for texts only
    const Vec2 direction = key == "Up" || key == "PageUp"       ? Vec2(0, 1)
                           : key == "Down" || key == "PageDown" ? Vec2(0, -1)
                           : key == "Left"                      ? Vec2(-1, 0)
                           : key == "Right"                     ? Vec2(1, 0)
                                                                : Vec2(0);
    if (direction == Vec2(0)) return false;
    const SceneObject *before = Framed();
    if (Slider *slider = before ? before->Get<Slider>() : nullptr; slider && direction.x != 0) {
        slider->Change(slider->Value() + direction.x * (slider->high - slider->low) / 20);
        return true;
    }
    const auto roll = [&](const SceneObject &object) {
        ScrollArea *text = TextAt(object);
        if (!text || !text->Hides(direction)) return false;
        text->Roll(direction * (page ? 0.9f : 0.4f));
        return true;
    };
    if (before && roll(*before)) return true;
    // The first arrow only shows where one is: near what has gone, or at the upper left.
    const Vec2 from = before ? MiddleOf(*before) : Now().place.value_or(Vec2(0, App::ScreenHeight()));
    const auto way = [&](const SceneObject &object) {
        constexpr float Aside = 2.5f; // counts more than what lies ahead
        const Vec2 apart = MiddleOf(object) - from;
        const float ahead = glm::dot(apart, direction);
        if (page && !object.Get<ScrollArea>()) return Endless;
        if (!before || page) return Answers(object, "Escape") ? Endless : glm::length(apart);
        return ahead > 2 ? ahead + Aside * glm::length(apart - direction * ahead) : Endless;
    };
    SceneObject *next = nullptr;
    float nearest = Endless;
    Search([&](SceneObject &object) {
        if (!object.Get<Control>() && !object.Get<ScrollArea>()) return false;
        if (const float far = way(object); far < nearest && CanBeFramed(object)) {
            nearest = far;
            next = &object;
        }
        return false;
    });
    if (!next) return true;
    BringIntoView(*next);
    Surround(*next);
    if (!before || page) roll(*next);
    return true;
}

}
