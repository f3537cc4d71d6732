#pragma once

#include "core/game.h"
#include "core/weapons_catalog.h"

namespace game {

class CharacterInfo;
class FuelStation;
class Grenade;
class HoldToLoad;
class MPCharactersStreamer;

enum class ServerType : int { Public, Private };
enum class HeistsMode : int { Allow = 0, Disabled = 1 };

/// The settings of the game server.
class MPServerInfo {
public:
    float gameTime = 0, gameTimeSpeed = 0; // hours, and hours a second
    ServerType serverType = ServerType::Public;
    bool allowRewardedAds = true;
    HeistsMode heistsMode = HeistsMode::Allow;
};

/// What is known of one player of the server.
struct MPPlayerData {
    int waitingRevive = 0;
};

class MPClientPositionsUpdate : public Component {
public:
    bool teleportToggle = false, jumpToggle = false;
    static inline float positionsUpdateRate = 0.1f;
};

/// The connection to a game server.
class MPClient : public Component {
public:
    static inline Ref<MPClient> Instance;

    std::string db_Address; // of the web service, from the setting "webService"; empty: play offline
    MPServerInfo serverInfo;
    WeaponsCatalog weaponsData;
    Ref<FuelStation> currentFuelStation;
    Ref<MPClientPositionsUpdate> clientPositionsUpdate;
    Ref<MPCharactersStreamer> charactersStreamer;
    int playerNumber = 0; // on the server
    MPPlayerData localPlayer;

    bool IsConnected() const { return false; }
    int PlayerNumberOf(CharacterInfo &character) const;
    static constexpr int Voluntarily = 1;
    void DisconnectFromServer(int reason);
    int currentMsTimestamp() const;
    void SendWeaponsData(const std::vector<int> &changes);
    void SendClientMessage(int kind, int subCode, int value);
    void SendHouseInteriorChange(int interiorId, bool entered);
    void SendHouseLootStealCommand(int house, int place);
    void SendHouseSafeCollectCommand(int house, int safe);
    void RequestHouseHeistUpdate(int house);
    bool ShouldWaitForRevive();
    void SendDoorCommand(int objectId, int command);
    void SendInteractableCommand(int objectNumber, int stateIndex);
    void SendWeaponChange(int weapon);
    void SendWeaponReload(int count, bool notEmpty);
    void SendShootingInfo(bool shooting, const std::vector<std::uint8_t> &hitPlayers,
        const std::vector<Vec3> &hitPoints, bool endOfBurst);
    void SendGrenadeThrowInfo(Grenade &grenade);
    void StopSyncingGrenade(Grenade &grenade);
    void SendGrenadeConfirmation(Grenade *grenade, int owner, int number);
    void SendUncuffCommand(int playerNumberToFree);
    bool SendWeaponShopCommand(int action, int item, SceneObject &requester);
    void SendFiretruckCannonUpdate(float yaw, float pitch, bool fire);
    void SendVehicleSirenChange(int vehicleNumber, int status);
    void SetCurrentHoldToLoadScript(HoldToLoad *control);
    void SendOtherLoadingStartRequest(int kind);
    void SendOtherLoadingStopRequest(int kind);
    void ReviveLoadingComplete();

private:
    void OnCreated() override;
    Ref<HoldToLoad> currentHold; // the button that the server fills
};

}
