#pragma once

#include "core/game.h"

namespace game {

class HouseLoot;
class HouseSafe;
class InteractableObject;
class SpecialObject;

enum class HouseMaterialType : int { WallType1 = 0, WallType2, Floor, Ceiling, Props, Other };

/// A wall, a chair, a door: any thing inside a house. The models carry it, and so does every copy.
class HouseObject : public Component {
public:
    int modelId = -1, objectId = -1; // of the creator's models; of the house's objects
    Ref<MeshRenderer> renderer;
    std::vector<Ref<MeshRenderer>> childsRenderers; // of its moving parts
    HouseMaterialType materialType = HouseMaterialType::Other;
    int materialIndex = 0, roomId = 0;
    bool skipCombine = false; // stays a thing of its own instead of joining its room's mesh
    std::vector<Ref<SceneObject>> colliders;
    std::vector<Ref<InteractableObject>> interactableObjects; // what can be used on it
    Ref<MeshRenderer> glassRenderer;
    Ref<Door> door;
    Ref<SpecialObject> specialObject;
    Ref<HouseLoot> houseLoot;
    Ref<HouseSafe> houseSafe;
};

/// Holds one mesh made of many objects.
class HouseRoomCenter : public Component {
public:
    Ref<MeshRenderer> meshRenderer;
};

}
