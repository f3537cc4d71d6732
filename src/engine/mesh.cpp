/*
 * Builds triangle meshes in memory and holds the pixels and named values they are drawn with. A
 * mesh keeps parallel lists with one entry per vertex, where an optional list may be empty, and
 * parts made of corner indices, three to a triangle. Quads, boxes, cylinders and spheres all come
 * down to AddVertex and AddTriangle, the round ones through AddTurned. Changes made here raise the
 * version, which tells Bounds to measure again; code that edits the lists directly has to call
 * Changed. Textures may put off drawing their pixels until these are first asked for.
 */
#include "engine/mesh.h"

#include "engine/log.h"

#include <png.h>

namespace engine {

Mesh::Mesh() = default;
Mesh::~Mesh() = default;

// Takes the lists but neither the version nor the measured bounds.
Mesh::Mesh(const Mesh &other)
    : positions(other.positions), normals(other.normals), places(other.places), lightmapPlaces(other.lightmapPlaces),
      colors(other.colors), weights(other.weights), bindPoses(other.bindPoses), parts(other.parts),
      things(other.things) {}

Mesh &Mesh::operator=(const Mesh &other) {
    if (this == &other) return *this;
    positions = other.positions;
    normals = other.normals;
    places = other.places;
    lightmapPlaces = other.lightmapPlaces;
    colors = other.colors;
    weights = other.weights;
    bindPoses = other.bindPoses;
    parts = other.parts;
    things = other.things;
    // The mesh counts on from its own version instead of taking the other's, so whatever was kept
    // for the old contents is seen to be stale.
    Changed();
    return *this;
}

void Mesh::Changed() { ++version; }

Box Mesh::Bounds() const {
    // Triangles without positions mean that DropVertices has run; the box measured before is then
    // all there is to go by.
    const bool dropped = positions.empty() && TriangleCount() > 0;
    if (boundsVersion == version || dropped) return bounds;
    bounds = {};
    // Starting at the first vertex keeps the origin out of the box unless the mesh reaches it.
    if (!positions.empty()) bounds = {positions.front(), positions.front()};
    for (const Vec3 &position : positions) {
        bounds.low = glm::min(bounds.low, position);
        bounds.high = glm::max(bounds.high, position);
    }
    boundsVersion = version;
    return bounds;
}

void Mesh::DropVertices() {
    // Measured now, because it can't be once the positions are gone. The parts stay, so
    // TriangleCount still works and Bounds can recognise the dropped state.
    Bounds();
    const auto drop = [](auto &...lists) { ((lists = {}, lists.shrink_to_fit()), ...); };
    drop(positions, normals, places, lightmapPlaces, colors, weights);
}

// Replaces the normals with the sum of the adjoining faces. Only triangles that share a vertex
// index are smoothed together; vertices that merely lie in the same place keep a hard edge.
void Mesh::MakeNormals() {
    normals.assign(positions.size(), Zero);
    for (const auto &part : parts) {
        for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
            // The checked access throws on a bad index before the unchecked one below uses it;
            // both lists have the same length.
            const Vec3 a = positions.at(part[i]), b = positions.at(part[i + 1]), c = positions.at(part[i + 2]);
            const Vec3 normal = glm::cross(b - a, c - a); // its length weighs large triangles more
            for (int corner = 0; corner < 3; ++corner)
                normals[part[i + corner]] += normal;
        }
    }
    for (Vec3 &normal : normals) {
        const float length = glm::length(normal);
        // Vertices that no triangle uses, or only triangles without area, point up.
        normal = length > 1e-12f ? normal / length : Up;
    }
    Changed();
}

int Mesh::TriangleCount() const {
    std::size_t corners = 0;
    for (const auto &part : parts)
        corners += part.size();
    return static_cast<int>(corners / 3);
}

// Returns the index of the new vertex, for use in AddTriangle.
int Mesh::AddVertex(Vec3 position, Vec3 normal, Vec2 place, Color color) {
    const std::size_t before = positions.size();
    // Lists the mesh has lacked so far are filled up for the earlier vertices first, or the new
    // entry would land at the wrong index.
    if (normals.size() != before) normals.resize(before, Up);
    if (places.size() != before) places.resize(before);
    if (colors.size() != before) colors.resize(before);
    positions.push_back(position);
    normals.push_back(normal);
    places.push_back(place);
    colors.push_back(color);
    // Weights and lightmap places remain absent if they were absent; otherwise the new vertex gets
    // default ones.
    if (!weights.empty()) weights.resize(positions.size());
    if (!lightmapPlaces.empty()) lightmapPlaces.resize(positions.size());
    ++version;
    return static_cast<int>(before);
}

void Mesh::AddTriangle(int a, int b, int c, int part) {
    // The part must not be negative. Numbers skipped on the way become empty parts.
    if (static_cast<std::size_t>(part) >= parts.size()) parts.resize(part + 1);
    auto &corners = parts[part];
    corners.push_back(a);
    corners.push_back(b);
    corners.push_back(c);
    ++version;
}

void Mesh::AddQuad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color, int part, Vec2 low, Vec2 high) {
    // The cross product of the diagonals still gives a normal when two neighbouring corners
    // coincide and the quad is really a triangle.
    Vec3 normal = glm::cross(c - a, d - b);
    const float length = glm::length(normal);
    normal = length > 1e-12f ? normal / length : Up;
    // Four vertices of its own give the quad one flat normal. Going round a, b, c, d, the texture
    // place runs from low, up to high.y, across to high and down again.
    const int first = AddVertex(a, normal, low, color);
    AddVertex(b, normal, {low.x, high.y}, color);
    AddVertex(c, normal, high, color);
    AddVertex(d, normal, {high.x, low.y}, color);
    AddTriangle(first, first + 1, first + 2, part);
    AddTriangle(first, first + 2, first + 3, part);
}

void Mesh::AddBox(Vec3 centre, Vec3 size, Color color, int part, Quat rotation) {
    const Vec3 x = rotation * Vec3(size.x / 2, 0, 0), y = rotation * Vec3(0, size.y / 2, 0),
               z = rotation * Vec3(0, 0, size.z / 2);
    // The cross product of up and right must point along out, or the face would be wound inwards:
    // y cross x is -z, as in the first call. Six faces make 24 vertices and 12 triangles.
    const auto face = [&](Vec3 out, Vec3 right, Vec3 up) {
        const Vec3 middle = centre + out;
        AddQuad(middle - right - up, middle - right + up, middle + right + up, middle + right - up, color, part);
    };
    face(-z, x, y);
    face(z, -x, y);
    face(-x, -z, y);
    face(x, z, y);
    face(y, x, z);
    face(-y, x, -z);
}

// Turns a profile about the y axis and places the result with the matrix. In each point x is the
// radius and y the height. List the points from bottom to top along the outside: a step straight
// up then has the outward normal (1, 0).
void Mesh::AddTurned(const std::vector<Vec2> &profile, int sides, Color color, int part, const Mat4 &at) {
    if (profile.size() < 2 || sides < 3) return;
    constexpr int MostFlatSides = 6; // a hexagonal post has edges, a drum has none
    constexpr float SoftEdge = 0.7f; // cosine of the angle up to which neighbouring rings share their normals
    const bool flat = sides <= MostFlatSides;
    const std::size_t segments = profile.size() - 1;

    std::vector<Vec2> outward(segments); // of each segment: along the radius and upwards
    for (std::size_t i = 0; i < segments; ++i) {
        const Vec2 along = profile[i + 1] - profile[i];
        const float length = glm::length(along);
        // Two equal points have no direction, so outwards is assumed instead of dividing by zero.
        outward[i] = length > 0 ? Vec2(along.y, -along.x) / length : Vec2(1, 0);
    }
    const auto softened = [&](std::size_t segment, std::size_t neighbour) {
        // For the first segment i - 1 wraps round to a huge number, so this one test covers both
        // ends of the profile. A cylinder's wall and cap have normals with a dot product of 0,
        // below SoftEdge, and keep their sharp edge.
        if (neighbour >= segments || glm::dot(outward[segment], outward[neighbour]) < SoftEdge) return outward[segment];
        return glm::normalize(outward[segment] + outward[neighbour]);
    };

    const glm::mat3 turn(at);
    const float volume = glm::determinant(turn);
    // The inverse transpose keeps normals at right angles to a surface that is scaled unevenly. A
    // matrix that flattens has no inverse, so it is used as it is.
    const glm::mat3 normalTurn = volume != 0 ? glm::transpose(glm::inverse(turn)) : turn;
    const auto add = [&](Vec2 ring, Vec2 normal, float angle, float normalAngle, Vec2 place) {
        const Vec3 position(ring.x * std::sin(angle), ring.y, ring.x * std::cos(angle));
        const Vec3 direction(normal.x * std::sin(normalAngle), normal.y, normal.x * std::cos(normalAngle));
        return AddVertex(Vec3(at * Vec4(position, 1)), glm::normalize(normalTurn * direction), place, color);
    };
    for (std::size_t i = 0; i < segments; ++i) {
        const Vec2 low = profile[i], high = profile[i + 1];
        const Vec2 lowNormal = softened(i, i - 1), highNormal = softened(i, i + 1);
        const float lowPlace = static_cast<float>(i) / segments, highPlace = static_cast<float>(i + 1) / segments;
        int previousLow = 0, previousHigh = 0;
        // One column more than there are sides: the last lies on the first but has the place 1
        // instead of 0, so the texture doesn't run backwards over the closing side.
        for (int side = 0; side <= sides; ++side) {
            const float angle = 2 * Pi * side / sides, place = static_cast<float>(side) / sides;
            if (flat && side > 0) { // both edges of a face look its way
                // A flat side makes all four of its vertices anew. With six sides the first one
                // spans 0 to 60 degrees, and its normals point to 30.
                const float middle = 2 * Pi * (side - 0.5f) / sides, before = 2 * Pi * (side - 1) / sides;
                previousLow = add(low, lowNormal, before, middle, {place - 1.0f / sides, lowPlace});
                previousHigh = add(high, highNormal, before, middle, {place - 1.0f / sides, highPlace});
            } else if (flat) {
                // Column 0 adds nothing here, since the first side makes both of its edges itself.
                continue;
            }
            const float normalAngle = flat ? 2 * Pi * (side - 0.5f) / sides : angle;
            const int nextLow = add(low, lowNormal, angle, normalAngle, {place, lowPlace});
            const int nextHigh = add(high, highNormal, angle, normalAngle, {place, highPlace});
            if (side > 0) {
                const int a = previousLow, b = previousHigh, c = nextHigh, d = nextLow;
                // Seen from outside, a larger angle lies to the left
                if (volume >= 0) {
                    // Where a ring has shrunk to a point, two corners coincide and the triangle
                    // would have no area. A mirroring matrix has a negative volume and gets the
                    // opposite winding, so that the outside stays outside.
                    if (high.x != 0) AddTriangle(d, c, b, part);
                    if (low.x != 0) AddTriangle(d, b, a, part);
                } else {
                    if (high.x != 0) AddTriangle(b, c, d, part);
                    if (low.x != 0) AddTriangle(a, b, d, part);
                }
            }
            previousLow = nextLow;
            previousHigh = nextHigh;
        }
    }
}

void Mesh::AddCylinder(
    Vec3 bottom, Vec3 top, float bottomRadius, float topRadius, int sides, Color color, int part, bool caps) {
    const float height = glm::length(top - bottom);
    if (height <= 0) return;
    const Vec3 up = (top - bottom) / height;
    // The helper axis must not lie along up, or the cross product would vanish and normalizing it
    // would fail.
    const Vec3 forward = glm::normalize(glm::cross(std::abs(up.x) < 0.9f ? Right : Forward, up));
    const Vec3 right = glm::cross(up, forward);
    const Mat4 at(Vec4(right, 0), Vec4(up, 0), Vec4(forward, 0), Vec4(bottom, 1));
    std::vector<Vec2> profile{{bottomRadius, 0}, {topRadius, height}};
    // Caps are just further profile points on the axis, turned into discs. Radii 1 and 0 with
    // height 2 give (0, 0), (1, 0), (0, 2): a disc below and a cone above, with no cap at the tip.
    if (caps && bottomRadius > 0) profile.insert(profile.begin(), {0, 0});
    if (caps && topRadius > 0) profile.push_back({0, height});
    AddTurned(profile, sides, color, part, at);
}

// Turns a half circle from the bottom pole to the top one. Rings are smoothed into each other from
// 4 upwards, where neighbours differ by 45 degrees (cosine 0.707); 3 rings differ by 60 degrees
// and show edges. With fewer than 1 nothing is added.
void Mesh::AddSphere(Vec3 centre, Vec3 radii, int rings, int sides, Color color, int part) {
    std::vector<Vec2> profile;
    for (int ring = 0; ring <= rings; ++ring) {
        const float angle = Pi * ring / rings;
        const bool pole = ring == 0 || ring == rings;
        // The sine of a rounded Pi isn't exactly 0, but AddTurned leaves out the empty triangles
        // only for a radius of exactly 0.
        profile.push_back({pole ? 0 : std::sin(angle), -std::cos(angle)});
    }
    const Mat4 at(Vec4(radii.x, 0, 0, 0), Vec4(0, radii.y, 0, 0), Vec4(0, 0, radii.z, 0), Vec4(centre, 1));
    AddTurned(profile, sides, color, part, at);
}

void Mesh::Add(const Mesh &other, const Mat4 &at, int part) {
    // Adding a mesh to itself would read from lists while they grow, so a copy is added instead.
    if (&other == this) return Add(Mesh(other), at, part);
    const std::size_t before = positions.size(), added = other.positions.size(), after = before + added;
    const glm::mat3 turn(at);
    const float volume = glm::determinant(turn);
    const glm::mat3 normalTurn = volume != 0 ? glm::transpose(glm::inverse(turn)) : turn;

    for (const Vec3 &position : other.positions)
        positions.push_back(Vec3(at * Vec4(position, 1)));
    // A list that only one of the two has is filled up with what its absence means
    const auto join = [&](auto &list, const auto &more, auto absent) {
        if (list.empty() && more.empty()) return;
        // Four vertices without colours joined by three with them become four default entries
        // followed by the three. A list absent from both stays absent.
        list.resize(before, absent);
        list.insert(list.end(), more.begin(), more.end());
        list.resize(after, absent);
    };
    join(normals, other.normals, Up);
    // Normals filled in for a mesh that had none stay Up and are not turned.
    if (!other.normals.empty()) {
        for (std::size_t i = before; i < after; ++i) {
            const Vec3 normal = normalTurn * normals[i];
            const float length = glm::length(normal);
            if (length > 0) normals[i] = normal / length;
        }
    }
    join(places, other.places, Vec2(0));
    join(lightmapPlaces, other.lightmapPlaces, Vec2(0));
    join(colors, other.colors, Color());
    join(weights, other.weights, Weights());
    // The first bind poses to arrive are kept; those of meshes added later are not appended.
    if (bindPoses.empty()) bindPoses = other.bindPoses;

    for (std::size_t from = 0; from < other.parts.size(); ++from) {
        // A negative part keeps the other mesh's part numbers; otherwise all its parts go into the
        // given one.
        const std::size_t to = part < 0 ? from : part;
        if (to >= parts.size()) parts.resize(to + 1);
        const auto &corners = other.parts[from];
        auto &joined = parts[to];
        joined.reserve(joined.size() + corners.size());
        for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
            // Indices move past the vertices already here: corner 2 becomes 12 after ten of them.
            // A mirroring matrix swaps the last two corners to keep the winding outward.
            joined.push_back(corners[i] + before);
            joined.push_back(corners[volume < 0 ? i + 2 : i + 1] + before);
            joined.push_back(corners[volume < 0 ? i + 1 : i + 2] + before);
        }
    }
    Changed();
}

// Puts all pieces into part 0, whatever parts they had; null meshes are skipped.
std::shared_ptr<Mesh> Mesh::Merge(const std::vector<std::pair<const Mesh *, Mat4>> &pieces) {
    auto merged = std::make_shared<Mesh>();
    for (const auto &[mesh, at] : pieces) {
        if (mesh) merged->Add(*mesh, at, 0);
    }
    return merged;
}

Texture::Texture(int width, int height, std::vector<std::uint8_t> given, bool smooth, bool repeat)
    : smooth(smooth), repeat(repeat), width(std::max(width, 1)), height(std::max(height, 1)), pixels(std::move(given)) {
    // Four bytes per pixel, so 2 by 2 needs 16. Missing bytes become 255, opaque white where whole
    // pixels lack, and surplus ones are cut off.
    pixels.resize(static_cast<std::size_t>(this->width) * this->height * 4, 255);
}

// Nothing is drawn yet. The function has to return width * height * 4 bytes, as its result is not
// resized.
Texture::Texture(int width, int height, std::function<std::vector<std::uint8_t>()> draw, bool smooth, bool repeat)
    : smooth(smooth), repeat(repeat), width(width), height(height), draw(std::move(draw)) {}

Texture::~Texture() = default;

std::vector<std::uint8_t> &Texture::Pixels() {
    // The function is taken out before it is called, so it runs once at most and what it captured
    // is released afterwards.
    if (draw) pixels = std::exchange(draw, nullptr)();
    return pixels;
}

void Texture::SetPixel(int x, int y, Color color) {
    // Writing outside the picture does nothing, whereas GetPixel reads the nearest edge pixel.
    if (x < 0 || y < 0 || x >= width || y >= height) return;
    std::uint8_t *pixel = &Pixels()[(static_cast<std::size_t>(y) * width + x) * 4];
    const float values[4] = {color.r, color.g, color.b, color.a};
    // Adding 0.5 rounds to the nearest step instead of down: 0.5 is stored as 128.
    for (int i = 0; i < 4; ++i)
        pixel[i] = static_cast<std::uint8_t>(std::clamp(values[i], 0.0f, 1.0f) * 255 + 0.5f);
}

Color Texture::GetPixel(int x, int y) const {
    x = std::clamp(x, 0, width - 1);
    y = std::clamp(y, 0, height - 1);
    const std::uint8_t *pixel = &Pixels()[(static_cast<std::size_t>(y) * width + x) * 4];
    return {pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, pixel[3] / 255.0f};
}

void Texture::SavePng(const std::string &file) const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGBA;
    // A row stride of 0 tells libpng that the rows follow each other without gaps.
    if (!png_image_write_to_file(&image, file.c_str(), 0, Pixels().data(), 0, nullptr))
        throw std::runtime_error(fmt::format("The picture {} cannot be written: {}", file, image.message));
}

Material::Material(Kind kind, Color color, std::shared_ptr<Texture> texture) : kind(kind) {
    // Kinds not named here keep the order they have by default.
    if (kind == Kind::Transparent || kind == Kind::Glow || kind == Kind::Water) order = 3000;
    if (kind == Kind::Sky) order = 1000;
    SetColor(color);
    if (texture) SetTexture(std::move(texture));
}

// Gives a pointer into the list, or null when the name is missing. It holds only until the list
// next grows.
template <class List> static auto *FindNamed(List &list, const std::string &name) {
    for (auto &entry : list) {
        if (entry.first == name) return &entry.second;
    }
    // Only the type of front() is used and the call is never made, so an empty list is fine.
    return static_cast<decltype(&list.front().second)>(nullptr);
}

Vec4 Material::GetVector(const std::string &name) const {
    const Vec4 *value = FindNamed(values, name);
    return value ? *value : Vec4(0);
}

void Material::SetVector(const std::string &name, Vec4 value) {
    if (Vec4 *old = FindNamed(values, name))
        *old = value;
    else
        values.emplace_back(name, value);
}

Color Material::GetColor(const std::string &name) const {
    const Vec4 *value = FindNamed(values, name);
    // A missing colour reads as opaque white, while a missing vector or number reads as zero.
    return value ? Color{value->x, value->y, value->z, value->w} : Color{};
}

void Material::SetColor(const std::string &name, Color color) { SetVector(name, {color.r, color.g, color.b, color.a}); }
// Numbers share the list of vectors and sit in x, so a number and a colour of the same name
// overwrite each other.
float Material::GetNumber(const std::string &name) const { return GetVector(name).x; }
void Material::SetNumber(const std::string &name, float value) { SetVector(name, {value, 0, 0, 0}); }

std::shared_ptr<Texture> Material::GetTexture(const std::string &name) const {
    const std::shared_ptr<Texture> *texture = FindNamed(textures, name);
    return texture ? *texture : nullptr;
}

// Setting null keeps the entry, but GetTexture then answers as if there were none.
void Material::SetTexture(const std::string &name, std::shared_ptr<Texture> texture) {
    if (auto *old = FindNamed(textures, name))
        *old = std::move(texture);
    else
        textures.emplace_back(name, std::move(texture));
}

}
