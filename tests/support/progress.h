#pragma once

#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/settings.h"
#include "player/game_manager.h"
#include "support/world.h"

/// The player's progress without the city: a game alone or online is only said to run.
class ProgressTest : public World {
protected:
    ProgressTest() {
        engine::SceneObject &asleep = engine::SceneObject::New("asleep");
        asleep.SetActive(false);
        game::GameController::Instance = controller = &asleep.Add<game::GameController>();
        game::GameManager::Instance = manager = &asleep.Add<game::GameManager>();
    }

    /// The player's data as at the start of the program, from what is stored in the folder.
    game::PlayerData &Begin(const std::string &storedIn) {
        if (player) player->Object().Destroy();
        PassFrame();
        engine::Settings::Open(storedIn);
        player = engine::SceneObject::New("player data").Add<game::PlayerData>(fill);
        return *player;
    }
    game::PlayerData &Begin() { return Begin(folder); }

    void PlayAlone(game::Team team) {
        controller->isSingleplayer = true;
        controller->isMultiplayer = false;
        manager->playerTeam = team;
    }
    void PlayOnline(game::Team team) {
        controller->isSingleplayer = false;
        controller->isMultiplayer = true;
        manager->playerTeam = team;
    }

    game::GameController *controller = nullptr;
    game::GameManager *manager = nullptr;
    engine::Ref<game::PlayerData> player;
    std::function<void(game::PlayerData &)> fill = [](game::PlayerData &) {}; // what the scene would set
};
