/*
 * Photographs the businesses from inside, and two of them from the street at night, without a game
 * running. LookInside goes through the table of views; for each it points "wanted" at the row and
 * loads one registered scene, whose builder BuildInside reads that row to set up surroundings,
 * light and camera. Light settings and the city's material lie outside the scene, so LookInside
 * sets or resets them for each view.
 */
#include "content/city/city.h"
#include "content/city/piece_scenes.h"
#include "content/scenes/game_scene.h"
#include "content/tour/tour.h"
#include "core/businesses.h"
#include "engine/graphics.h"
#include "houses/interiors.h"

namespace content {

namespace {

using city::OpenBuilding;

using enum game::business::Number;

/// From one letter of the floor plan towards another.
struct View {
    // Used as an index into the city's open buildings and, with 100 added, as the id of the
    // interior.
    int business;
    const char *name, *seen;
    Vec2 from, to;
    // The height is measured from the floor at "from". A positive pitch looks down, as 26 does
    // into the jewel case, and a negative one up, as -8 does to the clockwork over the door.
    float height = 1.65f, pitch = 3, fieldOfView = 70;
    bool night = false;
};

constexpr View views[]{
    {GasStation, "petrol-shop", "the petrol station's shop", {14.2f, 9.3f}, {4, 3.5f}},
    {GasStation, "petrol-cat", "the cat beside its till", {5.6f, 7.2f}, {4, 7.6f}, 1.5f, 8, 50},
    {GasStation, "petrol-fridges", "its humming fridges", {6.6f, 5.2f}, {13, 1}},
    {BetCenter, "bet-center", "the Bet Center", {17.6f, 8.8f}, {5, 4.2f}},
    {BetCenter, "bet-horse", "the horse in its window", {12.6f, 10.4f}, {18, 12.6f}},
    {BetCenter, "bet-safe", "its safe", {13.4f, 3.4f}, {9.3f, 0.6f}, 1.65f, 8, 60},
    {JewelryStore, "jewelry", "the jewelry store", {9.5f, 15.4f}, {9.5f, 0}},
    {JewelryStore, "jewelry-case", "a case with jewels", {2.7f, 8.2f}, {1.9f, 7}, 1.5f, 26, 50},
    {Casino, "casino", "the casino", {7.3f, 15.9f}, {3.6f, 7}},
    {Casino, "casino-tables", "its tables", {10.2f, 9}, {19, 12}},
    {Casino, "casino-vault", "its vault", {15.5f, 2.4f}, {9, 3.8f}, 1.65f, 2},
    {CentralBank, "bank", "the Central Bank", {14.5f, 18.3f}, {14.5f, 4}},
    {CentralBank, "bank-counters", "its counters", {7, 17.5f}, {17, 10}},
    {CentralBank, "bank-vault", "its vault door", {12.4f, 8.4f}, {14.7f, 5}, 1.65f, 0},
    {WatchShop, "watches", "the watch shop", {15.6f, 11.3f}, {3, 2}},
    {WatchShop, "watches-clocks", "its clocks", {5.4f, 8}, {0, 7.6f}},
    {WatchShop, "watches-door", "the clockwork over its door", {9.6f, 6.6f}, {7.8f, 12}, 1.65f, -8},
    {BlueCorp, "blue-corp", "Blue Corp", {23.5f, 15.4f}, {9, 12.6f}},
    {BlueCorp, "blue-corp-glass", "its glass wall", {11.5f, 10.3f}, {4, 7}},
    {BlueCorp, "servers", "its servers", {8.9f, 2}, {2, 6.2f}},
    {StationA, "police", "the police station", {16.5f, 22.4f}, {16.5f, 12}},
    {StationA, "squad-room", "its squad room", {9, 18.3f}, {20, 14}},
    {StationB, "cells", "the cells of the other one", {8.4f, 13.3f}, {12.8f, 8.6f}},
    {StationA, "evidence", "the evidence room", {11.5f, 7.3f}, {17.5f, 2}},
    {WatchShop, "watches-night", "the watch shop from the street at night", {8, 18}, {8, 6}, 1.65f, 0, 65, true},
    {JewelryStore, "jewelry-night", "the jewelry store at night", {3, 23}, {11, 6}, 1.65f, 0, 65, true},
};

// The scene's builder is given nothing but the scene, so the view reaches it through this pointer.
// It must be set before the scene is loaded.
const View *wanted = &views[0];

void BuildInside(Scene &scene) {
    const View &view = *wanted;
    const OpenBuilding &building = city::TheCity().openBuildings.at(static_cast<std::size_t>(view.business));
    AddDaylight(scene);
    city::BuildSurroundings(scene, building.OnLetter(0, 0).position, 110);
    Environment &air = Environment::Get();
    // A building whose plan has entries counts as closed: it gets even indoor light in place of
    // the sky's, and its interior has to be switched on.
    const bool closed = !building.plan->entries.empty();
    if (closed) {
        air.outdoors = 0;
        air.ambientSky = {0.75f, 0.75f, 0.75f, 1};
        air.ambientEquator = {1, 1, 1, 1};
        // Interiors of businesses are numbered from 100, so business 3 would show the interior
        // 103; the others are left as they are.
        for (InteriorConfig *inside : scene.All<InteriorConfig>())
            if (inside->interiorId == 100 + view.business) inside->interior->SetActive(true);
    }
    // Night is made out of the daylight added above: a pitch of -50 turns the sun to shine upwards
    // from below the ground.
    if (view.night)
        for (Light *sun : scene.All<Light>())
            if (sun->kind == Light::Kind::Sun) sun->Object().SetAngles({-50, 30, 0});

    // Only the eye is raised. The yaw is taken from above, where height drops out, so the tilt
    // comes from the view's pitch alone.
    const Vec3 from = building.OnLetter(view.from.x, view.from.y).position + Up * view.height,
               to = building.OnLetter(view.to.x, view.to.y).position;
    SceneObject &eye = SceneObject::New("Eye", nullptr, &scene);
    eye.SetPose(from, FromAngles(view.pitch, city::YawTowards(city::FromAbove(to - from)), 0));
    auto &camera = eye.Add<Camera>();
    camera.fieldOfView = view.fieldOfView;
    camera.farPlane = 400;
    // Views into closed buildings leave out these seven layers; the others keep the camera's own
    // choice.
    if (closed) camera.layers = AllLayers & ~Bits(4, 8, 10, 11, 14, 15, 16);
}

/// The insides, without a game going on in them.
void LookInside(Tour &tour) {
    Scenes::Register("Inside of a business", std::function<void(Scene &)>(BuildInside));
    for (const View &view : views) {
        wanted = &view;
        Scenes::Load("Inside of a business");
        tour.Wait(0.4f); // what shows near by only has come
        // Written for day views too, so that one placed after a night view does not inherit its
        // glow.
        city::CityMaterial()->glow = view.night ? Color{0.95f, 0.95f, 0.95f} : colors::Black;
        tour.Wait(0.1f);
        tour.Picture(view.name, view.seen);
        // The next scene may be an open building, and BuildInside only ever sets this to 0.
        Environment::Get().outdoors = 1;
    }
}

const Tour::Station insidesStation{1010, "businesses: insides", LookInside};

}

}
