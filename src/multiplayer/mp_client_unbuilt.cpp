/*
 * Gives methods of MPClient bodies that do none of the work their names speak of: all but three
 * just pass their own qualified name to Unbuilt. No body reads its parameters there, so these are
 * left unnamed, and methods with a result return a fixed zero or false. None calls another method
 * of the class, so a call ends where it began. Only SetCurrentHoldToLoadScript changes the client,
 * while OnFrame and OnDestroyed are empty.
 */
#include "multiplayer/mp_client.h"

#include "menu/hold_to_load.h"
#include "multiplayer/mp_players_list.h"

namespace game {

// The name is a plain string that the compiler can't check against the method, so a rename has to
// change both. The parameter types still have to match the declaration, or this would define no
// member of the class.
void MPClient::ConnectToServer(const std::string &, int, int, int, const TransportNumbers &) {
    Unbuilt("MPClient::ConnectToServer");
}

// The number is ignored, so each way of disconnecting looks the same here.
void MPClient::DisconnectFromServer(int) { Unbuilt("MPClient::DisconnectFromServer"); }

// Releases and resets nothing, so a second call behaves just like the first.
void MPClient::Shutdown() { Unbuilt("MPClient::Shutdown"); }

// The span is only a view of the caller's bytes. It is neither read nor kept, so the buffer may go
// as soon as this returns.
void MPClient::SendBytes(std::span<const std::uint8_t>, int) { Unbuilt("MPClient::SendBytes"); }

// The message is not serialized and SendBytes is not reached, so the name reported is that of
// Send, without a word on which message it was.
void MPClient::Send(const NetMsg &, int) { Unbuilt("MPClient::Send"); }

// The bytes are not parsed, so none of the handlers further down is reached from here.
void MPClient::HandleMessage(std::span<const std::uint8_t>) { Unbuilt("MPClient::HandleMessage"); }

// Stores no number and builds no record, whether it is given -1 or a real player number.
void MPClient::UpdateMyPlayerInfo(int) { Unbuilt("MPClient::UpdateMyPlayerInfo"); }

void MPClient::OnCharacterStreamedIn(int) { Unbuilt("MPClient::OnCharacterStreamedIn"); }

void MPClient::OnCharacterStreamedOut(int) { Unbuilt("MPClient::OnCharacterStreamedOut"); }

int MPClient::CopsOnline() const {
    Unbuilt("MPClient::CopsOnline");
    // Needed even after the call above: if Unbuilt returns, running off the end of a function with
    // a result is undefined behaviour. The caller then reads that no cops are online.
    return 0;
}

int MPClient::RobbersOnline() const {
    Unbuilt("MPClient::RobbersOnline");
    // The same fixed 0 as for the cops, so a caller comparing the two counts finds them equal.
    return 0;
}

bool MPClient::TeamsBalanced() const {
    Unbuilt("MPClient::TeamsBalanced");
    // A fixed answer, not worked out from the two counts: they are both 0 and this is still false.
    return false;
}

int MPClient::TeamAvailableToJoin(int, bool) const {
    Unbuilt("MPClient::TeamAvailableToJoin");
    // The same 0 comes back for each team asked about and for either flag.
    return 0;
}

// The overload for a whole list. It gives no result, so the caller can't learn from it whether any
// health changed.
void MPClient::HPUpdate(int, const std::vector<PlayerHealthEntry> &, int, float, Vec3) {
    Unbuilt("MPClient::HPUpdate");
}

// The overload for a single entry, which differs in its second parameter and its result. Both
// report the same name, so the report alone doesn't tell which of them was called.
bool MPClient::HPUpdate(int, const PlayerHealthEntry &, int, float, Vec3) {
    Unbuilt("MPClient::HPUpdate");
    return false;
}

bool MPClient::ShouldWaitForRevive() {
    Unbuilt("MPClient::ShouldWaitForRevive");
    // A caller that waits only while this is true goes on at once.
    return false;
}

// No revive state is touched, here or in the two methods that follow.
void MPClient::ClearPlayersReviveInfo() { Unbuilt("MPClient::ClearPlayersReviveInfo"); }

void MPClient::ReviveLoadingComplete() { Unbuilt("MPClient::ReviveLoadingComplete"); }

void MPClient::OnPlayerRevived(int) { Unbuilt("MPClient::OnPlayerRevived"); }

void MPClient::OnVehicleStreamedIn(int) { Unbuilt("MPClient::OnVehicleStreamedIn"); }

void MPClient::OnVehicleStreamedOut(int) { Unbuilt("MPClient::OnVehicleStreamedOut"); }

void MPClient::ApplySirenStatus(int, int) { Unbuilt("MPClient::ApplySirenStatus"); }

// Builds no command and does not go through Send, so only this name is reported.
void MPClient::SendClientMessage(int, int, int) { Unbuilt("MPClient::SendClientMessage"); }

void MPClient::SendChatMessage(const std::string &, int) { Unbuilt("MPClient::SendChatMessage"); }

void MPClient::SendPrivateMessage(int, const std::string &) { Unbuilt("MPClient::SendPrivateMessage"); }

void MPClient::SendPlayerReport(int, const std::string &, const std::string &, bool) {
    Unbuilt("MPClient::SendPlayerReport");
}

// Leaves the player's relation as it was, so repeating the request reaches Unbuilt each time
// instead of being stopped by an earlier mark.
void MPClient::SendFriendRequest(int) { Unbuilt("MPClient::SendFriendRequest"); }

void MPClient::SendFriendRequestResponse(int, bool) { Unbuilt("MPClient::SendFriendRequestResponse"); }

void MPClient::SendBlockRequest(int, int) { Unbuilt("MPClient::SendBlockRequest"); }

void MPClient::SendDoorCommand(int, int) { Unbuilt("MPClient::SendDoorCommand"); }

void MPClient::SendInteractableCommand(int, int) { Unbuilt("MPClient::SendInteractableCommand"); }

// The id is not collected and no waiting time is started, so nothing is left over to be asked
// later.
void MPClient::RequestMPObjectStatus(int) { Unbuilt("MPClient::RequestMPObjectStatus"); }

void MPClient::SendHouseInteriorChange(int, bool) { Unbuilt("MPClient::SendHouseInteriorChange"); }

void MPClient::SendHouseLootStealCommand(int, int) { Unbuilt("MPClient::SendHouseLootStealCommand"); }

void MPClient::SendHouseSafeCollectCommand(int, int) { Unbuilt("MPClient::SendHouseSafeCollectCommand"); }

void MPClient::RequestHouseHeistUpdate(int) { Unbuilt("MPClient::RequestHouseHeistUpdate"); }

void MPClient::SendPropertyOffer(int, int, int) { Unbuilt("MPClient::SendPropertyOffer"); }

void MPClient::SendFireworksBuyCommand(int) { Unbuilt("MPClient::SendFireworksBuyCommand"); }

void MPClient::SendFireworksUpdateRequest(int) { Unbuilt("MPClient::SendFireworksUpdateRequest"); }

void MPClient::SendCandySpawnRequest() { Unbuilt("MPClient::SendCandySpawnRequest"); }

void MPClient::SendCandyPickupRequest(int) { Unbuilt("MPClient::SendCandyPickupRequest"); }

void MPClient::SendOtherLoadingStartRequest(int) { Unbuilt("MPClient::SendOtherLoadingStartRequest"); }

void MPClient::SendOtherLoadingStopRequest(int) { Unbuilt("MPClient::SendOtherLoadingStopRequest"); }

bool MPClient::SendWeaponShopCommand(int, int, SceneObject &) {
    Unbuilt("MPClient::SendWeaponShopCommand");
    // Tells the caller that the question was not asked. The receiver is neither kept nor notified,
    // so it must not wait for a response.
    return false;
}

bool MPClient::SendRewardsClaim(int, SceneObject &) {
    Unbuilt("MPClient::SendRewardsClaim");
    // As with the shop, false means that no answer will follow for this receiver.
    return false;
}

void MPClient::SendWeaponsData(const std::vector<int> &) { Unbuilt("MPClient::SendWeaponsData"); }

void MPClient::SendWeaponChange(int) { Unbuilt("MPClient::SendWeaponChange"); }

void MPClient::SendWeaponReload(int, bool) { Unbuilt("MPClient::SendWeaponReload"); }

// Neither list is read, so their lengths need not agree here.
void MPClient::SendShootingInfo(bool, const std::vector<std::uint8_t> &, const std::vector<Vec3> &, bool) {
    Unbuilt("MPClient::SendShootingInfo");
}

// The grenade comes by a reference that could change it, but it gets no number and joins no list.
void MPClient::SendGrenadeThrowInfo(Grenade &) { Unbuilt("MPClient::SendGrenadeThrowInfo"); }

void MPClient::StopSyncingGrenade(Grenade &) { Unbuilt("MPClient::StopSyncingGrenade"); }

// The only grenade method here that takes a pointer. It is not followed, so null does no harm in
// this body.
void MPClient::SendGrenadeConfirmation(Grenade *, int, int) { Unbuilt("MPClient::SendGrenadeConfirmation"); }

void MPClient::SendPlayerTakeDamage() { Unbuilt("MPClient::SendPlayerTakeDamage"); }

void MPClient::SendUncuffCommand(int) { Unbuilt("MPClient::SendUncuffCommand"); }

void MPClient::SendPositionsUpdate() { Unbuilt("MPClient::SendPositionsUpdate"); }

void MPClient::OnPlayerEnterVehicle(VehicleInfo &, int) { Unbuilt("MPClient::OnPlayerEnterVehicle"); }

void MPClient::OnPlayerExitVehicle(VehicleInfo &) { Unbuilt("MPClient::OnPlayerExitVehicle"); }

void MPClient::SendVehicleSirenChange(int, int) { Unbuilt("MPClient::SendVehicleSirenChange"); }

void MPClient::SendFiretruckCannonUpdate(float, float, bool) { Unbuilt("MPClient::SendFiretruckCannonUpdate"); }

void MPClient::SendClanInvitation(int) { Unbuilt("MPClient::SendClanInvitation"); }

void MPClient::SendClanInviteResponse(int, bool) { Unbuilt("MPClient::SendClanInviteResponse"); }

// Marks no clan action as begun, so a promotion, demotion or kick after it is not held back.
void MPClient::SendClanLeaveRequest() { Unbuilt("MPClient::SendClanLeaveRequest"); }

void MPClient::SendClanPromoteAction(int, int) { Unbuilt("MPClient::SendClanPromoteAction"); }

void MPClient::SendClanDemoteAction(int, int) { Unbuilt("MPClient::SendClanDemoteAction"); }

void MPClient::SendClanKickAction(int, const std::string &) { Unbuilt("MPClient::SendClanKickAction"); }

void MPClient::StartFetchingClanInfoBasic(int) { Unbuilt("MPClient::StartFetchingClanInfoBasic"); }

// The two strings share a type, and so do the three neighbouring flags, so a call that swaps them
// still compiles. Keep the order in step with the declaration.
void MPClient::SendAdminGameSettings(
    const std::string &, const std::string &, DeathmatchType, bool, HeistsMode, bool, bool, bool, MuteChatMode, bool) {
    Unbuilt("MPClient::SendAdminGameSettings");
}

void MPClient::SendAdminTimeWeatherUpdate(int, int, int) { Unbuilt("MPClient::SendAdminTimeWeatherUpdate"); }

void MPClient::SendAdminKickCommand(int, const std::string &) { Unbuilt("MPClient::SendAdminKickCommand"); }

void MPClient::SendAdminBanCommand(int, const std::string &) { Unbuilt("MPClient::SendAdminBanCommand"); }

void MPClient::SendAdminUnbanPlayer(int) { Unbuilt("MPClient::SendAdminUnbanPlayer"); }

void MPClient::SendAdminPromoteCommand(int) { Unbuilt("MPClient::SendAdminPromoteCommand"); }

void MPClient::SendAdminDemoteCommand(int) { Unbuilt("MPClient::SendAdminDemoteCommand"); }

void MPClient::SendAdminSpawnVehicle(int, Vec3, float) { Unbuilt("MPClient::SendAdminSpawnVehicle"); }

void MPClient::SendAdminChangeVehicleColor(int, int) { Unbuilt("MPClient::SendAdminChangeVehicleColor"); }

void MPClient::SendAdminDeleteVehicle(int) { Unbuilt("MPClient::SendAdminDeleteVehicle"); }

void MPClient::SendAdminTeleportCommand(int, Vec3) { Unbuilt("MPClient::SendAdminTeleportCommand"); }

void MPClient::OpenTransport(const TransportNumbers &) { Unbuilt("MPClient::OpenTransport"); }

// Reads nothing and so hands nothing to HandleMessage.
void MPClient::PollNetwork() { Unbuilt("MPClient::PollNetwork"); }

void MPClient::OnServerInfo(const ServerInfoMessage &) { Unbuilt("MPClient::OnServerInfo"); }

// The received record is dropped, and OnPlayerInfoUpdated is not called from here.
void MPClient::OnPlayerInfoReceived(const MPPlayerInfo &) { Unbuilt("MPClient::OnPlayerInfoReceived"); }

void MPClient::OnPlayerInfoUpdated(int) { Unbuilt("MPClient::OnPlayerInfoUpdated"); }

void MPClient::ApplyReceivedPositions() { Unbuilt("MPClient::ApplyReceivedPositions"); }

void MPClient::OnPlayerStatusList(const PlayerStatusListMessage &) { Unbuilt("MPClient::OnPlayerStatusList"); }

void MPClient::OnVehicleList(const VehicleListMessage &) { Unbuilt("MPClient::OnVehicleList"); }

void MPClient::OnVehicleAction(const VehicleActionMessage &) { Unbuilt("MPClient::OnVehicleAction"); }

void MPClient::OnShootingInfo(const ShootingInfoMessage &) { Unbuilt("MPClient::OnShootingInfo"); }

void MPClient::OnKill(const KillMessage &) { Unbuilt("MPClient::OnKill"); }

void MPClient::OnHeistMoneyList(const HeistMoneyListMessage &) { Unbuilt("MPClient::OnHeistMoneyList"); }

void MPClient::OnGrenadeThrow(const GrenadeThrowMessage &) { Unbuilt("MPClient::OnGrenadeThrow"); }

void MPClient::OnGrenadeExplosion(const GrenadeExplosionMessage &) { Unbuilt("MPClient::OnGrenadeExplosion"); }

void MPClient::OnPingList(const PingListMessage &) { Unbuilt("MPClient::OnPingList"); }

void MPClient::OnAdminCommand(const AdminCommandMessage &) { Unbuilt("MPClient::OnAdminCommand"); }

void MPClient::OnBannedPlayers(const BannedPlayersMessage &) { Unbuilt("MPClient::OnBannedPlayers"); }

void MPClient::OnClanList(const ClanListMessage &) { Unbuilt("MPClient::OnClanList"); }

void MPClient::OnClanRanks(const ClanRanksMessage &) { Unbuilt("MPClient::OnClanRanks"); }

void MPClient::OnClanMemberRanks(const ClanMemberRanksMessage &) { Unbuilt("MPClient::OnClanMemberRanks"); }

void MPClient::OnFiretruckCannon(const FiretruckCannonMessage &) { Unbuilt("MPClient::OnFiretruckCannon"); }

void MPClient::OnTeleport(const TeleportMessage &) { Unbuilt("MPClient::OnTeleport"); }

// The list is not indexed, so an empty or short one is no problem here. The same holds for the
// time of day below.
void MPClient::OnServerCommand(int, int, const std::vector<int> &) { Unbuilt("MPClient::OnServerCommand"); }

void MPClient::OnTimeOfDay(const std::vector<int> &) { Unbuilt("MPClient::OnTimeOfDay"); }

void MPClient::OnWanted(int, int) { Unbuilt("MPClient::OnWanted"); }

void MPClient::OnHeistMoney(int, int) { Unbuilt("MPClient::OnHeistMoney"); }

void MPClient::OnPlayerLeft(int) { Unbuilt("MPClient::OnPlayerLeft"); }

void MPClient::OnPlayerWeaponChanged(int, int) { Unbuilt("MPClient::OnPlayerWeaponChanged"); }

void MPClient::OnPlayerReload(int, int) { Unbuilt("MPClient::OnPlayerReload"); }

void MPClient::OnPlayerDrugged(int, int) { Unbuilt("MPClient::OnPlayerDrugged"); }

void MPClient::OnPlayerHandcuffed(int, int) { Unbuilt("MPClient::OnPlayerHandcuffed"); }

void MPClient::OnPlayerTasered(int, float) { Unbuilt("MPClient::OnPlayerTasered"); }

void MPClient::OnKillReward(int, int, int) { Unbuilt("MPClient::OnKillReward"); }

void MPClient::OnWantedEscape() { Unbuilt("MPClient::OnWantedEscape"); }

void MPClient::ReceivedOtherLoadingStatus(int) { Unbuilt("MPClient::ReceivedOtherLoadingStatus"); }

void MPClient::OnFriendStatus(int, int) { Unbuilt("MPClient::OnFriendStatus"); }

void MPClient::OnBlockStatus(int, int) { Unbuilt("MPClient::OnBlockStatus"); }

void MPClient::OnReviveStatus(int, int) { Unbuilt("MPClient::OnReviveStatus"); }

void MPClient::OnVehicleColorChanged(int, int) { Unbuilt("MPClient::OnVehicleColorChanged"); }

void MPClient::PutPlayerInVehicle(int) { Unbuilt("MPClient::PutPlayerInVehicle"); }

void MPClient::OnVehicleDeleted(int) { Unbuilt("MPClient::OnVehicleDeleted"); }

void MPClient::OnClanLeaveResult(int) { Unbuilt("MPClient::OnClanLeaveResult"); }

void MPClient::OnClanOptionsResponseReceived(int) { Unbuilt("MPClient::OnClanOptionsResponseReceived"); }

void MPClient::OnClanInvitation(int) { Unbuilt("MPClient::OnClanInvitation"); }

void MPClient::OnClanKick() { Unbuilt("MPClient::OnClanKick"); }

void MPClient::OnClanRankChanged() { Unbuilt("MPClient::OnClanRankChanged"); }

void MPClient::OnReportResult(int) { Unbuilt("MPClient::OnReportResult"); }

void MPClient::OnFireworksStatus(int, int) { Unbuilt("MPClient::OnFireworksStatus"); }

void MPClient::OnTransportConnected() { Unbuilt("MPClient::OnTransportConnected"); }

// Does no regular work and sends nothing; EverySecond is the same.
void MPClient::EveryQuarter() { Unbuilt("MPClient::EveryQuarter"); }

void MPClient::EverySecond() { Unbuilt("MPClient::EverySecond"); }

// Keeps no mark of having run, so each call reports again, not just the first.
void MPClient::SendClientReportOnce() { Unbuilt("MPClient::SendClientReportOnce"); }

// Does its full work, as storing the pointer is all there is to it. The control is not called
// here, and passing null leaves no current one.
void MPClient::SetCurrentHoldToLoadScript(HoldToLoad *control) { currentHoldToLoad = control; }

// Empty on purpose of its callers' sake is not needed here: it simply makes no call to Unbuilt, so
// it can run any number of times without a report.
void MPClient::OnFrame() {}
// Also without a report, and it releases nothing.
void MPClient::OnDestroyed() {}

}
