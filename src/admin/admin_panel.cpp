#include "admin/admin_panel.h"

namespace game {

void AdminPanel::ShowPanel() { Unbuilt("AdminPanel::ShowPanel"); }
void AdminPanel::HidePanel() {}

void AdminPanel::GameSettingsUpdated() { Unbuilt("AdminPanel::GameSettingsUpdated"); }
void AdminPanel::StopPageLoading(int, bool) { Unbuilt("AdminPanel::StopPageLoading"); }
void AdminPanel::ClearBannedPlayers() { Unbuilt("AdminPanel::ClearBannedPlayers"); }
void AdminPanel::AddBannedPlayer(int, const std::string &) { Unbuilt("AdminPanel::AddBannedPlayer"); }
void AdminPanel::RemoveBannedPlayer(int) { Unbuilt("AdminPanel::RemoveBannedPlayer"); }
void AdminPanel::PlayerRowSelected(int) { Unbuilt("AdminPanel::PlayerRowSelected"); }

}
