/*
 * Builds what is worn over the head and neck, the eyes of the near form, and the few marks that
 * stand in for detail in the far one. MakeShells picks pieces in turn with make.Start. Masks and
 * helmet share Over, which lays a grid of height rows and angle columns over the head and lets
 * functions decide distance, holes and colour; Around adds a tube at the neck. The far vest band
 * reads trunk, so Trunk has to have filled it before.
 */
#include "content/people/colors.h"
#include "content/people/dressmaker.h"

namespace content::tailor {

// Things that are pulled over a head and follow it at some distance. Angles are of one half: 0 the front, 180 the back.

void Dressmaker::MakeShells() {
    if (near) {
        make.Start(Piece::Eyes);
        Eyes();
    }
    make.Start(Piece::Mask);
    MaskShell();
    make.Start(Piece::Rest);
    if (look.headwear == Headwear::Motorcycle) Helmet();
    if (near) return;
    FarSigns();
    if (look.armour == Armour::None) return;
    // 0.034 beyond ClothOff clears the far tops, which Trunk pushes out by 0.012 when closed and
    // by 0.026 as an open coat.
    std::vector<Ring> rings; // from afar a vest is a band round the chest
    for (float height : {1.06f, 1.24f, 1.42f})
        rings.push_back(RingAt(At(trunk, measures.Height(height)), ClothOff() + 0.034f, look.armourColor));
    make.Tube(rings, TrunkSides(), [this](Vec3 p) { return OnTrunk(p); });
}

/// What little one sees of a face and of POLICE from afar: dark eyes, also on masks, and a pale bar.
void Dressmaker::FarSigns() {
    make.Start(Piece::Eyes);
    for (float side : {-1.0f, 1.0f}) {
        const auto corner = [&](float h, float angle) {
            // 0.017 lies beyond the 0.012 to 0.014 at which far masks cross the eyes, so the pair
            // shows on top of them.
            return make.Vertex(
                OnHead(h, angle * side, 0.017f, false), Bones(bone::Head), wear::FarEyes, Vec2(0.5f)); // its pupil
        };
        // Swapping the angles for the mirrored eye keeps the corners turning the same way: side -1
        // runs from -31 to -11, side 1 from 11 to 31.
        const float left = side < 0 ? 31 : 11, right = 42 - left;
        make.Quad(corner(0.45f, left), corner(0.45f, right), corner(0.56f, right), corner(0.56f, left));
    }
    if (look.lettering.empty()) return;
    const bool vest = look.armour != Armour::None;
    make.Start(vest ? Piece::Rest : Piece::Top);
    // The bar has to clear what lies beneath it: 0.05 beats the 0.034 of the vest band, and 0.016
    // beats the 0.012 of a closed far top.
    const float low = measures.Height(1.275f), high = measures.Height(1.38f), off = vest ? 0.05f : 0.016f;
    const auto bar = [&](float middle, float half) {
        Patch(low, high, {middle - half, middle + half}, {middle - half, middle + half}, ClothOff() + off,
            wear::Letters, 2);
    };
    bar(180, 40);
    if (vest) bar(0, 30);
}

// Sets one vertex per row and column and joins each row to the one before it. The angles in half
// rise from 0 and are mirrored here, so half must not be empty; off, hole and color get the
// absolute angle, which makes both sides alike. nape lowers the rows at the back, most of all the
// last.
void Dressmaker::Over(const std::vector<float> &rows, const std::vector<float> &half,
    const std::function<float(float, float)> &off, const std::function<bool(float, float)> &hole,
    const std::function<Color(float, float)> &color, float nape) {
    const bool round = half.back() == 180;
    std::vector<float> columns;
    for (std::size_t i = half.size() - 1; i > 0; i--)
        columns.push_back(-half[i]);
    // -180 already stands for 180, so a closed shell leaves the latter out: {0, 45, 90, 135, 180}
    // gives eight columns, -180 to 135. {0, 40, 78} stays open and gives five.
    columns.insert(columns.end(), half.begin(), round ? half.end() - 1 : half.end());
    make.NewGroup();
    std::vector<int> before, now;
    float last = 0;
    const float size = HeadSize();
    for (float h : rows) {
        now.clear();
        for (float angle : columns) {
            // The ramp begins at 85 degrees and is full at 130. With the scarf's nape of 0.09 its
            // top row at 0.4 sits at 0.31 behind, while rows at or below 0 stay where they are.
            const float lower = nape * Clamp01(h / rows.back()) * Smooth((std::abs(angle) - 85) / 45);
            Vec3 p = OnHead(h - lower, angle, off(h, std::abs(angle)), false);
            if (std::abs(angle) < 90) p.z += Feature(std::abs(p.x) / size, h) * size;
            now.push_back(make.Vertex(p, OnFace(p), color(h, std::abs(angle)), FacePlace(p, angle)));
        }
        // A closed shell has as many quads in a row as columns, the last one leading from 135 back
        // to -180; an open one has one fewer.
        for (std::size_t i = 0; i + (round ? 0 : 1) < columns.size() && !before.empty(); i++) {
            const std::size_t next = (i + 1) % columns.size();
            const float middle = (std::abs(columns[i]) + std::abs(columns[next])) / 2;
            // The hole is asked for at the middle of a quad, so its edge falls on a row or column.
            // In the near balaclava the quad from 40 to 50 degrees has its middle at 45 and is
            // left out, the next one has 56 and stays: the opening ends at 50.
            if (!hole((h + last) / 2, middle)) make.Quad(before[i], before[next], now[next], now[i]);
        }
        std::swap(before, now);
        last = h;
    }
}

void Dressmaker::Around(const std::vector<Vec2> &neck, Color color) {
    make.NewGroup();
    std::vector<Ring> rings;
    for (Vec2 ring : neck) {
        const float radius = ring.y * (woman ? 0.84f : 1);
        rings.push_back({{0, measures.Height(ring.x), -0.016f}, {radius, 0, 0}, {0, 0, radius}, 1.08f, color, true, 0});
    }
    make.Tube(rings, near ? 10 : 5, [this](Vec3 p) { return OnTrunk(p); });
}

/// Two almonds in the openings that the face shows.
void Dressmaker::Eyes() {
    constexpr int Steps = 6;
    constexpr float Inside = 0.96f; // of the lashes
    const float size = HeadSize();
    for (float side : {-1.0f, 1.0f}) {
        make.NewGroup();
        std::vector<int> before, now;
        for (int step = 0; step <= Steps; step++) {
            const float t = LerpUnclamped(-1, 1, step / static_cast<float>(Steps));
            // A lid below 0 would turn the almond inside out.
            const float lid = std::max(0.0f, EyeShape::Lid(look.build, t, side) * Inside);
            now.clear();
            for (float up : {-0.75f, 0.0f, 1.0f}) {
                const float h = EyeShape::Height + lid * up,
                            x = (EyeShape::At * side + t * Inside * EyeShape::Half) * 0.17f * size;
                // The eye is laid out by x but OnHead wants an angle, so that is found from the
                // head's half width at this height, its x at 90 degrees. The clamp keeps asin
                // defined if the eye reaches past it.
                const float angle = std::asin(Clamp(x / OnHead(h, 90, 0, false).x, -1, 1)) / ToRadians;
                const Vec3 p = OnHead(h, angle) + Vec3(0, 0, 0.003f);
                const Vec2 place(t, (h - EyeShape::Height) / EyeShape::Most);
                // A place from -1 to 1 becomes 0.02 to 0.98, just short of the texture's border.
                now.push_back(make.Vertex(p, Bones(bone::Head), colors::White, 0.5f + 0.48f * place));
            }
            for (std::size_t i = 0; i < 2 && !before.empty(); i++)
                make.Quad(before[i], now[i], now[i + 1], before[i + 1]);
            std::swap(before, now);
        }
    }
}

void Dressmaker::MaskShell() {
    static const std::vector<float> Columns = {0, 8, 17, 27, 40, 50, 62, 80, 95, 110, 132, 180},
                                    FewColumns = {0, 45, 90, 135, 180};
    const std::vector<float> &columns = near ? Columns : FewColumns;
    // The bump is highest, 0.018, at 97 degrees and a height of 0.43, and is down to 0.0066 at 26
    // degrees to either side.
    const auto ears = [](float h, float angle) { // cloth stretches over them
        return 0.018f * std::exp(-std::pow((angle - 97) / 26, 2.0f) - std::pow((h - 0.43f) / 0.16f, 2.0f));
    };
    // Flat faces between few corners cut in below the round head, so the far form stands further
    // out.
    const float more = near ? 0 : 0.006f;
    const auto cloth = [&](float h, float angle) { return 0.006f + more + ears(h, angle); };
    const auto shade = [&](float h, float) { return look.maskColor * (h < 0 ? 0.9f : 1.0f); };
    const auto none = [](float, float) { return false; };
    switch (look.mask) {
    case Mask::None:
    case Mask::Skull:
        break;
    case Mask::Balaclava:
        // The slit is cut in the near form only; from afar FarSigns lays eyes over closed cloth.
        Over(
            near ? std::vector<float>{-0.06f, 0, 0.07f, 0.135f, 0.195f, 0.262f, 0.29f, 0.35f, 0.4f, 0.455f, 0.575f,
                       0.63f, 0.72f, 0.8f, 0.87f, 0.94f, 0.98f, 1}
                 : std::vector<float>{-0.06f, 0.07f, 0.4f, 0.7f, 0.9f, 1},
            columns, cloth, [&](float h, float angle) { return near && h > 0.455f && h < 0.575f && angle < 52; },
            shade);
        Around({{1.495f, 0.066f}, {1.54f, 0.064f}, {1.61f, 0.062f}}, look.maskColor * 0.92f);
        break;
    case Mask::Scarf:
        Over(
            near ? std::vector<float>{-0.06f, 0, 0.07f, 0.135f, 0.195f, 0.262f, 0.29f, 0.35f, 0.4f}
                 : std::vector<float>{-0.06f, 0.07f, 0.4f},
            columns,
            [&](float h, float angle) { // over the hair at the nape
                // The sine makes folds of 0.004. The colour further down uses the same sine, so
                // ridges are light and furrows dark; change both together.
                return 0.009f + more + 0.7f * ears(h, angle) + 0.017f * Smooth((angle - 85) / 35) +
                       0.004f * std::sin(h * 60 + angle * 0.1f);
            },
            none,
            [&](float h, float angle) { return look.maskColor * (0.9f + 0.1f * std::sin(h * 60 + angle * 0.1f)); },
            0.09f);
        Around({{1.476f, 0.1f}, {1.53f, 0.095f}, {1.585f, 0.074f}}, look.maskColor * 0.85f);
        ScarfEnds();
        break;
    case Mask::Plain:
    case Mask::Grin:
        // Stops at 78 degrees on each side. The columns 15, 27 and 42 and the rows 0.475 and 0.535
        // are the borders of the eye holes, each two quads wide and one high.
        Over(
            near ? std::vector<float>{-0.03f, 0.03f, 0.07f, 0.135f, 0.195f, 0.262f, 0.29f, 0.35f, 0.43f, 0.475f, 0.535f,
                       0.59f, 0.65f, 0.71f, 0.76f}
                 : std::vector<float>{-0.03f, 0.4f, 0.76f},
            near ? std::vector<float>{0, 8, 15, 27, 42, 54, 66, 78} : std::vector<float>{0, 40, 78},
            [&](float h, float angle) { // its upper edge dips below the skin before it meets the hair
                // At 15 degrees the line is at 0.785, above the last row of 0.76, so the mask
                // stays out there. Further round it falls, and near corners above it sink 0.005
                // under the skin.
                const float hairline = 0.785f - 0.09f * Smooth((angle - 15) / 45) - 0.2f * Smooth((angle - 62) / 20);
                return near && h > hairline ? -0.005f : 0.008f + more;
            },
            [&](float h, float angle) {
                return near && h > 0.475f && h < 0.535f && angle > 15 && angle < 42; // to look through
            },
            [&](float, float) { return look.maskColor; });
        break;
    }
}

/// Two long ends down the back: the player sees his hero from behind.
void Dressmaker::ScarfEnds() {
    const std::vector<Level> levels = TrunkLevels();
    for (float side : {-1.0f, 1.0f}) {
        make.NewGroup();
        std::vector<Ring> rings;
        struct Slice {
            float y, angle, half, off;
            bool coarse;
        };
        for (const Slice &slice :
            {Slice{1.53f, 4, 0.02f, 0.045f, true}, {1.46f, 8, 0.034f, 0.05f, false}, {1.32f, 13, 0.042f, 0.052f, true},
                {1.2f, 18, 0.046f, 0.054f, false}, {side < 0 ? 1.1f : 1.04f, 24, 0.05f, 0.056f, true}}) {
            // The ends start 4 degrees from the middle of the back and part to 24 at the bottom.
            const Vec3 middle = OnSurface(levels, measures.Height(slice.y), 180 - side * slice.angle, slice.off);
            rings.push_back({middle, {slice.half, 0, 0.012f * side}, {0, 0, 0.005f}, 1,
                look.maskColor * (slice.y > 1.5f ? 0.8f
                                     : side < 0  ? 1.0f
                                                 : 0.92f),
                slice.coarse, 1});
        }
        // The bones are asked for as if each point lay on the middle line, where OnTrunk gives
        // legs and shoulders no share, so a step or a raised arm does not drag the ends along.
        make.Tube(
            rings, 4, [this](Vec3 p) { return OnTrunk(Vec3(0, p.y, p.z)); }, false, true);
    }
}

/// Closed all round, with a dark visor.
void Dressmaker::Helmet() {
    // Distance and colour both ask this at each vertex: the visor is tinted and sunk by 0.006, not
    // cut out. In the near form rows and columns lie close to both sides of its edges, such as 70
    // and 74 degrees around 72, to keep the border sharp.
    const auto visor = [](float h, float angle) { return h > 0.37f && h < 0.68f && angle < 72; };
    Over(
        near ? std::vector<float>{-0.08f, -0.06f, 0, 0.1f, 0.2f, 0.29f, 0.36f, 0.38f, 0.5f, 0.6f, 0.67f, 0.69f, 0.8f,
                   0.88f, 0.95f, 0.99f, 1}
             : std::vector<float>{-0.08f, 0.1f, 0.38f, 0.67f, 0.9f, 1},
        near ? std::vector<float>{0, 15, 30, 50, 70, 74, 95, 120, 150, 180} : std::vector<float>{0, 45, 90, 135, 180},
        [&](float h, float angle) {
            if (h < -0.07f) return 0.002f; // closed round the neck
            // The second term is the chin guard, up to 0.02 more, growing from a height of 0.3
            // down to 0 and from 70 degrees forward to 10.
            return (visor(h, angle) ? 0.03f : 0.036f) + 0.02f * Smooth((0.3f - h) / 0.3f) * Smooth((70 - angle) / 60);
        },
        [](float, float) { return false; },
        [&](float h, float angle) {
            return visor(h, angle) ? Color{0.05f, 0.06f, 0.08f, 1} : look.headwearColor * (h < 0 ? 0.6f : 1.0f);
        });
}

}
