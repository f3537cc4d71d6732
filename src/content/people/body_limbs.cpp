/*
 * Builds a person's arms, hands, trousers, legs and shoes as weighted vertices and faces collected
 * in `make`. Most parts are lists of rings given to `make.Tube` with a function that returns the
 * bone weights for a place. Arm ends by calling Hand, and Leg by calling Shoe, so each limb is
 * finished in one call. Arm and Seat read `trunk`, and a near arm with sleeves joins `armholes`,
 * so both have to be filled beforehand. Seat leaves its lower rim in `seat`, and Leg joins itself
 * to that rim, so Seat has to run before Leg. `near` chooses between the fine and the coarse
 * shapes.
 */
#include "content/people/dressmaker.h"

namespace content::tailor {

// Lays the sleeve first and then the skin that shows beyond it, both from the same table of
// thicknesses, so the cloth follows the arm at every weight.
void Dressmaker::Arm(Side side) {
    const Pose upper = make.skeleton.standing[bones::UpperArm(side)], hand = make.skeleton.standing[bones::Hand(side)];
    const float toElbow = make.skeleton.bones[bones::LowerArm(side)].offset.z,
                toWrist = toElbow + make.skeleton.bones[bones::Hand(side)].offset.z;
    const Vec3 along = upper.rotation * Forward, thumb = upper.rotation * Up, across = upper.rotation * Right;
    // Weights depend only on the distance from the upper arm's joint along the arm. Each outer
    // call blends the result so far with the next bone down: shoulder, upper arm, lower arm, hand.
    const auto weigh = [&](Vec3 p) {
        const float s = glm::dot(p - upper.position, along);
        const Bones first(bones::Shoulder(side), bones::UpperArm(side), Across(s, -0.005f, 0.05f));
        return Bones(Bones(first, Bones(bones::LowerArm(side)), Across(s, toElbow, 0.045f)), Bones(bones::Hand(side)),
            Across(s, toWrist, 0.02f));
    };
    // Gaining weight thickens the arm faster than losing it thins it: a man with weight 0.5 gets
    // 1.09, with -0.5 he gets 0.94.
    const float size = (woman ? 0.8f : 1.0f) * (1 + (look.weight > 0 ? 0.18f : 0.12f) * look.weight);
    // Share of the arm's length, and thickness
    static constexpr Vec2 Shape[] = {{-0.05f, 0.008f}, {-0.028f, 0.028f}, {0.01f, 0.044f}, {0.13f, 0.053f},
        {0.3f, 0.05f}, {0.44f, 0.044f}, {0.53f, 0.042f}, {0.62f, 0.046f}, {0.8f, 0.039f}, {1.0f, 0.031f}};
    constexpr float ShoulderEnds = 0.13f;
    const bool sleeveless = look.top == Top::Vest || look.top == Top::Waistcoat,
               shortSleeves =
                   look.shortSleeves || look.top == Top::TShirt || (look.top == Top::Blouse && look.weight < 0);
    // Where the sleeve ends, as a share of the way to the wrist. The -1 lies before the first
    // share in Shape, so the loop below stops at once and no cloth is made.
    const float sleeve = sleeveless     ? -1
                         : shortSleeves ? 0.36f
                                        : 0.95f,
                off = sleeveless ? 0 : ClothOff() + (shortSleeves ? 0.006f : 0.002f);
    // Finds the stretch of Shape that holds the share and interpolates in it. For 0.36 that is 0.3
    // to 0.44, giving about 0.0474 before size. Shares outside the table continue the line of the
    // first or last stretch.
    auto thickness = [&](float share) {
        std::size_t i = 1;
        while (i + 1 < std::size(Shape) && Shape[i].x < share)
            i++;
        return LerpUnclamped(Shape[i - 1].y, Shape[i].y, (share - Shape[i - 1].x) / (Shape[i].x - Shape[i - 1].x)) *
               size;
    };
    // `more` is added after the scaling by size, so the gap between cloth and skin stays the same
    // on thin and thick arms.
    auto ring = [&](float share, float more, Color color, bool coarse) {
        const float r = thickness(share) + more;
        return Ring{upper.position + along * (share * toWrist), across * r, thumb * r, 1, color, coarse, 0};
    };
    // Turns from the trunk's side into the arm
    const auto shoulder = [&](float more, Color color) {
        const float r = thickness(ShoulderEnds) * 1.04f + more;
        return Ring{upper.position + Vec3(0.027f * Sign(side), -0.033f, 0) * size,
            Normalized(Lerp(Up * Sign(side), across, 0.4f)) * r, thumb * r, 1, color, true, 0};
    };
    make.Start(Piece::Top);
    std::vector<Ring> rings;
    // Up close this one ring replaces the three shares below ShoulderEnds, which the loop then
    // skips. From afar those three are kept and the cloth lies closer to the arm there.
    if (near && !sleeveless) rings.push_back(shoulder(off, look.topColor));
    for (std::size_t i = 0; i < std::size(Shape); i++) {
        const float share = Shape[i].x;
        if (share >= sleeve) break;
        if (near && share < ShoulderEnds) continue;
        rings.push_back(ring(share, off * (i < 2 ? 0.4f : i == 2 ? 0.75f : 1), look.topColor, i == 1 || i == 6));
    }
    if (!rings.empty()) {
        rings.push_back(ring(sleeve, off + (shortSleeves ? 0.004f : 0), look.topColor * 0.93f, true));
        // Turns the cloth inwards behind the hem, to just below the skin's thickness, in a darker
        // colour, so the sleeve's opening has an inside.
        rings.push_back(ring(sleeve - 0.01f, -0.002f, look.topColor * 0.55f, false));
        make.Tube(rings, near ? 8 : 4, weigh, false, true, near ? armholes[side == Side::Right] : std::vector<int>());
        // The same list is used for the skin next, which must not begin with the rings of the
        // sleeve.
        rings.clear();
    }
    make.Start(Piece::Arms);
    const Color skin = look.gloves && !shortSleeves ? look.armourColor : look.skin;
    std::vector<int> below;                       // where a bare arm begins, under the cloth round the armhole
    const float glove = look.gloves ? 0.004f : 0; // lies over a bare forearm
    // The skin starts 0.05 up inside the sleeve and a little thinner than usual, so no gap shows
    // at the hem and the skin doesn't come through the cloth.
    if (sleeve > 0) rings.push_back(ring(sleeve - 0.05f, glove - 0.003f, skin, true));
    if (near && sleeveless) {
        rings.push_back(shoulder(0, skin));
        for (int i = 0; i < 8; i++) {
            const float round = 2 * Pi * static_cast<float>(i) / 8;
            // Stretching by 1.42 and clamping turns the circle into a square. At 45 degrees 0.707
            // * 1.42 is just over 1, so both values become 1, a corner; at 0 degrees they are 1
            // and 0, the middle of an edge. Sign(side) reverses the order of the points, since
            // mirroring alone would make the loop run the other way round on one arm.
            const float ahead = Clamp(std::cos(round) * 1.42f, -1, 1),
                        up = Clamp(std::sin(round) * 1.42f, -1, 1) * Sign(side);
            const auto at = [&](float wide, float high, float off) {
                return OnSurface(trunk, measures.Height(1.395f + high * up), (90 - wide * ahead) * Sign(side), off);
            };
            // The vertex sits 0.014 beneath the trunk's surface but takes its weights from a point
            // on the surface slightly nearer the middle of the armhole. The eight points match the
            // eight sides of the tube that starts from them.
            below.push_back(make.Vertex(at(37, 0.064f, -0.014f), OnTrunk(at(30, 0.057f, 0)), skin)); // moves with it
        }
    }
    for (std::size_t i = 0; i < std::size(Shape); i++) {
        if (near && Shape[i].x < ShoulderEnds) continue;
        if (Shape[i].x > sleeve + 0.01f) rings.push_back(ring(Shape[i].x, glove, skin, i == 1 || i == 6));
    }
    rings.back().coarse = true;
    rings.back().across *= 0.76f; // flat as the hand that comes out of it
    // From afar a long sleeve reaches almost to the hand, so the short piece of wrist is left out.
    if (near || sleeve < 0.9f) make.Tube(rings, !near ? 4 : sleeveless ? 8 : 7, weigh, false, true, below);
    Hand(side, hand, skin);
}

// Draws the palm as a tube that hangs wholly from the hand's bone. Up close five separate fingers
// follow, each bent by its own three joints; from afar a tube of three rings stands for the whole
// hand.
void Dressmaker::Hand(Side side, const Pose &hand, Color skin) {
    const float size = (woman ? 0.96f : 1.09f) * (look.gloves ? 1.08f : 1);
    const Color color = look.gloves ? look.armourColor : skin;
    const Vec3 along = hand.rotation * Forward, thumb = hand.rotation * Up, across = hand.rotation * Right;
    const int bone = bones::Hand(side);
    // `wide` runs along the thumb's direction and `thick` across the palm. Size scales places as
    // well as widths, so a glove is longer as well as thicker.
    auto ring = [&](float z, float wide, float thick, float y, bool coarse) {
        return Ring{hand.position + (along * z + thumb * y) * size, across * (thick * size), thumb * (wide * size), 1,
            color, coarse, 0.25f};
    };
    make.Start(Piece::Hands);
    if (!near) {
        make.Tube(
            {ring(-0.01f, 0.026f, 0.02f, 0, true), ring(0.07f, 0.045f, 0.02f, 0, true),
                ring(0.15f, 0.03f, 0.014f, 0, true)},
            4, [&](Vec3) { return Bones(bone); }, true, true);
        return;
    }
    make.Tube(
        {ring(-0.02f, 0.019f, 0.012f, 0, true), ring(0.02f, 0.035f, 0.018f, -0.001f, true),
            ring(0.06f, 0.043f, 0.017f, -0.001f, true), ring(0.093f, 0.042f, 0.013f, 0, true),
            ring(0.101f, 0.034f, 0.007f, 0, true)},
        6, [&](Vec3) { return Bones(bone); }, true, true);
    static constexpr float Thick[5] = {0.0115f, 0.0095f, 0.0098f, 0.0092f, 0.008f},
                           Tip[5] = {0.028f, 0.02f, 0.022f, 0.021f, 0.018f};
    for (int finger = 0; finger < 5; finger++) {
        make.NewGroup();
        std::vector<Ring> rings;
        const float r = Thick[finger] * size;
        auto add = [&](const Pose &joint, float ahead, float factor) {
            // The ring's two axes point to corners instead of sides, so the four flat faces look
            // along the joint's own axes. They turn with each joint, which keeps the finger from
            // twisting against its bones.
            const Vec3 corner(r * factor, r * factor, 0); // four edges, flat sides
            rings.push_back({joint.position + joint.rotation * Vec3(0, 0, ahead), joint.rotation * corner,
                joint.rotation * (corner * Vec3(-1, 1, 0)), 1, color, true, 0});
        };
        std::array<Pose, 3> joints;
        for (int joint = 0; joint < 3; joint++)
            joints[joint] = make.skeleton.standing[bones::Finger(side, finger, joint)];
        // Starts behind the first joint so that the finger's root is sunk into the palm; the first
        // and thickest finger goes deeper.
        add(joints[0], finger ? -0.012f : -0.016f, 1.05f);
        add(joints[1], 0, 1);
        add(joints[2], 0, 0.93f);
        add(joints[2], Tip[finger] * size, 0.6f);
        int number = -1;
        int vertex = 0;
        make.Tube(
            rings, 4,
            [&](Vec3) {
                // The place is ignored and the ring is found by counting calls, so this relies on
                // Tube asking once per vertex, ring after ring. Calls 0 to 3 are the root, which
                // follows joint 0, and calls 4 to 7 are ring 1, shared equally by joints 0 and 1.
                // The tip, ring 3, follows joint 2 alone.
                number = vertex++ / 4;
                const int joint = std::min(number, 2);
                if (number == 0) return Bones(bones::Finger(side, finger, 0));
                if (number == 3) return Bones(bones::Finger(side, finger, 2));
                return Bones(bones::Finger(side, finger, joint - 1), bones::Finger(side, finger, joint), 0.5f);
            },
            false, true);
    }
}

/// Trousers from the waist to where the legs part. Every second vertex of a leg hangs from one of these.
void Dressmaker::Seat() {
    // A weight of 0.5 widens the trousers' own measures to 1.07, and -0.5 narrows them to 0.95.
    const float wide = 1 + (look.weight > 0 ? 0.14f : 0.1f) * look.weight;
    struct Slice {
        float y, half, front, back, off;
    };
    // From the top down. A zero half width means the slice takes the trunk's own shape, moved by
    // `off`: the first lies inside the body, the second just outside it.
    const Slice shape[] = {{1.07f, 0, 0, 0, -0.014f}, {1.0f, 0, 0, 0, 0.004f},
        {0.94f, woman ? 0.172f : 0.166f, 0.102f, woman ? 0.132f : 0.122f, 0},
        {0.885f, woman ? 0.176f : 0.177f, 0.1f, woman ? 0.12f : 0.116f, 0}};
    std::vector<int> before, now;
    const int sides = TrunkSides();
    for (const Slice &slice : shape) {
        Level level = At(trunk, measures.Height(slice.y));
        if (slice.half > 0) {
            // The larger value wins, so the cloth never comes closer than the margin to the trunk.
            // For a man of weight 0 at 0.94, a trunk of half width 0.18 gives 0.184 instead of
            // 0.166.
            level.half = std::max(level.half + 0.004f, slice.half * wide);
            level.front = std::max(level.front + 0.002f, slice.front * wide);
            level.back = std::max(level.back + 0.002f, slice.back * wide);
        }
        now.clear();
        const bool last = slice.y < 0.9f;
        for (int i = 0; i < sides; i++) {
            const float angle = 2 * Pi * i / sides, x = std::sin(angle), z = std::cos(angle);
            // Vertex 0 is the middle of the front and sides / 2 the middle of the back, so the
            // number of sides has to be even. On the last slice these two are drawn in and lowered
            // towards the fork.
            const float between = last && i % (sides / 2) == 0 ? 0.86f : 1; // where the legs begin to part
            const Vec3 place{x * (level.half + slice.off), level.y - (last && between < 1 ? 0.012f : 0),
                level.z + z * between * ((z > 0 ? level.front : level.back) + slice.off)};
            now.push_back(make.Vertex(place, OnTrunk(place), look.legsColor));
        }
        for (int i = 0; i < sides && !before.empty(); i++) {
            const int next = (i + 1) % sides;
            make.Quad(now[i], now[next], before[next], before[i]);
        }
        // The first slice has nothing above it, so a fan of triangles closes the top.
        for (int i = 1; i + 1 < sides && before.empty(); i++)
            make.Triangle(now[0], now[i], now[i + 1]);
        std::swap(before, now);
    }
    // After the swap `before` holds the lowest slice. Leg counts round this rim modulo 12 and
    // takes the last entry as the fork, so it needs twelve rim vertices followed by exactly one
    // more.
    seat = before;
    const Vec3 fork{0, measures.Height(0.842f), trunk[0].z - 0.01f};
    seat.push_back(make.Vertex(fork, Bones(bone::Hips), look.legsColor * 0.8f));
}

// Makes the cloth down to its hem, joins it to the rim from Seat if there is one, and adds skin or
// boots where the cloth leaves off.
void Dressmaker::Leg(Side side) {
    const Vec3 hip = measures.Joint(bones::UpperLeg(side)), knee = measures.Joint(bones::LowerLeg(side)),
               ankle = measures.Joint(bones::Foot(side));
    // Heights are negated so that the value grows down the leg, as the distance does along the
    // arm. The chain then runs from the hips to the foot.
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
        // The ring's middle lies on the straight line between the two joints around its height.
        // With the knee at 0.5 and the hip at 0.9, a height of 0.7 falls halfway. Nothing is
        // clamped, so rings above the hip or below the ankle continue that line.
        const Vec3 middle = low + (high - low) * ((y - low.y) / (high.y - low.y));
        const float thin = woman && slice.y < 0.8f ? 0.92f : 1;
        const float ahead = slice.ahead * size * thin + more;
        // The fourth value is the depth behind as a multiple of the depth ahead. At height 0.34
        // with no cloth it is 0.068 / 0.046, about 1.48, which makes the calf bulge backwards.
        return Ring{{middle.x, y, middle.z + slice.z}, {slice.half * size * thin + more, 0, 0}, {0, 0, ahead},
            (slice.behind * size * thin + more) / ahead, color, slice.coarse, 0};
    };
    const Vec2 wide = woman ? Vec2(0.005f, 0.008f) : Vec2(0.014f, 0.015f); // below the knee and at the hem
    make.Start(Piece::Legs);
    std::vector<Ring> rings;
    if (!bare) {
        for (const Slice &slice : Shape) {
            // The rim from Seat takes the place of the two highest slices.
            if (!seat.empty() && slice.y > 0.85f) continue;
            if (slice.y < hem + 0.02f) break;
            const float low = slice.y >= 0.45f ? loose : look.boots ? loose * (woman ? 1.0f : 1.6f) : loose + wide.x;
            rings.push_back(ring(slice, low, look.legsColor * (slice.y > 0.9f ? 0.9f : 1)));
        }
        Slice last = shorts       ? Slice{hem, 0.064f, 0.07f, 0.062f, 0, true}
                     : look.boots ? Slice{0.22f, 0.046f, 0.044f, 0.054f, -0.005f, true}
                                  : Slice{hem, 0.042f, 0.05f, 0.05f, 0.002f, true};
        // Trousers over boots end at 0.22, so lower rings have to go before the closing one is
        // added, or the tube would turn back up. The boot starts at 0.26, and the overlap hides
        // the join.
        if (look.boots) std::erase_if(rings, [&](const Ring &one) { return one.centre.y < measures.Height(0.23f); });
        rings.push_back(ring(last, loose + (shorts || look.boots ? 0.003f : wide.y), look.legsColor * 0.9f));
        rings.push_back(ring(last, -0.004f, look.legsColor * 0.45f));
        rings.back().coarse = false;
        // Taken before Tube adds anything, so that the quads below can find the vertices of its
        // first ring.
        const int first = make.Count();
        const Bones shin(bones::LowerLeg(side));
        // Well below the knee the cloth follows the shin alone, so bending the foot doesn't drag
        // the hem along.
        make.Tube(
            rings, near ? 8 : 5, [&](Vec3 p) { return p.y < knee.y - 0.1f ? shin : weigh(p); }, false, true);
        for (int i = 0; i < 8 && !seat.empty(); i++) { // half round the hips, and back between the legs
            const int start = side == Side::Right ? 0 : 6, turned = side == Side::Right ? 7 : 3;
            // The right leg takes rim vertices 0 to 6, the left 6 round to 0, and the eighth place
            // is the fork for both. At i = 7 the quad runs from the fork back to the start and
            // closes the loop. `below` assumes eight sides, so a filled `seat` goes only with
            // `near`.
            const auto above = [&](int j) { return j % 8 == 7 ? seat.back() : seat[(start + j % 8) % 12]; };
            const auto below = [&](int j) { return first + (turned + j) % 8; };
            make.Quad(below(i), below(i + 1), above(i + 1), above(i));
        }
    }
    if (bare || shorts || look.boots) {
        make.Start(look.boots ? Piece::Shoes : Piece::Calves);
        rings.clear();
        for (const Slice &slice : Shape) {
            // The limits lie above the cloth's edge: under shorts ending at 0.55 the skin starts
            // with the slice at 0.58.
            if (slice.y > (bare ? 0.66f : shorts ? 0.6f : 0.25f)) continue;
            rings.push_back(ring(slice, look.boots ? 0.009f : 0, look.boots ? look.shoes : look.skin));
        }
        if (look.boots)
            rings.insert(rings.begin(), ring({0.26f, 0.044f, 0.042f, 0.054f, -0.005f, true}, 0.006f, look.shoes));
        rings.front().coarse = rings.back().coarse = true;
        make.Tube(rings, near ? 7 : 4, weigh, near, near);
    }
    Shoe(side, ankle);
}

// Stands the shoe on the ground at height 0, using only x and z of the ankle. Rows of vertices run
// across the foot from heel to toe and are joined into a closed shell.
void Dressmaker::Shoe(Side side, Vec3 ankle) {
    const Vec3 ball = measures.Joint(bones::Toes(side));
    const auto weigh = [&](Vec3 p) { return Bones(bones::Foot(side), bones::Toes(side), Across(p.z, ball.z, 0.02f)); };
    const float size = woman ? 0.9f : 1, sign = Sign(side);
    // Along the foot: place, half width, height of the top, how far outwards the middle lies
    struct Slice {
        float z, half, top, out;
        bool coarse;
    };
    static constexpr Slice Shape[] = {{-0.068f, 0.022f, 0.05f, 0, true}, {-0.045f, 0.035f, 0.09f, 0, false},
        {0.01f, 0.038f, 0.098f, 0, true}, {0.09f, 0.045f, 0.07f, 0.004f, true}, {0.15f, 0.048f, 0.056f, 0.004f, false},
        {0.185f, 0.04f, 0.046f, 0.001f, false}, {0.203f, 0.022f, 0.03f, -0.001f, true}};
    // Those that can be dyed are sneakers, with white soles, caps and laces
    const bool sneakers = look.shoes.a < 0.5f && !look.boots && look.top != Top::Suit;
    const float sole = look.boots ? 0.02f : sneakers ? 0.024f : 0.014f;
    // Light shoes get soles 70% of the way to white, but those with little red only 15%, so dark
    // shoes keep dark soles.
    const Color soleColor = look.boots || look.top == Top::Suit
                                ? look.shoes * 0.5f
                                : Lerp(look.shoes, colors::White, look.shoes.r > 0.3f ? 0.7f : 0.15f);
    const int around = near ? 5 : 2;
    std::vector<std::vector<int>> rows;
    make.Start(Piece::Shoes);
    for (const Slice &slice : Shape) {
        if (!near && !slice.coarse) continue;
        std::vector<int> &row = rows.emplace_back();
        const Vec3 middle{ankle.x + slice.out * sign, 0, ankle.z + slice.z * size};
        auto add = [&](float x, float y, Color color) {
            const Vec3 place = middle + Vec3(x * size, y, 0);
            row.push_back(make.Vertex(place, weigh(place), color));
        };
        add(-slice.half, 0, soleColor);
        const Color upper = sneakers && slice.z > 0.18f ? colors::White : look.shoes;
        // The sole's edge sticks out 4% and the upper starts 0.001 above it with vertices of its
        // own, so the colour changes sharply instead of fading up the side.
        if (near) add(-slice.half * 1.04f, sole, soleColor), add(-slice.half, sole + 0.001f, upper);
        for (int i = 1; i < around; i++) {
            const float angle = Pi * i / around;
            // The height is measured from the sole, so the peak comes to top * size whatever the
            // sole's thickness. The power below 1 lifts the flanks, at 36 degrees from 0.59 to
            // 0.67, for a fuller shape.
            add(-std::cos(angle) * slice.half, sole + std::pow(std::sin(angle), 0.75f) * (slice.top * size - sole),
                upper);
        }
        if (near) add(slice.half, sole + 0.001f, upper), add(slice.half * 1.04f, sole, soleColor);
        add(slice.half, 0, soleColor);
    }
    // Every row has the same number of vertices, 10 near and 3 far, so the first row's count
    // serves for all.
    const int count = static_cast<int>(rows[0].size());
    for (std::size_t i = 1; i < rows.size(); i++) {
        for (int j = 0; j + 1 < count; j++)
            make.Quad(rows[i - 1][j], rows[i][j], rows[i][j + 1], rows[i - 1][j + 1]);
        // Joins the last vertex of each row to the first, which closes the shoe underneath.
        make.Quad(rows[i - 1][count - 1], rows[i][count - 1], rows[i][0], rows[i - 1][0]);
    }
    for (int end : {0, 1}) {
        const auto &row = end ? rows.back() : rows.front();
        for (int j = 1; j + 1 < count; j++) {
            // The toe's fan runs the other way from the heel's, because the two ends face in
            // opposite directions.
            if (end)
                make.Triangle(row[0], row[j + 1], row[j]);
            else
                make.Triangle(row[0], row[j], row[j + 1]);
        }
    }
    // The laces. Their tilt follows the instep, which falls from 0.098 to 0.07 over a length of
    // 0.08, a little over 19 degrees. They hang from the foot alone, so bending toes don't move
    // them.
    if (near && sneakers)
        make.Block({ankle.x, 0.092f * size, ankle.z + 0.055f * size}, Vec3(0.014f, 0.004f, 0.034f) * size,
            colors::White, bones::Foot(side), FromAngles(19, 0, 0));
}

}
