#pragma once

#include "houses/house_interior_layout.h"

namespace game {

class HouseObject;
class InteractArea;

/// The root of one built inside. It puts itself together over many frames and then waits, hidden, for the player.
class HouseInterior : public Component {
public:
    int interiorId = -1;
    bool fullyLoaded = false;
    Template interactAreaTemplate, roomCenterTemplate;
    const HouseInteriorLayout *data = nullptr; // the catalogue's

    std::vector<Ref<HouseObject>> objectList; // as in the layout
    std::vector<Ref<InteractArea>> interactAreas;
    std::vector<Ref<Door>> interiorDoors;
    int waitingSpotsGroupId = 0;
    bool lootPreviewPending = false;
    RoutineHandle lootPreviewRoutine;
    std::vector<std::shared_ptr<Mesh>> combinedMeshes;

    void StartLoadingInteriorObjects();
    void StartLootPreviewGeneration();
    void SetMpId(int object, int number);
    void SetMpId(int object, int part, int number);

private:
    void OnEnabled() override;
};

}
