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

    AICharacter* SpawnPed(int type, Vec3 position, Vec3 angles);
    void SpawnActor(AICharacter& actor, Vec3 position, Vec3 angles);
    void SetActorPosition(AICharacter& actor, Vec3 position, Vec3 angles);
    void StreamOutActor(AICharacter& actor, bool toPool);
    void DisposeActor(AICharacter& actor, bool streamOut, bool toPool);
    void AddToStatic(AICharacter& actor);
    void ForceStreamOutAllActors();
    int AlertPeds(CharacterInfo* source, Vec3 point, bool wide); // chasing cops among them

private:
    void OnCreated() override { Instance = *this; }
    void OnStart() override;
};

}
