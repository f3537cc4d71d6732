/*
 * Builds the touch controls of four views, each on a canvas of its own, and lets keys and the
 * mouse play fingers on the same controls. MakeControls needs the player and his controller to
 * exist, since taps are bound to them at once; it leaves what it makes in GameScene.
 * ConnectControls comes later, when the cameras and the other parts' objects stand, and fills the
 * remaining references. Object names tie it together: the layout, the key list and the key hints
 * find a control by its name alone.
 */
#include "content/scenes/touch_controls.h"

#include "content/icons/glyph.h"
#include "player/fp_button.h"
#include "player/fp_input.h"
#include "player/fp_joystick.h"
#include "player/player_controller.h"
#include "player/third_person_camera.h"
#include "ui/first_steps.h"
#include "vehicles/car_input.h"
#include "vehicles/heli_controller.h"
#include "weapons/shooting_controller.h"
#include "weapons/weaps_manager.h"

/// The touch controls of the four views, laid out for two thumbs. Places are measured from the screen's corners.
namespace content {

namespace {

using icons::Icon;

using look::Above, look::LowerRight, look::UpperRight;

/// The ground of a button shows while the picture on it does: the rules switch and change that picture only.
class ButtonGround : public Component {
public:
    // The picture leads and the ground follows. To hide a button switch its picture, for a ground
    // switched by itself is set back in the next late frame.
    Ref<Image> picture;
    std::vector<Ref<Image>> ground;

private:
    void OnLateFrame() override {
        for (const Ref<Image> &part : ground)
            if (part->IsEnabled() != picture->IsEnabled()) part->SetEnabled(picture->IsEnabled());
    }
};

/// A round ground with a picture on it.
SceneObject &MakeRound(SceneObject &canvas, const char *name, Vec2 corner, Vec2 place, float size, Icon icon,
    Color colour = {1, 1, 1, 1}) {
    // The disc is the root of the control: components, layout and touches belong to it, while rim
    // and picture are its children and move along.
    Image &ground =
        ui::NewImage(canvas, name, corner, place, {size, size}, {0.08f, 0.1f, 0.16f, 0.75f}, icons::Get(Icon::Disc));
    Image &rim = ui::NewImage(
        ground.Object(), "Rim", {0.5f, 0.5f}, {0, 0}, {size, size}, {1, 1, 1, 0.55f}, icons::Get(Icon::Ring));
    // The picture takes 0.62 of the width, so a button of 50 carries one of 31 and the rim stays
    // free.
    Image &picture = ui::NewImage(
        ground.Object(), "Icon", {0.5f, 0.5f}, {0, 0}, {size * 0.62f, size * 0.62f}, colour, icons::Get(icon));
    // Fingers must land on the ground, where callers add the button component; a rim or picture
    // that took them would stand in the way.
    rim.takesFingers = picture.takesFingers = false;
    ground.Object().Add<ButtonGround>([&](ButtonGround &button) {
        button.picture = picture;
        button.ground = {ground, rim};
    });
    return ground.Object();
}

// Works only for controls made by MakeRound, which puts ButtonGround beside the button. What it
// returns is the image to hand to code that shows or hides the control.
Image &PictureOn(const Component &button) { return *button.Object().Need<ButtonGround>().picture; }

/// Held, polled and brighter under the thumb.
FP_Button &MakeTouchButton(SceneObject &canvas, const char *name, Vec2 corner, Vec2 place, float size, Icon icon) {
    SceneObject &object = MakeRound(canvas, name, corner, place, size, icon);
    object.Add<UiGroup>();
    FP_Button &button = object.Add<FP_Button>();
    button.defaultAlpha = 0.8f;
    return button;
}

// Takes corner, place, size and icon from the design of that name and opens the control to the
// player's own adjustments. The longer overload does neither, so a control with its place written
// here, such as "Zoom", stays where it is put.
FP_Button &MakeTouchButton(SceneObject &canvas, const char *name) {
    const TouchControl &design = TouchControlOf(name);
    FP_Button &button = MakeTouchButton(canvas, name, design.corner, design.place, design.size, design.icon);
    LetAdjust(button.Object());
    return button;
}

/// Bright as long as it is switched on: who crouches neither runs nor jumps, and sees why.
class BrightWhileOn : public Component {
    void OnFrame() override {
        constexpr Color Dark{0.08f, 0.1f, 0.16f, 0.75f}, Bright{0.95f, 0.96f, 0.98f, 0.95f};
        // Asked anew in every frame, so the colours also follow when something other than a tap
        // ends the crouching; a tint set from elsewhere would not last.
        const bool on = Get<FP_Button>()->Toggle();
        Get<Image>()->color = on ? Bright : Dark;
        // Ground and picture swap their tones to keep the contrast. Only the three colour parts of
        // Dark are used, without its opacity of 0.75.
        PictureOn(*this).color = on ? Color(Dark.r, Dark.g, Dark.b) : colors::White;
    }
};

/// Reacts to a tap.
Button &MakeTapButton(SceneObject &canvas, const char *name, Vec2 corner, Vec2 place, float size, Icon icon) {
    SceneObject &object = MakeRound(canvas, name, corner, place, size, icon);
    Button &button = object.Add<Button>();
    // The face is the disc, since Get looks on the object itself and the picture is on a child.
    button.face = object.Get<Image>();
    return button;
}

Button &MakeTapButton(SceneObject &canvas, const char *name) {
    const TouchControl &design = TouchControlOf(name);
    Button &button = MakeTapButton(canvas, name, design.corner, design.place, design.size, design.icon);
    LetAdjust(button.Object());
    return button;
}

/// Behind the buttons: where a finger turns the view.
FP_Lookpad &MakeLookPad(SceneObject &canvas, const char *name) {
    // Invisible, yet it still takes fingers, as takesFingers is left alone. Callers make the pad
    // first on its canvas, so that the controls added later lie over it and get their touches.
    Image &area = ui::NewImage(canvas, name, {0.5f, 0.5f}, {0, 0}, {0, 0}, colors::Clear);
    area.Get<UiRect>()->Fill();
    return area.Object().Add<FP_Lookpad>();
}

/// The part of the screen for the right thumb; the player decides how wide.
FP_Lookpad &MakeAdjustableLookPad(SceneObject &canvas, const char *name) {
    FP_Lookpad &pad = MakeLookPad(canvas, name);
    // Replaces the full-screen rectangle from MakeLookPad, so this must come after it. The view
    // from outside uses MakeLookPad directly and keeps the whole screen.
    PlaceLookPad(*pad.Get<UiRect>());
    LetAdjust(pad.Object());
    return pad;
}

constexpr float StickAtRest = 0.6f; // opacity

// Draws a stick without making it work: MakeStick adds the joystick, and the view from outside
// adds WalkOn instead. The dark disc is drawn at the first call and then shared by all sticks; it
// is never deleted, so nothing depends on the order of destruction at exit.
SceneObject &DrawStick(SceneObject &canvas, const char *name) {
    const TouchControl &design = TouchControlOf(name);
    // A dark ground keeps it readable on sand and snow.
    static const SpritePtr &ground = *new auto(icons::Own([](Glyph &glyph) { glyph.Disc({0, 0}, 0.87f); }));
    Image &base =
        ui::NewImage(canvas, name, design.corner, design.place, Vec2(design.size), {0.05f, 0.07f, 0.12f, 0.6f}, ground);
    // The same value that MakeStick gives as the resting opacity, so a stick looks alike before
    // its first touch. The one without a joystick keeps it.
    base.Object().Add<UiGroup>().opacity = StickAtRest;
    Image &ring = ui::NewImage(
        base.Object(), "Ring", {0.5f, 0.5f}, {0, 0}, {0, 0}, {1, 1, 1, 0.95f}, icons::Get(Icon::StickBase));
    // Filling the base instead of having a size of its own, the ring always fits the design's
    // size.
    ring.Get<UiRect>()->Fill();
    ring.takesFingers = false;
    Image &knob =
        ui::NewImage(base.Object(), "Knob", {0.5f, 0.5f}, {0, 0}, {62, 62}, {1, 1, 1, 0.95f}, icons::Get(Icon::Knob));
    knob.takesFingers = false;
    LetAdjust(base.Object());
    return base.Object();
}

FP_Joystick &MakeStick(SceneObject &canvas, const char *name) {
    SceneObject &object = DrawStick(canvas, name);
    FP_Joystick &stick = object.Add<FP_Joystick>();
    // The name must be the one DrawStick gives the knob; the result is used without a check.
    stick.stick = object.Find("Knob")->Get<UiRect>();
    stick.colorAlpha = {StickAtRest, 1};
    return stick;
}

/// The stick in the view from outside: who touches it wants to walk on, and does so through his own eyes.
class WalkOn : public Component {
public:
    Ref<PlayerController> player;

private:
    // The order matters. The view must change before the finger is put down again, or the touch
    // would meet this stick once more. It works because both views draw "Move stick" from the same
    // design, so the working stick lies under the same position.
    void OnPointerDown(PointerEvent &event) override {
        event.used = true;
        player->SwitchPlayerCamera(true);
        Input::FingerDown(event.finger, event.position); // goes on with the stick that lies there now
    }
};

/// Tells the key of its control while one plays with keys.
class KeyHint : public Component {
    void OnLateFrame() override {
        // The parent is the control itself. Its ground goes off together with its picture, so a
        // hidden button loses its hint too; a control without an image is taken as shown.
        const Image *control = Object().Parent()->Get<Image>();
        const bool on = Input::KeysInUse() && (!control || control->IsEnabled());
        Image &ground = *Get<Image>();
        // The ground's state stands for both parts, so the label is touched only when that
        // changes. AddKeyHint must therefore start the two alike.
        if (ground.IsEnabled() == on) return;
        ground.SetEnabled(on);
        // The label has to stay the first child of the hint.
        Object().Child(0).Get<Label>()->SetEnabled(on);
    }
};

void AddKeyHint(SceneObject &control, const std::string &key) {
    // Grows with the text but is never narrower than high: "C" would give 14.5 and gets 17, while
    // "Shift" gets 8 + 5 * 6.5 = 40.5.
    const float wide = std::max(17.0f, 8 + 6.5f * static_cast<float>(key.size()));
    // A control more than 100 high carries the hint in its middle, a smaller one just above its
    // lower edge.
    const bool low = control.Get<UiRect>()->Size().y > 100;
    Image &ground = ui::NewImage(
        control, "Key", {0.5f, low ? 0.5f : 0.0f}, {0, low ? 0.0f : 3.0f}, {wide, 17}, {0.95f, 0.96f, 0.98f, 0.95f});
    ground.corner = 4;
    ground.edge = 1.5f;
    ground.takesFingers = false;
    Label &text = ui::NewLabel(
        ground.Object(), "Name", {0.5f, 0.5f}, {0, 1}, {wide, 16}, key, 11, Label::Align::Middle, {0.1f, 0.12f, 0.18f});
    text.bold = true;
    // Both off, as KeyHint expects; it shows them once keys are in use.
    ground.SetEnabled(false);
    text.SetEnabled(false);
    // Undoes the control's own scale and allows for canvases with another reference height. With
    // equal heights, a control at scale 2 gets a hint at scale 0.5, which looks as large as one on
    // an unscaled control.
    const float finer = control.Get<UiRect>()->GetCanvas()->ReferenceSize().y / look::ControlsReference.y;
    ground.Object().SetLocalScale(One * (finer / control.WorldScale().x)); // as large on every layer
    ground.Object().Add<KeyHint>();
}

// Returns the object to build on and fills the given reference with its canvas. The canvas starts
// switched off, since only the view in use may show its controls, and nothing here switches it on.
SceneObject &MakeCanvas(GameScene &game, const char *name, Ref<Canvas> &canvas) {
    SceneObject &object = ui::NewCanvas(name, nullptr, 10, look::ControlsReference);
    object.MoveToScene(game.scene);
    canvas = object.Get<Canvas>();
    canvas->SetEnabled(false);
    return object;
}

void MakeFirstPerson(GameScene &game) {
    SceneObject &canvas = MakeCanvas(game, "First-person controls", game.canvases.FirstPersonView);
    // First on the canvas, so that all the buttons below lie over it.
    game.lookPad = &MakeAdjustableLookPad(canvas, "Look pad");
    game.moveJoystick = &MakeStick(canvas, "Move stick");
    game.runButton = &MakeTouchButton(canvas, "Run");
    game.shotButton = &MakeTouchButton(canvas, "Fire");
    game.jumpButton = &MakeTouchButton(canvas, "Jump");
    game.crouchButton = &MakeTouchButton(canvas, "Crouch");
    game.crouchButton->Object().Add<BrightWhileOn>();
    game.reloadButton = &MakeTouchButton(canvas, "Reload");

    PlayerController &player = *game.playerController;
    Button &enter = MakeTapButton(canvas, "Enter vehicle");
    // The player controller gets the picture, not the button: switching that image is enough, and
    // ButtonGround takes care of the rest.
    player.enterCarButton = PictureOn(enter);
    enter.Pressed.Add(&player, &PlayerController::EnterVehicle);
    Button &handle = MakeTapButton(canvas, "Door handle");
    player.fpDoorHandle = PictureOn(handle);
    player.fpDoorHandleButton = handle;
    handle.Pressed.Add(&player, &PlayerController::DoorHandlePressed);
    // "Own eyes" in the view from outside makes the same call with the same argument, so the
    // player controller and not the button settles which view comes next.
    MakeTapButton(canvas, "Switch view").Pressed.Add(&player, [&player] { player.SwitchPlayerCamera(false); });
    // Sits on the player and not on the canvas, as it is he who turns.
    FP_FastTurn &turn = game.player->Add<FP_FastTurn>();
    turn.leftTurn = MakeTapButton(canvas, "Turn left");
    turn.rightTurn = MakeTapButton(canvas, "Turn right");
    player.handcuffedIcon =
        ui::NewImage(canvas, "Handcuffed", Above, {0, -120}, {44, 44}, colors::White, icons::Get(Icon::Handcuffs));
}

void MakeThirdPerson(GameScene &game) {
    SceneObject &canvas = MakeCanvas(game, "Third-person controls", game.canvases.ThirdPersonView);
    game.thirdPersonLookPad = &MakeLookPad(canvas, "Third-person look pad");
    // The input has an object of its own, apart from the canvas, and starts disabled like it. The
    // car and the helicopter do the same, so a view needs both its canvas and its input switched
    // on.
    TP_Input &input = SceneObject::New("Third-person input", nullptr, &game.scene).Add<TP_Input>();
    input.SetEnabled(false);
    input.lookpad = *game.thirdPersonLookPad;
    input.zoomInSprite = icons::Get(Icon::Plus);
    input.zoomOutSprite = icons::Get(Icon::Minus);
    // Begins with the picture for zooming in; the input holds both sprites and the image, so it
    // can exchange them.
    FP_Button &zoom = MakeTouchButton(canvas, "Zoom", LowerRight, {-54, 120}, 54, Icon::Plus);
    input.zoomButton = zoom;
    input.zoomButtonImage = PictureOn(zoom);
    game.tpInput = &input;
    PlayerController &player = *game.playerController;
    MakeTapButton(canvas, "Own eyes", UpperRight, {-34, -92}, 44, Icon::SwitchView).Pressed.Add(&player, [&player] {
        player.SwitchPlayerCamera(false);
    });
    // Only drawn, with no joystick behind it: the first touch goes to WalkOn, which leads back to
    // the first-person stick in the same place.
    DrawStick(canvas, "Move stick").Add<WalkOn>().player = player;
}

void MakeCar(GameScene &game) {
    SceneObject &canvas = MakeCanvas(game, "Car controls", game.canvases.CarView);
    game.carLookPad = &MakeAdjustableLookPad(canvas, "Car look pad");
    CAR_Input &input = SceneObject::New("Car input", nullptr, &game.scene).Add<CAR_Input>();
    input.SetEnabled(false);
    input.lookpad = *game.carLookPad;
    input.steerLeft = MakeTouchButton(canvas, "Steer left");
    input.steerRight = MakeTouchButton(canvas, "Steer right");
    input.gasButton = MakeTouchButton(canvas, "Gas");
    input.brakeButton = MakeTouchButton(canvas, "Brake");
    input.handBrake = MakeTouchButton(canvas, "Handbrake");
    input.backCamera = MakeTouchButton(canvas, "Look back");
    input.fireButton = MakeTouchButton(canvas, "Car fire");
    PlayerController &player = *game.playerController;
    Button &leave = MakeTapButton(canvas, "Leave vehicle");
    // The condition is handed over as a function, because whether this step is due changes during
    // play and is not known while the scene is built.
    look::Invite(leave.Object(), [] { return FirstSteps::Invites({FirstSteps::Step::Out}); });
    leave.Pressed.Add(&player, &PlayerController::ExitVehicle);
    input.exitCar = PictureOn(leave);
    Button &handle = MakeTapButton(canvas, "Car door handle");
    handle.Pressed.Add(&player, &PlayerController::DoorHandlePressed);
    player.carDoorHandle = PictureOn(handle);
    // The pictures of the driving controls as one list. Leaving and the door handle are not in it
    // but have fields of their own, since they come and go by other rules.
    for (const Ref<FP_Button> &control : {input.gasButton, input.brakeButton, input.steerLeft, input.steerRight,
             input.handBrake, input.backCamera, input.fireButton})
        input.controlsImages.emplace_back(PictureOn(*control));
    for (const Ref<FP_Button> &pedal : {input.steerLeft, input.steerRight, input.gasButton, input.brakeButton})
        pedal->passesOn = true;
    game.carInput = &input;
}

void MakeHelicopter(GameScene &game) {
    SceneObject &canvas = MakeCanvas(game, "Helicopter controls", game.canvases.HelicopterView);
    game.heliLookPad = &MakeAdjustableLookPad(canvas, "Helicopter look pad");
    HELI_Input &input = SceneObject::New("Helicopter input", nullptr, &game.scene).Add<HELI_Input>();
    input.SetEnabled(false);
    input.lookpad = *game.heliLookPad;
    // Has another name than the walking stick and so a design of its own, which the player can
    // move separately. DeskKeys therefore lists both sticks.
    input.moveJoystick = MakeStick(canvas, "Helicopter stick");
    input.ascendButton = MakeTouchButton(canvas, "Ascend");
    input.descendButton = MakeTouchButton(canvas, "Descend");
    input.backCamera = MakeTouchButton(canvas, "Helicopter look back");
    Button &leave = MakeTapButton(canvas, "Leave helicopter");
    look::Invite(leave.Object(), [] { return FirstSteps::Invites({FirstSteps::Step::Out}); });
    leave.Pressed.Add(game.playerController, &PlayerController::ExitVehicle);
    input.exitHeli = PictureOn(leave);
    // As in the car, the button for leaving is kept out of this list and given as exitHeli.
    for (const Ref<FP_Button> &control : {input.ascendButton, input.descendButton, input.backCamera})
        input.controlsImages.emplace_back(PictureOn(*control));
    input.ascendButton->passesOn = input.descendButton->passesOn = true;
    game.heliInput = &input;
}

/// What keys and the mouse do at a desk: they play fingers on the same controls.
std::vector<Input::KeyFinger> DeskKeys() {
    // One key may serve many controls and one control many keys: W pushes both sticks and presses
    // "Gas". Each name must match its object's name letter for letter, or the key finds nothing
    // and the control gets no hint.
    std::vector<Input::KeyFinger> keys;
    const auto hold = [&](const char *key, const char *control, Vec2 push = {0, 0}) {
        keys.push_back({key, control, push});
    };
    for (const char *stick : {"Move stick", "Helicopter stick"}) {
        // Keep the order W, S, A, D: ShowKeys joins the keys in this order and knows a stick by
        // the text "W S A D".
        hold("W", stick, {0, 0.9f});
        hold("S", stick, {0, -0.9f});
        hold("A", stick, {-0.9f, 0});
        hold("D", stick, {0.9f, 0});
    }
    hold("Left Shift", "Run");
    hold("Space", "Jump");
    hold("C", "Crouch");
    hold("R", "Reload");
    hold("Mouse Left", "Fire");
    hold("Mouse Right", "Scope");
    // The button that opens something and the one that closes it share a key, so a second press
    // undoes the first. The map, the robbery and the characters work likewise.
    hold("Tab", "Weapons");
    hold("Tab", "Close shop");
    hold("Tab", "Close weapons");
    hold("M", "Small map");
    hold("M", "Close map");
    hold("V", "Switch view");
    hold("V", "Own eyes");
    hold("Mouse Left", "Own eyes"); // who means to shoot aims through them
    hold("Z", "Zoom");
    hold("Q", "Turn left");
    hold("E", "Turn right");
    for (const char *floating : {"Objective button", "Enter vehicle", "Buy fuel can", "Buy fireworks"})
        hold("F", floating);
    hold("X", "Hold button"); // beside a car he may rather flee than help somebody up
    hold("G", "Door handle");
    hold("G", "Car door handle");
    hold("F", "Leave vehicle");
    hold("F", "Leave helicopter");
    hold("W", "Gas");
    hold("S", "Brake");
    hold("A", "Steer left");
    hold("D", "Steer right");
    hold("Space", "Handbrake");
    hold("Q", "Look back");
    hold("Q", "Helicopter look back");
    hold("Mouse Left", "Car fire");
    hold("Space", "Ascend");
    hold("Left Ctrl", "Descend");
    // Two keys push one strip in opposite directions, so its hint reads "Space Ctrl".
    hold("Space", "Film height", {0, 0.9f});
    hold("Left Ctrl", "Film height", {0, -0.9f});
    hold("H", "Siren");
    hold("1", "Siren 1");
    hold("2", "Siren 2");
    hold("3", "Siren 3");
    hold("4", "Mute siren");
    hold("5", "Horn");
    hold("1", "Ambulance siren on");
    hold("4", "Mute ambulance");
    hold("5", "Ambulance horn");
    hold("B", "Robbery");
    hold("B", "House robbery");
    hold("B", "Close robbery");
    hold("B", "Close house robbery");
    hold("P", "Characters");
    hold("P", "Close characters");
    hold("T", "Chat");
    hold("Y", "Team chat");
    hold("Return", "Chat text");
    hold("Return", "Private text");
    hold("Escape", "Close chat");
    return keys;
}

/// Keys and mouse play while there is a city. In the menu controls of the same names are moved about.
class Desk : public Component {
    // The keys belong to Input as a whole and not to this scene, so they have to be taken back in
    // OnDestroyed or they would outlive the city.
    void OnCreated() override {
        Input::UseKeys(DeskKeys());
        Input::UseMouseFor({"Look pad", "Third-person look pad", "Car look pad", "Helicopter look pad"});
    }
    void OnDestroyed() override {
        Input::UseKeys({});
        Input::UseMouseFor({});
    }
};

// Gathers the keys of each control, then walks through the scene and hangs a hint on the controls
// it finds. It must run when all parts have made their objects, as those made later would get
// none.
void ShowKeys(const Scene &scene) {
    const std::map<std::string, std::string> shorter{
        {"Left Shift", "Shift"}, {"Left Ctrl", "Ctrl"}, {"Mouse Left", "Click"}, {"Mouse Right", "Right click"}};
    std::map<std::string, std::string> names; // sticks have several keys
    for (const Input::KeyFinger &entry : DeskKeys()) {
        if (std::string_view(entry.key) == "Escape" || std::string_view(entry.key) == "Return")
            continue; // everybody tries them
        const auto known = shorter.find(entry.key);
        std::string &all = names[entry.control];
        // Several keys are joined by spaces, in the order of DeskKeys and with the shorter names
        // where there are any.
        all += (all.empty() ? "" : " ") + (known == shorter.end() ? entry.key : known->second);
    }
    for (const SceneObject *root : scene.Roots())
        root->Visit([&](SceneObject &object) {
            const auto found = names.find(object.Name());
            // Something that merely shares the name but is no part of the interface is passed over
            // and does not use up the entry.
            if (found == names.end() || !object.Get<UiRect>()) return;
            const bool stick = found->second == "W S A D"; // one for each view
            AddKeyHint(object, stick ? "W A S D" : found->second);
            // Other controls get one hint, on the first object of that name; the entry of a stick
            // stays, because "Move stick" exists in more than one view.
            if (!stick) names.erase(found);
        });
}

}

void MakeControls(GameScene &game) {
    MakeFirstPerson(game);
    MakeThirdPerson(game);
    MakeCar(game);
    MakeHelicopter(game);
    // Lives in the scene, so the keys come and go with the city.
    SceneObject::New("Desk", nullptr, &game.scene).Add<Desk>();
}

void ConnectControls(GameScene &game) {
    FP_Input::Inputs &inputs = game.fpInput->mobileInputs;
    inputs.moveJoystick = game.moveJoystick;
    inputs.lookPad = game.lookPad;
    inputs.runButton = game.runButton;
    inputs.jumpButton = game.jumpButton;
    inputs.crouchButton = game.crouchButton;
    inputs.shotButton = game.shotButton;
    game.tpInput->cameraLook = *game.thirdPersonCamera;
    game.heliInput->cameraLook = *game.thirdPersonCamera;
    // These show only when there is reason to, so they start hidden. The grounds of the three
    // buttons follow through ButtonGround; the handcuffs are a plain image without one.
    for (const Ref<Image> &hidden : {game.playerController->enterCarButton, game.playerController->fpDoorHandle,
             game.playerController->carDoorHandle, game.playerController->handcuffedIcon})
        hidden->SetEnabled(false);
    ShowKeys(game.scene);
}

static const ScenePart part{40, MakeControls, ConnectControls};

}
