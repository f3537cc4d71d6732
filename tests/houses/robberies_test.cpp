/*
 * Checks what the house records count as stolen, when they are filled again, and how a safe in the
 * scene keeps its door, its cover and its record in step with its state. The fixture begins a game
 * for one robber and adds the component that holds the records. The first three tests work on
 * those records directly through heists; the others build a safe out of scene objects, set its
 * state and look at the result. What happens over time is checked after Pass or PassFrame.
 */
#include "characters/singleplayer.h"
#include "core/layers.h"
#include "engine/physics.h"
#include "houses/house_heists.h"
#include "houses/house_object.h"
#include "houses/house_safe.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/interactable_object.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "support/progress.h"
#include "support/stand_ins.h"

#include <cstring>
#include <limits>

using namespace engine;
using namespace game;

class HouseRobberies : public ProgressTest {
protected:
    HouseRobberies() {
        PlayAlone(Team::Robbers);
        AddStandIns();
        heists = &SceneObject::New("Robberies").Add<HouseHeists>();
        PassFrame();
    }
    // Gives a reference into the component's own table, so a later read through it sees the
    // current state. at() throws for a house that is not there instead of handing out an empty
    // one.
    HouseHeistData &House() { return heists->houseHeists.at(Number); }

    static constexpr int Number = 0;
    HouseHeists *heists = nullptr;
};

TEST_F(HouseRobberies, TakeWhatLiesThereOnceUntilTheRobberDies) {
    // Taken before the theft, since the expected rest is derived from it: a house of 5000 with a
    // safe of 2000 must show 3000 afterwards.
    const int all = heists->GetHouseRemainingCash(Number);
    HouseSafeData &safe = House().safes.front();
    heists->StartHouseHeist(Number);
    // A theft is told in two calls, one for the state of the thing and one for the money; the
    // checks below look at the result of both.
    heists->SetHouseSafeState(Number, safe.objectId, HouseSafeState::Stolen);
    heists->RecordHouseHeist(Number, safe.cashValue);
    EXPECT_EQ(heists->GetHouseRemainingCash(Number), all - safe.cashValue);
    EXPECT_EQ(heists->GetHeistStolenMoney(Number), safe.cashValue);
    EXPECT_EQ(heists->GetHousesRobberiesCount(), 1);

    // The stolen sum goes back to 0, but the safe must stay Stolen, or the same house could be
    // emptied again at once.
    Singleplayer::Instance->ClearWantedLevel(false, false);
    EXPECT_EQ(heists->GetHeistStolenMoney(Number), 0) << "it was paid out";
    EXPECT_EQ(safe.state, HouseSafeState::Stolen);
    heists->RecordHouseHeist(Number, House().loot.front().cashValue);
    EXPECT_EQ(player::WantedLevel(), 1) << "without an escape nobody would pay for the rest";

    heists->OnWantedEscape(true);
    EXPECT_EQ(safe.state, HouseSafeState::Available);
    // Only a lower bound: the refilled safe must be in the total, whatever the rest of the house
    // holds.
    EXPECT_GE(heists->GetHouseRemainingCash(Number), safe.cashValue);
    EXPECT_FALSE(heists->IsHeistStarted(Number));
}

TEST_F(HouseRobberies, AreForgottenByWhoeverChangesSides) {
    const int all = heists->GetHouseRemainingCash(Number);
    const int object = House().loot.front().objectId;
    heists->StartHouseHeist(Number);
    heists->SetHouseLootState(Number, object, HouseLootState::Stolen);
    heists->RecordHouseHeist(Number, House().loot.front().cashValue);
    heists->OnPlayerChangeTeam();
    // Here the total must be exactly the old one, so the piece of loot counts as lying in its
    // place again.
    EXPECT_EQ(heists->GetHouseRemainingCash(Number), all);
    EXPECT_EQ(heists->pendingStolenCash, 0) << "or the next robbery would wait for no escape";
}

TEST_F(HouseRobberies, AreWhatTheServerSays) {
    PlayOnline(Team::Robbers);
    HouseHeistData &house = House();
    // Builds a whole message: four bytes in front, the second of them the house number, then a
    // state byte for each piece of loot, then a state byte and a float for each safe. Three pieces
    // and one safe make 4 + 3 + 5 = 12 bytes.
    const auto message = [&](float cash) {
        std::vector<std::uint8_t> bytes{0, Number, 130, 0};
        bytes.resize(bytes.size() + house.loot.size(), static_cast<std::uint8_t>(HouseLootState::Stolen));
        for (std::size_t i = 0; i < house.safes.size(); ++i) {
            bytes.push_back(static_cast<std::uint8_t>(HouseSafeState::Cracked));
            bytes.resize(bytes.size() + sizeof cash);
            // The bytes are copied because a float's place in the vector need not be aligned. The
            // index is taken after the resize, so it points at the last four bytes.
            std::memcpy(&bytes[bytes.size() - sizeof cash], &cash, sizeof cash);
        }
        return bytes;
    };
    std::vector<std::uint8_t> bytes = message(1200);
    // One byte less cuts into the cash of the last safe, and the house must not count as synced by
    // such a message.
    heists->DeserializeHouseHeistsData(bytes.data(), bytes.size() - 1);
    EXPECT_FALSE(house.serverSynced) << "the message was cut off";
    heists->DeserializeHouseHeistsData(bytes.data(), bytes.size());
    // All the loot is sent as stolen and adds nothing, so two safes would give 2 * 1200 = 2400.
    EXPECT_EQ(heists->GetHouseRemainingCash(Number), 1200 * static_cast<int>(house.safes.size()));
    EXPECT_EQ(heists->CanStealLoot(Number, house.loot.front().objectId), 0);
    EXPECT_TRUE(heists->IsHeistStarted(Number)) << "though it was before the player came";

    // Comparisons such as cash < 0 are false for NaN, and turning it into an int is undefined, so
    // it has to be caught by itself and count as 0.
    bytes = message(std::numeric_limits<float>::quiet_NaN());
    heists->DeserializeHouseHeistsData(bytes.data(), bytes.size());
    EXPECT_EQ(heists->GetHouseRemainingCash(Number), 0);
}

TEST_F(HouseRobberies, ASafesDoorFollowsItsStateThoughTheHouseIsHidden) {
    SceneObject &house = SceneObject::New("House");
    HouseSafe &safe = house.AddChild("Safe").Add<HouseSafe>();
    safe.houseObject = safe.Object().Add<HouseObject>();
    // The body is kinematic, so forces do not move the door and its angle comes from the safe's
    // code.
    safe.safeDoor = house.AddChild("Door").Add<Body>([](Body &body) { body.SetKinematic(true); });
    const auto yaw = [&] { return safe.safeDoor->Object().LocalAngles().y; };
    PassFrame();

    safe.SetState(HouseSafeState::Cracked);
    house.SetActive(false); // as every house that has just been built
    house.SetActive(true);
    // An angle of 275 is 85 degrees backwards from 0. No frame passes after the house is shown, so
    // the door has to stand open at once.
    EXPECT_NEAR(yaw(), 275, 1);

    safe.SetState(HouseSafeState::Available);
    safe.SetState(HouseSafeState::Cracked);
    // The state changes back 0.3 seconds after the opening began. That movement has to be given
    // up, or it would leave an open door on a safe that is Available.
    Pass(0.3f);
    safe.SetState(HouseSafeState::Available); // the robber died
    Pass(1);
    EXPECT_NEAR(yaw(), 0, 1);
}

TEST_F(HouseRobberies, ASafeTakesADrillAndIsFoundAsItWasLeft) {
    const HouseSafeData &record = House().safes.front();
    SceneObject &robber = SceneObject::New("Robber");
    robber.Add<BoxCollider>();
    robber.Add<Body>([](Body &body) { body.SetKinematic(true); });
    manager->Player = robber;
    PlayerController::Instance->playerCharacterInfo = robber.Add<CharacterInfo>();
    HouseSafe &safe = SceneObject::New("Safe").Add<HouseSafe>();
    // The object id, together with interiorId below, ties this safe to the record; without them
    // the record would not follow what is done to the safe.
    safe.houseObject = safe.Object().Add<HouseObject>([&](HouseObject &object) { object.objectId = record.objectId; });
    safe.safeDoor = SceneObject::New("Door").Add<Body>([](Body &body) { body.SetKinematic(true); });
    // Nothing here is moved from where it was created, so the robber's collider is inside this
    // trigger from the beginning.
    safe.Object().Add<BoxCollider>().SetTrigger(true);
    safe.interiorId = Number;
    safe.cashValue = record.cashValue;
    safe.availableCash = record.availableCash;
    safe.SetState(HouseSafeState::Available);
    // The drill is handed out once under each team. The loop ends with the cops, so the first wait
    // below is that of a cop.
    for (const Team team : {Team::Robbers, Team::Cops}) {
        manager->playerTeam = team;
        FP_WeaponList::Instance->SetDrill(1);
    }
    Pass(11);
    EXPECT_EQ(record.state, HouseSafeState::Available) << "a cop breaks it open";
    manager->playerTeam = Team::Robbers;
    // The same wait as before with only the team changed, so the different outcome is due to the
    // team.
    Pass(11);
    ASSERT_EQ(record.state, HouseSafeState::Cracking);
    EXPECT_EQ(FP_WeaponList::Instance->HaveDrill(), 0) << "the drill is never used up";
    safe.SetState(HouseSafeState::Cracked);
    Pass(15); // of the thirty that it takes
    // Half of the time should leave half of the cash: of 1000 about 500, give or take 50. The
    // record is read, not the safe, because the record is what a returning house is built from.
    EXPECT_NEAR(record.availableCash, record.cashValue / 2, record.cashValue / 20)
        << "it is full again when its house comes back";
}

TEST_F(HouseRobberies, ASafeKeepsItsCoverWhenADrawerIsPulledOutNearIt) {
    HouseSafe &safe = SceneObject::New("Safe").Add<HouseSafe>();
    safe.houseObject = safe.Object().Add<HouseObject>();
    safe.safeDoor = SceneObject::New("Door").Add<Body>([](Body &body) { body.SetKinematic(true); });
    safe.Object().Add<BoxCollider>().SetTrigger(true);
    const auto front = [](Vec3 place) -> InteractableObject & {
        SceneObject &object = SceneObject::New("Front");
        object.SetLayer(layer::InteriorProps);
        object.SetPosition(place);
        object.Add<BoxCollider>();
        return object.Add<InteractableObject>();
    };
    InteractableObject &cover = front(Zero), &drawer = front({0, 0, 3});
    Pass(0.1f);
    EXPECT_EQ(safe.interactableBlocker, &cover);
    // The drawer is now half a unit from the safe. The cover that was found first has to stay the
    // blocker, or the safe would wait for the wrong thing to be opened.
    drawer.Object().SetPosition({0, 0, 0.5f});
    Pass(0.1f);
    EXPECT_EQ(safe.interactableBlocker, &cover);

    safe.SetState(HouseSafeState::Stolen);
    EXPECT_TRUE(cover.IsCoolDown()) << "it hides the open safe";
    safe.SetState(HouseSafeState::Available);
    // Once the safe is Available again the cover must be released, which is checked after two
    // seconds.
    Pass(2);
    EXPECT_FALSE(cover.IsCoolDown()) << "nobody can uncover it a second time";
}
