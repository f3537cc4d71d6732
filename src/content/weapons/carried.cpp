/*
 * Builds the weapons that other people carry and gives each kind of character its own set.
 * `GiveWeapons` takes the numbers from `WeaponsOf`, has `MakeCarried` assemble each weapon
 * switched off below a rack, and then settles its damage. An assembled weapon has its look,
 * sounds, handles for hands and elbows, eleven poses and the movements of `AddMovements`. The
 * steps of these animations name objects by `Moved`, so that enumeration and the list filled in
 * `MakeCarried` must keep the same order. When the weapon first comes out, `TreeNumbers` rewrites
 * those numbers for good.
 */
#include "content/weapons/hand_held.h"

#include "content/effects/effects.h"
#include "content/people/figure.h"
#include "content/sounds/weapon_sounds.h"
#include "content/weapons/models.h"
#include "core/weapons.h"
#include "core/weapons_catalog.h"
#include "engine/sound.h"
#include "weapons/character_weapon_animations.h"
#include "weapons/character_weapon_info.h"
#include "weapons/character_weapons.h"

/// Weapons in other people's hands. A weapon hangs below the upper chest; the hands follow their handles on it.
namespace content::weapons {

namespace {

using Properties = CharacterWeaponObjectProperties;
using Step = CharacterWeaponAnimationStep;

constexpr Vec3 PalmOfRight{-0.031f, 0, 0.063f}; // from the wrist, in the hand's axes

/// The animations number objects by their place in the character's tree, which is known only when the weapon first
/// comes out. Until then they count in this list.
class TreeNumbers : public Component {
public:
    // The steps in here are changed in place, so until the first enabling they hold places in the
    // list below.
    Ref<CharacterWeaponAnimations> moves;
    // The sixth entry is there only for weapons that have a part named Pump.
    std::vector<Ref<SceneObject>> objects;

private:
    // Does its work once. While the character's hierarchy is still empty it leaves `known` false,
    // so the next enabling tries again.
    void OnEnabled() override {
        if (known || moves->characterHierarchy.empty()) return;
        known = true;
        // From the place in the list to the place in the tree. If the left hand's handle is the
        // 40th object of the tree, `numbers[2]` becomes 39, and each step that said 2 then says
        // 39.
        std::vector<int> numbers;
        for (const Ref<SceneObject> &object : objects)
            numbers.push_back(
                static_cast<int>(std::find(moves->characterHierarchy.begin(), moves->characterHierarchy.end(), object) -
                                 moves->characterHierarchy.begin()));
        // Takes references, since changes to a copy would be lost. A number past the end of the
        // list, such as `Sliding` for a weapon without a pump, makes `at` throw.
        const auto renumber = [&](CharacterWeaponAnimation &animation) {
            for (Step &step : animation.steps)
                for (Properties &one : step.objectProperties)
                    one.objectId = numbers.at(static_cast<std::size_t>(one.objectId));
        };
        for (CharacterWeaponAnimation &pose : moves->weaponPoses)
            renumber(pose);
        for (CharacterWeaponAnimation &animation : moves->otherAnimations)
            renumber(animation);
    }
    // Prevents a second pass, which would take the tree's numbers for places in the list and look
    // up wrong objects or throw.
    bool known = false;
};
enum Moved : int { Weapon, RightGrip, LeftGrip, RightElbow, LeftElbow, Sliding };

// Seen from the chest
constexpr Vec3 ElbowOfRight{0.45f, -0.35f, -0.1f}, ElbowOfLeft{-0.45f, -0.4f, 0};

/// How a weapon is held, seen from the chest, as if the person stood upright. Stocks lie before the arm, or end within
/// the shoulder of who aims; none comes out behind.
Pose UprightPose(int pose, const Model &model) {
    const Hold hold = model.hold;
    // How far the body reaches behind the origin, which lies in the right palm. The weapon without
    // a body counts as zero.
    const float stock = model.body ? -model.body->Bounds().low.z : 0;
    const bool longOne = hold == Hold::Rifle || hold == Hold::Pump, ball = hold == Hold::Ball || hold == Hold::Cuffs;
    const auto of = [](Vec3 place, Vec3 angles) { return Pose{place, FromAngles(angles)}; };
    // These are the same poses that have a lean in `PoseOf`. The two lists must agree, or an aimed
    // weapon would tilt along with the chest.
    const bool aims = pose == 1 || pose == 3 || pose == 5 || pose == 8 || pose == 10;
    if (ball) return aims ? of({0.2f, 0.02f, 0.36f}, {-10, -6, 0}) : of({0.26f, -0.24f, 0.2f}, {30, -8, 0});
    // A long weapon moves forward until its butt ends 3 cm behind the chest's origin at most. The
    // M4 reaches back about 0.272, so it is held at 0.242; with a stock shorter than 0.265 the
    // floor of 0.235 applies.
    if (aims)
        return longOne               ? of({0.115f, 0.145f, std::max(0.235f, stock - 0.03f)}, {0, 0, 0})
               : hold == Hold::Short ? of({0.1f, 0.12f, 0.32f}, {0, 0, 0})
                                     : of({0.035f, 0.17f, 0.44f}, {0, 0, 0});
    if (pose == 6)
        return longOne ? of({0.1f, -0.12f, 0.27f}, {-28, -58, 0})
                       : of({0.14f, -0.04f, 0.28f}, {-48, -16, 0}); // running
    if (pose == 4) return longOne ? of({0.08f, -0.15f, 0.27f}, {14, -58, 0}) : of({0.1f, -0.08f, 0.3f}, {24, -24, 0});
    // Left over are poses 0, 2, 7 and 9, where the weapon is held lowered and long ones are swung
    // 58 degrees across the body.
    return longOne               ? of({0.06f, -0.17f, 0.27f}, {28, -58, 0})
           : hold == Hold::Short ? of({0.1f, -0.15f, 0.25f}, {36, -26, 0})
                                 : of({0.05f, -0.2f, 0.28f}, {46, -14, 0});
}

/// Who aims leans forward, more so on one knee; the weapon stays level.
Pose PoseOf(int pose, const Model &model) {
    static constexpr std::array<float, 11> Lean{0, 8, 0, 8, 0, 8, 0, 0, 33, 0, 33}; // degrees
    const Pose upright = UprightPose(pose, model);
    // The chest carries the weapon along when it leans, so place and turn are both rotated back
    // about the chest's origin. In pose 8 the chest leans 33 degrees, the weapon is turned by -33,
    // and the two cancel.
    const Quat back = FromAngles(-Lean.at(static_cast<std::size_t>(pose)), 0, 0);
    return {back * upright.position, back * upright.rotation};
}

/// Where the wrist is when the palm holds the weapon there.
Pose WristAt(Vec3 place, Quat turn, Side side) {
    // The left palm is the right one mirrored in x.
    const Vec3 palm = side == Side::Right ? PalmOfRight : Vec3(-PalmOfRight.x, PalmOfRight.y, PalmOfRight.z);
    // Solves place = wrist + turn * palm for the wrist. With the palm at the origin and no turn,
    // the right wrist comes out at (0.031, 0, -0.063).
    return {place - turn * palm, turn};
}

// The left wrist in the weapon's own axes, so the hand keeps its hold however the weapon is posed.
// The cases differ in where the fingers point: ahead and inwards for Cup, across below the barrel
// for Under, ahead around a fore grip for Upright.
Pose SupportOf(const Model &model) {
    switch (model.supported) {
    case Support::Cup:
        return WristAt(model.support,
            LookRotation(Normalized(Vec3(0.42f, 0.1f, 0.9f)), Normalized(Vec3(0.1f, 1, 0.2f))), Side::Left);
    case Support::Under:
        return WristAt(model.support,
            LookRotation(Normalized(Vec3(0.9f, 0.12f, 0.42f)), Normalized(Vec3(-0.42f, 0.1f, 0.9f))), Side::Left);
    case Support::Upright:
        return WristAt(model.support, LookRotation(Normalized(Vec3(0.2f, 0, 1)), Up), Side::Left);
    case Support::None:
        break;
    }
    return WristAt({-0.42f, -0.28f, 0.0f},
        LookRotation(Normalized(Vec3(0.1f, -0.7f, 0.7f)), Normalized(Vec3(0, 0.7f, 0.7f))), Side::Left); // hangs
}

// `object` is one of `Moved` here; `TreeNumbers` replaces it later.
Properties At(int object, const Pose &pose) { return {object, pose.position, ToAngles(pose.rotation), true}; }

Step StepAt(float time, std::vector<Properties> poses) {
    Step step;
    step.time = time;
    step.objectProperties = std::move(poses);
    return step;
}

// Layer 0 is used for the poses, 1 for throws and the left hand, 2 for the right hand at the
// sniper's bolt.
CharacterWeaponAnimation Named(const char *name, int layer, float transition, std::vector<Step> steps) {
    CharacterWeaponAnimation animation;
    animation.name = name;
    animation.layer = layer;
    animation.transitionTime = transition;
    animation.steps = std::move(steps);
    return animation;
}

/// Reloads, pumping and throws. They have a layer of their own, so the weapon's pose may change meanwhile.
void AddMovements(CharacterWeaponInfo &info, CharacterWeaponAnimations &moves, const Model &model, bool sliding) {
    constexpr int HandLayer = 1;
    // The resting hold of the left hand. Pumping and reloading end here, so that the hand doesn't
    // jump when the layer lets go.
    const Pose support = SupportOf(model);
    const auto hand = [&](Vec3 place) {
        return WristAt(
            place, LookRotation(Normalized(Vec3(0.35f, 0.3f, 0.9f)), Normalized(Vec3(0.25f, 1, -0.1f))), Side::Left);
    };
    const auto left = [&](float time, const Pose &pose) { return StepAt(time, {At(LeftGrip, pose)}); };

    // A throw moves the weapon itself and the hands follow by their handles. The first swings from
    // behind the shoulder to the front within 0.14 s; the second keeps one low pose for 0.25 s.
    if (model.hold == Hold::Ball) {
        const Pose back{{0.3f, 0.22f, -0.1f}, FromAngles(-70, 10, 0)},
            release{{0.16f, 0.3f, 0.42f}, FromAngles(20, -8, 0)}, down{{0.05f, -0.05f, 0.4f}, FromAngles(55, -20, 0)};
        moves.otherAnimations.push_back(Named(
            "GrenadeThrow1", HandLayer, 0.28f, {StepAt(0, {At(Weapon, back)}), StepAt(0.14f, {At(Weapon, release)})}));
        moves.otherAnimations.push_back(Named(
            "GrenadeThrow2", HandLayer, 0.16f, {StepAt(0, {At(Weapon, down)}), StepAt(0.25f, {At(Weapon, down)})}));
        return;
    }
    if (model.hold == Hold::Pump) {
        const Vec3 way(0, 0, -0.085f);
        // The hand travels by the same 8.5 cm as the slide, so it seems to pull it.
        const Pose pulled{support.position + way, support.rotation};
        const auto pump = [&](float time, const Pose &at, Vec3 slide) {
            Step step = left(time, at);
            // The slide's pose is a whole position and not an offset from its pivot. That works
            // because `Finish` leaves the pump's pivot at zero.
            if (sliding) step.objectProperties.push_back(At(Sliding, {slide, NoRotation}));
            return step;
        };
        for (const auto &[name, wait] : {std::pair{"ShortReload", 0.25f}, {"ShortReloadEmpty", 0.15f}}) {
            CharacterWeaponAnimation animation = Named(
                name, HandLayer, wait, {pump(0, support, Zero), pump(0.15f, pulled, way), pump(0.32f, support, Zero)});
            // The lambda outlives this call, so it keeps a `Ref` of its own and doesn't capture
            // the parameter.
            animation.steps.front().onFinishEvents.push_back([sounds = Ref(info)] { sounds->PlayReloadSound(0); });
            moves.otherAnimations.push_back(std::move(animation));
        }
        const Pose pouch = hand({-0.16f, -0.3f, -0.04f}), port = hand({0, -0.01f, 0.08f});
        // Fetches one shell. The last two steps are equal, which holds the hand at the port for
        // 0.25 s; the sound comes when the step that reaches the port finishes.
        CharacterWeaponAnimation shell =
            Named("AddBullet", HandLayer, 0.3f, {left(0, pouch), left(0.35f, port), left(0.6f, port)});
        shell.steps[1].onFinishEvents.push_back([sounds = Ref(info)] { sounds->PlayReloadSound(1); });
        moves.otherAnimations.push_back(std::move(shell));
        return;
    }
    // Working the bolt has a layer apart from the left hand's. There is no return here, because
    // the sniper has a magazine to change as well. The last step brings the palm back to the
    // origin, where the grip is.
    if (info.weaponId == weapon::Sniper) {
        const auto right = [](float time, Vec3 place) {
            return StepAt(time,
                {At(RightGrip, WristAt(place, LookRotation(Normalized(Vec3(-0.3f, 0.1f, 0.9f)), Up), Side::Right))});
        };
        moves.otherAnimations.push_back(Named("ShortReload", 2, 0.5f,
            {right(0, {0.05f, 0.03f, -0.04f}), right(0.15f, {0.04f, 0.07f, -0.1f}), right(0.4f, {0.05f, 0.05f, -0.04f}),
                right(0.7f, Zero)}));
    }
    // The grenade launcher has a drum instead. What has neither, like the handcuffs, gets no
    // reload.
    const Model::Part *magazine = model.Find("Magazine");
    if (!magazine) magazine = model.Find("Drum");
    if (!magazine) return;
    // The pivot counts because the drum is drawn around its own axis; for magazines it is zero and
    // the bounds alone give the place.
    const Vec3 grip = magazine->pivot + magazine->mesh->Bounds().Centre() + Vec3(-0.01f, -0.02f, 0);
    // Out by 0.4 s, a pause away from the weapon until 0.9, back by 1.45, and at the support by
    // 2.1. Only the hand moves, since `InOnePiece` has merged the magazine into the body.
    moves.otherAnimations.push_back(Named("Reload", HandLayer, 0.4f,
        {left(0, hand(grip)), left(0.4f, hand(grip + Vec3(-0.14f, -0.28f, -0.1f))),
            left(0.9f, hand(grip + Vec3(-0.14f, -0.28f, -0.1f))), left(1.45f, hand(grip)), left(1.7f, hand(grip)),
            left(2.1f, support)}));
}

CharacterWeaponInfo &MakeCarried(SceneObject &owner, int weapon) {
    const WeaponDefinition &values = WeaponsCatalog::Weapon(weapon);
    const Model &model = ModelOf(weapon);
    const Model::Part *pump = model.Find("Pump");

    SceneObject &object = owner.AddChild(values.name);
    // Switched off before the components come, so that `TreeNumbers` isn't enabled until the
    // weapon is taken out.
    object.SetActive(false);
    const auto show = [](SceneObject &at, std::shared_ptr<Mesh> mesh) {
        return Ref(at.Add<MeshRenderer>([&](MeshRenderer &renderer) {
            renderer.mesh = std::move(mesh);
            renderer.materials = {Metal()};
        }));
    };
    const auto handle = [&](const char *name, const Pose &pose) {
        return Ref(object.AddChild(name, pose.position, pose.rotation));
    };

    CharacterWeaponInfo &info = object.Add<CharacterWeaponInfo>();
    CharacterWeaponAnimations &moves = object.Add<CharacterWeaponAnimations>();
    info.weaponAnimations = moves;
    info.weaponId = weapon;
    info.handsAnimation = model.hold == Hold::Rifle || model.hold == Hold::Pump ? 2 : 1;
    // One mesh for the whole weapon; the pump alone gets its own object, because it has to slide.
    info.renderers = {show(object, InOnePiece(weapon))};
    if (pump)
        info.renderers.push_back(show(object.AddChild("Pump", pump->pivot), std::const_pointer_cast<Mesh>(pump->mesh)));
    // Mostly follows the hold. The sniper and the grenade launcher are held like rifles and would
    // count as automatic, so they are named by number, as the handcuffs are.
    info.weaponType = model.hold == Hold::Ball   ? CharacterWeaponType::Grenade
                      : model.hold == Hold::Pump ? CharacterWeaponType::Shotgun
                      : model.hold == Hold::Pistol || weapon == weapon::Sniper || weapon == weapon::GrenadeGun ||
                              weapon == weapon::Handcuffs
                          ? CharacterWeaponType::SingleShot
                          : CharacterWeaponType::Automatic;
    info.fireRate = values.fireRate;
    info.damage = values.damage;
    info.maxAmmo = values.maxAmmo;
    info.reloadSounds = WeaponSounds::Reloads(weapon);
    if (info.weaponType != CharacterWeaponType::Grenade && weapon != weapon::Handcuffs) {
        info.fireSounds = WeaponSounds::Shots(weapon);
        // The last argument leaves out the spent shells that `AddMuzzleTo` asks for in the
        // first-person view.
        info.muzzleFlash = effects::AddMuzzle(object, model.muzzle, model.port, 1.2f, false);
    }
    info.audioSource = object.Add<SoundSource>([](SoundSource &source) {
        source.volume = 0.84f; // the player's own lead
        source.nearest = 5;
        source.farthest = 220;
    });

    moves.rightHandIKH = handle("Right hand", WristAt(Zero, NoRotation, Side::Right));
    moves.leftHandIKH = handle("Left hand", SupportOf(model));
    moves.rightElbowIKH = handle("Right elbow", {ElbowOfRight, NoRotation});
    moves.leftElbowIKH = handle("Left elbow", {ElbowOfLeft, NoRotation});
    object.Add<TreeNumbers>([&](TreeNumbers &numbers) {
        numbers.moves = moves;
        // Must follow `Moved` entry by entry. The pump comes last, so the other numbers are the
        // same with and without it.
        numbers.objects = {object, moves.rightHandIKH, moves.leftHandIKH, moves.rightElbowIKH, moves.leftElbowIKH};
        if (pump) numbers.objects.emplace_back(*object.Find("Pump"));
    });

    // The handles are equal in all eleven poses and only the weapon's own pose differs. Two equal
    // steps make a pose that stands still.
    for (int pose = 0; pose < 11; ++pose) {
        const std::vector<Properties> held{At(Weapon, PoseOf(pose, model)),
            At(RightGrip, WristAt(Zero, NoRotation, Side::Right)), At(LeftGrip, SupportOf(model)),
            At(RightElbow, {ElbowOfRight, NoRotation}), At(LeftElbow, {ElbowOfLeft, NoRotation})};
        moves.weaponPoses[static_cast<std::size_t>(pose)] = Named("", 0, 0.25f, {StepAt(0, held), StepAt(0.05f, held)});
    }
    // The flag must say the same as the test that added the pump to the list above, or a step
    // would name an object that isn't there.
    AddMovements(info, moves, model, pump != nullptr);
    return info;
}

}

std::vector<int> WeaponsOf(CharacterConfigType kind) {
    using enum CharacterConfigType;
    switch (kind) {
    case Civilian:
    case HeistActorScared:
    case MPHeistActor:
    case GrimReaper:
        return {};
    case StreetCop:
        return {weapon::Glock, weapon::Pistol2, weapon::CopShotgun};
    case SWAT:
        return {weapon::Mp5, weapon::M4, weapon::M416, weapon::CopShotgun};
    case FBI:
        return {weapon::Glock, weapon::Mp5, weapon::Ump, weapon::M4};
    case Security:
        return {weapon::Glock, weapon::Pistol2, weapon::CopShotgun};
    case RobberGangster:
        return {weapon::Pistol2, weapon::MicroSmg, weapon::Ump};
    case RobberMedium:
        return {weapon::MicroSmg, weapon::Shotgun, weapon::Ump};
    case RobberRifle:
        return {weapon::Ak47u, weapon::G36c, weapon::Scar};
    case HeistActorAggresive:
        return {weapon::Pistol2, weapon::Shotgun};
    default:
        break;
    }
    // Kinds not named above, the player's crew among them, may hold everything. Counting starts at
    // 1 because number 0 has an empty model.
    std::vector<int> all;
    for (int weapon = 1; weapon < weapon::Count; ++weapon)
        all.push_back(weapon);
    return all;
}

/// What a computer's hit costs, as a share of what the weapon does in a player's hands. Whether he hits is another
/// matter: this alone decides how long one lives in a robbery, a defence and a chase.
static float DamageShare(CharacterConfigType kind) {
    using enum CharacterConfigType;
    switch (kind) {
    case StreetCop:
    case SWAT:
    case FBI:
    case Security:
        return 0.45f;
    case HeistActorAggresive:
        return 0.35f;
    case RobberGangster:
        return 0.6f;
    case RobberMedium:
        return 0.45f;
    case RobberRifle:
        return 0.4f;
    default:
        return 1;
    }
}

void GiveWeapons(CharacterWeapons &owner, CharacterConfigType kind) {
    constexpr float CrewsBlast = 10, OthersBlast = 15; // of a whole shotgun shell, before the share
    const float share = DamageShare(kind);
    // Sized for the whole catalogue even when the kind carries nothing; places without a weapon
    // stay empty.
    owner.availableWeapons.resize(WeaponsCatalog::WeaponsCount);
    SceneObject &rack = owner.Object().AddChild("Weapons");
    for (int weapon : WeaponsOf(kind)) {
        CharacterWeaponInfo &made = MakeCarried(rack, weapon);
        // Shotguns drop the catalogue's damage. This has to come before the share: a street cop's
        // shell ends at 15 * 0.45 = 6.75, one of the crew's at 10 * 1 = 10.
        if (made.weaponType == CharacterWeaponType::Shotgun)
            made.damage = kind == CharacterConfigType::Player3RD ? CrewsBlast : OthersBlast;
        made.damage *= share;
        // Numbers start at 1 and places at 0, so weapon 1 goes into place 0.
        owner.availableWeapons.at(static_cast<std::size_t>(weapon) - 1) = made;
    }
}

}
