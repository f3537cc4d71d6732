/*
 * Runs both maps: each frame it either scrolls and turns the small one around the player or moves
 * the arrow and the clock on the big one. Marker, objective and fuel station each keep a position
 * in map units and a flag that says whether they are shown. On the small map their pointers are
 * placed anew each frame and held inside the visible window; on the big map marker and objective
 * stay where they were put. OnStart finds the images and canvases that the show and hide methods
 * switch, so it has to run before them.
 */
#include "ui/map_ui_manager.h"

#include "admin/movie_camera.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/player_controller.h"
#include "ui/game_screen.h"
#include "ui/players_dialogs.h"
#include "ui/tutorial.h"
#include "vehicles/vehicle_info.h"
#include "weapons/weaps_manager.h"
#include "world/halloween_decorations.h"
#include "world/sky_manager.h"

namespace game {

namespace {

constexpr Vec2 Window{97.6f, 63.8f};  // units of the small map that show
constexpr float FarthestPointer = 60; // units from the player; beyond, only the direction counts
constexpr float TurnsPerSecond = 40;  // degrees
constexpr float HalfPicture = 300;    // units; the big map hangs from the middle of the screen by its upper left corner
constexpr float ClockInterval = 0.1f; // seconds
constexpr Color Midnight{1, 0.4078f, 0};
constexpr int AllHintsSeen = 7;

struct StationPair {
    Vec3 a, b;
};
constexpr StationPair Petrol{{212.54f, 3.1103f, 310.64f}, {-133.81f, 3.1103f, -124.17f}};
constexpr StationPair Electric{{-340.654f, 3.092185f, 109.113f}, {-90.941f, 3.175533f, 704.41f}};

// Positive degrees turn counterclockwise: (1, 0) turned by 90 becomes (0, 1).
Vec2 Turned(Vec2 v, float degrees) {
    const float turn = glm::radians(degrees), s = std::sin(turn), c = std::cos(turn);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

void Spin(UiRect &rect) {
    rect.Object().SetLocalRotation(rect.Object().LocalRotation() * FromAngles(0, 0, TurnsPerSecond * Time::Delta()));
}

// Takes images and canvases in one list and passes over empty references.
void Switch(std::initializer_list<Ref<Component>> parts, bool on) {
    for (const Ref<Component> &part : parts)
        if (part) part->SetEnabled(on);
}

}

void MapUIManager::OnCreated() {
    if (Instance) {
        // A second manager removes itself and must return here, or it would take the place of the
        // first in Instance.
        Object().Destroy();
        return;
    }
    Instance = *this;
}

void MapUIManager::OnStart() {
    const auto image = [](const Ref<UiRect> &rect) { return rect->Get<Image>(); };
    markerMiniMapImage = image(markerMiniMap);
    markerBigMapImage = image(markerBigMap);
    objectiveMiniMapImage = image(objectiveMiniMap);
    objectiveBigMapImage = image(objectiveBigMap);
    fuelMiniMapImage = image(fuelMiniMap);
    fuelBigMapImage = image(fuelBigMap);
    markerMiniMapLayer = markerMiniMap->Get<Canvas>();
    objectiveMiniMapLayer = objectiveMiniMap->Get<Canvas>();
    fuelMiniMapLayer = fuelMiniMap->Get<Canvas>();

    // The hints are built only while the tutorial's status is below the final value and a template
    // is set; the copy then gets the references it works with.
    if (PlayerData::Instance->GetTutorialStatus() < AllHintsSeen && canvasTutorial) {
        SceneObject &hints = canvasTutorial.Copy();
        hints.Need<Canvas>().camera = uiCamera;
        Tutorial &tutorial = hints.Need<Tutorial>();
        tutorial.mapUIManager = *this;
        tutorial.weapsManager = WeapsManager::Instance;
    }
    MakePlayerIcons();
    // From here on it is for online play only. Without the chase pointer chaseIcon stays empty,
    // which StartChasingPlayer takes as a reason to do nothing.
    if (!Online()) return;
    MakeChasePointer();
    bigMapMPlayersToggle->Object().SetActive(true);
    AddHighRiskArea();
}

// Places

float MapUIManager::Heading() const {
    // The arguments are x before z, so 0 degrees looks along z and 90 along x; the result lies
    // between -180 and 180.
    const Vec3 forward = playerPosition->ForwardAxis();
    return glm::degrees(std::atan2(forward.x, forward.z));
}

Vec2 MapUIManager::PlayerOnMap() const { return WorldToMap(playerPosition->Position()); }

// Cancels the map's own turn: with the map at 30 degrees an icon gets -30 and stands straight.
Quat MapUIManager::IconCounterRotation() const { return FromAngles(0, 0, -miniMapRoot->Object().LocalAngles().z); }

// Undoes the placing in ShowBigMap: a picture hung at (-350, 280) has the map point (50, 20) in
// the middle of the screen.
Vec2 MapUIManager::BigMapViewCentre() const {
    const Vec2 hung = bigMapRoot->AnchoredPosition();
    return {-(hung.x + HalfPicture), -(hung.y - HalfPicture)};
}

/// What lies farther away than the small map shows sits on its rim, in its true direction.
void MapUIManager::PlaceMiniMapPointer(UiRect &pointer, Vec2 mapPosition) {
    const Vec2 player = PlayerOnMap();
    Vec2 way = mapPosition - player;
    // The window's half diagonal is about 58.3 units, so a way cut to 60 still ends outside it and
    // is brought to the rim by the clamp below. A target 100 units straight ahead becomes 60, then
    // 31.9.
    if (glm::dot(way, way) > FarthestPointer * FarthestPointer) way = glm::normalize(way) * FarthestPointer;
    const float turned = miniMapRoot->Object().LocalAngles().z;
    // The window doesn't turn but the map does. So the way is turned into the window's axes,
    // clamped there, and turned back for the pointer, which is placed in the map's own axes.
    const Vec2 seen = glm::clamp(Turned(way, turned), -Window / 2.0f, Window / 2.0f);
    pointer.SetAnchoredPosition(player + Turned(seen, -turned));
}

// Each frame

void MapUIManager::OnFrame() {
    // Everything below needs the player's position, so without it neither map is updated.
    if (!playerPosition) return;
    if (miniMapShown)
        UpdateMiniMap();
    else if (bigMapShown)
        UpdateBigMap();
    // About once a second, whether or not a map is open.
    if (Time::Now() - lastSecondTick < 1) return;
    lastSecondTick = Time::Now();
    if (Online()) FollowWantedPlayer();
}

void MapUIManager::UpdateMiniMap() {
    const Vec3 player = playerPosition->Position();
    // The picture moves against the player: at x 100 and z 50 it lies at (-32.8, -16.4).
    miniMapImage->Get<UiRect>()->SetAnchoredPosition(Vec2(player.x, player.z) * -mapScale);
    // Turning by the heading brings the player's forward direction to the top. It has to come
    // before the icons and pointers below, which read this angle back from miniMapRoot.
    miniMapRoot->Object().SetLocalRotation(FromAngles(0, 0, Heading()));
    if (!inInterior) TurnMiniMapHeistIcons();
    if (markerShown) {
        Spin(*markerMiniMap);
        PlaceMiniMapPointer(*markerMiniMap, markerMapPosition);
    }
    if (objectiveShown) {
        Spin(*objectiveMiniMap);
        PlaceMiniMapPointer(*objectiveMiniMap, objectiveMapPosition);
    }
    if (fuelMarkerShown) {
        // Chosen again each frame, because the nearer station can change while the player drives.
        ChooseFuelStation();
        fuelMiniMap->Object().SetLocalRotation(IconCounterRotation());
        PlaceMiniMapPointer(*fuelMiniMap, fuelMapPosition);
    }
    if (chasing) UpdateChasePointer();
    BlinkMiniMap();
    UpdateHighRiskAreas(false);
}

void MapUIManager::UpdateBigMap() {
    UiRect &arrow = *bigMapData.playerArrow->Get<UiRect>();
    arrow.SetAnchoredPosition(PlayerOnMap());
    // Here the map keeps still and the arrow turns instead, so the sign is the opposite of the
    // small map's: a heading of 90 points the arrow right.
    arrow.Object().SetLocalRotation(FromAngles(0, 0, -Heading()));
    BlinkBigMap();
    TurnBigMapObjectives();
    if (markerShown) Spin(*markerBigMap);
    if (objectiveShown) Spin(*objectiveBigMap);
    if (fuelMarkerShown) {
        ChooseFuelStation();
        // Unlike the marker and the objective, this one may jump to the other station, so it is
        // placed each frame.
        fuelBigMap->SetAnchoredPosition(fuelMapPosition);
    }
    UpdateClock();
}

void MapUIManager::UpdateClock() {
    if (Time::Now() - lastClockUpdate <= ClockInterval) return;
    lastClockUpdate = Time::Now();
    int hour = 0, minute = 0;
    SkyManager::Instance->GetTime(hour, minute);
    // Two digits each, so five past seven reads 07 : 05.
    timeText->SetText(fmt::format("{:02} : {:02}", hour, minute));
    // Every time but 00:00 is white. At 00:00 the colour changes only on Halloween and otherwise
    // stays as it was; the clock's icon copies the text either way.
    if (hour != 0 || minute != 0)
        timeText->color = colors::White;
    else if (IsHalloween())
        timeText->color = Midnight;
    clockIcon->color = timeText->color;
}

// The small map

void MapUIManager::ShowPointerLayers(bool on) {
    // Each layer is touched only if its pointer is in use, so opening the small map doesn't light
    // a pointer that was taken away.
    if (markerShown) markerMiniMapLayer->SetEnabled(on);
    if (objectiveShown) objectiveMiniMapLayer->SetEnabled(on);
    if (fuelMarkerShown) fuelMiniMapLayer->SetEnabled(on);
    if (chasing) {
        chaseIconLayer->SetEnabled(on);
        chaseIcon->SetEnabled(on);
    }
}

void MapUIManager::ShowMiniMap() {
    // While another screen covers the game, the small map stays as it is.
    if (GameScreen::Covered()) return;
    miniMapShown = true;
    miniMapCanvas->SetEnabled(true);
    ShowPointerLayers(true);
    // An empty label stays off, so only real messages appear with the map.
    if (!miniNotifications->Text().empty()) miniNotifications->SetEnabled(true);
    Tell(&MovieCamera::ToggleCanvas, true);
}

void MapUIManager::HideMiniMap() {
    miniMapShown = false;
    miniMapCanvas->SetEnabled(false);
    ShowPointerLayers(false);
    miniNotifications->SetEnabled(false);
    Tell(&MovieCamera::ToggleCanvas, false);
}

/// Inside, the streets say nothing: only the way out of the building's surroundings remains.
void MapUIManager::SetInInterior(bool inside) {
    miniMapImage->SetEnabled(!inside);
    inInterior = inside;
    if (inside)
        HideMiniMapHeistIcons();
    else
        ShowMiniMapHeistIcons();
    SizeHighRiskAreas();
    // Only the marker's picture on the small map goes out. markerShown stays set inside, which is
    // how leaving knows to light it again; the big map's marker isn't touched.
    if (inside)
        Switch({markerMiniMapImage, markerMiniMapLayer}, false);
    else if (markerShown)
        Switch({markerMiniMapImage, markerMiniMapLayer}, true);
}

void MapUIManager::SetPlayerArrowColor(Color color) {
    miniMapData.playerArrow->color = color;
    bigMapData.playerArrow->color = color;
}

// The big map

void MapUIManager::ShowBigMap() {
    GameScreen::Cover(*this);
    // Dots aren't moved while the map is closed, so they are brought to their last known positions
    // before it appears.
    PlaceBigMapPlayerIcons();
    if (Online()) UpdateHighRiskAreas(true);
    const Vec2 player = PlayerOnMap();
    // Hangs the picture so that the player is in the middle of the screen: at (50, 20) on the map
    // this gives (-350, 280).
    bigMapRoot->SetAnchoredPosition({-HalfPicture - player.x, HalfPicture - player.y});
    bigMapShown = true;
    bigMapCanvas->SetEnabled(true);
    Tell(&PlayersDialogs::HidePlayersList, false);
}

void MapUIManager::HideBigMap(bool restoreHud) {
    GameScreen::Uncover(*this, restoreHud);
    bigMapShown = false;
    bigMapCanvas->SetEnabled(false);
    // The panel has an active state of its own, so without this it would still be open when the
    // map is next shown.
    HideHeistInfo();
    Tell(&PlayersDialogs::HidePlayersList, false);
}

void MapUIManager::HideBigMapIcons(MapIconType kind) {
    // Only people are told apart; both kinds of robbery share one list and are switched together.
    if (kind == MapIconType::mpPlayerIcon)
        ShowBigMapPlayerIcons(false);
    else
        ShowBigMapHeistIcons(false);
}

void MapUIManager::ShowBigMapIcons(MapIconType kind) {
    if (kind == MapIconType::mpPlayerIcon)
        ShowBigMapPlayerIcons(true);
    else
        ShowBigMapHeistIcons(true);
}

void MapUIManager::BigMapIconsToggleChanged() {
    const auto show = bigMapIconsToggle->IsOn() ? &MapUIManager::ShowBigMapIcons : &MapUIManager::HideBigMapIcons;
    (this->*show)(MapIconType::mpHeistIcon);
    // Unless Alone() holds, the dots of people are left to bigMapMPlayersToggle.
    if (Alone()) (this->*show)(MapIconType::mpPlayerIcon);
}

void MapUIManager::BigMapMPlayersToggleChanged() {
    if (bigMapMPlayersToggle->IsOn())
        ShowBigMapIcons(MapIconType::mpPlayerIcon);
    else
        HideBigMapIcons(MapIconType::mpPlayerIcon);
}

// The player's marker

void MapUIManager::AddMarker() {
    // The same button sets and removes, so a second press ends here.
    if (markerShown) return RemoveMarker();
    const Vec2 middle = BigMapViewCentre(), read = heistInfo.panel->AnchoredPosition();
    // The panel's place counts only if it is less than half the canvas away from the middle on
    // both axes; if he has scrolled it out of view, the middle is taken.
    const bool inView = glm::all(glm::lessThan(glm::abs(read - middle), bigMapCanvas->Size() / 2.0f));
    PlaceMarker(HeistInfoActive() && inView ? read : middle);
    // Must follow the choice above, which asks whether the panel is open.
    HideHeistInfo();
}

void MapUIManager::RemoveMarker() {
    Switch({markerMiniMapImage, markerBigMapImage, markerMiniMapLayer}, false);
    markerText->SetText("Add Marker");
    markerShown = false;
}

// Also moves a marker that is already there, as nothing here depends on markerShown.
void MapUIManager::PlaceMarker(Vec2 mapPosition) {
    markerMapPosition = mapPosition;
    markerMiniMap->SetAnchoredPosition(mapPosition);
    markerBigMap->SetAnchoredPosition(mapPosition);
    Switch({markerMiniMapImage, markerBigMapImage}, true);
    // The marker can be set while the small map is closed. Its layer then stays off until
    // ShowMiniMap lights it through ShowPointerLayers, which relies on markerShown.
    markerMiniMapLayer->SetEnabled(miniMapShown);
    markerText->SetText("Remove");
    markerShown = true;
}

// The inverse of WorldToMap, without the height: the map point (59, -37.5) is the world's (0, 0).
Vec2 MapUIManager::GetMarkerWorldPosition() const { return MapToWorld(markerMapPosition); }

// Where the mission leads

void MapUIManager::ShowObjective(Vec3 worldPosition, Color color) {
    // A second call simply moves and recolours the objective; there is only one at a time.
    objectiveMapPosition = WorldToMap(worldPosition);
    for (const Ref<UiRect> &rect : {objectiveMiniMap, objectiveBigMap})
        rect->SetAnchoredPosition(objectiveMapPosition);
    objectiveMiniMapImage->color = objectiveBigMapImage->color = color;
    Switch({objectiveMiniMapImage, objectiveBigMapImage, objectiveMiniMapLayer}, true);
    objectiveShown = true;
}

void MapUIManager::HideObjective() {
    Switch({objectiveMiniMapImage, objectiveBigMapImage, objectiveMiniMapLayer}, false);
    objectiveShown = false;
}

// The next fuel station

void MapUIManager::ShowFuelMarker() {
    const PlayerController &player = *PlayerController::Instance;
    const VehicleInfo *vehicle = player.currentVehicle.Get();
    // A marker already shown keeps its stations, so after a change to another kind of vehicle
    // HideFuelMarker has to come first.
    if (fuelMarkerShown || !vehicle) return;
    fuelMarkerShown = true;
    const bool electric = vehicle->electricVehicle;
    const StationPair &stations = electric ? Electric : Petrol;
    fuelStationA = stations.a;
    fuelStationB = stations.b;
    // The list must hold the fuel picture at 0 and the electric one at 1, or at() throws.
    fuelMiniMapImage->sprite = fuelBigMapImage->sprite = fuelSprites.at(electric ? 1 : 0);
    Switch({fuelMiniMapImage, fuelBigMapImage, fuelMiniMapLayer}, true);
}

void MapUIManager::HideFuelMarker() {
    if (!fuelMarkerShown) return;
    fuelMarkerShown = false;
    Switch({fuelMiniMapImage, fuelBigMapImage, fuelMiniMapLayer}, false);
}

void MapUIManager::ChooseFuelStation() {
    const Vec3 player = playerPosition->Position();
    // Comparing squares gives the same order as comparing distances and saves the roots. If both
    // are equally far, the second station is taken.
    const bool first = SquaredDistance(fuelStationA, player) < SquaredDistance(fuelStationB, player);
    fuelMapPosition = WorldToMap(first ? fuelStationA : fuelStationB);
}

}
