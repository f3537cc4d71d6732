#pragma once

#include "core/game.h"

namespace game {

class MPHeist : public Component {
public:
    int heistStep = 0; // 0 idle, 1 starting, 2 started, above in progress, 1337 ended
    void ShowHeistInfoDialog();
    bool IsMember(int playerNumber) const;
};

class MPDeathWishHeist : public MPHeist {
public:
    bool InProgress() const;
};

class MPHeists : public Component {
public:
    static inline Ref<MPHeists> Instance;
    Ref<MPDeathWishHeist> mpDeathWishHeistA, mpDeathWishHeistB;
    MPHeist *CurrentHeistInfo() const;
};

}
