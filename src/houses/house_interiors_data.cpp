/*
 * Keeps one catalogue of furnished houses: a second component destroys its own object, and the
 * first fills interiorData if it is empty.
 */
#include "houses/house_interiors_data.h"

namespace game {

void HouseInteriorsData::OnCreated() {
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
    if (interiorData.empty()) LoadInteriorsData();
}

void HouseInteriorsData::LoadInteriorsData() {
    interiorData.assign(static_cast<std::size_t>(totalHouseInteriors), {});
    InteriorLayoutCatalogue(interiorData);
}

}
