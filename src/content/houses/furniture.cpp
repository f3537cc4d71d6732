/*
 * Builds cabinets, shelves, tables, desks, chairs, sofas and beds into the box of a kind, choosing
 * measures and dyes by kind.number. MakeFurniture picks the builder by recipe; fixed pieces go
 * through a Joiner into shape.body and solid boxes into shape.solids. What opens is made apart:
 * cabinets and desks call AddCarcass for a box open to the front, then AddRow, MakeDrawers or
 * AddFront, which put parts with a closed and an open position into shape.parts. For what stands
 * at a wall, low x is the back, high x the front and z the width, although kind.size.x holds that
 * width.
 */
#include "content/houses/recipes.h"

#include <cmath>

namespace content::houses {

namespace {

// Thickness of a board, height of the foot board, and the slit kept round a front. A front loses
// Gap at each of its edges, so two neighbours stand 8 mm apart.
constexpr float Plank = 0.02f, Plinth = 0.06f, Gap = 0.004f;
constexpr int Seen = side::All & ~side::Left & ~side::Bottom; // of what stands at a wall

/// A front with its handle. A drawer slides out with its tray; a door turns about one edge.
struct Front {
    // Edges of the opening in the coordinates of the model, before AddFront takes Gap off.
    float z0, z1, y0, y1;
    bool drawer = false, hingedFar = false; // at the end of higher z
};

// Makes a part whose mesh has its own origin: the lower corner of a drawer front, or the hinge of
// a door, so that opening is a mere shift or a turn about y. x is the back of the panel, and depth
// matters for drawers only. The opening must be larger than 2 * Gap both ways, or the panel has no
// size.
void AddFront(Shape &shape, const Front &front, float x, float depth, Dye dye) {
    UsablePart part;
    Joiner joiner(*part.mesh);
    const float wide = front.z1 - front.z0 - 2 * Gap, tall = front.y1 - front.y0 - 2 * Gap;
    if (front.drawer) {
        part.place = {x, front.y0 + Gap, front.z0 + Gap};
        // An open drawer comes out by 72 percent of its depth. At a depth of 0.5 it moves 0.36,
        // and as its tray is 0.45 long, 9 cm of it stay inside.
        part.openPlace = part.place + Vec3(depth * 0.72f, 0, 0);
        joiner.Board({0, 0, 0}, {Plank, tall, wide}, dye);
        joiner.Handle({Plank, tall * 0.62f, wide / 2}, false, Dye::Steel, std::min(0.16f, wide * 0.4f));
        // The tray reaches back to 5 cm short of the depth, clear of the cabinet's back. Its sides
        // take 62 percent of the front's height but at most 0.16: a front 0.25 high gives 0.155.
        const float in = -depth + 0.05f, rim = std::min(tall * 0.62f, 0.16f); // the tray
        joiner.Sheet({in, 0.012f, 0.02f}, {in, 0.012f, wide - 0.02f}, {0, 0.012f, wide - 0.02f}, {0, 0.012f, 0.02f},
            Dye::WoodLight, 0.85f);
        joiner.Sheet({in, 0, 0.02f}, {in, rim, 0.02f}, {0, rim, 0.02f}, {0, 0, 0.02f}, Dye::WoodLight, 0.8f, true);
        joiner.Sheet({0, 0, wide - 0.02f}, {0, rim, wide - 0.02f}, {in, rim, wide - 0.02f}, {in, 0, wide - 0.02f},
            Dye::WoodLight, 0.8f, true);
        // Bounds in the part's own coordinates, of the panel with some room for the handle; the
        // tray is not included.
        part.low = {-0.01f, 0, 0};
        part.high = {Plank + 0.015f, tall, wide};
        part.holds = true;
    } else {
        // A far hinge puts the origin at the high z edge, and the panel runs from -wide to 0
        // instead of from 0 to wide. An opening from 0 to 0.5 gives wide 0.492, the hinge at 0.496
        // and the other edge at 0.004.
        const float hinge = front.hingedFar ? front.z1 - Gap : front.z0 + Gap, z0 = front.hingedFar ? -wide : 0,
                    z1 = z0 + wide;
        part.place = part.openPlace = {x, front.y0 + Gap, hinge};
        // The sign follows the hinge so that the free edge swings to +x, away from the carcass: a
        // turn of +100 degrees about y carries +z towards +x, and -100 does the same for -z.
        part.openTurn = {0, front.hingedFar ? -100.0f : 100.0f, 0};
        joiner.Board({0, 0, z0}, {Plank, tall, z1}, dye);
        if (tall > 0.5f && wide > 0.3f) // a field that lies a little deeper
            joiner.Sheet({Plank + 0.001f, 0.07f, z0 + 0.07f}, {Plank + 0.001f, tall - 0.07f, z0 + 0.07f},
                {Plank + 0.001f, tall - 0.07f, z1 - 0.07f}, {Plank + 0.001f, 0.07f, z1 - 0.07f}, dye, 0.92f);
        // Doors taller than 1 have the handle near half height, those that start above 1 have it
        // 10 cm from their lower edge, and the others 10 cm from their upper edge. It sits 5 cm
        // from the edge opposite the hinge.
        joiner.Handle({Plank,
                          tall > 1       ? tall * 0.48f
                          : front.y0 > 1 ? 0.10f
                                         : tall - 0.10f,
                          front.hingedFar ? z0 + 0.05f : z1 - 0.05f},
            true);
        part.low = {-0.01f, 0, z0};
        part.high = {Plank + 0.015f, tall, z1};
    }
    shape.parts.push_back(std::move(part));
}

/// Sides, back, top and boards: open to the front, so that one can reach in.
void AddCarcass(Shape &shape, Vec3 low, Vec3 high, Dye dye, const std::vector<float> &boards, float plinth = Plinth) {
    // The boards are given by their upper faces, as heights of the model and not counted from
    // low.y. The sides end where the fronts begin, the inner boards a Gap earlier, and only the
    // top reaches high.x, over the fronts. The caller adds the fronts.
    Joiner joiner(shape.body);
    const float door = high.x - Plank, front = door - Gap;
    joiner.Board({low.x, low.y, low.z}, {door, high.y, low.z + Plank}, dye, Seen);
    joiner.Board({low.x, low.y, high.z - Plank}, {door, high.y, high.z}, dye, Seen);
    joiner.Board({low.x, high.y - Plank, low.z}, {high.x, high.y, high.z}, dye, side::All & ~side::Left);
    joiner.Board(low, high, dye, side::Left, 0.9f); // some stand free
    // The inner face of the back, 1 cm before the outer one. The board above has its face at low x
    // alone, so without this sheet an open cabinet would show no back inside.
    joiner.Sheet({low.x + 0.01f, low.y, low.z}, {low.x + 0.01f, high.y, low.z}, {low.x + 0.01f, high.y, high.z},
        {low.x + 0.01f, low.y, high.z}, dye, 0.72f);
    if (plinth > 0)
        joiner.Board({low.x, low.y, low.z + Plank}, {front - 0.03f, low.y + plinth, high.z - Plank}, dye,
            side::Right | side::Top, 0.7f);
    for (const float board : boards)
        joiner.Board({low.x, board - Plank, low.z + Plank}, {front, board, high.z - Plank}, dye,
            side::Right | side::Top | side::Bottom, 0.85f);
    const auto solid = [&](Vec3 a, Vec3 b) { shape.solids.push_back({a, b}); };
    // Five thin boxes instead of one keep the inside free: two sides, back, top and floor. Sides
    // and floor end 3.4 cm behind high.x, clear of the fronts. The inner boards get no box, and
    // the floor is at least a Plank thick even where plinth is 0.
    solid(low, {front - 0.01f, high.y, low.z + Plank});
    solid({low.x, low.y, high.z - Plank}, {front - 0.01f, high.y, high.z});
    solid(low, {low.x + 0.03f, high.y, high.z});
    solid({low.x, high.y - Plank, low.z}, high);
    solid(low, {front - 0.01f, low.y + std::max(plinth, Plank), high.z});
}

/// Fronts beside each other that fill a height.
void AddRow(Shape &shape, Vec3 low, Vec3 high, float y0, float y1, int count, bool drawers, Dye dye) {
    // Fronts have equal widths from low z to high z, while y0 and y1 are heights of the model.
    // Doors with an even index hinge at low z and those with an odd one at high z, so 0 and 1 open
    // from their common middle. A single door hinges at high z.
    for (int i = 0; i < count; ++i) {
        const float width = (high.z - low.z) / static_cast<float>(count), z = low.z + width * static_cast<float>(i);
        AddFront(shape, {z, z + width, y0, y1, drawers, i % 2 == 1 || count == 1}, high.x - Plank,
            high.x - low.x - Plank, dye);
    }
}

// The levels are borders, so five of them make four drawers, one above the other. They are counted
// from low.y, unlike y0 and y1 of AddRow. Comparing i + 1 with the size keeps an empty list from
// wrapping round below zero.
void MakeDrawers(Shape &shape, Vec3 low, Vec3 high, const std::vector<float> &levels, Dye dye) {
    for (std::size_t i = 0; i + 1 < levels.size(); ++i)
        AddRow(shape, low, high, low.y + levels[i], low.y + levels[i + 1], 1, true, dye);
}

/// Worktop with units below it, or hanging ones. Kitchens are made larger than life and scaled down.
void MakeKitchenUnit(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High();
    const bool hanging = kind.number == 162 || kind.number == 163 || kind.number == 167 || kind.number == 168;
    // Indexed by kind.number - 160, so 163 reads fronts[3] = 2. The test for 168 guards the upper
    // end only; a number below 160 would read before the array, and the condition in MakeCabinet
    // keeps such numbers away.
    const int fronts[]{3, 2, 4, 2, 4, 4, 0, 2, 1}; // usable ones of 160 to 168; the others are for show
    const int usable = kind.number <= 168 ? fronts[kind.number - 160] : kind.number == 190 ? 4 : 0;
    // A unit on the floor keeps 5 cm at the top for the worktop and 13 cm below the fronts for the
    // plinth, and its carcass stays 4 cm behind the worktop's edge. Hanging ones use the full
    // height and depth.
    const float top = hanging ? high.y : high.y - 0.05f, base = hanging ? low.y + 0.01f : low.y + 0.13f;
    const float depth = hanging ? high.x : high.x - 0.04f;
    // As many fronts of about 0.62 as the width suggests, but not fewer than can be used. A width
    // of 2.4 gives 3.87 and thus 4; at a width of 1.2 rounding gives 2, yet 160 would keep its 3.
    const int count = std::max(usable, static_cast<int>(std::lround((high.z - low.z) / 0.62f)));
    std::vector<float> boards{(low.y + high.y) / 2};
    if (hanging) boards.push_back(low.y + 0.036f); // where the bottles stand
    AddCarcass(shape, low, {depth, top, high.z}, Dye::Front, boards, hanging ? 0 : 0.13f);
    Joiner joiner(shape.body);
    const bool drawers = kind.number == 165;
    // 165 stacks four drawers over the full width, the others put their fronts side by side. The
    // first usable ones become parts that open. The remaining ones are fixed boards in the body
    // with the same Gap round them, so that both look alike while shut.
    for (int i = 0; i < (drawers ? 4 : count); ++i) {
        const float width = (high.z - low.z) / static_cast<float>(drawers ? 1 : count),
                    z = low.z + width * static_cast<float>(drawers ? 0 : i);
        const float y0 = drawers ? base + (top - base) * static_cast<float>(i) / 4 : base,
                    y1 = drawers ? base + (top - base) * static_cast<float>(i + 1) / 4 : top;
        if (i < usable) {
            AddFront(
                shape, {z, z + width, y0, y1, drawers, i % 2 == 1}, depth - Plank, depth - low.x - Plank, Dye::Front);
            continue;
        }
        joiner.Board({depth - Plank, y0 + Gap, z + Gap}, {depth, y1 - Gap, z + width - Gap}, Dye::Front,
            side::All & ~side::Left);
        joiner.Handle(
            {depth, hanging ? y0 + 0.12f : y1 - 0.12f, i % 2 ? z + 0.07f : z + width - 0.07f}, true, Dye::Steel, 0.16f);
    }
    if (hanging) return;
    joiner.Board({low.x, top, low.z}, {high.x, high.y, high.z}, Dye::Worktop);
    shape.solids.push_back({{low.x, top, low.z}, high});
    if (kind.number == 160 || kind.number == 164 || kind.number == 166) { // a sink with its tap
        const float z = kind.number == 166 ? low.z + 0.9f : high.z - 0.75f, x = low.x + 0.16f;
        joiner.Board(
            {x, high.y, z - 0.36f}, {x + 0.46f, high.y + 0.008f, z + 0.36f}, Dye::Steel, side::All & ~side::Bottom);
        // The basin is not cut out: this sheet lies 1 mm above the steel plate and stands for the
        // hollow.
        joiner.Sheet({x + 0.04f, high.y + 0.009f, z - 0.32f}, {x + 0.04f, high.y + 0.009f, z + 0.32f},
            {x + 0.42f, high.y + 0.009f, z + 0.32f}, {x + 0.42f, high.y + 0.009f, z - 0.32f}, Dye::Steel, 0.55f);
        joiner.Rod({x - 0.03f, high.y, z}, {x - 0.03f, high.y + 0.30f, z}, 0.018f, Dye::Steel);
        joiner.Rod({x - 0.03f, high.y + 0.30f, z}, {x + 0.18f, high.y + 0.27f, z}, 0.015f, Dye::Steel);
    }
    if (kind.number == 191) // the corner's backs have tiles
        joiner.Board({low.x, high.y, low.z}, {low.x + 0.02f, high.y + 0.12f, high.z}, Dye::Worktop,
            side::Right | side::Top, 0.95f);
}

// Kitchen numbers go on to MakeKitchenUnit, the cases have fronts that open, and other numbers
// leave the switch for a small cabinet with fixed ones. Heights passed to AddCarcass and AddRow
// are those of the model, so the cases that start a row at Plinth presume a floor at y = 0.
void MakeCabinet(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High();
    const float height = kind.size.y;
    if ((kind.number >= 160 && kind.number <= 168) || kind.number == 190 || kind.number == 191)
        return MakeKitchenUnit(kind, shape);
    switch (kind.number) {
    case 123:
        AddCarcass(shape, low, high, Dye::Wood, {0.52f});
        return AddRow(shape, low, high, Plinth, height - Plank, 2, false, Dye::Wood);
    case 124:
        AddCarcass(shape, low, high, Dye::White, {0.52f});
        return AddRow(shape, low, high, Plinth, height - Plank, 2, false, Dye::White);
    case 125:
        AddCarcass(shape, low, high, Dye::Wood, {0.52f, 1.19f});
        return AddRow(shape, low, high, Plinth, height - Plank, 3, false, Dye::White);
    case 126:
    case 496: {
        // Heights below zero, because the origin of these two models lies above their floor. Each
        // half gets one drawer from -1.14 to -0.87 and one from -0.87 to -0.59. 126 closes the
        // space from there to 0 with two doors, 496 leaves it open.
        AddCarcass(shape, low, high, Dye::Wood, {-0.59f, -0.30f, 0, 0.61f});
        const float half = (low.z + high.z) / 2;
        const Vec3 left{low.x, low.y, low.z}, leftHigh{high.x, high.y, half}, right{low.x, low.y, half};
        const Dye front = kind.number == 126 ? Dye::White : Dye::Wood;
        AddRow(shape, left, leftHigh, -1.14f, -0.87f, 1, true, front);
        AddRow(shape, right, high, -1.14f, -0.87f, 1, true, front);
        AddRow(shape, left, leftHigh, -0.87f, -0.59f, 1, true, front);
        AddRow(shape, right, high, -0.87f, -0.59f, 1, true, front);
        if (kind.number == 126) AddRow(shape, low, high, -0.59f, 0, 2, false, front);
        return;
    }
    case 127:
        // The lowest board and the last drawer level are both 1.18: the drawers end at that board
        // and the shelves above it stay open.
        AddCarcass(shape, low, high, Dye::Wood, {1.18f, 1.59f, 2.0f});
        return MakeDrawers(shape, low, high, {0.05f, 0.31f, 0.60f, 0.90f, 1.18f}, Dye::Wood);
    case 128:
        AddCarcass(shape, low, high, Dye::Wood, {});
        return MakeDrawers(shape, low, high, {0.05f, 0.31f, 0.60f, 0.90f, 1.18f}, Dye::Wood);
    case 129:
        AddCarcass(shape, low, high, Dye::Wood, {0.34f});
        return MakeDrawers(shape, low, high, {0.04f, 0.185f, 0.34f}, Dye::Wood);
    case 130:
        AddCarcass(shape, low, high, Dye::Wood, {});
        return MakeDrawers(shape, low, high, {0.03f, 0.18f, 0.335f}, Dye::White);
    case 131:
        AddCarcass(shape, low, high, Dye::WoodDark, {});
        return MakeDrawers(shape, low, high, {0.03f, 0.18f, 0.335f}, Dye::Wood);
    case 132: {
        AddCarcass(shape, low, high, Dye::Wood, {0.35f});
        const float part = (high.z - low.z) / 3; // two doors with open shelves between
        // Each door hinges at the outer end of the cabinet and so swings away from the open
        // shelves. The depth of 0.4 has no effect, since AddFront uses it for drawers alone.
        AddFront(shape, {high.z - part, high.z, 0.06f, height - Plank, false, true}, high.x - Plank, 0.4f, Dye::White);
        AddFront(shape, {low.z, low.z + part, 0.06f, height - Plank, false, false}, high.x - Plank, 0.4f, Dye::White);
        return;
    }
    default:
        break;
    }
    // Small ones that stay shut
    AddCarcass(shape, low, high, kind.number <= 100 || kind.number == 133 ? Dye::White : Dye::Wood, {},
        kind.number == 100 ? 0 : 0.05f);
    Joiner joiner(shape.body);
    // More than 0.55 wide means two doors. They go into the body and not through AddFront, so they
    // add no part that could open.
    const int count = kind.size.x > 0.55f ? 2 : 1;
    for (int i = 0; i < count; ++i) {
        const float width = (high.z - low.z) / static_cast<float>(count), z = low.z + width * static_cast<float>(i);
        joiner.Board({high.x - Plank, low.y + 0.05f, z + Gap}, {high.x, high.y - Plank - Gap, z + width - Gap},
            kind.number <= 100 || kind.number == 133 ? Dye::White : Dye::Wood, side::All & ~side::Left);
        joiner.Handle({high.x, (low.y + high.y) / 2, i ? z + 0.05f : z + width - 0.05f}, true);
    }
}

// Boards on brackets, plate racks and coat hooks come first; they return early and add no solid.
// What remains is a standing shelf of boards and posts, solid as one box, so unlike a cabinet it
// leaves no free space inside.
void MakeShelf(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High();
    Joiner joiner(shape.body);
    const int number = kind.number;
    if (number == 99 || (number >= 329 && number <= 331)) { // one board on two brackets
        joiner.Board({low.x, high.y - 0.03f, low.z}, high, Dye::Wood, side::All & ~side::Left);
        for (const float z : {low.z + 0.12f, high.z - 0.12f})
            joiner.Board({low.x, low.y - 0.06f, z - 0.01f}, {low.x + 0.16f, high.y - 0.03f, z + 0.01f}, Dye::DarkMetal,
                Seen | side::Bottom);
        return;
    }
    if (number >= 197 && number <= 199) { // plates in a rack
        joiner.Board(low, {high.x, low.y + 0.03f, high.z}, Dye::Steel, side::All & ~side::Bottom);
        for (int plate = 0; plate < 4; ++plate) {
            const float z = low.z + 0.07f + 0.09f * static_cast<float>(plate);
            // A plate is a disc 12 mm thick that stands on its edge: its centre at 0.14 is the
            // rack's upper face at 0.03 plus the radius of 0.11, so it just touches.
            joiner.Rod({0, low.y + 0.14f, z}, {0, low.y + 0.14f, z + 0.012f}, 0.11f,
                plate % 2 ? Dye::Porcelain : Dye::Pot, 12);
        }
        joiner.Rod({high.x - 0.05f, low.y + 0.03f, low.z + 0.02f}, {high.x - 0.05f, low.y + 0.13f, low.z + 0.02f},
            0.04f, Dye::Pot, 6);
        return;
    }
    if (number == 213 || number == 214) { // coats on hooks
        joiner.Board({low.x, low.y + 1.5f, low.z}, {low.x + 0.03f, low.y + 1.65f, high.z}, Dye::Wood);
        for (int hook = 0; hook < 4; ++hook)
            joiner.Rod({low.x + 0.03f, low.y + 1.56f, low.z + 0.12f + 0.18f * static_cast<float>(hook)},
                {low.x + 0.1f, low.y + 1.6f, low.z + 0.12f + 0.18f * static_cast<float>(hook)}, 0.01f, Dye::Steel, 4);
        return;
    }
    const std::vector<float> boards = number == 192 ? std::vector<float>{0.03f, 0.45f, 0.85f, 1.25f, 1.65f, 2.0f}
                                      : number == 215 || number == 216
                                          ? std::vector<float>{0.05f, 0.32f, 0.62f, 0.92f, 1.22f, 1.52f, 1.8f}
                                      : number == 217 ? std::vector<float>{0.02f, 0.313f}
                                      : number == 218 ? std::vector<float>{0.03f, 0.29f, 0.61f}
                                                      : std::vector<float>{0.02f, 0.45f, 0.9f};
    const bool metal = number == 215 || number == 216;
    const Dye dye = metal ? Dye::WoodLight : number == 488 ? Dye::Front : Dye::Wood;
    const int bays = kind.size.x > 2 ? 3 : 1;
    for (const float board : boards)
        joiner.Board({low.x, low.y + board - 0.025f, low.z}, {high.x, low.y + board, high.z}, dye);
    // One post more than there are bays. The span is the width less one Plank, so that the last
    // wooden post ends at high.z: at a width of 2.4 the posts start at 0, 0.793, 1.587 and 2.38.
    for (int post = 0; post <= bays; ++post) {
        const float z = low.z + (kind.size.x - Plank) * static_cast<float>(post) / static_cast<float>(bays);
        if (metal)
            for (const float x : {low.x, high.x - 0.03f})
                joiner.Board({x, low.y, z}, {x + 0.03f, high.y, z + 0.03f}, Dye::DarkMetal, side::All & ~side::Bottom);
        else
            joiner.Board({low.x, low.y, z}, {high.x - 0.005f, high.y, z + Plank}, dye, side::All & ~side::Bottom);
    }
    if (!metal && number != 218)
        joiner.Sheet({low.x + 0.004f, low.y, low.z}, {low.x + 0.004f, high.y, low.z}, {low.x + 0.004f, high.y, high.z},
            {low.x + 0.004f, low.y, high.z}, dye, 0.7f);
    shape.solids.push_back({low, high});
}

void MakeTable(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    Joiner joiner(shape.body);
    const int number = kind.number;
    // The whole box is solid, the space below the top included. This comes before the round tables
    // return, so they get it as well.
    shape.solids.push_back({low, high});
    if (number == 482 || number == 320) { // round, on one foot
        const float radius = kind.size.x / 2;
        // One line from the axis at the floor, out over the foot, up the stem, out to the rim and
        // back to the axis, so that the table is a single turned piece. A radius of 0.5 gives a
        // foot of 0.275, and the stem narrows from 0.05 to 0.04.
        joiner.Turned({middle.x, low.y, middle.z},
            {{0, 0}, {radius * 0.55f, 0}, {radius * 0.5f, 0.03f}, {0.05f, 0.08f}, {0.04f, kind.size.y - 0.04f},
                {radius, kind.size.y - 0.035f}, {radius, kind.size.y}, {0, kind.size.y}},
            18, Dye::Wood);
        return;
    }
    const bool low_ = number == 313 || number == 314 || number == 316 || number == 317,
               office = number == 149 || number == 152;
    const Dye top = number == 314             ? Dye::White
                    : number == 316           ? Dye::WoodDark
                    : number == 312 || office ? Dye::Wood
                                              : Dye::WoodLight;
    const float thick = low_ ? 0.045f : 0.035f, inset = low_ ? 0.07f : number == 312 ? 0.0f : 0.04f;
    joiner.Board({low.x, high.y - thick, low.z}, high, top);
    const Dye legs = office || number == 316 ? Dye::DarkMetal : Dye::Wood;
    for (const float x : {low.x + inset + 0.04f, high.x - inset - 0.04f})
        for (const float z : {low.z + inset + 0.05f, high.z - inset - 0.05f})
            joiner.Leg({x, low.y, z}, kind.size.y - thick, office ? 0.04f : 0.06f, legs, office ? 1 : 0.6f);
    if (number == 317 || number == 318) // a shelf below
        joiner.Board({low.x + 0.07f, low.y + kind.size.y * 0.3f, low.z + 0.07f},
            {high.x - 0.07f, low.y + kind.size.y * 0.3f + 0.02f, high.z - 0.07f}, legs);
    if (number == 318) { // with a drawer for show
        joiner.Board({low.x + 0.05f, high.y - 0.17f, low.z + 0.05f}, {high.x - 0.05f, high.y - thick, high.z - 0.05f},
            Dye::Wood, side::All & ~side::Top, 0.93f);
        joiner.Handle({high.x - 0.05f, high.y - 0.10f, middle.z}, false);
    }
    if (!low_ && number != 318) // the frame below the top
        joiner.Board({low.x + 0.07f, high.y - thick - 0.07f, low.z + 0.07f},
            {high.x - 0.07f, high.y - thick, high.z - 0.07f}, legs, side::All & ~side::Top & ~side::Bottom, 0.9f);
}

/// Pedestals at both ends, but for the small one. The large one has the safe in the near pedestal, behind a door.
void MakeDesk(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High();
    const int number = kind.number;
    const bool small = number == 154;
    const Dye dye = number == 150 ? Dye::WoodDark : small ? Dye::WoodLight : Dye::Wood;
    // pedestal is measured from the end of the desk, while the carcass begins 2 cm further in, so
    // 0.48 leaves it 0.46 wide. For 153 it applies to the near one only; the far one is set by
    // 0.52.
    const float top = high.y - 0.035f, front = high.x - 0.03f,
                pedestal = number == 153   ? 0.80f
                           : number == 150 ? 0.60f
                                           : 0.48f;
    Joiner joiner(shape.body);
    joiner.Board({low.x, top, low.z}, high, dye);
    shape.solids.push_back({{low.x, top, low.z}, high});
    const Vec3 nearLow{low.x + 0.03f, low.y, low.z + 0.02f}, nearHigh{front, top, low.z + pedestal};
    const Vec3 farLow{low.x + 0.03f, low.y, high.z - (number == 153 ? 0.52f : pedestal)},
        farHigh{front, top, high.z - 0.02f};
    AddCarcass(shape, nearLow, nearHigh, dye, {}, number == 153 ? 0.02f : Plinth);
    if (!small) AddCarcass(shape, farLow, farHigh, dye, {});
    // Leaves the same Gap as AddFront but has no handle and adds no part. It fills the heights
    // below or above the drawers, where the carcass would otherwise stand open.
    const auto panel = [&](Vec3 from, Vec3 to, float y0, float y1) { // between the drawers, which lie at given heights
        joiner.Board(
            {to.x - Plank, y0 + Gap, from.z + Gap}, {to.x, y1 - Gap, to.z - Gap}, dye, side::All & ~side::Left);
    };
    if (number == 153) {
        // The limits -0.33, -0.10 and 0.13 are heights of the model, whereas the other desks count
        // theirs from low.y. The near pedestal gets one row with drawers false, which is the door.
        AddRow(shape, farLow, farHigh, -0.33f, -0.10f, 1, true, dye);
        AddRow(shape, farLow, farHigh, -0.10f, 0.13f, 1, true, dye);
        AddRow(shape, farLow, farHigh, 0.13f, top - Gap, 1, true, dye);
        AddRow(shape, nearLow, nearHigh, low.y + 0.03f, top - Gap, 1, false, dye);
    } else if (small) {
        constexpr float First = 0.145f, Second = 0.41f, Third = 0.69f;
        panel(nearLow, nearHigh, low.y + Plinth, low.y + First);
        AddRow(shape, nearLow, nearHigh, low.y + First, low.y + Second, 1, true, dye);
        AddRow(shape, nearLow, nearHigh, low.y + Second, low.y + Third, 1, true, dye);
        panel(nearLow, nearHigh, low.y + Third, top);
        for (const float x : {low.x + 0.06f, high.x - 0.07f})
            joiner.Leg({x, low.y, high.z - 0.07f}, top - low.y, 0.05f, dye);
    } else {
        const float first = low.y + (number == 150 ? 0.33f : 0.36f), second = low.y + (number == 150 ? 0.54f : 0.59f);
        for (const auto &[a, b] : {std::pair(nearLow, nearHigh), std::pair(farLow, farHigh)}) {
            panel(a, b, low.y + Plinth, first);
            AddRow(shape, a, b, first, second, 1, true, dye);
            AddRow(shape, a, b, second, top - Gap, 1, true, dye);
        }
    }
    // The sheet that closes the knee space behind runs to the far pedestal, or for the small desk,
    // which has none, nearly to the end of the top.
    const float end = small ? high.z - 0.05f : farLow.z;
    joiner.Sheet({low.x + 0.05f, low.y + 0.3f, nearHigh.z}, {low.x + 0.05f, top, nearHigh.z}, {low.x + 0.05f, top, end},
        {low.x + 0.05f, low.y + 0.3f, end}, dye, 0.8f, true);
}

// Stools, swivel seats and dining chairs follow each other, and the first two groups return when
// done. The solid is the same for all: 8 cm in from the sides and 0.5 high whatever the height of
// the seat, without the back.
void MakeChair(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High(), middle = (low + high) * 0.5f;
    Joiner joiner(shape.body);
    const int number = kind.number;
    shape.solids.push_back({{low.x + 0.08f, low.y, low.z + 0.08f}, {high.x - 0.08f, low.y + 0.5f, high.z - 0.08f}});
    if (number == 104 || number == 115 || number == 116) {
        const float seat = number == 116 ? 0.76f : kind.size.y, r = kind.size.x / 2;
        if (number == 104) {
            joiner.Board({low.x, low.y + seat - 0.03f, low.z}, {high.x, low.y + seat, high.z}, Dye::Wood);
            for (const float x : {low.x + 0.05f, high.x - 0.05f})
                for (const float z : {low.z + 0.05f, high.z - 0.05f})
                    joiner.Leg({x, low.y, z}, seat - 0.03f, 0.045f, Dye::Wood);
            return;
        }
        // The cushion starts at seat - 0.1 and the profile of the stem ends there, so the two must
        // change together.
        joiner.Turned({middle.x, low.y + seat - 0.1f, middle.z},
            {{0, 0}, {r * 0.8f, 0}, {r * 0.92f, 0.05f}, {r * 0.75f, 0.1f}, {0, 0.1f}}, 16, Dye::Cloth2);
        joiner.Turned({middle.x, low.y, middle.z},
            {{r * 0.7f, 0}, {r * 0.66f, 0.02f}, {0.03f, 0.05f}, {0.03f, seat - 0.1f}}, 8, Dye::Steel);
        if (number == 116)
            joiner.Cushion(
                {low.x, low.y + 0.85f, low.z + 0.05f}, {low.x + 0.06f, high.y, high.z - 0.05f}, Dye::Cloth2, 0.03f);
        return;
    }
    if (number == 121 || number == 122 || number == 117) { // on five feet with wheels, or on runners
        const Dye cloth = number == 121 ? Dye::Leather : number == 122 ? Dye::Grey : Dye::Cloth2;
        // These are placed around x = z = 0 with fixed offsets and take only heights from the box.
        // The back stands at negative x, so they look to +x, unlike the dining chairs.
        joiner.Cushion({-0.25f, low.y + 0.44f, -0.26f}, {0.27f, low.y + 0.54f, 0.26f}, cloth, 0.05f);
        joiner.Cushion({-0.31f, low.y + 0.56f, -0.23f}, {-0.22f, high.y, 0.23f}, cloth, 0.05f);
        joiner.Board({-0.30f, low.y + 0.42f, -0.03f}, {-0.27f, low.y + 0.75f, 0.03f}, Dye::DarkMetal);
        for (const float z : {-0.29f, 0.25f}) {
            joiner.Board({-0.18f, low.y + 0.68f, z}, {0.14f, low.y + 0.71f, z + 0.04f}, Dye::Black);
            joiner.Board({-0.03f, low.y + 0.47f, z + 0.01f}, {0.01f, low.y + 0.68f, z + 0.03f}, Dye::Black);
        }
        joiner.Rod({0, low.y + 0.08f, 0}, {0, low.y + 0.44f, 0}, 0.03f, Dye::Steel);
        for (int foot = 0; foot < 5; ++foot) {
            // Five feet, 72 degrees apart. A foot is 0.30 long with its middle at 0.15, so it runs
            // from the column to 0.30, and its wheel sits at 0.28, just before the end.
            const Quat turn = FromAngles(0, 72.0f * static_cast<float>(foot), 0);
            joiner.Leaning(
                turn * Vec3(0.15f, 0, 0) + Vec3(0, low.y + 0.09f, 0), {0.30f, 0.03f, 0.05f}, turn, Dye::DarkMetal);
            joiner.Ball(
                turn * Vec3(0.28f, 0, 0) + Vec3(0, low.y + 0.035f, 0), {0.035f, 0.035f, 0.035f}, Dye::Black, 3, 5);
        }
        return;
    }
    // Dining chairs look to -z
    const float seat = low.y + (number == 118 ? 0.60f : 0.58f);
    const Dye wood = number == 118 ? Dye::WoodDark : Dye::Wood;
    joiner.Cushion({low.x + 0.04f, seat - 0.06f, low.z + 0.04f}, {high.x - 0.04f, seat + 0.03f, high.z - 0.06f},
        Dye::Cloth2, 0.04f);
    // The legs at low z end under the seat, while those at high z are boards up to high.y and
    // carry the back.
    for (const float x : {low.x + 0.07f, high.x - 0.07f}) {
        joiner.Leg({x, low.y, low.z + 0.08f}, seat - low.y - 0.05f, 0.055f, wood);
        joiner.Board({x - 0.022f, low.y, high.z - 0.085f}, {x + 0.022f, high.y, high.z - 0.04f}, wood,
            side::All & ~side::Bottom);
    }
    if (number == 118) {
        joiner.Cushion({low.x + 0.09f, seat + 0.16f, high.z - 0.10f}, {high.x - 0.09f, high.y - 0.04f, high.z - 0.04f},
            Dye::Cloth2, 0.03f);
    } else {
        for (int slat = 0; slat < 3; ++slat) {
            const float y = high.y - 0.04f - 0.17f * static_cast<float>(slat);
            joiner.Board({low.x + 0.07f, y - 0.09f, high.z - 0.075f}, {high.x - 0.07f, y, high.z - 0.05f}, wood);
        }
    }
}

/// Seats with a back and arms; the corner sofa has a long end.
void MakeSofa(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High();
    Joiner joiner(shape.body);
    const int number = kind.number;
    const bool leather = number == 144 || number == 145, corner = number == 142, stool = number == 138;
    const Dye cloth = leather ? Dye::Leather : number == 141 || number == 147 ? Dye::Cloth2 : Dye::Cloth1;
    const float seat = low.y + 0.42f, arm = stool ? 0 : number >= 146 ? 0.16f : 0.20f, back = stool ? 0 : 0.24f;
    shape.solids.push_back({low, {high.x, seat, high.z}});
    // A stool has its solid by now and needs neither legs, arms nor back.
    if (stool) return joiner.Cushion({low.x, low.y + 0.08f, low.z}, high, cloth, 0.06f);
    // In the corner sofa the seats end 0.95 from the back, and only the last one, at high z, goes
    // on to high.x with the arm beside it. In the others deep is high.x for all seats.
    const float deep = corner ? low.x + 0.95f : high.x; // of the ordinary seats
    const float armTop = low.y + std::min(0.62f, kind.size.y * 0.68f);
    for (const float x : {low.x + 0.08f, high.x - 0.10f})
        for (const float z : {low.z + 0.08f, high.z - 0.08f})
            joiner.Leg({x, low.y, z}, 0.11f, 0.06f, Dye::WoodDark);
    joiner.Board({low.x + 0.03f, low.y + 0.10f, low.z + 0.03f}, {deep - 0.03f, low.y + 0.27f, high.z - 0.03f}, cloth,
        side::All, 0.86f);
    joiner.Cushion(
        {low.x, low.y + 0.12f, low.z + arm * 0.4f}, {low.x + back, high.y, high.z - arm * 0.4f}, cloth, 0.07f, 0.96f);
    joiner.Cushion({low.x + 0.02f, low.y + 0.10f, low.z}, {deep, armTop, low.z + arm}, cloth, 0.06f);
    joiner.Cushion(
        {low.x + 0.02f, low.y + 0.10f, high.z - arm}, {corner ? high.x : deep, armTop, high.z}, cloth, 0.06f);
    const float width = kind.size.x - 2 * arm;
    // Counted from the width between the arms: a sofa 2.2 wide with arms of 0.20 has 1.8 left and
    // gets three seats of 0.6 each.
    const int seats = width < 1 ? 1 : width < 1.7f ? 2 : 3;
    for (int i = 0; i < seats; ++i) {
        const float z = low.z + arm + width * static_cast<float>(i) / static_cast<float>(seats),
                    w = width / static_cast<float>(seats);
        const bool longEnd = corner && i == seats - 1;
        joiner.Cushion({low.x + back - 0.03f, low.y + 0.25f, z + 0.005f},
            {longEnd ? high.x : deep + 0.01f, seat, z + w - 0.005f}, cloth, 0.055f, 1.04f);
        if (longEnd)
            joiner.Board({deep - 0.03f, low.y + 0.10f, z}, {high.x - 0.03f, low.y + 0.26f, z + w}, cloth,
                side::All & ~side::Left, 0.86f);
        joiner.Cushion({low.x + back - 0.07f, seat - 0.02f, z + 0.02f},
            {low.x + back + 0.11f, high.y - 0.06f, z + w - 0.02f}, cloth, 0.07f, 1.02f);
    }
    // The back is a second box on top of the first, which ends at seat height; the space above the
    // seats stays free.
    shape.solids.push_back({{low.x, seat, low.z}, {low.x + back, high.y, high.z}});
}

/// The head stands at -x: made of a frame, a mattress, a cover with its edge turned down.
void MakeBed(int number, Vec3 low, Vec3 high, Shape &shape) {
    Joiner joiner(shape.body);
    const int storeys = number == BunkBed ? 2 : 1;
    const Dye wood = number == 113 ? Dye::WoodDark : number == 112 ? Dye::Wood : Dye::White;
    // Storeys repeat the same steps 1.8 apart, so the heights inside the loop have to be counted
    // from floor and not from low.y. The head of a bunk does so too, because high.y there belongs
    // to the whole frame.
    for (int storey = 0; storey < storeys; ++storey) {
        const float floor = low.y + 1.8f * static_cast<float>(storey);
        const float head = storeys == 2 ? floor + 0.75f : high.y, top = floor + MattressHeight;
        if (number == 113)
            joiner.Cushion({low.x, floor + 0.1f, low.z}, {low.x + 0.12f, head, high.z}, Dye::Cloth4, 0.05f);
        else
            joiner.Board({low.x, floor, low.z}, {low.x + 0.05f, head, high.z}, wood);
        joiner.Board({low.x + 0.05f, floor + 0.12f, low.z + 0.02f}, {high.x, floor + 0.30f, high.z - 0.02f}, wood);
        joiner.Board({high.x - 0.04f, floor, low.z + 0.02f}, {high.x, floor + 0.42f, high.z - 0.02f}, wood);
        joiner.Cushion(
            {low.x + 0.08f, floor + 0.28f, low.z + 0.04f}, {high.x - 0.05f, top, high.z - 0.04f}, Dye::Linen, 0.05f);
        // Each layer must stand out beyond the one below, or their faces would cut through each
        // other. In z the mattress lies 4 cm inside the box, the cover 1 cm outside and the throw
        // 2 cm; above top the cover rises 0.05 and the turned edge 0.065. The first 0.62 from the
        // head stays without a cover.
        const float edge = low.x + 0.62f;
        joiner.Cushion(
            {edge, floor + 0.26f, low.z - 0.01f}, {high.x - 0.03f, top + 0.05f, high.z + 0.01f}, Dye::Cover, 0.05f);
        joiner.Cushion({edge - 0.02f, top - 0.04f, low.z}, {edge + 0.26f, top + 0.065f, high.z}, Dye::Linen, 0.035f);
        if (number == 113 || number == 112) // a throw across its foot
            joiner.Cushion({high.x - 0.72f, floor + 0.24f, low.z - 0.02f},
                {high.x - 0.28f, top + 0.065f, high.z + 0.02f}, Dye::Cloth3, 0.05f);
        // One box for each storey, from its floor to the mattress, so the space between two
        // storeys is left open.
        shape.solids.push_back({{low.x, floor, low.z}, {high.x, top, high.z}});
    }
    if (storeys < 2) return;
    for (const float x : {low.x, high.x - 0.06f})
        for (const float z : {low.z, high.z - 0.06f})
            joiner.Board({x, low.y, z}, {x + 0.06f, high.y - 0.4f, z + 0.06f}, wood);
    // Five rungs from 0.28 to 1.40, below the upper storey at 1.8. They end at the inner face of
    // the post at high x.
    for (int rung = 1; rung < 6; ++rung)
        joiner.Rod({high.x - 0.5f, low.y + 0.28f * static_cast<float>(rung), high.z},
            {high.x - 0.06f, low.y + 0.28f * static_cast<float>(rung), high.z}, 0.015f, wood, 4);
}

/// The only bed whose head stands at -z.
void MakeBunkBed(const ModelKind &kind, Shape &shape) {
    const Vec3 low = kind.low, high = kind.High();
    Shape lying;
    // MakeBed puts the head at -x, so it gets a box that lies turned, and a turn of -90 degrees
    // about y brings the result into place: (x, y, z) becomes (-z, y, x). Hence its x takes the
    // range of z here, and its z the range of x negated, with the ends swapped to keep low below
    // high.
    MakeBed(kind.number, {low.z, low.y, -high.x}, {high.z, high.y, -low.x}, lying);
    shape.body.Add(lying.body, glm::mat4_cast(FromAngles(0, -90, 0)));
    // The same turn for the solids. Negating z reverses its order, so to.z makes the new low: z
    // from -0.5 to 0.3 becomes x from -0.3 to 0.5. Body and solids are all that MakeBed fills;
    // whatever else it came to add would have to be carried over here too.
    for (const auto &[from, to] : lying.solids)
        shape.solids.push_back({{-to.z, from.y, from.x}, {-from.z, to.y, to.x}});
}

}

// The way into the builders above. A recipe without a case is made as a bed, so a new one has to
// get its case before the default.
void MakeFurniture(const ModelKind &kind, Shape &shape) {
    switch (kind.recipe) {
    case Recipe::Cabinet:
        return MakeCabinet(kind, shape);
    case Recipe::Shelf:
        return MakeShelf(kind, shape);
    case Recipe::Table:
        return MakeTable(kind, shape);
    case Recipe::Desk:
        return MakeDesk(kind, shape);
    case Recipe::Chair:
        return MakeChair(kind, shape);
    case Recipe::Sofa:
        return MakeSofa(kind, shape);
    default:
        return kind.number == BunkBed ? MakeBunkBed(kind, shape) : MakeBed(kind.number, kind.low, kind.High(), shape);
    }
}

}
