/*
 * Lets the player pick a region, a name and an optional password, asks the web service for a
 * private server and joins it. Show refreshes the hosts and the look of the password keys. A press
 * of Create goes through ValidateGameSettings: an error lands in the notice line, otherwise
 * CreateGameRoutine posts the request and looks for the server on the games page until it is
 * listed or time runs out. The notice text doubles as state, since the same error twice in a row
 * makes it blink.
 */
#include "menu/mp_create_game_dialog.h"

#include "core/game_controller.h"
#include "core/name_validator.h"
#include "core/player_data.h"
#include "core/web_service.h"
#include "engine/text.h"
#include "engine/time.h"
#include "menu/games_page.h"
#include "menu/loading_screen.h"
#include "menu/menu_button.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/ping_servers.h"
#include "ui/key_lock.h"

namespace game {

namespace {

constexpr Color Chosen{48 / 255.0f, 61 / 255.0f, 91 / 255.0f, 0.5f}, Other{48 / 255.0f, 48 / 255.0f, 48 / 255.0f, 0.5f};
constexpr const char *Waiting = "Please Wait!";

// Can be 0 or less, so callers test for < 1: 5 servers with 5 online leave 0, and the region
// counts as full.
int FreeServers(const PingServerInfo &region) { return region.totalServers - region.onlineServers; }
const std::vector<PingServerInfo> &Regions() { return PingServers::Instance->pingServersInfo; }

}

void MPCreateGameDialog::Show(MPMainMenu &menu) {
    mpMainMenu = menu;
    createRoutine.Stop();
    UpdateHosts();
    PasswordButtonPressed(passwordEnabled);
    // A name typed earlier is kept; the player's own name only fills an empty field.
    if (nameInput->Text().empty()) nameInput->Set(PlayerData::Instance->multiplayerName);
    Object().SetActive(true);
}

void MPCreateGameDialog::OnEnabled() { Notice("Fill / select game settings and press Create button!", colors::White); }

void MPCreateGameDialog::UpdateHosts() {
    std::vector<std::string> options;
    // One option per region in the order of Regions(), because the dropdown's index is later used
    // as the index of the region.
    for (const PingServerInfo &region : Regions())
        options.push_back(Label::Plain(region.name) + " - " + std::to_string(region.tmpPing) + "ms" +
                          (FreeServers(region) < 1 ? " - <color=red>FULL</color>" : ""));
    // Taken before the move below, after which options no longer tells whether there were hosts.
    const bool any = !options.empty();
    if (options != hostDropdown->options) {
        hostDropdown->options = std::move(options);
        hostDropdown->Refresh();
    }
    if (!any) hostDropdown->caption->SetText("NONE AVAILABLE, COME LATER");
    hostDropdown->caption->color = any ? colors::White : colors::Grey;
    hostDropdown->usable = any;
}

void MPCreateGameDialog::PasswordButtonPressed(bool on) {
    // Serves both keys; the flag tells which one was pressed. A typed password stays in its field
    // when switched off, but is then not sent.
    passwordEnabled = on;
    passwordNoButton->color = on ? Other : Chosen;
    passwordYesButton->color = on ? Chosen : Other;
    passwordInput->usable = on;
    if (UiGroup *look = passwordInput->Get<UiGroup>()) look->opacity = on ? 1 : 0.5f;
}

std::string MPCreateGameDialog::ValidateGameSettings() const {
    if (!GameController::Instance->isMultiplayer) {
        // A negative selection turns into a huge number here, so the one comparison below covers
        // it as well as an empty list.
        const auto host = static_cast<std::size_t>(hostDropdown->Value());
        if (host >= Regions().size()) return "ERROR: Please select a host!";
        if (FreeServers(Regions()[host]) < 1) return "ERROR: Host FULL! Please select a different host!";
    }
    return NameValidator::GameSettingsError(nameInput->Text(), passwordEnabled, passwordInput->Text());
}

void MPCreateGameDialog::CreateGameButtonPressed() {
    constexpr float AfterFlash = 2; // seconds
    // Presses are ignored for 2 seconds from the start of a blink, which itself takes 7 * 0.15 =
    // 1.05 seconds. The initial lastFlashTime of -2 lets a press at time 0 through: 0 - (-2) is
    // not below 2.
    if (Time::Now() - lastFlashTime < AfterFlash) return;
    const std::string error = ValidateGameSettings();
    if (!error.empty()) {
        if (error == noticeText->Text())
            Start(flashing, FlashNoticeRoutine());
        else
            Notice(error, colors::Red);
        return;
    }
    Notice(Waiting, colors::White);
    createRoutine.Stop();
    Start(createRoutine, CreateGameRoutine());
}

void MPCreateGameDialog::Notice(const std::string &text, Color color) {
    // A blink still running would go on hiding the new text. It may also have been stopped while
    // the label was off, hence the SetEnabled(true) at the end.
    flashing.Stop();
    noticeText->SetText(text);
    noticeText->color = color;
    noticeText->SetEnabled(true);
}

/// The same mistake once more: it blinks.
Routine MPCreateGameDialog::FlashNoticeRoutine() {
    constexpr float Blink = 0.15f; // seconds
    constexpr int Blinks = 7;
    lastFlashTime = Time::Now();
    // Seven switches are an odd number, so a visible label ends up hidden; the line after the loop
    // brings it back.
    for (int i = 0; i < Blinks; ++i) {
        noticeText->SetEnabled(!noticeText->IsEnabled());
        co_await Seconds(Blink);
    }
    noticeText->SetEnabled(true);
}

/// The service starts a server, which is joined as soon as the list shows it. Does not make the list rest: it waits for
/// it.
Routine MPCreateGameDialog::CreateGameRoutine() {
    constexpr int Good = 337, LongestWait = 30, BetweenLooks = 2, FreshListAt = 20; // the latter three in seconds
    const KeyLock lock(createButton, backButton);
    const WayIntoGame way;
    GameController::Instance->loading->ShowLoadingScreen();
    Fields form{{"playerId", std::to_string(PlayerData::Instance->GetMultiplayerId())},
        {"accountId", PlayerData::Instance->GetMultiplayerUId()},
        {"hostId", std::to_string(Regions()[static_cast<std::size_t>(hostDropdown->Value())].id)},
        {"gameName", nameInput->Text()}};
    // Copied before the wait, so the password used for joining is the one that was sent, even if
    // the field changes meanwhile.
    const std::string password = passwordEnabled ? passwordInput->Text() : "";
    if (passwordEnabled) form.emplace_back("gamePassword", password);
    const WebAnswer request = WebService::Post("/openserver/private.php", form);
    co_await Answered(request);

    // A usable answer has at least three parts: the code Good, a flag and a value. "337,1,52"
    // gives server 52, while flag 0 makes the third part the error to show. A failed request is
    // split as an empty text and falls through to the general error.
    const std::vector<std::string> fields = Split(request && request.Succeeded() ? request.Body() : "", ',');
    const bool good = fields.size() >= 3 && ToInt(fields[0]) == Good;
    if (good && ToInt(fields[1]) == 0) co_return End(Label::Plain(fields[2]));
    const int server = good && ToInt(fields[1]) == 1 ? ToInt(fields[2]) : 0;
    if (server < 1) co_return End("Failed to create server, try again later!");

    MPClient::Instance->clientGamePassword = password;
    GamesPage &games = *mpMainMenu->games;
    int limit = LongestWait;
    // Looks every 2 seconds for up to 30. The limit runs 30, 28, 26 and so on, reaching 20 after
    // 10 seconds, when the list is requested afresh once; the step has to hit FreshListAt exactly
    // for that.
    for (; !games.FindPrivateServer(server) && limit > 0; limit -= BetweenLooks) {
        if (limit == FreshListAt) mpMainMenu->RestartMasterServer();
        co_await Seconds(BetweenLooks);
    }
    if (limit <= 0) co_return End("Failed to connect to server!");
    games.FindPrivateServer(server)->ConnectToServer();
    games.HideCreateGameDialog(); // which ends this
}

// Drops the password kept for joining, so that it does not linger after a failure. The routine
// itself ends through the co_return at the call.
void MPCreateGameDialog::End(const std::string &error) {
    MPClient::Instance->clientGamePassword.clear();
    Notice(error, colors::Red);
}

}
