/*
 * Builds the editor in which players move and resize their touch controls. Everything hangs under
 * one root with a ControlsCustomizations, whose fields receive the canvases, pages, sliders and
 * texts made here; keys and sliders call its methods in return. Four orders of layers lie on each
 * other: the grid, marks for what else is on the screen, a layout of copied controls for each way
 * to move, and the pages. The layers start disabled and the pages inactive, so both a canvas and
 * its page must be switched on before a page is seen. The pages are made first, because the grid
 * and the rings round chosen controls depend on them.
 */
#include "content/scenes/controls_editor.h"

#include "content/scenes/kit.h"
#include "content/scenes/touch_controls.h"
#include "menu/main_menu.h"
#include "ui/control_info.h"
#include "ui/control_move.h"
#include "ui/controls_customizations.h"
#include "ui/customize_tut_animation.h"

namespace content {

using namespace look;
using icons::Icon;

namespace {

constexpr float High = 280;      // units of the pages
constexpr Vec2 PageKey{118, 34}; // 8 mm high, with a gap round it
// The values go on from 40, so Others is 41, Layout 42 and Pages 43. The sequence is what puts the
// pages over the controls and the controls over the grid.
enum class Order { Grid = 40, Others, Layout, Pages };

/// A layer that shows while another does.
class ShownLike : public Component {
public:
    // Must be set as soon as the component is added, as it is used each frame without a check.
    Ref<Canvas> other;

private:
    void OnLateFrame() override {
        Canvas &own = *Get<Canvas>();
        if (own.IsEnabled() != other->IsEnabled()) own.SetEnabled(other->IsEnabled());
    }
};

Canvas &NewLayer(SceneObject &root, const char *name, Order order, Vec2 reference) {
    SceneObject &object = ui::NewCanvas(name, &root, static_cast<int>(order), reference);
    // Just the Canvas is disabled and the object stays active, so that a component on it, such as
    // ShownLike, can still run and enable the canvas again.
    object.Get<Canvas>()->SetEnabled(false);
    return *object.Get<Canvas>();
}

Image &Bar(SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, Vec2 size, Color color) {
    Image &bar = ui::NewImage(parent, name, anchor, place, size, color);
    bar.takesFingers = false;
    return bar;
}

/// Covers the menu and shows where things line up.
void MakeGrid(SceneObject &canvas) {
    Image &shade = ui::NewImage(canvas, "Shade", Middle, {0, 0}, {0, 0}, {0.05f, 0.065f, 0.10f});
    shade.Get<UiRect>()->Fill();
    constexpr float Step = 31, Long = 1000;
    // The upright lines reach 434 to either side and those across 155, while half the reference
    // size is about 249 by 140. The grid thus goes past the reference on every side, most at the
    // left and right for wider screens. The two lines through the middle are thicker and brighter.
    for (int i = -14; i <= 14; ++i) {
        const float at = Step * static_cast<float>(i), thick = i == 0 ? 1.2f : 0.5f;
        const Color color = colors::White.WithAlpha(i == 0 ? 0.4f : 0.14f);
        Bar(shade.Object(), "Line", Middle, {at, 0}, {thick, Long}, color);
        if (std::abs(i) < 6) Bar(shade.Object(), "Line", Middle, {0, at}, {Long, thick}, color);
    }
}

// The controls

UiRect &MakeLargeCross(SceneObject &canvas) {
    // The rect has no size and both bars are centred on it, so moving this one rect moves the
    // point where they cross.
    UiRect &cross = ui::NewRect(canvas, "Large cross", Middle, {0, 0}, {0, 0});
    constexpr float Long = 3000;
    Bar(cross.Object(), "Across", Middle, {0, 0}, {Long, 1.5f}, Gold.WithAlpha(0.9f));
    Bar(cross.Object(), "Upright", Middle, {0, 0}, {1.5f, Long}, Gold.WithAlpha(0.9f));
    cross.Object().SetActive(false);
    return cross;
}

// The bars are 1.3 times the control's size: for a control of 60 they are 78 long and stick out 9
// on either side.
SceneObject &MakeSmallCross(SceneObject &control, float size) {
    SceneObject &cross = ui::NewRect(control, "Small cross", Middle, {0, 0}, {0, 0}).Object();
    Bar(cross, "Across", Middle, {0, 0}, {size * 1.3f, 1}, colors::White);
    Bar(cross, "Upright", Middle, {0, 0}, {1, size * 1.3f}, colors::White);
    cross.SetActive(false);
    return cross;
}

/// A golden ring while its options are open.
class ChosenRing : public Component {
    // The ring must be a direct child of the control's copy, because the ControlInfo is looked up
    // on its parent. The editor's Instance and its options page must exist by then. As the Image
    // is disabled and not the object, this goes on running while the ring is hidden.
    void OnLateFrame() override {
        const ControlsCustomizations &editor = *ControlsCustomizations::Instance;
        const bool chosen = editor.controlOptionsDialog->IsActive() &&
                            editor.selectedControl == Object().Parent()->Get<ControlInfo>()->controlId;
        Image &ring = *Get<Image>();
        if (ring.IsEnabled() != chosen) ring.SetEnabled(chosen);
    }
};

SceneObject &DrawCopy(SceneObject &canvas, const TouchControl &design) {
    if (design.kind == TouchControl::Kind::LookPad) {
        Image &pad = ui::NewImage(canvas, design.name, Middle, {0, 0}, {0, 0}, {0.45f, 0.62f, 0.95f, 0.3f});
        // The image is made without a size; this call gives it its place and extent.
        PlaceLookPad(*pad.Get<UiRect>());
        Bar(pad.Object(), "Edge", Left, {0, 0}, {5, 120}, colors::White).corner = 2.5f;
        Picture(pad.Object(), "Icon", Left, {30, 0}, {40, 40}, icons::Get(design.icon));
        return pad.Object();
    }
    if (design.kind == TouchControl::Kind::Stick) {
        Image &base = ui::NewImage(canvas, design.name, design.corner, design.place, Vec2(design.size), colors::White,
            icons::Get(design.icon));
        Picture(base.Object(), "Knob", Middle, {0, 0}, {62, 62}, icons::Get(Icon::Knob));
        return base.Object();
    }
    SceneObject &button =
        RoundButton(canvas, design.name, design.corner, design.place, design.size, design.icon).Object();
    // The copy keeps the look of a button, but with the Button disabled it does not act as one
    // while it is dragged about.
    button.Get<Button>()->SetEnabled(false);
    return button;
}

void MakeCopy(SceneObject &canvas, const TouchControl &design) {
    SceneObject &copy = DrawCopy(canvas, design);
    copy.Add<UiGroup>();
    LetAdjust(copy);
    const bool pad = design.kind == TouchControl::Kind::LookPad;
    // The look pad is told to ControlMove by its own rect and gets no small cross; other controls
    // get the cross and leave lookPad unset.
    copy.Add<ControlMove>([&](ControlMove &move) {
        move.canvasRect = canvas.Get<UiRect>();
        if (pad)
            move.lookPad = copy.Get<UiRect>();
        else
            move.mySmallCross = MakeSmallCross(copy, design.size);
    });
    // The pad goes without a ring too, so ChosenRing never runs for it.
    if (pad) return;
    Image &ring = ui::NewImage(copy, "Chosen", Middle, {0, 0}, {0, 0}, Gold);
    // Negative margins let the ring stand out by 6 on each side: round a control of 60 it is 72
    // across.
    ring.Get<UiRect>()->Fill(-6, -6, -6, -6);
    ring.corner = design.size;
    ring.ring = 4;
    ring.takesFingers = false;
    ring.SetEnabled(false);
    ring.Object().Add<ChosenRing>();
}

Canvas &MakeLayout(SceneObject &root, const char *name, TouchControl::Layout layout, Ref<UiRect> &largeCross) {
    Canvas &canvas = NewLayer(root, name, Order::Layout, ControlsReference);
    // The copies come from the same list of designs as TouchControls() returns, so a design added
    // there with this layout appears here without further work.
    for (const TouchControl &design : TouchControls())
        if (design.layout == layout) MakeCopy(canvas.Object(), design);
    largeCross = MakeLargeCross(canvas.Object());
    return canvas;
}

/// What else lies on the screen during the game, so that nothing is put on it.
void MakeOthers(SceneObject &root, ControlsCustomizations &editor) {
    editor.canvasMiniMap = NewLayer(root, "Small map and state", Order::Others, {High * 16 / 9, High});
    SceneObject &left = editor.canvasMiniMap->Object();
    const auto panel = [](SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, Vec2 size, Color color) {
        Bar(parent, name, anchor, place, size, color).corner = 5;
    };
    // Places are those of the middles: health, 78 wide at 45, spans 6 to 84 from the left and 6 to
    // 20 from the top. Armour follows at 22 and the map at 39.5, so the three do not overlap.
    panel(left, "Health", UpperLeft, {45, -13}, {78, 14}, {0.67f, 0, 0, 0.7f});
    panel(left, "Armour", UpperLeft, {45, -29}, {78, 14}, {0.25f, 0.5f, 0.85f, 0.7f});
    panel(left, "Map", UpperLeft, {58, -74}, {103, 69}, {0.62f, 0.79f, 0.54f, 0.55f});
    Picture(left, "Map icon", UpperLeft, {58, -74}, {30, 30}, icons::Get(Icon::Map));

    editor.canvasOther = NewLayer(root, "Weapon in hand", Order::Others, ControlsReference);
    SceneObject &right = editor.canvasOther->Object();
    panel(right, "Weapon", UpperRight, {-76, -33}, {128, 46}, Ground);
    Picture(right, "Weapon icon", UpperRight, {-76, -33}, {40, 40}, icons::Get(Icon::Fist));
    SceneObject &siren = RoundButton(right, "Siren of the police", UpperRight, {-88, -118}, 50, Icon::Siren).Object();
    // This one is a real round button and not a Bar, so its image has to be told separately to let
    // fingers through.
    siren.Get<Image>()->takesFingers = false;
    editor.policeSirenButton = siren;
}

// The pages

Button &PageButton(SceneObject &page, const char *name, Vec2 anchor, Vec2 place, Color color, float width = PageKey.x) {
    // The name serves as the object's name and as the words on the button, so changing one changes
    // the other.
    return ui::NewButton(page, name, anchor, place, {width, PageKey.y}, name, color);
}

Label &Line(SceneObject &page, const char *name, Vec2 place, float width, float size = 13) {
    Label &label = ui::NewLabel(page, name, Above, place, {width, 18}, "", size, Label::Align::Left);
    label.fits = true;
    label.wraps = false;
    return label;
}

Slider &Scale(SceneObject &page, const char *name, Vec2 place, float width, float low, float high, float value) {
    Slider &slider = ui::NewSlider(page, name, Above, place, {width, 28}, low, high);
    slider.whole = true;
    // The value is set before callers add their listeners to Changed, so the starting value does
    // not call the editor's methods.
    slider.Set(value);
    return slider;
}

SceneObject &MakePage(SceneObject &canvas, const char *name, Vec2 anchor, Vec2 place, Vec2 size) {
    Image &page = ui::NewImage(canvas, name, anchor, place, size, kit::Ground);
    page.corner = 11;
    page.shadow = 8;
    page.Object().SetActive(false);
    return page.Object();
}

Label &Title(SceneObject &page, const char *text) {
    Label &title = ui::NewLabel(page, "Title", Above, {0, -20}, {270, 26}, text, 18);
    title.bold = true;
    return title;
}

void MakeInformation(SceneObject &canvas, ControlsCustomizations &editor) {
    SceneObject &page = MakePage(canvas, "Information", Middle, {0, 0}, {300, 184});
    editor.infoDialog = page;
    editor.infoDialogTitle = Title(page, "");
    ui::NewLabel(page, "Text", Above, {0, -55}, {272, 40},
        "Drag a control to where your thumb finds it.\nTouch it to change its size.", 13);
    // A finger drags a button to and fro
    SceneObject &scene = ui::NewRect(page, "Example", UpperLeft, {62, 0}, {0, 0}).Object();
    // Button and finger are both children of this rect, so the animation on it carries them along
    // together.
    UiRect &moved = ui::NewRect(scene, "Dragged", Middle, {32, -100}, {0, 0});
    RoundButton(moved.Object(), "Button", Middle, {0, 0}, 30, Icon::Jump).SetEnabled(false);
    Picture(moved.Object(), "Finger", Middle, {8, -12}, {26, 26}, icons::Get(Icon::Finger));
    moved.Object().Add<CustomizeTutAnimation>();
    kit::LeadsBack(kit::GoesOn(PageButton(page, "Begin", Below, {0, 26}, kit::Yes)))
        .Pressed.Add(&editor, &ControlsCustomizations::ShowCustomizations);
}

void MakeExit(SceneObject &canvas, ControlsCustomizations &editor) {
    SceneObject &page = MakePage(canvas, "Leave the editor", Middle, {0, 0}, {280, 120});
    editor.exitDialog = page;
    Title(page, "Finished?");
    ui::NewLabel(page, "Text", Above, {0, -50}, {250, 22}, "Your controls are saved.", 13);
    kit::LeadsBack(kit::GoesOn(PageButton(page, "To the menu", Below, {-64, 26}, kit::Yes)))
        .Pressed.Add(&editor, &ControlsCustomizations::ExitCustomizations);
    // Hides this page itself before it returns to the controls, whereas the other key leaves
    // everything to ExitCustomizations.
    PageButton(page, "Go on", Below, {64, 26}, kit::Plain).Pressed.Add(&editor, [&editor] {
        editor.exitDialog->SetActive(false);
        editor.ShowCustomizations();
    });
}

void MakeMainOptions(SceneObject &canvas, ControlsCustomizations &editor) {
    SceneObject &page = MakePage(canvas, "Options of all controls", Middle, {0, 0}, {300, 218});
    editor.mainOptionsDialog = page;
    Title(page, "Options");
    editor.allControlsSizeText = Line(page, "Size of all", {0, -48}, 264);
    editor.allControlsSizeSlider = Scale(page, "All controls", {0, -70}, 264, 5, 13, 9);
    editor.topLeftButtonsSizeText = Line(page, "Size of the others", {0, -98}, 264);
    editor.topLeftButtonsSizeSlider = Scale(page, "Other buttons", {0, -120}, 264, 5, 13, 9);
    // Changed passes the new value, but the editor's method takes none, so a lambda drops it.
    editor.allControlsSizeSlider->Changed.Add(&editor, [&editor](float) { editor.UpdateControlsResolution(); });
    editor.topLeftButtonsSizeSlider->Changed.Add(&editor, [&editor](float) { editor.UpdateTopLeftResolution(); });
    Button &reset = PageButton(page, "Reset all", Below, {0, 62}, kit::No, 264);
    // The label inside the key is handed over so that its words can be changed apart from the key.
    editor.resetAllTypeControlsText = reset.Object().GetBelow<Label>();
    reset.Pressed.Add(&editor, &ControlsCustomizations::ResetAllTypeControls);
    kit::LeadsBack(kit::GoesOn(PageButton(page, "Back to the controls", Below, {0, 25}, kit::Yes, 264)))
        .Pressed.Add(&editor, &ControlsCustomizations::HideMainOptionsDialog);
}

void MakeControlOptions(SceneObject &canvas, ControlsCustomizations &editor) {
    SceneObject &page = MakePage(canvas, "Options of a control", Above, {0, -145}, {210, 155});
    editor.controlOptionsDialog = page;
    editor.controlOptionsRect = page.Get<UiRect>();
    editor.controlSizeText = Line(page, "Size text", {0, -17}, 182);
    editor.controlSizeSlider = Scale(page, "Size", {0, -40}, 182, 5, 20, 10);
    editor.snapStepText = Line(page, "Snap text", {0, -66}, 182);
    // No listener runs for the starting value, so this text is written by hand and must agree with
    // the 2 given to the slider below.
    editor.snapStepText->SetText("Snap step: 2");
    editor.snapStepSlider = Scale(page, "Snap step", {0, -89}, 182, 1, 20, 2);
    // Sensitivity lies where the size does: its slider is centred 59 below this page's top less
    // the 14 of half a slider, at 59, and its text at 35, among the size and snap lines. It has a
    // rect of its own so that it can be moved or hidden as a whole.
    UiRect &sensitivity = ui::NewRect(page, "Sensitivity", Above, {0, -45}, {182, 28});
    editor.controlSensitivityRect = sensitivity;
    editor.controlSensitivitySlider = Scale(sensitivity.Object(), "Look sensitivity", {0, -14}, 182, 1, 100, 50);
    editor.controlSensitivityText = Line(sensitivity.Object(), "Sensitivity text", {0, 10}, 182);
    editor.controlSizeSlider->Changed.Add(&editor, [&editor](float) { editor.UpdateControlResolution(); });
    editor.snapStepSlider->Changed.Add(&editor, [&editor](float) { editor.UpdateSnapStep(); });
    editor.controlSensitivitySlider->Changed.Add(&editor, [&editor](float) { editor.UpdateControlSensitivity(); });
    PageButton(page, "Reset", Below, {-47, 24}, kit::Plain, 88)
        .Pressed.Add(&editor, &ControlsCustomizations::ControlOptionsReset);
    kit::LeadsBack(kit::GoesOn(PageButton(page, "Done", Below, {47, 24}, kit::Yes, 88)))
        .Pressed.Add(&editor, &ControlsCustomizations::HideControlOptions);
}

void MakePages(SceneObject &root, ControlsCustomizations &editor) {
    // The canvas is stored before the pages are made, since they are put on the object it belongs
    // to.
    editor.mainCanvas = NewLayer(root, "Editor's pages", Order::Pages, {High * 16 / 9, High});
    SceneObject &canvas = editor.mainCanvas->Object();
    FitNarrow(canvas);
    // At 52 to either side and 98 wide, the two keys leave a gap of 6 between them.
    Button &options = PageButton(canvas, "Options", Above, {-52, -25}, kit::Plain, 98);
    Button &exit = kit::LeadsBack(PageButton(canvas, "Exit", Above, {52, -25}, kit::Plain, 98));
    options.Pressed.Add(&editor, &ControlsCustomizations::ShowMainOptionsDialog);
    exit.Pressed.Add(&editor, &ControlsCustomizations::ShowExitDialog);
    editor.mainOptionsButton = options.Object();
    editor.exitButton = exit.Object();
    MakeInformation(canvas, editor);
    MakeExit(canvas, editor);
    MakeMainOptions(canvas, editor);
    MakeControlOptions(canvas, editor);
}

}

ControlsCustomizations &MakeControlsEditor(Scene &scene, MainMenu &menu) {
    SceneObject &root = SceneObject::New("Controls editor", nullptr, &scene);
    ControlsCustomizations &editor = root.Add<ControlsCustomizations>();
    editor.mainMenu = menu;
    // Has to come before the rest: ShownLike below takes mainCanvas, and the rings in the layouts
    // ask for controlOptionsDialog.
    MakePages(root, editor);
    Canvas &ground = NewLayer(root, "Grid", Order::Grid, {High * 16 / 9, High});
    MakeGrid(ground.Object());
    // The editor has no field set to the grid here; the grid appears and goes with the pages
    // through this component alone.
    ground.Object().Add<ShownLike>().other = editor.mainCanvas;
    MakeOthers(root, editor);
    // Each call returns its canvas and fills in the large cross of the same layout, so the two
    // fields on a line belong together.
    editor.canvasFP = MakeLayout(root, "Controls on foot", TouchControl::OnFoot, editor.largeCross_fp);
    editor.canvasCar = MakeLayout(root, "Controls in a car", TouchControl::Car, editor.largeCross_car);
    editor.canvasHeli = MakeLayout(root, "Controls in a helicopter", TouchControl::Helicopter, editor.largeCross_heli);
    return editor;
}

}
