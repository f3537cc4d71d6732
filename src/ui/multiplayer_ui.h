#pragma once

#include "core/game.h"

namespace game {

enum class ChatColor : int;

class MultiplayerUI : public Component {
public:
    static inline Ref<MultiplayerUI> Instance;
    Ref<Canvas> myCanvas;
    Ref<UiGroup> myCanvasGroup;
    Template nameTag; // a floating name with health and armour
    bool IsVisible() const;
    void ShowMultiplayerUI();
    void HideMultiplayerUI();
    void ShowChat();
    void HideChat();
    void ToggleDeathMessages(bool on);
    void AddChatMessage(int sender, ChatColor color, const std::string &text, int chat);
    void AddDeathMessage(int killer, int weapon, int victim);

private:
    void OnCreated() override;
};

}
