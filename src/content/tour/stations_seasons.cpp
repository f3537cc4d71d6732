/*
 * Pictures the city in its Halloween and Christmas dress. Celebrate writes the settings, begins a
 * new game with them, and then goes from place to place with StandIn, which sets position, view
 * and hour before each picture. Halloween includes a hunt for a hidden candy, Christmas ends with
 * fireworks bought at the beach. The settings outlast a game, so the last line switches Christmas
 * off again.
 */
#include "content/tour/tour.h"

#include "content/city/city.h"
#include "content/tour/road.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/settings.h"
#include "player/game_manager.h"
#include "player/player_position.h"
#include "ui/floating_shops.h"
#include "world/halloween_candy.h"
#include "world/sky_manager.h"

namespace content {

using namespace engine;
using namespace game;

namespace {

/// A new game with these settings, as if the server had said so.
void BeginWith(Tour &tour, int halloween, int christmas) {
    // Both are written before the game begins, so that the new city is made with them. Each call
    // sets the pair, which also ends the season before.
    Settings::SetInt("halloweenDecorations", halloween);
    Settings::SetInt("ChristmasDecorations", christmas);
    BeginAnew(tour);
}

void StandIn(Tour &tour, Vec3 place, Vec3 angles, float hour) {
    Appear(tour, place, angles);
    SkyManager::Instance->SetTime(hour, true);
    tour.Wait(2.5f);
}

// Place and view are shared by both seasons, so their street pictures can be laid side by side.
constexpr Vec3 Street{236.5f, 4.1f, 388}, AlongIt{0, 0, 0}, MansionDoor{351, 4.1f, -221.8f}, ToTheMansion{0, 90, 0};

/// In the garden before a house.
void StandAtHouse(Tour &tour, int number, float hour) {
    const city::Spot &door = city::TheCity().houses.at(static_cast<std::size_t>(number)).doors.front();
    // 6.5 out from the door along its own direction; StandIn then turns him by 180 degrees to look
    // back at the house.
    const Vec3 out = FromAngles(0, door.yaw, 0) * Forward, place = door.position + out * 6.5f;
    StandIn(
        tour, {place.x, city::TheCity().HeightAt({place.x, place.z}) + 1.1f, place.z}, {0, door.yaw + 180, 0}, hour);
}

/// Through the mansion's front door, and to the candy that is hidden there.
void HuntCandy(Tour &tour) {
    ComeToHouse(tour, Mansion);
    tour.Tap("Door handle");
    tour.Wait(2);
    tour.Picture("mansion-hall", "pumpkins and webs in the great hall");
    const HalloweenCandyManager &hunt = *HalloweenCandyManager::Instance;
    // -1 stands for no candy. The spawn index is read only after this wait, since before it there
    // may be no valid one.
    tour.WaitUntil("a candy to be hidden", 10, [&] { return hunt.CurrentCandyType != -1; });
    const Vec3 candy = hunt.candySpawns.at(static_cast<std::size_t>(hunt.lastSpawnIndex))->Position();
    // 1.8 away is near enough to see the candy without picking it up; the second move puts him
    // right on it.
    PlayerPosition::Instance->SetPlayerPosition(candy + Vec3(0, 0, -1.8f), Zero, false, false);
    tour.Wait(2.5f); // who has just appeared is noticed a little later
    tour.Picture("candy", "a candy, seen from near by only");
    PlayerPosition::Instance->SetPlayerPosition(candy, Zero, false, false);
    tour.Wait(2);
    tour.Picture("candy-found", "the reward");
    // The reward dialog would otherwise lie over whatever comes next.
    tour.Tap("Close dialog");
}

/// The same street twice, the mansion, and a show over the harbour.
void Celebrate(Tour &tour) {
    BeginWith(tour, 1, 0);
    StandIn(tour, Street, AlongIt, 19.6f);
    tour.Picture("halloween-street", "pumpkins, ghosts in the trees and orange lamps");
    StandAtHouse(tour, 3, 21);
    tour.Picture("halloween-suburb", "tombstones and webs at the houses");
    StandIn(tour, MansionDoor, ToTheMansion, 22);
    tour.Picture("haunted-mansion", "mist, and a pumpkin that knows something");

    HuntCandy(tour);

    BeginWith(tour, 0, 1);
    StandIn(tour, Street, AlongIt, 19.6f);
    tour.Picture("christmas-street", "the same street under snow, with its lights");
    StandIn(tour, Street, AlongIt, 11);
    tour.Picture("christmas-noon", "by day");
    StandAtHouse(tour, 3, 16);
    tour.Picture("christmas-house", "a wreath, candy canes and lights at a door");
    StandIn(tour, {-60, 4.1f, 262}, {0, 222, 0}, 15);
    tour.Picture("frozen-lake", "the lake has frozen over");

    StandIn(tour, {52, 4.1f, 209}, Zero, 18.2f);
    tour.Picture("christmas-square", "snow cannons round the tree in the centre");

    const city::Vec2 stand = city::ThePlan().fireworks;
    // The plan is flat, so its y is the world's z. He stands 2.4 and 4.2 away from the stand, a
    // direction of about 30 degrees, which the yaw of 32 meets.
    StandIn(tour, {stand.x - 2.4f, 4.5f, stand.y - 4.2f}, {-2, 32, 0}, 22.5f);
    // Given before the purchase, so that it cannot fail for want of money.
    PlayerData::Instance->GivePlayerMoney(20000);
    tour.Wait(0.5f);
    tour.Picture("fireworks-stand", "the stand at the beach");
    tour.Tap("Buy fireworks");
    StandIn(tour, {stand.x - 6, 4.5f, stand.y - 6}, {-38, 200, 0}, 22.5f);
    tour.Picture("fireworks-begin", "the first rockets");
    // Counted from the purchase with the 2.5 seconds in StandIn: this picture comes after about 9
    // seconds, the finale after about 26. A change to either wait shifts both.
    tour.Wait(6.6f);
    tour.Picture("fireworks", "stars over the harbour");
    tour.Wait(16.5f);
    tour.Picture("fireworks-finale", "the last and largest");
    Settings::SetInt("ChristmasDecorations", 0);
}

const Tour::Station seasons{99, "seasons", Celebrate};

}

}
