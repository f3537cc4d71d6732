#pragma once

namespace services {

class Records;

/// Fills new records with people, clans and owners, so that whoever comes first finds life there.
void Sow(Records &records);
constexpr int Steered = 3; // the first accounts: players who are there from the start

}
