#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/game_manager.h"
#include "core/player_data.h"
#include "engine/navigation.h"
#include "player/character_info.h"
#include "player/player_position.h"
#include "weapons/weaps_manager.h"
#include "world/sky_manager.h"

#include <algorithm>

namespace content {

using namespace engine;
using namespace game;

namespace {

constexpr Vec3 BusyCorner{168, 4.2f, 262};

void StandAtCrossing(Tour &tour) {
    BeginAnew(tour);
    tour.WaitUntil("the walkable ground", 600, Navigation::IsReady);
    Appear(tour, BusyCorner, {0, 318, 0});
    SkyManager::Instance->SetTime(12, true);
    tour.Wait(20);
    for (int i = 0; i < 8; i++) {
        tour.Wait(1);
        tour.Picture(fmt::format("crossing-{}", i),
            fmt::format("{} people, {} free", ActorsManager::Instance->activePeds.size(),
                std::count_if(ActorsManager::Instance->freePeds.begin(), ActorsManager::Instance->freePeds.end(),
                    [](auto &p) { return p->characterInfo->GenerationComplete(); })));
    }
}

const Tour::Station crossingStation{92, "crossing", StandAtCrossing};

}

}
