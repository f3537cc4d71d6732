/*
 * Leads a frame from control to control by the arrow keys, and finds the control that answers to a
 * key. FollowArrow first offers the key to a framed slider or text; if neither uses it, it
 * compares what the shown canvases hold, scrolls the nearest match into view and surrounds it. The
 * record behind Now holds the framed object, the image around it and the place where the next
 * search may begin. Surround and ForgetFrame replace that record as a whole.
 */
#include "engine/key_controls.h"

#include "engine/app.h"
#include "engine/ui_frame.h"

#include <algorithm>
#include <tuple>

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
    // One hidden side is enough. A text that fits its window gives null and is no stop for the
    // arrows.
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
    // Children come before their parent, the last child first. A test that returns true ends the
    // search; one that returns false throughout is shown the whole active tree, which is how
    // FollowArrow compares distances.
    if (!object.IsActive()) return false;
    const std::vector<SceneObject *> &children = object.Children();
    return std::any_of(children.rbegin(), children.rend(), [&](SceneObject *child) { return Search(*child, found); }) ||
           found(object);
}
template <class Found> void Search(const Found &found) {
    const std::vector<Canvas *> canvases = ShownCanvases();
    std::any_of(canvases.rbegin(), canvases.rend(), [&](Canvas *canvas) { return Search(canvas->Object(), found); });
}

/// A row may be one large control, of which only a key is seen.
const SceneObject &Seen(const SceneObject &object) {
    const Control *control = object.Get<Control>();
    return control && control->face ? control->face->Object() : object;
}

Vec2 MiddleOf(const SceneObject &object) {
    const UiFrame frame = UiFrame::Of(Seen(object));
    return frame.ToScreen(frame.Low() + frame.size * 0.5f);
}

/// Sheets behind dialogs take fingers, too.
bool FillsScreen(const SceneObject &object) {
    Vec2 low, high;
    UiFrame::Of(object).Bounds(low, high);
    // On a screen of 1000 by 2000 a control of 900 by 1200 has shares of 0.9 and 0.6 and is passed
    // over; one of 900 by 200 is an ordinary wide button.
    const Vec2 share = (high - low) / Vec2(App::ScreenWidth(), App::ScreenHeight());
    return share.x > 0.8f && share.y > 0.5f;
}

bool CanBeFramed(const SceneObject &object) {
    const Control *control = object.Get<Control>();
    return (control ? control->IsUsable() && !FillsScreen(object) : TextAt(object) != nullptr) && InReach(object);
}

/// From edge to edge: beside a wide control nothing lies but what is beyond its ends. What lies aside counts more than
/// what lies ahead.
float WayTo(const SceneObject &object, const SceneObject &from, Vec2 direction) {
    // To the right, from x 0 to 100 and y 0 to 40, to a control at x 150 to 250 and y 60 to 100:
    // 50 ahead, a gap of 20 aside and middles 60 apart give 50 + 2.5 * 20 + 0.2 * 60 = 112.
    constexpr float Aside = 2.5f, OffMiddle = 0.2f;
    const int along = direction.x != 0 ? 0 : 1, across = 1 - along;
    Vec2 low, high, fromLow, fromHigh;
    UiFrame::Of(Seen(object)).Bounds(low, high);
    UiFrame::Of(Seen(from)).Bounds(fromLow, fromHigh);
    // Mirrored, so that the rest deals with growing numbers only: 10 to 30 becomes -30 to -10. The
    // pairs hold copies, so neither end is overwritten before it is read.
    if (direction[along] < 0) {
        std::tie(low, high) = std::pair(-high, -low);
        std::tie(fromLow, fromHigh) = std::pair(-fromHigh, -fromLow);
    }
    const Vec2 middle = (low + high) * 0.5f, fromMiddle = (fromLow + fromHigh) * 0.5f;
    // It must begin beyond the middle of the old one and have its own middle beyond the old one's
    // end, so a slight overlap is allowed. The framed control itself drops out here, too.
    if (low[along] < fromMiddle[along] || middle[along] < fromHigh[along])
        return std::numeric_limits<float>::infinity();
    const float gap = std::max({low[across] - fromHigh[across], fromLow[across] - high[across], 0.0f});
    return std::max(low[along] - fromHigh[along], 0.0f) + Aside * gap +
           OffMiddle * std::abs(middle[across] - fromMiddle[across]);
}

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
    // The middle is kept in pixels: should the object go, the next arrow starts from there.
    Now() = {object, image, MiddleOf(object)};
}

SceneObject *ControlAnswering(const std::string &key) {
    SceneObject *answering = nullptr;
    // A control that has the key but is out of reach does not end the search. Scrolling waits
    // until the search is over.
    Search([&](SceneObject &object) {
        if (!Answers(object, key) || !InReach(object)) return false;
        answering = &object;
        return true;
    });
    if (answering) BringIntoView(*answering);
    return answering;
}

void ForgetFrame(std::optional<Vec2> place) {
    if (Now().image) {
        Now().image->SetEnabled(false); // or two would show for a frame
        Now().image->Object().Destroy();
    }
    Now() = {{}, {}, place};
}

// Null while the object is gone or cannot be touched. The record stays, so the frame counts again
// once its page is back on top.
static SceneObject *Framed() {
    SceneObject *object = Now().object.Get();
    return object && PlaceToTouch(*object) ? object : nullptr;
}

// A framed text gives null, as there is nothing to press.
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
    if (Slider *slider = before ? before->Get<Slider>() : nullptr) {
        // 1 or -1 along the slider, 0 across it. If its right side points up, Up gives 1, while
        // Right gives 0 and leads on to another control.
        const float along =
            std::round(glm::dot(direction, Normalized(UiFrame::Of(*before).right))); // it may stand upright
        // A twentieth of the range, but at least 1 for whole numbers: 0 to 100 moves by 5, a whole
        // 0 to 10 by 1. A slider at its end still keeps the key.
        const float step = std::max((slider->high - slider->low) / 20, slider->whole ? 1.0f : 0.0f);
        if (along != 0) {
            slider->Change(slider->Value() + along * step);
            return true;
        }
    }
    // False once nothing is hidden on that side, so the same arrow then leads out of the text.
    const auto roll = [&](const SceneObject &object) {
        ScrollArea *text = TextAt(object);
        if (!text || !text->Hides(direction)) return false;
        text->Roll(direction * (page ? 0.9f : 0.4f));
        return true;
    };
    if (before && roll(*before)) return true;
    // The first arrow only shows where one is: near what has gone, or at the upper left.
    const Vec2 from = before ? MiddleOf(*before) : Now().place.value_or(Vec2(0, App::ScreenHeight()));
    // Page keys look for scroll areas alone. Without a frame plain distance decides, and what
    // answers to Escape is left out, so the first arrow does not land on it.
    const auto way = [&](const SceneObject &object) {
        if (page && !object.Get<ScrollArea>()) return Endless;
        if (before && !page) return WayTo(object, *before, direction);
        return Answers(object, "Escape") ? Endless : glm::distance(MiddleOf(object), from);
    };
    SceneObject *next = nullptr;
    float nearest = Endless;
    Search([&](SceneObject &object) {
        if (!object.Get<Control>() && !object.Get<ScrollArea>()) return false;
        // CanBeFramed is asked only about what would win. Of two equally near the first found
        // stays, which is the upper one.
        if (const float far = way(object); far < nearest && CanBeFramed(object)) {
            nearest = far;
            next = &object;
        }
        return false;
    });
    // Nothing lies that way: the frame stays where it is, and the key still counts as used.
    if (!next) return true;
    // Before Surround, which notes the place on the screen that scrolling would change.
    BringIntoView(*next);
    Surround(*next);
    // A first arrow or a page key scrolls the text it arrives at; an arrow coming from another
    // control only frames it.
    if (!before || page) roll(*next);
    return true;
}

}
