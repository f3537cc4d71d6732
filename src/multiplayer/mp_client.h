#pragma once

#include "core/game.h"
#include "core/weapons_catalog.h"
#include "engine/transport.h"
#include "multiplayer/mp_clan_list.h"
#include "multiplayer/mp_player_stats.h"
#include "multiplayer/server_info.h"

#include <array>
#include <span>

namespace game {

class AdminCommandMessage;
class BannedPlayersMessage;
class ClanListMessage;
class ClanMemberRanksMessage;
class ClanRanksMessage;
class FiretruckCannonMessage;
class FuelStation;
class Grenade;
class GrenadeExplosionMessage;
class GrenadeThrowMessage;
class HeistMoneyListMessage;
class HoldToLoad;
class KillMessage;
class MPCharactersStreamer;
class MPClientPositionsUpdate;
class MPMainMenu;
class MPPlayerData;
class MPPlayersList;
class MPVehiclesList;
class MPVehiclesStreamer;
class NetMsg;
class ObjectStatusRequestMessage;
class PingListMessage;
class PlayerInfoListMessage;
class PlayerStatusListMessage;
class PositionsUpdateMessage;
class ServerInfoMessage;
class ShootingInfoMessage;
class TeamLobby;
class TeleportMessage;
class VehicleActionMessage;
class VehicleListMessage;
struct PlayerHealthEntry;

/// The connection to a game server, and what is known of everybody and everything there. One instance, which survives
/// every scene change.
class MPClient : public Component {
public:
    static inline Ref<MPClient> Instance;

    static inline int MAX_PLAYERS = 24; // of the server
    static constexpr int BUFFER_SIZE = 1024;
    static constexpr float maxLocalTime = 655; // seconds
    static constexpr int version = 7;

    MPClient();
    ~MPClient();

    // Settings
    bool deebug = false;      // switches team balance off
    std::string db_Address;   // of the web service, from the setting "webService"; empty: play offline
    bool logMessages = false; // counts what arrives in the log

    // The server
    std::string serverAddress;
    int serverPort = 0;
    std::string CurrentHostName; // its region
    int PlayerSalt = 0;          // number of the attempt to join
    std::string clientGamePassword;
    bool quickConnecting = false; // servers are tried one after the other: no dialogs
    ServerInfo serverInfo;        // once received
    bool serverInfoReceived = false;
    float currentLocalTime = 0; // stamps messages, 0 to 655 seconds
    int serverTimeOffset = 0;   // its clock minus this device's, seconds

    // Who and what is there
    std::unique_ptr<MPPlayersList> playersList;
    std::unique_ptr<MPVehiclesList> vehiclesList;
    MPClanList clanList;
    std::shared_ptr<ClanInfo> myClanInfo; // an empty one without a clan
    int myPlayerId = 0;                   // 0 before the server's answer
    WeaponsCatalog weaponsData;
    TimedRewardDefinitions rewardsData;
    MPPlayerData &myPlayerData() const;
    MPPlayerInfo *myPlayerInfo() const;
    int CurrentPing() const;
    int currentMsTimestamp() const;                     // the server's clock, seconds since 1970
    int PlayerNumberOf(CharacterInfo &character) const; // 0: nobody's

    // Registered by themselves while they exist
    Ref<MPMainMenu> mpMainMenu;
    Ref<TeamLobby> teamLobby;
    Ref<MPClientPositionsUpdate> clientPositionsUpdate;
    Ref<MPCharactersStreamer> charactersStreamer;
    Ref<MPVehiclesStreamer> vehiclesStreamer;
    Ref<FuelStation> currentFuelStation;

    // Connection
    /// Acknowledgement window 1 to 4, ping interval, time-out, longest queue, shortest update, send delay (ms).
    using TransportNumbers = std::array<int, 6>;
    enum Reason : int {
        NoConnection = 0,
        Voluntarily = 1,
        ConnectionLost = 2,
        NoTalk = 3,
        LoggedOut = 4,
        Idle = 5,
        WrongPassword = 6,
        NoTalkEither = 7,
        KickedByAdmin = 10
    };
    void ConnectToServer(const std::string &address, int port, int maxPlayers, int pingServerId,
        const TransportNumbers &transportSettings);
    bool IsConnecting() const { return transportOpen; }
    bool IsConnected() const { return connected; }
    void DisconnectFromServer(int reason);
    void Shutdown();
    enum Channel : int { Reliable, Unreliable, StateUpdate, OwnRecord, Vehicle, House, Health };
    void SendBytes(std::span<const std::uint8_t> bytes, int channel);
    void Send(const NetMsg &message, int channel = Reliable);
    void HandleMessage(std::span<const std::uint8_t> bytes);
    void UpdateMyPlayerInfo(int playerNumber = -1);
    void OnCharacterStreamedIn(int index);
    void OnCharacterStreamedOut(int index);

    // Team balance
    enum Available : int { Neither = -1, RobbersOnly = 0, CopsOnly = 1, Both = 2 };
    int CopsOnline() const;
    int RobbersOnline() const;
    bool TeamsBalanced() const;
    int TeamAvailableToJoin(int playerNumber, bool ignoreClans) const;

    // Health and revival
    void HPUpdate(int attacker, const std::vector<PlayerHealthEntry> &entries, int cause, float time, Vec3 explosion);
    bool HPUpdate(int attacker, const PlayerHealthEntry &entry, int cause, float time, Vec3 explosion);
    bool ShouldWaitForRevive();
    void ClearPlayersReviveInfo();
    void ReviveLoadingComplete();
    void OnPlayerRevived(int playerNumber);

    // Vehicles that appear and disappear here
    void OnVehicleStreamedIn(int vehicleNumber);
    void OnVehicleStreamedOut(int vehicleNumber);
    void ApplySirenStatus(int vehicleNumber, int status);

    // What the player does. Nothing waits for the server; answers come as messages
    void SendClientMessage(int command, int argument, int value);
    void SendChatMessage(const std::string &text, int chat);
    void SendPrivateMessage(int playerNumber, const std::string &text);
    void SendPlayerReport(int playerNumber, const std::string &name, const std::string &reason, bool includeChat);
    void SendFriendRequest(int playerNumber);
    void SendFriendRequestResponse(int playerNumber, bool accept);
    void SendBlockRequest(int playerNumber, int flags);
    void SendDoorCommand(int objectId, int status);
    void SendInteractableCommand(int objectId, int state);
    void RequestMPObjectStatus(int objectId);
    void SendHouseInteriorChange(int house, bool entered);
    void SendHouseLootStealCommand(int house, int place);
    void SendHouseSafeCollectCommand(int house, int safe);
    void RequestHouseHeistUpdate(int house);
    void SendPropertyOffer(int type, int property, int amount);
    void SendFireworksBuyCommand(int fireworks);
    void SendFireworksUpdateRequest(int fireworks);
    void SendCandySpawnRequest();
    void SendCandyPickupRequest(int candy);
    void SetCurrentHoldToLoadScript(HoldToLoad *control);
    void SendOtherLoadingStartRequest(int kind);
    void SendOtherLoadingStopRequest(int kind);
    // These tell the receiver "OnMPResponse" with a byte, or without a value when no answer came.
    bool SendWeaponShopCommand(int kind, int value, SceneObject &receiver);
    bool SendRewardsClaim(int reward, SceneObject &receiver);

    // Weapons and vehicles
    void SendWeaponsData(const std::vector<int> &changes); // team, weapon, rounds for each
    void SendWeaponChange(int weapon);
    void SendWeaponReload(int count, bool notEmpty);
    void SendShootingInfo(
        bool firing, const std::vector<std::uint8_t> &hitPlayers, const std::vector<Vec3> &hitPoints, bool reliable);
    void SendGrenadeThrowInfo(Grenade &grenade);
    void StopSyncingGrenade(Grenade &grenade);
    void SendGrenadeConfirmation(Grenade *grenade, int owner, int number);
    void SendPlayerTakeDamage();
    void SendUncuffCommand(int playerNumber);
    void SendPositionsUpdate();
    void OnPlayerEnterVehicle(VehicleInfo &vehicle, int seat);
    void OnPlayerExitVehicle(VehicleInfo &vehicle);
    void SendVehicleSirenChange(int vehicleNumber, int status);
    void SendFiretruckCannonUpdate(float turn, float lift, bool spraying);

    // Clans
    void SendClanInvitation(int playerNumber);
    void SendClanInviteResponse(int playerNumber, bool accept);
    void SendClanLeaveRequest();
    void SendClanPromoteAction(int playerNumber, int rank);
    void SendClanDemoteAction(int playerNumber, int rank);
    void SendClanKickAction(int playerNumber, const std::string &reason);
    void StartFetchingClanInfoBasic(int clanId);

    // Administration
    void SendAdminGameSettings(const std::string &gameName, const std::string &password, DeathmatchType deathmatchType,
        bool teamBalance, HeistsMode heistsMode, bool hideNicknames, bool hidePlayersMapIcon,
        bool disablePlayerTracking, MuteChatMode muteChatMode, bool disableVehicleRespawn);
    void SendAdminTimeWeatherUpdate(int hour, int minute, int timeSpeed);
    void SendAdminKickCommand(int playerNumber, const std::string &reason);
    void SendAdminBanCommand(int playerNumber, const std::string &reason);
    void SendAdminUnbanPlayer(int banNumber);
    void SendAdminPromoteCommand(int playerNumber);
    void SendAdminDemoteCommand(int playerNumber);
    void SendAdminSpawnVehicle(int model, Vec3 position, float heading);
    void SendAdminChangeVehicleColor(int vehicleNumber, int color);
    void SendAdminDeleteVehicle(int vehicleNumber);
    void SendAdminTeleportCommand(int playerNumber, Vec3 position);

    // What waits for an answer
    Ref<HoldToLoad> currentHoldToLoad; // the button that the server fills
    Ref<SceneObject> shopRequestReceiver, rewardRequestReceiver;
    int shopRequestValue = 0, rewardRequestId = 0;
    float shopRequestTime = 0, rewardRequestTime = 0;
    RoutineHandle clanInfoFetch;
    float clanInfoFetchTime = -9999;

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void OpenTransport(const TransportNumbers &settings);
    void PollNetwork();

    // What arrives
    void OnServerInfo(const ServerInfoMessage &message);
    void OnPlayerInfoReceived(const MPPlayerInfo &entry);
    void OnPlayerInfoUpdated(int playerNumber);
    void ApplyReceivedPositions();
    void OnPlayerStatusList(const PlayerStatusListMessage &message);
    void OnVehicleList(const VehicleListMessage &message);
    void OnVehicleAction(const VehicleActionMessage &message);
    Routine ApplySeatLists(std::shared_ptr<VehicleActionMessage> message);
    void OnShootingInfo(const ShootingInfoMessage &message);
    void OnKill(const KillMessage &message);
    void OnHeistMoneyList(const HeistMoneyListMessage &message);
    void OnGrenadeThrow(const GrenadeThrowMessage &message);
    void OnGrenadeExplosion(const GrenadeExplosionMessage &message);
    void OnPingList(const PingListMessage &message);
    void OnAdminCommand(const AdminCommandMessage &message);
    void OnBannedPlayers(const BannedPlayersMessage &message);
    void OnClanList(const ClanListMessage &message);
    void OnClanRanks(const ClanRanksMessage &message);
    void OnClanMemberRanks(const ClanMemberRanksMessage &message);
    void OnFiretruckCannon(const FiretruckCannonMessage &message);
    void OnTeleport(const TeleportMessage &message);

    // What the server commands
    void OnServerCommand(int command, int argument, const std::vector<int> &values);
    void OnTimeOfDay(const std::vector<int> &values);
    void OnWanted(int playerNumber, int seconds);
    void OnHeistMoney(int status, int money);
    void OnPlayerLeft(int playerNumber);
    void OnPlayerWeaponChanged(int playerNumber, int weapon);
    void OnPlayerReload(int playerNumber, int rounds);
    void OnPlayerDrugged(int playerNumber, int value);
    void OnPlayerHandcuffed(int playerNumber, int value);
    void OnPlayerTasered(int playerNumber, float seconds);
    void OnKillReward(int kind, int weapon, int victim);
    void OnWantedEscape();
    void ReceivedOtherLoadingStatus(int percent);
    void OnFriendStatus(int playerNumber, int value);
    void OnBlockStatus(int playerNumber, int value);
    void OnReviveStatus(int playerNumber, int value);
    Routine WaitForRevive();
    void OnVehicleColorChanged(int vehicleNumber, int color);
    void PutPlayerInVehicle(int vehicleNumber);
    void OnVehicleDeleted(int vehicleNumber);
    void OnClanLeaveResult(int result);
    void OnClanOptionsResponseReceived(int result);
    void OnClanInvitation(int playerNumber);
    void OnClanKick();
    void OnClanRankChanged();
    void OnReportResult(int result);
    void OnFireworksStatus(int fireworks, int value);

    void OnTransportConnected();
    void EveryQuarter();
    void EverySecond();
    void SendClientReportOnce();
    Routine Leave();
    Routine FetchClanInfoBasic(int clanId);

    std::unique_ptr<TransportHost> transport;
    int connectionId = -1;
    bool transportOpen = false, connected = false, awaitingJoinAnswer = false;
    float connectTimer = 0, lastEveryQuarterUpdate = 0, lastEverySecondUpdate = 0, clientReportCheckTime = 0;
    int clientReportStep = 0, receivedMessageCount = 0;
    std::unique_ptr<ObjectStatusRequestMessage> objectStatusRequest;
    float objectStatusRequestTime = 0;
    std::unique_ptr<PositionsUpdateMessage> positionsWriteMessage, positionsReadMessage;
};

/// Tells the server where the player and his vehicles are.
class MPClientPositionsUpdate : public Component {
public:
    static inline float positionsUpdateRate = 0.06f; // seconds
    bool teleportToggle = false, jumpToggle = false;
};

}
