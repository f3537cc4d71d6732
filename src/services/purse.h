#pragma once

#include "services/records.h"
#include "services/subject.h"

namespace game {
class PropertyOfferMessage;
class WeaponsDataMessage;
struct WeaponDefinition;
}

namespace services {

/// Every dollar, round, thing and reward, in the records. Games change their own figures at the same moments and ask
/// again at the next login only, so both must count alike. Nothing is booked because a game says so.
class Purse : public Subject {
public:
    using Subject::Subject;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override; // shop, timed rewards
    void OnWeaponsData(Guest &from, const game::WeaponsDataMessage &message);
    void OnOffer(Guest &from, const game::PropertyOfferMessage &message);

    int Money(const Guest &guest) const;
    bool Owns(const Guest &guest, int weapon) const;
    bool Holds(const Guest &guest, int weapon) const; // in his hand, with a round
    int Count(const Guest &guest, int item) const;    // by `item::Position`
    bool UseItem(Guest &guest, int item, int many = 1);

    // What his game books by itself. False: it could not be written
    bool Earn(Guest &guest, int kills, int dollars);
    bool Spend(Guest &guest, int dollars);
    void Killed(Guest &by, const Guest &victim, int weapon);
    void Tasered(Guest &by);
    void Helped(Guest &cop);     // to catch a robber
    bool Escaped(Guest &robber); // with what he carries

private:
    bool Keep(const Guest &guest, Team team, const Progress &progress); // false: the disk is full
    bool Buy(Guest &guest, int kind, int which);
    bool BuyItem(Progress &progress, int which, bool cop) const;
    bool BuyRounds(Progress &progress, int weapon, bool cop) const;
    bool Unlock(Progress &progress, int weapon) const;
    bool Claim(Guest &guest, int reward);
    bool SpeedUp(const Guest &guest, Progress &progress) const;
    void AddMaster(Guest &guest, int weapon);
};

}
