/*
 * Builds the lamps, signals, benches and boxes of the street as live objects that a car can knock
 * over. PlaceBreakable gives each a collider, a body and a LightHitDestroy that knows its range in
 * the combined mesh, and hands its lamp to NightLamps, which follows the sky's switch.
 * BreakEffects prepares one template of flying pieces per kind. The table of kinds ties this
 * together: its index is cast to both Thing and DestructiblePropType, so the three orders must
 * agree.
 */
#include "content/city/street_objects.h"

#include "content/city/brush.h"
#include "content/city/piece_scenes.h"
#include "content/sounds/street_sounds.h"
#include "content/vehicles/vehicle_sounds.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "traffic/traffic_light.h"
#include "world/lightmaps.h"
#include "world/map_streamer.h"
#include "world/sky_manager.h"
#include "world/small_components.h"

#include <array>

namespace content::city {

using namespace game;

namespace {

struct Kind {
    const char *name;
    Vec3 size;      // metres
    Vec3 light;     // where its lamp shines
    float strength; // none: 0
    float mass;     // kilograms that a car feels when it breaks
};
// Indexed by the value of Thing, so an entry's position matters. A value of nine or more makes
// at() throw in KindOf.
constexpr std::array<Kind, 9> kinds{{{"Street light 1", {0.24f, 6.6f, 0.24f}, {0, 6.1f, 1.7f}, 2.1f, 110},
    {"Street light 2", {0.24f, 3.9f, 0.24f}, {0, 3.6f, 0.5f}, 1.35f, 70},
    {"Street light 3", {0.24f, 4.6f, 0.24f}, {0, 4.3f, 0.7f}, 1.4f, 80},
    {"Traffic light", {0.24f, 3.7f, 0.24f}, {-0.9f, 5.2f, 0}, 1.5f, 90}, {"Bench", {1.8f, 0.95f, 0.6f}, {}, 0, 60},
    {"Mail box", {0.48f, 1.3f, 0.4f}, {}, 0, 50}, {"Phone cabin", {1, 2.4f, 1}, {}, 0, 120},
    {"Trash can blue", {0.6f, 0.95f, 0.6f}, {}, 0, 30}, {"Trash can red", {0.6f, 0.95f, 0.6f}, {}, 0, 30}}};

const Kind &KindOf(Thing thing) { return kinds.at(static_cast<std::size_t>(thing)); }

/// The lamps that can be lit, before the dark ones of the post.
struct Lamp {
    const char *name;
    // A pointer to member lets AddSignal fill greenLight, yellowLight and redLight in one loop.
    Ref<SceneObject> TrafficLight::*place;
    Color color;
    Glow glow;
    float height;
};
const std::array<Lamp, 3> lamps{{{"Green", &TrafficLight::greenLight, {0.25f, 1.9f, 0.75f}, Glow::Green, 2.68f},
    {"Yellow", &TrafficLight::yellowLight, {1.9f, 1.25f, 0.15f}, Glow::Gold, 3.00f},
    {"Red", &TrafficLight::redLight, {1.95f, 0.30f, 0.18f}, Glow::Red, 3.32f}}};

// Built on the first call and shared by the signals. The array is allocated and kept for good, so
// no destructor runs for it at exit.
std::shared_ptr<Mesh> LampMesh(std::size_t which) {
    static const auto &meshes = *new auto([] {
        std::array<std::shared_ptr<Mesh>, lamps.size()> made;
        for (std::size_t i = 0; i < lamps.size(); i++) {
            made[i] = std::make_shared<Mesh>();
            // Each box runs from height - 0.01 to height + 0.26: green from 2.67 to 2.94, yellow
            // from 2.99, so 0.05 m stays between them.
            Brush{*made[i]}.Box(
                {{0, 0.25f}, {1, 0}, {0.12f, 0.02f}}, lamps[i].height - 0.01f, lamps[i].height + 0.26f, lamps[i].color);
            // Every corner gets the same place, so the lamp shows one even spot of the Lamp band.
            for (Vec2 &place : made[i]->places)
                place = {GlowAt(lamps[i].glow), BandOf(Row::Lamp).At(0.5f)};
        }
        return made;
    }());
    return meshes[which];
}

// Needs a thing with a junction. destroyInfo is left for PlaceBreakable to fill, since the
// breakable is made after the signal and points to it.
TrafficLight &AddSignal(SceneObject &object, const PlacedThing &thing) {
    SceneObject &lights = object.AddChild("Lights");
    return object.Add<TrafficLight>([&](TrafficLight &signal) {
        signal.lights = lights;
        signal.intersectionId = thing.junction;
        signal.nearestCheckpoint = thing.checkpoint;
        signal.waitClip = StreetSounds::CrossingWait();
        signal.walkClip = StreetSounds::CrossingWalk();
        signal.walkers = object.AddChild("Crossing signal", Up).Add<SoundSource>([](SoundSource &source) {
            source.loop = source.linear = true;
            source.nearest = 2;
            source.farthest = 14; // in the street's noise it is lost some metres sooner
        });
        for (std::size_t i = 0; i < lamps.size(); i++) {
            SceneObject &lamp = lights.AddChild(lamps[i].name);
            lamp.SetLayer(layer::StreetProps);
            lamp.Add<MeshRenderer>([&](MeshRenderer &renderer) {
                renderer.mesh = LampMesh(i);
                renderer.materials = {CityMaterial()};
                renderer.castsShadow = false;
            });
            lamp.SetActive(false);
            signal.*lamps[i].place = lamp;
        }
    });
}

}

void NightLamps::OnEnabled() {
    SkyManager *sky = SkyManager::Instance.Get();
    if (sky) sky->OnLightsSwitched.Add(this, &NightLamps::Switch);
    // Subscribing alone would leave the lamps as they are until the next switch, so the present
    // state is applied at once. Without a sky they go off.
    Switch(sky && sky->LightsOn());
}

void NightLamps::OnDisabled() {
    if (SkyManager *sky = SkyManager::Instance.Get()) sky->OnLightsSwitched.Remove(this, &NightLamps::Switch);
}

void NightLamps::Switch(bool on) {
    for (const Ref<Light> &lamp : lamps)
        if (lamp) lamp->SetEnabled(on);
    for (const Ref<SceneObject> &glow : glows)
        if (glow) glow->SetActive(on);
    // The material is shared, so this one assignment changes the glow of whatever is drawn with
    // it.
    CityMaterial()->glow = on ? Color{0.95f, 0.95f, 0.95f} : colors::Black;
}

// The object gets no renderer of its own here: firstCorner and corners mark its part of the
// combined mesh, and the breakable keeps both under the names triangleIndex and triangles.
SceneObject &PlaceBreakable(SceneObject &parent, const PlacedThing &thing, PropsMeshCombine &combined, int firstCorner,
    int corners, NightLamps &night) {
    const Kind &kind = KindOf(thing.thing);
    SceneObject &object = parent.AddChild(kind.name);
    object.SetTag(tag::StreetProps);
    object.SetLayer(layer::StreetProps);
    object.SetPose(thing.position, FromAngles(0, thing.yaw, 0));
    auto &box = object.Add<BoxCollider>();
    // Raised by 0.05 and shortened by 0.1, the box spans 0.1 m to the full height: 0.1 to 0.95 for
    // a bench.
    box.Set({0, kind.size.y / 2 + 0.05f, 0}, kind.size - Vec3(0, 0.1f, 0)); // clear of the ground
    // A wall would have stopped the car before it broke.
    Body &body = object.Add<Body>([&](Body &made) {
        made.SetMass(kind.mass);
        made.SetGravity(false);
        made.SetDrag(100); // it stays where it stands
        made.FreezeRotation(true, true, true);
    });
    // A junction below 0 means no signal. The signal is made first because the breakable stores a
    // pointer to it; the way back is set once both exist.
    TrafficLight *signal = thing.junction >= 0 ? &AddSignal(object, thing) : nullptr;
    auto &destroyInfo = object.Add<LightHitDestroy>([&](LightHitDestroy &breakable) {
        breakable.type = static_cast<DestructiblePropType>(thing.thing);
        breakable.colliders = {box};
        breakable.rigidBody = body;
        breakable.defPosition = object.Position();
        breakable.defRotation = object.Rotation();
        breakable.meshCombined = combined;
        breakable.triangleIndex = firstCorner;
        breakable.triangles = corners;
        breakable.trafficLight = signal;
    });
    if (signal) signal->destroyInfo = destroyInfo;
    if (kind.strength > 0) {
        SceneObject &lamp = object.AddChild("Lamp", kind.light);
        lamp.SetLocalAngles({90, 0, 0}); // at the ground, not into the windows
        // Added dark and lit by NightLamps::Switch, so a lamp added after its last run stays dark
        // until the next. Street light 1 gets strength 2.1 * 1.25 = 2.625 and a range of 5 + 6.1 *
        // 1.7 = 15.37.
        night.lamps.emplace_back(lamp.Add<Light>([&](Light &light) {
            light.kind = Light::Kind::Spot;
            light.angle = 140;
            light.color = {1, 0.80f, 0.52f};
            light.strength = kind.strength * 1.25f;
            light.range = 5 + kind.light.y * 1.7f;
            light.SetEnabled(false);
        }));
    }
    return object;
}

// Returns the SFXAutoplay so that a caller can adjust it further, as AddCrashSound does with
// hardest.
static SFXAutoplay &AddImpactSound(SceneObject &root, std::vector<ClipPtr> clips, float nearest = 5) {
    auto &source = root.Add<SoundSource>([=](SoundSource &made) {
        made.nearest = nearest;
        made.farthest = 150;
    });
    return root.Add<SFXAutoplay>([&](SFXAutoplay &crash) {
        crash.audioSource = source;
        crash.clips = std::move(clips);
        crash.minPitch = 0.9f;
        crash.maxPitch = 1.1f;
    });
}

void AddCrashSound(SceneObject &root) {
    constexpr float Nearest = 12; // metres: the driver looks from behind his car
    AddImpactSound(root,
        {VehicleSounds::Crash(CrashSound::Light), VehicleSounds::Crash(CrashSound::Hard),
            VehicleSounds::Crash(CrashSound::Heavy)},
        Nearest)
        .hardest = 0.5f;
}

static Debris MaterialOf(Thing thing) {
    return thing == Thing::Bench ? Debris::Wood : thing == Thing::PhoneBox ? Debris::Glass : Debris::Tin;
}

std::vector<PoolManager::PropFxTemplate> BreakEffects() {
    std::vector<PoolManager::PropFxTemplate> effects;
    for (std::size_t i = 0; i < kinds.size(); i++) {
        const auto thing = static_cast<Thing>(i);
        auto whole = std::make_shared<Mesh>();
        DrawThing({thing, {0, 0, 0}}, *whole, true);
        // Captures by value, so the function stays valid after the loop has moved on; its copies
        // share one mesh.
        const auto build = [i, whole](SceneObject &root) {
            const Kind &kind = kinds[i];
            const auto piece = [&](const char *name, Vec3 place, Vec3 size, const std::shared_ptr<Mesh> &mesh,
                                   float mass) {
                SceneObject &part = root.AddChild(name, place);
                part.SetTag(tag::DestructiblePieces);
                part.SetLayer(layer::DestructibleParts);
                part.Add<MeshRenderer>([&](MeshRenderer &renderer) {
                    renderer.mesh = mesh;
                    renderer.materials = {CityMaterial()};
                });
                // Centred at half its height, so the box stands on the part's own origin.
                part.Add<BoxCollider>().Set({0, size.y / 2, 0}, size);
                part.Add<Body>([&](Body &body) { body.SetMass(mass); });
            };
            // It goes over as one, and a few splinters fly: lighter ones would shoot down what stands around.
            constexpr float SlowerThanTheBlow = 30; // kilograms
            piece("Whole", {0, 0.1f, 0}, kind.size, whole, 60);
            auto splinter = std::make_shared<Mesh>();
            splinter->AddBox({0, 0.08f, 0}, {0.24f, 0.12f, 0.16f}, {0.6f, 0.6f, 0.6f});
            // They stand at x -0.3, 0 and 0.3 and at heights 0.4, 0.6 and 0.8. With colliders 0.3
            // m wide, neighbours touch at their sides but do not start inside each other.
            for (int s = 0; s < 3; s++)
                piece("Splinter", {0.3f * static_cast<float>(s - 1), 0.4f + 0.2f * static_cast<float>(s), 0.35f},
                    Vec3(0.3f), splinter, SlowerThanTheBlow); // larger than it looks, or it would lift cars from below
            AddImpactSound(root, StreetSounds::Breaks(MaterialOf(static_cast<Thing>(i))));
            // The same number that PlaceBreakable stores in its breakable, so effect and breakable
            // name the same kind.
            root.Add<DestructiblePropFx>().type = static_cast<DestructiblePropType>(i);
        };
        effects.push_back(
            {static_cast<DestructiblePropType>(i), Template(std::string(kinds[i].name) + " breaks", build)});
    }
    return effects;
}

}
