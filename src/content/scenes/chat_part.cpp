#include "content/scenes/players_part.h"

#include "content/icons/glyph.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "ui/tutorial.h"

/// The chat, and who killed whom.
namespace content {

using namespace look;
using kit::Icon;

namespace {

constexpr int Order = 16; // above controls and small map, below the big one
constexpr Vec2 Corner{178, -6}, Size{336, 212};
constexpr float Margin = 10, KeyWidth = 50, RowHigh = kit::Row;
/// The latest messages lie between the small map and who killed whom, which ends before the keys at the right.
constexpr float BeforeKeys = 120;
constexpr float Deaths = 0.25f; // share of the screen's width

/// A line, or several that follow each other.
Template Line(bool rich) {
    return Template("Line", [rich](SceneObject &root) {
        UiRect &rect = root.Add<UiRect>();
        rect.SetAnchors({0, 1}, {1, 1});
        rect.SetSizeDelta({0, 20});
        Label &text = root.Add<Label>([](Label &label) {
            label.size = 13.5f;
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

/// The lower right corner of something that may lie on another layer, from this layer's upper left one.
Vec2 CornerOf(const UiRect &thing, const SceneObject &layer) {
    const UiRect &screen = *layer.Get<UiRect>();
    const Vec2 low = thing.LocalLow();
    return screen.FromScreen(thing.ToScreen({low.x + thing.Size().x, low.y})) - screen.LocalLow() -
           Vec2(0, screen.Size().y);
}

/// On narrow screens the small map is larger.
Vec2 MapCorner(const SceneObject &layer) {
    const MapUIManager *map = MapUIManager::Instance.Get();
    return map ? CornerOf(*map->miniMapMask, layer) : Vec2(0);
}

/// Where a notice of the game ends, 0 without one.
float BelowNotice(const SceneObject &layer) {
    const ObjectivesUI *objectives = ObjectivesUI::Instance.Get();
    if (!objectives || !objectives->NotificationVisible()) return 0;
    return -CornerOf(*objectives->notification->Get<UiRect>(), layer).y;
}

/// Beside the field while the chat is open; else below the small map, where it hides nobody.
class ChatKeyPlace : public Component {
public:
    Ref<SceneObject> openChat;
    Vec2 open{0, 0};
    float aside = 0;

private:
    void OnLateFrame() override {
        constexpr float BelowMap = 76; // and below what waits for him there
        const bool opened = openChat && openChat->IsActive();
        Get<UiRect>()->SetAnchoredPosition(opened ? open : Vec2(aside, MapCorner(*Object().Parent()).y - BelowMap));
    }
};

/// The latest messages, below his money and the time that he is wanted for, and beside the finger at the small map.
class LatestPlace : public Component {
    Ref<Tutorial> hints;

    void OnEnabled() override { OnLateFrame(); } // a line's height is measured next
    void OnStart() override {
        for (Tutorial *one : Object().Scene().All<Tutorial>())
            hints = one;
    }
    void OnLateFrame() override {
        constexpr float Top = 66, Edge = 12, Finger = 34;
        const bool pointsThere = hints && hints->minimapTouchTutorial && hints->minimapTouchTutorial->IsActiveInTree();
        const float aside = Edge + (pointsThere ? Finger : 0);
        const SceneObject &layer = *Object().Parent();
        const float top = std::max(Top, BelowNotice(layer));
        UiRect &rect = *Get<UiRect>();
        rect.SetOffsetLow({MapCorner(layer).x + aside, -top});
        rect.SetOffsetHigh({-BeforeKeys - Edge, -top});
    }
};

/// Who killed whom, below the keys at the upper edge, or below the open chat. There the rules begin, and go up.
class DeathsPlace : public Component {
public:
    Ref<SceneObject> openChat;

private:
    void OnLateFrame() override {
        constexpr float Top = 44, High = 98;
        const SceneObject &layer = *Object().Parent();
        const float chat = openChat->IsActiveInTree() ? -CornerOf(*openChat->Get<UiRect>(), layer).y : 0,
                    lowest = std::max({Top, BelowNotice(layer), chat}) + High;
        UiRect &rect = *Get<UiRect>();
        rect.SetOffsetLow({0, -lowest});
        rect.SetOffsetHigh({0, -lowest});
    }
};

Image &ChatKey(SceneObject &layer, const char *name, Icon icon, int number) {
    constexpr float FromEdge = 8;
    const Vec2 step{static_cast<float>(number) * (KeyWidth + 4), 0}, place = Corner + Vec2(Margin, Margin - Size.y);
    Button &key = kit::Key(layer, "", kit::Ground.WithAlpha(0.5f), icon);
    key.Object().SetName(name);
    key.Object().Need<UiRect>().Place(UpperLeft, place + step, {KeyWidth, RowHigh}, {0, 0});
    key.Object().Add<ChatKeyPlace>([&](ChatKeyPlace &made) {
        made.openChat = layer.Find("Open chat");
        made.open = place + step;
        made.aside = FromEdge + step.x;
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

    UiRect &latest = ui::NewRect(layer, "Latest", UpperLeft, {0, 0}, {0, 0}, {0, 1});
    latest.SetAnchors({0, 1}, {1 - Deaths, 1});
    latest.Object().Add<LatestPlace>();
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
    field.forTalk = true;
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
    UiRect &list = ui::NewRect(layer, "Deaths", UpperRight, {0, 0}, {0, 0});
    list.SetAnchors({1 - Deaths, 1}, {1, 1});
    list.Object().Add<DeathsPlace>().openChat = screen.chat.fullChatLines;
    screen.deathMessagesCanvas = layer.Get<Canvas>();
    screen.deathMessagesParent = list.Object();
    screen.deathMessageTemplate = Template("Death", [](SceneObject &root) {
        UiRect &rect = root.Add<UiRect>();
        rect.SetAnchors({0, 0.5f}, {1, 0.5f});
        rect.SetPivot({1, 0.5f});
        rect.SetSizeDelta({0, 15});
        root.Add<Label>([](Label &label) {
            label.size = 13;
            label.align = Label::Align::Right;
            label.bold = label.fits = true;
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
