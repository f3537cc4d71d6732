#pragma once

#include "core/game.h"

namespace game {

/// Owns every computer character of the single-player game: people who appear ahead of the player and vanish behind
/// him, and actors whom others place where they need them.
class ActorsManager : public Component {
public:
    static inline Ref<ActorsManager> Instance;

    using Models = std::vector<std::string>; // appearance codes, joined by ","
    using Actors = std::vector<Ref<AICharacter>>;

    // Set with the scene. The first five kinds are made at the start, the others when they are needed.
    Models civilianModels, streetCopModels, swatModels, fbiModels, securityModels, robberGangsterModels,
        robberMediumModels, robberRifleModels;
    float actorsStreamDistance = 200, pedsStreamDistance = 100; // metres
    bool requestPeds = false;                                   // people appear in the streets
    int maxPeds = 10, pedsDensity = 3;                          // at most, and within 100 m of a place
    int pedsPerCheck = 1;                                       // whose distance is looked at in a second

    Actors allActors, pedMembers;
    Actors freePeds, activePeds, freeActors, activeActors; // one is in one of these at most
    Actors staticActors;                                   // appear when the player comes near
    Actors managedActors;                                  // appear when their owner wants it
    Actors deleteQueue;
    int pedsCount = 0; // active ones

    // Actors
    AICharacter *CreateStaticActor(
        CharacterConfigType kind, const std::string &data, Vec3 position, Vec3 angles, bool spawnNow);
    AICharacter *CreateStaticActor(CharacterConfigType kind, Vec3 position, Vec3 angles, bool spawnNow);
    AICharacter *CreateManagedActor(
        CharacterConfigType kind, const std::string &data, Vec3 position, Vec3 angles, bool spawnNow);
    AICharacter *CreateManagedActor(CharacterConfigType kind, Vec3 position, Vec3 angles, bool spawnNow);
    AICharacter *SpawnActor(AICharacter &actor, Vec3 position, Vec3 angles);
    AICharacter *SpawnTempActor(CharacterConfigType kind, Vec3 position, Vec3 angles); // until he is streamed out
    AICharacter *SpawnPed(CharacterConfigType kind, Vec3 position, Vec3 angles);
    void SetActorPosition(AICharacter &actor, Vec3 position, Vec3 angles);
    void SetActorPosition(AICharacter &actor, Vec3 position);
    void StreamOutActor(AICharacter &actor, bool returnToPool);
    void AddToStatic(AICharacter &actor);
    void AddToManaged(AICharacter &actor);
    std::nullptr_t DisposeActor(AICharacter &actor, bool streamOut, bool returnToPool); // for the field that held him
    void DeleteFromMemory(AICharacter &actor);                                          // once he is back in the pool
    void ForceStreamOutAllActors();

    // Crimes and cops
    int AlertPeds(CharacterInfo *source, Vec3 point, bool wide); // how many cops chase now
    int SoftAlertCops(CharacterInfo *source);
    int LoadedPedsCount() const { return static_cast<int>(activePeds.size()); }
    int LoadedActorsCount() const { return static_cast<int>(activeActors.size()); }
    SceneObject *GetOnDutyCop(int index, int list, int &iconId) const; // list 1: people, 2: actors
    int CopsOnDuty() const;
    bool AnyAlertedCops() const;
    void SetupCopIcons();
    void ClearChasingCops();

    // Nobody appears around this point
    void SetPedsRestrictedArea(Vec3 point) { restrictedAreaCenter = point; }
    void UnrestrictPeds() { restrictedAreaCenter = Zero; }

private:
    void OnCreated() override { Instance = *this; }
    void OnStart() override { Start(FillPools()); }
    void OnStep() override;
    Routine FillPools();

    // Each looks at some, in turn
    struct Turn {
        float interval, timer = 0; // seconds
        std::size_t cursor = 0;
        bool IsDue();
    };
    void CheckDistance(Actors &actors, Turn &turn, int atOnce, float farthest);
    void CheckStaticActors();
    void DeleteNext();

    // People in the streets
    void SpawnNextPed();
    void FillStreets();
    bool FindPedSpawnPoint(Vec3 &position, Vec3 &angles);
    static constexpr float HiddenShare = 0.6f; // of the stream distance: how far unseen people matter
    bool MayLeaveEarly(const AICharacter &ped) const;
    bool FindHiddenSpawnPoint(float aside, Vec3 &position, Vec3 &angles) const;
    bool IsPedSpawnPoint(Vec3 candidate, Vec3 &position, Vec3 &angles) const;
    bool SpawnPedAt(Vec3 position, Vec3 angles);
    AICharacter *PickFreePed();
    bool HoldsBack(const AICharacter &ped);

    // Where actors come from and go to
    const Models *ModelsOf(CharacterConfigType kind) const;
    AICharacter *Create(const std::string &data, CharacterConfigType kind);
    AICharacter *GetActor(CharacterConfigType kind, const std::vector<int> *look);
    AICharacter *TakeFromPool(CharacterConfigType kind, const std::vector<int> *look, Actors &pool);
    std::size_t RandomModelIndex(std::size_t count);
    AICharacter *Place(AICharacter *actor, Vec3 position, Vec3 angles, bool spawnNow);
    void StreamInActor(AICharacter &actor);
    void ReturnToPool(AICharacter &actor);

    Vec3 restrictedAreaCenter = Zero;
    Vec3 lastSpawnAround = Zero, lastSeenAt = Zero; // where the player was
    bool streamingOutAll = false, stays = false;
    int spawnAttempts = 0, modelPickRange = 0;
    float lastAlertTime = 0, lastCopPassTime = 0, lastDeleteTime = 0;
    Turn pedsTurn{1}, actorsTurn{0.25f}, staticTurn{0.25f}, spawnTurn{1};
};

}
