#include "services/http_server.h"

#include <stdexcept>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include <fmt/core.h>

namespace services {

constexpr std::size_t LongestRequest = 1 << 20;

HttpServer::HttpServer(std::function<engine::WebReply(const Request &)> answer, int wantedPort)
    : answer(std::move(answer)) {
    listener = socket(AF_INET, SOCK_STREAM, 0);
    const int again = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &again, sizeof again);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(wantedPort));
    socklen_t length = sizeof address;
    if (bind(listener, reinterpret_cast<sockaddr *>(&address), length) != 0 || listen(listener, 16) != 0) {
        close(listener);
        throw std::runtime_error(fmt::format("the web server cannot listen at port {}", wantedPort));
    }
    getsockname(listener, reinterpret_cast<sockaddr *>(&address), &length);
    port = ntohs(address.sin_port);
    thread = std::thread([this] {
        for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client))
            Serve(client);
    });
}

HttpServer::~HttpServer() {
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
}

std::string HttpServer::Address(const std::string &path) const {
    return fmt::format("http://127.0.0.1:{}{}", port, path);
}

void HttpServer::Serve(int client) {
    const timeval patience{5, 0};
    setsockopt(client, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    std::string received;
    std::size_t head = std::string::npos, length = 0;
    while (head == std::string::npos || received.size() < head + 4 + length) {
        char part[4096];
        const ssize_t size = read(client, part, sizeof part);
        if (size <= 0 || received.size() > LongestRequest) return;
        received.append(part, static_cast<std::size_t>(size));
        head = received.find("\r\n\r\n");
        const std::size_t field = received.find("Content-Length: ");
        if (head != std::string::npos && field < head)
            length = std::min<std::size_t>(std::strtoul(received.c_str() + field + 16, nullptr, 10), LongestRequest);
    }
    const std::size_t space = received.find(' '), end = received.find(' ', space + 1);
    if (space == std::string::npos || end == std::string::npos) return;
    Request request;
    request.method = received.substr(0, space);
    const std::string path = received.substr(space + 1, end - space - 1);
    request.script = path.substr(0, path.find('?'));
    request.body = received.substr(head + 4);
    if (const std::size_t mark = path.find('?'); mark != std::string::npos)
        request.fields = engine::Web::Decode(path.substr(mark + 1));
    for (auto &field : engine::Web::Decode(request.body))
        request.fields.push_back(std::move(field));

    const engine::WebReply reply = answer(request);
    std::string text = fmt::format("HTTP/1.1 {} Answer\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}",
        reply.status, reply.body.size(), reply.body);
    if (reply.breaksOff) text.resize(text.size() - (reply.body.size() + 1) / 2 - 1);
    for (std::size_t sent = 0; sent < text.size();) {
        const ssize_t size = send(client, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
        if (size <= 0) return;
        sent += static_cast<std::size_t>(size);
    }
}

}
