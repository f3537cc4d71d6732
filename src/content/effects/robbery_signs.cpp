/*
 * Two signs for robberies: red lamps at a business's front door, and a dial that hangs over a
 * working drill. Both are components that ask the state of the game each frame and switch their
 * parts on or off by it, so nobody has to tell them when a robbery begins or ends. The two Add
 * functions build the objects and hand over what is to be watched.
 */
#include "content/effects/robbery_signs.h"

#include "content/businesses/places.h"
#include "content/city/city.h"
#include "engine/graphics.h"
#include "engine/mesh.h"
#include "engine/time.h"
#include "heists/heist_props.h"
#include "player/the_player.h"

#include <cmath>

namespace content {

namespace {

// Sits on the parent and not on the lamps, because it switches the lamps' object off and on
// itself.
class AlarmLamps : public Component {
public:
    // Called every frame, so it must hold a function; an empty one would throw.
    std::function<bool()> robbed;
    HeistZone inside;
    Ref<SceneObject> lamps;
    Ref<Light> outdoors, indoors;
    Ref<Flare> bulb;

private:
    void OnFrame() override {
        constexpr float FlashesPerSecond = 1.4f;      // three and more can cause seizures
        constexpr float Outdoors = 0.7f, Indoors = 1; // who fights there still sees whom
        const bool on = robbed() && !inside.Contains(player::Place());
        if (lamps->IsActive() != on) lamps->SetActive(on);
        if (!on) return;
        // The absolute sine peaks 1.4 times a second, once every 0.71 s. The cube makes the
        // flashes short: where the sine is at 0.5, only 0.125 of the light is left.
        const float flash = std::pow(std::abs(std::sin(Time::Now() * FlashesPerSecond * 3.1416f)), 3.0f);
        outdoors->strength = Outdoors * flash;
        indoors->strength = Indoors * flash;
        bulb->size = 0.4f + 1.3f * flash;
    }
};

// A dark disc with a golden ring on it, whose length is the drill's progress in sixtieths.
class Dial : public Component {
public:
    Ref<TheDrill> drill;

private:
    static constexpr int Steps = 60;
    static constexpr float Radius = 0.125f, Rim = 0.105f, Hole = 0.06f; // metres

    /// Clockwise from above, seen from where z points.
    static void AddArc(Mesh &mesh, float inner, float outer, int steps) {
        const auto at = [](float radius, int step) {
            // Step 0 is at the top, step 15 a quarter further at (-radius, 0). With an inner
            // radius of 0 the quads shrink to triangles and fill the disc.
            const float angle = 6.2832f * static_cast<float>(step) / Steps;
            return Vec3(-std::sin(angle) * radius, std::cos(angle) * radius, 0);
        };
        for (int i = 0; i < steps; ++i)
            mesh.AddQuad(at(inner, i), at(outer, i), at(outer, i + 1), at(inner, i + 1));
    }

    void OnCreated() override {
        const auto part = [&](const char *name, Color color, int order) {
            return Ref(Object().AddChild(name).Add<MeshRenderer>([&](MeshRenderer &renderer) {
                auto material = std::make_shared<Material>(Material::Kind::Unlit, color);
                material->order = order;
                material->twoSided = true;
                renderer.materials = {material};
                renderer.castsShadow = false;
                renderer.SetEnabled(false);
            }));
        };
        constexpr int Above = 2600;
        ground = part("Ground", {0.05f, 0.07f, 0.11f, 0.85f}, Above);
        auto disc = std::make_shared<Mesh>();
        AddArc(*disc, 0, Radius, Steps);
        ground->mesh = disc;
        // One higher in order than the ground, to be drawn over it. Its mesh comes with the first
        // progress.
        share = part("Share", {1, 0.8f, 0.22f, 1}, Above + 1);
    }

    void OnLateFrame() override {
        const Camera *eye = Camera::Main();
        const bool on = eye && drill && drill->isDrilling && drill->progress > 0 && drill->Object().IsActiveInTree();
        if (ground->IsEnabled() != on)
            for (const Ref<MeshRenderer> &part : {ground, share})
                part->SetEnabled(on);
        if (!on) return;
        constexpr float High = 0.8f, Near = 0.1f; // metres: over the safe, and towards who looks
        const Vec3 place = drill->Position() + Up * High, way = eye->Position() - place;
        const float away = Length(way);
        // Too near, the dial would be put at or behind the eye.
        if (away < Near * 2) return;
        Object().SetPose(place + Normalized(way) * Near, LookRotation(way));
        // The size on screen stays about the same from 0.53 m to 2.67 m; outside that the scale
        // rests at 0.4 or 2.
        Object().SetLocalScale(Vec3(Clamp(away * 0.75f, 0.4f, 2))); // as large from near as from the door
        // The dial's z points to the eye, so this lifts the ring 4 mm, before scaling, off the
        // ground towards who looks.
        share->Object().SetLocalPosition({0, 0, 0.004f});
        // Rounded up, so the least progress shows one step: 0.01 gives 1, 0.5 gives 30. A new mesh
        // is made only when this number changes, as AddArc can only append.
        const int steps = static_cast<int>(std::ceil(Clamp01(drill->progress) * Steps));
        if (steps == shown) return;
        shown = steps;
        auto arc = std::make_shared<Mesh>();
        AddArc(*arc, Hole, Rim, steps);
        share->mesh = arc;
    }

    Ref<MeshRenderer> ground, share;
    // No number of steps is -1, so the first arc is always built.
    int shown = -1;
};

}

void AddAlarmLamps(SceneObject &parent, int business, std::function<bool()> robbed) {
    constexpr Color Red{1, 0.06f, 0.03f};
    constexpr float OverDoor = 2.75f, Before = 1.6f, Behind = 4.5f; // metres
    // `business` is an index into the open buildings; `at` throws if it is out of range, and the
    // building must have at least one door.
    const city::DoorPlace &door = city::TheCity().openBuildings.at(static_cast<std::size_t>(business)).doors.front();
    const Quat looks = FromAngles(0, door.yaw, 0);
    SceneObject &lamps = parent.AddChild("Alarm lamps");
    // From the hinge half a door's width sideways, which is the middle of the door, then 2.75 m
    // up.
    lamps.SetPose(door.hinge + looks * Right * (door.width / 2) + Up * OverDoor, looks);
    lamps.SetActive(false);
    const auto light = [&](const char *name, float forward, float height, float range) {
        return Ref(lamps.AddChild(name, {0, height, forward}).Add<Light>([&](Light &made) {
            made.color = Red;
            made.range = range;
            // Dark until AlarmLamps sets the strength in its first flash.
            made.strength = 0;
        }));
    };
    parent.Add<AlarmLamps>([&](AlarmLamps &alarm) {
        alarm.robbed = std::move(robbed);
        alarm.inside = PlacesOf(business).heistTrigger;
        alarm.lamps = lamps;
        alarm.outdoors = light("Before the door", Before, 0, 12);
        alarm.indoors = light("Behind the door", -Behind, -0.5f, 14);
        alarm.bulb = lamps.AddChild("Lamp", {0, 0, 0.3f}).Add<Flare>([&](Flare &flare) { flare.color = Red; });
    });
}

void AddDial(TheDrill &drill) {
    drill.Object().AddChild("Dial").Add<Dial>([&](Dial &dial) { dial.drill = drill; });
}

}
