/*
 * Plays the game on foot, by car, by helicopter or inside a business, and counts what looks wrong
 * with the people and cars around the player. Each benchmark gives ReportGames a function that
 * sets the player down and plays one game. Most of them play inside Watched, which adds a Faults
 * component; this looks at everybody about four times a second while the play goes on, and its
 * counts go into the Outcome. The siege watches for no such faults but compares the traffic of its
 * first and last minutes.
 */
#include "benchmarks/benchmark.h"
#include "benchmarks/journeys.h"
#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/ai_character_movement.h"
#include "characters/custom_agent.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "content/tour/driver.h"
#include "content/tour/road.h"
#include "content/tour/robberies.h"
#include "core/businesses.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/vehicles.h"
#include "core/weapons.h"
#include "core/world_numbers.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_traffic_driving.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <map>
#include <stdexcept>

using namespace content;
using namespace game;

/// What a player would call stupid, counted: people who run on the spot, stand in walls, turn to and fro or drown,
/// mates left behind, cars that stand for ever, circle, or push parked ones. A single game (--seed 7) tells where.
namespace {

/// For how long something stays within a few metres.
struct Stay {
    // The middle of the circle in which the stay is measured. It is not the latest position: slow
    // drifting counts as staying until it leaves the circle.
    Vec3 place = Zero;
    float seconds = 0;
    bool told = false;

    // Gives true once in each stay. Whoever is farther than metres from the place starts a new
    // stay there, with the time at zero and told cleared, and the present look already counts
    // towards it. With most = 5 and looks 0.25 s apart, the twentieth look reaches 5 and is not
    // yet enough; the 21st gives true, and later ones give false until the stay starts anew.
    bool Exceeds(Vec3 now, float metres, float most, float passed) {
        if (Distance(place, now) > metres) *this = {now};
        seconds += passed;
        return seconds > most && !std::exchange(told, true);
    }
};

class Faults : public Component {
public:
    std::map<std::string, int> counts;

    void Note(const std::string &what, Vec3 at) {
        // Faults are summed by their text, so two people who do the same thing share one count,
        // and a changed wording makes a new one.
        ++counts[what];
        fmt::print("{:4.0f} s: {} at {:.1f}, {:.1f}, {:.1f}, {:.0f} m from the player\n", SinceStart(), what, at.x,
            at.y, at.z, Distance(at, player::Place()));
    }

private:
    // What is remembered of one person or car between two looks. Both kinds use stands and around;
    // inWall, behind, yaw, turned and drowns serve people only, and parked, before and driven
    // serve cars only.
    struct Track {
        Stay stands, inWall, around, behind, parked;
        Vec3 before = Zero;
        float yaw = 0, turned = 0, driven = 0;
        bool drowns = false;
    };

    // Adds up frame times until at least a quarter of a second has gone by. The sum, not the
    // constant, is what both LookAt methods add to the stays, so it may be cleared only after
    // everybody has been looked at.
    void OnFrame() override {
        constexpr float Pause = 0.25f; // seconds
        passed += Time::Delta();
        if (passed < Pause) return;
        // While the player is not ready no stay may go on growing, so everything remembered is
        // dropped at each look.
        if (!GameManager::Instance->playerReady()) tracks.clear();
        const ActorsManager &actors = *ActorsManager::Instance;
        // The dead and the stunned are left out: they have a reason to lie still, and their stays
        // do not grow meanwhile.
        for (const auto *list : {&actors.activePeds, &actors.activeActors})
            for (const Ref<AICharacter> &one : *list)
                if (one && one->characterInfo->IsAlive() && !one->IsStunned()) LookAt(*one);
        for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
            if (entry->vehicleInfo && entry->vehicleInfo->carController) LookAt(*entry->vehicleInfo);
        passed = 0;
    }

    void LookAt(const AICharacter &one) {
        Track &track = tracks[&one];
        const Vec3 place = one.Position();
        const bool walks = one.characterInfo->animations->CurrentMovement() != MovementState::Idle;
        // An empty stay has its place at the origin, so the next Exceeds normally finds the person
        // far from it and begins again where he is.
        if (!walks) track.stands = {};
        if (track.stands.Exceeds(place, 0.5f, 5, passed)) Note("somebody runs on the spot", place);

        constexpr float Chest = 1.1f, Heart = 0.08f; // metres
        // Time in a wall runs only while a ball of 8 cm at chest height touches something in these
        // layers; one look without a touch ends the stay.
        if (Physics::InSphere(place + Up * Chest, Heart, Bits(layer::Default, layer::InteriorCollider)).empty())
            track.inWall = {};
        if (track.inWall.Exceeds(place, 1, 2, passed)) Note("somebody stands in a wall", place);

        const float yaw = YawOf(one.Rotation());
        // This must come before Exceeds, which moves the place: the same 2 m decide both, so the
        // angle is cleared in the very look that starts a new stay.
        if (Distance(track.around.place, place) > 2) track.turned = 0;
        track.turned += std::abs(DeltaAngle(std::exchange(track.yaw, yaw), yaw));
        // After more than 8 s within 2 m the sum of all turning, to either side, is judged. Above
        // 1100 degrees, a little over three full turns, it is a fault. Both values then start
        // again, so somebody who goes on turning is counted anew for each such period.
        if (track.around.Exceeds(place, 2, 8, passed)) {
            if (track.turned > 1100) Note("somebody turns to and fro", place);
            track.around = {};
            track.turned = 0;
        }
        // Only a height between -9 and the drowning limit counts, and only outside interiors. The
        // flag stays set, so one person is noted once for as long as his track lives.
        const bool sinks = place.y < drowning::OnFoot && !one.characterInfo->InInterior() && place.y > -9;
        if (sinks && !std::exchange(track.drowns, true)) Note("somebody drowns", place);

        const AIAggressive *fighter = one.aiAggressive.Get();
        constexpr float Behind = 40; // metres
        // Each of these excuses a mate: he is none, the player rides, he has a target, he was told
        // something other than to follow, or he is within 40 m. Time runs only when none of them
        // holds.
        if (!fighter || !fighter->IsTeammate() || player::Rides() || fighter->HaveTarget() ||
            fighter->realObjective() != AggressiveObjective::FollowTarget || Distance(place, player::Place()) < Behind)
            track.behind = {};
        if (track.behind.Exceeds(place, 5, 20, passed)) Note("a mate is left behind", place);
    }

    void LookAt(const VehicleInfo &car) {
        constexpr float Elsewhere = 15; // metres in a moment
        Track &track = tracks[&car];
        const Vec3 place = car.Position();
        const float way = Distance(std::exchange(track.before, place), place);
        // A car that was switched off, or is more than 15 m from where it was at the last look,
        // was put there and did not drive. All its stays are dropped, but the new place is kept so
        // that the next way is measured from it.
        if (!car.Object().IsActiveInTree() || way > Elsewhere) track = {.before = place};
        const bool driven = car.carAI && car.carAI->IsEnabled();
        if (!driven) track.stands = track.around = {};
        if (track.stands.Exceeds(place, 1.5f, 60, passed)) Note("a driver waits for ever", place);
        track.driven += way;
        // More than 30 s within 15 m, with over 90 m driven in that time, means round and round. A
        // car in a queue stays as long but drives far less.
        if (track.around.Exceeds(place, 15, 30, passed)) {
            if (track.driven > 90) Note("a car circles", place);
            track.around = {};
        }
        // A stay that has only this look behind it, or was just cleared, starts with no way
        // driven. This also takes away the leap that was added above when a car was put elsewhere.
        if (track.around.seconds <= passed) track.driven = 0;

        constexpr float Settles = 2, Hand = 0.1f; // seconds, metres
        if (car.EngineStarted() || car.GetDriver()) track.parked = {};
        // For the first two seconds the place follows the car, so that settling on its wheels is
        // not taken for a push. From then on it is fixed, and a shift of more than 10 cm is told
        // once, until an engine start or a driver clears the stay.
        if (track.parked.seconds < Settles) track.parked.place = place;
        track.parked.seconds += passed;
        if (Distance(track.parked.place, place) > Hand && !std::exchange(track.parked.told, true))
            Note("a parked car is pushed", place);
    }

    // The key is the address of the character or of the vehicle info, which lets one map serve
    // both kinds.
    std::map<const void *, Track> tracks;
    float passed = 0; // seconds since the last look
};

/// Whatever ends a way is no fault of the city's.
Outcome Watched(const std::function<void()> &play) {
    Faults &faults = GameManager::Instance->Object().Add<Faults>();
    const float begin = Time::Now();
    try {
        play();
    } catch (const std::runtime_error &error) {
        // A runtime error ends the play but not the report: the time and the faults up to that
        // moment are still returned. Other kinds of exception pass through.
        fmt::print("{:4.0f} s: {}\n", SinceStart(), error.what());
    }
    return {.seconds = Time::Now() - begin, .faults = faults.counts};
}

// How long Walk, Drive and Fly go on. They ask only between two rounds, so a game may last longer
// by the round it is in.
constexpr float Minutes = 4 * 60; // seconds

// Raises the wanted level when it has fallen below stars but never lowers a higher one. Health and
// armour are filled at each call, so the player outlasts many hits; the callers repeat it every
// round.
void StayWanted(int stars) {
    if (player::Lives() && player::WantedLevel() < stars) Singleplayer::Instance->SetWantedLevel(stars);
    GameManager::Instance->SetPlayerHealth(1000, 1000);
}

void Walk(int stars) {
    constexpr float Nearest = 30, Farthest = 180; // metres
    Errand walker(Fingers());
    if (stars > 0) walker.Arm(weapon::MicroSmg);
    walker.runs = true;
    for (const float begin = Time::Now(); Time::Now() - begin < Minutes;) {
        StayWanted(stars);
        const Vec3 goal = Random::Shared().Pick(city::TheCity().crewSpots).position;
        const float far = Distance(goal, player::Place());
        // Goals nearer than 30 m or farther than 180 m are not walked to; another one is drawn.
        if (far < Nearest || far > Farthest) continue;
        try {
            walker.WalkTo(goal - Up, 2, 40);
        } catch (const std::runtime_error &) { // somebody blocks the way
        }
        walker.Wait(12);
    }
}

void Drive(int stars) {
    constexpr float Stuck = 25; // seconds
    Driver driver(Fingers());
    for (const float begin = Time::Now(); Time::Now() - begin < Minutes;) {
        StayWanted(stars);
        // Whoever has stood for more than 25 s is taken out of his car, and the next condition
        // gives him a new one in the nearest street within the same round. A jam thus costs a car
        // and not the game.
        if (player::Rides() && driver.stood > Stuck) PlayerController::Instance->RemoveFromVehicle(true);
        if (!player::Rides()) {
            const Stretch street = StretchNear(player::Place());
            const int model = player::IsCop() ? vehicle::PoliceSaloon : vehicle::Saloon;
            VehicleInfo *car = VehicleStreamer::Instance->SpawnVehicle(
                model, street.At(0, 2.5f), street.Heading(), false, true, false);
            Fingers().Wait(0.5f);
            PlayerController::Instance->PutPlayerInVehicle(&car->Object(), 0);
            // The time stood belongs to the old car. If it were kept, the next round could take
            // him out of the new one at once.
            driver.stood = 0;
            Fingers().Wait(1);
        }
        player::Car()->fuel = 100;
        driver.GoOn();
    }
}

void Fly(int stars) {
    // Once he sits in a helicopter, Rides() makes the loop pass over all others. If there is none,
    // the flight below ends before its first round.
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
        if (!player::Rides() && entry->vehicleInfo && entry->vehicleInfo->helicopter())
            TakeWheel(Fingers(), *entry->vehicleInfo);
    Fingers().Hold("Ascend", 5);
    for (const float begin = Time::Now(); Time::Now() - begin < Minutes && player::Rides();) {
        StayWanted(stars);
        Fingers().Hold("Helicopter stick", 1.5f, {Random::Shared().Real(-0.5f, 0.5f), 0.9f});
        Fingers().Wait(10);
    }
}

void ReportMinutes(int team, int stars, void (*live)(int stars), float rate = 30) {
    ReportGames("no faults", team, [=] {
        // The rate sets the length of a game frame: 30 gives about 33 ms and 144 about 7 ms.
        Tour::frame = 1 / rate;
        const auto &spots = team == 1 ? city::TheCity().copSpawns : city::TheCity().robberSpawns;
        const city::Spot spot = Random::Shared().Pick(spots);
        Appear(Fingers(), spot.position, {0, spot.yaw, 0});
        return Watched([=] { live(stars); });
    });
}

}

/// Twelve in each business take --games 120.
BENCHMARK("streets: he stays in a business, with the police outside") {
    ReportGames("no faults", 0, [] {
        constexpr float Stays = 150; // seconds
        // Seeds that follow one another go through the businesses in turn, so a run of many games
        // spreads evenly over them.
        const int business = Seed() % business::Count;
        RobberyPlay play(Fingers(), business);
        play.GoThere();
        // The way there is not watched; faults count from the moment he goes in.
        Outcome end = Watched([&] {
            play.GoIn();
            play.robber.Wait(Stays);
        });
        end.where = city::TheCity().openBuildings.at(static_cast<std::size_t>(business)).name;
        return end;
    });
}
BENCHMARK("streets: a siege of 25 minutes, three stars") {
    ReportGames("no faults", 0, [] {
        constexpr int Siege = 25 * 60, Part = 5 * 60; // seconds
        const city::Spot spot = Random::Shared().Pick(city::TheCity().crewSpots);
        Appear(Fingers(), spot.position, {0, spot.yaw, 0});
        Errand robber(Fingers());
        robber.Arm(weapon::MicroSmg);
        int atFirst = 0, atLast = 0; // cars that drive or wait at lights, in each second
        for (int second = 0; second < Siege; ++second) {
            StayWanted(3);
            // One round of ammunition for each second keeps the weapon from running dry in a long
            // siege.
            PlayerData::Instance->AdjustWeaponAmmo(weapon::MicroSmg, 1);
            robber.Wait(1);
            int traffic = 0;
            for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
                if (const auto *driver = entry->vehicleInfo ? entry->vehicleInfo->Get<CarAITrafficDriving>() : nullptr)
                    traffic += driver->IsActiveAndEnabled();
            // Each sum covers 300 seconds: the first from 0 to 299, the last from 1200 to 1499.
            // With ten cars on average at first, atFirst is 3000, and the streets have died out if
            // atLast is below 1500, which is fewer than five on average.
            if (second < Part) atFirst += traffic;
            if (second >= Siege - Part) atLast += traffic;
        }
        return Outcome{Siege, atLast < atFirst / 2 ? "the streets have died out" : ""};
    });
}
BENCHMARK("streets: on foot, one star") { ReportMinutes(0, 1, Walk); }
BENCHMARK("streets: on foot, three stars, 144 frames") { ReportMinutes(0, 3, Walk, 144); }
BENCHMARK("streets: by car, two stars") { ReportMinutes(0, 2, Drive); }
BENCHMARK("streets: by helicopter, two stars") { ReportMinutes(0, 2, Fly); }
BENCHMARK("streets: a cop on foot") { ReportMinutes(1, 0, Walk); }
BENCHMARK("streets: a cop by car, 144 frames") { ReportMinutes(1, 0, Drive, 144); }
