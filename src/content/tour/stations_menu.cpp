#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "engine/text.h"

namespace content {

namespace {

/// Every page that the home page leads to.
void LookAround(Tour &tour) {
    for (const char *tab : {"Sound", "Graphics", "Controls"}) {
        ToSettings(tour, tab);
        if (tab == std::string("Controls")) tour.Tap("Reset");
        tour.Picture(fmt::format("settings-{}", engine::ToLower(tab)), "settings");
        tour.Tap("Close");
        tour.Wait(0.6f);
    }
    tour.Tap("Achievements");
    tour.Wait(0.6f);
    tour.Picture("achievements", "what both teams have achieved");
    tour.Drag("Scrolls", {0, 1500}, 0.5f);
    tour.Wait(0.5f);
    tour.Picture("weapon-master", "fights won with each weapon");
    tour.Tap("Close");
    tour.Wait(0.6f);
}

const Tour::Station menuPages{1, "menu pages", LookAround};

}

}
