#pragma once

#include "engine/mesh.h"

namespace content {

using namespace engine;

/// A small picture made of rounded shapes on a square from −1 to 1, y up. Sharp at any size.
class Glyph {
public:
    // What follows is painted, or cut out of what stands already
    Glyph &Ink(Color to) {
        ink = to;
        cutting = false;
        return *this;
    }
    Glyph &Cut() {
        cutting = true;
        return *this;
    }
    Glyph &Add() {
        cutting = false;
        return *this;
    }

    Glyph &Disc(Vec2 centre, float radius);
    Glyph &Ring(Vec2 centre, float radius, float half);
    Glyph &Arc(
        Vec2 centre, float radius, float half, float from, float to); // degrees, turning left from the right side
    Glyph &Line(Vec2 from, Vec2 to, float half) { return Path({from, to}, half); }
    Glyph &Path(std::vector<Vec2> points, float half);
    Glyph &Area(std::vector<Vec2> corners, float round = 0.03f);
    Glyph &Bar(Vec2 centre, Vec2 size, float round = 0.05f, float turn = 0);
    Glyph &Arrow(Vec2 from, Vec2 to, float half, float head = 0.22f);
    Glyph &Star(Vec2 centre, float outer, float inner, int points = 5, float turn = 0);
    Glyph &Dollar(Vec2 centre, float height, float half);

    /// Paints itself into a square of the texture, with a dark rim that keeps it readable on a bright street.
    void Draw(Texture &onto, int left, int top, int size, float rim = 0.07f, float rimStrength = 0.6f) const;

private:
    enum class Kind { Ring, Arc, Path, Area, Bar };
    struct Shape {
        Kind kind;
        std::vector<Vec2> points;
        float a = 0, b = 0, c = 0, d = 0;
        bool cut = false;
        Color color{};
    };
    static float Distance(const Shape &shape, Vec2 at); // negative inside
    Glyph &Put(Shape shape);

    std::vector<Shape> shapes;
    Color ink;
    bool cutting = false;
};

}
