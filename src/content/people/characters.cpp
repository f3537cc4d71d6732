/*
 * Assembles characters and the objects that go with them: the body with its collider, components
 * and visible person, the ragdoll, the handcuffs and the thing held in the left hand. The
 * character is built straight onto a given root, while the other three are templates whose
 * function fills a root when it is run. Those roots are switched off first and left so at the end.
 * Sizes follow the skeleton of the build, except in the ragdoll, which uses his for both.
 */
#include "content/people/characters.h"

#include "content/people/bearing.h"
#include "content/people/postures.h"
#include "content/sounds/world_sounds.h"
#include "content/weapons/hand_held.h"

#include "core/layers.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "player/character_body.h"
#include "player/character_handcuffs.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/ik_controller.h"
#include "player/ragdoll.h"
#include "weapons/character_weapons.h"

namespace content {

namespace {

Build BuildOf(SkeletonType skeleton) { return skeleton == SkeletonType::Female ? Build::Female : Build::Male; }

std::shared_ptr<Material> Plain() {
    static const auto material = std::make_shared<Material>();
    return material;
}

}

Person BuildCharacter(SceneObject &root, SkeletonType skeleton, CharacterConfigType kind) {
    constexpr float Radius = 0.28f, Weight = 75; // metres, kilograms
    const float height = Skeleton::Of(BuildOf(skeleton)).Crown();
    root.SetLayer(layer::Character);
    root.Add<Body>([](Body &body) {
        body.SetMass(Weight);
        body.FreezeRotation(true, true, true);
        body.smooth = true;
    });
    root.Add<CapsuleCollider>([&](CapsuleCollider &capsule) {
        capsule.SetRadius(Radius);
        capsule.SetHeight(height);
        // Half the height, so the capsule stands on the root's origin: at 1.8 m it reaches from 0
        // to 1.8 with its centre at 0.9.
        capsule.SetCentre({0, height / 2, 0});
    });
    root.Add<SoundSource>([](SoundSource &source) { source.playOnStart = false; });
    root.Add<CharacterInfo>([&](CharacterInfo &info) {
        info.skeletonType = skeleton;
        info.configType = kind;
        // A kind that is not listed counts as a robber, so a new kind of cop has to be added here.
        const bool police = kind == CharacterConfigType::StreetCop || kind == CharacterConfigType::SWAT ||
                            kind == CharacterConfigType::FBI || kind == CharacterConfigType::Security;
        info.team = police ? Team::Cops : Team::Robbers;
    });
    root.Add<CharacterHealth>();
    root.Add<CharacterAnimations>();
    root.Add<CharacterCollider>();
    root.Add<CharacterFootsteps>([](CharacterFootsteps &steps) {
        steps.jumpSound = WorldSounds::Jump();
        steps.landSound = WorldSounds::Land();
        steps.footsteps = WorldSounds::Steps(tag::Pavement);
    });
    weapons::GiveWeapons(root.Add<CharacterWeapons>(), kind);

    // Provides the model, animator and renderer on which the components below are put, so it comes
    // before them.
    const Person person = BuildPerson(root, BuildOf(skeleton));
    person.model->Add<CharacterBoneHierarchy>();
    person.model->Add<IKController>();
    person.model->Add<RagdollController>();
    person.model->Add<Bearing>([&](Bearing &bearing) { bearing.animator = person.animator; });
    person.renderer->Object().Add<CharacterVisiblity>();
    person.model->SetLayerBelow(layer::Character);
    return person;
}

// Ragdolls

namespace {

/// One of the eleven parts: its bone, the part that it hangs on, and how far it turns.
struct Part {
    const char *name;
    // -1 for the hips, which hang on nothing. Otherwise the index of an earlier row, because
    // BuildRagdoll looks the parent up among the parts already made.
    int bone, parent; // the parent counts the parts
    // The eleven rows add up to 13 + 24 + 5 + 2 * (2.4 + 1.9 + 8 + 4.5) = 75.6, close to the 75 of
    // the living body.
    float kilograms;
    Vec3 centre, size; // of its box or capsule, in the bone's axes
    Vec3 joint;        // where it hangs, in the same
    Vec3 twistAxis, swingAxis;
    float twistLow, twistHigh, swing1, swing2; // degrees
};

/// In the order in which characters expect them. One size serves both builds: the joints give way by the few
/// centimetres between them.
const std::array<Part, 11> &Parts() {
    // Elbows and knees turn about x alone; shoulders and hips everywhere, within what a body can do.
    static const std::array<Part, 11> parts = {{
        {"Hips", bone::Hips, -1, 13, {0, 0, -0.01f}, {0.3f, 0.2f, 0.2f}, Zero, Right, Up, 0, 0, 0, 0},
        {"Chest", bone::Chest, 0, 24, {0, 0.1f, -0.01f}, {0.33f, 0.36f, 0.21f}, {0, -0.11f, 0}, Right, Up, -20, 45, 22,
            18},
        {"Head", bone::Head, 1, 5, {0, 0.14f, 0.01f}, {0.19f, 0.28f, 0.22f}, {0, -0.06f, -0.01f}, Right, Up, -35, 45,
            45, 25},
        {"LeftUpperArm", bone::LeftUpperArm, 1, 2.4f, {0, 0, 0.13f}, {0.09f, 0.09f, 0.27f}, Zero, Forward, Up, -50, 50,
            80, 85},
        {"LeftLowerArm", bone::LeftLowerArm, 3, 1.9f, {0, 0, 0.17f}, {0.075f, 0.075f, 0.36f}, Zero, Right, Up, -135, 2,
            3, 3},
        {"LeftUpperLeg", bone::LeftUpperLeg, 0, 8, {0, -0.2f, 0}, {0.14f, 0.38f, 0.14f}, Zero, Right, Up, -105, 25, 20,
            32},
        {"LeftLowerLeg", bone::LeftLowerLeg, 5, 4.5f, {0, -0.23f, 0}, {0.1f, 0.44f, 0.1f}, Zero, Right, Up, -2, 130, 3,
            3},
        {"RightUpperArm", bone::RightUpperArm, 1, 2.4f, {0, 0, 0.13f}, {0.09f, 0.09f, 0.27f}, Zero, Forward, Up, -50,
            50, 80, 85},
        {"RightLowerArm", bone::RightLowerArm, 7, 1.9f, {0, 0, 0.17f}, {0.075f, 0.075f, 0.36f}, Zero, Right, Up, -135,
            2, 3, 3},
        {"RightUpperLeg", bone::RightUpperLeg, 0, 8, {0, -0.2f, 0}, {0.14f, 0.38f, 0.14f}, Zero, Right, Up, -105, 25,
            20, 32},
        {"RightLowerLeg", bone::RightLowerLeg, 9, 4.5f, {0, -0.23f, 0}, {0.1f, 0.44f, 0.1f}, Zero, Right, Up, -2, 130,
            3, 3},
    }};
    return parts;
}

// These are rows of Parts(): upper and lower arm, first left, then right. Reordering the table
// breaks them, as well as the 1 by which BuildRagdoll finds the chest.
bool IsArm(int part) { return part == 3 || part == 4 || part == 7 || part == 8; }

// Picks the shape from the proportions: a part more than twice as long as it is wide in x becomes
// a capsule along y or z, whichever is longer, and the others a box. The upper arm, 0.09 wide and
// 0.27 long in z, gives a capsule of radius 0.045; the head, 0.28 high and 0.19 wide, stays a box.
void AddShape(SceneObject &object, const Part &part) {
    static const auto skin = std::make_shared<Surface>(Surface{0.8f, 0});
    object.SetTag(tag::Ragdoll);
    object.SetLayer(layer::Ragdoll);
    const int axis = part.size.y >= part.size.z ? 1 : 2;
    const bool limb = part.size[axis] > 2 * part.size.x;
    if (limb) {
        object.Add<CapsuleCollider>([&](CapsuleCollider &capsule) {
            capsule.SetAxis(axis);
            capsule.SetRadius(part.size.x / 2);
            capsule.SetHeight(part.size[axis]);
            capsule.SetCentre(part.centre);
            capsule.SetSurface(skin);
        });
    } else {
        object.Add<BoxCollider>([&](BoxCollider &box) {
            box.Set(part.centre, part.size);
            box.SetSurface(skin);
        });
    }
}

// Makes the parts as children of the root in the standing pose, not nested like bones, so joints
// alone hold them together. A second pass hangs stiff copies of the arms on the chest.
void BuildRagdoll(SceneObject &root) {
    root.SetActive(false);
    root.SetLayer(layer::Ragdoll);
    const Skeleton &skeleton = Skeleton::Of(Build::Male);
    std::vector<SceneObject *> made;
    for (const Part &part : Parts()) {
        const Pose &standing = skeleton.standing[part.bone];
        SceneObject &object = root.AddChild(part.name, standing.position, standing.rotation);
        AddShape(object, part);
        object.Add<Body>([&](Body &body) {
            body.SetMass(part.kilograms);
            body.SetDrag(0.05f);
            body.SetAngularDrag(0.8f);
            // Forces do not move a kinematic body, so the parts keep their pose until this is
            // switched off.
            body.SetKinematic(true);
        });
        if (part.parent >= 0) {
            object.Add<Joint>([&](Joint &joint) {
                joint.Connect(made[part.parent]->Need<Body>(), part.joint, part.twistAxis, part.swingAxis);
                joint.SetLimits(part.twistLow, part.twistHigh, part.swing1, part.swing2);
            });
        }
        object.Add<RagdollBody>();
        made.push_back(&object);
    }
    // Handcuffed arms are a stiff part of the chest.
    for (int i = 0; i < static_cast<int>(made.size()); i++) {
        if (!IsArm(i)) continue;
        const Pose &chest = skeleton.standing[bone::Chest];
        const Pose &arm = skeleton.standing[Parts()[i].bone];
        // Turns the arm's pose into the chest's axes, which puts the copy where the loose arm
        // stands. With an unturned chest at height 1.3 and an arm at 1.4, the copy sits 0.1 above
        // the chest. It gets a shape but no body or joint of its own, so it moves with the chest.
        SceneObject &locked = made[1]->AddChild(std::string(Parts()[i].name) + "Locked",
            Inverse(chest.rotation) * (arm.position - chest.position), Inverse(chest.rotation) * arm.rotation);
        AddShape(locked, Parts()[i]);
        // Off at first, or the arm would have two shapes in one place. lockedTransform leads from
        // the loose arm to its copy.
        locked.SetActive(false);
        made[i]->Get<RagdollBody>()->lockedTransform = locked;
    }
    root.Add<Ragdoll>();
}

}

Template RagdollTemplate() { return Template("Ragdoll", BuildRagdoll); }

// Handcuffs hold the wrists together before the body

Template HandcuffsTemplate(SkeletonType skeleton) {
    return Template("Handcuffs", [skeleton](SceneObject &root) {
        const Build build = BuildOf(skeleton);
        // The places below are meant for a height of 1.82 and scaled to the build: at 1.69 the
        // factor is 0.929, and an elbow 0.55 to the side comes to 0.51.
        const float size = Skeleton::Of(build).height / 1.82f;
        root.SetActive(false);
        auto handle = [&](const char *name, Vec3 place, Quat turn = NoRotation) {
            return &root.AddChild(name, place * size, turn);
        };
        root.Add<CharacterHandcuffsV2>([&](CharacterHandcuffsV2 &cuffs) {
            cuffs.configType = skeleton;
            cuffs.handcuffsPos = CuffsPlace * size;
            const auto hand = [&](const char *name, Side side) {
                // The first direction becomes z and the second y, the same axes that the held
                // things below use for a hand.
                return handle(name, CuffedWrist(side), LookRotation(CuffedFingers(side), CuffedThumb(side)));
            };
            cuffs.rightHandIKH = hand("RightHand", Side::Right);
            cuffs.leftHandIKH = hand("LeftHand", Side::Left);
            cuffs.rightElbowIKH = handle("RightElbow", {0.55f, -0.05f, -0.35f});
            cuffs.leftElbowIKH = handle("LeftElbow", {-0.55f, -0.05f, -0.35f});
            // The two shoulders mirror each other: a flip across the body's middle changes the
            // sign of the turns about y and z and keeps that about x.
            cuffs.rightShoulderRot = FromAngles(0, -10, -3);
            cuffs.leftShoulderRot = FromAngles(0, 10, 3);
        });
        // Built on first use and shared by all handcuffs after that; a static local is initialised
        // once even if two threads arrive together.
        static const std::shared_ptr<Mesh> rings = [] {
            auto mesh = std::make_shared<Mesh>();
            const Color steel{0.62f, 0.64f, 0.68f};
            for (Side side : Both) {
                const Vec3 centre = CuffedWrist(side),
                           along = Normalized(Vec3(-0.66f * Sign(side), -0.3f, 0.7f)) * 0.009f; // as the forearm
                mesh->AddCylinder(centre - along, centre + along, 0.046f, 0.046f, 10, steel);
            }
            mesh->AddBox({0, 0.004f, 0.038f}, {0.07f, 0.01f, 0.01f}, steel * 0.8f);
            return mesh;
        }();
        root.AddChild("Rings").Add<MeshRenderer>([&](MeshRenderer &renderer) {
            renderer.mesh = rings;
            renderer.materials = {Plain()};
        });
        root.SetLayerBelow(layer::Character);
    });
}

// What lies in the left hand: z along the fingers, y to the thumb, the palm looks to x

Template HeldThingTemplate(AnimObjType type, SkeletonType skeleton) {
    return Template(type == AnimObjType::Microphone ? "Microphone" : "Smartphone", [type, skeleton](SceneObject &root) {
        // Both meshes are made in the first run, whichever thing is asked for, and then shared.
        static const std::shared_ptr<Mesh> microphone = [] {
            auto mesh = std::make_shared<Mesh>();
            mesh->AddCylinder({0, -0.09f, 0}, {0, 0.07f, 0}, 0.011f, 0.016f, 8, {0.1f, 0.1f, 0.11f});
            mesh->AddCylinder({0, 0.07f, 0}, {0, 0.076f, 0}, 0.021f, 0.021f, 8, {0.7f, 0.7f, 0.72f});
            mesh->AddSphere({0, 0.096f, 0}, {0.025f, 0.027f, 0.025f}, 5, 8, {0.35f, 0.36f, 0.38f});
            return mesh;
        }();
        static const std::shared_ptr<Mesh> smartphone = [] {
            auto mesh = std::make_shared<Mesh>();
            mesh->AddBox(Zero, {0.009f, 0.072f, 0.15f}, {0.07f, 0.07f, 0.08f});
            // The case ends at x = 0.0045 and the screen covers 0.0045 to 0.0055, so it stands out
            // by a millimetre on the side to which the palm looks.
            mesh->AddBox({0.005f, 0, 0}, {0.001f, 0.064f, 0.138f}, {0.25f, 0.45f, 0.6f});
            return mesh;
        }();
        const bool sings = type == AnimObjType::Microphone;
        // Scales where the thing sits relative to the wrist; the meshes themselves keep their
        // size.
        const float size = Skeleton::Of(BuildOf(skeleton)).height / 1.82f;
        root.SetActive(false);
        root.SetLayer(layer::Character);
        root.Add<CharacterAnimObj>([&](CharacterAnimObj &object) {
            object.objType = type;
            object.configType = skeleton;
        });
        // The root lies in the wrist.
        SceneObject &thing =
            root.AddChild("Thing", (sings ? Vec3(0.034f, 0.03f, 0.075f) : Vec3(0.036f, 0.005f, 0.085f)) * size,
                sings ? FromAngles(8, 0, 0) : FromAngles(0, -6, 0));
        thing.SetLayer(layer::Character);
        thing.Add<MeshRenderer>([&](MeshRenderer &renderer) {
            renderer.mesh = sings ? microphone : smartphone;
            renderer.materials = {Plain()};
        });
    });
}

}
