/*
 * Puts police cars in tight spots and watches how their drivers get out of them. PoliceChaseTest
 * walls a car in and waits for its officers to leave it. PoliceOnTheWayTest sends a car to a goal
 * behind it in a narrow street, where it must turn, pass an obstacle or get back onto its wheels.
 * A car's AI switches itself off when its work is done, and the tests take that as the sign of
 * arrival.
 */
#include "core/areas.h"
#include "core/vehicles.h"
#include "engine/jobs.h"
#include "engine/navigation.h"
#include "engine/ui.h"
#include "player/character_info.h"
#include "support/street.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_path_find.h"
#include "traffic/car_ai_police_chase.h"
#include "vehicles/car_controller.h"

using namespace game;

namespace {

/// A police car between four walls, and somebody far away whom it hunts.
class PoliceChaseTest : public Street {
protected:
    PoliceChaseTest() : patrol(Park(vehicle::PoliceSaloon, {0, 3.2f, 40})), chase(*patrol.carAI->aiPoliceChase) {
        // The walls stand around the car at z 40. Their inner faces are 3.2 from its middle in
        // front and behind and 1.4 at the sides, which leaves no room to turn.
        for (const auto &[place, size] : {std::pair{Vec3(0, 4, 3.4f), Vec3(6, 3, 0.4f)}, {{0, 4, -3.4f}, {6, 3, 0.4f}},
                 {{1.6f, 4, 0}, {0.4f, 3, 6}}, {{-1.6f, 4, 0}, {0.4f, 3, 6}}}) {
            SceneObject &wall = SceneObject::New("wall");
            wall.SetPosition(place + Vec3(0, 0, 40));
            wall.Add<BoxCollider>([size = size](BoxCollider &box) { box.SetSize(size); });
        }
        chase.OnCopsSpawnedEvent.Add(&chase, [this](CarAIPoliceChase *) { onFoot = true; });
        patrol.carAI->SetEnabled(true);
    }
    VehicleInfo &patrol;
    CarAIPoliceChase &chase;
    bool onFoot = false;
};

}

TEST_F(PoliceChaseTest, OfficersOfAWedgedCarGoOnFoot) {
    patrol.carAI->MakeCopOnDuty(&PlayerController::Instance->playerCharacterInfo->Object());
    // The path is set by hand, so the car strives for a point 4 metres to its side, behind a wall.
    patrol.carAI->aiPathFind->path.corners = {patrol.Position(), patrol.Position() + Vec3(4, 0, 0)}; // beside its door
    Pass(9);
    // Together the two checks place the moment between 9 and 13 seconds: a short halt must not
    // send the officers out.
    EXPECT_FALSE(onFoot);
    Pass(4);
    EXPECT_TRUE(onFoot) << "although it only crawls towards a place to which it cannot turn";
    EXPECT_FALSE(patrol.carAI->IsEnabled());
}

/// A police car on its way to a place. The street is too narrow to turn round in one go.
class PoliceOnTheWayTest : public Street {
protected:
    static constexpr float HalfWidth = 5, Length = 80; // metres
    PoliceOnTheWayTest() : patrol(Park(vehicle::PoliceSaloon, {2, 3.2f, 0})) {
        // The walls are 1 thick and centred half a metre beyond the edges, so their faces lie
        // exactly on the borders of the carriageway.
        for (const float x : {-HalfWidth - 0.5f, HalfWidth + 0.5f}) {
            SceneObject &wall = SceneObject::New("wall");
            wall.SetPosition({x, 4, 0});
            wall.Add<BoxCollider>([](BoxCollider &box) { box.SetSize({1, 3, Length}); });
        }
        NavSource source;
        source.surfaces.push_back({{{-HalfWidth, 3, -Length / 2}, {-HalfWidth, 3, Length / 2},
                                       {HalfWidth, 3, Length / 2}, {HalfWidth, 3, -Length / 2}},
            {0, 1, 2, 0, 2, 3}, area::Carriageway});
        Navigation::Build(source);
        Jobs::WaitForAll();
        PassFrame();
        // The car stands at x 2 and looks towards growing z, so the goal lies behind it on the
        // other side of the street.
        goal.SetPosition({-2, 3, -30});
        patrol.carAI->SetEnabled(true);
        patrol.carAI->MakeCopOnDuty(&goal);
    }
    ~PoliceOnTheWayTest() override { Navigation::Clear(); }
    // Looks every half second, so it returns soon after the AI has switched itself off. Being
    // switched off is not enough, since the car must also stand within 7 metres of the goal.
    bool Arrives(float seconds) {
        for (float t = 0; t < seconds && patrol.carAI->IsEnabled(); t += 0.5f)
            Pass(0.5f);
        return !patrol.carAI->IsEnabled() && Distance(patrol.Position(), goal.Position()) < 7;
    }
    VehicleInfo &patrol;
    SceneObject &goal = SceneObject::New("goal");
};

TEST_F(PoliceOnTheWayTest, TurnsRoundInANarrowStreet) {
    EXPECT_TRUE(patrol.locked);
    EXPECT_TRUE(Arrives(40));
    EXPECT_FALSE(patrol.locked) << "nobody can take it, though its officers have got out";
    // A car that no officer has driven serves as the measure for what the chase may have changed
    // in the steering and the tyres.
    const CarController &left = *patrol.carController,
                        &fresh = *Park(vehicle::PoliceSaloon, {2, 3.2f, 30}).carController;
    EXPECT_EQ(left.m_MaximumSteerAngle, fresh.m_MaximumSteerAngle) << "whoever takes it steers like its officers";
    EXPECT_EQ(left.m_WheelColliders[0]->forwardFriction, fresh.m_WheelColliders[0]->forwardFriction);
    EXPECT_EQ(left.m_WheelColliders[0]->sidewaysFriction, fresh.m_WheelColliders[0]->sidewaysFriction);
}

TEST_F(PoliceOnTheWayTest, PassesACarThatStandsAcross) {
    // It stands crosswise in the left half of the street, halfway to the goal.
    const VehicleInfo &parked = Park(vehicle::MuscleCar, {-3, 3.2f, -15}, 90);
    Pass(1);
    // Noted after a second, when the parked car has settled, so that its settling is not taken for
    // a push.
    const Vec3 place = parked.Position();
    EXPECT_TRUE(Arrives(60));
    EXPECT_LT(Distance(parked.Position(), place), 0.1f);
}

TEST_F(PoliceOnTheWayTest, GetsBackOntoItsWheels) {
    for (const float side : {90.0f, -90.0f}) {
        // Lays the car on one side and then on the other, as righting it could work from one side
        // only.
        patrol.SetVehiclePosition({0, 4, 10}, {0, 0, side});
        Pass(1);
        ASSERT_LT(patrol.Object().UpAxis().y, 0.4f);
        Pass(6);
        EXPECT_GT(patrol.Object().UpAxis().y, 0.9f) << side;
    }
}

TEST_F(PoliceOnTheWayTest, NobodyTakesItOnceItsOfficersAreAboard) {
    // Tells whether he gets in. The car is open while he walks up, and is locked only one frame
    // before the try, so a button that was already showing must vanish in that frame.
    const auto tries = [&](bool locked) {
        patrol.UnlockVehicle();
        Place(patrol.seats.front()->Position() - patrol.Object().RightAxis() * 1.4f + Up * 0.5f);
        Pass(1);
        if (locked) patrol.LockVehicle();
        PassFrame();
        if (PlayerController::Instance->enterCarButton->IsEnabled()) fingers.Tap("Enter vehicle");
        Pass(0.1f);
        return PlayerPosition::Instance->InVehicle();
    };
    // With the AI off, the car is not driven away while he stands at its door.
    patrol.carAI->SetEnabled(false);
    EXPECT_FALSE(tries(true)) << "although he stood beside it before";
    EXPECT_TRUE(tries(false));
}
