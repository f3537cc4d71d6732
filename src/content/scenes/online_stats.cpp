#include "content/scenes/online_menu.h"

#include "menu/mp_main_menu.h"
#include "menu/stats_page.h"

namespace content::online_menu {

void MakeStats(SceneObject &mainPanel, game::MPMainMenu &menu) {
    menu.stats->myStatsPanel = Page(mainPanel, "Own statistics page");
}

}
