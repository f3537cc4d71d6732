#pragma once

#include "core/game.h"
#include "multiplayer/sphere_zone.h"

namespace game {

struct TargetHitInfo;

/// What the player at this device may do online, and what happens to him. The server judges; this decides what is
/// reported and shown.
class Multiplayer : public Component {
public:
    struct OtherAreas {
        Ref<BoxCollider> policeStation1, policeStation2;
    };
    static inline Ref<Multiplayer> Instance;

    Ref<WeapsManager> weapsManager;
    bool isSpawned = false;
    Ref<VehicleInfo> inVehicle;
    int wantedTimeLeft = 0; // seconds
    float lastWantedTick = 0;
    std::vector<std::shared_ptr<SphereZone>> highRiskAreas;
    float lastAreaCheck = 0;
    OtherAreas otherAreas; // set with the scene
    float waitingTaserKillTime = 0;
    int waitingTaserKillId = 0;

    // The game manager tells
    void MultiplayerUpdate();
    void ChangePlayerTeam();
    void SetPlayerTeam(Team team);
    void OnSpawned();
    void AfterPlayerDeath();
    void OnPlayerEnterVehicle(VehicleInfo *vehicle, int seat);
    void OnPlayerExitVehicle(VehicleInfo *vehicle);
    void OnPlayerShoot(const std::vector<TargetHitInfo> &hits);

    // The server tells
    void OnTakeDamage(CharacterInfo *attacker, int health, int armour);
    void OnTakeDamage(int health, int armour, Vec3 force);
    void OnHPUpdate(int health, int armour);
    void ApplyStunGrenadeDamage(Vec3 position);
    void SetWantedTime(int seconds);

    // Areas; player 0 is the one at this device
    int CreateHighRiskArea(Vec3 center, float radius);
    bool InHighRiskArea(int playerNumber) const;
    bool InOtherArea(int playerNumber, int area) const; // police station 0 or 1
    bool CanDamagePlayer(int playerNumber);
    bool CanHandcuffPlayer(int playerNumber);
    int PlayerWantedTime() const { return wantedTimeLeft; }

private:
    void OnCreated() override;
    void OnStart() override;
    static void OpenLobby();
    bool CountsDown() const;
    void ShowAreas();
    Vec3 PositionOf(int playerNumber) const;
    int TargetOf(SceneObject &hit, Vec3 point);
    bool CanShootIntoVehicle(const VehicleInfo &vehicle) const;
    int FindVehicleHitPlayer(const VehicleInfo &vehicle, Vec3 point) const;
};

}
