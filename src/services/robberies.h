#pragma once

#include "services/subject.h"

#include <vector>

namespace services {

/// The robberies of the ten businesses: crews, steps, loot.
class Robberies : public Subject {
public:
    using Subject::Subject;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override; // crew, jewels, watches

    std::vector<int> CrewOf(const Guest &guest) const; // players' numbers, his own included; none when he is in none
    bool IsRaided(int station) const;                  // police station 0 or 1: a robbery goes on there
};

}
