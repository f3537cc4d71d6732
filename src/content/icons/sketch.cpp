/*
 * Renders meshes to a small texture on the processor, without perspective, and puts a coloured rim
 * around the shape. Add collects the meshes with their transforms; Draw fits them all into the
 * picture, lights each corner and lets Canvas::Fill rasterise the triangles at a multiple of the
 * final size. Averaged then shrinks that to coverage and colour, from which Draw builds the rim
 * and the alpha. Draw changes nothing in the sketch, so it can be repeated with other settings.
 */
#include "content/icons/sketch.h"

namespace content {

namespace {

constexpr int Finer = 2; // drawn so much larger, then averaged

/// The picture while it is drawn: how far away and how bright each point is.
struct Canvas {
    int columns, rows;
    // A depth of 1e9 marks a point that nothing has covered; Averaged relies on it. This field
    // must stay ahead of shade, whose size is taken from it.
    std::vector<float> depth = std::vector<float>(static_cast<std::size_t>(columns) * rows, 1e9f);
    std::vector<Vec3> shade = std::vector<Vec3>(depth.size(), Vec3(0));

    void Fill(const Vec3 (&corner)[3], const Vec3 (&light)[3]);
};

// Corners are in canvas pixels, with z as depth, where smaller is nearer. Twice the signed area
// also rejects triangles without any area, so the divisions below never meet zero.
void Canvas::Fill(const Vec3 (&corner)[3], const Vec3 (&light)[3]) {
    const float area = (corner[1].x - corner[0].x) * (corner[2].y - corner[0].y) -
                       (corner[2].x - corner[0].x) * (corner[1].y - corner[0].y);
    if (area <= 0) return; // seen from behind: clockwise is in front, and rows count downwards
    const int left = std::max(0, static_cast<int>(std::min({corner[0].x, corner[1].x, corner[2].x})));
    const int right = std::min(columns - 1, static_cast<int>(std::max({corner[0].x, corner[1].x, corner[2].x})) + 1);
    const int top = std::max(0, static_cast<int>(std::min({corner[0].y, corner[1].y, corner[2].y})));
    const int bottom = std::min(rows - 1, static_cast<int>(std::max({corner[0].y, corner[1].y, corner[2].y})) + 1);
    for (int y = top; y <= bottom; ++y) {
        for (int x = left; x <= right; ++x) {
            const Vec2 p(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
            const auto share = [&](const Vec3 &a, const Vec3 &b) {
                return ((b.x - a.x) * (p.y - a.y) - (p.x - a.x) * (b.y - a.y)) / area;
            };
            // Each share is the weight of the corner opposite that edge, and is negative outside
            // it. For corners (0,0), (4,0), (0,4) the area is 16, and the centre (0.5, 0.5) gets
            // 0.75, 0.125 and 0.125.
            const float first = share(corner[1], corner[2]), second = share(corner[2], corner[0]),
                        third = 1 - first - second;
            if (first < 0 || second < 0 || third < 0) continue;
            const float z = first * corner[0].z + second * corner[1].z + third * corner[2].z;
            const std::size_t pixel = static_cast<std::size_t>(y) * columns + x;
            // On equal depth the triangle drawn first stays, which also settles points on an edge
            // that two triangles share.
            if (z >= depth[pixel]) continue;
            depth[pixel] = z;
            shade[pixel] = light[0] * first + light[1] * second + light[2] * third;
        }
    }
}

/// In its final size: how much of each pixel is covered, and the colour there.
struct Averaged {
    Averaged(const Canvas &canvas, int width, int height);
    std::vector<float> cover;
    std::vector<Vec3> color;
};

Averaged::Averaged(const Canvas &canvas, int width, int height)
    : cover(static_cast<std::size_t>(width) * height), color(cover.size(), Vec3(0)) {
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const std::size_t pixel = static_cast<std::size_t>(y) * width + x;
            int hits = 0;
            for (int part = 0; part < Finer * Finer; ++part) {
                const std::size_t fine =
                    static_cast<std::size_t>(y * Finer + part / Finer) * canvas.columns + x * Finer + part % Finer;
                if (canvas.depth[fine] > 1e8f) continue;
                // Only covered points count towards the colour, so edges are not darkened by the
                // empty background. Each is limited to 1 first, or one bright gleam would outweigh
                // its neighbours. With three of four points hit, cover is 0.75.
                color[pixel] += glm::min(canvas.shade[fine], Vec3(1));
                ++hits;
            }
            if (hits) color[pixel] /= static_cast<float>(hits);
            cover[pixel] = static_cast<float>(hits) / (Finer * Finer);
        }
    }
}

}

Sketch::Sketch(int width, int height) : width(width), height(height) {}

// Draw reads through the pointer, so it must not be null. All meshes share one depth test, so
// their order matters only where depths are equal.
void Sketch::Add(std::shared_ptr<const Mesh> mesh, const Mat4 &at) { meshes.emplace_back(std::move(mesh), at); }

// Margin and edge are in final pixels. Twice the margin must stay below both width and height, and
// a margin smaller than the edge can cut off the rim.
std::shared_ptr<Texture> Sketch::Draw(float margin, float edge, Color edgeColor, float brightness) const {
    Vec2 low(1e9f), high(-1e9f);
    for (const auto &[mesh, at] : meshes) {
        for (const Vec3 &position : mesh->positions) {
            const Vec2 place(at * Vec4(position, 1));
            low = glm::min(low, place);
            high = glm::max(high, place);
        }
    }
    // The lower limit keeps a flat or empty sketch from dividing by zero.
    const Vec2 size = glm::max(high - low, Vec2(1e-4f)), middle = (low + high) * 0.5f;
    // The tighter direction decides, so proportions are kept. A shape 2 units wide in 64 pixels
    // with margin 4 gets 56 / 2 * 2 = 56 canvas pixels per unit, if its height allows.
    const float scale = std::min((static_cast<float>(width) - 2 * margin) / size.x,
                            (static_cast<float>(height) - 2 * margin) / size.y) *
                        Finer;

    Canvas canvas{width * Finer, height * Finer};
    // The viewer looks along +z, so (0, 0, -1) points back at him; gleam is halfway between that
    // and the sun.
    const Vec3 sun = glm::normalize(Vec3(-0.35f, 0.75f, -0.6f)), gleam = glm::normalize(sun + Vec3(0, 0, -1));
    for (const auto &[mesh, at] : meshes) {
        const glm::mat3 turn(at);
        for (const auto &part : mesh->parts) {
            for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
                Vec3 corner[3], light[3];
                for (int c = 0; c < 3; ++c) {
                    const std::uint32_t vertex = part[i + c];
                    const Vec3 place(at * Vec4(mesh->positions[vertex], 1));
                    corner[c] = {(place.x - middle.x) * scale + static_cast<float>(canvas.columns) / 2,
                        static_cast<float>(canvas.rows) / 2 - (place.y - middle.y) * scale, place.z};
                    const Vec3 normal = Normalized(turn * mesh->normals[vertex]);
                    const Color color = mesh->colors.empty() ? Color() : mesh->colors[vertex];
                    // Even a face turned straight down keeps 0.42 - 0.25 = 0.17 of its colour,
                    // while one turned straight up gets about 1.22. The gleam is added as white,
                    // untouched by brightness.
                    const float lit = 0.42f + 0.25f * normal.y + 0.75f * std::max(glm::dot(normal, sun), 0.0f);
                    light[c] = Vec3(color.r, color.g, color.b) * lit * brightness +
                               Vec3(0.28f * std::pow(std::max(glm::dot(normal, gleam), 0.0f), 24.0f));
                }
                canvas.Fill(corner, light);
            }
        }
    }

    const Averaged drawn(canvas, width, height);
    auto picture =
        std::make_shared<Texture>(width, height, std::vector<std::uint8_t>(drawn.cover.size() * 4), true, false);
    const int reach = static_cast<int>(std::ceil(edge));
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const std::size_t pixel = static_cast<std::size_t>(y) * width + x;
            float around = drawn.cover[pixel];
            for (int dy = -reach; dy <= reach; ++dy) {
                for (int dx = -reach; dx <= reach; ++dx) {
                    const int nx = x + dx, ny = y + dy;
                    if (nx < 0 || ny < 0 || nx >= width || ny >= height) continue;
                    // Full up to edge - 0.5 pixels away and nothing from edge + 0.5. With an edge
                    // of 1.5, a covered neighbour counts fully at distance 1 and not at all at 2.
                    const float near = Clamp01(edge + 0.5f - std::sqrt(static_cast<float>(dx * dx + dy * dy)));
                    around = std::max(around, near * drawn.cover[static_cast<std::size_t>(ny) * width + nx]);
                }
            }
            // The rim lies behind the shape and fills only what it leaves open. With own = 0.5,
            // around = 1 and a rim alpha of 0.8, rim is 0.4 and alpha 0.9; the colour is divided
            // by that, so it is not stored darkened by its alpha.
            const float own = drawn.cover[pixel], rim = around * edgeColor.a * (1 - own), alpha = own + rim;
            if (alpha <= 0) {
                picture->SetPixel(x, y, edgeColor.WithAlpha(0)); // so that blurring never brings in black
                continue;
            }
            const Vec3 mixed = (drawn.color[pixel] * own + Vec3(edgeColor.r, edgeColor.g, edgeColor.b) * rim) / alpha;
            picture->SetPixel(x, y, {mixed.x, mixed.y, mixed.z, alpha});
        }
    }
    return picture;
}

}
