/*
 * Builds the small place high over the city where the lobby's camera looks at the figure of either
 * side. Houses, grounds and street things go into one mesh, which is drawn a single time and then
 * kept: PrepareLobbyStage has it drawn ahead, and MakeLobbyStage puts it into the scene together
 * with the camera, two lit standing places and two parked cars. Positions are metres relative to
 * the stage's root, so moving the root moves everything. The caller gets the root, the camera and
 * the places, robbers before cops.
 */
#include "content/scenes/lobby_stage.h"

#include "content/city/brush.h"
#include "content/city/piece_scenes.h"
#include "content/city/street_objects.h"
#include "content/vehicles/siren_flashes.h"
#include "content/vehicles/vehicle_tree.h"
#include "core/businesses.h"
#include "core/fixed_fov.h"
#include "core/vehicles.h"
#include "engine/graphics.h"
#include "engine/physics.h"

namespace content {

using namespace city;

namespace {

constexpr Vec3 AboveTheCity{0, 700, 0};

// Metres on the stage, which the camera's ways are made for: it looks backwards at robbers and ahead at cops.
constexpr float YardHeight = -2.07f, SquareHeight = -7.09f;
constexpr Vec3 RobberStands{1.16f, YardHeight, -7.0f}, CopStands{6.87f, SquareHeight, 85.25f};

Building House(Vec2 middle, Vec2 half, float turn, float foot, float high, Row wall, Color color, Roof roof, int seed) {
    Building house;
    // half is measured along the house's own axes, and turn + 90 gives the direction of the first.
    // high counts from the foot, so a foot at -2.07 and a height of 10 end at 7.93.
    const Vec2 right = FromYaw(turn + 90);
    house.area = {middle, right, half};
    house.seed = static_cast<std::uint32_t>(seed);
    house.front = false;
    house.parts = {{house.area, foot, foot + high, 3.3f, wall, roof, color, {0.42f, 0.40f, 0.42f, 1}}};
    return house;
}

void Draw(Mesh &mesh, const std::vector<Building> &houses, const std::vector<PlacedThing> &things) {
    for (const Building &house : houses)
        DrawBuilding(house, mesh, true);
    for (const PlacedThing &thing : things) {
        // Remembers where this thing's vertices begin, so that LightLamps starts there and leaves
        // the houses and earlier things as they are.
        const std::size_t first = mesh.positions.size();
        DrawThing(thing, mesh, true);
        LightLamps(mesh, first);
    }
}

std::shared_ptr<Mesh> DrawStage() {
    constexpr Color Asphalt{0.36f, 0.37f, 0.40f, 1}, Slabs{0.62f, 0.61f, 0.60f, 1}, Brick{0.74f, 0.46f, 0.38f, 1},
        Dark{0.56f, 0.38f, 0.34f, 1}, Stone{0.80f, 0.80f, 0.78f, 1}, Blue{0.56f, 0.66f, 0.80f, 1};
    const auto mesh = std::make_shared<Mesh>();
    Brush brush{*mesh};
    brush.Flat(BoxBetween({-60, -60}, {60, 40}).Corners(), YardHeight, Asphalt);
    brush.Flat(BoxBetween({-60, 50}, {70, 160}).Corners(), SquareHeight, Asphalt);
    // The slabs lie 12 cm over the asphalt, since two surfaces at one height would flicker. The
    // hedges below add the same 0.12 to stand on them, and the slabs end at z = 104, where the
    // station's front begins (111 - 7).
    brush.Flat(BoxBetween({-8, 92}, {22, 104}).Corners(), SquareHeight + 0.12f, Slabs);

    // Behind the robbers: backs of houses, a gap with the city's towers in it
    Draw(*mesh,
        {House({-8, -24}, {7.5f, 5}, 0, YardHeight, 10, Row::Brick, Brick, Roof::Flat, 3),
            House({13, -26}, {7, 5}, 0, YardHeight, 13.3f, Row::Homes, Dark, Roof::Flat, 5),
            House({-24, -14}, {6, 9}, 90, YardHeight, 13.3f, Row::Brick, Dark, Roof::Flat, 8),
            House({27, -10}, {8, 6}, 90, YardHeight, 10, Row::Brick, Brick, Roof::Flat, 9),
            House({2, -58}, {8, 8}, 0, YardHeight, 36, Row::Office, Stone, Roof::Flat, 10),
            House({-18, -66}, {9, 8}, 0, YardHeight, 46, Row::Glass, Blue, Roof::Flat, 11),
            // and what rises into the sky while one chooses a side
            House({-52, 30}, {9, 8}, 90, YardHeight, 44, Row::Glass, Blue, Roof::Flat, 12),
            House({-44, 6}, {8, 8}, 90, YardHeight, 31, Row::Office, Stone, Roof::Flat, 13),
            House({-47, 54}, {9, 9}, 90, YardHeight, 36, Row::Homes, Brick, Roof::Flat, 14)},
        {{Thing::LampB, {-2.7f, YardHeight, -10.5f}, 180}, {Thing::Container, {-9.5f, YardHeight, -15.5f}, 80, 1, 4},
            {Thing::BlueBin, {5.9f, YardHeight, -18.7f}, 0}, {Thing::RedBin, {6.8f, YardHeight, -18.6f}, 0},
            {Thing::Fence, {2.6f, YardHeight, -21}, 0, 6}});

    // Behind the cops: their station
    Draw(*mesh,
        {House({7, 111}, {15, 7}, 0, SquareHeight, 10, Row::Office, {0.80f, 0.84f, 0.90f, 1}, Roof::Flat, 21),
            House({-21, 112}, {8, 7}, 0, SquareHeight, 20, Row::Homes, Stone, Roof::Flat, 22),
            House({35, 113}, {8, 7}, 0, SquareHeight, 16.6f, Row::Brick, Brick, Roof::Flat, 23),
            House({18, 140}, {9, 8}, 0, SquareHeight, 44, Row::Glass, Blue, Roof::Flat, 24),
            House({-8, 148}, {9, 8}, 0, SquareHeight, 36, Row::Office, Stone, Roof::Flat, 25)},
        {{Thing::LampB, {3.4f, SquareHeight, 92.5f}, 0}, {Thing::LampB, {13.4f, SquareHeight, 92.5f}, 0},
            {Thing::Tree, {-5, SquareHeight, 99}, 20, 1.2f}, {Thing::Tree, {20, SquareHeight, 98}, 70, 1.3f},
            {Thing::Hedge, {1, SquareHeight + 0.12f, 102.6f}, 0, 6},
            {Thing::Hedge, {13, SquareHeight + 0.12f, 102.6f}, 0, 6}});
    // Just in front of the station's wall at z = 104, so that the wall does not swallow it.
    brush.Sign({2.6f, SquareHeight + 3.45f, 103.9f}, {1, 0}, 0.8f, BusinessSigns + int(business::StationA),
        {0.9f, 0.95f, 1.1f, 1});
    return mesh;
}

std::shared_ptr<Mesh> StageMesh() {
    // A static local is initialised once even when several threads call, so the scene gets the
    // mesh that the preparation drew, or waits for it. Without a preparation it is drawn here.
    static const std::shared_ptr<Mesh> mesh = DrawStage();
    return mesh;
}

void Park(SceneObject &stage, int model, Vec3 place, float turn, bool siren) {
    SceneObject &root = stage.AddChild("Car", place, FromAngles(0, turn, 0));
    VehicleTree tree = GrowVehicle(VehicleModelOf(model), root);
    // The stage gets a mesh to look at but no collider, so a body left to gravity would fall.
    if (tree.body) tree.body->SetKinematic(true);
    if (tree.beams) tree.beams->SetActive(true);
    if (siren) FlashSirens(tree);
}

/// Whoever is chosen is well lit at any hour.
void AddLamps(SceneObject &place) {
    // Lamps are children of the place and turn with it. The front one is about 4.1 metres away
    // from the place (the root of 1.6² + 2.9² + 2.4²), well inside its range of 9.
    const auto lamp = [&](Vec3 at, Color color, float strength) {
        place.AddChild("Lamp", at).Add<Light>([&](Light &light) {
            light.color = color;
            light.strength = strength;
            light.range = 9;
        });
    };
    lamp({1.6f, 2.9f, 2.4f}, {1, 0.88f, 0.74f}, 0.8f);   // from the front
    lamp({-2.2f, 2.6f, -1.8f}, {0.62f, 0.74f, 1}, 0.9f); // along his outline
}

}

void PrepareLobbyStage(Preparation &ready) {
    ready.Run([] { StageMesh(); });
}

LobbyStage MakeLobbyStage(Scene &scene) {
    LobbyStage made;
    made.root = &SceneObject::New("Stage", nullptr, &scene);
    SceneObject &stage = *made.root;
    stage.SetPosition(AboveTheCity);
    stage.Add<MeshRenderer>([](MeshRenderer &renderer) {
        renderer.mesh = StageMesh();
        renderer.materials = {CityMaterial()};
    });
    stage.Add<NightLamps>();
    made.camera = &stage.AddChild("Camera");
    made.camera->Add<Camera>([](Camera &camera) {
        camera.order = 50; // over everything of the city
        // Far enough for the whole stage, some 130 by 234 metres, and too near for the ground of a
        // city 700 metres below.
        camera.farPlane = 300;
    });
    made.camera->Add<FixedFOV>([](FixedFOV &view) {
        view.horizontalFOV = 71;
        view.alwaysUpdate = true;
    });
    const auto place = [&](const char *name, Vec3 at, float turn) {
        SceneObject &point = stage.AddChild(name, at, FromAngles(0, turn, 0));
        AddLamps(point);
        return &point;
    };
    // The order is the team's index: MakeScreen in the lobby reads 0 as the robbers' place and 1
    // as the cops'.
    made.places = {place("Robber stands", RobberStands, -11), place("Cop stands", CopStands, 179)};
    Park(stage, vehicle::MuscleCar, {5.1f, YardHeight, -11.5f}, -28, false);
    Park(stage, vehicle::PoliceSaloon, {10.3f, SquareHeight, 89.6f}, 208, true);
    return made;
}

}
