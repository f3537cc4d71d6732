/*
 * Plays a robber in the running city and passes control to another crew member while house 0 is in
 * use. Each test brings the player into the house, spawns a second crew member through
 * ActorsManager and then calls SinglePlayerCharacters::TakeControl. What is checked afterwards
 * concerns what was left behind: the first body, or the drill on a safe. The waits between the
 * steps give the game time to react to each one.
 */
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/whole_game.h"
#include "engine/input.h"
#include "engine/navigation.h"
#include "houses/house_creator.h"
#include "houses/house_heists.h"
#include "houses/house_interior.h"
#include "houses/house_object.h"
#include "houses/house_safe.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"

#include <algorithm>

using namespace content;
using namespace game;

class HouseCrew : public WholeGame {};

TEST_F(HouseCrew, ComesOutWhenThePlayerGoesOnAsSomebodyInTheStreet) {
    ToCity(Team::Robbers);
    constexpr int House = 0;
    Tour fingers{""};
    const city::Spot before = BeforeHouse(House);
    Appear(fingers, before.position, {0, before.yaw, 0});
    // Bound before the switch, so the last check still looks at the man left in the house and not
    // at whoever is played by then.
    Player3RDCharacter &robber = *PlayerController::Instance->current3RDCharacter;
    fingers.WaitUntil("the door", 5, [] { return static_cast<bool>(PlayerController::Instance->currentDoor); });
    fingers.Wait(0.2f);
    Input::KeyDown("G"); // nothing is built behind it yet
    fingers.Wait(0.1f);
    Input::KeyUp("G");
    EXPECT_EQ(GameManager::Instance->PlayerInHouseInterior(), -1);
    fingers.WaitUntil("the house", 20, [&] { return robber.characterInfo->GetInteriorId() == House; });
    fingers.Wait(1.5f);

    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    // Picks the first member who isn't being played, which needs a crew of at least two.
    Player3RDCharacter &other = **std::find_if(crew.playerCharacters.begin(), crew.playerCharacters.end(),
        [&](const Ref<Player3RDCharacter> &member) { return member != &robber; });
    ActorsManager::Instance->SpawnActor(
        *other.characterAI, Navigation::Nearest(BeforeHouse(House, 0, 5).position, 6).position, Zero);
    fingers.Wait(0.5f);
    crew.TakeControl(other);
    fingers.Wait(10);
    // Without a floor he would have dropped far in the ten seconds waited.
    EXPECT_GT(robber.Position().y, 0) << "he fell out of the hidden house";
}

TEST_F(HouseCrew, TheDrillGoesOnForWhoeverPlaysOnAfterADeath) {
    ToCity(Team::Robbers);
    constexpr int House = 0;
    Tour fingers{""};
    ComeToHouse(fingers, House);
    fingers.Tap("Door handle");
    fingers.Wait(1.5f);
    // A reference into the heist record, so crackProgress read later is the current value. Its
    // objectId is also the index into the interior's objectList.
    const HouseSafeData &safe = HouseHeists::Instance->houseHeists[House].safes.front();
    HouseObject &object =
        *HouseCreator::Instance->Interior(House)->objectList.at(static_cast<std::size_t>(safe.objectId));
    object.houseSafe->SetState(HouseSafeState::Cracking);
    HouseHeists::Instance->StartSafeCracking(House, object);
    fingers.Wait(5);
    player::Himself()->health->TakeDamage(500, Zero, nullptr, true);
    fingers.Wait(2.5f);
    const float done = safe.crackProgress;

    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    Player3RDCharacter &mate = *crew.playerCharacters.at(1);
    // The mate gets the dead man's interior before he is spawned at that spot, so that he counts
    // as being in the same house.
    mate.characterInfo->SetInterior(player::Himself()->GetInterior());
    ActorsManager::Instance->SpawnActor(*mate.characterAI, PlayerPosition::Instance->GetPlayerPosition(true), Zero);
    crew.TakeControl(mate);
    fingers.Wait(2);
    // Must be strictly more: a stopped drill leaves the value equal, and one begun anew would have
    // two seconds of work against at least five.
    EXPECT_GT(safe.crackProgress, done) << "it throws sparks for ever, or begins anew";
}
