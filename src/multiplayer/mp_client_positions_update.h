#pragma once

#include "core/game.h"

namespace game {

class Grenade;
class PositionsUpdateMessage;

/// Tells the server where the player is, and the vehicles and grenades that move by his hand.
class MPClientPositionsUpdate : public Component {
public:
    static inline float positionsUpdateRate = 0.06f; // seconds

    float lastSendTime = 0;
    int maxUnchangedSends = 10;
    float playerMoveSqrThreshold = 0.01f, angleThreshold = 1, vehicleMoveSqrThreshold = 0.1f;
    Vec3 sampledPosition = Zero, sentPosition = Zero;
    float sampledHeading = 0, sentHeading = 0, sentAim = 0;
    bool sentCrouching = false;
    int sentOtherAnimation = 0, unchangedTicks = 0;
    bool jumpToggle = false, teleportToggle = false; // he has jumped; he was put somewhere
    int teleportSequence = 1, sentTeleportSequence = 0;
    std::vector<Ref<Grenade>> grenadesToSync; // his own, in flight

    void ServerTeleportConfirmation();

private:
    void OnStart() override;
    void OnLateFrame() override;
    void AddPlayer(PositionsUpdateMessage &message);
    void AddVehicles(PositionsUpdateMessage &message);
    bool HasChanged(MPVehicleInfo &vehicle, int actions) const;
    bool IsDue(int unchanged) const;
    void AddObjects(PositionsUpdateMessage &message);
};

}
