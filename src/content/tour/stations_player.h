/*
 * Declares six tour steps for a player on foot.
 */
#pragma once

#include "content/tour/tour.h"

namespace content {

void MoveOnFoot(Tour &tour);
void LookFromOutside(Tour &tour);
void UseDoors(Tour &tour);
void Fall(Tour &tour);
void LoseControl(Tour &tour);
void HoldOtherScreens(Tour &tour);

}
