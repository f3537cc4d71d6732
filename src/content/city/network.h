#pragma once

#include "content/city/plan.h"
#include "content/city/shapes.h"

#include <vector>

namespace content::city {

/// One side of a street between two crossings, seen in the direction in which the block lies to the left.
struct Side {
    int from, to; // crossings
    Vec2 along;   // unit length
    StreetKind kind;
    int street; // in the plan; -1 for the shore
    int back;   // the other side of the same piece
    int next = -1;
    int block = -1;
    float length = 0, start = 0; // the second: from the crossing to where the straight carriageway begins

    bool Kerb() const { return kind != StreetKind::Path && kind != StreetKind::Shore; }
};

/// The kerb's way round the corner between a side and the next.
struct Corner {
    Vec2 point; // where the straight kerbs would meet
    Outline kerb;
    Outline top; // the upper edge of the kerb's slope, point by point
    Vec2 inner;  // where the pavement ends
    bool street; // touches a carriageway
};

struct Crossing {
    Vec2 place;
    std::vector<int> out; // sides that lead away, against the clock
};

struct Block {
    std::vector<int> sides;
    Outline ground; // without the pavement
    BlockUse use;
    std::string_view district;
};

/// The plan's streets as a net of crossings, street sides and the blocks between them.
struct Network {
    std::vector<Crossing> crossings;
    std::vector<Side> sides;
    std::vector<Corner> corners; // at the end of the side with the same number
    std::vector<Block> blocks;

    explicit Network(const Plan &plan);

    float StartOf(int side) const { return sides[static_cast<std::size_t>(side)].start; }

private:
    void Connect(const Plan &plan);
    void RoundCorners();
    void JoinPaths();
    void MeasureStarts();
    void FindBlocks(const Plan &plan);
};

}
