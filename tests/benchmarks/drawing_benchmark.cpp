/*
 * Measures on the processor what it costs to draw a frame of the running game at five places in
 * the city. The game is started once; then each view moves the player, lets the world settle and
 * draws the same frame 41 times. Two clocks are read, one for the game's own thread and one for
 * the whole process.
 */
#include "benchmarks/benchmark.h"
#include "content/city/city.h"
#include "content/tour/road.h"
#include "engine/app.h"
#include "engine/drawing.h"
#include "engine/graphics.h"
#include "player/player_position.h"
#include "world/sky_manager.h"

#include <ctime>

using namespace game;

/// Milliseconds that all threads have worked: without a graphics card several of them draw.
static double WorkedTogether() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

// Only x and z of the place count, as the height is taken from the ground there. So the `- Up` of
// the first caller changes nothing.
static void Look(const char *name, Vec3 place, float yaw, float hour) {
    static content::Tour tour("");
    content::Appear(tour, content::OnGround({place.x, place.z}) + Up, {0, yaw, 0});
    App::Advance(5);
    SkyManager::Instance->SetTime(hour, true);
    App::Advance(1);
    // The least of the runs is kept here, but the median for the one thread, so the two figures
    // may come from different frames.
    double together = 1e9;
    const double alone = Median(41, [&] {
        const double before = WorkedTogether();
        drawing::ShowFrame(0.7f);
        together = std::min(together, WorkedTogether() - before);
    });
    fmt::print("    {:<26}{:>5.1f} ms in the game's thread,{:>6.1f} in all; {} calls, {} triangles\n", name, alone,
        together, Screen::DrawCalls(), Screen::Triangles());
}

BENCHMARK("pictures of the game without a graphics card, at 0.7 of their size") {
    StartGame(0, true);
    const Vec3 began = PlayerPosition::Instance->position();
    Look("where the game begins", began - Up, 0, 12);
    Look("an ordinary street", {95, 0, 268}, 90, 12);
    Look("the busiest crossing", {157, 0, 275}, 318, 12);
    Look("the same at night", {157, 0, 275}, 318, 23);
    Look("the suburb", {440.5f, 0, 196}, 300, 12);
    App::Close();
}
