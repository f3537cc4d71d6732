/*
 * Fills a scene with one sleeping component for each listed manager class that has no instance
 * yet. AddStandIns makes an object with a StandIns component, and the work happens later, when
 * that component is enabled. By then the test's own managers have had the chance to claim their
 * Instance pointers, and only the empty ones are filled.
 */
#include "support/stand_ins.h"

#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "appearance/preview_generator.h"
#include "characters/actors_manager.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "houses/house_interiors_data.h"
#include "houses/interiors.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/multiplayer.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/third_person_camera.h"
#include "traffic/traffic_manager.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/shooting_controller.h"
#include "weapons/weaps_manager.h"
#include "world/lightmaps.h"
#include "world/pool_manager.h"
#include "world/sky_manager.h"

using namespace game;

namespace {

/// Managers register themselves when they are created, which is before anything is enabled.
class StandIns : public Component {
    void OnEnabled() override {
        SceneObject &asleep = Object().AddChild("Asleep");
        // Switched off before the managers are added, so they come to life on an inactive object
        // and are not enabled.
        asleep.SetActive(false);
        Add<ActorsManager, CharacterGenerator, CharactersManager, FP_WeaponList, GameColors, GameController,
            GameManager, HouseInteriorsData, InteriorsManager, LightmapsInfo, MPClient, Multiplayer, PlayerController,
            PlayerData, PlayerPosition, PoolManager, PreviewGenerator, ShootingController, SinglePlayerCharacters,
            Singleplayer, SkyManager, ThirdPersonCamera, TrafficManager, VehicleStreamer, WeapsManager>(asleep);
    }
    template <class... Missing> static void Add(SceneObject &asleep) { (AddOne<Missing>(asleep), ...); }
    template <class Missing> static void AddOne(SceneObject &asleep) {
        // A manager that the test brought keeps its place, since only a null Instance is filled.
        if (!Missing::Instance) Missing::Instance = asleep.Add<Missing>();
    }
};

}

void AddStandIns(Scene *scene) {
    SceneObject &object = SceneObject::New("Stand-ins", nullptr, scene);
    object.Add<StandIns>();
    // Without a given scene the object has to outlast the loading of other scenes.
    if (!scene) object.SurviveSceneChanges();
}
