#pragma once

#include "core/game.h"
#include "engine/scene.h"

namespace game {

class PlayerPosition;

enum class SceneLoadingState : int { unloaded = 0, unloading = 1, loading = 2, loaded = 3 };

/// One scene that comes and goes with the player's place.
struct SceneInfo {
    std::string name;
    std::string sceneAssetReference;
    SceneLoad sceneLoadedHandle;
    Vec3 position = Zero; // distance to the player is measured from here
    SceneLoadingState loadingState = SceneLoadingState::unloaded;
    float pause = -100; // time at which it was loaded; 0 after an unload
};

/// Who films far away can be back in his body at any moment: what surrounds it counts as near, too.
float SquaredDistanceToPlayer(Vec3 place, Vec3 player);

/// Loads the pieces of the city near the player and drops those far away, one a frame; also the insides of houses.
class SceneStreamer : public Component {
public:
    static inline Ref<SceneStreamer> Instance;

    Ref<game::PlayerPosition> playerPosition;
    bool streamScenes = false, fullMap = false, fullScenes = false, loadingFullCity = false;
    std::vector<SceneInfo> scenes;
    bool forceStreaming = false, forceWaiting = false;
    float loadDistance = 500, unloadDistance = 600; // metres; squared when the streamer starts
    int scenesCount = 0, scenesPerFrame = 1, passCompleted = 0;
    std::vector<SceneInfo *> loadingScenes, unloadingScenes;
    bool ready = false;
    int unloadsSinceRelease = 0;
    Vec3 lastPlayerPosition = Zero;
    SceneInfo houseInteriorsScene;
    bool reloadHouseInteriors = false;
    std::vector<Vec3> houseInteriorPositions;
    float houseInteriorsUnloadDistance = 0; // squared metres
    int maxHouseInteriors = 5;

    void Stream(bool on) { streamScenes = on; }
    bool IsStreaming() const { return streamScenes; }
    bool IsReady() const { return ready; }
    bool ForceStreamAll();
    void ReduceSceneDistance();
    void ReleaseMemory();

    void LoadHouseInteriorsScene(Vec3 position);
    void AddHouseInteriorsPosition(Vec3 position);
    bool MaxHouseInteriorsReached() const;
    bool IsHouseInteriorsSceneLoaded() const;
    void ForceUnloadHouseInteriors();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    void ExamineSlice();
    void Examine(SceneInfo &scene);
    void FinishPass();
    void DropFailed();
    void SceneLoaded(const std::string &name, LoadMode mode);
    void SceneUnloaded(const std::string &name);
};

}
