/*
 * Checks who may be hurt or handcuffed, and what an explosion reaches. The first test puts one
 * target through kinds of character, teams and ways to play. The others build boxes on physics
 * layers and ask the manager for its hits. Reached does this for a blast at (0, 1, 0) with radius
 * 10 and gives the squared distance of one object, in which cover shows as a larger number or as
 * 0.
 */
#include "core/game_colors.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "support/progress.h"
#include "ui/death_ui.h"
#include "weapons/shooting_controller.h"

using namespace game;
using Kind = CharacterConfigType;

namespace {

class GameRulesTest : public ProgressTest {
protected:
    GameRulesTest() {
        // VehicleCollider is in both masks: a car is hit itself and also covers what stands behind
        // it.
        manager->explosionTargetMask = Bits(layer::Character, layer::VehicleCollider);
        manager->explosionBlockMask =
            Bits(layer::VehicleCollider, layer::Default, layer::InteriorCollider, layer::Terrain);
        target = &SceneObject::New("target").Add<CharacterInfo>();
        target->Object().Add<CharacterHealth>().SetHealth(100, 0);
    }
    static SceneObject &Box(const char *name, Vec3 place, Vec3 size, int layer) {
        SceneObject &box = SceneObject::New(name);
        box.SetPosition(place);
        box.SetLayer(layer);
        box.Add<BoxCollider>([&](BoxCollider &collider) { collider.Set(Zero, size); });
        return box;
    }
    /// Squared distance at which the blast reaches it; 0: not at all.
    float Reached(const SceneObject &object) {
        // A frame passes first, so that boxes just added or switched off count in the physics.
        PassFrame();
        float distance = 0;
        int entries = 0;
        for (const TargetHitInfo &hit : manager->GetExplosionHits({0, 1, 0}, 10)) {
            if (hit.transform != &object) continue;
            distance = hit.sqrDistance;
            // The force lies between 150 and 260, with 0.1 to spare for rounding.
            EXPECT_GE(Length(hit.force), 149.9f);
            EXPECT_LE(Length(hit.force), 260.1f);
            entries++;
        }
        // However many colliders an object has, it may be listed once at most, or it would be hurt
        // several times.
        EXPECT_LE(entries, 1);
        return distance;
    }
    CharacterInfo *target = nullptr;
};

}

TEST_F(GameRulesTest, NobodyHurtsHisOwnSideOrBystanders) {
    // The columns hold for a game played alone. There is none for a robber's handcuffs, as he may
    // handcuff nobody.
    struct Case {
        Kind kind;
        bool robberHurts, copHurts, copHandcuffs;
    };
    for (const Case &one : {Case{Kind::Player3RD, false, false, false}, Case{Kind::Civilian, false, false, true},
             Case{Kind::StreetCop, true, false, false}, Case{Kind::SWAT, true, false, false},
             Case{Kind::FBI, true, false, false}, Case{Kind::Security, true, false, false},
             Case{Kind::RobberRifle, true, true, false}, Case{Kind::HeistActorAggresive, true, true, true},
             Case{Kind::HeistActorScared, false, false, true}, Case{Kind::GrimReaper, true, true, false}}) {
        target->configType = one.kind;
        PlayAlone(Team::Robbers);
        EXPECT_EQ(manager->CanDamageCharacter(target), one.robberHurts) << static_cast<int>(one.kind);
        EXPECT_FALSE(manager->CanHandcuffCharacter(target));
        PlayAlone(Team::Cops);
        EXPECT_EQ(manager->CanDamageCharacter(target), one.copHurts) << static_cast<int>(one.kind);
        EXPECT_EQ(manager->CanHandcuffCharacter(target), one.copHandcuffs) << static_cast<int>(one.kind);
        // Online the kinds in the table lose their sides: each can be hurt and none handcuffed.
        PlayOnline(Team::Cops);
        EXPECT_TRUE(manager->CanDamageCharacter(target));
        EXPECT_FALSE(manager->CanHandcuffCharacter(target));
    }
    // The last round left the game online with the player as a cop, and the checks from here on
    // depend on that.
    target->configType = Kind::MPHeistActor;
    EXPECT_FALSE(manager->CanDamageCharacter(target));
    target->configType = Kind::MultiPlayer;
    EXPECT_TRUE(manager->CanHandcuffCharacter(target));
    target->health->SetHealth(0, 0);
    EXPECT_FALSE(manager->CanHandcuffCharacter(target)) << "the dead are left alone";
}

TEST_F(GameRulesTest, ABlastReachesWhatNothingCovers) {
    const SceneObject &person = Box("person", {6, 1, 0}, {0.5f, 1.8f, 0.5f}, layer::Character);
    // The distance goes to the middle of the person, 6 * 6 = 36; to the near side of the box it
    // would be 5.75 squared, about 33.
    EXPECT_NEAR(Reached(person), 36, 0.1f);

    SceneObject &car = Box("car", {3, 1, 0}, {2, 1.5f, 4}, layer::VehicleCollider);
    car.SetTag(tag::Car);
    // Cover multiplies the squared distance by 2.5: 36 becomes 90, still below the 100 of the
    // radius. The car does not cover itself and stays at 9.
    EXPECT_NEAR(Reached(person), 90, 0.1f) << "a car takes off much of it";
    EXPECT_NEAR(Reached(car), 9, 0.1f);

    // The wall stands between car and person. It stops the blast entirely, and switching the car
    // off next shows that the wall does so alone.
    SceneObject &wall = Box("wall", {4.8f, 1, 0}, {0.2f, 3, 5}, layer::Default);
    EXPECT_EQ(Reached(person), 0);
    car.SetActive(false);
    EXPECT_EQ(Reached(person), 0);
    wall.SetActive(false);
    EXPECT_NEAR(Reached(person), 36, 0.1f);
    EXPECT_EQ(manager->CalculateExplosionForce(Zero, target), Zero);
}

TEST_F(GameRulesTest, TheNearestPartOfABodySpeaksForIt) {
    SceneObject &truck = SceneObject::New("truck");
    truck.Add<Body>([](Body &body) { body.SetKinematic(true); });
    // The nearest part is neither the first nor the last, so taking either would give 49 or 25
    // instead of 9. The hit must name the truck, not the part.
    for (const float x : {7.0f, 3.0f, 5.0f}) {
        SceneObject &part = truck.AddChild("part", {x, 1, 0});
        part.SetLayer(layer::VehicleCollider);
        part.Add<BoxCollider>([](BoxCollider &collider) { collider.Set(Zero, {1, 1, 1}); });
    }
    EXPECT_NEAR(Reached(truck), 9, 0.1f);
}

TEST_F(GameRulesTest, AnExplosionReachesBehindCarsAnywhereInTheCity) {
    constexpr int cars = 20;
    int reached = 0;
    for (int i = 0; i < cars; ++i) {
        const float step = static_cast<float>(i);
        // Neighbouring cars are about 30 apart, so with a radius of 10 no blast meets another car.
        // Place and turn change each time to bring in different roundings.
        const Vec3 at{-250 + step * 23.7f, 0.3f, 180 - step * 19.1f};
        SceneObject &car = SceneObject::New("car");
        car.SetPose(at, FromAngles(0, step * 13.7f, 0));
        car.SetTag(tag::Car);
        car.Add<Body>([](Body &body) { body.SetKinematic(true); });
        // The boxes span 0.05 to 0.65 and 0.6 to 1.2, so they overlap, and a blast can meet both.
        // The car must still cover only once: the squared distance of 38 becomes 95, within the
        // 100 of the radius, while 2.5 taken twice would make about 238.
        for (const float height : {0.35f, 0.9f}) {
            SceneObject &part = car.AddChild("part", {0, height, 0});
            part.SetLayer(layer::VehicleCollider);
            part.Add<BoxCollider>([](BoxCollider &collider) { collider.Set(Zero, {1.7f, 0.6f, 3.8f}); });
        }
        const SceneObject &person = Box("person", at + Vec3(3.1f, 0.9f, 0.4f), {0.5f, 1.8f, 0.5f}, layer::Character);
        PassFrame();
        for (const TargetHitInfo &hit : manager->GetExplosionHits(at + Vec3(-3, 0.1f, 0), 10))
            if (hit.transform == &person) ++reached;
    }
    EXPECT_EQ(reached, cars);
}
