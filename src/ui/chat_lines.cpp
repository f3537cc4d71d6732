/*
 * Keeps chat messages as coloured parts and shows text in lines that fit their height to it. A
 * ChatMessageInfo builds the rich text and passes its alpha on to its ChatLine, if it has one.
 */
#include "ui/chat_lines.h"

#include "engine/text.h"
#include "engine/ui.h"

#include <algorithm>

namespace game {

void ChatLine::OnSetUp() { rect = Get<UiRect>(); }

Label &ChatLine::Text() const { return classicText ? *classicText : *richText; }

void ChatLine::Show() {
    Object().SetActive(true);
    used = true;
}

void ChatLine::Hide() {
    Object().SetActive(false);
    used = hasAlpha = false;
}

// The height is measured after the text is set, since it depends on it.
void ChatLine::SetText(const std::string &text) {
    Text().SetText(text);
    rect->SetHeight(Text().PreferredHeight());
}

void ChatLine::AddText(const std::string &text) { SetText(Text().Text() + "\n" + text); }

void ChatLine::SetAlpha(float alpha) {
    Text().outline.a = Clamp01(alpha);
    hasAlpha = alpha < 1;
}

float ChatLine::Height() const { return rect->Size().y; }

void ChatMessageInfo::SetMessage(std::vector<std::string> parts, std::vector<std::string> colors) {
    textParts = std::move(parts);
    partColors = std::move(colors);
    // The line belonged to the former text, so a new one has to be assigned.
    chatLine = nullptr;
    hasSpecialChars = HasSpecialChars();
}

bool ChatMessageInfo::HasSpecialChars() const {
    return std::any_of(textParts.begin(), textParts.end(), [](const std::string &part) {
        // Bytes of UTF-8 letters count as special whether char is signed or not: they are either
        // negative or above 126.
        return std::any_of(part.begin(), part.end(), [](char c) { return c < 32 || c > 126; });
    });
}

void ChatMessageInfo::SetAlpha(float alpha) {
    // An alpha of 0.5 gives 127 and so "7F"; negative values become "00".
    alphaHex = fmt::format("{:02X}", std::max(0, static_cast<int>(alpha * 255)));
    if (chatLine) chatLine->SetAlpha(alpha);
}

std::string ChatMessageInfo::GetRichText(bool withAlpha) const {
    std::string text;
    // Each part needs its own color, or at() throws.
    for (std::size_t i = 0; i < textParts.size(); ++i)
        text += "<color=#" + partColors.at(i) + (withAlpha ? alphaHex : "") + ">" + textParts[i] + "</color>";
    return text;
}

}
