/*
 * Opens and closes the panel, switches its pages and keeps each page waiting while an order is
 * under way. A button leads through MainButtonPressed and OpenPage to PreparePage, which fills the
 * page before it is shown. After an order OrderSent marks the current page in waiting and shows
 * the loading page; the answer, or a wait that lasts too long, leads to StopPageLoading, which
 * opens the page anew or closes the panel. While the panel is open, OnFrame also refreshes the
 * current page.
 */
#include "admin/admin_panel.h"

#include "engine/time.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/protocol/server_commands.h"
#include "ui/players_dialogs.h"

/// The frame that all pages share.
namespace game {

namespace {

constexpr Color Key{0, 0, 0, 0.5f}, ChosenKey{48 / 255.0f, 61 / 255.0f, 91 / 255.0f, 0.5f};
constexpr float LongestWait = 10; // seconds for an answer

template <class List> bool Has(const List &list, int index) {
    return index >= 0 && index < static_cast<int>(list.size());
}

}

void AdminPanel::OnCreated() {
    // A second panel destroys itself and leaves the first one registered.
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = *this;
    view->SetActive(false);
    if (PlayersDialogs::Instance) PlayersDialogs::Instance->adminPanelDialog = *this; // they open it
}

void AdminPanel::ShowPanel() {
    if (isOpen) return;
    isOpen = true;
    view->SetActive(true);
    // currentPage outlives closing, so the panel opens again on the page last used.
    MainButtonPressed(currentPage);
    Tell(&MPVehiclesStreamer::GenerateVehiclePreviews);
}

void AdminPanel::HidePanel() {
    if (!isOpen) return;
    isOpen = false;
    // Settles a glide that is still running. A move has swapped only the rows so far, and the
    // camera's poses must follow.
    FinishPoseDelete();
    FinishPoseMove();
    view->SetActive(false);
}

void AdminPanel::MainButtonPressed(int page) {
    if (!Has(mainButtons, page)) return;
    for (const Ref<Image> &button : mainButtons)
        button->color = Key;
    mainButtons[static_cast<std::size_t>(page)]->color = ChosenKey;
    OpenPage(page);
}

void AdminPanel::OpenPage(int page) {
    if (!Has(pages, page)) return;
    for (const Ref<SceneObject> &other : pages)
        other->SetActive(false);
    currentPage = page;
    // currentPage is set even so, because StopPageLoading opens a page only if it is the current
    // one.
    if (waiting.at(static_cast<std::size_t>(page)).forAnswer) {
        StartPageLoading();
        return;
    }
    loadingPage->SetActive(false);
    PreparePage();
    pages[static_cast<std::size_t>(page)]->SetActive(true);
}

// The hint is written before a list is refreshed, since an empty list replaces it with its own
// message. SetPanel also comes first, as the refresh does nothing while a confirmation is chosen.
void AdminPanel::PreparePage() {
    using namespace admin_page;
    switch (currentPage) {
    case GameSettings:
        ShowInfo("Fill / select game settings and press Save button!", false);
        return UpdateGameSettings();
    case Admins:
        ShowInfo("Select Admin to demote to Player!", false);
        adminListPage.SetPanel(AdminListPage::Admins);
        return RefreshAdminList();
    case KickBan:
        ShowInfo("Select Player for Kick/Ban options!", false);
        kickBanPage.SetPanel(KickBanPage::Players);
        return RefreshKickBanList();
    case Banned:
        ShowInfo("Select Player to Unban!", false);
        bannedListPage.SetPanel(BannedListPage::Banned);
        return RefreshBannedList();
    case TimeWeather:
        ShowInfo("Select your preferred time and press the Save button!", false);
        return UpdateTimeWeatherPage();
    case SpawnVehicle:
        return OpenSpawnVehiclePage();
    case VehicleColor:
        return BuildVehicleColorList();
    case DeleteVehicle:
        return UpdateDeleteVehiclePage();
    case Teleport:
        return OpenTeleportPage();
    case MovieCamera:
        UpdateMovieCameraPage(true);
        return ShowInfo(" ", false);
    }
}

/// Once a second the lists follow who comes and goes.
void AdminPanel::OnFrame() {
    for (int page = 0; page < admin_page::Count; ++page) {
        const Waiting &order = waiting.at(static_cast<std::size_t>(page));
        // This runs for closed panels and hidden pages too, so no page waits longer than about ten
        // seconds.
        if (order.forAnswer && Time::Now() - order.since > LongestWait) StopPageLoading(page, false);
    }
    if (!isOpen || Time::Now() - lastListRefresh <= 1) return;
    lastListRefresh = Time::Now();
    if (!waiting.at(static_cast<std::size_t>(currentPage)).forAnswer) RefreshPage();
}

// Pages without a case, such as GameSettings and TimeWeather, aren't refreshed here, so entries
// not yet saved stay as they are.
void AdminPanel::RefreshPage() {
    using namespace admin_page;
    switch (currentPage) {
    case Admins:
        return FollowChosenAdmin();
    case KickBan:
        return FollowChosenPlayer();
    case Banned:
        return FollowChosenBan();
    case SpawnVehicle:
        return RefreshVehiclePreviews();
    case Teleport:
        return RefreshTeleportList();
    case MovieCamera:
        return UpdateMovieCameraPage(true);
    }
}

// Orders

/// Too soon after the last one of this page.
bool AdminPanel::TooEarly() const { return Time::Now() < waiting.at(static_cast<std::size_t>(currentPage)).cooldown; }

void AdminPanel::OrderSent(float cooldown) {
    Waiting &order = waiting.at(static_cast<std::size_t>(currentPage));
    order.forAnswer = true;
    order.since = Time::Now();
    // A moment, not a length: an order at 100 with a cooldown of 2 blocks this page's next one
    // until 102, even if the answer comes at 101.
    order.cooldown = Time::Now() + cooldown;
    StartPageLoading();
}

void AdminPanel::StartPageLoading() {
    for (const Ref<SceneObject> &page : pages)
        page->SetActive(false);
    loadingPage->SetActive(true);
    ShowInfo("Please wait!", true);
}

void AdminPanel::StopPageLoading(int page, bool close) {
    if (!Has(pages, page)) return;
    // Must be cleared before OpenPage, which would otherwise show the loading page again. For a
    // page that isn't shown this is all that happens.
    waiting.at(static_cast<std::size_t>(page)).forAnswer = false;
    if (!isOpen || page != currentPage) return;
    if (close)
        Tell(&PlayersDialogs::HideAdminPanel, false);
    else
        OpenPage(page);
}

const Obeys adminAnswer(server_command::AdminAnswer, [](int close, int page) {
    if (page >= 0 && page < admin_page::Count) Tell(&AdminPanel::StopPageLoading, page, close == 1);
});

// The line that says what to do

void AdminPanel::ShowInfo(const std::string &text, bool blink) {
    infoLabel->SetText(text);
    Stop(infoBlinkRoutine);
    // The routine just stopped may have left the label switched off.
    infoLabel->SetEnabled(true);
    if (blink) Start(infoBlinkRoutine, BlinkInfoLabel());
}

Routine AdminPanel::BlinkInfoLabel() {
    constexpr float Interval = 0.15f;
    // The remaining time runs 1, 0.85 and so on to 0.1, which makes seven flips. An odd number
    // leaves the label off, hence the last line.
    for (float remaining = 1; remaining > 0; remaining -= Interval) {
        co_await Seconds(Interval);
        infoLabel->SetEnabled(!infoLabel->IsEnabled());
    }
    infoLabel->SetEnabled(true);
}

// The number is a player's on three of the pages, but on Banned it is the ban's number plus 1.
void AdminPanel::PlayerRowSelected(int selectId) {
    switch (currentPage) {
    case admin_page::Admins:
        return AdminRowSelected(selectId);
    case admin_page::KickBan:
        return KickBanRowSelected(selectId);
    case admin_page::Banned:
        return BannedRowSelected(selectId);
    case admin_page::Teleport:
        return TeleportPlayerToMarker(selectId);
    }
}

}
