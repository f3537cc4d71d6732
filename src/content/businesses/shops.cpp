/*
 * Furnishes two interiors through a Decor. Each furnisher first sets the air, builds the shell and
 * hangs the lamps, then walks the plan's letters with ForEach and sets furniture at each, sized by
 * the half extents it is handed. After that it moves to fixed spots with StandAt and ends with the
 * trimmings on the walls. Positions are relative to the place chosen last, with a piece's front
 * towards negative z, so a StandAt must come before the calls that rely on it. Random choices draw
 * from the Decor's own dice, so an added draw shifts the later ones.
 */
#include "content/businesses/trimmings.h"

#include <cmath>

/// The petrol stations' shop and the Bet Center: what is cheap and loud.
namespace content {

void FurnishGasStation(Decor &d) {
    constexpr Color orange{0.98f, 0.48f, 0.14f}, cream{0.97f, 0.92f, 0.82f}, tubes{0.96f, 0.98f, 1.0f},
        cold{0.55f, 0.80f, 1.0f};
    // Static, because the lambda below captures nothing and returns references to these two, which
    // must outlive the call.
    static const Shell shop{{{0.60f, 0.64f, 0.68f}, Picture::WetTiles, Stuff::Polished}, {orange}, {cream},
        {{0.95f, 0.95f, 0.94f}, Picture::Acoustic}, 0.95f, {1, 1, 1}},
        store{{{0.66f, 0.65f, 0.62f}, Picture::Concrete}, {{0.75f, 0.74f, 0.70f}}, {{0.86f, 0.85f, 0.80f}},
            {{0.80f, 0.80f, 0.80f}}, 0.95f, {0.6f, 0.6f, 0.6f}};
    d.air = {0.46f, 0.46f, 0.48f};
    // The storeroom is columns 0 to 5 of rows 0 to 3. TrimWalls at the end repeats this test, so
    // change both together.
    d.BuildShell([](float column, float row) -> const Shell & { return column < 6 && row < 4 ? store : shop; }, {});
    HangLamps(d, [&](float column, float row) { Tube(d, column, row, tubes, 0.62f, 5.2f); });

    ForEach(d, 'F', [&](Vec2 half, int) { // the humming wall
        // One door for each cell of width, rounded: a wall four cells wide gets four, centred 1.5
        // and 0.5 cells to either side of the middle.
        const int doors = static_cast<int>(std::lround(half.x * 2 / Cell));
        d.Block({0, 0, 0.05f}, {half.x * 2 - 0.06f, 2.15f, 0.86f}, {{0.82f, 0.85f, 0.88f}});
        d.Box({0, 2.02f, -0.40f}, {half.x * 2 - 0.1f, 0.22f, 0.05f},
            {{0.10f, 0.45f, 0.95f}, Picture::Plain, Stuff::Glowing});
        for (int i = 0; i < doors; i++) {
            const float x = -half.x + Cell * (static_cast<float>(i) + 0.5f);
            // The cabinet's front is at 0.05 - 0.86 / 2 = -0.38; the picture hangs 5 mm before it
            // so that the two faces don't flicker.
            d.Panel({x, 1.0f, -0.385f}, {Cell - 0.12f, 1.74f}, {{0.92f, 0.97f, 1}, Picture::Fridge, Stuff::Glowing});
            d.Box({x + Cell / 2 - 0.1f, 1.0f, -0.42f}, {0.03f, 0.5f, 0.04f}, Steel);
            // Every second door has a light, shifted 0.6 sideways towards its neighbour, which
            // halves the number of lights.
            if (i % 2 == 0) d.Light({x + 0.6f, 1.1f, -0.75f}, cold, 0.75f, 3.6f);
        }
    });
    ForEach(d, 'S', [&](Vec2 half, int number) {
        // Compares world x: a shelf whose frame lies below column 6 is in the storeroom. Only
        // shelf number 0 is tested, so a second one there would become a shop gondola.
        if (d.building.OnLetter(6, 0).position.x > Vec3(d.frame[3]).x && number == 0) { // the storeroom's
            Cabinet(d, half, {0.70f, 0.66f, 0.60f}, Picture::Goods, 1.8f);
            return;
        }
        // Leaves 15 cm free at either end of the letters' run.
        const float wide = half.x * 2 - 0.3f;
        d.Block(Zero, {wide, 1.62f, 0.56f}, {{0.80f, 0.80f, 0.80f}});
        // The second pass turns the frame half round, so the same negative z dresses the back of
        // the shelf.
        for (float side : {0.0f, 180.0f})
            d.Within(Zero, side, [&] {
                // Two pictures a side, centred a quarter of the width left and right. Adding the
                // shelf's number swaps their order from one shelf to the next.
                for (int i = 0; i < 2; i++)
                    d.Panel({(static_cast<float>(i) - 0.5f) * wide / 2, 0.84f, -0.286f}, {wide / 2 - 0.02f, 1.5f},
                        {{1, 1, 1}, (number + i) % 2 ? Picture::Snacks : Picture::Goods});
            });
        // The quarter turns point negative z outwards at both ends, so one set of offsets serves
        // the two.
        for (float end : {-1.0f, 1.0f}) // its ends, too
            d.Within({end * wide / 2, 0, 0}, end < 0 ? 90.0f : 270.0f, [&] {
                d.Panel({0, 0.62f, -0.012f}, {0.50f, 1.06f}, {{1, 1, 1}, Picture::Snacks});
                d.Panel({0, 1.38f, -0.012f}, {0.50f, 0.40f}, {{1, 1, 1}, Picture::Stars});
            });
        d.Box({0, 1.70f, 0}, {wide, 0.18f, 0.08f}, {orange});
        d.Panel({0.3f, 1.75f, -0.05f}, {0.34f, 0.34f}, {{1, 1, 1}, Picture::Stars});
    });
    ForEach(d, 'H', [&](Vec2 half, int) { // chest freezers
        const float wide = half.x * 2 - 0.3f;
        d.Soft({0, 0.44f, 0}, {wide, 0.84f, 0.86f}, 0.045f, {{0.95f, 0.96f, 0.98f}});
        d.Box({0, 0.55f, -0.435f}, {wide - 0.1f, 0.24f, 0.02f}, {{0.15f, 0.55f, 0.95f}});
        // The chest ends at 0.44 + 0.84 / 2 = 0.86, so the goods lie 6 mm above it and under the
        // glass at 0.90.
        d.Top({0, 0.866f, 0}, {wide - 0.16f, 0.70f}, {{0.70f, 0.92f, 1}, Picture::Snacks, Stuff::Glowing});
        d.Box({0, 0.90f, 0}, {wide - 0.08f, 0.015f, 0.80f}, {{0.8f, 0.95f, 1, 0.22f}, Picture::Plain, Stuff::Glass});
        d.Light({0, 1.2f, 0}, cold, 0.4f, 1.8f);
    });
    // Shared by plain counters and those with a till; it takes the number only to fit what ForEach
    // calls.
    const auto counter = [&](Vec2 half, int) {
        Counter(d, half, {orange}, {{0.94f, 0.94f, 0.95f}, Picture::Plain, Stuff::Polished});
    };
    ForEach(d, 'C', counter);
    ForEach(d, 'D', [&](Vec2 half, int number) {
        counter(half, number);
        Till(d, {0, 1.045f, 0.05f});
        // Only the first till gets the roller; the others get the cat.
        if (number == 0) { // the hot-dog roller
            d.Block({-0.85f, 1.045f, -0.05f}, {0.5f, 0.16f, 0.5f}, Steel);
            // Five sausages from z = -0.22 to 0.12 in steps of 0.085, which centres them on the
            // roller's -0.05. They rest on its top at 1.045 + 0.16 = 1.205.
            for (int i = 0; i < 5; i++)
                d.Rod({-1.05f, 1.23f, -0.22f + 0.085f * static_cast<float>(i)},
                    {-0.65f, 1.23f, -0.22f + 0.085f * static_cast<float>(i)}, 0.028f, {{0.72f, 0.30f, 0.16f}}, 6);
            d.Box(
                {-0.85f, 1.40f, -0.05f}, {0.52f, 0.02f, 0.52f}, {{1, 0.9f, 0.7f, 0.2f}, Picture::Plain, Stuff::Glass});
        } else { // the lucky cat beside the till; its arm waves by itself
            const Tone gold{{1, 0.80f, 0.30f}, Picture::Plain, Stuff::Polished};
            d.Ball({0.45f, 1.13f, -0.1f}, 0.085f, gold);
            d.Ball({0.45f, 1.26f, -0.1f}, 0.065f, gold);
            // The offset also sets the tilt: 0.04 * 400 leans the ears 16 degrees, one each way.
            for (float side : {-0.04f, 0.04f})
                d.Box({0.45f + side, 1.33f, -0.1f}, {0.03f, 0.05f, 0.02f}, gold, {0, 0, side * 400});
        }
    });
    ForEach(d, 'L', [&](Vec2 half, int) { Cabinet(d, half, {0.60f, 0.66f, 0.72f}, Picture::Locker); });

    // Cigarettes and the lottery behind the clerk, prices and posters on the walls
    d.StandAt(0.12f, 6.5f, 270);
    d.Panel({0, 1.75f, 0}, {4.2f, 0.95f}, {{1, 1, 1}, Picture::Goods});
    d.Box({0, 2.32f, -0.04f}, {4.3f, 0.16f, 0.12f}, {orange, Picture::Plain, Stuff::Glowing});
    d.StandAt(5.2f, 4.12f);
    d.Disc({0, 2.35f, 0}, 0.42f, {{1, 1, 1}, Picture::Lottery, Stuff::Glowing});
    d.Light({0, 2.2f, -0.5f}, {1, 0.9f, 0.4f}, 0.5f, 2.4f);
    Mirror(d, 4.0f, 4.5f, 0);
    d.StandAt(14.88f, 6, 90);
    // Three posters at -1.6, -0.1 and 1.4; the middle one shows the stars.
    for (int i = 0; i < 3; i++)
        d.Panel({-1.6f + 1.5f * static_cast<float>(i), 1.9f, 0}, {0.72f, 1.0f},
            {{1, 1, 1}, i == 1 ? Picture::Stars : Picture::Poster});
    // A rack of sunglasses at the door, and a mat
    d.StandAt(10.2f, 9.3f);
    d.Rod({0, 0, 0}, {0, 1.7f, 0}, 0.03f, Steel);
    d.Turned(Zero, {{0.24f, 0}, {0.22f, 0.03f}, {0, 0.03f}}, 10, Dark);
    d.Stop(Zero, {0.16f, 0.16f}, 1.7f);
    // Five rows of four, one pair to each side of the pole, from 0.75 up to 1.55, below the pole's
    // top at 1.7. Each pair draws once from the dice for its colour.
    for (int row = 0; row < 5; row++)
        for (int i = 0; i < 4; i++)
            d.Within({0, 0.75f + 0.2f * static_cast<float>(row), 0}, static_cast<float>(i) * 90, [&] {
                d.Box({0, 0, -0.16f}, {0.15f, 0.045f, 0.02f},
                    {d.dice.Chance(50) ? DarkGrey : Color{0.75f, 0.25f, 0.20f}, Picture::Plain, Stuff::Polished});
            });
    d.StandAt(8, 9.2f);
    // Raised 8 mm so that the mat doesn't flicker against the floor.
    d.Top({0, 0.008f, 0}, {1.7f, 0.9f}, {{0.22f, 0.22f, 0.24f}, Picture::Linoleum});

    // Static for the same reason as the shells: the callback hands out pointers to these lists.
    static const Trimmings bargains{Sheet(Picture::Poster, {0.66f, 0.92f}), Extinguisher(),
        Sheet(Picture::Stars, {0.62f, 0.62f}), Bin(Steel), Framed(Picture::CityMap, {0.95f, 0.75f}, Dark)},
        stores{Cartons(), FuseBox(), Sheet(Picture::Notice, {0.5f, 0.7f}), FilingCabinet(SteelGrey), Pipes()};
    TrimWalls(d, [](float column, float row) { return column < 6 && row < 4 ? &stores : &bargains; });
}

/// Life-size, of plastic, with a saddle.
static void PlasticHorse(Decor &d) {
    // The horse is built around the current place, its head towards negative z and its tail
    // towards positive.
    const Tone coat{{0.62f, 0.34f, 0.18f}, Picture::Plain, Stuff::Polished}, mane{{0.16f, 0.10f, 0.08f}},
        saddle{{0.10f, 0.42f, 0.24f}};
    d.Block({0, 0, 0}, {0.9f, 0.12f, 2.0f}, {{0.08f, 0.26f, 0.16f}});
    d.Stop({0, 0, -0.2f}, {0.3f, 1.1f}, 1.6f);
    // Four legs. Scaling the end by 1.04 puts the knee at 0.572 instead of 0.55, so the leg bends
    // slightly outwards; the two halves overlap between 0.60 and 0.62.
    for (float side : {-0.16f, 0.16f})
        for (float end : {-0.55f, 0.55f}) {
            d.Rod({side, 0.12f, end}, {side, 0.62f, end * 1.04f}, 0.055f, coat);
            d.Rod({side, 0.60f, end * 1.04f}, {side, 1.1f, end}, 0.085f, coat);
            d.Block({side, 0.12f, end}, {0.12f, 0.08f, 0.14f}, mane);
        }
    // The outline is radius against height. Turning it 90 degrees about x lays it down, so the
    // barrel runs from z = -0.72 to 0.74, where the tail begins.
    d.Turned({0, 1.22f, -0.72f},
        {{0, 0}, {0.20f, 0.04f}, {0.27f, 0.28f}, {0.24f, 0.72f}, {0.28f, 1.15f}, {0.20f, 1.40f}, {0, 1.46f}}, 12, coat,
        {90, 0, 0});
    d.Rod({0, 1.32f, -0.62f}, {0, 1.88f, -1.02f}, 0.14f, coat, 8);
    d.Rod({0, 1.92f, -0.98f}, {0, 1.72f, -1.42f}, 0.10f, coat, 8);
    // The balls round off the joint of neck and head and the muzzle, where the rods end.
    d.Ball({0, 1.93f, -0.99f}, 0.14f, coat);
    d.Ball({0, 1.71f, -1.43f}, 0.10f, coat);
    for (float side : {-0.06f, 0.06f})
        d.Box({side, 2.08f, -0.95f}, {0.04f, 0.13f, 0.03f}, coat, {12, 0, 0});
    // Follows the neck, which moves 0.40 forward while rising 0.56, or about 36 degrees from
    // upright. Moving the neck means turning this too.
    d.Box({0, 1.68f, -0.78f}, {0.05f, 0.66f, 0.12f}, mane, {-36, 0, 0});
    d.Rod({0, 1.40f, 0.72f}, {0, 0.70f, 0.92f}, 0.06f, mane);
    d.Box({0, 1.49f, 0.02f}, {0.50f, 0.08f, 0.52f}, saddle);
    // The barrel is about half a metre across here, so a box 0.60 wide shows on both flanks as the
    // cloth under the saddle.
    d.Box({0, 1.30f, 0.02f}, {0.60f, 0.40f, 0.44f}, {{0.95f, 0.85f, 0.40f}});
}

void FurnishBetCenter(Decor &d) {
    constexpr Color wood{0.36f, 0.22f, 0.14f}, racing{0.06f, 0.30f, 0.18f};
    static const Shell hall{{{1, 1, 1}, Picture::Horseshoes}, {wood, Picture::Planks}, {racing},
        {{0.20f, 0.17f, 0.15f}, Picture::Panels}, 1.3f, Brass},
        back{{{0.46f, 0.42f, 0.38f}, Picture::Linoleum}, {{0.40f, 0.30f, 0.22f}, Picture::Planks},
            {{0.62f, 0.60f, 0.52f}}, {{0.55f, 0.54f, 0.50f}, Picture::Acoustic}, 1.0f, {0.3f, 0.2f, 0.14f}};
    d.air = {0.30f, 0.30f, 0.28f};
    // Rows 0 to 3 are the back office, the rest the hall. Lamps and trimmings below split at the
    // same row.
    d.BuildShell([](float, float row) -> const Shell & { return row < 4 ? back : hall; }, {});
    HangLamps(d, [&](float column, float row) {
        if (row < 4)
            Tube(d, column, row, {1, 0.95f, 0.85f}, 0.55f, 5);
        else
            Spot(d, column, row, WarmLight, 1.1f, 48, 5.5f);
    });

    // Twelve screens over the glass wall, in two rows
    for (int i = 0; i < 12; i++) {
        // The screens hang in one line, all at height 3.05, at 5.55 + 0.9 * i, so the last is at
        // 15.45.
        d.StandAt(5.55f + 0.9f * static_cast<float>(i), 4.2f);
        const Picture shows = i % 3 == 0 ? Picture::Odds : i % 3 == 1 ? Picture::Race : Picture::Countdown;
        // Matches the picture chosen above: green for the odds, pale for the race, red for the
        // countdown. Keep both choices in the same order.
        const Color glow = i % 3 == 0   ? Color{0.35f, 1, 0.5f}
                           : i % 3 == 1 ? Color{0.8f, 0.95f, 1}
                                        : Color{1, 0.3f, 0.25f};
        // Case and picture lean by the same 10 degrees; otherwise the picture would cut through
        // the case.
        d.Box({0, 3.05f, 0.02f}, {1.04f, 0.74f, 0.07f}, Dark, {10, 0, 0});
        d.Panel({0, 3.05f, -0.025f}, {0.98f, 0.68f}, {{1, 1, 1}, shows, Stuff::Glowing}, 10);
        d.Light({0, 2.8f, -0.6f}, glow, 0.65f, 4.6f);
    }
    const auto counter = [&](Vec2 half, int) {
        // Counter returns the x of its two ends, and both brass rails, at foot and at top, run
        // between them.
        const Vec2 ends = Counter(
            d, half, {wood * 1.5f, Picture::Wainscot}, {{0.28f, 0.15f, 0.09f}, Picture::Plain, Stuff::Polished});
        d.Rod({ends.x, 0.22f, -0.52f}, {ends.y, 0.22f, -0.52f}, 0.025f, BrassTone);
        d.Rod({ends.x, 1.16f, -0.36f}, {ends.y, 1.16f, -0.36f}, 0.018f, BrassTone);
    };
    ForEach(d, 'C', counter);
    ForEach(d, 'D', [&](Vec2 half, int number) {
        counter(half, number);
        Till(d, {0, 1.045f, 0.08f});
    });
    d.StandAt(3.5f, 5.1f);
    d.Panel({0, 2.55f, -0.95f}, {1.6f, 0.55f}, {{1, 1, 1}, Picture::BetWord, Stuff::Glowing});

    ForEach(d, 'E', [&](Vec2 half, int) { // betting terminals
        // At least one terminal stands even where the width rounds to no cell.
        const int count = std::max(1, static_cast<int>(std::lround(half.x * 2 / Cell)));
        for (int i = 0; i < count; i++) {
            const float x = -half.x + Cell * (static_cast<float>(i) + 0.5f);
            d.Soft({x, 0.51f, 0.08f}, {0.78f, 1.02f, 0.62f}, 0.03f, {racing * 1.5f});
            d.Soft({x, 1.42f, 0.14f}, {0.78f, 0.86f, 0.44f}, 0.04f, {racing * 1.5f});
            d.Block({x, 0, 0.08f}, {0.80f, 0.08f, 0.64f}, Dark);
            for (float side : {-0.392f, 0.392f})
                d.Box({x + side, 0.55f, 0.08f}, {0.012f, 0.74f, 0.40f}, {racing});
            d.Panel(
                {x, 1.46f, -0.09f}, {0.66f, 0.62f}, {{1, 1, 1}, i % 2 ? Picture::Race : Picture::Odds, Stuff::Glowing});
            // The lower cabinet ends at 1.02 and reaches 15 cm further forward than the upper one;
            // the keys lie on that ledge.
            d.Top({x, 1.03f, -0.12f}, {0.60f, 0.20f}, {{1, 1, 1}, Picture::Keypad});
            d.Box({x, 1.90f, 0.1f}, {0.80f, 0.10f, 0.50f}, BrassTone);
            // Turned half round to dress the back. The upper cabinet ends at 0.14 + 0.22 = 0.36,
            // so the sign at 0.365 just clears it.
            d.Within({x, 0, 0}, 180, [&] {
                d.Panel({0, 1.50f, -0.365f}, {0.62f, 0.30f}, {{1, 1, 1}, Picture::BetWord, Stuff::Glowing});
                d.Box({0, 0.62f, -0.40f}, {0.56f, 0.52f, 0.02f}, {racing * 0.8f});
            });
            d.Light({x, 1.4f, -0.5f}, {0.6f, 1, 0.7f}, 0.45f, 2);
        }
    });
    ForEach(d, 'H', [&](Vec2 half, int) { // where one stands with a drink
        const float wide = half.x * 2 - 0.3f;
        d.Block(Zero, {wide - 0.2f, 1.0f, 0.14f}, {wood * 1.4f, Picture::Wainscot});
        d.Box({0, 1.03f, 0}, {wide, 0.05f, 0.56f}, {{0.28f, 0.15f, 0.09f}, Picture::Plain, Stuff::Polished});
        for (float x : {-0.6f, 0.0f, 0.6f})
            Stool(d, {x, 0, -0.42f}, {0.55f, 0.12f, 0.10f});
        // Stands on the table top at 1.03 + 0.025 = 1.055. The last point, at radius 0, closes the
        // glass so that it looks full.
        for (float x : {-0.4f, 0.35f})
            d.Turned({x, 1.055f, 0.1f}, {{0.035f, 0}, {0.045f, 0.14f}, {0, 0.14f}}, 8, {{0.98f, 0.70f, 0.20f}});
    });
    ForEach(d, 'T', [&](Vec2, int) {
        // The foot stays open at the top, since the table top starts at the same 0.72 and covers
        // it.
        d.Turned(Zero, {{0.30f, 0}, {0.28f, 0.03f}, {0.05f, 0.06f}, {0.05f, 0.72f}}, 10, BrassTone);
        d.Turned({0, 0.72f, 0}, {{0.52f, 0}, {0.56f, 0.02f}, {0.54f, 0.05f}, {0, 0.05f}}, 16,
            {{0.38f, 0.20f, 0.12f}, Picture::Plain, Stuff::Polished});
        d.Top({0.1f, 0.776f, 0}, {0.40f, 0.30f}, {{1, 1, 1}, Picture::Papers}, 24);
        for (float x : {-0.85f, 0.85f})
            Stool(d, {x, 0, 0}, {0.12f, 0.42f, 0.24f}, 0.48f);
    });
    ForEach(d, 'B', [&](Vec2 half, int) { Sofa(d, half, {0.46f, 0.14f, 0.12f}); });
    ForEach(d, 'K', [&](Vec2 half, int) { Desk(d, half, wood * 1.6f, wood); });
    ForEach(d, 'L', [&](Vec2 half, int) { Cabinet(d, half, {0.36f, 0.46f, 0.40f}, Picture::Locker); });
    ForEach(d, 'P', [&](Vec2, int) { PlasticHorse(d); });
    ForEach(d, 'X', [&](Vec2 half, int) {
        Safe(d, half);
        for (float x : {-0.6f, 0.5f})
            d.Light({x, 3.1f, -1.5f}, {1, 0.95f, 0.85f}, 1.7f, 4.5f, 40); // lit like a prize
        // Two layers 4 mm apart: the lower is 15 cm larger both ways, which leaves a brass border
        // of 7.5 cm around the carpet.
        d.Top({0, 0.006f, -1.15f}, {3.1f, 1.9f}, BrassTone);
        d.Top({0, 0.010f, -1.15f}, {2.95f, 1.75f}, {racing * 1.6f, Picture::Horseshoes});
        for (float x : {-0.55f, 0.05f, 0.62f}) { // cups that the house's horses have won
            // Picks the middle cup, at 0.05, by a range rather than by comparing floats for
            // equality.
            const float size = x > 0 && x < 0.1f ? 1.35f : 1;
            // Only the width grows with the size. The height stays 0.07, so all three cups can
            // start at 1.26 + 0.07 = 1.33.
            d.Block({x, 1.26f, 0.08f}, {0.16f * size, 0.07f, 0.16f * size}, {wood});
            // After the rim the outline falls back to 0.16 at the axis, which hollows the bowl.
            d.Turned({x, 1.33f, 0.08f},
                {{0.06f * size, 0}, {0.02f * size, 0.05f * size}, {0.025f * size, 0.10f * size},
                    {0.09f * size, 0.18f * size}, {0.10f * size, 0.30f * size}, {0.085f * size, 0.30f * size},
                    {0, 0.16f * size}},
                12, BrassTone);
        }
    });
    d.StandAt(9.5f, 0.14f);
    d.Box({0, 2.55f, 0.02f}, {2.36f, 0.86f, 0.05f}, BrassTone);
    d.Panel({0, 2.55f, -0.012f}, {2.24f, 0.74f}, {{1, 1, 1}, Picture::BetWord, Stuff::Glowing});
    d.Light({0, 2.5f, -0.5f}, {1, 0.85f, 0.45f}, 0.9f, 3);
    // The sign reaches 1.18 to either side and the inner frames begin at 2.1 - 0.51 = 1.59, so
    // they keep clear of it.
    for (float x : {-3.3f, -2.1f, 2.1f, 3.3f}) { // great races, framed
        d.Box({x, 1.90f, 0.02f}, {1.02f, 0.76f, 0.04f}, BrassTone);
        d.Panel({x, 1.90f, -0.008f}, {0.92f, 0.66f}, {{0.95f, 0.92f, 0.85f}, Picture::Race});
        d.Light({x, 2.9f, -0.7f}, WarmLight, 0.7f, 2.2f, 45);
    }
    // Torn slips all over the floor
    for (int i = 0; i < 90; i++) {
        d.StandAt(d.dice.Real(1, 18), d.dice.Real(8, 12.3f), d.dice.Real(0, 360));
        // A slip that falls on anything but open floor is dropped and not thrown again, so fewer
        // than 90 may lie there.
        if (d.LetterAt(Zero) != '.') continue;
        // Every fourth throw is yellow, counted before the dropped ones are left out.
        d.Top({0, 0.006f, 0}, {0.10f, 0.055f}, {i % 4 ? Color{0.95f, 0.94f, 0.90f} : Color{0.98f, 0.86f, 0.50f}});
    }
    CeilingCamera(d, 17.5f, 5.3f, 45);
    CeilingCamera(d, 6.2f, 1.2f, -40);
    static const Trimmings races{Framed(Picture::Race, {1.15f, 0.82f}, BrassTone, true),
        PottedPlant({{0.40f, 0.22f, 0.14f}}), Framed(Picture::Portrait, {0.66f, 0.84f}, BrassTone, true),
        Sheet(Picture::Odds, {0.7f, 0.9f}), Bin(BrassTone)},
        office{Sheet(Picture::Papers, {1.1f, 0.8f}), FilingCabinet({0.36f, 0.46f, 0.40f}), WallClock(), WaterCooler(),
            Extinguisher(), Framed(Picture::Diploma, {0.5f, 0.4f}, BrassTone), Cartons()};
    TrimWalls(d, [](float, float row) { return row < 4 ? &office : &races; });
}

}
