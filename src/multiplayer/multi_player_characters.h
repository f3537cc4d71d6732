/*
 * Declares the component that owns the player's online body from creation through respawn to
 * deletion; other code reaches it through Instance, and playerCharacter is empty while there is no
 * body.
 */
#pragma once

#include "core/game.h"

namespace game {

class Player3RDCharacter;

/// The player's own body in an online game.
class MultiPlayerCharacters : public Component {
public:
    static inline Ref<MultiPlayerCharacters> Instance;

    Ref<Player3RDCharacter> playerCharacter;

    void CreatePlayerCharacter();
    void DeletePlayerCharacter();
    void RespawnPlayerCharacter(Vec3 position);
    bool CharacterReady() const;
    void TakeControl();

private:
    void OnCreated() override;
    void OnStart() override;
    void PlayerEnteredVehicle(VehicleInfo *vehicle, int seat);
    void PlayerExitedVehicle(VehicleInfo *vehicle);
};

}
