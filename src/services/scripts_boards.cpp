/*
 * Answers with the public boards and the property list, and starts private games. The boards and
 * the property list ignore the request and are written from the records as comma-separated text
 * whose order carries the meaning. The clan board is costly to build, so its last text is kept in
 * clansTop and reused while the records say it holds. CreatePrivateGame checks everything first
 * and creates the server object only when no check refused.
 */
#include "core/businesses.h"
#include "core/game_controller.h"
#include "core/name_validator.h"
#include "core/world_numbers.h"
#include "engine/object.h"
#include "engine/text.h"
#include "services/game_server.h"
#include "services/scripts.h"

#include <algorithm>

#include <fmt/format.h>

namespace services {

std::string Scripts::LoadTop(const Request &) {
    std::string answer;
    // Six lists come out in a fixed order, the month before the total for each board. A list
    // without entries still leaves its braces, so the later ones keep their places.
    for (const auto board : {Records::Board::Richest, Records::Board::Robbers, Records::Board::Cops})
        for (const bool month : {true, false}) {
            std::string list;
            for (const Records::Standing &one : records->Top(board, month))
                list += fmt::format("{}{},{}", list.empty() ? "" : ",", one.name, one.value);
            answer += "{" + list + "}";
        }
    return answer;
}

/// Everybody stands in every list, also with nothing: an empty one would vanish.
std::string Scripts::LoadClansTop(const Request &) {
    // Even with no clans the finished answer holds six pairs of braces, so an empty text can only
    // mean that none was made yet.
    if (!clansTop.answer.empty() && records->BoardHolds(clansTop.when)) return clansTop.answer;
    constexpr std::size_t Longest = 50;
    enum Sides { Both, Cops, Robbers };
    struct Entry {
        Clans::Clan clan;
        ClanFigures figures;
    };
    // Figures are gathered once per clan and serve all six lists. The sorting below keeps pointers
    // into this vector, so it must not grow after this loop.
    std::vector<Entry> clans;
    for (Clans::Clan &clan : records->clans.Everyone())
        clans.push_back({clan, records->FiguresOf(clan.id)});
    const auto numbers = [](const Progress::Sum &sum) {
        return fmt::format("{},{},{},{}", sum.kills, sum.dollars, sum.clanKills, sum.clanDollars);
    };
    std::string answer;
    for (const bool month : {true, false})
        for (const Sides sides : {Both, Cops, Robbers}) {
            std::vector<std::pair<std::int64_t, const Entry *>> order;
            for (const Entry &one : clans) {
                std::int64_t score = 0;
                // Adds one side's points. With 12 kills and 250000 dollars that is 12 + 25 = 37,
                // plus the clan trophies. The division drops the rest for each side on its own, so
                // 9999 dollars count for nothing.
                const auto add = [&](const ClanFigures::Side &side) {
                    const Progress::Sum &sum = month ? side.month : side.total;
                    score += std::int64_t{sum.kills} + sum.dollars / 10000 +
                             GameController::ClanTrophies(sum.clanKills, sum.clanDollars);
                };
                constexpr int OnlyRobbers = 1, OnlyCops = 2;
                // A clan's focus matters only in the list for both sides: with focus 1 just its
                // robbers score there, with focus 2 just its cops. In the lists of a single side
                // the focus is ignored.
                if (sides == Robbers || (sides == Both && one.clan.focus != OnlyCops)) add(one.figures.robbers);
                if (sides == Cops || (sides == Both && one.clan.focus != OnlyRobbers)) add(one.figures.cops);
                order.emplace_back(score, &one);
            }
            // Highest score first. The sort is stable, so clans with equal scores keep the order
            // in which Everyone gave them.
            std::ranges::stable_sort(order, std::greater(), &std::pair<std::int64_t, const Entry *>::first);
            order.resize(std::min(order.size(), Longest));
            std::string list;
            for (const auto &[score, one] : order) {
                // Binds by position, so it depends on ClanFigures declaring robbers before cops;
                // swapping them there would swap the columns here.
                const auto &[robbers, cops] = one->figures;
                // Each clan takes 23 values: seven of its own, then four sums of four numbers. The
                // sums are the same in every list; only the score and the order differ.
                list += fmt::format("{}{},{},{},{},{},{},{},{},{},{},{}", list.empty() ? "" : ",", one->clan.id,
                    one->clan.tag, one->clan.color, one->clan.name, score, one->figures.Level(), one->clan.focus,
                    numbers(robbers.month), numbers(robbers.total), numbers(cops.month), numbers(cops.total));
            }
            answer += "{" + list + "}";
        }
    clansTop = {answer, records->Now()};
    return answer;
}

std::string Scripts::PropertyOwners(const Request &) {
    // The two counts come first, ahead of the properties themselves.
    std::string answer = fmt::format("1337,{},{}", int{house::Count}, int{business::Count});
    for (const Property &property : records->Properties()) {
        answer +=
            fmt::format(",{},{},{},{}", property.kind, property.number, property.dollars, int{property.owner != 0});
        // The length of an entry varies: four values without an owner, eight with one, ten when
        // the owner has a clan. The flags for owner and clan tell the reader how far to read.
        if (property.owner == 0) continue;
        const auto clan = records->clans.Find(records->clans.ClanOf(property.owner));
        answer += fmt::format(
            ",{},{},{},{}", property.owner, property.team, records->NameOf(property.owner), int{clan.has_value()});
        if (clan) answer += fmt::format(",{},{}", clan->tag, clan->color);
    }
    return answer;
}

/// A server of his own within this program.
std::string Scripts::CreatePrivateGame(const Request &request) {
    constexpr int LeastLevel = 10;
    // Refusals begin with 337,0 and the reason; success is 337,1 and the number of the new server.
    const auto refuse = [](const char *why) { return std::string("337,0,") + why; };
    const int account = Speaker(request, "playerId", "accountId");
    if (account == 0) return refuse("Please log in again!");
    // Asked for separately: finding the account is not enough here, the proof itself has to be
    // present.
    if (request.Field("gs_Proof").empty()) return refuse("Please sign in first!");
    if (!records->Reached(account, LeastLevel)) return refuse("Reach level 10 first!");
    const std::string name = request.Field("gameName"), password = request.Field("gamePassword");
    if (!NameValidator::IsValidGameName(name) || NameValidator::IsRude(name)) return refuse("Choose another name!");
    if (!NameValidator::IsValidGamePassword(password)) return refuse("Choose another password!");
    const int region = ToInt(request.Field("hostId"));
    const auto host = std::ranges::find(records->regions, region, &Region::id);
    if (host == records->regions.end()) return refuse("This host does not exist!");
    int there = 0, id = 0;
    // One pass does three things: it looks for a game this account already runs, counts the
    // servers in the chosen region and finds the highest number in use.
    for (const auto &[number, server] : records->servers) {
        if (server.owner == account) return refuse("Your game still runs: join it under Private.");
        // The comparison adds 1 for a server in this region and 0 for another.
        there += server.region == region;
        id = std::max(id, number);
    }
    if (there >= host->room) return refuse("That host is full!");
    // One above the highest number of all regions, so it cannot meet a listed one: with 3 and 7
    // running the new server is 8, with none it is 1.
    id++;
    SceneObject &object = SceneObject::New("Private game");
    // The game must outlive the scene in which the request happened to arrive.
    object.SurviveSceneChanges();
    object.Add<GameServer>([&](GameServer &server) {
        server.id = id;
        server.region = region;
        server.port = 0;
        server.owner = account;
        server.info.serverType = ServerType::Private;
        server.info.gameName = name;
        server.info.gamePassword = password;
    });
    return fmt::format("337,1,{}", id);
}

}
