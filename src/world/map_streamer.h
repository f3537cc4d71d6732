#pragma once

#include "core/game.h"
#include "engine/physics.h"

#include <map>

namespace game {

class MapStreamerBuildings;
class MapStreamerProps;

/// The ground of one block; its own object is switched.
class MapStreamerTerrain : public Component {
public:
    int id = 0;
};

class MapStreamerBuilding : public Component {
public:
    std::vector<Ref<Collider>> colliders;
    bool keepStreamed = false; // the streamer leaves it alone

    void ToggleColliders(bool enable);
};

class MapStreamerBuildings : public Component {
public:
    int id = 0;
    bool streamBuildings = true;
    std::vector<Ref<MapStreamerBuilding>> buildings;
    int cursor = 0;

    int Stream(int budget);
};

class MapStreamerProp : public Component {
public:
    float streamDistance = 0; // metres; squared on first use
};

class MapStreamerProps : public Component {
public:
    int id = 0;
    float streamDistance = 0;
    std::vector<Ref<MapStreamerProp>> props;
    int cursor = 0;
    bool distancesSquared = false;

    int Stream(int budget);
    void AdjustDistance();
};

class MapStreamerBlock : public Component {
public:
    int id = 0;
    Ref<MapStreamerTerrain> terrain;
    Ref<MapStreamerBuildings> buildings;
    Ref<MapStreamerProps> props;

private:
    void OnCreated() override;
};

/// A volume that guards a block which is still loading.
class MapStreamerBlockTrigger : public Component {
public:
    int blockId = 0;

private:
    void OnTriggerEnter(Collider &other) override;
};

/// Shows what is near of the loaded city and makes walls solid around the player.
class MapStreamer : public Component {
public:
    static inline Ref<MapStreamer> Instance;
    static inline float buildingsMaxDistance = 340, collidersMaxDistance = 200; // squared from the start on

    std::vector<Ref<MapStreamerBlock>> blocks;
    std::vector<Ref<MapStreamerBlockTrigger>> blockTriggers;
    std::vector<Ref<MapStreamerTerrain>> terrains;
    std::vector<Ref<MapStreamerBuildings>> buildings;
    std::vector<Ref<MapStreamerProps>> props;

    bool cityHidden = false;
    int terrainsPerFrame = 3, terrainsCursor = 0;
    float terrainsDistance = 0, terrainsBaseDistance = 0, terrainsDisableTimer = 0;
    int buildingsPerFrame = 10, buildingsCursor = 0;
    float buildingsDisableTimer = 0, buildingsBaseDistance = 0;
    int propsPerFrame = 10, propsCursor = 0;
    bool highAltitude = false;
    std::vector<Ref<MapStreamerBuilding>> interiorKeepBuildings;

    void HideCity();
    void ShowCity();    // he steps out into the street
    void ShowAllNear(); // at once
    void InteriorKeepBuildings(const std::vector<Ref<MapStreamerBuilding>> &keep);
    void InteriorRestoreBuildingsAndColliders();
    void DisableMap(float seconds);
    void EnableBlockTriggers(bool enable);
    void GuardBlock(int blockId); // holds the player still until the block is there

    /// The squared distance up to which something shows: inside interiors only the nearest surroundings do.
    static float InForce(float squaredDistance);

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;

    void UpdateDistances(Vec3 player);
    void StreamTerrains(Vec3 player);
    Routine WaitForBlock(int blockId);
    bool BlockIsThere(int blockId) const;
    void HoldPlayer();
    void ReleasePlayer();

    RoutineHandle blockRoutine;
    std::vector<Ref<Body>> heldBodies; // only what was frozen here is set free again
    Ref<WalkerCapsule> heldWalker;
};

/// Which triangles of a mesh made from many objects belong to which.
class StreamerCombineMesh : public Component {
public:
    struct TheMeshData {
        Ref<SceneObject> obiect;
        int triIndex = 0, triCount = 0; // first corner and number of corners
    };
    std::vector<TheMeshData> combinedMeshData;
    bool haveLightmaps = false, skipOptimize = false, skipVertexWeld = false, keepReadable = false;
};

/// A combined mesh of props from which single ones can be taken.
class PropsMeshCombine : public Component {
public:
    Ref<MeshRenderer> meshFilter;
    std::shared_ptr<Mesh> editableMesh;
    std::map<int, std::pair<int, int>> shadows; // first corner and number in the shadow's mesh, by the prop's first

    void RemoveProp(int firstIndex, int count);
};

}
