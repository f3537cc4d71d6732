/*
 * Loads and unloads pieces of the city by their squared distance to the player, and handles one
 * further scene that holds house interiors. Each frame a slice of the list is examined; requests
 * go out to Scenes, and the answers come back through SceneLoaded and SceneUnloaded, which move
 * the state of a scene on. When the slice reaches the end of the list, the pass is complete and
 * the interiors are checked too. The flag ready falls with a new request and rises again in
 * FinishPass once nothing is loading. A streamer that is destroyed hands its unfinished loads to
 * LateScenes.
 */
#include "world/scene_streamer.h"

#include "admin/movie_camera.h"
#include "core/game_controller.h"
#include "engine/assets.h"
#include "engine/time.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"

#include <algorithm>
#include <set>

namespace game {

namespace {

// 200 metres, squared.
constexpr float leastHouseInteriorsDistance = 40000; // squared metres

/// Scenes that were still loading when their streamer went: they leave as soon as they have come.
class LateScenes : public Referable {
public:
    // Made at first use and never freed, so it outlives every streamer and still hears of a scene
    // that arrives after its streamer has gone.
    static LateScenes &Get() {
        static auto &late = *new LateScenes;
        return late;
    }
    void Expect(const std::string &name) { names.insert(name); }
    void Forget(const std::string &name) { names.erase(name); }
    std::string Describe() const override { return "scenes that come too late"; }

private:
    LateScenes() {
        Scenes::Loaded().Add(this, [this](const std::string &name, LoadMode) {
            // Only names that were expected are unloaded; erase gives 0 for all other scenes, and
            // those stay.
            if (names.erase(name) > 0) Scenes::Unload(name);
        });
    }
    std::set<std::string> names;
};

// The name is forgotten before the load begins. If an earlier streamer had left it with
// LateScenes, the scene would otherwise be thrown out the moment it arrived.
void Load(SceneInfo &info) {
    LateScenes::Get().Forget(info.name);
    info.loadingState = SceneLoadingState::loading;
    info.sceneLoadedHandle = Scenes::LoadInBackground(info.sceneAssetReference, LoadMode::OnTop);
}

}

// PlayerController is touched only while filming, so the plain distance can be asked for without
// one.
float SquaredDistanceToPlayer(Vec3 place, Vec3 player) {
    const float distance = SquaredDistance(place, player);
    if (!MovieCamera::Filming() || !PlayerController::Instance->current3RDCharacter) return distance;
    return std::min(distance, SquaredDistance(place, PlayerController::Instance->current3RDCharacter->Position()));
}

// The first streamer stays; a later one destroys its own object and leaves Instance alone.
void SceneStreamer::OnCreated() {
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
}

void SceneStreamer::OnEnabled() {
    Scenes::Loaded().Add(this, &SceneStreamer::SceneLoaded);
    Scenes::Unloaded().Add(this, &SceneStreamer::SceneUnloaded);
}

void SceneStreamer::OnDisabled() {
    Scenes::Loaded().RemoveAll(this);
    Scenes::Unloaded().RemoveAll(this);
}

// Distances are set in metres but compared squared, so 500 becomes 250000 and 600 becomes 360000.
// This must happen just once. When the game is neither alone nor online, streamScenes keeps the
// value it was given.
void SceneStreamer::OnStart() {
    loadDistance *= loadDistance;
    unloadDistance *= unloadDistance;
    if (Alone())
        streamScenes = true;
    else if (Online())
        streamScenes = false;
}

void SceneStreamer::OnFrame() {
    // Comes before FinishPass, because a failed load left in loadingScenes would keep ready from
    // rising.
    DropFailed();
    // After a forced pass nothing new is examined and the player's place stays frozen until
    // everything requested has come.
    if (forceWaiting) {
        if (ready) forceStreaming = forceWaiting = false;
    } else {
        // Without a player the last known place goes on counting.
        lastPlayerPosition = playerPosition ? playerPosition->Position() : lastPlayerPosition;
        if (passCompleted == 0) ExamineSlice();
    }
    FinishPass();
}

// With 10 scenes and 4 a frame the slices are 0 to 3, 4 to 7, and 8 to 9; the third resets
// scenesCount and marks the pass complete. An empty list completes a pass at once.
void SceneStreamer::ExamineSlice() {
    const int count = static_cast<int>(scenes.size()), end = std::min(scenesCount + scenesPerFrame, count);
    for (int i = scenesCount; i < end; i++)
        Examine(scenes[static_cast<std::size_t>(i)]);
    scenesCount = end;
    if (end < count) return;
    scenesCount = 0;
    passCompleted = 1;
}

void SceneStreamer::Examine(SceneInfo &scene) {
    constexpr float pauseAfterLoading = 5; // seconds
    // A scene just loaded, or one whose load failed, is left alone for five seconds. The initial
    // pause of -100 lets a fresh scene through even at time 0.
    if (Time::Now() - scene.pause < pauseAfterLoading) return;
    const float distance = SquaredDistanceToPlayer(scene.position, lastPlayerPosition);
    // This branch can only load. With fullScenes a loaded scene lands here too and returns, so it
    // is never dropped.
    if (scene.loadingState != SceneLoadingState::loaded || fullScenes) {
        if (scene.loadingState != SceneLoadingState::unloaded || !streamScenes || distance >= loadDistance) return;
        ready = false;
        // These pointers lead into the vector scenes, which must not be resized while a load or
        // unload is under way.
        loadingScenes.push_back(&scene);
        Load(scene);
        return;
    }
    // Online with streaming off, a loaded scene goes whatever its distance. Otherwise the gap
    // between the two limits prevents flapping: with the default values a scene 550 metres away,
    // 302500 squared, is neither loaded nor dropped.
    if (!(Online() && !streamScenes) && distance <= unloadDistance) return;
    ready = false;
    scene.loadingState = SceneLoadingState::unloading;
    unloadingScenes.push_back(&scene);
    Scenes::Unload(scene.name);
}

void SceneStreamer::FinishPass() {
    const SceneLoadingState interiors = houseInteriorsScene.loadingState;
    if (passCompleted == 1) {
        if (interiors == SceneLoadingState::loaded) {
            const bool online = Online() && !streamScenes;
            if (online ||
                SquaredDistance(houseInteriorsScene.position, lastPlayerPosition) > houseInteriorsUnloadDistance)
                ForceUnloadHouseInteriors();
        }
        passCompleted = 0;
    }
    const bool interiorsRest = houseInteriorsScene.loadingState == SceneLoadingState::loaded ||
                               houseInteriorsScene.loadingState == SceneLoadingState::unloaded;
    // A pass still under way has scenesCount above 0, so ready can only rise between passes.
    // Unloads of city pieces are not waited for.
    if (scenesCount == 0 && loadingScenes.empty() && interiorsRest) ready = true;
}

/// A piece that cannot be loaded must not hold up the others: it counts as unloaded and is tried again later.
void SceneStreamer::DropFailed() {
    const auto failed = [](SceneInfo &scene) {
        if (scene.loadingState != SceneLoadingState::loading || !scene.sceneLoadedHandle.Failed()) return false;
        Log::Warning("the scene \"{}\" did not load; another try follows", scene.name);
        scene.loadingState = SceneLoadingState::unloaded;
        // Starts the five seconds that Examine waits before the next try. The interiors do not
        // read it; they load again through LoadHouseInteriorsScene.
        scene.pause = Time::Now();
        return true;
    };
    std::erase_if(loadingScenes, [&](SceneInfo *scene) { return failed(*scene); });
    failed(houseInteriorsScene);
}

// Called for every scene that loads, so name and state are both checked and strangers are ignored.
void SceneStreamer::SceneLoaded(const std::string &name, LoadMode) {
    if (loadingFullCity) {
        ready = true;
        loadingFullCity = false;
    }
    if (houseInteriorsScene.loadingState == SceneLoadingState::loading && houseInteriorsScene.name == name) {
        houseInteriorsScene.loadingState = SceneLoadingState::loaded;
        return;
    }
    const auto found = std::find_if(
        loadingScenes.begin(), loadingScenes.end(), [&](const SceneInfo *scene) { return scene->name == name; });
    if (found == loadingScenes.end()) return;
    (*found)->loadingState = SceneLoadingState::loaded;
    (*found)->pause = Time::Now();
    loadingScenes.erase(found);
}

void SceneStreamer::SceneUnloaded(const std::string &name) {
    if (houseInteriorsScene.loadingState == SceneLoadingState::unloading && houseInteriorsScene.name == name) {
        houseInteriorsScene.loadingState = SceneLoadingState::unloaded;
        // The houses belonged to the scene that has gone; the next one gathers its own.
        houseInteriorPositions.clear();
        unloadsSinceRelease++;
        // The state has to be unloaded by now, or the call would merely note the wish again.
        if (reloadHouseInteriors) LoadHouseInteriorsScene(houseInteriorsScene.position);
        return;
    }
    if (fullMap) return;
    const auto found = std::find_if(
        unloadingScenes.begin(), unloadingScenes.end(), [&](const SceneInfo *scene) { return scene->name == name; });
    if (found == unloadingScenes.end()) return;
    (*found)->loadingState = SceneLoadingState::unloaded;
    (*found)->pause = 0;
    unloadingScenes.erase(found);
    unloadsSinceRelease++;
}

// Runs one frame with a slice as long as the whole list, then waits. forceWaiting is set only
// after OnFrame, which would otherwise skip the examination. The result is false if a forced pass
// is already running.
bool SceneStreamer::ForceStreamAll() {
    if (forceStreaming) return false;
    forceStreaming = true;
    forceWaiting = false;
    passCompleted = scenesCount = 0;
    scenesPerFrame = static_cast<int>(scenes.size());
    OnFrame();
    forceWaiting = true;
    return true;
}

// Already squared: 100 metres. Has to come after OnStart, which would square it once more.
void SceneStreamer::ReduceSceneDistance() { loadDistance = unloadDistance = 10000; }

void SceneStreamer::ReleaseMemory() {
    if (unloadsSinceRelease == 0) return;
    unloadsSinceRelease = 0;
    Assets::DropUnused();
}

// A request during an unload is remembered and carried out by SceneUnloaded, at the newest
// position. While the scene is loading or loaded the request changes nothing.
void SceneStreamer::LoadHouseInteriorsScene(Vec3 position) {
    switch (houseInteriorsScene.loadingState) {
    case SceneLoadingState::unloading:
        houseInteriorsScene.position = position;
        reloadHouseInteriors = true;
        break;
    case SceneLoadingState::unloaded:
        reloadHouseInteriors = false;
        ready = false;
        houseInteriorsScene.position = position;
        houseInteriorsUnloadDistance = leastHouseInteriorsDistance;
        Load(houseInteriorsScene);
        break;
    default:
        break;
    }
}

// The scene is measured from the mean of its houses, and its limit reaches 200 metres beyond the
// farthest. Two houses 100 metres apart give 50 + 200, squared 62500; a single house gives 40000.
// The limit of the city pieces caps it.
void SceneStreamer::AddHouseInteriorsPosition(Vec3 position) {
    houseInteriorPositions.push_back(position);
    Vec3 mean = Zero;
    for (const Vec3 house : houseInteriorPositions)
        mean += house / static_cast<float>(houseInteriorPositions.size());
    houseInteriorsScene.position = mean;
    float farthest = 0;
    for (const Vec3 house : houseInteriorPositions)
        farthest = std::max(farthest, Distance(house, mean));
    const float wanted = (farthest + 200) * (farthest + 200);
    houseInteriorsUnloadDistance =
        wanted < leastHouseInteriorsDistance ? leastHouseInteriorsDistance : std::min(wanted, unloadDistance);
}

bool SceneStreamer::MaxHouseInteriorsReached() const {
    return static_cast<int>(houseInteriorPositions.size()) >= maxHouseInteriors;
}

bool SceneStreamer::IsHouseInteriorsSceneLoaded() const {
    return houseInteriorsScene.loadingState == SceneLoadingState::loaded;
}

void SceneStreamer::ForceUnloadHouseInteriors() {
    if (houseInteriorsScene.loadingState != SceneLoadingState::loaded) return;
    ready = false;
    houseInteriorsScene.loadingState = SceneLoadingState::unloading;
    Scenes::Unload(houseInteriorsScene.name);
}

// Loaded scenes are unloaded now, while those still loading cannot be and are left to LateScenes.
// Scenes already unloading need nothing more.
void SceneStreamer::OnDestroyed() {
    const auto leave = [](const SceneInfo &scene) {
        if (scene.loadingState == SceneLoadingState::loaded && Scenes::IsLoaded(scene.name)) Scenes::Unload(scene.name);
        if (scene.loadingState == SceneLoadingState::loading) LateScenes::Get().Expect(scene.name);
    };
    for (const SceneInfo &scene : scenes)
        leave(scene);
    leave(houseInteriorsScene);
}

}
