#pragma once

#include "core/game.h"

namespace game {

class VehicleInfo;
struct TargetHitInfo;

/// The online game in the game scene.
class Multiplayer : public Component {
public:
    static inline Ref<Multiplayer> Instance;

    bool isSpawned = false;
    int wantedLevel = 0;

    int PlayerWantedTime() const;
    void SetPlayerTeam(Team team);
    void ChangePlayerTeam();
    void MultiplayerUpdate();
    void AfterPlayerDeath();
    void OnSpawned();
    void OnPlayerEnterVehicle(VehicleInfo *vehicle, int seat);
    void OnPlayerExitVehicle(VehicleInfo *vehicle);
    void OnPlayerShoot(const std::vector<TargetHitInfo> &hits);
};

class MultiPlayerCharacters : public Component {
public:
    static inline Ref<MultiPlayerCharacters> Instance;
    void RespawnPlayerCharacter(Vec3 position);
    bool CharacterReady() const;
};

}
