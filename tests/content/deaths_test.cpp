/*
 * Plays the whole game in the city and checks what death does to the screen, the crew, the saved
 * goods and the camera. The tests enter as a robber, and all but the one about the houses deal 500
 * damage, more than his 100 health and 100 armour together. Time must pass between a blow and the
 * look at its result, since the game works it out over its frames. The state sits in singletons,
 * so what one life leaves behind meets the next one in the same test, and some checks are about
 * just that.
 */
#include "characters/single_player_characters.h"
#include "content/city/city.h"
#include "content/tour/errand.h"
#include "content/tour/road.h"
#include "content/whole_game.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "menu/menu_button.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_controller.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/teammate_self_heal.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "world/map_streamer.h"

using namespace game;

namespace {

class DeathsTest : public WholeGame {
protected:
    /// House fronts and streets, and the air above them.
    static std::vector<Vec3> Places() {
        std::vector<Vec3> places;
        for (int business : {1, 4, 6})
            places.push_back(content::FrontDoor(business).outside.position);
        for (int i = 0; i < 6; ++i) {
            // For i from 0 to 5, x runs -300, -150, 0, 150, 300 and -300 again, while aside runs
            // 0, 2.5, 5, 7.5, 0 and 2.5. The third and the sixth place lie 7 m up instead of 1.1
            // m, so the sixth differs from the first in spite of the same x.
            const float x = 150.0f * static_cast<float>(i % 5 - 2), aside = 2.5f * static_cast<float>(i % 4);
            places.push_back(content::StretchNear({x, 0, -100}).At(0, aside) + Up * (i % 3 == 2 ? 7.0f : 1.1f));
        }
        return places;
    }
    // After the first 0.3 s it asks up to a hundred times, 0.1 s apart, whether he is in the city.
    // It returns after some 10 s at the latest, whether he has arrived or not.
    static void AppearAt(Vec3 place) {
        GameManager::Instance->SetNextSpawn(place, Zero);
        GameManager::Instance->RespawnNow();
        Pass(0.3f);
        for (int i = 0; i < 100 && !content::InCity(); ++i)
            Pass(0.1f);
    }
};

}

TEST_F(DeathsTest, TheHousesStandWhenHeSeesTheCity) {
    constexpr float Seen = 300, Slow = 1.0f / 15; // metres, seconds a frame
    ToCity(Team::Robbers);
    GameManager::Instance->SetNextSpawn({-150, 5, 0}, Zero);
    GameManager::Instance->RespawnNow();
    // A frame passes before the first question, so that an answer from before the respawn can't
    // end the wait at once.
    do
        PassFrame(Slow);
    while (!content::InCity());
    int missing = 0;
    for (const Ref<MapStreamerBuildings> &block : MapStreamer::Instance->buildings)
        if (block)
            for (const Ref<MapStreamerBuilding> &house : block->buildings)
                missing += Distance(house->Position(), player::Place()) < Seen && !house->IsActiveAndEnabled();
    EXPECT_EQ(missing, 0);
}

/// From the moment on when he has control, before the loading screen has gone and after.
TEST_F(DeathsTest, WhoIsKilledAsHeAppearsStandsOrSeesThatHeIsDead) {
    ToCity(Team::Robbers);
    Pass(1);
    for (int frames = 0; frames < 30; frames += 5) {
        GameManager::Instance->RespawnNow();
        const FP_Controller &feet = *PlayerController::Instance->fp_Controller;
        Pass(0.5f);
        for (int i = 0; i < 3000 && !feet.canControl; ++i)
            PassFrame();
        for (int i = 0; i < frames; ++i)
            PassFrame();
        player::Himself()->health->TakeDamage(500, Zero, nullptr, true);
        Pass(1);
        // Whether the blow kills him is left open, but not both or neither: he lives without the
        // death screen or is dead with it, and he has control exactly when he lives.
        EXPECT_NE(player::Lives(), DeathUI::Instance->DeathScreenVisible()) << frames;
        EXPECT_EQ(player::Lives(), feet.canControl) << frames;
    }
}

TEST_F(DeathsTest, WhoGoesOnAsAMateAndBackHasHisArmourStill) {
    ToCity(Team::Robbers);
    Pass(1);
    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    ASSERT_GT(crew.playerCharacters.size(), 1u);
    // He slips into member 1 and then into member 0, who is the front one that falls below.
    for (const int member : {1, 0})
        crew.TakeControl(*crew.playerCharacters[static_cast<std::size_t>(member)]);
    EXPECT_EQ(player::Himself()->health->GetArmour(), 100);

    Player3RDCharacter &fallen = *crew.playerCharacters.front();
    // He dies in the middle of a task, so that the check after the change can tell whether the
    // task was ended with him.
    player::Himself()->animations->SetTask(CharacterTask::Planting);
    player::Himself()->health->TakeDamage(500, Zero, nullptr, true);
    Pass(2.5f);
    const float height = fallen.Position().y;
    content::Tour("").Tap("Take control");
    Pass(4);
    EXPECT_NE(PlayerController::Instance->current3RDCharacter, &fallen);
    EXPECT_NEAR(fallen.Position().y, height, 0.3f) << "revived he would stand up below the street";
    EXPECT_EQ(fallen.characterInfo->animations->currentTask, CharacterTask::None) << "he plants in the air";

    // The mates fall before he does, so that at his own death there is no living member to change
    // to.
    for (const Ref<Player3RDCharacter> &member : crew.playerCharacters)
        member->characterInfo->health->TakeDamage(500, Zero, nullptr, true);
    player::Himself()->health->TakeDamage(500, Zero, nullptr, true);
    Pass(3);
    EXPECT_FALSE(DeathUI::Instance->respawnButton->Interactable()) << "nobody is left to choose";
    AppearAt(content::StretchNear({0, 0, -100}).At(0) + Up);
    // Who he is after the respawn is not taken for granted: the mate is member 1 if he is member
    // 0, and member 0 otherwise. The money goes to the mate's index.
    const bool first = PlayerController::Instance->current3RDCharacter == crew.playerCharacters[0];
    const Player3RDCharacter &mate = *crew.playerCharacters[first ? 1 : 0];
    PlayerData::Instance->GivePlayerMoney(1000, Number(Team::Robbers), first ? 1 : 0);
    mate.characterInfo->health->SetArmour(0);
    const int money = player::Money();
    // The stored text must differ as soon as the healing starts and be the old one again after 5.5
    // s.
    const std::string carried = Settings::GetText("r_special_weaps");
    mate.selfHeal->TryStartSelfHeal();
    EXPECT_TRUE(mate.selfHeal->IsHealing());
    EXPECT_EQ(player::Money(), money) << "he pays for his mate's armour";
    EXPECT_NE(Settings::GetText("r_special_weaps"), carried);
    Pass(5.5f);
    EXPECT_EQ(Settings::GetText("r_special_weaps"), carried) << "what he has used is there again in the next game";
    player::Himself()->health->TakeDamage(500, Zero, nullptr, true);
    Pass(3);
    EXPECT_TRUE(DeathUI::Instance->respawnButton->Interactable()) << "it was locked in an earlier life";
}

/// The reaper stands over him.
TEST_F(DeathsTest, NobodyPushesTheEyeOfTheDeadAbout) {
    ToCity(Team::Robbers);
    Pass(1);
    player::Himself()->health->TakeDamage(500, Zero, nullptr, true);
    Pass(3);
    const SceneObject &eye = PlayerController::Instance->PlayerCamera->Object();
    const Vec3 rest = eye.Position();
    SceneObject &other = SceneObject::New("Somebody");
    other.SetPosition(player::Place() + Right * 0.8f);
    other.SetLayer(layer::Character);
    Body &feet = other.Add<Body>([](Body &body) { body.SetKinematic(true); });
    other.Add<CapsuleCollider>();
    // From 0.8 m away at 0.1 m a frame the stranger arrives after about eight frames and spends
    // the rest of the ninety on the same spot. Being kinematic he isn't held up by other bodies,
    // so whatever can yield to him is shoved.
    for (int frame = 0; frame < 90; ++frame) {
        feet.MoveTo(MoveTowards(other.Position(), player::Place(), 0.1f));
        PassFrame();
    }
    EXPECT_LT(Distance(eye.Position(), rest), 1.5f);
}

TEST_F(DeathsTest, TheEyeOfTheDeadSoonRestsOnTheGround) {
    ToCity(Team::Robbers);
    Pass(1);
    const PlayerController &player = *PlayerController::Instance;
    const SceneObject &eye = player.PlayerCamera->Object();
    constexpr LayerMask Solid = Bits(layer::Default, layer::Terrain, layer::InteriorCollider);
    content::Tour fingers{""};
    int restless = 0, deaths = 0;
    for (const Vec3 place : Places()) {
        SCOPED_TRACE(fmt::format("{}, {}, {}", place.x, place.y, place.z));
        AppearAt(place);
        // The third, sixth and ninth deaths follow right on a jump; the sixth and ninth places are
        // also the two that lie 7 m up.
        if (++deaths % 3 == 0) fingers.Hold("Jump", 0.15f);
        const float height = eye.Position().y;
        player.playerCharacterInfo->health->TakeDamage(500, {120, 30, 60}, nullptr, true);
        Pass(0.1f);
        EXPECT_LT(eye.Position().y, height + 0.3f) << "leaps up";
        Pass(3.4f);
        const Pose before{eye.Position(), eye.Rotation()};
        Pass(0.3f);
        // A quaternion and its negative are the same rotation, hence the abs. The product is the
        // cosine of half the angle between the two, so 0.9998 stands for a turn of about 2.3
        // degrees.
        const float turned = std::abs(glm::dot(before.rotation, eye.Rotation()));
        restless += Distance(before.position, eye.Position()) > 0.03f || turned < 0.9998f;
        EXPECT_TRUE(Physics::InSphere(eye.Position(), 0.09f, Solid).empty());
        EXPECT_TRUE(Physics::Ray(eye.Position(), -Up, 1, Solid)) << "at " << eye.Position().y;
    }
    EXPECT_LE(restless, 1) << "a car may have hit one of them";
}
