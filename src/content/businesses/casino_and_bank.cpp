/*
 * Furnishes two interiors, a casino and a bank, by filling a Decor with shapes, lamps and
 * obstacles. Both functions go the same way: the shell of floors and walls first, then lamps, then
 * the fittings marked by letters on the plan, then single pieces set by column and row, with the
 * walls' trimmings near the end. Rooms are told apart by fixed borders of column and row; these
 * recur in the lambdas for shell, lamps and trimmings and must be moved together. Sizes are in
 * metres and count from d.frame, which StandAt replaces and Within shifts for a while.
 */
#include "content/businesses/trimmings.h"

#include <cmath>

/// Where the vaults are.
namespace content {

/// Steel shelves for money; what lies on them is a thing of its own.
static void MoneyShelf(Decor &d, Vec2 half, Tone steel) {
    // The shelf keeps 12 cm from its area's sides and 14 cm from front and back. The boxes below
    // need wide above 0.42, since each is wide / 3 - 0.14 across. With half.x = 1.2 the shelf is
    // 2.16 m wide and the boxes are 0.58 m, at x = -0.72, 0 and 0.72.
    const float wide = half.x * 2 - 0.24f, deep = half.y * 2 - 0.28f;
    for (float height : {0.30f, 0.84f})
        d.Box({0, height, 0}, {wide, 0.04f, deep}, steel);
    // The legs are 0.86 high because the upper board has its middle at 0.84 and is 0.04 thick, so
    // both end level.
    for (float side : {-1.0f, 1.0f})
        for (float end : {-1.0f, 1.0f})
            d.Block({side * (wide / 2 - 0.03f), 0, end * (deep / 2 - 0.03f)}, {0.05f, 0.86f, 0.05f}, steel);
    for (int i = 0; i < 3; i++) // boxes of coins below
        d.Block({-wide / 3 + wide / 3 * static_cast<float>(i), 0.32f, 0}, {wide / 3 - 0.14f, 0.30f, deep - 0.2f},
            {{0.50f, 0.42f, 0.32f}, Picture::Planks});
}

// Columns above 20 are the staff's rooms. Of the rest, rows above 6 are the hall, and what remains
// is the lobby above column 9 and the vault up to it. The conditions are tested in this order:
// column 22, row 10 is staff, not hall.
void FurnishCasino(Decor &d) {
    constexpr Color red{0.62f, 0.07f, 0.12f}, gold{1, 0.76f, 0.34f}, lacquer{0.10f, 0.07f, 0.09f},
        pink{1, 0.25f, 0.65f}, turquoise{0.20f, 0.95f, 0.95f};
    const Tone goldTone{gold, Picture::Plain, Stuff::Polished}, black{lacquer * 1.4f, Picture::Plain, Stuff::Polished};
    // Static, because the lambda below hands out references to these shells and captures nothing.
    // The number before the last colour is the height where the lower part of the wall ends: 1.1
    // m, but 2.0 m in the vault.
    static const Shell hall{{{1, 1, 1}, Picture::Fans}, {lacquer * 2.0f, Picture::Wainscot, Stuff::Polished},
        {red * 0.9f, Picture::Damask}, {{0.34f, 0.20f, 0.16f}, Picture::Coffers}, 1.1f, gold},
        lobby{{{0.85f, 0.75f, 0.75f}, Picture::Fans}, {lacquer * 2.0f, Picture::Wainscot, Stuff::Polished},
            {{0.30f, 0.10f, 0.14f}, Picture::Damask}, {{0.30f, 0.22f, 0.20f}, Picture::Coffers}, 1.1f, gold},
        vault{{{0.46f, 0.48f, 0.52f}, Picture::Concrete, Stuff::Polished}, {{0.58f, 0.60f, 0.65f}, Picture::Safes},
            {{0.44f, 0.46f, 0.50f}}, {{0.50f, 0.52f, 0.55f}}, 2.0f, {0.35f, 0.36f, 0.40f}},
        staff{{{0.55f, 0.50f, 0.46f}, Picture::Linoleum}, {{0.42f, 0.30f, 0.28f}}, {{0.72f, 0.68f, 0.62f}},
            {{0.70f, 0.69f, 0.66f}, Picture::Acoustic}, 1.1f, {0.36f, 0.28f, 0.26f}};
    d.air = {0.27f, 0.22f, 0.24f};
    d.BuildShell(
        [](float column, float row) -> const Shell & {
            // For floors and ceilings BuildShell asks halfway between letters. Between columns 20
            // and 21 it asks for 20.5 and gets staff, so the border runs along the line of letter
            // 20.
            return column > 20 ? staff : row > 6 ? hall : column > 9 ? lobby : vault;
        },
        {{0.16f, 0.05f, 0.09f}, Picture::Damask, Stuff::Glowing});
    HangLamps(d, [&](float column, float row) {
        if (column > 20)
            Tube(d, column, row, {1, 0.95f, 0.86f}, 0.95f, 6);
        else if (row > 6)
            Spot(d, column, row, {1, 0.74f, 0.48f}, 1.7f, 40, 6.5f);
        else if (column > 9)
            Spot(d, column, row, {1, 0.86f, 0.70f}, 1.8f, 42, 6.5f);
        else
            Tube(d, column, row, ColdLight, 0.75f, 5.5f);
    });

    ForEach(d, 'E', [&](Vec2 half, int number) { // slot machines
        // One machine for each letter of width, and one even where the width rounds to none. Three
        // letters give middles at -Cell, 0 and Cell.
        const int count = std::max(1, static_cast<int>(std::lround(half.x * 2 / Cell)));
        for (int i = 0; i < count; i++) {
            // Neighbours in a row differ in colour, and so do the first machines of rows whose
            // numbers differ by one: row 0 starts turquoise, row 1 pink.
            const Color flash = (i + number) % 2 ? pink : turquoise;
            // Within puts the old frame back after each machine, so the next offset counts from
            // the middle of the row and not from the machine before.
            d.Within({-half.x + Cell * (static_cast<float>(i) + 0.5f), 0, 0}, 0, [&] {
                d.Soft({0, 0.39f, 0.05f}, {0.80f, 0.78f, 0.70f}, 0.03f, black);
                // The cabinet is 0.70 deep about z = 0.05, so its front is at -0.30 and the panel
                // hangs 1 cm before it. In the same plane the two surfaces would flicker.
                d.Panel({0, 0.42f, -0.31f}, {0.62f, 0.48f}, {{0.9f, 0.9f, 0.9f}, Picture::SlotArt, Stuff::Glowing});
                d.Box({0, 0.82f, -0.06f}, {0.84f, 0.06f, 0.92f}, goldTone);
                d.Soft({0, 1.22f, 0.14f}, {0.80f, 0.78f, 0.50f}, 0.03f, black);
                // Panel looks towards -z, so the back needs a frame turned by half. The lower
                // cabinet ends at 0.05 + 0.35 = 0.40 and the upper at 0.14 + 0.25 = 0.39; panels
                // at -0.406 and -0.396 therefore lie 6 mm outside.
                d.Within(Zero, 180, [&] { // who comes from behind sees them shine, too
                    d.Panel(
                        {0, 0.42f, -0.406f}, {0.60f, 0.46f}, {{0.8f, 0.8f, 0.8f}, Picture::SlotArt, Stuff::Glowing});
                    d.Panel(
                        {0, 1.22f, -0.396f}, {0.60f, 0.60f}, {{0.7f, 0.7f, 0.7f}, Picture::SlotArt, Stuff::Glowing});
                });
                // The upper cabinet ends at x = 0.40. Strips 1.5 cm thick about 0.405 start inside
                // it and stand out by 12.5 mm, so no gap shows.
                for (float side : {-0.405f, 0.405f})
                    for (float z : {-0.06f, 0.34f})
                        d.Box({side, 1.22f, z}, {0.015f, 0.70f, 0.02f}, {flash, Picture::Plain, Stuff::Glowing});
                d.Panel({0, 1.20f, -0.115f}, {0.64f, 0.52f}, {{1, 1, 1}, Picture::Reels, Stuff::Glowing});
                d.Soft({0, 1.76f, 0.10f}, {0.84f, 0.32f, 0.50f}, 0.04f, goldTone);
                d.Panel({0, 1.76f, -0.155f}, {0.76f, 0.26f}, {{1, 1, 1}, Picture::SlotArt, Stuff::Glowing});
                // The buttons' middles are 1 cm above the shelf, which ends at 0.85, so 4 of their
                // 6 cm show.
                for (int b = 0; b < 4; b++)
                    d.Ball({-0.2f + 0.13f * static_cast<float>(b), 0.86f, -0.36f}, 0.03f,
                        {b % 2 ? Color{1, 0.85f, 0.3f} : Color{1, 0.2f, 0.2f}, Picture::Plain, Stuff::Glowing});
                d.Rod({0.44f, 0.95f, 0}, {0.46f, 1.30f, -0.10f}, 0.016f, Steel);
                d.Ball({0.46f, 1.33f, -0.11f}, 0.038f, {{0.95f, 0.10f, 0.10f}});
                d.Ball({0, 1.98f, 0.1f}, 0.055f, {flash, Picture::Plain, Stuff::Glowing});
                // Glowing shapes light nothing by themselves; these two lamps do it. Their short
                // ranges let LightAt pass over them for corners farther away.
                d.Light({0, 1.35f, -0.65f}, flash, 0.95f, 2.8f);
                d.Light({0, 2.3f, 0}, flash, 0.35f, 3.2f);
            });
        }
    });
    ForEach(d, 'T', [&](Vec2, int number) { // gaming tables in pools of light
        // The number picks the game: even tables get the roulette cloth and a wheel, odd ones
        // cards.
        const bool roulette = number % 2 == 0;
        d.Block({0, 0, 0}, {1.3f, 0.10f, 0.5f}, black);
        d.Block({0, 0.10f, 0}, {1.1f, 0.64f, 0.36f}, {lacquer * 2.2f, Picture::Wainscot});
        // Heights now count from the top of the foot, 0.10 + 0.64. Two round ends of radius 0.56
        // about x = -0.55 and 0.55, with a plate between them, make one oval 2.22 m long.
        d.Within({0, 0.74f, 0}, 0, [&] {
            for (float side : {-1.0f, 1.0f})
                d.Turned({side * 0.55f, 0, 0}, {{0.46f, 0}, {0.56f, 0.02f}, {0.56f, 0.07f}, {0, 0.07f}}, 16,
                    {{0.40f, 0.18f, 0.10f}, Picture::Plain, Stuff::Polished});
            d.Block({0, 0, 0}, {1.1f, 0.07f, 1.12f}, {{0.40f, 0.18f, 0.10f}, Picture::Plain, Stuff::Polished});
            // The plate ends at 0.07 and the cloth lies 5 mm above it, the chips another
            // millimetre higher, so that no two of them share a plane.
            d.Top({0, 0.075f, 0}, {1.72f, 0.92f}, {{1, 1, 1}, roulette ? Picture::Roulette : Picture::Cards});
            if (roulette)
                d.Turned({0.41f, 0.07f, 0}, {{0.42f, 0}, {0.44f, 0.06f}, {0.38f, 0.06f}, {0.36f, 0.01f}}, 16, goldTone);
            // Each chip takes three draws from d.dice, 21 for a table. The dice repeat their
            // numbers for the same building, so one more draw here would change whatever is drawn
            // later.
            for (int i = 0; i < 7; i++) // chips
                d.Turned({d.dice.Real(-0.7f, 0.1f), 0.076f, d.dice.Real(-0.36f, 0.36f)},
                    {{0.028f, 0}, {0.028f, 0.012f * static_cast<float>(d.dice.Between(1, 6))}, {0, 0.03f}}, 8,
                    {i % 3 == 0      ? Color{0.9f, 0.1f, 0.1f}
                        : i % 3 == 1 ? Color{0.15f, 0.3f, 0.9f}
                                     : Color{0.95f, 0.95f, 0.95f}});
        });
        const float top = d.building.plan->height;
        // The cord ends at 2.35, just inside the shade, which reaches from 2.12 to 2.36.
        d.Rod({0, top, 0}, {0, 2.35f, 0}, 0.012f, goldTone, 4);
        d.Turned({0, 2.12f, 0}, {{0.46f, 0}, {0.36f, 0.12f}, {0.08f, 0.24f}, {0, 0.24f}}, 14,
            {{0.08f, 0.36f, 0.22f}, Picture::Plain, Stuff::Polished});
        // This disc is the bulb one sees. The light on the table comes from the lamp below it,
        // whose cone opens 58 degrees from straight down.
        d.Turned({0, 2.125f, 0}, {{0, 0}, {0.42f, 0}}, 14, {{1, 0.90f, 0.66f}, Picture::Plain, Stuff::Glowing});
        d.Light({0, 2.1f, 0}, {1, 0.84f, 0.58f}, 2.9f, 4, 58);
        for (float x : {-0.7f, 0.0f, 0.7f})
            Stool(d, {x, 0, -0.86f}, red, 0.60f);
    });
    const auto counter = [&](Vec2 half, int) { // the cashier's golden cage
        // The bars fill the stretch from ends.x to ends.y. They start 6 cm in and follow every 12
        // cm: a stretch of 2.4 m gets 20 bars, the last one 6 cm before the other end.
        const Vec2 ends = Counter(d, half, {lacquer * 2.2f, Picture::Wainscot, Stuff::Polished}, goldTone);
        for (float x = ends.x + 0.06f; x < ends.y; x += 0.12f)
            d.Rod({x, 1.04f, -0.30f}, {x, 2.45f, -0.30f}, 0.011f, goldTone, 4);
        for (float height : {1.55f, 2.45f})
            d.Box({(ends.x + ends.y) / 2, height, -0.30f}, {ends.y - ends.x, 0.05f, 0.05f}, goldTone);
    };
    ForEach(d, 'C', counter);
    // A 'D' is a 'C' with a till, a sign and a lamp. Both call the same lambda, so a change of the
    // cage shows in both.
    ForEach(d, 'D', [&](Vec2 half, int number) {
        counter(half, number);
        Till(d, {0, 1.045f, 0.12f});
        d.Panel({0, 2.78f, -0.34f}, {1.7f, 0.52f}, {{1, 1, 1}, Picture::CashierWord, Stuff::Glowing});
        d.Light({0, 2.5f, -0.8f}, gold, 1.2f, 3.4f);
    });
    ForEach(d, 'H', [&](Vec2 half, int) { // low gilded walls, with drinks on them
        // Nine things stand in eight equal steps, from 0.2 m inside one end to 0.2 m inside the
        // other; wide = 2.4 gives steps of 0.25. A wall of 0.4 m or less would leave no stretch
        // for them.
        const float wide = half.x * 2 - 0.26f;
        for (int i = 0; i < 9; i++) {
            const Color drinks[]{
                {0.20f, 0.55f, 0.25f}, {0.85f, 0.50f, 0.12f}, {0.75f, 0.85f, 0.95f}, {0.60f, 0.10f, 0.12f}};
            const float x = -wide / 2 + 0.2f + (wide - 0.4f) * static_cast<float>(i) / 8;
            const Tone glass{drinks[i % 4], Picture::Plain, Stuff::Polished};
            // Numbers 0, 3 and 6 become stemmed glasses nearer to the front, the other six bottles
            // behind them.
            if (i % 3)
                d.Turned({x, 1.04f, 0.12f}, {{0.04f, 0}, {0.042f, 0.17f}, {0.016f, 0.22f}, {0.016f, 0.31f}, {0, 0.31f}},
                    8, glass);
            else
                d.Turned({x, 1.04f, -0.08f},
                    {{0.03f, 0}, {0.008f, 0.01f}, {0.008f, 0.08f}, {0.05f, 0.13f}, {0.045f, 0.15f}}, 8, glass);
        }
        d.Block(Zero, {wide, 0.98f, 0.62f}, {lacquer * 2.4f, Picture::Wainscot, Stuff::Polished});
        // The ledge about 1.01 starts where the block ends, at 0.98, and its top at 1.04 is where
        // bottles and glasses have their feet.
        d.Box({0, 1.01f, 0}, {wide + 0.1f, 0.06f, 0.74f}, goldTone);
    });
    ForEach(d, 'I', [&](Vec2, int) {
        Pillar(d, 0.33f, {{0.42f, 0.10f, 0.14f}, Picture::Marble, Stuff::Polished}, goldTone);
    });
    ForEach(d, 'M', [&](Vec2 half, int) { MoneyShelf(d, half, Steel); });
    ForEach(d, 'B', [&](Vec2 half, int) { Sofa(d, half, red * 0.8f); });
    ForEach(d, 'K', [&](Vec2 half, int) { Desk(d, half, {0.44f, 0.28f, 0.20f}, {0.22f, 0.15f, 0.13f}); });
    ForEach(d, 'L', [&](Vec2 half, int) { Cabinet(d, half, {0.55f, 0.30f, 0.30f}, Picture::Locker); });

    // The wheel of fortune, taller than a man
    d.StandAt(0.12f, 12, 270);
    // Shapes don't stop anybody; only Stop adds an obstacle. The one below repeats this box's
    // outline, 1.5 by 0.5 m and 0.7 high, and both must change together.
    d.Box({0, 0.35f, -0.25f}, {1.5f, 0.7f, 0.5f}, black);
    d.Stop({0, 0, -0.25f}, {0.75f, 0.25f}, 0.7f);
    // A profile is turned about the y axis. The angle of -90 lays that axis towards -z, so heights
    // of the profile become depth towards the viewer: 0 to 0.14 runs from z = -0.10 to -0.24.
    d.Turned({0, 1.95f, -0.10f}, {{1.10f, 0}, {1.10f, 0.12f}, {1.02f, 0.14f}}, 28, goldTone, {-90, 0, 0});
    for (int i = 0; i < 18; i++) {
        // With sine for x and cosine for y the first bulb is at the top; the others follow 20
        // degrees apart, on the rim's own radius of 1.10.
        const float angle = 2 * Pi * static_cast<float>(i) / 18;
        d.Ball({std::sin(angle) * 1.10f, 1.95f + std::cos(angle) * 1.10f, -0.24f}, 0.045f,
            {{1, 0.92f, 0.60f}, Picture::Plain, Stuff::Glowing});
    }
    // The pointer spans 3.01 to 3.23 and so laps over the rim, which ends at 1.95 + 1.10 = 3.05.
    d.Box({0, 3.12f, -0.28f}, {0.10f, 0.22f, 0.05f}, {{1, 0.15f, 0.15f}, Picture::Plain, Stuff::Glowing});
    d.Light({0, 2.0f, -1.1f}, {1, 0.80f, 0.50f}, 1.8f, 4.5f);

    // A red rope leads to the window of the vault's lobby.
    for (int i = 0; i < 5; i++) {
        // Posts stand 1.8 letters apart, by turns at columns 10.4 and 10.6. The ropes below repeat
        // these numbers from the line between, column 10.5.
        d.StandAt(10.4f + 0.2f * static_cast<float>(i % 2), 8.2f + 1.8f * static_cast<float>(i));
        d.Turned(Zero, {{0.16f, 0}, {0.14f, 0.03f}, {0.025f, 0.05f}, {0.025f, 0.92f}, {0.05f, 0.95f}, {0, 1.0f}}, 8,
            goldTone);
    }
    for (int i = 0; i < 4; i++) {
        d.StandAt(10.5f, 8.2f + 1.8f * static_cast<float>(i));
        // Half of the sideways step from post to post. The sign changes with each rope, so rope 0
        // runs from x = -0.12 to 0.12 and rope 1 back again, starting where the first one ended.
        const float side = i % 2 ? -0.12f : 0.12f;
        // The obstacle fills the whole gap: its middle is 0.9 letters ahead and its half length is
        // 0.9 letters.
        d.Stop({0, 0, -0.9f * Cell}, {0.14f, 0.9f * Cell}, 0.95f);
        Vec3 before{-side, 0.90f, 0};
        for (int part = 1; part <= 5; part++) {
            const float t = static_cast<float>(part) / 5;
            // The term t * (1 - t) is 0 at both ends and lets the rope sag between them. At t =
            // 0.4 and 0.6 it hangs at 0.90 - 0.9 * 0.24 = 0.684. Five straight rods follow the
            // curve.
            const Vec3 next{-side + 2 * side * t, 0.90f - 0.9f * t * (1 - t), -1.8f * Cell * t};
            d.Rod(before, next, 0.024f, {red, Picture::Plain}, 5);
            before = next;
        }
    }
    VaultFrame(d, {{0.20f, 0.19f, 0.22f}, Picture::Plain, Stuff::Polished}, goldTone);
    CeilingCamera(d, 19.2f, 1.1f, 40);
    CeilingCamera(d, 10.8f, 7.2f, -35);
    // Static, because the lambda below returns pointers to these lists.
    static const Trimmings glitter{Sconce({1, 0.72f, 0.42f}, BrassTone),
        Framed(Picture::Shapes, {1.2f, 0.9f}, BrassTone, true), PottedPlant(BrassTone),
        Sconce({1, 0.72f, 0.42f}, BrassTone), Framed(Picture::Portrait, {0.76f, 0.98f}, BrassTone, true)},
        staffRooms{Sheet(Picture::Notice, {0.55f, 0.75f}), FilingCabinet({0.48f, 0.30f, 0.28f}), WallClock(),
            Sheet(Picture::Poster, {0.66f, 0.9f}), WaterCooler(), Extinguisher(), Sheet(Picture::Papers, {1.1f, 0.8f}),
            Cartons()};
    TrimWalls(d, [](float column, float row) -> const Trimmings * {
        return column > 20 ? &staffRooms : column > 9 || row > 6 ? &glitter : nullptr;
    });
}

// Offices take the columns below 5 and above 24 through the whole depth. Between them the rows
// lead from the hall, above 9, through the lobby, above 5, to the vault. The column is tested
// first, so column 3, row 12 is an office.
void FurnishCentralBank(Decor &d) {
    constexpr Color stone{0.93f, 0.89f, 0.80f}, green{0.13f, 0.34f, 0.28f};
    const Tone marble{green * 1.2f, Picture::Marble, Stuff::Polished}, limestone{stone, Picture::Limestone};
    static const Shell hall{{stone * 0.9f, Picture::Limestone, Stuff::Polished},
        {green * 1.5f, Picture::Wainscot, Stuff::Polished}, {stone}, {{0.92f, 0.87f, 0.76f}, Picture::Coffers}, 1.15f,
        Brass},
        lobby{{{0.62f, 0.68f, 0.70f}, Picture::Marble, Stuff::Polished},
            {{0.55f, 0.62f, 0.66f}, Picture::Wainscot, Stuff::Polished}, {{0.66f, 0.72f, 0.76f}},
            {{0.85f, 0.88f, 0.90f}, Picture::Panels}, 1.15f, {0.62f, 0.66f, 0.70f}},
        vault{{{0.52f, 0.55f, 0.60f}, Picture::Concrete, Stuff::Polished},
            {{0.72f, 0.76f, 0.82f}, Picture::Safes, Stuff::Polished}, {{0.60f, 0.64f, 0.68f}},
            {{0.62f, 0.65f, 0.68f}, Picture::Panels}, 2.2f, {0.42f, 0.45f, 0.50f}},
        office{{{0.58f, 0.40f, 0.28f}, Picture::Parquet}, {{0.50f, 0.32f, 0.22f}, Picture::Wainscot},
            {{0.80f, 0.80f, 0.70f}}, {{0.90f, 0.88f, 0.82f}}, 1.15f, {0.40f, 0.26f, 0.18f}};
    // LightAt starts from this colour before it adds lamps, so it decides how dark places out of
    // their reach are. In linear light the red of 0.42 is about 0.15, the casino's 0.27 only about
    // 0.06.
    d.air = {0.42f, 0.41f, 0.40f};
    d.BuildShell(
        [](float column, float row) -> const Shell & {
            return column < 5 || column > 24 ? office : row > 9 ? hall : row > 5 ? lobby : vault;
        },
        {{0.98f, 0.95f, 0.84f}, Picture::Plain, Stuff::Glowing});
    HangLamps(d, [&](float column, float row) {
        // Between the offices, rows from 9 upward get nothing here, since the hall has its own
        // lamps below. Rows under 5, the vault, get the stronger tubes.
        const bool side = column < 5 || column > 24;
        if (side)
            Globe(d, column, row, WarmLight, 0.75f, 6.5f);
        else if (row < 9)
            Tube(d, column, row, {0.90f, 0.97f, 1}, row < 5 ? 0.9f : 0.62f, 6.5f);
    });
    // Daylight stands in the hall, and globes hang along the avenue of pillars.
    for (float column : {3.0f, 8.0f, 11.0f, 18.0f, 21.0f, 26.0f}) {
        d.StandAt(column, 18.0f);
        d.Light({0, 2.6f, 0}, {1, 0.95f, 0.80f}, 1.15f, 8.5f);
    }
    for (float column : {11.5f, 14.5f, 17.5f})
        for (float row : {11.2f, 15.5f}) {
            d.StandAt(column, row);
            // The parts are measured from the ceiling. The cord is 1.3 m long and meets the top of
            // the globe, whose middle is 1.5 m down and whose radius is 0.20. The lamp sits at the
            // globe's lowest point; shapes throw no shadow, as Hidden looks at walls only.
            const float top = d.building.plan->height;
            d.Rod({0, top, 0}, {0, top - 1.3f, 0}, 0.016f, BrassTone, 4);
            d.Ball({0, top - 1.5f, 0}, 0.20f, {{1, 0.94f, 0.80f}, Picture::Plain, Stuff::Glowing});
            d.Turned({0, top - 1.36f, 0}, {{0.21f, 0}, {0.10f, 0.08f}, {0, 0.10f}}, 10, BrassTone);
            d.Light({0, top - 1.7f, 0}, WarmLight, 0.85f, 7);
        }

    const auto counter = [&](Vec2 half, int) {
        const Vec2 ends = Counter(d, half, marble, {{0.42f, 0.24f, 0.15f}, Picture::Plain, Stuff::Polished});
        const float middle = (ends.x + ends.y) / 2, length = ends.y - ends.x;
        // The pane reaches from 1.05 to 1.75, just under the rail at 1.76. The fourth number of
        // its colour, 0.14, is how opaque it is.
        d.Box({middle, 1.40f, -0.28f}, {length, 0.70f, 0.02f},
            {{0.78f, 0.94f, 0.90f, 0.14f}, Picture::Plain, Stuff::Glass});
        d.Rod({ends.x, 1.76f, -0.28f}, {ends.y, 1.76f, -0.28f}, 0.022f, BrassTone);
        for (float x : {ends.x + 0.03f, ends.y - 0.03f})
            d.Rod({x, 1.04f, -0.28f}, {x, 1.76f, -0.28f}, 0.018f, BrassTone);
    };
    ForEach(d, 'C', [&](Vec2 half, int number) {
        counter(half, number);
        // Workplaces are 1.2 m apart, the first 0.6 m from the end: half.x = 1.8 gives x = -1.2, 0
        // and 1.2.
        for (float x = -half.x + 0.6f; x < half.x; x += 1.2f) {
            DeskLamp(d, {x, 1.045f, 0.1f}, {0.16f, 0.80f, 0.46f});
            Monitor(d, {x + 0.4f, 1.045f, 0.12f});
        }
    });
    ForEach(d, 'D', [&](Vec2 half, int number) {
        counter(half, number);
        Till(d, {0, 1.045f, 0.12f});
        d.Panel({0, 2.02f, -0.30f}, {0.95f, 0.34f}, {{1, 1, 1}, Picture::ExchangeWord, Stuff::Glowing});
    });
    ForEach(d, 'H', [&](Vec2 half, int) { // low marble walls with lamps
        const float wide = half.x * 2 - 0.28f;
        d.Block(Zero, {wide, 0.96f, 0.60f}, {stone, Picture::Marble, Stuff::Polished});
        // The slab spans 0.96 to 1.04: it starts on the block and ends at the height of the lamps'
        // feet.
        d.Box({0, 1.0f, 0}, {wide + 0.1f, 0.08f, 0.74f}, marble);
        for (float side : {-1.0f, 1.0f})
            d.Within({side * (wide / 2 - 0.25f), 1.04f, 0}, 0, [&] {
                d.Turned(Zero, {{0.07f, 0}, {0.025f, 0.04f}, {0.02f, 0.30f}, {0.06f, 0.34f}}, 8, BrassTone);
                d.Ball({0, 0.45f, 0}, 0.115f, {{1, 0.93f, 0.76f}, Picture::Plain, Stuff::Glowing});
                d.Light({0, 0.55f, 0}, WarmLight, 0.6f, 3);
            });
    });
    ForEach(d, 'I', [&](Vec2, int) { Pillar(d, 0.36f, limestone, {stone * 0.95f, Picture::Plain}, 16); });
    ForEach(d, 'M', [&](Vec2 half, int) { MoneyShelf(d, half, Steel); });
    ForEach(d, 'P', [&](Vec2, int) { Palm(d, Brass); });
    ForEach(d, 'B', [&](Vec2 half, int) { Sofa(d, half, green * 1.5f); });
    ForEach(d, 'K', [&](Vec2 half, int) {
        Desk(d, half, {0.52f, 0.32f, 0.21f}, {0.38f, 0.23f, 0.15f});
        DeskLamp(d, {half.x - 0.55f, 0.765f, 0.05f}, {0.16f, 0.80f, 0.46f});
        Chair(d, {0.1f, 0, 0.72f}, 0, {0.22f, 0.16f, 0.13f});
    });
    ForEach(d, 'L', [&](Vec2 half, int) { Cabinet(d, half, {0.46f, 0.30f, 0.20f}, Picture::Binders); });

    // The clock over the bars, and the rose in the floor before them
    d.StandAt(14.5f, 9.12f);
    // The same turn as for the casino's wheel. The ring's inner edge comes out at z = -0.13; the
    // face lies 5 mm before it and the two hands before that at unequal depths, so that they don't
    // share a plane.
    d.Turned({0, 3.75f, 0}, {{0.80f, 0}, {0.80f, 0.10f}, {0.70f, 0.13f}}, 24, BrassTone, {-90, 0, 0});
    d.Disc({0, 3.75f, -0.135f}, 0.74f, {{1, 1, 1}, Picture::Clock});
    // The angle turns a hand about its own middle, so the middle is moved out along the hand. An
    // offset of (0.10, 0.11) from the clock's centre points 42 degrees from upright; the hand
    // reaches about 0.36 outwards and 0.06 past the centre.
    d.Box({0.10f, 3.86f, -0.145f}, {0.05f, 0.42f, 0.01f}, Dark, {0, 0, -42});
    d.Box({-0.17f, 3.83f, -0.15f}, {0.04f, 0.56f, 0.01f}, Dark, {0, 0, 64});
    d.Light({0, 3.9f, -1.0f}, WarmLight, 1.0f, 3);
    d.StandAt(14.5f, 15.8f);
    // Disc looks towards -z; this turn makes that direction point up, and z = -0.008 means 8 mm
    // above the floor. The next StandAt replaces the frame, so the turn doesn't spread to the
    // bands.
    d.frame = d.frame * glm::mat4_cast(FromAngles(90, 0, 0));
    d.Disc({0, 0, -0.008f}, 2.2f, {{1, 1, 1}, Picture::Compass, Stuff::Polished});
    for (float side : {-1.0f, 1.0f}) { // green bands along the axis
        d.StandAt(14.5f + side * 2.3f, 14.2f);
        d.Top({0, 0.006f, 0}, {0.22f, 11.0f}, marble);
    }
    VaultFrame(d, {{0.30f, 0.34f, 0.40f}, Picture::Plain, Stuff::Polished}, BrassTone);
    // Its lobby: steel ribs, a word over the door, lamps that point at it, and a line one does not cross
    for (float column : {7.4f, 9.6f, 11.8f, 17.2f, 19.4f, 21.6f}) {
        d.StandAt(column, 5.12f);
        const float top = d.building.plan->height;
        d.Box({0, top / 2, -0.05f}, {0.34f, top, 0.12f}, {{0.40f, 0.45f, 0.52f}, Picture::Plain, Stuff::Polished});
        d.Ball({0, 2.5f, -0.16f}, 0.09f, Lit);
        d.Light({0, 2.6f, -0.5f}, ColdLight, 0.5f, 2.6f);
    }
    d.StandAt(14.5f, 5.12f);
    // The word, the red lights, the strong lamp and the stripes count from the place set just
    // above. A StandAt between them would carry off the rest.
    d.Panel({0, 3.35f, -0.06f}, {2.0f, 0.56f}, {{1, 1, 1}, Picture::VaultWord, Stuff::Glowing});
    for (float side : {-1.55f, 1.55f}) {
        d.Ball({side, 3.35f, -0.10f}, 0.11f, {{1, 0.25f, 0.16f}, Picture::Plain, Stuff::Glowing});
        d.Light({side, 3.35f, -0.5f}, {1, 0.3f, 0.2f}, 0.5f, 2.4f);
    }
    d.Light({0, 3.9f, -2.2f}, {1, 0.94f, 0.82f}, 2.0f, 6.5f, 50);
    // Sixteen tiles of 0.32 m, with middles from -2.4 to 2.4, join into a line of 5.12 m. Odd
    // tiles are yellow.
    for (int i = 0; i < 16; i++)
        d.Top({-2.4f + 0.32f * static_cast<float>(i), 0.008f, -1.7f}, {0.32f, 0.20f},
            {i % 2 ? Color{0.95f, 0.76f, 0.16f} : DarkGrey});
    static const Trimmings paintings{Framed(Picture::Harbour, {1.4f, 1.0f}, BrassTone, true), PottedPlant(BrassTone),
        Framed(Picture::Portrait, {0.86f, 1.1f}, BrassTone, true), Sconce({1, 0.90f, 0.70f}, BrassTone),
        Framed(Picture::Hills, {1.4f, 1.0f}, BrassTone, true)},
        offices{Framed(Picture::Hills, {1.15f, 0.82f}, {{0.30f, 0.19f, 0.12f}}), PottedPlant({{0.20f, 0.40f, 0.34f}}),
            Framed(Picture::Diploma, {0.56f, 0.44f}, BrassTone), WallClock(), FilingCabinet({0.42f, 0.28f, 0.19f}),
            Framed(Picture::CityMap, {1.2f, 0.9f}, {{0.30f, 0.19f, 0.12f}}), WaterCooler(),
            Framed(Picture::Portrait, {0.7f, 0.9f}, BrassTone, true)},
        steel{Extinguisher(), FuseBox(), Sheet(Picture::Notice, {0.55f, 0.75f})};
    TrimWalls(d, [](float column, float row) -> const Trimmings * {
        // The borders agree with the shell's: exactly row 9 counts as lobby and exactly row 5 as
        // vault, for which the answer is null.
        return column < 5 || column > 24 ? &offices : row > 9 ? &paintings : row > 5 ? &steel : nullptr;
    });
    CeilingCamera(d, 6.3f, 10.3f, -40);
    CeilingCamera(d, 22.7f, 10.3f, 40);
    CeilingCamera(d, 6.3f, 6.2f, -40);
}

}
