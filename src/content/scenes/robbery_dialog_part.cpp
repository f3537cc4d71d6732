/*
 * Builds the dialog for an online robbery and ties it to the DialogsUI that shows and hides it.
 * Make lays out the heading, the stakes, the bids and the scrolling crew, and gives
 * RobberHeistDialog references to the labels and keys it has to fill. Connect is a second step
 * which finds both sides by their type and joins them. The two steps also depend on object names,
 * as the close key is found by its path.
 */
#include "content/scenes/bids.h"
#include "content/scenes/kit.h"
#include "content/scenes/player_row.h"
#include "heists/robber_heist_dialog.h"
#include "houses/property_bid_panel.h"
#include "ui/dialogs_ui.h"
#include "ui/game_screen.h"

/// The crew of an online robbery: who belongs to it, what is at stake, who owns the business.
namespace content {

namespace {

constexpr float Width = 440, Height = 235, RowStep = 24;

void Make(GameScene &game) {
    SceneObject &layer = kit::Layer(game.scene, "Robbery layer", 50);
    SceneObject &box = kit::Box(layer, "Robbery", Width, Height);
    kit::Stack &stack = *box.Get<kit::Stack>();
    stack.margin = {14, 8, 14, 8};
    RobberHeistDialog &dialog = box.Add<RobberHeistDialog>();
    dialog.mainRect = box.Need<UiRect>();

    // Text in the heading and the stakes stays on one line and is fitted to its place, so a long
    // name cannot push the rows below it down.
    const auto words = [](SceneObject &row, float size, kit::Place place, Label::Align align) -> Label & {
        Label &label = kit::Words(row, "", size, place, align);
        label.ground = kit::Ground;
        label.sprites = icons::For(icons::Label::Heists);
        label.wraps = false;
        label.fits = true;
        return label;
    };
    SceneObject &head = kit::Across(box, "Head", {0, 40});
    dialog.heistName = words(head, 22, {0, 0, 1}, Label::Align::Left);
    Button &close = kit::LeadsBack(kit::Key(head, "", kit::Plain, icons::Icon::Cross, {52, 44}));
    // Connect finds the key as "Head/Close robbery"; a change to either name has to be made there
    // too.
    close.Object().SetName("Close robbery");

    SceneObject &stakes = kit::Across(box, "Stakes", {0, 22}, 6);
    dialog.heistInfo = words(stakes, 17, {0, 0, 1}, Label::Align::Left);
    dialog.crewText = words(stakes, 15, {60, 0}, Label::Align::Right);
    dialog.crewCountText = words(stakes, 15, {28, 0}, Label::Align::Right);
    dialog.bidPanel = AddBids(box);

    SceneObject &well = kit::Column(box, "Crew", {0, 0, 1}, 0, {6, 4, 6, 4});
    kit::Paint(well, kit::Well);
    SceneObject &crew = kit::ScrollsPlaced(well);
    dialog.crewContent = crew.Need<UiRect>();
    dialog.crewRowTemplate = PlayerRow(RowStep);
    // The key lies inside the scrolling content, among the crew's rows, and so moves with them.
    Button &join = kit::GoesOn(kit::Key(crew, "Join", kit::No));
    join.Object().SetName("Join the crew");
    join.Get<UiRect>()->Place(look::Above, {0, -20}, {200, 44});
    dialog.joinButton = kit::Hold<MenuButton>(join);
    join.Pressed.Add(&dialog, &RobberHeistDialog::ButtonPressed);

    dialog.someInfo = kit::Words(box, "", 14, {}, Label::Align::Middle);
    dialog.someInfo->ground = kit::Ground;
    layer.Add<CoversGame>();
    layer.SetActive(false);
}

// Joins each dialog found with each DialogsUI found. If one side is missing, nothing is joined and
// no error arises.
void Connect(GameScene &game) {
    for (RobberHeistDialog *dialog : game.scene.All<RobberHeistDialog>())
        for (DialogsUI *dialogs : game.scene.All<DialogsUI>()) {
            // The parent is handed over and not the dialog's own object, because Make switches off
            // the layer above the box and leaves the box itself on.
            dialogs->robberHeistDialog = dialog->Object().Parent();
            dialog->Object()
                .Find("Head/Close robbery")
                ->Get<Button>()
                ->Pressed.Add(dialogs, &DialogsUI::HideRobberHeistDialog);
        }
}

const ScenePart part{73, Make, Connect};

}

}
