#pragma once

#include "engine/graphics.h"

namespace content::effects {

using namespace engine;

/// What flies, glows and blows about. All are particles along the z axis of the object that they are put on.
enum class Puff {
    // Weapons; these wait for `Play`
    MuzzleFlash,
    MuzzleSmoke,
    Shells,
    // Impacts; these begin when their object is switched on
    Hole,
    Cracks,
    StoneDust,
    StoneChips,
    Earth,
    Splinters,
    GlassBits,
    Sparks,
    Blood,
    TaserSparks,
    // Explosions; likewise
    Fireball,
    BlackSmoke,
    Embers,
    Debris,
    DustRing,
    WhiteFlash,
    WhiteSmoke,
    // Vehicles
    TyreSmoke,  // waits for `Emit`
    WaterJet,   // goes on while it emits
    WaterSpray, // waits for `Play`
    Splash,     // begins when its object is switched on
    // In houses
    Glint, // goes on
    Count
};

Particles &Add(SceneObject &to, Puff kind, float size = 1);
/// The same on a child of its own, turned so that it flies upwards.
Particles &AddRising(SceneObject &parent, Puff kind, float size = 1, Vec3 place = Zero);

/// Plays others whenever its leader does, and lights up the surroundings as long as the leader lives.
class PlaysAlong : public Component {
public:
    Ref<Particles> leader;
    std::vector<Ref<Particles>> others;
    Ref<Light> light;
    float strength = 2;

private:
    void OnFrame() override;
    float longestLife = 0;
};

/// A lamp that flares up when switched on and dies away.
class FadingLight : public Component {
public:
    Ref<Light> light;
    float strength = 4, seconds = 0.5f;

private:
    void OnEnabled() override;
    void OnFrame() override;
    float began = 0;
};

/// Flash, smoke, shell and light at a muzzle. The answer is what shots play. Shells fly from the port, to the right.
Particles &AddMuzzle(SceneObject &weapon, Vec3 muzzle, Vec3 port, float size, bool shells = true);

/// What bullets do to a surface, told by its tag; "Taser" for the taser's needles. Sound included.
Template Impact(const std::string &surface);

// The looks of explosions: fire, smoke, pieces, light. They begin when switched on; the answer is their main part.
Particles &AddExplosion(SceneObject &to, float size = 1);
Particles &AddStunExplosion(SceneObject &to);

std::shared_ptr<Material> WireMaterial(); // of the taser's wire
std::shared_ptr<Material> SkidMarks();

}
