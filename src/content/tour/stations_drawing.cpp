/*
 * Checks what the city costs to draw, and takes pictures of two things that are easily drawn
 * wrong: the player's own shadow, and a car with a tree before the view. The cost is taken at a
 * crossing in two steps. TrianglesInView first finds the direction with the most to see, then the
 * numbers of Screen for that direction are held against the limits, at noon and at night. The
 * shadow and the tree have no limits; their pictures are for somebody to look at.
 */
#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/businesses.h"
#include "core/player_data.h"
#include "core/vehicles.h"
#include "engine/graphics.h"
#include "engine/scene.h"
#include "player/fp_camera_look.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/weaps_manager.h"
#include "world/sky_manager.h"

#include <stdexcept>

namespace content {

using namespace game;

namespace {

/// What a phone draws sixty times a second without getting hot.
constexpr int MostCalls = 150, MostTriangles = 150000;

// Turns him on the spot, as his present place is handed back unchanged.
void TurnTo(float yaw) { PlayerPosition::Instance->SetPlayerPosition(player::Place(), {0, yaw, 0}, false, false); }

Vec3 OnFoot(Vec2 place) { return OnGround(place) + Up; }

/// Counted without drawing, so that the game goes on the same way without pictures.
int TrianglesInView() {
    // Goes through the renderers of every scene and adds up the meshes that are seen. It serves to
    // compare directions; the limits are checked against Screen instead.
    int count = 0;
    for (const Scene *scene : Scenes::All())
        for (const MeshRenderer *one : scene->All<MeshRenderer>(false))
            if (one->IsSeen() && one->mesh) count += one->mesh->TriangleCount();
    return count;
}

/// The busiest crossing with its people and cars, towards the side that costs most.
void CountCalls(Tour &tour) {
    BeInCity(tour);
    Appear(tour, OnFoot({157, 275}), Zero);
    SkyManager::Instance->SetTime(12, true);
    tour.Wait(8);
    float fullest = 0;
    int most = 0;
    for (float yaw = 0; yaw < 360; yaw += 45) {
        TurnTo(yaw);
        tour.Wait(0.1f);
        // Eight directions, 45 degrees apart. Of two equal ones the first stays, and if nothing is
        // seen at all he looks towards 0.
        if (const int seen = TrianglesInView(); seen > most) most = seen, fullest = yaw;
    }
    TurnTo(fullest);
    for (const auto &[hour, time] : {std::pair{12.0f, "noon"}, {23.0f, "night"}}) {
        SkyManager::Instance->SetTime(hour, true);
        tour.Wait(2);
        tour.Picture(fmt::format("busiest-{}", time), fmt::format("the busiest crossing at {}", time));
        const int calls = Screen::DrawCalls(), triangles = Screen::Triangles();
        fmt::print("it takes {} calls and {} triangles\n", calls, triangles);
        // The limits themselves are still allowed: 150 calls pass, 151 throw.
        if (calls > MostCalls || triangles > MostTriangles)
            throw std::runtime_error(
                fmt::format("at {} the crossing costs {} calls and {} triangles", time, calls, triangles));
    }
    SkyManager::Instance->SetTime(12, false);
}

/// Through his own eyes, with the sun behind him.
void SeeOwnShadow(Tour &tour) {
    constexpr int Pistol = 1, Rifle = 10;
    BeInCity(tour);
    Appear(tour, OnFoot({233, -364}), Zero);
    // A function, not a value, because the sun moves with each SetTime below and its direction has
    // to be read anew.
    const auto fall = [] { return SkyManager::Instance->Sun->ForwardAxis(); };
    // The rounds are given before the weapons are synced and before either of the two is selected.
    for (const int weapon : {Pistol, Rifle})
        PlayerData::Instance->AdjustWeaponAmmo(weapon, 60);
    WeapsManager::Instance->SyncWithTeamWeapons();
    for (const auto &[hour, time] : {std::pair{12.0f, "noon"}, {14.6f, "afternoon"}})
        for (const auto &[weapon, name] : {std::pair{0, "unarmed"}, {Pistol, "pistol"}, {Rifle, "rifle"}}) {
            SkyManager::Instance->SetTime(hour, true);
            WeapsManager::Instance->SelectWeapon(weapon, true, false);
            tour.Wait(0.2f);
            // He faces the way the light falls, so his shadow lies before him. With a weapon he
            // turns 24 degrees further, or his hands would cover it.
            TurnTo(YawOf(LookRotation(Flat(fall()))) + (weapon ? 24.0f : 0.0f)); // beside the hands
            // At 12 the shadow is short and he looks almost straight down; at 14.6 it is longer,
            // and -38 degrees are enough.
            GameManager::Instance->Player->Need<FP_CameraLook>().rotationY = hour > 13 ? -38 : -78;
            tour.Wait(1);
            tour.Picture(fmt::format("shadow-{}-{}", time, name), fmt::format("his own shadow, {}, {}", time, name));
        }
    GameManager::Instance->Player->Need<FP_CameraLook>().rotationY = 0;
    WeapsManager::Instance->SelectWeapon(0, true, false);
    SkyManager::Instance->SetTime(12, false);
}

/// A low crown stands between the view and the car.
void DriveUnderTree(Tour &tour) {
    BeInCity(tour);
    const city::City &town = city::TheCity();
    const Vec3 shop = town.openBuildings[business::WatchShop].arrival.position;
    const city::PlacedThing *tree = nullptr;
    // Of the trees smaller than 0.85, the one nearest to the watch shop.
    for (const city::PlacedThing &thing : town.things)
        if (thing.thing == city::Thing::Tree && thing.size < 0.85f &&
            (!tree || Distance(thing.position, shop) < Distance(tree->position, shop)))
            tree = &thing;
    if (!tree) throw std::runtime_error("the city has no low crown");
    const Stretch street = StretchNear(tree->position);
    const float ahead = street.Heading();
    Appear(tour, street.At(0, 1) + Up, {0, ahead, 0});
    VehicleInfo *car =
        VehicleStreamer::Instance->SpawnVehicle(vehicle::Saloon, street.At(0, 3), ahead, false, true, false);
    if (!car) throw std::runtime_error("no car came");
    tour.Wait(0.5f);
    PlayerController::Instance->PutPlayerInVehicle(&car->Object(), 0);
    // Moves the car 0.7 m from the tree towards the middle of the street. If the middle lies on
    // the side that "aside" points to, the product is positive and the step is +0.7; otherwise it
    // is -0.7, which again leads to the middle.
    const Vec3 aside = street.aside * (glm::dot(street.middle - tree->position, street.aside) > 0 ? 0.7f : -0.7f);
    // The car is moved after he has got in, so he comes along with it. It stands 2.6 m past the
    // tree, which leaves the crown to the view from behind.
    car->Object().SetPose(tree->position + street.along * 2.6f + aside + Up * 0.4f, FromAngles(0, ahead, 0));
    SkyManager::Instance->SetTime(12, true);
    tour.Wait(3);
    tour.Picture("under-tree", "a car under a tree, seen from behind");
    PlayerController::Instance->RemoveFromVehicle(true);
}

const Tour::Station callsStation{96, "drawing: calls", CountCalls}, shadowStation{97, "drawing: shadow", SeeOwnShadow},
    treeStation{98, "drawing: tree", DriveUnderTree};

}

}
