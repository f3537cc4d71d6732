/*
 * Runs small world components through simulated time and checks when they appear, break, move and
 * go away again. The fixture builds a PoolManager from a few templates, and the tests on pools,
 * crashes and benches borrow from it. Time advances only through Pass and PassFrame, so each wait
 * is chosen to fall clearly on one side of a limit.
 */
#include "engine/physics.h"
#include "engine/sound.h"
#include "player/player_position.h"
#include "support/world.h"
#include "weapons/grenade.h"
#include "world/lightmaps.h"
#include "world/pool_manager.h"
#include "world/small_components.h"

using namespace game;

namespace {

class SmallThingsTest : public World {
protected:
    SmallThingsTest() {
        SceneObject::New("Pools").Add<PoolManager>([](PoolManager &pools) {
            pools.carCrashSound = Template(
                "Crash", [](SceneObject &root) { root.Add<SFXAutoplay>().audioSource = root.Add<SoundSource>(); });
            pools.grenade = Template("Grenade", [](SceneObject &root) {
                // A grenade counts as free while it is inactive, so the template starts that way.
                root.SetActive(false);
                root.Add<Grenade>();
            });
            pools.destructiblePropsFxTemplates = {
                {DestructiblePropType::Bench, Template("Pieces", [](SceneObject &root) {
                     root.Add<DestructiblePropFx>().type = DestructiblePropType::Bench;
                     root.AddChild("Plank").Add<Body>();
                 })}};
        });
        PassFrame();
        pools = PoolManager::Instance.Get();
    }
    PoolManager *pools;
};

}

TEST_F(SmallThingsTest, PoolsLendWhatIsFreeAndGrow) {
    std::vector<Grenade *> flying;
    for (int i = 0; i < 4; ++i) {
        flying.push_back(&pools->GetFreeGrenade());
        // Without this the next call could hand out the same grenade again and the pool would not
        // grow to four.
        flying.back()->Object().SetActive(true);
    }
    EXPECT_EQ(pools->grenades.size(), 4u);
    flying[1]->Object().SetActive(false);
    EXPECT_EQ(&pools->GetFreeGrenade(), flying[1]);
    // The fixture gave no template for this type, so the answer is null and callers have to check
    // for it.
    EXPECT_EQ(pools->GetFreeDestructiblePropFx(DestructiblePropType::MailBox), nullptr);
}

TEST_F(SmallThingsTest, CrashesAreNotHeardTwiceAtOnce) {
    Pass(1);
    pools->PlayCarCrashSound(Zero, 1);
    // Same moment as the call before, so it must not move on to the next player.
    pools->PlayCarCrashSound(Zero, 1);
    EXPECT_EQ(pools->nextCarCrashSound, 1);
    Pass(0.2f);
    for (int i = 0; i < 5; ++i, Pass(0.2f))
        pools->PlayCarCrashSound(Zero, 1);
    EXPECT_EQ(pools->nextCarCrashSound, 1); // the sixth takes the first player again
}

TEST_F(SmallThingsTest, OnlyAHardHitBreaksABench) {
    for (const float speed : {4.0f, 8.0f}) {
        auto &bench = SceneObject::New("Bench").Add<LightHitDestroy>(
            [](LightHitDestroy &made) { made.type = DestructiblePropType::Bench; });
        // Each round gets its own place, z 40 and then 80, so the second car can't run into what
        // the first left behind.
        bench.Object().SetPosition({0, 0, speed * 10});
        bench.rigidBody = bench.Object().Add<Body>([](Body &body) {
            body.SetMass(2000);
            body.SetGravity(false);
        });
        bench.defPosition = bench.Position();
        bench.colliders.emplace_back(bench.Object().Add<BoxCollider>());
        SceneObject &car = SceneObject::New("Car");
        car.SetPosition({0, 0, speed * 10 - 2});
        car.Add<BoxCollider>();
        auto &body = car.Add<Body>([](Body &made) {
            made.SetMass(1500);
            made.SetGravity(false);
        });
        body.SetVelocity({0, 0, speed});
        // Even the slow car covers 4 * 0.6 = 2.4, more than the 2 between the centres, so both
        // reach their bench and only the speed decides.
        Pass(0.6f);
        EXPECT_EQ(bench.IsDestroyed(), speed > 5) << speed;
    }
    const DestructiblePropFx &pieces = *pools->destructiblePropsFx.front();
    EXPECT_TRUE(pieces.Object().IsActive());
    // The pieces are lent for a limited time and must have gone back to inactive by now.
    Pass(5.5f);
    EXPECT_FALSE(pieces.Object().IsActive());
}

TEST_F(SmallThingsTest, WhatShowsItselfForAWhile) {
    auto &spark = SceneObject::New("Spark").Add<SelfDisable>();
    PassFrame();
    EXPECT_FALSE(spark.Object().IsActive());
    spark.Spawn({1, 2, 3}, 1);
    Pass(0.8f);
    // Spawning again restarts the full second: 0.8 later, 1.6 after the first spawn, the spark
    // still shows, and at 1.2 it is gone.
    spark.Spawn({1, 2, 3}, 1);
    Pass(0.8f);
    EXPECT_TRUE(spark.Object().IsActive());
    Pass(0.4f);
    EXPECT_FALSE(spark.Object().IsActive());
}

TEST_F(SmallThingsTest, WaterMovesWhereThePlayerIsNear) {
    SceneObject &player = SceneObject::New("Marker");
    player.Add<PlayerPosition>([&](PlayerPosition &marker) { marker.Player = player; });
    SceneObject &sea = SceneObject::New("Sea");
    auto &surface = sea.AddChild("Surface").Add<WaterBasic>();
    auto &lake = SceneObject::New("Lake").Add<WaterBasic>([](WaterBasic &water) { water.smallWater = true; });
    for (const float away : {59.0f, 61.0f, 599.0f, 601.0f}) {
        player.SetPosition({away, 3, 0});
        Pass(1.1f);
        EXPECT_EQ(lake.waterNear, away < 60) << away;
        EXPECT_EQ(surface.waterNear, away > 600) << away;
    }
    for (const float rate : {30.0f, 144.0f}) { // the tide is the same for everybody
        // Start values outside the tide's range, so the first sample replaces both.
        float low = 9, high = -9;
        // Steps of one frame at the given rate; seven seconds are long enough to meet both the
        // lowest and the highest point.
        for (float passed = 0; passed < 7; passed += 1 / rate) {
            PassFrame(1 / rate);
            low = std::min(low, surface.Position().y);
            high = std::max(high, surface.Position().y);
        }
        EXPECT_NEAR(low, -0.3f, 0.02f) << rate;
        EXPECT_NEAR(high, 0.3f, 0.02f) << rate;
    }
    EXPECT_EQ(lake.Position().y, 0);
}
