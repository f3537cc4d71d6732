#pragma once

#include "content/scenes/game_scene.h"
#include "content/tour/tour.h"
#include "content/vehicles/vehicle_tree.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/game_manager.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/physics.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "support/world.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

/// The player with his real controls and screen, alone on a flat plain at height 3. `fingers` press the buttons by name.
class Street : public World {
protected:
    Street() : fingers("") {
        engine::Scenes::Register("Street", std::function<void(engine::Scene&)>(Build));
        engine::Scenes::Register("SingleplayerOnly", std::function<void(engine::Scene&)>([](engine::Scene&) {}));
        engine::Scenes::Load("Street");
        PassFrame();
        PassFrame();
        game::VehicleStreamer::Instance->Object().SetActive(true);
        game::PlayerController::Instance->TogglePlayerControllable(true, false, false);
        Place({0, 4, 0});
    }

    static void Place(game::Vec3 where, float yaw = 0) {
        game::PlayerPosition::Instance->SetPlayerPosition(where, {0, yaw, 0}, false, false);
        Pass(0.3f);
    }

    static game::VehicleInfo& Park(int model, game::Vec3 where, float yaw = 0) {
        return *game::VehicleStreamer::Instance->SpawnVehicle(model, where, yaw, true, true, false);
    }

    /// By the button, from beside the driver's seat.
    void GetIn(game::VehicleInfo& vehicle) {
        Place(vehicle.seats.front()->Position() - vehicle.Object().RightAxis() * 1.4f + game::Up * 0.5f, vehicle.Object().Angles().y);
        Pass(0.5f);
        fingers.Tap("Enter vehicle");
    }

    content::Tour fingers;

private:
    static void Build(engine::Scene& scene) {
        SceneObject::New("Player data", nullptr, &scene).Add<game::PlayerData>();
        SceneObject& controller = SceneObject::New("Game controller", nullptr, &scene);
        controller.Add<game::GameColors>();
        controller.Add<game::GameController>([](game::GameController& game) {
            game.isSingleplayer = true;
            game.SetEnabled(false); // it would open the main menu
        });
        SceneObject& plain = SceneObject::New("Plain", nullptr, &scene);
        plain.SetLayer(game::layer::Terrain);
        plain.SetTag(game::tag::Road);
        for (float x : {-400.0f, 0.0f, 400.0f})
            for (float z : {-400.0f, 0.0f, 400.0f}) plain.Add<engine::BoxCollider>([&](engine::BoxCollider& box) { box.Set({x, 2.5f, z}, {400, 1, 400}); });

        content::GameScene game(scene);
        content::MakePlayer(game);
        content::MakeControls(game);
        content::MakeWeapons(game);
        game.vehicleStreamer = &SceneObject::New("Vehicles", nullptr, &scene).Add<game::VehicleStreamer>([](game::VehicleStreamer& streamer) {
            for (const content::VehicleModel& model : content::VehicleModels()) streamer.allCarTemplates.emplace_back(model.number, content::VehicleTemplate(model.number));
        });
        content::MakeScreen(game);
        game.gameManager = &SceneObject::New("Game manager", nullptr, &scene).Add<game::GameManager>();
        for (auto* connect : {content::ConnectPlayer, content::ConnectControls, content::ConnectWeapons, content::ConnectVehicles, content::ConnectScreen, content::ConnectManagers}) connect(game);
        game.gameManager->robberSpawns = game.gameManager->copSpawns = {SceneObject::New("Spawn", nullptr, &scene)};
    }
};
