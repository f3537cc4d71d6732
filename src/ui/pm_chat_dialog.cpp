/*
 * Keeps the private conversations, shows one of them, and sends and receives their lines. The open
 * one is chosen by its index in chats, with -1 for none. unreadMessages counts conversations, not
 * lines, so it must change together with their unread flags. A line that comes in goes to the open
 * conversation if the sender's number fits, else through CreatePMChat to one that is found,
 * restarted or added.
 */
#include "ui/pm_chat_dialog.h"

#include "core/game_controller.h"
#include "engine/input.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/social_messages.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"

#include <algorithm>

namespace game {

namespace {

// Counted in UTF-16 units, so a character beyond the basic plane, as many emoji are, takes two.
constexpr int LongestMessage = 120;                              // letters
constexpr float BetweenMessages = 1;                             // seconds
constexpr float Margin = 5, LeastHeight = 89, MostHeight = 2000; // of the content, units

std::string NameOf(int player) { return MPClient::Instance->playersList->GetDisplayName(player, true, true); }
std::string OwnName() { return NameOf(MPClient::Instance->myPlayerId); }

}

// One conversation

void PMChatInfo::Restart(int player) {
    // Clears the flag without touching the dialog's count of unread conversations, so the caller
    // has to correct that first.
    partner = KnownPlayer(player);
    unread = false;
    messages = {};
    startTime = Time::Now();
}

void PMChatInfo::AddMessage(std::string line) {
    // The rotation brings the oldest line to the back, where the new one replaces it. The array
    // stays at ten lines, and the eleventh message pushes out the first.
    std::rotate(messages.begin(), messages.begin() + 1, messages.end());
    messages.back() = std::move(line);
}

std::string PMChatInfo::GetText() const {
    std::string text;
    // Places not yet used are empty and skipped. Comparing addresses finds the newest line, the
    // one that gets no line break after it.
    for (const std::string &line : messages)
        if (!line.empty()) text += line + (&line == &messages.back() ? "" : "\n");
    return text;
}

// The dialog

void PMChatDialog::Show(int player) {
    if (player != 0) currentChat = CreatePMChat(player);
    // Reading and clearing the flag in one step lowers the count once per conversation, however
    // often it is opened.
    if (PMChatInfo *chat = Current(); chat && std::exchange(chat->unread, false)) {
        --unreadMessages;
        Tell(&PlayersDialogs::UpdateMiniNotifications);
    }
    UpdateInfo();
    inputField->Set("");
    active = true;
    Object().SetActive(true);
    if (Input::KeysInUse()) inputField->Focus();
}

void PMChatDialog::Hide() {
    active = false;
    Object().SetActive(false);
    Tell(&PlayersDialogs::PlayersListDialogClosed, static_cast<int>(PlayersDialogs::BackToPlay));
}

void PMChatDialog::OnDisabled() {
    active = false;
    currentChat = -1;
}

// The pointer leads into the vector and holds only until chats grows, as it can in CreatePMChat.
PMChatInfo *PMChatDialog::Current() {
    return currentChat >= 0 && currentChat < static_cast<int>(chats.size())
               ? &chats[static_cast<std::size_t>(currentChat)]
               : nullptr;
}

/// A stranger with the number of somebody who has left begins anew.
int PMChatDialog::CreatePMChat(int player) {
    const auto known =
        std::find_if(chats.begin(), chats.end(), [&](const PMChatInfo &chat) { return chat.partner.number == player; });
    // Taken before emplace_back, which can invalidate the iterator. For a new partner it equals
    // the old size, just where the new entry lands: with three conversations, index 3.
    const auto index = known - chats.begin();
    if (known == chats.end())
        chats.emplace_back(player);
    else if (!known->IsPartnerPresent()) {
        // The flag counts as 0 or 1 here and must be read before Restart clears it.
        unreadMessages -= known->unread;
        known->Restart(player);
    }
    return static_cast<int>(index);
}

void PMChatDialog::UpdateInfo() {
    const PMChatInfo *chat = Current();
    if (!chat) return;
    if (chat->IsPartnerPresent()) {
        participantsText->SetText("Participants: " + OwnName() + ", " + NameOf(chat->partner.number));
        messagesText->SetText(chat->GetText());
    } else {
        participantsText->SetText("Participants: " + OwnName());
        messagesText->SetText(chat->GetText() + "\n<color=red>" + chat->partner.name + " left the game!</color>");
    }
    const float before = messagesContent->Size().y,
                height = Clamp(messagesText->PreferredHeight() + Margin, LeastHeight, MostHeight);
    messagesContent->SetHeight(height);
    // The position moves by as much as the content grew, so the old height is read before the new
    // one is set: from 89 to 120 it shifts by 31.
    messagesContent->SetAnchoredPosition(messagesContent->AnchoredPosition() + Vec2(0, height - before));
}

void PMChatDialog::SendPrivateMessage() {
    PMChatInfo *chat = Current();
    // A press within a second of the last leaves the typed text in the field. An empty text also
    // starts that second anew, because the time is noted before the text is looked at.
    if (!chat || Time::Now() - lastSendTime < BetweenMessages) return;
    lastSendTime = Time::Now();
    const std::string text = inputField->Text();
    inputField->Set("");
    if (text.empty()) return;
    // A message that is too long, caught by the word filter or meant for somebody who left is not
    // sent, but leaves a red line in the conversation.
    const bool goes = Utf16Length(text) <= LongestMessage && !GameController::Instance->BadWordFilter(text) &&
                      chat->IsPartnerPresent();
    if (goes) MPClient::Instance->SendPrivateMessage(chat->partner.number, text);
    chat->AddMessage(goes ? OwnName() + ": " + ShownText(text) : "<color=red>The message was not sent!</color>");
    UpdateInfo();
}

void PMChatDialog::OnPrivateMessageReceived(int sender, const std::string &text) {
    if (text.empty() || Utf16Length(text) > LongestMessage) return;
    PMChatInfo *shown = active ? Current() : nullptr;
    if (shown && shown->partner.number != sender) shown = nullptr;
    if (shown && !shown->IsPartnerPresent()) {
        shown->partner = KnownPlayer(sender);
        inputField->Set(""); // it was meant for the one before
    }
    PMChatInfo &chat = shown ? *shown : chats[static_cast<std::size_t>(CreatePMChat(sender))];
    chat.AddMessage(NameOf(sender) + ": " + text);
    if (shown) {
        UpdateInfo();
        return;
    }
    // Only the first unread line raises the count and gives a notice: three messages in a row from
    // one friend give one.
    if (!std::exchange(chat.unread, true)) {
        ++unreadMessages;
        Tell(&PlayersDialogs::UpdateMiniNotifications);
        Tell(&MultiplayerUI::AddChatMessage, 0, ChatColor::RobberGreen,
            "You received a new private message from " +
                MPClient::Instance->playersList->GetDisplayName(sender, true, false),
            0);
    }
}

const Hears<PrivateMessage> privateMessages([](const PrivateMessage &message) {
    if (!Client().playersList->IsPlayerConnected(message.player)) return;
    if (PlayersDialogs::Instance && PlayersDialogs::Instance->pmChatDialog)
        PlayersDialogs::Instance->pmChatDialog->OnPrivateMessageReceived(message.player, ShownText(message.text));
});

// Counts the unread conversations anew and chooses the one that was begun first, whenever its last
// line came. The chosen one is marked as read and taken off the count here, so a following Show(0)
// does not subtract it again.
bool PMChatDialog::ShowUnreadPM() {
    int oldest = -1;
    unreadMessages = 0;
    for (int i = 0; i < static_cast<int>(chats.size()); ++i) {
        const PMChatInfo &chat = chats[static_cast<std::size_t>(i)];
        if (!chat.unread) continue;
        ++unreadMessages;
        if (oldest == -1 || chat.startTime < chats[static_cast<std::size_t>(oldest)].startTime) oldest = i;
    }
    if (oldest != -1) {
        currentChat = oldest;
        chats[static_cast<std::size_t>(oldest)].unread = false;
        --unreadMessages;
    }
    Tell(&PlayersDialogs::UpdateMiniNotifications);
    return oldest != -1;
}

}
