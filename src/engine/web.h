#pragma once

#include <functional>
#include <memory>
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

/// Encrypted addresses only, except on this machine.
class Web {
public:
    static WebAnswer Get(const std::string &address, const Fields &query = {}, float timeoutSeconds = 30);
    static WebAnswer Post(const std::string &address, const Fields &form, float timeoutSeconds = 30);
    static std::string Encode(const std::string &value);
};

}
