#include "multiplayer/mp_characters_streamer.h"

namespace game {

Team MPCharacterIdentity::team() const {
    Unbuilt("MPCharacterIdentity::team");
    return Team::Robbers;
}

void MPCharacterIdentity::Initialize() { Unbuilt("MPCharacterIdentity::Initialize"); }

void MPCharacterIdentity::SetWeapon(int) { Unbuilt("MPCharacterIdentity::SetWeapon"); }

void MPCharacterIdentity::DisableMPCharacterCollider() { Unbuilt("MPCharacterIdentity::DisableMPCharacterCollider"); }

void MPCharacterIdentity::OnSetUp() {}

void MPCharacterIdentity::OnCreated() {}

void MPCharacterIdentity::OnStart() {}

void MPCharacterIdentity::OnVehicleChanged(VehicleInfo *, int) { Unbuilt("MPCharacterIdentity::OnVehicleChanged"); }

void MPCharacterCollider::Move(Vec3, float) { Unbuilt("MPCharacterCollider::Move"); }

void MPCharacterCollider::Teleport(Vec3) { Unbuilt("MPCharacterCollider::Teleport"); }

void MPCharacterCollider::Disable(bool) { Unbuilt("MPCharacterCollider::Disable"); }

void MPCharacterCollider::MakeKinematic(bool) { Unbuilt("MPCharacterCollider::MakeKinematic"); }

bool MPCharacterCollider::IsGhost() const {
    Unbuilt("MPCharacterCollider::IsGhost");
    return false;
}

void MPCharacterCollider::OnPlayerEnterCharCollider() { Unbuilt("MPCharacterCollider::OnPlayerEnterCharCollider"); }

void MPCharacterCollider::OnPlayerExitCharCollider() { Unbuilt("MPCharacterCollider::OnPlayerExitCharCollider"); }

void MPCharacterCollider::OnSetUp() {}

void MPCharactersStreamer::SyncCharactersWithPlayersList(bool) {
    Unbuilt("MPCharactersStreamer::SyncCharactersWithPlayersList");
}

void MPCharactersStreamer::UpdateCharactersWithPlayerInfo() {
    Unbuilt("MPCharactersStreamer::UpdateCharactersWithPlayerInfo");
}

void MPCharactersStreamer::DeleteCharacter(MPCharacterIdentity &) { Unbuilt("MPCharactersStreamer::DeleteCharacter"); }

void MPCharactersStreamer::SyncCharacterWithVehicle(MPCharacterIdentity *) {
    Unbuilt("MPCharactersStreamer::SyncCharacterWithVehicle");
}

void MPCharactersStreamer::OnPlayerEnterCharCollider(SceneObject &) {
    Unbuilt("MPCharactersStreamer::OnPlayerEnterCharCollider");
}

void MPCharactersStreamer::OnPlayerExitCharCollider(SceneObject &) {
    Unbuilt("MPCharactersStreamer::OnPlayerExitCharCollider");
}

void MPCharactersStreamer::DisableMpCharacterColliders() {
    Unbuilt("MPCharactersStreamer::DisableMpCharacterColliders");
}

bool MPCharactersStreamer::IsSeatedInVehicle(const CharacterInfo &) const {
    Unbuilt("MPCharactersStreamer::IsSeatedInVehicle");
    return false;
}

void MPCharactersStreamer::ReviveLoadingComplete() { Unbuilt("MPCharactersStreamer::ReviveLoadingComplete"); }

void MPCharactersStreamer::OnReviveStatusChanged(int, float) { Unbuilt("MPCharactersStreamer::OnReviveStatusChanged"); }

void MPCharactersStreamer::ClearReviveInfo() { Unbuilt("MPCharactersStreamer::ClearReviveInfo"); }

bool MPCharactersStreamer::CanRevive() const {
    Unbuilt("MPCharactersStreamer::CanRevive");
    return false;
}

void MPCharactersStreamer::OnCreated() {}

void MPCharactersStreamer::OnStart() {}

void MPCharactersStreamer::OnStep() {}

void MPCharactersStreamer::OnLateFrame() {}

}
