/*
 * Calls the hooks of components at the right time, from set-up to the end, and frees what has been
 * destroyed. Finish sets up new trees and Activate brings them to life; SwitchOn then puts
 * components in a waiting list, from which StartWaiting starts them and merges them into the lists
 * for each frame. Doom only notes what is to go, and DestroyDoomed removes it later. These lists
 * are shared behind Known. Hooks may call back into this code at many points, so flags are set
 * before a hook runs and are tested again after others have run.
 */
#include "engine/lifecycle.h"

#include "engine/app.h"
#include "engine/clock.h"

namespace engine {

namespace {

struct Later {
    double due;
    Ref<SceneObject> object;
};

/// The components that are called every frame, each list in hook order.
struct Lists {
    // Plain pointers, so ForgetGone has to take a component out before it is deleted.
    std::vector<Component *> steps, frames, lateFrames;
    bool stale = false; // some are switched off

    std::vector<Component *> waiting;   // for "start"
    std::vector<Component *> advancing; // those with routines
    // Refs, because an object may have gone in some other way before its turn comes.
    std::vector<Ref<SceneObject>> doomed;
    std::vector<Ref<Component>> doomedComponents;
    std::vector<Later> doomedLater;
    std::vector<SceneObject *> gone; // whole trees that nobody knows any more; their memory is yet to be freed
    bool orders = false;             // some class has an order of its own
};

Lists &Known() {
    static Lists &lists = *new Lists;
    return lists;
}

std::unordered_map<std::type_index, int> &Orders() {
    static auto &orders = *new std::unordered_map<std::type_index, int>;
    return orders;
}

constexpr std::uint32_t EveryFrame = hook::Step | hook::Frame | hook::LateFrame;

}

// Attach copies the order into the component, so this has to come before the first component of
// the class is attached.
void SetHookOrder(const std::type_info &type, int order) {
    Orders()[type] = order;
    Known().orders = true;
}

void SceneObject::Attach(std::unique_ptr<Component> component, std::uint32_t hooks) {
    static std::uint32_t serial = 0;
    component->object = this;
    component->hooks = hooks;
    // Grows with each component and decides between equal orders, so those attached first are
    // called first.
    component->serial = ++serial;
    if (Known().orders) {
        // Through the reference typeid gives the actual class, which is what the orders are kept
        // by.
        const Component &added = *component;
        auto order = Orders().find(typeid(added));
        if (order != Orders().end()) component->order = order->second;
    }
    components.push_back(std::move(component));
    // The sum of the hooks of its components, by which Listens can say no quickly.
    this->hooks |= hooks;
    // The colliders here and below have someone new to tell.
    constexpr std::uint32_t touches =
        hook::TriggerEnter | hook::TriggerStay | hook::TriggerLeave | hook::ContactBegin | hook::ContactEnd;
    if (hooks & touches) Visit([](SceneObject &object) { object.TellPlaceChanged(); });
}

void SceneObject::Settle(Component &component) { Lifecycle::Settle(component); }

/// By order. Nearly all have none, so the few others are sorted and put before and behind them.
void Lifecycle::Sort(std::vector<Component *> &components) {
    if (!Known().orders) return;
    std::vector<Component *> ordered;
    // Orders 0, 5, 0, -2 leave the two zeros here and take out 5 and -2, which end up as -2, 0, 0,
    // 5. Components of equal order stay as they came.
    std::erase_if(components, [&](Component *one) {
        if (one->order != 0) ordered.push_back(one);
        return one->order != 0;
    });
    if (ordered.empty()) return;
    std::stable_sort(ordered.begin(), ordered.end(), [](Component *a, Component *b) { return a->order < b->order; });
    const auto later = std::find_if(ordered.begin(), ordered.end(), [](Component *one) { return one->order > 0; });
    components.insert(components.end(), later, ordered.end());
    components.insert(components.begin(), ordered.begin(), later);
}

// Trees

Stage Lifecycle::StageAround(const SceneObject &object) {
    return object.parent ? object.parent->stage : object.scene->stage;
}

// A parent has to be in the tree before its children can be, so nothing below a switched-off
// object is ever marked by Activate.
bool Lifecycle::BelongsInTree(const SceneObject &object) {
    if (!object.active || object.stage != Stage::Ready) return false;
    return object.parent ? object.parent->inTree : object.scene->stage == Stage::Ready;
}

// Set-up hooks run for the whole of the new trees before any of them comes alive. The first tree
// decides for the others whether to wait, so those given together must lie under the same parent
// or all at the top of the same scene.
void Lifecycle::Finish(const std::vector<SceneObject *> &built) {
    if (built.empty()) return;
    // Collected first: a hook may attach components or children, which would upset a walk through
    // the vectors of the objects themselves.
    std::vector<Component *> components;
    for (SceneObject *top : built) {
        top->Visit([&](SceneObject &object) {
            // What an inner call has already set up is not set up twice.
            if (object.stage != Stage::Building) return;
            object.stage = Stage::SettingUp;
            for (auto &component : object.components)
                components.push_back(component.get());
        });
    }
    Sort(components);
    for (Component *component : components) {
        if (component->hooks & hook::SetUp) Guarded(*component, [](Component &one) { one.OnSetUp(); });
    }

    // Below a tree that is itself being set up: comes alive together with it.
    if (built.front()->parent && StageAround(*built.front()) == Stage::SettingUp) return;
    for (SceneObject *top : built) {
        top->Visit([](SceneObject &object) {
            if (object.stage == Stage::SettingUp) object.stage = Stage::Ready;
        });
    }
    // Trees at the top of a scene that is not ready yet stay asleep for now.
    if (!built.front()->parent && built.front()->scene->stage != Stage::Ready) return;
    Activate(built);
}

void Lifecycle::Activate(const std::vector<SceneObject *> &tops) {
    std::vector<Component *> woken;
    // Marks an object before its children, since BelongsInTree asks the parent. It stops at what
    // is already in the tree or switched off.
    auto spread = [&](auto &self, SceneObject &object) -> void {
        if (object.inTree || !BelongsInTree(object)) return;
        object.inTree = true;
        for (auto &component : object.components)
            woken.push_back(component.get());
        for (SceneObject *child : object.children)
            self(self, *child);
    };
    for (SceneObject *top : tops)
        spread(spread, *top);
    Sort(woken);

    // A hook may switch anything off and on again; then the inner call has done the work for what it switched.
    for (Component *component : woken)
        component->waking = true;
    // All are created before the first is enabled, so an "enabled" hook finds its neighbours
    // created. Until then "waking" holds back a SwitchOn that comes from one of these hooks. The
    // tree is asked again, because a hook may have taken the object out.
    for (Component *component : woken) {
        if (component->object->inTree) Create(*component);
    }
    for (Component *component : woken) {
        component->waking = false;
        SwitchOn(*component);
    }
}

void Lifecycle::Deactivate(const std::vector<SceneObject *> &tops) {
    std::vector<Component *> sleeping;
    auto spread = [&](auto &self, SceneObject &object) -> void {
        if (!object.inTree) return;
        object.inTree = false;
        for (auto &component : object.components)
            sleeping.push_back(component.get());
        for (SceneObject *child : object.children)
            self(self, *child);
    };
    for (SceneObject *top : tops)
        spread(spread, *top);
    Sort(sleeping);

    // All routines end before the first "disabled" hook runs.
    for (Component *component : sleeping)
        component->routines.StopAll();
    for (Component *component : sleeping) {
        // What a hook has put back into the tree meanwhile stays on.
        if (!component->object->inTree) SwitchOff(*component);
    }
}

void Lifecycle::Create(Component &component) {
    if (component.created) return;
    component.created = true; // first, or a hook that throws would be called again
    if (component.hooks & hook::Created) Guarded(component, [](Component &one) { one.OnCreated(); });
}

// For a component that joins an existing object. While the object is being built, Finish will come
// to it; outside the tree it gets its set-up now and the rest from Activate.
void Lifecycle::Settle(Component &component) {
    Stage stage = component.object->stage;
    if (stage == Stage::Building || stage == Stage::Gone) return;
    if (component.hooks & hook::SetUp) Guarded(component, [](Component &one) { one.OnSetUp(); });
    if (!component.object->inTree) return;
    Create(component);
    SwitchOn(component);
}

// It is enough that one object above is to be destroyed, since the whole tree below goes with it.
bool Lifecycle::IsDoomed(const Component &component) {
    if (component.doomed) return true;
    for (const SceneObject *object = component.object; object; object = object->parent) {
        if (object->doomed) return true;
    }
    return false;
}

// Several paths lead here, and the first line makes repeated calls harmless. A component that is
// not created yet is left to Create and the call that follows it.
void Lifecycle::SwitchOn(Component &component) {
    if (component.switchedOn || component.waking || !component.created) return;
    if (!component.enabled || !component.object->inTree) return;
    // Destroyed in its own "created": neither enabled nor started. Later on, what is to be destroyed still works.
    if (!component.wasOn && IsDoomed(component)) return;
    // Set before the hook, so a component that switches itself off in "enabled" is seen as on and
    // gets its "disabled".
    component.switchedOn = component.wasOn = true;
    // One that was already started waits here, too, for its place in the frame lists. Switched off
    // and on before the next StartWaiting, it may stand here twice; "listed" and "started" keep
    // the second entry from having an effect.
    if (!component.listed && component.hooks & (hook::Start | EveryFrame)) Known().waiting.push_back(&component);
    if (component.hooks & hook::Enabled) Guarded(component, [](Component &one) { one.OnEnabled(); });
}

void Lifecycle::SwitchOff(Component &component) {
    if (!component.switchedOn) return;
    component.switchedOn = false;
    // It stays in the frame lists, where it is skipped, until StartWaiting clears them. Switched
    // on again before that, it simply goes on in its old place.
    if (component.listed) Known().stale = true;
    if (component.hooks & hook::AnyPointer) phase::ForgetFingers(*component.object);
    if (component.hooks & hook::Disabled) Guarded(component, [](Component &one) { one.OnDisabled(); });
}

bool Lifecycle::Listens(const SceneObject &object, std::uint32_t hooks) {
    // Remove does not take back the bits of the object, so they can only rule it out. The
    // components themselves decide.
    return object.hooks & hooks && std::any_of(object.components.begin(), object.components.end(),
                                       [&](const auto &component) { return component->hooks & hooks; });
}

// The frame

void Lifecycle::StartWaiting() {
    Lists &lists = Known();
    std::vector<Component *> added;
    // A "start" hook may switch on others. They gather in the emptied list and are started in the
    // same call, before the frame goes on.
    while (!lists.waiting.empty()) {
        std::vector<Component *> batch = std::exchange(lists.waiting, {});
        Sort(batch);
        for (Component *component : batch) {
            if (!component->switchedOn) continue; // comes back when it is switched on
            if (!component->listed && component->hooks & EveryFrame) {
                component->listed = true;
                added.push_back(component);
            }
            // Once in its life, however often it is switched off and on.
            if (component->started) continue;
            component->started = true;
            if (component->hooks & hook::Start) Guarded(*component, [](Component &one) { one.OnStart(); });
        }
    }
    if (added.empty() && !lists.stale) return;

    // Serials are unique, so this order leaves no ties, and the merged lists do not depend on who
    // was switched on when.
    auto before = [](const Component *a, const Component *b) {
        return a->order != b->order ? a->order < b->order : a->serial < b->serial;
    };
    std::sort(added.begin(), added.end(), before);
    auto update = [&](std::vector<Component *> &list, std::uint32_t wanted) {
        if (lists.stale) std::erase_if(list, [](Component *component) { return !component->switchedOn; });
        // Taken after the clearing, as it marks where the old part ends. Both parts are sorted,
        // and the merge relies on that: 1, 4, 9 with a new 6 becomes 1, 4, 6, 9.
        auto old = static_cast<std::ptrdiff_t>(list.size());
        for (Component *component : added) {
            // Asked again, since a later "start" hook may have switched it off.
            if (component->switchedOn && component->hooks & wanted) list.push_back(component);
        }
        std::inplace_merge(list.begin(), list.begin() + old, list.end(), before);
    };
    // Before the lists are cleared: afterwards nothing here would lead to those thrown out. Still
    // marked as listed, they would not be put back when they are switched on again.
    if (lists.stale) {
        for (auto *list : {&lists.steps, &lists.frames, &lists.lateFrames}) {
            for (Component *component : *list)
                component->listed = component->switchedOn;
        }
    }
    update(lists.steps, hook::Step);
    update(lists.frames, hook::Frame);
    update(lists.lateFrames, hook::LateFrame);
    // One that was switched off during this call has not been merged, and has to be free to wait
    // again.
    for (Component *component : added)
        component->listed = component->switchedOn;
    lists.stale = false;
}

// The lists only change in StartWaiting and when something is deleted, never while they are run through.

void Lifecycle::RunSteps() {
    for (Component *component : Known().steps) {
        // An earlier hook of the same round may have switched it off.
        if (component->switchedOn) Guarded(*component, [](Component &one) { one.OnStep(); });
    }
}

void Lifecycle::RunFrames() {
    for (Component *component : Known().frames) {
        if (component->switchedOn) Guarded(*component, [](Component &one) { one.OnFrame(); });
    }
}

void Lifecycle::RunLateFrames() {
    for (Component *component : Known().lateFrames) {
        if (component->switchedOn) Guarded(*component, [](Component &one) { one.OnLateFrame(); });
    }
}

// The flag keeps a component from standing in the list twice, which would advance its routines
// twice in one phase.
void Lifecycle::AdvanceRoutinesOf(Component &component) {
    if (component.advanced || component.routines.Empty()) return;
    component.advanced = true;
    Known().advancing.push_back(&component);
}

void Lifecycle::AdvanceRoutines(Wait::Until phase) {
    std::vector<Component *> &advancing = Known().advancing;
    // By index, as a routine may add another component to the list and move its memory. What is
    // added takes its turn in this same round.
    for (std::size_t i = 0; i < advancing.size(); i++)
        advancing[i]->routines.Advance(phase);
    std::erase_if(advancing, [](Component *component) {
        // Without routines it leaves the list, and the flag falls so that it can come back.
        component->advanced = !component->routines.Empty();
        return !component->advanced;
    });
}

// The end

void Lifecycle::Doom(SceneObject &object, float seconds) {
    // With a delay the object is not marked yet and lives on as before; its mark comes when
    // DestroyDoomed finds it due.
    if (seconds > 0) {
        Known().doomedLater.push_back({Clock::now + seconds, object});
    } else if (!object.doomed) {
        object.doomed = true;
        Known().doomed.emplace_back(object);
    }
}

void Lifecycle::Doom(Component &component) {
    if (component.doomed) return;
    component.doomed = true;
    Known().doomedComponents.emplace_back(component);
}

void Lifecycle::DestroyDoomed() {
    Lists &lists = Known();
    std::erase_if(lists.doomedLater, [](Later &later) {
        // Not due yet: the entry is dropped early only if its object has gone already.
        if (later.due > Clock::now) return !later.object;
        if (later.object) Doom(*later.object, 0);
        return true;
    });
    // What "destroyed" hooks destroy in turn goes in the same frame.
    while (!lists.doomed.empty() || !lists.doomedComponents.empty()) {
        // Taken out as a whole, so a hook can add to the list while this one is run through.
        for (Ref<Component> component : std::exchange(lists.doomedComponents, {})) {
            if (component) Remove(*component);
        }
        std::vector<SceneObject *> tops;
        for (Ref<SceneObject> object : std::exchange(lists.doomed, {})) {
            if (!object) continue;
            // If something above it is doomed as well, it goes with that tree. Given to Remove on
            // its own, too, it would be handled twice.
            bool goesWithParent = false;
            for (SceneObject *above = object->parent; above; above = above->parent)
                goesWithParent |= above->doomed;
            if (!goesWithParent) tops.push_back(object.Get());
        }
        Remove(tops);
    }
    constexpr int Most = 2000; // a whole city would hold up the frame
    Free(Most);
}

// The order matters: first "disabled" for the whole of the trees, then "destroyed", and only then
// do objects and components vanish, so the hooks still find their neighbours. The memory is freed
// later, by Free.
void Lifecycle::Remove(const std::vector<SceneObject *> &tops) {
    if (tops.empty()) return;
    for (SceneObject *top : tops) {
        top->Visit([](SceneObject &object) { object.stage = Stage::Gone; }); // nothing switches it on again
    }
    Deactivate(tops);
    // Gathered after Deactivate, whose hooks may have attached something.
    std::vector<Component *> components;
    for (SceneObject *top : tops) {
        top->Visit([&](SceneObject &object) {
            for (auto &component : object.components)
                components.push_back(component.get());
        });
    }
    Sort(components);
    for (Component *component : components) {
        // Only what has been created hears that it is destroyed.
        if (component->created && component->hooks & hook::Destroyed) {
            Guarded(*component, [](Component &one) { one.OnDestroyed(); });
        }
    }
    for (SceneObject *top : tops) {
        top->Visit([](SceneObject &object) {
            object.Vanish();
            for (auto &component : object.components) {
                component->gone = true;
                component->Vanish();
            }
        });
    }
    // Before the trees are handed over for deletion, or a list would keep pointers to freed
    // memory.
    ForgetGone();
    for (SceneObject *top : tops) {
        top->Unlink();
        Known().gone.push_back(top);
    }
}

// Uses the list as a stack instead of recursion, so deep trees do not strain the call stack, and
// it can stop at any step and go on in the next call. Moving a child out counts as a step, too: a
// parent with two children takes 5, so 2000 steps free about 1000 objects of a tree. True when
// nothing is left.
bool Lifecycle::Free(int most) {
    std::vector<SceneObject *> &gone = Known().gone;
    for (; !gone.empty() && most > 0; most--) {
        SceneObject *last = gone.back();
        if (last->children.empty()) {
            gone.pop_back();
            delete last;
        } else {
            gone.push_back(last->children.back()); // before its parent
            last->children.pop_back();
        }
    }
    return gone.empty();
}

// The same order as for trees: routines, "disabled", "destroyed", then out of the lists.
void Lifecycle::Remove(Component &component) {
    component.routines.StopAll();
    SwitchOff(component);
    if (component.created && component.hooks & hook::Destroyed) {
        Guarded(component, [](Component &one) { one.OnDestroyed(); });
    }
    component.gone = true;
    ForgetGone();
    // This deletes the component, so the reference must not be used after it.
    std::erase_if(component.object->components, [&](const auto &one) { return one.get() == &component; });
}

// Works by the "gone" flag, which has to be set before the call. The lists of what is doomed are
// left out, as they hold Refs.
void Lifecycle::ForgetGone() {
    Lists &lists = Known();
    for (auto *list : {&lists.steps, &lists.frames, &lists.lateFrames, &lists.waiting, &lists.advancing}) {
        std::erase_if(*list, [](Component *component) { return component->gone; });
    }
}

}
