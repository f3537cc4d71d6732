#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// People whom a player may choose online besides his own: their looks as the settings keep them.
std::vector<std::string> ReadyMadeLooks(Team team);

}
