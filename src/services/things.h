#pragma once

#include "services/subject.h"

#include <map>

namespace game {
class ObjectStatusRequestMessage;
}

namespace services {

/// Doors, tills, lamps and whatever else all players share: each has a number and a status.
class Things : public Subject {
public:
    using Subject::Subject;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override; // moves a door, uses a thing
    void OnRequest(Guest &from, const game::ObjectStatusRequestMessage &message);

    int StatusOf(int object) const;
    const std::map<int, int> &Statuses() const { return statuses; } // that have changed
    void Set(int object, int status);                               // everybody hears it
    /// Only who asks from now on hears it: for him a blast is over.
    void SetForLatecomers(int object, int status) { statuses[object] = status; }

private:
    bool MayMove(const Guest &from, int object) const;
    std::map<int, int> statuses;
};

}
