#pragma once

#include "houses/house_heist_table.h"

namespace game {

class GeneratePreview;
class HouseObject;
class InteractableObject;

/// Cash or jewels that lie about in a house.
class HouseLoot : public Component {
public:
    // Set with the model
    std::string lootName;
    Ref<HouseObject> houseObject;
    Ref<InteractableObject> cashInteractable;
    Ref<GeneratePreview> preview;

    HouseLootState houseLootState = HouseLootState::Hidden;
    int interiorId = -1, cashValue = 0;
    bool isRandom = false;

    void SetState(HouseLootState state);
    void OnInteractableSelected();

private:
    void OnSetUp() override;
};

}
