/*
 * Builds the hidden dialog layer, and a template for the column that stands for one character. The
 * small makers of lines, headings and keys give all columns the same look, and BuildColumn
 * collects what they return in the view's uiElements, through which the view reaches its widgets.
 * Make must run before Connect, which looks up the finished dialog in the scene and ties it to the
 * death screens, the dialog switcher and the weapon panels.
 */
#include "content/scenes/kit.h"
#include "core/weapons_catalog.h"
#include "menu/menu_button.h"
#include "ui/characters_dialog.h"
#include "ui/death_ui.h"
#include "ui/dialogs_ui.h"
#include "ui/game_screen.h"
#include "ui/ui_header_line.h"
#include "ui/weaps_stats_ui.h"
#include "weapons/weapon_info.h"

/// The player's characters beside each other, and the key in the weapon panel that shows them.
namespace content {

using namespace look;

namespace {

constexpr float High = 352, Head = 48, ColumnWidth = 182, Inside = 154, KeyHigh = 38;

// The text starts empty and stays on one line, made to fit instead of wrapping. Touches are not
// taken, so a line does not get in the way of scrolling.
Label &Line(SceneObject &content, const char *name, float size, float high) {
    Label &label = ui::NewLabel(content, name, Above, {0, 0}, {Inside, high}, "", size);
    label.ground = kit::Lifted;
    label.sprites = icons::For(icons::Label::Game);
    label.bold = label.fits = true;
    label.wraps = false;
    label.takesFingers = false;
    return label;
}

MenuButton &Key(SceneObject &content, const char *text, Color color = kit::Plain) {
    Button &key = kit::Key(content, text, color);
    key.Get<UiRect>()->Place(Above, {0, 0}, {Inside, KeyHigh});
    kit::TextOf(key).sprites = icons::For(icons::Label::Game);
    return kit::Hold<MenuButton>(key);
}

// The words are set here because Line leaves them empty. The component sits on the label's own
// object, so what is returned stands for the whole heading.
UIHeaderLine &Heading(SceneObject &content, const char *text) {
    Label &label = Line(content, text, 12, 16);
    label.SetText(text);
    label.color = kit::Soft;
    return label.Object().Add<UIHeaderLine>();
}

/// What a teammate owns, to be put into his hands.
void AddWeapons(SceneObject &content, CharactersDialogView::UIElements &parts) {
    constexpr float CardHigh = 36;
    Image &window = ui::NewImage(content, "Weapons", Above, {0, 0}, {Inside, CardHigh}, kit::Well);
    window.corner = 8;
    window.Object().Add<Clipping>();
    // The row has no width yet and all cards start at its left edge. Each card carries its width
    // and margin, so that they can be laid out later, for instance when some are left out.
    UiRect &row = ui::NewRect(window.Object(), "Row", Left, {0, 0}, {0, CardHigh}, Left);
    window.Object().Add<ScrollArea>([&](ScrollArea &area) {
        area.content = row;
        area.horizontal = true;
        area.vertical = false;
    });
    parts.weaponsViewRect = window.Get<UiRect>();
    parts.weaponsViewContentRect = row;
    // Runs from 0, the bare fist, up to and including WeaponsCount, so that a card's index in
    // parts.weapons equals its weapon number. Skipping a number here would break that match.
    for (int number = 0; number <= WeaponsCatalog::WeaponsCount; ++number) {
        const float width = number == 0 ? 40.0f : 72.0f;
        Image &card = ui::NewImage(
            row.Object(), "Weapon " + std::to_string(number), Left, {0, 0}, {width, CardHigh - 6}, kit::Plain);
        card.corner = 6;
        Picture(card.Object(), "Picture", Middle, {0, 0}, {width - 10, 28},
            number == 0 ? icons::Get(icons::Icon::Fist) : icons::WeaponOutline(number));
        Tappable(card);
        parts.weapons.emplace_back(card.Object().Add<WeaponSelect>([&](WeaponSelect &select) {
            select.weaponId = number;
            select.realWidth = width;
            select.margin = 4;
        }));
    }
}

void BuildColumn(SceneObject &root) {
    UiRect &rect = root.Add<UiRect>();
    // Hangs from the parent's left edge over its full height: the height is a difference of 0 from
    // the anchors, the width a fixed 182.
    rect.SetAnchors({0, 0}, {0, 1});
    rect.SetSizeDelta({ColumnWidth, 0});
    auto &view = root.Add<CharactersDialogView>([&](CharactersDialogView &made) {
        CharactersDialogView::UIElements &parts = made.uiElements;
        parts.myRect = rect;
        Image &ground = ui::NewImage(root, "Ground", Middle, {0, 0}, {0, 0}, kit::Lifted);
        ground.Get<UiRect>()->Fill(3, 0, 3, 0);
        ground.corner = 10;
        Image &border = ui::NewImage(ground.Object(), "Border", Middle, {0, 0}, {0, 0}, colors::White);
        border.Get<UiRect>()->Fill();
        border.corner = 10;
        border.ring = 2.5f;
        border.takesFingers = false;
        parts.border = border;

        SceneObject &content = kit::ScrollsPlaced(ground.Object());
        UiRect &window = content.Parent()->Need<UiRect>();
        window.SetAnchors({0, 0}, {1, 1});
        // The ground is 182 - 6 = 176 wide. After 11 at the left and 3 at the right, 162 remain:
        // 154 for the lines and 8 for the bar.
        window.Fill(11, 4, 3, 4); // the bar lies in the margin at the right
        parts.contentRect = content.Need<UiRect>();
        parts.characterPreview = Picture(content, "Portrait", Above, {0, 0}, {44, 44}, {});
        Image &track = ui::NewImage(content, "Bars", Above, {0, 0}, {120, 17}, colors::Clear);
        parts.hpBackgroundRect = track.Get<UiRect>();
        // Each bar is a track of 120 by 7 with a share of 118 by 5 in it, which leaves a rim of
        // one unit. The share is of the filling kind, so its amount can change without resizing
        // it. At heights 4 and -5 the two tracks stand 2 units apart and fit into the 17 of their
        // background.
        const auto bar = [&](const char *name, float y, Color color) -> Image & {
            Image &ground = ui::NewImage(track.Object(), "Track", Middle, {0, y}, {120, 7}, kit::Well);
            Image &share = ui::NewImage(ground.Object(), name, Middle, {0, 0}, {118, 5}, color);
            ground.corner = 3;
            share.corner = 2;
            share.filling = Image::Filling::Horizontal;
            ground.takesFingers = share.takesFingers = false;
            return share;
        };
        parts.health = bar("Health", 4, {0.85f, 0.15f, 0.13f});
        parts.armour = bar("Armour", -5, {0.3f, 0.55f, 0.92f});
        parts.moneyText = Line(content, "Money", 14, 17);
        parts.distanceText = Line(content, "Distance", 13, 17);
        parts.controlButton = Key(content, "Take Control");
        AddWeapons(content, parts);
        parts.restoreHealthButton = Key(content, "Heal");
        parts.commandsHeaderLine = Heading(content, "Orders");
        // The position gives the number of the order that is sent, so these words cannot be
        // reordered alone. There must be one for each place in commandsButtons, because the loop
        // that connects the keys runs over that array and uses every entry.
        constexpr std::array orders{"Follow Me", "Lead The Way", "Fall Back", "Stay Here"};
        for (std::size_t i = 0; i < orders.size(); ++i)
            parts.commandsButtons[i] = Key(content, orders[i]);
        parts.animationsHeaderLine = Heading(content, "Animations");
        // Lets the view make further keys in the same style by itself. It captures nothing, so it
        // stays valid after this function has returned.
        made.makeAnimationButton = [](SceneObject &parent, const char *name) -> MenuButton & {
            return Key(parent, name);
        };
    });
    // The handlers need the address of the view, which is known only once Add has returned.
    const CharactersDialogView::UIElements &parts = view.uiElements;
    parts.controlButton->buttonButton->Pressed.Add(&view, &CharactersDialogView::ControlButtonPressed);
    parts.restoreHealthButton->buttonButton->Pressed.Add(&view, &CharactersDialogView::UseHealthArmour);
    // The number is captured by value, so each key keeps its own: "Follow Me" sends 1, "Stay Here"
    // sends 4.
    for (int i = 0; i < static_cast<int>(parts.commandsButtons.size()); ++i)
        parts.commandsButtons[static_cast<std::size_t>(i)]->buttonButton->Pressed.Add(
            &view, [&view, i] { view.SendCommand(i + 1); });
}

void Make(GameScene &game) {
    SceneObject &layer = kit::Layer(game.scene, "Characters layer", 50);
    Image &ground = ui::NewImage(layer, "Dialog", Middle, {0, 0}, {400, High}, kit::Ground);
    ground.corner = 14;
    ground.shadow = 10;
    Label &title = Text(ground.Object(), "Title", UpperLeft, {128, -Head / 2 - 2}, {220, 32}, "Characters", kit::Title,
        Label::Align::Left);
    title.bold = true;
    Button &close = kit::LeadsBack(kit::Key(ground.Object(), "", kit::Plain, icons::Icon::Cross));
    // The key has no words to be known by, and Connect finds it through the path "Dialog/Close
    // characters". A new name here or for the ground must be changed there too.
    close.Object().SetName("Close characters");
    close.Get<UiRect>()->Place(UpperRight, {-38, -Head / 2 - 2}, {52, 48});
    UiRect &columns = ui::NewRect(ground.Object(), "Columns", Middle, {0, 0}, {0, 0});
    // Leaves 10 below and 52 above for the title, so the columns are 352 - 62 = 290 high.
    columns.Fill(0, 10, 0, Head + 4);
    layer.Add<CharactersDialog>([&](CharactersDialog &dialog) {
        dialog.myRect = ground.Get<UiRect>();
        dialog.columns = columns.Object();
        // Only the recipe is handed over; no character's column stands in the dialog yet.
        dialog.characterView = Template("Character", BuildColumn);
    });
    layer.Add<CoversGame>();
    layer.SetActive(false);
}

void Connect(GameScene &game) {
    const auto dialogs = game.scene.All<DialogsUI>();
    const auto panels = game.scene.All<WeapsStatsUI>();
    for (CharactersDialog *dialog : game.scene.All<CharactersDialog>()) {
        // With several death screens the last one found stays in the dialog. With none, both
        // fields keep what they had.
        for (const DeathUI *death : game.scene.All<DeathUI>()) {
            dialog->deathCharactersRect = death->deathCharactersRect;
            dialog->deathCharacterBox = CrewBox();
        }
        // Every DialogsUI is tied to the close key. The result of Find is used without a test, so
        // the path has to exist.
        for (DialogsUI *one : dialogs) {
            one->charactersDialog = *dialog;
            dialog->Object()
                .Find("Dialog/Close characters")
                ->Get<Button>()
                ->Pressed.Add(one, &DialogsUI::HideCharactersDialog);
            // Panels without such a key are passed over; the others open the dialog through the
            // same object that closes it.
            for (WeapsStatsUI *panel : panels)
                if (panel->charactersDialogButton)
                    panel->charactersDialogButton->Pressed.Add(one, &DialogsUI::ShowCharactersDialog);
        }
    }
}

const ScenePart part{75, Make, Connect};

}

}
