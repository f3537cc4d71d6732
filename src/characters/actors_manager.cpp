#include "characters/actors_manager.h"

#include "characters/ai_character.h"
#include "characters/singleplayer.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/player_position.h"

namespace game {

namespace {

constexpr float CheckInterval = 0.25f; // seconds
constexpr int CheckedAtOnce = 2;

}

void ActorsManager::OnStart() {
    if (Singleplayer::Instance) ++Singleplayer::Instance->readyToSetupPlayer;
}

AICharacter *ActorsManager::SpawnPed(CharacterConfigType, Vec3, Vec3) {
    Unbuilt("ActorsManager::SpawnPed");
    return nullptr;
}

AICharacter *ActorsManager::CreateStaticActor(CharacterConfigType, const std::string &, Vec3, Vec3, bool) {
    Unbuilt("ActorsManager::CreateStaticActor");
    return nullptr;
}

AICharacter *ActorsManager::CreateStaticActor(CharacterConfigType, Vec3, Vec3, bool) {
    Unbuilt("ActorsManager::CreateStaticActor");
    return nullptr;
}

AICharacter *ActorsManager::CreateManagedActor(CharacterConfigType, const std::string &, Vec3, Vec3, bool) {
    Unbuilt("ActorsManager::CreateManagedActor");
    return nullptr;
}

AICharacter *ActorsManager::CreateManagedActor(CharacterConfigType, Vec3, Vec3, bool) {
    Unbuilt("ActorsManager::CreateManagedActor");
    return nullptr;
}

AICharacter *ActorsManager::SpawnTempActor(CharacterConfigType, Vec3, Vec3) {
    Unbuilt("ActorsManager::SpawnTempActor");
    return nullptr;
}

// Coming and going

void ActorsManager::StreamInActor(AICharacter &actor) {
    activeActors.emplace_back(actor);
    actor.Object().SetActive(true);
    if (actor.characterInfo) actor.characterInfo->CharacterStreamedIn();
}

AICharacter *ActorsManager::SpawnActor(AICharacter &actor, Vec3 position, Vec3 angles) {
    SetActorPosition(actor, position, angles);
    std::erase(activeActors, Ref(actor));
    StreamInActor(actor);
    return &actor;
}

void ActorsManager::SetActorPosition(AICharacter &actor, Vec3 position, Vec3 angles) {
    actor.Object().SetPose(position, FromAngles(angles));
}

void ActorsManager::SetActorPosition(AICharacter &actor, Vec3 position) { actor.Object().SetPosition(position); }

void ActorsManager::StreamOutActor(AICharacter &actor, bool) {
    if (!streamingOutAll) std::erase(activeActors, Ref(actor));
    actor.Object().SetActive(false);
    if (actor.characterInfo) actor.characterInfo->CharacterStreamedOut();
}

std::nullptr_t ActorsManager::DisposeActor(AICharacter &actor, bool streamOut, bool toPool) {
    std::erase(staticActors, Ref(actor));
    if (streamOut) StreamOutActor(actor, toPool);
    return nullptr;
}

void ActorsManager::AddToStatic(AICharacter &actor) { staticActors.emplace_back(actor); }
void ActorsManager::AddToManaged(AICharacter &actor) { managedActors.emplace_back(actor); }

void ActorsManager::DeleteFromMemory(AICharacter &) { Unbuilt("ActorsManager::DeleteFromMemory"); }

void ActorsManager::ForceStreamOutAllActors() {
    streamingOutAll = true;
    for (const Ref<AICharacter> &actor : std::vector(activeActors))
        if (actor) StreamOutActor(*actor, true);
    streamingOutAll = false;
    activeActors.clear();
}

void ActorsManager::OnStep() {
    std::erase(staticActors, nullptr);
    std::erase(activeActors, nullptr);
    if (!PlayerPosition::Instance) return;
    staticCheckTimer += Time::Step;
    actorsCheckTimer += Time::Step;
    CheckActorsDistance();
    CheckStaticActors();
}

// Two in a quarter of a second, in turn; sooner again while there is something to do.

void ActorsManager::CheckActorsDistance() {
    if (actorsCheckTimer <= CheckInterval) return;
    actorsCheckTimer = 0;
    for (int looked = 0; looked < CheckedAtOnce && !activeActors.empty(); ++looked) {
        AICharacter &actor = *activeActors[actorsCursor++ % activeActors.size()];
        const float far = SquaredDistance(actor.Position(), PlayerPosition::Instance->position());
        if (actor.characterInfo->animations) actor.characterInfo->animations->SkinnedMeshQuality(far);
        if (far <= actorsStreamDistance * actorsStreamDistance) continue;
        StreamOutActor(actor, true);
        actorsCheckTimer = CheckInterval / 2;
    }
}

void ActorsManager::CheckStaticActors() {
    if (staticCheckTimer <= CheckInterval) return;
    staticCheckTimer = 0;
    for (int looked = 0; looked < CheckedAtOnce && !staticActors.empty(); ++looked) {
        AICharacter &actor = *staticActors[staticCursor++ % staticActors.size()];
        if (actor.Object().IsActive() || actor.characterInfo->InVehicle()) continue;
        if (SquaredDistance(actor.Position(), PlayerPosition::Instance->position()) >=
            actorsStreamDistance * actorsStreamDistance)
            continue;
        StreamInActor(actor);
        staticCheckTimer = CheckInterval / 2;
    }
}

int ActorsManager::AlertPeds(CharacterInfo *, Vec3, bool) {
    Unbuilt("ActorsManager::AlertPeds");
    return 0;
}

int ActorsManager::SoftAlertCops(CharacterInfo *) {
    Unbuilt("ActorsManager::SoftAlertCops");
    return 0;
}

SceneObject *ActorsManager::GetOnDutyCop(int, int, int &iconId) const {
    Unbuilt("ActorsManager::GetOnDutyCop");
    iconId = -1;
    return nullptr;
}

int ActorsManager::CopsOnDuty() const {
    Unbuilt("ActorsManager::CopsOnDuty");
    return 0;
}

bool ActorsManager::AnyAlertedCops() const {
    Unbuilt("ActorsManager::AnyAlertedCops");
    return false;
}

void ActorsManager::SetupCopIcons() { Unbuilt("ActorsManager::SetupCopIcons"); }

void ActorsManager::ClearChasingCops() { Unbuilt("ActorsManager::ClearChasingCops"); }

}
