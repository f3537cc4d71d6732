/*
 * Cuts single pieces of clothing and body as meshes and paints the pictures that go on them.
 * CutPart has the dressmaker sew a near and a far form, adds the player's own arms where the
 * pieces call for them, and lets Place move the texture places onto the sheet in question. The
 * painting functions work independently of it but rely on the same layout: PatternShare,
 * PatternWidth, PatternHeight, HatsAside and FaceShare tie a place on a mesh to a spot in a
 * picture. A change to one of them shifts both sides, and a change to a formula on one side must
 * be repeated on the other.
 */
#include "content/people/parts.h"

#include "content/people/dressmaker.h"
#include "content/weapons/arms.h"

namespace content {

namespace {

// Clothes: the left three quarters of their picture hold the pattern, the rest is white for buttons and belts
constexpr float PatternShare = 0.75f, PatternWidth = 0.8f, PatternHeight = 1.6f; // metres on the body
constexpr float HatsAside = 0.29f;
// These lie where their picture is white or plain. On cloth 0.9 is beyond PatternShare, so no
// pattern ever reaches it.
constexpr Vec2 WhiteOnCloth{0.9f, 0.5f}, PlainOnFace{0.03f, 0.75f}, WhiteOnLetters{0.875f, 0.5f};

/// Patterns follow the trunk from front and back, and the arms along their length.
void PlaceOnCloth(Mesh &mesh, const Skeleton &skeleton) {
    // The top of the head lands at 0.98 whatever the height of the person, so a pattern for hats
    // fits both builds.
    constexpr float Crown = 0.98f; // hats lie in the middle of the picture, which ends at the neck
    for (std::size_t i = 0; i < mesh.positions.size(); i++) {
        // An alpha above a half marks what keeps its own colour, such as a button, and sends it to
        // the white strip.
        if (mesh.colors[i].a > 0.5f) {
            mesh.places[i] = WhiteOnCloth;
            continue;
        }
        Vec2 at(mesh.positions[i].x, mesh.positions[i].y);
        for (Side side : {Side::Left, Side::Right}) {
            const Pose shoulder = skeleton.standing[static_cast<std::size_t>(bones::UpperArm(side))];
            // Measured in the frame of the resting upper arm, a point's z is its way down the arm.
            // The arm is thereby laid out straight below the shoulder: a point 0.3 along it gets a
            // height 0.3 under the shoulder, even if the arm is held away from the body. The folds
            // for elbows and wrists count on this.
            const Vec3 local = Inverse(shoulder.rotation) * (mesh.positions[i] - shoulder.position);
            const int bone = mesh.weights[i].bones[0];
            if (bone == bones::UpperArm(side) || bone == bones::LowerArm(side) || bone == bones::Hand(side))
                at = {shoulder.position.x + local.y, shoulder.position.y - local.z};
        }
        const int strongest = mesh.weights[i].bones[0];
        if (strongest == bone::Head || strongest == bone::Jaw)
            at += Vec2(HatsAside, Crown - skeleton.height); // where no folds are painted
        // A point at x = 0.1, y = 1.2 gets (0.125 + 0.5) * 0.75 = 0.469 across and 1.2 / 1.6 =
        // 0.75 up. The clamp comes before the share, so across ends at 0.735 and never touches the
        // white strip.
        mesh.places[i] = {
            Clamp(at.x / PatternWidth + 0.5f, 0.02f, 0.98f) * PatternShare, Clamp(at.y / PatternHeight, 0.01f, 0.99f)};
    }
}

void PlaceOnHair(Mesh &mesh, const Skeleton &skeleton) {
    constexpr float Long = 0.42f; // metres from the crown down
    for (std::size_t i = 0; i < mesh.positions.size(); i++) {
        const Vec3 p = mesh.positions[i];
        // Across runs from 0 at the forehead over 0.5 at the ear to 1 at the back of the head. abs
        // makes both sides use the same strands, so there is no seam at the back. Upwards, 21 cm
        // below the crown gives 0.5.
        mesh.places[i] = {Clamp(std::atan2(std::abs(p.x), p.z) / Pi, 0.02f, 0.98f),
            Clamp(1 - (skeleton.height - p.y) / Long, 0.02f, 0.98f)};
    }
}

void Place(Mesh &mesh, const Cut &cut) {
    switch (cut.sheet) {
    case Sheet::Own:
        break;
    case Sheet::Cloth:
        PlaceOnCloth(mesh, Skeleton::Of(cut.look.build));
        break;
    case Sheet::Hair:
        PlaceOnHair(mesh, Skeleton::Of(cut.look.build));
        break;
    case Sheet::Skin:
    case Sheet::Plain:
        std::fill(mesh.places.begin(), mesh.places.end(), Vec2(0.5f));
        break;
    // The dressmaker's face fills a square of side FaceShare, which PaintFaceOnly cuts out, so
    // dividing by the share stretches it over the whole picture. The comparison is exact and has
    // to come first, since WhitePlace would otherwise be stretched as well.
    case Sheet::Face: // neck and ears have no place of their own on the face
        for (Vec2 &place : mesh.places)
            place = place == tailor::WhitePlace ? PlainOnFace : place / FaceShare;
        break;
    // The letters lie in the strip above the face: a height of FaceShare becomes 0 and 1 stays 1.
    // PaintLetters cuts out the same strip.
    case Sheet::Letters:
        for (Vec2 &place : mesh.places)
            place =
                place == tailor::WhitePlace ? WhiteOnLetters : Vec2(place.x, (place.y - FaceShare) / (1 - FaceShare));
        break;
    }
}

/// What the player sees of his own arms.
std::shared_ptr<Mesh> CloseForm(const Cut &cut) {
    const auto has = [&](Piece piece) {
        return std::find(cut.pieces.begin(), cut.pieces.end(), piece) != cut.pieces.end();
    };
    // One part can have only one close form, so hands win over bare arms, and bare arms over
    // sleeves. A top cut together with arms gives BareArms.
    const bool sleeves = has(Piece::Top), hands = has(Piece::Hands), arms = has(Piece::Arms) && !hands;
    if (!sleeves && !hands && !arms) return nullptr;
    return weapons::MakeArms(cut.look.build, weapons::ArmsLook::Of(cut.look),
        hands  ? weapons::ArmsPart::Hands
        : arms ? weapons::ArmsPart::BareArms
               : weapons::ArmsPart::Sleeves);
}

// Copies row by row at four bytes a pixel. Nothing is checked, so the rectangle has to lie within
// the picture.
std::shared_ptr<Texture> Crop(const Texture &from, int left, int top, int width, int height) {
    auto part = std::make_shared<Texture>(width, height, std::vector<std::uint8_t>(), true, false);
    for (int y = 0; y < height; y++)
        std::copy_n(from.Pixels().begin() + ((top + y) * from.Width() + left) * 4, width * 4,
            part->Pixels().begin() + y * width * 4);
    return part;
}

}

// Hair and belt are switched off as well, so a caller who wants to cut either has to set it in the
// look he gets back.
PersonLook Undyed(Build build) {
    PersonLook look;
    look.build = build;
    look.skin = colors::White;
    look.hair = PersonLook::Hair::None;
    look.hairColor = look.topColor = look.legsColor = look.shoes = look.headwearColor = look.maskColor = Dyed;
    look.belt = false;
    return look;
}

std::shared_ptr<game::WornMesh> CutPart(const Cut &cut) {
    const auto fill = [&](bool near, Mesh &mesh) {
        tailor::Dressmaker maker(cut.look, near);
        maker.Make();
        maker.MakeShells();
        // Assigned through a Mesh reference, so a WornMesh takes over the geometry and keeps its
        // own farForm and closeForm.
        mesh = *maker.Cut(cut.pieces);
        Place(mesh, cut);
    };
    auto part = std::make_shared<game::WornMesh>();
    auto far = std::make_shared<Mesh>();
    fill(true, *part);
    fill(false, *far);
    // A piece that has no vertices in the far version leaves farForm empty.
    if (!far->positions.empty()) part->farForm = far;
    part->closeForm = CloseForm(cut);
    if (part->closeForm) Place(*part->closeForm, cut);
    return part;
}

// Pictures

std::shared_ptr<Texture> PlainPicture(Color color) {
    constexpr int Size = 16;
    auto picture = std::make_shared<Texture>(Size, Size, std::vector<std::uint8_t>(), true, false);
    for (int i = 0; i < Size * Size; i++)
        picture->SetPixel(i % Size, i / Size, color);
    return picture;
}

std::shared_ptr<Texture> PaintCanvas(Color color) {
    constexpr int Width = 32, Height = 16;
    auto picture = std::make_shared<Texture>(Width, Height, std::vector<std::uint8_t>(), true, false);
    // Columns 0 to 23 take the colour and the last 8 stay white, the same split as in
    // PaintPattern.
    for (int i = 0; i < Width * Height; i++)
        picture->SetPixel(i % Width, i / Width, i % Width < Width * PatternShare ? color : colors::White);
    return picture;
}

namespace {

/// A crease between two places of one half of the body, in metres on the cloth.
struct Fold {
    // The two ends need different x, because FoldedLight divides by the distance between them.
    // Either may be the outer one.
    Vec2 from, to;
    float dark;
};
constexpr Fold Folds[] = {
    // from the armpits to the chest, and above the belt
    {{0.155f, 1.345f}, {0.06f, 1.325f}, 0.12f}, {{0.16f, 1.315f}, {0.075f, 1.255f}, 0.17f},
    {{0.15f, 1.27f}, {0.1f, 1.185f}, 0.13f}, {{0.15f, 1.145f}, {0.055f, 1.125f}, 0.11f},
    {{0.14f, 1.11f}, {0.02f, 1.085f}, 0.16f}, {{0.11f, 1.07f}, {0.0f, 1.055f}, 0.12f},
    // elbows and wrists
    {{0.15f, 1.2f}, {0.235f, 1.185f}, 0.12f}, {{0.15f, 1.17f}, {0.235f, 1.15f}, 0.22f},
    {{0.155f, 1.14f}, {0.23f, 1.125f}, 0.15f}, {{0.155f, 0.965f}, {0.225f, 0.955f}, 0.14f},
    {{0.16f, 0.935f}, {0.22f, 0.93f}, 0.1f},
    // from the crotch outwards, knees, above the shoes
    {{0.01f, 0.875f}, {0.125f, 0.915f}, 0.16f}, {{0.015f, 0.845f}, {0.135f, 0.86f}, 0.2f},
    {{0.02f, 0.81f}, {0.11f, 0.795f}, 0.13f}, {{0.05f, 0.55f}, {0.135f, 0.535f}, 0.12f},
    {{0.045f, 0.51f}, {0.14f, 0.495f}, 0.18f}, {{0.055f, 0.465f}, {0.135f, 0.46f}, 0.13f},
    {{0.045f, 0.2f}, {0.13f, 0.185f}, 0.13f}, {{0.05f, 0.155f}, {0.135f, 0.145f}, 0.2f},
    {{0.055f, 0.11f}, {0.13f, 0.105f}, 0.15f}};

/// How much light falls on cloth there: creases are dark, and bright along their upper side.
float FoldedLight(float x, float y) {
    constexpr float Ground = 0.93f, HangsThrough = 0.012f, Wide = 0.0115f, Far = 0.045f, Shifted = 0.012f;
    // The other half reads the same folds 12 mm further out: x = -0.1 looks up 0.112.
    const float out = x < 0 ? Shifted - x : x; // both halves are not quite alike
    float light = Ground;
    for (const Fold &fold : Folds) {
        const float along = (out - fold.from.x) / (fold.to.x - fold.from.x);
        if (along < -0.1f || along > 1.1f) continue;
        // The crease sags between its ends. The term 4 * along * (1 - along) is 1 in the middle,
        // which gives the full 12 mm, and 0 at both ends.
        const float line = LerpUnclamped(fold.from.y, fold.to.y, along) - HangsThrough * 4 * along * (1 - along);
        const float up = y - line;
        if (std::abs(up) > Far) continue;
        // Fades a crease in and out along its length: 0 at along = -0.1, full from 0.2 on. In the
        // middle the quotient reaches 2, so this counts on Smooth staying at 1.
        const float ends = Smooth(std::min(along + 0.1f, 1.1f - along) / 0.3f);
        const auto ridge = [&](float at) { return std::exp(-(up - at) * (up - at) / (Wide * Wide)); };
        // On the line itself, a dark of 0.2 takes away almost 20 percent. About 2 cm above it the
        // second ridge outweighs the first and the cloth gets some 8 percent brighter. Crossing
        // folds multiply.
        light *= 1 - fold.dark * ends * (ridge(0) - 0.45f * ridge(1.7f * Wide));
    }
    return light;
}

}

std::shared_ptr<Texture> PaintHair() {
    constexpr int Width = 96, Height = 48;
    auto picture = std::make_shared<Texture>(Width, Height, std::vector<std::uint8_t>(), true, false);
    for (int y = 0; y < Height; y++) {
        for (int x = 0; x < Width; x++) {
            const float across = (x + 0.5f) / Width, up = 1 - (y + 0.5f) / Height;
            const float wave = across + 0.012f * std::sin(up * 17) + 0.008f * std::sin(up * 31 + across * 9);
            // The weights add up to 1, so strands stays within -1 and 1 and the light without
            // shine between 0.74 and 0.96. The shine at 0.8 lies about 8 cm below the crown by the
            // measure of PlaceOnHair.
            const float strands = 0.6f * std::sin(wave * 95) + 0.4f * std::sin(wave * 57 + 1.3f);
            const float shine = std::exp(-std::pow((up - 0.8f) / 0.07f, 2.0f));
            const float light = (0.85f + 0.11f * strands) * (1 + 0.22f * shine);
            picture->SetPixel(x, y, {light, light, light});
        }
    }
    return picture;
}

std::shared_ptr<Texture> PaintPattern(int pattern) {
    // Pinstripes need columns more than rows: 192 across give 144 for 0.8 m of cloth, about six
    // from one stripe to the next.
    const int width = pattern == Flames       ? 256
                      : pattern == Pinstriped ? 192
                                              : 96,
              height = pattern == Flames       ? 256
                       : pattern == Pinstriped ? 96
                                               : 192;
    // Metres on the body
    const auto shade = [=](float x, float y) -> Color {
        const auto grey = [](float value) { return Color{value, value, value}; };
        switch (pattern) {
        case Striped:
            return grey(std::fmod(y, 0.075f) < 0.0375f ? 1 : 0.62f);
        case Checked: {
            // x is negative on one half, where fmod would be negative too and the test always
            // false; adding 2 prevents that. Counting the dark bands gives three shades: 0 stays
            // white, 1 is 0.62, and 2, where they cross, is 0.4.
            const int dark = (std::fmod(y, 0.075f) >= 0.0375f) + (std::fmod(x + 2, 0.1f) >= 0.05f);
            return grey(dark == 0 ? 1 : dark == 1 ? 0.62f : 0.4f);
        }
        case Pinstriped:
            return grey(std::fmod(x + 2, 0.0334f) < 0.0042f ? 1 : 0.66f);
        case Camouflage: {
            const float patches =
                std::sin(x * 31 + 2.2f * std::sin(y * 17)) + std::sin(y * 27 + 1.7f * std::sin(x * 23));
            return patches > 0.75f    ? Color{0.42f, 0.44f, 0.4f}
                   : patches > -0.35f ? Color{1, 1, 0.94f}
                                      : Color{0.74f, 0.62f, 0.46f};
        }
        case WornOut: { // thighs and knees are paler
            const float side = std::abs(x) - 0.1f;
            const float pale =
                std::exp(-std::pow(side / 0.04f, 2.0f)) * (0.8f * std::exp(-std::pow((y - 0.72f) / 0.11f, 2.0f)) +
                                                              0.6f * std::exp(-std::pow((y - 0.5f) / 0.05f, 2.0f)));
            return grey(0.72f + 0.28f * pale);
        }
        case SideStripes: { // along the outer seams, which run inwards from the hips down
            // The seam is at 0.187 from a height of 0.85 up and at 0.142 from 0.45 down. Further
            // in than 22 mm before it the cloth is darkened to 0.3, so the stripe is what keeps
            // the full colour.
            const float seam = 0.142f + 0.045f * Clamp01((y - 0.45f) / 0.4f);
            return grey(Lerp(0.3f, 1, Smooth((std::abs(x) - seam + 0.022f) / 0.016f)));
        }
        case TwoTone: // shoulders, sides and shins are darker
            return grey(y > 1.31f || y < 0.42f || (y > 0.95f && std::abs(x) > 0.13f && std::abs(x) < 0.2f) ? 0.45f : 1);
        case Flames: { // up the front of a helmet
            // Takes back the shift that PlaceOnCloth gives to hats, so that 0 is the middle of the
            // helmet again.
            x -= HatsAside;
            // The squared sine makes pointed valleys into rounded tongues, 8.5 cm high, and the
            // last term lifts the edge towards the sides.
            const float tongue = std::abs(std::sin(x * 52)),
                        edge = 0.9f + 0.085f * tongue * tongue + 0.5f * std::abs(x);
            return grey(y < edge - 0.03f ? 1 : y < edge ? 0.75f : 0.22f);
        }
        default:
            return grey(1);
        }
    };
    auto picture = std::make_shared<Texture>(width, height, std::vector<std::uint8_t>(), true, false);
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            const float across = (x + 0.5f) / width, up = 1 - (y + 0.5f) / height;
            // The reverse of PlaceOnCloth: 0.469 across leads back to x = 0.1, and 0.75 up to y =
            // 1.2. Beyond PatternShare the result is not used, as those columns turn white.
            const float aside = (across / PatternShare - 0.5f) * PatternWidth, high = up * PatternHeight;
            const float light = pattern == Flames ? 1 : FoldedLight(aside, high);
            const Color cloth = shade(aside, high);
            picture->SetPixel(x, y,
                across >= PatternShare ? colors::White : Color{cloth.r * light, cloth.g * light, cloth.b * light});
        }
    }
    return picture;
}

std::shared_ptr<Texture> PaintFaceOnly(const PersonLook &look) {
    const auto whole = PaintPerson(look);
    // The face is the square at the bottom left of the whole picture; rows count from the top,
    // hence Height - size.
    const int size = static_cast<int>(whole->Width() * FaceShare);
    return Crop(*whole, 0, whole->Height() - size, size, size);
}

std::shared_ptr<Texture> PaintLetters(const std::string &word) {
    PersonLook look;
    look.lettering = word;
    const auto whole = PaintPerson(look);
    return Crop(*whole, 0, 0, whole->Width(), static_cast<int>(whole->Height() * (1 - FaceShare)));
}

/// Where a white face darkens once it has a black beard, there is hair.
std::shared_ptr<Texture> PaintBeard(const PersonLook &look) {
    // Skin and hair colour are fixed and the two pictures differ in the beard alone. Brows and
    // shadows are in both, so they cancel out in the quotient.
    PersonLook white = look;
    white.skin = colors::White;
    white.hairColor = colors::Black;
    const auto bearded = PaintFaceOnly(white);
    white.beard = PersonLook::Beard::None;
    const auto shaved = PaintFaceOnly(white);
    const int size = bearded->Width() / 2;
    auto mask = std::make_shared<Texture>(size, size, std::vector<std::uint8_t>(), true, false);
    for (int y = 0; y < size; y++) {
        for (int x = 0; x < size; x++) {
            float cover = 0;
            // Four pixels of the face make one of the mask, which is half as wide. A green of 0.25
            // with the beard and 1 without gives a cover of 0.75. The lower limit of 0.01 prevents
            // a division by zero on black spots.
            for (int i = 0; i < 4; i++) {
                const int column = 2 * x + i % 2, row = 2 * y + i / 2;
                cover +=
                    0.25f * (1 - bearded->GetPixel(column, row).g / std::max(0.01f, shaved->GetPixel(column, row).g));
            }
            mask->SetPixel(x, y, (look.hairColor * 0.9f).WithAlpha(Clamp01(cover)));
        }
    }
    return mask;
}

std::shared_ptr<Texture> PaintEyes(Color iris) {
    constexpr int Width = 64, Height = 32;
    auto picture = std::make_shared<Texture>(Width, Height, std::vector<std::uint8_t>(), true, false);
    const Color white{0.87f, 0.86f, 0.84f}, black{0.02f, 0.02f, 0.02f};
    for (int y = 0; y < Height; y++) {
        for (int x = 0; x < Width; x++) {
            const float across = (x + 0.5f) / Width * 2 - 1, up = 1 - (y + 0.5f) / Height * 2;
            // Scales the picture to the shape of the eye, which is wider than high, so that
            // circles drawn here are not squashed on the face.
            const Vec2 at(across * EyeShape::Half, up * EyeShape::Most * 1.35f); // round on the face
            const float r = glm::length(at), soft = 0.004f;
            // Painted from the outside in, each layer over the last: dark rim, iris, pupil and
            // glint, so the order must stay. Every edge is softened: at r = 0.05 the iris covers
            // (0.052 - 0.05) / 0.004 = half.
            Color color = Lerp(white * (1 - 0.14f * std::max(0.0f, up)), iris * 0.4f, Clamp01((0.062f - r) / soft));
            color = Lerp(color, iris * 1.35f, Clamp01((0.052f - r) / soft));
            color = Lerp(color, black, Clamp01((0.034f - r) / soft));
            color = Lerp(color, colors::White, Clamp01((0.01f - glm::length(at - Vec2(0.016f, 0.022f))) / 0.003f));
            picture->SetPixel(x, y, color.WithAlpha(1));
        }
    }
    return picture;
}

}
