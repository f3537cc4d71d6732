/*
 * Feeds fingers, keys and mouse movements to Input and checks what arrives at the controls on a
 * small canvas. Pads write each event into a shared journal, which TakeJournal hands over and
 * empties, while a Stick keeps the distance it was pushed. Keys and the mouse reach controls as
 * fingers of their own, so they obey the same rules for covering, holding and letting go. Much of
 * this depends on order: who gets the press, who gets the release, and when a finger counts again.
 */
#include "support/world.h"

#include "engine/text.h"
#include "engine/ui.h"

namespace engine {

namespace {

std::string journal;

// Drops the blank after the last entry and leaves the journal empty, so the next call tells only
// what came later.
std::string TakeJournal() {
    if (!journal.empty()) journal.pop_back();
    return std::exchange(journal, {});
}

/// Writes down what fingers do to it.
class Pad : public Component {
public:
    bool uses = false;

private:
    void Note(const char *what, PointerEvent &event) {
        journal += Object().Name() + "." + what + std::to_string(event.finger) + " ";
        // Marks the event as used or not, which decides whether the parents hear of it.
        event.used = uses;
    }
    void OnPointerDown(PointerEvent &event) override { Note("down", event); }
    void OnPointerUp(PointerEvent &event) override { Note("up", event); }
    void OnPointerClick(PointerEvent &event) override { Note("click", event); }
    void OnPointerEnter(PointerEvent &event) override { Note("enter", event); }
    void OnPointerLeave(PointerEvent &event) override { Note("leave", event); }
};

/// Follows the finger, as a stick does.
class Stick : public Component {
public:
    Vec2 pushed{0, 0};

private:
    void OnPointerDown(PointerEvent &) override { pushed = {0, 0}; }
    // Measured from where the finger went down, so the stick may be gripped anywhere.
    void OnPointerDrag(PointerEvent &event) override { pushed = event.position - event.pressedAt; }
    void OnPointerUp(PointerEvent &) override { pushed = {0, 0}; }
};

}

class InputTest : public World {
protected:
    InputTest() {
        App::SetScreenSize(800, 450); // a pixel for a unit
        journal.clear();
    }
    template <class T = Pad> static T &Put(SceneObject &parent, const char *name, Vec2 at, Vec2 size = {100, 100}) {
        return ui::NewImage(parent, name, {0, 0}, at, size, colors::White).Object().Add<T>();
    }

    // These members are made in the order they stand here and before the constructor's body runs:
    // the canvas has to come first, since the controls are put on it.
    SceneObject &canvas = ui::NewCanvas("canvas", nullptr, 0);
    Pad &left = Put(canvas, "left", {100, 100});
    Pad &right = Put(canvas, "right", {300, 100});
    Stick &stick = Put<Stick>(canvas, "stick", {600, 300});
};

TEST_F(InputTest, EveryFingerBelongsToWhatItWentDownOn) {
    Input::FingerDown(0, {100, 100});
    Input::FingerDown(1, {300, 100});
    Input::FingerDown(2, {600, 300});
    EXPECT_EQ(TakeJournal(), "left.enter0 left.down0 right.enter1 right.down1");
    Input::FingerMove(2, {700, 320});
    EXPECT_EQ(stick.pushed, Vec2(100, 20)); // also beyond its border
    Input::FingerMove(0, {310, 100});       // slides over to the other
    EXPECT_EQ(TakeJournal(), "left.leave0 right.enter0");
    Input::FingerUp(0);
    // The release goes to the pad that was pressed, the leaving to the one now beneath the finger.
    EXPECT_EQ(TakeJournal(), "left.up0 right.leave0"); // lifted elsewhere: no click
    Input::FingerUp(1);
    EXPECT_EQ(TakeJournal(), "right.up1 right.click1 right.leave1");
    // Fingers 0 and 1 are gone after their release; only the one on the stick is left.
    ASSERT_EQ(Input::Fingers().size(), 1u);
    EXPECT_TRUE(Input::Fingers()[0].onControl);
    Input::FingerUp(2);
    EXPECT_EQ(stick.pushed, Vec2(0, 0));
}

TEST_F(InputTest, WhatSlidesAwayBeneathARestingFingerWasMeant) {
    for (const bool covered : {false, true}) {
        UiRect &place = left.Object().Need<UiRect>();
        Input::FingerDown(0, {100, 100});
        // The pad moves away while the finger stays at (100, 100), where nothing lies any more
        // when it is lifted.
        place.SetAnchoredPosition({100, 300});
        SceneObject &cover = ui::NewImage(canvas, "cover", {0, 0}, {100, 300}, {200, 200}, colors::White).Object();
        // The cover lies over the pad's new place, not beneath the finger. Only when it is shown
        // is the click lost.
        cover.SetActive(covered);
        TakeJournal();
        Input::FingerUp(0);
        EXPECT_EQ(Contains(TakeJournal(), "left.click0"), !covered);
        place.SetAnchoredPosition({100, 100});
        cover.SetActive(false);
    }
}

TEST_F(InputTest, WhoUsesAnEventKeepsItFromTheRest) {
    // Its centre falls on (100, 100), so the finger meets the inner pad and its parent at once.
    Pad &inner = Put(left.Object(), "inner", {50, 50}, {20, 20});
    Input::FingerDown(0, {100, 100});
    EXPECT_EQ(TakeJournal(), "inner.enter0 left.enter0 inner.down0 left.down0");
    Input::FingerUp(0);
    TakeJournal();
    inner.uses = true;
    Input::FingerDown(0, {100, 100});
    Input::FingerUp(0);
    // The used press, release and click stop at the inner pad, but entering and leaving are still
    // told to both.
    EXPECT_EQ(TakeJournal(), "inner.enter0 left.enter0 inner.down0 inner.up0 inner.click0 inner.leave0 left.leave0");
}

TEST_F(InputTest, AFingerLetGoOfCountsAgainOnlyAfterItWasLifted) {
    struct Case {
        const char *what;
        // Each case takes the fingers away in another way. The pads hear a release without a
        // click, or nothing at all if their object was off.
        std::function<void()> letGo;
        const char *told;
    };
    for (const Case &one : std::vector<Case>{
             {"all input off and on",
                 [&] {
                     Input::HoldOff(*canvas.Get<Canvas>());
                     Input::Allow(*canvas.Get<Canvas>());
                 },
                 "left.up0 left.leave0"},
             {"the control's layer", [&] { Input::ReleaseBelow(canvas); }, "left.up0 left.leave0"},
             {"its object off and on",
                 [&] {
                     canvas.SetActive(false);
                     canvas.SetActive(true);
                 },
                 ""},
         }) {
        Input::FingerDown(0, {100, 100});
        Input::FingerDown(1, {600, 300});
        // A second finger holds the stick, so more than one has to be let go of.
        Input::FingerMove(1, {650, 300});
        TakeJournal();
        one.letGo();
        EXPECT_EQ(TakeJournal(), one.told) << one.what;
        EXPECT_TRUE(Input::Fingers().empty()) << one.what;
        // The finger is still on the glass, but neither moving nor lifting it may wake a control
        // until it goes down anew.
        Input::FingerMove(0, {300, 100});
        Input::FingerMove(0, {100, 100});
        Input::FingerUp(0);
        Input::FingerUp(1);
        EXPECT_EQ(TakeJournal(), "") << one.what;
        Input::FingerDown(0, {100, 100});
        Input::FingerUp(0);
        EXPECT_EQ(TakeJournal(), "left.enter0 left.down0 left.up0 left.click0 left.leave0") << one.what;
    }
    Component &other = canvas.AddChild("Other").Add<UiRect>();
    Input::HoldOff(*canvas.Get<Canvas>());
    Input::HoldOff(other);
    // Each holder is counted by itself, so allowing one doesn't undo the other.
    Input::Allow(*canvas.Get<Canvas>());
    EXPECT_FALSE(Input::IsEnabled()) << "the other still holds it off";
    // Went down while input was off, so its release counts for nothing even though input is on by
    // then.
    Input::FingerDown(0, {100, 100});
    other.Object().Destroy();
    PassFrame();
    EXPECT_TRUE(Input::IsEnabled()) << "nobody is left who could";
    Input::FingerUp(0);
    EXPECT_EQ(TakeJournal(), "");
}

TEST_F(InputTest, ALayersOwnSwitchKeepsWhatIsHeld) {
    Input::FingerDown(0, {600, 300});
    Input::FingerMove(0, {620, 300});
    // Only the Canvas component goes off here, not its object, and the push stays as it was.
    canvas.Need<Canvas>().SetEnabled(false);
    EXPECT_EQ(stick.pushed, Vec2(20, 0));
    Input::FingerDown(1, {100, 100});
    EXPECT_EQ(TakeJournal(), ""); // nothing new while it is hidden
    canvas.Need<Canvas>().SetEnabled(true);
    // The distance still counts from the first press: 640 - 600 = 40.
    Input::FingerMove(0, {640, 300});
    EXPECT_EQ(stick.pushed, Vec2(40, 0));
    Input::FingerUp(0);
    Input::FingerUp(1);
}

TEST_F(InputTest, OnlyWhatIsSeenAndTakesFingersIsTouched) {
    SceneObject &above = ui::NewCanvas("above", nullptr, 1);
    // Fully transparent, yet it catches fingers: being seen through and being touched through are
    // separate things.
    Image &cover = ui::NewImage(above, "cover", {0, 0}, {100, 100}, {200, 200}, {0, 0, 0, 0});
    UiGroup &group = above.Add<UiGroup>();
    // Tells whether a press gets through the upper canvas to the left pad. Each switch is set back
    // before the next is tried, so that one alone explains the result.
    auto touches = [&] {
        Input::FingerDown(0, {100, 100});
        Input::FingerUp(0);
        return TakeJournal() != "";
    };
    EXPECT_FALSE(touches());
    cover.takesFingers = false;
    EXPECT_TRUE(touches());
    cover.takesFingers = true;
    group.takesFingers = false;
    EXPECT_TRUE(touches());
    group.takesFingers = true;
    above.Need<Canvas>().takesFingers = false;
    EXPECT_TRUE(touches());
    above.Need<Canvas>().takesFingers = true;
    above.Add<Clipping>();
    // 200 wide about -101, the cover ends at -1 and no longer lies over the finger.
    cover.Object().Need<UiRect>().SetAnchoredPosition({-101, 100});
    EXPECT_TRUE(touches());
}

TEST_F(InputTest, KeysHoldControlsDown) {
    // A direction pushes a stick, an entry without one just presses. Where a key stands twice, the
    // first control within reach gets it.
    Input::UseKeys({{"W", "stick", {0, 1}}, {"D", "stick", {1, 0}}, {"Space", "left"}, {"Space", "right"}});
    Input::KeyDown("W");
    // A key pushes as far as half the control's size, here 100 / 2.
    EXPECT_EQ(stick.pushed, Vec2(0, 50));
    Input::KeyDown("D");
    // Two directions together are brought back to the same reach: 50 / sqrt(2) = 35.4 on each
    // axis.
    EXPECT_NEAR(stick.pushed.x, 35.4f, 0.1f);
    EXPECT_NEAR(stick.pushed.y, 35.4f, 0.1f);
    Input::KeyUp("W");
    EXPECT_EQ(stick.pushed, Vec2(50, 0));
    Input::KeyUp("D");
    EXPECT_EQ(stick.pushed, Vec2(0, 0));

    Input::KeyDown("W"); // is let go of by a dialog, say, while the key stays down
    Input::ReleaseAll();
    Input::KeyDown("D");
    // W is still down but was let go of, so it doesn't mix into the new push.
    EXPECT_EQ(stick.pushed, Vec2(50, 0));
    Input::KeyUp("W");
    EXPECT_EQ(stick.pushed, Vec2(50, 0));
    Input::ReleaseAll();
    Pass(0.2f); // then it goes on
    EXPECT_EQ(stick.pushed, Vec2(50, 0));
    Input::KeyUp("D");

    left.Object().SetActive(false); // the next one of the table serves
    Input::KeyDown("Space");
    // A repeated press of a key that is down adds no events, as the single "down" shows.
    Input::KeyDown("Space");
    EXPECT_EQ(TakeJournal(), "right.enter100 right.down100");
    PassFrame();
    EXPECT_TRUE(Input::IsHeld("Space"));
    Input::KeyUp("Space");
    EXPECT_EQ(TakeJournal(), "right.up100 right.click100 right.leave100");

    SceneObject &dialog = ui::NewCanvas("dialog", nullptr, 9);
    // Covers the whole screen from a higher canvas.
    ui::NewImage(dialog, "ground", {0.5f, 0.5f}, {0, 0}, {800, 450}, colors::Black);
    Input::KeyDown("Space"); // out of reach for a finger, and so for a key
    Input::KeyUp("Space");
    EXPECT_EQ(TakeJournal(), "");
}

TEST_F(InputTest, AHeldKeyGoesOnWithWhatHasComeInstead) {
    Input::UseKeys({{"W", "stick", {0, 1}}, {"W", "left"}});
    Input::KeyDown("W");
    stick.Object().SetActive(false); // he sits in a car now
    // Held keys look for a control again after a short while, so some time has to pass.
    Pass(0.2f);
    EXPECT_EQ(TakeJournal(), "left.enter100 left.down100");
    stick.Object().SetActive(true);
    Pass(0.2f);
    // The stick is back and stands first in the table, but the pad keeps the key until it is
    // released.
    EXPECT_EQ(TakeJournal(), "");
    Input::KeyUp("W");
    EXPECT_EQ(TakeJournal(), "left.up100 left.click100 left.leave100");
}

TEST_F(InputTest, TheMouseLooksAround) {
    Input::UseMouseFor({"stick"}, 2);
    // The mouse takes hold of its control only after a while; movements before that would go
    // nowhere.
    Pass(0.5f);
    Input::MoveMouse({10, -5});
    // The factor 2 from UseMouseFor makes (10, -5) a push of (20, -10).
    EXPECT_EQ(stick.pushed, Vec2(20, -10));
    Input::UseMouseFor({}); // as in the menu
    PassFrame();
    // With no control named, the mouse's finger is taken away at the next frame.
    EXPECT_TRUE(Input::Fingers().empty());
    Input::UseMouseFor({"stick"});
    Pass(0.5f);
    // A control that disappears must not leave the mouse's finger behind.
    stick.Object().SetActive(false);
    PassFrame();
    EXPECT_TRUE(Input::Fingers().empty());
}

TEST_F(InputTest, TheFreedMouseLooksAroundAgainAfterAMenu) {
    const auto look = [] { Pass(0.11f); }; // for such a control, which is done ten times a second
    Input::UseMouseFor({"stick"});
    look();
    EXPECT_FALSE(Input::Fingers().empty());
    // Escape frees the mouse, and it stays free although the stick is still there.
    Input::KeyDown("Escape");
    Input::KeyUp("Escape");
    look();
    EXPECT_TRUE(Input::Fingers().empty());
    // Only when the control has gone and come back, as after a menu, does the mouse take hold
    // again.
    stick.Object().SetActive(false);
    look();
    stick.Object().SetActive(true);
    look();
    EXPECT_FALSE(Input::Fingers().empty());
}

}
