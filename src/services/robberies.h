#pragma once

#include "heists/business.h"
#include "heists/online_robberies.h"
#include "services/subject.h"

#include <array>
#include <map>
#include <set>
#include <vector>

namespace services {

/// The robberies of the ten businesses: crews, steps, loot. One machine goes through what the table in
/// `robberies_plans.cpp` says of each.
class Robberies : public Subject {
public:
    explicit Robberies(GameServer &server);
    void OnFrame() override;
    void OnSpawned(Guest &guest) override;
    void OnArrested(Guest &guest) override { Retire(guest); }
    void OnEscaped(Guest &guest) override { Retire(guest); }
    void OnGone(Guest &guest) override;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override; // crew, jewels, watches

    std::vector<int> CrewOf(const Guest &guest) const; // players' numbers, his own included; none when he is in none
    bool IsRaided(int station) const;                  // police station 0 or 1: a robbery goes on there
    bool ComesBack(const Guest &guest) const;          // finds his place in a crew again

    const game::HeistState &StateOf(int business) const { return robberies.at(static_cast<std::size_t>(business)); }

private:
    struct Change { // of a piece
        int element, status;
    };
    /// Money that is taken at one place, or by whoever is in a room.
    struct Hoard {
        game::HeistZone room;
        game::Vec3 place = engine::Zero;
        float seconds = 0; // for one alone
        std::vector<Change> touched, emptied;
        int screen = -1; // a piece that is 1 while somebody is at it, else 2
        int worth = 0;
        float left = 0;
        bool begun = false;
    };
    enum class Work { None, Bomb, Drill, Hacking };
    /// What has to be done before the money can be reached.
    struct Plan {
        Work work = Work::None;
        float seconds = 0, opensAfter = 0;
        game::Vec3 place = engine::Zero;
        int doneStep = 0, openStep = 0;                     // as the games are told; 0: they aren't
        int console = -1;                                   // a piece that is 1 while somebody works, else 0
        std::vector<Change> done, opened, settled, emptied; // the last when all of it is taken
        game::pieces::Cases cases{};
        std::vector<Hoard> hoards;
    };
    /// A member whose connection broke off.
    struct Absent {
        int number = 0;
        int share = 0; // dollars, of this robbery
        double until = 0;
    };
    struct Robbery : game::HeistState {
        Plan plan;
        game::BusinessPlaces places;
        bool known = false; // where it all stands

        double toldAt = 0; // when everybody heard of its crew last: the countdown begins there
        double begun = 0;
        std::array<std::uint8_t, MAX_CREW_MEMBERS> firstCrew{};
        int startCrewCount = 1;
        std::set<int> witnesses; // players who know that it has begun

        float stolen = 0;
        std::map<int, int> told; // to whom of the crew, and how many dollars in all
        std::map<int, double> toldWhen;
        int ShareOf(int dollars) const { return dollars / startCrewCount; }
        std::set<int> takers; // whose bags are being filled

        bool workDone = false, open = false;
        int worker = 0;
        float worked = 0;
        double opensAt = 0, settlesAt = 0;
        std::map<int, Absent> absent; // by account
    };

    static Plan PlanOf(int business, const game::BusinessPlaces &places); // robberies_plans.cpp

    void Open(Robbery &robbery);
    void Go(Robbery &robbery, float seconds);
    void Begin(Robbery &robbery);
    void DoWork(Robbery &robbery, float seconds);
    void FinishWork(Robbery &robbery, Guest &worker);
    void OpenUp(Robbery &robbery);
    void TakeMoney(Robbery &robbery, float seconds);
    bool TakePiece(Robbery &robbery, Guest &from, int glass, int jewel);
    void TellCases(const Robbery &robbery, Guest &to) const;
    bool IsOver(const Robbery &robbery) const;
    void Finish(Robbery &robbery);

    void Join(Robbery &robbery, Guest &guest);
    bool MayJoin(const Robbery &robbery, const Guest &guest) const;
    bool IsAway(const Robbery &robbery, const Guest &member) const; // so far that he has left
    void Retire(Guest &guest);
    void LeaveCrew(Guest &guest);
    void Return(Robbery &robbery, Guest &guest, const Absent &was);
    Robbery *RobberyOf(const Guest &guest);
    const Robbery *RobberyOf(const Guest &guest) const;
    std::vector<Guest *> CrewAt(const Robbery &robbery) const; // those who can do something

    void Tell(Robbery &robbery, int step); // everybody; 2, 4, 5 and 6 are events and told once
    void Tell(const Robbery &robbery, int step, const Guest &to) const;
    void TellMoney(Robbery &robbery, Guest &member, int status);
    void Set(const Robbery &robbery, const std::vector<Change> &changes);

    std::vector<Robbery> robberies;
    double lastWork = 0;
    std::vector<int> returning; // players who find their place in a crew again
};

}
