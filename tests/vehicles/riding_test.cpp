/*
 * Plays vehicles the way a player meets them: a vehicle is parked, the player gets in, on-screen
 * buttons are pressed, time passes, and positions, fuel, money and flags are read back. The
 * player, the vehicle streamer, money and the environment are reached through shared instances, so
 * a loop that reuses a place first clears it by leaving the car, moving it off or destroying it.
 * Steps inside a test build on one another, and the waits between them belong to the scenario. The
 * street surface lies at about y = 3, which is why vehicles are parked at 3.05.
 */
#include "support/street.h"
#include "support/thumb.h"

#include "core/layers.h"
#include "core/player_data.h"
#include "core/vehicles.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/physics.h"
#include "engine/settings.h"
#include "engine/ui_frame.h"
#include "houses/interiors.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/objectives_ui.h"
#include "vehicles/car_controller.h"
#include "vehicles/car_input.h"
#include "vehicles/fuel_station.h"
#include "vehicles/heli_controller.h"
#include "vehicles/wheel_effects.h"

using namespace game;

namespace {

class RidingTest : public Street {
protected:
    static bool Riding() { return PlayerController::Instance->playerState == PlayerState::InVehicle; }
    // The object stays unposed, so centre is a world position. Size is the full extent: a centre
    // of y 2.65 with a height of 1.2 puts the top at 3.25.
    static void Wall(Vec3 centre, Vec3 size) {
        SceneObject::New("Wall").Add<BoxCollider>([&](BoxCollider &box) { box.Set(centre, size); });
    }
};

}

TEST_F(RidingTest, GetsInDrivesAndGetsOutBesideTheSeat) {
    VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, 8});
    GetIn(car);
    ASSERT_TRUE(Riding());
    EXPECT_TRUE(car.EngineStarted());
    fingers.Hold("Gas", 2);
    EXPECT_GT(car.Position().z, 12);
    // The button for leaving is hidden while a car rolls fast on the street, so he has to brake
    // before he can tap it.
    fingers.Hold("Brake", 1.5f);
    Pass(1);
    fingers.Tap("Leave vehicle");
    Pass(0.5f);
    ASSERT_FALSE(Riding());
    EXPECT_FALSE(car.EngineStarted());
    // Measured in the car's own frame, so the result holds whichever way the car has turned during
    // the drive. Negative x is the left side; the exit must lie over 0.8 m left of the seat and
    // within half a metre of it lengthwise.
    const Vec3 beside = car.Object().ToLocal(PlayerPosition::Instance->position()) - car.seats[0]->LocalPosition();
    EXPECT_LT(beside.x, -0.8f);
    EXPECT_LT(std::abs(beside.z), 0.5f);
    EXPECT_NO_THROW(GetIn(car)) << "a car that one has left cannot be entered again";
    EXPECT_TRUE(Riding());
    car.SetFuel(0);
    fingers.Hold("Gas", 1.5f);
    EXPECT_TRUE(ObjectivesUI::Instance->NotificationVisible()) << "the gas does nothing, and he does not know why";
}

TEST_F(RidingTest, WhoGetsInIndoorsSeesTheCityAgain) {
    // Puts him inside an interior without walking through a door. Getting into the car has to
    // clear that state by itself.
    PlayerController::Instance->SetPlayerInterior(
        &SceneObject::New("Garage").Add<InteriorConfig>([](InteriorConfig &garage) { garage.interiorId = 100; }));
    GetIn(Park(vehicle::Hatchback, {0, 3.05f, 8}));
    ASSERT_TRUE(Riding());
    EXPECT_FALSE(player::Inside()) << "he drives through a hidden city";
}

TEST_F(RidingTest, SetsOffAsFastOnASlowPhone) {
    // Zero means not measured yet. The first round, at 60 frames a second, fills it in and so
    // compares with itself; the round at 15 frames must come within 5% of that distance.
    float way = 0;
    for (const float frame : {1 / 60.0f, 1 / 15.0f}) {
        VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, 8});
        GetIn(car);
        Pass(1);
        const Vec3 from = car.Position();
        // Press and Release stand around App::Advance so that the test can choose the frame length
        // while the pedal is down.
        fingers.Press("Gas", 1);
        App::Advance(2, frame);
        if (way == 0) way = Distance(from, car.Position());
        EXPECT_NEAR(Distance(from, car.Position()), way, way * 0.05f);
        fingers.Release(1);
        fingers.Hold("Brake", 1.5f);
        Pass(1);
        fingers.Tap("Leave vehicle");
        Pass(0.5f);
        // Frees the parking place, since the next round parks another car on the same spot.
        car.SetVehiclePosition({50, 4, 0});
    }
}

TEST_F(RidingTest, AThumbRollsFromKeyToKey) {
    GetIn(Park(vehicle::Hatchback, {0, 3.05f, 8}));
    // A reference to the live input, so every read below sees the current steering: negative is
    // left, positive is right.
    const CAR_Input &keys = *PlayerController::Instance->car_Input;
    fingers.Press("Steer left", 1);
    EXPECT_LT(keys.steer, 0);
    // The same finger slides across without being lifted. The left key has to let go and the right
    // one take over, although no new touch begins on it.
    Input::FingerMove(1, *PlaceToTouch(keys.steerRight->Object()));
    Pass(0.1f);
    EXPECT_GT(keys.steer, 0);
    fingers.Release(1);
    EXPECT_EQ(keys.steer, 0);
}

TEST_F(RidingTest, GetsOutWhereNothingStandsInTheWay) {
    VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, 8});
    Pass(0.5f);
    Vec3 place = Zero, angles = Zero;
    // Returns the number of the chosen exit and writes its pose into place and angles. The last
    // argument rules one exit out; -1 rules out none.
    const auto leave = [&](int seat, int excluded) { return car.GetExitPosition(seat, place, angles, excluded); };
    EXPECT_EQ(leave(0, -1), 0);
    // This wall covers x from -1.5 to -1.3 along the left side, so exit 0 is blocked and exit 1,
    // on the right, is chosen. With 1 ruled out as well, the answer is 3.
    Wall({-1.4f, 4, 8}, {0.2f, 3, 8});
    EXPECT_EQ(leave(0, -1), 1);
    EXPECT_GT(place.x, 0.8f);
    EXPECT_EQ(leave(0, 1), 3);
    // With both sides walled up the number is 0 again, but it now stands for a place one metre
    // above the seat. The number alone therefore doesn't tell a caller where he ends up.
    Wall({1.4f, 4, 8}, {0.2f, 3, 8});
    EXPECT_EQ(leave(0, -1), 0);
    EXPECT_NEAR(place.y, car.seats[0]->Position().y + 1, 0.1f) << "over the roof";
}

TEST_F(RidingTest, GetsOutOntoTheKerb) {
    VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, 8});
    GetIn(car);
    // It spans x from -5.2 to -1.2, so it lies where the left-hand exit would put him, and its top
    // is at 3.25.
    Wall({-3.2f, 2.65f, 8}, {4, 1.2f, 12}); // a quarter of a metre high
    Pass(0.2f);
    fingers.Tap("Leave vehicle");
    // Looks at each of 60 frames instead of the last one, so that a short dip below the surface is
    // caught too. Once he is out, his feet may be at most 5 cm below the kerb's top: 3.25 against
    // 3.2.
    for (int i = 0; i < 60; i++) {
        PassFrame();
        const float feet = PlayerPosition::Instance->GetPlayerPosition(true).y;
        ASSERT_TRUE(Riding() || feet > 3.2f) << "falls through the street, at " << feet;
    }
    EXPECT_FALSE(Riding());
}

TEST_F(RidingTest, GetsOutOfACarThatSinks) {
    VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, 8});
    GetIn(car);
    Environment::Get().waterLevel = 0;
    // Speed is 12 in both rounds, so depth alone makes the difference: on the street the button is
    // hidden at that speed, while 4 m under water it has to appear.
    for (const float height : {3.05f, -4.0f}) {
        car.SetVehiclePosition({0, height, 8});
        car.Get<Body>()->SetVelocity({0, 0, 12});
        Pass(0.2f);
        EXPECT_EQ(fingers.Shows("Leave vehicle"), height < 0) << car.GetSpeed();
    }
    fingers.Tap("Leave vehicle");
    EXPECT_FALSE(Riding());
}

TEST_F(RidingTest, TheSeaStopsWhoDrivesDownABeach) {
    constexpr float Sea = 40; // metres: above the plain
    PlayerController::Instance->playerCharacterInfo->health->currentHealth = 100;
    const Quat beach = FromAngles(5, 0, 0);
    SceneObject &sand = SceneObject::New("Beach");
    // The top face of the box passes through this point, so the beach meets the sea at z = 40 and
    // falls by about 9 cm per metre beyond it.
    sand.SetPose({0, Sea, 40}, beach);
    sand.Add<BoxCollider>().Set({0, -0.5f, 0}, {40, 1, 300});
    for (const int model : {vehicle::MidEngined, vehicle::SwatTruck, vehicle::Motorcycle}) {
        SCOPED_TRACE(model);
        VehicleInfo &car = Park(model, {0, 3.05f, 8});
        GetIn(car);
        // The parking place lies almost 37 m below this sea. The water therefore rises after he
        // has got in, and the car is lifted onto the beach before any time passes.
        Environment::Get().waterLevel = Sea;
        // Starts 30 m up the slope, about 2.6 m above the water, tilted to match the sand.
        car.SetVehiclePosition(sand.ToWorld({0, 0.05f, -30}), ToAngles(beach));
        fingers.Hold("Gas", 12);
        const float out = car.Position().z - sand.Position().z;
        // On a slope of 5 degrees, 3 m out means roughly 0.26 m of water and 16 m means 1.4 m. The
        // vehicle must wade in a little and then be held, even with the gas down for 12 seconds.
        EXPECT_GT(out, 3);
        EXPECT_LT(out, 16);
        EXPECT_GT(car.seats[0]->Position().y, Sea - 1) << "he drowns";
        // Being held by the sea must not trap him: reverse has to bring the vehicle back by more
        // than 2 m.
        fingers.Hold("Brake", 4);
        EXPECT_LT(car.Position().z - sand.Position().z, out - 2) << "backs out";
        fingers.Tap("Leave vehicle");
        Pass(0.5f);
        // The sea has to go before the player is put back on the plain, which would otherwise be
        // deep under water in the next round.
        Environment::Get().waterLevel = -10000;
        car.SetVehiclePosition({150, 4, 0});
        Place({0, 4, 4});
    }
}

TEST_F(RidingTest, WhoBacksIsLedRoundHisCarOutsideOfWalls) {
    VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, 30});
    GetIn(car);
    // The inner faces are at x = -2.8 and 2.8, the same limit that the camera is held to below.
    for (const float side : {-3.0f, 3.0f})
        Wall({side, 6, 15}, {0.4f, 8, 60});
    Pass(2);
    const SceneObject &eye = PlayerController::Instance->GetCurrentPlayerCamera()->Object();
    // The car stands still, so holding the brake drives it backwards and the camera has to swing
    // round to the other end.
    fingers.Press("Brake", 1);
    for (int frame = 0; frame < 120; ++frame) {
        const Vec3 before = eye.ForwardAxis();
        PassFrame();
        // Bounds the turn of a single frame, so a camera that jumps to the far side fails even if
        // it ends up in the right place.
        EXPECT_LT(Angle(before, eye.ForwardAxis()), 12) << "after " << frame;
        EXPECT_LT(std::abs(eye.Position().x), 2.8f);
    }
    fingers.Release(1);
    // A dot product below -0.8 means the view is within about 37 degrees of straight backwards.
    EXPECT_LT(glm::dot(eye.ForwardAxis(), car.ForwardAxis()), -0.8f) << "he sees where he goes";
}

TEST_F(RidingTest, ASwipeTurnsTheViewAlikeWhetherFramesAreEvenOrNot) {
    for (const int model : {vehicle::Hatchback, vehicle::Helicopter}) {
        GetIn(Park(model, {0, 3.05f, 8}));
        Pass(2);
        const SceneObject &eye = PlayerController::Instance->GetCurrentPlayerCamera()->Object();
        const Vec2 screen(App::ScreenWidth(), App::ScreenHeight());
        // This second finger stays down through all the swipes; it must neither add to the turn
        // nor take it over.
        Input::FingerDown(4, screen * Vec2(0.6f, 0.5f)); // rests there, too
        float wanted = 0;
        // Pairs of frame length and one extra long frame. The swipe itself is the same each time,
        // a tenth of the screen's width in 0.3 s, so the turn should be the same too.
        for (auto [frame, hitch] :
            {std::pair{1 / 50.0f, 0.0f}, {1 / 30.0f, 0.0f}, {1 / 144.0f, 0.0f}, {1 / 15.0f, 0.0f}, {1 / 60.0f, 0.2f}}) {
            const float before = YawOf(eye.Rotation());
            Swipe(3, screen * Vec2(0.6f, 0.7f), {screen.x * 0.1f, 0}, 0.3f, frame, hitch);
            // Gives the view time to come to rest, as the yaw read next also decides where the
            // following swipe starts.
            Pass(3);
            // The signed shortest difference, so passing 360 does no harm: from 350 to 15 degrees
            // counts as 25.
            const float turned = DeltaAngle(before, YawOf(eye.Rotation()));
            if (wanted == 0) wanted = turned;
            EXPECT_GT(turned, 10) << model;
            EXPECT_NEAR(turned, wanted, 0.5f) << model << ", frames of " << frame << " s, one of " << hitch;
        }
        Input::FingerUp(4);
        fingers.Tap(model == vehicle::Hatchback ? "Leave vehicle" : "Leave helicopter");
        Pass(1);
    }
}

TEST_F(RidingTest, OnlyAHardBlowThrowsHimOffHisMotorcycle) {
    PlayerController::Instance->playerCharacterInfo->health->currentHealth = 100;
    VehicleInfo &bike = Park(vehicle::Motorcycle, {0, 3.05f, 8});
    GetIn(bike);
    ASSERT_TRUE(Riding());
    // The near face is at z = 30, ten metres in front of where the bike is set down in each round.
    Wall({0, 5, 30.5f}, {20, 6, 1});
    // Rising order matters: he stays on at 8, 12 and 16 and is thrown off at 30, and nothing puts
    // him back on the bike afterwards. The limit is pinned down no closer than between 16 and 30.
    for (const float speed : {8.0f, 12.0f, 16.0f, 30.0f}) {
        SCOPED_TRACE(speed);
        bike.SetVehiclePosition({0, 3.05f, 20}, Zero);
        bike.carController->m_Rigidbody->SetVelocity(Forward * speed);
        Pass(1);
        EXPECT_EQ(Riding(), speed < 22);
    }
    EXPECT_FALSE(bike.EngineStarted());
}

TEST_F(RidingTest, AVehicleWaitsWhereThePlayerLeftItUntilHeDies) {
    VehicleStreamer &streamer = *VehicleStreamer::Instance;
    VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, 8});
    // Moves the car away from its parking place and changes its fuel and colour, so that a freshly
    // set up car couldn't pass for this one.
    car.SetVehiclePosition({40, 3.05f, 8}, {0, 90, 0});
    car.SetFuel(33);
    car.SetColor(4);
    Pass(1);
    // 210 m from the car, far enough for it to be switched off. The next place is about 16 m from
    // it and must bring it back just as he left it.
    Place({-170, 4, 8});
    Pass(0.5f);
    EXPECT_FALSE(car.Object().IsActive());
    Place({30, 4, 20});
    Pass(0.5f);
    ASSERT_TRUE(car.Object().IsActive());
    EXPECT_NEAR(car.Position().x, 40, 0.1f);
    EXPECT_FLOAT_EQ(car.GetFuel(), 33);
    EXPECT_EQ(car.currentColor, 4);
    EXPECT_TRUE(car.carController->m_WheelEffects[0]->skidParticles->Alive().empty())
        << "no smoke from wheels that stand";

    streamer.PauseVehicleStreaming();
    // Unlike unloading by distance, this forgets where he left the car: it returns from x = 40 to
    // the parking place at x = 0.
    streamer.UnstreamAllVehicles();
    EXPECT_FALSE(car.Object().IsActive());
    EXPECT_NEAR(car.Position().x, 0, 0.01f);
}

TEST_F(RidingTest, BorrowedVehiclesGoBackToTheirPools) {
    VehicleStreamer &streamer = *VehicleStreamer::Instance;
    for (bool cache : {true, false}) {
        // The last argument decides which pool the vehicle goes to when it is unloaded:
        // cachedVehicles for true, trashedVehicles for false.
        VehicleInfo *car = streamer.SpawnVehicle(vehicle::Hatchback, {20, 3.05f, 0}, 0, false, true, cache);
        Pass(0.2f);
        streamer.ForceUnstream(streamer.LoadedVehiclesCount() - 1);
        Pass(0.2f);
        EXPECT_EQ(streamer.LoadedVehiclesCount(), 0);
        EXPECT_EQ((cache ? streamer.cachedVehicles : streamer.trashedVehicles).size(), 1u);
        EXPECT_EQ(streamer.SpawnVehicle(vehicle::Hatchback, {20, 3.05f, 0}, 0, false, true, cache), car)
            << "the same one is used again";
        // Gives the vehicle back so that the next round starts with nothing loaded, which the
        // index and the counts above depend on.
        streamer.ForceUnstream(0);
        Pass(0.2f);
    }
    // Numbers without a vehicle give a null pointer, whichever pool is asked for.
    EXPECT_EQ(streamer.SpawnVehicle(0, Zero, 0, false, true, false), nullptr);
    EXPECT_EQ(streamer.SpawnVehicle(55, Zero, 0, false, true, true), nullptr);
    // Here the fifth argument is false, unlike in the calls above, and the place is far out; a
    // moment later nothing may have been loaded.
    streamer.SpawnVehicle(vehicle::Hatchback, {390, 3.05f, 0}, 0, false, false, true);
    Pass(0.2f);
    EXPECT_EQ(streamer.LoadedVehiclesCount(), 0) << "the player went away before it came";
}

TEST_F(RidingTest, ADesertedPatrolComesBackOnceNobodySeesIt) {
    VehicleStreamer &streamer = *VehicleStreamer::Instance;
    // Asks for a patrol at the same place every time and returns what came, which may be null. The
    // number is either a model or a VehicleType.
    const auto call = [&](int kindOrModel) {
        VehicleInfo *patrol = streamer.SpawnVehicle(kindOrModel, {0, 3.05f, 12}, 0, false, true, true);
        Pass(0.2f);
        return patrol;
    };
    constexpr int AnyPatrol = static_cast<int>(VehicleType::PoliceCar);
    VehicleInfo &patrol = *call(vehicle::PoliceSaloon);
    call(AnyPatrol);
    EXPECT_EQ(call(AnyPatrol), nullptr) << "it stands before him";
    // Turned by 180 degrees he has the patrol at z = 12 behind him, and the same request now hands
    // out that very vehicle again.
    Place({0, 4, 0}, 180);
    call(AnyPatrol);
    EXPECT_EQ(call(AnyPatrol), &patrol);
    GetIn(patrol);
    fingers.Tap("Leave vehicle");
    // The same pose as before, so the one difference is that he has driven this patrol, and that
    // is enough to keep it from being taken away.
    Place({0, 4, 0}, 180);
    call(AnyPatrol);
    EXPECT_EQ(call(AnyPatrol), nullptr) << "he may come back to it";
}

TEST_F(RidingTest, GaragesGiveBackWhatCanBeRead) {
    struct Case {
        const char *stored;
        int vehicles;
    };
    // A record is seven numbers, each followed by a comma, and the sixth comes back as the colour.
    // Ten numbers therefore give one vehicle, and the three left over are dropped. An unknown
    // model is skipped without losing the record after it, while a word, nan or a number too large
    // for an int costs its own record.
    for (const Case &one :
        {Case{"", 0}, {"0,", 0}, {"102,1.5,3,4,90,2,55.5,", 1}, {"102,1,3,4,90,2,55,123,1,3,9,0,1,20,", 2},
            {"102,1,3,4,90,2,55,123,1,3,", 1}, {"99,1,3,4,90,2,55,102,1,3,4,90,2,55,", 1}, {"102,1,3,wall,90,2,55,", 0},
            {"102,nan,3,4,90,2,55,", 0}, {"1e30,1,3,4,90,2,55,", 0}}) {
        SCOPED_TRACE(one.stored);
        Settings::SetText("garage0", one.stored);
        // The text has to be stored before the scene loads, since loading is what brings the
        // garage's vehicles back. The streamer is looked up afterwards for the same reason.
        Scenes::Load("Street");
        PassFrame();
        const VehicleStreamer &streamer = *VehicleStreamer::Instance;
        EXPECT_EQ(streamer.LoadedVehiclesCount(), one.vehicles);
        for (const auto &entry : streamer.spawnedVehicles) {
            EXPECT_TRUE(entry->vehicleInfo->savedInGarage);
            if (entry->vehicleInfo->modelId == vehicle::Hatchback)
                EXPECT_EQ(entry->vehicleInfo->currentColor, 2) << "it was painted anew";
        }
    }
}

TEST_F(RidingTest, TheHelicopterHoversWithoutHandsAndObeysItsBorders) {
    VehicleInfo &machine = Park(vehicle::Helicopter, {0, 3.05f, 8});
    HeliController &heli = *machine.heliController;
    GetIn(machine);
    ASSERT_TRUE(Riding());
    fingers.Hold("Helicopter stick", 1, {0, 1});
    EXPECT_NEAR(heli.bodyTilt.y, 0, 0.01f) << "on the ground it ignores the stick";
    fingers.Hold("Ascend", 7);
    // Lets the climb die down before the height is taken as the reference for hovering.
    Pass(5);
    const float height = machine.Position().y;
    EXPECT_GT(height, 15);
    Pass(5);
    EXPECT_LT(std::abs(machine.Position().y - height), 2.5f);

    const float heading = machine.Object().Angles().y;
    fingers.Hold("Helicopter stick", 3, {1, 0});
    // The difference lies between -180 and 180, so crossing north is harmless, and a machine that
    // spun past half a turn would show up as negative and fail.
    EXPECT_GT(DeltaAngle(heading, machine.Object().Angles().y), 80) << "a quarter turn";
    EXPECT_LT(DeltaAngle(heading, machine.Object().Angles().y), 130);
    Pass(1.5f);
    EXPECT_LT(Length(machine.Get<Body>()->AngularVelocity()), 5) << "and stops with the stick";
    // Undoes the turn, because the next check measures forward flight along the world's z axis.
    machine.Object().SetRotation(NoRotation);

    const float from = machine.Position().z;
    fingers.Hold("Helicopter stick", 4, {0, 1});
    EXPECT_GT(machine.Position().z, from + 15);
    // Beyond the border the signal is lost, and from then on the engine loses force even while
    // Ascend is held.
    machine.SetVehiclePosition({671, 60, 0});
    Pass(0.1f);
    EXPECT_TRUE(heli.radarSignalLost);
    const float power = heli.EngineForce;
    fingers.Hold("Ascend", 2);
    EXPECT_LT(heli.EngineForce, power);

    machine.SetVehiclePosition({0, 3.05f, 8});
    Pass(2);
    Input::KeyDown("F");
    Pass(0.1f);
    Input::KeyUp("F");
    Pass(0.5f);
    EXPECT_FALSE(Riding()) << "F leads out of cars only";
}

TEST_F(RidingTest, ThePumpFillsTheTankAndAsksForTheMoney) {
    PlayerController::Instance->playerCharacterInfo->health->currentHealth = 100;
    struct Case {
        int model;
        Team team;
        bool electric, fast;
        float filled; // percent, in ten seconds after the pause
        bool billed;
    };
    // Per second this is about 3.3% for petrol, 0.8% for electricity and twice that at a fast
    // charger. An electric pump gives a petrol car nothing, and of these cases just the robber
    // with petrol gets a bill.
    for (const Case &one : {Case{vehicle::Hatchback, Team::Robbers, false, false, 33.3f, true},
             {vehicle::Hatchback, Team::Cops, false, false, 33.3f, false},
             {vehicle::ElectricCar, Team::Robbers, true, false, 8.3f, false},
             {vehicle::ElectricCar, Team::Robbers, true, true, 16.7f, false},
             {vehicle::Hatchback, Team::Robbers, true, false, 0, false}}) {
        SCOPED_TRACE(fmt::format("{} {} {}", one.model, static_cast<int>(one.team), one.filled));
        GameManager::Instance->playerTeam = one.team;
        PlayerData::Instance->SetPlayerMoney(1000);
        SceneObject &pump = SceneObject::New("Pump");
        pump.SetPosition({0, 3, 30});
        pump.SetLayer(layer::Trigger);
        pump.Add<BoxCollider>([](BoxCollider &box) {
            box.SetTrigger(true);
            box.SetSize({4, 4, 6});
        });
        FuelStation &station = pump.Add<FuelStation>(
            [&](FuelStation &made) { made.electric = one.electric, made.supercharger = one.fast; });
        // Parked outside the trigger, which reaches from z = 27 to 33, so that filling can't begin
        // before the car is moved in.
        VehicleInfo &car = Park(one.model, {0, 3.05f, 8});
        GetIn(car);
        ASSERT_TRUE(Riding());
        car.SetVehiclePosition({0, 3.05f, 30}, Zero);
        Pass(2);
        // Set after the two seconds of pause, so that the ten seconds that follow start from a
        // known level: 20 becomes 53.3 with petrol.
        car.SetFuel(20);
        Pass(10);
        EXPECT_NEAR(car.GetFuel(), 20 + one.filled, 3);
        if (one.billed) {
            // He may pay on foot or after getting back in, and both must settle the bill so that
            // the pump serves him again. The 12 seconds are the pause of 2 plus 10 of filling.
            for (const bool paysOutside : {true, false}) {
                fingers.Tap("Leave vehicle");
                Pass(0.5f);
                if (paysOutside) fingers.Tap("Confirm");
                GetIn(car);
                if (!paysOutside) fingers.Tap("Confirm");
                PlayerData::Instance->SetPlayerMoney(1000);
                car.SetFuel(20);
                Pass(12);
                EXPECT_NEAR(car.GetFuel(), 20 + one.filled, 3) << "he is served only once";
            }
            // One percent short of full, so the tank fills up within the second and the pump asks
            // for money without his getting out. Some 34.3% for about 68 makes roughly 2 per
            // percent.
            car.SetFuel(99);
            Pass(1);
            ASSERT_TRUE(station.awaitingPayment);
            const int owed = static_cast<int>(station.amountDue);
            EXPECT_NEAR(owed, 68, 3) << "a third of a tank, and the last percent";
            // Hiding the dialog from elsewhere must not cancel the debt: a frame later Confirm has
            // to be there to tap again.
            DialogsUI::Instance->HideSmallDialog(); // as the shop does when it closes
            PassFrame();
            fingers.Tap("Confirm");
            EXPECT_EQ(PlayerData::Instance->GetPlayerMoney(), 1000 - owed);
            EXPECT_EQ(station.amountDue, 0) << "the next one pays for him";
        }
        fingers.Tap("Leave vehicle");
        Pass(0.5f);
        EXPECT_FALSE(station.awaitingPayment);
        // The next pump is created at the same spot, so this one has to be gone or two would serve
        // one car.
        pump.Destroy();
        car.Object().Destroy();
        Pass(0.1f);
    }
}

TEST_F(RidingTest, TwoFuelCansCanBeCarriedAndCopsPayNothing) {
    SceneObject &shop = SceneObject::New("Shop");
    shop.SetPosition({0, 4, 20});
    shop.SetLayer(layer::Trigger);
    shop.Add<BoxCollider>([](BoxCollider &box) {
        box.SetTrigger(true);
        box.SetSize({4, 4, 4});
    });
    FloatingFuelShopArea &area = shop.Add<FloatingFuelShopArea>();
    area.floatingLocation = shop.AddChild("Price", {0, 0, 4});
    for (const auto &[team, price] : {std::pair{Team::Robbers, 100}, {Team::Cops, 0}}) {
        GameManager::Instance->playerTeam = team;
        PlayerData::Instance->SetPlayerMoney(1000);
        FP_WeaponList::Instance->SetFuel(0);
        Place({0, 4, 20});
        EXPECT_TRUE(area.buttonShown);
        // The count expected after each press. The third press finds two cans already carried and
        // must change nothing, so a robber ends with 800 and not 700.
        for (int cans : {1, 2, 2}) {
            area.OnBuyPressed();
            EXPECT_EQ(FP_WeaponList::Instance->HaveFuel(), cans);
            EXPECT_EQ(PlayerData::Instance->GetPlayerMoney(), 1000 - cans * price);
        }
        Place({0, 4, 0});
        EXPECT_FALSE(area.buttonShown);
    }
    // The loop above ended with the cops, who pay nothing, so a refusal for lack of money needs
    // the robbers back.
    GameManager::Instance->playerTeam = Team::Robbers;
    FP_WeaponList::Instance->SetFuel(0);
    Place({0, 4, 20});
    for (int money : {99, 100}) { // the button still works after a refusal
        PlayerData::Instance->SetPlayerMoney(money);
        fingers.Tap("Buy fuel can");
        // Integer division gives the expected count: 99 buys none, 100 buys one.
        EXPECT_EQ(FP_WeaponList::Instance->HaveFuel(), money / 100);
        if (money < 100) fingers.Tap("Ok");
    }
}
