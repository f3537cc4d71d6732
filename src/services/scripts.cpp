/*
 * Finds the method that answers a web request and runs it. Answer looks the script up in a fixed
 * table, checks the HTTP method and the field sizes, and only then calls the member function. Many
 * of those functions learn who is asking from Speaker, which returns 0 for nobody.
 */
#include "services/scripts.h"

#include "engine/text.h"

#include <algorithm>

namespace services {

std::optional<std::string> Scripts::Answer(const Request &request) {
    using Script = std::string (Scripts::*)(const Request &);
    // Built once, on the first call. The keys are views of literals, so they stay valid; a new
    // script needs its entry here, with the one HTTP method it accepts.
    static const std::map<std::string_view, std::pair<std::string_view, Script>> scripts{
        {"getid.php", {"GET", &Scripts::GetId}},
        {"client_login.php", {"POST", &Scripts::Login}},
        {"gslogin.php", {"POST", &Scripts::GamesLogin}},
        {"singleplayersave.php", {"POST", &Scripts::SaveProgress}},
        {"setname.php", {"GET", &Scripts::SetName}},
        {"generatetransfercode.php", {"GET", &Scripts::GenerateTransferCode}},
        {"transferaccount.php", {"GET", &Scripts::TransferAccount}},
        {"deleteaccount.php", {"GET", &Scripts::DeleteAccount}},
        {"masterserver.php", {"GET", &Scripts::ServerList}},
        {"unfriend.php", {"GET", &Scripts::Unfriend}},
        {"blockplayer.php", {"GET", &Scripts::BlockPlayer}},
        {"loadclaninfo.php", {"GET", &Scripts::LoadClanInfo}},
        {"loadclaninfobasic.php", {"GET", &Scripts::LoadClanInfoBasic}},
        {"createclan.php", {"POST", &Scripts::CreateClan}},
        {"saveclanedit.php", {"POST", &Scripts::SaveClanEdit}},
        {"clanmemberaction.php", {"GET", &Scripts::ClanMemberAction}},
        {"leaveclan.php", {"GET", &Scripts::LeaveClan}},
        {"getkickreason.php", {"POST", &Scripts::GetKickReason}},
        {"loadtop.php", {"GET", &Scripts::LoadTop}},
        {"loadclanstop.php", {"GET", &Scripts::LoadClansTop}},
        {"propertyowners.php", {"GET", &Scripts::PropertyOwners}},
        {"openserver/private.php", {"POST", &Scripts::CreatePrivateGame}},
    };
    // 8192 bytes: a value of that length passes, one byte more refuses the whole request.
    constexpr std::size_t LongestField = 8 << 10;
    std::string_view name = request.script;
    if (name.starts_with('/')) name.remove_prefix(1);
    // Comes before the table, so neither method nor field sizes matter. The empty text is still an
    // answer, unlike nullopt.
    if (name == "gameerrorlog.php") return ""; // thanked for, not read
    const auto script = scripts.find(name);
    if (script == scripts.end() || script->second.first != request.method ||
        std::ranges::any_of(request.fields, [](const auto &field) { return field.second.size() > LongestField; }))
        return std::nullopt;
    return (this->*script->second.second)(request);
}

int Scripts::Speaker(const Request &request, const char *number, const char *key) const {
    // Key and proof find the account, and the number must then name the same one: the key of
    // account 12 beside the number 13 gives 0.
    const int account = records->AccountOf(request.Field(key), request.Field("gs_Proof"));
    return account != 0 && account == ToInt(request.Field(number)) ? account : 0;
}

}
