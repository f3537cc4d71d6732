/*
 * Turns the anchors, pivots, sizes, scales and rotations of nested UI objects into screen pixels
 * and back, and finds the object under a point. A frame is built from the root downwards: the
 * outermost canvas starts it at the middle of the screen, and each rectangle below is placed in
 * the frame of its parent. Sizes are likewise asked for up the chain of parents at each call.
 * Canvases enter a shared list when created and leave it when destroyed; sorted, it gives the
 * drawing order, and read backwards the order in which touches are tried.
 */
#include "engine/app.h"
#include "engine/clock.h"
#include "engine/graphics.h"
#include "engine/lifecycle.h"
#include "engine/time.h"
#include "engine/ui_frame.h"

namespace engine {

static std::vector<Canvas *> &Canvases() {
    // Never deleted, so that a canvas destroyed while the program ends can still take itself off
    // the list.
    static auto &canvases = *new std::vector<Canvas *>; // in the order of their creation
    return canvases;
}

static Vec2 ScreenSize() { return {App::ScreenWidth(), App::ScreenHeight()}; }

UiParts::UiParts(const SceneObject &object) {
    for (const auto &component : object.Components()) {
        switch (component->Role()) {
        case UiRole::None:
            break;
        case UiRole::Rect:
            rect = static_cast<UiRect *>(component.get());
            break;
        case UiRole::Canvas:
            canvas = static_cast<Canvas *>(component.get());
            break;
        case UiRole::Group:
            group = static_cast<UiGroup *>(component.get());
            break;
        case UiRole::Control:
            control = static_cast<Control *>(component.get());
            break;
        case UiRole::Clipping:
            clipping = static_cast<Clipping *>(component.get());
            break;
        case UiRole::Image:
        case UiRole::Label:
            // The first picture or text is kept while `graphics` goes on counting; of the other
            // roles the last component wins.
            if (!graphic) graphic = static_cast<Graphic *>(component.get());
            graphics++;
        }
    }
}

// Frames

UiFrame UiFrame::OfCanvas(Canvas &canvas) {
    UiFrame frame;
    frame.pivotPlace = ScreenSize() * 0.5f;
    frame.right = {canvas.Scale(), 0};
    frame.up = {0, canvas.Scale()};
    frame.size = canvas.Size();
    frame.canvas = &canvas;
    return frame;
}

UiFrame UiFrame::Of(const SceneObject &object) {
    UiFrame above;
    // The recursion reaches the root first, so the parent's frame is complete before this object
    // is placed in it.
    if (object.Parent())
        above = Of(*object.Parent());
    else
        above.size = ScreenSize(), above.pivotPlace = above.size * 0.5f;
    UiParts parts(object);
    // Just the outermost canvas starts afresh. One that lies on another finds `above.canvas` set
    // and is placed by its rectangle like anything else.
    if (parts.canvas && !above.canvas) return OfCanvas(*parts.canvas);
    return parts.rect ? above.Below(*parts.rect) : above;
}

UiFrame UiFrame::Below(const UiRect &rect, bool drawn) const {
    UiFrame frame;
    frame.canvas = canvas;
    frame.pivot = rect.pivot;
    // The anchors' share of the parent plus a fixed part: anchors 0.25 and 0.75 in a parent 400
    // wide with a delta of -20 give 0.5 * 400 - 20 = 180.
    frame.size = (rect.anchorHigh - rect.anchorLow) * size + rect.sizeDelta;
    Vec2 anchor = Low() + (rect.anchorLow + (rect.anchorHigh - rect.anchorLow) * rect.pivot) * size;
    frame.pivotPlace = ToScreen(anchor + (drawn ? rect.DrawnPosition() : rect.anchoredPosition));

    const Vec3 scale = rect.Object().LocalScale();
    const Quat rotation = rect.Object().LocalRotation();
    Vec2 across{scale.x, 0}, upwards{0, scale.y};
    if (rotation != NoRotation) {
        // Dropping z flattens the turned axis onto the screen: 60 degrees about y leaves half the
        // width.
        across = Vec2(rotation * Vec3(scale.x, 0, 0));
        upwards = Vec2(rotation * Vec3(0, scale.y, 0));
    }
    // Expressed in the parent's axes, so the scales and turns of all ancestors add up on the way
    // down.
    frame.right = right * across.x + up * across.y;
    frame.up = right * upwards.x + up * upwards.y;
    return frame;
}

Vec2 UiFrame::FromScreen(Vec2 pixels) const {
    // The pixel area of one unit square, which is the determinant of the two axes. Dividing by it
    // inverts ToScreen even when the axes are turned or skewed.
    float area = right.x * up.y - right.y * up.x;
    if (std::abs(area) < 1e-12f) return {0, 0}; // scaled to nothing
    Vec2 from = pixels - pivotPlace;
    return Vec2(from.x * up.y - from.y * up.x, right.x * from.y - right.y * from.x) / area;
}

bool UiFrame::Contains(Vec2 pixels) const {
    // FromScreen answers {0, 0} here, which is the pivot; without this test a rectangle scaled to
    // nothing could be hit from anywhere on the screen.
    if (std::abs(right.x * up.y - right.y * up.x) < 1e-12f) return false;
    Vec2 from = FromScreen(pixels) - Low();
    // The low edges belong to the rectangle and the high ones do not, so of two that adjoin just
    // one takes a point on the border.
    return from.x >= 0 && from.y >= 0 && from.x < size.x && from.y < size.y;
}

void UiFrame::Bounds(Vec2 &low, Vec2 &high) const {
    low = high = ToScreen(Low());
    // All four corners count, since in a turned rectangle any of them may be the outermost.
    for (Vec2 corner : {Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
        Vec2 place = ToScreen(Low() + corner * size);
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
}

// Rectangles

void UiRect::SetAnchors(Vec2 low, Vec2 high) {
    anchorLow = low;
    anchorHigh = high;
}
void UiRect::SetPivot(Vec2 to) { pivot = to; }
void UiRect::SetSizeDelta(Vec2 to) { sizeDelta = to; }
// Solves the size formula for the delta: 100 units wide between anchors 0 and 1 in a parent of 300
// needs 100 - 300 = -200. It holds until the anchors or the parent change.
void UiRect::SetWidth(float units) { sizeDelta.x = units - (anchorHigh.x - anchorLow.x) * ParentSize().x; }
void UiRect::SetHeight(float units) { sizeDelta.y = units - (anchorHigh.y - anchorLow.y) * ParentSize().y; }

void UiRect::SetAnchoredPosition(Vec2 to) {
    if (Time::InStep()) {
        // Just the first move in a step notes the start. Later ones in the same step must not
        // overwrite it, or drawing would begin from a halfway place.
        if (movedInStep != Clock::step) beforeStep = anchoredPosition;
        movedInStep = Clock::step;
    } else {
        // Moved outside a step, it is drawn at its new place at once.
        movedInStep = -1;
    }
    anchoredPosition = to;
}

Vec2 UiRect::DrawnPosition() const {
    constexpr float jump = 120; // units; who moves that far in a step has been put there
    if (movedInStep < 0 || movedInStep != Clock::step || glm::distance(beforeStep, anchoredPosition) > jump) {
        return anchoredPosition;
    }
    // From 0 to 10 with a step fraction of 0.25 it is drawn at 2.5.
    return Lerp(beforeStep, anchoredPosition, Time::StepFraction());
}

Vec2 UiRect::OffsetLow() const { return anchoredPosition - sizeDelta * pivot; }
Vec2 UiRect::OffsetHigh() const { return anchoredPosition + sizeDelta * (Vec2(1) - pivot); }

void UiRect::SetOffsetLow(Vec2 to) {
    // Read before `sizeDelta` changes, because the far corner is derived from it. With offsets 10
    // and 110 and the pivot at 0.5, a new low of 30 gives delta 80 and position 70, and the high
    // offset is still 70 + 40 = 110.
    Vec2 high = OffsetHigh();
    sizeDelta = high - to;
    SetAnchoredPosition(to + sizeDelta * pivot);
}
void UiRect::SetOffsetHigh(Vec2 to) {
    Vec2 low = OffsetLow();
    sizeDelta = to - low;
    SetAnchoredPosition(low + sizeDelta * pivot);
}

static Vec2 AnchorPlace(const UiRect &rect, const UiFrame &parent) {
    return parent.Low() + (rect.AnchorLow() + (rect.AnchorHigh() - rect.AnchorLow()) * rect.Pivot()) * parent.size;
}
static UiFrame ParentFrame(const UiRect &rect) {
    return rect.Object().Parent() ? UiFrame::Of(*rect.Object().Parent()) : UiFrame();
}
Vec2 UiRect::PivotPlace() const { return AnchorPlace(*this, ParentFrame(*this)) + anchoredPosition; }
// Taking off the anchor's place makes `to` count from the parent's pivot, whatever the anchors
// are.
void UiRect::SetPivotPlace(Vec2 to) { SetAnchoredPosition(to - AnchorPlace(*this, ParentFrame(*this))); }

UiRect &UiRect::Place(Vec2 anchor, Vec2 position, Vec2 size, Vec2 pivotTo) {
    // With both anchors in one point the parent adds nothing, so `size` is the whole size.
    SetAnchors(anchor, anchor);
    pivot = pivotTo;
    SetAnchoredPosition(position);
    sizeDelta = size;
    return *this;
}

UiRect &UiRect::Fill(float left, float bottom, float right, float top) {
    SetAnchors({0, 0}, {1, 1});
    SetOffsetLow({left, bottom});
    // Offsets count towards the right and up, margins inwards, hence the signs. Fill(10, 20, 30,
    // 40) in a parent of 200 by 100 leaves 160 by 40.
    SetOffsetHigh({-right, -top});
    return *this;
}

Vec2 UiRect::ParentSize() const {
    // Parents with neither rectangle nor canvas are passed over, as they are when frames are
    // built.
    for (const SceneObject *object = Object().Parent(); object; object = object->Parent()) {
        UiParts parts(*object);
        if (parts.rect) return parts.rect->Size();
        if (parts.canvas) return parts.canvas->Size();
    }
    return ScreenSize();
}

Vec2 UiRect::Size() const {
    UiParts parts(Object());
    // The outermost canvas ignores the anchors of its own rectangle, just as UiFrame::Of does.
    bool wholeScreen = parts.canvas && !(Object().Parent() && Object().Parent()->GetAbove<Canvas>());
    if (wholeScreen) return parts.canvas->Size();
    // Equal anchors give the parent no share, so the walk up the parents is saved.
    return anchorHigh == anchorLow ? sizeDelta : (anchorHigh - anchorLow) * ParentSize() + sizeDelta;
}

Vec2 UiRect::ToScreen(Vec2 local) const { return UiFrame::Of(Object()).ToScreen(local); }
Vec2 UiRect::FromScreen(Vec2 pixels) const { return UiFrame::Of(Object()).FromScreen(pixels); }
bool UiRect::ContainsScreen(Vec2 pixels) const { return UiFrame::Of(Object()).Contains(pixels); }
// By way of screen pixels, so the two may lie under different parents or canvases.
Vec2 UiRect::FromOther(const UiRect &other, Vec2 local) const { return FromScreen(other.ToScreen(local)); }
Canvas *UiRect::GetCanvas() const { return Object().GetAbove<Canvas>(); }
UiRect *UiRect::ParentRect() const { return Object().Parent() ? Object().Parent()->GetAbove<UiRect>() : nullptr; }

// Canvases

void Canvas::OnCreated() { Canvases().push_back(this); }
void Canvas::OnDestroyed() { std::erase(Canvases(), this); }
// At least one unit each way keeps Scale from dividing by zero.
void Canvas::SetReferenceSize(Vec2 units) { reference = glm::max(units, Vec2(1)); }

float Canvas::Scale() const {
    Vec2 scale = ScreenSize() / reference;
    // A geometric mix: `match` 0 follows the width, 1 the height. A screen of 2000 by 500 over a
    // reference of 1000 by 500 has scales 2 and 1, and 0.5 gives about 1.41.
    return std::pow(scale.x, 1 - match) * std::pow(scale.y, match);
}

Vec2 Canvas::Size() const { return ScreenSize() / Scale(); }
Vec2 Canvas::FromViewport(Vec2 viewport) const { return (viewport - 0.5f) * Size(); }

bool Canvas::Place(Vec3 worldPoint, const Camera &through, Vec2 &place) const {
    Vec3 seen = through.ToViewport(worldPoint);
    // Written even when the answer is false, so the caller has to look at the result before using
    // it.
    place = FromViewport(Vec2(seen));
    return seen.z > 0;
}

std::vector<Canvas *> ShownCanvases() {
    std::vector<Canvas *> shown;
    for (Canvas *canvas : Canvases()) {
        if (!canvas->IsActiveAndEnabled() || !canvas->drawn) continue;
        const SceneObject *parent = canvas->Object().Parent();
        if (!parent || !parent->GetAbove<Canvas>())
            shown.push_back(canvas); // others are drawn with the one they lie on
    }
    // Stable, so canvases of equal order stay in the order of their creation.
    std::stable_sort(shown.begin(), shown.end(), [](Canvas *a, Canvas *b) { return a->order < b->order; });
    return shown;
}

// Fingers

static bool TakesFingers(const SceneObject &object, const UiParts &parts) {
    if (!parts.rect) return false;
    if (!parts.graphic) return Lifecycle::Listens(object, hook::AnyPointer); // a pad without a picture
    for (const auto &component : object.Components()) {
        UiRole role = component->Role();
        if (role != UiRole::Image && role != UiRole::Label) continue;
        if (static_cast<Graphic *>(component.get())->takesFingers && component->IsEnabled()) return true;
    }
    return false;
}

/// The last that is hit in drawing order is the uppermost.
static void FindTouched(SceneObject &object, const UiFrame &above, Vec2 pixels, SceneObject *&touched) {
    if (!object.IsActive()) return;
    UiParts parts(object);
    // Returning here leaves out the children too, as do the group above and the clipping below.
    if (parts.canvas && !(parts.canvas->IsEnabled() && parts.canvas->drawn && parts.canvas->takesFingers)) return;
    if (parts.group && parts.group->IsEnabled() && !parts.group->takesFingers) return;
    // The outermost canvas comes with its own frame already made; going Below its rectangle would
    // place it twice.
    UiFrame frame = parts.rect && above.canvas != parts.canvas ? above.Below(*parts.rect) : above;
    bool inside = frame.Contains(pixels);
    if (parts.clipping && parts.clipping->IsEnabled() && !inside) return;
    if (inside && TakesFingers(object, parts)) touched = &object;
    for (SceneObject *child : object.Children())
        FindTouched(*child, frame, pixels, touched);
}

SceneObject *TouchedAt(Vec2 pixels) {
    std::vector<Canvas *> canvases = ShownCanvases();
    // Backwards, as the canvas drawn last lies on top; the first one with a hit ends the search.
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        SceneObject *touched = nullptr;
        FindTouched((*canvas)->Object(), UiFrame::OfCanvas(**canvas), pixels, touched);
        if (touched) return touched;
    }
    return nullptr;
}

}
