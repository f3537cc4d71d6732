#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace engine {

using Fields = std::vector<std::pair<std::string, std::string>>;

/// A request to the web service. Never blocks a frame. Keep the answer object and wait with `Until([&] { return
/// answer.Done(); })`; when nobody keeps it any more, the request is dropped without harm.
class WebAnswer {
public:
    bool Done() const;
    bool Succeeded() const; // connected, and a status below 400
    int Status() const;
    const std::string &Body() const;

    struct State;
    explicit WebAnswer(std::shared_ptr<State> state = {}) : state(std::move(state)) {}
    explicit operator bool() const { return state != nullptr; }

private:
    std::shared_ptr<State> state;
};

struct WebRequest {
    std::string method = "GET";
    std::string script; // what follows the stand-in's address, without the query
    Fields fields;      // of query and form
    std::string Field(const std::string &name) const;
};
struct WebReply {
    std::string body;
    int status = 200;
    bool breaksOff = false; // the connection ends in the middle of the answer
};

/// Answers requests to an address within this program while the clock is driven by hand, after some game time: so tests
/// and the tour see the same at any speed. An answer of none lets the game wait.
class WebStandIn {
public:
    using Answer = std::function<std::optional<WebReply>(const WebRequest &)>;
    WebStandIn(std::string address, Answer answer);
    ~WebStandIn();
    WebStandIn(const WebStandIn &) = delete;
    WebStandIn &operator=(const WebStandIn &) = delete;

private:
    std::string address;
};

/// Encrypted addresses only, except on this machine.
class Web {
public:
    static WebAnswer Get(const std::string &address, const Fields &query = {}, float timeoutSeconds = 30);
    static WebAnswer Post(const std::string &address, const Fields &form, float timeoutSeconds = 30);
    static std::string Encode(const std::string &value);
    static Fields Decode(std::string_view query); // "a=1&b=2"
};

}
