#include "characters/ai_character.h"

#include "characters/ai_character_movement.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/ragdoll.h"
#include "vehicles/vehicle_info.h"

/// Somebody stands in a vehicle's way. Who runs against one that stands only bumps into it.
namespace game {

/// He tips over the bonnet, feet first, and rolls off on the side on which he stands. A push on his chest would stand
/// him up again before the bumper.
static void TipOver(RagdollController &fall, const Body &vehicle) {
    constexpr float Ahead = 1.05f, Aside = 4, Lifted = 3, Turns = 290; // share; metres and degrees a second
    const Vec3 way = Flat(vehicle.Velocity()), right = glm::cross(Up, Normalized(way));
    const float side = SignOrOne(glm::dot(fall.Position() - vehicle.Position(), right));
    fall.startVelocity = way * Ahead + right * (side * Aside) + Up * Lifted;
    fall.startTurning = right * -Turns;
}

/// A slow one pushes, a fast one throws him down.
void AICharacter::OnContactBegin(const Contact &contact) {
    constexpr float Harmless = 4, Deadly = 14; // metres a second
    if (contact.Other().Tag() != tag::Car || !characterInfo->IsAlive() || downRoutine || characterInfo->InVehicle())
        return;
    const VehicleInfo *vehicle = contact.Other().GetAbove<VehicleInfo>();
    const Body *body = contact.other->GetBody();
    const float impact = std::min(Length(contact.relativeVelocity), body ? Length(body->Velocity()) : 0);
    if (impact < Harmless) return;
    CharacterInfo *driver = vehicle ? vehicle->GetDriver() : nullptr;
    if (RagdollController *fall = characterInfo->animations->ragdollController.Get()) TipOver(*fall, *body);
    characterInfo->health->TakeDamage(100 * Clamp01((impact - Harmless) / (Deadly - Harmless)) + 5, Zero, driver, true);
    if (!characterInfo->IsAlive()) return;
    characterInfo->animations->PlayRagdollAnimation(Zero);
    Start(downRoutine, RunOver(driver));
}

/// Lies until he is still, and gets up where he lies.
Routine AICharacter::RunOver(Ref<CharacterInfo> driver) {
    constexpr float LiesAtLeast = 2.5f, Still = 0.1f; // seconds, squared speed
    if (aiCharacterMovement) aiCharacterMovement->ToggleMovement(false);
    characterInfo->animations->ChangeMovement(MovementState::Idle);
    co_await Seconds(LiesAtLeast);
    while (true) {
        const RagdollController *fall = characterInfo->animations->ragdollController.Get();
        const Ragdoll *ragdoll = fall ? fall->ragdoll.Get() : nullptr;
        if (!ragdoll || SquaredLength(ragdoll->bodies.front()->rigidBody->Velocity()) < Still) break;
        co_await NextFrame();
    }
    if (!characterInfo->IsAlive()) co_return;
    const Hit ground = Physics::Ray(Position() + Up, -Up, 3, Bits(layer::Default, layer::Terrain));
    Object().SetPose(ground ? ground.point : Position(), FromAngles(0, YawOf(Rotation()), 0));
    for (const AdditiveFlag shock : {AdditiveFlag::Tasered, AdditiveFlag::Blinded})
        characterInfo->animations->SetAdditive(shock, false);
    characterInfo->animations->PlayOtherAnimation(OtherAnimation::None); // ends his routines with the ragdoll
    Start(downRoutine, GetUp(driver));
}

/// He has had enough of this place.
Routine AICharacter::GetUp(Ref<CharacterInfo> driver) {
    constexpr float Takes = 2; // seconds
    co_await Seconds(Takes);
    downRoutine = {};
    if (!characterInfo->IsAlive()) co_return;
    if (aiCharacterMovement) aiCharacterMovement->ToggleMovement(true);
    AfterStunned(driver.Get());
}

}
