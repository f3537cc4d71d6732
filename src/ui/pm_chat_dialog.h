#pragma once

#include "core/game.h"

namespace game {

/// Private messages with one player.
class PMChatDialog : public Component {
public:
    void OnPrivateMessageReceived(int playerNumber, const std::string &text);
};

}
