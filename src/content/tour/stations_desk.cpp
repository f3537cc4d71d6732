#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "engine/input.h"

namespace content {

namespace {

/// Last of all: from the first key on, buttons show theirs.
void PlayByKeys(Tour &tour) {
    BeginAnew(tour);
    engine::Input::KeyDown("W");
    tour.Wait(1);
    tour.Picture("keys", "he walks by key, and the buttons show theirs");
    engine::Input::KeyUp("W");
}

const Tour::Station desk{2000, "desk", PlayByKeys};

}

}
