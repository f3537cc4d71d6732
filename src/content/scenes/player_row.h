#pragma once

#include "engine/object.h"

namespace content {

/// A row with a player's name and what is told of him, for lists in which the rules place the rows. It is drawn a
/// little lower than `high`; a touch tells its `PlayersListRowInfo`.
engine::Template PlayerRow(float high);

}
