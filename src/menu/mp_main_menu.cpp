#include "menu/mp_main_menu.h"

namespace game {

void MPMainMenu::UpdateServersPing(int) { Unbuilt("MPMainMenu::UpdateServersPing"); }
void MPMainMenu::ListRecommendedServers(bool) { Unbuilt("MPMainMenu::ListRecommendedServers"); }

}
