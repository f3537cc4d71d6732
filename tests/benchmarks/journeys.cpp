/*
 * Takes the player through the city by car and on foot, using the same controls as a person would.
 * Both journeys are loops that look afresh at how things stand: whether he lives, whether he
 * rides, how far he has come. So a lost car or a failed attempt only leads to another round. Death
 * and running out of time end them with an exception.
 */
#include "benchmarks/journeys.h"

#include "benchmarks/benchmark.h"
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "content/tour/driver.h"
#include "core/layers.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

using namespace content;
using namespace game;

// One tour serves all journeys; it is made at the first call and lives until the program ends.
Tour &Fingers() {
    static Tour tour("");
    return tour;
}

namespace {

/// Metres to the nearest dot of the police on the small map, up to what it shows.
float FarFromPolice(Vec3 place) {
    // With no police on the map the answer is 150, which therefore means "that far or further".
    float far = 150;
    for (const PlayerIconEntry &dot : MapUIManager::Instance->playerIcons)
        if (dot.ownerId != 0 && dot.status == 0) far = std::min(far, Distance(Flat(dot.position), Flat(place)));
    return far;
}

/// Behind the next house, where nobody sees him who drives by.
std::optional<Vec3> Hideout() {
    constexpr float Patrols = 70, Nearest = 6, Farthest = 50, Eyes = 1; // metres
    const Vec3 here = player::Place();
    std::vector<Vec3> watchers;
    // Points along the roads within 70 m, at the height of eyes, stand for whoever may drive by.
    for (const city::RoadSegment &road : city::TheCity().roads)
        for (float along = 0; along <= 1; along += 0.1f)
            if (const Vec3 point = Lerp(road.ends[0], road.ends[1], along); Distance(point, here) < Patrols)
                watchers.push_back(point + Up * Eyes);
    // Rings from 6 to 46 m, 18 directions in each, the nearest first, so he takes the shortest way
    // that will do.
    for (float far = Nearest; far < Farthest; far += 4)
        for (float turn = 0; turn < 360; turn += 20) {
            const NavPoint place = Navigation::Nearest(here + FromAngles(0, turn, 0) * Forward * far, 2);
            const auto sees = [&](Vec3 eyes) {
                return !Physics::Line(eyes, place.position + Up * Eyes, Bits(layer::Default, layer::Buildings));
            };
            if (place && std::none_of(watchers.begin(), watchers.end(), sees)) return place.position;
        }
    return {};
}

/// On foot, until the police give up or see him.
void Hide(Errand &robber, Driver &driver) {
    const auto unseen = [] { return Singleplayer::Instance->escapeProgress > 0; };
    driver.Stop();
    if (Fingers().Shows("Leave vehicle")) Fingers().Tap("Leave vehicle");
    Fingers().Wait(1);
    if (const std::optional<Vec3> place = Hideout()) {
        // Ends the walk as soon as he is seen. It refers to a local of this function, so it has to
        // be cleared before Hide returns; if the walk throws, Flee clears it.
        robber.spared = [&] { return !unseen(); };
        robber.WalkTo(*place, 1, 20);
        robber.spared = nullptr;
    }
    // Ends in both cases, when the police give up and when they see him again; Flee then looks
    // which it was.
    while (unseen())
        robber.Wait(0.2f);
}

}

void Flee(Errand &robber) {
    constexpr float Alone = 90;    // metres to the next policeman
    constexpr float Longest = 300; // seconds
    robber.armed = false;
    robber.runs = true;
    Driver driver(Fingers());
    const Singleplayer &police = *Singleplayer::Instance;
    driver.fastest = 28;
    // Distance from the police counts three times: 100 m from the centre of the search and 40 m
    // from the nearest policeman make 100 + 120 = 220.
    driver.wish = [&](Vec3 place) { return Distance(place, police.wantedAreaCenter) + 3 * FarFromPolice(place); };
    for (const float begin = Time::Now(); police.wantedLevel > 0;) {
        // Death and the time limit are checked outside the `try`, or the `catch` below would take
        // them for a passing setback.
        if (!player::Lives()) throw Killed();
        if (Time::Now() - begin > Longest) throw std::runtime_error("never got rid of the police");
        try {
            if (robber.skill.careful && police.escapeProgress > 0 && FarFromPolice(player::Place()) > Alone) {
                Hide(robber, driver);
            } else if (player::Rides()) {
                driver.GoOn();
            } else {
                driver.LetGo();
                if (!driver.GetIn(robber)) robber.Wait(1);
            }
        } catch (const std::runtime_error &) { // the car has driven away, or he is free by now
            robber.spared = nullptr;
            robber.Wait(0.5f);
        }
    }
}

void DriveTo(Errand &walker, Vec3 goal, float until, const std::function<void()> &boarded) {
    constexpr float Near = 15, Walkable = 120, Block = 60, Stuck = 15; // metres; the last in seconds
    const auto walkOn = [&] {
        const Vec3 from = player::Place();
        // After 60 m on foot he breaks off, so that the loop can look for a car again.
        walker.spared = [from] { return Distance(player::Place(), from) > Block; };
        walker.WalkTo(goal);
        walker.spared = nullptr;
    };
    Driver driver(Fingers());
    driver.fastest = 14;
    const auto getOut = [&] {
        driver.Stop();
        if (player::Rides()) Fingers().Tap("Leave vehicle");
        Fingers().Wait(1);
    };
    const Vec3 stop = driver.HeadFor(goal);
    Vec3 before = player::Place();
    for (float looked = Time::Now(); Distance(player::Place(), stop) > Near;) {
        if (!player::Lives()) throw Killed();
        if (SinceStart() > until) throw std::runtime_error("he does not find the way");
        if (player::Rides()) {
            driver.GoOn();
            if (Time::Now() - looked < Stuck) continue;
            looked = Time::Now();
            // `exchange` hands out the old place and stores the new one. The 15 serves as metres
            // here: 12 m in the last 15 seconds count as stuck, 20 m do not.
            if (Distance(std::exchange(before, player::Place()), player::Place()) > Stuck) continue;
            getOut();
            walkOn();
        } else {
            // On foot and this near he is done; the caller walks the rest.
            if (Distance(player::Place(), goal) < Walkable) return;
            driver.LetGo();
            if (!driver.GetIn(walker))
                walkOn();
            else if (boarded)
                boarded();
            // Place and time start anew, so that the search for a car does not count as being
            // stuck.
            before = player::Place();
            looked = Time::Now();
        }
    }
    getOut();
}
