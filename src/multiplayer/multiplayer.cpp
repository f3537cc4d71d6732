#include "multiplayer/multiplayer.h"

namespace game {

int Multiplayer::PlayerWantedTime() const {
    Unbuilt("Multiplayer::PlayerWantedTime");
    return 0;
}

void Multiplayer::SetPlayerTeam(Team) { Unbuilt("Multiplayer::SetPlayerTeam"); }

void Multiplayer::ChangePlayerTeam() { Unbuilt("Multiplayer::ChangePlayerTeam"); }

void Multiplayer::MultiplayerUpdate() { Unbuilt("Multiplayer::MultiplayerUpdate"); }

void Multiplayer::AfterPlayerDeath() { Unbuilt("Multiplayer::AfterPlayerDeath"); }

void Multiplayer::OnSpawned() { Unbuilt("Multiplayer::OnSpawned"); }

void Multiplayer::OnPlayerEnterVehicle(VehicleInfo *, int) { Unbuilt("Multiplayer::OnPlayerEnterVehicle"); }

void Multiplayer::OnPlayerExitVehicle(VehicleInfo *) { Unbuilt("Multiplayer::OnPlayerExitVehicle"); }

void Multiplayer::OnPlayerShoot(const std::vector<TargetHitInfo> &) { Unbuilt("Multiplayer::OnPlayerShoot"); }

void MultiPlayerCharacters::RespawnPlayerCharacter(Vec3) { Unbuilt("MultiPlayerCharacters::RespawnPlayerCharacter"); }

bool MultiPlayerCharacters::CharacterReady() const {
    Unbuilt("MultiPlayerCharacters::CharacterReady");
    return true;
}

}
