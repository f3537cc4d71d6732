#pragma once

#include "content/vehicles/vehicle_models.h"

namespace content {

/// The objects of one copy of a vehicle, for the game's components to hold on to. What a model lacks is none or empty.
struct VehicleTree {
    VehicleTree(const VehicleModel &model, SceneObject &root) : model(model), root(root) {}
    const VehicleModel &model;
    SceneObject &root; // tagged "Car"; stands on the road half-way between the axles

    Body *body = nullptr;
    BoxCollider *enterTrigger = nullptr;
    NavObstacle *obstacle = nullptr;
    Collider *drivingCollider = nullptr; // off until somebody drives
    std::vector<Collider *> simpleColliders;
    SceneObject *ragdollCollider = nullptr;

    MeshRenderer *nearBody = nullptr, *farBody = nullptr; // part 0 of both is the paint
    MeshRenderer *secondPaint = nullptr;                  // a lighter tone of it; may be none
    std::vector<SceneObject *> seats;                     // at the sitter's hips; 0 drives, odd ones are on the right
    SceneObject *cameraFocus = nullptr;
    std::vector<SceneObject *> lights; // brake left and right, reverse left and right
    SceneObject *beams = nullptr;
    std::vector<SceneObject *> sirenLights; // 0 and 1 on the left

    std::vector<Wheel *> wheels;            // front left, front right, rear left, rear right; motorcycles: front, rear
    std::vector<SceneObject *> wheelMeshes; // in the same order

    // Motorcycles
    SceneObject *handlebar = nullptr, *fork = nullptr, *stand = nullptr, *swingArm = nullptr;
    SceneObject *rightHand = nullptr, *leftHand = nullptr, *rightFoot = nullptr, *leftFoot = nullptr,
                *rightKnee = nullptr, *leftKnee = nullptr;
    // Helicopter
    SceneObject *mainRotor = nullptr, *tailRotor = nullptr, *blinker = nullptr;
    // Fire engine
    SceneObject *turret = nullptr, *barrel = nullptr, *nozzle = nullptr;
};

/// Forms of a car are made when the first of its kind appears. This makes those of one more kind ahead, or answers false
/// when all are there.
bool MakeNextCar();

/// Builds the objects with all that is seen and touched.
VehicleTree GrowVehicle(const VehicleModel &model, SceneObject &root);

/// Hangs the game's components on them.
void AddComponents(VehicleTree &tree);

/// What a vehicle is copied from. Its name is "Vehicle" and the model's number.
Template VehicleTemplate(int model);

}
