#include "content/city/piece_scenes.h"
#include "content/houses/house_scene.h"
#include "content/icons/icons.h"
#include "content/scenes/game_scene.h"
#include "content/sounds/weapon_sounds.h"
#include "content/weapons/models.h"
#include "engine/jobs.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace content {

namespace {

template <class Part> std::vector<Part> &All() {
    static std::vector<Part> parts;
    return parts;
}

template <class Part> void Keep(const Part &part) {
    std::vector<Part> &parts = All<Part>();
    parts.insert(std::upper_bound(
                     parts.begin(), parts.end(), part, [](const Part &a, const Part &b) { return a.order < b.order; }),
        part);
}

/// One part in each slice, so that a background load never holds up a frame for long.
bool BuildGameScene(Scene &scene, int slice) {
    static std::unique_ptr<GameScene> game;
    const std::vector<ScenePart> &parts = All<ScenePart>();

    if (slice == 0) game = std::make_unique<GameScene>(scene);
    if (slice < static_cast<int>(parts.size())) {
        parts[static_cast<std::size_t>(slice)].make(*game);
        return true;
    }
    for (const ScenePart &part : parts)
        if (part.connect) part.connect(*game);
    game.reset();
    return false;
}

bool BuildSingleplayerScene(Scene &scene, int slice) {
    const std::vector<SingleplayerPart> &parts = All<SingleplayerPart>();
    if (slice < static_cast<int>(parts.size())) parts[static_cast<std::size_t>(slice)].make(scene);
    return slice + 1 < static_cast<int>(parts.size());
}

}

/// Sounds and pictures of weapons take a while: they are made beside the menu, before a game asks for them.
static void PrepareWeapons() {
    Jobs::Run([] { icons::Get(icons::Icon::Fist); });
    for (int weapon = 1; weapon < weapons::NumberCount; ++weapon)
        Jobs::Run([weapon] {
            WeaponSounds::Shots(weapon);
            WeaponSounds::Reloads(weapon);
            icons::Weapon(weapon);
            icons::WeaponOutline(weapon);
        });
}

ScenePart::ScenePart(int order, Step make, Step connect) : order(order), make(make), connect(connect) { Keep(*this); }
SingleplayerPart::SingleplayerPart(int order, Step make) : order(order), make(make) { Keep(*this); }

void RegisterScenes() {
    Scenes::Register("GameController", std::function<void(Scene &)>(BuildStartScene));
    Scenes::Register("CharacterGeneratorRuntime", std::function<void(Scene &)>(BuildCharacterScene));
    Scenes::Register("MainMenu", std::function<void(Scene &)>(BuildMenuScene));
    Scenes::Register("CityMainScene", SceneBuilder(BuildGameScene));
    city::RegisterPieceScenes();
    PrepareWeapons();
    Scenes::Register(houses::SceneName, SceneBuilder(houses::BuildHouseScene));
    Scenes::Register("SingleplayerOnly", SceneBuilder(BuildSingleplayerScene));
    Scenes::Register("MultiplayerOnly", std::function<void(Scene &)>(BuildMultiplayerScene));
}

}
