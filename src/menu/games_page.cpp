#include "menu/games_page.h"

namespace game {

void ServerRowInfo::ConnectToServer() { Unbuilt("ServerRowInfo::ConnectToServer"); }

void GamesPage::ShowGamesList(int) { Unbuilt("GamesPage::ShowGamesList"); }
void GamesPage::HideGamesList() { Unbuilt("GamesPage::HideGamesList"); }
void GamesPage::ListRecommendedServers(bool) { Unbuilt("GamesPage::ListRecommendedServers"); }
void GamesPage::UpdateServersPing(int) { Unbuilt("GamesPage::UpdateServersPing"); }
ServerRowInfo *GamesPage::FindPrivateServer(int) const {
    Unbuilt("GamesPage::FindPrivateServer");
    return nullptr;
}
void GamesPage::QuickConnectPressed() { Unbuilt("GamesPage::QuickConnectPressed"); }
void GamesPage::ShowGamePasswordPanel(int) { Unbuilt("GamesPage::ShowGamePasswordPanel"); }
void GamesPage::HideGamePasswordPanel() { Unbuilt("GamesPage::HideGamePasswordPanel"); }
void GamesPage::ConnectToGamePassword() { Unbuilt("GamesPage::ConnectToGamePassword"); }
void GamesPage::ShowCreateGameDialog() { Unbuilt("GamesPage::ShowCreateGameDialog"); }
void GamesPage::HideCreateGameDialog() { Unbuilt("GamesPage::HideCreateGameDialog"); }

}
