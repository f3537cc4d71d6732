/*
 * Runs the clan page: picks the clan to show, has its details loaded, opens one of its panels, and
 * without a clan offers to found one or tells why he was removed. Show clears the page, finds a
 * record through ChooseClan and then decides between a panel, a message and the state without a
 * clan. OnFrame calls Show again when details have arrived or his own clan has become another. The
 * handles of the running requests double as the record of what is under way, and report keeps an
 * outcome until he has seen it.
 */
#include "menu/main_menu_clan_page.h"

#include "core/name_validator.h"
#include "core/player_data.h"
#include "core/web_service.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/clan_members.h"
#include "menu/menu_button.h"
#include "menu/menu_input_field.h"
#include "menu/menu_request.h"
#include "menu/mp_main_menu.h"
#include "menu/sliding_keys.h"
#include "multiplayer/mp_client.h"
#include "ui/key_lock.h"

namespace game {

namespace {

constexpr const char *SettingUp = "The clan is being set up...\nPlease wait!";

void Show(const Ref<SceneObject> &object, bool on) { object->SetActive(on); }

}

// Keys

MenuButton *MainMenuClanPage::MainButtons::Of(int panel) const {
    switch (panel) {
    case Info:
        return clanInfo.Get();
    case Members:
        return members.Get();
    case Log:
        return clanLog.Get();
    case Edit:
        return edit.Get();
    default:
        return nullptr;
    }
}

void MainMenuClanPage::MainButtons::Show() {
    // Permissions and the openness of the log are read below, so no tab appears before the details
    // are there.
    if (!shownClan || !shownClan->detailsLoaded) return;
    clanInfo->Show();
    members->Show();
    // His own log is open to him in any case, that of another clan only if it is public.
    if (IsOwn(shownClan) || shownClan->logPublic == 1) clanLog->Show();
    if (shownClan->HasPermission(ClanPermission::Edit)) edit->Show();
}

void MainMenuClanPage::MainButtons::Hide() {
    for (const Ref<MenuButton> &button : {clanInfo, members, clanLog, edit})
        button->Hide();
}

MenuButton &MainMenuClanPage::MembersButtons::Of(int sort) const {
    // The sort is used as an index without a check, so this order has to match the values of
    // currentSort, and a new sort needs its key here.
    const Ref<MenuButton> *const buttons[]{&onlineButton, &rankButton, &monthButton, &totalButton};
    return **buttons[sort];
}

void MainMenuClanPage::MembersButtons::Show() {
    for (const Ref<MenuButton> &button : {backButton, totalButton, monthButton, rankButton})
        button->Show();
    if (IsOwn(shownClan)) onlineButton->Show();
}

void MainMenuClanPage::MembersButtons::Hide() {
    for (const Ref<MenuButton> &button : {backButton, totalButton, monthButton, rankButton, onlineButton}) {
        button->Hide();
        button->SetSelected(false);
    }
}

// Which clan

MPMainMenu &MainMenuClanPage::Menu() const { return *MPMainMenu::Instance; }

bool MainMenuClanPage::IsOwn(const std::shared_ptr<ClanInfo> &clan) {
    // Compares numbers, not records, so an own record that has since been replaced still counts as
    // own. Without a clan both numbers are 0, and the page for founding one counts as own too.
    return clan && clan->clanId == MPClient::Instance->myClanInfo->clanId;
}

void MainMenuClanPage::OnCreated() { shownClan = nullptr; }

void MainMenuClanPage::OnEnabled() {
    if (clanPage) SlideTo(shownButtonBar, true); // he may have left while they moved
}

void MainMenuClanPage::Show(int clanId) {
    HideAll();
    mainButtons.Hide();
    SayNothing();
    // Chosen anew when there is no record, when the number differs, or when the own record has
    // been replaced by another object. Otherwise ChooseClan is left out, since it would throw him
    // back to the Info panel.
    if (!shownClan || shownClan->clanId != clanId || (IsOwn(shownClan) && shownClan != MPClient::Instance->myClanInfo))
        ChooseClan(clanId);
    shownAsOwn = IsOwn(shownClan);
    LockKeys();
    if (shownClan->clanId != 0) {
        // A running save goes before everything else: the Edit tab is marked, but its panel stays
        // closed behind the waiting text.
        if (saveRoutine && shownAsOwn) {
            currentPanel = Edit;
            mainButtons.edit->SetSelected(true);
            mainButtons.Show();
            Say("Saving...\nPlease wait!", true);
            shownClanId = shownClan->clanId;
        } else if (shownClan->detailsLoaded && shownClanId == shownClan->clanId) {
            // The permission may have been withdrawn since he last looked. OpenPanel also moves
            // currentPanel to Info, so the step below does not open Edit again.
            if (currentPanel == Edit && !shownClan->HasPermission(ClanPermission::Edit)) OpenPanel(Info);
            if (shownAsOwn && !report.empty())
                Say(report, false);
            else
                OpenPanel(currentPanel);
            mainButtons.Show();
        } else {
            // Also reached by a record that has its details while shownClanId still names another
            // clan, so a clan seen before is loaded again on return. A load already running is
            // left to finish.
            Say(" Loading clan info...\nPlease wait!", true);
            if (!updatesRoutine) Start(updatesRoutine, LoadClanInfo());
        }
        if (shownAsOwn)
            UpdateMainButtons(badgeColor, badgeText, historyNotice, historyNoticeWidth);
        else
            LayoutMainButtons(colors::Grey, "", "", 0);
    } else {
        // Zero is what ShowCreateClan, CancelCreateClan and CreateClanPressed ask for before they
        // do anything.
        shownClanId = 0;
        ShowWithoutClan();
    }
    game::Show(clanPage, true);
}

bool MainMenuClanPage::IsChanging() const { return saveRoutine || Menu().clanMembers->leaveClanRoutine; }

/// Meanwhile he can't go on with his own clan; with another one he can.
void MainMenuClanPage::LockKeys() {
    changing.Stop();
    if (shownAsOwn && IsChanging()) Start(changing, AwaitChange());
}

Routine MainMenuClanPage::AwaitChange() {
    // The lock is a local of this routine, so the keys are held for as long as it waits and come
    // free when it ends.
    const KeyLock lock(mainButtons.mainRect, membersButtons.mainRect);
    co_await Until([this] { return !IsChanging(); });
}

/// The own one is the record that the menu keeps up to date; others are kept as they were last seen.
void MainMenuClanPage::ChooseClan(int clanId) {
    SlideTo(Tabs, true);
    // Has to come before currentPanel changes, or the tab of the old panel would stay selected.
    HidePanel(currentPanel);
    const std::shared_ptr<ClanInfo> &own = MPClient::Instance->myClanInfo;
    // Only his own clan has the key for sorting by who is online, so another clan starts with
    // rank.
    panels.membersPage.currentSort =
        clanId == own->clanId ? ClanPanels::MembersPage::Online : ClanPanels::MembersPage::Rank;
    currentPanel = Info;
    // Unsaved changes outlast a look at another clan; they go only when the clan they belong to is
    // no longer his.
    if (editCopy && editCopy->clanId != own->clanId) EndEdit();
    if (clanId == own->clanId) {
        shownClan = own;
        return;
    }
    const auto known = std::ranges::find(otherClans, clanId, &ClanInfo::clanId);
    if (known != otherClans.end()) {
        shownClan = *known;
        return;
    }
    // A new record knows nothing but its number until it is loaded. It is kept, so visiting 12, 40
    // and 12 again makes two records, not three.
    shownClan = std::make_shared<ClanInfo>();
    shownClan->clanId = clanId;
    otherClans.push_back(shownClan);
}

void MainMenuClanPage::Hide() { game::Show(clanPage, false); }

void MainMenuClanPage::Clear() {
    // Stopped before anything is reset, so that no late answer writes into the cleared page. Two
    // of them were started on PlayerData and would not end with this page.
    for (RoutineHandle *asked : {&updatesRoutine, &webRoutine, &kickReasonRoutine, &saveRoutine})
        asked->Stop();
    savingEdit = founding = false;
    report.clear();
    shownClan = nullptr;
    shownClanId = 0;
    editCopy = nullptr;
    ForgetKickReason();
}

void MainMenuClanPage::OnFrame() {
    if (!clanPage || !clanPage->IsActiveInTree() || !shownClan) return;
    const ClanInfo &own = *MPClient::Instance->myClanInfo;
    // shownAsOwn still says what held when the clan was shown; IsOwn would be false by now. If
    // clan 12 was his and his own number is now 0, this leads to Show(0). It waits for
    // summaryReceived because until then the number may be out of date.
    if (shownAsOwn && own.summaryReceived && own.clanId != shownClan->clanId) return Show(own.clanId); // he was removed
    if (shownClan->clanId < 1 || updatesRoutine) return;
    if (shownClan->detailsLoaded && shownClan->clanId == shownClanId) {
        // Only a count above zero is news to load; below zero it stands for his removal, which
        // ShowKickReason deals with. While a save is under way nothing is loaded over it.
        if (shownAsOwn && Menu().clanUpdatesCount > 0 && !savingEdit && Time::Now() >= nextLoadTime)
            Start(updatesRoutine, LoadClanInfo());
    } else if (shownClan->detailsLoaded || Time::Now() >= nextLoadTime) { // until then one reads what went wrong
        Show(shownClan->clanId);
    }
}

// What is shown of it

void MainMenuClanPage::Say(const std::string &text, bool busy) {
    pleaseWaitText->SetText(text);
    pleaseWaitText->Object().SetActive(true);
    game::Show(refreshing, busy);
    game::Show(messageReadButton, !busy && shownClan && shownClan->clanId == 0); // with a clan, its tabs lead on
}

/// Whoever looks elsewhere reads it when he comes back.
void MainMenuClanPage::Report(const std::string &text) {
    // Kept as well as said, so that Show can say it again. Opening a panel by its tab or reading
    // the message clears it.
    report = text;
    if (shownAsOwn) Say(text, false);
}

/// Back to the form as it was filled in, or to asking why he was removed.
void MainMenuClanPage::MessageRead() {
    report.clear();
    Show(0);
}

void MainMenuClanPage::SayNothing() {
    pleaseWaitText->Object().SetActive(false);
    game::Show(refreshing, false);
}

void MainMenuClanPage::HideAll() {
    for (const Ref<SceneObject> &panel : {panels.noClan.panel, panels.createClan.panel, panels.kickMessage.panel,
             panels.clanInfo.panel, panels.membersPage.page, panels.clanLog.panel, panels.edit.mainPanel})
        panel->SetActive(false);
}

void MainMenuClanPage::HidePanel(int panel) {
    if (MenuButton *tab = mainButtons.Of(panel)) tab->SetSelected(false);
    switch (panel) {
    case Info:
        return panels.clanInfo.panel->SetActive(false);
    case Members:
        return panels.membersPage.Show(false);
    case Log:
        return panels.clanLog.panel->SetActive(false);
    case Edit:
        return panels.edit.mainPanel->SetActive(false);
    }
}

void MainMenuClanPage::ShowPanel(int panel) {
    // Cleared here and not in OpenPanel, because Show may call OpenPanel first and look for the
    // report afterwards.
    report.clear();
    OpenPanel(panel);
    if (panel == Members) SlideTo(MemberLists, false);
}

void MainMenuClanPage::OpenPanel(int panel) {
    constexpr float MembersStayFresh = 30; // seconds
    pleaseWaitText->Object().SetActive(false);
    HidePanel(currentPanel);
    // Leaving his own log marks its news as seen. This and the next step compare with the panel
    // being left, so they must stay ahead of the assignment to currentPanel.
    if (panel != Log && currentPanel == Log && IsOwn(shownClan)) Menu().oldClanUpdatesCount = 0;
    if (panel != Edit && currentPanel == Edit) CancelClanColor();
    currentPanel = panel;
    if (MenuButton *tab = mainButtons.Of(panel)) tab->SetSelected(true);
    switch (panel) {
    case Info:
        panels.clanInfo.panel->SetActive(true);
        break;
    case Members:
        panels.membersPage.Show(true);
        membersButtons.Of(panels.membersPage.currentSort).SetSelected(true);
        // Refreshed at 100 seconds, the list is left alone when opened at 120 and asked for again
        // at 131.
        if (Time::Now() - membersRefreshTime > MembersStayFresh) UpdateOnlineMembers(false);
        break;
    case Log:
        panels.clanLog.panel->SetActive(true);
        FitClanLog(); // its width is another since the text was set, when the screen has turned
        break;
    case Edit:
        // Leaving Edit has its own cancelling above; this one also covers Edit being opened again
        // while it is already the current panel.
        CancelClanColor();
        panels.edit.clanRanksError->SetEnabled(false);
        panels.edit.permissionsError->SetEnabled(false);
        panels.edit.mainPanel->SetActive(true);
        RelayoutEditPanel();
        WarnOfChanges();
    }
}

void MainMenuClanPage::UpdateMainButtons(
    Color badge, const std::string &onlineText, const std::string &historyText, float historyWidth) {
    if (!shownClan) return;
    // Remembered even while another clan is shown, which gets a plain badge and no news; Show
    // hands these values back when he returns to his own.
    badgeColor = badge;
    badgeText = onlineText;
    historyNotice = historyText;
    historyNoticeWidth = historyWidth;
    if (IsOwn(shownClan))
        LayoutMainButtons(badge, onlineText, historyText, historyWidth);
    else
        LayoutMainButtons(colors::Grey, "", "", 0);
}

/// Edge to edge, from the right.
void MainMenuClanPage::LayoutMainButtons(Color badge, const std::string &online, const std::string &news, float wide) {
    constexpr float Y = 32.8f, MembersWidth = 142.156f, ForBadge = 30, LogWidth = 123, BesideNews = 5;
    constexpr float EditWidth = 84.13222f, UnsavedWidth = 94.50224f;
    // The widths have to be settled before the loop below, which places each tab by the widths of
    // those before it.
    mainButtons.members->rect->SetWidth(MembersWidth + (online.empty() ? 0 : ForBadge));
    mainButtons.membersBadge->Object().SetActive(!online.empty());
    mainButtons.membersBadge->color = badge;
    mainButtons.membersBadgeText->SetText(online);
    mainButtons.clanLog->rect->SetWidth(LogWidth + (wide > 0 ? wide + BesideNews : 0));
    mainButtons.historyNots->Object().SetActive(wide > 0);
    mainButtons.historyNots->SetText(news);
    mainButtons.edit->buttonText->SetText(editCopy ? "Edit <color=red>*</color>" : "Edit");
    mainButtons.edit->rect->SetWidth(editCopy ? UnsavedWidth : EditWidth);
    mainButtons.edit->rect->SetHeight(mainButtons.clanLog->rect->Size().y);
    float x = 0;
    // x is the right edge still free, and each tab is centred half its width to the left of it. If
    // Info were 100 wide its centre would be at -50, and Members, 142.156 wide without a badge,
    // would follow at -171.078.
    for (const int panel : {Info, Members, Log, Edit}) {
        UiRect &rect = *mainButtons.Of(panel)->rect;
        rect.SetAnchoredPosition({x - rect.Size().x / 2, Y});
        x -= rect.Size().x;
    }
}

void MainMenuClanPage::SlideTo(int bar, bool instant) {
    // Two slides at once would push the same bars in opposite directions.
    buttonBarRoutine.Stop();
    Start(buttonBarRoutine, SlideButtonBars(bar, instant));
}

/// The tabs give way to the keys of the members' lists, or come back.
Routine MainMenuClanPage::SlideButtonBars(int bar, bool instant) {
    shownButtonBar = bar;
    const Ref<UiRect> leaves = bar == Tabs ? membersButtons.mainRect : mainButtons.mainRect;
    const Ref<UiRect> comes = bar == Tabs ? mainButtons.mainRect : membersButtons.mainRect;
    // One bar is gone before the other comes. The members' keys are switched in between, while
    // their bar is out of sight, so nobody sees them appear or vanish.
    while (!SlideKeys(*leaves, KeysOutOfSight, instant))
        co_await NextFrame();
    if (bar == Tabs)
        membersButtons.Hide();
    else
        membersButtons.Show();
    while (!SlideKeys(*comes, KeysInPlace, instant))
        co_await NextFrame();
}

// Removed from his clan

void MainMenuClanPage::ShowKickReason() {
    if (Menu().clanUpdatesCount >= 0) return;
    // A text already fetched is shown again without a new request. An empty one starts the
    // request, or asks for patience if it is already running.
    if (!panels.kickMessage.kickInfoText->Text().empty())
        panels.kickMessage.panel->SetActive(true);
    else if (!kickReasonRoutine)
        PlayerData::Instance->Start(kickReasonRoutine, FetchKickReason());
    else
        Say("Please wait!", true);
}

Fields MainMenuClanPage::OwnAccount() {
    PlayerData &player = *PlayerData::Instance;
    return {{"playerId", std::to_string(player.GetMultiplayerId())}, {"accountId", player.GetMultiplayerUId()}};
}

Routine MainMenuClanPage::FetchKickReason() {
    Say("Please wait!", true);
    co_await Until([this] { return Time::Now() >= nextRequestTime; });
    // Set before sending and again after the answer, so the pause counts from the answer however
    // long that took. CreateClan keeps to the same time, which spaces the two kinds of request
    // from each other as well.
    nextRequestTime = Time::Now() + BetweenRequests;
    const WebAnswer request = WebService::Post("getkickreason.php", OwnAccount());
    co_await Answered(request);
    const ServiceAnswer answer(request, ServiceAnswer::Form::Result);
    nextRequestTime = Time::Now() + BetweenRequests;
    // The answer is dropped, not kept: the text stays empty, so ShowKickReason asks again when he
    // comes back.
    if (!shownAsOwn) co_return; // he looks at another clan by now
    if (!answer) {
        const bool refused = answer.kind == ServiceAnswer::Kind::Refusal;
        Say(refused ? Label::Plain(answer.data) : ConnectionError, false);
        co_return;
    }
    // The answer spells a line break as a backslash and an n; both become one real break before
    // the text is taken apart.
    TakeKickReason(Replace(answer.data, "\\n", "\n"));
    SayNothing();
    ShowKickReason();
}

/// The notice is the service's own and has tags, the reason is what somebody typed.
void MainMenuClanPage::TakeKickReason(const std::string &text) {
    constexpr std::string_view Separator = "REASON:</color></size>";
    // Splitting removes the separator, and with it the closing tags of the notice, so it is put
    // back at the end of the first piece. "Removed. REASON:</color></size>spam" gives the notice
    // up to the tags, and "spam" as the reason. Without the separator the whole text is the notice
    // and the reason stays empty.
    const std::vector<std::string> pieces = Split(text, Separator);
    const bool reason = pieces.size() > 1;
    panels.kickMessage.kickInfoText->SetText(pieces[0] + std::string(reason ? Separator : ""));
    panels.kickMessage.kickReasonText->SetText(reason ? pieces[1] : "");
}

void MainMenuClanPage::ForgetKickReason() {
    panels.kickMessage.kickInfoText->SetText("");
    panels.kickMessage.kickReasonText->SetText("");
}

void MainMenuClanPage::DismissClanKickReason() {
    // Back at zero, ShowWithoutClan no longer chooses the reason for removal. The texts are
    // emptied too, so that another removal fetches its own.
    Menu().clanUpdatesCount = 0;
    ForgetKickReason();
    Show(0);
}

// Founding a clan

std::optional<std::string> MainMenuClanPage::ValidateClanText(const std::string &text, int kind) {
    std::string error = NameValidator::ClanTextError(text, static_cast<NameValidator::ClanText>(kind));
    return error.empty() ? std::nullopt : std::optional(std::move(error));
}

/// Where he was: with a request, its answer, or the form.
void MainMenuClanPage::ShowWithoutClan() {
    // The order matters: a request under way hides all else, the removal comes before a report,
    // and a report before the form. Once the report is read and cleared, founding leads back to
    // the form.
    if (webRoutine)
        Say(SettingUp, true);
    else if (Menu().clanUpdatesCount < 0)
        ShowKickReason();
    else if (!report.empty())
        Say(report, false);
    else if (founding)
        panels.createClan.panel->SetActive(true);
    else
        ShowNoClan();
}

void MainMenuClanPage::ShowNoClan() {
    constexpr int LevelToFound = 5;
    const bool reached = PlayerData::Instance->IsLevelReached(LevelToFound, -1);
    panels.noClan.createClanButton->SetInteractable(reached);
    panels.noClan.hintText->SetText(reached ? "Found your own,\nor wait for an invitation."
                                            : "Found your own from level 5 on,\nor wait for an invitation.");
    panels.noClan.panel->SetActive(true);
}

void MainMenuClanPage::ShowCreateClan() {
    if (shownClanId != 0) return;
    HideAll();
    // Only this way in empties the fields; ShowWithoutClan opens the panel directly and so keeps
    // what he had typed.
    for (const Ref<MenuInputField> &field : {panels.createClan.nameInput, panels.createClan.tagInput}) {
        field->input->Set("");
        field->SetError({});
    }
    founding = true;
    panels.createClan.panel->SetActive(true);
}

void MainMenuClanPage::CancelCreateClan() {
    if (shownClanId != 0) return;
    founding = false;
    HideAll();
    ShowNoClan();
}

void MainMenuClanPage::ValidateCreateInput(int which) {
    if (which != 0 && which != 1) return;
    MenuInputField &field = which == 0 ? *panels.createClan.nameInput : *panels.createClan.tagInput;
    field.SetError(ValidateClanText(field.input->Text(), which));
}

void MainMenuClanPage::CreateClanPressed() {
    const auto passes = [](MenuInputField &field, int kind) {
        const std::optional<std::string> error = ValidateClanText(field.input->Text(), kind);
        if (error) field.SetError(error);
        return !error;
    };
    // Both are checked before either result is used, so a bad name does not keep the error of a
    // bad tag from showing.
    const bool name = passes(*panels.createClan.nameInput, 0), tag = passes(*panels.createClan.tagInput, 1);
    // A handle already in use means a clan is being set up, so a second press sends nothing.
    if (name && tag && shownClanId == 0 && !webRoutine) PlayerData::Instance->Start(webRoutine, CreateClan());
}

Routine MainMenuClanPage::CreateClan() {
    report.clear();
    HideAll();
    Say(SettingUp, true);
    co_await Until([this] { return Time::Now() >= nextRequestTime; });
    nextRequestTime = Time::Now() + BetweenRequests;
    MenuRequest request(Menu());
    // Hiding the panel left its fields filled, so they can still be read here after the wait.
    Fields form{{"clanName", panels.createClan.nameInput->input->Text()},
        {"clanTag", panels.createClan.tagInput->input->Text()}};
    for (const auto &field : OwnAccount())
        form.push_back(field);
    request.Post("createclan.php", form, MenuRequest::Form::Done);
    co_await request.Answered();
    nextRequestTime = Time::Now() + BetweenRequests;
    if (!request.Accepted()) {
        const ServiceAnswer &answer = request.Answer();
        // founding stays set on this way out, so reading the message leads back to the filled
        // form.
        co_return Report(answer.kind == ServiceAnswer::Kind::Refusal ? answer.message : ConnectionError);
    }
    founding = false;
    // The next list names the new clan.
    MPClient::Instance->myClanInfo->summaryReceived = false;
    request.End();
    co_await Until([] { return MPClient::Instance->myClanInfo->summaryReceived; });
    nextRequestTime = Time::Now() + BetweenRequests;
    // If he looks at another clan or has left the page, nothing is forced on him; the next Show
    // finds the new clan.
    if (shownAsOwn && clanPage->IsActiveInTree()) Show(MPClient::Instance->myClanInfo->clanId);
}

}
