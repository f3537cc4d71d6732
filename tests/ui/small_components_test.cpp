/*
 * Covers four small, independent parts: the replacement of Thai characters for display, the frame
 * counter's device check, the tint of a pressed button, and the reminder scheduled at the start.
 * The first needs no scene; the others run in the simulated world.
 */
#include "engine/device.h"
#include "engine/text.h"
#include "engine/ui.h"
#include "support/world.h"
#include "ui/button_press_fade.h"
#include "ui/fps_counter.h"
#include "ui/thai_text_fixer.h"
#include "ui/time_notification.h"

using namespace game;

TEST(ThaiTextTest, MarksMoveOutOfEachOthersWay) {
    struct Case {
        std::u16string typed, shown;
    };
    // The shown text uses code points from the private range U+F700 on for moved marks. U+0E10 is
    // itself exchanged, and after U+0E1B with a mark U+0E33 is split in two, ending in U+0E32.
    // Text without Thai passes unchanged.
    for (const Case &one : {Case{u"\u0E1B\u0E48", u"\u0E1B\uF705"}, {u"\u0E01\u0E48", u"\u0E01\uF70A"},
             {u"\u0E1B\u0E34\u0E48", u"\u0E1B\uF701\uF713"}, {u"\u0E1B\u0E48\u0E33", u"\u0E1B\uF711\uF713\u0E32"},
             {u"\u0E01\u0E48\u0E33", u"\u0E01\u0E48\u0E33"}, {u"\u0E0F\u0E38", u"\u0E0F\uF718"},
             {u"\u0E10\u0E38", u"\uF700\u0E38"}, {u"\u0E1B\u0E38\u0E48", u"\u0E1B\u0E38\uF705"},
             {u"No Thai", u"No Thai"}})
        EXPECT_EQ(ThaiTextFixer::Adjust(ToUtf8(one.typed)), ToUtf8(one.shown));
}

class SmallInterfaceTest : public World {};

TEST_F(SmallInterfaceTest, ASecondDeviceCheckStartsFromNothing) {
    FPSCounter &counter = SceneObject::New("counter").Add<FPSCounter>();
    // The state after a completed check: full logs and the finished flag.
    counter.avgLog.fill(60);
    counter.fpsLog.fill(60);
    counter.finished = true;
    counter.StartDeviceCheck();
    EXPECT_EQ(counter.ChecksDone(), 0);
    EXPECT_FALSE(counter.IsFinished());
}

TEST_F(SmallInterfaceTest, AHeldButtonIsTintedUntilItIsLetGo) {
    SceneObject &canvas = ui::NewCanvas("canvas", nullptr, 0);
    Button &button = ui::NewButton(canvas, "button", {0.5f, 0.5f}, {0, 0}, {100, 50}, "", colors::White);
    button.face = nullptr;
    button.Object().Add<ButtonPressFade>([&](ButtonPressFade &fade) {
        fade.button = button;
        fade.buttonImage = button.Get<Image>();
    });
    PassFrame();
    const Vec2 middle = button.Get<UiRect>()->ToScreen({0, 0});
    Input::FingerDown(1, middle);
    Pass(0.3f);
    EXPECT_NEAR(button.Get<Image>()->color.a, 0.627f, 0.01f);
    // The finger is lifted far outside the button, so there is no click; the tint has to go all
    // the same.
    Input::FingerMove(1, middle + Vec2(400, 0)); // no click
    Input::FingerUp(1);
    Pass(0.3f);
    EXPECT_NEAR(button.Get<Image>()->color.a, 1, 0.01f);
}

TEST_F(SmallInterfaceTest, TheReminderComesADayAfterTheLastStart) {
    struct Phone : Notifications {
        std::vector<float> pending;
        void AskPermission(std::function<void(bool)> answer) override { answer(true); }
        void Schedule(int, const std::string &, const std::string &, const std::string &, float seconds) override {
            pending.push_back(seconds);
        }
        void CancelAll() override { pending.clear(); }
    };
    auto phone = std::make_unique<Phone>();
    // Device takes over the object, so this reference is good only until another one is put in its
    // place at the end.
    const Phone &seen = *phone;
    Device::Use(std::move(phone));
    for (int start = 0; start < 2; ++start) {
        SceneObject &object = SceneObject::New("reminder");
        object.Add<TimeNotification>();
        PassFrame();
        object.Destroy();
        PassFrame();
    }
    // 82800 seconds are 23 hours. The second start has to cancel the first reminder, or two would
    // be pending.
    EXPECT_EQ(seen.pending, std::vector<float>{82800});
    Device::Use(std::unique_ptr<Notifications>());
}
