/*
 * Tests the layers drawn over the game: dialogs, death screen, statistics, panels for weapon and
 * vehicle, objectives and the loading screen. ScreenTest supplies a camera and a player with
 * little more than health, and each derived fixture builds one layer on top and keeps a pointer to
 * it. The tests call a layer as the game would, let simulated time pass, and compare sizes,
 * colours and visibility. Many of them check just before and just after a moment at which
 * something should change, so their waiting times belong together.
 */
#include "content/scenes/screen.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/weapons.h"
#include "engine/graphics.h"
#include "menu/hold_to_load.h"
#include "menu/loading_screen.h"
#include "menu/menu_button.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "support/stand_ins.h"
#include "support/world.h"
#include "ui/death_ui.h"
#include "ui/dialogs_ui.h"
#include "ui/objectives_ui.h"
#include "ui/single_button.h"
#include "ui/stats_ui.h"
#include "ui/vehicle_fuel_ui.h"
#include "ui/vehicle_siren_ui.h"
#include "ui/weaps_stats_ui.h"
#include "vehicles/vehicle_siren.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

using namespace content;

namespace {

/// The game's own layers, with a player of whom only body and health are there.
class ScreenTest : public World {
protected:
    ScreenTest() {
        SceneObject::New("colours").Add<GameColors>();
        game.uiCamera = &SceneObject::New("camera").Add<Camera>();
        SceneObject &body = SceneObject::New("player");
        player = &body.Add<CharacterInfo>();
        health = &body.Add<CharacterHealth>();
        health->SetHealth(100, 0);
        // The rest of the player sleeps: the screen only reads from it
        SceneObject &sleeping = SceneObject::New("sleeping");
        // Switched off before the components are added, so they don't start running. The static
        // instances are therefore set by hand, and the layers built later find them there.
        sleeping.SetActive(false);
        PlayerController::Instance = controller = &sleeping.Add<PlayerController>();
        GameManager::Instance = manager = &sleeping.Add<GameManager>();
        PlayerPosition::Instance = &sleeping.Add<PlayerPosition>();
        controller->playerCharacterInfo = *player;
        manager->playerCharacterInfo = *player;
        AddStandIns();
    }

    GameScene game{Scenes::ForNew()};
    CharacterInfo *player = nullptr;
    CharacterHealth *health = nullptr;
    PlayerController *controller = nullptr;
    GameManager *manager = nullptr;
};

// Makes a loading screen with just its two texts, which are assigned in the callback that Add
// receives.
LoadingScreen &MakeLoadingScreen() {
    SceneObject &canvas = ui::NewCanvas("loading", nullptr, 1);
    return canvas.Add<LoadingScreen>([&](LoadingScreen &made) {
        made.loadingText = ui::NewLabel(canvas, "text", {0, 0}, {0, 0}, {9, 9}, "");
        made.titleText = ui::NewLabel(canvas, "title", {0, 0}, {0, 0}, {9, 9}, "");
    });
}

/// Whether a finger could see it.
bool Seen(const Graphic &part) { return part.IsActiveAndEnabled(); }

}

// Dialogs

class DialogsTest : public ScreenTest {
protected:
    DialogsTest() {
        MakeDialogs(game);
        dialogs = DialogsUI::Instance.Get();
    }
    // The canvas is shared by the small dialog and the heist dialog, so it tells whether either of
    // them is open.
    bool LayerOn() const { return dialogs->dialogsCanvas->IsEnabled(); }
    Vec2 Size() const { return dialogs->smallDialog.dialogRect->Size(); }
    DialogsUI *dialogs = nullptr;
};

TEST_F(DialogsTest, TheLayerIsOnWhileAnythingIsOpen) {
    dialogs->ShowSmallDialog("Once", "Ok", "");
    dialogs->ShowSmallDialog("Again", "Ok", "");
    dialogs->ShowCopHeistDialog(nullptr, nullptr, "Armed Robbery", "", 3, 2);
    // The small dialog was shown twice and the heist dialog is still open, so the canvas has to
    // stay on here. It goes off once both kinds are closed.
    dialogs->HideSmallDialog();
    EXPECT_TRUE(LayerOn());
    dialogs->HideSmallDialog();
    dialogs->HideCopHeistDialog();
    EXPECT_FALSE(LayerOn());
    dialogs->ShowSmallDialog("Before death", "Ok", "");
    dialogs->HideAllDialogs();
    EXPECT_FALSE(LayerOn());
    EXPECT_FALSE(dialogs->smallDialog.active);
}

TEST_F(DialogsTest, EveryButtonRunsItsOwnHandlersOnce) {
    struct Case {
        int button;
        int confirmed, cancelled, closed;
    };
    // The numbers are the button, then how often the confirm, cancel and close handlers run.
    // Buttons 1 and 3 both confirm, 2 cancels, 4 closes, and 9 runs none of them, yet the dialog
    // goes away all the same.
    for (const Case &one : {Case{1, 1, 0, 0}, {2, 0, 1, 0}, {3, 1, 0, 0}, {4, 0, 0, 1}, {9, 0, 0, 0}}) {
        int confirmed = 0, cancelled = 0, closed = 0, early = 0;
        // Showing a dialog drops the handlers of the one before. Callers therefore have to add
        // theirs after ShowSmallDialog, as the next three are.
        dialogs->SmallDialogConfirmEvent.Add(dialogs, [&] { ++early; });
        dialogs->ShowSmallDialog("Sure?", "Yes", "No");
        dialogs->SmallDialogConfirmEvent.Add(dialogs, [&] { ++confirmed; });
        dialogs->SmallDialogCancelEvent.Add(dialogs, [&] { ++cancelled; });
        dialogs->SmallDialogCloseEvent.Add(dialogs, [&] { ++closed; });
        dialogs->SmallDialogButtonPressed(one.button);
        // The second press comes without a frame in between, like a double tap, and must not run
        // the handlers again.
        dialogs->SmallDialogButtonPressed(one.button);
        EXPECT_EQ(early, 0) << "added before the dialog was shown";
        EXPECT_EQ(confirmed, one.confirmed) << one.button;
        EXPECT_EQ(cancelled, one.cancelled) << one.button;
        EXPECT_EQ(closed, one.closed) << one.button;
        EXPECT_FALSE(LayerOn());
    }
}

TEST_F(DialogsTest, TheSmallDialogFitsItsTexts) {
    // Without buttons the width is 100 and the height is 31 more than the title needs. Two buttons
    // ask for 275, and a text of 400 letters widens the dialog no further than 334.
    dialogs->ShowSmallDialog("Hi", "", "");
    EXPECT_FLOAT_EQ(Size().x, 100);
    EXPECT_FLOAT_EQ(Size().y, 31 + dialogs->smallDialog.titleText->PreferredHeight());
    dialogs->ShowSmallDialog("Hi", "Yes", "No");
    EXPECT_FLOAT_EQ(Size().x, 275);
    dialogs->ShowSmallDialog("Hi", std::string(400, 'w'), "Yes", "No", true);
    EXPECT_FLOAT_EQ(Size().x, 334);
    EXPECT_TRUE(dialogs->smallDialog.closeButton->IsActive());
}

TEST_F(DialogsTest, EarnedStarsLieOverThoseOfTheDifficulty) {
    struct Case {
        int difficulty, earned;
        bool emptyRow, earnedRow;
    };
    // With 2 of 3 stars earned both rows are seen, the earned one over the empty one. With 3 of 3
    // the empty row is switched off, and with none earned the upper row is.
    for (const Case &one : {Case{3, 0, true, false}, {3, 2, true, true}, {3, 3, false, true}, {1, 0, true, false}}) {
        dialogs->ShowCopHeistDialog(nullptr, nullptr, "Armed Robbery", "", one.difficulty, one.earned);
        EXPECT_EQ(Seen(*dialogs->copHeistDialog.starsClear), one.emptyRow) << one.difficulty << one.earned;
        EXPECT_EQ(Seen(*dialogs->copHeistDialog.stars), one.earnedRow) << one.difficulty << one.earned;
        dialogs->HideCopHeistDialog();
    }
}

// Damage and death

class DeathScreenTest : public ScreenTest {
protected:
    DeathScreenTest() {
        MakeDeathScreen(game);
        death = DeathUI::Instance.Get();
        PassFrame();
    }
    // Every shot comes from the same object, so only the number tells the shooters apart.
    void ShotBy(int shooter, bool hit) { player->OnShotInfo(&controller->Object(), shooter, hit); }
    DeathUI *death = nullptr;
};

TEST_F(DeathScreenTest, TheButtonCountsDownToTheNextLife) {
    death->ShowDeathScreen(0);
    death->ShowDeathScreen(1);
    death->ShowDeathScreenCharacters(5);
    Pass(0.2f);
    // The seconds stand inside a colour tag, so the whole marked-up text is compared, with the
    // colour taken from GameColors.
    const auto counts = [&](const char *seconds) {
        return death->respawnButton->buttonText->Text() ==
               "respawn in <color=#" + GameColors::ColorToHexString(GameColors::Instance->robberRed) + ">" + seconds +
                   "</color> seconds";
    };
    EXPECT_TRUE(counts("5"));
    // After 0.2 seconds 4.8 of the 5 are left and the button says 5; after 3.2 seconds 1.8 are
    // left and it says 2. A second that has begun is still shown.
    Pass(3);
    EXPECT_TRUE(counts("2")) << death->respawnButton->buttonText->Text();
    EXPECT_TRUE(death->BloodScreen());
    death->HideDeathScreen();
    EXPECT_FALSE(
        death->DeathScreenVisible() || death->BloodScreen() || death->deathCharactersRect->Object().IsActive());
}

TEST_F(DeathScreenTest, BloodFadesWithinTwoSeconds) {
    health->TakeDamage(10, Zero, nullptr, false);
    // The two checks lie at 1.8 and 2.2 seconds, on either side of the two seconds that the blood
    // lasts.
    Pass(1.8f);
    EXPECT_TRUE(death->BloodScreen());
    Pass(0.4f);
    EXPECT_FALSE(death->BloodScreen());
}

TEST_F(DeathScreenTest, AKillersNameIsShownAsHeTypedIt) {
    const std::string name = "<size=900><color=red>Bo</b>";
    // Plain has to disarm the tags in the name while the colour tag put around it still works. If
    // the size tag took effect, the width would be far from that of the plain label below.
    death->ShowMPKilledBy("<color=#FF0000>" + Label::Plain(name) + "</color>", 3);
    Label &honest =
        ui::NewLabel(death->Object(), "honest", {0.5f, 0.5f}, {0, 0}, {220, 28}, name, death->mpKilledByName->size);
    // With rich text off the tags are drawn as letters, which is how the name was typed. Weight
    // and size have to match the killer's label, or the measurements could not be compared.
    honest.rich = false;
    honest.bold = true;
    EXPECT_NEAR(death->mpKilledByName->PreferredWidth(), honest.PreferredWidth(), 1);
    EXPECT_NEAR(death->mpKilledByName->PreferredHeight(600), honest.PreferredHeight(600), 1);
}

// The name is the same both times, so the weapon alone decides which word appears.
TEST_F(DeathScreenTest, WhoIsArrestedIsNotCalledDead) {
    death->ShowMPKilledBy("Ivo", weapon::Handcuffs);
    EXPECT_EQ(death->diedText->Text(), "ARRESTED");
    death->HideDeathScreen();
    death->ShowMPKilledBy("Ivo", weapon::Deagle);
    EXPECT_EQ(death->diedText->Text(), "YOU DIED");
}

TEST_F(DeathScreenTest, FiveArrowsPointAtThoseWhoShoot) {
    for (int shooter = 1; shooter <= 5; ++shooter)
        ShotBy(shooter, shooter == 2);
    ShotBy(2, false); // a miss leaves the red arrow
    // Shooter 2 sits in slot 1, as the shooters took the slots in order. His later miss must not
    // take back the hit already marked there.
    EXPECT_TRUE(death->shotIndicatorHits[1]);
    // All five slots are taken, so 6 replaces the shooter in slot 0 and 7 the one in slot 1, while
    // 3, 4 and 5 keep theirs.
    ShotBy(6, true);
    ShotBy(7, true);
    EXPECT_EQ(death->shotIndicatorShooters, (std::array{6, 7, 3, 4, 5}));
    Pass(1.2f);
    // A zero marks a free slot, which is why shooters are numbered from 1. With all slots free
    // again the next shooter lands in slot 0.
    EXPECT_EQ(death->shotIndicatorShooters, (std::array<int, 5>{}));
    ShotBy(1, true);
    EXPECT_TRUE(Seen(*death->shotsDirImages[0]));
    // Death hides the arrow already shown, and the shot that follows must not bring up another.
    death->ShowDeathScreen(0);
    PassFrame();
    ShotBy(2, true); // at his body
    EXPECT_FALSE(Seen(*death->shotsDirImages[0]) || Seen(*death->shotsDirImages[1])) << "behind YOU DIED";
}

TEST_F(DeathScreenTest, AnArrowPointsToWhereTheShotCameFrom) {
    struct Case {
        Vec3 shooter;
        Vec2 side; // of the screen's middle
    };
    int number = 0;
    // The player looks along positive z, so a shooter ahead belongs at the top of the screen and
    // one at positive x on the right.
    for (const Case &one :
        {Case{{10, 0, 0}, {1, 0}}, Case{{-10, 0, 0}, {-1, 0}}, Case{{0, 0, 10}, {0, 1}}, Case{{0, 0, -10}, {0, -1}}}) {
        SceneObject &shooter = SceneObject::New("shooter");
        shooter.SetPosition(one.shooter);
        player->OnShotInfo(&shooter, number + 1, true);
        // Each shooter has a new number and no time passes, so the slots fill in order and the
        // arrow of shooter number + 1 is in slot number.
        const UiRect &arrow = *death->shotsDirImages[number++]->Get<UiRect>();
        // The arrow's centre is converted into the canvas's own coordinates, because its position
        // within its parent says nothing about the side of the screen.
        const Vec2 place = death->myCanvasRect->FromOther(arrow, arrow.LocalLow() + arrow.Size() * 0.5f);
        // The product is the distance from the middle towards the expected side. More than 100
        // units rules out an arrow that merely leans that way.
        EXPECT_GT(glm::dot(place, one.side), 100) << place.x << " " << place.y;
    }
}

// Statistics

class StatisticsTest : public ScreenTest {
protected:
    StatisticsTest() {
        MakeStatistics(game);
        stats = StatsUI::Instance.Get();
        stats->ShowStats();
        PassFrame();
    }
    StatsUI *stats = nullptr;
};

TEST_F(StatisticsTest, BarsFollowHealthAndArmour) {
    // One point is one unit of width, but 130 points must not push the bar beyond 100.
    health->SetHealth(130, 0);
    EXPECT_FLOAT_EQ(stats->healthUI->Get<UiRect>()->Size().x, 100);
    EXPECT_FALSE(Seen(*stats->armourUI));
    health->SetHealth(40, 60);
    EXPECT_FLOAT_EQ(stats->healthUI->Get<UiRect>()->Size().x, 40);
    EXPECT_FLOAT_EQ(stats->armourUI->Get<UiRect>()->Size().x, 60);
    EXPECT_TRUE(Seen(*stats->armourUI));
}

TEST_F(StatisticsTest, WantedStarsBlinkAndStay) {
    for (int level : {1, 2, 3}) {
        stats->SetWantedLevel(level);
        // The panel grows by 70 for each star: 220, 290 and 360.
        EXPECT_FLOAT_EQ(stats->wantedStats->Get<UiRect>()->Size().x, 150.0f + 70 * level);
        Pass(5.5f);
        EXPECT_TRUE(Seen(*stats->wantedStars2));
        // The stars are one image that is filled by a third for each level, so level 2 gives 0.66.
        EXPECT_FLOAT_EQ(stats->wantedStars2->fill, 0.33f * level);
    }
    stats->ClearWantedLevel(true);
    Pass(1);
    // Clearing takes a while to hide the stars. A new level that arrives meanwhile has to call
    // that off, otherwise they would vanish although the player is wanted, which the check 6
    // seconds later would show.
    stats->SetWantedLevel(1); // wanted again before the stars were gone
    Pass(6);
    EXPECT_TRUE(Seen(*stats->wantedStats));
    stats->ClearWantedLevel(true);
    Pass(3.5f);
    EXPECT_FALSE(Seen(*stats->wantedStats));

    stats->HideStats();
    // Once the statistics are hidden, a new wanted level must not bring its stars back by itself.
    stats->SetWantedLevel(2);
    EXPECT_FALSE(Seen(*stats->wantedStats));
}

TEST_F(StatisticsTest, LootIsShownWhileCarried) {
    struct Case {
        int amount;
        const char *text;
        float width;
    };
    // "$12345" is four characters longer than "$5", and the panel is 40.8 wider for it.
    for (const Case &one : {Case{5, "$5", 105}, {12345, "$12345", 145.8f}}) {
        stats->SetHeistMoney(one.amount, true);
        EXPECT_EQ(stats->heistMoneyText->Text(), one.text);
        EXPECT_FLOAT_EQ(stats->heistMoney->Get<UiRect>()->Size().x, one.width);
        Pass(2.5f);
        EXPECT_TRUE(Seen(*stats->heistMoneyText));
    }
    // A negative amount takes loot away: 12345 less 12345 leaves nothing. The panel has to be gone
    // once the amount is zero.
    stats->GiveHeistMoney(-12345, false);
    stats->SetHeistMoney(0, false);
    EXPECT_FALSE(Seen(*stats->heistMoney));
}

// What the player holds and drives

TEST_F(ScreenTest, AmmunitionIsCountedAsTheWeaponWantsIt) {
    // The panel is put together by hand from the three parts the test looks at, and the weapon
    // sits on the sleeping player's object.
    SceneObject &canvas = ui::NewCanvas("panel", nullptr, 1);
    WeapsStatsUI &panel = canvas.Add<WeapsStatsUI>();
    panel.weaponAmmo = ui::NewImage(canvas, "ground", {0, 0}, {0, 0}, {9, 9}, {});
    panel.weaponAmmoText = ui::NewLabel(canvas, "loaded and in reserve", {0, 0}, {0, 0}, {9, 9}, "");
    panel.weaponAmmoText2 = ui::NewLabel(canvas, "thrown", {0, 0}, {0, 0}, {9, 9}, "");
    WeapsManager::Instance = &controller->Object().Add<WeapsManager>();
    WeaponInfo &weapon = controller->Object().Add<WeaponInfo>();
    WeapsManager::Instance->currentWeapon = weapon;

    panel.UpdateWeaponAmmo(12, 90);
    panel.ShowWeaponAmmo();
    EXPECT_EQ(panel.weaponAmmoText->Text(), "12 / 90");
    EXPECT_TRUE(Seen(*panel.weaponAmmo) && Seen(*panel.weaponAmmoText) && !Seen(*panel.weaponAmmoText2));
    // A grenade has no magazine and no reserve, so one number stands in the second label, and the
    // first label and its background are hidden.
    weapon.isGrenade = true;
    panel.UpdateWeaponAmmo(3, 3);
    panel.ShowWeaponAmmo();
    EXPECT_EQ(panel.weaponAmmoText2->Text(), "3");
    EXPECT_TRUE(!Seen(*panel.weaponAmmo) && !Seen(*panel.weaponAmmoText) && Seen(*panel.weaponAmmoText2));
    // The grenade flag is taken back first, so that the weapon's index is the only reason left for
    // hiding all three parts.
    weapon.isGrenade = false;
    weapon.weapIndex = game::weapon::Handcuffs;
    panel.ShowWeaponAmmo();
    EXPECT_FALSE(Seen(*panel.weaponAmmo) || Seen(*panel.weaponAmmoText) || Seen(*panel.weaponAmmoText2));
}

TEST_F(ScreenTest, TheFuelGaugeWarnsAndShowsRefuelling) {
    MakeFuelGauge(ui::NewCanvas("panel", nullptr, 1));
    VehicleFuelUI &gauge = *VehicleFuelUI::Instance;
    struct Case {
        float fuel, width, place;
        bool red;
    };
    // The bar is 0.66 wide for each unit of fuel, and its place is 26 plus half the width, which
    // keeps the left end at 26 while the right end moves. For 20.5 that is 13.53 and 26 + 6.765 =
    // 32.765. Red begins at 20 itself, not just below it.
    for (const Case &one :
        {Case{100, 66, 59, false}, {20.5f, 13.53f, 32.765f, false}, {20, 13.2f, 32.6f, true}, {0, 0, 26, true}}) {
        gauge.UpdateCarFuel(one.fuel);
        EXPECT_FLOAT_EQ(gauge.carFuelValRect->Size().x, one.width);
        EXPECT_FLOAT_EQ(gauge.carFuelValRect->AnchoredPosition().x, one.place);
        EXPECT_EQ(gauge.carFuelValImage->color.r > 0.5f, one.red) << one.fuel;
        EXPECT_EQ(gauge.carFuelValImage->color.g > 0.5f, !one.red) << one.fuel;
    }
    EXPECT_FALSE(gauge.refuelAnimating) << "an empty gauge has just been shown";
    // The readings so far only fell, from 100 to 0. Rising ones are what tells the gauge that the
    // tank is being filled.
    gauge.UpdateCarFuel(5);
    gauge.UpdateCarFuel(6);
    Pass(0.3f);
    EXPECT_LT(gauge.carFuelBgImage->color.r, 0.9f) << "it pulses while the tank fills";
    EXPECT_GT(gauge.carFuelValImage->color.a, 0) << "and does not blink";
    // No further reading arrives, so the pulsing has to end by itself, here within 1.5 seconds.
    Pass(1.2f);
    EXPECT_FALSE(gauge.refuelAnimating);
}

TEST_F(ScreenTest, TheSirenTellsATapFromALongPress) {
    SceneObject &canvas = ui::NewCanvas("panel", nullptr, 1);
    VehicleSirenUI &ui = canvas.Add<VehicleSirenUI>();
    ui.sirenButtonImage = ui::NewImage(canvas, "siren", {0, 0}, {0, 0}, {9, 9}, {});
    ui.policeSirenPanel.panel = ui::NewImage(canvas, "tones", {0, 0}, {0, 0}, {9, 9}, {}).Object();
    ui.policeSirenPanel.panel->SetActive(false);
    PoliceSiren &siren = SceneObject::New("police car").Add<PoliceSiren>();
    siren.ToggleEngine(true);
    ui.ShowButton(&siren);
    // Plays the three calls of a touch in their order: press, a call for each frame while held,
    // release. Each frame counts as a thirtieth of a second, so 1.5 seconds are about 45 calls.
    const auto press = [&](float seconds) {
        ui.ButtonOnPress();
        for (float held = 0; held < seconds; held += 1.0f / 30) {
            PassFrame();
            ui.ButtonIsPressed();
        }
        ui.ButtonOnRelease();
    };
    const auto isOpen = [&] { return ui.policeSirenPanel.panel->IsActive(); };
    // A long press leaves the lights running and must not open the panel of tones when it ends;
    // only the short one opens it.
    press(1.5f);
    EXPECT_TRUE(siren.keepLightsRunning && !isOpen());
    press(0.2f);
    EXPECT_TRUE(isOpen());
    ui.SirenPressed(2);
    Pass(0.2f);
    // This comes 0.2 seconds after the first press and is ignored, so the tone stays on. The same
    // press 0.4 seconds later is accepted, and choosing the running tone again switches it off.
    ui.SirenPressed(2); // too soon
    EXPECT_EQ(siren.mode, SirenMode::Yelp);
    Pass(0.4f);
    ui.SirenPressed(2);
    EXPECT_EQ(siren.mode, SirenMode::None);
    // The panel closes by itself about ten seconds after the last accepted press: it is open at
    // 9.5 and closed at 10.2.
    Pass(9.5f);
    EXPECT_TRUE(isOpen());
    Pass(0.7f);
    EXPECT_FALSE(isOpen());
}

// Objectives

class ObjectivesTest : public ScreenTest {
protected:
    ObjectivesTest() {
        MakeObjectives(game);
        objectives = ObjectivesUI::Instance.Get();
        PassFrame();
    }
    ObjectivesUI *objectives = nullptr;
};

TEST_F(ObjectivesTest, TheTimeOfANoticeOutlastsTheNextUntimedOne) {
    objectives->ShowNotification("Title", "", 5);
    // An empty second line takes no room, so the notice is only 25 high.
    EXPECT_FLOAT_EQ(objectives->notification->Get<UiRect>()->Size().y, 25);
    Pass(2);
    // A duration of 0 sets no time of its own. The 5 seconds of the first notice go on counting,
    // so the second is still there after 4.8 and gone after 5.2.
    objectives->ShowNotification("Title", "Line", 0);
    Pass(2.8f);
    EXPECT_TRUE(objectives->NotificationVisible());
    Pass(0.4f);
    EXPECT_FALSE(objectives->NotificationVisible());
}

TEST_F(ObjectivesTest, ANoticeIsStillThereWhenTheCityHasLoadedSlowly) {
    LoadingScreen &loading = MakeLoadingScreen();
    GameController::Instance->loading = loading;
    objectives->ShowNotification("Robbery Failed!", "You died during the robbery!", 7);
    // Longer than the notice's 7 seconds. Its time must not run out behind the loading screen but
    // count from the moment that screen is hidden: still there 6.5 seconds later, gone after 7.5.
    Pass(12);
    loading.HideLoadingScreen();
    Pass(6.5f);
    EXPECT_TRUE(objectives->NotificationVisible());
    Pass(1);
    EXPECT_FALSE(objectives->NotificationVisible());
}

TEST_F(ObjectivesTest, AnOverfullBagBlinksAsItGrows) {
    // The multiplayer call takes percent, so 57 becomes a fill of 0.57.
    objectives->MPShowCashLoading(57);
    EXPECT_FLOAT_EQ(objectives->cashLoadingEmpty->fill, 0.57f);
    EXPECT_FLOAT_EQ(objectives->cashLoadingFull->fill, 0.4f);
    // Returns whether the "full" image is on after a new fill. No frame passes between the calls,
    // so a change can only come from the amount and not from time.
    const auto fullSeen = [&](float fill) {
        objectives->ShowCashLoading(fill, 1);
        return objectives->cashLoadingFull->IsEnabled();
    };
    const bool first = fullSeen(1.2f);
    // Growing by 0.005 is too little to switch the image, while going on to 1.25 switches it.
    EXPECT_EQ(fullSeen(1.205f), first);
    EXPECT_NE(fullSeen(1.25f), first);
}

TEST_F(ObjectivesTest, ThingsOfTheWorldStandWhereTheCameraSeesThem) {
    objectives->ShowObjectiveText({0, 0, 10}, "here", 0);
    Pass(0.1f);
    // The point lies straight ahead of the camera, so it falls on the middle of the canvas, which
    // is the origin of anchored positions.
    EXPECT_NEAR(Length(Vec3(objectives->objectiveTextRect->AnchoredPosition(), 0)), 0, 0.5f);
    objectives->ShowObjectiveText({6, -3, 8}, "aside", 0);
    Pass(0.1f);
    // The right-hand 220 units belong to the keys, so a text that would fall there is moved
    // inwards.
    EXPECT_LT(objectives->objectiveTextRect->AnchoredPosition().x, objectives->canvasRect->Size().x / 2 - 220)
        << "it lies on the keys";
    objectives->ShowHoldButton({0.2f, -1.4f, 0.5f}, "at his feet", colors::White);
    Pass(0.1f);
    // The spot is almost under the camera, and its true projection may lie off the screen. The
    // button must still be above the lower edge and left of the right-hand quarter.
    const Vec2 place = objectives->holdButtonRect->AnchoredPosition(), half = objectives->canvasRect->Size() / 2.0f;
    EXPECT_GT(place.y, -half.y) << "a finger reaches it";
    EXPECT_LT(place.x, half.x / 2);
    objectives->ShowObjectiveMarker({0, 0, 10}, colors::White);
    Pass(0.1f);
    // The camera turns 150 degrees to the right. The marker ahead is now 150 degrees to the left,
    // and the text, which was about 37 degrees to the right, is 113 to the left. Both have to wait
    // at the left side instead of appearing mirrored in front.
    objectives->uiCamera->Object().SetRotation(FromAngles(0, 150, 0));
    Pass(0.1f);
    for (const Ref<UiRect> &thing : {objectives->markerRect, objectives->objectiveTextRect})
        EXPECT_LT(thing->AnchoredPosition().x, -400) << "behind him";
}

TEST_F(ObjectivesTest, WhoRevivesMayLookRoundAndRollHisThumb) {
    HoldToLoad &hold = *objectives->holdButtonScript;
    const Vec3 fallen(0, -1, 3);
    // Holds finger 1 on the button, lets the given action happen, and returns whether the hold
    // survived it. The answer is taken before the fingers are lifted, since lifting them ends the
    // hold in any case.
    const auto revives = [&](const std::function<void(Vec2)> &meanwhile) {
        objectives->ShowHoldButton(fallen, "at his feet", colors::White);
        Pass(0.1f);
        const Vec2 place = objectives->holdButtonRect->ToScreen({0, 0});
        Input::FingerDown(1, place);
        Pass(0.1f);
        EXPECT_TRUE(hold.holding);
        meanwhile(place);
        Pass(0.1f);
        const bool on = hold.holding;
        // Both fingers are lifted whatever the action did, and the camera is turned back, so that
        // each call starts from the same state.
        for (int finger : {1, 2})
            Input::FingerUp(finger);
        EXPECT_FALSE(hold.holding);
        objectives->uiCamera->Object().SetRotation(FromAngles(0, 0, 0));
        return on;
    };
    EXPECT_TRUE(revives([&](Vec2 place) {
        // Turning the camera can move the button away from under the finger, and the thumb shifts
        // by 15 pixels as well. Neither counts as letting go.
        objectives->uiCamera->Object().SetRotation(FromAngles(0, 25, 0));
        Pass(0.1f);
        Input::FingerMove(1, place + Vec2(12, -9));
    })) << "looks round";
    EXPECT_TRUE(revives([&](Vec2 place) {
        // The second finger goes down before the first one leaves, so the button is never without
        // a finger.
        Input::FingerDown(2, place);
        Input::FingerUp(1);
    })) << "changes fingers";
    EXPECT_FALSE(revives([&](Vec2 place) { Input::FingerMove(1, place + Vec2(0, 200)); })) << "goes away";
}

TEST_F(ScreenTest, ATitleFadesInAndOutOfTheLoadingScreen) {
    LoadingScreen &loading = MakeLoadingScreen();
    loading.ShowLoadingTitle("3 hours later", 4, 1.5f);
    struct Case {
        float wait, alpha;
    };
    // The title lasts 4 seconds with 1.5 of fading at either end. At 0.75 it is half faded in, at
    // 2 fully seen, and at 3.25 it has 0.75 seconds left and is half gone.
    for (const Case &one : {Case{0.75f, 0.5f}, {1.25f, 1}, {1.25f, 0.5f}}) {
        Pass(one.wait);
        EXPECT_NEAR(loading.titleText->color.a, one.alpha, 0.06f);
    }
    Pass(1);
    EXPECT_FALSE(loading.ShowingLoadingTitle());
    loading.HideLoadingScreen();
    // The ordinary loading text has to return after a title; the title must not be left on the
    // next loading screen.
    loading.ShowLoadingScreen();
    EXPECT_TRUE(loading.loadingText->IsEnabled() && !loading.titleText->IsEnabled());
}
