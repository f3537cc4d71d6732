#pragma once

#include "multiplayer/protocol/panel_pages.h"
#include "ui/known_player.h"
#include "ui/rows.h"

/// The pages of the administration panel: what lies on them and what is chosen there.
namespace game {

class AVehicleColorItem;
class ASpawnVehicleItem;
class MovieCameraPoseRow;
class PlayersListRowInfo;
class SingleButton;

/// Somebody who may not come back.
struct BannedPlayerInfo {
    int banId = 0;
    std::string bannedName;
};

struct GameSettingsPage {
    Ref<Dropdown> hostDropdown, deathmatchDropdown, teamBalanceDropdown, heistsDropdown, muteChatDropdown;
    Ref<TextInput> nameInput, passwordInput;
    Ref<Image> passwordNoButton, passwordYesButton;
    Ref<Toggle> hideNicknamesToggle, hidePlayersMapIconToggle, disablePlayerTrackingToggle, disableVehicleRespawnToggle;
    bool havePassword = false;

    std::string Validate() const; // what is wrong first; empty: nothing
    std::string Password() const; // empty: none is wanted
    bool Differs() const;         // from the server's settings
};

struct AdminListPage {
    enum Panel : int { Admins = 0, Others = 1, Demote = 2, Promote = 3 };
    int currentPanel = Admins;
    Ref<SceneObject> adminListPanel, demoteConfirmPanel, promoteConfirmPanel;
    Ref<UiRect> contentRect, addAdminButton; // the button lies below the last administrator
    Ref<Label> demoteConfirmInfo, promoteConfirmInfo;
    Rows<PlayersListRowInfo> rows;
    KnownPlayer playerSelected;

    void SetPanel(int panel);
};

struct KickBanPage {
    enum Panel : int { Players = 0, Confirmation = 1 };
    int currentPanel = Players;
    Ref<SceneObject> playersPanel, confirmPanel;
    Ref<UiRect> contentRect;
    Ref<Label> confirmInfo;
    Ref<TextInput> reasonInput;
    Rows<PlayersListRowInfo> rows;
    KnownPlayer playerSelected;

    void SetPanel(int panel);
};

struct BannedListPage {
    enum Panel : int { Banned = 0, Confirmation = 1 };
    int currentPanel = Banned;
    Ref<SceneObject> bannedListPanel, confirmPanel;
    Ref<UiRect> contentRect;
    Ref<Label> confirmInfo;
    Rows<PlayersListRowInfo> rows;
    int playerSelected = 0; // a ban's number

    void SetPanel(int panel);
};

struct TimeWeatherPage {
    Ref<Slider> hourSlider, minuteSlider, timeSpeedSlider;
    Ref<Label> hourSliderText, minuteSliderText, timeSpeedSliderText;
};

struct SpawnVehiclePage {
    std::vector<std::pair<int, VehicleType>> models;
    std::function<SpritePtr(VehicleType)> symbolOf; // until there is a picture
    Sprite previewPart;                             // a vehicle fills only the middle of its picture
    bool created = false;
    Ref<UiRect> contentRect;
    Template item;
    std::vector<Ref<ASpawnVehicleItem>> vehicleList;
};

struct VehicleColorPage {
    Ref<UiRect> contentRect;
    Template item;
    std::vector<Ref<AVehicleColorItem>> colorList;
};

struct DeleteVehiclePage {
    enum Panel : int { Empty = 0, Confirmation = 1 };
    int currentPanel = Empty;
    Ref<SceneObject> emptyPanel, confirmPanel;

    void SetPanel(int panel);
};

struct TeleportPage {
    Ref<UiRect> contentRect;
    Rows<PlayersListRowInfo> rows;
};

struct MovieCameraPage {
    Ref<UiRect> contentRect;
    Template poseRow;
    Ref<SingleButton> toggleMovieCameraButton;
    Ref<Toggle> hideNicknames, moveXAxisToggle, moveYAxisToggle, lookXAxisToggle, lookYAxisToggle, instantMoveToggle,
        instantLookToggle, swipeToSpinToggle, lookAtTargetToggle, moveWithTargetToggle, rotateWithTargetToggle;
    Ref<Slider> moveSpeedSlider, lookSpeedSlider, moveStartSmoothSlider, moveStopSmoothSlider, lookStartSmoothSlider,
        lookStopSmoothSlider;
    Ref<Label> moveSpeedText, lookSpeedText, moveStartSmoothText, moveStopSmoothText, lookStartSmoothText,
        lookStopSmoothText;
    Ref<Label> currentTargetText;
    Ref<Dropdown> customActionDropdown;
    std::vector<Ref<MovieCameraPoseRow>> poseRows; // those in use come first, in the order of the poses
};

}
