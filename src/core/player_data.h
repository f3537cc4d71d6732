/*
 * Keeps what the player owns, has earned and has set, together with the identity under which the
 * web service knows them. Two accounts live side by side, the device's own and that of the
 * platform's game services, and the account getters choose between them at each call. Work that
 * waits for the network runs in routines whose handles are members here, so that a second request
 * can see that the first is still running. Other code reaches all of this through the shared
 * Instance.
 */
#pragma once

#include "core/achievements.h"
#include "core/stored_values.h"
#include "engine/web.h"
#include "multiplayer/mp_player_stats.h"

#include <array>

namespace game {

class FP_WeaponList;
class KeyValueAnswer;

/// Where a player has moved one on-screen control to.
struct ControlCustomLayout {
    bool useDefault = true;
    Vec2 position{0, 0};
    Vec2 size{0, 0};    // or the scale in the first
    Vec2 anchors{0, 0}; // horizontal, lowest and highest
};

/// The player's progress and settings, on the device and, for the account, on the web service.
/// Teams and character slots may be given as -1: the player's current ones.
class PlayerData : public Component, public PlayerSettings, public MovieCameraSettings, public PlayerProgress {
public:
    // May be empty, which is why Setting() at the end tests it before use.
    static inline Ref<PlayerData> Instance;
    static inline Vec2 defRefRes_FP{0, 0}, defRefRes_Car{0, 0}, defRefRes_Heli{0, 0}, defRefRes_Other{0, 0};

    const int dataVersion = 15;
    // AskToAuthenticate wraps an authCallback that still waits into the new one, so one answer
    // serves both requests. The other two hold a single receiver: storing a new one drops the one
    // before.
    std::function<void(bool)> authCallback, GSSignInComplete, GSSignOutComplete; // called once, then cleared
    Ref<FP_WeaponList> playerWeapons;
    bool VersionUpdate_ResetAllControls = false;
    // While this runs no second save is started; only the wish to sign out is passed on to it.
    RoutineHandle webSaveRoutine;

    // Account
    static inline std::string nameForNewAccount; // asked for at the start of the program
    // The first is turned on when a login answer yields an id, and the sign-in and sign-out
    // routines wait for it. The second needs a stored account number besides the missing key:
    // without a number there was no account to lose.
    bool multiplayerLoggedIn = false, accountLost = false; // its key went with a damaged file
    RoutineHandle loginRoutine, loginRetryRoutine;
    // In seconds of Time::Now(). A login that still runs more than ten seconds after this may be
    // replaced by a new one.
    float loginStartTime = 0;
    // The first belongs to the device account, the second to the game services account, and 0
    // means none is known. GetMultiplayerId() picks the right one.
    int multiplayerId = 0, gsMultiplayerId = 0;
    // An empty multiplayerUid makes Login ask for a device account, and an empty gsPlayerId makes
    // GSAuthenticated try to restore it. There is one name for both accounts, replaced when the
    // account in use changes.
    std::string multiplayerUid, gsPlayerId, multiplayerName;
    // A forced logout puts a new object here, so a pointer copied earlier goes on showing the
    // account that was left.
    std::shared_ptr<MPPlayerStats> multiplayerStats;
    std::vector<int> sentWeaponsData; // ammunition last reported to the game server; empty: none
    // The count is of sign-ins to the game services since the last pause; the cooldown is the time
    // at which the pause began, or 0 when there is none.
    float loginCooldown = 0, loginsCount = 0;

    // Set with the scene
    std::vector<HeistAchievements> heistAchievementsInfo;
    // Matched by position with the stored scores: entry 3 here describes score 3 there, so both
    // must keep the same order.
    std::vector<ScoreAchievements> sgScoreAchievementsInfo, mpScoreAchievementsInfo;
    std::vector<WeaponMasterAchievement> weaponMasterAchievementsInfo;

    Looks defaultRobbersCharacters, defaultCopsCharacters;

    // Saving
    void ResetPlayerProgress(); // in memory only
    void SaveProgress(int section, int team);
    void SaveSettings();
    void SaveCharacters();
    void SaveMultiplayerName();
    template <class List> static std::string JoinNumbers(const List &numbers, const std::string &fallback) {
        return JoinRange(numbers.data(), static_cast<int>(numbers.size()), fallback);
    }
    static std::vector<int> ParseNumbers(const std::string &text, const std::vector<int> &reference, int fill = 0);

    // Money, weapons, kills, robberies
    int GetPlayerMoney(int slot = CurrentSlot);
    void GivePlayerMoney(int amount, int team = CurrentTeam, int slot = CurrentSlot);
    void SetPlayerMoney(int amount, int slot = CurrentSlot);
    int GetWeaponAmmo(int weapon, int team = CurrentTeam, int slot = CurrentSlot);
    void AdjustWeaponAmmo(int weapon, int delta, int team = CurrentTeam, int slot = CurrentSlot);
    void UpdateWeaponsData(int team = CurrentTeam);
    void SendChangedWeapons();
    int GetSpecialWeapsData(int team = CurrentTeam, int slot = CurrentSlot);
    int GetSpecialWeaponAmmo(int position, int team = CurrentTeam, int slot = CurrentSlot);
    void SetSpecialWeaponAmmo(int position, int count, int team = CurrentTeam, int slot = CurrentSlot);
    void GiveSpecialWeaponAmmo(int position, int count, int team = CurrentTeam, int slot = CurrentSlot);
    void GivePlayerKills(int count);
    void GiveWeaponKill(int weapon);
    int GetWeaponKills(int team, int weapon);
    bool IsLevelReached(int level, int team = CurrentTeam);
    int GetHeistStatus(int team, int heist);
    void SetHeistComplete(int team, int heist, int stars);

    // Achievements
    int GetAchievementScore(int kind, int index);
    void SetAchievementScore(int kind, int index, int value);
    void GiveAchievementScore(int kind, int index, int amount);
    // Here kind has another meaning: 1 is robberies, 2 the scores of both games, 3 weapon kills
    // and -1 all of them.
    void GSReportAchievementsProgress(int kind);
    // Here -1 asks about both teams together, not about the player's current one.
    bool AchievementsCompleted(int team);
    void GSClearAchievementsStatus();
    void ReportAchievement(const std::string &id, double percent);
    void CopyStatsFromServer();

    // Account
    bool MultiplayerLoggedIn() const { return multiplayerLoggedIn; }
    // Not const, because it asks GSAuthenticated, which may restore the sign-in and so change
    // gsPlayerId, the name and the running routines.
    int GetMultiplayerId();
    std::string GetMultiplayerUId();
    const std::string &GetMultiplayerName() const { return multiplayerName; }
    void SetMultiplayerId(int id);
    void SetMultiplayerName(const std::string &name);
    void ForceMultiplayerLogout();
    void LoginToMultiplayer();
    bool GSAvailable();
    bool GSAuthenticated();
    std::string GSAccountName();
    void GSSignIn();
    void GSSignOut();
    // Counts one change and sends the progress once ten have gathered; force makes it due at once.
    // Nothing is sent without a gsPlayerId. With signout, the sign-out follows the save, or
    // happens right away if no save is due.
    void WebSaveSingleplayerChanges(bool force, bool signout);
    void DeletePlayerAccount();

    // Settings
    bool GetBoolSetting(BoolSetting setting) const {
        return (boolSettings & static_cast<int>(setting)) == static_cast<int>(setting);
    }
    void ToggleBoolSetting(BoolSetting setting);
    int GetAudioVolume() const { return audioVolume; }
    void SetAudioVolume(int value);
    int GetTutorialStatus() const { return tutorialStatus; }
    void SetTutorialStatus(int value);
    bool GetHideChat() const { return hideChat; }
    void SetHideChat(bool value);
    float GetControlsResolution(int view) const;
    void SetControlsResolution(int view, float value);
    void ResetControlsResolution(bool save);
    int GetFPLookSensitivity() const { return fpLookSensitivity; }
    int GetShootLookSensitivity() const { return shootLookSensitivity; }
    int GetScopeLookSensitivity() const { return scopeLookSensitivity; }
    int GetCarLookSensitivity() const { return carLookSensitivity; }
    int GetHeliLookSensitivity() const { return heliLookSensitivity; }
    void SetFPLookSensitivity(int value, bool reset);
    void SetShootLookSensitivity(int value, bool reset);
    void SetScopeLookSensitivity(int value, bool reset);
    void SetCarLookSensitivity(int value, bool reset);
    void SetHeliLookSensitivity(int value, bool reset);
    void ResetLookSensitivity(bool save);
    static void CalculateControlsRefResolution();
    void SaveControlCustomData(int control, const ControlCustomLayout &layout);
    ControlCustomLayout GetControlCustomData(int control);
    void DeleteControlCustomData(int control);

    // Movie camera: each setter stores its key
    void SetMovieCameraHideNicknames(bool on);
    void SetMovieCameraMoveSpeed(float value);
    void SetMovieCameraLookSpeed(float value);
    void SetMovieCameraInstantMove(bool on);
    void SetMovieCameraInstantLook(bool on);
    void SetMovieCameraSwipeSpin(bool on);
    void SetMovieCameraMoveStartSmooth(int value);
    void SetMovieCameraMoveStopSmooth(int value);
    void SetMovieCameraLookStartSmooth(int value);
    void SetMovieCameraLookStopSmooth(int value);
    void SetMovieCameraMoveAxes(int axis, bool on);
    void SetMovieCameraLookAxes(int axis, bool on);
    bool GetMovieCameraHideNicknames() const { return movieCameraHideNicknames; }
    float GetMovieCameraMoveSpeed() const { return movieCameraMoveSpeed; }
    float GetMovieCameraLookSpeed() const { return movieCameraLookSpeed; }
    bool GetMovieCameraInstantMove() const { return movieCameraInstantMove; }
    bool GetMovieCameraInstantLook() const { return movieCameraInstantLook; }
    bool GetMovieCameraSwipeSpin() const { return movieCameraSwipeSpin; }
    bool GetMovieCameraMoveAxes(int axis) const;
    bool GetMovieCameraLookAxes(int axis) const;
    // The setters take an int, while these four answer yes or no: 0 and below is off, and 3 reads
    // as on.
    bool GetMovieCameraMoveStartSmooth() const { return movieCameraMoveStartSmooth > 0; }
    bool GetMovieCameraMoveStopSmooth() const { return movieCameraMoveStopSmooth > 0; }
    bool GetMovieCameraLookStartSmooth() const { return movieCameraLookStartSmooth > 0; }
    bool GetMovieCameraLookStopSmooth() const { return movieCameraLookStopSmooth > 0; }
    float GetMovieCameraMoveStartSmoothSpeed() const;
    float GetMovieCameraMoveStopSmoothSpeed() const;
    float GetMovieCameraLookStartSmoothSpeed() const;
    float GetMovieCameraLookStopSmoothSpeed() const;
    void ResetMovieCameraSettings();

    // Characters
    void SetCustomCharacterData(int team, int slot, const Look &data);
    const Look &GetCustomCharacterData(int team, int slot);
    int GetCustomCharacterDataCount(int team, int slot);
    std::string GetCustomCharacterDataString(int team, int slot);
    int CustomCharactersCount(int team);
    void SetCurrentCharacter(int team, int slot);
    int GetCurrentCharacter(int team);
    void SetCurrentMpCharacter(int team, int slot);
    int GetCurrentMpCharacter(int team);

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    static std::string JoinRange(const int *numbers, int count, const std::string &fallback);

    // Stored data
    void MigrateStoredData();
    void LoadSettings();
    void LoadProgress();
    void LoadAccountIds();
    void SaveMovieCameraSettings();
    // T is deduced from both arguments, so the value needs the setting's exact type: for a float
    // setting 1.0f compiles and 1 does not.
    template <class T> void SetCamera(T &setting, T value) {
        setting = value;
        SaveMovieCameraSettings();
    }
    void LoadMovieCameraSettings();
    void AddProgress(Fields &form);
    void TakeProgress(const KeyValueAnswer &answer); // to a login
    void TakeValidName(const std::string &name);     // or a made-up one, which is saved

    // The values of a team's slot, or none
    int PlayersTeam(int team) const;
    int SlotOf(int team, int slot) const;
    int *MoneyOf(int team, int slot);
    int *AmmoOf(int weapon, int team, int slot);
    int *SpecialWeaponsOf(int team, int slot);

    // Account
    Routine Login();
    Routine RetryLogin();
    Routine RequestDeviceAccount();
    Routine SaveToWeb(bool signout);
    Routine LoginWithGameServices();
    Routine FinishSignOut();
    Routine LoadCompletedAchievements();
    void OnCompletedAchievements(const std::vector<std::string> &completed, const std::string &error);
    void RestoreFromWebSave(const std::string &answer);
    void RestoreSignInState();
    void AskToAuthenticate(std::function<void(bool)> answer);
    void OnAuthenticationChanged(bool authenticated, const std::string &error);
    void OnSignedIn(bool success);
    void SignOutNow();
    bool WeaponMasterReached(int team) const;

    // Login looks at deviceAccountRoutine before it starts another, so that a request still on its
    // way is not made twice.
    RoutineHandle signOutRoutine, achievementsRoutine, deviceAccountRoutine, gsLoginRoutine;
    // Set from SaveToWeb's argument, or turned on by a sign-out wanted during the save; it goes
    // back to false when the save ends.
    bool signOutAfterSave = false;
};

// Without a PlayerData the answer is false, even for a setting that is on by default.
inline bool Setting(BoolSetting setting) {
    return PlayerData::Instance && PlayerData::Instance->GetBoolSetting(setting);
}

}
