#pragma once

#include "ui/known_player.h"

#include "core/game.h"

#include <array>

namespace engine {
class TextInput;
}

namespace game {

/// What was said with one friend.
class PMChatInfo {
public:
    explicit PMChatInfo(int player) { Restart(player); }
    void Restart(int player);
    void AddMessage(std::string line);
    std::string GetText() const;
    bool IsPartnerPresent() const { return partner.IsThere(); }

    KnownPlayer partner;
    bool unread = false;
    std::array<std::string, 10> messages; // the newest last
    float startTime = 0;                  // seconds
};

/// Private messages between friends on the same server.
class PMChatDialog : public Component {
public:
    // Set with the scene
    Ref<Label> participantsText, messagesText;
    Ref<UiRect> messagesContent;
    Ref<TextInput> inputField;

    bool active = false;
    int unreadMessages = 0; // conversations with something new
    std::vector<PMChatInfo> chats;
    int currentChat = -1;
    float lastSendTime = -10;

    void Show(int player); // 0: the conversation that is chosen already
    void Hide();
    void UpdateInfo();
    bool ShowUnreadPM(); // chooses the oldest; false: there is none
    void SendPrivateMessage();
    void OnPrivateMessageReceived(int sender, const std::string &text);

private:
    void OnDisabled() override;
    int CreatePMChat(int player);
    PMChatInfo *Current();
};

}
