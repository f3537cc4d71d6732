/*
 * Builds three dialogs about another player: private messages, a report and blocking. Each builder
 * makes a box, adds the dialog's component to it, enters that in `PlayersDialogs` and stores the
 * texts and fields the dialog works with; the keys then call the dialog. The boxes start switched
 * off. Blocking has nothing to type, so its box stays where `kit::Box` puts it.
 */
#include "content/scenes/players_part.h"

#include "ui/block_dialog.h"
#include "ui/players_dialogs.h"
#include "ui/pm_chat_dialog.h"
#include "ui/report_dialog.h"

/// Dialogs in which one writes lie in the upper half: a phone's keyboard covers the lower one.
namespace content {

using namespace look;
using kit::Icon;

constexpr float Away = 6; // from the upper edge

static void MakePrivateMessages(SceneObject &layer, PlayersDialogs &dialogs) {
    constexpr int LongestMessage = 120;
    SceneObject &box = kit::Box(layer, "Private messages", 480, 224);
    // The size repeats the one given to `kit::Box`, so the two have to change together. With its
    // upper edge 6 below that of the layer, the box ends at 230.
    box.Need<UiRect>().Place(Above, {0, -Away}, {480, 224}, Above);
    PMChatDialog &dialog = box.Add<PMChatDialog>();
    dialogs.pmChatDialog = dialog;

    SceneObject &head = kit::Across(box, "Head", {0, 44});
    kit::Sign(head, icons::Get(Icon::Letter), 20, kit::Soft);
    dialog.participantsText = kit::Words(head, "", 14, {0, 0, 1});
    kit::LeadsBack(kit::Key(head, "", kit::Plain, dialog, &PMChatDialog::Hide, Icon::Cross, {kit::Row, kit::Row}))
        .Object()
        .SetName("Close messages");

    SceneObject &content = kit::ScrollsPlaced(box);
    dialog.messagesContent = content.Get<UiRect>();
    Label &text = ui::NewLabel(content, "Messages", Middle, {0, 0}, {0, 0}, "", kit::Body, Label::Align::Left);
    // The text fills the content and so follows whatever size `messagesContent` is given.
    text.Get<UiRect>()->Fill();
    text.upright = Label::Upright::Top;
    text.ground = kit::Ground;
    text.takesFingers = false;
    dialog.messagesText = text;

    SceneObject &row = kit::Across(box, "Write", {0, 48});
    TextInput &field = kit::Field(row, "", "Write a message", LongestMessage);
    field.Object().SetName("Private text");
    // Submitting the field and pressing the send key end in the same call. The text is not passed
    // on; the dialog has the field itself in `inputField`.
    field.Submitted.Add(&dialog, [&dialog](const std::string &) { dialog.SendPrivateMessage(); });
    field.forTalk = true;
    dialog.inputField = field;
    kit::Key(row, "", kit::Yes, dialog, &PMChatDialog::SendPrivateMessage, Icon::Send, {60, kit::Row})
        .Object()
        .SetName("Send message");
    box.SetActive(false);
}

static void MakeReport(SceneObject &layer, PlayersDialogs &dialogs) {
    constexpr int LongestReport = 250;
    SceneObject &box = kit::Box(layer, "Report", 480, 252);
    box.Need<UiRect>().Place(Above, {0, -Away}, {480, 252}, Above);
    ReportDialog &dialog = box.Add<ReportDialog>();
    dialogs.reportDialog = dialog;
    dialog.infoText = kit::Words(box, "", 16, {0, 38});
    TextInput &field = kit::LongField(box, "", "What has he done?", LongestReport, 76);
    field.Object().SetName("Report text");
    dialog.inputField = field;
    dialog.includeChatToggle = kit::Switch(box, "Include the chat", false);
    SceneObject &keys = kit::Across(box, "Keys");
    Button &send = kit::GoesOn(kit::Key(keys, "Send", kit::Yes, dialog, &ReportDialog::SendButtonPressed, Icon::Send));
    send.Object().SetName("Send report");
    dialog.buttonText = kit::TextOf(send);
    // Cancel leads back to the information about the player, not straight to the game.
    kit::LeadsBack(
        kit::Key(keys, "Cancel", kit::Plain, dialog, [&dialog] { dialog.Hide(PlayersDialogs::PlayerInformation); }));
    box.SetActive(false);
}

static void MakeBlocking(SceneObject &layer, PlayersDialogs &dialogs) {
    SceneObject &box = kit::Box(layer, "Block", 400);
    BlockDialog &dialog = box.Add<BlockDialog>();
    dialogs.blockDialog = dialog;
    // Title and message start empty and the dialog holds both, along with the text of the key, so
    // the wording can be set later.
    dialog.titleText = kit::Words(box, "", 20, {}, Label::Align::Middle);
    dialog.infoMessage = kit::Words(box, "", 14, {}, Label::Align::Middle);
    SceneObject &keys = kit::Across(box, "Keys");
    Button &block = kit::GoesOn(kit::Key(keys, "Block", kit::No, dialog, &BlockDialog::SaveButtonPressed));
    block.Object().SetName("Confirm blocking");
    dialog.blockButtonText = kit::TextOf(block);
    kit::LeadsBack(
        kit::Key(keys, "Cancel", kit::Plain, dialog, [&dialog] { dialog.Hide(PlayersDialogs::PlayerInformation); }));
    box.SetActive(false);
}

// Each element registers itself, so one array serves three dialogs. The orders 30, 40 and 50 put
// them after the list at 10 and the information at 20.
static const PlayersDialogPart parts[]{{30, MakePrivateMessages}, {40, MakeReport}, {50, MakeBlocking}};

}
