/*
 * Builds a skinned mesh of both arms from tubes laid round the bones of a standing skeleton. A
 * limb is a list of rings, each placed in the space of one bone and optionally shared with a
 * second; the sculptor turns such a list into vertices, weights and triangles appended to one
 * mesh. MakeArm picks the pieces an ArmsPart asks for and sizes them from bone lengths, once for
 * each side. Bind poses come from the same standing poses as the vertices, so the weights and
 * matrices agree on bone numbers. Normals are made last, when the tubes are in.
 */
#include "content/weapons/arms.h"

namespace content::weapons {

namespace {

constexpr Vec2 WhitePlace{0.97f, 0.97f};

/// A cross-section of a limb, seen from a bone: z along it.
struct Ring {
    int bone;
    Vec3 centre;
    float thick, wide; // half, across x and y
    int other = -1;    // a second bone that moves it
    // The weight of `other`; `bone` keeps the rest. Without a second bone it is ignored.
    float share = 0.5f;
    float square = 0; // 0 round to 1 nearly a box
    float shade = 1;  // of its colour: folds and creases are darker
};

Mat4 MatrixOf(const Pose &pose) {
    Mat4 matrix = glm::mat4_cast(pose.rotation);
    matrix[3] = Vec4(pose.position, 1);
    return matrix;
}

class Sculptor {
public:
    Sculptor(const Skeleton &skeleton, Mesh &mesh) : skeleton(skeleton), mesh(mesh) {}

    /// `between`: how much darker it is on both sides, across y, where fingers lie against each other.
    void Tube(const std::vector<Ring> &rings, int sides, Color color, float between = 0) {
        // Earlier tubes are already in the mesh, so the indices of this one count from here.
        const int first = static_cast<int>(mesh.positions.size());
        for (const Ring &ring : rings) {
            const Pose &pose = skeleton.standing[static_cast<std::size_t>(ring.bone)];
            Mesh::Weights weights;
            weights.bones[0] = static_cast<std::uint8_t>(ring.bone);
            if (ring.other >= 0) {
                weights.bones[1] = static_cast<std::uint8_t>(ring.other);
                weights.shares = {1 - ring.share, ring.share, 0, 0};
            }
            for (int side = 0; side < sides; ++side) {
                const float angle = 2 * Pi * static_cast<float>(side) / static_cast<float>(sides);
                Vec2 round(std::cos(angle), std::sin(angle));
                const float light = ring.shade * (1 - between * round.y * round.y * round.y * round.y);
                // Pushes the corners out, at most half the way to a true box. At 45 degrees the
                // full factor would be 1.414; a square of 0.7 goes 0.35 of the way and gives
                // 1.145.
                round *= Lerp(1, 1 / std::max(std::abs(round.x), std::abs(round.y)), ring.square * 0.5f);
                mesh.AddVertex(
                    pose.position + pose.rotation * (ring.centre + Vec3(round.x * ring.thick, round.y * ring.wide, 0)),
                    Up, WhitePlace, (color * light).WithAlpha(color.a));
                // Weights run parallel to the positions, one entry for each vertex.
                mesh.weights.resize(mesh.positions.size());
                mesh.weights.back() = weights;
            }
        }
        for (int i = 0; i + 1 < static_cast<int>(rings.size()); ++i) {
            for (int side = 0; side < sides; ++side) {
                // The last side wraps round to the first. Triangles face outwards when rings
                // follow each other towards growing z. Ends stay open unless a ring there has no
                // radius.
                const int a = first + i * sides + side, b = first + i * sides + (side + 1) % sides;
                mesh.AddTriangle(a, b, b + sides);
                mesh.AddTriangle(a, b + sides, a + sides);
            }
        }
    }

private:
    const Skeleton &skeleton;
    Mesh &mesh;
};

void MakeArm(Sculptor &sculptor, const Skeleton &skeleton, Side side, const ArmsLook &look, ArmsPart part) {
    const int upper = bones::UpperArm(side), lower = bones::LowerArm(side), hand = bones::Hand(side);
    const float upperLength = Length(skeleton.bones[static_cast<std::size_t>(lower)].offset),
                lowerLength = Length(skeleton.bones[static_cast<std::size_t>(hand)].offset);
    // Widths below are written for an upper arm of 0.285, where size is 1.
    const float size = upperLength / 0.285f, inward = -Sign(side); // towards the palm
    const Color skin = look.gloves ? look.glove : look.skin;
    // Mirrors the centre alone. Points round a ring keep their direction on both sides, so the
    // triangles need no turning for the other hand.
    const auto palm = [&](float x, float y, float z) { return Vec3(x * inward, y, z) * size; };

    // Sleeve with a cuff, then wrist and palm in one piece. Short sleeves are out of sight.
    const bool arm = part == ArmsPart::All || (part == ArmsPart::Sleeves && !look.bare) || part == ArmsPart::BareArms;
    if (arm) {
        std::vector<Ring> sleeve{{upper, {0, 0, 0.02f}, 0.062f * size, 0.066f * size},
            {upper, {0, 0, upperLength * 0.5f}, 0.055f * size, 0.057f * size},
            {lower, {0, 0, -0.02f}, 0.05f * size, 0.05f * size, upper}};
        constexpr int Folds = 9; // cloth gathers behind the cuff and at the elbow; skin does not
        for (int i = 0; i <= Folds; ++i) {
            // Odd rings are pulled in and darkened, which makes the folds. They are weakest near
            // far = 0.35 and deepest at the cuff: i = 3 has gathered at 0.37 and a shade of 0.89,
            // i = 9 has 1.195 and 0.64.
            const float far = static_cast<float>(i) / Folds, deep = i % 2 && !look.bare ? 1.0f : 0.0f,
                        gathered = 0.35f + 0.65f * std::abs(far * 2 - 0.7f), in = 0.0042f * deep * gathered;
            // The first ring still follows the upper arm by 0.15, after the half and half of the
            // ring before it, so the elbow bends over several rings.
            sleeve.push_back({lower, {deep * 0.002f * inward, deep * 0.003f, Lerp(0.03f, lowerLength * 0.74f, far)},
                (Lerp(0.05f, 0.0385f, far) - in) * size, (Lerp(0.05f, 0.0395f, far) - in) * size, i == 0 ? upper : -1,
                0.15f, 0, 1 - 0.3f * deep * gathered});
        }
        sculptor.Tube(sleeve, 14, look.sleeve);
    }
    if (arm && look.bare)
        sculptor.Tube({{lower, {0, 0, lowerLength * 0.7f}, 0.0385f * size, 0.0395f * size},
                          {lower, {0, 0, lowerLength * 0.86f}, 0.026f * size, 0.032f * size}},
            14, look.skin);
    else if (arm)
        sculptor.Tube({{lower, {0, 0, lowerLength * 0.7f}, 0.037f * size, 0.038f * size},
                          {lower, {0, 0, lowerLength * 0.71f}, 0.041f * size, 0.042f * size},
                          {lower, {0, 0, lowerLength * 0.87f}, 0.039f * size, 0.041f * size},
                          {lower, {0, 0, lowerLength * 0.88f}, 0.036f * size, 0.038f * size},
                          {lower, {0, 0, lowerLength * 0.86f}, 0.022f * size, 0.026f * size}},
            14, look.cuff);
    // A bare look asked for Sleeves gets here with nothing made and leaves no geometry.
    if (part != ArmsPart::All && part != ArmsPart::Hands) return;
    // Starts at 0.8 of the forearm, inside the cuff or bare wrist that reaches past it, so its
    // open end is hidden. The wrist bend is spread over two rings shared with the lower arm, and
    // the last ring shrinks to a point to close the fingertips' side of the palm.
    sculptor.Tube({{lower, {0, 0, lowerLength * 0.8f}, 0.022f * size, 0.028f * size},
                      {hand, palm(0, 0, -0.012f), 0.02f * size, 0.027f * size, lower, 0.5f, 0, 0.93f},
                      {hand, palm(0.002f, 0.002f, 0.014f), 0.0195f * size, 0.032f * size, lower, 0.15f, 0.3f},
                      {hand, palm(0.004f, 0.001f, 0.045f), 0.0185f * size, 0.0395f * size, -1, 0, 0.6f},
                      {hand, palm(0.002f, 0, 0.075f), 0.0155f * size, 0.042f * size, -1, 0, 0.7f},
                      {hand, palm(0.001f, 0, 0.092f), 0.0125f * size, 0.0405f * size, -1, 0, 0.7f, 0.88f},
                      {hand, palm(0.001f, 0, 0.099f), 0.006f * size, 0.034f * size, -1, 0, 0.7f, 0.7f},
                      {hand, palm(0.001f, 0, 0.1f), 0.0f, 0.0f}},
        16, skin);
    // The ball of the thumb
    const int thumb = bones::Finger(side, 0, 0);
    // Begins as a point within the palm and passes from hand to thumb bone, so the flesh stretches
    // between them as the thumb moves.
    sculptor.Tube({{hand, palm(0.008f, 0.01f, 0.006f), 0.0f, 0.0f},
                      {hand, palm(0.009f, 0.012f, 0.012f), 0.011f * size, 0.013f * size, thumb, 0.3f},
                      {thumb, {0, 0, 0.004f}, 0.0155f * size, 0.0165f * size, hand, 0.4f},
                      {thumb, {0, 0, 0.022f}, 0.0135f * size, 0.0145f * size, hand, 0.1f},
                      {thumb, {0, 0, 0.036f}, 0.0115f * size, 0.012f * size}},
        10, skin);

    static constexpr float Thickness[5] = {0.0112f, 0.0098f, 0.0102f, 0.0096f, 0.0084f};
    for (int finger = 0; finger < 5; ++finger) {
        // The three bones of a finger must have consecutive numbers.
        const int first = bones::Finger(side, finger, 0), second = first + 1, third = first + 2;
        const float one = Length(skeleton.bones[static_cast<std::size_t>(second)].offset),
                    two = Length(skeleton.bones[static_cast<std::size_t>(third)].offset);
        // No bone follows the third to measure it by, so its length is taken from the second.
        const float tip = two * 0.88f, r = Thickness[finger] * size;
        std::vector<Ring> rings;
        // Sinks the root into the palm, moving mostly with the hand, so no gap opens when the
        // finger bends. The thumb has its ball for this.
        if (finger > 0) rings.push_back({first, {0, 0, -0.016f * size}, r * 0.9f, r * 0.95f, hand, 0.8f});
        rings.insert(rings.end(),
            {{first, {0, 0, 0}, r * 1.1f, r * 1.04f, hand, 0.5f}, {first, {0, 0, one * 0.3f}, r, r},
                {first, {0, 0, one * 0.72f}, r * 0.95f, r * 0.94f},
                {second, {0, 0, 0}, r * 1.02f, r * 0.98f, first, 0.5f, 0, 0.86f},
                {second, {0, 0, two * 0.35f}, r * 0.93f, r * 0.9f}, {second, {0, 0, two * 0.75f}, r * 0.9f, r * 0.88f},
                {third, {0, 0, 0}, r * 0.94f, r * 0.9f, second, 0.5f, 0, 0.88f},
                {third, {0, 0, tip * 0.5f}, r * 0.86f, r * 0.86f}, {third, {0, 0, tip * 0.86f}, r * 0.66f, r * 0.7f}});
        // At 0.42 the flanks of a finger drop to 0.58 of its colour, while at 45 degrees it still
        // keeps about 0.9. The open end at 0.86 of the tip is closed by the next tube, which
        // starts a little before it.
        sculptor.Tube(rings, 10, skin, finger > 0 ? 0.42f : 0.12f);
        // Fingerless gloves: the last joints show skin
        sculptor.Tube({{third, {0, 0, tip * 0.84f}, r * 0.67f, r * 0.71f}, {third, {0, 0, tip}, r * 0.36f, r * 0.4f},
                          {third, {0, 0, tip * 1.05f}, 0, 0}},
            9, skin);
        const float back = -inward; // the nail lies on the back of the hand, the thumb's on its own back
        // A flat closed slab, mostly sunk in the finger: its outer face at 0.88 r barely clears
        // the surface there, at about 0.87 r.
        sculptor.Tube({{third, {back * r * 0.62f, 0, tip * 0.4f}, 0, 0},
                          {third, {back * r * 0.66f, 0, tip * 0.45f}, r * 0.22f, r * 0.52f, -1, 0, 0.5f},
                          {third, {back * r * 0.52f, 0, tip * 0.9f}, r * 0.2f, r * 0.46f, -1, 0, 0.5f},
                          {third, {back * r * 0.46f, 0, tip * 0.97f}, 0, 0}},
            6, look.gloves ? look.glove : Lerp(look.skin, Color{1, 0.86f, 0.82f}, 0.45f));
    }
}

}

ArmsLook ArmsLook::Of(const PersonLook &person) {
    ArmsLook look;
    look.skin = person.skin;
    look.gloves = person.gloves;
    // Bare arms use the same sleeve tube in the colour of skin, and MakeArm then leaves out folds
    // and cuff. The glove colour is not set here.
    const bool bare =
        person.shortSleeves || person.top == PersonLook::Top::TShirt || person.top == PersonLook::Top::Vest;
    look.sleeve = bare ? person.skin : person.topColor;
    look.cuff = bare ? person.skin : person.top == PersonLook::Top::Suit ? person.underColor : person.topColor * 0.8f;
    look.bare = bare;
    return look;
}

std::shared_ptr<Mesh> MakeArms(Build build, const ArmsLook &look, ArmsPart part) {
    const Skeleton &skeleton = Skeleton::Of(build);
    auto mesh = std::make_shared<Mesh>();
    // A full sleeved pair takes 2350 vertices, so the weights, which grow one at a time, stay in
    // place.
    mesh->weights.reserve(4000);
    Sculptor sculptor(skeleton, *mesh);
    for (Side side : {Side::Left, Side::Right})
        MakeArm(sculptor, skeleton, side, look, part);
    // One for each bone of the skeleton, used by the arms or not, since the weights hold skeleton
    // numbers.
    for (const Pose &standing : skeleton.standing)
        mesh->bindPoses.push_back(glm::inverse(MatrixOf(standing)));
    // Tube gave every vertex Up as a placeholder, so this has to follow the last triangle.
    mesh->MakeNormals();
    return mesh;
}

}
