/*
 * Furnishes a company's offices and the two police stations through a long run of drawing calls to
 * one Decor. Both functions start with the shell and the lamps, go on with fixed places and the
 * pieces the plan marks by letter, and end with wall trimmings and cameras. They share the Decor's
 * current frame: StandAt, StandOn or ForEach puts it somewhere and the shapes after it are
 * measured from there, so a group of shapes can't be moved without the call that placed it. Tests
 * on column and row decide which zone a place belongs to. Variation comes from the Decor's dice.
 */
#include "content/businesses/trimmings.h"
#include "core/businesses.h"

#include <array>
#include <cmath>

/// Blue Corp and the police stations.
namespace content {

// The test column < 10 && row < 8 marks the server room. It stands here three times, for the
// shell, the lamps and the trimmings, and the three must change together, or a place gets the
// floor of one room and the lamps of another.
void FurnishBlueCorp(Decor &d) {
    constexpr Color blue{0.12f, 0.45f, 1}, white{0.95f, 0.97f, 1}, cyan{0.25f, 0.90f, 1};
    const Tone whiteTone{white, Picture::Plain, Stuff::Polished},
        line{{0.20f, 0.62f, 1}, Picture::Plain, Stuff::Glowing};
    // These have to be static: the lambda given to BuildShell captures nothing and returns
    // references to them. They are built once, on the first call.
    static const Shell hall{{{0.74f, 0.83f, 0.94f}, Picture::IceFloor, Stuff::Polished},
        {{0.58f, 0.70f, 0.88f}, Picture::Plain, Stuff::Polished}, {white}, {white, Picture::Panels}, 1.05f,
        {0.20f, 0.48f, 0.90f}},
        servers{{{0.10f, 0.13f, 0.19f}, Picture::IceFloor, Stuff::Polished}, {{0.09f, 0.11f, 0.17f}},
            {{0.07f, 0.09f, 0.14f}}, {{0.06f, 0.07f, 0.11f}}, 1.0f, {0.05f, 0.30f, 0.50f}};
    d.air = {0.44f, 0.47f, 0.53f};
    d.BuildShell([](float column, float row) -> const Shell & { return column < 10 && row < 8 ? servers : hall; },
        {{0.80f, 0.92f, 1}, Picture::Plain, Stuff::Glowing});

    // Strips of light along the edges, as if drawn with a ruler
    const float top = d.building.plan->height;
    // The callback moves the frame to the lamp's place first, since the offsets below count from
    // there. In the server room it returns early, so that room gets a faint cyan light and no
    // glowing strip. The strips elsewhere reach from 0.045 below the ceiling to 0.005 above it,
    // which leaves no gap.
    HangLamps(d, [&](float column, float row) {
        d.StandAt(column, row);
        if (column < 10 && row < 8) {
            d.Light({0, 2.6f, 0}, cyan, 0.20f, 4.5f);
            return;
        }
        d.Box({0, top - 0.02f, 0}, {3.4f, 0.05f, 0.07f}, {white, Picture::Plain, Stuff::Glowing});
        d.Light({0, top - 0.5f, 0}, {0.93f, 0.97f, 1}, 0.85f, 5.6f);
    });
    d.StandAt(12.5f, 13.9f); // the blue line from the door to the glass
    d.Top({0, 0.008f, 0}, {0.16f, 5.0f}, line);
    d.StandAt(8.3f, 9.6f);
    d.Top({0, 0.008f, 0}, {10.2f, 0.16f}, line);
    d.StandAt(12.5f, 10.5f);
    // Lies at 0.009 where the other two strips lie at 0.008. Two flat faces at the same height
    // would flicker where they overlap.
    d.Top({0, 0.009f, 0}, {0.16f, 2.3f}, line);

    ForEach(d, 'R', [&](Vec2 half, int) { // thousands of small lamps
        // One rack for each cell of the fitting's width. Rounding absorbs small float errors and
        // max keeps at least one. A fitting three cells wide gives 3, with centres at -Cell, 0 and
        // Cell.
        const int racks = std::max(1, static_cast<int>(std::lround(half.x * 2 / Cell)));
        d.Block(
            {0, 0, 0}, {half.x * 2 - 0.14f, 2.15f, 0.80f}, {{0.10f, 0.12f, 0.17f}, Picture::Plain, Stuff::Polished});
        for (int i = 0; i < racks; i++) {
            const float x = -half.x + Cell * (static_cast<float>(i) + 0.5f);
            for (float side : {0.0f, 180.0f})
                d.Within({x, 0, 0}, side, [&] {
                    // Drawn twice, turned by 0 and by 180 degrees about the rack's centre, so one
                    // offset serves front and back. The cabinet is 0.80 deep, its faces are at
                    // 0.40, and the panel floats 0.01 in front of them.
                    d.Panel({0, 1.08f, -0.41f}, {Cell - 0.20f, 2.0f}, {{1, 1, 1}, Picture::Rack, Stuff::Glowing});
                });
        }
        for (float side : {-0.95f, 0.95f})
            d.Light({0, 1.2f, side}, cyan, 0.50f, 2.8f);
        for (float side : {-0.43f, 0.43f})
            d.Box({0, 0.03f, side}, {half.x * 2 - 0.16f, 0.03f, 0.02f}, {cyan, Picture::Plain, Stuff::Glowing});
        // Cold fog along the floor
        for (float height : {0.08f, 0.18f})
            d.Mist({0, height, 0}, {half.x * 2 + 1.6f, 2.9f}, {0.45f, 0.80f, 1, 0.11f});
    });
    for (const Fitting &fitting : d.building.fittings) {
        if (fitting.kind != 'E') continue;
        d.StandOn(fitting);
        // Column 3 of the frame is its position, which StandOn has just set. It must be read
        // before the branch below, because that calls StandAt and moves the frame away.
        const Vec3 place(d.frame[3]);
        // front() needs at least one spot of this name, so a plan with an 'E' fitting must also
        // have the spot.
        const Vec3 console = d.building.SpotsNamed("startHackingObjective").front().position;
        if (Distance(Flat(place), Flat(console)) <
            2.5f) { // stands for the two consoles, which carry screens of their own
            // From here the desk is placed by column and row, not by the fitting. Moving the
            // fitting a little in the plan leaves the desk where it is; moving it 2.5 or more from
            // the console turns it into a screen on a stand.
            d.StandAt(9, 5.5f, 90);
            d.Block({0, 0, 0.12f}, {2.2f, 0.86f, 0.50f}, {{0.14f, 0.17f, 0.23f}, Picture::Plain, Stuff::Polished});
            d.Box({0.6f, 0.90f, -0.18f}, {0.9f, 0.04f, 0.42f}, {{0.20f, 0.24f, 0.32f}}, {-14, 0, 0});
            d.Within({0.6f, 0.925f, -0.18f}, 0, [&] {
                d.Top(Zero, {0.78f, 0.30f}, {{0.7f, 0.95f, 1}, Picture::Keypad, Stuff::Glowing});
            });
            d.Box({0, 1.35f, 0.22f}, {2.24f, 1.15f, 0.14f}, {{0.10f, 0.12f, 0.17f}});
            d.Light({0.3f, 1.4f, -0.8f}, cyan, 1.1f, 3.2f);
        } else { // screens on stands, with the logo
            d.Block({0, 0, 0.1f}, {0.9f, 0.10f, 0.5f}, whiteTone);
            d.Box({0, 1.05f, 0.1f}, {0.96f, 1.75f, 0.12f}, whiteTone);
            // The stand's front face is at 0.1 - 0.06 = 0.04, so both panels sit at 0.03, just
            // before it. At 0.04 they would share a plane with the face and flicker.
            d.Panel({0, 1.15f, 0.03f}, {0.86f, 0.86f}, {{1, 1, 1}, Picture::Logo, Stuff::Glowing});
            d.Panel({0, 0.48f, 0.03f}, {0.86f, 0.40f}, {{1, 1, 1}, Picture::Screen, Stuff::Glowing});
            d.Light({0, 1.2f, -0.7f}, blue, 0.5f, 2.5f);
        }
    }
    const auto reception = [&](Vec2 half, int) { // cut from a single white block
        // Counter draws the body and hands back where it starts and ends along x, as ends.x and
        // ends.y. The middle of the two places a light strip and their difference is its length.
        const Vec2 ends = Counter(d, half, whiteTone, whiteTone);
        d.Box({(ends.x + ends.y) / 2, 0.10f, -0.385f}, {ends.y - ends.x, 0.04f, 0.02f}, line);
        d.Box({(ends.x + ends.y) / 2, 0.82f, -0.385f}, {ends.y - ends.x, 0.03f, 0.02f}, line);
        // Starts 0.6 in from the end and goes on in steps of 1.2. A counter from -3 to 3 gets five
        // monitors, at -2.4, -1.2, 0, 1.2 and 2.4.
        for (float x = ends.x + 0.6f; x < ends.y; x += 1.2f)
            Monitor(d, {x, 1.045f, 0.1f}, 180, Picture::Screen);
    };
    ForEach(d, 'C', reception);
    ForEach(d, 'D', reception);
    // The wall of screens behind it
    d.StandAt(9, 11.12f);
    // Two rows of four: i % 4 is the column and i / 4 the row. Centres are 0.98 apart and the
    // cases 0.96 wide, which leaves a joint of 0.02 between them.
    for (int i = 0; i < 8; i++)
        d.Within(
            {-0.3f + 0.98f * static_cast<float>(i % 4) - 1.4f, 2.0f + 0.98f * static_cast<float>(i / 4), 0}, 0, [&] {
                d.Box({0, 0, -0.03f}, {0.96f, 0.96f, 0.06f}, Dark);
                // The case ends at -0.06, so the picture hangs 0.005 before it. Screens 1 and 6
                // carry the logo: second from the left in the lower row, third in the upper one.
                d.Panel({0, 0, -0.065f}, {0.90f, 0.90f},
                    {{1, 1, 1}, i == 1 || i == 6 ? Picture::Logo : Picture::Screen, Stuff::Glowing});
            });
    d.Light({0, 2.4f, -1.0f}, blue, 0.9f, 4.5f);
    d.StandAt(17, 11.12f);
    d.Panel({1.2f, 2.9f, 0}, {4.2f, 0.9f}, {{1, 1, 1}, Picture::CorpWord, Stuff::Glowing});

    // What the company is proud of, along the gallery and in the foyer
    const auto display = [&](float x, Picture picture) {
        // Draws at x along whatever wall the frame stands at, so StandAt has to come before a call
        // to display.
        d.Box({x, 1.95f, 0.02f}, {1.78f, 1.18f, 0.06f}, whiteTone);
        d.Panel({x, 1.95f, -0.015f}, {1.66f, 1.06f}, {{1, 1, 1}, picture, Stuff::Glowing});
        d.Box({x, 1.28f, -0.02f}, {1.78f, 0.03f, 0.05f}, line);
        d.Light({x, 1.9f, -0.8f}, blue, 0.6f, 2.8f);
    };
    d.StandAt(4.8f, 10.88f, 180);
    // Centres the four on the frame: 2.5 * (i - 1.5) gives -3.75, -1.25, 1.25 and 3.75. Even ones
    // show the rack, odd ones the screen.
    for (int i = 0; i < 4; i++)
        display(2.5f * (static_cast<float>(i) - 1.5f), i % 2 ? Picture::Screen : Picture::Rack);
    d.StandAt(17, 10.88f, 180);
    display(-1.3f, Picture::Screen);
    display(1.3f, Picture::Rack);
    d.StandAt(24.88f, 14, 90);
    d.Disc({0, 2.3f, 0}, 1.05f, {{1, 1, 1}, Picture::Logo, Stuff::Glowing});
    d.Light({0, 2.2f, -1}, blue, 1.0f, 4.5f);

    int planters = 0;
    ForEach(d, 'H', [&](Vec2 half, int number) {
        planters = number;
        const float wide = half.x * 2 - 0.3f;
        d.Soft({0, 0.26f, 0}, {wide, 0.52f, 0.78f}, 0.03f, whiteTone);
        d.Box({0, 0.03f, -0.40f}, {wide, 0.03f, 0.02f}, line);
        // Plants stand 0.22 apart, each shifted and tinted by the dice. The dice are shared by the
        // whole building, so a draw added or removed here changes the random values of what is
        // drawn later.
        for (float x = -wide / 2 + 0.2f; x < wide / 2; x += 0.22f)
            d.Turned({x, 0.5f, d.dice.Real(-0.2f, 0.2f)}, {{0.14f, 0}, {0.20f, 0.22f}, {0.05f, 0.52f}, {0, 0.56f}}, 6,
                {Color{0.24f, 0.58f, 0.34f} * d.dice.Real(0.85f, 1.2f)});
    });
    ForEach(d, 'I', [&](Vec2, int) {
        // The pillar is 0.62 wide, so its sides are at 0.31. The light strips are 0.02 wide and
        // centred on 0.32, which puts them on the outside of the sides.
        d.Block(Zero, {0.62f, top, 0.62f}, whiteTone);
        for (float side : {-1.0f, 1.0f})
            d.Box({side * 0.32f, top / 2, 0}, {0.02f, top, 0.05f}, line);
    });
    ForEach(d, 'B', [&](Vec2 half, int) { Sofa(d, half, {0.78f, 0.83f, 0.90f}); });
    ForEach(d, 'P', [&](Vec2, int) { Palm(d, white); });
    ForEach(d, 'K', [&](Vec2 half, int) {
        Desk(d, half, white, {0.72f, 0.80f, 0.90f});
        Chair(d, {-0.1f, 0, 0.74f}, 0, blue * 0.9f);
    });
    ForEach(d, 'L', [&](Vec2 half, int) { Cabinet(d, half, white, Picture::Binders); });
    ForEach(d, 'T', [&](Vec2 half, int) {
        d.Soft({0, 0.74f, 0}, {half.x * 2 - 0.2f, 0.05f, half.y * 2 - 0.1f}, 0.02f, whiteTone);
        d.Block({0, 0, 0}, {half.x, 0.72f, 0.4f}, {{0.72f, 0.80f, 0.90f}});
        for (float x : {-half.x * 0.5f, half.x * 0.5f})
            Chair(d, {x, 0, -half.y - 0.1f}, 180, {0.30f, 0.42f, 0.62f});
    });
    // Oak beside the sign, round rugs, and rings of warm light over them
    const Tone oak{{0.70f, 0.50f, 0.32f}};
    // Fills a stretch of wall with slats 0.13 apart and 0.06 wide, from the first position up to
    // the last that still fits. From 1.3 to 2.3 makes eight, the last at 2.21. The frame must
    // already stand at the wall.
    const auto slats = [&](float from, float to) {
        for (float x = from; x <= to; x += 0.13f)
            d.Soft({x, top / 2, -0.035f}, {0.06f, top, 0.07f}, 0.012f, {oak.color * d.dice.Real(0.9f, 1.08f)});
    };
    d.StandAt(17, 11.12f);
    // The sign on this wall is centred on 1.2 and 4.2 wide, so it runs from -0.9 to 3.3. The two
    // stretches stop short of it on both sides; a wider sign needs other limits here.
    slats(3.6f, 6.2f);
    slats(-2.3f, -1.25f);
    d.StandAt(24.88f, 14, 90);
    // The round logo on this wall has a radius of 1.05, and the slats keep clear of it by starting
    // at 1.3 on either side.
    slats(1.3f, 2.3f);
    slats(-2.3f, -1.3f);
    for (const auto &[column, row, size] : {std::tuple{20.6f, 14.5f, 1.55f}, {9.0f, 15.0f, 1.2f}}) {
        d.StandAt(column, row);
        // Rises by 0.003 before each ring of the rug is drawn, giving 0.009, 0.012 and 0.015. The
        // widest ring comes first and lowest, so the smaller ones leave its rim in sight. A ring
        // swells by just 0.0005 towards its middle and can't poke through the next.
        float high = 0.006f;
        for (const auto &[share, color] : {std::pair{1.0f, Color{0.14f, 0.28f, 0.58f}},
                 {0.86f, Color{0.90f, 0.90f, 0.88f}}, {0.55f, Color{0.34f, 0.56f, 0.86f}}})
            d.Turned({0, high += 0.003f, 0}, {{size * share, 0}, {0, 0.0005f}}, 28, {color});
        for (const auto &[radius, below, x] : {std::tuple{0.85f, 0.75f, 0.0f}, {0.55f, 0.50f, 0.45f}}) {
            // The smaller ring hangs higher than the large one, 0.50 below the ceiling against
            // 0.75, and 0.45 to the side.
            const float y = top - below;
            // The outline returns to its first point, which closes the section into a band 0.03
            // wide and 0.05 high. Without the last point the inner side would stay open.
            d.Turned({x, y, 0},
                {{radius - 0.03f, 0}, {radius, 0}, {radius, 0.05f}, {radius - 0.03f, 0.05f}, {radius - 0.03f, 0}}, 28,
                {{1, 0.88f, 0.66f}, Picture::Plain, Stuff::Glowing});
            for (int i = 0; i < 3; i++) {
                // Three wires, 120 degrees apart. They start at radius - 0.015, the middle of the
                // band, and meet in one point at the ceiling.
                const Vec3 out = FromAngles(0, 120.0f * static_cast<float>(i), 0) * Vec3(radius - 0.015f, 0, 0);
                d.Rod(Vec3(x, y + 0.05f, 0) + out, {x, top, 0}, 0.004f, Steel, 3);
            }
        }
        d.Light({0, top - 1.1f, 0}, WarmLight, 0.8f, 4.5f);
    }

    // TrimWalls gets pointers to these lists from a lambda that captures nothing, hence static
    // storage.
    static const Trimmings bright{Framed(Picture::Chart, {1.3f, 0.9f}, whiteTone), PottedPlant(whiteTone),
        Framed(Picture::Shapes, {1.1f, 0.85f}, whiteTone), WaterCooler(), WallClock(),
        Framed(Picture::CityMap, {1.3f, 0.9f}, whiteTone), FilingCabinet({0.80f, 0.86f, 0.94f}), Extinguisher()},
        cold{FuseBox(), Extinguisher(), Pipes()};
    TrimWalls(d, [](float column, float row) { return column < 10 && row < 8 ? &cold : &bright; });
    CeilingCamera(d, 1.3f, 9.2f, -40);
    CeilingCamera(d, 23.7f, 12.3f, 40);
}

// Used for the rearmost rooms and for the pillars, so the two match.
constexpr Tone BareConcrete{{0.60f, 0.60f, 0.58f}, Picture::Concrete};

/// Of the hall, the squad room, the cells and what lies behind them.
static std::array<Shell, 4> StationShells(Color paint) {
    // The order of the four shells is the order of the numbers that room() returns in
    // FurnishPoliceStation: 0 hall, 1 squad room, 2 cells, 3 behind them. The paint colours the
    // hall's walls and, darkened to 0.7, goes into the first two shells; the last two are the same
    // in both stations.
    constexpr Color yellowed{0.93f, 0.90f, 0.78f};
    constexpr Tone ceiling{{0.86f, 0.86f, 0.82f}, Picture::Acoustic}, bare = BareConcrete;
    return {Shell{{{0.66f, 0.70f, 0.70f}, Picture::Linoleum, Stuff::Polished}, {paint}, {yellowed}, ceiling, 1.25f,
                paint * 0.7f},
        Shell{{{0.60f, 0.48f, 0.36f}, Picture::Parquet}, {{0.50f, 0.36f, 0.25f}, Picture::Wainscot}, {yellowed},
            ceiling, 1.2f, paint * 0.7f},
        Shell{{{0.52f, 0.55f, 0.58f}, Picture::Concrete, Stuff::Polished}, {{0.50f, 0.55f, 0.60f}},
            {{0.72f, 0.74f, 0.74f}}, {{0.62f, 0.64f, 0.65f}}, 1.25f, {0.32f, 0.35f, 0.38f}},
        Shell{bare, bare, bare, {{0.42f, 0.42f, 0.42f}, Picture::Concrete}, 1.2f, {0.45f, 0.14f, 0.12f}}};
}

// Serves both stations. They share the layout and nearly all the furniture, and differ in the
// paint of the shells and the colour of the lockers.
void FurnishPoliceStation(Decor &d) {
    const bool second = d.building.business == business::StationB;
    // Both sets are built on the first call, whichever station it is for, because a static is set
    // up once and could not follow the value of second.
    static const std::array<Shell, 4> first = StationShells({0.36f, 0.50f, 0.66f}),
                                      other = StationShells({0.20f, 0.40f, 0.32f});
    const auto &shells = second ? other : first;
    d.air = {0.40f, 0.41f, 0.42f};
    // The deeper one gets, the harder it becomes: wood, then steel, then bare concrete
    const auto room = [](float column, float row) {
        // Tested from the back of the building forwards. Column 16, row 16 gives 1, the squad
        // room, but column 5 in the same row gives 0, as does column 16 in row 20. The result is
        // an index into the shells and the trimmings, so a fifth zone needs an entry in both.
        return row < 8 ? 3 : row < 14 ? 2 : row < 19 && column > 7 && column < 26 ? 1 : 0;
    };
    d.BuildShell(
        [&](float column, float row) -> const Shell & { return shells[static_cast<std::size_t>(room(column, row))]; },
        {{0.78f, 0.86f, 0.92f}, Picture::Plain, Stuff::Glowing});
    HangLamps(d, [&](float column, float row) {
        // Leaves the middle of the rearmost rows dark; the single light set near the end of this
        // function stands in for these lamps.
        if (row < 4 && column > 7 && column < 26) return; // one swinging lamp instead
        const int kind = room(column, row);
        if (kind == 3) {
            d.StandAt(column, row);
            const float top = d.building.plan->height;
            d.Ball({0, top - 0.06f, 0}, 0.10f, {{1, 0.16f, 0.10f}, Picture::Plain, Stuff::Glowing});
            // The red light alone would drown the other colours, so a weak cold one shares its
            // place.
            d.Light({0, top - 0.3f, 0}, {1, 0.30f, 0.22f}, 0.85f, 5);
            d.Light({0, top - 0.3f, 0}, ColdLight, 0.22f, 5);
        } else
            Tube(d, column, row, kind == 1 ? Color{1, 0.95f, 0.84f} : Color{0.92f, 0.98f, 0.98f},
                kind == 2 ? 0.55f : 0.68f, 5.4f);
    });

    ForEach(d, 'C', [&](Vec2 half, int number) {
        const bool front = number == 1; // the longest one, in the hall
        const Vec2 ends = Counter(d, half, {front ? Color{0.52f, 0.36f, 0.24f} : SteelGrey, Picture::Wainscot},
            {front ? Color{0.34f, 0.22f, 0.15f} : DarkGrey, Picture::Plain, Stuff::Polished});
        // A monitor every 1.9 with papers 0.6 beside it. A counter from -3 to 3 gets three pairs,
        // with monitors at -2.1, -0.2 and 1.7.
        for (float x = ends.x + 0.9f; x < ends.y; x += 1.9f) {
            Monitor(d, {x, 1.045f, 0.08f});
            d.Top({x + 0.6f, 1.048f, 0}, {0.5f, 0.5f}, {{1, 1, 1}, Picture::Papers}, 14);
        }
    });
    d.StandAt(16.5f, 19.2f); // the enamel badge over the front desk
    // The profile is turned around an upright axis; tilting by -90 degrees makes it face into the
    // room. Its front then ends at -0.02 - 0.08 = -0.10, and the badge picture lies at -0.11, just
    // wide enough to cover the inner rim.
    d.Turned({0, 2.95f, -0.02f}, {{0.62f, 0}, {0.62f, 0.06f}, {0.56f, 0.08f}}, 20, BrassTone, {-90, 0, 0});
    d.Disc({0, 2.95f, -0.11f}, 0.57f, {{1, 1, 1}, Picture::Badge});
    d.Light({0, 2.9f, -1.0f}, WarmLight, 1.0f, 2.8f);
    for (float x : {-3.2f, 3.2f})
        d.Panel({x, 3.1f, -0.02f}, {1.9f, 0.5f}, {{1, 1, 1}, Picture::PoliceWord, Stuff::Glowing});
    for (auto [column, turned] : {std::pair{7.12f, 270.0f}, {25.88f, 90.0f}}) { // wanted posters
        d.StandAt(column, 21.6f, turned);
        // Four across and two high. Steps of 0.63 and 0.80 against sheets of 0.52 by 0.70 leave
        // gaps of about 0.1.
        for (int i = 0; i < 8; i++)
            d.Panel({-0.95f + 0.63f * static_cast<float>(i % 4), 1.50f + 0.80f * static_cast<float>(i / 4), -0.02f},
                {0.52f, 0.70f}, {{1, 1, 1}, Picture::Wanted});
    }
    d.StandAt(8, 14.12f); // the board with photographs and red thread
    // The halves are 1.8 wide with centres 1.8 apart, so they meet at 5.2 and look like one board.
    for (float x : {4.3f, 6.1f})
        d.Panel({x, 1.95f, -0.02f}, {1.8f, 1.4f}, {{1, 1, 1}, Picture::Board});
    d.StandAt(20.8f, 14.12f);
    d.Panel({0, 1.95f, -0.02f}, {2.4f, 1.4f}, {{0.95f, 0.98f, 1}, Picture::Papers});

    ForEach(d, 'K', [&](Vec2 half, int number) {
        Desk(d, half, {0.60f, 0.44f, 0.30f}, {0.45f, 0.48f, 0.52f});
        Chair(d, {d.dice.Real(-0.3f, 0.2f), 0, 0.74f}, d.dice.Real(-40, 40), {0.20f, 0.26f, 0.36f});
        if (number % 3 == 0) DeskLamp(d, {half.x - 0.5f, 0.765f, 0.1f}, {0.95f, 0.80f, 0.40f});
    });
    ForEach(d, 'T', [&](Vec2 half, int) {
        // The plate spans 0.725 to 0.775. The legs end at 0.73, a little inside it, so no gap
        // shows, and stand 0.10 in from its edges.
        d.Box({0, 0.75f, 0}, {half.x * 2 - 0.3f, 0.05f, half.y * 2 - 0.3f},
            {{0.62f, 0.66f, 0.70f}, Picture::Plain, Stuff::Polished});
        for (float side : {-1.0f, 1.0f})
            for (float end : {-1.0f, 1.0f})
                d.Rod({side * (half.x - 0.25f), 0, end * (half.y - 0.25f)},
                    {side * (half.x - 0.25f), 0.73f, end * (half.y - 0.25f)}, 0.025f, Steel);
        Chair(d, {0, 0, -half.y - 0.05f}, 180, {0.30f, 0.34f, 0.40f});
        // The coffee machine with its tower of cups stands on the first of them.
        d.Within({-half.x + 0.5f, 0.775f, 0.05f}, 0, [&] {
            // Within has moved the origin to the table's surface at 0.775, so heights in this
            // block count from the table and not from the floor.
            d.Soft({0, 0.20f, 0.06f}, {0.34f, 0.40f, 0.20f}, 0.025f,
                {{0.24f, 0.25f, 0.28f}, Picture::Plain, Stuff::Polished});
            d.Soft({0, 0.34f, -0.06f}, {0.34f, 0.12f, 0.18f}, 0.025f,
                {{0.24f, 0.25f, 0.28f}, Picture::Plain, Stuff::Polished});
            d.Box({0, 0.015f, -0.06f}, {0.30f, 0.03f, 0.20f}, Steel);
            d.Rod({0, 0.28f, -0.07f}, {0, 0.23f, -0.07f}, 0.02f, Steel);
            d.Turned({0, 0.03f, -0.07f}, {{0.05f, 0}, {0.062f, 0.08f}, {0.045f, 0.13f}}, 10,
                {{0.20f, 0.11f, 0.07f}, Picture::Plain, Stuff::Polished});
            d.Ball({0.12f, 0.35f, -0.15f}, 0.012f, {{0.3f, 1, 0.4f}, Picture::Plain, Stuff::Glowing});
        });
        // Cups are 0.07 high but stacked 0.055 apart, so each sits 0.015 inside the one below.
        for (int i = 0; i < 6; i++)
            d.Turned({-half.x + 0.85f, 0.775f + 0.055f * static_cast<float>(i), 0}, {{0.030f, 0}, {0.040f, 0.07f}}, 8,
                {{0.95f, 0.95f, 0.93f}});
    });
    ForEach(d, 'H', [&](Vec2 half, int) {
        const float wide = half.x * 2 - 0.3f;
        const Vec3 place(d.frame[3]);
        // Sandbags need all three: close to the middle of row 6, inside the building's area, and
        // more than 5 behind its centre towards the back. A divider that misses one of them
        // becomes a steel one.
        const bool sandbags = Distance(Flat(place), Flat(d.building.OnLetter(16.5f, 6).position)) < 12 &&
                              d.building.area.Contains({place.x, place.z}) &&
                              glm::dot(Vec2(place.x, place.z) - d.building.area.centre, d.building.area.Back()) > 5;
        if (!sandbags) {
            d.Block(Zero, {wide - 0.06f, 0.10f, 0.50f}, Dark);
            d.Soft({0, 0.54f, 0}, {wide, 0.88f, 0.56f}, 0.02f, {SteelGrey * 0.9f, Picture::Plain, Stuff::Polished});
            // The body's faces are at 0.28 and the panels are centred at 0.29, so they stand out
            // by 0.025 on both sides.
            for (float side : {-0.29f, 0.29f}) // pressed panels
                for (float x = -wide / 2 + 0.36f; x < wide / 2 - 0.1f; x += 0.66f)
                    d.Soft({x, 0.54f, side}, {0.54f, 0.68f, 0.03f}, 0.012f,
                        {SteelGrey * 0.76f, Picture::Plain, Stuff::Polished});
            d.Soft({0, 1.01f, 0}, {wide + 0.06f, 0.07f, 0.68f}, 0.02f, Dark);
            return;
        }
        // Five layers, with odd ones shifted by 0.2 so the joints don't line up. A bag is 0.44
        // long and starts at x - 0.22, which centres it on x. Layers are 0.20 apart and bags up to
        // 0.24 thick, so they press into each other.
        for (int row = 0; row < 5; row++)
            for (float x = -wide / 2 + 0.24f + (row % 2 ? 0.2f : 0); x < wide / 2 - 0.1f; x += 0.46f)
                for (float z : {-0.18f, 0.18f})
                    d.Turned({x - 0.22f, 0.10f + 0.20f * static_cast<float>(row), z},
                        {{0.04f, 0}, {0.11f, 0.05f}, {0.12f, 0.22f}, {0.11f, 0.39f}, {0.04f, 0.44f}}, 7,
                        {Color{0.66f, 0.58f, 0.42f} * d.dice.Real(0.85f, 1.1f)}, {90, 90, 0});
    });
    ForEach(d, 'M', [&](Vec2 half, int) { // pallets; the money on them is a thing of its own
        const float wide = half.x * 2 - 0.28f, deep = half.y * 2 - 0.28f;
        for (float z : {-deep / 2 + 0.06f, 0.0f, deep / 2 - 0.06f})
            d.Block({0, 0, z}, {wide, 0.10f, 0.10f}, {{0.56f, 0.40f, 0.26f}});
        // The boards are 0.14 wide and 0.19 apart, and rest just above the three beams, whose tops
        // are at 0.10.
        for (float x = -wide / 2 + 0.07f; x < wide / 2; x += 0.19f)
            d.Box({x, 0.125f, 0}, {0.14f, 0.03f, deep}, {{0.66f, 0.49f, 0.32f}});
    });
    ForEach(d, 'S', [&](Vec2 half, int) { // boxes of evidence
        const float wide = half.x * 2 - 0.2f;
        for (int shelf = 0; shelf < 4; shelf++) {
            const float height = 0.10f + 0.50f * static_cast<float>(shelf);
            d.Box({0, height, 0.15f}, {wide, 0.03f, 0.60f}, Steel);
            // The top shelf, at 1.60, stays empty. The lower three are 0.50 apart, enough for
            // boxes of up to 0.34.
            if (shelf == 3) continue;
            for (float x = -wide / 2 + 0.24f; x < wide / 2 - 0.1f; x += 0.46f)
                if (!d.dice.Chance(15)) {
                    // The box stands on the shelf's upper side, half a thickness above its centre.
                    // About one place in seven is left free by the draw above.
                    d.Block({x, height + 0.015f, 0.15f}, {0.38f, d.dice.Real(0.22f, 0.34f), 0.46f},
                        {Color{0.72f, 0.56f, 0.38f} * d.dice.Real(0.85f, 1.1f)});
                    // The label reaches up to height + 0.18, and the lowest box ends at height +
                    // 0.235, so it fits whatever height the dice give.
                    d.Box({x, height + 0.14f, -0.085f}, {0.14f, 0.08f, 0.01f}, {{0.95f, 0.95f, 0.92f}});
                }
        }
        for (float x : {-wide / 2, wide / 2})
            d.Block({x, 0, 0.15f}, {0.04f, 1.64f, 0.58f}, Steel);
    });
    ForEach(d, 'L', [&](Vec2 half, int) {
        Cabinet(d, half, second ? Color{0.42f, 0.56f, 0.48f} : Color{0.46f, 0.58f, 0.72f}, Picture::Locker);
    });
    ForEach(d, 'B', [&](Vec2 half, int) {
        Bench(d, half, {0.58f, 0.42f, 0.28f});
        const Vec3 place(d.frame[3]);
        // Benches carry the same letter everywhere, so the ones in the cells are told by position:
        // within 1 of column 10.5 or 22.5 in row 10. A bench moved further than that in the plan
        // loses its cage.
        for (float column : {10.5f, 22.5f}) // the cells
            if (Distance(Flat(place), Flat(d.building.OnLetter(column, 10).position)) < 1) Cage(d, half);
    });
    d.StandAt(16.5f, 8.12f);
    d.Panel({0, 2.95f, -0.03f}, {1.9f, 0.55f}, {{1, 1, 1}, Picture::CellsWord, Stuff::Glowing});
    for (float column : {11.2f, 21.8f}) { // who has been here lately
        d.StandAt(column, 8.12f);
        for (int i = 0; i < 5; i++)
            d.Panel(
                {-1.3f + 0.65f * static_cast<float>(i), 1.9f, -0.01f}, {0.52f, 0.70f}, {{1, 1, 1}, Picture::Wanted});
    }
    ForEach(d, 'I', [&](Vec2, int) { Pillar(d, 0.34f, BareConcrete, {{0.5f, 0.5f, 0.5f}}, 10); });

    // The light of the one lamp over the money; it swings by itself
    d.StandAt(16.5f, 2.2f);
    const float top = d.building.plan->height;
    d.Light({0.08f, top - 1.1f, 0}, {1, 0.90f, 0.66f}, 2.6f, 9);
    d.StandAt(16.5f, 4.12f);
    d.Panel({0, 3.1f, -0.03f}, {2.4f, 0.6f}, {{1, 1, 1}, Picture::EvidenceWord, Stuff::Glowing});
    const Tone frame{{0.30f, 0.22f, 0.15f}};
    // Listed in the order of room(), as the shells are. The lists are static and filled once for
    // both stations, so nothing that depends on second may go in: the station furnished first
    // would decide it for the other.
    static const std::array<Trimmings, 4> trimmings{
        Trimmings{Sheet(Picture::Notice, {0.6f, 0.8f}), Framed(Picture::Badge, {0.8f, 0.8f}, frame),
            PottedPlant({SteelGrey}), Framed(Picture::CityMap, {1.2f, 0.9f}, Dark), WaterCooler(),
            Sheet(Picture::Wanted, {0.56f, 0.76f}), WallClock(), Bin(Steel), Extinguisher(),
            Framed(Picture::Harbour, {1.1f, 0.8f}, frame)},
        Trimmings{Framed(Picture::CityMap, {1.5f, 1.1f}, Dark), FilingCabinet({0.45f, 0.48f, 0.52f}),
            Sheet(Picture::Papers, {1.2f, 0.85f}), WallClock(), Framed(Picture::Portrait, {0.64f, 0.82f}, frame),
            WaterCooler(), Framed(Picture::Diploma, {0.56f, 0.44f}, BrassTone), Sheet(Picture::Wanted, {0.56f, 0.76f})},
        Trimmings{CagedLamp(WarmLight), Sheet(Picture::Notice, {0.6f, 0.8f}), FilingCabinet(SteelGrey),
            Sheet(Picture::Board, {1.5f, 1.1f}), Pipes(), Extinguisher(), Cartons(),
            Sheet(Picture::Wanted, {0.56f, 0.76f}), WallClock(), Sheet(Picture::Papers, {1.1f, 0.8f}), FuseBox()},
        Trimmings{CagedLamp(WarmLight), FuseBox(), Cartons(), Pipes(), Sheet(Picture::Notice, {0.6f, 0.8f}),
            Extinguisher(), FilingCabinet(SteelGrey), Sheet(Picture::Papers, {1.1f, 0.8f})}};
    TrimWalls(d, [&](float column, float row) { return &trimmings[static_cast<std::size_t>(room(column, row))]; });
    // The cameras mirror each other about column 16.5, with opposite angles.
    CeilingCamera(d, 8.3f, 5.3f, -40);
    CeilingCamera(d, 24.7f, 5.3f, 40);
}

}
