#include "houses/house_exterior.h"

#include "houses/interiors.h"

namespace game {

void HouseExterior::StartInteriorLoading() { Unbuilt("HouseExterior::StartInteriorLoading"); }
int HouseExterior::InteriorId() const { return interiorConfig ? interiorConfig->interiorId : -1; }
void HouseExterior::LinkLoadedInterior() { Unbuilt("HouseExterior::LinkLoadedInterior"); }

}
