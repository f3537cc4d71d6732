#include "content/online_city.h"
#include "engine/app.h"
#include "engine/time.h"
#include "engine/user_folder.h"
#include "services/game_server.h"
#include "services/http_server.h"
#include "services/ping_server.h"
#include "services/seeds.h"
#include "services/web_scripts.h"

#include <string_view>

using namespace services;

namespace {

constexpr int WebPort = 7780, Room = 6; // game servers on this machine

void StartServer(const std::string &name, int port, bool clansOnly) {
    SceneObject::New("Game server").Add<GameServer>([&](GameServer &server) {
        server.port = port;
        server.info.gameName = name;
        server.info.clansOnly = clansOnly;
        server.info.teamBalance = true;
    });
}

}

/// Everything that a game online speaks to, on this machine, until it is interrupted.
int main(int count, char **words) {
    try {
        const bool fresh = count == 2 && std::string_view(words[1]) == "--fresh";
        if (count > 1 && !fresh) {
            fmt::print(stderr, "usage: server [--fresh]    --fresh: new players begin without kills and with little\n");
            return 1;
        }
        try { // a second one must not touch the first one's records
            HttpServer([](const HttpServer::Request &, const HttpServer::Reply &) {}, WebPort);
        } catch (const std::exception &) {
            fmt::print(stderr, "a server runs here already, or something else uses port {}\n", WebPort);
            return 1;
        }
        const std::string title = "Tarvello-server";
        engine::App::Open({.title = title, .window = false, .drawing = false, .sound = false});
        const auto records = Records::Open(engine::UserFolder(title) + "/records.sqlite");
        Sow(*records);
        if (fresh) records->beginners = {};
        records->regions = {{1, Room, "This machine", "127.0.0.1", PingServer::Port}};
        const engine::Time::Date today = engine::Time::LocalDate();
        records->festivals = {today.month == 12, today.month == 10 && today.day > 20};

        WebScripts web(WebPort);
        GameServer::furnish = content::FurnishServer;
        StartServer("Night drive", GameServer::Port, false);
        StartServer("Owls only", GameServer::Port + 2, true);
        SceneObject::New("Ping server").Add<PingServer>();
        engine::Time::SetTargetFrameRate(100);
        fmt::print("The server runs. To play on it, type in another window, with a name for each player:\n\n"
                   "    tarvello --service {} --player Ada\n\n",
            web.Address());
        std::fflush(stdout);
        engine::App::Run();
        engine::App::Close();
        return 0;
    } catch (const std::exception &error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
