/*
 * Holds the building blocks of the screens: layers that fit the window, panels, pictures, outlined
 * text and buttons, with small components that keep them up to date. The functions make the
 * objects and set their first state. Where something has to follow a changing value, they add a
 * component that looks at it again in each frame. Those components hold references to the graphics
 * they steer and change them in place.
 */
#include "content/scenes/screen.h"

#include "engine/app.h"
#include "engine/time.h"

#include <cmath>

namespace content::look {

namespace {

class ShownWith : public Component {
public:
    Ref<Component> leader;
    std::vector<Ref<Graphic>> parts;

private:
    // Applied at once, so the parts do not show the wrong state until the first late frame.
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override {
        // A leader that no longer exists counts as switched off, which hides its parts.
        const bool on = leader && leader->IsEnabled();
        for (const Ref<Graphic> &part : parts)
            if (part && part->IsEnabled() != on) part->SetEnabled(on);
    }
};

class StarsEndAlike : public Component {
public:
    Ref<Image> offered, earned;
    float right = 0;

private:
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override {
        for (const Ref<Image> &row : {offered, earned}) {
            UiRect &rect = *row->Get<UiRect>();
            // Moves a row right by its unfilled share, so that the last star offered ends at
            // "right". With right -10, fill 0.6 and a width of 100, x becomes -10 + 40 = 30. Both
            // rows use the fill of "offered", so earned stars stay on top of the offered ones.
            rect.SetAnchoredPosition({right + (1 - offered->fill) * rect.Size().x, rect.AnchoredPosition().y});
        }
    }
};

class Invitation : public Component {
public:
    std::function<bool()> isNext;
    Ref<Image> frame;

private:
    void OnLateFrame() override {
        constexpr float Beat = 0.8f; // seconds
        // Asked in every late frame while the component is on, so the function should be quick,
        // and it must not be empty.
        const bool on = isNext();
        if (frame->IsEnabled() != on) frame->SetEnabled(on);
        // The strength swings between 0.5 and 1 once in 0.8 seconds: full at 0.2 seconds, weakest
        // at 0.6.
        if (on) frame->color = Gold.WithAlpha(0.75f + 0.25f * std::sin(Time::Now() * 6.283f / Beat));
    }
};

void Fit(Canvas &layer) {
    const float wide = static_cast<float>(App::ScreenWidth()) / static_cast<float>(App::ScreenHeight());
    // A screen narrower than the reference is matched by width, others by height, so the whole
    // reference area stays visible. For a reference of 16:9, a 4:3 screen gives 0 and a 2:1 screen
    // gives 1.
    layer.match = wide < layer.ReferenceSize().x / layer.ReferenceSize().y ? 0 : 1;
}

/// Windows change their shape.
class Fitting : public Component {
    void OnFrame() override { Fit(*Get<Canvas>()); }
};

}

// Fits once right away, then leaves it to the component to follow later changes. The object needs
// its Canvas already.
void FitNarrow(SceneObject &canvas) {
    Fit(*canvas.Get<Canvas>());
    canvas.Add<Fitting>();
}

SceneObject &NewLayer(GameScene &game, const char *name, int order, Vec2 reference) {
    SceneObject &canvas = ui::NewCanvas(name, nullptr, order, reference);
    canvas.MoveToScene(game.scene);
    FitNarrow(canvas);
    return canvas;
}

Image &Panel(SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, Vec2 size, Color color) {
    return ui::NewImage(parent, name, anchor, place, size, color, icons::Panel());
}

Image &Picture(
    SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, Vec2 size, SpritePtr sprite, Color color) {
    Image &image = ui::NewImage(parent, name, anchor, place, size, color, std::move(sprite));
    image.keepAspect = true;
    // A picture laid over a button must not catch the touches meant for it.
    image.takesFingers = false;
    return image;
}

Label &Text(SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, Vec2 size, std::string text, float textSize,
    Label::Align align) {
    Label &label = ui::NewLabel(parent, name, anchor, place, size, std::move(text), textSize, align);
    label.outline = {0, 0, 0, 0.7f};
    return label;
}

void GameName(SceneObject &parent, Vec2 anchor, Vec2 place, float size) {
    constexpr Color Rim{0.12f, 0.06f, 0.14f}, Depth{0.95f, 0.36f, 0.20f};
    constexpr const char *Spaced = // letters whose stems stand side by side need more room than slanting ones
        "T<space=0.02em>A<space=0.05em>R<space=0.02em>V<space=0.04em>E<space=0.06em>L<space=0.06em>L<space=0.03em>O";
    const auto layer = [&](const char *name, float lower, Color color, bool rimmed) {
        Label &letters = ui::NewLabel(parent, name, anchor, place - Vec2(0, lower * size),
            Vec2(size * 10, size * 1.25f), Spaced, size, Label::Align::Middle);
        letters.color = color;
        letters.bold = true;
        letters.wraps = false;
        if (rimmed) letters.outline = Rim;
    };
    // Later copies lie over earlier ones, so the white name has to come last. At size 100 the
    // coloured depth sits 7 lower and shows beneath the letters.
    layer("Name's rim", 0, Rim, true);
    layer("Name's depth", 0.07f, Depth, true);
    layer("Name", 0, colors::White, false);
}

Button &Tappable(Image &image) {
    Button &button = image.Object().Add<Button>();
    button.face = image;
    return button;
}

Button &RoundButton(SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, float size, icons::Icon icon) {
    Image &ground = ui::NewImage(
        parent, name, anchor, place, {size, size}, {0.08f, 0.1f, 0.16f, 0.75f}, icons::Get(icons::Icon::Disc));
    // Rim and icon let touches through, so the disc below them is what gets pressed.
    Picture(ground.Object(), "Rim", Middle, {0, 0}, {size, size}, icons::Get(icons::Icon::Ring), {1, 1, 1, 0.55f});
    Picture(ground.Object(), "Icon", Middle, {0, 0}, Vec2(size * 0.62f), icons::Get(icon));
    return Tappable(ground);
}

void ShowWith(Component &leader, std::initializer_list<Graphic *> parts) {
    // Sits on the leader's own object, so it stops following when that object is inactive, not
    // just its component.
    leader.Object().Add<ShownWith>([&](ShownWith &shown) {
        shown.leader = leader;
        for (Graphic *part : parts)
            shown.parts.emplace_back(*part);
    });
}

void EndAlike(Image &offered, Image &earned) {
    offered.Object().Parent()->Add<StarsEndAlike>([&](StarsEndAlike &rows) {
        rows.offered = offered;
        rows.earned = earned;
        // The resting place is read here, so "offered" must be in position before the call.
        rows.right = offered.Get<UiRect>()->AnchoredPosition().x;
    });
}

void Invite(SceneObject &button, std::function<bool()> isNext) {
    constexpr float Wide = 4;
    Image &frame = ui::NewImage(button, "Invitation", Middle, {0, 0}, {0, 0}, Gold);
    frame.Get<UiRect>()->Fill();
    // Comes after Fill, which lays the frame edge to edge; the extra 4 then lets it stand out by 2
    // on each side.
    frame.Get<UiRect>()->SetSizeDelta(Vec2(Wide));
    frame.ring = Wide;
    const Image *face = button.Get<Image>();
    // On a disc the corner is as large as the button is wide, which makes the frame round; other
    // shapes get a corner of 10.
    frame.corner = face && face->sprite == icons::Get(icons::Icon::Disc) ? button.Get<UiRect>()->Size().x : 10;
    frame.takesFingers = false;
    frame.SetEnabled(false);
    button.Add<Invitation>([&](Invitation &invitation) {
        invitation.isNext = std::move(isNext);
        invitation.frame = frame;
    });
}

}
