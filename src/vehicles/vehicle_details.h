#pragma once

#include "core/game.h"

namespace game {

class CarController;
class VehicleInfo;

/// A baked mesh of the scene whose lightmap place vehicles of its kind take at night.
class VehicleLightmapInfo : public Component {
public:
    int id = -1;
    Ref<MeshRenderer> renderer;
};

class VehicleLightmap : public Component {
public:
    int infoId = -1;
    Ref<MeshRenderer> renderer;
    Ref<VehicleLightmapInfo> lightmapInfo;

    void CollectInfo();
    void ShowLightmap();
    void HideLightmap();

private:
    void OnSetUp() override;
};

class VehicleVisibility : public Component {
public:
    Ref<VehicleInfo> vehicleInfo;

private:
    void OnSetUp() override;
    void OnSeen() override;
    void OnUnseen() override;
};

/// Tells the driving model which detail level shows.
class CarLodInfo : public Component {
public:
    Ref<CarController> carController;

private:
    void OnSetUp() override;
    void OnSeen() override;
    void OnUnseen() override;
};

/// The place above a vehicle that the camera follows. Above it, too, when it lies on its side or roof.
class CameraFocus : public Component {
public:
    float height = 0;            // above the ground, metres
    float width = 0, length = 0; // of what may lie on its side or rear up; 0: flies

private:
    void OnStep() override;
    void OnLateFrame() override;
    void StandAbove();
    float above = 0; // the vehicle's middle, metres
};

}
