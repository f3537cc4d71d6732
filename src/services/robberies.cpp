/*
 * Runs each robbery as a state machine, from Open through Gathers and the time under way to
 * Finished and back to Open. Commands change crews and take jewels at once; OnFrame drives the
 * rest through Go, at most four times a second: the work, the opening, the taking of money and the
 * check for the end. The crew shares one sum, stolen, and told holds how much of it each member
 * has heard of, so that only the difference is credited to him. Crews hold players' numbers, with
 * 0 for an empty place, while the place of a lost connection is kept by account in absent.
 */
#include "services/robberies.h"

#include "core/businesses.h"
#include "core/items.h"
#include "engine/random.h"
#include "engine/time.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/world_messages.h"
#include "multiplayer/shared_objects.h"
#include "multiplayer/team_rules.h"
#include "services/game_server.h"
#include "services/purse.h"
#include "services/rights.h"
#include "services/things.h"
#include "services/wanted.h"

#include <algorithm>
#include <cmath>

namespace services {

namespace {

constexpr float Often = 0.25f; // seconds between two strokes of work
constexpr float Seldom = 1;    // seconds between two sums for those who take nothing now
constexpr float KeptFor = 60;  // seconds: the place of a member whose connection broke off

// Height is compared apart from the flat distance, so somebody one floor up isn't taken for being
// there. For three seconds after a jump nobody is anywhere.
bool IsAt(const Guest &guest, Vec3 place) {
    constexpr float Near = 1.5f; // metres
    const Vec3 way = guest.place.position - place;
    return rights::Granted(guest) && Length(Flat(way)) <= Near && std::abs(way.y) <= Near;
}

/// Feet may lie a little below the floor.
bool IsIn(const Guest &guest, const HeistZone &zone, float margin = 0) {
    return rights::Granted(guest) && zone.Contains(guest.place.position + Up * 0.5f, margin);
}

int WorthOf(const BusinessPlaces &places) {
    int worth = 0;
    for (const GlassData &glass : places.jewelleryData)
        for (const JewelleryData &jewel : glass.jewellery)
            worth += jewel.cashValue;
    return worth;
}

}

Robberies::Robberies(GameServer &server) : Subject(server), robberies(onlineRobberies.size()) {
    for (std::size_t i = 0; i < robberies.size(); i++) {
        // Open reads the number from the old record, so it has to be set first. The same number
        // indexes onlineRobberies and the server's places.
        robberies[i].heistId = static_cast<int>(i);
        Open(robberies[i]);
    }
}

// Who belongs to which

const Robberies::Robbery *Robberies::RobberyOf(const Guest &guest) const {
    const auto found =
        std::ranges::find_if(robberies, [&](const Robbery &robbery) { return robbery.IsMember(guest.Number()); });
    // The vector keeps its size after the constructor, and Open assigns into the same element, so
    // the pointer stays good.
    return found == robberies.end() ? nullptr : &*found;
}

Robberies::Robbery *Robberies::RobberyOf(const Guest &guest) {
    // Without as_const this overload would call itself without end.
    return const_cast<Robbery *>(std::as_const(*this).RobberyOf(guest));
}

std::vector<int> Robberies::CrewOf(const Guest &guest) const {
    std::vector<int> crew;
    if (const Robbery *robbery = RobberyOf(guest))
        for (const int member : robbery->crew)
            if (member != 0) crew.push_back(member);
    return crew;
}

bool Robberies::IsRaided(int station) const {
    const HeistState &state = StateOf(business::StationA + station);
    // The station is added to StationA, so the two stations have to follow each other in the
    // numbers of the businesses. A raid ends here as soon as the crew is empty, even before the
    // robbery itself is finished.
    return state.heistStep >= HeistState::Begins && state.CrewCount() >= 1;
}

// Whoever is dead, handcuffed or tasered stays a member but is left out here, so he neither works
// nor fills a bag until he is free again.
std::vector<Guest *> Robberies::CrewAt(const Robbery &robbery) const {
    std::vector<Guest *> able;
    for (const int member : robbery.crew)
        if (Guest *guest = server.Find(member); guest && guest->IsFree()) able.push_back(guest);
    return able;
}

// Joining and leaving

void Robberies::OnCommand(Guest &from, const ClientCommandMessage &message) {
    const int argument = message.argument, value = message.value;
    switch (message.command) {
    case client_command::Crew:
        // The value comes from the player's game and becomes an index below, so it has to be
        // checked first.
        if (value < 0 || value >= static_cast<int>(robberies.size())) return;
        if (argument == 1) Join(robberies[static_cast<std::size_t>(value)], from);
        if (argument == 2) {
            Robbery &robbery = robberies[static_cast<std::size_t>(value)];
            // Leaving by command works only while the crew gathers. After that, or if he isn't a
            // member, he just hears how it stands.
            if (robbery.heistStep == HeistState::Gathers && robbery.IsMember(from.Number()))
                LeaveCrew(from);
            else
                Tell(robbery, robbery.heistStep, from);
        }
        return;
    case client_command::JewelryStore:
    case client_command::WatchShop: {
        Robbery &robbery =
            robberies[message.command == client_command::JewelryStore ? business::JewelryStore : business::WatchShop];
        // The argument names the glass case; the value names the jewel, or is -1 for breaking the
        // pane.
        if (!TakePiece(robbery, from, argument, value)) TellCases(robbery, from);
        return;
    }
    default:
        return;
    }
}

// The zone counts only once the places are known, and IsIn then also refuses whoever jumped just
// now. The balance of the teams matters only when there is more to take than FreeWithoutCops;
// guests with number 0 aren't counted.
bool Robberies::MayJoin(const Robbery &robbery, const Guest &guest) const {
    const auto count = [&](Team team) {
        return static_cast<int>(std::ranges::count_if(
            server.guests, [=](const Guest &one) { return one.Number() != 0 && one.info.playerTeam == Number(team); }));
    };
    return guest.IsRobber() && guest.IsFree() && !robbery.IsMember(guest.Number()) &&
           robbery.CrewCount() < HeistState::MAX_CREW_MEMBERS && robbery.heistStep <= HeistState::Gathers &&
           server.info.heistsMode == HeistsMode::Allow &&
           (!robbery.known || IsIn(guest, robbery.places.heistTrigger, 1)) &&
           (robbery.currentMoney <= FreeWithoutCops ||
               AreTeamsBalanced(server.info, server.mostPlayers, count(Team::Robbers), count(Team::Cops)));
}

/// Who is refused hears how it stands: that makes his key usable again. Who is not leaves the crew he was in.
void Robberies::Join(Robbery &robbery, Guest &guest) {
    if (!MayJoin(robbery, guest)) return Tell(robbery, robbery.heistStep, guest);
    // Has to come before AddCrew: Retire takes him out of the first crew that has his number,
    // which could otherwise be the new one.
    Retire(guest);
    robbery.AddCrew(guest.Number());
    robbery.heistStep = HeistState::Gathers;
    Tell(robbery, HeistState::Gathers);
}

void Robberies::LeaveCrew(Guest &guest) {
    Robbery *robbery = RobberyOf(guest);
    if (!robbery) return;
    robbery->RemoveCrew(guest.Number());
    robbery->told.erase(guest.Number());
    robbery->takers.erase(guest.Number());
    // Only a gathering crew falls back to Open when its last member goes. A robbery under way
    // keeps its step and is left to IsOver.
    if (robbery->heistStep == HeistState::Gathers && robbery->CrewCount() == 0) robbery->heistStep = HeistState::Open;
    Tell(*robbery, robbery->heistStep);
}

/// The last sum comes first: it closes his bag, and his game pays what it knows of.
void Robberies::Retire(Guest &guest) {
    Robbery *robbery = RobberyOf(guest);
    if (!robbery) return;
    TellMoney(*robbery, guest, 0);
    LeaveCrew(guest);
}

void Robberies::OnGone(Guest &guest) {
    const int number = guest.Number();
    Robbery *robbery = RobberyOf(guest);
    // His share has to be reckoned before LeaveCrew erases what he was told. Only a living player
    // whose connection broke off after the beginning keeps a place; who leaves by himself doesn't.
    if (robbery && guest.going == Guest::Going::Lost && guest.Lives() && robbery->heistStep >= HeistState::Begins)
        robbery->absent[guest.account] = {number, robbery->ShareOf(robbery->told[number]), Time::Precise() + KeptFor};
    LeaveCrew(guest);
    std::erase(returning, number);
    if (guest.going == Guest::Going::Leaves || guest.going == Guest::Going::Lost)
        for (Robbery &one : robberies)
            one.witnesses.erase(number);
}

/// What he heard before his city stood is lost. Who lost his connection is a member again.
void Robberies::OnSpawned(Guest &guest) {
    HeistsUpdateMessage all;
    for (Robbery &robbery : robberies) {
        HeistData &record = all.heists.emplace_back(robbery.SerializeHeistData());
        // A game that wasn't there at the beginning hears Begins in place of the present step, and
        // only once: insert says whether he is new among the witnesses.
        if (robbery.IsRunning() && robbery.witnesses.insert(guest.Number()).second)
            record.heistStep = HeistState::Begins;
        // The return itself waits for OnFrame, so the message with all robberies goes out before
        // the ones that Return sends.
        if (guest.IsRobber() && robbery.absent.contains(guest.account)) returning.push_back(guest.Number());
    }
    server.Send(guest, all);
}

// True only from OnSpawned until the next OnFrame, which empties the list.
bool Robberies::ComesBack(const Guest &guest) const {
    return std::ranges::find(returning, guest.Number()) != returning.end();
}

/// His game divides by the size of the crew with which it began, so it hears of that one first.
void Robberies::Return(Robbery &robbery, Guest &guest, const Absent &was) {
    // OnFrame has already taken his entry out of absent, so whoever finds no room here doesn't get
    // a second try.
    if (!robbery.AddCrew(guest.Number())) return;
    const auto now = robbery.crew;
    std::ranges::replace(
        robbery.firstCrew, static_cast<std::uint8_t>(was.number), static_cast<std::uint8_t>(guest.Number()));
    // The message is made from the record, so the first crew stands in for the present one while
    // this one is sent, and goes back right after.
    robbery.crew = robbery.firstCrew;
    Tell(robbery, HeistState::Begins, guest);
    robbery.crew = now;
    const bool running = robbery.IsRunning();
    Tell(robbery, running && robbery.open && robbery.plan.openStep > 0 ? robbery.plan.openStep : robbery.heistStep,
        guest);
    // With a loot of 500 and a kept share of 300, 200 stay. As told is then 0, TellMoney credits
    // the whole share of what is stolen by now, say 400 of 1200 among three, and nothing counts
    // twice.
    guest.loot = std::max(guest.loot - was.share, 0); // which is told anew, together with what came since
    if (guest.loot > 0) server.Command(guest, server_command::SafeLoot, 0, guest.loot);
    robbery.told[guest.Number()] = 0;
    TellMoney(robbery, guest, 0);
    Tell(robbery, robbery.heistStep);
    if (!running || robbery.places.copCheckpoints.empty()) return;
    TeleportMessage pavement;
    pavement.player = guest.Number();
    pavement.withVehicle = false;
    pavement.position = robbery.places.copCheckpoints[0].position + Up;
    // For five seconds these two let rights::Moves accept the leap to the door, and IsOver doesn't
    // take him for gone.
    guest.teleported = Time::Precise();
    guest.teleportedTo = pavement.position;
    server.Send(guest, pavement);
}

// Telling

void Robberies::Tell(Robbery &robbery, int step) {
    HeistsUpdateMessage message;
    message.heists = {robbery.SerializeHeistData()};
    message.heists[0].heistStep = step;
    robbery.toldAt = Time::Precise();
    server.SendToAll(message);
}

// Leaves toldAt alone, unlike the one for everybody, so an answer to one player doesn't hold up
// the countdown.
void Robberies::Tell(const Robbery &robbery, int step, const Guest &to) const {
    HeistsUpdateMessage message;
    message.heists = {robbery.SerializeHeistData()};
    message.heists[0].heistStep = step;
    server.Send(to, message);
}

/// The message names the whole loot, and his game reckons what is new of his share. So does this, to the dollar.
void Robberies::TellMoney(Robbery &robbery, Guest &member, int status) {
    const int whole = static_cast<int>(robbery.stolen);
    int &told = robbery.told[member.Number()];
    // Takes the difference of two rounded shares, not the share of the difference. When three
    // began, sums of 100, 200 and 300 credit 33, 33 and 34, which makes 100; sharing each new 100
    // would give only 99.
    if (whole > told)
        server.wanted->AddLoot(member, robbery.ShareOf(whole) - robbery.ShareOf(std::exchange(told, whole)));
    robbery.toldWhen[member.Number()] = Time::Precise();
    server.Command(member, server_command::HeistMoney, status, whole);
}

void Robberies::Set(const Robbery &robbery, const std::vector<Change> &changes) {
    for (const auto &[element, status] : changes)
        server.things->Set(ObjectOf(robbery.heistId, element), status);
}

// How it goes

void Robberies::OnFrame() {
    // The list is emptied before anybody returns, and extract removes the kept place even when the
    // robbery is over by now, so each is used once at most.
    for (const int number : std::exchange(returning, {}))
        if (Guest *guest = server.Find(number))
            for (Robbery &robbery : robberies)
                if (const auto found = robbery.absent.extract(guest->account);
                    !found.empty() && robbery.heistStep >= HeistState::Begins)
                    Return(robbery, *guest, found.mapped());
    const double now = Time::Precise();
    const auto passed = static_cast<float>(now - lastWork);
    if (passed < Often) return;
    lastWork = now;
    // After a hitch, and in the first round, when lastWork is still 0, one step counts for half a
    // second at most. Otherwise much work or money would be done at a stroke.
    for (Robbery &robbery : robberies)
        Go(robbery, std::min(passed, 2 * Often));
}

/// Everything is there again, and whole.
void Robberies::Open(Robbery &robbery) {
    const auto business = static_cast<std::size_t>(robbery.heistId);
    const RobberyTerms &terms = onlineRobberies[business];
    // Read before the record is replaced. Only after a finished robbery are there games to tell
    // and pieces to put back, not at the start or when the places become known.
    const int former = robbery.heistStep;
    Robbery fresh;
    fresh.heistId = robbery.heistId;
    // All that isn't carried over starts from its default. The witnesses are kept for the case
    // that Open runs just because the places became known.
    fresh.witnesses = std::move(robbery.witnesses);
    fresh.known = business < server.places.robberies.size();
    if (fresh.known) fresh.places = server.places.robberies[business];
    fresh.plan = PlanOf(fresh.heistId, fresh.places);
    fresh.currentMoney = Random::Shared().Inclusive(terms.moneyMin, terms.moneyMax);
    // Jewels are part of the sum: of 100000 with jewels for 60000, 40000 are left for the hoards.
    // If the first hoard has a worth of 10000 and the second has 0, the second gets 30000. A hoard
    // without a worth takes all that is left, so it belongs at the end.
    int rest = fresh.currentMoney - (fresh.plan.cases.panes > 0 ? WorthOf(fresh.places) : 0);
    for (Hoard &hoard : fresh.plan.hoards) {
        if (hoard.worth == 0) hoard.worth = rest;
        rest -= hoard.worth;
        hoard.left = static_cast<float>(hoard.worth);
    }
    robbery = std::move(fresh);
    if (former != HeistState::Finished) return;
    robbery.witnesses.clear();
    Tell(robbery, HeistState::Open); // whoever is in the vault is put out before it closes
    // Pieces are numbered from 0 without a gap; the -1 from ObjectOf ends the loop.
    for (int element = 0, object; (object = ObjectOf(robbery.heistId, element)) != -1; element++)
        if (server.things->StatusOf(object) != 0) server.things->Set(object, 0);
}

void Robberies::Go(Robbery &robbery, float seconds) {
    const double now = Time::Precise();
    const auto business = static_cast<std::size_t>(robbery.heistId);
    if (robbery.heistStep == HeistState::Open) {
        // The places may become known only after the constructor ran. Opening once more then fills
        // in the zones and the plan made from them.
        if (!robbery.known && business < server.places.robberies.size()) Open(robbery);
        return;
    }
    if (robbery.heistStep == HeistState::Gathers) {
        // LeaveCrew changes the crew, so the loop goes over a copy.
        for (const int number : std::array(robbery.crew))
            if (Guest *member = server.Find(number); member && IsAway(robbery, *member)) LeaveCrew(*member);
        // Joining and leaving tell everybody and so set toldAt anew: the full RobberyStartTime has
        // to pass after the last change in the crew.
        if (robbery.CrewCount() >= onlineRobberies[business].minCrew && now - robbery.toldAt >= RobberyStartTime)
            Begin(robbery);
        return;
    }
    // Has to happen before IsOver is asked, as a kept place holds the end back.
    std::erase_if(robbery.absent, [=](const auto &one) { return one.second.until < now; });
    if (robbery.heistStep == HeistState::Finished) {
        if (now - robbery.finishTime >= RobberyCooldown) Open(robbery);
        return;
    }
    // 0 means that nothing is waiting; clearing it makes sure that the pieces settle once only.
    if (robbery.settlesAt != 0 && now >= robbery.settlesAt) {
        robbery.settlesAt = 0;
        for (const auto &[element, status] : robbery.plan.settled)
            server.things->SetForLatecomers(ObjectOf(robbery.heistId, element), status);
    }
    // Work, waiting and opening follow each other, at most one in a round. Since open is read
    // again below, money can be taken in the very round in which it opens.
    if (!robbery.workDone)
        DoWork(robbery, seconds);
    else if (!robbery.open && now >= robbery.opensAt)
        OpenUp(robbery);
    if (robbery.open) TakeMoney(robbery, seconds);
    if (IsOver(robbery)) Finish(robbery);
}

void Robberies::Begin(Robbery &robbery) {
    robbery.heistStep = HeistState::UnderWay;
    robbery.begun = Time::Precise();
    robbery.firstCrew = robbery.crew;
    // Stays the same until the next Open, so a member who leaves doesn't raise the share of the
    // others. At least 1 keeps ShareOf from dividing by zero.
    robbery.startCrewCount = std::max(robbery.CrewCount(), 1);
    // These players hear Begins from the message below. Noting them here keeps OnSpawned from
    // telling them a second time.
    for (const Guest &guest : server.guests)
        if (guest.IsSpawned()) robbery.witnesses.insert(guest.Number());
    // Without any work the money can be reached at once, and OpenUp isn't called, so such a plan's
    // opened pieces aren't set.
    robbery.workDone = robbery.open = robbery.plan.work == Work::None;
    Tell(robbery, HeistState::Begins);
    for (const int member : robbery.crew)
        if (Guest *guest = server.Find(member))
            server.wanted->Seek(
                *guest, static_cast<float>(onlineRobberies[static_cast<std::size_t>(robbery.heistId)].wantedTime));
}

// The way to the money

void Robberies::DoWork(Robbery &robbery, float seconds) {
    enum Told : int { Drill = 1, Bomb = 2, Hacking = 3 };
    const Plan &plan = robbery.plan;
    const int label = plan.work == Work::Bomb ? Bomb : plan.work == Work::Drill ? Drill : Hacking;
    const auto hasTool = [&](const Guest &guest) {
        return plan.work == Work::Hacking ||
               server.purse->Count(guest, plan.work == Work::Bomb ? item::C4At : item::DrillAt) > 0;
    };
    Guest *worker = server.Find(robbery.worker);
    // Checked anew in each round: a worker who dies, is cuffed or tasered, steps away or has no
    // tool any more loses all progress, and the next one begins at 0.
    if (robbery.worker != 0 && (!worker || !worker->IsFree() || !robbery.IsMember(robbery.worker) ||
                                   !IsAt(*worker, plan.place) || !hasTool(*worker))) {
        if (worker) server.Command(*worker, server_command::Progress, label, 0);
        robbery.worker = 0;
        robbery.worked = 0;
        if (plan.console >= 0) Set(robbery, {{plan.console, 0}});
    }
    // Only one works at a time: the first in the crew's order who stands there with the tool. This
    // may happen in the same round in which the former worker dropped out.
    if (robbery.worker == 0) {
        worker = nullptr;
        for (Guest *member : CrewAt(robbery)) {
            if (!IsAt(*member, plan.place)) continue;
            if (hasTool(*member)) {
                worker = member;
                break;
            }
            // Deeds share one table with client commands and with messages counted from 100, so a
            // number far above keeps the notice apart. InTime shortens the pause, so it comes
            // again after 2.4 seconds.
            constexpr int Deed = 10000;
            constexpr float Pause = 3;
            if (rights::InTime(*member, Deed + server_command::SafeNotice, Pause))
                server.Command(*member, server_command::SafeNotice, label, 0);
        }
        if (!worker) return;
        robbery.worker = worker->Number();
        if (plan.console >= 0) Set(robbery, {{plan.console, 1}});
    }
    robbery.worked += seconds;
    const bool done = robbery.worked >= plan.seconds;
    const int percent = static_cast<int>(std::round(robbery.worked / plan.seconds * 100));
    // 0 is sent when the work ends or breaks off, so progress that rounds to 0 goes out as 1: a
    // quarter of a second out of 60 is only 0.4 percent.
    server.Command(*worker, server_command::Progress, label, done ? 0 : std::clamp(percent, 1, 100));
    if (done) FinishWork(robbery, *worker);
}

void Robberies::FinishWork(Robbery &robbery, Guest &worker) {
    enum Counted : int { C4 = 102, Drills = 103 };
    const Plan &plan = robbery.plan;
    if (plan.work != Work::Hacking) {
        const bool bomb = plan.work == Work::Bomb;
        const int position = bomb ? item::C4At : item::DrillAt;
        // Uses up all that he carries of the tool, not just one, which is why his game is told a
        // count of 0.
        server.purse->UseItem(worker, position, server.purse->Count(worker, position));
        server.Command(worker, server_command::ItemCount, bomb ? C4 : Drills, 0);
    }
    // From here on Go no longer calls DoWork; it waits for opensAt and then calls OpenUp.
    robbery.workDone = true;
    robbery.worker = 0;
    robbery.opensAt = Time::Precise() + plan.opensAfter;
    Set(robbery, plan.done);
    if (plan.doneStep > 0) Tell(robbery, plan.doneStep);
}

void Robberies::OpenUp(Robbery &robbery) {
    constexpr float Settles = 2;
    robbery.open = true;
    // Settled pieces follow two seconds later, from Go. Without any, settlesAt stays 0 and Go
    // skips that step.
    if (!robbery.plan.settled.empty()) robbery.settlesAt = Time::Precise() + Settles;
    Set(robbery, robbery.plan.opened);
    Tell(robbery, robbery.plan.openStep);
}

// The money

/// Each who takes is as fast as one alone.
void Robberies::TakeMoney(Robbery &robbery, float seconds) {
    std::map<int, int> taking; // players, and how full their bags are
    for (Hoard &hoard : robbery.plan.hoards) {
        if (hoard.left <= 0) continue;
        // Compared below with the size after the loop, to see whether anybody took from this hoard
        // in this round.
        const int before = static_cast<int>(taking.size());
        for (Guest *member : CrewAt(robbery)) {
            // A place at Zero marks a hoard that belongs to a whole room. One with 0 seconds can't
            // be taken here, which also avoids a division by zero below.
            const bool there =
                hoard.seconds > 0 && (hoard.place == Zero ? IsIn(*member, hoard.room) : IsAt(*member, hoard.place));
            // He takes from one hoard in a round, the first in the plan's order that he can reach.
            if (!there || hoard.left <= 0 || taking.contains(member->Number())) continue;
            if (!std::exchange(hoard.begun, true)) Set(robbery, hoard.touched);
            const auto worth = static_cast<float>(hoard.worth);
            // 30000 in 60 seconds makes 125 for each taker in a quarter of a second, so two of
            // them need 30 seconds for all of it.
            const float taken = std::min(worth / hoard.seconds * seconds, hoard.left);
            hoard.left -= taken;
            robbery.stolen += taken;
            // At least 1 while he takes, since a status of 0 closes his bag.
            taking[member->Number()] = std::clamp(static_cast<int>((1 - hoard.left / worth) * 100), 1, 100);
        }
        // Subtracting fractions rarely ends at exactly 0. The rest is added and the sum rounded,
        // because TellMoney cuts off cents and 29999.99 would be told as 29999.
        if (hoard.left < 0.01f) {
            robbery.stolen = std::round(robbery.stolen + hoard.left);
            hoard.left = 0;
            Set(robbery, hoard.emptied);
        }
        // An emptied hoard is skipped from the next round on, so its screen has to go to 2 in this
        // one.
        if (hoard.screen >= 0) {
            const int object = ObjectOf(robbery.heistId, hoard.screen),
                      status = static_cast<int>(taking.size()) > before && hoard.left > 0 ? 1 : 2;
            if (server.things->StatusOf(object) != status) server.things->Set(object, status);
        }
    }
    // Who takes hears of it in each round, and who has just stopped gets one message with 0. The
    // others hear at most once a second, and only if at least one more dollar is there.
    for (const int number : robbery.crew) {
        Guest *member = server.Find(number);
        if (!member) continue;
        const auto busy = taking.find(number);
        if (busy != taking.end())
            TellMoney(robbery, *member, busy->second);
        else if (robbery.takers.contains(number) || (static_cast<int>(robbery.stolen) > robbery.told[number] &&
                                                        Time::Precise() - robbery.toldWhen[number] >= Seldom))
            TellMoney(robbery, *member, 0);
    }
    robbery.takers.clear();
    for (const auto &[number, percent] : taking)
        robbery.takers.insert(number);
}

// False means that nothing was changed, and OnCommand then shows him the cases as they are. Both
// numbers come from his game, so they are checked before they index anything.
bool Robberies::TakePiece(Robbery &robbery, Guest &from, int glass, int jewel) {
    constexpr float Slack = 0.5f; // metres
    const std::vector<GlassData> &cases = robbery.places.jewelleryData;
    if (!robbery.IsRunning() || !robbery.IsMember(from.Number()) || !from.IsFree() || glass < 0 ||
        glass >= static_cast<int>(cases.size()) || !IsIn(from, cases[static_cast<std::size_t>(glass)].zone, Slack))
        return false;
    const int panes = ObjectOf(robbery.heistId, robbery.plan.cases.panes),
              goods = ObjectOf(robbery.heistId, robbery.plan.cases.goods);
    // One bit for each case in the first and for each jewel in the second. Breaking case 2 when
    // case 0 is broken makes 1 | 4 = 5.
    const int broken = server.things->StatusOf(panes), taken = server.things->StatusOf(goods);
    if (jewel == -1) {
        if (broken >> glass & 1) return false;
        server.things->Set(panes, broken | 1 << glass);
        return true;
    }
    // Jewels are numbered through all cases: with 4 and 5 in the first two, case 2 begins at 9,
    // and jewel 10 is its second.
    int first = 0;
    for (int before = 0; before < glass; before++)
        first += static_cast<int>(cases[static_cast<std::size_t>(before)].jewellery.size());
    const std::vector<JewelleryData> &jewels = cases[static_cast<std::size_t>(glass)].jewellery;
    // The jewel has to lie in this very case, behind a broken pane, and be there still; otherwise
    // its value could be added twice.
    if (jewel < first || jewel >= first + static_cast<int>(jewels.size()) || !(broken >> glass & 1) ||
        taken >> jewel & 1)
        return false;
    server.things->Set(goods, taken | 1 << jewel);
    robbery.stolen += static_cast<float>(jewels[static_cast<std::size_t>(jewel - first)].cashValue);
    // As a status, 1 to 100 is how full a bag is. Players' numbers begin above 0, so the sum is at
    // least 101 and can't be mistaken for that.
    constexpr int Player = 100; // and his number: who took it
    for (const int member : robbery.crew)
        if (Guest *guest = server.Find(member)) TellMoney(robbery, *guest, Player + from.Number());
    return true;
}

/// Who is refused sees how it stands: that brings his button back.
void Robberies::TellCases(const Robbery &robbery, Guest &to) const {
    ObjectStatusRequestMessage both;
    both.objects = {
        ObjectOf(robbery.heistId, robbery.plan.cases.panes), ObjectOf(robbery.heistId, robbery.plan.cases.goods)};
    server.things->OnRequest(to, both);
}

// The end

bool Robberies::IsAway(const Robbery &robbery, const Guest &member) const {
    const float left = onlineRobberies[static_cast<std::size_t>(robbery.heistId)].leftRadius;
    // Height doesn't count, and as long as the places aren't known nobody is away.
    return robbery.known && Length(Flat(member.place.position - robbery.places.centre)) > left;
}

bool Robberies::IsOver(const Robbery &robbery) const {
    constexpr float HelpComesWithin = 30, Arrives = 5; // seconds after a death, and after he was put before the door
    const double now = Time::Precise();
    // The time limit comes before all else, even before places kept for absent members.
    if (now - robbery.begun >= RobberyMaxTime) return true;
    const auto &cases = robbery.plan.cases;
    int jewels = 0;
    for (const GlassData &glass : robbery.places.jewelleryData)
        jewels += static_cast<int>(glass.jewellery.size());
    // All jewels are gone when all their bits are set: for 9 jewels that is 512 - 1 = 511. A plan
    // without cases looks at its hoards alone.
    const bool emptied =
        std::ranges::all_of(robbery.plan.hoards, [](const Hoard &hoard) { return hoard.left <= 0; }) &&
        (cases.panes == 0 ||
            (robbery.known && server.things->StatusOf(ObjectOf(robbery.heistId, cases.goods)) == (1 << jewels) - 1));
    // While a place is kept, only an emptied house or the time limit ends the robbery. Go drops
    // such places when their time is up.
    if (emptied || !robbery.absent.empty()) return emptied;
    // Otherwise one member is enough to keep it going: alive or dead for less than 30 seconds, and
    // near enough. Just after a teleport his stored position may still be the old one, so distance
    // doesn't count then.
    return std::ranges::none_of(robbery.crew, [&](int number) {
        const Guest *member = server.Find(number);
        return member && (member->Lives() || now - member->diedAt < HelpComesWithin) &&
               (now - member->teleported < Arrives || !IsAway(robbery, *member));
    });
}

/// Nothing was taken: with nobody in the crew nobody reads of a share.
void Robberies::Finish(Robbery &robbery) {
    // Has to come before the crew may be cleared below, or nobody would get the last sum and a
    // closed bag.
    for (const int number : robbery.crew)
        if (Guest *member = server.Find(number); member && robbery.stolen >= 1) TellMoney(robbery, *member, 0);
    if (Guest *worker = server.Find(robbery.worker)) server.Command(*worker, server_command::Progress, 1, 0);
    robbery.takers.clear();
    // If time ran out or the crew left, money may remain in a hoard, and then these pieces stay as
    // they are.
    if (std::ranges::all_of(robbery.plan.hoards, [](const Hoard &hoard) { return hoard.left <= 0; }))
        Set(robbery, robbery.plan.emptied);
    robbery.heistStep = HeistState::Finished;
    robbery.finishTime = Time::Precise();
    // From now on this is what was really taken, and everybody is told so; Open draws a new sum
    // after the cooldown, which begins at finishTime.
    robbery.currentMoney = static_cast<int>(robbery.stolen);
    if (robbery.currentMoney == 0) robbery.crew = {};
    Tell(robbery, HeistState::Finished);
}

}
