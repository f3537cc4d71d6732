/*
 * Dresses a robber and then a cop in the character menu, with pictures of the slots, outfits,
 * colours and faces. Taps that change the model go through Choose, which waits until the game
 * takes input again; plain taps are followed by fixed pauses for the camera and the pages. Both
 * visits end with "Cancel".
 */
#include "content/tour/road.h"

#include "appearance/character_customization_menu.h"
#include "core/player_data.h"
#include "engine/input.h"

/// The player dresses his own robbers and cops.
namespace content {

using namespace game;

namespace {

// Enabled input is taken as the sign that dressing is over.
bool Dressed() { return Input::IsEnabled(); }

// Relies on the tap having switched input off; otherwise the wait would end at once, with the old
// clothes still on.
void Choose(Tour &tour, const char *control) {
    tour.Tap(control);
    tour.WaitUntil(std::string("he is dressed after \"") + control + '"', 3, Dressed);
}

void DressPeople(Tour &tour) {
    // Nothing here leads to the main menu, so it must already be open when the station begins.
    tour.Tap("Characters");
    tour.Wait(0.7f);
    tour.Picture("sides", "whom does the player dress?");
    tour.Tap("Dress robbers");
    tour.Wait(0.7f);
    tour.Picture("slots", "the first of his robbers has come forward");
    // Two steps from the first slot lead to the third, which the following pictures show.
    tour.Tap("Next character");
    tour.Tap("Next character");
    Choose(tour, "Select");
    tour.Wait(1.5f);
    tour.Picture("parts", "what can be changed about the third");
    tour.Tap("Outfit");
    tour.Wait(0.3f);
    tour.Picture("outfit", "his outfit");
    Choose(tour, "Next");
    tour.Wait(0.3f);
    tour.Picture("another-outfit", "he wears another one");
    tour.Tap("Color");
    tour.Wait(0.3f);
    tour.Picture("colors", "its colours");
    tour.Tap("Done");
    tour.Tap("Zoom in");
    tour.Wait(1.5f);
    tour.Picture("near", "from near");
    tour.Hold("Height", 0.2f, {-0.9f, 0});
    tour.Drag("Turn him", {-160, 0}, 0.4f);
    tour.Wait(1.5f);
    tour.Picture("face", "his face, half from the side");
    tour.Tap("Cancel");
    tour.Wait(1);
    tour.Tap("Dress cops");
    tour.Wait(0.7f);
    Choose(tour, "Select");
    tour.Wait(1.5f);
    tour.Picture("cop", "a cop, seen from the other side");
    tour.Tap("Zoom in");
    tour.Hold("Height", 0.2f, {-0.9f, 0});
    tour.Wait(1.5f);
    tour.Picture("cops-face", "a cop's face");
    tour.Tap("Cancel");
    tour.Wait(1);
    tour.Tap("Back");
    tour.Wait(1);
}

const Tour::Station station{5, "characters", DressPeople};

}

}
