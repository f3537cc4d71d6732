/*
 * Makes the template for one row of a player list. The lambda keeps its own copy of `high`, so it
 * can build rows after the call has returned: a see-through ground, a visible face, two texts on
 * it and a button that reports to `PlayersListRowInfo`.
 */
#include "content/scenes/player_row.h"

#include "content/scenes/kit.h"
#include "ui/players_list_row_info.h"

namespace content {

engine::Template PlayerRow(float high) {
    return Template("Player", [high](SceneObject &root) {
        constexpr float Apart = 2, Aside = 12, InfoWidth = 150;
        const float size = high > 30 ? 16.0f : 13.0f;
        UiRect &rect = root.Add<UiRect>();
        rect.SetAnchors({0, 1}, {1, 1});
        rect.SetSizeDelta({0, high});
        // This clear ground takes the touches over the full height, while the face and the texts
        // decline them. The face leaves 1 free above and below, so at 44 it is 42 high, yet the
        // gap between two rows still answers.
        Image &ground = root.Add<Image>([](Image &image) { image.color = colors::Clear; });
        Image &face = ui::NewImage(root, "Face", look::Middle, {0, 0}, {0, 0}, kit::Lifted);
        face.Get<UiRect>()->Fill(0, Apart / 2, 0, Apart / 2);
        face.corner = 6;
        face.takesFingers = false;
        const auto words = [&](const char *name, Label::Align align) -> Label & {
            Label &label = ui::NewLabel(face.Object(), name, look::Middle, {0, 0}, {0, 0}, "", size);
            label.align = align;
            label.ground = kit::Lifted;
            label.sprites = icons::For(icons::Label::Game);
            label.wraps = false;
            label.fits = true;
            label.takesFingers = false;
            return label;
        };
        Label &name = words("Name", Label::Align::Left), &info = words("Info", Label::Align::Right);
        name.Get<UiRect>()->Fill(Aside, 0, InfoWidth + Aside, 0);
        UiRect &right = *info.Get<UiRect>();
        right.SetAnchors({1, 0}, {1, 1});
        right.SetSizeDelta({InfoWidth, 0});
        // The middle of the info lies 12 + 75 = 87 from the right edge, so it covers 12 to 162.
        // The name stops at 162, and the two do not overlap.
        right.SetAnchoredPosition({-Aside - InfoWidth / 2, 0});
        auto &row = root.Add<PlayersListRowInfo>([&](PlayersListRowInfo &made) {
            made.rect = rect;
            made.playerName = name;
            made.playerInfo = info;
        });
        root.Add<Button>([&](Button &button) {
            button.face = face;
            button.Pressed.Add(&row, &PlayersListRowInfo::PlayerSelected);
        });
        ground.takesFingers = true;
    });
}

}
