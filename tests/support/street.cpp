/*
 * Builds a scene with a plain, the player, his controls, weapons, vehicles and screen, and loads
 * it afresh for each test. The Make functions create the parts and note them in a GameScene, and
 * the Connect functions then link them to each other. The members of Street drive the result
 * through the managers' Instance pointers, so they work only once the constructor has loaded the
 * scene.
 */
#include "support/street.h"

#include "support/stand_ins.h"

#include "content/scenes/game_scene.h"
#include "content/vehicles/vehicle_tree.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "player/game_manager.h"

using namespace content;

static void BuildStreet(Scene &scene) {
    SceneObject::New("Player data", nullptr, &scene).Add<PlayerData>();
    SceneObject &controller = SceneObject::New("Game controller", nullptr, &scene);
    controller.Add<GameColors>();
    controller.Add<GameController>([](GameController &game) {
        game.isSingleplayer = true;
        game.SetEnabled(false); // it would open the main menu
    });
    SceneObject &plain = SceneObject::New("Plain", nullptr, &scene);
    plain.SetLayer(layer::Terrain);
    plain.SetTag(tag::Road);
    // Nine boxes side by side cover -600 to 600 both ways. Each is 1 thick around height 2.5,
    // which puts the surface at 3.
    for (float x : {-400.0f, 0.0f, 400.0f})
        for (float z : {-400.0f, 0.0f, 400.0f})
            plain.Add<BoxCollider>().Set({x, 2.5f, z}, {400, 1, 400});

    GameScene game(scene);
    MakePlayer(game);
    MakeControls(game);
    MakeWeapons(game);
    game.vehicleStreamer =
        &SceneObject::New("Vehicles", nullptr, &scene).Add<VehicleStreamer>([](VehicleStreamer &streamer) {
            for (const VehicleModel &model : VehicleModels())
                streamer.allCarTemplates.emplace_back(model.number, VehicleTemplate(model.number));
        });
    MakeScreen(game);
    game.gameManager = &SceneObject::New("Game manager", nullptr, &scene).Add<GameManager>();
    AddStandIns(&scene);
    // Connecting comes last because a part may refer to another that is made after it.
    for (const auto connect :
        {ConnectPlayer, ConnectControls, ConnectWeapons, ConnectVehicles, ConnectScreen, ConnectManagers})
        connect(game);
    game.gameManager->robberSpawns = game.gameManager->copSpawns = {SceneObject::New("Spawn", nullptr, &scene)};
}

Street::Street() {
    Navigation::Clear(); // a game in the city leaves its ways behind for the next one
    Scenes::Register("Street", std::function<void(Scene &)>(BuildStreet));
    Scenes::Register("SingleplayerOnly", std::function<void(Scene &)>([](Scene &) {}));
    Scenes::Load("Street");
    PassFrame();
    PassFrame();
    VehicleStreamer::Instance->Object().SetActive(true);
    PlayerPosition::Instance->UpdatePosition(true);
    PlayerController::Instance->TogglePlayerControllable(true, false, false);
    Place({0, 4, 0});
}

// Time goes on for 0.3 seconds here, so cars that are already driving move on too.
void Street::Place(Vec3 where, float yaw) {
    PlayerPosition::Instance->SetPlayerPosition(where, {0, yaw, 0}, false, false);
    Pass(0.3f);
}

VehicleInfo &Street::Park(int model, Vec3 where, float yaw) {
    return *VehicleStreamer::Instance->SpawnVehicle(model, where, yaw, true, true, false);
}

void Street::GetIn(VehicleInfo &vehicle) {
    // A spot 1.4 to the left of the first seat and half a metre above it, facing the way the car
    // does.
    Place(vehicle.seats.front()->Position() - vehicle.Object().RightAxis() * 1.4f + Up * 0.5f,
        vehicle.Object().Angles().y);
    Pass(1); // after a change of place he touches nothing for a while
    fingers.Tap("Enter vehicle");
}
