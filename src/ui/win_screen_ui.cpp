#include "ui/win_screen_ui.h"

namespace game {

void WinScreenUI::OnCreated() { Instance = *this; }

void WinScreenUI::Clear() { Unbuilt("WinScreenUI::Clear"); }

void WinScreenUI::AddGrandHeistComplete(const std::string &, int, int, const std::string &) {
    Unbuilt("WinScreenUI::AddGrandHeistComplete");
}

void WinScreenUI::AddHouseHeistsComplete(int, int) { Unbuilt("WinScreenUI::AddHouseHeistsComplete"); }

void WinScreenUI::Show(const std::string &, const std::string &, int) { Unbuilt("WinScreenUI::Show"); }

void WinScreenUI::Hide() { Unbuilt("WinScreenUI::Hide"); }

bool WinScreenUI::IsVisible() const { return false; }

}
