/*
 * Builds the clan page of the online menu: the clan's figures, its members, its log, the form to
 * edit it, the dialogs for those without a clan, and the keys below. MakeClan runs the builders
 * one after another, and each stores references to its widgets in MainMenuClanPage. Through these
 * the page fills, shows and moves them, while keys and fields call its methods back. Rows of
 * members and ranks are templates, to be made once the data is there. The handlers hold the page
 * by reference, so it has to outlive the widgets.
 */
#include "content/scenes/clan_rows.h"
#include "content/scenes/online_menu.h"
#include "menu/clan_members.h"
#include "menu/main_menu_clan_page.h"
#include "menu/mp_main_menu.h"
#include "menu/sliding_keys.h"
#include "ui/tag_color_preview.h"

namespace content::online_menu {

using namespace look;
using namespace kit;
using game::ClanMemberRow;
using game::ClanPanels;
using game::ClanTeamStatsUI;
using game::MainMenuClanPage;

namespace {

/// A page without keys of its own: those of the clan lie below.
SceneObject &Panel(SceneObject &page, const char *name) { return Page(page, name, AboveKeys); }

/// What scrolls on a panel, of the right width before it is ever shown: the rules measure its texts by then.
SceneObject &FillsPanel(SceneObject &panel) {
    // ScrollsPlaced returns the content; the window that clips it is its parent. The window's Cell
    // is removed so that no layout sets its size later, and Fill ties it to the panel instead, 8
    // from each edge.
    SceneObject &content = ScrollsPlaced(panel), &window = *content.Parent();
    window.Get<Cell>()->Destroy();
    window.Get<UiRect>()->Fill(8, 8, 8, 8);
    return content;
}

// The clan's figures

UiRect &Line(SceneObject &content, const char *name, float y, float high, Vec2 pivot = Middle) {
    // Made without a width, then tied to both upper corners. The size is relative to the content
    // from then on: on a content 600 wide, -24 gives a line of 576, with 12 free at either side.
    // Anchors come first, because the size delta gets its meaning from them.
    UiRect &rect = ui::NewRect(content, name, Above, {0, y}, {0, high}, pivot);
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetSizeDelta({-24, high});
    return rect;
}

Label &LineText(UiRect &line, float size, icons::Label sprites = icons::Label::ClanPage) {
    Label &label = ui::NewLabel(line.Object(), "Text", Middle, {0, 0}, {0, 0}, "", size);
    label.Get<UiRect>()->Fill();
    // Touches pass through the text, so that a finger on it can still scroll what lies behind.
    label.takesFingers = false;
    label.fits = true;
    label.ground = kit::Ground;
    label.sprites = icons::For(sprites);
    return label;
}

/// Its sign and name, then for each level the figures and how far it is to the next. The figures of the month and in
/// total are two columns of text whose lines stand level with the bars.
ClanTeamStatsUI &MakeSide(SceneObject &teams, const char *name, Icon icon, Color color, Color bars) {
    // Levels stand at -48, -87 and -126. Each bar's middle is 20 lower, so the last one lies
    // around -146 and, being 17 high, ends at -154.5, which leaves 9.5 to the lower edge at -164.
    // A larger Pitch or a further level needs a larger High.
    constexpr float Wide = 284, High = 164, First = 48, Pitch = 39, Margin = 10;
    UiRect &rect = ui::NewRect(teams, name, Above, {0, 0}, {Wide, High}, Above);
    SceneObject &box = rect.Object();
    Paint(box, Lifted);
    Picture(box, "Side", UpperLeft, {22, -16}, Vec2(22), icons::Get(icon));
    Label &title = ui::NewLabel(box, "Name", UpperLeft, {38, -16}, {100, 24}, name, 17, Label::Align::Left, color);
    title.Get<UiRect>()->SetPivot({0, 0.5f});
    title.bold = true;
    title.ground = Lifted;
    // One label holds a whole column, a line for each level. Its line spacing and type size are
    // matched to Pitch, so change them together. Wrapping is off because one broken line would
    // push those after it away from their bars.
    const auto column = [&](const char *what, float fromRight, bool bold) -> Label & {
        Label &label = ui::NewLabel(box, what, UpperRight, {fromRight, 0}, {80, High}, "", 15, Label::Align::Right);
        label.Get<UiRect>()->SetPivot({1, 1});
        label.upright = Label::Upright::Top;
        label.wraps = false;
        label.bold = bold;
        label.lineSpacing = 2.2f;
        label.ground = Lifted;
        return label;
    };
    ClanTeamStatsUI &stats = box.Add<ClanTeamStatsUI>();
    stats.mainRect = rect;
    // The month's figures end 86 from the right edge and the total's 10, so a total may be 76 wide
    // before it meets the month.
    stats.monthValues = column("Month", -Margin - 76, false);
    stats.totalValues = column("Total", -Margin, true);
    // Indexed by level below, so it needs at least LevelCount entries, in the order of the levels.
    constexpr Icon signs[]{Icon::Skull, Icon::Money, Icon::Trophy};
    for (int level = 0; level < ClanTeamStatsUI::LevelCount; ++level) {
        const float y = -First - Pitch * static_cast<float>(level);
        Picture(box, "Kind", UpperLeft, {22, y}, Vec2(17), icons::Get(signs[level]));
        SceneObject &object = ui::NewRect(box, "Level", UpperLeft, {0, y}, {Wide, 20}, {0, 0.5f}).Object();
        game::ClanLevelBar &bar = object.Add<game::ClanLevelBar>();
        bar.stars = ui::NewLabel(object, "Stars", Left, {36, 0}, {70, 20}, "", 15, Label::Align::Left);
        bar.stars->Get<UiRect>()->SetPivot({0, 0.5f});
        bar.stars->sprites = icons::For(icons::Label::ClanPage);
        // Meter returns the filling. The whole meter is its parent, so that is what gets placed,
        // 264 wide: 284 less a margin of 10 at both sides.
        bar.bar = Meter(object, bars);
        bar.bar->Object().Parent()->Get<UiRect>()->Place(Middle, {0, -20}, {Wide - 2 * Margin, 17});
        bar.info = TextOf(*bar.bar);
        bar.info->sprites = icons::For(icons::Label::Clans);
        bar.info->bold = true;
        stats.clanLevelBars[static_cast<std::size_t>(level)] = bar;
    }
    return stats;
}

// Besides the texts the page receives the rects of the lines, the name's excepted. The heights
// given here are where the lines start out.
void MakeInfo(SceneObject &page, ClanPanels::ClanInfoPanel &info) {
    constexpr float DescriptionHigh = 26;
    SceneObject &panel = Panel(page, "Clan info panel"), &content = FillsPanel(panel);
    info.panel = panel;
    info.contentRect = content.Get<UiRect>();
    info.clanNameText = LineText(Line(content, "Name", -20, 30), Title);
    info.clanNameText->bold = true;
    info.clanMottoRect = Line(content, "Motto", -46, 22);
    info.clanMottoText = LineText(*info.clanMottoRect, 16);
    info.clanMottoText->color = Soft;
    info.myClanRankRect = Line(content, "Own rank", -68.283f, 22);
    info.myClanRankText = LineText(*info.myClanRankRect, Body);
    info.clanStatsRect = Line(content, "Level and members", -90.375f, 22);
    info.clanStatsText = LineText(*info.clanStatsRect, 17);
    info.clanDescriptionRect = Line(content, "Description", -119, DescriptionHigh);
    Label &title = LineText(*info.clanDescriptionRect, Small);
    title.SetText("About the clan");
    title.color = Soft;
    title.upright = Label::Upright::Bottom;
    // Has no height of its own: it hangs from the lower edge of its heading, at -132, and its
    // words run down from there. The teams start at -144, so a description taller than 12 needs
    // them moved down.
    Label &text = ui::NewLabel(info.clanDescriptionRect->Object(), "Description", Below, {0, 0}, {0, 0}, "", Body);
    text.Get<UiRect>()->SetAnchors({0, 0}, {1, 0});
    text.Get<UiRect>()->SetPivot(Above);
    text.Get<UiRect>()->SetSizeDelta({0, 0});
    text.upright = Label::Upright::Top;
    text.takesFingers = false;
    text.ground = kit::Ground;
    info.clanDescriptionText = text;
    info.teamStatsRect = Line(content, "Teams", -144, 0, Above); // the boxes hang from it
    SceneObject &teams = info.teamStatsRect->Object();
    // MakeSide puts both boxes at the same spot. They are told apart later through `mainRect`,
    // which each keeps for this.
    info.robberStatsBox = MakeSide(teams, "Robbers", Icon::Mask, {1, 0.44f, 0.38f}, {0.80f, 0.17f, 0.16f});
    info.copStatsBox = MakeSide(teams, "Cops", Icon::Badge, {0.45f, 0.65f, 1}, {0.11f, 0.35f, 0.80f});
}

// Members and log

void BuildMemberRow(SceneObject &box) {
    // The wider of the two keys, 84 against 56, so the room reserved in the heading is enough for
    // either.
    constexpr float KeysWide = 84;
    ClanMemberRow &row = box.Add<ClanMemberRow>();
    SceneObject &heading = MakeStatsRow(box, row, KeysWide);
    row.memberName = HeadingText(heading, "Name", Label::Align::Left, 17);
    row.memberName->bold = row.memberName->fits = true;
    // The right part of the heading is shared out by hand, measured from its right edge: the state
    // takes 8 to 92, the rank 96 to 214, and the name stops at 220. Widening one means moving the
    // others.
    row.memberName->Get<UiRect>()->Fill(0, 0, 220, 0);
    row.memberRank = HeadingText(heading, "Member's rank", Label::Align::Right, 14);
    row.memberRank->color = Soft;
    row.memberRank->fits = true;
    row.memberRank->Get<UiRect>()->Place({1, 0.5f}, {-96, 0}, {118, 30}, {1, 0.5f});
    row.memberStatus = HeadingText(heading, "State", Label::Align::Right, 14);
    row.memberStatus->Get<UiRect>()->Place({1, 0.5f}, {-8, 0}, {84, 30}, {1, 0.5f});
    Button &info = HeadingKey(box, "Look at the member", "", Plain, Icon::ArrowRight, 56);
    info.Pressed.Add(&row, &ClanMemberRow::InfoButtonPressed);
    // Each row gets both keys, and ClanMemberRow holds them so that it can choose which to show.
    row.infoButton = info.Object();
    Button &leave = HeadingKey(box, "Leave clan", "Leave", No, Icon::Count, KeysWide);
    leave.Pressed.Add(&row, &ClanMemberRow::LeaveButtonPressed);
    row.leaveButton = leave.Object();
}

void MakeMembers(SceneObject &page, ClanPanels::MembersPage &members) {
    SceneObject &panel = Panel(page, "Members panel");
    members.page = panel;
    // Makes one of four lists that lie over each other in the same panel. `content` is where rows
    // go, `shown` is the window around it, so hiding `shown` takes the scrolling along. Each
    // starts hidden, and the page has to show the one it wants.
    const auto list = [&](const char *name, Ref<SceneObject> &shown, Ref<UiRect> &content) {
        content = ScrollsPlaced(panel).Get<UiRect>();
        shown = content->Object().Parent();
        shown->SetName(name);
        shown->SetActive(false);
    };
    list("Members by activity", members.onlinePanel, members.onlinePanelContent);
    list("Members by rank", members.rankPanel, members.rankPanelContent);
    list("Members of the month", members.monthPanel, members.monthPanelContent);
    list("Members of all time", members.totalPanel, members.totalPanelContent);
}

void MakeLog(SceneObject &page, ClanPanels::ClanLogPanel &log) {
    SceneObject &panel = Panel(page, "Clan log panel"), &content = FillsPanel(panel);
    log.panel = panel;
    log.contentRect = content.Get<UiRect>();
    // The whole log is one text that starts at the top of the content.
    log.contentText = ui::NewLabel(content, "Text", Middle, {0, 0}, {0, 0}, "", Body, Label::Align::Left);
    log.contentText->Get<UiRect>()->Fill(8, 0, 8, 4);
    log.contentText->upright = Label::Upright::Top;
    log.contentText->takesFingers = false;
    log.contentText->ground = kit::Ground;
}

// The form

Label &Message(SceneObject &parent) {
    // Just the label is disabled, while its object keeps its cell. The card thus has room for the
    // message from the start and doesn't jump when a mistake is shown.
    Label &message = Words(parent, "", Small, {0, 16.6f}, Label::Align::Left, Mistake);
    message.SetEnabled(false);
    message.wraps = false;
    message.fits = true;
    return message;
}

// A field in a card of its own. `which` tells ValidateEditInput what to check: 0 the name, 1 the
// tag, 2 the motto, 3 the description, as MakeForm passes them.
Ref<game::MenuInputField> Input(SceneObject &form, MainMenuClanPage &clan, const char *title, const char *hint,
    int most, int which, bool longOne = false) {
    SceneObject &card = Card(form, title, {});
    TextInput &field = longOne ? LongField(card, title, hint, most) : Field(card, title, hint, most);
    // Checked when typing ends, not at each letter. `which` is captured by value because the
    // parameter is gone by the time the handler runs; the page is captured by reference.
    field.Ended.Add(&clan, [&clan, which](const std::string &) { clan.ValidateEditInput(which); });
    return *field.Get<game::MenuInputField>();
}

// Options and values go in pairs, and the shared Count makes the compiler refuse lists of
// different length. In the choice for the log, for example, "Everybody" sends 1 and "Members only"
// sends 0.
template <std::size_t Count>
void Choose(SceneObject &form, const char *title, const std::pair<const char *, Ref<MenuButton> *> (&options)[Count],
    const int (&values)[Count], MainMenuClanPage &clan, void (MainMenuClanPage::*choose)(int)) {
    SceneObject &card = Card(form, title, {});
    Words(card, title, Small, {0, 18}, Label::Align::Left, Soft);
    SceneObject &keys = Across(card, "Choice");
    for (std::size_t i = 0; i < Count; ++i) {
        MenuButton &tab = Tab(keys, options[i].first);
        // The value and the method are copied into the handler, since both arrays are temporaries
        // of the caller. The reference behind options[i].second is written right here, before they
        // go.
        tab.buttonButton->Pressed.Add(&clan, [&clan, choose, value = values[i]] { (clan.*choose)(value); });
        *options[i].second = tab;
    }
}

/// Its field and what the rank may do, beside each other. Rows lie 60 apart.
void BuildRank(SceneObject &row) {
    row.Add<UiRect>();
    row.Add<Cell>([](Cell &cell) { cell.size.y = 60; });
    row.Add<Stack>([](Stack &stack) {
        stack.across = true;
        stack.gap = 12;
        // The row keeps its height of 60 whatever the permissions' text needs.
        stack.grows = false;
    });
    game::EditClanRank &rank = row.Add<game::EditClanRank>();
    // Number and name have fixed widths, 16 and 188, and the permissions get what is left of the
    // row.
    rank.number = Words(row, "", 16, {16, 20});
    SceneObject &box = kit::Column(row, "Name", {188, 0});
    TextInput &field = Field(box, "", "Name of the rank", 30);
    rank.nameInput = *field.Get<game::MenuInputField>();
    rank.permissionsText = Words(row, "", 13, {0, 42, 1}, Label::Align::Left, Soft);
}

void MakeRanks(SceneObject &form, MainMenuClanPage &clan, ClanPanels::EditPanel &edit) {
    SceneObject &card = Card(form, "Ranks", {});
    Words(card, "Ranks", Small, {0, 18}, Label::Align::Left, Soft);
    // Starts empty. The page gets this column together with the template for the rows that belong
    // in it.
    edit.clanRanksRect = kit::Column(card, "Rows");
    edit.clanRank = Template("Rank in the form", BuildRank);
    SceneObject &keys = Across(card, "Keys");
    Key(keys, "Add rank", Plain, clan, &MainMenuClanPage::EditAddNewRank, Icon::Plus);
    Key(keys, "Remove last", Plain, clan, &MainMenuClanPage::EditRemoveLastRank, Icon::Minus);
    edit.clanRanksError = Message(card);

    SceneObject &rights = Card(form, "Permissions", {});
    SceneObject &choices = Across(rights, "Choices", {0, 66});
    // No options yet: the ranks depend on the clan, so the page has to fill them in.
    edit.ranksDropdown = Choice(choices, "Rank", {});
    edit.permissionsDropdown = Choice(choices, "Permission",
        {"Invite", "Kick lower ranks", "Kick same rank", "Promote members", "Demote members", "Edit clan"});
    // Both lists report to the same method, because what can be added or removed depends on rank
    // and permission together. The chosen position is dropped, as the method takes no argument.
    // Both references must be set before this loop, which copies them.
    for (const Ref<Dropdown> &dropdown : {edit.ranksDropdown, edit.permissionsDropdown})
        dropdown->Changed.Add(&clan, [&clan](int) { clan.EditPermissionsDropdownsChanged(); });
    SceneObject &change = Across(rights, "Keys");
    Key(change, "Add", Plain, clan, &MainMenuClanPage::EditAddPermission, Icon::Plus);
    Key(change, "Remove", Plain, clan, &MainMenuClanPage::EditRemovePermission, Icon::Minus);
    edit.permissionsError = Message(rights);
}

/// Written on the key beside the colour that it stands for.
void MakeColorKey(SceneObject &form, MainMenuClanPage &clan, ClanPanels::EditPanel &edit) {
    SceneObject &card = Card(form, "Clan color", {});
    Words(card, "Clan color", Small, {0, 18}, Label::Align::Left, Soft);
    Button &key =
        Key(card, "Choose a color", Plain, clan, &MainMenuClanPage::ShowColorPickerPanel, Icon::Count, {0, Row});
    // White is just the start; the page colours the swatch through `colorPreview`. It takes no
    // touches, so that a finger on it still presses the key.
    Image &swatch = ui::NewImage(key.face->Object(), "Swatch", Left, {28, 1}, {26, 26}, colors::White);
    swatch.corner = 6;
    swatch.takesFingers = false;
    edit.colorPreview = swatch;
    edit.colorButton = Hold<MenuButton>(key);
    edit.colorButton->buttonIcon = nullptr;
    edit.colorError = Message(card);
    edit.colorError->sprites = icons::For(icons::Label::ClanPage);
}

// The colours take the place of the form inside the same panel and start hidden. The picker is
// made before the preview, which keeps a reference to it.
void MakeColorPanel(SceneObject &panel, MainMenuClanPage &clan, ClanPanels::EditPanel &edit) {
    constexpr float SideWide = 220, Between = 14, Margin = 16;
    SceneObject &colors = Across(panel, "Colors", {0, 0, 1}, Between, {8, 8, 8, 8});
    edit.colorPanel = colors;
    colors.SetActive(false);
    // The panel must have its final size by now. With 800 by 400, for example, the picker gets 800
    // - 220 - 14 - 32 = 534 by 400 - 32 = 368, and a later change of the panel would not reach it.
    const Vec2 page = panel.Get<UiRect>()->Size(); // the picker keeps the size that it is made with
    const Vec2 size{page.x - SideWide - Between - 2 * Margin, page.y - 2 * Margin};
    edit.colorPicker = ui::NewColorPicker(kit::Column(colors, "Room", {size.x, 0}), "Picker", Middle, {0, 0}, size);
    SceneObject &side = kit::Column(colors, "Preview", {SideWide, 0}, 4);
    Words(side, "Clan color", Strong, {0, 26}, Label::Align::Middle);
    SceneObject &card = Card(side, "In lists");
    Label &tag = Words(card, "", Strong, {0, 0, 1}, Label::Align::Middle);
    // Ties the sample of the tag to the picker, so that the colour can be judged as it will look
    // in a list before it is saved.
    edit.tagColorPreview = card.Add<game::TagColorPreview>([&](game::TagColorPreview &preview) {
        preview.previewText = tag;
        preview.colorPicker = edit.colorPicker;
    });
    GoesOn(Key(side, "Save", Yes, clan, &MainMenuClanPage::SaveClanColor, Icon::Tick, {0, Row}));
    LeadsBack(Key(side, "Cancel", Plain, clan, &MainMenuClanPage::CancelClanColor, Icon::Count, {0, Row}));
}

// The edit panel holds two alternatives, the form in `halves` and the colours in `colorPanel`. The
// cards appear in the order of the calls below.
void MakeForm(SceneObject &page, MainMenuClanPage &clan) {
    ClanPanels::EditPanel &edit = clan.panels.edit;
    SceneObject &panel = Panel(page, "Edit panel");
    edit.mainPanel = panel;
    SceneObject &halves = Across(panel, "Halves", {0, 0, 1});
    edit.editPanel = halves;
    SceneObject &form = Scrolls(halves, {0, 0, 1}, 6);
    // The last number is the `which` of ValidateEditInput, the one before it the most that the
    // field takes. Keep that in step with the hint and with the same fields in MakeFounding.
    edit.nameInput = Input(form, clan, "Clan name", "3 to 40 letters", 40, 0);
    edit.tagInput = Input(form, clan, "Clan tag", "2 to 6 letters", 6, 1);
    edit.mottoInput = Input(form, clan, "Motto", "Up to 100 letters", 100, 2);
    edit.descriptionInput = Input(form, clan, "Description", "Who you are and whom you look for", 1000, 3, true);
    Choose(form, "Who may read the description",
        {{"Everybody", &edit.publicDescription}, {"Members only", &edit.privateDescription}}, {1, 0}, clan,
        &MainMenuClanPage::EditSelectDescriptionType);
    // The values don't follow the order of the keys: Robbers send 1, Cops 2, and Both, though it
    // stands last, 0.
    Choose(form, "The clan plays as",
        {{"Robbers", &edit.focus_robbers}, {"Cops", &edit.focus_cops}, {"Both", &edit.focus_both}}, {1, 2, 0}, clan,
        &MainMenuClanPage::EditSelectFocusTeam);
    MakeColorKey(form, clan, edit);
    MakeRanks(form, clan, edit);
    Choose(form, "Who may read the clan log",
        {{"Everybody", &edit.publicLogButton}, {"Members only", &edit.privateLogButton}}, {1, 0}, clan,
        &MainMenuClanPage::EditSelectLogType);

    // Beside the scrolling form and not in it, so Cancel and Save stay in view however far one has
    // scrolled.
    SceneObject &side = kit::Column(halves, "Whole form", {132, 0});
    // The message's column takes all the spare height, which pushes the two keys to the bottom.
    edit.saveError = Words(kit::Column(side, "Message", {0, 0, 1}), "", 13, {0, 0, 1}, Label::Align::Middle);
    edit.saveError->SetEnabled(false);
    Key(side, "Cancel", Plain, clan, &MainMenuClanPage::EditCancelAndRestore, Icon::Count, {0, Row});
    Key(side, "Save", Yes, clan, &MainMenuClanPage::EditClanSave, Icon::Tick, {0, Row});
    MakeColorPanel(panel, clan, edit);
}

// Without a clan

void MakeNoClan(SceneObject &page, MainMenuClanPage &clan) {
    ClanPanels::NoClanPanel &none = clan.panels.noClan;
    SceneObject &box = Dialog(page, "No clan", 380, 0, {0, -26});
    none.panel = box;
    SceneObject &row = Across(box, "Sign", {0, 76});
    // Two empty columns with equal shares of the spare width, one before and one after the sign,
    // keep it in the middle.
    kit::Column(row, "Left", {0, 0, 1});
    Sign(row, icons::Get(Icon::Shield), 70, Soft);
    kit::Column(row, "Right", {0, 0, 1});
    Words(box, "You are in no clan yet", 22, {}, Label::Align::Middle);
    none.hintText = Words(box, "", Body, {0, 40}, Label::Align::Middle, Soft);
    // Kept as a MenuButton, so that the page can change how the key looks and not just whether it
    // is there.
    none.createClanButton =
        Hold<MenuButton>(Key(box, "Create clan", Yes, clan, &MainMenuClanPage::ShowCreateClan, Icon::Plus, {0, Row}));
}

void MakeFounding(SceneObject &page, MainMenuClanPage &clan) {
    ClanPanels::CreateClanPanel &create = clan.panels.createClan;
    SceneObject &box = Dialog(page, "Create clan", 600, 0, {0, 16});
    create.panel = box;
    Words(box, "Create clan", Title, {0, 34}, Label::Align::Middle);
    SceneObject &fields = Across(box, "Fields", {0, 100}, 12);
    // The same idea as Input, but bound to ValidateCreateInput, with 0 for the name and 1 for the
    // tag. `which` is again copied, while `fields` is needed only during the building.
    const auto field = [&](const char *title, const char *hint, int most, int which) -> Ref<game::MenuInputField> {
        TextInput &made = Field(fields, title, hint, most, {0, 100, 1});
        made.Ended.Add(&clan, [&clan, which](const std::string &) { clan.ValidateCreateInput(which); });
        return *made.Get<game::MenuInputField>();
    };
    create.nameInput = field("Clan name", "3 to 40 letters", 40, 0);
    create.tagInput = field("Clan tag", "2 to 6 letters", 6, 1);
    SceneObject &keys = Across(box, "Keys");
    Key(keys, "Back", Plain, clan, &MainMenuClanPage::CancelCreateClan, Icon::ArrowLeft);
    GoesOn(Key(keys, "Create", Yes, clan, &MainMenuClanPage::CreateClanPressed, Icon::Tick));
}

void MakeRemoved(SceneObject &page, MainMenuClanPage &clan) {
    ClanPanels::KickMessagePanel &kicked = clan.panels.kickMessage;
    SceneObject &box = Dialog(page, "Removed from the clan", 420, 0, {0, -26});
    kicked.panel = box;
    kicked.kickInfoText = Words(box, "", Strong, {}, Label::Align::Middle);
    kicked.kickReasonText = Words(box, "", Body, {}, Label::Align::Middle);
    // The reason is free text, so it is shown letter for letter and marks in it don't change how
    // it looks.
    kicked.kickReasonText->rich = false;
    LeadsBack(
        GoesOn(Key(box, "Continue", Plain, clan, &MainMenuClanPage::DismissClanKickReason, Icon::Count, {0, Row})));
}

// Keys below

/// Edge to edge, as wide as the rules make them.
Ref<MenuButton> ClanTab(SceneObject &bar, const char *name, float wide, MainMenuClanPage &clan, int panel) {
    constexpr float Gaps = 3;
    MenuButton &tab = Tab(bar, name);
    // Without its Cell the tab is no longer arranged by a layout. All four start in the same lower
    // right corner, and the page has to give them their places and widths.
    tab.buttonButton->Get<Cell>()->Destroy();
    tab.buttonButton->Get<UiRect>()->Place(LowerRight, {0, 0}, {wide, Row});
    // The picture is 3 narrower than the tab at both sides. Tabs that touch edge to edge thus show
    // a gap of 6, while the whole width still takes the finger.
    tab.buttonImage->Get<UiRect>()->Fill(Gaps, Gap / 2, Gaps, Gap / 2);
    tab.buttonButton->Pressed.Add(&clan, [&clan, panel] { clan.ShowPanel(panel); });
    return tab;
}

/// Its words make room for what stands at its right.
void WordsLeft(MenuButton &tab) {
    tab.buttonText->align = Label::Align::Left;
    tab.buttonText->Get<UiRect>()->SetOffsetLow({16, 3});
}

// Two bars share the place below the page. The clan's keys start in place and the members' keys
// out of sight, so that one can slide away as the other comes. Both hang from BelowPage's object.
void MakeKeys(SceneObject &page, MainMenuClanPage &clan) {
    SceneObject &below = BelowPage(page);
    UiRect &bar = ui::NewRect(below, "Clan keys", Below, {0, 0}, {0, 65.6f});
    // Tied to both lower corners, so the bar is as wide as its parent and its own width of 0 adds
    // nothing.
    bar.SetAnchors({0, 0}, {1, 0});
    bar.SetAnchoredPosition({0, game::KeysInPlace});
    MainMenuClanPage::MainButtons &tabs = clan.mainButtons;
    tabs.mainRect = bar;
    tabs.clanInfo = ClanTab(bar.Object(), "Clan info", 130, clan, MainMenuClanPage::Info);
    tabs.members = ClanTab(bar.Object(), "Members", 142, clan, MainMenuClanPage::Members);
    tabs.clanLog = ClanTab(bar.Object(), "Clan log", 123, clan, MainMenuClanPage::Log);
    tabs.edit = ClanTab(bar.Object(), "Edit", 84, clan, MainMenuClanPage::Edit);
    WordsLeft(*tabs.clanLog);
    // Sits on the tab's picture, 14 from its right edge, and so moves along with the tab.
    // WordsLeft has cleared that side.
    tabs.historyNots = ui::NewLabel(
        tabs.clanLog->buttonImage->Object(), "News", {1, 0.5f}, {-14, 1}, {60, 24}, "", Small, Label::Align::Right);
    tabs.historyNots->Get<UiRect>()->SetPivot({1, 0.5f});
    tabs.historyNots->bold = true;
    tabs.historyNots->wraps = tabs.historyNots->takesFingers = false;
    tabs.historyNots->sprites = icons::For(icons::Label::Clans);
    WordsLeft(*tabs.members);
    Image &badge =
        ui::NewImage(tabs.members->buttonImage->Object(), "Online", {1, 0.5f}, {-12, 1}, {30, 20}, colors::Grey);
    badge.Get<UiRect>()->SetPivot({1, 0.5f});
    // Half of the height of 20, which makes both ends round.
    badge.corner = 10;
    badge.takesFingers = false;
    tabs.membersBadge = badge;
    tabs.membersBadgeText = ui::NewLabel(badge.Object(), "Number", Middle, {0, 0}, {30, 20}, "", Small);
    tabs.membersBadgeText->bold = true;

    SceneObject &lists = KeysBelow(below, "Members' keys");
    lists.Get<UiRect>()->SetAnchoredPosition({0, game::KeysOutOfSight});
    MainMenuClanPage::MembersButtons &keys = clan.membersButtons;
    keys.mainRect = lists.Get<UiRect>();
    MenuButton &back = Tab(lists, "", Icon::ArrowLeft, {56, Row});
    // The tab has no words to be called after, so it is named by hand.
    back.Object().SetName("Back to the clan");
    LeadsBack(*back.buttonButton).Pressed.Add(&clan, &MainMenuClanPage::MembersBackButton);
    keys.backButton = back;
    // These tabs keep their Cell, unlike those of ClanTab, so the bar arranges them itself. `list`
    // is one of the values of MembersPage and is copied into the handler.
    const auto tab = [&](const char *name, int list) -> Ref<MenuButton> {
        MenuButton &made = Tab(lists, name);
        made.buttonButton->Pressed.Add(&clan, [&clan, list] { clan.SetMembersSort(list); });
        return made;
    };
    keys.onlineButton = tab("Online", ClanPanels::MembersPage::Online);
    keys.rankButton = tab("Rank", ClanPanels::MembersPage::Rank);
    keys.monthButton = tab("Month", ClanPanels::MembersPage::Month);
    keys.totalButton = tab("Total", ClanPanels::MembersPage::Total);
}

/// Over everything else of the page. Beside the words, and without any in the page's corner.
class BusyPlace : public Component {
public:
    // Both must be set before the first frame, as OnLateFrame uses them without asking.
    Ref<Label> text;
    Ref<UiRect> sign;

private:
    void OnLateFrame() override {
        // The label sits on the message box itself, so its object is active exactly while the box
        // is switched on.
        const bool words = text->Object().IsActive();
        // The box is 400 wide around (0, -26), so its left edge is at -200. A sign of 28 around
        // -166 covers -180 to -152, which is 20 inside the box and level with its middle. Without
        // a message it goes to the upper right corner, below the bar. Placed anew each frame, it
        // follows the box as that comes and goes.
        sign->Place(
            words ? Middle : UpperRight, words ? Vec2(-166, -26) : Vec2(-Side() - 22, -BelowBar - 22), Vec2(28));
    }
};

void MakeWaiting(SceneObject &page, MainMenuClanPage &clan) {
    SceneObject &box = ui::NewRect(page, "Message", Middle, {0, -26}, {400, 110}).Object();
    Paint(box, kit::Ground, 14).shadow = 10;
    box.SetActive(false);
    // Added to the box and not to a child, so switching this label's object switches the ground
    // and the key with it.
    clan.pleaseWaitText = box.Add<Label>([](Label &label) {
        label.size = Strong;
        label.bold = true;
        label.align = Label::Align::Middle;
        label.ground = Lifted;
        label.fits = true;
    });
    Button &read = LeadsBack(GoesOn(Key(box, "Back", Plain, clan, &MainMenuClanPage::MessageRead)));
    read.Get<UiRect>()->Place(Below, {0, -30}, {150, Row});
    clan.messageReadButton = read.Object();
    // A child of the page, not of the box, so that it can turn while no message is shown.
    SceneObject &busy = *Busy(page).Object().Parent();
    busy.SetActive(false);
    clan.refreshing = busy;
    // Comes last because it needs both the label and the sign.
    page.Add<BusyPlace>([&](BusyPlace &place) {
        place.text = clan.pleaseWaitText;
        place.sign = busy.Get<UiRect>();
    });
}

}

// Expects `menu.clanPage` and `menu.clanMembers` to be set. MakeWaiting is the last to add to the
// page, so that its message and sign lie over the rest.
static void MakeClan(SceneObject &mainPanel, game::MPMainMenu &menu) {
    MainMenuClanPage &clan = *menu.clanPage;
    SceneObject &page = ui::NewRect(mainPanel, "Clan page", Middle, {0, 0}, {0, 0}).Object();
    page.Get<UiRect>()->Fill();
    // Hidden while it is being built; the page shows itself through `clanPage`.
    page.SetActive(false);
    clan.clanPage = page;
    clan.memberRow = Template("Listed member", BuildMemberRow);
    MakeInfo(page, clan.panels.clanInfo);
    MakeMembers(page, clan.panels.membersPage);
    MakeLog(page, clan.panels.clanLog);
    MakeForm(page, clan);
    MakeNoClan(page, clan);
    MakeFounding(page, clan);
    MakeRemoved(page, clan);
    MakeKeys(page, clan);
    MakeWaiting(page, clan);

    game::ClanMembers &members = *menu.clanMembers;
    // Hangs from the menu and not from the clan page, and its keys call ClanMembers, which also
    // keeps the dialog. Hiding the clan page alone therefore doesn't hide this question.
    SceneObject &leave = Dialog(menu.Object(), "Leave the clan?", 340);
    Words(leave, "Leave the clan?", Title, {}, Label::Align::Middle);
    Words(leave, "Only an invitation brings you back.", Body, {}, Label::Align::Middle);
    SceneObject &keys = Across(leave, "Keys");
    GoesOn(Key(keys, "Leave", No, members, &game::ClanMembers::LeaveClanConfirm));
    LeadsBack(Key(keys, "Cancel", Plain, members, &game::ClanMembers::LeaveClanCancel));
    members.leaveClanDialog = leave;
}

static const PagePart part{60, MakeClan};

}
