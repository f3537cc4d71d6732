#include "multiplayer/mp_property_owners.h"

namespace game {

void MPPropertyOwners::RequestUpdatedOwners() { Unbuilt("MPPropertyOwners::RequestUpdatedOwners"); }

bool MPPropertyOwners::IsPropertyOwned(int, int) const {
    Unbuilt("MPPropertyOwners::IsPropertyOwned");
    return false;
}

int MPPropertyOwners::GetPropertyValue(int, int) const {
    Unbuilt("MPPropertyOwners::GetPropertyValue");
    return 0;
}

int MPPropertyOwners::GetPropertyMinimumOffer(int, int) const {
    Unbuilt("MPPropertyOwners::GetPropertyMinimumOffer");
    return 0;
}

int MPPropertyOwners::GetPropertyOwnerId(int, int) const {
    Unbuilt("MPPropertyOwners::GetPropertyOwnerId");
    return 0;
}

std::string MPPropertyOwners::GetPropertyOwnerName(int, int) const {
    Unbuilt("MPPropertyOwners::GetPropertyOwnerName");
    return {};
}

int MPPropertyOwners::GetPropertyOwnerTeam(int, int) const {
    Unbuilt("MPPropertyOwners::GetPropertyOwnerTeam");
    return 0;
}

void MPPropertyOwners::TmpPropertyInfo(int, int, int, int) { Unbuilt("MPPropertyOwners::TmpPropertyInfo"); }

void MPPropertyOwners::ReadOwners(const std::string &) { Unbuilt("MPPropertyOwners::ReadOwners"); }

void MPPropertyOwners::OnCreated() {}

const PropertyOwnerInfo *MPPropertyOwners::Find(int, int) const {
    Unbuilt("MPPropertyOwners::Find");
    return nullptr;
}

}
