#pragma once

#include "core/businesses.h"

#include <array>
#include <cstdint>

namespace game {

struct HeistData;

/// What the robbery of a business online is worth and whom it takes. The game shows it, the server goes by it.
struct RobberyTerms {
    int minCrew;
    int moneyMin, moneyMax; // dollars, of all that is there
    int wantedTime;         // seconds
    float leftRadius = 100; // metres; who is farther away has left
};

constexpr std::array onlineRobberies{
    RobberyTerms{1, 2000, 2500, 60},
    RobberyTerms{1, 2000, 2500, 60},
    RobberyTerms{1, 20000, 40000, 120},
    RobberyTerms{1, 17700, 27700, 120},
    RobberyTerms{2, 60000, 60000, 180},
    RobberyTerms{2, 60000, 60000, 180},
    RobberyTerms{1, 9600, 9600, 120},
    RobberyTerms{2, 45000, 45000, 180},
    RobberyTerms{2, 75000, 75000, 180, 60},
    RobberyTerms{2, 75000, 75000, 180, 60},
};
static_assert(onlineRobberies.size() == business::Count);

constexpr int RobberyStartTime = 15, RobberyMaxTime = 600, RobberyCooldown = 300; // seconds
constexpr float HighRiskRadius = 60;                                              // metres
constexpr int FreeWithoutCops = 2500; // dollars: up to there nobody has to be there to stop it

/// How a robbery stands: what the server tells, and the game knows.
class HeistState {
public:
    static constexpr int MAX_CREW_MEMBERS = 5;
    enum Step : int {
        Open,
        Gathers, // its crew
        Begins,
        UnderWay,
        Finished = 1337,
        // Between the two, of single businesses
        BombPlanted = 4,
        VaultOpen = 6,
        DrillMounted = 4,
        SafeOpen = 5,
        AccessGranted = 4
    };

    int heistId = -1;
    int currentMoney = 0; // dollars; at the end: what was taken
    int heistStep = Open;
    double finishTime = 0;                             // game time
    std::array<std::uint8_t, MAX_CREW_MEMBERS> crew{}; // players' numbers, 0 free

    bool IsRunning() const { return heistStep >= Begins && heistStep != Finished; }
    int CrewCount() const;
    bool IsMember(int playerNumber) const;
    bool AddCrew(int playerNumber); // false: the crew is full
    bool RemoveCrew(int playerNumber);

    HeistData SerializeHeistData() const;
    void DeserializeHeistData(const HeistData &record);
};

}
