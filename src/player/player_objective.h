#pragma once

#include "core/game.h"

namespace game {

/// A sphere that tells its owner when the player comes and goes.
class PlayerObjective : public Component {
public:
    Ref<SphereCollider> triggerCollider;
    Ref<Body> rigidBody;
    Ref<SceneObject> objectiveOwner;

    void SetObjective(SceneObject *owner, Vec3 position, float radius);
    void StopObjective();

private:
    bool IsPlayer(Collider &other) const;
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
};

}
