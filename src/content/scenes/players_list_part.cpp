/*
 * Builds the dialog that lists the players: a head line with a title, an admin key and a close
 * key, and below it a scrolling area with three headings. No rows are made here; the dialog gets a
 * template for them and, in `contentRect`, the area they belong in.
 */
#include "content/scenes/players_part.h"

#include "content/scenes/player_row.h"
#include "core/game_colors.h"
#include "ui/players_dialogs.h"
#include "ui/players_list_dialog.h"

namespace content {

using namespace look;
using kit::Icon;

/// A heading between the rows.
static UiRect &Header(SceneObject &list, const char *name, Icon icon, Color color) {
    UiRect &rect = ui::NewRect(list, name, Above, {0, 0}, {0, 30});
    rect.SetAnchors({0, 1}, {1, 1});
    Picture(rect.Object(), "Icon", Left, {20, 0}, {20, 20}, icons::Get(icon), color);
    Label &text = ui::NewLabel(rect.Object(), "Text", Left, {140, 0}, {200, 24}, name, 16, Label::Align::Left, color);
    text.bold = true;
    rect.Object().SetActive(false);
    return rect;
}

static void MakePlayersList(SceneObject &layer, PlayersDialogs &dialogs) {
    constexpr float Width = 560, Highest = 440, Away = 16;
    // On a low screen the box shrinks to leave 16 free: a canvas 400 high gives 384, one of 720
    // the full 440. The layer itself must carry the `Canvas`.
    const float high = std::min(Highest, layer.Get<Canvas>()->Size().y - Away);
    SceneObject &box = kit::Box(layer, "Players list", Width, high);
    PlayersListDialog &list = box.Add<PlayersListDialog>();
    dialogs.playersListDialog = list;
    list.myCanvas = layer.Get<Canvas>();

    SceneObject &head = kit::Across(box, "Head");
    list.subTitleText = kit::Words(head, "", 16, {0, 0, 1});
    list.adminButton =
        kit::Key(head, "Admin", kit::Plain, dialogs, &PlayersDialogs::ShowAdminPanel, Icon::Wrench, {110, kit::Row})
            .Object();
    Button &close = kit::LeadsBack(kit::Key(head, "", kit::Plain, Icon::Cross, {kit::Row, kit::Row}));
    close.Object().SetName("Close players");
    close.Pressed.Add(&dialogs, [&dialogs] { dialogs.HidePlayersList(true); });

    SceneObject &rows = kit::ScrollsPlaced(box);
    list.contentRect = rows.Get<UiRect>();
    list.playerRow = PlayerRow(44);
    const GameColors colors;
    // All three headings begin hidden and at the same place, so each one has to be placed as well
    // as switched on before it is of use.
    list.robbersHeader = Header(rows, "Robbers", Icon::Mask, colors.robberRed);
    list.copsHeader = Header(rows, "Cops", Icon::Badge, colors.copBlue);
    list.clansHeader = Header(rows, "Clans", Icon::Shield, Gold);
    box.SetActive(false);
}

static const PlayersDialogPart part{10, MakePlayersList};

}
