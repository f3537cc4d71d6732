#pragma once

#include "core/game.h"

namespace game {

/// Where players of an online game choose team and character.
class TeamLobby : public Component {
public:
    void TeamConfirmation(int team);
    void UpdatePlayersLists();
};

}
