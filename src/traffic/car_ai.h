#pragma once

#include "core/game.h"

namespace game {

class AICharacter;

class CarAIPoliceChase : public Component {
public:
    std::vector<Ref<AICharacter>> cops;
    void ClearCops();
};

/// The computer driver of a vehicle; it drives while enabled.
class CarAI : public Component {
public:
    int iconId = -1;
    bool trafficCar = false; // drives along with the traffic at present
    Ref<CarAIPoliceChase> aiPoliceChase;
    bool IsCopCar() const { return static_cast<bool>(aiPoliceChase); }
    bool CopOnDuty() const;
    void MakeCopOnDuty(SceneObject *target);
    void StartOffDutyCopUpdate();
    bool IsSearching() const;
    void MakeRunFromPlayer(SceneObject *player);
    void DeleteIcon();
    void OnVehicleUnstreamed(bool isStatic);
    void CollisionEnter(SceneObject *other, float squaredRelativeSpeed);
};

}
