#pragma once

#include "houses/house_interior_layout.h"
#include "houses/house_object.h"

#include <array>

namespace game {

class InteractArea;

/// The root of one built inside. It puts itself together over many frames and then waits, hidden, for the player.
class HouseInterior : public Component {
public:
    Template interactAreaTemplate, roomCenterTemplate; // set with the scene

    int interiorId = -1;
    const HouseInteriorLayout *data = nullptr; // the catalogue's
    bool fullyLoaded = false;
    std::vector<Ref<HouseObject>> objectList; // as in the layout
    std::vector<Ref<InteractArea>> interactAreas;
    std::vector<Ref<Door>> interiorDoors;
    int waitingSpotsGroupId = 0;
    bool lootPreviewPending = false;
    RoutineHandle lootPreviewRoutine;
    std::vector<std::shared_ptr<Mesh>> combinedMeshes;

    void StartLoadingInteriorObjects();
    void StartLootPreviewGeneration();
    void SetMpId(int object, int number); // of a door
    void SetMpId(int object, int part, int number);

private:
    void OnEnabled() override;

    static constexpr int MaterialTypes = 6;
    Routine LoadObjectsRoutine();
    void PlaceObject(std::size_t number);
    void HangDoor(const HeistInteriorFixture &record);
    void AddInteractArea(const HeistLootSpot &spot);
    void FillDrawer(InteractableObject &drawer);
    using Group = std::vector<Ref<HouseObject>>;
    std::vector<Group> Groups() const; // what shares type, material and room
    Vec3 Gather(const Group &group);   // shows it; the middle
    void Combine(const Group &group, Vec3 middle, bool glass);
    std::shared_ptr<Material> MaterialOf(const HouseObject &object) const;
    void RegisterWaitingSpots();
    void SetLayers(HouseObject &object);
    void ReadyParts();
    Routine LootPreviewRoutine();

    Ref<SceneObject> staticColliders;
    // Materials as they are and in this house's colours
    mutable std::vector<std::pair<std::shared_ptr<Material>, std::shared_ptr<Material>>> painted; // plain and own
};

}
