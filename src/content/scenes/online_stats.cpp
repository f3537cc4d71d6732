/*
 * Builds the page with the player's own statistics, as two cards side by side for robbers and
 * cops. MakeTeam makes one card and returns its labels, bar and rectangles as StatsElements, which
 * the StatsPage keeps in order to fill them in later. The part at the end registers MakeStats, and
 * MakeOnlineMenu calls it once the menu has its StatsPage.
 */
#include "content/scenes/online_menu.h"

#include "menu/mp_main_menu.h"
#include "menu/stats_page.h"

namespace content::online_menu {

using namespace kit;
using namespace look;

namespace {

/// What somebody owns: a picture over its worth. The rules place it, or hide it.
Label &MakeValue(SceneObject &row, const char *name, Icon icon, Ref<UiRect> &rect) {
    // The outer rectangle goes back through the parameter, because hiding or moving it takes
    // picture and worth along; the returned label alone would leave the picture behind.
    rect = ui::NewRect(row, name, look::Middle, {0, 4}, {58, 40});
    Picture(rect->Object(), "Icon", Above, {0, -11}, {22, 22}, icons::Get(icon));
    Label &value = ui::NewLabel(rect->Object(), "Value", Below, {0, 9}, {58, 18}, "", 14);
    value.bold = value.fits = true;
    value.wraps = value.takesFingers = false;
    value.ground = Lifted;
    return value;
}

game::StatsPage::StatsElements MakeTeam(SceneObject &row, const char *name, Icon icon, Color color, Color bar) {
    SceneObject &card = Column(row, name, {0, 0, 1}, 5, Vec4(14, 8, 14, 6));
    Paint(card, Lifted);
    game::StatsPage::StatsElements made;
    SceneObject &head = Across(card, "Head", {0, 32});
    Sign(head, icons::Get(icon), 24, color);
    Words(head, name, Strong, {0, 0, 1}, Label::Align::Left, color);
    made.moneyText = Words(head, "$0", 24, {}, Label::Align::Right, Money);
    made.levelText = Words(card, "", 17, {0, 30});
    Image &share = Meter(card, bar, {0, 20});
    made.levelNextBar = share;
    // The bar brings its own label, so the text on it is looked up and not made.
    made.levelNextText = TextOf(share);
    made.levelNextText->bold = true;
    made.weaponsTitle = Words(card, "", Body, {0, 30}, Label::Align::Left, Soft);

    SceneObject &well = Column(card, "Weapons", {0, 52});
    Paint(well, Well, 8);
    // The strip of weapons may be longer than the card; what sticks out is cut off here and
    // reached by scrolling sideways.
    well.Add<Clipping>();
    // Anchor and pivot are on the left, so a wider strip grows to the right and its first weapon
    // stays in view.
    UiRect &strip = ui::NewRect(well, "Content", {0, 0.5f}, {0, 0}, {100, 52}, {0, 0.5f});
    Label &weapons = ui::NewLabel(strip.Object(), "Pictures", {0, 0}, {0, 0}, {0, 0}, "", 24, Label::Align::Left);
    weapons.Get<UiRect>()->Fill(8, 0, 0, 0);
    weapons.wraps = weapons.takesFingers = false;
    weapons.sprites = icons::For(icons::Label::Weapons);
    well.Add<ScrollArea>([&](ScrollArea &area) {
        area.content = strip;
        area.horizontal = true;
        area.vertical = false;
    });
    made.weaponsContainer = strip;
    made.weaponsSprites = weapons;

    SceneObject &values = Column(card, "Values", {0, 0, 1});
    made.housesValue = MakeValue(values, "Houses", Icon::House, made.housesRect);
    made.businessesValue = MakeValue(values, "Businesses", Icon::Shop, made.businessesRect);
    return made;
}

}

static void MakeStats(SceneObject &mainPanel, game::MPMainMenu &menu) {
    game::StatsPage &stats = *menu.stats;
    stats.myStatsPanel = Page(mainPanel, "Own statistics page");
    SceneObject &teams = Across(*stats.myStatsPanel, "Teams", {0, 0, 1}, 6);
    // The title uses a shade made legible on the card's ground, while the bar takes the plain
    // colour.
    stats.robberStats = MakeTeam(teams, "Robbers", Icon::Mask, Legible(No, Lifted), No);
    stats.copStats = MakeTeam(teams, "Cops", Icon::Badge, Legible(Chosen, Lifted), Chosen);
}

// Registered when the program starts; the number is its place among the parts.
static const PagePart part{30, MakeStats};

}
