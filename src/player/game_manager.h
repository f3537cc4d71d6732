#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;
class FP_Button;
class InteriorConfig;
class ServerInfo;
class PlayerController;
class PlayerObjective;
class PlayerPosition;
class VehicleInfo;
struct TargetHitInfo;

/// The local player's life in the game scene: team, spawning, hazards, death, respawn, revive, teleport, objectives,
/// money. Also the rules on who may harm or handcuff whom.
class GameManager : public Component {
public:
    static inline Ref<GameManager> Instance;

    bool playerReady() const { return ready; } // from the end of a spawn until the next begins

    Team playerTeam = Team::Robbers;
    std::vector<Ref<SceneObject>> robberSpawns, copSpawns;   // the first two cop ones belong to the two police stations
    Vec3 nextSpawnPosition = Zero, nextSpawnRotation = Zero; // used once; zero: none
    Event<VehicleInfo *, int> OnPlayerEnterVehicleEvent;     // vehicle, seat
    Event<VehicleInfo *> OnPlayerExitVehicleEvent;
    std::vector<Ref<Label>> moneyText; // the first is the main one
    float currentMoney = 0;            // shown at present
    RoutineHandle moneyRoutine;
    Ref<PlayerController> playerController;
    Ref<SceneObject> Player;
    Ref<game::PlayerPosition> playerPosition;
    Ref<CharacterInfo> playerCharacterInfo;
    Ref<PlayerObjective> playerObjective;
    float lastHazardCheckTime = 0, lastInteriorChangeTime = 0;
    Ref<SceneObject> waitForInteriorExit; // told "OnPlayerExitInterior"
    Vec3 lastTeleportPosition = Zero, lastTeleportRotation = Zero;
    bool lastTeleportKeepVehicle = false;
    std::vector<Ref<FP_Button>> uiFPButtons; // touch buttons to be updated each frame
    int buttonIndex = 0, buttonCount = 0;
    Ref<SceneObject> respawnListener; // told "OnPlayerRespawned" once
    Ref<Light> specularityLight;
    int spawnCount = 0, robberSpawnCursor = 0, copSpawnCursor = 0;
    bool skipRespawnAdvert = false;
    std::uint32_t explosionTargetMask = 0, explosionBlockMask = 0;

    // Team and spawning
    void SetupPlayer();
    void SetPlayerTeam(Team team);
    void ChangePlayerTeam();
    void RespawnNow();
    void RevivePlayer();
    void RespawnForHeist(int step);
    Vec3 GetNextPlayerSpawn() const;
    void SetNextSpawn(Vec3 position, Vec3 rotation);
    void WaitForPlayerRespawn(SceneObject *object); // none: nobody waits any more

    // Health, death and shots
    void SetPlayerHealth(float health, float armour); // armour -1 leaves it
    void SetPlayerArmour(float armour);
    void OnPlayerDeath();
    void OnPlayerShoot(const std::vector<TargetHitInfo> &hits);
    void OnPlayerKill();
    bool IsPlayerWanted() const;

    // Vehicles, teleports, interiors
    void OnPlayerEnterVehicle(VehicleInfo *vehicle, bool stolen, int seat);
    void OnPlayerExitVehicle(VehicleInfo *vehicle);
    void TeleportPlayer(Vec3 position, bool keepVehicle);
    void TeleportPlayer(Vec3 position, Vec3 rotation, bool keepVehicle);
    void RedoTeleportPlayer();
    void OnPlayerEnterInterior(InteriorConfig *config);
    void OnPlayerExitInterior(InteriorConfig *config);
    void OnPlayerEnterHouseInterior(int id);
    void OnPlayerExitHouseInterior(int id);
    bool PlayerInInterior() const;
    int PlayerInHouseInterior() const;
    static bool IsHouseInterior(int id);

    // Objectives and money
    void SetObjective(SceneObject *target, Vec3 position, float radius, Color colour, bool hideMarker);
    void StopObjective();
    void UpdatePlayerMoney(bool immediate = false, int amount = 0);
    void SyncWithServerSettings(const ServerInfo &serverInfo);

    // Who may harm or handcuff whom, and how explosions strike
    bool CanDamageCharacter(CharacterInfo *target);
    bool CanHandcuffCharacter(CharacterInfo *target);
    std::vector<TargetHitInfo> GetExplosionHits(Vec3 centre, float radius); // entries may be empty
    Vec3 CalculateDamageForce(CharacterInfo *shooter);
    Vec3 CalculateExplosionForce(Vec3 centre, CharacterInfo *target);
    static bool IsPositionOnNavMesh(Vec3 position, int areaMask);

    // Adverts
    void OnCopHeistTimeoutAds();

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;

    void CheckHazards();
    void UpdateButtons();
    void SpawnPlayer(bool autoStart);
    void PlaceAtSpawn();
    Routine Spawn(bool autoStart);
    Routine Death();
    Routine CountMoney();
    void UpdatePlayerMoneyTo(float amount);
    bool TryNextGround(std::vector<Vec3> &tried);
    void ShowGameScreen();
    void HideGameScreen();

    void UpdateInterstitials();
    void ShowRespawnAdvert();

    bool ready = false;
    RoutineHandle spawnRoutine, deathRoutine;
};

}
