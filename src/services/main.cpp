/*
 * Brings up the whole local service in one process and then runs frames until the app stops. The
 * web port is tried out before the records are opened, the records exist before anything is handed
 * them, and one frame runs before the ports of the game servers are looked at. A failure on the
 * way is thrown as an exception and ends in the one handler that logs it and returns 1.
 */
#include "content/online_city.h"
#include "content/regulars.h"
#include "engine/app.h"
#include "engine/log.h"
#include "engine/time.h"
#include "engine/user_folder.h"
#include "services/game_server.h"
#include "services/http_server.h"
#include "services/ping_server.h"
#include "services/seeds.h"
#include "services/web_scripts.h"

#include <algorithm>
#include <string_view>

using namespace services;

namespace {

constexpr int WebPort = 7780, Room = 6; // game servers on this machine

/// The server may run for months.
class Calendar : public engine::Component {
public:
    std::shared_ptr<Records> records;

private:
    void OnFrame() override {
        constexpr double Pause = 60; // seconds
        constexpr int Hour = 60;
        const double now = engine::Time::Precise();
        if (now < next) return;
        next = now + Pause;
        // The count goes up before the test, so the first copy is made at the sixtieth turn and
        // not at the start.
        if (++minutes % Hour == 0) records->KeepCopies();
        const engine::Time::Date today = engine::Time::LocalDate();
        // Worked out anew at each turn, so a festival begins and ends while the server runs: all
        // of December for the first value, 21 to 31 October for the second.
        records->festivals = {today.month == 12, today.month == 10 && today.day > 20};
    }
    double next = 0;
    int minutes = 0;
};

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
            throw std::runtime_error(
                "usage: server [--fresh]    --fresh: new players begin without kills and with little");
        }
        try { // a second one must not touch the first one's records
            // A temporary, destroyed at the end of this statement, before WebScripts takes the
            // same port below.
            HttpServer([](const HttpServer::Request &, const HttpServer::Reply &) {}, WebPort);
        } catch (const std::exception &) {
            throw std::runtime_error(
                fmt::format("a server runs here already, or something else uses port {}", WebPort));
        }
        const std::string title = "Tarvello-server";
        engine::App::Open({.title = title, .window = false, .drawing = false, .sound = false});
        const auto records = Records::Open(engine::UserFolder(title) + "/records.sqlite");
        Sow(*records);
        if (fresh) records->beginners = {};
        records->regions = {{1, Room, "This machine", "127.0.0.1", PingServer::Port}};
        SceneObject::New("Calendar").Add<Calendar>().records = records;

        WebScripts web(WebPort);
        GameServer::furnish = content::FurnishServer;
        StartServer("Night drive", GameServer::Port, false);
        StartServer("Owls only", GameServer::Port + 2, true);
        SceneObject::New("Ping server").Add<PingServer>();
        content::InviteRegulars(*records);
        // 0.03 seconds a frame are about 33 frames a second, so every second one comes about every
        // 0.06 seconds.
        engine::Time::SetTargetFrameRate(1 / 0.03f); // waking costs more than the work; places go out every second time
        engine::App::RunFrame(0);                    // now they listen
        // Whoever still has port 0 after that first frame counts as not listening, and one such
        // server is enough to give up.
        if (std::ranges::any_of(records->servers, [](const auto &one) { return one.second.port == 0; }))
            throw std::runtime_error("something else uses that port: end it first");
        const std::string welcome =
            fmt::format("The server runs. To play on it, type in another window, with a name for each player:\n\n"
                        "    tarvello --service {} --player Ada\n\n",
                web.Address());
        std::fputs(welcome.c_str(), stdout); // whether or not anybody reads it
        std::fflush(stdout);
        engine::App::Run();
        engine::App::Close();
        return 0;
    } catch (const std::exception &error) {
        engine::Log::Info("{}", error.what());
        return 1;
    }
}
