/*
 * Builds the meshes of one motorcycle, as a plain or a police machine depending on the flag given
 * at construction. The still parts are modelled directly in the machine's own coordinates, with x
 * = 0 as the plane of symmetry. Handlebar, fork and swing arm are modelled in the same
 * coordinates, so that they fit the frame by eye and number, and are then carried over to the
 * space of their joint. Wheels and stand are built around the origin from the start. A coarse
 * variant puts the whole machine, wheels included, into one mesh.
 */
#include "content/vehicles/bike_body.h"

#include "content/vehicles/panels.h"
#include "content/vehicles/signs.h"

#include <glm/gtc/matrix_transform.hpp>

namespace content {

namespace {

constexpr Color Rubber{0.07f, 0.07f, 0.075f}, Dark{0.06f, 0.06f, 0.065f}, Metal{0.42f, 0.43f, 0.45f},
    Chrome{0.75f, 0.77f, 0.80f}, Leather{0.10f, 0.09f, 0.09f}, Lamp{0.95f, 0.96f, 0.98f}, RedLens{1.0f, 0.09f, 0.07f},
    Amber{0.95f, 0.45f, 0.05f};

// Gives the mesh a slot for each vehicle part before geometry goes in, so the part numbers passed
// to the Add calls have a place to go.
std::shared_ptr<Mesh> NewMesh() {
    auto mesh = std::make_shared<Mesh>();
    mesh->parts.resize(VehiclePartCount);
    return mesh;
}

// Takes the points of the right-hand rod and adds the left one by turning the sign of x. Both ends
// are mirrored, so a rod that crosses x = 0 would cross its own twin.
void AddPair(Mesh &mesh, Vec3 from, Vec3 to, float radius, Color color, int part, int sides = 6) {
    for (const float side : {-1.0f, 1.0f}) {
        const Vec3 mirror{side, 1, 1};
        mesh.AddCylinder(from * mirror, to * mirror, radius, radius, sides, color, part);
    }
}

// Built where it stands on the machine, then moved to its joint
std::shared_ptr<Mesh> AroundJoint(const Mesh &built, Vec3 joint, Quat axis) {
    // The matrix in brackets leads from joint space to the machine; its inverse brings the built
    // points the other way. A point at the joint lands on the origin, and the direction in which
    // the axis looks becomes forward. Whoever places the mesh must use the same joint and axis, or
    // the part stands off the frame.
    auto mesh = NewMesh();
    mesh->Add(built, glm::inverse(glm::translate(Mat4(1), joint) * glm::mat4_cast(axis)));
    mesh->Changed();
    return mesh;
}

}

// Tank, tail and seat are three separate hulls that overlap, so no seam has to match. The number
// of sides is the only difference between near and far: Frame asks for 10, Far for 5.
void BikeBody::AddTank(Mesh &mesh, int sides) const {
    Panels panels;
    const auto paint = [](int, float) { return Panels::Dress{Paint}; };
    panels.AddHull(
        {{0.36f, 0.86f, 0.09f, 0.03f, 0.05f}, {0.30f, 0.86f, 0.15f, 0.09f, 0.10f}, {0.16f, 0.86f, 0.17f, 0.13f, 0.13f},
            {0.00f, 0.84f, 0.13f, 0.10f, 0.11f}, {-0.10f, 0.82f, 0.09f, 0.04f, 0.06f}},
        sides, paint);
    // The tail rises behind the seats
    panels.AddHull({{-0.06f, 0.74f, 0.08f, 0.04f, 0.04f}, {-0.30f, 0.75f, 0.13f, 0.03f, 0.07f},
                       {-0.62f, 0.83f, 0.11f, 0.04f, 0.06f}, {-0.92f, 0.92f, 0.05f, 0.03f, 0.03f}},
        sides, paint);
    // The seat climbs from 0.79 to 0.86 between z = -0.36 and -0.44. That step parts the rider's
    // place at -0.24 from the pillion's at -0.56.
    const auto leather = [](int, float) { return Panels::Dress{Trim, Leather}; };
    panels.AddHull({{-0.05f, 0.79f, 0.07f, 0.03f, 0.03f}, {-0.14f, 0.78f, 0.12f, 0.05f, 0.04f},
                       {-0.36f, 0.79f, 0.15f, 0.04f, 0.04f}, {-0.44f, 0.86f, 0.13f, 0.05f, 0.06f},
                       {-0.72f, 0.91f, 0.11f, 0.04f, 0.05f}},
        sides, leather);
    panels.AddTo(mesh, 50);
}

// Called by Frame for the police machine only, and adds to the mesh that is already under way. All
// of it is fixed to the frame, so nose, lamps and screen stay put when the bars turn.
void BikeBody::AddFairing(Mesh &mesh) const {
    // A touring machine: broad nose, screen, leg shields, cases at the rear
    Panels panels;
    // Only ring 0 departs from plain paint: where turn lies between 0.05 and 0.45 it becomes dark
    // trim.
    const auto paint = [](int ring, float turn) {
        return Panels::Dress{
            ring == 0 && turn > 0.05f && turn < 0.45f ? Trim : Paint, ring == 0 && turn < 0.5f ? Dark : Color{}};
    };
    panels.AddHull({{0.78f, 0.90f, 0.10f, 0.07f, 0.07f}, {0.70f, 0.92f, 0.22f, 0.14f, 0.16f},
                       {0.50f, 0.94f, 0.29f, 0.14f, 0.26f}, {0.34f, 0.92f, 0.26f, 0.06f, 0.24f}},
        10, paint);
    panels.AddTo(mesh, 50);
    for (const float side : {-1.0f, 1.0f})
        mesh.AddSphere({side * 0.062f, 0.95f, 0.745f}, {0.052f, 0.042f, 0.035f}, 4, 8, Lamp, Gloss);
    Panels screen;
    const Vec3 low{0.20f, 1.05f, 0.58f}, high{0.15f, 1.38f, 0.36f}, middleLow{0, 1.06f, 0.66f},
        middleHigh{0, 1.42f, 0.42f};
    screen.AddBothSides(low, high, middleHigh, middleLow, Glass);
    // The same four corners in reverse order face the other way, so that the rider sees the glass
    // too.
    screen.AddBothSides(middleLow, middleHigh, high, low, Glass);
    screen.AddTo(mesh, 60);
    for (const float side : {-1.0f, 1.0f}) {
        // The case is 0.20 wide around 0.29, so its outer face lies at 0.39. The lettering below
        // stands at 0.392, 2 mm clear of it; when the case changes, both have to move.
        mesh.AddBox({side * 0.29f, 0.66f, -0.66f}, {0.20f, 0.34f, 0.46f}, {}, Paint);
        mesh.AddBox({side * 0.29f, 0.84f, -0.66f}, {0.16f, 0.03f, 0.40f}, Dark, Trim);
        mesh.AddBox({side * 0.21f, 0.95f, 0.66f}, {0.09f, 0.05f, 0.03f},
            side < 0 ? Color{0.9f, 0.08f, 0.06f} : Color{0.08f, 0.2f, 0.9f}, Gloss);
        const Signs::Place police = Signs::Write("POLICE", {0.04f, 0.07f, 0.22f});
        // The sign of along follows the side, so the low end of the picture is at the reader's
        // left on both cases. Without it one side would show mirrored letters.
        const Vec3 middle{side * 0.392f, 0.68f, -0.66f}, along{0, 0, side * 0.19f}, up{0, 0.05f, 0};
        mesh.AddQuad(middle - along - up, middle - along + up, middle + along + up, middle + along - up, {}, Writing,
            police.low, police.high);
    }
    mesh.AddBox({0, 1.02f, -0.84f}, {0.34f, 0.24f, 0.26f}, {}, Paint);
    mesh.AddCylinder({0, 1.14f, -0.92f}, {0, 1.50f, -0.92f}, 0.012f, 0.012f, 5, Dark, Trim);
}

// Puts everything that neither steers nor swings into one mesh, in machine coordinates. Rods that
// come in twos are given once, for the right side.
std::shared_ptr<Mesh> BikeBody::Frame() const {
    auto mesh = NewMesh();
    AddTank(*mesh, 10);
    // Engine and frame
    mesh->AddBox({0, 0.42f, 0.06f}, {0.30f, 0.24f, 0.38f}, Metal * 0.6f, Trim);
    mesh->AddBox({0, 0.60f, 0.13f}, {0.24f, 0.20f, 0.20f}, Metal * 0.8f, Trim, FromAngles(18, 0, 0));
    // Fins around the leaning block: each is 0.05 higher and 0.015 further forward than the last,
    // a slope of 0.3, close to the tangent of 18 degrees (0.32). At 0.27 wide they stand out 15 mm
    // from the block on either side.
    for (int i = 0; i < 3; ++i)
        mesh->AddBox({0, 0.54f + 0.05f * static_cast<float>(i), 0.13f + 0.015f * static_cast<float>(i)},
            {0.27f, 0.014f, 0.23f}, Metal, Trim, FromAngles(18, 0, 0));
    for (const float side : {-1.0f, 1.0f})
        mesh->AddCylinder({side * 0.14f, 0.40f, 0.02f}, {side * 0.18f, 0.40f, 0.02f}, 0.10f, 0.085f, 9, Metal, Gloss);
    mesh->AddBox({0, 0.60f, 0.30f}, {0.28f, 0.24f, 0.05f}, Dark, Trim, FromAngles(14, 0, 0)); // radiator
    AddPair(*mesh, {0.05f, 0.88f, 0.40f}, {0.14f, 0.42f, -0.16f}, 0.022f, Dark, Trim);
    AddPair(*mesh, {0.13f, 0.46f, -0.14f}, {0.09f, 0.76f, -0.50f}, 0.016f, Dark, Trim);
    AddPair(*mesh, Peg - Vec3(0.08f, 0, 0), Peg + Vec3(0.05f, 0, 0), 0.014f, Chrome, Trim, 5);
    AddPair(*mesh, Vec3(0.12f, 0.46f, -0.48f), Vec3(0.25f, 0.46f, -0.48f), 0.012f, Chrome, Trim, 5);
    // Exhaust
    mesh->AddCylinder({0.10f, 0.28f, 0.26f}, {0.15f, 0.27f, -0.16f}, 0.028f, 0.030f, 7, Metal, Gloss);
    mesh->AddCylinder({0.15f, 0.27f, -0.16f}, {0.20f, 0.46f, -0.66f}, 0.040f, 0.055f, 8, Chrome, Gloss);
    // Tail
    mesh->AddBox({0, 0.885f, -0.945f}, {0.10f, 0.05f, 0.03f}, RedLens, Gloss);
    mesh->AddBox({0, 0.66f, -0.93f}, {0.15f, 0.02f, 0.26f}, Dark, Trim, FromAngles(-60, 0, 0));
    AddPair(*mesh, {0.08f, 0.80f, -0.90f}, {0.16f, 0.80f, -0.92f}, 0.018f, Amber, Gloss, 5);
    const Signs::Place plate =
        Signs::Write(police ? "TV 4410" : "TV 2087", {0.05f, 0.07f, 0.20f}, {0.92f, 0.92f, 0.88f});
    // The up vector has a share of z, so the plate's top leans forward by about 19 degrees.
    const Vec3 middle{0, 0.60f, -0.995f}, right{0.10f, 0, 0}, up{0, 0.035f, 0.012f};
    mesh->AddQuad(middle - right - up, middle - right + up, middle + right + up, middle + right - up, {}, Writing,
        plate.low, plate.high);
    if (police) AddFairing(*mesh);
    mesh->Changed();
    return mesh;
}

// Built in place around the upper yoke, then moved to the steering joint. The plain machine
// carries its headlamp, indicators and instruments here, so they turn with the bars; the police
// one has its lamps in the fairing and gets only a wide instrument panel.
std::shared_ptr<Mesh> BikeBody::Handlebar() const {
    Mesh built;
    built.parts.resize(VehiclePartCount);
    built.AddBox(Steering, {0.22f, 0.035f, 0.09f}, Metal, Trim, FromAngles(-Rake, 0, 0));
    AddPair(built, Steering + Vec3(0.03f, 0.03f, 0), {0.16f, 1.045f, 0.40f}, 0.013f, Chrome, Trim);
    AddPair(built, {0.16f, 1.045f, 0.40f}, {0.26f, 1.03f, 0.36f}, 0.013f, Chrome, Trim);
    AddPair(built, {0.25f, 1.03f, 0.365f}, Grip + Vec3(0.06f, 0, -0.02f), 0.019f, Dark, Trim, 7);
    AddPair(built, {0.27f, 1.03f, 0.41f}, Grip + Vec3(0.05f, 0, 0.04f), 0.008f, Chrome, Gloss, 4); // levers
    AddPair(built, {0.25f, 1.04f, 0.36f}, {0.34f, 1.19f, 0.36f}, 0.008f, Dark, Trim, 4);
    for (const float side : {-1.0f, 1.0f}) {
        built.AddSphere({side * 0.36f, 1.21f, 0.37f}, {0.075f, 0.045f, 0.025f}, 4, 7, Dark, Trim);
        built.AddBox({side * 0.36f, 1.21f, 0.349f}, {0.11f, 0.055f, 0.006f}, {0.5f, 0.55f, 0.6f}, Gloss);
    }
    if (!police) {
        built.AddSphere({0, 0.92f, 0.60f}, {0.115f, 0.115f, 0.09f}, 6, 10, Chrome, Gloss);
        // The profile is turned about y; the quarter turn about the x axis points the lens
        // forward.
        built.AddTurned({{0.095f, 0}, {0.08f, 0.018f}, {0, 0.026f}}, 10, Lamp, Gloss,
            glm::translate(Mat4(1), Vec3(0, 0.92f, 0.665f)) * glm::mat4_cast(AngleAxis(90, Right)));
        AddPair(built, {0.07f, 0.93f, 0.54f}, {0.17f, 0.93f, 0.56f}, 0.018f, Amber, Gloss, 5);
        built.AddBox({0, 1.05f, 0.50f}, {0.17f, 0.09f, 0.05f}, Dark, Trim, FromAngles(-35, 0, 0));
        built.AddBox({0, 1.058f, 0.478f}, {0.14f, 0.065f, 0.02f}, {0.25f, 0.35f, 0.45f}, Gloss, FromAngles(-35, 0, 0));
    } else {
        built.AddBox({0, 1.04f, 0.46f}, {0.28f, 0.08f, 0.05f}, Dark, Trim, FromAngles(-35, 0, 0));
    }
    return AroundJoint(built, Steering, SteeringAxis());
}

// Shares joint and axis with Handlebar, so one steering rotation moves both. Each leg is made of
// two tubes that meet half-way between yoke and axle, the lower one thicker.
std::shared_ptr<Mesh> BikeBody::Fork() const {
    Mesh built;
    built.parts.resize(VehiclePartCount);
    const Vec3 axle{0, WheelRadius, FrontAxle}, middle = (Steering + axle) / 2.0f;
    const Vec3 side{0.095f, 0, 0};
    AddPair(built, Steering + side, middle + side, 0.022f, Chrome, Gloss, 7);
    AddPair(built, middle + side, axle + side, 0.030f, Dark, Trim, 7);
    Panels guard; // over the wheel
    // Five pieces of 22 degrees each, measured at the axle from straight ahead over the top: from
    // 52 to 162 degrees. The crown runs 5 cm and the edges 1.5 cm outside the tyre. Slanted flanks
    // come in mirrored pairs, while the crown reaches across the middle in one piece.
    for (int i = 0; i < 5; ++i) {
        const auto at = [&](int step, float x, float reach) {
            const float angle = (52 + 22 * static_cast<float>(step)) * ToRadians;
            return axle + Vec3(x, std::sin(angle) * reach, std::cos(angle) * reach);
        };
        const float top = WheelRadius + 0.05f, edge = WheelRadius + 0.015f;
        guard.AddBothSides(
            at(i + 1, 0.08f, edge), at(i + 1, 0.04f, top), at(i, 0.04f, top), at(i, 0.08f, edge), Gloss, Dark);
        guard.Add(at(i + 1, 0.04f, top), at(i + 1, -0.04f, top), at(i, -0.04f, top), at(i, 0.04f, top), Gloss, Dark);
    }
    guard.AddTo(built, 60);
    return AroundJoint(built, Steering, SteeringAxis());
}

// The arms stand at 0.125 and are 0.035 wide, so their inner faces at 0.1075 just clear the ends
// of the rear hub at 0.105. A wider rear wheel needs both numbers changed.
std::shared_ptr<Mesh> BikeBody::SwingArm() const {
    Mesh built;
    built.parts.resize(VehiclePartCount);
    const Vec3 axle{0, WheelRadius, RearAxle};
    for (const float side : {-1.0f, 1.0f}) {
        const Vec3 out{side * 0.125f, 0, 0}, middle = (ArmJoint + axle) / 2.0f + out;
        // Joint and axle are about 0.547 apart; the extra 0.08 lets the arm reach 4 cm beyond
        // both.
        built.AddBox(
            middle, {0.035f, 0.07f, Distance(ArmJoint, axle) + 0.08f}, Metal, Gloss, LookRotation(ArmJoint - axle));
    }
    built.AddBox(ArmJoint, {0.26f, 0.08f, 0.06f}, Metal, Trim);
    return AroundJoint(built, ArmJoint, ArmAxis());
}

// Centred on its axle, which lies along x. The tyre is turned about y and laid over; hub, spokes
// and discs are given along x directly.
std::shared_ptr<Mesh> BikeBody::Wheel(bool front) const {
    auto mesh = NewMesh();
    const Mat4 lay = glm::mat4_cast(FromAngles(0, 0, -90));
    const float half = front ? 0.06f : 0.085f, rim = WheelRadius - 0.085f;
    mesh->AddTurned(
        {{rim, -half * 0.8f}, {WheelRadius - 0.04f, -half}, {WheelRadius, -half * 0.3f}, {WheelRadius, half * 0.3f},
            {WheelRadius - 0.04f, half}, {rim, half * 0.8f}, {rim, -half * 0.8f}},
        18, Rubber, Trim, lay);
    mesh->AddCylinder({-half - 0.02f, 0, 0}, {half + 0.02f, 0, 0}, 0.04f, 0.04f, 8, Metal, Gloss);
    // A spoke is as long as the rim's radius, 0.23, and centred 0.01 beyond half of it, so it runs
    // from 0.01 to 0.24. Its inner end hides in the hub and its outer end in the tyre.
    for (int i = 0; i < 5; ++i) {
        const float angle = 72.0f * static_cast<float>(i);
        const Quat turn = AngleAxis(angle, Right);
        mesh->AddBox(turn * Vec3(0, rim / 2 + 0.01f, 0), {0.035f, rim, 0.045f}, police ? Metal : Dark, Gloss, turn);
    }
    const float disc = front ? 0.125f : 0.10f; // of the brake
    for (const float side : {-1.0f, 1.0f}) {
        // The front wheel has a disc on both sides, the rear one on the right only.
        if (!front && side < 0) continue;
        mesh->AddCylinder(
            {side * (half * 0.8f), 0, 0}, {side * (half * 0.8f + 0.006f), 0, 0}, disc, disc, 12, Chrome, Gloss);
    }
    mesh->Changed();
    return mesh;
}

// Already built around its joint, pointing backwards as when folded, so it needs no move. The foot
// leans out to the left, the side on which the joint lies.
std::shared_ptr<Mesh> BikeBody::Stand() const {
    auto mesh = NewMesh();
    mesh->AddCylinder({0, 0, 0}, {-0.05f, 0, -0.37f}, 0.013f, 0.011f, 5, Dark, Trim);
    mesh->AddBox({-0.055f, 0, -0.37f}, {0.05f, 0.05f, 0.02f}, Dark, Trim);
    mesh->Changed();
    return mesh;
}

// Stands alone: fork, bars and wheels are part of the mesh, so it must not be drawn together with
// them, and nothing on it steers or turns.
std::shared_ptr<Mesh> BikeBody::Far() const {
    auto mesh = NewMesh();
    AddTank(*mesh, 5);
    mesh->AddBox({0, 0.5f, 0.06f}, {0.28f, 0.36f, 0.42f}, Dark, Trim);
    // A single box replaces both legs: centred between yoke and axle, as long as the fork and laid
    // along the steering axis.
    mesh->AddBox(
        (Steering + Vec3(0, WheelRadius, FrontAxle)) / 2.0f, {0.20f, 0.05f, ForkLength}, Metal, Trim, SteeringAxis());
    mesh->AddBox(Grip * Vec3(0, 1, 1), {0.76f, 0.04f, 0.04f}, Dark, Trim);
    for (const float axle : {FrontAxle, RearAxle})
        mesh->AddCylinder(
            {-0.06f, WheelRadius, axle}, {0.06f, WheelRadius, axle}, WheelRadius, WheelRadius, 8, Rubber, Trim);
    if (police) mesh->AddBox({0, 0.70f, -0.66f}, {0.76f, 0.36f, 0.46f}, {}, Paint);
    mesh->Changed();
    return mesh;
}

}
