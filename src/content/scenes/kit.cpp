/*
 * Builds the boxes, keys, fields and scrolling lists of the menus from two layout parts: a `Stack`
 * that arranges its children, and a `Cell` on a child that tells the size or share it wants. The
 * makers put these on new objects and leave the placing of cells to the stack. In the late frame
 * an outermost stack collects its cells, measures them, places them and goes on into nested
 * stacks, so text or visibility changed meanwhile is taken in. `Beside` and `Painted` also work in
 * the late frame, correcting icons and colours after other code has written them.
 */
#include "content/scenes/kit.h"

#include "content/icons/glyph.h"
#include "engine/app.h"

#include <algorithm>

namespace content::kit {

using namespace look;

namespace {

// Lives for one `Arrange` only; `Measure` fills in `size` step by step.
struct Item {
    UiRect *rect;
    Cell *cell;
    Vec2 size{0, 0};
};

// A child without a cell is left to its own anchors. One that is inactive, or a label switched
// off, takes neither room nor gap.
std::vector<Item> ItemsOf(const SceneObject &stack) {
    std::vector<Item> items;
    for (SceneObject *child : stack.Children()) {
        Cell *cell = child->Get<Cell>();
        const Label *label = child->Get<Label>();
        if (!cell || !child->IsActive() || (label && !label->IsEnabled())) continue;
        items.push_back({child->Get<UiRect>(), cell});
    }
    return items;
}

// Needs the item's width first, since wrapped words and nested stacks get their height from it.
// Measuring a nested stack also moves its children; `Arrange` runs it again with the final size.
float HeightOf(const Item &item) {
    if (item.cell->size.y > 0) return item.cell->size.y;
    if (Stack *stack = item.rect->Object().Get<Stack>()) return stack->Arrange(item.size.x);
    if (const Label *label = item.rect->Object().Get<Label>()) return label->PreferredHeight(item.size.x);
    return 0;
}

// Without a fixed width only a label has one of its own: a nested stack in a row needs a width or
// a share, or it gets 0.
float WidthOf(const Item &item) {
    if (item.cell->size.x > 0) return item.cell->size.x;
    const Label *label = item.rect->Object().Get<Label>();
    return label ? label->PreferredWidth() + 1 : 0;
}

/// Gives each its size in a room whose height may be open (0); returns the height they take.
float Measure(const Stack &stack, std::vector<Item> &items, Vec2 room) {
    const int along = stack.across ? 0 : 1;
    // With an open height there is nothing to divide, so a cell with a share is then measured like
    // the others.
    const auto waits = [&](const Item &item) { return item.cell->share > 0 && room[along] > 0; }; // for what is left
    // The count less 1 is -1 for an empty stack, which the maximum turns into 0.
    float used = stack.gap * std::max(0.0f, static_cast<float>(items.size()) - 1), shares = 0, tallest = 0;
    for (Item &item : items) {
        if (!stack.across) item.size.x = item.cell->size.x > 0 ? item.cell->size.x : room.x;
        if (waits(item))
            shares += item.cell->share;
        else
            item.size[along] = stack.across ? WidthOf(item) : HeightOf(item);
        used += item.size[along];
    }
    for (Item &item : items) {
        // Cells that overrun the room leave 0 to share, not a negative size.
        if (waits(item)) item.size[along] = std::max(0.0f, room[along] - used) * item.cell->share / shares;
        // Heights in a row wait until here, since a shared width decides how words wrap.
        if (stack.across) item.size.y = HeightOf(item);
        tallest = std::max(tallest, item.size.y);
    }
    return stack.across ? tallest : used;
}

}

// The margin runs left, bottom, right, top, so placing starts at `x` and `w`. With `high` at 0 the
// height follows the content; otherwise the given one is kept, whatever the content needs. The
// result includes the margins.
float Stack::Arrange(float width, float high) {
    std::vector<Item> items = ItemsOf(Object());
    const Vec2 room(width - margin.x - margin.z, high > 0 ? high - margin.y - margin.w : 0);
    const float needed = Measure(*this, items, room), line = high > 0 ? room.y : needed;
    Vec2 at(margin.x, margin.w);
    for (Item &item : items) {
        if (across && item.cell->size.y <= 0) item.size.y = line;
        const Vec2 off = across ? Vec2(0, (line - item.size.y) / 2) : Vec2((room.x - item.size.x) / 2, 0);
        // `at.y` counts down from the top while places count up, hence the minus.
        item.rect->Place({0, 1}, {at.x + off.x, -at.y - off.y}, item.size, {0, 1});
        // `Measure` knew only the open height of a nested stack; its own shares need the final
        // one.
        if (Stack *stack = item.rect->Object().Get<Stack>(); stack && stack != this)
            stack->Arrange(item.size.x, item.size.y);
        (across ? at.x : at.y) += (across ? item.size.x : item.size.y) + gap;
    }
    return line + margin.y + margin.w;
}

void Stack::OnLateFrame() {
    const SceneObject *parent = Object().Parent();
    // The outer stack arranges this one. Doing it here too would let a growing stack overrule the
    // height it was given.
    if (parent && parent->Get<Stack>() && Object().Get<Cell>()) return;
    UiRect &rect = Object().Need<UiRect>();
    const float high = Arrange(rect.Size().x, grows ? 0 : rect.Size().y);
    if (grows && high != rect.Size().y) rect.SetHeight(high);
}

// Makers

namespace {

SceneObject &NewCell(SceneObject &parent, const char *name, Place place) {
    SceneObject &object = ui::NewRect(parent, name, Middle, {0, 0}, {place.width, place.high}).Object();
    object.Add<Cell>([&](Cell &cell) {
        cell.size = {place.width, place.high};
        cell.share = place.share;
    });
    return object;
}

SceneObject &NewStack(SceneObject &parent, const char *name, Place place, bool across, float gap, Vec4 margin) {
    SceneObject &object = NewCell(parent, name, place);
    object.Add<Stack>([&](Stack &stack) {
        stack.across = across;
        // This matters only for a stack that arranges itself; a nested one gets its height from
        // its parent.
        stack.grows = place.high <= 0;
        stack.gap = gap;
        stack.margin = margin;
    });
    return object;
}

/// The title over a control, and the place for the control.
SceneObject &Titled(SceneObject &parent, const std::string &title, Place place) {
    SceneObject &box = Column(parent, title.empty() ? "Control" : title.c_str(), place, 2);
    if (!title.empty()) Words(box, title, Small, {0, 18}, Label::Align::Left, Soft);
    return box;
}

// Gives a ready widget a cell, so that a stack sees it. The width stays open, so a column
// stretches it and the width it was made with is lost.
template <class Widget> Widget &Fitted(Widget &widget, float high = Row - Gap) {
    widget.Object().template Add<Cell>([&](Cell &cell) { cell.size.y = high; });
    return widget;
}

/// A field with the line that says what is wrong.
TextInput &NewField(
    SceneObject &parent, const std::string &title, std::string hint, int mostUnits, float high, Place place) {
    SceneObject &box = Titled(parent, title, place);
    TextInput &field =
        Fitted(ui::NewTextInput(box, "Field", Middle, {0, 0}, {200, 34}, std::move(hint), mostUnits), high);
    Label &error = Words(box, "", Small, {}, Label::Align::Left, Mistake);
    // Renamed from "Text", the name by which `TextOf` searches.
    error.Object().SetName("Error");
    // Switched off, the line takes no room in the box; once a mistake switches it on, the next
    // arranging gives it a place.
    error.SetEnabled(false);
    field.Object().Add<MenuInputField>([&](MenuInputField &held) { held.errorText = error; });
    return field;
}

}

SceneObject &Column(SceneObject &parent, const char *name, Place place, float gap, Vec4 margin) {
    return NewStack(parent, name, place, false, gap, margin);
}

SceneObject &Across(SceneObject &parent, const char *name, Place place, float gap, Vec4 margin) {
    return NewStack(parent, name, place, true, gap, margin);
}

SceneObject &Card(SceneObject &parent, const char *name, Place place) {
    SceneObject &card = Column(parent, name, place, 2, {12, 8, 12, 8});
    Paint(card, Lifted);
    return card;
}

SceneObject &Line(SceneObject &parent, const char *name, Place place) {
    SceneObject &line = Across(parent, name, place, 2, {12, 0, 12, 0});
    Paint(line, Lifted);
    return line;
}

Image &Paint(SceneObject &box, Color color, float corner) {
    return box.Add<Image>([&](Image &image) {
        image.color = color;
        image.corner = corner;
    });
}

Label &Words(SceneObject &parent, std::string text, float size, Place place, Label::Align align, Color color) {
    return NewCell(parent, "Text", place).Add<Label>([&](Label &label) {
        label.size = size;
        label.align = align;
        label.color = color;
        label.ground = Lifted;
        label.bold = size >= Strong;
        label.takesFingers = false;
        label.sprites = icons::For(icons::Label::Game);
        label.SetText(std::move(text));
    });
}

Image &Sign(SceneObject &parent, SpritePtr sprite, float size, Color color) {
    return NewCell(parent, "Icon", {size, size}).Add<Image>([&](Image &image) {
        image.sprite = std::move(sprite);
        image.color = color;
        image.keepAspect = true;
        image.takesFingers = false;
    });
}

// The track is the cell, and fill and words lie over it by anchors. The fill is returned, and
// `TextOf` gets from it to the words through the parent they share.
Image &Meter(SceneObject &parent, Color color, Place place) {
    SceneObject &track = NewCell(parent, "Meter", place);
    Paint(track, Well, 0);
    Image &filled = ui::NewImage(track, "Filled", Middle, {0, 0}, {0, 0}, color);
    filled.Get<UiRect>()->Fill();
    filled.filling = Image::Filling::Horizontal;
    Label &text = ui::NewLabel(track, "Text", Middle, {0, 0}, {0, 0}, "", Small);
    text.Get<UiRect>()->Fill(6, 0, 6, 0);
    text.outline = {0, 0, 0, 0.6f};
    text.fits = true;
    text.wraps = text.takesFingers = filled.takesFingers = false;
    return filled;
}

// Keys

namespace {

/// The picture stands before the words, and both in the middle of the key, whatever the rules write.
class Beside : public Component {
public:
    static constexpr float Size = 26, Space = 8;
    Ref<Label> words;
    Ref<UiRect> icon;

private:
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override {
        const float room = Object().Need<UiRect>().Size().x - 2 * Space;
        const bool alone = words->Text().empty(), none = !icon->Object().IsActive();
        // A key 200 wide with words 60 wide gives `at` = -34 and `left` = 42. The icon spans -47
        // to -21 from the middle; the words, centred between 42 and 192, span -13 to 47. That
        // leaves a gap of 8 and the pair in the middle.
        const float wide = std::min(words->PreferredWidth(), room - Size - Space);
        const float at = alone ? 0 : -(wide + Space) / 2, left = none ? Space : 2 * Space + Size;
        if (icon->AnchoredPosition().x != at) icon->SetAnchoredPosition({at, 1});
        UiRect &rect = *words->Get<UiRect>();
        if (rect.OffsetLow().x != left) rect.SetOffsetLow({left, rect.OffsetLow().y});
    }
};

void PutIcon(SceneObject &face, Icon icon, Label *label, bool left) {
    UiRect &picture = *Picture(face, "Icon", Middle, {0, 1}, Vec2(Beside::Size), icons::Get(icon)).Get<UiRect>();
    if (!label) return;
    // On the left the icon has a fixed place, 12 to 38, and the words start at 46, so keys below
    // each other line up and `Beside` is not needed.
    if (left) {
        UiRect &words = *label->Get<UiRect>();
        picture.Place(Left, {25, 1}, Vec2(Beside::Size));
        label->align = Label::Align::Left;
        words.SetOffsetLow({46, words.OffsetLow().y});
        return;
    }
    face.Add<Beside>([&](Beside &beside) {
        beside.words = *label;
        beside.icon = picture;
    });
}

float Brightness(Color color) {
    const auto linear = [](float part) { return std::pow(part, 2.2f); };
    // The weights of red, green and blue light in sRGB, with the gamma undone by a plain power of
    // 2.2.
    return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
}

/// Darkened until white stands out from it by 4.5 to 1: the counterpart of `Legible`.
Color UnderWhite(Color color) {
    // Contrast is (1 + 0.05) / (brightness + 0.05), so 4.5 allows a brightness of at most 0.183.
    // White gets there after 14 steps, at about 0.42 in each channel, within the limit of 20.
    constexpr float Most = 1.05f / 4.5f - 0.05f;
    for (int step = 0; step < 20 && Brightness(Lerp(color, colors::White, 0.06f)) > Most; ++step)
        color = Lerp(color, colors::Black, 0.06f); // a key is lighter at its top
    return color;
}

/// One of the two colours that the rules give to what is chosen.
bool MeansChosen(Color color) { return color.a < 0.6f && color.b > color.r * 1.3f && color.b > color.g * 1.3f; }

}

// `shown` is the colour written here last. A face that differs from it was coloured by other code,
// and only then is it translated; without this memory the result would be translated again in the
// next frame.
void Painted::OnLateFrame() {
    if (!key) {
        key = Object().GetAbove<Control>();
        if (SceneObject *found = Object().Find("Bar")) bar = found->Get<Image>();
    }
    Color &face = Get<Image>()->color;
    if (face != shown) Translate(face);
    // The alpha is set afresh from `painted`, so fading does not add up over the frames.
    shown = face = painted.WithAlpha(key->IsUsable() ? 1 : 0.5f);
}

void Painted::Translate(Color color) {
    const bool grey = color.r == color.g && color.g == color.b, chosen = MeansChosen(color);
    // A grey above 0.5, such as white, becomes `Plain` and a darker one `Lifted`. Other colours
    // keep their hue and are darkened only as far as white words need.
    painted = chosen ? Plain : grey ? (color.r > 0.5f ? Plain : Lifted) : UnderWhite(color);
    if (!bar) return;
    bar->SetEnabled(chosen);
    for (const char *part : {"Text", "Icon"})
        if (SceneObject *found = Object().Find(part)) {
            Color &ink = found->Get<Graphic>()->color;
            // Only the alpha of the ink is kept, so a fade set elsewhere survives.
            ink = (chosen ? colors::White : Soft).WithAlpha(ink.a);
        }
}

// The clear outer object is both cell and button, the face inside it is what one sees, and words
// and icon are children of the face, where `TextOf` and `Painted` look for them by name.
Button &Key(SceneObject &parent, std::string text, Color color, Icon icon, Place place) {
    SceneObject &touch = NewCell(parent, text.empty() ? "Key" : text.c_str(), place);
    touch.Add<Image>([](Image &image) { image.color = colors::Clear; }); // takes fingers in the gaps too
    Image &face = ui::NewImage(touch, "Face", Middle, {0, 0}, {0, 0}, color);
    face.Get<UiRect>()->Fill(0, Gap / 2, 0, Gap / 2);
    face.corner = 10;
    // A clear key has no edge; otherwise the words are inset by it at the bottom, so they sit on
    // the surface above the edge.
    face.edge = color.a > 0 ? 3.0f : 0.0f;
    Label *label = nullptr;
    if (!text.empty()) {
        label = &ui::NewLabel(face.Object(), "Text", Middle, {0, 0}, {0, 0}, std::move(text), 16);
        label->Get<UiRect>()->Fill(8, face.edge, 8, 0);
        label->bold = label->fits = true;
        label->wraps = false;
        label->sprites = icons::For(icons::Label::Game);
    }
    if (icon != Icon::Count) PutIcon(face.Object(), icon, label, place.left);
    return touch.Add<Button>([&](Button &button) { button.face = face; });
}

Button &GoesOn(Button &key) {
    key.keys.emplace_back("Return");
    return key;
}

Button &LeadsBack(Button &key) {
    key.keys.emplace_back("Escape");
    return key;
}

MenuButton &Tab(SceneObject &parent, std::string text, Icon icon, Place place) {
    const Stack *stack = parent.Get<Stack>();
    const bool column = stack && !stack->across;
    // A share works along the stack, so in a column it would stretch the tab's height instead of
    // its width.
    if (column && place.share > 0) place.share = 0;
    Button &key = Key(parent, std::move(text), Lifted, icon, place);
    Image &bar = column ? ui::NewImage(key.face->Object(), "Bar", Left, {4, 0}, {4, 26}, Gold)
                        : ui::NewImage(key.face->Object(), "Bar", Below, {0, 4}, {44, 4}, Gold);
    bar.corner = 2;
    bar.takesFingers = false;
    return Hold<MenuButton>(key);
}

std::vector<Ref<MenuButton>> Tabs(SceneObject &parent, const std::vector<std::string> &names, int chosen) {
    std::vector<Ref<MenuButton>> tabs;
    for (const std::string &name : names) {
        tabs.emplace_back(Tab(parent, name));
        // Compares with the index of the tab just added; a `chosen` outside the list, such as -1,
        // selects none.
        tabs.back()->SetSelected(static_cast<int>(tabs.size()) - 1 == chosen);
    }
    return tabs;
}

Heading Head(SceneObject &box, std::string title) {
    SceneObject &row = Across(box, "Head");
    // The share of 1 takes the width that the close key leaves, which pushes the key to the right
    // end.
    Label &words = Words(row, std::move(title), kit::Title, {0, 0, 1});
    Button &close = LeadsBack(Key(row, "", Plain, Icon::Cross, {Row, Row}));
    close.Object().SetName("Close");
    return {words, close};
}

// Controls with their titles

TextInput &Field(SceneObject &parent, std::string title, std::string hint, int mostUnits, Place place) {
    return NewField(parent, title, std::move(hint), mostUnits, Row - Gap, place);
}

TextInput &LongField(SceneObject &parent, std::string title, std::string hint, int mostUnits, float high) {
    TextInput &field = NewField(parent, title, std::move(hint), mostUnits, high, {0, 0, 1});
    field.manyLines = true;
    // Typed words and hint are set alike, so the text does not jump when one replaces the other.
    for (Label *label : {field.label.Get(), field.placeholder.Get()}) {
        label->wraps = true;
        label->upright = Label::Upright::Top;
        label->size = Body;
        label->Get<UiRect>()->Fill(0, 6, 0, 6);
    }
    return field;
}

Dropdown &Choice(SceneObject &parent, std::string title, std::vector<std::string> options, Place place) {
    SceneObject &box = Titled(parent, title, place);
    return Fitted(ui::NewDropdown(box, "Choice", Middle, {0, 0}, {200, 34}, std::move(options)));
}

Slider &Scale(SceneObject &parent, std::string title, float low, float high, float value) {
    SceneObject &box = Column(parent, title.c_str(), {0, Row + 10}, 0);
    Words(box, title, 14, {0, 18});
    Slider &slider = ui::NewSlider(box, "Slider", Middle, {0, 0}, {180, Row - Gap}, low, high);
    slider.Object().Add<Cell>([](Cell &cell) { cell.size.y = Row - Gap; });
    slider.Set(value);
    return slider;
}

Toggle &Switch(SceneObject &parent, std::string title, bool on) {
    SceneObject &row = Across(parent, title.c_str(), {0, Row, 1});
    Words(row, title, Body, {0, 0, 1});
    Toggle &toggle = ui::NewToggle(row, "Switch", Middle, {0, 0}, {60, 32});
    // Both sides are fixed, so the switch keeps its shape while the words take the rest of the
    // row.
    toggle.Object().Add<Cell>([](Cell &cell) { cell.size = {60, 32}; });
    toggle.Set(on);
    return toggle;
}

// Looks in the face first, then beside the control, where `Words` puts a title. One of the two
// must hold a child named "Text".
Label &TextOf(const Control &control) {
    const SceneObject *text = control.face ? control.face->Object().Find("Text") : nullptr;
    if (!text) text = control.Object().Parent()->Find("Text");
    return *text->Get<Label>();
}

Label &TextOf(const Image &meter) { return *meter.Object().Parent()->Find("Text")->Get<Label>(); }

// What scrolls

SceneObject &ScrollsPlaced(SceneObject &parent, Place place) {
    SceneObject &window = NewCell(parent, "Scrolls", place);
    // Clear, yet it takes fingers, so a drag can begin between the entries.
    window.Add<Image>([](Image &image) { image.color = colors::Clear; });
    window.Add<Clipping>();
    UiRect &content = ui::NewRect(window, "Content", {0, 1}, {0, 0}, {0, 0}, {0, 1}); // rules change its size
    // Stretched over the window's width and hung from its top, still without a height: whoever
    // fills it must place the entries and set the height, unless `Scrolls` adds a stack.
    content.SetAnchors({0, 1}, {1, 1});
    content.SetSizeDelta({-8, 0}); // room for the bar
    Image &bar = ui::NewImage(window, "Bar", {1, 1}, {-2, 0}, {3, 0}, Soft.WithAlpha(0.6f));
    bar.corner = 1.5f;
    bar.takesFingers = false;
    window.Add<ScrollArea>([&](ScrollArea &area) {
        area.content = content;
        area.bar = bar;
    });
    return content.Object();
}

SceneObject &Scrolls(SceneObject &parent, Place place, float gap) {
    SceneObject &content = ScrollsPlaced(parent, place);
    // The window above has no stack, so this one arranges itself.
    content.Add<Stack>([&](Stack &stack) { stack.gap = gap; });
    return content;
}

// Pages

float Side() {
    // 2400 by 1080 is a ratio of 2.22 and gives 28; 1920 by 1080 is 1.78 and gives 12.
    return static_cast<float>(App::ScreenWidth()) > 1.9f * static_cast<float>(App::ScreenHeight()) ? 28.0f : 12.0f;
}

SceneObject &Layer(Scene &scene, const char *name, int order, float high) {
    SceneObject &canvas = ui::NewCanvas(name, nullptr, order, {high * 16 / 9, high});
    canvas.MoveToScene(scene);
    FitNarrow(canvas);
    return canvas;
}

SceneObject &Box(SceneObject &layer, const char *name, float width, float high, Vec2 place) {
    SceneObject &box = ui::NewRect(layer, name, Middle, place, {width, high}).Object();
    Image &ground = Paint(box, Ground, 14);
    ground.shadow = 10;
    box.Add<Stack>([&](Stack &stack) {
        stack.grows = high <= 0;
        stack.gap = 4;
        stack.margin = {14, 10, 14, 12};
    });
    return box;
}

Loading1 &Busy(SceneObject &parent, float size) {
    const SpritePtr spokes = icons::Own([](Glyph &glyph) {
        constexpr int Spokes = 12;
        for (int i = 0; i < Spokes; ++i) {
            // Spoke 0 points along +y with an alpha of 0.156 and the last one reaches 1; the
            // square keeps the tail faint.
            const float angle = 2 * Pi * static_cast<float>(i) / Spokes, bright = static_cast<float>(i + 1) / Spokes;
            const Vec2 out(std::sin(angle), std::cos(angle));
            glyph.Ink({1, 1, 1, 0.15f + 0.85f * bright * bright}).Line(out * 0.48f, out * 0.86f, 0.085f);
        }
    });
    SceneObject &place = NewCell(parent, "Busy", {size, size}); // it turns about its own middle
    // A stack places cells by their upper left corner, so what turns is a child of the cell, set
    // at its middle.
    Image &sign = ui::NewImage(place, "Spokes", Middle, {0, 0}, {size, size}, colors::White, spokes);
    sign.takesFingers = false;
    return sign.Object().Add<Loading1>();
}

Image &Sheet(SceneObject &layer, float strength) {
    Image &sheet = ui::NewImage(layer, "Sheet", Middle, {0, 0}, {0, 0}, {0.02f, 0.03f, 0.06f, strength});
    sheet.Get<UiRect>()->Fill();
    return sheet;
}

// Return answers yes and Escape no. Nothing is attached to either key here: a caller can find them
// in the returned box by their words, which `Key` also uses as object names.
SceneObject &Ask(
    SceneObject &layer, std::string title, std::string text, std::string yes, std::string no, Color color) {
    SceneObject &box = Box(layer, "Question", 320);
    Words(box, std::move(title), Title, {}, Label::Align::Middle);
    Words(box, std::move(text), Body, {}, Label::Align::Middle);
    SceneObject &keys = Across(box, "Keys");
    GoesOn(Key(keys, std::move(yes), color));
    LeadsBack(Key(keys, std::move(no)));
    return box;
}

}
