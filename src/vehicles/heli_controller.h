/*
 * Declares the flight model of helicopters, the controls for pilot and passenger, and a blinking
 * light. The input component holds the controller and calls its Move; the controller holds no
 * reference back, so it can also be moved without any input component.
 */
#pragma once

#include "core/game.h"

namespace game {

class FP_Button;
class FP_Joystick;
class FP_Lookpad;
class ThirdPersonCamera;
class VehicleInfo;

/// Flies helicopters. Speeds as in CarController: squared, times 3.6.
class HeliController : public Component {
public:
    Ref<VehicleInfo> vehicleInfo;
    Ref<Body> m_Rigidbody;
    bool EngineStarted = false, selfDrive = false, multiplayerControlled = false;
    Ref<SceneObject> mainRotor, tailRotor;
    ClipPtr warningBeepAudioclip;
    Vec2 rotorSpeed{12, 17}; // degrees a step
    // In km/h, unlike CurrentSpeed; ConvertSpeed makes the two comparable.
    float m_Topspeed = 150;
    // Metres a second: the fastest sinking, then the fastest climbing.
    Vec2 m_TopLiftSpeed{-9, 7};
    float steeringMinAltitude = 9, TurnForce = 3, ForwardForce = 20, ForwardTiltForce = 30, TurnTiltForce = 25,
          EffectiveHeight = 180, MaxEngineForce = 200, turnTiltForcePercent = 1.5f, EngineForce = 0;
    Vec2 tiltInput{0, 0}, bodyTilt{0, 0};
    float turnTorque = 0, lastLiftInput = 0;
    Vec3 velocity = Zero;
    float worldAltitude = 0, CurrentSpeed = 0, Revs = 0;
    float engineOffDrag = 0.25f, engineOffAngularDrag = 1, engineOnDrag = 1, engineOnAngularDrag = 4;
    bool radarSignalLost = false;
    float lastWarningBeepTime = 0;

    void Move(float lift, float turn, float forward, float rotor);
    void PowerEngine(bool on);
    // 36 km/h are 10 metres a second; squared and times 3.6 that is 360, the same as 36 * 36 /
    // 3.6.
    static float ConvertSpeed(float kilometresPerHour) { return kilometresPerHour * kilometresPerHour / 3.6f; }
    void RadarCheck();
    void PlayWarningBeep(int kind);

private:
    void OnSetUp() override;
    void TurnRotors(float speed);
    void ControlLift(float lift, float turn, float forward);
    void ApplyForces();
    void LimitSpeed();
    void Started();
    void Stopped();
};

class HELI_Input : public Component {
public:
    // A passenger may look around but not fly: only canControl lets lift and steering through.
    bool canControl = false, passengerControl = false;
    Ref<FP_Joystick> moveJoystick;
    Ref<FP_Lookpad> lookpad;
    Ref<FP_Button> ascendButton, descendButton, backCamera;
    std::vector<Ref<Image>> controlsImages;
    Ref<Image> exitHeli;
    Ref<ThirdPersonCamera> cameraLook;
    Ref<HeliController> heliController;
    float turnInput = 0, forwardInput = 0, liftInput = 0;

    bool Ascend() const;
    bool Descend() const;
    Vec3 MoveInput() const;
    Vec2 LookInput() const;
    bool BackCamera() const;

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnStep() override;
};

class HelicopterLights : public Component {
public:
    Ref<Flare> lensFlare;
    // Seconds. Together they make one flash a second, and blinkTimer starts anew at each switch.
    float lightsOnTime = 0.3f, lightsOffTime = 0.7f, blinkTimer = 0;
    Color baseColor;

private:
    void OnStart() override;
    void OnStep() override;
};

}
