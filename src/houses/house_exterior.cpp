#include "houses/house_exterior.h"

namespace game {

void HouseExterior::StartInteriorLoading() { Unbuilt("HouseExterior::StartInteriorLoading"); }

void HouseHeists::StartHouseHeist(int) { Unbuilt("HouseHeists::StartHouseHeist"); }

void HouseInterior::StartLootPreviewGeneration() { Unbuilt("HouseInterior::StartLootPreviewGeneration"); }

bool HouseHeists::IsHeistStarted(int) const {
    Unbuilt("HouseHeists::IsHeistStarted");
    return false;
}

int HouseHeists::GetHouseRemainingCash(int) const {
    Unbuilt("HouseHeists::GetHouseRemainingCash");
    return 0;
}

}
