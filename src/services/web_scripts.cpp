#include "services/web_scripts.h"

#include "engine/app.h"
#include "engine/time.h"
#include "services/game_server.h"
#include "services/http_server.h"
#include "services/ping_server.h"

#include <chrono>
#include <thread>

#include <fmt/format.h>

namespace services {

namespace {

/// The server list: regions when asked for, one game server, no friends, nobody blocked, no clan, no festivities.
std::string ServerList(const engine::WebRequest &request) {
    const int regions = request.Field("getping") == "2" ? 1 : 0;
    const std::string region = regions ? fmt::format("1,This machine,1,127.0.0.1,{},", PingServer::Port) : "";
    const GameServer *server = GameServer::Instance.Get();
    const auto &settings = GameServer::Transport;
    return fmt::format("1337,{},{}1,1,1,{},{},{},Freeroam,127.0.0.1,{},0,0,0,{},{},0,0,0,0,0,0,{},0", regions, region,
        server ? server->info.gameName : "Night drive", server ? server->Online() : 0,
        server ? server->mostPlayers : 24, GameServer::Port, settings.size(), fmt::join(settings, ","),
        engine::Time::UniversalSeconds());
}

}

WebScripts::WebScripts(int wantedPort)
    : answers{
          {"getid.php", "1337,device-key"},
          {"client_login.php",
              "(valid=1337)(id=52)(robber_money=100)(cop_money=200)(robber_weapons=-122)(nickname=Ada %1one%2)"},
          {"gslogin.php", "1337,0"},
          {"singleplayersave.php", "1337"},
          {"gameerrorlog.php", ""},
          {"loadclaninfobasic.php",
              R"(1337{"clanId":7,"updates":3,"motto":"By night","public_description":1,"description":"We fly at night.",)"
              R"("focusTeam":1,"member_count":12,"totalLevel":420,"robberLevel":300,"copLevel":120})"},
          {"propertyowners.php", "1337,52,10,1,0,500000,0,1,2,800000,1,47,1,Max,1,COP,2255FF,2,0,1200000,0"},
      } {
    if (engine::App::Options().handDriven) {
        address = std::string("http://127.0.0.1") + Path;
        standIn = std::make_unique<engine::WebStandIn>(
            address, [this](const engine::WebRequest &request) { return Serve(request); });
        return;
    }
    port = std::make_unique<HttpServer>(
        [this](const HttpServer::Request &request) {
            engine::WebRequest asked = request;
            if (!asked.script.starts_with(Path)) return engine::WebReply{"", 404};
            asked.script.erase(0, std::string_view(Path).size());
            while (true) {
                if (const auto reply = Serve(asked)) return *reply;
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
            }
        },
        wantedPort);
    address = port->Address(Path);
}

WebScripts::~WebScripts() { Feel(Mood::Well); }

void WebScripts::Feel(Mood how) {
    std::lock_guard held(lock);
    mood = how;
}

void WebScripts::Answer(const std::string &script, const std::string &text) {
    std::lock_guard held(lock);
    answers[script] = text;
}

std::vector<WebScripts::Form> WebScripts::Received(const std::string &script) const {
    std::lock_guard held(lock);
    const auto found = received.find(script);
    return found == received.end() ? std::vector<Form>() : found->second;
}

std::optional<engine::WebReply> WebScripts::Serve(const engine::WebRequest &request) {
    std::lock_guard held(lock);
    if (mood == Mood::Slow) return std::nullopt;
    received[request.script].emplace_back(request.fields.begin(), request.fields.end());
    const auto answer = answers.find(request.script);
    switch (mood) {
    case Mood::Nonsense:
        return engine::WebReply{"<html>)(=,,=()"};
    case Mood::BreaksOff:
        return engine::WebReply{"", 200, true};
    case Mood::Refuses:
        return engine::WebReply{"", 503};
    default:
        if (answer == answers.end() && request.script == "masterserver.php")
            return engine::WebReply{ServerList(request)};
        return answer == answers.end() ? engine::WebReply{"", 404} : engine::WebReply{answer->second};
    }
}

}
