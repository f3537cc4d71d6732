/*
 * Fills the administrator's pages for settings, time and teleporting, and sends his orders to the
 * server through MPClient. The settings page is filled from the ServerInfo that MPClient holds,
 * the time page from that and SkyManager; until saving, edits live only in the widgets, which the
 * save methods read back. Each order asks TooEarly before it is sent and calls OrderSent with its
 * cooldown afterwards, so an entry refused with a message starts no cooldown.
 */
#include "admin/admin_panel.h"

#include "core/areas.h"
#include "core/name_validator.h"
#include "engine/navigation.h"
#include "engine/text.h"
#include "multiplayer/mp_client.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "world/sky_manager.h"

/// The game's settings, its time, and where its players stand.
namespace game {

namespace {

constexpr Color Choice{48 / 255.0f, 48 / 255.0f, 48 / 255.0f, 0.5f},
    Chosen{48 / 255.0f, 61 / 255.0f, 91 / 255.0f, 0.5f};
constexpr const char *NoMarker = "<color=red>You must first set a marker on the map!</color>";

const ServerInfo &Server() { return MPClient::Instance->serverInfo; }

/// The server runs (n² + 11) thousandths of an hour a second for the slider's n, and stands still for 0.
float SliderOfTimeSpeed(float hoursPerSecond) {
    // Undoes that rule: for 0.111 the 0.011 is taken off, the remaining 0.1 becomes 100 and its
    // root gives 10. Anything below 0.011 would put a negative number under the root, so it counts
    // as 0. Rounding removes what float arithmetic leaves beside a whole step.
    return hoursPerSecond == 0 ? 0 : std::round(std::sqrt(std::max(0.0f, (hoursPerSecond - 0.011f) * 1000)));
}

}

// Settings

void AdminPanel::UpdateGameSettings() {
    GameSettingsPage &page = gameSettingsPage;
    const ServerInfo &now = Server();
    page.hostDropdown->options = {
        MPClient::Instance->CurrentHostName + " - " + std::to_string(MPClient::Instance->CurrentPing()) + "ms"};
    page.hostDropdown->Refresh();
    page.nameInput->Set(now.gameName);
    PasswordButtonPressed(!now.gamePassword.empty());
    page.passwordInput->Set(now.gamePassword);
    // The entries of these dropdowns must stand in the order of the enum values, because the
    // numbers are cast straight across here and back again in GameSettingsSave.
    page.deathmatchDropdown->Set(static_cast<int>(now.deathmatchType));
    page.teamBalanceDropdown->Set(now.teamBalance ? 1 : 0);
    page.heistsDropdown->Set(static_cast<int>(now.heistsMode));
    page.muteChatDropdown->Set(static_cast<int>(now.muteChatMode));
    page.hideNicknamesToggle->Set(now.hideNicknames);
    page.hidePlayersMapIconToggle->Set(now.hidePlayersMapIcon);
    page.disablePlayerTrackingToggle->Set(now.disablePlayerTracking);
    page.disableVehicleRespawnToggle->Set(now.disableVehicleRespawn);
}

void AdminPanel::GameSettingsUpdated() {
    if (isOpen && currentPage == admin_page::GameSettings) OpenPage(admin_page::GameSettings);
}

// The text in the field stays untouched, so switching the password off and on again brings back
// what was typed.
void AdminPanel::PasswordButtonPressed(bool on) {
    GameSettingsPage &page = gameSettingsPage;
    page.havePassword = on;
    page.passwordNoButton->color = on ? Choice : Chosen;
    page.passwordYesButton->color = on ? Chosen : Choice;
    page.passwordInput->editable = page.passwordInput->usable = on;
}

// An empty text stands for no password, so what is left in a switched-off field is neither
// compared by Differs nor sent.
std::string GameSettingsPage::Password() const { return havePassword ? passwordInput->Text() : ""; }

std::string GameSettingsPage::Validate() const {
    std::string error = NameValidator::GameSettingsError(nameInput->Text(), havePassword, passwordInput->Text());
    if (!error.empty()) return error;
    // The value is an index: with a count of 3, the values 0, 1 and 2 pass while -1 and 3 fail.
    // GameSettingsSave casts these numbers to enums, and a cast refuses nothing by itself.
    const auto allows = [](const Ref<Dropdown> &choice, int count) {
        return choice->Value() >= 0 && choice->Value() < count;
    };
    if (!allows(deathmatchDropdown, 3)) return "ERROR: Invalid deathmatch type!";
    if (!allows(teamBalanceDropdown, 2)) return "ERROR: Invalid team balance type!";
    if (!allows(heistsDropdown, 2)) return "ERROR: Invalid hesits mode!";
    return allows(muteChatDropdown, 4) ? "" : "ERROR: Invalid chat mute type!";
}

// Has to cover whatever GameSettingsSave sends. A setting added there but not here could not be
// saved alone, since the form would count as unchanged.
bool GameSettingsPage::Differs() const {
    const ServerInfo &now = Server();
    return nameInput->Text() != now.gameName || Password() != now.gamePassword ||
           deathmatchDropdown->Value() != static_cast<int>(now.deathmatchType) ||
           (teamBalanceDropdown->Value() == 1) != now.teamBalance ||
           heistsDropdown->Value() != static_cast<int>(now.heistsMode) ||
           muteChatDropdown->Value() != static_cast<int>(now.muteChatMode) ||
           hideNicknamesToggle->IsOn() != now.hideNicknames ||
           hidePlayersMapIconToggle->IsOn() != now.hidePlayersMapIcon ||
           disablePlayerTrackingToggle->IsOn() != now.disablePlayerTracking ||
           disableVehicleRespawnToggle->IsOn() != now.disableVehicleRespawn;
}

void AdminPanel::GameSettingsSave() {
    constexpr float Cooldown = 3;
    if (TooEarly()) return;
    const GameSettingsPage &page = gameSettingsPage;
    std::string error = page.Validate();
    // Asked only when the form is valid, so a wrong entry is reported before a lack of changes.
    // The white tag ends up inside the red one added below.
    if (error.empty() && !page.Differs()) error = "<color=white>No changes were made!</color>";
    if (!error.empty()) return ShowInfo("<color=red>" + error + "</color>", true);
    MPClient::Instance->SendAdminGameSettings(page.nameInput->Text(), page.Password(),
        static_cast<DeathmatchType>(page.deathmatchDropdown->Value()), page.teamBalanceDropdown->Value() == 1,
        static_cast<HeistsMode>(page.heistsDropdown->Value()), page.hideNicknamesToggle->IsOn(),
        page.hidePlayersMapIconToggle->IsOn(), page.disablePlayerTrackingToggle->IsOn(),
        static_cast<MuteChatMode>(page.muteChatDropdown->Value()), page.disableVehicleRespawnToggle->IsOn());
    OrderSent(Cooldown);
}

// Time

void AdminPanel::UpdateTimeWeatherPage() {
    int hour = 0, minute = 0;
    SkyManager::Instance->GetTime(hour, minute);
    timeWeatherPage.hourSlider->Set(static_cast<float>(hour));
    timeWeatherPage.minuteSlider->Set(static_cast<float>(minute));
    timeWeatherPage.timeSpeedSlider->Set(SliderOfTimeSpeed(Server().gameTimeSpeed));
    TimeWeatherSlidersUpdated();
}

void AdminPanel::TimeWeatherSlidersUpdated() {
    const TimeWeatherPage &page = timeWeatherPage;
    page.hourSliderText->SetText("Hour: " + ToText(page.hourSlider->Value()));
    page.minuteSliderText->SetText("Minute: " + ToText(page.minuteSlider->Value()));
    page.timeSpeedSliderText->SetText("Time speed: " + ToText(page.timeSpeedSlider->Value()));
}

void AdminPanel::TimeWeatherSave() {
    constexpr float Cooldown = 1;
    if (TooEarly()) return;
    const TimeWeatherPage &page = timeWeatherPage;
    // The speed goes out as the slider's whole number, not as hours per second: 10 is sent for
    // what is read back as 0.111.
    MPClient::Instance->SendAdminTimeWeatherUpdate(static_cast<int>(page.hourSlider->Value()),
        static_cast<int>(page.minuteSlider->Value()), static_cast<int>(page.timeSpeedSlider->Value()));
    OrderSent(Cooldown);
}

// Places

void AdminPanel::OpenTeleportPage() {
    RefreshTeleportList();
    // Only a hint. The players are listed without a marker too, and TeleportPlayerToMarker checks
    // again, since the marker can change while the page is open.
    if (MapUIManager::Instance->MarkerActive())
        ShowInfo("Select the player you want to teleport to the map marker!", false);
    else
        ShowInfo(NoMarker, true);
}

void AdminPanel::RefreshTeleportList() {
    ListPlayers(teleportPage.rows, *teleportPage.contentRect, [](int) { return true; });
}

/// To the floor he means when the marker is close, else to the ground below it.
void AdminPanel::TeleportPlayerToMarker(int player) {
    constexpr float Cooldown = 1;                                                                  // seconds
    constexpr float Close = 10, FloorReach = 10, GroundHeight = 3, GroundReach = 30, Aside = 1.5f; // metres
    if (!MapUIManager::Instance->MarkerActive()) return ShowInfo(NoMarker, true);
    const Vec2 marker = MapUIManager::Instance->GetMarkerWorldPosition();
    const Vec3 here = player::Place();
    // The marker has no height, so the caller's own is taken, which makes the distances below
    // purely horizontal. Its second coordinate is the world's z.
    Vec3 there(marker.x, here.y, marker.y);
    // With the marker 1 m from the caller, 1 is less than 2.25, so somebody else is put 1.5 m
    // ahead of where the caller faces. Whoever teleports himself keeps the marker's own spot.
    if (player != MPClient::Instance->myPlayerId && SquaredDistance(here, there) < Aside * Aside) // not into whom calls
        there = here + FromAngles(0, PlayerPosition::Instance->GetPlayerRotation(), 0) * Forward * Aside;
    constexpr AreaMask Ground = AllAreas & ~AreaBit(area::BuildingInterior);
    NavPoint place;
    if (SquaredDistance(here, there) < Close * Close) place = Navigation::Nearest(there, FloorReach, Ground);
    // Serves distant markers, and close ones for which the first search found nothing. The fixed
    // starting height keeps the caller's height, on a roof for example, out of the search.
    if (!place) place = Navigation::Nearest({there.x, GroundHeight, there.z}, GroundReach, Ground);
    if (!place)
        return ShowInfo("<color=red>Invalid teleport location! Place the marker in another location!</color>", true);
    // Comes after the checks, so a missing marker or a bad place is reported in either case.
    if (TooEarly()) return;
    MPClient::Instance->SendAdminTeleportCommand(player, place.position);
    OrderSent(Cooldown);
}

}
