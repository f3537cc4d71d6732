/*
 * Compares a player's frame alone on a server, among twenty-three walking players and among the
 * same players standing. The game connects to a server made in its own process, passes the lobby
 * and spawns on a street; the other clients join only after the first measurement. Their cost and
 * the server's are therefore part of the later frames.
 */
#include "benchmarks/benchmark.h"
#include "content/tour/online.h"
#include "content/tour/road.h"
#include "core/game_controller.h"
#include "engine/app.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "player/game_manager.h"
#include "services/bare_client.h"
#include "services/game_server.h"

using namespace game;

/// All walk round the player. The server and the others' own clients run in the same program.
BENCHMARK("twenty-three other players online") {
    StartGame();
    GameController::Instance->LoadMainMenu();
    App::Advance(5);
    content::NewOnline<services::GameServer>("Game server");
    App::Advance(0.1f);
    MPClient::Instance->ConnectToServer(
        "127.0.0.1", services::GameServer::Port, 24, 1, services::GameServer::Transport);
    App::Advance(10);
    const content::Stretch street = content::StretchNear({168, 4, 262});
    GameManager::Instance->SetNextSpawn(street.At(0) + Up, {0, street.Heading(), 0});
    content::Tour tour({});
    content::PassLobby(tour);
    const auto frame = [] { return Median(200, [] { App::RunFrame(1.0f / 60); }); };
    Report("a frame alone", frame(), "ms");

    std::vector<services::BareClient *> others;
    for (int i = 0; i < 23; i++)
        others.push_back(&content::NewOnline<services::BareClient>("Other player"));
    App::Advance(1);
    const auto walk = [&](float seconds) {
        for (std::size_t i = 0; i < others.size(); i++) {
            // Places run from -11 to 11, two apart along the street; each walker goes to and fro
            // over 8, the first one between -22 and -14.
            const float place = static_cast<float>(i) - 11;
            std::vector<Vec3> way;
            for (int turn = 0; turn < 20; turn++)
                way.push_back(street.At(place * 2 + (turn % 2 ? 8.0f : 0.0f), 2));
            if (seconds == 0) others[i]->Spawn(way.front(), 0);
            others[i]->Walk(way, 1.6f);
        }
        App::Advance(seconds);
    };
    // Zero seconds spawns them at the start of their ways; the second call only sets them walking
    // again and lets ten seconds pass.
    walk(0);
    walk(10);
    Report("a frame among them", frame(), "ms");
    // A way whose single point is their own place keeps them standing.
    for (services::BareClient *other : others)
        other->Walk({other->Place()});
    App::Advance(3);
    Report("a frame when they stand", frame(), "ms");
    App::Close();
}
