#pragma once

#include <string>

namespace game {

enum class ServerType : int { Public = 0, Private = 1 };
enum class GameMode : int { Freeroam = 0 };
enum class DeathmatchType : int { TeamDeathmatch = 0, FreeForAll = 1, NoKilling = 2 };
enum class HeistsMode : int { Allow = 0, Disabled = 1 };
enum class MuteChatMode : int { None = 0, All = 1, Public = 2, Team = 3 };

/// The settings of the game server.
class ServerInfo {
public:
    int index = 0;                         // only higher ones replace
    float gameTime = 0, gameTimeSpeed = 0; // hours, and hours a second
    int msTimestamp = 0;                   // the server's clock, seconds since 1970
    bool allowRewardedAds = true;
    int playerMoveType = 0;
    bool clansOnly = false;
    int property_owners_updates = 0;
    ServerType serverType = ServerType::Public;
    GameMode gameMode = GameMode::Freeroam;
    DeathmatchType deathmatchType = DeathmatchType::TeamDeathmatch;
    HeistsMode heistsMode = HeistsMode::Allow;
    MuteChatMode muteChatMode = MuteChatMode::None;
    bool teamBalance = false, hideNicknames = false, hidePlayersMapIcon = false, disablePlayerTracking = false;
    std::string gameName = "-", gamePassword; // the password reaches administrators only
    bool disableVehicleRespawn = false;
};

}
