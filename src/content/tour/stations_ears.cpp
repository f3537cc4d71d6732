/*
 * Listens to the game instead of looking at it, and complains when a recording does not have what
 * a player needs to hear. Listen compares the loudness of the main sounds with wanted values,
 * CloseEyes asks whether events can be told by ear, WalkAround looks for silence, one-sided sound
 * and offset in many places, and TurnMusicDown tries the switch and the volume of the menu's
 * music. Most checks are relative, against a recording made just before or against another clip,
 * so the order of the recordings matters. Each station hands its findings to one Listening and
 * ends with Finish.
 */
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "content/sounds/house_sounds.h"
#include "content/sounds/interface_sounds.h"
#include "content/sounds/menu_music.h"
#include "content/sounds/world_sounds.h"
#include "content/tour/recording.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/vehicles.h"
#include "engine/app.h"
#include "houses/door.h"
#include "houses/interiors.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "traffic/road_checkpoint.h"
#include "traffic/road_intersection.h"
#include "traffic/traffic_light.h"
#include "traffic/traffic_lights_manager.h"
#include "ui/objectives_ui.h"
#include "ui/win_screen_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/grenade.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"
#include "world/pool_manager.h"
#include "world/sky_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <filesystem>

namespace content {

using namespace game;

namespace {

Vec3 OnFoot(Vec2 place) { return city::OnGround(place, city::TheCity().HeightAt(place)) + Up; }

/// On a vehicle of that model that is set down there.
VehicleInfo &GetIn(Tour &tour, int model, Vec2 place) {
    // OnFoot is a metre above the ground, so the vehicle is set down from 0.4 m.
    const Vec3 ground = OnFoot(place) - Up * 0.6f;
    VehicleStreamer::Instance->SpawnVehicle(model, ground, 90, true, true, false);
    tour.Wait(1);
    VehicleInfo *found = nullptr;
    // Others of the same model may be about, so the one nearest to the chosen place is taken.
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
        if (VehicleInfo *one = entry->vehicleInfo.Get();
            one && one->modelId == model &&
            (!found || Distance(one->Position(), ground) < Distance(found->Position(), ground)))
            found = one;
    if (!found) throw std::runtime_error("no vehicle was set down");
    // Beside the first seat, 1.4 m to its left, and turned the way the vehicle is, near enough for
    // the button to enter it.
    Appear(tour, found->seats.front()->Position() - found->Object().RightAxis() * 1.4f + Up,
        {0, found->Object().Angles().y, 0});
    tour.Wait(1);
    tour.Tap("Enter vehicle");
    tour.Wait(3);
    return *found;
}

/// How loud the game's main sounds are: of the loudest eighth of a second, against full scale.
void Listen(Tour &tour) {
    Listening ears(tour);
    BeginAnew(tour, "Cops");
    constexpr Vec2 Quiet{-58, -330};
    Appear(tour, OnFoot(Quiet), {0, 180, 0});
    // Begins something, records it, judges it, ends it, and then waits so that it does not sound
    // into the next recording. Both functions may be left out: an empty one is tested and skipped.
    const auto record = [&](const char *name, float aim, float seconds, const std::function<void()> &begin = {},
                            const std::function<void()> &end = {}) {
        constexpr float Near = 2;
        if (begin) begin();
        const float loud = ears.Record(name, seconds).Loudness();
        fmt::print(", wanted {}\n", aim);
        // Two decibels either way are allowed: steps wanted at -27 may have -29 to -25.
        if (std::abs(loud - aim) > Near) ears.Complain(fmt::format("{} has {:.1f} dB(A), not {}", name, loud, aim));
        if (end) end();
        tour.Wait(1.5f);
    };
    record(
        "steps", -27, 2,
        [&] {
            tour.Push("Move stick", 1, {0, 0.9f}, true);
        },
        [&] { tour.Release(1); });

    WeapsManager &weapons = *WeapsManager::Instance;
    // Weapons he does not have get three full loads. The list is synced afterwards, before one of
    // them is selected.
    for (const Ref<WeaponInfo> &weapon : FP_WeaponList::Instance->GetWeaponsList())
        if (weapon->weapIndex != 0 && !weapon->available)
            PlayerData::Instance->AdjustWeaponAmmo(weapon->weapIndex, 3 * weapon->maxAmmo);
    FP_WeaponList::Instance->SyncWithTeamWeapons();
    for (const auto &[number, name, aim] :
        {std::tuple{13, "sniper rifle", -15.0f}, {10, "rifle", -16.0f}, {1, "pistol", -18.0f}}) {
        weapons.SelectWeapon(number);
        tour.Wait(3);
        record(
            name, aim, 0.2f,
            [&] {
                tour.Push("Fire", 1, {0, 0}, true);
            },
            [&] { tour.Release(1); });
    }
    // The pistol came last in the loop, so it is still in his hand, and it has just been fired and
    // has something to reload.
    record("reloading", -28, 3, [&] { tour.Tap("Reload"); });
    const auto explode = [&](Vec2 place) {
        // The explosion comes from a pool and is used again, so it is first put in its place, then
        // switched on, then set off.
        GrenadeExplosion &blast = PoolManager::Instance->GetFreeGrenadeExplosion();
        blast.Object().SetPosition(OnFoot(place) - Up);
        blast.Object().SetActive(true);
        blast.Explode();
    };
    record("grenade at 14 m", -14, 2, [&] { explode(Quiet + Vec2(0, 14)); });

    VehicleInfo &car = GetIn(tour, vehicle::PoliceSaloon, Quiet - Vec2(0, 6));
    record("idling car", -28, 2);
    // The first of three short recordings of the engine, made while it idles and before the pedals
    // are touched. They are compared further down.
    const Recording idles = ears.Record("idling", 0.4f);
    fmt::print("\n");
    record("bump at 6 m/s", -26, 0.5f, [&] { PoolManager::Instance->PlayCarCrashSound(car.Position(), 36 / 300.0f); });
    // Handbrake and gas are held by different fingers, 2 and 1. The engine can so reach full revs
    // while the car is held, and either can be let go alone.
    tour.Push("Handbrake", 2, {0, 0}, true);
    tour.Push("Gas", 1, {0, 0}, true);
    tour.Wait(4);
    record("full revs", -20, 2);
    // With the handbrake off and the gas still held, the car pulls; once finger 1 lets go too, it
    // rolls. That gives the other two recordings.
    tour.Release(2);
    tour.Wait(1.5f);
    const Recording pulls = ears.Record("full gas", 0.4f);
    fmt::print("\n");
    tour.Release(1);
    tour.Wait(0.4f);
    const Recording rolls = ears.Record("rolling", 0.4f);
    // The least of the three differences counts, so each pair has to be told apart: 6, 5 and 2.5
    // dB give 2.5 and a complaint.
    const float alike = std::min({pulls.Differs(rolls), pulls.Differs(idles), rolls.Differs(idles)});
    fmt::print("\nidling, full gas and rolling differ by {:.1f} dB\n", alike);
    if (alike < 3) ears.Complain("nobody hears what the engine does"); // alike ones differ by 1.4
    tour.Push("Handbrake", 2, {0, 0}, true);
    tour.Wait(3);
    tour.Release(2);
    tour.Tap("Siren");
    tour.Wait(0.4f);
    record("siren", -21, 3, [&] { tour.Tap("Siren 1"); });

    // All at once, as near as it gets
    tour.Tap("Leave vehicle");
    tour.Wait(2);
    weapons.SelectWeapon(10);
    tour.Wait(2);
    tour.Push("Fire", 1, {0, 0}, true);
    // Three blasts, each 5 m from the car he has just left, while the rifle goes on firing.
    for (const Vec2 aside : {Vec2(5, 0), Vec2(0, 5), Vec2(-5, 0)})
        explode(city::FromAbove(car.Position()) + aside);
    ears.Measure("everything", 2);
    tour.Release(1);
    ears.Finish();
}

/// What he knows without looking: whether he may cross, that he lost, that a door fell shut behind him.
void CloseEyes(Tour &tour) {
    Listening ears(tour);
    BeginAnew(tour, "Cops");
    constexpr Vec2 Crossing{160, 277}, Corner{173, 290};
    constexpr float Far = 8, Wait = 880, Walk = 1150; // metres, hertz
    Appear(tour, OnFoot(Corner), {0, 225, 0});
    // He has to stand at the corner already, because the search below takes the traffic light
    // nearest to the player.
    tour.Wait(3);
    const TrafficLight *post = nullptr;
    for (const Ref<RoadIntersection> &junction : TrafficLightsManager::Instance->intersections)
        for (const Ref<RoadCheckpoint> &checkpoint : junction->checkpoints)
            if (const TrafficLight *one = checkpoint->lightsController.Get();
                one &&
                (!post || Distance(one->Position(), player::Place()) < Distance(post->Position(), player::Place())))
                post = one;
    const Vec2 foot = city::FromAbove(post->Position());
    Appear(tour, OnFoot(foot + city::Direction(Crossing, foot) * Far), {0, 135, 0});
    const auto tone = [&](const char *name, TrafficColor color) { // decibels by which the higher one is louder
        // Waits for another colour first, so that the recording starts right at a change. If the
        // light were already red, it might turn in the middle of the 5 seconds.
        tour.WaitUntil("the other colour", 60, [&] { return post->currentColor != color; });
        tour.WaitUntil("this colour", 60, [&] { return post->currentColor == color; });
        const Recording &heard = ears.Record(name, 5);
        // Positive when the tone for walking is the louder one, negative when it is the tone for
        // waiting.
        const float higher = heard.Loudness(Walk) - heard.Loudness(Wait);
        fmt::print(", the higher tone {:+.1f} dB\n", higher);
        return higher;
    };
    const float walks = tone("cars stand", TrafficColor::Red), waits = tone("cars drive", TrafficColor::Green);
    // Comparing the two phases takes out what the street itself adds to one of the tones: +4 dB
    // while cars stand and -3 dB while they drive make 7, which is enough.
    if (walks - waits < 5) ears.Complain("nobody hears whether he may cross");

    // Each is heard clearly where it belongs, and nothing like it elsewhere
    const auto tell = [&](const char *name, const ClipPtr &own, const ClipPtr &other, float seconds) {
        const Recording &heard = ears.Record(name, seconds);
        const auto above = [&](const ClipPtr &sound) {
            const auto times = heard.Find(*sound);
            // A clip that is not found counts as -9 dB, so that the comparison also works without
            // it.
            return times.empty() ? -9 : times.front().above;
        };
        fmt::print(", {:+.1f} dB, the other {:+.1f}\n", above(own), above(other));
        // The right clip has to reach 0 dB and also be 6 dB above the wrong one. With 3 against -9
        // it passes; with 3 against 0 it would need 6, and there is a complaint.
        if (above(own) < std::max(0.0f, above(other) + 6)) ears.Complain(std::string("nobody hears that ") + name);
    };
    const ClipPtr won = InterfaceSounds::Won(Team::Cops), lost = InterfaceSounds::Lost(Team::Cops);
    ObjectivesUI::Instance->ShowNotification("Shoot to kill!", "", 7);
    tour.Wait(2);
    ObjectivesUI::Instance->ShowNotification("Mission Failed!", "", 7);
    tell("he lost", lost, won, 3);
    WinScreenUI::Instance->Show("Mission Complete!", "", 0);
    tell("he won", won, lost, 4);
    // The button to close comes only when the celebration is over.
    tour.WaitUntil("the end of the celebration", 20, [] { return WinScreenUI::Instance->closeButton->IsActive(); });
    tour.Tap("Close");
    tour.Wait(0.5f);
    // The question does not have to come, so it is answered only if it is shown.
    if (tour.Shows("Later")) tour.Tap("Later"); // whether he likes the game

    const auto rises = [&](const char *name, float least, const std::function<void()> &begin) {
        // The quiet before is measured each time, right before the event, so the surroundings do
        // not matter: after -40 dB, a rise of 8 asks for at least -32.
        const float before = ears.Measure("before", 1);
        begin();
        if (ears.Measure(name, 0.7f) < before + least) ears.Complain(std::string("nobody hears that ") + name);
    };
    rises("he is hit", 8, [] { player::Himself()->health->TakeDamage(8, Zero, nullptr, false); });
    BeginAnew(tour, "Robbers");
    Appear(tour, OnFoot({-58, -330}), {0, 180, 0}); // where no engine drowns the radio
    tour.Wait(2);
    rises("he is hunted", 4, [] { Singleplayer::Instance->SetWantedLevel(1); });

    // The first door that is not the entry, in the first open building. There has to be one, as
    // the result is used unchecked.
    const city::DoorPlace &door = *std::ranges::find_if(
        city::TheCity().openBuildings.front().doors, [](const city::DoorPlace &one) { return !one.entry; });
    Appear(tour, door.outside.position, {0, door.yaw + 180, 0});
    tour.Wait(2);
    const ClipPtr shuts = HouseSounds::DoorShuts();
    const float quiet = ears.Measure("before a door", 1);
    tour.Tap("Door handle");
    const Recording opens = ears.Record("a door opens", 2);
    fmt::print("\n");
    // Opening has to stand out by 6 dB and must not contain the sound of shutting, or the two
    // could not be told apart by ear.
    if (opens.Loudness() < quiet + 6 || !opens.Find(*shuts).empty()) ears.Complain("nobody hears that a door opens");
    tour.Tap("Door handle");
    tell("a door shuts", shuts, WorldSounds::DoorSwings(), 2);
    ears.Finish();
}

/// Wherever one goes, something is heard, in both ears, by day and night.
void WalkAround(Tour &tour) {
    Listening ears(tour);
    BeginAnew(tour, "Cops");
    // Records, complains about what is wrong and gives back the loudness, which is needed for the
    // door of the house. A gap of 6 ms is already too long, a lean of 15 dB is still allowed.
    const auto judge = [&](const std::string &name, float seconds) {
        const Recording &heard = ears.Record(name, seconds);
        fmt::print(", silent for {:.0f} ms, leaning by {:.1f} dB, offset {:.4f}\n", heard.Silence() * 1000,
            heard.Lean(), heard.Offset());
        if (heard.Silence() > 0.005f) ears.Complain(name + " falls silent");
        if (heard.Lean() > 15) ears.Complain(name + " is heard by one ear only");
        if (heard.Offset() > 0.003f) ears.Complain(name + " has an offset");
        return heard.Loudness();
    };
    const city::City &town = city::TheCity();
    const auto nearest = [&](city::Surface surface, Vec2 from) {
        // Searches in rings 4 m apart, from the place itself outwards, in 36 directions. The first
        // hit is taken, so it is near but not exactly the nearest: at 100 m the points of a ring
        // lie about 17 m apart.
        for (float far = 0; far < 600; far += 4)
            for (float turn = 0; turn < 360; turn += 10) {
                const Vec2 place = from + city::FromAbove(FromAngles(0, turn, 0) * Forward) * far;
                if (const city::Ground *ground = town.GroundAt(place); ground && ground->surface == surface)
                    return place;
            }
        throw std::runtime_error("the city has no such ground");
    };
    const auto walk = [&](const std::string &name) {
        tour.Push("Move stick", 1, {0, 0.9f}, true);
        judge(name, 5);
        tour.Release(1);
    };
    for (const auto &[hour, time] : {std::pair{12.0f, "day"}, {23.0f, "night"}}) {
        SkyManager::Instance->SetTime(hour, true);
        const auto at = [&](const char *place) { return fmt::format("{} by {}", place, time); };
        Appear(tour, OnFoot(nearest(city::Surface::Pavement, {95, 345})), {0, 0, 0});
        tour.Wait(2);
        walk(at("street"));
        Appear(tour, OnFoot(nearest(city::Surface::Grass, {-120, 200})), {0, 0, 0});
        tour.Wait(2);
        walk(at("park"));
        Appear(tour, OnFoot(nearest(city::Surface::Sand, {-400, 0})), {0, 0, 0});
        tour.Wait(2);
        walk(at("beach"));
        Appear(tour, town.openBuildings.front().OnLetter(9, 7).position + Up, {0, 0, 0});
        tour.Wait(2);
        judge(at("shop"), 4);

        const city::Spot &door = town.houses.front().doors.front();
        Appear(tour, door.position + FromAngles(0, door.yaw, 0) * Forward * 0.9f + Up * 1.1f, {0, door.yaw + 180, 0});
        // The rooms are not there from the start. Door, settings and rooms are tested in turn, as
        // each may still be missing while he stands before the house.
        tour.WaitUntil("the house to be built", 30, [] {
            const Door *front = PlayerController::Instance->currentDoor.Get();
            const InteriorConfig *inside = front ? front->interiorConfig.Get() : nullptr;
            return inside && inside->interior;
        });
        tour.Wait(1);
        tour.Tap("Door handle");
        // The order counts: the first 2 seconds hold the door falling shut, the next 5 just the
        // house, against which it is measured.
        const float shut = judge(at("through the door"), 2), house = judge(at("house"), 5);
        // With the house at -45 dB the door has to reach -34.
        if (shut < house + 11) ears.Complain("nobody hears the door fall shut");
    }

    constexpr Vec2 Quiet{-58, -330};
    Appear(tour, OnFoot(Quiet), {0, 0, 0}); // a car needs ground
    GetIn(tour, vehicle::PoliceSaloon, Quiet);
    tour.Push("Gas", 1, {0, 0}, true);
    judge("car", 6);
    tour.Release(1);
    tour.Push("Brake", 1, {0, 0}, true);
    judge("braking car", 3);
    tour.Release(1);
    GetIn(tour, vehicle::Helicopter, Quiet);
    tour.Push("Ascend", 1, {0, 0}, true);
    judge("helicopter", 8);
    tour.Release(1);
    // Back to noon, as the last round of the loop left it at night.
    SkyManager::Instance->SetTime(12, false);
    ears.Finish();
}

/// The menu's music obeys its switch at once, and its volume also after a restart of the menu.
void TurnMusicDown(Tour &tour) {
    Listening ears(tour);
    GoHome(tour);
    GameController &game = *GameController::Instance;
    game.mainMenuMusic = MakeMenuMusic();
    game.PlayAudio(GameController::GameSound::MainMenu, 1);
    tour.Wait(8);
    ToSettings(tour, "Sound");
    // The measure for the switch and the slider below, so it is taken before either is touched.
    const float before = ears.Measure("music", 2);
    tour.Tap("Music");
    // Recorded right after the tap, for 0.3 s, so a slow fade would be noticed. From -20 dB it has
    // to drop to -60.
    if (const float off = ears.Measure("music off", 0.3f); off > before - 40)
        ears.Complain("music goes on though it is off");
    tour.Tap("Music");
    if (std::abs(ears.Measure("music on again", 2) - before) > 3) ears.Complain("music is not as loud as before");
    // The slider goes from -1 to 1, so -0.6 is 0.4 of 2, a fifth of the way.
    tour.Hold("Volume slider", 0.2f, {-0.6f, 0}); // a fifth
    const float low = ears.Measure("music turned down", 2);
    if (low > before - 10) ears.Complain("the volume changes too little");
    tour.Tap("Close");
    game.LoadMainMenu();
    // He is in the menu already, so without this pause the old one could pass for the new one.
    tour.Wait(0.2f);
    tour.WaitUntil("the menu again", 30, InMenu);
    tour.Wait(5);
    // Compared with the music turned down, not with the first measure: the new menu has to keep
    // the lower volume.
    if (std::abs(ears.Measure("music in the next menu", 2) - low) > 3) ears.Complain("the volume is forgotten");
    ToSettings(tour, "Sound");
    // Up to the full volume again, or what is heard after this station would be quieter.
    tour.Hold("Volume slider", 0.2f, {1, 0});
    tour.Tap("Close");
    ears.Finish();
}

const Tour::Station musicStation{2090, "ears: menu", TurnMusicDown};
const Tour::Station earsStation{2100, "ears", Listen};
const Tour::Station blindStation{2105, "ears: eyes closed", CloseEyes};
const Tour::Station walkStation{2110, "ears: everywhere", WalkAround};

}

}
