/*
 * Measures how much faster than real time the whole game runs without drawing, under growing load.
 * FillStreets and FillLanes put people and cars around the place where the player stands at that
 * moment, so he has to be there before they are called. One benchmark separates the cost of the
 * minds from that of mere bodies, two take ordinary streets, and the last looks at single frames
 * during a robbery, where the slowest matter more than the mean.
 */
#include "benchmarks/benchmark.h"
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/ai_character_fixed_update.h"
#include "characters/singleplayer.h"
#include "content/tour/robberies.h"
#include "core/areas.h"
#include "core/businesses.h"
#include "core/vehicles.h"
#include "engine/app.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/road_checkpoint.h"
#include "traffic/traffic_manager.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <numeric>

using namespace game;

/// So many walk around the player, and stay.
static void FillStreets(int people) {
    ActorsManager &actors = *ActorsManager::Instance;
    actors.pedsPerCheck = 0;
    const Vec3 player = PlayerPosition::Instance->position();
    while (actors.LoadedPedsCount() < people) {
        // A random point within 80 m is moved to the nearest ground where civilians may appear, at
        // most 30 m off. Where there is none, the loop simply tries another point.
        const Vec2 aside = Random::Shared().InCircle() * 80.0f;
        const NavPoint place =
            Navigation::Nearest(player + Vec3(aside.x, 0, aside.y), 30, AreaBit(area::CivilianSpawn));
        if (place) actors.SpawnPed(CharacterConfigType::Civilian, place.position, Zero);
    }
    App::Advance(5);
}

BENCHMARK("sixty minds") {
    StartGame();
    FillStreets(60);
    constexpr float Frame = 1.0f / 60;
    constexpr int Frames = 300;
    // One run is 300 frames, or five seconds of the game; the median run is divided by 300 to give
    // the time of one frame.
    const auto measure = [&] {
        return Median(15, [&] {
            for (int i = 0; i < Frames; ++i)
                App::RunFrame(Frame);
        }) / Frames;
    };
    // This has to come before the minds are switched off, as nothing switches them on again.
    const double alive = measure();
    for (const Ref<AICharacter> &one : ActorsManager::Instance->activePeds) {
        one->SetEnabled(false);
        one->Get<AICharacterFixedUpdate>()->SetEnabled(false);
        one->Get<NavAgent>()->SetEnabled(false);
    }
    App::Advance(1);
    Report("a frame in which they think, find their way and move", alive, "ms");
    Report("a frame in which they only stand", measure(), "ms");
    App::Close();
}

/// Computer drivers on the streets around the player, evenly over the lanes.
static std::vector<Ref<VehicleInfo>> FillLanes(std::size_t count) {
    TrafficManager &traffic = *TrafficManager::Instance;
    traffic.requestCars = false;
    const Vec3 player = PlayerPosition::Instance->position();
    std::vector<Ref<VehicleInfo>> cars;
    // Each round puts at most one car on every lane, 14 m further along than the last, so the cars
    // spread over the lanes instead of queueing in the first. The rounds end at 138 m, so fewer
    // than `count` may come back.
    for (float along = 12; cars.size() < count && along < 150; along += 14)
        for (const RoadInfo &road : traffic.roads) {
            // MoveTowards stops at the lane's end. On a lane shorter than `along` the distance to
            // the end is therefore 0, and the next line passes it over.
            const Vec3 place = MoveTowards(road.End(0), road.End(1), along);
            if (cars.size() == count || Distance(place, road.End(1)) < 8 || Distance(place, player) > 170) continue;
            const int model = vehicle::Saloon + static_cast<int>(cars.size()) % 5;
            VehicleInfo *car =
                VehicleStreamer::Instance->SpawnVehicle(model, place, road.direction, false, true, false);
            if (!car) continue;
            car->carAI->MakeTrafficCar(road.frontCp.Get());
            cars.emplace_back(*car);
        }
    return cars;
}

static void Play(std::size_t count) {
    StartGame();
    FillStreets(60);
    const std::vector<Ref<VehicleInfo>> cars = FillLanes(count);
    App::Advance(4);
    constexpr float Seconds = 2, Frame = 1.0f / 60;
    int windows = 0, driving = 0, there = 0;
    const double each = Median(9, [&] {
        for (float passed = 0; passed < Seconds; passed += Frame)
            App::RunFrame(Frame);
        windows++;
        // Counted once after each run of two seconds. A car may have been removed or put away
        // since it was made, hence the two checks before its speed is read.
        for (const Ref<VehicleInfo> &car : cars) {
            there += car && car->Object().IsActiveInTree();
            driving += car && car->Object().IsActiveInTree() && Length(car->Get<Body>()->Velocity()) > 1;
        }
    });
    // `each` is the time for two seconds of the game. At 400 ms that makes 400 / 120 = 3.3 ms a
    // frame, and 2000 / 400 = 5 times faster than real time.
    Report("a frame of 1/60 s", each / (Seconds / Frame), "ms");
    Report("faster than real time", Seconds * 1000 / each, "times");
    Report("cars about, on average", static_cast<double>(there) / windows, "");
    Report("of which drive, while others wait at crossings", static_cast<double>(driving) / windows, "");
    Report("people about", ActorsManager::Instance->LoadedPedsCount(), "");
    App::Close();
}

BENCHMARK("the game with sixty people and thirty cars in the streets, without drawing") { Play(30); }
BENCHMARK("the game with sixty people and a hundred cars in the streets, without drawing") { Play(100); }

/// More at once than a game ever holds.
BENCHMARK("a bank is robbed under three stars, with sixty people and thirty cars about") {
    constexpr int Stars = 3;
    constexpr float Frame = 1.0f / 60;
    content::Tour::frame = Frame;
    StartGame();
    content::Tour tour("");
    content::RobberyPlay play(tour, game::business::CentralBank);
    play.GoThere();
    // After GoThere, since people and cars are placed around the player; before GoIn, so that the
    // streets are full when the robbery begins.
    FillStreets(60);
    const std::vector<Ref<VehicleInfo>> cars = FillLanes(30);
    play.GoIn();
    Singleplayer::Instance->SetWantedLevel(Stars);
    App::Advance(15, Frame); // they come
    std::vector<double> frames;
    for (int i = 0; i < 40 / Frame; ++i) {
        // Renewed before every frame, or he might die under fire and the load would change
        // halfway. It stays outside the measured time.
        player::Himself()->health->SetHealth(100);
        const double before = Worked();
        App::RunFrame(Frame);
        frames.push_back(Worked() - before);
    }
    const double all = std::accumulate(frames.begin(), frames.end(), 0.0);
    // Sorted, a place in the list is a share of the frames: of 2,400, number 1200 is the median
    // and number 2376 has only 23 behind it.
    std::sort(frames.begin(), frames.end());
    Report("faster than real time", static_cast<double>(frames.size()) * Frame * 1000 / all, "times");
    Report("the median frame", frames[frames.size() / 2], "ms");
    Report("one frame in a hundred takes longer than", frames[frames.size() * 99 / 100], "ms");
    Report("the longest", frames.back(), "ms");
    Report("people about", ActorsManager::Instance->LoadedPedsCount(), "");
    Report("bodies awake", Physics::AwakeBodies(), "");
    App::Close();
}
