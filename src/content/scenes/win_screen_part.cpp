/*
 * Builds a result screen: a panel with title, info and money lines, a scrolling list of robbery
 * and house boxes, and a key that closes it. The objects come first and WinScreenUI is added after
 * them, because its fields point at them. MakeBox lays out what both kinds of box share, and
 * MakeRobberyBox adds the stars. The screen also keeps a function that makes further robbery boxes
 * in the same list.
 */
#include "content/scenes/kit.h"

#include "engine/graphics.h"
#include "ui/win_screen_ui.h"

namespace content {

using namespace look;

namespace {

constexpr float High = 280, BoxHigh = 55; // units; the rules lay the panel out for these
// Used for the margin of the text and of the stars, so both keep the same distance from the
// ground's edge.
constexpr float Inset = 14;

/// The ground of a box in the list, with a name on it and a remark below.
template <class Box> Box MakeBox(SceneObject &list, const char *name, float high) {
    Box box;
    UiRect &rect = ui::NewRect(list, name, Above, {0, 0}, {0, high});
    // The box stretches across the top of the list. With such anchors the width in the size delta
    // is added to the list's own width, so it has to be 0, and it is set after the anchors.
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetSizeDelta({0, high});
    box.mainRect = rect;
    Image &ground = ui::NewImage(rect.Object(), "Ground", Middle, {0, 0}, {0, 0}, kit::Lifted);
    ground.Get<UiRect>()->Fill(8, 1.5f, 8, 1.5f);
    ground.corner = 8;
    const auto line = [&](const char *what, float size, float y) -> Label & {
        Label &label = ui::NewLabel(rect.Object(), what, Left, {0, 0}, {0, 20}, "", size, Label::Align::Left);
        label.Get<UiRect>()->SetAnchors({0, 0.5f}, {1, 0.5f});
        label.Get<UiRect>()->SetSizeDelta({-2 * (8 + Inset), 20});
        label.Get<UiRect>()->SetAnchoredPosition({0, y});
        label.wraps = false;
        label.ground = kit::Lifted;
        return label;
    };
    // A robbery box of 55 units gets the larger letters, 10 above and 11 below the middle; the
    // house box of 32 gets the small ones at 6.5 either way.
    const bool roomy = high > 40;
    box.heistName = line("Name", roomy ? 15.0f : 12.5f, roomy ? 10.0f : 6.5f);
    box.heistName->bold = true;
    box.extraInfo = line("Remark", roomy ? 12.0f : 11.0f, roomy ? -11.0f : -6.5f);
    // Boxes start switched off, so one that has been made but not yet filled doesn't show.
    rect.Object().SetActive(false);
    return box;
}

GrandHeistBoxInfo MakeRobberyBox(SceneObject &list) {
    GrandHeistBoxInfo box = MakeBox<GrandHeistBoxInfo>(list, "Robbery", BoxHigh);
    // The centre lies 55 units in from the right edge: 8 for the ground's margin, 14 for the inset
    // and 33 for half the width. The stars thus end 22 units in, level with the margin of the
    // text.
    UiRect &corner = ui::NewRect(box.mainRect->Object(), "Stars", {1, 0.5f}, {-8 - Inset - 33, 11}, {66, 22});
    const auto row = [&](const char *name, bool empty, Color color) {
        Image &stars = ui::NewImage(corner.Object(), name, Middle, {0, 0}, {66, 22}, color, icons::ThreeStars(empty));
        stars.filling = Image::Filling::Horizontal;
        return Ref<Image>(stars);
    };
    // Both rows share one place and size, so the gold stars lie exactly over the empty ones.
    box.starsClear = row("Most", true, colors::White);
    box.starsFull = row("Earned", false, Gold);
    EndAlike(*box.starsClear, *box.starsFull);
    return box;
}

void MakeWinScreen(GameScene &game) {
    SceneObject &canvas = kit::Layer(game.scene, "Win screen", 45, High);
    Image &background = ui::NewImage(canvas, "Background", Middle, {0, 0}, {0, 0}, colors::Clear);
    background.Get<UiRect>()->Fill(-50, -50, -50, -50);

    // Reaches from 94 above the canvas middle to 46 below it. The closing key spans 60 to 104
    // below, which leaves a gap of 14.
    Image &panel = ui::NewImage(canvas, "Panel", Middle, {0, 24}, {340, 140}, kit::Ground);
    panel.corner = 14;
    panel.shadow = 10;
    const auto text = [&](const char *name, float size, float y) {
        Label &label = ui::NewLabel(panel.Object(), name, Above, {0, y}, {700, size * 1.4f}, "", size);
        label.wraps = false;
        label.ground = kit::Ground;
        return Ref<Label>(label);
    };
    const Ref<Label> title = text("Title", 19, -16.5f), info = text("Info", 12, -36), money = text("Money", 24, -58.5f);
    title->bold = money->bold = true;
    money->upright = Label::Upright::Top; // a second line goes down

    // Centred 97.5 below the panel's top and 55 high, it runs from 70 to 125 and leaves 15 of the
    // panel's 140 free beneath.
    UiRect &scroll = ui::NewRect(panel.Object(), "Robberies", Above, {0, -97.5f}, {0, BoxHigh});
    scroll.SetAnchors({0, 1}, {1, 1});
    scroll.SetSizeDelta({0, BoxHigh});
    scroll.Object().Add<Image>([](Image &ground) { ground.color = colors::Clear; }); // for fingers
    scroll.Object().Add<Clipping>();
    UiRect &list = ui::NewRect(scroll.Object(), "List", Above, {0, 0}, {0, 0}, Above);
    list.SetAnchors({0, 1}, {1, 1});
    list.SetSizeDelta({0, 0});
    Image &bar = ui::NewImage(scroll.Object(), "Bar", {1, 1}, {-4, 0}, {3, 0}, kit::Soft.WithAlpha(0.6f));
    bar.corner = 1.5f;
    bar.takesFingers = false;
    scroll.Object().Add<ScrollArea>([&](ScrollArea &area) {
        area.content = list;
        area.bar = bar;
    });

    UiRect &close = ui::NewRect(canvas, "Close", Middle, {0, -82}, {170, 44});
    Button &key = kit::LeadsBack(kit::GoesOn(kit::Key(close.Object(), "Close", kit::Yes, icons::Icon::Tick)));
    key.Get<UiRect>()->Fill();

    Camera &camera = canvas.AddChild("Camera").Add<Camera>([](Camera &made) {
        made.order = 6;
        made.layers = 0;
        made.background = Camera::Background::Keep;
        made.SetEnabled(false);
    });
    WinScreenUI &screen = canvas.Add<WinScreenUI>([&](WinScreenUI &made) {
        made.winScreenCamera = camera;
        made.canvas = canvas.Get<Canvas>();
        made.background = background;
        made.dialogRect = panel.Get<UiRect>();
        made.titleText = title;
        made.infoText = info;
        made.moneyText = money;
        made.heistsScroll = scroll;
        made.heistsScrollContent = list;
        // Capturing the reference binds to the UiRect itself, so the function still works after
        // MakeWinScreen has returned, for as long as the list exists.
        made.newBox = [&list] { return MakeRobberyBox(list.Object()); };
        // Needs newBox to be set already.
        made.grandHeists = {made.newBox()};
        made.houseHeist = MakeBox<HouseHeistBoxInfo>(list.Object(), "Houses", 32);
        made.closeButton = close.Object();
    });
    key.Pressed.Add(&screen, &WinScreenUI::Hide);
}

}

static const ScenePart part{72, MakeWinScreen};

}
