/*
 * Checks which parts of the map are shown, hidden or solid as the player's place changes. The
 * fixture sets up a capsule, the player's position and the streamer; tests that need a map build a
 * block with MakeBlock, move the player with Place and let frames pass so that the streamer can
 * catch up. The parts lie along x, so at height 0 the distance to one is the difference in x. The
 * last test stands apart and cuts one prop out of a joined mesh.
 */
#include "admin/movie_camera.h"
#include "engine/graphics.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "support/world.h"
#include "world/map_streamer.h"
#include "world/scene_streamer.h"

using namespace game;

namespace {

/// A player's place, a streamer, and things on a line along x.
class MapStreamerTest : public World {
protected:
    MapStreamerTest() {
        SceneObject &rig = SceneObject::New("Rig");
        rig.Add<WalkerCapsule>();
        SceneObject::New("Player position").Add<PlayerPosition>([&](PlayerPosition &position) {
            position.Player = rig;
        });
        SceneObject::New("Map").Add<MapStreamer>();
    }

    static void Place(float x, float y = 0) { PlayerPosition::Instance->Object().SetPosition({x, y, 0}); }

    template <class Part> static Part &At(float x, SceneObject *parent = nullptr) {
        SceneObject &object = SceneObject::New("Part", parent);
        // Placed before the part is added, so that a part which reads its position on arrival
        // finds the right one.
        object.SetPosition({x, 0, 0});
        return object.Add<Part>();
    }

    /// A loaded block with ground at 0, buildings at the given places and a lamp at 30.
    MapStreamerBlock &MakeBlock(std::initializer_list<float> places) {
        SceneObject &root = SceneObject::New("Block");
        // Kept off while it is put together, so that the block wakes with its terrain, buildings
        // and props already linked.
        root.SetActive(false);
        auto &block = root.Add<MapStreamerBlock>();
        block.terrain = At<MapStreamerTerrain>(0, &root);
        auto &group = At<MapStreamerBuildings>(0, &root);
        for (float x : places) {
            auto &building = At<MapStreamerBuilding>(x, &group.Object());
            building.colliders.emplace_back(building.Object().Add<BoxCollider>());
            group.buildings.emplace_back(building);
        }
        block.buildings = group;
        auto &props = At<MapStreamerProps>(0, &root);
        props.streamDistance = 100;
        auto &lamp = At<MapStreamerProp>(30, &props.Object());
        lamp.streamDistance = 50;
        props.props.emplace_back(lamp);
        block.props = props;
        root.SetActive(true);
        return block;
    }
};

}

TEST_F(MapStreamerTest, ShowsWhatIsNearAndMakesWallsSolidCloseBy) {
    // The places straddle two limits: walls are solid at 199 but not at 201, and houses are shown
    // at 339 but not at 341. The last value of solid is not read, since that house is hidden.
    MapStreamerBlock &block = MakeBlock({10, 199, 201, 339, 341});
    PassFrame();
    PassFrame();
    const auto &buildings = block.buildings->buildings;
    const bool shown[]{true, true, true, true, false}, solid[]{true, true, false, false, true};
    for (std::size_t i = 0; i < 5; i++) {
        EXPECT_EQ(buildings[i]->Object().IsActive(), shown[i]) << i;
        if (shown[i]) {
            EXPECT_EQ(buildings[i]->colliders[0]->IsEnabled(), solid[i]) << i;
        }
    }
    // From 90 the lamp at 30 is 60 away, beyond its own 50, while the group at 0 is still within
    // its 100.
    Place(90);
    Pass(0.5f);
    EXPECT_TRUE(block.props->Object().IsActive());
    EXPECT_FALSE(block.props->props[0]->Object().IsActive());
    Place(-360);
    Pass(0.5f);
    EXPECT_FALSE(block.terrain->Object().IsActive());
    EXPECT_FALSE(block.props->Object().IsActive());
    Place(-360, 31); // from above one sees farther
    Pass(0.5f);
    EXPECT_TRUE(block.terrain->Object().IsActive());
}

// The calls build on each other. The same three houses use 2 of the budget in the second call and
// 1 in the third, so the group carries its state along and the order of these lines matters. A
// result of -1 says that the budget did not suffice.
TEST_F(MapStreamerTest, AGroupThatEndsWithTheBudgetGivesWayToTheNext) {
    MapStreamerBlock &block = MakeBlock({1, 2, 3});
    EXPECT_EQ(block.buildings->Stream(3), -1);
    EXPECT_EQ(block.buildings->Stream(2), 0);
    EXPECT_EQ(block.buildings->Stream(5), 4);
    // Houses marked to be kept cost nothing: 5 goes in and 5 comes back.
    for (const auto &building : block.buildings->buildings)
        building->keepStreamed = true;
    EXPECT_EQ(block.buildings->Stream(5), 5);
    EXPECT_EQ(block.props->Stream(2), -1);
}

TEST_F(MapStreamerTest, TheCityComesBackAfterAnInterior) {
    MapStreamerBlock &block = MakeBlock({5, 100});
    MapStreamer &map = *MapStreamer::Instance;
    PassFrame();
    const float lamps = block.props->props[0]->streamDistance;
    map.HideCity();
    // Hiding twice must not take the shortened distances for the real ones; the checks at the end
    // compare them with the normal values.
    map.HideCity();
    map.InteriorKeepBuildings({block.buildings->buildings[1]});
    Pass(0.5f);
    EXPECT_TRUE(block.buildings->buildings[0]->Object().IsActive()) << "the next house stays in sight";
    EXPECT_TRUE(block.buildings->buildings[1]->Object().IsActive()) << "kept for this interior";
    // The city is still hidden at this point, so the house at 100 disappears, although it would
    // normally show up to 340.
    map.InteriorRestoreBuildingsAndColliders();
    Pass(0.5f);
    EXPECT_FALSE(block.buildings->buildings[1]->Object().IsActive());
    Place(1);
    map.DisableMap(1); // the map may vanish meanwhile
    Pass(0.5f);
    EXPECT_FALSE(block.terrain->Object().IsActive());
    EXPECT_FALSE(block.buildings->buildings[0]->Object().IsActive());
    map.ShowCity();
    Pass(2.5f);
    EXPECT_TRUE(block.terrain->Object().IsActive());
    EXPECT_TRUE(block.buildings->buildings[1]->Object().IsActive());
    EXPECT_EQ(block.props->props[0]->streamDistance, lamps);
    // The limit is held as a square, to be compared with squared distances. It is static, so a
    // value left shortened would carry over to other tests.
    EXPECT_EQ(MapStreamer::buildingsMaxDistance, 340 * 340);
}

TEST_F(MapStreamerTest, OnePropLeavesACombinedMesh) {
    SceneObject &object = SceneObject::New("Props");
    auto &renderer = object.Add<MeshRenderer>();
    renderer.mesh = std::make_shared<Mesh>();
    renderer.mesh->AddBox({0, 0, 0}, One);
    renderer.mesh->AddBox({5, 0, 0}, One);
    // Holds on to the mesh from before, to show that the renderer receives a copy of its own and
    // the shared one stays whole.
    const std::shared_ptr<Mesh> shared = renderer.mesh;
    auto &combined = object.Add<PropsMeshCombine>();
    combined.meshFilter = renderer;
    // A box has 12 triangles and so 36 corners, which puts the second one at 36 to 71. Its corners
    // are drawn together into one point, so the list keeps its length and the first box its place.
    combined.RemoveProp(36, 36);
    const auto &corners = renderer.mesh->parts[0];
    EXPECT_NE(corners[1], corners[0]);
    EXPECT_EQ(corners[37], corners[36]);
    EXPECT_NE(shared->parts[0][37], shared->parts[0][36]) << "others keep theirs";
}
