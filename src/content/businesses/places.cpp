/*
 * Turns the named spots and zones of an open building into the positions, angles and boxes that a
 * robbery needs, and picks its sounds by the number of the business. PlacesOf collects lists of
 * spots by name, then overwrites single places and zones where the building has them. It leaves
 * the street to FindStreet, which places cars and cameras. Nothing is kept here between calls, and
 * SoundsOf works on its own.
 */
#include "content/businesses/places.h"

#include "content/businesses/showcases.h"
#include "content/city/brush.h"
#include "content/city/city.h"
#include "content/sounds/robbery_sounds.h"
#include "core/businesses.h"

#include <algorithm>

namespace content {

using namespace engine;
using city::FloorHeight;
using city::FromAbove;
using city::OnGround;
using city::OpenBuilding;
using city::Spot;
using game::HeistSpot;
using game::HeistZone;

namespace {

/// From the middle of a body to the floor below it.
HeistSpot Standing(const Spot &spot) { return {spot.position - Up, {0, spot.yaw, 0}}; }

// Sorted by the order of the names first and by the building's own order within a name. A name
// that the building lacks adds nothing, so the list may come back empty.
std::vector<HeistSpot> All(const OpenBuilding &building, std::initializer_list<const char *> names) {
    std::vector<HeistSpot> found;
    for (const char *name : names)
        for (const city::NamedSpot &one : building.spots)
            if (one.name == name) found.push_back(Standing(one.spot));
    return found;
}

/// Stays where it is when the business has no such place.
void Find(const OpenBuilding &building, const char *name, Vec3 &place) {
    // If a name occurs twice, the last one wins.
    for (const city::NamedSpot &one : building.spots)
        if (one.name == name) place = one.spot.position;
}

// The box stands on the floor and is as high as the storey, which is why its centre lies half the
// height up. Corners 0 and 2 are taken as opposite ones. Their difference may be negative on
// either axis when the building is turned, hence the absolute value.
void Find(const OpenBuilding &building, const char *name, HeistZone &place) {
    for (const city::NamedZone &one : building.zones) {
        if (one.name != name) continue;
        const city::Outline corners = one.area.Corners();
        const Vec2 size = glm::abs(corners[2] - corners[0]);
        const float height = building.plan->height;
        place = {OnGround(one.area.centre, FloorHeight + height / 2), {size.x, height, size.y}};
    }
}

/// Stands at the first place and looks at the second.
HeistSpot LookingAt(Vec3 from, Vec3 at) { return {from, ToAngles(LookRotation(at - from))}; }

/// Metres before the eye without a lamp post, a tree or the like that would stand large in the picture.
float FreeView(Vec3 eye, Vec3 way) {
    // Anything farther than this counts as equally free, so that a distant tree does not decide
    // between two good places. Things behind the eye are left out, and so are those farther aside
    // than ahead plus half a metre: 6 m ahead, one 6.2 m aside counts and one 7 m aside does not.
    constexpr float enough = 9;
    float free = enough;
    for (const city::PlacedThing &thing : city::TheCity().things) {
        const Vec3 to = thing.position - eye;
        const float ahead = glm::dot(to, way), aside = std::abs(glm::dot(to, glm::cross(Up, way)));
        if (ahead > 0 && aside < ahead + 0.5f) free = std::min(free, ahead);
    }
    return free;
}

/// Before the shops of the petrol stations cars stop on the stations' own ground, the nose to the shop.
HeistSpot OnForecourt(const OpenBuilding &building, float across, float before) {
    // The building's own axes: a negative second value lies on the street side. Facing the back
    // edge of the area turns the nose to the shop.
    return {OnGround(building.area.At(across, -before), city::GroundHeight),
        {0, city::YawTowards(building.area.Back()), 0}};
}

// The order matters: the scene camera is worked out from the police cars' place after that has
// been moved up the road.
void FindStreet(const OpenBuilding &building, game::BusinessPlaces &places) {
    // Keeps the height of the spot, whereas Standing goes down by one metre.
    const auto onRoad = [](const Spot &spot) { return HeistSpot{spot.position, {0, spot.yaw, 0}}; };
    const bool station = business::IsGasStation(building.business);
    places.policeCarsSpawn = places.fbiCarSpawn = onRoad(building.policeCar);
    places.policeCarsCheckpoint = station ? OnForecourt(building, -9.5f, 20) : onRoad(building.arrival);
    places.robbersCarSpawn = station ? OnForecourt(building, 11.5f, 17) : onRoad(building.getawayCar);
    places.playerSpawn = onRoad(building.missionStart);

    // First the police car that comes up the road, seen from the kerb. It starts behind the zebra crossings: cars shun
    // them, and it would swerve into the oncoming lane.
    constexpr float nearer = 34; // metres
    const Vec3 way = FromAngles(places.policeCarsSpawn.angles) * Forward;
    // The FBI car got its place before this shift, so it stays 34 m behind.
    places.policeCarsSpawn.position += way * nearer;
    const Vec3 car = places.policeCarsSpawn.position + Up;
    // So many metres in front of the car, 2.8 m to the side and 1.4 m above the car's place.
    const auto eyeAt = [&](float ahead) { return car + way * ahead + glm::cross(Up, way) * 2.8f + Up * 0.4f; };
    // Sorted by preference, from 24 m outwards in both directions. Of equal views max_element
    // takes the first: if 24 m has 6 m free, and 25 and 23 both have 9, the camera stands at 25.
    constexpr float distances[]{24, 25, 23, 26, 22, 27, 21, 28, 20};
    const float clearest =
        *std::ranges::max_element(distances, {}, [&](float ahead) { return FreeView(eyeAt(ahead), -way); });
    places.sceneCamera = LookingAt(eyeAt(clearest), car + Up * 0.5f);
    // Then the business, with its sign above the dialog that will cover the middle
    constexpr float aboveTheMiddle = 22; // degrees
    // Twelve metres out from the street edge of the area and seven to one side, for a slanting
    // view of the front.
    const Vec3 eye = OnGround(building.area.At(-7, -building.area.half.y - 12), FloorHeight + 1.2f);
    HeistSpot view = LookingAt(eye, city::SignOf(building));
    // A larger x angle looks farther down, which lifts the sign in the picture.
    view.angles.x += aboveTheMiddle;
    places.cameraPos2 = places.uiCamera = view;
}

}

// A number without a building throws, by at(). Whatever the building does not name keeps the
// default of BusinessPlaces.
game::BusinessPlaces PlacesOf(int business) {
    const OpenBuilding &building = city::TheCity().openBuildings.at(static_cast<std::size_t>(business));
    game::BusinessPlaces places;
    places.centre = OnGround(building.area.centre, FloorHeight);

    const auto all = [&](auto... names) { return All(building, {names...}); };
    places.workerSpawn = all("workerSpawn");
    places.heistActorSpawn = all("heistActorSpawn");
    places.otherActorsSpawns = all("otherActorsSpawns");
    places.securitySpawns = all("securitySpawns");
    places.randomCops = all("randomCops");
    places.staticCops = all("staticCops");
    places.copsSpawns = all("copsSpawns");
    // Buildings may use any of these names; the list keeps this order.
    places.swatSpawns = all("swatSpawn", "swatSpawn1", "swatSpawn2", "swatSpawns");
    places.fbiSpawns = all("fbiSpawns");
    places.swatProtectPos = all("swatProtectPos");
    places.fbiProtectPos = all("fbiProtectPos");
    places.robbersSpawns = all("robbersSpawns");
    places.copCheckpoints = all("copCheckpoints");
    // Only one place is wanted here, so the first counts.
    if (const auto before = all("ejectPos"); !before.empty()) places.ejectPos = before[0];

    Find(building, "plantBombObjective", places.plantBombObjective);
    Find(building, "collectObjective", places.collectObjective);
    Find(building, "plantDrillObjective", places.plantDrillObjective);
    Find(building, "startHackingObjective", places.startHackingObjective);
    Find(building, "cashRegister1", places.cashRegister1);
    Find(building, "cashRegister2", places.cashRegister2);
    // AddCases builds its panes from the same cases, so their triangle ranges fit the mesh that is
    // drawn.
    places.jewelleryData = ShowcasesOf(business).cases;

    Find(building, "heistTrigger", places.heistTrigger);
    Find(building, "heistTrigger2", places.heistTrigger2);
    Find(building, "heistTrigger3", places.heistTrigger3);
    Find(building, "objectiveTrigger", places.objectiveTrigger);
    Find(building, "collectTrigger", places.collectTrigger);
    Find(building, "exitTrigger", places.exitTrigger);
    Find(building, "bombTrigger", places.bombTrigger);
    Find(building, "vaultTrigger", places.vaultTrigger);
    Find(building, "customTrigger1", places.customTrigger1);
    Find(building, "customTrigger2", places.customTrigger2);
    Find(building, "customTrigger3", places.customTrigger3);
    FindStreet(building, places);
    return places;
}

game::HeistSounds SoundsOf(int business) {
    // One for each business by its number, so 4 has the buzzer. The number must lie between 0 and
    // 9.
    constexpr Alarm alarms[]{Alarm::Whoop, Alarm::Whoop, Alarm::Bell, Alarm::Bell, Alarm::Buzzer, Alarm::TwoTone,
        Alarm::Bell, Alarm::TwoTone, Alarm::Buzzer, Alarm::Buzzer};
    return {.alarm = RobberySounds::AlarmRings(alarms[business]),
        .chargeSet = RobberySounds::ChargeSet(),
        .chargeBeep = RobberySounds::ChargeBeep(),
        .chargeCountdown = RobberySounds::ChargeCountdown(),
        .vaultLands = RobberySounds::VaultSlams(),
        .till = RobberySounds::Till(),
        .safeOpens = RobberySounds::DrillBreaksThrough(),
        .consoleDone = RobberySounds::ConsoleDone(),
        .consoleRefuses = RobberySounds::ConsoleRefuses(),
        .cash = RobberySounds::Cash(),
        .jewels = RobberySounds::Jewels()};
}

}
