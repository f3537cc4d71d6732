/*
 * Builds single heist props out of bare scene objects and checks how they behave over time: a
 * vault door thrown off its place, an explosion, a drill and screens that can be hacked. Each test
 * sets the prop's references by hand, calls it, and then reads positions, activity, health or
 * texture offsets. Where a prop moves or blinks, Pass and PassFrame advance the game first, so the
 * waiting times belong to what is checked.
 */
#include "core/game_controller.h"
#include "core/layers.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "heists/heist_props.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "support/crew.h"

class HeistProps : public Crew {};

TEST_F(HeistProps, AVaultDoorFliesFromItsFirstPlaceEachTime) {
    SceneObject &vault = SceneObject::New("Vault");
    vault.SetPosition({0, 4, 20});
    auto &door = vault.Add<VaultDoorPieces>();
    // Pieces start inactive, so a piece seen later was switched on by the door. The small collider
    // is what lets InSphere find the door, or miss it.
    const auto add = [&](Vec3 place) -> Body & {
        SceneObject &piece = vault.AddChild("Piece", place);
        piece.Add<SphereCollider>().SetRadius(0.1f);
        piece.SetActive(false);
        return piece.Add<Body>();
    };
    door.mainDoor = add(Zero);
    door.mainDoor->SetKinematic(true);
    for (std::size_t i = 0; i < door.pieces.size(); ++i)
        door.pieces[i] = add({static_cast<float>(i) * 0.4f, 0, -0.5f});
    door.explosion = vault.AddChild("Blast", {1, 0, 1});
    door.endPos = {0, 3.2f, 24};
    door.endRot = {90, 0, 0};

    // The second round starts with the door lying at its end position. It passes the first check
    // only if Explode puts the door back before it flies again.
    for (int blast = 0; blast < 2; ++blast) {
        door.Explode();
        EXPECT_LT(Distance(door.mainDoor->Position(), vault.Position()), 0.01f) << "blast " << blast;
        EXPECT_TRUE(Physics::InSphere(door.mainDoor->Position(), 0.05f, AllLayers).size());
        Pass(0.5f);
        EXPECT_GT(Distance(door.mainDoor->Position(), door.endPos), 0.5f) << "it takes a second";
        Pass(1);
        EXPECT_LT(Distance(door.mainDoor->Position(), door.endPos), 0.01f);
        // The door is at the end position by now, yet the search there finds no collider.
        EXPECT_TRUE(Physics::InSphere(door.endPos, 0.05f, AllLayers).empty()) << "it lies in nobody's way";
        EXPECT_GT(Distance(door.pieces[0]->Position(), vault.Position()), 1) << "fragments are thrown away";
        EXPECT_TRUE(door.pieces[0]->Object().IsActive()) << "and stay when one plays alone";
    }
    door.Hide();
    EXPECT_FALSE(door.mainDoor->Object().IsActive());
    // With the vault inactive no time passes between call and check, so Explode must put the door
    // at its end at once and leave the fragments off.
    vault.SetActive(false);
    door.Explode();
    EXPECT_LT(Distance(door.mainDoor->Position(), door.endPos), 0.01f) << "nobody sees it fly";
    EXPECT_FALSE(door.pieces[0]->Object().IsActive());
}

TEST_F(HeistProps, ABlastHurtsByDistanceOnTheSameFloor) {
    Gather(Team::Robbers);
    const Vec3 player = PlayerPosition::Instance->position();
    auto &blast = SceneObject::New("Blast").Add<TheExplosion>();
    // The last place is only about 4.5 m away, nearer than the one that costs 40, but it is 4 m
    // higher and must cost nothing.
    struct {
        Vec3 away;
        float damage;
    } cases[]{{{4, 0, 0}, 200}, {{10, 0, 0}, 40}, {{15, 0, 0}, 0}, {{2, 4, 0}, 0}};
    for (const auto &one : cases) {
        // Refilled before each blast, so that losses do not add up and 200 does not kill.
        GameManager::Instance->SetPlayerHealth(300, 0);
        blast.Object().SetPosition(player + one.away);
        blast.Explode();
        EXPECT_NEAR(300 - Player().health->GetHealth(), one.damage, 0.5f) << one.away.x << " m away";
    }
}

TEST_F(HeistProps, ADrillGoesOnWhenItIsShownAgain) {
    SceneObject &object = SceneObject::New("Drill");
    auto &drill = object.Add<TheDrill>();
    drill.sparksParticles = object.AddChild("Sparks").Add<Particles>([](Particles &sparks) { sparks.playing = false; });
    drill.rigidBody = object.Add<Body>([](Body &body) { body.SetKinematic(true); });
    drill.StartDrill();
    drill.HideDrill();
    drill.MoveDrill({1, 2, 3}, {-90, 0, 50});
    EXPECT_EQ(object.Position(), Vec3(1, 2, 3));
    // Cleared by hand, so that sparks seen playing afterwards can only come from ShowDrill.
    drill.sparksParticles->playing = false;
    drill.ShowDrill();
    EXPECT_TRUE(drill.isDrilling && drill.sparksParticles->playing);
    EXPECT_EQ(object.Layer(), layer::Drill);
    drill.StopDrill();
    EXPECT_FALSE(drill.isDrilling);
}

TEST_F(HeistProps, ScreensBlinkUntilCodeRunsOverThem) {
    SceneObject &object = SceneObject::New("Console");
    MeshRenderer &screen = object.Add<MeshRenderer>(
        [](MeshRenderer &made) { made.materials = {std::make_shared<Material>(Material::Kind::Unlit)}; });
    auto &console = object.Add<ConsoleHacking>();
    console.hackingSpeed = {0.01f, 0.01f};
    // The two samples, at 0.8 and 1.55 seconds, must fall into different halves of the blinking.
    Pass(0.8f);
    const Vec2 first = screen.OwnMaterial().textureOffset;
    Pass(0.75f);
    const Vec2 second = screen.OwnMaterial().textureOffset;
    EXPECT_EQ(first, Vec2(0.5f, 0.5f));
    EXPECT_EQ(second, Vec2(0.5f, 0));
    console.hacking = true;
    float lowest = 0;
    for (int frame = 0; frame < 120; ++frame) {
        PassFrame();
        const Vec2 offset = screen.OwnMaterial().textureOffset;
        lowest = std::min(lowest, offset.y);
        // The first 31 frames are left out, as the sideways offset of 0.5 from the blinking may
        // still be there.
        if (frame > 30) {
            EXPECT_EQ(offset.x, 0);
        }
    }
    EXPECT_GT(lowest, -1);
    EXPECT_LT(lowest, -0.9f) << "it runs through the whole picture";
}
