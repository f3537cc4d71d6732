#include "content/scenes/online_menu.h"

#include "menu/leaderboards.h"
#include "menu/mp_main_menu.h"

namespace content::online_menu {

void MakeLeaderboards(SceneObject &mainPanel, game::MPMainMenu &menu) {
    menu.leaderboards->leaderboardsPage = Page(mainPanel, "Leaderboards page");
}

}
