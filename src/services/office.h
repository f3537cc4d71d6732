#pragma once

#include "services/subject.h"

namespace game {
class AdminCommandMessage;
class TeleportMessage;
}

namespace services {

/// Administration: settings, time, kicks and bans, vehicles, who may do all that.
class Office : public Subject {
public:
    using Subject::Subject;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override;
    void OnOrder(Guest &from, const game::AdminCommandMessage &message);
    void OnTeleport(Guest &from, const game::TeleportMessage &message);

    bool TurnsAway(const Guest &guest);   // he is banned, and has been told so
    void Appoint(Guest &guest);           // he has just joined: is he an administrator here?

private:
    void Answer(const Guest &to, int page);
};

}
