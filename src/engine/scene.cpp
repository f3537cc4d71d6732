/*
 * Builds scenes from registered functions, brings them to life and takes them down, through one
 * queue of requests in a shared registry. Asking for a known scene queues a request and returns a
 * handle on the same state; the work is done when Update next runs. There Build runs the builder
 * slice by slice, then ComeAlive moves the scene among the loaded ones and, unless it goes on top,
 * drops those before it. Drop has Remove clear the objects, then deletes the scenes and raises
 * their event. A builder must be registered before its scene is requested, or the handle comes
 * back failed.
 */
#include "engine/scene.h"

#include "engine/jobs.h"
#include "engine/lifecycle.h"
#include "engine/log.h"

#include <malloc.h>
#include <thread>

namespace engine {

// Shared by the handle and the queue, so the outcome can still be read after the request has left
// the queue. A failure sets done as well as failed.
struct SceneLoad::State {
    std::string name;
    LoadMode mode = LoadMode::Only;
    bool unload = false;
    bool whole = false; // all slices at once
    bool allowed = true;
    int slice = 0;
    std::unique_ptr<Scene> scene; // while it is being built
    bool built = false, done = false, failed = false;
};

namespace {

struct Registry {
    std::map<std::string, SceneBuilder, std::less<>> builders;
    std::vector<std::unique_ptr<Scene>> loaded;
    std::vector<std::shared_ptr<SceneLoad::State>> requests;
    Scene *main = nullptr;
    Scene *building = nullptr;
    std::unique_ptr<Scene> surviving;
    bool emptied = false; // all other scenes have just gone
};

// Allocated and not deleted, so destructors of other static objects can still use it when the
// program ends.
Registry &Known() {
    static Registry &all = *new Registry;
    return all;
}

}

// Early slices count most: after 2 it is 0.9 * (1 - 1/2) = 0.45, after 6 it is 0.675, and further
// ones creep towards 0.9. An empty handle gives 0, a failed load 1.
float SceneLoad::Progress() const {
    if (!state) return 0;
    if (state->done) return 1;
    return state->built
               ? 0.9f
               : 0.9f * (1 - 1 / (1 + 0.5f * static_cast<float>(state->slice))); // slices to come are not known
}

bool SceneLoad::Done() const { return state && state->done; }
bool SceneLoad::Failed() const { return state && state->failed; }

void SceneLoad::Allow(bool on) {
    if (state) state->allowed = on;
}

void Scenes::Register(const std::string &name, SceneBuilder build) { Known().builders[name] = std::move(build); }

// The wrapper returns false from its first call, which Build takes as the end of the scene.
void Scenes::Register(const std::string &name, std::function<void(Scene &)> build) {
    Register(name, SceneBuilder([build = std::move(build)](Scene &scene, int) {
        build(scene);
        return false;
    }));
}

bool Scenes::Exists(std::string_view name) { return Known().builders.contains(name); }

SceneLoad Scenes::Request(std::string_view name, LoadMode mode, bool whole, bool allowed) {
    auto state = std::make_shared<SceneLoad::State>();
    state->name = name;
    state->mode = mode;
    state->whole = whole;
    state->allowed = allowed;
    if (Exists(name)) {
        Known().requests.push_back(state);
    } else {
        Log::Error("there is no scene named \"{}\"", name);
        state->done = state->failed = true;
    }
    return SceneLoad(state);
}

void Scenes::Load(std::string_view name, LoadMode mode) { Request(name, mode, true, true); }

SceneLoad Scenes::LoadInBackground(std::string_view name, LoadMode mode, bool allowed) {
    return Request(name, mode, false, allowed);
}

SceneLoad Scenes::Unload(std::string_view name) {
    auto state = std::make_shared<SceneLoad::State>();
    state->name = name;
    state->unload = true;
    if (Scene *scene = Find(name)) {
        // Marked here and not in Update, so Find skips it from now on, and a second Unload of this
        // name takes another scene of that name or fails.
        scene->unloading = true;
        Known().requests.push_back(state);
    } else {
        Log::Error("no scene named \"{}\" is loaded", name);
        state->done = state->failed = true;
    }
    return SceneLoad(state);
}

bool Scenes::IsLoaded(std::string_view name) { return Find(name) != nullptr; }

Scene *Scenes::Find(std::string_view name) {
    for (auto &scene : Known().loaded) {
        if (scene->name == name && scene->alive && !scene->unloading) return scene.get();
    }
    return nullptr;
}

// After the main scene was dropped, or before there was one, an empty scene stands in, ready
// without a builder. Its empty name keeps Drop from raising Unloaded for it.
Scene &Scenes::Main() {
    Registry &all = Known();
    if (!all.main) {
        all.loaded.emplace_back(new Scene(""));
        all.main = all.loaded.back().get();
        all.main->stage = Stage::Ready;
        all.main->alive = true;
    }
    return *all.main;
}

std::vector<Scene *> Scenes::All() {
    std::vector<Scene *> scenes;
    for (auto &scene : Known().loaded) {
        if (scene->alive && !scene->unloading) scenes.push_back(scene.get());
    }
    return scenes;
}

Event<const std::string &, LoadMode> &Scenes::Loaded() {
    static auto &loaded = *new Event<const std::string &, LoadMode>;
    return loaded;
}

Event<const std::string &> &Scenes::Unloaded() {
    static auto &unloaded = *new Event<const std::string &>;
    return unloaded;
}

// For "House/Door" the first part has 5 characters, so the rest, from position 6, is looked up
// below that root. Roots may share a name: if one lacks the rest, the next is tried.
SceneObject *Scene::Find(std::string_view path) const {
    std::string_view first = path.substr(0, path.find('/'));
    for (SceneObject *root : roots) {
        if (root->Name() != first) continue;
        if (first.size() == path.size()) return root;
        if (SceneObject *found = root->Find(path.substr(first.size() + 1))) return found;
    }
    return nullptr;
}

/// A scene that is wanted at once may wait for jobs: after many slices it is asked less often.
static bool Patiently(int slice) {
    constexpr int Many = 300;
    if (slice > Many) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return true;
}

// While the builder runs, ForNew hands out this scene. That ends after an exception too, and
// before the half-built objects are removed, so what is made during their removal does not go
// there through ForNew.
void Scenes::Build(SceneLoad::State &load) {
    Registry &all = Known();
    if (!load.scene) load.scene.reset(new Scene(load.name));
    all.building = load.scene.get();
    try {
        do
            load.built = !all.builders.at(load.name)(*load.scene, load.slice++);
        while (load.whole && !load.built && Patiently(load.slice));
    } catch (...) {
        Log::Error("the scene \"{}\" could not be built", load.name);
        ReportException(nullptr);
        load.done = load.failed = true;
    }
    all.building = nullptr;
    if (load.failed) Remove({load.scene.get()});
}

void Scenes::Remove(const std::vector<Scene *> &scenes) {
    std::vector<SceneObject *> roots;
    for (Scene *scene : scenes) {
        // All are marked before the first object goes, so a lookup by name during the removal
        // finds none of them.
        scene->unloading = true;
        roots.insert(roots.end(), scene->roots.begin(), scene->roots.end());
    }
    Lifecycle::Remove(roots);
    for (Scene *scene : scenes) {
        while (!scene->roots.empty())
            Lifecycle::Remove(std::vector(scene->roots)); // made by the hooks of the first
    }
}

void Scenes::Drop(const std::vector<Scene *> &scenes) {
    Registry &all = Known();
    Remove(scenes);
    // Copied because erasing deletes the scene. The events come last, when all these scenes have
    // left the registry.
    std::vector<std::string> names;
    for (Scene *scene : scenes) {
        if (!scene->name.empty()) names.push_back(scene->name);
        if (all.main == scene) all.main = nullptr;
        std::erase_if(all.loaded, [&](const auto &one) { return one.get() == scene; });
    }
    for (const std::string &name : names)
        Unloaded()(name);
}

void Scenes::ComeAlive(SceneLoad::State &load) {
    Registry &all = Known();
    // Collected before the new scene joins the list, or it would be dropped with the others.
    std::vector<Scene *> replaced;
    if (load.mode == LoadMode::Only) {
        for (auto &scene : all.loaded)
            replaced.push_back(scene.get());
    }
    Scene &scene = *load.scene;
    all.loaded.push_back(std::move(load.scene));
    if (load.mode == LoadMode::Only) all.main = &scene;
    if (!replaced.empty()) {
        Drop(replaced);
        all.emptied = true;
    }

    scene.stage = Stage::SettingUp;
    Lifecycle::Finish(std::vector(scene.roots));
    scene.stage = Stage::Ready;
    Lifecycle::Activate(std::vector(scene.roots));
    // Both flags precede the event, so its listeners can find the scene by name and see the handle
    // done.
    scene.alive = true;
    load.done = true;
    Loaded()(load.name, load.mode);
}

// The loop below walks a copy of the queue, because builders, hooks and listeners may add
// requests. Those wait for the next call.
void Scenes::Update() {
    if (Known().emptied && Lifecycle::Free(0)) {
        Known().emptied = false;
        Jobs::Run([] { malloc_trim(0); }); // half of what a city took would stay with the allocator
    }
    // Loads come alive in the order in which they were asked for, but one that is held back holds up no other.
    std::vector<std::shared_ptr<SceneLoad::State>> requests = Known().requests;
    constexpr int Most = 4; // scenes dropped in a frame
    bool earlierUnfinished = false;
    int dropped = 0;
    for (const auto &request : requests) {
        if (request->unload) {
            // The request stays queued: of six scenes to unload, four go now and two in the next
            // frame.
            if (dropped == Most) continue;
            if (Scene *scene = Leaving(request->name)) {
                Drop({scene});
                dropped++;
            }
            request->done = true;
            continue;
        }
        if (!request->built) Build(*request);
        if (request->failed) continue;
        // A background load waits behind an earlier one that is still being built; a whole load
        // overtakes it.
        if (request->built && request->allowed && (request->whole || !earlierUnfinished))
            ComeAlive(*request);
        else if (!request->built)
            earlierUnfinished = true;
    }
    std::erase_if(Known().requests, [](const auto &request) { return request->done; });
}

Scene *Scenes::Leaving(std::string_view name) {
    for (auto &scene : Known().loaded) {
        if (scene->name == name && scene->unloading) return scene.get();
    }
    return nullptr;
}

// The queue is emptied first, half-built scenes go next, then the loaded ones, and the surviving
// scene last.
void Scenes::RemoveAll() {
    Registry &all = Known();
    for (auto &request : std::exchange(all.requests, {})) {
        if (request->scene) Remove({request->scene.get()});
    }
    std::vector<Scene *> scenes;
    for (auto &scene : all.loaded)
        scenes.push_back(scene.get());
    Drop(scenes);
    if (all.surviving) Remove({all.surviving.get()});
    all.surviving.reset();
    // What the last hooks have made in a scene of its own goes too.
    if (!all.loaded.empty()) RemoveAll();
    Lifecycle::Free(std::numeric_limits<int>::max());
}

// It is kept outside the loaded list, so a load that replaces all others leaves it alone, and Find
// and All do not return it.
Scene &Scenes::Surviving() {
    std::unique_ptr<Scene> &surviving = Known().surviving;
    if (!surviving) {
        surviving.reset(new Scene("Surviving"));
        surviving->stage = Stage::Ready;
    }
    return *surviving;
}

Scene &Scenes::ForNew() {
    Scene *building = Known().building;
    return building ? *building : Main();
}

}
