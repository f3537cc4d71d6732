/*
 * Brings the leaves of a door from one pose to the other, either over several frames in Move or at
 * once in Settle. OpenDoor and CloseDoor take the slow way while the door is active; FastOpen and
 * FastClose take the quick one, which leaves a door with a teleport untouched. During a movement
 * isMoving is set while isOpen still holds the old state, and other methods count on that. A
 * second component switches the leaves' colliders off for as long as isMoving holds.
 */
#include "houses/door.h"

#include "core/layers.h"
#include "core/player_data.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "houses/interiors.h"
#include "player/the_player.h"

#include <algorithm>

namespace game {

namespace {

// At progress 0.05 the volume is half, at 0.5 full and at 0.95 half again.
constexpr float SoundFade = 0.1f; // share of the movement at its beginning and its end
constexpr float CoolDownSeconds = 1;

void Place(DoorInfo &leaf, bool open) {
    if (!leaf.doorTransform) return;
    if (leaf.movePos) leaf.doorTransform->SetLocalPosition(open ? leaf.openPos : leaf.closedPos);
    if (leaf.moveRot) leaf.doorTransform->SetLocalAngles(open ? leaf.openRot : leaf.closedRot);
    leaf.doorTransform->SetLayer(open ? layer::InteriorProps : layer::Default);
}

// The layer is left alone here, so a moving leaf keeps the one it had until Place puts it into its
// final pose.
void PlaceBetween(DoorInfo &leaf, bool opening, float progress) {
    if (!leaf.doorTransform) return;
    const Vec3 fromPos = opening ? leaf.closedPos : leaf.openPos, toPos = opening ? leaf.openPos : leaf.closedPos;
    const Vec3 fromRot = opening ? leaf.closedRot : leaf.openRot, toRot = opening ? leaf.openRot : leaf.closedRot;
    if (leaf.movePos) leaf.doorTransform->SetLocalPosition(Lerp(fromPos, toPos, progress));
    if (leaf.moveRot) leaf.doorTransform->SetLocalRotation(Nlerp(FromAngles(fromRot), FromAngles(toRot), progress));
}

}

void Door::OpenDoor() { Swing(true); }
void Door::CloseDoor() { Swing(false); }
void Door::FastOpen() { Put(true); }
void Door::FastClose() { Put(false); }

void Door::Swing(bool open) {
    if (!IsActiveAndEnabled()) {
        Put(open);
        return;
    }
    // Two routines at once would pull the same leaves to different poses.
    if (isMoving) Stop(moveRoutine);
    isMoving = true;
    Start(moveRoutine, Move(open));
}

void Door::Put(bool open) {
    if (!HaveTeleport()) Settle(open);
}

void Door::Settle(bool open) {
    Stop(moveRoutine);
    // Only the sound of a movement is cut. Once the door has come to rest, the same source may
    // still be playing the clip of its falling shut.
    if (isMoving && audioSource) audioSource->Stop();
    for (DoorInfo &leaf : doors)
        Place(leaf, open);
    isOpen = open;
    isMoving = false;
}

Routine Door::Move(bool open) {
    if (audioSource) {
        audioSource->volume = 0;
        audioSource->Stop();
        audioSource->Play();
    }
    float progress = 0;
    while (true) {
        // A closing door stands still and silent while a vehicle is in the way, and goes on from
        // the same progress afterwards. The check is made every frame, so a vehicle that drives in
        // halfway stops it too.
        while (!open && IsBlocked()) {
            if (audioSource) audioSource->volume = 0;
            co_await NextFrame();
        }
        // At a speed of 1.2 the movement takes about 0.83 seconds.
        progress += Time::Delta() * speed;
        const bool done = progress >= 1;
        for (DoorInfo &leaf : doors) {
            if (done)
                Place(leaf, open);
            else
                PlaceBetween(leaf, open, progress);
        }
        if (audioSource) {
            if (progress < SoundFade)
                audioSource->volume = progress / SoundFade;
            else if (progress > 1 - SoundFade)
                audioSource->volume = Clamp01((1 - progress) / SoundFade);
        }
        if (done) break;
        co_await NextFrame();
    }
    isOpen = open;
    isMoving = false;
    if (!audioSource) co_return;
    audioSource->Stop();
    if (open || !shutClip || !Setting(BoolSetting::Sound)) co_return;
    // The fade has brought the volume down to 0, and the clip would not be heard without this.
    audioSource->volume = 1;
    audioSource->PlayOnce(shutClip);
}

/// The movement ends with the object's routines; the leaves must not keep half a pose.
void Door::OnDisabled() {
    // A door caught while opening still has isOpen false, so the opposite is where it was heading.
    // If only the component is disabled, the object is still active and nothing is settled.
    if (isMoving && !Object().IsActiveInTree()) Settle(!isOpen);
}

void Door::LockDoor() {
    isLocked = true;
    // The navigation link follows the lock, so that paths are not led through a locked door.
    if (offMeshLink) offMeshLink->SetOpen(false);
}

void Door::UnlockDoor() {
    isLocked = false;
    if (offMeshLink) offMeshLink->SetOpen(true);
}

/// A gate would lift the vehicle that stands beneath it.
bool Door::IsBlocked() const {
    constexpr float Swings = 0.7f; // metres to each side
    if (!fromVehicle) return false;
    return std::any_of(doors.begin(), doors.end(), [this](const DoorInfo &leaf) {
        // The box stands where the leaf is when closed, whatever its present pose. A collider 0.2
        // deep gives 0.1 + 0.7, so 0.8 metres are searched to each side.
        const Vec3 half = leaf.collider->Size() / 2.0f + Vec3(0, 0, Swings);
        const Quat turn = Object().Rotation() * FromAngles(leaf.closedRot);
        return !Physics::InBox(Object().ToWorld(leaf.closedPos), half, turn, Bit(layer::VehicleCollider)).empty();
    });
}

bool Door::CanOpen() const {
    // A vehicle matters only to an open door, whose next movement would be to close; a closed one
    // may open above it.
    if (isMoving || isLocked || (isOpen && IsBlocked())) return false;
    return player::IsCop() ? availableForCops : availableForRobbers;
}

bool Door::HaveInterior() const { return static_cast<bool>(interiorConfig); }
InteriorConfig *Door::InteriorConfig() const { return interiorConfig.Get(); }

void Door::TeleportPosition(Vec3 &position, Vec3 &rotation) const {
    // Without a teleport both values stay as the caller passed them, so they should be filled
    // beforehand.
    if (!teleport) return;
    position = teleport->Position();
    rotation = teleport->Angles();
}

void LeavesSwingPast::OnStep() {
    const Door &door = *Get<Door>();
    // Being enabled while moving, or disabled while at rest, are the two wrong states; the
    // colliders are touched only then.
    for (const DoorInfo &leaf : door.doors)
        if (leaf.collider->IsEnabled() == door.isMoving) leaf.collider->SetEnabled(!door.isMoving);
}

void Door::CoolDown() { coolDownStart = Time::Now(); }
bool Door::IsCoolDown() const { return Time::Now() - coolDownStart <= CoolDownSeconds; }

}
