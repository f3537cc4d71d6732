#pragma once

#include <string>

namespace game {

class MPPlayerStats;

/// Reads the account's online statistics from the login answer.
struct PlayerStatsParser {
    /// The account's number, or -1.
    static int Parse(const std::string &answer, MPPlayerStats &stats);
};

}
