/*
 * Puts a computer at the wheel of a car and picks the components that drive it. The Make methods
 * go through PrepareAIDriving, which ends the earlier mode's routine and sets grip and steering,
 * and then switch components on, at once or from modeRoutine. Enabling leads to StartDriving,
 * which starts the engine and, in a police car, joins the hunt for a wanted player. Such a car
 * either searches in offDutyRoutine or chases after MakeCopOnDuty, which stops the search.
 * OnDisabled ends the routines of mode and search and gives the car its own steering and grip
 * back.
 */
#include "traffic/car_ai.h"

#include "characters/singleplayer.h"
#include "core/game_colors.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/car_ai_drive_to_checkpoint.h"
#include "traffic/car_ai_obstacles.h"
#include "traffic/car_ai_path_find.h"
#include "traffic/car_ai_police_chase.h"
#include "traffic/car_ai_traffic_driving.h"
#include "traffic/road_checkpoint.h"
#include "traffic/road_intersection.h"
#include "traffic/traffic_manager.h"
#include "ui/map_ui_manager.h"
#include "vehicles/car_audio.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_siren.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>
#include <limits>

namespace game {

namespace {

constexpr FrictionCurve DriversGrip{0.5f, 2, 1, 1, 1};
constexpr float SteerAngle = 25, FleeingSteerAngle = 30;                      // degrees
constexpr float TrafficStartSpeed = 40;                                       // km/h
constexpr float FleeingCornerSpeed = 35;                                      // km/h
// The two limits are squares of 100 m and 250 m, to be compared with SquaredDistance.
constexpr float FleesTo = 100, NearestFlight = 10000, FarthestFlight = 62500; // metres, squared metres
constexpr float ArriveDistance = 15;                                          // metres
// The square of 5 m/s, which is 18 km/h.
constexpr float HardBump = 25;                                                // squared metres a second
constexpr float StandsAfterCrash = 10;                                        // seconds
constexpr float PatrolSees = 3600, PatrolView = 120;                          // squared metres, degrees

SceneObject *ThePlayer() { return GameManager::Instance->Player.Get(); }
Color CopBlue() { return GameColors::Instance->copBlue; }

}

// The car

void CarAI::OnSetUp() {
    vehicleInfo = Get<VehicleInfo>();
    carController = vehicleInfo->carController;
    carAudio = vehicleInfo->carAudio;
    rigidBody = carController->m_Rigidbody;
    aiObstacles = Get<CarAIObstacles>();
    aiPathFind = Get<CarAIPathFind>();
    aiTrafficDriving = Get<CarAITrafficDriving>();
    aiDriveToCheckpoint = Get<CarAIDriveToCheckpoint>();
    aiPoliceChase = Get<CarAIPoliceChase>();
    vehicleInfo->carAI = this;
    defaultSteerAngle = carController->m_MaximumSteerAngle;
    // Kept for OnDisabled, since PrepareAIDriving overwrites the friction of the wheels. The car
    // needs at least four wheel colliders, as defaultFriction has four entries.
    for (std::size_t i = 0; i < defaultFriction.size(); ++i)
        defaultFriction[i] = {
            carController->m_WheelColliders[i]->forwardFriction, carController->m_WheelColliders[i]->sidewaysFriction};
    // With any other siren policeSiren stays null, hence the checks wherever it is used.
    if (vehicleInfo->vehicleSiren && vehicleInfo->vehicleSiren->sirenType == 1) policeSiren = Get<PoliceSiren>();
    SetEnabled(false);
}

void CarAI::OnStart() { StartDriving(); }

void CarAI::OnEnabled() {
    // Before OnStart has run, enabling does nothing here; OnStart makes the first call of
    // StartDriving itself.
    if (!started) return;
    StartDriving();
    if (iconId >= 0 && player::WantedLevel() == 0) DeleteIcon();
}

void CarAI::StartDriving() {
    // From km/h to metres a second: a traffic car's 40 become about 11.1. With 0 the car keeps the
    // velocity it has.
    if (startSpeed > 0) rigidBody->SetVelocity(ForwardAxis() * (startSpeed / 3.6f));
    carController->selfDrive = true;
    carController->PowerEngine(true);
    if (figure) figure->SetActive(true);
    started = true;
    if (!IsCopCar()) return;
    if (player::WantedLevel() > 0 && ThePlayer()) JoinTheHunt();
    // Left over from a MakeCopOnDuty that came while the car was not active. If JoinTheHunt has
    // just begun a chase, the pending target is already cleared and nothing happens here.
    if (pendingChaseTarget) MakeCopOnDuty(pendingChaseTarget.Get());
}

/// A police car that comes while the player is wanted chases him, or keeps its eyes open.
void CarAI::JoinTheHunt() {
    const Singleplayer &game = *Singleplayer::Instance;
    // In a robbery at level 1 the car only searches if a cop is on duty already; with none on
    // duty, or at level 2, it gives chase at once. Without a robbery it searches while the player
    // sits in a vehicle or is outside the wanted area.
    const bool onlySearches = game.RobberyInProgress()
                                  ? game.wantedLevel == 1 && VehicleStreamer::Instance->CopsOnDuty() > 0
                                  : PlayerPosition::Instance->InVehicle() || !game.PlayerInWantedArea();
    if (onlySearches)
        StartOffDutyCopUpdate();
    else
        MakeCopOnDuty(ThePlayer());
}

void CarAI::OnDisabled() {
    DisableDrivers();
    // GoOnDuty waits a second before it switches its components on, and PickRunDestination may
    // still be looking for a junction. Left running, either could set the disabled car driving
    // again.
    Stop(modeRoutine);
    Stop(offDutyRoutine);
    carController->selfDrive = false;
    carController->PowerEngine(false);
    if (figure) figure->SetActive(false);
    carController->m_MaximumSteerAngle = defaultSteerAngle;
    for (std::size_t i = 0; i < defaultFriction.size(); ++i) {
        carController->m_WheelColliders[i]->forwardFriction = defaultFriction[i].forward;
        carController->m_WheelColliders[i]->sidewaysFriction = defaultFriction[i].sideways;
    }
    // Undoes the lock that PrepareAIDriving puts on police cars.
    if (IsCopCar()) vehicleInfo->UnlockVehicle();
    DeleteIcon();
}

void CarAI::DisableDrivers() {
    aiObstacles->SetEnabled(false);
    aiPathFind->SetEnabled(false);
    aiTrafficDriving->SetEnabled(false);
    aiDriveToCheckpoint->SetEnabled(false);
    if (aiPoliceChase) aiPoliceChase->SetEnabled(false);
}

void CarAI::DisableCarAI() {
    DisableDrivers();
    SetEnabled(false);
}

// Modes

void CarAI::PrepareAIDriving() {
    // The old routine has to end before the new mode sets its components; otherwise a GoOnDuty
    // still waiting could switch the chase on in a car that is now fleeing.
    Stop(modeRoutine);
    carController->m_MaximumSteerAngle = SteerAngle;
    for (const Ref<Wheel> &wheel : carController->m_WheelColliders)
        wheel->forwardFriction = wheel->sidewaysFriction = DriversGrip;
    if (IsCopCar()) vehicleInfo->LockVehicle();
    aiObstacles->IgnoreTarget(nullptr);
    // Whoever wants a rolling start sets the speed after this call, as MakeTrafficCar does.
    startSpeed = 0;
}

void CarAI::MakeTrafficCar(RoadCheckpoint *checkpoint) {
    PrepareAIDriving();
    // Has to stand between PrepareAIDriving, which clears it, and SetEnabled, which leads to
    // StartDriving, where it is read.
    startSpeed = TrafficStartSpeed;
    currentAIType = CarAIType::TrafficCar;
    aiTrafficDriving->SetTarget(checkpoint);
    aiObstacles->SetEnabled(true);
    aiTrafficDriving->SetEnabled(true);
    vehicleInfo->trafficVehicle = true;
    SetEnabled(true);
}

void CarAI::MakeCopOnDuty(SceneObject *target) {
    if (!IsCopCar()) return;
    PrepareAIDriving();
    Stop(offDutyRoutine);
    currentAIType = CarAIType::PoliceChase;
    aiPoliceChase->SetTarget(target);
    aiObstacles->IgnoreTarget(target);
    // Cleared first, so that a target from an earlier call cannot replace this one later. A car
    // that is not active keeps the new target instead of starting the routine, and StartDriving
    // takes it up.
    pendingChaseTarget = nullptr;
    if (Object().IsActiveInTree())
        Start(modeRoutine, GoOnDuty());
    else
        pendingChaseTarget = target;
}

// The mode is already PoliceChase during the first second, so CopOnDuty can be true before the
// siren sounds and the chase component runs.
Routine CarAI::GoOnDuty() {
    co_await Seconds(1);
    SoundSiren(SirenMode::Wail);
    aiObstacles->SetEnabled(true);
    aiPathFind->SetEnabled(true);
    aiTrafficDriving->SetEnabled(false);
    aiDriveToCheckpoint->SetEnabled(false);
    aiPoliceChase->SetEnabled(true);
    SetupIcon(CopBlue());
}

void CarAI::SoundSiren(SirenMode mode) {
    // Asking for the mode that is already on changes nothing, so this may be called repeatedly.
    if (policeSiren && policeSiren->mode != mode) policeSiren->ToggleSiren(mode);
}

void CarAI::MakeRunFromPlayer(SceneObject *from) {
    if (!from) return;
    PrepareAIDriving();
    currentAIType = CarAIType::RunFromPlayer;
    aiDriveToCheckpoint->SetDrivingSettings(1, 0.5f, carController->TopSpeed(), FleeingCornerSpeed);
    // After PrepareAIDriving, which has just set 25 degrees; a fleeing car may turn its wheels to
    // 30.
    carController->m_MaximumSteerAngle = FleeingSteerAngle;
    aiObstacles->SetEnabled(true);
    aiPathFind->SetEnabled(true);
    aiTrafficDriving->SetEnabled(false);
    if (aiPoliceChase) aiPoliceChase->SetEnabled(false);
    if (policeSiren) policeSiren->SetStatus(0); // the hunt is over
    // Position and rotation go in by value, so the search does not depend on the object
    // afterwards, even though it lasts several steps.
    Start(modeRoutine, PickRunDestination(from->Position(), from->Rotation()));
}

/// A junction 100 to 250 m from a point ahead, then to the right, to the left, behind.
Routine CarAI::PickRunDestination(Vec3 from, Quat facing) {
    const std::vector<Ref<RoadIntersection>> &junctions = TrafficManager::Instance->intersections;
    // Counted once, while the search goes on over several steps: the list must not get shorter in
    // the meantime.
    const int count = static_cast<int>(junctions.size());
    if (count == 0) co_return;
    const Vec3 directions[]{facing * Forward, facing * Right, facing * -Right, facing * -Forward};
    const auto at = [&junctions](int i) { return junctions[static_cast<std::size_t>(i)].Get(); };
    int chosen = -1, best = -1;
    float nearest = std::numeric_limits<float>::infinity();
    // A random start varies the choice among junctions that fit. The index wraps round and is not
    // reset for the next direction: of five junctions, starting at 3, it visits 3, 4, 0, 1, 2.
    int junction = Random::Shared().Below(count);
    for (const Vec3 &direction : directions) {
        const Vec3 probe = from + direction * FleesTo;
        for (int checked = 1; checked <= count && chosen < 0; ++checked) {
            const float distance = SquaredDistance(probe, at(junction)->Position());
            // Measured from the probe, not from the car: a junction 150 m from it gives 22500 and
            // is taken, one at 80 m gives 6400 and is not.
            if (distance > NearestFlight && distance < FarthestFlight) chosen = junction;
            // Remembers the junction closest to any probe so far, in case none lies within the
            // limits in all four directions.
            if (distance < nearest) {
                nearest = distance;
                best = junction;
            }
            junction = (junction + 1) % count;
            // Pauses after every second junction to spread the work: 40 junctions without a match
            // take 20 steps for each direction.
            if (checked % 2 == 0 && chosen < 0) co_await NextStep();
        }
        if (chosen >= 0) break;
    }
    // One of the two is set by now, as there is at least one junction and the first distance is
    // below infinity.
    RoadIntersection *goal = at(chosen >= 0 ? chosen : best);
    if (goal->checkpoints.empty()) co_return;
    aiDriveToCheckpoint->SetTarget(Random::Shared().Pick(goal->checkpoints)->Position(), ArriveDistance);
    aiDriveToCheckpoint->SetEnabled(true);
}

void CarAI::OnDriveToCheckpointArrive() {
    // The flight goes on from the car's own place and heading, so the next search begins straight
    // ahead of it.
    if (currentAIType == CarAIType::RunFromPlayer) MakeRunFromPlayer(&Object());
}

void CarAI::MakeTrafficDrivingToLocation(Vec3 start, Vec3 end) {
    PrepareAIDriving();
    currentAIType = CarAIType::TrafficDriveToCheckpoint;
    aiObstacles->SetEnabled(true);
    aiPathFind->SetEnabled(true);
    SetEnabled(true);
    Start(modeRoutine, DriveTrafficPath(start, end));
}

Routine CarAI::DriveTrafficPath(Vec3 start, Vec3 end) {
    co_await NextStep();
    // Emptied before the request, because the loop below takes any filled path for the answer.
    trafficPath.clear();
    Tell(&TrafficManager::FindTrafficPath, this, start, end);
    while (trafficPath.empty())
        co_await NextStep();
}

// Police

bool CarAI::CopOnDuty() const { return IsCopCar() && currentAIType == CarAIType::PoliceChase && IsEnabled(); }

void CarAI::StartOffDutyCopUpdate() {
    if (!IsActiveAndEnabled() || !IsCopCar() || CopOnDuty() || player::WantedLevel() < 1) return;
    // A search that is already running goes on; a second one would cast its rays twice as often.
    if (!IsSearching()) Start(offDutyRoutine, OffDutySearch());
    SetupIcon(CopBlue());
}

Routine CarAI::OffDutySearch() {
    while (!CopOnDuty() && player::WantedLevel() >= 1) {
        // The random pause also keeps several police cars from casting their rays in the same
        // step.
        co_await Seconds(Random::Shared().Real(0.5f, 2));
        // Asked again because the hunt may have ended, or a chase begun, during the pause.
        if (player::WantedLevel() < 1 || CopOnDuty()) break;
        if (!SpotsPlayer()) continue;
        // This calls Stop on offDutyRoutine, the very routine running here, so nothing but the
        // break follows.
        MakeCopOnDuty(ThePlayer());
        break;
    }
}

bool CarAI::SpotsPlayer() const {
    const Singleplayer &game = *Singleplayer::Instance;
    // Inside the wanted area the player is noticed without regard to distance, direction or walls,
    // provided that the car is there too.
    if (game.PlayerInWantedArea() && game.InWantedArea(Position())) return true;
    const Vec3 player = player::Place(), towards = player - Position();
    // Sight reaches 60 m, and the angle counts from straight ahead to either side: a player 50 m
    // away at 90 degrees goes on to the ray test, one at 150 degrees is missed.
    if (SquaredLength(towards) >= PatrolSees || Angle(ForwardAxis(), towards) >= PatrolView) return false;
    const Vec3 eyes = Position() + Up;
    const std::vector<Hit> hits =
        Physics::RayAll(eyes, player - eyes, Distance(eyes, player), SeenLayers & ~Bit(layer::Trigger));
    // Takes the first hit that is not this car, which relies on the hits coming nearest first. A
    // wall before the player hides him, and so does an empty list.
    const auto first = std::find_if(
        hits.begin(), hits.end(), [&](const Hit &hit) { return &hit.Object() != &Object(); }); // over the bonnet
    return first != hits.end() && first->Object().Tag() == tag::PlayerPosition;
}

// What happens to the car

void CarAI::CollisionEnter(SceneObject *other, float impact) {
    // A bump at 4 m/s gives 16 and is ignored, one at 6 m/s gives 36 and counts. Cars in other
    // modes do not react, so a chase keeps its target.
    if (impact <= HardBump || !IsEnabled() || !other || other->Tag() != tag::Car ||
        currentAIType != CarAIType::TrafficCar)
        return;
    if (!IsCopCar()) {
        aiTrafficDriving->pauseDriving = StandsAfterCrash;
        return;
    }
    if (player::IsCop()) {
        HonkAtPlayer();
        return;
    }
    const auto *vehicle = other->Get<VehicleInfo>();
    CharacterInfo *driver = vehicle ? vehicle->GetDriver() : nullptr;
    // An empty car gives nobody to chase.
    if (!driver) return;
    MakeCopOnDuty(&driver->Object());
    // Only raised from 0, so that a bump cannot lower a higher level to 1.
    if (player::WantedLevel() == 0) Tell(&Singleplayer::SetWantedLevel, 1);
}

void CarAI::HonkAtPlayer() {
    // Status 0 is also what Honk leaves behind, so a siren in any other state is not disturbed.
    if (!hornRoutine && policeSiren && policeSiren->GetStatus(false) == 0) Start(hornRoutine, Honk());
}

// Relies on HonkAtPlayer having checked policeSiren, and ends one and a half seconds after it
// began.
Routine CarAI::Honk() {
    co_await Seconds(0.5f);
    policeSiren->ToggleSiren(SirenMode::Priority);
    policeSiren->ToggleMute();
    policeSiren->ToggleHorn();
    co_await Seconds(1);
    policeSiren->SetStatus(0);
}

void CarAI::OnVehicleUnstreamed(bool isStatic) {
    if (aiPoliceChase) aiPoliceChase->OnVehicleUnstreamed(isStatic);
}

// Map

void CarAI::SetupIcon(Color color) {
    // An existing icon stays, whatever the new colour; creating another would lose the id by which
    // the first is deleted.
    if (iconId >= 0 || player::WantedLevel() == 0 || !MapUIManager::Instance) return;
    iconId = MapUIManager::Instance->CreateMPlayerIcon(1, color, 0.5f);
    UpdateIconPosition();
}

void CarAI::UpdateIconPosition() {
    if (iconId >= 0) Tell(&MapUIManager::SetMPlayerPosition, iconId, Position(), true, true, false);
}

void CarAI::DeleteIcon() {
    if (iconId >= 0) Tell(&MapUIManager::DeleteMPlayerIcon, iconId);
    // Lets SetupIcon create a new icon, and makes a second DeleteIcon harmless.
    iconId = -1;
}

}
