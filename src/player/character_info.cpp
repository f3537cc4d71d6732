/*
 * Ties the parts of a character together and carries it through its lives. Initialize resets the
 * parts for a new life, and DeleteCharacter strips the body and hands it back for reuse. Death and
 * revival are passed on to the collider and the animations, and questions such as whether it
 * crouches are answered from the parts' own state. Since parts may be absent, each is checked
 * before use. Interior and vehicle are kept here, and vehicle changes are announced by an event.
 */
#include "player/character_info.h"

#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "appearance/generated_character_assets.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "houses/interiors.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_health.h"
#include "player/the_player.h"
#include "vehicles/vehicle_info.h"
#include "weapons/character_weapons.h"

namespace game {

void CharacterInfo::OnSetUp() {
    if (Object().Tag() == tag::Untagged) Object().SetTag(tag::Character); // the player's own has another
    Object().SetLayer(layer::Character);
    for (SkinnedRenderer *renderer : Object().AllBelow<SkinnedRenderer>())
        renderers.emplace_back(renderer);
}

void CharacterInfo::Initialize() {
    // Objects are reused, so each life gets its own number; an id kept from an earlier life should
    // not be taken for this one.
    characterId = CharactersManager::Instance->CreateCharacterID();
    if (collider) collider->Initialize();
    if (health) health->Initialize();
    if (animations) animations->Initialize();
    if (weapons) weapons->Initialize();
    SetInterior(nullptr);
    RemoveVehicle();
    // Raised last, so listeners find the parts reset and the character outside any interior or
    // vehicle.
    OnCharacterInitialize();
}

/// Gives the object back to the characters manager, ready for another life.
void CharacterInfo::DeleteCharacter() {
    // Cancelled before anything is stripped, or a generation still running could dress a body that
    // has been given back.
    if (!generationComplete) CharacterGenerator::Instance->CancelGeneration(*this);
    Object().SetActive(false);
    if (weapons) weapons->RemoveWeapon();
    if (animations) animations->RemoveHandcuffs();
    for (const Ref<SkinnedRenderer> &renderer : renderers) {
        // The list dates from set-up, and a renderer may have been destroyed since.
        if (!renderer) continue;
        renderer->mesh = nullptr;
        renderer->SetEnabled(false);
    }
    // The generated assets are released only after the renderers have let go of their meshes.
    if (generatedData) generatedData->ReleaseAll();
    handsMesh = nullptr;
    generationComplete = false;
    // Comes last: once cached, the character may be handed out again.
    Tell(&CharactersManager::CacheCharacter, *this);
}

void CharacterInfo::CharacterStreamedIn() { OnCharacterStreamIn(); }
void CharacterInfo::CharacterStreamedOut() { OnCharacterStreamOut(); }

void CharacterInfo::SetGenerationComplete(bool complete) {
    generationComplete = complete;
    // Only completion is announced; setting false is silent.
    if (complete) OnCharacterGenerated();
}

// Falls in the direction of the last hit, or with no force when there is no health part.
void CharacterInfo::TriggerDeath() { TriggerDeath(health ? health->lastDamageForce : Zero); }

void CharacterInfo::TriggerDeath(Vec3 force) {
    if (collider) collider->ToggleCollider(false);
    if (animations) animations->TriggerDeath(force);
}

void CharacterInfo::TriggerRevive() {
    if (collider) collider->ToggleCollider(true);
    if (animations) animations->TriggerRevive();
}

void CharacterInfo::ShowShotInfo(SceneObject *shooter, int shooterId, bool hit) { OnShotInfo(shooter, shooterId, hit); }

// A character without a health part counts as alive, and so does one marked doNotDie even at zero
// health.
bool CharacterInfo::IsAlive() const { return !health || health->GetHealth() > 0 || health->doNotDie; }
bool CharacterInfo::IsCrouching() const { return animations && animations->HasAdditive(AdditiveFlag::Crouching); }
bool CharacterInfo::IsAiming() const { return animations && animations->HasAdditive(AdditiveFlag::Aiming); }
bool CharacterInfo::IsTasered() const { return animations && animations->HasAdditive(AdditiveFlag::Tasered); }
bool CharacterInfo::SameTeam() const { return team == player::Team(); }

void CharacterInfo::SetInterior(InteriorConfig *config) { interiorId = config ? config->interiorId : -1; }

InteriorConfig *CharacterInfo::GetInterior() const {
    return InInterior() ? InteriorsManager::Instance->Interior(interiorId) : nullptr;
}

void CharacterInfo::SetInVehicle(VehicleInfo *to, int seat) {
    vehicle = to;
    vehicleSeat = seat;
    // The fields are set before the event here, so listeners already see the new vehicle.
    OnCharacterVehicleChange(to, seat);
}

void CharacterInfo::RemoveVehicle() {
    // Here the event comes before the fields are cleared, so a listener can still ask which
    // vehicle and seat are being left. It is raised even if there was no vehicle, as in
    // Initialize.
    OnCharacterVehicleChange(nullptr, vehicleSeat);
    vehicle = nullptr;
    vehicleSeat = -1;
    if (weapons) weapons->ResumeWeaponChange(); // one may have waited for a free hand
}

VehicleInfo *CharacterInfo::GetVehicle() const { return vehicle.Get(); }

SceneObject *CharacterInfo::GetVehicleSeatTransform() const {
    // A seat number outside the list gives null: with four seats, 0 to 3 are valid and -1 means
    // none.
    return vehicle && vehicleSeat >= 0 && vehicleSeat < static_cast<int>(vehicle->seats.size())
               ? vehicle->seats[static_cast<std::size_t>(vehicleSeat)].Get()
               : nullptr;
}

}
