#pragma once

#include "engine/object.h"
#include "engine/scene.h"

namespace engine {

/// Calls the hooks of components in their order. For the layer's own parts: the game has no need of it.
class Lifecycle {
public:
    // For whoever has something to tell an object: contacts, fingers, cameras
    static bool Listens(const SceneObject &object, std::uint32_t hooks); // whether a component overrides one of them
    template <class Call>
    static void Tell(SceneObject &object, std::uint32_t hook, const Call &call, bool disabledToo = false) {
        for (std::size_t i = 0; i < object.components.size(); i++) {
            Component &component = *object.components[i];
            if (!(component.hooks & hook) || !component.created) continue;
            if (!component.switchedOn && !(disabledToo && object.inTree)) continue;
            Guarded(component, call);
        }
    }

    // The frame
    static void StartWaiting();
    static void RunSteps();
    static void RunFrames();
    static void RunLateFrames();
    static void AdvanceRoutines(Wait::Until phase);
    static void DestroyDoomed();

    // Trees
    static void Finish(const std::vector<SceneObject *> &built); // set up, created, enabled
    static void Activate(const std::vector<SceneObject *> &tops);
    static void Deactivate(const std::vector<SceneObject *> &tops);
    static void Remove(const std::vector<SceneObject *> &tops); // at once, with all hooks; never while a hook runs
    static bool Free(int most); // the memory of so many removed objects; true when none is left
    static Stage StageAround(const SceneObject &object);
    static bool BelongsInTree(const SceneObject &object);
    static void Settle(Component &component);
    static void SwitchOn(Component &component);
    static void SwitchOff(Component &component);
    static void Doom(SceneObject &object, float seconds);
    static void Doom(Component &component);
    static void AdvanceRoutinesOf(Component &component);

private:
    template <class Call> static void Guarded(Component &component, const Call &call) {
        try {
            call(component);
        } catch (...) {
            ReportException(&component);
        }
    }
    static void Sort(std::vector<Component *> &components);
    static bool IsDoomed(const Component &component);
    static void Create(Component &component);
    static void Remove(Component &component);
    static void ForgetGone();
};

}
