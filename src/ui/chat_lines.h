#pragma once

#include "core/game.h"

#include <array>

namespace engine {
class TextInput;
}

namespace game {

/// A drawn line of the chat, or several that follow each other: writing with pictures, or one whose font knows more
/// scripts.
class ChatLine : public Component {
public:
    enum Kind : int { Classic = 0, Rich = 1 };

    Ref<UiRect> rect;
    Ref<Label> richText, classicText; // one of them
    bool used = false, hasAlpha = false;

    int Type() const { return classicText ? Classic : Rich; }
    void Show();
    void Hide();
    void SetText(const std::string &text);
    void AddText(const std::string &text); // below what it shows
    void SetAlpha(float alpha);            // of the dark edge; the text brings its own
    float Height() const;

private:
    void OnSetUp() override;
    Label &Text() const;
};

/// What the chat consists of.
struct ChatUIResources {
    Ref<Canvas> myCanvas;
    Ref<Image> chatButton, teamChatButton;
    Ref<TextInput> chatInputField;
    Ref<SceneObject> chatLines, fullChatLines; // the latest ones, and the open chat
    Ref<UiRect> fullChatContent;               // whose lines lie in this, the newest at the bottom
    Template coolLine, classicLine;
    Ref<Button> hideChatButton;
    Ref<Image> hideChatButtonImage;
};

/// One message in pieces, each with its colour.
class ChatMessageInfo {
public:
    Ref<ChatLine> chatLine; // its own while it fades
    std::vector<std::string> textParts, partColors;
    std::string alphaHex = "FF";
    float timeLeft = 0; // seconds in the short view
    bool hasSpecialChars = false;

    void SetMessage(std::vector<std::string> parts, std::vector<std::string> colors);
    void SetAlpha(float alpha);
    std::string GetRichText(bool withAlpha) const;

private:
    bool HasSpecialChars() const;
};

/// Who killed whom, and with what.
struct DeathMessageInfo {
    Ref<Label> text;
    Ref<UiRect> rect;
    float timeLeft = 0; // seconds
};

}
