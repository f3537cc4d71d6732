/*
 * Films five short scenes on a game server of its own, which the player joins as a spectator with
 * the movie camera. CutTrailer sets up server and camera and passes one FilmSet from scene to
 * scene. A scene frames its shot, waits, calls actors and vehicles, mostly sets them moving, takes
 * a picture and sends everybody home. The actors are bare clients of the same server, and the
 * picture shows what the player's client makes of them. The cast is shared, so a scene without
 * SendHome would leave its actors standing in the next one.
 */
#include "admin/movie_camera.h"
#include "content/city/city.h"
#include "content/online_city.h"
#include "content/tour/errand.h"
#include "content/tour/online.h"
#include "content/tour/road.h"
#include "core/businesses.h"
#include "core/player_data.h"
#include "core/vehicles.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "player/player_controller.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "vehicles/vehicle_info.h"
#include "world/sky_manager.h"

/// Friends play for the camera: somebody cuts a trailer of the game with the means of the game.
namespace content {

using namespace game;
using services::BareClient, services::GameServer;

namespace {

constexpr int Pistol = 1, Smg = 4;
constexpr int Robber = -3, Cop = -3; // the first ready-made one of each team; the next ones count down

MovieCamera &Film() { return *MovieCamera::Instance; }

// The driver is a plain reference to a client held by the cast, so a Ride must not be used after
// SendHome.
struct Ride {
    BareClient &driver;
    int vehicle;
};

/// Those who play, and the film's two keys.
struct FilmSet {
    Tour &tour;
    GameServer &server;
    // Everyone called since the last SendHome. Its size also picks the next name: in the chase the
    // robber is Max and the two cops are Nora and Ivo, and a ninth actor would be Max again.
    std::vector<Ref<BareClient>> cast;

    BareClient &Call(Team team, int look, Vec3 place, float heading, int weapon = 0) {
        static constexpr const char *Names[]{"Max", "Nora", "Ivo", "Tim", "Eve", "Tom", "Mila", "Ben"};
        BareClient &one = NewOnline<BareClient>("Actor", [&](BareClient &made) {
            made.name = Names[cast.size() % std::size(Names)];
            made.team = team;
            made.character = look;
        });
        cast.emplace_back(one);
        // The number turns positive once the client has its place on the server; Spawn and Draw
        // have to wait for that.
        tour.WaitUntil("another player", 10, [&] { return one.number > 0; });
        one.Spawn(place, heading);
        tour.Wait(0.1f);
        if (weapon > 0) one.Draw(weapon);
        return one;
    }
    /// With somebody at its wheel, and perhaps its siren.
    Ride Drive(Team team, int look, int model, Vec3 place, float heading, bool siren = false) {
        // Two bits of one field; sent together they make 18.
        constexpr int Wails = 2, Silent = 16;
        BareClient &driver = Call(team, look, place, heading);
        // The vehicle comes first because SitIn and the siren message both name it by the number
        // returned here. The pauses let each step arrive before the next one builds on it.
        const int vehicle = server.AddVehicle(model, place, heading);
        tour.Wait(0.3f);
        driver.SitIn(vehicle, 0);
        tour.Wait(0.3f);
        if (siren) {
            VehicleActionMessage message;
            message.kind = VehicleActionMessage::Siren;
            message.vehicles.resize(1);
            message.vehicles[0].vehicle = vehicle;
            message.vehicles[0].siren = Wails | Silent;
            driver.Send(message, MPClient::Vehicle);
        }
        return {driver, vehicle};
    }
    /// Until it is so near to the camera.
    void Await(const Ride &ride, float metres) const {
        // Asks the player's own client, since its view is what gets filmed. A vehicle that is not
        // yet listed, or listed but not yet spawned, counts as not near.
        tour.WaitUntil("the car before the camera", 20, [&] {
            const auto vehicle = MPClient::Instance->vehiclesList->GetVehicleInfo(ride.vehicle);
            return vehicle && vehicle->spawnedCar &&
                   Distance(vehicle->spawnedCar->Position(), Film().Position()) < metres;
        });
    }
    // The server sends the blast itself, so nobody in the cast has to throw anything.
    void Explode(Vec3 place) const {
        GrenadeExplosionMessage blast;
        blast.kind = explosion::AtAPlace;
        blast.hasPosition = true;
        blast.position = place;
        server.SendToAll(blast);
    }
    void SendHome() {
        // The exchange empties the cast at once, while the old list lives on until the loop ends.
        // Each client leaves before its object is destroyed.
        for (const Ref<BareClient> &one : std::exchange(cast, {})) {
            one->Leave();
            one->Object().Destroy();
        }
        tour.Wait(0.5f);
    }
    /// The camera knows the place as a pose, so it needs no finger to get there.
    void Frame(Vec3 from, Vec3 at, float hour) const {
        // Hours are fractions: 18.3 is 18 minutes past six in the evening.
        SkyManager::Instance->SetTime(hour, true);
        const Vec3 angles = ToAngles(LookRotation(at - from));
        // Replaces the whole list, so the new pose is sure to be number 0. Roll is set to 0 to
        // keep the horizon level.
        Film().savedPoses = {{from, {angles.x, angles.y, 0}, -1}};
        Film().LoadCameraPose(0);
    }
    void TapTwice(const char *key) const {
        tour.Tap(key);
        tour.Tap(key);
        tour.Wait(1.1f);
    }
};

/// Two police cars behind a robber, down the avenue at dusk.
void Chase(FilmSet &set) {
    // At takes metres along the street and then metres aside. The camera stands at 4 and looks
    // back towards -16, so whoever starts at -50 or beyond comes towards it.
    const Stretch road = StretchNear({168, 4, 262});
    const float heading = road.Heading();
    set.Frame(road.At(4, 1.2f) + Up * 0.75f, road.At(-16, -0.6f) + Up * 1.5f, 18.3f);
    set.tour.Wait(3);
    // The cars start 8.5 and 7.5 metres apart. All three drive at 16, so the gaps hold until the
    // picture.
    const Ride robber = set.Drive(Team::Robbers, Robber, vehicle::MidEngined, road.At(-50, -1), heading),
               first = set.Drive(Team::Cops, Cop, vehicle::PoliceMuscleCar, road.At(-58.5f, 1.2f), heading, true),
               second = set.Drive(Team::Cops, Cop - 1, vehicle::PoliceSaloon, road.At(-66, -2), heading, true);
    set.tour.Wait(1);
    robber.driver.Drive({road.At(-50, -1), road.At(60, -1)}, 16);
    first.driver.Drive({road.At(-58.5f, 1.2f), road.At(51, 1.2f)}, 16);
    second.driver.Drive({road.At(-66, -2), road.At(42, -2)}, 16);
    // The robber passes 2.2 metres beside the camera, so at a distance of 6.5 he is at about -2
    // along the street. The police cars are then near -10.5 and -18, still in view.
    set.Await(robber, 6.5f);
    set.tour.Picture("chase", "two police cars behind a robber, at dusk");
    set.SendHome();
}

/// Robbers come out of the bank, and are expected.
void Standoff(FilmSet &set) {
    // The spot lies a metre above the ground, while actors and cars are placed on the ground
    // itself.
    const Vec3 door = FrontDoor(business::CentralBank).outside.position - Up;
    set.Frame(door + Vec3(-0.7f, 1.2f, -11.2f), door + Vec3(0.2f, 2, 0), 18.4f);
    set.tour.Wait(3);
    // They stand at -1.9, 0 and 1.9 across the door, the middle one 1.4 metres ahead of the
    // others, with the looks -3, -4 and -5.
    for (int i = 0; i < 3; i++)
        set.Call(Team::Robbers, Robber - i, door + Vec3(-1.9f + 1.9f * static_cast<float>(i), 0, i == 1 ? -5.4f : -4),
            180, Smg);
    // Mirrors one group to both sides: the left car is turned by -55 and the right one by 55. The
    // officers beside them stand at -2.7 and 1.9, because both are shifted by 0.4, and turn 20
    // degrees inwards to face the door.
    for (const float side : {-1.0f, 1.0f}) {
        const Vec3 car = door + Vec3(side * 5.4f, 0, -5.2f);
        set.Drive(Team::Cops, Cop, side < 0 ? vehicle::PoliceSaloon : vehicle::PoliceOffRoader, car, side * 55, true);
        set.Call(
            Team::Cops, side < 0 ? Cop - 1 : Cop - 11, door + Vec3(side * 2.3f - 0.4f, 0, -7.8f), -side * 20, Pistol);
    }
    set.tour.Wait(3);
    set.tour.Picture("standoff", "robbers come out of the bank, and are expected");
    set.SendHome();
}

/// They don't look back.
void Blast(FilmSet &set) {
    const Stretch road = StretchNear({60, 4, 420});
    const float heading = road.Heading();
    set.Frame(road.At(7.6f, 0) + Up * 0.9f, road.At(0, 0) + Up * 1.55f, 18.65f);
    set.tour.Wait(3);
    std::vector<BareClient *> crew;
    for (int i = 0; i < 3; i++) {
        // The middle one begins 0.8 metres ahead, so the three walk as a wedge.
        const float aside = -1.5f + 1.5f * static_cast<float>(i), behind = i == 1 ? 0 : -0.8f;
        crew.push_back(&set.Call(Team::Robbers, Robber - i, road.At(behind, aside), heading, Smg));
    }
    set.Drive(Team::Cops, Cop, vehicle::PoliceSaloon, road.At(-7, -0.4f), heading + 70, true);
    set.tour.Wait(1.5f);
    for (int i = 0; i < 3; i++) {
        const float aside = -1.5f + 1.5f * static_cast<float>(i);
        crew[static_cast<std::size_t>(i)]->Walk({road.At(i == 1 ? 4.4f : 3.5f, aside)}, 1.7f);
    }
    // The walks are 4.3 and 4.4 metres long, which takes about 2.5 to 2.6 seconds at 1.7. The
    // first blast thus goes off just as they arrive, three metres before the camera, with the car
    // 11 metres behind them.
    set.tour.Wait(2.55f);
    set.Explode(road.At(-7, -0.4f) + Up * 0.8f);
    // The second blast follows a little further back and to the side, so the picture catches two
    // fires of different age.
    set.tour.Wait(0.25f);
    set.Explode(road.At(-8, 2.4f) + Up * 0.6f);
    set.tour.Wait(0.2f);
    set.tour.Picture("blast", "the crew does not look back");
    set.SendHome();
}

/// Over the city by night.
void Patrol(FilmSet &set) {
    const Vec3 place(165, 44, 250);
    set.Frame(place + Vec3(9, 8, -6), place + Vec3(-3, 5.2f, 10), 18.9f);
    set.tour.Wait(4);
    // The heading of 330 fits the flight below: 60 metres to the left and 104 ahead is 30 degrees
    // left of straight on. In 2.6 seconds at 4 it covers about 10 of those 120 metres and is still
    // close to the camera.
    const Ride helicopter = set.Drive(Team::Cops, Cop, vehicle::Helicopter, place + Vec3(4, 8, -2), 330, true);
    helicopter.driver.Drive({place + Vec3(4, 8, -2), place + Vec3(-56, 8, 102)}, 4);
    set.tour.Wait(2.6f);
    set.tour.Picture("patrol", "a police helicopter over the city by night");
    set.SendHome();
}

/// Two on a motorcycle, along the beach.
void Getaway(FilmSet &set) {
    const Stretch road = StretchNear({190, 4, -330});
    const float heading = road.Heading();
    set.Frame(road.At(7, 2.3f) + Up * 0.8f, road.At(0, -1.6f) + Up * 1.2f, 18);
    set.tour.Wait(3);
    const Ride ride = set.Drive(Team::Robbers, Robber - 4, vehicle::Motorcycle, road.At(-40, -1), heading);
    // Seat 0 belongs to the driver, so the second robber takes seat 1. He must sit before the
    // motorcycle leaves.
    set.Call(Team::Robbers, Robber - 5, road.At(-39, 0), heading).SitIn(ride.vehicle, 1);
    set.tour.Wait(1);
    ride.driver.Drive({road.At(-40, -1), road.At(60, -1)}, 13);
    set.Await(ride, 5.5f);
    set.tour.Picture("getaway", "two on a motorcycle, along the beach");
    set.SendHome();
}

void CutTrailer(Tour &tour) {
    auto &server = NewOnline<GameServer>("Game server", [](GameServer &made) {
        made.info.serverType = ServerType::Private;
        made.info.gamePassword = "";
        made.info.deathmatchType = DeathmatchType::NoKilling;
    });
    FurnishServer(server);
    constexpr Vec2 Square{60, 230};
    JoinServer(tour, OnGround(Square), 20);
    PlayerController::Instance->ToggleMovieCamera(true);
    tour.Wait(1);
    tour.Hold("Move stick", 2, {0, -0.9f});
    tour.Picture("controls", "the player stands in the street, seen by the camera that flies with its own controls");
    // Kept in the player's data, so it is reset after the last scene along with the other camera
    // settings.
    PlayerData::Instance->SetMovieCameraHideNicknames(true);
    FilmSet set{tour, server};
    // The same double tap hides the interface here and brings it back after the last scene, so the
    // two calls must stay a pair.
    set.TapTwice("Hide interface");
    Chase(set);
    Standoff(set);
    Blast(set);
    Patrol(set);
    Getaway(set);
    set.TapTwice("Hide interface");
    PlayerController::Instance->ToggleMovieCamera(false);
    PlayerData::Instance->ResetMovieCameraSettings();
    tour.Wait(2); // the city arrives around him
    tour.Picture("back", "the player is where he was");
    // The player leaves first; only then may the server he was connected to go.
    LeaveServer(tour);
    server.Object().Destroy();
}

const Tour::Station filmStation{1180, "film", CutTrailer};

}

}
