/*
 * Plays the game on foot through fingers on the touch screen, one frame at a time. Walking,
 * waiting and facing a point all run through GoOn, which checks for death, tends his health, picks
 * an enemy, aims and fires, moves the stick and then lets the frame pass. WalkTo takes its
 * direction from a navigation path, PassDoor builds on it, and both leave in post the spot to
 * which idle frames push him back. The view has a single finger, so an enemy takes it over from
 * the walk. A way or a condition that takes too long throws.
 */
#include "content/tour/errand.h"

#include "characters/single_player_characters.h"
#include "content/city/city.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "houses/door.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_camera_look.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "weapons/shooting_controller.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace content {

using namespace game;

const city::DoorPlace &FrontDoor(int business) {
    // A number without a building throws std::out_of_range, a negative one too, since the cast
    // makes it huge.
    return city::TheCity().openBuildings.at(static_cast<std::size_t>(business)).FrontDoor();
}

namespace {

// Each control keeps a finger of its own, so that he can walk, turn and fire in the same frame.
constexpr int Walks = 6, Looks = 7, Fires = 8, Runs = 9; // fingers
constexpr float AtPost = 0.4f;                           // metres

Vec3 Feet() { return PlayerPosition::Instance->GetPlayerPosition(true); }
const std::vector<city::DoorPlace> &DoorsOf(int business) {
    return city::TheCity().openBuildings.at(static_cast<std::size_t>(business)).doors;
}

/// Whether he is at the corner, or already on the way from it to the next.
bool HasPassed(Vec3 corner, Vec3 next) {
    // Example: with the corner at the origin and the next one 5 m along z, feet at x 0.1, z 1 have
    // passed: they are ahead of the corner and only 0.1 m beside the leg.
    const Vec3 leg = Flat(next - corner), gone = Flat(Feet() - corner);
    if (Length(gone) < 0.2f) return true;
    return glm::dot(gone, leg) > 0 && Length(gone - Project(gone, leg)) < 0.2f;
}

Vec3 ChestOf(const CharacterInfo &somebody) {
    return somebody.Position() + Up * (somebody.IsCrouching() ? 0.7f : 1.25f);
}

bool IsHeld(int finger) {
    const std::vector<Input::Finger> &held = Input::Fingers();
    return std::any_of(held.begin(), held.end(), [&](const Input::Finger &one) { return one.id == finger; });
}

const Camera &View() { return *PlayerController::Instance->PlayerCamera; }

/// Where the stick has to be pushed to get there.
Vec2 Towards(Vec3 place) {
    // The stick's x is the share of the way along the view's right, its y the share along the view
    // itself. Looking along +z, a place at +x gives (0.9, 0).
    const Vec3 way = Normalized(Flat(place - Feet())), ahead = Normalized(Flat(View().ForwardAxis()));
    return Vec2(glm::dot(way, Vec3(ahead.z, 0, -ahead.x)), glm::dot(way, ahead)) * 0.9f;
}

}

Errand::~Errand() { LetGo(); }

void Errand::LetGo() {
    // Fingers and flags go together: a flag left true would make GoOn take a lifted finger for one
    // still pressed. The destructor comes here too, so an exception leaves none of them down.
    for (int finger : {Walks, Looks, Fires, Runs})
        Input::FingerUp(finger);
    walking = running = turning = firing = false;
}

void Errand::Buy(const char *thing) {
    // These waits go through the tour and not through GoOn, so meanwhile he neither fights nor
    // returns to his post.
    tour.Tap("Weapons");
    tour.Wait(0.3f);
    tour.Tap("Shop");
    tour.Wait(0.3f);
    tour.Tap(thing);
    tour.Wait(0.3f);
    tour.Tap("Close shop");
    tour.Wait(0.3f);
    tour.Tap("Empty hands");
    tour.Wait(0.5f);
}

void Errand::PutWeaponAway() {
    // Cleared before the early return, so that LookAround picks no more enemies even if his hands
    // were empty already.
    armed = false;
    if (!WeapsManager::Instance->CurrentWeapon()) return;
    tour.Tap("Weapons");
    tour.Wait(0.3f);
    tour.Tap("Empty hands");
    tour.WaitUntil("empty hands", 8, [] { return !WeapsManager::Instance->CurrentWeapon(); });
}

/// He never fights until nothing is left to fire.
void Errand::Arm(int weapon) {
    constexpr int Enough = 600;
    PlayerData &data = *PlayerData::Instance;
    // Fills up to Enough and never takes away: 450 rounds get 150 more, and a negative count is
    // treated as 0 and gets 600.
    if (const int missing = Enough - std::max(data.GetWeaponAmmo(weapon), 0); missing > 0)
        data.AdjustWeaponAmmo(weapon, missing);
    WeapsManager &weapons = *WeapsManager::Instance;
    const std::string name = FP_WeaponList::Instance->GetWeapon(weapon)->Object().Name();
    tour.Tap("Weapons");
    tour.Wait(0.3f);
    tour.Tap(name);
    tour.WaitUntil("the weapon in hand", 8, [&] { return weapons.CurrentWeapon() && weapons.CanShoot(); });
    armed = true;
}

void Errand::Use(const char *thing) {
    constexpr float Held = 5.2f; // seconds
    // The stick, the view and the trigger must be free before the menu opens. GoOn presses anew
    // what it needs afterwards.
    LetGo();
    tour.Tap("Weapons");
    tour.Wait(0.3f);
    tour.Hold(thing, Held, {0.3f, 0.3f}); // no thumb lies still
    // The menu may have closed by itself, so the button is tapped only if it is there.
    if (tour.Shows("Close weapons")) tour.Tap("Close weapons");
    tour.Wait(0.3f);
}

void Errand::Wait(float seconds) {
    // Counts frames and not the clock: seconds that Heal spends on armour or a med kit inside GoOn
    // are not included.
    for (float waited = 0; waited < seconds; waited += Tour::frame)
        GoOn({0, 0});
}

void Errand::WaitUntil(const std::string &what, float mostSeconds, const std::function<bool()> &happened) {
    // The condition is asked before the first frame, so one that already holds costs no time.
    for (float waited = 0; !happened(); waited += Tour::frame) {
        if (waited > mostSeconds)
            throw std::runtime_error(fmt::format("{} did not happen within {} seconds", what, mostSeconds));
        GoOn({0, 0});
    }
}

void Errand::WalkTo(Vec3 place, float near, float mostSeconds) {
    // Gives up the old post, so that an idle frame on the way does not push him back to it.
    post = Zero;
    NavPath path;
    // The negative planned forces a path in the first round.
    float waited = 0, planned = -1, stuck = 0, around = 0, side = 2;
    Vec3 before = Feet();
    while (glm::length(Vec2(place.x - Feet().x, place.z - Feet().z)) > near) {
        if (spared && spared()) break;
        if (waited > mostSeconds)
            throw std::runtime_error(
                fmt::format("he stands at {:.1f}, {:.1f}, {:.1f} and can't get to {:.1f}, {:.1f}, {:.1f}", Feet().x,
                    Feet().y, Feet().z, place.x, place.y, place.z));
        // Plans anew every 0.4 seconds, because fights, pushes and detours take him off the old
        // path.
        if (waited - planned > 0.4f || planned < 0) {
            planned = waited;
            Navigation::FindPath(Feet(), place, path);
        }
        // The last corner is kept however near he is; the loop's own distance test ends the walk.
        while (path.corners.size() > 1 && HasPassed(path.corners[0], path.corners[1]))
            path.corners.erase(path.corners.begin());
        const Vec3 next = path.corners.empty() ? place : path.corners.front();
        OpenDoor();
        // With an enemy in view GoOn turns him, and two aims in one frame would pull the same
        // finger both ways.
        if (!enemy) TurnTowards(next + Up * 1.6f);
        Vec3 way = Normalized(Flat(next - Feet()));
        // Under 2 cm in a frame counts as stuck. Progress takes off only half a frame at a time,
        // so a short slip forward does not wipe out the count.
        stuck = Distance(before, Feet()) < 0.02f ? stuck + Tour::frame : std::max(0.0f, stuck - Tour::frame / 2);
        before = Feet();
        if (stuck > 0.3f) { // round the corner or the open door that he has caught, next time on the other side
            stuck = 0;
            around = 0.6f;
            side = -side;
        }
        // For 0.6 seconds he walks about 63 degrees off his way, as two parts sideways meet one
        // part ahead. The first detour goes left, because side has just turned from 2 to -2.
        if (around > 0) way = Normalized(way + Vec3(way.z, 0, -way.x) * side);
        around -= Tour::frame;
        GoOn(Towards(Feet() + way));
        waited += Tour::frame;
    }
    // With near at 3 and a stop 2.9 m away, the post lies 2.6 m from the place; the 0.4 m of drift
    // that GoOn tolerates then still keeps him within 3.
    post = place + ClampLength(Flat(Feet() - place), std::max(near - AtPost, 0.0f)); // no nearer than he wanted
    GoOn({0, 0});
}

/// The doors on his way, but not those behind which another place begins.
void Errand::OpenDoor() {
    const PlayerController &player = *PlayerController::Instance;
    const Door *door = player.currentDoor.Get();
    // WalkTo comes here every frame, so a door that is already swinging must not get a second tap.
    if (!door || door->HaveTeleport() || door->IsOpen() || door->isMoving || !player.fpDoorHandle->IsEnabled()) return;
    tour.Tap("Door handle");
}

void Errand::EnterBusiness(int business) { PassDoor(FrontDoor(business), true); }

void Errand::LeaveBusiness(int business) {
    const city::DoorPlace *out = nullptr; // the last one that leads to the street: the back door
    for (const city::DoorPlace &door : DoorsOf(business))
        if (door.entry || !city::TheCity().openBuildings[static_cast<std::size_t>(business)].area.Contains(
                              city::FromAbove(door.outside.position)))
            out = &door;
    // Killed and the end by enough are runtime errors as well and are caught here; the second
    // PassDoor throws them again from GoOn as long as their cause lasts.
    try {
        PassDoor(*out, false);
    } catch (const std::runtime_error &) { // a police car stands before it
        PassDoor(FrontDoor(business), false);
    }
}

void Errand::PassDoor(const city::DoorPlace &door, bool in) {
    // The stored places are lowered by a metre to compare with his feet.
    const Vec3 from = (in ? door.outside : door.inside).position - Up,
               to = (in ? door.inside : door.outside).position - Up;
    WalkTo(from, 0.4f);
    if (spared && spared()) return;
    if (!door.entry) {
        constexpr float Through = 15; // seconds
        WalkTo(to, in ? 0.4f : 0.8f, Through);
        return;
    }
    // Others crowd at doors and push: he keeps his place until the handle is offered.
    const PlayerController &player = *PlayerController::Instance;
    // Nearer to the far side than to the near one counts as through, so the exact spot where he
    // comes out does not matter.
    WaitUntil("the other side of the door", 15, [&] {
        if (Distance(Feet(), to) < Distance(Feet(), from) || (spared && spared())) return true;
        if (player.currentDoor && player.fpDoorHandle->IsEnabled()) tour.Tap("Door handle");
        return false;
    });
    // WalkTo left the post on the near side. If it stayed there, GoOn could push him back towards
    // the door.
    post = to;
    LetGo();
    tour.Wait(0.5f);
}

bool Errand::Face(Vec3 point) {
    // GoOn aims at an enemy after this turn, so a fight can use up the 90 frames and end in false.
    for (int frame = 0; frame < 90; ++frame) {
        if (Angle(View().ForwardAxis(), point - View().Position()) < 3) return true;
        TurnTowards(point);
        GoOn({0, 0});
    }
    return false;
}

// One frame

/// His thumb knows how far it turns the view, which is less while he shoots, and goes along with what moves.
void Errand::TurnTowards(Vec3 point) {
    constexpr float Jump = 6; // degrees in a frame: something else to look at
    const Vec2 size(static_cast<float>(App::ScreenWidth()), static_cast<float>(App::ScreenHeight()));
    const Vec2 rest = size * Vec2(0.62f, 0.62f); // free of buttons
    const Vec3 wanted = ToAngles(LookRotation(point - View().Position())), now = ToAngles(View().Rotation());
    const auto way = [](Vec3 from, Vec3 to) { return Vec2(DeltaAngle(from.y, to.y), -DeltaAngle(from.x, to.x)); };
    // How far the target itself has moved since the last call; bearing takes the new angles in the
    // same step.
    const Vec2 passed = way(std::exchange(bearing, wanted), wanted);
    // Once the finger is more than a fifth of the screen from its rest, it is lifted and set down
    // there again, so that it never runs off the edge.
    if (!turning || glm::any(glm::greaterThan(glm::abs(viewFinger - rest), size * 0.2f))) {
        Input::FingerUp(Looks);
        Input::FingerDown(Looks, viewFinger = rest);
        turning = true;
    }
    const float most = skill.turns * Tour::frame;
    // Takes 40 percent of what is missing plus the target's own movement: 10 degrees off and 1
    // degree moved make 5. At 1920 pixels and a sensitivity of 1 that is 50 pixels, unless
    // skill.turns allows less.
    const Vec2 turn = way(now, wanted) * 0.4f + (glm::length(passed) < Jump ? passed : Vec2(0, 0));
    const float sensitivity = std::max(GameManager::Instance->Player->Need<FP_CameraLook>().currentSensitivity, 0.1f);
    viewFinger += glm::clamp(turn, Vec2(-most), Vec2(most)) * (size / Vec2(1920, 1080)) * 10.0f / sensitivity;
    Input::FingerMove(Looks, viewFinger);
}

bool Errand::Sees(const CharacterInfo &somebody) const {
    constexpr float Range = 28, Aside = 50; // metres, degrees
    if (!somebody.IsAlive() || !somebody.Object().IsActiveInTree() || Distance(somebody.Position(), Feet()) > Range)
        return false;
    const Vec3 eyes = View().Position(), chest = ChestOf(somebody);
    // A mortal player sees 50 degrees to either side, but whoever has just hit him is noticed from
    // behind too.
    if (skill.mortal && !struck.contains(&somebody) && Angle(Flat(View().ForwardAxis()), Flat(chest - eyes)) > Aside)
        return false;
    // Bodies do not block the view, his own included; what else stands between does.
    return !Physics::Line(
        eyes, chest, AllLayers & ~Bits(layer::Character, layer::Ragdoll, layer::PlayerPosition, layer::IgnoreRaycast));
}

/// He notices whoever fights him some time after he has come into view.
void Errand::LookAround() {
    const CharacterInfo *before = std::exchange(enemy, nullptr);
    // Only those seen in this frame go back into inView, so whoever hides for one frame starts
    // again from zero.
    std::map<const CharacterInfo *, float> seen = std::exchange(inView, {});
    constexpr float Remembers = 3; // seconds; arrows on the screen show where shots come from
    const CharacterHealth &health = *GameManager::Instance->playerCharacterInfo->health;
    const float strength = health.GetHealth() + health.GetArmour();
    // Any loss since the last frame marks the attacker. As left starts at 0, the first frame
    // cannot count as a hit.
    if (std::exchange(left, strength) > strength) struck[health.lastAttacker.Get()] = Time::Now() + Remembers;
    std::erase_if(struck, [](const auto &one) { return Time::Now() > one.second; });
    if (!armed) return;
    float nearest = std::numeric_limits<float>::infinity();
    for (const Ref<CharacterInfo> &one : SinglePlayerCharacters::Instance->playerEnemies) {
        if (!one || !Sees(*one)) continue;
        const float seconds = inView[one.Get()] = seen[one.Get()] + Tour::frame;
        // Halving the distance makes him stay with his enemy: one at 20 m is given up only for
        // another nearer than 10 m.
        const bool unfinished = skill.careful && one == before;
        const float far = Distance(one->Position(), Feet()) * (unfinished ? 0.5f : 1.0f);
        if (seconds <= skill.notices || far >= nearest) continue;
        enemy = one.Get();
        nearest = far;
    }
    calm = enemy ? 0 : calm + Tour::frame;
}

/// While nobody shoots.
void Errand::Heal() {
    constexpr float Calm = 2, Weak = 50; // seconds, of 100
    const CharacterHealth &health = *GameManager::Instance->playerCharacterInfo->health;
    FP_WeaponList &things = *FP_WeaponList::Instance;
    if (calm < Calm || !armed) return;
    const WeaponInfo *weapon = WeapsManager::Instance->CurrentWeapon();
    if (skill.careful && weapon && weapon->ammo < weapon->maxAmmo * 3 / 4 && frames % 30 == 0 && tour.Shows("Reload"))
        tour.Tap("Reload");
    // Use blocks for over five seconds in which he does not shoot back, hence the calm beforehand
    // and only one thing at a time.
    if (health.GetArmour() < Weak && things.HaveArmours() > 0)
        Use("Armour");
    else if (health.GetHealth() < Weak && things.HaveMedKit() > 0)
        Use("Med kit");
}

Vec2 Errand::Sidestep() const {
    constexpr int Stride = 20; // frames
    return skill.sidesteps ? Vec2(frames / Stride % 2 == 0 ? 0.8f : -0.8f, 0) : Vec2(0, 0);
}

void Errand::GoOn(Vec2 push) {
    GameManager &game = *GameManager::Instance;
    const bool alive = game.playerCharacterInfo->IsAlive();
    if (skill.mortal && !alive) throw Killed();
    if (enough && enough()) throw std::runtime_error("he had enough");
    if (skill.mortal)
        Heal();
    else if (alive)
        game.SetPlayerHealth(1000, 1000);

    // These three are pressed again below in the same frame if still wanted. The walking finger is
    // left out, since IsHeld looks after it.
    if (++frames % 30 == 0) { // whatever took the controls away meanwhile
        for (int finger : {Looks, Fires, Runs})
            Input::FingerUp(finger);
        running = turning = firing = false;
    }
    LookAround();
    bool fires = false;
    if (enemy) {
        // The error is kept for one metre of distance and scaled below, so it stays the same
        // angle. With misses at 5 it reaches about 0.11 m a metre, or 1.1 m at 10 m.
        if (frames % 15 == 0) miss = Random::Shared().InSphere() * std::tan(glm::radians(skill.misses)) * 1.3f;
        const Vec3 chest = ChestOf(*enemy), way = chest - View().Position();
        const Vec3 mark = chest + miss * Length(way);
        TurnTowards(mark);
        // At 2 m he fires within 12.5 degrees of the mark, from 6.25 m on within 4.
        fires = Angle(View().ForwardAxis(), mark - View().Position()) <
                std::max(4.0f, 25 / Length(way)); // who stands close is wide
        if (skill.mortal) push = Sidestep();
    }
    if (fires != firing) {
        if (fires)
            tour.Press("Fire", Fires);
        else
            Input::FingerUp(Fires);
        firing = fires;
    }
    // Beyond 3 m he has been moved elsewhere or has broken off a way, and does not walk back.
    if (push == Vec2(0, 0) && Distance(Flat(post), Flat(Feet())) > AtPost && Distance(post, Feet()) < 3)
        push = Towards(post); // somebody has pushed him away
    if (push == Vec2(0, 0)) {
        if (std::exchange(walking, false)) Input::FingerUp(Walks);
    } else {
        walking = walking && IsHeld(Walks); // a door or a screen has taken the stick from him: he presses anew
        // The last argument is true only when the finger is not yet down: the first frame presses
        // the stick, later ones move it.
        tour.Push("Move stick", Walks, push, !std::exchange(walking, true));
    }
    if (const bool hurries = runs && push != Vec2(0, 0); hurries != running) {
        running = hurries;
        hurries ? tour.Press("Run", Runs) : Input::FingerUp(Runs);
    }
    tour.Wait(Tour::frame);
}

}
