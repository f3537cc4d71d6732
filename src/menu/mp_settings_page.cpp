#include "menu/mp_settings_page.h"

namespace game {

void MPSettingsPage::Show() { Unbuilt("MPSettingsPage::Show"); }
void MPSettingsPage::Hide() { Unbuilt("MPSettingsPage::Hide"); }
void MPSettingsPage::UpdateSettingsPage() { Unbuilt("MPSettingsPage::UpdateSettingsPage"); }

}
