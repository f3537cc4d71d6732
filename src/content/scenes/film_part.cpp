/*
 * Builds a free camera for filming, with a body that walls can stop and a canvas of controls.
 * MakeMovieCamera makes all of it and gives the MovieCamera its references; canvas and body start
 * switched off. ConnectMovieCamera has to come later, since it copies its settings from the
 * third-person camera, which another part makes. The names "Move stick", "Film height" and "Film
 * look pad" are those of scene objects, and the first two are also what the desk keys look for.
 */
#include "content/scenes/film.h"

#include "admin/movie_camera.h"
#include "content/scenes/kit.h"
#include "core/layers.h"
#include "engine/graphics.h"
#include "player/fp_button.h"
#include "player/fp_joystick.h"
#include "player/third_person_camera.h"
#include "ui/single_button.h"

/// The movie camera with its controls: a stick, a strip for the height, and between them a free place that turns it.
namespace content {

namespace {

using namespace look;
using icons::Icon;

constexpr int Order = 10; // as all touch controls
constexpr Vec2 LowerLeft{0, 0};
constexpr float StickSize = 118, StripWidth = 56, StripHigh = 156;

FP_Lookpad &MakeLookPad(SceneObject &canvas) {
    Image &area = ui::NewImage(canvas, "Film look pad", Middle, {0, 0}, {0, 0}, colors::Clear);
    area.Get<UiRect>()->Fill();
    return area.Object().Add<FP_Lookpad>();
}

FP_Joystick &MakeStick(SceneObject &canvas, Vec2 place) {
    // Bears the same name as the walking stick, so W, A, S and D move the camera as well.
    Image &base = ui::NewImage(
        canvas, "Move stick", LowerLeft, place, Vec2(StickSize), {1, 1, 1, 0.9f}, icons::Get(Icon::StickBase));
    base.Object().Add<UiGroup>();
    Image &knob = Picture(base.Object(), "Knob", Middle, {0, 0}, Vec2(50), icons::Get(Icon::Knob));
    FP_Joystick &stick = base.Object().Add<FP_Joystick>();
    stick.stick = knob.Get<UiRect>();
    // Half the base's width: the middle of the knob can go 59 from the centre, just to the edge of
    // the base.
    stick.dragRadius = StickSize / 2;
    stick.colorAlpha = {0.6f, 1};
    return stick;
}

/// A throttle: it stands still where the finger goes down.
FP_Lookpad &MakeHeightStrip(SceneObject &canvas, Vec2 place) {
    // A look pad in the shape of a strip: it reports how the finger moves and not where it lies,
    // so any spot can be the start.
    Image &strip =
        ui::NewImage(canvas, "Film height", LowerRight, place, {StripWidth, StripHigh}, {0.08f, 0.1f, 0.16f, 0.55f});
    // A corner of half the width, 28 of 56, makes the ends full half circles; the rim must have
    // the same.
    strip.corner = StripWidth / 2;
    Image &line = ui::NewImage(strip.Object(), "Rim", Middle, {0, 0}, {StripWidth, StripHigh}, {1, 1, 1, 0.55f});
    line.corner = StripWidth / 2;
    line.ring = 1.5f;
    line.takesFingers = false;
    Picture(strip.Object(), "Up", Above, {0, -28}, Vec2(30), icons::Get(Icon::LiftUp));
    Picture(strip.Object(), "Down", Below, {0, 28}, Vec2(30), icons::Get(Icon::LiftDown));
    Image &still = ui::NewImage(strip.Object(), "Standstill", Middle, {0, 0}, {26, 2.5f}, {1, 1, 1, 0.7f});
    still.takesFingers = false;
    return strip.Object().Add<FP_Lookpad>();
}

Button &MakeKey(SceneObject &canvas, const char *name, Vec2 place, Icon icon, const char *text) {
    Button &key = RoundButton(canvas, name, UpperRight, place, 50, icon);
    Text(key.Object(), "Text", Below, {0, -9}, {90, 16}, text, 12);
    return key;
}

/// While the interface is hidden, two taps anywhere bring it back.
class WakesInterface : public Component {
public:
    Ref<MovieCamera> film;

private:
    void OnPointerClick(PointerEvent &) override {
        // Does nothing while the interface is visible, or taps on the free place would hide it.
        // Each click is passed on as one press of the hide button; the two taps are not counted
        // here.
        if (!film->InterfaceVisible()) film->ToggleUIButtonPressed();
    }
};

void MakeFilmControls(GameScene &game, MovieCamera &film) {
    SceneObject &canvas = NewLayer(game, "Film controls", Order, {kit::High * 16 / 9, kit::High});
    canvas.Add<UiGroup>();
    film.movieCanvas = canvas.Get<Canvas>();
    film.movieCanvas->SetEnabled(false);
    // The margin at the sides: added to places measured from the left, subtracted from those
    // measured from the right.
    const float side = kit::Side();

    // Fills the whole canvas, so it is made before the stick, the strip and the keys, which must
    // lie over it.
    FP_Lookpad &pad = MakeLookPad(canvas);
    pad.Object().Add<WakesInterface>().film = film;
    film.lookpadInput = pad;
    film.joystickInput = MakeStick(canvas, {side + 76, 84});
    film.moveJoystickText = Text(canvas, "Move", LowerLeft, {side + 166, 84}, {120, 18}, "Move", 14);
    film.updownInput = MakeHeightStrip(canvas, {-side - 34, 102});

    Button &hide = MakeKey(canvas, "Hide interface", {-side - 34, -92}, Icon::Eye, "Hide: 2 taps");
    hide.Pressed.Add(&film, &MovieCamera::ToggleUIButtonPressed);
    Button &pose = MakeKey(canvas, "Next pose", {-side - 168, -92}, Icon::Play, "Pose: 2 taps");
    pose.Pressed.Add(&film, &MovieCamera::CustomActionButtonPressed);
    film.customActionButton = pose.Object().Add<SingleButton>();
}

/// What carries it stops at walls and ground, and at nothing that moves.
Body &MakeCarrier(Scene &scene) {
    // Goes through all 32 layers and sets each pair to yes or no, so nothing set earlier for this
    // layer remains. This holds for the physics as a whole and not just for this body.
    for (int other = 0; other < 32; ++other)
        Physics::SetLayersMeet(layer::MovieCamera, other,
            other == layer::Default || other == layer::Buildings || other == layer::Terrain ||
                other == layer::InteriorCollider);
    SceneObject &object = SceneObject::New("Movie camera's body", nullptr, &scene);
    object.SetLayer(layer::MovieCamera);
    Body &body = object.Add<Body>();
    // Without gravity and with rotation frozen it hovers where it is left, and a bump against a
    // wall cannot make it spin.
    body.SetGravity(false);
    body.FreezeRotation(true, true, true);
    // Wider than the camera's near plane of 0.18, so a wall that stops the body is still in front
    // of that plane.
    object.Add<SphereCollider>().SetRadius(0.3f);
    object.SetActive(false);
    return body;
}

}

void MakeMovieCamera(GameScene &game) {
    SceneObject &rig = SceneObject::New("Movie camera", nullptr, &game.scene);
    rig.Add<MovieCamera>([&](MovieCamera &film) {
        film.movieMainCamera = rig.AddChild("Camera").Add<Camera>();
        // The body is a root object of its own and not a child of the rig, so the two are moved
        // separately.
        film.colRigidbody = MakeCarrier(game.scene);
        film.xLimits = {-1000, 670}; // where helicopters fly, too
        film.yLimits = {-2.5f, 180};
        film.zLimits = {-710, 950};
        MakeFilmControls(game, film);
    });
}

/// It sees what the view from outside sees.
void ConnectMovieCamera(GameScene &game) {
    const Camera &outside = *game.thirdPersonCamera->Camera;
    // Takes the first movie camera in the scene without a check, so MakeMovieCamera must have run
    // before.
    Camera &camera = *game.scene.All<MovieCamera>().front()->movieMainCamera;
    // The values are copied once; later changes to the outside camera do not reach this one.
    camera.order = outside.order;
    camera.layers = outside.layers;
    camera.background = outside.background;
    camera.fieldOfView = outside.fieldOfView;
    camera.nearPlane = 0.18f; // not within the head in which it begins, and no wall is cut
    camera.farPlane = outside.farPlane;
}

static const ScenePart part{45, MakeMovieCamera, ConnectMovieCamera};

}
