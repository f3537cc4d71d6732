#pragma once

#include "engine/event.h"
#include "engine/object.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class LoadMode { Only, OnTop };

/// A tree of objects that is loaded and unloaded as one.
class Scene {
public:
    const std::string &Name() const { return name; }
    const std::vector<SceneObject *> &Roots() const { return roots; }
    SceneObject *Find(std::string_view path) const; // by path from a root, inactive ones too
    template <class T> std::vector<T *> All(bool inactiveToo = true) const {
        std::vector<T *> found;
        for (SceneObject *root : roots)
            for (T *one : root->AllBelow<T>(inactiveToo))
                found.push_back(one);
        return found;
    }

private:
    friend class SceneObject;
    friend class Lifecycle;
    friend class Scenes;
    explicit Scene(std::string name) : name(std::move(name)) {}

    std::string name;
    std::vector<SceneObject *> roots;
    Stage stage = Stage::Building;
    bool alive = false, unloading = false;
};

/// Builds one slice of a scene and tells whether another follows. Slices of a background load come in different frames.
using SceneBuilder = std::function<bool(Scene &, int slice)>;

/// A load that goes on in the background.
class SceneLoad {
public:
    float Progress() const; // 0 to 1; held at 0.9 until allowed
    bool Done() const;      // the scene's "created" hooks have run, or the load failed
    bool Failed() const;
    void Allow(bool on); // whether the scene may come alive when it is ready

    struct State;
    explicit SceneLoad(std::shared_ptr<State> state = {}) : state(std::move(state)) {}
    explicit operator bool() const { return state != nullptr; }

private:
    std::shared_ptr<State> state;
};

class Scenes {
public:
    static void Register(const std::string &name, SceneBuilder build);
    static void Register(const std::string &name, std::function<void(Scene &)> build); // in one slice
    static bool Exists(std::string_view name);

    static void Load(std::string_view name, LoadMode mode = LoadMode::Only); // whole, before the next frame
    static SceneLoad LoadInBackground(std::string_view name, LoadMode mode = LoadMode::Only, bool allowed = true);
    static SceneLoad Unload(std::string_view name); // in the background; done when it is gone
    static bool IsLoaded(std::string_view name);    // false from the moment its unloading starts
    static Scene *Find(std::string_view name);
    static Scene &Main(); // last loaded as the only one; objects without a parent belong to it
    static std::vector<Scene *> All();

    static Event<const std::string &, LoadMode> &Loaded();
    static Event<const std::string &> &Unloaded();

    // For the frame loop and for objects that look for their scene
    static void Update(); // builds, brings to life and removes, at the start of a frame
    static void RemoveAll();
    static Scene &Surviving(); // holds what survives scene changes
    static Scene &ForNew();    // the one being built, or else the main one

private:
    static SceneLoad Request(std::string_view name, LoadMode mode, bool whole, bool allowed);
    static void Build(SceneLoad::State &load);
    static void ComeAlive(SceneLoad::State &load);
    static void Remove(const std::vector<Scene *> &scenes); // their objects
    static void Drop(const std::vector<Scene *> &scenes);
    static Scene *Leaving(std::string_view name);
};

}
