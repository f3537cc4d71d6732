/*
 * Builds a timed fireworks show off the pier and the stand where it is offered. Each row of the
 * table becomes an object of its own, switched off at first, with an emitter for rockets, one for
 * stars, one for the trail, a light, and rules that hold delay, duration and sounds. While it
 * runs, Stars follows the living rockets and turns the end of each into a burst. The group of
 * fireworks and the shop area at the stand are tied to each other at the end, since each needs the
 * other.
 */
#include "content/holidays/fireworks_show.h"

#include "content/city/brush.h"
#include "content/city/piece_scenes.h"
#include "content/holidays/street_dress.h"
#include "content/sounds/holiday_sounds.h"
#include "core/layers.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "world/fireworks.h"

namespace content::holidays {

using namespace game;

namespace {

// Decides the motion of the stars, their number, the sounds and how long a firework lasts.
enum class Shape { Ball, Willow, Ring, Crackle };

// One row of the show; `color` and `second` are the two ends between which the stars are coloured,
// `size` scales their speed and the flash.
struct Firework {
    float delay; // seconds after the show's start; no two alike
    int rockets;
    Color color, second;
    Shape shape;
    float size = 1;
};

constexpr Color Red{1, 0.25f, 0.16f}, Gold{1, 0.72f, 0.30f}, Green{0.35f, 1, 0.40f}, Blue{0.35f, 0.55f, 1},
    Violet{0.85f, 0.40f, 1}, White{1, 0.95f, 0.88f}, Turquoise{0.25f, 0.95f, 0.9f};

// In order of delay. The gaps shrink from about 1.6 s to 0.9 s towards the finale, and a row's
// index also sets its place sideways, so a row put in between shifts those after it.
const Firework Show[]{{0, 1, Gold, White, Shape::Ball, 1.2f}, {1.6f, 2, Red, Gold, Shape::Ball},
    {3.1f, 2, Blue, White, Shape::Ball}, {4.7f, 1, Gold, Gold, Shape::Willow, 1.3f},
    {6.4f, 3, Green, White, Shape::Ring}, {8.0f, 2, Violet, Blue, Shape::Ball},
    {9.4f, 4, White, Gold, Shape::Crackle, 0.7f}, {11.2f, 2, Turquoise, White, Shape::Ring, 1.2f},
    {12.6f, 2, Red, White, Shape::Ball, 1.3f}, {14.1f, 1, Gold, Gold, Shape::Willow, 1.6f},
    {15.5f, 3, Blue, Violet, Shape::Ball}, {17.0f, 3, Green, Gold, Shape::Ball},
    {18.4f, 5, White, White, Shape::Crackle, 0.7f}, {20.0f, 2, Violet, White, Shape::Ring, 1.3f},
    {21.3f, 2, Gold, Red, Shape::Ball, 1.3f}, {22.6f, 3, Red, Blue, Shape::Ball},
    {23.8f, 3, Turquoise, Violet, Shape::Ball}, {25.0f, 2, Gold, Gold, Shape::Willow, 1.5f},
    {26.1f, 5, White, Gold, Shape::Crackle, 0.8f}, {27.2f, 5, Red, White, Shape::Ball, 1.2f},
    {28.1f, 5, Gold, Green, Shape::Ball, 1.3f}, {29.0f, 4, White, Gold, Shape::Willow, 1.8f}};

std::shared_ptr<Material> Sparkle() {
    // Made at the first call, shared by all emitters here and deliberately never deleted, so it
    // does not depend on the order of destruction at exit.
    static const auto &material = *new auto([] {
        constexpr int Size = 32;
        auto picture = std::make_shared<Texture>(Size, Size, std::vector<std::uint8_t>(), true, false);
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x) {
                const Vec2 at = (Vec2(x, y) + 0.5f) * 2.0f / static_cast<float>(Size) - 1.0f;
                // 1 in the middle, 0 at the rim. A wide faint halo is added to a hard core that
                // begins at 0.63: soft = 0.5 gives an opacity of 0.18, soft = 0.8 already 0.95.
                const float soft = Clamp01(1 - glm::length(at));
                picture->SetPixel(
                    x, y, colors::White.WithAlpha(Clamp01(soft * soft * 0.7f + Clamp01(soft * 3 - 1.9f))));
            }
        return std::make_shared<Material>(Material::Kind::Glow, colors::White, picture);
    }());
    return material;
}

// The parts may go beyond 1, as with Gold times 3, which is (3, 2.16, 0.9); the alpha stays 1.
Color Bright(Color color, float factor) { return {color.r * factor, color.g * factor, color.b * factor, 1}; }

/// Where a rocket ends, its stars begin, and light falls on the street.
class Stars : public Component {
public:
    Ref<Particles> rockets, stars, trail;
    Ref<Light> light;
    int count = 90;
    float strength = 6;

private:
    // A firework that is shown again must not begin with light left from the last time.
    void OnEnabled() override { light->strength = 0; }
    void OnLateFrame() override {
        const float frame = Time::Delta();
        // By the exponential the fading is the same at any frame rate: 9% is left after one
        // second.
        light->strength *= std::exp(-2.4f * frame);
        for (const Particles::Living &rocket : rockets->Alive()) {
            // One emitter serves all rockets of the firework: it is set to a rocket and emits at
            // once, before the next rocket moves it.
            trail->Object().SetPosition(rocket.position);
            trail->Emit(3);
            // A rocket with less life left than one frame will be missing from the living ones
            // next time, so it has to burst now. At 60 frames a second that is below 0.017 s.
            if (rocket.life >= frame) continue;
            stars->Object().SetPosition(rocket.position);
            stars->Emit(count);
            light->Object().SetPosition(rocket.position);
            // Set, not added: when several burst in one frame, the light stands at the last of
            // them with the strength of one.
            light->strength = strength;
        }
        // After the loop, so that a new flash shows in the same frame. From 2.16 the light needs
        // about 1.6 s to go out.
        light->SetEnabled(light->strength > 0.05f);
    }
};

Particles &AddParticles(SceneObject &to, int most) {
    return to.Add<Particles>([&](Particles &p) {
        p.material = Sparkle();
        p.loop = false;
        p.duration = 0.4f;
        // Nothing comes by itself; particles appear through `firstBurst` or calls of Emit.
        p.rate = 0;
        p.most = most;
    });
}

void ShapeStars(Particles &stars, const Firework &firework) {
    const float size = firework.size;
    // The values down to the first `if` are the common ones; the shapes below overwrite what
    // differs, so they must stay after them.
    stars.spread = firework.shape == Shape::Ring ? 12.0f : 180.0f;
    stars.colorLow = Bright(firework.color, 3);
    stars.colorHigh = Bright(firework.second, 3);
    stars.endColor = {1, 0.7f, 0.5f, 0};
    stars.lifeLow = 1.3f, stars.lifeHigh = 2.1f;
    stars.speedLow = 36 * size, stars.speedHigh = 42 * size; // a flower that opens and hangs
    stars.sizeLow = 1.3f, stars.sizeHigh = 2.0f;
    stars.drag = 1.5f;
    stars.gravity = 0.25f;
    stars.endSize = 0.5f;
    stars.stretched = true;
    stars.exposure = 0.26f;
    if (firework.shape == Shape::Willow) { // falls like the branches of a tree
        // Slow, long-lived and heavier, so the stars sink in long streaks instead of flying out.
        stars.lifeLow = 2.6f, stars.lifeHigh = 3.8f;
        stars.speedLow = 8 * size, stars.speedHigh = 17 * size;
        stars.gravity = 0.42f;
        stars.exposure = 0.5f;
    } else if (firework.shape == Shape::Crackle) {
        stars.lifeLow = 0.5f, stars.lifeHigh = 1.5f;
        // The wide range of speeds fills the whole ball with short sparks, where Ball keeps its
        // stars near the edge.
        stars.speedLow = 4 * size, stars.speedHigh = 32 * size;
        stars.sizeLow = 1.2f, stars.sizeHigh = 3;
        stars.exposure = 0.04f;
    } else if (firework.shape == Shape::Ring) {
        stars.spread = 180;
        // Equal speeds keep the stars equally far from the middle.
        stars.speedLow = stars.speedHigh = 40 * size;
        stars.exposure = 0.12f;
    }
}

void AddSounds(FireworksParticleSystem &rules, const Firework &firework) {
    rules.audioShot = HolidaySounds::RocketStarts();
    switch (firework.shape) {
    case Shape::Crackle:
        rules.audioExplosion = {HolidaySounds::RocketCrackles()};
        break;
    case Shape::Willow: // the largest roll over the city
        rules.audioExplosion = {HolidaySounds::RocketBursts(Burst::Willow), HolidaySounds::RocketEcho()};
        rules.explosionDisposeTimer = 4.5f;
        break;
    default:
        rules.audioExplosion = {HolidaySounds::RocketBursts(Burst::Boom), HolidaySounds::RocketBursts(Burst::Bang)};
    }
}

FireworksParticleSystem &AddFirework(SceneObject &show, const Firework &firework, int number) {
    // Five places 5 m apart, used in turn: numbers 0 to 4 stand at -10, -5, 0, 5 and 10, number 5
    // at -10 again.
    const float aside = static_cast<float>(number % 5 - 2) * 5;
    SceneObject &object = show.AddChild("Firework", {aside, 0, 0}, FromAngles(-90, 0, 0)); // upwards
    // Off before its components are added, so that none begins during the building.
    object.SetActive(false);
    Particles &rockets = AddParticles(object, 12);
    rockets.firstBurst = firework.rockets;
    // Several rockets start apart, lean further and differ more in life, so that their bursts do
    // not fall on one spot and moment.
    rockets.startRadius = firework.rockets > 1 ? 6.0f : 0.5f;
    rockets.spread = firework.rockets > 1 ? 17.0f : 5.0f;
    rockets.lifeLow = 1.9f, rockets.lifeHigh = firework.rockets > 1 ? 2.5f : 2.1f;
    rockets.speedLow = 38, rockets.speedHigh = 42;
    rockets.gravity = 0.6f;
    rockets.sizeLow = rockets.sizeHigh = 1.6f;
    rockets.colorLow = rockets.colorHigh = Bright(Gold, 2);
    rockets.endColor = colors::White;

    Stars &burst = object.Add<Stars>();
    burst.rockets = rockets;
    burst.count = firework.shape == Shape::Crackle ? 70 : 150;
    burst.strength = 1.8f * firework.size;
    // Room for all rockets bursting together: 5 with 150 stars each need 750 and get 760. `count`
    // must be set before this.
    burst.stars = AddParticles(object.AddChild("Stars"), burst.count * firework.rockets + 10);
    ShapeStars(*burst.stars, firework);
    burst.trail = AddParticles(object.AddChild("Trail"), 400);
    Particles &trail = *burst.trail;
    trail.spread = 180;
    trail.speedLow = 0, trail.speedHigh = 1.5f;
    trail.lifeLow = 0.3f, trail.lifeHigh = 0.7f;
    trail.sizeLow = 0.5f, trail.sizeHigh = 1.1f;
    trail.gravity = 0.2f;
    trail.colorLow = trail.colorHigh = Bright(Gold, 1.4f);
    burst.light = object.AddChild("Flash").Add<Light>([&](Light &light) {
        light.color = firework.color;
        light.range = 170;
        light.strength = 0;
    });

    FireworksParticleSystem &rules = object.Add<FireworksParticleSystem>();
    rules.particleSystem = rockets;
    rules.startDelayTime = firework.delay;
    // The longest rocket and star lives together are 2.5 + 2.1 = 4.6 s, for a willow 2.5 + 3.8 =
    // 6.3 s; whoever lengthens them must raise this too.
    rules.totalDurationTime = firework.shape == Shape::Willow ? 7.0f : 5.5f; // until the last star is out
    AddSounds(rules, firework);
    return rules;
}

Template Source(const char *name, float nearest) {
    // `nearest` is captured by value, because the template makes its objects after this function
    // has returned.
    return Template(name, [nearest](SceneObject &object) {
        object.Add<SoundSource>([&](SoundSource &source) {
            source.nearest = nearest;
            source.farthest = 900;
        });
    });
}

/// A wooden stand full of rockets.
void DrawStand(SceneObject &stand) {
    auto shapes = std::make_shared<Mesh>(), lights = std::make_shared<Mesh>();
    city::Brush brush{*shapes};
    constexpr Color wood{0.60f, 0.42f, 0.27f}, awning{0.80f, 0.14f, 0.14f}, cloth{0.95f, 0.95f, 0.95f};
    // `middle` and `half` are x and z on the ground, `low` and `high` are heights.
    const auto box = [&](Vec2 middle, Vec2 half, float low, float high, Color color) {
        brush.Box({middle, {1, 0}, half}, low, high, color, true, true);
    };
    box({0, 0}, {1.5f, 0.45f}, 0, 0.95f, wood);
    for (float x : {-1.45f, 1.45f})
        for (float z : {-0.4f, 1.1f})
            box({x, z}, {0.05f, 0.05f}, 0, 2.3f, wood);
    // Six stripes of 0.54 m side by side, from -1.62 to 1.62, so the awning juts out a little over
    // the posts.
    for (int stripe = 0; stripe < 6; ++stripe)
        box({-1.35f + 0.54f * static_cast<float>(stripe), 0.35f}, {0.27f, 0.95f}, 2.3f, 2.38f,
            stripe % 2 ? cloth : awning);
    constexpr Color paints[]{{0.9f, 0.2f, 0.2f}, {0.95f, 0.75f, 0.2f}, {0.2f, 0.55f, 0.9f}, {0.3f, 0.75f, 0.35f}};
    for (int i = 0; i < 9; ++i) {
        const Vec3 foot(-1.2f + 0.3f * static_cast<float>(i), 0.95f, i % 2 ? 0.12f : -0.12f);
        brush.Post(foot, 0.42f, 0.05f, 5, paints[i % 4]);
        // The tip stands on the body, narrows to 0.01 and takes the next paint, so it differs from
        // the body in colour.
        brush.Post(foot + Up * 0.42f, 0.14f, 0.07f, 5, paints[(i + 1) % 4], 0.01f);
    }
    stand.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = shapes;
        renderer.materials = {city::CityMaterial()};
    });
    stand.AddChild("Lamp", {0, 2.2f, -0.3f}).Add<Light>([](Light &light) {
        light.color = {1, 0.85f, 0.6f};
        light.range = 6;
    });
    SceneObject &counter = stand.AddChild("Counter");
    counter.SetLayer(layer::Default);
    // Covers the table alone, from the ground to 1 m; posts, awning and rockets get no collider
    // here.
    counter.Add<BoxCollider>().Set({0, 0.5f, 0}, {3, 1, 0.9f});
}

}

SceneObject &MakeFireworks(SceneObject &parent) {
    const Vec2 place = city::ThePlan().fireworks;
    const city::PierPlan &pier = city::ThePlan().pier;
    // 12 m beyond the pier's end, so that the rockets rise over the water.
    const Vec2 launch = pier.from + pier.out * (pier.length + 12); // off the pier's head
    SceneObject &show = parent.AddChild("Fireworks show", {launch.x, 1, launch.y});
    FireworksGroup &group = show.Add<FireworksGroup>([](FireworksGroup &rules) {
        rules.shootSoundTemplate = Source("Rocket starts", 60);
        rules.explosionSoundTemplate = Source("Rocket bursts", 120);
        rules.SetEnabled(false);
    });
    int number = 0;
    for (const Firework &firework : Show)
        group.fireworks.emplace_back(AddFirework(show, firework, number++));

    SceneObject &stand =
        parent.AddChild("Fireworks stand", city::OnGround(place, city::TheCity().HeightAt(place)), FromAngles(0, 0, 0));
    DrawStand(stand);
    // The trigger reaches from 4.5 m before the stand to 0.5 m behind its middle, which takes in
    // whoever stands at the counter.
    SceneObject &area = stand.AddChild("Fireworks shop", {0, 1, -2});
    area.SetLayer(layer::Trigger);
    area.Add<BoxCollider>([](BoxCollider &box) {
        box.Set(Zero, {5, 3, 5});
        box.SetTrigger(true);
    });
    FloatingFireworksShopArea &shop = area.Add<FloatingFireworksShopArea>();
    shop.fireworks = group;
    shop.floatingLocation = stand.AddChild("Offer", {0, 2.0f, 0});
    // The group exists before the shop, so this way back can be set only here.
    group.floatingShopArea = shop;
    return stand;
}

}
