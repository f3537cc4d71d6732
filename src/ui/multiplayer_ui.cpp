#include "ui/multiplayer_ui.h"

namespace game {

void MultiplayerUI::ShowMultiplayerUI() { Unbuilt("MultiplayerUI::ShowMultiplayerUI"); }

void MultiplayerUI::HideMultiplayerUI() { Unbuilt("MultiplayerUI::HideMultiplayerUI"); }

void MultiplayerUI::AddChatMessage(int, ChatColor, const std::string &, int) {
    Unbuilt("MultiplayerUI::AddChatMessage");
}

void MultiplayerUI::AddDeathMessage(int, int, int) { Unbuilt("MultiplayerUI::AddDeathMessage"); }

}
