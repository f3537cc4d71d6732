#include "menu/blocked_page.h"

namespace game {

void BlockedRowInfo::ShowMessage(const std::string &) { Unbuilt("BlockedRowInfo::ShowMessage"); }
void BlockedRowInfo::SetInteractable(bool) { Unbuilt("BlockedRowInfo::SetInteractable"); }

}
