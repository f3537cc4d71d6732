#include "content/scenes/online_menu.h"

#include "menu/mp_main_menu.h"
#include "menu/mp_settings_page.h"

namespace content::online_menu {

void MakeAccount(SceneObject &mainPanel, game::MPMainMenu &) {
    Page(mainPanel, "Account page"); // of menu.settingsPage
}

}
