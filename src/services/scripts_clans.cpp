/*
 * Answers all requests about clans: showing one, founding and editing it, handling its members and
 * telling why somebody was removed. The two loading methods write a JSON object behind 1337 and
 * show private parts only to the clan's own members. The changing methods identify the player
 * through Speaker, leave the decision to records->clans and get back an empty text for success or
 * a reason for refusal. After an edit or a member action, News adds the clan's revision, so that
 * the player can tell what to load again.
 */
#include "core/game_controller.h"
#include "engine/text.h"
#include "services/scripts.h"

#include <algorithm>

#include <fmt/format.h>

namespace services {

namespace {

/// An object of a web answer, in the order in which its fields are added.
class JsonText {
public:
    // The field's name is written as it stands, without escaping, so pass only plain literals.
    void Add(const char *name, int value) { text += fmt::format("{}\"{}\":{}", Comma(), name, value); }
    void Add(const char *name, const std::string &value) {
        text += fmt::format("{}\"{}\":{}", Comma(), name, Quoted(value));
    }
    // Texts are quoted one by one; the overload for numbers below writes them bare.
    void Add(const char *name, const std::vector<std::string> &values) {
        std::string list;
        for (const std::string &value : values)
            list += (list.empty() ? "" : ",") + Quoted(value);
        text += fmt::format("{}\"{}\":[{}]", Comma(), name, list);
    }
    void Add(const char *name, const std::vector<int> &values) {
        text += fmt::format("{}\"{}\":[{}]", Comma(), name, fmt::join(values, ","));
    }
    std::string Text() const { return "{" + text + "}"; }

private:
    // Has to be asked before the field is appended: only while the text is still empty does the
    // field go without a comma.
    const char *Comma() const { return text.empty() ? "" : ","; }
    // Puts a backslash before quotes and backslashes and drops control characters, line breaks
    // included.
    static std::string Quoted(const std::string &value) {
        std::string quoted = "\"";
        for (const char character : value) {
            if (character == '"' || character == '\\')
                quoted += '\\';
            else if (static_cast<unsigned char>(character) < ' ')
                continue;
            quoted += character;
        }
        return quoted + '"';
    }
    std::string text;
};

// No comma follows the number, just as the JSON text follows 1337 directly.
constexpr const char *NoClan = "1338This clan does not exist!";

/// A refusal's text ends at a comma.
std::string Refused(const std::string &why) { return "0," + Replace(why, ",", ""); }

std::vector<std::string> Texts(const std::vector<int> &numbers) {
    std::vector<std::string> texts;
    for (const int number : numbers)
        texts.push_back(ToText(number));
    return texts;
}

// These two fix the order inside a pair, kills before dollars, on which MemberText builds.
std::vector<int> Whole(const Progress::Sum &sum) { return {sum.kills, sum.dollars}; }
std::vector<int> Trophies(const Progress::Sum &sum) { return {sum.clanKills, sum.clanDollars}; }

}

/// Each for robbers, then for cops.
std::string Scripts::MemberText(const Clans::Member &member) const {
    const Progress robber = records->ProgressOf(member.account, Team::Robbers),
                   cop = records->ProgressOf(member.account, Team::Cops);
    const int month = records->Present();
    // The reader knows these fields by position alone: 4 here, 16 from the eight pairs below and 2
    // at the end make 22. A field added in between would shift all that follow.
    std::vector<std::string> fields{
        ToText(member.account), ToText(member.rank), records->NameOf(member.account), ToText(member.order)};
    const auto add = [&](const std::vector<int> &numbers) {
        for (std::string &text : Texts(numbers))
            fields.push_back(std::move(text));
    };
    add(Whole(robber.total)), add(Whole(cop.total));
    add(Trophies(robber.total)), add(Trophies(cop.total));
    // The same four pairs again, now counted for the present month only.
    add(Whole(robber.Month(month))), add(Whole(cop.Month(month)));
    add(Trophies(robber.Month(month))), add(Trophies(cop.Month(month)));
    add({records->IdleSeconds(member.account), records->ServerOf(member.account)});
    return Join(fields, ",");
}

std::string Scripts::LoadClanInfo(const Request &request) {
    constexpr std::int64_t Day = 86400;
    const int id = ToInt(request.Field("clanId"));
    const auto clan = records->clans.Find(id);
    if (!clan) return NoClan;
    // An account of 0 is no refusal here: a stranger still gets the public view.
    const int account = Speaker(request, "playerId", "aid");
    const bool own = account && records->clans.ClanOf(account) == id;
    // Only a member has updates to mark as seen; a visitor's number is ignored.
    if (own) records->clans.Saw(account, ToInt(request.Field("clanUpdates")));

    JsonText json;
    json.Add("clanId", id);
    json.Add("name", clan->name);
    json.Add("motto", clan->motto);
    // A stranger gets an empty description unless the clan made it public. The field itself is
    // always sent, and the flag after it tells an empty text from a hidden one.
    json.Add("description", own || clan->publicDescription ? clan->description : "");
    json.Add("public_description", int{clan->publicDescription});
    json.Add("tag", clan->tag);
    json.Add("color", clan->color);
    json.Add("focusTeam", clan->focus);
    json.Add("public_log", int{clan->publicLog});
    const auto members = records->clans.Members(id);
    json.Add("member_count", static_cast<int>(members.size()));
    const ClanFigures figures = records->FiguresOf(id);
    const auto add = [&](const char *kills, const char *dollars, int killed, int earned) {
        json.Add(kills, killed);
        json.Add(dollars, earned);
    };
    // Binds by position: robbers have to stay the first member of ClanFigures and cops the second.
    const auto &[robbers, cops] = figures;
    add("robberKills", "robberMoney", robbers.total.kills, robbers.total.dollars);
    add("copKills", "copMoney", cops.total.kills, cops.total.dollars);
    add("robberKills_m", "robberMoney_m", robbers.month.kills, robbers.month.dollars);
    add("copKills_m", "copMoney_m", cops.month.kills, cops.month.dollars);
    add("robberKillsClans", "robberMoneyClans", robbers.total.clanKills, robbers.total.clanDollars);
    add("copKillsClans", "copMoneyClans", cops.total.clanKills, cops.total.clanDollars);
    add("robberMonthKillsClans", "robberMonthMoneyClans", robbers.month.clanKills, robbers.month.clanDollars);
    add("copMonthKillsClans", "copMonthMoneyClans", cops.month.clanKills, cops.month.clanDollars);
    std::vector<std::string> lines, names;
    for (const Clans::Member &member : members)
        lines.push_back(MemberText(member));
    std::vector<int> rights;
    // Names and rights grow together, so the same index in both lists means the same rank.
    for (const Clans::Rank &rank : records->clans.Ranks(id)) {
        names.push_back(rank.name);
        rights.push_back(rank.rights);
    }
    json.Add("membersInfo", lines);
    json.Add("rankNames", names);
    json.Add("rankPermissions", rights);
    // How far the player's clock is ahead of the server's, in seconds. A clock two hours ahead
    // gives 7200, which is passed to Log; a difference of a day or more either way is taken as
    // unusable and becomes 0.
    const std::int64_t ahead = ToInt(request.Field("timestamp")) - records->Now();
    json.Add(
        "clanLog", own || clan->publicLog ? records->clans.Log(id, std::abs(ahead) < Day ? ahead : 0) : std::string());
    return "1337" + json.Text();
}

std::string Scripts::LoadClanInfoBasic(const Request &request) {
    const int id = ToInt(request.Field("clanId"));
    const auto clan = records->clans.Find(id);
    if (!clan) return NoClan;
    const int account = Speaker(request, "playerId", "aid");
    // Membership decides only about the description here. Unlike LoadClanInfo, this marks no
    // updates as seen.
    const bool own = account && records->clans.ClanOf(account) == id;
    const ClanFigures figures = records->FiguresOf(id);
    JsonText json;
    json.Add("clanId", id);
    // The same revision that News reports, so a player can compare the two.
    json.Add("updates", clan->revision);
    json.Add("motto", clan->motto);
    json.Add("public_description", int{clan->publicDescription});
    json.Add("description", own || clan->publicDescription ? clan->description : "");
    json.Add("focusTeam", clan->focus);
    json.Add("member_count", static_cast<int>(records->clans.Members(id).size()));
    json.Add("totalLevel", figures.Level());
    json.Add("robberLevel", figures.robbers.Level());
    json.Add("copLevel", figures.cops.Level());
    return "1337" + json.Text();
}

std::string Scripts::CreateClan(const Request &request) {
    const int account = Speaker(request, "playerId", "accountId");
    if (account == 0) return LogInAgain;
    // The reason for a refusal, or an empty text once the clan exists.
    const std::string refused = records->clans.Create(account, request.Field("clanName"), request.Field("clanTag"));
    return refused.empty() ? "1337" : Refused(refused);
}

/// His clan's revision, and the changes that he has to load now: also his own.
std::string Scripts::News(int account) const {
    // Neither lookup is checked for a miss, so call this only for an account that is in a clan.
    const auto member = records->clans.MemberOf(account);
    return fmt::format("1,{},{}", records->clans.Find(member->clan)->revision, member->unseen);
}

std::string Scripts::SaveClanEdit(const Request &request) {
    const int account = Speaker(request, "playerId", "accountId");
    if (account == 0) return LogInAgain;
    // Tells a field that was not sent from one sent empty: the first gives nullopt and leaves that
    // change unset, the second gives an empty text, as when a motto is cleared.
    const auto field = [&](const std::string &name) -> std::optional<std::string> {
        const auto found = std::ranges::find(request.fields, name, &std::pair<std::string, std::string>::first);
        return found == request.fields.end() ? std::nullopt : std::optional(found->second);
    };
    const auto number = [&](const char *name) {
        const auto text = field(name);
        // The fallback of -1 keeps unreadable text apart from a real 0.
        return text ? std::optional(ToInt(*text, -1)) : std::nullopt;
    };
    Clans::Changes changes;
    changes.name = field("clanName");
    changes.tag = field("clanTag");
    changes.motto = field("clanMotto");
    changes.description = field("clanDescription");
    changes.color = field("clanColor");
    changes.focus = number("clanFocusTeam");
    if (const auto count = number("clanRankCount")) {
        // From here on the list exists even for a count of 0, which differs from a request that
        // says nothing about ranks.
        changes.ranks.emplace();
        // The limit bounds the loop whatever count was sent. It lies one above MostRanks, so a
        // list that is too long still arrives in Edit as too long instead of being cut to a
        // fitting one.
        for (int i = 0; i < std::clamp(*count, 0, Clans::MostRanks + 1); i++)
            changes.ranks->push_back(
                {request.Field("clanRankName" + ToText(i)), ToInt(request.Field("clanRankPermissions" + ToText(i)))});
    }
    // Set only if the field came along; any number but 1 means closed.
    if (const auto open = number("clanPublicDescription")) changes.publicDescription = *open == 1;
    if (const auto open = number("clanPublicLog")) changes.publicLog = *open == 1;
    const std::string refused = records->clans.Edit(account, ToInt(request.Field("clanId")), changes);
    return refused.empty() ? News(account) : Refused(refused);
}

std::string Scripts::ClanMemberAction(const Request &request) {
    const int account = Speaker(request, "pid", "aid");
    if (account == 0) return LogInAgain;
    // Stops a request made for a clan that the player is no longer in, before any member is
    // touched.
    if (records->clans.ClanOf(account) != ToInt(request.Field("cid"))) return Refused("This is not your clan!");
    const int member = ToInt(request.Field("mid"));
    const std::string action = request.Field("action");
    // Promote and demote share one call and differ only in its last argument. An unknown action
    // yields a reason too, and so takes the same way out as a refusal.
    const std::string refused =
        action == "kick" ? records->clans.Kick(account, member, request.Field("reason"))
        : action == "promote" || action == "demote"
            ? records->clans.SetRank(account, member, ToInt(request.Field("value")), action == "promote")
            : "This does not exist!";
    return refused.empty() ? News(account) : Refused(refused);
}

std::string Scripts::LeaveClan(const Request &request) {
    const int account = Speaker(request, "pid", "aid");
    if (account == 0) return LogInAgain;
    const std::string refused = records->clans.Leave(account);
    return refused.empty() ? "1337" : Refused(refused);
}

std::string Scripts::GetKickReason(const Request &request) {
    const int account = Speaker(request, "playerId", "accountId");
    if (account == 0) return LogInAgain;
    // No value means that nobody removed him; an empty text means that he was removed without a
    // reason.
    const auto reason = records->clans.KickReason(account);
    if (!reason) return "0,Nobody removed you from a clan.";
    const std::string told = "1,You were removed from your clan.";
    // The doubled backslash sends a backslash and an n as two characters, not a line break.
    return reason->empty() ? told : told + "\\n<size=12><color=#999999>REASON:</color></size>" + *reason;
}

}
