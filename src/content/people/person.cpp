#include "content/people/person.h"

#include "content/people/body.h"
#include "content/people/clips.h"

#include "engine/jobs.h"
#include "engine/time.h"

namespace content {

namespace {

/// What people of one look share.
struct Wardrobe {
    PersonLook look;
    PersonBody body;
    std::shared_ptr<Material> material;
    std::vector<std::pair<Ref<SkinnedRenderer>, Ref<SkinnedRenderer>>> waiting; // near and far, until the body is made
};

std::vector<std::weak_ptr<Wardrobe>>& Wardrobes() {
    static std::vector<std::weak_ptr<Wardrobe>> all;
    return all;
}

/// Keeps a wardrobe as long as somebody wears it, and tells renderers that were given other clothes meanwhile.
class Wearing : public Component {
public:
    std::shared_ptr<Wardrobe> wardrobe;
};

void PutOn(SkinnedRenderer& near, SkinnedRenderer& far, const std::shared_ptr<Wardrobe>& wardrobe) {
    near.mesh = wardrobe->body.near;
    far.mesh = near.shadowMesh = wardrobe->body.far;
    near.materials = far.materials = {wardrobe->material};
}

}

void DressPerson(SkinnedRenderer& near, SkinnedRenderer& far, const PersonLook& look) {
    auto& all = Wardrobes();
    std::erase_if(all, [](const auto& one) { return one.expired(); });
    std::shared_ptr<Wardrobe> wardrobe;
    for (const auto& one : all) {
        if (auto found = one.lock(); found && found->look == look) wardrobe = found;
    }
    Wearing* wearing = near.Object().Get<Wearing>();
    if (!wearing) wearing = &near.Object().Add<Wearing>();
    if (wardrobe) {
        wearing->wardrobe = wardrobe;
        if (wardrobe->material) PutOn(near, far, wardrobe);
        else wardrobe->waiting.emplace_back(near, far);
        return;
    }

    wardrobe = std::make_shared<Wardrobe>();
    wardrobe->look = look;
    wardrobe->waiting.emplace_back(near, far);
    wearing->wardrobe = wardrobe;
    all.push_back(wardrobe);
    auto made = std::make_shared<PersonBody>();
    Jobs::Run([look, made] { *made = MakeBody(look); }, [wardrobe, made] {
        wardrobe->body = *made;
        wardrobe->material = std::make_shared<Material>(Material::Kind::Lit, colors::White, made->picture);
        for (auto& [near, far] : wardrobe->waiting) {
            const Wearing* wearing = near && far ? near->Object().Get<Wearing>() : nullptr;
            if (wearing && wearing->wardrobe == wardrobe) PutOn(*near, *far, wardrobe);
        }
        wardrobe->waiting.clear();
    });
}

Person BuildPerson(SceneObject& root, Build build) {
    constexpr float NearUpTo = 16, FarUpTo = 220; // metres
    const Skeleton& skeleton = Skeleton::Of(build);
    Person person{};
    person.model = &root.AddChild("Model");

    std::array<SceneObject*, bone::Count> made{};
    const std::function<void(int)> add = [&](int number) {
        const Skeleton::Bone& bone = skeleton.bones[number];
        if (made[number]) return;
        if (bone.parent >= 0) add(bone.parent);
        made[number] = &(bone.parent < 0 ? *person.model : *made[bone.parent]).AddChild(bone.name, bone.offset, bone.turn);
    };
    for (int i = 0; i < bone::Count; i++) add(i);

    auto renderer = [&](const char* name) {
        return &person.model->AddChild(name).Add<SkinnedRenderer>([&](SkinnedRenderer& one) { one.bones.assign(made.begin(), made.end()); });
    };
    person.near = renderer("Body");
    person.far = renderer("BodyFar");
    person.model->Add<DetailLevels>([&](DetailLevels& detail) { detail.levels = {{NearUpTo, {person.near}}, {FarUpTo, {person.far}}}; });

    person.animator = &person.model->Add<Animator>([&](Animator& animator) {
        std::copy(made.begin(), made.end(), animator.bones.begin());
        animator.SetPlan(PersonPlan(build));
    });
    person.model->Add<StepPace>([&](StepPace& pace) { pace.animator = person.animator; });
    return person;
}

Person BuildPerson(SceneObject& root, const PersonLook& look) {
    Person person = BuildPerson(root, look.build);
    DressPerson(*person.near, *person.far, look);
    return person;
}

void StepPace::OnEnabled() {
    known = false;
    speed = 0;
    animator->Play("Idle", 0, Random::Shared().Real(0, 1)); // a crowd does not breathe as one
}

void StepPace::OnFrame() {
    static const std::map<std::string_view, float> Speeds = {{"Walk", WalkSpeed}, {"AimWalk", WalkSpeed}, {"CrouchWalk", CrouchWalkSpeed}, {"Jog", JogSpeed}, {"Run", RunSpeed}};
    const Vec3 now = Position(), moved = Flat(now - last);
    const float seconds = Time::Delta();
    last = now;
    if (!known || seconds <= 0) {
        known = true;
        return;
    }
    constexpr float Fastest = 12; // beyond it somebody was put elsewhere or sits in a car
    const float way = Length(moved), forward = glm::dot(moved, ForwardAxis());
    const float measured = way > Fastest * seconds ? 0 : way * (forward < -0.3f * way ? -1.0f : 1.0f) / seconds;
    speed = Lerp(speed, measured, std::min(1.0f, seconds * 12));

    const auto found = Speeds.find(animator->StateName());
    if (found == Speeds.end()) return;
    const float pace = speed / (found->second * Object().WorldScale().y);
    // Who walks against a wall still walks.
    animator->Set("Pace", std::abs(pace) < 0.15f ? 0.6f : Clamp(pace, -1.6f, 1.9f));
}

}
