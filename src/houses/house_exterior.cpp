#include "houses/house_exterior.h"

namespace game {

void HouseExterior::StartInteriorLoading()
{
    Unbuilt("HouseExterior::StartInteriorLoading");
}

void HouseHeists::StartHouseHeist(int)
{
    Unbuilt("HouseHeists::StartHouseHeist");
}

void HouseInterior::StartLootPreviewGeneration()
{
    Unbuilt("HouseInterior::StartLootPreviewGeneration");
}

}
