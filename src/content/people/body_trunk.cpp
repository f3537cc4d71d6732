/*
 * Shapes the body from the hips to the neck and dresses it: seat or skirt, a closed top or an open
 * coat, neck and collar. Trunk first fills trunk with slices for this build, and Skirt, Coat and
 * Collar read them, so they work only after that. At interpolates between slices, and OnSurface
 * and RingAt turn them into points and rings. ClothOff, Slack and Tucked decide how far cloth
 * stands off, and OnTrunk ties points to bones, except for the skirt, which has its own rule.
 */
#include "content/people/dressmaker.h"

namespace content::tailor {

// Climbs from the hips and mixes in each next bone around the height of its joint. Shares of the
// thigh and the shoulder come on top, by height and by distance from the middle. On the middle
// line both are nothing, so no seam appears there although x = 0 counts as right.
Bones Dressmaker::OnTrunk(Vec3 p) const {
    Bones bones(bone::Hips);
    for (int next : {int(bone::Spine), int(bone::Chest), int(bone::UpperChest), int(bone::Neck), int(bone::Head)}) {
        const float reach = next == bone::Neck ? 0.03f : 0.055f;
        bones =
            Bones(bones, Bones(next), Across(p.y, measures.Joint(next).y + (next == bone::Neck ? 0 : 0.01f), reach));
    }
    const Side side = p.x < 0 ? Side::Left : Side::Right;
    const float out = std::abs(p.x), hip = measures.Joint(bone::LeftUpperLeg).y;
    // Begins 0.05 above the hip joint and is full 0.08 below it. out leaves the crotch to the
    // hips, and 0.8 leaves them at least a fifth elsewhere.
    const float leg = Smooth((hip + 0.05f - p.y) / 0.13f) * Smooth(out / 0.07f) * 0.8f;
    if (leg > 0) bones = Bones(bones, Bones(bones::UpperLeg(side)), leg);
    const Vec3 shoulder = measures.Joint(bones::UpperArm(side));
    // Grows outwards from 0.07 to the shoulder joint, which must lie further out than that, and
    // upwards from 0.12 to 0.02 below it.
    const float collar =
        Smooth((out - 0.07f) / (std::abs(shoulder.x) - 0.07f)) * Smooth((p.y - shoulder.y + 0.12f) / 0.1f);
    // At most 0.85 goes to the arm's side, and of that at most 0.45 to the upper arm itself, so a
    // raised arm lifts the cloth but leaves part of it with the chest.
    if (collar > 0)
        bones = Bones(bones,
            Bones(Bones(bones::Shoulder(side)), Bones(bones::UpperArm(side)), Smooth((out - 0.12f) / 0.08f) * 0.45f),
            collar * 0.85f);
    return bones;
}

// Each row holds height, half width, front, back and z. Both tables need 13 rows, rising in height
// and matching in place, because levels are picked by index elsewhere: 2 for the hips in Skirt, 8
// to 10 for the armholes.
std::vector<Level> Dressmaker::TrunkLevels() const {
    const float fat = std::max(0.0f, look.weight), slim = std::max(0.0f, -look.weight);
    std::vector<Level> levels;
    if (woman) {
        levels = {{0.845f, 0.05f, 0.045f, 0.055f, -0.005f}, {0.885f, 0.135f, 0.085f, 0.105f, -0.005f},
            {0.94f, 0.166f, 0.095f, 0.128f, -0.005f}, {1.0f, 0.163f, 0.092f, 0.115f, -0.005f},
            {1.07f, 0.138f, 0.086f, 0.085f, -0.005f}, {1.14f, 0.123f, 0.088f, 0.076f, -0.008f},
            {1.21f, 0.13f, 0.1f, 0.085f, -0.012f}, {1.28f, 0.144f, 0.138f, 0.096f, -0.016f},
            {1.335f, 0.15f, 0.135f, 0.102f, -0.018f}, {1.4f, 0.157f, 0.098f, 0.102f, -0.02f},
            {1.448f, 0.150f, 0.069f, 0.086f, -0.022f}, {1.482f, 0.106f, 0.054f, 0.069f, -0.024f},
            {1.518f, 0.055f, 0.047f, 0.055f, -0.024f}};
    } else {
        levels = {{0.845f, 0.05f, 0.05f, 0.055f, 0}, {0.885f, 0.13f, 0.088f, 0.1f, 0}, {0.94f, 0.158f, 0.1f, 0.12f, 0},
            {1.0f, 0.157f, 0.1f, 0.11f, -0.002f}, {1.07f, 0.15f, 0.1f, 0.092f, -0.004f},
            {1.14f, 0.15f, 0.102f, 0.088f, -0.008f}, {1.21f, 0.162f, 0.108f, 0.097f, -0.012f},
            {1.28f, 0.177f, 0.118f, 0.108f, -0.016f}, {1.335f, 0.186f, 0.122f, 0.116f, -0.018f},
            {1.4f, 0.19f, 0.106f, 0.116f, -0.02f}, {1.452f, 0.178f, 0.076f, 0.096f, -0.022f},
            {1.49f, 0.122f, 0.06f, 0.078f, -0.024f}, {1.524f, 0.066f, 0.054f, 0.064f, -0.025f}};
    }
    for (Level &level : levels) {
        // Weight gathers round a height of 1.1. At a weight of 1 the level at 1.07 has a belly of
        // 0.94, so its front is multiplied by 1 + 0.06 + 0.56 = 1.62, and a man's 0.1 becomes
        // 0.162.
        const float belly = std::exp(-std::pow((level.y - 1.1f) / 0.12f, 2.0f));
        const bool neck = level.y > 1.46f;
        level.half *= 1 + (neck ? 0.04f : 0.1f + 0.14f * belly) * fat - (neck ? 0 : 0.07f) * slim;
        level.front *= 1 + (neck ? 0.04f : 0.06f + 0.6f * belly) * fat - (neck ? 0 : 0.07f) * slim;
        level.back *= 1 + 0.08f * fat - 0.06f * slim;
        // This comes last, as belly and neck are judged by the heights of the table.
        level.y = measures.Height(level.y);
    }
    return levels;
}

// Below the first level or above the last the sizes of that end are returned, with y as asked.
// There must be at least two levels, and no two neighbours at the same height, or the division has
// nothing to divide by.
Level Dressmaker::At(const std::vector<Level> &levels, float y) const {
    std::size_t i = 1;
    while (i + 1 < levels.size() && levels[i].y < y)
        i++;
    const Level &a = levels[i - 1], &b = levels[i];
    const float t = Clamp01((y - a.y) / (b.y - a.y));
    auto mix = [t](float from, float to) { return from + (to - from) * t; };
    return {y, mix(a.half, b.half), mix(a.front, b.front), mix(a.back, b.back), mix(a.z, b.z)};
}

// 90 degrees is on the side of positive x. Front and back are half ellipses of different depth
// that meet where the cosine is 0, so the outline has no step.
Vec3 Dressmaker::OnSurface(const std::vector<Level> &levels, float y, float angle, float off) const {
    const Level level = At(levels, y);
    const float x = std::sin(angle * ToRadians), z = std::cos(angle * ToRadians);
    return {x * (level.half + off), y, level.z + z * ((z > 0 ? level.front : level.back) + off)};
}

// Same outline as OnSurface, with the back given as a share of the front: 0.116 / 0.122 = 0.95 for
// a man's bare level at 1.335 and a weight of 0.
Ring Dressmaker::RingAt(const Level &level, float off, Color color, bool coarse) const {
    const float front = level.front + off;
    return {
        {0, level.y, level.z}, {level.half + off, 0, 0}, {0, 0, front}, (level.back + off) / front, color, coarse, 0};
}

// Looseness goes before the kind of top and puts the cloth beyond the widest fixed distance,
// 0.018. Coat, collars, vest band and lettering are measured from here and move along with a
// change.
float Dressmaker::ClothOff() const {
    if (look.loose > 0) return 0.018f + look.loose;
    switch (look.top) {
    case Top::Waistcoat:
        return 0.016f;
    case Top::TShirt:
    case Top::Vest:
        return 0.004f;
    case Top::Hoodie:
        return 0.017f;
    case Top::Jacket:
        return 0.018f;
    case Top::Suit:
        return 0.014f;
    case Top::Pullover:
        return 0.01f;
    default:
        return 0.007f;
    }
}

// What a top hanging free needs in addition to stand 0.013 off the body at the hem, or 0.03 if
// long. A short T-shirt has 0.004, so it gets 0.009 at a height of 1.0 and below, fading to
// nothing at 1.07. Wider cloth gets nothing.
float Dressmaker::Slack(float y) const {
    if (Tucked()) return 0;
    return std::max(0.0f, (Long() ? 0.03f : 0.013f) - ClothOff()) *
           Clamp01((measures.Height(1.07f) - y) / (measures.Height(1.07f) - measures.Height(1.0f)));
}

// A skirt tucks in whatever is worn above it: its waist at 1.06 overlaps the hem, which Trunk then
// puts at 1.02.
bool Dressmaker::Tucked() const {
    return look.legs == Legs::Skirt || look.top == Top::Shirt || look.top == Top::Uniform || look.top == Top::Blouse;
}

namespace {

/// Sleeves begin between these levels of the trunk, a twelfth of its outline to both sides of the middle.
constexpr std::size_t ArmholeLow = 8, ArmholeHigh = 10;

}

// Works through the pieces Legs, Top and Neck. The rings of the top start inside the hem, turn
// round it and climb the levels, which gives the edge some thickness. Their order is also the
// order of the vertices, by which the armholes are found again.
void Dressmaker::Trunk() {
    trunk = TrunkLevels();
    const auto weigh = [this](Vec3 p) { return OnTrunk(p); };
    const bool bare = look.legs == Legs::Skirt;

    // Below the waist
    make.Start(Piece::Legs);
    std::vector<Ring> rings;
    if (near && !bare) {
        Seat();
    } else {
        for (int i = 0; i < 5; i++) // the waist well inside of what is worn above
            rings.push_back(RingAt(
                trunk[i], i < 4 ? 0.004f : -0.014f, look.legsColor * (i < 2 ? 0.85f : 1), i == 0 || i == 2 || i == 4));
        make.Tube(rings, TrunkSides(), weigh, true);
    }
    if (bare) Skirt();

    // Above it
    const float hem = measures.Height(Tucked() ? 1.02f : Long() ? 0.9f : 0.96f), off = ClothOff() + (near ? 0 : 0.012f);
    make.Start(Piece::Top);
    rings.clear();
    Level low = At(trunk, hem);
    low.half += Tucked() ? 0 : 0.006f;
    rings.push_back(RingAt(low, off - 0.012f, look.topColor * 0.6f, false)); // the inside of the hem
    rings.push_back(RingAt(low, off + Slack(hem), look.topColor * 0.93f));
    int armholeRing = 0;
    for (std::size_t i = 0; i < trunk.size(); i++) {
        if (trunk[i].y < hem + 0.02f) continue;
        // How many rings lie below depends on the hem, so it is noted here. With a hem at 0.96
        // there are two hem rings and levels 3 to 7, which gives 7; tucked in at 1.02 level 3
        // drops out and it is 6.
        if (i == ArmholeLow) armholeRing = static_cast<int>(rings.size());
        const bool top = trunk[i].y > measures.Height(1.47f);
        const bool plate =
            !near && look.armour != Armour::None && i >= 5 && i <= 9; // the far form wears it as a colour
        // Above 1.47 the cloth lies closer, at 0.6 of its distance. The band in Collar starts from
        // the same share, so the two have to change together.
        rings.push_back(RingAt(trunk[i], top ? off * 0.6f : off + Slack(trunk[i].y),
            plate ? look.armourColor : look.topColor, i == 5 || i == 8 || i == 10 || i + 1 == trunk.size()));
    }
    if (look.open) {
        Coat(hem, off + (near ? 0 : 0.014f)); // the few corners of the far form cut in
    } else {
        if (near) { // closed towards the neck
            Level throat = trunk.back();
            throat.half = throat.front = throat.back = woman ? 0.034f : 0.044f;
            throat.y -= 0.012f;
            rings.push_back(RingAt(throat, 0, look.topColor * 0.75f, false));
        }
        // Taken before the tube is made, this is the number of its first vertex; from there each
        // ring takes up as many numbers as there are sides.
        const int first = make.Count(), sides = TrunkSides();
        // ring is the upper one of the two that a quad joins. With twelve sides, 2 and 3 span 60
        // to 120 degrees and 8 and 9 the same stretch opposite.
        make.Tube(rings, sides, weigh, true, near, {}, [=, this](int ring, int side) {
            return near && ring > armholeRing && ring <= armholeRing + 2 && (side % 6 == 2 || side % 6 == 3);
        });
        // Column 0 is the front edge of either hole, side 2 on the right and side 10 on the left,
        // so the left one counts backwards.
        for (Side side : {Side::Left, Side::Right})
            Armhole(side, [=](int column, int row) {
                return first + (armholeRing + row) * sides + (side == Side::Right ? 2 + column : 10 - column);
            });
    }

    // Neck, down into the collar
    const Color skin = look.mask == Mask::Balaclava ? look.maskColor : look.skin * 0.94f;
    make.Start(Piece::Neck);
    rings.clear();
    const float thick = (woman ? 0.046f : 0.058f) * (1 + 0.12f * look.weight);
    for (auto [y, z, width] : {std::tuple(1.45f, -0.03f, 1.25f), std::tuple(1.51f, -0.022f, 1.02f),
             std::tuple(1.57f, -0.012f, 0.96f), std::tuple(1.64f, -0.006f, 0.98f)}) {
        rings.push_back({{0, measures.Height(y), z}, {thick * width, 0, 0}, {0, 0, thick * width}, 1.08f, skin,
            y < 1.5f || y > 1.6f, 0});
    }
    make.Tube(rings, near ? 10 : 5, weigh, near, near);
    if (near) Collar();
}

/// Open in front over what is worn below, with edges that turn inwards.
void Dressmaker::Coat(float hem, float off) {
    const bool waistcoat = look.top == Top::Waistcoat;
    // The edges are half the gap in front, in degrees: a waistcoat widens from 5 at the hem to 30
    // at the top, other coats from 17 to 26.
    const float top = measures.Height(1.505f), edgeLow = waistcoat ? 5 : 17, edgeHigh = waistcoat ? 30 : 26;
    // Corners above those of what is worn below, or it would come through
    const int across = TrunkSides();
    std::vector<std::pair<float, bool>> rows = {{hem, true}, {hem, false}}; // height, whether it turns inwards
    for (const Level &level : trunk)
        if (level.y > hem + 0.02f && level.y < top - 0.008f) rows.emplace_back(level.y, false);
    rows.insert(rows.end(), {{top, false}, {top, true}});
    make.NewGroup();
    std::vector<int> before, now;
    std::array<std::vector<int>, 3> shoulders; // the rows round the armholes
    for (const auto &[y, turned] : rows) {
        now.clear();
        const float edge = LerpUnclamped(edgeLow, edgeHigh, (y - hem) / (top - hem));
        // One column more at each end: -1 and across + 1 are clamped to the same angle as their
        // neighbours but lie on the body, which turns the front edges inwards. Entry k of now is
        // therefore column k - 1.
        for (int i = -1; i <= across + 1; i++) {
            const bool inside = turned || i < 0 || i > across;
            const float angle = Clamp(360.0f * i / across, edge, 360 - edge);
            const float flare = 0.01f * Clamp01((measures.Height(1.05f) - y) / 0.12f);
            const Vec3 p = OnSurface(trunk, y, angle, inside ? 0 : off + Slack(y) + flare);
            now.push_back(make.Vertex(p, OnTrunk(p), look.topColor * (inside ? 0.7f : 1)));
        }
        // Comparing exactly works because the rows took their heights from trunk unchanged. A
        // height that is not one of levels 8 to 10 ends the search at 3, which means no armhole
        // row.
        const auto row = std::find_if(trunk.begin() + ArmholeLow, trunk.begin() + ArmholeHigh + 1,
                             [y = y](const Level &level) { return level.y == y; }) -
                         trunk.begin() - ArmholeLow;
        if (row < 3) shoulders[row] = now;
        // With twelve columns entry 3 is at 60 degrees, so quads 3 and 4 span 60 to 120, and 9 and
        // 10 span 240 to 300, just as in the closed top.
        const auto open = [&](int i) {
            return near && (row == 1 || row == 2) && (i == 3 || i == 4 || i == 9 || i == 10);
        };
        for (std::size_t i = 0; i + 1 < now.size() && !before.empty(); i++)
            if (!open(static_cast<int>(i))) make.Quad(before[i], before[i + 1], now[i + 1], now[i]);
        std::swap(before, now);
    }
    if (!near) return;
    for (Side side : {Side::Left, Side::Right})
        Armhole(side, [&](int column, int row) {
            return shoulders[row][side == Side::Right ? 3 + column : across - 1 - column];
        });
}

// Lists the rim from the middle of the front edge up, over the top and down behind; vertex turns
// column and row into a vertex number. Mirroring would make the left rim run the other way round,
// so it is reversed behind its first corner, and both still begin in front.
void Dressmaker::Armhole(Side side, const std::function<int(int column, int row)> &vertex) {
    std::vector<int> &hole = armholes[side == Side::Right];
    hole = {
        vertex(0, 1), vertex(0, 2), vertex(1, 2), vertex(2, 2), vertex(2, 1), vertex(2, 0), vertex(1, 0), vertex(0, 0)};
    if (side == Side::Left) std::reverse(hole.begin() + 1, hole.end());
}

// Makes one of three forms: a folded collar for shirt, uniform and blouse, a standing one for
// suit, jacket and hoodie, and a low band for the rest. An open top gets none.
void Dressmaker::Collar() {
    const bool high =
        look.top == Top::Shirt || look.top == Top::Uniform || look.top == Top::Suit || look.top == Top::Blouse;
    if (look.open) return;
    const Color color = look.top == Top::Suit ? look.underColor : look.topColor * 0.88f;
    const float thick =
        (woman ? 0.054f : 0.066f) * (1 + 0.1f * look.weight) * (look.top == Top::Hoodie ? 1.35f : 1.04f);
    const float top = look.top == Top::Hoodie ? 1.52f : 1.532f;
    make.Start(Piece::Top);
    if (!high && look.top != Top::Jacket && look.top != Top::Hoodie) { // a band round the neck
        // Starts 0.005 outside the top, goes up over the rim and down again inside, darker each
        // time, so the band looks thick.
        std::vector<Ring> band = {
            RingAt(At(trunk, measures.Height(1.489f)), 0.6f * ClothOff() + 0.005f, look.topColor * 0.95f)};
        for (auto [y, width, shade] :
            {std::tuple(1.529f, 1.12f, 0.92f), std::tuple(1.532f, 1.04f, 0.8f), std::tuple(1.512f, 0.95f, 0.5f)})
            band.push_back({{0, measures.Height(y), -0.022f}, {thick * width, 0, 0},
                {0, -0.008f, thick * width * 0.98f}, 1.02f, look.topColor * shade, true, 0});
        make.Tube(band, 12, [this](Vec3 p) { return OnTrunk(p); });
        return;
    }
    if (high && look.top != Top::Suit) { // folded over, with two points in front that lie inside of a coat's edges
        static const std::vector<Vec2> Half = {
            {9, 1.458f}, {21, 1.452f}, {29, 1.502f}, {55, 1.51f}, {95, 1.512f}, {140, 1.512f}, {180, 1.512f}};
        std::vector<Vec2> columns = Half; // angle and height of the edge
        // Mirrors all but the column at 180, so 7 become 13, from 9 to 351 degrees, with a gap of
        // 18 in front.
        for (std::size_t i = Half.size() - 1; i > 0; i--)
            columns.emplace_back(360 - Half[i - 1].x, Half[i - 1].y);
        std::vector<int> before, now;
        // Row 0 is the free edge lying on the cloth, row 1 the fold, and row 2 leads back down
        // round the neck.
        for (int row = 0; row < 3; row++) {
            now.clear();
            for (Vec2 column : columns) {
                const float x = std::sin(column.x * ToRadians), z = std::cos(column.x * ToRadians),
                            wide = thick * (row == 1 ? 1.03f : 0.95f),
                            y = row == 1 ? 1.541f - 0.013f * std::max(z, 0.0f) : 1.48f;
                const Vec3 p = row == 0 ? OnSurface(trunk, measures.Height(column.y), column.x, ClothOff() + 0.011f)
                                        : Vec3(x * wide, measures.Height(y), -0.02f + z * wide * 1.02f);
                now.push_back(make.Vertex(p, OnTrunk(p), look.topColor * (row == 0 ? 0.78f : 0.95f)));
            }
            for (std::size_t i = 0; i + 1 < columns.size() && !before.empty(); i++)
                make.Quad(before[i], before[i + 1], now[i + 1], now[i]);
            std::swap(before, now);
        }
        return;
    }
    std::vector<Ring> rings;
    // Up the outside, across a rim made of two rings at one height, and down the inside.
    for (auto [y, z, width] : {std::tuple(1.475f, -0.024f, 1.16f), std::tuple(top, -0.02f, 1.02f),
             std::tuple(top, -0.02f, 0.93f), std::tuple(1.5f, -0.02f, 0.9f)}) {
        rings.push_back({{0, measures.Height(y), z}, {thick * width, 0, 0}, {0, -0.012f, thick * width * 1.02f}, 1.02f,
            color, true, 0});
    }
    make.Tube(rings, 10, [this](Vec3 p) { return OnTrunk(p); });
}

void Dressmaker::Skirt() {
    make.Start(Piece::Legs);
    std::vector<Ring> rings;
    const float knee = 0.56f;
    for (int i = 0; i <= 4; i++) {
        const float t = i / 4.0f, y = measures.Height(LerpUnclamped(1.06f, knee, t));
        // Below the hips the skirt keeps their size and grows by wide alone: 0.017 at the waist,
        // 0.032 halfway at 0.81 and 0.047 at the knee.
        const Level hips = At(trunk, std::max(y, trunk[2].y));
        const float wide = 0.017f + 0.03f * t;
        rings.push_back({{0, y, hips.z}, {hips.half + wide, 0, 0}, {0, 0, hips.front + wide + 0.015f * t}, 1.08f,
            look.legsColor * (1 - 0.12f * t), i % 2 == 0, 0});
    }
    // A smaller and darker ring, 0.06 above the lower edge, leads the cloth back in and gives the
    // skirt an inner side.
    Ring inside = rings.back();
    inside.across *= 0.9f, inside.ahead *= 0.9f, inside.color = look.legsColor * 0.4f, inside.centre.y += 0.06f;
    rings.push_back(inside);
    const float hip = measures.Joint(bone::LeftUpperLeg).y;
    make.Tube(
        rings, near ? 14 : 6,
        [&](Vec3 p) {
            // The thighs share the cloth by x, half and half in the middle, so it spans the gap
            // when they part. They take over from 0.06 above the hip joint to 0.24 below it and
            // leave the hips 0.08.
            const float legs = Smooth((hip + 0.06f - p.y) / 0.3f) * 0.92f;
            const Bones both(bone::LeftUpperLeg, bone::RightUpperLeg, Smooth((p.x + 0.11f) / 0.22f));
            return Bones(Bones(bone::Hips), both, legs);
        },
        false, true);
}

}
