#pragma once

#include "core/game.h"

namespace game {

class SpecialObject;

namespace transition {
enum Type : int { None = 0, Move = 1, Rotate = 2, Hide = 4, Message = 8 };
}

struct StateInfo {
    Vec3 position = Zero, rotation = Zero; // local
    bool objectHidden = false;
    Ref<SceneObject> messageReceiver;
    int transitionType = transition::None;
    std::string transitionName; // of the action that leads on; empty: no button
    float transitionSpeed = 2;  // progress a second; 0: instant
};

/// A thing with states that the player can step through: drawers, switches, safes.
class InteractableObject : public Component {
public:
    static inline Event<const InteractableObject &> Slides; // visibly, from one state to the next

    Ref<Collider> objCollider;
    Ref<SpecialObject> specialObject;
    bool availableForRobbers = true, availableForCops = true;
    std::vector<StateInfo> states;
    int currentStateIndex = 0;
    const StateInfo *currentState = nullptr, *previousState = nullptr; // entries of `states`
    RoutineHandle transitionRoutine;
    float lastCommandTime = 0;

    void TransitionToState(int index, bool instant);
    void ChangeState(bool instant) { TransitionToState(NextStateId(), instant); }
    int NextStateId() const;
    std::string NextTransitionName() const;
    bool available() const { return isAvailable; }
    bool IsCoolDown() const;
    void CoolDown();
    void BlockCommands();
    void UnblockCommands() { lastCommandTime = 0; }

private:
    void OnSetUp() override;
    void OnDisabled() override;
    void Apply(const StateInfo &state);
    Routine Move();
    bool isAvailable = false;
};

}
