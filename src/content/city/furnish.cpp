/*
 * Turns a floor plan of letters into a building in the world. Furnish sets the area first, because
 * every later step places letters by it, then makes walls, doors, spots, fittings and zones, and
 * finally sorts the doors. AddFittings joins equal furniture letters into pieces and decides which
 * way they face. The lookups of OpenBuilding read the finished lists and throw if a name is
 * missing.
 */
#include "content/city/grow.h"
#include "core/businesses.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace content::city {

// The mask wraps any whole number into 0 to 3, negative ones too: 5 gives turn 1 and -1 gives turn
// 3.
Vec2 RightOfTurn(int quarterTurns) {
    constexpr Vec2 rights[]{{1, 0}, {0, -1}, {-1, 0}, {0, 1}};
    return rights[quarterTurns & 3];
}

// Counts from the middle of the plan, with row 0 at the back, and accepts halves for pieces of
// even length. With 8 columns and 7 rows, letter 0, 0 lies 4.2 to the left and 3.6 to the back.
// Rows past the last are outside and get the height of the ground.
Spot OpenBuilding::OnLetter(float column, float row, float looks) const {
    const auto rows = static_cast<float>(plan->rows.size()), columns = static_cast<float>(plan->rows[0].size());
    const Vec2 place = area.At((column - (columns - 1) / 2) * Cell, ((rows - 1) / 2 - row) * Cell);
    return {OnGround(place, row < rows ? FloorHeight : GroundHeight), YawTowards(area.Back()) + looks};
}

// The result is never empty, so callers may take the first. Spots from letters come before those
// listed in the plan, row by row, and that order is their numbering.
std::vector<Spot> OpenBuilding::SpotsNamed(std::string_view spotName) const {
    std::vector<Spot> found;
    for (const NamedSpot &one : spots)
        if (one.name == spotName) found.push_back(one.spot);
    if (found.empty()) throw std::invalid_argument(name + " has no place " + std::string(spotName));
    return found;
}

const Footprint &OpenBuilding::ZoneNamed(std::string_view zoneName) const {
    for (const NamedZone &one : zones)
        if (one.name == zoneName) return one.area;
    throw std::invalid_argument(name + " has no zone " + std::string(zoneName));
}

const DoorPlace &OpenBuilding::FrontDoor() const {
    // Relies on the doors being sorted by letter, and needs at least one door. Stations use the
    // last letter as their front, all others the first.
    return business::IsStation(business) ? doors.back() : doors.front();
}

/// Equal neighbours in a row or in a column are one piece, which turns its front to the nearest free letter.
static void AddFittings(OpenBuilding &made) {
    const std::vector<std::string_view> &plan = made.plan->rows;
    const int rows = static_cast<int>(plan.size()), columns = static_cast<int>(plan[0].size());
    auto letter = [&](int column, int row) {
        // Outside the plan everything counts as wall, which also ends the walks below at the edge.
        if (column < 0 || row < 0 || column >= columns || row >= rows) return '#';
        return plan[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)];
    };
    // These kinds are never joined, so each letter makes its own piece.
    auto alone = [](char kind) { return kind == 'G' || kind == 'P' || kind == 'I'; };
    // Rows go before columns: a letter with an equal neighbour beside it belongs to the row, and
    // only the others may form a column. At the corner of an L this keeps a letter from being used
    // twice.
    auto inRow = [&](int column, int row) {
        const char here = letter(column, row);
        return !alone(here) && (letter(column - 1, row) == here || letter(column + 1, row) == here);
    };
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++) {
            const char here = letter(column, row);
            // Some wall kinds, such as windows and openings, are capitals too and must not become
            // furniture.
            if (!std::isupper(here) || IsWall(here)) continue;
            int across = 1, deep = 1;
            if (inRow(column, row)) {
                // Only the first letter of a piece goes on, the leftmost of a row or the topmost
                // of a column. The others were counted with it.
                if (letter(column - 1, row) == here) continue;
                while (letter(column + across, row) == here)
                    across++;
            } else if (!alone(here)) {
                if (letter(column, row - 1) == here && !inRow(column, row - 1)) continue;
                while (letter(column, row + deep) == here && !inRow(column, row + deep))
                    deep++;
            }
            struct Way {
                int column, row;
            };
            constexpr Way down{0, 1}, up{0, -1}, toRight{1, 0}, toLeft{-1, 0};
            const Way upright[]{toRight, toLeft, down, up}, level[]{down, up, toRight, toLeft};
            Way front = down;
            int nearest = rows + columns;
            // Long pieces try their broad sides first, and a tie keeps the earlier way. The street
            // side thus wins for a single letter or a row that is free all round.
            for (const Way &way : deep > 1 ? upright : level) {
                int x = column + (across - 1) / 2, y = row + (deep - 1) / 2, steps = 0;
                // Leaves the piece first, then counts the other furniture in between. A way that
                // ends at a wall is dropped, and if all four do, the front stays towards the
                // street.
                while (letter(x, y) == here)
                    x += way.column, y += way.row;
                while (!IsWall(letter(x, y)) && std::isupper(letter(x, y)) && steps < nearest)
                    x += way.column, y += way.row, steps++;
                if (IsWall(letter(x, y)) || steps >= nearest) continue;
                nearest = steps;
                front = way;
            }
            const Spot middle = made.OnLetter(static_cast<float>(column) + static_cast<float>(across - 1) / 2,
                static_cast<float>(row) + static_cast<float>(deep - 1) / 2);
            Vec2 right = made.area.right, half = Vec2(across, deep) * (Cell / 2);
            if (front.row < 0) right = -right;
            // A piece facing sideways has its width along the building's depth, so the two halves
            // change places. One letter across and three deep, 0.6 by 1.8, becomes 1.8 wide and
            // 0.6 deep.
            if (front.column != 0) {
                right = LeftOf(right) * static_cast<float>(front.column);
                std::swap(half.x, half.y);
            }
            made.fittings.push_back({here, {FromAbove(middle.position), right, half}});
        }
}

OpenBuilding Furnish(const FloorPlan &plan, Vec2 centre, Vec2 right) {
    OpenBuilding made;
    // Only the address is kept, so the plan must outlive the building.
    made.plan = &plan;
    int rows = static_cast<int>(plan.rows.size()), columns = static_cast<int>(plan.rows[0].size());
    // Walls run through the middle of the outer letters, so the area counts one letter less each
    // way and adds 0.15 for the outer half of the wall. The shop of 8 by 7 letters gets halves of
    // 4.35 and 3.75.
    made.area = {centre, right, Vec2(columns - 1, rows - 1) * (Cell / 2) + Vec2(0.15f, 0.15f)};
    auto letter = [&](int column, int row) {
        // Outside the plan is blank here, not wall as in AddFittings, so that no wall or door
        // finds a neighbour beyond the edge.
        if (column < 0 || row < 0 || column >= columns || row >= rows) return ' ';
        return plan.rows[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)];
    };
    auto place = [&](float column, float row) {
        return made.area.At(
            (column - static_cast<float>(columns - 1) / 2) * Cell, (static_cast<float>(rows - 1) / 2 - row) * Cell);
    };

    // Walls run from the middle of one letter to the next; each keeps its kind for half the way to its neighbours.
    auto runs = [&](int lines, int length, bool across) {
        for (int line = 0; line < lines; line++) {
            auto at = [&](int i) { return across ? letter(i, line) : letter(line, i); };
            auto point = [&](float i) {
                return across ? place(i, static_cast<float>(line)) : place(static_cast<float>(line), i);
            };
            for (int i = 0; i < length;) {
                int end = i;
                while (end < length && IsWall(at(end)))
                    end++;
                // A single wall letter in this direction is part of a wall that crosses it, so
                // runs need two. In #WWW#a## the pieces end at 0.5, 3.5, 4.5, 5.5 and 7. Doors are
                // kept as pieces too, under their own letter.
                for (int a = i; end - i >= 2 && a < end;) {
                    int b = a + 1;
                    while (b < end && at(b) == at(a))
                        b++;
                    float from = a == i ? static_cast<float>(a) : static_cast<float>(a) - 0.5f;
                    float to = b == end ? static_cast<float>(b - 1) : static_cast<float>(b) - 0.5f;
                    if (to > from) made.walls.push_back({at(a), point(from), point(to)});
                    a = b;
                }
                // Steps on by at least one, as a letter that is no wall leaves end at i and the
                // loop would never finish.
                i = std::max(end, i + 1);
            }
        }
    };
    runs(rows, columns, true);
    runs(columns, rows, false);

    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++) {
            char here = letter(column, row);
            Vec2 at = place(static_cast<float>(column), static_cast<float>(row));
            Vec3 body = OnGround(at, FloorHeight + 1);
            float front = YawTowards(-made.area.Back());
            if (IsDoor(here)) {
                // The second leaf was already taken in with the first.
                if (letter(column - 1, row) == here) continue;
                const int letters = letter(column + 1, row) == here ? 2 : 1;
                at = place(static_cast<float>(column) + static_cast<float>(letters - 1) / 2, static_cast<float>(row));
                // A door with wall on both sides in its row leads towards the street or the back,
                // any other to the side. Out points to the street or the right, and is turned
                // round in the first row or column, where the open air lies the other way.
                bool across = IsWall(letter(column - 1, row)) && IsWall(letter(column + letters, row));
                bool edge = row == 0 || column == 0 || row == rows - 1 || column == columns - 1;
                Vec2 out = across ? -made.area.Back() : right;
                if (row == 0 || column == 0) out = -out;
                DoorPlace door;
                door.element = here - 'a';
                door.leaves = letters;
                door.width = Cell * static_cast<float>(letters) - 0.1f;
                Vec2 leaf = -LeftOf(out);
                door.hinge = OnGround(at - leaf * (door.width / 2), FloorHeight);
                door.yaw = YawTowards(out);
                door.entry = plan.entries.find(here) != std::string_view::npos;
                // Only doors on the rim of the plan have ground outside; behind inner doors the
                // floor goes on. The added metre is the same body height as for the spots.
                door.outside = {OnGround(at + out * 1.4f, (edge ? GroundHeight : FloorHeight) + 1), door.yaw};
                door.inside = {OnGround(at - out * 1.2f, FloorHeight + 1), door.yaw + 180};
                made.doors.push_back(door);
                continue;
            }
            auto spot = [&](const char *name) { made.spots.push_back({name, {body, front}}); };
            if (here == '*')
                spot("Worker");
            else if (here == '$')
                spot("Loot");
            else if (here == '!')
                spot("Objective");
            else if (here == '%')
                spot("Objective2");
            else if (here == '+')
                spot("Visitor");
            else if (here >= '1' && here <= '9')
                spot("Guard");
        }
    AddFittings(made);
    for (const PlanSpot &one : plan.spots) {
        Spot spot = made.OnLetter(static_cast<float>(one.column), static_cast<float>(one.row), one.looks);
        spot.position += Vec3(0, 1, 0);
        made.spots.push_back({std::string(one.name), spot});
    }
    for (const PlanZone &zone : plan.zones) {
        // Both ends belong to the zone, hence the added one: columns 2 to 4 are three letters with
        // the middle at 3 and half a width of 1.8.
        const Vec2 size(zone.right - zone.left + 1, zone.bottom - zone.top + 1);
        const Spot middle = made.OnLetter(
            static_cast<float>(zone.left + zone.right) / 2, static_cast<float>(zone.top + zone.bottom) / 2);
        made.zones.push_back({std::string(zone.name), {FromAbove(middle.position), right, size * (Cell / 2)}});
    }
    // Doors were found row by row from the back, so the shop's b comes before its a. FrontDoor
    // needs them in the order of their letters.
    std::sort(made.doors.begin(), made.doors.end(),
        [](const DoorPlace &a, const DoorPlace &b) { return a.element < b.element; });
    return made;
}

}
