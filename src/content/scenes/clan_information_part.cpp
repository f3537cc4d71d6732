/*
 * Builds the box that tells about one clan and hands its pieces to a ClanInfoDialog. The labels
 * are made with empty texts, and references to them, to their rects and to the signs for loading
 * and failure go into the dialog's fields, through which they can be filled and arranged. Presses
 * on the two keys go back to the dialog. The box is inactive once built, so something must
 * activate it.
 */
#include "content/scenes/players_part.h"

#include "menu/loading_screen.h"
#include "ui/clan_info_dialog.h"
#include "ui/players_dialogs.h"

namespace content {

using namespace look;
using kit::Icon;

static void MakeClanInformation(SceneObject &layer, PlayersDialogs &dialogs) {
    SceneObject &box = kit::Box(layer, "Clan information", 370, 265);
    ClanInfoDialog &dialog = box.Add<ClanInfoDialog>();
    dialogs.clanInfoDialog = dialog;
    dialog.dialogRect = box.Get<UiRect>();
    SceneObject &content = kit::ScrollsPlaced(box);
    dialog.contentRect = content.Get<UiRect>();

    // Anchors at both upper corners let the width follow the parent, so a width of 0 means as wide
    // as the parent.
    const auto across = [&](UiRect &rect, float high) {
        rect.SetAnchors({0, 1}, {1, 1});
        rect.SetSizeDelta({0, high});
    };
    // Half its height below the parent's upper edge, a line touches that edge with its top, as 24
    // high at -12. Nothing is stacked by this: name, motto and level get places that depend on
    // their own heights alone.
    const auto line = [&](SceneObject &parent, const char *name, float high, float size, Color color) {
        Label &label =
            ui::NewLabel(parent, name, Above, {0, -high / 2}, {0, high}, "", size, Label::Align::Middle, color);
        across(*label.Get<UiRect>(), high);
        label.ground = kit::Ground;
        label.sprites = icons::For(icons::Label::ClanPage);
        label.takesFingers = false;
        return Ref<Label>(label);
    };
    dialog.nameAndTagText = line(content, "Name", 24, 21, colors::White);
    dialog.nameAndTagText->bold = dialog.nameAndTagText->fits = true;
    dialog.nameAndTagText->wraps = false;
    dialog.mottoText = line(content, "Motto", 16, 13, kit::Soft);
    dialog.mottoText->fits = true;
    dialog.clanStatsText = line(content, "Level and members", 18, 14, colors::White);

    // Its text hangs below
    UiRect &about = ui::NewRect(content, "Description", Above, {0, 0}, {0, 0});
    across(about, 6);
    dialog.clanDescriptionRect = about;
    dialog.clanDescriptionText = line(about.Object(), "Text", 0, 13, colors::White);
    // The helper hangs a line from the parent's upper edge, so anchors, pivot and place are set
    // anew after it. The text then begins at the lower edge of the 6 high strip and runs down.
    UiRect &text = *dialog.clanDescriptionText->Get<UiRect>();
    text.SetAnchors({0, 0}, {1, 0});
    text.SetPivot(Above);
    text.SetAnchoredPosition({0, 0});
    dialog.clanDescriptionText->upright = Label::Upright::Top;

    UiRect &teams = ui::NewRect(content, "Teams", Above, {0, 0}, {0, 0});
    across(teams, 32);
    dialog.teamStatsRect = teams;
    // Both plates are made in the middle of the strip, one upon the other, and have to be set
    // apart through the rect handed out here.
    const auto side = [&](const char *name, Icon icon, Ref<UiRect> &rect, Ref<Label> &level) {
        Image &ground = ui::NewImage(teams.Object(), name, Middle, {0, 0}, {56, 36}, kit::Lifted);
        ground.corner = 8;
        ground.takesFingers = false;
        rect = ground.Get<UiRect>();
        Picture(ground.Object(), "Icon", Above, {0, -11}, {16, 16}, icons::Get(icon));
        Label &text = ui::NewLabel(ground.Object(), "Level", Below, {0, 10}, {54, 16}, "", 13);
        text.sprites = icons::For(icons::Label::ClanPage);
        text.wraps = text.takesFingers = false;
        level = text;
    };
    side("Robbers", Icon::Mask, dialog.robberStatsRect, dialog.robberStatsText);
    side("Cops", Icon::Badge, dialog.copStatsRect, dialog.copStatsText);

    Button &leave = kit::Key(content, "Leave", kit::No, dialog, &ClanInfoDialog::LeaveButtonPressed, Icon::Exit);
    leave.Object().SetName("Leave clan");
    dialog.leaveButton = leave.Object().Get<UiRect>();
    dialog.leaveButton->Place(Above, {0, 0}, {160, 38});

    UiRect &busy = ui::NewRect(box, "Loading", Middle, {0, 0}, {28, 28});
    kit::Busy(busy.Object());
    dialog.loading = busy.Object();
    // The Image is switched off while its object stays active, so enabling loadingError is enough
    // to show it.
    Image &error = Picture(box, "Failed", Middle, {0, 0}, {44, 44}, icons::Get(Icon::Danger), Alarm);
    error.SetEnabled(false);
    dialog.loadingError = error;
    kit::LeadsBack(KeyBeside(box, "Close clan", Icon::Cross, false)).Pressed.Add(&dialog, [&dialog] {
        dialog.Hide(true);
    });
    box.SetActive(false);
}

static const PlayersDialogPart part{60, MakeClanInformation};

}
