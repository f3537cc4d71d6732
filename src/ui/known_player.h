#pragma once

#include <string>

namespace game {

/// Somebody on the server as one has met him. When he leaves, his number may go to a stranger at once.
struct KnownPlayer {
    KnownPlayer() = default;
    explicit KnownPlayer(int number);
    bool IsThere() const;

    int number = 0;
    std::string name; // plain
};

}
