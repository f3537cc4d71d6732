#pragma once

#include "content/tour/tour.h"

namespace content {

/// A stranger's first minutes: a weapon in hand, a car, the sea, and back to life.
void PlayStory(Tour &tour);

/// The same street through the day.
void WatchTheDay(Tour &tour);

}
