#include "traffic/car_ai_driver.h"

#include "core/layers.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_obstacles.h"
#include "traffic/car_ai_path_find.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr float SteerPerDegree = 0.05f;               // of the wheel's full turn
constexpr float Fast = 900, MostSteerWhenFast = 0.5f; // squared speed
constexpr float Standing = 10, Pushing = 15;          // squared speeds
constexpr float BlockedAngle = 30;                    // degrees
constexpr float LeadsBack = 100;                      // degrees
constexpr float TurningSpeed = 12;                    // km/h
constexpr float TurningDrag = 2;                      // brakes hard
constexpr float TriesBackwards = 1.5f;                // seconds
constexpr float TriesForward = 2, BlockedAfter = 1;   // seconds
constexpr float BarelyRolling = 0.15f;                // metres a second
constexpr float StuckAfter = 3, FreeBelow = 1;        // of the counter
constexpr float StuckPerStep = 0.02f, FreedPerStep = 0.03f;

}

void CarAIDriver::OnSetUp() {
    carAI = Get<CarAI>();
    obstacles = Get<CarAIObstacles>();
    pathFind = Get<CarAIPathFind>();
    carController = Get<CarController>();
    SetEnabled(false);
}

void CarAIDriver::OnEnabled() {
    baseDrag = carController->m_Rigidbody->Drag();
    const auto &wheels = carController->m_WheelColliders;
    turningCircle = Distance(wheels[0]->Position(), wheels[2]->Position()) * CirclePerWheelbase;
    manoeuvre.reset();
    legs.clear();
}

void CarAIDriver::OnDisabled() { carController->m_Rigidbody->SetDrag(baseDrag); }

float CarAIDriver::Speed(float kilometresPerHour) const { return carController->ConvertSpeed(kilometresPerHour); }

void CarAIDriver::BeginStep(Vec3 target) {
    GetOffTheRoof();
    obstacles->SearchObstacles(lookAheadFactor);
    desiredSpeed = accel = handbrake = footbrake = 0;
    currentSpeed = carController->CurrentSpeed;
    GetOffOthers();
    targetDistanceSq = SquaredDistance(Position(), target);
}

/// Nobody would ever clear an overturned car away, so who sits in it rocks it until it falls back onto its wheels.
void CarAIDriver::GetOffTheRoof() {
    constexpr float LiesOnItsSide = 0.4f, LiesFor = 3; // upwards share of its roof's direction, seconds
    overturned = Object().UpAxis().y < LiesOnItsSide ? overturned + Time::Step : 0;
    if (overturned < LiesFor) return;
    overturned = 0;
    constexpr float Turns = 150, Hops = 3; // degrees and metres a second
    const float side = Object().RightAxis().y < 0 ? 1.0f : -1.0f;
    carController->m_Rigidbody->SetVelocity(Up * Hops);
    carController->m_Rigidbody->SetAngularVelocity(ForwardAxis() * (side * Turns));
}

/// Whoever ended on top of another car or a bench slides down again.
void CarAIDriver::GetOffOthers() {
    constexpr float SitsFor = 3, PushOff = 3, Hop = 1.5f; // seconds, metres a second
    const auto &wheels = carController->m_WheelColliders;
    const auto grounded =
        std::count_if(wheels.begin(), wheels.end(), [](const auto &one) { return one->IsGrounded(); });
    perched = grounded <= 2 && currentSpeed < Standing && overturned == 0 ? perched + Time::Step : 0;
    if (perched < SitsFor) return;
    perched = 0;
    const Vec3 downhill = Normalized(Flat(Object().UpAxis()));
    carController->m_Rigidbody->SetVelocity((downhill == Zero ? -ForwardAxis() : downhill) * PushOff + Up * Hop);
}

void CarAIDriver::SteerTowards(Vec3 point) {
    if (point == Zero) return;
    const Vec3 local = Inverse(Rotation()) * (point - Position());
    steer = Clamp(std::atan2(local.x, local.z) * ToDegrees * SteerPerDegree, -1, 1);
    if (currentSpeed > Fast) steer = Clamp(steer, -MostSteerWhenFast, MostSteerWhenFast);
}

bool CarAIDriver::IsBeforeCorner() const {
    constexpr float Near = 500, BrakesFor = 1.6f; // squared metres, seconds at the present speed
    return pathFind->GetCornerDistance() < Near ||
           (!hasty && pathFind->GetBendDistance() < Length(carController->m_Rigidbody->Velocity()) * BrakesFor);
}

/// No steering reaches a point within the smallest circle: he would drive round it for ever.
bool CarAIDriver::CannotTurnTo(Vec3 point) const {
    const Vec3 local = Inverse(Rotation()) * (point - Position());
    return point != Zero &&
           SquaredLength(Vec3(std::abs(local.x) - turningCircle, 0, local.z)) < turningCircle * turningCircle;
}

/// Slowly towards what he can hardly reach.
void CarAIDriver::MindTurningCircle() {
    if (CannotTurnTo(pathFind->GetCurrentCheckpoint())) desiredSpeed = std::min(desiredSpeed, Speed(Crawling));
}

/// The way leads elsewhere than the wheels can, or something that stands before him.
bool CarAIDriver::NeedsManoeuvre() {
    constexpr float StandsLong = 1.5f; // seconds
    const float angle = pathFind->GetCheckpointAngle();
    return stuck || standsFor > StandsLong || angle > LeadsBack || CannotTurnTo(pathFind->GetCurrentCheckpoint()) ||
           (angle > BlockedAngle && !pathFind->CanGoForward());
}

std::vector<Vec3> CarAIDriver::WayAhead() const { return pathFind->WayAhead(); }

void CarAIDriver::LookAround(float barred) {
    manoeuvre = std::make_unique<Manoeuvre>(*carAI->vehicleInfo, turningCircle, WayAhead(), pathFind->areaMask, barred);
    legs.clear();
    standsFor = legSteer = 0;
}

/// Through narrow bends, round in the street and past others, as a calm driver would.
bool CarAIDriver::GoToAndFro() {
    constexpr float LooksAgainAfter = 1, LetsRollFor = 0.2f, Near = 0.1f; // seconds, seconds, metres
    if (hasty) {
        manoeuvre.reset();
        legs.clear();
        return false;
    }
    const float rolls = glm::dot(carController->m_Rigidbody->Velocity(), ForwardAxis());
    constexpr float Pushes = 0.4f; // metres a second, against another car
    standsFor = !manoeuvre && (accel > 0 || !legs.empty()) && std::abs(rolls) < Pushes ? standsFor + Time::Step : 0;
    if (legs.empty() && !manoeuvre) {
        if (currentSpeed > Speed(TurningSpeed) || Time::Now() - lookedAt < LooksAgainAfter || !NeedsManoeuvre())
            return false;
        LookAround();
    } else if (standsFor > BlockedAfter) {
        LookAround(legs.front().length);
    }
    if (manoeuvre) {
        accel = 0;
        extraDrag = TurningDrag;
        if (!manoeuvre->LookAround()) return true;
        legs = std::move(manoeuvre->legs);
        manoeuvre.reset();
        lookedAt = Time::Now();
        if (legs.empty()) {
            pathFind->KeepToStreets();
            return false;
        }
    }
    const float before = legs.front().length, left = legs.front().length -= rolls * Time::Step;
    if (left * before < 0 || std::abs(left) < Near + std::abs(rolls) * LetsRollFor) legs.erase(legs.begin());
    if (legs.empty()) { // back on his way
        stuck = false;
        stuckTime = 0;
        return false;
    }
    const bool fast = currentSpeed > Speed(TurningSpeed);
    const bool back = legs.front().length < 0;
    if ((rolls < 0) == back || std::abs(rolls) < BarelyRolling) legSteer = legs.front().steer; // not before he stands
    steer = legSteer;
    accel = back || fast ? 0 : throttle;
    footbrake = back && !fast ? -1.0f : 0;
    extraDrag = fast || (rolls < 0) != back ? TurningDrag : 0;
    return true;
}

/// Backwards, with the wheels turned the other way. Once begun it goes on until he can drive on, or nothing is won.
void CarAIDriver::BackOutWhenBlocked() {
    if (GoToAndFro()) return;
    forwardFor = std::max(0.0f, forwardFor - Time::Step);
    backFor = std::max(0.0f, backFor - Time::Step);
    if (backFor == 0) {
        if (forwardFor > 0 || (currentSpeed >= Standing && !carController->Reversing)) return;
        const bool closed = pathFind->GetCheckpointAngle() > BlockedAngle && !pathFind->CanGoForward();
        if (!closed && !(stuck && stuckTime > 0)) return;
        backFor = TriesBackwards;
        steerBack = steer >= 0 ? -1.0f : 1.0f;
        blockedBehind = 0;
    }
    steer = steerBack;
    footbrake = -0.5f;
    accel = 0;
    const bool rolls = glm::dot(carController->m_Rigidbody->Velocity(), ForwardAxis()) < -BarelyRolling;
    blockedBehind = rolls ? 0 : blockedBehind + Time::Step;
    if (blockedBehind < BlockedAfter) return;
    backFor = 0; // something is behind as well: to and fro it gets round
    forwardFor = TriesForward;
}

/// Pushing without moving makes it stuck; then it backs out for a while.
void CarAIDriver::CountStuck() {
    if (accel > 0 && currentSpeed < Pushing)
        stuckTime += StuckPerStep;
    else if (footbrake < 0)
        stuckTime -= FreedPerStep;
    stuckTime = Clamp(stuckTime, 0, StuckAfter);
    if (stuckTime >= StuckAfter) stuck = true;
    if (!stuck || stuckTime >= FreeBelow) return;
    stuck = false;
    stuckTime = 0;
}

/// Along the circle that the wheels describe, which are turned by the square of the steering. Who drives himself makes
/// way.
bool CarAIDriver::WouldTouch(float metres) const {
    constexpr float Between = 0.7f, Above = 0.65f, High = 0.4f; // metres
    constexpr float Beside = 0.02f, Slides = -0.02f;            // metres; who stands against something may leave it
    constexpr float Scratches = -0.05f, MostScratched = 3;      // metres for each second that he is barred; seconds
    constexpr float Unsure = 0.06f;                             // of the way
    constexpr float Stands = 1.5f;                              // metres a second
    constexpr LayerMask Vehicles = Bits(layer::VehicleCollider);
    const Body &own = *carController->m_Rigidbody;
    const auto bars = [&own](const Collider *other) {
        const Body *body = other->GetBody();
        if (!body || body == &own) return !body;
        const VehicleInfo *vehicle = body->Object().Get<VehicleInfo>();
        return (vehicle && !vehicle->EngineStarted()) || SquaredLength(body->Velocity()) < Stands * Stands;
    };
    const NavObstacle &shape = *carAI->vehicleInfo->carObstacle; // a little larger than the body
    const Vec3 body = shape.size - 0.3f, middle = Position() + Up * Above;
    const auto near =
        Physics::InSphere(middle + ForwardAxis() * (metres / 2), (std::abs(metres) + shape.size.z) / 2 + 1, Vehicles);
    if (std::none_of(near.begin(), near.end(), bars)) return false;

    const float rear = turningCircle / CirclePerWheelbase / 2, begin = YawOf(Rotation());
    const auto ahead = [](float yaw) { return FromAngles(0, yaw, 0) * Forward; };
    const auto touches = [&](float way, float room) {
        const float turn = steer * std::abs(steer) * way / turningCircle * ToDegrees;
        const Vec3 place = middle + (ahead(begin + turn) - ahead(begin)) * rear + ahead(begin + turn / 2) * way;
        const Quat heading = FromAngles(0, begin + turn, 0);
        const Vec3 half{body.x / 2 + room + Unsure * std::abs(way), High, body.z / 2 + std::min(room, 0.0f)};
        const auto met = Physics::InBox(place + heading * Vec3(0, 0, shape.centre.z), half, heading, Vehicles);
        return std::any_of(met.begin(), met.end(), bars);
    };
    const float room = touches(0, Beside) ? Slides + Scratches * std::min(barredFor, MostScratched) : Beside;
    const int looks = static_cast<int>(std::ceil(std::abs(metres) / Between));
    for (int i = 1; i <= looks; ++i)
        if (touches(metres * static_cast<float>(i) / static_cast<float>(looks), room)) return true;
    return false;
}

/// Who is in no haste stops before vehicles that stand there rather than push them down the street.
void CarAIDriver::MindStanding() {
    constexpr float Gap = 0.15f, StopsWithin = 0.6f, Slow = 0.3f; // metres, seconds, metres a second
    constexpr float BrakesHard = 3;                               // drag
    const float rolls = glm::dot(carController->m_Rigidbody->Velocity(), ForwardAxis());
    const float way = std::abs(rolls) > Slow ? rolls : accel > 0 ? Slow : footbrake < 0 ? -Slow : 0;
    if (way == 0 || !WouldTouch(way * StopsWithin + std::copysign(Gap, way))) {
        barredFor = std::max(0.0f, barredFor - Time::Step);
        return;
    }
    barredFor += Time::Step;
    accel = footbrake = 0;
    handbrake = 1;
    extraDrag = BrakesHard;
}

void CarAIDriver::Drive() {
    if (!hasty) MindStanding();
    Body &body = *carController->m_Rigidbody;
    if ((accel > 0 || footbrake < 0) && body.IsAsleep()) body.WakeUp(); // the same torque as before would not
    carController->Move(steer, accel, footbrake, handbrake);
    body.SetDrag(std::max(0.0f, extraDrag + baseDrag)); // the air pushes nobody
}

/// Off the lanes a car touches walls now and then, and should not stick to them.
void CarAIDriver::SlideAlongWalls(bool on) {
    VehicleInfo &vehicle = *carAI->vehicleInfo;
    const std::shared_ptr<Surface> surface = on ? vehicle.carPhysicMaterial : nullptr;
    for (const Ref<Collider> &collider : vehicle.simpleColliders)
        collider->SetSurface(surface);
}

}
