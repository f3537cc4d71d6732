#pragma once

#include "engine/component.h"

#include <array>
#include <atomic>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace engine {

class Template;

/// How far a tree or scene has come. Nothing is called while it is being built.
enum class Stage : std::uint8_t { Building, SettingUp, Ready, Gone };

/// Where the class of a component is described. Outside of templates: there g++ 12 takes it for Component itself.
inline std::uintptr_t ClassOf(const Component &component) { return reinterpret_cast<std::uintptr_t>(&typeid(component)); }

/// What dynamic_cast says. That takes long to find out, so the answer for each class is kept.
template <class T> T *As(Component &component) {
    static std::array<std::atomic<std::uintptr_t>, 64> answers; // a class, and 1 more if it is a T
    const std::uintptr_t type = ClassOf(component);
    std::atomic<std::uintptr_t> &answer = answers[type / 8 % answers.size()];
    std::uintptr_t known = answer.load(std::memory_order_relaxed);
    if ((known & ~std::uintptr_t(1)) != type) {
        known = type + (dynamic_cast<T *>(&component) != nullptr);
        answer.store(known, std::memory_order_relaxed);
    }
    return known & 1 ? static_cast<T *>(&component) : nullptr;
}

/// A thing in a scene: a name, one tag, one layer, an active flag, a place, children and components.
class SceneObject final : public Referable {
public:
    // Making and removing
    static SceneObject &New(std::string_view name, SceneObject *parent = nullptr,
        Scene *scene = nullptr); // without a parent: in the main scene
    SceneObject &AddChild(std::string_view name, Vec3 localPosition = Zero, Quat localRotation = NoRotation);
    void Destroy();              // at the end of the frame; until then the object works as before
    void Destroy(float seconds); // the same after some game time
    void SurviveSceneChanges();  // the whole tree; it moves to the top

    // Components. While a template or scene is being built their hooks wait until the tree stands; else they run at
    // once.
    template <class T> T &Add() {
        return Add<T>([](T &) {});
    }
    template <class T, class Fill>
    T &Add(Fill fill) // sets fields before any hook runs
    {
        auto component = std::make_unique<T>();
        T &added = *component;
        Attach(std::move(component), hook::OverriddenBy<T>());
        fill(added);
        Settle(added);
        return added;
    }
    template <class T>
    T *Get() const // first of that kind on this object, or none
    {
        for (const auto &component : components)
            if (T *found = As<T>(*component)) return found;
        return nullptr;
    }
    template <class T>
    T &Need() const // throws when there is none
    {
        if (T *found = Get<T>()) return *found;
        ThrowMissing(typeid(T));
    }
    template <class T> std::vector<T *> All() const {
        std::vector<T *> found;
        for (const auto &component : components)
            if (T *one = As<T>(*component)) found.push_back(one);
        return found;
    }
    const std::vector<std::unique_ptr<Component>> &Components() const { return components; }
    template <class T>
    std::vector<T *> AllBelow(bool inactiveToo = true) const // this object first, then depth first in child order
    {
        std::vector<T *> found;
        Visit([&](SceneObject &object) {
            if (!inactiveToo && !object.IsActiveInTree()) return;
            for (T *one : object.All<T>())
                found.push_back(one);
        });
        return found;
    }
    template <class T> T *GetBelow(bool inactiveToo = true) const {
        const std::vector<T *> found = AllBelow<T>(inactiveToo);
        return found.empty() ? nullptr : found.front();
    }
    template <class T>
    T *GetAbove() const // on this object or the nearest parent that has one
    {
        for (const SceneObject *object = this; object; object = object->Parent())
            if (T *found = object->Get<T>()) return found;
        return nullptr;
    }

    // What it is
    const std::string &Name() const { return name; }
    void SetName(std::string_view text) { name = text; }
    const std::string &Tag() const { return tag; }
    void SetTag(std::string_view text) { tag = text; }
    int Layer() const { return layer; }
    void SetLayer(int number);
    void SetLayerBelow(int number); // the whole subtree
    engine::Scene &Scene() const { return *scene; }

    // Switching. Hooks run at once, inside the call.
    bool IsActive() const { return active; }       // the object's own flag
    bool IsActiveInTree() const { return inTree; } // and every parent's
    void SetActive(bool on);

    // The tree
    SceneObject *Parent() const { return parent; }
    SceneObject &Root();
    void SetParent(SceneObject *to, bool keepWorldPose = true); // none: top level of its scene
    int ChildCount() const { return static_cast<int>(children.size()); }
    SceneObject &Child(int index) const; // throws beyond the last
    const std::vector<SceneObject *> &Children() const { return children; }
    SceneObject *Find(std::string_view path) const;      // "arm/hand" below this object, inactive ones too
    SceneObject *FindBelow(std::string_view name) const; // first of that name, depth first
    void SetSiblingIndex(int index);
    void MoveToFront() { SetSiblingIndex(0); }
    void MoveToBack() { SetSiblingIndex(1 << 30); } // last: drawn on top in the interface
    bool IsBelow(const SceneObject &other) const;
    void MoveToScene(engine::Scene &to);
    template <class Call>
    void Visit(const Call &call) const // this object first, then depth first in child order
    {
        call(const_cast<SceneObject &>(*this));
        for (std::size_t i = 0; i < children.size(); ++i)
            children[i]->Visit(call);
    }

    // Place. Writing it moves the body too, also while the object is off.
    Vec3 Position() const { return Vec3(Matrix()[3]); }
    Quat Rotation() const {
        Matrix();
        return rotation;
    }
    Vec3 Angles() const { return ToAngles(Rotation()); }
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    void SetAngles(Vec3 degrees) { SetRotation(FromAngles(degrees)); }
    void SetPose(Vec3 position, Quat rotation);
    Vec3 LocalPosition() const { return localPosition; }
    Quat LocalRotation() const { return localRotation; }
    Vec3 LocalAngles() const { return ToAngles(localRotation); }
    Vec3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation);
    void SetLocalAngles(Vec3 degrees) { SetLocalRotation(FromAngles(degrees)); }
    void SetLocalScale(Vec3 scale); // may differ by axis and be negative
    void SetLocalPose(Vec3 position, Quat rotation);
    Vec3 RightAxis() const { return Rotation() * Right; }
    Vec3 UpAxis() const { return Rotation() * Up; }
    Vec3 ForwardAxis() const { return Rotation() * Forward; }
    const Mat4 &Matrix() const // local to world
    {
        if (matrixStale) UpdateMatrix();
        return matrix;
    }
    Vec3 ToWorld(Vec3 localPoint) const;
    Vec3 ToLocal(Vec3 worldPoint) const;
    Vec3 DirectionToWorld(Vec3 direction) const { return Rotation() * direction; }
    Vec3 DirectionToLocal(Vec3 direction) const { return Inverse(Rotation()) * direction; }
    Vec3 WorldScale() const;
    void LookAt(Vec3 point, Vec3 up = Up);
    std::uint32_t PoseVersion() const; // changes whenever the world pose does

    // Named messages reach every component that registered the name, inactive ones too.
    void Send(std::string_view name) { Deliver(name, Message()); }
    template <class T> void Send(std::string_view name, T value) { Deliver(name, Message(std::move(value))); }

    ~SceneObject();
    std::string Describe() const override;

private:
    friend class Component;
    friend class Template;
    friend class Lifecycle;
    friend class engine::Scene;
    SceneObject(std::string_view name, engine::Scene &scene);

    void Attach(std::unique_ptr<Component> component, std::uint32_t hooks);
    void Settle(Component &component);
    void Deliver(std::string_view name, const Message &message);
    [[noreturn]] void ThrowMissing(const std::type_info &type) const;
    void PoseChanged();
    void TellPlaceChanged();
    void UpdateMatrix() const;
    std::vector<SceneObject *> &Siblings();
    void Unlink();
    void Link(SceneObject *to, engine::Scene &home);

    std::string name, tag = "Untagged";
    int layer = 0;
    bool active = true, inTree = false, doomed = false;
    Stage stage = Stage::Ready;
    SceneObject *parent = nullptr;
    std::vector<SceneObject *> children;
    std::vector<std::unique_ptr<Component>> components;
    std::uint32_t hooks = 0; // which ones any of them overrides
    engine::Scene *scene;

    Vec3 localPosition = Zero, localScale = One;
    Quat localRotation = NoRotation;
    // Of the world, worked out when read. When an object's is stale, so are those of all objects below it.
    mutable Mat4 matrix{1};
    mutable Quat rotation = NoRotation;
    mutable Vec3 mirrored = One; // 1 or -1 for each axis: product of the signs of all scales from the top
    mutable bool matrixStale = true;
    std::uint32_t poseVersion = 0;
};

template <class T> T *Component::Get() const { return object->Get<T>(); }

/// What objects are copied from: a function that builds a tree. A copy is another call of it, so references inside
/// point into the copy.
class Template {
public:
    Template() = default;                                                 // none
    Template(std::string name, std::function<void(SceneObject &)> build); // the function fills the root it is given

    /// Parent and pose are set before any hook runs. Without a parent the copy belongs to the given or the main scene.
    SceneObject &Copy(SceneObject *parent = nullptr, Vec3 localPosition = Zero, Quat localRotation = NoRotation,
        Scene *scene = nullptr) const;
    /// The same, with a last word on the tree before its hooks run.
    SceneObject &Copy(SceneObject *parent, Vec3 localPosition, Quat localRotation,
        const std::function<void(SceneObject &)> &adjust, Scene *scene = nullptr) const;
    SceneObject &Example() const; // one copy that stands switched off, to be read or photographed

    const std::string &Name() const;
    explicit operator bool() const { return recipe != nullptr; }
    bool operator==(const Template &other) const { return recipe == other.recipe; }

private:
    struct Recipe;
    std::shared_ptr<Recipe> recipe;
};

/// For components whose hooks must come before (negative) or after those of others. Applies to all hooks. Zero is the
/// default.
void SetHookOrder(const std::type_info &type, int order);
template <class T> void SetHookOrder(int order) { SetHookOrder(typeid(T), order); }

}
