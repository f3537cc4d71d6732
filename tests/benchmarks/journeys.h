#pragma once

#include "content/tour/errand.h"

/// Long ways through the city by the real controls, for whole games. Each throws when it can't be done.

content::Tour &Fingers();

void Flee(content::Errand &robber); // until the police have lost him; he runs rather than fight

/// In whatever car he sees. Where it is stuck he leaves it and walks on. Gives up when the program has run for `until`
/// seconds.
void DriveTo(content::Errand &walker, engine::Vec3 goal, float until,
    const std::function<void()> &boarded = {}); // before he drives off
