/*
 * Builds the meshes of things to take: the shell of a safe, or one loose piece such as a bundle of
 * cash, a band with a disc or gem, or a case with its contents. MakeTreasure chooses by the kind's
 * recipe and number. A safe goes into shape.body together with a solid, and the function returns
 * there; the other shapes are gathered in a UsablePart that is handed to the shape at the end.
 * Ring and Bundle are small builders which both MakeTreasure and MakeJewelCase use. Cases are laid
 * out around z = 0 and face +x.
 */
#include "content/houses/recipes.h"

#include <cmath>

namespace content::houses {

namespace {

void Ring(Joiner &joiner, Vec3 middle, float radius, float thick, Dye dye, int beads) {
    for (int i = 0; i < beads; ++i) {
        // Both ends come from the index, so neighbouring rods meet: with 8 beads rod 0 spans 0 to
        // 45 degrees and rod 7 ends at 360, which closes the loop.
        const float a = 2 * Pi * static_cast<float>(i) / static_cast<float>(beads),
                    b = 2 * Pi * static_cast<float>(i + 1) / static_cast<float>(beads);
        joiner.Rod(middle + Vec3(std::cos(a), 0, std::sin(a)) * radius,
            middle + Vec3(std::cos(b), 0, std::sin(b)) * radius, thick, dye, 4);
    }
}

void Bundle(Joiner &joiner, Vec3 low, Vec3 high) {
    const float third = (high.z - low.z) / 3;
    joiner.Board(low, high, Dye::Cash, side::All & ~side::Bottom);
    // The band covers the middle third in z and stands 2 mm proud at the sides and top, or its
    // faces would share a plane with the cash and flicker.
    joiner.Board({low.x - 0.002f, low.y, low.z + third}, {high.x + 0.002f, high.y + 0.002f, high.z - third}, Dye::Paper,
        side::All & ~side::Bottom);
}

void MakeJewelCase(int number, const Vec3 &low, const Vec3 &high, Joiner &joiner) {
    const float y = low.y + 0.035f;
    const bool closed = number == 408 || number == 418 || number == 420;
    const Dye wood = number == 420 || number == 413 ? Dye::WoodDark : number == 408 ? Dye::Red : Dye::Velvet;
    if (closed) {
        joiner.Board(low, {high.x, high.y - 0.04f, high.z}, wood, side::All & ~side::Bottom);
        // The lid begins 5 mm below the top edge of the box, so no slit shows between the two.
        joiner.Cushion({low.x, high.y - 0.045f, low.z}, high, wood, 0.02f, 1.1f);
        joiner.Board({high.x, high.y - 0.065f, -0.015f}, {high.x + 0.005f, high.y - 0.03f, 0.015f}, Dye::Gold);
        for (const float z : {low.z, high.z - 0.012f})
            joiner.Board({low.x - 0.002f, low.y, z}, {high.x + 0.002f, high.y - 0.04f, z + 0.012f}, Dye::Gold,
                side::Right | side::Left | side::Front | side::Back);
        return;
    }
    // y is the top of the tray. The contents are placed from it, so they follow when its height
    // changes.
    joiner.Board(low, {high.x, y, high.z}, wood, side::All & ~side::Bottom);
    joiner.Board({low.x + 0.012f, y, low.z + 0.012f}, {high.x - 0.012f, y + 0.004f, high.z - 0.012f},
        number == 421 ? Dye::Black : Dye::Velvet, side::Top, 1.25f);
    if (number != 410 && number != 411 && number != 412 && number != 416) // the lid stands open
        joiner.Leaning({low.x - 0.008f, y + 0.042f, 0}, {0.012f, 0.09f, high.z - low.z}, FromAngles(0, 0, 12), wood);
    switch (number) {
    case 407:
    case 415:
        Ring(joiner, {0.01f, y + 0.016f, 0}, 0.04f, 0.007f, number == 407 ? Dye::Silver : Dye::Gold, 8);
        return joiner.Turned({0.05f, y + 0.014f, 0}, {{0.024f, 0}, {0.024f, 0.012f}, {0, 0.013f}}, 9, Dye::Paper);
    case 410:
        // i / 2 picks one of three columns and i % 2 the row: ring 3 lies at x 0.005, z 0.04.
        // Rings 0 and 3 are silver, the others gold.
        for (int i = 0; i < 6; ++i)
            Ring(joiner, {-0.04f + 0.045f * static_cast<float>(i / 2), y + 0.012f, i % 2 ? 0.04f : -0.04f}, 0.013f,
                0.003f, i % 3 ? Dye::Gold : Dye::Silver, 6);
        return;
    case 411:
        for (const float z : {-0.05f, 0.0f, 0.05f})
            Ring(joiner, {0, y + 0.014f, z}, 0.034f, 0.005f, z == 0 ? Dye::Silver : Dye::Gold, 8);
        return;
    case 412:
    case 416:
        // The angles run from 0.4 to 5.9 radians, short of a full turn of 6.28, so the string
        // stays open towards +x, where the gem is set.
        for (int i = 0; i < 11; ++i) {
            const float a = 0.4f + 0.55f * static_cast<float>(i);
            joiner.Ball({0.055f * std::cos(a), y + 0.012f, 0.08f * std::sin(a)}, {0.01f, 0.01f, 0.01f},
                number == 416 ? Dye::Paper : Dye::Gold, 3, 5);
        }
        return joiner.Ball({0.07f, y + 0.014f, 0}, {0.014f, 0.012f, 0.014f}, Dye::Gem, 3, 5);
    case 413:
        // Rows of three; i / 6 is 1 for the last two pieces alone, which lifts them by 6 mm.
        for (int i = 0; i < 8; ++i)
            joiner.Turned({-0.04f + 0.045f * static_cast<float>(i % 3), y + 0.006f * static_cast<float>(i / 6),
                              -0.06f + 0.055f * static_cast<float>(i / 3)},
                {{0.02f, 0}, {0.02f, 0.009f}, {0, 0.009f}}, 8, Dye::Gold);
        return;
    case 417:
        for (int i = 0; i < 4; ++i) {
            const float z = -0.07f + 0.046f * static_cast<float>(i);
            joiner.Board({-0.06f, y + 0.004f, z - 0.004f}, {0.04f, y + 0.01f, z + 0.004f}, Dye::Silver);
            joiner.Ball({0.052f, y + 0.008f, z}, {0.02f, 0.006f, 0.013f}, Dye::Silver, 3, 6);
        }
        return;
    case 421:
        return Bundle(joiner, {low.x + 0.02f, y, low.z + 0.02f}, {high.x - 0.02f, y + 0.05f, high.z - 0.02f});
    default:
        for (int i = 0; i < 5; ++i)
            joiner.Turned(
                {-0.03f + 0.03f * static_cast<float>(i % 3), y + 0.004f, -0.07f + 0.035f * static_cast<float>(i)},
                {{0.006f, 0}, {0.013f, 0.012f}, {0, 0.02f}}, 5, i % 2 ? Dye::Gem : Dye::Gold);
        return;
    }
}

}

/// Loot is one thing to take: it has no body but this.
void MakeTreasure(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High();
    const int number = kind.number;
    if (kind.recipe == Recipe::Safe) { // looks to +z; door, drill and cash are hung into it
        const float w = kind.size.x / 2, front = number == 435 ? kind.size.z / 2 : 0.18f,
                    back = number == 430 ? -0.16f : -kind.size.z / 2, wall = 0.04f; // the first is let into a wall
        Joiner joiner(shape.body);
        // The sides take the full height, and floor and roof fit between them, so no boards
        // overlap. The +z side stays open.
        joiner.Board({-w, low.y, back}, {-w + wall, high.y, front}, Dye::DarkMetal);
        joiner.Board({w - wall, low.y, back}, {w, high.y, front}, Dye::DarkMetal);
        joiner.Board({-w + wall, low.y, back}, {w - wall, low.y + wall, front}, Dye::DarkMetal);
        joiner.Board({-w + wall, high.y - wall, back}, {w - wall, high.y, front}, Dye::DarkMetal);
        joiner.Board(
            {-w + wall, low.y + wall, back}, {w - wall, high.y - wall, back + wall}, Dye::Grey, side::Front, 0.7f);
        // The back slab alone becomes a solid; the other four boards are just mesh.
        shape.solids.push_back({{-w, low.y, back}, {w, high.y, back + wall}});
        return;
    }
    UsablePart part;
    part.low = low;
    part.high = high;
    Joiner joiner(*part.mesh);
    // These numbers are tested before the recipe, so they keep their own shape whatever recipe
    // they carry.
    if (number == 428 || number == 429) {
        Bundle(joiner, low, high);
    } else if (number == 419) {
        joiner.Ball({0, low.y + 0.05f, 0}, {0.085f, 0.05f, 0.10f}, Dye::Cream, 5, 8);
        joiner.Turned({0, low.y + 0.09f, 0}, {{0.03f, 0}, {0.02f, 0.012f}, {0.035f, 0.035f}}, 7, Dye::Cream, 0.9f);
        Bundle(joiner, {0.05f, low.y, -0.05f}, {0.09f, low.y + 0.02f, 0.05f});
    } else if (kind.recipe == Recipe::Jewels) {
        const Dye band = number == 424 ? Dye::Leather : number == 423 ? Dye::Silver : Dye::Gold;
        // The band lies flat around the origin and ignores low and high. What sits on it is placed
        // at x 0.045, the band's own radius.
        Ring(joiner, {0, 0, 0}, 0.045f, number == 425 ? 0.004f : 0.008f, band, 9);
        if (number != 425 && number != 427)
            joiner.Turned({0.045f, -0.006f, 0}, {{0.024f, 0}, {0.024f, 0.014f}, {0, 0.015f}}, 9, Dye::Paper);
        if (number == 427) joiner.Ball({0.045f, 0, 0}, {0.014f, 0.014f, 0.014f}, Dye::Gem, 3, 5);
    } else {
        MakeJewelCase(number, low, high, joiner);
    }
    shape.parts.push_back(std::move(part));
}

}
