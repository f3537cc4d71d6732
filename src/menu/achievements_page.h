/*
 * Declares a menu page that lists achievements side by side for two teams, using three kinds of
 * box. UpdateAchievementsMenu is the public entry; the private Add methods each take a team number
 * and a Count. The heist and score boxes lie in lists that can grow and carry a used flag, while
 * the weapon master boxes are a fixed pair without one.
 */
#pragma once

#include "core/achievements.h"

#include <array>

namespace game {

class StarHeistAchievementMenuBox : public Component {
public:
    bool used = false;
    Ref<UiRect> achievementBoxRect;
    Ref<Image> thumbnail;
    Ref<Label> title, description;
    Ref<Image> starsClear, starsFull; // a third for each star
};

class ScoreAchievementMenuBox : public Component {
public:
    bool used = false;
    Ref<UiRect> achievementBoxRect;
    Ref<Image> thumbnail;
    Ref<Label> title, description, score;
};

class WeaponMasterAchievementMenuBox : public Component {
public:
    Ref<UiRect> achievementBoxRect;
    Ref<Image> thumbnail;
    Ref<Label> title, description;
    Ref<Label> starsAndWeapons, killsCount; // a line for each weapon
};

/// What both teams have achieved, side by side.
class AchievementsPage : public Component {
public:
    // Set with the scene
    std::array<Ref<UiRect>, 2> achievementsParents; // as high as their boxes
    std::array<Ref<Label>, 2> achievementsTitles;
    Template jobAchievementTemplate, weaponMasterAchievementTemplate, scoreAchievementTemplate;

    // Kept, and used again
    std::vector<Ref<StarHeistAchievementMenuBox>> heistAchievementBoxes;
    std::array<Ref<WeaponMasterAchievementMenuBox>, 2> weaponMasterBoxes;
    std::vector<Ref<ScoreAchievementMenuBox>> scoreAchievementBoxes;

    void UpdateAchievementsMenu();

private:
    // Passed by reference to the Add methods and Place, so one running height and one tally can
    // build up over several calls.
    struct Count {
        float height = 0;
        int reached = 0, goals = 0;
    };
    void AddHeists(int team, Count &count);
    void AddScores(int team, bool online, Count &count);
    void AddWeaponMaster(int team, Count &count);
    template <class Box> Box &TakeBox(std::vector<Ref<Box>> &boxes, const Template &made, int team);
    void Place(Component &box, int team, Count &count);
};

}
