#pragma once

#include "houses/house_heist_table.h"
#include "services/subject.h"

namespace services {

/// Who is in which house, and what has been stolen there.
class Houses : public Subject {
public:
    explicit Houses(GameServer &server);
    void OnFrame() override;
    void OnJoined(Guest &guest) override;
    void OnGone(Guest &guest) override;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override;

private:
    struct Drill { // on a house's safe
        double since = 0, opens = 0;
        std::map<int, double> seen; // players who stand there, and when they last said so
    };
    void Enter(Guest &guest, int house);
    void Leave(Guest &guest);
    void Steal(Guest &guest, int house, int object);
    void StandAtSafe(Guest &guest, int house, int object);
    void WorkAtSafe(int house, std::size_t safe, float seconds);
    void Reset(int house);
    void Tell(int house, const Guest *to = nullptr) const;

    std::vector<game::HouseHeistData> houses;
    std::vector<double> begun;                   // game time, 0: not
    std::map<std::pair<int, int>, Drill> drills; // by house and safe
    double lastWork = 0, lastTold = 0;
};

}
