#pragma once

#include "vehicles/vehicle_info.h"

namespace game {

/// Remembers the cars that are parked in a garage for the next game.
class GarageSaveSpace : public Component {
public:
    int garageId = 0;
    Ref<BoxCollider> trigger;
    std::vector<VehicleInsideInfo> vehiclesInside;
    float lastSaveCheckTime = 0;
    int lastSavedCount = 0;

private:
    void OnStart() override;
    void OnTriggerEnter(Collider &other) override;
    void OnFrame() override;
    std::string Key() const; // of the stored setting
    void Save();
    void Forget(std::size_t place);
};

}
