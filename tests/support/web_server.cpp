/*
 * Answers HTTP requests on the loopback address from a thread of its own. The constructor opens
 * the socket and starts the thread, which takes one connection at a time, reads one request, asks
 * the test's function for a reply and closes the connection. The destructor ends the thread before
 * the members it uses go away.
 */
#include "support/web_server.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

WebServer::WebServer(std::function<Reply(const Request &)> answer) : answer(std::move(answer)) {
    listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof address;
    if (bind(listener, reinterpret_cast<sockaddr *>(&address), length) != 0 || listen(listener, 16) != 0) {
        throw std::runtime_error("the test's web server cannot listen");
    }
    // The port was left at zero, so the system chose a free one, and this call asks which.
    getsockname(listener, reinterpret_cast<sockaddr *>(&address), &length);
    port = ntohs(address.sin_port);
    thread = std::thread([this] {
        for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client))
            Serve(client);
    });
}

WebServer::~WebServer() {
    // The shutdown makes the waiting accept fail, which ends the thread's loop. The socket is
    // closed only after the join, while nobody uses its number any more.
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
}

std::string WebServer::Address(const std::string &path) const {
    return fmt::format("http://127.0.0.1:{}{}", port, path);
}

void WebServer::Serve(int client) {
    std::string received;
    std::size_t head = std::string::npos, length = 0;
    // One read may bring only part of a request, so reading goes on until the blank line and the
    // announced length of body have arrived.
    while (head == std::string::npos || received.size() < head + 4 + length) {
        char part[4096];
        ssize_t size = read(client, part, sizeof part);
        if (size <= 0) return;
        received.append(part, static_cast<std::size_t>(size));
        head = received.find("\r\n\r\n");
        std::size_t field = received.find("Content-Length: ");
        if (head != std::string::npos && field < head) length = std::stoul(received.substr(field + 16));
    }
    std::size_t space = received.find(' '), end = received.find(' ', space + 1);
    Request request;
    request.method = received.substr(0, space);
    // From "GET /a?b=1 HTTP/1.1" this takes "/a?b=1", which is then split into "/a" and "b=1".
    request.path = received.substr(space + 1, end - space - 1);
    request.body = received.substr(head + 4);
    if (std::size_t mark = request.path.find('?'); mark != std::string::npos) {
        request.query = request.path.substr(mark + 1);
        request.path.resize(mark);
    }
    Reply reply = answer(request);
    std::string text = fmt::format("HTTP/1.1 {} Answer\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}",
        reply.status, reply.body.size(), reply.body);
    // Cuts at least one byte, so the client gets less than was announced. Of a body of 10 bytes 4
    // remain, and with an empty body the last byte of the head is missing.
    if (reply.breaksOff) text.resize(text.size() - (reply.body.size() + 1) / 2 - 1);
    for (std::size_t sent = 0; sent < text.size();) {
        ssize_t size = send(client, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
        if (size <= 0) return;
        sent += static_cast<std::size_t>(size);
    }
}
