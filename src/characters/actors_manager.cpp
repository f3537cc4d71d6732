#include "characters/actors_manager.h"

#include "characters/ai_character.h"
#include "characters/singleplayer.h"
#include "player/character_info.h"

namespace game {

void ActorsManager::OnStart()
{
    if (Singleplayer::Instance) ++Singleplayer::Instance->readyToSetupPlayer;
}

AICharacter* ActorsManager::SpawnPed(int, Vec3, Vec3)
{
    Unbuilt("ActorsManager::SpawnPed");
    return nullptr;
}

void ActorsManager::SpawnActor(AICharacter& actor, Vec3 position, Vec3 angles)
{
    SetActorPosition(actor, position, angles);
    if (actor.Object().IsActive()) return;
    actor.Object().SetActive(true);
    if (actor.characterInfo) actor.characterInfo->CharacterStreamedIn();
}

void ActorsManager::SetActorPosition(AICharacter& actor, Vec3 position, Vec3 angles) { actor.Object().SetPose(position, FromAngles(angles)); }

void ActorsManager::StreamOutActor(AICharacter& actor, bool)
{
    if (!actor.Object().IsActive()) return;
    actor.Object().SetActive(false);
    if (actor.characterInfo) actor.characterInfo->CharacterStreamedOut();
}

void ActorsManager::DisposeActor(AICharacter& actor, bool streamOut, bool toPool)
{
    if (streamOut) StreamOutActor(actor, toPool);
}

void ActorsManager::AddToStatic(AICharacter&)
{
    Unbuilt("ActorsManager::AddToStatic");
}

void ActorsManager::ForceStreamOutAllActors()
{
    Unbuilt("ActorsManager::ForceStreamOutAllActors");
}

int ActorsManager::AlertPeds(CharacterInfo*, Vec3, bool)
{
    Unbuilt("ActorsManager::AlertPeds");
    return 0;
}

}
