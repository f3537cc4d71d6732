/*
 * Checks the interface from rectangles and text layout up to widgets, lists and drawn pictures.
 * InterfaceTest's tests build parts on a canvas, feed fingers and keys through Input and read
 * values, places and what the callbacks recorded, often without a frame in between. The layout
 * tests turn text into marks and look at their places, sizes, colours and sources.
 * InterfacePictureTest draws on a small screen and names the colour found at a place. Places are
 * given in canvas units or in screen pixels, two to a unit in the first fixture.
 */
#include "support/world.h"

#include "engine/graphics.h"
#include "engine/text.h"
#include "engine/text_layout.h"
#include "engine/ui.h"

namespace engine {

class InterfaceTest : public World {
protected:
    InterfaceTest() { App::SetScreenSize(1600, 900); } // two pixels for a unit
    static void ExpectNear(Vec2 found, Vec2 wanted, float by = 0.01f) {
        EXPECT_NEAR(found.x, wanted.x, by);
        EXPECT_NEAR(found.y, wanted.y, by);
    }
    /// Where a finger would touch the middle of it.
    static Vec2 MiddleOf(const Component &part) {
        // Local coordinates start at the pivot, so the middle is reached from the low corner by
        // half the size, whatever the pivot is.
        const UiRect &rect = part.Object().Need<UiRect>();
        return rect.ToScreen(rect.LocalLow() + rect.Size() * 0.5f);
    }
    static void Tap(const Component &part) {
        Input::FingerDown(0, MiddleOf(part));
        Input::FingerUp(0);
    }

    SceneObject &canvas = ui::NewCanvas("canvas", nullptr, 0);
};

TEST_F(InterfaceTest, RectanglesAreRightInTheSameCall) {
    // The anchor is the middle of the screen, (800, 450); 100 units to the right are 200 pixels,
    // which gives (1000, 450).
    UiRect &panel = ui::NewRect(canvas, "panel", {0.5f, 0.5f}, {100, 0}, {200, 100});
    // Hangs from the panel's upper left corner. The panel covers 400 by 200 pixels, so that corner
    // is at (800, 550), and 10 units right and 20 down lead to (820, 510), where the row's own
    // upper left corner lies.
    UiRect &row = ui::NewRect(panel.Object(), "row", {0, 1}, {10, -20}, {50, 30}, {0, 1});
    ExpectNear(panel.ToScreen({0, 0}), {1000, 450});
    ExpectNear(row.ToScreen({0, 0}), {1000 - 200 + 20, 450 + 100 - 40});
    EXPECT_TRUE(row.ContainsScreen({821, 509}));
    EXPECT_FALSE(row.ContainsScreen({819, 509}));

    row.SetAnchors({0, 0}, {1, 1}); // stretched: the size is beyond the parent's
    ExpectNear(row.Size(), {250, 130});
    row.SetOffsetLow({5, 6});
    row.SetOffsetHigh({-7, -8});
    // The offsets act as margins here: 200 - 5 - 7 = 188 and 100 - 6 - 8 = 86.
    ExpectNear(row.Size(), {188, 86});
    row.SetWidth(80);
    ExpectNear(row.Size(), {80, 86});
    // The width of 80 counts as 120 less than the parent's 200, so with a parent of 300 it becomes
    // 180.
    panel.SetSizeDelta({300, 100});
    ExpectNear(row.Size(), {180, 86});

    // Turned to the left by a quarter, mirrored, half as large
    panel.Object().SetLocalAngles({0, 0, 90});
    ExpectNear(panel.ToScreen({10, 0}), {1000, 470});
    panel.Object().SetLocalAngles(Zero);
    panel.Object().SetLocalScale({-0.5f, 0.5f, 1});
    // 10 units at half size and two pixels each are 10 pixels, to the left because x is mirrored.
    ExpectNear(panel.ToScreen({10, 10}), {990, 460});
    ExpectNear(panel.FromScreen({990, 460}), {10, 10});
    panel.Object().SetLocalScale({0, 0, 1});
    ExpectNear(panel.FromScreen({990, 460}), {0, 0}); // no number that would spoil what is computed from it

    Canvas &layer = canvas.Need<Canvas>();
    layer.SetReferenceSize({720, 500});
    // 900 / 500 = 1.8 is less than 1600 / 720 = 2.2; the smaller ratio is taken, so the whole
    // reference size fits.
    EXPECT_NEAR(layer.Scale(), 1.8f, 1e-4f);
    ExpectNear(layer.Size(), {1600 / 1.8f, 500});
    ExpectNear(canvas.Need<UiRect>().Size(), layer.Size());
    ExpectNear(layer.FromViewport({1, 0}), layer.Size() * Vec2(0.5f, -0.5f));
}

TEST_F(InterfaceTest, ChangesOfAnchorsCanKeepThePlace) {
    UiRect &rect = ui::NewRect(canvas, "stick", {0, 0}, {150, 90}, {80, 80});
    const Vec2 place = rect.PivotPlace(), screen = rect.ToScreen({0, 0});
    // The anchors move 800 units to the right, so keeping the place turns the offset of 150 into
    // -650.
    rect.SetAnchors({1, 0}, {1, 0});
    rect.SetPivotPlace(place);
    ExpectNear(rect.ToScreen({0, 0}), screen);
    ExpectNear(rect.AnchoredPosition(), {150 - 800, 90});
}

TEST_F(InterfaceTest, TextIsMeasuredWhenItIsSet) {
    Label &label = ui::NewLabel(canvas, "label", {0.5f, 0.5f}, {0, 0}, {100, 20}, "one");
    label.Object().SetActive(false);
    const float one = label.PreferredWidth(), line = label.PreferredHeight();
    EXPECT_GT(one, 10);
    label.SetText("one one");
    EXPECT_GT(label.PreferredWidth(), one * 2);
    label.SetText("one\none");
    EXPECT_NEAR(label.PreferredWidth(), one, 0.01f);
    EXPECT_NEAR(label.PreferredHeight(), line * 2, 0.01f);
    label.SetText("one one one one");
    // At 1.1 times the width of one word a line holds one word, hence four lines.
    EXPECT_NEAR(label.PreferredHeight(one * 1.1f), line * 4, 0.01f);
    label.SetText("oneoneoneone"); // longer than a line: cut anywhere
    // Two of the four repeats fit into 2.05 widths, hence two lines.
    EXPECT_NEAR(label.PreferredHeight(one * 2.05f), line * 2, 0.01f);
    label.SetText("");
    EXPECT_NEAR(label.PreferredHeight(), line, 0.01f);
    EXPECT_EQ(label.PreferredWidth(), 0);
}

static TextLayout Lines(std::string_view text) {
    static const SpriteSheet sheet{{std::make_shared<Sprite>(), std::make_shared<Sprite>()}, {"badge", "cash"}};
    TextSettings settings;
    settings.sprites = &sheet;
    settings.width = 300;
    return SetInLines(text, settings);
}

TEST_F(InterfaceTest, TagsShowAsTheTextWithoutThem) {
    struct Case {
        const char *tagged, *plain;
    };
    // The widths must agree once the tag is taken out, so a tag that is understood takes no room
    // of its own. In the last pair 1em is 18, the font size, and the space of -18 takes it back.
    for (auto [tagged, plain] : std::initializer_list<Case>{
             {"<color=red>a</color>b", "ab"},
             {"<color=#FA0>a<color=#00FF0080>b</color></color>", "ab"},
             {"</color></b></size>ab</link>", "ab"}, // nothing was open
             {"<size=+6>a</size=+6>b", "<size=+6>a</size>b"},
             {"<u><s color=#ff0000>ab", "ab"}, // never closed
             {"<link=\"x\">ab</link>", "ab"},
             {"<size=36>a</size>b<size=100%>c</size>", "<size=36>a</size>bc"},
             {"<sprite=7>ab<sprite=-1>", "ab"}, // the label's set has no such picture
             {"<sprite=\"nobody\">ab", "ab"},
             {"<space=1em><space=-18>ab", "ab"},
         }) {
        EXPECT_NEAR(Lines(tagged).width, Lines(plain).width, 0.01f) << tagged;
    }
    for (const char *text :
        {"a<3 b", "<hello>", "<color=nocolour>", "<b", "<>", "< b>", "<size=much>"}) { // no tags at all
        TextSettings plain;
        plain.width = 300;
        plain.rich = false;
        EXPECT_NEAR(Lines(text).width, SetInLines(text, plain).width, 0.01f) << text;
    }

    const TextLayout nested = Lines("a<color=red>b<color=#0000FF80>c</color>d</color>e");
    ASSERT_EQ(nested.marks.size(), 5u);
    EXPECT_FALSE(nested.marks[0].colored);
    EXPECT_GT(nested.marks[1].color.r, 2 * nested.marks[1].color.b);
    EXPECT_NEAR(nested.marks[2].color.a, 0.5f, 0.01f);
    EXPECT_EQ(nested.marks[3].color, nested.marks[1].color);
    EXPECT_FALSE(nested.marks[4].colored);

    const TextLayout placed = Lines("ab<pos=50%>c<sprite=\"cash\" color=#00FF00>");
    EXPECT_NEAR(placed.marks[3].x, 150, 0.01f);
    EXPECT_EQ(placed.marks[4].color, colors::Green);
    EXPECT_NEAR(placed.marks[4].spriteSize.y, 18 * 1.2f, 0.01f);
}

TEST_F(InterfaceTest, LinesThatAreTooLongEndWithDots) {
    TextSettings settings;
    settings.width = 80;
    settings.shortens = true;
    const TextLayout names = SetInLines("Ada\n<b>Player</b> with a very long name\nBob", settings);
    EXPECT_LE(names.width, settings.width);
    ASSERT_EQ(names.lines.size(), 3u);
    const auto marksOf = [&](int line) { return std::ranges::count(names.marks, line, &TextLayout::Mark::line); };
    EXPECT_EQ(marksOf(0), 3) << "what fits stays whole";
    EXPECT_GT(marksOf(1), 6);
    EXPECT_EQ(marksOf(2), 3);
}

TEST_F(InterfaceTest, NoTextBreaksTheRest) {
    std::string manyTags, deep;
    for (int i = 0; i < 20000; i++)
        manyTags += "<b>";
    for (int i = 0; i < 5000; i++)
        deep += "<color=red><size=20>x";
    // Besides sheer length these hold tags that stay open, sizes that are huge or no number,
    // broken UTF-8, a zero byte, which needs the explicit length 3, and characters that turn the
    // writing direction.
    for (const std::string &text : {std::string(300000, 'x'), std::string(50000, '<'), std::string(100000, '\n'),
             manyTags, deep, std::string("<size=1e30>x<size=nan>y<size=-5>z</size=+>"),
             std::string("<voffset=99999>x<space=inf>y<pos=1e9%>z"), std::string("\xff\xfe\xc3<b>\xe2\x82"),
             std::string("a\0b", 3), std::string("<sprite=99999999999999999999>"),
             std::string("\u202e<b>abc\u2067 \u0627\u0644\u0633\u0644\u0627\u0645")}) {
        const TextLayout layout = Lines(text);
        EXPECT_TRUE(std::isfinite(layout.width) && std::isfinite(layout.height));
        for (const TextLayout::Mark &mark : layout.marks) {
            // No tag may raise a letter above 72, four times the normal 18. ASSERT ends the test
            // at the first failure instead of reporting mark after mark.
            ASSERT_LE(mark.size, 72.01f);
            ASSERT_TRUE(std::isfinite(mark.x) && std::isfinite(mark.y));
        }
    }
    // What a player typed stays what it is, wherever it is put.
    const std::string evil = "<size=60>me</color>\u202e<";
    const TextLayout around = Lines("<color=red>" + Label::Plain(evil) + "b>you</color>");
    for (const TextLayout::Mark &mark : around.marks) {
        EXPECT_EQ(mark.size, 18);
        EXPECT_EQ(mark.color, around.marks.front().color);
    }
}

TEST_F(InterfaceTest, ArabicRunsRightToLeftAndJoins) {
    const TextLayout mixed = Lines("ab \u0633\u0644\u0627\u0645");
    // Counted in characters, a is 0, b 1, the space 2 and the Arabic word 3 to 6; a source without
    // a mark gives -1.
    auto placeOf = [&](int source) {
        for (const TextLayout::Mark &mark : mixed.marks)
            if (mark.source == source) return mark.x;
        return -1.0f;
    };
    EXPECT_LT(placeOf(0), placeOf(1));
    EXPECT_GT(placeOf(3), placeOf(6)); // the first letter stands rightmost
    const TextLayout alone = Lines("\u0633 \u0644\u0627 \u0645");
    EXPECT_LT(mixed.width - Lines("ab ").width, alone.width); // joined letters are narrower
}

TEST_F(InterfaceTest, OtherPeoplesNamesCanBeRead) {
    const std::uint32_t box = Lines("\u25A1").marks[0].glyph;
    for (const char *letter : {"\u0E01", "\u0634", "\u6F22", "\u3042", "\uD55C", "\u0416", "\u03A9"}) {
        const TextLayout::Mark mark = Lines(letter).marks[0];
        EXPECT_TRUE(mark.face && mark.glyph != 0 && mark.glyph != box) << letter;
    }
    // A tall letter pushes the tone and the ring above it to the left, apart from each other.
    const TextLayout water = Lines("a\n\u0E19\u0E49\u0E33 \u0E1B\u0E49\u0E33\nb");
    EXPECT_EQ(water.lines.size(), 3u);
    EXPECT_EQ(water.marks.size(), 10u);
    // The source counts characters, not bytes: a, a break, three characters, a space, three more
    // and another break come before b.
    EXPECT_EQ(water.marks.back().source, 10);
}

TEST_F(InterfaceTest, LinksAreFoundUnderAPoint) {
    Label &label = ui::NewLabel(canvas, "label", {0.5f, 0.5f}, {0, 0}, {200, 40},
        "see <link=\"rules\">the rules</link>", 18, Label::Align::Left);
    const UiRect &rect = label.Object().Need<UiRect>();
    // The rectangle reaches from -100 to 100 and the text starts at its left: -95 falls on "see",
    // -40 on the link, and 19 up is still inside the rectangle but above the line.
    EXPECT_EQ(label.LinkAt(rect.ToScreen({-95, 0})), "");
    EXPECT_EQ(label.LinkAt(rect.ToScreen({-40, 0})), "rules");
    EXPECT_EQ(label.LinkAt(rect.ToScreen({-40, 19})), "");
}

TEST_F(InterfaceTest, WritingFromCodeIsSilentAndPlayersAreHeard) {
    Toggle &toggle = ui::NewToggle(canvas, "toggle", {0.5f, 0.5f}, {0, 100});
    Slider &slider = ui::NewSlider(canvas, "slider", {0.5f, 0.5f}, {0, 50}, {200, 20}, 0, 10);
    Dropdown &dropdown =
        ui::NewDropdown(canvas, "dropdown", {0.5f, 0.5f}, {0, 0}, {100, 30}, {"low", "middle", "high"});
    TextInput &input = ui::NewTextInput(canvas, "input", {0.5f, 0.5f}, {0, -50}, {200, 30}, "name", 5);
    std::string heard;
    toggle.Changed.Add(&toggle, [&](bool on) { heard += on ? "on " : "off "; });
    slider.Changed.Add(&slider, [&](float value) { heard += ToText(value) + " "; });
    dropdown.Changed.Add(&dropdown, [&](int value) { heard += "#" + ToText(value) + " "; });
    input.Changed.Add(&input, [&](const std::string &text) { heard += text + " "; });
    input.Ended.Add(&input, [&](const std::string &) { heard += "ended "; });

    // Set does not call back, but limits still hold: 99 becomes the slider's highest value 10, and
    // "seventeen" is cut to 5 letters. The dropdown takes 7 as it is, though it has three options.
    toggle.Set(true);
    slider.whole = true;
    slider.Set(99);
    dropdown.Set(7);
    input.Set("seventeen");
    EXPECT_EQ(heard, "");
    EXPECT_EQ(slider.Value(), 10);
    EXPECT_EQ(dropdown.Value(), 7);
    EXPECT_EQ(input.Text(), "seven");

    // From here on the player acts: the toggle was on and goes off, and the slider is hit in its
    // middle, at 5.
    Tap(toggle);
    Tap(slider);
    input.Set("");
    Tap(input);
    // One call reports one change, and the break is dropped. As 1 + 2 + 1 places are used, one of
    // the 5 is left, so the next call adds c and drops d and e.
    input.Type("a\U0001F600b\n"); // the face counts twice
    input.Type("cde");
    // The caret now stands before c, so Erase removes b.
    input.MoveCaret(-1);
    input.Erase();
    // The tap takes the focus from the input, which reports its end before the toggle reports its
    // change.
    Tap(toggle);
    EXPECT_EQ(heard, "off 5 a\U0001F600b a\U0001F600bc a\U0001F600c ended on ");
}

TEST_F(InterfaceTest, TheKeyboardGoesOnToTheNextField) {
    TextInput *fields[3];
    for (int i = 0; i < 3; ++i)
        fields[i] = &ui::NewTextInput(canvas, "field", {0.5f, 0.5f}, {0, 50.0f * static_cast<float>(i)}, {200, 30}, "");
    // The unusable field in the middle is passed over, and after the last field the first comes
    // again.
    fields[1]->usable = false;
    fields[0]->Focus();
    for (TextInput *next : {fields[2], fields[0]}) {
        TextInput::Focused()->FocusNext();
        EXPECT_EQ(TextInput::Focused(), next);
    }
}

TEST_F(InterfaceTest, ColoursArePickedByToneAndHue) {
    ColorPicker &picker = ui::NewColorPicker(canvas, "picker", {0.5f, 0.5f}, {0, 0}, {200, 100});
    Color heard;
    int changes = 0;
    picker.Changed.Add(&picker, [&](Color color) {
        heard = color;
        changes++;
    });
    // Its hue is 30 degrees: green lies halfway between the lowest and the highest part, so at
    // full strength and brightness it becomes (1, 0.5, 0).
    const Color orange{0.8f, 0.5f, 0.2f};
    picker.Set(orange);
    EXPECT_EQ(picker.Value(), orange);
    EXPECT_EQ(changes, 0);
    const UiRect &tones = *picker.tones->Get<UiRect>();
    Input::FingerDown(0, tones.ToScreen(tones.LocalLow() + tones.Size() - 0.01f)); // strongest and brightest
    EXPECT_NEAR(heard.r, 1, 0.01f);
    EXPECT_NEAR(heard.g, 0.5f, 0.01f);
    EXPECT_NEAR(heard.b, 0, 0.01f);
    // A finger stays with the part it first touched. It is at half the height now, so the
    // brightness falls to 0.5.
    Input::FingerMove(0, MiddleOf(*picker.hues)); // still the tones, up to their border
    EXPECT_NEAR(heard.r, 0.5f, 0.01f);
    Input::FingerUp(0);
    Input::FingerDown(0, MiddleOf(*picker.hues)); // turquoise, as dark as before
    Input::FingerUp(0);
    EXPECT_NEAR(heard.r, 0, 0.01f);
    EXPECT_NEAR(heard.g, 0.5f, 0.01f);
    EXPECT_NEAR(heard.b, 0.5f, 0.01f);
    // Down, move and down again; neither Set nor lifting the finger counts.
    EXPECT_EQ(changes, 3);
}

TEST_F(InterfaceTest, ADropdownOpensAboveEverything) {
    Dropdown &dropdown =
        ui::NewDropdown(canvas, "dropdown", {0.5f, 0.5f}, {0, -180}, {100, 30}, {"low", "middle", "high"});
    SceneObject &cover = ui::NewCanvas("cover", nullptr, 5);
    Button &other = ui::NewButton(cover, "other", {0.5f, 0.5f}, {-250, -100}, {150, 100}, "", colors::Grey);
    int pressed = 0;
    other.Pressed.Add(&other, [&] { pressed++; });
    Tap(dropdown);
    SceneObject *list = Scenes::Main().Find("Options of dropdown");
    ASSERT_TRUE(list);
    std::vector<Button *> rows = list->FindBelow("Content")->AllBelow<Button>();
    ASSERT_EQ(rows.size(), 3u);
    Tap(*rows[2]);
    EXPECT_EQ(dropdown.Value(), 2);
    EXPECT_EQ(dropdown.caption->Text(), "high");
    PassFrame();
    EXPECT_FALSE(Scenes::Main().Find("Options of dropdown"));
    EXPECT_EQ(pressed, 0);

    Tap(dropdown); // a touch beside it only closes it
    // The open list swallows this touch; the button gets the next one, even without a frame
    // between.
    Tap(other);
    EXPECT_EQ(pressed, 0);
    Tap(other);
    EXPECT_EQ(pressed, 1);
    EXPECT_EQ(dropdown.Value(), 2);
}

TEST_F(InterfaceTest, ArrowKeysLeadStraightOnAndIntoListsAndBack) {
    Dropdown &choice = ui::NewDropdown(canvas, "choice", {0.5f, 0.5f}, {-150, 0}, {100, 30}, {"low", "middle", "high"});
    Button &beside = ui::NewButton(canvas, "beside", {0.5f, 0.5f}, {150, 0}, {100, 30}, "", colors::Grey),
           &wide = ui::NewButton(canvas, "wide", {0.5f, 0.5f}, {0, -50}, {400, 30}, "", colors::Grey);
    std::string heard;
    // The pointer is captured by value because the loop variable is gone when the button is
    // pressed.
    for (Button *button : {&beside, &wide})
        button->Pressed.Add(button, [&heard, button] { heard += button->Object().Name() + " "; });
    choice.Changed.Add(&choice, [&](int value) { heard += ToText(value) + " "; });
    choice.Set(1);
    // Right leads to beside and Return presses it; Left and Return open the list. It starts at the
    // chosen row 1, so Down reaches 2 and Return picks it. The keys then go on from the dropdown:
    // Right to beside, Down to wide.
    for (const char *key :
        {"Down", "Right", "Return", "Left", "Return", "Down", "Return", "Right", "Return", "Down", "Return"}) {
        Input::KeyDown(key);
        Input::KeyUp(key);
        PassFrame();
    }
    EXPECT_EQ(heard, "beside 2 beside wide ");
}

TEST_F(InterfaceTest, ArrowKeysMoveASliderAlongItselfAndLeaveItAside) {
    Slider &slider = ui::NewSlider(canvas, "slider", {0.5f, 0.5f}, {0, 0}, {200, 20}, 0, 5);
    slider.whole = true;
    slider.Object().SetLocalAngles({0, 0, 90}); // upright
    Button &beside = ui::NewButton(canvas, "beside", {0.5f, 0.5f}, {150, 0}, {100, 30}, "", colors::Grey);
    int pressed = 0;
    beside.Pressed.Add(&beside, [&] { pressed++; });
    // The slider starts at 0, so the first Down cannot lower it; three times Up and once Down give
    // 2. Right runs across the upright slider and therefore leads on to the button.
    for (const char *key : {"Down", "Up", "Up", "Up", "Down", "Right", "Return"}) {
        Input::KeyDown(key);
        Input::KeyUp(key);
        PassFrame();
    }
    EXPECT_EQ(slider.Value(), 2);
    EXPECT_EQ(pressed, 1);
}

TEST_F(InterfaceTest, ListsScrollAndSwingBack) {
    ScrollArea &area = ui::NewScrollArea(canvas, "list", {0.5f, 0.5f}, {0, 0}, {200, 100}, 500);
    Button &row = ui::NewButton(area.content->Object(), "row", {0.5f, 1}, {0, -50}, {180, 60}, "row", colors::Grey);
    int pressed = 0;
    row.Pressed.Add(&row, [&] { pressed++; });
    const Vec2 middle = MiddleOf(row);
    Input::FingerDown(0, middle);
    for (int i = 1; i <= 10; i++) {
        Input::FingerMove(0, middle + Vec2(0, 12.0f * static_cast<float>(i)));
        PassFrame();
    }
    EXPECT_TRUE(area.IsDragged());
    EXPECT_FALSE(row.IsPressed());
    Input::FingerUp(0);
    const float lifted = area.Place().y;
    EXPECT_NEAR(lifted, 54, 7); // 120 pixels, less what told a drag from a click
    Pass(0.2f);
    EXPECT_GT(area.Place().y, lifted + 10); // it runs on
    EXPECT_EQ(pressed, 0);

    area.SetPlace({0, 100}); // two thumbs take turns, and the next one comes before the last has gone
    Input::FingerDown(0, middle);
    // Each finger moves 30 pixels, or 15 units, before the next one lands and takes over: 100 + 4
    // * 15 = 160.
    for (int finger = 0; finger < 4; finger++) {
        Input::FingerMove(finger, middle + Vec2(0, 30));
        Input::FingerDown(finger + 1, middle);
        Input::FingerUp(finger);
    }
    EXPECT_NEAR(area.Place().y, 160, 1);
    // Finger 4 is still down after the loop.
    Input::ReleaseAll();

    area.SetPlace({0, 100}); // between two frames of a slow device
    Input::FingerDown(0, middle);
    Input::FingerMove(0, middle + Vec2(0, 60));
    Input::FingerUp(0);
    const float swiped = area.Place().y;
    PassFrame(0.1f);
    Pass(0.3f);
    EXPECT_GT(area.Place().y, swiped + 30);

    area.SetPlace({0, 450});
    Pass(2);
    // The content is 500 high and the area 100, so the place ends at 400; content shorter than the
    // area leaves 0 alone.
    EXPECT_NEAR(area.Place().y, 400, 0.5f); // no further than its end
    area.content->SetHeight(50);
    Pass(2);
    EXPECT_NEAR(area.Place().y, 0, 0.5f);
}

class InterfacePictureTest : public World {
protected:
    InterfacePictureTest()
        : World([](AppOptions &options) {
              options.drawing = true;
              options.width = 320;
              options.height = 180;
          }) {}

    /// Black, or the strongest of red, green and blue, at a place in the canvas's units from the middle.
    static std::string At(Vec2 place) {
        std::shared_ptr<Texture> picture = Screen::Capture();
        // The picture counts from its upper left corner, the canvas from its middle with y
        // upwards, hence 90 minus y.
        Color c = picture->GetPixel(static_cast<int>(160 + place.x), static_cast<int>(90 - place.y));
        if (std::max({c.r, c.g, c.b}) < 0.3f) return "black";
        return c.r > c.g && c.r > c.b ? "red" : c.g > c.b ? "green" : "blue";
    }
};

TEST_F(InterfacePictureTest, WhatLiesAboveIsSeen) {
    SceneObject &low = ui::NewCanvas("low", nullptr, 0, {320, 180});
    SceneObject &high = ui::NewCanvas("high", nullptr, 1, {320, 180});
    Image &green = ui::NewImage(high, "green", {0.5f, 0.5f}, {0, 0}, {20, 20}, colors::Green);
    Image &red = ui::NewImage(low, "red", {0.5f, 0.5f}, {0, 0}, {100, 100}, colors::Red);
    // Centred on red's left edge at -50, blue covers -80 to -20, so a part of it sticks out of
    // red.
    Image &blue = ui::NewImage(red.Object(), "blue", {0, 0.5f}, {0, 0}, {60, 20}, colors::Blue);
    EXPECT_EQ(At({0, 0}), "green");
    EXPECT_EQ(At({40, 0}), "red");
    EXPECT_EQ(At({-70, 0}), "blue");
    EXPECT_EQ(At({60, 0}), "black");

    red.Object().Add<Clipping>();
    EXPECT_EQ(At({-70, 0}), "black");
    EXPECT_EQ(At({-30, 0}), "blue");
    blue.filling = Image::Filling::Horizontal;
    // 0.6 of 60 units fills -80 to -44 from the left, so -30 shows red again.
    blue.fill = 0.6f;
    EXPECT_EQ(At({-30, 0}), "red");
    red.corner = 30;
    // The corner is rounded about (20, 20) with radius 30; (48, 48) is about 40 away from there
    // and so outside.
    EXPECT_EQ(At({48, 48}), "black");
    high.Need<Canvas>().SetEnabled(false);
    EXPECT_EQ(At({0, 0}), "red");
    high.Need<Canvas>().SetEnabled(true);
    high.Add<UiGroup>().opacity = 0;
    EXPECT_EQ(At({0, 0}), "red");
    // Out of the transparent group, and placed after red in the lower canvas, green is seen again.
    green.Object().SetParent(&low);
    EXPECT_EQ(At({0, 0}), "green");

    Label &label = ui::NewLabel(low, "label", {0.5f, 0.5f}, {0, 0}, {320, 100}, "<color=blue>\u25A0</color>", 160);
    label.rich = true;
    EXPECT_EQ(At({0, 0}), "blue");
}

TEST_F(InterfacePictureTest, APaintedPictureShowsItsNewPixels) {
    // The lambda owns one texture and paints over it, so the second call changes the picture that
    // the sprite already shows.
    const auto paint = [texture = std::make_shared<Texture>(8, 8)](Color color) {
        for (int i = 0; i < 64; i++)
            texture->SetPixel(i % 8, i / 8, color);
        texture->Changed();
        return texture;
    };
    SceneObject &canvas = ui::NewCanvas("canvas", nullptr, 0, {320, 180});
    ui::NewImage(canvas, "image", {0.5f, 0.5f}, {0, 0}, {50, 50}, colors::White,
        std::make_shared<Sprite>(Sprite{paint(colors::Red)}));
    EXPECT_EQ(At({0, 0}), "red");
    paint(colors::Blue);
    EXPECT_EQ(At({0, 0}), "blue");
}

}
