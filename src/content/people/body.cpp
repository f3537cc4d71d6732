#include "content/people/body.h"

#include "content/people/figure.h"

#include <numeric>

namespace content {

namespace {

using Hair = PersonLook::Hair;
using Top = PersonLook::Top;
using Legs = PersonLook::Legs;
using Headwear = PersonLook::Headwear;
using Mask = PersonLook::Mask;
using Armour = PersonLook::Armour;

constexpr Vec2 WhitePlace{0.97f, 0.97f}; // the picture's upper right corner is white

struct Bones {
    std::array<std::pair<int, float>, 4> shares{};
    Bones(int only) { shares[0] = {only, 1}; }
    Bones(int first, int second, float t) : Bones(Bones(first), Bones(second), t) {}
    Bones(const Bones &first, const Bones &second, float t) {
        if (t <= 0 || t >= 1) {
            shares = t <= 0 ? first.shares : second.shares;
            return;
        }
        std::array<std::pair<int, float>, 8> all{};
        int count = 0;
        auto add = [&](const Bones &from, float factor) {
            for (auto [bone, share] : from.shares) {
                if (share <= 0) continue;
                int i = 0;
                while (i < count && all[i].first != bone)
                    i++;
                if (i == count) all[count++].first = bone;
                all[i].second += share * factor;
            }
        };
        add(first, 1 - t);
        add(second, t);
        for (int i = 1; i < count; i++) {
            for (int j = i; j > 0 && all[j].second > all[j - 1].second; j--)
                std::swap(all[j], all[j - 1]);
        }
        std::copy(all.begin(), all.begin() + 4, shares.begin());
    }
};

using Weigh = std::function<Bones(Vec3)>;

/// A closed line round a limb. `across` and `ahead` are the half axes; behind, the outline may be deeper than ahead.
struct Ring {
    Vec3 centre;
    Vec3 across, ahead;
    float behind = 1; // of the depth ahead
    Color color;
    bool coarse = true; // also drawn in the far form
    float square = 0;   // 0 an ellipse to 1 a box
};

/// Builds one mesh from tubes. Neighbouring surfaces of a group are shaded as one.
class Maker {
public:
    Maker(const PersonLook &look, bool near)
        : look(look), skeleton(Skeleton::Of(look.build)), near(near), mesh(std::make_shared<Mesh>()) {
        mesh->positions.reserve(near ? 2200 : 400);
    }

    int Vertex(Vec3 place, const Bones &bones, Color color, Vec2 at = WhitePlace) {
        const int number = mesh->AddVertex(place, Up, at, color);
        mesh->weights.resize(mesh->positions.size());
        Mesh::Weights &weights = mesh->weights.back();
        float sum = 0;
        for (auto [bone, share] : bones.shares)
            sum += share;
        for (int i = 0; i < 4; i++) {
            weights.bones[i] = static_cast<std::uint8_t>(bones.shares[i].first);
            weights.shares[i] = bones.shares[i].second / sum;
        }
        groups.push_back(group);
        return number;
    }

    void Triangle(int a, int b, int c) {
        if (a != b && b != c && a != c) mesh->AddTriangle(a, b, c);
    }
    void Quad(int a, int b, int c, int d) { // clockwise from the front
        Triangle(a, b, c);
        Triangle(a, c, d);
    }

    /// Rings from the limb's start to its end, `across` x `ahead` pointing back to the start or on to the end: either
    /// works.
    void Tube(const std::vector<Ring> &rings, int sides, const Weigh &weigh, bool startClosed = false,
        bool endClosed = false) {
        std::vector<int> before, now;
        const Ring *last = nullptr;
        int first = -1, end = -1;
        std::vector<const Ring *> used;
        for (const Ring &ring : rings) {
            if (near || ring.coarse) used.push_back(&ring);
        }
        const Vec3 run = used.back()->centre - used.front()->centre;
        const bool turns = glm::dot(glm::cross(used.front()->across, used.front()->ahead), run) > 0;
        for (const Ring *ring : used) {
            now.clear();
            for (int i = 0; i < sides; i++) {
                const float angle = 2 * Pi * i / sides;
                float x = std::sin(angle), z = std::cos(angle);
                if (ring->square > 0) {
                    const float stretch = 1 / std::max(std::abs(x), std::abs(z));
                    x *= glm::mix(1.0f, stretch, ring->square);
                    z *= glm::mix(1.0f, stretch, ring->square);
                }
                const Vec3 place = ring->centre + ring->across * x + ring->ahead * (z > 0 ? z : z * ring->behind);
                now.push_back(Vertex(place, weigh(place), ring->color));
            }
            if (last) {
                // Where only the colour changes, two rings lie in one place and need nothing between them.
                const bool same =
                    last->centre == ring->centre && last->across == ring->across && last->ahead == ring->ahead;
                for (int i = 0; i < sides && !same; i++) {
                    const int next = (i + 1) % sides;
                    if (turns)
                        Quad(before[i], now[i], now[next], before[next]);
                    else
                        Quad(before[i], before[next], now[next], now[i]);
                }
            } else {
                first = now.front();
            }
            std::swap(before, now);
            last = ring;
        }
        end = before.front();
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

    /// A box with its own axes, on one bone.
    void Block(Vec3 centre, Vec3 half, Color color, const Bones &bones, Quat turn = NoRotation, float taper = 1) {
        group++;
        const Vec3 x = turn * Vec3(half.x, 0, 0), y = turn * Vec3(0, half.y, 0), z = turn * Vec3(0, 0, half.z);
        auto face = [&](Vec3 out, Vec3 right, Vec3 up) {
            group++;
            auto corner = [&](float a, float b) {
                Vec3 place = out + right * a + up * b;
                if (glm::dot(place, y) > 0) place = ProjectOnPlane(place, y) * taper + Project(place, y);
                return Vertex(centre + place, bones, color);
            };
            const int a = corner(-1, -1), b = corner(-1, 1), c = corner(1, 1), d = corner(1, -1);
            Quad(a, b, c, d);
        };
        face(-z, x, y), face(z, -x, y), face(-x, -z, y), face(x, z, y), face(y, x, z), face(-y, x, -z);
    }

    void NewGroup() { group++; }

    std::shared_ptr<Mesh> Finish() {
        // Normals by place and group, so that a change of colour leaves no edge
        std::vector<Vec3> sums(mesh->positions.size(), Zero);
        const auto &corners = mesh->parts[0];
        for (std::size_t i = 0; i < corners.size(); i += 3) {
            const Vec3 a = mesh->positions[corners[i]], b = mesh->positions[corners[i + 1]],
                       c = mesh->positions[corners[i + 2]];
            const Vec3 normal = glm::cross(b - a, c - a);
            for (int j = 0; j < 3; j++)
                sums[corners[i + j]] += normal;
        }
        std::vector<int> order(mesh->positions.size());
        std::iota(order.begin(), order.end(), 0);
        auto key = [&](int i) {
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
            for (; i < end; i++)
                mesh->normals[order[i]] = SquaredLength(sum) > 1e-16f ? Normalized(sum) : Up;
        }
        for (const Pose &pose : skeleton.standing) {
            mesh->bindPoses.push_back(
                glm::inverse(glm::translate(Mat4(1), pose.position) * glm::mat4_cast(pose.rotation)));
        }
        mesh->Changed();
        return mesh;
    }

    const PersonLook &look;
    const Skeleton &skeleton;
    const bool near;

private:
    std::shared_ptr<Mesh> mesh;
    std::vector<int> groups; // of each vertex
    int group = 0;
};

// How the skin hangs on the bones

/// 0 to 1 while a value crosses a joint.
float Across(float value, float joint, float reach) { return Smooth((value - joint + reach) / (2 * reach)); }

/// Measures are those of the man; this finds the same height on either build.
class Measures {
public:
    explicit Measures(const Skeleton &skeleton) : skeleton(skeleton), man(Skeleton::Of(Build::Male)) {
        heights = {{0, 0}};
        for (int joint : {int(bone::LeftFoot), int(bone::LeftLowerLeg), int(bone::LeftUpperLeg), int(bone::Spine),
                 int(bone::Chest), int(bone::UpperChest), int(bone::Neck), int(bone::Head)}) {
            heights.emplace_back(man.standing[joint].position.y, skeleton.standing[joint].position.y);
        }
        heights.emplace_back(man.height, skeleton.height);
    }
    float Height(float y) const {
        std::size_t i = 1;
        while (i + 1 < heights.size() && heights[i].x < y)
            i++;
        const Vec2 low = heights[i - 1], high = heights[i];
        return LerpUnclamped(low.y, high.y, (y - low.x) / (high.x - low.x));
    }
    Vec3 Joint(int bone) const { return skeleton.standing[bone].position; }

private:
    const Skeleton &skeleton;
    const Skeleton &man;
    std::vector<Vec2> heights;
};

class Dressmaker {
public:
    Dressmaker(const PersonLook &look, bool near)
        : look(look), make(look, near), measures(make.skeleton), near(near), woman(look.build == Build::Female) {}

    std::shared_ptr<Mesh> Make() {
        Trunk();
        for (Side side : {Side::Left, Side::Right}) {
            Arm(side);
            Leg(side);
        }
        Head();
        HairAndHat();
        if (near) Details();
        return make.Finish();
    }

private:
    struct Level {
        float y, half, front, back, z;
    };

    // Trunk

    Bones OnTrunk(Vec3 p) const {
        Bones bones(bone::Hips);
        for (int next : {int(bone::Spine), int(bone::Chest), int(bone::UpperChest), int(bone::Neck), int(bone::Head)}) {
            const float reach = next == bone::Neck ? 0.03f : 0.055f;
            bones = Bones(
                bones, Bones(next), Across(p.y, measures.Joint(next).y + (next == bone::Neck ? 0 : 0.01f), reach));
        }
        const Side side = p.x < 0 ? Side::Left : Side::Right;
        const float out = std::abs(p.x), hip = measures.Joint(bone::LeftUpperLeg).y;
        const float leg = Smooth((hip + 0.05f - p.y) / 0.13f) * Smooth(out / 0.07f) * 0.8f;
        if (leg > 0) bones = Bones(bones, Bones(bones::UpperLeg(side)), leg);
        const Vec3 shoulder = measures.Joint(bones::UpperArm(side));
        const float collar =
            Smooth((out - 0.07f) / (std::abs(shoulder.x) - 0.07f)) * Smooth((p.y - shoulder.y + 0.12f) / 0.1f);
        if (collar > 0)
            bones = Bones(bones,
                Bones(
                    Bones(bones::Shoulder(side)), Bones(bones::UpperArm(side)), Smooth((out - 0.12f) / 0.08f) * 0.45f),
                collar * 0.85f);
        return bones;
    }

    std::vector<Level> TrunkLevels() const {
        const float fat = std::max(0.0f, look.weight), slim = std::max(0.0f, -look.weight);
        std::vector<Level> levels;
        if (woman) {
            levels = {{0.845f, 0.05f, 0.045f, 0.055f, -0.005f}, {0.885f, 0.135f, 0.085f, 0.105f, -0.005f},
                {0.94f, 0.166f, 0.095f, 0.128f, -0.005f}, {1.0f, 0.163f, 0.092f, 0.115f, -0.005f},
                {1.07f, 0.138f, 0.086f, 0.085f, -0.005f}, {1.14f, 0.123f, 0.088f, 0.076f, -0.008f},
                {1.21f, 0.13f, 0.1f, 0.085f, -0.012f}, {1.28f, 0.144f, 0.138f, 0.096f, -0.016f},
                {1.335f, 0.15f, 0.135f, 0.102f, -0.018f}, {1.4f, 0.157f, 0.098f, 0.102f, -0.02f},
                {1.454f, 0.152f, 0.069f, 0.086f, -0.022f}, {1.485f, 0.112f, 0.054f, 0.069f, -0.024f},
                {1.51f, 0.055f, 0.047f, 0.055f, -0.024f}};
        } else {
            levels = {{0.845f, 0.05f, 0.05f, 0.055f, 0}, {0.885f, 0.13f, 0.088f, 0.1f, 0},
                {0.94f, 0.158f, 0.1f, 0.12f, 0}, {1.0f, 0.157f, 0.1f, 0.11f, -0.002f},
                {1.07f, 0.15f, 0.1f, 0.092f, -0.004f}, {1.14f, 0.15f, 0.102f, 0.088f, -0.008f},
                {1.21f, 0.162f, 0.108f, 0.097f, -0.012f}, {1.28f, 0.177f, 0.118f, 0.108f, -0.016f},
                {1.335f, 0.186f, 0.122f, 0.116f, -0.018f}, {1.4f, 0.19f, 0.106f, 0.116f, -0.02f},
                {1.456f, 0.183f, 0.076f, 0.096f, -0.022f}, {1.486f, 0.134f, 0.06f, 0.078f, -0.024f},
                {1.512f, 0.066f, 0.054f, 0.064f, -0.025f}};
        }
        for (Level &level : levels) {
            const float belly = std::exp(-std::pow((level.y - 1.1f) / 0.12f, 2.0f));
            const bool neck = level.y > 1.46f;
            level.half *= 1 + (neck ? 0.04f : 0.1f + 0.14f * belly) * fat - (neck ? 0 : 0.07f) * slim;
            level.front *= 1 + (neck ? 0.04f : 0.06f + 0.6f * belly) * fat - (neck ? 0 : 0.07f) * slim;
            level.back *= 1 + 0.08f * fat - 0.06f * slim;
            level.y = measures.Height(level.y);
        }
        return levels;
    }

    Level At(const std::vector<Level> &levels, float y) const {
        std::size_t i = 1;
        while (i + 1 < levels.size() && levels[i].y < y)
            i++;
        const Level &a = levels[i - 1], &b = levels[i];
        const float t = Clamp01((y - a.y) / (b.y - a.y));
        auto mix = [t](float from, float to) { return from + (to - from) * t; };
        return {y, mix(a.half, b.half), mix(a.front, b.front), mix(a.back, b.back), mix(a.z, b.z)};
    }

    /// A point on the clothed trunk; angle 0 is the front, 90 the right side.
    Vec3 OnSurface(const std::vector<Level> &levels, float y, float angle, float off) const {
        const Level level = At(levels, y);
        const float x = std::sin(angle * ToRadians), z = std::cos(angle * ToRadians);
        return {x * (level.half + off), y, level.z + z * ((z > 0 ? level.front : level.back) + off)};
    }

    Ring RingAt(const Level &level, float off, Color color, bool coarse = true) const {
        const float front = level.front + off;
        return {{0, level.y, level.z}, {level.half + off, 0, 0}, {0, 0, front}, (level.back + off) / front, color,
            coarse, 0};
    }

    float ClothOff() const {
        switch (look.top) {
        case Top::TShirt:
        case Top::Vest:
            return 0.004f;
        case Top::Hoodie:
            return 0.017f;
        case Top::Jacket:
            return 0.018f;
        case Top::Suit:
            return 0.014f;
        case Top::Pullover:
            return 0.01f;
        default:
            return 0.007f;
        }
    }
    bool Tucked() const {
        return look.legs == Legs::Skirt || look.top == Top::Shirt || look.top == Top::Uniform ||
               look.top == Top::Blouse;
    }
    bool Long() const { return look.top == Top::Jacket || look.top == Top::Suit || look.top == Top::Hoodie; }
    int TrunkSides() const { return near ? 12 : 6; }

    void Trunk() {
        trunk = TrunkLevels();
        const auto weigh = [this](Vec3 p) { return OnTrunk(p); };
        const bool bare = look.legs == Legs::Skirt;

        // Below the waist
        make.NewGroup();
        std::vector<Ring> rings;
        for (int i = 0; i < 5; i++) { // well inside of what hangs over it
            rings.push_back(RingAt(trunk[i], Tucked() || i < 3 ? 0.004f : -0.014f, look.legsColor * (i < 2 ? 0.85f : 1),
                i == 0 || i == 2 || i == 4));
        }
        make.Tube(rings, TrunkSides(), weigh, true);
        if (bare) Skirt();

        // Above it
        const float hem = measures.Height(Tucked() ? 1.02f
                                          : Long() ? 0.9f
                                                   : 0.96f),
                    off = ClothOff() + (near ? 0 : 0.012f);
        make.NewGroup();
        rings.clear();
        Level low = At(trunk, hem);
        low.half += Tucked() ? 0 : 0.006f;
        rings.push_back(RingAt(low, off - 0.012f, look.topColor * 0.6f, false)); // the inside of the hem
        rings.push_back(RingAt(low, off, look.topColor * 0.93f));
        for (std::size_t i = 0; i < trunk.size(); i++) {
            if (trunk[i].y < hem + 0.02f) continue;
            const bool top = trunk[i].y > measures.Height(1.47f);
            const bool plate =
                !near && look.armour != Armour::None && i >= 5 && i <= 9; // the far form wears it as a colour
            rings.push_back(RingAt(trunk[i], top ? off * 0.6f : off, plate ? look.armourColor : look.topColor,
                i == 5 || i == 8 || i == 10 || i + 1 == trunk.size()));
        }
        make.Tube(rings, TrunkSides(), weigh);

        // Neck, down into the collar
        const Color skin = look.mask == Mask::Balaclava ? look.maskColor : look.skin * 0.94f;
        make.NewGroup();
        rings.clear();
        const float thick = (woman ? 0.046f : 0.058f) * (1 + 0.12f * look.weight);
        for (auto [y, z, width] : {std::tuple(1.45f, -0.03f, 1.25f), std::tuple(1.51f, -0.022f, 1.02f),
                 std::tuple(1.57f, -0.012f, 0.96f), std::tuple(1.64f, -0.006f, 0.98f)}) {
            rings.push_back({{0, measures.Height(y), z}, {thick * width, 0, 0}, {0, 0, thick * width}, 1.08f, skin,
                y < 1.5f || y > 1.6f, 0});
        }
        make.Tube(rings, near ? 10 : 5, weigh);
        if (near) Collar();
    }

    void Collar() {
        const bool high =
            look.top == Top::Shirt || look.top == Top::Uniform || look.top == Top::Suit || look.top == Top::Blouse;
        if (!high && look.top != Top::Jacket && look.top != Top::Hoodie) return;
        const Color color = look.top == Top::Suit ? look.underColor : look.topColor * 0.88f;
        const float thick =
            (woman ? 0.054f : 0.066f) * (1 + 0.1f * look.weight) * (look.top == Top::Hoodie ? 1.35f : 1.04f);
        const float top = look.top == Top::Hoodie ? 1.52f : 1.532f;
        make.NewGroup();
        std::vector<Ring> rings;
        for (auto [y, z, width] : {std::tuple(1.475f, -0.024f, 1.16f), std::tuple(top, -0.02f, 1.02f),
                 std::tuple(top, -0.02f, 0.93f), std::tuple(1.5f, -0.02f, 0.9f)}) {
            rings.push_back({{0, measures.Height(y), z}, {thick * width, 0, 0}, {0, -0.012f, thick * width * 1.02f},
                1.02f, color, true, 0});
        }
        make.Tube(rings, 10, [this](Vec3 p) { return OnTrunk(p); });
    }

    void Skirt() {
        make.NewGroup();
        std::vector<Ring> rings;
        const float knee = 0.56f;
        for (int i = 0; i <= 4; i++) {
            const float t = i / 4.0f, y = measures.Height(LerpUnclamped(1.06f, knee, t));
            const Level hips = At(trunk, std::max(y, trunk[2].y));
            const float wide = 0.012f + 0.035f * t;
            rings.push_back({{0, y, hips.z}, {hips.half + wide, 0, 0}, {0, 0, hips.front + wide + 0.015f * t}, 1.08f,
                look.legsColor * (1 - 0.12f * t), i % 2 == 0, 0});
        }
        Ring inside = rings.back();
        inside.across *= 0.9f, inside.ahead *= 0.9f, inside.color = look.legsColor * 0.4f, inside.centre.y += 0.06f;
        rings.push_back(inside);
        const float hip = measures.Joint(bone::LeftUpperLeg).y;
        make.Tube(rings, near ? 14 : 6, [&](Vec3 p) {
            const float legs = Smooth((hip + 0.06f - p.y) / 0.3f) * 0.92f;
            const Bones both(bone::LeftUpperLeg, bone::RightUpperLeg, Smooth((p.x + 0.11f) / 0.22f));
            return Bones(Bones(bone::Hips), both, legs);
        });
    }

    // Arms

    void Arm(Side side) {
        const Pose upper = make.skeleton.standing[bones::UpperArm(side)],
                   hand = make.skeleton.standing[bones::Hand(side)];
        const float toElbow = make.skeleton.bones[bones::LowerArm(side)].offset.z,
                    toWrist = toElbow + make.skeleton.bones[bones::Hand(side)].offset.z;
        const Vec3 along = upper.rotation * Forward, thumb = upper.rotation * Up, across = upper.rotation * Right;
        const auto weigh = [&](Vec3 p) {
            const float s = glm::dot(p - upper.position, along);
            const Bones first(bones::Shoulder(side), bones::UpperArm(side), Across(s, -0.005f, 0.05f));
            return Bones(Bones(first, Bones(bones::LowerArm(side)), Across(s, toElbow, 0.045f)),
                Bones(bones::Hand(side)), Across(s, toWrist, 0.02f));
        };
        const float size = (woman ? 0.8f : 1.0f) * (1 + (look.weight > 0 ? 0.18f : 0.12f) * look.weight);
        // Share of the arm's length, and thickness
        static constexpr Vec2 Shape[] = {{-0.09f, 0.008f}, {-0.055f, 0.03f}, {0.01f, 0.048f}, {0.13f, 0.055f},
            {0.3f, 0.05f}, {0.44f, 0.044f}, {0.53f, 0.042f}, {0.62f, 0.043f}, {0.8f, 0.035f}, {1.0f, 0.027f}};
        const bool sleeveless = look.top == Top::Vest,
                   shortSleeves = look.top == Top::TShirt || (look.top == Top::Blouse && look.weight < 0);
        const float sleeve = sleeveless     ? -1
                             : shortSleeves ? 0.36f
                                            : 0.95f,
                    off = sleeveless ? 0 : ClothOff() + (shortSleeves ? 0.006f : 0.002f);
        auto thickness = [&](float share) {
            std::size_t i = 1;
            while (i + 1 < std::size(Shape) && Shape[i].x < share)
                i++;
            return LerpUnclamped(Shape[i - 1].y, Shape[i].y, (share - Shape[i - 1].x) / (Shape[i].x - Shape[i - 1].x)) *
                   size;
        };
        auto ring = [&](float share, float more, Color color, bool coarse) {
            const float r = thickness(share) + more;
            return Ring{upper.position + along * (share * toWrist), across * r, thumb * r, 1, color, coarse, 0};
        };
        make.NewGroup();
        std::vector<Ring> rings;
        for (std::size_t i = 0; i < std::size(Shape); i++) {
            const float share = Shape[i].x;
            if (share >= sleeve) break;
            rings.push_back(ring(share, off * (i < 2 ? 0.4f : i == 2 ? 0.75f : 1), look.topColor, i == 1 || i == 6));
        }
        if (!rings.empty()) {
            rings.push_back(ring(sleeve, off + (shortSleeves ? 0.004f : 0), look.topColor * 0.93f, true));
            rings.push_back(ring(sleeve - 0.01f, -0.002f, look.topColor * 0.55f, false));
            make.Tube(rings, near ? 8 : 4, weigh, true);
            rings.clear();
            make.NewGroup();
        }
        const Color skin = look.gloves && !shortSleeves ? look.armourColor : look.skin;
        if (sleeve > 0) rings.push_back(ring(sleeve - 0.05f, -0.003f, skin, true));
        for (std::size_t i = 0; i < std::size(Shape); i++) {
            if (Shape[i].x > sleeve + 0.01f) rings.push_back(ring(Shape[i].x, 0, skin, i == 1 || i == 6));
        }
        rings.back().coarse = true;
        if (near || sleeve < 0.9f) make.Tube(rings, near ? 7 : 4, weigh, sleeveless);
        Hand(side, hand, skin);
    }

    void Hand(Side side, const Pose &hand, Color skin) {
        const float size = (woman ? 0.9f : 1.02f) * (look.gloves ? 1.08f : 1);
        const Color color = look.gloves ? look.armourColor : skin;
        const Vec3 along = hand.rotation * Forward, thumb = hand.rotation * Up, across = hand.rotation * Right;
        const int bone = bones::Hand(side);
        auto ring = [&](float z, float wide, float thick, float y, bool coarse) {
            return Ring{hand.position + (along * z + thumb * y) * size, across * (thick * size), thumb * (wide * size),
                1, color, coarse, 0.25f};
        };
        make.NewGroup();
        if (!near) {
            make.Tube(
                {ring(-0.01f, 0.026f, 0.02f, 0, true), ring(0.07f, 0.045f, 0.02f, 0, true),
                    ring(0.15f, 0.03f, 0.014f, 0, true)},
                4, [&](Vec3) { return Bones(bone); }, false, true);
            return;
        }
        make.Tube(
            {ring(-0.02f, 0.026f, 0.021f, 0, true), ring(0.02f, 0.035f, 0.018f, -0.001f, true),
                ring(0.06f, 0.043f, 0.017f, -0.001f, true), ring(0.093f, 0.042f, 0.013f, 0, true),
                ring(0.101f, 0.034f, 0.007f, 0, true)},
            6, [&](Vec3) { return Bones(bone); }, false, true);
        static constexpr float Thick[5] = {0.0115f, 0.0095f, 0.0098f, 0.0092f, 0.008f},
                               Tip[5] = {0.028f, 0.02f, 0.022f, 0.021f, 0.018f};
        for (int finger = 0; finger < 5; finger++) {
            make.NewGroup();
            std::vector<Ring> rings;
            const float r = Thick[finger] * size;
            auto add = [&](const Pose &joint, float ahead, float factor) {
                rings.push_back(
                    {joint.position + joint.rotation * Vec3(0, 0, ahead), joint.rotation * Vec3(r * factor, 0, 0),
                        joint.rotation * Vec3(0, r * factor, 0), 1, color, true, 0.3f});
            };
            std::array<Pose, 3> joints;
            for (int joint = 0; joint < 3; joint++)
                joints[joint] = make.skeleton.standing[bones::Finger(side, finger, joint)];
            add(joints[0], finger ? -0.012f : -0.016f, 1.05f);
            add(joints[1], 0, 1);
            add(joints[2], 0, 0.93f);
            add(joints[2], Tip[finger] * size, 0.6f);
            int number = -1;
            int vertex = 0;
            make.Tube(
                rings, 4,
                [&](Vec3) {
                    number = vertex++ / 4;
                    const int joint = std::min(number, 2);
                    if (number == 0) return Bones(bones::Finger(side, finger, 0));
                    if (number == 3) return Bones(bones::Finger(side, finger, 2));
                    return Bones(bones::Finger(side, finger, joint - 1), bones::Finger(side, finger, joint), 0.5f);
                },
                false, true);
        }
    }

    // Legs

    void Leg(Side side) {
        const Vec3 hip = measures.Joint(bones::UpperLeg(side)), knee = measures.Joint(bones::LowerLeg(side)),
                   ankle = measures.Joint(bones::Foot(side));
        const auto weigh = [&](Vec3 p) {
            const Bones first(bone::Hips, bones::UpperLeg(side), Across(-p.y, -hip.y - 0.01f, 0.07f));
            return Bones(Bones(first, Bones(bones::LowerLeg(side)), Across(-p.y, -knee.y, 0.055f)),
                Bones(bones::Foot(side)), Across(-p.y, -ankle.y - 0.015f, 0.03f));
        };
        // Height, thickness to the sides, ahead and behind, and how far behind the bone's line the middle lies
        struct Slice {
            float y, half, ahead, behind, z;
            bool coarse;
        };
        static constexpr Slice Shape[] = {{0.96f, 0.06f, 0.07f, 0.08f, -0.005f, true},
            {0.91f, 0.084f, 0.092f, 0.1f, -0.005f, false}, {0.82f, 0.086f, 0.09f, 0.092f, -0.002f, true},
            {0.7f, 0.076f, 0.082f, 0.078f, 0, false}, {0.58f, 0.062f, 0.068f, 0.06f, 0, false},
            {0.505f, 0.056f, 0.062f, 0.052f, 0, true}, {0.43f, 0.053f, 0.052f, 0.06f, -0.003f, false},
            {0.34f, 0.052f, 0.046f, 0.068f, -0.006f, false}, {0.2f, 0.04f, 0.038f, 0.048f, -0.006f, false},
            {0.1f, 0.034f, 0.036f, 0.038f, -0.004f, true}, {0.06f, 0.034f, 0.036f, 0.038f, 0, false}};
        const bool bare = look.legs == Legs::Skirt, shorts = look.legs == Legs::Shorts;
        const float hem = bare ? 2 : shorts ? 0.55f : 0.055f;
        const float size = 1 + (look.weight > 0 ? 0.16f : 0.1f) * look.weight, loose = look.legs == Legs::Cargo ? 0.013f
                                                                                       : look.legs == Legs::Trousers
                                                                                           ? 0.009f
                                                                                           : 0.005f;
        auto ring = [&](const Slice &slice, float more, Color color) {
            const float y = measures.Height(slice.y);
            const Vec3 low = y > knee.y ? knee : ankle, high = y > knee.y ? hip : knee;
            const Vec3 middle = low + (high - low) * ((y - low.y) / (high.y - low.y));
            const float thin = woman && slice.y < 0.8f ? 0.92f : 1;
            const float ahead = slice.ahead * size * thin + more;
            return Ring{{middle.x, y, middle.z + slice.z}, {slice.half * size * thin + more, 0, 0}, {0, 0, ahead},
                (slice.behind * size * thin + more) / ahead, color, slice.coarse, 0};
        };
        make.NewGroup();
        std::vector<Ring> rings;
        if (!bare) {
            for (const Slice &slice : Shape) {
                if (slice.y < hem + 0.02f) break;
                const float low = slice.y < 0.45f ? loose * (woman ? 1.0f : 1.6f) : loose;
                rings.push_back(ring(slice, low, look.legsColor * (slice.y > 0.9f ? 0.9f : 1)));
            }
            Slice last = shorts       ? Slice{hem, 0.068f, 0.074f, 0.07f, 0, true}
                         : look.boots ? Slice{0.22f, 0.046f, 0.044f, 0.054f, -0.005f, true}
                                      : Slice{hem, 0.042f, 0.05f, 0.05f, 0.002f, true};
            if (look.boots)
                std::erase_if(rings, [&](const Ring &one) { return one.centre.y < measures.Height(0.23f); });
            rings.push_back(ring(last, loose + 0.006f, look.legsColor * 0.9f));
            rings.push_back(ring(last, -0.004f, look.legsColor * 0.45f));
            rings.back().coarse = false;
            make.Tube(rings, near ? 8 : 5, weigh);
        }
        if (bare || shorts || look.boots) {
            make.NewGroup();
            rings.clear();
            for (const Slice &slice : Shape) {
                if (slice.y > (bare ? 0.83f : shorts ? 0.6f : 0.25f)) continue;
                rings.push_back(ring(slice, look.boots ? 0.009f : 0, look.boots ? look.shoes : look.skin));
            }
            if (look.boots)
                rings.insert(rings.begin(), ring({0.26f, 0.044f, 0.042f, 0.054f, -0.005f, true}, 0.006f, look.shoes));
            rings.front().coarse = rings.back().coarse = true;
            make.Tube(rings, near ? 7 : 4, weigh);
        }
        Shoe(side, ankle);
    }

    void Shoe(Side side, Vec3 ankle) {
        const Vec3 ball = measures.Joint(bones::Toes(side));
        const auto weigh = [&](Vec3 p) {
            return Bones(bones::Foot(side), bones::Toes(side), Across(p.z, ball.z, 0.02f));
        };
        const float size = woman ? 0.9f : 1, sign = Sign(side);
        // Along the foot: place, half width, height of the top, how far outwards the middle lies
        struct Slice {
            float z, half, top, out;
            bool coarse;
        };
        static constexpr Slice Shape[] = {{-0.068f, 0.022f, 0.05f, 0, true}, {-0.045f, 0.035f, 0.09f, 0, false},
            {0.01f, 0.038f, 0.098f, 0, true}, {0.09f, 0.045f, 0.066f, 0.004f, true},
            {0.155f, 0.046f, 0.05f, 0.004f, false}, {0.2f, 0.024f, 0.034f, -0.001f, true}};
        const float sole = look.boots ? 0.02f : 0.014f;
        const Color soleColor =
            look.boots ? look.shoes * 0.5f : Lerp(look.shoes, colors::White, look.shoes.r > 0.3f ? 0.7f : 0.15f);
        const int around = near ? 5 : 2;
        std::vector<std::vector<int>> rows;
        make.NewGroup();
        for (const Slice &slice : Shape) {
            if (!near && !slice.coarse) continue;
            std::vector<int> &row = rows.emplace_back();
            const Vec3 middle{ankle.x + slice.out * sign, 0, ankle.z + slice.z * size};
            auto add = [&](float x, float y, Color color) {
                const Vec3 place = middle + Vec3(x * size, y, 0);
                row.push_back(make.Vertex(place, weigh(place), color));
            };
            add(-slice.half, 0, soleColor);
            if (near) add(-slice.half * 1.04f, sole, soleColor), add(-slice.half, sole + 0.001f, look.shoes);
            for (int i = 1; i < around; i++) {
                const float angle = Pi * i / around;
                add(-std::cos(angle) * slice.half, sole + std::pow(std::sin(angle), 0.75f) * (slice.top * size - sole),
                    look.shoes);
            }
            if (near) add(slice.half, sole + 0.001f, look.shoes), add(slice.half * 1.04f, sole, soleColor);
            add(slice.half, 0, soleColor);
        }
        const int count = static_cast<int>(rows[0].size());
        for (std::size_t i = 1; i < rows.size(); i++) {
            for (int j = 0; j + 1 < count; j++)
                make.Quad(rows[i - 1][j], rows[i][j], rows[i][j + 1], rows[i - 1][j + 1]);
            make.Quad(rows[i - 1][count - 1], rows[i][count - 1], rows[i][0], rows[i - 1][0]);
        }
        for (int end : {0, 1}) {
            const auto &row = end ? rows.back() : rows.front();
            for (int j = 1; j + 1 < count; j++) {
                if (end)
                    make.Triangle(row[0], row[j + 1], row[j]);
                else
                    make.Triangle(row[0], row[j], row[j + 1]);
            }
        }
    }

    // Head: `h` runs from the chin (0) to the crown (1)

    float ChinHeight() const { return measures.Height(woman ? 1.58f : 1.573f); }
    float HeadHeight() const { return make.skeleton.height - ChinHeight(); }

    Vec3 OnHead(float h, float angle, float off = 0, bool features = true) const {
        struct Slice {
            float h, half, front, back;
        };
        static constexpr Slice Shape[] = {{-0.06f, 0.03f, 0.04f, 0.05f}, {0, 0.036f, 0.083f, 0.052f},
            {0.07f, 0.05f, 0.092f, 0.058f}, {0.18f, 0.059f, 0.094f, 0.068f}, {0.28f, 0.066f, 0.094f, 0.082f},
            {0.38f, 0.071f, 0.094f, 0.093f}, {0.49f, 0.0745f, 0.093f, 0.1f}, {0.58f, 0.0765f, 0.096f, 0.104f},
            {0.7f, 0.0775f, 0.094f, 0.107f}, {0.8f, 0.0745f, 0.085f, 0.102f}, {0.9f, 0.062f, 0.065f, 0.083f},
            {0.965f, 0.038f, 0.038f, 0.05f}, {1, 0, 0, 0}};
        std::size_t i = 1;
        while (i + 1 < std::size(Shape) && Shape[i].h < h)
            i++;
        const Slice &a = Shape[i - 1], &b = Shape[i];
        float t = Clamp01((h - a.h) / (b.h - a.h));
        if (i + 1 == std::size(Shape)) t = 1 - std::sqrt(1 - t); // round on top
        auto mix = [t](float from, float to) { return from + (to - from) * t; };
        const float size = woman ? 1.0f : 1.05f, x = std::sin(angle * ToRadians), z = std::cos(angle * ToRadians);
        const float jaw =
            1 + ((woman ? 0.9f : 1.04f) * (1 + 0.1f * std::max(0.0f, look.weight)) - 1) * Smooth((0.48f - h) / 0.3f);
        const float crown = Clamp01((h - 0.7f) / 0.3f); // what lies on the head lies above it there
        const float up = off * crown;
        off *= std::sqrt(1 - crown * crown);
        const float sharp = std::pow(std::abs(z), 0.9f) * (z < 0 ? -1 : 1);
        Vec3 p{x * (mix(a.half, b.half) * size * jaw + off), 0,
            sharp * ((z > 0 ? mix(a.front, b.front) : mix(a.back, b.back)) * size + off)};
        if (features && z > 0 && look.mask == Mask::None) p.z += Feature(std::abs(p.x) / size, h) * size;
        p.y = ChinHeight() + HeadHeight() * h + up;
        p.z += 0.004f;
        return p;
    }

    /// How far the face stands out at a place.
    float Feature(float x, float h) const {
        auto bump = [&](float atX, float atH, float wide, float tall) {
            return std::exp(-std::pow((x - atX) / wide, 2.0f) - std::pow((h - atH) / tall, 2.0f));
        };
        const float man = woman ? 0.6f : 1;
        float z = 0;
        const float along = Clamp01((0.57f - h) / 0.24f); // down the nose
        if (h > 0.265f && h < 0.6f)
            z += (0.002f + 0.023f * along) * std::exp(-std::pow(x / (0.008f + 0.006f * along), 2.0f));
        z -= 0.011f * bump(0.032f, 0.5f, 0.014f, 0.05f);       // eye sockets
        z += 0.004f * man * bump(0.025f, 0.6f, 0.03f, 0.035f); // brows
        z += 0.004f * bump(0.045f, 0.4f, 0.016f, 0.07f);       // cheeks
        z += 0.006f * bump(0, 0.2f, 0.018f, 0.035f) - 0.002f * bump(0, 0.115f, 0.02f, 0.02f);
        z += 0.006f * man * bump(0, 0.045f, 0.018f, 0.035f);
        return z;
    }

    Vec2 FacePlace(Vec3 p, float angle) const {
        constexpr float PlainHeight = 0.75f; // there the picture's edges show neither beard nor paint
        const float x = p.x / (woman ? 1.0f : 1.05f) / 0.17f + 0.5f, h = (p.y - ChinHeight()) / HeadHeight();
        return Vec2(Clamp(std::abs(angle) > 90 ? (angle < 0 ? 0 : 1) : x, 0.02f, 0.98f),
                   std::abs(angle) > 100 ? PlainHeight : Clamp((h + 0.1f) / 1.2f, 0.02f, 0.98f)) *
               FaceShare;
    }

    Bones OnFace(Vec3 p) const {
        const float h = (p.y - ChinHeight()) / HeadHeight();
        const float jaw = Smooth((0.21f - h) / 0.05f) * Smooth((p.z - 0.02f) / 0.05f);
        return Bones(Bones(bone::Neck, bone::Head, Across(h, -0.02f, 0.1f)), Bones(bone::Jaw), jaw);
    }

    void Head() {
        static const std::vector<float> Columns = {0, 8, 17, 27, 40, 62, 92, 132, 180},
                                        FewColumns = {0, 45, 90, 135, 180};
        static const std::vector<float> Rows = {-0.06f, 0, 0.07f, 0.135f, 0.195f, 0.262f, 0.29f, 0.35f, 0.43f, 0.51f,
                                            0.59f, 0.72f, 0.87f, 1},
                                        FewRows = {-0.06f, 0.07f, 0.4f, 0.7f, 0.9f, 1};
        const std::vector<float> &half = near ? Columns : FewColumns;
        std::vector<float> columns = half; // the picture's edges meet behind the head
        for (std::size_t i = half.size() - 1; i > 0; i--)
            columns.push_back(-half[i]);
        const std::vector<float> &rows = near ? Rows : FewRows;
        make.NewGroup();
        std::vector<int> before, now;
        for (float h : rows) {
            now.clear();
            for (float angle : columns) {
                const Vec3 p = OnHead(h, angle);
                now.push_back(make.Vertex(
                    p, OnFace(p), near ? colors::White : FarFace(p), near ? FacePlace(p, angle) : WhitePlace));
            }
            for (std::size_t i = 0; i < columns.size() && !before.empty(); i++) {
                const std::size_t next = (i + 1) % columns.size();
                if (h >= 1)
                    make.Triangle(before[i], before[next], now[i]);
                else
                    make.Quad(before[i], before[next], now[next], now[i]);
            }
            std::swap(before, now);
        }
        if (!near || look.mask == Mask::Balaclava) return;
        for (float side : {-1.0f, 1.0f}) { // ears
            make.NewGroup();
            const Vec3 at = OnHead(0.43f, 92 * side, -0.004f, false);
            const float size = woman ? 0.85f : 1;
            make.Tube(
                {{at, Vec3(0, 0.032f, -0.004f) * size, Vec3(0, 0.004f, 0.017f) * size, 1, look.skin * 0.95f, true, 0},
                    {at + Vec3(0.014f * side, 0.003f, -0.006f), Vec3(0, 0.034f, -0.006f) * size,
                        Vec3(0, 0.005f, 0.017f) * size, 1, look.skin, true, 0},
                    {at + Vec3(0.012f * side, 0.002f, -0.005f), Vec3(0, 0.018f, -0.003f) * size,
                        Vec3(0, 0.002f, 0.009f) * size, 1, look.skin * 0.8f, true, 0}},
                7, [](Vec3) { return Bones(bone::Head); }, false, true);
        }
    }

    Color FarFace(Vec3 p) const {
        if (look.mask != Mask::None) return look.maskColor;
        const float h = (p.y - ChinHeight()) / HeadHeight();
        return look.beard >= PersonLook::Beard::Goatee && h < 0.1f ? Lerp(look.skin, look.hairColor, 0.7f) : look.skin;
    }

    // Hair and hats: a second skin from a line round the head up to the crown

    struct ShellShape {
        float front, temple, ear, nape; // where its edge runs, as h
        float thick, top;               // metres off the head at the edge's end and on the crown
    };

    void Shell(const ShellShape &shape, Color color, float uneven = 0) {
        static const std::vector<float> Columns = {0, 22, 45, 66, 90, 118, 150, 180}, FewColumns = {0, 60, 120, 180};
        const std::vector<float> &half = near ? Columns : FewColumns;
        std::vector<float> columns = half;
        for (std::size_t i = half.size() - 2; i > 0; i--)
            columns.push_back(-half[i]);
        const int rows = near ? 5 : 2;
        make.NewGroup();
        std::vector<int> before, now;
        for (int row = near ? -1 : 0; row <= rows; row++) {
            now.clear();
            for (float angle : columns) {
                const float a = std::abs(angle);
                const float edge = a < 60    ? Lerp(shape.front, shape.temple, Smooth((a - 15) / 45))
                                   : a < 100 ? Lerp(shape.temple, shape.ear, Smooth((a - 60) / 25))
                                             : Lerp(shape.ear, shape.nape, Smooth((a - 100) / 50));
                const float t = std::max(row, 0) / static_cast<float>(rows),
                            h = LerpUnclamped(edge, 1, std::sin(t * Pi / 2));
                float off = row < 0 ? -0.006f : Lerp(shape.thick, shape.top, Smooth(t * 1.6f));
                if (row > 0 && row < rows) off += uneven * std::sin(angle * 0.13f + row * 2.3f);
                const Vec3 p = OnHead(h, angle, off, false);
                const Color shade =
                    color * (row <= 0 ? 0.8f : 0.9f + 0.12f * t + uneven * 6 * std::sin(angle * 0.2f + row * 1.7f));
                now.push_back(make.Vertex(
                    p, Bones(Bones(bone::Head), Bones(bone::Neck), Smooth((0.1f - h) / 0.2f) * 0.5f), shade));
            }
            for (std::size_t i = 0; i < columns.size() && !before.empty(); i++) {
                const std::size_t next = (i + 1) % columns.size();
                if (row == rows)
                    make.Triangle(before[i], before[next], now[i]);
                else
                    make.Quad(before[i], before[next], now[next], now[i]);
            }
            std::swap(before, now);
        }
    }

    Bones Hanging(Vec3 p) const {
        const float neck = measures.Joint(bone::Neck).y;
        return Bones(Bones(bone::UpperChest), Bones(bone::Head), Smooth((p.y - neck + 0.04f) / 0.12f));
    }

    /// Hair that falls behind the head and the neck.
    void Curtain(float low, float wide, Color color) {
        make.NewGroup();
        std::vector<Ring> rings;
        const float high = ChinHeight() + HeadHeight() * 0.66f, end = measures.Height(low);
        for (int i = 0; i <= 5; i++) {
            const float t = i / 5.0f, y = LerpUnclamped(high, end, t);
            const float half = (0.083f + wide * Smooth(t * 1.5f)) * (t > 0.9f ? 0.8f : 1);
            rings.push_back({{0, y, -0.02f - 0.02f * t}, {half, 0, 0}, {0, 0, 0.02f}, (0.092f - 0.02f * t) / 0.02f,
                color * (0.95f - 0.12f * t), i == 0 || i == 3 || i == 5, 0.15f});
        }
        make.Tube(
            rings, near ? 10 : 5, [this](Vec3 p) { return Hanging(p); }, false, true);
    }

    void HairAndHat() {
        const Vec3 middle = OnHead(0.7f, 0, 0, false);
        const Bones head(bone::Head);
        const bool covered =
            look.headwear == Headwear::Helmet || look.headwear == Headwear::Beanie || look.headwear == Headwear::Hood;
        const Color hair = look.hairColor;
        if (look.mask != Mask::Balaclava && look.headwear != Headwear::Hood) {
            const bool hat = look.headwear != Headwear::None;
            const float top = hat ? 0.004f : 1;
            switch (look.hair) {
            case Hair::None:
                break;
            case Hair::Stubbly:
                Shell({0.8f, 0.72f, 0.56f, 0.24f, 0.0025f, 0.004f}, Lerp(hair, look.skin, 0.25f));
                break;
            case Hair::Short:
                Shell({0.8f, 0.7f, 0.52f, 0.2f, 0.006f, std::min(top, 0.016f)}, hair);
                break;
            case Hair::Parted:
                Shell({0.83f, 0.7f, 0.5f, 0.16f, 0.009f, std::min(top, 0.024f)}, hair, hat ? 0 : 0.003f);
                break;
            case Hair::Curly:
                Shell(
                    {0.82f, 0.68f, 0.5f, 0.12f, hat ? 0.012f : 0.022f, std::min(top, 0.042f)}, hair, hat ? 0 : 0.006f);
                break;
            case Hair::Crest:
                Shell({0.8f, 0.72f, 0.56f, 0.24f, 0.0025f, 0.004f}, Lerp(hair, look.skin, 0.35f));
                break;
            case Hair::Tail:
            case Hair::Bun:
                Shell({0.82f, 0.7f, 0.5f, 0.14f, 0.008f, std::min(top, 0.014f)}, hair);
                break;
            case Hair::Bob:
            case Hair::Long:
                Shell({0.82f, 0.66f, 0.44f, 0.1f, 0.014f, std::min(top, 0.02f)}, hair);
                break;
            }
            if (look.hair == Hair::Long) Curtain(1.36f, 0.02f, hair);
            if (look.hair == Hair::Bob) Curtain(1.53f, 0.014f, hair);
            if (look.hair == Hair::Tail && !covered) {
                make.NewGroup();
                const Vec3 root = OnHead(0.66f, 180, 0.005f, false);
                std::vector<Ring> rings;
                for (auto [y, z, r] : {std::tuple(0.01f, 0.02f, 0.016f), std::tuple(0.005f, -0.025f, 0.022f),
                         std::tuple(-0.05f, -0.05f, 0.03f), std::tuple(-0.13f, -0.045f, 0.026f),
                         std::tuple(-0.21f, -0.03f, 0.008f)}) {
                    rings.push_back({root + Vec3(0, y, z), {r, 0, 0},
                        y > -0.01f ? Vec3(0, r, 0.2f * r) : Vec3(0, 0.2f * r, r), 1, hair * (1 + y), true, 0});
                }
                make.Tube(
                    rings, near ? 6 : 3, [&](Vec3) { return head; }, false, true);
            }
            if (look.hair == Hair::Bun && !covered)
                Ball(OnHead(0.86f, 180, 0.022f, false), {0.036f, 0.034f, 0.034f}, hair, head);
            if (look.hair == Hair::Crest && !hat) {
                for (int i = 0; i < 5; i++) {
                    const float angle = -48 + 32.0f * i;
                    const Vec3 out = Normalized(Vec3(0, std::cos(angle * ToRadians), -std::sin(angle * ToRadians)));
                    const Vec3 centre{0, ChinHeight() + HeadHeight() * 0.62f, -0.002f};
                    make.Block(centre + out * 0.105f, {0.011f, 0.032f, 0.03f}, hair, head,
                        LookRotation(glm::cross(Right, out), out), 0.6f);
                }
            }
        }

        const Color hat = look.headwearColor;
        switch (look.headwear) {
        case Headwear::None:
            break;
        case Headwear::Beanie:
            Shell({0.7f, 0.66f, 0.54f, 0.4f, 0.012f, 0.022f}, hat);
            break;
        case Headwear::Hood:
            Shell({0.86f, 0.62f, 0.02f, -0.14f, 0.024f, 0.03f}, hat);
            break;
        case Headwear::Helmet:
            Shell({0.68f, 0.66f, 0.36f, 0.24f, 0.028f, 0.034f}, hat);
            if (near) {
                make.Block(
                    middle + Vec3(0, 0.012f, 0.036f), {0.055f, 0.016f, 0.008f}, hat * 0.6f, head); // goggles, pushed up
                for (float side : {-1.0f, 1.0f})
                    make.Block(OnHead(0.16f, 62 * side, 0.002f, false), {0.004f, 0.05f, 0.006f}, hat * 0.5f, head,
                        FromAngles(0, 0, -14 * side));
            }
            break;
        case Headwear::Cap:
            Shell({0.72f, 0.7f, 0.64f, 0.56f, 0.01f, 0.018f}, hat);
            Peak(0.075f, 0.73f, hat * 0.9f);
            break;
        case Headwear::PeakedCap: {
            make.NewGroup();
            const float y = ChinHeight() + HeadHeight() * 0.7f;
            auto ring = [&](float up, float r, Color color, bool coarse = true) {
                return Ring{{0, y + up, -0.002f + up * 0.15f}, {0.081f * r, -0, 0}, {0, 0.02f * (r - 0.9f), 0.099f * r},
                    1.1f, color, coarse, 0};
            };
            make.Tube(
                {ring(0, 1.08f, hat * 0.5f), ring(0.032f, 1.08f, hat * 0.5f), ring(0.033f, 1.09f, hat, false),
                    ring(0.066f, 1.36f, hat), ring(0.076f, 1.3f, hat * 1.1f, false), ring(0.088f, 0.4f, hat * 1.1f)},
                near ? 14 : 6, [&](Vec3) { return head; }, false, true);
            Peak(0.055f, 0.71f, hat * 0.35f);
            if (near)
                make.Block({0, y + 0.045f, 0.116f}, {0.013f, 0.016f, 0.004f}, {0.95f, 0.8f, 0.3f}, head,
                    FromAngles(-20, 0, 0), 0.5f);
            break;
        }
        case Headwear::Hat: {
            make.NewGroup();
            const float y = ChinHeight() + HeadHeight() * 0.74f;
            auto ring = [&](float up, float r, Color color) {
                return Ring{{0, y + up, -0.002f}, {0.083f * r, 0, 0}, {0, 0, 0.101f * r}, 1.04f, color, true, 0};
            };
            make.Tube(
                {ring(0, 1.04f, hat), ring(-0.006f, 1.62f, hat * 0.9f), ring(0.002f, 1.64f, hat),
                    ring(0.008f, 1.12f, hat * 0.4f), ring(0.03f, 1.1f, hat * 0.4f), ring(0.031f, 1.1f, hat),
                    ring(0.085f, 0.96f, hat), ring(0.082f, 0.5f, hat * 0.9f)},
                near ? 12 : 6, [&](Vec3) { return head; }, false, true);
            break;
        }
        }
    }

    void Ball(Vec3 centre, Vec3 half, Color color, const Bones &bones) {
        make.NewGroup();
        std::vector<Ring> rings;
        for (int i = 0; i <= 4; i++) {
            const float angle = Pi * (i * 0.23f + 0.04f), r = std::sin(angle);
            rings.push_back({centre + Vec3(0, -std::cos(angle) * half.y, 0), {half.x * r, 0, 0}, {0, 0, half.z * r}, 1,
                color, i % 2 == 0, 0});
        }
        make.Tube(
            rings, near ? 8 : 4, [&](Vec3) { return bones; }, true, true);
    }

    void Peak(float length, float h, Color color) {
        make.NewGroup();
        const Bones head(bone::Head);
        std::vector<int> inner, outer, under;
        for (float angle : {-62.0f, -38.0f, -13.0f, 13.0f, 38.0f, 62.0f}) {
            const Vec3 root = OnHead(h, angle, 0.009f, false);
            const float reach = length * std::cos(angle * 1.25f * ToRadians);
            const Vec3 tip = root + Vec3(0, -0.28f * reach, reach);
            inner.push_back(make.Vertex(root, head, color));
            outer.push_back(make.Vertex(tip, head, color));
            under.push_back(make.Vertex(root - Vec3(0, 0.007f, 0), head, color * 0.6f));
        }
        for (std::size_t i = 1; i < inner.size(); i++) {
            make.Quad(outer[i - 1], inner[i - 1], inner[i], outer[i]);
            make.Quad(under[i - 1], outer[i - 1], outer[i], under[i]);
        }
    }

    // What lies on the clothes

    /// A patch that follows the trunk between two heights; its edges may run slanted.
    void Patch(float lowY, float highY, Vec2 lowAngles, Vec2 highAngles, float off, Color color, int across,
        Vec2 placeLow = WhitePlace, Vec2 placeHigh = WhitePlace) {
        make.NewGroup();
        std::vector<int> before, now;
        std::vector<float> heights = {lowY}; // bends where the trunk does
        for (const Level &level : trunk) {
            if (level.y > lowY + 0.008f && level.y < highY - 0.008f) heights.push_back(level.y);
        }
        heights.push_back(highY);
        for (float y : heights) {
            now.clear();
            const float t = (y - lowY) / (highY - lowY);
            for (int i = 0; i <= across; i++) {
                const float s = i / static_cast<float>(across);
                const float angle = LerpUnclamped(
                    LerpUnclamped(lowAngles.x, highAngles.x, t), LerpUnclamped(lowAngles.y, highAngles.y, t), s);
                const Vec3 p = OnSurface(trunk, y, angle, off);
                now.push_back(make.Vertex(p, OnTrunk(p), color,
                    {LerpUnclamped(placeLow.x, placeHigh.x, s), LerpUnclamped(placeLow.y, placeHigh.y, t)}));
            }
            for (int i = 0; i < across && !before.empty(); i++)
                make.Quad(before[i], before[i + 1], now[i + 1], now[i]);
            std::swap(before, now);
        }
    }

    void Details() {
        const auto weigh = [this](Vec3 p) { return OnTrunk(p); };
        float off = ClothOff() + 0.006f;
        const auto y = [this](float height) { return measures.Height(height); };

        if (look.top == Top::Suit || look.top == Top::Jacket) {
            const bool suit = look.top == Top::Suit;
            Patch(y(suit ? 1.2f : 1.0f), y(1.475f), {suit ? -1.0f : -9, suit ? 1.0f : 9}, {-34, 34}, off,
                look.underColor, 2);
            if (suit) { // lapels
                Patch(y(1.18f), y(1.47f), {-7, 0}, {-52, -30}, off + 0.003f, look.topColor * 1.25f, 1);
                Patch(y(1.18f), y(1.47f), {0, 7}, {30, 52}, off + 0.003f, look.topColor * 1.25f, 1);
            }
        }
        if (look.tie)
            Patch(y(1.2f), y(1.485f), {-4.5f, 4.5f}, {-9, 9}, off + 0.004f,
                Lerp(look.topColor, {0.5f, 0.08f, 0.08f}, 0.85f), 1);
        if (look.top == Top::Shirt || look.top == Top::Uniform || look.top == Top::Blouse) {
            Patch(y(1.03f), y(1.48f), {-2, 2}, {-4, 4}, off - 0.001f, look.topColor * 0.82f, 1);
        }
        if (look.top == Top::Uniform || look.top == Top::Shirt) {
            for (float side : {-1.0f, 1.0f}) {
                Patch(y(1.29f), y(1.36f), {28 * side - 11, 28 * side + 11}, {28 * side - 11, 28 * side + 11},
                    off + 0.002f, look.topColor * 0.86f, 1);
            }
        }
        if (look.top == Top::Hoodie)
            Patch(y(1.02f), y(1.14f), {-42, 42}, {-26, 26}, off + 0.004f, look.topColor * 0.85f, 2);
        if (look.belt && look.legs != Legs::Skirt && (Tucked() || look.armour != Armour::None)) {
            make.NewGroup();
            std::vector<Ring> rings;
            const Color belt{0.09f, 0.075f, 0.06f};
            for (auto [height, more] : {std::pair(1.005f, 0.004f), std::pair(1.007f, 0.014f), std::pair(1.043f, 0.014f),
                     std::pair(1.045f, 0.004f)})
                rings.push_back(RingAt(At(trunk, y(height)), more, belt));
            make.Tube(rings, 12, weigh);
            const Vec3 buckle = OnSurface(trunk, y(1.025f), 0, 0.015f);
            make.Block(buckle, {0.019f, 0.015f, 0.003f}, {0.75f, 0.7f, 0.55f}, OnTrunk(buckle));
        }
        if (look.top == Top::Uniform && look.belt) { // what hangs on a service belt
            for (auto [angle, half] : {std::pair(88.0f, Vec3(0.018f, 0.055f, 0.03f)),
                     std::pair(-70.0f, Vec3(0.014f, 0.03f, 0.025f)), std::pair(-108.0f, Vec3(0.014f, 0.035f, 0.022f)),
                     std::pair(140.0f, Vec3(0.012f, 0.028f, 0.025f))}) {
                const Vec3 place = OnSurface(trunk, y(0.995f), angle, 0.022f);
                make.Block(place, half, {0.08f, 0.08f, 0.085f}, Bones(OnTrunk(place)), FromAngles(0, angle - 90, 0));
            }
        }
        if (look.armour != Armour::None)
            Vest();
        else
            Letters(off + 0.003f);
        if (look.badge) {
            const float more = look.armour != Armour::None ? 0.045f : off + 0.004f;
            const Vec3 place = OnSurface(trunk, y(1.335f), look.top == Top::Suit ? -48 : -30, more);
            make.Block(
                place, {0.014f, 0.018f, 0.003f}, {0.98f, 0.82f, 0.3f}, OnTrunk(place), FromAngles(0, -24, 0), 0.7f);
        }
        if (look.glasses != PersonLook::Glasses::None) Spectacles();
        if (look.legs == Legs::Cargo) {
            for (Side side : {Side::Left, Side::Right}) {
                const Vec3 hip = measures.Joint(bones::UpperLeg(side)), knee = measures.Joint(bones::LowerLeg(side));
                make.Block(Lerp(hip, knee, 0.55f) + Vec3(0.09f * Sign(side), 0, 0), {0.012f, 0.065f, 0.05f},
                    look.legsColor * 0.85f, Bones(bones::UpperLeg(side)), FromAngles(0, 0, 4 * Sign(side)));
                if (look.armour == Armour::Heavy) {
                    make.Block(knee + Vec3(0, 0.005f, 0.072f), {0.042f, 0.062f, 0.014f}, look.armourColor,
                        Bones(bones::UpperLeg(side), bones::LowerLeg(side), 0.5f), NoRotation, 0.85f);
                }
            }
        }
    }

    void Letters(float off) {
        if (look.lettering.empty()) return;
        const float middle = measures.Height(1.3f), half = 0.05f;
        const float wide = std::min(48.0f, 9.0f * look.lettering.size() + 6);
        Patch(middle - half, middle + half, {180 - wide, 180 + wide}, {180 - wide, 180 + wide}, off, colors::White, 5,
            {FaceShare - 0.008f, FaceShare + 0.008f}, {0.004f, 0.992f});
        if (look.armour != Armour::None) {
            const float small = wide * 0.62f;
            Patch(middle + 0.01f, middle + 0.065f, {-small, small}, {-small, small}, off, colors::White, 4,
                {FaceShare - 0.008f, FaceShare + 0.008f}, {0.004f, 0.992f});
        }
    }

    void Vest() {
        const bool heavy = look.armour == Armour::Heavy;
        const float off = ClothOff() + (heavy ? 0.03f : 0.022f);
        make.NewGroup();
        std::vector<Ring> rings;
        auto add = [&](float height, float more, float shade) {
            Level level = At(trunk, measures.Height(height));
            level.half = std::min(level.half, woman ? 0.135f : 0.162f); // arms move freely
            rings.push_back(RingAt(level, more, look.armourColor * shade));
            rings.back().square = 0.18f;
        };
        add(1.055f, 0, 0.6f), add(1.06f, off, 0.9f), add(1.14f, off, 1), add(1.22f, off, 1), add(1.3f, off, 1),
            add(1.37f, off, 1), add(1.42f, off * 0.9f, 1), add(1.43f, 0, 0.7f);
        make.Tube(rings, 14, [this](Vec3 p) { return OnTrunk(Vec3(p.x * 0.5f, p.y, p.z)); });
        for (float side : {-1.0f, 1.0f}) { // straps over the shoulders
            make.NewGroup();
            std::vector<Ring> strap;
            for (auto [height, z] : {std::pair(1.39f, 0.1f), std::pair(1.45f, 0.05f), std::pair(1.47f, -0.025f),
                     std::pair(1.45f, -0.09f), std::pair(1.39f, -0.132f)}) {
                strap.push_back(
                    {{0.088f * side, measures.Height(height) + (woman ? -0.004f : 0.002f), z * (woman ? 0.9f : 1)},
                        {0.024f, 0, 0}, Vec3(0, z > 0.08f || z < -0.1f ? 0.004f : 0.012f, z * 0.08f), 1,
                        look.armourColor * 0.9f, true, 0.6f});
            }
            make.Tube(strap, 4, [this](Vec3 p) { return OnTrunk(Vec3(p.x * 0.6f, p.y, p.z)); });
        }
        Letters(off + 0.007f);
        const int pouches = heavy ? 4 : 2;
        for (int i = 0; i < pouches; i++) {
            const float angle = (i - (pouches - 1) * 0.5f) * (heavy ? 24 : 52);
            const Vec3 place = OnSurface(trunk, measures.Height(1.15f), angle, off + 0.012f);
            make.Block(place, {0.026f, 0.045f, 0.016f}, look.armourColor * 0.8f,
                OnTrunk(Vec3(place.x * 0.5f, place.y, place.z)), FromAngles(0, angle, 0));
        }
    }

    void Spectacles() {
        const bool dark = look.glasses == PersonLook::Glasses::Dark;
        const Bones head(bone::Head);
        const Color color = dark ? Color{0.03f, 0.03f, 0.035f} : Color{0.12f, 0.1f, 0.09f};
        const float y = ChinHeight() + HeadHeight() * 0.505f, size = woman ? 1.0f : 1.05f, z = 0.102f * size;
        for (float side : {-1.0f, 1.0f}) {
            if (dark) {
                make.NewGroup();
                const Quat turn = FromAngles(4, 12 * side, 0);
                const Vec3 centre{0.031f * side * size, y, z - 0.003f};
                make.Tube(
                    {{centre, turn * Vec3(0.025f, 0, 0), turn * Vec3(0, 0.018f, 0), 1.1f, color, true, 0.35f},
                        {centre + turn * Vec3(0, 0, 0.003f), turn * Vec3(0.024f, 0, 0), turn * Vec3(0, 0.017f, 0), 1.1f,
                            color * 1.6f, true, 0.35f}},
                    8, [&](Vec3) { return head; }, false, true);
            } else {
                for (float edge : {-1.0f, 1.0f}) {
                    make.Block({0.031f * side * size, y + 0.0165f * edge, z - 0.002f}, {0.0235f, 0.0018f, 0.0018f},
                        color, head, FromAngles(0, 12 * side, 0));
                    make.Block({(0.031f + 0.0225f * edge) * side * size, y, z - 0.002f - 0.0048f * edge},
                        {0.0018f, 0.0165f, 0.0018f}, color, head);
                }
            }
            make.Block({0.067f * side * size, y + 0.004f, 0.048f}, {0.0015f, 0.003f, 0.046f}, color, head,
                FromAngles(0, -10 * side, 0));
        }
        make.Block({0, y + 0.006f, z + 0.003f}, {0.009f, 0.002f, 0.002f}, color, head);
    }

    const PersonLook &look;
    Maker make;
    Measures measures;
    const bool near, woman;
    std::vector<Level> trunk;
};

}

PersonBody MakeBody(const PersonLook &look) {
    return {Dressmaker(look, true).Make(), Dressmaker(look, false).Make(), PaintPerson(look)};
}

}
