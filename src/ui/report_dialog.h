#pragma once

#include "core/game.h"

namespace engine {
class TextInput;
class Toggle;
}

namespace game {

/// Reports a player to the game's makers.
class ReportDialog : public Component {
public:
    Ref<Label> infoText, buttonText;
    Ref<TextInput> inputField;
    Ref<Toggle> includeChatToggle;

    bool active = false;
    int player = 0;
    std::string playerName; // as the server knows it
    float lastSendTime = 0;
    int reportCount = 0; // in this game
    bool waitingResponse = false;
    bool sent = false; // what the dialog shows now

    void Show(int player);
    void Hide(int next); // see `PlayersDialogs::Next`
    void SendButtonPressed();
    void ReportResponseReceived(int answer); // 1 sent, 2 not

private:
    void OnDisabled() override { active = false; }
};

}
