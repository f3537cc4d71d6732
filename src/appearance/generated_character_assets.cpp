#include "appearance/generated_character_assets.h"

namespace game {

void GeneratedCharacterAssets::ReleaseAll() { *this = {}; }

}
