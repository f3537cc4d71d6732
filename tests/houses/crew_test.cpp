#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/whole_game.h"
#include "engine/navigation.h"
#include "houses/door.h"
#include "houses/interiors.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"

#include <algorithm>

using namespace content;
using namespace game;

class HouseCrew : public WholeGame {};

TEST_F(HouseCrew, ComesOutWhenThePlayerGoesOnAsSomebodyInTheStreet) {
    ToCity(Team::Robbers);
    constexpr std::size_t Number = 0;
    const city::Spot &wall = city::TheCity().houses.at(Number).doors.front();
    const auto before = [&](float metres) {
        return wall.position + FromAngles(0, wall.yaw, 0) * Vec3(0, 0, metres) + Up * 1.1f;
    };
    Tour fingers{""};
    Appear(fingers, before(0.9f), {0, wall.yaw + 180, 0});
    PlayerController &player = *PlayerController::Instance;
    fingers.WaitUntil("the house to be built", 40, [&] {
        return player.currentDoor && player.currentDoor->interiorConfig && player.currentDoor->interiorConfig->interior;
    });
    fingers.Wait(1);
    fingers.Tap("Door handle");
    fingers.Wait(1.5f);
    Player3RDCharacter &robber = *player.current3RDCharacter;
    ASSERT_EQ(robber.characterInfo->GetInteriorId(), static_cast<int>(Number));

    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    Player3RDCharacter &other = **std::find_if(crew.playerCharacters.begin(), crew.playerCharacters.end(),
        [&](const Ref<Player3RDCharacter> &member) { return member != &robber; });
    ActorsManager::Instance->SpawnActor(*other.characterAI, Navigation::Nearest(before(5), 6).position, Zero);
    fingers.Wait(0.5f);
    crew.TakeControl(other);
    fingers.Wait(10);
    EXPECT_GT(robber.Position().y, 0) << "he fell out of the hidden house";
}
