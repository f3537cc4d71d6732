/*
 * Switches parts of the loaded city on and off by the player's distance, a few per frame. Blocks
 * enter their terrain, buildings and props into the streamer's lists when they are created.
 * OnFrame first settles the distances in force and then walks these lists, with cursors that
 * remember where the last frame stopped; distances are compared squared. Apart from that, a
 * trigger can hold the player still in a routine until a block has come, and combined prop meshes
 * can lose single props.
 */
#include "world/map_streamer.h"

#include "admin/movie_camera.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_actors_manager.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/protocol/server_commands.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "vehicles/car_controller.h"
#include "vehicles/heli_controller.h"
#include "vehicles/vehicle_info.h"
#include "world/scene_streamer.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

/// Shows or hides by distance; touches only what must change.
void Switch(Component &part, float distance, float most) {
    const bool on = part.IsActiveAndEnabled();
    if (distance > most && on)
        part.Object().SetActive(false);
    else if (distance <= most && !on)
        part.Object().SetActive(true);
}

// The id is the index, so gaps stay empty and readers must skip them. A second part with the same
// id takes over the slot; a negative id makes at() throw.
template <class Part> void Register(std::vector<Ref<Part>> &slots, int id, Part *part) {
    if (id >= static_cast<int>(slots.size())) slots.resize(static_cast<std::size_t>(id) + 1);
    slots.at(static_cast<std::size_t>(id)) = part;
}

/// Goes on through the groups where the last frame stopped, each at most once, until the budget is used up.
template <class Group> void StreamGroups(std::vector<Ref<Group>> &groups, int &cursor, int budget) {
    const int count = static_cast<int>(groups.size());
    for (int visited = 0; visited < count && budget > 0; visited++) {
        if (cursor >= count) cursor = 0;
        const Ref<Group> group = groups.at(static_cast<std::size_t>(cursor));
        if (!group) {
            cursor++;
            continue;
        }
        // The group's answer steers the walk: above zero is budget left for the next group, 0
        // means it stopped midway and keeps the cursor, and -1 means it finished just as the
        // budget ran out, so the next frame starts with the next group.
        budget = group->Stream(budget);
        if (budget == 0) return; // it goes on there in the next frame
        cursor++;
        if (budget < 0) return;
    }
}

}

void MapStreamerBuilding::ToggleColliders(bool enable) {
    for (const Ref<Collider> &collider : colliders)
        if (collider && collider->IsEnabled() != enable) collider->SetEnabled(enable);
}

int MapStreamerBuildings::Stream(int budget) {
    const Vec3 player = player::Place();
    while (budget >= 1 && cursor < static_cast<int>(buildings.size())) {
        const Ref<MapStreamerBuilding> building = buildings[static_cast<std::size_t>(cursor++)];
        // Skipped buildings cost no budget. With streamBuildings off, buildings are neither shown
        // nor hidden here, but those with colliders still have them switched.
        if (!building || building->keepStreamed || (!streamBuildings && building->colliders.empty())) continue;
        const float distance = SquaredDistanceToPlayer(building->Position(), player);
        if (streamBuildings) Switch(*building, distance, MapStreamer::InForce(MapStreamer::buildingsMaxDistance));
        // The colliders of a hidden building are left as they are. Their reach of 200 metres is
        // not narrowed by InForce.
        if (building->IsActiveAndEnabled() && !building->colliders.empty())
            building->ToggleColliders(distance < MapStreamer::collidersMaxDistance);
        budget--;
    }
    if (cursor < static_cast<int>(buildings.size())) return budget;
    cursor = 0;
    // With 10 counted buildings and a budget of 10 the list ends at 0. Returned as it is, that
    // would read as stopped midway, and the group would be gone through again.
    return budget == 0 ? -1 : budget;
}

void MapStreamerProps::AdjustDistance() {
    // Stream calls this on each visit, so the flag must keep 50 metres at 2500 and not let it
    // become 6250000 the next time.
    if (distancesSquared) return;
    distancesSquared = true;
    streamDistance *= streamDistance;
    for (const Ref<MapStreamerProp> &prop : props)
        if (prop) prop->streamDistance *= prop->streamDistance;
}

int MapStreamerProps::Stream(int budget) {
    AdjustDistance();
    const Vec3 player = player::Place();
    if (cursor == 0) {
        Switch(*this, SquaredDistanceToPlayer(Position(), player), MapStreamer::InForce(streamDistance));
        budget--;
    }
    while (budget > 0 && cursor < static_cast<int>(props.size())) {
        const Ref<MapStreamerProp> prop = props[static_cast<std::size_t>(cursor++)];
        if (prop) Switch(*prop, SquaredDistanceToPlayer(prop->Position(), player), prop->streamDistance);
        budget--;
    }
    if (cursor < static_cast<int>(props.size())) return budget;
    cursor = 0;
    return budget == 0 ? -1 : budget;
}

void MapStreamerBlock::OnCreated() {
    MapStreamer *streamer = MapStreamer::Instance.Get();
    if (!streamer) {
        Object().SetActive(false);
        return;
    }
    Register(streamer->blocks, id, this);
    if (terrain) Register(streamer->terrains, terrain->id, terrain.Get());
    if (buildings) Register(streamer->buildings, buildings->id, buildings.Get());
    if (props) Register(streamer->props, props->id, props.Get());
}

void MapStreamerBlockTrigger::OnTriggerEnter(Collider &other) {
    const bool player = &other.Owner() == &PlayerPosition::Instance->Object();
    if (player) MapStreamer::Instance->GuardBlock(blockId);
}

void MapStreamer::OnCreated() {
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
}

void MapStreamer::OnStart() {
    if (Setting(BoolSetting::LowGraphics)) {
        terrainsPerFrame = 2;
        buildingsPerFrame = propsPerFrame = 5;
    }
    const float buildingsReach = Setting(BoolSetting::HighGraphics) ? 380 : 340;
    buildingsMaxDistance = buildingsBaseDistance = buildingsReach * buildingsReach;
    terrainsDistance = terrainsBaseDistance = 350 * 350;
    collidersMaxDistance = 200 * 200;
}

void MapStreamer::OnFrame() {
    const Vec3 player = player::Place();
    UpdateDistances(player);
    StreamTerrains(player);
    StreamGroups(buildings, buildingsCursor, buildingsPerFrame);
    StreamGroups(props, propsCursor, propsPerFrame);
}

void MapStreamer::UpdateDistances(Vec3 player) {
    // 350 metres are 122500 squared; times 1.4 that is 171500, so from high up the ground shows to
    // about 414 metres.
    constexpr float highUp = 30, widerFromAbove = 1.4f; // metres; of the squared distance
    if (player.y > highUp) {
        if (!highAltitude) terrainsDistance = terrainsBaseDistance * widerFromAbove;
        highAltitude = true;
    } else if (highAltitude) {
        highAltitude = false;
        terrainsDistance = terrainsBaseDistance;
    }
    const auto count = [](float &timer, float &distance, float base) {
        if (timer <= 0) return;
        timer = std::max(0.0f, timer - Time::Delta());
        // A limit of zero lets the coming walks hide what they reach; the base comes back in the
        // frame the timer runs out.
        distance = timer > 0 ? 0 : base;
    };
    count(terrainsDisableTimer, terrainsDistance, terrainsBaseDistance);
    count(buildingsDisableTimer, buildingsMaxDistance, buildingsBaseDistance);
}

void MapStreamer::StreamTerrains(Vec3 player) {
    const int count = static_cast<int>(terrains.size());
    int budget = terrainsPerFrame;
    for (int visited = 0; visited < count && budget > 0; visited++) {
        if (terrainsCursor >= count) terrainsCursor = 0;
        const Ref<MapStreamerTerrain> terrain = terrains.at(static_cast<std::size_t>(terrainsCursor++));
        if (!terrain) continue;
        Switch(*terrain, SquaredDistanceToPlayer(terrain->Position(), player), terrainsDistance);
        budget--;
    }
}

// The distances themselves stay as they are, so that hiding and showing may come in any order and number.
float MapStreamer::InForce(float squaredDistance) {
    // The root is used as a squared distance again: 340 metres are 115600 in the open but 340
    // while the city is hidden, which is about 18 metres. The ground does not pass through here.
    return Instance && Instance->cityHidden ? std::sqrt(squaredDistance) : squaredDistance;
}

void MapStreamer::HideCity() { cityHidden = true; }
void MapStreamer::ShowCity() {
    // The flag falls before the walk, since InForce reads it. A second call finds it false and
    // does nothing.
    if (std::exchange(cityHidden, false)) ShowAllNear();
}

void MapStreamer::ShowAllNear() {
    constexpr int Everything = 1'000'000;
    StreamGroups(buildings, buildingsCursor = 0, Everything);
    StreamGroups(props, propsCursor = 0, Everything);
}

void MapStreamer::InteriorKeepBuildings(const std::vector<Ref<MapStreamerBuilding>> &keep) {
    for (const Ref<MapStreamerBuilding> &building : keep) {
        if (building) building->keepStreamed = true;
        interiorKeepBuildings.push_back(building);
    }
}

void MapStreamer::InteriorRestoreBuildingsAndColliders() {
    for (const Ref<MapStreamerBuilding> &building : interiorKeepBuildings)
        if (building) building->keepStreamed = false;
    interiorKeepBuildings.clear();
}

void MapStreamer::DisableMap(float seconds) {
    terrainsDisableTimer = seconds;
    buildingsDisableTimer = 2 * seconds;
}

void MapStreamer::EnableBlockTriggers(bool enable) {
    for (const Ref<MapStreamerBlockTrigger> &trigger : blockTriggers)
        if (trigger) trigger->Object().SetActive(enable);
    if (enable || !blockRoutine.Running()) return;
    blockRoutine.Stop(); // he is put elsewhere
    // The stopped routine no longer gets to its own release, so the player is freed here.
    ReleasePlayer();
}

bool MapStreamer::BlockIsThere(int blockId) const {
    if (blockId < 0 || blockId >= static_cast<int>(blocks.size())) return false;
    const Ref<MapStreamerBlock> &block = blocks[static_cast<std::size_t>(blockId)];
    // A block without terrain counts as there once it is registered; otherwise its ground must
    // also be switched on.
    return block && (!block->terrain || block->terrain->Object().IsActive());
}

void MapStreamer::GuardBlock(int blockId) {
    SceneStreamer &streamer = *SceneStreamer::Instance;
    if (!streamer.streamScenes || BlockIsThere(blockId) || !streamer.ForceStreamAll()) return;
    Start(blockRoutine, WaitForBlock(blockId));
}

Routine MapStreamer::WaitForBlock(int blockId) {
    // Read once, so that what is paused here is resumed below even if the connection changes
    // during the wait.
    const bool online = Online();
    if (online) {
        Tell(&MPActorsManager::Stream, false);
        Tell(&MPActorsManager::ForceUnstreamAll);
        Tell(&MPVehiclesStreamer::HurryStreamOut);
        Tell(&MPVehiclesStreamer::Stream, false);
    }
    HoldPlayer();
    // A block that has not come although everything is loaded will not come: the player must not stand still for ever.
    constexpr float patience = 3; // seconds
    float loadedSince = -1;
    while (!BlockIsThere(blockId)) {
        co_await NextFrame();
        if (!SceneStreamer::Instance) break;
        // The 3 seconds count from when the scenes are ready without a break; further loading
        // starts them anew.
        if (!SceneStreamer::Instance->IsReady())
            loadedSince = -1;
        else if (loadedSince < 0)
            loadedSince = Time::Now();
        else if (Time::Now() - loadedSince > patience)
            break;
    }
    if (!BlockIsThere(blockId)) Log::Warning("block {} did not come", blockId);
    co_await NextStep();
    ReleasePlayer();
    if (!online) co_return;
    Tell(&MPActorsManager::Stream, true);
    Tell(&MPVehiclesStreamer::Stream, true);
    Tell(&GameManager::RedoTeleportPlayer);
}

void MapStreamer::HoldPlayer() {
    PlayerController &player = *PlayerController::Instance;
    if (player.playerState == PlayerState::OnFoot) {
        heldWalker = player.characterController;
        if (heldWalker) heldWalker->SetEnabled(false);
        return;
    }
    const auto hold = [&](const Component *controller) {
        Body *body = controller ? controller->Get<Body>() : nullptr;
        // A body that is already kinematic is not noted, or ReleasePlayer would set it moving.
        if (!body || body->IsKinematic()) return;
        body->SetKinematic(true);
        heldBodies.emplace_back(body);
    };
    if (!player.currentVehicle) return;
    hold(player.currentVehicle->carController.Get());
    hold(player.currentVehicle->heliController.Get());
}

void MapStreamer::ReleasePlayer() {
    for (const Ref<Body> &body : heldBodies)
        if (body) body->SetKinematic(false);
    heldBodies.clear();
    const PlayerController &player = *PlayerController::Instance;
    // The capsule stays off if the player is no longer on foot or a film is running; the reference
    // is dropped either way.
    if (heldWalker && player.playerState == PlayerState::OnFoot && !MovieCamera::Filming())
        heldWalker->SetEnabled(true);
    heldWalker = nullptr;
}

// Collapses the prop's triangles to points instead of cutting them out: corners 7, 8, 9 become 7,
// 7, 7, which draws nothing. The list keeps its length, so the first corners stored for other
// props stay valid. The count is in corners, three to a triangle.
void PropsMeshCombine::RemoveProp(int firstIndex, int count) {
    if (!meshFilter || !meshFilter->mesh) return;
    const auto take = [](std::shared_ptr<Mesh> &mesh, int first, int number) {
        std::vector<std::uint32_t> &corners = mesh->parts.at(0);
        for (int i = first; i < first + number; i += 3) {
            const std::uint32_t corner = corners.at(static_cast<std::size_t>(i));
            corners.at(static_cast<std::size_t>(i) + 1) = corners.at(static_cast<std::size_t>(i) + 2) = corner;
        }
        mesh->Changed();
    };
    // The first removal copies the mesh and its shadow mesh; later ones work on the same copies.
    if (!editableMesh) { // others keep theirs
        editableMesh = std::make_shared<Mesh>(*meshFilter->mesh);
        if (meshFilter->shadowMesh) meshFilter->shadowMesh = std::make_shared<Mesh>(*meshFilter->shadowMesh);
    }
    take(editableMesh, firstIndex, count);
    meshFilter->mesh = editableMesh;
    // The shadow mesh has corners of its own, so the range comes from shadows. A prop without an
    // entry there leaves it untouched.
    if (const auto shadow = shadows.find(firstIndex); shadow != shadows.end() && meshFilter->shadowMesh)
        take(meshFilter->shadowMesh, shadow->second.first, shadow->second.second);
}

// The ground goes for 20 seconds and the buildings for 40, as DisableMap doubles the time for
// them.
const Obeys disableMap(server_command::DisableMap, [](int, int) { Tell(&MapStreamer::DisableMap, 20.0f); });

}
