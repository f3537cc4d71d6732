#include "content/city/piece_scenes.h"
#include "content/scenes/game_scene.h"

#include <array>
#include <memory>

namespace content {

namespace {

/// One part in each slice, so that a background load never holds up a frame for long.
bool BuildGameScene(Scene &scene, int slice) {
    static std::unique_ptr<GameScene> game;
    static constexpr std::array make{
        MakeWorld, MakeSky, MakePlayer, MakeControls, MakeWeapons, MakeVehicles, MakeScreen, MakeManagers};
    static constexpr std::array connect{ConnectWorld, ConnectSky, ConnectPlayer, ConnectControls, ConnectWeapons,
        ConnectVehicles, ConnectScreen, ConnectManagers};

    if (slice == 0) game = std::make_unique<GameScene>(scene);
    if (slice < static_cast<int>(make.size())) {
        make[static_cast<std::size_t>(slice)](*game);
        return true;
    }
    for (const auto part : connect)
        part(*game);
    game.reset();
    return false;
}

}

void RegisterScenes() {
    Scenes::Register("GameController", std::function<void(Scene &)>(BuildStartScene));
    Scenes::Register("CharacterGeneratorRuntime", std::function<void(Scene &)>(BuildCharacterScene));
    Scenes::Register("MainMenu", std::function<void(Scene &)>(BuildMenuScene));
    Scenes::Register("CityMainScene", SceneBuilder(BuildGameScene));
    city::RegisterPieceScenes();
    Scenes::Register("SingleplayerOnly", std::function<void(Scene &)>(BuildSingleplayerScene));
}

}
