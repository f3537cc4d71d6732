/*
 * Makes one template for each model number, and these build their objects when they are used. All
 * share a store, which makes the meshes of a number once. Build adds the look and the solid boxes,
 * then the recipe decides whether a door, a safe, loot or plain opening parts follow. Each step
 * enters what it has made in the HouseObject at the root, through which renderers, colliders and
 * usable parts can be reached.
 */
#include "content/houses/models.h"

#include "appearance/preview_generator.h"
#include "content/businesses/props.h"
#include "content/effects/effects.h"
#include "content/houses/recipes.h"
#include "content/sounds/house_sounds.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "heists/heist_props.h"
#include "houses/door.h"
#include "houses/house_loot.h"
#include "houses/house_object.h"
#include "houses/house_safe.h"
#include "player/interactable_object.h"
#include "player/the_player.h"
#include "world/small_components.h"

#include <map>

namespace content::houses {

using namespace game;

namespace {

// Names are found by number less this one: 413 gives the seventh, "Gold coins". The 23 names serve
// 407 to 429, so their order matters, and a loot model beyond that needs a name of its own.
constexpr int FirstLoot = 407;
constexpr const char *lootNames[]{"Watch", "Jewelry box", "Jewelry box", "Rings", "Bracelets", "Necklace", "Gold coins",
    "Earrings", "Gold watch", "Pearl necklace", "Silverware", "Money box", "Money bag", "Jewelry chest", "Bank notes",
    "Jewels", "Silver watch", "Wristwatch", "Gold chain", "Gold watch", "Gold bracelet", "Bundle of cash", "Cash"};

// Floors and ceilings share one recipe, and only these numbers tell them apart. A new ceiling that
// is missing here counts as a wooden floor.
bool IsCeiling(int number) {
    return (number >= 32 && number <= 45) || number == 48 || number == 464 || number == 471 || number == 472 ||
           number == 474;
}

// The type also decides in AddSolids which layer the colliders get.
HouseMaterialType TypeOf(const ModelKind &kind) {
    switch (kind.recipe) {
    case Recipe::Wall:
        return kind.IsTiled() ? HouseMaterialType::WallType2 : HouseMaterialType::WallType1;
    case Recipe::Plate:
        return IsCeiling(kind.number) ? HouseMaterialType::Ceiling : HouseMaterialType::Floor;
    case Recipe::Door:
    case Recipe::JewelCase:
    case Recipe::Money:
    case Recipe::Jewels:
    case Recipe::Safe:
        return HouseMaterialType::Other;
    default:
        return HouseMaterialType::Props;
    }
}

/// What a bullet leaves on it, and how it sounds beneath one's feet.
const char *SurfaceOf(const ModelKind &kind) {
    switch (kind.recipe) {
    case Recipe::Wall:
    case Recipe::Window:
    case Recipe::Bath:
    case Recipe::Toilet:
    case Recipe::Fireplace:
        return tag::Untagged;
    case Recipe::Plate:
        return IsCeiling(kind.number) ? tag::Untagged : tag::Wood;
    case Recipe::Appliance:
    case Recipe::Safe:
        return tag::Metal;
    default:
        return tag::Wood;
    }
}

/// The meshes, made when first needed.
class Store {
public:
    explicit Store(std::shared_ptr<Material> plain) : plain(std::move(plain)) {}

    struct Ready {
        Shape shape;
        std::shared_ptr<Mesh> body, glass; // none when empty
    };
    // The reference stays good while the store lives, since each entry has its own allocation and
    // none is removed.
    const Ready &Get(int number) {
        auto &ready = all[number];
        if (!ready) {
            ready = std::make_unique<Ready>();
            ready->shape = MakeShape(KindOf(number));
            // Moves the mesh out of the shape, so body and glass must be taken from Ready
            // afterwards. Solids and parts stay in the shape.
            const auto keep = [](Mesh &mesh) {
                return mesh.positions.empty() ? nullptr : std::make_shared<Mesh>(std::move(mesh));
            };
            ready->body = keep(ready->shape.body);
            ready->glass = keep(ready->shape.glass);
        }
        return *ready;
    }
    const std::shared_ptr<Material> plain;

private:
    std::map<int, std::unique_ptr<Ready>> all;
};

MeshRenderer &AddLook(
    SceneObject &object, const std::shared_ptr<Mesh> &mesh, const std::shared_ptr<Material> &material) {
    return object.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = mesh;
        renderer.materials = {material};
        renderer.castsShadow = false;
    });
}

void AddSolids(SceneObject &root, HouseObject &object, const ModelKind &kind, const Shape &shape) {
    // Stairs go on even without solids, because they get a ramp instead.
    if (shape.solids.empty() && kind.recipe != Recipe::Stairs) return;
    SceneObject &solid = root.AddChild("Solid");
    // Furniture and walls are kept on separate layers. Glints relies on this: its line of sight is
    // stopped by the second and not by the first.
    solid.SetLayer(object.materialType == HouseMaterialType::Props || object.materialType == HouseMaterialType::Other
                       ? layer::InteriorProps
                       : layer::InteriorCollider);
    solid.SetTag(SurfaceOf(kind));
    for (const auto &[low, high] : shape.solids)
        solid.Add<BoxCollider>().Set((low + high) * 0.5f, high - low);
    if (kind.recipe == Recipe::Stairs && shape.solids.empty()) AddRamp(solid, kind.size);
    object.colliders.emplace_back(solid);
}

// Adds a child that can be seen, hit and used, and enters its renderer and its usable part in the
// object. The box is local to the part, so it moves along when the part opens.
InteractableObject &AddPart(SceneObject &root, HouseObject &object, const UsablePart &part, const Store &store) {
    SceneObject &child = root.AddChild("Part", part.place);
    child.SetTag(tag::Wood);
    object.childsRenderers.emplace_back(AddLook(child, part.mesh, store.plain));
    child.Add<BoxCollider>().Set((part.low + part.high) * 0.5f, part.high - part.low);
    InteractableObject &usable = child.Add<InteractableObject>();
    object.interactableObjects.emplace_back(usable);
    return usable;
}

void AddOpening(SceneObject &root, HouseObject &object, const UsablePart &part, const Store &store) {
    InteractableObject &usable = AddPart(root, object, part, store);
    StateInfo shut, open;
    // Both states move and turn, so the way back undoes the way there. The shut state has no turn
    // of its own.
    shut.transitionType = open.transitionType = transition::Move | transition::Rotate;
    shut.position = part.place;
    open.position = part.openPlace;
    open.rotation = part.openTurn;
    // Each name says what using the part does next: what is shut offers "Open".
    shut.transitionName = "Open";
    open.transitionName = "Close";
    usable.states = {shut, open};
    SpecialObject &shared = usable.Object().Add<SpecialObject>();
    shared.SetEnabled(false); // until the house knows its number
    usable.specialObject = shared;
}

/// Seen from above and a little aside, filling the picture.
GeneratePreview &AddPreview(SceneObject &root, Vec3 middle, float size) {
    return root.Add<GeneratePreview>([&](GeneratePreview &preview) {
        // The camera stands 1.2 sizes from the middle along this direction. Its angles follow from
        // the same vector reversed, about 35 degrees down, so it faces the middle whatever the
        // size.
        const Vec3 from = glm::normalize(Vec3(1, 0.75f, 0.35f));
        preview.cameraPosition = middle + from * (size * 1.2f);
        preview.cameraRotation = {std::asin(from.y) / ToRadians, std::atan2(-from.x, -from.z) / ToRadians, 0};
        preview.useLight = true;
    });
}

/// Robbers see from across the room where something lies, also in a drawer: else a first house gives nothing.
class Glints : public Component {
    void OnFrame() override {
        constexpr float Interval = 0.25f, Far = 9, Outside = 0.35f; // seconds; metres, the last towards the eye
        const Camera *eye = Camera::Main();
        if (!eye || Time::Now() < nextLook) return;
        nextLook = Time::Now() + Interval;
        // Measured from the parent, since this object itself is shifted towards the eye below.
        const Vec3 loot = Object().Parent()->Position(), way = eye->Position() - loot;
        const float metres = Length(way);
        Particles &sparkles = Object().Need<Particles>();
        // Only the layer of walls and floors blocks the view, so a shut drawer doesn't hide the
        // sparkle.
        sparkles.emitting =
            metres < Far && !player::IsCop() && !Physics::Line(eye->Position(), loot, Bits(layer::InteriorCollider));
        // Brings the sparkle out of the furniture, 0.35 m towards the eye: a tenth of the way from
        // 3.5 m. Close up it stops halfway, so at 0.5 m it is 0.25 m out and not behind the eye.
        if (sparkles.emitting) Object().SetPosition(loot + way * std::min(Outside / metres, 0.5f));
    }
    float nextLook = 0;
};

void AddLoot(
    SceneObject &root, HouseObject &object, const ModelKind &kind, const Store::Ready &ready, const Store &store) {
    object.skipCombine = true;
    // Takes the first part as the loot itself, so a loot model must have at least one.
    InteractableObject &usable = AddPart(root, object, ready.shape.parts.front(), store);
    constexpr float Least = 0.3f; // houses make it half as large, and a finger is not a needle
    BoxCollider &grip = *usable.Get<BoxCollider>();
    // Small sides grow to at least 0.3 by 0.15 by 0.3 m; larger ones stay as they are.
    grip.SetSize(glm::max(grip.Size(), Vec3(Least, Least / 2, Least)));
    usable.availableForCops = false;
    effects::AddRising(usable.Object(), effects::Puff::Glint).Object().Add<Glints>();
    StateInfo lies, taken;
    lies.transitionName = taken.transitionName = "Steal";
    taken.transitionType = transition::Message;
    // The message goes to the root because the HouseLoot is added there, not on the part.
    taken.messageReceiver = root;
    taken.transitionSpeed = 0;
    usable.states = {lies, taken};
    HouseLoot &loot = root.Add<HouseLoot>();
    loot.lootName = lootNames[kind.number - FirstLoot];
    loot.houseObject = object;
    loot.cashInteractable = usable;
    // The larger of width and depth sets the distance, so long pieces fit into the picture.
    loot.preview = AddPreview(root, (kind.low + kind.High()) * 0.5f, std::max(kind.size.x, kind.size.z));
    object.houseLoot = loot;
}

std::shared_ptr<Mesh> SafeDoor(float width, float height) { // its hinge is at -x
    auto mesh = std::make_shared<Mesh>();
    Joiner joiner(*mesh);
    // The door begins at x = 0, where its hinge is, so turning the object swings it without moving
    // it.
    joiner.Board({0, 0, -0.03f}, {width, height, 0.02f}, Dye::DarkMetal);
    joiner.Board({0.03f, 0.03f, 0.02f}, {width - 0.03f, height - 0.03f, 0.028f}, Dye::Grey, side::All & ~side::Back);
    joiner.Rod(
        {width * 0.5f, height * 0.62f, 0.028f}, {width * 0.5f, height * 0.62f, 0.055f}, width * 0.13f, Dye::Steel, 14);
    joiner.Rod(
        {width * 0.5f, height * 0.62f, 0.05f}, {width * 0.5f, height * 0.62f, 0.065f}, width * 0.08f, Dye::Black, 12);
    // Each bar runs through the middle, so three of them at 0, 60 and 120 degrees look like six
    // spokes.
    for (int spoke = 0; spoke < 3; ++spoke)
        joiner.Leaning({width * 0.5f, height * 0.32f, 0.05f}, {width * 0.42f, 0.016f, 0.016f},
            FromAngles(0, 0, 60.0f * static_cast<float>(spoke)), Dye::Brass);
    return mesh;
}

void AddSafe(SceneObject &root, HouseObject &object, const ModelKind &kind, const Store &store) {
    object.skipCombine = true;
    const Vec3 low = kind.low, high = low + Vec3(0, kind.size.y, 0);
    // Model 435 has its door at its own front, the others at a fixed depth. The wall is taken off
    // on both sides: 0.6 m of width leaves a door of 0.52.
    const float half = kind.size.x / 2, front = kind.number == 435 ? kind.size.z / 2 : 0.18f, wall = 0.04f;
    const float width = kind.size.x - 2 * wall, height = kind.size.y - 2 * wall;
    HouseSafe &safe = root.Add<HouseSafe>();
    safe.safeName = kind.number == 435 ? "Large safe" : "Safe";
    safe.houseObject = object;
    object.houseSafe = safe;

    SceneObject &door = root.AddChild("Door", {-half + wall, low.y + wall, front - 0.02f});
    object.childsRenderers.emplace_back(AddLook(door, SafeDoor(width, height), store.plain));
    door.SetTag(tag::Metal);
    door.Add<BoxCollider>().Set({width / 2, height / 2, 0}, {width, height, 0.05f});
    // Kinematic, so that neither gravity nor a knock moves the door; it goes only where it is put.
    safe.safeDoor = door.Add<Body>([](Body &body) { body.SetKinematic(true); });

    // Bundles lie three in a row, and each further three go 0.06 m higher: number 4 is the middle
    // one of the second layer. The pile starts hidden.
    const auto cash = [&](const char *name, int bundles) -> SceneObject & {
        SceneObject &pile = root.AddChild(name, {0, low.y + wall, -0.02f});
        auto mesh = std::make_shared<Mesh>();
        Joiner joiner(*mesh);
        for (int i = 0; i < bundles; ++i) {
            const float w = width / 3.4f, x = -width / 2 + 0.03f + (w + 0.01f) * static_cast<float>(i % 3),
                        y = 0.06f * static_cast<float>(i / 3);
            joiner.Board({x, y, -0.09f}, {x + w, y + 0.055f, 0.09f}, Dye::Cash, side::All & ~side::Bottom);
            // The paper band stands out by a millimetre, or it would flicker against the bundle's
            // faces.
            joiner.Board({x - 0.001f, y, -0.025f}, {x + w + 0.001f, y + 0.056f, 0.025f}, Dye::Paper,
                side::Top | side::Left | side::Right);
        }
        SceneObject &look = pile.AddChild("Bundles");
        object.childsRenderers.emplace_back(AddLook(look, mesh, store.plain));
        pile.SetActive(false);
        return pile;
    };
    safe.cash = cash("Cash", kind.number == 435 ? 9 : 21);
    safe.singleCash = cash("Single", 1);

    // The drill bites into the door; once that stands open, it lies on top
    SceneObject &drill =
        root.AddChild("Drill", {half * 0.15f, (low.y + high.y) / 2, front + 0.01f}, FromAngles(-90, 0, 0));
    BuildDrill(drill);
    drill.SetActive(false);
    safe.theDrill = drill.Need<TheDrill>();
    SceneObject &rest =
        root.AddChild("Drill's rest", {half * 0.4f, low.y + 0.07f, front + 0.45f}, FromAngles(-90, 40, 0));
    safe.drillCrackedLocation = rest.AddChild("Place");

    auto &before = root.Add<BoxCollider>(); // who stands here robs it
    // Reaches from the safe's front 1.3 m into the room.
    before.Set({0, 0, front + 0.65f}, {1.3f, 1.9f, 1.3f});
    before.SetTrigger(true);
    safe.preview = root.Add<GeneratePreview>([&](GeneratePreview &preview) {
        // Scaled by the safe's height, so a large and a small one fill the picture alike at the
        // same angle.
        preview.cameraPosition = Vec3(0.24f, 0.21f, 1.1f) * kind.size.y;
        preview.cameraRotation = {11, 193, 0};
        preview.useLight = true;
    });
}

void AddDoor(SceneObject &root, HouseObject &object, const Shape &shape, const Store &store) {
    Door &door = root.Add<Door>();
    root.Add<LeavesSwingPast>();
    object.door = door;
    // Adds up the leaves: two of 0.8 m make 1.6, and the area around them becomes 2.2 wide. Its
    // middle at half the width expects the leaves to start at x = 0.
    float width = 0;
    for (const UsablePart &part : shape.parts) {
        SceneObject &leaf = root.AddChild("Leaf", part.place);
        leaf.SetTag(tag::Wood);
        object.childsRenderers.emplace_back(AddLook(leaf, part.mesh, store.plain));
        DoorInfo info;
        info.doorTransform = leaf;
        // Kept apart from the object, which moves, so that the leaf's shut place is not lost.
        info.closedPos = part.place;
        info.collider = leaf.Add<BoxCollider>();
        info.collider->Set((part.low + part.high) * 0.5f, part.high - part.low);
        door.doors.push_back(info);
        width += part.high.x - part.low.x;
    }
    SceneObject &area = root.AddChild("Door area");
    area.SetTag(tag::Door);
    area.SetLayer(layer::Trigger);
    auto &box = area.Add<BoxCollider>();
    // Goes 1.3 m to either side of the door, so it works from both rooms.
    box.Set({width / 2, 1.1f, 0}, {width + 0.6f, 2.2f, 2.6f});
    box.SetTrigger(true);
    door.shutClip = HouseSounds::DoorShuts();
    door.audioSource = root.Add<SoundSource>([](SoundSource &source) {
        source.clip = HouseSounds::DoorOpens();
        source.nearest = 2;
        source.farthest = 25;
    });
    // One for the whole door, however many leaves it has, while opening parts have one each. It
    // starts disabled like theirs.
    SpecialObject &shared = root.Add<SpecialObject>();
    shared.SetEnabled(false);
    object.specialObject = shared;
}

void Build(SceneObject &root, int number, Store &store) {
    root.SetActive(false); // the house shows it when its turn has come
    const ModelKind &kind = KindOf(number);
    const Store::Ready &ready = store.Get(number);
    HouseObject &object = root.Add<HouseObject>();
    object.modelId = number;
    // Has to be set before AddSolids, which reads it to choose the layer.
    object.materialType = TypeOf(kind);
    if (ready.body) object.renderer = AddLook(root, ready.body, store.plain);
    if (ready.glass) object.glassRenderer = AddLook(root.AddChild("Glass"), ready.glass, store.plain);
    AddSolids(root, object, kind, ready.shape);
    switch (kind.recipe) {
    case Recipe::Door:
        return AddDoor(root, object, ready.shape, store);
    case Recipe::Safe:
        return AddSafe(root, object, kind, store);
    case Recipe::JewelCase:
    case Recipe::Money:
    case Recipe::Jewels:
        return AddLoot(root, object, kind, ready, store);
    default:
        // Any other part, such as one of a cupboard, becomes something to open and close; without
        // parts nothing is added.
        for (const UsablePart &part : ready.shape.parts)
            AddOpening(root, object, part, store);
    }
}

}

void AddRamp(SceneObject &solid, Vec3 size) {
    constexpr float Thick = 0.3f;
    const float length = std::hypot(size.x, size.y), pitch = std::atan2(size.y, size.x);
    solid.SetLocalAngles({0, 0, pitch / ToRadians});
    solid.Add<BoxCollider>().Set({0.08f, -Thick / 2 - 0.04f, 0}, {length + 0.1f, Thick, size.z});
}

std::vector<Template> MakeModels(const std::shared_ptr<Material> &plain) {
    // Every template holds the store, which therefore lives as long as the last of them.
    const auto store = std::make_shared<Store>(plain);
    std::vector<Template> models;
    // The place in the list is the model's number, so none may be skipped.
    for (int number = 0; number < ModelCount; ++number)
        models.emplace_back("House model " + std::to_string(number),
            [store, number](SceneObject &root) { Build(root, number, *store); });
    return models;
}

}
