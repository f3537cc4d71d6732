/*
 * Shows the chat and the list of kills in an online game. A message goes into an array of fixed
 * size, newest first, where it takes over the entry of the oldest. AddChatMessage then rebuilds
 * the full chat and marks the short one dirty, and ShortChatRoutine counts the four newest
 * messages down frame by frame and fades them. ChatButtonPressed swaps the short view for the full
 * one with its input field, until a second press or a timeout closes it. Kills go through
 * AddDeathMessage and a routine of their own. OnStart has to fill both arrays first; until then
 * the adding methods drop what they are given.
 */
#include "ui/multiplayer_ui.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/social_messages.h"
#include "ui/game_screen.h"
#include "ui/map_ui_manager.h"

#include <algorithm>

namespace game {

namespace {

// Both times include the fade: a message stands 13 seconds at full strength and fades over the
// last 2, a kill stands 10 and then fades.
constexpr float MessageStays = 15, KillStays = 12, Fades = 2; // seconds
// Slots 0 to 3 make up the short chat. This must stay below the size of chatMessages, as
// AddChatMessage reads the entry at this very index.
constexpr std::size_t ShortLines = 4;
constexpr float StaysOpen = 30, EditedStaysOpen = 15, BetweenMessages = 2;
constexpr Vec2 KillPlace{-120, 30};
constexpr float KillLine = 15; // units

std::string HexOf(ChatColor color) {
    const GameColors &colors = *GameColors::Instance;
    const auto hex = [](Color named) { return GameColors::ColorToHexString(named); };
    switch (color) {
    case ChatColor::Red:
        return "FF5445";
    case ChatColor::RobberGrey:
        return hex(colors.robberGrey);
    case ChatColor::CopBlue:
        return hex(colors.copBlue);
    case ChatColor::RobberGreen:
        return hex(colors.robberGreen);
    case ChatColor::RobberRed:
        return hex(colors.robberRed);
    case ChatColor::CopBlueBr:
        return hex(colors.copBlueBrighter);
    case ChatColor::Orange:
        return hex({1, 0.5f, 0});
    // The value may be cast from a number in a network message, so one that fits no case lands
    // here and gives white.
    default:
        return "FFFFFF";
    }
}

/// The last one becomes the first, and is filled anew.
template <class List> auto &Rotate(List &list) {
    // A B C becomes C A B and C is returned. Nothing is created or freed, so the labels and
    // message objects are used again and the list stays ordered from newest to oldest.
    std::rotate(list.begin(), list.end() - 1, list.end());
    return list.front();
}

/// Two of them have to share a line.
std::string ShortName(int player) {
    constexpr int Longest = 14;
    MPPlayersList &players = *MPClient::Instance->playersList;
    std::string shown = players.GetDisplayName(player, true, true);
    const std::string name = Label::Plain(players.GetPlayerInfo(player)->playerName);
    // A name of 20 UTF-16 units keeps 13 and gets the ellipsis, 14 in all; one of exactly 14 stays
    // whole. The last occurrence is replaced, so the same letters further ahead stay untouched.
    if (Utf16Length(name) > Longest)
        shown.replace(shown.rfind(name), name.size(), CutToUtf16Length(name, Longest - 1) + "…");
    return shown;
}

void HideAll(const std::vector<Ref<ChatLine>> &lines) {
    for (const Ref<ChatLine> &line : lines)
        line->Hide();
}

}

void MultiplayerUI::OnCreated() { Instance = *this; }

void MultiplayerUI::OnStart() {
    // The objects are made once and only rotated later. Until then the first slot is null, by
    // which AddChatMessage knows that it is too early.
    for (std::shared_ptr<ChatMessageInfo> &message : chatMessages)
        message = std::make_shared<ChatMessageInfo>();
    // Without a chat canvas the labels for kills are not copied either, and AddDeathMessage,
    // finding no text, shows nothing.
    if (!chat.myCanvas) return;
    chat.myCanvas->Object().SetActive(Online());
    HideChat();
    for (DeathMessageInfo &message : deathMessages) {
        SceneObject &label = deathMessageTemplate.Copy(deathMessagesParent.Get());
        message.text = label.Get<Label>();
        message.rect = label.Get<UiRect>();
        label.SetActive(false);
    }
}

/// Routines have ended when it was switched off.
void MultiplayerUI::OnEnabled() {
    for (DeathMessageInfo &message : deathMessages) {
        if (!message.text) return;
        // No routine is left to count these down, so a label still showing would stay for good.
        // Chat messages keep their remaining time instead and go on from there.
        message.timeLeft = 0;
        message.text->Object().SetActive(false);
    }
    chatOpenTimeLeft = 0;
    ResumeShortChat();
}

// The whole layer

bool MultiplayerUI::IsVisible() const { return myCanvas && myCanvas->IsEnabled(); }

void MultiplayerUI::ShowMultiplayerUI() {
    // A call made while the screen is covered is not remembered; it has to be repeated afterwards.
    if (GameScreen::Covered()) return;
    myCanvas->SetEnabled(true);
    if (myCanvasGroup) myCanvasGroup->SetEnabled(true);
    ShowChat();
    ToggleDeathMessages(true);
}

void MultiplayerUI::HideMultiplayerUI() {
    myCanvas->SetEnabled(false);
    if (myCanvasGroup) myCanvasGroup->SetEnabled(false);
    HideChat();
    ToggleDeathMessages(false);
}

void MultiplayerUI::ToggleDeathMessages(bool on) {
    // Only the canvas is switched. DeathMessagesRoutine runs on, so kills grow old unseen.
    if (deathMessagesCanvas) deathMessagesCanvas->SetEnabled(on);
}

void MultiplayerUI::ShowChat() {
    if (!chat.myCanvas || !Online()) return;
    chat.chatButton->Object().SetActive(true);
    chat.teamChatButton->Object().SetActive(true);
    chat.myCanvas->SetEnabled(true);
    if (!chatOpen) ResumeShortChat();
}

// Takes away the lines but does not stop ShortChatRoutine. Messages go on ageing while hidden, and
// ShowChat brings back just those with time left.
void MultiplayerUI::HideChat() {
    if (!chat.myCanvas) return;
    CloseChat();
    chat.myCanvas->SetEnabled(false);
    chat.chatButton->Object().SetActive(false);
    chat.teamChatButton->Object().SetActive(false);
    chat.chatLines->SetActive(false);
}

// Messages

void MultiplayerUI::AddChatMessage(int sender, ChatColor color, const std::string &text, int channel) {
    if (!IsActiveAndEnabled() || !chatMessages.front() || !chat.myCanvas) return;
    ChatMessageInfo &message = *Rotate(chatMessages);
    // The message that was fourth now stands at index 4, outside the short chat. Its time must be
    // 0, or ResumeShortChat, which looks through all slots, would still count it as live.
    chatMessages[ShortLines]->timeLeft = 0;
    if (sender == 0)
        message.SetMessage({text}, {HexOf(color)});
    else
        SetPieces(message, sender, text, channel);
    // The reused entry may still carry the alpha of its last fade.
    message.SetAlpha(1);
    message.timeLeft = MessageStays;
    chatDirty = true;
    RebuildFullChat();
    ResumeShortChat();
}

/// Clan and name before what a player says, so that no line of his looks like one of the game's.
void MultiplayerUI::SetPieces(ChatMessageInfo &message, int sender, const std::string &text, int channel) const {
    MPClient &client = *MPClient::Instance;
    MPPlayersList &players = *client.playersList;
    const std::string player = GameColors::ColorToHexString(players.GetPlayerData(sender).playerColor);
    const MPPlayerInfo *record = players.GetPlayerInfo(sender);
    const int clanId = record ? record->playerClan : 0;
    const auto clan = clanId > 0 ? client.clanList.FindClanById(clanId) : nullptr;

    // The two lists run side by side: piece i is drawn in colour i. Filling them through `add`
    // alone keeps them equally long.
    std::vector<std::string> parts, colors;
    const auto add = [&](std::string part, const std::string &color) {
        parts.push_back(std::move(part));
        colors.push_back(color);
    };
    if (channel == Team) {
        const MPPlayerInfo *me = client.myPlayerInfo();
        // The colour follows the team of the player at this screen, not the sender's. Without a
        // record of his own it is the robbers' red.
        const bool cop = me && me->playerTeam == Number(game::Team::Cops);
        add(clan ? "<i>(Team)</i> " : "<i>(Team)</i>", HexOf(cop ? ChatColor::CopBlueBr : ChatColor::RobberRed));
    }
    // A tag whose clan colour is "FFFFFF" takes the player's colour; with any other it keeps the
    // clan's.
    if (clan) add("[" + Label::Plain(clan->tag) + "] ", clan->color == "FFFFFF" ? player : clan->color);
    add(players.GetDisplayName(sender, false, false), player);
    add(": " + text, "FFFFFF");
    message.SetMessage(std::move(parts), std::move(colors));
}

ChatLine *MultiplayerUI::GetChatLine(int view, int type, const ChatLine *current) {
    std::vector<Ref<ChatLine>> &pool = view == Full ? fullLinePool : shortLinePool;
    // Lines are handed out in pool order, so a current line of the right type is met before a free
    // one, and the text joins it. Without a current line the first free one is taken, and if there
    // is none the pool grows.
    for (const Ref<ChatLine> &line : pool)
        if (line->Type() == type && (!line->used || line == current)) return line.Get();
    const Template &made = type == ChatLine::Rich ? chat.coolLine : chat.classicLine;
    SceneObject &parent = view == Full ? chat.fullChatContent->Object() : *chat.chatLines;
    return pool.emplace_back(made.Copy(&parent).Need<ChatLine>()).Get();
}

/// Below the last, or within the last line when both are of one kind.
void MultiplayerUI::Put(ChatMessageInfo &message, int view, Layout &layout) {
    const int type = message.hasSpecialChars ? ChatLine::Classic : ChatLine::Rich;
    ChatLine &line = *GetChatLine(view, type, layout.current.Get());
    if (line.used) {
        layout.y += line.Height();
        line.AddText(message.GetRichText(false));
    } else {
        line.SetText(message.GetRichText(false));
        line.Show();
        line.SetAlpha(1);
    }
    line.rect->SetAnchoredPosition({line.rect->AnchoredPosition().x, layout.y - line.Height() / 2});
    layout.y -= line.Height();
    layout.current = line;
}

void MultiplayerUI::RebuildFullChat() {
    HideAll(fullLinePool);
    Layout layout;
    // Goes from the oldest to the newest, so the newest ends at the bottom. Slots not yet filled
    // have no parts and are passed over. As this runs for a closed chat too, opening it only has
    // to switch the view on.
    for (auto message = chatMessages.rbegin(); message != chatMessages.rend(); ++message)
        if (!(*message)->textParts.empty()) Put(**message, Full, layout);
    chat.fullChatContent->SetHeight(-layout.y);
}

// The latest ones, for a few seconds

void MultiplayerUI::ResumeShortChat() {
    const auto live = [](const std::shared_ptr<ChatMessageInfo> &message) { return message && message->timeLeft > 0; };
    if (!chat.myCanvas || PlayerData::Instance->GetHideChat()) return;
    if (std::none_of(chatMessages.begin(), chatMessages.end(), live)) return;
    // An open chat keeps the short lines off, yet the routine below starts all the same, so
    // messages age behind the full view.
    if (!chatOpen) chat.chatLines->SetActive(true);
    if (!shortChatRoutine) Start(shortChatRoutine, ShortChatRoutine());
}

Routine MultiplayerUI::ShortChatRoutine() {
    for (bool live = true; live;) {
        Layout layout;
        // False means that the pass broke off half-way, so it is repeated within the same frame
        // from an empty layout. The repeated pass is dirty and takes no time off, hence it cannot
        // break off again.
        while (!AdvanceShortChat(layout, live))
            layout = {};
        co_await NextFrame();
    }
    chat.chatLines->SetActive(false);
}

/// False when the lines must be laid out anew: one has gone, or fades on a line of its own from now on.
bool MultiplayerUI::AdvanceShortChat(Layout &layout, bool &live) {
    live = false;
    if (chatDirty) {
        HideAll(shortLinePool);
        // The hidden lines are about to be given out anew, so no message may hold on to its former
        // one.
        for (const std::shared_ptr<ChatMessageInfo> &message : chatMessages)
            message->chatLine = nullptr;
    }
    for (std::size_t slot = ShortLines; slot-- > 0;) {
        ChatMessageInfo &message = *chatMessages[slot];
        if (message.timeLeft <= 0) continue;
        // Time is taken off in clean passes only. Otherwise a message counted before the pass
        // broke off would lose the same frame twice.
        if (!chatDirty) message.timeLeft -= Time::Delta();
        const bool gone = message.timeLeft <= 0, fades = message.timeLeft <= Fades;
        // A message going from 2.01 to 1.99 seconds may still share a line with others and has no
        // chatLine. It breaks the pass off here and gets its own line in the next one.
        if (gone || (fades && !message.chatLine && !chatDirty)) {
            message.timeLeft = std::max(0.0f, message.timeLeft);
            chatDirty = true;
            return false;
        }
        live = true;
        if (!fades) {
            if (chatDirty) Put(message, Short, layout);
            continue;
        }
        if (chatDirty) {
            // Cutting the layout before and after leaves the message alone on its line. SetText
            // below replaces the line's whole text and would wipe out a neighbour.
            layout.current = nullptr;
            Put(message, Short, layout);
            message.chatLine = std::exchange(layout.current, nullptr);
        }
        // With 0.5 seconds left the alpha is 0.25.
        message.SetAlpha(message.timeLeft / Fades);
        message.chatLine->SetText(message.GetRichText(true));
    }
    chatDirty = false;
    return true;
}

// Writing

void MultiplayerUI::ChatButtonPressed(int channel) {
    // From closed, Public opens the chat, Team then changes the channel, and Team once more closes
    // it. None closes an open chat and does nothing to a closed one.
    if (chatOpen && (channel == None || channel == chatChannel)) {
        CloseChat();
        ResumeShortChat();
        return;
    }
    if (channel == None) return;
    const Color chosen = GameColors::Instance->teamColor();
    chat.chatButton->color = channel == Public ? chosen : colors::White;
    chat.teamChatButton->color = channel == Team ? chosen : colors::White;
    chatChannel = channel;
    // Changing the channel of an open chat leaves its timer and the typed text as they are.
    if (!chatOpen) {
        chat.chatLines->SetActive(false);
        chat.fullChatLines->SetActive(true);
        chat.chatInputField->Object().SetActive(true);
        if (Input::KeysInUse()) chat.chatInputField->Focus(); // the mouse looks around meanwhile
        chatOpenTimeLeft = StaysOpen;
        Start(openRoutine, ChatOpenTimeout());
    }
    chatOpen = true;
    UpdateHideChatButton();
}

void MultiplayerUI::CloseChat() {
    Stop(openRoutine);
    chatOpenTimeLeft = 0;
    chatChannel = None;
    chatOpen = false;
    chat.chatButton->color = chat.teamChatButton->color = colors::White;
    chat.fullChatLines->SetActive(false);
    chat.chatInputField->Object().SetActive(false);
}

Routine MultiplayerUI::ChatOpenTimeout() {
    while (chatOpenTimeLeft > 0) {
        const bool writes = Input::KeysInUse() && chat.chatInputField->IsFocused(); // or his next letters would steer
        if (!writes) chatOpenTimeLeft -= Time::Delta();
        co_await NextFrame();
    }
    // Goes through the button's closing branch because CloseChat alone would not bring the short
    // chat back.
    ChatButtonPressed(None);
}

void MultiplayerUI::ChatInputEdit() {
    // With 20 seconds left an edit changes nothing; with 10 left it gives 30 again.
    if (chatOpenTimeLeft < EditedStaysOpen) chatOpenTimeLeft = StaysOpen;
}

void MultiplayerUI::ChatInputChange() {
    const std::string text = chat.chatInputField->Text();
    if (text.empty()) return;
    MPClient &client = *MPClient::Instance;
    const MPPlayerInfo *me = client.myPlayerInfo();
    // An admin is exempt from muting, but not from the wait between messages.
    const MuteChatMode muted = me && me->isAdmin == 1 ? MuteChatMode::None : client.serverInfo.muteChatMode;
    // A refusal is a line of the game in this player's own chat; nothing is sent.
    const auto refuse = [this](const char *why) { AddChatMessage(0, ChatColor::Red, why, Public); };
    if (muted == MuteChatMode::All) {
        refuse("ADMIN: All chats are muted!");
    } else if (muted == MuteChatMode::Public && chatChannel != Team) {
        refuse("ADMIN: Public chat is muted! You can use team chat!");
    } else if (muted == MuteChatMode::Team && chatChannel == Team) {
        refuse("ADMIN: Team chat is muted! You can use public chat!");
    } else if (Time::Now() - lastChatSendTime > BetweenMessages) {
        // Only a message really sent starts the wait anew. The field begins at -10, so the first
        // one passes even at time 0.
        lastChatSendTime = Time::Now();
        client.SendChatMessage(text, chatChannel);
    } else { // he needn't write it again
        return refuse("ANTI-SPAM: Please don't spam the chat!");
    }
    // Text refused for muting is emptied too; only the spam branch returns before this.
    chat.chatInputField->Set("");
}

bool MultiplayerUI::Covers(const UiRect &name) const {
    const Vec2 middle = name.ToScreen(name.LocalLow() + name.Size() * 0.5f);
    const auto over = [&](const SceneObject &object, float width = 0) {
        // Widening the rectangle by half a name on each side lets one point stand for the whole
        // name. A rectangle of 100 by 20 covers a middle from -24 to 124 across and from -8 to 28
        // upwards, measured from its low corner.
        constexpr Vec2 Half{24, 8}; // of a short name with its bars
        const UiRect &rect = *object.Get<UiRect>();
        const Vec2 place = rect.FromScreen(middle) - rect.LocalLow(),
                   end = Vec2(width > 0 ? width : rect.Size().x, rect.Size().y) + Half;
        return object.IsActiveInTree() && place.x > -Half.x && place.x < end.x && place.y > -Half.y && place.y < end.y;
    };
    if (const MapUIManager *map = MapUIManager::Instance.Get(); map && map->miniNotifications->IsEnabled())
        if (over(map->miniNotifications->Object(), map->miniNotifications->PreferredWidth())) return true;
    if (!chat.myCanvas || !chat.myCanvas->IsActiveAndEnabled()) return false;
    return over(*chat.fullChatLines) || over(chat.chatButton->Object().GetAbove<Button>()->Object()) ||
           over(chat.teamChatButton->Object().GetAbove<Button>()->Object());
}

void MultiplayerUI::HideChatButtonPressed() {
    // Only the setting changes here. ResumeShortChat reads it when it next runs, as when the chat
    // is closed.
    PlayerData::Instance->SetHideChat(!PlayerData::Instance->GetHideChat());
    UpdateHideChatButton();
}

void MultiplayerUI::UpdateHideChatButton() {
    constexpr float Off = 64 / 255.0f;
    chat.hideChatButtonImage->color = colors::White.WithAlpha(PlayerData::Instance->GetHideChat() ? 1 : Off);
}

void Say(const std::string &text, ChatColor color) { Tell(&MultiplayerUI::AddChatMessage, 0, color, text, 0); }

const Hears<ChatMessage> chatMessages([](const ChatMessage &message) {
    // SetPieces reads the sender's data without a test, so messages of players no longer connected
    // are dropped. Sender 0 is the game and needs no entry in the list.
    if (message.sender != 0 && !Client().playersList->IsPlayerConnected(message.sender)) return;
    Tell(&MultiplayerUI::AddChatMessage, message.sender, static_cast<ChatColor>(message.color), ShownText(message.text),
        message.chat);
});

// Who killed whom

void MultiplayerUI::AddDeathMessage(int killer, int weapon, int victim) {
    const MPPlayersList &players = *MPClient::Instance->playersList;
    const auto known = [&](int player) { return player == 0 || players.IsPlayerConnected(player); };
    if (!IsActiveAndEnabled() || !deathMessages.front().text || !known(killer) || !known(victim)) return;
    DeathMessageInfo &message = Rotate(deathMessages);
    // Sprites count from 0 and weapons from 1: weapon 5 gives "<sprite=4> ".
    const std::string icon = "<sprite=" + std::to_string(weapon - 1) + "> ";
    message.text->SetText((killer == 0 ? "" : ShortName(killer) + " ") + icon + ShortName(victim));
    message.timeLeft = KillStays;
    // Kills all start with the same time, so the live ones stand together at the front and the
    // loop may end at the first dead one. The newest lies at height 30, the third at 60.
    for (std::size_t i = 0; i < deathMessages.size() && deathMessages[i].timeLeft > 0; ++i)
        deathMessages[i].rect->SetAnchoredPosition(KillPlace + Vec2(0, static_cast<float>(i) * KillLine));
    message.text->color = colors::White;
    message.text->Object().SetActive(true);
    if (!deathMessagesRoutine) Start(deathMessagesRoutine, DeathMessagesRoutine());
}

Routine MultiplayerUI::DeathMessagesRoutine() {
    for (bool live = true; live;) {
        live = false;
        for (DeathMessageInfo &message : deathMessages) {
            if (message.timeLeft <= 0) continue;
            live = true;
            // Stopping at exactly 0 makes the comparison below hold once, in the frame in which
            // the label goes.
            message.timeLeft = std::max(0.0f, message.timeLeft - Time::Delta());
            message.text->color.a = std::min(1.0f, message.timeLeft / Fades);
            if (message.timeLeft == 0) message.text->Object().SetActive(false);
        }
        co_await NextFrame();
    }
}

}
