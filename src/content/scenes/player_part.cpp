/*
 * Builds the player and what goes with him in two passes. `MakePlayer` creates the controller, the
 * walking body, the head with its cameras, the third-person camera, the tracker and the objective,
 * and leaves pointers to them in `GameScene`, through which the builders pass things to each
 * other. `ConnectPlayer` runs once all scene parts are made and copies those pointers, with the
 * inputs, canvases and weapons it finds there, into the `PlayerController`. During play,
 * `FallenHead` watches the head's body at each step and brings it to rest after death.
 */
#include "content/effects/objective_place.h"
#include "content/scenes/game_scene.h"

#include "content/icons/icons.h"
#include "content/people/casting.h"
#include "core/fixed_interpolation.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/smooth_follow.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_camera_look.h"
#include "player/fp_controller.h"
#include "player/fp_input.h"
#include "player/ik_controller.h"
#include "player/player_objective.h"
#include "player/player_position.h"
#include "player/third_person_camera.h"
#include "vehicles/car_input.h"
#include "vehicles/heli_controller.h"
#include "weapons/weaps_manager.h"
#include "world/pool_manager.h"

namespace content {

namespace {

// Half of 1.9 plus the skin of 0.05 gives that metre. Heights measured from the middle, such as
// that of the head, shift against the floor if either number changes.
constexpr float BodyHeight = 1.9f, BodyRadius = 0.3f, Skin = 0.05f; // the middle stands a metre above the floor
// Both world cameras, first and third person, draw all layers but these.
constexpr LayerMask Unseen =
    Bits(layer::Interface, layer::Hands, layer::Pictures, layer::PlayerPosition, layer::Trigger);
constexpr float View = 62; // degrees, up and down

Camera &MakeCamera(SceneObject &parent, const char *name, int order, LayerMask layers, Camera::Background background) {
    return parent.AddChild(name).Add<Camera>([&](Camera &camera) {
        camera.order = order;
        camera.layers = layers;
        camera.background = background;
        camera.fieldOfView = View;
        camera.nearPlane = 0.1f;
        camera.farPlane = 700;
    });
}

/// Nobody wants to watch the sky roll by: once the fallen head has met the ground it lies still within two seconds.
class FallenHead : public Component {
    // `lying` counts the seconds without a fast rise or fall. The slow top of an arc counts too,
    // but under ordinary gravity it lasts only about 3 / 9.8 = 0.3 s, too short for the first
    // threshold of 0.8 s.
    void OnStep() override {
        Body &body = *Get<Body>();
        if (!body.IsKinematic()) CalmView();
        if (body.IsKinematic() || !body.UsesGravity()) { // he lives, or floats
            lying = 0;
            return;
        }
        if (std::abs(body.Velocity().y) > 1.5f) {
            // The drag has been raised only if `lying` got beyond `Rolls`. When the head drops
            // again, say over an edge, it is loosened so that it can fall; otherwise the body
            // keeps the values it has.
            if (lying > Rolls) Hold(0.3f, 0.1f);
            lying = 0;
            return;
        }
        lying += Time::Step;
        // The longer time is tested first: 1.9 s also exceeds 0.8 s, so the other way round the
        // strong hold would never be reached. A head that stays slow gets 3 and 5 after 0.8 s,
        // then 50 and 50 after 1.9 s.
        if (lying > Still)
            Hold(50, 50);
        else if (lying > Rolls)
            Hold(3, 5);
    }
    /// A step or jump has moved the eye within the head: back to its middle, or it would sink into the ground.
    void CalmView() {
        // The name must match the child made in `MakeHead`. Each step takes off 15 percent of what
        // is left, so after ten steps about a fifth remains.
        SceneObject &view = *Object().Find("View");
        view.SetLocalPose(Lerp(view.LocalPosition(), Zero, 0.15f), Nlerp(view.LocalRotation(), NoRotation, 0.15f));
    }
    void Hold(float drag, float angularDrag) {
        Body &body = *Get<Body>();
        // Spares the body a change at each step. Only the drag is compared, so each pair in use
        // needs a drag of its own, as 0.3, 3 and 50 are.
        if (body.Drag() == drag) return;
        body.SetDrag(drag);
        body.SetAngularDrag(angularDrag);
    }
    static constexpr float Rolls = 0.8f, Still = 1.9f; // seconds on the ground
    float lying = 0;
};

/// Falls off at death and takes the view along.
void MakeHead(GameScene &game) {
    // With the middle a metre above the floor, this puts the eyes at 1.7 m.
    SceneObject &head = game.player->AddChild("Head", {0, 0.7f, 0});
    game.playerHead = &head;
    head.SetLayer(layer::Ragdoll);
    Body &body = head.Add<Body>();
    // A kinematic body without gravity, its boxes switched off, is the state in which he lives;
    // `FallenHead` tells it by `IsKinematic`. The controller gets the body and all three boxes, so
    // it can change that state.
    body.SetKinematic(true);
    body.SetGravity(false);
    head.Add<FallenHead>();
    game.playerController->headBody = body;
    // Flat sides, or the view would roll on for ever. The eye lies deep enough in them to see no ground from below.
    const Vec3 sizes[] = {{0.3f, 0.3f, 0.3f}, {0.16f, 0.36f, 0.16f}, {0.16f, 0.16f, 0.38f}};
    for (int i = 0; i < 3; ++i) {
        BoxCollider &collider = head.Add<BoxCollider>();
        collider.SetSize(sizes[i]);
        collider.SetEnabled(false);
        game.playerController->headColliders[static_cast<std::size_t>(i)] = collider;
    }
    // An object between the head and the cameras: head bob and `CalmView` work on it, and the
    // player, sky and interface cameras below it move along.
    SceneObject &view = head.AddChild("View");
    game.playerCamera = &MakeCamera(view, "Player camera", 1, AllLayers & ~Unseen, Camera::Background::Sky);
    game.skyCamera = &MakeCamera(view, "Sky camera", 0, 0, Camera::Background::Sky);
    game.uiCamera = &MakeCamera(game.playerCamera->Object(), "Interface camera", 5, 0, Camera::Background::Keep);
    game.cameraLook->headBob.MainCamera = view;
    game.cameraLook->headBob.BobHeight = 0.09f; // a runner's eyes rise and sink by 8 cm
    game.cameraLook->PlayerHead = head;
}

void MakeThirdPersonCamera(GameScene &game) {
    SceneObject &rig = SceneObject::New("Third-person camera", nullptr, &game.scene);
    ThirdPersonCamera &follow = rig.Add<ThirdPersonCamera>();
    Camera &camera = MakeCamera(rig, "Camera", 1, AllLayers & ~Unseen, Camera::Background::Sky);
    follow.Camera = camera;
    follow.CameraTransform = rig.AddChild("View");
    camera.Object().Add<RidersEye>().view = follow;
    camera.Object().Add<SmoothFollow>();
    game.thirdPersonCamera = &follow;
}

/// Everybody's answer to where the player is. Shots and sight lines hit it.
void MakeTracker(GameScene &game) {
    SceneObject &tracker = SceneObject::New("Player position", nullptr, &game.scene);
    tracker.SetTag(tag::PlayerPosition);
    tracker.SetLayer(layer::PlayerPosition);
    Body &body = tracker.Add<Body>();
    body.SetKinematic(true);
    SphereCollider &volume = tracker.Add<SphereCollider>();
    volume.SetRadius(0.5f);
    volume.SetTrigger(true);
    volume.SetTarget(true);
    PlayerPosition &position = tracker.Add<PlayerPosition>();
    position.Player = *game.player;
    position.trackerBody = body;

    SceneObject &plate = SceneObject::New("Ground plate", nullptr, &game.scene);
    plate.SetLayer(layer::IgnoreRaycast);
    plate.SetPosition({9999, 9999, 9999});
    // The box is 1 thick with its middle at -0.5, so its top lies exactly at the height of the
    // object: a plate put at 20 gives ground at 20. Until it is moved it waits far away from the
    // player.
    plate.Add<BoxCollider>().Set({0, -0.5f, 0}, {400, 1, 400});
    position.ground = plate;
    game.playerPosition = &position;
}

void MakeObjective(GameScene &game) {
    SceneObject &object = SceneObject::New("Objective", nullptr, &game.scene);
    object.SetLayer(layer::Trigger);
    object.SetActive(false);
    PlayerObjective &objective = object.Add<PlayerObjective>();
    Body &body = object.Add<Body>();
    body.SetKinematic(true);
    SphereCollider &area = object.Add<SphereCollider>();
    area.SetTrigger(true);
    objective.rigidBody = body;
    objective.triggerCollider = area;
    game.playerObjective = &objective;
    MarkObjective(SceneObject::New("Objective place", nullptr, &game.scene), objective);
}

}

void MakePlayer(GameScene &game) {
    SceneObject &manager = SceneObject::New("Player controller", nullptr, &game.scene);
    manager.Add<FixedInterpolation>();
    game.playerController = &manager.Add<PlayerController>();

    SceneObject &player = SceneObject::New("Player", nullptr, &game.scene);
    game.player = &player;
    player.SetTag(tag::Player);
    player.SetPosition({0, 300, 0}); // out of the way until the first spawn
    WalkerCapsule &capsule = player.Add<WalkerCapsule>();
    player.Add<SmoothMotion>(); // he walks in physics steps, the picture follows without a tremble
    capsule.SetHeight(BodyHeight);
    capsule.SetRadius(BodyRadius);
    capsule.SetSkin(Skin);
    CharacterInfo &character = player.Add<CharacterInfo>();
    character.configType = CharacterConfigType::Player;
    player.Add<CharacterHealth>();
    player.Add<CharacterAnimations>();
    game.playerCharacter = &character;
    player.Add<NavObstacle>([](NavObstacle &obstacle) {
        obstacle.radius = BodyRadius;
        obstacle.cuts = false;
    });
    player.Add<SoundSource>([](SoundSource &source) { source.placed = 0; });
    game.fpInput = &player.Add<FP_Input>();
    player.Add<FP_FootSteps>();
    game.fpController = &player.Add<FP_Controller>();
    game.cameraLook = &player.Add<FP_CameraLook>();
    player.Add<FP_Collisions>().playerController = *game.playerController;

    // These calls come last because `MakeHead` reads the player, the controller and the camera
    // look from `game`, and `MakeTracker` the player; before the lines above, those pointers are
    // not set.
    MakeHead(game);
    MakeThirdPersonCamera(game);
    MakeTracker(game);
    MakeObjective(game);
}

void ConnectPlayer(GameScene &game) {
    PlayerController &player = *game.playerController;
    player.canvases = game.canvases;
    player.Player = *game.player;
    player.PlayerHead = *game.playerHead;
    player.PlayerCamera = *game.playerCamera;
    player.SkyCamera = *game.skyCamera;
    player.UICamera = *game.uiCamera;
    player.thirdPersonCamera = *game.thirdPersonCamera;
    player.tp_Input = game.tpInput;
    player.playerCharacterInfo = *game.playerCharacter;
    player.fp_Controller = *game.fpController;
    player.fP_CameraLook = *game.cameraLook;
    player.weapsManager = game.weapsManager;
    player.characterController = game.player->Get<WalkerCapsule>();
    player.car_Input = game.carInput;
    player.heli_Input = game.heliInput;
    player.enterCarDriveIcon = icons::Get(icons::Icon::Drive);
    player.enterCarPassengerIcon = icons::Get(icons::Icon::Passenger);
    player.openDoorSprite = icons::Get(icons::Icon::DoorOpen);
    player.closeDoorSprite = icons::Get(icons::Icon::DoorClosed);
    // Goes through all pools of the scene, so it has to wait for this pass, when each part has
    // already made its own.
    for (PoolManager *pool : game.scene.All<PoolManager>())
        FillPool(*pool);
}

static const ScenePart part{30, MakePlayer, ConnectPlayer};

}
