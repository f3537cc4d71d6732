/*
 * Plays longer stretches of the whole game: riding and falling off a motorcycle, changing between
 * menu and city, and drowning. The tests enter the city first and then drive the game through its
 * singletons, advancing time in steps and measuring places, health or the number of objects in
 * between. Tests that need free room build it or go high above the city, where nothing disturbs
 * the measurement.
 */
#include "content/whole_game.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/vehicles.h"
#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "menu/loading_screen.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "ui/death_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "world/sky_manager.h"

using namespace game;

namespace {

class GameTest : public WholeGame {
protected:
    // Counts the object itself and everything below it, so a leaf gives 1.
    static int CountBelow(const SceneObject &object) {
        int count = 1;
        for (const SceneObject *child : object.Children())
            count += CountBelow(*child);
        return count;
    }
    // Objects that outlive a change of scene have to be added to those of the loaded scenes, or
    // something left behind among them would go unnoticed.
    static int CountObjects() {
        int count = 0;
        for (const SceneObject *root : Scenes::Surviving().Roots())
            count += CountBelow(*root);
        for (const Scene *scene : Scenes::All())
            for (const SceneObject *root : scene->Roots())
                count += CountBelow(*root);
        return count;
    }
};

}

TEST_F(GameTest, TheRidersBodyStaysOnHisMotorcycle) {
    constexpr float Speed = 12;
    ToCity(Team::Robbers);
    PlayerController &player = *PlayerController::Instance;
    const Vec3 sky = PlayerPosition::Instance->position() + Up * 60.0f; // nothing there turns him aside
    // A coarse and a fine frame time, since a rider who is moved at another moment than his
    // machine lags by a distance that depends on the frame.
    for (const float frame : {1.0f / 30, 1.0f / 144}) {
        SCOPED_TRACE(frame);
        VehicleInfo &bike = *VehicleStreamer::Instance->SpawnVehicle(vehicle::Motorcycle, sky, 0, true, true, false);
        player.PutPlayerInVehicle(&bike.Object(), 0);
        App::Advance(0.5f, frame);
        ASSERT_TRUE(player.current3RDCharacter);
        Body &body = *bike.Get<Body>();
        // Without gravity and with its rotation frozen the machine flies straight and level, so a
        // change of the distance comes from the rider.
        body.SetGravity(false);
        body.FreezeRotation(true, true, true);
        const float saddle = Distance(player.current3RDCharacter->Position(), bike.Position());
        EXPECT_LT(saddle, 2);
        // Twenty steps of 0.5 s at 12 m/s make 120 m. The velocity is set afresh in each step, so
        // that nothing slows the ride down.
        for (float time = 0; time < 10; time += 0.5f) {
            body.SetVelocity(Forward * Speed);
            App::Advance(0.5f, frame);
            ASSERT_NEAR(Distance(player.current3RDCharacter->Position(), bike.Position()), saddle, 0.5f)
                << "after " << time << " s";
            ASSERT_NEAR(ShownApart(player.current3RDCharacter->Object(), bike.Object()), saddle, 0.05f);
        }
        // He gets off before the next round spawns another machine for him.
        player.ExitVehicle();
        App::Advance(0.2f, frame);
    }
}

TEST_F(GameTest, TheNearestCarHasSeatsForTheCrewWhereverARobberBegins) {
    ToCity(Team::Robbers);
    const std::vector<VehicleInfo *> vehicles = Scenes::Main().All<VehicleInfo>();
    for (const Ref<SceneObject> &spawn : GameManager::Instance->robberSpawns) {
        // Vehicles that don't count get a distance of 1e9, so one of them is the nearest only if
        // there are no others. The list of vehicles must not be empty, as the result of the search
        // is dereferenced.
        const auto far = [&](const VehicleInfo *one) { // they come and go with the player
            return one->IsPoliceVehicle() || one->trafficVehicle || one->vehicleType == VehicleType::CivMoto
                       ? 1e9f
                       : Distance(one->Position(), spawn->Position());
        };
        const VehicleInfo &nearest = **std::ranges::min_element(vehicles, {}, far);
        EXPECT_GE(nearest.seats.size(), 3u) << nearest.modelId << ", " << far(&nearest) << " m away";
    }
}

TEST_F(GameTest, TwentyChangesBetweenMenuAndCityLeaveNothingBehind) {
    int first = 0;
    for (int i = 0; i < 10; i++) {
        ToCity(i % 2 == 0 ? Team::Robbers : Team::Cops);
        ToMenu();
        Pass(1); // pieces of the city that were still on their way come and go
        EXPECT_EQ(Scenes::All().size(), 1u);
        // The mark is taken after the first return and not before the first departure, so that
        // what the first visit creates for good is not held against the later ones.
        if (i == 0) first = CountObjects();
        EXPECT_EQ(CountObjects(), first) << "after change " << 2 * i + 2;
    }
    // Ten returns in the loop and the one load of the menu before it.
    EXPECT_EQ(GameController::Instance->mainMenuLoadedTimes, 11);
}

TEST_F(GameTest, ARiderFliesOverTheHandlebar) {
    ToCity(Team::Robbers);
    Pass(1);
    PlayerController &player = *PlayerController::Instance;
    const Vec3 place = Flat(PlayerPosition::Instance->position()) + Up * 80.0f; // above the roofs
    const auto build = [](Vec3 centre, Vec3 size) {
        SceneObject::New("Test track").Add<BoxCollider>().Set(centre, size);
    };
    // The slab is 1 m thick and its centre 0.5 m below the place, so its top is level with the
    // wheels' start. It reaches 80 m ahead.
    build(place - Up * 0.5f, {60, 1, 160});
    // The bar stands from 19.5 to 20.5 m ahead. At 25 m/s the machine is there in about 0.8 s, and
    // the rest of the 2.5 s is for the flight.
    build(place + Vec3(0, 0.4f, 20), {40, 0.8f, 1}); // low enough to land behind it
    VehicleInfo &bike = *VehicleStreamer::Instance->SpawnVehicle(vehicle::Motorcycle, place, 0, true, true, false);
    player.PutPlayerInVehicle(&bike.Object(), 0);
    Pass(1);
    bike.Get<Body>()->SetVelocity(Forward * 25.0f);
    Pass(2.5f);
    EXPECT_NE(player.playerState, PlayerState::InVehicle);
    EXPECT_LT(bike.Position().z, place.z + 20);
    EXPECT_GT(player.current3RDCharacter->Position().z, place.z + 24);
}

TEST_F(GameTest, WhoIsTooDeepInTheSeaDrownsAndComesBack) {
    ToCity(Team::Robbers);
    GameManager &manager = *GameManager::Instance;
    CharacterHealth &health = *manager.playerCharacterInfo->health;
    // Asked before he drowns, as the mark for the place where he must come back.
    const Vec3 next = manager.GetNextPlayerSpawn();
    // He is put back to the same depth again and again, so that swimming or drifting can't save
    // him.
    const auto sink = [&] { manager.playerPosition->SetPlayerPosition({-560, -3, 0}, Zero, false, false); };

    // The time of the last check lies ahead of the clock here, which keeps the water harmless
    // until then.
    const float safe = manager.lastHazardCheckTime + 0.15f - Time::Now(); // ten seconds from the spawn
    EXPECT_GT(safe, 7);
    // The last step is cut to fit: for 9.2 s there are eighteen of 0.5 s and one of 0.2 s, so the
    // wait ends just before the first loss.
    for (float passed = 0; passed < safe; passed += 0.5f) {
        sink();
        Pass(std::min(0.5f, safe - passed));
    }
    EXPECT_EQ(health.GetHealth(), 100);
    sink();
    Pass(0.25f);
    EXPECT_NEAR(health.GetHealth(), 80, 1) << "a point may have healed";
    // From about 80, four losses of 20 could leave a healed point or two; the fifth makes sure.
    for (int i = 0; i < 5; i++) {
        sink();
        Pass(0.21f);
    }
    EXPECT_EQ(health.GetArmour(), 100) << "a vest does not help against water";
    EXPECT_FALSE(manager.playerCharacterInfo->IsAlive());
    EXPECT_TRUE(DeathUI::Instance->DeathScreenVisible());

    for (int i = 0; i < 600 && !GameController::Instance->loading->IsShown(); i++)
        PassFrame();
    const float hour = SkyManager::Instance->GetTime();
    EXPECT_LT(hour - std::floor(hour), 0.01f) << "he comes back at a whole hour";
    Arrive("CityMainScene");
    EXPECT_TRUE(manager.playerCharacterInfo->IsAlive());
    EXPECT_LT(Distance(manager.playerPosition->position(), next), 3);
}
