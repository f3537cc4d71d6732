/*
 * Keeps the designed touch controls of the three layouts in one table and connects scene objects
 * to it. An object finds its entry by its own name, so the names in the scene and in the table
 * must agree, and each name may stand in the table only once. LetAdjust then copies the entry's
 * id, layout and kind into a ControlInfo on the object.
 */
#include "content/scenes/touch_controls.h"

#include "ui/control_info.h"

#include <algorithm>
#include <stdexcept>

namespace content {

using icons::Icon;

// The table is built on the first call and lives until the program ends, so references into it
// stay valid.
const std::vector<TouchControl> &TouchControls() {
    using enum TouchControl::Layout;
    using enum TouchControl::Kind;
    constexpr Vec2 LowerLeft{0, 0}, LowerRight{1, 0}, UpperRight{1, 1};
    // Places count from the named corner, with y upwards. Fire, at {-92, 104} from the lower right
    // and 84 wide, covers 50 to 134 units from the right edge. Look pads have size 0 because
    // PlaceLookPad gives them their extent, and an entry without a kind is a button. Ids need not
    // run on within a layout: on foot has 1 to 9 and 30 to 33.
    static const std::vector<TouchControl> controls{
        {1, OnFoot, "Look pad", {1, 0.5f}, {0, 0}, 0, Icon::Eye, LookPad},
        {2, OnFoot, "Move stick", LowerLeft, {104, 104}, 150, Icon::StickBase, Stick},
        {3, OnFoot, "Fire", LowerRight, {-92, 104}, 84, Icon::Fire},
        {4, OnFoot, "Jump", LowerRight, {-40, 190}, 54, Icon::Jump},
        {5, OnFoot, "Scope", LowerRight, {-40, 250}, 50, Icon::Aim},
        {6, OnFoot, "Run", LowerLeft, {196, 186}, 50, Icon::Run},
        {7, OnFoot, "Crouch", LowerRight, {-174, 52}, 50, Icon::Crouch},
        {8, OnFoot, "Reload", LowerRight, {-112, 186}, 48, Icon::Reload},
        {9, OnFoot, "Enter vehicle", LowerRight, {-196, 136}, 64, Icon::Drive},
        {30, OnFoot, "Door handle", LowerRight, {-186, 212}, 64, Icon::DoorOpen},
        {31, OnFoot, "Switch view", UpperRight, {-34, -92}, 44, Icon::SwitchView},
        {32, OnFoot, "Turn left", UpperRight, {-86, -146}, 40, Icon::TurnLeft},
        {33, OnFoot, "Turn right", UpperRight, {-34, -146}, 40, Icon::TurnRight},

        {10, Car, "Car look pad", {1, 0.5f}, {0, 0}, 0, Icon::Eye, LookPad},
        {11, Car, "Steer left", LowerLeft, {62, 78}, 88, Icon::SteerLeft},
        {12, Car, "Steer right", LowerLeft, {166, 78}, 88, Icon::SteerRight},
        {13, Car, "Gas", LowerRight, {-58, 96}, 92, Icon::Accelerate},
        {14, Car, "Brake", LowerRight, {-158, 70}, 78, Icon::Brake},
        {15, Car, "Handbrake", LowerRight, {-58, 192}, 56, Icon::Handbrake},
        {16, Car, "Look back", UpperRight, {-34, -92}, 44, Icon::LookBack},
        {17, Car, "Leave vehicle", LowerLeft, {60, 165}, 56, Icon::LeaveVehicle},
        {18, Car, "Car door handle", LowerLeft, {130, 165}, 56, Icon::DoorOpen},
        {19, Car, "Car fire", LowerRight, {-150, 160}, 60, Icon::Water},

        {20, Helicopter, "Helicopter look pad", {1, 0.5f}, {0, 0}, 0, Icon::Eye, LookPad},
        {21, Helicopter, "Helicopter stick", LowerLeft, {104, 104}, 150, Icon::StickBase, Stick},
        {22, Helicopter, "Ascend", LowerRight, {-60, 176}, 82, Icon::LiftUp},
        {23, Helicopter, "Descend", LowerRight, {-60, 78}, 82, Icon::LiftDown},
        {24, Helicopter, "Helicopter look back", UpperRight, {-34, -92}, 44, Icon::LookBack},
        {25, Helicopter, "Leave helicopter", LowerLeft, {212, 165}, 56, Icon::LeaveVehicle},
    };
    return controls;
}

// Compares the text exactly, capitals included. An unknown name is a mistake in the program, so it
// throws rather than returning nothing.
const TouchControl &TouchControlOf(std::string_view name) {
    const auto &all = TouchControls();
    const auto found =
        std::find_if(all.begin(), all.end(), [&](const TouchControl &control) { return control.name == name; });
    if (found == all.end()) throw std::logic_error(fmt::format("no touch control is called \"{}\"", name));
    return *found;
}

// Both anchors lie on the right edge, from bottom to top, so a height of 0 means the full height.
// The pivot on that edge makes the pad grow inwards. Its width is half the reference width: 400 if
// that were 800.
void PlaceLookPad(UiRect &pad) {
    pad.SetAnchors({1, 0}, {1, 1});
    pad.SetPivot({1, 0.5f});
    pad.SetAnchoredPosition({0, 0});
    pad.SetSizeDelta({look::ControlsReference.x / 2, 0});
}

// Call it once the object has its name, its UiRect and, for a stick, its child "Knob"; all of them
// are read here.
void LetAdjust(SceneObject &object) {
    const TouchControl &design = TouchControlOf(object.Name());
    object.Add<ControlInfo>([&](ControlInfo &control) {
        control.controlId = design.id;
        control.controlType = design.layout;
        control.controlRect = object.Get<UiRect>();
        // Only buttons are scaled; sticks and look pads are marked by their own flags instead.
        control.useScale = design.kind == TouchControl::Kind::Button;
        control.isJoystick = design.kind == TouchControl::Kind::Stick;
        control.isLookpad = design.kind == TouchControl::Kind::LookPad;
        if (control.isJoystick) control.controlChild = object.Find("Knob")->Get<UiRect>();
    });
}

}
