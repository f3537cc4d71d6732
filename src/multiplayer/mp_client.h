#pragma once

#include "core/game.h"
#include "engine/transport.h"
#include "multiplayer/mp_clan_list.h"
#include "multiplayer/mp_player_stats.h"
#include "multiplayer/server_info.h"

#include <array>
#include <span>

namespace game {

class FuelStation;
class Grenade;
class HoldToLoad;
class MPCharactersStreamer;
class MPClientPositionsUpdate;
class MPMainMenu;
class MPPlayerData;
class MPPlayersList;
class MPVehiclesList;
class MPVehiclesStreamer;
class NetMsg;
class PositionsUpdateMessage;
class ServerInfoMessage;
class TeamLobby;
struct PlayerHealthEntry;

/// The connection to a game server, and what is known of everybody and everything there. One instance, which survives
/// every scene change.
class MPClient : public Component {
public:
    static inline Ref<MPClient> Instance;

    int MAX_PLAYERS = 24; // of the server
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
    static constexpr std::array ChannelKinds{ChannelKind::Reliable, ChannelKind::Unreliable, ChannelKind::NewestOnly,
        ChannelKind::ReliableInOrder, ChannelKind::ReliableInOrder, ChannelKind::ReliableInOrder,
        ChannelKind::ReliableInOrder};
    void SendBytes(std::span<const std::uint8_t> bytes, int channel);
    void Send(const NetMsg &message, int channel = Reliable);
    bool HandleMessage(std::span<const std::uint8_t> bytes); // false: there is no such message or command
    void OnServerInfo(const ServerInfoMessage &message);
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
    void OnReviveStatus(int playerNumber, int status); // tenths of a second, or a mark

    // Vehicles that appear and disappear here
    void OnVehicleStreamedIn(int vehicleNumber);
    void OnVehicleStreamedOut(int vehicleNumber);
    void ApplySirenStatus(int vehicleNumber, int status);
    void ShowOccupants(const MPVehicleInfo &vehicle, bool near); // on the maps
    bool IsShownOnBigMap(int playerNumber) const;

    static std::string LevelBadgesSprites(int badges);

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
    PositionsUpdateMessage &PositionsToSend() const { return *positionsWriteMessage; }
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
    void TakeOwnClan(int clanId);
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

    // Shows what a player's record now says: name tag, colour, clan, presence
    void OnPlayerInfoUpdated(int playerNumber);

    // What waits for an answer
    Ref<HoldToLoad> currentHoldToLoad; // the button that the server fills
    struct PendingRequest {
        Ref<SceneObject> receiver;
        int value = 0; // what it asked for
        float time = 0;
    };
    PendingRequest shopRequest, rewardRequest;
    RoutineHandle clanInfoFetch;
    float clanInfoFetchTime = -9999;

private:
    void OnCreated() override;
    void OpenTransport(const TransportNumbers &settings);

    // Rules: mp_client_rules.cpp
    int TeamSize(Team team, int clan = 0) const;
    CharacterInfo *CharacterOf(int playerNumber) const;
    void TakeOwnHealth(int attacker, const PlayerHealthEntry &entry, int cause, Vec3 explosion);
    Vec3 DeathForce(int attacker, int cause, Vec3 explosion, CharacterInfo &victim) const;
    void StopWaiting(int playerNumber);
    Routine WaitForRevive();

    void OnFrame() override;
    void PollNetwork();
    bool TakeEvent();
    void OnTransportConnected();
    void EveryQuarter();
    void EverySecond();
    void CountRewards(bool claimed);
    bool CanCalmDown(int playerNumber) const;
    void SendClientReportOnce();
    void SendObjectStatusRequest();
    bool BeginClanAction(int action);
    Routine Leave();
    Routine FetchClanInfoBasic(int clanId);

    std::unique_ptr<TransportHost> transport;
    int connectionId = -1;
    bool transportOpen = false, connected = false, awaitingJoinAnswer = false;
    std::string networkError; // not yet in the log
    RoutineHandle leaveRoutine, reviveRoutine;
    float connectTimer = 0, lastEveryQuarterUpdate = 0, lastEverySecondUpdate = 0, clientReportCheckTime = 0;
    int clientReportStep = 0, receivedMessageCount = 0;
    std::vector<int> objectStatusRequest; // objects still to be asked for
    float objectStatusRequestTime = 0;
    std::unique_ptr<PositionsUpdateMessage> positionsWriteMessage;
};

inline MPClient &Client() { return *MPClient::Instance; }

}
