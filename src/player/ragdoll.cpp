/*
 * Hands a character's skeleton over to physics bodies for the time of a fall. A RagdollController
 * works with a borrowed Ragdoll: it lays the bodies over the bones, StartRagdoll lets them go,
 * OnFrame copies their poses back to the bones, and OnStep tames their speed and keeps character
 * and bodies together. StopRagdoll gives the Ragdoll back and wakes the animator. Bodies and bones
 * are paired by index alone, so the order of Ragdoll::bodies has to agree with DrivenBones.
 */
#include "player/ragdoll.h"

#include "core/layers.h"
#include "engine/animation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "vehicles/vehicle_info.h"

namespace game {

namespace {

constexpr std::size_t Hips = 0, Chest = 1;
constexpr LayerMask Walls = Bits(layer::Default, layer::Terrain, layer::Buildings);
// Places in DrivenBones: 3 and 4 are the left upper and lower arm, 7 and 8 the right ones. A
// change of order there has to be carried over here.
constexpr std::size_t Arms[] = {3, 4, 7, 8}; // locked by handcuffs
constexpr int DrivenBones[] = {bone::Hips, bone::Chest, bone::Head, bone::LeftUpperArm, bone::LeftLowerArm,
    bone::LeftUpperLeg, bone::LeftLowerLeg, bone::RightUpperArm, bone::RightLowerArm, bone::RightUpperLeg,
    bone::RightLowerLeg};

}

void RagdollBody::OnSetUp() {
    rigidBody = Get<Body>();
    collider = Get<Collider>();
    characterJoint = Get<Joint>();
    originalTransform = Object();
}

// Gives the version of the part that is in use, so callers need not ask whether it is locked.
SceneObject &RagdollBody::Transform() const { return locked ? *lockedTransform : *originalTransform; }

void RagdollBody::Lock() {
    // A part without a rigid version stays as it is, so Lock and Unlock may be called on it all
    // the same.
    if (!lockedTransform) return;
    locked = true;
    originalTransform->SetActive(false);
    lockedTransform->SetActive(true);
}

void RagdollBody::Unlock() {
    if (!lockedTransform) return;
    locked = false;
    originalTransform->SetActive(true);
    lockedTransform->SetActive(false);
}

// Ragdoll

void Ragdoll::OnSetUp() {
    // The order found here becomes the index used everywhere else: the hips have to come first and
    // the chest second.
    for (RagdollBody *body : Object().AllBelow<RagdollBody>())
        bodies.emplace_back(body);
}

void Ragdoll::SetCharacter(CharacterInfo &character) { characterInfo = character; }

void Ragdoll::ResetBodies() {
    // The first call records the rest pose instead of setting it, so it has to come before the
    // bodies have been moved. Later calls put the parts back, which undoes what the last fall did
    // to them.
    if (!restPoseStored) {
        for (const Ref<RagdollBody> &body : bodies) {
            restPositions.push_back(body->Transform().LocalPosition());
            restRotations.push_back(body->Transform().LocalRotation());
        }
        restPoseStored = true;
    } else {
        for (std::size_t i = 0; i < bodies.size(); ++i)
            bodies[i]->Transform().SetLocalPose(restPositions[i], restRotations[i]);
    }
    // Undoes the locks of the last fall. StartRagdoll sets them again for a character in
    // handcuffs.
    for (const Ref<RagdollBody> &body : bodies)
        body->Unlock();
}

void Ragdoll::StartBodies() {
    for (const Ref<RagdollBody> &body : bodies) {
        body->rigidBody->SetKinematic(false);
        body->rigidBody->SetGravity(true);
    }
    Object().SetActive(true);
}

void Ragdoll::PauseBodies() {
    for (const Ref<RagdollBody> &body : bodies) {
        body->rigidBody->SetKinematic(true);
        body->rigidBody->SetGravity(false);
    }
}

void Ragdoll::StopBodies() {
    PauseBodies();
    Object().SetActive(false);
    // From here on IsAvailable is true and another character may take this ragdoll.
    characterInfo = nullptr;
}

/// Where joints and ground disagree limbs would tremble as long as they are awake. Who has come to rest sleeps until
/// something touches him.
void Ragdoll::Settle() {
    constexpr float Every = 0.5f, Still = 0.03f; // seconds, metres
    if (Time::Now() < looksAt) return;
    looksAt = Time::Now() + Every;
    const std::vector<Vec3> before = std::exchange(lay, {});
    // A point off the part's origin, so that a part turning on the spot is seen to move as well.
    for (const Ref<RagdollBody> &body : bodies)
        lay.push_back(body->Transform().ToWorld(Vec3(0.2f)));
    const auto rests = [](Vec3 then, Vec3 now) { return Distance(then, now) < Still; };
    // On the first look `before` is empty, the lengths differ and nobody is put to sleep. Later
    // one part that has moved 0.03 metres or more in the half second keeps all of them awake.
    if (!std::equal(before.begin(), before.end(), lay.begin(), lay.end(), rests)) return;
    for (const Ref<RagdollBody> &body : bodies)
        body->rigidBody->Sleep();
}

// Controller

void RagdollController::OnSetUp() {
    CharacterAnimations *animations = Object().GetAbove<CharacterAnimations>();
    if (!animations) return;
    characterInfo = animations->Get<CharacterInfo>();
    animator = Get<Animator>();
    if (animator)
        for (std::size_t i = 0; i < bones.size(); ++i)
            bones[i] = animator->bones.at(static_cast<std::size_t>(DrivenBones[i]));
    // Stays disabled outside a fall: StartRagdoll enables it and StopRagdoll disables it again.
    SetEnabled(false);
    animations->ragdollController = this;
}

void RagdollController::MatchRagdollWithCharacterPose() {
    ragdoll->ResetBodies();
    ragdoll->Object().SetPose(Position(), Rotation());
    ragdoll->Object().SetActive(true);
    // DrivenBones lists a parent before its children. Setting the upper arm moves the lower arm
    // along, and the lower arm is then put right by its own turn.
    for (std::size_t i = 0; i < bones.size(); ++i) {
        RagdollBody &body = *ragdoll->bodies.at(i);
        body.Transform().SetPose(bones[i]->Position(), bones[i]->Rotation());
        // The rigid version gets the pose too, since StartRagdoll may lock the arm right
        // afterwards and would otherwise show it where it last lay.
        if (body.lockedTransform) body.lockedTransform->SetPose(bones[i]->Position(), bones[i]->Rotation());
    }
    poseMatched = true;
}

void RagdollController::StartRagdoll(Vec3 force, float simulationTime) {
    // A caller may have matched the pose beforehand; that pose is then kept.
    if (!poseMatched) MatchRagdollWithCharacterPose();
    if (characterInfo->animations->IsHandcuffed())
        for (std::size_t arm : Arms)
            ragdoll->bodies.at(arm)->Lock();
    simulationTimeLeft = simulationTime;
    // An animator still running would pose the same bones that SimulateRagdoll writes.
    animator->SetEnabled(false);
    ragdoll->StartBodies();
    const Vec3 middle = ragdoll->bodies.at(Hips)->Transform().Position();
    for (const Ref<RagdollBody> &body : ragdoll->bodies) {
        const Vec3 out = body->Transform().Position() - middle;
        // Each part gets the speed of its own point on the turning whole. At 90 degrees a second,
        // or 1.57 radians, a part 0.6 metres from the axis moves 0.94 metres a second faster or in
        // another direction than the hips.
        body->rigidBody->SetVelocity(startVelocity + glm::cross(startTurning * ToRadians, out));
        body->rigidBody->SetAngularVelocity(startTurning);
    }
    startVelocity = startTurning = Zero;
    AddForce(force);
    simulate = ragdollActive = true;
    SetEnabled(true);
}

void RagdollController::AddForce(Vec3 force) {
    // Leaves before the random sideways share is added, so a fall without a blow gets no push at
    // all.
    if (force == Zero || !ragdoll) return;
    ragdoll->bodies.at(Chest)->rigidBody->AddImpulse(force + Object().RightAxis() * Random::Shared().Real(-10, 10));
}

void RagdollController::OnFrame() {
    // Clearing `simulate` while ragdollActive is still set ends the fall on the next frame.
    if (simulate)
        SimulateRagdoll();
    else if (ragdollActive)
        StopRagdoll();
}

/// The skeleton follows the bodies. After the time they freeze where they lie, and cost nothing.
void RagdollController::SimulateRagdoll() {
    if (!ragdoll) return;
    // A fall started with a time of zero skips the countdown, so its bodies are not paused here
    // and move until StopRagdoll.
    if (simulationTimeLeft > 0) {
        simulationTimeLeft = std::max(simulationTimeLeft - Time::Delta(), 0.0f);
        // std::max makes the last value exactly zero, so this is true once, on the frame the time
        // runs out.
        if (simulationTimeLeft == 0) ragdoll->PauseBodies();
    }
    for (std::size_t i = 0; i < bones.size(); ++i) {
        const SceneObject &body = ragdoll->bodies.at(i)->Transform();
        bones[i]->SetPose(body.Position(), body.Rotation());
    }
}

/// Whoever flies into a wall or the street touches it at a speed that bodies bear: faster limbs would pass through and
/// stay behind it.
void RagdollController::SlowBeforeImpact() {
    constexpr float Bearable = 3, Reach = 0.5f, Girth = 0.2f; // metres a second; metres
    const Body &chest = *ragdoll->bodies.at(Chest)->rigidBody;
    const Vec3 speed = chest.Velocity();
    if (Length(speed) < 2 * Bearable) return;
    // Looks ahead by the way of two steps and half a metre more. At 10 metres a second and steps
    // of 0.02 seconds that is 0.9 metres.
    const Hit wall =
        Physics::SweepSphere(chest.Position(), Girth, speed, Reach + Length(speed) * 2 * Time::Step, Walls);
    if (!wall) return;
    for (const Ref<RagdollBody> &part : ragdoll->bodies) {
        const Vec3 velocity = part->rigidBody->Velocity();
        const float into = -glm::dot(velocity, wall.normal);
        // Takes away just the surplus square to the wall: a part going in at 8 gets 5 back along
        // the normal and keeps 3. Its speed along the wall is untouched.
        if (into > Bearable) part->rigidBody->SetVelocity(velocity + wall.normal * (into - Bearable));
    }
}

/// Whoever slides over a kerb at the speed of a car would fly up to the roofs.
void RagdollController::StayLow() {
    constexpr float Bearable = 4.5f; // metres a second
    // Measured at the hips and taken from all parts alike, so the limbs keep their speeds relative
    // to one another. Hips rising at 6 cost each part 1.5.
    const float over = ragdoll->bodies.at(Hips)->rigidBody->Velocity().y - Bearable;
    if (over <= 0) return;
    for (const Ref<RagdollBody> &part : ragdoll->bodies)
        part->rigidBody->AddVelocity(-Up * over);
}

void RagdollController::OnStep() {
    if (!simulate || !ragdoll) return;
    SlowBeforeImpact();
    StayLow();
    RagdollBody &hips = *ragdoll->bodies.at(Hips);
    const Vec3 place = hips.Transform().Position();
    // Outside multiplayer the character is moved to the hips. For a living multiplayer character
    // it is the hips that are drawn to the character.
    if (characterInfo->configType != CharacterConfigType::MultiPlayer) {
        characterInfo->Object().SetPosition(place);
        ragdoll->Settle();
    } else if (characterInfo->IsAlive()) { // pulled to where the network says he is
        // Half of the gap in one step: 0.1 metres at steps of 0.02 seconds ask for 2.5 metres a
        // second.
        Vec3 wanted = (characterInfo->Position() - place) / Time::Step * 0.5f;
        // The pull may lift him but does not press him down faster than he is falling already.
        wanted.y = std::max(wanted.y, hips.rigidBody->Velocity().y);
        hips.rigidBody->SetVelocity(ClampLength(wanted, maxFollowSpeed));
    }
    const PlayerController &player = *PlayerController::Instance;
    if (player.current3RDCharacter && player.current3RDCharacter->characterInfo == characterInfo) {
        const WalkerCapsule &capsule = *player.characterController;
        SceneObject &head = *player.PlayerHead;
        const Pose lies{head.Position(), head.Rotation()};
        // The player's own rig goes along, with the soles of its capsule at the height of the
        // hips.
        player.characterController->Object().SetPosition(
            place + Up * (capsule.Height() / 2 + capsule.Skin() - capsule.Centre().y));
        // A fallen head goes its own way, or it would be carried through the street
        if (player.headBody && !player.headBody->IsKinematic()) head.SetPose(lies.position, lies.rotation);
    }
    // Counts the steps of a pending ignore; the step that reaches zero switches the vehicle's
    // collider on again. Zero from the start means nothing is pending.
    if (ignoreVehicleSteps >= 1 && --ignoreVehicleSteps == 0) IgnoreVehicleColliders(ignoredVehicle.Get(), 0);
}

void RagdollController::StopRagdoll() {
    // Without a ragdoll the rest still runs, so the collider, the animator and the flags are
    // restored in any case.
    if (ragdoll) std::exchange(ragdoll, nullptr)->StopBodies();
    simulationTimeLeft = 0;
    IgnoreVehicleColliders(ignoredVehicle.Get(), 0);
    if (animator && !animator->IsEnabled()) animator->SetEnabled(true);
    poseMatched = simulate = ragdollActive = false;
    SetEnabled(false);
}

/// A rider thrown off must not hang in his own vehicle.
void RagdollController::IgnoreVehicleColliders(VehicleInfo *vehicle, int steps) {
    // Zero steps mean the end of ignoring: the vehicle is forgotten and its collider becomes
    // active.
    ignoredVehicle = steps >= 1 ? vehicle : nullptr;
    ignoreVehicleSteps = steps;
    if (vehicle && vehicle->colliderFC) vehicle->colliderFC->SetActive(steps == 0);
}

}
