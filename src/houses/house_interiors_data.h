#pragma once

#include "core/world_numbers.h"
#include "houses/house_interior_layout.h"

namespace game {

/// Knows how every house is furnished.
class HouseInteriorsData : public Component {
public:
    static inline Ref<HouseInteriorsData> Instance; // the first stays

    int totalHouseInteriors = house::Count;
    std::vector<HouseInteriorLayout> interiorData; // by the house's number

    void LoadInteriorsData();

private:
    void OnCreated() override;
};

/// Fills one layout for each house.
void InteriorLayoutCatalogue(std::vector<HouseInteriorLayout> &layouts);

}
