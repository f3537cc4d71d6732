#include "services/web_scripts.h"

#include "engine/app.h"
#include "engine/clock.h"
#include "engine/jobs.h"
#include "engine/log.h"
#include "engine/time.h"
#include "services/http_server.h"
#include "services/scripts.h"

#include <string_view>

namespace services {

WebScripts::WebScripts(int wantedPort) : records(Records::Shared()), scripts(std::make_shared<Scripts>(records)) {
    if (engine::App::Options().handDriven) {
        address = std::string("http://127.0.0.1") + Path;
        standIn = std::make_unique<engine::WebStandIn>(
            address, [this](const engine::WebRequest &request) { return Serve(request); });
        return;
    }
    port = std::make_unique<HttpServer>(
        [this](const HttpServer::Request &request, const HttpServer::Reply &reply) {
            engine::WebRequest asked = request;
            if (!asked.script.starts_with(Path)) return reply({"", 404});
            // With Path cut off, "/vtq/7/name" is looked up as "name".
            asked.script.erase(0, std::string_view(Path).size());
            Queue(std::move(asked), reply);
        },
        wantedPort);
    address = port->Address(Path);
}

WebScripts::~WebScripts() = default;

/// Until the next frame, or until it feels like answering. Who plays must not wait while many ask.
void WebScripts::Queue(engine::WebRequest request, std::function<void(const engine::WebReply &)> reply) {
    constexpr double Longest = 0.01; // seconds of a frame
    // The job holds the scripts weakly, so waiting requests do not keep them alive, and it touches
    // this only once it knows that they still exist.
    engine::Jobs::Post([this, there = std::weak_ptr(scripts), request = std::move(request), reply = std::move(reply)] {
        if (there.expired()) return;
        // The first job of a new frame sets the limit, 10 ms from now, and the later ones of that
        // frame share it.
        if (std::exchange(frame, engine::Clock::frame) != engine::Clock::frame)
            busyUntil = engine::Time::RealSeconds() + Longest;
        if (engine::Time::RealSeconds() > busyUntil) return Queue(request, reply);
        if (const auto answer = Serve(request))
            reply(*answer);
        else
            Queue(request, reply);
    });
}

std::vector<WebScripts::Form> WebScripts::Received(const std::string &script) const {
    const auto found = received.find(script);
    return found == received.end() ? std::vector<Form>() : found->second;
}

std::optional<engine::WebReply> WebScripts::Serve(const engine::WebRequest &request) {
    // Comes before the recording, so a request that is tried many times is noted once, when it
    // gets its answer.
    if (mood == Mood::Slow) return std::nullopt;
    // Requests that came by the port are not recorded.
    if (standIn) received[request.script].emplace_back(request.fields.begin(), request.fields.end());
    switch (mood) {
    case Mood::Nonsense:
        return engine::WebReply{"<html>)(=,,=()"};
    case Mood::BreaksOff:
        return engine::WebReply{"", 200, true};
    case Mood::Refuses:
        return engine::WebReply{"", 503};
    default:
        break;
    }
    if (const auto answer = answers.find(request.script); answer != answers.end())
        return engine::WebReply{answer->second};
    try {
        const double began = engine::Time::RealSeconds();
        const auto answer = scripts->Answer(request);
        if (const double took = engine::Time::RealSeconds() - began; took > 0.05)
            engine::Log::Warning("{} took {} ms", answer ? request.script : "a script", static_cast<int>(took * 1000));
        return answer ? engine::WebReply{*answer} : engine::WebReply{"", 404};
    } catch (const std::exception &error) { // nothing was written
        // A script that throws gives 503, an unknown one 404.
        engine::Log::Error("{} failed: {}", request.script, error.what());
        return engine::WebReply{"", 503};
    }
}

}
