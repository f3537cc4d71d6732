#include "houses/house_creator.h"

#include "houses/house_interior.h"

namespace game {

void HouseCreator::OnCreated() {
    if (Instance)
        Object().Destroy();
    else
        Instance = this;
}
void HouseCreator::OnDisabled() {}
void HouseCreator::LoadInterior(int) { Unbuilt("HouseCreator::LoadInterior"); }
HouseInterior *HouseCreator::Interior(int interiorId) const {
    const auto place = static_cast<std::size_t>(interiorId);
    return interiorId >= 0 && place < loadedInteriors.size() ? loadedInteriors[place].Get() : nullptr;
}
bool HouseCreator::IsInteriorLoaded(int interiorId) const {
    const HouseInterior *house = Interior(interiorId);
    return house && house->fullyLoaded;
}
bool HouseCreator::IsInteriorLoading(int interiorId) const {
    const HouseInterior *house = Interior(interiorId);
    return house && !house->fullyLoaded;
}
std::shared_ptr<Material> HouseCreator::GetMaterial(HouseMaterialType, int) const {
    Unbuilt("HouseCreator::GetMaterial");
    return {};
}
void HouseCreator::AsignMpObjectsData(int) { Unbuilt("HouseCreator::AsignMpObjectsData"); }

}
