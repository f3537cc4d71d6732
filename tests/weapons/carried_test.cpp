/*
 * Sets up a character as other players see him and checks how his weapons are changed, thrown,
 * fired and reloaded. A weapon change may be refused or put off until a throw has ended, so the
 * checks read the current weapon both at once and after a wait. Grenades come from pools shared
 * through PoolManager and count as flying while their object is active. The last test stands apart
 * and cuts the hands out of a small mesh made by hand.
 */
#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "content/people/casting.h"
#include "content/weapons/hand_held.h"
#include "core/addressables_manager.h"
#include "core/weapons.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/physics.h"
#include "multiplayer/protocol/combat_messages.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fps_hands_rig.h"
#include "support/stand_ins.h"
#include "support/world.h"
#include "weapons/character_weapon_animations.h"
#include "weapons/character_weapon_info.h"
#include "weapons/character_weapons.h"
#include "weapons/grenade.h"
#include "world/pool_manager.h"

using namespace game;
namespace weapons = content::weapons;

namespace {

/// Somebody who carries every weapon, as others see him.
class CarriedTest : public World {
protected:
    // Managers, pools and grenades are in place before the character is created, and he is
    // initialized before he is activated. The ground's top face is at y = 0.
    CarriedTest() {
        SceneObject &managers = SceneObject::New("Managers");
        managers.Add<CharactersManager>();
        managers.AddChild("Assets").Add<AddressablesManager>();
        managers.Add<CharacterGenerator>();
        content::CastCharacters(managers);
        PoolManager &pools = SceneObject::New("Pools").Add<PoolManager>();
        content::FillPool(pools);
        pools.grenade = weapons::ThrownGrenade(weapon::Grenade);
        pools.stunGrenade = weapons::ThrownGrenade(weapon::StunGrenade);
        SceneObject::New("Ground").Add<BoxCollider>().Set({0, -1, 0}, {100, 2, 100});
        AddStandIns();
        PassFrame();
        one = CharactersManager::Instance->CreateCharacter(
            std::vector{0, 5}, CharacterConfigType::MultiPlayer, true, true, Scenes::Main(), false);
        one->Initialize();
        one->Object().SetActive(true);
        Pass(0.3f);
        hands = one->weapons.Get();
    }

    // Waits until the weapon is out, so that a test starts with it in hand. The reference is to
    // whatever is current then.
    CharacterWeaponInfo &Take(int weapon) {
        hands->SetWeapon(weapon, true);
        Pass(0.3f);
        return *hands->currentWeapon;
    }
    static int Flying() {
        int flying = 0;
        for (const auto &pool : {PoolManager::Instance->grenades, PoolManager::Instance->stunGrenades})
            for (const Ref<Grenade> &grenade : pool)
                flying += grenade->Object().IsActive();
        return flying;
    }

    CharacterInfo *one;
    CharacterWeapons *hands;
};

}

TEST_F(CarriedTest, HeKeepsWhatHeHoldsWhenToldANumberHeDoesNotHave) {
    Take(weapon::Glock);
    // Being negative is not what makes a number unknown: -7 is ignored, while -1 further down
    // picks some weapon and 0 empties the hands.
    for (const int unknown : {int{weapon::Count}, 999, -7}) {
        hands->SetWeapon(unknown, false);
        EXPECT_EQ(hands->CurrentWeaponId(), weapon::Glock) << unknown;
    }
    hands->SetWeapon(0, false);
    EXPECT_EQ(hands->CurrentWeaponId(), 0);
    hands->SetWeapon(-1, false);
    EXPECT_NE(hands->CurrentWeaponId(), 0);
}

TEST_F(CarriedTest, AThrowIsFinishedBeforeAnotherWeaponComesOut) {
    struct Case {
        // The kind comes from the throw message; flying is how many grenades are in the air 0.6 s
        // after it. Kind 3 releases none, yet still holds up the weapon change.
        int kind, flying;
    } cases[] = {{1, 1}, {2, 1}, {3, 0}};
    for (const Case &test : cases) {
        SCOPED_TRACE(test.kind);
        CharacterWeaponInfo &grenades = Take(weapon::Grenade);
        GrenadeThrowMessage message;
        message.kind = test.kind;
        message.thrower = 4;
        message.grenadeId = 9;
        message.start = {0, 1.5f, 1};
        grenades.ThrowGrenade(&message);
        // Three requests during one throw: the unknown number in the middle is dropped, and of the
        // other two the last one wins once the throw is over.
        hands->SetWeapon(weapon::Shotgun, false);
        hands->SetWeapon(999, false);
        hands->SetWeapon(weapon::Glock, false);
        one->animations->ChangeMovement(
            test.kind == 1 ? MovementState::Running : MovementState::Idle); // he may run on meanwhile
        EXPECT_EQ(hands->CurrentWeaponId(), weapon::Grenade);
        Pass(0.6f);
        EXPECT_EQ(Flying(), test.flying);
        Pass(1.5f);
        EXPECT_EQ(hands->CurrentWeaponId(), weapon::Glock);
        // Puts the thrown grenades out of action, as they would be counted in the next round.
        for (const auto &pool : {PoolManager::Instance->grenades, PoolManager::Instance->stunGrenades})
            for (const Ref<Grenade> &grenade : pool)
                grenade->Object().SetActive(false);
    }
}

TEST_F(CarriedTest, AThrowThatIsBrokenOffLetsTheNextWeaponOut) {
    for (const bool mounts : {false, true}) {
        Take(weapon::Grenade).ThrowGrenade(nullptr);
        hands->SetWeapon(weapon::Glock, false);
        if (mounts) {
            // Mounting breaks off the throw and empties the hands. Afterwards he gets back the
            // grenade he held, not the Glock that was waiting.
            hands->PostponeCurrentWeapon();
            EXPECT_EQ(hands->CurrentWeaponId(), 0);
            hands->ResumeWeaponChange();
            EXPECT_EQ(hands->CurrentWeaponId(), weapon::Grenade) << "he has it again when he gets off";
        } else {
            // Breaking off the throw by removing the weapon brings out the waiting Glock at once,
            // with no time passing.
            hands->RemoveWeapon();
            EXPECT_EQ(hands->CurrentWeaponId(), weapon::Glock);
        }
    }
}

TEST_F(CarriedTest, TheDeadPullTheTriggerFiveTimesMore) {
    CharacterWeaponInfo &gun = Take(weapon::Mp7);
    gun.ToggleAutoFire(true);
    Pass(1);
    EXPECT_TRUE(gun.autoFireRoutine.Running());
    one->health->SetHealth(0);
    // After four intervals the fire must still run, and after eight and a bit it must have
    // stopped, which leaves room for five more shots.
    Pass(gun.fireRate * 4);
    EXPECT_TRUE(gun.autoFireRoutine.Running());
    Pass(gun.fireRate * 4 + 0.2f);
    EXPECT_FALSE(gun.autoFireRoutine.Running());
}

TEST_F(CarriedTest, HeLoadsShellByShellWhileWalkingAndFiring) {
    CharacterWeaponInfo &gun = Take(weapon::Shotgun);
    const Vec3 atRest = gun.Object().LocalPosition();
    gun.Reload(3, true);
    Pass(0.4f);
    // Changing the movement in the middle of a reload must neither stop it nor carry the gun away
    // from its resting place.
    one->animations->ChangeMovement(MovementState::Walking);
    one->animations->ChangeMovement(MovementState::Idle);
    Pass(0.5f);
    EXPECT_LT(Distance(gun.Object().LocalPosition(), atRest), 0.05f) << "only the hand moves";
    EXPECT_TRUE(gun.shellReloadRoutine.Running());
    // Firing while shells are still going in must not leave the routine hanging.
    gun.Fire();
    Pass(4);
    EXPECT_FALSE(gun.shellReloadRoutine.Running());
}

/// The first-person view keeps of a body only the triangles that lie on its hands altogether.
TEST_F(CarriedTest, HandsAreCutOutOfTheWholeBody) {
    SceneObject &root = SceneObject::New("Rig");
    SkinnedRenderer &skin = root.Add<SkinnedRenderer>();
    for (const char *name : {"Arm", "Hand", "Finger"})
        skin.bones.emplace_back(root.AddChild(name));
    FPSHandsRig &rig = root.Add<FPSHandsRig>();
    rig.skin = skin;
    // Hand and finger are kept; the arm, bone 0, is not.
    rig.bones = {skin.bones[1], skin.bones[2]};
    rig.posOffsets = rig.bones;

    const auto weights = [](float arm, float hand, float finger) {
        Mesh::Weights made;
        made.bones = {0, 1, 2, 0};
        made.shares = {arm, hand, finger, 0};
        return made;
    };
    auto body = std::make_shared<Mesh>();
    body->positions.resize(5);
    // Hand and finger together hold 1, 0.9, 0.9, 0.6 and 0 of these five points. The second has
    // 0.5 and 0.4, so it counts as hand only if the shares are added up.
    body->weights = {
        weights(0, 1, 0), weights(0, 0.5f, 0.4f), weights(0.1f, 0.9f, 0), weights(0.4f, 0.6f, 0), weights(1, 0, 0)};
    // Triangles 0 1 2 and 2 1 0 stay. 0 1 3 goes because point 3 is 0.4 arm, and 4 3 0 goes too,
    // leaving its part empty but in place, so the number of parts doesn't change.
    body->parts = {{0, 1, 2, 0, 1, 3, 2, 1, 0}, {4, 3, 0}};
    // The second pass works on the mesh already cut, which has to come out unchanged.
    for (int i = 0; i < 2; ++i) {
        body = rig.DeleteUnnecessaryTris(body);
        EXPECT_EQ(body->parts, (decltype(body->parts){{0, 1, 2, 2, 1, 0}, {}}));
    }
}
