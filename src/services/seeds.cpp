/*
 * Fills empty records with thirty invented people, their earnings for both teams, three clans and
 * five property owners. Account 1 is the mark: where it exists, the people stay as they are and
 * only the values for beginners are set. Order counts, because clans and properties refer to
 * people by their place in the list, so the accounts have to be made first.
 */
#include "services/seeds.h"

#include "services/records.h"

#include <array>

namespace services {

namespace {

constexpr std::array names{"Max", "Nora", "Ivo", "Lena", "Oskar", "Mila", "Bruno", "Tessa", "Emil", "Rosa", "Hugo",
    "Clara", "Anton", "Greta", "Felix", "Ida", "Jonas", "Lotte", "Moritz", "Paula", "Ruben", "Selma", "Theo", "Vera",
    "Willem", "Yara", "Zoltan", "Alma", "Benno", "Carla"};

}

void Sow(Records &records) {
    // Private games, clans and colours are open at once, and a first house is a few robberies away.
    constexpr int Kills = 126, RobberMoney = 25'000, CopMoney = 1000;
    // Places in `names`, not account numbers: Emil is 8 and stands at names[8]. Whoever reorders
    // one has to reorder the other.
    enum { Max, Nora, Ivo, Lena, Oskar, Mila, Bruno, Tessa, Emil };
    if (records.Exists(1)) {
        // An account number this time: Nora + 1 is 2, which is hers as long as accounts count from
        // 1 in the order of the list.
        records.beginners = {Kills, RobberMoney, CopMoney, Nora + 1};
        return;
    }
    records.Together([&] {
        std::vector<int> people;
        for (std::size_t i = 0; i < names.size(); i++) {
            const int account = records.NewAccount();
            people.push_back(account);
            records.Rename(account, names[i]);
            // Their figures fall evenly, other ones for cops.
            const int place = static_cast<int>(i), reversed = static_cast<int>(names.size() - i);
            // Max at place 0 has 30 reversed and gets 560 and 289000; Carla at place 29 has 1 and
            // gets 38 and 13500.
            records.Earn(account, Team::Robbers, 20 + reversed * 18, 4000 + reversed * 9500, place % 3 == 0);
            // 7 and 11 share no factor with 30, so no two of the thirty places get the same
            // figure. Place 5 gives 35 % 30 = 5, hence 65, and 55 % 30 = 25, hence 94500.
            records.Earn(
                account, Team::Cops, 10 + (place * 7 % 30) * 11, 2000 + (place * 11 % 30) * 3700, place % 4 == 0);
            records.Seen(account, 0, 3600 * (1 + place));
        }
        Clans &clans = records.clans;
        const auto found = [&](int founder, const char *name, const char *tag, const char *color, const char *motto,
                               std::vector<Clans::Rank> ranks, std::initializer_list<int> members) {
            clans.Create(people[static_cast<std::size_t>(founder)], name, tag);
            const int clan = clans.ClanOf(people[static_cast<std::size_t>(founder)]);
            for (const int member : members)
                clans.Join(people[static_cast<std::size_t>(member)], people[static_cast<std::size_t>(founder)]);
            Clans::Changes changes;
            changes.color = color;
            changes.motto = motto;
            changes.description = "Three evenings a week, whoever is awake.";
            changes.ranks = std::move(ranks);
            changes.publicLog = true;
            clans.Edit(people[static_cast<std::size_t>(founder)], clan, changes);
        };
        found(Max, "Night Owls", "OWL", "FFAA00", "We fly at night.",
            {{"Leader", Clans::All}, {"Driver", Clans::Invites | Clans::KicksLower}, {"Member", 0}},
            {Nora, Lena, Oskar});
        found(Mila, "Harbour Crew", "HBR", "33BBEE", "First the boats.", {{"Captain", Clans::All}, {"Mate", 0}},
            {Bruno, Tessa});
        found(Emil, "Blue Lights", "BLU", "6699FF", "Always on time.", {{"Chief", Clans::All}, {"Officer", 0}}, {Ivo});
        for (const auto &[owner, kind, number] :
            std::initializer_list<std::array<int, 3>>{{Max, Property::House, 3}, {Nora, Property::House, 11},
                {Lena, Property::House, 27}, {Emil, Property::Business, 2}, {Mila, Property::Business, 0}})
            records.Give(people[static_cast<std::size_t>(owner)], Team::Robbers, kind, number,
                records.PropertyAt(kind, number).dollars);
    });
    records.beginners = {Kills, RobberMoney, CopMoney, Nora + 1};
}

}
