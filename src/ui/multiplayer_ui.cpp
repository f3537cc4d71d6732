#include "ui/multiplayer_ui.h"

namespace game {

void MultiplayerUI::ShowMultiplayerUI() { Unbuilt("MultiplayerUI::ShowMultiplayerUI"); }

void MultiplayerUI::HideMultiplayerUI() { Unbuilt("MultiplayerUI::HideMultiplayerUI"); }

}
