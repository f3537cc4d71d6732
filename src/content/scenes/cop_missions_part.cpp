/*
 * Gives the businesses, apart from the two police stations, a mission in which cops defend them,
 * and enters each in the scene's HeistsManager. MakeCopMissions chooses the mission class by the
 * business's number; Add then makes the object at the business's centre, with its begin scene and
 * the police car's places below it, and fills the mission from PlacesOf. The manager must already
 * be in the scene: without one, no mission is made.
 */
#include "content/scenes/game_scene.h"

#include "content/businesses/places.h"
#include "content/effects/robbery_signs.h"
#include "content/icons/businesses.h"
#include "content/people/catalogue.h"
#include "core/businesses.h"
#include "core/layers.h"
#include "engine/graphics.h"
#include "heists/cop_missions.h"
#include "heists/heist_begin_scene.h"
#include "heists/heists_manager.h"

namespace content {

namespace {

constexpr int AboveThePlayers = 5; // order of the begin scene's camera
constexpr LayerMask Unseen =
    Bits(layer::Interface, layer::Hands, layer::Pictures, layer::PlayerPosition, layer::Trigger, layer::BlockGuard);

SceneObject &AddPlace(SceneObject &parent, const char *name, const HeistSpot &spot) {
    SceneObject &place = parent.AddChild(name);
    place.SetPose(spot.position, FromAngles(spot.angles));
    return place;
}

/// The car that drives up, then the business's front, which stays for the dialog.
HeistBeginScene &AddBeginScene(SceneObject &mission, const BusinessPlaces &places) {
    SceneObject &scene = mission.AddChild("Begin scene");
    // Inactive from the start, or its camera, which is ordered above the player's, would cover his
    // view before any mission begins.
    scene.SetActive(false);
    SceneObject &eye = AddPlace(scene, "Camera", places.sceneCamera);
    Camera &camera = eye.Add<Camera>([](Camera &made) {
        made.order = AboveThePlayers;
        made.layers = AllLayers & ~Unseen;
        made.fieldOfView = 55;
        made.farPlane = 700;
    });
    return scene.Add<HeistBeginScene>([&](HeistBeginScene &made) {
        // Both fields lead to the same object: this one to the object itself, so that it can be
        // moved, the next to the camera on it.
        made.sceneCamera = eye;
        made.uiCamera = camera;
        made.cameraPos2 = AddPlace(scene, "Second view", places.cameraPos2);
        made.playerSpawn = AddPlace(scene, "Start", places.playerSpawn);
    });
}

// Every mission class is filled alike, so they differ only in their own behaviour. The manager's
// list must already have an entry for this business.
template <class Mission> void Add(HeistsManager &manager, int business) {
    SceneObject &object = manager.Object().AddChild("Defence " + std::to_string(business));
    const BusinessPlaces places = PlacesOf(business);
    object.SetPosition(places.centre);
    HeistBeginScene &beginScene = AddBeginScene(object, places);
    SceneObject &checkpoint = AddPlace(object, "Police car's place", places.policeCarsCheckpoint),
                &home = AddPlace(object, "Police car's way back", places.policeCarsSpawn);
    object.Add<Mission>([&](Mission &mission) {
        mission.heistId = business;
        mission.iconSprite = icons::ForBusiness(business, true);
        mission.places = places;
        // A business that names no workers of its own gets looks from the catalogue's clerks.
        if (mission.places.workerCharacters.empty()) mission.places.workerCharacters = LooksOf(PersonRole::Clerk, 8);
        mission.beginScene = beginScene;
        mission.policeCarsCheckpoint = checkpoint;
        mission.policeCarsReturnCheckpoint = home;
        mission.sounds = SoundsOf(business);
    });
    // Comes after the mission is added, because Need looks it up. The lamps keep a reference to it
    // and ask whether the heist is running.
    AddAlarmLamps(object, business, [&mission = object.Need<Mission>()] { return mission.heistRunning; });
    // The index is the business number; at() throws if the list is too short instead of writing
    // past its end.
    manager.heists.at(static_cast<std::size_t>(business)).copHeist = object;
}

/// What cops are called to when one plays alone; nobody defends the police stations.
void MakeCopMissions(Scene &scene) {
    const std::vector<HeistsManager *> managers = scene.All<HeistsManager>();
    if (managers.empty()) return;
    HeistsManager &manager = *managers.front();
    // There is no default case, so a new business gets no mission until it is given a case here.
    for (int number = 0; number < business::Count; ++number)
        switch (business::Number(number)) {
        case business::GasStation:
        case business::SecondGasStation:
            Add<CopGasStore>(manager, number);
            break;
        case business::BetCenter:
            Add<CopBetCenter>(manager, number);
            break;
        case business::JewelryStore:
            Add<CopJewelryStore>(manager, number);
            break;
        case business::Casino:
            Add<CopCasino>(manager, number);
            break;
        case business::CentralBank:
            Add<CopBank>(manager, number);
            break;
        case business::WatchShop:
            Add<CopWatchShop>(manager, number);
            break;
        case business::BlueCorp:
            Add<CopBlueCorp>(manager, number);
            break;
        case business::StationA:
        case business::StationB:
            break;
        }
}

}

static const SingleplayerPart part{25, MakeCopMissions};

}
