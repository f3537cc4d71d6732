/*
 * Plays the missions in which cops defend a business, won as well as lost. DefencePlay goes
 * through the steps and reports its moments to a callback, which here takes pictures. The ways to
 * lose stand in a table: an entry knows how to spoil the mission and which words the player should
 * read then. LoseAll takes a new call for each loss, brings it about, waits for the end and
 * compares the words, and ExpectOver makes sure that nothing is left over before the next call.
 */
#include "content/city/city.h"
#include "content/tour/defences.h"
#include "content/tour/road.h"
#include "content/tour/robberies.h"

#include "core/businesses.h"
#include "engine/ui.h"
#include "heists/business_defence.h"
#include "heists/business_robbery.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "traffic/traffic_manager.h"
#include "ui/objectives_ui.h"

#include <stdexcept>

namespace content {

using namespace game;

namespace {

/// From the map to the win screen.
void DefendBank(Tour &tour) {
    BeginAnew(tour, "Cops");
    DefencePlay(tour, business::CentralBank, [&](const std::string &name, const std::string &seen) {
        tour.Picture("defence-" + name, seen);
    }).Defend();
}

/// The others, too.
void DefendAll(Tour &tour) {
    for (int business = 0; business < business::Count; ++business) {
        // The bank has its own station with all its pictures, and stations are left out here as in
        // LoseAll.
        if (business == business::CentralBank || business::IsStation(business)) continue;
        BeginAnew(tour, "Cops");
        DefencePlay(tour, business, [&](const std::string &name, const std::string &seen) {
            // Two moments are enough for each of these. The number keeps the names apart: business
            // 3 gives "defence-3won".
            if (name == "fight" || name == "won") tour.Picture("defence-" + std::to_string(business) + name, seen);
        }).Defend();
    }
}

void Kill() { GameManager::Instance->playerCharacterInfo->health->TakeDamage(1000, Zero, nullptr, true); }

void BeThere(Tour &tour, const DefencePlay &play, Vec3 place) {
    GameManager::Instance->TeleportPlayer(place, false);
    // Being moved there is not enough: the mission itself has to notice him, since losing on the
    // way and losing after the arrival are different cases.
    tour.WaitUntil("the arrival", 5, [&] { return play.mission.playerArrived; });
    tour.Wait(3);
}

struct Loss {
    const char *name, *seen, *said;
    // A plain function pointer, which a lambda without captures turns into. That lets the table be
    // constexpr, and it is why everything a loss needs comes in as an argument.
    void (*lose)(Tour &, const DefencePlay &, const city::DoorPlace &);
};
// The first entry does nothing at all: he loses because time runs out.
constexpr Loss losses[]{
    {"late", "a minute was not enough", "The robbers have escaped!",
        [](Tour &, const DefencePlay &, const city::DoorPlace &) {}},
    {"on-the-way", "killed on the way", "You were killed and the robbers escaped!",
        [](Tour &tour, const DefencePlay &, const city::DoorPlace &) {
            tour.Wait(3);
            Kill();
        }},
    {"inside", "killed inside", "You were killed and the robbers escaped!",
        [](Tour &tour, const DefencePlay &play, const city::DoorPlace &door) {
            BeThere(tour, play, door.inside.position);
            Kill();
        }},
    {"left", "too far away", nullptr, // each business has its own words
        [](Tour &tour, const DefencePlay &play, const city::DoorPlace &door) {
            BeThere(tour, play, door.outside.position);
            // He has to have arrived first, and is then put 200 m away from where the mission
            // would have him.
            GameManager::Instance->TeleportPlayer(play.mission.places.playerSpawn.position + Vec3(0, 0, 200), false);
        }},
};

const char *Escaped(int business) {
    return business == business::JewelryStore || business == business::WatchShop ? "The robbers escaped!"
                                                                                 : "The robbers have escaped!";
}

/// All is as if nobody had ever been called.
void ExpectOver(const BusinessDefence &mission, int police) {
    // These are the conditions for another call: the mission idle and available, no robbers or
    // cars of its own, and as many patrols allowed as before.
    if (mission.heistStep != BusinessDefence::Idle || !mission.heistAvailable)
        throw std::runtime_error("it can't be defended again");
    if (!mission.robbers.empty() || mission.policeCar || mission.robbersCar)
        throw std::runtime_error("somebody is still there");
    if (TrafficManager::Instance->MostPoliceCars() != police) throw std::runtime_error("there are other patrols");
}

/// Each by going away, for which it has its own words. One in every way; in the end he changes sides and robs it
/// himself.
void LoseAll(Tour &tour) {
    for (int business = 0; business < business::Count; ++business) {
        if (business::IsStation(business)) continue;
        BeginAnew(tour, "Cops");
        DefencePlay play(tour, business);
        const BusinessDefence &mission = play.mission;
        // Taken before the first call, so that a mission which changes the number of patrols and
        // does not put it back is noticed after any of the losses.
        const int police = TrafficManager::Instance->MostPoliceCars();
        for (const Loss &loss : losses) {
            // The watch shop goes through the whole table. Elsewhere an entry with fixed words is
            // skipped, which leaves "left", whose words depend on the business.
            if (business != business::WatchShop && loss.said) continue;
            play.TakeCall();
            loss.lose(tour, play, FrontDoor(business));
            // The limit has to outlast the minute that the mission gives him, as "late" just waits
            // for it to pass.
            tour.WaitUntil("the end", 80, [&] { return !mission.heistRunning; });
            tour.Wait(1);
            const std::string &said = ObjectivesUI::Instance->notificationInfo->Text();
            if (said != (loss.said ? loss.said : Escaped(business)))
                throw std::runtime_error(fmt::format("business {}, {}: he reads \"{}\"", business, loss.name, said));
            if (business == business::WatchShop) tour.Picture(std::string("defence-") + loss.name, loss.seen);
            tour.Wait(8);
            ExpectOver(mission, police);
        }
        if (business != business::WatchShop) continue;
        play.TakeCall();
        // He changes sides in the middle of a running mission, after the arrival, when there is
        // the most to clear away.
        BeThere(tour, play, FrontDoor(business).outside.position);
        tour.Tap("Small map");
        tour.Tap("Change team");
        tour.Wait(0.3f);
        tour.Tap("Confirm");
        tour.WaitUntil("the life of a robber", 60,
            [] { return player::Team() == Team::Robbers && GameManager::Instance->playerReady(); });
        if (mission.heistRunning || !mission.robbers.empty()) throw std::runtime_error("his mission goes on");
        // The same business has to be open to a robbery at once, so he goes there and in as a
        // robber.
        RobberyPlay robbery(tour, business);
        robbery.GoThere();
        robbery.GoIn();
    }
}

const Tour::Station bankStation{620, "defence-bank", DefendBank};
const Tour::Station allStation{621, "defend-all", DefendAll};
const Tour::Station lostStation{622, "defences-lost", LoseAll};

}

}
