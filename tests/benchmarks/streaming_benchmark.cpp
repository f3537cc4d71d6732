/*
 * Measures what it costs to make the city and then to move through it. The first benchmark makes
 * the streets and every piece that is not empty, one after another, and the later steps draw and
 * count what the earlier ones made. The second starts the game, leads the player from checkpoint
 * to checkpoint and times each frame, so that the sorted times show the usual frame beside the
 * slow ones.
 */
#include "benchmarks/benchmark.h"
#include "content/city/city.h"
#include "content/city/piece.h"
#include "engine/app.h"
#include "player/player_position.h"

#include <chrono>
#include <thread>

using namespace game;

BENCHMARK("the city grows, on one thread") {
    using namespace content::city;
    Report("streets, houses and what stands about", Median(1, [] { TheCity(); }), "ms");
    std::vector<std::shared_ptr<Piece>> pieces;
    Report("all its pieces", Median(1, [&] {
        for (int number = 0; number < PieceCount(); number++)
            if (!PieceIsEmpty(number)) pieces.push_back(MakePiece(number));
    }),
        "ms");
    int far = 0, near = 0;
    Report("their grounds as seen near by", Median(1, [&] {
        for (const std::shared_ptr<Piece> &piece : pieces)
            near += DrawNearForm(piece->nearForms.at(piece->ground))->TriangleCount();
    }),
        "ms");
    for (const std::shared_ptr<Piece> &piece : pieces)
        far += piece->whole->TriangleCount();
    Report("triangles of those grounds", near, "");
    Report("triangles of the whole city from afar", far, "");
}

// Pieces come and go as fast as they can; frames last as long as they do in the game.
BENCHMARK("through the city at 40 m/s, without drawing") {
    StartGame();
    App::Advance(3);
    const content::city::City &city = content::city::TheCity();
    constexpr float Speed = 40, Frame = 1.0f / 60, Seconds = 60;
    std::vector<double> frames;
    int next = 0, turns = 0;
    Vec3 place = city.checkpoints[0].position;
    for (float passed = 0; passed < Seconds; passed += Frame) {
        const content::city::Checkpoint *goal = &city.checkpoints[static_cast<std::size_t>(next)];
        if (Distance(place, goal->position) < 1) {
            const int ways[]{goal->forward, goal->left, goal->right};
            // A negative way leads nowhere and is passed over. With turns = 5 the first to be
            // tried is 5 % 3 = 2, right, then forward, then left.
            for (int i = 0; i < 3; i++)
                if (const int way = ways[(turns + i) % 3]; way >= 0) {
                    next = way;
                    break;
                }
            // The count runs 0, 1, 2, 3, 5, 6, 7, 9: each step from a number like 3 or 7 skips
            // one, which shifts the order of the ways.
            turns += turns % 4 == 3 ? 2 : 1; // seldom the same crossing
            goal = &city.checkpoints[static_cast<std::size_t>(next)];
        }
        place = MoveTowards(place, goal->position, Speed * Frame);
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(Frame);
        const double before = Worked();
        PlayerPosition::Instance->SetPlayerPosition(place + Up * 1.2f, true, false);
        App::RunFrame(Frame);
        frames.push_back(Worked() - before);
        // The sleep comes after the frame has been measured, so the rest of the 1/60 s is not
        // counted as work.
        std::this_thread::sleep_until(end);
    }
    std::sort(frames.begin(), frames.end());
    Report("a frame, the median", frames[frames.size() / 2], "ms");
    // Of 3600 sorted frames this is number 3564, counted from zero, so only 35 come after it.
    Report("one of a hundred takes", frames[frames.size() * 99 / 100], "ms");
    Report("one of a thousand takes", frames[frames.size() * 999 / 1000], "ms");
    Report("the worst", frames.back(), "ms");
    App::Close();
}
