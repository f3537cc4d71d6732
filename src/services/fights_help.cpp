/*
 * Handles handcuffing, buttons held for some seconds, and the reviving of dead crew members.
 * Progress is kept in each Guest as times and counters, and the Watch methods go through all
 * guests to end what has run out or was broken off. Reviving takes two steps: holding the button
 * to the end stamps readyToHelp, and Revive accepts that stamp for a few seconds and only then
 * takes the med kit. The same Revive command carries both a waiting time and the negative outcome
 * codes to the games.
 */
#include "core/items.h"
#include "core/weapons.h"
#include "engine/time.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "services/fights.h"
#include "services/game_server.h"
#include "services/purse.h"
#include "services/rights.h"
#include "services/robberies.h"
#include "services/wanted.h"

#include <algorithm>

/// Handcuffs, the buttons that one holds, and help for who lies there.
namespace services {

namespace {

constexpr float Full = 100;

/// What a held button does.
enum Held : int { Armour = 1, MedKit = 2, Reviving = 3, Drugs = 4 };

/// Of those who wait for help.
enum Help : int { RanOut = 0, Respawns = -1000, NobodyLeft = -2000, Lives = -3000, KitUsed = -5000 };

// Whatever is neither Armour nor Drugs counts as a med kit, which is right for Reviving too.
int ItemOf(int kind) { return kind == Armour ? item::ArmourAt : kind == Drugs ? item::DrugsAt : item::MedKitAt; }

}

// Handcuffs

void Fights::Cuff(Guest &cop, Guest &robber) {
    // Each call adds a quarter of a second, so the sixteenth hit completes the four seconds; after
    // the fifteenth the cop is told 3.75 / 4, which is 93 percent.
    constexpr float Needed = 4, HitEvery = 0.25f, Warned = 1; // seconds
    if (!rights::MayCuff(server.info, cop, robber) || robber.handcuffed) return;
    const double now = Time::Precise();
    auto &cuffing = robber.cuffing;
    // Another cop starts from zero and takes over the record; two cops do not add up their hits.
    if (cuffing.cop != cop.Number()) cuffing = {cop.Number()};
    cuffing.seconds += HitEvery;
    cuffing.last = now;
    // Hits come faster than this, so the robber is warned at most once a second.
    if (now - cuffing.warned >= Warned) {
        cuffing.warned = now;
        server.Command(robber, server_command::HandcuffWarning, 0, 0);
    }
    if (cuffing.seconds < Needed) {
        server.Command(cop, server_command::Handcuffing, static_cast<int>(cuffing.seconds / Needed * 100), 0);
        return;
    }
    // The cuffing record stays filled on purpose: WatchCuffs reads the cop's number from it if the
    // robber is not freed in time.
    robber.handcuffed = true;
    robber.cuffedAt = now;
    robber.weapon = 0;
    server.CommandAll(server_command::Handcuffed, robber.Number(), 1);
    server.Command(cop, server_command::Handcuffing, 0, 0);
    server.EachSubject([&](Subject &subject) { subject.OnArrested(robber); });
}

/// Who is not freed in time is out of the game until he respawns.
void Fights::WatchCuffs() {
    constexpr float Pause = 1, TakenAwayAfter = 20; // seconds
    for (Guest &guest : server.guests) {
        auto &cuffing = guest.cuffing;
        if (guest.handcuffed && guest.Lives() && Time::Precise() - guest.cuffedAt > TakenAwayAfter) {
            // Copied before the record is cleared, because he is named as the killer below. If he
            // has left the server meanwhile, nobody is: 0.
            const int cop = cuffing.cop;
            cuffing = {};
            // Armour would take part of the damage, and the robber could survive a full 100.
            guest.armour = 0;
            Hurt(guest, server.Find(cop) ? cop : 0, weapon::Handcuffs, Full);
            TellHealth(guest, PlayerHealthMessage::News);
        } else if (cuffing.cop != 0 && !guest.handcuffed && Time::Precise() - cuffing.last > Pause) {
            if (const Guest *cop = server.Find(cuffing.cop)) server.Command(*cop, server_command::Handcuffing, 0, 0);
            cuffing = {};
        }
    }
}

// Only a free cop can do this, within 2 + 1 = 3 of the other's last known place. Clearing the
// cuffing record as well makes a new arrest start from zero.
void Fights::Uncuff(Guest &cop, Guest &other) {
    constexpr float Near = 2, Pause = 2, Slack = 1;
    if (!cop.IsCop() || !cop.IsFree() || !other.handcuffed || !rights::Near(cop, other.place.position, Near + Slack) ||
        !rights::InTime(cop, client_command::Uncuffs, Pause))
        return;
    other.handcuffed = false;
    other.cuffing = {};
    server.CommandAll(server_command::Handcuffed, other.Number(), 0);
}

// Buttons that one holds for some seconds

void Fights::WatchButtons() {
    constexpr float Needed = 5, Step = 0.25f; // seconds
    for (Guest &guest : server.guests) {
        if (guest.holds.kind == 0) continue;
        // Checked again at every call, so losing the item or his freedom in the middle of holding
        // breaks it off.
        const bool possible = guest.IsFree() && server.purse->Count(guest, ItemOf(guest.holds.kind)) > 0 &&
                              (guest.holds.kind != Reviving || guest.IsRobber());
        if (!possible) {
            guest.holds = {};
            continue;
        }
        // Cut down to whole quarter seconds: after 1.3 seconds there are 5.2 steps, of which 5
        // count, and 5 * 100 * 0.25 / 5 gives 25 percent. So the command goes out in steps of five
        // percent and not at every frame.
        const float steps = std::min(static_cast<float>(Time::Precise() - guest.holds.since), Needed) / Step;
        const int percent = static_cast<int>(static_cast<float>(static_cast<int>(steps)) * 100 * Step / Needed);
        if (percent == guest.holds.told) continue;
        guest.holds.told = percent;
        server.Command(guest, server_command::OtherHolds, 0, percent);
        // The hold is cleared before its effect, so that one hold uses up one item.
        if (percent >= 100) UseUp(guest, std::exchange(guest.holds, {}).kind);
    }
}

/// His game does the same by itself at this moment.
void Fights::UseUp(Guest &guest, int kind) {
    constexpr float DruggedFor = 120;
    if (kind == Reviving) {
        // No item is taken yet; Revive does that when somebody is really helped.
        guest.readyToHelp = Time::Precise();
        return;
    }
    server.purse->UseItem(guest, ItemOf(kind));
    if (kind == Armour) SetHealth(guest, guest.health, Full);
    if (kind == MedKit) SetHealth(guest, Full, guest.armour);
    if (kind == Drugs) {
        // The moment at which the effect ends. He himself is left out of the news.
        guest.drugged = Time::Precise() + DruggedFor;
        server.CommandAll(server_command::Drugged, guest.Number(), 1, guest.Number());
    }
}

// Help

void Fights::WaitForHelp(Guest &guest) {
    constexpr float Waits = 15, AsksAfter = 8, Slack = 2; // seconds
    if (!guest.IsSpawned() || guest.health > 0 || guest.waitsForHelp != 0) return;
    // Accepted from 6 seconds after his death, two earlier than his game asks, since the two
    // clocks do not agree exactly.
    if (Time::Precise() - guest.diedAt < AsksAfter - Slack) return;
    const std::vector<int> crew = server.robberies->CrewOf(guest);
    // Somebody else of the crew must be free to help, or waiting would be pointless and he is told
    // to respawn.
    const bool anybody = std::ranges::any_of(crew, [&](int number) {
        const Guest *member = server.Find(number);
        return member && member != &guest && member->IsFree();
    });
    if (!anybody) return server.Command(guest, server_command::Revive, guest.Number(), Respawns);
    guest.waitsForHelp = Time::Precise() + Waits;
    // The time goes out in tenths of a second, here 150; zero and the negative values are the
    // outcomes in Help.
    server.CommandAll(server_command::Revive, guest.Number(), static_cast<int>(Waits * 10));
}

void Fights::OnDied(Guest &guest) {
    guest.holds = {};
    guest.diedAt = Time::Precise();
    // The last of a crew takes everybody's hope with him.
    const std::vector<int> crew = server.robberies->CrewOf(guest);
    const bool anybody = std::ranges::any_of(crew, [&](int number) {
        const Guest *member = server.Find(number);
        return member && member->Lives();
    });
    for (const int number : crew)
        if (Guest *member = server.Find(number); member && !anybody && member->waitsForHelp != 0) {
            // Cleared first, so that WatchWaiting does not announce the end of the same wait once
            // more.
            member->waitsForHelp = 0;
            server.Command(*member, server_command::Revive, number, NobodyLeft);
        }
}

void Fights::WatchWaiting() {
    for (Guest &guest : server.guests)
        if (guest.waitsForHelp != 0 && Time::Precise() > guest.waitsForHelp) {
            guest.waitsForHelp = 0;
            server.CommandAll(server_command::Revive, guest.Number(), RanOut);
        }
}

void Fights::Revive(Guest &helper, Guest &other) {
    constexpr float Near = 4, HeldLately = 3, Slack = 1;
    // UseItem stands last because it spends the kit: it is reached only when all other conditions
    // hold.
    if (!helper.IsFree() || !helper.IsRobber() || other.waitsForHelp == 0 ||
        Time::Precise() - helper.readyToHelp > HeldLately ||
        !rights::Near(helper, other.place.position, Near + Slack) || !server.purse->UseItem(helper, item::MedKitAt))
        return;
    // So far in the past that the next help needs the button to be held anew.
    helper.readyToHelp = -9999;
    other.waitsForHelp = 0;
    server.CommandAll(server_command::Revive, other.Number(), Lives);
    server.Command(helper, server_command::Revive, helper.Number(), KitUsed);
    other.hurtBy.clear();
    SetHealth(other, Full, 0);
}

}
