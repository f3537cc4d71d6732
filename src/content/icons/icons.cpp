/*
 * Builds the interface's pictures in code at run time and hands them out as shared sprites. Small
 * symbols are described as chains of Glyph shapes, drawn into one large texture by DrawSheet and
 * cut out of it by Get. Larger pictures are computed pixel by pixel through Painted, and weapon
 * pictures come from their 3D models through PhotographWeapon. Results are kept in function-local
 * statics, so the first request for a picture pays for its making and later ones get the same
 * object. The sprite sheets for text are assembled from these sprites, and there a picture's
 * position in the list matters as much as the picture.
 */
#include "content/icons/icons.h"

#include "content/icons/glyph.h"
#include "content/icons/sketch.h"
#include "content/once_each.h"
#include "content/weapons/models.h"
#include "core/weapons.h"
#include "engine/jobs.h"
#include "engine/random.h"

#include <map>

namespace content::icons {

namespace {

// Icon number i lives at column i % Columns and row i / Columns. Icon 30 is therefore at column 6,
// row 2, and its cell starts at pixel (576, 192). DrawSheet and Get both work this out for
// themselves, so a change to the layout has to be made in both.
constexpr int Cell = 96, Columns = 12;
constexpr Color White{}, Gold{1, 0.8f, 0.2f}, Red{0.95f, 0.25f, 0.22f}, Green{0.4f, 0.85f, 0.4f},
    Grey{0.62f, 0.64f, 0.68f}, Dark{0.16f, 0.17f, 0.2f};

// Cartridge standing upright
void Bullet(Glyph &glyph, Vec2 foot, float width, float height) {
    // The foot is the middle of the bottom edge, and the body grows upwards from it. The outline
    // is given once round: straight sides up to 55% of the height, then narrowing to a point at
    // the top.
    const float w = width / 2;
    glyph.Area(
        {foot + Vec2(-w, 0), foot + Vec2(w, 0), foot + Vec2(w, height * 0.55f), foot + Vec2(w * 0.75f, height * 0.8f),
            foot + Vec2(0, height), foot + Vec2(-w * 0.75f, height * 0.8f), foot + Vec2(-w, height * 0.55f)},
        0.02f);
    // The two grooves are 1.4 times as wide as the body, so they cut cleanly through both sides. A
    // cut removes whatever already stands there, so bullets set side by side need a gap: in Fire
    // they are 0.5 apart and each groove reaches 0.25 from its middle, short of the neighbour's
    // edge at 0.32. Add at the end hands the glyph back ready for painting.
    glyph.Cut()
        .Bar(foot + Vec2(0, height * 0.5f), {width * 1.4f, 0.045f}, 0)
        .Bar(foot + Vec2(0, height * 0.12f), {width * 1.4f, 0.04f}, 0)
        .Add();
}

// Sets neither ink nor painting mode, so the same shape can serve as a stamp or as a cutter, which
// the People icon relies on. Everything scales with the size except the corner rounding. With size
// 1 the figure runs from 0.6 below the given point to 0.68 above it.
void Bust(Glyph &glyph, Vec2 at, float size) {
    glyph.Disc(at + Vec2(0, 0.38f) * size, 0.3f * size);
    glyph.Area({at + Vec2(-0.52f, -0.6f) * size, at + Vec2(-0.46f, -0.2f) * size, at + Vec2(-0.24f, -0.04f) * size,
                   at + Vec2(0.24f, -0.04f) * size, at + Vec2(0.46f, -0.2f) * size, at + Vec2(0.52f, -0.6f) * size},
        0.05f);
}

// The corners run once round from the top middle, down the right side and back up the left, with
// each right-hand corner mirrored on the left. Like Bust, it keeps the glyph's current ink and
// mode.
void ShieldShape(Glyph &glyph, float size) {
    glyph.Area({Vec2(0, 0.88f) * size, Vec2(0.36f, 0.7f) * size, Vec2(0.7f, 0.64f) * size, Vec2(0.68f, 0.0f) * size,
                   Vec2(0.48f, -0.44f) * size, Vec2(0, -0.86f) * size, Vec2(-0.48f, -0.44f) * size,
                   Vec2(-0.68f, 0.0f) * size, Vec2(-0.7f, 0.64f) * size, Vec2(-0.36f, 0.7f) * size},
        0.04f);
}

void CarSide(Glyph &glyph, Vec2 at, float size) {
    // Turns the car's own coordinates into glyph coordinates, so that one set of numbers serves
    // the full-size car and the smaller ones that leave room for an arrow, a plus or a cross.
    const auto p = [&](float x, float y) { return at + Vec2(x, y) * size; };
    glyph.Area({p(-0.86f, -0.2f), p(-0.84f, 0.1f), p(-0.5f, 0.18f), p(-0.26f, 0.48f), p(0.28f, 0.48f), p(0.52f, 0.18f),
                   p(0.84f, 0.08f), p(0.88f, -0.2f)},
        0.04f);
    // The order from here on matters, because a cut only affects what has been painted before it:
    // windows and wheel arches are taken out of the body first, then the wheels are painted into
    // the arches, and last the hubs are cut out of the wheels.
    glyph.Cut()
        .Area({p(-0.34f, 0.18f), p(-0.18f, 0.37f), p(-0.04f, 0.37f), p(-0.04f, 0.18f)}, 0.01f)
        .Area({p(0.05f, 0.18f), p(0.05f, 0.37f), p(0.22f, 0.37f), p(0.37f, 0.18f)}, 0.01f);
    // Still cutting, since the mode set in the chain above stays with the glyph across statements.
    // The arch radius of 0.25 against the wheel's 0.18 leaves a clear gap that keeps the wheel
    // apart from the body.
    glyph.Disc(p(-0.48f, -0.22f), 0.25f * size).Disc(p(0.48f, -0.22f), 0.25f * size).Add();
    glyph.Disc(p(-0.48f, -0.24f), 0.18f * size)
        .Disc(p(0.48f, -0.24f), 0.18f * size)
        .Cut()
        .Disc(p(-0.48f, -0.24f), 0.07f * size)
        .Disc(p(0.48f, -0.24f), 0.07f * size)
        .Add();
}

// Two discs make the upper lobes, and a four-cornered area fills the space between them and runs
// down to the tip. The area's upper corners lie inside the discs, so no seam shows. The tip is
// 0.76 times the size below the given point.
void Heart(Glyph &glyph, Vec2 at, float size) {
    glyph.Disc(at + Vec2(-0.33f, 0.26f) * size, 0.38f * size).Disc(at + Vec2(0.33f, 0.26f) * size, 0.38f * size);
    glyph.Area({at + Vec2(-0.66f, 0.1f) * size, at + Vec2(0, 0.4f) * size, at + Vec2(0.66f, 0.1f) * size,
                   at + Vec2(0, -0.76f) * size},
        0.03f);
}

// Stays left of x = -0.12, which leaves the right side free for the waves of Sound or the cross of
// SoundOff.
void Speaker(Glyph &glyph) {
    glyph.Area(
        {{-0.8f, -0.24f}, {-0.5f, -0.24f}, {-0.12f, -0.62f}, {-0.12f, 0.62f}, {-0.5f, 0.24f}, {-0.8f, 0.24f}}, 0.04f);
}

void Trophy(Glyph &glyph) {
    // Each handle is 240 degrees of a circle with its opening turned towards the cup. The right
    // one runs from -120 to 120 rather than from 240 to 480, which is the same arc; the start has
    // to be the smaller number.
    glyph.Arc({-0.46f, 0.38f}, 0.24f, 0.07f, 60, 300).Arc({0.46f, 0.38f}, 0.24f, 0.07f, -120, 120);
    glyph.Area(
        {{-0.46f, 0.78f}, {0.46f, 0.78f}, {0.42f, 0.2f}, {0.16f, -0.16f}, {-0.16f, -0.16f}, {-0.42f, 0.2f}}, 0.05f);
    glyph.Bar({0, -0.34f}, {0.16f, 0.4f}).Bar({0, -0.64f}, {0.8f, 0.22f});
}

void DoorFrame(Glyph &glyph) {
    // The frame is an open path without a lower side; the wider line beneath is the floor. The
    // closed door's leaf is 0.8 wide and leaves a gap of 0.06 to the frame on both sides, so
    // changing the frame's position or thickness means adjusting the leaf as well.
    glyph.Path({{-0.56f, -0.78f}, {-0.56f, 0.8f}, {0.5f, 0.8f}, {0.5f, -0.78f}}, 0.07f)
        .Line({-0.8f, -0.8f}, {0.8f, -0.8f}, 0.06f);
}

void Wheel(Glyph &glyph, Vec2 at, float size) {
    glyph.Ring(at, 0.72f * size, 0.1f * size)
        .Disc(at, 0.2f * size)
        .Line(at + Vec2(-0.66f, 0.06f) * size, at + Vec2(0.66f, 0.06f) * size, 0.09f * size)
        .Line(at, at + Vec2(0, -0.66f) * size, 0.09f * size);
}

void Pedal(Glyph &glyph, Vec2 size, int grooves) {
    glyph.Bar({0, 0}, size, 0.14f).Cut();
    for (int i = 0; i < grooves; ++i) {
        // Dividing by grooves + 1 makes the space above the first groove and below the last equal
        // to the spacing between them. With a height of 1.6 and five grooves, the middles run from
        // 0.53 down to -0.53 in steps of 0.27.
        const float y = size.y * (0.5f - (static_cast<float>(i) + 1) / (static_cast<float>(grooves) + 1));
        glyph.Bar({0, y}, {size.x * 0.64f, 0.07f}, 0.03f);
    }
    glyph.Add();
}

// The body's upper edge is at y = 0.18. Closed, the shackle is a full half circle resting on it;
// open, the half circle is raised by 0.12 and its right end stops at 20 degrees, about y = 0.46,
// well clear of the body.
void Padlock(Glyph &glyph, bool open) {
    glyph.Bar({0, -0.3f}, {1.16f, 0.96f}, 0.12f)
        .Arc({open ? -0.0f : 0.0f, open ? 0.34f : 0.22f}, 0.34f, 0.09f, open ? 20 : 0, 180);
    // Raising the shackle would also lift its left end off the body, so this line carries it from
    // y = 0.34 down to 0.1, which is inside the body again.
    if (open) glyph.Line({-0.34f, 0.34f}, {-0.34f, 0.1f}, 0.09f);
    glyph.Cut().Disc({0, -0.22f}, 0.13f).Line({0, -0.22f}, {0, -0.5f}, 0.055f).Add();
}

// Sets the ink and leaves it set, so anything painted afterwards would have this colour too. The
// star is a hole rather than a second colour, which lets the background show through.
void Badge(Glyph &glyph, Color color) {
    glyph.Ink(color)
        .Area({{0, 0.9f}, {0.78f, 0.45f}, {0.78f, -0.45f}, {0, -0.9f}, {-0.78f, -0.45f}, {-0.78f, 0.45f}}, 0.04f)
        .Cut()
        .Star({0, -0.02f}, 0.5f, 0.22f)
        .Add();
}

// The drawing methods return a reference to the local glyph, and returning by value copies it
// before the local one ends; a reference as return type would dangle. Helpers such as CarSide
// return nothing, so their cases return g separately. Icon::Count and values outside the enum give
// an empty glyph.
Glyph Draw(Icon icon) {
    Glyph g;
    switch (icon) {
    case Icon::Disc:
        return g.Disc({0, 0}, 0.97f);
    case Icon::Ring:
        return g.Ring({0, 0}, 0.9f, 0.06f);
    case Icon::Knob:
        return g.Disc({0, 0}, 0.95f).Cut().Ring({0, 0}, 0.74f, 0.025f);
    case Icon::StickBase:
        g.Ring({0, 0}, 0.92f, 0.045f);
        for (Vec2 way : {Vec2(0, 1), Vec2(1, 0), Vec2(0, -1), Vec2(-1, 0)}) {
            // The direction turned a quarter to the left. For the way up, (0, 1), it is (-1, 0),
            // and the three points become (-0.13, 0.62), (0, 0.74) and (0.13, 0.62): a small arrow
            // head pointing outwards.
            const Vec2 across(-way.y, way.x);
            g.Path({way * 0.62f + across * 0.13f, way * 0.74f, way * 0.62f - across * 0.13f}, 0.035f);
        }
        return g;
    // These give an empty glyph but still take up a cell, which keeps the enum value equal to the
    // cell number. DrawSheet fills the cell of Soft pixel by pixel; the two panels are made by
    // Panel.
    case Icon::Soft:
    case Icon::Panel:
    case Icon::PanelLine:
        return g; // drawn apart

    case Icon::Fire:
        for (float x : {-0.5f, 0.0f, 0.5f})
            Bullet(g, {x, -0.74f}, 0.36f, 1.48f);
        return g;
    case Icon::Aim:
    case Icon::Locate:
        g.Ring({0, 0}, 0.56f, 0.08f).Disc({0, 0}, 0.1f);
        for (Vec2 way : {Vec2(0, 1), Vec2(1, 0), Vec2(0, -1), Vec2(-1, 0)})
            g.Line(way * 0.42f, way * 0.86f, 0.07f);
        return g;
    case Icon::Reload:
        // An end of 400 degrees means 40 degrees after passing zero, so the arc covers 290 degrees
        // and leaves its gap at the upper right. The arrow head sits on that end, near (0.54,
        // 0.45), and has to move if the angle changes.
        g.Arc({0, 0}, 0.7f, 0.09f, 110, 400).Area({{0.34f, 0.44f}, {0.86f, 0.36f}, {0.72f, 0.84f}}, 0.03f);
        Bullet(g, {0, -0.38f}, 0.3f, 0.8f);
        return g;
    case Icon::Jump:
        g.Disc({0.12f, 0.62f}, 0.18f)
            .Path({{0.02f, 0.3f}, {-0.08f, -0.12f}}, 0.15f)
            .Path({{-0.62f, 0.52f}, {-0.34f, 0.2f}, {0.04f, 0.3f}, {0.4f, 0.14f}, {0.62f, 0.44f}}, 0.085f);
        return g.Path({{-0.08f, -0.14f}, {0.28f, -0.22f}, {0.2f, -0.6f}}, 0.1f)
            .Path({{-0.1f, -0.14f}, {-0.34f, -0.4f}, {-0.66f, -0.34f}}, 0.1f)
            .Arc({0, -1.0f}, 0.3f, 0.05f, 50, 130);
    case Icon::Crouch:
        g.Disc({0.2f, 0.46f}, 0.19f)
            .Path({{0.08f, 0.12f}, {-0.3f, -0.24f}}, 0.16f)
            .Path({{0.1f, 0.1f}, {0.36f, -0.14f}, {0.62f, 0.06f}}, 0.085f);
        return g.Path({{-0.32f, -0.26f}, {0.2f, -0.3f}, {0.08f, -0.72f}, {0.3f, -0.72f}}, 0.1f)
            .Path({{-0.34f, -0.28f}, {-0.2f, -0.68f}, {-0.62f, -0.72f}}, 0.1f);
    case Icon::Run:
        g.Disc({0.26f, 0.66f}, 0.18f)
            .Path({{0.12f, 0.36f}, {-0.08f, -0.1f}}, 0.15f)
            .Path({{0.12f, 0.38f}, {0.36f, 0.08f}, {0.64f, 0.2f}}, 0.08f)
            .Path({{0.08f, 0.38f}, {-0.28f, 0.34f}, {-0.42f, 0.02f}}, 0.08f);
        return g.Path({{-0.06f, -0.12f}, {0.28f, -0.28f}, {0.16f, -0.7f}, {0.36f, -0.74f}}, 0.1f)
            .Path({{-0.1f, -0.12f}, {-0.2f, -0.48f}, {-0.66f, -0.5f}}, 0.1f);
    case Icon::SwitchView:
        g.Bar({-0.14f, -0.04f}, {1.04f, 0.84f}, 0.14f).Area({{0.44f, -0.02f}, {0.84f, 0.3f}, {0.84f, -0.4f}}, 0.04f);
        return g.Cut()
            .Ring({-0.14f, -0.04f}, 0.23f, 0.05f)
            .Add()
            .Disc({-0.38f, 0.58f}, 0.13f)
            .Disc({0.1f, 0.58f}, 0.13f);
    case Icon::WeaponsMenu: // a holstered pistol
        g.Area({{-0.8f, 0.5f}, {0.74f, 0.5f}, {0.8f, 0.44f}, {0.8f, 0.14f}, {0.06f, 0.1f}, {-0.06f, -0.2f},
                   {-0.2f, -0.76f}, {-0.66f, -0.76f}, {-0.5f, -0.1f}, {-0.84f, 0.16f}},
            0.04f);
        return g.Cut()
            .Ring({0.2f, -0.02f}, 0.0f, 0.0f)
            .Bar({0.1f, 0.32f}, {1.3f, 0.05f}, 0.02f)
            .Add()
            .Path({{0.04f, -0.2f}, {0.3f, -0.2f}, {0.34f, 0.1f}}, 0.05f);
    case Icon::Grenade:
        // The body is a very short path with a very thick stroke: 0.96 wide, and slightly taller
        // than wide because its two points are 0.06 apart.
        g.Path({{-0.06f, -0.24f}, {-0.06f, -0.3f}}, 0.48f)
            .Bar({-0.06f, 0.36f}, {0.36f, 0.3f})
            .Path({{-0.06f, 0.56f}, {0.34f, 0.56f}, {0.54f, 0.2f}, {0.54f, -0.1f}}, 0.07f)
            .Ring({-0.42f, 0.56f}, 0.17f, 0.05f);
        return g.Cut().Bar({-0.06f, -0.26f}, {1.1f, 0.05f}, 0).Bar({-0.06f, -0.26f}, {0.05f, 0.86f}, 0).Add();
    case Icon::StunGrenade:
        g.Bar({-0.08f, -0.2f}, {0.58f, 1.16f}, 0.08f)
            .Bar({-0.08f, 0.5f}, {0.3f, 0.26f})
            .Path({{-0.06f, 0.64f}, {0.28f, 0.64f}, {0.42f, 0.36f}, {0.42f, -0.2f}}, 0.06f)
            .Ring({-0.42f, 0.62f}, 0.15f, 0.05f)
            .Cut();
        // The chain above ended in Cut, so these discs are holes in the body. The Add on return
        // ends that mode.
        for (float y : {0.1f, -0.2f, -0.5f})
            g.Disc({-0.22f, y}, 0.075f).Disc({0.06f, y}, 0.075f);
        return g.Add();
    case Icon::Handcuffs:
        g.Ring({-0.46f, -0.2f}, 0.34f, 0.09f)
            .Ring({0.46f, -0.2f}, 0.34f, 0.09f)
            .Bar({-0.46f, 0.24f}, {0.34f, 0.22f})
            .Bar({0.46f, 0.24f}, {0.34f, 0.22f});
        return g.Arc({0, 0.3f}, 0.36f, 0.05f, 10, 170);
    case Icon::Fist:
        g.Bar({-0.02f, -0.16f}, {1.08f, 0.84f}, 0.24f);
        // Fingers 0.23 wide at steps of 0.27 leave slits of 0.04 between them. The cut below then
        // separates the fingers from the palm, and the thumb is painted after it so that the cut
        // does not run through the thumb.
        for (float x : {-0.4f, -0.13f, 0.14f, 0.41f})
            g.Bar({x, 0.3f}, {0.23f, 0.5f}, 0.1f);
        return g.Cut()
            .Bar({0.1f, 0.02f}, {0.82f, 0.05f}, 0.02f)
            .Add()
            .Bar({-0.3f, -0.06f}, {0.66f, 0.24f}, 0.11f, -14)
            .Bar({0, -0.7f}, {0.7f, 0.3f}, 0.06f);
    case Icon::TurnLeft:
        return g.Arc({0.1f, -0.3f}, 0.58f, 0.1f, -10, 150)
            .Area({{-0.84f, -0.04f}, {-0.2f, 0.1f}, {-0.54f, -0.5f}}, 0.04f);
    // The mirror image of TurnLeft. Mirroring turns an angle a into 180 - a and swaps the ends, so
    // -10 to 150 becomes 30 to 190, while the points only change the sign of x.
    case Icon::TurnRight:
        return g.Arc({-0.1f, -0.3f}, 0.58f, 0.1f, 30, 190).Area({{0.84f, -0.04f}, {0.2f, 0.1f}, {0.54f, -0.5f}}, 0.04f);

    case Icon::Car:
        CarSide(g, {0, -0.04f}, 1);
        return g;
    case Icon::Drive:
        Wheel(g, {0, 0}, 1.06f);
        return g;
    case Icon::Passenger:
        return g
            .Area({{-0.5f, 0.74f}, {-0.18f, 0.74f}, {-0.02f, -0.16f}, {0.46f, -0.16f}, {0.54f, -0.5f}, {-0.36f, -0.5f}},
                0.09f)
            .Disc({0.1f, 0.5f}, 0.2f)
            .Path({{0.2f, 0.16f}, {0.42f, 0.06f}, {0.66f, -0.1f}, {0.66f, -0.74f}}, 0.09f);
    case Icon::LeaveVehicle:
        CarSide(g, {-0.14f, -0.3f}, 0.78f);
        return g.Arrow({0.1f, 0.46f}, {0.84f, 0.46f}, 0.08f, 0.3f);
    case Icon::DoorOpen:
        DoorFrame(g);
        return g.Area({{-0.5f, -0.74f}, {-0.5f, 0.74f}, {0.06f, 0.5f}, {0.06f, -0.94f}}, 0.02f)
            .Cut()
            .Disc({-0.08f, -0.16f}, 0.07f)
            .Add();
    case Icon::DoorClosed:
        DoorFrame(g);
        return g.Bar({-0.03f, -0.02f}, {0.8f, 1.44f}, 0.02f).Cut().Disc({0.22f, -0.06f}, 0.08f).Add();
    case Icon::Accelerate:
        Pedal(g, {0.76f, 1.6f}, 5);
        return g;
    case Icon::Brake:
        Pedal(g, {1.5f, 0.94f}, 3);
        return g;
    case Icon::Handbrake:
        g.Ring({0, 0}, 0.52f, 0.08f).Arc({0, 0}, 0.8f, 0.07f, -50, 50).Arc({0, 0}, 0.8f, 0.07f, 130, 230);
        // The strokes form a letter P. The half circle around y = 0.12 with radius 0.15 ends at y
        // = 0.27 and -0.03, exactly where the two short lines join it to the stem.
        return g.Path({{-0.12f, -0.28f}, {-0.12f, 0.26f}}, 0.07f)
            .Arc({-0.02f, 0.12f}, 0.15f, 0.065f, -90, 90)
            .Line({-0.12f, 0.27f}, {-0.02f, 0.27f}, 0.065f)
            .Line({-0.12f, -0.03f}, {-0.02f, -0.03f}, 0.065f);
    case Icon::SteerLeft:
        return g.Area({{-0.78f, 0}, {0.12f, 0.68f}, {0.12f, 0.3f}, {0.74f, 0.3f}, {0.74f, -0.3f}, {0.12f, -0.3f},
                          {0.12f, -0.68f}},
            0.06f);
    case Icon::SteerRight:
        return g.Area({{0.78f, 0}, {-0.12f, 0.68f}, {-0.12f, 0.3f}, {-0.74f, 0.3f}, {-0.74f, -0.3f}, {-0.12f, -0.3f},
                          {-0.12f, -0.68f}},
            0.06f);
    case Icon::LookBack:
        // The half circle ends at x = 0.52, where the straight line takes over, and at x = -0.44,
        // where the tip of the arrow head points straight down. Moving its centre or radius means
        // moving both of those.
        return g.Arc({0.04f, 0.1f}, 0.48f, 0.1f, 0, 180)
            .Line({0.52f, 0.1f}, {0.52f, -0.66f}, 0.1f)
            .Area({{-0.84f, 0.06f}, {-0.04f, 0.06f}, {-0.44f, -0.52f}}, 0.05f);
    case Icon::Horn:
        g.Area({{-0.5f, 0.12f}, {0.2f, 0.22f}, {0.56f, 0.56f}, {0.56f, -0.56f}, {0.2f, -0.22f}, {-0.5f, -0.12f}}, 0.05f)
            .Disc({-0.62f, 0}, 0.23f);
        return g.Arc({0.5f, 0}, 0.34f, 0.05f, -32, 32);
    case Icon::Siren:
        g.Bar({0, -0.62f}, {1.3f, 0.26f}, 0.06f)
            .Bar({0, -0.2f}, {0.84f, 0.7f}, 0.1f)
            .Disc({0, 0.1f}, 0.42f)
            .Cut()
            .Path({{-0.2f, -0.28f}, {-0.2f, 0.1f}}, 0.05f)
            .Add();
        return g.Line({0, 0.7f}, {0, 0.88f}, 0.06f)
            .Line({-0.5f, 0.52f}, {-0.64f, 0.66f}, 0.06f)
            .Line({0.5f, 0.52f}, {0.64f, 0.66f}, 0.06f)
            .Line({-0.68f, 0.1f}, {-0.86f, 0.1f}, 0.06f)
            .Line({0.68f, 0.1f}, {0.86f, 0.1f}, 0.06f);
    case Icon::Lights:
        g.Area({{0.1f, 0.56f}, {0.44f, 0.5f}, {0.76f, 0.2f}, {0.76f, -0.2f}, {0.44f, -0.5f}, {0.1f, -0.56f}}, 0.06f);
        for (float y : {0.5f, 0.17f, -0.17f, -0.5f})
            g.Line({-0.1f, y}, {-0.78f, y - 0.14f}, 0.06f);
        return g;
    case Icon::SwitchSeat:
        g.Area(
            {{-0.24f, 0.42f}, {0.02f, 0.42f}, {0.1f, -0.2f}, {0.42f, -0.2f}, {0.46f, -0.44f}, {-0.16f, -0.44f}}, 0.07f);
        // The second arc and arrow head are the first pair turned by 180 degrees: 100 to 215
        // becomes 280 to 395, written as -80 to 35, and each corner of the arrow changes both
        // signs.
        return g.Arc({0, 0}, 0.8f, 0.07f, 100, 215)
            .Arc({0, 0}, 0.8f, 0.07f, -80, 35)
            .Area({{-0.92f, -0.38f}, {-0.42f, -0.46f}, {-0.72f, -0.84f}}, 0.02f)
            .Area({{0.92f, 0.38f}, {0.42f, 0.46f}, {0.72f, 0.84f}}, 0.02f);
    case Icon::LiftUp:
        return g.Path({{-0.56f, -0.02f}, {0, 0.5f}, {0.56f, -0.02f}}, 0.12f)
            .Path({{-0.56f, -0.54f}, {0, -0.02f}, {0.56f, -0.54f}}, 0.12f);
    case Icon::LiftDown:
        return g.Path({{-0.56f, 0.02f}, {0, -0.5f}, {0.56f, 0.02f}}, 0.12f)
            .Path({{-0.56f, 0.54f}, {0, 0.02f}, {0.56f, 0.54f}}, 0.12f);
    case Icon::Helicopter:
        g.Line({-0.56f, 0.56f}, {0.86f, 0.56f}, 0.05f)
            .Line({0.16f, 0.56f}, {0.16f, 0.3f}, 0.06f)
            .Path({{0.1f, 0.02f}, {0.3f, -0.02f}}, 0.32f)
            .Path({{-0.1f, 0.1f}, {-0.8f, 0.16f}}, 0.06f);
        return g.Line({-0.82f, 0.36f}, {-0.82f, -0.02f}, 0.05f)
            .Line({-0.24f, -0.56f}, {0.62f, -0.56f}, 0.05f)
            .Line({0, -0.3f}, {-0.02f, -0.54f}, 0.04f)
            .Line({0.36f, -0.3f}, {0.38f, -0.54f}, 0.04f)
            .Cut()
            .Area({{0.3f, 0.2f}, {0.34f, 0}, {0.58f, 0}, {0.46f, 0.16f}}, 0.01f)
            .Add();
    case Icon::Motorcycle:
        g.Ring({-0.54f, -0.3f}, 0.27f, 0.075f)
            .Ring({0.54f, -0.3f}, 0.27f, 0.075f)
            .Path({{0.54f, -0.3f}, {0.28f, 0.4f}, {0.12f, 0.46f}}, 0.055f);
        return g.Area(
            {{-0.74f, 0.22f}, {-0.2f, 0.12f}, {0.02f, 0.3f}, {0.3f, 0.2f}, {0.2f, -0.2f}, {-0.22f, -0.28f}}, 0.04f);
    case Icon::Water:
        return g.Disc({0, -0.24f}, 0.52f)
            .Area({{-0.46f, 0}, {0, 0.84f}, {0.46f, 0}}, 0.04f)
            .Cut()
            .Arc({0, -0.24f}, 0.32f, 0.05f, 190, 260)
            .Add();
    case Icon::Wrench:
        // The jaw is a bar turned by 45 degrees to match the handle's direction and cut from the
        // head. It has to come after the discs, or they would fill it again.
        return g.Line({-0.5f, -0.5f}, {0.3f, 0.3f}, 0.15f)
            .Disc({0.42f, 0.42f}, 0.36f)
            .Disc({-0.54f, -0.54f}, 0.24f)
            .Cut()
            .Bar({0.6f, 0.6f}, {0.5f, 0.26f}, 0.02f, 45)
            .Disc({-0.54f, -0.54f}, 0.09f)
            .Add();

    case Icon::Health:
        Heart(g, {0, 0}, 1.1f);
        return g;
    case Icon::Armour:
    case Icon::Shield:
        ShieldShape(g, 1);
        // Hollows out the right half and leaves a rim along the outside, so the shield reads as
        // two-toned with a single colour.
        return g.Cut()
            .Area({{0, 0.64f}, {0, -0.6f}, {0.34f, -0.28f}, {0.48f, 0.04f}, {0.5f, 0.46f}, {0.26f, 0.52f}}, 0.01f)
            .Add();
    case Icon::Money:
        // Painting and cutting by turns gives nested borders: a frame 0.11 wide, a gap of 0.06,
        // then the inner field. The dollar sign is 0.42 high and is painted last, into the hole of
        // diameter 0.54 in the middle.
        g.Bar({0, 0}, {1.72f, 0.98f}, 0.1f)
            .Cut()
            .Bar({0, 0}, {1.5f, 0.76f}, 0.04f)
            .Add()
            .Bar({0, 0}, {1.38f, 0.64f}, 0.04f)
            .Cut()
            .Disc({0, 0}, 0.27f)
            .Disc({-0.52f, 0}, 0.07f)
            .Disc({0.52f, 0}, 0.07f)
            .Add();
        return g.Dollar({0, 0}, 0.42f, 0.04f);
    case Icon::MoneyBag:
        g.Disc({0, -0.26f}, 0.58f)
            .Area({{-0.46f, -0.1f}, {-0.14f, 0.44f}, {0.14f, 0.44f}, {0.46f, -0.1f}}, 0.04f)
            .Area({{-0.3f, 0.86f}, {0.3f, 0.86f}, {0.12f, 0.52f}, {-0.12f, 0.52f}}, 0.05f);
        // The band at the neck and the dollar sign are both holes, so the bag needs only one
        // colour.
        return g.Cut().Bar({0, 0.46f}, {0.5f, 0.06f}, 0).Dollar({0, -0.26f}, 0.74f, 0.06f).Add();
    case Icon::Dollar:
        return g.Dollar({0, 0}, 1.6f, 0.13f);
    case Icon::Ammo:
        Bullet(g, {-0.3f, -0.8f}, 0.44f, 1.6f);
        Bullet(g, {0.3f, -0.8f}, 0.44f, 1.6f);
        return g;
    case Icon::Magazine:
        g.Area(
             {{-0.36f, 0.64f}, {0.24f, 0.64f}, {0.28f, 0.1f}, {0.5f, -0.66f}, {-0.08f, -0.82f}, {-0.32f, 0.0f}}, 0.05f)
            .Bar({-0.06f, 0.76f}, {0.4f, 0.16f}, 0.07f)
            .Cut();
        // Shifts the slots to the right on the way down, to follow the bend of the body: the top
        // one is at x = -0.006, the lowest at about 0.145. The min holds the shift steady above y
        // = 0.1, where the body is nearly straight.
        for (float y : {0.36f, 0.08f, -0.2f, -0.48f})
            g.Bar({0.02f - std::min(y, 0.1f) * 0.26f, y}, {0.34f, 0.06f}, 0.02f, -12);
        return g.Add();
    case Icon::Star:
        return g.Star({0, -0.06f}, 0.92f, 0.4f);
    case Icon::StarEmpty:
        // Uses the same centre and outer size as Star, so that a full and an empty star can change
        // places without a jump. The smaller star cut from the middle leaves the outline.
        return g.Star({0, -0.06f}, 0.92f, 0.4f).Cut().Star({0, -0.06f}, 0.64f, 0.27f).Add();
    case Icon::Fuel:
        g.Bar({-0.18f, -0.02f}, {0.92f, 1.56f}, 0.1f)
            .Bar({-0.18f, -0.78f}, {1.16f, 0.16f}, 0.04f)
            .Path(
                {{0.3f, -0.1f}, {0.5f, -0.1f}, {0.5f, -0.5f}, {0.74f, -0.5f}, {0.74f, 0.26f}, {0.46f, 0.56f}}, 0.065f);
        return g.Cut().Bar({-0.18f, 0.38f}, {0.56f, 0.44f}, 0.04f).Add();
    case Icon::Electric:
        return g.Area(
            {{0.18f, 0.86f}, {-0.56f, -0.1f}, {-0.04f, -0.1f}, {-0.2f, -0.86f}, {0.56f, 0.16f}, {0.04f, 0.16f}}, 0.04f);
    case Icon::Wanted:
        g.Disc({0, 0}, 0.84f).Cut().Star({0, -0.02f}, 0.62f, 0.27f).Add();
        return g;
    case Icon::Danger:
        return g.Area({{0, 0.76f}, {0.82f, -0.64f}, {-0.82f, -0.64f}}, 0.1f)
            .Cut()
            .Line({0, 0.32f}, {0, -0.16f}, 0.085f)
            .Disc({0, -0.44f}, 0.1f)
            .Add();
    case Icon::Skull:
        g.Disc({0, 0.18f}, 0.64f)
            .Bar({0, -0.46f}, {0.72f, 0.56f}, 0.12f)
            .Cut()
            .Disc({-0.26f, 0.08f}, 0.18f)
            .Disc({0.26f, 0.08f}, 0.18f)
            .Area({{-0.08f, -0.3f}, {0.08f, -0.3f}, {0, -0.14f}}, 0.01f);
        return g.Bar({-0.12f, -0.62f}, {0.05f, 0.26f}, 0).Bar({0.12f, -0.62f}, {0.05f, 0.26f}, 0).Add();
    case Icon::Badge:
        ShieldShape(g, 1);
        return g.Cut().Star({0, 0.06f}, 0.48f, 0.2f).Add();
    case Icon::Mask:
        g.Area({{-0.88f, 0.3f}, {-0.4f, 0.42f}, {0, 0.3f}, {0.4f, 0.42f}, {0.88f, 0.3f}, {0.76f, -0.18f}, {0.4f, -0.4f},
                   {0.12f, -0.16f}, {-0.12f, -0.16f}, {-0.4f, -0.4f}, {-0.76f, -0.18f}},
            0.06f);
        return g.Cut()
            .Path({{-0.5f, 0.02f}, {-0.3f, -0.02f}}, 0.13f)
            .Path({{0.3f, -0.02f}, {0.5f, 0.02f}}, 0.13f)
            .Add();
    case Icon::Clock:
        return g.Ring({0, 0}, 0.74f, 0.1f).Path({{0, 0.42f}, {0, 0}, {0.3f, -0.2f}}, 0.075f);

    case Icon::MedKit:
        // An ink change applies to the shapes that follow, so the white case and handle come first
        // and the red cross is laid over them.
        return g.Bar({0, -0.14f}, {1.6f, 1.16f}, 0.14f)
            .Path({{-0.3f, 0.46f}, {-0.3f, 0.66f}, {0.3f, 0.66f}, {0.3f, 0.46f}}, 0.08f)
            .Ink(Red)
            .Bar({0, -0.14f}, {0.24f, 0.74f}, 0.03f)
            .Bar({0, -0.14f}, {0.74f, 0.24f}, 0.03f);
    case Icon::C4:
        g.Ink({0.9f, 0.86f, 0.7f})
            .Bar({0, -0.16f}, {1.6f, 0.96f}, 0.08f)
            .Ink(Dark)
            .Bar({0, -0.1f}, {0.86f, 0.54f}, 0.05f)
            .Ink(Red)
            .Bar({-0.1f, -0.04f}, {0.5f, 0.22f}, 0.03f)
            .Disc({0.3f, -0.04f}, 0.05f);
        return g.Ink(Red)
            .Path({{-0.5f, 0.3f}, {-0.44f, 0.62f}, {0.1f, 0.62f}, {0.2f, 0.18f}}, 0.04f)
            .Ink(Gold)
            .Path({{0.5f, 0.3f}, {0.4f, 0.5f}, {0.3f, 0.18f}}, 0.04f);
    case Icon::Drill:
        g.Area({{-0.56f, 0.6f}, {0.3f, 0.6f}, {0.38f, 0.48f}, {0.38f, 0.16f}, {0.0f, 0.06f}, {-0.12f, -0.4f},
                   {-0.46f, -0.4f}, {-0.4f, 0.06f}, {-0.62f, 0.14f}},
             0.05f)
            .Bar({-0.28f, -0.64f}, {0.66f, 0.34f}, 0.06f);
        return g.Area({{0.44f, 0.46f}, {0.44f, 0.2f}, {0.58f, 0.26f}, {0.58f, 0.4f}}, 0.02f)
            .Line({0.6f, 0.33f}, {0.92f, 0.33f}, 0.045f);
    case Icon::FuelCan:
        g.Area({{-0.58f, -0.8f}, {0.58f, -0.8f}, {0.58f, 0.34f}, {0.3f, 0.6f}, {-0.58f, 0.6f}}, 0.06f)
            .Line({0.5f, 0.52f}, {0.74f, 0.8f}, 0.09f)
            .Cut()
            .Line({-0.36f, 0.36f}, {0.08f, 0.36f}, 0.07f);
        return g.Path({{-0.3f, 0.02f}, {0.3f, -0.58f}}, 0.05f).Path({{0.3f, 0.02f}, {-0.3f, -0.58f}}, 0.05f).Add();
    case Icon::Drugs:
        // The red half is drawn with a stroke 0.06 thinner than the white one beneath it, which
        // leaves a white rim around it. The white bar then covers the inner end of the red where
        // the two halves meet.
        return g.Path({{-0.38f, -0.38f}, {0.38f, 0.38f}}, 0.36f)
            .Ink(Red)
            .Path({{0.06f, 0.06f}, {0.38f, 0.38f}}, 0.3f)
            .Ink(White)
            .Bar({0.03f, 0.03f}, {0.1f, 0.6f}, 0, 45);
    case Icon::Vest:
        g.Area({{-0.5f, 0.8f}, {-0.24f, 0.8f}, {-0.2f, 0.5f}, {0, 0.4f}, {0.2f, 0.5f}, {0.24f, 0.8f}, {0.5f, 0.8f},
                   {0.5f, 0.4f}, {0.72f, 0.16f}, {0.66f, -0.76f}, {-0.66f, -0.76f}, {-0.72f, 0.16f}, {-0.5f, 0.4f}},
            0.05f);
        return g.Cut()
            .Bar({0, -0.14f}, {1.2f, 0.06f}, 0)
            .Bar({-0.3f, -0.44f}, {0.36f, 0.3f}, 0.03f)
            .Bar({0.3f, -0.44f}, {0.36f, 0.3f}, 0.03f)
            .Add();

    case Icon::Person:
        Bust(g, {0, -0.06f}, 1.2f);
        return g;
    case Icon::People:
        Bust(g, {-0.46f, 0.14f}, 0.74f);
        Bust(g, {0.46f, 0.14f}, 0.74f);
        // Cuts a larger bust out of the two at the back, and the next line paints a smaller one at
        // the same place. The difference in size leaves a clear outline between front and back,
        // which would otherwise merge into one patch of the same colour.
        Bust(g.Cut(), {0, -0.2f}, 1.14f);
        Bust(g.Add(), {0, -0.2f}, 0.94f);
        return g;
    case Icon::AddFriend:
        Bust(g, {-0.2f, -0.06f}, 1.08f);
        return g.Line({0.62f, 0.2f}, {0.62f, 0.76f}, 0.09f).Line({0.34f, 0.48f}, {0.9f, 0.48f}, 0.09f);
    case Icon::Friends:
        Bust(g, {-0.2f, -0.06f}, 1.08f);
        return g.Ink(Green).Path({{0.32f, 0.46f}, {0.54f, 0.24f}, {0.88f, 0.68f}}, 0.1f);
    case Icon::Crown:
        return g.Ink(Gold)
            .Area({{-0.78f, 0.5f}, {-0.38f, 0.06f}, {0, 0.68f}, {0.38f, 0.06f}, {0.78f, 0.5f}, {0.62f, -0.36f},
                      {-0.62f, -0.36f}},
                0.05f)
            .Bar({0, -0.58f}, {1.3f, 0.2f});
    case Icon::Trophy:
        g.Ink(Gold);
        Trophy(g);
        return g;
    case Icon::Block:
        return g.Ring({0, 0}, 0.7f, 0.12f).Line({-0.48f, 0.48f}, {0.48f, -0.48f}, 0.11f);
    case Icon::Revive:
        Heart(g, {0, 0.02f}, 1.08f);
        return g.Cut()
            .Path(
                {{-0.8f, 0.06f}, {-0.3f, 0.06f}, {-0.14f, 0.36f}, {0.08f, -0.3f}, {0.24f, 0.06f}, {0.8f, 0.06f}}, 0.05f)
            .Add();
    case Icon::Follow:
        Bust(g, {-0.4f, -0.1f}, 0.86f);
        return g.Arrow({0.14f, 0.0f}, {0.88f, 0.0f}, 0.1f, 0.34f);
    case Icon::Stay:
        Bust(g, {0, 0.16f}, 0.92f);
        return g.Ring({0, -0.68f}, 0.0f, 0.0f).Bar({0, -0.7f}, {1.5f, 0.14f}, 0.06f);
    case Icon::Attack:
        return g.Ring({0, 0}, 0.6f, 0.09f)
            .Disc({0, 0}, 0.24f)
            .Line({0, 0.5f}, {0, 0.88f}, 0.07f)
            .Line({0, -0.5f}, {0, -0.88f}, 0.07f)
            .Line({0.5f, 0}, {0.88f, 0}, 0.07f)
            .Line({-0.5f, 0}, {-0.88f, 0}, 0.07f);
    case Icon::Microphone:
        return g.Path({{0, 0.5f}, {0, 0.1f}}, 0.28f)
            .Arc({0, 0.1f}, 0.48f, 0.07f, 180, 360)
            .Line({0, -0.4f}, {0, -0.74f}, 0.07f)
            .Line({-0.3f, -0.78f}, {0.3f, -0.78f}, 0.07f);
    case Icon::Dance:
        g.Disc({0.02f, 0.64f}, 0.18f)
            .Path({{0, 0.34f}, {0.06f, -0.08f}}, 0.14f)
            .Path({{0, 0.34f}, {-0.4f, 0.2f}, {-0.56f, 0.6f}}, 0.08f)
            .Path({{0.02f, 0.34f}, {0.4f, 0.36f}, {0.62f, 0.06f}}, 0.08f);
        return g.Path({{0.04f, -0.1f}, {-0.24f, -0.4f}, {-0.18f, -0.8f}}, 0.095f)
            .Path({{0.08f, -0.1f}, {0.42f, -0.34f}, {0.28f, -0.74f}, {0.5f, -0.76f}}, 0.095f);
    case Icon::Surrender:
        g.Disc({0, 0.52f}, 0.18f)
            .Path({{0, 0.16f}, {0, -0.2f}}, 0.2f)
            .Path({{-0.1f, 0.22f}, {-0.46f, 0.3f}, {-0.42f, 0.8f}}, 0.08f)
            .Path({{0.1f, 0.22f}, {0.46f, 0.3f}, {0.42f, 0.8f}}, 0.08f);
        return g.Line({-0.1f, -0.24f}, {-0.14f, -0.82f}, 0.1f).Line({0.1f, -0.24f}, {0.14f, -0.82f}, 0.1f);

    case Icon::Map:
        g.Area({{-0.82f, 0.56f}, {-0.3f, 0.74f}, {-0.3f, -0.54f}, {-0.82f, -0.72f}}, 0.03f)
            .Area({{-0.24f, 0.74f}, {0.26f, 0.56f}, {0.26f, -0.72f}, {-0.24f, -0.54f}}, 0.03f)
            .Area({{0.32f, 0.56f}, {0.82f, 0.74f}, {0.82f, -0.54f}, {0.32f, -0.72f}}, 0.03f);
        return g.Ink(Red).Path({{0.46f, 0.2f}, {0.68f, -0.02f}}, 0.06f).Path({{0.68f, 0.2f}, {0.46f, -0.02f}}, 0.06f);
    case Icon::Pin:
        return g.Disc({0, 0.3f}, 0.5f)
            .Area({{-0.46f, 0.14f}, {0.46f, 0.14f}, {0, -0.84f}}, 0.03f)
            .Cut()
            .Disc({0, 0.3f}, 0.2f)
            .Add();
    case Icon::ArrowUp:
        return g.Path({{-0.6f, -0.26f}, {0, 0.34f}, {0.6f, -0.26f}}, 0.14f);
    case Icon::ArrowDown:
        return g.Path({{-0.6f, 0.26f}, {0, -0.34f}, {0.6f, 0.26f}}, 0.14f);
    case Icon::ArrowLeft:
        return g.Path({{0.26f, 0.6f}, {-0.34f, 0}, {0.26f, -0.6f}}, 0.14f);
    case Icon::ArrowRight:
        return g.Path({{-0.26f, 0.6f}, {0.34f, 0}, {-0.26f, -0.6f}}, 0.14f);
    case Icon::Pointer:
        return g.Area({{0, 0.84f}, {0.6f, -0.7f}, {0, -0.36f}, {-0.6f, -0.7f}}, 0.05f);
    case Icon::Compass:
        return g.Ring({0, 0}, 0.78f, 0.08f)
            .Ink(Red)
            .Area({{0, 0.54f}, {0.17f, 0}, {-0.17f, 0}}, 0.02f)
            .Ink(White)
            .Area({{0, -0.54f}, {0.17f, 0}, {-0.17f, 0}}, 0.02f);
    case Icon::House:
        return g
            .Area({{0, 0.8f}, {0.86f, 0.06f}, {0.6f, 0.06f}, {0.6f, -0.72f}, {-0.6f, -0.72f}, {-0.6f, 0.06f},
                      {-0.86f, 0.06f}},
                0.05f)
            .Cut()
            .Bar({0, -0.46f}, {0.32f, 0.6f}, 0.02f)
            .Add();
    case Icon::Shop:
        return g.Path({{-0.84f, 0.6f}, {-0.56f, 0.56f}, {-0.32f, -0.3f}, {0.5f, -0.3f}}, 0.08f)
            .Area({{-0.44f, 0.4f}, {0.78f, 0.4f}, {0.58f, -0.1f}, {-0.3f, -0.1f}}, 0.05f)
            .Disc({-0.2f, -0.6f}, 0.15f)
            .Disc({0.42f, -0.6f}, 0.15f);

    case Icon::Settings:
        // Each bar passes through the middle and makes two teeth, so four bars at 0, 45, 90 and
        // 135 degrees give eight. They reach 0.86 from the middle, which is 0.24 beyond the disc
        // that covers their crossing.
        for (int i = 0; i < 4; ++i)
            g.Bar({0, 0}, {0.32f, 1.72f}, 0.06f, 45.0f * static_cast<float>(i));
        return g.Disc({0, 0}, 0.62f).Cut().Disc({0, 0}, 0.27f).Add();
    case Icon::Chat:
        return g.Bar({0, 0.14f}, {1.66f, 1.1f}, 0.26f)
            .Area({{-0.5f, -0.3f}, {0.02f, -0.36f}, {-0.56f, -0.8f}}, 0.03f)
            .Cut()
            .Disc({-0.4f, 0.14f}, 0.1f)
            .Disc({0, 0.14f}, 0.1f)
            .Disc({0.4f, 0.14f}, 0.1f)
            .Add();
    case Icon::Letter:
        return g.Bar({0, 0}, {1.66f, 1.14f}, 0.1f)
            .Cut()
            .Path({{-0.76f, 0.48f}, {0, -0.1f}, {0.76f, 0.48f}}, 0.055f)
            .Add();
    case Icon::Phone:
        return g.Bar({0, 0}, {0.94f, 1.7f}, 0.16f)
            .Cut()
            .Bar({0, 0.08f}, {0.72f, 1.16f}, 0.04f)
            .Disc({0, -0.66f}, 0.08f)
            .Add();
    case Icon::Pause:
        return g.Bar({-0.32f, 0}, {0.36f, 1.4f}, 0.08f).Bar({0.32f, 0}, {0.36f, 1.4f}, 0.08f);
    case Icon::Play:
        return g.Area({{-0.46f, 0.68f}, {0.7f, 0}, {-0.46f, -0.68f}}, 0.1f);
    case Icon::Fast:
        return g.Area({{-0.74f, 0.54f}, {0.02f, 0}, {-0.74f, -0.54f}}, 0.06f)
            .Area({{0.04f, 0.54f}, {0.8f, 0}, {0.04f, -0.54f}}, 0.06f);
    case Icon::Lock:
        Padlock(g, false);
        return g;
    case Icon::Unlock:
        Padlock(g, true);
        return g;
    case Icon::Tick:
        return g.Path({{-0.64f, -0.02f}, {-0.2f, -0.5f}, {0.66f, 0.5f}}, 0.15f);
    case Icon::Cross:
        return g.Line({-0.56f, -0.56f}, {0.56f, 0.56f}, 0.15f).Line({-0.56f, 0.56f}, {0.56f, -0.56f}, 0.15f);
    case Icon::Plus:
        return g.Line({-0.64f, 0}, {0.64f, 0}, 0.15f).Line({0, -0.64f}, {0, 0.64f}, 0.15f);
    case Icon::Minus:
        return g.Line({-0.64f, 0}, {0.64f, 0}, 0.15f);
    case Icon::Info:
        return g.Disc({0, 0}, 0.84f).Cut().Disc({0, 0.42f}, 0.12f).Line({0, 0.1f}, {0, -0.44f}, 0.1f).Add();
    case Icon::Question:
        return g.Disc({0, 0}, 0.84f)
            .Cut()
            .Arc({0, 0.22f}, 0.24f, 0.085f, -60, 180)
            .Line({0.1f, 0.0f}, {0, -0.2f}, 0.085f)
            .Disc({0, -0.48f}, 0.1f)
            .Add();
    case Icon::Search:
        return g.Ring({-0.14f, 0.14f}, 0.48f, 0.11f).Line({0.28f, -0.28f}, {0.68f, -0.68f}, 0.14f);
    case Icon::Gift:
        return g.Bar({0, -0.28f}, {1.3f, 0.96f}, 0.06f)
            .Bar({0, 0.24f}, {1.54f, 0.34f}, 0.06f)
            .Ring({-0.26f, 0.58f}, 0.2f, 0.07f)
            .Ring({0.26f, 0.58f}, 0.2f, 0.07f)
            .Ink(Gold)
            .Bar({0, -0.16f}, {0.22f, 1.2f}, 0.02f);
    case Icon::Video:
        return g.Bar({0, 0}, {1.7f, 1.24f}, 0.2f)
            .Cut()
            .Area({{-0.22f, 0.32f}, {0.38f, 0}, {-0.22f, -0.32f}}, 0.04f)
            .Add();
    case Icon::Sound:
        Speaker(g);
        return g.Arc({0, 0}, 0.34f, 0.07f, -45, 45).Arc({0, 0}, 0.64f, 0.07f, -45, 45);
    case Icon::SoundOff:
        Speaker(g);
        return g.Line({0.24f, -0.26f}, {0.76f, 0.26f}, 0.08f).Line({0.24f, 0.26f}, {0.76f, -0.26f}, 0.08f);
    case Icon::Exit:
        return g.Path({{0.1f, 0.72f}, {-0.7f, 0.72f}, {-0.7f, -0.72f}, {0.1f, -0.72f}}, 0.09f)
            .Arrow({-0.26f, 0}, {0.86f, 0}, 0.1f, 0.36f);
    case Icon::Bin:
        return g.Area({{-0.5f, 0.36f}, {0.5f, 0.36f}, {0.42f, -0.8f}, {-0.42f, -0.8f}}, 0.06f)
            .Bar({0, 0.58f}, {1.36f, 0.18f}, 0.06f)
            .Bar({0, 0.74f}, {0.42f, 0.18f}, 0.06f)
            .Cut()
            .Line({-0.18f, 0.14f}, {-0.15f, -0.58f}, 0.045f)
            .Line({0.18f, 0.14f}, {0.15f, -0.58f}, 0.045f)
            .Add();
    case Icon::Edit:
        return g.Area({{-0.74f, -0.74f}, {-0.62f, -0.3f}, {0.4f, 0.72f}, {0.72f, 0.4f}, {-0.3f, -0.62f}}, 0.05f)
            .Cut()
            .Line({0.16f, 0.6f}, {0.6f, 0.16f}, 0.035f)
            .Add();
    case Icon::Eye:
        return g
            .Area({{-0.88f, 0}, {-0.5f, 0.38f}, {0, 0.52f}, {0.5f, 0.38f}, {0.88f, 0}, {0.5f, -0.38f}, {0, -0.52f},
                      {-0.5f, -0.38f}},
                0.05f)
            .Cut()
            .Ring({0, 0}, 0.3f, 0.075f)
            .Add();
    case Icon::Flag:
        return g.Line({-0.56f, 0.8f}, {-0.56f, -0.84f}, 0.08f)
            .Area({{-0.46f, 0.72f}, {0.72f, 0.5f}, {0.3f, 0.24f}, {0.72f, -0.08f}, {-0.46f, -0.04f}}, 0.04f);
    // The two curved lines belong to large circles whose middles lie outside the disc. With radius
    // 1.3 and a centre 1.04 to the side, each crosses the equator 0.26 from the middle, and the
    // two meet on the axis at y = 0.78 above and below, close to the disc's edge of 0.82.
    case Icon::Globe:
        return g.Disc({0, 0}, 0.82f)
            .Cut()
            .Line({-0.8f, 0}, {0.8f, 0}, 0.04f)
            .Line({0, -0.8f}, {0, 0.8f}, 0.04f)
            .Arc({-1.04f, 0}, 1.3f, 0.04f, -50, 50)
            .Arc({1.04f, 0}, 1.3f, 0.04f, 130, 230)
            .Add();
    case Icon::Finger:
        return g.Path({{-0.06f, 0.4f}, {-0.06f, -0.3f}}, 0.14f)
            .Area({{-0.56f, -0.06f}, {-0.2f, -0.24f}, {-0.1f, 0.02f}, {0.5f, -0.06f}, {0.52f, -0.5f}, {0.36f, -0.84f},
                      {-0.2f, -0.84f}},
                0.09f)
            .Arc({-0.06f, 0.42f}, 0.38f, 0.05f, -20, 200);
    case Icon::Crosshair:
        for (Vec2 way : {Vec2(0, 1), Vec2(1, 0), Vec2(0, -1), Vec2(-1, 0)})
            g.Line(way * 0.44f, way * 0.84f, 0.045f);
        return g;
    case Icon::HitMark:
        // These directions are not of unit length, so the factors count along each axis: the
        // strokes run from (0.3, 0.3) to (0.68, 0.68) and likewise in the other three corners.
        for (Vec2 way : {Vec2(1, 1), Vec2(1, -1), Vec2(-1, 1), Vec2(-1, -1)})
            g.Line(way * 0.3f, way * 0.68f, 0.075f);
        return g;
    case Icon::ShotArrow:
        return g.Area({{-0.9f, -0.3f}, {-0.5f, 0.04f}, {0, 0.5f}, {0.5f, 0.04f}, {0.9f, -0.3f}, {0.44f, -0.14f},
                          {0, -0.08f}, {-0.44f, -0.14f}},
            0.02f);
    case Icon::Level:
        Badge(g, White);
        return g;
    case Icon::LevelGold:
        Badge(g, Gold);
        return g;
    case Icon::Online:
        return g.Ink(Green).Disc({0, 0}, 0.42f);
    case Icon::Offline:
        return g.Ink(Grey).Disc({0, 0}, 0.42f);

    case Icon::Note:
        return g.Disc({-0.54f, -0.62f}, 0.24f)
            .Disc({0.44f, -0.4f}, 0.24f)
            .Line({-0.37f, -0.6f}, {-0.37f, 0.5f}, 0.065f)
            .Line({0.61f, -0.4f}, {0.61f, 0.7f}, 0.065f)
            .Area({{-0.42f, 0.62f}, {0.66f, 0.84f}, {0.66f, 0.44f}, {-0.42f, 0.22f}}, 0.03f);
    case Icon::Screen:
        g.Bar({0, 0.16f}, {1.72f, 1.22f}, 0.1f)
            .Cut()
            .Bar({0, 0.16f}, {1.46f, 0.96f}, 0.03f)
            .Add()
            .Area({{-0.6f, -0.2f}, {-0.22f, 0.26f}, {0.0f, 0.0f}, {0.2f, 0.18f}, {0.58f, -0.2f}}, 0.02f)
            .Disc({0.42f, 0.4f}, 0.09f);
        return g.Bar({0, -0.56f}, {0.26f, 0.3f}, 0).Bar({0, -0.74f}, {0.9f, 0.14f}, 0.05f);
    case Icon::Stopwatch:
        return g.Ring({0, -0.14f}, 0.62f, 0.09f)
            .Bar({0, 0.78f}, {0.5f, 0.18f}, 0.06f)
            .Bar({0, 0.6f}, {0.16f, 0.2f}, 0)
            .Line({0.56f, 0.48f}, {0.72f, 0.64f}, 0.085f)
            .Line({0, -0.14f}, {0.2f, 0.16f}, 0.075f);
    case Icon::Send:
        return g.Area({{-0.86f, 0.78f}, {0.92f, 0}, {-0.86f, -0.78f}, {-0.56f, 0}}, 0.04f)
            .Cut()
            .Line({-0.5f, 0}, {0.26f, 0}, 0.05f)
            .Add();
    case Icon::Devices:
        // Each device goes through paint, cut and paint again within its own turn of the loop, so
        // the second frame is painted and not cut.
        for (float x : {-0.52f, 0.52f})
            g.Bar({x, 0}, {0.7f, 1.36f}, 0.12f).Cut().Bar({x, 0}, {0.46f, 0.94f}, 0.02f).Add();
        // A thicker and longer arrow is cut out first and the real one painted into the gap, which
        // keeps it readable where it crosses the two frames.
        return g.Cut().Arrow({-0.5f, 0}, {0.66f, 0}, 0.17f, 0.46f).Add().Arrow({-0.5f, 0}, {0.58f, 0}, 0.07f, 0.26f);
    case Icon::Boot:
        return g
            .Area({{-0.74f, 0.86f}, {0.0f, 0.86f}, {0.02f, 0.08f}, {0.62f, -0.16f}, {0.84f, -0.36f}, {0.84f, -0.52f},
                      {-0.74f, -0.52f}},
                0.05f)
            .Bar({0.05f, -0.74f}, {1.64f, 0.2f}, 0.05f)
            .Cut()
            .Line({-0.74f, 0.52f}, {-0.06f, 0.52f}, 0.035f)
            .Add();
    case Icon::Roller:
        return g.Bar({-0.12f, 0.56f}, {1.5f, 0.54f}, 0.1f)
            .Path({{0.6f, 0.56f}, {0.82f, 0.56f}, {0.82f, 0.08f}, {-0.06f, -0.04f}, {-0.06f, -0.3f}}, 0.055f)
            .Bar({-0.06f, -0.56f}, {0.28f, 0.64f}, 0.06f);
    case Icon::AddCar:
        CarSide(g, {-0.12f, -0.4f}, 0.92f);
        return g.Line({0.58f, 0.34f}, {0.58f, 0.86f}, 0.08f).Line({0.32f, 0.6f}, {0.84f, 0.6f}, 0.08f);
    case Icon::RemoveCar:
        CarSide(g, {-0.12f, -0.4f}, 0.92f);
        return g.Line({0.38f, 0.4f}, {0.78f, 0.8f}, 0.08f).Line({0.38f, 0.8f}, {0.78f, 0.4f}, 0.08f);
    case Icon::Teleport:
        return g.Disc({0, 0.46f}, 0.38f)
            .Area({{-0.34f, 0.32f}, {0.34f, 0.32f}, {0, -0.42f}}, 0.03f)
            .Cut()
            .Disc({0, 0.46f}, 0.15f)
            .Add()
            .Arc({0, -0.06f}, 0.72f, 0.06f, 202, 338);
    case Icon::StarGold:
        return g.Ink(Gold).Star({0, -0.06f}, 0.92f, 0.4f);
    case Icon::Count:
        break;
    }
    return g;
}

std::shared_ptr<Texture> DrawSheet() {
    // Adding Columns - 1 before the division rounds up, so a last row that is only partly filled
    // still gets its space: 25 icons need (25 + 11) / 12 = 3 rows, while 24 need 2.
    const int count = static_cast<int>(Icon::Count), rows = (count + Columns - 1) / Columns;
    // Four bytes for each pixel, all zero, so the sheet starts out transparent. The cast comes
    // first so that the whole product is computed as size_t.
    auto sheet = std::make_shared<Texture>(Columns * Cell, rows * Cell,
        std::vector<std::uint8_t>(static_cast<std::size_t>(Columns) * Cell * rows * Cell * 4), true, false);
    // Each index writes only to the pixels of its own cell, so the result does not depend on the
    // order in which the cells are done. A return inside ends the work for that one icon, not for
    // the sheet.
    Jobs::Share(count, [&](int i) {
        const Icon icon = static_cast<Icon>(i);
        // Relies on the order of the enum: whatever is declared up to and including Soft is drawn
        // without a rim. A new icon has to be placed on the right side of that border.
        const bool plain = icon <= Icon::Soft; // tinted as a whole, no rim
        // One pixel stays free on each side of the cell, so that smooth sampling at a sprite's
        // edge does not pick up its neighbour. Icon 13, in column 1 and row 1, is painted from
        // pixel 97 with a size of 94. Get leaves out the same pixel.
        Draw(icon).Draw(
            *sheet, i % Columns * Cell + 1, i / Columns * Cell + 1, Cell - 2, plain ? 0 : 0.07f, plain ? 0 : 0.62f);
        if (icon != Icon::Soft) return;
        // A soft round spot. The distance is measured from the pixel's middle to the cell's middle
        // and reaches 1 at 46 pixels, two short of the cell's edge, so the spot fades out before
        // it would be clipped. The last formula is a smoothstep: halfway out, at 23 pixels, the
        // alpha is 0.5, and the fade is flat at both ends.
        for (int y = 0; y < Cell; ++y) {
            for (int x = 0; x < Cell; ++x) {
                const float away =
                    glm::length(Vec2(static_cast<float>(x), static_cast<float>(y)) + 0.5f - Vec2(Cell / 2)) /
                    (Cell / 2 - 2);
                const float left = Clamp01(1 - away);
                sheet->SetPixel(
                    i % Columns * Cell + x, i / Columns * Cell + y, Color{}.WithAlpha(left * left * (3 - 2 * left)));
            }
        }
    });
    return sheet;
}

// Sets only the texture and leaves the corners at their defaults, unlike Get, which picks one cell
// out of a shared sheet.
SpritePtr WholePicture(std::shared_ptr<Texture> texture) {
    Sprite sprite;
    sprite.texture = std::move(texture);
    return std::make_shared<Sprite>(sprite);
}

/// Paints a picture of its own, place by place: x and y from −1 to 1.
SpritePtr Painted(int width, int height, const std::function<Color(Vec2)> &paint) {
    // Calls paint once for each pixel, row by row, and is finished with it on return. The callers
    // can therefore pass lambdas that capture their local variables by reference.
    auto texture = std::make_shared<Texture>(
        width, height, std::vector<std::uint8_t>(static_cast<std::size_t>(width) * height * 4), true, false);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // Uses the middle of the pixel and turns y round, since rows count downwards while y
            // points up. With a width of 4, the columns land at -0.75, -0.25, 0.25 and 0.75. Both
            // axes run from -1 to 1 whatever the shape of the picture, so a painter that needs
            // round circles has to correct for the proportions itself.
            const Vec2 at((static_cast<float>(x) + 0.5f) * 2 / static_cast<float>(width) - 1,
                1 - (static_cast<float>(y) + 0.5f) * 2 / static_cast<float>(height));
            texture->SetPixel(x, y, paint(at));
        }
    }
    return WholePicture(std::move(texture));
}

// Weapon and WeaponOutline both come here, and only with numbers above zero, since they answer
// anything lower with the fist icon.
SpritePtr PhotographWeapon(int number, bool outline) {
    const weapons::Hold hold = weapons::ModelOf(number).hold;
    const bool small = hold == weapons::Hold::Pistol || hold == weapons::Hold::Ball || hold == weapons::Hold::Cuffs;
    // The width depends on how the weapon is held, the height only on the kind of picture. A
    // pistol comes out at 190 by 140 or, as an outline, 84 by 56; a long weapon at 300 by 140 or
    // 120 by 56.
    const int width = outline ? (small ? 84 : 120) : (small ? 190 : 300), height = outline ? 56 : 140;
    Sketch sketch(width, height);
    for (const auto &[mesh, at] : weapons::ForPicture(number, outline ? 0.0f : 16.0f))
        sketch.Add(mesh, at);
    if (!outline) return WholePicture(sketch.Draw(6, 1.6f, {0.02f, 0.02f, 0.03f, 0.75f}, 1.55f));
    // Bright and nearly plain: a shape that is read at a glance, with the parts still told apart
    auto picture = sketch.Draw(3, 1.3f, {0, 0, 0, 0.6f}, 1.5f);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const Color color = picture->GetPixel(x, y);
            // The strongest channel decides the brightness, so the hue is lost. Nearly black
            // pixels become fully black, and the rest are lifted into the range from 0.78 to 1: a
            // value of 0.1 gives about 0.81, and anything above roughly 0.71 gives 1. The alpha
            // stays as it was.
            const float light = std::max({color.r, color.g, color.b}),
                        bright = light < 0.02f ? 0 : 0.78f + 0.22f * std::min(light * 1.4f, 1.0f);
            picture->SetPixel(x, y, {bright, bright, bright, color.a});
        }
    }
    return WholePicture(std::move(picture));
}

// The given pictures keep their order and the two stars follow at the end. The sprites and names
// lists run in parallel: the pictures get empty names through resize, and the stars' names are
// appended after that. Four pictures thus put the stars at positions 4 and 5, with six names in
// all.
std::shared_ptr<const SpriteSheet> Sheet(const std::vector<Icon> &pictures) {
    auto sheet = std::make_shared<SpriteSheet>();
    for (Icon icon : pictures)
        sheet->sprites.push_back(Get(icon));
    sheet->sprites.push_back(Get(Icon::Star));
    sheet->sprites.push_back(Get(Icon::StarEmpty));
    sheet->names.resize(pictures.size());
    sheet->names.insert(sheet->names.end(), {"inlineAchievementStar", "inlineAchievementStarClear"});
    return sheet;
}

}

SpritePtr Get(Icon icon) {
    // The panels have to be turned away before the sheet is consulted, because their cells in it
    // are empty.
    if (icon == Icon::Panel || icon == Icon::PanelLine) return Panel(icon == Icon::PanelLine);
    // The whole sheet is drawn on the first call. Nothing that runs inside this initialiser, Draw
    // included, may call Get for an icon on the sheet, as that would enter the initialisation a
    // second time.
    static const std::vector<SpritePtr> sprites = [] {
        const auto sheet = DrawSheet();
        std::vector<SpritePtr> made;
        for (int i = 0; i < static_cast<int>(Icon::Count); ++i) {
            const Vec2 corner(i % Columns * Cell, i / Columns * Cell), size(sheet->Width(), sheet->Height());
            Sprite sprite;
            sprite.texture = sheet;
            // The corners as fractions of the sheet, leaving out the one pixel of margin that
            // DrawSheet keeps. On a sheet 12 * 96 = 1152 pixels wide, icon 13 runs from 97 / 1152
            // to 191 / 1152, which is 94 pixels.
            sprite.low = (corner + 1.0f) / size;
            sprite.high = (corner + static_cast<float>(Cell - 1)) / size;
            made.push_back(std::make_shared<Sprite>(sprite));
        }
        return made;
    }();
    // The checked access throws std::out_of_range for Icon::Count or a value beyond it.
    return sprites.at(static_cast<std::size_t>(icon));
}

// The address of the drawing function is the key, so each function is run once and its picture
// kept. The lookup creates an empty entry that is filled afterwards; if drawing throws, the entry
// stays empty and the next call tries again. References into a std::map survive further
// insertions, so a drawing function may itself ask for another picture.
SpritePtr Own(void (*draw)(Glyph &glyph)) {
    static std::map<void (*)(Glyph &), SpritePtr> made;
    SpritePtr &sprite = made[draw];
    if (!sprite) {
        Glyph glyph;
        draw(glyph);
        auto texture = std::make_shared<Texture>(
            Cell, Cell, std::vector<std::uint8_t>(static_cast<std::size_t>(Cell) * Cell * 4), true, false);
        // Fills the whole texture without the margin used on the sheet, as there are no neighbours
        // to keep apart here.
        glyph.Draw(*texture, 0, 0, Cell);
        sprite = WholePicture(std::move(texture));
    }
    return sprite;
}

SpritePtr Panel(bool line) {
    // Both versions are made on the first call, whichever was asked for, and share the same
    // outline, so the line lies exactly on the edge of the filled panel.
    static const auto make = [](bool onlyLine) {
        constexpr int Size = 48;
        const SpritePtr plain = Painted(Size, Size, [&](Vec2 at) {
            // The distance to a rounded box, in pixels and negative inside. The straight core
            // reaches 10 pixels from the middle and the corner radius adds 13, so the edge is at
            // 23, one pixel inside the texture's own border of 24.
            const Vec2 off = glm::abs(at) * (Size / 2.0f) - (Size / 2.0f - 14);
            const float distance = glm::length(glm::max(off, Vec2(0))) + std::min(std::max(off.x, off.y), 0.0f) - 13;
            // The 0.5 spreads the edge over one pixel to smooth it. The second factor fades out
            // again from 1.5 to 2.5 pixels further in, which leaves a line about two pixels wide:
            // full strength at a distance of -1, half at 0 and at -2.
            const float inside = Clamp01(0.5f - distance), border = inside * Clamp01(distance + 2.5f);
            return Color{}.WithAlpha(onlyLine ? border : inside);
        });
        // Works on a copy of the sprite in order to set its borders. The rounding takes up the
        // outer 14 pixels, so a border of 15 contains each corner completely and what lies between
        // the borders is straight. A larger radius above needs a larger border here.
        Sprite sprite = *plain;
        sprite.border = Vec4(15);
        sprite.pixelsPerUnit = 2;
        return std::make_shared<const Sprite>(sprite);
    };
    static const SpritePtr filled = make(false), border = make(true);
    return line ? border : filled;
}

// Zero and below stand for bare hands and give the fist icon. Other numbers should stay below
// game::weapon::Count, for which the store is sized. The picture is made when its number is first
// asked for.
SpritePtr Weapon(int number) {
    static OnceEach<SpritePtr, game::weapon::Count> made;
    return number <= 0 ? Get(Icon::Fist) : made.Get(number, [](int one) { return PhotographWeapon(one, false); });
}

// Has a store of its own, so the outline of a weapon and its full picture under the same number do
// not get mixed up.
SpritePtr WeaponOutline(int number) {
    static OnceEach<SpritePtr, game::weapon::Count> made;
    return number <= 0 ? Get(Icon::Fist) : made.Get(number, [](int one) { return PhotographWeapon(one, true); });
}

// Each label's sheet is built when first asked for and the same pointer is returned from then on.
// A value without a case gives a null pointer.
std::shared_ptr<const SpriteSheet> For(Label label) {
    using enum Icon;
    switch (label) {
    case Label::Game: {
        // The position in the list is the picture's index, so new pictures belong at the end and
        // none should be taken out of the middle. With 25 entries the two stars follow at 25 and
        // 26. Letter to MedKit stand at 8 to 12 and Gift at 15 here and in the Rewards, Clans and
        // ClanPage lists alike.
        static const auto sheet =
            Sheet({Level, Wanted, Locate, Person, Trophy, Skull, AddFriend, Friends, Letter, Online, Offline, MoneyBag,
                MedKit, LevelGold, People, Gift, Block, Mask, Crown, Badge, Armour, Car, Flag, SwitchView, Drive});
        return sheet;
    }
    case Label::Rewards: {
        // Gift appears twice, at 6 and at 15. The repeat holds a position of its own; dropping it
        // would move the stars that Sheet appends.
        static const auto sheet = Sheet({Tick, Lock, Money, Ammo, Trophy, Danger, Gift, Clock, Letter, Online, Offline,
            MoneyBag, MedKit, LevelGold, Fast, Gift});
        return sheet;
    }
    case Label::Heists: {
        static const auto sheet = Sheet({People, MoneyBag, Money, Person});
        return sheet;
    }
    case Label::Clans: {
        static const auto sheet = Sheet({Shield, Wanted, Money, Person, Trophy, Danger, Skull, Money, Letter, Online,
            Offline, MoneyBag, MedKit, Level, People, Gift, Block, Mask, Crown});
        return sheet;
    }
    case Label::ClanPage: {
        // Matches the Clans list in length and order except at 0, where People replaces Shield,
        // and at 13, where LevelGold replaces Level.
        static const auto sheet = Sheet({People, Wanted, Money, Person, Trophy, Danger, Skull, Money, Letter, Online,
            Offline, MoneyBag, MedKit, LevelGold, People, Gift, Block, Mask, Crown});
        return sheet;
    }
    case Label::Achievements: { // the rules set them smaller than the letters beside them
        // Built without Sheet, because the name inlineAchievementStar stands for the gold star
        // here and for the plain one there. ShareSprites is called inside the initialiser and so
        // runs just once. The engine's Label has to be written with its namespace, as plain Label
        // means the enum in this place.
        static const auto sheet = [] {
            auto made = std::make_shared<SpriteSheet>();
            made->sprites = {Get(StarGold), Get(StarEmpty)};
            made->names = {"inlineAchievementStar", "inlineAchievementStarClear"};
            made->size = 1.2f * 1.7f;
            engine::Label::ShareSprites(made);
            return made;
        }();
        return sheet;
    }
    case Label::Weapons: {
        static const auto sheet = [] {
            auto made = std::make_shared<SpriteSheet>();
            // Numbers start at 1 but positions at 0, so weapon n is found at position n - 1. The
            // first request for this sheet makes the outlines of all weapons at once.
            for (int number = 1; number < game::weapon::Count; ++number)
                made->sprites.push_back(WeaponOutline(number));
            return made;
        }();
        return sheet;
    }
    }
    return {};
}

SpritePtr ThreeStars(bool empty) {
    // Three cells in a row, 288 by 96 pixels, with the same star in each. Full and empty versions
    // share the layout, so one can be laid over the other to show a part of the three.
    static const auto make = [](Icon star) {
        auto texture = std::make_shared<Texture>(
            3 * Cell, Cell, std::vector<std::uint8_t>(static_cast<std::size_t>(3 * Cell) * Cell * 4), true, false);
        for (int i = 0; i < 3; ++i)
            Draw(star).Draw(*texture, i * Cell, 0, Cell);
        return WholePicture(std::move(texture));
    };
    static const SpritePtr full = make(Icon::Star), outlines = make(Icon::StarEmpty);
    return empty ? outlines : full;
}

SpritePtr FuelGauge(bool electric) {
    static const auto make = [](Icon kind) {
        // The gauge is laid out in units of 98 by 24 and painted at four pixels to the unit,
        // giving 392 by 96. Distances are worked out in units and multiplied by Scale only where
        // an edge is smoothed, so that the smoothing stays one pixel wide.
        constexpr int Scale = 4;
        constexpr Vec2 Whole{98, 24}, Slot{68, 11}, SlotMiddle{59, 12};
        const auto box = [](Vec2 at, Vec2 half, float round) { // distance from a rounded box
            // Shrinks the box by the rounding first and takes the rounding off the distance at the
            // end. For the slot, with half sizes 34 and 5.5 and rounding 3, the point (34, 0)
            // gives an offset of (3, -2.5), a length of 3 and so a distance of 0: exactly on the
            // edge.
            const Vec2 off = glm::abs(at) - half + round;
            return glm::length(glm::max(off, Vec2(0))) + std::min(std::max(off.x, off.y), 0.0f) - round;
        };
        // A working picture that lives until make returns. That is long enough, because Painted
        // has called its painter for every pixel by then.
        Texture mark(18 * Scale, 18 * Scale, std::vector<std::uint8_t>(), true, false);
        Draw(kind).Draw(mark, 0, 0, mark.Width());
        return Painted(98 * Scale, 24 * Scale, [&](Vec2 at) {
            const Vec2 place = (at + 1.0f) * 0.5f * Whole;
            // Taking the absolute distance makes a band on both sides of the outline, 1.2 units
            // wide. The box is one unit smaller than the picture all round, so the outer half of
            // the band, 0.6, still fits.
            const float rim =
                Clamp01(0.5f - (std::abs(box(place - Whole / 2.0f, Whole / 2.0f - 1.0f, 7)) - 0.6f) * Scale);
            const float slot = Clamp01(0.5f - box(place - SlotMiddle, Slot / 2.0f, 3) * Scale),
                        ground = Clamp01(0.5f - box(place - Whole / 2.0f, Whole / 2.0f - 1.0f, 7) * Scale);
            // Places the symbol between 4 and 22 units across and 3 and 21 up, just left of the
            // slot that begins at 25. The y is turned round because texture rows count downwards:
            // the unit position (4, 21) is the symbol's pixel (0, 0).
            const Vec2 inMark((place.x - 4) * Scale, (21 - place.y) * Scale);
            // The symbol covers only a small part of the gauge, so the position is checked before
            // a pixel is read; everywhere else it counts as clear.
            const bool beside =
                std::min(inMark.x, inMark.y) >= 0 && std::max(inMark.x, inMark.y) < static_cast<float>(mark.Width());
            const Color pump =
                beside ? mark.GetPixel(static_cast<int>(inMark.x), static_cast<int>(inMark.y)) : colors::Clear;
            // The brightest of rim, slot and symbol wins, so they do not add up where they meet.
            // The slot is only a faint 0.16. The alpha comes from the whole rounded box, which
            // makes the ground behind them opaque black.
            const float light = std::max({rim, slot * 0.16f, pump.r * pump.a});
            return Color{light, light, light, std::max(rim, ground)};
        });
    };
    static const SpritePtr fuel = make(Icon::Fuel), current = make(Icon::Electric);
    return electric ? current : fuel;
}

SpritePtr Scope() {
    static const SpritePtr made = Painted(1024, 576, [](Vec2 at) {
        // Stretches x to the picture's proportions, 1024 by 576, so that the scope is round. The
        // order of the factors matters: at.x * 16 is a float before it is divided, whereas 16 / 9
        // on its own would be the integer 1.
        const Vec2 place(at.x * 16 / 9, at.y);
        const float away = glm::length(place), pixel = 2.0f / 576;
        // Beyond a radius of 0.93 the picture is opaque, with an edge one pixel wide. The haze
        // starts at 0.6 and grows with the third power up to 0.55 at that edge, so it is hardly
        // noticeable for most of the way: at 0.765, halfway, it is about 0.07.
        const float outside = Clamp01((away - 0.93f) / pixel + 0.5f),
                    haze = 0.55f * std::pow(Clamp01((away - 0.6f) / 0.33f), 3.0f);
        const Vec2 off = glm::abs(place);
        const auto line = [&](float distance, float half) { return Clamp01((half - distance) / pixel + 0.5f); };
        // Thick posts from the edge, thin hairs in the middle, marks for the drop
        float hair =
            std::max(line(off.x, off.y > 0.45f ? 0.008f : 0.0022f), line(off.y, off.x > 0.45f ? 0.008f : 0.0022f));
        // A mark is the overlap of a thin line and a short length across the hair, hence the min,
        // while the max adds it to what is there. Since off holds absolute values, each mark shows
        // up on both sides of the middle, on the upright as well as the level hair.
        for (float mark : {0.1f, 0.2f, 0.3f, 0.4f}) {
            hair = std::max(hair, std::min(line(std::abs(off.y - mark), 0.0018f), line(off.x, 0.018f)));
            hair = std::max(hair, std::min(line(std::abs(off.x - mark), 0.0018f), line(off.y, 0.018f)));
        }
        return Color{0.01f, 0.012f, 0.015f, std::max({outside, haze, hair * 0.9f})};
    });
    return made;
}

SpritePtr Blood() {
    static const SpritePtr made = [] {
        struct Blot { // a drop with a tail towards where it came from
            Vec2 place, tail;
            float size;
        };
        constexpr Vec2 Screen{1.6f, 0.9f}; // keeps drops round
        // A fixed seed, so the splashes do not differ from one start to the next. Each number
        // drawn moves the sequence on, and an extra call in the loops would change every drop
        // after it.
        Random random(11);
        std::vector<Blot> blots;
        for (const Vec2 corner : {Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1)}) {
            const Vec2 start = corner * Screen;
            for (int i = 0; i < 16; ++i) { // fly inwards, the smallest farthest
                // The power pulls the values towards 0, so that more drops stay near the corner
                // than fly far. The turn is at most 0.75 radians, about 43 degrees, either side of
                // the way to the middle.
                const float far = std::pow(random.Real(0, 1), 1.4f), turn = random.Real(-0.75f, 0.75f);
                const Vec2 in = glm::normalize(-start), way(in.x * std::cos(turn) - in.y * std::sin(turn),
                                                            in.x * std::sin(turn) + in.y * std::cos(turn));
                const float size = Lerp(0.055f, 0.012f, far) * random.Real(0.7f, 1.3f);
                // Drops land between 0.16 and 0.78 from the corner, shrinking on the way, and the
                // tail points back along the flight by two to five times the drop's size.
                const Vec2 place = start + way * (0.16f + 0.62f * far);
                blots.push_back({place, place - way * size * random.Real(2, 5), size});
            }
            for (int i = 0; i < 26; ++i) { // along both edges, less and less
                const float far = std::pow(random.Real(0, 1), 1.6f);
                // Odd drops run along the horizontal edge and even ones along the vertical, each
                // at most to the middle of that edge. The factor 1.02 below puts them slightly
                // outside the picture, so that only their inner part shows. Place and tail are
                // equal, which makes them round.
                const Vec2 along = i % 2 ? Vec2(-corner.x, 0) * Screen.x : Vec2(0, -corner.y) * Screen.y;
                const Vec2 place = start * 1.02f + along * far;
                blots.push_back({place, place, Lerp(0.20f, 0.03f, std::sqrt(far)) * random.Real(0.6f, 1.15f)});
            }
        }
        return Painted(640, 360, [&](Vec2 at) {
            const Vec2 here = at * Screen;
            float thick = -1;
            for (const Blot &one : blots) {
                const Vec2 away = here - one.place, back = one.tail - one.place;
                // Skips drops that cannot colour this pixel, which saves most of the work. A tail
                // is at most five sizes long and 0.2 sizes thick at its end, so six sizes are
                // enough; longer tails would need a larger factor, or they would be cut off.
                const float reach = one.size * 6;
                if (std::abs(away.x) > reach || std::abs(away.y) > reach) continue;
                // Finds the nearest point on the line from drop to tail. Round drops have a length
                // of zero, and the check keeps them from dividing by it.
                const float length = glm::dot(back, back),
                            share = length > 0 ? Clamp01(glm::dot(away, back) / length) : 0.0f;
                // The radius shrinks from the full size at the drop to a fifth at the end of the
                // tail. What remains after subtracting the distance is the depth inside the blot,
                // positive inside, and the deepest blot wins where several overlap.
                thick = std::max(thick, one.size * (1 - 0.8f * share) - glm::length(away - back * share));
            }
            // A power of 3.4 instead of 2 makes the haze follow the picture's rectangular shape
            // with rounded corners. It uses at, not here, so all four edges are treated alike: the
            // middle of each edge gets about 0.29 and the corners the full 0.34.
            const float away = std::pow(std::pow(std::abs(at.x), 3.4f) + std::pow(std::abs(at.y), 3.4f), 1 / 3.4f);
            const float haze = 0.34f * std::pow(Clamp01((away - 0.5f) / 0.55f), 1.8f), wet = Clamp01(thick / 0.006f);
            // Brightest at a depth of 0.006 to 0.009 and gone at 0.014, so a lighter line runs
            // just inside the edge of a blot and its middle stays dark.
            const float rim = wet * Clamp01((0.014f - thick) / 0.005f); // light gathers at the edge
            return Color{0.60f - 0.14f * wet + 0.26f * rim, 0.02f + 0.08f * rim, 0.03f + 0.07f * rim,
                std::max(haze, wet * 0.9f)};
        });
    }();
    return made;
}

SpritePtr Electricity() {
    static const SpritePtr made = [] {
        Random random(5);
        std::vector<std::vector<Vec2>> bolts;
        for (int i = 0; i < 9; ++i) {
            // Nine directions 40 degrees apart, each shifted by up to 0.7 of a step. Neighbours
            // thus keep at least 12 degrees between them and do not cross over at the start.
            const float angle = 2 * Pi * (static_cast<float>(i) + random.Real(0, 0.7f)) / 9;
            std::vector<Vec2> bolt;
            for (int step = 0; step < 15; ++step) {
                // The bolts come in from 1.55, outside even the picture's corners at 1.41, so
                // their starting points stay out of sight. After 15 points they end at about 0.6
                // from the middle, which leaves the centre free.
                const float out = 1.55f - 0.068f * static_cast<float>(step);
                bolt.push_back(Vec2(std::cos(angle), std::sin(angle)) * out +
                               Vec2(random.Real(-0.06f, 0.06f), random.Real(-0.06f, 0.06f)));
            }
            bolts.push_back(bolt);
        }
        return Painted(384, 216, [&](Vec2 at) {
            float nearest = 1e9f;
            for (const auto &bolt : bolts) {
                for (std::size_t i = 1; i < bolt.size(); ++i) {
                    const Vec2 way = bolt[i] - bolt[i - 1];
                    // The share along the segment, held between 0 and 1, gives the nearest point
                    // on it, so that consecutive segments join without gaps.
                    const float share = Clamp01(glm::dot(at - bolt[i - 1], way) / glm::dot(way, way));
                    nearest = std::min(nearest, glm::length(at - bolt[i - 1] - way * share));
                }
            }
            // The core is full up to 0.002 from the line and gone at 0.009. The halo starts at
            // half strength and halves again about every 0.04, and the edge adds a slight glow
            // towards the corners. Their sum can pass 1 and is clamped for the alpha.
            const float core = Clamp01((0.009f - nearest) / 0.007f), halo = 0.5f * std::exp(-nearest * 18),
                        edge = 0.35f * std::pow(Clamp01(glm::length(at) - 0.5f), 2.0f);
            return Color{0.65f + 0.35f * core, 0.85f + 0.15f * core, 1, Clamp01(core + halo + edge)};
        });
    }();
    return made;
}

SpritePtr Shade() {
    // The colour is white throughout and the shape lies in the alpha alone. It begins 0.45 from
    // the middle, is about 0.4 at the middle of an edge and reaches 1 just before the corners.
    // Without a correction for the proportions, the clear part is an ellipse that fits the wide
    // picture.
    static const SpritePtr made = Painted(160, 90, [](Vec2 at) {
        return Color{1, 1, 1, std::pow(Clamp01((glm::length(at) - 0.45f) / 0.95f), 1.7f)};
    });
    return made;
}

}
