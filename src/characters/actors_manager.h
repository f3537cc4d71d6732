#pragma once

#include "core/game.h"

namespace game {

class AICharacter;
class CharacterInfo;

/// Fills the streets with people.
class ActorsManager : public Component {
public:
    static inline Ref<ActorsManager> Instance;

    bool requestPeds = false;
    float actorsStreamDistance = 200;           // metres from the player
    std::vector<Ref<AICharacter>> staticActors; // appear when he comes near, also after they were sent away
    std::vector<Ref<AICharacter>> activeActors; // shown at present

    AICharacter *SpawnPed(int type, Vec3 position, Vec3 angles);
    void SpawnActor(AICharacter &actor, Vec3 position, Vec3 angles);
    void SetActorPosition(AICharacter &actor, Vec3 position, Vec3 angles);
    void StreamOutActor(AICharacter &actor, bool toPool);
    void DisposeActor(AICharacter &actor, bool streamOut, bool toPool);
    void AddToStatic(AICharacter &actor);
    void ForceStreamOutAllActors();
    int AlertPeds(CharacterInfo *source, Vec3 point, bool wide); // chasing cops among them

private:
    void OnCreated() override { Instance = *this; }
    void OnStart() override;
    void OnStep() override;
    void StreamInActor(AICharacter &actor);
    void CheckStaticActors();
    void CheckActorsDistance();

    float staticCheckTimer = 0, actorsCheckTimer = 0; // seconds
    std::size_t staticCursor = 0, actorsCursor = 0;
    bool streamingOutAll = false;
};

}
