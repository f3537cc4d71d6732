#pragma once

#include "core/game.h"

namespace game {

class HouseExterior : public Component {
public:
    void StartInteriorLoading();
};

class HouseHeists : public Component {
public:
    static inline Ref<HouseHeists> Instance;
    void StartHouseHeist(int interiorId);
    bool IsHeistStarted(int interiorId) const;
    int GetHouseRemainingCash(int interiorId) const;
};

class HouseInterior : public Component {
public:
    void StartLootPreviewGeneration();
};

class HouseCreator : public Component {
public:
    static inline Ref<HouseCreator> Instance;
    std::vector<Ref<HouseInterior>> loadedInteriors;
};

}
