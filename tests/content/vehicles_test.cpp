#include "content/vehicles/vehicle_tree.h"

#include "core/vehicles.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "multiplayer/mp_vehicles_list.h"
#include "support/stand_ins.h"
#include "support/world.h"
#include "vehicles/car_controller.h"

using namespace content;

namespace {

class VehicleModelsTest : public World {
protected:
    VehicleModelsTest() { AddStandIns(); }
};

// A mesh that several renderers share counts once for each of them, as it is drawn that often.
int TrianglesOf(const DetailLevels::Level &level) {
    int count = 0;
    for (const Ref<MeshRenderer> &renderer : level.renderers)
        count += renderer->mesh->TriangleCount();
    return count;
}

TEST_F(VehicleModelsTest, EveryModelHasItsSeatsColoursAndTwoForms) {
    const MPVehiclesList online; // by which the game's server goes
    // Together with the lookup of each number below, equal sizes mean that neither list has a
    // model the other lacks, as long as numbers are not repeated.
    EXPECT_EQ(VehicleModels().size(), online.vehicleModels.size());
    for (const VehicleModel &model : VehicleModels()) {
        SCOPED_TRACE(model.number);
        const VehicleModelInfo *listed = online.Model(model.number);
        // Has to be an ASSERT, because the lines below read through the pointer.
        ASSERT_TRUE(listed) << "nobody could have it online";
        const VehicleTree tree = GrowVehicle(model, SceneObject::New("vehicle"));
        EXPECT_EQ(static_cast<int>(model.colors.size()), listed->colors);
        EXPECT_EQ(model.electric, listed->electric != 0);
        MPVehicleInfo record;
        record.modelInfo = *listed;
        // The same question is put to a record made from the online list and to a copy of the
        // template, and both must agree.
        EXPECT_EQ(record.IsPoliceVehicle(),
            VehicleTemplate(model.number).Copy(nullptr).Need<VehicleInfo>().IsPoliceVehicle());
        ASSERT_EQ(static_cast<int>(tree.seats.size()), listed->seats);

        // Half the size on either side of the centre gives the corners: a centre at height 1 with
        // a size of 2 spans heights 0 to 2.
        const Vec3 middle = tree.enterTrigger->Centre(), half = tree.enterTrigger->Size() / 2.0f;
        const Box room{middle - half, middle + half};
        for (std::size_t seat = 0; seat < tree.seats.size(); ++seat) {
            const Vec3 place = tree.seats[seat]->LocalPosition();
            EXPECT_TRUE(room.Contains(place));
            // Seats 0 and 2 must not lie right of the middle, 1 and 3 must. Models numbered from
            // PoliceMotorcycle on, and seats from the fifth, are exempt.
            if (model.number < vehicle::PoliceMotorcycle && seat < 4) {
                EXPECT_EQ(place.x > 0, seat % 2 == 1) << "odd seats are on the right";
            }
        }
        // Wheels are asked for their world position, so it is brought into the root's space first,
        // where the trigger's box was measured.
        for (const SceneObject *wheel : tree.wheelMeshes)
            EXPECT_TRUE(room.Contains(tree.root.ToLocal(wheel->Position())));
        const auto &levels = tree.root.GetBelow<DetailLevels>()->levels;
        EXPECT_GE(TrianglesOf(levels[0]), 1000);
        EXPECT_LE(TrianglesOf(levels[0]), 3000);
        EXPECT_LE(TrianglesOf(levels[1]), 300);
    }
}

TEST_F(VehicleModelsTest, ParkedOnAHillNoneMoves) {
    const Quat slope = FromAngles(20, 0, 0);
    SceneObject &ground = SceneObject::New("ground");
    ground.SetRotation(slope);
    // The box is 1 m thick and centred half a metre down, so its upper face runs through the
    // origin. The height check below relies on that.
    ground.Add<BoxCollider>([](BoxCollider &box) { box.Set({0, -0.5f, 0}, {300, 1, 300}); });
    std::vector<SceneObject *> parked;
    for (const VehicleModel &model : VehicleModels()) {
        // Rows of five, 12 m apart with 14 m between rows, counted from the vehicles already
        // parked. With seven parked, the next gets x = 2 × 12 = 24 and z = 1 × 14 = 14. It starts
        // 0.1 m up and drops onto its wheels.
        const Vec3 place{static_cast<float>(parked.size() % 5) * 12, 0.1f, static_cast<float>(parked.size() / 5) * 14};
        parked.push_back(&VehicleTemplate(model.number).Copy(nullptr, slope * place, slope));
    }
    // Three seconds to settle on the suspension; movement counts from the places noted after that.
    Pass(3);
    std::vector<Vec3> places;
    for (const SceneObject *vehicle : parked)
        places.push_back(vehicle->Position());
    Pass(10);
    for (std::size_t i = 0; i < parked.size(); ++i) {
        SCOPED_TRACE(parked[i]->Name());
        EXPECT_LT(Distance(parked[i]->Position(), places[i]), 0.01f);
        // The slope passes through the origin, so the product with its normal is the height above
        // it, negative for a vehicle that has sunk in.
        EXPECT_NEAR(glm::dot(parked[i]->Position(), slope * Up), 0, 0.05f) << "stands on its wheels";
        EXPECT_LT(Angle(parked[i]->UpAxis(), slope * Up), 5) << "motorcycles lean on their stands";
    }
}

// Repeats the same input to the car in each step, as a steady driver would. The car has to be set
// before the first step, which the callback given to Add takes care of.
class Throttle : public Component {
public:
    CarController *car = nullptr;

private:
    void OnStep() override { car->Move(0, 0.2f, 0, 0); }
};

TEST_F(VehicleModelsTest, KerbsDoNotThrowRoadVehicles) {
    constexpr float Kerb = 0.15f;
    SceneObject::New("street").Add<BoxCollider>([](BoxCollider &box) { box.Set({0, -0.5f, 0}, {400, 1, 400}); });
    // Centred at height 0 and twice the kerb high, so 0.15 m stands above the street. It reaches
    // from z = 26 to z = 34.
    SceneObject::New("pavement").Add<BoxCollider>([](BoxCollider &box) { box.Set({0, 0, 30}, {400, 2 * Kerb, 8}); });
    std::vector<SceneObject *> driving;
    for (const VehicleModel &model : VehicleModels()) {
        if (model.type == VehicleType::PoliceHelicopter) continue;
        // Side by side, 8 m apart from x = -90 on, so that they do not meet while driving.
        SceneObject &vehicle =
            VehicleTemplate(model.number).Copy(nullptr, {static_cast<float>(driving.size()) * 8 - 90, 0.02f, 0});
        driving.push_back(&vehicle);
        VehicleInfo &info = vehicle.Need<VehicleInfo>();
        info.ToggleDrivingCollider(true);
        info.PowerEngine(true);
        vehicle.Add<Throttle>([&](Throttle &throttle) { throttle.car = info.carController.Get(); });
        // They start at speed instead of accelerating, so the kerb is met at roughly this pace.
        vehicle.Need<Body>().SetVelocity(Forward * 14.0f);
    }
    std::vector<float> highest(driving.size());
    for (int frame = 0; frame < 120; ++frame) {
        PassFrame();
        // The peak is gathered in every frame, since a hop over the kerb is short and would be
        // gone by the end.
        for (std::size_t i = 0; i < driving.size(); ++i)
            highest[i] = std::max(highest[i], driving[i]->Position().y);
    }
    for (std::size_t i = 0; i < driving.size(); ++i) {
        SCOPED_TRACE(driving[i]->Name());
        // One metre past the far edge of the pavement, so both the way up and the way down have
        // been tested.
        EXPECT_GT(driving[i]->Position().z, 35) << "it has crossed the pavement";
        EXPECT_LT(highest[i], Kerb + 0.30f);
        EXPECT_LT(Angle(driving[i]->UpAxis(), Up), 6);
    }
}

}
