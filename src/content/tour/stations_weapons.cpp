/*
 * Fires the weapons one after another at a car parked on the beach and takes a picture of each.
 * Ammunition is handed out first and the weapon list synchronised with it, then Take brings each
 * weapon to hand and waits until it can shoot. Grenades are followed from flight to blast, and
 * other weapons must use up ammunition or the station fails.
 */
#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/player_data.h"
#include "core/vehicles.h"
#include "core/weapons.h"
#include "player/fp_camera_look.h"
#include "player/fp_weapon_list.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/grenade.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"
#include "world/pool_manager.h"
#include "world/sky_manager.h"

#include <algorithm>
#include <stdexcept>

namespace content {

using namespace game;

namespace {

constexpr Vec2 Stand{-58, -332};
constexpr float Metres = 9; // to the car

void Take(Tour &tour, int weapon) {
    WeapsManager &weapons = *WeapsManager::Instance;
    // A change still under way has to end before the next weapon is selected. The two waits below
    // follow the new one until it is held and ready, as Fire would do nothing before.
    tour.WaitUntil("the last weapon's end", 8, [&] { return !weapons.changingWeapon; });
    weapons.SelectWeapon(weapon);
    tour.WaitUntil("the weapon in hand", 8,
        [&] { return weapons.CurrentWeapon() && weapons.CurrentWeapon()->weapIndex == weapon; });
    tour.WaitUntil("the first shot", 5, [&] { return weapons.CanShoot(); });
    PlayerController::Instance->fP_CameraLook->rotationY =
        -5; // at the car, wherever the last shots have pushed the view
    tour.Wait(0.2f);
}

}

/// A shooting range on the beach: every weapon in hand, grenades in flight, and what they do to a parked car.
static void VisitRange(Tour &tour) {
    BeginAnew(tour, "Cops");
    Appear(tour, OnGround(Stand) + Up, {0, 180, 0});
    // Nine metres along negative z, at (-58, -341), straight before the player, who faces 180
    // degrees.
    VehicleStreamer::Instance->SpawnVehicle(
        vehicle::Hatchback, OnGround(Stand - Vec2(0, Metres)) + Up * 0.4f, 90, true, true, false);

    FP_WeaponList &list = *FP_WeaponList::Instance;
    for (const Ref<WeaponInfo> &weapon : list.GetWeaponsList())
        if (weapon->weapIndex != 0 && !weapon->available)
            PlayerData::Instance->AdjustWeaponAmmo(weapon->weapIndex, 3 * weapon->maxAmmo);
    list.SyncWithTeamWeapons();
    SkyManager::Instance->SetTime(11, true);
    tour.Wait(1.5f);

    // A copy, so that the reordering leaves the player's own list alone. The stable partition
    // keeps the order of the others.
    std::vector<Ref<WeaponInfo>> order(list.GetWeaponsList().begin(), list.GetWeaponsList().end());
    std::stable_partition(order.begin(), order.end(), // it would whiten the others' pictures
        [](const Ref<WeaponInfo> &weapon) { return weapon->weapIndex != weapon::StunGrenade; });
    for (const Ref<WeaponInfo> &weapon : order) {
        if (weapon->weapIndex == 0 || weapon->isHandcuffs) continue;
        Take(tour, weapon->weapIndex);
        const std::string name = weapon->Object().Name();
        if (weapon->isGrenade) {
            tour.Hold("Fire", 0.7f);
            tour.Wait(0.3f);
            tour.Picture("range-" + name, name + " in flight");
            // Blasts come from pools of reused objects, so an active one is the sign that the
            // grenade has gone off.
            tour.WaitUntil("the blast", 6, [] {
                for (const auto *pool :
                    {&PoolManager::Instance->grenadeExplosions, &PoolManager::Instance->stunGrenadeExplosions})
                    for (const Ref<GrenadeExplosion> &blast : *pool)
                        if (blast->Object().IsActive()) return true;
                return false;
            });
            tour.Wait(0.1f);
            tour.Picture("range-" + name + "-blast", name + " explodes");
            // The blast has to die away first, or the next grenade's wait would take it for its
            // own.
            tour.Wait(3.2f);
            continue;
        }
        // Compared after the trigger is let go: a shot must have lowered the count, which a
        // picture alone might not show.
        const int loaded = weapon->ammo;
        tour.Press("Fire", 1);
        tour.Picture("range-" + name, name + " fires");
        tour.Wait(0.25f);
        tour.Release(1);
        if (weapon->ammo >= loaded) throw std::runtime_error(name + " did not fire");
        if (weapon->weapIndex != weapon::Sniper) continue;
        tour.Tap("Scope");
        tour.Wait(0.3f);
        tour.Picture("range-scope", "through the scope");
        // The second tap leaves the scope again, so that the reloading is seen from the usual
        // view.
        tour.Tap("Scope");
        tour.Tap("Reload");
        tour.Wait(0.9f);
        tour.Picture("range-reload", "reloading");
    }
}

const Tour::Station rangeStation{100, "range", VisitRange};

}
