#include "heists/mp_heists.h"

namespace game {

void MPHeist::ShowHeistInfoDialog() { Unbuilt("MPHeist::ShowHeistInfoDialog"); }

bool MPDeathWishHeist::InProgress() const {
    Unbuilt("MPDeathWishHeist::InProgress");
    return false;
}

MPHeist *MPHeists::CurrentHeistInfo() const {
    Unbuilt("MPHeists::CurrentHeistInfo");
    return nullptr;
}

bool MPHeist::IsMember(int) const {
    Unbuilt("MPHeist::IsMember");
    return false;
}

}
