#include "content/scenes/players_part.h"

#include "content/icons/glyph.h"
#include "ui/multiplayer_ui.h"

/// The chat, and who killed whom.
namespace content {

using namespace look;
using kit::Icon;

namespace {

constexpr int Order = 16; // above controls and small map, below the big one
constexpr Vec2 Corner{178, -6}, Size{336, 212};
constexpr float Margin = 10, KeyWidth = 50, RowHigh = kit::Row;

/// A line, or several that follow each other.
Template Line(bool rich) {
    return Template("Line", [rich](SceneObject &root) {
        UiRect &rect = root.Add<UiRect>();
        rect.SetAnchors({0, 1}, {1, 1});
        rect.SetSizeDelta({0, 20});
        Label &text = root.Add<Label>([](Label &label) {
            label.size = kit::Body;
            label.upright = Label::Upright::Top;
            label.ground = kit::Ground;
            label.outline = {0, 0, 0, 1};
            label.takesFingers = false;
        });
        root.Add<ChatLine>([&](ChatLine &line) { (rich ? line.richText : line.classicText) = text; });
    });
}

/// Lit while the latest messages are hidden.
SpritePtr CrossedEye() {
    return icons::Own([](Glyph &glyph) {
        glyph
            .Area({{-0.88f, 0}, {-0.5f, 0.38f}, {0, 0.52f}, {0.5f, 0.38f}, {0.88f, 0}, {0.5f, -0.38f}, {0, -0.52f},
                      {-0.5f, -0.38f}},
                0.05f)
            .Cut()
            .Ring({0, 0}, 0.3f, 0.075f)
            .Line({-0.6f, 0.7f}, {0.7f, -0.6f}, 0.1f)
            .Add()
            .Line({-0.7f, 0.6f}, {0.6f, -0.7f}, 0.08f);
    });
}

/// Below the picture that the rules paint in the side's colour while its chat is open. Esc presses it there.
class ChosenBar : public Component {
public:
    Ref<Image> icon;

private:
    void OnLateFrame() override {
        Image &bar = *Get<Image>();
        bar.takesFingers = icon->color != colors::White;
        bar.color = Gold.WithAlpha(bar.takesFingers ? 1 : 0);
    }
};

/// Beside the field while the chat is open; else below the small map, where it hides nobody.
class ChatKeyPlace : public Component {
public:
    Ref<SceneObject> openChat;
    Vec2 open{0, 0}, closed{0, 0};

private:
    void OnLateFrame() override {
        Get<UiRect>()->SetAnchoredPosition(openChat && openChat->IsActive() ? open : closed);
    }
};

Image &ChatKey(SceneObject &layer, const char *name, Icon icon, int number) {
    constexpr Vec2 BelowMap{8, -205};
    const Vec2 step{static_cast<float>(number) * (KeyWidth + 4), 0}, place = Corner + Vec2(Margin, Margin - Size.y);
    Button &key = kit::Key(layer, "", kit::Ground.WithAlpha(0.5f), icon);
    key.Object().SetName(name);
    key.Object().Need<UiRect>().Place(UpperLeft, place + step, {KeyWidth, RowHigh}, {0, 0});
    key.Object().Add<ChatKeyPlace>([&](ChatKeyPlace &made) {
        made.openChat = layer.Find("Open chat");
        made.open = place + step;
        made.closed = BelowMap + step;
    });
    key.face->Get<Image>()->edge = 0;
    Image &picture = *key.face->Object().Find("Icon")->Get<Image>();
    Image &bar = ui::NewImage(key.face->Object(), "Close chat", Below, {0, 4}, {30, 4}, Gold);
    bar.corner = 2;
    bar.takesFingers = false;
    bar.Object().Add<ChosenBar>().icon = picture;
    return picture;
}

void MakeTalk(SceneObject &layer, MultiplayerUI &screen) {
    ChatUIResources &chat = screen.chat;
    chat.myCanvas = layer.Get<Canvas>();
    chat.coolLine = Line(true);
    chat.classicLine = Line(false);

    constexpr Vec2 BelowMoney{Corner.x + Margin, -66}; // and below the time that he is wanted for
    UiRect &latest = ui::NewRect(layer, "Latest", UpperLeft, BelowMoney, {Size.x - 3.5f * Margin, 0}, {0, 1});
    chat.chatLines = latest.Object();

    Image &ground = ui::NewImage(layer, "Open chat", UpperLeft, {0, 0}, {0, 0}, kit::Ground);
    ground.Get<UiRect>()->Place(UpperLeft, Corner, Size, {0, 1});
    ground.corner = 14;
    ground.shadow = 8;
    chat.fullChatLines = ground.Object();
    UiRect &window = ui::NewRect(ground.Object(), "Window", Middle, {0, 0}, {0, 0});
    window.Fill(Margin, Margin + RowHigh, Margin, 6);
    window.Object().Add<Clipping>();
    UiRect &lines = ui::NewRect(window.Object(), "Lines", Below, {0, 0}, {0, 0}, {0.5f, 0});
    lines.SetAnchors({0, 0}, {1, 0});
    chat.fullChatContent = lines;

    constexpr int LongestMessage = 88, EyeWidth = 40;
    TextInput &field =
        ui::NewTextInput(ground.Object(), "Chat text", Middle, {0, 0}, {0, 0}, "Write to the others", LongestMessage);
    field.label->size = field.placeholder->size = 16;
    UiRect &place = *field.Get<UiRect>();
    place.SetAnchors({0, 0}, {1, 0});
    place.SetPivot({0.5f, 0});
    place.SetOffsetLow({Margin + 2 * KeyWidth + 8, Margin + 4});
    place.SetOffsetHigh({-Margin - EyeWidth - 4, Margin + RowHigh - 4});
    field.Submitted.Add(&screen, [&screen](const std::string &) { screen.ChatInputChange(); });
    field.Changed.Add(&screen, [&screen](const std::string &) { screen.ChatInputEdit(); });
    chat.chatInputField = field;

    Button &hide = kit::Key(ground.Object(), "", kit::Lifted, Icon::Eye);
    hide.Object().SetName("Hide chat");
    hide.Object().Need<UiRect>().Place(LowerRight, {-Margin, Margin}, {EyeWidth, RowHigh}, {1, 0});
    hide.Pressed.Add(&screen, &MultiplayerUI::HideChatButtonPressed);
    chat.hideChatButton = hide;
    chat.hideChatButtonImage = hide.face->Object().Find("Icon")->Get<Image>();
    chat.hideChatButtonImage->sprite = CrossedEye();

    chat.chatButton = ChatKey(layer, "Chat", Icon::Globe, 0);
    chat.teamChatButton = ChatKey(layer, "Team chat", Icon::People, 1);
    for (int channel : {MultiplayerUI::Public, MultiplayerUI::Team})
        (channel == MultiplayerUI::Public ? chat.chatButton : chat.teamChatButton)
            ->Object()
            .GetAbove<Button>()
            ->Pressed.Add(&screen, [&screen, channel] { screen.ChatButtonPressed(channel); });
}

void MakeDeaths(SceneObject &layer, MultiplayerUI &screen) {
    // Below the upper edge: there the rules begin, and go up. On narrow screens the chat lies above.
    const float lowest = layer.Get<Canvas>()->Size().x > 700 ? 101 : 165;
    SceneObject &list = ui::NewRect(layer, "Deaths", UpperRight, {0, -lowest}, {0, 0}).Object();
    screen.deathMessagesCanvas = layer.Get<Canvas>();
    screen.deathMessagesParent = list;
    screen.deathMessageTemplate = Template("Death", [](SceneObject &root) {
        root.Add<UiRect>().Place(Middle, {0, 0}, {260, 15}, {1, 0.5f});
        root.Add<Label>([](Label &label) {
            label.size = 13;
            label.align = Label::Align::Right;
            label.bold = true;
            label.outline = {0, 0, 0, 0.9f};
            label.sprites = icons::For(icons::Label::Weapons);
            label.wraps = label.takesFingers = false;
        });
    });
}

}

void MakeChat(GameScene &game) {
    MultiplayerUI &screen = *game.scene.All<MultiplayerUI>().front();
    MakeTalk(kit::Layer(game.scene, "Chat layer", Order), screen);
    SceneObject &deaths = kit::Layer(game.scene, "Deaths layer", Order - 1);
    deaths.Get<Canvas>()->takesFingers = false;
    MakeDeaths(deaths, screen);
}

static const ScenePart part{97, MakeChat};

}
