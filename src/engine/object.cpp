/*
 * Keeps the tree of scene objects and works out where each one stands in the world. An object is
 * listed in its parent's children or, without a parent, in its scene's roots; a new parent or
 * scene means Unlink, then Link. World poses are lazy: a write marks the object and those below it
 * stale through PoseChanged, and the next read works out matrix, rotation and mirror signs from
 * the top down. Hooks and stages are left to Lifecycle, called once the tree has its new shape.
 * Template::Copy runs a build function on a root held in the Building stage.
 */
#include "engine/object.h"

#include "engine/lifecycle.h"
#include "engine/log.h"

#include <glm/gtc/matrix_inverse.hpp>

namespace engine {

// Making and removing

SceneObject::SceneObject(std::string_view name, engine::Scene &scene) : name(name), scene(&scene) {}

SceneObject &SceneObject::New(std::string_view name, SceneObject *parent, engine::Scene *scene) {
    // A parent decides the scene, even when another one is passed along with it.
    engine::Scene &home = parent ? *parent->scene : scene ? *scene : Scenes::ForNew();
    auto *object = new SceneObject(name, home);
    object->Link(parent, home);
    object->stage = Lifecycle::StageAround(*object);
    object->inTree = Lifecycle::BelongsInTree(*object);
    return *object;
}

SceneObject &SceneObject::AddChild(std::string_view name, Vec3 localPosition, Quat localRotation) {
    SceneObject &child = New(name, this);
    child.SetLocalPose(localPosition, localRotation);
    return child;
}

SceneObject::~SceneObject() {
    // The destructor does not take the object off its parent's or scene's list. Whoever deletes
    // one that is still listed calls Unlink first, or a dangling pointer stays behind.
    for (SceneObject *child : std::exchange(children, {}))
        delete child;
}

std::string SceneObject::Describe() const { return parent ? parent->Describe() + "/" + name : name; }
void SceneObject::Destroy() { Lifecycle::Doom(*this, 0); }
void SceneObject::Destroy(float seconds) { Lifecycle::Doom(*this, seconds); }
void SceneObject::SurviveSceneChanges() { MoveToScene(Scenes::Surviving()); }

void SceneObject::ThrowMissing(const std::type_info &type) const {
    throw std::runtime_error(fmt::format("{} has no {}", Describe(), TypeName(type)));
}

void SceneObject::Deliver(std::string_view message, const Message &value) {
    // Goes by index and reads the size anew, since a receiver may add components or receivers and
    // so move the vectors.
    for (std::size_t i = 0; i < components.size(); i++) {
        Component &component = *components[i];
        for (std::size_t r = 0; r < component.receivers.size(); r++) {
            if (component.receivers[r].name != message) continue;
            try {
                component.receivers[r].call(value);
            } catch (...) {
                // A receiver that throws does not keep the message from the rest.
                ReportException(&component);
            }
        }
    }
}

// What it is

void SceneObject::SetLayer(int number) {
    if (layer == number) return;
    // 40 becomes 31. Components that follow the place hear of a new layer through the same hook.
    layer = std::clamp(number, 0, 31);
    TellPlaceChanged();
}

void SceneObject::SetLayerBelow(int number) {
    Visit([&](SceneObject &object) { object.SetLayer(number); });
}

void SceneObject::SetActive(bool on) {
    if (active == on) return;
    active = on;
    if (on)
        Lifecycle::Activate({this});
    else
        Lifecycle::Deactivate({this});
}

// The tree

std::vector<SceneObject *> &SceneObject::Siblings() { return parent ? parent->children : scene->roots; }
void SceneObject::Unlink() { std::erase(Siblings(), this); }

// Unlink has to come first, while parent and scene still lead to the old list. Only this object's
// scene is set here; callers that change scenes set it for the subtree with Visit.
void SceneObject::Link(SceneObject *to, engine::Scene &home) {
    parent = to;
    scene = &home;
    Siblings().push_back(this);
}

SceneObject &SceneObject::Root() {
    SceneObject *top = this;
    while (top->parent)
        top = top->parent;
    return *top;
}

static void Move(SceneObject &object, const std::function<void()> &relink, bool keepWorldPose) {
    // Read before relink, because afterwards the same local numbers mean another place.
    Vec3 position = object.Position(), scale = object.WorldScale();
    Quat rotation = object.Rotation();
    relink();
    if (!keepWorldPose) return;
    object.SetPose(position, rotation);
    Vec3 around = object.Parent() ? object.Parent()->WorldScale() : One;
    // World scale over that of the new parent: 2 below a parent of 4 becomes 0.5. A parent
    // flattened on an axis gives 0, not a division by zero.
    for (int axis = 0; axis < 3; axis++)
        scale[axis] = around[axis] == 0 ? 0 : scale[axis] / around[axis];
    object.SetLocalScale(scale);
}

void SceneObject::SetParent(SceneObject *to, bool keepWorldPose) {
    if (to == parent) return;
    // A loop of parents would have no top, and Root would climb forever.
    if (to && (to == this || to->IsBelow(*this))) {
        throw std::runtime_error(fmt::format("{} cannot be put below itself", Describe()));
    }
    engine::Scene &home = to ? *to->scene : *scene;
    Move(
        *this,
        [&] {
            Unlink();
            Link(to, home);
            Visit([&](SceneObject &object) { object.scene = &home; });
            // The local numbers have not changed, but the world pose they lead to has.
            PoseChanged();
        },
        keepWorldPose);

    if (stage == Stage::Building && Lifecycle::StageAround(*this) != Stage::Building)
        Lifecycle::Finish({this});
    else if (Lifecycle::BelongsInTree(*this))
        Lifecycle::Activate({this});
    else
        Lifecycle::Deactivate({this});
}

void SceneObject::MoveToScene(engine::Scene &to) {
    // Goes to the top of its old scene first, keeping the world pose. Without a parent local and
    // world pose are the same, so the change of roots below leaves the matrices valid.
    SetParent(nullptr);
    if (scene == &to) return;
    Unlink();
    Link(nullptr, to);
    Visit([&](SceneObject &object) { object.scene = &to; });
    if (stage == Stage::Building && to.stage != Stage::Building) Lifecycle::Finish({this});
}

SceneObject &SceneObject::Child(int index) const {
    if (index < 0 || index >= ChildCount()) {
        throw std::out_of_range(fmt::format("{} has no child {}, only {}", Describe(), index, ChildCount()));
    }
    return *children[static_cast<std::size_t>(index)];
}

SceneObject *SceneObject::Find(std::string_view path) const {
    // For "arm/hand" first is "arm", and the child is asked for "hand". When it has none, the next
    // child called "arm" is tried.
    std::string_view first = path.substr(0, path.find('/'));
    for (SceneObject *child : children) {
        if (child->name != first) continue;
        if (first.size() == path.size()) return child;
        if (SceneObject *found = child->Find(path.substr(first.size() + 1))) return found;
    }
    return nullptr;
}

SceneObject *SceneObject::FindBelow(std::string_view wanted) const {
    for (SceneObject *child : children) {
        // A match deep below the first child comes before the second child itself.
        if (child->name == wanted) return child;
        if (SceneObject *found = child->FindBelow(wanted)) return found;
    }
    return nullptr;
}

void SceneObject::SetSiblingIndex(int index) {
    Unlink();
    std::vector<SceneObject *> &siblings = Siblings();
    // The object is off the list by now, so the size is that of the others, and any larger index
    // puts it last.
    siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
}

bool SceneObject::IsBelow(const SceneObject &other) const {
    for (const SceneObject *above = parent; above; above = above->parent) {
        if (above == &other) return true;
    }
    return false;
}

// Place

void SceneObject::PoseChanged() {
    // Holds because UpdateMatrix reads the parent's matrix first: an object that is up to date has
    // only such parents. Several writes without a read between them thus cost one walk and one
    // call of the hooks.
    if (matrixStale) return; // then everything below is stale too
    matrixStale = true;
    poseVersion++;
    TellPlaceChanged();
    for (SceneObject *child : children)
        child->PoseChanged();
}

void SceneObject::TellPlaceChanged() {
    if (!(hooks & hook::PlaceChanged)) return;
    for (const auto &component : components) {
        if (component->hooks & hook::PlaceChanged) component->OnPlaceChanged();
    }
}

/// The same turn seen in a mirror.
static Quat Mirrored(Quat turn, Vec3 signs) {
    // With signs -1, 1, 1 the x part stays while y and z flip, so 30 degrees about y become -30.
    // Doing it twice gives the first turn back, which SetRotation relies on.
    return {turn.w, turn.x * signs.y * signs.z, turn.y * signs.x * signs.z, turn.z * signs.x * signs.y};
}

/// Of two matrices that end in 0 0 0 1, as all places do.
static Mat4 Within(const Mat4 &outer, const Mat4 &inner) {
    Mat4 all;
    for (int i = 0; i < 4; i++)
        all[i] = outer[0] * inner[i].x + outer[1] * inner[i].y + outer[2] * inner[i].z;
    // Inner's first three columns end in 0 and its last in 1, so outer's offset goes into the last
    // alone.
    all[3] += outer[3];
    return all;
}

void SceneObject::UpdateMatrix() const {
    glm::mat3 turn = glm::mat3_cast(localRotation);
    matrix = Mat4(Vec4(turn[0] * localScale.x, 0), Vec4(turn[1] * localScale.y, 0), Vec4(turn[2] * localScale.z, 0),
        Vec4(localPosition, 1));
    rotation = localRotation;
    mirrored = {SignOrOne(localScale.x), SignOrOne(localScale.y), SignOrOne(localScale.z)};
    if (parent) {
        // Matrix() also brings the parent's rotation and mirrored up to date, which the next lines
        // read directly.
        matrix = Within(parent->Matrix(), matrix);
        rotation = glm::normalize(parent->rotation * Mirrored(localRotation, parent->mirrored));
        mirrored *= parent->mirrored;
    }
    matrixStale = false;
}

std::uint32_t SceneObject::PoseVersion() const {
    // It also makes the matrix fresh, without which PoseChanged would return early at the next
    // change and leave the version as it was.
    Matrix(); // a change that nobody has looked at is counted once
    return poseVersion;
}

Vec3 SceneObject::WorldScale() const {
    if (!parent) return localScale;
    // Taking the rotation out of the matrix leaves the scale on the diagonal, signs included.
    // Shear from turned children of unevenly scaled parents lies beside it and is dropped.
    glm::mat3 scale = glm::transpose(glm::mat3_cast(Rotation())) * glm::mat3(Matrix());
    return {scale[0][0], scale[1][1], scale[2][2]};
}

Vec3 SceneObject::ToWorld(Vec3 localPoint) const { return Vec3(Matrix() * Vec4(localPoint, 1)); }

Vec3 SceneObject::ToLocal(Vec3 worldPoint) const {
    const Mat4 &world = Matrix();
    if (std::abs(glm::determinant(glm::mat3(world))) > 1e-20f)
        return Vec3(glm::affineInverse(world) * Vec4(worldPoint, 1));
    // Flattened to nothing on an axis: any place on it is as good.
    Vec3 point = Inverse(rotation) * (worldPoint - Position()), scale = WorldScale();
    // Unturned, with scale 2, 0, 1, an offset of 4, 3, 5 becomes 2, 0, 5.
    for (int axis = 0; axis < 3; axis++)
        point[axis] = std::abs(scale[axis]) < 1e-6f ? 0 : point[axis] / scale[axis];
    return point;
}

void SceneObject::SetLocalPose(Vec3 position, Quat turn) {
    localPosition = position;
    localRotation = glm::normalize(turn);
    PoseChanged();
}

void SceneObject::SetLocalPosition(Vec3 position) {
    localPosition = position;
    PoseChanged();
}

void SceneObject::SetLocalRotation(Quat turn) { SetLocalPose(localPosition, turn); }

void SceneObject::SetLocalScale(Vec3 scale) {
    localScale = scale;
    PoseChanged();
}

void SceneObject::SetPosition(Vec3 position) { SetLocalPosition(parent ? parent->ToLocal(position) : position); }

void SceneObject::SetRotation(Quat turn) {
    // UpdateMatrix solved for the local turn: the parent's rotation is taken off, then its
    // mirroring.
    SetLocalRotation(parent ? Mirrored(Inverse(parent->Rotation()) * turn, parent->mirrored) : turn);
}

void SceneObject::SetPose(Vec3 position, Quat turn) {
    SetPosition(position);
    SetRotation(turn);
}

void SceneObject::LookAt(Vec3 point, Vec3 up) {
    if (Distance(point, Position()) > 0) SetRotation(LookRotation(point - Position(), up));
}

// Templates

struct Template::Recipe {
    std::string name;
    std::function<void(SceneObject &)> build;
    Ref<SceneObject> example;
};

Template::Template(std::string name, std::function<void(SceneObject &)> build)
    : recipe(std::make_shared<Recipe>(Recipe{std::move(name), std::move(build), {}})) {}

const std::string &Template::Name() const {
    static const std::string none;
    return recipe ? recipe->name : none;
}

SceneObject &Template::Copy(SceneObject *parent, Vec3 localPosition, Quat localRotation, engine::Scene *scene) const {
    return Copy(parent, localPosition, localRotation, {}, scene);
}

SceneObject &Template::Copy(SceneObject *parent, Vec3 localPosition, Quat localRotation,
    const std::function<void(SceneObject &)> &adjust, engine::Scene *scene) const {
    if (!recipe) throw std::runtime_error("copied a template that is none");
    engine::Scene &home = parent ? *parent->scene : scene ? *scene : Scenes::ForNew();
    auto *copy = new SceneObject(recipe->name, home);
    copy->Link(parent, home);
    copy->stage = Stage::Building;
    copy->SetLocalPose(localPosition, localRotation);
    try {
        recipe->build(*copy);
        // Set again because the build function may have moved the root; adjust still has the last
        // word.
        copy->SetLocalPose(localPosition, localRotation);
        if (adjust) adjust(*copy);
    } catch (...) {
        copy->Unlink();
        delete copy;
        throw;
    }
    // Inside a tree that is itself being built the copy stays in the Building stage.
    if (Lifecycle::StageAround(*copy) != Stage::Building) Lifecycle::Finish({copy});
    return *copy;
}

SceneObject &Template::Example() const {
    if (!recipe) throw std::runtime_error("looked at a template that is none");
    if (!recipe->example) {
        // Switched off by adjust, which runs before Finish. The recipe holds it, so equal
        // templates share one example.
        recipe->example = Copy(
            nullptr, Zero, NoRotation, [](SceneObject &root) { root.SetActive(false); }, &Scenes::Surviving());
    }
    return *recipe->example;
}

}
