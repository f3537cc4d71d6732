/*
 * Builds the ready-made controls as small trees of scene objects and hands back the component that
 * runs each one. The helpers stack: NewRect places a child, NewImage and NewLabel hang a picture
 * or a text on it, and the larger controls are put together from those. Corners, margins and text
 * sizes mostly follow from the size passed in, so that controls of different sizes keep one look.
 * The callback that sets up a composite control's component also gives it references to its
 * pieces.
 */
#include "engine/ui.h"

#include "engine/mesh.h"

namespace engine::ui {

// One family: rounded shapes, strong colours and white letters, to be read in the sun.
constexpr Color panelColor{0.09f, 0.12f, 0.18f, 0.95f}, fieldColor{0.17f, 0.21f, 0.30f},
    lineColor{0.45f, 0.53f, 0.68f, 0.55f}, accent{0.16f, 0.55f, 0.96f}, onColor{0.20f, 0.74f, 0.36f},
    quiet{0.72f, 0.77f, 0.86f};

// About a quarter of the shorter side, held between 3 and 12: a height of 40 gives 10.4, 60 is
// held at 12 and 10 is raised to 3.
static float CornerFor(Vec2 size) { return std::clamp(std::min(size.x, size.y) * 0.26f, 3.0f, 12.0f); }

SceneObject &NewCanvas(std::string_view name, SceneObject *parent, int order, Vec2 reference) {
    SceneObject &object = SceneObject::New(name, parent);
    object.Add<UiRect>().Fill();
    object.Add<Canvas>([&](Canvas &canvas) {
        canvas.order = order;
        canvas.SetReferenceSize(reference);
    });
    return object;
}

UiRect &NewRect(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, Vec2 pivot) {
    return parent.AddChild(name).Add<UiRect>([&](UiRect &rect) { rect.Place(anchor, position, size, pivot); });
}

Image &NewImage(
    SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, Color color, SpritePtr sprite) {
    // The setup captures by reference and moves the sprite out, so it relies on Add running it
    // once, before Add returns.
    return NewRect(parent, name, anchor, position, size).Object().Add<Image>([&](Image &image) {
        image.color = color;
        image.sprite = std::move(sprite);
    });
}

Label &NewLabel(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, std::string text,
    float textSize, Label::Align align, Color color) {
    return NewRect(parent, name, anchor, position, size).Object().Add<Label>([&](Label &label) {
        label.size = textSize;
        label.align = align;
        label.color = color;
        label.takesFingers = false; // what lies below it does
        label.SetText(std::move(text));
    });
}

Button &NewButton(
    SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, std::string text, Color color) {
    Image &face = NewImage(parent, name, anchor, position, size, color);
    face.corner = CornerFor(size);
    // Follows the height but stays between 1.5 and 4: 40 gives 3.2, while 60 would give 4.8 and is
    // held at 4. The text size below is found the same way, 17.6 for 40 and 22 for 60.
    face.edge = std::clamp(size.y * 0.08f, 1.5f, 4.0f);
    Label &label = NewLabel(
        face.Object(), "Text", {0, 0}, {0, 0}, {0, 0}, std::move(text), std::clamp(size.y * 0.44f, 10.0f, 22.0f));
    // The zeros given to NewLabel are only placeholders until this Fill stretches the text over
    // the face, less 6 at either side and the strip that the edge takes.
    label.Get<UiRect>()->Fill(6, face.edge, 6, 0);
    label.bold = label.fits = true;
    label.outline = {0, 0, 0, 0.28f};
    return face.Object().Add<Button>([&](Button &button) { button.face = face; });
}

Image &NewPanel(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size) {
    Image &panel = NewImage(parent, name, anchor, position, size, panelColor);
    panel.corner = 14;
    panel.shadow = 10;
    return panel;
}

// Both states are built at full size, one upon the other: the grey half lies on the toggle itself,
// the green one on a canvas above it. Switching that canvas is enough to change the picture, as
// the grey half can stay where it is.
Toggle &NewToggle(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size) {
    // Six less than the height: a toggle 30 high gets a knob of 24, which leaves 3 above and
    // below.
    const float knob = size.y - 6;
    auto half = [&](SceneObject &on, Color track, float side) {
        Image &ground = NewImage(on, "Track", {0.5f, 0.5f}, {0, 0}, size, track);
        ground.corner = size.y / 2;
        // The side serves as anchor and as choice of sign: 0 moves the knob right from the left
        // end, 1 moves it left from the right end, each by half the height.
        Image &dot = NewImage(ground.Object(), "Knob", {side, 0.5f}, {side > 0.5f ? -size.y / 2 : size.y / 2, 0},
            {knob, knob}, colors::White);
        dot.corner = knob / 2;
        dot.shadow = 2;
    };
    SceneObject &object = NewRect(parent, name, anchor, position, size).Object();
    half(object, {0.34f, 0.39f, 0.49f}, 0);
    SceneObject &on = NewCanvas("On", &object, 0); // a layer has a switch of its own for all that lies on it
    half(on, onColor, 1);
    return object.Add<Toggle>([&](Toggle &toggle) { toggle.mark = on.Need<Canvas>(); });
}

Slider &NewSlider(
    SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, float low, float high) {
    SceneObject &object = NewRect(parent, name, anchor, position, size).Object();
    // Both shrink with a low slider: at a height of 30 they are 8 and 22, at 16 they are 6.4 and
    // 16.
    const float thickness = std::min(8.0f, size.y * 0.4f), knob = std::min(22.0f, size.y);
    Image &track = NewImage(object, "Track", {0, 0}, {0, 0}, {0, 0}, {0.34f, 0.39f, 0.49f});
    // What the track leaves of the height is split evenly: at height 30 and thickness 8 that is 11
    // on each side.
    track.Get<UiRect>()->Fill(0, (size.y - thickness) / 2, 0, (size.y - thickness) / 2);
    track.corner = thickness / 2;
    // A child of the track, so that Fill spans the thin track and not the full height of the
    // slider.
    Image &filled = NewImage(track.Object(), "Filled", {0, 0}, {0, 0}, {0, 0}, accent);
    filled.Get<UiRect>()->Fill();
    filled.corner = thickness / 2;
    Image &handle = NewImage(object, "Handle", {0, 0.5f}, {0, 0}, {knob, knob}, colors::White);
    handle.corner = knob / 2;
    handle.shadow = 3;
    return object.Add<Slider>([&](Slider &slider) {
        slider.low = low;
        slider.high = high;
        slider.face = handle;
        slider.filled = filled.Get<UiRect>();
        slider.handle = handle.Get<UiRect>();
        // Last, so that Set finds the range and all the pieces in place.
        slider.Set(low);
    });
}

/// The ground of whatever holds a text that the player can change.
static Image &NewField(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size) {
    Image &field = NewImage(parent, name, anchor, position, size, fieldColor);
    field.corner = CornerFor(size);
    // NewTextInput finds this child by its name, so both places must use the same one.
    Image &line = NewImage(field.Object(), "Border", {0, 0}, {0, 0}, {0, 0}, lineColor);
    line.Get<UiRect>()->Fill();
    line.corner = field.corner;
    line.ring = 1.2f;
    line.takesFingers = false;
    return field;
}

TextInput &NewTextInput(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size,
    std::string placeholder, int mostUnits) {
    Image &field = NewField(parent, name, anchor, position, size);
    const float textSize = std::clamp(size.y * 0.48f, 10.0f, 18.0f);
    // The labels inside do not wrap, so a long text runs past the window and Clipping has to cut
    // it off.
    UiRect &window = NewRect(field.Object(), "Window", {0, 0}, {0, 0}, {0, 0}).Fill(10, 1, 10, 1);
    window.Object().Add<Clipping>();
    // Hint and typed text share size, alignment and rect, so the hint stands just where the first
    // letters will appear.
    auto write = [&](const char *part, std::string text, Color color) -> Label & {
        Label &label = NewLabel(
            window.Object(), part, {0, 0}, {0, 0}, {0, 0}, std::move(text), textSize, Label::Align::Left, color);
        label.Get<UiRect>()->Fill();
        label.rich = label.wraps = false;
        return label;
    };
    Label &hint = write("Placeholder", std::move(placeholder), quiet.WithAlpha(0.6f));
    Label &label = write("Text", "", colors::White);
    return field.Object().Add<TextInput>([&](TextInput &input) {
        input.border = field.Object().Find("Border")->Get<Image>();
        input.label = label;
        input.placeholder = hint;
        input.mostUnits = mostUnits;
    });
}

Dropdown &NewDropdown(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size,
    std::vector<std::string> options) {
    Image &field = NewField(parent, name, anchor, position, size);
    Label &caption = NewLabel(field.Object(), "Text", {0, 0}, {0, 0}, {0, 0}, "",
        std::clamp(size.y * 0.48f, 10.0f, 18.0f), Label::Align::Left);
    // The 26 kept free on the right hold the arrow, which is 20 wide and set 15 in from that edge.
    caption.Get<UiRect>()->Fill(10, 0, 26, 0);
    caption.wraps = false;
    caption.fits = true; // never beneath the arrow
    NewLabel(field.Object(), "Arrow", {1, 0.5f}, {-15, 0}, {20, size.y}, "▼", 10, Label::Align::Middle, quiet);
    return field.Object().Add<Dropdown>([&](Dropdown &dropdown) {
        dropdown.face = field;
        dropdown.caption = caption;
        dropdown.options = std::move(options);
        dropdown.Refresh();
    });
}

/// A picture of a few colours that run into each other, from the lower left on.
static SpritePtr Blend(const std::vector<Color> &run, bool upwards) {
    // The run needs two colours at least, as run.size() - 2 below would wrap round to a huge index
    // with fewer.
    constexpr int length = 96;
    auto texture =
        std::make_shared<Texture>(upwards ? 1 : length, upwards ? length : 1, std::vector<std::uint8_t>(), true, false);
    for (int i = 0; i < length; i++) {
        // The whole part picks a pair of neighbours, the fraction mixes them. With seven colours
        // and i = 48 this is about 3.03: the fourth colour with 3% of the fifth.
        const float place = static_cast<float>(i) / (length - 1) * static_cast<float>(run.size() - 1);
        // At i = 95 the place is 6, where no further pair begins; held at 5, the mix becomes 1 and
        // gives the last colour itself.
        const auto before = std::min(static_cast<std::size_t>(place), run.size() - 2);
        texture->SetPixel(upwards ? 0 : i, upwards ? length - 1 - i : 0,
            Lerp(run[before], run[before + 1], place - static_cast<float>(before)));
    }
    return std::make_shared<Sprite>(Sprite{texture});
}

ColorPicker &NewColorPicker(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size) {
    constexpr float strip = 22, gap = 10, mark = 16;
    SceneObject &object = NewRect(parent, name, anchor, position, size).Object();
    auto layer = [](SceneObject &below, const char *part, SpritePtr sprite) -> Image & {
        Image &image = NewImage(below, part, {0, 0}, {0, 0}, {0, 0}, colors::White, std::move(sprite));
        image.Get<UiRect>()->Fill();
        return image;
    };
    auto ring = [](SceneObject &below, Vec2 extent) -> UiRect & {
        Image &image = NewImage(below, "Mark", {0, 0}, {0, 0}, extent, colors::White);
        image.corner = std::min(extent.x, extent.y) / 2;
        image.ring = 2.5f;
        return *image.Get<UiRect>();
    };
    // Has no sprite: its plain colour is the ground that the two gradients shade, white from the
    // left and black from below. At a width of 200 it is 168 wide, and the hues begin at 178.
    Image &tones = layer(object, "Tones", {});
    tones.Get<UiRect>()->Fill(0, 0, strip + gap, 0);
    // Each gradient fades to its own colour at alpha 0; fading to another transparent colour would
    // tint the pixels in between.
    layer(tones.Object(), "White", Blend({colors::White, colors::White.WithAlpha(0)}, false));
    layer(tones.Object(), "Black", Blend({colors::Black, colors::Black.WithAlpha(0)}, true));
    Image &hues = layer(object, "Hues",
        Blend({colors::Red, {1, 1, 0}, colors::Green, {0, 1, 1}, colors::Blue, {1, 0, 1}, colors::Red}, true));
    hues.Get<UiRect>()->Fill(size.x - strip, 0, 0, 0);
    return object.Add<ColorPicker>([&](ColorPicker &picker) {
        picker.tones = tones;
        picker.hues = hues.Get<UiRect>();
        // Made after the gradients, so that it follows them among the children of the tones.
        picker.toneMark = ring(tones.Object(), {mark, mark});
        picker.hueMark = ring(hues.Object(), {strip + 6, 10});
        picker.Set(colors::White);
    });
}

ScrollArea &NewScrollArea(
    SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, float contentHeight) {
    SceneObject &object = NewRect(parent, name, anchor, position, size).Object();
    object.Add<Clipping>();
    // Anchor and pivot both lie in the middle of the top edge, so the content starts level with
    // the area's top, and what is higher than the area hangs out below, where Clipping hides it.
    UiRect &content = NewRect(object, "Content", {0.5f, 1}, {0, 0}, {size.x, contentHeight}, {0.5f, 1});
    Image &bar = NewImage(object, "Bar", {1, 1}, {-3, 0}, {3, 0}, quiet.WithAlpha(0.55f));
    bar.corner = 1.5f;
    bar.takesFingers = false;
    return object.Add<ScrollArea>([&](ScrollArea &area) {
        area.content = content;
        area.bar = bar;
    });
}

}
