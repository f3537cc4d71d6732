#pragma once

#include "engine/web.h"

#include <functional>
#include <string>
#include <thread>

namespace services {

/// A small web server on this machine.
class HttpServer {
public:
    struct Request : engine::WebRequest {
        std::string method, body;
    };
    explicit HttpServer(
        std::function<engine::WebReply(const Request &)> answer, int port = 0); // in a thread of its own
    ~HttpServer();
    std::string Address(const std::string &path = "/") const; // "http://127.0.0.1:..."

private:
    void Serve(int client);

    std::function<engine::WebReply(const Request &)> answer;
    int listener = -1, port = 0;
    std::thread thread;
};

}
