/*
 * Measures what the engine itself asks for objects that do almost nothing: first the frame hooks
 * of ten thousand components, then the building and dropping of a scene with two thousand objects.
 */
#include "benchmarks/benchmark.h"

#include "engine/app.h"
#include "engine/object.h"
#include "engine/scene.h"

using namespace engine;

namespace {

class Counter : public Component {
public:
    // Shared by all instances, so it must be set back to zero before a count begins.
    static inline long count = 0;
    void OnFrame() override { count++; }
};

class Silent : public Component {
    void OnCreated() override {}
};

}

BENCHMARK("ten thousand frame hooks") {
    EmptyWorld world;
    double empty = Median(200, [] { App::RunFrame(0.001f); });
    for (int i = 0; i < 10000; i++)
        SceneObject::New("object").Add<Counter>();
    // The first frame with the new objects runs untimed and before the reset, so it enters neither
    // figure.
    App::RunFrame(0.001f);
    Counter::count = 0;
    double full = Median(200, [] { App::RunFrame(0.001f); });
    Report("a frame", full - empty, "ms");
    Report("hooks run in it", static_cast<double>(Counter::count) / 200, "");
}

BENCHMARK("a scene of two thousand objects") {
    EmptyWorld world;
    Scenes::Register("objects", [](Scene &) {
        for (int i = 0; i < 200; i++) {
            SceneObject &parent = SceneObject::New("parent");
            parent.Add<Counter>();
            for (int c = 0; c < 9; c++)
                parent.AddChild("child", {0, 1, 0}).Add<Silent>();
        }
    });
    Scenes::Register("nothing", [](Scene &) {});
    double built = Median(50, [] {
        Scenes::Load("objects");
        App::RunFrame(0.001f);
    });
    Scenes::Load("nothing");
    double dropped = 0;
    // Only the frame after loading the empty scene is timed; a fiftieth of each of the 50 times
    // adds up to their mean.
    for (int i = 0; i < 50; i++) {
        Scenes::Load("objects");
        App::RunFrame(0.001f);
        Scenes::Load("nothing");
        dropped += Median(1, [] { App::RunFrame(0.001f); }) / 50;
    }
    Report("built, its predecessor dropped", built, "ms");
    Report("dropped", dropped, "ms");
}
