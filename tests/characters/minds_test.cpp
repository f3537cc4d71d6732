/*
 * Checks how computer-driven people behave in a running game world: walkers, police, shop staff,
 * officers in patrol cars, crew mates and a reaper. A test sets the player somewhere, spawns or
 * parks what it needs, lets simulated time run with Pass or PassFrame, then reads positions,
 * health and flags. The manager singletons hold the shared state, so the fixture resets the
 * player's team and health first. Many tests carry the same actors through several scenes, so
 * their later checks depend on the steps before them.
 */
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/ai_character_movement.h"
#include "characters/ai_character_revive.h"
#include "characters/ai_pedestrian.h"
#include "characters/custom_agent.h"
#include "characters/grim_reaper_controller.h"
#include "characters/player_teammate_ai.h"
#include "content/people/reaper_figure.h"
#include "content/tour/road.h"
#include "core/tags.h"
#include "core/vehicles.h"
#include "engine/input.h"
#include "engine/time.h"
#include "houses/interiors.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/fp_weapon_list.h"
#include "player/the_player.h"
#include "support/crew.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "ui/objectives_ui.h"
#include "weapons/character_weapons.h"
#include "weapons/weaps_manager.h"

namespace {

// Adds the actor manager and a few helpers to Crew. Peds are handed out as references, so a test
// body needs no null checks.
class MindsTest : public Crew {
protected:
    MindsTest() {
        GameManager::Instance->playerTeam = Team::Robbers;
        GameManager::Instance->SetPlayerHealth(100, 0);
        actors = ActorsManager::Instance.Get();
    }

    // Lets one frame run before returning, so callers get a ped that has already been through an
    // update. A failed spawn ends the test through Need.
    AICharacter &Ped(CharacterConfigType kind, Vec3 where, float yaw = 0) {
        AICharacter &ped = Need(actors->SpawnPed(kind, where, {0, yaw, 0}));
        PassFrame();
        return ped;
    }
    // Throws instead of using an EXPECT, because a reference must be returned and there is nothing
    // to refer to when the spawn gave null.
    static AICharacter &Need(AICharacter *made) {
        if (!made) throw std::runtime_error("nobody came");
        return *made;
    }
    static float FromPlayer(const Component &one) {
        return Distance(Flat(one.Position()), Flat(PlayerPosition::Instance->position()));
    }
    /// A wall of 3 m along x.
    static SceneObject &Wall(float low, float high, float z) {
        SceneObject &wall = SceneObject::New("Wall");
        // The collider takes a centre and a full size. Wall(-8, 8, 7) gives centre x 0 and width
        // 16, height from 3 to 6, and depth from z 6.75 to 7.25.
        wall.Add<BoxCollider>().Set({(low + high) / 2, 4.5f, z}, {high - low, 3, 0.5f});
        // The patch is larger than the wall: 0.3 beyond either end, and 0.25 beyond either face,
        // since it reaches 0.5 from the centre line and the wall only 0.25.
        MakeWalkable(
            {{{{low - 0.3f, z - 0.5f}, {high + 0.3f, z - 0.5f}, {high + 0.3f, z + 0.5f}, {low - 0.3f, z + 0.5f}}, 2, 7,
                -1}});
        return wall;
    }

    ActorsManager *actors = nullptr;
};

}

TEST_F(MindsTest, WalkersStrollAndRunFromShots) {
    Place({0, 4, -20});
    AICharacter &walker = Ped(CharacterConfigType::Civilian, {0, 3.05f, 0}, 90);
    const Vec3 start = walker.Position();
    Pass(6);
    EXPECT_GT(Distance(walker.Position(), start), 3);
    EXPECT_EQ(walker.characterInfo->animations->CurrentMovement(), MovementState::Walking);

    const float before = FromPlayer(walker);
    // The result is 0 although the walker does take fright, as the next checks show. The same call
    // with one street cop nearby gives 1 in the following test.
    EXPECT_EQ(actors->AlertPeds(&Player(), walker.Position(), false), 0);
    Pass(6);
    EXPECT_EQ(walker.characterInfo->animations->CurrentMovement(), MovementState::Running);
    // The distance was taken just before the shots, so this demands a gain of 12 in six seconds,
    // away from the player and not merely somewhere.
    EXPECT_GT(FromPlayer(walker), before + 12);
}

// One cop goes through all the scenes: open fight, wall, close quarters, table, quay, death.
// Health is refilled between scenes so that the player outlasts them and new hits can be told from
// old ones.
TEST_F(MindsTest, CopsShootWhomTheySeeAndWalkRoundWalls) {
    Place({0, 4, 0});
    AICharacter &cop = Ped(CharacterConfigType::StreetCop, {0, 3.05f, 15}, 0);
    EXPECT_EQ(actors->AlertPeds(&Player(), Player().Position(), false), 1);
    EXPECT_TRUE(cop.characterInfo->weapons->currentWeapon);
    EXPECT_EQ(crew->playerEnemies.size(), 1u);
    Pass(6);
    EXPECT_LT(Player().health->GetHealth(), 100);
    EXPECT_TRUE(cop.characterInfo->IsAiming());
    EXPECT_LT(Angle(cop.ForwardAxis(), Flat(Player().Position() - cop.Position())), 5);

    // A wall comes between them.
    Wall(-8, 8, 7);
    Pass(3);
    // Back to exactly 100, because the loop below takes any other value as a sign that the cop has
    // hit again.
    GameManager::Instance->SetPlayerHealth(100, 0);
    // Stored before the wait, since the cop is expected to find a new line of sight during it and
    // the flag would then say the opposite.
    const bool hidden = !cop.aiAggressive->targetVisible;
    // Polls every half second and stops at the first hit, giving him at most 20 seconds to get
    // round.
    for (float waited = 0; waited < 20 && Player().health->GetHealth() == 100; waited += 0.5f)
        Pass(0.5f);
    EXPECT_TRUE(hidden);
    EXPECT_LT(Player().health->GetHealth(), 100) << "he comes round";
    // He started at x 0, straight behind the wall's middle, so a sideways shift shows that he
    // walked and did not shoot through it.
    EXPECT_GT(std::abs(cop.Position().x), 2);

    GameManager::Instance->SetPlayerHealth(100, 100);
    // Positions of peds lie about 1 below the player's, hence the -1: with the player at height 4,
    // peds on the ground are spawned at 3.05.
    cop.Object().SetPosition(Player().Position() + Vec3(0, -1, -0.9f));
    Pass(2);
    EXPECT_GT(FromPlayer(cop), 2) << "he fights nose to nose";
    // Spans z -2.4 to -1.4, directly behind the cop, who is put back at about z -0.9. Stepping
    // straight back is blocked, so he has to find another way to gain distance.
    SceneObject::New("Table").Add<BoxCollider>().Set({0, 3.35f, -1.9f}, {2.4f, 0.7f, 1});
    cop.Object().SetPosition(Player().Position() + Vec3(0, -1, -0.9f));
    Pass(2);
    EXPECT_GT(FromPlayer(cop), 2) << "a table holds him";

    // The top is at height 6 and the edges at z -1.2 and 1.2. The cop stands at z -0.7 with only
    // 0.5 behind him, so backing off as he did before would drop him below 5.5.
    SceneObject::New("Quay").Add<BoxCollider>().Set({30, 4, 0}, {14, 4, 2.4f});
    Place({30, 7, 0});
    GameManager::Instance->SetPlayerHealth(100, 100);
    cop.Object().SetPosition({30, 6.05f, -0.7f});
    Pass(2);
    EXPECT_GT(cop.Position().y, 5.5f) << "he steps back into the water";

    cop.characterInfo->health->TakeDamage(500, Zero, &Player(), true);
    EXPECT_FALSE(cop.Get<NavObstacle>()->IsEnabled()) << "others don't step over him";
    Pass(5);
    // Comes after his death on purpose: an alert raised at the very spot where he lies must leave
    // him unalerted.
    actors->AlertPeds(&Player(), cop.Position(), true);
    EXPECT_FALSE(cop.IsCopAlerted()) << "the dead are not alerted";
    actors->ClearChasingCops();
    Pass(12);
    EXPECT_FALSE(cop.Object().IsActive()) << "he was taken away";
    EXPECT_TRUE(crew->playerEnemies.empty());
}

TEST_F(MindsTest, APaneStopsNeitherEyesNorShots) {
    Place({0, 4, 0});
    AICharacter &cop = Ped(CharacterConfigType::StreetCop, {0, 3.05f, 15}, 0);
    // The same wall as in the previous test, differing only in its tag. There the cop had to leave
    // the middle; here he must hit the player while staying within 2 of it.
    Wall(-8, 8, 7).SetTag(tag::Glass);
    actors->AlertPeds(&Player(), Player().Position(), false);
    Pass(6);
    EXPECT_LT(Player().health->GetHealth(), 100);
    EXPECT_LT(std::abs(cop.Position().x), 2) << "he need not come round";
}

TEST_F(MindsTest, RunnersNeitherPushAParkedCarNorFallOverIt) {
    Place({20, 4, 0});
    const VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, 0}, 90);
    // Lets the car settle on its wheels before its place is recorded, so that settling is not
    // mistaken for a push.
    Pass(1);
    const Vec3 parked = car.Position();
    // One runner on either side of the car's middle, as a way round could work on one side and
    // fail on the other.
    for (const float x : {-0.6f, 0.6f}) {
        AICharacter &runner = Ped(CharacterConfigType::StreetCop, {x, 3.05f, 8}, 180);
        // With no target given, the destination set next is what he runs for. It lies beyond the
        // car, in a straight line through it.
        runner.MakeAggressive(nullptr, 0);
        runner.aiAggressive->agent->SetCustomDestination({x, 3.05f, -20});
        runner.aiAggressive->SetAnimation(MovementState::Running, false);
        Pass(2);
        EXPECT_LT(runner.Position().z, 3);
        EXPECT_FALSE(runner.IsStunned());
    }
    Pass(2);
    EXPECT_LT(Distance(car.Position(), parked), 0.1f);
}

/// No walkable mesh is left there; the nearest lies behind the wall.
TEST_F(MindsTest, NobodyStaysBetweenAWallAndAParkedCar) {
    Place({0, 4, -15});
    Wall(-6, 6, 5);
    Park(vehicle::Saloon, {0, 3.05f, 7}, 90);
    Pass(3);
    // The wall's near face is at z 5.25, which leaves him 0.4 from it, with the car centred at z 7
    // on his other side.
    AICharacter &cop = Ped(CharacterConfigType::StreetCop, {0, 3.05f, 5.65f});
    cop.MakeAggressive(&Player(), 0);
    Pass(8);
    EXPECT_GT(Distance(cop.Position(), {0, 3.05f, 5.65f}), 5);
}

TEST_F(MindsTest, WhoStandsInADoorwayMakesRoomForThePlayer) {
    // The two walls leave an opening of 1.1 between x -0.55 and 0.55, and the cop is placed right
    // in it.
    Wall(-8, -0.55f, 4);
    Wall(0.55f, 8, 4);
    Place({0, 4, 0});
    AICharacter &cop = Ped(CharacterConfigType::StreetCop, {0, 3.05f, 4}, 180);
    cop.MakeAggressive(nullptr, 0);
    Pass(1);
    // Makes sure he stays put while left alone, so that his moving later is owed to the player.
    EXPECT_LT(Distance(cop.Position(), {0, 3.05f, 4}), 0.5f);
    fingers.Hold("Move stick", 4, {0, 0.9f});
    EXPECT_GT(PlayerPosition::Instance->position().z, 5);

    // This quay reaches to z 2. The cop at 1.5 has 0.5 left behind him while the player walks at
    // him from 0.4, so plain pushing would send him over the edge.
    SceneObject::New("Quay").Add<BoxCollider>().Set({30, 4, 0}, {14, 4, 4});
    Place({30, 7, 0.4f});
    cop.Object().SetPosition({30, 6.05f, 1.5f});
    fingers.Hold("Move stick", 3, {0, 0.9f});
    EXPECT_GT(cop.Position().y, 5.5f) << "the player pushes him into the water";

    // Takes the player off the quay, so that only the runner can move the cop.
    Place({50, 4, 0});
    cop.Object().SetPosition({30, 6.05f, 1});
    AICharacter &runner = Ped(CharacterConfigType::StreetCop, {30, 6.05f, -1.5f});
    runner.MakeAggressive(nullptr, 0);
    runner.aiAggressive->agent->SetCustomDestination({30, 6.05f, 20});
    runner.aiAggressive->SetAnimation(MovementState::Running, false);
    Pass(2);
    EXPECT_GT(cop.Position().y, 5.5f) << "a runner pushes him into the water";

    MakeWalkable({{{{-60, 3.5f}, {60, 3.5f}, {60, 4.5f}, {-60, 4.5f}}, 2, 7, -1}});
    SceneObject &doorway = SceneObject::New("Doorway");
    // The link runs from z 2.8 to 5.2, across the strip laid at 3.5 to 4.5, and so joins the two
    // sides of the wall.
    doorway.Add<NavLink>([&](NavLink &link) {
        link.from = {0, 3, 2.8f};
        link.to = {0, 3, 5.2f};
        link.marker = doorway.Add<OMLInfo>();
    });
    // The runner starts 4 short of the player and must end more than 1 past him: from 0 to beyond
    // 5, then from 5 to beyond 10. The first round uses a nav destination, the second a custom
    // one.
    for (const float stands : {4, 9}) { // in the doorway, and behind it
        Place({0, 4, stands});
        runner.Object().SetPosition({0, 3.05f, stands - 4});
        Pass(0.1f);
        const Vec3 before = PlayerPosition::Instance->position();
        if (stands == 4)
            runner.aiAggressive->agent->SetNavDestination({0, 3, 20});
        else
            runner.aiAggressive->agent->SetCustomDestination({0, 3.05f, 20});
        Pass(3);
        EXPECT_LT(Distance(PlayerPosition::Instance->position(), before), 0.1f) << "a runner carries the player along";
        EXPECT_GT(runner.Position().z, stands + 1);
    }
}

TEST_F(MindsTest, ShopAssistantsFightBackAndRunWhenTheyAreBeaten) {
    Place({0, 4, 0});
    AICharacter &assistant =
        Need(actors->CreateStaticActor(CharacterConfigType::HeistActorAggresive, "0,7", {0, 3.05f, 10}, Zero, true));
    assistant.characterInfo->health->TakeDamage(20, Zero, &Player(), false);
    EXPECT_EQ(assistant.GetActiveAI(), ActiveAIType::Aggressive);
    Pass(1);
    EXPECT_TRUE(assistant.characterInfo->weapons->currentWeapon);
    const float before = FromPlayer(assistant);
    // The last argument is false here, and he still runs afterwards; the cop and the clerk who are
    // meant to stay dead get true.
    assistant.characterInfo->health->TakeDamage(500, Zero, &Player(), false);
    Pass(6);
    EXPECT_FALSE(assistant.characterInfo->weapons->currentWeapon);
    // The absolute value allows for a flight in either direction, even past the player.
    EXPECT_GT(std::abs(FromPlayer(assistant) - before), 5);
}

TEST_F(MindsTest, ActorsGoBackToWhomTheyBelong) {
    Place({0, 4, 0});
    AICharacter &guard = Need(actors->SpawnTempActor(CharacterConfigType::Security, {0, 3.05f, 10}, Zero));
    AICharacter &clerk =
        Need(actors->CreateStaticActor(CharacterConfigType::HeistActorScared, "1,7", {5, 3.05f, 10}, Zero, false));
    Pass(1);
    EXPECT_TRUE(clerk.Object().IsActive()) << "the player is near";

    clerk.characterInfo->health->TakeDamage(500, Zero, nullptr, true);
    Pass(17);
    EXPECT_FALSE(clerk.Object().IsActive()) << "the dead do not come back";

    actors->ForceStreamOutAllActors();
    EXPECT_FALSE(guard.Object().IsActive());
    // Comparing addresses shows that the same guard is handed out again and no second one is made.
    EXPECT_EQ(actors->SpawnTempActor(CharacterConfigType::Security, {0, 3.05f, 10}, Zero), &guard);
    EXPECT_EQ(actors->freeActors.size(), 0u) << "clerks stay with their business";

    // Deleting an active actor only queues him. He has to be streamed out before the queue
    // empties, and he must not land among the free actors either.
    actors->DeleteFromMemory(guard);
    Pass(3);
    EXPECT_TRUE(guard.Object().IsActive()) << "not before he has left";
    actors->StreamOutActor(guard, true);
    Pass(3);
    EXPECT_TRUE(actors->deleteQueue.empty());
    EXPECT_TRUE(actors->freeActors.empty());
}

TEST_F(MindsTest, OfficersInACarThatLeavesAreFreeForTheNext) {
    Place({0, 4, 0});
    CarAI &patrol = *Park(vehicle::PoliceSaloon, {6, 3.2f, 0}).carAI;
    CarAIPoliceChase &chase = *patrol.aiPoliceChase;
    // Counted before anyone is called on duty, as the base for both later checks: two fewer while
    // the officers serve, the full number once the car is unstreamed.
    const std::size_t people = actors->freePeds.size();
    patrol.SetEnabled(true);
    patrol.MakeCopOnDuty(&GameManager::Instance->playerCharacterInfo->Object());
    for (int i = 0; i < 20 && chase.cops.empty(); ++i)
        Pass(0.5f);
    ASSERT_EQ(chase.cops.size(), 2u);
    EXPECT_EQ(actors->freePeds.size(), people - 2);
    CarAIPoliceChase &former = *Park(vehicle::PoliceSaloon, {40, 3.2f, 0}).carAI->aiPoliceChase;
    // Gives a second car the same two officers, as if it had used them earlier. Clearing its list
    // must not release them, as they are still managed for the first car.
    former.cops = chase.cops;
    former.ClearCops();
    EXPECT_EQ(actors->managedActors.size(), 2u) << "they belong to another car by now";
    // Two rounds, because after boarding the officers must be able to get out and board again
    // while the car stands still.
    for (int time = 1; time <= 2; ++time) {
        for (int i = 0; i < 20 && patrol.IsEnabled(); ++i)
            Pass(0.5f);
        EXPECT_FALSE(patrol.IsEnabled());
        // Walks over a copy, so that a change to the car's own list during boarding cannot upset
        // the loop.
        for (const Ref<AICharacter> &cop : std::vector(chase.cops))
            chase.EnterCar(*cop);
        EXPECT_TRUE(patrol.IsEnabled()) << "all are aboard, and it stands there: time " << time;
    }
    chase.OnVehicleUnstreamed(false);
    EXPECT_EQ(actors->freePeds.size(), people);
}

/// Both doors are barred, and a place on the roof leads down into the car.
TEST_F(MindsTest, OfficersGetOutWhereThereIsRoom) {
    Place({0, 4, 0});
    CarAI &patrol = *Park(vehicle::PoliceSaloon, {6, 3.2f, 0}).carAI;
    // Parked 2.1 to either side of the patrol car. Officers who were squeezed out through the
    // doors would shove these cars, which is what the final check measures.
    const VehicleInfo *const beside[] = {
        &Park(vehicle::Saloon, {3.9f, 3.2f, 0}), &Park(vehicle::Saloon, {8.1f, 3.2f, 0})};
    Pass(1);
    const Vec3 places[] = {beside[0]->Position(), beside[1]->Position()};
    patrol.SetEnabled(true);
    patrol.MakeCopOnDuty(&GameManager::Instance->playerCharacterInfo->Object());
    for (int i = 0; i < 20 && patrol.aiPoliceChase->cops.empty(); ++i)
        Pass(0.5f);
    ASSERT_EQ(patrol.aiPoliceChase->cops.size(), 2u);
    Pass(1);
    for (const int side : {0, 1})
        EXPECT_LT(Distance(beside[side]->Position(), places[side]), 0.1f) << side;
}

TEST_F(MindsTest, WhoLeavesTheWorldWhileHeLiesComesBackOnHisFeet) {
    Place({30, 4, 0});
    AICharacter &guard =
        Need(actors->CreateStaticActor(CharacterConfigType::Security, "0,5", {0, 3.05f, 4}, Zero, true));
    VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, 0});
    Pass(0.3f);
    // Sets the speed anew at every step so that the impact does not slow the car. At 8 per second,
    // 2.4 of way takes about 0.3 seconds.
    for (float way = 0; way < 2.4f; way += 8 * Time::Step) {
        car.Object().Need<Body>().SetVelocity({0, 0, 8});
        Pass(Time::Step);
    }
    // Clears the car away, so that it neither lies on the guard nor blocks his walk at the end.
    car.SetVehiclePosition({-30, 3.05f, 0}, Zero);
    ASSERT_TRUE(guard.IsStunned());
    ASSERT_TRUE(guard.characterInfo->IsAlive());
    actors->StreamOutActor(guard, true);
    Pass(1);
    ASSERT_TRUE(guard.Object().IsActive()) << "the player is near";
    EXPECT_NE(guard.characterInfo->animations->CurrentOtherAnimation(), OtherAnimation::Ragdoll);
    const Vec3 before = guard.Position();
    // Turned into a walker because standing up is not enough: covering more than 2 shows that he
    // can really use his legs again.
    guard.MakePedestrian();
    Pass(8);
    EXPECT_GT(Distance(guard.Position(), before), 2);
}

TEST_F(MindsTest, TheCrewFightsFallsAndIsRevived) {
    Gather(Team::Robbers);
    AICharacter &cop = Ped(CharacterConfigType::StreetCop, {0, 3.05f, 18}, 180);
    actors->AlertPeds(&Player(), Player().Position(), true);
    PlayerData::Instance->AdjustWeaponAmmo(1, 200, Number(Team::Robbers), 1);
    for (float waited = 0; waited < 40 && cop.characterInfo->IsAlive(); waited += 0.5f) {
        // Everybody is healed each half second, so the fight can only end with the cop's death or
        // after 40 seconds. The test fires no shot for the player, which leaves the kill to the
        // crew.
        GameManager::Instance->SetPlayerHealth(100, 0);
        for (int id : {1, 2})
            Member(id).characterInfo->health->SetHealth(100);
        Pass(0.5f);
    }
    EXPECT_FALSE(cop.characterInfo->IsAlive()) << "nobody but the crew has shot him";

    Player3RDCharacter &fallen = Member(1);
    fallen.characterInfo->health->TakeDamage(500, Zero, nullptr, true);
    Pass(2);
    ObjectivesUI &screen = *ObjectivesUI::Instance;
    FP_WeaponList::Instance->SetMedKit(0);
    Place(fallen.Position() + Vec3(1, 1, 0));
    Pass(3.5f);
    EXPECT_TRUE(screen.ObjectiveTextActive()) << "no medkit";
    FP_WeaponList::Instance->SetMedKit(2);
    Pass(0.2f);
    EXPECT_FALSE(screen.ObjectiveTextActive());
    content::LookAt(fallen.Position());
    Pass(0.1f);
    // An open menu must hide the offer to revive, even though the player is close to the fallen
    // man and looks at him.
    WeapsManager::Instance->ShowWeapsMenu(); // he looks something up
    Pass(0.5f);
    EXPECT_FALSE(fingers.Shows("Hold button"));
    WeapsManager::Instance->HideWeapsMenu();
    Pass(0.5f);
    // The player stands 1 from the fallen man and the car 2.9, both on the same side, so a press
    // of F has two possible meanings.
    VehicleInfo &car = Park(vehicle::Hatchback, fallen.Position() + Vec3(2.9f, 0.05f, 0));
    Pass(1);
    const auto press = [](const char *key, float seconds) {
        Input::KeyDown(key);
        Pass(seconds);
        Input::KeyUp(key);
        Pass(0.5f);
    };
    press("F", 0.1f);
    EXPECT_TRUE(player::Rides()) << "nobody drives off beside whom he could help";
    // The second press gets him out again, before the car is destroyed and he is placed beside the
    // fallen man once more.
    press("F", 0.1f);
    car.Object().Destroy();
    Place(fallen.Position() + Vec3(1, 1, 0));
    content::LookAt(fallen.Position());
    Pass(1);
    // Reviving needs the key held down, not tapped. It uses up one medkit, taking the two given
    // above to one.
    press("X", 6);
    EXPECT_TRUE(fallen.characterInfo->IsAlive());
    EXPECT_EQ(FP_WeaponList::Instance->HaveMedKit(), 1);
    EXPECT_FALSE(AICharacterRevive::offered);

    AICharacter &next = Ped(CharacterConfigType::StreetCop, {0, 3.05f, 18}, 180);
    actors->AlertPeds(&Player(), Player().Position(), true);
    for (int i = 0; i < 20 && !next.IsCopAlerted(); ++i)
        PassFrame();
    EXPECT_TRUE(next.IsCopAlerted());
    single->ClearWantedLevel(true, false);
    // No time passes between clearing the wanted level and this check, so the alert has to end
    // within that call.
    EXPECT_FALSE(next.IsCopAlerted()) << "they have escaped, and he fights on";
}

TEST_F(MindsTest, WaitingSpotsAreHeldForTenSeconds) {
    auto &spots = SceneObject::New("Spots").Add<WaitingSpots>();
    EXPECT_EQ(spots.AddGroup({0, 3, 0}, true), 0);
    spots.AddSpots(0, {{{2, 3, 0}}, {{5, 3, 0}}});
    // The result is 2, not 1: it matches the number of spots added so far, not the number of
    // groups.
    EXPECT_EQ(spots.AddGroup({10, 3, 0}, false), 2);
    spots.AddSpots(1, {{{0, 3, 0}}});

    const WaitingSpot first = spots.GetNearestSpot({0, 3, 0});
    // The other group has a spot at x 0, exactly at the asked point, yet x 2 wins, because the
    // order of groups comes before distance.
    EXPECT_EQ(spots.SpotPosition(first).x, 2) << "of the first group that has one";
    // Marks the spot as held. Asking for the nearest one does not do so by itself, which is why
    // the next query moves on to x 5 only after this call.
    spots.UpdateSpot(first);
    const WaitingSpot second = spots.GetNearestSpot({0, 3, 0});
    EXPECT_EQ(spots.SpotPosition(second).x, 5);
    Pass(10.1f);
    EXPECT_EQ(spots.GetNearestSpot({0, 3, 0}).spot, first.spot);
    // This takes out the spots at x 2 and 5, as the next two checks show. What remains is the spot
    // that AddSpots was given with the number 1.
    spots.RemoveGroup(1);
    EXPECT_FALSE(spots.Exists(second));
    EXPECT_EQ(spots.SpotPosition(spots.GetNearestSpot({0, 3, 0})).x, 0);
    // The remaining spot at x 0 is 61 away, and a spot number of -1 reports that none was found.
    EXPECT_EQ(spots.GetNearestSpot({61, 3, 0}).spot, -1);
}

TEST_F(MindsTest, TheReaperHuntsWhoIsInHisMansion) {
    auto &mansion = SceneObject::New("Mansion").Add<InteriorConfig>();
    mansion.interiorId = 34;
    Place({0, 4, 0});
    SceneObject &root = SceneObject::New("Reaper");
    // Kept inactive until all parts are wired up, so that the controller does not start with its
    // references still empty.
    root.SetActive(false);
    root.SetTag(tag::GrimReaper);
    auto &reaper = root.Add<GrimReaperController>();
    reaper.spawnsRoot = SceneObject::New("Places");
    reaper.spawnsRoot->AddChild("Place", {0, 3, 12});
    reaper.rigidBody = root.Add<Body>([](Body &body) { body.SetKinematic(true); });
    reaper.navAgent = root.Add<NavAgent>([](NavAgent &agent) { agent.speed = 4; });
    reaper.animator = content::BuildReaper(root, reaper.belongings).animator;
    root.SetActive(true);
    Pass(4);
    EXPECT_FALSE(reaper.appeared);
    Pass(2);
    EXPECT_TRUE(reaper.appeared);
    Pass(6);
    EXPECT_EQ(Player().health->GetHealth(), 100) << "he is not in the mansion";
    EXPECT_TRUE(crew->playerEnemies.empty()) << "the crew comes running from streets away";

    // Both the interior and its number are set, the number matching the mansion's 34, to make the
    // player count as inside.
    Player().SetInterior(&mansion);
    Player().interiorId = 34;
    // 2400 frames of 1/200 second give the reaper 12 seconds at most. The loop ends after the
    // first heavy blow, which brings 100 down to about 50.
    for (int frame = 0; frame < 2400 && Player().health->GetHealth() > 60; ++frame)
        PassFrame(1.0f / 200); // on a fast screen, too
    EXPECT_LT(Player().health->GetHealth(), 60) << "a blow takes half a life";
    EXPECT_EQ(crew->playerEnemies.size(), 1u);
    reaper.GetHit(200, true);
    Pass(1);
    EXPECT_FALSE(reaper.appeared);
    EXPECT_TRUE(crew->playerEnemies.empty()) << "the crew calms down";
}
