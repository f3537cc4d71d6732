/*
 * Takes a robber through the dialog of his crew: he gives the second character an order, goes on
 * as that one, lets him dance, then changes sides and opens the dialog again. Buttons are found by
 * name, so two in the second column get names of their own first. Pictures record the stages, and
 * the check at the end throws unless every column then belongs to a cop.
 */
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "engine/scene.h"
#include "menu/menu_button.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/characters_dialog.h"

#include <algorithm>
#include <stdexcept>

namespace content {

using namespace engine;
using namespace game;

/// The player's characters beside each other: an order, a weapon, a pose, another one to go on as.
static void GiveOrders(Tour &tour) {
    BeginAnew(tour, "Robbers");
    tour.Wait(1);
    tour.Picture("panel", "the key for the characters stands below the weapon");
    tour.Tap("Characters");
    tour.Wait(1.2f);
    tour.Picture("dialog", "three characters; the player's own has a border and poses, the others take orders");
    // A reference, not a copy: the check at the end reads the dialog's list as it stands after the
    // change of team.
    const auto &views = CharactersDialog::Instance->characterViews;
    // The first column that is not the player's own. There has to be one, as the result is
    // dereferenced at once.
    const CharactersDialogView &second = **std::find_if(views.begin(), views.end(),
        [](const auto &view) { return view->target != PlayerController::Instance->current3RDCharacter; });
    second.uiElements.restoreHealthButton->Object().SetName("Heal the second");
    second.uiElements.controlButton->Object().SetName("Control the second");
    tour.Drag("Heal the second", {0, 350}, 0.3f);
    tour.Wait(0.5f);
    tour.Tap("Stay Here");
    tour.Wait(0.5f);
    tour.Picture("order", "the second has been told to stay: the order is marked");
    tour.Drag("Fall Back", {0, -400}, 0.3f);
    tour.Wait(0.5f);
    tour.Tap("Control the second");
    tour.Wait(1.5f);
    tour.Tap("Characters");
    tour.Wait(0.5f);
    tour.Picture("other", "he goes on as another: the columns have changed places");
    tour.Drag("Control the second", {0, 330}, 0.3f);
    tour.Wait(1);
    tour.Tap("Dance 1");
    tour.Wait(2);
    tour.Picture("dance", "he dances, seen from outside");

    tour.Tap("Own eyes");
    tour.Wait(1);
    tour.Tap("Small map");
    tour.Tap("Change team");
    tour.Tap("Confirm");
    tour.WaitUntil("the other side", 60, [] { return player::IsCop() && InCity(); });
    tour.Wait(1);
    tour.Tap("Characters");
    tour.Wait(1.2f);
    tour.Picture("other-side", "his cops in place of his robbers");
    // A column without a target fails too, and that is tested first, before the team is read
    // through the pointer.
    if (std::ranges::any_of(
            views, [](const auto &view) { return !view->target || view->target->characterInfo->team != Team::Cops; }))
        throw std::runtime_error("the dialog still shows his robbers");
}

static const Tour::Station station{455, "orders", GiveOrders};

}
