/*
 * Components write each hook they receive into one shared journal, and the tests compare that
 * text, word for word, with the order they expect. A test builds objects, passes frames of a
 * chosen length and takes the journal, which also empties it, so an expectation covers what
 * happened since the last take. Frames of 0.001 s bring the frame hooks without a step. The later
 * tests use the same journal for scene changes, messages and events. Where errors are provoked,
 * expectedErrors holds their number.
 */
#include "support/world.h"

#include "engine/jobs.h"
#include "engine/time.h"

#include <thread>

namespace engine {
namespace {

static std::vector<std::string> journal;

// Moves the lines out and leaves the journal empty, so nothing is compared twice. {"a.setup",
// "a.created"} becomes "a.setup a.created".
static std::string TakeJournal() {
    std::string text;
    for (const std::string &line : std::exchange(journal, {}))
        text += (text.empty() ? "" : " ") + line;
    return text;
}

/// Writes down which hooks run, and does what a test asks for in one of them.
class Witness : public Component {
public:
    std::string name = "w";
    // Keyed by the words given to Note, so the hook OnLateFrame is found under "late".
    std::map<std::string, std::function<void()>> actions;

    void Note(const std::string &hook) {
        journal.push_back(name + "." + hook);
        // The action is swapped for an empty one before it is called. It therefore runs once, even
        // if it sets off the same hook again or throws, and the closure stays alive until its call
        // ends.
        if (auto action = actions.find(hook); action != actions.end()) std::exchange(action->second, [] {})();
    }

private:
    void OnSetUp() override { Note("setup"); }
    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnStart() override { Note("start"); }
    void OnStep() override { Note("step"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }
};

// A type of its own, so that SetHookOrder can move it without moving the plain Witness.
class EarlyWitness : public Witness {};

class LifecycleTest : public World {
protected:
    // The journal is static and outlives a test, so lines left by the one before must go.
    LifecycleTest() { journal.clear(); }

    // Name and switch are set in the callback, not on the returned reference, so they are in place
    // when the hooks write. A component added disabled still gets setup and created, but not
    // enabled.
    static Witness &AddTo(SceneObject &object, const std::string &name, bool enabled = true) {
        return object.Add<Witness>([&](Witness &one) {
            one.name = name;
            one.SetEnabled(enabled);
        });
    }

    /// A car with two seats; the second is stored switched off, and the car has a disabled part.
    Template car{"car", [](SceneObject &root) {
                     AddTo(root, "car");
                     AddTo(root, "alarm", false);
                     AddTo(root.AddChild("left"), "left");
                     SceneObject &right = root.AddChild("right");
                     // An inactive object gets only setup with the copy; created and enabled wait
                     // until it is first switched on.
                     right.SetActive(false);
                     AddTo(right, "right");
                 }};
};

// Each hook goes through the whole tree, parents first, before the next hook begins. Setup reaches
// all four parts, created leaves out the inactive right, and enabled leaves out the disabled alarm
// too.
TEST_F(LifecycleTest, HooksRunInOrder) {
    SceneObject &copy = car.Copy();
    EXPECT_EQ(TakeJournal(),
        "car.setup alarm.setup left.setup right.setup car.created alarm.created left.created car.enabled left.enabled");
    PassFrame(0.02f);
    EXPECT_EQ(TakeJournal(), "car.start left.start car.step left.step car.frame left.frame car.late left.late");

    copy.Find("right")->SetActive(true);
    EXPECT_EQ(TakeJournal(), "right.created right.enabled");
    // Off and on again brings disabled and enabled only: created and start come once in a
    // component's life, as the next frame confirms.
    copy.Find("left")->SetActive(false);
    copy.Find("left")->SetActive(true);
    EXPECT_EQ(TakeJournal(), "left.disabled left.enabled");
    PassFrame(0.001f);
    EXPECT_EQ(TakeJournal(), "right.start car.frame left.frame right.frame car.late left.late right.late");

    Ref<SceneObject> left = *copy.Find("left");
    // Destroy takes effect at the end of the next frame, after its late hooks. The alarm was never
    // enabled, so it gets destroyed without disabled before it.
    copy.Destroy();
    EXPECT_TRUE(left && TakeJournal().empty()) << "until the end of the frame it works as before";
    PassFrame(0.001f);
    EXPECT_EQ(TakeJournal(),
        "car.frame left.frame right.frame car.late left.late right.late car.disabled left.disabled right.disabled "
        "car.destroyed alarm.destroyed left.destroyed right.destroyed");
    EXPECT_FALSE(left);
}

TEST_F(LifecycleTest, HooksMaySwitchAndDestroyTheirOwnObject) {
    struct Case {
        const char *hook;
        std::function<void(SceneObject &)> action;
        const char *expected;
    };
    auto off = [](SceneObject &object) { object.SetActive(false); };
    auto offAndOn = [](SceneObject &object) { object.SetActive(false), object.SetActive(true); };
    auto destroy = [](SceneObject &object) { object.Destroy(); };
    const Case cases[] = {
        {"created", off, "a.setup b.setup a.created"},
        {"created", offAndOn,
            "a.setup b.setup a.created b.created a.enabled b.enabled a.start b.start a.frame b.frame a.late b.late"},
        {"created", destroy, "a.setup b.setup a.created b.created a.destroyed b.destroyed"},
        {"enabled", off, "a.setup b.setup a.created b.created a.enabled a.disabled"},
        {"start", off, "a.setup b.setup a.created b.created a.enabled b.enabled a.start a.disabled b.disabled"},
        {"frame", destroy,
            "a.setup b.setup a.created b.created a.enabled b.enabled a.start b.start a.frame b.frame a.late b.late "
            "a.disabled b.disabled a.destroyed b.destroyed"},
        {"frame", offAndOn,
            "a.setup b.setup a.created b.created a.enabled b.enabled a.start b.start a.frame a.disabled b.disabled "
            "a.enabled b.enabled b.frame a.late b.late"},
    };
    for (const Case &one : cases) {
        Template("two", [&](SceneObject &root) {
            // The closure refers to the case and to the root being built, so it has to run within
            // this turn of the loop.
            AddTo(root, "a").actions[one.hook] = [&] { one.action(root); };
            AddTo(root.AddChild("child"), "b");
        }).Copy();
        PassFrame(0.001f);
        EXPECT_EQ(TakeJournal(), one.expected) << one.hook;
        // Walks a copy of the list, so that destroying roots cannot disturb the loop. The frame
        // after it carries the destruction out, and clearing the journal keeps those lines from
        // the next case.
        for (SceneObject *root : std::vector(Scenes::Main().Roots()))
            root->Destroy();
        PassFrame(0.001f);
        journal.clear();
    }
}

TEST_F(LifecycleTest, ErrorsStaySmallAndAreNotRepeated) {
    SceneObject &object = SceneObject::New("object");
    Witness &first = AddTo(object, "a");
    // Note writes its line before the action throws, so a.start and a.frame still appear. A failed
    // start stops neither b nor the later hooks of a.
    first.actions["start"] = first.actions["frame"] = [] { throw std::runtime_error("on purpose"); };
    AddTo(object, "b");
    journal.clear();
    PassFrame(0.001f);
    EXPECT_EQ(TakeJournal(), "a.start b.start a.frame b.frame a.late b.late");
    expectedErrors = 2;
}

TEST_F(LifecycleTest, ClassesCanComeBeforeOthers) {
    SetHookOrder<EarlyWitness>(-1);
    Template("object", [](SceneObject &root) {
        AddTo(root, "a");
        // Naming it after Add is early enough here, because setup waits until the builder has
        // returned. Though added second, it comes first in every hook.
        root.Add<EarlyWitness>().name = "early";
    }).Copy();
    PassFrame(0.001f);
    EXPECT_EQ(TakeJournal(), "early.setup a.setup early.created a.created early.enabled a.enabled early.start a.start "
                             "early.frame a.frame early.late a.late");
}

TEST_F(LifecycleTest, CopiesMadeWhileBuildingWaitForTheWholeTree) {
    Template street("street", [&](SceneObject &root) {
        // The car is copied in before the street has its own witness, yet street.setup comes
        // first: hooks start from the root once the tree is complete.
        car.Copy(&root);
        AddTo(root, "street");
    });
    SceneObject &copy = street.Copy();
    EXPECT_EQ(TakeJournal(),
        "street.setup car.setup alarm.setup left.setup right.setup street.created car.created alarm.created "
        "left.created street.enabled car.enabled left.enabled");
    EXPECT_EQ(&copy.Child(0).Get<Witness>()->Object(), copy.Find("car"));
    // The example is built by running the builder again, but stays inactive, so setup is the only
    // hook it gets.
    EXPECT_FALSE(street.Example().IsActiveInTree());
    EXPECT_EQ(TakeJournal(), "street.setup car.setup alarm.setup left.setup right.setup");
}

TEST_F(LifecycleTest, ReferencesReadAsNoneAfterTheEnd) {
    Ref<SceneObject> object = SceneObject::New("object");
    Ref<Witness> witness = AddTo(*object, "w");
    Ref<Component> same = witness;
    EXPECT_EQ(same, witness);
    // Goes after one second: 0.9 s is too early, 0.9 + 0.2 = 1.1 s is past it.
    object->Destroy(1);
    Pass(0.9f);
    EXPECT_TRUE(object && witness);
    Pass(0.2f);
    EXPECT_FALSE(object || witness || same);
    // A new object may get the same memory; the old reference must not take it for its own. Using
    // an empty reference throws an error that names the type.
    SceneObject::New("takes the freed place");
    EXPECT_EQ(object, nullptr);
    try {
        witness->Note("never");
        FAIL();
    } catch (const std::exception &error) {
        EXPECT_NE(std::string(error.what()).find("Witness"), std::string::npos);
    }
}

TEST_F(LifecycleTest, PosesFollowTheTree) {
    SceneObject &car = SceneObject::New("car");
    SceneObject &wheel = car.AddChild("wheel", {1, 0, 2});
    std::uint32_t version = wheel.PoseVersion();
    // A turn of 90° about y takes local z to world x and local x to -z. The wheel at (1, 0, 2)
    // thus lands at (10 + 2, 0, -1), and its version changes though only its parent was written.
    car.SetPose({10, 0, 0}, FromAngles(0, 90, 0));
    EXPECT_TRUE(Nearly(wheel.Position(), Vec3(12, 0, -1)));
    EXPECT_NE(wheel.PoseVersion(), version);
    wheel.SetAngles({0, 180, 0});
    EXPECT_NEAR(wheel.LocalAngles().y, 90, 0.001f);

    // Built the other way round: what looked right looks left, and writing a pose reads back.
    car.SetLocalScale({-1, 1, 1});
    // A yaw of 30° points to (0.5, 0, 0.87). The parent's mirrored x makes that (-0.5, 0, 0.87),
    // which is a yaw of 330°.
    wheel.SetLocalRotation(FromAngles(0, 30, 0));
    car.SetRotation(NoRotation);
    EXPECT_NEAR(wheel.Angles().y, 330, 0.001f);
    EXPECT_TRUE(Nearly(Normalized(Vec3(wheel.Matrix()[2])), wheel.ForwardAxis()));
    wheel.SetPose({3, 4, 5}, FromAngles(10, 20, 30));
    EXPECT_TRUE(Nearly(wheel.Position(), Vec3(3, 4, 5)) && Nearly(wheel.Rotation(), FromAngles(10, 20, 30)));
    // Leaving the parent keeps the pose in the world, even out of a mirrored one. An object cannot
    // go below its own child, which would close a ring.
    wheel.SetParent(nullptr);
    EXPECT_TRUE(Nearly(wheel.Position(), Vec3(3, 4, 5)) && Nearly(wheel.Rotation(), FromAngles(10, 20, 30)));
    EXPECT_THROW(car.SetParent(&car.AddChild("below")), std::runtime_error);
}

// Scenes

TEST_F(LifecycleTest, TheOldSceneIsGoneBeforeTheNewOneIsCreated) {
    // Static, so that the scene functions need no capture and stay valid after this test has
    // returned.
    static Ref<Witness> old;
    static bool oldWasGone;
    Scenes::Register("first", [](Scene &) { old = AddTo(SceneObject::New("object"), "old"); });
    Scenes::Register("second",
        [](Scene &) { AddTo(SceneObject::New("object"), "new").actions["created"] = [] { oldWasGone = !old; }; });
    std::vector<std::string> told;
    SceneObject &listener = SceneObject::New("listener");
    // The listener has to outlive the first scene to hear of the second. Its witness is disabled
    // to keep its hooks out of the journal, yet its handlers are still called.
    listener.SurviveSceneChanges();
    Witness &owner = listener.Add<Witness>();
    Scenes::Loaded().Add(&owner, [&](const std::string &name, LoadMode) { told.push_back("+" + name); });
    Scenes::Unloaded().Add(&owner, [&](const std::string &name) { told.push_back("-" + name); });
    owner.SetEnabled(false);

    Scenes::Load("first");
    PassFrame(0.001f);
    ASSERT_TRUE(old && Scenes::IsLoaded("first"));
    journal.clear();

    // The false holds the finished load back at 0.9 while the old scene runs on. After Allow, a
    // single frame makes the whole change.
    SceneLoad load = Scenes::LoadInBackground("second", LoadMode::Only, false);
    Pass(0.5f);
    EXPECT_TRUE(old && !load.Done() && load.Progress() == 0.9f);
    load.Allow(true);
    journal.clear();
    PassFrame(0.001f);
    EXPECT_EQ(
        TakeJournal(), "old.disabled old.destroyed new.setup new.created new.enabled new.start new.frame new.late");
    EXPECT_TRUE(load.Done() && oldWasGone && !Scenes::IsLoaded("first") && Scenes::Main().Name() == "second");

    // The scene counts as unloaded at once, but the operation is done only after a frame.
    SceneLoad unload = Scenes::Unload("second");
    EXPECT_FALSE(Scenes::IsLoaded("second"));
    PassFrame();
    EXPECT_TRUE(unload.Done());
    EXPECT_EQ(told, (std::vector<std::string>{"+first", "-first", "+second", "-second"}));

    EXPECT_TRUE(Scenes::LoadInBackground("nowhere").Failed());
    expectedErrors = 1;
}

TEST_F(LifecycleTest, ScenesGrowSliceBySliceInSilence) {
    // True asks for another slice, so slices 0, 1 and 2 are built, one a frame. No hook runs
    // before the last is there.
    Scenes::Register("city", [](Scene &, int slice) {
        AddTo(SceneObject::New("block"), "block" + std::to_string(slice));
        return slice < 2;
    });
    SceneLoad load = Scenes::LoadInBackground("city", LoadMode::OnTop);
    PassFrame(0.001f);
    PassFrame(0.001f);
    EXPECT_EQ(TakeJournal(), "");
    PassFrame(0.001f);
    EXPECT_TRUE(load.Done());
    // Three setups take 39 characters with their spaces, two created 30 and "block" 5, which makes
    // 74: enough to show that all setups come before the first created.
    EXPECT_EQ(
        TakeJournal().substr(0, 74), "block0.setup block1.setup block2.setup block0.created block1.created block");
}

// Messages and events

class Doorbell : public Component {
public:
    Doorbell() {
        Receive("Press", &Doorbell::Press);
        Receive("Label", &Doorbell::Label);
        Receive("Maybe", &Doorbell::Maybe);
    }
    void Press() { journal.push_back("press"); }
    void Label(std::string text) { journal.push_back("label:" + text); }
    // The optional tells a message sent without a value from one sent with 0.
    void Maybe(std::optional<int> value) { journal.push_back("maybe:" + (value ? std::to_string(*value) : "none")); }
};

TEST_F(LifecycleTest, NamedMessagesReachInactiveComponentsToo) {
    SceneObject &object = SceneObject::New("button");
    object.Add<Doorbell>();
    object.SetActive(false);
    object.Send("Press");
    object.Send("Label", std::string("go"));
    // A missing argument arrives as an empty string. A name nobody receives passes without an
    // error, whereas the int for a string further down counts as one.
    object.Send("Label");
    object.Send("Maybe", 0);
    object.Send("Maybe");
    object.Send("Unknown", 5);
    EXPECT_EQ(TakeJournal(), "press label:go label: maybe:0 maybe:none");
    object.Send("Label", 5);
    expectedErrors = 1;
}

class Listener : public Component {
public:
    Event<int> *event = nullptr;
    void First(int value) { journal.push_back("first" + std::to_string(value)); }
    void Once(int value) {
        journal.push_back("once" + std::to_string(value));
        event->Remove(this, &Listener::Once);
        event->Add(this, &Listener::First);
    }
};

// Once removes itself and adds First during event(1). The added handler waits for the next call,
// so first1 comes once and first2 twice. Remove then takes away one First of two and ignores the
// absent Once, which leaves 2.
TEST_F(LifecycleTest, HandlersMayChangeTheirEvent) {
    Event<int> event;
    SceneObject &object = SceneObject::New("object");
    Listener &listener = object.Add<Listener>();
    listener.event = &event;
    event.Add(&listener, &Listener::Once);
    event.Add(&listener, &Listener::First);
    event.Add(&listener, [](int) { throw std::runtime_error("on purpose"); });
    event(1);
    event(2);
    EXPECT_EQ(TakeJournal(), "once1 first1 first2 first2");
    event.Remove(&listener, &Listener::First);
    event.Remove(&listener, &Listener::Once);
    EXPECT_EQ(event.Count(), 2);
    // Handlers end with their owner: the throwing one is silent too, so the errors stay at two.
    object.Destroy();
    PassFrame();
    event(3);
    EXPECT_EQ(TakeJournal(), "");
    expectedErrors = 2;
}

TEST_F(LifecycleTest, WhatAFrameAsksForIsThereHoweverBusyTheMachineIs) {
    Witness &witness = SceneObject::New("object").Add<Witness>();
    Preparation preparation;
    bool ready = false;
    // The action runs only once, so Done is asked straight after Run and must already be true,
    // although the job takes 20 ms.
    witness.actions["frame"] = [&] {
        preparation.Run([] { std::this_thread::sleep_for(std::chrono::milliseconds(20)); });
        ready = preparation.Done();
    };
    Pass(0.05f);
    EXPECT_TRUE(ready);
    TakeJournal();
}

}
}
