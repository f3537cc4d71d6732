/*
 * Plain records for three kinds of achievement: each joins an id and a team with the goal to
 * reach, what to show for it, and whether it is complete.
 */
#pragma once

#include "core/game.h"

namespace game {

struct HeistAchievements {
    std::string id;
    int team = 0, heistId = 0, stars = 1;
    SpritePtr thumbnailSprite;
    std::string title, description;
    bool complete = false;
};

struct ScoreAchievements {
    std::string id;
    int team = 0, score = 0;
    SpritePtr thumbnailSprite;
    std::string title, description, scoreText;
    bool complete = false;
};

struct WeaponMasterAchievement {
    std::string id;
    int team = 0, kills = 0;
    SpritePtr thumbnailSprite;
    std::string title, description;
    bool complete = false;
};

}
