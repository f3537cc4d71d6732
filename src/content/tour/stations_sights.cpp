#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "weapons/weaps_manager.h"
#include "world/sky_manager.h"

namespace content {

using namespace game;

namespace {

/// Before doors, in a yard and on a lawn, at noon and at night.
void SeeSights(Tour &tour) {
    constexpr int Casino = 4, Police = 8;
    const city::City &town = city::TheCity();
    const auto look = [&](const char *name, Vec2 place, float yaw) {
        Appear(tour, city::OnGround(place, town.HeightAt(place)) + Up, {0, yaw, 0});
        for (const auto &[hour, time] : {std::pair{12.0f, "noon"}, {23.0f, "night"}}) {
            SkyManager::Instance->SetTime(hour, true);
            tour.Wait(0.5f);
            tour.Picture(fmt::format("{}-{}", name, time), fmt::format("{} at {}", name, time));
        }
    };
    for (const auto &[business, name] : {std::pair{Police, "police"}, {Casino, "casino"}}) {
        const city::Footprint &area = town.openBuildings[static_cast<std::size_t>(business)].area;
        const Vec2 front = area.Back() * -1.0f;
        look(name, area.At(0, 0) + front * (area.half.y + 16), YawOf(LookRotation({-front.x, 0, -front.y})));
    }
    for (const city::Building &building : town.buildings) { // the first yard behind a shop with room to stand in
        if (!building.front || building.parts.empty() || building.parts[0].wall != city::Row::ShopFront) continue;
        const city::Footprint &area = building.parts[0].area;
        const Vec2 back = area.Back(), place = area.At(0, 0) + back * (area.half.y + 5);
        const city::Ground *ground = town.GroundAt(place);
        if (!ground || ground->surface == city::Surface::Road) continue;
        look("yard", place, YawOf(LookRotation({-back.x + back.y * 0.5f, 0, -back.y - back.x * 0.5f})));
        break;
    }
    SkyManager::Instance->SetTime(12, true);
    WeapsManager::Instance->SelectWeapon(2);
    tour.Wait(2);
    for (int shot = 0; shot < 3; ++shot) {
        tour.Hold("Fire", 0.1f);
        tour.Drag("Look pad", {18, 6}, 0.2f);
    }
    tour.Picture("holes", "what three shots leave in the wall");
    SkyManager::Instance->SetTime(12, false);
}

const Tour::Station sightsStation{31, "sights", SeeSights};

}

}
