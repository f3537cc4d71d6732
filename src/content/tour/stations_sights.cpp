/*
 * Pictures places of the city at noon and at night, then shoots at a wall to show the holes.
 * SeeSights takes its places from a fixed table, from the fronts of three businesses and from the
 * first fitting yard, and hands each to Look. The shots need the position and view that the last
 * Look has left, so the yard has to come last.
 */
#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/businesses.h"
#include "weapons/weaps_manager.h"
#include "world/sky_manager.h"

namespace content {

using namespace game;

namespace {

// Both are points on the plan; SeeSights passes their difference to Look, for the shops (-17.5,
// 23).
struct Sight {
    const char *name;
    Vec2 from, towards;
    bool onStreet = false;
};
constexpr Sight sights[]{{"shops", {23.2f, 449}, {5.7f, 472}, true}, {"corner", {25.5f, 286}, {6, 262}, true},
    {"bank", {52, 281}, {52, 300}}, {"docks", {-232, -96}, {-262, -78}}, {"hotel", {60, -297}, {75, -280}},
    {"beach", {34, -349}, {90, -362}}, {"lake", {-112, 262}, {-118, 206}}, {"gardens", {435, 250}, {418, 285}}};

/// One place at noon and at night.
void Look(Tour &tour, const char *name, Vec2 place, Vec2 towards, bool onStreet = false) {
    // Here towards is a direction and no longer a point; the plan's y becomes the world's z.
    const float yaw = YawOf(LookRotation({towards.x, 0, towards.y}));
    Appear(tour, OnGround(place) + Up, {0, yaw, 0});
    for (const auto &[hour, time] : {std::pair{12.0f, "noon"}, {23.0f, "night"}}) {
        SkyManager::Instance->SetTime(hour, true);
        tour.Wait(0.5f);
        // Done again for each hour, so that the night picture has its street life as well.
        if (onStreet) AwaitStreetLife(tour, {place.x, 0, place.y}, yaw);
        tour.Picture(fmt::format("{}-{}", name, time), fmt::format("{} at {}", name, time));
    }
}

/// Streets and shores, before doors, in a yard and on a lawn.
void SeeSights(Tour &tour) {
    const city::City &town = city::TheCity();
    for (const Sight &sight : sights)
        Look(tour, sight.name, sight.from, sight.towards - sight.from, sight.onStreet);
    for (const auto &[business, name] :
        {std::pair{business::StationA, "police"}, {business::Casino, "casino"}, {business::WatchShop, "watches"}}) {
        const city::Footprint &area = town.openBuildings[static_cast<std::size_t>(business)].area;
        // Half the depth reaches the facade and 16 more lie before it: with a half.y of 10 he
        // stands 26 from the middle.
        const Vec2 front = area.Back() * -1.0f;
        Look(tour, name, area.At(0, 0) + front * (area.half.y + 16), -front);
    }
    for (const city::Building &building : town.buildings) { // the first yard behind a shop with room to stand in
        // The test for empty parts must come before parts[0] is read.
        if (!building.front || building.parts.empty() || building.parts[0].wall != city::Row::ShopFront) continue;
        const city::Footprint &area = building.parts[0].area;
        const Vec2 back = area.Back(), place = area.At(0, 0) + back * (area.half.y + 5);
        const city::Ground *ground = town.GroundAt(place);
        // Off the known ground there is nothing to stand on, and a road is no yard; the search
        // goes on with the next building.
        if (!ground || ground->surface == city::Surface::Road) continue;
        // Looks back at the house, but aside: for a back of (0, 1) this gives (0.5, -1), about 27
        // degrees off the straight view.
        Look(tour, "yard", place, {-back.x + back.y * 0.5f, -back.y - back.x * 0.5f});
        break;
    }
    SkyManager::Instance->SetTime(12, true);
    WeapsManager::Instance->SelectWeapon(2);
    tour.Wait(2);
    tour.Drag("Look pad", {-70, 0}, 0.2f); // to where the wall is bare
    for (int shot = 0; shot < 3; ++shot) {
        tour.Hold("Fire", 0.1f);
        // Moves the aim after each shot, so that the three holes lie apart.
        tour.Drag("Look pad", {18, 6}, 0.2f);
    }
    tour.Picture("holes", "what three shots leave in the wall");
    SkyManager::Instance->SetTime(12, false);
}

const Tour::Station sightsStation{31, "sights", SeeSights};

}

}
