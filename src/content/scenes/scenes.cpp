/*
 * Gives each scene its name and builder, and spreads the slow work over time. A builder made as a
 * SceneBuilder is called slice by slice and returns true while work is left; the others build in
 * one go. The menu starts the jobs that prepare pictures, sounds and weapons, and the game's scene
 * waits for those same jobs before it takes its parts.
 */
#include "ads/ads_consent.h"
#include "content/city/piece_scenes.h"
#include "content/houses/house_scene.h"
#include "content/icons/icons.h"
#include "content/scenes/game_scene.h"
#include "content/sounds/weapon_sounds.h"
#include "content/vehicles/vehicle_tree.h"
#include "content/weapons/models.h"
#include "content/weapons/moves.h"
#include "core/weapons.h"
#include "engine/animation.h"
#include "engine/jobs.h"
#include "engine/settings.h"
#include "menu/main_menu.h"

#include <memory>
#include <vector>

namespace content {

namespace {

/// What takes a while is made beside the menu, before a game asks for it.
const Preparation &PreparedGame() {
    // The first caller starts the jobs and later ones get the same Preparation, so it does not
    // matter whether the menu or the game asks first.
    static const Preparation prepared = [] {
        Preparation made;
        for (auto picture : {icons::Scope, icons::Blood, icons::Electricity})
            made.Run([picture] { picture(); });
        made.Run([] { icons::ThreeStars(false); });
        // Weapon 0 is left out. Inside the loop the variable hides the namespace of the same name,
        // but before "::" the compiler looks for namespaces and types alone, so weapon::Count
        // still works.
        for (int weapon = 1; weapon < weapon::Count; ++weapon)
            made.Run([weapon] {
                // The results are dropped here; the calls are made so that the work is done ahead
                // of time.
                WeaponSounds::Shots(weapon);
                WeaponSounds::Reloads(weapon);
                icons::Weapon(weapon);
                icons::WeaponOutline(weapon);
                weapons::HandsPlan(weapon)->Prepare();
                weapons::PartsPlan(weapon)->Prepare();
            });
        return made;
    }();
    return prepared;
}

/// Begins as soon as the menu stands: until then its people need every hand.
class PreparesGame : public Component {
private:
    void OnFrame() override {
        if (!game::MainMenu::Instance->currentMenu) return;
        PreparedGame();
        // One start is enough, so the component stops asking.
        SetEnabled(false);
    }
};

bool BuildMenu(Scene &scene, int slice) {
    if (BuildMenuScene(scene, slice)) return true;
    SceneObject::New("Preparation", nullptr, &scene).Add<PreparesGame>();
    return false;
}

/// One step in each slice, so that a background load never holds up a frame for long.
bool BuildGameScene(Scene &scene, int slice) {
    // Kept between slices, and set anew at slice 0, so a build that was broken off leaves nothing
    // behind for the next.
    static std::unique_ptr<GameScene> game;
    static std::size_t done;
    if (slice == 0) {
        game = std::make_unique<GameScene>(scene);
        done = 0;
    }
    // A slice can pass here without taking a part, which is why the parts are counted in "done"
    // and not by the slice. Cars come first, because the second test is not reached while one is
    // left to make.
    if (MakeNextCar() || !PreparedGame().Done()) return true;
    if (done < ScenePart::Turns().size()) {
        // The last part still returns true: with three parts the slice after the third frees the
        // GameScene and ends the build.
        ScenePart::Turns()[done++].take(*game);
        return true;
    }
    game.reset();
    return false;
}

bool BuildSingleplayerScene(Scene &scene, int slice) {
    const auto &turns = SingleplayerPart::Turns();
    if (slice < static_cast<int>(turns.size())) turns[static_cast<std::size_t>(slice)].take(scene);
    // Here the slice is the index itself. Three parts give true, true, false; with none, slice 0
    // does nothing and ends.
    return slice + 1 < static_cast<int>(turns.size());
}

}

void AnswerFirstQuestions() {
    Settings::SetInt("ConsentStatus", game::AdsConsent::NotPersonalized);
    Settings::SetInt("PerformanceCheck", 1);
}

void RegisterScenes() {
    Scenes::Register("Logo", std::function<void(Scene &)>(BuildLogoScene));
    Scenes::Register("GameController", std::function<void(Scene &)>(BuildStartScene));
    Scenes::Register("CharacterGeneratorRuntime", std::function<void(Scene &)>(BuildCharacterScene));
    Scenes::Register("MainMenu", SceneBuilder(BuildMenu));
    Scenes::Register("CityMainScene", SceneBuilder(BuildGameScene));
    city::RegisterPieceScenes();
    Scenes::Register(houses::SceneName, SceneBuilder(houses::BuildHouseScene));
    Scenes::Register("SingleplayerOnly", SceneBuilder(BuildSingleplayerScene));
    Scenes::Register("MultiplayerOnly", std::function<void(Scene &)>(BuildMultiplayerScene));
    Scenes::Register("TeamLobby", SceneBuilder(BuildLobbyScene));
}

}
