/*
 * Builds the look, light and sound of shots, hits, explosions, water and tyre smoke from particle
 * emitters whose textures are computed here, pixel by pixel. Paint gives the colour of a point, Of
 * turns a picture into a material and keeps it for sharing, Shape fills in an emitter's numbers
 * for one Puff, and Add scales them by size. The larger builders put several such emitters on an
 * object, some with a lamp or a sound. While the game runs, PlaysAlong and FadingLight set the
 * strength of those lamps each frame, dimmed by day through ShareSeen.
 */
#include "content/effects/effects.h"

#include "content/sounds/weapon_sounds.h"
#include "content/sounds/world_sounds.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "world/sky_manager.h"
#include "world/small_components.h"

namespace content::effects {

namespace {

enum class Picture { Soft, Cloud, Fire, Flash, Spark, Drop, Chip, Hole, Cracks, Shell, Glint, Count };
/// How its particles join the picture: lit by the day, in their own colours, or added to what lies behind.
enum class Look { Lit, Bright, Added };

/// Soft noise between 0 and 1.
float Noise(Vec2 at, int seed) {
    // Mixes the corner's coordinates and the seed into one fixed value from 0 to 1, so the same
    // arguments paint the same picture each time. The arithmetic is unsigned because it is meant
    // to overflow, which is defined only there; negative coordinates wrap as well.
    const auto value = [seed](int x, int y) {
        std::uint32_t mix = static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(y) * 668265263u +
                            static_cast<std::uint32_t>(seed) * 69069u;
        mix = (mix ^ (mix >> 13)) * 1274126177u;
        return static_cast<float>((mix ^ (mix >> 16)) & 0xffff) / 65535.0f;
    };
    // floor rather than a plain cast, which would round towards 0 and make the cells on both sides
    // of it run into one.
    const Vec2 cell = glm::floor(at);
    Vec2 t = at - cell;
    // Eases the way between corners so that the slope is 0 at the cell borders and no creases
    // show: 0.25 becomes about 0.16, 0.5 stays 0.5.
    t = t * t * (3.0f - 2.0f * t);
    const int x = static_cast<int>(cell.x), y = static_cast<int>(cell.y);
    return LerpUnclamped(LerpUnclamped(value(x, y), value(x + 1, y), t.x),
        LerpUnclamped(value(x, y + 1), value(x + 1, y + 1), t.x), t.y);
}

// Three layers, each finer and weaker than the one before. The weights add up to 1, so the sum
// stays between 0 and 1; each layer has a seed of its own, so callers' seeds should lie at least 3
// apart to share none.
float Billows(Vec2 at, int seed) {
    return Noise(at * 2.2f, seed) * 0.55f + Noise(at * 4.7f, seed + 1) * 0.3f + Noise(at * 10.0f, seed + 2) * 0.15f;
}

/// Balls that have grown into each other, seen from the front, within a circle of 1.
struct Heap {
    float depth = 0; // towards the eye; 0 beside it
    Vec3 facing{0, 0, 1};
};

// One ball in the middle and eight around it. At each point the ball nearest to the eye wins,
// which leaves sharp folds where two of them meet.
Heap HeapAt(Vec2 at) {
    constexpr int Around = 8;
    Heap heap;
    // The front of a sphere: its depth is the root of radius² - distance², and the vector from its
    // centre to that point, divided by the radius, is the unit normal. In the middle of the first
    // ball that gives a depth of 0.66 and a normal straight at the eye.
    const auto ball = [&](Vec2 centre, float radius) {
        const Vec2 away = at - centre;
        const float left = radius * radius - glm::dot(away, away);
        if (left <= 0 || std::sqrt(left) <= heap.depth) return;
        heap = {std::sqrt(left), Vec3(away, std::sqrt(left)) / radius};
    };
    ball({0, 0}, 0.66f);
    for (int i = 0; i < Around; ++i) {
        // The i % 3 term shifts some balls by up to 0.6 of a step, and the radii take turns, so
        // the ring doesn't look regular.
        const float angle = 2 * Pi * (static_cast<float>(i) + 0.3f * static_cast<float>(i % 3)) / Around,
                    radius = i % 2 ? 0.36f : 0.29f;
        // Each outer ball reaches just to 0.97: one of 0.36 has its centre at 0.61, one of 0.29 at
        // 0.68. The heap thus stays inside the texture's edge.
        ball(Vec2(std::cos(angle), std::sin(angle)) * (0.97f - radius), radius);
    }
    return heap;
}

/// A crisp step between two tones.
float Step(float value, float from) { return Clamp01((value - from) * 14); }

/// What goes first when it dissolves: its edges and thin places.
float Thickness(const Heap &heap, Vec2 at, int seed) {
    // The first factor fades the rim over a depth of 0.2; the second runs from 0.25 to 1 with
    // depth and noise. At a depth of 0.66 and noise of 0.5 it is 0.25 + 0.75 * 0.728, about 0.80.
    // Paint stores the result as alpha for the pictures that Of marks as dissolving.
    if (heap.depth <= 0) return 0;
    return Clamp01(heap.depth * 5) *
           (0.25f + 0.75f * Clamp01(heap.depth * 0.8f + Billows(at + 5.0f, seed) * 0.7f - 0.15f));
}

/// A star with sharp points, long and short in turn.
float StarAt(Vec2 at) { // 0 at its edge, 1 in its middle
    constexpr int Points = 7;
    // turn counts sectors, one to a point; adding Points keeps it positive for the remainder
    // below. within is 0 along the middle of a sector, where the tip is, and 1 at its borders,
    // where the notches are.
    const float turn = std::atan2(at.y, at.x) / (2 * Pi) * Points + Points,
                within = std::abs(turn - std::floor(turn) - 0.5f) * 2;
    // The sector's parity picks a long or a short tip. Blending the inverse radii then takes the
    // edge from the tip to the notch at 0.36: halfway along a long point it lies at about 0.53.
    const float point = static_cast<int>(std::floor(turn)) % 2 ? 0.98f : 0.66f;
    // Straight edges from a point to the notch beside it
    const float edge = 1 / Lerp(1 / point, 1 / 0.36f, within);
    // Negative outside the star, so callers must clamp it before they use it as alpha.
    return 1 - glm::length(at) / edge;
}

// Gives the colour and alpha at one point of a picture. at runs from -1 to 1 on both axes with y
// upwards, and the shapes should fade out before the border so that the square doesn't show.
Color Paint(Picture picture, Vec2 at) {
    const float away = glm::length(at), soft = Clamp01(1 - away);
    switch (picture) {
    case Picture::Soft:
        // An eased fall from the middle to the rim: alpha is 1 at 0, 0.5 halfway and 0 from a
        // distance of 1 on.
        return Color{}.WithAlpha(soft * soft * (3 - 2 * soft));
    case Picture::Cloud: { // lit from above, in three tones
        const Heap heap = HeapAt(at);
        // The light comes from above, a little from the left and from the eye's side. It is
        // painted into the texture, so it turns along with the particle.
        const float light = glm::dot(heap.facing, glm::normalize(Vec3(-0.25f, 0.85f, 0.45f)));
        // The parts add up to 1: shade is 0.62, the middle tone 0.82 and full light 1.
        const float tone = 0.62f + 0.20f * Step(light, 0.12f) + 0.18f * Step(light, 0.62f);
        return Color{tone, tone, tone}.WithAlpha(Thickness(heap, at, 3));
    }
    case Picture::Fire: { // hot in the middle, red at the rim
        const Heap heap = HeapAt(at);
        // Heat falls with the distance and rises with the depth. The middle has 0.62 + 0.75 *
        // 0.66, about 1.1, and is pale yellow; at a distance of 0.9 and a depth of 0.1 it is 0.14
        // and stays red. Each step is over within about 0.07, so the bands don't run into each
        // other.
        const float heat = 0.62f * (1 - away) + 0.75f * heap.depth;
        Color color{0.86f, 0.15f, 0.04f};
        color = Lerp(color, {1, 0.42f, 0.06f}, Step(heat, 0.27f));
        color = Lerp(color, {1, 0.72f, 0.14f}, Step(heat, 0.50f));
        color = Lerp(color, {1, 0.97f, 0.66f}, Step(heat, 0.80f));
        return color.WithAlpha(Thickness(heap, at, 7));
    }
    case Picture::Flash: {
        const float star = StarAt(at);
        Color color = Lerp(Color{1, 0.46f, 0.08f}, Color{1, 0.80f, 0.22f}, Step(star, 0.26f));
        color = Lerp(color, {1, 1, 0.86f}, Step(star, 0.52f));
        return color.WithAlpha(Clamp01(star * 20));
    }
    case Picture::Spark: // flies upwards
        // The half width shrinks from 0.30 at the head to about 0.1 at the tail, and the last
        // factor closes both ends. The colour goes from orange at the tail to nearly white at the
        // head.
        return Lerp(Color{1, 0.45f, 0.10f}, Color{1, 0.98f, 0.80f}, Clamp01(at.y * 0.9f + 0.5f))
            .WithAlpha(Clamp01((0.30f * (0.35f + 0.65f * Clamp01(at.y * 0.5f + 0.5f)) - std::abs(at.x)) * 16) *
                       Clamp01((1 - std::abs(at.y)) * 8));
    case Picture::Drop:
        // A disc whose radius wavers between 0.72 and 0.92 with the noise, so drops aren't quite
        // round.
        return Color{}.WithAlpha(Clamp01((0.72f + 0.2f * Noise(at * 3.0f + 9.0f, 4) - away) * 9));
    case Picture::Chip: {
        // A rhombus, since the two distances are added, flattened by 1.5 and slanted by the share
        // of y in x.
        const Vec2 off = glm::abs(at * Vec2(1, 1.5f) + Vec2(at.y * 0.4f, 0));
        return Color{}.WithAlpha(Clamp01((0.8f - off.x - off.y) * 12));
    }
    case Picture::Hole: {
        // The noise moves the rim by up to 0.07 either way. Dark turns to pale between 0.34 and
        // about 0.45, and all is gone by 0.62; the pale ring is also up to 35 percent more
        // transparent, so the wall shows through.
        const float rough = away + 0.14f * (Noise(at * 5.0f + 4.0f, 6) - 0.5f);
        const float chipped = Clamp01((rough - 0.34f) * 9); // pale where the plaster has come off around it
        return Lerp(Color{0.05f, 0.045f, 0.04f}, Color{0.74f, 0.71f, 0.66f}, chipped)
            .WithAlpha(Clamp01((0.62f - rough) * 9) * (1 - 0.35f * chipped));
    }
    case Picture::Cracks: { // in glass: one sees on through it
        constexpr int Rays = 11;
        // turn runs from 5.5 to 16.5 and nearest is the closest ray. The remainder below gives a
        // ray the same number on both sides of the seam where atan2 jumps, so its length and bend
        // agree there.
        const float turn = std::atan2(at.y, at.x) / (2 * Pi) * Rays + Rays, nearest = std::round(turn);
        const Vec2 ray(static_cast<float>(static_cast<int>(nearest) % Rays), 0);
        const float length = 0.45f + 0.55f * Noise(ray * 3.7f, 3),
                    bend = Noise(ray * 5.3f + Vec2(0, away * 3), 4) - 0.5f;
        // The difference in turns becomes a real distance when multiplied by the arc that one ray
        // spans at this radius. Without it the cracks would widen outwards like wedges.
        const float aside = std::abs(turn - nearest - 0.5f * bend) * away * 2 * Pi / Rays;
        // The half width runs from 0.035 to 0 at the ray's end. The last factor is needed because
        // the added 0.5 would otherwise leave a half transparent line beyond that end.
        const float crack = Clamp01((0.035f * (1 - away / length) - aside) * 50 + 0.5f) * (away < length ? 0.9f : 0.0f);
        const float crushed = Clamp01((0.17f + 0.1f * (Noise(at * 9.0f, 6) - 0.5f) - away) * 14);
        return Color{0.90f, 0.96f, 1}.WithAlpha(std::max(crack, crushed * 0.8f));
    }
    case Picture::Shell:
        // A hard-edged upright bar. A bright streak slightly left of its middle, fading over 0.2
        // to each side, makes it look round.
        return Color{1, 1, 1, std::abs(at.x) < 0.3f && std::abs(at.y) < 0.86f ? 1.0f : 0.0f} *
               (0.75f + 0.25f * Clamp01(1 - std::abs(at.x + 0.1f) * 5));
    case Picture::Glint: { // a star of four points
        const Vec2 off = glm::abs(at);
        // The sum of the two roots is below 1 only near the axes, which gives four thin points:
        // (0.5, 0) lies inside, (0.25, 0.25) just on the edge.
        const float point = Clamp01(1 - std::sqrt(off.x) - std::sqrt(off.y)), heart = Clamp01(1 - away * 3);
        return Lerp(Color{1, 0.74f, 0.16f}, Color{1, 0.98f, 0.86f}, Clamp01(heart * 3)) // gold: it shows on white, too
            .WithAlpha(Clamp01(point * 8 + heart * heart));
    }
    case Picture::Count:
        break;
    }
    return {};
}

// Materials are kept by picture, look and opacity, textures by picture alone, so looks share one
// texture. What comes back is shared by all who ask for the same three values: a change to it
// changes them all.
std::shared_ptr<Material> Of(Picture picture, Look look = Look::Lit, float opacity = 1) {
    static std::map<std::tuple<Picture, Look, float>, std::shared_ptr<Material>> made;
    static std::map<Picture, std::shared_ptr<Texture>> painted;
    // The lookup makes an empty entry if there is none, and the reference lets the code below fill
    // that entry in place. Entries of a std::map don't move, so it stays valid.
    std::shared_ptr<Material> &material = made[{picture, look, opacity}];
    if (material) return material;
    const bool dissolves = picture == Picture::Cloud || picture == Picture::Fire;
    std::shared_ptr<Texture> &texture = painted[picture];
    if (!texture) {
        // Pictures with fine edges or several tones get 128 pixels a side, the plain ones 48.
        const bool fine =
            dissolves || picture == Picture::Flash || picture == Picture::Cracks || picture == Picture::Glint;
        const int size = fine ? 128 : 48;
        texture = std::make_shared<Texture>(size, size, std::vector<std::uint8_t>(), true, false);
        // Each pixel is sampled at its centre and mapped to -1..1: with 48 pixels the first lies
        // at -0.98. y is turned over, so row 0 gets the top of the picture.
        for (int y = 0; y < size; ++y) {
            for (int x = 0; x < size; ++x)
                texture->SetPixel(x, y,
                    Paint(picture, (Vec2(static_cast<float>(x), static_cast<float>(size - 1 - y)) + 0.5f) * 2.0f /
                                           static_cast<float>(size) -
                                       1.0f));
        }
    }
    // Indexed by Look, so the order here must match that enum.
    constexpr Material::Kind kinds[]{Material::Kind::Transparent, Material::Kind::Unlit, Material::Kind::Glow};
    material = std::make_shared<Material>(kinds[static_cast<int>(look)], Color{1, 1, 1, opacity}, texture);
    material->order = look == Look::Bright ? 3010 : 3000; // fire shows through its own smoke
    if (dissolves) material->SetNumber("_Dissolves", 1);
    return material;
}

/// Once, not in a loop: so many at the start, with life, speed and size between two bounds.
void Burst(Particles &p, int count, Vec2 life, Vec2 speed, Vec2 size, float spread) {
    // Sets loop, duration, rate and most as well, so a caller that wants other values must assign
    // them after this call. The cap of three bursts, and never under 8, leaves room when the
    // effect plays again before the old particles are gone: 14 gives 42.
    p.loop = false;
    p.duration = 0.1f;
    p.rate = 0;
    p.firstBurst = count;
    p.most = std::max(count * 3, 8);
    p.lifeLow = life.x, p.lifeHigh = life.y;
    p.speedLow = speed.x, p.speedHigh = speed.y;
    p.sizeLow = size.x, p.sizeHigh = size.y;
    p.spread = spread;
}

// Starts from Burst with nothing at the beginning, then overwrites what differs for a steady flow.
void Stream(Particles &p, float rate, Vec2 life, Vec2 speed, Vec2 size, float spread) {
    Burst(p, 0, life, speed, size, spread);
    p.loop = true;
    p.duration = 1;
    p.rate = rate;
    // As many as can be alive at once, plus 8 to spare. The product is cut to a whole number: a
    // rate of 1.1 and a longest life of 0.9 give 0 + 8.
    p.most = static_cast<int>(rate * life.y) + 8;
}

// Without the last two arguments the particles fade to nothing and keep their size.
void Colors(Particles &p, Color low, Color high, Color end = {1, 1, 1, 0}, float endSize = 1) {
    p.colorLow = low;
    p.colorHigh = high;
    p.endColor = end;
    p.endSize = endSize;
}

// The smoke and fire kinds pass a negative gravity, which lets them rise, and a high drag, which
// stops their first rush.
void Fall(Particles &p, float gravity, float drag = 0) {
    p.gravity = gravity;
    p.drag = drag;
}

/// Long drops, sparks and stars: they show the way they fly.
void Stretch(Particles &p, float exposure) {
    p.stretched = true;
    p.exposure = exposure;
}

/// Lobes of smoke or fire. Smoke is lit from above, so it hardly turns.
void Lobes(Particles &p, std::shared_ptr<Material> material) {
    p.material = std::move(material);
    p.tilt = 28;
}

// Fills in one emitter from the helpers above. The order within a case matters: Burst and Stream
// set loop, duration, rate and most, and Lobes sets tilt, so exceptions come after them. Sizes and
// speeds are those for a size of 1; Add scales them later.
void Shape(Particles &p, Puff kind) {
    constexpr Color White{1, 1, 1}, Hot{1.3f, 1.3f, 1.3f}, Gone{1, 1, 1, 0}, Stone{0.80f, 0.77f, 0.71f},
        Brown{0.36f, 0.26f, 0.16f}, Red{0.50f, 0.02f, 0.03f}, Water{0.82f, 0.91f, 0.98f, 0.8f};
    switch (kind) {
    case Puff::MuzzleFlash:
        Burst(p, 1, {0.035f, 0.055f}, {0, 0}, {0.18f, 0.26f}, 5);
        Colors(p, White, White, White, 1.15f);
        // The flash moves with the weapon instead of staying behind in the world.
        p.inWorld = false;
        p.material = Of(Picture::Flash, Look::Bright);
        break;
    case Puff::MuzzleSmoke:
        Burst(p, 3, {0.35f, 0.7f}, {0.6f, 2}, {0.04f, 0.08f}, 12);
        Colors(p, {0.9f, 0.9f, 0.9f}, White, Gone, 3.5f);
        Fall(p, -0.03f, 4);
        Lobes(p, Of(Picture::Cloud, Look::Lit, 0.3f));
        break;
    case Puff::Shells:
        Burst(p, 1, {0.7f, 0.9f}, {1.6f, 2.4f}, {0.022f, 0.024f}, 14);
        Colors(p, {0.9f, 0.68f, 0.28f}, {0.95f, 0.75f, 0.35f}, White);
        Fall(p, 1);
        p.material = Of(Picture::Shell);
        break;

    case Puff::Hole:
        // One mark that neither moves nor spreads. Both bounds of its life are equal, so each one
        // lasts exactly 0.88.
        Burst(p, 1, {0.88f, 0.88f}, {0, 0}, {0.15f, 0.19f}, 0);
        Colors(p, White, White, {1, 1, 1, 0.7f});
        p.before = true;
        p.material = Of(Picture::Hole);
        break;
    case Puff::Cracks:
        Burst(p, 1, {0.88f, 0.88f}, {0, 0}, {0.22f, 0.28f}, 0);
        Colors(p, White, White, {1, 1, 1, 0.7f});
        p.before = true;
        p.material = Of(Picture::Cracks);
        break;
    case Puff::StoneDust:
        Burst(p, 5, {0.35f, 0.75f}, {0.4f, 2}, {0.12f, 0.22f}, 70);
        Colors(p, Stone, Stone * 0.9f, Gone, 2.4f);
        Fall(p, 0.05f, 3);
        Lobes(p, Of(Picture::Cloud, Look::Lit, 0.75f));
        break;
    case Puff::StoneChips:
        Burst(p, 8, {0.35f, 0.8f}, {1.5f, 4}, {0.015f, 0.035f}, 65);
        Colors(p, {0.5f, 0.48f, 0.45f}, {0.7f, 0.68f, 0.62f}, White);
        Fall(p, 1, 0.3f);
        p.material = Of(Picture::Chip);
        break;
    case Puff::Earth:
        Burst(p, 12, {0.4f, 0.85f}, {1, 3.4f}, {0.03f, 0.07f}, 40);
        Colors(p, Brown, {0.3f, 0.33f, 0.14f}, {1, 1, 1, 0.7f});
        Fall(p, 1, 0.4f);
        p.material = Of(Picture::Chip);
        break;
    case Puff::Splinters:
        Burst(p, 9, {0.35f, 0.8f}, {1.2f, 3.6f}, {0.02f, 0.05f}, 60);
        Colors(p, {0.62f, 0.44f, 0.24f}, {0.8f, 0.62f, 0.38f}, White);
        Fall(p, 1, 0.5f);
        p.material = Of(Picture::Chip);
        break;
    case Puff::GlassBits:
        Burst(p, 14, {0.4f, 0.85f}, {0.8f, 3}, {0.015f, 0.045f}, 75);
        Colors(p, {0.78f, 0.93f, 1, 0.9f}, {1, 1, 1, 0.8f}, {1, 1, 1, 0.6f});
        Fall(p, 1, 0.2f);
        p.material = Of(Picture::Chip);
        break;
    case Puff::Sparks:
        Burst(p, 14, {0.12f, 0.4f}, {2, 7}, {0.014f, 0.024f}, 75);
        Colors(p, Hot, White, {1, 0.6f, 0.4f}, 0.4f);
        Fall(p, 0.8f, 0.8f);
        Stretch(p, 0.035f);
        p.material = Of(Picture::Spark, Look::Bright);
        break;
    case Puff::Blood:
        Burst(p, 12, {0.22f, 0.5f}, {0.7f, 2.6f}, {0.025f, 0.06f}, 65);
        Colors(p, Red, {0.62f, 0.04f, 0.04f}, White, 0.5f);
        Fall(p, 0.9f, 1.5f);
        Stretch(p, 0.03f);
        p.material = Of(Picture::Drop);
        break;
    case Puff::TaserSparks:
        Burst(p, 10, {0.08f, 0.3f}, {0.5f, 2.5f}, {0.01f, 0.02f}, 90);
        Colors(p, {0.6f, 0.85f, 1}, {0.9f, 0.97f, 1}, {0.4f, 0.6f, 1, 0.2f});
        // Begins like a burst, then turns into a flow of 40 a second, which is why the loop, rate
        // and cap that Burst set are replaced here.
        p.loop = true;
        p.rate = 40;
        p.duration = 10;
        p.most = 40;
        Stretch(p, 0.03f);
        p.material = Of(Picture::Soft, Look::Added);
        break;

    case Puff::Fireball:
        Burst(p, 14, {0.22f, 0.52f}, {3, 13}, {1.7f, 3.2f}, 88);
        Colors(p, Hot, White, {0.9f, 0.62f, 0.5f, 0.1f}, 1.25f);
        Fall(p, -0.12f, 5);
        p.startRadius = 0.3f;
        Lobes(p, Of(Picture::Fire, Look::Bright));
        // Must follow Lobes, which would put it back to 28. Fire has no side lit from above, so
        // its lobes may lie any way round.
        p.tilt = 180;
        break;
    case Puff::BlackSmoke:
        Burst(p, 11, {0.8f, 1.9f}, {2, 10}, {1.2f, 2.3f}, 80);
        Colors(p, {0.30f, 0.28f, 0.27f}, {0.46f, 0.43f, 0.41f}, {1.3f, 1.3f, 1.3f, 0}, 1.9f);
        Fall(p, -0.12f, 2.6f);
        p.startRadius = 0.5f;
        Lobes(p, Of(Picture::Cloud, Look::Lit, 0.92f));
        break;
    case Puff::Embers:
        Burst(p, 30, {0.5f, 1.4f}, {6, 17}, {0.05f, 0.10f}, 85);
        Colors(p, Hot, White, {1, 0.5f, 0.3f}, 0.3f);
        Fall(p, 0.9f, 0.9f);
        Stretch(p, 0.04f);
        p.material = Of(Picture::Spark, Look::Bright);
        break;
    case Puff::Debris:
        Burst(p, 22, {0.9f, 2}, {5, 14}, {0.08f, 0.22f}, 65);
        Colors(p, {0.25f, 0.23f, 0.2f}, {0.48f, 0.43f, 0.36f}, White);
        Fall(p, 1, 0.25f);
        p.material = Of(Picture::Chip);
        break;
    case Puff::DustRing:
        Burst(p, 14, {0.5f, 1.0f}, {7, 15}, {0.6f, 1.2f}, 90);
        Colors(p, {0.80f, 0.74f, 0.64f}, {0.90f, 0.85f, 0.76f}, Gone, 2);
        Fall(p, 0.02f, 3.6f);
        p.startRadius = 0.6f;
        Lobes(p, Of(Picture::Cloud, Look::Lit, 0.45f));
        break;
    case Puff::WhiteFlash:
        Burst(p, 3, {0.08f, 0.16f}, {0, 0.5f}, {3, 5}, 90);
        Colors(p, White, {0.9f, 0.95f, 1}, Gone, 1.6f);
        p.material = Of(Picture::Soft, Look::Added);
        break;
    case Puff::WhiteSmoke:
        Burst(p, 16, {1.1f, 2.4f}, {1.5f, 7}, {0.8f, 1.5f}, 88);
        Colors(p, White, {0.88f, 0.90f, 0.92f}, Gone, 2.2f);
        Fall(p, -0.04f, 2.4f);
        Lobes(p, Of(Picture::Cloud, Look::Lit, 0.8f));
        break;

    case Puff::TyreSmoke: // one with every step of a skidding wheel
        // The rate is 0, so the emitter gives nothing by itself and its particles have to be asked
        // for. Stream would allow only 8 of them, hence the cap of 80 below.
        Stream(p, 0, {0.7f, 1.4f}, {0.4f, 1.2f}, {0.25f, 0.42f}, 40);
        Colors(p, {0.92f, 0.92f, 0.93f}, White, Gone, 3.2f);
        Fall(p, -0.03f, 1.2f);
        p.most = 80;
        Lobes(p, Of(Picture::Cloud, Look::Lit, 0.4f));
        break;
    case Puff::WaterJet:
        Stream(p, 140, {1.9f, 2.3f}, {25, 28}, {0.12f, 0.22f}, 1.4f);
        Colors(p, {0.86f, 0.94f, 1, 0.9f}, White, {1, 1, 1, 0.55f}, 4);
        Fall(p, 0.9f);
        Stretch(p, 0.04f);
        // The jet counts as playing from the start but lets out no water until emitting is
        // switched on.
        p.emitting = false;
        p.collides = true;
        p.material = Of(Picture::Drop);
        break;
    case Puff::WaterSpray:
        Burst(p, 0, {0.25f, 0.6f}, {1.5f, 4.5f}, {0.04f, 0.10f}, 65);
        Colors(p, Water, White, {1, 1, 1, 0.4f});
        Fall(p, 1, 0.5f);
        // No burst, but 60 a second for a quarter of a second, so about 15 drops each time it is
        // played. The cap is raised from Burst's 8 so that quick repeats can overlap.
        p.duration = 0.25f;
        p.rate = 60;
        p.most = 120;
        Stretch(p, 0.05f);
        p.material = Of(Picture::Drop);
        break;
    case Puff::Splash:
        Burst(p, 110, {0.5f, 1.1f}, {2, 8}, {0.07f, 0.18f}, 32);
        Colors(p, Water, White, {1, 1, 1, 0.4f});
        Fall(p, 1, 0.4f);
        p.startRadius = 0.5f;
        Stretch(p, 0.04f);
        p.material = Of(Picture::Drop);
        break;

    case Puff::Glint:
        Stream(p, 1.1f, {0.7f, 0.9f}, {0, 0}, {0.24f, 0.32f}, 0);
        Colors(p, White, White, Gone, 0.3f);
        p.startRadius = 0.04f;
        p.tilt = 12;
        p.material = Of(Picture::Glint, Look::Bright);
        break;
    case Puff::Count:
        break;
    }
}

/// A sound of its own each time its object is switched on, but not while it is made and put aside.
class Heard : public Component {
public:
    Ref<SoundSource> source;
    std::vector<ClipPtr> clips;

private:
    void OnEnabled() override {
        // exchange comes first so that the very first call always sets made, whatever the other
        // tests say. That call stays silent; from the second on a clip is picked, with a pitch up
        // to 6 percent off so that repeats don't sound alike.
        if (!std::exchange(made, true) || clips.empty() || !Setting(BoolSetting::Sound)) return;
        source->clip = Random::Shared().Pick(clips);
        source->pitch = Random::Shared().Real(0.94f, 1.06f);
        source->Play();
    }
    bool made = false;
};

// The lamp starts dark. Its strength is left to the PlaysAlong or FadingLight that the caller
// adds.
Light &AddLamp(SceneObject &to, Color color, float range) {
    return to.Add<Light>([&](Light &lamp) {
        lamp.color = color;
        lamp.range = range;
        lamp.strength = 0;
    });
}

// The lamp hangs 0.6 above the object on a child of its own, which also carries the component that
// fades it.
void AddFlare(SceneObject &to, Color color, float range, float strength, float seconds) {
    Light &lamp = AddLamp(to.AddChild("Light", {0, 0.6f, 0}), color, range);
    lamp.Object().Add<FadingLight>([&](FadingLight &fading) {
        fading.light = lamp;
        fading.strength = strength;
        fading.seconds = seconds;
    });
}

}

Particles &Add(SceneObject &to, Puff kind, float size) {
    return to.Add<Particles>([&](Particles &particles) {
        Shape(particles, kind);
        // Muzzle effects and the water spray wait until they are played; the others start at once.
        // This compares places in the enum, so a new Puff put before Shells would wait, too.
        particles.playing = kind > Puff::Shells && kind != Puff::WaterSpray;
        particles.sizeLow *= size;
        particles.sizeHigh *= size;
        particles.startRadius *= size;
        // The height a thrown thing reaches goes with the square of its speed. The root therefore
        // makes the spread grow in step with the size: four times the size needs only twice the
        // speed.
        const float faster = std::sqrt(size);
        particles.speedLow *= faster;
        particles.speedHigh *= faster;
    });
}

// The turn by -90 goes on a child, so that the effect points upwards while the parent keeps its
// own direction.
Particles &AddRising(SceneObject &parent, Puff kind, float size, Vec3 place) {
    return Add(parent.AddChild("Puff", place, FromAngles(-90, 0, 0)), kind, size);
}

/// The sun outshines flashes.
static float ShareSeen() { return SkyManager::Instance && !SkyManager::Instance->LightsOn() ? 0.25f : 1.0f; }

// Lets only the leader be played by hand: the others and the lamp follow from what its particles
// do. The leader and the others must be set, the light may be missing.
void PlaysAlong::OnFrame() {
    float longest = 0;
    for (const Particles::Living &one : leader->Alive())
        longest = std::max(longest, one.life);
    // What is left of a particle's life only shrinks from frame to frame, so a rise means that a
    // new one was born. If 0.02 was left and 0.05 is found now, there was another shot.
    // longestLife must be stored after this test.
    if (longest > longestLife)
        for (const Ref<Particles> &other : others)
            other->Play();
    longestLife = longest;
    if (light) light->strength = longest > 0 ? strength * ShareSeen() : 0;
}

// Starts anew each time the object is switched on, so a flare that is used again shines at full
// strength again.
void FadingLight::OnEnabled() { began = Time::Now(); }

void FadingLight::OnFrame() {
    // The square makes it drop fast and then linger. A flare of 3.2 over 0.7 seconds is at 0.8
    // after 0.35, and at 0.2 by day. seconds is a divisor and must not be 0.
    const float left = Clamp01(1 - (Time::Now() - began) / seconds);
    light->strength = strength * left * left * ShareSeen();
}

// Returns the flash, which is the one to play for a shot; smoke, shell and lamp then come along
// through PlaysAlong. Flash, lamp and that component share one object at the muzzle.
Particles &AddMuzzle(SceneObject &weapon, Vec3 muzzle, Vec3 port, float size, bool shells) {
    SceneObject &at = weapon.AddChild("Muzzle", muzzle);
    Particles &flash = Add(at, Puff::MuzzleFlash, size);
    std::vector<Ref<Particles>> others{Add(at.AddChild("Smoke"), Puff::MuzzleSmoke, size)};
    // The port has its own place and angle, sideways and up. size isn't passed on, since a shell
    // is as large on any weapon.
    if (shells) others.push_back(Add(weapon.AddChild("Port", port, FromAngles(-35, 80, 0)), Puff::Shells));
    Light &lamp = AddLamp(at, {1, 0.78f, 0.45f}, 5);
    at.Add<PlaysAlong>([&](PlaysAlong &along) {
        along.leader = flash;
        along.others = others;
        along.light = lamp;
        along.strength = 1.6f * size;
    });
    return flash;
}

// Makes a template whose parts depend on what was hit. surface is copied into the builder, because
// the reference may be gone by the time the template is built.
Template Impact(const std::string &surface) {
    return Template("Impact on " + surface, [surface](SceneObject &root) {
        // Each pair is a kind and its size. "Taser" and "Water" are compared as plain words, not
        // tags, and a surface that matches nothing is treated as stone.
        std::vector<std::pair<Puff, float>> parts;
        if (surface == tag::Character || surface == tag::Ragdoll)
            parts = {{Puff::Blood, 1}};
        else if (surface == tag::Glass)
            parts = {{Puff::GlassBits, 1}, {Puff::Cracks, 1}};
        else if (surface == tag::Car || surface == tag::Metal)
            parts = {{Puff::Sparks, 1}, {Puff::Hole, 0.6f}};
        else if (surface == tag::Wood)
            parts = {{Puff::Splinters, 1}, {Puff::Hole, 0.8f}, {Puff::StoneDust, 0.4f}};
        else if (surface == tag::Grass || surface == tag::Sand)
            parts = {{Puff::Earth, 1}, {Puff::StoneDust, 0.7f}};
        else if (surface == "Taser")
            parts = {{Puff::TaserSparks, 1}};
        else if (surface == "Water")
            parts = {{Puff::Splash, 1}};
        else
            parts = {{Puff::StoneChips, 1}, {Puff::StoneDust, 1}, {Puff::Hole, 1}};
        for (const auto &[kind, size] : parts)
            AddRising(root, kind, size);
        root.Add<SelfDisable>();

        root.Add<SoundSource>([](SoundSource &source) {
            source.nearest = 2;
            source.farthest = 45;
            source.volume = 0.7f;
        });
        // Comes after the SoundSource because it looks that up on the same object. Heard plays
        // again each time the object is switched on, so an impact that is put aside and used again
        // is heard each time.
        root.Add<Heard>([&](Heard &heard) {
            heard.source = root.Need<SoundSource>();
            heard.clips = surface == "Taser" ? std::vector{WeaponSounds::TaserHit()} : WorldSounds::Impacts(surface);
        });
    });
}

// Returns the fireball, so a caller can follow the whole explosion by it. The flare's reach grows
// with size, 16 for 1 and 32 for 2, while its strength and duration stay the same.
Particles &AddExplosion(SceneObject &to, float size) {
    Particles &ball = AddRising(to, Puff::Fireball, size);
    for (Puff kind : {Puff::BlackSmoke, Puff::Embers, Puff::Debris, Puff::DustRing})
        AddRising(to, kind, size);
    AddFlare(to, {1, 0.7f, 0.35f}, 16 * size, 3.2f, 0.7f);
    return ball;
}

// No fire here: a white flash, smoke and sparks. The flare is nearly four times as strong as that
// of an explosion of size 1 but gone sooner, after 0.45 seconds.
Particles &AddStunExplosion(SceneObject &to) {
    Particles &flash = AddRising(to, Puff::WhiteFlash);
    for (Puff kind : {Puff::WhiteSmoke, Puff::Sparks})
        AddRising(to, kind, 1.3f);
    AddFlare(to, {0.95f, 0.97f, 1}, 22, 12, 0.45f);
    return flash;
}

// Made on the first call and then handed to all, so a change to it shows on every wire that uses
// it.
std::shared_ptr<Material> WireMaterial() {
    static const auto wire = std::make_shared<Material>(Material::Kind::Transparent);
    return wire;
}

// The texture is painted once, on the first call. x runs along the track, where nothing changes,
// so 8 pixels are enough; y runs across it.
std::shared_ptr<Material> SkidMarks() {
    static const auto marks = [] {
        constexpr int Along = 8, Across = 32;
        auto texture = std::make_shared<Texture>(Along, Across, std::vector<std::uint8_t>(), true, false);
        for (int y = 0; y < Across; ++y)
            for (int x = 0; x < Along; ++x) {
                // 0 in the middle and nearly 1 at both edges. The mark fades over the outer fifth
                // on each side: the first row has (1 - 0.97) * 5, about 0.16.
                const float aside = std::abs((static_cast<float>(y) + 0.5f) * 2 / Across - 1);
                // Two rows in every eight are fainter, which gives four grooves over the 32 rows,
                // like the tread of a tyre.
                const bool groove = y % 8 < 2;
                texture->SetPixel(x, y, colors::White.WithAlpha(Clamp01((1 - aside) * 5) * (groove ? 0.45f : 1.0f)));
            }
        return std::make_shared<Material>(Material::Kind::Transparent, Color{}, texture);
    }();
    return marks;
}

}
