/*
 * Checks when routines, coroutines that belong to a component, go on, end or are cut off. Worker's
 * functions write to a log at their stages; the tests start them through a handle, let frames or
 * seconds pass and compare the log. A routine runs at once up to its first wait, so entries can
 * appear before a frame has passed. The handle is true as long as its routine still runs.
 */
#include "support/world.h"

#include "engine/time.h"

namespace engine {

class Worker : public Component {
public:
    std::vector<std::string> log;
    RoutineHandle handle;
    bool ready = false;

    Routine Waits() {
        log.push_back("begin");
        int frame = Time::Frame();
        co_await NextFrame();
        log.push_back("frame+" + std::to_string(Time::Frame() - frame));
        co_await NextStep();
        log.push_back(Time::InStep() ? "step" : "no step");
        co_await EndOfFrame();
        log.push_back("end");
        double before = Time::Precise();
        co_await Seconds(2);
        log.push_back(fmt::format("{:.1f}s", Time::Precise() - before));
        std::string local = "ready";
        // The lambda refers to a local of the coroutine, which lives in the coroutine's frame and
        // so outlasts the waiting.
        co_await Until([this, &local] { return ready && !local.empty(); });
        log.push_back(local);
    }
    Routine Forever(std::string name) {
        while (true) {
            log.push_back(name);
            co_await NextFrame();
        }
    }
    Routine StopsItself() {
        // Stopping takes hold at the next wait: the line after it still runs, the one after
        // co_await does not.
        handle.Stop();
        log.push_back("last stretch");
        co_await NextFrame();
        log.push_back("never");
    }
    Routine ReplacesItself() {
        // The new routine starts inside the old one and takes over its handle, yet the old one
        // lives on without it.
        Start(handle, Forever("new"));
        co_await NextFrame();
        log.push_back("old goes on");
    }
    Routine SwitchesOff() {
        Object().SetActive(false);
        log.push_back("off");
        co_await NextFrame();
        log.push_back("never");
    }
    Routine Fails() {
        co_await NextFrame();
        throw std::runtime_error("on purpose");
    }
};

class RoutineTest : public World {
protected:
    SceneObject &object = SceneObject::New("object");
    Worker &worker = object.Add<Worker>();
    using Log = std::vector<std::string>;
};

TEST_F(RoutineTest, WaitsEndWhenTheyShould) {
    worker.Start(worker.handle, worker.Waits());
    EXPECT_EQ(worker.log, Log{"begin"});
    Pass(3);
    EXPECT_TRUE(worker.handle);
    worker.ready = true;
    PassFrame();
    EXPECT_FALSE(worker.handle);
    EXPECT_EQ(worker.log, (Log{"begin", "frame+1", "step", "end", "2.0s", "ready"}));
}

TEST_F(RoutineTest, EndWithTheObjectButNotWithTheComponent) {
    worker.Start(worker.handle, worker.Forever("x"));
    worker.SetEnabled(false);
    PassFrame();
    EXPECT_EQ(worker.log.size(), 2u);
    object.SetActive(false);
    EXPECT_FALSE(worker.handle);
    // Started on an inactive object, the body does not even run up to its first wait: the log
    // stays at 2 entries.
    worker.Start(worker.handle, worker.Forever("x"));
    EXPECT_FALSE(worker.handle);
    object.SetActive(true);
    PassFrame();
    EXPECT_EQ(worker.log.size(), 2u);
}

TEST_F(RoutineTest, EndWithTheComponentWhoseFunctionTheyAre) {
    Worker &guest = SceneObject::New("guest").Add<Worker>();
    worker.Start(worker.handle, guest.Forever("x"));
    guest.Object().Destroy();
    Pass(1);
    EXPECT_FALSE(worker.handle);
}

TEST_F(RoutineTest, MayStopReplaceOrSwitchOffThemselvesAtOnce) {
    worker.Start(worker.handle, worker.StopsItself());
    EXPECT_FALSE(worker.handle);
    worker.handle.Stop();
    worker.Start(worker.handle, worker.ReplacesItself());
    PassFrame();
    EXPECT_TRUE(worker.handle);
    // The first "new" comes from the start within ReplacesItself; in the frame the old routine
    // goes on before the new one.
    EXPECT_EQ(worker.log, (Log{"last stretch", "new", "old goes on", "new"}));
    worker.handle.Stop();
    worker.Start(worker.handle, worker.SwitchesOff());
    PassFrame();
    EXPECT_EQ(worker.log.back(), "off");
}

TEST_F(RoutineTest, ErrorsEndOnlyTheRoutine) {
    worker.Start(worker.handle, worker.Fails());
    RoutineHandle other = worker.Start(worker.Forever("x"));
    PassFrame();
    EXPECT_TRUE(!worker.handle && other);
    expectedErrors = 1;
}

TEST_F(RoutineTest, ListsCanBeSteppedByHand) {
    RoutineList list;
    list.Start(worker.handle, worker.Waits(), &worker);
    // AdvanceAll resumes without asking whether a wait is over: five calls end the five waits,
    // though no frame passes and ready stays false.
    for (int i = 0; i < 5 && !list.Empty(); i++)
        list.AdvanceAll();
    EXPECT_EQ(worker.log, (Log{"begin", "frame+0", "no step", "end", "0.0s", "ready"}));
    EXPECT_TRUE(list.Empty());
}

}
