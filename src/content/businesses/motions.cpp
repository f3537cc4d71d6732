/*
 * Gives the rooms of a business their moving pieces and sounds. Enliven picks by business and lets
 * a Stage add children to the rooms: a piece is built in a Decor of its own and turned by an
 * animation clip, a sound is an object with a source and a component that starts it. PrepareSounds
 * asks for the same sounds beforehand, so the two lists must be kept in step.
 */
#include "content/businesses/furniture.h"
#include "content/businesses/inside.h"
#include "content/sounds/house_sounds.h"
#include "content/sounds/robbery_sounds.h"
#include "content/sounds/voices.h"
#include "core/businesses.h"
#include "core/player_data.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"

#include <cmath>

/// What moves and sounds in the rooms by itself.
namespace content {

using namespace game;

namespace {

/// Heard as long as its rooms are shown.
class RoomSound : public Component {
    // The setting is read only here, so switching sound on is heard once the rooms are enabled
    // again.
    void OnEnabled() override {
        if (PlayerData::Instance->GetBoolSetting(BoolSetting::Sound)) Get<SoundSource>()->Play();
    }
};

/// Somebody plays: the reels spin and stop one after the other, and the machine pays or keeps.
class SlotMachine : public Component {
    void OnEnabled() override { Start(game, Play()); }

    // A round lasts from 7.35 to 17.35 seconds: 3 to 6 of spinning, three stops of 0.45 each, then
    // a pause of 3 to 8. It never ends by itself.
    Routine Play() {
        SoundSource &machine = *Get<SoundSource>();
        const Vec3 place = machine.Position();
        // The place is the seed, so a machine repeats its own sequence whenever it starts anew.
        // The absolute value is needed, as turning a negative float into an unsigned number is
        // undefined.
        Random random(static_cast<std::uint64_t>(std::abs(place.x * 100 + place.z * 37))); // no two keep step
        for (;;) {
            // Read once a round: a changed setting counts from the next round, and the waiting
            // goes on without sound.
            const bool heard = Setting(BoolSetting::Sound);
            machine.loop = true;
            if (heard) machine.Play();
            co_await Seconds(random.Real(3, 6));
            machine.loop = false; // it runs out
            for (int reel = 0; reel < 3; ++reel) {
                if (heard) machine.PlayOnce(RobberySounds::ReelStops());
                co_await Seconds(0.45f);
            }
            if (heard) machine.PlayOnce(random.Chance(0.2f) ? RobberySounds::SlotPays() : RobberySounds::SlotKeeps());
            co_await Seconds(random.Real(3, 8));
        }
    }
    RoutineHandle game;
};

// Holds only references, so it must not outlive the rooms and the building; Enliven keeps it just
// for the call.
class Stage {
public:
    Stage(SceneObject &rooms, const OpenBuilding &building) : rooms(rooms), building(building) {}

    /// Turns by that many degrees in that time, again and again; with `swings` there and back.
    void Turning(float column, float row, float turned, Vec3 at, Vec3 degrees, float seconds, bool swings,
        const std::function<void(Decor &)> &build) {
        const city::Spot spot = building.OnLetter(column, row, turned);
        SceneObject &holder = rooms.AddChild("Moving");
        const Quat turn = FromAngles(0, spot.yaw, 0);
        // The holder stands still and carries place and direction, with `at` turned along with it.
        // Only the child moves, so the clip can count its degrees from zero.
        holder.SetPose(city::OnGround(city::FromAbove(spot.position), FloorHeight) + turn * at, turn);
        // The clip finds the piece by this name, so the two must match.
        SceneObject &piece = holder.AddChild("Piece");
        Decor decor(building);
        build(decor);
        // Comes after everything is built and before the mesh is handed to the renderer.
        decor.FinishEvenly(0.55f);
        piece.Add<MeshRenderer>([&](MeshRenderer &renderer) {
            renderer.mesh = decor.mesh;
            renderer.materials = InsideMaterials();
            renderer.lightmap = InsideLight(!building.plan->entries.empty());
            renderer.castsShadow = false;
        });
        auto clip = std::make_shared<Clip>("Moving", seconds);
        // A clip with only its first and last key would not move, as 0 and 360 degrees are the
        // same pose. Sixteen steps make 22.5 degrees each.
        constexpr int keys = 16;
        for (int i = 0; i <= keys; i++) {
            // When swinging, `degrees` is the furthest turn to either side: it is reached at key
            // 4, passes zero at key 8 and is reached the other way at key 12. Both ways finish
            // where they began if a full turn is given, so the repeat shows no jump.
            const float t = static_cast<float>(i) / keys, way = swings ? std::sin(t * 2 * Pi) : t;
            clip->Turn("Piece", t * seconds, degrees * way);
        }
        auto plan = std::make_shared<AnimatorPlan>();
        plan->layers.emplace_back();
        plan->AddState(0, "Moving", clip);
        holder.Add<Animator>([&](Animator &animator) { animator.SetPlan(plan); });
    }

    template <class Begins = RoomSound>
    void Sound(float column, float row, ClipPtr clip, float volume, float farthest, float pitch = 1) {
        SceneObject &object = rooms.AddChild("Room sound");
        object.SetPosition(building.OnLetter(column, row).position + Up * 1.5f);
        object.Add<SoundSource>([&](SoundSource &source) {
            source.clip = std::move(clip);
            source.loop = source.linear = true;
            source.volume = volume;
            source.pitch = pitch;
            source.nearest = 2;
            source.farthest = farthest;
        });
        // Added after the source, because these components fetch it when they are enabled.
        object.Add<Begins>();
    }

private:
    SceneObject &rooms;
    const OpenBuilding &building;
};

// Lies in the x-y plane round the origin, so that a turn about z spins it. The rings are made
// round the y axis and therefore tipped by 90 degrees.
void Gear(Decor &d, float radius, int teeth, Tone tone) {
    const float half = 0.035f;
    d.Turned(Zero,
        {{radius * 0.72f, -half}, {radius * 0.90f, -half}, {radius * 0.90f, half}, {radius * 0.72f, half},
            {radius * 0.72f, -half}},
        24, tone, {90, 0, 0});
    d.Turned(Zero, {{0, -half * 1.4f}, {radius * 0.16f, -half * 1.4f}, {radius * 0.16f, half * 1.4f}, {0, half * 1.4f}},
        12, tone, {90, 0, 0});
    for (int i = 0; i < teeth; i++) {
        const float angle = 2 * Pi * static_cast<float>(i) / static_cast<float>(teeth);
        const Vec3 way{std::sin(angle), std::cos(angle), 0};
        // The teeth sit at 0.95 of the radius and begin at 0.875, inside the rim's 0.90, so they
        // join it. The angle is negative because `way` goes from up towards +x: at 90 degrees it
        // is (1, 0, 0), which a turn of -90 about z makes of up.
        d.Box(way * radius * 0.95f, {radius * 0.13f, radius * 0.15f, half * 1.6f}, tone, {0, 0, -angle * 180 / Pi});
    }
    for (int i = 0; i < 5; i++) {
        const float angle = 2 * Pi * static_cast<float>(i) / 5;
        // Spokes reach 0.75 of the radius, a little into the rim, which begins at 0.72.
        d.Rod(Zero, Vec3(std::sin(angle), std::cos(angle), 0) * radius * 0.75f, radius * 0.045f, tone);
    }
}

}

// Columns and rows here belong to the plan of the business named, so they must follow when that
// plan changes. A business without a case simply gets nothing.
void Enliven(SceneObject &rooms, const OpenBuilding &building) {
    Stage stage(rooms, building);
    const Tone gold{{1, 0.78f, 0.36f}, Picture::Plain, Stuff::Polished};
    switch (business::Number(building.business)) {
    case business::GasStation:
    case business::SecondGasStation: // the lucky cat waves
        stage.Sound(10.5f, 1.5f, HouseSounds::Fridge(), 0.5f, 14);
        stage.Turning(4, 8, 90, {0.52f, 1.17f, -0.12f}, {34, 0, 0}, 1.3f, true, [](Decor &d) {
            const Tone paw{{0.74f, 0.55f, 0.18f}, Picture::Plain, Stuff::Polished};
            d.Rod(Zero, {0.03f, 0.15f, -0.01f}, 0.02f, paw);
            d.Ball({0.03f, 0.16f, -0.01f}, 0.026f, paw);
        });
        break;
    case business::BetCenter:
        stage.Sound(9, 8, Voices::Murmur(), 0.35f, 22);
        break;
    case business::Casino:
        stage.Sound(12, 11, Voices::Murmur(), 0.6f, 30);
        stage.Sound<SlotMachine>(4, 11, RobberySounds::ReelsSpin(), 0.6f, 16);
        stage.Sound<SlotMachine>(6, 11, RobberySounds::ReelsSpin(), 0.45f, 16, 0.94f);
        stage.Turning(0.12f, 12, 270, {0, 1.95f, -0.245f}, {0, 0, -360}, 24, false, [](Decor &d) {
            d.Disc(Zero, 1.03f, {{0.85f, 0.85f, 0.85f}, Picture::Wheel, Stuff::Glowing});
        });
        break;
    case business::CentralBank:
        stage.Sound(14.5f, 14, Voices::Murmur(), 0.25f, 26);
        break;
    case business::WatchShop:
        stage.Sound(2, 8, HouseSounds::Clock(), 1, 16);
        stage.Sound(12, 7, HouseSounds::Clock(), 0.7f, 10, 1.12f);
        // The open clockwork over the door, and the pendulum in its column
        stage.Turning(8, 11.9f, 180, {-0.62f, 3.02f, -0.10f}, {0, 0, 360}, 15, false,
            [&](Decor &d) { Gear(d, 0.55f, 22, gold); });
        // Turns against the large gear and faster by their teeth: 15 seconds * 14 / 22 is about
        // 9.5. The third has 14 teeth as well and takes the same time, in the large one's
        // direction.
        stage.Turning(8, 11.9f, 180, {0.38f, 3.20f, -0.06f}, {0, 0, -360}, 9.5f, false,
            [&](Decor &d) { Gear(d, 0.36f, 14, Steel); });
        stage.Turning(8, 11.9f, 180, {1.02f, 2.92f, -0.10f}, {0, 0, 360}, 9.5f, false,
            [&](Decor &d) { Gear(d, 0.36f, 14, gold); });
        // The origin is the pivot, so rod and bob are built downwards from it. The height is fixed
        // and does not follow the plan's, unlike the column's cap.
        stage.Turning(8, 9, 0, {0, 3.05f, 0}, {0, 0, 7}, 2.6f, true, [&](Decor &d) {
            d.Rod(Zero, {0, -2.1f, 0}, 0.014f, gold);
            d.Turned({0, -2.15f, 0}, {{0, -0.045f}, {0.16f, -0.03f}, {0.18f, 0}, {0.16f, 0.03f}, {0, 0.045f}}, 18, gold,
                {90, 0, 0});
        });
        break;
    case business::BlueCorp: // the company's rings over the foyer
        stage.Sound(5, 4, HouseSounds::Fridge(), 0.9f, 12, 0.8f);
        // The rings are tipped upright, so turning about the vertical axis shows them by turns
        // from the front and edge on.
        stage.Turning(18, 14, 0, {0, 3.1f, 0}, {0, 360, 0}, 14, false, [](Decor &d) {
            const auto ring = [&](float radius, Color color) {
                d.Turned(Zero,
                    {{radius - 0.07f, -0.05f}, {radius + 0.07f, -0.05f}, {radius + 0.07f, 0.05f},
                        {radius - 0.07f, 0.05f}, {radius - 0.07f, -0.05f}},
                    28, {color, Picture::Plain, Stuff::Glowing}, {90, 0, 0});
            };
            ring(0.72f, {0.15f, 0.50f, 1});
            ring(0.42f, {0.45f, 0.80f, 1});
            d.Ball(Zero, 0.15f, {{1, 1, 1}, Picture::Plain, Stuff::Glowing});
        });
        break;
    case business::StationA:
    case business::StationB: // the one lamp over the money
        // Hangs from the plan's own height, with the ceiling as pivot, so cord and shade swing
        // together.
        stage.Turning(16.5f, 2.2f, 0, {0, building.plan->height, 0}, {0, 0, 5}, 3.4f, true, [](Decor &d) {
            d.Rod(Zero, {0, -0.9f, 0}, 0.010f, Dark, 4);
            d.Turned({0, -1.05f, 0}, {{0.26f, 0}, {0.20f, 0.08f}, {0.05f, 0.17f}}, 12, {{0.20f, 0.30f, 0.24f}});
            d.Turned({0, -1.045f, 0}, {{0, 0}, {0.22f, 0}}, 12, {{1, 0.94f, 0.74f}, Picture::Plain, Stuff::Glowing});
        });
        break;
    case business::JewelryStore:
        break;
    }
}

// The results are dropped: the calls are made so that the computing happens here and not when the
// rooms are enlivened. It takes the business's number, which Enliven first has to get from the
// building.
void PrepareSounds(int business) {
    if (business == business::BetCenter || business == business::Casino || business == business::CentralBank)
        Voices::Murmur();
    if (business == business::Casino)
        for (const auto prepare :
            {&RobberySounds::ReelsSpin, &RobberySounds::ReelStops, &RobberySounds::SlotPays, &RobberySounds::SlotKeeps})
            prepare();
    if (business::IsGasStation(business) || business == business::BlueCorp) HouseSounds::Fridge();
    if (business == business::WatchShop) HouseSounds::Clock();
}

}
