#include "content/vehicles/vehicle_tree.h"

#include "engine/graphics.h"
#include "engine/physics.h"
#include "support/world.h"

using namespace content;

namespace {

class VehicleModelsTest : public World {};

int TrianglesOf(const DetailLevels::Level& level) {
    int count = 0;
    for (const Ref<MeshRenderer>& renderer : level.renderers) count += renderer->mesh->TriangleCount();
    return count;
}

// What the game's server and the city count on
struct Listed {
    int number, colors, seats;
};
constexpr Listed Expected[] = {{101, 6, 4}, {102, 6, 4}, {103, 5, 2}, {104, 6, 6}, {105, 5, 4}, {106, 6, 2}, {107, 0, 4}, {108, 0, 4}, {109, 7, 4}, {110, 7, 2},
    {111, 4, 5}, {112, 0, 6}, {113, 7, 4}, {114, 1, 5}, {115, 0, 4}, {116, 0, 5}, {117, 0, 4}, {118, 5, 4}, {119, 0, 6}, {120, 0, 6}, {121, 6, 2}, {122, 0, 1}, {123, 11, 2}};

TEST_F(VehicleModelsTest, EveryModelHasItsSeatsColoursAndTwoForms) {
    ASSERT_EQ(VehicleModels().size(), std::size(Expected));
    for (const Listed& listed : Expected) {
        SCOPED_TRACE(listed.number);
        const VehicleModel& model = VehicleModelOf(listed.number);
        const VehicleTree tree = GrowVehicle(model, SceneObject::New("vehicle"));
        EXPECT_EQ(static_cast<int>(model.colors.size()), listed.colors);
        ASSERT_EQ(static_cast<int>(tree.seats.size()), listed.seats);

        const Vec3 middle = tree.enterTrigger->Centre(), half = tree.enterTrigger->Size() / 2.0f;
        const Box room{middle - half, middle + half};
        for (std::size_t seat = 0; seat < tree.seats.size(); ++seat) {
            const Vec3 place = tree.seats[seat]->LocalPosition();
            EXPECT_TRUE(room.Contains(place));
            if (listed.number < 122 && seat < 4) { EXPECT_EQ(place.x > 0, seat % 2 == 1) << "odd seats are on the right"; }
        }
        for (const SceneObject* wheel : tree.wheelMeshes) EXPECT_TRUE(room.Contains(tree.root.ToLocal(wheel->Position())));
        const auto& levels = tree.root.GetBelow<DetailLevels>()->levels;
        EXPECT_GE(TrianglesOf(levels[0]), 1000);
        EXPECT_LE(TrianglesOf(levels[0]), 3000);
        EXPECT_LE(TrianglesOf(levels[1]), 300);
    }
}

TEST_F(VehicleModelsTest, RoadVehiclesStandOnTheirWheels) {
    SceneObject& ground = SceneObject::New("ground");
    ground.Add<BoxCollider>([](BoxCollider& box) { box.Set({0, -0.5f, 0}, {300, 1, 300}); });
    std::vector<SceneObject*> standing;
    for (const VehicleModel& model : VehicleModels()) {
        if (model.type == VehicleType::PoliceMoto || model.type == VehicleType::CivMoto) continue; // nobody holds them
        const Vec3 place{static_cast<float>(standing.size() % 5) * 12, 0.3f, static_cast<float>(standing.size() / 5) * 14};
        standing.push_back(&GrowVehicle(model, SceneObject::New(fmt::format("Vehicle{}", model.number))).root);
        standing.back()->SetPosition(place);
    }
    App::Advance(4);
    for (SceneObject* vehicle : standing) {
        SCOPED_TRACE(vehicle->Name());
        EXPECT_NEAR(vehicle->Position().y, 0, 0.05f);
        EXPECT_LT(Angle(vehicle->UpAxis(), Up), 1.5f);
    }
}

}
