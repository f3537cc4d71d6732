#include "benchmarks/benchmark.h"
#include "content/people/body.h"
#include "content/people/clips.h"
#include "content/people/person.h"

#include "engine/app.h"
#include "engine/scene.h"

#include <filesystem>

using namespace content;

namespace {

/// A third of them hold something with both hands.
struct Holding : Component {
    void OnInverseKinematics(Animator &animator) override {
        const Vec3 chest = animator.bones[bone::UpperChest]->Position();
        const Vec3 ahead = ForwardAxis();
        animator.SetGoal(Animator::Goal::RightHand, chest + ahead * 0.3f, 1, Rotation(), 1);
        animator.SetGoal(Animator::Goal::LeftHand, chest + ahead * 0.45f, 1, Rotation(), 1);
        animator.SetHint(Animator::Hint::RightElbow, chest - Vec3(0, 1, 0), 1);
        animator.SetHint(Animator::Hint::LeftElbow, chest - Vec3(0, 1, 0), 1);
    }
};

}

BENCHMARK("sixty people, without drawing") {
    AppOptions options;
    options.window = options.drawing = options.sound = false;
    options.handDriven = true;
    options.settingsFolder = std::filesystem::temp_directory_path() / "tarvello-benchmark";
    App::Open(options);
    std::vector<SceneObject *> people;
    Random random(1);
    for (int i = 0; i < 60; i++) {
        SceneObject &root = SceneObject::New("person");
        root.SetPosition({i % 10 * 2.0f, 0, i / 10 * 2.0f});
        const Person person = BuildPerson(root, LookOf(PersonRole::Civilian, random));
        for (const char *one : {"Idle", "Walking", "Jogging", "Running"})
            person.animator->Set(one, false);
        person.animator->Set(i % 4 == 0 ? "Idle" : i % 4 == 1 ? "Jogging" : "Walking", true);
        if (i % 3 == 0) person.model->Add<Holding>();
        people.push_back(&root);
    }
    App::Advance(1);
    auto move = [&] {
        for (SceneObject *one : people)
            one->SetPosition(one->Position() + Vec3(0, 0, 0.03f));
    };
    Report("animation of a frame, all seen",
        Median(200,
            [&] {
                move();
                phase::Animate(1.0f / 30);
            }),
        "ms");
    Report("a whole frame",
        Median(200,
            [&] {
                move();
                App::RunFrame(1.0f / 30);
            }),
        "ms");
    App::Close();

    Report("a body is made", Median(50, [&] { MakeBody(LookOf(PersonRole::Civilian, random)); }), "ms");
}
