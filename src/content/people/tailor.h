#pragma once

#include "content/people/body.h"

#include "content/people/figure.h"

/// What bodies are made with.
namespace content::tailor {

using Hair = PersonLook::Hair;
using Top = PersonLook::Top;
using Legs = PersonLook::Legs;
using Headwear = PersonLook::Headwear;
using Mask = PersonLook::Mask;
using Armour = PersonLook::Armour;

constexpr Vec2 WhitePlace{0.875f, 0.875f}; // the picture's upper right corner is white

/// Which bones a point of the skin follows, the strongest first.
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

    int Vertex(Vec3 place, const Bones &bones, Color color, Vec2 at = WhitePlace);

    void Triangle(int a, int b, int c);
    void Quad(int a, int b, int c, int d) { // clockwise from the front
        Triangle(a, b, c);
        Triangle(a, c, d);
    }

    /// Rings from the limb's start to its end, `across` x `ahead` pointing back to the start or on to the end: either
    /// works. It may hang from vertices that are there already, and leave holes, told by the ring above and the side.
    void Tube(const std::vector<Ring> &rings, int sides, const Weigh &weigh, bool startClosed = false,
        bool endClosed = false, const std::vector<int> &from = {},
        const std::function<bool(int ring, int side)> &hole = {});

    /// A box with its own axes, on one bone.
    void Block(Vec3 centre, Vec3 half, Color color, const Bones &bones, Quat turn = NoRotation, float taper = 1);

    int Count() const { return static_cast<int>(groups.size()); } // of vertices so far
    void NewGroup() { group++; }
    void Start(Piece next) { // what follows belongs to it
        piece = next;
        group++;
    }

    std::shared_ptr<Mesh> Finish();
    std::shared_ptr<Mesh> Finish(const std::vector<Piece> &only);

    const PersonLook &look;
    const Skeleton &skeleton;
    const bool near;

private:
    void ShadeBody();

    std::shared_ptr<Mesh> mesh;
    std::size_t shaded = 0;  // vertices that have their shade already
    std::vector<int> groups; // of each vertex
    std::vector<Piece> pieces;
    int group = 0;
    Piece piece = Piece::Rest;
};

/// 0 to 1 while a value crosses a joint.
inline float Across(float value, float joint, float reach) { return Smooth((value - joint + reach) / (2 * reach)); }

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
    float Height(float y) const;
    Vec3 Joint(int bone) const { return skeleton.standing[bone].position; }

private:
    const Skeleton &skeleton;
    const Skeleton &man;
    std::vector<Vec2> heights;
};

}
