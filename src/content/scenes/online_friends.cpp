#include "content/scenes/online_menu.h"

#include "menu/blocked_page.h"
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
constexpr float RowHigh = 37; // lists lay rows at least 40 apart

UiRect &RowRect(SceneObject &row) {
    UiRect &rect = row.Add<UiRect>();
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetSizeDelta({-4, RowHigh});
    Paint(row, Lifted, 8);
    return rect;
}

Label &RowText(SceneObject &row, const char *name, float size) {
    Label &label = ui::NewLabel(row, name, Middle, {0, 0}, {0, 0}, "", size, Label::Align::Left);
    label.takesFingers = label.wraps = false;
    label.fits = true;
    label.ground = Lifted;
    label.sprites = icons::For(icons::Label::Game);
    return label;
}

void BuildFriendRow(SceneObject &row) {
    FriendRowInfo &one = row.Add<FriendRowInfo>();
    one.mainRect = RowRect(row);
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

Button &RowKey(SceneObject &parent, const char *text, Color color, float x, float wide) {
    Button &key = Key(parent, text, color);
    key.Get<UiRect>()->Place({1, 0.5f}, {x, 0}, {wide, RowHigh}, {1, 0.5f});
    key.face->Get<UiRect>()->Fill(0, 3, 0, 3);
    return key;
}

void BuildBlockedRow(SceneObject &row) {
    BlockedRowInfo &one = row.Add<BlockedRowInfo>();
    one.mainRect = RowRect(row);
    one.blockedName = RowText(row, "Name", 16);
    one.blockedName->bold = true;
    one.blockedName->Get<UiRect>()->Fill(14, 0, 216, 0);
    Button &unblock = RowKey(row, "Unblock", Plain, -4, 96);
    unblock.Pressed.Add(&one, &BlockedRowInfo::ShowConfirmPanel);
    one.unblockButton = unblock.Object();

    SceneObject &question = ui::NewRect(row, "Question", {1, 0.5f}, {0, 0}, {212, RowHigh}, {1, 0.5f}).Object();
    question.SetActive(false);
    Button &yes = RowKey(question, "Unblock", No, -108, 96), &no = RowKey(question, "Cancel", Plain, -4, 96);
    yes.Pressed.Add(&one, &BlockedRowInfo::ConfirmButtonPressed);
    no.Pressed.Add(&one, &BlockedRowInfo::HideConfirmPanel);
    Label &message = RowText(question, "Message", 14);
    message.Get<UiRect>()->Fill(4, 0, 108, 0);
    message.align = Label::Align::Middle;
    message.SetEnabled(false);
    one.confirmPanelUI = {false, question, yes.Object(), no.Object(), message};
}

SceneObject &MakeList(SceneObject &page, UiRect *&container) {
    SceneObject &content = ScrollsPlaced(page);
    container = content.Get<UiRect>();
    SceneObject &panel = *content.Parent();
    panel.Get<UiRect>()->Fill(
        Side() + ColumnWide + Beside + Margin, AboveEdge + Margin, Side() + Margin, BelowBar + Margin);
    return panel;
}

}

void MakeFriends(SceneObject &mainPanel, MPMainMenu &menu) {
    FriendsPage &friends = *menu.friends;
    BlockedPage &blocked = *menu.blocked;
    SceneObject &page = ui::NewRect(mainPanel, "Friends page", Middle, {0, 0}, {0, 0}).Object();
    page.Get<UiRect>()->Fill();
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
    UiRect *container = nullptr;
    friends.friendsListPanel = MakeList(page, container);
    friends.friendsContainer = container;
    blocked.blockedListPanel = MakeList(page, container);
    blocked.blockedContainer = container;
    friends.friendRow = Template("Friend", BuildFriendRow);
    blocked.blockedRow = Template("Blocked player", BuildBlockedRow);
}

void MakeFriendsDialog(MPMainMenu &menu) {
    SceneObject &box = Dialog(menu.Object(), "Friend", 320, 240);
    menu.friends->friendInfoDialog = box.Add<game::MPFriendInfoDialog>();
}

}
