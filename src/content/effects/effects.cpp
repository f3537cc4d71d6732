#include "content/effects/effects.h"

#include "content/sounds/weapon_sounds.h"
#include "content/sounds/world_sounds.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "world/sky_manager.h"
#include "world/small_components.h"

namespace content::effects {

namespace {

enum class Picture { Soft, Cloud, Flash, Streak, Drop, Chip, Ring, Hole, Shell, Count };

/// Soft noise between 0 and 1.
float Noise(Vec2 at, int seed) {
    const auto value = [seed](int x, int y) {
        std::uint32_t mix = static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(y) * 668265263u +
                            static_cast<std::uint32_t>(seed) * 69069u;
        mix = (mix ^ (mix >> 13)) * 1274126177u;
        return static_cast<float>((mix ^ (mix >> 16)) & 0xffff) / 65535.0f;
    };
    const Vec2 cell = glm::floor(at);
    Vec2 t = at - cell;
    t = t * t * (3.0f - 2.0f * t);
    const int x = static_cast<int>(cell.x), y = static_cast<int>(cell.y);
    return LerpUnclamped(LerpUnclamped(value(x, y), value(x + 1, y), t.x),
        LerpUnclamped(value(x, y + 1), value(x + 1, y + 1), t.x), t.y);
}

float Billows(Vec2 at, int seed) {
    return Noise(at * 2.2f, seed) * 0.55f + Noise(at * 4.7f, seed + 1) * 0.3f + Noise(at * 10.0f, seed + 2) * 0.15f;
}

Color Paint(Picture picture, Vec2 at) {
    const float away = glm::length(at), soft = Clamp01(1 - away);
    switch (picture) {
    case Picture::Soft:
        return Color{}.WithAlpha(soft * soft * (3 - 2 * soft));
    case Picture::Cloud: {
        const float thick = Billows(at + 5.0f, 3), edge = Clamp01((1 - away) * 2.2f - (1 - thick) * 0.9f);
        const float light =
            0.72f + 0.34f * (Billows(at + Vec2(5.12f, 4.88f), 3) - thick) * 3 + 0.12f * at.y; // lit from the upper left
        return Color{light, light, light}.WithAlpha(edge * (0.55f + 0.45f * thick));
    }
    case Picture::Flash: {
        const float angle = std::atan2(at.y, at.x), rays = 0.42f +
                                                           0.3f * std::pow(std::abs(std::cos(angle * 2.5f)), 5.0f) +
                                                           0.22f * std::pow(std::abs(std::cos(angle * 3.5f + 1)), 9.0f);
        const float glow = std::pow(Clamp01(1 - away / rays), 0.8f), core = std::pow(Clamp01(1 - away / 0.34f), 1.2f);
        return {1, 0.72f + 0.28f * core, 0.3f + 0.7f * core, Clamp01(glow + core)};
    }
    case Picture::Streak:
        return Color{}.WithAlpha(
            std::pow(Clamp01(1 - std::abs(at.x) * 3.2f), 1.5f) * Clamp01((1 - std::abs(at.y)) * 2));
    case Picture::Drop:
        return Color{}.WithAlpha(Clamp01((0.72f + 0.2f * Noise(at * 3.0f + 9.0f, 4) - away) * 9));
    case Picture::Chip: {
        const Vec2 off = glm::abs(at * Vec2(1, 1.5f) + Vec2(at.y * 0.4f, 0));
        return Color{}.WithAlpha(Clamp01((0.8f - off.x - off.y) * 12));
    }
    case Picture::Ring:
        return Color{}.WithAlpha(Clamp01(1 - std::abs(away - 0.76f) * 5) * (0.5f + 0.5f * Billows(at + 2.0f, 8)));
    case Picture::Hole: {
        const float rough = away + 0.14f * (Noise(at * 5.0f + 4.0f, 6) - 0.5f);
        const float chipped = Clamp01((rough - 0.34f) * 9); // pale where the plaster has come off around it
        return Lerp(Color{0.05f, 0.045f, 0.04f}, Color{0.74f, 0.71f, 0.66f}, chipped)
            .WithAlpha(Clamp01((0.62f - rough) * 9) * (1 - 0.35f * chipped));
    }
    case Picture::Shell:
        return Color{1, 1, 1, std::abs(at.x) < 0.3f && std::abs(at.y) < 0.86f ? 1.0f : 0.0f} *
               (0.75f + 0.25f * Clamp01(1 - std::abs(at.x + 0.1f) * 5));
    case Picture::Count:
        break;
    }
    return {};
}

std::shared_ptr<Material> Of(Picture picture, bool glows) {
    static std::map<std::pair<Picture, bool>, std::shared_ptr<Material>> made;
    std::shared_ptr<Material> &material = made[{picture, glows}];
    if (material) return material;
    const int size = picture == Picture::Cloud || picture == Picture::Flash ? 96 : 48;
    auto texture = std::make_shared<Texture>(size, size, std::vector<std::uint8_t>(), true, false);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x)
            texture->SetPixel(x, y,
                Paint(picture, (Vec2(static_cast<float>(x), static_cast<float>(size - 1 - y)) + 0.5f) * 2.0f /
                                       static_cast<float>(size) -
                                   1.0f));
    }
    material = std::make_shared<Material>(glows ? Material::Kind::Glow : Material::Kind::Transparent, Color{}, texture);
    return material;
}

/// Once, not in a loop: so many at the start, with life, speed and size between two bounds.
void Burst(Particles &p, int count, Vec2 life, Vec2 speed, Vec2 size, float spread) {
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

void Stream(Particles &p, float rate, Vec2 life, Vec2 speed, Vec2 size, float spread) {
    Burst(p, 0, life, speed, size, spread);
    p.loop = true;
    p.duration = 1;
    p.rate = rate;
    p.most = static_cast<int>(rate * life.y) + 8;
}

void Colors(Particles &p, Color low, Color high, Color end = {1, 1, 1, 0}, float endSize = 1) {
    p.colorLow = low;
    p.colorHigh = high;
    p.endColor = end;
    p.endSize = endSize;
}

void Fall(Particles &p, float gravity, float drag = 0) {
    p.gravity = gravity;
    p.drag = drag;
}

void Shape(Particles &p, Puff kind) {
    constexpr Color Stone{0.72f, 0.69f, 0.64f, 0.75f}, Brown{0.36f, 0.26f, 0.16f}, Flame{1, 0.62f, 0.2f},
        White{0.94f, 0.95f, 0.96f, 0.6f}, Red{0.45f, 0.03f, 0.03f, 0.85f}, Water{0.82f, 0.91f, 0.98f, 0.55f};
    switch (kind) {
    case Puff::MuzzleFlash:
        Burst(p, 2, {0.035f, 0.055f}, {0, 0.4f}, {0.16f, 0.26f}, 5);
        Colors(p, {1, 0.9f, 0.75f}, {1, 0.75f, 0.45f}, {1, 0.7f, 0.4f, 0.5f}, 1.3f);
        p.inWorld = false;
        p.material = Of(Picture::Flash, true);
        break;
    case Puff::MuzzleSmoke:
        Burst(p, 3, {0.35f, 0.7f}, {0.6f, 2}, {0.04f, 0.08f}, 12);
        Colors(p, {0.8f, 0.8f, 0.8f, 0.22f}, {0.9f, 0.9f, 0.9f, 0.3f}, {1, 1, 1, 0}, 4);
        Fall(p, -0.03f, 4);
        p.material = Of(Picture::Cloud, false);
        break;
    case Puff::Shells:
        Burst(p, 1, {0.7f, 0.9f}, {1.6f, 2.4f}, {0.022f, 0.024f}, 14);
        Colors(p, {0.9f, 0.68f, 0.28f}, {0.95f, 0.75f, 0.35f}, {1, 1, 1, 1});
        Fall(p, 1);
        p.material = Of(Picture::Shell, false);
        break;

    case Puff::Hole:
        Burst(p, 1, {0.88f, 0.88f}, {0, 0}, {0.15f, 0.19f}, 0);
        Colors(p, {1, 1, 1}, {1, 1, 1}, {1, 1, 1, 0.7f});
        p.before = true;
        p.material = Of(Picture::Hole, false);
        break;
    case Puff::StoneDust:
        Burst(p, 7, {0.4f, 0.85f}, {0.4f, 2}, {0.14f, 0.26f}, 70);
        Colors(p, Stone, Stone * 0.85f, {1, 1, 1, 0}, 3.2f);
        Fall(p, 0.05f, 3);
        p.material = Of(Picture::Cloud, false);
        break;
    case Puff::StoneChips:
        Burst(p, 8, {0.35f, 0.8f}, {1.5f, 4}, {0.015f, 0.035f}, 65);
        Colors(p, {0.5f, 0.48f, 0.45f}, {0.7f, 0.68f, 0.62f}, {1, 1, 1, 1});
        Fall(p, 1, 0.3f);
        p.material = Of(Picture::Chip, false);
        break;
    case Puff::Earth:
        Burst(p, 12, {0.4f, 0.85f}, {1, 3.4f}, {0.03f, 0.07f}, 40);
        Colors(p, Brown, {0.3f, 0.33f, 0.14f}, {1, 1, 1, 0.7f});
        Fall(p, 1, 0.4f);
        p.material = Of(Picture::Chip, false);
        break;
    case Puff::Splinters:
        Burst(p, 9, {0.35f, 0.8f}, {1.2f, 3.6f}, {0.02f, 0.05f}, 60);
        Colors(p, {0.62f, 0.44f, 0.24f}, {0.8f, 0.62f, 0.38f}, {1, 1, 1, 1});
        Fall(p, 1, 0.5f);
        p.material = Of(Picture::Chip, false);
        break;
    case Puff::GlassBits:
        Burst(p, 14, {0.4f, 0.85f}, {0.8f, 3}, {0.015f, 0.045f}, 75);
        Colors(p, {0.78f, 0.93f, 1, 0.9f}, {1, 1, 1, 0.8f}, {1, 1, 1, 0.6f});
        Fall(p, 1, 0.2f);
        p.material = Of(Picture::Chip, false);
        break;
    case Puff::Sparks:
        Burst(p, 12, {0.12f, 0.4f}, {2, 7}, {0.012f, 0.022f}, 75);
        Colors(p, {1, 0.85f, 0.45f}, {1, 0.65f, 0.25f}, {1, 0.4f, 0.2f, 0.2f});
        Fall(p, 0.8f, 0.8f);
        p.stretched = true;
        p.material = Of(Picture::Streak, true);
        break;
    case Puff::Blood:
        Burst(p, 5, {0.22f, 0.45f}, {0.2f, 1}, {0.05f, 0.1f}, 60);
        Colors(p, Red, {0.55f, 0.05f, 0.04f, 0.7f}, {1, 1, 1, 0}, 2.2f);
        Fall(p, 0.4f, 3);
        p.material = Of(Picture::Cloud, false);
        break;
    case Puff::TaserSparks:
        Burst(p, 10, {0.08f, 0.3f}, {0.5f, 2.5f}, {0.01f, 0.02f}, 90);
        Colors(p, {0.6f, 0.85f, 1}, {0.9f, 0.97f, 1}, {0.4f, 0.6f, 1, 0.2f});
        p.loop = true;
        p.rate = 40;
        p.duration = 10;
        p.most = 40;
        p.stretched = true;
        p.material = Of(Picture::Streak, true);
        break;

    case Puff::Fireball:
        Burst(p, 26, {0.3f, 0.7f}, {3, 15}, {1.6f, 3}, 88);
        Colors(p, {1, 0.85f, 0.5f}, Flame, {1, 0.25f, 0.08f, 0}, 2.2f);
        Fall(p, -0.12f, 4);
        p.startRadius = 0.3f;
        p.material = Of(Picture::Cloud, true);
        break;
    case Puff::BlackSmoke:
        Burst(p, 24, {1.4f, 2.9f}, {2, 11}, {1.6f, 3}, 80);
        Colors(p, {0.2f, 0.19f, 0.18f, 0.8f}, {0.36f, 0.34f, 0.32f, 0.7f}, {1.2f, 1.2f, 1.2f, 0}, 2.8f);
        Fall(p, -0.1f, 2.4f);
        p.startRadius = 0.5f;
        p.material = Of(Picture::Cloud, false);
        break;
    case Puff::Embers:
        Burst(p, 40, {0.5f, 1.5f}, {5, 16}, {0.03f, 0.07f}, 85);
        Colors(p, {1, 0.8f, 0.4f}, Flame, {1, 0.3f, 0.1f, 0});
        Fall(p, 0.9f, 0.9f);
        p.stretched = true;
        p.material = Of(Picture::Streak, true);
        break;
    case Puff::Debris:
        Burst(p, 30, {0.9f, 2}, {5, 14}, {0.08f, 0.22f}, 65);
        Colors(p, {0.25f, 0.23f, 0.2f}, {0.48f, 0.43f, 0.36f}, {1, 1, 1, 1});
        Fall(p, 1, 0.25f);
        p.material = Of(Picture::Chip, false);
        break;
    case Puff::DustRing:
        Burst(p, 26, {0.8f, 1.6f}, {7, 15}, {1, 1.8f}, 90);
        Colors(p, {0.72f, 0.66f, 0.56f, 0.45f}, {0.8f, 0.75f, 0.66f, 0.3f}, {1, 1, 1, 0}, 2.4f);
        Fall(p, 0.02f, 3.2f);
        p.startRadius = 0.6f;
        p.material = Of(Picture::Cloud, false);
        break;
    case Puff::WhiteFlash:
        Burst(p, 3, {0.08f, 0.16f}, {0, 0.5f}, {3, 5}, 90);
        Colors(p, {1, 1, 1}, {0.9f, 0.95f, 1}, {1, 1, 1, 0}, 1.6f);
        p.material = Of(Picture::Soft, true);
        break;
    case Puff::WhiteSmoke:
        Burst(p, 20, {1.2f, 2.6f}, {1.5f, 7}, {1, 1.8f}, 88);
        Colors(p, White, {0.8f, 0.82f, 0.84f, 0.45f}, {1, 1, 1, 0}, 2.8f);
        Fall(p, -0.04f, 2.4f);
        p.material = Of(Picture::Cloud, false);
        break;

    case Puff::Exhaust:
        Stream(p, 14, {0.5f, 1}, {0.5f, 1.1f}, {0.07f, 0.12f}, 9);
        Colors(p, {0.75f, 0.76f, 0.78f, 0.2f}, {0.85f, 0.85f, 0.86f, 0.28f}, {1, 1, 1, 0}, 4);
        Fall(p, -0.04f, 1.4f);
        p.material = Of(Picture::Cloud, false);
        break;
    case Puff::EngineSmoke:
        Stream(p, 16, {1.2f, 2.2f}, {0.9f, 1.8f}, {0.25f, 0.45f}, 14);
        Colors(p, {0.18f, 0.18f, 0.19f, 0.6f}, {0.34f, 0.34f, 0.35f, 0.5f}, {1.3f, 1.3f, 1.3f, 0}, 4);
        Fall(p, -0.08f, 0.6f);
        p.material = Of(Picture::Cloud, false);
        break;
    case Puff::TyreSmoke:
        Stream(p, 30, {0.8f, 1.6f}, {0.4f, 1.3f}, {0.25f, 0.45f}, 38);
        Colors(p, {0.86f, 0.87f, 0.88f, 0.3f}, {0.95f, 0.95f, 0.96f, 0.42f}, {1, 1, 1, 0}, 4.5f);
        Fall(p, -0.03f, 1.2f);
        p.material = Of(Picture::Cloud, false);
        break;
    case Puff::RotorDust:
        Stream(p, 55, {0.9f, 1.7f}, {5, 9}, {0.8f, 1.5f}, 90);
        Colors(p, {0.75f, 0.69f, 0.58f, 0.16f}, {0.82f, 0.78f, 0.7f, 0.26f}, {1, 1, 1, 0}, 2.6f);
        Fall(p, 0, 1.3f);
        p.startRadius = 2.5f;
        p.material = Of(Picture::Cloud, false);
        break;
    case Puff::WaterJet:
        Stream(p, 130, {1.1f, 1.5f}, {21, 25}, {0.12f, 0.22f}, 1.6f);
        Colors(p, Water, {1, 1, 1, 0.7f}, {1, 1, 1, 0.1f}, 5);
        Fall(p, 0.9f, 0.25f);
        p.stretched = true;
        p.collides = true;
        p.material = Of(Picture::Soft, false);
        break;
    case Puff::WaterSpray:
        Stream(p, 45, {0.3f, 0.6f}, {1, 3.5f}, {0.08f, 0.2f}, 55);
        Colors(p, Water, {1, 1, 1, 0.6f}, {1, 1, 1, 0}, 2.5f);
        Fall(p, 0.8f, 0.8f);
        p.material = Of(Picture::Drop, false);
        break;
    case Puff::Splash:
        Burst(p, 42, {0.5f, 1.1f}, {2.5f, 7}, {0.1f, 0.3f}, 34);
        Colors(p, Water, {1, 1, 1, 0.8f}, {1, 1, 1, 0}, 2);
        Fall(p, 1, 0.3f);
        p.startRadius = 0.5f;
        p.material = Of(Picture::Drop, false);
        break;
    case Puff::Fire:
        Stream(p, 26, {0.45f, 0.9f}, {1, 2.2f}, {0.4f, 0.8f}, 14);
        Colors(p, {1, 0.75f, 0.35f}, Flame, {1, 0.2f, 0.05f, 0}, 0.5f);
        Fall(p, -0.1f, 0.5f);
        p.startRadius = 0.25f;
        p.material = Of(Picture::Cloud, true);
        break;
    case Puff::Count:
        break;
    }
}

/// A sound of its own each time its object is switched on.
class Heard : public Component {
public:
    Ref<SoundSource> source;
    std::vector<ClipPtr> clips;

private:
    void OnEnabled() override {
        const Ref<PlayerData> &data = PlayerData::Instance;
        if (clips.empty() || (data && !data->GetBoolSetting(BoolSetting::Sound))) return;
        source->clip = Random::Shared().Pick(clips);
        source->pitch = Random::Shared().Real(0.94f, 1.06f);
        source->Play();
    }
};

Light &AddLamp(SceneObject &to, Color color, float range) {
    return to.Add<Light>([&](Light &lamp) {
        lamp.color = color;
        lamp.range = range;
        lamp.strength = 0;
    });
}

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
        particles.playing = kind > Puff::Shells;
        particles.sizeLow *= size;
        particles.sizeHigh *= size;
        particles.startRadius *= size;
        const float faster = std::sqrt(size);
        particles.speedLow *= faster;
        particles.speedHigh *= faster;
    });
}

Particles &AddRising(SceneObject &parent, Puff kind, float size, Vec3 place) {
    return Add(parent.AddChild("Puff", place, FromAngles(-90, 0, 0)), kind, size);
}

void PlaysAlong::OnFrame() {
    float longest = 0;
    for (const Particles::Living &one : leader->Alive())
        longest = std::max(longest, one.life);
    if (longest > longestLife)
        for (const Ref<Particles> &other : others)
            other->Play();
    longestLife = longest;
    const bool dark = !SkyManager::Instance || SkyManager::Instance->LightsOn();
    if (light) light->strength = longest > 0 ? strength * (dark ? 1.0f : 0.25f) : 0; // the sun outshines it
}

void FadingLight::OnEnabled() { began = Time::Now(); }

void FadingLight::OnFrame() {
    const float left = Clamp01(1 - (Time::Now() - began) / seconds);
    light->strength = strength * left * left;
}

Particles &AddMuzzle(SceneObject &weapon, Vec3 muzzle, Vec3 port, float size, bool shells) {
    SceneObject &at = weapon.AddChild("Muzzle", muzzle);
    Particles &flash = Add(at, Puff::MuzzleFlash, size);
    std::vector<Ref<Particles>> others{Add(at.AddChild("Smoke"), Puff::MuzzleSmoke, size)};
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

Template Impact(const std::string &surface) {
    return Template("Impact on " + surface, [surface](SceneObject &root) {
        std::vector<std::pair<Puff, float>> parts;
        if (surface == tag::Character || surface == tag::Ragdoll)
            parts = {{Puff::Blood, 1}};
        else if (surface == tag::Glass)
            parts = {{Puff::GlassBits, 1}, {Puff::Hole, 0.7f}};
        else if (surface == tag::Car || surface == tag::Metal)
            parts = {{Puff::Sparks, 1}, {Puff::Hole, 0.6f}};
        else if (surface == tag::Wood)
            parts = {{Puff::Splinters, 1}, {Puff::Hole, 0.8f}, {Puff::StoneDust, 0.4f}};
        else if (surface == tag::Grass || surface == tag::Sand)
            parts = {{Puff::Earth, 1}, {Puff::StoneDust, 0.7f}};
        else if (surface == "Taser")
            parts = {{Puff::TaserSparks, 1}};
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
        root.Add<Heard>([&](Heard &heard) {
            heard.source = root.Need<SoundSource>();
            heard.clips = surface == "Taser" ? std::vector{WeaponSounds::TaserHit()} : WorldSounds::Impacts(surface);
        });
    });
}

Particles &AddExplosion(SceneObject &to, float size) {
    Particles &ball = AddRising(to, Puff::Fireball, size);
    for (Puff kind : {Puff::BlackSmoke, Puff::Embers, Puff::Debris, Puff::DustRing})
        AddRising(to, kind, size);
    AddFlare(to, {1, 0.7f, 0.35f}, 16 * size, 7, 0.7f);
    return ball;
}

Particles &AddStunExplosion(SceneObject &to) {
    Particles &flash = AddRising(to, Puff::WhiteFlash);
    for (Puff kind : {Puff::WhiteSmoke, Puff::Sparks})
        AddRising(to, kind, 1.3f);
    AddFlare(to, {0.95f, 0.97f, 1}, 22, 12, 0.45f);
    return flash;
}

std::shared_ptr<Material> WireMaterial() {
    static const auto wire = std::make_shared<Material>(Material::Kind::Transparent);
    return wire;
}

std::shared_ptr<Material> SkidMarks() {
    static const auto marks = [] {
        auto texture = std::make_shared<Texture>(32, 64);
        for (int y = 0; y < 64; ++y) {
            for (int x = 0; x < 32; ++x) {
                const float across = std::abs((static_cast<float>(x) + 0.5f) / 16 - 1),
                            tread = x % 8 < 2 ? 0.55f : 1.0f;
                texture->SetPixel(x, y,
                    {0.05f, 0.05f, 0.055f,
                        0.75f * tread * Clamp01((1 - across) * 5) *
                            (0.7f + 0.3f * Noise({static_cast<float>(x) * 0.4f, static_cast<float>(y) * 0.2f}, 3))});
            }
        }
        return std::make_shared<Material>(Material::Kind::Transparent, Color{}, texture);
    }();
    return marks;
}

}
