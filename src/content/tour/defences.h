#pragma once

#include "content/tour/errand.h"

namespace game {
class BusinessDefence;
}

namespace content {

/// Answers a call as a cop does: from the big map to the win screen.
class DefencePlay {
public:
    using See = std::function<void(const std::string &name, const std::string &seen)>; // at the best moments

    explicit DefencePlay(Tour &tour, int business, See see = {});

    void TakeCall(); // until he may set out
    void GoThere();  // on foot, within the minute
    void Fight();    // through the rooms, until no robber is left
    void Finish();   // the win screen, until it is closed
    void Defend();   // all of that

    game::BusinessDefence &mission;
    Errand cop;

private:
    const game::AICharacter *NextRobber() const;
    bool IsInside(engine::Vec3 place) const;
    void GoTo(const game::AICharacter &robber, float near);
    void Look(const std::string &name, const std::string &seen) const {
        if (see) see(name, seen);
    }

    Tour &tour;
    const int business;
    See see;
};

}
