/*
 * Builds the geometry of curtains, pillows, towels, blinds, hanging clothes, books and plants.
 * MakeSoftThings is the one way in: it picks a builder by the kind's recipe, and the builder picks
 * a variant by the kind's number. Each builder opens a Joiner on the shape's body and adds sheets,
 * boards, rods and the like, placed from the kind's low and high corners. Nothing is kept between
 * calls, and where chance plays a part the dice are seeded with the number, so the same kind comes
 * out the same each time.
 */
#include "content/houses/recipes.h"

#include "engine/random.h"

#include <cmath>

namespace content::houses {

namespace {

// Both users take an index modulo 8, so a change in the count of entries must be carried into
// those two remainders. They step through the list by 3, which shares no factor with 8, so
// neighbours in one model never get the same dye.
constexpr Dye garments[]{Dye::Blue, Dye::Grey, Dye::Red, Dye::White, Dye::Green, Dye::Brown, Dye::Black, Dye::Cloth3};

/// Cloth that hangs before a wall in folds and looks to +x.
void Folds(Joiner &joiner, float x, float z0, float z1, float bottom, float top, int count, float deep, Dye dye,
    bool bothSides) {
    // The strips form a zigzag: an even one runs from x to x + deep, an odd one back again, so
    // each starts on the edge where the last one ended. With 8 folds the cloth begins and ends at
    // x; an odd count would leave its far edge at x + deep.
    for (int fold = 0; fold < count; ++fold) {
        const float a = z0 + (z1 - z0) * static_cast<float>(fold) / static_cast<float>(count),
                    b = z0 + (z1 - z0) * static_cast<float>(fold + 1) / static_cast<float>(count);
        // Strips that lean opposite ways also get different factors, 0.84 and 1, which keeps the
        // folds apart to the eye.
        const bool out = fold % 2 == 0;
        joiner.Sheet({x + (out ? 0 : deep), bottom, a}, {x + (out ? 0 : deep), top, a}, {x + (out ? deep : 0), top, b},
            {x + (out ? deep : 0), bottom, b}, dye, out ? 0.84f : 1.0f, bothSides);
    }
}

/// Gathered to one side of its window; the houses stretch it to fit.
void MakeCurtain(const ModelKind &kind, Shape &shape) {
    Joiner joiner(shape.body);
    // Odd styles have a hem in a second dye, and in every fourth style, counted from 3, the two
    // dyes change places. Style 1 is a Curtain cloth with a CurtainHem hem, style 3 the reverse,
    // and styles 0 and 2 are plain.
    const int style = kind.number - 339;
    const Vec3 low = kind.low, high = kind.High();
    const Dye dye = style % 4 == 3 ? Dye::CurtainHem : Dye::Curtain;
    const float hem = low.y + 0.35f;
    Folds(joiner, low.x + 0.06f, low.z, high.z, style % 2 ? hem : low.y, high.y, 8, 0.07f, dye, true);
    // The hem repeats the x, count and depth of the cloth above, so that the two zigzags meet
    // along the seam. Change one call and the other has to follow.
    if (style % 2)
        Folds(joiner, low.x + 0.06f, low.z, high.z, low.y, hem, 8, 0.07f,
            style % 4 == 3 ? Dye::Curtain : Dye::CurtainHem, true);
}

// Tests the number against one group after another and returns from the first that fits. Whatever
// is left over becomes a towel on a rail, so a new kind of cloth needs its own branch before the
// end.
void MakeCloth(const ModelKind &kind, Shape &shape) {
    Joiner joiner(shape.body);
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    const int number = kind.number;
    if (number >= FirstPillow && number <= LastPillow) { // pillows: thick in the middle
        // Indexed by the distance from FirstPillow, so the list needs an entry for each number up
        // to LastPillow.
        const Dye dyes[]{Dye::Linen, Dye::Cloth3, Dye::Cloth4, Dye::Linen, Dye::Cloth3, Dye::Cloth2};
        const Vec3 half = (high - low) * 0.5f;
        constexpr int Rings = 4;
        // The rim lies at half height, as y is 0 here. From it four slopes rise and four fall to a
        // smaller rectangle at 45% of the half width and depth.
        const Vec3 corners[]{{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}};
        for (const float face : {1.0f, -1.0f})
            for (int i = 0; i < Rings; ++i) {
                const Vec3 a = corners[i] * half, b = corners[(i + 1) % 4] * half,
                           c = a * 0.45f + Vec3(0, half.y * face, 0), d = b * 0.45f + Vec3(0, half.y * face, 0);
                // The underside takes the same four points in the opposite order, so that its
                // slopes face down and not into the pillow.
                if (face > 0)
                    joiner.Sheet(middle + a, middle + b, middle + d, middle + c, dyes[number - FirstPillow]);
                else
                    joiner.Sheet(middle + a, middle + c, middle + d, middle + b, dyes[number - FirstPillow], 0.85f);
            }
        // The slopes leave a rectangular hole above and below. These two sheets close them, so
        // their 0.45 must equal the one used for c and d.
        const float x = half.x * 0.45f, z = half.z * 0.45f;
        joiner.Sheet(middle + Vec3(-x, half.y, -z), middle + Vec3(-x, half.y, z), middle + Vec3(x, half.y, z),
            middle + Vec3(x, half.y, -z), dyes[number - FirstPillow], 1.03f);
        joiner.Sheet(middle + Vec3(-x, -half.y, z), middle + Vec3(-x, -half.y, -z), middle + Vec3(x, -half.y, -z),
            middle + Vec3(x, -half.y, z), dyes[number - FirstPillow], 0.8f);
        return;
    }
    if (number >= 272 && number <= 279) { // three folded things on each other
        for (int layer = 0; layer < 3; ++layer) {
            // Each layer takes a third of the height less 5 mm, which leaves a dark gap between
            // the layers. The middle one is also drawn in by 12 mm on three sides but stays flush
            // at high x.
            const float y = low.y + kind.size.y * static_cast<float>(layer) / 3,
                        in = 0.012f * static_cast<float>(layer % 2);
            joiner.Board({low.x + in, y + 0.002f, low.z + in}, {high.x, y + kind.size.y / 3 - 0.003f, high.z - in},
                garments[(number + layer * 3) % 8], side::All & ~side::Bottom);
        }
        return;
    }
    if (number == 301)
        return joiner.Rod({middle.x, middle.y, low.z}, {middle.x, middle.y, high.z}, 0.058f, Dye::Towel, 8);
    if (number == 324) { // a bathrobe
        joiner.Cushion(
            {low.x + 0.02f, low.y, low.z + 0.06f}, {high.x, high.y - 0.12f, high.z - 0.06f}, Dye::Towel, 0.05f);
        // The sleeves: one cushion at each end in z, 10 cm wide, starting 45 cm above the hem of
        // the robe.
        for (const float z : {low.z, high.z - 0.10f})
            joiner.Cushion({low.x + 0.02f, low.y + 0.45f, z}, {high.x - 0.02f, high.y - 0.16f, z + 0.10f}, Dye::Towel,
                0.04f, 0.93f);
        // The belt stands 8 mm proud of the box at high x, so it is not swallowed by the body
        // behind it. Its ends and back are left out.
        joiner.Board({high.x - 0.002f, low.y + 0.55f, low.z + 0.07f}, {high.x + 0.008f, low.y + 0.60f, high.z - 0.07f},
            Dye::Cloth3, side::Right | side::Top | side::Bottom);
        return joiner.Rod(
            {low.x, high.y - 0.04f, middle.z}, {high.x - 0.04f, high.y - 0.02f, middle.z}, 0.012f, Dye::Steel, 4);
    }
    if (number >= 333 && number <= 338) { // blind: half down, on its roll
        const Dye dyes[]{Dye::Linen, Dye::Cloth4, Dye::Cloth3, Dye::Paper, Dye::Cream, Dye::Cloth2};
        // The cloth hangs from the roll down to 52% of the height, so it covers a little less than
        // the upper half. The dye list needs one entry for each number from 333 to 338.
        const float bottom = low.y + kind.size.y * 0.52f;
        joiner.Rod(
            {middle.x, high.y - 0.03f, low.z}, {middle.x, high.y - 0.03f, high.z}, 0.028f, dyes[number - 333], 6);
        joiner.Sheet({high.x - 0.015f, bottom, low.z + 0.01f}, {high.x - 0.015f, high.y - 0.03f, low.z + 0.01f},
            {high.x - 0.015f, high.y - 0.03f, high.z - 0.01f}, {high.x - 0.015f, bottom, high.z - 0.01f},
            dyes[number - 333], 1.02f, true);
        return joiner.Board(
            {high.x - 0.022f, bottom - 0.03f, low.z + 0.01f}, {high.x - 0.006f, bottom, high.z - 0.01f}, Dye::White);
    }
    // A towel over a rail, with a stripe
    const Dye dye = number % 2 ? Dye::Towel : number == 384 ? Dye::Cloth3 : Dye::Linen;
    joiner.Cushion({low.x, low.y, low.z}, {high.x, high.y, high.z}, dye, 0.02f);
    // The stripe reaches 2 mm past the cloth, so the two faces do not lie in one plane and
    // flicker.
    joiner.Board({high.x - 0.01f, low.y + 0.10f, low.z + 0.01f}, {high.x + 0.002f, low.y + 0.14f, high.z - 0.01f},
        dye == Dye::Towel ? Dye::Linen : Dye::Towel, side::Right);
}

/// On hangers from a rod that runs along z.
void MakeClothes(const ModelKind &kind, Shape &shape) {
    Joiner joiner(shape.body);
    const Vec3 low = kind.low, high = kind.High();
    const int count = 4;
    for (int i = 0; i < count; ++i) {
        // The model's size.x is laid along z here, and the four pieces hang at 1/8, 3/8, 5/8 and
        // 7/8 of it. The remainder by 4 gives each of them another length: 0.66, 0.77, 0.88 and
        // 0.99 of the height, starting at a place that depends on the number.
        const float z = low.z + kind.size.x * (static_cast<float>(i) + 0.5f) / count,
                    length = kind.size.y * (0.66f + 0.11f * static_cast<float>((i + kind.number) % 4));
        const Dye dye = garments[(i * 3 + kind.number) % 8];
        const float bottom = high.y - length, shoulder = high.y - 0.14f;
        joiner.Board(
            {low.x + 0.05f, bottom, z - 0.025f}, {high.x - 0.05f, shoulder, z + 0.025f}, dye, side::All & ~side::Top);
        // Two sloping sheets replace the missing top of the board and meet in a narrow ridge below
        // the rod. Ridge and rod are both at x = 0, so the model's box has to lie around the
        // origin in x.
        joiner.Sheet({high.x - 0.05f, shoulder, z - 0.025f}, {0, high.y - 0.05f, z - 0.01f},
            {0, high.y - 0.05f, z + 0.01f}, {high.x - 0.05f, shoulder, z + 0.025f}, dye, 1, true);
        joiner.Sheet({low.x + 0.05f, shoulder, z - 0.025f}, {0, high.y - 0.05f, z - 0.01f},
            {0, high.y - 0.05f, z + 0.01f}, {low.x + 0.05f, shoulder, z + 0.025f}, dye, 0.95f, true);
    }
    joiner.Rod({0, high.y, low.z}, {0, high.y, high.z}, 0.012f, Dye::Steel, 4);
}

void MakeBook(const ModelKind &kind, Shape &shape) {
    Joiner joiner(shape.body);
    const Vec3 low = kind.low, high = kind.High();
    constexpr Dye covers[]{Dye::Book1, Dye::Book2, Dye::Book3, Dye::Book4, Dye::Book5, Dye::Book6};
    const int number = kind.number;
    if (number == 401) { // magazine
        // The top is left open because the picture lies there at the same height.
        joiner.Board(low, high, Dye::Paper, side::All & ~side::Bottom & ~side::Top);
        return joiner.Picture({low.x, high.y, high.z}, {high.x, high.y, high.z}, {high.x, high.y, low.z},
            {low.x, high.y, low.z}, MagazinePicture);
    }
    // The cover is drawn only at the spine and the two ends. Paper fills the rest: the upper edges
    // lie 4 mm below the cover's rim, and the sheet at low x has its corners ordered to look to
    // -x.
    const auto book = [&](float z0, float z1, float height, Dye dye) { // spine to +x
        joiner.Board({low.x, low.y, z0}, {high.x, low.y + height, z1}, dye,
            side::All & ~side::Bottom & ~side::Left & ~side::Top);
        joiner.Sheet({low.x, low.y + height - 0.004f, z0}, {low.x, low.y + height - 0.004f, z1},
            {high.x, low.y + height - 0.004f, z1}, {high.x, low.y + height - 0.004f, z0}, Dye::Paper, 0.93f);
        joiner.Sheet({low.x, low.y, z1}, {low.x, low.y + height, z1}, {low.x, low.y + height, z0}, {low.x, low.y, z0},
            Dye::Paper, 0.85f);
    };
    // Numbers below 233 are single books. Stepping by 5 in a list of 6 gives neighbouring numbers
    // different covers.
    if (number < 233) return book(low.z, high.z, kind.size.y, covers[(number * 5) % 6]);
    Random dice(static_cast<std::uint64_t>(number));
    constexpr int Row = 5; // side by side, none as tall as its neighbour
    for (int i = 0; i < Row; ++i) {
        const float z = low.z + kind.size.x * static_cast<float>(i) / Row;
        // Both steps, 1 and 5, share no factor with 6, so the five books of a row have five
        // different covers. Number 234 gives the indices 0, 5, 4, 3, 2, and an odd number counts
        // upwards instead.
        book(z, z + kind.size.x / Row - 0.001f, kind.size.y * dice.Real(0.78f, 1),
            covers[(number + i * (number % 2 ? 1 : 5)) % 6]);
    }
}

/// Leaves grow from the middle in rings, each ring higher and narrower.
void MakePlant(const ModelKind &kind, Shape &shape) {
    Joiner joiner(shape.body);
    // Numbers below 293 must not come here: a negative style would lead to an index outside the
    // list of greens.
    const int style = kind.number == 397 ? 7 : kind.number - 293;
    // All leaves and flowers draw from this one sequence, so a draw added or removed changes
    // everything that comes after it.
    Random dice(static_cast<std::uint64_t>(kind.number));
    const float height = kind.size.y, spread = kind.size.x / 2, base = kind.low.y;
    // A leaf runs from the stem at height root to a tip at distance out and height rise. Its width
    // is turned by the same angle, so the blade lies across its own direction.
    const auto leaf = [&](float turn, float root, float out, float rise, float wide, Dye dye) {
        const Quat way = FromAngles(0, turn, 0);
        joiner.Blade({0, base + root, 0}, way * Vec3(0, 0, out) + Vec3(0, base + rise, 0), way * Vec3(wide, 0, 0), dye,
            dice.Real(0.9f, 1.08f));
    };
    constexpr Dye greens[]{Dye::Leaf, Dye::LeafDark, Dye::LeafPale};
    const int rings = style == 7 ? 5 : 3, perRing = style == 1 || style == 5 ? 5 : 6;
    for (int ring = 0; ring < rings; ++ring)
        for (int i = 0; i < perRing; ++i) {
            // With six leaves the step is 60 degrees; odd rings are turned by half a step, 30
            // degrees, to fill the gaps of the ring below, and chance moves each leaf by up to 9
            // degrees.
            const float turn =
                360.0f * (static_cast<float>(i) + 0.5f * static_cast<float>(ring % 2) + dice.Real(-0.15f, 0.15f)) /
                static_cast<float>(perRing);
            // Runs up to 1 at the last ring: 1/3, 2/3, 1 for three rings. In the usual plant
            // below, that takes the reach from about 0.89 to 0.48 of the spread and the tips from
            // 0.49 to 0.97 of the height, before chance shortens them.
            const float level = static_cast<float>(ring + 1) / static_cast<float>(rings);
            const Dye dye = greens[static_cast<std::size_t>((style + ring) % 3)];
            switch (style) {
            case 1: // upright swords
                leaf(turn, 0, spread * 0.35f * (1.3f - level), height * (0.55f + 0.45f * level) * dice.Real(0.85f, 1),
                    0.035f, dye);
                break;
            case 2: // hanging
                // The lowest ring ends at 0.03 of the height, under its root at 0.1, so these
                // leaves droop.
                leaf(turn, height * 0.1f, spread * dice.Real(0.7f, 1), height * (0.45f * level - 0.12f), 0.07f, dye);
                break;
            case 7: // a small tree
                leaf(turn, height * (0.35f + 0.12f * static_cast<float>(ring)), spread * (1.15f - 0.5f * level),
                    height * (0.48f + 0.52f * level), 0.10f, dye);
                break;
            default:
                leaf(turn, height * 0.05f, spread * (1.1f - 0.62f * level) * dice.Real(0.85f, 1),
                    height * (0.25f + 0.72f * level) * dice.Real(0.88f, 1), style == 4 ? 0.045f : 0.085f, dye);
            }
        }
    if (style == 7) joiner.Rod({0, base, 0}, {0, base + height * 0.8f, 0}, 0.025f, Dye::Brown, 5);
    if (style == 3 || style == 6)
        for (int flower = 0; flower < 5; ++flower) {
            const Vec3 at = FromAngles(0, 72.0f * static_cast<float>(flower), 0) * Vec3(0, 0, spread * 0.5f) +
                            Vec3(0, base + height * dice.Real(0.75f, 1), 0);
            joiner.Ball(at, {0.045f, 0.035f, 0.045f}, Dye::Bloom, 3, 6);
        }
}

}

void MakeSoftThings(const ModelKind &kind, Shape &shape) {
    switch (kind.recipe) {
    case Recipe::Curtain:
        return MakeCurtain(kind, shape);
    case Recipe::Cloth:
        return MakeCloth(kind, shape);
    case Recipe::Clothes:
        return MakeClothes(kind, shape);
    case Recipe::Book:
        return MakeBook(kind, shape);
    // Any recipe other than the four above ends up as a plant, so a new soft recipe needs a case
    // of its own.
    default:
        return MakePlant(kind, shape);
    }
}

}
