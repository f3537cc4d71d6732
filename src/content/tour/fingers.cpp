/*
 * Plays the game with three random fingers for a given time and returns how many errors and
 * exceptions were logged. In each frame the fingers act first, then the app advances, then Played
 * books the frame as walking, driving, menus and so on. A finger beginning something new gathers
 * the controls on the screen and draws one by kind. Now and then the loop itself moves the player
 * to a vehicle or a business, or puts a weapon into his hands, as chance alone seldom would. The
 * fingers, the counts and the loop share one frame length, which changes only between frames.
 */
#include "content/tour/errand.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"

#include "content/city/city.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/main_menu.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_joystick.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/shooting_controller.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

#include <array>

namespace content {

using namespace engine;
using namespace game;

namespace {

constexpr std::array Rates{30, 60, 144}; // frames a second, ten minutes of each in turn
float frame = 1.0f / 30;                 // seconds

/// Somewhere worth a visit: beside the driver's door of a vehicle, one in five of them a helicopter, or before a
/// business.
Vec3 InterestingPlace(Random &random) {
    // Both lists stay empty in a quarter of the calls, or while nothing is spawned, and then a
    // business is chosen. If only helicopters are there, four out of five of the remaining calls
    // end at a business too.
    std::vector<const VehicleInfo *> vehicles, helicopters;
    if (VehicleStreamer::Instance && random.Chance(0.75f))
        for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
            if (const VehicleInfo *vehicle = entry->vehicleInfo.Get(); vehicle && !vehicle->seats.empty())
                (vehicle->helicopter() ? helicopters : vehicles).push_back(vehicle);
    const auto &chosen = !helicopters.empty() && random.Chance(0.2f) ? helicopters : vehicles;
    if (!chosen.empty()) {
        const VehicleInfo &vehicle = *random.Pick(chosen);
        // To the left of the first seat by 1.4 m, and a metre up.
        return vehicle.seats.front()->Position() - vehicle.Object().RightAxis() * 1.4f + Up;
    }
    return FrontDoor(random.Below(10)).outside.position;
}

/// Random fingers seldom find a weapon and the trigger after each other.
void TakeSomeWeapon(Random &random) {
    WeapsManager &weapons = *WeapsManager::Instance;
    if (PlayerController::Instance->playerState != PlayerState::OnFoot || weapons.CurrentWeapon()) return;
    std::vector<int> owned;
    for (const Ref<WeaponInfo> &weapon : FP_WeaponList::Instance->GetWeaponsList())
        if (weapon->available) owned.push_back(weapon->weapIndex);
    // Goes straight to the weapons manager, without a finger or the menu.
    if (!owned.empty()) weapons.SelectWeapon(random.Pick(owned), true, true);
}

/// Where a stick has to be pushed to walk to the nearest vehicle; nowhere unless one stands near.
Vec2 TowardsVehicle() {
    const PlayerController *player = PlayerController::Instance.Get();
    if (!player || player->playerState != PlayerState::OnFoot || !VehicleStreamer::Instance) return {0, 0};
    const Vec3 here = player::Place();
    Vec3 way = Zero;
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles) {
        const VehicleInfo *vehicle = entry->vehicleInfo.Get();
        if (!vehicle || !vehicle->IsActiveAndEnabled() || vehicle->seats.empty()) continue;
        const Vec3 there = Flat(vehicle->seats.front()->Position() - here);
        // Zero stands for none found yet, so the first vehicle within 40 m is taken and later ones
        // only if nearer.
        if (Length(there) < 40 && (way == Zero || Length(there) < Length(way))) way = there;
    }
    const Vec3 ahead = Normalized(Flat(player->PlayerCamera->ForwardAxis()));
    way = Normalized(way);
    return {glm::dot(way, Vec3(ahead.z, 0, -ahead.x)), glm::dot(way, ahead)};
}

/// Every place on the screen that takes fingers at present, by what a player does with it.
struct Controls {
    std::vector<Ref<UiRect>> sticks, pads, pedals, drives, lists, others,
        doors; // what leads to where one plays on

    Controls() {
        for (const Scene *scene : Scenes::All())
            for (const Graphic *graphic : scene->All<Graphic>(false)) {
                UiRect *rect = graphic->Get<UiRect>();
                // A control on a canvas that is switched off could not answer, and a finger would
                // waste its turn on it.
                if (!graphic->takesFingers || !rect || !rect->GetCanvas() || !rect->GetCanvas()->IsActiveAndEnabled())
                    continue;
                ListFor(graphic->Object()).emplace_back(*rect);
            }
    }

    std::vector<Ref<UiRect>> &ListFor(const SceneObject &control) {
        const std::string &name = control.Name();
        // The order decides: a Gas or Ascend that is also an FP_Button lands in drives, and a name
        // that leads on counts only if no kind above has claimed the control.
        if (control.Get<FP_Joystick>()) return sticks;
        if (control.Get<FP_Lookpad>()) return pads;
        if (control.Get<ScrollArea>()) return lists;
        if (name == "Gas" || name == "Ascend") return drives;
        if (control.Get<FP_Button>()) return pedals;
        const bool leadsOn = name == "Enter vehicle" || name == "Door handle" || name == "Own eyes" ||
                             name == "Robbers" || name == "Cops";
        return leadsOn || name.starts_with("Close") ? doors : others;
    }
};

/// A finger that does one thing at a time: steers, looks around, holds a button, or taps something.
class Finger {
public:
    explicit Finger(int number) : number(number) {}

    void Play(Random &random) {
        // Either held or pause runs down, never both. If Begin finds nothing to press, pause stays
        // spent and the finger tries again in the next frame.
        if (held > 0) {
            held -= frame;
            if (held <= 0) {
                Input::FingerUp(number);
                pause = random.Real(0, 0.3f);
            } else if (wander > 0) {
                Wander(random);
            }
        } else if ((pause -= frame) <= 0) {
            Begin(random);
        }
    }

private:
    void Begin(Random &random) {
        Controls controls;
        // One draw decides. With everything on the screen, doors get 25 percent, sticks 30, pedals
        // 25 and pads 13. Without doors, sticks take over their share; without pedals, a draw of
        // 0.7 goes past the pads to lists or others.
        const float wish = random.Real(0, 1);
        if (!controls.doors.empty() && wish < 0.25f)
            Press(random, controls.doors, 0.1f, 0);
        else if (!controls.sticks.empty() && wish < 0.55f)
            Press(random, controls.sticks, random.Real(1, 8), 0.6f);
        else if (!controls.pedals.empty() && wish < 0.8f)
            Press(random, random.Chance(0.5f) && !controls.drives.empty() ? controls.drives : controls.pedals,
                random.Real(0.1f, 6), 0);
        else if (!controls.pads.empty() && wish >= 0.8f && wish < 0.93f)
            Press(random, controls.pads, random.Real(0.3f, 2), 0.3f);
        else if (!controls.lists.empty() && random.Chance(0.1f))
            Press(random, controls.lists, 0.3f, 0.9f);
        else if (!controls.others.empty())
            Press(random, controls.others, random.Chance(0.1f) ? random.Real(1, 6) : 0.1f, 0);
    }

    void Press(Random &random, const std::vector<Ref<UiRect>> &list, float seconds, float reach) {
        const Ref<UiRect> rect = random.Pick(list);
        home = place = rect->ToScreen(rect->LocalLow() + rect->Size() * 0.5f);
        const Vec2 corner = rect->ToScreen(rect->LocalLow() + rect->Size());
        // Bounded by the shorter half: a control of 200 by 100 pixels with a reach of 0.6 lets the
        // finger stray 30 pixels. A reach of 0 keeps it still.
        wander = reach * std::min(std::abs(corner.x - home.x), std::abs(corner.y - home.y));
        // Whoever walks mostly walks ahead, or to a car
        seeks = reach > 0.5f && random.Chance(0.5f);
        // The first goal lies ahead in 85 of 100 cases, otherwise behind, and a little to one
        // side.
        goal = home + Vec2(random.Real(-0.5f, 0.5f), random.Chance(0.85f) ? 1.0f : -1.0f) * wander;
        held = seconds;
        Input::FingerDown(number, place);
    }

    void Wander(Random &random) {
        const Vec2 vehicle = seeks ? TowardsVehicle() : Vec2(0, 0);
        // A vehicle in reach sets the goal anew in every frame, so the stick follows as the view
        // turns.
        if (vehicle != Vec2(0, 0))
            goal = home + vehicle * wander;
        else if (random.Chance(0.02f))
            goal = home + random.InCircle() * wander;
        // Covers a quarter of what is left in each frame: of 100 pixels first 25, then 18.75. The
        // finger glides instead of jumping.
        place += (goal - place) * 0.25f;
        Input::FingerMove(number, place);
    }

    int number;
    bool seeks = false;
    float held = 0, pause = 0, wander = 0; // seconds, seconds, pixels
    Vec2 home{0, 0}, place{0, 0}, goal{0, 0};
};

/// What the fingers got to see of the game, in seconds.
struct Played {
    // Each frame with a player goes to exactly one of walked, drove, flew, stood and dead; fought
    // is counted on top of these.
    float menus = 0, walked = 0, drove = 0, flew = 0, fought = 0, dead = 0, stood = 0;
    int deaths = 0;
    Vec3 before = Zero;
    bool alive = true, moves = false;
    float sinceLook = 0;
    Ref<SceneObject> page; // of the menu
    float onPage = 0;

    /// Whatever is pressed there, one must find out of it.
    void CountPage() {
        constexpr float Longest = 600; // seconds
        SceneObject *now = MainMenu::Instance ? MainMenu::Instance->currentMenu.Get() : nullptr;
        const float before = std::exchange(onPage, now == page ? onPage + frame : 0);
        page = now;
        // True only in the frame that crosses the limit, so a page is reported once per stay and
        // not in every frame after.
        if (now && before <= Longest && onPage > Longest) Log::Error("No finger finds out of \"{}\"", now->Name());
    }

    void Count() {
        const PlayerController *player = PlayerController::Instance.Get();
        if (!player || !player->playerCharacterInfo) {
            menus += frame;
            return CountPage();
        }
        const bool lives = player->playerCharacterInfo->IsAlive();
        // Counts the change from alive to dead, not the frames spent dead.
        if (alive && !lives && InCity()) ++deaths;
        alive = lives;
        const VehicleInfo *vehicle =
            player->playerState == PlayerState::InVehicle ? player->currentVehicle.Get() : nullptr;
        const Vec3 now = vehicle ? vehicle->Position() : player->Player->Position();
        if ((sinceLook += frame) > 0.1f) { // he moves in steps, not in frames
            // Half a metre a second is the limit: after 0.12 seconds he must have come more than 6
            // cm. The answer holds until the next look.
            moves = Distance(now, before) > 0.5f * sinceLook;
            before = now;
            sinceLook = 0;
        }
        const ShootingController *weapon = player->weapsManager->shootingController.Get();
        // A shot counts as fighting for one second; a time of 0 means that none has been fired.
        if (lives && weapon && weapon->lastShotTime > 0 && Time::Now() - weapon->lastShotTime < 1) fought += frame;
        (!lives ? dead : !moves ? stood : !vehicle ? walked : vehicle->helicopter() ? flew : drove) += frame;
    }

    void Report() const {
        fmt::print("walked {:.0f} s, drove {:.0f} s, flew {:.0f} s, stood {:.0f} s, fought {:.0f} s of these; died {} "
                   "times, dead {:.0f} s, in menus {:.0f} s\n",
            walked, drove, flew, stood, fought, deaths, dead, menus);
        std::fflush(stdout);
    }
};

}

int PlayRandomFingers(float minutes) {
    // The same seed and the same minutes give the same random numbers, so that a run can be
    // repeated.
    Random random(Tour::seed * 1000003 + static_cast<std::uint64_t>(minutes * 1000));
    std::array<Finger, 3> fingers{Finger(0), Finger(1), Finger(2)};
    Played played;
    std::size_t reports = 0;
    float untilReport = 600, untilMove = 60, untilArmed = 30;
    for (float left = minutes * 60; left > 0; left -= frame) {
        for (Finger &finger : fingers)
            finger.Play(random);
        App::Advance(frame, frame);
        played.Count();
        // The count runs on outside the city, so an overdue move comes in the first frame back
        // there.
        if ((untilMove -= frame) < 0 && InCity()) {
            untilMove = random.Real(40, 240);
            GameManager::Instance->SetNextSpawn(InterestingPlace(random), {0, random.Real(0, 360), 0});
            // The dead are not moved at once; the spawn place set above stays for later.
            if (played.alive) GameManager::Instance->RespawnNow();
        }
        if ((untilArmed -= frame) < 0 && InCity() && played.alive) {
            untilArmed = random.Real(20, 60);
            TakeSomeWeapon(random);
        }
        if ((untilReport -= frame) > 0) continue;
        untilReport = 600;
        played.Report();
        // The run starts at 30 frames a second, and as reports is raised first, 60, 144 and 30
        // again follow. This comes last, so that no frame is counted with another length than it
        // was played with.
        frame = 1.0f / static_cast<float>(Rates.at(++reports % Rates.size()));
    }
    // The time may run out while fingers are still down.
    Input::ReleaseAll();
    played.Report();
    return Log::Count(LogLevel::Error) + Log::Count(LogLevel::Exception);
}

}
