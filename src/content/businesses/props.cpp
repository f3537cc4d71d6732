/*
 * Builds the things that a robbery opens, empties or breaks: tills, safes, glass cases and
 * consoles, with vaults and evidence added through functions of the same form. AddProps picks the
 * sets for a business and gives them the first number after the doors. Each set counts on from
 * there, and AddElement makes a shared object of the business and that number. The numbers are
 * therefore fixed by the order within a set, and a new piece in the middle would shift those
 * behind it. Meshes and materials are made at first use and then shared by all.
 */
#include "content/businesses/props.h"

#include "content/businesses/inside.h"
#include "content/businesses/prop_parts.h"
#include "content/businesses/showcases.h"
#include "content/city/city.h"
#include "content/effects/effects.h"
#include "content/effects/robbery_signs.h"
#include "content/sounds/robbery_sounds.h"
#include "core/businesses.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "heists/heist_props.h"
#include "multiplayer/shared_objects.h"
#include "world/small_components.h"

#include <algorithm>
#include <array>

namespace content {

using namespace game;
using city::Cell;
using city::FloorHeight;
using city::FromAbove;
using city::OnGround;
using city::OpenBuilding;
using city::Spot;

// Position and rotation are the world's, even below a parent: a till's drawer and the money in it
// get the same ones. The element must be unique within the business, since the object's id is made
// from the two.
SceneObject &AddElement(
    SceneObject &parent, const OpenBuilding &open, int element, const char *name, Vec3 position, Quat rotation) {
    SceneObject &object = parent.AddChild(name);
    object.SetPose(position, rotation);
    object.SetLayer(layer::InteriorProps);
    object.Add<SpecialObject>([&](SpecialObject &shared) {
        shared.objectId = ObjectOf(open.business, element);
        shared.heistId = open.business;
        shared.elementId = element;
        shared.haveMultiplayerHeist = true;
    });
    return object;
}

// Returns the renderer so that a caller can still change it, as the glass cases do with their
// shadows.
MeshRenderer &AddLook(SceneObject &object, std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material) {
    return object.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = std::move(mesh);
        renderer.materials = {std::move(material)};
    });
}

SoundSource &AddSound(SceneObject &object, ClipPtr clip, bool loop, float farthest) {
    return object.Add<SoundSource>([&](SoundSource &source) {
        source.clip = std::move(clip);
        source.loop = loop;
        source.nearest = 3;
        source.farthest = farthest;
    });
}

// Made at the first call and never freed, so nothing can outlive it at the end of the program. All
// that is made of metal shares this one material: changing it for one object changes it for all.
std::shared_ptr<Material> Metal() {
    static const auto &made = *new auto([] {
        auto material = std::make_shared<Material>();
        material->shine = 0.55f;
        return material;
    }());
    return made;
}

std::shared_ptr<Material> Plain() {
    static const auto &made = *new auto(std::make_shared<Material>());
    return made;
}

static std::shared_ptr<Material> Jewels() {
    static const auto &made = *new auto([] {
        // Brighter than white, so that stones stand out from what lies around them.
        auto material = std::make_shared<Material>(Material::Kind::Lit, Color{1.25f, 1.25f, 1.25f, 1});
        material->shine = 0.9f;
        return material;
    }());
    return made;
}

static std::shared_ptr<Material> Glass() {
    static const auto &made = *new auto([] {
        auto material = std::make_shared<Material>(Material::Kind::Transparent, Color{0.85f, 0.96f, 1, 0.10f});
        material->shine = 0.75f;
        // Panes are also seen from behind, through the case.
        material->twoSided = true;
        return material;
    }());
    return made;
}

// Drill

void BuildDrill(SceneObject &root) {
    // The drill is modelled upright, its tip just below the origin and everything else further
    // down the y axis. Whoever places it turns that axis into the safe, as AddSafe does.
    constexpr Color yellow{0.98f, 0.72f, 0.10f}, dark{0.16f, 0.17f, 0.20f}, steel{0.66f, 0.69f, 0.73f};
    static const auto &body = *new auto([&] {
        auto mesh = std::make_shared<Mesh>();
        // Each pair is a radius and a height along the axis, here from the neck down to the closed
        // end.
        mesh->AddTurned({{0.030f, -0.16f}, {0.055f, -0.18f}, {0.062f, -0.24f}, {0.080f, -0.26f}, {0.085f, -0.44f},
                            {0.070f, -0.47f}, {0, -0.47f}},
            12, yellow);
        mesh->AddTurned({{0.088f, -0.30f}, {0.090f, -0.33f}, {0.088f, -0.36f}}, 12, dark);
        mesh->AddBox({0, -0.13f, 0}, {0.30f, 0.04f, 0.10f}, dark); // holds on to the safe by two magnets
        for (float side : {-1.0f, 1.0f}) {
            mesh->AddCylinder({side * 0.13f, -0.12f, 0}, {side * 0.13f, -0.015f, 0}, 0.022f, 0.028f, 8, steel);
            mesh->AddCylinder({side * 0.07f, -0.38f, 0}, {side * 0.19f, -0.40f, 0}, 0.018f, 0.018f, 8, dark);
        }
        mesh->AddCylinder({0, -0.46f, 0}, {0, -0.55f, 0.02f}, 0.012f, 0.012f, 6, dark);
        return mesh;
    }());
    // Apart from the body, because it spins while the body only shakes.
    static const auto &bit = *new auto([&] {
        auto mesh = std::make_shared<Mesh>();
        mesh->AddTurned({{0.026f, -0.17f}, {0.030f, -0.13f}, {0.014f, -0.10f}}, 8, steel);
        for (int i = 0; i < 5; i++) { // the thread
            // Five short double cones of 18 mm each, from -0.10 to -0.01. Each is turned 29
            // degrees further than the last and tilted a little, which looks like a winding
            // thread.
            const float at = -0.10f + 0.018f * static_cast<float>(i);
            mesh->AddTurned({{0.007f, at}, {0.013f, at + 0.009f}, {0.007f, at + 0.018f}}, 5, steel, 0,
                glm::mat4_cast(FromAngles(0, static_cast<float>(i) * 29, 6)));
        }
        return mesh;
    }());
    static const auto &plan = *new std::shared_ptr<const AnimatorPlan>([] {
        auto clip = std::make_shared<Clip>("Drilling", 0.12f);
        // Quarter turns, since a turn between two keys is only clear below 180 degrees. The last
        // key, 360, is the same pose as the first, so the clip repeats without a jerk: one turn in
        // 0.12 s, about 500 a minute.
        for (int i = 0; i <= 4; i++)
            clip->Turn("Bit", static_cast<float>(i) * 0.03f, {0, static_cast<float>(i) * 90, 0});
        // Jumps 1.5 mm from side to side and once 2 mm up. Keys 0 and 4 are equal, so this repeats
        // smoothly too.
        for (int i = 0; i <= 4; i++)
            clip->Shift(
                "Body", static_cast<float>(i) * 0.03f, {i % 2 ? 0.0015f : -0.0015f, i % 4 == 1 ? 0.002f : 0, 0});
        auto made = std::make_shared<AnimatorPlan>();
        made->layers.emplace_back();
        made->AddState(0, "Drilling", clip);
        return made;
    }());
    // The clip moves these two children by their names, so the names must match those in it.
    AddLook(root.AddChild("Body"), body, Metal());
    AddLook(root.AddChild("Bit"), bit, Metal());
    SceneObject &sparks = root.AddChild("Sparks", {0, -0.02f, 0}, FromAngles(75, 0, 0));
    auto &drill = root.Add<TheDrill>();
    AddDial(drill);
    drill.audioSource = AddSound(root, RobberySounds::Drills(), true, 40);
    drill.startClip = RobberySounds::DrillStarts();
    drill.sparksParticles = effects::Add(sparks, effects::Puff::Sparks, 0.5f);
    // All is set up at rest: neither the sparks nor the animator run yet. Once played, the sparks
    // flow evenly at 45 a second, without a burst at the start.
    drill.sparksParticles->playing = false;
    drill.sparksParticles->loop = true;
    drill.sparksParticles->rate = 45;
    drill.sparksParticles->firstBurst = 0;
    drill.animation = root.Add<Animator>([](Animator &animator) {
        animator.SetPlan(plan);
        animator.SetEnabled(false);
    });
    // Kinematic, so that it hangs on the safe instead of falling, and without collisions, so that
    // nobody bumps into it.
    drill.rigidBody = root.Add<Body>([](Body &heavy) {
        heavy.SetKinematic(true);
        heavy.SetDetectCollisions(false);
    });
}

// Safes

/// Origin at the hinge; the door reaches to the left and looks to the street.
static std::shared_ptr<Mesh> SafeDoorMesh() {
    // The street side is towards negative z, so whatever sticks out of the door has a z below
    // zero.
    static const auto &made = *new auto([] {
        constexpr Color grey{0.46f, 0.50f, 0.55f}, edge{0.30f, 0.33f, 0.37f}, brass{0.92f, 0.74f, 0.38f};
        auto mesh = std::make_shared<Mesh>();
        constexpr float width = SafeDoorWidth, height = SafeDoorHeight;
        mesh->AddBox({-width / 2, height / 2, 0.04f}, {width, height, 0.08f}, edge);
        mesh->AddBox({-width / 2, height / 2, -0.01f}, {width - 0.10f, height - 0.10f, 0.05f}, grey);
        // Turns the profile's axis towards the street, so that its heights become how far it
        // sticks out. The dial, 0.06 high, reaches from z = -0.035 to -0.095.
        const auto turned = [&](Vec2 at, const std::vector<Vec2> &profile, int sides, Color color) {
            mesh->AddTurned(profile, sides, color, 0,
                glm::translate(Mat4(1), Vec3(at.x, at.y, -0.035f)) * glm::mat4_cast(FromAngles(-90, 0, 0)));
        };
        turned({-width / 2, height * 0.60f}, {{0.10f, 0}, {0.10f, 0.02f}, {0.07f, 0.03f}, {0.06f, 0.06f}, {0, 0.06f}},
            16,
            brass);                   // the dial
        for (int i = 0; i < 3; i++) { // the handle's spokes
            // A third of a circle apart. The extra half radian keeps the first spoke from standing
            // upright.
            const float angle = static_cast<float>(i) * 2 * Pi / 3 + 0.5f;
            // Within the hub, which reaches from -0.035 to -0.11, so the inner ends of the spokes
            // are hidden.
            const Vec3 middle{-width / 2, height * 0.30f, -0.085f},
                end = middle + Vec3(std::sin(angle), std::cos(angle), 0) * 0.14f;
            mesh->AddCylinder(middle, end, 0.014f, 0.012f, 6, brass);
            mesh->AddSphere(end, Vec3(0.022f), 4, 6, brass);
        }
        turned({-width / 2, height * 0.30f}, {{0.035f, 0}, {0.030f, 0.07f}, {0, 0.075f}}, 10, brass);
        // At x = 0, on the line around which the door turns.
        for (float at : {0.16f, 0.84f}) // hinges
            mesh->AddCylinder(
                {0, height * at - 0.07f, -0.01f}, {0, height * at + 0.07f, -0.01f}, 0.03f, 0.03f, 8, edge);
        return mesh;
    }());
    return made;
}

static std::shared_ptr<Mesh> SafeMoney() {
    static const auto &made = *new auto([] {
        auto mesh = std::make_shared<Mesh>();
        // A fixed seed gives the same stacks each time.
        city::Dice dice(71);
        for (int shelf = 0; shelf < 2; shelf++)
            for (int column = 0; column < 5; column++)
                AddBundles(*mesh,
                    {-0.80f + 0.17f * static_cast<float>(column), 0.14f + 0.48f * static_cast<float>(shelf), 0.32f},
                    dice.Between(2, 6), dice);
        // Two piles of three: i % 2 picks the pile and i / 2 the layer. Bar 5 lies at {-0.25,
        // 0.23, 0.23}, on top of the second pile.
        for (int i = 0; i < 6; i++)
            AddGoldBar(*mesh, {-0.30f + 0.05f * static_cast<float>(i % 2), 0.14f + 0.045f * static_cast<float>(i / 2),
                                  0.14f + 0.09f * static_cast<float>(i % 2)});
        return mesh;
    }());
    return made;
}

// Width and depth reach to both sides of the middle, so the patch is twice as large as they say.
static std::shared_ptr<Mesh> LooseNotes(float width, float deep, int count, std::uint64_t seed) {
    auto mesh = std::make_shared<Mesh>();
    city::Dice dice(seed);
    // Seven heights, a millimetre apart, keep overlapping notes from flickering through each
    // other.
    for (int i = 0; i < count; i++)
        AddNote(*mesh, {dice.Real(-width, width), 0.006f + 0.001f * static_cast<float>(i % 7), dice.Real(-deep, deep)},
            dice);
    return mesh;
}

static void AddSafe(SceneObject &parent, const OpenBuilding &open, int first) {
    // Takes four numbers: door, drill, money and notes. The business must have a place named
    // plantDrillObjective, as front() needs at least one.
    const Spot before = open.SpotsNamed("plantDrillObjective").front();
    const Quat inwards = FromAngles(0, before.yaw, 0);
    // The door's middle lies ahead of who drills; the body of the safe reaches back to the wall.
    const Vec3 foot = OnGround(FromAbove(before.position), FloorHeight) + inwards * Vec3(0, 0, Cell - SafeHalfDepth);
    // Half a door's width to the right of the middle: the mesh reaches to the left from its hinge,
    // so the door ends up centred.
    const Vec3 hinge = foot + inwards * Vec3(SafeDoorWidth / 2, 0.09f, 0);

    SceneObject &door = AddElement(parent, open, first, "Safe door", hinge, inwards);
    door.SetTag(tag::Metal);
    AddLook(door, SafeDoorMesh(), Metal());
    // The object's origin is the hinge, so the box has to be shifted to the middle of the door.
    door.Add<BoxCollider>().Set(
        {-SafeDoorWidth / 2, SafeDoorHeight / 2, 0.02f}, {SafeDoorWidth, SafeDoorHeight, 0.12f});
    // Has a body because it moves, but a push does not move it.
    door.Add<Body>([](Body &body) { body.SetKinematic(true); });
    AddSound(door, RobberySounds::VaultSwings(), false, 30);

    // Close to the dial, whose middle is at 0.09 + 0.60 * 1.02 = 0.70 m. The turn by 90 degrees
    // points the drill's y axis into the safe.
    SceneObject &drill = AddElement(parent, open, first + 1, "Drill", foot + inwards * Vec3(-0.02f, 0.72f, -0.075f),
        inwards * FromAngles(90, 0, 0));
    BuildDrill(drill);

    // At the hinge and not at the foot, because its mesh is measured from there. It is no child of
    // the door, so it stays when that swings open.
    AddLook(AddElement(parent, open, first + 2, "Money", hinge, inwards), SafeMoney(), Plain());
    static const auto &notes = *new auto(LooseNotes(0.7f, 0.35f, 14, 5));
    AddLook(AddElement(parent, open, first + 3, "Notes", foot + inwards * Vec3(0, 0, -0.5f), inwards), notes, Plain());
}

// Tills

static void AddTills(SceneObject &parent, const OpenBuilding &open, int first) {
    static const auto &drawer = *new auto([] {
        constexpr Color dark{0.17f, 0.18f, 0.21f}, inner{0.42f, 0.44f, 0.48f};
        auto mesh = std::make_shared<Mesh>();
        mesh->AddBox({0, 0.01f, -0.01f}, {0.38f, 0.02f, 0.32f}, inner);
        mesh->AddBox({0, 0.05f, -0.18f}, {0.38f, 0.11f, 0.03f}, dark);
        mesh->AddBox({0, 0.05f, 0.15f}, {0.38f, 0.08f, 0.02f}, dark);
        // Five walls, 92 mm apart, make four compartments.
        for (int i = 0; i < 5; i++)
            mesh->AddBox({-0.184f + 0.092f * static_cast<float>(i), 0.04f, -0.01f}, {0.012f, 0.06f, 0.32f}, dark);
        return mesh;
    }());
    static const auto &cash = *new auto([] {
        auto mesh = std::make_shared<Mesh>();
        city::Dice dice(9);
        for (int i = 0; i < 4; i++) {
            // The middles of the compartments: the first is at -0.184 + 0.046 = -0.138.
            const Vec3 at{-0.138f + 0.092f * static_cast<float>(i), 0.045f, -0.08f};
            mesh->AddBox(at, {0.075f, 0.05f, 0.15f}, i % 2 ? Color{0.44f, 0.66f, 0.40f} : Color{0.55f, 0.72f, 0.46f});
            mesh->AddBox(at + Vec3(0, 0.027f, 0), {0.03f, 0.004f, 0.15f}, {0.80f, 0.86f, 0.72f});
        }
        return mesh;
    }());
    // Both places must exist in the business, since front() is taken of each.
    const auto before = open.SpotsNamed("cashRegister1"), second = open.SpotsNamed("cashRegister2");
    // The numbers run drawers 0 and 1, their money 2 and 3, and last the coins, 4, each added to
    // the first.
    for (int i = 0; i < 2; i++) {
        const Spot &clerk = i == 0 ? before.front() : second.front();
        const Quat away = FromAngles(0, clerk.yaw, 0);
        // Almost one cell ahead of the clerk, at the height of the counter.
        const Vec3 till = OnGround(FromAbove(clerk.position), FloorHeight) + away * Vec3(0, TillHeight, Cell - 0.05f);
        // Has the drawer's own pose, so the drawer starts at local zero and a shift along negative
        // z brings it to the clerk whichever way the building faces.
        SceneObject &box = parent.AddChild("Till"); // the drawer slides out towards the clerk
        box.SetPose(till, away);
        SceneObject &slides = AddElement(box, open, first + i, "Drawer", till, away);
        AddLook(slides, drawer, Plain());
        AddSound(slides, RobberySounds::Till(), false, 25);
        // A child of the drawer, so it slides along, yet an element of its own that can vanish
        // while the drawer stays.
        AddLook(AddElement(slides, open, first + 2 + i, "Money", till, away), cash, Plain());
    }
    static const auto &coins = *new auto([] {
        auto mesh = std::make_shared<Mesh>();
        city::Dice dice(12);
        // Spread over 0.8 by 2.8 m, the long side along z.
        for (int i = 0; i < 26; i++) {
            const Vec3 at{dice.Real(-0.4f, 0.4f), 0.004f, dice.Real(-1.4f, 1.4f)};
            mesh->AddCylinder(at, at + Up * 0.004f, 0.018f, 0.018f, 6,
                dice.Chance(50) ? Color{0.92f, 0.76f, 0.40f} : Color{0.80f, 0.82f, 0.86f});
        }
        for (int i = 0; i < 5; i++)
            AddNote(*mesh, {dice.Real(-0.4f, 0.4f), 0.006f, dice.Real(-1.2f, 1.2f)}, dice);
        return mesh;
    }());
    // Midway between the two clerks, and down from the middle of a body to the floor. The quarter
    // turn lays the long side of the patch across the way the first clerk looks.
    const Vec3 middle = (before.front().position + second.front().position) * 0.5f - Up;
    AddLook(AddElement(parent, open, first + 4, "Coins", middle, FromAngles(0, before.front().yaw + 90, 0)), coins,
        Metal());
}

// Glass cases

/// Light that flashes on the stones, wherever one still lies.
class Glitter : public Component {
public:
    Ref<Particles> glints;

private:
    void OnFrame() override {
        constexpr float Near = 14; // metres from the eye
        const MeshRenderer &jewels = *Get<MeshRenderer>();
        const Camera *eye = Camera::Main();
        // The time runs down first, also while nobody looks. Once it is over, each frame tries
        // again until the jewels are in view.
        if ((due -= Time::Delta()) > 0 || !jewels.IsSeen() || !eye) return;
        due = Random::Shared().Real(0.01f, 0.05f);
        // Picked from the corners of the triangles and not from all positions: a stone whose
        // triangles are gone gets no more light. With an empty list nothing is left to flash.
        const auto &corners = jewels.mesh->parts[0];
        if (corners.empty()) return;
        // Used as a place in the world without conversion, which holds because the jewels' object
        // stands at the origin.
        const Vec3 place = jewels.mesh->positions[Random::Shared().Pick(corners)];
        if (SquaredDistance(place, eye->Position()) > Near * Near) return;
        // Two centimetres towards the eye, so that the stone does not cover its own glint.
        glints->Object().SetPosition(place + Normalized(eye->Position() - place) * 0.02f);
        glints->Emit(1);
    }
    float due = 0;
};

static void AddGlitter(SceneObject &jewels) {
    static const auto &star = *new auto([] {
        constexpr int size = 32;
        auto picture = std::make_shared<Texture>(size, size, std::vector<std::uint8_t>{}, true, false);
        for (int y = 0; y < size; y++)
            for (int x = 0; x < size; x++) {
                // Distance from the centre on each axis, from 0 to 1 at the edge, the same in all
                // four quarters.
                const Vec2 at = glm::abs((Vec2(x, y) + 0.5f) / (size / 2.0f) - 1.0f);
                // A ray fades evenly along its axis and nine times as fast across it; the round
                // core ends at 1 / 2.6 = 0.38. At {0.5, 0} only one ray counts, with 0.5. The sum
                // is cut off at 1, as rays and core overlap in the middle.
                const float rays = std::max(0.0f, 1 - at.x - at.y * 9) + std::max(0.0f, 1 - at.y - at.x * 9),
                            core = std::max(0.0f, 1 - glm::length(at) * 2.6f), light = std::min(rays + core, 1.0f);
                picture->SetPixel(x, y, {light, light, light, light});
            }
        return std::make_shared<Material>(Material::Kind::Glow, Color{}, picture);
    }());
    Particles &glints = jewels.AddChild("Glints").Add<Particles>([](Particles &one) {
        one.material = star;
        // Gives off nothing by itself; Glitter asks for each glint.
        one.emitting = false;
        one.lifeLow = 0.12f;
        one.lifeHigh = 0.35f;
        one.speedLow = one.speedHigh = 0;
        one.sizeLow = 0.025f;
        one.sizeHigh = 0.085f;
        one.colorLow = {0.85f, 0.94f, 1};
        one.colorHigh = {1, 0.95f, 0.82f};
        one.endColor = {0.2f, 0.2f, 0.2f, 0};
        one.endSize = 0.3f;
        // Enough for the densest case: one every 0.01 s, living up to 0.35 s, makes about 35 at
        // once.
        one.most = 40;
    });
    jewels.Add<Glitter>([&](Glitter &glitter) { glitter.glints = glints; });
}

static void AddCases(SceneObject &parent, const OpenBuilding &open, int first) {
    // Takes three numbers: the glass, the jewels and the breaking. The meshes have the world's
    // coordinates, so the first two stand at the origin, unturned.
    const Showcases &cases = ShowcasesOf(open.business);
    SceneObject &panes = AddElement(parent, open, first, "Glass", Zero, NoRotation);
    // Otherwise the nearly clear panes would darken the goods below them.
    AddLook(panes, cases.panes, Glass()).castsShadow = false;
    // One mesh draws all the glass, but each case gets a box of its own to be hit. The children
    // come in the order of the cases.
    for (const GlassData &one : cases.cases) {
        const Mesh &mesh = *cases.panes;
        // Starts inside out, so that the first corner sets both ends.
        Box bounds{Vec3(1e9f), Vec3(-1e9f)};
        // Despite their names both values count corners, three to a triangle, since they go
        // straight into the list of indices.
        for (int i = one.triIndex; i < one.triIndex + one.triCount; i++) {
            const Vec3 corner = mesh.positions[mesh.parts[0][static_cast<std::size_t>(i)]];
            bounds.low = glm::min(bounds.low, corner);
            bounds.high = glm::max(bounds.high, corner);
        }
        SceneObject &pane = panes.AddChild("Pane");
        pane.SetTag(tag::Glass);
        pane.SetPosition((bounds.low + bounds.high) * 0.5f);
        pane.Add<BoxCollider>().SetSize(bounds.high - bounds.low);
    }
    SceneObject &jewels = AddElement(parent, open, first + 1, "Jewels", Zero, NoRotation);
    AddLook(jewels, cases.goods, Jewels()).castsShadow = false;
    AddGlitter(jewels);
    // One effect serves all the cases, with a single sound and a single burst of 60 pieces. It
    // starts out in the middle of the business.
    SceneObject &shards =
        AddElement(parent, open, first + 2, "Breaking glass", OnGround(open.area.centre, FloorHeight + 1), NoRotation);
    auto &breaks = shards.Add<TheGlassBreak>();
    breaks.audioSource = AddSound(shards, RobberySounds::GlassCaseBreaks(), false, 45);
    breaks.piecesParticles = effects::AddRising(shards, effects::Puff::GlassBits, 1.4f);
    breaks.piecesParticles->playing = false;
    breaks.piecesParticles->startRadius = 0.35f;
    breaks.piecesParticles->firstBurst = 60;
}

// Servers

namespace {

/// Heard while its screen is at work.
class ConsoleSound : public Component {
    // The object has only one of the two consoles, so one reference stays empty. OnFrame tells by
    // that which kind it is.
    void OnStart() override {
        hacking = Get<ConsoleHacking>();
        copying = Get<ConsoleCopying>();
        source = Get<SoundSource>();
    }
    void OnFrame() override {
        // The hacking console says so itself; the copying one is at work as long as it is enabled.
        const bool works = hacking ? hacking->hacking : copying->IsEnabled();
        // Goes on only when the state changes, or the sound would start anew in each frame. The
        // player's setting is therefore read just once, when the work begins.
        if (works == std::exchange(worked, works)) return;
        if (works && Setting(BoolSetting::Sound))
            source->Play();
        else
            source->Stop();
    }

    Ref<ConsoleHacking> hacking;
    Ref<ConsoleCopying> copying;
    Ref<SoundSource> source;
    bool worked = false;
};

}

static void AddConsoles(SceneObject &parent, const OpenBuilding &open, int first) {
    // Takes two numbers, for the console and the big screen, and needs a place named
    // startHackingObjective.
    const Spot before = open.SpotsNamed("startHackingObjective").front();
    const Quat away = FromAngles(0, before.yaw, 0);
    const Vec3 foot = OnGround(FromAbove(before.position), FloorHeight);
    static const auto &screen = *new auto([] { // a screen of one metre, its middle at the origin
        auto mesh = std::make_shared<Mesh>();
        mesh->AddQuad(
            {-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}, {}, 0, {0, 0}, {0.5f, 0.5f});
        return mesh;
    }());
    SceneObject &hacking = AddElement(parent, open, first, "Console", foot + away * Vec3(0, 1.42f, Cell - 0.42f), away);
    // The mesh measures one metre, so the scale is the size in metres: both screens can share it.
    hacking.SetLocalScale({0.62f, 0.42f, 1});
    AddLook(hacking, screen, CodeScreen());
    hacking.Add<ConsoleHacking>();
    AddSound(hacking, RobberySounds::Hacking(), true, 20);
    // Added after the console and the sound, which it looks up on its own object.
    hacking.Add<ConsoleSound>();

    // The big one hangs beside it.
    SceneObject &copying =
        AddElement(parent, open, first + 1, "Big screen", foot + away * Vec3(-Cell, 1.35f, Cell - 0.47f), away);
    copying.SetLocalScale({0.98f, 0.95f, 1});
    AddLook(copying, screen, CodeScreen());
    // Switched off until there is something to copy, which also keeps its sound silent.
    copying.Add<ConsoleCopying>([](ConsoleCopying &console) { console.SetEnabled(false); });
    AddSound(copying, RobberySounds::Copying(), true, 20);
    copying.Add<ConsoleSound>();
}

void AddProps(SceneObject &building, const OpenBuilding &open) {
    // The doors have the numbers below this. With three doors, a jewelry store has its safe at 3
    // to 6, the glass at 7, the jewels at 8 and the breaking at 9.
    const int first = static_cast<int>(open.doors.size());
    SceneObject &props = building.AddChild("Props");
    switch (business::Number(open.business)) {
    case business::GasStation:
    case business::SecondGasStation:
        return AddTills(props, open, first);
    case business::BetCenter:
        return AddSafe(props, open, first);
    case business::JewelryStore:
        AddSafe(props, open, first);
        // Behind the four numbers of the safe; both must change together.
        return AddCases(props, open, first + 4);
    case business::Casino:
    case business::CentralBank:
        return AddVault(props, open, first);
    case business::WatchShop:
        return AddCases(props, open, first);
    case business::BlueCorp:
        return AddConsoles(props, open, first);
    case business::StationA:
    case business::StationB:
        return AddEvidence(props, open, first);
    }
}

// Makes ahead of time what would otherwise be made when first needed, in the middle of a game. The
// results are not used here: the calls only have to happen before the props are built or heard.
void PrepareProps() {
    RobberySounds::Drills();
    RobberySounds::DrillStarts();
    RobberySounds::VaultSwings();
    RobberySounds::VaultSlams();
    RobberySounds::GlassCaseBreaks();
    RobberySounds::Till();
    RobberySounds::Hacking();
    RobberySounds::Copying();
    ShowcasesOf(business::JewelryStore);
    CodeScreen();
    InsideMaterials();
}

}
