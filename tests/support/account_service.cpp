/*
 * Plays the web service for tests: it keeps each form it receives and answers with a prepared
 * text, or badly if its mood says so. Requests are served on the server's thread while the test
 * changes mood and answers, so both sides take the same lock.
 */
#include "support/account_service.h"

#include <sstream>

namespace {

// Turns %41+b into "A b". Two hexadecimal digits must follow each percent sign, or std::stoi may
// throw.
std::string Decoded(const std::string &text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); i++) {
        if (text[i] == '%') {
            plain += static_cast<char>(std::stoi(text.substr(i + 1, 2), nullptr, 16));
            i += 2;
        } else {
            plain += text[i] == '+' ? ' ' : text[i];
        }
    }
    return plain;
}

AccountService::Form Read(const std::string &body) {
    AccountService::Form form;
    std::istringstream fields(body);
    for (std::string field; std::getline(fields, field, '&');) {
        const std::size_t equals = field.find('=');
        // Decoded only after splitting, so an encoded & or = stays within its value.
        form[Decoded(field.substr(0, equals))] = Decoded(field.substr(equals + 1));
    }
    return form;
}

}

void AccountService::Feel(Mood how) {
    std::lock_guard held(lock);
    mood = how;
    changed.notify_all();
}

void AccountService::Answer(const std::string &script, const std::string &text) {
    std::lock_guard held(lock);
    answers[script] = text;
}

std::vector<AccountService::Form> AccountService::Received(const std::string &script) const {
    std::lock_guard held(lock);
    const auto found = received.find(script);
    return found == received.end() ? std::vector<Form>() : found->second;
}

WebServer::Reply AccountService::Serve(const WebServer::Request &request) {
    std::unique_lock held(lock);
    const std::string script = request.path.substr(1);
    // Noted before the wait, so a test can see a request that is still unanswered.
    received[script].push_back(Read(request.body));
    // Waiting releases the lock; otherwise Feel could never end the slowness.
    changed.wait(held, [this] { return mood != Mood::Slow; });
    switch (mood) {
    case Mood::Nonsense:
        return {"<html>)(=,,=()"};
    case Mood::BreaksOff:
        return {answers[script], 200, true};
    case Mood::Refuses:
        return {"", 503};
    case Mood::Slow:
    case Mood::Well:
        break;
    }
    const auto answer = answers.find(script);
    return answer == answers.end() ? WebServer::Reply{"", 404} : WebServer::Reply{answer->second};
}
