#include "multiplayer/mp_client.h"

#include "engine/settings.h"
#include "menu/hold_to_load.h"

namespace game {

void MPClient::OnCreated() {
    if (Instance) return;
    Instance = this;
    db_Address = Settings::GetText("webService");
    if (!db_Address.empty() && db_Address.back() != '/') db_Address += '/'; // names of scripts follow
}

int MPClient::PlayerNumberOf(CharacterInfo &) const {
    Unbuilt("MPClient::PlayerNumberOf");
    return 0;
}

void MPClient::DisconnectFromServer(int) { Unbuilt("MPClient::DisconnectFromServer"); }

int MPClient::currentMsTimestamp() const {
    Unbuilt("MPClient::currentMsTimestamp");
    return 0;
}

void MPClient::SendWeaponsData(const std::vector<int> &) { Unbuilt("MPClient::SendWeaponsData"); }

void MPClient::SendClientMessage(int, int, int) { Unbuilt("MPClient::SendClientMessage"); }

void MPClient::SendHouseInteriorChange(int, bool) { Unbuilt("MPClient::SendHouseInteriorChange"); }
void MPClient::SendHouseLootStealCommand(int, int) { Unbuilt("MPClient::SendHouseLootStealCommand"); }
void MPClient::SendHouseSafeCollectCommand(int, int) { Unbuilt("MPClient::SendHouseSafeCollectCommand"); }
void MPClient::RequestHouseHeistUpdate(int) { Unbuilt("MPClient::RequestHouseHeistUpdate"); }

bool MPClient::ShouldWaitForRevive() {
    Unbuilt("MPClient::ShouldWaitForRevive");
    return false;
}

void MPClient::SendDoorCommand(int, int) { Unbuilt("MPClient::SendDoorCommand"); }

void MPClient::SendInteractableCommand(int, int) { Unbuilt("MPClient::SendInteractableCommand"); }

void MPClient::SendWeaponChange(int) { Unbuilt("MPClient::SendWeaponChange"); }

void MPClient::SendWeaponReload(int, bool) { Unbuilt("MPClient::SendWeaponReload"); }

void MPClient::SendShootingInfo(bool, const std::vector<std::uint8_t> &, const std::vector<Vec3> &, bool) {
    Unbuilt("MPClient::SendShootingInfo");
}

void MPClient::SendGrenadeThrowInfo(Grenade &) { Unbuilt("MPClient::SendGrenadeThrowInfo"); }

void MPClient::StopSyncingGrenade(Grenade &) { Unbuilt("MPClient::StopSyncingGrenade"); }

void MPClient::SendGrenadeConfirmation(Grenade *, int, int) { Unbuilt("MPClient::SendGrenadeConfirmation"); }

void MPClient::SendUncuffCommand(int) { Unbuilt("MPClient::SendUncuffCommand"); }

bool MPClient::SendWeaponShopCommand(int, int, SceneObject &) {
    Unbuilt("MPClient::SendWeaponShopCommand");
    return false;
}

void MPClient::SendFiretruckCannonUpdate(float, float, bool) { Unbuilt("MPClient::SendFiretruckCannonUpdate"); }

void MPClient::SendVehicleSirenChange(int, int) { Unbuilt("MPClient::SendVehicleSirenChange"); }

void MPClient::SetCurrentHoldToLoadScript(HoldToLoad *control) { currentHold = control; }

void MPClient::SendOtherLoadingStartRequest(int) { Unbuilt("MPClient::SendOtherLoadingStartRequest"); }

void MPClient::SendOtherLoadingStopRequest(int) { Unbuilt("MPClient::SendOtherLoadingStopRequest"); }

void MPClient::ReviveLoadingComplete() { Unbuilt("MPClient::ReviveLoadingComplete"); }

}
