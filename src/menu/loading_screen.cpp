#include "menu/loading_screen.h"

namespace game {

void LoadingScreen::ShowLoadingScreen() { view->SetActive(true); }
void LoadingScreen::HideLoadingScreen() { view->SetActive(false); }
bool LoadingScreen::IsShown() const { return view && view->IsActive(); }

}
