/*
 * Plays the cops' business defence missions in the whole running game, from the call to the win,
 * the loss or a forced end. The fixture starts singleplayer as a cop, finds a mission by its
 * business number and sets out on it with the same messages that the tests send by hand. Missions,
 * player, traffic, map and win screen are shared instances, so the tests wait for states to come
 * about and compare with values read beforehand. A mission that runs blocks the others, which is
 * why a loop over businesses has to end each one.
 */
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/scenes/game_scene.h"
#include "content/tour/tour.h"
#include "content/whole_game.h"
#include "core/businesses.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/ui.h"
#include "heists/business_defence.h"
#include "heists/heist_icon.h"
#include "heists/heists_manager.h"
#include "menu/loading_screen.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/traffic_manager.h"
#include "ui/map_ui_manager.h"
#include "ui/stats_ui.h"
#include "ui/win_screen_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/character_weapons.h"

using namespace game;

/// A cop in the whole game.
class Defence : public WholeGame {
protected:
    Defence() {
        GameController::Instance->LoadSingleplayer(Number(Team::Cops));
        // The manager doesn't exist until its scene has loaded, so it is tested for before it is
        // asked.
        WaitUntil([] { return GameManager::Instance && GameManager::Instance->playerReady(); });
        Pass(1);
    }
    static BusinessDefence &Mission(int business) {
        return HeistsManager::Instance->heists.at(static_cast<std::size_t>(business)).copHeist->Need<BusinessDefence>();
    }
    // Returns nothing because ASSERT_EQ needs a void function. A failure there leaves only this
    // helper, and the calling test runs on.
    static void SetOut(BusinessDefence &mission) {
        mission.Object().Send("StartHeist");
        WaitUntil([&] { return mission.heistStep == BusinessDefence::DialogShown; });
        mission.Object().Send("StartPressed");
        ASSERT_EQ(mission.heistStep, BusinessDefence::OnDuty);
    }
};

TEST_F(Defence, IsWonOnceWhenTheOthersWereFasterAndCanBeCalledAgain) {
    BusinessDefence &mission = Mission(business::WatchShop);
    // Read before the first call, since the win adds to the money and the mission takes the police
    // cars off the streets while it runs.
    const int money = PlayerData::Instance->GetPlayerMoney(), police = TrafficManager::Instance->MostPoliceCars();
    for (int time = 1; time <= 2; ++time) {
        SetOut(mission);
        EXPECT_FALSE(Mission(business::JewelryStore).heistAvailable) << "one at a time";
        EXPECT_EQ(TrafficManager::Instance->MostPoliceCars(), 0);
        WaitUntil([&] { return mission.robbersAlive == 7; });
        // Goes through a copy, so the loop stays valid if a death changes the mission's own list.
        for (const Ref<AICharacter> &robber : std::vector(mission.robbers))
            robber->OnDeathTriggerOnce(robber->characterInfo.Get());
        EXPECT_EQ(mission.robbersAlive, 0);
        mission.worker->Object().SetPosition(mission.places.workerSpawn[0].position + Right * 2.0f); // pushed aside
        // The player arrives only after the last robber is dead, so the win has to come from
        // arriving and not from a kill.
        PlayerPosition::Instance->SetPlayerPosition(mission.places.centre + Vec3(0, 1, -20), Zero, true, false);
        Pass(1.5f);
        // Each round pays 5000 once: 5000 more after the first and 10000 after the second. A
        // reward given twice would show here.
        EXPECT_EQ(PlayerData::Instance->GetPlayerMoney(), money + 5000 * time);
        EXPECT_TRUE(WinScreenUI::Instance->IsVisible());
        Pass(20);
        WinScreenUI::Instance->Hide();
        EXPECT_TRUE(mission.heistAvailable && Mission(business::JewelryStore).heistAvailable);
        EXPECT_EQ(mission.heistStep, BusinessDefence::Idle);
        EXPECT_LT(Distance(mission.worker->Position(), mission.places.workerSpawn[0].position), 0.5f);
        EXPECT_EQ(TrafficManager::Instance->MostPoliceCars(), police);
        EXPECT_TRUE(Singleplayer::Instance->sendReinforcement) << "no patrol hunts him when he is a robber again";
    }
    EXPECT_EQ(PlayerData::Instance->GetHeistStatus(Number(Team::Cops), business::WatchShop), 2);
    Vec3 began[2];
    for (Vec3 &place : began) {
        // Waits for a patrol before each respawn, so there is one to be cleared away and the count
        // of active patrols is put to the test below.
        WaitUntil([] { return TrafficManager::Instance->activePoliceVehicles > 0; });
        GameManager::Instance->RespawnNow();
        WaitUntil([] { return GameManager::Instance->playerReady(); });
        Pass(1);
        place = player::Place();
    }
    EXPECT_GT(Distance(began[0], began[1]), 40) << "a mission that is over keeps no life at its place";
    const TrafficManager &traffic = *TrafficManager::Instance;
    // Counts the patrols that really exist, to hold against the number that traffic keeps for
    // itself. Vehicles without info are passed over.
    const auto patrols = std::ranges::count_if(VehicleStreamer::Instance->spawnedVehicles, [](const auto &one) {
        return one->vehicleInfo && one->vehicleInfo->trafficVehicle &&
               one->vehicleInfo->vehicleType == VehicleType::PoliceCar;
    });
    EXPECT_EQ(traffic.activePoliceVehicles, patrols) << "patrols that have gone still count: soon no new one comes";
}

TEST_F(Defence, GreatCallsOpenWithATruckThatComesUpItsLane) {
    for (const int business : {business::CentralBank, business::Casino, business::BlueCorp}) {
        SCOPED_TRACE(business);
        BusinessDefence &mission = Mission(business);
        mission.Object().Send("StartHeist");
        WaitUntil([&] { return mission.heistStep == BusinessDefence::SceneShown; });
        const SceneObject &truck = mission.policeCar->Object();
        // Copies the pose, because truck is a reference and will have moved by the time it is
        // compared.
        const Pose from{truck.Position(), truck.Rotation()};
        Pass(3.9f);
        // Turns the path into the truck's own starting frame, where z is ahead and x is sideways.
        // That way one check fits every business, whichever way its lane runs.
        const Vec3 way = Inverse(from.rotation) * (truck.Position() - from.position);
        EXPECT_GT(way.z, 25);
        EXPECT_LT(std::abs(way.x), 2);
        // Only one mission can run at a time, so the next business couldn't be called without
        // this.
        mission.Object().Send("ForceEndHeist");
        Pass(1);
    }
}

TEST_F(Defence, RobbersOfAGasStationAreArmed) {
    BusinessDefence &mission = Mission(business::GasStation);
    SetOut(mission);
    WaitUntil([&] { return mission.robbersAlive == 3; });
    Pass(1);
    for (const Ref<AICharacter> &robber : mission.robbers)
        EXPECT_TRUE(robber->characterInfo->weapons->currentWeapon);
}

TEST_F(Defence, BeginsByItselfAndIsLostWithTheMinute) {
    BusinessDefence &mission = Mission(business::JewelryStore);
    mission.Object().Send("StartHeist");
    WaitUntil([&] { return mission.heistStep == BusinessDefence::DialogShown; });
    // The 75 seconds are 15 for the dialog and 60 for the mission, and the clock runs through
    // both.
    EXPECT_EQ(mission.countdown, 75);
    Pass(15.2f);
    EXPECT_EQ(mission.heistStep, BusinessDefence::OnDuty);
    // Pressing start after the mission began by itself must change nothing, so the clock still
    // shows 60.
    mission.Object().Send("StartPressed");
    EXPECT_EQ(mission.countdown, 60);
    // This makes 73.2 seconds since the dialog, just inside the 75. The next three go past the
    // end.
    Pass(58);
    EXPECT_TRUE(mission.heistRunning);
    Pass(3);
    EXPECT_FALSE(mission.heistRunning);
    EXPECT_TRUE(mission.heistAvailable && mission.robbers.empty());
    const int later = mission.countdown;
    SetOut(mission);
    Pass(3);
    // 75 less 3 seconds is 72. If the countdown of the lost call were still running too, the value
    // would fall faster than that.
    EXPECT_NEAR(mission.countdown, 72, 1) << "no old countdown runs on, from " << later;
    mission.Object().Send("ForceEndHeist");
    EXPECT_EQ(mission.heistStep, BusinessDefence::Idle);
    Pass(40);
    EXPECT_TRUE(ActorsManager::Instance->deleteQueue.empty()) << "the robbers of both calls are never cleared away";
}

TEST_F(Defence, ATeammateGoesOnWithTheClockAndAWinWaitsUntilThePlayerStands) {
    BusinessDefence &mission = Mission(business::WatchShop);
    SetOut(mission);
    WaitUntil([&] { return mission.robbersAlive == 7; });
    // Enough damage to kill, then a pause in which the game reacts to the death.
    const auto kill = [] {
        GameManager::Instance->playerCharacterInfo->health->TakeDamage(500, Zero, nullptr, true);
        Pass(2.5f);
    };
    const auto clock = [] { return StatsUI::Instance->objectiveTimerText->IsEnabled(); };
    EXPECT_TRUE(clock());
    kill();
    // The clock is hidden while the player is dead and comes back once he takes over a teammate,
    // with the mission still running.
    EXPECT_FALSE(clock());
    content::Tour("").Tap("Take control");
    Pass(2);
    EXPECT_TRUE(clock() && player::Lives());

    const Vec3 street = mission.places.centre + Vec3(0, 0.1f, -20);
    PlayerPosition::Instance->SetPlayerPosition(street + Up, Zero, true, false);
    // Brings the living crew to the street as well, so that someone is near to take over after the
    // next death.
    for (const Ref<Player3RDCharacter> &member : SinglePlayerCharacters::Instance->playerCharacters)
        if (member->characterInfo->IsAlive()) member->Object().SetPosition(street + Right * 2.0f);
    // The arrival has to be noted while the player lives. After that the win depends only on the
    // robbers.
    WaitUntil([&] { return mission.playerArrived; });
    kill(); // one of the crew is left
    const int money = PlayerData::Instance->GetPlayerMoney();
    for (const Ref<AICharacter> &robber : std::vector(mission.robbers))
        robber->OnDeathTriggerOnce(robber->characterInfo.Get());
    const WinScreenUI &win = *WinScreenUI::Instance;
    WaitUntil([&] { return win.IsVisible(); });
    EXPECT_GT(PlayerData::Instance->GetPlayerMoney(), money);
    // The money and the screen come at once, but the win camera waits until a living teammate has
    // been taken over.
    EXPECT_FALSE(player::Lives() || win.winScreenCamera->IsEnabled());
    content::Tour("").Tap("Take control"); // nothing lies over the death screen yet
    WaitUntil([&] { return win.winScreenCamera->IsEnabled(); });
    EXPECT_TRUE(player::Lives());
}

TEST_F(Defence, CustomersStandInTheRoomsUntilCopsFightThere) {
    const auto people = [&](int business) {
        int count = 0;
        for (const Ref<AICharacter> &actor : ActorsManager::Instance->staticActors) {
            // The distance is measured on flattened positions, so an actor that has sunk through
            // the floor is still found and fails the height check that follows.
            if (!actor || Distance(Flat(actor->Position()), Flat(Mission(business).places.centre)) > 20) continue;
            EXPECT_NEAR(actor->Position().y, Mission(business).places.centre.y, 0.2f) << "nobody falls";
            // Adds one for an active actor and nothing for a hidden one, though the height of both
            // is checked.
            count += actor->Object().IsActive();
        }
        return count;
    };
    const auto visit = [&](int business) {
        // The spawn has to be set before the respawn that uses it. The player is then moved into
        // the room itself, and the wait gives its people time to appear.
        GameManager::Instance->SetNextSpawn(Mission(business).places.playerSpawn.position, Zero);
        GameManager::Instance->RespawnNow();
        WaitUntil([] { return GameManager::Instance->playerReady(); });
        PlayerPosition::Instance->SetPlayerPosition(Mission(business).places.cameraPos2.position, Zero, true, false);
        Pass(4);
    };
    visit(business::Casino);
    EXPECT_EQ(people(business::Casino), 8) << "seven and the cashier";
    visit(business::WatchShop);
    EXPECT_EQ(people(business::WatchShop), 5);
    EXPECT_LE(people(business::Casino), 1) << "who is not seen is not there";
    SetOut(Mission(business::WatchShop));
    // Of the five people seen before only the clerk is left, and seven robbers have joined him.
    EXPECT_EQ(people(business::WatchShop), 1 + 7) << "the clerk and the robbers";
}

TEST_F(Defence, RobberiesKeepTheirIconsOnTheMap) {
    MapUIManager &map = *MapUIManager::Instance;
    const int alone = map.CreateHeistIcon({10, 0, 10}, MapIconType::sgHeistIcon, nullptr);
    map.DeleteHeistIcon(alone);
    EXPECT_NE(map.CreateHeistIcon(Zero, MapIconType::mpHeistIcon, nullptr), alone) << "online ones are others";
    // A deleted icon's number is given out again, but only to the same type, so the online icon
    // made in between must not have taken it.
    EXPECT_EQ(map.CreateHeistIcon(Zero, MapIconType::sgHeistIcon, nullptr), alone);

    const HeistIconEntry &entry = map.heistIcons.at(static_cast<std::size_t>(alone));
    // Of three stars, none earned shows neither image, some earned shows both, and all earned
    // leaves out the clear one.
    struct {
        int stars;
        bool full, clear;
    } cases[]{{0, false, false}, {1, true, true}, {3, true, false}};
    for (const auto &one : cases) {
        map.UpdateHeistIconInfo(alone, nullptr, 0, "Central Bank", "$10000", 3, one.stars, 1);
        EXPECT_EQ(entry.starsFull->IsEnabled(), one.full) << one.stars;
        EXPECT_EQ(entry.starsClear->IsEnabled(), one.clear) << one.stars;
    }
    map.ShowHeistInfo(alone);
    EXPECT_TRUE(map.HeistInfoActive());
    EXPECT_FALSE(map.MarkerActive());
    map.HeistInfoButtonPressed();
    // The button puts the marker on the map and closes the info in the same step.
    EXPECT_TRUE(map.MarkerActive() && !map.HeistInfoActive());
    map.bigMapIconsToggle->Set(false);
    // Called by hand after the toggle is set, so the map takes over the new value before the icon
    // is shown again.
    map.BigMapIconsToggleChanged();
    // Showing an icon must respect the toggle: it returns to the small map, while its image and
    // stars on the big one stay hidden.
    map.ShowHeistIcon(alone);
    EXPECT_FALSE(entry.bigMapIcon->image->IsEnabled() || entry.starsFull->IsEnabled());
    EXPECT_TRUE(entry.miniMapIcon->image->IsEnabled());
}
