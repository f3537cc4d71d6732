/*
 * Flies helicopters by physics forces, reads the pilot's controls and blinks a warning light.
 * HELI_Input samples the buttons and the stick each frame and hands them to HeliController::Move
 * once a step. Move turns them into EngineForce for lift and tiltInput for steering, applies both,
 * then limits the speed and checks the radar area. PowerEngine has to prepare the body first,
 * since gravity, drag and frozen axes depend on whether this machine flies the helicopter or only
 * shows it. Leaving the radar area takes the controls away until the engine is started again.
 */
#include "vehicles/heli_controller.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/fp_button.h"
#include "player/fp_joystick.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "player/third_person_camera.h"
#include "ui/objectives_ui.h"
#include "vehicles/car_audio.h"
#include "vehicles/vehicle_info.h"
#include "world/sky_manager.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr float LowestPlace = -10;
constexpr float RadarWest = -1000, RadarEast = 670, RadarSouth = -710, RadarNorth = 950;
constexpr int RadarWarning = 1, AltitudeWarning = 2;
constexpr float BeepPause = 2;                            // seconds
// On the squared scale 25 is about 2.6 metres a second and 100 about 5.3.
constexpr float ExitBelow = 25, PassengerExitBelow = 100; // as `CurrentSpeed`
constexpr float StickRest = 0.15f;

float Towards(float value) { return SignOrZero(value) * Time::Step; }

}

void HeliController::OnSetUp() {
    if (!vehicleInfo) vehicleInfo = Get<VehicleInfo>();
    if (!m_Rigidbody) m_Rigidbody = Get<Body>();
}

// Flying

void HeliController::Move(float lift, float turn, float forward, float rotor) {
    const bool players = !selfDrive && !multiplayerControlled;
    if (players && EngineStarted && Position().y < LowestPlace) {
        m_Rigidbody->SetGravity(false);
        m_Rigidbody->SetDrag(1);
        m_Rigidbody->SetAngularDrag(1);
    }
    // A rotor value of -1 means that the rotors follow EngineForce.
    TurnRotors(rotor == -1 ? EngineForce : rotor);
    worldAltitude = Position().y;
    velocity = m_Rigidbody->Velocity();
    CurrentSpeed = SquaredLength(velocity) * 3.6f;
    // A replicated helicopter still gets its rotors, altitude and speed, which the camera and the
    // exit button need, but no forces.
    if (multiplayerControlled) return;

    lift = Clamp(lift, -1, 1);
    turn = Clamp(turn, -1, 1);
    forward = Clamp(forward, -1, 1);
    if (CurrentSpeed < 1 && EngineForce < 5) turn = forward = 0;
    Vec2 step{-Towards(tiltInput.x), -Towards(tiltInput.y)}; // back to level
    if (radarSignalLost) {
        // From full power of 200 the engine takes 40 seconds to die, and lift input no longer
        // counts.
        EngineForce = std::max(0.0f, EngineForce - 5 * Time::Step);
    } else {
        ControlLift(lift, turn, forward);
        if (worldAltitude > steeringMinAltitude) {
            if (turn != 0) step.x = Towards(turn);
            if (forward != 0) step.y = Towards(forward);
        } else if (turn != 0 || forward != 0) {
            PlayWarningBeep(AltitudeWarning);
        }
    }
    // The stick sets the bound and the step sets the pace: half a stick is reached after half a
    // second. Letting go makes the bound zero, so tiltInput drops at once; the step back to level
    // matters while the stick is held but steering is refused.
    tiltInput.x = Clamp(tiltInput.x + step.x, -std::abs(turn), std::abs(turn));
    tiltInput.y = Clamp(tiltInput.y + step.y, -std::abs(forward), std::abs(forward));
    ApplyForces();
    if (players) LimitSpeed();
    RadarCheck();
}

// Within 12 to 17 degrees a step, the main rotor turns even without power and is at its fastest
// from an EngineForce of 17.
void HeliController::TurnRotors(float speed) {
    Revs = Clamp(speed, rotorSpeed.x, rotorSpeed.y);
    if (mainRotor) mainRotor->SetLocalRotation(mainRotor->LocalRotation() * AngleAxis(Revs, Up));
    if (tailRotor) tailRotor->SetLocalRotation(tailRotor->LocalRotation() * AngleAxis(Revs * 1.9f, Right));
}

// Lift input changes the force by 10 a second, or by 20 when the helicopter is above 50 metres,
// has little power and barely climbs. Without input the force works against vertical speed beyond
// 0.5.
void HeliController::ControlLift(float lift, float turn, float forward) {
    if (lift != 0) {
        const bool sluggish = EngineForce < 100 && worldAltitude > 50 && velocity.y < 1;
        EngineForce += Time::Step * (sluggish ? 20 : 10) * SignOrZero(lift);
    } else {
        const bool released = lastLiftInput > 0;
        // Runs on the first step after ascending, as lastLiftInput is zero from then on. At 60
        // metres a force of 120 is cut to 30, so the climb loses its power at once.
        if (released && ((turn == 0 && forward == 0) || EngineForce > MaxEngineForce))
            EngineForce = Clamp(EngineForce, 0, Clamp(0.5f * worldAltitude, 0, MaxEngineForce));
        if (std::abs(velocity.y) > 0.5f) EngineForce -= 10 * Time::Step * SignOrZero(velocity.y); // holds the height
    }
    lastLiftInput = lift;
    EngineForce = Clamp(EngineForce, 0, MaxEngineForce);
}

void HeliController::ApplyForces() {
    const float mass = m_Rigidbody->Mass();
    const SceneObject &object = Object();
    // Lift fades with height: at 90 of 180 metres half of EngineForce is left and at 180 none,
    // which sets the ceiling. The factor of mass makes the acceleration the same for light and
    // heavy bodies.
    m_Rigidbody->AddForce(object.UpAxis() * (Lerp(0, EngineForce, 1 - Clamp01(Position().y / EffectiveHeight)) * mass));

    // At half forward tilt the turn is as strong as at none; at full tilt only half of it remains.
    const float yaw =
        Lerp(tiltInput.x, tiltInput.x * (turnTiltForcePercent - std::abs(tiltInput.y)), std::max(0.0f, tiltInput.y));
    turnTorque = Lerp(turnTorque, TurnForce * yaw, Time::Step * TurnForce);
    m_Rigidbody->AddTorque(object.UpAxis() * (turnTorque * mass));
    const float thrust = ForwardForce * tiltInput.y * mass;
    // Tilting back gives no push down to -0.5, and beyond that half the forward strength: at -1 it
    // is 10 times the mass, against 20 forward.
    m_Rigidbody->AddForce(
        object.ForwardAxis() * (tiltInput.y > -0.5f ? std::max(0.0f, thrust) : 0.5f * std::min(thrust, 0.0f)));

    bodyTilt = Lerp(bodyTilt, Vec2(tiltInput.x * TurnTiltForce, tiltInput.y * ForwardTiltForce), Time::Delta());
    // Pitch and roll are set by hand, which works because PowerEngine froze those axes; yaw stays
    // as the torque made it.
    Object().SetLocalAngles({bodyTilt.y, Object().LocalAngles().y, -bodyTilt.x});
}

void HeliController::LimitSpeed() {
    if (velocity.y < m_TopLiftSpeed.x)
        m_Rigidbody->SetVelocity({velocity.x, m_TopLiftSpeed.x, velocity.z});
    else if (velocity.y > m_TopLiftSpeed.y)
        m_Rigidbody->SetVelocity({velocity.x, m_TopLiftSpeed.y, velocity.z});
    // For 150 km/h the limit is 6250, reached at 41.67 metres a second, the very speed set here.
    // The velocity is read again so that the vertical limit just applied isn't lost.
    if (CurrentSpeed > ConvertSpeed(m_Topspeed))
        m_Rigidbody->SetVelocity(Normalized(m_Rigidbody->Velocity()) * (m_Topspeed / 3.6f));
}

// Acts once: only Started clears the flag, so flying back into the area doesn't restore the
// controls.
void HeliController::RadarCheck() {
    const Vec3 place = Position();
    if (radarSignalLost ||
        (place.x <= RadarEast && place.x >= RadarWest && place.z <= RadarNorth && place.z >= RadarSouth))
        return;
    radarSignalLost = true;
    PlayWarningBeep(RadarWarning);
}

void HeliController::PlayWarningBeep(int kind) {
    const bool radar = kind == RadarWarning;
    // Move asks for the altitude warning at each step, hence the pause. The radar alarm ignores it
    // and loops.
    if (!radar && Time::Now() - lastWarningBeepTime < BeepPause) return;
    lastWarningBeepTime = Time::Now();
    if (SoundSource *cabin = vehicleInfo->interiorAudio.Get()) {
        cabin->Object().SetActive(true);
        cabin->clip = warningBeepAudioclip;
        cabin->loop = radar;
        cabin->Play();
    }
    if (radar)
        Tell(&ObjectivesUI::ShowNotification, "<color=red>RADAR SIGNAL FAILURE!</color>", "", 6);
    else
        Tell(&ObjectivesUI::ShowNotification, "<color=orange>Low altitude!</color>", "", 2.5f);
}

// Engine

void HeliController::PowerEngine(bool on) {
    if (on == EngineStarted) return;
    EngineStarted = on;
    Revs = EngineForce = worldAltitude = 0;
    // multiplayerControlled must be right before the engine starts. The replicated body is
    // kinematic and weightless, so physics doesn't pull it away from where it is put.
    const bool replicated = on && multiplayerControlled;
    m_Rigidbody->SetGravity(!replicated);
    m_Rigidbody->SetKinematic(replicated);
    if (!replicated) {
        m_Rigidbody->SetDrag(on ? engineOnDrag : engineOffDrag);
        m_Rigidbody->SetAngularDrag(on ? engineOnAngularDrag : engineOffAngularDrag);
    }
    const bool level = on && !replicated;
    // Only yaw is left to physics in flight; with the engine off the body may tip over freely.
    m_Rigidbody->FreezeRotation(level, false, level);
    if (vehicleInfo->interiorAudio) vehicleInfo->interiorAudio->Object().SetActive(false);
    if (on)
        Started();
    else
        Stopped();
}

void HeliController::Started() {
    radarSignalLost = false;
    if (SkyManager::Instance->lightsOn) vehicleInfo->ShowNightLights(false);
    if (vehicleInfo->carAudio) {
        if (selfDrive || multiplayerControlled)
            vehicleInfo->carAudio->AudioSettings(0.5f, 1, CarAudio::Rolloff::Linear);
        else
            vehicleInfo->carAudio->AudioSettings(1, 0.5f, CarAudio::Rolloff::Logarithmic);
    }
    if (!Alone()) return;
    if (vehicleInfo->carObstacle) vehicleInfo->carObstacle->SetEnabled(true);
    vehicleInfo->DisableNavigationCarving();
}

void HeliController::Stopped() {
    vehicleInfo->HideNightLights();
    vehicleInfo->CarveWhereParked();
}

// Controls

bool HELI_Input::Ascend() const { return ascendButton && ascendButton->IsPressed(); }
bool HELI_Input::Descend() const { return descendButton && descendButton->IsPressed(); }
Vec3 HELI_Input::MoveInput() const { return moveJoystick ? moveJoystick->MoveInput() : Zero; }
Vec2 HELI_Input::LookInput() const {
    return lookpad && (canControl || passengerControl) ? lookpad->LookInput() : Vec2(0);
}
bool HELI_Input::BackCamera() const { return canControl && backCamera && backCamera->IsPressed(); }

// canControl must be set before enabling, as the images and the stick are matched to it only here.
void HELI_Input::OnEnabled() {
    for (const Ref<Image> &image : controlsImages)
        if (image) image->SetEnabled(canControl);
    if (moveJoystick) moveJoystick->Object().SetActive(canControl);
    if (cameraLook) cameraLook->AdjustMaxLookSpeed(static_cast<float>(PlayerData::Instance->heliLookSensitivity) / 100);
}

void HELI_Input::OnFrame() {
    if (!canControl || !heliController) {
        turnInput = forwardInput = liftInput = 0;
        return;
    }
    // Ascending wins if both buttons are pressed.
    liftInput = Ascend() ? 1.0f : Descend() ? -1.0f : 0.0f;
    const Vec3 stick = MoveInput();
    // Small values are cut, not rescaled: 0.14 gives 0, while 0.2 stays 0.2.
    turnInput = std::abs(stick.x) < StickRest ? 0 : stick.x;
    forwardInput = std::abs(stick.z) < StickRest ? 0 : stick.z;
}

void HELI_Input::OnStep() {
    if (!heliController) return;
    if (cameraLook) {
        // Comes before Move, so the camera gets the speed of the step before.
        cameraLook->currentSpeed = heliController->CurrentSpeed;
        cameraLook->inverseView = BackCamera();
        cameraLook->lookpadInput = LookInput();
        if (turnInput != 0 || forwardInput > 0) cameraLook->LookAhead();
        cameraLook->UpdateCamera();
    }
    if (!heliController->multiplayerControlled) heliController->Move(liftInput, turnInput, forwardInput, -1);
    if (!exitHeli) return;
    const bool mayLeave =
        heliController->CurrentSpeed <= (heliController->multiplayerControlled ? PassengerExitBelow : ExitBelow);
    // Acts only on a change, so PreExitVehicle is called once each time leaving becomes possible.
    if (mayLeave == exitHeli->IsEnabled()) return;
    exitHeli->SetEnabled(mayLeave);
    if (mayLeave) PlayerController::Instance->PreExitVehicle();
}

// Anti-collision light

void HelicopterLights::OnStart() {
    if (lensFlare) baseColor = lensFlare->color;
}

void HelicopterLights::OnStep() {
    if (!lensFlare) return;
    blinkTimer += Time::Step;
    if (lensFlare->IsEnabled()) {
        if (blinkTimer < lightsOnTime) return;
        lensFlare->SetEnabled(false);
    } else {
        if (blinkTimer < lightsOffTime) return;
        const float distance = Clamp(SquaredDistance(Position(), player::Place()), 0, 10000);
        // Brightness falls with the squared distance: 1.2 beside the player, 0.95 at 50 metres and
        // 0.2 from 100 metres on. Starting from baseColor keeps the factors from piling up over
        // the flashes.
        lensFlare->color = baseColor * ((12000 - distance) / 10000);
        lensFlare->SetEnabled(true);
    }
    blinkTimer = 0;
}

}
