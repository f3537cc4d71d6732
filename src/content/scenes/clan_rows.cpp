/*
 * Builds the boxes that show the deeds of robbers and cops, and the rows of keys below pages.
 * MakeStatsRow comes first: it fills the box, stores rects and labels in the row, and returns the
 * heading, into which HeadingText then puts its labels. HeadingKey goes into the box itself,
 * beside the heading. BelowPage likewise gives the area from which KeysBelow hangs its row.
 */
#include "content/scenes/clan_rows.h"

#include "menu/clan_stats_row.h"
#include "menu/sliding_keys.h"

namespace content {

using namespace look;
using namespace kit;

namespace {

constexpr float HeadingHigh = 44, Margin = 14;

/// A side's sign, and its deeds beside it.
void MakeDeeds(SceneObject &box, const char *name, Icon icon, Color color, Ref<UiRect> &rect, Ref<Label> &text) {
    constexpr float High = 30, SignWide = 28;
    UiRect &block = ui::NewRect(box, name, {0.5f, 1}, {0, 0}, {0, High});
    block.SetAnchors({0, 1}, {1, 1});
    // Margin is taken off on both sides: in a box 300 wide the block is 272 wide.
    block.SetSizeDelta({-2 * Margin, High});
    Picture(block.Object(), "Side", Left, {10, -3}, Vec2(20), icons::Get(icon), color);
    Label &label = ui::NewLabel(block.Object(), "Deeds", Middle, {0, 0}, {0, 0}, "", 13, Label::Align::Left);
    label.Get<UiRect>()->Fill(SignWide, 0, 0, 0);
    label.takesFingers = label.wraps = false;
    label.ground = Lifted;
    label.sprites = icons::For(icons::Label::Clans);
    rect = block;
    text = label;
}

}

SceneObject &MakeStatsRow(SceneObject &box, game::ClanStatsRow &row, float forKeys) {
    constexpr Color Robbers{1, 0.44f, 0.38f}, Cops{0.38f, 0.64f, 1};
    // The rect is added here, so the box should come without one.
    UiRect &rect = box.Add<UiRect>();
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetSizeDelta({-4, 120});
    Image &ground = ui::NewImage(box, "Ground", Middle, {0, 0}, {0, 0}, Lifted);
    ground.Get<UiRect>()->Fill(0, 2, 0, 2);
    ground.corner = 10;
    row.mainRect = rect;
    MakeDeeds(box, "Robbers' deeds", Icon::Mask, Robbers, row.robberStatsRect, row.robberStats);
    MakeDeeds(box, "Cops' deeds", Icon::Badge, Cops, row.copStatsRect, row.copStats);
    UiRect &heading = ui::NewRect(box, "Heading", {0.5f, 1}, {0, 0}, {0, 0}, {0, 1});
    heading.SetAnchors({0, 1}, {1, 1});
    // The pivot is at the left, so what the keys need comes off the right end. In a box 400 wide
    // with 100 for keys, the heading is 272 wide and runs from 14 to 286.
    heading.SetSizeDelta({-2 * Margin - forKeys, HeadingHigh});
    heading.SetAnchoredPosition({Margin, -2});
    return heading.Object();
}

Label &HeadingText(SceneObject &heading, const char *name, Label::Align align, float size) {
    Label &label = ui::NewLabel(heading, name, Middle, {0, 0}, {0, 0}, "", size, align);
    // Each text fills the whole heading, so two of them share its width and are kept apart by
    // their alignment alone.
    label.Get<UiRect>()->Fill();
    label.takesFingers = label.wraps = false;
    label.ground = Lifted;
    label.sprites = icons::For(icons::Label::Clans);
    return label;
}

Button &HeadingKey(SceneObject &box, const char *name, std::string text, Color color, Icon icon, float wide) {
    Button &key = Key(box, std::move(text), color, icon);
    key.Object().SetName(name);
    // The key ends 6 before the box's right edge and the heading ends 14 plus forKeys before it,
    // so they stay clear of each other if forKeys is at least wide - 8.
    key.Get<UiRect>()->Place(UpperRight, {-6, -2}, {wide, HeadingHigh}, {1, 1});
    return key;
}

SceneObject &BelowPage(SceneObject &page) {
    SceneObject &below = ui::NewRect(page, "Below", Middle, {0, 0}, {0, 0}).Object();
    below.Get<UiRect>()->Fill(Side(), AboveKeys, Side(), 0);
    return below;
}

SceneObject &KeysBelow(SceneObject &below, const char *name) {
    UiRect &rect = ui::NewRect(below, name, Below, {0, 0}, {0, Row});
    rect.SetAnchors({0, 0}, {1, 0});
    rect.SetAnchoredPosition({0, game::KeysInPlace});
    rect.Object().Add<Stack>([](Stack &stack) {
        stack.across = true;
        stack.grows = false;
        stack.gap = Gap;
    });
    return rect.Object();
}

}
