/*
 * Keeps the market in houses and businesses and works out the boards and the clans' figures, all
 * from the tables of the shared database. A sale goes through Offer, which checks the price and
 * the buyer's money, moves money between the progress of both sides and hands over with Give; each
 * Give raises the count that PropertiesRevision reports. Boards are summed by the database and
 * remembered in `boards`, with BoardHolds deciding when one is read again. Clan figures are summed
 * afresh at each call, and levels are derived from them.
 */
#include "core/businesses.h"
#include "core/game_controller.h"
#include "engine/clock.h"
#include "houses/house_heist_table.h"
#include "services/records.h"

#include <algorithm>
#include <array>
#include <utility>

#include <fmt/core.h>

namespace services {

namespace {
// Sums come as 64 bits; one beyond the range of int stops at its end instead of wrapping round to
// the other sign.
int Whole(std::int64_t number) { return static_cast<int>(std::clamp<std::int64_t>(number, INT32_MIN, INT32_MAX)); }
}

// Houses and businesses

/// Each is worth ten times what can be stolen there. Those that stand already keep their price.
void Records::BuildProperties() {
    constexpr int Worth = 10;
    // The place in this list is the number of the business, so the order must stay. The first
    // costs 2500 * 10 = 25000.
    constexpr std::array business{2500, 2500, 30000, 22700, 60000, 60000, 9600, 45000, 75000, 75000};
    static_assert(business.size() == business::Count);
    std::vector<HouseHeistData> houses;
    HouseHeistTable::Create(houses);
    database.Together([&] {
        const auto build = [&](int kind, std::size_t number, int loot) {
            database.Ask("INSERT OR IGNORE INTO property VALUES (?, ?, ?, 0, 0)", kind, number, loot * Worth);
        };
        for (std::size_t i = 0; i < houses.size(); i++) {
            int loot = 0;
            for (const auto &thing : houses[i].loot)
                loot += thing.cashValue;
            for (const auto &safe : houses[i].safes)
                loot += safe.cashValue;
            // A house with little or no loot counts as 1000, so none costs less than 10000.
            build(Property::House, i, std::max(loot, 1000));
        }
        for (std::size_t i = 0; i < business.size(); i++)
            build(Property::Business, i, business[i]);
        // Give only updates this row, so it must exist before the first sale. A later start leaves
        // the count as it is.
        database.Ask("INSERT INTO sales SELECT 1 WHERE NOT EXISTS (SELECT 1 FROM sales)");
    });
}

/// A game that has loaded nothing yet holds number 0.
int Records::PropertiesRevision() { return 1 + database.Number("SELECT count FROM sales"); }

std::vector<Property> Records::Properties() {
    std::vector<Property> properties;
    for (const auto &row : database.Ask("SELECT * FROM property ORDER BY kind, number"))
        properties.push_back({row.Int(0), row.Int(1), row.Int(2), row.Int(3), row.Int(4)});
    return properties;
}

// Without such a row the kind stays 0, by which Offer knows that there is nothing to sell.
Property Records::PropertyAt(int kind, int number) {
    const auto rows = database.Ask("SELECT * FROM property WHERE kind = ? AND number = ?", kind, number);
    return rows.empty() ? Property() : Property{kind, number, rows[0].Int(2), rows[0].Int(3), rows[0].Int(4)};
}

// Zero if he owns none. The cap keeps the sum within an int.
int Records::ValueOf(int account, Team team, int kind) {
    return database.Number("SELECT min(coalesce(sum(dollars), 0), 2000000000) FROM property WHERE owner = ? AND team = "
                           "? AND kind = ?",
        account, team, kind);
}

void Records::Give(int account, Team team, int kind, int number, int dollars) {
    database.Together([&] {
        database.Ask("UPDATE property SET dollars = ?, owner = ?, team = ? WHERE kind = ? AND number = ?", dollars,
            account, team, kind, number);
        database.Ask("UPDATE sales SET count = count + 1");
    });
}

Records::Sale Records::Offer(int account, Team team, int kind, int number, int dollars) {
    const Property property = PropertyAt(kind, number);
    // The same account in its other team is a buyer like anybody else: it pays in full, and the
    // first team is repaid.
    const bool raises = property.owner == account && property.team == ::game::Number(team);
    // An owned property costs a tenth more, rounded down: after 25000 the least is 27500. The
    // product needs 64 bits.
    const std::int64_t least = property.owner ? std::int64_t{property.dollars} * 11 / 10 : property.dollars;
    Sale sale;
    // Who raises his own pays the difference only: from 25000 to 30000 it is 5000.
    sale.paid = raises ? dollars - property.dollars : dollars;
    if (property.kind == 0 || dollars < least || ProgressOf(account, team).money < sale.paid) return {};
    // Payment, repayment and the new owner are written together or not at all.
    database.Together([&] {
        const auto pay = [&](int who, Team from, int more) {
            Progress progress = ProgressOf(who, from);
            progress.money = Whole(std::int64_t{progress.money} + more);
            Keep(who, from, progress);
        };
        pay(account, team, -sale.paid);
        if (property.owner && !raises) {
            sale.formerOwner = property.owner;
            sale.formerTeam = property.team;
            sale.repaid = property.dollars;
            pay(sale.formerOwner, static_cast<Team>(sale.formerTeam), sale.repaid);
        }
        Give(account, team, kind, number, dollars);
    });
    sale.done = true;
    return sale;
}

// Boards

std::vector<Records::Standing> Records::Top(Board board, bool month) {
    static const auto statement = [](const char *value) { // names of the first only: this holds up whoever plays
        return fmt::format("SELECT id, name, value FROM (SELECT account, sum({}) AS value FROM progress"
                           " GROUP BY account ORDER BY value DESC, account LIMIT 50) JOIN account ON id = account"
                           " ORDER BY value DESC, id",
            value);
    };
    // A comparison is 1 or 0 in SQL, so kills of the other team add nothing.
    static const std::array ever{statement("money"), statement("kills * (team = 0)"), statement("kills * (team = 1)")};
    // Progress from an earlier month counts as 0 in the same way, without having to be reset
    // first.
    static const std::array lately{statement("month_dollars * (month = ?1)"),
        statement("month_kills * (month = ?1 AND team = 0)"), statement("month_kills * (month = ?1 AND team = 1)")};
    const auto number = static_cast<std::size_t>(board);
    // Places 0 to 2 are for ever, 3 to 5 for this month.
    Remembered &known = boards.at(number + (month ? 3 : 0));
    // An empty board is never held but asked for again.
    if (!known.standings.empty() && BoardHolds(known.when)) return known.standings;
    const char *which = (month ? lately : ever).at(number).c_str();
    known = {{}, Now()};
    for (const auto &row : month ? database.Ask(which, Present()) : database.Ask(which))
        known.standings.push_back({row.Int(0), row.Text(1), Whole(row.Long(2))});
    return known.standings;
}

bool Records::BoardHolds(std::int64_t madeAt) {
    constexpr int Many = 1000, Minute = 60;
    const bool busy = lastBoard == engine::Clock::frame;
    // The highest id stands for the number of accounts. With more than 1000, a board made 59
    // seconds ago holds and one of 60 is made anew, unless another was in this frame.
    if (database.Number("SELECT max(id) FROM account") > Many && (busy || std::abs(Now() - madeAt) < Minute))
        return true;
    // Answering false claims the frame, so the caller must then really make the board.
    lastBoard = engine::Clock::frame;
    return false;
}

ClanFigures Records::FiguresOf(int clan) {
    ClanFigures figures;
    // Membership of today decides: who leaves takes his past earnings out of the clan's sums. A
    // team without rows keeps its zeros.
    for (const auto &row : database.Ask("SELECT p.team, sum(kills), sum(dollars), sum(clan_kills), sum(clan_dollars),"
                                        " sum(month_kills * (month = ?1)), sum(month_dollars * (month = ?1)),"
                                        " sum(month_clan_kills * (month = ?1)), sum(month_clan_dollars * (month = ?1))"
                                        " FROM progress p JOIN member m ON m.account = p.account WHERE m.clan = ?2 "
                                        "GROUP BY p.team",
             Present(), clan)) {
        const auto number = [&](std::size_t field) { return Whole(row.Long(field)); };
        ClanFigures::Side &side = row.Int(0) == ::game::Number(Team::Robbers) ? figures.robbers : figures.cops;
        side.total = {number(1), number(2), number(3), number(4)};
        side.month = {number(5), number(6), number(7), number(8)};
    }
    return figures;
}

/// As on the clan's page: kills, money and trophies each bring levels.
int ClanFigures::Side::Level() const {
    constexpr int Step = 100, Dollars = 200000;
    const auto level = [](int value, int step) { return GameController::GetLevelFromStats(value, step, step, 0); };
    return level(total.kills, Step) + level(total.dollars, Dollars) +
           level(GameController::ClanTrophies(total.clanKills, total.clanDollars), Step);
}

}
