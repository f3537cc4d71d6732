#include "houses/house_heists.h"

namespace game {

void HouseHeists::OnCreated() {
    if (Instance)
        Object().Destroy();
    else
        Instance = this;
}
void HouseHeists::OnStart() {}
void HouseHeists::StartHouseHeist(int) { Unbuilt("HouseHeists::StartHouseHeist"); }
bool HouseHeists::IsHeistStarted(int) const {
    Unbuilt("HouseHeists::IsHeistStarted");
    return false;
}
int HouseHeists::GetHouseRemainingCash(int) const {
    Unbuilt("HouseHeists::GetHouseRemainingCash");
    return 0;
}
int HouseHeists::GetHeistStolenMoney(int) const {
    Unbuilt("HouseHeists::GetHeistStolenMoney");
    return 0;
}
void HouseHeists::OnWantedEscape(bool) { Unbuilt("HouseHeists::OnWantedEscape"); }
void HouseHeists::DeserializeHouseHeistsData(const std::uint8_t *, std::size_t) {
    Unbuilt("HouseHeists::DeserializeHouseHeistsData");
}
void HouseHeists::GiveHeistStolenMoney(int, int) { Unbuilt("HouseHeists::GiveHeistStolenMoney"); }
void HouseHeists::ResetHousesStolenCash(bool) { Unbuilt("HouseHeists::ResetHousesStolenCash"); }

}
