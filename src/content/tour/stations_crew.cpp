#include "content/tour/stations_crew.h"

#include "characters/single_player_characters.h"
#include "core/game_controller.h"
#include "core/game_manager.h"
#include "engine/scene.h"
#include "menu/loading_screen.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"

#include <stdexcept>

namespace content {

using namespace engine;
using namespace game;

namespace {

bool Loading() { return !GameController::Instance || GameController::Instance->loading->IsShown(); }

void Begin(Tour &tour, const char *team) {
    if (!Scenes::IsLoaded("MainMenu")) GameController::Instance->LoadMainMenu();
    tour.Wait(0.2f);
    tour.WaitUntil("the main menu", 30, [] { return Scenes::IsLoaded("MainMenu") && !Loading(); });
    tour.Wait(0.5f);
    tour.Tap(team);
    tour.WaitUntil("the city", 60, [] { return Scenes::IsLoaded("CityMainScene") && !Loading(); });
    tour.Wait(0.5f);
}

}

void PlayWithCrew(Tour &tour) {
    Begin(tour, "Cops");
    tour.Tap("Switch view");
    tour.Wait(1);
    tour.Picture("cop-outside", "a cop on the street, seen from behind him");

    Begin(tour, "Robbers");
    tour.Tap("Switch view");
    tour.Wait(1);
    tour.Picture("robber-outside", "a robber on the street, seen from behind him");

    GameManager::Instance->playerCharacterInfo->health->TakeDamage(500, {120, 30, 60}, nullptr, true);
    tour.Wait(0.5f);
    tour.Picture("fall", "he falls");
    tour.Wait(2.5f);
    tour.Picture("down", "he lies, the crew can go on");

    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    for (const Ref<Player3RDCharacter> &member : crew.playerCharacters) {
        if (member == PlayerController::Instance->current3RDCharacter || !crew.AvailableForControl(*member)) continue;
        crew.TakeControl(*member);
        tour.Wait(1);
        tour.Tap("Switch view");
        tour.Wait(1);
        tour.Picture("teammate", "the next of the crew plays on");
        return;
    }
    throw std::runtime_error("no teammate can go on");
}

}
