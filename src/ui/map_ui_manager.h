#pragma once

#include "core/game.h"

#include <memory>

namespace engine {
class Toggle;
}

namespace game {

class HeistIcon;
struct SphereZone;

enum class MapIconType : int { sgHeistIcon = 0, mpHeistIcon = 1, mpPlayerIcon = 2 };

/// What the panel of a robbery tells.
struct HeistIconInfo {
    int iconId = 0;
    Ref<SceneObject> heistObject; // gets "StartHeist"
    int previewIndex = 0;
    std::string title, moneyText;
    int maxStars = 0, stars = 0;
    int buttonMode = 0; // 1 "Add Marker", 2 "Start"
};

/// A robbery's icon on both maps; its number is its place in the list.
struct HeistIconEntry {
    int id = 0;
    MapIconType type = MapIconType::sgHeistIcon;
    HeistIconInfo info;
    Ref<HeistIcon> miniMapIcon, bigMapIcon;
    Ref<Image> starsClear, starsFull; // below the big map's icon, alone only
    bool inUse = false, shown = false;
};

/// Somebody else's dot on both maps; its number is its place in the list.
struct PlayerIconEntry {
    int ownerId = 0; // 0: free. Players online have their number, everybody else 1
    Ref<Image> miniMapIcon, bigMapIcon;
    int bigMapState = 1; // 0 hidden, 1 shown, 2 hidden for now
    Vec3 position = Zero;
    int status = 0; // 1: dead
};

/// The map of the city, seen twice: a small one that turns with the player, and a large one to look around on.
class MapUIManager : public Component {
public:
    static inline Ref<MapUIManager> Instance;

    struct MapUIData {
        Ref<Image> playerArrow, wantedArea, spottedIcon;
    };
    struct HeistInfoPanel {
        Ref<UiRect> panel;
        Ref<Image> preview, starsFull, starsClear, button;
        Ref<Label> titleText, moneyText, buttonText;
    };
    struct HighRiskAreaMapInfo {
        Ref<Image> bigMapImage, miniMapImage;
        std::shared_ptr<SphereZone> currentArea;
    };

    // The two maps
    bool MiniMapActive() const { return miniMapShown; }
    bool BigMapActive() const { return bigMapShown; }
    void ShowMiniMap();
    void HideMiniMap();
    void ShowBigMap();
    void HideBigMap(bool restoreHud); // with it the controls, the statistics and the small map come back
    void SetInInterior(bool inside);
    void SetPlayerArrowColor(Color color);
    void BigMapIconsToggleChanged();
    void BigMapMPlayersToggleChanged();

    // Places to go to
    void AddMarker(); // at the robbery he reads about, else in the middle of the view; takes it away when there is one
    void MarkHeist(int id); // wherever the marker was
    void RemoveMarker();
    bool MarkerActive() const { return markerShown; }
    Vec2 GetMarkerWorldPosition() const; // x and z
    void ShowObjective(Vec3 worldPosition, Color color);
    void HideObjective();
    void ShowFuelMarker(); // the nearer station for the vehicle the player sits in
    void HideFuelMarker();

    // Dots of other people and of cars. Numbers that are not in the list are ignored.
    int CreateMPlayerIcon(int ownerId, Color color, float size); // the size has no effect
    void DeleteMPlayerIcon(int id);
    void SetMPlayerColor(int id, Color color);
    void UpdateMPlayerStatus(int id, float health);
    void SetMPlayerPosition(int id, Vec3 position, bool showOnMiniMap, bool showOnBigMap, bool forceBigMap);
    void StartChasingPlayer(int ownerId);
    void StopChasingPlayer(bool restoreMiniIcon);
    int GetChaseOwnerId() const; // -1: nobody is followed
    void ShowSpottedIcon(int id);

    // Robberies
    int CreateHeistIcon(Vec3 worldPosition, MapIconType type, SpritePtr sprite);
    void DeleteHeistIcon(int id);
    void HideHeistIcon(int id);
    void ShowHeistIcon(int id);
    void AnimateHeistIcon(int id, Color color);
    void StopHeistIconAnimation(int id);
    void UpdateHeistIconInfo(int id, Ref<SceneObject> heist, int previewIndex, std::string title, std::string money,
        int maxStars, int stars, int buttonMode);
    void UpdateHeistIconInfo(int id, int stars);
    void ShowHeistInfo(int id);
    void HideHeistInfo();
    void HeistInfoButtonPressed();
    bool HeistInfoActive() const;
    UiRect *GetActiveIcon() const; // the first robbery on the big map, or none

    // Where police look for the player, and dangerous ground
    void ShowWantedArea();
    void UpdateWantedArea(Vec3 center, float radius);
    void HideWantedArea();
    void ShowHighRiskArea(std::shared_ptr<SphereZone> zone);
    void HideHighRiskArea(const std::shared_ptr<SphereZone> &zone);
    void UpdateHighRiskAreas(bool bothViews);

    // Set with the scene
    Ref<SceneObject> playerPosition;
    Ref<Camera> uiCamera;
    Ref<Canvas> miniMapCanvas, bigMapCanvas;
    Template canvasTutorial;
    Color wantedAreaColor, highRiskAreaColor;
    Ref<UiRect> miniMapRoot, miniMapMask, bigMapRoot;
    Ref<Image> miniMapImage, bigMapImage;
    MapUIData miniMapData, bigMapData;
    Ref<UiRect> miniMapIcons, bigMapIcons, bigMapStars; // what the robberies' icons and stars lie in
    Ref<Toggle> bigMapIconsToggle, bigMapMPlayersToggle;
    Ref<Image> clockIcon;
    Ref<Label> timeText, markerText;
    Ref<Label> miniNotifications; // what waits for an answer: `PlayersDialogs` writes it

    Template heistIcon, emptyStars, fullStars; // `HeistIcon`, and two rows of three stars
    std::vector<SpritePtr> previewSprites;     // by robbery
    HeistInfoPanel heistInfo;

    Template characterDot, chasePointer; // images
    SpritePtr mPlayerNormalSprite, mPlayerDeadSprite;
    Template bigMapArea, miniMapArea; // images of dangerous ground

    Ref<UiRect> markerMiniMap, markerBigMap, objectiveMiniMap, objectiveBigMap, fuelMiniMap, fuelBigMap;
    std::vector<SpritePtr> fuelSprites; // fuel, electric

    // As they are now
    bool miniMapShown = false, bigMapShown = false, inInterior = false;
    std::vector<HeistIconEntry> heistIcons;
    std::vector<PlayerIconEntry> playerIcons;
    std::vector<HighRiskAreaMapInfo> highRiskAreas;
    bool markerShown = false, objectiveShown = false, fuelMarkerShown = false;
    Vec2 markerMapPosition{0, 0}, objectiveMapPosition{0, 0}, fuelMapPosition{0, 0};
    bool chasing = false;
    int chasedIcon = -1;
    int shownHeistInfoIcon = 0;

    float blinkTimer = 0, lastSecondTick = 0, lastClockUpdate = 0;

    // Parts of the pictures above, found at the start
    Ref<Image> markerMiniMapImage, markerBigMapImage, objectiveMiniMapImage, objectiveBigMapImage, fuelMiniMapImage,
        fuelBigMapImage, chaseIcon;
    Ref<Canvas> markerMiniMapLayer, objectiveMiniMapLayer, fuelMiniMapLayer, chaseIconLayer;
    Ref<UiRect> chaseIconRect, miniMapPlayerIcons, bigMapPlayerIcons; // the last two hold the dots
    Vec3 chasePosition = Zero;
    Vec3 fuelStationA{212.54f, 3.1103f, 310.64f}, fuelStationB{-133.81f, 3.1103f, -124.17f};

    // A map shows 0.328 units for a metre, and the middle of its picture lies 180 m west and 114 m north of the city's.
    static constexpr float mapScale = 0.328f;
    static constexpr Vec2 mapOffset{59, -37.5f};
    static constexpr float areaSizeFactor = 0.75f; // units on each side for a metre of radius
    static Vec2 WorldToMap(Vec3 world) { return Vec2(world.x, world.z) * mapScale + mapOffset; }
    static Vec2 MapToWorld(Vec2 map) { return (map - mapOffset) / mapScale; }

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;

    // The two maps
    void UpdateMiniMap();
    void UpdateBigMap();
    void UpdateClock();
    float Heading() const; // of the player, degrees
    Vec2 PlayerOnMap() const;
    Vec2 BigMapViewCentre() const;
    Quat IconCounterRotation() const; // keeps what lies on the turning map upright
    void PlaceMiniMapPointer(UiRect &pointer, Vec2 mapPosition);
    void PlaceMarker(Vec2 mapPosition);
    void ChooseFuelStation();
    void ShowPointerLayers(bool on);
    void HideBigMapIcons(MapIconType kind);
    void ShowBigMapIcons(MapIconType kind);

    // Dots
    PlayerIconEntry *PlayerIcon(int id); // none: no such number
    void MakePlayerIcons();
    void MakeChasePointer();
    void PlaceBigMapPlayerIcons();
    void ShowBigMapPlayerIcons(bool on);
    void UpdateChasePointer();
    bool PeopleOnBigMap() const;
    int CountBlink();
    void BlinkMiniMap();
    void BlinkBigMap();
    void BlinkWaiting(bool lit, bool onMiniMap);
    bool WaitsForRevive(const PlayerIconEntry &entry) const;
    Routine BlinkSpottedIcon(float seconds);
    RoutineHandle spottedRoutine, wantedRoutine;

    // Robberies
    void HideMiniMapHeistIcons();
    void ShowMiniMapHeistIcons();
    void ShowBigMapHeistIcons(bool on);
    void TurnMiniMapHeistIcons();
    void TurnBigMapObjectives();

    // Areas
    HighRiskAreaMapInfo &AddHighRiskArea();
    void SizeHighRiskAreas();
    void FollowWantedPlayer();
    Routine GrowWantedArea();
};

}
