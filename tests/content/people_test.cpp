/*
 * Builds male and female people in a test world, sets switches on their animators, lets frames
 * pass and then measures bones or asks which state is playing. Make has to run before Do or Bone,
 * because both work on the person it stores. Tests that need more than one person destroy the old
 * root and pass a frame before building the next, so poses and switches do not carry over between
 * builds. Limits on position are in metres, and sampling begins once the animator has had time to
 * blend into the pose.
 */
#include "content/people/clips.h"
#include "content/people/person.h"
#include "support/world.h"

using namespace content;

namespace {

class PeopleTest : public World {
protected:
    // Overwrites root and person without destroying what they pointed to, so a loop that calls
    // this again has to destroy root first.
    Person &Make(Build build) {
        root = &SceneObject::New("somebody");
        person = BuildPerson(*root, build);
        return person;
    }
    void Do(const char *movement) {
        // Sets all four switches, not just the wanted one, so that an earlier movement cannot stay
        // on beside the new one. Do("Walking") turns Walking on and Idle, Jogging and Running off;
        // a name outside the list would turn all four off.
        for (const char *one : {"Idle", "Walking", "Jogging", "Running"})
            person.animator->Set(one, std::string_view(one) == movement);
    }
    Vec3 Bone(int bone) const { return person.animator->bones[bone]->Position(); }

    SceneObject *root = nullptr;
    Person person{};
};

}

TEST_F(PeopleTest, FeetOnTheGroundStayWhereTheyAre) {
    struct Case {
        const char *movement;
        float speed;
        bool crouching = false, aiming = false;
        // Cases without an extra switch still set this one, to 0, which lets the loop run the same
        // calls for each case.
        const char *also = "Grips"; // one more switch
        int value = 0;
    } cases[] = {{"Idle", 0}, {"Walking", 1}, {"Walking", 1.4f}, {"Walking", -1}, {"Jogging", 3.5f}, {"Running", 4},
        {"Running", 5}, {"Running", 7}, {"Walking", 1, true}, {"Walking", 1.2f, false, true}, {"Idle", 0, true},
        {"Running", 4.8f, false, false, "Afraid", 1}, {"Walking", 1.1f, false, false, "Cuffed", 1},
        {"Walking", 1, false, false, "Gait", 1}, {"Walking", 1.2f, false, false, "Gait", 2},
        {"Walking", 1.4f, false, false, "Gait", 3}, {"Idle", 0, false, false, "Manner", 1},
        {"Idle", 0, false, false, "Manner", 5}, {"Idle", 0, false, false, "Manner", 6},
        {"Idle", 0, false, false, "Manner", 8}};
    for (Build build : {Build::Male, Build::Female}) {
        for (const Case &one : cases) {
            Make(build);
            Do(one.movement);
            person.animator->Set("Crouching", one.crouching);
            person.animator->Set("Aiming", one.aiming);
            person.animator->Set(one.also, one.value);
            // Read before a frame of this case has passed. The height of the foot bone serves as
            // the distance from that bone down to its sole, hence the minus sign in the heel's
            // point.
            const float sole = Bone(bone::LeftFoot).y;
            // The point is fixed in the space of its bone. "at" is the world position where it
            // last touched down, and "down" tells whether it was touching in the frame before.
            struct Contact {
                int bone;
                Vec3 point;
                Vec3 at = Zero;
                bool down = false;
            };
            // Heels and balls, seen from their bones
            std::vector<Contact> contacts;
            for (int foot : {int(bone::LeftFoot), int(bone::RightFoot)})
                contacts.push_back({foot, {0, -sole, -0.045f}});
            for (int toes : {int(bone::LeftToes), int(bone::RightToes)})
                contacts.push_back({toes, {0, -Bone(toes).y, 0}});
            // Worst is the longest slide of any contact, lowest the deepest point that any of them
            // reached.
            float worst = 0, lowest = 1;
            constexpr float Frame = 1.0f / 60;
            for (int frame = 0; frame < 300; frame++) {
                // The test moves the root itself, so a planted foot stays put only if the
                // animation carries it back at the same speed. Working from the frame number
                // avoids summing up rounding errors: at 1.4 m/s, frame 150 stands at 3.5 m.
                root->SetPosition({0, 0, one.speed * Frame * frame});
                PassFrame(Frame);
                // The first 100 frames, about 1.7 s, are not measured, which leaves 200. As no
                // contact is marked down until then, the first touch that counts also sets its
                // place.
                if (frame < 100) continue; // into the stride
                for (Contact &contact : contacts) {
                    const Vec3 now = person.animator->bones[contact.bone]->ToWorld(contact.point);
                    lowest = std::min(lowest, now.y);
                    const bool down = now.y < 0.008f;
                    // The place is stored just on the change from up to down. Storing it while the
                    // foot stays down would hide a slow slide, since each frame would be compared
                    // with itself.
                    if (down && !contact.down) contact.at = now;
                    contact.down = down;
                    if (down) worst = std::max(worst, Length(Flat(now - contact.at)));
                }
            }
            EXPECT_LT(worst, 0.02f) << one.movement << " at " << one.speed << (one.crouching ? " crouching " : " ")
                                    << one.also << one.value << (build == Build::Female ? ", she" : ", he");
            EXPECT_GT(lowest, -0.02f) << one.movement << " at " << one.speed;
            root->Destroy();
            PassFrame();
        }
    }
}

/// Or shots at it would miss: what they meet is 1.1 m high and 0.56 m thick.
TEST_F(PeopleTest, WhoCrouchesKeepsHisHeadLow) {
    for (Build build : {Build::Male, Build::Female}) {
        const Skeleton &skeleton = Skeleton::Of(build);
        // Height of the crown above the head bone in the standing pose. Used as an offset within
        // the bone's own space, it follows the head when crouching tilts it.
        const float crown = skeleton.Crown() - skeleton.standing[bone::Head].position.y;
        for (const char *movement : {"Idle", "Walking"}) {
            Make(build);
            Do(movement);
            person.animator->Set("Crouching", 1);
            Pass(1);
            for (int frame = 0; frame < 60; frame++) {
                PassFrame(1.0f / 30);
                const SceneObject &head = *person.animator->bones[bone::Head];
                const Vec3 top = head.ToWorld({0, crown, 0}), middle = head.ToWorld({0, crown / 2, 0});
                ASSERT_LT(top.y, 1.1f) << movement;
                // Half of the 0.56 m thickness. The test never moves the root, so the distance is
                // taken from the world's origin, even while walking.
                ASSERT_LT(Length(Flat(middle)), 0.28f) << movement;
            }
            root->Destroy();
            PassFrame();
        }
    }
}

TEST_F(PeopleTest, EveryAnimationOfTheGameHasItsState) {
    Make(Build::Male);
    // The position in this list is the value given to OtherAnimation, so order matters and the
    // loop's 28 has to match the length. Both 0 and 1 mean Idle, and 27 means Sleep.
    const char *const names[] = {"Idle", "Idle", "Surrender1", "Surrender2", "Surrender3", "Surrender4", "Hide",
        "Dance1", "Dance2", "Dance3", "Dance4", "Dance5", "Dance6", "Dance7", "Dance8", "Singing", "Talking1",
        "Talking2", "Talking3", "PhoneTalking", "Sit1", "Sit2", "Sit3", "Sit4", "Lay1", "Lay2", "Lay3", "Sleep"};
    // One person goes through all the numbers, so each state also has to be reachable from the one
    // before it within 0.1 s.
    for (int number = 0; number < 28; number++) {
        person.animator->Set("OtherAnimation", number);
        Pass(0.1f);
        EXPECT_TRUE(person.animator->IsIn(names[number])) << number;
    }
    // Back to 0, so that the base layer follows the movement switches again. Run, Jump and Hit2
    // must then play at the same time on layers 0, 1 and 4, and the last two must give way to None
    // by themselves.
    person.animator->Set("OtherAnimation", 0);
    Do("Running");
    person.animator->Trigger("Jump");
    // Set before the trigger, because the number decides which of the hits is played.
    person.animator->Set("HitNo", 2);
    person.animator->Trigger("Hit");
    Pass(0.1f);
    EXPECT_TRUE(person.animator->IsIn("Run"));
    EXPECT_TRUE(person.animator->IsIn("Jump", 1));
    EXPECT_TRUE(person.animator->IsIn("Hit2", 4));
    Pass(1.2f);
    EXPECT_TRUE(person.animator->IsIn("None", 1));
    EXPECT_TRUE(person.animator->IsIn("None", 4));
}

TEST_F(PeopleTest, NobodySinksIntoTheGroundOrFloats) {
    for (Build build : {Build::Male, Build::Female}) {
        Make(build);
        // Starts at 2, since 0 and 1 stand for Idle.
        for (int number = 2; number < 28; number++) {
            person.animator->Set("OtherAnimation", number);
            // Lets the blend from the previous state finish; bones halfway between two poses could
            // be at heights that belong to neither.
            Pass(0.6f);
            float lowest = 10;
            for (float time = 0; time < 2; time += 0.1f) {
                PassFrame(0.1f);
                for (const Ref<SceneObject> &bone : person.animator->bones)
                    lowest = std::min(lowest, bone->Position().y);
            }
            // Bones lie inside the body, so the lowest may hover up to 16 cm above the ground, but
            // it may hardly go below.
            EXPECT_GT(lowest, -0.01f) << person.animator->StateName();
            EXPECT_LT(lowest, 0.16f) << person.animator->StateName();
        }
        root->Destroy();
        PassFrame();
    }
}
