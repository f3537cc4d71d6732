#include "menu/main_menu_clan_page.h"

namespace game {

void MainMenuClanPage::Show(int) { Unbuilt("MainMenuClanPage::Show"); }
void MainMenuClanPage::Hide() { Unbuilt("MainMenuClanPage::Hide"); }
void MainMenuClanPage::Clear() { Unbuilt("MainMenuClanPage::Clear"); }
void MainMenuClanPage::UpdateMainButtons(Color, const std::string &, const std::string &, float) {
    Unbuilt("MainMenuClanPage::UpdateMainButtons");
}
void MainMenuClanPage::UpdateOnlineMembers(bool) { Unbuilt("MainMenuClanPage::UpdateOnlineMembers"); }
ClanMemberRow *MainMenuClanPage::GetMemberRow(int) {
    Unbuilt("MainMenuClanPage::GetMemberRow");
    return nullptr;
}

}
