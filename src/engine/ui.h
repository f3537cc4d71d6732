#pragma once

#include "engine/event.h"
#include "engine/input.h"
#include "engine/object.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

class Camera;
class Canvas;
struct TextLayout;
class Texture;
struct UiFrame;

/// A place on a canvas: anchors as shares of the parent, the rest in the canvas's units, y up.
class UiRect : public Component {
public:
    Vec2 AnchorLow() const { return anchorLow; }
    Vec2 AnchorHigh() const { return anchorHigh; }
    Vec2 Pivot() const { return pivot; }
    // The pivot's place, from the point that lies in the anchors' box where the pivot lies in the rectangle
    Vec2 AnchoredPosition() const { return anchoredPosition; }
    Vec2 SizeDelta() const {
        return sizeDelta;
    } // size beyond that of the anchors' box; the size itself where the anchors meet
    void SetAnchors(Vec2 low, Vec2 high);
    void SetPivot(Vec2 to);
    void SetAnchoredPosition(Vec2 to);
    void SetSizeDelta(Vec2 to);
    void SetWidth(float units); // whatever the anchors are
    void SetHeight(float units);
    Vec2 OffsetLow() const; // of the lower left corner from its anchor
    Vec2 OffsetHigh() const;
    void SetOffsetLow(Vec2 to);
    void SetOffsetHigh(Vec2 to);
    Vec2 PivotPlace() const; // from the parent's pivot, whatever the anchors are
    void SetPivotPlace(Vec2 to);

    // For short, in templates
    UiRect &Place(Vec2 anchor, Vec2 position, Vec2 size, Vec2 pivot = {0.5f, 0.5f});
    UiRect &Fill(
        float left = 0, float bottom = 0, float right = 0, float top = 0); // the whole parent, less these margins

    Vec2 Size() const;                                // in units; right in the same call
    Vec2 LocalLow() const { return -pivot * Size(); } // lower left corner, from the pivot
    Vec2 ToScreen(Vec2 local) const;                  // from the pivot, to pixels
    Vec2 FromScreen(Vec2 pixels) const;
    bool ContainsScreen(Vec2 pixels) const;
    Vec2 FromOther(const UiRect &other, Vec2 local) const;
    Canvas *GetCanvas() const; // the nearest
    UiRect *ParentRect() const;

private:
    friend struct UiFrame;
    UiRole Role() const override { return UiRole::Rect; }
    Vec2 ParentSize() const;
    Vec2 DrawnPosition() const; // between its places in the last two physics steps, when it was moved in them

    Vec2 anchorLow{0.5f, 0.5f}, anchorHigh{0.5f, 0.5f}, pivot{0.5f, 0.5f}, anchoredPosition{0, 0}, sizeDelta{100, 100};
    Vec2 beforeStep{0, 0};
    int movedInStep = -1;
};

/// A layer of the interface. Its own switch keeps the state of what lies on it; switching its object off resets the
/// controls.
class Canvas : public Component {
public:
    int order = 0;
    Ref<Camera> camera; // whose field of view places things of the world
    bool takesFingers = true;
    bool drawn = true;
    bool clipped = true; // on another canvas: by what is clipped there

    Vec2 ReferenceSize() const { return reference; }
    void SetReferenceSize(Vec2 units);      // fitted between width and height by `match`
    float match = 1;                        // 0: width counts, 1: height counts
    float Scale() const;                    // pixels for a unit
    Vec2 Size() const;                      // units of the whole screen
    Vec2 FromViewport(Vec2 viewport) const; // 0 to 1, to units from the middle
    /// Where a point of the world lies, in units from the middle; false when it lies behind the camera.
    bool Place(Vec3 worldPoint, const Camera &through, Vec2 &place) const;

private:
    UiRole Role() const override { return UiRole::Canvas; }
    void OnCreated() override;
    void OnDestroyed() override;
    Vec2 reference{800, 450};
};

/// Opacity, fingers and usability of everything below.
class UiGroup : public Component {
public:
    float opacity = 1;
    bool takesFingers = true, usable = true;
    int locks = 0; // of whoever waits for something; each takes back its own
    bool IsUsable() const { return !IsEnabled() || (usable && locks == 0); }

private:
    UiRole Role() const override { return UiRole::Group; }
};

/// Whatever is drawn on a canvas.
class Graphic : public Component {
public:
    Color color;
    bool takesFingers = true;

private:
    friend class Control;
    friend class TextInput;
    friend class InterfacePainter;
    Color tint; // of the control that shows its state with this
};

/// A part of a texture, stretched with fixed borders when it has some.
struct Sprite {
    std::shared_ptr<Texture> texture;
    Vec2 low{0, 0}, high{1, 1}; // share of the texture, from its upper left
    Vec4 border{0, 0, 0, 0};    // left, bottom, right, top in pixels
    float pixelsPerUnit = 1;
    bool operator==(const Sprite &) const = default;
};
using SpritePtr = std::shared_ptr<const Sprite>;

class Image : public Graphic {
public:
    enum class Filling { None, Horizontal, Vertical, Radial };
    SpritePtr sprite; // none: plain colour
    bool keepAspect = false;
    Filling filling = Filling::None;
    float fill = 1; // share that shows, clamped when drawn
    bool fillFromEnd = false;
    float corner = 0; // rounded plain colour, units
    float edge = 0;   // a darker rim below, as a key has, units
    float shadow = 0; // how far a soft shadow reaches, units
    float ring = 0;   // only a line along the border, that thick; 0: filled

private:
    UiRole Role() const override { return UiRole::Image; }
};

/// Little pictures within text. Each label has its own set; one with a name is found in any set that was shared.
struct SpriteSheet {
    std::vector<SpritePtr> sprites;
    std::vector<std::string> names;
    float size = 1.2f; // height as a share of the text's
};

/// Text with tags: color, size, b, i, u, s, sprite, pos, space, voffset, font, link. No text breaks the rest of the
/// screen.
class Label : public Graphic {
public:
    enum class Align { Left, Middle, Right };
    enum class Upright { Top, Middle, Bottom };

    const std::string &Text() const { return text; }
    void SetText(std::string to); // sizes read right after it are those of the new text, also while hidden
    float size = 18;              // units
    Align align = Align::Left;
    Upright upright = Upright::Middle;
    bool rich = true, wraps = true, bold = false; // without `rich`, tags are shown as they were typed
    bool fits = false;                            // shrinks to its rectangle
    float leastSize = 8;
    bool shortens = false;     // a line that is still too long for it ends with three dots
    Color outline{0, 0, 0, 0}; // visible when its alpha is
    Color ground{0, 0, 0, 0};  // what it is read on, when its alpha is: colours too dark for it are lightened
    float lineSpacing = 1;
    std::string font; // none: the usual one
    std::shared_ptr<const SpriteSheet> sprites;

    float PreferredWidth() const;                 // on one line, but for line breaks
    float PreferredHeight(float width = 0) const; // 0: at its rectangle's width
    std::string LinkAt(Vec2 screen) const;        // id of the link under a point

    static std::string Plain(std::string_view text); // makes a player's text safe to put between tags
    static void ShareSprites(std::shared_ptr<const SpriteSheet> sheet); // <sprite="name"> finds them from every label

private:
    friend class InterfacePainter;
    friend class TextInput;
    struct Set; // the text as it was last set in lines
    UiRole Role() const override { return UiRole::Label; }
    const TextLayout &SetInLines(float width, float height, bool wrapped, std::shared_ptr<Set> &kept) const;
    const TextLayout &Shown() const;
    Vec2 Corner(const TextLayout &layout) const; // upper left of the text, from the pivot

    std::string text;
    std::uint32_t version = 0;
    mutable std::shared_ptr<Set> shown, onOneLine, measured;
};

/// The colour, lightened until it stands out from a dark ground by 4.5 to 1.
Color Legible(Color color, Color ground);

/// Something that can be pressed. `usable` off: no reaction, and half opacity.
class Control : public Component {
public:
    bool usable = true;
    bool dims = true;              // off: whoever switches `usable` cares for the look
    Ref<Graphic> face;             // tinted while pressed
    std::vector<std::string> keys; // of a desk, that press it: "Escape", "Return". Of several the uppermost answers
    bool IsPressed() const { return pressed; }
    bool IsUsable() const; // with every group above

protected:
    void OnPointerDown(PointerEvent &) override;
    void OnPointerUp(PointerEvent &) override;
    void OnDisabled() override;
    int PressedBy() const { return finger; }

private:
    friend class InterfacePainter;
    UiRole Role() const override { return UiRole::Control; }
    bool pressed = false;
    int finger = 0;
};

class Button : public Control {
public:
    static inline Event<const Control &> Touched; // any button or switch, by a finger; also one that refuses

    Event<> Pressed;
    void Press(); // as a finger would: nothing happens when it is not usable

private:
    void OnPointerClick(PointerEvent &) override;
};

/// Writing a value from code is silent; `Change` tells the listeners, as a finger would.
class Toggle : public Control {
public:
    Ref<Component> mark; // shown while on
    bool IsOn() const { return on; }
    void Set(bool to);
    void Change(bool to);
    Event<bool> Changed;

private:
    void OnPointerClick(PointerEvent &) override;
    void OnEnabled() override { Show(); }
    void Show();
    bool on = false;
};

class Slider : public Control {
public:
    float low = 0, high = 1;
    bool whole = false; // whole numbers only
    Ref<UiRect> filled, handle;
    float Value() const { return value; }
    void Set(float to);
    void Change(float to);
    Event<float> Changed;

private:
    void OnPointerDown(PointerEvent &) override;
    void OnPointerDrag(PointerEvent &) override;
    void OnEnabled() override { Show(); }
    void Follow(const PointerEvent &event);
    float Allowed(float wanted) const;
    void Show();
    float value = 0;
};

class TextInput : public Control {
public:
    Ref<Label> label, placeholder;
    Ref<Image> border; // brighter while the keyboard writes here
    int mostUnits = 0; // UTF-16; 0: no limit
    bool editable = true, manyLines = false, secret = false;
    bool forTalk = false; // at a desk one types on after a line is sent; an empty one ends it
    const std::string &Text() const { return text; }
    void Set(std::string to);
    void Focus(bool caretAtEnd = true);
    void FocusNext(); // field of the same screen
    void Leave();
    bool IsFocused() const;
    static TextInput *Focused();      // the one that the keyboard writes to, or none
    void Type(std::string_view more); // as the keyboard would, at the caret
    void Erase();                     // the character before the caret
    void EraseNext();
    void MoveCaret(int characters);
    void Submit();
    Event<const std::string &> Changed, Ended, Submitted;

private:
    void OnPointerClick(PointerEvent &) override;
    void OnEnabled() override { Show(); }
    void OnFrame() override;
    void OnDisabled() override;
    void Put(const std::u32string &to, int caretTo);
    void PlaceCaret();
    void Show();
    std::string text;
    int caret = 0;                  // characters before it
    float caretSince = 0;           // seconds; it blinks from then on
    std::optional<float> labelHome; // where the label stands while the text fits
    Ref<Image> caretImage;
};

class Dropdown : public Control {
public:
    std::vector<std::string> options;
    Ref<Label> caption;
    int Value() const { return value; } // may lie past the options
    void Set(int to);
    void Change(int to);
    void Refresh(); // after changing the options
    Event<int> Changed;

private:
    void OnPointerClick(PointerEvent &) override;
    void OnEnabled() override { Refresh(); }
    void OnDisabled() override;
    void Open();
    void Close();
    int value = 0;
    Ref<SceneObject> list;
};

/// A field of tones and a strip of hues beside it.
class ColorPicker : public Control {
public:
    Ref<Image> tones; // has the pure hue; white and black are laid over it
    Ref<UiRect> hues, toneMark, hueMark;
    Color Value() const { return value; }
    void Set(Color to);
    void Change(Color to);
    Event<Color> Changed;

private:
    void OnPointerDown(PointerEvent &) override;
    void OnPointerDrag(PointerEvent &) override;
    void OnEnabled() override { Show(); }
    void Follow(const PointerEvent &event);
    void Show();
    Color value = colors::White;
    float hue = 0, strength = 0, brightness = 1; // kept apart: grey has no hue
    bool onHues = false;                         // what the finger went down on
};

class ScrollArea : public Component {
public:
    Ref<UiRect> content;
    Ref<Image> bar; // beside a content that scrolls up and down: which part of it is seen
    bool horizontal = false, vertical = true;
    Vec2 Place() const; // of the content
    void SetPlace(Vec2 to);
    void Reveal(const UiRect &part);
    bool Hides(Vec2 direction) const; // whether there is more to see there
    void Roll(Vec2 share);            // of what is seen, in that direction
    bool IsDragged() const { return dragged; }

private:
    void OnPointerDown(PointerEvent &) override;
    void OnPointerDrag(PointerEvent &) override;
    void OnPointerUp(PointerEvent &) override;
    void OnFrame() override;
    void OnDisabled() override;
    Vec2 Beyond() const; // how far the content has left its place
    void ShowBar();
    bool dragged = false;
    int finger = 0;
    Vec2 speed{0, 0}; // units a second
    Vec2 draggedNow{0, 0};
};

/// Hides what lies outside of its rectangle.
class Clipping : public Component {
private:
    UiRole Role() const override { return UiRole::Clipping; }
};

/// For short, in templates: an object with a rectangle and its widget.
namespace ui {
SceneObject &NewCanvas(std::string_view name, SceneObject *parent, int order, Vec2 reference = {800, 450});
UiRect &NewRect(
    SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, Vec2 pivot = {0.5f, 0.5f});
Image &NewImage(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, Color color,
    SpritePtr sprite = {});
Label &NewLabel(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, std::string text,
    float textSize = 18, Label::Align align = Label::Align::Middle, Color color = {});
Button &NewButton(
    SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, std::string text, Color color);
Image &NewPanel(
    SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size); // a dark, rounded ground
Toggle &NewToggle(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size = {52, 28});
Slider &NewSlider(
    SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, float low = 0, float high = 1);
TextInput &NewTextInput(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size,
    std::string placeholder, int mostUnits = 0);
Dropdown &NewDropdown(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size,
    std::vector<std::string> options);
ColorPicker &NewColorPicker(SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size);
/// Scrolls up and down over a content of that height, hung from its upper edge; put the rows into `content`'s object.
ScrollArea &NewScrollArea(
    SceneObject &parent, std::string_view name, Vec2 anchor, Vec2 position, Vec2 size, float contentHeight);
}

}
