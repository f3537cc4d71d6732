/*
 * Builds what the player sees of his own weapons, and what leaves his hands. `MakeHandsView` makes
 * the swaying frame before the eyes, `MakeHands` hangs the arms in it, and `MakeHandHeld` splits a
 * weapon into a record with its values and a model with its parts. The templates at the end build
 * thrown grenades, blasts and the taser's wire. Arms, models, grenades and blasts are built
 * switched off.
 */
#include "content/weapons/hand_held.h"

#include "content/effects/effects.h"
#include "content/sounds/handling_sounds.h"
#include "content/sounds/weapon_sounds.h"
#include "content/weapons/moves.h"
#include "core/tags.h"
#include "core/weapons.h"
#include "core/weapons_catalog.h"
#include "engine/sound.h"
#include "player/fps_hands_rig.h"
#include "weapons/grenade.h"
#include "weapons/taser_wire.h"
#include "weapons/weapon_info.h"

namespace content::weapons {

namespace {

MeshRenderer &Show(SceneObject &object, std::shared_ptr<const Mesh> mesh) {
    return object.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = std::const_pointer_cast<Mesh>(mesh); // shared and never written
        // `Metal` hands out one shared material, so changing it through one renderer changes all
        // that show it.
        renderer.materials = {Metal()};
    });
}

bool IsOneOf(int weapon, std::initializer_list<int> numbers) {
    return std::find(numbers.begin(), numbers.end(), weapon) != numbers.end();
}

// The default also covers the Glock and the second pistol, as well as grenades and handcuffs,
// which `MakeHandHeld` passes in like the rest.
float RecoilOf(int weapon) {
    switch (weapon) {
    case weapon::Deagle:
        return 12;
    case weapon::Shotgun:
        return 14;
    case weapon::CopShotgun:
        return 11;
    case weapon::Sniper:
        return 26;
    case weapon::GrenadeGun:
        return 10;
    case weapon::Taser:
        return 2;
    case weapon::MicroSmg:
        return 5;
    case weapon::Mp7:
    case weapon::Mp5:
    case weapon::Ump:
    case weapon::R90:
        return 3.4f;
    case weapon::M416:
    case weapon::M4:
    case weapon::G36c:
        return 4.5f;
    case weapon::Scar:
    case weapon::Ak47u:
        return 6;
    default:
        return 4.5f;
    }
}

Particles &AddMuzzleTo(SceneObject &model, int weapon) {
    const Model &look = ModelOf(weapon);
    // The taser and the grenade launcher throw out no spent shells.
    const bool shells = !IsOneOf(weapon, {weapon::Taser, weapon::GrenadeGun});
    // The named weapons are tested first: the sniper is held like a rifle yet gets 1.35 and not 1.
    // The Mp5 gets 1 by its hold, the Mp7 with its short hold 0.75.
    Particles &flash = effects::AddMuzzle(model, look.muzzle, look.port,
        IsOneOf(weapon, {weapon::Shotgun, weapon::CopShotgun, weapon::Sniper, weapon::Deagle}) ? 1.35f
        : look.hold == Hold::Rifle                                                             ? 1.0f
                                                                                               : 0.75f,
        shells);
    if (weapon != weapon::Taser) return flash;
    // The taser's flash turns blue, and so must the lights below it, which have a colour of their
    // own.
    flash.colorLow = {0.35f, 0.65f, 1}, flash.colorHigh = {0.75f, 0.9f, 1}, flash.endColor = {0.5f, 0.7f, 1, 0.5f};
    for (Light *spark : flash.Object().AllBelow<Light>())
        spark->color = {0.5f, 0.75f, 1};
    return flash;
}

}

HandsView MakeHandsView(SceneObject &eyes) {
    SceneObject &view = eyes.AddChild("Weapons view");
    // The two offsets cancel, so at rest the lift is exactly at the view's origin. When Sway
    // turns, everything below swings about `SwayPivot` instead of the eyes.
    SceneObject &lift = view.AddChild("Sway", SwayPivot).AddChild("Lift", -SwayPivot);
    Animator &animator = view.Add<Animator>([](Animator &made) { made.SetPlan(ViewPlan()); });
    // Plain pointers into the tree below `eyes`; they are of use only while that tree stands.
    return {&animator, &lift};
}

FPSHandsRig &MakeHands(SceneObject &lift, Build build, const ArmsLook &look) {
    // Shifts the skeleton so that its point `Eyes()` falls on the lift's origin.
    SceneObject &object = lift.AddChild("Hands", -Eyes());
    object.SetActive(false);

    // Both builds move by the male skeleton, for which the movements were recorded; the bones of the skin follow
    const auto stand = [](SceneObject &root, const Skeleton &skeleton) {
        std::array<SceneObject *, bone::Count> made{};
        // Makes a bone's parent before the bone, whatever order the skeleton lists them in, and
        // returns at once for a bone already made. It calls itself, hence the `std::function`.
        const std::function<void(int)> add = [&](int number) {
            const Skeleton::Bone &one = skeleton.bones[static_cast<std::size_t>(number)];
            SceneObject *&bone = made[static_cast<std::size_t>(number)];
            if (bone) return;
            if (one.parent >= 0) add(one.parent);
            bone = &(one.parent < 0 ? root : *made[static_cast<std::size_t>(one.parent)])
                        .AddChild(one.name, one.offset, one.turn);
        };
        for (int i = 0; i < bone::Count; ++i)
            add(i);
        return made;
    };
    SceneObject &rig = object.AddChild("Rig");
    const auto moved = stand(rig, Skeleton::Of(Build::Male));
    SceneObject &mount = rig.AddChild("Mount");
    // The animator finds bones by number, so they are copied in the skeleton's order, starting at
    // the first.
    rig.Add<Animator>([&](Animator &animator) { std::copy(moved.begin(), moved.end(), animator.bones.begin()); });

    SceneObject &skinned = object.AddChild("Skin");
    const auto bones = stand(skinned, Skeleton::Of(build));
    SkinnedRenderer &skin = skinned.Add<SkinnedRenderer>([&](SkinnedRenderer &renderer) {
        renderer.mesh = MakeArms(build, look);
        renderer.materials = {std::make_shared<Material>()};
        // The mesh's weights refer to bones by number, so this list must hold all of them in
        // order, not only those of the arms.
        renderer.bones.assign(bones.begin(), bones.end());
    });
    return object.Add<FPSHandsRig>([&](FPSHandsRig &hands) {
        hands.fpsRigRoot = rig;
        hands.weaponMount = mount;
        hands.skin = skin;
        for (Side side : {Side::Left, Side::Right}) { // parents first
            std::vector<int> driven{
                bones::Shoulder(side), bones::UpperArm(side), bones::LowerArm(side), bones::Hand(side)};
            // Relies on the fifteen finger joints of a side being numbered in a row. With
            // shoulder, upper arm, lower arm and hand that makes 19 bones a side, 38 in all.
            for (int joint = 0; joint < 15; ++joint)
                driven.push_back(bones::Finger(side, 0, 0) + joint);
            for (int number : driven) {
                // The two lists run in parallel: entry i of `bones` belongs to the skin, entry i
                // of `posOffsets` is the same bone in the animated rig. Add to both or to neither.
                hands.bones.emplace_back(*bones[static_cast<std::size_t>(number)]);
                hands.posOffsets.emplace_back(*moved[static_cast<std::size_t>(number)]);
            }
        }
    });
}

WeaponInfo &MakeHandHeld(SceneObject &records, SceneObject &container, int weapon) {
    const WeaponDefinition &values = WeaponsCatalog::Weapon(weapon);
    WeaponInfo &info = records.AddChild(values.name).Add<WeaponInfo>();
    info.weapIndex = info.sortIndex = weapon;
    // Bare hands have a record but no model, so whoever reads `info.weapon` must expect it unset
    // for them.
    if (weapon == weapon::Hands) return info;

    const Model &look = ModelOf(weapon);
    SceneObject &model = container.AddChild(values.name);
    model.SetActive(false);
    if (look.body) Show(model.AddChild("Body"), look.body);
    // Each part is an object of its own, named and placed by its pivot, so that it can move apart
    // from the body.
    for (const Model::Part &part : look.parts) {
        SceneObject &object = model.AddChild(part.name, part.pivot);
        Show(object, part.mesh);
        // A loose shell is hidden at first. Only pump guns hand theirs over as `magBullets`; the
        // grenade launcher has a part of this name too, but its hold is a rifle's.
        if (part.name != "Shell") continue;
        object.SetActive(false);
        if (look.hold == Hold::Pump) info.magBullets = object;
    }
    model.Add<Animator>([&](Animator &animator) { animator.SetPlan(PartsPlan(weapon)); });
    if (look.hold != Hold::Ball && look.hold != Hold::Cuffs) info.muzzleFlash = AddMuzzleTo(model, weapon);

    info.weapon = model;
    info.handSet = IsOneOf(weapon, {weapon::Grenade, weapon::StunGrenade, weapon::Handcuffs}); // 1: one hand
    info.hController = HandsPlan(weapon);
    info.weaponSelectLocation = IsOneOf(weapon, {weapon::Glock, weapon::Pistol2, weapon::Deagle, weapon::Taser,
                                                    weapon::Grenade, weapon::StunGrenade, weapon::Handcuffs})
                                    ? SelectLocation::Small
                                    : SelectLocation::Big;
    info.projectileType = weapon == weapon::Taser        ? ProjectileType::TaserWire
                          : weapon == weapon::GrenadeGun ? ProjectileType::GunGrenade
                                                         : ProjectileType::None;
    info.maxAmmo = values.maxAmmo;
    info.fireRate = values.fireRate;
    info.reloadTime = values.reloadTime;
    info.damage = values.damage;
    info.recoil = RecoilOf(weapon);
    info.reachDistance = values.reach;
    info.isShotgun = look.hold == Hold::Pump;
    info.isTaser = weapon == weapon::Taser;
    info.isHandcuffs = weapon == weapon::Handcuffs;
    info.isGrenadeGun = weapon == weapon::GrenadeGun;
    info.isGrenade = look.hold == Hold::Ball;
    // Reads the flags set just above, so it must stay below them. The taser is single by its
    // pistol hold, the sniper by number, and the Ump with its rifle hold ends up automatic.
    info.singleShot = info.isShotgun || info.isGrenade || look.hold == Hold::Pistol ||
                      IsOneOf(weapon, {weapon::Sniper, weapon::GrenadeGun, weapon::Handcuffs});
    info.automatic = !info.singleShot;
    info.shotSounds = WeaponSounds::Shots(weapon);
    info.reloadSounds = WeaponSounds::Reloads(weapon);
    if (!info.isGrenade && !info.isHandcuffs && weapon != weapon::Hands) info.emptySound = HandlingSounds::Empty();
    if (info.isShotgun) info.actionSound = HandlingSounds::Pump();
    if (weapon == weapon::Sniper) info.actionSound = HandlingSounds::Bolt();
    return info;
}

// What is thrown and fired

Template ThrownGrenade(int weapon) {
    // The number is captured by value, so the builder doesn't depend on this call's parameter.
    return Template("Thrown grenade", [weapon](SceneObject &root) {
        root.SetTag(tag::Grenade);
        root.SetActive(false);
        const Model &look = ModelOf(weapon);
        // The launcher's body is the launcher itself, so its part Shell flies instead and must
        // exist in that model. Hand grenades show only the body, without lever and pin.
        if (weapon == weapon::GrenadeGun)
            Show(root, look.Find("Shell")->mesh);
        else
            Show(root, look.body);
        CapsuleCollider &solid = root.Add<CapsuleCollider>();
        solid.SetRadius(0.035f);
        solid.SetHeight(0.1f);
        // One surface for all thrown grenades, made with the first.
        static const auto grip = std::make_shared<engine::Surface>(engine::Surface{0.75f, 0.35f});
        solid.SetSurface(grip);
        // A trigger wider than the solid capsule, 7 cm against 3.5, so it reaches things before
        // the shell strikes them. It starts disabled.
        SphereCollider &touch = root.Add<SphereCollider>();
        touch.SetRadius(0.07f);
        touch.SetTrigger(true);
        touch.SetEnabled(false);
        Body &body = root.Add<Body>();
        body.SetMass(weapon == weapon::GrenadeGun
                         ? 2.2f
                         : 3.2f); // a full throw leaves the hand at 31 metres a second, a short one at 7
        body.SetDrag(0.15f);
        body.SetAngularDrag(1.5f);
        body.smooth = true;
        SoundSource &sound = root.Add<SoundSource>();
        sound.nearest = 2;
        root.Add<game::Grenade>([&](game::Grenade &grenade) {
            grenade.grenadeType = weapon == weapon::GrenadeGun    ? GrenadeType::ImpactGrenade
                                  : weapon == weapon::StunGrenade ? GrenadeType::StunGrenade
                                                                  : GrenadeType::Grenade;
            grenade.bodyCollider = solid;
            grenade.rigidBody = body;
            grenade.collisionTrigger = touch;
            grenade.audioSource = sound;
            grenade.collisionSound = WeaponSounds::Bounce();
        });
    });
}

namespace {

// The particles are on the root already: the callers make them as an argument, before this body
// switches the root off.
void MakeBlast(SceneObject &root, Particles &particles, ClipPtr clip) {
    root.SetActive(false);
    SoundSource &sound = root.Add<SoundSource>();
    sound.clip = std::move(clip);
    sound.nearest = 18;
    sound.farthest = 260;
    root.Add<GrenadeExplosion>([&](GrenadeExplosion &blast) {
        blast.particles = particles;
        blast.audio = sound;
    });
}

}

Template GrenadeBlast() {
    return Template("Grenade blast",
        [](SceneObject &root) { MakeBlast(root, effects::AddExplosion(root), WeaponSounds::Blast()); });
}

Template StunBlast() {
    return Template("Stun grenade blast",
        [](SceneObject &root) { MakeBlast(root, effects::AddStunExplosion(root), WeaponSounds::StunBlast()); });
}

Template TaserWireTemplate() {
    return Template("Taser wire", [](SceneObject &root) {
        Line &line = root.Add<Line>();
        // The line stays invisible until something enables it, since the wire itself isn't
        // switched off here.
        line.SetEnabled(false);
        line.width = 0.012f;
        line.material = effects::WireMaterial();
        root.Add<TaserWire>().lineRenderer = line;
    });
}

}
