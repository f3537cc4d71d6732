#pragma once

#include <functional>
#include <string>
#include <thread>

/// A web server on this machine that answers as a test tells it to.
class WebServer {
public:
    struct Request {
        std::string method, path, query, body;
    };
    struct Reply {
        std::string body;
        int status = 200;
        bool breaksOff = false; // the connection ends in the middle of the answer
    };

    explicit WebServer(std::function<Reply(const Request &)> answer); // called in the server's thread
    ~WebServer();
    std::string Address(const std::string &path = "/") const; // "http://127.0.0.1:..."

private:
    void Serve(int client);

    std::function<Reply(const Request &)> answer;
    int listener = -1, port = 0;
    std::thread thread;
};
