#pragma once

#include "content/scenes/screen.h"
#include "menu/loading_screen.h"
#include "menu/menu_button.h"
#include "menu/menu_input_field.h"

/// What pages are made of. A page is a stack of rows and grows with them; nothing on it is placed by coordinates.
namespace content::kit {

using icons::Icon;

// Units of a canvas 360 high. A row is 9 mm high on a 6-inch phone; the gap between keys belongs to them.
constexpr float High = 360, Row = 52, Gap = 8, Small = 12, Body = 15, Strong = 18, Title = 24;
constexpr Color Ground{0.07f, 0.09f, 0.14f, 0.94f}, Lifted{0.15f, 0.18f, 0.26f}, Plain{0.24f, 0.29f, 0.40f},
    Yes{0.03f, 0.44f, 0.21f}, No{0.80f, 0.17f, 0.16f}, Chosen{0.11f, 0.35f, 0.80f}, Soft{0.78f, 0.82f, 0.90f},
    Money{0.45f, 0.88f, 0.48f}, Well{0.05f, 0.065f, 0.10f}, Mistake{1, 0.45f, 0.38f};

/// Of something that lies in a stack. Sizes of 0 follow the content; a share takes what the others leave.
class Cell : public Component {
public:
    Vec2 size{0, 0};
    float share = 0;
};

/// Puts its active cells below each other, or beside each other, and is as high as they need.
class Stack : public Component {
public:
    bool across = false, grows = true;
    float gap = 0;
    Vec4 margin{0, 0, 0, 0};                    // left, below, right, above
    float Arrange(float width, float high = 0); // 0: as high as it needs. Returns its height.

private:
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override; // the outermost arranges all
};

struct Place { // in the stack
    float width = 0, high = 0, share = 0;
    bool left = false; // the key is one of a list: what it says begins at its left
};

// Stacks, and what lies in them
SceneObject &Column(SceneObject &parent, const char *name, Place place = {}, float gap = 0, Vec4 margin = {0, 0, 0, 0});
SceneObject &Across(
    SceneObject &parent, const char *name, Place place = {0, Row}, float gap = Gap, Vec4 margin = {0, 0, 0, 0});
/// A column and a row on a lighter ground, for one matter each.
SceneObject &Card(SceneObject &parent, const char *name, Place place = {0, 0, 1});
SceneObject &Line(SceneObject &parent, const char *name, Place place = {0, Row});
Image &Paint(SceneObject &box, Color color, float corner = 10); // gives a stack a ground
Label &Words(SceneObject &parent, std::string text, float size = Body, Place place = {},
    Label::Align align = Label::Align::Left, Color color = colors::White);
Image &Sign(SceneObject &parent, SpritePtr sprite, float size = 26, Color color = colors::White);
/// A bar that the rules fill, with words over it (`TextOf`).
Image &Meter(SceneObject &parent, Color color, Place place = {0, 17});
/// What scrolls; rows go into the result. In the second one the rules place the rows and set the height.
SceneObject &Scrolls(SceneObject &parent, Place place = {0, 0, 1}, float gap = 4);
SceneObject &ScrollsPlaced(SceneObject &parent, Place place = {0, 0, 1});

// Keys
Button &Key(
    SceneObject &parent, std::string text, Color color = Plain, Icon icon = Icon::Count, Place place = {0, Row, 1});
template <class Owner, class Action>
Button &Key(SceneObject &parent, std::string text, Color color, Owner &owner, Action action, Icon icon = Icon::Count,
    Place place = {0, Row, 1}) {
    Button &key = Key(parent, std::move(text), color, icon, place);
    key.Pressed.Add(&owner, std::move(action));
    return key;
}
/// At a desk Return presses what goes on, and Esc what leads back.
Button &GoesOn(Button &key);
Button &LeadsBack(Button &key);
/// The first of a box's rows: what it is about, and the way out.
struct Heading {
    Label &title;
    Button &close;
};
Heading Head(SceneObject &box, std::string title);

/// On the ground of a key that the rules paint: turns their colours into those of the kit.
class Painted : public Component {
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override;
    void Translate(Color color);
    Ref<Control> key; // its ground is half as strong while it can't be used
    Ref<Image> bar;   // golden, below what is chosen
    Color painted, shown{0, 0, 0, -1};
};
/// The component by which the rules hold a key. It knows the key's parts, and is painted in the kit's colours.
template <class Kind> Kind &Hold(Button &key) {
    SceneObject &face = key.face->Object();
    if (!face.Get<Painted>()) face.Add<Painted>();
    return key.Object().Add<Kind>([&](Kind &held) {
        held.buttonImage = face.Get<Image>();
        held.buttonButton = key;
        if (SceneObject *icon = face.Find("Icon")) held.buttonIcon = icon->Get<Image>();
        if (SceneObject *text = face.Find("Text")) held.buttonText = text->Get<Label>();
    });
}
/// A key with a golden bar while it is the chosen one: `SetSelected`.
MenuButton &Tab(SceneObject &parent, std::string text, Icon icon = Icon::Count, Place place = {0, Row, 1});
std::vector<Ref<MenuButton>> Tabs(SceneObject &parent, const std::vector<std::string> &names, int chosen = -1);

// Controls with their titles
/// Its object also has the `MenuInputField`, which says below what is wrong.
TextInput &Field(SceneObject &parent, std::string title, std::string hint, int mostUnits, Place place = {0, 0, 1});
TextInput &LongField(SceneObject &parent, std::string title, std::string hint, int mostUnits, float high = 92);
Dropdown &Choice(SceneObject &parent, std::string title, std::vector<std::string> options, Place place = {0, 66, 1});
Slider &Scale(SceneObject &parent, std::string title, float low, float high, float value);
Toggle &Switch(SceneObject &parent, std::string title, bool on);
Label &TextOf(const Control &control); // a key's words, a slider's title
Label &TextOf(const Image &meter);

/// How far pages stay away from the sides: longer on long phones, for round corners and the camera.
float Side();
/// A layer for pages, and a box in its middle.
SceneObject &Layer(Scene &scene, const char *name, int order, float high = High);
SceneObject &Box(SceneObject &layer, const char *name, float width, float high = 0, Vec2 place = {0, 0});
/// A sign that turns while its object is active: one waits.
Loading1 &Busy(SceneObject &parent, float size = 28);
/// What lies behind a dialog, darker, and keeps the fingers from it.
Image &Sheet(SceneObject &layer, float strength = 0.4f);
/// A question with two answers, the harmless one on the right.
SceneObject &Ask(SceneObject &layer, std::string title, std::string text, std::string yes, std::string no, Color color);

}
