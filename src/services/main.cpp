#include "content/city/parking.h"
#include "engine/app.h"
#include "engine/time.h"
#include "services/game_server.h"
#include "services/ping_server.h"
#include "services/web_scripts.h"

#include <algorithm>
#include <filesystem>
#include <unistd.h>

using services::GameServer;

/// One car at the kerb for everybody who begins in the city.
static void ParkCars(GameServer &server) {
    constexpr int civilian[]{101, 102, 103, 104, 105, 106, 109, 110, 111, 113, 118, 121, 123}, police[]{107, 108};
    std::vector<content::city::Spot> free = content::city::KerbPlaces();
    const auto park = [&](int model, engine::Vec3 wish) {
        const auto nearest = std::ranges::min_element(
            free, {}, [&](const auto &spot) { return engine::SquaredDistance(spot.position, wish); });
        if (nearest == free.end()) return;
        const auto spot = *nearest;
        std::erase_if(free, [&](const auto &one) { return engine::Distance(one.position, spot.position) < 9; });
        server.AddVehicle(model, spot.position, spot.yaw);
    };
    std::size_t next = 0;
    for (const auto &spawn : content::city::TheCity().robberSpawns)
        park(civilian[next++ % std::size(civilian)], spawn.position);
    for (const auto &spawn : content::city::TheCity().copSpawns)
        park(police[next++ % std::size(police)], spawn.position);
}

/// Everything that a game online speaks to, on this machine, until it is interrupted.
int main() {
    try {
        const std::filesystem::path settings =
            std::filesystem::temp_directory_path() / fmt::format("tarvello-server-{}", ::getpid());
        engine::App::Open({.title = "Server",
            .window = false,
            .drawing = false,
            .sound = false,
            .settingsFolder = settings.string()});
        services::WebScripts web(7780);
        engine::SceneObject &object = engine::SceneObject::New("Server");
        GameServer &server = object.Add<GameServer>();
        server.info.deathmatchType = game::DeathmatchType::FreeForAll; // nobody is ever wanted here
        ParkCars(server);
        object.Add<services::PingServer>();
        engine::Time::SetTargetFrameRate(100);
        fmt::print("game server: port {}\nweb service: {}\n", GameServer::Port, web.Address());
        std::fflush(stdout);
        engine::App::Run();
        engine::App::Close();
        return 0;
    } catch (const std::exception &error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
