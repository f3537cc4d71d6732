/*
 * Builds the shapes of small household objects, from pans, vases and toys to clocks and framed
 * pictures. MakeSmallThings is the one way in: it picks a maker by recipe, and the maker then
 * picks the object by its model number. Each maker wraps a Joiner around a mesh and adds boards,
 * rods, balls and turned profiles to it, so nothing is kept between calls. Pieces go into
 * shape.body, except for the picture that swings aside, which becomes an entry in shape.parts.
 * Glass, solids and lamps of the shape are left untouched, even for the candle.
 */
#include "content/houses/recipes.h"

#include <cmath>

namespace content::houses {

namespace {

using Profile = std::vector<Vec2>;

// Makes round things from profiles scaled to the model: r is half its width and h its height, so
// most measures are shares of these and follow the size in the table. Every case leaves with a
// return, and a number without a case of its own becomes a plant pot.
void MakeTurned(const ModelKind &kind, Shape &shape) {
    Joiner joiner(shape.body);
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f, foot{middle.x, low.y, middle.z};
    const float r = kind.size.x / 2, h = kind.size.y;
    const int number = kind.number;
    // A profile is a list of points, each a distance from the upright axis and a height above the
    // foot. It runs from the bottom up the outside; where it then turns inwards and down, it forms
    // the inner wall of an open vessel. A last point at distance 0 closes the surface.
    const auto turn = [&](const Profile &profile, Dye dye, int sides = 8, float shade = 1) {
        joiner.Turned(foot, profile, sides, dye, shade);
    };
    // The first three numbers are shares of r at the bottom, at half height and at the rim. The
    // wall turns over the rim and goes down inside to 0.9 h, which is as deep as one can look in.
    const auto pot = [&](float foot_, float belly, float rim, Dye dye, int sides = 9) { // with its earth
        turn({{r * foot_, 0}, {r * belly, h * 0.5f}, {r * rim, h}, {r * rim * 0.86f, h}, {r * rim * 0.84f, h * 0.9f}},
            dye, sides);
        // The earth lies where the inner wall ends. Its edge is at 0.86 of the rim against 0.84
        // for the wall there, so it reaches into the pot and leaves no gap.
        joiner.Turned(foot + Vec3(0, h * 0.9f, 0), {{r * rim * 0.86f, 0}, {0, 0.004f}}, sides, Dye::Earth);
    };
    switch (number) {
    case 171: { // pan with its handle to -x
        // The pan has fixed measures and is set against the front: its rim of 0.145 ends 0.005
        // short of high.x. Only the handle takes up the rest of the depth, so a deeper model gets
        // a longer handle, not a larger pan.
        const Vec3 at{high.x - 0.15f, low.y, middle.z};
        joiner.Turned(
            at, {{0.10f, 0}, {0.145f, 0.05f}, {0.13f, 0.05f}, {0.09f, 0.012f}, {0, 0.012f}}, 10, Dye::DarkMetal);
        // The handle ends 0.14 from the pan's middle, just inside the rim of 0.145, so that the
        // two meet.
        return joiner.Board(
            {low.x, low.y + 0.035f, middle.z - 0.013f}, {at.x - 0.14f, low.y + 0.05f, middle.z + 0.013f}, Dye::Black);
    }
    case 172:
    case 174:
    case 180:
        // Side and lid are one profile: the step at 0.74 h is the edge of the lid, and the last
        // points form its knob.
        turn({{r * 0.85f, 0}, {r * 0.9f, h * 0.72f}, {r * 0.94f, h * 0.74f}, {r * 0.5f, h * 0.86f}, {0.02f, h * 0.88f},
                 {0.025f, h}, {0, h}},
            number == 172   ? Dye::Steel
            : number == 174 ? Dye::Red
                            : Dye::PotDark,
            10);
        // One handle on each side along z, which is the model's width. They are centred on 0.9 r,
        // so they sit half in the wall and half outside it.
        for (const float side : {-1.0f, 1.0f})
            joiner.Board({middle.x - 0.03f, low.y + h * 0.52f, middle.z + side * r * 0.9f - 0.015f},
                {middle.x + 0.03f, low.y + h * 0.6f, middle.z + side * r * 0.9f + 0.015f}, Dye::Black);
        return;
    case 173:
    case 186:
        // The profile draws in to a thin stem of 0.12 r and widens again above it.
        return turn({{r * 0.8f, 0}, {r * 0.15f, 0.01f}, {r * 0.12f, h * 0.45f}, {r * 0.9f, h * 0.62f}, {r * 0.75f, h}},
            number == 173 ? Dye::Paper : Dye::Wine, 7);
    case 175:
    case 187:
    case 188:
    case 189:
        // A straight body up to 0.58 h, then a shoulder and a neck closed at the top; the four
        // models differ only in colour.
        return turn({{r, 0}, {r, h * 0.58f}, {r * 0.36f, h * 0.76f}, {r * 0.34f, h}, {0, h}},
            number == 175   ? Dye::LeafDark
            : number == 187 ? Dye::Wine
            : number == 188 ? Dye::Orange
                            : Dye::Blue,
            7);
    case 179:
        turn({{r, 0}, {r * 0.95f, h * 0.4f}, {r * 0.55f, h * 0.72f}, {0.015f, h * 0.76f}, {0.015f, h * 0.82f},
                 {0, h * 0.82f}},
            Dye::Steel, 9);
        joiner.Leaning({middle.x + r * 0.95f, low.y + h * 0.55f, middle.z}, {0.09f, 0.025f, 0.03f},
            FromAngles(0, 0, 35), Dye::Steel);
        return joiner.Board({middle.x - 0.07f, low.y + h * 0.9f, middle.z - 0.01f},
            {middle.x + 0.07f, low.y + h, middle.z + 0.01f}, Dye::Black);
    case 184:
        turn({{r * 0.94f, 0}, {r * 0.94f, h * 0.78f}}, Dye::Pot, 9);
        // The lid's heights count from its own foot at 0.78 h, so its top at 0.22 h brings the
        // whole to exactly h. Its radius r overhangs the body's 0.94 r.
        return joiner.Turned(foot + Vec3(0, h * 0.78f, 0),
            {{r, 0}, {r, h * 0.14f}, {r * 0.2f, h * 0.16f}, {r * 0.2f, h * 0.22f}, {0, h * 0.22f}}, 9, Dye::WoodLight);
    case 271:
    case 495:
        // The upper end is a ring that stops at 0.35 r, leaving a hole in the middle. For 271 a
        // rod runs through it and stands out 0.03 above the top.
        turn({{r, 0}, {r, h}, {r * 0.35f, h}}, Dye::Paper, 9);
        if (number == 271) joiner.Rod(foot, foot + Vec3(0, h + 0.03f, 0), 0.012f, Dye::Wood, 4);
        return;
    case 280:
        return turn({{r * 0.8f, 0}, {r, h * 0.3f}, {r * 0.7f, h * 0.68f}, {r * 0.4f, h * 0.7f}, {r * 0.4f, h}, {0, h}},
            Dye::Pink, 7);
    case 281:
        return turn({{r, 0}, {r, h * 0.62f}, {r * 0.45f, h * 0.66f}, {r * 0.45f, h}, {0, h}}, Dye::Pot, 7);
    case 300:
        turn({{r, 0}, {r, h * 0.85f}, {0, h * 0.85f}}, Dye::Linen, 7);
        // The flame starts on the wax at 0.85 h and ends at 1.1 h, so it rises above the model's
        // box. It is only a coloured blade; no lamp is added.
        return joiner.Blade(foot + Vec3(0, h * 0.85f, 0), foot + Vec3(0, h * 1.1f, 0), {0.01f, 0, 0}, Dye::Glow);
    case 302:
        turn({{r * 0.85f, 0}, {r, h * 0.7f}}, Dye::Towel, 8);
        return joiner.Leaning(
            foot + Vec3(0.01f, h * 0.8f, 0), {0.012f, h * 0.9f, 0.012f}, FromAngles(0, 0, 10), Dye::Blue);
    case 303:
        // After the flared lip the profile turns back down to 0.3 r at 0.8 h, inside the neck of
        // 0.35 r, so the mouth looks open.
        return turn({{r * 0.5f, 0}, {r, h * 0.38f}, {r * 0.35f, h * 0.78f}, {r * 0.55f, h}, {r * 0.3f, h * 0.8f}},
            Dye::PotDark, 10);
    case 332:
        // Body and lid share the height: 0.88 h and 0.12 h.
        turn({{r * 0.82f, 0}, {r * 0.98f, h * 0.88f}}, Dye::WoodLight, 10, 0.92f);
        return joiner.Turned(foot + Vec3(0, h * 0.88f, 0),
            {{r, 0}, {r, h * 0.07f}, {r * 0.2f, h * 0.12f}, {0, h * 0.12f}}, 10, Dye::Linen);
    case 390:
        return turn({{r * 0.8f, 0}, {r, h}, {r * 0.9f, h}, {r * 0.7f, 0.02f}}, Dye::Paper, 7);
    case 391:
        // The surface at 0.85 h closes the cup below its rim, so no inside has to be made beneath
        // it.
        turn({{r * 0.9f, 0}, {r, h}, {r * 0.85f, h}, {r * 0.8f, h * 0.85f}, {0, h * 0.85f}}, Dye::Towel, 8);
        return joiner.Board({middle.x - r - 0.02f, low.y + h * 0.3f, middle.z - 0.007f},
            {middle.x - r + 0.01f, low.y + h * 0.75f, middle.z + 0.007f}, Dye::Towel);
    case 392: {
        turn({{r * 0.4f, 0}, {r * 0.45f, 0.01f}, {r, h * 0.7f}, {r * 0.9f, h * 0.7f}, {r * 0.5f, h * 0.3f},
                 {0, h * 0.3f}},
            Dye::WoodLight, 10);
        constexpr Dye fruit[]{Dye::Red, Dye::Orange, Dye::Yellow, Dye::Green, Dye::Red};
        // Five fruits, 72 degrees apart, fill the circle of 360. Their distance of 0.07 from the
        // middle and their size are fixed and don't grow with the bowl; only their height does.
        for (int i = 0; i < 5; ++i)
            joiner.Ball(foot + FromAngles(0, 72.0f * static_cast<float>(i), 0) * Vec3(0.07f, h * 0.68f, 0),
                {0.042f, 0.042f, 0.042f}, fruit[i], 4, 6);
        return;
    }
    case 393:
    case 394:
        return turn({{r * 0.5f, 0}, {r, h}, {r * 0.66f, h * 0.35f}, {0, h * 0.35f}}, Dye::Porcelain, 12);
    case 404:
        return turn(
            {{r * 0.78f, 0}, {r, h}, {r * 0.94f, h}, {r * 0.76f, h * 0.15f}, {0, h * 0.15f}}, Dye::Steel, 10, 0.9f);
    case 487:
        // A box for plants. Its sides stop 0.05 below the top and the rim reaches down 0.07, so
        // they overlap by 0.02. Both leave out their upper face, because otherwise the earth, 0.02
        // below the edge, would be hidden.
        joiner.Board(low, {high.x, high.y - 0.05f, high.z}, Dye::PotDark, side::All & ~side::Bottom & ~side::Top);
        joiner.Board({low.x - 0.01f, high.y - 0.07f, low.z - 0.01f}, {high.x + 0.01f, high.y, high.z + 0.01f},
            Dye::PotDark, side::All & ~side::Top);
        return joiner.Sheet({low.x, high.y - 0.02f, low.z}, {low.x, high.y - 0.02f, high.z},
            {high.x, high.y - 0.02f, high.z}, {high.x, high.y - 0.02f, low.z}, Dye::Earth);
    case 489:
        return pot(0.45f, 0.95f, 1, Dye::Pot);
    case 490:
        return pot(0.7f, 0.85f, 1, Dye::White);
    case 491:
        return pot(0.8f, 1.0f, 0.85f, Dye::PotDark);
    case 492:
        return pot(0.66f, 0.84f, 1, Dye::Pot, 8);
    default:
        // Also serves every number that has no case above.
        return pot(0.6f, 1.0f, 0.8f, Dye::Cloth4);
    }
}

// Makes things that are mostly boxes, with their working side towards +x. Many details have fixed
// measures counted from an edge or from the middle, so a change of size in the table moves them
// apart rather than enlarging them.
void MakeDevice(const ModelKind &kind, Shape &shape) {
    Joiner joiner(shape.body);
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    const int number = kind.number;
    switch (number) {
    case 176:
    case 177:
        // Handle above and blade below, meeting at half height. The blade is thinner than the
        // handle but 0.004 wider towards -z.
        joiner.Board({middle.x - 0.008f, middle.y, middle.z - 0.014f}, {middle.x + 0.008f, high.y, middle.z + 0.014f},
            Dye::Black);
        return joiner.Board({middle.x - 0.002f, low.y, middle.z - 0.018f},
            {middle.x + 0.002f, middle.y, middle.z + 0.014f}, Dye::Steel);
    case 206: // loudspeaker
        joiner.Board(low, high, Dye::WoodDark, side::All & ~side::Bottom);
        // The large cone is placed from the bottom and the small one from the top. Their centres
        // are the height less 0.20 apart and their radii add up to 0.10, so they would overlap in
        // a box lower than 0.30.
        for (const auto &[y, r] : {std::pair(low.y + 0.12f, 0.065f), std::pair(high.y - 0.08f, 0.035f)}) {
            joiner.Rod({high.x, y, middle.z}, {high.x + 0.006f, y, middle.z}, r, Dye::Black, 9);
            // The inner disc stands out 0.010 against 0.006 for the outer one; at the same depth
            // it would not show clearly in front of it.
            joiner.Rod({high.x, y, middle.z}, {high.x + 0.010f, y, middle.z}, r * 0.5f, Dye::Grey, 7);
        }
        return;
    case 283:
        joiner.Board(low, {high.x, high.y - 0.008f, high.z}, Dye::Black, side::All & ~side::Bottom);
        return joiner.Picture({high.x, high.y - 0.007f, high.z}, {low.x, high.y, high.z}, {low.x, high.y, low.z},
            {high.x, high.y - 0.007f, low.z}, KeysPicture);
    case 284:
        return joiner.Cushion(low, high, Dye::Black, 0.016f);
    case 288:
        joiner.Board(low, high, Dye::Cloth3, side::All & ~side::Bottom);
        // The screen lies 0.002 in front of the case and needs only its front face. The margin of
        // 0.014 leaves a frame in the colour of the case.
        return joiner.Board({high.x, low.y + 0.014f, low.z + 0.014f},
            {high.x + 0.002f, high.y - 0.014f, high.z - 0.014f}, Dye::Black, side::Right);
    case 328:
        // The roller reaches down to 0.085 below the top, while the handle ends at 0.06 below it,
        // so the handle is sunk into the roller.
        joiner.Rod({middle.x, high.y - 0.05f, low.z}, {middle.x, high.y - 0.05f, high.z}, 0.035f, Dye::Pink, 7);
        return joiner.Board({middle.x - 0.014f, low.y, middle.z - 0.02f},
            {middle.x + 0.014f, high.y - 0.06f, middle.z + 0.02f}, Dye::Black);
    case 483:
    case 484:
        joiner.Turned({middle.x, low.y, middle.z}, {{0.09f, 0}, {0.09f, 0.02f}, {0.015f, 0.04f}, {0.015f, 0.14f}}, 8,
            number == 483 ? Dye::WoodDark : Dye::Brass);
        // The middle lies 0.14 below the top with a radius of 0.135, so the sphere keeps 0.005
        // inside the box.
        joiner.Ball({middle.x, high.y - 0.14f, middle.z}, {0.135f, 0.135f, 0.135f}, Dye::Blue, 6, 10);
        // The land is a second ball inside the sea, shifted so that it breaks through on one side
        // only. Along x it reaches 0.012 + 0.131 = 0.143 at the front, beyond the sea's 0.135, but
        // only 0.119 at the back.
        return joiner.Ball(
            {middle.x + 0.012f, high.y - 0.12f, middle.z + 0.01f}, {0.131f, 0.10f, 0.131f}, Dye::Green, 5, 8);
    case 486:
        for (const float z : {low.z + 0.05f, high.z - 0.06f}) {
            joiner.Cushion({low.x, low.y, z - 0.045f}, {high.x, low.y + 0.025f, z + 0.045f}, Dye::Cloth3, 0.012f);
            // The upper covers the front half only. It starts 0.005 below the top of the sole and
            // is 0.002 wider on each side, which hides the seam.
            joiner.Cushion({middle.x, low.y + 0.02f, z - 0.047f}, {high.x, high.y, z + 0.047f}, Dye::Cloth3, 0.025f);
        }
        return;
    case 494: // mantel clock
        joiner.Board(low, {high.x, high.y - 0.06f, high.z}, Dye::WoodDark, side::All & ~side::Bottom);
        joiner.Board({low.x, high.y - 0.06f, low.z - 0.02f}, {high.x + 0.02f, high.y, high.z + 0.02f}, Dye::WoodDark);
        joiner.Rod({high.x, middle.y, middle.z}, {high.x + 0.012f, middle.y, middle.z}, 0.16f, Dye::Brass, 14);
        // Each layer of the clock stands out further than the one below: brass 0.012, face 0.016,
        // hands 0.020. The face is 0.02 smaller in radius, so a brass ring remains around it.
        joiner.Rod({high.x, middle.y, middle.z}, {high.x + 0.016f, middle.y, middle.z}, 0.14f, Dye::Paper, 14);
        joiner.Board({high.x + 0.016f, middle.y, middle.z - 0.006f},
            {high.x + 0.020f, middle.y + 0.10f, middle.z + 0.006f}, Dye::Black);
        return joiner.Board({high.x + 0.016f, middle.y - 0.006f, middle.z},
            {high.x + 0.020f, middle.y + 0.006f, middle.z + 0.07f}, Dye::Black);
    default: // remote controls, headphones
        joiner.Board(low, high, Dye::Black, side::All & ~side::Bottom);
        joiner.Board({middle.x + 0.02f, high.y, middle.z - 0.01f},
            {middle.x + 0.05f, high.y + 0.003f, middle.z + 0.01f}, Dye::Red, side::Top);
    }
}

void MakeBox(const ModelKind &kind, Shape &shape) {
    Joiner joiner(shape.body);
    const Vec3 low = kind.low, high = kind.High();
    const int number = kind.number;
    constexpr Dye dyes[]{Dye::Cloth3, Dye::Paper, Dye::Cloth4, Dye::WoodLight, Dye::Grey, Dye::Cloth1};
    // These numbers index dyes directly, 304 giving the first and 309 the sixth and last; 307, for
    // example, takes WoodLight. Range and table must change together.
    if (number >= 304 && number <= 309) {
        joiner.Board(
            low, {high.x, high.y - 0.025f, high.z}, dyes[number - 304], side::All & ~side::Bottom & ~side::Top);
        // The lid begins 0.005 below the end of the sides and is 0.004 wider all round, so no slit
        // shows. Its shade of 1.06 sets it off from the box of the same colour.
        return joiner.Board({low.x - 0.004f, high.y - 0.03f, low.z - 0.004f},
            {high.x + 0.004f, high.y, high.z + 0.004f}, dyes[number - 304], side::All & ~side::Bottom, 1.06f);
    }
    if (number == 178) {
        joiner.Leaning(
            (low + high) * 0.5f - Vec3(0, 0.03f, 0), {0.12f, 0.19f, 0.09f}, FromAngles(0, 0, -14), Dye::Wood);
        // The knives lean by the same 14 degrees as their block and alternate between two rows by
        // knife % 2. Their z counts from the model's own place, not from low, so the model has to
        // be centred there.
        for (int knife = 0; knife < 4; ++knife)
            joiner.Leaning({high.x - 0.055f + 0.02f * static_cast<float>(knife % 2), high.y - 0.02f,
                               -0.03f + 0.022f * static_cast<float>(knife)},
                {0.02f, 0.09f, 0.014f}, FromAngles(0, 0, -14), Dye::Black);
        return;
    }
    if (number == 183) return joiner.Cushion(low, high, Dye::WoodLight, 0.07f);
    if (number == 389) {
        joiner.Board(low, {high.x, low.y + 0.008f, high.z}, Dye::Wood, side::All & ~side::Bottom);
        // The second upright starts its own thickness before high.z, so both stay within the
        // width.
        for (const float z : {low.z, high.z - 0.012f})
            joiner.Board({low.x, low.y, z}, {high.x, high.y, z + 0.012f}, Dye::Wood, side::All & ~side::Bottom);
        return;
    }
    // Bottles and brushes standing together
    const int count = number == 323 ? 3 : 4;
    // One colour for each bottle; count must not exceed these four.
    constexpr Dye bottles[]{Dye::Blue, Dye::White, Dye::Green, Dye::Orange};
    for (int i = 0; i < count; ++i) {
        // The width is cut into equal slots with a bottle in the middle of each. With a width of
        // 0.4 and four bottles, the slots are 0.1, the first centre is at low.z + 0.05 and the
        // radius is 0.042, leaving 0.016 between neighbours. Every second bottle is only 0.7 as
        // high.
        const float z = low.z + kind.size.x * (static_cast<float>(i) + 0.5f) / static_cast<float>(count),
                    height = kind.size.y * (i % 2 ? 0.7f : 1.0f), r = kind.size.x / static_cast<float>(count) * 0.42f;
        joiner.Turned({0, low.y, z},
            {{r, 0}, {r, height * 0.7f}, {r * 0.4f, height * 0.8f}, {r * 0.4f, height}, {0, height}}, 6, bottles[i]);
    }
}

/// Each toy and its second colour; about as large as a ball.
void MakeToy(const ModelKind &kind, Shape &shape) {
    // Only the number is read here. All toys have fixed measures around the model's own place, so
    // a different size or low in the table does not change their shape.
    Joiner joiner(shape.body);
    const int number = kind.number;
    if (number >= 263 && number <= 265) { // game controller
        joiner.Cushion({-0.04f, 0.008f, -0.075f}, {0.04f, 0.045f, 0.075f},
            number == 263   ? Dye::Black
            : number == 264 ? Dye::White
                            : Dye::Blue,
            0.02f);
        for (const float z : {-0.055f, 0.055f}) {
            joiner.Leaning(
                {0.03f, 0.018f, z}, {0.06f, 0.03f, 0.035f}, NoRotation, number == 264 ? Dye::White : Dye::Black);
            joiner.Turned({0, 0.045f, z * 0.7f}, {{0.012f, 0}, {0.012f, 0.01f}, {0, 0.01f}}, 6, Dye::Grey);
        }
        return;
    }
    if (number == 485) { // a small guitar on its stand
        // The centres are 0.14 apart and the radii add up to 0.185, so the two discs run into each
        // other and leave a waist between them.
        for (const auto &[y, radius] : {std::pair(-0.215f, 0.105f), std::pair(-0.075f, 0.08f)})
            joiner.Rod({-0.03f, y, 0}, {0.03f, y, 0}, radius, Dye::Orange, 14);
        joiner.Rod({0.03f, -0.12f, 0}, {0.032f, -0.12f, 0}, 0.033f, Dye::Black, 10);
        joiner.Board({0.03f, -0.25f, -0.035f}, {0.038f, -0.235f, 0.035f}, Dye::WoodDark);
        joiner.Board({0.01f, -0.09f, -0.014f}, {0.04f, 0.30f, 0.014f}, Dye::WoodDark);
        joiner.Board({0.005f, 0.30f, -0.024f}, {0.03f, 0.38f, 0.024f}, Dye::WoodDark);
        joiner.Board({-0.06f, -0.4f, -0.07f}, {0.06f, -0.385f, 0.07f}, Dye::Black);
        // The post of the stand ends at x = -0.03, exactly where the back of the body begins.
        return joiner.Board({-0.045f, -0.4f, -0.012f}, {-0.03f, -0.05f, 0.012f}, Dye::Black);
    }
    // From 237 on, two numbers in a row are the same toy in different colours. 242 gives 5 / 2 =
    // 2, the robot, with remainder 1 and so the second pair of colours.
    const int toy = (number - 237) / 2;
    const bool second = (number - 237) % 2;
    const Dye main = second ? Dye::Blue : Dye::Red, other = second ? Dye::Yellow : Dye::Blue, third = Dye::Yellow;
    // The ball has a radius of 0.12 around the model's place, so the ground lies that far below;
    // the other toys of this switch are built up from it.
    const float b = -0.12f; // the ground
    // Four wheels at x before and behind the middle. Their axles lie at b + r, so they touch the
    // ground whatever their radius.
    const auto wheels = [&](float x, float r) {
        for (const float at : {-x, x})
            for (const float z : {-0.06f, 0.05f})
                joiner.Rod({at, b + r, z}, {at, b + r, z + 0.015f}, r, Dye::Black, 7);
    };
    switch (toy) {
    case 0:
        joiner.Ball({0, 0, 0}, {0.12f, 0.12f, 0.12f}, main, 6, 10);
        // The stripe's radius is 0.0015 larger than the ball's; otherwise it would sink into it.
        return joiner.Turned({0, -0.02f, 0}, {{0.1215f, 0}, {0.1215f, 0.04f}}, 10, Dye::White);
    case 1:
        wheels(0.07f, 0.032f);
        joiner.Cushion({-0.12f, b + 0.03f, -0.055f}, {0.12f, b + 0.09f, 0.055f}, main, 0.02f);
        return joiner.Cushion({-0.06f, b + 0.08f, -0.05f}, {0.05f, b + 0.15f, 0.05f}, Dye::Paper, 0.02f);
    case 2: // robot
        joiner.Board({-0.035f, b + 0.07f, -0.05f}, {0.035f, b + 0.16f, 0.05f}, Dye::Steel);
        joiner.Board({-0.03f, b + 0.165f, -0.035f}, {0.03f, b + 0.225f, 0.035f}, main);
        for (const float z : {-0.03f, 0.03f}) {
            joiner.Board({-0.025f, b, z - 0.016f}, {0.03f, b + 0.07f, z + 0.016f}, other);
            // The eyes are set on the front of the head at x = 0.03, half sunk in. They use half
            // the spacing of the legs, 0.015 to each side.
            joiner.Ball({0.03f, b + 0.2f, z * 0.5f}, {0.008f, 0.008f, 0.008f}, Dye::Glow, 3, 5);
        }
        for (const float z : {-0.066f, 0.066f})
            joiner.Board({-0.014f, b + 0.07f, z - 0.012f}, {0.014f, b + 0.155f, z + 0.012f}, Dye::Grey);
        return;
    case 3: { // bear
        const Dye fur = second ? Dye::Cream : Dye::Brown;
        // The height of the centre equals the upright radius, so the bear sits on the ground; the
        // same holds for its feet below.
        joiner.Ball({0, b + 0.075f, 0}, {0.06f, 0.075f, 0.065f}, fur, 5, 7);
        joiner.Ball({0.01f, b + 0.18f, 0}, {0.05f, 0.05f, 0.055f}, fur, 5, 7);
        joiner.Ball({0.055f, b + 0.17f, 0}, {0.02f, 0.018f, 0.022f}, Dye::Cream, 3, 5);
        for (const float z : {-0.045f, 0.045f}) {
            joiner.Ball({0, b + 0.225f, z}, {0.012f, 0.02f, 0.02f}, fur, 3, 5);
            joiner.Ball({0.06f, b + 0.025f, z}, {0.045f, 0.025f, 0.025f}, fur, 4, 5);
        }
        return;
    }
    case 4:
        // Blocks 0 to 2 lie in a row, 3 and 4 are stacked on the middle one. The heights 0.035,
        // 0.105 and 0.175 are half a block plus whole blocks of 0.07. Each is turned 17 degrees
        // further than the last, so the pile looks untidy.
        for (int block = 0; block < 5; ++block) {
            constexpr Dye dyes[]{Dye::Red, Dye::Blue, Dye::Yellow, Dye::Green, Dye::Orange};
            joiner.Leaning(
                {block < 3 ? 0.01f * static_cast<float>(block) : 0.0f,
                    b + (block < 3      ? 0.035f
                            : block < 4 ? 0.105f
                                        : 0.175f),
                    (block < 3 ? static_cast<float>(block - 1) : 0.2f * static_cast<float>(block - 3)) * 0.078f},
                {0.07f, 0.07f, 0.07f}, FromAngles(0, 17.0f * static_cast<float>(block), 0), dyes[block]);
        }
        return;
    case 5:
        joiner.Board({-0.07f, b, -0.09f}, {0.07f, b + 0.13f, 0.09f}, Dye::White, side::All & ~side::Bottom);
        // With four sides the turned roof becomes a pyramid.
        joiner.Turned({0, b + 0.13f, 0}, {{0.14f, 0}, {0, 0.10f}}, 4, main);
        return joiner.Board({0.07f, b, -0.02f}, {0.073f, b + 0.07f, 0.02f}, other, side::Right);
    case 6:
        wheels(0.07f, 0.03f);
        joiner.Board({-0.11f, b + 0.03f, -0.045f}, {0.11f, b + 0.06f, 0.045f}, Dye::Black);
        // The boiler's underside, at 0.10 - 0.042 = 0.058, dips just into the frame that ends at
        // 0.06. It stops at x = -0.02, where the cab begins.
        joiner.Rod({-0.02f, b + 0.10f, 0}, {0.11f, b + 0.10f, 0}, 0.042f, main, 8);
        joiner.Board({-0.11f, b + 0.06f, -0.045f}, {-0.02f, b + 0.17f, 0.045f}, other);
        return joiner.Turned({0.07f, b + 0.13f, 0}, {{0.014f, 0}, {0.022f, 0.05f}}, 6, third);
    case 7:
        joiner.Ball({-0.01f, b + 0.07f, 0}, {0.10f, 0.07f, 0.07f}, second ? Dye::Orange : Dye::Yellow, 5, 8);
        joiner.Ball({0.06f, b + 0.17f, 0}, {0.05f, 0.05f, 0.05f}, second ? Dye::Orange : Dye::Yellow, 5, 7);
        return joiner.Board({0.10f, b + 0.15f, -0.025f}, {0.14f, b + 0.165f, 0.025f}, Dye::Red);
    case 8:
        joiner.Turned({0, b, 0}, {{0.03f, 0.02f}, {0.05f, 0.08f}, {0.045f, 0.15f}, {0, 0.24f}}, 8, Dye::White);
        // The fins stand 120 degrees apart and run from the hull down to the ground. The hull
        // itself starts 0.02 above it, so the rocket rests on them.
        for (int fin = 0; fin < 3; ++fin)
            joiner.Blade(FromAngles(0, 120.0f * static_cast<float>(fin), 0) * Vec3(0, 0, 0.03f) + Vec3(0, b + 0.09f, 0),
                FromAngles(0, 120.0f * static_cast<float>(fin), 0) * Vec3(0, 0, 0.095f) + Vec3(0, b, 0), {0, 0.035f, 0},
                main);
        return joiner.Ball({0.044f, b + 0.13f, 0}, {0.01f, 0.018f, 0.018f}, other, 3, 6);
    default:
        joiner.Turned({0, b, 0}, {{0.09f, 0}, {0.09f, 0.13f}}, 10, main);
        // The rims are 0.006 wider than the drum, and their profiles run to the axis, so they also
        // close it above and below.
        for (const float y : {0.0f, 0.12f})
            joiner.Turned({0, b + y, 0}, {{0.096f, 0}, {0.096f, 0.015f}, {0, 0.015f}}, 10, Dye::Cream);
        for (const float z : {-0.03f, 0.03f})
            joiner.Rod({-0.08f, b + 0.145f, z}, {0.1f, b + 0.15f, z * 0.3f}, 0.007f, Dye::Wood, 4);
    }
}

/// Paintings, photographs, mirrors. The one before a safe turns aside.
void MakePicture(const ModelKind &kind, Shape &shape) {
    // Works from the back at low.x to the front at high.x: first the frame as a full board, then
    // the picture or mirror just before it.
    const int number = kind.number;
    const bool mirror = number == 106 || number == 481, photo = number >= 285 && number <= 287,
               standing = number == 291 || number == 292;
    const bool cover = number == 500;
    UsablePart part;
    // The joiner writes straight into the chosen mesh, so it has to be settled here, before the
    // first piece, whether this is a fixed body or a moving part.
    Joiner joiner(cover ? *part.mesh : shape.body);
    Vec3 low = kind.low, high = kind.High();
    if (cover) {
        // The hinge is the edge at low.z. The mesh must lie around its own place, so z is counted
        // from there: with z from -0.3 to 0.3, it becomes 0 to 0.6. high.z has to be shifted
        // before low.z is set to 0. Place and openPlace are equal, so opening only turns it, by
        // 110 degrees.
        part.place = part.openPlace = {0, 0, low.z};
        part.openTurn = {0, 110, 0};
        high.z -= low.z;
        low.z = 0;
        part.low = low;
        part.high = high;
    }
    // A photograph uses only the first 0.02 of its depth for the frame. This must come before
    // front is taken from high.x.
    if (photo) high.x = low.x + 0.02f;
    // The width of the visible frame; pictures wider than 0.9 get a broader one. At a width of 1.2
    // it is 0.07, which leaves 1.06 for the picture. It must stay below half of the width and of
    // the height, or the corners cross.
    const float rim = mirror ? 0.035f : photo ? 0.02f : kind.size.x > 0.9f ? 0.07f : 0.05f, front = high.x;
    constexpr Dye frames[]{Dye::WoodDark, Dye::White, Dye::Brass, Dye::Black, Dye::Wood};
    // Spreads the frames over the numbers: the remainder moves on by 2 each time, so five numbers
    // in a row get five different frames. 101 gives 707 % 5 = 2, brass.
    const Dye frame = mirror ? (number == 106 ? Dye::Steel : Dye::Wood) : frames[number * 7 % 5];
    // The back is left out, as it faces the wall.
    joiner.Board(low, high, frame, side::All & ~side::Left);
    // The corners go up the side at low.z, across and down the side at high.z. They lie 0.002
    // before the frame, because surfaces at the same depth would flicker.
    const Vec3 a{front + 0.002f, low.y + rim, low.z + rim}, b{front + 0.002f, high.y - rim, low.z + rim},
        c{front + 0.002f, high.y - rim, high.z - rim}, d{front + 0.002f, low.y + rim, high.z - rim};
    if (mirror) {
        joiner.Sheet(a, b, c, d, Dye::Silver, 1.0f);
        // Turns shares of the mirror's width and height into a point on it, 0.001 further out so
        // that the gleam lies over the silver.
        const auto at = [&](float across, float up) {
            return a + (d - a) * across + (b - a) * up + Vec3(0.001f, 0, 0);
        };
        joiner.Sheet(at(0.12f, 0), at(0.52f, 1), at(0.74f, 1), at(0.34f, 0), Dye::Paper, 1.0f); // a gleam
    } else {
        // The remainder keeps the painting within PaintingCount. Photographs have their own run,
        // which starts at PhotoPicture: 285 to 287 take offsets 1 to 3.
        joiner.Picture(
            a, b, c, d, photo ? PhotoPicture + number % 4 : (number * 5 + (standing ? 3 : 0)) % PaintingCount);
    }
    // The support stands behind low.x, outside the model's box, and leaves out the face that
    // touches the frame.
    if (photo)
        joiner.Board(
            {low.x - 0.04f, low.y, -0.015f}, {low.x, low.y + 0.12f, 0.015f}, Dye::Black, side::All & ~side::Right);
    if (cover) shape.parts.push_back(std::move(part));
}

}

// Every recipe not named here ends as a picture, so a new recipe sent this way needs its own case.
void MakeSmallThings(const ModelKind &kind, Shape &shape) {
    switch (kind.recipe) {
    case Recipe::Turned:
        return MakeTurned(kind, shape);
    case Recipe::Device:
        return MakeDevice(kind, shape);
    case Recipe::Box:
        return MakeBox(kind, shape);
    case Recipe::Toy:
        return MakeToy(kind, shape);
    default:
        return MakePicture(kind, shape);
    }
}

}
