/*
 * Builds house interiors on request and keeps them in a list indexed by the house's number.
 * LoadInterior reads the layout from the catalogue, places a copy of the root and lets the
 * HouseInterior fill itself; callers then ask IsInteriorLoading and IsInteriorLoaded until it is
 * complete. The main scene's catalogue must exist before the first request.
 */
#include "houses/house_creator.h"

#include "characters/waiting_spots.h"
#include "houses/house_interior.h"
#include "houses/house_interiors_data.h"
#include "houses/network_numbers.h"
#include "world/scene_streamer.h"

namespace game {

void HouseCreator::OnCreated() {
    if (Instance)
        Object().Destroy();
    else
        Instance = this;
}

void HouseCreator::OnDisabled() {
    // The waiting spots may be gone before this object is. Where they still exist, the groups of
    // these houses must be taken out, as the houses go with this scene.
    if (!WaitingSpots::Instance) return;
    for (const Ref<HouseInterior> &house : loadedInteriors)
        if (house) WaitingSpots::Instance->RemoveGroup(house->waitingSpotsGroupId);
}

void HouseCreator::LoadInterior(int interiorId) {
    HouseInteriorsData *catalogue = HouseInteriorsData::Instance.Get();
    if (!catalogue) {
        Log::Error("Main scene needs to be loaded in order to load house interiors!");
        return;
    }
    if (catalogue->interiorData.empty()) catalogue->LoadInteriorsData();
    // Sized once to the full number of houses, so a house's number is its index and unbuilt ones
    // stay empty.
    if (loadedInteriors.empty()) loadedInteriors.resize(static_cast<std::size_t>(catalogue->totalHouseInteriors));
    const auto place = static_cast<std::size_t>(interiorId);
    if (interiorId < 0 || place >= loadedInteriors.size()) return;

    const HouseInteriorLayout &layout = catalogue->interiorData[place];
    SceneObject &root = interiorRootTemplate.Copy(&Object());
    root.SetParent(nullptr);
    root.SetPose(layout.position, FromAngles(layout.rotation));
    root.SetName("HouseInterior" + std::to_string(interiorId));
    HouseInterior &house = root.Need<HouseInterior>();
    // Entered before its objects are loaded, so that from here on the house can be found as one in
    // progress and callers need not begin it twice.
    loadedInteriors[place] = house;
    house.interiorId = interiorId;
    // The house keeps a pointer into the catalogue's list, which must therefore not be refilled or
    // resized while the house stands.
    house.data = &layout;
    Tell(&SceneStreamer::AddHouseInteriorsPosition, layout.position);
    house.StartLoadingInteriorObjects();
}

HouseInterior *HouseCreator::Interior(int interiorId) const {
    const auto place = static_cast<std::size_t>(interiorId);
    // A house not yet built, or destroyed since, gives null just as a number out of range does.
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

std::shared_ptr<Material> HouseCreator::GetMaterial(HouseMaterialType type, int index) const {
    const std::vector<std::shared_ptr<Material>> *lists[]{
        &wallType1Materials, &wallType2Materials, &floorMaterials, &ceilingMaterials, &propsMaterials};
    // Other has no list of its own. For the rest the enum's values are used as indices, so the
    // order of the lists above must match them.
    if (type == HouseMaterialType::Other) return {};
    const std::vector<std::shared_ptr<Material>> &list = *lists[static_cast<int>(type)];
    // A negative index becomes a huge one in the cast and gives null as well.
    return static_cast<std::size_t>(index) < list.size() ? list[static_cast<std::size_t>(index)] : nullptr;
}

void HouseCreator::AsignMpObjectsData(int interiorId) {
    HouseInterior *house = Interior(interiorId);
    if (!house) return;
    for (const NetworkNumber &target : NetworkNumbersOf(interiorId)) {
        // A negative part means that the number belongs to the object as a whole.
        if (target.part < 0)
            house->SetMpId(target.object, target.number);
        else
            house->SetMpId(target.object, target.part, target.number);
    }
}

}
