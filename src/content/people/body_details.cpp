/*
 * Lays clothing details and gear over a finished trunk. Patch makes the flat things and follows
 * the trunk's levels, so that a strip bends where the cloth beneath does; solid gear is made of
 * blocks and tubes, much of it placed with OnSurface. Details calls Start before each group of
 * things, so the order of these calls decides which piece they belong to. Angles run round the
 * trunk in degrees, with 0 at the front and 180 at the back.
 */
#include "content/people/dressmaker.h"

namespace content::tailor {

// lowAngles are the two ends of the low edge and highAngles those of the high one: a tie from
// {-4.5, 4.5} to {-9, 9} widens upwards. placeLow and placeHigh are opposite corners in the
// picture instead. highY must lie above lowY, since their difference divides.
void Dressmaker::Patch(float lowY, float highY, Vec2 lowAngles, Vec2 highAngles, float off, Color color, int across,
    Vec2 placeLow, Vec2 placeHigh) {
    make.NewGroup();
    std::vector<int> before, now;
    std::vector<float> heights = {lowY}; // bends where the trunk does
    for (const Level &level : trunk) {
        // A level within 8 mm of an edge is left out, or a sliver of a row would arise. The levels
        // must come from low to high, as rows are joined in this order.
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
            const Vec3 p = OnSurface(trunk, y, angle, off + Slack(y));
            now.push_back(make.Vertex(p, OnTrunk(p), color,
                {LerpUnclamped(placeLow.x, placeHigh.x, s), LerpUnclamped(placeLow.y, placeHigh.y, t)}));
        }
        for (int i = 0; i < across && !before.empty(); i++)
            make.Quad(before[i], before[i + 1], now[i + 1], now[i]);
        std::swap(before, now);
    }
}

void Dressmaker::Details() {
    const auto weigh = [this](Vec3 p) { return OnTrunk(p); };
    // Layers lie a few millimetres apart so that they don't flicker through each other: a shirt's
    // front strip at off - 0.001, lapels at + 0.003, the tie at + 0.004.
    float off = ClothOff() + 0.006f;
    const auto y = [this](float height) { return measures.Height(height); };
    make.Start(Piece::Top);

    if ((look.top == Top::Suit || look.top == Top::Jacket) && !look.open) {
        const bool suit = look.top == Top::Suit;
        // In a suit the shirt shows as a wedge, 2 degrees wide at the bottom and 68 at the top, in
        // a jacket as a broad strip.
        Patch(y(suit ? 1.2f : 0.905f), y(1.475f), {suit ? -1.0f : -17, suit ? 1.0f : 17},
            {suit ? -34.0f : -25, suit ? 34.0f : 25}, off, look.underColor, 2);
        if (suit) { // lapels
            Patch(y(1.18f), y(1.47f), {-7, 0}, {-52, -30}, off + 0.003f, look.topColor * 1.25f, 1);
            Patch(y(1.18f), y(1.47f), {0, 7}, {30, 52}, off + 0.003f, look.topColor * 1.25f, 1);
        }
    }
    if (look.top == Top::Suit && look.open) { // lapels along the edges
        Patch(y(1.18f), y(1.46f), {17, 21}, {26, 50}, off + 0.003f, look.topColor * 0.85f, 1);
        Patch(y(1.18f), y(1.46f), {-21, -17}, {-50, -26}, off + 0.003f, look.topColor * 0.85f, 1);
    }
    if (look.tie)
        Patch(y(1.2f), y(1.485f), {-4.5f, 4.5f}, {-9, 9}, off + 0.004f,
            Lerp(look.topColor, {0.5f, 0.08f, 0.08f}, 0.85f), 1);
    if (look.top == Top::Shirt || look.top == Top::Uniform || look.top == Top::Blouse) {
        Patch(y(1.03f), y(1.48f), {-2, 2}, {-4, 4}, off - 0.001f, look.topColor * 0.82f, 1);
    }
    if (look.top == Top::Uniform || look.top == Top::Shirt) {
        for (float side : {-1.0f, 1.0f}) {
            Patch(y(1.29f), y(1.36f), {30 * side - 7, 30 * side + 7}, {30 * side - 7, 30 * side + 7}, off - 0.001f,
                look.topColor * 0.86f, 1);
        }
    }
    if (look.top == Top::Hoodie)
        Patch(y(1.02f), y(1.14f), {-42, 42}, {-26, 26}, off + 0.004f, look.topColor * 0.85f, 2);
    if (look.belt && look.legs != Legs::Skirt && (Tucked() || look.armour != Armour::None)) {
        make.NewGroup();
        std::vector<Ring> rings;
        const Color belt{0.09f, 0.075f, 0.06f};
        // The outer rings stand out 4 mm and the inner ones 14 mm, which gives the belt edges of
        // its own.
        for (auto [height, more] : {std::pair(1.005f, 0.004f), std::pair(1.007f, 0.014f), std::pair(1.043f, 0.014f),
                 std::pair(1.045f, 0.004f)})
            rings.push_back(RingAt(At(trunk, y(height)), more, belt));
        make.Tube(rings, 12, weigh);
        const Vec3 buckle = OnSurface(trunk, y(1.025f), 0, 0.015f);
        make.Block(buckle, {0.019f, 0.015f, 0.003f}, {0.75f, 0.7f, 0.55f}, OnTrunk(buckle));
    }
    if (look.top == Top::Uniform && look.belt) { // what hangs on a service belt
        for (auto [angle, half] :
            {std::pair(88.0f, Vec3(0.018f, 0.055f, 0.03f)), std::pair(-70.0f, Vec3(0.014f, 0.03f, 0.025f)),
                std::pair(-108.0f, Vec3(0.014f, 0.035f, 0.022f)), std::pair(140.0f, Vec3(0.012f, 0.028f, 0.025f))}) {
            const Vec3 place = OnSurface(trunk, y(0.995f), angle, 0.022f);
            // At 90 degrees, straight to the side, the thin x of a block already points outwards;
            // elsewhere it is turned by the difference, at 140 by 50.
            make.Block(place, half, {0.08f, 0.08f, 0.085f}, Bones(OnTrunk(place)), FromAngles(0, angle - 90, 0));
        }
    }
    make.Start(look.armour != Armour::None ? Piece::Rest : Piece::Top);
    // Vest puts on its own letters, so the cloth is lettered only without armour.
    if (look.armour != Armour::None)
        Vest();
    else
        Letters(off + 0.003f);
    if (look.badge) {
        make.Start(Piece::Badge);
        const Vec3 place = BadgePlace();
        make.Block(place, {0.014f, 0.018f, 0.003f}, {0.98f, 0.82f, 0.3f}, OnTrunk(place), FromAngles(0, -24, 0), 0.7f);
    }
    if (look.radio) { // hangs on the other shoulder, its wire runs down to the belt
        make.Start(Piece::Badge);
        const Color black{0.07f, 0.075f, 0.08f, 1};
        const Vec3 place = OnSurface(trunk, y(1.405f), 40, off + 0.012f);
        const Quat turn = FromAngles(-8, 34, 0);
        make.Block(place, {0.02f, 0.031f, 0.013f}, black, OnTrunk(place), turn);
        make.Block(
            place + turn * Vec3(0, 0.006f, 0.014f), {0.013f, 0.014f, 0.002f}, black * 3.2f, OnTrunk(place), turn);
        Patch(y(1.1f), y(1.385f), {48, 50.5f}, {40, 43}, off + 0.003f, black, 1);
    }
    make.Start(Piece::Rest);
    if (look.glasses != PersonLook::Glasses::None) Spectacles();
    make.Start(Piece::Legs);
    if (look.legs == Legs::Cargo) {
        const float thigh = (woman ? 0.063f : 0.069f) * (1 + 0.13f * look.weight); // the pockets lie half in the cloth
        for (Side side : {Side::Left, Side::Right}) {
            const Vec3 hip = measures.Joint(bones::UpperLeg(side)), knee = measures.Joint(bones::LowerLeg(side));
            make.Block(Lerp(hip, knee, 0.55f) + Vec3(thigh * Sign(side), 0, 0), {0.02f, 0.065f, 0.046f},
                look.legsColor * 0.85f, Bones(bones::UpperLeg(side)), FromAngles(0, 0, -6 * Sign(side)));
            if (look.armour == Armour::Heavy) {
                // Half with each bone, so that the pad stays over the knee when it bends.
                make.Block(knee + Vec3(0, 0.005f, 0.072f), {0.042f, 0.062f, 0.014f}, look.armourColor,
                    Bones(bones::UpperLeg(side), bones::LowerLeg(side), 0.5f), NoRotation, 0.85f);
            }
        }
    }
}

// A suit's badge sits further out because the lapel of a closed one reaches about -31 degrees at
// this height: it runs from -7 at 1.18 to -52 at 1.47, and 1.335 is a little over halfway.
Vec3 Dressmaker::BadgePlace() const {
    return OnSurface(TrunkLevels(), measures.Height(1.335f), look.top == Top::Suit ? -48 : -30,
        look.armour != Armour::None ? 0.045f : ClothOff() + 0.01f);
}

void Dressmaker::Letters(float off) {
    if (look.lettering.empty()) return;
    const float middle = measures.Height(1.3f), half = 0.05f;
    // Four letters take 9 * 4 + 6 = 42 degrees to either side of the middle; from five on it stays
    // at 48.
    const float wide = std::min(48.0f, 9.0f * look.lettering.size() + 6);
    // Angles grow towards the left of whoever looks at him, so the picture's x runs backwards from
    // 0.733 to 0.004, or the word would be mirrored. The y from 0.758 up keeps to the strip above
    // the face.
    Patch(middle - half, middle + half, {180 - wide, 180 + wide}, {180 - wide, 180 + wide}, off, colors::White, 5,
        {FaceShare - 0.017f, FaceShare + 0.008f}, {0.004f, 0.992f});
    if (look.armour != Armour::None) {
        const float small = wide * 0.62f;
        Patch(middle + 0.01f, middle + 0.065f, {-small, small}, {-small, small}, off, colors::White, 4,
            {FaceShare - 0.017f, FaceShare + 0.008f}, {0.004f, 0.992f});
    }
}

void Dressmaker::Vest() {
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
    // The first and last ring lie on the trunk itself and close the gap under the vest's edges.
    add(1.055f, 0, 0.6f), add(1.06f, off, 0.9f), add(1.14f, off, 1), add(1.22f, off, 1), add(1.3f, off, 1),
        add(1.37f, off, 1), add(1.42f, off * 0.9f, 1), add(1.43f, 0, 0.7f);
    // Weighed as if at half the distance from the middle, the vest's sides move more like the
    // middle of the trunk.
    make.Tube(rings, 14, [this](Vec3 p) { return OnTrunk(Vec3(p.x * 0.5f, p.y, p.z)); });
    for (float side : {-1.0f, 1.0f}) { // straps over the shoulders
        make.NewGroup();
        const float aside = woman ? 0.078f : 0.088f;
        std::vector<Vec3> way;
        for (auto [height, back] :
            {std::pair(1.39f, false), std::pair(1.44f, false), std::pair(1.475f, false), std::pair(1.5f, false),
                std::pair(1.5f, true), std::pair(1.475f, true), std::pair(1.44f, true), std::pair(1.39f, true)}) {
            // The angle at which the surface is aside from the middle: 0.088 of 0.176 is a half
            // and makes 30 degrees, or 150 behind. Clamp keeps asin defined where the trunk is
            // narrower than that.
            const float y = measures.Height(height), more = ClothOff() + 0.008f,
                        angle = std::asin(Clamp(aside / (At(trunk, y).half + more), 0, 1)) / ToRadians;
            way.push_back(OnSurface(trunk, y, side * (back ? 180 - angle : angle), more));
        }
        std::vector<Ring> strap;
        for (std::size_t i = 0; i < way.size(); i++) {
            const Vec3 along = way[std::min(i + 1, way.size() - 1)] - way[i ? i - 1 : 0];
            // x stays at aside so that the strap runs straight. Its thickness is at right angles
            // to the way and points outwards: forwards while it climbs in front, up on the
            // shoulder, backwards while it descends.
            strap.push_back({{aside * side, way[i].y, way[i].z}, {0.022f, 0, 0},
                Normalized(Vec3(0, -along.z, along.y)) * 0.007f, 1, look.armourColor * 0.9f, true, 0.6f});
        }
        make.Tube(strap, 4, [this](Vec3 p) { return OnTrunk(Vec3(p.x * 0.6f, p.y, p.z)); });
    }
    Letters(off + 0.007f);
    const int pouches = heavy ? 4 : 2;
    for (int i = 0; i < pouches; i++) {
        // Spread evenly round the front: four pouches at -36, -12, 12 and 36 degrees, two at -26
        // and 26.
        const float angle = (i - (pouches - 1) * 0.5f) * (heavy ? 24 : 52);
        const Vec3 place = OnSurface(trunk, measures.Height(1.15f), angle, off + 0.012f);
        make.Block(place, {0.026f, 0.045f, 0.016f}, look.armourColor * 0.8f,
            OnTrunk(Vec3(place.x * 0.5f, place.y, place.z)), FromAngles(0, angle, 0));
    }
}

void Dressmaker::Spectacles() {
    const bool dark = look.glasses == PersonLook::Glasses::Dark;
    const Bones head(bone::Head);
    const Color color = dark ? Color{0.03f, 0.03f, 0.035f} : Color{0.12f, 0.1f, 0.09f};
    const float y = ChinHeight() + HeadHeight() * 0.505f, size = HeadSize(), z = 0.102f * size;
    for (float side : {-1.0f, 1.0f}) {
        if (dark) {
            make.NewGroup();
            const Quat turn = FromAngles(4, 12 * side, 0);
            const Vec3 centre{0.031f * side * size, y, z - 0.003f};
            make.Tube(
                {{centre, turn * Vec3(0.026f, 0, 0) * size, turn * Vec3(0, 0.018f, 0) * size, 1.1f, color, true, 0.35f},
                    {centre + turn * Vec3(0, 0, 0.003f), turn * Vec3(0.025f, 0, 0) * size,
                        turn * Vec3(0, 0.017f, 0) * size, 1.1f, color * 1.6f, true, 0.35f}},
                8, [&](Vec3) { return head; }, false, true);
        } else {
            for (float edge : {-1.0f, 1.0f}) {
                make.Block({0.031f * side * size, y + 0.0165f * edge, z - 0.002f}, {0.0235f * size, 0.0018f, 0.0018f},
                    color, head, FromAngles(0, 12 * side, 0));
                // The outer bar sits 4.8 mm further back and the inner one as much ahead, because
                // the frame is turned by 12 degrees: 0.0225 * tan 12 is 0.0048.
                make.Block({(0.031f + 0.0225f * edge) * side * size, y, z - 0.002f - 0.0048f * edge},
                    {0.0018f, 0.0165f, 0.0018f}, color, head);
            }
        }
        // Centre 0.49 and half length 0.51 of z let the arm begin at the lens and end just behind
        // the head's middle.
        make.Block({0.0655f * side * size, y + 0.004f, z * 0.49f}, {0.0015f, 0.003f, z * 0.51f}, color, head,
            FromAngles(0, -9 * side, 0)); // over the ear
    }
    make.Block({0, y + 0.006f, z + 0.003f}, {0.009f, 0.002f, 0.002f}, color, head);
}

}
