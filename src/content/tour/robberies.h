#pragma once

#include "content/tour/errand.h"

namespace game {
struct GlassData;
class BusinessRobbery;
}

namespace content {

/// Robs the ten businesses as a player does: from the street, through the rooms, and away until the police give up.
class RobberyPlay {
public:
    using See = std::function<void(const std::string &name, const std::string &seen)>; // at the best moments

    explicit RobberyPlay(Tour &tour, int business, See see = {});

    void GoThere(); // begins a new life on the pavement, with what is needed
    void Prepare(); // puts his weapon away and buys that; for who has come there by himself
    void GoIn();    // until the robbery runs
    void TakeAll();
    void Escape(); // out and away; the chase ends there
    void Finish(); // the win screen, until it is closed
    void Rob();    // all of that

    game::BusinessRobbery &robbery;
    Errand robber;
    int weapon;         // in his hands inside
    bool hasty = false; // spares him long ways and most of the waiting

private:
    void OpenVault();
    void DrillSafe();
    void FaceSafe();
    void HackConsole();
    void EmptyTills();
    void FightThroughStation();
    void FillBag(const std::string &until, const std::function<bool()> &full);
    void SmashCases();
    void EmptyCase(const game::GlassData &glass);
    void Go(engine::Vec3 place, float near, float mostSeconds = 60); // at once, when hasty
    void StayAt(engine::Vec3 place);                                 // comes back when he was pushed away
    /// With his hands; nearly done at once, when hasty.
    void Work(const std::string &what, engine::Vec3 place, int nextStep);
    void Look(const std::string &name, const std::string &seen) const {
        if (see) see(name, seen);
    }

    Tour &tour;
    const int business;
    bool unsuspected = false; // in a new life: nothing begins before he draws his weapon
    See see;
};

}
