/*
 * Builds skinned body meshes out of rings and boxes, then shades them and cuts them into pieces.
 * Tube and Block add vertices through Vertex, which notes the current group and piece of each one.
 * Finish needs the complete surface: it smooths normals within groups, darkens hollows and sets
 * the bind poses. The variant that takes pieces calls it first and copies the chosen ones
 * afterwards, so normals and shade agree across the cuts.
 */
#include "content/people/tailor.h"

#include <numeric>

namespace content::tailor {

// Weights, groups and pieces run parallel to the mesh's vertices, so every vertex has to come
// through here. The normal is only a placeholder until Finish.
int Maker::Vertex(Vec3 place, const Bones &bones, Color color, Vec2 at) {
    const int number = mesh->AddVertex(place, Up, at, color);
    mesh->weights.resize(mesh->positions.size());
    Mesh::Weights &weights = mesh->weights.back();
    float sum = 0;
    // A blend of bones keeps its four strongest shares, which may add up to less than 1; dividing
    // by the sum makes up for it. At least one share must be above zero.
    for (auto [bone, share] : bones.shares)
        sum += share;
    for (int i = 0; i < 4; i++) {
        weights.bones[i] = static_cast<std::uint8_t>(bones.shares[i].first);
        weights.shares[i] = bones.shares[i].second / sum;
    }
    groups.push_back(group);
    pieces.push_back(piece);
    return number;
}

void Maker::Triangle(int a, int b, int c) {
    // A quad with two equal corners thus becomes a single triangle.
    if (a != b && b != c && a != c) mesh->AddTriangle(a, b, c);
}

void Maker::Tube(const std::vector<Ring> &rings, int sides, const Weigh &weigh, bool startClosed, bool endClosed,
    const std::vector<int> &from, const std::function<bool(int ring, int side)> &hole) {
    // `from` needs at least `sides` vertices, in the same order round the limb as the rings have.
    std::vector<int> before = from, now;
    int number = 0;
    const Ring *last = nullptr;
    int first = -1, end = -1;
    std::vector<const Ring *> used;
    for (const Ring &ring : rings) {
        // The far form skips fine rings. At least one ring must remain, and `hole` counts only
        // those that do.
        if (near || ring.coarse) used.push_back(&ring);
    }
    const Vec3 run = used.back()->centre - used.front()->centre;
    // Tells whether across x ahead points along the tube. The winding follows from it, so the
    // surface faces outwards either way.
    const bool turns = glm::dot(glm::cross(used.front()->across, used.front()->ahead), run) > 0;
    for (const Ring *ring : used) {
        now.clear();
        for (int i = 0; i < sides; i++) {
            const float angle = 2 * Pi * i / sides;
            float x = std::sin(angle), z = std::cos(angle);
            if (ring->square > 0) {
                // Pushes the point out to the enclosing square: at 45 degrees 0.707 * 1.414 = 1,
                // the corner. `square` blends between the two outlines.
                const float stretch = 1 / std::max(std::abs(x), std::abs(z));
                x *= glm::mix(1.0f, stretch, ring->square);
                z *= glm::mix(1.0f, stretch, ring->square);
            }
            const Vec3 place = ring->centre + ring->across * x + ring->ahead * (z > 0 ? z : z * ring->behind);
            now.push_back(Vertex(place, weigh(place), ring->color));
        }
        if (!before.empty()) {
            // Where only the colour changes, two rings lie in one place and need nothing between them.
            const bool same =
                last && last->centre == ring->centre && last->across == ring->across && last->ahead == ring->ahead;
            for (int i = 0; i < sides && !same; i++) {
                const int next = (i + 1) % sides;
                if (hole && hole(number, i)) continue;
                if (turns)
                    Quad(before[i], now[i], now[next], before[next]);
                else
                    Quad(before[i], before[next], now[next], now[i]);
            }
        } else {
            // Only a tube without `from` sets this, so `startClosed` is meant for those.
            first = now.front();
        }
        std::swap(before, now);
        last = ring;
        number++;
    }
    end = before.front();
    // A fan from the ring's first vertex, which relies on a ring's vertices having consecutive
    // numbers. The two ends look opposite ways, hence the opposite flips.
    auto close = [&](int start, bool flip) {
        for (int i = 1; i + 1 < sides; i++) {
            if (flip)
                Triangle(start, start + i, start + i + 1);
            else
                Triangle(start, start + i + 1, start + i);
        }
    };
    if (startClosed) close(first, turns);
    if (endClosed) close(end, !turns);
}

void Maker::Block(Vec3 centre, Vec3 half, Color color, const Bones &bones, Quat turn, float taper) {
    group++;
    const Vec3 x = turn * Vec3(half.x, 0, 0), y = turn * Vec3(0, half.y, 0), z = turn * Vec3(0, 0, half.z);
    auto face = [&](Vec3 out, Vec3 right, Vec3 up) {
        // A group for each face keeps the box's edges hard, as Finish smooths only within a group.
        group++;
        auto corner = [&](float a, float b) {
            Vec3 place = out + right * a + up * b;
            // Only corners on the +y side are drawn in, and their height stays. With half widths
            // of 0.1 and a taper of 0.5 the top reaches 0.05 to each side.
            if (glm::dot(place, y) > 0) place = ProjectOnPlane(place, y) * taper + Project(place, y);
            return Vertex(centre + place, bones, color);
        };
        const int a = corner(-1, -1), b = corner(-1, 1), c = corner(1, 1), d = corner(1, -1);
        Quad(a, b, c, d);
    };
    face(-z, x, y), face(z, -x, y), face(-x, -z, y), face(x, z, y), face(y, x, z), face(-y, x, -z);
}

std::shared_ptr<Mesh> Maker::Finish() {
    // Normals by place and group, so that a change of colour leaves no edge
    std::vector<Vec3> sums(mesh->positions.size(), Zero);
    const auto &corners = mesh->parts[0];
    for (std::size_t i = 0; i < corners.size(); i += 3) {
        const Vec3 a = mesh->positions[corners[i]], b = mesh->positions[corners[i + 1]],
                   c = mesh->positions[corners[i + 2]];
        // Left at its full length, which is twice the triangle's area, so large triangles weigh
        // more in the sum.
        const Vec3 normal = glm::cross(b - a, c - a);
        for (int j = 0; j < 3; j++)
            sums[corners[i + j]] += normal;
    }
    std::vector<int> order(mesh->positions.size());
    std::iota(order.begin(), order.end(), 0);
    auto key = [&](int i) {
        // Places are compared on a grid of 1/4096, so tiny rounding differences do not split a
        // smooth surface.
        const Vec3 p = mesh->positions[i] * 4096.0f;
        return std::tuple(groups[i], std::lround(p.x), std::lround(p.y), std::lround(p.z));
    };
    std::vector<decltype(key(0))> keys;
    keys.reserve(order.size());
    for (int i : order)
        keys.push_back(key(i));
    std::sort(order.begin(), order.end(), [&](int a, int b) { return keys[a] < keys[b]; });
    for (std::size_t i = 0; i < order.size();) {
        std::size_t end = i;
        Vec3 sum = Zero;
        while (end < order.size() && keys[order[end]] == keys[order[i]])
            sum += sums[order[end++]];
        // Normals that cancel out or come from empty triangles have no direction, so Up stands in
        // for them.
        for (; i < end; i++)
            mesh->normals[order[i]] = SquaredLength(sum) > 1e-16f ? Normalized(sum) : Up;
    }
    // Has to follow the normals, since it reads them.
    ShadeBody();
    mesh->bindPoses.clear();
    for (const Pose &pose : skeleton.standing) {
        // Takes a point from the model into the bone's axes, as skinning expects.
        mesh->bindPoses.push_back(glm::inverse(glm::translate(Mat4(1), pose.position) * glm::mat4_cast(pose.rotation)));
    }
    mesh->Changed();
    return mesh;
}

/// Less light gets under the arms, between the legs and below the chin. The alpha stays: it marks what takes dye.
void Maker::ShadeBody() {
    const auto joint = [&](int bone) { return skeleton.standing[static_cast<std::size_t>(bone)].position; };
    const Vec3 hip = joint(bone::LeftUpperLeg), knee = joint(bone::LeftLowerLeg), head = joint(bone::Head);
    const auto near = [](Vec3 point, Vec3 dark, float reach) { return Smooth(1 - Distance(point, dark) / reach); };
    // `shaded` carries on from the last call, so finishing again darkens no vertex twice.
    for (; shaded < mesh->positions.size(); shaded++) {
        const Piece part = pieces[shaded];
        if (part == Piece::Head || part == Piece::Eyes || part == Piece::Badge || part == Piece::Hair) continue;
        const Vec3 p = mesh->positions[shaded];
        const bool leg = part == Piece::Legs || part == Piece::Calves;
        float light = 1 - 0.14f * std::max(0.0f, -mesh->normals[shaded].y);
        for (Side side : {Side::Left, Side::Right}) {
            const Vec3 armpit = joint(bones::UpperArm(side)) + Vec3(-0.025f * Sign(side), -0.085f, 0);
            light *= 1 - 0.45f * near(p, armpit, 0.085f);
        }
        if (leg) {
            // Fades in from 0.05 to 0.17 above the knee and out again around the hip. The next
            // line limits it to the inner side, full within 0.015 of the middle and gone at 0.075.
            const float thigh = Smooth((p.y - knee.y - 0.05f) / 0.12f) * Smooth((hip.y + 0.02f - p.y) / 0.08f);
            light *= 1 - 0.5f * thigh * Smooth((0.075f - std::abs(p.x)) / 0.06f);
            // Taking the point's own z makes this a dark line from front to back instead of a
            // spot.
            light *= 1 - 0.4f * near(p, {0, hip.y - 0.07f, p.z}, 0.1f);
            light *= 1 - 0.22f * Smooth(1 - std::abs(p.y - hip.y - 0.01f) / 0.07f); // a shirt hangs over them
        }
        light *= 1 - 0.42f * near(p, head + Vec3(0, -0.06f, 0.045f), 0.11f);
        Color &color = mesh->colors[shaded];
        color = Color{color.r * light, color.g * light, color.b * light, color.a};
    }
}

std::shared_ptr<Mesh> Maker::Finish(const std::vector<Piece> &only) {
    const auto whole = Finish();
    auto part = std::make_shared<Mesh>();
    std::vector<int> numbers(pieces.size(), -1);
    for (std::size_t i = 0; i < pieces.size(); i++) {
        if (std::find(only.begin(), only.end(), pieces[i]) == only.end()) continue;
        Vec3 place = Zero;
        // Growth is blended like the skinning. A point 0.1 above the head's joint, half on head
        // and half on neck, goes to 0.1125, since the neck does not grow.
        for (int j = 0; j < 4; j++)
            if (const float share = whole->weights[i].shares[j]; share > 0)
                place += share * skeleton.Grown(whole->positions[i], whole->weights[i].bones[j]);
        numbers[i] = part->AddVertex(place, whole->normals[i], whole->places[i], whole->colors[i]);
        part->weights.resize(part->positions.size());
        part->weights.back() = whole->weights[i];
    }
    // Corners are dropped one by one, so the three of a triangle must be chosen or left out
    // together.
    for (std::uint32_t corner : whole->parts[0]) {
        if (numbers[corner] >= 0) part->parts[0].push_back(numbers[corner]);
    }
    part->bindPoses = whole->bindPoses;
    part->Changed();
    return part;
}

// Finds the man's two joints around y and carries the proportion over. For the woman 1.005,
// halfway between 0.93 and 1.08, gives 0.9525. Beyond the ends the outermost stretch simply goes
// on.
float Measures::Height(float y) const {
    std::size_t i = 1;
    while (i + 1 < heights.size() && heights[i].x < y)
        i++;
    const Vec2 low = heights[i - 1], high = heights[i];
    return LerpUnclamped(low.y, high.y, (y - low.x) / (high.x - low.x));
}

}
