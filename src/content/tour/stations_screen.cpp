/*
 * Follows one player through the screens around wounds, shopping, death, a change of team and the
 * way back to the menu. It runs as a single chain in a new game: the wound gives the med kit
 * something to heal, and the later steps each need him alive again. Lives is the condition for
 * both returns to the city.
 */
#include "content/tour/road.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/the_player.h"

namespace content {

using namespace engine;
using namespace game;

namespace {

bool Lives() { return InCity() && player::Lives(); }

// Goes straight to his health, so wounds and death need no opponent.
void Hurt(float damage) { GameManager::Instance->playerCharacterInfo->health->TakeDamage(damage, Zero, nullptr, true); }

}

/// Weapons menu and shop, wounds, death and the next life, the other team, and back to the menu.
static void ReadTheScreen(Tour &tour) {
    BeginAnew(tour);

    Hurt(45);
    tour.Wait(0.3f);
    tour.Picture("hurt", "blood before the eyes, less health");
    tour.Tap("Weapons");
    tour.Tap("Shop");
    tour.Wait(0.3f);
    tour.Tap("MedKit");
    tour.Wait(0.3f);
    tour.Picture("shop", "the weapon shop, where he buys a med kit");
    tour.Tap("Close shop");
    // Pressed and not tapped, because the kit works only while it is held: 2.5 and 3 seconds pass
    // before the release.
    tour.Press("Med kit", 1, {0.3f, 0.3f});
    tour.Wait(2.5f);
    tour.Picture("weapons-menu", "what he carries; the med kit wants to be held");
    tour.Wait(3);
    tour.Release(1);
    // A wound of 45 taken in full from 100 leaves 55, so above 90 can only come from healing.
    Expect(GameManager::Instance->playerCharacterInfo->health->GetHealth() > 90, "the med kit does not heal");
    tour.Picture("healed", "back to full health");
    Hurt(500);
    tour.Wait(4);
    tour.Picture("died", "the death screen counts down");
    tour.WaitUntil("the next life", 60, Lives);
    tour.Wait(0.5f);
    tour.Picture("next-life", "at the next spawn point");

    tour.Tap("Small map");
    tour.Tap("Change team");
    tour.Wait(0.3f);
    tour.Picture("change-team", "the other team asks for a yes");
    tour.Tap("Confirm");
    // Right after the yes he may still be alive on the old side, and the wait below would end at
    // once.
    tour.Wait(1);
    tour.WaitUntil("the life of a cop", 60, Lives);
    tour.Wait(0.5f);
    tour.Picture("now-a-cop", "on the other side");

    tour.Tap("Small map");
    tour.Tap("Leave game");
    tour.Wait(0.3f);
    tour.Tap("Confirm");
    tour.WaitUntil("the main menu", 30, InMenu);
    tour.Picture("left", "back in the main menu");
}

const Tour::Station screenStation{80, "screen", ReadTheScreen};

}
