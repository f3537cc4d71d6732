/*
 * Builds what a robbery needs in a vault: the closed door, the charges on it, the blast, the
 * money, loose notes and the pieces of the broken door. AddVault puts these into the scene as six
 * elements with consecutive numbers from first; AddEvidence does the same with money and notes
 * alone. Door, fragment and charge meshes are made on first use and shared from then on. The heaps
 * of money take longer, so they are kept per business, and PrepareRiches can have them worked out
 * before the scene asks for them.
 */
#include "content/businesses/prop_parts.h"

#include "content/businesses/props.h"
#include "content/effects/effects.h"
#include "content/sounds/robbery_sounds.h"
#include "content/sounds/weapon_sounds.h"
#include "core/businesses.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "heists/heist_props.h"

#include <cmath>
#include <mutex>

namespace content {

using city::FloorHeight;
using city::FromAbove;
using city::OnGround;
using city::OpenBuilding;
using city::Spot;

namespace {

// The second is half the thickness, so the lobby's face is at -doorHalf and the inner one at
// +doorHalf.
constexpr float doorRadius = 1.16f, doorHalf = 0.17f; // metres

/// Round, its middle at the origin, the wheel towards −z, where the lobby is.
std::shared_ptr<Mesh> DoorMesh(bool casino) {
    const Color plate = casino ? Color{0.10f, 0.10f, 0.13f} : Color{0.70f, 0.74f, 0.79f},
                rim = casino ? Color{0.95f, 0.72f, 0.30f} : Color{0.50f, 0.54f, 0.60f},
                wheel = casino ? Color{1.0f, 0.78f, 0.36f} : Color{0.90f, 0.70f, 0.38f};
    auto mesh = std::make_shared<Mesh>();
    const Mat4 lobby = glm::mat4_cast(FromAngles(-90, 0, 0)); // y turns to −z
    // A profile holds pairs of radius and height. Since the height is turned to -z, positive
    // heights face the lobby, the opposite sign to the z used for the parts added directly.
    const auto turned = [&](const std::vector<Vec2> &profile, int sides, Color color) {
        mesh->AddTurned(profile, sides, color, 0, lobby);
    };
    // The rim ends at 0.86 of the radius, exactly where the plate begins, so the two close without
    // a gap. The half away from the lobby is narrower, which gives the door its step.
    turned({{0, -doorHalf}, {doorRadius * 0.90f, -doorHalf}, {doorRadius * 0.90f, 0}, {doorRadius, 0.02f},
               {doorRadius, doorHalf - 0.03f}, {doorRadius - 0.03f, doorHalf}, {doorRadius * 0.86f, doorHalf}},
        36, rim);
    turned({{doorRadius * 0.86f, doorHalf}, {doorRadius * 0.84f, doorHalf - 0.03f},
               {doorRadius * 0.50f, doorHalf - 0.03f}, {doorRadius * 0.48f, doorHalf + 0.02f}, {0, doorHalf + 0.02f}},
        36, plate);
    const int bolts = 16;
    for (int i = 0; i < bolts; i++) { // round the rim, and the bars that hold the door
        // Angles start at the top. Sixteen bolts are 22.5 degrees apart, and every second one also
        // gets a bar, which makes eight.
        const float angle = 2 * Pi * static_cast<float>(i) / bolts;
        const Vec3 way{std::sin(angle), std::cos(angle), 0};
        mesh->AddCylinder(way * doorRadius * 0.93f + Vec3(0, 0, -doorHalf),
            way * doorRadius * 0.93f + Vec3(0, 0, -doorHalf - 0.03f), 0.035f, 0.028f, 6, wheel);
        if (i % 2 == 0)
            mesh->AddCylinder(way * doorRadius * 0.52f + Vec3(0, 0, -doorHalf - 0.005f),
                way * doorRadius * 0.84f + Vec3(0, 0, -doorHalf - 0.005f), 0.042f, 0.042f, 8,
                casino ? rim : Color{0.82f, 0.85f, 0.89f}, 0, false);
    }
    // The wheel: a ship's at the bank, a star at the casino
    const float out = -doorHalf - 0.20f;
    mesh->AddCylinder({0, 0, -doorHalf}, {0, 0, out - 0.03f}, 0.075f, 0.06f, 12, wheel);
    const int spokes = casino ? 5 : 8;
    for (int i = 0; i < spokes; i++) {
        const float angle = 2 * Pi * static_cast<float>(i) / static_cast<float>(spokes);
        const Vec3 way{std::sin(angle), std::cos(angle), 0}, end = way * 0.46f + Vec3(0, 0, out);
        // At the casino the spokes taper strongly, from 0.060 to 0.012, and look like the points
        // of a star; at the bank they stay nearly even and carry the ring below.
        mesh->AddCylinder(Vec3(0, 0, out), end, casino ? 0.060f : 0.026f, casino ? 0.012f : 0.020f, 6, wheel);
        mesh->AddSphere(end, Vec3(casino ? 0.045f : 0.036f), 4, 8, wheel);
    }
    // The last point repeats the first, which closes the ring's profile. Heights are -out, as the
    // turned profile runs towards -z.
    if (!casino)
        mesh->AddTurned({{0.33f, out * -1 - 0.02f}, {0.37f, -out - 0.02f}, {0.37f, -out + 0.02f}, {0.33f, -out + 0.02f},
                            {0.33f, -out - 0.02f}},
            24, wheel, 0, lobby);
    return mesh;
}

// The first call makes both doors, whichever is asked for. They are never freed, and every caller
// gets the same mesh, so it must not be altered through the pointer.
std::shared_ptr<Mesh> MeshOfDoor(bool casino) {
    static const auto &casinos = *new auto(DoorMesh(true)), &banks = *new auto(DoorMesh(false));
    return casino ? casinos : banks;
}

/// A torn corner of the door, of its size and bent in its own way.
std::shared_ptr<Mesh> FragmentMesh(int number) {
    static const auto &made = *new auto([] {
        std::vector<std::shared_ptr<Mesh>> all;
        city::Dice dice(33);
        for (int i = 0; i < 7; i++) {
            auto mesh = std::make_shared<Mesh>();
            const float size = dice.Real(0.16f, 0.34f);
            mesh->AddTurned({{0, -0.05f}, {size * 0.8f, -0.05f}, {size, 0.03f}, {0, 0.06f}}, dice.Between(3, 5),
                {0.48f, 0.50f, 0.54f});
            mesh->AddBox({size * 0.2f, 0.07f, 0}, {size * 1.1f, 0.05f, 0.06f}, {0.74f, 0.62f, 0.40f}, 0,
                FromAngles(0, dice.Real(0, 180), 12));
            all.push_back(mesh);
        }
        return all;
    }());
    return made[static_cast<std::size_t>(number)];
}

// Three packs 0.62 m from the middle, a third of a turn apart, each wired to the next so that the
// wires form a triangle.
std::shared_ptr<Mesh> ChargeMesh() {
    static const auto &made = *new auto([] {
        constexpr Color clay{0.90f, 0.87f, 0.78f}, tape{0.12f, 0.12f, 0.14f}, red{1, 0.1f, 0.08f};
        auto mesh = std::make_shared<Mesh>();
        for (int i = 0; i < 3; i++) {
            const float angle = static_cast<float>(i) * 2 * Pi / 3;
            const Vec3 at{std::sin(angle) * 0.62f, std::cos(angle) * 0.62f, -0.05f};
            // From radians to degrees, negative because the angle here runs clockwise from the
            // top. It keeps each pack square to its own radius.
            const Quat turn = FromAngles(0, 0, angle * -57.3f);
            mesh->AddBox(at, {0.26f, 0.15f, 0.08f}, clay, 0, turn);
            mesh->AddBox(at, {0.05f, 0.16f, 0.09f}, tape, 0, turn);
            mesh->AddBox(at + turn * Vec3(0.08f, 0, -0.05f), {0.07f, 0.05f, 0.03f}, tape, 0, turn);
            mesh->AddSphere(at + turn * Vec3(0.08f, 0, -0.07f), Vec3(0.011f), 4, 6, red);
            const Vec3 next{std::sin(angle + 2.094f) * 0.62f, std::cos(angle + 2.094f) * 0.62f, -0.05f};
            mesh->AddCylinder(at, next, 0.007f, 0.007f, 4, i == 1 ? red : tape, 0, false); // wires
        }
        return mesh;
    }());
    return made;
}

// Sets up the explosion silent and dark, ready to be set off. The fireball leads, and the other
// effects and the light are handed over to go along with it.
TheExplosion &AddBlast(SceneObject &object) {
    auto &blast = object.Add<TheExplosion>();
    blast.audioSource = AddSound(object, WeaponSounds::Blast(), false, 160);
    blast.audioSource->nearest = 12;
    SceneObject &fire = object.AddChild("Fire", {0, 0, -0.4f}, FromAngles(0, 180, 0));
    Particles &ball = effects::Add(fire, effects::Puff::Fireball, 1.1f);
    auto &along = object.Add<effects::PlaysAlong>();
    along.leader = ball;
    for (effects::Puff kind : {effects::Puff::BlackSmoke, effects::Puff::Embers, effects::Puff::Debris,
             effects::Puff::DustRing, effects::Puff::Sparks})
        along.others.emplace_back(effects::AddRising(object, kind, 1, {0, -0.4f, -0.6f}));
    // This must come after all the effects have been added, the fireball's child included; one
    // added later would keep its own settings for playing and looping.
    for (Particles *one : object.AllBelow<Particles>()) {
        one->playing = false;
        one->loop = false;
    }
    along.light = object.AddChild("Light", {0, 0.4f, -1.2f}).Add<Light>([](Light &light) {
        light.color = {1, 0.68f, 0.32f};
        light.range = 16;
        light.strength = 0;
    });
    along.strength = 6;
    blast.particles = ball;
    return blast;
}

/// Banded notes on every shelf of the kind within the zone.
std::shared_ptr<Mesh> MoneyOn(const OpenBuilding &open, const char *zone, float shelf, int most) {
    // The dice start from the building's seed, so the same building gets the same piles.
    auto mesh = std::make_shared<Mesh>();
    city::Dice dice(open.seed);
    const city::Footprint &room = open.ZoneNamed(zone);
    for (const city::Fitting &fitting : open.fittings) {
        if (fitting.kind != 'M' || !room.Contains(fitting.area.centre)) continue;
        Mesh here;
        // Keeps the piles off the shelf's edges. A fitting with half a width of 0.67 leaves 0.40,
        // thus five columns from -0.40 to 0.40. One smaller than the margins gets nothing, because
        // the loops never start.
        const Vec2 half = fitting.area.half - Vec2(0.27f, 0.25f);
        int piles = 0;
        // The extra centimetre lets the last column in even if the repeated adding has gone
        // slightly past the end.
        for (float across = -half.x; across <= half.x + 0.01f; across += 0.20f)
            for (float deep = -half.y; deep <= half.y + 0.01f; deep += 0.17f, piles++) {
                if (dice.Chance(12)) continue;
                const Vec3 place{across, 0, deep};
                if (open.business == business::CentralBank && across > half.x - 0.5f) { // a corner of gold
                    // Every second place in the golden corner stays empty; the others get four
                    // bars, one on top of another.
                    if (piles % 2)
                        for (int i = 0; i < 4; i++)
                            AddGoldBar(here, place + Up * (0.042f * static_cast<float>(i)));
                } else
                    AddBundles(here, place, dice.Between(most / 2, most), dice);
            }
        // The piles were laid around the origin. This brings them to the shelf's height and turns
        // them with the fitting, so the finished mesh is in world coordinates.
        mesh->Add(here, glm::translate(Mat4(1), OnGround(fitting.area.centre, FloorHeight + shelf)) *
                            glm::mat4_cast(FromAngles(0, city::YawTowards(fitting.area.Back()), 0)));
    }
    return mesh;
}

std::shared_ptr<Mesh> NotesIn(const OpenBuilding &open, const char *zone, int count) {
    auto mesh = std::make_shared<Mesh>();
    city::Dice dice(open.seed + 40);
    // Drawn in by 0.8 m, so that no note ends up at the zone's edge.
    const city::Footprint room = open.ZoneNamed(zone).Grown(-0.8f);
    for (int i = 0; i < count; i++) {
        const Vec2 at = room.At(dice.Real(-room.half.x, room.half.x), dice.Real(-room.half.y, room.half.y));
        bool taken = false;
        for (const city::Fitting &fitting : open.fittings)
            taken = taken || fitting.area.Contains(at);
        // A note that falls on a fitting is left out, not thrown again, so count is the most there
        // can be. The heights go through nine levels, from 6 to 12.4 mm above the floor, to keep
        // overlapping notes out of the same plane.
        if (!taken) AddNote(*mesh, OnGround(at, FloorHeight + 0.006f + 0.0008f * static_cast<float>(i % 9)), dice);
    }
    return mesh;
}

struct Riches {
    Mesh money, notes;
};
/// Thousands of corners: worked out once, and beside the game.
const Riches &RichesOf(const OpenBuilding &open) {
    static auto &made = *new std::array<std::pair<std::once_flag, Riches>, business::Count>;
    auto &[once, riches] = made.at(static_cast<std::size_t>(open.business));
    // The second capture gives riches a new name, since a lambda in C++17 cannot capture a
    // structured binding directly.
    std::call_once(once, [&open, &found = riches] {
        const bool police = business::IsStation(open.business);
        found.money = *MoneyOn(open, "collectTrigger", police ? 0.16f : 0.86f, police ? 30 : 9);
        found.notes = *NotesIn(open, "collectTrigger", police ? 40 : 60);
    });
    return riches;
}

}

// Uses the numbers first to first + 5, so the next element must start after them. The building
// needs at least one spot of each of the two names below, as front() on an empty list is
// undefined.
void AddVault(SceneObject &parent, const OpenBuilding &open, int first) {
    const bool casino = open.business == business::Casino;
    const Spot before = open.SpotsNamed("plantBombObjective").front(), blown = open.SpotsNamed("endPos").front();
    // The wall's two letters of one round door
    Vec2 low(1e9f), high(-1e9f);
    for (const city::InnerWall &wall : open.walls)
        if (wall.kind == 'V')
            low = glm::min(low, glm::min(wall.a, wall.b)), high = glm::max(high, glm::max(wall.a, wall.b));
    // The middle of all 'V' walls together. At 1.2 m up, a door with a radius of 1.16 clears the
    // floor by 4 cm.
    const Vec3 middle = OnGround((low + high) * 0.5f, FloorHeight + 1.2f);
    const Quat inwards = FromAngles(0, before.yaw, 0);

    SceneObject &shut = AddElement(parent, open, first, "Vault door", middle, inwards);
    shut.SetTag(tag::Metal);
    AddLook(shut, MeshOfDoor(casino), Metal());
    // A square somewhat larger than the round door, 2.5 against 2.32 m, so nothing slips through
    // at the corners of the opening.
    shut.Add<BoxCollider>().SetSize({2.5f, 2.5f, 2 * doorHalf});
    shut.Add<NavObstacle>([](NavObstacle &closed) {
        closed.size = {2.4f, 2.4f, 0.5f};
        closed.stillSeconds = 0;
    });

    // Two centimetres before the lobby's face, turned with the door, so that the charges sit on it
    // and not in it.
    const Vec3 face = inwards * Vec3(0, 0, -doorHalf - 0.02f);
    AddLook(AddElement(parent, open, first + 1, "Charges", middle + face, inwards), ChargeMesh(), Plain());
    AddBlast(AddElement(parent, open, first + 2, "Blast", middle + face, inwards));

    // These meshes are already in world coordinates, so their elements must stay at the origin and
    // unturned. Each takes a copy, which leaves the kept ones untouched.
    SceneObject &cash = AddElement(parent, open, first + 3, "Money", Zero, NoRotation);
    AddLook(cash, std::make_shared<Mesh>(RichesOf(open).money), Plain());
    AddLook(AddElement(parent, open, first + 4, "Notes", Zero, NoRotation),
        std::make_shared<Mesh>(RichesOf(open).notes), Plain());

    SceneObject &flies = AddElement(parent, open, first + 5, "Door pieces", middle, inwards);
    auto &pieces = flies.Add<VaultDoorPieces>();
    pieces.explosion = flies.AddChild("Blast point", {0, -0.4f, 1.0f}); // from within, so that they fly into the lobby
    // Lowers the spot by 0.81 m. From a spot one metre above the floor, the slab's middle comes to
    // 0.19 m: half its thickness and 2 cm to spare.
    pieces.endPos = blown.position - Up * (1 - doorHalf - 0.02f);
    // Lies flat after a quarter turn, and 20 degrees askew, as if it had fallen there.
    pieces.endRot = {90, blown.yaw + 20, 0};
    // Makes one piece as a child of the element, hidden for now, and returns its body for the
    // settings that differ between slab and fragments.
    const auto add = [&](const char *name, std::shared_ptr<Mesh> mesh, Vec3 place) -> Body & {
        SceneObject &piece = flies.AddChild(name, place);
        piece.SetLayer(layer::InteriorProps);
        piece.SetTag(tag::Metal);
        AddLook(piece, std::move(mesh), Metal());
        piece.SetActive(false);
        return piece.Add<Body>();
    };
    pieces.mainDoor = add("Slab", MeshOfDoor(casino), Zero);
    // Kinematic, so the physics does not push or drop the slab; it goes only where code moves it.
    pieces.mainDoor->SetKinematic(true);
    // The diagonal of 1.6 m squared is 2.26 m, just under the door's 2.32, so the collider's
    // corners do not stick out of the round slab.
    pieces.mainDoor->Object().Add<BoxCollider>().SetSize({1.6f, 1.6f, 2 * doorHalf});
    for (std::size_t i = 0; i < pieces.pieces.size(); i++) {
        // The fragments form a ring 0.8 m from the middle, 15 cm before the lobby's face. The 7
        // matches the number of meshes in FragmentMesh, so the array must not be longer than that.
        const float angle = 2 * Pi * static_cast<float>(i) / 7;
        Body &body = add("Fragment", FragmentMesh(static_cast<int>(i)),
            {std::sin(angle) * 0.8f, std::cos(angle) * 0.8f, -doorHalf - 0.15f});
        body.SetMass(30);
        body.SetDrag(0.3f);
        body.smooth = true;
        body.Object().Add<BoxCollider>().SetSize({0.36f, 0.12f, 0.36f});
        pieces.pieces[i] = body;
    }
}

// Money and notes without a door, under the numbers first and first + 1. They are placed at the
// origin for the same reason as in AddVault.
void AddEvidence(SceneObject &parent, const OpenBuilding &open, int first) {
    AddLook(AddElement(parent, open, first, "Money", Zero, NoRotation), std::make_shared<Mesh>(RichesOf(open).money),
        Plain());
    AddLook(AddElement(parent, open, first + 1, "Notes", Zero, NoRotation),
        std::make_shared<Mesh>(RichesOf(open).notes), Plain());
}

// Does the slow work early; the result is dropped here, as RichesOf keeps it. Other kinds of
// business are passed over and cost nothing.
void PrepareRiches(const OpenBuilding &open) {
    if (open.business == business::Casino || open.business == business::CentralBank ||
        business::IsStation(open.business))
        RichesOf(open);
}

}
