#include "core/game_controller.h"
#include "houses/house_heist_table.h"
#include "services/records.h"

#include <algorithm>
#include <array>

#include <fmt/core.h>

namespace services {

namespace {
int Whole(std::int64_t number) { return static_cast<int>(std::clamp<std::int64_t>(number, INT32_MIN, INT32_MAX)); }
}

// Houses and businesses

/// Each is worth a hundred times what can be stolen there.
void Records::BuildProperties() {
    constexpr int Worth = 100;
    constexpr std::array business{2500, 2500, 30000, 22700, 60000, 60000, 9600, 45000, 75000, 75000};
    std::vector<HouseHeistData> houses;
    HouseHeistTable::Create(houses);
    database.Together([&] {
        const auto build = [&](int kind, std::size_t number, int loot) {
            database.Ask("INSERT INTO property VALUES (?, ?, ?, 0, 0)", kind, number, loot * Worth);
        };
        for (std::size_t i = 0; i < houses.size(); i++) {
            int loot = 0;
            for (const auto &thing : houses[i].loot)
                loot += thing.cashValue;
            for (const auto &safe : houses[i].safes)
                loot += safe.cashValue;
            build(Property::House, i, std::max(loot, 1000));
        }
        for (std::size_t i = 0; i < business.size(); i++)
            build(Property::Business, i, business[i]);
        database.Ask("INSERT INTO sales VALUES (1)");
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

Property Records::PropertyAt(int kind, int number) {
    const auto rows = database.Ask("SELECT * FROM property WHERE kind = ? AND number = ?", kind, number);
    return rows.empty() ? Property() : Property{kind, number, rows[0].Int(2), rows[0].Int(3), rows[0].Int(4)};
}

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
    const bool raises = property.owner == account && property.team == ::game::Number(team);
    const std::int64_t least = property.owner ? std::int64_t{property.dollars} * 11 / 10 : property.dollars;
    Sale sale;
    sale.paid = raises ? dollars - property.dollars : dollars;
    if (property.kind == 0 || dollars < least || ProgressOf(account, team).money < sale.paid) return {};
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
    static const auto statement = [](const char *value) {
        return fmt::format("SELECT a.id, a.name, {} AS value FROM account a"
                           " JOIN progress r ON r.account = a.id AND r.team = 0"
                           " JOIN progress c ON c.account = a.id AND c.team = 1"
                           " ORDER BY value DESC, a.id LIMIT 50",
            value);
    };
    static const std::array ever{statement("r.money + c.money"), statement("r.kills"), statement("c.kills")};
    static const std::array lately{statement("r.month_dollars * (r.month = ?1) + c.month_dollars * (c.month = ?1)"),
        statement("r.month_kills * (r.month = ?1)"), statement("c.month_kills * (c.month = ?1)")};
    const char *which = (month ? lately : ever).at(static_cast<std::size_t>(board)).c_str();
    std::vector<Standing> standings;
    for (const auto &row : month ? database.Ask(which, Present()) : database.Ask(which))
        standings.push_back({row.Int(0), row.Text(1), Whole(row.Long(2))});
    return standings;
}

ClanFigures Records::FiguresOf(int clan) {
    ClanFigures figures;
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
