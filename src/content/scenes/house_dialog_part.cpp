/*
 * Builds the dialog shown for a house robbery and links it to the rest of the interface. `Make`
 * lays out title, cash, status, bids and a scrolling list on a layer that starts switched off, and
 * hands the dialog the labels and rectangles it writes to. `BuildRow` makes the template for one
 * entry of that list. `Connect` then gives the layer to the `DialogsUI` and lets the close key
 * hide it.
 */
#include "content/scenes/bids.h"
#include "content/scenes/kit.h"
#include "houses/house_heist_dialog.h"
#include "houses/property_bid_panel.h"
#include "ui/dialogs_ui.h"
#include "ui/game_screen.h"

namespace content {

namespace {

constexpr float Width = 430, Height = 279, RowHeight = 44, Aside = 14;

/// Picture, name and value; "Stolen" stands beside the value and stays readable.
void BuildRow(SceneObject &root) {
    HouseLootItem &item = root.Add<HouseLootItem>();
    UiRect &rect = root.Add<UiRect>();
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetSizeDelta({0, RowHeight});
    Image &ground = ui::NewImage(root, "Ground", look::Middle, {0, 0}, {0, 0}, kit::Lifted);
    ground.Object().Need<UiRect>().Fill(0, 2, 0, 2);
    ground.corner = 8;
    ground.takesFingers = false;

    // The group covers picture, name and value. The status is made under the root instead, so
    // fading the group leaves it alone.
    SceneObject &faded = ui::NewRect(root, "Thing", look::Middle, {0, 0}, {0, 0}).Object();
    faded.Need<UiRect>().Fill();
    item.canvasGroup = faded.Add<UiGroup>();
    item.previewImage = ui::NewImage(faded, "Picture", {0, 0.5f}, {28, 0}, {40, 40}, colors::White);
    item.previewImage->keepAspect = true;
    const auto words = [](SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, float width,
                           Label::Align align) -> Label & {
        Label &label = look::Text(parent, name, anchor, place, {width, 24}, "", 15, align);
        label.ground = kit::Lifted;
        label.fits = true;
        return label;
    };
    // Places are middles: 146 with a width of 180 runs from 56 to 236, clear of the picture, which
    // ends at 48.
    item.nameText = words(faded, "Name", {0, 0.5f}, {146, 0}, 180, Label::Align::Left);
    item.nameText->bold = true;
    item.valueText = words(faded, "Value", {1, 0.5f}, {-122, 0}, 90, Label::Align::Right);
    item.valueText->bold = true;
    item.statusText = words(root, "Status", {1, 0.5f}, {-38, 0}, 60, Label::Align::Right);
    item.statusText->bold = true;
}

void Make(GameScene &game) {
    SceneObject &layer = kit::Layer(game.scene, "House robbery layer", 50);
    Image &ground = ui::NewImage(layer, "Dialog", look::Middle, {0, 0}, {Width, Height}, kit::Ground);
    ground.corner = 14;
    ground.shadow = 10;
    SceneObject &box = ground.Object();
    HouseHeistDialog &dialog = box.Add<HouseHeistDialog>();
    dialog.mainRect = box.Need<UiRect>();
    const auto line = [&](const char *name, Vec2 anchor, Vec2 place, Vec2 size, float textSize,
                          Label::Align align) -> Label & {
        Label &label = look::Text(box, name, anchor, place, size, "", textSize, align);
        label.ground = kit::Ground;
        label.sprites = icons::For(icons::Label::Heists);
        return label;
    };
    dialog.titleText = line("Title", look::UpperLeft, {Aside + 140, -30}, {280, 32}, kit::Title, Label::Align::Left);
    dialog.titleText->SetText("House Robbery");
    dialog.titleText->bold = true;
    dialog.infoText = line("Cash", look::UpperLeft, {Aside + 150, -64}, {300, 24}, 17, Label::Align::Left);
    dialog.someInfoText = line("Status", look::Below, {0, 21}, {Width - 2 * Aside, 22}, 14, Label::Align::Middle);
    dialog.someInfoText->fits = true;

    Button &close = kit::LeadsBack(kit::Key(box, "", kit::Plain, icons::Icon::Cross, {52, 44}));
    close.Object().SetName("Close house robbery");
    // The box has no stack to arrange the key's cell, so it is placed by hand: 14 + 26 puts its
    // right edge 14 from the border.
    close.Object().Need<UiRect>().Place(look::UpperRight, {-Aside - 26, -34}, {52, 44});

    SceneObject &rest = kit::Column(box, "Bids and things", {}, 4);
    rest.Need<UiRect>().Fill(Aside, 40, Aside, 80);
    // Made without a height, the column would grow with its content. Here the box fixes its
    // rectangle: 279 - 40 - 80 leaves 159 for bids and list.
    rest.Get<kit::Stack>()->grows = false;
    dialog.bidPanel = AddBids(rest);
    SceneObject &content = kit::ScrollsPlaced(rest);
    dialog.lootListContentRect = content.Need<UiRect>();
    dialog.lootItem = Template("Loot", BuildRow);
    layer.SetActive(false);
    layer.Add<CoversGame>();
}

void Connect(GameScene &game) {
    for (HouseHeistDialog *dialog : game.scene.All<HouseHeistDialog>())
        for (DialogsUI *dialogs : game.scene.All<DialogsUI>()) {
            // The dialogs get the layer, not the box on it, since the layer is what `Make`
            // switched off.
            dialogs->houseHeistDialog = dialog->Object().Parent();
            // Found by the name that `Make` gives the key, so the two strings must change
            // together.
            dialog->Object()
                .Find("Close house robbery")
                ->Get<Button>()
                ->Pressed.Add(dialogs, &DialogsUI::HideHouseHeistDialog);
        }
}

const ScenePart part{74, Make, Connect};

}

}
