#pragma once

#include "engine/math.h"

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// Vertices and triangles, readable and changeable at run time. Shared; copy it to change one user only. Triangle order
/// is kept.
class Mesh {
public:
    struct Weights {
        std::array<std::uint8_t, 4> bones{};
        std::array<float, 4> shares{1, 0, 0, 0};
    };

    // Either empty or as long as `positions`
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> places; // on the texture, 0 to 1 from its lower left
    std::vector<Vec2> lightmapPlaces;
    std::vector<Color> colors; // multiplied with the material's
    std::vector<Weights> weights;
    std::vector<Mat4> bindPoses;                       // one for each bone
    std::vector<std::vector<std::uint32_t>> parts{{}}; // triangle corners, one list for each material
    bool keepsVertices = true; // false: only the card has them once it was drawn; the corners stay
    /// Something within it that can be left out by itself: its vertices, and a box that it fills. It may fill several.
    struct Thing {
        int first = 0, end = 0;
        Box body;
    };
    std::vector<Thing> things;

    Mesh();
    Mesh(const Mesh &other);
    Mesh &operator=(const Mesh &other);
    ~Mesh();

    void Changed(); // call after writing; the graphics card's copy is renewed when drawn next
    Box Bounds() const;
    void MakeNormals(); // smooth where vertices are shared
    int TriangleCount() const;
    std::uint64_t Version() const { return version; }
    void DropVertices(); // bounds remain

    // Building by hand: each call adds triangles to a part
    int AddVertex(Vec3 position, Vec3 normal, Vec2 place = {0, 0}, Color color = {});
    void AddTriangle(int a, int b, int c, int part = 0);
    /// Corners clockwise as seen from the front, from the lower left: upwards, to the right, down.
    void AddQuad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color = {}, int part = 0, Vec2 placeLow = {0, 0},
        Vec2 placeHigh = {1, 1});
    void AddBox(Vec3 centre, Vec3 size, Color color = {}, int part = 0, Quat rotation = NoRotation);
    void AddCylinder(Vec3 bottom, Vec3 top, float bottomRadius, float topRadius, int sides, Color color = {},
        int part = 0, bool caps = true);
    void AddSphere(Vec3 centre, Vec3 radii, int rings, int sides, Color color = {}, int part = 0);
    /// Turned round the y axis: (radius, height) from bottom to top. Up to six sides have edges, more are round.
    void AddTurned(
        const std::vector<Vec2> &profile, int sides, Color color = {}, int part = 0, const Mat4 &at = Mat4(1));
    void Add(const Mesh &other, const Mat4 &at = Mat4(1),
        int part = -1); // mirrored places keep the right winding; -1: part by part
    static std::shared_ptr<Mesh> Merge(const std::vector<std::pair<const Mesh *, Mat4>> &pieces); // into one part

    struct Uploaded;
    std::shared_ptr<Uploaded> uploaded; // the graphics card's side

private:
    std::uint64_t version = 0;
    mutable std::uint64_t boundsVersion = ~0ull;
    mutable Box bounds;
};

/// A picture. Rows from top to bottom, four bytes a pixel.
class Texture {
public:
    Texture(int width, int height, std::vector<std::uint8_t> pixels = {}, bool smooth = true, bool repeat = true);
    /// Drawn when somebody first asks for its pixels: what is never looked at takes no room.
    Texture(int width, int height, std::function<std::vector<std::uint8_t>()> draw, bool smooth, bool repeat);
    ~Texture();

    int Width() const { return width; }
    int Height() const { return height; }
    std::vector<std::uint8_t> &Pixels(); // call Changed after writing
    const std::vector<std::uint8_t> &Pixels() const { return const_cast<Texture *>(this)->Pixels(); }
    void SetPixel(int x, int y, Color color);
    Color GetPixel(int x, int y) const;
    void Changed() { Changed(0, height); }
    void Changed(int fromRow, int endRow) { // only these are sent to the card again
        ++version;
        changedFrom = std::min(changedFrom, fromRow);
        changedEnd = std::max(changedEnd, endRow);
    }
    std::uint64_t Version() const { return version; }
    void SavePng(const std::string &file) const;

    const bool smooth, repeat;
    bool keepsPixels = true; // false: only the card has them once it was drawn
    int smallerForms = 1000; // made for the distance; few where different things lie side by side
    struct Uploaded;
    std::shared_ptr<Uploaded> uploaded;

private:
    friend class Painter;
    int width, height;
    std::vector<std::uint8_t> pixels;
    std::function<std::vector<std::uint8_t>()> draw; // until then
    std::uint64_t version = 0;
    int changedFrom = 0, changedEnd = 0; // rows, since the card has it
};

/// How a surface looks. Named numbers, colours and textures; shared. Beside those of its kind, every material knows
/// "_Color" and "_MainTex", "_TintColor" (multiplied in where the vertex colour's alpha is 0), "_MaskTex" (laid over
/// the picture by its alpha),
/// "_GlowTex" (where `glow` shines, as from windows at night), "_FadeAlpha" (1 when not set),
/// "_Snow" (0 to 1, whitens what faces up; thinner where the vertex colour's alpha is),
/// "_Cutoff" (holes where the picture's alpha is lower) and, unless lit, "_EmisColor" (brightness).
class Material {
public:
    enum class Kind {
        Lit,         // sun, ambient, lamps, lightmap
        Unlit,       // colour only
        Transparent, // lit, blended over what lies behind
        Glow,        // added to what lies behind
        Water,       // moving waves: "WaveSpeed", "_WaveScale", "_WaveOffset"
        /// As the environment's: "_AtmosphereThickness" 0.8 by day and 0.15 by night, "_Exposure" 1.5 and 5,
        /// "_SkyTint",
        /// "_Clouds" 0 to 1, "_Stars"; sun, moon and colours follow the sun's light. On a dome's mesh, never in fog,
        /// "_Part" says what is drawn: 1 clouds, as many as "_Clouds" says, 2 stars, 3 one colour down to the horizon's
        /// haze.
        Sky
    };
    explicit Material(Kind kind = Kind::Lit, Color color = {}, std::shared_ptr<Texture> texture = {});

    Kind kind;
    int order = 2000; // drawn from low to high; above 2500 after all solid ones, from far to near
    bool twoSided = false;
    float shine = 0;           // 0 dull to 1 like glass
    Color glow = {0, 0, 0, 1}; // light of its own
    Vec2 textureOffset = {0, 0}, textureScale = {1, 1};

    Color GetColor(const std::string &name = "_Color") const;
    void SetColor(const std::string &name, Color color);
    void SetColor(Color color) { SetColor("_Color", color); }
    float GetNumber(const std::string &name) const;
    void SetNumber(const std::string &name, float value);
    Vec4 GetVector(const std::string &name) const;
    void SetVector(const std::string &name, Vec4 value);
    std::shared_ptr<Texture> GetTexture(const std::string &name = "_MainTex") const;
    void SetTexture(const std::string &name, std::shared_ptr<Texture> texture);
    void SetTexture(std::shared_ptr<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }

private:
    std::vector<std::pair<std::string, Vec4>> values;
    std::vector<std::pair<std::string, std::shared_ptr<Texture>>> textures;
};

}
