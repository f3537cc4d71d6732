#include "menu/team_lobby.h"

namespace game {

void TeamLobby::TeamConfirmation(int) { Unbuilt("TeamLobby::TeamConfirmation"); }
void TeamLobby::UpdatePlayersLists() { Unbuilt("TeamLobby::UpdatePlayersLists"); }

}
