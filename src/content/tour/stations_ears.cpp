#include "content/city/city.h"
#include "content/sounds/synthesizer.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/player_data.h"
#include "engine/app.h"
#include "engine/sound.h"
#include "player/fp_weapon_list.h"
#include "player/player_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/grenade.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"
#include "world/pool_manager.h"

#include <cmath>

namespace content {

using namespace game;

namespace {

/// What reaches the ears while the tour goes on.
struct Recording {
    Wave sides[2]{Wave::Silence(0), Wave::Silence(0)};
    float peak = 0;

    void Go(Tour &tour, float seconds) {
        for (float t = 0; t < seconds; t += 1.0f / 30) {
            tour.Wait(1.0f / 30);
            const std::vector<float> &heard = Sound::Heard();
            for (std::size_t i = 0; i < heard.size(); ++i) {
                sides[i % 2].Samples().push_back(heard[i]);
                peak = std::max(peak, std::abs(heard[i]));
            }
        }
    }
    void Tell(const char *name) const {
        const auto power = [](const Wave &side) { return std::pow(10.0f, side.Loudness() / 10); };
        fmt::print(
            "{}: {:.1f} dB(A), peak {:.2f}\n", name, 10 * std::log10((power(sides[0]) + power(sides[1])) / 2), peak);
    }
};

/// How loud the game's main sounds are: of the loudest eighth of a second, against full scale.
void Listen(Tour &tour) {
    AppOptions options = App::Options(); // the tour is silent otherwise, and faster
    options.sound = true;
    phase::OpenSound(options);
    BeginAnew(tour, "Cops");
    constexpr Vec2 Quiet{-58, -330};
    const auto at = [](Vec2 place) { return city::OnGround(place, city::TheCity().HeightAt(place)); };
    Appear(tour, at(Quiet) + Up, {0, 180, 0});
    const auto record = [&](const char *name, float seconds, const std::function<void()> &begin = {},
                            const std::function<void()> &end = {}) {
        Recording recording;
        if (begin) begin();
        recording.Go(tour, seconds);
        if (end) end();
        recording.Tell(name);
        tour.Wait(1.5f);
    };
    record("nothing", 2);
    record(
        "steps", 2,
        [&] {
            tour.Push("Move stick", 1, {0, 0.9f}, true);
        },
        [&] { tour.Release(1); });

    WeapsManager &weapons = *WeapsManager::Instance;
    for (const Ref<WeaponInfo> &weapon : FP_WeaponList::Instance->GetWeaponsList())
        if (weapon->weapIndex != 0 && !weapon->available)
            PlayerData::Instance->AdjustWeaponAmmo(weapon->weapIndex, 3 * weapon->maxAmmo);
    FP_WeaponList::Instance->SyncWithTeamWeapons();
    for (const auto &[number, name] : {std::pair{13, "sniper rifle"}, {10, "rifle"}, {1, "pistol"}}) {
        weapons.SelectWeapon(number);
        tour.Wait(3);
        record(
            name, 0.2f,
            [&] {
                tour.Push("Fire", 1, {0, 0}, true);
            },
            [&] { tour.Release(1); });
    }
    record("reloading", 3, [&] { tour.Tap("Reload"); });
    record("grenade at 14 m", 2, [&] {
        GrenadeExplosion &blast = PoolManager::Instance->GetFreeGrenadeExplosion();
        blast.Object().SetPosition(at(Quiet + Vec2(0, 14)));
        blast.Object().SetActive(true);
        blast.Explode();
    });

    constexpr int Patrol = 107;
    VehicleStreamer::Instance->SpawnVehicle(Patrol, at(Quiet - Vec2(0, 6)) + Up * 0.4f, 90, true, true, false);
    tour.Wait(1);
    VehicleInfo *car = nullptr;
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
        if (VehicleInfo *one = entry->vehicleInfo.Get();
            one && one->modelId == Patrol &&
            (!car || Distance(one->Position(), at(Quiet)) < Distance(car->Position(), at(Quiet))))
            car = one;
    Appear(
        tour, car->seats.front()->Position() - car->Object().RightAxis() * 1.4f + Up, {0, car->Object().Angles().y, 0});
    tour.Wait(1);
    tour.Tap("Enter vehicle");
    tour.Wait(3);
    record("idling car", 2);
    record(
        "full revs", 4,
        [&] {
            tour.Push("Gas", 1, {0, 0}, true);
        },
        [&] { tour.Release(1); });
    tour.Hold("Brake", 2);
    tour.Tap("Siren");
    tour.Wait(0.4f);
    record("siren", 3, [&] { tour.Tap("Siren 1"); });
    phase::CloseSound();
}

const Tour::Station earsStation{2100, "ears", Listen};

}

}
