#pragma once

#include "engine/web.h"

#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>

namespace services {

/// A small web server for this machine only. Its thread reads and writes; nobody waits for somebody else's request.
class HttpServer {
public:
    struct Request : engine::WebRequest {
        std::string body;
    };
    using Reply = std::function<void(const engine::WebReply &)>; // once, from any thread
    explicit HttpServer(std::function<void(const Request &, const Reply &)> answer, int port = 0); // in its thread
    ~HttpServer();
    std::string Address(const std::string &path = "/") const; // "http://127.0.0.1:..."

private:
    struct Visitor {
        int socket = -1;
        double until = 0; // he has to be done by then
        std::string received, reply;
        bool asked = false;
        std::size_t sent = 0;
    };
    struct Replies { // outlives the server, for who answers too late
        std::mutex lock;
        std::map<int, std::string> texts;
        int wakes = -1; // writing to it ends the thread's rest
    };

    void Work();
    bool Read(int number, Visitor &visitor); // false: he has gone
    void Ask(int number, Visitor &visitor, std::size_t head);

    std::function<void(const Request &, const Reply &)> answer;
    int listener = -1, port = 0, woken = -1;
    std::shared_ptr<Replies> replies;
    std::map<int, Visitor> visitors;
    std::thread thread;
};

}
