/*
 * Turns a weapon's number into the first-person animations of the arms and of the weapon's own
 * moving parts. Functions of time give a Moment, the weapon's pose from the eyes plus both grips
 * in the weapon's space, and Perform samples it into a clip. PartsClip moves slide, magazine, pump
 * or shell through the same shift functions and time constants, so that hand and part meet; a
 * change to one side must be made on the other. MakePlan puts both kinds of clips into the same
 * states, and the finished plans are kept for each weapon. ViewPlan stands apart: it sways, raises
 * and lowers the whole view.
 */
#include "content/weapons/moves.h"

#include "content/once_each.h"
#include "content/people/figure.h"
#include "core/weapons.h"
#include "core/weapons_catalog.h"

namespace content::weapons {

namespace {

using Condition = AnimatorPlan::Condition;
using Test = Condition::Test;

// In seconds. PinLength, ThrowLength and PumpLength are read by ArmsClip and PartsClip alike,
// which keeps those clips of arms and parts equally long.
constexpr float ShotLength = 0.24f, PinLength = 0.55f, ThrowLength = 0.6f, PumpLength = 0.8f;
constexpr Vec3 PalmOfRight{-0.031f, 0.0f, 0.063f}; // from the wrist, in the hand's axes; the left one's is mirrored

/// A hand in the weapon's space: what its palm closes round, where fingers and thumb point, how far it is closed.
struct Grip {
    Vec3 place = Zero;
    Quat turn = NoRotation;
    // A negative index means that the finger has no value of its own; Mix then takes the curl for
    // it.
    float curl = 0.85f, thumb = 0.6f, index = -1;
};

struct Moment {
    // Both grips are relative to this pose, so moving the weapon alone carries the hands with it.
    Pose weapon; // from the eyes
    Grip left, right;
};

Grip Mix(const Grip &from, const Grip &to, float t) {
    // Replaces the -1 before blending, or the finger would pass through meaningless values.
    // Halfway from curl 0.85 without an index to an index of 0.55 this gives 0.7, where the raw
    // numbers would give -0.225.
    const auto known = [](const Grip &grip) { return grip.index < 0 ? grip.curl : grip.index; };
    return {Lerp(from.place, to.place, t), Slerp(from.turn, to.turn, t), Lerp(from.curl, to.curl, t),
        Lerp(from.thumb, to.thumb, t), Lerp(known(from), known(to), t)};
}

// Along calls Mix by its value's type, so this overload serves the weapon's keys and the one above
// the hands' keys.
Pose Mix(const Pose &from, const Pose &to, float t) {
    return {Lerp(from.position, to.position, t), Slerp(from.rotation, to.rotation, t)};
}

/// Values at shares of a movement, passed softly.
template <class Value> Value Along(const std::vector<std::pair<float, Value>> &keys, float share) {
    // The keys must be there and in rising order. Their unit is the caller's: most movements use
    // shares, the sniper's bolt hand uses seconds. Before the first key and after the last one the
    // value stands still.
    if (share <= keys.front().first) return keys.front().second;
    for (std::size_t i = 1; i < keys.size(); ++i) {
        // Two keys at the same time don't lead to a division by zero, as the earlier one has
        // already caught that share.
        if (share <= keys[i].first)
            return Mix(
                keys[i - 1].second, keys[i].second, Smooth(InverseLerp(keys[i - 1].first, keys[i].first, share)));
    }
    return keys.back().second;
}

/// A bolt that closes at a tap on the receiver's side, as its handle lies under the shooter's nose.
bool IsTapped(const Model::Part &charging) {
    return charging.name == "Bolt" && charging.mesh->Bounds().Centre().z < -0.05f;
}

/// What is the same in all movements of one weapon.
struct Stance {
    const Model &model;
    int weapon;
    Pose hold;
    Grip left, right;
    float turned = 0; // of the trunk: long weapons bring the left shoulder forward

    // The right palm stays at the weapon's origin, so only its fingers are set here. The left grip
    // comes last and is read from the model's support.
    explicit Stance(int number) : model(ModelOf(number)), weapon(number) {
        right.index = 0.55f; // at the trigger
        right.thumb = 0.75f;
        switch (model.hold) {
        case Hold::Pistol:
            // Offsets are to the right, up and forward from the eyes: this one lies 0.075 to the
            // right, 0.125 below and 0.42 ahead. The longer the weapon, the nearer its grip: 0.37
            // for Short, 0.29 for Rifle, 0.26 for Pump.
            hold = {{0.075f, -0.125f, 0.42f}, FromAngles(-1.5f, -3, 0)};
            break;
        case Hold::Short:
            hold = {{0.105f, -0.175f, 0.37f}, FromAngles(-0.5f, -4.5f, 0)};
            break;
        case Hold::Rifle:
            hold = {{0.105f, -0.18f, 0.29f}, FromAngles(-0.5f, -4.5f, 0)};
            break;
        case Hold::Pump:
            hold = {{0.105f, -0.175f, 0.26f}, FromAngles(-0.5f, -4.5f, 0)};
            break;
        case Hold::Ball:
            hold = {{0.15f, -0.115f, 0.45f}, FromAngles(-6, -12, 4)};
            right.curl = 0.62f;
            right.index = 0.58f;
            right.thumb = 0.5f;
            break;
        case Hold::Cuffs:
            hold = {{0.13f, -0.13f, 0.46f}, FromAngles(-8, -28, 8)};
            right.curl = 0.86f;
            right.index = 0.8f;
            break;
        case Hold::None:
            break;
        }
        turned = model.hold == Hold::Rifle || model.hold == Hold::Pump ? 26.0f
                 : model.hold == Hold::Short                           ? 12.0f
                                                                       : 0.0f;
        left = Support();
    }

    // Where the left hand rests between movements. Inside this struct the bare name Support means
    // this method, so the enum has to be written as weapons::Support.
    Grip Support() const {
        switch (model.supported) {
        case weapons::Support::Cup:
            return {model.support, LookRotation(Normalized(Vec3(0.42f, 0.1f, 0.9f)), Normalized(Vec3(0.1f, 1, 0.2f))),
                0.72f, 0.15f};
        case weapons::Support::Under:
            return {model.support + Vec3(0, -0.004f, 0),
                LookRotation(Normalized(Vec3(0.93f, 0.12f, 0.34f)), Normalized(Vec3(-0.34f, 0.1f, 0.93f))), 0.55f,
                0.2f};
        case weapons::Support::Upright:
            return {model.support, LookRotation(Normalized(Vec3(0.2f, 0, 1)), Up), 0.86f, 0.6f};
        case weapons::Support::None:
            return Away();
        }
        return {};
    }
    // A free left hand hangs low on the left. It is still given in the weapon's space, so it
    // follows the weapon's sway and kick like a hand that holds on.
    Grip Away() const {
        return {{-0.3f, -0.34f, 0.02f}, LookRotation(Normalized(Vec3(0.3f, 0.2f, 1)), Up), 0.4f, 0.3f};
    }
    // The pose at rest, which the movements take as their base and change only where they need to.
    Moment Still() const { return {hold, left, right}; }

    /// The left hand at a part of the weapon: from below, from above, from the side or in front.
    Grip At(const Model::Part &part, Vec3 pull) const {
        const Box bounds = part.mesh->Bounds();
        // Pull must have length 1. The palm goes from the part's centre to its face on that side,
        // less 0.022 so that the hand closes round it. A magazine 0.2 high and pulled straight
        // down gives 0.1 - 0.022, so 0.078 below its centre.
        Vec3 place = part.pivot + bounds.Centre() + pull * (glm::dot(bounds.Size(), glm::abs(pull)) * 0.5f - 0.022f);
        place.z = std::max(place.z, -0.03f); // never close to the eyes
        // Only pulls that are mostly vertical get a hand from below or above; sideways and forward
        // ones end at the last return.
        if (pull.y < -0.5f)
            return {place, LookRotation(Normalized(Vec3(0.35f, 0.25f, 0.9f)), Normalized(Vec3(0.25f, 1, -0.1f))), 0.72f,
                0.35f};
        // The extra turn is multiplied on the right, so it goes about the hand's own forward axis
        // and lays the hand over the part.
        if (pull.y > 0.5f)
            return {place + Vec3(-0.01f, 0.012f, 0),
                LookRotation(Normalized(Vec3(0.75f, -0.1f, 0.65f)), Normalized(Vec3(-0.65f, 0.2f, 0.75f))) *
                    AngleAxis(150, Forward),
                0.45f, 0.4f};
        return {place + Vec3(-0.012f, 0, 0), LookRotation(Normalized(Vec3(0.5f, 0.1f, 0.85f)), Up), 0.6f, 0.4f};
    }
    Grip AtCharging(const Model::Part &part) const {
        // A tapped bolt has a fixed place on the receiver, whatever the size of its mesh.
        if (IsTapped(part))
            return {{-0.024f, 0.05f, 0.06f},
                LookRotation(Normalized(Vec3(0.25f, 0.35f, 0.9f)), Normalized(Vec3(0.1f, 1, -0.3f))), 0.3f, 0.2f};
        // The left hand does the charging, so it reaches over the top for a slide or for a bolt on
        // the right, and comes from the left for others.
        return At(part, part.name == "Slide" || part.mesh->Bounds().Centre().x > 0.01f ? Up : -Right);
    }
};

/// Which way the magazine leaves the weapon.
Vec3 PullOf(int weapon) {
    // Unit vectors, as Stance::At needs them. They also decide how the hand takes the magazine:
    // from above for R90, from the front for Taser, from below for the rest.
    return weapon == weapon::R90     ? Normalized(Vec3(0, 1, -0.25f))
           : weapon == weapon::Taser ? Forward
                                     : Normalized(Vec3(0, -1, -0.12f));
}

// A slide goes before a bolt. The result is null for a model with neither, so callers have to test
// it.
const Model::Part *ChargingPart(const Model &model) {
    const Model::Part *slide = model.Find("Slide");
    return slide ? slide : model.Find("Bolt");
}

// The hold alone decides. Looping reload, the "Pump" state, the fire length and the reload length
// all ask here, so they can't disagree about a weapon.
bool LoadsShells(int weapon) { return ModelOf(weapon).hold == Hold::Pump; }

// Reloading a magazine, in shares of the whole movement
constexpr float Reach = 0.14f, Grab = 0.2f, Gone = 0.36f, Fresh = 0.46f, In = 0.6f, Charge = 0.72f, Pull = 0.8f,
                LetGo = 0.84f, Back = 0.97f;

/// How far the magazine is from its place, in the weapon's space.
Vec3 MagazineShift(int weapon, float share) {
    const Vec3 pull = PullOf(weapon);
    // Where the old magazine is taken to and the fresh one comes from. It is the same part both
    // times.
    const Vec3 gone = weapon == weapon::R90 ? Vec3(-0.3f, -0.42f, 0.0f) : pull * 0.16f + Vec3(-0.16f, -0.2f, -0.05f);
    const Vec3 loose = pull * 0.07f;
    if (share < Grab || share > In) return Zero;
    // First out along the pull, from 0.2 to 0.26, then away to the side from 0.24 to 0.36. The
    // overlap of 0.02 rounds the corner between the two. The sum counts on Smooth staying at 0 and
    // 1 outside its range.
    if (share < Gone)
        return Lerp(Lerp(Zero, loose, Smooth((share - Grab) / 0.06f)), gone,
            Smooth((share - Grab - 0.04f) / (Gone - Grab - 0.04f)));
    if (share < Fresh) return gone;
    // The way back in mirrors this without an overlap: up to 0.56 the magazine comes under its
    // well, then up to 0.6 it goes straight in and ends at exactly Zero.
    return Lerp(
        Lerp(gone, loose, Smooth((share - Fresh) / (In - Fresh - 0.04f))), Zero, Smooth((share - In + 0.04f) / 0.04f));
}

float ChargeShift(float share) // 0 to 1 backwards
{
    // Starts at 0.74, is fully back at 0.8, stays there until 0.83 and is closed again at 0.865.
    // The cut to 0 comes at 0.87, after the return is over, so nothing jumps.
    return share < Charge + 0.02f || share > LetGo + 0.03f ? 0
           : share < Pull                                  ? Smooth((share - Charge - 0.02f) / (Pull - Charge - 0.02f))
                                                           : 1 - Smooth((share - LetGo + 0.01f) / 0.035f);
}

// Used for the part and for the hand that pulls it; with two different distances the hand would
// slide off.
Vec3 ChargeWay(const Model &model) { return {0, 0, model.hold == Hold::Pistol ? -0.036f : -0.055f}; }

// The weapon's path and the left hand's path are keyed separately over the same shares. Both begin
// and end at the stance, so the fades from and to "Idle" have nothing to hide.
Moment ReloadMagazine(const Stance &stance, float share) {
    Moment moment = stance.Still();
    const bool pistol = stance.model.hold == Hold::Pistol;
    Pose raised = stance.hold;
    raised.position += pistol ? Vec3(0.0f, 0.055f, -0.05f) : Vec3(-0.03f, 0.055f, 0.05f);
    // Multiplied on the right, so the weapon tilts about its own axes and not about those of the
    // view.
    raised.rotation =
        stance.hold.rotation * FromAngles(pistol ? -14.0f : -9.0f, pistol ? 16.0f : 20.0f, pistol ? -34.0f : -30.0f);
    Pose level = raised;
    level.position = stance.hold.position + Vec3(-0.01f, 0.02f, 0.03f);
    level.rotation = stance.hold.rotation * FromAngles(-5, 10, -12);
    Pose knock = raised; // the magazine hits home
    knock.position += Vec3(0, 0.012f, 0.004f);
    // The knock begins just before the magazine is in: raised until 0.58, pushed up at 0.61,
    // settled at 0.65. The weapon is then held level from 0.72 to 0.84 while it is charged.
    moment.weapon = Along<Pose>({{0, stance.hold}, {Reach, raised}, {In - 0.02f, raised}, {In + 0.01f, knock},
                                    {In + 0.05f, raised}, {Charge, level}, {LetGo, level}, {1, stance.hold}},
        share);

    const Model::Part *magazine = stance.model.Find("Magazine");
    // A drum is reached for in the same way but stays on the weapon: PartsClip turns it while the
    // hand is gone. With neither part the hand starts its trip from its resting place.
    if (!magazine) magazine = stance.model.Find("Drum");
    const Model::Part *charging = ChargingPart(stance.model);
    const Grip at = magazine ? stance.At(*magazine, PullOf(stance.weapon)) : stance.left;
    Grip back = stance.left;
    if (charging) back = stance.AtCharging(*charging);
    Grip pulled = back;
    // A tapped bolt leaves the hand where it is; otherwise the hand goes back with the part.
    if (charging && !IsTapped(*charging)) pulled.place += ChargeWay(stance.model);
    // The three pieces join without a jump: the hand is at the magazine from 0.17 on, and
    // MagazineShift is Zero both at Grab and at In.
    if (share <= Grab)
        moment.left = Along<Grip>({{0, stance.left}, {Reach + 0.03f, at}}, share);
    else if (share <= In) {
        moment.left = at;
        moment.left.place += MagazineShift(stance.weapon, share);
    } else
        moment.left = Along<Grip>(
            {{In, at}, {Charge + 0.01f, back}, {Pull, pulled}, {LetGo, pulled}, {Back, stance.left}}, share);
    return moment;
}

// One shell of a shotgun: from the pouch below to the port under the receiver
constexpr Vec3 PortBelow{0, 0.012f, 0.085f};
constexpr float ShellAt = 0.36f, ShellIn = 0.52f;

// The place of the shell, and with a small offset that of the hand. It comes up from the pouch
// until 0.36, is pushed in until 0.52 and goes back to the pouch, so the end meets the start when
// the clip loops.
Vec3 ShellPlace(float share) {
    const Vec3 pouch(-0.14f, -0.3f, -0.08f), below = PortBelow + Vec3(0, -0.035f, -0.03f);
    if (share < ShellAt) return Lerp(pouch, below, Smooth(share / ShellAt));
    if (share < ShellIn)
        return Lerp(below, PortBelow + Vec3(0, 0.014f, 0.03f), Smooth((share - ShellAt) / (ShellIn - ShellAt)));
    return Lerp(PortBelow + Vec3(0, 0.014f, 0.03f), pouch, Smooth((share - ShellIn) / (1 - ShellIn)));
}

Moment LoadShell(const Stance &stance, float share) {
    Moment moment = stance.Still();
    // A single bump between 0.4 and 0.6 with its peak at 0.5, when the shell is pushed in. The
    // clamp keeps it at nothing before and after.
    const float push = std::sin(Pi * Clamp01((share - 0.4f) / 0.2f));
    // The raised pose holds for the whole loop, without keys that lead into it. The fades of the
    // "Reload" state's ways carry the weapon there and back.
    moment.weapon.position += Vec3(-0.03f, 0.06f + 0.008f * push, 0.06f);
    moment.weapon.rotation = stance.hold.rotation * FromAngles(-11 - push, 22, -42);
    // The hand holds the shell from a little below and behind.
    moment.left = {ShellPlace(share) + Vec3(0, -0.012f, -0.012f),
        LookRotation(Normalized(Vec3(0.3f, 0.45f, 0.85f)), Normalized(Vec3(-0.6f, 0.7f, -0.1f))), 0.5f, 0.45f, 0.4f};
    return moment;
}

/// Share of the way back that a pump has gone.
float PumpShift(float seconds, float start) {
    // In seconds and not in shares, as the same stroke runs in clips of different lengths. Back
    // takes 0.16, the stop 0.04, forward 0.16: with a start at 0.32 the pump is back at 0.48,
    // leaves at 0.52 and is closed at 0.68.
    const float t = seconds - start;
    return t < 0 || t > 0.36f ? 0 : t < 0.16f ? Smooth(t / 0.16f) : 1 - Smooth((t - 0.2f) / 0.16f);
}
constexpr Vec3 PumpWay{0, 0, -0.085f};

struct Kick {
    // Distance backwards, angle upwards, and the seconds from the peak until the weapon is at
    // rest.
    float back, up, settle;
};
Kick KickOf(int weapon) {
    switch (weapon) {
    case weapon::Deagle:
        return {0.05f, 16, 0.2f};
    case weapon::Taser:
        return {0.012f, 2, 0.16f};
    case weapon::Shotgun:
    case weapon::CopShotgun:
        return {0.06f, 9, 0.22f};
    case weapon::Sniper:
        return {0.075f, 8, 0.24f};
    case weapon::GrenadeGun:
        return {0.05f, 7, 0.24f};
    default:
        // The rest go by their hold: pistols jump up more, long weapons settle sooner because they
        // fire faster bursts of small kicks.
        return ModelOf(weapon).hold == Hold::Pistol ? Kick{0.028f, 8, 0.16f} : Kick{0.016f, 1.3f, 0.11f};
    }
}

float FireLength(int weapon) {
    // Has to leave room for the pump's stroke of 0.36 after its start in Shoot: 0.32 + 0.36 = 0.68
    // fits into 0.9, and 0.08 + 0.36 = 0.44 into 0.46.
    if (LoadsShells(weapon)) return weapon == weapon::Shotgun ? 0.9f : 0.46f;
    // The sniper's bolt is worked within the shot, and the weapon is level again only at 1.6.
    return weapon == weapon::Sniper ? 1.7f : ShotLength;
}

Moment Shoot(const Stance &stance, float seconds) {
    Moment moment = stance.Still();
    const Kick kick = KickOf(stance.weapon);
    // Rises evenly to 1 in 0.025 seconds, then falls as a square. With a settle of 0.16 it is 0.25
    // at 0.105 seconds. The clamp matters, as the square of a negative rest would grow again.
    const float strength =
        seconds < 0.025f ? seconds / 0.025f : std::pow(Clamp01(1 - (seconds - 0.025f) / kick.settle), 2.0f);
    // Turned by the hold, so that the kick goes back along the barrel and not along the view.
    moment.weapon.position += stance.hold.rotation * Vec3(0, 0.006f * strength, -kick.back * strength);
    moment.weapon.rotation = stance.hold.rotation * FromAngles(-kick.up * strength, 0.8f * strength, 0);
    if (LoadsShells(stance.weapon)) {
        // These starts are repeated in PartsClip for the pump itself; change both together.
        const float pump = PumpShift(seconds, stance.weapon == weapon::Shotgun ? 0.32f : 0.08f);
        moment.left.place += PumpWay * pump;
        moment.weapon.rotation = moment.weapon.rotation * FromAngles(-4 * pump, 0, -5 * pump);
    }
    if (stance.weapon == weapon::Sniper) { // the right hand leaves the grip for the bolt
        const Vec3 knob(0.05f, 0.031f, -0.039f), up(0.02f, 0.05f, 0), back(0, 0, -0.07f);
        const auto hand = [&](Vec3 place) {
            return Grip{place, LookRotation(Normalized(Vec3(-0.35f, 0.1f, 0.9f)), Normalized(Vec3(-0.5f, 0.8f, 0))),
                0.6f, 0.4f, 0.5f};
        };
        // Keyed in seconds, in step with the bolt in PartsClip: its handle turns up from 0.55 to
        // 0.68, goes back until 0.86, forward from 0.94 to 1.12 and down until 1.24.
        moment.right = Along<Grip>(
            {{0.35f, stance.right}, {0.55f, hand(knob)}, {0.68f, hand(knob + up)}, {0.86f, hand(knob + up + back)},
                {0.94f, hand(knob + up + back)}, {1.12f, hand(knob + up)}, {1.24f, hand(knob)}, {1.5f, stance.right}},
            seconds);
        // Comes in from 0.35 to 0.55 and goes out from 1.3 to 1.6, so the weapon is tilted for as
        // long as the right hand is away.
        const float work = Smooth((seconds - 0.35f) / 0.2f) * (1 - Smooth((seconds - 1.3f) / 0.3f));
        moment.weapon.rotation = moment.weapon.rotation * FromAngles(-3 * work, 3 * work, -10 * work);
    }
    return moment;
}

Moment PullPin(const Stance &stance, float share) {
    Moment moment = stance.Still();
    Pose near = stance.hold, back = stance.hold;
    near.position += Vec3(-0.06f, 0.03f, -0.02f);
    // Given from the eyes and not from the hold. The movement ends drawn back and stays there, as
    // a grenade's "Fire" state has no way of its own to "Idle".
    back.position = {0.23f, -0.02f, 0.16f};
    back.rotation = FromAngles(-58, 12, -6);
    moment.weapon = Along<Pose>({{0, stance.hold}, {0.3f, near}, {0.52f, near}, {1, back}}, share);
    // For a grenade the model's support is the place of the ring. The hand holds it from 0.32 and
    // pulls from 0.4 to 0.6, the same shares in which PartsClip moves the pin.
    const Grip ring{stance.model.support + Vec3(-0.008f, 0, 0), LookRotation(Normalized(Vec3(0.9f, 0.1f, 0.4f)), Up),
        0.6f, 0.5f, 0.35f};
    Grip pulled = ring;
    pulled.place += Vec3(-0.12f, -0.02f, -0.02f);
    moment.left = Along<Grip>({{0, stance.left}, {0.32f, ring}, {0.4f, ring}, {0.6f, pulled}, {1, stance.left}}, share);
    return moment;
}

Moment ThrowBall(const Stance &stance, float share) {
    // Starts from the end of the pull, so both clips meet whatever is changed in PullPin.
    Moment moment = PullPin(stance, 1);
    Pose forward = moment.weapon, down = stance.hold;
    forward.position = {0.05f, -0.02f, 0.5f};
    forward.rotation = FromAngles(28, -10, 0);
    down.position = {0.0f, -0.32f, 0.36f};
    down.rotation = FromAngles(50, -24, 0);
    moment.weapon = Along<Pose>({{0, moment.weapon}, {0.26f, forward}, {0.8f, down}, {1, down}}, share);
    // The fingers open from 0.14 to 0.26 and are open when the arm is fully forward.
    const float open = Smooth((share - 0.14f) / 0.12f);
    moment.right.curl = Lerp(moment.right.curl, 0.12f, open);
    moment.right.index = Lerp(moment.right.index, 0.08f, open);
    moment.right.thumb = Lerp(moment.right.thumb, 0.1f, open);
    return moment;
}

Moment OfferCuffs(const Stance &stance, float share) {
    Moment moment = stance.Still();
    // Nothing at both ends and full in the middle, so the cuffs go out and come back without keys.
    const float reach = std::sin(Pi * share);
    moment.weapon.position += Vec3(-0.05f, 0.03f, 0.13f) * reach;
    moment.weapon.rotation = stance.hold.rotation * FromAngles(6 * reach, 14 * reach, 0);
    return moment;
}

// The bones handed to Record: three of the trunk, and four of the arm and fifteen finger joints on
// each side, 41 in all.
const std::vector<int> &MovedBones() {
    static const std::vector<int> moved = [] {
        std::vector<int> made{bone::Spine, bone::Chest, bone::UpperChest};
        for (Side side : {Side::Left, Side::Right}) {
            made.insert(
                made.end(), {bones::Shoulder(side), bones::UpperArm(side), bones::LowerArm(side), bones::Hand(side)});
            // Counts on the fifteen joints of a hand having consecutive numbers from the first
            // finger's first joint on.
            for (int joint = 0; joint < 15; ++joint)
                made.push_back(bones::Finger(side, 0, 0) + joint);
        }
        return made;
    }();
    return moved;
}

void Take(Figure &figure, Side side, const Pose &weapon, const Grip &grip) {
    const Quat turn = weapon.rotation * grip.turn;
    const Vec3 palm = side == Side::Right ? PalmOfRight : Vec3(-PalmOfRight.x, PalmOfRight.y, PalmOfRight.z);
    // The grip says where the palm is, but the figure wants the wrist, so the palm's offset is
    // turned with the hand and taken off. Without that the weapon would sit in the wrist.
    const Vec3 wrist = Eyes() + weapon.position + weapon.rotation * grip.place - turn * palm;
    figure.Hand(side, wrist, turn * Forward, turn * Up, {0.55f, -1, -0.25f});
    figure.Fingers(side, grip.curl, grip.thumb, grip.index);
}

/// Records arms and mount.
std::shared_ptr<const Clip> Perform(const std::string &name, const Stance &stance, float length, bool loops,
    const std::function<Moment(float seconds, float share)> &moment) {
    // The recorded clip is copied, as the mount's track still has to be added to it. The moment
    // function is asked again for that track, so it must give the same result for the same time.
    auto clip = std::make_shared<Clip>(*Record(
        Skeleton::Of(Build::Male), name, length, loops,
        [&](Figure &figure, float seconds, float share) {
            const Moment now = moment(seconds, share);
            figure.Bend({0, stance.turned, 0});
            Take(figure, Side::Right, now.weapon, now.right);
            Take(figure, Side::Left, now.weapon, now.left);
        },
        MovedBones()));
    Clip::Track mount;
    mount.object = "Mount";
    // At least 30 steps a second, with both ends written: 0.24 seconds give 8 steps and 9 keys.
    // The minimum of one step keeps the division below from failing for a length of zero.
    const int steps = std::max(1, static_cast<int>(std::ceil(length * 30)));
    for (int step = 0; step <= steps; ++step) {
        const float share = static_cast<float>(step) / static_cast<float>(steps);
        const Moment now = moment(share * length, share);
        // The same sum as in Take, which keeps the weapon in the hands.
        mount.positions.push_back({share * length, Eyes() + now.weapon.position});
        mount.rotations.push_back({share * length, now.weapon.rotation});
    }
    clip->tracks.push_back(std::move(mount));
    return clip;
}

Condition On(const std::string &trigger) { return {trigger, Test::Triggered}; }

AnimatorPlan::Way Way(std::string to, std::vector<Condition> conditions, float fade, float exitTime = -1) {
    AnimatorPlan::Way way;
    way.to = std::move(to);
    way.conditions = std::move(conditions);
    way.fade = fade;
    way.exitTime = exitTime;
    return way;
}

/// States and ways are the same for arms and parts; only the clips differ.
std::shared_ptr<const AnimatorPlan> MakePlan(
    int weapon, const std::function<std::shared_ptr<const Clip>(const std::string &state)> &clipOf) {
    auto plan = std::make_shared<AnimatorPlan>();
    for (const char *name : {"idle", "fire", "reload", "reload_done", "throw", "empty"})
        plan->parameters[name] = 0;
    plan->parameters["reload_hold"] = 0.35f;
    // Tied to the constant, so it follows when the length of the "Pump" clip is changed.
    plan->parameters["reload_hold_empty"] = PumpLength;

    const bool grenade = ModelOf(weapon).hold == Hold::Ball;
    plan->AddState(0, "Idle", clipOf("Idle"));
    plan->AddState(0, "Fire", clipOf("Fire"));
    if (grenade) {
        plan->AddState(0, "Throw", clipOf("Throw")); // stays until "idle": the view is hidden meanwhile
    } else {
        // Number 1 is "Fire" because it was added second; a state put in before it would get this
        // way instead.
        plan->layers[0].states[1].ways = {Way("Idle", {}, 0.12f, 1)};
        AnimatorPlan::State &reload = plan->AddState(0, "Reload", clipOf("Reload"));
        if (LoadsShells(weapon)) {
            // The shell in hand goes in first
            AnimatorPlan::Way pump = Way("Pump", {On("reload_done"), {"empty", Test::On}}, 0.2f, 1),
                              rest = Way("Idle", {On("reload_done"), {"empty", Test::Off}}, 0.3f, 1);
            // The shell clip loops, one shell a pass, so both ways carry the flag. "empty" decides
            // between them, and only an empty weapon is pumped before it rests.
            pump.eachLoop = rest.eachLoop = true;
            // Set before "Pump" is added, since adding a state may move the others and leave the
            // reference to this one invalid.
            reload.ways = {pump, rest};
            plan->AddState(0, "Pump", clipOf("Pump")).ways = {Way("Idle", {}, 0.15f, 1)};
        } else {
            reload.ways = {Way("Idle", {}, 0.1f, 1)};
        }
    }
    std::vector<AnimatorPlan::Way> &any = plan->layers[0].anyState;
    // The kick peaks after 0.025 seconds, so a shot needs this short fade; with a longer one most
    // of the kick would be blended away.
    any = {Way("Idle", {On("idle")}, 0.1f), Way("Fire", {On("fire")}, grenade ? 0.1f : 0.02f)};
    any.push_back(grenade ? Way("Throw", {On("throw")}, 0.04f)
                          : Way("Reload", {On("reload")}, LoadsShells(weapon) ? 0.25f : 0.12f));
    return plan;
}

// Tests in order and lets the last case through: for a grenade all but "Idle" and "Fire" is the
// throw, for other weapons what remains is the reload.
std::shared_ptr<const Clip> ArmsClip(const Stance &stance, const std::string &state) {
    const int weapon = stance.weapon;
    if (state == "Idle") {
        return Perform("Idle", stance, 3.2f, true, [&](float, float share) {
            Moment moment = stance.Still();
            moment.weapon.position += Vec3(0.0008f * Wave(share, 0.3f), 0.0022f * Wave(share), 0);
            moment.weapon.rotation = moment.weapon.rotation * FromAngles(0.35f * Wave(share, 0.1f), 0, 0);
            return moment;
        });
    }
    if (stance.model.hold == Hold::Ball) {
        if (state == "Fire")
            return Perform("Pin", stance, PinLength, false, [&](float, float share) { return PullPin(stance, share); });
        return Perform(
            "Throw", stance, ThrowLength, false, [&](float, float share) { return ThrowBall(stance, share); });
    }
    if (state == "Fire") {
        if (stance.model.hold == Hold::Cuffs)
            return Perform("Offer", stance, 0.5f, false, [&](float, float share) { return OfferCuffs(stance, share); });
        return Perform(
            "Fire", stance, FireLength(weapon), false, [&](float seconds, float) { return Shoot(stance, seconds); });
    }
    if (state == "Pump") {
        return Perform("Pump", stance, PumpLength, false, [&](float seconds, float) {
            Moment moment = stance.Still();
            // The same start as PartsClip uses for the "Pump" state, so the hand stays on the
            // pump.
            const float pump = PumpShift(seconds, 0.32f);
            moment.left.place += PumpWay * pump;
            moment.weapon.rotation = moment.weapon.rotation * FromAngles(-4 * pump, 0, -5 * pump);
            return moment;
        });
    }
    if (LoadsShells(weapon))
        return Perform(
            "Shell", stance, ReloadLength(weapon), true, [&](float, float share) { return LoadShell(stance, share); });
    return Perform("Reload", stance, ReloadLength(weapon), false,
        [&](float, float share) { return ReloadMagazine(stance, share); });
}

/// Writes a part's movement at even distances.
void Move(Clip &clip, const std::string &part, const std::function<Vec3(float seconds)> &shift) {
    const int steps = std::max(1, static_cast<int>(std::ceil(clip.length * 30)));
    for (int step = 0; step <= steps; ++step) {
        const float time = clip.length * static_cast<float>(step) / static_cast<float>(steps);
        clip.Shift(part, time, shift(time));
    }
}

void Hide(Clip &clip, const std::string &part, float from) {
    Clip::Track track;
    track.object = part;
    // The second full-size key holds the part until the moment it goes; without it the part would
    // shrink slowly from the start. From 0 on no full-size key is written at all.
    if (from > 0) track.scales = {{0, One}, {from, One}};
    // Tiny instead of zero, as a scale of zero would leave a matrix that can't be inverted.
    track.scales.push_back({from + 0.01f, Vec3(0.001f)});
    clip.tracks.push_back(std::move(track));
}

std::shared_ptr<const Clip> PartsClip(int weapon, const std::string &state) {
    const Model &model = ModelOf(weapon);
    const Model::Part *charging = ChargingPart(model);
    // "Idle" gets no keys below, so its length of 1 has no effect on what is seen.
    const auto length = state == "Fire"     ? (model.hold == Hold::Ball ? PinLength : FireLength(weapon))
                        : state == "Reload" ? ReloadLength(weapon)
                        : state == "Pump"   ? PumpLength
                        : state == "Throw"  ? ThrowLength
                                            : 1.0f;
    auto clip = std::make_shared<Clip>(state, length, state == "Idle" || (state == "Reload" && LoadsShells(weapon)));
    if (model.hold == Hold::Ball) {
        if (state == "Fire") {
            Move(*clip, "Pin", [&](float time) {
                return Lerp(Zero, Vec3(-0.14f, -0.04f, -0.03f), Smooth((time / length - 0.4f) / 0.2f));
            });
            Hide(*clip, "Pin", 0.6f * length);
        }
        // The pin is already out and is hidden from the start. Body and lever go at 0.1 seconds,
        // just after the fingers begin to open at 0.14 * 0.6 = 0.084.
        if (state == "Throw")
            for (const char *part : {"Body", "Lever", "Pin"})
                Hide(*clip, part, part == std::string("Pin") ? 0 : 0.1f);
        return clip;
    }
    if (state == "Fire" && weapon == weapon::Sniper) {
        // The difference of two soft steps: back from 0.68 to 0.86, held, forward from 0.94 to
        // 1.12. The sniper's bolt is worked by hand, so it is kept out of the quick movement
        // below.
        Move(*clip, "Bolt", [](float time) {
            return Vec3(0, 0, -0.07f) * (Smooth((time - 0.68f) / 0.18f) - Smooth((time - 0.94f) / 0.18f));
        });
        for (const auto &[time, turn] : {std::pair{0.55f, 0.0f}, {0.68f, 62.0f}, {1.12f, 62.0f}, {1.24f, 0.0f}})
            clip->Turn("Bolt", time, {0, 0, turn});
    } else if (state == "Fire" && charging) {
        Move(*clip, charging->name, [&](float time) {
            // Thrown open evenly within 0.034 seconds and closed softly in the next 0.07, so it is
            // over at 0.104, well within the shortest shot.
            return ChargeWay(model) * (time < 0.034f ? time / 0.034f : 1 - Smooth((time - 0.034f) / 0.07f));
        });
    }
    if (model.Find("Pump") && (state == "Fire" || state == "Pump"))
        Move(*clip, "Pump", [&](float time) {
            return PumpWay * PumpShift(time, state == "Fire" && weapon != weapon::Shotgun ? 0.08f : 0.32f);
        });
    if (model.Find("Shell") && state == "Reload" && LoadsShells(weapon)) {
        // The hand follows the same path in LoadShell. The shell is hidden from ShellIn on, so the
        // hand goes back empty, and the next loop starts with a full-size shell at the pouch.
        Move(*clip, "Shell", [&](float time) { return ShellPlace(time / length); });
        clip->Turn("Shell", 0, {-8, 0, 0});
        Hide(*clip, "Shell", ShellIn * length);
    }
    if (const Model::Part *drum = model.Find("Drum")) {
        if (state == "Fire")
            for (const auto &[time, turn] : {std::pair{0.06f, 0.0f}, {0.2f, -60.0f}})
                clip->Turn(drum->name, time, {0, 0, turn});
        // Thirteen keys from 0.2 to 0.56 of the movement make two full turns. The small steps are
        // needed, as 0 and 720 degrees are the same rotation and two keys alone would show no
        // turning.
        if (state == "Reload")
            for (int i = 0; i <= 12; ++i)
                clip->Turn(
                    drum->name, length * (Grab + 0.03f * static_cast<float>(i)), {0, 0, 60.0f * static_cast<float>(i)});
    }
    if (state == "Reload" && model.Find("Magazine"))
        Move(*clip, "Magazine", [&](float time) { return MagazineShift(weapon, time / length); });
    if (state == "Reload" && charging)
        Move(*clip, charging->name, [&](float time) { return ChargeWay(model) * ChargeShift(time / length); });
    return clip;
}

}

// The origin of all weapon poses here: the height and depth of the right eye, moved to the middle.
// It uses the same skeleton as Perform, so arms and mount agree.
Vec3 Eyes() {
    const Skeleton &skeleton = Skeleton::Of(Build::Male);
    const Vec3 eye = skeleton.standing[bone::RightEye].position;
    return {0, eye.y, eye.z};
}

float ReloadLength(int weapon) {
    constexpr float PauseAfter = 0.5f, Drum = 3.5f;
    const float promised = game::WeaponsCatalog::Weapon(weapon).reloadTime;
    if (LoadsShells(weapon)) return promised;
    // The movement ends half a second before the promised time, so 2.5 becomes 2. A weapon without
    // a promised time gets 3.5 - 0.5 = 3. Promised times must be above 0.5 to leave a positive
    // length.
    return (promised > 0 ? promised : Drum) - PauseAfter;
}

// Null for bare hands, so callers must test it. Other numbers must be below weapon::Count. The
// stance lives only while the plan is made, which is enough because MakePlan asks for its clips at
// once.
std::shared_ptr<const AnimatorPlan> HandsPlan(int weapon) {
    static OnceEach<std::shared_ptr<const AnimatorPlan>, weapon::Count> made;
    if (weapon == weapon::Hands) return nullptr;
    return made.Get(weapon, [](int one) {
        const Stance stance(one);
        return MakePlan(one, [&](const std::string &state) { return ArmsClip(stance, state); });
    });
}

// Has the states and parameters of HandsPlan for the same weapon, so the same triggers drive both.
// Also null for bare hands.
std::shared_ptr<const AnimatorPlan> PartsPlan(int weapon) {
    static OnceEach<std::shared_ptr<const AnimatorPlan>, weapon::Count> made;
    if (weapon == weapon::Hands) return nullptr;
    return made.Get(
        weapon, [](int one) { return MakePlan(one, [&](const std::string &state) { return PartsClip(one, state); }); });
}

std::shared_ptr<const AnimatorPlan> ViewPlan() {
    static const std::shared_ptr<const AnimatorPlan> made = [] {
        auto plan = std::make_shared<AnimatorPlan>();
        plan->parameters = {{"show", 0}, {"hide", 0}, {"idle", 1}, {"walking", 0}, {"running", 0}, {"grenademode", 0}};
        // One object inside the other, so the layer that sways and the layer that raises or lowers
        // never write to the same one and their movements add up.
        const std::string sway = "Sway", lift = "Sway/Lift";
        const auto record = [&](const std::string &name, float length,
                                const std::function<std::pair<Vec3, Vec3>(float)> &at) {
            auto clip = std::make_shared<Clip>(name, length);
            for (int step = 0; step <= 24; ++step) {
                const float share = static_cast<float>(step) / 24;
                const auto [shift, turn] = at(share);
                clip->Shift(sway, share * length, shift).Turn(sway, share * length, turn);
            }
            return clip;
        };
        // The playing speed is the player's in metres a second, so a length is the metres of two steps
        const auto idle = record("Idle", 4, [](float share) {
            return std::pair{
                Vec3(0.0012f * Wave(share), 0.0015f * Wave(share * 2), 0), Vec3(0.15f * Wave(share), 0, 0)};
        });
        // One wave sideways over the two steps; the absolute value makes two dips of it, one for
        // each step.
        const auto walk = record("Walk", 2.1f, [](float share) {
            return std::pair{Vec3(0.007f * Wave(share), -0.006f * std::abs(Wave(share, 0.12f)), 0),
                Vec3(0.4f * Wave(share * 2), 0.7f * Wave(share), 0.8f * Wave(share))};
        });
        // The constants carry the weapon low and turned aside while running; the waves swing about
        // that pose.
        const auto run = record("Run", 0.66f, [](float share) {
            return std::pair{Vec3(-0.05f + 0.022f * Wave(share), -0.045f - 0.02f * std::abs(Wave(share, 0.12f)),
                                 -0.03f + 0.012f * Wave(share * 2)),
                Vec3(13 + 2.5f * Wave(share * 2), -34 + 4 * Wave(share), 10 + 3 * Wave(share))};
        });
        plan->AddState(0, "Idle", idle);
        plan->AddState(0, "Walking", walk);
        plan->AddState(0, "Running", run);
        plan->layers[0].anyState = {Way("Running", {{"running", Test::On}}, 0.25f),
            Way("Walking", {{"walking", Test::On}}, 0.3f), Way("Idle", {{"idle", Test::On}}, 0.3f)};

        const Vec3 below(0, -0.34f, -0.06f), tilted(28, 0, 0);
        auto up = std::make_shared<Clip>("Shown", 1.0f), show = std::make_shared<Clip>("Show", 0.5f, false),
             hide = std::make_shared<Clip>("Hide", 0.32f, false);
        up->Shift(lift, 0, Zero).Turn(lift, 0, Zero);
        for (int step = 0; step <= 10; ++step) {
            // Showing eases in and out, while hiding uses the square and falls faster and faster:
            // at half its time it has gone a quarter of the way.
            const float t = static_cast<float>(step) / 10, rise = Smooth(t);
            show->Shift(lift, t * show->length, Lerp(below, Zero, rise))
                .Turn(lift, t * show->length, Lerp(tilted, Zero, rise));
            hide->Shift(lift, t * hide->length, Lerp(Zero, below, t * t))
                .Turn(lift, t * hide->length, Lerp(Zero, tilted, t * t));
        }
        plan->AddState(1, "WeapsShown", up);
        // "Show" ends exactly in the pose of "Shown", so the change needs no fade.
        plan->AddState(1, "WeapsShow", show).ways = {Way("WeapsShown", {}, 0, 1)};
        // Without a way of its own it stays lowered until "show" is triggered.
        plan->AddState(1, "WeapsHide", hide);
        plan->layers[1].anyState = {Way("WeapsShow", {On("show")}, 0), Way("WeapsHide", {On("hide")}, 0.05f)};
        return plan;
    }();
    return made;
}

}
