/*
 * Plays through the editor of the on-screen controls: the layout on foot is touched, sized,
 * dragged and reset, while those for car and helicopter are only opened and shown. The station
 * hands this walk to the tour. Each tap relies on the screen that the step before it left open, so
 * the order matters.
 */
#include "content/tour/tour.h"

#include "content/tour/road.h"

namespace content {

using namespace engine;
using namespace game;

namespace {

/// The player moves the jump button, makes it larger, and plays with it.
void MoveControls(Tour &tour) {
    GoHome(tour);
    ToSettings(tour, "Controls");
    tour.Picture("own-controls", "three ways into the editor");
    tour.Tap("Customize on foot");
    tour.Wait(1);
    tour.Picture("editor-begins", "how it works");
    tour.Tap("Begin");
    tour.Wait(0.2f);
    // The 1 ties this press to its release; a touch without a drag picks Jump for the Size panel.
    tour.Press("Jump", 1);
    tour.Wait(0.1f);
    tour.Release(1);
    tour.Wait(0.2f);
    tour.Tap("Size");
    tour.Wait(0.2f);
    tour.Picture("control-options", "size and grid of one control");
    tour.Tap("Done");
    tour.Drag("Jump", {-180, -120}, 0.5f);
    tour.Wait(0.2f);
    tour.Picture("control-moved", "the jump button lies where it was dragged");
    tour.Tap("Options");
    tour.Wait(0.6f);
    tour.Picture("all-controls", "options of all controls");
    // Comes before Exit, which keeps the layout, so that the button does not stay 180 and 120 away
    // from its place in later stations.
    tour.Tap("Reset all");
    tour.Wait(0.2f);
    tour.Tap("Exit");
    tour.Wait(0.6f);
    tour.Picture("editor-ends", "everything is saved");
    tour.Tap("To the menu");
    for (const std::string which : {"car", "helicopter"}) {
        tour.Tap("Customize " + which);
        tour.Wait(1);
        tour.Tap("Begin");
        tour.Wait(0.2f);
        tour.Picture("controls-" + which, "the " + which + " has a layout of its own");
        tour.Tap("Exit");
        tour.Wait(0.6f);
        tour.Tap("To the menu");
        tour.Wait(0.1f);
    }
    tour.Tap("Close");
    tour.Wait(0.6f);
}

const Tour::Station editor{2, "controls editor", MoveControls};

}

}
