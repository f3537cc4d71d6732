#pragma once

#include "ui/chat_lines.h"

namespace game {

enum class ChatColor : int;

/// What the screen shows online only: the chat, who killed whom, and the others' floating names.
class MultiplayerUI : public Component {
public:
    static inline Ref<MultiplayerUI> Instance;
    enum Channel : int { None = 0, Public = 1, Team = 2 };

    // Set with the scene
    Ref<Canvas> myCanvas;
    Ref<UiGroup> myCanvasGroup;
    Template nameTag; // a floating name with health and armour
    ChatUIResources chat;
    Template deathMessageTemplate;
    Ref<Canvas> deathMessagesCanvas;
    Ref<SceneObject> deathMessagesParent;

    bool IsVisible() const;
    void ShowMultiplayerUI();
    void HideMultiplayerUI();
    void ShowChat();
    void HideChat();
    void ToggleDeathMessages(bool on);

    // The text is safe to show (`ShownText`); sender 0: the game itself
    void AddChatMessage(int sender, ChatColor color, const std::string &text, int channel);
    void AddDeathMessage(int killer, int weapon, int victim); // killer 0: nobody

    // Controls of the chat
    void ChatButtonPressed(int channel); // opens, changes or closes it
    void ChatInputChange();              // sends what was typed
    void ChatInputEdit();
    void HideChatButtonPressed();
    bool ChatOpen() const { return chatOpen; }
    bool Covers(const UiRect &name) const; // the chat, one of its keys or a notice lies over it

    // As it is now; the newest first
    std::array<std::shared_ptr<ChatMessageInfo>, 7> chatMessages;
    std::array<DeathMessageInfo, 5> deathMessages;

private:
    void OnCreated() override;
    void OnStart() override;
    void OnEnabled() override;
    enum View : int { Full = 0, Short = 1 };
    struct Layout { // lines below each other
        Ref<ChatLine> current;
        float y = 0;
    };
    void SetPieces(ChatMessageInfo &message, int sender, const std::string &text, int channel) const;
    ChatLine *GetChatLine(int view, int type, const ChatLine *current);
    void Put(ChatMessageInfo &message, int view, Layout &layout);
    void ResumeShortChat();
    void RebuildFullChat();
    void UpdateHideChatButton();
    void CloseChat();
    bool AdvanceShortChat(Layout &layout, bool &live);
    Routine ShortChatRoutine();
    Routine ChatOpenTimeout();
    Routine DeathMessagesRoutine();

    std::vector<Ref<ChatLine>> shortLinePool, fullLinePool;
    bool chatDirty = false, chatOpen = false;
    int chatChannel = None;
    float chatOpenTimeLeft = 0, lastChatSendTime = -10; // seconds
    RoutineHandle shortChatRoutine, openRoutine, deathMessagesRoutine;
};

void Say(const std::string &text, ChatColor color); // a line of the game itself in the chat

}
