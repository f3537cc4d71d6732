/*
 * Models each weapon in code out of simple solids. A `Make` function draws with one `Smith` for
 * the body and one for each part that moves, and `Finish` turns them into a `Model` with the
 * points where hands, flash and shells belong. `ModelOf` builds all of them at its first call and
 * keeps them; merged meshes and pictures are derived from that table. Axes are the same
 * throughout: x to the right, y up, z towards the muzzle, in metres, with the origin in the right
 * palm.
 */
#include "content/weapons/models.h"

#include "content/once_each.h"
#include "content/weapons/smith.h"
#include "core/weapons.h"

#include <glm/gtc/matrix_transform.hpp>

namespace content::weapons {

namespace {

// Makers multiply these to get shades: `Steel * 0.72f` gives about (0.3, 0.32, 0.34), a darker
// steel.
constexpr Color Black{0.125f, 0.13f, 0.145f}, Gun{0.21f, 0.22f, 0.245f}, Steel{0.42f, 0.44f, 0.47f},
    Bright{0.72f, 0.74f, 0.77f}, Wood{0.42f, 0.21f, 0.09f}, DarkWood{0.26f, 0.13f, 0.07f}, Sand{0.58f, 0.48f, 0.33f},
    Olive{0.24f, 0.28f, 0.15f}, Smoke{0.3f, 0.27f, 0.2f}, Brass{0.78f, 0.58f, 0.22f}, ShellRed{0.72f, 0.1f, 0.08f},
    Yellow{0.95f, 0.75f, 0.06f}, Glass{0.22f, 0.42f, 0.6f}, White{0.9f, 0.9f, 0.9f};

// Rear notch and front post with white dots
void PistolSights(Smith &smith, float back, float front, float y) {
    // `back` is the rear face of the notch and `front` the foremost face of the post. Both stand 6
    // mm high on `y`.
    smith.Paint(Black)
        .Block(back, back + 0.008f, y, y + 0.006f, 0.02f, 0.001f)
        .Block(front - 0.006f, front, y, y + 0.006f, 0.004f, 0.0008f);
    // The dots stand 1 mm out of the faces turned to the shooter. Flush with them, they would
    // flicker or vanish in the black.
    smith.Paint(White)
        .Box({-0.006f, y + 0.004f, back - 0.0005f}, {0.0025f, 0.0025f, 0.001f})
        .Box({0.006f, y + 0.004f, back - 0.0005f}, {0.0025f, 0.0025f, 0.001f});
    smith.Box({0, y + 0.004f, front - 0.0065f}, {0.0025f, 0.0025f, 0.001f});
}

// Draws raised ribs in the colour painted last. `width` must be a little more than that of the
// solid below or nothing shows: the Glock's slide is 25.5 mm wide and its ribs 26.2, so 0.35 mm
// stands out on each side.
void Grooves(Smith &smith, float back, float front, float low, float high, float width, int count) {
    // The length is cut into `count` equal cells, and a rib fills the middle 40 percent of each.
    // From -0.042 to -0.012 with six ribs, a cell is 5 mm, a rib 2 mm, and the first is centred at
    // -0.0395.
    const float step = (front - back) / static_cast<float>(count);
    for (int i = 0; i < count; ++i)
        smith.Box(
            {0, (low + high) / 2, back + step * (static_cast<float>(i) + 0.5f)}, {width, high - low, step * 0.4f});
}

// Uses the colour painted last, so the caller paints first. Its top at 0.036 reaches 2 mm into
// receivers that begin at 0.034, which hides the joint.
void RifleGrip(Smith &smith, float width = 0.028f) {
    smith.Plate({{-0.018f, 0.036f}, {0.03f, 0.036f}, {0.022f, 0.0f}, {0.012f, -0.03f}, {0.004f, -0.066f},
                    {-0.036f, -0.062f}, {-0.03f, -0.02f}, {-0.02f, 0.01f}},
        width, 0.006f);
}

Model Finish(
    Hold hold, Smith &body, std::vector<std::pair<std::string, Smith>> parts, Vec3 support, Vec3 muzzle, Vec3 port) {
    Model model;
    // The hold decides more than the pose: other code derives the weapon's type, single shots, the
    // size of the flash and the reload from it.
    model.hold = hold;
    model.body = body.Done();
    // Parts are drawn where they sit on the weapon, so their pivots are zero. A part that has to
    // turn about its own axis needs its pivot set afterwards, as `MakeGrenadeGun` does.
    for (auto &[name, smith] : parts)
        model.parts.push_back({name, smith.Done(), Zero});
    model.support = support;
    // Rifles, short guns and pump guns fall to Under. `Upright` changes that for those with a fore
    // grip.
    model.supported = hold == Hold::Pistol                        ? Support::Cup
                      : hold == Hold::Ball || hold == Hold::Cuffs ? Support::None
                                                                  : Support::Under;
    // Where a weapon has a bore, its maker puts this point at the same height and 4 to 6 mm ahead
    // of it, so the flash doesn't start inside the metal. Move both together.
    model.muzzle = muzzle;
    model.port = port;
    // The height of the barrel's line above the palm.
    model.barrel = muzzle.y;
    return model;
}

// Has to wrap `Finish`, which would otherwise overwrite the choice. The support point given there
// must then lie inside the fore grip, since the left palm is put right on it.
Model Upright(Model model) {
    model.supported = Support::Upright;
    return model;
}

Model MakeGlock() {
    Smith body, slide, magazine;
    // The outline's points are (z, y) and the next argument is the thickness across x. Both
    // directions of going round are in use: this one runs clockwise with the muzzle to the right,
    // the first plate of `MakeMp7` the other way.
    body.Paint(Black).Plate(
        {{-0.044f, 0.036f}, {0.122f, 0.036f}, {0.122f, 0.017f}, {0.056f, 0.016f}, {0.018f, 0.012f}, {0.012f, -0.03f},
            {0.006f, -0.064f}, {-0.04f, -0.068f}, {-0.036f, -0.03f}, {-0.026f, 0.0f}, {-0.048f, 0.024f}},
        0.027f, 0.004f);
    body.Guard(0.016f, 0.062f, 0.018f, -0.012f);
    body.Paint(Gun);
    Grooves(body, -0.036f, 0.004f, -0.052f, -0.012f, 0.0285f, 5);
    slide.Paint(Steel * 0.72f)
        .Plate({{-0.046f, 0.038f}, {0.13f, 0.038f}, {0.13f, 0.058f}, {0.124f, 0.065f}, {-0.046f, 0.065f}}, 0.0255f,
            0.003f);
    slide.Paint(Gun);
    Grooves(slide, -0.042f, -0.012f, 0.041f, 0.061f, 0.0262f, 6);
    // The port is no hole but a patch of another colour. It covers x from 0 to 0.013 while the
    // slide's side is at 0.01275, so it shows a quarter of a millimetre on the right and nothing
    // on the left.
    slide.Paint(Steel).Box({0.0065f, 0.06f, 0.034f}, {0.013f, 0.0115f, 0.034f});
    PistolSights(slide, -0.042f, 0.124f, 0.065f);
    // Belongs to the slide because the slide's front face is what it lies in; it moves along when
    // the slide does.
    slide.Bore(0.13f, 0.052f, 0.006f);
    magazine.Paint(Black).Plate({{-0.032f, -0.05f}, {0.001f, -0.05f}, {-0.001f, -0.07f}, {0.003f, -0.076f},
                                    {-0.044f, -0.079f}, {-0.042f, -0.072f}},
        0.025f, 0.002f);
    // The upper part is hidden in the grip, thinner than the frame, and comes to light only when
    // the magazine is drawn out.
    magazine.Paint(Steel).Plate({{-0.018f, 0.02f}, {0.01f, 0.02f}, {0.0f, -0.055f}, {-0.03f, -0.055f}}, 0.02f, 0.002f);
    // Names matter: the movements look parts up by them, and `AddMovements` finds no reload
    // without Magazine or Drum.
    return Finish(Hold::Pistol, body, {{"Slide", slide}, {"Magazine", magazine}}, {-0.028f, -0.028f, 0.012f},
        {0, 0.052f, 0.135f}, {0.016f, 0.06f, 0.034f});
}

Model MakePistol2() {
    Smith body, slide, magazine;
    body.Paint(Steel).Plate(
        {{-0.05f, 0.035f}, {0.11f, 0.035f}, {0.11f, 0.024f}, {0.05f, 0.018f}, {0.016f, 0.014f}, {0.01f, -0.03f},
            {0.003f, -0.068f}, {-0.034f, -0.068f}, {-0.032f, -0.025f}, {-0.024f, 0.004f}, {-0.054f, 0.02f}},
        0.022f, 0.003f);
    body.Guard(0.014f, 0.06f, 0.02f, -0.01f);
    // One plate goes through the whole frame, 30 mm against 22, and so makes the panels of both
    // sides at once.
    body.Paint(Wood).Plate({{-0.018f, 0.012f}, {0.008f, 0.012f}, {0.004f, -0.03f}, {-0.001f, -0.062f},
                               {-0.03f, -0.062f}, {-0.027f, -0.025f}},
        0.03f, 0.004f);
    // Half a millimetre wider than the wood on each side, so each box shows as a screw on both
    // panels.
    body.Paint(Brass)
        .Box({0, 0.003f, -0.006f}, {0.031f, 0.005f, 0.005f})
        .Box({0, -0.053f, -0.016f}, {0.031f, 0.005f, 0.005f});
    body.Paint(Gun).Plate({{-0.06f, 0.056f}, {-0.054f, 0.06f}, {-0.048f, 0.045f}, {-0.054f, 0.04f}}, 0.007f, 0.001f);
    slide.Paint(Bright * 0.86f)
        .Plate(
            {{-0.05f, 0.037f}, {0.125f, 0.037f}, {0.125f, 0.056f}, {0.11f, 0.063f}, {-0.05f, 0.063f}}, 0.023f, 0.005f);
    slide.Paint(Steel * 0.7f);
    Grooves(slide, -0.046f, -0.018f, 0.04f, 0.058f, 0.0238f, 7);
    // The barrel's tip is drawn into the slide here and travels with it, unlike the Deagle's.
    slide.Paint(Gun).Box({0.006f, 0.0585f, 0.034f}, {0.012f, 0.0105f, 0.034f}).Tube(0.11f, 0.132f, 0.048f, 0.0085f);
    // The height is 1 mm below the slide's top, which sinks the sights in and leaves no gap.
    PistolSights(slide, -0.044f, 0.115f, 0.062f);
    slide.Bore(0.132f, 0.048f, 0.0055f);
    magazine.Paint(Gun).Plate(
        {{-0.016f, 0.02f}, {0.008f, 0.02f}, {-0.001f, -0.073f}, {-0.033f, -0.073f}}, 0.017f, 0.002f);
    return Finish(Hold::Pistol, body, {{"Slide", slide}, {"Magazine", magazine}}, {-0.026f, -0.028f, 0.012f},
        {0, 0.048f, 0.136f}, {0.016f, 0.06f, 0.034f});
}

Model MakeDeagle() {
    Smith body, slide, magazine;
    body.Paint(Bright).Plate(
        {{-0.052f, 0.04f}, {0.17f, 0.04f}, {0.17f, 0.026f}, {0.06f, 0.018f}, {0.022f, 0.014f}, {0.016f, -0.03f},
            {0.01f, -0.07f}, {-0.044f, -0.074f}, {-0.038f, -0.03f}, {-0.028f, 0.002f}, {-0.058f, 0.024f}},
        0.027f, 0.003f);
    body.Guard(0.02f, 0.072f, 0.022f, -0.016f, 0.01f);
    // The panels are 7 mm wider than the frame and so stand out by 3.5 mm on each side.
    body.Paint(Black).Plate({{-0.022f, 0.014f}, {0.014f, 0.014f}, {0.01f, -0.03f}, {0.005f, -0.064f}, {-0.04f, -0.068f},
                                {-0.034f, -0.028f}},
        0.034f, 0.005f);
    // A barrel with a flat top that stands still, the slide behind it
    body.Paint(Bright).Plate(
        {{0.062f, 0.04f}, {0.178f, 0.04f}, {0.178f, 0.066f}, {0.17f, 0.074f}, {0.062f, 0.074f}}, 0.028f, 0.008f);
    body.Paint(Gun).Rail(0.078f, 0.166f, 0.074f, 0.012f, 8);
    // The bore is in the body, as the barrel is, so both stay in place when the slide goes back.
    body.Bore(0.178f, 0.058f, 0.0075f);
    body.Paint(Gun).Plate({{-0.066f, 0.064f}, {-0.058f, 0.07f}, {-0.05f, 0.05f}, {-0.056f, 0.044f}}, 0.009f, 0.001f);
    slide.Paint(Bright * 0.88f)
        .Plate({{-0.052f, 0.042f}, {0.061f, 0.042f}, {0.061f, 0.074f}, {-0.044f, 0.074f}, {-0.052f, 0.064f}}, 0.031f,
            0.006f);
    slide.Paint(Gun);
    Grooves(slide, -0.046f, -0.016f, 0.046f, 0.066f, 0.032f, 6);
    // Still in the colour of the ribs. It ends at x = 0.0165, 1 mm outside the slide's side at
    // 0.0155.
    slide.Box({0.01f, 0.069f, 0.03f}, {0.013f, 0.0115f, 0.04f});
    // Both sights are on the slide, 22 mm apart, because the barrel before it carries the rail.
    PistolSights(slide, -0.042f, -0.02f, 0.073f);
    magazine.Paint(Gun).Plate({{-0.02f, 0.02f}, {0.012f, 0.02f}, {0.004f, -0.078f}, {-0.038f, -0.081f}}, 0.02f, 0.002f);
    return Finish(Hold::Pistol, body, {{"Slide", slide}, {"Magazine", magazine}}, {-0.03f, -0.028f, 0.014f},
        {0, 0.058f, 0.184f}, {0.02f, 0.07f, 0.03f});
}

Model MakeMicroSmg() {
    Smith body, bolt, magazine;
    body.Paint(Gun).Block(-0.11f, 0.13f, 0.034f, 0.086f, 0.042f, 0.005f);
    // The second tube is a wider collar around the root of the first, on the same axis.
    body.Paint(Steel * 0.8f).Tube(0.13f, 0.185f, 0.062f, 0.0125f).Tube(0.13f, 0.146f, 0.062f, 0.018f);
    body.Bore(0.185f, 0.062f, 0.006f);
    // Hollow only in appearance: the magazine runs through this grip, thinner than it, and what
    // shows is the piece below y = -0.07.
    body.Paint(Black).Plate({{-0.026f, 0.036f}, {0.024f, 0.036f}, {0.02f, -0.07f}, {-0.026f, -0.07f}}, 0.036f, 0.005f);
    body.Paint(Gun);
    Grooves(body, -0.024f, 0.018f, -0.06f, 0.02f, 0.0375f, 6);
    body.Paint(Black).Guard(0.022f, 0.076f, 0.036f, -0.006f, 0.012f);
    body.Plate({{0.08f, 0.034f}, {0.128f, 0.034f}, {0.122f, 0.018f}, {0.086f, 0.018f}}, 0.038f, 0.004f);
    // Folded wire stock
    body.Paint(Steel)
        .Rod({0.024f, 0.05f, -0.11f}, {0.024f, 0.05f, 0.07f}, 0.004f)
        .Rod({-0.024f, 0.05f, -0.11f}, {-0.024f, 0.05f, 0.07f}, 0.004f);
    body.Block(-0.12f, -0.108f, 0.036f, 0.072f, 0.054f, 0.003f);
    body.Paint(Black)
        .Block(-0.09f, -0.078f, 0.086f, 0.1f, 0.024f, 0.002f)
        .Block(0.104f, 0.116f, 0.086f, 0.1f, 0.018f, 0.002f);
    // The knob overlaps the strip it stands on, and both belong to the bolt so that they move
    // together.
    bolt.Paint(Steel)
        .Box({0, 0.087f, 0.03f}, {0.012f, 0.003f, 0.05f})
        .Rod({0, 0.086f, 0.04f}, {0, 0.1f, 0.04f}, 0.008f, 8);
    // The arguments run z, top, bottom, depth and width. The top ends well inside the weapon so
    // that no gap opens at the grip.
    magazine.Paint(Steel * 0.6f).Magazine(-0.002f, 0.02f, -0.145f, 0.032f, 0.024f);
    return Finish(Hold::Short, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {-0.008f, 0.004f, 0.108f},
        {0, 0.062f, 0.19f}, {0.024f, 0.07f, 0.03f});
}

Model MakeMp7() {
    Smith body, bolt, magazine;
    body.Paint(Black).Plate({{-0.13f, 0.044f}, {-0.028f, 0.034f}, {0.024f, 0.034f}, {0.07f, 0.03f}, {0.15f, 0.03f},
                                {0.162f, 0.044f}, {0.162f, 0.08f}, {0.14f, 0.088f}, {-0.12f, 0.088f}, {-0.13f, 0.08f}},
        0.04f, 0.006f);
    RifleGrip(body, 0.032f);
    body.Guard(0.02f, 0.07f, 0.034f, -0.008f, 0.012f);
    body.Paint(Steel * 0.7f).Tube(0.162f, 0.2f, 0.062f, 0.011f).Tube(0.2f, 0.226f, 0.062f, 0.0145f);
    body.Bore(0.226f, 0.062f, 0.006f);
    body.Paint(Gun).Rail(-0.11f, 0.13f, 0.088f, 0.02f, 12);
    // Fore grip, shoulder rest and a small red-dot sight
    body.Paint(Black).Plate({{0.106f, 0.03f}, {0.134f, 0.03f}, {0.136f, -0.045f}, {0.112f, -0.045f}}, 0.026f, 0.006f);
    body.Paint(Gun)
        .Rod({0.012f, 0.062f, -0.13f}, {0.012f, 0.062f, -0.23f}, 0.005f)
        .Rod({-0.012f, 0.062f, -0.13f}, {-0.012f, 0.062f, -0.23f}, 0.005f);
    body.Paint(Black).Plate({{-0.24f, 0.0f}, {-0.225f, 0.0f}, {-0.225f, 0.085f}, {-0.24f, 0.085f}}, 0.036f, 0.004f);
    body.Block(-0.03f, 0.03f, 0.094f, 0.102f, 0.026f, 0.002f)
        .Ring({0, 0.12f, 0.012f}, 0.017f, 0.004f, NoRotation, 14, 5);
    // The dot hangs free in the centre of the ring above, held by nothing.
    body.Paint(ShellRed).Ball({0, 0.12f, 0.012f}, Vec3(0.0015f), 4, 6);
    bolt.Paint(Gun).Block(-0.122f, -0.1f, 0.089f, 0.098f, 0.03f, 0.002f);
    magazine.Paint(Gun).Magazine(0.0f, 0.02f, -0.13f, 0.03f, 0.022f, 0.006f);
    // The support at z = 0.122 is in the middle of the fore grip, which reaches from 0.106 to
    // 0.136.
    return Upright(Finish(Hold::Short, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {0, -0.01f, 0.122f},
        {0, 0.062f, 0.232f}, {0.023f, 0.068f, 0.045f}));
}

Model MakeMp5() {
    Smith body, bolt, magazine;
    body.Paint(Gun).Plate(
        {{-0.13f, 0.036f}, {0.1f, 0.036f}, {0.1f, 0.076f}, {-0.12f, 0.078f}, {-0.13f, 0.07f}}, 0.034f, 0.007f);
    // `Paint` inside a chain counts only for the solids after it: the long tube is still
    // gun-coloured, the barrel steel, its collar gun-coloured again.
    body.Tube(-0.12f, 0.21f, 0.08f, 0.014f)
        .Paint(Steel * 0.6f)
        .Tube(0.2f, 0.25f, 0.058f, 0.009f)
        .Paint(Gun)
        .Tube(0.235f, 0.258f, 0.058f, 0.0125f);
    body.Bore(0.258f, 0.058f, 0.006f);
    body.Paint(Black).Plate({{0.1f, 0.034f}, {0.215f, 0.034f}, {0.215f, 0.066f}, {0.1f, 0.07f}}, 0.044f, 0.009f);
    body.Paint(Gun);
    Grooves(body, 0.112f, 0.205f, 0.042f, 0.058f, 0.0455f, 7);
    body.Paint(Black).Plate({{0.16f, 0.036f}, {0.19f, 0.036f}, {0.194f, -0.04f}, {0.168f, -0.04f}}, 0.028f, 0.006f);
    RifleGrip(body, 0.03f);
    body.Guard(0.02f, 0.066f, 0.038f, -0.004f, 0.012f);
    // Hooded front sight, drum rear sight, sliding stock
    body.Paint(Gun)
        .Block(0.194f, 0.206f, 0.088f, 0.102f, 0.008f, 0.001f)
        .Ring({0, 0.113f, 0.2f}, 0.0115f, 0.0028f, NoRotation, 14, 5);
    body.Box({0, 0.108f, 0.2f}, {0.002f, 0.013f, 0.002f}).Tube(-0.085f, -0.065f, 0.104f, 0.011f, -1, 8);
    // Two rods begin inside the receiver, so the stock looks as if it slid out of it. The pad
    // behind them is the rearmost point and thereby sets how far from the chest the weapon is
    // aimed.
    body.Rod({0.017f, 0.058f, 0.0f}, {0.017f, 0.058f, -0.27f}, 0.0045f)
        .Rod({-0.017f, 0.058f, 0.0f}, {-0.017f, 0.058f, -0.27f}, 0.0045f);
    body.Paint(Black).Plate({{-0.286f, -0.03f}, {-0.268f, -0.02f}, {-0.266f, 0.07f}, {-0.28f, 0.08f}}, 0.04f, 0.004f);
    bolt.Paint(Steel).Rod({-0.012f, 0.088f, 0.16f}, {-0.042f, 0.094f, 0.16f}, 0.0055f, 8);
    // The last argument bends the magazine. Straight ones leave it out.
    magazine.Paint(Steel * 0.55f).Magazine(0.085f, 0.04f, -0.13f, 0.03f, 0.02f, 0.04f);
    return Upright(Finish(Hold::Rifle, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {0, -0.006f, 0.176f},
        {0, 0.058f, 0.264f}, {0.02f, 0.066f, 0.05f}));
}

Model MakeR90() {
    Smith body, bolt, magazine;
    // Everything behind the hand: a body with thumb holes and the magazine flat on top
    body.Paint(Black * 1.2f)
        .Plate({{-0.27f, -0.052f}, {-0.12f, -0.052f}, {-0.085f, -0.02f}, {-0.06f, 0.018f}, {0.03f, 0.02f},
                   {0.1f, 0.022f}, {0.16f, 0.034f}, {0.16f, 0.06f}, {-0.262f, 0.06f}, {-0.274f, 0.045f}},
            0.05f, 0.01f);
    body.Plate(
        {{-0.03f, 0.024f}, {0.012f, 0.024f}, {0.01f, -0.02f}, {0.016f, -0.06f}, {-0.018f, -0.07f}, {-0.03f, -0.03f}},
        0.036f, 0.008f);
    body.Plate({{-0.09f, -0.03f}, {-0.014f, -0.068f}, {-0.014f, -0.054f}, {-0.08f, -0.014f}}, 0.034f, 0.005f);
    body.Plate(
        {{0.078f, 0.026f}, {0.118f, 0.026f}, {0.122f, -0.03f}, {0.1f, -0.056f}, {0.082f, -0.05f}, {0.09f, -0.02f}},
        0.034f, 0.008f);
    body.Plate({{0.012f, -0.052f}, {0.09f, -0.05f}, {0.09f, -0.042f}, {0.012f, -0.042f}}, 0.02f, 0.002f);
    body.Paint(Steel).Plate({{0.032f, 0.02f}, {0.037f, 0.02f}, {0.04f, -0.014f}, {0.034f, -0.014f}}, 0.008f, 0.001f);
    body.Paint(Steel * 0.7f).Tube(0.16f, 0.2f, 0.048f, 0.01f).Tube(0.2f, 0.222f, 0.048f, 0.014f);
    body.Bore(0.222f, 0.048f, 0.006f);
    body.Paint(Gun).Block(0.045f, 0.15f, 0.06f, 0.09f, 0.024f, 0.003f).Tube(0.05f, 0.13f, 0.104f, 0.015f);
    // Each disc begins half a millimetre inside the tube's end and comes out 1 or 0.5 mm beyond
    // it, so the glass shows on the end faces instead of fighting with them.
    body.Paint(Glass).Tube(0.1295f, 0.131f, 0.104f, 0.012f).Tube(0.049f, 0.0505f, 0.104f, 0.012f);
    // This magazine lies along the top, 2 mm above the body, so it can be lifted off without
    // cutting through anything.
    magazine.Paint(Smoke * 1.3f)
        .Plate({{-0.26f, 0.062f}, {0.045f, 0.062f}, {0.045f, 0.084f}, {-0.255f, 0.084f}}, 0.032f, 0.006f);
    magazine.Paint(Brass);
    // Nine rounds from z = -0.2 to 0.008. They are 0.3 mm wider than the magazine on each side,
    // which makes them look as if seen through its walls.
    for (int i = 0; i < 9; ++i)
        magazine.Box({0, 0.072f, -0.2f + 0.026f * static_cast<float>(i)}, {0.0326f, 0.009f, 0.008f});
    bolt.Paint(Gun).Rod({-0.02f, 0.056f, 0.07f}, {-0.04f, 0.056f, 0.07f}, 0.006f, 8);
    // The port is below and behind the hand, so shells drop out underneath and not to the right as
    // with most others here.
    return Upright(Finish(Hold::Short, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {0, -0.012f, 0.102f},
        {0, 0.048f, 0.228f}, {0, -0.055f, -0.14f}));
}

// The barrel lies above and the magazine tube below it, 5 cm shorter. A band at the end of the
// lower tube joins them: with `front` at 0.52 the tube ends at 0.47 and the band covers 0.458 to
// 0.472. The pump must be centred on the lower tube, at y = 0.037.
void ShotgunBarrels(Smith &smith, float back, float front) {
    smith.Paint(Steel * 0.62f).Tube(back, front, 0.064f, 0.0125f).Tube(back, front - 0.05f, 0.037f, 0.0125f);
    smith.Paint(Gun)
        .Tube(front - 0.06f, front - 0.045f, 0.037f, 0.0145f)
        .Block(front - 0.062f, front - 0.048f, 0.036f, 0.066f, 0.012f, 0.002f);
    smith.Bore(front, 0.064f, 0.0095f);
}

// Drawn around the origin and not at the port, since movements carry it about. At rest it would
// lie in the palm, which is why the player's model hides it and the merged mesh and the pictures
// leave it out.
void LooseShell(Smith &smith) {
    smith.Paint(ShellRed).Tube(-0.018f, 0.03f, 0, 0.0092f, -1, 10);
    smith.Paint(Brass).Tube(-0.03f, -0.018f, 0, 0.0095f, -1, 10).Tube(-0.032f, -0.03f, 0, 0.0108f, -1, 10);
}

Model MakeShotgun() {
    Smith body, pump, shell;
    body.Paint(Wood).Plate({{-0.05f, 0.042f}, {0.022f, 0.03f}, {-0.03f, -0.018f}, {-0.08f, -0.028f}, {-0.34f, -0.062f},
                               {-0.35f, 0.056f}, {-0.12f, 0.054f}},
        0.036f, 0.01f);
    body.Paint(Black).Plate(
        {{-0.35f, -0.064f}, {-0.336f, -0.064f}, {-0.346f, 0.058f}, {-0.36f, 0.058f}}, 0.038f, 0.004f);
    body.Paint(Gun).Plate(
        {{-0.07f, 0.05f}, {-0.02f, 0.024f}, {0.14f, 0.024f}, {0.14f, 0.08f}, {-0.03f, 0.08f}, {-0.06f, 0.072f}}, 0.036f,
        0.006f);
    body.Guard(0.01f, 0.066f, 0.026f, -0.014f, 0.012f);
    ShotgunBarrels(body, 0.14f, 0.52f);
    body.Paint(Brass).Ball({0, 0.079f, 0.51f}, Vec3(0.003f), 4, 6);
    body.Paint(Steel).Box({0.018f, 0.062f, 0.075f}, {0.002f, 0.022f, 0.06f});
    pump.Paint(Wood).Tube(0.2f, 0.34f, 0.037f, 0.023f, -1, 12).Paint(DarkWood);
    // Seven ribs, the last from 0.316 to 0.323, within the wood that ends at 0.34. Their radius is
    // 1.2 mm larger than the wood's.
    for (int i = 0; i < 7; ++i)
        pump.Tube(
            0.214f + 0.017f * static_cast<float>(i), 0.221f + 0.017f * static_cast<float>(i), 0.037f, 0.0242f, -1, 12);
    LooseShell(shell);
    // The support is below the middle of the pump, which spans 0.2 to 0.34. `AddMovements` moves
    // hand and pump from there by the same distance.
    return Finish(Hold::Pump, body, {{"Pump", pump}, {"Shell", shell}}, {0, 0.016f, 0.27f}, {0, 0.064f, 0.525f},
        {0.022f, 0.062f, 0.075f});
}

Model MakeCopShotgun() {
    Smith body, pump, shell;
    body.Paint(Black).Plate(
        {{-0.06f, 0.07f}, {-0.04f, 0.04f}, {-0.28f, -0.02f}, {-0.3f, -0.04f}, {-0.31f, 0.07f}, {-0.29f, 0.078f}},
        0.034f, 0.008f);
    RifleGrip(body, 0.032f);
    body.Paint(Gun).Plate(
        {{-0.06f, 0.034f}, {0.14f, 0.026f}, {0.14f, 0.082f}, {-0.05f, 0.082f}, {-0.06f, 0.076f}}, 0.038f, 0.006f);
    body.Paint(Black).Guard(0.02f, 0.07f, 0.032f, -0.008f, 0.012f);
    ShotgunBarrels(body, 0.14f, 0.46f);
    body.Paint(Black)
        .Rail(-0.04f, 0.12f, 0.082f, 0.02f, 9)
        .Block(-0.03f, -0.018f, 0.088f, 0.104f, 0.022f, 0.002f)
        .Block(0.44f, 0.452f, 0.076f, 0.1f, 0.006f, 0.001f);
    // Spare shells on the left side, a lamp under the muzzle
    for (int i = 0; i < 5; ++i) {
        // The shells stand upright side by side, 22 mm apart. Their centres at x = -0.03 with a
        // radius of 9.2 mm leave them just clear of the receiver's side at -0.019.
        const float z = 0.02f + 0.022f * static_cast<float>(i);
        body.Paint(ShellRed)
            .Rod({-0.03f, 0.028f, z}, {-0.03f, 0.066f, z}, 0.0092f, 8)
            .Paint(Brass)
            .Rod({-0.03f, 0.066f, z}, {-0.03f, 0.078f, z}, 0.0095f, 8);
    }
    pump.Paint(Black * 1.25f)
        .Plate({{0.2f, 0.02f}, {0.215f, 0.01f}, {0.33f, 0.01f}, {0.345f, 0.022f}, {0.345f, 0.05f}, {0.2f, 0.05f}},
            0.046f, 0.01f)
        .Paint(Gun);
    // Takes the colour left by the last `Paint` of the chain above.
    Grooves(pump, 0.215f, 0.33f, 0.016f, 0.044f, 0.0475f, 8);
    LooseShell(shell);
    return Finish(Hold::Pump, body, {{"Pump", pump}, {"Shell", shell}}, {0, 0.01f, 0.27f}, {0, 0.064f, 0.465f},
        {0.022f, 0.062f, 0.075f});
}

// Receiver, grip, buffer tube and sliding stock of the carbine family
void Carbine(Smith &smith, Color receiver, Color furniture) {
    // Shared by the M416 and the M4. It leaves the receiver's colour set, so what is drawn next
    // must paint first.
    smith.Paint(receiver).Plate({{-0.07f, 0.034f}, {0.046f, 0.034f}, {0.05f, 0.014f}, {0.112f, 0.014f},
                                    {0.118f, 0.046f}, {0.118f, 0.092f}, {-0.066f, 0.092f}, {-0.074f, 0.08f}},
        0.034f, 0.005f);
    // The cover of the port is 1 mm thick and lies directly on the receiver's right side, at x =
    // 0.017.
    smith.Paint(Gun).Box({0.0175f, 0.074f, 0.066f}, {0.001f, 0.016f, 0.052f}).Tube(-0.24f, -0.07f, 0.068f, 0.0145f);
    smith.Paint(furniture).Plate(
        {{-0.26f, -0.022f}, {-0.238f, -0.022f}, {-0.19f, 0.04f}, {-0.14f, 0.052f}, {-0.14f, 0.086f}, {-0.262f, 0.088f}},
        0.034f, 0.006f);
    // Ends at z = -0.272 and is the rearmost point of both carbines; `UprightPose` measures the
    // stock by it.
    smith.Paint(Black).Plate(
        {{-0.27f, -0.026f}, {-0.258f, -0.026f}, {-0.26f, 0.09f}, {-0.272f, 0.09f}}, 0.036f, 0.003f);
    // Painted again because the pad has just changed the colour, and the grip takes whatever is
    // set.
    smith.Paint(furniture);
    RifleGrip(smith, 0.029f);
    smith.Paint(receiver).Guard(0.02f, 0.066f, 0.036f, -0.004f, 0.01f);
}

void FlashHider(Smith &smith, float back, float front, float y) {
    // `front` is where the bare barrel ends, not the muzzle. The hider adds 36 mm and widens a
    // little: for the M4 0.42 becomes 0.456, and the muzzle passed to `Finish` is 0.46. Whoever
    // changes `front` has to change that too.
    smith.Paint(Steel * 0.5f)
        .Tube(back, front, y, 0.0085f)
        .Paint(Black)
        .Tube(front, front + 0.036f, y, 0.0115f, 0.0125f, 8);
    smith.Bore(front + 0.036f, y, 0.0065f);
}

Model MakeM416() {
    Smith body, bolt, magazine;
    Carbine(body, Gun, Black);
    body.Paint(Sand).Plate({{0.12f, 0.04f}, {0.33f, 0.042f}, {0.33f, 0.092f}, {0.12f, 0.092f}}, 0.042f, 0.008f);
    body.Paint(Sand * 0.55f);
    // The ribs are 43.2 mm wide on a guard of 42, so they show on both sides.
    Grooves(body, 0.135f, 0.32f, 0.058f, 0.074f, 0.0432f, 6);
    body.Paint(Black).Rail(-0.06f, 0.32f, 0.092f, 0.02f, 18);
    FlashHider(body, 0.33f, 0.4f, 0.068f);
    // Holographic sight and fore grip
    body.Paint(Black)
        .Block(-0.01f, 0.05f, 0.098f, 0.112f, 0.034f, 0.003f)
        .Box({-0.017f, 0.13f, 0.034f}, {0.004f, 0.038f, 0.03f})
        .Box({0.017f, 0.13f, 0.034f}, {0.004f, 0.038f, 0.03f});
    // Closes the frame over the two side walls, leaving the middle open to look through. The red
    // dot floats there at y = 0.13, halfway up the walls.
    body.Box({0, 0.15f, 0.034f}, {0.038f, 0.004f, 0.03f})
        .Paint(ShellRed)
        .Box({0, 0.13f, 0.034f}, {0.002f, 0.002f, 0.001f});
    body.Paint(Black)
        .Plate({{0.21f, 0.042f}, {0.24f, 0.042f}, {0.236f, -0.034f}, {0.21f, -0.034f}}, 0.026f, 0.006f)
        .Block(0.296f, 0.304f, 0.096f, 0.122f, 0.01f, 0.001f);
    bolt.Paint(Gun).Box({0, 0.087f, -0.076f}, {0.024f, 0.006f, 0.009f});
    magazine.Paint(Sand * 0.85f).Magazine(0.08f, 0.03f, -0.115f, 0.058f, 0.023f, 0.016f);
    // The fore grip spans z from 0.21 to 0.24, and the left palm goes to 0.224 inside it.
    return Upright(Finish(Hold::Rifle, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {0, -0.004f, 0.224f},
        {0, 0.068f, 0.44f}, {0.02f, 0.074f, 0.066f}));
}

Model MakeM4() {
    Smith body, bolt, magazine;
    Carbine(body, Gun, Black);
    // Round ribbed hand guard, triangular front sight, carrying handle
    body.Paint(Black * 1.3f).Tube(0.12f, 0.29f, 0.068f, 0.026f, 0.022f, 12).Paint(Black * 0.7f);
    for (int i = 0; i < 7; ++i) {
        // The guard narrows from 26 to 22 mm over 17 cm, about half a millimetre for each step of
        // 21 mm. The ribs shrink by just that much and so stand out by about 1.5 mm from first to
        // last.
        const float z = 0.135f + 0.021f * static_cast<float>(i);
        body.Tube(z, z + 0.007f, 0.068f, 0.0272f - 0.0005f * static_cast<float>(i), -1, 12);
    }
    body.Paint(Gun).Plate({{0.292f, 0.06f}, {0.33f, 0.06f}, {0.322f, 0.122f}, {0.314f, 0.122f}}, 0.01f, 0.002f);
    FlashHider(body, 0.28f, 0.42f, 0.068f);
    // The outline goes up, along and back underneath, which leaves the opening of the handle
    // between it and the receiver.
    body.Paint(Black).Plate({{-0.06f, 0.092f}, {-0.042f, 0.092f}, {-0.034f, 0.116f}, {0.04f, 0.116f}, {0.062f, 0.092f},
                                {0.08f, 0.092f}, {0.056f, 0.13f}, {-0.062f, 0.132f}},
        0.016f, 0.003f);
    bolt.Paint(Gun).Box({0, 0.087f, -0.076f}, {0.024f, 0.006f, 0.009f});
    magazine.Paint(Steel * 0.75f).Magazine(0.08f, 0.03f, -0.11f, 0.058f, 0.022f, 0.016f);
    // No fore grip here, so Under remains. The point is some 4 mm below the guard, where the palm
    // touches it from below.
    return Finish(Hold::Rifle, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {0, 0.04f, 0.2f}, {0, 0.068f, 0.46f},
        {0.02f, 0.074f, 0.066f});
}

Model MakeScar() {
    Smith body, bolt, magazine;
    body.Paint(Sand).Plate(
        {{-0.09f, 0.05f}, {0.31f, 0.05f}, {0.31f, 0.088f}, {0.3f, 0.1f}, {-0.09f, 0.1f}}, 0.04f, 0.006f);
    body.Paint(Sand * 0.82f)
        .Plate({{-0.08f, 0.034f}, {0.05f, 0.034f}, {0.056f, 0.01f}, {0.122f, 0.01f}, {0.128f, 0.05f}, {-0.08f, 0.05f}},
            0.034f, 0.004f);
    // Still painted in the darker sand of the lower receiver.
    RifleGrip(body, 0.03f);
    body.Guard(0.02f, 0.068f, 0.036f, -0.006f, 0.01f);
    // The boot-shaped folding stock with its cheek rest
    body.Paint(Sand * 0.9f)
        .Plate({{-0.29f, -0.034f}, {-0.27f, -0.034f}, {-0.24f, 0.02f}, {-0.15f, 0.034f}, {-0.095f, 0.05f},
                   {-0.095f, 0.094f}, {-0.14f, 0.094f}, {-0.16f, 0.11f}, {-0.27f, 0.11f}, {-0.29f, 0.1f}},
            0.036f, 0.007f);
    body.Paint(Black)
        .Plate({{-0.302f, -0.036f}, {-0.288f, -0.036f}, {-0.288f, 0.1f}, {-0.302f, 0.1f}}, 0.036f, 0.003f)
        .Rail(-0.08f, 0.3f, 0.1f, 0.02f, 17);
    body.Paint(Gun).Box({0.0205f, 0.078f, 0.066f}, {0.001f, 0.02f, 0.056f});
    Grooves(body, 0.17f, 0.3f, 0.06f, 0.072f, 0.0412f, 5);
    FlashHider(body, 0.31f, 0.39f, 0.072f);
    // A sight of two tubes on one axis; the second widens towards the front, and the discs that
    // follow close both ends.
    body.Paint(Black)
        .Tube(0.0f, 0.08f, 0.128f, 0.016f)
        .Tube(0.08f, 0.1f, 0.128f, 0.016f, 0.021f)
        .Block(0.02f, 0.07f, 0.104f, 0.116f, 0.018f, 0.002f);
    body.Paint(Glass).Tube(0.1f, 0.101f, 0.128f, 0.0175f).Tube(-0.001f, 0.0f, 0.128f, 0.0125f);
    body.Paint(Black).Plate({{0.2f, 0.05f}, {0.23f, 0.05f}, {0.226f, -0.026f}, {0.2f, -0.026f}}, 0.026f, 0.006f);
    // The handle begins 2 mm inside the left side, at x = -0.018 against -0.02, so no gap shows,
    // and sticks out 26 mm.
    bolt.Paint(Black).Rod({-0.018f, 0.082f, 0.14f}, {-0.046f, 0.082f, 0.14f}, 0.0055f, 8);
    magazine.Paint(Gun).Magazine(0.09f, 0.026f, -0.112f, 0.058f, 0.024f, 0.012f);
    return Upright(Finish(Hold::Rifle, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {0, 0.002f, 0.215f},
        {0, 0.072f, 0.43f}, {0.022f, 0.078f, 0.066f}));
}

Model MakeSniper() {
    Smith body, bolt, magazine;
    // Stock, grip and fore-end are a single outline, so there is no separate rifle grip as on the
    // others.
    body.Paint(Olive).Plate(
        {{-0.32f, -0.05f}, {-0.2f, -0.04f}, {-0.1f, -0.006f}, {-0.058f, 0.006f}, {-0.04f, -0.03f}, {-0.03f, -0.066f},
            {0.004f, -0.07f}, {0.012f, -0.03f}, {0.03f, 0.018f}, {0.13f, 0.012f}, {0.3f, 0.022f}, {0.31f, 0.046f},
            {-0.08f, 0.056f}, {-0.13f, 0.07f}, {-0.31f, 0.078f}, {-0.325f, 0.06f}},
        0.042f, 0.01f);
    body.Paint(Black)
        .Plate({{-0.336f, -0.052f}, {-0.32f, -0.052f}, {-0.325f, 0.07f}, {-0.34f, 0.07f}}, 0.04f, 0.004f)
        .Guard(0.018f, 0.066f, 0.02f, -0.016f, 0.01f);
    // The receiver's tube and the barrel meet at z = 0.14 on one axis. The barrel narrows from
    // 12.5 to 9.5 mm, and the brake drawn next hides its thin end.
    body.Paint(Gun)
        .Tube(-0.08f, 0.14f, 0.062f, 0.0165f, -1, 12)
        .Paint(Steel * 0.55f)
        .Tube(0.14f, 0.56f, 0.062f, 0.0125f, 0.0095f, 10);
    body.Paint(Black)
        .Tube(0.56f, 0.61f, 0.062f, 0.016f, -1, 8)
        .Box({0, 0.062f, 0.575f}, {0.034f, 0.008f, 0.008f})
        .Box({0, 0.062f, 0.593f}, {0.034f, 0.008f, 0.008f});
    body.Bore(0.61f, 0.062f, 0.0075f);
    // Telescope
    body.Tube(-0.07f, 0.14f, 0.112f, 0.0135f, -1, 12)
        .Tube(0.1f, 0.14f, 0.112f, 0.0135f, 0.024f, 12)
        .Tube(0.14f, 0.19f, 0.112f, 0.024f, -1, 12);
    body.Tube(-0.12f, -0.07f, 0.112f, 0.02f, -1, 12)
        .Rod({0, 0.112f, 0.03f}, {0, 0.138f, 0.03f}, 0.01f, 10)
        .Rod({0, 0.112f, 0.03f}, {0.024f, 0.112f, 0.03f}, 0.009f, 10);
    // The two mounts overlap what they join: the receiver's tube ends at y = 0.0785 and the
    // telescope begins at 0.0985, while they reach from 0.072 to 0.1.
    body.Block(-0.03f, -0.014f, 0.072f, 0.1f, 0.02f, 0.002f).Block(0.066f, 0.082f, 0.072f, 0.1f, 0.02f, 0.002f);
    // The glass comes out 1 mm beyond each end of the telescope and is narrower than the tube
    // there, which leaves a rim.
    body.Paint(Glass).Tube(0.1895f, 0.191f, 0.112f, 0.0205f, -1, 12).Tube(-0.121f, -0.1195f, 0.112f, 0.0165f, -1, 12);
    // Folded legs
    body.Paint(Gun)
        .Rod({0.014f, 0.014f, 0.29f}, {0.02f, 0.02f, 0.47f}, 0.0055f)
        .Rod({-0.014f, 0.014f, 0.29f}, {-0.02f, 0.02f, 0.47f}, 0.0055f)
        .Box({0, 0.016f, 0.29f}, {0.044f, 0.014f, 0.02f});
    // The rod, the handle and its ball are one part, so the whole bolt moves together. The handle
    // points down on the right, where the hand of `ShortReload` works.
    bolt.Paint(Bright)
        .Tube(-0.13f, -0.06f, 0.062f, 0.0095f, -1, 8)
        .Rod({0.008f, 0.062f, -0.03f}, {0.046f, 0.034f, -0.038f}, 0.0045f, 6)
        .Ball({0.05f, 0.031f, -0.039f}, Vec3(0.009f), 6, 8);
    magazine.Paint(Gun).Magazine(0.1f, 0.03f, -0.03f, 0.06f, 0.024f);
    // Its rifle hold would make it automatic. Both places that decide this name the sniper by
    // number.
    return Finish(Hold::Rifle, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {0, 0.004f, 0.21f}, {0, 0.062f, 0.615f},
        {0.018f, 0.07f, 0.03f});
}

Model MakeTaser() {
    Smith body, cartridge;
    body.Paint(Yellow).Plate(
        {{-0.046f, 0.034f}, {-0.05f, 0.066f}, {-0.034f, 0.076f}, {0.086f, 0.072f}, {0.098f, 0.064f}, {0.098f, 0.03f},
            {0.05f, 0.02f}, {0.016f, 0.012f}, {-0.026f, 0.004f}},
        0.036f, 0.008f);
    body.Paint(Black).Plate(
        {{-0.028f, 0.026f}, {0.02f, 0.022f}, {0.014f, -0.03f}, {0.01f, -0.066f}, {-0.038f, -0.068f}, {-0.034f, -0.03f}},
        0.03f, 0.006f);
    body.Guard(0.018f, 0.064f, 0.022f, -0.012f, 0.01f)
        .Plate({{-0.02f, 0.052f}, {0.07f, 0.05f}, {0.07f, 0.06f}, {-0.02f, 0.064f}}, 0.0372f, 0.001f);
    body.Box({0, 0.078f, -0.03f}, {0.014f, 0.006f, 0.008f}).Box({0, 0.076f, 0.08f}, {0.004f, 0.006f, 0.006f});
    // The cartridge before the muzzle plays the part of a magazine; under this name the ordinary
    // reload finds it.
    cartridge.Paint(Black * 1.4f)
        .Block(0.098f, 0.132f, 0.03f, 0.066f, 0.032f, 0.004f)
        .Paint(Yellow)
        .Box({0.008f, 0.048f, 0.1325f}, {0.012f, 0.024f, 0.002f});
    // Two yellow doors side by side, with the contacts sticking out 5 mm between them. There is no
    // bore, and the flash starts just ahead of the contacts.
    cartridge.Box({-0.008f, 0.048f, 0.1325f}, {0.012f, 0.024f, 0.002f})
        .Paint(Bright)
        .Rod({0, 0.056f, 0.132f}, {0, 0.056f, 0.138f}, 0.002f)
        .Rod({0, 0.04f, 0.132f}, {0, 0.04f, 0.138f}, 0.002f);
    return Finish(Hold::Pistol, body, {{"Magazine", cartridge}}, {-0.028f, -0.028f, 0.012f}, {0, 0.048f, 0.14f},
        {0, 0.05f, 0.1f});
}

Model MakeAk47u() {
    Smith body, bolt, magazine;
    body.Paint(Gun).Plate({{-0.09f, 0.034f}, {0.15f, 0.034f}, {0.15f, 0.072f}, {-0.09f, 0.072f}}, 0.034f, 0.004f);
    // The cover begins 2 mm below the receiver's top, so the seam is closed.
    body.Paint(Gun * 1.25f)
        .Plate({{-0.086f, 0.07f}, {0.13f, 0.07f}, {0.13f, 0.09f}, {-0.07f, 0.094f}, {-0.086f, 0.084f}}, 0.032f, 0.008f);
    body.Paint(Wood)
        .Plate({{0.152f, 0.036f}, {0.25f, 0.044f}, {0.25f, 0.066f}, {0.152f, 0.07f}}, 0.042f, 0.009f)
        .Plate({{0.152f, 0.073f}, {0.24f, 0.073f}, {0.24f, 0.094f}, {0.156f, 0.096f}}, 0.032f, 0.008f);
    body.Plate(
        {{-0.018f, 0.036f}, {0.022f, 0.036f}, {0.006f, -0.03f}, {0.0f, -0.06f}, {-0.034f, -0.056f}, {-0.026f, -0.01f}},
        0.028f, 0.006f);
    body.Paint(Gun).Guard(0.02f, 0.072f, 0.036f, -0.004f, 0.01f);
    body.Paint(Steel * 0.6f)
        .Tube(0.25f, 0.3f, 0.056f, 0.0095f)
        .Paint(Gun)
        .Tube(0.3f, 0.345f, 0.056f, 0.017f)
        .Tube(0.345f, 0.37f, 0.056f, 0.017f, 0.022f);
    body.Bore(0.37f, 0.056f, 0.012f);
    body.Paint(Gun)
        .Block(0.255f, 0.27f, 0.06f, 0.118f, 0.01f, 0.002f)
        .Block(0.13f, 0.15f, 0.09f, 0.104f, 0.02f, 0.002f);
    // Skeleton stock
    body.Plate({{-0.092f, 0.064f}, {-0.27f, 0.058f}, {-0.27f, 0.05f}, {-0.092f, 0.054f}}, 0.014f, 0.002f)
        .Plate({{-0.092f, 0.044f}, {-0.27f, -0.026f}, {-0.27f, -0.036f}, {-0.092f, 0.034f}}, 0.014f, 0.002f);
    body.Plate({{-0.282f, -0.044f}, {-0.268f, -0.044f}, {-0.266f, 0.064f}, {-0.28f, 0.064f}}, 0.026f, 0.003f);
    bolt.Paint(Steel)
        .Box({0.017f, 0.076f, 0.07f}, {0.002f, 0.012f, 0.07f})
        .Rod({0.016f, 0.076f, 0.084f}, {0.044f, 0.078f, 0.08f}, 0.005f, 6);
    // The most strongly bent magazine of all here, 0.062 in the last argument.
    magazine.Paint({0.5f, 0.2f, 0.07f}).Magazine(0.1f, 0.036f, -0.125f, 0.056f, 0.024f, 0.062f);
    return Finish(Hold::Rifle, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {0, 0.03f, 0.2f}, {0, 0.056f, 0.376f},
        {0.02f, 0.08f, 0.06f});
}

Model MakeGrenadeGun() {
    Smith body, drum, shell;
    // Three blocks leave a gap from z = 0.03 to 0.132 for the drum, bridged only at the top. The
    // drum is 10 cm long and sits at 0.082, so it has about 2 mm to spare behind.
    body.Paint(Gun)
        .Block(-0.1f, 0.03f, 0.036f, 0.11f, 0.04f, 0.006f)
        .Block(0.03f, 0.15f, 0.108f, 0.128f, 0.03f, 0.004f)
        .Block(0.132f, 0.152f, 0.02f, 0.11f, 0.05f, 0.006f);
    body.Paint(Olive * 0.8f)
        .Tube(0.15f, 0.33f, 0.085f, 0.0265f, -1, 14)
        .Paint(Black)
        .Tube(0.32f, 0.336f, 0.085f, 0.0295f, -1, 14);
    body.Bore(0.336f, 0.085f, 0.021f);
    body.Paint(Black);
    RifleGrip(body, 0.032f);
    body.Guard(0.02f, 0.07f, 0.036f, -0.006f, 0.012f);
    body.Plate({{0.2f, 0.062f}, {0.232f, 0.062f}, {0.228f, -0.03f}, {0.2f, -0.03f}}, 0.03f, 0.007f)
        .Paint(Gun)
        .Tube(-0.24f, -0.1f, 0.076f, 0.013f);
    body.Paint(Black).Plate(
        {{-0.27f, -0.02f}, {-0.25f, -0.02f}, {-0.2f, 0.055f}, {-0.2f, 0.095f}, {-0.27f, 0.1f}}, 0.036f, 0.006f);
    body.Block(0.02f, 0.07f, 0.128f, 0.14f, 0.026f, 0.002f).Ring({0, 0.157f, 0.05f}, 0.018f, 0.004f, NoRotation, 14, 5);
    // The height of the drum's axis. The drum is drawn about the origin and moved here by its
    // pivot, so that turning the part spins it in place.
    const Vec3 axis{0, 0.066f, 0};
    drum.Paint(Olive).Tube(-0.05f, 0.05f, 0, 0.047f, -1, 12).Paint(Steel * 0.6f).Tube(-0.051f, 0.051f, 0, 0.01f);
    for (int i = 0; i < 6; ++i) {
        // Six chambers 60 degrees apart, the first at the top. Number 0 lies at (0, 0.03), number
        // 1 at 150 degrees, about (-0.026, 0.015).
        const float angle = Pi / 3 * static_cast<float>(i) + Pi / 2;
        const Vec3 place(0.03f * std::cos(angle), 0.03f * std::sin(angle), 0);
        // The brass ends stand 1.5 mm out of the front face. Neighbours are 3 cm apart and 2.5 cm
        // wide, so they don't touch.
        drum.Paint(Brass).Rod(place + Vec3(0, 0, 0.049f), place + Vec3(0, 0, 0.0515f), 0.0125f, 8);
        // A rib at each chamber, pushed out to 0.03 * 1.56 = 0.047, the drum's radius, so half its
        // height stands out. The turn by angle - 90 keeps its thin side facing outwards; at the
        // top that is no turn at all.
        drum.Paint(Olive * 0.6f)
            .Box(
                Vec3(place.x, place.y, 0) * 1.56f, {0.012f, 0.004f, 0.08f}, AngleAxis(angle * ToDegrees - 90, Forward));
    }
    // Also serves as the grenade in flight, so it has to look complete from all sides. It is drawn
    // about its own centre line for the same reason.
    shell.Paint(Olive * 1.3f)
        .Ball({0, 0, 0.02f}, {0.018f, 0.018f, 0.028f}, 6, 10)
        .Paint(Brass)
        .Tube(-0.03f, 0.02f, 0, 0.018f);
    Model model = Finish(Hold::Rifle, body, {{"Drum", drum}, {"Shell", shell}}, {0, -0.002f, 0.216f},
        {0, 0.085f, 0.34f}, {0, 0.066f, 0.05f});
    // Place 0 is the drum because it comes first in the list above; a new part before it would
    // take the pivot instead. The sum is (0, 0.066, 0.082).
    model.parts[0].pivot = axis + Vec3(0, 0, 0.082f);
    return Upright(model);
}

Model MakeGrenade() {
    Smith body, lever, pin;
    // An ellipsoid, higher than wide. Its centre is at (0, -0.004, 0.014), and all that follows is
    // placed about the same upright axis at z = 0.014.
    body.Paint(Olive * 1.15f).Ball({0, -0.004f, 0.014f}, {0.031f, 0.037f, 0.031f}, 10, 14).Paint(Olive * 0.75f);
    // Three hoops lie on the surface. At height y the ellipsoid's radius is 0.031 * sqrt(1 - y² /
    // 0.037²), which gives 0.031 in the middle and about 0.028 at 16 mm above and below. Another
    // size of body needs the same two numbers changed here. A ring faces along z unless turned,
    // hence the 90 degrees about x.
    for (int i = -1; i <= 1; ++i) {
        const float y = 0.016f * static_cast<float>(i);
        body.Ring({0, y - 0.004f, 0.014f}, 0.031f * std::sqrt(1 - y * y / (0.037f * 0.037f)), 0.0016f,
            AngleAxis(90, Right), 16, 4);
    }
    body.Paint(Yellow * 0.8f).Ring({0, 0.022f, 0.014f}, 0.0225f, 0.0022f, AngleAxis(90, Right), 16, 4);
    body.Paint(Steel).Rod({0, 0.028f, 0.014f}, {0, 0.05f, 0.014f}, 0.0105f, 10);
    lever.Paint(Steel * 0.85f)
        .Plate({{-0.002f, 0.05f}, {0.026f, 0.054f}, {0.05f, 0.03f}, {0.052f, -0.012f}, {0.049f, -0.012f},
                   {0.046f, 0.028f}, {0.025f, 0.049f}, {-0.002f, 0.046f}},
            0.012f, 0.001f);
    pin.Paint(Bright)
        .Rod({-0.018f, 0.046f, 0.014f}, {0.014f, 0.046f, 0.014f}, 0.0016f)
        .Ring({-0.03f, 0.046f, 0.014f}, 0.012f, 0.0015f, NoRotation, 16, 5);
    // The support is the centre of the pin's ring. `SupportOf` ignores it for this hold and lets
    // the left hand hang.
    return Finish(Hold::Ball, body, {{"Lever", lever}, {"Pin", pin}}, {-0.03f, 0.046f, 0.014f}, {0, 0, 0.03f},
        {0, 0.05f, 0.014f});
}

Model MakeStunGrenade() {
    Smith body, lever, pin;
    // With six sides the caps come out hexagonal; the body between them has fourteen and looks
    // round.
    body.Paint(Steel * 0.85f)
        .Rod({0, -0.052f, 0.014f}, {0, 0.03f, 0.014f}, 0.0205f, 14)
        .Paint(Gun)
        .Rod({0, -0.06f, 0.014f}, {0, -0.046f, 0.014f}, 0.0255f, 6)
        .Rod({0, 0.024f, 0.014f}, {0, 0.038f, 0.014f}, 0.0255f, 6);
    // Eight columns of three make 24 vents. They are dark discs and not holes: each begins inside
    // the body and ends at a radius of 21.2 mm, 0.7 outside its surface.
    for (int i = 0; i < 8; ++i) {
        const float angle = Pi / 4 * static_cast<float>(i);
        for (float y : {-0.03f, -0.008f, 0.014f}) {
            const Vec3 out(std::cos(angle), 0, std::sin(angle));
            body.Paint(Black).Rod(Vec3(0, y, 0.014f) + out * 0.018f, Vec3(0, y, 0.014f) + out * 0.0212f, 0.005f, 6);
        }
    }
    body.Paint(Glass * 1.4f)
        .Rod({0, -0.021f, 0.014f}, {0, -0.017f, 0.014f}, 0.021f, 14)
        .Paint(Steel)
        .Rod({0, 0.038f, 0.014f}, {0, 0.056f, 0.014f}, 0.0095f, 10);
    // Lever and pin are built like those of the other grenade, only higher, as this body is
    // taller. The pin's height must match the support passed to `Finish`.
    lever.Paint(Steel * 0.8f)
        .Plate({{-0.002f, 0.056f}, {0.026f, 0.058f}, {0.044f, 0.036f}, {0.046f, -0.03f}, {0.043f, -0.03f},
                   {0.04f, 0.034f}, {0.025f, 0.053f}, {-0.002f, 0.052f}},
            0.012f, 0.001f);
    pin.Paint(Bright)
        .Rod({-0.018f, 0.051f, 0.014f}, {0.014f, 0.051f, 0.014f}, 0.0016f)
        .Ring({-0.03f, 0.051f, 0.014f}, 0.012f, 0.0015f, NoRotation, 16, 5);
    return Finish(Hold::Ball, body, {{"Lever", lever}, {"Pin", pin}}, {-0.03f, 0.051f, 0.014f}, {0, 0, 0.03f},
        {0, 0.055f, 0.014f});
}

Model MakeG36c() {
    Smith body, bolt, magazine;
    body.Paint(Black * 1.15f)
        .Plate({{-0.09f, 0.036f}, {0.05f, 0.03f}, {0.06f, 0.01f}, {0.13f, 0.01f}, {0.14f, 0.04f}, {0.14f, 0.088f},
                   {-0.08f, 0.088f}, {-0.09f, 0.076f}},
            0.04f, 0.007f);
    // The trailing `Paint` is for the ribs on the next line.
    body.Plate({{0.14f, 0.036f}, {0.275f, 0.046f}, {0.275f, 0.08f}, {0.14f, 0.088f}}, 0.046f, 0.01f).Paint(Gun);
    Grooves(body, 0.155f, 0.265f, 0.056f, 0.07f, 0.0472f, 4);
    body.Paint(Black);
    RifleGrip(body, 0.031f);
    body.Guard(0.02f, 0.07f, 0.036f, -0.006f, 0.012f);
    // Carrying bridge with rail
    body.Paint(Black * 1.15f)
        .Plate({{-0.076f, 0.086f}, {-0.052f, 0.086f}, {-0.046f, 0.112f}, {0.15f, 0.112f}, {0.158f, 0.086f},
                   {0.178f, 0.086f}, {0.168f, 0.124f}, {-0.072f, 0.124f}},
            0.026f, 0.004f);
    body.Paint(Gun).Rail(-0.06f, 0.16f, 0.124f, 0.02f, 11);
    FlashHider(body, 0.275f, 0.33f, 0.062f);
    // Stock with a large window
    body.Paint(Black * 1.15f)
        .Plate({{-0.09f, 0.084f}, {-0.27f, 0.084f}, {-0.28f, -0.04f}, {-0.262f, -0.04f}, {-0.255f, 0.062f},
                   {-0.09f, 0.066f}},
            0.026f, 0.005f);
    // A lower strut that leaves the window open between itself and the frame above.
    body.Plate({{-0.092f, 0.042f}, {-0.262f, -0.018f}, {-0.262f, -0.034f}, {-0.092f, 0.028f}}, 0.022f, 0.004f);
    bolt.Paint(Gun).Block(0.05f, 0.08f, 0.09f, 0.1f, 0.01f, 0.002f);
    magazine.Paint(Smoke * 0.9f).Magazine(0.095f, 0.028f, -0.115f, 0.056f, 0.023f, 0.04f).Paint(Brass * 0.8f);
    // Four rounds seen through the walls, 0.3 mm wider than the magazine on each side. Their z
    // grows with the square of i, by 0, 4, 16 and 36 mm, to follow the forward bend.
    for (int i = 0; i < 4; ++i)
        magazine.Box({0, -0.01f - 0.022f * static_cast<float>(i), 0.096f + 0.004f * static_cast<float>(i * i)},
            {0.0236f, 0.007f, 0.03f});
    return Finish(Hold::Rifle, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {0, 0.024f, 0.205f}, {0, 0.062f, 0.37f},
        {0.022f, 0.07f, 0.06f});
}

Model MakeUmp() {
    Smith body, bolt, magazine;
    // The outline dips to y = -0.01 between z = 0.062 and 0.108. That is the well the magazine
    // goes into; it spans about 0.068 to 0.102, so it fits with some room.
    body.Paint(Gun * 1.2f)
        .Plate({{-0.1f, 0.034f}, {0.056f, 0.034f}, {0.062f, -0.01f}, {0.108f, -0.01f}, {0.114f, 0.034f}, {0.2f, 0.034f},
                   {0.216f, 0.05f}, {0.216f, 0.082f}, {0.2f, 0.092f}, {-0.09f, 0.092f}, {-0.1f, 0.082f}},
            0.042f, 0.007f);
    body.Paint(Black);
    RifleGrip(body, 0.032f);
    body.Guard(0.02f, 0.064f, 0.036f, -0.006f, 0.012f);
    body.Paint(Black)
        .Rail(-0.05f, 0.06f, 0.092f, 0.02f, 7)
        .Box({0.0215f, 0.052f, 0.162f}, {0.002f, 0.016f, 0.07f})
        .Box({-0.0215f, 0.052f, 0.162f}, {0.002f, 0.016f, 0.07f});
    body.Block(-0.086f, -0.07f, 0.092f, 0.11f, 0.02f, 0.002f)
        .Ring({0, 0.108f, 0.19f}, 0.012f, 0.003f, NoRotation, 14, 5);
    body.Paint(Steel * 0.6f).Tube(0.216f, 0.26f, 0.064f, 0.0105f).Bore(0.26f, 0.064f, 0.007f);
    body.Paint(Black).Plate({{0.15f, 0.036f}, {0.178f, 0.036f}, {0.176f, -0.04f}, {0.15f, -0.04f}}, 0.026f, 0.006f);
    body.Paint(Gun).Plate(
        {{-0.1f, 0.078f}, {-0.27f, 0.078f}, {-0.276f, -0.036f}, {-0.26f, -0.036f}, {-0.256f, 0.06f}, {-0.1f, 0.062f}},
        0.018f, 0.003f);
    body.Plate({{-0.1f, 0.044f}, {-0.262f, -0.012f}, {-0.262f, -0.026f}, {-0.1f, 0.032f}}, 0.016f, 0.003f);
    bolt.Paint(Steel).Rod({-0.016f, 0.082f, 0.12f}, {-0.042f, 0.088f, 0.12f}, 0.0055f, 8);
    magazine.Paint(Black * 1.3f).Magazine(0.085f, 0.0f, -0.155f, 0.034f, 0.026f).Paint(Brass * 0.8f);
    // This magazine is straight, so only y changes from round to round, from -0.03 down to -0.118.
    for (int i = 0; i < 5; ++i)
        magazine.Box({0, -0.03f - 0.022f * static_cast<float>(i), 0.085f}, {0.0266f, 0.008f, 0.012f});
    return Upright(Finish(Hold::Rifle, body, {{"Bolt", bolt}, {"Magazine", magazine}}, {0, -0.004f, 0.164f},
        {0, 0.064f, 0.266f}, {0.023f, 0.07f, 0.04f}));
}

Model MakeHandcuffs() {
    Smith first, second;
    // `side` is 1 or -1 and mirrors a cuff along z. The ring is turned to face sideways; its inner
    // edge at 0.018 lies within the small link, which spans 0.01 to 0.022, so the two hang
    // together.
    const auto cuff = [](Smith &smith, float side) {
        const Vec3 centre(0, 0.0f, 0.052f * side);
        const Quat flat = AngleAxis(90, Up);
        smith.Paint(Bright).Ring(centre, 0.034f, 0.0045f, flat, 22, 6);
        smith.Paint(Steel)
            .Block(0.052f * side - 0.012f, 0.052f * side + 0.012f, -0.044f, -0.026f, 0.012f, 0.003f)
            .Paint(Bright)
            .Ring({0, 0, 0.016f * side}, 0.006f, 0.0018f, flat, 10, 5);
    };
    cuff(first, 1);
    cuff(second, -1);
    // The middle links of the chain belong to the second cuff and move with it.
    second.Ring({0, 0, 0.004f}, 0.006f, 0.0018f, AngleAxis(90, Right), 10, 5)
        .Ring({0, 0, -0.006f}, 0.006f, 0.0018f, AngleAxis(90, Up), 10, 5);
    // The first cuff is the body and the second a part, so they can be moved apart. Nothing is
    // thrown out, so the port is zero.
    return Finish(Hold::Cuffs, first, {{"Second", second}}, {-0.03f, 0, -0.06f}, {0, 0, 0.08f}, Zero);
}

}

// Compares whole names and returns the first match, or null if the weapon has no such part.
// Callers use null to tell weapons apart, so they must test for it. The result points into the
// model and lives as long as it does.
const Model::Part *Model::Find(std::string_view name) const {
    for (const Part &part : parts)
        if (part.name == name) return &part;
    return nullptr;
}

const Model &ModelOf(int weapon) {
    // The place in this list is the weapon's number, with an empty model for number 0. The
    // compiler doesn't notice two entries swapped or one left out at the end, so the order must be
    // kept by hand. All are built once, at the first call; later calls only look up, and a number
    // outside the table makes `at` throw.
    static const std::array<Model, weapon::Count> models{Model(), MakeGlock(), MakePistol2(), MakeDeagle(),
        MakeMicroSmg(), MakeMp7(), MakeMp5(), MakeR90(), MakeShotgun(), MakeCopShotgun(), MakeM416(), MakeM4(),
        MakeScar(), MakeSniper(), MakeTaser(), MakeAk47u(), MakeGrenadeGun(), MakeGrenade(), MakeStunGrenade(),
        MakeG36c(), MakeUmp(), MakeHandcuffs()};
    return models.at(static_cast<std::size_t>(weapon));
}

std::shared_ptr<Mesh> InOnePiece(int weapon) {
    // Made when first asked for and then shared by all who carry that weapon, so nobody may change
    // the mesh.
    static OnceEach<std::shared_ptr<Mesh>, weapon::Count> made;
    return made.Get(weapon, [](int number) {
        const Model &model = ModelOf(number);
        // Needs a weapon with a body, so not number 0.
        std::vector<std::pair<const Mesh *, Mat4>> pieces{{model.body.get(), Mat4(1)}};
        for (const Model::Part &part : model.parts)
            if (part.name != "Shell" && part.name != "Pump")
                pieces.emplace_back(part.mesh.get(), glm::translate(Mat4(1), part.pivot));
        return Mesh::Merge(pieces);
    });
}

std::shared_ptr<Material> Metal() {
    // One material for all weapons. Their colours are painted into the meshes, so it sets only the
    // shine.
    static const auto metal = [] {
        auto made = std::make_shared<Material>(Material::Kind::Lit);
        made->shine = 0.45f;
        return made;
    }();
    return metal;
}

std::vector<std::pair<std::shared_ptr<const Mesh>, Mat4>> ForPicture(int weapon, float turn) {
    const Model &model = ModelOf(weapon);
    // The viewer stands at the weapon's right side and looks towards -x
    const Mat4 side(Vec4(0, 0, -1, 0), Vec4(0, 1, 0, 0), Vec4(1, 0, 0, 0), Vec4(0, 0, 0, 1));
    // Applied after the side view. A `turn` of 30 degrees turns the weapon by 30 about the upright
    // axis and tips it by -15; with zero it is a plain side view.
    const Mat4 view = glm::mat4_cast(FromAngles(-turn * 0.5f, turn, 0)) * side;
    std::vector<std::pair<std::shared_ptr<const Mesh>, Mat4>> pieces;
    // Number 0 has neither body nor parts and gives an empty list.
    if (model.body) pieces.emplace_back(model.body, view);
    for (const Model::Part &part : model.parts)
        if (part.name != "Shell") pieces.emplace_back(part.mesh, view * glm::translate(Mat4(1), part.pivot));
    return pieces;
}

}
