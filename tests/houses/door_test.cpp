/*
 * Drives a Door through simulated time and checks its leaf, its navigation link and its limits on
 * use, then looks up interiors by number. The fixture builds one door with a single leaf, and the
 * tests call the door directly and let time pass to see the movement. Opening takes effect over
 * several frames, so the state right after a call differs from the state once the leaf has come to
 * rest.
 */
#include "core/layers.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "houses/door.h"
#include "houses/interiors.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "support/world.h"

using namespace game;

namespace {

// Holds a frame object with the Door on it and a child object as the leaf that moves.
class DoorTest : public World {
protected:
    DoorTest() {
        SceneObject &frame = SceneObject::New("Door");
        leaf = &frame.AddChild("Leaf");
        // The leaf both slides and turns: fully open it stands at x = 1, turned by 90 degrees
        // about y. The frame passed at the end lets the new door start before a test uses it.
        door = &frame.Add<Door>([&](Door &made) {
            DoorInfo info;
            info.movePos = info.moveRot = true;
            info.openPos = {1, 0, 0};
            info.openRot = {0, 90, 0};
            info.doorTransform = *leaf;
            made.doors = {info};
        });
        PassFrame();
    }
    Door *door;
    SceneObject *leaf;
};

}

TEST_F(DoorTest, SwingsOpenAndShut) {
    door->OpenDoor();
    Pass(0.4f);
    // After 0.4 seconds the leaf is still under way and IsOpen stays false; by one second it has
    // arrived. Its layer differs too: Default while it moves, InteriorProps once it is open.
    EXPECT_TRUE(door->isMoving);
    EXPECT_FALSE(door->IsOpen());
    EXPECT_GT(leaf->LocalPosition().x, 0.2f);
    EXPECT_EQ(leaf->Layer(), layer::Default);
    Pass(0.6f);
    EXPECT_TRUE(door->IsOpen());
    EXPECT_FALSE(door->isMoving);
    EXPECT_NEAR(leaf->LocalAngles().y, 90, 0.1f);
    EXPECT_EQ(leaf->Layer(), layer::InteriorProps);
    door->CloseDoor();
    Pass(1);
    EXPECT_FALSE(door->IsOpen());
    EXPECT_NEAR(leaf->LocalPosition().x, 0, 1e-5f);
}

TEST_F(DoorTest, SweepsNobodyAside) {
    auto &wood = leaf->Add<BoxCollider>();
    wood.Set({0.5f, 1.1f, 0}, {1, 2.2f, 0.07f});
    door->doors.front().collider = wood;
    door->Object().Add<LeavesSwingPast>();
    // He stands 0.36 from the middle of the shut leaf. Less his radius of 0.3 and half the wood's
    // thickness, 0.035, that leaves a gap of 0.025, so he starts out untouched.
    const Vec3 before(0.62f, 0, -0.36f);
    SceneObject &person = SceneObject::New("Person");
    person.SetPosition(before);
    auto &body = person.Add<WalkerCapsule>();
    body.SetRadius(0.3f);
    body.SetCentre({0, 1, 0});
    door->OpenDoor();
    // Fifty steps of 0.02 make the one second an opening needs. The empty move in each step gives
    // the capsule its chance to be pushed by an overlapping leaf.
    for (int step = 0; step < 50; ++step) {
        Pass(0.02f);
        body.Move(Zero);
    }
    EXPECT_TRUE(door->IsOpen());
    EXPECT_TRUE(wood.IsEnabled()) << "an open leaf is as solid as before";
    EXPECT_LT(glm::distance(person.Position(), before), 0.05f);
}

TEST_F(DoorTest, WhoeverIsFarAwayFindsItDone) {
    door->OpenDoor();
    Pass(0.2f);
    // Switching the object off in mid-swing finishes the movement at once, with the leaf at its
    // end position. Closing it while it is off needs no time either.
    door->Object().SetActive(false); // its block has been dropped
    EXPECT_TRUE(door->IsOpen());
    EXPECT_FALSE(door->isMoving);
    EXPECT_FLOAT_EQ(leaf->LocalPosition().x, 1);
    door->CloseDoor();
    EXPECT_FALSE(door->IsOpen());
}

TEST_F(DoorTest, ATeleportStaysShut) {
    door->teleport = SceneObject::New("Inside");
    door->teleport->SetPose({3, 4, 5}, FromAngles(0, 30, 0));
    // A door with a teleport target doesn't open even when told to; it only hands out the pose of
    // that target through the two references.
    door->FastOpen();
    EXPECT_FALSE(door->IsOpen());
    Vec3 place = Zero, angles = Zero;
    door->TeleportPosition(place, angles);
    EXPECT_EQ(place, Vec3(3, 4, 5));
    EXPECT_NEAR(angles.y, 30, 0.01f);
}

TEST_F(DoorTest, LocksAndRests) {
    door->offMeshLink = door->Object().Add<NavLink>();
    door->LockDoor();
    // The navigation link follows the lock, so paths through the door close and open with it.
    EXPECT_FALSE(door->offMeshLink->IsOpen());
    door->UnlockDoor();
    EXPECT_TRUE(door->offMeshLink->IsOpen());
    EXPECT_TRUE(door->CanOpen());
    door->availableForRobbers = false;
    EXPECT_FALSE(door->CanOpen()) << "a robber walks into the cops' rooms";
    Pass(1.5f);
    EXPECT_FALSE(door->IsCoolDown());
    door->CoolDown();
    EXPECT_TRUE(door->IsCoolDown());
    // The rest is over within 1.2 seconds of CoolDown.
    Pass(1.2f);
    EXPECT_FALSE(door->IsCoolDown());
}

TEST_F(DoorTest, InteriorsAreFoundByNumber) {
    auto &manager = SceneObject::New("Interiors").Add<InteriorsManager>();
    auto &house = SceneObject::New("House").Add<InteriorConfig>([](InteriorConfig &config) { config.interiorId = 5; });
    SceneObject::New("Register").Add<InteriorRegister>([&](InteriorRegister &entry) { entry.interiorConfig = house; });
    PassFrame();
    // The list is indexed by interior number, so a single house with number 5 makes six slots.
    // Numbers below the range, in a gap or past the end all give null.
    EXPECT_EQ(manager.interiors.size(), 6u);
    for (int number : {-1, 3, 6})
        EXPECT_EQ(manager.Interior(number), nullptr) << number;
    EXPECT_EQ(manager.Interior(5), &house);
}
