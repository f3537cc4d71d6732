/*
 * Plays the chosen stations by putting fingers on the game's own screen, and saves what it shows.
 * Stations register themselves in a shared list, Run sorts and picks them, and Play gives each up
 * to three tries. Controls are found by name in the live scenes, revealed by scrolling where
 * needed, and touched only where a finger reaches them. Time passes only through Wait, so every
 * step that the game has to notice is followed by one. Whatever goes wrong is thrown and ends up
 * in Play.
 */
#include "content/tour/tour.h"

#include "content/tour/online.h"
#include "content/tour/road.h"
#include "core/game_controller.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui_frame.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace content {

using namespace engine;

namespace {

// A missing Control or Graphic does not matter, but one that is present must be usable or enabled.
// A rect on an active canvas is required.
bool CanBeTouched(const SceneObject &object) {
    if (const Control *control = object.Get<Control>(); control && !control->IsUsable()) return false;
    if (const Graphic *graphic = object.Get<Graphic>(); graphic && !graphic->IsEnabled()) return false;
    const UiRect *rect = object.Get<UiRect>();
    return rect && rect->GetCanvas() && rect->GetCanvas()->IsActiveAndEnabled();
}

/// Keeps the first of that name, and goes on until a finger reaches one.
bool Search(SceneObject &object, const std::string &name, SceneObject *&found) {
    if (!object.IsActiveInTree()) return false;
    if (object.Name() == name && CanBeTouched(object)) {
        // A match out of reach is only remembered, and a later one within reach replaces it.
        // Returning true ends the whole search through any_of below.
        const bool reached = PlaceToTouch(object).has_value();
        if (reached || !found) found = &object;
        if (reached) return true;
    }
    return std::ranges::any_of(object.Children(), [&](SceneObject *child) { return Search(*child, name, found); });
}

/// The first of that name which a finger reaches, or else one that still has to be revealed.
SceneObject *FindActive(const std::string &name) {
    // The surviving scene is searched before the others, so its control wins when both have a
    // reachable one of that name. Null means that no active object fits.
    SceneObject *found = nullptr;
    std::vector<const Scene *> scenes{&Scenes::Surviving()};
    for (const Scene *scene : Scenes::All())
        scenes.push_back(scene);
    for (const Scene *scene : scenes)
        for (SceneObject *root : scene->Roots())
            if (Search(*root, name, found)) return found;
    return found;
}

}

Tour::Station::Station(int order, const char *name, void (*play)(Tour &)) : order(order), name(name), play(play) {
    // Defining a constant at namespace scope is enough to enter a station. The list holds copies,
    // and Run sorts those.
    Stations().push_back(*this);
}

std::vector<Tour::Station> &Tour::Stations() {
    // Created at the first call, because stations in different files are constructed before main
    // in no fixed order and the list must exist for whichever comes first.
    static std::vector<Station> stations;
    return stations;
}

// The push runs from -1 to 1 on each axis, with 0 in the middle: on a stick 200 high, 0.9 lies 90
// from the middle, 10 short of the edge.
Vec2 Tour::PlaceOf(const std::string &control, Vec2 push) const {
    SceneObject *object = FindActive(control);
    if (!object) throw std::runtime_error("there is no control \"" + control + "\" on the screen");
    const UiRect &rect = object->Need<UiRect>();
    return rect.ToScreen(rect.LocalLow() + rect.Size() * 0.5f + push * rect.Size() * 0.5f);
}

// Zero means that the phone is not busy. Otherwise it keeps the regular frame time, while
// Tour::frame itself varies.
static float evenFrame = 0; // seconds, while the phone is busy

// Only the outermost of nested objects stores the frame time and puts it back. An inner one finds
// it already set and leaves it alone.
BusyPhone::BusyPhone() : already(evenFrame > 0) {
    if (!already) evenFrame = Tour::frame;
}
BusyPhone::~BusyPhone() {
    if (!already) Tour::frame = std::exchange(evenFrame, 0.0f);
}

void Tour::Wait(float seconds) {
    if (evenFrame == 0) return App::Advance(seconds, frame);
    // The small remainder stops the loop when repeated subtraction does not come out at exactly
    // zero.
    for (float left = seconds; left > 1e-4f;) { // each fifth frame is missed, and now and then it hangs
        const float now = std::min(frame, left);
        left -= now;
        App::Advance(now, now);
        // The fortieth frame is asked for first, as it is also a fifth one. With an even frame of
        // 0.03 s, the frames last 0.03, every fifth 0.06 and every fortieth 0.2.
        frame = Time::Frame() % 40 == 0 ? 0.2f : Time::Frame() % 5 == 0 ? 2 * evenFrame : evenFrame;
    }
}

void Tour::WaitUntil(const std::string &what, float mostSeconds, const std::function<bool()> &happened) {
    // Asked before the first wait, so what has already happened costs no frame, and asked before
    // the limit is checked.
    for (float waited = 0; !happened(); waited += frame) {
        if (waited > mostSeconds)
            throw std::runtime_error(fmt::format("{} did not happen within {} seconds", what, mostSeconds));
        Wait(frame);
    }
}

static bool OnScreen(Vec2 place) {
    return place.x >= 0 && place.y >= 0 && place.x <= static_cast<float>(App::ScreenWidth()) &&
           place.y <= static_cast<float>(App::ScreenHeight());
}

/// Pushes the list in which it lies until it can be seen.
void Tour::Reveal(const std::string &control) {
    constexpr int Pushes = 8;
    // The longest push on each axis. On a screen 1920 wide it is 672 pixels, so a control 1500
    // away from the list's middle takes up to three pushes.
    const float most = static_cast<float>(App::ScreenWidth()) * 0.35f;
    for (int push = 0; push < Pushes && !OnScreen(PlaceOf(control, {0, 0})); ++push) {
        const ScrollArea *list = FindActive(control)->GetAbove<ScrollArea>();
        // Without a list around it nothing can be pushed, and Press then tells why no finger
        // reaches it.
        if (!list) return;
        const Vec2 middle =
            list->Get<UiRect>()->ToScreen(list->Get<UiRect>()->LocalLow() + list->Get<UiRect>()->Size() * 0.5f);
        const Vec2 way = glm::clamp(middle - PlaceOf(control, {0, 0}), Vec2(-most), Vec2(most));
        Input::FingerDown(2, middle);
        for (float t = 0; t < 0.2f; t += frame) {
            Wait(frame);
            // The finger arrives after 0.15 s and rests for the remainder of the 0.2 s before it
            // lifts.
            Input::FingerMove(2, middle + way * std::min(t / 0.15f, 1.0f));
        }
        Release(2);
        Wait(0.4f); // it rolls out
    }
}

// The finger stays down until Release. Places are measured after Reveal, which may have moved the
// control.
void Tour::Press(const std::string &control, int finger, Vec2 push) {
    Reveal(control);
    const Vec2 middle = PlaceOf(control, {0, 0});
    const std::optional<Vec2> place = PlaceToTouch(*FindActive(control));
    if (!place) {
        const SceneObject *over = OnScreen(middle) ? TouchedAt(middle) : nullptr;
        throw std::runtime_error(fmt::format("no finger reaches \"{}\": {}", control,
            !OnScreen(middle) ? "it lies beyond the screen's edge"
            : over            ? "\"" + over->Name() + "\" lies over it"
                              : "it takes none"));
    }
    Input::FingerDown(finger, *place);
    // The game needs a frame to notice the touch before the finger moves. The place is then
    // measured anew, in case the touch has shifted the control.
    Wait(frame);
    if (push != Vec2(0, 0)) Input::FingerMove(finger, PlaceOf(control, push));
}

// For steering that goes on over many calls: the finger stays on the same control and only slides.
// It is put down afresh when asked for or when that control has vanished. Unlike Press it does not
// throw if there is none, and it lets no time pass.
void Tour::Push(const std::string &control, int finger, Vec2 push, bool down) {
    if (down || !pushed || !pushed->IsActiveInTree()) {
        pushed = FindActive(control);
        if (!pushed) return;
        Input::FingerUp(finger);
        Input::FingerDown(finger, pushed->Need<UiRect>().ToScreen({0, 0}));
    }
    const UiRect &rect = pushed->Need<UiRect>();
    Input::FingerMove(finger, rect.ToScreen(rect.LocalLow() + rect.Size() * 0.5f + push * rect.Size() * 0.5f));
}

void Tour::Release(int finger) {
    Input::FingerUp(finger);
    Wait(frame);
}

// True also for a control that is covered or still has to be scrolled to.
bool Tour::Shows(const std::string &control) const { return FindActive(control); }

void Tour::Tap(const std::string &control) { Hold(control, 0.1f); }

// Always finger 1, so a control already held with it has to be released first.
void Tour::Hold(const std::string &control, float seconds, Vec2 push) {
    Press(control, 1, push);
    Wait(seconds);
    Release(1);
}

// Finger 2, so that it can go along with something held by finger 1. It neither scrolls to the
// control nor checks that a finger reaches it.
void Tour::Drag(const std::string &control, Vec2 pixels, float seconds) {
    const Vec2 from = PlaceOf(control, {0, 0});
    Input::FingerDown(2, from);
    for (float t = 0; t < seconds; t += frame) {
        Wait(frame);
        Input::FingerMove(2, from + pixels * std::min(t / seconds, 1.0f));
    }
    Release(2);
}

void Tour::Picture(const std::string &name, const std::string &seen) {
    // The running number keeps the files in the order of the tour: the seventh picture, named car,
    // becomes 007-car.png.
    const std::string file = fmt::format("{:03}-{}.png", ++pictures, name);
    const std::shared_ptr<Texture> picture = Screen::Capture(); // without a folder, too: the game goes on the same way
    if (!folder.empty()) picture->SavePng((std::filesystem::path(folder) / file).string());
    fmt::print("{}: {}\n", file, seen);
    // Each line comes out at once, even into a pipe, and is not lost if the game ends abruptly.
    std::fflush(stdout);
}

/// The city lives: a car may stand in the way, or somebody shoots. A fault comes again in the next games.
bool Tour::Play(const Station &station) {
    constexpr int Games = 3;
    // Order times three plus the try gives each try its own seed: 97 to 99 for order 32, 100 to
    // 102 for order 33. A retry therefore meets another city than the one that failed.
    for (int tries = 1;; ++tries) {
        // Whichever stations came before, so that one alone plays as it does among all.
        Random::Shared() = Random(seed * 1000003 + static_cast<std::uint64_t>(station.order * Games + tries));
        try {
            if (tries > 1) {
                game::GameController::Instance->LoadMainMenu();
                Wait(0.2f);
                WaitUntil("the main menu", 60, InMenu);
                Wait(1);
                if (Shows("OK")) Tap("OK"); // what went wrong is still told
            }
            station.play(*this);
            Wait(frame); // its server gives back the port
            return true;
        } catch (const std::exception &error) {
            // The picture comes before the fingers are lifted, so that it still shows the screen
            // on which it failed.
            fmt::print("{}: {}, {}\n", station.name, tries < Games ? "once more" : "FAILED", error.what());
            Picture("failed", "the screen at that moment");
            Input::ReleaseAll();
            EndOnlineObjects(); // the next server needs their port
            Wait(frame);
            if (tries == Games) return false;
        }
    }
}

// Throws, so a broken expectation counts as a failed try like any other.
void Expect(bool holds, const std::string &otherwise) {
    if (!holds) throw std::runtime_error(otherwise);
}

int Tour::Run() {
    if (!folder.empty()) std::filesystem::create_directories(folder);
    const std::vector<std::string> wanted = Split(only, ',');
    std::sort(
        Stations().begin(), Stations().end(), [](const Station &a, const Station &b) { return a.order < b.order; });
    // The station with the lowest order is played in every run, whatever was asked for, since the
    // others build on it. The references stay valid because the list no longer changes after the
    // sort.
    const Station &start = Stations().front();
    std::vector<const Station *> others;
    for (const Station &station : Stations())
        if (&station != &start && std::any_of(wanted.begin(), wanted.end(), [&](const std::string &word) {
                return Contains(station.name, word);
            }))
            others.push_back(&station);
    int failed = !Play(start);
    // Splits the others evenly among several runs, with share counted from 1. Ten stations in
    // three shares end at 3, 6 and 10, so the runs play 3, 3 and 4 of them, with no gap or
    // overlap.
    const auto end = [&](std::size_t part) { return std::size(others) * part / shares; };
    for (std::size_t i = end(share - 1); i < end(share); ++i)
        failed += !Play(*others[i]);
    const int exceptions = Log::Count(LogLevel::Exception);
    fmt::print("{} exceptions in the log{}\n", exceptions, exceptions > 0 ? ": FAILED" : "");
    // Logged exceptions add one failure however many there are, so zero means that all went well.
    return failed + (exceptions > 0);
}

}
