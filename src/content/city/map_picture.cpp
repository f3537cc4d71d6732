/*
 * Paints the whole city from above into one square texture. DrawMap fills the square with sea,
 * then lays land, streets, buildings and the pier over it; each covers what came before, so the
 * order of the calls decides what is seen. All of it ends in Chart::Fill, which turns metres into
 * pixels, gathers how much of each pixel an outline covers and blends the colour in by that share.
 * Chart::Take ends the drawing and hands the texture over.
 */
#include "content/city/map_picture.h"

#include <algorithm>

namespace content::city {

namespace {

using engine::Texture;

constexpr Color Sand{0.93f, 0.87f, 0.68f}, Rocks{0.62f, 0.64f, 0.62f}, Quays{0.78f, 0.80f, 0.78f},
    Lawn{0.62f, 0.79f, 0.54f}, Wood{0.47f, 0.68f, 0.43f}, Built{0.82f, 0.84f, 0.80f}, Paved{0.87f, 0.87f, 0.83f},
    Pool{0.33f, 0.55f, 0.74f}, Casing{0.60f, 0.63f, 0.66f}, MainRoad{0.99f, 0.84f, 0.45f}, SideRoad{1, 1, 1},
    Footway{0.90f, 0.92f, 0.85f}, Roofs{0.66f, 0.68f, 0.73f}, Landmarks{0.53f, 0.50f, 0.64f};

/// Fills outlines with smooth edges.
class Chart {
public:
    // The map is 1280 metres wide and as high, so one scale serves both directions: 640 pixels
    // give half a pixel for a metre.
    explicit Chart(int size)
        : size(size), scale(static_cast<float>(size) / (MapHigh.x - MapLow.x)),
          texture(std::make_shared<Texture>(size, size, std::vector<std::uint8_t>(), true, false)) {}

    void Fill(const Outline &outline, Color color) {
        constexpr int Lines = 4; // in the height of a pixel
        Outline points;
        // The limits start the wrong way round, so that an outline without points gives no rows at
        // all.
        float lowest = static_cast<float>(size), highest = 0;
        for (Vec2 point : outline) {
            // The city's y grows upwards and the picture's rows grow downwards, so y is measured
            // from MapHigh: the point (-574, 830) lands on pixel (0, 0).
            points.emplace_back((point.x - MapLow.x) * scale, (MapHigh.y - point.y) * scale);
            lowest = std::min(lowest, points.back().y);
            highest = std::max(highest, points.back().y);
        }
        const int top = std::max(0, static_cast<int>(lowest)), bottom = std::min(size - 1, static_cast<int>(highest));
        for (int row = top; row <= bottom; ++row) {
            covered.assign(static_cast<std::size_t>(size), 0);
            for (int line = 0; line < Lines; ++line) {
                // The four lines lie at 0.125, 0.375, 0.625 and 0.875 of the row, and each can add
                // a quarter of a pixel's cover.
                const float y = static_cast<float>(row) + (static_cast<float>(line) + 0.5f) / Lines;
                crossed.clear();
                for (std::size_t i = 0; i < points.size(); ++i) {
                    const Vec2 a = points[i], b = points[(i + 1) % points.size()];
                    // An edge counts if just one of its ends is at or above the line. A corner
                    // exactly on the line is thus not counted twice by an edge passing through it,
                    // and level edges drop out before they could divide by zero.
                    if ((a.y <= y) != (b.y <= y)) crossed.push_back(a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y));
                }
                std::sort(crossed.begin(), crossed.end());
                // Sorted crossings pair up as entering and leaving. Where an outline overlaps
                // itself, the doubly covered part stays open.
                for (std::size_t i = 0; i + 1 < crossed.size(); i += 2)
                    Cover(crossed[i], crossed[i + 1], 1.0f / Lines);
            }
            // The row is blended once, after all four lines have added their shares; blending line
            // by line would let the old colour show through full cover.
            Blend(row, color);
        }
    }

    void Line(Vec2 a, Vec2 b, float width, Color color) {
        // The outline runs round the tip at `b` from right to left, then round the tail at `a`
        // from left to right. Each end reaches half the width beyond its point, so streets that
        // share a crossing join without a notch.
        const Vec2 along = Direction(a, b), aside = LeftOf(along) * (width / 2);
        Outline stroke; // with round ends
        for (int i = 0; i <= 8; ++i) {
            const float turn = engine::Pi * static_cast<float>(i) / 8;
            stroke.push_back(b + aside * -std::cos(turn) + along * (std::sin(turn) * width / 2));
        }
        for (int i = 0; i <= 8; ++i) {
            const float turn = engine::Pi * static_cast<float>(i) / 8;
            stroke.push_back(a + aside * std::cos(turn) - along * (std::sin(turn) * width / 2));
        }
        Fill(stroke, color);
    }

    std::shared_ptr<Texture> Take() {
        // The texture is moved out, so the chart can't be drawn on after this.
        texture->keepsPixels = false;
        texture->Changed();
        return std::move(texture);
    }

private:
    void Cover(float from, float to, float share) {
        // Cutting the span to the picture keeps the index below within the row; a span wholly
        // outside gives no steps. From 2.3 to 4.6 with a share of 0.25, pixels 2, 3 and 4 get
        // 0.175, 0.25 and 0.15.
        from = std::max(from, 0.0f);
        to = std::min(to, static_cast<float>(size));
        for (int x = static_cast<int>(from); static_cast<float>(x) < to; ++x) {
            const float left = std::max(from, static_cast<float>(x)), right = std::min(to, static_cast<float>(x + 1));
            covered[static_cast<std::size_t>(x)] += (right - left) * share;
        }
    }

    void Blend(int row, Color color) {
        std::uint8_t *pixel =
            texture->Pixels().data() + static_cast<std::size_t>(row) * static_cast<std::size_t>(size) * 4;
        for (float part : covered) {
            if (part > 0) {
                const float values[]{color.r, color.g, color.b};
                for (int i = 0; i < 3; ++i) {
                    const float before = pixel[i];
                    // Summed shares can come out slightly above 1, hence the limit. Adding 0.5
                    // rounds to the nearest value instead of down.
                    pixel[i] =
                        static_cast<std::uint8_t>(before + (values[i] * 255 - before) * std::min(part, 1.0f) + 0.5f);
                }
                pixel[3] = 255;
            }
            pixel += 4;
        }
    }

    int size;
    float scale; // pixels for a metre
    std::shared_ptr<Texture> texture;
    // Working space, kept between calls to save allocations: the cover of the current row, and the
    // x of each crossing on the current line.
    std::vector<float> covered, crossed;
};

// A use without its own case shows as built land.
Color ColorOf(BlockUse use) {
    switch (use) {
    case BlockUse::Terraces:
    case BlockUse::Suburb:
    case BlockUse::Park:
    case BlockUse::Meadow:
        return Lawn;
    case BlockUse::Woods:
        return Wood;
    case BlockUse::Square:
        return Paved;
    default:
        return Built;
    }
}

// `half` holds half the width and half the height, so LakeSize is measured from the lake's middle
// to its shore.
Outline Oval(Vec2 middle, Vec2 half) {
    Outline oval;
    for (int i = 0; i < 48; ++i) {
        const float turn = 2 * engine::Pi * static_cast<float>(i) / 48;
        oval.push_back(middle + half * Vec2(std::cos(turn), std::sin(turn)));
    }
    return oval;
}

void DrawLand(Chart &chart, const City &city) {
    Outline island;
    for (const ShorePoint &point : ThePlan().shore)
        island.push_back(point.point);
    chart.Fill(island, Lawn);
    for (const Block &block : city.network.blocks)
        chart.Fill(block.ground, ColorOf(block.use));
    for (const Ground &ground : city.ground) {
        const bool rim = ground.surface == Surface::Sand || ground.surface == Surface::Rock ||
                         ground.surface == Surface::Quay || ground.surface == Surface::Planks;
        if (!rim) continue;
        const Vec2 middle = FromAbove(MiddleOf(ground.shape));
        Outline outline; // a little larger, so that no seam shows between neighbours
        for (const GroundPoint &point : ground.shape) {
            const Vec2 place = FromAbove(point.position);
            // Each corner moves 0.7 metres away from the middle, so neighbours overlap along their
            // common edge; the later one in `city.ground` lies on top.
            outline.push_back(place + Direction(middle, place) * 0.7f);
        }
        chart.Fill(outline, ground.surface == Surface::Sand ? Sand : ground.surface == Surface::Rock ? Rocks : Quays);
    }
    // The lake follows the blocks, or the ground around it would cover it.
    chart.Fill(Oval(LakeMiddle, LakeSize), Pool);
}

void DrawStreets(Chart &chart, const Network &network) {
    struct Pen {
        StreetKind kind;
        float width; // metres: wider than they are, to be seen at a glance
        Color color;
    };
    constexpr float Edge = 2.6f;
    constexpr Pen Pens[]{{StreetKind::Shore, 4, Footway}, {StreetKind::Path, 4, Footway},
        {StreetKind::Alley, 8, SideRoad}, {StreetKind::Lane, 9, SideRoad}, {StreetKind::Quiet, 11, SideRoad},
        {StreetKind::Traffic, 16, MainRoad}};
    // `wider` is shared by both sides: a street of 16 metres with an edge of 2.6 is drawn 18.6
    // wide and shows 1.3 on each side.
    const auto draw = [&](const Pen &pen, float wider, Color color) {
        for (const Side &side : network.sides) {
            if (side.kind != pen.kind || side.from > side.to) continue; // once for both sides
            chart.Line(network.crossings[static_cast<std::size_t>(side.from)].place,
                network.crossings[static_cast<std::size_t>(side.to)].place, pen.width + wider, color);
        }
    };
    // All casings come before any street's own colour. Street by street, the casing of one would
    // cut across another where they meet.
    for (const Pen &pen : Pens)
        if (pen.kind != StreetKind::Path && pen.kind != StreetKind::Shore) draw(pen, Edge, Casing);
    // The order of Pens is the rank: footways lie lowest and traffic streets on top at crossings.
    for (const Pen &pen : Pens)
        draw(pen, 0, pen.color);
}

void DrawBuildings(Chart &chart, const City &city) {
    for (const Building &building : city.buildings)
        for (const Massing &part : building.parts)
            chart.Fill(part.area.Corners(), Roofs);
    for (const House &house : city.houses)
        for (const Massing &part : house.parts)
            chart.Fill(part.area.Corners(), Roofs);
    // Open buildings come last, so their colour wins where areas overlap.
    for (const OpenBuilding &building : city.openBuildings)
        chart.Fill(building.area.Corners(), Landmarks);
}

}

std::shared_ptr<Texture> DrawMap(int pixels) {
    const City &city = TheCity();
    Chart chart(pixels);
    chart.Fill({MapLow, {MapHigh.x, MapLow.y}, MapHigh, {MapLow.x, MapHigh.y}}, MapSea);
    DrawLand(chart, city);
    DrawStreets(chart, city.network);
    DrawBuildings(chart, city);
    const PierPlan &pier = ThePlan().pier;
    // `pier.half` is half the width, while Line takes the whole.
    chart.Line(pier.from, pier.from + pier.out * pier.length, pier.half * 2, Paved);
    return chart.Take();
}

/// Each where the most of it can be read beside the others.
const std::vector<MapName> &MapNames() {
    // Built at the first call and kept, so the reference stays valid. Larger y is higher on the
    // map: City Park stands 50 metres above the lake's middle.
    static const std::vector<MapName> names{{"Old Town", {95, 610}, true}, {"Terraces", {-318, 470}, true},
        {"Centre", {95, 364}, true}, {"City Park", LakeMiddle + Vec2(0, 50), false}, {"Suburb", {408, 384}, true},
        {"Market", {124, -78}, true}, {"Heights", {500, -82}, true}, {"Mansion", {372, -240}, false},
        {"Docks", {-262, -190}, true}, {"Seaside", {60, -236}, true}};
    return names;
}

}
