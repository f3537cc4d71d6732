#include "multiplayer/mp_client.h"

#include "engine/settings.h"
#include "engine/time.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/world_messages.h"
#include "player/character_info.h"

namespace game {

MPClient::MPClient()
    : playersList(std::make_unique<MPPlayersList>(MAX_PLAYERS)), vehiclesList(std::make_unique<MPVehiclesList>()),
      myClanInfo(std::make_shared<ClanInfo>()),
      positionsWriteMessage(std::make_unique<PositionsUpdateMessage>(MAX_PLAYERS)),
      positionsReadMessage(std::make_unique<PositionsUpdateMessage>(MAX_PLAYERS)) {}

MPClient::~MPClient() = default;

void MPClient::OnCreated() {
    if (Instance) return;
    Instance = this;
    db_Address = Settings::GetText("webService");
    if (!db_Address.empty() && db_Address.back() != '/') db_Address += '/'; // names of scripts follow
}

MPPlayerData &MPClient::myPlayerData() const { return playersList->GetPlayerData(myPlayerId); }
MPPlayerInfo *MPClient::myPlayerInfo() const { return playersList->GetPlayerInfo(myPlayerId); }
int MPClient::CurrentPing() const { return myPlayerData().lastPing; }
int MPClient::currentMsTimestamp() const { return static_cast<int>(Time::UniversalSeconds()) + serverTimeOffset; }

int MPClient::PlayerNumberOf(CharacterInfo &character) const {
    const auto *identity = character.Get<MPCharacterIdentity>();
    return identity ? identity->owner : 0;
}

}
