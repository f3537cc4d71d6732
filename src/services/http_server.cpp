/*
 * Answers HTTP on the loopback address with one thread that polls non-blocking sockets. Work
 * accepts visitors, Read gathers bytes until a request is whole, and Ask parses it and hands it to
 * `answer` on that same thread, together with a callback for the reply. The callback may be used
 * later and from another thread: it stores the text in the shared `replies` under their lock and
 * writes to a pipe, which wakes the poll. Work then gives the text to the visitor with that
 * number, sends it and closes the connection.
 */
#include "services/http_server.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <stdexcept>

#include <arpa/inet.h>
#include <fcntl.h>
#include <poll.h>
#include <strings.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fmt/core.h>

namespace services {

namespace {

constexpr std::size_t LongestHead = 16 << 10, LongestForm = 64 << 10, MostVisitors = 256;
// The first limit runs from accepting a visitor to his whole request, the second from there until
// the reply is fully sent.
constexpr double AsksWithin = 5, AnsweredWithin = 60; // seconds

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

std::string Written(const engine::WebReply &reply) {
    std::string text = fmt::format("HTTP/1.1 {} Answer\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}",
        reply.status, reply.body.size(), reply.body);
    // Content-Length keeps the full size, so the client notices the break: of a 100-byte body the
    // last 51 bytes are missing. With an empty body the head itself loses its last byte.
    if (reply.breaksOff) text.resize(text.size() - (reply.body.size() + 1) / 2 - 1);
    return text;
}

// The line break in the name makes it match only at the start of a header line, in upper or lower
// case. Without the field the length is 0.
std::size_t FormLength(const std::string &head) {
    constexpr const char *Name = "\r\nContent-Length:";
    const char *field = strcasestr(head.c_str(), Name);
    return field ? std::strtoul(field + std::strlen(Name), nullptr, 10) : 0;
}

}

HttpServer::HttpServer(std::function<void(const Request &, const Reply &)> answer, int wantedPort)
    : answer(std::move(answer)), replies(std::make_shared<Replies>()) {
    listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const int again = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &again, sizeof again);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(wantedPort));
    socklen_t length = sizeof address;
    int pipe[2] = {-1, -1};
    if (bind(listener, reinterpret_cast<sockaddr *>(&address), length) != 0 || listen(listener, SOMAXCONN) != 0 ||
        pipe2(pipe, O_CLOEXEC | O_NONBLOCK) != 0) {
        close(listener);
        throw std::runtime_error(fmt::format("the web server cannot listen at port {}", wantedPort));
    }
    woken = pipe[0];
    replies->wakes = pipe[1];
    // With a wanted port of 0 the system picks one, so the real number is read back for Address.
    getsockname(listener, reinterpret_cast<sockaddr *>(&address), &length);
    port = ntohs(address.sin_port);
    thread = std::thread([this] { Work(); });
}

HttpServer::~HttpServer() {
    {
        // A reply may come while the server ends. Under the lock it finds either an open pipe or
        // -1, and the callbacks share ownership of `replies`, so it outlives the server.
        std::lock_guard held(replies->lock);
        close(std::exchange(replies->wakes, -1)); // the thread sees it and ends
    }
    thread.join();
    for (const auto &[number, visitor] : visitors)
        close(visitor.socket);
    close(woken);
    close(listener);
}

std::string HttpServer::Address(const std::string &path) const {
    return fmt::format("http://127.0.0.1:{}{}", port, path);
}

void HttpServer::Work() {
    // Numbers are not reused, so a late reply can't reach a visitor who came afterwards.
    int next = 0;
    while (true) {
        std::vector<pollfd> watched{{woken, POLLIN, 0}, {listener, POLLIN, 0}};
        std::vector<int> numbers;
        for (const auto &[number, visitor] : visitors) {
            watched.push_back({visitor.socket, static_cast<short>(visitor.reply.empty() ? POLLIN : POLLOUT), 0});
            // With no events asked for, poll still reports errors and hang-ups.
            if (visitor.asked && visitor.reply.empty()) watched.back().events = 0; // whether he is still there
            numbers.push_back(number);
        }
        // The half second lets deadlines pass without any traffic; with nobody connected it sleeps
        // until something happens.
        poll(watched.data(), watched.size(), visitors.empty() ? -1 : 500);

        char marks[64];
        // Leftover marks are read first; a read gives 0 only once the writing end is closed and
        // the pipe is empty.
        if (watched[0].revents && read(woken, marks, sizeof marks) == 0) return; // closed
        {
            std::lock_guard held(replies->lock);
            for (auto &[number, text] : replies->texts)
                if (const auto waits = visitors.find(number); waits != visitors.end())
                    waits->second.reply = std::move(text);
            // Texts for visitors who have gone are dropped here. The lock is released before
            // `answer` runs below, so that may reply at once without blocking itself.
            replies->texts.clear();
        }
        for (std::size_t i = 0; i < numbers.size(); i++) {
            Visitor &visitor = visitors.at(numbers[i]);
            // The first two entries are the pipe and the listener.
            const short happened = watched[i + 2].revents;
            bool stays = visitor.until > Now();
            if (happened & (POLLERR | POLLHUP | POLLNVAL)) stays = false;
            if (stays && happened & POLLIN) stays = Read(numbers[i], visitor);
            if (stays && happened & POLLOUT) {
                const ssize_t size = send(visitor.socket, visitor.reply.data() + visitor.sent,
                    visitor.reply.size() - visitor.sent, MSG_NOSIGNAL);
                if (size > 0) visitor.sent += static_cast<std::size_t>(size);
                // A partly sent reply goes on in the next round; when all is sent the visitor is
                // closed, as the header announced.
                stays = size > 0 && visitor.sent < visitor.reply.size();
            }
            if (stays) continue;
            close(visitor.socket);
            visitors.erase(numbers[i]);
        }
        // New visitors are taken after the loop above, since they have no entry in `watched` yet.
        for (int client; (client = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK)) >= 0;) {
            if (visitors.size() >= MostVisitors) { // who has waited longest without asking makes room
                const auto silent = std::ranges::find_if(visitors, [](const auto &one) { return !one.second.asked; });
                close(silent == visitors.end() ? client : silent->second.socket);
                if (silent == visitors.end()) continue;
                visitors.erase(silent);
            }
            visitors[next++] = {.socket = client, .until = Now() + AsksWithin};
        }
    }
}

// Takes what has arrived, up to 4096 bytes, and returns false if the visitor is to be closed: he
// hung up, reading failed, or the head or form is too long. A request may come in many pieces.
bool HttpServer::Read(int number, Visitor &visitor) {
    char part[4096];
    const ssize_t size = read(visitor.socket, part, sizeof part);
    if (size <= 0) return false;
    visitor.received.append(part, static_cast<std::size_t>(size));
    const std::size_t head = visitor.received.find("\r\n\r\n");
    if (head == std::string::npos) return visitor.received.size() <= LongestHead;
    const std::size_t form = FormLength(visitor.received.substr(0, head));
    if (head > LongestHead || form > LongestForm) return false;
    // The 4 is the blank line's "\r\n\r\n" between head and form.
    if (visitor.received.size() >= head + 4 + form) Ask(number, visitor, head);
    return true;
}

void HttpServer::Ask(int number, Visitor &visitor, std::size_t head) {
    visitor.asked = true;
    visitor.until = Now() + AnsweredWithin;
    const Reply reply = [number, replies = replies](const engine::WebReply &given) {
        std::lock_guard held(replies->lock);
        replies->texts[number] = Written(given);
        if (replies->wakes >= 0 && write(replies->wakes, "!", 1) < 0) return; // full: it wakes anyway
    };
    const std::string &received = visitor.received;
    const std::size_t space = received.find(' '), end = received.find(' ', space + 1);
    // A space that isn't found gives the largest number, so this covers missing ones as well as
    // those beyond the head.
    if (space > head || end > head) return reply({"", 400});
    Request request;
    request.method = received.substr(0, space);
    // From "GET /a?b=1 HTTP/1.1" the spaces are at 3 and 10, the path is "/a?b=1" and the script
    // "/a".
    const std::string path = received.substr(space + 1, end - space - 1);
    request.script = path.substr(0, path.find('?'));
    request.body = received.substr(head + 4);
    if (const std::size_t mark = path.find('?'); mark != std::string::npos)
        request.fields = engine::Web::Decode(path.substr(mark + 1));
    // Fields of the form come after those of the address, and equal names are all kept.
    for (auto &field : engine::Web::Decode(request.body))
        request.fields.push_back(std::move(field));
    answer(request, reply);
}

}
