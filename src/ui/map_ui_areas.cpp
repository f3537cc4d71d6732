/*
 * Draws two kinds of circles on the small and the big map. Alone, the wanted area gets its place
 * and size from `UpdateWantedArea`; online it grows by a routine on the small map and later
 * follows the player. Danger zones borrow a pair of pictures from `highRiskAreas`, whose tint
 * `UpdateHighRiskAreas` sets by the player's distance.
 */
#include "ui/map_ui_manager.h"

#include "core/game_controller.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/sphere_zone.h"

/// Tinted ground beneath the icons: where the police look for the player, and where it is dangerous.
namespace game {

namespace {

// At 50 a second the area is full grown after 6 seconds, and follows the player after 4.
constexpr float GrowthSpeed = 50, FullGrown = 300, Follows = 200; // units, and units a second
constexpr float LargerInside = 10;

void Put(const Ref<Image> &area, Vec2 place, float size) {
    UiRect &rect = *area->Get<UiRect>();
    rect.SetAnchoredPosition(place);
    rect.SetSizeDelta(Vec2(size));
}

}

// The wanted player

void MapUIManager::ShowWantedArea() {
    Image &mini = *miniMapData.wantedArea, &big = *bigMapData.wantedArea;
    mini.color = big.color = wantedAreaColor;
    if (!Online()) {
        for (Image *area : {&mini, &big}) {
            // Nothing is seen until `UpdateWantedArea` gives a size.
            area->Get<UiRect>()->SetSizeDelta({0, 0});
            area->SetEnabled(true);
        }
        return;
    }
    big.SetEnabled(false);
    // Already growing or grown; starting over would shrink it to nothing.
    if (mini.IsEnabled()) return;
    Put(mini, PlayerOnMap(), 0);
    mini.SetEnabled(true);
    Stop(wantedRoutine);
    Start(wantedRoutine, GrowWantedArea());
}

Routine MapUIManager::GrowWantedArea() {
    for (float size = 0; size < FullGrown; co_await NextFrame()) {
        size += GrowthSpeed * Time::Delta();
        // The last step may pass `FullGrown` by a little.
        miniMapData.wantedArea->Get<UiRect>()->SetSizeDelta(Vec2(size));
    }
}

void MapUIManager::FollowWantedPlayer() {
    UiRect &area = *miniMapData.wantedArea->Get<UiRect>();
    // Until it is larger than 200 the circle stays where the player was when it appeared.
    if (Multiplayer::Instance->PlayerWantedTime() > 0 && area.Size().x > Follows)
        area.SetAnchoredPosition(PlayerOnMap());
}

void MapUIManager::UpdateWantedArea(Vec3 center, float radius) {
    // Only the view on show is moved, the small map first.
    if (miniMapShown || bigMapShown)
        Put(miniMapShown ? miniMapData.wantedArea : bigMapData.wantedArea, WorldToMap(center), areaSizeFactor * radius);
}

void MapUIManager::HideWantedArea() {
    // Otherwise the routine would go on resizing a hidden picture.
    Stop(wantedRoutine);
    miniMapData.wantedArea->SetEnabled(false);
    bigMapData.wantedArea->SetEnabled(false);
}

// Dangerous ground

MapUIManager::HighRiskAreaMapInfo &MapUIManager::AddHighRiskArea() {
    HighRiskAreaMapInfo &area = highRiskAreas.emplace_back();
    const auto beneath = [](const Template &picture, const Ref<Image> &map) {
        SceneObject &made = picture.Copy(&map->Object());
        made.MoveToFront();
        // Off until `ShowHighRiskArea` has given it a place and a size.
        made.Need<Image>().SetEnabled(false);
        return Ref<Image>(made.Get<Image>());
    };
    area.bigMapImage = beneath(bigMapArea, bigMapImage);
    area.miniMapImage = beneath(miniMapArea, miniMapImage);
    return area;
}

void MapUIManager::ShowHighRiskArea(std::shared_ptr<SphereZone> zone) {
    // The zone itself remembers that it is shown, so a second call doesn't take another pair of
    // pictures.
    if (zone->shownOnMap) return;
    zone->shownOnMap = true;
    // An entry without a zone is free again; new pictures are made only when there is none.
    const auto free = std::find_if(
        highRiskAreas.begin(), highRiskAreas.end(), [](const HighRiskAreaMapInfo &area) { return !area.currentArea; });
    HighRiskAreaMapInfo &area = free != highRiskAreas.end() ? *free : AddHighRiskArea();
    for (const Ref<Image> &image : {area.miniMapImage, area.bigMapImage}) {
        image->color = colors::Clear; // until the next look at how near the player is
        Put(image, WorldToMap(zone->center), areaSizeFactor * zone->radius);
        image->SetEnabled(true);
    }
    // Last, because the zone is still read above and the move empties the pointer.
    area.currentArea = std::move(zone);
}

void MapUIManager::HideHighRiskArea(const std::shared_ptr<SphereZone> &zone) {
    if (!zone->shownOnMap) return;
    zone->shownOnMap = false;
    for (HighRiskAreaMapInfo &area : highRiskAreas) {
        if (area.currentArea != zone) continue;
        area.miniMapImage->SetEnabled(false);
        area.bigMapImage->SetEnabled(false);
        // Frees the entry and its pictures for the next zone.
        area.currentArea = nullptr;
        return;
    }
}

/// The tint is full inside and at the rim, and gone one radius outside.
void MapUIManager::UpdateHighRiskAreas(bool bothViews) {
    const Vec3 player = playerPosition->Position();
    for (const HighRiskAreaMapInfo &area : highRiskAreas) {
        if (!area.currentArea) continue;
        const SphereZone &zone = *area.currentArea;
        Color tint = highRiskAreaColor;
        if (!zone.ContainsPoint(player)) {
            // The nearest point of the rim. With radius 10 and the player 15 from the centre it is
            // 5 away, so 1 - 25 / 100 leaves 0.75 of the tint; at 20 nothing is left.
            const Vec3 rim = zone.center + Normalized(player - zone.center) * zone.radius;
            tint.a *= Clamp01(1 - SquaredDistance(player, rim) / (zone.radius * zone.radius));
        }
        area.miniMapImage->color = tint;
        // The big map's tint is renewed only when asked for.
        if (bothViews) area.bigMapImage->color = tint;
    }
}

void MapUIManager::SizeHighRiskAreas() {
    for (const HighRiskAreaMapInfo &area : highRiskAreas)
        if (area.currentArea)
            area.miniMapImage->Get<UiRect>()->SetSizeDelta(
                Vec2(areaSizeFactor * area.currentArea->radius * (inInterior ? LargerInside : 1)));
}

}
