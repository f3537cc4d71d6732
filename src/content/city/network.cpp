/*
 * Turns the plan's streets and shoreline into a flat net of crossings, opposite pairs of street
 * sides, the corners between sides and the blocks they enclose. The constructor runs five steps
 * that share the public vectors, whose elements refer to one another by index. Connect makes
 * crossings and sides and links each side to the next one round its block. RoundCorners and
 * JoinPaths shape the kerbs along these links, MeasureStarts reads the finished kerbs, and
 * FindBlocks follows the links round to collect the blocks.
 */
#include "content/city/network.h"

#include <algorithm>
#include <cmath>

namespace content::city {

namespace {

// One straight stretch of a street or of the shore. The cuts are fractions of the way from a to b
// and begin with both ends, so a line that meets no other can still yield a piece.
struct Line {
    Vec2 a, b;
    StreetKind kind;
    int street;
    std::vector<float> cuts{0, 1};
};

std::vector<Line> LinesOf(const Plan &plan) {
    std::vector<Line> lines;
    for (std::size_t s = 0; s < plan.streets.size(); s++) {
        const Street &street = plan.streets[s];
        for (std::size_t i = 1; i < street.line.size(); i++)
            lines.push_back({street.line[i - 1], street.line[i], street.kind, static_cast<int>(s)});
    }
    // The shore is a closed ring, so its last point is joined to the first; streets stay open
    // lines.
    for (std::size_t i = 0; i < plan.shore.size(); i++)
        lines.push_back({plan.shore[i].point, plan.shore[(i + 1) % plan.shore.size()].point, StreetKind::Shore, -1});
    return lines;
}

}

// The order matters: JoinPaths adds points to the kerbs that RoundCorners made, and MeasureStarts
// takes the first and last point of each kerb, so it follows both.
Network::Network(const Plan &plan) {
    Connect(plan);
    RoundCorners();
    JoinPaths();
    MeasureStarts();
    FindBlocks(plan);
}

void Network::Connect(const Plan &plan) {
    std::vector<Line> lines = LinesOf(plan);
    for (std::size_t i = 0; i < lines.size(); i++)
        for (std::size_t j = i + 1; j < lines.size(); j++) {
            Line &p = lines[i], &q = lines[j];
            Vec2 wayP = p.b - p.a, wayQ = q.b - q.a;
            float turn = Cross(wayP, wayQ);
            // The value grows with both lengths and the sine of the angle between them, so
            // parallel lines and lines without length stop here, before the division. Stretches
            // that continue each other straight on still join, because their common end is a cut
            // of both.
            if (std::abs(turn) < 1e-3f) continue;
            // With p from (0,0) to (10,0) and q from (4,-5) to (4,5), turn is 100, t is 0.4 and u
            // is 0.5: they meet at (4,0).
            float t = Cross(q.a - p.a, wayQ) / turn, u = Cross(q.a - p.a, wayP) / turn;
            // The small margin lets a line that ends just short of another still meet it; the
            // clamp below brings the cut back onto the line.
            if (t < -0.001f || t > 1.001f || u < -0.001f || u > 1.001f) continue;
            p.cuts.push_back(std::clamp(t, 0.0f, 1.0f));
            q.cuts.push_back(std::clamp(u, 0.0f, 1.0f));
        }

    // Crossings closer than this are one.
    constexpr float same = 3;
    auto crossingAt = [&](Vec2 place) {
        // The first crossing near enough wins and keeps its place, so the result depends on the
        // order of the lines. Indices are handed out because the vector may move its elements as
        // it grows.
        for (std::size_t i = 0; i < crossings.size(); i++)
            if (glm::length(crossings[i].place - place) < same) return static_cast<int>(i);
        crossings.push_back({place, {}});
        return static_cast<int>(crossings.size()) - 1;
    };
    struct Piece {
        int a, b;
        StreetKind kind;
        int street;
    };
    std::vector<Piece> pieces;
    for (Line &line : lines) {
        std::sort(line.cuts.begin(), line.cuts.end());
        int last = -1;
        for (float t : line.cuts) {
            int now = crossingAt(line.a + (line.b - line.a) * t);
            // Two neighbouring cuts that fall on the same crossing make no piece, so no side leads
            // from a crossing back to itself.
            if (last >= 0 && now != last) pieces.push_back({last, now, line.kind, line.street});
            last = now;
        }
    }
    // Removes dead ends, one layer in each round: once the last piece of a blind street is gone,
    // the one before it hangs loose, so the ends are counted anew until nothing goes. Crossings
    // that lose their pieces stay, with an empty list, so that the indices hold.
    for (bool again = true; again;) {
        std::vector<int> ends(crossings.size());
        for (const Piece &piece : pieces)
            ends[static_cast<std::size_t>(piece.a)]++, ends[static_cast<std::size_t>(piece.b)]++;
        auto loose = [&](const Piece &piece) {
            return ends[static_cast<std::size_t>(piece.a)] == 1 || ends[static_cast<std::size_t>(piece.b)] == 1;
        };
        again = std::erase_if(pieces, loose) > 0;
    }

    for (const Piece &piece : pieces) {
        Vec2 a = crossings.at(static_cast<std::size_t>(piece.a)).place,
             b = crossings.at(static_cast<std::size_t>(piece.b)).place;
        int number = static_cast<int>(sides.size());
        float length = glm::length(b - a);
        // The two sides of a piece get neighbouring numbers, each naming the other as its back.
        sides.push_back({piece.a, piece.b, Direction(a, b), piece.kind, piece.street, number + 1, -1, -1, length});
        sides.push_back({piece.b, piece.a, Direction(b, a), piece.kind, piece.street, number, -1, -1, length});
        crossings[static_cast<std::size_t>(piece.a)].out.push_back(number);
        crossings[static_cast<std::size_t>(piece.b)].out.push_back(number + 1);
    }
    for (Crossing &crossing : crossings) {
        auto angle = [&](int side) {
            Vec2 along = sides[static_cast<std::size_t>(side)].along;
            return std::atan2(along.y, along.x);
        };
        std::sort(crossing.out.begin(), crossing.out.end(), [&](int a, int b) { return angle(a) < angle(b); });
        // Who comes in on a side leaves on the one that lies next with the clock: the block stays to the left.
        for (std::size_t i = 0; i < crossing.out.size(); i++) {
            // With sides leaving at 0, 90 and 180 degrees, whoever comes in against the one at 90
            // leaves on the one at 0, which is a left turn. As dead ends are gone, at least two
            // sides leave here and nobody is sent straight back.
            int left = crossing.out[(i + 1) % crossing.out.size()];
            sides[static_cast<std::size_t>(sides[static_cast<std::size_t>(left)].back)].next = crossing.out[i];
        }
    }
}

void Network::RoundCorners() {
    corners.resize(sides.size());
    for (std::size_t s = 0; s < sides.size(); s++) {
        const Side &in = sides[s], &out = sides[static_cast<std::size_t>(in.next)];
        Corner &corner = corners[s];
        Vec2 place = crossings[static_cast<std::size_t>(in.to)].place;
        Vec2 leftIn = LeftOf(in.along), leftOut = LeftOf(out.along);
        // Moves both lines to their left, by a and by b, and gives the point where they cross.
        // Where the way goes almost straight on, that point could lie far off, so the mean of both
        // directions is used with the larger distance: 4 and 3 give 4.
        auto meet = [&](float a, float b) {
            if (std::abs(Cross(in.along, out.along)) < 0.05f && glm::dot(in.along, out.along) > 0)
                return place + (leftIn + leftOut) * (std::max(a, b) / 2);
            return Meet(place + leftIn * a, in.along, place + leftOut * b, out.along).value_or(place + leftIn * a);
        };
        StreetWidth widthIn = WidthOf(in.kind), widthOut = WidthOf(out.kind);
        corner.street = in.Kerb() || out.Kerb();
        corner.point = meet(widthIn.carriageway, widthOut.carriageway);
        corner.inner = meet(widthIn.carriageway + widthIn.pavement, widthOut.carriageway + widthOut.pavement);

        float turn = std::asin(std::clamp(Cross(in.along, out.along), -1.0f, 1.0f));
        // The arcsine alone covers turns up to a right angle. A left turn of 120 degrees first
        // gives 60 and becomes 180 - 60 = 120; a right turn of 120 becomes 240 and so fails the
        // limit below.
        if (glm::dot(in.along, out.along) < 0) turn = engine::Pi - turn;
        float kerbIn = in.Kerb() ? KerbLength : 0, kerbOut = out.Kerb() ? KerbLength : 0;
        // Right turns, almost straight ways, very sharp corners and corners with a path or the
        // shore get a single point. The lower limit also keeps 1 - sharp above zero in the radius
        // below.
        if (!in.Kerb() || !out.Kerb() || turn < 0.25f || turn > 2.6f) {
            corner.kerb = {corner.point};
            corner.top = {meet(widthIn.carriageway + kerbIn, widthOut.carriageway + kerbOut)};
            continue;
        }
        bool wide = in.kind == StreetKind::Traffic && out.kind == StreetKind::Traffic;
        // In a sharp corner a wide bend would cut off the pavement behind it.
        const float sharp = std::cos(turn / 2), pavement = std::min(widthIn.pavement, widthOut.pavement);
        float radius = std::min(wide ? 6 : 3.5f, 0.7f * (pavement - KerbLength * sharp) / (1 - sharp));
        Vec2 centre = meet(widthIn.carriageway + radius, widthOut.carriageway + radius);
        constexpr int steps = 4;
        // Five points run from the incoming kerb, where outward is -leftIn, to the outgoing one,
        // where it is -leftOut. The top has as many points as the kerb, which pairs them by index.
        for (int i = 0; i <= steps; i++) {
            float part = turn * static_cast<float>(i) / steps;
            Vec2 outward = -leftIn * std::cos(part) + in.along * std::sin(part);
            corner.kerb.push_back(centre + outward * radius);
            corner.top.push_back(centre + outward * (radius - KerbLength));
        }
    }
}

/// A path leaves a street's outer bend at one point, though the kerbs on its two sides would meet it at two.
void Network::JoinPaths() {
    for (std::size_t s = 0; s < sides.size(); s++) {
        if (sides[s].Kerb()) continue;
        // Each side is the next of exactly one other, so the search finds one.
        auto before = static_cast<std::size_t>(std::find_if(sides.begin(), sides.end(), [&](const Side &side) {
            return side.next == static_cast<int>(s);
        }) - sides.begin());
        Corner &left = corners[before], &right = corners[static_cast<std::size_t>(sides[s].back)];
        if (!left.street || !right.street) continue;
        Vec2 place = crossings[static_cast<std::size_t>(sides[s].from)].place;
        // The corner whose point lies farther along the path is kept. If left reaches 5 and right
        // 3, right is moved and its kerb becomes left's point followed by its own.
        bool leftFarther = glm::dot(left.point - place, sides[s].along) > glm::dot(right.point - place, sides[s].along);
        Corner &moved = leftFarther ? right : left, &kept = leftFarther ? left : right;
        Vec2 by = kept.point - moved.point;
        // From its own place the kerb goes on to the common one.
        auto at = leftFarther ? moved.kerb.begin() : moved.kerb.end(),
             atTop = leftFarther ? moved.top.begin() : moved.top.end();
        Vec2 top = moved.top[0] + by;
        moved.kerb.insert(at, kept.point);
        moved.top.insert(atTop, top);
    }
}

void Network::FindBlocks(const Plan &plan) {
    // Sides marked -2 have been walked but belong to no block. Since each side has one
    // predecessor, following next leads back to the start.
    for (std::size_t s = 0; s < sides.size(); s++) {
        if (sides[s].block != -1) continue;
        Block block;
        Outline whole;
        int side = static_cast<int>(s);
        do {
            block.sides.push_back(side);
            block.ground.push_back(corners[static_cast<std::size_t>(side)].inner);
            whole.push_back(crossings[static_cast<std::size_t>(sides[static_cast<std::size_t>(side)].to)].place);
            sides[static_cast<std::size_t>(side)].block = -2;
            side = sides[static_cast<std::size_t>(side)].next;
        } while (side != static_cast<int>(s));
        // Blocks run against the clock and have a positive area; the ring round the outside runs
        // the other way and keeps its -2.
        if (Area(whole) <= 0) continue; // the sea

        int number = static_cast<int>(blocks.size());
        for (int one : block.sides)
            sides[static_cast<std::size_t>(one)].block = number;
        Vec2 middle{0, 0};
        for (Vec2 corner : block.ground)
            middle += corner / static_cast<float>(block.ground.size());
        // The first district whose box holds the middle of the ground wins.
        for (const District &district : plan.districts) {
            if (middle.x < district.low.x || middle.y < district.low.y || middle.x > district.high.x ||
                middle.y > district.high.y)
                continue;
            block.use = district.use;
            block.district = district.name;
            break;
        }
        // Exceptions come after the districts and override the use; if several lie in one block,
        // the last counts.
        for (const BlockException &exception : plan.exceptions)
            if (Contains(whole, exception.point)) block.use = exception.use;
        blocks.push_back(std::move(block));
    }
}

void Network::MeasureStarts() {
    // Takes the larger distance of the two kerbs beside a side, so that from there on both are
    // straight. It never falls below the initial 0.
    const auto reach = [&](Side &out, Vec2 kerb) {
        const Vec2 place = crossings[static_cast<std::size_t>(out.from)].place;
        out.start = std::max(out.start, glm::dot(kerb - place, out.along));
    };
    for (std::size_t s = 0; s < sides.size(); s++) {
        reach(sides[static_cast<std::size_t>(sides[s].next)], corners[s].kerb.back());
        reach(sides[static_cast<std::size_t>(sides[s].back)], corners[s].kerb.front());
    }
}

}
