/*
 * Builds the meshes, solid boxes and light points of household fittings out of boards, cushions,
 * rods, turned profiles and flat sheets. MakeFittings picks a builder by the kind's recipe; the
 * builder takes the box from kind.low to kind.High(), lets a Joiner write into shape.body and
 * settles the details by kind.number. Height is y; for what stands or hangs at a wall, the wall is
 * at low x, the front at high x and the width runs along z. The builders append to the shape and
 * do not read back what it holds, adding solids or lamps only where a form calls for them.
 */
#include "content/houses/recipes.h"

#include <cmath>

namespace content::houses {

namespace {

// Faces worth making on a box at a wall: all but the one against the wall at low x and the one on
// the floor. Use it only where neither can be seen; a thing that hangs or stands free needs those
// faces too.
constexpr int Seen = side::All & ~side::Left & ~side::Bottom;

// Branches on kind.number and works mostly from front, the plane at high.x, on which doors, dials
// and panes are laid. Several branches return the void result of their last joiner call, so a step
// added after such a line would not run.
void MakeAppliance(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    const float front = high.x, height = kind.size.y;
    Joiner joiner(shape.body);
    const int number = kind.number;
    // Strictly more than 0.8 high: a unit that stands on the floor gets a solid box, a thing 0.3
    // high on a worktop gets none.
    if (height > 0.8f) shape.solids.push_back({low, high});
    const auto dial = [&](float y, float z) {
        joiner.Rod({front, y, z}, {front + 0.025f, y, z}, 0.022f, Dye::Black, 6);
    };
    // A flat pane 2 mm before the front, so that it does not share a plane with the board behind
    // it and flicker. Its corners go up in y first and then along z; y cross z gives +x, so the
    // pane faces into the room. Another order of corners would turn it round.
    const auto window = [&](float y0, float y1, float z0, float z1, Dye dye) {
        joiner.Sheet({front + 0.002f, y0, z0}, {front + 0.002f, y1, z0}, {front + 0.002f, y1, z1},
            {front + 0.002f, y0, z1}, dye);
    };
    switch (number) {
    case 101: // washing machine: a round door
        joiner.Board(low, high, Dye::White, Seen);
        // Three discs, one before the other: steel ends 0.030 before the front, black 0.035 and
        // grey 0.038. Each smaller disc must stick out further than the larger one, or its end
        // would vanish inside it.
        joiner.Rod({front, low.y + 0.45f, middle.z}, {front + 0.03f, low.y + 0.45f, middle.z}, 0.24f, Dye::Steel, 12);
        joiner.Rod(
            {front + 0.01f, low.y + 0.45f, middle.z}, {front + 0.035f, low.y + 0.45f, middle.z}, 0.18f, Dye::Black, 12);
        joiner.Rod(
            {front + 0.01f, low.y + 0.47f, middle.z}, {front + 0.038f, low.y + 0.47f, middle.z}, 0.12f, Dye::Grey, 9);
        window(high.y - 0.13f, high.y - 0.05f, low.z + 0.06f, low.z + 0.30f, Dye::Grey);
        return dial(high.y - 0.09f, high.z - 0.15f);
    case 155:
    case 156:
    case 157:
    case 158: {
        // 155 and 156 get a pane, dials and rings; 157 and 158 share only the box and the bar of
        // the handle with them, and the box is white.
        const bool cooker = number < 157;
        joiner.Board(low, high, cooker ? Dye::Steel : Dye::White, Seen);
        if (cooker) {
            window(low.y + 0.28f, high.y - 0.30f, low.z + 0.10f, high.z - 0.10f, Dye::Black);
            const bool glass = number == 156;
            if (glass)
                joiner.Board({low.x + 0.03f, high.y, low.z + 0.03f}, {high.x - 0.05f, high.y + 0.004f, high.z - 0.03f},
                    Dye::Black, side::All & ~side::Bottom);
            // One dial and one ring for each i. The dials stand 0.2 apart, at z offsets 0.16,
            // 0.36, 0.56 and 0.76. For the rings i % 2 picks x 0.18 or 0.45 and i / 2 picks z 0.26
            // or 0.66, so i = 2 gives the ring at x 0.18, z 0.66.
            for (int i = 0; i < 4; ++i) {
                dial(high.y - 0.12f, low.z + 0.16f + 0.2f * static_cast<float>(i));
                const Vec3 ring{low.x + (i % 2 ? 0.45f : 0.18f), high.y + 0.004f, low.z + (i / 2 ? 0.66f : 0.26f)};
                // On glass the profile stops at radius 0.088 instead of the axis, which leaves a
                // flat ring 12 mm wide with the pane visible inside it. The other plates are
                // closed to the middle.
                if (glass)
                    joiner.Turned(ring, {{0.10f, 0}, {0.10f, 0.001f}, {0.088f, 0.001f}}, 16, Dye::Grey, 0.7f);
                else
                    joiner.Turned(ring, {{0.10f, 0}, {0.09f, 0.012f}, {0, 0.012f}}, 14, Dye::Black);
            }
        }
        joiner.Rod({front + 0.035f, high.y - 0.24f, low.z + 0.10f}, {front + 0.035f, high.y - 0.24f, high.z - 0.10f},
            0.012f, Dye::Steel);
        return;
    }
    case 159:
    case 388: {
        const Dye dye = number == 159 ? Dye::Steel : Dye::White;
        joiner.Board({low.x, low.y + 0.04f, low.z}, {front - 0.05f, high.y, high.z}, dye, Seen, 0.9f);
        // For 159 this is the joint between a lower and an upper door, at 0.66. For 388 it is
        // merely the lower edge, at 0.05, of two doors that stand side by side.
        const float split = low.y + (number == 159 ? 0.66f : 0.05f);
        if (number == 159) {
            joiner.Cushion({front - 0.05f, low.y + 0.05f, low.z}, {front, split - 0.008f, high.z}, dye, 0.015f);
            joiner.Cushion({front - 0.05f, split, low.z}, {front, high.y, high.z}, dye, 0.015f);
            joiner.Handle({front, split + 0.35f, low.z + 0.08f}, true, Dye::DarkMetal, 0.4f);
            return joiner.Handle({front, split - 0.20f, low.z + 0.08f}, true, Dye::DarkMetal, 0.25f);
        }
        for (const auto &[z0, z1] : {std::pair(low.z, middle.z - 0.004f), std::pair(middle.z + 0.004f, high.z)}) {
            joiner.Cushion({front - 0.05f, split, z0}, {front, high.y, z1}, dye, 0.015f);
            // z0 was copied from low.z, so the exact comparison holds for the first door. Its
            // handle goes near its high z edge and that of the second door near its low z edge,
            // which brings both next to the joint in the middle.
            joiner.Handle({front, low.y + 1.1f, z0 == low.z ? z1 - 0.06f : z0 + 0.06f}, true, Dye::DarkMetal, 0.5f);
        }
        return;
    }
    case 169:
    case 327:
        joiner.Board(low, high, number == 327 ? Dye::Black : Dye::Steel, side::All & ~side::Bottom);
        if (number == 169) window(low.y + 0.05f, high.y - 0.04f, low.z + 0.04f, high.z - 0.16f, Dye::Black);
        if (number == 327) window(middle.y - 0.012f, middle.y + 0.012f, high.z - 0.10f, high.z - 0.04f, Dye::Blue);
        return;
    case 181:
        joiner.Board(low, {low.x + 0.14f, high.y, high.z}, Dye::Black, side::All & ~side::Bottom);
        joiner.Board({low.x + 0.14f, high.y - 0.12f, low.z}, high, Dye::Steel);
        joiner.Board(
            {low.x + 0.14f, low.y, low.z}, {high.x, low.y + 0.04f, high.z}, Dye::Black, side::All & ~side::Bottom);
        return joiner.Turned(
            {low.x + 0.23f, low.y + 0.04f, middle.z}, {{0.045f, 0}, {0.05f, 0.12f}, {0, 0.12f}}, 7, Dye::Porcelain);
    case 182:
    case 185:
        joiner.Cushion(low, high, number == 182 ? Dye::Steel : Dye::Red, 0.03f);
        // Two dark slots 2.5 cm wide, from -0.045 to -0.02 and from 0.02 to 0.045 about the
        // middle, hence even on both sides. They lie 1 mm above the top so as not to share its
        // plane.
        for (const float x : {middle.x - 0.045f, middle.x + 0.02f})
            joiner.Sheet({x, high.y + 0.001f, low.z + 0.05f}, {x, high.y + 0.001f, high.z - 0.05f},
                {x + 0.025f, high.y + 0.001f, high.z - 0.05f}, {x + 0.025f, high.y + 0.001f, low.z + 0.05f},
                Dye::Black);
        return;
    case 289:
        joiner.Board(low, high, Dye::Black, side::All & ~side::Bottom);
        return window(high.y - 0.16f, high.y - 0.14f, low.z + 0.03f, high.z - 0.03f, Dye::Steel);
    case 290:
        joiner.Turned(
            {middle.x, low.y, middle.z}, {{0.11f, 0}, {0.10f, 0.02f}, {0.015f, 0.04f}, {0.015f, 0.3f}}, 8, Dye::White);
        return joiner.Rod({middle.x - 0.03f, high.y - 0.15f, middle.z}, {middle.x + 0.05f, high.y - 0.15f, middle.z},
            0.14f, Dye::Steel, 10);
    case 395: // hood over the cooker
        joiner.Board({low.x, low.y, low.z}, {high.x, low.y + 0.07f, high.z}, Dye::Steel);
        return joiner.Board(
            {low.x, low.y + 0.07f, middle.z - 0.17f}, {low.x + 0.32f, high.y, middle.z + 0.17f}, Dye::Steel);
    default:
        joiner.Cushion(low, high, number == 205 ? Dye::White : Dye::Grey, 0.02f);
        if (number == 205)
            joiner.Board({high.x - 0.1f, low.y + 0.08f, low.z + 0.08f}, {high.x + 0.12f, low.y + 0.09f, high.z - 0.08f},
                Dye::Paper);
    }
}

// Number 105 is a washbasin and returns early; the rest are tubs, and 109 goes on to a shower with
// its curtain. The tub's heights are fixed values counted from low.y, because for 109 high.y is
// the top of the shower and not that of the tub.
void MakeBath(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    Joiner joiner(shape.body);
    if (kind.number == 105) { // washbasin with its tap
        joiner.Cushion({low.x, middle.y, low.z}, {high.x, high.y, high.z}, Dye::Porcelain, 0.05f);
        joiner.Cushion({low.x, low.y, middle.z - 0.12f}, {low.x + 0.22f, middle.y + 0.03f, middle.z + 0.12f},
            Dye::Porcelain, 0.03f);
        // The hollow is only suggested: a thin disc lies on the porcelain block, which stays
        // uncut.
        joiner.Turned({middle.x + 0.04f, high.y + 0.002f, middle.z}, {{0.145f, 0}, {0.12f, 0.002f}, {0, 0.002f}}, 10,
            Dye::Porcelain, 0.72f);
        joiner.Rod({low.x + 0.05f, high.y, middle.z}, {low.x + 0.05f, high.y + 0.13f, middle.z}, 0.015f, Dye::Steel);
        joiner.Rod(
            {low.x + 0.05f, high.y + 0.13f, middle.z}, {low.x + 0.17f, high.y + 0.11f, middle.z}, 0.012f, Dye::Steel);
        shape.solids.push_back({low, high});
        return;
    }
    // A tub: four rims round a hollow
    const bool screen = kind.number == 109;
    const float rim = low.y + 0.60f, bottom = low.y + 0.16f, edge = 0.09f;
    joiner.Board(low, {high.x, rim, low.z + edge}, Dye::Porcelain, side::All & ~side::Bottom);
    joiner.Board({low.x, low.y, high.z - edge}, {high.x, rim, high.z}, Dye::Porcelain, side::All & ~side::Bottom);
    // These two rims fit between the long ones, from low.z + edge to high.z - edge, so that no
    // faces overlap at the corners.
    joiner.Board(
        {low.x, low.y, low.z + edge}, {low.x + edge, rim, high.z - edge}, Dye::Porcelain, side::All & ~side::Bottom);
    joiner.Board(
        {high.x - edge, low.y, low.z + edge}, {high.x, rim, high.z - edge}, Dye::Porcelain, side::All & ~side::Bottom);
    joiner.Sheet({low.x + edge, bottom, low.z + edge}, {low.x + edge, bottom, high.z - edge},
        {high.x - edge, bottom, high.z - edge}, {high.x - edge, bottom, low.z + edge}, Dye::Porcelain, 0.82f);
    joiner.Rod({middle.x, rim, low.z + 0.05f}, {middle.x, rim + 0.13f, low.z + 0.05f}, 0.018f, Dye::Steel);
    joiner.Rod({middle.x, rim + 0.13f, low.z + 0.05f}, {middle.x, rim + 0.11f, low.z + 0.20f}, 0.015f, Dye::Steel);
    // One box up to the rim stands for the whole tub, its hollow included; tap, shower and curtain
    // add nothing to it.
    shape.solids.push_back({low, {high.x, rim, high.z}});
    if (!screen) return;
    joiner.Rod({middle.x, rim + 0.3f, low.z + 0.03f}, {middle.x, high.y - 0.25f, low.z + 0.03f}, 0.012f, Dye::Steel);
    joiner.Rod(
        {middle.x, high.y - 0.25f, low.z + 0.03f}, {middle.x, high.y - 0.30f, low.z + 0.28f}, 0.012f, Dye::Steel);
    joiner.Turned({middle.x, high.y - 0.34f, low.z + 0.30f}, {{0.09f, 0}, {0.03f, 0.04f}, {0, 0.04f}}, 8, Dye::Steel);
    // A curtain half drawn, on its rod
    joiner.Rod(
        {high.x - 0.03f, high.y - 0.42f, low.z}, {high.x - 0.03f, high.y - 0.42f, high.z}, 0.012f, Dye::Steel, 4);
    constexpr int Folds = 7;
    for (int fold = 0; fold < Folds; ++fold) {
        // Each fold spans 8 cm of z and swings x by 5 cm. Measured from high.x, fold 0 goes from
        // -0.02 to -0.07 and fold 1 from -0.07 back to -0.02; as each starts at the x and z where
        // the last one ended, the cloth has no gaps. Seven folds cover 56 cm from near high.z.
        const float z0 = high.z - 0.02f - 0.08f * static_cast<float>(fold), z1 = z0 - 0.08f,
                    x0 = high.x - 0.02f - (fold % 2 ? 0.05f : 0), x1 = high.x - 0.02f - (fold % 2 ? 0 : 0.05f);
        joiner.Sheet({x1, low.y + 0.45f, z1}, {x1, high.y - 0.42f, z1}, {x0, high.y - 0.42f, z0},
            {x0, low.y + 0.45f, z0}, Dye::Towel, fold % 2 ? 1.0f : 0.85f, true);
    }
}

// Stacks cushions that overlap: cistern, foot, bowl and seat. The bowl starts at 0.34 while the
// foot ends at 0.40, which hides the joint between their rounded edges. The solid ends at about
// seat height and leaves the cistern out.
void MakeToilet(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    Joiner joiner(shape.body);
    joiner.Cushion({low.x, low.y + 0.42f, low.z}, {low.x + 0.20f, high.y, high.z}, Dye::Porcelain, 0.03f);
    joiner.Cushion({low.x + 0.05f, low.y, middle.z - 0.13f}, {low.x + 0.55f, low.y + 0.40f, middle.z + 0.13f},
        Dye::Porcelain, 0.05f, 0.96f);
    joiner.Cushion({low.x + 0.18f, low.y + 0.34f, low.z + 0.03f}, {high.x - 0.03f, low.y + 0.44f, high.z - 0.03f},
        Dye::Porcelain, 0.045f);
    joiner.Cushion({low.x + 0.20f, low.y + 0.44f, low.z + 0.02f}, {high.x - 0.02f, low.y + 0.475f, high.z - 0.02f},
        kind.number == 107 ? Dye::White : Dye::WoodLight, 0.016f);
    joiner.Board({low.x + 0.08f, high.y, middle.z - 0.04f}, {low.x + 0.13f, high.y + 0.012f, middle.z + 0.04f},
        Dye::Steel, side::All & ~side::Bottom);
    shape.solids.push_back({low, {high.x, low.y + 0.47f, high.z}});
}

void MakeRail(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    Joiner joiner(shape.body);
    const int number = kind.number;
    if (number >= 347) { // over a curtain
        joiner.Rod({middle.x, middle.y, low.z}, {middle.x, middle.y, high.z}, 0.014f,
            number == 347   ? Dye::DarkMetal
            : number == 348 ? Dye::Wood
                            : Dye::White,
            5);
        for (const float z : {low.z, high.z})
            joiner.Ball(
                {middle.x, middle.y, z}, {0.028f, 0.028f, 0.028f}, number == 347 ? Dye::DarkMetal : Dye::Brass, 3, 5);
        return;
    }
    if (number == 325) {
        joiner.Board({low.x, middle.y, low.z}, {low.x + 0.02f, high.y, high.z}, Dye::Steel);
        joiner.Rod({middle.x, middle.y, low.z + 0.01f}, {middle.x, middle.y, high.z - 0.02f}, 0.05f, Dye::Paper, 8);
        return;
    }
    const int bars = number == 102 ? 1 : number == 96 ? 9 : 7;
    if (bars > 1)
        for (const float z : {low.z + 0.02f, high.z - 0.02f})
            joiner.Rod({middle.x, low.y, z}, {middle.x, high.y, z}, 0.016f, number == 96 ? Dye::White : Dye::Steel, 4);
    for (int bar = 0; bar < bars; ++bar) {
        // A single bar sits at middle height, which also keeps bars - 1 from being a divisor of
        // zero. More bars are spread evenly with 6 cm left at both ends: at a height of 1.2, nine
        // bars stand 1.08 / 8 = 0.135 apart.
        const float y =
            bars == 1 ? middle.y
                      : low.y + 0.06f + (kind.size.y - 0.12f) * static_cast<float>(bar) / static_cast<float>(bars - 1);
        joiner.Rod(
            {high.x - 0.03f, y, low.z}, {high.x - 0.03f, y, high.z}, 0.012f, number == 96 ? Dye::White : Dye::Steel, 4);
    }
    for (const float z : {low.z + 0.03f, high.z - 0.03f})
        joiner.Board({low.x, middle.y - 0.015f, z - 0.01f}, {high.x - 0.03f, middle.y + 0.015f, z + 0.01f}, Dye::Steel,
            side::Top | side::Front | side::Back);
}

// Tests the number in order: 266 to 270 are ceiling lamps, then whatever goes up to 196 is a
// chandelier, and the rest are table lamps. The parts are set around x = z = 0 and not around the
// middle of the box, so the box has to be centred there.
void MakeLamp(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High();
    Joiner joiner(shape.body);
    const int number = kind.number;
    if (number >= 266 && number <= 270) { // turned upside down on a ceiling: its foot is above
        const float r = kind.size.x / 2;
        const Dye metal = number == 267 ? Dye::Brass : number == 269 ? Dye::DarkMetal : Dye::Steel;
        switch (number) {
        case 266:
            joiner.Turned({0, 0, 0}, {{r * 0.9f, 0}, {r, 0.03f}, {r * 0.86f, 0.11f}, {r * 0.5f, 0.155f}, {0, 0.16f}},
                12, Dye::Glow);
            break;
        case 267:
            joiner.Turned({0, 0, 0}, {{r * 0.35f, 0}, {r * 0.3f, 0.04f}}, 8, metal);
            joiner.Turned(
                {0, 0.03f, 0}, {{r * 0.6f, 0}, {r * 0.85f, 0.05f}, {r * 0.6f, 0.12f}, {0, 0.13f}}, 12, Dye::Glow);
            break;
        case 268:
            joiner.Turned({0, 0, 0}, {{r, 0}, {r, 0.12f}}, 14, Dye::Shade);
            joiner.Turned({0, 0.112f, 0}, {{r * 0.98f, 0}, {0, 0.001f}}, 14, Dye::Glow);
            break;
        case 269:
            joiner.Board({-0.24f, 0, -0.24f}, {0.24f, 0.05f, 0.24f}, metal);
            joiner.Board({-0.21f, 0.05f, -0.21f}, {0.21f, 0.10f, 0.21f}, Dye::Glow);
            break;
        default:
            joiner.Turned({0, 0, 0}, {{0.10f, 0}, {0.10f, 0.025f}, {0, 0.025f}}, 8, metal);
            for (int arm = 0; arm < 3; ++arm) {
                const Vec3 out = FromAngles(0, 120.0f * static_cast<float>(arm), 0) * Vec3(0.17f, 0, 0);
                joiner.Rod({0, 0.02f, 0}, out + Vec3(0, 0.05f, 0), 0.012f, metal, 4);
                joiner.Turned(out + Vec3(0, 0.04f, 0), {{0.03f, 0}, {0.065f, 0.09f}, {0, 0.10f}}, 7, Dye::Glow);
            }
        }
        // The light sits at y 0.35, beyond the tallest glass at 0.16, so that once the lamp is
        // turned over it hangs clear below it.
        shape.lamps.push_back({{0, 0.35f, 0}, 0.5f, 4.4f});
        return;
    }
    if (number <= 196) { // chandeliers hang at their middle
        joiner.Rod({0, 0, 0}, {0, high.y, 0}, 0.012f, Dye::Brass, 4);
        joiner.Turned({0, high.y - 0.05f, 0}, {{0.03f, 0}, {0.07f, 0.05f}}, 7, Dye::Brass);
        joiner.Turned({0, low.y + 0.10f, 0}, {{0, 0}, {0.05f, 0.05f}, {0.025f, 0.16f}, {0.04f, 0.24f}}, 7, Dye::Brass);
        const int arms = number == 195 ? 6 : 5;
        for (int arm = 0; arm < arms; ++arm) {
            // Five arms stand 72 degrees apart, the six of 195 stand 60 apart. An arm ends 0.14
            // above low.y, its candle reaches from there to 0.24, and the glowing piece starts at
            // that same 0.24, so the heights in these calls must change together.
            const Quat turn = FromAngles(0, 360.0f * static_cast<float>(arm) / static_cast<float>(arms), 0);
            const Vec3 out = turn * Vec3(0.32f, 0, 0);
            joiner.Rod({0, low.y + 0.20f, 0}, out + Vec3(0, low.y + 0.14f, 0), 0.012f, Dye::Brass, 4);
            joiner.Rod(out + Vec3(0, low.y + 0.14f, 0), out + Vec3(0, low.y + 0.24f, 0), 0.014f, Dye::Porcelain, 4);
            joiner.Turned(out + Vec3(0, low.y + 0.24f, 0),
                number == 193 ? std::vector<Vec2>{{0.085f, 0}, {0.045f, 0.11f}}
                              : std::vector<Vec2>{{0.02f, 0}, {0.03f, 0.04f}, {0, 0.10f}},
                6, Dye::Glow);
        }
        shape.lamps.push_back({{0, -0.25f, 0}, 0.55f, 5});
        return;
    }
    // Table lamps
    const Dye foot = number == 321 ? Dye::PotDark : Dye::Brass;
    joiner.Turned({0, low.y, 0},
        number == 321 ? std::vector<Vec2>{{0.08f, 0}, {0.13f, 0.10f}, {0.12f, 0.20f}, {0.03f, 0.32f}, {0.02f, 0.48f}}
                      : std::vector<Vec2>{{0.11f, 0}, {0.11f, 0.025f}, {0.02f, 0.04f}, {0.02f, 0.50f}},
        9, foot);
    joiner.Turned({0, low.y + 0.46f, 0}, {{0.22f, 0}, {0.14f, 0.38f}}, 12, Dye::Shade);
    // Closes the shade from below, 1 cm above its rim. There the shade has narrowed from 0.22 to
    // about 0.218, so a radius of 0.215 stays inside it. The profile runs from the axis outwards,
    // the reverse of the tops elsewhere, which makes the disc face down.
    joiner.Turned({0, low.y + 0.47f, 0}, {{0, 0}, {0.215f, 0}}, 12, Dye::Glow);
}

void MakeScreen(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    Joiner joiner(shape.body);
    const int number = kind.number;
    const bool television = number == 326 || number == 436;
    if (number == 203 || number == 204) {
        joiner.Board(
            {low.x + 0.04f, low.y, low.z}, {high.x, low.y + 0.018f, high.z}, Dye::Steel, side::All & ~side::Bottom);
        joiner.Picture({low.x + 0.09f, low.y + 0.019f, low.z + 0.03f}, {low.x + 0.09f, low.y + 0.019f, high.z - 0.03f},
            {high.x - 0.05f, low.y + 0.019f, high.z - 0.03f}, {high.x - 0.05f, low.y + 0.019f, low.z + 0.03f},
            KeysPicture);
        joiner.Board({low.x, low.y + 0.018f, low.z}, {low.x + 0.012f, high.y, high.z}, Dye::Steel);
        return joiner.Picture({low.x + 0.014f, low.y + 0.03f, low.z + 0.01f},
            {low.x + 0.014f, high.y - 0.01f, low.z + 0.01f}, {low.x + 0.014f, high.y - 0.01f, high.z - 0.01f},
            {low.x + 0.014f, low.y + 0.03f, high.z - 0.01f}, ScreenPicture);
    }
    // foot is the height at which the panel starts, and zero means no stand at all. For 436 the
    // panel is 6 cm thick and begins at the wall; for the others it is 4 cm thick, from -0.02 to
    // 0.02 about middle.x.
    const float foot = number == 436   ? 0
                       : number == 326 ? 0.08f
                                       : 0.12f,
                back = number == 436 ? low.x : middle.x - 0.02f, front = back + (number == 436 ? 0.06f : 0.04f);
    joiner.Board({back, low.y + foot, low.z}, {front, high.y, high.z}, Dye::Black);
    if (foot > 0) {
        joiner.Board({low.x, low.y, middle.z - kind.size.x * 0.2f},
            {high.x, low.y + 0.015f, middle.z + kind.size.x * 0.2f}, Dye::DarkMetal, side::All & ~side::Bottom);
        joiner.Board(
            {back, low.y + 0.015f, middle.z - 0.04f}, {front - 0.01f, low.y + foot, middle.z + 0.04f}, Dye::DarkMetal);
    }
    joiner.Picture({front + 0.002f, low.y + foot + 0.025f, low.z + 0.025f},
        {front + 0.002f, high.y - 0.025f, low.z + 0.025f}, {front + 0.002f, high.y - 0.025f, high.z - 0.025f},
        {front + 0.002f, low.y + foot + 0.025f, high.z - 0.025f}, television ? TelevisionPicture : ScreenPicture);
}

// Puts a mantel, two side pieces and a lintel round an opening 0.84 wide and 0.78 high, then
// closes it behind with a black sheet and fills it with logs and flames. hole is half the width,
// counted from middle.z to either side.
void MakeFireplace(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    Joiner joiner(shape.body);
    const float top = high.y - 0.07f, hole = 0.42f, holeTop = low.y + 0.78f;
    joiner.Board({low.x, top, low.z}, high, Dye::WoodDark, side::All & ~side::Left);
    for (const auto &[z0, z1] : {std::pair(low.z + 0.06f, middle.z - hole), std::pair(middle.z + hole, high.z - 0.06f)})
        joiner.Board({low.x, low.y, z0}, {high.x - 0.08f, top, z1}, Dye::Stone, Seen);
    joiner.Board({low.x, holeTop, middle.z - hole}, {high.x - 0.08f, top, middle.z + hole}, Dye::Stone,
        side::Right | side::Bottom);
    joiner.Board({high.x - 0.10f, low.y, low.z}, {high.x + 0.22f, low.y + 0.035f, high.z}, Dye::Stone,
        side::All & ~side::Bottom, 0.9f); // hearth
    joiner.Sheet({low.x + 0.03f, low.y, middle.z - hole}, {low.x + 0.03f, holeTop, middle.z - hole},
        {low.x + 0.03f, holeTop, middle.z + hole}, {low.x + 0.03f, low.y, middle.z + hole}, Dye::Black, 1.3f);
    for (int log = 0; log < 3; ++log) {
        // Logs 0 and 1 lie side by side at height 0.09 and log 2 above them at 0.17, since log / 2
        // is 1 for it alone. Their far ends shift by 0.07, 0 and -0.07, so they do not lie
        // parallel.
        const float x = low.x + 0.14f + 0.06f * static_cast<float>(log % 2),
                    y = low.y + 0.09f + 0.08f * static_cast<float>(log / 2);
        joiner.Rod({x, y, middle.z - 0.26f}, {x + 0.07f * static_cast<float>(1 - log), y, middle.z + 0.26f}, 0.05f,
            Dye::Brown, 6);
    }
    for (int flame = 0; flame < 4; ++flame) {
        const Vec3 root{low.x + 0.18f, low.y + 0.16f, middle.z - 0.18f + 0.12f * static_cast<float>(flame)};
        joiner.Blade(root, root + Vec3(0, 0.22f + 0.08f * static_cast<float>(flame % 2), 0.02f), {0, 0, 0.06f},
            flame % 2 ? Dye::Ember : Dye::Glow, 1.1f);
    }
    // The whole box is solid, opening included, but the hearth that reaches 22 cm before it is
    // not. The light is placed 25 cm before the front, outside that box, rather than among the
    // flames.
    shape.solids.push_back({low, high});
    shape.lamps.push_back({{high.x + 0.25f, low.y + 0.45f, middle.z}, 0.5f, 2.6f});
}

void MakeWallPlate(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    Joiner joiner(shape.body);
    // Numbers map to pictures in a row: 257 gives 38 and 262 gives 43, the last before KeysPicture
    // at 44. A number below 257 would slip to the photographs. No plate is made, only the picture
    // in the plane of high.x.
    if (kind.number <= 262)
        return joiner.Picture({high.x, low.y, low.z}, {high.x, high.y, low.z}, {high.x, high.y, high.z},
            {high.x, low.y, high.z}, StickerPicture + kind.number - 257);
    joiner.Board(low, high, Dye::White, side::All & ~side::Left);
    if (kind.number == 400)
        joiner.Board({high.x, middle.y - 0.02f, middle.z - 0.018f},
            {high.x + 0.007f, middle.y + 0.02f, middle.z + 0.018f}, Dye::White, side::All & ~side::Left, 0.9f);
    else if (kind.number == 396)
        joiner.Picture({high.x + 0.001f, middle.y, low.z + 0.02f}, {high.x + 0.001f, high.y - 0.02f, low.z + 0.02f},
            {high.x + 0.001f, high.y - 0.02f, high.z - 0.02f}, {high.x + 0.001f, middle.y, high.z - 0.02f},
            TelevisionPicture);
    else
        for (const float z : {middle.z - 0.035f, middle.z + 0.035f})
            joiner.Sheet({high.x + 0.001f, middle.y - 0.018f, z - 0.018f},
                {high.x + 0.001f, middle.y + 0.018f, z - 0.018f}, {high.x + 0.001f, middle.y + 0.018f, z + 0.018f},
                {high.x + 0.001f, middle.y - 0.018f, z + 0.018f}, Dye::White, 0.6f);
}

}

// The way into the builders above, which are visible in this file alone. A recipe without a case
// ends up at MakeWallPlate, so a new one sent here has to get its own case first.
void MakeFittings(const ModelKind &kind, Shape &shape) {
    switch (kind.recipe) {
    case Recipe::Appliance:
        return MakeAppliance(kind, shape);
    case Recipe::Bath:
        return MakeBath(kind, shape);
    case Recipe::Toilet:
        return MakeToilet(kind, shape);
    case Recipe::Rail:
        return MakeRail(kind, shape);
    case Recipe::Lamp:
        return MakeLamp(kind, shape);
    case Recipe::Screen:
        return MakeScreen(kind, shape);
    case Recipe::Fireplace:
        return MakeFireplace(kind, shape);
    default:
        return MakeWallPlate(kind, shape);
    }
}

}
