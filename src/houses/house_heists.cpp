/*
 * Keeps a record of the loot and safes of the houses, and follows a robbery from the first theft
 * to the payout or the loss of the money. SyncHouseHeistObjects copies the records onto the things
 * of a house once its interior is loaded. Alone, thefts add up in pendingStolenCash until
 * OnWantedEscape pays them out or, after a death, drops them and resets the houses. Online,
 * DeserializeHouseHeistsData overwrites the records with what the server sent. Records are found
 * by the house's number and then by the object's place in the interior's list.
 */
#include "houses/house_heists.h"

#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "heists/heist_props.h"
#include "houses/house_creator.h"
#include "houses/house_interior.h"
#include "houses/house_loot.h"
#include "houses/house_safe.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/world_messages.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "ui/objectives_ui.h"
#include "ui/weaps_stats_ui.h"
#include "ui/win_screen_ui.h"
#include "world/halloween_decorations.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace game {

namespace {

// Progress runs from 0 to 1, so a safe takes 1 / 0.02 = 50 seconds.
constexpr float CrackingSpeed = 0.02f; // a second
constexpr int MostWanted = 99;

std::string Green(const std::string &text) { return Colored(text, GameColors::Instance->robberGreen); }

// Gives a pointer into the vector, or null if no record has this object. It is good only while the
// vector does not grow; MakeTable fills the table only when it is empty.
template <class Record> Record *WithObject(std::vector<Record> &records, int object) {
    const auto found =
        std::find_if(records.begin(), records.end(), [&](const Record &record) { return record.objectId == object; });
    return found == records.end() ? nullptr : &*found;
}

HouseObject *ObjectOf(const HouseInterior &inside, int number) {
    const auto place = static_cast<std::size_t>(number);
    return number >= 0 && place < inside.objectList.size() ? inside.objectList[place].Get() : nullptr;
}

}

void HouseHeists::OnSetUp() { Receive("OnWantedEscape", &HouseHeists::OnWantedEscape); }

// A second copy destroys its own object, so the table and the pending money stay with the first.
void HouseHeists::OnCreated() {
    if (Instance)
        Object().Destroy();
    else
        Instance = this;
}

void HouseHeists::OnStart() {
    MakeTable();
    if (Alone()) ResetAllHouseHeists();
}

void HouseHeists::MakeTable() {
    if (houseHeists.empty()) HouseHeistTable::Create(houseHeists);
}

HouseHeistData *HouseHeists::Find(int house) {
    return ValidInterior(house) ? &houseHeists[static_cast<std::size_t>(house)] : nullptr;
}

bool HouseHeists::IsHalloweenMansion(int house) { return house == Mansion && IsHalloween(); }

// A robbery, alone

void HouseHeists::StartHouseHeist(int house) {
    if (IsHalloweenMansion(house) || !Alone()) return;
    if (Singleplayer *police = Singleplayer::Instance.Get()) {
        if (police->wantedLevel == 0)
            police->SetWantedLevel(1);
        else if (!police->PlayerInWantedArea())
            police->SetWantedLevel(std::clamp(police->wantedLevel, 1, MostWanted));
    }
    HouseHeistData *robbed = Find(house);
    if (!robbed) return;

    // A drill that stopped when the robber died, or when the house was taken down, goes on
    const HouseInterior *inside = HouseCreator::Instance ? HouseCreator::Instance->Interior(house) : nullptr;
    // Progress lives in the record and not in the routine, so a safe left at 0.4 needs only the
    // other 30 seconds. This comes before the return below, because a house that is entered again
    // may have its robbery started already.
    for (const HouseSafeData &safe : robbed->safes)
        if (HouseObject *object = inside ? ObjectOf(*inside, safe.objectId) : nullptr;
            object && safe.state == HouseSafeState::Cracking && !safe.cracking)
            StartSafeCracking(house, *object);

    if (robbed->heistStartTime != 0 || robbed->stolenMoney != 0) return;
    robbed->heistStartTime = Time::Now();
    Tell(&ObjectivesUI::ShowNotification, Green("Robbery Started!"), "Money and jewelry will make us rich!", 5.0f);
}

// Books a theft twice: stolenMoney belongs to this house, pendingStolenCash to the whole flight
// over all houses. Only the second decides whether OnWantedEscape pays.
void HouseHeists::RecordHouseHeist(int house, int dollars) {
    HouseHeistData *robbed = Find(house);
    if (!robbed) return;
    if (player::WantedLevel() == 0) Tell(&Singleplayer::SetWantedLevel, 1); // he had got rid of the police in here
    if (robbed->heistStartTime == 0) robbed->heistStartTime = Time::Now();
    lastTheft = Time::Now();
    // Tested before the dollars are added, so only the first theft since the last payout or loss
    // asks for the announcement.
    if (pendingStolenCash == 0) Tell(&Singleplayer::AddWantedEscapeAnnounce, Object());
    pendingStolenCash += static_cast<float>(dollars);
    robbed->stolenMoney += dollars;
    loot.Share(dollars);
    Tell(&WeapsStatsUI::UpdateHouseHeistButton);
}

// True while a drill runs, while an open safe still holds cash, or for 45 seconds after a theft if
// the house has something left.
bool HouseHeists::PlayerIsAtWork() const {
    constexpr float LooksForMore = 45; // seconds
    const int house = GameManager::Instance->PlayerInHouseInterior();
    const HouseHeistData *robbed = Find(house);
    if (!robbed) return false;
    const bool safe = std::any_of(robbed->safes.begin(), robbed->safes.end(), [](const HouseSafeData &one) {
        return one.state == HouseSafeState::Cracking || (one.state == HouseSafeState::Cracked && one.availableCash > 0);
    });
    return safe || (Time::Now() - lastTheft < LooksForMore && GetHouseRemainingCash(house) > 0);
}

// The order matters: PayOut uses the pending sum and counts houses by their stolenMoney, so both
// are cleared only afterwards. After a death the houses are reset whole; after an escape only
// stolenMoney returns to 0, and what was taken stays taken.
void HouseHeists::OnWantedEscape(bool died) {
    if (pendingStolenCash > 0 && !died) PayOut();
    pendingStolenCash = 0;
    ResetHousesStolenCash(died);
}

/// Nobody escapes any more: what he had taken is back in its place.
void HouseHeists::OnPlayerChangeTeam() {
    if (pendingStolenCash > 0) OnWantedEscape(true);
}

/// By a door beside the safe, or as another member of the crew.
void HouseHeists::OnPlayerLeftHouse(int house) {
    const HouseHeistData *data = Find(house);
    const HouseInterior *inside = HouseCreator::Instance ? HouseCreator::Instance->Interior(house) : nullptr;
    if (!data || !inside || !Alone()) return;
    for (const HouseSafeData &record : data->safes)
        if (const HouseObject *object = ObjectOf(*inside, record.objectId); object && object->houseSafe)
            object->houseSafe->BookCash();
}

void HouseHeists::PayOut() {
    Tell(&SinglePlayerCharacters::RewardEveryoneHeistMoney);
    Tell(&WinScreenUI::AddHouseHeistsComplete, GetHousesRobberiesCount(), loot.OfPlayer());
    constexpr int ScoreAlone = 0, HousesRobbed = 0;
    Tell(&PlayerData::GiveAchievementScore, ScoreAlone, HousesRobbed, static_cast<int>(pendingStolenCash));
    loot.Clear();
}

void HouseHeists::ResetHouseHeist(int house) {
    MakeTable();
    HouseHeistData *data = Find(house);
    if (!data) return;
    const bool party = IsHalloweenMansion(house);
    Random coin(Random::Shared().Below(1 << 30));
    int available = 0;
    for (HouseLootData &loot : data->loot) {
        // Fixed loot is put out each time, random loot on an odd number, which is an even chance.
        // Three random pieces would all stay hidden one time in eight; then the last piece is put
        // out after the loop.
        const bool here = !party && (!loot.isRandom || coin.Below(200) % 2 == 1);
        loot.state = here ? HouseLootState::Available : HouseLootState::Hidden;
        available += here;
    }
    if (available == 0 && !party && !data->loot.empty()) data->loot.back().state = HouseLootState::Available;
    for (HouseSafeData &safe : data->safes) {
        // Stopped first, or the routine would go on adding to the progress that is set to 0 here.
        safe.cracking.Stop();
        safe.crackProgress = 0;
        safe.state = party ? HouseSafeState::Unavailable : HouseSafeState::Available;
        if (!party) safe.availableCash = static_cast<float>(safe.cashValue);
    }
    if (Alone()) loot.Clear();
    data->heistStartTime = 0;
    data->stolenMoney = 0;
    SyncHouseHeistObjects(house);
}

void HouseHeists::ResetAllHouseHeists() {
    MakeTable();
    for (int house = 0; ValidInterior(house); ++house)
        ResetHouseHeist(house);
}

void HouseHeists::StartSafeCracking(int house, HouseObject &safe) {
    if (HouseSafeData *data = GetSafeData(house, safe.objectId)) Start(data->cracking, CrackSafe(house, safe));
}

// Adds the frame's time until the safe is open, the player dies or the object is gone. The safe is
// held as a Ref because it can vanish between two frames. The record is held as a plain pointer,
// so the table must not be rebuilt meanwhile.
Routine HouseHeists::CrackSafe(int house, Ref<HouseObject> safe) {
    if (!Alone()) co_return;
    HouseSafeData *data = GetSafeData(house, safe->objectId);
    if (!data) co_return;
    while (safe && player::Lives()) {
        data->crackProgress += Time::Delta() * CrackingSpeed;
        if (safe->houseSafe && safe->houseSafe->theDrill) safe->houseSafe->theDrill->progress = data->crackProgress;
        if (data->crackProgress >= 1) {
            data->crackProgress = 0;
            Tell(&ObjectivesUI::ShowNotification, Green("The safe is open!"), "", 4.0f);
            if (safe->houseSafe) safe->houseSafe->SetState(HouseSafeState::Cracked);
            co_return;
        }
        co_await NextFrame();
    }
}

// What is known of a house

bool HouseHeists::ValidInterior(int house) const {
    return house >= 0 && static_cast<std::size_t>(house) < houseHeists.size();
}

bool HouseHeists::IsHeistStarted(int house) const {
    const HouseHeistData *data = Find(house);
    return data && data->heistStartTime != 0; // below 0: before this game began
}

// Counts loot that is out at its full value and safes at what is left in them, whether they are
// still shut or already open.
int HouseHeists::GetHouseRemainingCash(int house) const {
    const HouseHeistData *data = Find(house);
    if (!data) return 0;
    float sum = 0;
    for (const HouseLootData &loot : data->loot)
        if (loot.state == HouseLootState::Available) sum += static_cast<float>(loot.cashValue);
    for (const HouseSafeData &safe : data->safes)
        if (safe.state != HouseSafeState::Unavailable && safe.state != HouseSafeState::Stolen)
            sum += safe.availableCash;
    return static_cast<int>(sum);
}

int HouseHeists::GetHeistStolenMoney(int house) const {
    const HouseHeistData *data = Find(house);
    return data ? data->stolenMoney : 0;
}

// Both tests are needed: an escape sets stolenMoney to 0 but keeps the start time, so a house that
// was paid out before is not counted again.
int HouseHeists::GetHousesRobberiesCount() const {
    return static_cast<int>(std::count_if(houseHeists.begin(), houseHeists.end(),
        [](const HouseHeistData &house) { return house.heistStartTime > 0 && house.stolenMoney > 0; }));
}

bool HouseHeists::ValidLoot(int house, int object) const {
    const HouseHeistData *data = Find(house);
    return data && WithObject(const_cast<HouseHeistData *>(data)->loot, object);
}

int HouseHeists::CanStealLoot(int house, int object) const {
    const HouseHeistData *data = Find(house);
    const HouseLootData *loot = data ? WithObject(const_cast<HouseHeistData *>(data)->loot, object) : nullptr;
    return loot && loot->state == HouseLootState::Available ? loot->cashValue : 0;
}

// Tests a point 0.5 above the position, strictly inside the box. With the centre at height 10 and
// a half size of 2, a position at 7.6 is 1.9 away and inside; one at 7.5 is exactly 2 away and
// outside.
bool HouseHeists::IsPlayerInHouseArea(Vec3 position, int house) const {
    const HouseHeistData *data = Find(house);
    if (!data) return false;
    const Vec3 away = position + Up * 0.5f - data->areaCenter;
    return std::abs(away.x) < data->areaHalfSize.x && std::abs(away.y) < data->areaHalfSize.y &&
           std::abs(away.z) < data->areaHalfSize.z;
}

HouseSafeData *HouseHeists::GetSafeData(int house, int object) {
    HouseHeistData *data = Find(house);
    return data ? WithObject(data->safes, object) : nullptr;
}

// Things and their records

void HouseHeists::SetHouseLootState(int house, int object, HouseLootState state) {
    HouseHeistData *data = Find(house);
    if (HouseLootData *loot = data ? WithObject(data->loot, object) : nullptr) loot->state = state;
}

void HouseHeists::SetHouseSafeState(int house, int object, HouseSafeState state) {
    if (HouseSafeData *safe = GetSafeData(house, object)) safe->state = state;
}

// Does nothing to the things until the interior is fully loaded. The loading routine calls it at
// its end, so a reset or a message that came earlier is not lost.
void HouseHeists::SyncHouseHeistObjects(int house) {
    MakeTable();
    HouseHeistData *data = Find(house);
    const HouseInterior *inside = HouseCreator::Instance ? HouseCreator::Instance->Interior(house) : nullptr;
    if (!data || !inside || !inside->fullyLoaded) return;
    for (const HouseLootData &record : data->loot) {
        HouseObject *object = ObjectOf(*inside, record.objectId);
        if (!object || !object->houseLoot) continue;
        HouseLoot &loot = *object->houseLoot;
        loot.interiorId = house;
        loot.isRandom = record.isRandom;
        loot.cashValue = record.cashValue;
        loot.SetState(record.state);
    }
    for (const HouseSafeData &record : data->safes) {
        HouseObject *object = ObjectOf(*inside, record.objectId);
        if (!object || !object->houseSafe) continue;
        HouseSafe &safe = *object->houseSafe;
        safe.interiorId = house;
        safe.cashValue = record.cashValue;
        safe.availableCash = record.availableCash;
        if (safe.drillCrackedLocation)
            safe.drillCrackedLocation->SetLocalPose(
                record.drillLocalPosition, FromAngles(record.drillLocalEulerAngles));
        safe.hiddenByInteractable = record.hiddenByInteractable;
        safe.SetState(record.state);
    }
    // The flag is set by DeserializeHouseHeistsData before it calls here, so an answer does not
    // lead to another request.
    if (Online() && !data->serverSynced) Tell(&MPClient::RequestHouseHeistUpdate, house);
}

// Online

void HouseHeists::DeserializeHouseHeistsData(const std::uint8_t *message, std::size_t length) {
    MakeTable();
    constexpr int SecondsAtZero = 100;
    for (std::size_t at = 1; at < length;) {
        const int house = message[at];
        HouseHeistData *data = Find(house);
        // An unknown house or a block cut short ends the reading before its record is changed;
        // houses read earlier keep their new state.
        if (!data || at + 3 + data->loot.size() + 5 * data->safes.size() > length) break;
        data->serverSynced = true;
        const auto start = static_cast<std::int16_t>(message[at + 1] | message[at + 2] << 8);
        // A start of 0 means not started and 100 means just now, so 160 is 60 seconds ago. At a
        // game time of 30 that gives -30, which still counts as started in IsHeistStarted.
        data->heistStartTime = start == 0 ? 0 : Time::Now() - static_cast<float>(start - SecondsAtZero);
        at += 3;
        for (HouseLootData &loot : data->loot)
            loot.state = static_cast<HouseLootState>(message[at++]);
        for (HouseSafeData &safe : data->safes) {
            safe.state = static_cast<HouseSafeState>(message[at]);
            // Copied with memcpy because the float can lie at any address in the message. A value
            // that is not finite would spoil the sums of remaining cash, so it becomes 0.
            std::memcpy(&safe.availableCash, message + at + 1, sizeof(float));
            if (!std::isfinite(safe.availableCash)) safe.availableCash = 0;
            at += 5;
        }
        SyncHouseHeistObjects(house);
    }
    Tell(&WeapsStatsUI::UpdateHouseHeistButton);
}

const HearsBytes houseHeists(HouseHeistsDataMessage::Number, [](std::span<const std::uint8_t> bytes) {
    Tell(&HouseHeists::DeserializeHouseHeistsData, bytes.data(), bytes.size());
});

// Raises the house's total only; unlike RecordHouseHeist it leaves the pending cash, the shares
// and the police alone.
void HouseHeists::GiveHeistStolenMoney(int house, int dollars) {
    if (HouseHeistData *data = Find(house)) data->stolenMoney += dollars;
}

void HouseHeists::ResetHousesStolenCash(bool resetHouses) {
    for (int house = 0; ValidInterior(house); ++house) {
        if (resetHouses)
            ResetHouseHeist(house);
        else
            houseHeists[static_cast<std::size_t>(house)].stolenMoney = 0;
    }
}

}
