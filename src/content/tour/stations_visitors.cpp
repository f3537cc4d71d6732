/*
 * Sends a cop through the open businesses, one after another, and takes a picture inside each. The
 * table says which business, where he stands and what he looks at, and a single loop does the
 * rest, so a new visit needs only a new row. All visits share one game.
 */
#include "content/city/city.h"
#include "content/tour/errand.h"
#include "content/tour/road.h"
#include "core/businesses.h"

namespace content {

namespace {

using enum game::business::Number;

/// Where he stops and where he looks, in letters of the floor plan.
struct Visit {
    int business;
    const char *name, *seen;
    // Fractions lie between two letters: 11.5 is halfway from the eleventh to the twelfth.
    engine::Vec2 stand, look;
};

constexpr Visit visits[]{
    {GasStation, "shop-customers", "somebody buys petrol", {9, 9}, {5, 5}},
    {BetCenter, "betting", "their money is on a horse", {14, 11.5f}, {10, 6}},
    {JewelryStore, "jewelry-customers", "they look for a ring", {11.5f, 12}, {10, 8}},
    {Casino, "casino-players", "an afternoon in the casino", {10, 11}, {13, 8.4f}},
    {CentralBank, "bank-customers", "the bank is open", {12.6f, 14}, {9, 11}},
    {WatchShop, "watch-customers", "what does that one cost?", {9, 11}, {9, 5}},
    {BlueCorp, "reception", "somebody waits to be received", {14, 16}, {10, 12}},
    {StationA, "front-desk", "the station's front desk", {20, 21.8f}, {15, 20}},
};

/// A cop on his round: the businesses are open.
void VisitBusinesses(Tour &tour) {
    BeginAnew(tour, "Cops");
    for (const Visit &visit : visits) {
        const city::OpenBuilding &building = city::TheCity().openBuildings.at(static_cast<std::size_t>(visit.business));
        const city::Spot outside = FrontDoor(visit.business).outside;
        // The yaw of the spot outside points away from the door. He appears 4 m out along it and
        // is turned by 180 degrees, so that he faces the entrance.
        const engine::Vec3 away = engine::FromAngles(0, outside.yaw, 0) * engine::Forward;
        Appear(tour, outside.position + away * 4.0f, {0, outside.yaw + 180, 0});
        Errand cop(tour);
        cop.PutWeaponAway();
        cop.EnterBusiness(visit.business);
        cop.WalkTo(building.OnLetter(visit.stand.x, visit.stand.y).position, 0.5f);
        // Raised by 1.3 m, as the plan gives a place on the floor.
        cop.Face(building.OnLetter(visit.look.x, visit.look.y).position + engine::Up * 1.3f);
        cop.LetGo();
        tour.Wait(2);
        tour.Picture(visit.name, visit.seen);
    }
}

const Tour::Station visitorsStation{1011, "visitors", VisitBusinesses};

}

}
