/*
 * Checks how a change of money runs through the labels on the screen. The fixture puts a disabled
 * manager with two labels in place of the game's own; tests set the player's money, let time pass
 * and read the labels.
 */
#include "engine/ui.h"
#include "support/progress.h"
#include "support/stand_ins.h"

using namespace game;

namespace {

/// The money on the screen, without the rest of the game.
class MoneyTest : public ProgressTest {
protected:
    MoneyTest() {
        // Cleared so that a second manager can be made and take its place.
        GameManager::Instance = nullptr;
        manager = &SceneObject::New("manager").Add<GameManager>([](GameManager &made) { made.SetEnabled(false); });
        SceneObject &canvas = ui::NewCanvas("canvas", nullptr, 1);
        for (const char *name : {"main", "purse"})
            manager->moneyText.emplace_back(ui::NewLabel(canvas, name, {0.5f, 0.5f}, {0, 0}, {200, 30}, ""));
        Begin();
        AddStandIns();
    }
    std::string Shown(std::size_t label) const { return manager->moneyText[label]->Text(); }
};

}

TEST_F(MoneyTest, IsCountedToTheLastDollar) {
    PlayAlone(Team::Robbers);
    manager->UpdatePlayerMoney(true, 3000);
    // The sums rise, fall to 0 and pass 16777216, above which a float no longer holds every whole
    // number: 49999999 would become 50000000.
    for (const int money : {3001, 4100, 0, 50000000, 50000020, 49999999}) {
        player->SetPlayerMoney(money);
        if (money == 4100) {
            // No time has passed since 3001, so the count has begun but not arrived.
            EXPECT_EQ(Shown(0), "$3100");
        }
        Pass(money > 1000000 ? 6 : 1.5f); // a large fortune takes longer
        EXPECT_EQ(Shown(0), "$" + std::to_string(money));
        EXPECT_FALSE(manager->moneyRoutine.Running());
    }
}

TEST_F(MoneyTest, IsShortOnlineAndAtOnceWhereNobodySeesIt) {
    PlayOnline(Team::Cops);
    manager->moneyText[1]->Object().SetActive(false);
    player->SetPlayerMoney(1234567);
    // The hidden label gets the full sum at once; the visible one counts and ends in the short
    // form, cut and not rounded.
    EXPECT_EQ(Shown(1), "$1234567");
    Pass(1.5f);
    EXPECT_EQ(Shown(0), "$1.2M");
}
