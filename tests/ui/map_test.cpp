#include "content/scenes/screen.h"
#include "core/game_controller.h"
#include "engine/graphics.h"
#include "engine/ui.h"
#include "engine/ui_frame.h"
#include "multiplayer/sphere_zone.h"
#include "player/player_controller.h"
#include "support/stand_ins.h"
#include "support/world.h"
#include "ui/map_ui_manager.h"
#include "vehicles/vehicle_info.h"

using namespace content;

/// Both maps, with somebody whose place is known.
class MapTest : public World {
protected:
    MapTest() {
        AddStandIns();
        GameScene game{Scenes::ForNew()};
        MakeMap(game);
        map = MapUIManager::Instance.Get();
        player = &SceneObject::New("player");
        map->playerPosition = *player;
        SceneObject &sleeping = SceneObject::New("sleeping");
        // The controller sleeps, so it holds values for the map without acting on them.
        sleeping.SetActive(false);
        PlayerController::Instance = controller = &sleeping.Add<PlayerController>();
        SceneObject &game2 = SceneObject::New("game");
        game2.SetActive(false);
        GameController::Instance = &game2.Add<GameController>();
        GameController::Instance->isSingleplayer = true;
        PassFrame();
        map->ShowMiniMap();
    }

    /// From the middle of the small map's window, as it is seen.
    Vec2 Seen(const Ref<UiRect> &pointer) const { return map->miniMapMask->FromOther(*pointer, {0, 0}); }

    MapUIManager *map = nullptr;
    SceneObject *player = nullptr;
    PlayerController *controller = nullptr;
};

TEST_F(MapTest, WhatIsFarAwaySitsOnTheRimInItsTrueDirection) {
    struct Case {
        float heading;
        Vec3 goal;
        Vec2 seen;
    };
    constexpr float Near = 30 * MapUIManager::mapScale;
    player->SetPosition({100, 3, -50});
    // A goal 30 to the east is seen on the right when he looks along z, and at the top when he
    // looks east. One 800 away is held at the rim, 48.8 to the sides but 31.9 upwards, as the
    // window is wider than it is high.
    for (const Case &one :
        {Case{0, {130, 3, -50}, {Near, 0}}, {0, {100, 3, -20}, {0, Near}}, {90, {130, 3, -50}, {0, Near}},
            {0, {900, 3, -50}, {48.8f, 0}}, {180, {900, 3, -50}, {-48.8f, 0}}, {90, {900, 3, -50}, {0, 31.9f}}}) {
        player->SetAngles({0, one.heading, 0});
        map->ShowObjective(one.goal, colors::Blue);
        PassFrame();
        const Vec2 seen = Seen(map->objectiveMiniMap);
        EXPECT_NEAR(seen.x, one.seen.x, 0.05f) << one.heading << " " << one.goal.x;
        EXPECT_NEAR(seen.y, one.seen.y, 0.05f) << one.heading << " " << one.goal.x;
    }
}

TEST_F(MapTest, TheMarkerIsSetInTheMiddleOfTheViewAndTakenAwayAgain) {
    player->SetPosition({40, 3, 700});
    map->ShowBigMap();
    PassFrame();
    map->AddMarker();
    EXPECT_NEAR(map->GetMarkerWorldPosition().x, 40, 0.01f);
    // The marker's place is flat: its y is the z of the world.
    EXPECT_NEAR(map->GetMarkerWorldPosition().y, 700, 0.01f);
    EXPECT_EQ(map->markerText->Text(), "Remove");
    // The marker on the small map stays hidden as long as the big map is open.
    EXPECT_FALSE(map->markerMiniMapLayer->IsEnabled());
    map->HideBigMap(false);
    EXPECT_FALSE(map->MiniMapActive());
    map->ShowMiniMap();
    EXPECT_TRUE(map->markerMiniMapLayer->IsEnabled());
    // The same call takes away a marker that is already set.
    map->AddMarker();
    EXPECT_FALSE(map->MarkerActive());
    EXPECT_EQ(map->markerText->Text(), "Add Marker");
}

TEST_F(MapTest, TheRobberyThatAFingerShowsNewPlayersLiesInReachAndSoDoesItsButton) {
    const int id = map->CreateHeistIcon({212, 3, 310}, MapIconType::sgHeistIcon, nullptr);
    map->UpdateHeistIconInfo(id, *player, 0, "Gas Station", "$900", 1, 0, 1);
    // From the south, the north-west and the east of the robbery, so the view has to reach it in
    // different directions.
    for (const Vec3 place : {Vec3(60, 3, -290), {-420, 3, 680}, {540, 3, 300}}) {
        SCOPED_TRACE(fmt::format("seen from {}, {}", place.x, place.z));
        player->SetPosition(place);
        map->ShowBigMap();
        Pass(1.5f);
        EXPECT_TRUE(PlaceToTouch(map->GetActiveIcon()->Object()));
        // His own arrow has to stay within the canvas as well, so the view may not simply jump to
        // the robbery.
        const Vec2 himself = map->bigMapData.playerArrow->Get<UiRect>()->ToScreen({0, 0});
        EXPECT_TRUE(map->bigMapCanvas->Get<UiRect>()->ContainsScreen(himself));
        map->HideBigMap(true);
        PassFrame();
    }
    map->ShowBigMap();
    Pass(1.5f);
    map->ShowHeistInfo(id);
    Pass(1.5f);
    EXPECT_TRUE(PlaceToTouch(map->heistInfo.button->Object()));
    map->AddMarker(); // by the other key
    // While the robbery's details are open, the marker goes to the robbery instead of the middle
    // of the view, and the details close.
    EXPECT_NEAR(map->GetMarkerWorldPosition().x, 212, 0.1f);
    EXPECT_FALSE(map->HeistInfoActive());
}

TEST_F(MapTest, TheMapStaysWhereThumbsHaveLeftIt) {
    map->ShowBigMap();
    Pass(1.5f);
    const Vec2 middle = Vec2(App::ScreenWidth(), App::ScreenHeight()) * 0.5f;
    // Two fingers land 80 pixels apart, the first is lifted and the second drags on for 200 pixels
    // in ten frames. The change from two fingers to one is where a map could jump.
    Input::FingerDown(1, middle);
    Input::FingerDown(2, middle + Vec2(80, 0));
    Input::FingerUp(1);
    for (int i = 1; i <= 10; ++i) {
        Input::FingerMove(2, middle + Vec2(80 + 20 * static_cast<float>(i), 0));
        PassFrame();
    }
    Input::FingerUp(2);
    Pass(1.5f);
    const Vec2 place = map->bigMapRoot->AnchoredPosition();
    // A short touch without movement must leave the map where the drag ended.
    Input::FingerDown(1, middle);
    PassFrame();
    Input::FingerUp(1);
    Pass(1);
    EXPECT_LT(glm::distance(map->bigMapRoot->AnchoredPosition(), place), 1);
}

TEST_F(MapTest, AnEmptyTankIsShownTheNextStationOfItsKind) {
    map->ShowFuelMarker();
    EXPECT_FALSE(map->fuelMarkerShown) << "on foot";
    SceneObject &parked = SceneObject::New("car");
    parked.SetActive(false);
    VehicleInfo &car = parked.Add<VehicleInfo>();
    controller->currentVehicle = car;
    struct Case {
        bool electric;
        Vec3 from, station;
    };
    // The place from which one starts and the kind of car both count. From (-100, 0) the petrol
    // station is about 129 away, while the electric car is sent to one about 264 away.
    for (const Case &one :
        {Case{false, {200, 3, 200}, {212.54f, 0, 310.64f}}, {false, {-100, 3, 0}, {-133.81f, 0, -124.17f}},
            {true, {-100, 3, 0}, {-340.654f, 0, 109.113f}}, {true, {0, 3, 600}, {-90.941f, 0, 704.41f}}}) {
        car.electricVehicle = one.electric;
        player->SetPosition(one.from);
        map->ShowFuelMarker();
        PassFrame();
        EXPECT_EQ(map->fuelMapPosition, MapUIManager::WorldToMap(one.station));
        EXPECT_EQ(map->fuelMiniMapImage->sprite, map->fuelSprites[one.electric ? 1 : 0]);
        // Taken away so that the next case starts without a marker.
        map->HideFuelMarker();
    }
}

TEST_F(MapTest, ADotBelongsToOneOwnerAtATime) {
    const int first = map->CreateMPlayerIcon(3, colors::Blue, 0.5f),
              second = map->CreateMPlayerIcon(4, colors::Red, 0.5f);
    map->SetMPlayerPosition(first, {10, 3, 10}, true, true, false);
    EXPECT_TRUE(map->playerIcons[0].miniMapIcon->IsEnabled());
    map->DeleteMPlayerIcon(first);
    // No icon has this number, and deleting it must leave the others alone.
    map->DeleteMPlayerIcon(99);
    EXPECT_FALSE(map->playerIcons[0].miniMapIcon->IsEnabled());
    // The freed number is given out again, but the new owner's dot must not inherit the visibility
    // of the old one.
    EXPECT_EQ(map->CreateMPlayerIcon(5, colors::Red, 0.5f), first);
    EXPECT_FALSE(map->playerIcons[0].miniMapIcon->IsEnabled()) << "until it has a place";

    // One switch hides the robberies and, alone, the people too, also those who move
    map->ShowBigMap();
    map->SetMPlayerPosition(second, {10, 3, 10}, true, true, false);
    EXPECT_TRUE(map->playerIcons[1].bigMapIcon->IsEnabled());
    map->bigMapIconsToggle->Change(false);
    // A new position arrives while the dots are switched off, and it must not bring this one back.
    map->SetMPlayerPosition(second, {20, 3, 10}, true, true, false);
    EXPECT_FALSE(map->playerIcons[1].bigMapIcon->IsEnabled());
    map->bigMapIconsToggle->Change(true);
    EXPECT_TRUE(map->playerIcons[1].bigMapIcon->IsEnabled());
}

TEST_F(MapTest, TheBigMapOpensWithEverybodyWhereHeIs) {
    const int icon = map->CreateMPlayerIcon(1, colors::Blue, 0.5f);
    map->SetMPlayerPosition(icon, {10, 3, 10}, true, true, true);
    // Both positions come while the big map is closed, so it has to open with the later one.
    map->SetMPlayerPosition(icon, {20, 3, 40}, true, true, false); // and there he stays
    map->ShowBigMap();
    const Ref<Image> &dot = map->playerIcons[0].bigMapIcon;
    EXPECT_TRUE(dot->IsEnabled());
    EXPECT_EQ(dot->Get<UiRect>()->AnchoredPosition(), MapUIManager::WorldToMap({20, 3, 40}));
}

TEST_F(MapTest, WhoIsFollowedOnlineIsForgottenWithHisDot) {
    map->Object().Destroy();
    // The old map is gone after this frame, so the new one is built under the flags for playing
    // online.
    PassFrame();
    GameController::Instance->isSingleplayer = false;
    GameController::Instance->isMultiplayer = true;
    GameScene game{Scenes::ForNew()};
    MakeMap(game);
    map = MapUIManager::Instance.Get();
    map->playerPosition = *player;
    PassFrame();
    const int id = map->CreateMPlayerIcon(3, colors::Blue, 0.5f);
    map->StartChasingPlayer(7);
    // Nobody with the number 7 has a dot, so the chase does not begin and -1 stands for nobody.
    EXPECT_EQ(map->GetChaseOwnerId(), -1);
    map->StartChasingPlayer(3);
    EXPECT_EQ(map->GetChaseOwnerId(), 3);
    map->DeleteMPlayerIcon(id);
    // Player 4 gets the very icon that player 3 had, and the chase must not pass to him along with
    // it.
    EXPECT_EQ(map->CreateMPlayerIcon(4, colors::Red, 0.5f), id);
    EXPECT_EQ(map->GetChaseOwnerId(), -1);
}

TEST_F(MapTest, DangerousGroundIsTintedAsOneComesNearer) {
    const auto zone = std::make_shared<SphereZone>(SphereZone{{0, 0, 0}, 100});
    map->ShowHighRiskArea(zone);
    // Showing the same zone twice must not add a second area.
    map->ShowHighRiskArea(zone);
    ASSERT_EQ(map->highRiskAreas.size(), 1u);
    const float full = map->highRiskAreaColor.a;
    // The zone has a radius of 100, and the tint is full up to its edge and gone at 200. Halfway
    // between, at 150, it is still 0.75, more than the half that an even fade would give.
    for (auto [away, share] :
        {std::pair{0.0f, 1.0f}, {100.0f, 1.0f}, {150.0f, 0.75f}, {200.0f, 0.0f}, {500.0f, 0.0f}}) {
        player->SetPosition({away, 0, 0});
        PassFrame();
        EXPECT_NEAR(map->highRiskAreas[0].miniMapImage->color.a, full * share, 0.01f) << away;
    }
    map->HideHighRiskArea(zone);
    // Another zone takes over the entry that the hidden one has left, so the list does not grow.
    map->ShowHighRiskArea(std::make_shared<SphereZone>());
    EXPECT_EQ(map->highRiskAreas.size(), 1u) << "used again";
}
