#include "content/scenes/online_menu.h"

#include "menu/main_menu_clan_page.h"
#include "menu/mp_main_menu.h"

namespace content::online_menu {

void MakeClan(SceneObject &mainPanel, game::MPMainMenu &menu) {
    menu.clanPage->clanPage = Page(mainPanel, "Clan page");
}

}
