/*
 * Holds a small drawing as a list of shapes and turns it into pixels. The building methods all end
 * in Put, which stores a shape with the ink and cutting state of that moment; Draw then measures
 * each pixel against the shapes in order through Distance. The drawing spans -1 to 1 both ways
 * with y upwards, so one glyph can be drawn at different sizes.
 */
#include "content/icons/glyph.h"

namespace content {

namespace {

float ToSegment(Vec2 at, Vec2 a, Vec2 b) {
    const Vec2 way = b - a;
    // length is the squared length, so share is the place along the segment, held between its
    // ends. Two equal points give 0 and with it the distance to that point.
    const float length = glm::dot(way, way), share = length > 0 ? Clamp01(glm::dot(at - a, way) / length) : 0;
    return glm::length(at - a - way * share);
}

Vec2 Turned(Vec2 v, float degrees) {
    const float c = std::cos(degrees * ToRadians), s = std::sin(degrees * ToRadians);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

}

Glyph &Glyph::Put(Shape shape) {
    shape.cut = cutting;
    shape.color = ink;
    shapes.push_back(std::move(shape));
    return *this;
}

Glyph &Glyph::Disc(Vec2 centre, float radius) { return Path({centre}, radius); }
Glyph &Glyph::Ring(Vec2 centre, float radius, float half) { return Put({Kind::Ring, {centre}, radius, half}); }
Glyph &Glyph::Arc(Vec2 centre, float radius, float half, float from, float to) {
    return Put({Kind::Arc, {centre}, radius, half, from, to});
}
Glyph &Glyph::Path(std::vector<Vec2> points, float half) { return Put({Kind::Path, std::move(points), half}); }
Glyph &Glyph::Area(std::vector<Vec2> corners, float round) { return Put({Kind::Area, std::move(corners), round}); }
// The second point is half the size, not a place; Distance reads it that way.
Glyph &Glyph::Bar(Vec2 centre, Vec2 size, float round, float turn) {
    return Put({Kind::Bar, {centre, size * 0.5f}, round, turn});
}

Glyph &Glyph::Arrow(Vec2 from, Vec2 to, float half, float head) {
    const Vec2 along = Normalized(to - from), across(-along.y, along.x);
    const Vec2 neck = to - along * head;
    Path({from, neck}, half);
    // The head is 1.9 times as wide as it is long, and the rounding carries its tip 0.04 past the
    // target.
    return Area({neck + across * head * 0.95f, to, neck - across * head * 0.95f}, 0.04f);
}

Glyph &Glyph::Star(Vec2 centre, float outer, float inner, int points, float turn) {
    std::vector<Vec2> corners;
    // Outer and inner corners alternate every 180 / points degrees, 36 for five points, starting
    // straight up when turn is 0.
    for (int i = 0; i < points * 2; ++i)
        corners.push_back(centre + Turned({0, i % 2 ? inner : outer},
                                       turn + 180.0f * static_cast<float>(i) / static_cast<float>(points)));
    return Area(std::move(corners), 0.04f);
}

Glyph &Glyph::Dollar(Vec2 centre, float height, float half) {
    const float radius = height * 0.21f;
    // The upper arc ends at 270 degrees and the lower one at 450, which is 90; both places are the
    // centre, so the two halves join into one curve.
    Arc(centre + Vec2(0, radius), radius, half, 15, 270);
    Arc(centre - Vec2(0, radius), radius, half, 195, 450);
    return Line(centre + Vec2(0, height * 0.5f), centre - Vec2(0, height * 0.5f), half * 0.8f);
}

// Negative inside, positive outside, in units of the drawing. A shape needs at least one point, as
// the first is read at once.
float Glyph::Distance(const Shape &shape, Vec2 at) {
    const Vec2 centre = shape.points.front();
    switch (shape.kind) {
    case Kind::Ring:
        return std::abs(glm::length(at - centre) - shape.a) - shape.b;
    case Kind::Arc: {
        const Vec2 off = at - centre;
        // Measured from the start of the arc, so sweeps past 360 work: from 195 to 450, a point at
        // 45 degrees gives 210, which is within 255. Beyond the sweep the nearer end counts,
        // giving round caps.
        const float angle = Repeat(std::atan2(off.y, off.x) * ToDegrees - shape.c, 360);
        if (angle <= shape.d - shape.c) return std::abs(glm::length(off) - shape.a) - shape.b;
        const Vec2 start = Turned({shape.a, 0}, shape.c), end = Turned({shape.a, 0}, shape.d);
        return std::min(glm::length(off - start), glm::length(off - end)) - shape.b;
    }
    case Kind::Path: {
        float nearest = shape.points.size() == 1 ? glm::length(at - centre) : 1e9f;
        for (std::size_t i = 1; i < shape.points.size(); ++i)
            nearest = std::min(nearest, ToSegment(at, shape.points[i - 1], shape.points[i]));
        return nearest - shape.a;
    }
    case Kind::Area: {
        float nearest = 1e9f;
        bool inside = false;
        for (std::size_t i = 0, before = shape.points.size() - 1; i < shape.points.size(); before = i++) {
            const Vec2 a = shape.points[before], b = shape.points[i];
            nearest = std::min(nearest, ToSegment(at, a, b));
            // Each edge crossed on the way to the right flips inside. Level edges fail the first
            // test, so there is no division by zero.
            if ((a.y > at.y) != (b.y > at.y) && at.x < (b.x - a.x) * (at.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
        }
        return (inside ? -nearest : nearest) - shape.a;
    }
    case Kind::Bar: {
        // Turns the point back instead of the bar and folds it into one quarter. For a unit square
        // with round 0.1, the point (0.7, 0) gives (0.3, -0.4) and a distance of 0.2.
        const Vec2 off = glm::abs(Turned(at - centre, -shape.b)) - shape.points[1] + shape.a;
        return glm::length(glm::max(off, Vec2(0))) + std::min(std::max(off.x, off.y), 0.0f) - shape.a;
    }
    }
    return 1e9f;
}

void Glyph::Draw(Texture &onto, int left, int top, int size, float rim, float rimStrength) const {
    const float pixel = 2.0f / static_cast<float>(size);
    // Coverage falls from 1 to 0 across one pixel around the edge, which smooths the outline.
    const auto cover = [&](float distance) { return Clamp01(0.5f - distance / pixel); };
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const Vec2 at((static_cast<float>(x) + 0.5f) * pixel - 1, 1 - (static_cast<float>(y) + 0.5f) * pixel);
            float whole = 1e9f, alpha = 0;
            Vec3 color(1);
            for (const Shape &shape : shapes) {
                const float distance = Distance(shape, at), share = cover(distance);
                if (shape.cut) {
                    // A cut takes away from what was added before it, and from the outline too, so
                    // the dark rim follows the hole. Later shapes are untouched.
                    whole = std::max(whole, -distance);
                    alpha *= 1 - share;
                    continue;
                }
                whole = std::min(whole, distance);
                // Also keeps after above zero for the division below.
                if (share <= 0) continue;
                const float after = share + alpha * (1 - share);
                color =
                    (Vec3(shape.color.r, shape.color.g, shape.color.b) * share + color * alpha * (1 - share)) / after;
                alpha = after;
            }
            // The rim is the whole outline grown by rim, in black beneath the shapes: it fills
            // just what alpha leaves open, and the colour is scaled down to match.
            const float dark = cover(whole - rim) * rimStrength, all = alpha + dark * (1 - alpha);
            color = all > 0 ? color * (alpha / all) : Vec3(0);
            onto.SetPixel(left + x, top + y, {color.x, color.y, color.z, all});
        }
    }
}

}
