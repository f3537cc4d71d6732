/*
 * Builds the helicopter as separate meshes: a detailed body, a plain one for a distance, and two
 * rotors centred on their own hubs so that a transform can spin them. Both bodies are stretched
 * over the same list of fuselage rings and share the tail, which keeps their outlines alike. Hulls
 * are collected in `Panels` first and poured into the mesh together, while boxes and cylinders go
 * in directly. Each call makes a new mesh, and its list of parts is sized before any geometry is
 * added, since faces are sorted by part number.
 */
#include "content/vehicles/helicopter_body.h"

#include "content/vehicles/panels.h"
#include "content/vehicles/signs.h"

namespace content {

namespace {

constexpr Color White{0.92f, 0.93f, 0.94f}, Navy{0.04f, 0.08f, 0.26f}, Gold{0.90f, 0.68f, 0.12f},
    Dark{0.07f, 0.07f, 0.075f}, Metal{0.45f, 0.46f, 0.48f}, Window{0.10f, 0.12f, 0.15f}, Cloth{0.20f, 0.20f, 0.22f},
    Lining{0.55f, 0.54f, 0.52f};

using Ring = Panels::Ring;

// From nose to tail with falling z, the order in which `AddHull` makes the panels face outwards.
// `DressOf` and `Far` refer to rings by their index, so inserting one shifts windows and paint.
const std::vector<Ring> Fuselage{{2.72f, 1.18f, 0.22f, 0.16f, 0.20f}, {2.52f, 1.22f, 0.48f, 0.40f, 0.42f},
    {2.02f, 1.32f, 0.74f, 0.76f, 0.62f}, {1.50f, 1.38f, 0.84f, 0.98f, 0.72f}, {0.78f, 1.40f, 0.88f, 1.06f, 0.76f},
    {0.70f, 1.40f, 0.88f, 1.06f, 0.76f}, {-0.42f, 1.42f, 0.87f, 1.05f, 0.76f}, {-1.30f, 1.62f, 0.66f, 0.86f, 0.64f},
    {-2.10f, 1.92f, 0.34f, 0.50f, 0.34f}, {-3.00f, 2.04f, 0.20f, 0.25f, 0.20f}, {-6.10f, 2.22f, 0.11f, 0.14f, 0.11f}};

// Glass all round the pilots, windows beside the passengers, a gold line between white and blue
Panels::Dress DressOf(int ring, float turn, int glass, Color tint) {
    // Folds the turn so that left and right get the same dress: 0.4 and 0.1 both give 0.1, while
    // 0.6 and 0.9 both give -0.1.
    const float up = turn < 0.25f   ? turn
                     : turn < 0.75f ? 0.5f - turn
                                    : turn - 1; // -0.25 below, 0 at the side, 0.25 above
    // Rings 4 and 5 have the same size and lie 8 cm apart, so this strip becomes a painted post
    // between the side windows.
    const bool pillar = ring == 4;
    // The order of the tests matters, for the first match wins. With 20 sides the panel middles
    // lie at 0.025, 0.075, 0.125 and so on: side windows take the lowest three rows, and the gold
    // line just the one at -0.025.
    if (ring >= 1 && ring <= 2 && up > 0) return {glass, tint};
    if (ring >= 3 && ring <= 5 && !pillar && up > 0 && up < 0.15f) return {glass, tint};
    if (up > -0.06f && up <= 0) return {Paint, Gold};
    return {Paint, up > 0 ? White : Navy};
}

void AddTail(Mesh &mesh) {
    // Fin, stabiliser with end plates
    mesh.AddBox({0, 2.80f, -6.05f}, {0.07f, 1.15f, 0.55f}, White, Paint, FromAngles(-18, 0, 0));
    mesh.AddBox({0, 1.95f, -6.00f}, {0.06f, 0.50f, 0.34f}, Navy, Paint, FromAngles(22, 0, 0));
    mesh.AddBox({0, 2.18f, -5.05f}, {2.10f, 0.05f, 0.42f}, White, Paint);
}

void AddSkids(Mesh &mesh, int sides) {
    for (const float side : {-1.0f, 1.0f}) {
        // The tube's middle lies at its own radius above the ground, which puts its underside at y
        // = 0. A thicker tube has to be raised to match.
        mesh.AddCylinder({side * 1.02f, 0.05f, -1.25f}, {side * 1.02f, 0.05f, 1.65f}, 0.05f, 0.05f, sides, Dark, Trim);
        mesh.AddCylinder({side * 1.02f, 0.05f, 1.65f}, {side * 1.02f, 0.22f, 1.95f}, 0.05f, 0.035f, sides, Dark, Trim);
        for (const float z : {-0.65f, 1.05f})
            mesh.AddCylinder({side * 1.02f, 0.05f, z}, {side * 0.55f, 0.78f, z}, 0.04f, 0.04f, sides, Dark, Trim);
    }
}

}

std::shared_ptr<Mesh> HelicopterBody::Near() {
    auto mesh = std::make_shared<Mesh>();
    mesh->parts.resize(VehiclePartCount);
    Panels panels;
    panels.AddHull(
        Fuselage, 20, [](int ring, float turn) { return DressOf(ring, turn, Glass, {}); }, 2.5f);
    // Engine housing with its exhausts, mast
    panels.AddHull({{0.95f, 2.42f, 0.20f, 0.06f, 0.1f}, {0.55f, 2.50f, 0.40f, 0.26f, 0.2f},
                       {-0.80f, 2.46f, 0.42f, 0.30f, 0.3f}, {-1.90f, 2.30f, 0.16f, 0.14f, 0.2f}},
        12, [](int ring, float) {
            return Panels::Dress{ring == 0 ? Trim : Paint, ring == 0 ? Dark : White};
        });
    // Floor, walls and ceiling as seen from inside
    const Vec3 mirror{-1, 1, 1}, a{0.70f, 0.86f, 2.05f}, b{0.82f, 0.86f, -0.35f}, c{0.82f, 1.44f, 2.0f},
        d{0.85f, 1.44f, -0.35f}, e{0.62f, 2.26f, 1.35f}, f{0.62f, 2.30f, -0.35f};
    // The corner order turns these panels inwards: the floor's normal points up, the ceiling's
    // down, the walls' to the middle and the rear wall's forward. Reversing an order would make
    // that panel face the hull.
    panels.Add(b * mirror, a * mirror, a, b, Trim, Dark);
    panels.AddBothSides(a, c, d, b, Trim, Cloth);
    panels.Add(e * mirror, f * mirror, f, e, Trim, Lining);
    panels.Add(b, f, f * mirror, b * mirror, Trim, Cloth);
    // Has to follow the last panel, as the normal at a corner is averaged over the panels that
    // meet there.
    panels.AddTo(*mesh, 45);

    for (const float side : {-1.0f, 1.0f}) {
        mesh->AddCylinder({side * 0.34f, 2.52f, -1.05f}, {side * 0.58f, 2.62f, -1.35f}, 0.11f, 0.10f, 9, Dark, Trim);
        // Seat 0 is on the left at x = -0.40 and seat 1 on the right, hence the choice by sign.
        AddSeat(*mesh, Seats[side < 0 ? 0 : 1], 0.50f, Cloth);
        mesh->AddCylinder(Seats[side < 0 ? 0 : 1] + Vec3(0, -0.2f, 0.42f),
            Seats[side < 0 ? 0 : 1] + Vec3(0, 0.22f, 0.36f), 0.015f, 0.02f, 5, Dark, Trim); // stick
        // Door handles and the name
        mesh->AddBox({side * 0.885f, 1.36f, 0.62f}, {0.02f, 0.03f, 0.13f}, Metal, Gloss);
        const Signs::Place police = Signs::Write("POLICE", White, Navy);
        // Half the length is half the height, 0.15 m, times the shape of the written word, so the
        // letters are not stretched.
        const float x = side * 0.265f, half = 0.15f * police.shape;
        // `along` changes direction with the side, so that the word reads from left to right on
        // both. The middle is set back by half the length, which keeps the front end at z = -2.9
        // however long the word is.
        const Vec3 middle{x, 2.06f, -2.9f - half}, along{side * -0.03f, side * 0.02f, side * half}, up{0, 0.15f, 0};
        mesh->AddQuad(middle - along - up, middle - along + up, middle + along + up, middle + along - up, {}, Writing,
            police.low, police.high);
    }
    // One bench in the middle, wide enough for seats 2 and 3 at half a metre to either side.
    AddSeat(*mesh, Seats[4], 1.50f, Cloth);
    mesh->AddBox({0, 1.32f, 2.02f}, {0.95f, 0.34f, 0.24f}, Dark, Trim, FromAngles(-20, 0, 0));
    mesh->AddCylinder({0, 2.70f, 0}, Mast, 0.10f, 0.07f, 8, Metal, Trim);
    mesh->AddSphere({0, 0.60f, 1.95f}, {0.17f, 0.17f, 0.17f}, 5, 9, Dark, Gloss); // searchlight
    mesh->AddCylinder({0, 0.58f, 2.05f}, {0, 0.56f, 2.14f}, 0.12f, 0.13f, 9, {0.95f, 0.96f, 0.98f}, Gloss);
    AddTail(*mesh);
    AddSkids(*mesh, 7);
    mesh->Changed();
    return mesh;
}

std::shared_ptr<Mesh> HelicopterBody::Far() {
    auto mesh = std::make_shared<Mesh>();
    mesh->parts.resize(VehiclePartCount);
    Panels panels;
    std::vector<Ring> rings;
    // Every second ring, with the first and last among them, so that the length stays the same.
    for (const std::size_t i : {0u, 2u, 4u, 6u, 8u, 10u})
        rings.push_back(Fuselage[i]);
    panels.AddHull(rings, 8, [](int ring, float turn) {
        const bool above = turn < 0.5f;
        // Ring numbers count the shortened list here: below 3 means from the nose back to z =
        // -0.42. Windows are dark opaque trim instead of glass, as this body has no cabin to look
        // into. The same condition picks part and colour, so both copies must be changed together.
        return Panels::Dress{ring < 3 && above && (ring == 0 || turn < 0.125f || turn > 0.375f) ? Trim : Paint,
            ring < 3 && above && (ring == 0 || turn < 0.125f || turn > 0.375f) ? Window
            : above                                                            ? White
                                                                               : Navy};
    });
    // Eight sides turn by about 45 degrees from one to the next, against 18 in the near body, so a
    // wider limit is needed to look round.
    panels.AddTo(*mesh, 60);
    mesh->AddBox({0, 2.55f, -0.3f}, {0.8f, 0.5f, 1.9f}, White, Paint);
    AddTail(*mesh);
    for (const float side : {-1.0f, 1.0f}) {
        mesh->AddBox({side * 1.02f, 0.05f, 0.3f}, {0.09f, 0.09f, 3.1f}, Dark, Trim);
        // Tilted by 33 degrees to match the near struts, which go 0.47 m inwards over 0.73 m of
        // height.
        for (const float z : {-0.65f, 1.05f})
            mesh->AddBox({side * 0.80f, 0.42f, z}, {0.07f, 0.86f, 0.07f}, Dark, Trim, FromAngles(0, 0, side * 33));
    }
    mesh->Changed();
    return mesh;
}

std::shared_ptr<Mesh> HelicopterBody::MainRotor() {
    auto mesh = std::make_shared<Mesh>();
    mesh->parts.resize(VehiclePartCount);
    mesh->AddCylinder({0, -0.05f, 0}, {0, 0.12f, 0}, 0.20f, 0.13f, 9, Metal, Trim);
    for (int i = 0; i < 4; ++i) {
        const Quat turn = AngleAxis(90.0f * static_cast<float>(i), Up);
        mesh->AddBox(turn * Vec3(0, 0.03f, 0.36f), {0.08f, 0.05f, 0.45f}, Metal, Trim, turn);
        // A blade reaches from 0.5 m to the full rotor length, so its middle is at (5.1 + 0.5) / 2
        // = 2.8 and it is 4.6 m long.
        const float middle = (RotorLength + 0.5f) / 2;
        // The 4 degrees are applied first, about the blade's own length, and the turn round the
        // mast after them. The other way round, the blades would not all be pitched alike.
        mesh->AddBox(
            turn * Vec3(0, 0.03f, middle), {0.27f, 0.02f, RotorLength - 0.5f}, Dark, Trim, turn * FromAngles(0, 0, 4));
        // Slightly wider and thicker than the blade, because faces lying in the same plane would
        // flicker.
        mesh->AddBox(turn * Vec3(0, 0.032f, RotorLength - 0.15f), {0.275f, 0.022f, 0.28f}, Gold, Trim,
            turn * FromAngles(0, 0, 4));
    }
    mesh->Changed();
    return mesh;
}

std::shared_ptr<Mesh> HelicopterBody::TailRotor() {
    auto mesh = std::make_shared<Mesh>();
    mesh->parts.resize(VehiclePartCount);
    mesh->AddCylinder({-0.14f, 0, 0}, {0.05f, 0, 0}, 0.05f, 0.06f, 7, Metal, Trim);
    // Each box runs right through the hub, so two of them make four blades.
    for (int i = 0; i < 2; ++i) {
        const Quat turn = AngleAxis(90.0f * static_cast<float>(i), Right);
        mesh->AddBox(Vec3(0.01f, 0, 0), {0.015f, 1.70f, 0.13f}, Dark, Trim, turn);
        for (const float end : {-0.78f, 0.78f})
            mesh->AddBox(turn * Vec3(0.01f, end, 0), {0.017f, 0.14f, 0.132f}, Gold, Trim, turn);
    }
    mesh->Changed();
    return mesh;
}

}
