/*
 * Recognises a player by number and name together; one who has changed his name since counts as
 * gone, too.
 */
#include "ui/known_player.h"

#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"

namespace game {

static std::string NameOf(int number) { return MPClient::Instance->playersList->GetDisplayName(number, false, false); }

KnownPlayer::KnownPlayer(int number) : number(number), name(NameOf(number)) {}

bool KnownPlayer::IsThere() const {
    return MPClient::Instance->playersList->IsPlayerConnected(number) && NameOf(number) == name;
}

}
