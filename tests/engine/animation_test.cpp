/*
 * Runs an Animator on a single arm bone through simulated time and reads the outcome back from the
 * bone's angles. Pointer() builds a plan of two layers whose clips turn at a steady rate, so that
 * an expected yaw can be worked out from the time that has passed. The fixture hands this plan to
 * the animator; the tests set parameters, let frames pass and compare. Parameters act in the next
 * frame, hence the PassFrame(0) after many a Set. The limb tests bring their own bones, first as
 * bare geometry and then on top of a clip.
 */
#include "engine/animation.h"
#include "support/world.h"

using namespace engine;
using Test = AnimatorPlan::Condition::Test;

namespace {

// The yaw climbs evenly from 0 to the given degrees: with 90 degrees, seven tenths of the clip
// give 63.
std::shared_ptr<Clip> Turning(const char *name, float length, float degrees, bool loops = true) {
    auto clip = std::make_shared<Clip>(name, length, loops);
    clip->Turn("arm", 0, {0, 0, 0}).Turn("arm", length, {0, degrees, 0});
    return clip;
}

/// A pointer that stands, goes round, and nods on top of either.
std::shared_ptr<AnimatorPlan> Pointer() {
    auto plan = std::make_shared<AnimatorPlan>();
    // "pace" starts at 1 because it multiplies the speed of "Go"; at 0 that state would stand
    // still.
    plan->parameters = {{"go", 0}, {"pace", 1}, {"kick", 0}, {"mood", 0}, {"nod", 0}};
    plan->AddState(0, "Stand", Turning("stand", 1, 0)).ways = {{"Go", {{"go"}}, 0.2f}};
    auto &go = plan->AddState(0, "Go", Turning("go", 0.5f, 90));
    go.speedParameter = "pace";
    go.ways = {{"Stand", {{"go", Test::Off}}, 0}};
    // This way has no condition but a state time of 1, so it opens when the clip has run through
    // once, after 0.5 seconds.
    plan->AddState(0, "Kick", Turning("kick", 0.5f, 40, false)).ways = {{"Stand", {}, 0.1f, 1}};
    // Both conditions must hold in the same frame, and a "mood" of exactly 1 is not enough.
    plan->layers[0].anyState = {{"Kick", {{"kick", Test::Triggered}, {"mood", Test::Greater, 1}}, 0.2f}};
    // Without a clip the upper layer adds nothing, which leaves the lower one as it is until "nod"
    // is set.
    plan->AddState(1, "Nothing", nullptr).ways = {{"Nod", {{"nod"}}, 0}};
    auto nod = std::make_shared<Clip>("nod", 1.0f);
    // A single key holds the arm at 30 degrees about x for the whole clip.
    nod->Turn("arm", 0, {30, 0, 0});
    plan->AddState(1, "Nod", nod).ways = {{"Nothing", {{"nod", Test::Off}}, 0}};
    plan->layers[1].additive = true;
    return plan;
}

class AnimationTest : public World {
protected:
    AnimationTest() : object(SceneObject::New("pointer")) {
        arm = &object.AddChild("arm", {0, 1, 0});
        animator = &object.Add<Animator>([](Animator &made) { made.SetPlan(Pointer()); });
    }
    float Yaw() const { return DeltaAngle(0, arm->LocalAngles().y); }

    SceneObject &object;
    SceneObject *arm;
    Animator *animator;
};

}

TEST_F(AnimationTest, TimeCountsLoopsAndFollowsThePace) {
    animator->Set("go", true);
    PassFrame(0);
    ASSERT_TRUE(animator->IsIn("Go"));
    Pass(1.35f);
    // State time counts clip lengths and keeps the finished loops: 1.35 s / 0.5 s = 2.7. The
    // remaining 0.7 of 90 degrees is the 63 below.
    EXPECT_NEAR(animator->StateTime(), 2.7f, 0.01f);
    EXPECT_NEAR(Yaw(), 63, 1);
    animator->Set("pace", 0.5f);
    // At half pace 0.3 s advance the clip by 0.15 s, which is 0.3 of its length: 2.7 becomes 3.0.
    Pass(0.3f);
    EXPECT_NEAR(animator->StateTime(), 3.0f, 0.01f);
    animator->speed = 0;
    Pass(1);
    EXPECT_NEAR(animator->StateTime(), 3.0f, 0.01f);
}

TEST_F(AnimationTest, TriggersWaitForTheirOtherConditionsAndWorkOnce) {
    animator->Trigger("kick");
    Pass(0.1f);
    EXPECT_TRUE(animator->IsIn("Stand"));
    animator->Set("mood", 2);
    PassFrame(0);
    EXPECT_TRUE(animator->IsIn("Kick"));
    // Taking the way uses the trigger up, otherwise "Kick" would be entered again and again.
    EXPECT_EQ(animator->Get("kick"), 0);
    // 0.45 s are 0.9 of the kick, still short of its end; the next 0.1 s go past it.
    Pass(0.45f);
    EXPECT_TRUE(animator->IsIn("Kick"));
    Pass(0.1f);
    EXPECT_TRUE(animator->IsIn("Stand")); // its clip has been played
    animator->Trigger("kick");
    animator->ResetTrigger("kick");
    Pass(0.1f);
    EXPECT_TRUE(animator->IsIn("Stand"));
}

TEST_F(AnimationTest, LayersLieOnTopOfEachOther) {
    animator->Set("go", true);
    animator->Set("nod", true);
    PassFrame(0);
    // 0.75 s are one and a half rounds, so the yaw is half of 90. The fade of 0.2 s into "Go" is
    // long over.
    Pass(0.75f);
    EXPECT_NEAR(Yaw(), 45, 2);
    EXPECT_NEAR(DeltaAngle(0, arm->LocalAngles().x), 30, 0.5f);
    animator->Set("nod", false);
    PassFrame(0);
    EXPECT_NEAR(DeltaAngle(0, arm->LocalAngles().x), 0, 0.5f);
}

TEST_F(AnimationTest, BlendsRunFromOldToNewWithoutJumps) {
    animator->Set("go", true);
    animator->Set("pace", 0);
    // Starts "Go" at nine tenths, 81 degrees, where a pace of 0 holds it.
    animator->Play("Go", 0, 0.9f);
    PassFrame(0);
    ASSERT_NEAR(Yaw(), 81, 1);
    animator->Trigger("kick");
    animator->Set("mood", 2);
    float before = Yaw();
    for (int frame = 0; frame < 60; frame++) { // the way out of "Kick" is left again while its fade runs
        PassFrame(0.02f);
        // The kick itself turns by only 1.6 degrees a frame (40 degrees in 25 frames), while a cut
        // from 81 to its first pose would be far above 25.
        EXPECT_LT(std::abs(DeltaAngle(before, Yaw())), 25) << frame;
        before = Yaw();
    }
}

TEST_F(AnimationTest, BeginsAnewOnlyWhenTheObjectWasOff) {
    animator->Set("go", true);
    Pass(0.7f);
    // Switching off the component alone keeps parameters and state, so "Go" is still running
    // afterwards.
    animator->SetEnabled(false);
    arm->SetLocalAngles({10, 20, 30});
    Pass(0.2f);
    EXPECT_NEAR(Yaw(), 20, 0.1f); // whoever else poses the bones has them alone
    animator->SetEnabled(true);
    PassFrame(0);
    EXPECT_TRUE(animator->IsIn("Go"));

    // Switching off the whole object sets parameters and states back to their start.
    object.SetActive(false);
    EXPECT_EQ(animator->Get("go"), 0);
    animator->Set("nod", true); // may be told before it is on
    object.SetActive(true);
    PassFrame(0);
    EXPECT_TRUE(animator->IsIn("Stand"));
    EXPECT_TRUE(animator->IsIn("Nod", 1));
}

TEST_F(AnimationTest, BonesThatWerePulledApartJoinAgain) {
    animator->SetEnabled(false);
    animator->bones[bone::Head] = arm;
    animator->SetPlan(nullptr);
    animator->SetPlan(Pointer());
    animator->SetEnabled(true);
    animator->SetEnabled(false);
    arm->SetPosition({3, 0, 3});
    animator->SetEnabled(true);
    // No frame has passed since the animator came on, so it is the switching on that puts the bone
    // back to its place from before.
    EXPECT_EQ(arm->LocalPosition(), Vec3(0, 1, 0));
}

TEST_F(AnimationTest, ClipsTellWhenAMomentHasPassed) {
    struct Listener : Component {
        int steps = 0;
        Listener() { Receive("Step", &Listener::Step); }
        void Step() { steps++; }
    };
    auto clip = std::make_shared<Clip>("walk", 1.0f);
    clip->messages = {{0, "Step"}, {0.5f, "Step"}};
    auto plan = std::make_shared<AnimatorPlan>();
    plan->AddState(0, "Walk", clip);
    Listener &listener = object.Add<Listener>();
    animator->SetPlan(plan);
    // Moments 0, 0.5, 1, 1.5 and 2 make five. Ending at 2.25, halfway between two of them, keeps
    // rounding from changing the count.
    Pass(2.25f);
    EXPECT_EQ(listener.steps, 5);
}

TEST(Limbs, ReachTheirGoalsAndBendTheirOwnWay) {
    const Vec3 thigh{0, -0.43f, 0}, shin{0, -0.42f, 0}, root{0.1f, 0.9f, 0};
    struct Case {
        Vec3 goal, pole;
        bool leg;
    } cases[] = {
        {{0.1f, 0.3f, 0.2f}, {0.1f, 0.8f, 1}, true}, {{0.4f, 0.5f, -0.3f}, {0.1f, 0.8f, 1}, true},
        {{0.3f, 0.9f, 0.5f}, {0.1f, 0, -1}, false}, {{0.1f, 1.5f, 0.1f}, {1, 1, -1}, false},
        {{0.1f, 0.052f, 0}, {0.1f, 0.5f, 1}, true}, // all but stretched
    };
    for (const Case &one : cases) {
        const LimbTurns turns = ReachWithLimb(root, thigh, shin, one.goal, one.pole, one.leg);
        // Both turns are given in the space of the root, so the lower one is not multiplied by the
        // upper one.
        const Vec3 joint = root + turns.upper * thigh, end = joint + turns.lower * shin;
        EXPECT_LT(Distance(end, one.goal), 0.003f);
        const Vec3 along = Normalized(one.goal - root);
        // Seen along the line from root to goal, the joint must lie on the same side as the pole.
        EXPECT_GT(glm::dot(ProjectOnPlane(joint - root, along), ProjectOnPlane(one.pole - root, along)), 0);
        // Both bones turn about the same x axis.
        EXPECT_NEAR(glm::dot(turns.upper * Right, turns.lower * Right), 1, 1e-3f);
    }
    // Out of reach: stretched towards the goal
    const LimbTurns far = ReachWithLimb(root, thigh, shin, {0.1f, -5, 0}, {0, 0, 1}, true);
    // Both bones hang straight down: 0.9 - 0.43 - 0.42 = 0.05.
    EXPECT_NEAR((root + far.upper * thigh + far.lower * shin).y, 0.05f, 0.01f);
}

TEST_F(AnimationTest, GoalsAreMetAfterTheClips) {
    struct Reaching : Component {
        Ref<SceneObject> handle;
        float weight = 1;
        void OnInverseKinematics(Animator &on) override {
            on.SetBoneRotation(bone::Chest, FromAngles(0, 20, 0));
            on.SetGoal(Animator::Goal::RightHand, handle->Position(), weight, handle->Rotation(), weight);
            on.SetHint(Animator::Hint::RightElbow, {2, 0.5f, 0}, weight);
        }
    };
    SceneObject &body = SceneObject::New("body");
    // Away from the origin and turned, so that a mix-up of world and local space would show.
    body.SetPose({3, 0, 5}, FromAngles(0, 130, 0));
    SceneObject &chest = body.AddChild("chest", {0, 1.2f, 0});
    // The arm's bones run along their own z, which this turn points sideways along x.
    SceneObject &upper = chest.AddChild("upper", {0.2f, 0.2f, 0}, LookRotation({1, 0, 0}, Forward));
    SceneObject &lower = upper.AddChild("lower", {0, 0, 0.3f});
    SceneObject &hand = lower.AddChild("hand", {0, 0, 0.28f});
    SceneObject &handle =
        chest.AddChild("handle", {0, 0.1f, 0.35f}, FromAngles(10, 0, 40)); // hangs on a bone that is turned, too
    Reaching &reaching = body.Add<Reaching>([&](Reaching &made) { made.handle = handle; });
    body.Add<Animator>([&](Animator &made) {
        made.bones[bone::Chest] = chest;
        made.bones[bone::RightUpperArm] = upper;
        made.bones[bone::RightLowerArm] = lower;
        made.bones[bone::RightHand] = hand;
        auto plan = std::make_shared<AnimatorPlan>();
        auto clip = std::make_shared<Clip>("still", 1.0f);
        // Turns of zero leave these bones in the pose they were built in, as the check of the
        // upper arm at weight 0 relies on.
        clip->Turn(bone::RightUpperArm, 0, Zero)
            .Turn(bone::RightLowerArm, 0, Zero)
            .Turn(bone::RightHand, 0, Zero)
            .Turn(bone::Chest, 0, Zero);
        plan->AddState(0, "Still", clip);
        made.SetPlan(plan);
    });
    Pass(0.1f);
    EXPECT_LT(Distance(hand.Position(), handle.Position()), 0.002f);
    EXPECT_LT(Angle(hand.Rotation(), handle.Rotation()), 0.5f);
    // With no weight the arm has to return to the clip's pose instead of keeping its last reach.
    // The chest stays at 20 degrees, since its turn takes no weight.
    reaching.weight = 0;
    Pass(0.1f);
    EXPECT_LT(Angle(upper.LocalRotation(), LookRotation({1, 0, 0}, Forward)), 0.5f);
    EXPECT_NEAR(ToAngles(chest.LocalRotation()).y, 20, 0.1f);
}
