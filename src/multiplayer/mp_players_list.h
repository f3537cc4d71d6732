#pragma once

#include "core/game.h"
#include "multiplayer/mp_player_stats.h"
#include "multiplayer/position_records.h"

#include <array>
#include <optional>

namespace game {

class MessageFields;
class MPCharacterIdentity;

/// Bits of the change mask, in the order in which the fields travel.
enum class MPPlayerInfoField : int {
    playerName,
    playerTeam,
    playerCharacter,
    playerLevel,
    playerWanted,
    isSpawned,
    levelBadges,
    playerClan,
    isFriend,
    isAdmin
};

/// What everybody on the server knows of a player.
class MPPlayerInfo {
public:
    explicit MPPlayerInfo(int playerId = 0) : connId(static_cast<std::uint8_t>(playerId)) {}

    std::uint8_t connId;
    int changes = 0;
    std::string playerName = "-";
    int playerTeam = -1;
    int playerCharacter = -1; // 1 and above: one's own, with so many values; -2 and below: a ready-made one
    std::vector<int> playerCharacterData;
    int playerLevel = 0, playerWanted = 0, isSpawned = 0, levelBadges = 0;
    int playerClan = 0; // -1: invited by the player at this device
    int isFriend = 0, isAdmin = 0;

    void MarkChanged(MPPlayerInfoField field) { changes |= 1 << static_cast<int>(field); }
    bool HasChange(MPPlayerInfoField field) const { return changes >> static_cast<int>(field) & 1; }
    void TakeChanges(const MPPlayerInfo &other); // the fields that the other marks
    void Fields(MessageFields &fields);
};

/// How the player at this device stands to another. Above 10: blocked, with bits added to 10.
namespace relation {
enum : int {
    Unknown = -1,
    None = 0,
    Friends = 1,
    RequestReceived = -2,
    RequestSent = -3,
    AcceptanceSent = -4,
    BlockSent = -10,
    Blocked = 10,
    BlockAll = 25
};
enum Block : int { NoMessages = 0, NoIdentity = 3 }; // bits
}

/// The clan request that waits for its answer.
namespace clan_action {
enum : int { None = 0, Leaving = 2, Promoting = 3, Demoting = 4, Kicking = 5 };
}

/// What is known of one player of the server, and where he was lately.
class MPPlayerData {
public:
    bool connected = false, fullyConnected = false;
    std::optional<MPPlayerInfo> mpPlayerInfo;

    // Of the player at this device towards him
    int isFriend = relation::Unknown;
    int clanAction = clan_action::None; // own
    std::uint32_t clanInvites = 0;      // own: one bit for each player whose invitation is open

    static std::uint32_t InviteBit(int player) { return player >= 1 && player <= 32 ? 1u << (player - 1) : 0; }

    // Life
    int health = 0, armour = 0, wanted = 0, currentWeapon = 0;
    int inVehicle = 0; // vehicle's number + 1, 0 on foot
    int currentHouseInterior = -1;
    float drugged = 0, heistMoney = 0;
    float waitingRevive = 0; // seconds
    Color playerColor = colors::White;
    Ref<MPCharacterIdentity> controlledCharacter; // shows him

    // When what was heard last; seconds on his clock or the game's
    float lastShooting = 0, lastHPUpdate = 0, lastHPUpdate2 = 0, lastPingTime = 0, lastSuccessfullPing = 0;
    int lastPing = 255; // milliseconds

    // Received places, the newest first, and how far the character has come along them
    std::array<PlayerPositionInfo, 20> playerPositions;
    int currentPosIndex = 0;
    float currentPosTime = 0;
    bool positionReached = true, collectPositions = false;
    float currentPosDistance = 0, lastPosDistance = 0, posTimeLength = 0, moveMaxSpeed = 0, moveMaxSpeedMax = 0,
          moveSpeedError = 0, currentLerpSpeed = 0, lerpBoost = 0, fallDistance = 0;
    float positionExtrapolated = 0; // share of a segment beyond the newest place
    bool IsFalling = false;
    int lastTeleportIndex = 0;

    PlayerPositionInfo &currentPosition() { return playerPositions[static_cast<std::size_t>(currentPosIndex)]; }
    PlayerPositionInfo &nextPosition() {
        return playerPositions[static_cast<std::size_t>(std::max(currentPosIndex - 1, 0))];
    }
    PlayerPositionInfo &newestPosition() { return playerPositions.front(); }
    bool AddPosition(const PlayerPositionInfo &received);
    float AdvancePosition(float step, bool catchUp); // how far along the present segment
    void ResetPositions();
    void StopAtNewest(); // goes there from wherever he is shown

    int LastPing() const; // 9999 when it is out of date
    void SetLastPing(int milliseconds);
    void SetHealthAndArmour(int health, int armour);
    bool IsAlive(bool includeDowned) const;
    void SetPlayerColor(Color colour);
    void SetWanted(int level);

private:
    float SegmentSpeed(float distance);
    float DepthDivisor();
};

/// The players of the server by their numbers, from 1.
class MPPlayersList {
public:
    explicit MPPlayersList(int slots) { Resize(slots); }

    int Count() const { return static_cast<int>(playersList.size()); }
    void Resize(int slots); // empties them, too
    void ClearSlot(int id);
    void ResetAll();
    void AddPlayer(int id);

    MPPlayerData &GetPlayerData(int id); // of a number that is none: an empty one, which nobody keeps
    MPPlayerInfo *GetPlayerInfo(int id); // none: an empty slot
    bool IsPlayerConnected(int id) const;
    Vec3 GetCurrentPosition(int id) const;
    int TotalWantedPlayers() const;
    std::string GetDisplayName(int id, bool withClan, bool withColor) const;

    // What the player at this device wants to see of him
    bool HasRelationFlag(int id, int bit) const;
    bool HasMessagesBlocked(int id) const { return HasRelationFlag(id, relation::NoMessages); }
    bool IsIdentityHidden(int id) const { return HasRelationFlag(id, relation::NoIdentity); }
    bool IsBlocked(int id) const;

private:
    std::vector<MPPlayerData> playersList;
    MPPlayerData nobody;
};

}
