#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// The tune of the menu: 40 bars in D minor, about a minute and a half, made to repeat. Takes a third of a second; ask
/// from another thread.
ClipPtr MakeMenuMusic();

}
