/*
 * Builds the online menu: a bar of keys along the top, the components behind its pages, the pages
 * that registered themselves as parts, and a message panel. MakeOnlineMenu adds MPMainMenu and the
 * page components first, because the keys and the page parts reach them through it. The widgets
 * that change later are handed over as references in MPMainMenu and its MainButtons. Afterwards
 * BarFit refits the bar in each late frame, OverList shifts the message, and Shine runs a light
 * over quick join. BarFit is filled in two steps, by MakePageKeys and then MakeOwnKeys, so these
 * two must run in that order.
 */
#include "content/scenes/online_menu.h"

#include "engine/time.h"
#include "menu/blocked_page.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/games_page.h"
#include "menu/leaderboards.h"
#include "menu/main_menu.h"
#include "menu/main_menu_clan_page.h"
#include "menu/mp_main_menu.h"
#include "menu/mp_settings_page.h"
#include "menu/stats_page.h"
#include "multiplayer/ping_servers.h"

namespace content {

using namespace look;
using namespace kit;
using game::MPMainMenu;

namespace {

// BarY is measured down from the bar's upper edge. WordsFrom counts from the key's edge, so
// children of the face subtract FaceInset. With 3 on either side, two neighbouring faces stand 6
// apart although their keys touch.
constexpr float BarY = -30.8f, KeyHigh = 40, KeyWide = 55, FaceInset = 3, WordsFrom = 40, RightEdge = 10.5f;

/// Keys lie edge to edge; their faces leave the gaps. Icon and words stand at fixed places, so that the rules can tell
/// a key's width by its words.
void FitBarKey(Button &key, Vec2 anchor) {
    UiRect &rect = *key.Get<UiRect>();
    rect.Place(anchor, {0, BarY}, {KeyWide, KeyHigh});
    SceneObject &face = key.face->Object();
    face.Get<UiRect>()->Fill(FaceInset, 0, FaceInset, 0);
    // 23 from the key's edge is 20 from the face's edge. Icon, bar and text are each looked up
    // first, since a key may lack some of them.
    if (SceneObject *icon = face.Find("Icon")) icon->Get<UiRect>()->Place(Left, {23 - FaceInset, 1}, Vec2(23));
    if (SceneObject *bar = face.Find("Bar")) bar->Get<UiRect>()->SetWidth(26);
    if (SceneObject *text = face.Find("Text")) {
        text->Get<UiRect>()->Fill(WordsFrom - FaceInset, 3, 4, 0);
        text->Get<Label>()->align = Label::Align::Left;
    }
}

/// The bar has room for everything on long screens. On others names grow smaller, then the pages' keys narrower, and at
/// last quick join says it by its picture alone.
class BarFit : public Component {
public:
    struct PageKey {
        Ref<MenuButton> key;
        float chosenWidth; // with its name
    };
    // The way back is not among them, which is why the widths below count five page keys and not
    // four.
    std::vector<PageKey> pages; // behind the way back
    Ref<UiRect> back;
    Ref<MenuButton> quickJoin;
    std::vector<Ref<Label>> names; // and their twins

private:
    static constexpr float Wide = KeyWide, Narrow = 44, Quick = 130, QuickAlone = 52;
    // As long as the names fit at SmallName, the keys keep their full widths; only below that do
    // the keys give way. LeastName is the floor, even if the names then need more than is left.
    static constexpr float NameSize = 16, SmallName = 12, LeastName = 9;

    // Fits the bar at once on showing, so that the first picture does not wait for the next late
    // frame.
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override {
        MPMainMenu &menu = *MPMainMenu::Instance;
        const float room = menu.mainCanvasRect->Size().x - 2 * (Side() - FaceInset);
        // The names are measured at their present size and scaled to what they would need at 16: a
        // width of 90 at size 12 counts as 120. That keeps the choice below independent of the
        // size chosen last time.
        const float wanted = names.front()->size, wide = WidthOfNames(menu.mainButtons) * NameSize / wanted;
        // What the two keys take besides their names. Their widths still contain the names as they
        // were last laid out, so laidNames is subtracted and not the present width, which may
        // belong to a newer text.
        const float others =
            menu.mainButtons.myStats.button->rect->Size().x + menu.mainButtons.clan.button->rect->Size().x - laidNames;
        const auto left = [&](float page, float quick) { return room - page * 5 - quick - others; }; // for names
        const float small = wide * SmallName / NameSize;
        // Two steps, each tried only if the one before is not enough: first the page keys shrink
        // from 55 to 44, which gains 55 in all, then quick join drops from 130 to 52.
        const bool narrow = left(Wide, Quick) < small, alone = narrow && left(Narrow, Quick) < small;
        const float quick = alone ? QuickAlone : Quick, page = narrow ? Narrow : Wide;
        // If the names need 120 at full size and 100 is left, 16 * 100 / 120 gives 13.3, rounded
        // down to 13. The lower bound of 1 for the width keeps empty names from dividing by zero.
        const float size =
            std::floor(std::clamp(NameSize * left(page, quick) / std::max(wide, 1.0f), LeastName, NameSize));
        // The selected page shows its name only if more than 100 is to spare. The greatest growth
        // is 152 - 55 = 97, so whichever key is selected fits. This runs before the early return,
        // because a selection can change while the names stay as they are.
        LayPages(page, left(Wide, Quick) - wide > 100);
        // Laying out the own keys is needed only if the size, quick join's width or the names'
        // width differs from the last layout.
        if (size == wanted && quick == quickJoin->rect->Size().x && laidNames == WidthOfNames(menu.mainButtons)) return;
        for (const Ref<Label> &name : names)
            name->size = size;
        quickJoin->rect->SetWidth(quick);
        quickJoin->buttonText->Object().SetActive(!alone);
        // Comes after the new sizes and widths are set, since it lays the keys out from them;
        // laidNames is then measured from the same state, for the next frame's subtraction.
        menu.LayoutMainButtons();
        laidNames = WidthOfNames(menu.mainButtons);
    }
    /// As far as they are part of their keys' widths.
    static float WidthOfNames(const MPMainMenu::MainButtons &keys) {
        // An empty own name and a switched off clan tag count as nothing.
        const Label &own = *keys.myStats.nameText, &clan = *keys.clan.nameText;
        return (own.Text().empty() ? 0 : own.PreferredWidth()) + (clan.Object().IsActive() ? clan.PreferredWidth() : 0);
    }
    float laidNames = 0;
    void LayPages(float page, bool named) {
        // Places keys from left to right by their middles and remembers in x where the next
        // begins: two keys of 55 stand at 27.5 and 82.5. It is copied before use, because a
        // mutable lambda cannot be called through a constant.
        const auto lay = [x = 0.0f](UiRect &key, float wide) mutable {
            key.SetWidth(wide);
            key.SetAnchoredPosition({x + wide / 2, BarY});
            x += wide;
        };
        auto next = lay;
        next(*back, page);
        for (const PageKey &one : pages) {
            // A key that shows its name takes its own wide measure; the others take the common
            // one, and those behind it move right by the difference.
            const bool tells = named && one.key->selected;
            one.key->buttonText->Object().SetActive(tells);
            next(*one.key->rect, tells ? one.chosenWidth : page);
        }
    }
};

/// Hidden by its colour, not switched off: the rules ask how wide its text is.
Label &Twin(Label &of) {
    SceneObject &face = *of.Object().Parent();
    Label &twin =
        ui::NewLabel(face, "Twin", Left, {WordsFrom, 0}, {10, 10}, "", of.size, Label::Align::Left, colors::Clear);
    // Weight and sprites are copied along with the size, so that the twin measures a text as the
    // visible label would. BarFit keeps the two sizes equal later on.
    twin.bold = of.bold;
    twin.wraps = twin.takesFingers = false;
    twin.sprites = of.sprites;
    return twin;
}

Label &Small(SceneObject &face, const char *name, Vec2 anchor, Vec2 place, Vec2 size, Vec2 pivot) {
    Label &label = ui::NewLabel(face, name, anchor, place, size, "", kit::Small);
    label.Get<UiRect>()->SetPivot(pivot);
    label.bold = true;
    label.wraps = label.takesFingers = false;
    return label;
}

MenuButton &BarTab(SceneObject &bar, const char *name, Icon icon, Vec2 anchor, MPMainMenu &menu, int page) {
    MenuButton &tab = Tab(bar, name, icon, {KeyWide, KeyHigh, 0, true});
    FitBarKey(*tab.buttonButton, anchor);
    // The page number is captured by value, since the parameter is gone by the time the key is
    // pressed; the menu is captured by reference and has to outlive the key.
    tab.buttonButton->Pressed.Add(&menu, [&menu, page] { menu.ShowPage(page); });
    return tab;
}

SceneObject &BusySign(SceneObject &face, Vec2 anchor, Vec2 place, float size) {
    // The sign is the parent of what Busy returns. That parent is placed and handed back, so that
    // switching it off hides the whole sign.
    SceneObject &sign = *Busy(face, size).Object().Parent();
    sign.Get<UiRect>()->Place(anchor, place, Vec2(size));
    return sign;
}

/// A light that runs over a key now and then, while it can be pressed.
class Shine : public Component {
    void OnCreated() override {
        // The window covers the face less a small margin and clips the light, which is 80 high and
        // would otherwise stick out of the key.
        SceneObject &window = ui::NewRect(Object(), "Shine", Middle, {0, 0}, {0, 0}).Object();
        window.MoveToFront(); // beneath the words
        window.Get<UiRect>()->Fill(4, 3, 4, 0);
        window.Add<Clipping>();
        band = ui::NewImage(window, "Light", Left, {0, 0}, {16, 80}, {1, 1, 1, 0.22f});
        band->takesFingers = false;
        band->Object().SetActive(false);
    }
    void OnFrame() override {
        constexpr float Every = 4, Speed = 220; // seconds; units a second
        // Each round lasts 4 seconds and starts 20 left of the face. On a face 124 wide the light
        // is on until x reaches 144, which is 164 / 220 or about 0.75 seconds; for the rest of the
        // round it is off.
        const float x = std::fmod(Time::Now(), Every) * Speed - 20, wide = Object().Need<UiRect>().Size().x + 20;
        // The component sits on the face, so the control whose state matters is found above it.
        const bool on = x < wide && Object().GetAbove<Control>()->IsUsable();
        band->Object().SetActive(on);
        if (on) band->Get<UiRect>()->SetAnchoredPosition({x, 0});
    }
    // No frames come while this is disabled, so a light caught halfway would still stand there
    // when the key is shown again.
    void OnDisabled() override {
        if (band) band->Object().SetActive(false);
    }
    Ref<Image> band;
};

void MakePageKeys(SceneObject &panel, MPMainMenu &menu, MainMenu &mainMenu) {
    SceneObject &bar = ui::NewRect(panel, "Pages", Middle, {0, 0}, {0, 0}).Object();
    bar.MoveToFront(); // Esc leads back on the page first
    // The first face lies FaceInset within its key. Starting the bar that much further left puts
    // the face level with the edge of the pages, which begin at Side().
    bar.Get<UiRect>()->Fill(Side() - FaceInset, 0, 0, 0);
    Button &back = LeadsBack(Key(bar, "", Lifted, Icon::ArrowLeft, {KeyWide, KeyHigh}));
    back.Object().SetName("Back to the main menu");
    FitBarKey(back, UpperLeft);
    // This key has no words, so its icon moves from the fixed place on the left to the middle. It
    // must follow FitBarKey, which would move it back.
    back.face->Object().Find("Icon")->Get<UiRect>()->Place(Middle, {0, 1}, Vec2(23));
    back.Pressed.Add(&menu, [&mainMenu] { mainMenu.ShowMenu(mainMenu.menus.front().Get()); });

    MPMainMenu::MainButtons &keys = menu.mainButtons;
    keys.gamesList = BarTab(bar, "Games", Icon::Play, UpperLeft, menu, MPMainMenu::OfGames);
    keys.friends = BarTab(bar, "Friends", Icon::Friends, UpperLeft, menu, MPMainMenu::OfFriends);
    keys.leaderboards = BarTab(bar, "Leaderboards", Icon::Trophy, UpperLeft, menu, MPMainMenu::OfLeaderboards);
    keys.settings = BarTab(bar, "Account", Icon::Settings, UpperLeft, menu, MPMainMenu::OfSettings);
    panel.Add<BarFit>([&](BarFit &fit) {
        fit.back = back.Get<UiRect>();
        // The second number is the key's width with its name showing. These stay in the order the
        // keys were made, as LayPages places them one after the other.
        fit.pages = {{keys.gamesList, 106}, {keys.friends, 112}, {keys.leaderboards, 152}, {keys.settings, 120}};
    });

    SceneObject &face = keys.friends->buttonImage->Object();
    Image &badge = ui::NewImage(face, "Online", UpperRight, {-6, -2}, {22, 18}, MPMainMenu::NobodyOnline);
    // Half of the height of 18, which makes the ends round.
    badge.corner = 9;
    badge.takesFingers = false;
    menu.friendsOnlineBadge = badge;
    menu.friendsOnlineText = Small(badge.Object(), "Number", Middle, {0, 0}, {22, 18}, Middle);
    menu.friendsLoading = BusySign(face, UpperRight, {-6, -2}, 16);
}

void MakeOwnKeys(SceneObject &panel, MPMainMenu &menu) {
    SceneObject &bar = ui::NewRect(panel, "Player", Middle, {0, 0}, {0, 0}).Object();
    bar.Get<UiRect>()->Fill(0, 0, Side() - RightEdge - FaceInset, 0);
    MPMainMenu::MainButtons &keys = menu.mainButtons;

    Button &quick = Key(bar, "Quick join", Yes, Icon::Fast, {130, KeyHigh, 0, true});
    FitBarKey(quick, UpperRight);
    // FitBarKey has just set the width of a page key, so the width for icon and words is set
    // again. It equals BarFit::Quick, the width BarFit compares with.
    quick.Get<UiRect>()->SetWidth(130);
    // The games page is taken here and not at the press, so menu.games must already be set.
    quick.Pressed.Add(menu.games.Get(), &game::GamesPage::QuickConnectPressed);
    keys.quickJoin = Hold<MenuButton>(quick);
    keys.quickJoinShiny = quick.face->Object().Add<Shine>();

    MPMainMenu::StatsButtonInfo &own = keys.myStats;
    own.button = BarTab(bar, "Own statistics", Icon::Person, UpperRight, menu, MPMainMenu::OfMyStats);
    own.nameText = own.button->buttonText;
    // Empty until a name is known; WidthOfNames then adds nothing for it.
    own.nameText->SetText("");
    own.nameDemoText = Twin(*own.nameText);
    own.loading = BusySign(own.button->buttonImage->Object(), {1, 0.5f}, {-18, 1}, 20);

    MPMainMenu::ClanButtonInfo &clan = keys.clan;
    clan.button = BarTab(bar, "Clan", Icon::Shield, UpperRight, menu, MPMainMenu::OfClan);
    SceneObject &face = clan.button->buttonImage->Object();
    // The key has two labels: the one it was made with, and a separate one for the tag. Only the
    // second has a twin and is resized by BarFit.
    clan.defaultText = clan.button->buttonText;
    clan.defaultText->SetText("");
    clan.nameText = ui::NewLabel(face, "Tag", Middle, {0, 0}, {0, 0}, "", clan.defaultText->size, Label::Align::Left);
    clan.nameText->Get<UiRect>()->Fill(WordsFrom - FaceInset, 3, 0, 0);
    clan.nameText->bold = true;
    clan.nameText->wraps = clan.nameText->takesFingers = false;
    clan.nameText->ground = Lifted;
    clan.nameDemoText = Twin(*clan.nameText);
    clan.badgeImage = ui::NewImage(face, "Online", {1, 0.5f}, {-24, 1}, {30, 20}, MPMainMenu::NobodyOnline);
    clan.badgeImage->corner = 10;
    clan.badgeImage->takesFingers = false;
    clan.badgeText = Small(clan.badgeImage->Object(), "Number", Middle, {0, 0}, {30, 20}, Middle);
    // Pivot and alignment are both on the right, so longer news grows to the left, away from the
    // badge beside it.
    clan.notsText = Small(face, "News", {1, 0.5f}, {-54, 0}, {10, 20}, {1, 0.5f});
    clan.notsText->align = Label::Align::Right;
    clan.notsText->sprites = icons::For(icons::Label::Clans);
    clan.notsRect = clan.notsText->Get<UiRect>();
    clan.notsDemoText = Twin(*clan.notsText);
    clan.loading = BusySign(face, {1, 0.5f}, {-22, 1}, 20);

    // MakePageKeys added the fitter to this same panel; without it there would be nothing to fill
    // in here.
    BarFit &fit = *panel.Get<BarFit>();
    fit.quickJoin = keys.quickJoin;
    // The own name has to be there first or at least share its size with the rest: BarFit reads
    // the front one as the present size of them all.
    fit.names = {own.nameText, own.nameDemoText, clan.nameText, clan.nameDemoText};
}

/// The line of text lies in the middle of the lists while they are shown.
class OverList : public Component {
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override {
        const MPMainMenu &menu = *MPMainMenu::Instance;
        // While either list is active the text moves 80 to the right; otherwise it returns to the
        // middle. The height is the same in both cases.
        const bool lists = menu.games->gamesListPage->IsActive() || menu.friends->friendsListPage->IsActive();
        Object().Need<UiRect>().SetAnchoredPosition({lists ? 80.0f : 0.0f, -20});
    }
};

/// Readable over whatever lies there.
void MakeMessage(SceneObject &panel, MPMainMenu &menu) {
    SceneObject &line = ui::NewRect(panel, "Message", Middle, {0, -20}, {420, 76}).Object();
    line.Add<OverList>();
    Paint(line, kit::Ground, 14).shadow = 10;
    Label &text = line.Add<Label>([](Label &label) {
        label.size = Strong;
        label.bold = true;
        label.align = Label::Align::Middle;
        label.ground = Lifted;
    });
    menu.messageText = text;
    Button &update = Key(line, "Update", Yes, menu, &MPMainMenu::OpenUpdatePage);
    update.Get<UiRect>()->Place(Below, {0, -30}, {150, Row});
    menu.updateButton = update.Object();
}

}

namespace online_menu {

SceneObject &Page(SceneObject &mainPanel, const char *name, float belowPage) {
    SceneObject &page = ui::NewRect(mainPanel, name, Middle, {0, 0}, {0, 0}).Object();
    // The upper inset of 62 leaves the bar free; the lower one is up to the caller, for pages that
    // need room beneath them.
    page.Get<UiRect>()->Fill(Side(), belowPage, Side(), BelowBar);
    Paint(page, kit::Ground, 14);
    page.Add<Stack>([](Stack &stack) {
        stack.grows = false;
        stack.gap = 6;
        stack.margin = Vec4(8);
    });
    page.SetActive(false);
    return page;
}

UiRect &ListRow(SceneObject &row, float high) {
    UiRect &rect = row.Add<UiRect>();
    // Both anchors lie on the parent's upper edge, from side to side. The width therefore follows
    // the parent, less 4, so a list 600 wide has rows of 596, while the height is exactly the one
    // given.
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetSizeDelta({-4, high});
    Paint(row, Lifted, 8);
    return rect;
}

Label &RowText(SceneObject &row, const char *name, float size, Label::Align align) {
    // Made without any size; the caller has to place it before it can show something.
    Label &label = ui::NewLabel(row, name, Middle, {0, 0}, {0, 0}, "", size, align);
    label.takesFingers = label.wraps = false;
    label.fits = label.shortens = true;
    label.leastSize = 10;
    label.ground = Lifted;
    label.sprites = icons::For(icons::Label::Game);
    return label;
}

SceneObject &Dialog(SceneObject &menu, const char *name, float width, float high, Vec2 place) {
    SceneObject &box = Box(menu, name, width, high, place);
    box.SetActive(false);
    return box;
}

}

SceneObject &MakeOnlineMenu(Scene &scene, MainMenu &mainMenu) {
    SceneObject &layer = Layer(scene, "Online menu", 11);
    SceneObject &page = ui::NewRect(layer, "Online", Middle, {0, 0}, {0, 0}).Object();
    // Switched off before anything is added. BarFit reads its names and quick join as soon as it
    // is enabled, and these are filled in only further down.
    page.SetActive(false);
    page.Get<UiRect>()->Fill();
    page.Add<game::PingServers>();
    MPMainMenu &menu = page.Add<MPMainMenu>();
    menu.games = page.Add<game::GamesPage>();
    menu.friends = page.Add<game::FriendsPage>();
    menu.blocked = page.Add<game::BlockedPage>();
    menu.stats = page.Add<game::StatsPage>();
    menu.settingsPage = page.Add<game::MPSettingsPage>();
    menu.leaderboards = page.Add<game::Leaderboards>();
    menu.clanPage = page.Add<game::MainMenuClanPage>();
    menu.clanMembers = page.Add<game::ClanMembers>();
    SceneObject &panel = ui::NewRect(page, "Main panel", Middle, {0, 0}, {0, 0}).Object();
    panel.Get<UiRect>()->Fill();
    // BarFit takes the room for the bar from this rectangle, which fills the layer.
    menu.mainCanvasRect = page.Get<UiRect>();
    menu.mainPanel = panel;

    MakePageKeys(panel, menu, mainMenu);
    MakeOwnKeys(panel, menu);
    // Every registered part builds its page here. The parts use the components set above, as the
    // statistics page does with menu.stats.
    for (const auto &turn : online_menu::PagePart::Turns())
        turn.take(panel, menu);
    // Made last, so that it lies over the pages.
    MakeMessage(panel, menu);
    return page;
}

}
