#pragma once

#include "core/game.h"

#include <array>

namespace game {

class HeistsUpdateMessage;

/// A robbery of the online game, as the server tells it.
class MPHeist : public Component {
public:
    static constexpr int Finished = 1337; // as a step

    int heistId = 0;
    int heistStep = 0; // 0 open, 1 countdown, 2 begins, above: under way
    float stolenMoney = 0;
    int startCrewCount = 0;
    std::array<std::uint8_t, 5> crew{}; // players' numbers, 0 free

    void ShowHeistInfoDialog();
    int CrewCount() const;
    bool IsMember(int playerNumber) const;
};

/// Somebody in a business of the online game. The server leads him.
class MPHeistActor : public Component {
public:
    int heistId = -1;
};

class MPDeathWishHeist : public MPHeist {
public:
    bool InProgress() const;
};

class MPHeists : public Component {
public:
    static inline Ref<MPHeists> Instance;

    std::vector<Ref<MPHeist>> heistInfo; // by number
    Ref<MPDeathWishHeist> mpDeathWishHeistA, mpDeathWishHeistB;
    int currentHeistInfo = -1; // in whose business the player stands

    MPHeist *HeistInfo(int number) const;
    MPHeist *CurrentHeistInfo() const { return HeistInfo(currentHeistInfo); }
    int FindPlayerHeistId(int playerNumber) const; // -1: in no crew
    void UpdateAllHeists();                        // the player's team was set
    void HeistsUpdateReceived(const HeistsUpdateMessage &message);
};

}
