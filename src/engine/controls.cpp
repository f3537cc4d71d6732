/*
 * Turns touches, wheel and typed text into the state of buttons, switches, sliders, text fields,
 * option lists, colour pickers and scrolling areas, and shows that state through anchors, tints
 * and labels. Set stores and shows a value silently, while Change also calls Changed when the
 * value really differs, so code can load a value without waking its listeners. Control remembers
 * the finger that pressed it, and sliders and colour pickers follow that finger alone. Text fields
 * share one focus, held by Typing().
 */
#include "engine/input.h"
#include "engine/key_controls.h"
#include "engine/text.h"
#include "engine/text_layout.h"
#include "engine/time.h"
#include "engine/ui_frame.h"

namespace engine {

// What can be pressed

bool Control::IsUsable() const {
    // The walk runs from the control up to the root, so one unusable group blocks everything
    // beneath it, however deep.
    if (!usable) return false;
    for (const SceneObject *object = &Object(); object; object = object->Parent()) {
        const UiParts parts(*object);
        if (parts.group && !parts.group->IsUsable()) return false;
    }
    return true;
}

void Control::OnPointerDown(PointerEvent &event) {
    // A second finger is ignored while the first holds the control, and so is a press whose event
    // names another object. An unusable control stays unpressed, which also keeps sliders and
    // pickers from following.
    if (pressed || event.pressed != &Object() || !IsUsable()) return;
    pressed = true;
    finger = event.finger;
    if (face) face->tint = {0.75f, 0.75f, 0.75f};
}

void Control::OnPointerUp(PointerEvent &event) {
    if (!pressed || event.finger != finger) return;
    pressed = false;
    if (face) face->tint = {};
}

void Control::OnDisabled() {
    // Without this, a control disabled while held and never told of the release would come back
    // dark and refuse new presses, since OnPointerDown returns while pressed is true.
    pressed = false;
    if (face) face->tint = {};
}

void Button::OnPointerClick(PointerEvent &event) {
    event.used = true;
    // Touched goes out even when the button or a group above it is unusable. Press tests again, so
    // a Touched listener that disables the button also prevents Pressed.
    if (IsActiveAndEnabled()) Touched(*this);
    Press();
}

void Button::Press() {
    if (IsActiveAndEnabled() && IsUsable()) Pressed();
}

// Switches

void Toggle::OnPointerClick(PointerEvent &event) {
    event.used = true;
    Button::Touched(*this);
    if (IsUsable()) Change(!on);
}

void Toggle::Set(bool to) {
    on = to;
    Show();
}

void Toggle::Change(bool to) {
    if (on == to) return;
    // The new state is stored and shown before Changed is called, so listeners that read the
    // switch see what they are told.
    Set(to);
    Changed(on);
}

void Toggle::Show() {
    if (mark) mark->SetEnabled(on);
}

// Sliders

void Slider::OnPointerDown(PointerEvent &event) {
    // The base comes first because Follow needs the press and its finger on record. The value then
    // jumps to the touched place without waiting for a drag.
    Control::OnPointerDown(event);
    Follow(event);
    event.used = true; // else the list around it would scroll
}

void Slider::OnPointerDrag(PointerEvent &event) {
    Follow(event);
    event.used = true;
}

void Slider::Follow(const PointerEvent &event) {
    const UiRect *rect = Get<UiRect>();
    if (!IsPressed() || event.finger != PressedBy() || !rect || rect->Size().x <= 0) return;
    // With a width of 200 and a low edge at -100, a touch at x = 50 gives 150 / 200 = 0.75;
    // between 0 and 10 that is 7.5, or 8 on a whole slider. A finger beyond the ends is held to
    // the range by Allowed.
    float share = (rect->FromScreen(event.position).x - rect->LocalLow().x) / rect->Size().x;
    Change(Lerp(low, high, share));
}

float Slider::Allowed(float wanted) const {
    // std::clamp would let a NaN through, and a stored NaN equals nothing, not even itself. The
    // min and max below permit a slider whose low is greater than its high.
    if (std::isnan(wanted)) return low;
    wanted = std::clamp(wanted, std::min(low, high), std::max(low, high));
    return whole ? std::round(wanted) : wanted;
}

void Slider::Set(float to) {
    value = Allowed(to);
    Show();
}

void Slider::Change(float to) {
    // The comparison uses the allowed value, so a drag from 7.6 to 8.4 on a whole slider reports 8
    // once.
    if (Allowed(to) == value) return;
    Set(to);
    Changed(value);
}

void Slider::Show() {
    float share = InverseLerp(low, high, value);
    if (filled) filled->SetAnchors({0, 0}, {share, 1});
    // Both anchors of the handle meet in one point, so it moves without stretching, whereas the
    // filled part grows from the left edge.
    if (handle) handle->SetAnchors({share, 0.5f}, {share, 0.5f});
}

// Typing

static Ref<TextInput> &Typing() {
    static Ref<TextInput> focused;
    return focused;
}

TextInput *TextInput::Focused() { return Typing().Get(); }
bool TextInput::IsFocused() const { return Typing() == this; }

void TextInput::Set(std::string to) {
    // The limit counts UTF-16 units, in which a character outside the basic plane takes two; zero
    // or less means no limit. The caret counts UTF-32 characters instead, and is pulled back when
    // the new text is shorter.
    text = mostUnits > 0 ? CutToUtf16Length(to, mostUnits) : std::move(to);
    caret = std::min(caret, static_cast<int>(ToUtf32(text).size()));
    Show();
}

void TextInput::Focus(bool caretAtEnd) {
    if (!editable || !IsActiveAndEnabled() || !IsUsable()) return;
    caret = caretAtEnd ? static_cast<int>(ToUtf32(text).size()) : 0;
    if (!IsFocused()) {
        // The other field must leave before the focus is overwritten: Leave returns at once for a
        // field that is not focused, and its Ended would never be called.
        if (TextInput *other = Focused()) other->Leave();
        Typing() = this;
    }
    Show();
}

void TextInput::FocusNext() {
    std::vector<TextInput *> fields = Object().Root().AllBelow<TextInput>(false);
    // Puts this field first so that the search goes on behind it and wraps round: from B in A, B,
    // C the order becomes B, C, A, and C is tried before A.
    std::rotate(fields.begin(), std::ranges::find(fields, this), fields.end());
    for (TextInput *field : fields)
        if (field != this && field->editable && field->IsUsable()) return field->Focus();
}

void TextInput::Leave() {
    if (!IsFocused()) return;
    // The focus is cleared before Ended is called, so a listener may focus another field or call
    // Leave again without a second Ended.
    Typing() = nullptr;
    Show();
    Ended(text);
}

void TextInput::OnDisabled() {
    Control::OnDisabled();
    Leave();
}

void TextInput::OnPointerClick(PointerEvent &event) {
    event.used = true;
    if (!IsUsable()) return;
    Focus();
    // Focus can refuse, for instance when the field is not editable; the caret then stays where it
    // was.
    if (!IsFocused() || !label) return;
    // The caret goes between the letters that were touched
    const TextLayout &layout = label->Shown();
    // Taking off the label's corner brings the touch into the coordinates of the layout's marks
    // and lines.
    Vec2 at = UiFrame::Of(label->Object()).FromScreen(event.position) - label->Corner(layout);
    const TextLayout::Mark *nearest = nullptr;
    auto distance = [&](const TextLayout::Mark &mark) {
        const TextLayout::Line &line = layout.lines[static_cast<std::size_t>(mark.line)];
        // Height weighs a hundredfold, so the touched line wins over a nearer letter in another
        // line: 20 units off in height count as much as 2000 sideways.
        return std::abs(mark.x + mark.advance / 2 - at.x) + 100 * std::abs(line.top - line.height / 2 - at.y);
    };
    for (const TextLayout::Mark &mark : layout.marks)
        if (!nearest || distance(mark) < distance(*nearest)) nearest = &mark;
    // A touch right of a letter's middle puts the caret behind it. For a letter at x = 10 with an
    // advance of 8, 13 gives its own index and 15 the next one.
    if (nearest && !text.empty()) caret = nearest->source + (at.x > nearest->x + nearest->advance / 2 ? 1 : 0);
    Show();
}

void TextInput::Put(const std::u32string &to, int caretTo) {
    // Typing and erasing both end here. The length limit is not applied, so a caller that adds
    // text must cut it first, as Type does.
    caret = std::clamp(caretTo, 0, static_cast<int>(to.size()));
    std::string written = ToUtf8(to);
    const bool changed = written != text;
    text = std::move(written);
    Show();
    if (changed) Changed(text);
}

void TextInput::Type(std::string_view more) {
    if (!editable) return;
    std::string typed;
    for (char32_t c : ToUtf32(more)) {
        // A line break passes only in a field of many lines; other control characters, tabs
        // included, are dropped.
        if (c == U'\n' ? manyLines : c >= 0x20 && c != 0x7F) typed += ToUtf8(std::u32string_view(&c, 1));
    }
    // Just the room that is left may be filled: with a limit of 10 and 8 units in the text, 2 more
    // fit. The max covers a text that already exceeds the limit.
    if (mostUnits > 0) typed = CutToUtf16Length(typed, std::max(0, mostUnits - Utf16Length(text)));
    const std::u32string added = ToUtf32(typed);
    std::u32string all = ToUtf32(text);
    // insert throws for a position behind the end, so the caret is brought into range first.
    caret = std::clamp(caret, 0, static_cast<int>(all.size()));
    all.insert(static_cast<std::size_t>(caret), added);
    Put(all, caret + static_cast<int>(added.size()));
}

void TextInput::Erase() {
    std::u32string all = ToUtf32(text);
    if (!editable || caret <= 0 || caret > static_cast<int>(all.size())) return;
    // Working on UTF-32 removes a whole code point, never part of a UTF-8 sequence.
    all.erase(static_cast<std::size_t>(caret - 1), 1);
    Put(all, caret - 1);
}

void TextInput::EraseNext() {
    std::u32string all = ToUtf32(text);
    if (!editable || caret >= static_cast<int>(all.size())) return;
    all.erase(static_cast<std::size_t>(caret), 1);
    Put(all, caret);
}

void TextInput::MoveCaret(int characters) {
    caret = std::clamp(caret + characters, 0, static_cast<int>(ToUtf32(text).size()));
    Show();
}

void TextInput::Submit() {
    // Decided before Submitted is called, since a listener may empty the text. A talk field that
    // held text keeps the focus while keys are in use; an empty one is left.
    const bool goesOn = forTalk && Input::KeysInUse() && !text.empty();
    Submitted(text);
    if (!goesOn) Leave();
}

void TextInput::Show() {
    if (placeholder) placeholder->SetEnabled(text.empty());
    if (!label) return;
    if (secret) {
        // One dot stands for one character, so caret positions and touched letters have the same
        // index in the dots as in the real text.
        std::string dots;
        for (std::size_t i = ToUtf32(text).size(); i > 0; i--)
            dots += "•";
        label->SetText(dots);
    } else {
        label->SetText(text);
    }
    if (border) border->tint = IsFocused() ? Color{0.5f, 1.4f, 2.2f, 1.8f} : Color();
    // Restarts the blinking, so the caret is visible right after a change or a move.
    caretSince = Time::Now();
    PlaceCaret();
}

void TextInput::PlaceCaret() {
    if (caretImage) caretImage->SetEnabled(IsFocused());
    UiRect *rect = label->Get<UiRect>();
    if (!rect) return;
    // The resting place is noted once, before the label is first shifted. Later shifts start from
    // it and so do not add up.
    if (!labelHome) labelHome = rect->AnchoredPosition().x;
    if (!IsFocused()) {
        rect->SetAnchoredPosition({*labelHome, rect->AnchoredPosition().y});
        return;
    }
    const TextLayout &layout = label->Shown();
    const Vec2 place = label->Corner(layout) + layout.CaretAt(caret);
    const float high = label->size * 1.15f;
    // A text too long for its field moves along with the caret
    float beyond = std::max(0.0f, place.x - rect->LocalLow().x - rect->Size().x + 2);
    // With a low edge at 0, a width of 200 and the caret at 230, beyond is 32: the label moves 32
    // to the left and the caret ends 2 units inside the edge.
    if (!label->wraps) rect->SetAnchoredPosition({*labelHome - beyond, rect->AnchoredPosition().y});
    // The caret image is made at the first focus, as a child of the label, so it shifts along with
    // a long text. It takes no fingers, which leaves touches to the field.
    if (!caretImage) {
        Image &image = ui::NewImage(label->Object(), "Caret", {0, 0}, {0, 0}, {1.5f, high}, label->color);
        image.takesFingers = false;
        caretImage = image;
    }
    // The pivot is at the caret's foot, which lies 0.24 of its height below the place: for a
    // letter size of 20 the caret is 23 high and reaches about 5.5 down.
    caretImage->Get<UiRect>()->Place({0, 0}, place - rect->LocalLow() - Vec2(0, high * 0.24f), {1.5f, high}, {0.5f, 0});
}

void TextInput::OnFrame() {
    // Lit for the first 0.55 of each second since the last Show, dark for the rest.
    if (IsFocused() && caretImage) caretImage->SetEnabled(Repeat(Time::Now() - caretSince, 1) < 0.55f);
}

// Lists to choose from

void Dropdown::OnPointerClick(PointerEvent &event) {
    event.used = true;
    if (IsUsable()) list ? Close() : Open();
}

void Dropdown::OnDisabled() {
    Control::OnDisabled();
    // The list is on a canvas of its own, not below this object, so it has to be closed
    // explicitly.
    Close();
}

void Dropdown::Set(int to) {
    value = to;
    Refresh();
}

void Dropdown::Change(int to) {
    if (value == to) return;
    Set(to);
    Changed(value);
}

void Dropdown::Refresh() {
    // A value outside the options is kept, but the caption stays as it was.
    if (caption && value >= 0 && value < static_cast<int>(options.size()))
        caption->SetText(options[static_cast<std::size_t>(value)]);
}

void Dropdown::Close() {
    if (!list) return;
    const SceneObject *framed = FramedControl();
    // This has to come before the list is taken down, while the framed control can still be found
    // below it. A frame elsewhere is left alone.
    if (framed && framed->IsBelow(*list) && IsActiveAndEnabled()) Surround(Object()); // the arrow keys go on from here
    list->SetActive(false);
    list->Destroy();
    list = nullptr;
}

/// The list lies on a canvas of its own, above everything; a touch beside it closes it.
void Dropdown::Open() {
    const UiFrame frame = UiFrame::Of(Object());
    if (!frame.canvas || options.empty()) return;
    // Noted before anything is built; at the end the frame moves to the chosen row only if it was
    // on this control.
    const bool byKeys = FramedControl() == &Object();
    constexpr int aboveAll = 30000;
    constexpr float gap = 4, margin = 6, tallest = 8;
    SceneObject &top = ui::NewCanvas("Options of " + Object().Name(), nullptr, aboveAll, frame.canvas->ReferenceSize());
    top.MoveToScene(Object().Scene());
    Canvas &canvas = top.Need<Canvas>();
    // With the same reference size and match, the new canvas scales like the one the control is
    // on.
    canvas.match = frame.canvas->match;
    list = top;

    Image &beside = ui::NewImage(top, "Beside", {0, 0}, {0, 0}, {0, 0}, {0, 0, 0, 0.25f});
    beside.Get<UiRect>()->Fill();
    Button &close = beside.Object().Add<Button>();
    close.keys = {"Escape"};
    close.Pressed.Add(this, &Dropdown::Close);

    // The two canvases have coordinates of their own, so the control's corners go to the screen
    // and from there into the new canvas.
    const UiFrame screen = UiFrame::OfCanvas(canvas);
    const Vec2 low = screen.FromScreen(frame.ToScreen(frame.Low())),
               high = screen.FromScreen(frame.ToScreen(frame.Low() + frame.size));
    const float row = std::max(std::abs(high.y - low.y), 24.0f), width = std::abs(high.x - low.x);
    const float all = row * static_cast<float>(options.size());
    // Heights are measured from the canvas's middle. On a canvas 600 high, with the control from
    // -200 to -170, there are 96 units below and 466 above. Ten rows of 30 want min(300, 240) + 12
    // = 252, so the list opens upwards, with its middle at -170 + 4 + 126 = -40.
    const float below = low.y + canvas.Size().y / 2 - gap, above = canvas.Size().y / 2 - high.y - gap;
    const float wanted = std::min(all, row * tallest) + 2 * margin;
    const bool upwards = wanted > below && above > below;
    const float height = std::min(wanted, (upwards ? above : below) - 2);
    const Vec2 middle((low.x + high.x) / 2, upwards ? high.y + gap + height / 2 : low.y - gap - height / 2);

    Image &panel = ui::NewPanel(top, "Panel", {0.5f, 0.5f}, middle, {width, height});
    panel.color = {0.13f, 0.17f, 0.25f}; // nothing shines through
    ScrollArea &area =
        ui::NewScrollArea(panel.Object(), "Rows", {0.5f, 0.5f}, {0, 0}, {width - 2 * margin, height - 2 * margin}, all);
    SceneObject *current = nullptr;
    for (int i = 0; i < static_cast<int>(options.size()); i++) {
        const bool chosen = i == value;
        Color ground = chosen ? Color{0.18f, 0.52f, 0.92f} : Color{1, 1, 1, 0.0f};
        Image &back = ui::NewImage(area.content->Object(), "Option", {0.5f, 1},
            {0, -row * (static_cast<float>(i) + 0.5f)}, {width - 2 * margin, row - 2}, ground);
        back.corner = 7;
        Label &text = ui::NewLabel(back.Object(), "Text", {0.5f, 0.5f}, {0, 0}, {width - 2 * margin - 20, row},
            options[static_cast<std::size_t>(i)], caption ? caption->size : 16, Label::Align::Left);
        text.wraps = false;
        text.fits = true;
        Button &button = back.Object().Add<Button>();
        // The list is closed before Change, so a Changed listener finds it gone and can open it
        // again or replace the options.
        button.Pressed.Add(this, [this, i] {
            Close();
            Change(i);
        });
        if (chosen) current = &back.Object();
    }
    // Scrolls the chosen row to second from the top, as far as the content reaches. With rows of
    // 30, ten options and a height of 252, value 5 asks for 120 but gets the greatest place, 300 -
    // 252 + 12 = 60.
    if (all > height)
        area.SetPlace({0, std::clamp(row * (static_cast<float>(value) - 1), 0.0f, all - height + 2 * margin)});
    if (byKeys && current) Surround(*current);
}

// Colours

static Color PureHue(float hue) {
    // Each part is a wave over the colour circle, cut off at 0 and 1, and the shifts set the three
    // a third apart. Hue 0 gives {1, 0, 0}, and hue 1/6 gives {1, 1, 0}.
    auto part = [&](float shift) { return Clamp01(std::abs(Repeat(hue + shift, 1) * 6 - 3) - 1); };
    return {part(0), part(2.0f / 3), part(1.0f / 3)};
}

void ColorPicker::Set(Color to) {
    value = {Clamp01(to.r), Clamp01(to.g), Clamp01(to.b)};
    const auto [r, g, b, a] = value;
    brightness = std::max({r, g, b});
    const float range = brightness - std::min({r, g, b});
    strength = brightness > 0 ? range / brightness : 0;
    // A grey has no hue, so the former one is kept and the hue mark does not jump. For {1, 0.5, 0}
    // the range is 1, sixths is 0.5 and the hue 1/12; {1, 0, 0.5} gives -0.5, which Repeat turns
    // into 11/12.
    if (range > 0) {
        const float sixths = brightness == r   ? (g - b) / range
                             : brightness == g ? 2 + (b - r) / range
                                               : 4 + (r - g) / range;
        hue = Repeat(sixths / 6, 1);
    }
    Show();
}

void ColorPicker::Change(Color to) {
    const Color before = value;
    Set(to);
    // Compared after Set, so a colour that differs only before clamping is not reported.
    if (!(value == before)) Changed(value);
}

void ColorPicker::OnPointerDown(PointerEvent &event) {
    Control::OnPointerDown(event);
    // Settled at the press and kept for the drag, so a finger that slides off the hue strip still
    // changes the hue.
    onHues = hues && hues->ContainsScreen(event.position);
    Follow(event);
    event.used = true;
}

void ColorPicker::OnPointerDrag(PointerEvent &event) {
    Follow(event);
    event.used = true;
}

void ColorPicker::Follow(const PointerEvent &event) {
    const UiRect *part = onHues ? hues.Get() : tones ? tones->Get<UiRect>() : nullptr;
    if (!IsPressed() || event.finger != PressedBy() || !part) return;
    // A size of at least 1 avoids a division by zero in a part that has no extent.
    const Vec2 size = glm::max(part->Size(), Vec2(1));
    const Vec2 share = glm::clamp((part->FromScreen(event.position) - part->LocalLow()) / size, Vec2(0), Vec2(1));
    // The hue stays below 1, where the circle starts again at 0.
    if (onHues)
        hue = std::min(share.y, 0.999f);
    else
        strength = share.x, brightness = share.y;
    const Color before = value;
    // Reverses the reckoning in Set: hue 0, strength 0.5 and brightness 0.8 give {1, 0.5, 0.5} *
    // 0.8 = {0.8, 0.4, 0.4}. Alpha is then set to 1, whatever the product made of it.
    value = engine::Lerp(colors::White, PureHue(hue), strength) * brightness;
    value.a = 1;
    Show();
    if (!(value == before)) Changed(value);
}

void ColorPicker::Show() {
    if (tones) tones->color = PureHue(hue);
    if (toneMark) toneMark->SetAnchors({strength, brightness}, {strength, brightness});
    if (hueMark) hueMark->SetAnchors({0.5f, hue}, {0.5f, hue});
}

// Scrolling

static constexpr float Slowing = 2.5f; // of what it has left to roll, a second

Vec2 ScrollArea::Place() const { return content ? content->AnchoredPosition() : Vec2(0); }

void ScrollArea::SetPlace(Vec2 to) {
    // Otherwise a roll still under way would carry the content off from its new place.
    speed = {0, 0};
    if (content) content->SetAnchoredPosition(to);
}

void ScrollArea::Reveal(const UiRect &part) {
    const UiRect &view = *Get<UiRect>();
    const Vec2 low = view.FromOther(part, part.LocalLow()), high = view.FromOther(part, part.LocalLow() + part.Size());
    const Vec2 viewLow = view.LocalLow(), viewHigh = viewLow + view.Size();
    // The shortest shift that brings the part into view: in a view from 0 to 100, a part from 90
    // to 120 gives -20, and one already inside gives 0.
    const Vec2 way = glm::min(viewHigh - high, Vec2(0)) + glm::max(viewLow - low, Vec2(0));
    SetPlace(Place() + way * Vec2(horizontal ? 1 : 0, vertical ? 1 : 0));
}

bool ScrollArea::Hides(Vec2 direction) const {
    const UiRect *view = Get<UiRect>();
    if (!view || !content || !IsActiveAndEnabled()) return false;
    // Measured from the view's low edge. Content 300 long that starts at -150 in a view of 100 has
    // low -150 and beyond 50, so something is hidden both ways; up to 1 unit does not count.
    const Vec2 low = view->FromOther(*content, content->LocalLow()) - view->LocalLow(),
               beyond = low + content->Size() - view->Size();
    const auto hides = [](float way, float before, float behind) {
        return way < 0 ? before < -1 : way > 0 && behind > 1;
    };
    return (horizontal && hides(direction.x, low.x, beyond.x)) || (vertical && hides(direction.y, low.y, beyond.y));
}

// A speed that dies away at the rate Slowing covers about speed / Slowing in all, so the content
// rolls by the given share of the view: 0.5 of 200 sets -250 a second and moves it about -100.
void ScrollArea::Roll(Vec2 share) { speed = -share * Get<UiRect>()->Size() * Slowing; }

/// The way back for a content that no longer covers its area. A smaller one rests where its pivot says.
Vec2 ScrollArea::Beyond() const {
    const UiRect *view = Get<UiRect>();
    if (!view || !content) return {0, 0};
    Vec2 low = view->FromOther(*content, content->LocalLow()),
         high = view->FromOther(*content, content->LocalLow() + content->Size());
    const Vec2 viewLow = view->LocalLow(), viewHigh = viewLow + view->Size();
    // Content smaller than the view is reckoned as if padded to its size, with the pivot dividing
    // the padding: 60 in a view of 100 with pivot 1 gets all 40 on the low side and rests at the
    // top. After that, at most one end can gape.
    const Vec2 missing = glm::max(viewHigh - viewLow - (high - low), Vec2(0));
    low -= missing * content->Pivot();
    high += missing * (Vec2(1) - content->Pivot());
    Vec2 back{0, 0};
    for (int axis : {0, 1}) {
        if (!(axis == 0 ? horizontal : vertical)) continue;
        if (low[axis] > viewLow[axis])
            back[axis] = viewLow[axis] - low[axis];
        else if (high[axis] < viewHigh[axis])
            back[axis] = viewHigh[axis] - high[axis];
    }
    return back;
}

void ScrollArea::OnPointerDown(PointerEvent &) { speed = {0, 0}; }

void ScrollArea::OnPointerDrag(PointerEvent &event) {
    const UiRect *view = Get<UiRect>();
    // While one finger drags, a second one cannot take over.
    if (!event.dragging || (dragged && event.finger != finger) || !view || !content) return;
    event.used = true;
    dragged = true;
    finger = event.finger;
    // The difference of two converted points turns the finger's way on the screen into units of
    // the view.
    Vec2 way = view->FromScreen(event.position) - view->FromScreen(event.position - event.moved);
    way *= Vec2(horizontal ? 1 : 0, vertical ? 1 : 0);
    // Pulling further away from the edge counts 0.4: 10 units of finger move the content by 4.
    const Vec2 back = Beyond();
    for (int axis : {0, 1})
        if (back[axis] * way[axis] < 0) way[axis] *= 0.4f; // the end pulls
    content->SetAnchoredPosition(content->AnchoredPosition() + way);
    // Several drag events may come in one frame; OnFrame makes a speed from their sum.
    draggedNow += way;
}

void ScrollArea::OnPointerUp(PointerEvent &event) {
    if (event.finger == finger) dragged = false;
}

void ScrollArea::OnDisabled() {
    dragged = false;
    speed = draggedNow = {0, 0};
}

void ScrollArea::ShowBar() {
    const UiRect *view = Get<UiRect>();
    const float all = content->Size().y, seen = view ? view->Size().y : 0;
    bar->SetEnabled(vertical && all > seen + 1);
    if (!bar->IsEnabled()) return;
    // Negative once content has gone above the view. With 400 in all, 100 seen and 100 gone above,
    // from is 0.25 and to is 0.5, so the bar spans 0.5 to 0.75 of its track, counted from below.
    // The 0.04 keeps it from shrinking away in long lists.
    const float above = view->LocalLow().y + seen - view->FromOther(*content, content->LocalLow() + content->Size()).y;
    const float from = Clamp01(-above / all), to = Clamp01((seen - above) / all);
    bar->Get<UiRect>()->SetAnchors({1, 1 - std::max(to, from + 0.04f)}, {1, 1 - from});
}

void ScrollArea::OnFrame() {
    const float seconds = Time::Delta();
    // Without time passing there is no speed to reckon, and the division below would be by zero.
    if (!content || seconds <= 0) return;
    if (bar) ShowBar();
    if (dragged || draggedNow != Vec2(0)) { // a quick finger has come and gone since the last frame
        // The speed eases towards that of the finger: 5 units in a frame of 1/60 s are 300 a
        // second, of which a resting area takes 70 at once. A finger held still lets it sink
        // again, so letting go then throws nothing.
        speed = engine::Lerp(speed, std::exchange(draggedNow, {0, 0}) / seconds, seconds * 14);
        return;
    }
    if (float wheel = Input::Wheel(); wheel != 0) {
        const UiRect *view = Get<UiRect>();
        // One notch of 1 adds 240 a second, which rolls about 96 units. The wheel moves sideways
        // only where the area cannot scroll vertically.
        if (view && view->ContainsScreen(Input::MousePosition()))
            speed += Vec2(horizontal && !vertical ? wheel : 0, vertical ? -wheel : 0) * 240.0f;
    }
    Vec2 way = speed * seconds;
    const Vec2 back = Beyond();
    for (int axis : {0, 1}) {
        // Past an edge the roll is braked much harder. The cut below 4 ends it, as the exponential
        // alone would never reach zero.
        speed[axis] *= std::exp(-(back[axis] == 0 ? Slowing : 18.0f) * seconds);
        if (std::abs(speed[axis]) < 4) speed[axis] = 0;
        // The exponential makes the way back independent of the frame rate, about 18 percent of
        // the rest in 1/60 s; the last 0.3 is taken in one go.
        way[axis] += std::abs(back[axis]) < 0.3f ? back[axis] : back[axis] * (1 - std::exp(-12 * seconds));
    }
    // An area at rest writes nothing, so its content's place is not set anew in every frame.
    if (way != Vec2(0)) content->SetAnchoredPosition(content->AnchoredPosition() + way);
}

}
