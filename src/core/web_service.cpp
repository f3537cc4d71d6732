/*
 * Sends requests to the scripts under the address that the multiplayer client holds, and sorts
 * what comes back into success, refusal and failure. A request may get a proof of identity added
 * on its way out. The caller waits with `Answered` and then builds a `ServiceAnswer`, naming the
 * form he expects, because the same text can be good in one form and a failure in another.
 */
#include "core/web_service.h"

#include "core/player_data.h"
#include "engine/device.h"
#include "engine/text.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"

#include <algorithm>

namespace game {

namespace {

constexpr std::string_view Good = "1337", Refused = "1338";
constexpr std::size_t ShortestWithText = 11; // characters; anything shorter is no message

// Nothing is put between the two parts, so the address must end with its own separator.
std::string Address(const std::string &script) {
    const MPClient *client = MPClient::Instance.Get();
    return client && !client->db_Address.empty() ? client->db_Address + script : std::string();
}

}

/// A player's identifier at game services is no secret: whoever names it proves that it is his.
static Fields Proven(Fields fields) {
    const PlayerData *player = PlayerData::Instance.Get();
    // Reads `player` when it is called, not here; the test for null in the next line comes before
    // that.
    const auto names = [&](const auto &field) { return field.second == player->gsPlayerId; };
    // An empty identifier is ruled out before the search, since it would match any empty field.
    if (!player || player->gsPlayerId.empty() || std::ranges::none_of(fields, names)) return fields;
    if (const std::string proof = Device::Games().SignedProof(); !proof.empty()) fields.emplace_back("gs_Proof", proof);
    return fields;
}

bool WebService::Available() { return !Address("").empty(); }

WebAnswer WebService::Get(const std::string &script, const Fields &query) {
    return Available() ? engine::Web::Get(Address(script), Proven(query)) : WebAnswer();
}

WebAnswer WebService::Post(const std::string &script, const Fields &form) {
    return Available() ? engine::Web::Post(Address(script), Proven(form)) : WebAnswer();
}

engine::Wait Answered(WebAnswer answer) {
    // The condition keeps its own copy of the answer, so the caller's may go out of scope
    // meanwhile.
    return engine::Wait(engine::Wait::Until::Condition, 0, [answer] { return !answer || answer.Done(); });
}

// A request that failed is read as an empty text, which fits no form and so stays a failure.
ServiceAnswer::ServiceAnswer(const WebAnswer &answer, Form form)
    : ServiceAnswer(answer && answer.Succeeded() ? answer.Body() : std::string(), form) {}

ServiceAnswer::ServiceAnswer(const std::string &text, Form form) {
    const bool good = text.starts_with(Good);
    // The first three forms return by themselves; the others go on to the shared test for `0,text`
    // at the end.
    switch (form) {
    case Form::Fields:
        if (good) Succeed(text, Good.size());
        return;
    case Form::Json:
        // Even a well-marked `1337{}` stays a failure, as it has 6 characters.
        if (text.size() < ShortestWithText) return;
        if (good) Succeed(text, Good.size());
        if (text.starts_with(Refused)) Refuse(text, Refused.size());
        return;
    case Form::Lists:
        if (!text.starts_with("{")) return;
        kind = Kind::Success;
        data = text;
        // With one kind of brace a single split is enough: `{1,2}{3,4}` leaves `1,2` and `3,4`
        // once the empty pieces are dropped.
        for (const std::string &list : Split(Replace(text, "}", "{"), '{'))
            if (!list.empty()) fields.push_back(list);
        return;
    case Form::Done:
        if (text == Good) Succeed(text, Good.size());
        break;
    case Form::Value:
        if (good && text.starts_with("1337,")) Succeed(text, Good.size());
        break;
    case Form::Result:
        if (text.starts_with("1,")) Succeed(text, 1);
    }
    if (text.starts_with("0,")) Refuse(text, 1);
}

// From `1337,5,7` come the data `5,7` and the fields `1337`, `5` and `7`.
void ServiceAnswer::Succeed(const std::string &text, std::size_t mark) {
    kind = Kind::Success;
    data = text.substr(mark + (text.size() > mark && text[mark] == ',' ? 1 : 0));
    fields = Split(text, ',');
}

/// The text ends at a comma; an empty one is none. A document has no fields.
void ServiceAnswer::Refuse(const std::string &text, std::size_t mark) {
    // True when a comma follows the mark. `0,Too late,5` gives the data `Too late,5` and the
    // message `Too late`; without the comma the whole rest is the message.
    const bool digit = text[mark] == ',';
    data = text.substr(mark + (digit ? 1 : 0));
    message = Label::Plain(digit ? Split(data, ',')[0] : data);
    if (!message.empty()) kind = Kind::Refusal;
}

int ServiceAnswer::Int(std::size_t field) const { return field < fields.size() ? ToInt(fields[field]) : 0; }
std::string ServiceAnswer::Text(std::size_t field) const { return field < fields.size() ? fields[field] : ""; }

}
