#pragma once

#include "services/subject.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace game {
class AdminCommandMessage;
class BannedPlayersMessage;
class TeleportMessage;
}

namespace services {

/// Administration: settings, time, kicks and bans, vehicles, who may do all that. Each order is answered, granted or
/// not, for the panel waits for it.
class Office : public Subject {
public:
    using Subject::Subject;
    void OnFrame() override;
    void OnSpawned(Guest &guest) override;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override;
    void OnOrder(Guest &from, const game::AdminCommandMessage &message);
    void OnTeleport(Guest &from, const game::TeleportMessage &message);

    bool TurnsAway(const Guest &guest); // he is banned, and has been told so
    void Appoint(Guest &guest);         // he has just joined: is he an administrator here?

private:
    bool MayOrder(Guest &from, int page);
    void Answer(const Guest &to, int page);

    void Promote(Guest &other);
    void Demote(Guest &other);
    void ChangeSettings(const game::AdminCommandMessage &order);
    void ChangeTime(const game::AdminCommandMessage &order);
    void TellTime();
    void SendAway(Guest &other, const std::string &reason, bool forGood);
    void LiftBan(int number);
    void TellBans(const Guest &to);
    void TellAdmins(const game::BannedPlayersMessage &message);
    void BringVehicle(const Guest &from, const game::AdminCommandMessage &order);

    struct Ban {
        int account = 0;
        std::string name;
    };
    std::map<int, Ban> bans; // by the number that administrators see
    int lastBan = -1;        // a lifted one's number rests: somebody may still be about to lift it
    std::set<int> appointed; // accounts
    double timeTold = 0;     // game time
    struct Brought {
        int player = 0, vehicle = 0;
        double due = 0; // game time
    };
    std::vector<Brought> brought; // whose new vehicles wait for them to take their seats
};

}
