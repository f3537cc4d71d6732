/*
 * Answers the regular request for the server list and the two requests that change friends and
 * blocked players. ServerList writes one long run of comma-separated values: regions, servers,
 * friends, blocked players, the clan, then the festivals and the time. Nothing but position and
 * the counts sent ahead of each group tells the reader where he is, so the order must not change.
 * Asking for the list also marks the player as seen.
 */
#include "core/name_validator.h"
#include "engine/text.h"
#include "services/game_server.h"
#include "services/scripts.h"

#include <algorithm>

#include <fmt/format.h>

namespace services {

static constexpr const char *Version = "7";

std::string Scripts::ServerList(const Request &request) {
    // Another version gets this word alone, before anything is looked up or marked.
    if (request.Field("version") != Version) return "update";
    const int account = Speaker(request, "pid", "aid");
    if (account) records->Seen(account, 0);
    std::string answer = "1337";
    // Puts a comma before each value, which works without a special case because the answer
    // already begins with 1337.
    const auto add = [&](const auto &...values) { (fmt::format_to(std::back_inserter(answer), ",{}", values), ...); };

    const bool regions = request.Field("getping") == "2";
    // Without the wish for regions a count of 0 still goes out, so the servers that follow are
    // read from the right place.
    add(regions ? records->regions.size() : 0);
    if (regions)
        for (const Region &region : records->regions)
            add(region.id, region.name, region.room, region.address, region.port);
    add(records->servers.size());
    for (const auto &[id, server] : records->servers) {
        // A server whose region is not listed stays in the answer, with the loopback address.
        const auto region = std::ranges::find(records->regions, server.region, &Region::id);
        add(id, server.region, NameValidator::EncodeNameEscapes(server.name), records->PlayersOn(id),
            server.mostPlayers, "Freeroam", region == records->regions.end() ? "127.0.0.1" : region->address,
            server.port, int{server.isPrivate}, int{server.hasPassword}, int{server.clansOnly},
            GameServer::Transport.size(), fmt::format("{}", fmt::join(GameServer::Transport, ",")), 0);
    }

    // Without an account he has nobody and nothing.
    const auto friends = records->Friends(account);
    add(friends.size());
    for (const Records::Relation &one : friends) {
        const auto clan = records->clans.Find(records->clans.ClanOf(one.account));
        // The clan's number is 0 for a friend without one; only a number other than 0 is followed
        // by tag and color.
        add(one.account, records->NameOf(one.account), records->IdleSeconds(one.account),
            records->ServerOf(one.account), clan ? clan->id : 0);
        if (clan) add(clan->tag, clan->color);
    }
    const auto blocked = records->Blocked(account);
    add(blocked.size());
    for (const Records::Relation &one : blocked)
        add(one.account, one.value, one.nameThen, records->NameOf(one.account));

    if (const auto own = records->clans.MemberOf(account)) {
        constexpr int Online = 30; // seconds
        const auto clan = records->clans.Find(own->clan);
        auto members = records->clans.Members(own->clan);
        // Counted before the list is thinned out. With 8 members, the asker among them and 4
        // others idle for too long, 8 and 3 are sent.
        const std::size_t all = members.size();
        std::erase_if(members, [&](const Clans::Member &member) {
            // The asker is left out of his own list; somebody idle for exactly 30 seconds still
            // counts as online.
            return member.account == account || records->IdleSeconds(member.account) > Online;
        });
        add(clan->id, clan->revision, own->unseen, clan->tag, clan->color, all, members.size());
        for (const Clans::Member &member : members)
            add(member.account, records->IdleSeconds(member.account), records->ServerOf(member.account));
    } else {
        // Begins with 0 instead of a clan's number and has only three values. The -1 tells that a
        // notice waits for him.
        add(0, records->clans.NoticeWaits(account) ? -1 : 0, 0);
    }
    add(int{records->festivals.christmas}, records->Now(), int{records->festivals.halloween});
    return answer;
}

std::string Scripts::Unfriend(const Request &request) {
    const int account = Speaker(request, "pid", "aid");
    return account && records->Unfriend(account, ToInt(request.Field("fid"))) ? "1337" : "0";
}

std::string Scripts::BlockPlayer(const Request &request) {
    const int account = Speaker(request, "player1", "aid");
    const auto value = ReadInt(request.Field("blocktype"));
    // The value is tested for being there, not for being other than 0, so a blocktype of 0 is
    // passed on while an unreadable one is refused.
    return account && value && records->Block(account, ToInt(request.Field("player2")), *value) ? "1337" : "0";
}

}
