/*
 * Measures people in two ways: sixty finished ones who move and are animated, and eighty whose
 * looks are drawn at random and then generated through a queue. The first part times the animation
 * phase alone and then whole frames with the same movement. The second runs frames until the queue
 * is empty, once for fast generation and once for the other kind, and ends with the size of what
 * was made. Fixed seeds keep the random draws the same from run to run.
 */
#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "benchmarks/benchmark.h"
#include "content/people/casting.h"
#include "content/people/catalogue.h"
#include "content/people/clips.h"
#include "content/people/person.h"

#include "core/addressables_manager.h"
#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/scene.h"
#include "player/character_info.h"

using namespace content;

namespace {

/// A third of them hold something with both hands.
struct Holding : Component {
    // Both goals hang on the upper chest, 0.3 and 0.45 ahead of it, so the hands follow the body
    // as the clip moves it; the hints lie one unit below and draw the elbows down.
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
    const EmptyWorld world;
    std::vector<SceneObject *> people;
    Random random(1);
    for (int i = 0; i < 60; i++) {
        SceneObject &root = SceneObject::New("person");
        // Rows of ten, two units apart: person 37 stands at x = 14, z = 6.
        root.SetPosition({i % 10 * 2.0f, 0, i / 10 * 2.0f});
        const Person person = BuildPerson(root, random.Chance(0.5f) ? Build::Female : Build::Male);
        // All four are switched off first, so that the one chosen below is the only one on: 15
        // people idle, 15 jog and 30 walk.
        for (const char *one : {"Idle", "Walking", "Jogging", "Running"})
            person.animator->Set(one, false);
        person.animator->Set(i % 4 == 0 ? "Idle" : i % 4 == 1 ? "Jogging" : "Walking", true);
        if (i % 3 == 0) person.model->Add<Holding>();
        people.push_back(&root);
    }
    App::Advance(1);
    auto move = [&] {
        // 0.03 in a thirtieth of a second makes 0.9 a second.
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
}

BENCHMARK("people are dressed") {
    const EmptyWorld world;
    SceneObject::New("Assets").Add<game::AddressablesManager>();
    SceneObject &managers = SceneObject::New("Managers");
    auto &manager = managers.Add<game::CharactersManager>();
    auto &generator = managers.Add<game::CharacterGenerator>();
    Report("the catalogue is made", Median(1, [&] { CastCharacters(managers); }), "ms");
    Random random(1);
    for (bool fast : {true, false}) {
        const int count = fast ? 60 : 20;
        for (int i = 0; i < count; i++)
            manager.CreateCharacter(DrawLook(generator, PersonRole::Civilian, random),
                game::CharacterConfigType::MultiPlayer, true, fast, Scenes::Main(), false);
        double frames = 0, longest = 0, sum = 0;
        while (generator.generateQueueCount() > 0) {
            const double before = Worked();
            App::RunFrame(1.0f / 30);
            const double time = Worked() - before;
            frames++, sum += time, longest = std::max(longest, time);
            // Waiting outside the timed part lets the next frame find the jobs done, so the number
            // of frames does not hang on how fast they run.
            Jobs::WaitForAll();
        }
        Report(fast ? "sixty passers-by, in frames" : "twenty players who join at once, in frames", frames, "");
        Report("  each", sum / count, "ms");
        Report("  longest frame", longest, "ms");
    }
    std::size_t pixels = 0, vertices = 0;
    for (const auto &character : manager.characters) {
        for (const auto &texture : character->generatedData->textures)
            pixels += static_cast<std::size_t>(texture->Width()) * static_cast<std::size_t>(texture->Height());
        // The far form is counted with the full one, as both are kept for each mesh.
        for (const auto &mesh : character->generatedData->meshes)
            vertices += mesh->positions.size() + mesh->farForm->positions.size();
    }
    // Four bytes a pixel and a third on top, shared among the 60 + 20 people made above; a change
    // of those counts must be made here too. One picture of 1024 by 1024 adds about 0.07 MB.
    Report("pictures of a person on the card", static_cast<double>(pixels) * 4 * 1.33 / 80 / 1e6, "MB");
    Report("vertices of a person", static_cast<double>(vertices) / 80, "");
}
