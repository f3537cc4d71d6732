/*
 * Dresses a built person as a reaper: it gives him another plan and hangs meshes made in code on
 * his bones, so that robe, sleeves and scythe follow the animation without skinning. The renderers
 * of these things go back to the caller through `belongings`. A separate function gives an object
 * dark smoke and its sound.
 */
#include "content/people/reaper_figure.h"

#include "content/people/catalogue.h"
#include "content/people/clips.h"
#include "content/sounds/holiday_sounds.h"

#include "engine/sound.h"

namespace content {

namespace {

constexpr Color Cloth{0.045f, 0.04f, 0.05f}, Seam{0.08f, 0.07f, 0.09f}, Steel{0.72f, 0.75f, 0.8f},
    Wood{0.2f, 0.13f, 0.08f};

/// Hangs from a waist of that radius down to a torn hem.
std::shared_ptr<Mesh> Skirt(float top, float waist, float hem, float length) {
    constexpr int Folds = 22, Rows = 6;
    auto mesh = std::make_shared<Mesh>();
    std::vector<int> above;
    for (int row = 0; row <= Rows; ++row) {
        const float down = static_cast<float>(row) / Rows;
        std::vector<int> now;
        for (int i = 0; i < Folds; ++i) {
            const float angle = static_cast<float>(i) * 360 / Folds;
            // Every second column is a crest; those between are drawn in by up to 16 percent at
            // the hem, 0.46 to about 0.39. `Folds` must stay even, or two crests would meet where
            // the ring closes.
            const bool crest = i % 2 == 0;
            const float radius = Lerp(waist, hem, down) * (crest ? 1 : 1 - 0.16f * down);
            // Lifts the points of the last row by 0, 2, 4, 1, 3 steps of 4.5 cm in turn, which
            // makes the hem ragged but the same each time.
            const float torn = row == Rows ? (i * 7 % 5) * 0.045f : 0;
            const Vec3 out = FromAngles(0, angle, 0) * Forward;
            now.push_back(
                mesh->AddVertex(out * radius + Up * (top - length * down + torn), out, {0, 0}, crest ? Seam : Cloth));
        }
        for (int i = 0; row > 0 && i < Folds; ++i) {
            const int next = (i + 1) % Folds;
            for (const auto &[a, b, c] :
                {std::array{above[i], above[next], now[i]}, std::array{above[next], now[next], now[i]}}) {
                mesh->AddTriangle(a, b, c);
                mesh->AddTriangle(a, c, b); // one sees into it
            }
        }
        above = now;
    }
    return mesh;
}

/// Runs along a bone, wider towards its end.
std::shared_ptr<Mesh> Sleeve(float from, float to, float length) {
    auto mesh = std::make_shared<Mesh>();
    mesh->AddCylinder(Zero, {0, 0, length}, from, to, 9, Cloth);
    return mesh;
}

/// The shaft runs along y, the blade's tip looks along z.
std::shared_ptr<Mesh> Scythe() {
    // Height 0 is the point in the right fist. The left one grips 0.4 m below it in `HoldScythe`,
    // still well above `Low`.
    constexpr float Low = -0.85f, High = 0.95f;
    auto mesh = std::make_shared<Mesh>();
    mesh->AddCylinder({0, Low, 0}, {0, High, 0}, 0.02f, 0.017f, 8, Wood);
    mesh->AddCylinder({0, High - 0.1f, 0}, {0, High + 0.04f, 0}, 0.028f, 0.028f, 8, Steel * 0.5f);
    constexpr int Pieces = 9;
    Vec3 back[Pieces + 1], edge[Pieces + 1];
    for (int i = 0; i <= Pieces; ++i) {
        const float t = static_cast<float>(i) / Pieces;
        const Vec3 place(0, High + 0.05f * std::sin(t * 2.2f) - 0.34f * t * t, 0.86f * t);
        back[i] = place;
        // The width shrinks from 13 cm at the shaft to 0 at t = 1, so that back and edge meet in
        // the tip.
        edge[i] = place - Vec3(0, 0.13f * (1 - t * t), 0.03f * (1 - t));
    }
    for (int i = 0; i < Pieces; ++i) {
        mesh->AddQuad(edge[i], back[i], back[i + 1], edge[i + 1], Steel);
        mesh->AddQuad(edge[i + 1], back[i + 1], back[i], edge[i], Steel * 0.8f);
    }
    return mesh;
}

}

Person BuildReaper(SceneObject &root, std::vector<Ref<MeshRenderer>> &belongings) {
    Person person = BuildPerson(root, {0, 40, 1, 12}); // a man in the robe
    // Replaces the plan that `BuildPerson` has set. `StepPace` stays on the model and plays "Idle"
    // when enabled, so this plan needs a state of that name too.
    person.animator->SetPlan(ReaperPlan());
    const auto hang = [&](int bone, std::shared_ptr<Mesh> mesh, Vec3 place) {
        SceneObject &thing = person.animator->bones[static_cast<std::size_t>(bone)]->AddChild("Belonging", place);
        belongings.emplace_back(thing.Add<MeshRenderer>([&](MeshRenderer &renderer) {
            // One material serves all these things, as their colours lie in the meshes.
            static const auto plain = std::make_shared<Material>();
            renderer.mesh = std::move(mesh);
            renderer.materials = {plain};
        }));
    };
    // Reaches from 0.2 m above the hips to 0.95 m below, before the hem is torn; `Float` hangs the
    // ankles 0.8 m below.
    hang(bone::Hips, Skirt(0.2f, 0.2f, 0.46f, 1.15f), {0, 0, 0});
    hang(bone::UpperChest, Skirt(0.24f, 0.13f, 0.34f, 0.45f), {0, 0, -0.02f});
    hang(bone::RightHand, Scythe(), ScytheGrip);
    for (Side side : {Side::Left, Side::Right}) { // wide sleeves, from the shoulder over the elbow to the wrist
        hang(bones::UpperArm(side), Sleeve(0.075f, 0.095f, 0.31f), {0, 0, 0});
        // Starts 3 cm behind the elbow and narrower than the upper sleeve ends, so that the two
        // overlap there.
        hang(bones::LowerArm(side), Sleeve(0.085f, 0.13f, 0.25f), {0, 0, -0.03f});
    }
    return person;
}

void AddMist(SceneObject &object) {
    object.Add<Particles>([](Particles &smoke) {
        // Stays still until somebody starts it, then runs once: 25 puffs at first and about 40 *
        // 1.2 = 48 more, the last gone after 3.8 s at most.
        smoke.playing = smoke.loop = false;
        smoke.duration = 1.2f;
        smoke.rate = 40;
        smoke.firstBurst = 25;
        smoke.lifeLow = 1.2f, smoke.lifeHigh = 2.6f;
        smoke.speedLow = 0.2f, smoke.speedHigh = 0.8f;
        smoke.sizeLow = 0.6f, smoke.sizeHigh = 1.4f;
        smoke.spread = 90;
        smoke.startRadius = 0.5f;
        smoke.gravity = -0.02f;
        smoke.drag = 0.8f;
        smoke.colorLow = {0.03f, 0.02f, 0.05f, 0.75f}, smoke.colorHigh = {0.12f, 0.09f, 0.16f, 0.6f};
        smoke.endSize = 1.8f;
    });
    object.Add<SoundSource>([](SoundSource &source) {
        source.clip = HolidaySounds::Mist();
        source.nearest = 2;
        source.farthest = 30;
    });
}

}
