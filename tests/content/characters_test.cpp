/*
 * Generates whole characters and checks their bodies by where the bones end up: after death and
 * revival, with a weapon or handcuffs, and on a motorcycle. The fixture lays out ground, assets,
 * cast and pool before a character is asked for. Each test then gets a finished one from Make,
 * triggers something, lets time pass and measures bones with BoneOf.
 */
#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "content/people/casting.h"
#include "core/addressables_manager.h"
#include "core/layers.h"
#include "core/vehicles.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/physics.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/ik_controller.h"
#include "support/stand_ins.h"
#include "support/test_driver.h"
#include "support/world.h"
#include "vehicles/biker_animations.h"
#include "weapons/character_weapons.h"
#include "world/pool_manager.h"

using namespace game;

namespace {

class CharactersTest : public World {
protected:
    CharactersTest() {
        // Two high around y = -1, the box has its top at y = 0, so a bone's y is its height above
        // the ground.
        SceneObject::New("ground").Add<BoxCollider>([](BoxCollider &box) { box.Set({0, -1, 0}, {100, 2, 100}); });
        SceneObject &managers = SceneObject::New("managers");
        manager = &managers.Add<CharactersManager>();
        managers.AddChild("Assets").Add<AddressablesManager>();
        managers.Add<CharacterGenerator>();
        content::CastCharacters(managers);
        content::FillPool(SceneObject::New("pool").Add<PoolManager>());
        // Otherwise a falling body would push against character colliders, its own among them.
        Physics::SetLayersMeet(layer::Ragdoll, layer::Character, false);
        AddStandIns();
        PassFrame();
    }
    CharacterInfo &Make(SkeletonType skeleton, CharacterConfigType kind) {
        const std::vector<int> look{static_cast<int>(skeleton), 5};
        CharacterInfo &made = *manager->CreateCharacter(look, kind, true, true, Scenes::Main(), false);
        // Generation needs both frames and finished jobs, so each round gives it one frame and
        // then waits for the jobs. The limit of 100 keeps a generation that never completes from
        // hanging the test.
        for (int i = 0; i < 100 && !made.GenerationComplete(); i++) {
            PassFrame();
            Jobs::WaitForAll();
        }
        made.Object().SetActive(true);
        Pass(0.3f);
        return made;
    }
    static Vec3 BoneOf(const CharacterInfo &character, int bone) {
        return (*character.boneHierarchy)[bone]->Position();
    }

    CharactersManager *manager;
};

}

TEST_F(CharactersTest, WhoIsShotFallsLiesStillAndRisesWhole) {
    for (SkeletonType skeleton : {SkeletonType::Male, SkeletonType::Female}) {
        CharacterInfo &character = Make(skeleton, CharacterConfigType::StreetCop);
        ASSERT_TRUE(character.renderers.front()->mesh);
        // Both lengths are taken while the character still stands, as the measure for the body
        // that rises later: the fall must neither stretch the neck nor leave the head lower.
        const float neck = Distance(BoneOf(character, bone::Head), BoneOf(character, bone::Neck));
        const float standing = BoneOf(character, bone::Head).y;
        ASSERT_GT(standing, 1.3f);
        character.TriggerDeath({0, 40, -90});
        Pass(4);
        EXPECT_LT(BoneOf(character, bone::Head).y, 0.6f);
        const Vec3 fallen = BoneOf(character, bone::Hips);
        EXPECT_LT(fallen.y, 0.45f);
        EXPECT_GT(fallen.y, 0);
        for (auto [upper, lower] :
            {std::pair<int, int>(bone::LeftUpperLeg, bone::LeftLowerLeg), {bone::RightUpperLeg, bone::RightLowerLeg}}) {
            const Quat thigh = (*character.boneHierarchy)[upper]->Rotation();
            // The shin's own downward axis is turned into the world and then into the frame of the
            // thigh. A straight leg gives z = 0 and a knee bent backwards a negative z; 0.35
            // allows about 20 degrees the wrong way.
            const Vec3 shin = Inverse(thigh) * ((*character.boneHierarchy)[lower]->Rotation() * Vec3(0, -1, 0));
            EXPECT_LT(shin.z, 0.35f) << "no knee bends forwards";
        }
        // The hips may move 5 cm at most in this half second, which shows that the body has come
        // to rest and no longer slides or trembles.
        Pass(0.5f);
        EXPECT_LT(Distance(fallen, BoneOf(character, bone::Hips)), 0.05f);

        character.TriggerRevive();
        Pass(0.2f);
        EXPECT_LT(BoneOf(character, bone::Head).y, 0.6f) << "gets up from where he lay";
        Pass(2);
        // The character's own height is subtracted because he may rise somewhere other than where
        // he stood.
        EXPECT_NEAR(BoneOf(character, bone::Head).y - character.Position().y, standing, 0.03f);
        EXPECT_NEAR(Distance(BoneOf(character, bone::Head), BoneOf(character, bone::Neck)), neck, 0.001f);
        character.DeleteCharacter();
    }
}

TEST_F(CharactersTest, HandsFollowWeaponsAndHandcuffs) {
    CharacterInfo &character = Make(SkeletonType::Female, CharacterConfigType::Security);
    character.weapons->SetWeapon(1, false);
    character.animations->SetAdditive(AdditiveFlag::Aiming, true);
    Pass(1);
    // Chest and direction are taken once, while aiming, and serve for the handcuffs too, so the
    // character must not turn or walk in between.
    const Vec3 chest = BoneOf(character, bone::UpperChest), ahead = character.ForwardAxis();
    for (auto [hand, handle] :
        {std::pair<int, SceneObject *>(bone::RightHand, character.ikController->rightHandIKH.Get()),
            {bone::LeftHand, character.ikController->leftHandIKH.Get()}}) {
        EXPECT_LT(Distance(BoneOf(character, hand), handle->Position()), 0.02f);
        // The product is the distance of the hand in front of the chest, so hands that meet their
        // handles behind the back still fail.
        EXPECT_GT(glm::dot(BoneOf(character, hand) - chest, ahead), 0.2f);
    }
    character.animations->SetHandcuffs();
    Pass(0.5f);
    EXPECT_FALSE(character.weapons->currentWeapon);
    EXPECT_LT(Distance(BoneOf(character, bone::LeftHand), BoneOf(character, bone::RightHand)), 0.15f);
    EXPECT_GT(glm::dot(BoneOf(character, bone::LeftHand) - chest, ahead), 0.1f) << "everybody sees the cuffs";
}

TEST_F(CharactersTest, RidersHoldTheHandlebarAndDoNotWeighTheirMotorcycleDown) {
    for (SkeletonType skeleton : {SkeletonType::Male, SkeletonType::Female}) {
        TestDriver driver(vehicle::Motorcycle, {0, 0.02f, -40});
        CharacterInfo &rider = Make(skeleton, CharacterConfigType::Civilian);
        Pass(1);
        // Measured after a second on its springs and before anybody mounts, so that the later
        // difference is the rider's doing.
        const float height = driver.car.Position().y;
        VehicleCharacter &seat = *driver.info.vehicleCharacters[0];
        rider.SetInVehicle(&driver.info, 0);
        seat.Mount(rider);
        driver.Start();
        Pass(1);
        EXPECT_NEAR(driver.car.Position().y, height, 0.05f);
        const Vec3 grip = driver.car.ToLocal(BoneOf(rider, bone::RightHand));
        EXPECT_NEAR(grip.x, 0.3f, 0.15f);
        EXPECT_GT(grip.y, 0.85f);
        driver.info.visibleToCamera = true;
        const BikerAnimations::IKHandles &grips = seat.Object().Need<BikerAnimations>().ikHandles;
        // First straight, then turned: the grips move with the handlebar, and hands that only fit
        // the straight position would miss them in the second round.
        for (const bool turned : {false, true}) {
            driver.right.pressed = turned;
            Pass(1.5f);
            EXPECT_EQ(driver.controller.MotoHandlebarAngle > 25, turned);
            EXPECT_LT(Distance(BoneOf(rider, bone::RightHand), grips.rightHand->Position()), 0.03f) << turned;
            EXPECT_LT(Distance(BoneOf(rider, bone::LeftHand), grips.leftHand->Position()), 0.03f) << turned;
        }
        driver.right.pressed = false;
        driver.gas.pressed = true;
        Pass(1.5f);
        EXPECT_EQ(driver.WheelsOff(), 0);
        EXPECT_GT(driver.Speed(), 5);
        seat.Dismount();
        EXPECT_EQ(rider.Object().Parent(), nullptr);
        // The next round puts its motorcycle on the same spot, so this one, its pedals and its
        // rider must be gone first.
        for (SceneObject *object : {&driver.car, &driver.pedals, &rider.Object()})
            object->Destroy();
        PassFrame();
    }
}
