/*
 * Builds the candy hunt inside the mansion and the scenery before its front door, as two separate
 * trees of objects. In the hunt, a trigger box around the rooms carries the decorations component,
 * which is given the props to handle. The candy manager sits on those props and is given the
 * candies, hiding places, return point and mist. Everything in the hunt is placed in the rooms'
 * own coordinates under one parent, while the grounds count from the front door. Pumpkins and webs
 * are merged into a few shared meshes to draw them with few objects.
 */
#include "content/holidays/mansion.h"

#include "appearance/preview_generator.h"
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
#include "world/halloween_candy.h"
#include "world/halloween_decorations.h"

namespace content::holidays {

using namespace game;

namespace {

// The rooms lie at a height of -17, far below the door at 3.1, so they are not behind it in space.
// A local point such as {-5.5, 0.05, -8.2} ends up at {370.76, -16.95, -219.58} if the parent sits
// at the origin.
constexpr Vec3 Inside{376.26f, -17, -211.38f};     // where the rooms' own coordinates begin
constexpr float Upstairs = 3.739f;                 // metres above the lower floor
constexpr Vec3 FrontDoor{368.61f, 3.1f, -220.61f}; // outside; one looks west from it

/// Plays its clip now and then.
class NowAndThen : public Component {
public:
    float shortest = 25, longest = 70; // seconds between two

private:
    // The wait starts afresh whenever the component is switched on, so a time that ran out
    // meanwhile plays nothing at once. The first wait may be shorter than later ones: with the
    // defaults it lies between 7.5 and 70 seconds, afterwards between 25 and 70.
    void OnEnabled() override { next = Time::Now() + Random::Shared().Real(shortest * 0.3f, longest); }
    void OnFrame() override {
        if (Time::Now() < next) return;
        // Needs a SoundSource on the same object.
        Get<SoundSource>()->Play();
        next = Time::Now() + Random::Shared().Real(shortest, longest);
    }
    float next = 0;
};

// `loop` decides two things: a looping sound also starts by itself, while a single one waits until
// somebody calls `Play`. A caller who wants a loop that waits has to set `loop` on the answer, as
// AddBlackMist does.
SoundSource &AddSound(SceneObject &to, ClipPtr clip, float volume, float nearest, float farthest, bool loop) {
    return to.Add<SoundSource>([&](SoundSource &source) {
        source.clip = std::move(clip);
        source.volume = volume;
        source.nearest = nearest;
        source.farthest = farthest;
        source.linear = true;
        source.loop = source.playOnStart = loop;
    });
}

void Show(SceneObject &object, std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material) {
    object.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = std::move(mesh);
        renderer.materials = {std::move(material)};
        renderer.castsShadow = false;
    });
}

// One material serves all the candies, so a change to it shows on each of them. The pointer is
// allocated and never freed, which keeps it valid however late it is used at shutdown.
std::shared_ptr<Material> Painted() { // by the vertices alone
    static const auto &material = *new auto(std::make_shared<Material>(Material::Kind::Lit));
    return material;
}

// A trigger reports what enters it and blocks nobody.
void AddVolume(SceneObject &object, float radius) {
    object.SetLayer(layer::Trigger);
    object.Add<SphereCollider>([&](SphereCollider &sphere) {
        sphere.SetRadius(radius);
        sphere.SetTrigger(true);
    });
}

// Candies

enum class Sweet { Lollipop, Cane, Corn, Skull, Bat };

// Draws around the origin, so that the model can turn about its own middle. Colours go into the
// vertices, which is why Painted needs no picture.
void DrawCandy(Mesh &mesh, Sweet kind) {
    constexpr Color red{0.9f, 0.12f, 0.18f}, cream{1, 0.95f, 0.85f}, orange{1, 0.55f, 0.1f}, yellow{1, 0.85f, 0.2f},
        cocoa{0.26f, 0.14f, 0.10f}, violet{0.55f, 0.2f, 0.75f};
    switch (kind) {
    case Sweet::Lollipop:
        mesh.AddCylinder({0, -0.45f, 0}, {0, 0.05f, 0}, 0.02f, 0.02f, 6, cream);
        for (int ring = 0; ring < 4; ++ring) {
            // Smaller discs are thicker: radii of 0.24, 0.18, 0.12 and 0.06 go with half
            // thicknesses of 0.05, 0.058, 0.066 and 0.074. Each one therefore stands out of the
            // one around it on both faces, and no two faces share a plane and flicker.
            const float far = 0.24f - 0.06f * static_cast<float>(ring),
                        thick = 0.05f + 0.008f * static_cast<float>(ring);
            mesh.AddCylinder({0, 0.2f, -thick}, {0, 0.2f, thick}, far, far, 14, ring % 2 ? cream : violet);
        }
        break;
    case Sweet::Cane:
        for (int i = 0; i < 14; ++i) {
            // Steps 0 to 8 climb straight from -0.4 to 0.16, and steps 8 to 14 follow a half
            // circle of radius 0.12. Step 11 is its top at {0.02, 0.28} and step 14 its end at
            // {0.14, 0.16}. Both formulas give the same point at step 8, so the stick has no gap.
            const auto at = [](int step) {
                const float turn = std::max(0.0f, static_cast<float>(step - 8)) / 6 * Pi;
                return step <= 8 ? Vec3(-0.1f, -0.4f + 0.07f * static_cast<float>(step), 0)
                                 : Vec3(-0.1f + 0.12f * (1 - std::cos(turn)), 0.16f + 0.12f * std::sin(turn), 0);
            };
            mesh.AddCylinder(at(i), at(i + 1), 0.05f, 0.05f, 7, i % 2 ? red : cream);
        }
        break;
    case Sweet::Corn:
        // Each section starts with the radius at which the one below it ends, so the colours meet
        // without a ledge.
        mesh.AddCylinder({0, -0.3f, 0}, {0, -0.1f, 0}, 0.22f, 0.18f, 9, yellow);
        mesh.AddCylinder({0, -0.1f, 0}, {0, 0.12f, 0}, 0.18f, 0.11f, 9, orange);
        mesh.AddCylinder({0, 0.12f, 0}, {0, 0.32f, 0}, 0.11f, 0.02f, 9, cream);
        break;
    case Sweet::Skull:
        mesh.AddSphere({0, 0.06f, 0}, {0.22f, 0.22f, 0.22f}, 7, 10, cream);
        mesh.AddBox({0, -0.16f, 0.03f}, {0.2f, 0.14f, 0.2f}, cream);
        for (float side : {-0.08f, 0.08f})
            mesh.AddSphere({side, 0.05f, 0.18f}, {0.06f, 0.07f, 0.05f}, 4, 6, cocoa);
        mesh.AddBox({0, -0.06f, 0.215f}, {0.03f, 0.06f, 0.02f}, cocoa);
        break;
    case Sweet::Bat:
        mesh.AddSphere(Zero, {0.1f, 0.15f, 0.09f}, 6, 8, cocoa);
        // The side mirrors positions and the tilt of the wings. The outer panel sits a little
        // lower and is smaller: at a tip of 0.36 its height is 0.17 - 0.4 * 0.12 = 0.122.
        for (float side : {-1.0f, 1.0f}) {
            mesh.AddCylinder({0.05f * side, 0.12f, 0}, {0.07f * side, 0.24f, 0}, 0.035f, 0.003f, 4, cocoa);
            for (float tip : {0.24f, 0.36f})
                mesh.AddBox({tip * side, 0.06f - 0.1f * (tip - 0.24f), 0}, {0.16f, 0.17f - 0.4f * (tip - 0.24f), 0.03f},
                    cocoa, 0, FromAngles(0, 0, 16 * side));
            mesh.AddSphere({0.035f * side, 0.06f, 0.085f}, Vec3(0.02f), 3, 5, yellow);
        }
        break;
    }
}

HalloweenCandy &AddCandy(SceneObject &hunt, const char *name, Sweet kind) {
    SceneObject &object = hunt.AddChild(name);
    object.SetActive(false);
    AddVolume(object, 0.55f);
    // The model is a child of its own, so that `candyTransform` can move it without moving the
    // trigger or the light.
    SceneObject &model = object.AddChild("Model");
    auto mesh = std::make_shared<Mesh>();
    DrawCandy(*mesh, kind);
    Show(model, mesh, Painted());
    object.AddChild("Glow", {0, 0.1f, 0}).Add<Light>([](Light &light) {
        light.color = {1, 0.6f, 0.2f};
        light.strength = 1.2f;
        light.range = 3;
    });
    HalloweenCandy &candy = object.Add<HalloweenCandy>();
    candy.candyName = name;
    candy.candyTransform = model;
    candy.preview = object.Add<GeneratePreview>([](GeneratePreview &preview) {
        preview.cameraPosition = {0, 0.05f, 1.35f};
        preview.useLight = true;
    });
    return candy;
}

/// Over the whole house, at the height of one's hand.
constexpr Vec3 Places[]{{-4.5f, 0, -20}, {0.5f, 0, -15}, {-5, 0, 4.5f}, {0.3f, 0, -1.5f}, {15.5f, 0, -12.5f},
    {11.5f, 0, -3.5f}, {-5.5f, 0, -8.2f}, {7.8f, 0, -13.2f}, {5, 0, -18}, {8.3f, 0, 4}, {8.3f, 0, 12}, {4.4f, 0, 16},
    {-7, 0, 20.3f}, {22, Upstairs, -4.5f}, {18, Upstairs, -12}, {0.6f, Upstairs, -10.5f}, {11.5f, Upstairs, -19},
    {-4.5f, Upstairs, -19}, {-4.5f, Upstairs, 4}, {5, Upstairs, 10.5f}, {5, Upstairs, 18}, {9.8f, Upstairs, 19.5f}};

// Ghosts

SceneObject &AddGhost(SceneObject &props, std::initializer_list<Vec3> ways) {
    SceneObject &ghost = props.AddChild("Ghost");
    auto mesh = std::make_shared<Mesh>();
    constexpr Color sheet{0.8f, 0.9f, 1};
    // Pairs of radius and height, turned about the upright axis: a hem of 0.46 at the bottom
    // narrows to an almost closed crown.
    mesh->AddTurned(
        {{0.46f, -1.0f}, {0.38f, -0.5f}, {0.27f, 0.1f}, {0.25f, 0.35f}, {0.17f, 0.55f}, {0.02f, 0.62f}}, 12, sheet);
    for (float side : {-0.09f, 0.09f})
        mesh->AddSphere({side, 0.32f, 0.22f}, {0.05f, 0.08f, 0.04f}, 4, 6, {0.02f, 0.02f, 0.05f});
    mesh->AddSphere({0, 0.12f, 0.235f}, {0.05f, 0.09f, 0.03f}, 4, 6, {0.02f, 0.02f, 0.05f});
    auto material = std::make_shared<Material>(Material::Kind::Transparent, Color{0.85f, 0.93f, 1});
    material->glow = {0.16f, 0.2f, 0.28f, 1};
    Show(ghost, mesh, material);
    AddSound(ghost, HolidaySounds::Ghost(), 0.5f, 2, 16, false);
    ghost.Add<NowAndThen>();
    HalloweenGhost &rules = ghost.Add<HalloweenGhost>();
    rules.ghostTransform = ghost;
    rules.ghostMeshRenderer = ghost.Get<MeshRenderer>();
    rules.moveSpeed = 16;
    rules.levitationSpeed = 0.6f;
    // Copied because an initializer list cannot be indexed.
    const std::vector<Vec3> points(ways);
    for (std::size_t i = 0; i < points.size(); ++i) {
        // Points belong together in pairs, 0 with 1 and 2 with 3, since `i ^ 1` flips the last
        // bit. Their number must be even, or the last one would reach past the end.
        const Vec3 way = points[i ^ 1] - points[i];
        // Both points of a pair face the same way, from the even one to the odd one. For {-6, 0,
        // -8} and {8, 0, -8} the first gets 90 degrees and the second -90 + 180 = 90.
        const float yaw = glm::degrees(std::atan2(way.x, way.z)) + (i % 2 ? 180.0f : 0.0f);
        // Children of the props and not of the ghost, so they stay in place while it moves.
        rules.checkpoints.emplace_back(props.AddChild("Way", points[i] + Up * 1.5f, FromAngles(0, yaw, 0)));
    }
    return ghost;
}

void AddProps(SceneObject &props) {
    // All pumpkins and webs are collected in these two meshes, split by material: one for what is
    // lit, one for what glows.
    auto shapes = std::make_shared<Mesh>(), lights = std::make_shared<Mesh>();
    // Pumpkins beside the doors and on the stairs, webs in the corners of the hall
    constexpr Vec3 pumpkins[]{{-6.6f, 0, -10.6f}, {-6.6f, 0, -5.9f}, {2.0f, 0, -11.9f}, {9.0f, 0, -10.0f},
        {-6.4f, 0, -22.3f}, {1.2f, 0, -22.2f}, {17.2f, 0, -2.4f}, {10.6f, 0, -14.0f}, {3.3f, 0, 3}, {5.7f, 0, 14},
        {-9.5f, 0, 19.3f}, {14.4f, Upstairs, -2.2f}, {3.2f, Upstairs, -14.3f}, {16.4f, Upstairs, -13.9f},
        {10.6f, Upstairs, 8}, {9, Upstairs, 21}};
    int number = 0;
    for (const Vec3 &place : pumpkins) {
        // Turn and size follow from the number, so the house looks the same each time. Number 5
        // gets 335 degrees and a size of 1.15.
        AddPumpkin(
            *shapes, *lights, place, static_cast<float>(number * 67), 1.0f + 0.15f * static_cast<float>(number % 4));
        ++number;
    }
    constexpr struct {
        Vec3 corner, across;
    } webs[]{{{-7.3f, 3.3f, -12.6f}, {1.4f, 0, 0}}, {{-7.3f, 3.3f, -3.8f}, {1.4f, 0, 0}},
        {{9.6f, 3.3f, -14.8f}, {1.4f, 0, 0}}, {{-7.3f, 3.3f, -23.1f}, {1.5f, 0, 0}}, {{2.9f, 3.3f, 22}, {1.3f, 0, 0}},
        {{2.6f, Upstairs + 3.3f, -15}, {1.4f, 0, 0}}, {{15.7f, Upstairs + 3.3f, -14.7f}, {1.6f, 0, 0}},
        {{-7.1f, Upstairs + 3.3f, -4}, {1.3f, 0, 0}}};
    for (const auto &web : webs)
        AddWeb(*shapes, web.corner, web.across, Up * -1.3f);
    SceneObject &shown = props.AddChild("Pumpkins and webs");
    Show(shown, shapes, city::CityMaterial());
    Show(shown.AddChild("Candles"), lights, LightsMaterial());
    // Indices into `pumpkins`: reordering that list moves the lights. Six of the sixteen get a
    // real light, four downstairs and two upstairs, while the others just glow by their material.
    for (int i : {0, 2, 6, 8, 11, 14})
        shown.AddChild("Candle", pumpkins[i] + Up * 0.7f).Add<Light>([](Light &light) {
            light.color = {1, 0.5f, 0.15f};
            light.strength = 1.3f;
            light.range = 6;
        });
    // Three pairs of points for each ghost. The first keeps to the lower floor and the second to
    // the upper one.
    AddGhost(props, {{-6, 0, -8}, {8, 0, -8}, {4.4f, 0, 0}, {4.4f, 0, 21}, {11, 0, -13}, {17, 0, -3}});
    AddGhost(props, {{3.5f, Upstairs, -14}, {14, Upstairs, -3}, {9.8f, Upstairs, 0}, {9.8f, Upstairs, 20},
                        {-6, Upstairs, -6}, {1, Upstairs, -11}});
    AddSound(props.AddChild("Air", {4, 2, -4}), HolidaySounds::HauntedHouse(), 0.8f, 30, 60, true);
    SceneObject &witch = props.AddChild("Witch", {12, 3, -10});
    AddSound(witch, HolidaySounds::WitchLaughs(), 0.5f, 6, 40, false);
    // With these numbers the first laugh comes after 12 to 100 seconds.
    witch.Add<NowAndThen>([](NowAndThen &laughs) { laughs.shortest = 40, laughs.longest = 100; });
}

// The picture is drawn once and shared, but each call makes a new material, so that black smoke
// and pale fog can glow differently.
std::shared_ptr<Material> MistMaterial(float glow = 0) {
    static const auto &picture = *new auto([] {
        constexpr int Size = 64;
        auto picture = std::make_shared<Texture>(Size, Size, std::vector<std::uint8_t>(), true, false);
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x) {
                const Vec2 at = (Vec2(x, y) + 0.5f) * 2.0f / static_cast<float>(Size) - 1.0f;
                // `soft` falls from 1 in the middle to 0 at the rim and is smoothed below, so that
                // no edge shows: 0.25 becomes about 0.16 and 0.5 stays 0.5. `billow` varies
                // between 0.5 and 1 to break up the round shape.
                const float soft = Clamp01(1 - glm::length(at)),
                            billow = 0.75f + 0.25f * std::sin(at.x * 7 + 2 * std::sin(at.y * 5)) * std::cos(at.y * 8);
                picture->SetPixel(x, y, colors::White.WithAlpha(soft * soft * (3 - 2 * soft) * billow));
            }
        return picture;
    }());
    auto material = std::make_shared<Material>(Material::Kind::Transparent, colors::White, picture);
    material->glow = {glow, glow, glow * 1.15f, 1};
    return material;
}

}

HalloweenBlackMyst &AddBlackMist(SceneObject &to) {
    to.Add<Particles>([](Particles &mist) {
        mist.material = MistMaterial();
        mist.playing = false;
        mist.loop = true;
        mist.rate = 26;
        mist.most = 120;
        mist.spread = 80;
        mist.startRadius = 0.6f;
        mist.lifeLow = 1.6f, mist.lifeHigh = 3;
        mist.speedLow = 0.2f, mist.speedHigh = 0.9f;
        mist.sizeLow = 1.0f, mist.sizeHigh = 1.9f;
        mist.endSize = 1.6f;
        mist.colorLow = {0.02f, 0.02f, 0.03f, 0.75f};
        mist.colorHigh = {0.08f, 0.06f, 0.10f, 0.6f};
    });
    // Passing false keeps the sound from starting by itself. The loop is switched on afterwards,
    // so once played it goes on.
    AddSound(to, HolidaySounds::Mist(), 0.8f, 3, 25, false).loop = true;
    return to.Add<HalloweenBlackMyst>();
}

SceneObject &MakeMansionHunt(SceneObject &parent) {
    SceneObject &hunt = parent.AddChild("Candy hunt", Inside);
    hunt.SetActive(false);
    // Together with the box below this reaches from about -1.1 to 8.7 in height, so both floors
    // lie inside, and so do all the hiding places.
    SceneObject &rooms = hunt.AddChild("Rooms", {6.045f, 3.781f, -0.472f});
    rooms.SetLayer(layer::Trigger);
    rooms.Add<BoxCollider>([](BoxCollider &box) {
        box.Set(Zero, {41.814f, 9.787f, 51.521f});
        box.SetTrigger(true);
    });
    HalloweenInteriorDecorations &decorations = rooms.Add<HalloweenInteriorDecorations>();
    // A sibling of the trigger, not its parent. The props can be switched off without silencing
    // the trigger that has to notice the next visit.
    SceneObject &props = hunt.AddChild("Haunting");
    props.SetActive(false);
    AddProps(props);
    decorations.props = {props};

    // Sits on the props, so it runs just while they are switched on.
    HalloweenCandyManager &manager = props.Add<HalloweenCandyManager>(); // asks for a candy whenever he comes in
    manager.interiorDecorations = decorations;
    // The name serves as the name of the object and as `candyName`.
    for (const auto &[name, kind] : {std::pair{"Lollipop", Sweet::Lollipop}, {"Candy Cane", Sweet::Cane},
             {"Candy Corn", Sweet::Corn}, {"Sugar Skull", Sweet::Skull}, {"Chocolate Bat", Sweet::Bat}})
        manager.candyTypes.emplace_back(AddCandy(hunt, name, kind));
    // The list gives points on the floor. `Up` lifts each by one metre.
    for (const Vec3 &place : Places) {
        SceneObject &spawn = hunt.AddChild("Hiding place", place + Up);
        spawn.SetActive(false);
        AddVolume(spawn, 4.5f);
        manager.candySpawns.emplace_back(spawn.Add<HalloweenCandySpawn>());
    }
    // Faces along x, so that the next candy, 4 metres further on at the same z, is straight ahead.
    manager.playerSpawn = hunt.AddChild("Hunter comes back", {-5.5f, 0.05f, -8.2f}, FromAngles(0, 90, 0));
    SceneObject &shown = hunt.AddChild("Next candy", {-1.5f, 1.2f, -8.2f});
    manager.demoCandyPos = shown;
    manager.candyMyst = AddBlackMist(shown);
    manager.candyAudio = AddSound(hunt.AddChild("Found"), HolidaySounds::CandyFound(), 1, 1, 50, false);
    manager.candyAudio->placed = 0;
    return hunt;
}

// Offsets count from the front door, and a negative x leads away from it.
SceneObject &MakeMansionGrounds(SceneObject &parent) {
    SceneObject &grounds = parent.AddChild("Mansion grounds", FrontDoor);
    SceneObject &riddle = grounds.AddChild("Information", {-5, 1.5f, 0});
    AddVolume(riddle, 1.1f);
    SceneObject &model = riddle.AddChild("Pumpkin");
    auto shapes = std::make_shared<Mesh>(), lights = std::make_shared<Mesh>();
    // The pivot should be the pumpkin's middle, because the pickup turns the model. At size 1.6
    // the middle is 0.336 above the foot, and lowering the foot by 0.3 brings it within 4
    // centimetres of the pivot.
    AddPumpkin(*shapes, *lights, Up * -0.3f, 0, 1.6f);
    Show(model, shapes, city::CityMaterial());
    Show(model.AddChild("Candle"), lights, LightsMaterial());
    // Hangs on the pickup and not on the model, so the light does not circle with it.
    riddle.AddChild("Glow", {-1.2f, 0.5f, 0}).Add<Light>([](Light &light) {
        light.color = {1, 0.5f, 0.15f};
        light.range = 6;
    });
    HalloweenInfoPickup &pickup = riddle.Add<HalloweenInfoPickup>();
    pickup.modelTransform = model;
    pickup.rotationSpeed = 60;
    pickup.moveAmount = 0.18f;

    SceneObject &witch = grounds.AddChild("Witch", {4, 9, 0});
    AddSound(witch, HolidaySounds::WitchLaughs(), 0.7f, 15, 90, false);
    witch.Add<NowAndThen>([](NowAndThen &laughs) { laughs.shortest = 45, laughs.longest = 110; });

    // Turned the opposite way to the falling snow, so the fog rises from the ground.
    SceneObject &mist = grounds.AddChild("Mist", {-8, 0.2f, 0}, FromAngles(-90, 0, 0));
    mist.Add<Particles>([](Particles &fog) {
        fog.material = MistMaterial(0.16f);
        fog.rate = 14;
        fog.most = 180;
        fog.startRadius = 26;
        fog.spread = 90;
        fog.lifeLow = 8, fog.lifeHigh = 13;
        fog.speedLow = 0.1f, fog.speedHigh = 0.5f;
        fog.sizeLow = 5, fog.sizeHigh = 9;
        fog.colorLow = {0.62f, 0.66f, 0.74f, 0.3f};
        fog.colorHigh = {0.78f, 0.80f, 0.86f, 0.42f};
    });
    return mist;
}

}
