#include "core/web_service.h"

#include "engine/text.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"

namespace game {

namespace {

constexpr std::string_view Good = "1337", Refused = "1338";
constexpr std::size_t ShortestWithText = 11; // characters; anything shorter is no message

std::string Address(const std::string &script) {
    const MPClient *client = MPClient::Instance.Get();
    return client && !client->db_Address.empty() ? client->db_Address + script : std::string();
}

}

bool WebService::Available() { return !Address("").empty(); }

WebAnswer WebService::Get(const std::string &script, const Fields &query) {
    return Available() ? engine::Web::Get(Address(script), query) : WebAnswer();
}

WebAnswer WebService::Post(const std::string &script, const Fields &form) {
    return Available() ? engine::Web::Post(Address(script), form) : WebAnswer();
}

ServiceAnswer::ServiceAnswer(const WebAnswer &answer)
    : ServiceAnswer(answer && answer.Succeeded() ? answer.Body() : std::string()) {}

ServiceAnswer::ServiceAnswer(const std::string &text) {
    if (text.starts_with(Good)) {
        kind = Kind::Success;
        data = text.substr(Good.size());
        fields = Split(text, ',');
    } else if (text.starts_with(Refused) && text.size() >= ShortestWithText) {
        kind = Kind::Refusal;
        message = Label::Plain(text.substr(Refused.size()));
    } else if (text.starts_with("0,")) {
        kind = Kind::Refusal;
        message = Label::Plain(Split(text, ',')[1]);
    }
}

int ServiceAnswer::Int(std::size_t field) const { return field < fields.size() ? ToInt(fields[field]) : 0; }
std::string ServiceAnswer::Text(std::size_t field) const { return field < fields.size() ? fields[field] : ""; }

}
