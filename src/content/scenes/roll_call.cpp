/*
 * Checks, after a scene has loaded, that the managers other code relies on are there, and logs an
 * error for each one missing. RollCall listens for loaded scenes, picks the list that belongs to
 * the scene's name and passes it to Call, which looks at the static Instance of each class. It
 * reports and does nothing more: the game goes on, and whoever uses a missing manager still meets
 * an empty Instance.
 */
#include "content/scenes/game_scene.h"

#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "appearance/preview_generator.h"
#include "characters/actors_manager.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "characters/waiting_spots.h"
#include "core/addressables_manager.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/production_error_log.h"
#include "heists/heists_manager.h"
#include "heists/mp_heists.h"
#include "houses/house_heists.h"
#include "houses/house_interiors_data.h"
#include "houses/interiors.h"
#include "multiplayer/mp_actors_manager.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_objects.h"
#include "multiplayer/mp_property_owners.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/multi_player_characters.h"
#include "multiplayer/multiplayer.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/player_position.h"
#include "player/third_person_camera.h"
#include "traffic/traffic_lights_manager.h"
#include "traffic/traffic_manager.h"
#include "ui/characters_dialog.h"
#include "ui/death_ui.h"
#include "ui/dialogs_ui.h"
#include "ui/floating_shops.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "ui/stats_ui.h"
#include "ui/time_notification.h"
#include "ui/underwater_ui.h"
#include "ui/vehicle_fuel_ui.h"
#include "ui/weaps_stats_ui.h"
#include "ui/win_screen_ui.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/shooting_controller.h"
#include "weapons/weaps_manager.h"
#include "world/fireworks.h"
#include "world/lightmaps.h"
#include "world/map_streamer.h"
#include "world/pool_manager.h"
#include "world/scene_streamer.h"
#include "world/sky_manager.h"

namespace content {

namespace {

// The classes to check are given as template arguments, and the fold asks them one after another
// from left to right. A missing one does not end the round, so one load can log several errors.
template <class... Needed> void Call(const std::string &scene) {
    // T is deduced from the type of Instance, so the log names the class the reference was
    // declared for. A class without a static Instance of type Ref does not compile in this list.
    const auto ask = [&]<class T>(const Ref<T> &instance) {
        // This tests whether an instance exists, not where it lives: one that belongs to another
        // loaded scene counts as present.
        if (!instance) Log::Error("The scene \"{}\" lacks a {}", scene, TypeName(typeid(T)));
    };
    (ask(Needed::Instance), ...);
}

/// Rules count on these managers without asking for them. The log names what a scene lacks, once it stands.
class RollCall : public Component {
    // Paired with OnDisabled, so that the event holds no call to a component that is switched off,
    // and switching it on again does not leave it listed twice.
    void OnEnabled() override { Scenes::Loaded().Add(this, &RollCall::Standing); }
    void OnDisabled() override { Scenes::Loaded().RemoveAll(this); }

    // The names must match those given to Scenes::Register. A scene with another name passes
    // without a check, and how it was loaded makes no difference.
    void Standing(const std::string &scene, LoadMode) {
        if (scene == "CityMainScene")
            Call<AddressablesManager, CharacterGenerator, CharactersDialog, CharactersManager, DeathUI, DialogsUI,
                FireworksGroups, FloatingShopsCanvas, FP_WeaponList, GameColors, GameController, GameManager,
                HouseHeists, HouseInteriorsData, InteriorsManager, LightmapsInfo, MapStreamer, MapUIManager, MPClient,
                MultiPlayerCharacters, Multiplayer, MultiplayerUI, ObjectivesUI, PlayerController, PlayerData,
                PlayerPosition, PoolManager, PreviewGenerator, ProductionErrorLog, SceneStreamer, ShootingController,
                SinglePlayerCharacters, Singleplayer, SkyManager, StatsUI, ThirdPersonCamera, TimeNotification,
                TrafficLightsManager, UnderwaterUI, VehicleFuelUI, VehicleStreamer, WeapsManager, WeapsStatsUI,
                WinScreenUI>(scene);
        else if (scene == "SingleplayerOnly")
            Call<ActorsManager, HeistsManager, TrafficManager, WaitingSpots>(scene);
        else if (scene == "MultiplayerOnly")
            Call<MPActorsManager, MPCharactersStreamer, MPHeists, MPObjects, MPPropertyOwners, MPVehiclesStreamer>(
                scene);
    }
};

// Placed in the city's scene while that is still being built, so it already listens when the city
// is reported as loaded. It also hears of the scenes for one or many players when they load while
// the city stands.
const ScenePart part{99, [](GameScene &game) { SceneObject::New("Roll call", nullptr, &game.scene).Add<RollCall>(); }};

}

}
