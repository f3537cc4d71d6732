#pragma once

#include "content/tour/tour.h"

namespace content {

/// Both teams seen from outside, a fall, and the teammate who goes on.
void PlayWithCrew(Tour &tour);

/// A passer-by is handcuffed by a cop, a cop is shot by a robber, and somebody stands in a car's way.
void MeetPeople(Tour &tour);

}
