#include "ui/multiplayer_ui.h"

#include "engine/ui.h"

namespace game {

void MultiplayerUI::OnCreated() { Instance = this; }

bool MultiplayerUI::IsVisible() const { return myCanvas && myCanvas->IsEnabled(); }

void MultiplayerUI::ShowMultiplayerUI() { myCanvas->SetEnabled(true); }

void MultiplayerUI::HideMultiplayerUI() { myCanvas->SetEnabled(false); }

void MultiplayerUI::AddChatMessage(int, ChatColor, const std::string &, int) {
    Unbuilt("MultiplayerUI::AddChatMessage");
}

void MultiplayerUI::AddDeathMessage(int, int, int) { Unbuilt("MultiplayerUI::AddDeathMessage"); }

}
