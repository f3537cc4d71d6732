#pragma once

#include "core/game.h"
#include "engine/navigation.h"

namespace game {

class CustomAgent;

/// Calm behaviour: strolls along the pavements, runs from threats, walks to an objective.
class AIPedestrian : public Component {
public:
    static constexpr float UsualWanderDistance = 5;     // metres
    static AreaMask Pavements(), Streets(), Outdoors(); // where one strolls, flees, and looks for a way out

    Ref<CharacterInfo> characterInfo;
    Ref<AICharacter> characterAI;
    Ref<CustomAgent> agent;
    bool isMoving = false;
    float lastUpdateTime = 0;
    AreaMask areaMask = 0;
    float wanderDistance = UsualWanderDistance;
    float stuckTime = 0, lastRemainingDistance = 0; // since and when he last got nearer
    bool stuck = false;                             // turns back
    Ref<SceneObject> fleeFrom, objective;
    int fleeRecheckCounter = 0;         // decisions until he looks again where to run
    bool increasedIntelligence = false; // goes farther and opens doors

    void ResetSettings();
    void UpdatePedestrian();
    void SetMoving(bool on);
    void SetObjective(SceneObject &target);
    void SetAlerted(SceneObject *threat);
    void ForceAlerted(SceneObject *threat); // also when he runs from it already
    bool IsAlerted() const { return static_cast<bool>(fleeFrom); }
    void IncreaseInteligence(float seconds, float distance, AreaMask areas);
    bool IncreasedInteligence() const { return increasedIntelligence; }

private:
    void OnSetUp() override;
    void StopInPlace();
    void ChooseWay();
    Vec3 NextWanderPoint(bool turnBack);
    Vec3 Heading();
    Vec3 TryPoint(Vec3 direction) const;
    Routine TakeFright();
    Routine Rest();
    Routine BeClever(float seconds);
};

}
