#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/scenes/game_scene.h"
#include "content/tour/road.h"
#include "content/tour/robberies.h"
#include "core/game_manager.h"
#include "core/player_data.h"
#include "engine/jobs.h"
#include "engine/ui.h"
#include "heists/heists_manager.h"
#include "heists/robber_shop.h"
#include "heists/robber_vault.h"
#include "houses/door.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/player_position.h"
#include "support/world.h"
#include "ui/objectives_ui.h"
#include "ui/stats_ui.h"
#include "ui/win_screen_ui.h"

#include <algorithm>

using namespace game;

namespace {

/// The whole game, and a robber in it.
class RobberiesTest : public World {
protected:
    RobberiesTest() {
        content::RegisterScenes();
        Scenes::Load("GameController");
        fingers.WaitUntil("the main menu", 60, [] {
            Jobs::WaitForAll();
            return content::InMenu();
        });
        content::BeginAnew(fingers);
    }

    template <class T = BusinessRobbery> static T &Robbery(int business) {
        return HeistsManager::Instance->heists.at(static_cast<std::size_t>(business)).robberHeist->Need<T>();
    }
    static void Stand(Vec3 place) {
        PlayerPosition::Instance->SetPlayerPosition(place + Up, false, false);
        Pass(0.3f);
    }
    static void Escape() {
        Singleplayer::Instance->ClearWantedLevel(true, false);
        Pass(0.1f);
    }
    static std::string Told() { return ObjectivesUI::Instance->notificationTitle->Text(); }

    content::Tour fingers{""};
    static constexpr int Bank = 5;
};

}

TEST_F(RobberiesTest, AGasStationIsRobbedFromTheStreetToTheWinScreen) {
    PlayerData &player = *PlayerData::Instance;
    const int before = player.GetPlayerMoney();
    content::RobberyPlay play(fingers, 1);
    play.GoThere();
    play.GoIn();
    play.TakeAll();
    EXPECT_GE(play.robbery.totalCashStolen, 2000);
    EXPECT_LT(play.robbery.totalCashStolen, 4200); // what the last frame takes beyond comes on top
    const int share = StatsUI::Instance->GetHeistMoney();
    EXPECT_GT(share, 600) << "a third at least";
    play.Escape();
    play.Finish();
    EXPECT_EQ(player.GetHeistStatus(Number(Team::Robbers), 1), 1) << "one star to earn, and nobody was lost";
    EXPECT_EQ(player.GetPlayerMoney(), before + share);

    content::BeginAnew(fingers);
    EXPECT_EQ(Robbery(1).heistComplete, 1) << "the next game remembers it";
    EXPECT_TRUE(Robbery(1).heistAvailable);
}

/// Cases and a safe, a vault, a console, a police station.
TEST_F(RobberiesTest, BigBusinessesAreRobbedToTheLastDollar) {
    PlayerData &player = *PlayerData::Instance;
    for (int business : {3, Bank, 7, 8}) {
        content::RobberyPlay play(fingers, business);
        play.hasty = true;
        play.GoThere();
        const int before = player.GetPlayerMoney();
        play.GoIn();
        play.TakeAll();
        const int share = StatsUI::Instance->GetHeistMoney();
        play.Escape();
        const bool lost = std::any_of(play.robbery.teamCashLost.begin(), play.robbery.teamCashLost.end(),
            [](int cash) { return cash > 0; }); // the police may get a teammate
        play.Finish();
        const int most = business == 3 ? 2 : 3;
        EXPECT_EQ(player.GetHeistStatus(Number(Team::Robbers), business), most - (lost ? 1 : 0)) << business;
        EXPECT_EQ(player.GetPlayerMoney(), before + share) << business;
        EXPECT_GT(share, 5000) << business;
    }
}

TEST_F(RobberiesTest, ABrokenOffRobberyLeavesTheBankWhole) {
    auto &bank = Robbery<RobberBank>(Bank);
    const Vec3 away = bank.places.centre + Vec3(0, 0, 130);
    const auto begin = [&] {
        Stand(bank.places.swatSpawns[0].position);
        Pass(0.5f);
        ASSERT_TRUE(bank.heistRunning);
        FP_WeaponList::Instance->SetC4(2);
        Stand(bank.places.plantBombObjective - Up);
        Pass(3);
        ASSERT_TRUE(bank.actionRoutine.Running()) << "he plants the bomb";
    };
    const auto expectWhole = [&](const char *after) {
        Pass(1);
        EXPECT_TRUE(bank.heistAvailable) << after;
        EXPECT_FALSE(bank.heistRunning || bank.actionRoutine.Running() || bank.blowRoutine.Running()) << after;
        EXPECT_EQ(bank.heistStep, 0) << after;
        EXPECT_TRUE(bank.safeDoor && bank.safeDoor->IsActive()) << after;
        EXPECT_TRUE(bank.theCash && !bank.theCash->IsActive()) << after;
        EXPECT_TRUE(bank.worker && bank.worker->characterInfo->IsAlive()) << after;
    };

    begin();
    bank.worker->characterInfo->health->TakeDamage(1000, Zero, nullptr, true);
    Stand(away);
    Pass(1);
    EXPECT_NE(Told().find("Robbery Failed!"), std::string::npos);
    EXPECT_FALSE(bank.heistAvailable) << "closed until the police give up";
    Escape();
    expectWhole("leaving");

    begin();
    for (int second = 0; second < 20 && bank.heistStep < 3; ++second) {
        for (const Ref<CharacterInfo> &guard : std::vector(SinglePlayerCharacters::Instance->playerEnemies))
            if (guard) guard->health->TakeDamage(1000, Zero, nullptr, true); // they would push him away
        if (!bank.actionRoutine.Running()) Stand(bank.places.plantBombObjective - Up);
        Pass(1);
    }
    ASSERT_EQ(bank.heistStep, 3) << "planted";
    Stand(away);
    Pass(12);
    EXPECT_TRUE(bank.safeDoor->IsActive()) << "the bomb does not go off when nobody robs the bank any more";
    Escape();
    expectWhole("leaving a planted bomb");

    begin();
    GameManager::Instance->playerCharacterInfo->health->TakeDamage(1000, Zero, nullptr, true);
    Pass(0.5f);
    EXPECT_FALSE(bank.actionRoutine.Running()) << "the dead plant nothing";
    fingers.WaitUntil(
        "the next life", 60, [] { return GameManager::Instance->playerCharacterInfo->IsAlive() && content::InCity(); });
    Stand(bank.places.centre + Vec3(0, 0, 60));
    expectWhole("death");

    begin();
    GameManager::Instance->ChangePlayerTeam();
    fingers.WaitUntil(
        "the other team", 60, [] { return GameManager::Instance->playerTeam == Team::Cops && content::InCity(); });
    EXPECT_FALSE(bank.heistCreated || bank.heistAvailable || bank.progressRoutine.Running());
    GameManager::Instance->ChangePlayerTeam();
    fingers.WaitUntil(
        "the old team", 60, [] { return GameManager::Instance->playerTeam == Team::Robbers && content::InCity(); });
    Stand(bank.places.centre + Vec3(0, 0, 60));
    expectWhole("changes of team");
    begin();
}

/// Who changes sides in the middle of it finds the place whole, also where cops have no mission.
TEST_F(RobberiesTest, ACopFindsDoorsOpenAndGlassWhole) {
    auto &shop = Robbery<RobberWatchShop>(6);
    shop.cases.jewelleryData[0].destroyed = true;
    for (BusinessRobbery *robbery : {static_cast<BusinessRobbery *>(&shop), &Robbery(8)}) {
        Stand(robbery->places.centre + Vec3(0, 0, 40));
        Pass(1);
        robbery->StartHeist();
        robbery->ForceEndHeist();
        robbery->RemoveHeist();
        ASSERT_TRUE(robbery->doors[0]);
        EXPECT_FALSE(robbery->doors[0]->isLocked) << robbery->heistId;
    }
    EXPECT_FALSE(shop.cases.jewelleryData[0].destroyed);
}

TEST_F(RobberiesTest, AnArmedClerkStandsUpToFight) {
    BusinessRobbery &station = Robbery(0);
    Stand(station.places.centre + Vec3(0, 0, 20));
    Pass(1);
    station.StartHeist();
    ASSERT_TRUE(station.worker);
    EXPECT_EQ(station.worker->characterInfo->animations->currentOtherAnimation, OtherAnimation::None);
}

TEST_F(RobberiesTest, AnEscapeIsGraded) {
    struct Case {
        int business, stolen, all, lostBy, stars;
        const char *remark;
    };
    const char *smooth = "Everything went smoothly! You robbed them of everything!",
               *rushed = "You rushed and left money behind!", *one = "You left a teammate behind and lost some money!",
               *more = "You left your teammates behind and lost some money!";
    for (const Case &one : {Case{Bank, 29999, 60000, 0, 1, rushed}, Case{Bank, 30000, 60000, 0, 2, rushed},
             Case{Bank, 60000, 60000, 1, 2, one}, Case{Bank, 60000, 60000, 2, 2, more},
             Case{Bank, 10, 60000, 1, 0, one}, Case{Bank, 60000, 60000, 0, 3, smooth},
             Case{2, 25000, 25000, 0, 2, smooth}, Case{2, 24999, 25000, 0, 1, rushed},
             Case{8, 75000, 75000, 0, 3, smooth}, Case{0, 2000, 700, 0, 0, rushed}}) {
        BusinessRobbery &robbery = Robbery(one.business);
        Stand(robbery.places.centre + Vec3(0, 0, 40));
        robbery.StartHeist();
        robbery.totalCashStolen = static_cast<float>(one.stolen);
        robbery.totalCashAvailable = one.all;
        robbery.teamCashLost.assign(3, 0);
        for (int i = 0; i < one.lostBy; ++i)
            robbery.teamCashLost[static_cast<std::size_t>(i)] = 500;
        StatsUI::Instance->GiveHeistMoney(100, false);
        const int best = std::max(robbery.heistComplete, one.stars);
        Escape();
        const GrandHeistBoxInfo &box = WinScreenUI::Instance->grandHeists.at(0);
        const std::string which = fmt::format("{}: {} of {}, {} lost", one.business, one.stolen, one.all, one.lostBy);
        EXPECT_NE(box.extraInfo->Text().find(one.remark), std::string::npos) << which << ": " << box.extraInfo->Text();
        EXPECT_NEAR(box.starsFull->fill, 0.33f * static_cast<float>(one.stars), 0.01f) << which;
        EXPECT_EQ(robbery.heistComplete, best) << which;
        EXPECT_EQ(PlayerData::Instance->GetHeistStatus(Number(Team::Robbers), one.business), best) << which;
        EXPECT_TRUE(robbery.heistAvailable) << which;
        WinScreenUI::Instance->Hide();
    }
}

TEST_F(RobberiesTest, TheWinScreenCountsToTheLastDollar) {
    WinScreenUI &win = *WinScreenUI::Instance;
    const auto height = [&] { return win.dialogRect->SizeDelta().y; };
    const auto celebrate = [&](int money) {
        win.Show("Robbery Complete", "You are richer!", money);
        fingers.WaitUntil("the end of the celebration", 30, [&] { return win.closeButton->IsActive(); });
        EXPECT_EQ(win.moneyText->Text(), "+$" + std::to_string(money));
        fingers.Tap("Close");
        EXPECT_FALSE(win.IsVisible());
    };
    win.Clear();
    celebrate(15);
    EXPECT_EQ(height(), 78);
    win.AddHouseHeistsComplete(1, 400);
    celebrate(4999);
    EXPECT_EQ(height(), 117);
    win.AddGrandHeistComplete("Bank", 1, 3, "");
    win.AddGrandHeistComplete("Casino", 3, 3, "");
    celebrate(10000);
    EXPECT_EQ(height(), 140);
}
