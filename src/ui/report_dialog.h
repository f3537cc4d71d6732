#pragma once

#include "core/game.h"

namespace game {

/// Reports a player to the game's makers.
class ReportDialog : public Component {
public:
    void ReportResponseReceived(int answer); // 1 sent, 2 not
};

}
