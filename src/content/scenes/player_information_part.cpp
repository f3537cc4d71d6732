/*
 * Builds the dialog about one player and hands its pieces to `PlayerInfoDialog`, whose methods the
 * keys call. `MakePlayerInformation` lays the ground, two lines of text and two panels of the same
 * full size: one with the main keys, and one that `MakeClanOptions` fills with three choices, each
 * with a sub-panel of its own. The builders only create, place and connect; they store what they
 * made in `mainButtons` and `clanOptions`, where the dialog can reach it later. The constant at
 * the end registers the whole.
 */
#include "content/scenes/players_part.h"

#include "ui/player_info_dialog.h"
#include "ui/players_dialogs.h"

namespace content {

using namespace look;
using kit::Icon;

namespace {

constexpr float Aside = 12, KeyHigh = 44;

/// The rules write the pictures into the texts; they are larger here than the letters.
std::shared_ptr<const SpriteSheet> LargeSigns() {
    // A copy is enlarged, so the sheet from `icons::For`, which the name and status lines use,
    // keeps its size. It is made at the first call and then shared by the keys.
    static const auto sheet = [] {
        auto made = std::make_shared<SpriteSheet>(*icons::For(icons::Label::Game));
        made->size = 1.6f;
        return made;
    }();
    return sheet;
}

/// A key whose height the rules set, as wide as a share of the dialog.
Ref<SingleButton> HeldKey(SceneObject &panel, const char *name, const char *text, float low = 0, float high = 1) {
    Button &key = kit::Key(panel, text, kit::Plain);
    key.Object().SetName(name);
    UiRect &rect = key.Object().Need<UiRect>();
    rect.SetAnchors({low, 1}, {high, 1});
    rect.SetPivot({0.5f, 1});
    // An outer edge keeps 12 free, an edge in the middle 3. For the left half of a dialog 315 wide
    // that gives 157.5 - 12 - 3 = 142.5, moved 4.5 to the right, so the key runs from 12 to 154.5.
    // Its neighbour begins at 160.5, which leaves 6 between them.
    const float left = low > 0 ? 3 : Aside, right = high < 1 ? 3 : Aside;
    rect.SetSizeDelta({-left - right, KeyHigh});
    rect.SetAnchoredPosition({(left - right) / 2, 0});
    key.face->Get<UiRect>()->Fill();
    Label &label = kit::TextOf(key);
    label.align = Label::Align::Left;
    label.ground = kit::Plain;
    label.sprites = LargeSigns();
    label.Get<UiRect>()->SetOffsetLow({14, label.Get<UiRect>()->OffsetLow().y});
    return Ref<SingleButton>(kit::Hold<SingleButton>(key));
}

/// Two keys at the lower edge: what does something on the left.
void Answers(SceneObject &panel, const char *yes, Color color, PlayerInfoDialog &dialog, int action) {
    // Each key is as wide as its half less 16 and moves 4 towards the middle. That leaves 12 at
    // the outer edge and 4 at the centre line, so 8 between the two.
    const auto key = [&](const char *text, Color ground, float low, float high) -> Button & {
        Button &made = kit::Key(panel, text, ground);
        UiRect &rect = made.Object().Need<UiRect>();
        rect.SetAnchors({low, 0}, {high, 0});
        rect.SetPivot({0.5f, 0});
        rect.SetSizeDelta({-Aside - 4, kit::Row});
        rect.SetAnchoredPosition({low > 0 ? -4 : 4, 0});
        return made;
    };
    // `action` is copied into the handler, since this call has returned long before the key is
    // pressed.
    kit::GoesOn(key(yes, color, 0, 0.5f)).Pressed.Add(&dialog, [&dialog, action] {
        dialog.ClanOptionsConfirmButton(action);
    });
    kit::LeadsBack(key("Back", kit::Plain, 0.5f, 1)).Pressed.Add(&dialog, &PlayerInfoDialog::ClanOptionsCancelButton);
}

SceneObject &SubPanel(SceneObject &panel, const char *name) {
    UiRect &rect = ui::NewRect(panel, name, Middle, {0, 0}, {0, 0});
    rect.Fill();
    rect.Object().SetActive(false);
    return rect.Object();
}

/// Between the keys that choose and those that answer.
void PlaceControl(SceneObject &control) {
    // Replaces the place and size the control was created with: its upper edge is now 147 below
    // that of the panel, its lower one 191.
    UiRect &rect = control.Need<UiRect>();
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetPivot({0.5f, 1});
    rect.SetSizeDelta({-2 * Aside, KeyHigh});
    rect.SetAnchoredPosition({0, -147});
}

void MakeClanOptions(SceneObject &panel, PlayerInfoDialog &dialog) {
    PlayerInfoDialog::ClanMemberOptions &options = dialog.clanOptions;
    options.panel = panel;
    // The numbers 1, 2 and 3 for promotion, demotion and kick reach the dialog in two ways: here
    // when a choice is pressed, and as `action` from `Answers`. Both sets have to stay in step.
    const auto choice = [&](const char *text, int number) {
        Button &key = kit::Key(panel, text, kit::Plain);
        key.Object().Need<UiRect>().Place(Above, {0, -117}, {102, kit::Row});
        key.face->Get<UiRect>()->Fill(2, kit::Gap / 2, 2, kit::Gap / 2);
        key.Pressed.Add(&dialog, [&dialog, number] { dialog.ShowClanOptionsPanel(number); });
        return Ref<SingleButton>(kit::Hold<SingleButton>(key));
    };
    options.promoteButton = choice("Promote", 1);
    options.demoteButton = choice("Demote", 2);
    options.kickButton = choice("Kick", 3);

    const auto ranks = [&](SceneObject &sub) {
        Dropdown &list = ui::NewDropdown(sub, "Ranks", Middle, {0, 0}, {200, KeyHigh}, {});
        PlaceControl(list.Object());
        // Both lists call the same handler and drop the value they are given, so the dialog has to
        // find out for itself which list changed and what it now shows.
        list.Changed.Add(&dialog, [&dialog](int) { dialog.OnClanOptionsValueChanged(); });
        return Ref<Dropdown>(list);
    };
    SceneObject &promote = SubPanel(panel, "Promotion"), &demote = SubPanel(panel, "Demotion"),
                &kick = SubPanel(panel, "Kick out");
    options.promotePanel = promote;
    options.demotePanel = demote;
    options.kickPanel = kick;
    options.promoteRanks = ranks(promote);
    options.demoteRanks = ranks(demote);
    constexpr int LongestReason = 80;
    TextInput &reason = ui::NewTextInput(kick, "Reason", Middle, {0, 0}, {200, KeyHigh}, "Reason", LongestReason);
    PlaceControl(reason.Object());
    options.kickReason = reason;
    Answers(promote, "Promote now", kit::Yes, dialog, 1);
    Answers(demote, "Demote now", kit::No, dialog, 2);
    Answers(kick, "Kick out now", kit::No, dialog, 3);

    options.messageText = ui::NewLabel(panel, "Message", Above, {0, -168}, {300, 40}, "", 15);
    // This key calls `ClanOptionsBackButton`, the ones in the sub-panels
    // `ClanOptionsCancelButton`. It stands on the lower edge, as the answers do, so they would
    // overlap if both showed at once.
    Button &back = kit::LeadsBack(kit::Key(panel, "Back", kit::Plain, Icon::ArrowLeft));
    back.Object().Need<UiRect>().Place(Below, {0, 0}, {200, kit::Row}, {0.5f, 0});
    back.Pressed.Add(&dialog, &PlayerInfoDialog::ClanOptionsBackButton);
    options.backButton = kit::Hold<SingleButton>(back);
}

}

static void MakePlayerInformation(SceneObject &layer, PlayersDialogs &dialogs) {
    constexpr float Below = 10; // the ground reaches beyond what the rules measure
    // The rectangle sits 5 above the middle, from -162.5 to 172.5. The ground goes 10 further
    // down, to -172.5, so what one sees is 345 high and centred.
    UiRect &rect = ui::NewRect(layer, "Player information", Middle, {0, Below / 2}, {315, 335});
    SceneObject &root = rect.Object();
    PlayerInfoDialog &dialog = root.Add<PlayerInfoDialog>();
    dialogs.playerInfoDialog = dialog;
    dialog.dialogRect = rect;
    Image &ground = ui::NewImage(root, "Ground", Middle, {0, 0}, {0, 0}, kit::Ground);
    ground.Get<UiRect>()->Fill(0, -Below, 0, 0);
    ground.corner = 14;
    ground.shadow = 10;

    const auto line = [&](const char *name, float y, float high, float size) {
        Label &label = ui::NewLabel(root, name, Above, {0, y}, {0, high}, "", size);
        label.Get<UiRect>()->SetAnchors({0, 1}, {1, 1});
        label.Get<UiRect>()->SetSizeDelta({-Aside, high});
        label.ground = kit::Ground;
        label.sprites = icons::For(icons::Label::Game);
        return Ref<Label>(label);
    };
    dialog.playerNameText = line("Name", -24, 30, 22);
    dialog.playerNameText->bold = true;
    dialog.playerNameText->wraps = false;
    dialog.playerInfoText = line("Status", -65, 44, 16);

    UiRect &panel = ui::NewRect(root, "What to do", Middle, {0, 0}, {0, 0});
    panel.Fill();
    PlayerInfoDialog::MainButtons &keys = dialog.mainButtons;
    keys.panel = panel.Object();
    const auto key = [&](const char *name, const char *text, void (PlayerInfoDialog::*pressed)(), float low = 0,
                         float high = 1) {
        const Ref<SingleButton> made = HeldKey(panel.Object(), name, text, low, high);
        made->buttonButton->Pressed.Add(&dialog, pressed);
        return made;
    };
    keys.chaseButton = key("Find player", "<sprite=2>Find Player", &PlayerInfoDialog::ChaseButtonPressed);
    keys.pmButton = key("Private message", "<sprite=8>Private Message", &PlayerInfoDialog::PMButtonPressed);
    keys.friendButton = key("Add friend", "<sprite=6>Add Friend", &PlayerInfoDialog::AddFriendPressed);
    keys.clanButton = key("Clan options", "<sprite=14>Clan Member Options", &PlayerInfoDialog::ClanButtonPressed);
    // Block and report take the left and the right half, so they can stand side by side in one
    // row.
    keys.blockButton = key("Block player", "<sprite=16>Block", &PlayerInfoDialog::BlockButtonPressed, 0, 0.5f);
    keys.reportButton = key("Report player", "<sprite=22>Report", &PlayerInfoDialog::ReportButtonPressed, 0.5f, 1);
    UiRect &options = ui::NewRect(root, "Clan member", Middle, {0, 0}, {0, 0});
    options.Fill();
    MakeClanOptions(options.Object(), dialog);

    // Both ways out call `Hide` and differ in what they ask for next: the list of players or the
    // return to play.
    KeyBeside(root, "Back to players", Icon::ArrowLeft, true).Pressed.Add(&dialog, [&dialog] {
        dialog.Hide(PlayersDialogs::PlayersList);
    });
    kit::LeadsBack(KeyBeside(root, "Close information", Icon::Cross, false)).Pressed.Add(&dialog, [&dialog] {
        dialog.Hide(PlayersDialogs::BackToPlay);
    });
    root.SetActive(false);
}

// Order 20 places this dialog after the players list at 10 and before the private messages at 30.
static const PlayersDialogPart part{20, MakePlayerInformation};

}
