#include "multiplayer/multiplayer.h"

namespace game {

void Multiplayer::OnCreated() { Instance = this; }

void Multiplayer::SetPlayerTeam(Team) { Unbuilt("Multiplayer::SetPlayerTeam"); }
void Multiplayer::ChangePlayerTeam() { Unbuilt("Multiplayer::ChangePlayerTeam"); }
void Multiplayer::MultiplayerUpdate() { Unbuilt("Multiplayer::MultiplayerUpdate"); }
void Multiplayer::AfterPlayerDeath() { Unbuilt("Multiplayer::AfterPlayerDeath"); }
void Multiplayer::OnSpawned() { Unbuilt("Multiplayer::OnSpawned"); }
void Multiplayer::OnPlayerEnterVehicle(VehicleInfo *, int) { Unbuilt("Multiplayer::OnPlayerEnterVehicle"); }
void Multiplayer::OnPlayerExitVehicle(VehicleInfo *) { Unbuilt("Multiplayer::OnPlayerExitVehicle"); }
void Multiplayer::OnPlayerShoot(const std::vector<TargetHitInfo> &) { Unbuilt("Multiplayer::OnPlayerShoot"); }
void Multiplayer::OnTakeDamage(CharacterInfo *, int, int) { Unbuilt("Multiplayer::OnTakeDamage"); }
void Multiplayer::OnTakeDamage(int, int, Vec3) { Unbuilt("Multiplayer::OnTakeDamage"); }
void Multiplayer::OnHPUpdate(int, int) { Unbuilt("Multiplayer::OnHPUpdate"); }
void Multiplayer::ApplyStunGrenadeDamage(Vec3) { Unbuilt("Multiplayer::ApplyStunGrenadeDamage"); }
void Multiplayer::SetWantedTime(int) { Unbuilt("Multiplayer::SetWantedTime"); }

int Multiplayer::CreateHighRiskArea(Vec3, float) {
    Unbuilt("Multiplayer::CreateHighRiskArea");
    return -1;
}
bool Multiplayer::InHighRiskArea(int) const { return false; }
bool Multiplayer::InOtherArea(int, int) const { return false; }
bool Multiplayer::CanDamagePlayer(int) {
    Unbuilt("Multiplayer::CanDamagePlayer");
    return false;
}
bool Multiplayer::CanHandcuffPlayer(int) {
    Unbuilt("Multiplayer::CanHandcuffPlayer");
    return false;
}

void MultiPlayerCharacters::RespawnPlayerCharacter(Vec3) { Unbuilt("MultiPlayerCharacters::RespawnPlayerCharacter"); }

bool MultiPlayerCharacters::CharacterReady() const {
    Unbuilt("MultiPlayerCharacters::CharacterReady");
    return true;
}

}
