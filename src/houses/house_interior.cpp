#include "houses/house_interior.h"

namespace game {

void HouseInterior::StartLoadingInteriorObjects() { Unbuilt("HouseInterior::StartLoadingInteriorObjects"); }
void HouseInterior::StartLootPreviewGeneration() { Unbuilt("HouseInterior::StartLootPreviewGeneration"); }
void HouseInterior::SetMpId(int, int) { Unbuilt("HouseInterior::SetMpId"); }
void HouseInterior::SetMpId(int, int, int) { Unbuilt("HouseInterior::SetMpId"); }
void HouseInterior::OnEnabled() {}

}
