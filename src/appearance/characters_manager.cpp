#include "appearance/characters_manager.h"

#include "appearance/character_generator.h"
#include "appearance/generated_character_assets.h"
#include "engine/text.h"
#include "player/character_info.h"

#include <algorithm>

namespace game {

