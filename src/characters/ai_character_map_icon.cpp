#include "characters/ai_character_map_icon.h"

namespace game {

void AICharacterMapIcon::SetupIcon(Color) { Unbuilt("AICharacterMapIcon::SetupIcon"); }

void AICharacterMapIcon::DeleteIcon() { Unbuilt("AICharacterMapIcon::DeleteIcon"); }

void AICharacterMapIcon::UpdateIconStatus() { Unbuilt("AICharacterMapIcon::UpdateIconStatus"); }

void AICharacterMapIcon::IconPositionUpdate(bool) { Unbuilt("AICharacterMapIcon::IconPositionUpdate"); }

void AICharacterMapIcon::IconPositionUpdate(Vec3, bool, bool, bool) {
    Unbuilt("AICharacterMapIcon::IconPositionUpdate");
}

}
