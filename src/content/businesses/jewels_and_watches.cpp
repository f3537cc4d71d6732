/*
 * Furnishes two shops by drawing into the Decor it is given. Both go the same way: air and shell,
 * ceiling lamps, furniture on the letters of the floor plan, loose pieces at fixed places, then
 * wall trimmings and cameras. The Decor carries the frame that coordinates are relative to:
 * ForEach puts it on a piece of a letter, StandAt moves it for all that follows. A row number
 * parts the back from the hall, 5 in the first shop and 4 in the second, and shell, lamps and
 * trimmings must agree on it.
 */
#include "content/businesses/showcases.h"
#include "content/businesses/trimmings.h"

#include <cmath>

/// The jewelry store and the watch shop: dusk, and light on what is dear.
namespace content {

/// A craftsman's bench with round magnifying lamps.
static void Workbench(Decor &d, Vec2 half, Color wood) {
    // Leaves 0.15 free at either end of the letters: a half of 1.5 gives a top 2.7 wide.
    const float wide = half.x * 2 - 0.3f;
    d.Box({0, 0.78f, 0}, {wide, 0.06f, 0.76f}, {wood, Picture::Planks});
    for (float side : {-1.0f, 1.0f}) {
        // The pedestal is 0.28 wide and its middle is 0.16 from the end, so the top juts out 0.02
        // beyond it.
        const float x = side * (wide / 2 - 0.16f);
        d.Block({x, 0, 0}, {0.28f, 0.75f, 0.70f}, {wood * 0.7f});
        for (int drawer = 0; drawer < 4; drawer++)
            for (float face : {-0.355f, 0.355f}) {
                // Middles at 0.14, 0.305, 0.47 and 0.635; with fronts 0.14 high that leaves gaps
                // of 0.025 and ends below the pedestal's 0.75.
                const float y = 0.14f + 0.165f * static_cast<float>(drawer);
                // The pedestal's face is at 0.35, so the front is sunk 0.005 into it and stands
                // out by 0.015.
                d.Soft({x, y, face}, {0.24f, 0.14f, 0.02f}, 0.008f, {wood * 0.85f});
                d.Ball({x, y, face * 1.05f}, 0.014f, BrassTone);
            }
    }
    // The lamps and their tools keep these places however wide the bench is. Tools can lie up to
    // 0.77 from the middle, so a top much narrower than 1.7 would leave some in the air.
    for (float x : {-0.45f, 0.45f}) {
        d.Rod({x, 0.80f, 0.28f}, {x, 1.28f, 0.22f}, 0.014f, Steel);
        d.Rod({x, 1.28f, 0.22f}, {x + 0.1f, 1.20f, -0.08f}, 0.012f, Steel);
        d.Turned({x + 0.1f, 1.18f, -0.08f}, {{0.09f, 0}, {0.125f, 0}, {0.125f, 0.03f}, {0.09f, 0.03f}, {0.09f, 0}}, 14,
            Dark);
        // The glowing disc is a little wider than the ring's hole, 0.092 against 0.09, so no gap
        // shows between them. The half turn makes it face the bench.
        d.Turned({x + 0.1f, 1.185f, -0.08f}, {{0.092f, 0}, {0, 0}}, 14,
            {{0.95f, 0.98f, 1}, Picture::Plain, Stuff::Glowing}, {180, 0, 0});
        d.Light({x + 0.1f, 1.16f, -0.1f}, ColdLight, 1.0f, 1.5f);
        for (int i = 0; i < 7; i++) // tools and small parts
            d.Box({x + d.dice.Real(-0.32f, 0.32f), 0.82f, d.dice.Real(-0.3f, 0.2f)}, {0.13f, 0.016f, 0.018f},
                i % 3 ? Steel : BrassTone, {0, d.dice.Real(0, 180), 0});
    }
    Stool(d, {0, 0, -0.66f}, {0.30f, 0.20f, 0.15f}, 0.55f);
}

// The order of the steps matters where dice are used: a draw added early changes what all later
// draws give. Pieces placed by StandAt go by column and row, so they must be moved by hand when
// the floor plan changes.
void FurnishJewelryStore(Decor &d) {
    constexpr Color cream{0.95f, 0.90f, 0.82f}, rose{0.95f, 0.68f, 0.54f}, night{0.07f, 0.09f, 0.27f};
    const Tone roseGold{rose, Picture::Plain, Stuff::Polished},
        leaf{{1, 0.78f, 0.36f}, Picture::Plain, Stuff::Polished}, velvet{night * 1.3f};
    // Static, so that the lambda below can give out references to them without capturing anything.
    // They are made on the first call only, so nothing that depends on this Decor may go into
    // them.
    static const Shell hall{{cream, Picture::Marble, Stuff::Polished}, {cream * 0.95f, Picture::Wainscot},
        {{0.15f, 0.21f, 0.52f}, Picture::Damask}, {{0.62f, 0.56f, 0.54f}, Picture::Coffers}, 1.1f, rose},
        back{{{0.62f, 0.58f, 0.54f}, Picture::Parquet}, {{0.50f, 0.46f, 0.48f}, Picture::Wainscot},
            {{0.70f, 0.67f, 0.66f}}, {{0.60f, 0.58f, 0.57f}}, 1.1f, rose * 0.8f};
    d.air = {0.30f, 0.28f, 0.32f};
    d.BuildShell([](float, float row) -> const Shell & { return row < 5 ? back : hall; }, {});
    // Only the back gets lamps from this grid. In the hall the callback does nothing, and the
    // light comes from the showcases, the necklace, the glass drops and the other pieces.
    HangLamps(d, [&](float column, float row) {
        if (row < 5) Tube(d, column, row, {1, 0.94f, 0.84f}, 0.6f, 5);
    });

    ForEach(d, 'G', [&](Vec2, int) {
        d.Turned(Zero, {{0.30f, 0}, {0.28f, 0.05f}, {0.10f, 0.12f}, {0.085f, 0.45f}, {0.12f, 0.72f}, {0.34f, 0.80f}},
            12, roseGold);
        // Rests on the foot, which ends at 0.80, and reaches up to 0.87, where the corner posts
        // begin. The posts stand at 0.405, just inside its edge at 0.43.
        d.Box({0, 0.835f, 0}, {0.86f, 0.07f, 0.86f}, {cream, Picture::Marble, Stuff::Polished});
        d.Top({0, ShowcaseFloor, 0}, {0.78f, 0.78f}, velvet);
        for (float side : {-1.0f, 1.0f})
            for (float end : {-1.0f, 1.0f})
                d.Rod({side * 0.405f, 0.87f, end * 0.405f}, {side * 0.405f, 1.25f, end * 0.405f}, 0.009f, roseGold, 4);
        // The bust that wears the necklace
        d.Turned({0.16f, ShowcaseFloor, 0.075f},
            {{0.055f, 0}, {0.075f, 0.05f}, {0.070f, 0.12f}, {0.036f, 0.185f}, {0.030f, 0.24f}, {0, 0.245f}}, 10,
            velvet);
        // The lamp is measured from the ceiling, so it follows the plan's height. Its light starts
        // 0.1 below the ceiling, lower than the fixture, which is 0.06 deep.
        const float top = d.building.plan->height;
        d.Turned({0, top - 0.06f, 0}, {{0.09f, 0}, {0.12f, 0.02f}, {0.12f, 0.06f}}, 10, roseGold);
        d.Turned({0, top - 0.055f, 0}, {{0, 0}, {0.085f, 0}}, 10, {{1, 0.92f, 0.78f}, Picture::Plain, Stuff::Glowing});
        d.Light({0, top - 0.1f, 0}, {1, 0.90f, 0.74f}, 3.0f, 6, 22);
    });
    ForEach(d, 'I', [&](Vec2, int) {
        Pillar(d, 0.30f, {{0.78f, 0.56f, 0.24f}, Picture::Plain, Stuff::Polished},
            {{0.35f, 0.26f, 0.30f}, Picture::Plain, Stuff::Polished});
    });
    // Shared by the plain counter and the one with the till, so that both look alike where they
    // meet.
    const auto counter = [&](Vec2 half, int) {
        const Vec2 ends = Counter(
            d, half, {cream, Picture::Marble, Stuff::Polished}, {night * 1.6f, Picture::Plain, Stuff::Polished});
        // The ends lie along x and need not be as far from the middle: ends of -1 and 1.5 give a
        // strip 2.5 long with its middle at 0.25.
        d.Box({(ends.x + ends.y) / 2, 0.94f, -0.39f}, {ends.y - ends.x, 0.05f, 0.02f}, roseGold);
    };
    ForEach(d, 'C', counter);
    ForEach(d, 'D', [&](Vec2 half, int number) {
        counter(half, number);
        // The height goes with Counter's default of 1.02; another height there means lifting the
        // till and the lamp too.
        Till(d, {0, 1.045f, 0.1f});
        DeskLamp(d, {-0.9f, 1.045f, 0}, {1, 0.80f, 0.60f});
    });
    ForEach(d, 'B', [&](Vec2 half, int) { Sofa(d, half, night * 1.9f); });
    ForEach(d, 'K', [&](Vec2 half, int) { Workbench(d, half, {0.56f, 0.38f, 0.26f}); });
    ForEach(d, 'L', [&](Vec2 half, int) { Cabinet(d, half, {0.60f, 0.46f, 0.42f}, Picture::Binders); });
    ForEach(d, 'X', [&](Vec2 half, int) {
        Safe(d, half);
        for (float x : {-0.6f, 0.5f})
            d.Light({x, 3.6f, -1.7f}, {1, 0.97f, 0.92f}, 2.2f, 5, 38);
        // Two sheets make a bordered rug: the upper is 0.15 smaller each way, which leaves a
        // golden rim of 0.075. The 0.004 between them keeps the two from flickering through each
        // other.
        d.Top({0, 0.006f, -1.2f}, {3.3f, 2.0f}, roseGold);
        d.Top({0, 0.010f, -1.2f}, {3.15f, 1.85f}, {night * 1.7f, Picture::Damask});
    });
    d.StandAt(11.5f, 0.14f); // what customers have in keeping, behind the safe
    // The golden back of the wall of boxes. Four panels 1.26 wide, set 1.28 apart, cover 5.10 of
    // its 5.30, so gold shows as a rim of 0.10 and as seams of 0.02.
    d.Box({0, 1.62f, 0.03f}, {5.30f, 2.52f, 0.05f}, roseGold);
    for (int i = 0; i < 4; i++)
        d.Panel({-1.92f + 1.28f * static_cast<float>(i), 1.62f, -0.008f}, {1.26f, 2.40f},
            {{0.86f, 0.84f, 0.88f}, Picture::Safes, Stuff::Polished});
    d.Box({0, 2.96f, -0.06f}, {5.2f, 0.05f, 0.10f}, {{1, 0.93f, 0.80f}, Picture::Plain, Stuff::Glowing});
    for (float x : {-1.7f, 0.0f, 1.7f})
        d.Light({x, 2.9f, -0.35f}, {1, 0.90f, 0.74f}, 1.0f, 3);

    // The big blue necklace on its bust, behind the clerk
    d.StandAt(9.5f, 5.25f);
    d.Block(Zero, {0.62f, 1.25f, 0.30f}, {cream, Picture::Marble, Stuff::Polished});
    // Half the block's width and depth, and a height near the bust's top at 1.89. Change it
    // together with the block.
    d.Stop(Zero, {0.31f, 0.15f}, 1.85f);
    d.Turned({0, 1.25f, 0}, {{0.16f, 0}, {0.24f, 0.14f}, {0.22f, 0.32f}, {0.10f, 0.48f}, {0.085f, 0.62f}, {0, 0.64f}},
        14, velvet);
    for (int i = 0; i < 15; i++) {
        // Here t runs from -1 to 1 along the chain and 1 - t * t makes it hang. The first bead is
        // at height 1.74 with size 0.020; the eighth, with t = 0, hangs at 1.50, furthest forward,
        // with size 0.042.
        const float t = static_cast<float>(i) / 14 * 2 - 1, size = 0.020f + 0.022f * (1 - std::abs(t));
        d.Turned({t * 0.17f, 1.74f - 0.24f * (1 - t * t), -0.13f - 0.08f * (1 - t * t)},
            {{0, -size}, {size, 0}, {0, size}}, 6,
            {i % 2 ? Color{0.85f, 0.95f, 1} : Color{0.20f, 0.45f, 1}, Picture::Plain, Stuff::Glowing});
    }
    d.Light({0, 2.3f, -0.7f}, {0.80f, 0.88f, 1}, 1.8f, 2.6f, 60);

    // Glass drops over the middle aisle
    d.StandAt(9.5f, 11.5f);
    const float top = d.building.plan->height;
    d.Rod({0, top, 0}, {0, top - 0.9f, 0}, 0.015f, leaf);
    for (int ring = 0; ring < 3; ring++) {
        // The rings shrink and sink: radius 0.85, 0.58 and 0.31, at 0.85, 1.05 and 1.25 below the
        // ceiling, with 20, 15 and 10 drops.
        const float radius = 0.85f - 0.27f * static_cast<float>(ring),
                    height = top - 0.85f - 0.20f * static_cast<float>(ring);
        const int drops = 20 - 5 * ring;
        // The outline returns to its first point, which closes the band on all four sides.
        d.Turned({0, height, 0},
            {{radius - 0.015f, 0}, {radius + 0.015f, 0}, {radius + 0.015f, 0.03f}, {radius - 0.015f, 0.03f},
                {radius - 0.015f, 0}},
            20, leaf);
        for (int i = 0; i < drops; i++) {
            const float angle = 2 * Pi * static_cast<float>(i) / static_cast<float>(drops);
            // A drop reaches 0.12 up from its middle, so its tip ends 0.01 below the ring.
            d.Turned({std::sin(angle) * radius, height - 0.13f, std::cos(angle) * radius},
                {{0, -0.05f}, {0.022f, 0}, {0, 0.12f}}, 4,
                {i % 2 ? Color{1, 0.96f, 0.86f} : Color{0.85f, 0.80f, 0.72f}, Picture::Plain, Stuff::Glowing});
        }
    }
    d.Light({0, top - 1.4f, 0}, {1, 0.86f, 0.66f}, 1.5f, 6.5f);
    d.Top({0, 0.007f, 0.4f}, {2.2f, 9.2f}, {night * 1.5f, Picture::Damask}); // the runner to the counter
    // The frame is still that of the glass drops, so the runner lies below them. Its golden
    // stripes are 0.003 higher, or they would flicker in the cloth.
    for (float side : {-0.96f, 0.96f})
        d.Top({side, 0.010f, 0.4f}, {0.07f, 9.2f}, leaf);
    // Turned by half, as a panel shows its face towards -z, and from this end the hall lies on the
    // other side.
    d.StandAt(9.5f, 16 - 0.12f, 180);
    d.Panel({0, 3.3f, 0}, {1.8f, 0.6f}, {{1, 1, 1}, Picture::JewelWord, Stuff::Glowing});
    static const Trimmings workshop{Sheet(Picture::Papers, {1.1f, 0.8f}), FilingCabinet({0.60f, 0.46f, 0.42f}),
        Framed(Picture::Diploma, {0.56f, 0.44f}, BrassTone), WallClock(), Extinguisher(), WaterCooler(), Cartons()};
    static const Trimmings treasures{Alcove(true, {0.35f, 0.65f, 1}, leaf, night * 1.3f),
        Alcove(false, {1, 0.35f, 0.45f}, leaf, night * 1.3f), Alcove(true, {0.40f, 1, 0.60f}, leaf, night * 1.3f),
        Alcove(false, {0.75f, 0.9f, 1}, leaf, night * 1.3f)};
    // TrimWalls gets pointers, and the lambda captures nothing; both need the two lists to be
    // static.
    TrimWalls(d, [](float, float row) { return row < 5 ? &workshop : &treasures; });
    CeilingCamera(d, 1.3f, 6.3f, -40);
    CeilingCamera(d, 17.7f, 6.3f, 40);
}

void FurnishWatchShop(Decor &d) {
    constexpr Color petrol{0.10f, 0.32f, 0.40f}, walnut{0.42f, 0.26f, 0.16f};
    static const Shell hall{{{0.62f, 0.42f, 0.28f}, Picture::Parquet, Stuff::Polished},
        {walnut * 1.3f, Picture::Wainscot}, {petrol}, {{0.16f, 0.20f, 0.23f}, Picture::Panels}, 1.0f,
        {0.62f, 0.66f, 0.70f}},
        back{{{0.55f, 0.50f, 0.46f}, Picture::Linoleum}, {petrol * 1.5f}, {{0.70f, 0.74f, 0.74f}},
            {{0.66f, 0.68f, 0.68f}}, 1.0f, {0.5f, 0.5f, 0.5f}};
    d.air = {0.30f, 0.33f, 0.36f};
    d.BuildShell([](float, float row) -> const Shell & { return row < 4 ? back : hall; }, {});
    HangLamps(d, [&](float column, float row) {
        if (row < 4)
            Tube(d, column, row, ColdLight, 0.6f, 5);
        else
            Spot(d, column, row, {0.86f, 0.93f, 1}, 0.8f, 50, 5.5f);
    });

    ForEach(d, 'G', [&](Vec2, int) {
        d.Turned(Zero, {{0.28f, 0}, {0.26f, 0.02f}, {0.04f, 0.05f}, {0.04f, 0.78f}}, 12, Steel);
        d.Box({0, 0.835f, 0}, {0.86f, 0.07f, 0.86f}, {walnut * 1.4f, Picture::Planks, Stuff::Polished});
        d.Top({0, ShowcaseFloor, 0}, {0.78f, 0.78f}, {{0.86f, 0.88f, 0.90f}});
        // The middle cushion is set 0.1 further along z. Comparing with 0 is exact, as x takes
        // that very literal.
        for (float x : {-0.22f, 0.0f, 0.22f}) // cushions
            d.Box({x, ShowcaseFloor + 0.05f, x == 0 ? 0.075f : -0.025f}, {0.085f, 0.10f, 0.06f}, {petrol}, {24, 0, 0});
        // A cool lamp hangs low over each.
        const float top = d.building.plan->height;
        // The rod ends at 2.05, just where the shade begins: 1.88 and its height of 0.17.
        d.Rod({0, top, 0}, {0, 2.05f, 0}, 0.007f, Dark, 4);
        d.Turned({0, 1.88f, 0}, {{0.17f, 0}, {0.14f, 0.08f}, {0.04f, 0.17f}, {0, 0.17f}}, 12, Steel);
        d.Turned({0, 1.885f, 0}, {{0, 0}, {0.15f, 0}}, 12, {{0.92f, 0.97f, 1}, Picture::Plain, Stuff::Glowing});
        d.Light({0, 1.87f, 0}, {0.86f, 0.94f, 1}, 1.5f, 3, 50);
    });
    ForEach(d, 'K', [&](Vec2 half, int) { Workbench(d, half, walnut * 1.4f); });
    ForEach(d, 'L', [&](Vec2 half, int) { Cabinet(d, half, walnut, Picture::Binders); });
    const auto counter = [&](Vec2 half, int) {
        Counter(d, half, {walnut * 1.5f, Picture::Wainscot}, {{0.70f, 0.74f, 0.78f}, Picture::Plain, Stuff::Polished});
    };
    ForEach(d, 'C', counter);
    ForEach(d, 'D', [&](Vec2 half, int number) {
        counter(half, number);
        Till(d, {0, 1.045f, 0.05f});
    });
    ForEach(d, 'I', [&](Vec2, int) { // the pendulum's column; it swings by itself
        const float top = d.building.plan->height;
        d.Turned(Zero, {{0.44f, 0}, {0.44f, 0.20f}, {0.38f, 0.24f}, {0, 0.24f}}, 16,
            {walnut * 1.4f, Picture::Plain, Stuff::Polished});
        d.Turned({0, top - 0.7f, 0}, {{0, 0}, {0.38f, 0}, {0.44f, 0.06f}, {0.44f, 0.7f}}, 16,
            {walnut * 1.4f, Picture::Plain, Stuff::Polished});
        // The glass is narrower than base and cap and reaches 0.02 into both, from 0.22 up to 0.68
        // below the ceiling, so neither end shows a gap.
        d.Turned({0, 0.22f, 0}, {{0.36f, 0}, {0.36f, top - 0.9f}}, 16,
            {{0.75f, 0.92f, 1, 0.12f}, Picture::Plain, Stuff::Glass});
        d.Light({0, top - 0.9f, 0}, {1, 0.86f, 0.6f}, 1.3f, 3.4f);
    });

    // Forty clocks, each with an hour of its own
    const auto clock = [&](Vec3 place, float radius) {
        // Within makes the place the origin for case, dial and hands. They are stacked towards -z:
        // the case ends at 0.06, the dial is at 0.062 and the hands at 0.066, so none hides in
        // another.
        d.Within(place, 0, [&] {
            d.Turned(Zero, {{radius, 0}, {radius, 0.05f}, {radius * 0.88f, 0.06f}}, 14,
                {d.dice.Chance(50) ? walnut * 1.2f : SteelGrey, Picture::Plain, Stuff::Polished}, {-90, 0, 0});
            d.Disc({0, 0, -0.062f}, radius * 0.92f, {{1, 1, 1}, Picture::Clock});
            for (float length : {0.45f, 0.68f}) {
                const float turn = d.dice.Real(0, 360);
                // A box is placed by its middle, so the hand is pushed out by half its length
                // along its own direction to start at the centre. With radius 0.2 the long one
                // measures 0.136 and moves 0.068.
                d.Box(Vec3(0, 0, -0.066f) + FromAngles(0, 0, turn) * Vec3(0, radius * length / 2, 0),
                    {radius * 0.07f, radius * length, 0.004f}, Dark, {0, 0, turn});
            }
        });
    };
    d.StandAt(4.5f, 4.12f);
    // Two rows of five, with odd numbers 0.12 higher. The eighth, i = 7, hangs in the third column
    // of the upper row at x = -1.66 and height 2.57, with radius 0.22.
    for (int i = 0; i < 10; i++)
        clock({-2.9f + 0.62f * static_cast<float>(i % 5),
                  1.65f + 0.80f * static_cast<float>(i / 5) + 0.12f * static_cast<float>(i % 2), 0},
            0.17f + 0.05f * static_cast<float>(i * 7 % 4));
    d.StandAt(0.12f, 8, 270);
    // Three rows of ten, the middle one shifted by 0.2. The remainder by 4 lets the radius go
    // round 0.16, 0.205, 0.25 and 0.295.
    for (int i = 0; i < 30; i++)
        clock({-3.6f + 0.72f * static_cast<float>(i % 10) + 0.2f * static_cast<float>(i / 10 % 2),
                  1.40f + 0.72f * static_cast<float>(i / 10), 0},
            0.16f + 0.045f * static_cast<float>(i * 5 % 4));
    static const Trimmings shop{
        Framed(Picture::Harbour, {1.1f, 0.8f}, Steel, true), PottedPlant(Steel), Sconce({0.9f, 0.95f, 1}, Steel)},
        workshop{Sheet(Picture::Papers, {1.1f, 0.8f}), FilingCabinet(walnut),
            Framed(Picture::Diploma, {0.56f, 0.44f}, BrassTone), Extinguisher(), Cartons(),
            Sheet(Picture::CityMap, {0.9f, 0.7f}), WaterCooler()};
    TrimWalls(d, [](float, float row) { return row < 4 ? &workshop : &shop; });
    CeilingCamera(d, 15.5f, 5.2f, 45);
}

}
