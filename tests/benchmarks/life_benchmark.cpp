/*
 * Plays the game for an hour without a restart and counts what goes wrong in its world. Life draws
 * deeds at random; around each one it gathers the crew, brings the player back to a quiet street
 * and compares the surroundings with those of the beginning. Witness runs beside it as a
 * component, keeps him alive and watches money and mates between the deeds as well. A deed that
 * fails is only told; faults are what Witness notes, and they make up the outcome.
 */
#include "benchmarks/benchmark.h"
#include "benchmarks/journeys.h"
#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "content/tour/burglary.h"
#include "content/tour/defences.h"
#include "content/tour/driver.h"
#include "content/tour/road.h"
#include "content/tour/robberies.h"
#include "core/businesses.h"
#include "core/layers.h"
#include "core/vehicles.h"
#include "core/world_numbers.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "engine/ui_frame.h"
#include "heists/business_defence.h"
#include "heists/business_robbery.h"
#include "heists/heists_manager.h"
#include "houses/door.h"
#include "houses/house_heists.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/car_ai_traffic_driving.h"
#include "ui/win_screen_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>
#include <set>
#include <stdexcept>

using namespace content;
using namespace game;

/// Tests and the tour play one thing, then end. Here somebody lives on for an hour without a new game, deed after deed,
/// and after each one the world has to be as whole as in its first minute. Nobody can kill him for good; what he does
/// clumsily is part of the story (--seed 7), but no fault of the game's.
namespace {

constexpr float Hour = 3600; // seconds

SinglePlayerCharacters &Crew() { return *SinglePlayerCharacters::Instance; }
Player3RDCharacter &Current() { return *PlayerController::Instance->current3RDCharacter; }

// Whoever is not played at the moment. The list goes out of date when control passes to another,
// so it is fetched anew for each use.
std::vector<Player3RDCharacter *> Mates() {
    std::vector<Player3RDCharacter *> mates;
    for (const Ref<Player3RDCharacter> &member : Crew().playerCharacters)
        if (member != &Current()) mates.push_back(member.Get());
    return mates;
}

// Both have to hold: the objective alone says nothing while another mind is in charge of him.
bool Follows(const Player3RDCharacter &mate) {
    const AIAggressive &mind = *mate.characterAI->aiAggressive;
    return mate.characterAI->GetActiveAI() == ActiveAIType::Aggressive &&
           mind.realObjective() == AggressiveObjective::FollowTarget;
}

float Far(const Player3RDCharacter &mate) { return Distance(mate.Position(), player::Place()); }

/// Keeps him alive and notices at once what nobody may ever see.
class Witness : public Component {
public:
    // While this is set his health is not renewed, so that a deed can let him die.
    bool mayFall = false;
    std::map<std::string, int> faults;

    // Faults are counted by `what`, so numbers and places belong in `where`; otherwise each
    // occurrence would become a fault of its own.
    void Note(const std::string &what, const std::string &where = {}) {
        ++faults[what];
        Tell("FAULT: " + what + (where.empty() ? "" : " (" + where + ")"));
    }
    static void Tell(const std::string &what) {
        const Vec3 place = player::Place();
        fmt::print("{:4.0f} s at {:.0f}, {:.0f}{}{}: {}\n", SinceStart(), place.x, place.z,
            player::Inside() ? " inside" : "", player::Rides() ? " driving" : "", what);
    }

private:
    void OnFrame() override {
        // Without a player there is nothing to compare. Loot goes to 0, so that the first frame
        // afterwards does not miss a payment.
        if (!GameManager::Instance->playerReady()) {
            loot = 0;
            return;
        }
        if (player::Lives() && !mayFall) GameManager::Instance->SetPlayerHealth(1000, 1000);
        // Every frame, unlike the mates below, because it compares with the frame before.
        CheckPurse();
        constexpr float Pause = 1; // second
        if (Time::Now() < next) return;
        next = Time::Now() + Pause;
        for (const Player3RDCharacter *mate : Mates())
            LookAt(*mate);
    }

    /// What he carried when the police gave up is his.
    void CheckPurse() {
        const int carries = Crew().LootOfPlayer(), has = player::Money();
        // Loot that vanishes because he died or another is played now is no missing payment.
        const bool same = who == &Current() && player::Lives();
        // With 300 in the bag and 1,000 in money, an empty bag has to come with exactly 1,300 in
        // the same frame.
        if (same && loot > 0 && carries == 0 && has != money + loot)
            Note("he is not paid what he carried", fmt::format("{} of {}", has - money, loot));
        loot = carries;
        money = has;
        who = &Current();
    }

    void LookAt(const Player3RDCharacter &mate) {
        constexpr float Deep = 1, Away = 250; // metres
        // A mate is looked at once a second, so a state has to last about four seconds to count; a
        // short slip through the ground does not.
        constexpr int Soon = 4;               // looks
        const CharacterInfo &one = *mate.characterInfo;
        const Vec3 place = mate.Position();
        const bool walks = mate.IsActiveAndEnabled() && !one.InVehicle() && !one.InInterior();
        const bool sinks = walks && place.y < city::TheCity().HeightAt(city::FromAbove(place)) - Deep;
        // The count returns to 0 as soon as all is well. Comparing with `==` notes a lasting fault
        // once and not at each further look.
        if ((below[&mate] = sinks ? below[&mate] + 1 : 0) == Soon)
            Note("a mate is below the ground", fmt::format("{:.1f}, {:.1f}, {:.1f}", place.x, place.y, place.z));
        if ((distant[&mate] = walks && Far(mate) > Away ? distant[&mate] + 1 : 0) == Soon)
            Note("a mate is there though far away", fmt::format("{:.0f} m", Far(mate)));
    }

    float next = 0;
    int loot = 0, money = 0;
    const Player3RDCharacter *who = nullptr;
    std::map<const Player3RDCharacter *, int> below, distant;
};

/// What may not change in a long life.
struct Surroundings {
    std::set<std::string> keys, loops; // on the screen; that sound
    int cars = 0, people = 0;
    // Read whenever a Surroundings is made, so Now() gets the memory of that moment without asking
    // for it.
    double megabytes = Held("VmRSS");

    static Surroundings Now() {
        Surroundings now;
        for (const Scene *scene : Scenes::All()) {
            // Keys are known by their names, and only those count which a finger could reach now.
            for (const Button *key : scene->All<Button>(false))
                if (PlaceToTouch(key->Object())) now.keys.insert(key->Object().Name());
            // Engines and the like sound on for good reason, so whatever belongs to a vehicle is
            // left out.
            for (const SoundSource *source : scene->All<SoundSource>(false))
                if (source->loop && source->IsPlaying() && !source->Object().GetAbove<VehicleInfo>())
                    now.loops.insert(source->Object().Name());
        }
        for (const char *beside : {"Enter vehicle", "Door handle"}) // him there is a car or a door
            now.keys.erase(beside);
        // Counts cars with a computer driver at work; parked ones, and the player's own, add
        // nothing unless that component is active.
        for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
            if (const auto *driver = entry->vehicleInfo ? entry->vehicleInfo->Get<CarAITrafficDriving>() : nullptr)
                now.cars += driver->IsActiveAndEnabled();
        now.people = ActorsManager::Instance->LoadedPedsCount();
        return now;
    }
};

class Life {
public:
    Outcome Live() {
        Tour &tour = Fingers();
        tour.Wait(15);
        // The measure for the whole hour, taken after 15 seconds so that the streets have time to
        // fill.
        first = last = Surroundings::Now();
        using Deed = std::pair<const char *, void (Life::*)()>;
        // The names are for the log. Robbers have "a business" twice in the list, and cops "a
        // call", so these come up twice in a round.
        const std::vector<Deed> robbers{{"a business", &Life::RobBusiness}, {"a house", &Life::RobHouse},
            {"a flight", &Life::RunAway}, {"a fall", &Life::Fall}, {"another of the crew", &Life::Change},
            {"a motorcycle", &Life::Ride}, {"the pump", &Life::Refuel}, {"a business", &Life::RobBusiness}},
            cops{{"a call", &Life::AnswerCall}, {"a patrol", &Life::Patrol}, {"a fall", &Life::Fall},
                {"another of the crew", &Life::Change}, {"a motorcycle", &Life::Ride}, {"the pump", &Life::Refuel},
                {"a call", &Life::AnswerCall}};
        std::vector<Deed> togo;
        while (SinceStart() < Hour) {
            // Deeds are drawn like cards: each entry comes once, in random order, before the list
            // is filled again. The side is asked at each filling.
            if (togo.empty()) togo = player::IsCop() ? cops : robbers;
            const auto chosen = togo.begin() + Random::Shared().Below(static_cast<int>(togo.size()));
            const Deed deed = *chosen;
            // Taken out before it is played, so a deed that fails does not come again in the same
            // round.
            togo.erase(chosen);
            // The order matters: mates first, so that they can take part, and the comparison last,
            // when Settle has brought him out of houses, cars and trouble. Each step has its own
            // Try, so Settle runs even if the deed broke off.
            Try("his crew", &Life::FetchMates);
            Try(deed.first, deed.second);
            Try("the end of it", &Life::Settle);
            Compare();
        }
        return {.seconds = SinceStart(), .faults = witness.faults};
    }

private:
    // A runtime_error ends the step and goes to the log, but is not counted as a fault.
    void Try(const char *what, void (Life::*play)()) {
        Witness::Tell(what);
        try {
            (this->*play)();
        } catch (const std::runtime_error &error) {
            Witness::Tell(std::string("  ") + error.what());
        }
        // Runs after success and failure alike. A step that broke off may have left keys held
        // down, or a `spared` that refers to locals which are gone.
        witness.mayFall = false;
        walker.LetGo();
        walker.armed = false;
        walker.spared = nullptr;
    }

    // Ways

    void GoTo(Vec3 place, float near = 1.5f) {
        constexpr float Walkable = 100, Longest = 400; // metres, seconds
        walker.runs = true;
        // The drive may end up to 120 m away, or with him still in the car, so getting out and
        // walking the rest follow in any case.
        if (Distance(place, player::Place()) > Walkable)
            DriveTo(walker, place, SinceStart() + Longest, [this] { AwaitMates(); });
        GetOut();
        walker.WalkTo(place, near, 90);
    }

    static void GetOut() {
        if (!player::Rides()) return;
        Driver(Fingers()).Stop();
        Fingers().Tap("Leave vehicle");
        Fingers().Wait(1);
    }

    /// Who stands near gets in, too, as long as there are seats.
    void AwaitMates() {
        constexpr float Near = 25, Patience = 20; // metres, seconds
        // Waits only for those who can be expected to come: up and about, following, without an
        // enemy and within 25 m. Anyone else would hold up the journey for nothing.
        const auto comes = [&](const Player3RDCharacter *mate) {
            return mate->IsActiveAndEnabled() && mate->characterInfo->IsAlive() && !mate->characterInfo->InVehicle() &&
                   Follows(*mate) && !mate->characterAI->aiAggressive->HaveTarget() && Far(*mate) < Near;
        };
        for (float waited = 0; player::Rides(); waited += 0.5f) {
            const std::vector<Player3RDCharacter *> mates = Mates();
            const auto late = std::ranges::find_if(mates, comes);
            if (late == mates.end()) return;
            // 0 means that no passenger seat is free, so the rest stay behind without a fault.
            if (Crew().GetVehicleFreePassengerSeat((*late)->characterAI.Get(), *player::Car()) == 0) return;
            // The 20 seconds run for the whole crew together, not for each mate.
            if (waited > Patience)
                return witness.Note(
                    "a mate does not get in", fmt::format("{:.1f} m, model {}", Far(**late), player::Car()->modelId));
            Fingers().Wait(0.5f);
        }
    }

    /// He finds each where he was left.
    void FetchMates() {
        constexpr float Near = 40, Comes = 12; // metres, seconds
        for (Player3RDCharacter *mate : Mates()) {
            // This is where people are put who are out of the world; a mate left there cannot be
            // reached by any way.
            if (mate->Position() == parked::People) {
                witness.Note("a mate is nowhere");
                continue;
            }
            const CharacterInfo &one = *mate->characterInfo;
            if (!one.IsAlive() || one.InInterior() || one.InVehicle()) continue;
            if (Far(*mate) > Near) GoTo(mate->Position(), 8);
            // A mate who was far off is switched off, and may need a moment after the player
            // arrives. Only if he stays so with the player within 40 m is he lost.
            for (float waited = 0; !mate->IsActiveAndEnabled() && waited < Comes; waited += 0.5f)
                Fingers().Wait(0.5f);
            if (!mate->IsActiveAndEnabled() && Far(*mate) < Near) witness.Note("a mate is lost");
            if (!Follows(*mate)) mate->TeammateCommand(1);
        }
    }

    // Deeds

    void RobBusiness() {
        const int business = Random::Shared().Below(business::Count);
        const city::DoorPlace &door = FrontDoor(business);
        Witness::Tell("  " + city::TheCity().openBuildings.at(static_cast<std::size_t>(business)).name);
        // Five metres out in front of the door, in the direction in which it faces.
        GoTo(door.outside.position - Up + FromAngles(0, door.outside.yaw, 0) * Forward * 5.0f);
        RobberyPlay play(Fingers(), business);
        play.hasty = true;
        play.Prepare();
        play.GoIn();
        play.TakeAll();
    }

    void RobHouse() {
        constexpr std::size_t Most = 3; // things
        const int house = Random::Shared().Below(house::Count);
        // The deed ends here without doing anything; the next one is drawn as usual.
        if (house == Mansion) return;
        const city::Spot before = BeforeHouse(house);
        GoTo(before.position - Up, 0.4f);
        AwaitHouse(Fingers(), house);
        walker.Face(before.position + FromAngles(0, before.yaw, 0) * Forward);
        walker.LetGo();
        Fingers().Tap("Door handle");
        Fingers().Wait(1.5f);
        const HouseHeistData &record = HouseHeists::Instance->houseHeists.at(static_cast<std::size_t>(house));
        // Looks at the first three entries, taken or not: if the first is gone already, he steals
        // two at most.
        for (std::size_t i = 0; i < std::min(record.loot.size(), Most); ++i)
            if (record.loot[i].state == HouseLootState::Available) StealLoot(Fingers(), house, record.loot[i].objectId);
    }

    // Gives him one to three stars and no more. The flight itself happens in Settle, which flees
    // whenever he is wanted.
    void RunAway() { Singleplayer::Instance->SetWantedLevel(Random::Shared().Inclusive(1, 3)); }

    void Patrol() { GoTo(Random::Shared().Pick(city::TheCity().copSpawns).position - Up, 5); }

    void AnswerCall() {
        // Draws from the businesses numbered below StationA, so that one and those after it never
        // call.
        DefencePlay play(Fingers(), Random::Shared().Below(business::StationA));
        play.Defend();
    }

    /// He goes on as a mate and helps the first one up.
    void Fall() {
        // Kept by reference, as Current() means somebody else once control has passed on.
        Player3RDCharacter &fallen = Current();
        // Has to come before the blow, or Witness would go on renewing his health.
        witness.mayFall = true;
        player::Himself()->health->TakeDamage(5000, Zero, nullptr, true);
        Fingers().Wait(4);
        Fingers().Tap("Take control");
        Fingers().WaitUntil("the next of the crew", 5, player::Lives);
        // From here on the next of the crew is played, and he is to be kept alive again.
        witness.mayFall = false;
        Fingers().Wait(4);
        FP_WeaponList::Instance->SetMedKit(1);
        walker.WalkTo(fallen.Position(), 1.2f);
        walker.Face(fallen.Position());
        walker.LetGo();
        Fingers().Hold("Hold button", 5.5f);
        if (!fallen.characterInfo->IsAlive()) throw std::runtime_error("he did not help him up");
        Fingers().Wait(5);
    }

    void Change() {
        // Takes the first who can be played. If there is none, nothing happens and it is no fault.
        for (Player3RDCharacter *mate : Mates())
            if (Crew().AvailableForControl(*mate)) return Crew().TakeControl(*mate);
    }

    /// Until he rides against a house.
    void Ride() {
        constexpr float Rides = 20, Lies = 8, Fast = 30; // seconds; metres a second
        const Stretch street = StretchNear(player::Place());
        GoTo(street.At(0, 3));
        VehicleInfo *bike = VehicleStreamer::Instance->SpawnVehicle(
            vehicle::Motorcycle, street.At(0, 2), street.Heading(), false, true, false);
        if (!bike) return;
        Fingers().Wait(0.5f);
        PlayerController::Instance->PutPlayerInVehicle(&bike->Object(), 0);
        Fingers().Wait(1);
        AwaitMates();
        Driver driver(Fingers());
        // An ordinary ride of up to 20 seconds, which ends early if he falls off by himself.
        for (const float begin = Time::Now(); player::Rides() && Time::Now() - begin < Rides;)
            driver.GoOn();
        driver.LetGo();
        // Taken once, so that all directions are tried from the same place, although each attempt
        // moves the motorcycle.
        const Vec3 here = player::Place() + Up;
        for (float turn = 0; turn < 360 && player::Rides(); turn += 20) {
            constexpr float Farthest = 60, Before = 7; // metres
            const Vec3 way = FromAngles(0, turn, 0) * Forward;
            const Hit wall = Physics::Ray(here, way, Farthest, Bits(layer::Default, layer::Buildings));
            // The wall has to face him within about 26 degrees, as the cosine of that is 0.9; at a
            // slanting one he might only scrape along. Under 7 m there is no room for the run-up.
            if (!wall || wall.distance < Before || glm::dot(wall.normal, way) > -0.9f) continue;
            bike->SetVehiclePosition(OnGround(city::FromAbove(wall.point - way * Before)) + Up * 0.1f, {0, turn, 0});
            // At 30 m/s the 7 m take about a quarter of a second, so one second is enough to see
            // whether he fell.
            bike->Get<Body>()->SetVelocity(way * Fast);
            Fingers().Wait(1);
        }
        if (player::Rides()) throw std::runtime_error("nothing threw him off");
        Fingers().Wait(Lies);
    }

    /// He gets out to pay, and wants more.
    void Refuel() {
        constexpr float Fills = 7; // seconds
        const city::FuelPlace *pump = nullptr;
        // Keeps the nearest pump seen so far, leaving out the electric ones, since the car made
        // below is an ordinary saloon.
        for (const city::FuelPlace &one : city::TheCity().fuel)
            if (!one.electric && (!pump || Distance(one.pump, player::Place()) < Distance(pump->pump, player::Place())))
                pump = &one;
        GoTo(pump->pump, 12);
        const city::Footprint &area = pump->pumpArea;
        // A new car right in the middle of the pump's area and in line with it, so the test does
        // not hang on how well he parks.
        VehicleInfo *car =
            VehicleStreamer::Instance->SpawnVehicle(player::IsCop() ? vehicle::PoliceSaloon : vehicle::Saloon,
                OnGround(area.centre), YawOf(LookRotation({area.right.x, 0, area.right.y})), false, true, false);
        if (!car) return;
        // Fills up twice with the same car. If the first time fails, the car stands wrong and the
        // deed breaks off; if only the second fails, the pump itself is at fault.
        for (const bool again : {false, true}) {
            PlayerController::Instance->PutPlayerInVehicle(&car->Object(), 0);
            // Starts from 20 each time, so 25 after seven seconds shows that fuel has flowed.
            car->SetFuel(20);
            Fingers().Wait(Fills);
            if (car->GetFuel() < 25 && !again) throw std::runtime_error("the pump does not reach his car");
            if (car->GetFuel() < 25) witness.Note("a pump serves only once");
            Fingers().Tap("Leave vehicle");
            Fingers().Wait(1);
            if (Fingers().Shows("Confirm")) Fingers().Tap("Confirm");
            Fingers().Wait(0.5f);
        }
    }

    // Afterwards

    /// Until he stands in the street with empty hands and nobody looks for him.
    void Settle() {
        constexpr float Celebrates = 40; // seconds
        // After a death or an arrest the game needs a while; nothing below makes sense before he
        // lives and is in the city.
        Fingers().WaitUntil("the next life", 60, [] { return player::Lives() && InCity(); });
        if (const int house = GameManager::Instance->PlayerInHouseInterior(); house != -1) LeaveHouse(Fingers(), house);
        // Nobody tells which business he is in after a deed that broke off, so his place is
        // compared with the area of each. He has to be out before he can flee by car.
        for (int business = 0; business < business::Count; ++business)
            if (city::TheCity().openBuildings[static_cast<std::size_t>(business)].area.Contains(
                    city::FromAbove(player::Place())))
                walker.LeaveBusiness(business);
        if (player::Wanted()) Flee(walker);
        walker.LetGo();
        Fingers().Wait(1);
        // The window lies over the keys, so it is closed before the next steps need them. Its
        // close button comes only after a while.
        if (WinScreenUI::Instance->IsVisible()) {
            Fingers().WaitUntil("the end of the celebration", Celebrates,
                [] { return WinScreenUI::Instance->closeButton->IsActive(); });
            Fingers().Tap("Close");
            Fingers().Wait(0.5f);
            if (Fingers().Shows("Later")) Fingers().Tap("Later"); // whether he likes the game
        }
        GetOut();
        if (Fingers().Shows("Own eyes")) Fingers().Tap("Own eyes"); // he was thrown off
        Fingers().Wait(3);
        walker.PutWeaponAway();
    }

    void Compare() {
        constexpr float Calm = 10;    // seconds
        constexpr double Grows = 150; // megabytes
        // A flight that failed would spoil the comparison, so the stars are taken away and this
        // round is left out; `last` stays as it was.
        if (player::Wanted()) {
            Witness::Tell("  still wanted");
            return Singleplayer::Instance->ClearWantedLevel(true, false);
        }
        for (float waited = 0; waited < Calm && !player::Wanted(); waited += 0.5f)
            Fingers().Wait(0.5f);
        // Nothing was done in these ten seconds, so any new star comes from an earlier deed.
        if (player::Wanted()) witness.Note("wanted again without a deed");
        // Each business has a mission for either side; the one for the side he plays is looked at.
        for (const HeistInfo &heist : HeistsManager::Instance->heists)
            if (const Ref<SceneObject> &side = player::IsCop() ? heist.copHeist : heist.robberHeist)
                LookAt(side->Need<BusinessMission>());
        for (const Player3RDCharacter *mate : Mates())
            if (!mate->characterInfo->IsAlive() && !mate->IsActiveAndEnabled()) witness.Note("a dead mate stays away");

        const Surroundings now = Surroundings::Now();
        const auto both = [](const std::set<std::string> &a, const std::set<std::string> &b) {
            std::vector<std::string> common;
            std::ranges::set_intersection(a, b, std::back_inserter(common));
            return common;
        };
        // A key counts as left over if it was missing at the beginning but is there in two
        // comparisons running. One that happens to show for a moment passes.
        for (const std::string &key : both(now.keys, last.keys))
            if (!first.keys.contains(key)) witness.Note("a key is left on the screen: " + key);
        for (const std::string &key : first.keys)
            if (!now.keys.contains(key) && !last.keys.contains(key)) witness.Note("a key is missing: " + key);
        for (const std::string &loop : both(now.loops, last.loops))
            if (!first.loops.contains(loop)) witness.Note("something sounds on: " + loop);
        // The better of two comparisons has to fall below a third: from 40 cars at first, 13 will
        // do and 12 will not. One empty street may be chance.
        if (std::max(now.cars, last.cars) < first.cars / 3) witness.Note("hardly a car drives any more");
        if (std::max(now.people, last.people) == 0) witness.Note("nobody is in the streets any more");
        // `exchange` is reached only when the limit is passed, and then lets the note through just
        // once in this life.
        if (now.megabytes > first.megabytes + Grows && !std::exchange(grown, true))
            witness.Note("memory grows", fmt::format("from {:.0f} to {:.0f} MB", first.megabytes, now.megabytes));
        Witness::Tell(fmt::format("  {} cars drive, {} people walk, {:.0f} MB", now.cars, now.people, now.megabytes));
        last = now;
    }

    // After a deed the business has to be ready for the next: on offer, not running and back at
    // its first step, with open doors and the clerk within a metre of his place.
    void LookAt(const BusinessMission &business) {
        const std::string &name = city::TheCity().openBuildings.at(static_cast<std::size_t>(business.heistId)).name;
        if (!business.heistAvailable || business.heistRunning || business.heistStep != 0)
            return witness.Note(
                "a business is not whole", fmt::format("{}: offered {}, runs {}, step {}", name,
                                               business.heistAvailable, business.heistRunning, business.heistStep));
        for (const Ref<Door> &door : business.doors)
            if (door && door->isLocked) witness.Note("a business is locked", name);
        constexpr float Steps = 1; // metre
        if (business.worker && Distance(business.worker->Position(), business.places.workerSpawn[0].position) > Steps)
            witness.Note("a clerk is not at his place", name);
    }

    // Hangs on the game manager's object, so OnFrame also runs while a deed waits. Life must
    // therefore be made when the game is already there.
    Witness &witness = GameManager::Instance->Object().Add<Witness>();
    Errand walker{Fingers()};
    // Each fault is judged against the beginning, and most also against the comparison before.
    Surroundings first, last;
    bool grown = false;
};

}

BENCHMARK("life: an hour as a robber") {
    // Life is made inside the function, not before it, because its members reach for the game's
    // instances at once.
    ReportGames("no faults", 0, [] { return Life().Live(); });
}
BENCHMARK("life: an hour as a cop") {
    ReportGames("no faults", 1, [] { return Life().Live(); });
}
