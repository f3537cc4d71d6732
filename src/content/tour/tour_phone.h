#pragma once

#include "engine/device.h"

#include <set>

namespace content {

/// A partner who always has an advert, and whose adverts are over at once.
class TourAdverts : public engine::Adverts {
public:
    bool ConsentNeeded() override { return true; }
    void Load(Kind kind, bool) override {
        loaded.insert(kind);
        LoadDone(kind);
    }
    bool Loaded(Kind kind) override { return loaded.contains(kind); }
    void Show(Kind kind) override {
        loaded.erase(kind);
        if (kind == Kind::Rewarded) RewardEarned(kind);
        Closed(kind);
    }
    void Discard(Kind kind) override { loaded.erase(kind); }

private:
    std::set<Kind> loaded;
};

class TourStore : public engine::Store {
public:
    bool Available() override { return true; }
};

}
