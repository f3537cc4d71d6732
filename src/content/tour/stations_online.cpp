/*
 * Runs a game server beside the game, joins it, and lets further clients without a game of their
 * own play the other people. One station follows a single other player who stands, walks, shoots,
 * dies, comes back and drives; the other sets eight players of both teams so close that their
 * names could overlap. A client is waited for until it has a number, then spawned, then waited for
 * until its body is built in the player's game. At the end the clients leave first, then the
 * player, and the server goes last.
 */
#include "content/tour/online.h"
#include "content/tour/road.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "vehicles/vehicle_info.h"
#include "world/sky_manager.h"

#include <algorithm>

/// A game server, and another player on it who walks and drives past.
namespace content {

using namespace game;

namespace {

constexpr Vec3 Quarter{168, 4.2f, 262};
// How far beside the middle of the street the player stands; the others are placed nearer to it.
constexpr float Kerb = 6;
constexpr int Saloon = 101;

void FightWith(Tour &tour, services::BareClient &other) {
    constexpr int Pistol = 2;
    CharacterInfo &player = *GameManager::Instance->playerCharacterInfo;
    // The body that the player's own game shows for the other one. It is watched below to see when
    // he dies.
    const CharacterInfo &body =
        *MPClient::Instance->playersList->GetPlayerData(other.number).controlledCharacter->characterInfo;
    // Goes a tenth of the way along the ground: from 10 away, he takes a step of 1.
    other.Walk({other.Place() + Flat(player.Position() - other.Place()) * 0.1f}); // and so faces him
    other.Draw(Pistol);
    tour.Wait(1);
    for (int shot = 0; shot < 3; shot++) {
        other.Shoot(MPClient::Instance->myPlayerId, player.Position());
        tour.Wait(0.3f);
    }
    tour.Picture("shoots", fmt::format("he shoots the player, who has {} health left", player.health->GetHealth()));
    // A third client does the shooting, so that the other player dies by a hand that isn't the
    // player's. Its number has to be there before it can draw.
    auto &third = NewOnline<services::BareClient>("Third player", [](services::BareClient &one) { one.name = "Eve"; });
    tour.WaitUntil("a third player", 10, [&] { return third.number > 0; });
    third.Draw(Pistol);
    // Ends with his death or after 30 shots, which take about nine seconds. The shots aim one
    // above his position, as that lies at his feet.
    for (int shot = 0; shot < 30 && body.IsAlive(); shot++) {
        third.Shoot(other.number, body.Position() + Up);
        tour.Wait(0.3f);
    }
    tour.Wait(2);
    tour.Picture("shot", "somebody has shot him");
    third.Leave();
    // A dead player comes back by spawning again, here at the spot where he fell.
    other.Spawn(other.Place(), 0);
    tour.Wait(2);
    tour.Picture("back", "he lives again");
    third.Object().Destroy();
}

void PlayOnline(Tour &tour) {
    auto &server = NewOnline<services::GameServer>("Game server");
    Stretch street = StretchNear(Quarter);
    // Moves the origin of the street five along it; the places given by At below are measured from
    // there.
    street.middle = street.At(5); // clear of a letter box
    JoinServer(tour, street.At(0, Kerb), street.Heading() - 90);
    SkyManager::Instance->SetTime(12, true);

    auto &other = NewOnline<services::BareClient>("Other player", [](services::BareClient &one) { one.name = "Max"; });
    tour.WaitUntil("another player", 10, [&] { return other.number > 0; });
    MPPlayerData &max = MPClient::Instance->playersList->GetPlayerData(other.number);
    // 6 - 4 = 2 from the middle, so he passes four in front of the player at the kerb.
    constexpr float Near = Kerb - 4;
    other.Spawn(street.At(-4, Near), street.Heading());
    // The body is missing at first and then built step by step; a picture before it is complete
    // would show too little.
    tour.WaitUntil("his body", 20,
        [&] { return max.controlledCharacter && max.controlledCharacter->characterInfo->GenerationComplete(); });
    tour.Wait(1);
    tour.Picture("stands", "another player stands on the road, his name above him");
    other.Walk({street.At(3, Near)});
    tour.Wait(2);
    tour.Picture("walks", "he walks past");
    tour.WaitUntil("his walk", 10, [&] { return other.Arrived(); });
    FightWith(tour, other);

    const int car = server.AddVehicle(Saloon, street.At(-3), street.Heading());
    // The list may know the car before it stands in the world, so both are asked for.
    tour.WaitUntil("his car", 20, [&] {
        const auto vehicle = MPClient::Instance->vehiclesList->GetVehicleInfo(car);
        return vehicle && vehicle->spawnedCar;
    });
    tour.Wait(3); // it settles on its wheels
    other.SitIn(car, 0);
    tour.Wait(1);
    tour.Picture("sits", "he sits at the wheel of a car");
    // Keeps the car at the height where it came to rest. If it stands at 4.7 and the street's
    // middle at 4.2, 0.5 is added to both ends of the drive, and it neither sinks nor floats.
    const Vec3 wheels = Up * (MPClient::Instance->vehiclesList->GetVehicleInfo(car)->spawnedCar->Position().y -
                                 street.middle.y); // as high as it stands
    other.Drive({street.At(-3) + wheels, street.At(15) + wheels}, 5);
    tour.Wait(1);
    tour.Picture("drives", "he drives past");
    tour.WaitUntil("his drive", 20, [&] { return other.Arrived(); });
    other.Leave();
    // The number is written out, so this relies on the server having given him number 2.
    tour.WaitUntil("his leave", 10, [&] { return !MPClient::Instance->playersList->IsPlayerConnected(2); });
    other.Object().Destroy();

    LeaveServer(tour);
    server.Object().Destroy();
}

/// Four of each side, some close together.
void TellFriends(Tour &tour) {
    auto &server = NewOnline<services::GameServer>("Game server");
    const Stretch street = StretchNear(Quarter);
    JoinServer(tour, street.At(-8), street.Heading());
    SkyManager::Instance->SetTime(12, true);
    std::vector<Ref<services::BareClient>> others;
    constexpr const char *Names[]{"Ada", "Bert", "Clara", "Dan", "Emil", "Fay", "Gus", "Hana"};
    for (int i = 0; i < 8; i++) {
        // Even numbers are robbers, odd ones cops, so each pair below has one of both.
        others.emplace_back(NewOnline<services::BareClient>("Other player", [&](services::BareClient &one) {
            one.name = Names[i];
            one.team = i % 2 ? Team::Cops : Team::Robbers;
        }));
        tour.WaitUntil("another player", 10, [&] { return others.back()->number > 0; });
        // Pairs stand 7 apart along the street, on alternate sides, and partners are 1 apart
        // across it. Players 0 and 1 stand at 0 along and -1.7 and -0.7 across; 2 and 3 at 7 along
        // and 1.1 and 2.1 across.
        others.back()->Spawn(street.At(i / 2 * 7.0f, (i % 2 ? 0.7f : -0.3f) + 1.4f * (i / 2 % 2 ? 1.0f : -1.0f)),
            street.Heading() + 180);
    }
    tour.WaitUntil("their bodies", 30, [&] {
        return std::all_of(others.begin(), others.end(), [](const auto &one) {
            const auto &body = MPClient::Instance->playersList->GetPlayerData(one->number).controlledCharacter;
            return body && body->characterInfo->GenerationComplete();
        });
    });
    tour.Wait(2);
    tour.Picture("friends", "who belongs to him?");
    // The queue has 1.5 between neighbours lengthwise and hardly anything sideways, so names lie
    // behind each other. The row has 0.9 sideways.
    for (const auto &[name, apart, ahead] : {std::tuple{"queue", 0.05f, 1.5f}, {"row", 0.9f, 0.1f}}) {
        for (std::size_t i = 0; i < others.size(); i++) {
            const auto place = static_cast<float>(i);
            // Subtracting 3.5 centres the eight on the street: in the row they reach from -3.15 to
            // 3.15. Spawning again serves to move them at once.
            others[i]->Spawn(street.At(1 + place * ahead, (place - 3.5f) * apart), street.Heading() + 180);
        }
        tour.Wait(3);
        tour.Picture(name, "everybody's name can be read");
    }
    for (const auto &one : others) {
        one->Leave();
        one->Object().Destroy();
    }
    LeaveServer(tour);
    server.Object().Destroy();
}

const Tour::Station onlineStation{1200, "online", PlayOnline}, friendsStation{1201, "friend or foe", TellFriends};

}

}
