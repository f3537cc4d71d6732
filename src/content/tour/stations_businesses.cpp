#include "content/city/city.h"
#include "content/city/piece_scenes.h"
#include "content/scenes/game_scene.h"
#include "content/tour/tour.h"
#include "engine/graphics.h"

namespace content {

namespace {

using city::OpenBuilding;

/// From one letter of the floor plan towards another.
struct View {
    int business;
    const char *name, *seen;
    Vec2 from, to;
    float height = 1.65f, pitch = 3, fieldOfView = 70;
    bool night = false;
};

constexpr View views[]{
    {0, "petrol-shop", "the petrol station's shop", {14.2f, 9.3f}, {4, 3.5f}},
    {0, "petrol-counter", "behind its counter", {7.6f, 7}, {1, 7}},
    {2, "bet-center", "the Bet Center", {18.2f, 12.2f}, {5, 2}},
    {2, "bet-safe", "its safe", {13, 3.3f}, {9.6f, 0.5f}},
    {3, "jewelry", "the jewelry store", {9.5f, 15.4f}, {9.5f, 0}},
    {3, "jewelry-case", "a case with jewels", {2.6f, 8.3f}, {1.9f, 7}, 1.5f, 28, 50},
    {4, "casino", "the casino", {18.6f, 16.3f}, {4, 4}},
    {4, "casino-vault", "its vault", {18.5f, 1.2f}, {9, 4}},
    {5, "bank", "the Central Bank", {14.5f, 18.3f}, {14.5f, 4}},
    {5, "bank-vault", "its vault door", {14.5f, 8.4f}, {14.5f, 4}, 1.65f, 0},
    {6, "watches", "the watch shop", {15.6f, 11.3f}, {3, 2}},
    {7, "blue-corp", "Blue Corp", {12.5f, 16.3f}, {10, 8}},
    {7, "servers", "its servers", {9.2f, 1.2f}, {2, 7}},
    {8, "police", "the police station", {16.5f, 22.3f}, {16.5f, 12}},
    {8, "evidence", "the evidence room", {10, 7.2f}, {19, 0}},
    {6, "watches-night", "the watch shop from the street at night", {8, 18}, {8, 6}, 1.65f, 0, 65, true},
    {3, "jewelry-night", "the jewelry store at night", {3, 23}, {11, 6}, 1.65f, 0, 65, true},
};

const View *wanted = &views[0];

void BuildInside(Scene &scene) {
    const View &view = *wanted;
    const OpenBuilding &building = city::TheCity().openBuildings.at(static_cast<std::size_t>(view.business));
    AddDaylight(scene);
    city::BuildSurroundings(scene, building.OnLetter(0, 0).position, 110);
    Environment &air = Environment::Get();
    const bool closed = !building.plan->entries.empty();
    if (closed) {
        air.outdoors = 0;
        air.ambientSky = {0.75f, 0.75f, 0.75f, 1};
        air.ambientEquator = {1, 1, 1, 1};
    }
    if (view.night)
        for (Light *sun : scene.All<Light>())
            if (sun->kind == Light::Kind::Sun) sun->Object().SetAngles({-50, 30, 0});

    const Vec3 from = building.OnLetter(view.from.x, view.from.y).position + Up * view.height,
               to = building.OnLetter(view.to.x, view.to.y).position;
    SceneObject &eye = SceneObject::New("Eye", nullptr, &scene);
    eye.SetPose(from, FromAngles(view.pitch, city::YawTowards(city::FromAbove(to - from)), 0));
    auto &camera = eye.Add<Camera>();
    camera.fieldOfView = view.fieldOfView;
    camera.farPlane = 400;
    if (closed) camera.layers = AllLayers & ~Bits(4, 8, 10, 11, 14, 15, 16);
}

/// The insides, without a game going on in them.
void LookInside(Tour &tour) {
    Scenes::Register("Inside of a business", std::function<void(Scene &)>(BuildInside));
    for (const View &view : views) {
        wanted = &view;
        Scenes::Load("Inside of a business");
        tour.Wait(0.1f);
        Screen::Capture();
        tour.Picture(
            view.name, fmt::format("{}: {} calls, {} triangles", view.seen, Screen::DrawCalls(), Screen::Triangles()));
        Environment::Get().outdoors = 1;
    }
}

const Tour::Station insidesStation{1010, "businesses: insides", LookInside};

}

}
