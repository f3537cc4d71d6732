#pragma once

#include "characters/crew_loot.h"
#include "houses/house_heist_table.h"

namespace game {

class HouseObject;

/// Keeps what is stolen in which house, and pays it out.
class HouseHeists : public Component {
public:
    static inline Ref<HouseHeists> Instance; // the first stays

    std::vector<HouseHeistData> houseHeists; // by the house's number
    float houseHeistResetInterval = 600;     // seconds; after this time the server resets a house
    float pendingStolenCash = 0;             // since the player was last not wanted
    CrewLoot loot;

    // A robbery, alone
    void StartHouseHeist(int house);
    void RecordHouseHeist(int house, int dollars); // and share it
    void OnWantedEscape(bool died);
    void OnPlayerChangeTeam();
    void OnPlayerLeftHouse(int house);
    void StartSafeCracking(int house, HouseObject &safe);
    bool PlayerIsAtWork() const; // he gets rid of the police only afterwards, or nobody would pay for the rest
    void ResetHouseHeist(int house);
    void ResetAllHouseHeists();

    // What is known of a house
    bool IsHeistStarted(int house) const;
    int GetHouseRemainingCash(int house) const;
    int GetHeistStolenMoney(int house) const;
    int GetHousesRobberiesCount() const;
    bool ValidInterior(int house) const;
    bool ValidLoot(int house, int object) const;
    int CanStealLoot(int house, int object) const; // what it is worth; 0: not to be had
    bool IsPlayerInHouseArea(Vec3 position, int house) const;
    HouseSafeData *GetSafeData(int house, int object);
    static bool IsHalloweenMansion(int house); // nothing is stolen there then

    // Things and their records
    void SetHouseLootState(int house, int object, HouseLootState state);
    void SetHouseSafeState(int house, int object, HouseSafeState state);
    void SyncHouseHeistObjects(int house);

    // Online
    void DeserializeHouseHeistsData(const std::uint8_t *message, std::size_t length);
    void GiveHeistStolenMoney(int house, int dollars);
    void ResetHousesStolenCash(bool resetHouses);

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnStart() override;
    HouseHeistData *Find(int house);
    const HouseHeistData *Find(int house) const { return const_cast<HouseHeists *>(this)->Find(house); }
    void MakeTable();
    void PayOut();
    Routine CrackSafe(int house, Ref<HouseObject> safe);

    float lastTheft = -1000; // seconds
};

}
