#include "engine/app.h"
#include "engine/time.h"
#include "services/game_server.h"
#include "services/ping_server.h"
#include "services/web_scripts.h"

#include <filesystem>
#include <unistd.h>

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
        object.Add<services::GameServer>();
        object.Add<services::PingServer>();
        engine::Time::SetTargetFrameRate(100);
        fmt::print("game server: port {}\nweb service: {}\n", services::GameServer::Port, web.Address());
        std::fflush(stdout);
        engine::App::Run();
        engine::App::Close();
        return 0;
    } catch (const std::exception &error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
