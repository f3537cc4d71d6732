/*
 * Shapes the head and what sits on it. OnHead is the common ground: for a height and an angle
 * round the head it gives a point at some distance from the skin, and face, hair, caps and peaks
 * are built on such points. Shell makes both hair and headwear, Curtain hangs below it, and Hairdo
 * and Hat choose among them from the look. Hairdo thins the hair under headwear, so the measures
 * of the two depend on each other. Far figures take fewer rows and columns and carry the face's
 * colours in the vertices instead of the picture.
 */
#include "content/people/colors.h"
#include "content/people/dressmaker.h"

namespace content::tailor {

// h is 0 at the chin and 1 at the crown, angle is 0 ahead and 90 towards +x, and off is the
// distance from the skin. features is switched off for what lies on the head, or it would take on
// the shape of the nose.
Vec3 Dressmaker::OnHead(float h, float angle, float off, bool features) const {
    struct Slice {
        float h, half, front, back;
    };
    static constexpr Slice Shape[] = {{-0.06f, 0.03f, 0.04f, 0.05f}, {0, 0.036f, 0.083f, 0.052f},
        {0.07f, 0.05f, 0.092f, 0.058f}, {0.18f, 0.059f, 0.094f, 0.068f}, {0.28f, 0.066f, 0.094f, 0.082f},
        {0.38f, 0.071f, 0.094f, 0.093f}, {0.49f, 0.0745f, 0.093f, 0.1f}, {0.58f, 0.0765f, 0.096f, 0.104f},
        {0.7f, 0.0775f, 0.094f, 0.107f}, {0.8f, 0.0745f, 0.085f, 0.102f}, {0.9f, 0.062f, 0.065f, 0.083f},
        {0.965f, 0.038f, 0.038f, 0.05f}, {1, 0, 0, 0}};
    // Finds the two slices around h: 0.43 lies between 0.38 and 0.49, so t is 0.45 and the half
    // width 0.0726 before scaling. Heights beyond either end are held there by Clamp01.
    std::size_t i = 1;
    while (i + 1 < std::size(Shape) && Shape[i].h < h)
        i++;
    const Slice &a = Shape[i - 1], &b = Shape[i];
    float t = Clamp01((h - a.h) / (b.h - a.h));
    // Halfway from 0.965 to 1, t becomes 0.29 instead of 0.5, so 71 percent of the width is left
    // and the head closes as a dome, not a cone.
    if (i + 1 == std::size(Shape)) t = 1 - std::sqrt(1 - t); // round on top
    auto mix = [t](float from, float to) { return from + (to - from) * t; };
    const float size = HeadSize(), x = std::sin(angle * ToRadians), z = std::cos(angle * ToRadians);
    using Face = PersonLook::Face;
    const float wide = look.face == Face::Broad ? 1.09f : look.face == Face::Long ? 0.93f : 1;
    // The shape of the face works on the lower part only, growing from h 0.48 down to 0.18. Weight
    // below 0 counts as 0 here.
    const float jaw =
        1 + (wide * (woman ? 0.9f : 1.04f) * (1 + 0.1f * std::max(0.0f, look.weight)) - 1) * Smooth((0.48f - h) / 0.3f);
    const float crown = Clamp01((h - 0.7f) / 0.3f); // what lies on the head lies above it there
    const float up = off * crown;
    // Together with up this keeps the whole distance at off: at h 0.85 crown is 0.5, which lifts
    // by 0.5 and moves out by 0.87 of it.
    off *= std::sqrt(1 - crown * crown);
    // The power makes front and back a little fuller, 0.54 instead of 0.5 at 60 degrees. The sign
    // is put back afterwards, since pow gives no number for a negative base here.
    const float sharp = std::pow(std::abs(z), 0.9f) * (z < 0 ? -1 : 1);
    Vec3 p{x * (mix(a.half, b.half) * size * jaw + off), 0,
        sharp * ((z > 0 ? mix(a.front, b.front) : mix(a.back, b.back)) * size + off)};
    if (features && z > 0 && look.mask == Mask::None) p.z += Feature(std::abs(p.x) / size, h) * size;
    p.y = ChinHeight() + HeadHeight() * h + up;
    p.z += 0.004f;
    return p;
}

// Adds up soft hills and hollows for one half of the face, so x must be the distance from the
// middle, on a head of size 1.
float Dressmaker::Feature(float x, float h) const {
    auto bump = [&](float atX, float atH, float wide, float tall) {
        return std::exp(-std::pow((x - atX) / wide, 2.0f) - std::pow((h - atH) / tall, 2.0f));
    };
    const float rugged = look.face == PersonLook::Face::Rugged ? 1.5f : 1;
    const float man = (woman ? 0.6f : 1) * rugged;
    const float nose = look.face == PersonLook::Face::Long ? 1.2f : look.face == PersonLook::Face::Rugged ? 1.12f : 1;
    float z = 0;
    const float along = Clamp01((0.58f - h) / 0.24f); // down the nose
    // The nose breaks off at 0.275 with its full height. The near rows of Head at 0.272 and 0.3
    // stand on either side of this edge; further apart, they would turn the underside into a
    // slope.
    if (h > 0.275f && h < 0.6f)
        z += nose * (0.002f + (woman ? 0.017f : 0.02f) * along) *
             std::exp(-std::pow(x / (0.007f + (woman ? 0.004f : 0.006f) * along), 2.0f));
    z -= 0.008f * bump(0.032f, 0.5f, 0.016f, 0.055f);      // eye sockets
    z += 0.004f * man * bump(0.025f, 0.6f, 0.03f, 0.035f); // brows
    z += 0.004f * bump(0.045f, 0.4f, 0.016f, 0.07f);       // cheeks
    z += 0.006f * bump(0, 0.2f, 0.018f, 0.035f) - 0.002f * bump(0, 0.115f, 0.02f, 0.02f);
    z += 0.006f * man * bump(0, 0.045f, 0.018f, 0.035f);
    return z;
}

Vec2 Dressmaker::FacePlace(Vec3 p, float angle) const {
    constexpr float PlainHeight = 0.75f; // there the picture's edges show neither beard nor paint
    // The picture is 0.17 wide and reaches from h -0.1 to 1.1. The middle of the face at h 0.5
    // gives 0.5 both ways and, after FaceShare, 0.375.
    const float x = p.x / HeadSize() / 0.17f + 0.5f, h = (p.y - ChinHeight()) / HeadHeight();
    // Behind 90 degrees a whole side takes the picture's edge column, and behind 100 a single
    // height as well, so that nothing of the face is smeared over the back of the head.
    return Vec2(Clamp(std::abs(angle) > 90 ? (angle < 0 ? 0 : 1) : x, 0.02f, 0.98f),
               std::abs(angle) > 100 ? PlainHeight : Clamp((h + 0.1f) / 1.2f, 0.02f, 0.98f)) *
           FaceShare;
}

Bones Dressmaker::OnFace(Vec3 p) const {
    const float h = (p.y - ChinHeight()) / HeadHeight();
    // Only the front of the chin goes with the jaw: wholly below h 0.16 and ahead of z 0.07, not
    // at all above 0.21 or behind 0.02.
    const float jaw = Smooth((0.21f - h) / 0.05f) * Smooth((p.z - 0.02f) / 0.05f);
    return Bones(Bones(bone::Neck, bone::Head, Across(h, -0.02f, 0.1f)), Bones(bone::Jaw), jaw);
}

void Dressmaker::Head() {
    static const std::vector<float> Columns = {0, 8, 17, 27, 40, 62, 92, 132, 180}, FewColumns = {0, 45, 90, 135, 180};
    static const std::vector<float> Rows = {-0.06f, 0, 0.07f, 0.135f, 0.195f, 0.272f, 0.3f, 0.35f, 0.43f, 0.51f, 0.59f,
                                        0.72f, 0.83f, 0.92f, 0.975f, 1},
                                    FewRows = {-0.06f, 0.07f, 0.4f, 0.7f, 0.9f, 1};
    const std::vector<float> &half = near ? Columns : FewColumns;
    std::vector<float> columns = half; // the picture's edges meet behind the head
    // -180 is added as well: it lies on 180 but takes the opposite edge of the picture, so the two
    // cannot share a vertex.
    for (std::size_t i = half.size() - 1; i > 0; i--)
        columns.push_back(-half[i]);
    const std::vector<float> &rows = near ? Rows : FewRows;
    make.Start(Piece::Head);
    std::vector<int> before, now;
    for (float h : rows) {
        now.clear();
        for (float angle : columns) {
            const Vec3 p = OnHead(h, angle);
            now.push_back(
                make.Vertex(p, OnFace(p), near ? colors::White : FarFace(p), near ? FacePlace(p, angle) : WhitePlace));
        }
        for (std::size_t i = 0; i < columns.size() && !before.empty(); i++) {
            const std::size_t next = (i + 1) % columns.size();
            // At the crown the whole row falls into one point, where quads would have an edge
            // without length.
            if (h >= 1)
                make.Triangle(before[i], before[next], now[i]);
            else
                make.Quad(before[i], before[next], now[next], now[i]);
        }
        std::swap(before, now);
    }
    if (!near || look.mask == Mask::Balaclava) return;
    for (float side : {-1.0f, 1.0f}) { // ears
        make.NewGroup();
        // Set 4 mm into the head so that no gap opens. The second ring is the rim; the third,
        // smaller and darker, lies 2 mm further in and makes the hollow.
        const Vec3 at = OnHead(0.43f, 92 * side, -0.004f, false);
        const float size = woman ? 0.85f : 1;
        make.Tube(
            {{at, Vec3(0, 0.032f, -0.004f) * size, Vec3(0, 0.004f, 0.017f) * size, 1, look.skin * 0.95f, true, 0},
                {at + Vec3(0.014f * side, 0.003f, -0.006f), Vec3(0, 0.034f, -0.006f) * size,
                    Vec3(0, 0.005f, 0.017f) * size, 1, look.skin, true, 0},
                {at + Vec3(0.012f * side, 0.002f, -0.005f), Vec3(0, 0.018f, -0.003f) * size,
                    Vec3(0, 0.002f, 0.009f) * size, 1, look.skin * 0.8f, true, 0}},
            7, [](Vec3) { return Bones(bone::Head); }, false, true);
    }
}

Color Dressmaker::FarFace(Vec3 p) const {
    if (look.mask != Mask::None) return look.maskColor;
    const float h = (p.y - ChinHeight()) / HeadHeight();
    // The comparison relies on the order of Beard. Of the far rows only -0.06 and 0.07 lie under
    // 0.1, and the beard fades from there to the row at 0.4.
    return look.beard >= PersonLook::Beard::Goatee && h < 0.1f ? Lerp(look.skin, look.hairColor, 0.7f) : look.skin;
}

// Covers the skull with hair or cloth from a lower edge, which differs round the head, up to the
// crown. uneven makes waves in its height and shade, strands makes streaks in its colour.
void Dressmaker::Shell(const ShellShape &shape, Color color, float uneven, float strands) {
    // Where the head has its edges, or skin shows through thin hair
    static const std::vector<float> Columns = {0, 17, 40, 62, 92, 112, 132, 156, 180},
                                    FewColumns = {0, 45, 90, 135, 180};
    const std::vector<float> &half = near ? Columns : FewColumns;
    std::vector<float> columns = half;
    // Unlike in Head, -180 is left out: no picture has to meet here, so both sides share the
    // column at 180.
    for (std::size_t i = half.size() - 2; i > 0; i--)
        columns.push_back(-half[i]);
    const int rows = near ? 5 : 3;
    const bool overEars = shape.ear < 0.35f;
    const float ahead = overEars ? 46 : 60, ears = look.headwear == Headwear::None ? 0.42f : 0.37f; // half under a hat
    make.NewGroup();
    std::vector<int> before, now;
    // Row -1 lies 6 mm under the skin at the same height as row 0 and closes the edge for near
    // eyes.
    for (int row = near ? -1 : 0; row <= rows; row++) {
        now.clear();
        for (float angle : columns) {
            const float a = std::abs(angle);
            const float edge = a < ahead ? Lerp(shape.front, shape.temple, Smooth((a - 15) / (ahead - 15)))
                               : a < 100 ? Lerp(shape.temple, shape.ear, Smooth((a - ahead) / 25))
                                         : Lerp(shape.ear, shape.nape, Smooth((a - 100) / 50));
            // The sine sets the rows close together near the crown, where the skull curves in: of
            // five steps the first covers 31 percent of the way and the last 5.
            const float t = std::max(row, 0) / static_cast<float>(rows),
                        h = LerpUnclamped(edge, 1, std::sin(t * Pi / 2));
            float off = row < 0 ? -0.006f : Lerp(shape.thick, shape.top, Smooth(t * 1.6f));
            off += (near ? 0.005f : 0.01f) * std::sin(t * Pi); // between its edges the skull bulges
            // A swelling round the ear, 31 mm at its middle, or the ear would stick out through
            // the hair.
            if (overEars)
                off = std::max(
                    off, 0.031f * std::exp(-std::pow((a - 97) / 22, 2.0f) - std::pow((h - ears) / 0.14f, 2.0f)));
            // Edge and crown take no part in this, so the edge stays in line and the top still
            // meets in a point.
            if (row > 0 && row < rows) {
                // The parting moves the quiff aside: 0.016 puts its middle at 14.4 degrees.
                const float brow = std::exp(-std::pow((angle - 900 * shape.parted) / 55, 2.0f));
                off += uneven * std::sin(angle * 0.13f + row * 2.3f) + shape.quiff * brow * std::sin(t * Pi * 0.8f) +
                       shape.parted * std::sin(angle * ToRadians) * t;
            }
            const Vec3 p = OnHead(h, angle, off, false);
            const Color shade =
                color * (row <= 0 ? 0.8f : 0.9f + 0.12f * t + uneven * 6 * std::sin(angle * 0.2f + row * 1.7f)) *
                (1 + strands * std::sin(angle * 2.9f));
            now.push_back(
                make.Vertex(p, Bones(Bones(bone::Head), Bones(bone::Neck), Smooth((0.1f - h) / 0.2f) * 0.5f), shade));
        }
        for (std::size_t i = 0; i < columns.size() && !before.empty(); i++) {
            const std::size_t next = (i + 1) % columns.size();
            if (row == rows)
                make.Triangle(before[i], before[next], now[i]);
            else
                make.Quad(before[i], before[next], now[next], now[i]);
        }
        std::swap(before, now);
    }
}

Bones Dressmaker::Hanging(Vec3 p) const {
    const float neck = measures.Joint(bone::Neck).y;
    // With the chest up to 4 cm below the neck and with the head from 8 cm above it, so that long
    // hair stays on the shoulders while the head turns.
    return Bones(Bones(bone::UpperChest), Bones(bone::Head), Smooth((p.y - neck + 0.04f) / 0.12f));
}

void Dressmaker::Curtain(float low, float wide, Color color) {
    make.NewGroup();
    std::vector<Ring> rings;
    const float end = measures.Height(low), size = HeadSize() / 1.14f;
    constexpr int Last = 5;
    for (int i = 0; i <= Last; i++) {
        // So wide that it falls over a scarf, but narrow where a hat may sit
        constexpr float Upper[] = {0.66f, 0.43f, 0.33f};
        const float from = ChinHeight() + HeadHeight() * Upper[std::min(i, 2)];
        // Three rings sit at fixed heights of the head, and three more divide the rest down to
        // end. t is 0 at the first and 1 at the last.
        const float y = LerpUnclamped(from, end, std::max(0, i - 2) / 3.0f),
                    t = (ChinHeight() + HeadHeight() * Upper[0] - y) / (ChinHeight() + HeadHeight() * Upper[0] - end);
        const bool under = i == 0 || (i == 1 && look.headwear != Headwear::None);
        const float over = under ? 0 : 0.026f * (1 - t);
        const float half = (0.083f + wide * Smooth(t * 1.5f)) * (1 - 0.4f * std::pow(t, 5.0f)) + over;
        // The depth behind is given as a share of the 0.02 before it: 0.092 makes 4.6, so the hair
        // hangs at the back and hardly comes forward.
        rings.push_back(
            {{0, y, -0.02f - 0.02f * t}, {half * size, 0, 0}, {0, 0, 0.02f}, (0.092f - 0.02f * t + over) * size / 0.02f,
                color * (0.95f - 0.12f * t), i == 0 || i == 2 || i == Last, 0.15f});
    }
    make.Tube(
        rings, near ? 10 : 5, [this](Vec3 p) { return Hanging(p); }, false, true);
}

void Dressmaker::Hairdo() {
    make.Start(Piece::Hair);
    if (look.mask == Mask::Balaclava || look.headwear == Headwear::Hood) return;
    const bool hat = look.headwear != Headwear::None,
               covered = look.headwear == Headwear::Helmet || look.headwear == Headwear::Beanie;
    const Bones head(bone::Head);
    const Color hair = look.hairColor;
    constexpr float Strands = 0.16f;
    const auto grow = [&](ShellShape shape, float uneven = 0) {
        // Hair has to stay below what covers it: a cap is 10 mm thick at its edge, so curls of 31
        // mm shrink to 8.
        if (hat) shape.thick = std::min(shape.thick, 0.008f), shape.top = 0.003f, shape.quiff = shape.parted = 0;
        Shell(shape, hair, hat ? 0 : uneven, Strands);
    };
    switch (look.hair) {
    case Hair::None:
        break;
    case Hair::Stubbly:
        // Mixing with the skin would change the alpha too, so the hair's own is put back.
        Shell({0.79f, 0.72f, 0.5f, 0.24f, 0.0025f, 0.004f}, Lerp(hair, look.skin, 0.25f).WithAlpha(hair.a));
        break;
    case Hair::Short:
        grow({0.79f, 0.7f, 0.46f, 0.2f, 0.007f, 0.02f, 0.014f, woman ? 0.012f : 0.004f});
        break;
    case Hair::Parted:
        grow({0.81f, 0.7f, 0.46f, 0.16f, 0.009f, 0.024f, 0.012f, 0.016f}, 0.002f);
        break;
    case Hair::Curly:
        grow({0.8f, 0.68f, 0.48f, 0.12f, 0.031f, 0.042f}, 0.006f);
        break;
    case Hair::Swept:
        grow({0.83f, 0.73f, 0.48f, 0.1f, 0.008f, 0.022f, 0.026f}, 0.002f);
        break;
    case Hair::Crest:
        Shell({0.8f, 0.72f, 0.5f, 0.24f, 0.0025f, 0.004f}, Lerp(hair, look.skin, 0.35f).WithAlpha(hair.a));
        break;
    case Hair::Tail:
    case Hair::Bun:
        grow({0.81f, 0.7f, 0.46f, 0.14f, 0.008f, 0.014f, 0.008f, 0.006f});
        break;
    case Hair::Bob: // a fringe
        grow({0.69f, 0.66f, 0.25f, 0.08f, 0.017f, 0.026f});
        break;
    case Hair::Long:
        grow({0.83f, 0.6f, 0.25f, 0.1f, 0.015f, 0.024f, 0, 0.01f});
        break;
    }
    if (look.hair == Hair::Long) Curtain(1.36f, 0.02f, hair);
    if (look.hair == Hair::Bob) Curtain(1.53f, 0.014f, hair);
    if (look.hair == Hair::Tail && !covered) {
        make.NewGroup();
        const Vec3 root = OnHead(0.66f, 180, 0.005f, false);
        std::vector<Ring> rings;
        for (auto [y, z, r] :
            {std::tuple(0.01f, 0.02f, 0.016f), std::tuple(0.005f, -0.025f, 0.022f), std::tuple(-0.05f, -0.05f, 0.03f),
                std::tuple(-0.13f, -0.045f, 0.026f), std::tuple(-0.21f, -0.03f, 0.008f)}) {
            // The first two rings stand upright as the tail leaves the head, the others lie nearly
            // flat as it drops. The factor darkens the hair to 0.79 at the tip.
            rings.push_back({root + Vec3(0, y, z), {r, 0, 0}, y > -0.01f ? Vec3(0, r, 0) : Vec3(0, 0.2f * r, -r), 1,
                hair * (1 + y), true, 0});
        }
        make.Tube(
            rings, near ? 6 : 3, [&](Vec3) { return head; }, true, true);
    }
    if (look.hair == Hair::Bun && !hat) Ball(OnHead(0.86f, 180, 0.022f, false), {0.036f, 0.034f, 0.034f}, hair, head);
    if (look.hair == Hair::Crest && !hat) Crest(hair);
}

void Dressmaker::Crest(Color color) {
    make.NewGroup();
    std::vector<Ring> rings;
    constexpr int Last = 8;
    for (int i = 0; i <= Last; i++) {
        // Runs from the brow over the crown to the back: -52 degrees gives h 0.85, 0 gives 1 and
        // 118 gives 0.44. The crest starts 29 mm high, reaches about 50 a little behind the crown
        // and ends at 18.
        const float t = i / static_cast<float>(Last), angle = LerpUnclamped(-52, 118, t) * ToRadians,
                    h = 0.62f + 0.38f * std::cos(angle), high = 0.05f * std::sin((0.2f + 0.68f * t) * Pi);
        const Vec3 skin = OnHead(std::min(h, 0.999f), angle < 0 ? 0 : 180, 0, false),
                   out(0, std::cos(angle), -std::sin(angle));
        rings.push_back({skin, {0.012f, 0, 0}, out * high, 0.3f, color * (0.9f + 0.2f * (i % 2)), i % 2 == 0, 0.5f});
    }
    make.Tube(
        rings, near ? 6 : 4, [](Vec3) { return Bones(bone::Head); }, true, true);
}

void Dressmaker::Hat() {
    const Bones head(bone::Head);
    const Color hat = look.headwearColor;
    const float wide = HeadSize() / 1.04f;
    make.Start(Piece::Rest);
    switch (look.headwear) {
    case Headwear::None:
    case Headwear::Motorcycle: // a shell
        break;
    case Headwear::Beanie:
        Shell({0.7f, 0.66f, 0.54f, 0.4f, 0.012f, 0.022f}, hat);
        break;
    case Headwear::Hood:
        Shell({0.86f, 0.62f, 0.02f, -0.14f, 0.024f, 0.03f}, hat);
        Curtain(1.485f, 0.004f, hat); // down to the collar
        break;
    case Headwear::Helmet:
        Shell({0.68f, 0.66f, 0.36f, 0.24f, 0.028f, 0.034f}, hat);
        if (near) {
            make.Block(OnHead(0.7f, 0, 0, false) + Vec3(0, 0.012f, 0.036f), {0.055f, 0.016f, 0.008f}, hat * 0.6f,
                head); // goggles, pushed up
            for (float side : {-1.0f, 1.0f})
                make.Block(OnHead(0.16f, 62 * side, 0.002f, false), {0.004f, 0.05f, 0.006f}, hat * 0.5f, head,
                    FromAngles(0, 0, -14 * side));
        }
        break;
    case Headwear::Cap:
        Shell({0.72f, 0.7f, 0.64f, 0.56f, 0.01f, 0.018f}, hat);
        Peak(0.075f, 0.73f, hat * 0.9f);
        break;
    case Headwear::PeakedCap: {
        make.NewGroup();
        const float y = ChinHeight() + HeadHeight() * 0.7f;
        auto ring = [&](float up, float r, Color color, bool coarse = true) {
            // r is a multiple of the head's width and depth. Wider rings tilt up in front and
            // higher ones move forward, which raises the cap above the brow.
            return Ring{{0, y + up, 0.004f + up * 0.15f}, {0.081f * r * wide, -0, 0},
                {0, 0.02f * (r - 0.9f), 0.099f * r * wide}, 1.1f, color, coarse, 0};
        };
        make.Tube(
            {ring(0, 1.18f, hat), ring(0.032f, 1.18f, hat), ring(0.033f, 1.2f, wear::CapTop),
                ring(0.058f, 1.4f, wear::CapTop), ring(0.074f, 1.42f, wear::CapTop, false),
                ring(0.084f, 1.34f, wear::CapTop), ring(0.094f, 0.4f, wear::CapTop)},
            near ? 14 : 6, [&](Vec3) { return head; }, false, true);
        Peak(0.06f, 0.745f, hat * 0.35f);
        if (near)
            make.Block({0, y + 0.045f, 0.134f}, {0.013f, 0.016f, 0.004f}, {0.95f, 0.8f, 0.3f}, head,
                FromAngles(-20, 0, 0), 0.5f);
        break;
    }
    case Headwear::Hat: {
        make.NewGroup();
        const float y = ChinHeight() + HeadHeight() * 0.74f;
        auto ring = [&](float up, float r, Color color, bool coarse = true) {
            return Ring{
                {0, y + up, -0.002f}, {0.083f * r * wide, 0, 0}, {0, 0, 0.101f * r * wide}, 1.04f, color, coarse, 0};
        };
        // Out to r 1.64 and back to 1.12 is the brim, then come the dark band and the crown. The
        // last ring lies 3 mm lower than the one before and dents the top.
        make.Tube(
            {ring(0, 1.04f, hat), ring(-0.006f, 1.62f, hat * 0.9f), ring(0.002f, 1.64f, hat, false),
                ring(0.008f, 1.12f, hat * 0.4f), ring(0.03f, 1.1f, hat * 0.4f, false), ring(0.031f, 1.1f, hat),
                ring(0.085f, 0.96f, hat), ring(0.082f, 0.5f, hat * 0.9f, false)},
            near ? 12 : 6, [&](Vec3) { return head; }, false, true);
        break;
    }
    }
}

void Dressmaker::Ball(Vec3 centre, Vec3 half, Color color, const Bones &bones) {
    make.NewGroup();
    std::vector<Ring> rings;
    for (int i = 0; i <= 4; i++) {
        // The angle runs from 0.04 to 0.96 of a half turn, so that the end rings keep an eighth of
        // the full radius instead of shrinking to a point.
        const float angle = Pi * (i * 0.23f + 0.04f), r = std::sin(angle);
        rings.push_back({centre + Vec3(0, -std::cos(angle) * half.y, 0), {half.x * r, 0, 0}, {0, 0, half.z * r}, 1,
            color, i % 2 == 0, 0});
    }
    make.Tube(
        rings, near ? 8 : 4, [&](Vec3) { return bones; }, true, true);
}

void Dressmaker::Peak(float length, float h, Color color) {
    make.NewGroup();
    const Bones head(bone::Head);
    std::vector<int> inner, outer, under;
    for (float angle : {-62.0f, -38.0f, -13.0f, 13.0f, 38.0f, 62.0f}) {
        const Vec3 root = OnHead(h, angle, 0.009f, false);
        // The peak shortens towards the sides: a length of 0.075 reaches 72 mm at 13 degrees and
        // 16 mm at 62.
        const float reach = length * std::cos(angle * 1.25f * ToRadians);
        const Vec3 tip = root + Vec3(0, -0.28f * reach, reach);
        inner.push_back(make.Vertex(root, head, color));
        outer.push_back(make.Vertex(tip, head, color));
        under.push_back(make.Vertex(root - Vec3(0, 0.007f, 0), head, color * 0.6f));
    }
    for (std::size_t i = 1; i < inner.size(); i++) {
        make.Quad(inner[i - 1], outer[i - 1], outer[i], inner[i]);
        // The underside runs from the tip back to points 7 mm below the root, which gives the peak
        // its thickness there.
        make.Quad(outer[i - 1], under[i - 1], under[i], outer[i]);
    }
}

}
