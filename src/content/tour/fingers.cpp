#include "content/tour/tour.h"

#include "engine/app.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/ui.h"

#include <array>

namespace content {

using namespace engine;

namespace {

/// Every place on the screen that takes fingers at present.
std::vector<Vec2> Controls() {
    std::vector<Vec2> places;
    for (const Scene *scene : Scenes::All())
        for (const Graphic *graphic : scene->All<Graphic>(false)) {
            const UiRect *rect = graphic->Get<UiRect>();
            if (!graphic->takesFingers || !rect || !rect->GetCanvas() || !rect->GetCanvas()->IsActiveAndEnabled())
                continue;
            places.push_back(rect->ToScreen(rect->LocalLow() + rect->Size() * 0.5f));
        }
    return places;
}

}

int PlayRandomFingers(float minutes) {
    constexpr float Frame = 1.0f / 30;
    Random random(static_cast<std::uint64_t>(minutes * 1000));
    std::array<bool, 3> down{};
    for (float left = minutes * 60; left > 0; left -= Frame) {
        for (int finger = 0; finger < static_cast<int>(down.size()); ++finger) {
            bool &held = down[static_cast<std::size_t>(finger)];
            if (held && random.Chance(0.03f)) {
                Input::FingerUp(finger);
                held = false;
            } else if (held && random.Chance(0.3f)) {
                Input::FingerMove(finger, {random.Real(0, static_cast<float>(App::ScreenWidth())),
                                              random.Real(0, static_cast<float>(App::ScreenHeight()))});
            } else if (!held && random.Chance(0.05f)) {
                std::vector<Vec2> places = Controls();
                if (places.empty()) continue;
                Input::FingerDown(finger, random.Pick(places));
                held = true;
            }
        }
        App::RunFrame(Frame);
    }
    Input::ReleaseAll();
    return Log::Count(LogLevel::Error) + Log::Count(LogLevel::Exception);
}

}
