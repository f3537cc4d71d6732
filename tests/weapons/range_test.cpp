/*
 * Exercises the weapons from the player's side and checks what follows: impacts, ammunition,
 * money, saved settings and what is still visible afterwards. The fixture adds the grenade and
 * wire pools to the street scene. Tests then arm the player with Take, put targets in his view
 * with Board and count hits with NewMarks. Input goes through simulated fingers on the named
 * buttons where the controls matter, and straight to the managers elsewhere. Most effects need
 * time, so a test has to let frames pass between an action and its check.
 */
#include "content/weapons/hand_held.h"
#include "core/items.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "core/vehicles.h"
#include "core/weapons.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_camera_look.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "support/street.h"
#include "ui/dialogs_ui.h"
#include "weapons/grenade.h"
#include "weapons/impact_effects.h"
#include "weapons/shooting_controller.h"
#include "weapons/taser_wire.h"
#include "weapons/weapon_info.h"
#include "weapons/weapon_shop.h"
#include "weapons/weaps_manager.h"
#include "world/pool_manager.h"

#include <ctime>

using namespace game;
namespace weapons = content::weapons;

namespace {

/// The player on the plain, looking along z, with whatever weapon he needs.
class RangeTest : public Street {
protected:
    RangeTest() {
        // The templates are handed over while the component is being added, and the frame
        // afterwards gives the pools a turn before a test asks for a grenade or a wire.
        SceneObject::New("Pools").Add<PoolManager>([](PoolManager &pools) {
            pools.grenade = weapons::ThrownGrenade(weapon::Grenade);
            pools.stunGrenade = weapons::ThrownGrenade(weapon::StunGrenade);
            pools.gunGrenade = weapons::ThrownGrenade(weapon::GrenadeGun);
            pools.grenadeExplosion = weapons::GrenadeBlast();
            pools.stunGrenadeExplosion = weapons::StunBlast();
            pools.taserWireProjectile = weapons::TaserWireTemplate();
        });
        PassFrame();
    }

    // Sets the total instead of adding to it: the adjustment is the wanted sum less what is owned.
    // With 62 owned, 3 loaded and 5 in reserve ask for 8 - 62 = -54. A negative count is treated
    // as 0, or the difference would come out too large.
    WeaponInfo &Take(int number, int loaded, int reserve) {
        data.AdjustWeaponAmmo(number, loaded + reserve - std::max(data.GetWeaponAmmo(number), 0));
        manager.SyncWithTeamWeapons();
        manager.SelectWeapon(number, true, false);
        WeaponInfo &weapon = *manager.playerWeapons->GetWeapon(number);
        // Written after the sync and the selection, so whatever they loaded no longer matters. The
        // returned reference stays useful to tests that watch the magazine change.
        weapon.ammo = loaded;
        Pass(0.3f);
        return weapon;
    }

    /// A board that the player's view meets after so many metres.
    static SceneObject &Board(const char *surface, float away, float size, float turned = 0) {
        const Camera &view = *PlayerController::Instance->PlayerCamera;
        SceneObject &board = SceneObject::New(surface);
        // The tag carries the surface name, which is what NewMarks looks for among the impact
        // effects.
        board.SetTag(surface);
        // The turn is applied on top of the view's own rotation and the centre stays on the line
        // of sight, so 0 faces the camera squarely wherever the player looks.
        board.SetPose(view.Position() + view.Object().ForwardAxis() * away, view.Rotation() * FromAngles(0, turned, 0));
        board.Add<BoxCollider>().SetSize({size, size, 0.01f});
        return board;
    }

    /// Impacts seen on a surface since the last call.
    int NewMarks(const std::string &surface) {
        for (std::size_t i = 0; i < shooting.bulletImpactEffects.size(); ++i) {
            const ImpactEffects &effects = *shooting.bulletImpactEffects[i];
            if (effects.SurfaceTag != surface) continue;
            // The effects use their slots in a ring, so the difference is taken round it: with 10
            // slots, going from 8 to 1 gives (1 - 8 + 10) % 10 = 3. A full lap reads as 0, so call
            // this before as many impacts as there are slots. The first call counts from slot 0.
            const int before = std::exchange(seen[i], effects.current), slots = static_cast<int>(effects.pool.size());
            return (effects.current - before + slots) % slots;
        }
        // A surface without effects ends the test, where a count of 0 would pass for a miss.
        throw std::runtime_error("no such surface");
    }

    // These are bound before the constructor's body runs, so the three objects must already exist
    // once Street is built. The pools are made in that body and are therefore reached through
    // their Instance.
    PlayerData &data = *PlayerData::Instance;
    WeapsManager &manager = *WeapsManager::Instance;
    ShootingController &shooting = *ShootingController::Instance;

private:
    // The slot last read for each entry of bulletImpactEffects, keyed by its index there.
    std::map<std::size_t, int> seen;
};

}

// The target grows with its distance: 0.03 m wide at 5 m and 0.6 m at 100 m, the same angle in the
// view. An aim that is right at one range only misses at the other.
TEST_F(RangeTest, AShotHitsWhatTheCrosshairCovers) {
    for (const float away : {5.0f, 100.0f}) {
        Take(weapon::Glock, 12, 50);
        SceneObject &target = Board(tag::Wood, away, away * 0.006f);
        fingers.Tap("Fire");
        EXPECT_EQ(NewMarks(tag::Wood), 1) << away;
        target.Destroy();
        Pass(2); // the view comes to rest
    }
}

TEST_F(RangeTest, TheFireButtonAimsAlikeOnEveryScreen) {
    // No rounds in the weapon or the reserve, so that the measured turn comes from the drag and
    // not from shots.
    Take(weapon::Glock, 0, 0);
    std::vector<float> turned;
    for (const int width : {1280, 2560}) {
        App::SetScreenSize(width, width * 9 / 16);
        PassFrame();
        const float before = PlayerPosition::Instance->GetPlayerRotation();
        // A tenth of the width is 128 pixels on the first screen and 256 on the second; both have
        // to turn him equally far.
        fingers.Drag("Fire", {static_cast<float>(width) * 0.1f, 0}, 0.3f);
        Pass(1);
        turned.push_back(DeltaAngle(before, PlayerPosition::Instance->GetPlayerRotation()));
    }
    EXPECT_GT(turned[0], 10);
    EXPECT_NEAR(turned[0], turned[1], 0.1f);
}

// The same 2.95 seconds of fire must use about 22 rounds at 60, 15 and 144 frames a second. That
// is a shot roughly every 0.13 s, or two frames at 15 a second; a timer that dropped what is left
// over of a frame could wait for a third and fall behind.
TEST_F(RangeTest, SlowPhonesShootAsFast) {
    for (const float frame : {1 / 60.0f, 1 / 15.0f, 1 / 144.0f}) {
        // Thirty rounds outlast the 22 expected and the reserve is empty, so no reload breaks into
        // the burst.
        const WeaponInfo &weapon = Take(weapon::Ak47u, 30, 0);
        fingers.Press("Fire", 1);
        for (float passed = 0; passed < 2.95f; passed += frame)
            PassFrame(frame);
        fingers.Release(1);
        EXPECT_NEAR(30 - weapon.ammo, 22, 1) << frame;
        Pass(1);
    }
}

// One pane lets the shot through, while a second pane or a metal board stops it. The boards
// between are also turned by 31 and -47 degrees, because a slanting surface has to count like a
// square one.
TEST_F(RangeTest, OnePaneLetsABulletThroughAndWallsNever) {
    struct Case {
        std::vector<const char *> between;
        bool hit;
    } cases[] = {{{}, true}, {{tag::Glass}, true}, {{tag::Glass, tag::Glass}, false}, {{tag::Metal}, false},
        {{tag::Glass, tag::Metal}, false}};
    for (const Case &one : cases) {
        for (const float turned : {0.0f, 31.0f, -47.0f}) {
            Take(weapon::Glock, 12, 50);
            // The wood is first in the list, so the size is 1 when the first board between is
            // placed: it lands at 2 + 2 * 1 = 4 m and the second at 6 m. At 47 degrees a board 3 m
            // wide reaches about 1.1 m forward and back, which keeps it clear of the wood at 9 m.
            std::vector<SceneObject *> boards{&Board(tag::Wood, 9, 3)};
            for (const char *surface : one.between)
                boards.push_back(&Board(surface, 2 + 2 * static_cast<float>(boards.size()), 3, turned));
            fingers.Tap("Fire");
            // A bool is compared with a count here: true asks for exactly one mark, false for
            // none.
            EXPECT_EQ(NewMarks(tag::Wood), one.hit) << one.between.size() << " between, turned " << turned;
            for (SceneObject *board : boards)
                board->Destroy();
            Pass(0.5f);
        }
    }
}

TEST_F(RangeTest, ReloadingMovesRoundsFromTheReserve) {
    // In after, -1 stands for a full weapon and -2 for one round more, since maxAmmo is known only
    // once the weapon is there. A shotgun with 2 loaded ends one above the maximum, an empty one
    // at the maximum. With 3 + 5 the Glock runs out of reserve and stops at 8.
    struct Case {
        int weapon, loaded, reserve, after;
    } cases[] = {{weapon::Glock, 3, 5, 8}, {weapon::Glock, 3, 400, -1}, {weapon::Shotgun, 2, 100, -2},
        {weapon::Shotgun, 0, 100, -1}, {weapon::Shotgun, 1, 2, 3}};
    for (const Case &one : cases) {
        SCOPED_TRACE(fmt::format("weapon {}, {} + {}", one.weapon, one.loaded, one.reserve));
        const WeaponInfo &weapon = Take(one.weapon, one.loaded, one.reserve);
        const int after = one.after == -1   ? weapon.maxAmmo
                          : one.after == -2 ? weapon.maxAmmo + 1
                                            : one.after; // one more in the chamber
        fingers.Tap("Reload");
        EXPECT_TRUE(shooting.Reloading());
        fingers.WaitUntil("the end of the reload", 15, [&] { return !shooting.Reloading(); });
        EXPECT_EQ(weapon.ammo, after);
        // Rounds left in the old magazine must not vanish: 3 + 5 is 8 before and after.
        EXPECT_EQ(weapon.ammo + weapon.GetReserveAmmo(), one.loaded + one.reserve);
    }
}

// The taps come when the weapon holds 2, yet the loading ends at 4, so the trigger does not cut it
// off at once.
TEST_F(RangeTest, AFingerOnTheTriggerEndsTheLoadingOneShellLater) {
    const WeaponInfo &weapon = Take(weapon::Shotgun, 1, 100);
    fingers.Tap("Reload");
    fingers.WaitUntil("the first shell", 5, [&] { return weapon.ammo == 2; });
    fingers.Tap("Fire");
    fingers.Tap("Fire");
    fingers.WaitUntil("the end of the reload", 10, [&] { return !shooting.Reloading(); });
    EXPECT_EQ(weapon.ammo, 4);
}

// Presses, releases, reloads and changes weapons at random for 3000 frames, and after each frame
// the rounds loaded, in reserve and fired must still add up to 800. The fixed seed brings a
// failure back at the same step.
TEST_F(RangeTest, NoShellIsEverLostOrMade) {
    constexpr int Rounds = 800;
    const WeaponInfo &weapon = Take(weapon::Shotgun, 3, Rounds - 3);
    // At 1 m and 40 m wide the board catches the whole spread of a shot, so shots can be counted
    // by their marks.
    Board(tag::Wood, 1, 40);
    // The result is dropped on purpose: the call sets the slot from which the later counts start.
    NewMarks(tag::Wood);
    Random random(7);
    int fired = 0;
    bool firing = false;
    for (int i = 0; i < 3000; ++i) {
        const float chance = random.Real(0, 1);
        // One number picks the action, and above 0.42 nothing is pressed. Between 0.3 and 0.4 a
        // hidden reload button lets the number fall through to the last branch, so it changes the
        // weapon instead.
        if (chance < 0.3f) {
            const bool can = shooting.shotButton->IsActiveAndEnabled();
            if (firing)
                fingers.Release(0);
            else if (can)
                fingers.Press("Fire", 0);
            // Uses the state from before the press: a hidden button leaves firing false, so no
            // release comes without its press.
            firing = !firing && can;
        } else if (chance < 0.4f && shooting.reloadButton->IsActiveAndEnabled()) {
            fingers.Tap("Reload");
        } else if (chance < 0.42f) {
            // Seven changes in ten ask for the shotgun, or too few shots would be fired for the
            // check at the end.
            manager.SelectWeapon(random.Chance(0.7f) ? int(weapon::Shotgun) : random.Below(2));
        }
        PassFrame();
        // Marks are read in each frame, even with another weapon in hand, so that those of the
        // other weapon do not slip into the shotgun's next count. Six new marks in a frame make
        // one shot.
        if (const int marks = NewMarks(tag::Wood); manager.CurrentWeapon() == &weapon) fired += marks == 6;
        ASSERT_EQ(weapon.ammo + weapon.GetReserveAmmo() + fired, Rounds) << "after " << i << " presses";
        ASSERT_GE(weapon.ammo, 0);
        ASSERT_LE(weapon.ammo, weapon.maxAmmo + 1);
    }
    // A run that hardly fired would keep the sum without proving much.
    EXPECT_GT(fired, 50);
}

TEST_F(RangeTest, AGrenadeFliesForFourSecondsAndLeavesNothing) {
    WeaponInfo &held = Take(weapon::Grenade, 1, 0);
    // Brings the saved data up to date before it is read, so that the later difference comes from
    // the throw.
    data.UpdateWeaponsData();
    // The number in the key is one below the weapon's number; without the subtraction another
    // weapon's entry would be compared.
    const std::string key = fmt::format("r_weapon{}", weapon::Grenade - 1), stored = Settings::GetText(key);
    fingers.Hold("Fire", 1);
    // Nothing has been thrown before, so the front of the pool is the grenade that leaves his
    // hand.
    fingers.WaitUntil("the throw", 2, [] { return PoolManager::Instance->grenades.front()->Object().IsActive(); });
    const Grenade &grenade = *PoolManager::Instance->grenades.front();
    EXPECT_EQ(held.ammo, 0);
    EXPECT_NE(Settings::GetText(key), stored) << "he has it again in the next game";
    // With the next wait this brackets the end of the flight: still there after 3.9 s, gone by 4.2
    // s.
    Pass(3.9f);
    EXPECT_TRUE(grenade.Object().IsActive());
    EXPECT_GT(Distance(grenade.Position(), PlayerPosition::Instance->position()), 8);
    Pass(0.3f);
    EXPECT_FALSE(grenade.Object().IsActive());
    EXPECT_EQ(manager.CurrentWeapon(), nullptr) << "the hand is empty";
    Pass(3.2f);
    for (const Ref<GrenadeExplosion> &blast : PoolManager::Instance->grenadeExplosions)
        EXPECT_FALSE(blast->Object().IsActive());
}

TEST_F(RangeTest, AHundredGrenadesAtOnce) {
    // i / 10 divides whole numbers, so the throws start from a grid of 10 by 10: number 37 begins
    // at x 7 and z 23.
    for (int i = 0; i < 100; ++i)
        PoolManager::Instance->GetFreeGrenade().LocalThrow(
            {static_cast<float>(i % 10), 5, 20 + static_cast<float>(i / 10)}, Up, 0.6f);
    const std::clock_t began = std::clock(); // work, however busy the machine is
    Pass(7.5f);
    EXPECT_LT((std::clock() - began) / CLOCKS_PER_SEC, 60) << "the game stalls";
    for (const Ref<Grenade> &one : PoolManager::Instance->grenades)
        EXPECT_FALSE(one->Object().IsActive());
    for (const Ref<GrenadeExplosion> &one : PoolManager::Instance->grenadeExplosions)
        EXPECT_FALSE(one->Object().IsActive());
    // As many entries as were in the air at once: the pool grew to the need and no further.
    EXPECT_EQ(PoolManager::Instance->grenades.size(), 100u);
}

// A larger stamp is news, and so is one that has dropped far, because the clock has wrapped: 100
// then 10 and 655.3 then 0.1 are taken. A small step back, as from 100 to 99 or from 1 to 0.5, is
// late. So is 0.1 then 655.3, which dates from before the wrap.
TEST_F(RangeTest, LateNewsOfAGrenadeIsIgnoredWhenStampsWrapAndWhenTheyAreSmall) {
    struct Case {
        float last, next;
        bool taken;
    } cases[] = {{100, 99, false}, {100, 100, false}, {100, 100.1f, true}, {100, 10, true}, {1, 0.5f, false},
        {655.3f, 0.1f, true}, {0.1f, 655.3f, false}};
    for (const Case &one : cases) {
        Grenade &grenade = PoolManager::Instance->GetFreeGrenade();
        grenade.SetMultiplayerId(7, 3);
        grenade.MultiplayerThrow({0, 5, 10}, Zero);
        // Sets the last stamp without changing the place, so that the second update alone decides
        // the result.
        grenade.UpdateMultiplayerPosition({0, 5, 10}, Zero, one.last);
        ObjectPositionInfo news;
        news.position = {0, 5, 11};
        news.timestamp = one.next;
        grenade.UpdateMultiplayerPosition(news);
        // Compared with a bool: the index is 1 if the news was taken and 0 if it was dropped.
        EXPECT_EQ(grenade.playbackIndex, one.taken) << one.last << " then " << one.next;
        EXPECT_EQ(PoolManager::Instance->GetGrenadeById(7, 3), &grenade);
        // Put away, so that the next case can use the ids 7 and 3 without two active grenades
        // bearing them.
        grenade.Object().SetActive(false);
    }
}

TEST_F(RangeTest, AWireTakesItsTimeAndFades) {
    TaserWire &wire = PoolManager::Instance->GetFreeTaserWire();
    const float reach = manager.playerWeapons->GetWeapon(weapon::Taser)->reachDistance;
    // Half the reach is used for the timing: the tip is still on its way after 0.4 s, exactly at
    // its goal by 0.55 s, and the line is off by 1.65 s.
    wire.Deploy({0, 5, 0}, {0, 5, reach / 2});
    Pass(0.4f);
    EXPECT_LT(wire.lineRenderer->to.z, reach / 2);
    Pass(0.15f);
    EXPECT_FLOAT_EQ(wire.lineRenderer->to.z, reach / 2);
    EXPECT_TRUE(wire.lineRenderer->IsEnabled());
    Pass(1.1f);
    EXPECT_FALSE(wire.lineRenderer->IsEnabled());
}

// The shop

TEST_F(RangeTest, TheShopUnlocksLoadsAndStopsAtTheMost) {
    data.GivePlayerMoney(100000);
    manager.SyncWithTeamWeapons();
    manager.ShowWeapsMenu();
    manager.ShowWeapsShop();
    PassFrame();
    // Returns the money spent, so 0 means that nothing was sold. The entry is used without a test,
    // and goods not on sale have none, so pass only numbers that the shop lists.
    const auto buy = [&](int number) {
        const int before = data.GetPlayerMoney();
        manager.weapsShopPanel->GetWeaponShopInfo(number)->BuyWeapon();
        return before - data.GetPlayerMoney();
    };
    EXPECT_FALSE(manager.weapsShopPanel->GetWeaponShopInfo(weapon::Taser)->Object().IsActive()) << "for cops only";
    WeaponInfo &rifle = *manager.playerWeapons->GetWeapon(weapon::M4);
    ASSERT_FALSE(rifle.available);
    const ShopWeaponInfo &entry = *manager.weapsShopPanel->GetWeaponShopInfo(weapon::M4);
    const int money = data.GetPlayerMoney();
    const std::string stored = Settings::GetText("r_weapon10"), storedMoney = Settings::GetText("r_money");
    // Unlocking waits for an answer, so the money goes with the tap on Confirm; the magazine
    // bought further down is paid for at once.
    EXPECT_EQ(buy(weapon::M4), 0) << "it asks first";
    PassFrame();
    fingers.Tap("Confirm");
    PassFrame();
    EXPECT_NE(Settings::GetText("r_money"), storedMoney);
    EXPECT_NE(Settings::GetText("r_weapon10"), stored) << "the next game would have taken the money only";
    EXPECT_TRUE(rifle.available);
    EXPECT_EQ(data.GetPlayerMoney(), money - entry.unlockPrice);
    EXPECT_EQ(rifle.ammo, rifle.maxAmmo);
    // Unlocking brings a full weapon and one magazine in reserve, and buying again adds another,
    // which makes two.
    EXPECT_EQ(rifle.GetReserveAmmo(), rifle.maxAmmo);
    EXPECT_EQ(buy(weapon::M4), entry.magPrice);
    EXPECT_EQ(rifle.GetReserveAmmo(), 2 * rifle.maxAmmo);

    FP_WeaponList &list = *manager.playerWeapons;
    // From one, the first purchase reaches the limit and the second has to be refused without
    // taking money.
    list.SetC4(1);
    EXPECT_GT(buy(item::C4), 0);
    EXPECT_EQ(list.HaveC4(), 2);
    EXPECT_EQ(buy(item::C4), 0) << "one carries two at most";
    PassFrame();
    EXPECT_LT(manager.weapsShopPanel->GetWeaponShopInfo(item::C4)->priceText->color.a, 1) << "as if he could buy more";
    EXPECT_FALSE(manager.weapsShopPanel->GetWeaponShopInfo(item::Drugs)) << "not on sale";
    // Adding the negative of what he owns leaves exactly 0, so the armour is refused for want of
    // money.
    data.GivePlayerMoney(-data.GetPlayerMoney());
    const int armours = list.HaveArmours();
    EXPECT_EQ(buy(item::Armour), 0);
    EXPECT_EQ(list.HaveArmours(), armours);

    PassFrame();
    DialogsUI::Instance->HideSmallDialog();
    // Closing the menu has to close the shop inside it too, or the next opening would start in the
    // shop.
    manager.HideWeapsMenu(); // by a tap beside the shop
    manager.ShowWeapsMenu();
    EXPECT_TRUE(manager.IsWeapsMenuVisible());
    EXPECT_FALSE(manager.IsWeapsShopVisible());

    // For a cop the stored key begins with c_ instead of r_, so a purchase must be written to the
    // set of the current team.
    GameManager::Instance->playerTeam = Team::Cops;
    manager.SyncWithTeamWeapons();
    data.GivePlayerMoney(10000);
    const std::string cops = Settings::GetText("c_weapon8");
    buy(weapon::CopShotgun);
    EXPECT_NE(Settings::GetText("c_weapon8"), cops) << "what a cop has bought is gone in the next game";
    const ShopWeaponInfo &sniper = *manager.weapsShopPanel->GetWeaponShopInfo(weapon::Sniper);
    // A discount taken again from an already lowered price would show only on repeated visits.
    for (int look = 0; look < 3; ++look) {
        manager.ShowWeapsMenu();
        manager.ShowWeapsShop();
        PassFrame();
        EXPECT_EQ(sniper.magPrice, 100) << "each look into the shop makes it cheaper";
        manager.HideWeapsMenu();
    }
}

TEST_F(RangeTest, AfterATaserHeHoldsWhatHeHeld) {
    manager.playerCharacterInfo->health->SetHealth(100);
    Take(weapon::M4, 5, 5);
    // Empty hands are tried after the rifle: drawing a weapon remembered from the first round
    // would be as wrong as losing it.
    for (const int held : {int{weapon::M4}, int{weapon::Hands}}) {
        manager.SelectWeapon(held, true, false);
        PlayerController::Instance->StartTaserOnPlayer(2);
        Pass(7);
        // With empty hands there is no current weapon, so null is read as 0 to compare it with the
        // number of the hands.
        EXPECT_EQ(manager.CurrentWeapon() ? manager.CurrentWeapon()->weapIndex : 0, held)
            << "he draws what he held when he was hit before";
        EXPECT_FALSE(PlayerController::Instance->fP_CameraLook->tasered) << "the view trembles for ever";
    }
}

TEST_F(RangeTest, HandcuffedHandsDrawNothing) {
    // He holds the rifle before the cuffs go on, so the check covers both its leaving his hand and
    // the refusal to draw it again.
    Take(weapon::M4, 5, 5);
    PlayerController::Instance->SetHandcuffed(true);
    manager.SelectWeapon(weapon::M4);
    Pass(2);
    EXPECT_FALSE(manager.CurrentWeapon()) << "he shoots, and the server ignores it";
}

TEST_F(RangeTest, ThingsAreSpentOnlyWhenTheyHelp) {
    CharacterHealth &health = *manager.playerCharacterInfo->health;
    FP_WeaponList &list = *manager.playerWeapons;
    list.SetMedKit(2);
    // The border lies at 90: there the kit is refused and both remain, at 89 one is used and
    // health rises to 100. The rounds share one stock, so their order matters.
    for (const auto &[before, after, left] : {std::tuple{90.0f, 90.0f, 2}, {89.0f, 100.0f, 1}}) {
        health.SetHealth(before);
        manager.UseMedKit();
        EXPECT_EQ(health.GetHealth(), after);
        EXPECT_EQ(list.HaveMedKit(), left);
    }
    list.SetFuel(1);
    manager.UseFuel(); // on foot
    EXPECT_EQ(list.HaveFuel(), 1);
    VehicleInfo &car = Park(vehicle::Hatchback, {4, 3.5f, 0});
    car.SetFuel(50);
    GetIn(car);
    Pass(3);
    // Read again instead of taken as 50, since the seconds in the car may have burnt some.
    const float fuel = car.GetFuel();
    manager.UseFuel();
    EXPECT_NEAR(car.GetFuel(), fuel + 15, 0.5f);
    EXPECT_EQ(list.HaveFuel(), 0);
}
