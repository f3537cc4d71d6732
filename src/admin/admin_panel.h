#pragma once

#include "admin/admin_pages.h"

#include <array>

namespace game {

/// What an administrator may do with the game he is in. Each order goes to the server, which decides; until it answers,
/// the order's page waits.
class AdminPanel : public Component {
public:
    static inline Ref<AdminPanel> Instance;

    // Set with the scene, by page
    std::vector<Ref<Image>> mainButtons;
    std::vector<Ref<SceneObject>> pages;
    Ref<SceneObject> view, loadingPage;
    Ref<Label> infoLabel;
    Template playerRow;

    GameSettingsPage gameSettingsPage;
    AdminListPage adminListPage;
    KickBanPage kickBanPage;
    BannedListPage bannedListPage;
    TimeWeatherPage timeWeatherPage;
    SpawnVehiclePage spawnVehiclePage;
    VehicleColorPage vehicleColorPage;
    DeleteVehiclePage deleteVehiclePage;
    TeleportPage teleportPage;
    MovieCameraPage movieCameraPage;

    // The frame
    bool IsOpen() const { return isOpen; }
    void ShowPanel();
    void HidePanel();
    void MainButtonPressed(int page);
    void OpenPage(int page);
    void ShowInfo(const std::string &text, bool blink);
    void StopPageLoading(int page, bool close); // the server has answered
    void PlayerRowSelected(int selectId);

    // Administrators, kicks and bans
    void AddAdminSelected();
    void AdminConfirmCancelPress();
    void AdminDemoteConfirmPress();
    void AdminPromoteConfirmPress();
    void KickBanCancel();
    void KickConfirm();
    void BanConfirm();
    void UnbanConfirm();
    void UnbanCancel();
    void AddBannedPlayer(int banId, const std::string &name);
    void RemoveBannedPlayer(int banId);
    void ClearBannedPlayers();
    const BannedPlayerInfo *BannedPlayer(int banId) const; // none: not on the list

    // Settings, time and places
    void GameSettingsUpdated(); // by the server
    void PasswordButtonPressed(bool on);
    void GameSettingsSave();
    void TimeWeatherSlidersUpdated();
    void TimeWeatherSave();

    // Vehicles
    void SelectedVehicleForSpawn(int modelId);
    void SelectedColorForVehicle(int colorId);
    void DeleteVehicleConfirm();
    static bool CanSpawnVehicleHere();

    // The movie camera
    static bool CanToggleMovieCamera();
    void ToggleMovieCameraButton();
    void MovieCameraSettingsUpdated();
    void MovieCameraResetSettings();
    void MovieCameraSetTargetPosition();
    void MovieCameraSavePose();
    void MovieCameraDeletePose(int id);
    void MovieCameraMovePose(int id); // one place up

private:
    void OnCreated() override;
    void OnFrame() override;

    struct Waiting {
        bool forAnswer = false;
        float since = 0, cooldown = 0; // game time; orders before the second one are dropped
    };
    std::array<Waiting, admin_page::Count> waiting;
    bool isOpen = false;
    int currentPage = 0;
    float lastListRefresh = 0;
    RoutineHandle infoBlinkRoutine, poseRoutine;
    std::vector<BannedPlayerInfo> bannedList;
    int deletingPoseIndex = -1, movingPoseIndex = 0; // of the row that glides; -1 and 0: none

    void StartPageLoading();
    bool TooEarly() const;
    void OrderSent(float cooldown);
    Routine BlinkInfoLabel();
    void PreparePage();
    void RefreshPage();

    void ListPlayers(Rows<PlayersListRowInfo> &rows, UiRect &list, const std::function<bool(int player)> &listed);
    void RefreshAdminList();
    void RefreshKickBanList();
    void RefreshBannedList();
    void RefreshTeleportList();
    void AdminRowSelected(int player);
    void KickBanRowSelected(int player);
    void BannedRowSelected(int selectId);
    void FollowChosenAdmin();
    void FollowChosenPlayer();
    void FollowChosenBan();
    bool ChosenIsGone(const KnownPlayer &chosen);

    void UpdateGameSettings();
    void UpdateTimeWeatherPage();
    void OpenTeleportPage();
    void TeleportPlayerToMarker(int player);

    void OpenSpawnVehiclePage();
    void BuildSpawnVehicleList();
    void RefreshVehiclePreviews();
    void BuildVehicleColorList();
    void UpdateDeleteVehiclePage();

    void UpdateMovieCameraPage(bool setControls);
    Routine AnimatePoseDelete(float speed);
    Routine AnimatePoseMove(float speed);
    void FinishPoseDelete();
    void FinishPoseMove();
    bool PoseGlides() const { return movingPoseIndex != 0 || deletingPoseIndex != -1; }
};

}
