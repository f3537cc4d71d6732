#include "content/tour/defences.h"
#include "content/tour/road.h"

#include "core/game_manager.h"
#include "heists/business_defence.h"
#include "player/character_health.h"
#include "player/character_info.h"

#include <stdexcept>

namespace content {

using namespace game;

namespace {

constexpr int Bank = 5, Watches = 6, Businesses = 8;

/// From the map to the win screen.
void DefendBank(Tour &tour) {
    BeginAnew(tour, "Cops");
    DefencePlay(tour, Bank, [&](const std::string &name, const std::string &seen) {
        tour.Picture("defence-" + name, seen);
    }).Defend();
}

void DefendAll(Tour &tour) {
    for (int business = 0; business < Businesses; ++business) {
        BeginAnew(tour, "Cops");
        DefencePlay(tour, business, [&](const std::string &name, const std::string &seen) {
            if (name == "fight" || name == "won") tour.Picture("defence-" + std::to_string(business) + name, seen);
        }).Defend();
    }
}

/// Too late, killed, and gone: after each the business can be defended anew.
void Lose(Tour &tour) {
    BeginAnew(tour, "Cops");
    DefencePlay play(tour, Watches);
    const auto lost = [&](const char *name, const char *seen) {
        tour.WaitUntil("the end", 80, [&] { return !play.mission.heistRunning; });
        tour.Wait(0.5f);
        tour.Picture(name, seen);
        tour.Wait(8);
        if (play.mission.heistStep != 0 || !play.mission.heistAvailable)
            throw std::runtime_error("it can't be defended again");
    };
    play.TakeCall();
    lost("defence-late", "a minute was not enough");
    play.TakeCall();
    play.GoThere();
    const Vec3 away = play.mission.places.playerSpawn.position + Vec3(0, 0, 200);
    GameManager::Instance->TeleportPlayer(away, false);
    lost("defence-left", "too far away: the robbers escape");
    play.TakeCall();
    play.GoThere();
    play.cop.LetGo();
    GameManager::Instance->playerCharacterInfo->health->TakeDamage(1000, Zero, nullptr, true);
    lost("defence-killed", "killed: the robbers escape");
}

const Tour::Station bankStation{620, "defence-bank", DefendBank};
const Tour::Station allStation{621, "defend-all", DefendAll};
const Tour::Station lostStation{622, "defence-lost", Lose};

}

}
