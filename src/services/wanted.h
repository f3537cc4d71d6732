#pragma once

#include "services/rights.h"
#include "services/subject.h"

#include <map>

namespace services {

/// How long somebody is sought, what he carries from robberies and houses, and how he gets away with it.
class Wanted : public Subject {
public:
    using Subject::Subject;
    void OnFrame() override;
    void OnJoined(Guest &guest) override;
    void OnSpawned(Guest &guest) override;
    void OnGone(Guest &guest) override;

    void Seek(Guest &guest, float seconds); // the longer time holds
    void AddLoot(Guest &guest, int dollars);
    rights::Ground GroundOf(const Guest &guest) const;

private:
    bool Rests(const Guest &guest) const; // his time stands still
    void Escape(Guest &guest);
    void TellLoot(const Guest *to = nullptr); // everybody's

    struct Lost {
        int loot = 0;
        float wanted = 0;
        double until = 0;
    };
    std::map<int, Lost> lost; // by account: whose connection broke off finds it again
    std::map<int, int> toldLoot;
    double lastSecond = 0;
};

}
