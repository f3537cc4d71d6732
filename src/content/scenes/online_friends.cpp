/*
 * Builds the page with the lists of friends and blocked players, and the dialog about a friend or
 * a clan member that hangs on the menu itself. Both builders make scene objects, store references
 * to them in the menu's components and bind the keys to methods of those components. The friends,
 * blocked and clanMembers references of the menu must be set beforehand, as they are dereferenced
 * at once. Neither builder needs the other to have run first. The bound keys refer to the menu and
 * its components, so these must outlive the keys.
 */
#include "content/scenes/online_menu.h"

#include "menu/blocked_page.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/mp_friend_info_dialog.h"
#include "menu/mp_main_menu.h"

namespace content::online_menu {

using namespace look;
using namespace kit;
using game::BlockedPage;
using game::BlockedRowInfo;
using game::FriendRowInfo;
using game::FriendsPage;
using game::MPMainMenu;

namespace {

constexpr float ColumnWide = 150, Beside = 10, Margin = 6;
// Counted from the right edge, the status covers 150 to 40 and the name stops at 160. That leaves
// the last 40 to the arrow and a gap of 10 between the two texts, so a change to one of these
// numbers needs the others checked.
void BuildFriendRow(SceneObject &row, float high) {
    FriendRowInfo &one = row.Add<FriendRowInfo>();
    one.mainRect = ListRow(row, high);
    one.friendName = RowText(row, "Name", 16);
    one.friendName->bold = true;
    one.friendName->Get<UiRect>()->Fill(14, 0, 160, 0);
    one.friendStatus = RowText(row, "Status", 14);
    one.friendStatus->Get<UiRect>()->Place({1, 0.5f}, {-150, 0}, {110, 24}, {0, 0.5f});
    Picture(row, "Icon", {1, 0.5f}, {-20, 0}, {18, 18}, icons::Get(Icon::ArrowRight), Soft).takesFingers = false;
    row.Add<Button>([&](Button &button) {
        button.face = row.Get<Image>();
        button.Pressed.Add(&one, &FriendRowInfo::ShowInfo);
    });
}

// x is where the key's right edge stands, counted from the parent's right edge, so it is negative
// inside the parent. Place sets the width of 96; the anchors are then stretched from bottom to
// top, and the height of 0 becomes the difference from the parent's height. The key is thus as
// high as its row.
Button &RowKey(SceneObject &parent, const char *text, Color color, float x) {
    Button &key = Key(parent, text, color);
    key.Get<UiRect>()->Place({1, 0.5f}, {x, 0}, {96, 0}, {1, 0.5f});
    key.Get<UiRect>()->SetAnchors({1, 0}, {1, 1});
    // The visible face is 3 shorter at top and bottom than the key around it.
    key.face->Get<UiRect>()->Fill(0, 3, 0, 3);
    return key;
}

void BuildBlockedRow(SceneObject &row, float high) {
    BlockedRowInfo &one = row.Add<BlockedRowInfo>();
    one.mainRect = ListRow(row, high);
    one.blockedName = RowText(row, "Name", 16);
    one.blockedName->bold = true;
    one.blockedName->Get<UiRect>()->Fill(14, 0, 216, 0);
    Button &unblock = RowKey(row, "Unblock", Plain, -4);
    unblock.Pressed.Add(&one, &BlockedRowInfo::ShowConfirmPanel);
    one.unblockButton = unblock.Object();

    // The question takes the right 212 of the row, which the name leaves free by stopping at 216.
    SceneObject &question = ui::NewRect(row, "Question", {1, 0.5f}, {0, 0}, {212, high}, {1, 0.5f}).Object();
    question.SetActive(false);
    // With keys 96 wide, the confirming one spans 204 to 108 from the right and Cancel 100 to 4.
    // Cancel thus lies exactly where the row's first Unblock key is, so a hasty second tap on that
    // spot does not confirm.
    Button &yes = RowKey(question, "Unblock", No, -108), &no = RowKey(question, "Cancel", Plain, -4);
    GoesOn(yes).Pressed.Add(&one, &BlockedRowInfo::ConfirmButtonPressed);
    LeadsBack(no).Pressed.Add(&one, &BlockedRowInfo::HideConfirmPanel);
    Label &message = RowText(question, "Message", 14, Label::Align::Middle);
    message.Get<UiRect>()->Fill(4, 0, 108, 0);
    // The label spans 4 to 104 from the question's left and the confirming key 8 to 104. They
    // cannot be read together, so the label starts disabled.
    message.SetEnabled(false);
    one.confirmPanelUI = {false, question, yes.Object(), no.Object(), message};
}

// The function gives back two objects: container is overwritten with the scrolled content, which
// is where rows belong, and the returned panel is the content's parent. The panel lies Margin
// inside the ground painted by MakeFriends, so both Fill calls must change together.
SceneObject &MakeList(SceneObject &page, UiRect *&container) {
    SceneObject &content = ScrollsPlaced(page);
    container = content.Get<UiRect>();
    SceneObject &panel = *content.Parent();
    panel.Get<UiRect>()->Fill(
        Side() + ColumnWide + Beside + Margin, AboveEdge + Margin, Side() + Margin, BelowBar + Margin);
    return panel;
}

}

static void MakeFriends(SceneObject &mainPanel, MPMainMenu &menu) {
    FriendsPage &friends = *menu.friends;
    BlockedPage &blocked = *menu.blocked;
    SceneObject &page = ui::NewRect(mainPanel, "Friends page", Middle, {0, 0}, {0, 0}).Object();
    page.Get<UiRect>()->Fill();
    // Both lists live on this one page: blocked gets a panel and a container, but no page of its
    // own.
    page.SetActive(false);
    friends.friendsListPage = page;

    SceneObject &column =
        ui::NewRect(page, "Friends or blocked", {0, 1}, {Side(), 4 - BelowBar}, {ColumnWide, 0}, {0, 1}).Object();
    column.Add<Stack>();
    const auto tabs = Tabs(column, {"Friends", "Blocked"});
    friends.friendsListSmallButton = tabs[0];
    friends.blockedListSmallButton = tabs[1];
    tabs[0]->buttonButton->Pressed.Add(&menu, [&menu] { menu.ShowPage(MPMainMenu::OfFriends); });
    tabs[1]->buttonButton->Pressed.Add(&menu, [&menu] { menu.ShowPage(MPMainMenu::OfBlocked); });

    Image &ground = ui::NewImage(page, "Ground", Middle, {0, 0}, {0, 0}, kit::Ground);
    ground.Get<UiRect>()->Fill(Side() + ColumnWide + Beside, AboveEdge, Side(), BelowBar);
    ground.corner = 14;
    // One variable serves both lists, so its value must be stored before the second MakeList
    // overwrites it.
    UiRect *container = nullptr;
    friends.friendsListPanel = MakeList(page, container);
    friends.friendsContainer = container;
    blocked.blockedListPanel = MakeList(page, container);
    blocked.blockedContainer = container;
    // The gap is taken out of the row's own height: a rowHeight of 60 with a RowGap of 6 would
    // give a row 54 high.
    friends.friendRow = Template("Friend", [&menu](SceneObject &row) { BuildFriendRow(row, menu.rowHeight - RowGap); });
    blocked.blockedRow =
        Template("Blocked player", [&menu](SceneObject &row) { BuildBlockedRow(row, menu.rowHeight - RowGap); });
}

// The dialog of a friend or a clan member

namespace {

constexpr float NameHigh = 46, KeyHigh = 48, ClanKeyHigh = 42; // with a clan's keys all four rows just fit

/// The row of the clan's keys takes room only while it has some.
class ClanKeys : public Component {
public:
    // Must be assigned in the setup function passed to Add, because OnEnabled already dereferences
    // it.
    Ref<SceneObject> row;

private:
    // Settles the row at once, so that it does not show for a frame in a wrong state.
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override {
        // One active key is enough to keep the row; with none, or with no children, it is switched
        // off. The component sits on the dialog and not on the row, so it does not switch itself
        // off along with it.
        row->SetActive(std::ranges::any_of(row->Children(), [](const SceneObject *key) { return key->IsActive(); }));
    }
};

/// Covers the keys below until it is answered.
template <class Owner, class Action>
SceneObject &Question(game::MPFriendInfoDialog &dialog, const char *text, const char *yes, Color color, Owner &owner,
    Action action, const std::function<void(SceneObject &)> &form = {}) {
    // The part leaves the top 54 of the dialog free (NameHigh of 46 and 8 more), so the player's
    // name stays readable while the question is open.
    SceneObject &part = ui::NewRect(dialog.Object(), yes, Middle, {0, 0}, {0, 0}).Object();
    part.Get<UiRect>()->Fill(0, 0, 0, NameHigh + 8);
    // Full alpha, or the keys underneath would shine through.
    Paint(part, kit::Ground.WithAlpha(1), 14);
    part.Add<Stack>([](Stack &stack) {
        stack.grows = false;
        stack.gap = 4;
        stack.margin = {14, 8, 14, 10};
    });
    if (form) form(part); // above: a phone's keyboard covers the lower half
    Words(part, text, Body, {0, 0, 1}, Label::Align::Middle);
    SceneObject &keys = Across(part, "Keys");
    // The answer goes to the owner, which differs from question to question, while Cancel goes to
    // the dialog. The action is moved, so it must not be used after this line.
    GoesOn(Key(keys, yes, color, owner, std::move(action)));
    LeadsBack(Key(keys, "Cancel", Plain, dialog, &game::MPFriendInfoDialog::ConfirmationCancel));
    part.SetActive(false);
    return part;
}

/// The rules place these keys beside each other.
void MakeClanKeys(game::MPFriendInfoDialog &dialog, game::ClanMembers &members) {
    SceneObject &row = kit::Column(dialog.Object(), "Clan keys", {0, ClanKeyHigh});
    dialog.Object().Add<ClanKeys>([&](ClanKeys &keys) { keys.row = row; });
    const auto key = [&](const char *name, float wide, auto &owner, auto action) -> Ref<MenuButton> {
        Button &made = Key(row, name, Plain, owner, action);
        // Without its Cell the key is no longer laid out by the row, and Place decides. The four
        // keys start on top of each other in the middle until they are moved.
        made.Get<Cell>()->Destroy();
        made.Get<UiRect>()->Place(Middle, {0, 0}, {wide, ClanKeyHigh});
        made.face->Get<UiRect>()->Fill(3, Gap / 2, 3, Gap / 2); // they lie edge to edge
        return Hold<MenuButton>(made);
    };
    // Clan options is as wide as the three others together, 3 times 100, so either set fills the
    // same strip.
    dialog.mainButtons.clanOptions = key("Clan options", 300, dialog, &game::MPFriendInfoDialog::ShowClanOptions);
    dialog.mainButtons.promote = key("Promote", 100, members, &game::ClanMembers::ShowPromoteConfirmation);
    dialog.mainButtons.demote = key("Demote", 100, members, &game::ClanMembers::ShowDemoteConfirmation);
    dialog.mainButtons.kick = key("Kick", 100, members, &game::ClanMembers::ShowKickConfirmation);
}

void MakeInformation(game::MPFriendInfoDialog &dialog, FriendsPage &friends) {
    // The message is a sibling of infoParent, not a child, so it can still show when the
    // information is switched off. The Join key belongs to the server column and comes and goes
    // with it.
    SceneObject &middle = kit::Column(dialog.Object(), "Middle", {0, 0, 1});
    dialog.panels.infoParent = kit::Column(middle, "Information", {0, 0, 1});
    SceneObject &server = kit::Column(*dialog.panels.infoParent, "Server", {0, 0, 1}),
                &lastActive = kit::Column(*dialog.panels.infoParent, "Last active", {0, 0, 1});
    dialog.panels.subServerInfo = server;
    dialog.panels.subLastActive = lastActive;
    dialog.serverInfoText = Words(server, "", Body, {0, 0, 1}, Label::Align::Middle);
    GoesOn(Key(server, "Join game", Yes, friends, &FriendsPage::ConnectToFriendGame, Icon::Play, {0, KeyHigh}));
    dialog.lastActiveText = Words(lastActive, "", Body, {0, 0, 1}, Label::Align::Middle);
    dialog.messageText = Words(middle, "", Strong, {0, 0, 1}, Label::Align::Middle);
}

}

static void MakeFriendsDialog(SceneObject &, MPMainMenu &menu) {
    FriendsPage &friends = *menu.friends;
    BlockedPage &blocked = *menu.blocked;
    game::ClanMembers &members = *menu.clanMembers;
    SceneObject &box = Dialog(menu.Object(), "Friend", 320, 240);
    game::MPFriendInfoDialog &dialog = box.Add<game::MPFriendInfoDialog>();
    friends.friendInfoDialog = dialog;
    dialog.mainRect = box.Get<UiRect>();
    dialog.nameAndStatus = Words(box, "", Strong, {0, NameHigh}, Label::Align::Middle);
    dialog.nameAndStatus->fits = true;
    dialog.nameAndStatus->Object().Add<Clipping>();
    // The order of these calls is the order of the rows from top to bottom: name, information,
    // clan keys, common keys.
    MakeInformation(dialog, friends);
    MakeClanKeys(dialog, members);
    SceneObject &keys = Across(box, "Keys", {0, KeyHigh});
    dialog.mainButtons.unfriend =
        Hold<MenuButton>(Key(keys, "Unfriend", Plain, friends, &FriendsPage::ShowUnfriendConfirmation));
    dialog.mainButtons.block =
        Hold<MenuButton>(Key(keys, "Block", Plain, blocked, &BlockedPage::ShowBlockConfirmation));
    dialog.mainButtons.backButton =
        Hold<MenuButton>(LeadsBack(Key(keys, "Back", Plain, friends, &FriendsPage::HideFriendInfo)));

    // The questions are made after the rows, so that they lie above the keys they have to cover.
    dialog.panels.unfriendConfirm = Question(dialog, "Are you sure that you want to remove this friend?", "Unfriend",
        No, friends, &FriendsPage::ConfirmUnfriend);
    dialog.panels.blockConfirm =
        Question(dialog, "Are you sure that you want to block this player? He will be no friend any more.", "Block", No,
            blocked, &BlockedPage::ConfirmBlockPlayer);
    // The three clan questions share one method and differ in the number passed. It is captured by
    // value, since the returned function outlives this call.
    const auto confirm = [&](int action) { return [&members, action] { members.ConfirmClanOption(action); }; };
    // The form function runs inside Question, before it returns, so capturing locals by reference
    // is fine here. The ranks start empty and must be filled before the player can choose.
    dialog.panels.promoteConfirm = Question(dialog, "Choose the new rank!", "Promote", Yes, members,
        confirm(game::ClanMembers::Promote), [&](SceneObject &form) {
            dialog.promoteRanks = Choice(form, "Rank", {}, {0, 66});
        });
    dialog.panels.demoteConfirm = Question(dialog, "Choose the new rank!", "Demote", No, members,
        confirm(game::ClanMembers::Demote), [&](SceneObject &form) {
            dialog.demoteRanks = Choice(form, "Rank", {}, {0, 66});
        });
    dialog.panels.kickConfirm = Question(dialog, "Remove this member from the clan?", "Kick", No, members,
        confirm(game::ClanMembers::Kick), [&](SceneObject &form) {
            dialog.kickReason = Field(form, "Reason", "What the member will read", 250, {0, 0});
        });
}

static const PagePart part{20, MakeFriends, MakeFriendsDialog};

}
