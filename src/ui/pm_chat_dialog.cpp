#include "ui/pm_chat_dialog.h"

namespace game {

void PMChatDialog::OnPrivateMessageReceived(int, const std::string &) {
    Unbuilt("PMChatDialog::OnPrivateMessageReceived");
}

}
