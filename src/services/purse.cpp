/*
 * Books what guests earn, spend, buy, use up and claim, separately for each team of an account.
 * Nearly every change takes the same path: read the whole Progress from the records, alter that
 * copy, and write it back through Keep; money and kills from play go through Earn instead. A
 * refused step leaves without writing, so nothing is half booked. As a whole row is written back,
 * no other change may come between reading and keeping, or it would be lost.
 */
#include "services/purse.h"

#include "core/carried.h"
#include "core/items.h"
#include "core/weapons.h"
#include "core/weapons_catalog.h"
#include "engine/time.h"
#include "multiplayer/mp_player_stats.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/world_messages.h"
#include "multiplayer/team_rules.h"
#include "services/game_server.h"
#include "services/people.h"
#include "services/rights.h"

#include <algorithm>
#include <cmath>

namespace services {

namespace {

// An empty list means that nothing was written yet, and the team's first weapons count instead.
// Code that changes rounds puts this result into its Progress first, so that there is an entry to
// change.
std::vector<int> WeaponsOf(const Progress &progress, Team team) {
    return progress.weapons.empty() ? FirstWeapons(team, true) : progress.weapons;
}

// Weapon numbers begin at 1 and places in the list at 0: weapon 3 stands at 2. A number outside
// the list throws, and so does an empty list.
int &Rounds(Progress &progress, int weapon) { return progress.weapons.at(static_cast<std::size_t>(weapon - 1)); }

}

// What he has

int Purse::Money(const Guest &guest) const {
    // A negative team means that he has no side yet, so there is no row to ask for and he has
    // nothing.
    return guest.info.playerTeam < 0 ? 0 : server.records->ProgressOf(guest.account, guest.TheTeam()).money;
}

bool Purse::Owns(const Guest &guest, int weapon) const {
    // Weapon 0 has no entry in the list; it has to be answered before 1 is taken off below.
    if (weapon == 0) return true;
    if (guest.info.playerTeam < 0) return false;
    const auto rounds = WeaponsOf(server.records->ProgressOf(guest.account, guest.TheTeam()), guest.TheTeam());
    return rounds.at(static_cast<std::size_t>(weapon - 1)) != weapon::NotOwned;
}

bool Purse::Holds(const Guest &guest, int weapon) const {
    if (guest.info.playerTeam < 0) return false;
    const auto rounds = WeaponsOf(server.records->ProgressOf(guest.account, guest.TheTeam()), guest.TheTeam());
    // Stricter than Owns: a weapon whose last round is gone is still owned, but with 0 rounds it
    // is not held.
    return rounds.at(static_cast<std::size_t>(weapon - 1)) > 0;
}

int Purse::Count(const Guest &guest, int item) const {
    return guest.info.playerTeam < 0 ? 0 : server.records->ProgressOf(guest.account, guest.TheTeam()).items.At(item);
}

bool Purse::UseItem(Guest &guest, int item, int many) {
    const int count = Count(guest, item);
    // Somebody without a team has a count of 0, so a request for one or more ends here, before his
    // team is asked for. With 3 things and `many` at 2 one is left; with 1 thing nothing changes.
    if (count < many) return false;
    Progress progress = server.records->ProgressOf(guest.account, guest.TheTeam());
    progress.items.Set(item, count - many);
    return Keep(guest, guest.TheTeam(), progress);
}

bool Purse::Keep(const Guest &guest, Team team, const Progress &progress) {
    // Writing reports trouble by throwing, which Granted turns into false; getting past it is
    // success, hence the plain true.
    return server.records->Granted([&] {
        server.records->Keep(guest.account, team, progress);
        return true;
    });
}

// What he earns and spends

bool Purse::Earn(Guest &guest, int kills, int dollars) {
    const bool earned = guest.info.playerTeam >= 0 && server.records->Granted([&] {
        server.records->Earn(guest.account, guest.TheTeam(), kills, dollars, server.info.clansOnly);
        return true;
    });
    // Only after the kills are in the records, and only if there were some: a purchase or a reward
    // in dollars cannot raise the level.
    if (earned && kills > 0) server.people->TellLevel(guest);
    return earned;
}

// A negative amount counts as 0, so spending never adds money. Whoever spends 50 with 30 left ends
// at 0, because the records stop there, and it still counts as done; callers who must refuse check
// Money beforehand.
bool Purse::Spend(Guest &guest, int dollars) { return Earn(guest, 0, -std::max(dollars, 0)); }

void Purse::AddMaster(Guest &guest, int weapon) {
    if (weapon < 1 || weapon > WeaponsCatalog::WeaponsCount || guest.info.playerTeam < 0) return;
    Progress progress = server.records->ProgressOf(guest.account, guest.TheTeam());
    // The first count lays out the whole list beside the weapons: 0 for those he owns, the mark
    // for the others.
    if (progress.masters.empty()) {
        const auto rounds = WeaponsOf(progress, guest.TheTeam());
        for (const int owned : rounds)
            progress.masters.push_back(owned == weapon::NotOwned ? weapon::NotOwned : 0);
    }
    int &kills = progress.masters.at(static_cast<std::size_t>(weapon - 1));
    // Whatever stands below 0 counts as none, so the first kill gives 1.
    kills = std::max(kills, 0) + 1;
    Keep(guest, guest.TheTeam(), progress);
}

void Purse::Killed(Guest &by, const Guest &victim, int weapon) {
    if (server.info.serverType != ServerType::Public) return;
    // AddMaster and Earn each read the row anew, so the second keeps what the first has written. A
    // robber gets the kill but no dollars; a cop's reward depends on whether the victim carried
    // loot.
    AddMaster(by, weapon);
    Earn(by, 1, !by.IsCop() ? 0 : victim.loot > 0 ? KillRewards::RobberWithLoot : KillRewards::AnybodyElse);
}

// Counts on every type of server, unlike kills.
void Purse::Tasered(Guest &by) { AddMaster(by, weapon::Taser); }

void Purse::Helped(Guest &cop) {
    server.Command(cop, server_command::Participation, 0, 0);
    if (server.info.serverType == ServerType::Public) Earn(cop, 0, KillRewards::Help);
}

bool Purse::Escaped(Guest &robber) {
    // Where nothing is booked the escape still succeeds; false is left for a reward that could not
    // be booked.
    return server.info.serverType != ServerType::Public || Earn(robber, 0, robber.loot);
}

/// He may say that he has used rounds, never that he has more.
void Purse::OnWeaponsData(Guest &from, const WeaponsDataMessage &message) {
    for (const Team team : {Team::Robbers, Team::Cops}) {
        Progress progress = server.records->ProgressOf(from.account, team);
        // Fills an empty list, so that the message's places have something to meet. These count
        // from 0, unlike the weapon numbers elsewhere.
        progress.weapons = WeaponsOf(progress, team);
        bool changed = false;
        for (const auto &[index, rounds] : team == Team::Robbers ? message.robbers : message.cops) {
            if (index < 0 || index >= WeaponsCatalog::WeaponsCount) continue;
            int &known = progress.weapons[static_cast<std::size_t>(index)];
            // With 30 rounds known, a report of 12 is taken and one of 40 or -1 passed over. A
            // weapon that he does not own cannot be brought in this way.
            if (known == weapon::NotOwned || rounds < 0 || rounds >= known) continue;
            known = rounds;
            changed = true;
        }
        if (changed) Keep(from, team, progress);
    }
}

// Shop

bool Purse::BuyItem(Progress &progress, int which, bool cop) const {
    // Like BuyRounds and Unlock this changes only the copy that it is given; Buy writes it. Things
    // have negative numbers, which PositionOf turns into their place in the list.
    const WeaponDefinition &item = WeaponsCatalog::Item(which);
    const int position = item::PositionOf(which), count = progress.items.At(position),
              price = ShopPrice(item.magPrice, which == item::Fuel && cop, 0);
    if (!item.inShop || count >= item.maxAmmo || progress.money < price) return false;
    progress.items.Set(position, ItemsAfterPurchase(which, count));
    progress.money -= price;
    return true;
}

bool Purse::BuyRounds(Progress &progress, int number, bool cop) const {
    const WeaponDefinition &weapon = WeaponsCatalog::Weapon(number);
    int &rounds = Rounds(progress, number);
    const int price = cop ? ShopPrice(weapon.magPrice, weapon.freeForCops, weapon.copDiscount)
                          : ShopPrice(weapon.magPrice, weapon.freeForRobbers, 0);
    // All checks stand before the first change, since `rounds` refers straight into the Progress.
    if (rounds == weapon::NotOwned || rounds >= weapon.MostRounds() || progress.money < price) return false;
    rounds = std::max(rounds, 0) + weapon.MoreRounds();
    progress.money -= price;
    return true;
}

bool Purse::Unlock(Progress &progress, int number) const {
    const WeaponDefinition &weapon = WeaponsCatalog::Weapon(number);
    int &rounds = Rounds(progress, number);
    // Money that just equals the price is enough and leaves 0. What he owns already cannot be
    // unlocked again, which would set his rounds back.
    if (rounds != weapon::NotOwned || progress.money < weapon.unlockPrice) return false;
    rounds = weapon.FirstRounds();
    progress.money -= weapon.unlockPrice;
    return true;
}

bool Purse::Buy(Guest &guest, int kind, int which) {
    enum { Rounds = 1, Weapon = 2 };
    // Numbers below 0 are things, those above 0 weapons, and 0 is neither. Whoever is wanted gets
    // no fuel.
    if (guest.info.playerTeam < 0 || !guest.Lives() || which == 0 || which < item::Drugs ||
        which > WeaponsCatalog::WeaponsCount || (which == item::Fuel && guest.wanted > 0))
        return false;
    const Team team = guest.TheTeam();
    const bool cop = team == Team::Cops;
    Progress progress = server.records->ProgressOf(guest.account, team);
    progress.weapons = WeaponsOf(progress, team);
    if (which > 0) {
        const WeaponDefinition &weapon = WeaponsCatalog::Weapon(which);
        if (which == weapon::Handcuffs || !(cop ? weapon.availableForCops : weapon.availableForRobbers)) return false;
    }
    // Only weapons can be unlocked, while rounds are sold for both: a positive number goes to
    // BuyRounds, a negative one to BuyItem. Any other kind buys nothing.
    const bool bought = kind == Weapon && which > 0   ? Unlock(progress, which)
                        : kind == Rounds && which > 0 ? BuyRounds(progress, which, cop)
                                                      : kind == Rounds && BuyItem(progress, which, cop);
    return bought && Keep(guest, team, progress);
}

// Timed rewards

bool Purse::Claim(Guest &guest, int reward) {
    const auto &supplies = TimedRewardDefinitions::All();
    if (reward >= static_cast<int>(supplies.size()) || guest.info.playerTeam < 0) return false;
    const TimedRewardDefinition &supply = supplies[static_cast<std::size_t>(reward)];
    if (!(guest.IsCop() ? supply.forCops : supply.forRobbers)) return false;
    Progress progress = server.records->ProgressOf(guest.account, guest.TheTeam());
    progress.weapons = WeaponsOf(progress, guest.TheTeam());
    // Two numbers belong to each reward, when it is due and how often it is still sped up: reward
    // 3 has places 6 and 7. New places hold 0, which is due at once. The references below must be
    // taken after this, as growing may move the list.
    progress.rewards.resize(supplies.size() * 2);
    int &ends = progress.rewards[static_cast<std::size_t>(reward) * 2], &spedUp = (&ends)[1];
    if (ends > server.records->Now()) return false;
    if (supply.weapon == 0) {
        const int count = progress.items.At(item::DrugsAt);
        // A full supply is refused before the timer is touched, so he can claim later.
        if (count >= supply.most) return false;
        progress.items.Set(item::DrugsAt, std::min(count + supply.amount, supply.most));
    } else {
        int &rounds = Rounds(progress, supply.weapon);
        if (rounds >= supply.most) return false;
        rounds = std::min(std::max(rounds, 0) + supply.amount, supply.most);
    }
    // One use is taken off first, and what remains decides: a reward of 60 minutes comes back
    // after 900 seconds if the count went from 2 to 1, but after 3600 if it went from 1 to 0.
    spedUp = std::max(spedUp - 1, 0);
    ends = static_cast<int>(server.records->Now()) + supply.minutes * 60 / (spedUp > 0 ? 4 : 1);
    return Keep(guest, guest.TheTeam(), progress);
}

/// What a video brings, as his game reckons it, but from the times that stand here. False: nothing would come sooner.
bool Purse::SpeedUp(const Guest &guest, Progress &progress) const {
    constexpr int Nearly = 10, Soon = 240; // seconds
    if (guest.info.playerTeam < 0) return false;
    const auto &supplies = TimedRewardDefinitions::All();
    progress = server.records->ProgressOf(guest.account, guest.TheTeam());
    progress.rewards.resize(supplies.size() * 2);
    const int now = static_cast<int>(server.records->Now());
    bool any = false;
    for (std::size_t i = 0; i < supplies.size(); i++) {
        if (!(guest.IsCop() ? supplies[i].forCops : supplies[i].forRobbers)) continue;
        int &ends = progress.rewards[2 * i], &spedUp = progress.rewards[2 * i + 1];
        // While a reward is sped up its clock holds a quarter of the time, so it is multiplied
        // back before comparing.
        const int left = (ends - now) * (spedUp > 0 ? 4 : 1);
        // With 1000 seconds left and no speed-up, the count becomes 1 and 250 seconds remain. With
        // 10 or fewer left it becomes 2, so the next round is quick as well. One already sped up
        // gains only within the last 240, that is 60 on the clock.
        const int more = spedUp > 0 ? left <= Soon : left > Nearly ? 1 : 2;
        if (more == 0) continue;
        spedUp = std::min(spedUp + more, 2);
        ends = now + left / 4;
        any = true;
    }
    return any;
}

void Purse::OnCommand(Guest &from, const ClientCommandMessage &message) {
    using namespace client_command;
    constexpr float VideoEvery = 5, SeenWithin = 300;
    Progress sooner;
    switch (message.command) {
    case Buys: {
        const bool bought = Buy(from, message.argument, message.value);
        // A refusal is answered too, with 0 in place of the kind.
        return server.Command(from, server_command::ShopAnswer, bought ? message.argument : 0, message.value);
    }
    case ClaimsReward:
        return server.Command(from, server_command::RewardAnswer, Claim(from, message.argument), message.argument);
    case WantsVideo:
        // Here SpeedUp only tells whether a video would bring anything; its result is dropped and
        // reckoned anew once he has watched.
        if (!server.info.allowRewardedAds || !rights::InTime(from, WantsVideo, VideoEvery) || !SpeedUp(from, sooner))
            return;
        from.videoSince = Time::Precise();
        return server.Command(from, server_command::ShowVideo, 0, 0);
    case WatchedVideo:
        // Taking the time out makes each video count once: a second report finds -9999, far beyond
        // the 300 seconds.
        if (Time::Precise() - std::exchange(from.videoSince, -9999) < SeenWithin && SpeedUp(from, sooner))
            Keep(from, from.TheTeam(), sooner);
        return;
    default:
        return;
    }
}

// Houses and businesses

void Purse::OnOffer(Guest &from, const PropertyOfferMessage &message) {
    if (from.info.playerTeam < 0 || message.offer <= 0 ||
        server.records->PropertyAt(message.type, message.property).kind == 0)
        return;
    // Filled inside the change and read after it, for the messages to both sides.
    Records::Sale sale;
    const bool sold = server.records->Granted([&] {
        sale = server.records->Offer(from.account, from.TheTeam(), message.type, message.property, message.offer);
        return sale.done;
    });
    if (!sold) // somebody may have been faster, and his panel waits
        return server.Command(from, server_command::PropertyOwners, 0, server.info.property_owners_updates);
    server.Command(from, server_command::Money, from.info.playerTeam + 1, -sale.paid);
    // A former owner hears of his money only if he is here; account 0 means that there was none.
    if (const auto former = std::ranges::find(server.guests, sale.formerOwner, &Guest::account);
        sale.formerOwner && former != server.guests.end())
        server.Command(*former, server_command::Money, sale.formerTeam + 1, sale.repaid);
}

}
