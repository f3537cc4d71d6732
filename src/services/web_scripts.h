#pragma once

#include "engine/web.h"

#include <map>
#include <memory>
#include <vector>

namespace services {

class HttpServer;
class Records;
class Scripts;

/// The web service as the game knows it. It can be told to misbehave. Under a hand-driven clock it answers within the
/// program, else at a port of this machine; always in the program's own frame.
class WebScripts {
public:
    using Form = std::map<std::string, std::string>;
    enum class Mood { Well, Slow, Nonsense, BreaksOff, Refuses };
    static constexpr const char *Path = "/vtq/7/";

    explicit WebScripts(int port = 0);
    ~WebScripts();
    const std::string &Address() const { return address; } // for the setting "webService"
    Records &TheRecords() const { return *records; }

    void Feel(Mood how) { mood = how; } // slow: answers wait until it feels otherwise
    /// What a script answers instead of its usual answer.
    void Answer(const std::string &script, const std::string &text) { answers[script] = text; }
    void AnswerAsUsual(const std::string &script) { answers.erase(script); }
    /// The fields that a script has received.
    std::vector<Form> Received(const std::string &script) const;

private:
    std::optional<engine::WebReply> Serve(const engine::WebRequest &request);
    void Queue(engine::WebRequest request, std::function<void(const engine::WebReply &)> reply);

    std::shared_ptr<Records> records;
    std::shared_ptr<Scripts> scripts; // gone: what still waits is dropped
    Mood mood = Mood::Well;
    int frame = 0; // in which something was answered last
    double busyUntil = 0;
    std::string address;
    std::map<std::string, std::string> answers;
    std::map<std::string, std::vector<Form>> received;
    std::unique_ptr<HttpServer> port;
    std::unique_ptr<engine::WebStandIn> standIn;
};

}
