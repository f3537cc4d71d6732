/*
 * Runs the fireworks that guests buy and, at Halloween, the hunt in the mansion: one candy at a
 * time, and a reaper who goes after the hunters. Commands start a show or take a candy, while
 * OnFrame counts down to the next candy and moves the reaper. The two halves of the hunt meet in
 * TakeCandy, which starts the countdown and also sends the reaper away for a while. Fireworks need
 * no work in a frame, because the moment when each show began is enough.
 */
#include "services/festivals.h"

#include "core/world_numbers.h"
#include "engine/time.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/world_messages.h"
#include "services/fights.h"
#include "services/game_server.h"
#include "services/purse.h"

#include <algorithm>
#include <cmath>

namespace services {

namespace {

constexpr int Types = 5, Places = 22, Reward = 1000;
constexpr int Countdown = 6; // the first step shows the next candy
constexpr float Show = 30;   // seconds of fireworks

bool Hunts(const Guest &guest) { return guest.house == Mansion && guest.Lives(); }

}

bool Festivals::IsHaunted(int house) const { return house == Mansion && server.records->festivals.halloween; }

int Festivals::Hunters() const { return static_cast<int>(std::ranges::count_if(server.guests, Hunts)); }

void Festivals::OnCommand(Guest &from, const ClientCommandMessage &message) {
    using namespace client_command;
    switch (message.command) {
    case client_command::BuysFireworks:
        return BuyFireworks(from, message.argument);
    case WantsFireworks:
        // Who comes late is told how many whole seconds the show has run: 12 after 12.7 seconds.
        // Once the 30 seconds are over there is no answer.
        if (const auto begun = fireworks.find(message.argument);
            begun != fireworks.end() && Time::Precise() - begun->second < Show)
            server.Command(
                from, server_command::Fireworks, message.argument, static_cast<int>(Time::Precise() - begun->second));
        return;
    case WantsCandy:
        if (!IsHaunted(from.house)) return;
        // Neither a candy nor a countdown means that the hunt has not begun, so the first to ask
        // starts it.
        if (candy.number == 0 && countdown == 0) HideCandy();
        if (candy.number != 0) return TellCandy(&from);
        // Before its first step the countdown stands at 6, but the highest number shown is 5.
        return server.Command(from, server_command::CandyCountdown, std::min(countdown, Countdown - 1), 0);
    case TakesCandy:
        return TakeCandy(from, message.argument);
    default:
        return;
    }
}

void Festivals::BuyFireworks(Guest &guest, int which) {
    constexpr int Price = 10000, Shows = 10, BeginNow = -420, Bought = -1337;
    const auto begun = fireworks.find(which);
    // Spend comes last in the chain because it takes the money: nothing is paid when an earlier
    // test refuses, such as for a show that still runs.
    if (!guest.Lives() || which >= Shows || server.purse->Money(guest) < Price ||
        (begun != fireworks.end() && Time::Precise() - begun->second < Show) || !server.purse->Spend(guest, Price))
        return;
    fireworks[which] = Time::Precise();
    server.Command(guest, server_command::Fireworks, which, Bought);
    server.CommandAll(server_command::Fireworks, which, BeginNow, guest.Number());
}

// Candies

void Festivals::HideCandy() {
    constexpr int MostNumber = 249;
    const int before = candy.place;
    // Starts at 1, as 0 means that no candy is out.
    candy.number = luck.Inclusive(1, MostNumber);
    // Draws again until the place differs from the last one. The type is not drawn here but in
    // TakeCandy, because the countdown announces it beforehand.
    while (candy.place == before)
        candy.place = luck.Below(Places);
}

void Festivals::TellCandy(const Guest *to) const {
    CandySpawnMessage message;
    message.candy = candy.number;
    message.type = candy.type;
    message.place = candy.place;
    message.reward = Reward;
    // With a receiver only he is told, whether he hunts or not; without one, all hunters are.
    for (const Guest &guest : server.guests)
        if (to ? &guest == to : Hunts(guest)) server.Send(guest, message);
}

void Festivals::TakeCandy(Guest &guest, int number) {
    constexpr float Pause = 3, ReaperRests = 20;
    // The first to take it sets the number to 0, so a second claim for the same candy is refused.
    if (candy.number == 0 || number != candy.number || !Hunts(guest)) return;
    const int hunters = Hunters();
    for (const Guest &other : server.guests)
        if (Hunts(other)) server.Command(other, server_command::CandyReward, 0, &other == &guest ? hunters : 0);
    // The finder earns for all who hunt, himself included: 3000 with three hunters. The others are
    // told 0.
    server.purse->Earn(guest, 0, hunters * Reward);
    candy.number = 0;
    candy.type = luck.Below(Types);
    countdown = Countdown;
    // The first step comes after 3 seconds and shows 5, the next ones follow a second apart, and
    // the new candy is out after about 8 seconds.
    nextStep = Time::Precise() + Pause;
    reaper.out = false;
    reaper.returns = Time::Precise() + ReaperRests;
}

void Festivals::OnFrame() {
    if (!server.records->festivals.halloween) return;
    if (countdown > 0 && Time::Precise() >= nextStep) {
        nextStep = Time::Precise() + 1;
        const bool first = countdown == Countdown;
        countdown--;
        for (const Guest &guest : server.guests) {
            // The last step sends no number, since the new candy itself is told right after the
            // loop.
            if (!Hunts(guest) || countdown == 0) continue;
            if (first) server.Command(guest, server_command::CandyRespawn, candy.type, 0);
            server.Command(guest, server_command::CandyCountdown, countdown, 0);
        }
        if (countdown == 0) {
            HideCandy();
            TellCandy();
        }
    }
    MoveReaper();
}

// The reaper

void Festivals::HitReaper(Guest &by, float damage) {
    constexpr float Least = 10, Most = 30; // seconds
    if (!reaper.out || !Hunts(by)) return;
    // Hits add up over all hunters until he appears again with full health.
    reaper.health -= damage;
    if (reaper.health > 0) return;
    reaper.out = false;
    reaper.returns = Time::Precise() + luck.Real(Least, Most);
}

/// Glides to whoever is nearest, through walls, too.
void Festivals::MoveReaper() {
    constexpr float Every = 0.125f, Speed = 3, Reach = 2.2f, BlowEvery = 2, Health = 100, Damage = 50, ComesAfter = 5,
                    Away = 10;
    constexpr int Updates = 250;
    const double now = Time::Precise();
    const auto passed = static_cast<float>(now - reaper.lastTold);
    // Leaving early keeps lastTold, so the time adds up until a step is due.
    if (passed < Every) return;
    reaper.lastTold = now;
    Guest *nearest = nullptr;
    for (Guest &guest : server.guests)
        if (Hunts(guest) && (!nearest || SquaredDistance(guest.place.position, reaper.place) <
                                             SquaredDistance(nearest->place.position, reaper.place)))
            nearest = &guest;
    // Without hunters he vanishes, and 0 marks that no return is planned. The next hunter then has
    // 5 seconds before he comes, whatever wait was left.
    if (!nearest) {
        reaper.out = false;
        reaper.returns = 0;
        return;
    }
    if (reaper.returns == 0) reaper.returns = now + ComesAfter;
    const bool appears = !reaper.out && now >= reaper.returns;
    if (appears) {
        const Vec2 side = luck.InCircle();
        reaper.out = true;
        reaper.health = Health;
        reaper.place = nearest->place.position + Vec3(side.x, 0, side.y) * Away;
    }
    GrimReaperUpdateMsg message;
    if (reaper.out) {
        const Vec3 way = nearest->place.position - reaper.place;
        const float distance = Length(way);
        // Keeps the division below from a distance of almost nothing, where there is no direction
        // to face either.
        if (distance > 0.01f) {
            reaper.heading = YawOf(LookRotation(Flat(way)));
            // A step of 0.125 seconds covers 0.375 metres. The share of the way is at most 1, so
            // he does not overshoot, and after a long halt he moves 3 metres at most.
            reaper.place += way * std::min(Speed * std::min(passed, 1.0f) / distance, 1.0f);
        }
        if (distance < Reach && now - reaper.lastBlow >= BlowEvery) {
            reaper.lastBlow = now;
            message.attack = luck.Inclusive(1, 2);
            // Has to come before the hit is filled in, which carries the health and armour left
            // after the blow.
            server.fights->Hurt(*nearest, ShootingInfoMessage::Reaper, 0, Damage);
            message.hasHit = true;
            message.hitTime = server.clock;
            message.hit = {nearest->Number(), static_cast<int>(std::ceil(nearest->health)),
                static_cast<int>(std::ceil(nearest->armour))};
        }
    }
    reaper.update = (reaper.update + 1) % Updates;
    message.active = reaper.out;
    message.position = reaper.place;
    message.heading = reaper.heading;
    message.update = reaper.update;
    // Goes out while he is away, too, as that is how the games learn that he is no longer active.
    for (const Guest &guest : server.guests)
        if (guest.house == Mansion && guest.IsSpawned()) server.Send(guest, message, message.hasHit ? 0 : 1);
}

}
