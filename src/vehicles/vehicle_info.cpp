/*
 * Ties together the parts of one vehicle: controllers, colliders, paint, lights, seats and
 * navigation obstacle. Creation puts the lights out and paints the body; after that, steps drive
 * sound, water drag and wheel animation, while contacts feed the computer driver, the motorcycle
 * and the crash sound. Cars and helicopters share the code: a method asks carController first and
 * falls back on heliController, so with neither the speed is 0 and the engine counts as off.
 * Prepare and Clear calls come in pairs around a drive and swap two sets of colliders.
 */
#include "vehicles/vehicle_info.h"

#include "core/game_controller.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "player/character_info.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "vehicles/car_audio.h"
#include "vehicles/car_controller.h"
#include "vehicles/heli_controller.h"
#include "vehicles/vehicle_details.h"
#include "vehicles/vehicle_streamer.h"
#include "world/pool_manager.h"

#include <algorithm>

namespace game {

namespace {

constexpr float HelicopterStep = 1.5f, CarStep = 1.1f; // metres from a seat to where one gets out
constexpr float QuietAfterToggle = 0.2f;               // seconds
// A normal more than 140 degrees from straight down lies within 40 degrees of straight up, as on
// level or gently sloping ground.
constexpr float FromBelow = 140;                       // degrees between a contact's normal and straight down
constexpr float Fordable = 0.3f;                       // metres of water through which one drives

// Sets a pair of lights, the one at first and the one after it. The state of the first stands for
// both, so a pair that already matches is left alone. A short list is accepted: with two lights,
// first = 2 does nothing.
void Switch(const std::vector<Ref<SceneObject>> &objects, std::size_t first, bool on) {
    if (first >= objects.size() || objects[first]->IsActive() == on) return;
    objects[first]->SetActive(on);
    if (first + 1 < objects.size()) objects[first + 1]->SetActive(on);
}

}

void VehicleInfo::OnCreated() {
    for (const Ref<VehicleLightmap> &lightmap : lightmaps)
        lightmap->CollectInfo();
    for (const Ref<SceneObject> &light : lights)
        light->SetActive(false);
    // Elsewhere -1 marks a colour from outside the list; at creation it means that none was
    // chosen, and the first is taken.
    if (currentColor == -1) currentColor = 0;
    if (!car_Colors.empty()) {
        TakeBodyMaterials();
        SetColor(currentColor);
    }
    if (interiorAudio) interiorAudio->Object().SetActive(false);
}

void VehicleInfo::OnEnabled() {
    if (!carController) return;
    carController->ResetWheelColliders(true);
    carController->MotorcycleStateUpdate(true);
}

void VehicleInfo::OnStep() {
    if (carAudio && Setting(BoolSetting::Sound)) carAudio->UpdateAudio();
    // A single step in shallower water starts the count in Wade from zero again.
    if (Depth() > Fordable)
        Wade();
    else
        inWater = 0;
    if (!carController) return;
    carController->WheelsAnimation();
    carController->MotorcycleStateUpdate(false);
}

/// The sea stops it near the shore, from where one can still back out or get out. Its computer driver gives up.
void VehicleInfo::Wade() {
    constexpr float PerMetre = 8, Most = 20, Rising = 0.2f; // shares of the speed a second; of these
    constexpr float Still = 0.1f, GivesUpAfter = 5;         // metres a second, seconds
    // The helicopter's flag counts only when there is no car controller. Under multiplayer control
    // neither the speed nor the time in the water is touched here.
    if (carController ? carController->multiplayerControlled : heliController && heliController->multiplayerControlled)
        return;
    Body &body = Object().Need<Body>();
    const Vec3 speed = body.Velocity(), level = Flat(speed);
    // At 0.8 m the excess of 0.5 m gives 0.5 * 8 = 4 times the speed a second, so a step of 0.02 s
    // would take 8 percent. The cap of 20 is reached at 2.8 m. While the vehicle rises, a fifth of
    // the share applies, here 0.8, which lets it climb out.
    const float share = std::min((Depth() - Fordable) * PerMetre, Most) * (speed.y > 0 ? Rising : 1);
    if (Length(level) > Still) body.SetVelocity(speed - level * (share * Time::Step));
    inWater += Time::Step;
    if (inWater > GivesUpAfter && carAI) carAI->SetEnabled(false);
}

// Kind and state

bool VehicleInfo::IsPoliceVehicle() const {
    switch (vehicleType) {
    case VehicleType::PoliceCar:
    case VehicleType::SwatCar:
    case VehicleType::FBICar:
    case VehicleType::PoliceHelicopter:
    case VehicleType::PoliceMoto:
        return true;
    default:
        return false;
    }
}

void VehicleInfo::PowerEngine(bool on) {
    if (carController)
        carController->PowerEngine(on);
    else if (heliController)
        heliController->PowerEngine(on);
}

bool VehicleInfo::EngineStarted() const {
    return carController ? carController->EngineStarted : heliController && heliController->EngineStarted;
}

float VehicleInfo::GetSpeed() const {
    return carController ? carController->CurrentSpeed : heliController ? heliController->CurrentSpeed : 0;
}

void VehicleInfo::SetFuel(float percent) { fuel = Clamp(percent, 0, 100); }

// Place

void VehicleInfo::SetVehiclePosition(Vec3 position) { SetVehiclePosition(position, Object().Angles()); }

void VehicleInfo::SetVehiclePosition(Vec3 position, Vec3 eulerAngles) {
    Body *body = carController    ? carController->m_Rigidbody.Get()
                 : heliController ? heliController->m_Rigidbody.Get()
                                  : nullptr;
    // Without this the vehicle would go on at its new place with the speed and spin it had at the
    // old one.
    if (body && !body->IsKinematic()) {
        body->SetVelocity(Zero);
        body->SetAngularVelocity(Zero);
    }
    Object().SetPose(position, FromAngles(eulerAngles));
}

// Positive below the surface, negative above it: with the sea at 10 and the vehicle at 9.5 the
// result is 0.5, more than Fordable, so Wade acts.
float VehicleInfo::Depth() const { return Environment::Get().waterLevel - Position().y; }

void VehicleInfo::OnVehicleUnstreamed(bool isStatic) {
    if (carAI) carAI->OnVehicleUnstreamed(isStatic);
}

// Finds a place beside the vehicle and returns the seat whose side was used: the given seat first,
// then the others in order without excludedSeat, at last a place above the given one. A seat
// number out of range is moved to the nearest valid one, so there must be at least one seat. Only
// the yaw goes into rotation, which keeps the character upright beside a tilted vehicle.
int VehicleInfo::GetExitPosition(int seat, Vec3 &position, Vec3 &rotation, int excludedSeat) {
    seat = std::clamp(seat, 0, static_cast<int>(seats.size()) - 1);
    rotation = {0, Object().Angles().y, 0};
    // Writes position even when the answer is no, so it holds a usable exit only after a yes.
    const auto isFree = [&](int index, LayerMask layers) {
        const SceneObject &place = *seats[static_cast<std::size_t>(index)];
        // Even seats let out to the left, odd ones to the right. The test line runs half as far
        // again, 1.65 m for a car, so a wall just behind the spot blocks it too.
        const Vec3 out = place.RightAxis() * ((helicopter() ? HelicopterStep : CarStep) * (index % 2 ? 1.0f : -1.0f));
        position = place.Position() + out;
        return !Physics::Line(place.Position(), place.Position() + out * 1.5f, layers);
    };
    // Here a character in the way blocks the exit; for the other seats, below, characters are left
    // out of the test.
    if (isFree(seat, AllLayers & ~Bit(layer::IgnoreRaycast))) return seat;
    for (int other = 0; other < static_cast<int>(seats.size()); ++other)
        if (other != seat && other != excludedSeat && isFree(other, AllLayers & ~Bit(layer::Character))) return other;
    // Replaces the last place that isFree tried and rejected.
    position = seats[static_cast<std::size_t>(seat)]->Position() + Object().UpAxis();
    return seat;
}

// Driving and entering

void VehicleInfo::ToggleDrivingCollider(bool driving) {
    lastColliderToggleTime = Time::Now();
    // The surface doubles as the mark of the state: carPhysicMaterial while driven, none while
    // parked. The value in before is what the collider must carry for a switch to be due.
    const std::shared_ptr<Surface> before = driving ? nullptr : carPhysicMaterial,
                                   after = driving ? carPhysicMaterial : nullptr;
    // Without a driving collider the simple ones serve both states and change just their surface.
    if (!vehCollider) {
        for (const Ref<Collider> &collider : simpleColliders)
            collider->SetSurface(after);
        return;
    }
    // A repeated call finds the new surface already in place and ends here.
    if (vehCollider->GetSurface() != before) return;
    vehCollider->SetSurface(after);
    vehCollider->SetEnabled(driving);
    for (const Ref<Collider> &collider : simpleColliders)
        collider->SetEnabled(!driving);
}

// Stops the computer driver so that it does not steer against the player. The flag drivenByPlayer
// outlasts the drive, which keeps VehicleStreamer from calling the car back as deserted;
// SpawnVehicle resets it.
void VehicleInfo::PrepareForSingleplayerDrive(CharacterInfo *character) {
    DisableEnterTrigger();
    drivenByPlayer = true;
    if (carAI) carAI->SetEnabled(false);
    driver = character;
    ToggleDrivingCollider(true);
    if (carAI && carAI->IsCopCar()) carAI->aiPoliceChase->ClearCops();
}

void VehicleInfo::ClearAfterSingleplayerDrive() {
    EnableEnterTrigger();
    driver = nullptr;
    ToggleDrivingCollider(false);
}

void VehicleInfo::PrepareForMultiplayerDrive() { ToggleDrivingCollider(true); }
void VehicleInfo::ClearAfterMultiplayerDrive() { ToggleDrivingCollider(false); }

void VehicleInfo::DisableEnterTrigger() {
    if (enterTrigger) enterTrigger->SetEnabled(false);
}

void VehicleInfo::EnableEnterTrigger() {
    if (enterTrigger) enterTrigger->SetEnabled(true);
}

CharacterInfo *VehicleInfo::GetDriver() const { return driver.Get(); }

void VehicleInfo::LockVehicle() {
    locked = true;
    DisableEnterTrigger();
}

void VehicleInfo::UnlockVehicle() {
    locked = false;
    EnableEnterTrigger();
}

// Paint

/// Each painted part gets a material of this vehicle's own, at every level of detail.
void VehicleInfo::TakeBodyMaterials() {
    // Two slots, so parts beyond the second are not painted. A slot stays null when its part has
    // no mesh or material, and Paint passes over it.
    bodyMaterials.assign(2, nullptr);
    for (std::size_t i = 0; i < car_Color_Parts.size() && i < bodyMaterials.size(); ++i) {
        const auto *part = car_Color_Parts[i] ? car_Color_Parts[i]->Get<MeshRenderer>() : nullptr;
        if (!part || part->materials.empty()) continue;
        // Matched by identity: wherever a renderer below this object uses this very material, the
        // copy replaces it, and other materials stay shared.
        const std::shared_ptr<Material> common = part->materials.front();
        bodyMaterials[i] = std::make_shared<Material>(*common);
        for (MeshRenderer *renderer : Object().AllBelow<MeshRenderer>())
            std::replace(renderer->materials.begin(), renderer->materials.end(), common, bodyMaterials[i]);
    }
}

void VehicleInfo::Paint(Color colour) {
    if (bodyMaterials.empty()) TakeBodyMaterials();
    if (bodyMaterials[0]) bodyMaterials[0]->SetColor(colour);
    // Moves a channel a fifth of the way to white: 0.5 becomes 0.6, 0 becomes 0.2, and 1 stays 1.
    const auto lighter = [](float part) { return part + (1 - part) / 5; };
    if (bodyMaterials[1]) bodyMaterials[1]->SetColor({lighter(colour.r), lighter(colour.g), lighter(colour.b), 1});
}

void VehicleInfo::SetColor(int index) {
    if (index < 0 || index >= static_cast<int>(car_Colors.size())) return;
    currentColor = index;
    Paint(car_Colors[static_cast<std::size_t>(index)]);
}

void VehicleInfo::SetColor(Color colour) {
    if (car_Colors.empty()) return;
    currentColor = -1;
    Paint(colour);
}

void VehicleInfo::SetRandomColor() {
    if (!car_Colors.empty()) SetColor(Random::Shared().Below(static_cast<int>(car_Colors.size())));
}

// Lights

void VehicleInfo::ShowBrakeLights() { Switch(lights, 0, true); }
void VehicleInfo::HideBrakeLights() { Switch(lights, 0, false); }
void VehicleInfo::ShowReverseLights() { Switch(lights, 2, true); }
void VehicleInfo::HideReverseLights() { Switch(lights, 2, false); }

void VehicleInfo::ShowNightLights(bool lightmapsOnly) {
    // With lightmapsOnly the vehicle glows but does not count as lit: LightsOn and the beams stay
    // as they were.
    if (!lightmapsOnly) {
        nightLightsOn = true;
        if (beams && (helicopter() || !Setting(BoolSetting::LowGraphics))) beams->SetActive(true);
    }
    for (const Ref<VehicleLightmap> &lightmap : lightmaps)
        lightmap->ShowLightmap();
}

void VehicleInfo::HideNightLights() {
    nightLightsOn = false;
    if (beams) beams->SetActive(false);
    for (const Ref<VehicleLightmap> &lightmap : lightmaps)
        lightmap->HideLightmap();
}

// Walkers keep out of its footprint

void VehicleInfo::EnableNavigationCarving() {
    if (!carObstacle) return;
    carObstacle->moveThreshold = 0.5f;
    carObstacle->stillSeconds = 1;
    carObstacle->cuts = true;
}

void VehicleInfo::DisableNavigationCarving() {
    if (carObstacle) carObstacle->cuts = false;
}

void VehicleInfo::CarveWhereParked() {
    constexpr float restricted = 35; // squared metres
    if (!Alone() || !Object().IsActiveInTree()) return;
    if (!VehicleStreamer::Instance->IsInRestrictedArea(Position(), restricted)) {
        EnableNavigationCarving();
        return;
    }
    // Ending the cutting alone would leave the obstacle itself enabled.
    if (carObstacle) carObstacle->SetEnabled(false);
    DisableNavigationCarving();
}

// Crashes

void VehicleInfo::OnContactBegin(const Contact &contact) {
    const float speedSquared = SquaredLength(contact.relativeVelocity);
    SceneObject &other = contact.Other();
    // The computer driver and the motorcycle hear of the contact before the tests below, which
    // concern the sound only.
    if (carAI) carAI->CollisionEnter(&other, speedSquared);
    if (carController && carController->CarControllerType() == ControllerKind::Motorcycle)
        carController->OnMotorcycleCollision(contact);

    // Swapping the colliders can itself begin contacts, and those are no crash.
    if (Time::Now() - lastColliderToggleTime <= QuietAfterToggle) return;
    if (contact.other->Object().Layer() == layer::Terrain && Angle(contact.normal, -Up) > FromBelow) return;
    if (other.Tag() == tag::StreetProps || other.Tag() == tag::DestructiblePieces) return;
    // The strength grows with the square of the impact speed: 10 m/s gives 100 / 300 = 0.33. Below
    // about 5.5 m/s it stays at 0.1, above about 12.2 m/s at 0.5.
    Tell(&PoolManager::PlayCarCrashSound, contact.point, Clamp(speedSquared / 300, 0.1f, 0.5f));
}

}
