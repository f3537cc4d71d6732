/*
 * Builds a person below a root as a tree of bone objects, with a skinned renderer and an animator
 * that use the same bones by number. Two components work on afterwards. `Clothes` answers events
 * and trades the close mesh for the far one, while `StepPace` measures the movement in each frame
 * and hands it to the animator as "Pace".
 */
#include "content/people/person.h"

#include "content/people/clips.h"

#include "engine/time.h"
#include "player/character_info.h"

namespace content {

void Clothes::OnCreated() {
    if (DetailLevels *levels = Get<DetailLevels>()) levels->Changed.Add(this, &Clothes::ChangeForm);
    if (auto *character = Object().GetAbove<game::CharacterInfo>())
        character->OnCharacterGenerated.Add(this, &Clothes::OnDressed);
}

// The close mesh kept in `near` belongs to the former clothes and must not come back. The level
// need not have changed, so it is applied once more to the new mesh.
void Clothes::OnDressed() {
    near = nullptr;
    if (const DetailLevels *levels = Get<DetailLevels>()) ChangeForm(levels->Current());
}

/// The far form also throws the shadow.
void Clothes::ChangeForm(int level) {
    if (!renderer || !renderer->mesh || !renderer->shadowMesh) return;
    // The mesh itself tells which form shows, so a repeated level 1 does nothing. Otherwise the
    // far form would overwrite `near` and the close one would be lost.
    const bool isFar = renderer->mesh == renderer->shadowMesh;
    if (level == 1 && !isFar)
        near = std::exchange(renderer->mesh, renderer->shadowMesh);
    else if (level != 1 && isFar && near)
        renderer->mesh = std::exchange(near, nullptr);
}

/// From afar everybody throws the same shadow: a few blocks that follow the bones.
static std::shared_ptr<Mesh> FarShadow(Build build) {
    const auto make = [](const Skeleton &skeleton) {
        auto mesh = std::make_shared<Mesh>();
        const auto at = [&](int bone) { return skeleton.standing[static_cast<std::size_t>(bone)].position; };
        const auto block = [&](int bone, Vec3 from, Vec3 to, float half) {
            mesh->AddCylinder(from, to, half, half, 4, {}, 0, false);
            Mesh::Weights weights;
            weights.bones[0] = static_cast<std::uint8_t>(bone);
            // Adds weights for the vertices of the new block alone; earlier blocks keep their
            // bone.
            mesh->weights.resize(mesh->positions.size(), weights);
        };
        const Vec3 hips = at(bone::Hips), head = at(bone::Head);
        block(bone::Hips, hips - Up * 0.05f, head, 0.19f);
        block(bone::Head, head, head + Up * 0.3f, 0.15f);
        for (const Side side : {Side::Left, Side::Right}) {
            block(bones::UpperLeg(side), at(bones::UpperLeg(side)), at(bones::LowerLeg(side)), 0.09f);
            block(bones::LowerLeg(side), at(bones::LowerLeg(side)), at(bones::Foot(side)) - Up * skeleton.sole, 0.07f);
            // One block for the whole arm hangs on the upper arm, so a bent elbow does not show in
            // this shadow.
            block(bones::UpperArm(side), at(bones::UpperArm(side)), at(bones::Hand(side)), 0.06f);
        }
        for (const Pose &pose : skeleton.standing)
            mesh->bindPoses.push_back(
                glm::inverse(glm::translate(Mat4(1), pose.position) * glm::mat4_cast(pose.rotation)));
        return mesh;
    };
    static const auto &male = *new auto(make(Skeleton::Of(Build::Male)));
    static const auto &female = *new auto(make(Skeleton::Of(Build::Female)));
    return build == Build::Female ? female : male;
}

Person BuildPerson(SceneObject &root, Build build) {
    constexpr float NearUpTo = 16, FarUpTo = 220; // metres
    const Skeleton &skeleton = Skeleton::Of(build);
    Person person{};
    person.model = &root.AddChild("Model");

    std::array<SceneObject *, bone::Count> made{};
    // Makes parents first, whatever their number: the upper chest, for one, is numbered after the
    // fingers. A bone made on the way is skipped later.
    const std::function<void(int)> add = [&](int number) {
        const Skeleton::Bone &bone = skeleton.bones[number];
        if (made[number]) return;
        if (bone.parent >= 0) add(bone.parent);
        made[number] =
            &(bone.parent < 0 ? *person.model : *made[bone.parent]).AddChild(bone.name, bone.offset, bone.turn);
    };
    for (int i = 0; i < bone::Count; i++)
        add(i);

    SceneObject &skin = person.model->AddChild("Body");
    person.renderer = &skin.Add<SkinnedRenderer>([&](SkinnedRenderer &one) {
        one.bones.assign(made.begin(), made.end());
        one.farShadow = FarShadow(build);
    });
    skin.Add<DetailLevels>([&](DetailLevels &detail) {
        // Both levels name the same renderer; what differs is the mesh that `Clothes` puts into
        // it.
        detail.levels = {{NearUpTo, {person.renderer}}, {FarUpTo, {person.renderer}}};
    });
    skin.Add<Clothes>([&](Clothes &clothes) { clothes.renderer = person.renderer; });

    person.animator = &person.model->Add<Animator>([&](Animator &animator) {
        std::copy(made.begin(), made.end(), animator.bones.begin());
        animator.SetPlan(PersonPlan(build));
    });
    person.model->Add<StepPace>([&](StepPace &pace) { pace.animator = person.animator; });
    return person;
}

void StepPace::OnEnabled() {
    // Forgets the old place, or the way covered while disabled would count as the step of one
    // frame.
    known = false;
    speed = 0;
    animator->Play("Idle", 0, Random::Shared().Real(0, 1)); // a crowd does not breathe as one
}

void StepPace::OnFrame() {
    static const std::map<std::string_view, float> Speeds = {{"Walk", WalkSpeed}, {"AimWalk", WalkSpeed},
        {"CrouchWalk", CrouchWalkSpeed}, {"CuffedWalk", WalkSpeed}, {"Jog", JogSpeed}, {"Run", RunSpeed},
        {"PanicRun", RunSpeed}, {"BentWalk", BentSpeed}, {"PocketWalk", WalkSpeed}, {"HurriedWalk", HurriedSpeed}};
    const Vec3 now = Position(), moved = Flat(now - last);
    const float seconds = Time::Delta();
    last = now;
    if (!known || seconds <= 0) {
        known = true;
        return;
    }
    constexpr float Fastest = 12; // beyond it somebody was put elsewhere or sits in a car
    const float way = Length(moved), forward = glm::dot(moved, ForwardAxis());
    // Backwards begins about 107 degrees off the front, so sidesteps still play forwards. 0.05 m
    // straight back in 1/60 s gives -3 m/s; 1 m in that time would be 60 and counts as 0.
    const float measured = way > Fastest * seconds ? 0 : way * (forward < -0.3f * way ? -1.0f : 1.0f) / seconds;
    // At 60 frames a second a fifth of the difference goes in each frame. The cap keeps frames
    // longer than 1/12 s from overshooting.
    speed = Lerp(speed, measured, std::min(1.0f, seconds * 12));

    const auto found = Speeds.find(animator->StateName());
    if (found == Speeds.end()) return;
    // Pace 1 is the clip at its own speed. A figure scaled to 1.1 takes longer steps and needs
    // 0.91 for the same speed.
    const float pace = speed / (found->second * Object().WorldScale().y);
    // Who walks against a wall still walks.
    animator->Set("Pace", std::abs(pace) < 0.15f ? 0.6f : Clamp(pace, -1.6f, 1.9f));
}

}
