/*
 * Carries out clan invitations and kicks, and tells guests which clans, ranks and members are
 * around. The clan records are the source: a change goes there first, then TakeClan copies the
 * outcome into the guest's info and sends it on. The order of the messages matters, since the
 * readers of a rank are picked by the clan number that stands in the guests' info at that moment.
 */
#include "engine/time.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "services/game_server.h"
#include "services/people.h"

#include <algorithm>
#include <set>

namespace services {

static constexpr int ClanField = 1 << static_cast<int>(MPPlayerInfoField::playerClan);

/// Of one clan, or of all whose members are here.
void People::TellClans(const Guest &to, int only) {
    // A full message goes out at once and the rest follows: 32 clans leave as 15, 15 and 2. With
    // none found nothing is sent.
    constexpr std::size_t MostThatFit = 15; // of 62 bytes at most
    std::set<int> wanted;
    for (const Guest &guest : server.guests)
        if (guest.info.playerClan > 0 && (only == 0 || guest.info.playerClan == only))
            wanted.insert(guest.info.playerClan);
    ClanListMessage message;
    for (const int id : wanted) {
        const auto clan = server.records->clans.Find(id);
        if (!clan) continue;
        message.clans.push_back(
            {id, clan->revision, clan->name, clan->tag, clan->color, std::min(server.records->ClanLevel(id), 9999)});
        if (message.clans.size() < MostThatFit) continue;
        server.Send(to, message);
        message.clans.clear();
    }
    if (!message.clans.empty()) server.Send(to, message);
}

/// Ranks, and who of his clan is here.
void People::TellMembers(const Guest &to) {
    if (to.info.playerClan <= 0) return;
    ClanRanksMessage ranks;
    for (const Clans::Rank &rank : server.records->clans.Ranks(to.info.playerClan)) {
        ranks.permissions.push_back(rank.rights);
        ranks.names.push_back(rank.name);
    }
    server.Send(to, ranks);
    ClanMemberRanksMessage members;
    for (const Guest &guest : server.guests)
        if (guest.info.playerClan == to.info.playerClan)
            if (const auto member = server.records->clans.MemberOf(guest.account))
                members.members.push_back({guest.Number(), member->rank});
    server.Send(to, members);
}

void People::TellRank(const Guest &about, int rank) {
    ClanMemberRanksMessage message;
    message.members = {{about.Number(), rank}};
    for (const Guest &guest : server.guests)
        if (guest.Number() != 0 && guest.info.playerClan == about.info.playerClan) server.Send(guest, message);
}

void People::TakeClan(Guest &guest) {
    // The others get the clan's data before the number that refers to it. The guest himself is
    // left out of both, so whoever takes him into a clan tells him separately, as InviteToClan
    // does.
    const int clan = guest.info.playerClan = server.records->clans.ClanOf(guest.account);
    if (clan) {
        for (const Guest &to : server.guests)
            if (to.Number() != 0 && to.Number() != guest.Number()) TellClans(to, clan);
        const auto member = server.records->clans.MemberOf(guest.account);
        TellRank(guest, member->rank);
    }
    Tell(guest, ClanField, guest.Number());
}

void People::ClanLeft(int clan) {
    // Call it once the leaver's own info no longer shows the clan, or he still counts as somebody
    // who is here.
    if (std::ranges::none_of(server.guests, [=](const Guest &guest) { return guest.info.playerClan == clan; }))
        server.CommandAll(server_command::ClanGone, 0, clan);
}

void People::InviteToClan(Guest &from, Guest &other, int value) {
    constexpr float Open = 120; // seconds
    Clans &clans = server.records->clans;
    if (value == client_command::Invites && clans.May(from.account, Clans::Invites) && other.info.playerClan == 0 &&
        !Find(invitations, from, other)) {
        invitations.push_back({from.account, other.account, Time::Precise() + Open});
        server.Command(other, server_command::ClanInvitation, from.Number(), 0);
    } else if (value == client_command::AcceptsInvitation && Find(invitations, other, from)) {
        // The roles are swapped here: `from` is the invited one, `other` the inviter. Join returns
        // a text that is empty on success; after a refusal the invitations stay as they were.
        if (!server.records->Granted([&] { return clans.Join(from.account, other.account).empty(); })) return;
        std::erase_if(invitations, [&](const Asked &one) { return one.whom == from.account; });
        from.info.playerClan = clans.ClanOf(from.account);
        TellClans(from, from.info.playerClan);
        TakeClan(from);
        TellOne(from, from, ClanField);
        TellMembers(from);
    }
}

void People::KickFromClan(Guest &from, int player, const std::string &reason) {
    Guest *other = server.Find(player);
    Records &records = *server.records;
    const bool good =
        other && records.Granted([&] { return records.clans.Kick(from.account, other->account, reason).empty(); });
    if (good) {
        // Has to come before TakeClan: TellRank picks its readers by the clan in his info, which
        // is still the old one here. Afterwards his former clan would not hear of it.
        TellRank(*other, 0);
        server.Command(*other, server_command::ClanKick, 0, 0);
        TakeClan(*other);
    }
    server.Command(from, server_command::ClanAnswer, good, 0);
}

}
