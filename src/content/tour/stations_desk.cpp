/*
 * Plays with a keyboard instead of touches: he walks, opens and closes what Tab and M bring up,
 * and leaves the settings of the main menu by Escape. Whether something is open is judged by the
 * buttons that are shown, as an open screen hides Fire and Jump.
 */
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/game_controller.h"
#include "engine/input.h"

#include <stdexcept>

namespace content {

namespace {

/// Last of all: from the first key on, buttons show theirs.
void PlayByKeys(Tour &tour) {
    BeginAnew(tour);
    engine::Input::KeyDown("W");
    tour.Wait(1);
    tour.Picture("keys", "he walks by key, and the buttons show theirs");
    engine::Input::KeyUp("W");
    // Down and up lie a tenth of a second apart, so that the game has frames in which the key is
    // held.
    const auto press = [&](const char *key) {
        engine::Input::KeyDown(key);
        tour.Wait(0.1f);
        engine::Input::KeyUp(key);
        tour.Wait(1);
    };
    for (const char *opens : {"Tab", "M"}) {
        press(opens);
        if (tour.Shows("Fire") || tour.Shows("Jump")) throw std::runtime_error(fmt::format("{} opens nothing", opens));
        press("Escape");
        if (!tour.Shows("Jump")) throw std::runtime_error(fmt::format("Esc does not close what {} opens", opens));
    }
    game::GameController::Instance->LoadMainMenu();
    tour.Wait(0.2f);
    tour.WaitUntil("the main menu", 30, InMenu);
    ToSettings(tour, "Sound");
    press("Escape");
    if (tour.Shows("Sound")) throw std::runtime_error("Esc does not lead back from the settings");
}

const Tour::Station desk{2000, "desk", PlayByKeys};

}

}
