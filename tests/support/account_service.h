#pragma once

#include "support/web_server.h"

#include <condition_variable>
#include <map>
#include <mutex>
#include <vector>

/// The web service as the game knows it, with one account. It can be told to misbehave.
class AccountService {
public:
    using Form = std::map<std::string, std::string>;
    enum class Mood { Well, Slow, Nonsense, BreaksOff, Refuses };

    ~AccountService() { Feel(Mood::Well); }
    std::string Address() const { return server.Address("/"); }
    void Feel(Mood how); // slow: answers wait until it feels otherwise
    /// What a script answers instead of its usual answer.
    void Answer(const std::string &script, const std::string &text);
    /// The forms that a script has received.
    std::vector<Form> Received(const std::string &script) const;

private:
    WebServer::Reply Serve(const WebServer::Request &request);

    mutable std::mutex lock; // the server has a thread of its own
    std::condition_variable changed;
    Mood mood = Mood::Well;
    std::map<std::string, std::string> answers{
        {"getid.php", "1337,device-key"},
        {"client_login.php",
            "(valid=1337)(id=52)(robber_money=100)(cop_money=200)(robber_weapons=-122)(nickname=Ada %1one%2)"},
        {"gslogin.php", "1337,0"},
        {"singleplayersave.php", "1337"},
        {"gameerrorlog.php", ""},
    };
    std::map<std::string, std::vector<Form>> received;
    WebServer server{[this](const WebServer::Request &request) { return Serve(request); }}; // last: it begins at once
};
