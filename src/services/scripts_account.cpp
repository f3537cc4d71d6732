/*
 * Answers requests about a player's own account: login, saved single-player progress, renaming,
 * transfer and deletion. Login and SaveProgress find the account by its key and proof alone, while
 * the methods after them go through Speaker, which also wants the matching number. SaveProgress
 * filters the fields it is sent and stores them as one form; Login decodes that form and hands it
 * back field by field.
 */
#include "core/key_value_answer.h"
#include "core/name_validator.h"
#include "engine/text.h"
#include "services/scripts.h"

#include <algorithm>

#include <fmt/format.h>

namespace services {

namespace {

constexpr const char *NoList = "-122";

// What names and values of the progress are made of
bool InName(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_'; }
bool InNumbers(char c) { return (c >= '0' && c <= '9') || c == ',' || c == '-'; }

// The two overloads let Login's add take a plain number or a list without asking which it has.
int Told(int number) { return number; }
std::string Told(const std::vector<int> &numbers) {
    return numbers.empty() ? NoList : fmt::format("{}", fmt::join(numbers, ","));
}

}

std::string Scripts::GetId(const Request &) { return "1337," + Records::NewKey(); }

std::string Scripts::Login(const Request &request) {
    const int account = records->Login(request.Field("multiplayerId"), request.Field("gs_Proof"));
    if (account == 0) return "(valid=0)(id=0)";
    records->Seen(account, 0);
    std::string answer = fmt::format(
        "(valid=1337)(id={})(nickname={})", account, NameValidator::EncodeNameEscapes(records->NameOf(account)));
    for (const Team team : {Team::Robbers, Team::Cops}) {
        const char *of = team == Team::Robbers ? "robber" : "cop";
        const auto add = [&](const char *name, const auto &value) {
            answer += fmt::format("({}_{}={})", of, name, Told(value));
        };
        // A value whose second name is empty is left out of the answer.
        records->ProgressOf(account, team).EachValue([&](const char *, const char *name, const auto &value) {
            if (*name) add(name, value);
        });
        add("houses_value", records->ValueOf(account, team, Property::House));
        add("businesses_value", records->ValueOf(account, team, Property::Business));
    }
    answer += fmt::format("(score_achievements={})", NoList);
    if (request.Field("getSingleplayerProgress") != "1") return answer;
    const std::string save = records->SaveOf(account);
    // A missing save does not fail the login: sg_valid=0 tells of it after the account's own
    // values.
    if (save.empty()) return answer + "(sg_valid=0)(progress=0)";
    answer += "(sg_valid=1337)";
    // Values go in unescaped. This relies on SaveProgress taking only digits, commas and minus
    // signs, none of which can close a bracket early.
    for (const auto &[name, value] : engine::Web::Decode(save))
        answer += fmt::format("({}={})", NameAtLogin(name), value);
    return answer;
}

std::string Scripts::GamesLogin(const Request &request) {
    const Records::SignIn result = records->SignInWithGames(
        request.Field("gs_MultiplayerUId"), request.Field("gs_Proof"), request.Field("local_MultiplayerUId"));
    switch (result.outcome) {
    case Records::SignIn::TakenOver:
        return fmt::format("420,{}", result.account);
    case Records::SignIn::New:
        // The 0 stands where a known sign-in has its account number, and no name follows it.
        return "1337,0";
    case Records::SignIn::Known:
        return fmt::format("1337,{},{}", result.account, records->NameOf(result.account));
    default:
        return "0";
    }
}

/// Kept as it comes, but for what is no list of numbers.
std::string Scripts::SaveProgress(const Request &request) {
    const int account = records->AccountOf(request.Field("multiplayerId"), request.Field("gs_Proof"));
    const auto progress = ReadInt(request.Field("progress"));
    if (account == 0 || !progress) return "0";
    std::string form;
    for (const auto &[name, value] : request.fields) {
        // Key and proof stay out of the stored form. The progress field stays in, though it is
        // also passed on its own: progress=12 and cash=500 become progress=12&cash=500.
        if (name == "multiplayerId" || name == "gs_Proof") continue;
        // One unfit field refuses the whole save, before anything is stored. An empty value
        // passes.
        if (!std::ranges::all_of(name, InName) || !std::ranges::all_of(value, InNumbers)) return "0";
        // Names need no encoding, since InName lets through only letters, digits and underscores.
        form += (form.empty() ? "" : "&") + name + "=" + engine::Web::Encode(value);
    }
    return records->KeepSave(account, *progress, form) ? "1337" : "0";
}

std::string Scripts::SetName(const Request &request) {
    const int account = Speaker(request, "accountId", "accountUId");
    return account && records->Rename(account, request.Field("nickname")) ? "1337,1" : "1337,0";
}

std::string Scripts::GenerateTransferCode(const Request &request) {
    const int account = Speaker(request, "pid", "aid");
    return account ? "1337," + records->TransferCode(account) : LogInAgain;
}

std::string Scripts::TransferAccount(const Request &request) {
    const int account = Speaker(request, "pid", "aid");
    if (account == 0) return LogInAgain;
    // Case and surrounding blanks do not matter: a code typed as ab12 with a space behind it is
    // tried as AB12. Transfer returns the reason for a refusal, or an empty text on success.
    const std::string refused = records->Transfer(account, ToUpper(Trim(request.Field("code"))));
    return refused.empty() ? "1337,1" : "0," + refused;
}

std::string Scripts::DeleteAccount(const Request &request) {
    const int account = Speaker(request, "pid", "aid");
    if (account == 0) return LogInAgain;
    records->Delete(account);
    return "1337,1";
}

}
