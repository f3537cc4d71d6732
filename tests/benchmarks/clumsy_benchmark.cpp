/*
 * Plays robberies, flights and defences with a player of limited skill and reports how many end
 * well. Each benchmark gives `ReportGames` a wish, a team and a function, which runs in the child
 * process once the program or game has started. That function prepares the scene and then passes
 * the part to be judged to `Played`, which times it and attaches a `Diary`. Failure travels as a
 * `std::runtime_error` whose text becomes `Outcome::otherwise`; returning normally means success.
 * `Rob`, `Escape` and `Defend` are the common courses, and the benchmarks at the end vary place,
 * stars and skill.
 */
#include "benchmarks/benchmark.h"
#include "benchmarks/journeys.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "content/tour/defences.h"
#include "content/tour/driver.h"
#include "content/tour/road.h"
#include "content/tour/robberies.h"
#include "core/businesses.h"
#include "core/items.h"
#include "core/player_data.h"
#include "core/vehicles.h"
#include "core/weapons.h"
#include "engine/input.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "engine/ui_frame.h"
#include "heists/business_robbery.h"
#include "heists/heist_icon.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "ui/win_screen_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/weapon_info.h"

#include <algorithm>
#include <limits>
#include <map>
#include <optional>
#include <stdexcept>

using namespace content;
using namespace game;

/// Whether one can win: somebody clumsy robs, defends and flees by the real controls. He sees late, aims badly and
/// knows nothing through walls. Differences below three in ten games mean little.
namespace {

// From `Beginner` to `Good` he notices sooner, turns faster and misses by less. `careful` also
// matters in `Rob`: it parks the car behind the building.
constexpr Skill Beginner{.notices = 0.7f, .turns = 180, .misses = 2.6f, .mortal = true};
constexpr Skill Normal{.notices = 0.45f, .turns = 330, .misses = 1.4f, .sidesteps = true, .mortal = true};
constexpr Skill Good{.notices = 0.3f, .turns = 500, .misses = 0.8f, .sidesteps = true, .careful = true, .mortal = true};

using enum business::Number;
// The first two are teams as `StartGame` takes them, where 0 means robbers; the third is a number
// in the weapon list.
constexpr int Robbers = 0, Cops = 1, M4 = 11;

/// Each has the same share of the games.
int OneOf(const std::vector<int> &businesses) {
    // Seeds 1, 2 and 3 take entries 1, 2 and 0 of three. The shares are exactly equal when the
    // number of games is a multiple of the list's length. The choice hangs on the seed alone, so
    // --seed repeats the place as well.
    return businesses[static_cast<std::size_t>(Seed()) % businesses.size()];
}

/// Tells a single game's story (--seed 7): how he is, who hits him or stands in his face, and whether the police see
/// him.
class Diary : public Component {
public:
    float noseToNose = 0; // seconds in all

private:
    // The player must exist by now, which is why `Played` adds the diary when the game is running.
    void OnCreated() override { player::Himself()->health->OnTakeDamage.Add(this, &Diary::OnHit); }
    void OnHit(CharacterInfo *by) {
        using enum CharacterConfigType;
        static const std::map<CharacterConfigType, const char *> names{
            {StreetCop, "cops"}, {SWAT, "SWAT"}, {FBI, "the FBI"}, {Security, "guards"}};
        // A hit may have nobody behind it; that, and any kind missing from the table, goes to
        // "others".
        const auto name = by ? names.find(by->configType) : names.end();
        ++shots[name == names.end() ? "others" : name->second];
    }
    void OnFrame() override {
        constexpr float Pause = 3;                // seconds
        constexpr float Near = 40, InFace = 1.7f; // metres from the middle of his body to an enemy's feet
        const CharacterInfo *himself = player::Himself();
        if (!himself) return;
        const Vec3 place = player::Place();
        // Counts the living enemies nearer than that. Entries in the list can be empty, so each is
        // checked before use.
        const auto within = [place](float metres) {
            const auto &enemies = SinglePlayerCharacters::Instance->playerEnemies;
            return std::count_if(enemies.begin(), enemies.end(), [&](const Ref<CharacterInfo> &one) {
                return one && one->IsAlive() && Distance(one->Position(), place) < metres;
            });
        };
        // Summed every frame, not just when a line is printed. Three enemies in his face still
        // count the time once. `inFace` belongs to the next line, `noseToNose` to the whole game.
        if (player::Lives() && !player::Rides() && within(InFace) > 0)
            inFace += Time::Delta(), noseToNose += Time::Delta();
        if (Time::Now() < next) return;
        next = Time::Now() + Pause;
        const Singleplayer &police = *Singleplayer::Instance;
        const auto near = within(Near);
        // Printed in every game, but seen just when the process was started by hand with --seed:
        // otherwise `SideGame` reads these lines and drops them.
        fmt::print("{:4.0f} s at {:.0f}, {:.0f}, {:.0f}{}{}: health {:.0f} + {:.0f}, {} enemies near", SinceStart(),
            place.x, place.y, place.z, player::Inside() ? " inside" : "", player::Rides() ? " driving" : "",
            himself->health->GetHealth(), himself->health->GetArmour(), near);
        if (police.wantedLevel > 0)
            fmt::print(", {} stars, seen {:.0f} s ago, {:.0f} of {:.0f} m away, {:.0f} % to go", police.wantedLevel,
                Time::Now() - police.lastSeenTime, Distance(place, police.wantedAreaCenter), police.wantedRange,
                police.escapeProgress);
        // Taking the value sets it back to 0, so a line tells of the time since the one before.
        // The same goes for the hits below, where the loop runs over the old map while `shots` is
        // already empty.
        if (inFace > 0) fmt::print(", {:.1f} s nose to nose", std::exchange(inFace, 0));
        for (const auto &[who, count] : std::exchange(shots, {}))
            fmt::print(", {} hits by {}", count, who);
        fmt::print("\n");
    }
    float next = 0, inFace = 0; // seconds
    std::map<std::string, int> shots;
};

/// The seconds that it takes, or why it failed.
Outcome Played(const std::function<void()> &play) {
    // Without a game manager there is no diary, and the time nose to nose stays 0. The reference
    // is tested again after `play`.
    const Ref<Diary> diary = GameManager::Instance ? &GameManager::Instance->Object().Add<Diary>() : nullptr;
    const float begin = Time::Now();
    Outcome end;
    try {
        play();
    } catch (const std::runtime_error &error) {
        // `ReportGames` groups failures by this text, so equal failures need equal words.
        // Exceptions of other kinds, such as the one from `at` with a bad number, are not caught
        // here; they end the process, which is then reported as "crashed".
        end.otherwise = error.what();
    }
    end.seconds = Time::Now() - begin;
    if (diary) end.noseToNose = diary->noseToNose;
    return end;
}

// Adds the name of the building, by which `ReportGames` splits the results when several places
// were played.
Outcome At(int business, const std::function<void()> &play) {
    Outcome end = Played(play);
    end.where = city::TheCity().openBuildings.at(static_cast<std::size_t>(business)).name;
    return end;
}

/// At the kerb near the back door, as far as may be from the front, where the police will gather.
city::Spot PlaceBehind(const city::OpenBuilding &building) {
    // The back door is the last one marked as an entry, and the building must have one; the front
    // is its first door. If no road place lies within 60 m, the usual place of the getaway car
    // remains.
    constexpr float Near = 60, Kerb = 1.5f; // metres
    const auto back = std::find_if(
        building.doors.rbegin(), building.doors.rend(), [](const city::DoorPlace &door) { return door.entry; });
    const Vec3 from = back->outside.position, front = building.doors.front().outside.position;
    city::Spot best = building.getawayCar;
    float least = std::numeric_limits<float>::infinity();
    // Tries five places along the middle part of each road and stays away from its ends.
    for (const city::RoadSegment &road : city::TheCity().roads)
        for (const float along : {0.3f, 0.4f, 0.5f, 0.6f, 0.7f}) {
            const Vec3 place = Lerp(road.ends[0], road.ends[1], along);
            // Low cost means near the back and far from the front. 20 m from the back and 50 m
            // from the front give -30, which beats 10 m and 25 m with -15.
            const float far = Distance(place, from), cost = far - Distance(place, front);
            if (far > Near || cost >= least) continue;
            least = cost;
            // From the middle of the road 1.5 m to the right, turned along with the road.
            best = {place + FromAngles(0, road.yaw, 0) * Right * Kerb, road.yaw};
        }
    return best;
}

/// In which he came.
void ParkCar(int business, bool behind) {
    const city::OpenBuilding &building = city::TheCity().openBuildings.at(static_cast<std::size_t>(business));
    const city::Spot place = behind ? PlaceBehind(building) : building.getawayCar;
    VehicleStreamer::Instance->SpawnVehicle(vehicle::Saloon, place.position, place.yaw, false, true, false);
}

// The robbery from the door to the payout. It returns if he was paid, and throws otherwise.
void RobAndFlee(RobberyPlay &play, int business) {
    // 40 health and 15 armour are below 60, so he stops if he has taken anything; with an empty
    // bag he goes on however weak he is. The function refers to `play` and must not outlive it.
    play.robber.enough = [&] { // weak, but with money in the bag
        constexpr float Weak = 60;
        const CharacterHealth &health = *player::Himself()->health;
        return play.robbery.totalCashStolen > 0 && health.GetHealth() + health.GetArmour() < Weak;
    };
    play.GoIn();
    try {
        play.TakeAll();
    } catch (const Killed &) {
        throw;
    } catch (const std::runtime_error &) { // he takes what he got
        // With nothing taken there is no reason to flee, and the first error stands as the cause.
        if (play.robbery.totalCashStolen < 1) throw;
    }
    // Outside, being weak must no longer make him stop.
    play.robber.enough = nullptr;
    constexpr float Enough = 85; // of 100
    // Used up just if he owns one and has less than 85 left, and while he is still inside.
    if (FP_WeaponList::Instance->HaveArmours() > 0 && player::Himself()->health->GetArmour() < Enough)
        play.robber.Use("Armour"); // the police wait outside
    // From here on he runs instead of fighting.
    play.robber.armed = false;
    play.robber.runs = true;
    play.robber.LeaveBusiness(business);
    Flee(play.robber);
    // Getting away is not enough: the win screen has to show, or the game counts as lost.
    if (!WinScreenUI::Instance->IsVisible()) throw std::runtime_error("got away without a payout");
}

// The way there, the parked car and `prepare` come before `At`, so their time is not measured.
// `prepare` runs last and can override what was set before.
Outcome Rob(int business, const Skill &skill, const std::function<void(RobberyPlay &)> &prepare = {}) {
    RobberyPlay play(Fingers(), business);
    play.GoThere();
    ParkCar(business, skill.careful);
    play.robber.skill = skill;
    if (prepare) prepare(play);
    return At(business, [&] { RobAndFlee(play, business); });
}

// `ReportGames` has seeded the random numbers, so the same seed starts at the same place. The
// stars are set right before the clock starts. No building is named, hence no split by place.
Outcome Escape(int stars) {
    const city::Spot &spot = Random::Shared().Pick(city::TheCity().robberSpawns);
    Appear(Fingers(), spot.position, {0, spot.yaw, 0});
    Errand robber(Fingers());
    robber.skill = Normal;
    Singleplayer::Instance->SetWantedLevel(stars);
    return Played([&] { Flee(robber); });
}

// The money comes first because the armour is bought with it. Unlike in `Rob`, the drive there is
// part of the measured time.
Outcome Defend(int business, const Skill &skill) {
    DefencePlay play(Fingers(), business);
    PlayerData::Instance->GivePlayerMoney(5000);
    play.cop.Buy("Armour");
    play.TakeCall();
    play.cop.Use("Armour");
    play.cop.skill = skill;
    return At(business, [&] {
        play.GoThere();
        play.Fight();
        if (!WinScreenUI::Instance->IsVisible()) throw std::runtime_error("the robbers got away");
    });
}

/// Somebody new, who reads nothing but the screen.
void BeginFirstGame(const char *side) {
    // Runs before `Played`, so errors here are not turned into an outcome. The pauses stand for
    // reading and looking around.
    Tour &tour = Fingers();
    tour.WaitUntil("the menu", 60, InMenu);
    tour.Wait(3);
    if (tour.Shows("Accept")) tour.Tap("Accept");
    tour.Wait(3);
    tour.Tap(side);
    tour.WaitUntil("the city", 60, InCity);
    tour.Wait(3); // he looks around
}

/// A finger on the screen shows him the small map, and on the big one a gas station. In a later life no finger is
/// there: he takes whichever he sees.
int MarkGasStation() {
    // Returns the number of the station that he marked, which is also its index among the map's
    // icons. The first station is preferred; one whose icon offers no place to touch is passed
    // over.
    Tour &tour = Fingers();
    tour.Tap("Small map");
    tour.Wait(3);
    for (const int station : {GasStation, SecondGasStation}) {
        const auto &icon = MapUIManager::Instance->heistIcons.at(static_cast<std::size_t>(station)).bigMapIcon;
        const std::optional<Vec2> place = PlaceToTouch(icon->Object());
        if (!place) continue;
        // Down, a tenth of a second, and up again make one tap at the place of the icon.
        Input::FingerDown(1, *place);
        tour.Wait(0.1f);
        Input::FingerUp(1);
        tour.Wait(3);
        tour.Tap("Robbery button");
        tour.Wait(1);
        tour.Tap("Close map");
        tour.Wait(1);
        return station;
    }
    // The map is closed before the error, so that the next attempt finds the small map to tap.
    tour.Tap("Close map");
    throw std::runtime_error("the map shows no gas station");
}

constexpr float Patience = 600; // seconds from the first start

/// Until the first money is his, in as many lives as it takes.
void EarnFirstMoney() {
    // The latest cause is kept for the final error. Time is checked between attempts, so the last
    // one can run beyond `Patience`; the benchmark checks that afterwards.
    std::string why;
    while (SinceStart() < Patience) {
        try {
            const int station = MarkGasStation();
            RobberyPlay play(Fingers(), station);
            play.robber.skill = Beginner;
            play.robber.runs = true;
            const Vec2 marker = MapUIManager::Instance->GetMarkerWorldPosition();
            // The marker is flat: its y is the world's z. The height is taken from where he
            // stands.
            DriveTo(play.robber, {marker.x, player::Place().y, marker.y}, Patience);
            RobAndFlee(play, station);
            return;
        } catch (const std::runtime_error &error) {
            why = error.what();
            fmt::print("{:4.0f} s: {}\n", SinceStart(), why);
            // Whatever went wrong, he tries again once he is alive and in the city, which also
            // covers attempts that he survived.
            Fingers().WaitUntil("the next life", 60, [] { return player::Lives() && InCity(); });
            Fingers().Wait(1);
        }
    }
    throw std::runtime_error("no money in ten minutes; at last " + why);
}

}

BENCHMARK("clumsy: the first start, a robber is paid") {
    ReportGames("within ten minutes", FirstStart, [] {
        BeginFirstGame("Robbers");
        Outcome end = Played(EarnFirstMoney);
        // The goal counts from the start of the program, so the time of the successful part is
        // replaced. A payout after 600 s becomes a failure, while an earlier cause is kept.
        end.seconds = SinceStart();
        if (end.otherwise.empty() && end.seconds > Patience) end.otherwise = "it took too long";
        return end;
    });
}
// The time begins when he stands in the city; choosing a side is not included. He has to find a
// car, switch the siren on by its buttons and sit in a police vehicle.
BENCHMARK("clumsy: the first start, a cop's siren wails") {
    ReportGames("within a minute", FirstStart, [] {
        BeginFirstGame("Cops");
        return Played([] {
            Errand cop(Fingers());
            cop.skill = Beginner;
            if (!Driver(Fingers()).GetIn(cop)) throw std::runtime_error("he finds no police car");
            Fingers().Tap("Siren");
            Fingers().Wait(1);
            Fingers().Tap("Siren 1");
            if (!player::Car()->IsPoliceVehicle()) throw std::runtime_error("his car has no siren");
        });
    });
}
BENCHMARK("clumsy: one star, beginner alone") {
    ReportGames("2 of 3", Robbers, [] { return Rob(SecondGasStation, Beginner); });
}
// Differs from the one before in the gas station alone.
BENCHMARK("clumsy: one star, beginner with his crew") {
    ReportGames("nearly always", Robbers, [] { return Rob(GasStation, Beginner); });
}
// Here dying is the good end. Killed after 35 s gives 35 with no failure, while living through all
// 120 s gives "lived on".
BENCHMARK("clumsy: stands in the shop and never shoots") {
    ReportGames("dies after 20 s or more", Robbers, [] {
        RobberyPlay play(Fingers(), SecondGasStation);
        play.robber.skill = Beginner;
        play.GoThere();
        play.GoIn();
        play.robber.armed = false;
        const Outcome end = Played([&] { play.robber.Wait(120); });
        return Outcome{.seconds = end.seconds, .otherwise = end.otherwise.empty() ? "lived on" : ""};
    });
}
BENCHMARK("clumsy: two stars, normal player") {
    ReportGames("2 of 3", Robbers, [] { return Rob(OneOf({BetCenter, JewelryStore, WatchShop}), Normal); });
}
BENCHMARK("clumsy: three stars, good player with armour") {
    ReportGames("half", Robbers, [] {
        // Equipment is given before the clock starts: the rifle, three armours and two medical
        // kits.
        return Rob(OneOf({Casino, CentralBank, BlueCorp}), Good, [](RobberyPlay &play) {
            play.weapon = M4;
            // The difference lifts the stored number from not owned to owned from the start, which
            // fits a rifle that he does not own yet. The weapon in his list is made available as
            // well.
            PlayerData::Instance->AdjustWeaponAmmo(M4, weapon::OwnedFromStart - weapon::NotOwned);
            FP_WeaponList::Instance->GetWeapon(M4)->available = true;
            for (const auto &[thing, count] : {std::pair{item::ArmourAt, 3}, {item::MedKitAt, 2}})
                PlayerData::Instance->GiveSpecialWeaponAmmo(thing, count);
        });
    });
}
// In the three flights the median time is what to compare with the wish, not just the number of
// escapes.
BENCHMARK("clumsy: flight by car, one star") {
    ReportGames("30 s", Robbers, [] { return Escape(1); });
}
BENCHMARK("clumsy: flight by car, two stars") {
    ReportGames("1 to 2 min", Robbers, [] { return Escape(2); });
}
BENCHMARK("clumsy: flight by car, three stars") {
    ReportGames("2 to 4 min", Robbers, [] { return Escape(3); });
}

// The three defences keep the same beginner and change just the businesses, so a falling share
// shows what the harder places cost him.
BENCHMARK("clumsy: defence, one star, beginner") {
    ReportGames("60 %", Cops, [] { return Defend(OneOf({GasStation, SecondGasStation}), Beginner); });
}
BENCHMARK("clumsy: defence, two stars, beginner") {
    ReportGames("60 %, falling", Cops, [] { return Defend(OneOf({BetCenter, JewelryStore, WatchShop}), Beginner); });
}
BENCHMARK("clumsy: defence, three stars, beginner") {
    ReportGames("60 %, falling", Cops, [] { return Defend(OneOf({Casino, CentralBank, BlueCorp}), Beginner); });
}
