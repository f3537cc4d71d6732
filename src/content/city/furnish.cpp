#include "content/city/grow.h"

#include <algorithm>
#include <cctype>

namespace content::city {

Vec2 RightOfTurn(int quarterTurns) {
    constexpr Vec2 rights[]{{1, 0}, {0, -1}, {-1, 0}, {0, 1}};
    return rights[quarterTurns & 3];
}

OpenBuilding Furnish(const FloorPlan &plan, Vec2 centre, Vec2 right) {
    OpenBuilding made;
    made.plan = &plan;
    int rows = static_cast<int>(plan.rows.size()), columns = static_cast<int>(plan.rows[0].size());
    made.area = {centre, right, Vec2(columns - 1, rows - 1) * (Cell / 2) + Vec2(0.15f, 0.15f)};
    auto letter = [&](int column, int row) {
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
                for (int a = i; end - i >= 2 && a < end;) {
                    int b = a + 1;
                    while (b < end && at(b) == at(a))
                        b++;
                    float from = a == i ? static_cast<float>(a) : static_cast<float>(a) - 0.5f;
                    float to = b == end ? static_cast<float>(b - 1) : static_cast<float>(b) - 0.5f;
                    if (to > from) made.walls.push_back({at(a), point(from), point(to)});
                    a = b;
                }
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
                bool across = IsWall(letter(column - 1, row)) && IsWall(letter(column + 1, row));
                bool edge = row == 0 || column == 0 || row == rows - 1 || column == columns - 1;
                Vec2 out = across ? -made.area.Back() : right;
                if (row == 0 || column == 0) out = -out;
                DoorPlace door;
                door.element = here - 'a';
                door.width = Cell - 0.1f;
                Vec2 leaf = -LeftOf(out);
                door.hinge = OnGround(at - leaf * (door.width / 2), FloorHeight);
                door.yaw = YawTowards(out);
                door.entry = plan.entries.find(here) != std::string_view::npos;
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
            else if (std::isupper(here) && !IsWall(here)) {
                // Equal neighbours in a row are one piece.
                if (letter(column - 1, row) == here && here != 'G' && here != 'P') continue;
                int end = column;
                while (here != 'G' && here != 'P' && letter(end + 1, row) == here)
                    end++;
                Vec2 middle = (at + place(static_cast<float>(end), static_cast<float>(row))) * 0.5f;
                float width = static_cast<float>(end - column + 1) * Cell;
                made.fittings.push_back({here, {middle, right, {width / 2, Cell / 2}}});
            }
        }
    std::sort(made.doors.begin(), made.doors.end(),
        [](const DoorPlace &a, const DoorPlace &b) { return a.element < b.element; });
    return made;
}

}
