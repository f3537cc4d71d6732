/*
 * Plays the single-player hunt on a test street and checks how stars rise, how far the hunted area
 * reaches and when the player gets away. The fixture makes him a healthy robber; the tests set a
 * level, move him or his car, let time pass and read the game's state. The area follows him for
 * the first seconds of a hunt, so time must pass before he is put outside it.
 */
#include "characters/singleplayer.h"
#include "core/vehicles.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "support/street.h"
#include "traffic/car_ai.h"
#include "traffic/traffic_manager.h"
#include "vehicles/vehicle_info.h"

using namespace game;

namespace {

/// Told how it ended.
class Robbery : public Component {
public:
    // The escape is announced by this name, so a changed name would leave both flags false.
    Robbery() { Receive("OnWantedEscape", &Robbery::End); }
    void End(bool hasDied) {
        ended = true;
        died = hasDied;
    }
    bool ended = false, died = false;
};

/// A robber on an empty plain.
class WantedTest : public Street {
protected:
    WantedTest() : game(SceneObject::New("Single-player").Add<Singleplayer>()) {
        GameManager::Instance->playerTeam = Team::Robbers;
        Pass(0.1f);
        GameManager::Instance->playerCharacterInfo->health->SetHealth(100, 0);
    }
    Singleplayer &game;
};

}

TEST_F(WantedTest, TheAreaGrowsWithTheStarsAndKillsBringMore) {
    const int patrols = TrafficManager::Instance->MostPoliceCars();
    // The tested point lies one past the range, such as x = 101 for one star, while the player
    // near the origin must be inside.
    for (const auto &[level, range] : {std::pair{1, 100}, {2, 150}, {3, 200}}) {
        game.SetWantedLevel(level);
        EXPECT_EQ(game.wantedRange, range);
        EXPECT_TRUE(game.PlayerInWantedArea());
        EXPECT_FALSE(game.InWantedArea({static_cast<float>(range) + 1, 4, 0}));
    }
    game.ClearWantedLevel(false, false);
    EXPECT_EQ(TrafficManager::Instance->MostPoliceCars(), patrols) << "the city keeps the police of three stars";
    const auto kill = [&](int count) {
        for (int i = 0; i < count; ++i)
            game.OnPlayerKill();
        return game.PlayerWantedLevel();
    };
    EXPECT_EQ(kill(30), 0) << "nobody saw it";
    // With one star, seven kills change nothing and the eighth brings the second. Sixteen more
    // make 24, and the 25th brings the third.
    game.SetWantedLevel(1);
    EXPECT_EQ(kill(7), 1);
    EXPECT_EQ(kill(1), 2);
    EXPECT_EQ(kill(16), 2);
    EXPECT_EQ(kill(1), 3);
    game.ClearWantedLevel(false, false);
    game.SetWantedLevel(1);
    EXPECT_EQ(kill(7), 1) << "the next hunt counts the dead of the last";
    game.ClearWantedLevel(false, false);
    game.SetRobberyInProgress(true, 1);
    EXPECT_EQ(kill(30), 1) << "a robbery has its own level";
}

TEST_F(WantedTest, WhoStaysOutsideTheAreaLongEnoughIsFree) {
    auto &robbery = SceneObject::New("robbery").Add<Robbery>();
    Pass(0.1f);
    game.AddWantedEscapeAnnounce(robbery.Object());
    game.SetWantedLevel(1);
    Pass(3); // so long the area follows him
    // At 150 he is beyond the 100 of one star. Coming back must wipe out the first 15 seconds:
    // with them the second wait would make 34, yet after its 19 he is still wanted. Freedom comes
    // between 19 and 22.
    Place({150, 4, 0});
    Pass(15);
    EXPECT_EQ(game.PlayerWantedLevel(), 1);
    EXPECT_GT(game.escapeProgress, 0);
    Place({0, 4, 0});
    Pass(1);
    EXPECT_EQ(game.escapeProgress, 0) << "back inside it begins anew";
    Place({150, 4, 0});
    Pass(19);
    EXPECT_EQ(game.PlayerWantedLevel(), 1);
    Pass(3);
    EXPECT_EQ(game.PlayerWantedLevel(), 0);
    EXPECT_TRUE(robbery.ended);
    EXPECT_FALSE(robbery.died);
    EXPECT_TRUE(game.wantedEscapeAnnounces.empty());
}

TEST_F(WantedTest, TheDeadEscapeNobody) {
    auto &robbery = SceneObject::New("robbery").Add<Robbery>();
    Pass(0.1f);
    game.AddWantedEscapeAnnounce(robbery.Object());
    game.SetWantedLevel(1);
    Pass(3);
    Place({150, 4, 0});
    Pass(19);
    CharacterHealth &health = *GameManager::Instance->playerCharacterInfo->health;
    // After 19 seconds outside, five more would free a living man, who needs at most 22.
    health.TakeDamage(500, Zero, nullptr, true);
    Pass(5);
    EXPECT_EQ(game.PlayerWantedLevel(), 1) << "he lies there";
    // Healed, he is no longer held by death, so now the pause has to keep the level.
    game.PauseSingleplayer();
    health.SetHealth(100, 0);
    Pass(5);
    EXPECT_EQ(game.PlayerWantedLevel(), 1) << "he is on his way to the next life";
    EXPECT_FALSE(robbery.ended);
}

TEST_F(WantedTest, StolenPoliceCarsAreTracked) {
    VehicleInfo &patrol = Park(vehicle::PoliceSaloon, {4, 3.2f, 0});
    Pass(1);
    game.SetWantedLevel(1);
    GetIn(patrol);
    Pass(0.5f);
    EXPECT_TRUE(game.gpsTracked);
    // This is well outside 100 around the start, so he counts as inside only if the area's centre
    // came along.
    patrol.SetVehiclePosition({180, 3.4f, 0});
    Pass(6);
    EXPECT_TRUE(game.PlayerInWantedArea()) << "the area follows the car";
    fingers.Tap("Leave vehicle");
    Pass(0.5f);
    EXPECT_FALSE(game.gpsTracked);
    // Tracking must be on again before the hunt is cleared, or finding it off afterwards would
    // prove nothing.
    GetIn(patrol);
    Pass(0.5f);
    EXPECT_TRUE(game.gpsTracked);
    CarAI &hunter = *Park(vehicle::PoliceSaloon, {220, 3.2f, 0}).carAI;
    hunter.SetEnabled(true);
    hunter.MakeCopOnDuty(&GameManager::Instance->playerCharacterInfo->Object());
    game.ClearWantedLevel(false, false);
    EXPECT_FALSE(game.gpsTracked || hunter.CopOnDuty()) << "he is free, and they follow him still";
}

TEST_F(WantedTest, CopsDriveAndBumpIntoPatrolsUnhunted) {
    GameManager::Instance->playerTeam = Team::Cops;
    CarAI &colleague = *Park(vehicle::PoliceSaloon, {12, 3.2f, 0}).carAI;
    VehicleInfo &patrol = Park(vehicle::PoliceSaloon, {4, 3.2f, 0});
    colleague.MakeTrafficCar(nullptr);
    GetIn(patrol);
    colleague.CollisionEnter(&patrol.Object(), 100);
    Pass(2);
    EXPECT_EQ(game.PlayerWantedLevel(), 0) << "a cop is wanted";
    EXPECT_FALSE(colleague.CopOnDuty()) << "his colleagues hunt him";
}
