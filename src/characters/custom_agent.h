#pragma once

#include "core/areas.h"
#include "core/game.h"
#include "engine/navigation.h"

namespace game {

/// Finds a character's way along the walkers' mesh, or heads straight for a point that lies off it.
class CustomAgent : public Component {
public:
    Ref<NavAgent> agent;
    Ref<NavObstacle> obstacle; // or none: others walk round him while his own path finder is off
    Ref<Body> rigidBody;
    AreaMask interiorAreaMask = AreaBit(area::BuildingInterior);
    Vec3 customDestination = Zero;
    bool IsCustomMoving = false; // straight for it

    void SetAvailable(bool on);
    void SetPathFinding(bool on);
    bool IsAvailable() const { return IsActiveAndEnabled(); }
    bool IsStopped() const;
    void SetStopped(bool on);

    // Where to
    void SetNavDestination(Vec3 point);
    void SetCustomDestination(Vec3 point);
    bool GetNavDestination(Vec3 target, Vec3 &destination, bool &inInterior, float sampleRadius, AreaMask areas);
    bool ReturnToMesh();
    float RemainingDistance() const;
    Vec3 NextPosition() const;
    void Warp();

    // The path finder's own
    void SetAreaCost(int area, float cost);
    bool IsOnNavMesh() const;
    void SetUpdatesPosition(bool on);
    void SetAvoids(bool on);
    bool IsOnOffMeshLink() const;
    NavLink *OffMeshLink() const;
    Vec3 LinkStart() const;
    Vec3 LinkEnd() const;
    void CompleteOffMeshLink();
    Vec3 Velocity() const;
    void SetVelocity(Vec3 velocity);
    float Speed() const;
    void SetSpeed(float speed);

private:
    void OnSetUp() override;
};

}
