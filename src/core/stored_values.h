#pragma once

#include "core/carried.h"

#include <span>
#include <string>
#include <vector>

/// What the player's device keeps. Each value stands here as a field, with what a player begins with, and with its key
/// in the list below. Saving, loading and resetting follow from that.
namespace game {

enum class BoolSetting : int {
    Music = 1,
    Sound = 2,
    Fps = 4,
    LowGraphics = 8,
    MediumGraphics = 16,
    HighGraphics = 32,
    LegacySync = 64
};
constexpr BoolSetting operator|(BoolSetting a, BoolSetting b) {
    return static_cast<BoolSetting>(static_cast<int>(a) | static_cast<int>(b));
}

struct PlayerSettings {
    int boolSettings = static_cast<int>(BoolSetting::Music | BoolSetting::Sound | BoolSetting::HighGraphics);
    int audioVolume = 100, tutorialStatus = 0;
    bool hideChat = false;
    float controlsResolutionFP = 0.9f, controlsResolutionCar = 0.9f, controlsResolutionHeli = 0.9f,
          topLeftButtonsResolution = 0.9f;
    int fpLookSensitivity = 50, shootLookSensitivity = 40, scopeLookSensitivity = 50, carLookSensitivity = 50,
        heliLookSensitivity = 50;

    /// At last what holds where a file lacks the key.
    template <class Each> void EachSetting(Each each) {
        each("boolSettings", boolSettings, 0);
        each("audioVolume", audioVolume, 100);
        each("tutorialStatus", tutorialStatus, 0);
        each("hideChat", hideChat, false);
        each("controlsResolutionFP", controlsResolutionFP, 0.9f);
        each("controlsResolutionCar", controlsResolutionCar, 0.9f);
        each("controlsResolutionHeli", controlsResolutionHeli, 0.9f);
        each("topLeftButtonsResolution", topLeftButtonsResolution, 0.9f);
        each("fpLookSensitivity", fpLookSensitivity, 60);
        each("shootLookSensitivity", shootLookSensitivity, 50);
        each("scopeLookSensitivity", scopeLookSensitivity, 50);
        each("carLookSensitivity", carLookSensitivity, 60);
        each("heliLookSensitivity", heliLookSensitivity, 60);
    }
};

struct MovieCameraSettings {
    bool movieCameraHideNicknames = false, movieCameraInstantMove = false, movieCameraInstantLook = false,
         movieCameraSwipeSpin = false;
    float movieCameraMoveSpeed = 10, movieCameraLookSpeed = 5;
    int movieCameraMoveAxes = 3, movieCameraLookAxes = 3; // a bit for each
    int movieCameraMoveStartSmooth = 50, movieCameraMoveStopSmooth = 50, movieCameraLookStartSmooth = 50,
        movieCameraLookStopSmooth = 50; // 0 (off) to 100

    template <class Each> void EachCameraSetting(Each each) {
        each("movieCameraHideNicknames", movieCameraHideNicknames);
        each("movieCameraMoveSpeed", movieCameraMoveSpeed);
        each("movieCameraLookSpeed", movieCameraLookSpeed);
        each("movieCameraInstantMove", movieCameraInstantMove);
        each("movieCameraInstantLook", movieCameraInstantLook);
        each("movieCameraSwipeSpin", movieCameraSwipeSpin);
        each("movieCameraMoveAxes", movieCameraMoveAxes);
        each("movieCameraLookAxes", movieCameraLookAxes);
        each("movieCameraMoveStartSmooth", movieCameraMoveStartSmooth);
        each("movieCameraMoveStopSmooth", movieCameraMoveStopSmooth);
        each("movieCameraLookStartSmooth", movieCameraLookStartSmooth);
        each("movieCameraLookStopSmooth", movieCameraLookStopSmooth);
    }
};

struct PlayerProgress {
    static constexpr int Slots = 3; // characters of each team
    using SlotNumbers = std::array<int, Slots>;
    using SlotWeapons = std::array<WeaponNumbers, Slots>;
    using Look = std::vector<int>;
    using Looks = std::array<Look, Slots>;

    int sgProgress = 0, sgProgressChanges = 0; // saves on the web service; what has changed since the last
    SlotNumbers sgRobberMoney{3000, 3000, 3000}, sgCopMoney{1000, 1000, 1000};
    SlotWeapons sgRobberWeapons = InEachSlot(FirstWeapons(Team::Robbers, false)),
                sgCopWeapons = InEachSlot(FirstWeapons(Team::Cops, false)); // ammunition
    SlotNumbers sgRobberSpecialWeapons = NoItems, sgCopSpecialWeapons = NoItems;
    SlotNumbers robberJobsStatus{}, copJobsStatus{};           // robberies done with 1, 2 and 3 stars, as bits
    std::vector<int> sgScoreAchievements, mpScoreAchievements; // one for each that the scene knows
    WeaponNumbers robberWeaponMaster = Unused(FirstWeapons(Team::Robbers, true)),
                  copWeaponMaster = Unused(FirstWeapons(Team::Cops, true)); // kills online
    Looks robbersCharacters, copsCharacters;
    int currentRobberCharacter = 0, currentCopCharacter = 0, currentMpRobberCharacter = 0, currentMpCopCharacter = 0;

    /// What is saved at a time.
    enum Section : int { Everything = -1, Money = 1, Weapons, Robberies, Scores, WeaponMaster, Characters };
    static constexpr int BothTeams = -1;

    /// Section, team, key in the settings, name on the web service (none: it is not sent there), value. A span's
    /// numbers lie together, others each under a key of its own. What belongs to no section is stored by itself, too,
    /// when it changes.
    template <class Each> void EachValue(Each each) {
        using Numbers = std::span<int>;
        constexpr int Robbers = Number(Team::Robbers), Cops = Number(Team::Cops);
        each(Everything, BothTeams, "sgProgress", "", sgProgress);
        each(Everything, BothTeams, "sgProgressChanges", "", sgProgressChanges);
        each(Money, BothTeams, "r_money", "robber_money", Numbers(sgRobberMoney));
        each(Money, BothTeams, "c_money", "cop_money", Numbers(sgCopMoney));
        each(Weapons, Robbers, "r_weapon", "robber_weapons", sgRobberWeapons);
        each(Weapons, Cops, "c_weapon", "cop_weapons", sgCopWeapons);
        each(Weapons, Robbers, "r_special_weaps", "robber_s_weapons", Numbers(sgRobberSpecialWeapons));
        each(Weapons, Cops, "c_special_weaps", "cop_s_weapons", Numbers(sgCopSpecialWeapons));
        each(Robberies, Robbers, "r_jobs_status_", "r_jobs_status_", robberJobsStatus);
        each(Robberies, Cops, "c_jobs_status_", "c_jobs_status_", copJobsStatus);
        each(Scores, BothTeams, "sg_score_achievements", "score_achievements", Numbers(sgScoreAchievements));
        each(Scores, BothTeams, "mp_score_achievements", "", Numbers(mpScoreAchievements));
        each(WeaponMaster, Robbers, "r_weapon_master", "", Numbers(robberWeaponMaster));
        each(WeaponMaster, Cops, "c_weapon_master", "", Numbers(copWeaponMaster));
        each(Characters, BothTeams, "robbersCharacter", "robbersCharacter", robbersCharacters);
        each(Characters, BothTeams, "copsCharacter", "copsCharacter", copsCharacters);
        each(Everything, Robbers, "currentRobberCharacter", "", currentRobberCharacter);
        each(Everything, Cops, "currentCopCharacter", "", currentCopCharacter);
        each(Everything, Robbers, "currentMpRobberCharacter", "", currentMpRobberCharacter);
        each(Everything, Cops, "currentMpCopCharacter", "", currentMpCopCharacter);
    }

private:
    static constexpr SlotNumbers NoItems{ItemCounts::None, ItemCounts::None, ItemCounts::None};
    static SlotWeapons InEachSlot(const WeaponNumbers &rounds) { return {rounds, rounds, rounds}; }
    static WeaponNumbers Unused(WeaponNumbers rounds);
};

}
