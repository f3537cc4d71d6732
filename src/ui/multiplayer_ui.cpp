#include "ui/multiplayer_ui.h"

#include "engine/ui.h"
#include "ui/game_screen.h"

namespace game {

void MultiplayerUI::OnCreated() { Instance = this; }

bool MultiplayerUI::IsVisible() const { return myCanvas && myCanvas->IsEnabled(); }

void MultiplayerUI::ShowMultiplayerUI() {
    if (!GameScreen::Covered()) myCanvas->SetEnabled(true);
}

void MultiplayerUI::HideMultiplayerUI() { myCanvas->SetEnabled(false); }

void MultiplayerUI::ShowChat() { Unbuilt("MultiplayerUI::ShowChat"); }
void MultiplayerUI::HideChat() { Unbuilt("MultiplayerUI::HideChat"); }
void MultiplayerUI::ToggleDeathMessages(bool) { Unbuilt("MultiplayerUI::ToggleDeathMessages"); }

void MultiplayerUI::AddChatMessage(int, ChatColor, const std::string &, int) {
    Unbuilt("MultiplayerUI::AddChatMessage");
}

void MultiplayerUI::AddDeathMessage(int, int, int) { Unbuilt("MultiplayerUI::AddDeathMessage"); }

}
