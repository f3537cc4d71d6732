/*
 * Turns the computed shapes of the city's pieces into scene objects that can be seen, touched and
 * lit. PieceBuilder does it slice by slice for registered scenes, Surroundings a whole piece per
 * call; both run the same five build functions in the same order, since later ones look up by name
 * or pointer what earlier ones added. Shapes come from background jobs as futures, and nothing of
 * a piece is built before its future is ready. Rich near meshes start empty: NearForms has them
 * drawn as the camera comes and drops them as it leaves. The rest registers, lists and guards
 * pieces, and lays out the sea.
 */
#include "content/city/piece_scenes.h"

#include "content/businesses/inside.h"
#include "content/businesses/props.h"
#include "content/city/atlas.h"
#include "content/city/brush.h"
#include "content/city/doors.h"
#include "content/city/lettering.h"
#include "content/city/piece.h"
#include "content/city/street_objects.h"
#include "content/sounds/holiday_sounds.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "houses/interiors.h"
#include "player/third_person_camera.h"
#include "world/christmas.h"
#include "world/halloween_decorations.h"
#include "world/lightmaps.h"
#include "world/map_streamer.h"
#include "world/scene_streamer.h"
#include "world/small_components.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <map>
#include <mutex>
#include <set>
#include <thread>

namespace content::city {

using namespace game;

namespace {

constexpr float thingsShowWithin = 150;                           // metres from a piece's middle
constexpr float shopWindowsWithin = 34;                           // from the middle of a few
// Up to 95 m a piece shows full trees, up to 170 m its houses with far trees, and beyond that its
// single whole form.
constexpr float nearTrees = 95, nearHouses = 170, farForm = 3000; // the same; up to where each form shows

// The mesh may still be empty here, as NearForms puts the drawn one in later. The renderer is
// returned so that callers can set its shadows.
MeshRenderer &AddRenderer(SceneObject &object, MeshPtr mesh, std::shared_ptr<Material> material = CityMaterial()) {
    auto &renderer = object.Add<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.materials = {std::move(material)};
    return renderer;
}

SceneObject &AddChild(SceneObject &parent, const std::string &name, int layer, Vec3 localPosition = Zero) {
    SceneObject &child = parent.AddChild(name);
    child.SetLocalPosition(localPosition);
    child.SetLayer(layer);
    return child;
}

/// The meshes hold places in the world; whatever shows them stands at the piece's or the houses' middle.
SceneObject &AtOrigin(SceneObject &parent, const std::string &name, int layer) {
    SceneObject &child = AddChild(parent, name, layer);
    // This sets the place in the world and so undoes the parent's offset. The parent must already
    // stand where it belongs, for moving it afterwards would carry the child and its mesh along.
    child.SetPosition(Zero);
    return child;
}

// Gives null for a missing or empty mesh and adds no object then, so callers may pass whatever a
// piece has but must test the result before using it.
MeshCollider *AddSolid(
    SceneObject &parent, const std::string &name, int layer, const MeshPtr &mesh, const char *tag = tag::Untagged) {
    if (!mesh || mesh->TriangleCount() == 0) return nullptr;
    SceneObject &solid = AtOrigin(parent, name, layer);
    solid.SetTag(tag);
    auto &collider = solid.Add<MeshCollider>();
    collider.SetMesh(mesh);
    return &collider;
}

/// The insides of houses lie below the town. A lid between them and the street hides who is inside from the police. It
/// comes with the ground above it, so that who looks for ground from above finds that first.
void CoverInsides(SceneObject &ground, const Piece &piece) {
    // The lid is the overlap of this area with the piece's own square. For a piece with its middle
    // at x 240, z 50 the square spans x 190 to 290 and z 0 to 100; cut to the area that leaves x
    // 280 to 290, a slab 10 by 100 m centred on x 285, z 50.
    constexpr Vec2 Low{280, -292}, High{540, 608}; // metres; everywhere else there may be water
    constexpr float Height = -3.5f, Thickness = 0.4f;
    const Vec2 half(PieceSize / 2, PieceSize / 2), middle = FromAbove(piece.middle);
    const Vec2 low = glm::max(Low, middle - half), high = glm::min(High, middle + half);
    // A piece outside the area, or one that merely touches its edge, gets no lid.
    if (low.x >= high.x || low.y >= high.y) return;
    AtOrigin(ground, "Lid", layer::Default)
        .Add<BoxCollider>()
        .Set(Vec3((low.x + high.x) / 2, Height, (low.y + high.y) / 2), {high.x - low.x, Thickness, high.y - low.y});
}

// `block` is null when the piece is built without the streamer, as Surroundings does; the objects
// are the same, they are just not reported to anyone. The names "Surface" and "Lake" matter,
// because BuildHouses and BuildHoliday search for them.
void BuildGround(SceneObject &root, const Piece &piece, MapStreamerBlock *block, int number) {
    SceneObject &ground = AddChild(root, "Ground", layer::Terrain);
    auto &terrain = ground.Add<MapStreamerTerrain>();
    terrain.id = number;
    if (block) block->terrain = terrain;
    AddRenderer(AtOrigin(ground, "Surface", layer::Terrain), piece.ground).castsShadow = false;
    // One collider for each kind of surface, since a tag belongs to a whole object. The visible
    // ground is a separate mesh without a collider.
    for (const auto &[tag, mesh] : piece.floors)
        AddSolid(ground, tag, layer::Terrain, mesh, tag);
    CoverInsides(ground, piece);
    if (!piece.water) return;
    SceneObject &lake = AddChild(ground, "Lake", layer::Water);
    // Unlike the other meshes, the water is made around its own middle, so its object has to be
    // moved there instead of standing at the origin.
    lake.SetPosition(piece.waterMiddle);
    AddRenderer(lake, piece.water, WaterMaterial()).castsShadow = false;
    lake.Add<WaterBasic>().smallWater = true;
}

/// Lamps under the ceilings, which are on day and night.
void LightRooms(SceneObject &object, const OpenBuilding &open) {
    // Lamps stand in a grid roughly this far apart, with at least one each way. With half sizes of
    // 10 and 6 m, 20 / 8.5 rounds to 2 across and 12 / 8.5 to 1 deep; x becomes -0.5 and 0.5, z
    // becomes 0, so the lamps hang 5 m to either side of the middle.
    constexpr float apart = 8.5f; // metres
    const Vec2 half = open.area.half;
    const int across = std::max(1, static_cast<int>(std::lround(2 * half.x / apart))),
              deep = std::max(1, static_cast<int>(std::lround(2 * half.y / apart)));
    for (int i = 0; i < across * deep; i++) {
        const float x = (static_cast<float>(i % across) + 0.5f) / static_cast<float>(across) * 2 - 1,
                    z = (static_cast<float>(i / across) + 0.5f) / static_cast<float>(deep) * 2 - 1;
        SceneObject &lamp = AddChild(object, "Lamp", layer::Default);
        // The grid is in the building's own directions; `At` turns it into a place in the city.
        // The lamp hangs half a metre below the plan's height.
        lamp.SetPosition(OnGround(open.area.At(x * half.x, z * half.y), FloorHeight + open.plan->height - 0.5f));
        lamp.Add<Light>([](Light &light) {
            light.color = {1, 0.94f, 0.84f};
            light.strength = 0.75f;
            light.range = 9;
        });
    }
}

/// The rooms of a business are seen from the street near by, or only by those who have changed place to get in.
void ShowRooms(SceneObject &object, const PieceHouses &houses, int layer) {
    constexpr float lookInWithin = 70, nearBusiness = 130;
    // An InteriorConfig below the object decides which of the two ways is taken, so whatever adds
    // one must run before this, as HangDoors does in BuildHouses.
    InteriorConfig *closed = object.GetBelow<InteriorConfig>();
    SceneObject &rooms = AtOrigin(object, "Rooms", layer);
    MeshRenderer &inside = rooms.Add<MeshRenderer>();
    inside.mesh = houses.inside;
    inside.materials = InsideMaterials();
    inside.lightmap = InsideLight(closed);
    inside.castsShadow = false;
    Enliven(rooms, *houses.open);
    if (closed) {
        // The rooms are handed to the config and start switched off. The detail levels here
        // therefore hold just the outside, near and far, and never the rooms.
        closed->interior = rooms;
        rooms.SetActive(false);
        auto &forms = object.Add<DetailLevels>();
        MeshRenderer &near = AddRenderer(AtOrigin(object, "Near", layer), houses.near);
        // The shadow is thrown by the solid walls in place of the detailed mesh.
        near.shadowMesh = houses.walls;
        forms.levels.push_back({nearBusiness, {near}});
        forms.levels.push_back({farForm, {AddRenderer(AtOrigin(object, "Far", layer), houses.far)}});
        return;
    }
    MeshRenderer &near = AddRenderer(AtOrigin(object, "Near", layer), houses.near);
    near.shadowMesh = houses.walls;
    auto &levels = object.Add<DetailLevels>();
    // The rooms share a level with the near form: within 70 m both show, and beyond that the far
    // form replaces the two together.
    levels.levels.push_back({lookInWithin, {near, inside}});
    levels.levels.push_back({farForm, {AddRenderer(AtOrigin(object, "Far", layer), houses.far)}});
}

/// Safes, tills and money are seen by those who look in.
void HideFromAfar(SceneObject &props) {
    constexpr float seenWithin = 80;
    DetailLevels::Level near{seenWithin, {}};
    // Collects the renderers that exist at this moment, so it must run after the props were added;
    // later ones would stay visible at any distance. There is no second level, hence nothing
    // stands in for them farther out.
    for (MeshRenderer *one : props.AllBelow<MeshRenderer>())
        near.renderers.emplace_back(one);
    props.Add<DetailLevels>().levels = {std::move(near)};
}

/// Near by everything is drawn by itself; from afar the whole piece is one form. So is what throws its shadows.
void AddForms(SceneObject &group, const Piece &piece, MapStreamerBuildings &buildings, MeshRenderer *ground,
    std::vector<Ref<MeshRenderer>> houses) {
    // The levels measure from the object they sit on, which is why it is moved to the piece's
    // middle while its children go back to the origin.
    SceneObject &object = AddChild(group, "Forms", layer::Buildings);
    object.SetPosition(piece.middle);
    buildings.buildings.emplace_back(object.Add<MapStreamerBuilding>());
    const auto add = [&](const char *name, const MeshPtr &mesh, int layer) -> MeshRenderer & {
        MeshRenderer &renderer = AddRenderer(AtOrigin(object, name, layer), mesh);
        renderer.castsShadow = false;
        return renderer;
    };
    MeshRenderer &trees = add("Trees", piece.trees, layer::CityDetail);
    trees.givesWay = true;
    // The ground joins the list before it is copied, so it belongs to both near levels. It must
    // not show together with the whole form, which contains the ground as well.
    houses.emplace_back(ground);
    auto withTrees = houses, withFarTrees = houses;
    withTrees.emplace_back(trees);
    withFarTrees.emplace_back(add("Far trees", piece.farTrees, layer::CityDetail));
    object.Add<DetailLevels>().levels = {{nearTrees, std::move(withTrees)}, {nearHouses, std::move(withFarTrees)},
        {farForm, {add("Whole", piece.whole, layer::Buildings)}}};
    // The windows' renderer stands at the origin, so its distance would mean nothing. A second,
    // empty object at the windows' middle carries the level and points to the renderer.
    for (const auto &[middle, windows] : piece.shopWindows) {
        MeshRenderer &shown = add("Shop windows", windows, layer::Buildings);
        SceneObject &place = AddChild(object, "Shop windows' middle", layer::Buildings);
        place.SetPosition(middle);
        place.Add<DetailLevels>().levels = {{shopWindowsWithin, {shown}}};
    }
    // `add` switches shadows off for the other forms; here they are switched on again, on a mesh
    // that is itself never seen. It is outside the levels and so throws the same shadows whichever
    // form shows.
    MeshRenderer &shade = add("Shade", piece.shade, layer::Buildings);
    shade.castsShadow = shade.onlyShadow = true;
}

// Needs BuildGround to have run on the same root, because the surface is looked up there at the
// end and used without a test.
void BuildHouses(SceneObject &root, const Piece &piece, MapStreamerBlock *block, int number) {
    SceneObject &group = AddChild(root, "Buildings", layer::Buildings);
    auto &buildings = group.Add<MapStreamerBuildings>();
    buildings.id = number;
    if (block) block->buildings = buildings;
    std::vector<Ref<MeshRenderer>> nearForms;
    for (const PieceHouses &houses : piece.houses) {
        // What can be entered must be seen from inside too.
        const int layer = houses.open ? layer::Default : layer::Buildings;
        SceneObject &object = AddChild(group, houses.open ? houses.open->name : "Houses", layer);
        object.SetPosition(houses.middle);
        auto &building = object.Add<MapStreamerBuilding>();
        // Houses without a far form of their own change together with the piece, so their
        // renderers are gathered for AddForms. Businesses have one and get their own levels in
        // ShowRooms.
        if (houses.near && !houses.far) {
            MeshRenderer &near = AddRenderer(AtOrigin(object, "Near", layer), houses.near);
            near.castsShadow = false;
            nearForms.emplace_back(near);
        }
        if (MeshCollider *walls = AddSolid(object, "Walls", layer::Default, houses.walls))
            building.colliders.emplace_back(walls);
        // Panes are a collider apart from the walls, so that the glass tag can tell them from what
        // stops a bullet.
        if (MeshCollider *panes = AddSolid(object, "Windows", layer::Default, houses.panes, tag::Glass))
            building.colliders.emplace_back(panes);
        if (houses.open) {
            HangDoors(object, *houses.open, building);
            if (houses.open->plan->entries.empty()) LightRooms(object, *houses.open);
            if (houses.inside) {
                ShowRooms(object, houses, layer);
                AddProps(object, *houses.open);
                // Relies on AddProps having made a child named "Props"; the result is used without
                // a test.
                HideFromAfar(*object.FindBelow("Props"));
            }
        }
        buildings.buildings.emplace_back(building);
    }
    AddForms(group, piece, buildings, root.FindBelow("Surface")->Get<MeshRenderer>(), std::move(nearForms));
}

/// One lamp for each stretch of a shop's windows, and one at each door of a business.
void AddFrontLights(SceneObject &things, const Piece &piece, NightLamps &night) {
    for (const NightLight &front : piece.lights) {
        SceneObject &lamp = AddChild(things, "Front light", layer::Default);
        lamp.SetPose(front.place, FromAngles(front.door ? 80.0f : 55.0f, front.yaw, 0));
        // The lamps start switched off and are listed with the NightLamps component, so a lamp
        // left out of that list would stay dark.
        night.lamps.emplace_back(lamp.Add<Light>([&](Light &light) {
            light.kind = Light::Kind::Spot;
            light.angle = front.door ? 165.0f : 150.0f;
            light.color = {1, 0.76f, 0.48f};
            light.strength = 0.8f;
            light.range = front.door ? 4.5f : 7.0f;
            light.SetEnabled(false);
        }));
        // The glow of a tired sign hangs 0.85 m above its lamp. It too starts off, but as a whole
        // object, and goes into a list of its own.
        if (!front.tired) continue;
        SceneObject &glow = AddChild(things, "Tired sign", layer::Default);
        glow.SetPosition(front.place + Up * 0.85f);
        glow.Add<Flare>([](Flare &flare) {
            flare.color = {1, 0.50f, 0.22f};
            flare.size = 2.4f;
            flare.fadeDistance = 70;
        });
        glow.Add<FlickeringLight2>([](FlickeringLight2 &flicker) {
            flicker.waveform = Waveform::noise;
            flicker.baseStart = 0.45f;
            flicker.amplitude = 0.4f;
        });
        glow.SetActive(false);
        night.glows.emplace_back(glow);
    }
}

// The group and its streaming component are made even for a piece with no things, because
// BuildHoliday adds to the block's props later.
void BuildThings(SceneObject &root, const Piece &piece, MapStreamerBlock *block, int number) {
    SceneObject &group = AddChild(root, "Props", layer::StreetProps);
    auto &props = group.Add<MapStreamerProps>();
    props.id = number;
    props.streamDistance = thingsShowWithin;
    if (block) block->props = props;
    const auto add = [&](const char *name, float within) -> SceneObject & {
        SceneObject &object = AddChild(group, name, layer::StreetProps);
        auto &prop = object.Add<MapStreamerProp>();
        prop.streamDistance = within;
        props.props.emplace_back(prop);
        return object;
    };
    // `at` throws if the fixtures have no entry among the near forms, so a piece needs one even
    // when its list of parts is empty.
    if (piece.breakable.empty() && piece.nearForms.at(piece.fixtures).empty()) return;

    SceneObject &things = add("Street things", thingsShowWithin);
    const auto show = [](SceneObject &object, const MeshPtr &mesh, const MeshPtr &shade) -> MeshRenderer & {
        // An empty mesh as far shadow means that these things throw none at a distance. It is
        // shared by all pieces and never destroyed.
        static const MeshPtr &nothing = *new auto(std::make_shared<Mesh>());
        MeshRenderer &renderer = AddRenderer(object, mesh);
        renderer.givesWay = true;
        renderer.shadowMesh = shade;
        renderer.farShadow = nothing;
        return renderer;
    };
    show(AtOrigin(things, "Fixtures", layer::StreetProps), piece.fixtures, piece.fixtureShade);
    SceneObject &shown = AtOrigin(things, "Combined", layer::StreetProps);
    auto &combined = shown.Add<PropsMeshCombine>();
    combined.meshFilter = show(shown, piece.things, piece.thingShade);
    auto &record = shown.Add<StreamerCombineMesh>();
    // The key splits solid things by layer, surface and fading, because each of these is set on a
    // whole object and cannot differ within one collider.
    for (const auto &[kind, mesh] : piece.solidThings) {
        const auto &[layer, surface, fades] = kind;
        MeshCollider *solid = AddSolid(things, "Solid", layer, mesh, surface.c_str());
        if (solid && fades) solid->Object().Add<GivesWay>();
    }
    auto &night = things.Add<NightLamps>();
    AddFrontLights(things, piece, night);
    // The three lists of breakables run in step, so index i must mean the same thing in all of
    // them. A run of {36, 24} stands for corners 36 to 59 of the combined mesh, and its first
    // corner, 36, is the key under which the matching run of the shade is found.
    for (std::size_t i = 0; i < piece.breakable.size(); i++) {
        const auto [first, corners] = piece.breakableTriangles[i];
        combined.shadows[first] = piece.breakableShades[i];
        record.combinedMeshData.push_back(
            {PlaceBreakable(things, *piece.breakable[i], combined, first, corners, night), first, corners});
    }
}

/// In winter the lake is frozen, and can be walked on.
SceneObject &AddIce(SceneObject &root, const Piece &piece) {
    // The ice uses the lake's own mesh at the lake's own place, so it fits the shore exactly. It
    // starts switched off and is handed with the lake to ChristmasMapUpdate.
    SceneObject &ice = AddChild(root, "Ice", layer::Terrain);
    ice.SetActive(false);
    ice.SetPosition(piece.waterMiddle);
    static const auto &material = *new auto([] {
        auto made = std::make_shared<Material>(Material::Kind::Lit, Color{0.66f, 0.80f, 0.90f});
        made->shine = 0.55f;
        return made;
    }());
    AddRenderer(ice, piece.water, material).castsShadow = false;
    ice.Add<MeshCollider>().SetMesh(piece.water);
    return ice;
}

/// The holiday's things come last among the block's props.
void BuildHoliday(SceneObject &root, const Piece &piece, MapStreamerBlock *block, int) {
    constexpr float showWithin = 115;
    const holidays::Holiday holiday = holidays::Today();
    // A piece that was made without a dress has no shapes and gets nothing, even on a holiday.
    if (holiday == holidays::Holiday::None || !piece.dress.shapes) return;
    SceneObject &object = AddChild(root, "Holiday", layer::CityDetail);
    AddRenderer(AtOrigin(object, "Shapes", layer::CityDetail), piece.dress.shapes).castsShadow = false;
    AddRenderer(AtOrigin(object, "Lights", layer::CityDetail), piece.dress.lights, holidays::LightsMaterial())
        .castsShadow = false;
    auto &night = object.Add<NightLamps>();
    for (Vec3 place : piece.dress.lamps) {
        SceneObject &lamp = object.AddChild("Lamp");
        lamp.SetPosition(place);
        night.lamps.emplace_back(lamp.Add<Light>([](Light &light) {
            light.color = {1, 0.52f, 0.18f};
            light.strength = 1.4f;
            light.range = 5;
        }));
    }
    // Cannons on the two sides of the piece's middle are turned by opposite angles, 45 degrees for
    // smaller x and -45 otherwise.
    for (Vec3 place : piece.dress.cannons)
        holidays::AddSnowCannon(object, place, place.x < piece.middle.x ? 45.0f : -45.0f);
    // One sound serves the piece, however many cannons it has.
    if (!piece.dress.cannons.empty())
        object.AddChild("Sleigh bells").Add<SoundSource>([](SoundSource &bells) {
            bells.clip = HolidaySounds::SleighBells();
            bells.loop = bells.playOnStart = true;
            bells.volume = 0.5f;
            bells.nearest = 8;
            bells.farthest = 60;
            bells.linear = true;
        });
    // Without a block the decorations simply stay: there is no streaming and no update component.
    // With one, `block->props` must have been set by BuildThings.
    if (!block) return;
    auto &prop = object.Add<MapStreamerProp>();
    prop.streamDistance = showWithin;
    block->props->props.emplace_back(prop);

    SceneObject &update = root.AddChild("Holiday update");
    if (holiday == holidays::Holiday::Halloween) {
        auto &halloween = update.Add<HalloweenMapUpdate>();
        halloween.blockProps = block->props;
        halloween.halloweenProps = {prop};
        return;
    }
    auto &christmas = update.Add<ChristmasMapUpdate>();
    christmas.blockProps = block->props;
    christmas.christmasProps = {prop};
    if (!piece.water) return;
    christmas.water = root.FindBelow("Lake");
    christmas.ice = AddIce(root, piece);
}

/// Has the forms that show near by drawn when somebody comes, and lets go of them when he has left. Meanwhile the far
/// ones stand for them.
class NearForms : public Component {
public:
    // The order matters: Draw hands its meshes back by index, so the list must not change once the
    // component is at work.
    std::vector<std::pair<Ref<MeshRenderer>, std::vector<DrawForm>>> forms;
    std::vector<Ref<DetailLevels>> levels; // that show any of them
    // The gap between the two keeps somebody who wanders about the border from having everything
    // drawn again and again.
    float comes = 230, leaves = 260;       // metres from the object, for a piece whose farthest show at 200

    // Forces the last level, the farthest form: with three levels that is index 2. The value -1
    // lets distance choose again.
    void StandIn(bool on) {
        for (const Ref<DetailLevels> &one : levels)
            if (one) one->forced = on ? static_cast<int>(one->levels.size()) - 1 : -1;
    }

private:
    void OnFrame() override {
        constexpr int Rarely = 8; // frames
        // The check runs on every eighth frame, and neighbouring columns of pieces take turns. An
        // object at x 240 adds 2, so its turn comes in frames 6, 14 and 22; the next column adds 3
        // and has its turn one frame earlier.
        if ((Time::Frame() + static_cast<int>(Position().x / PieceSize)) % Rarely != 0) return;
        const Camera *eye = Camera::Main();
        // Height is left out of the distance. Without a camera it equals `leaves`, which is
        // neither below `comes` nor above `leaves`, so nothing changes.
        const float distance = eye ? Distance(Flat(eye->Position()), Flat(Position())) : leaves;
        if (!wanted && distance < comes) {
            wanted = true;
            Draw();
        } else if (wanted && distance > leaves) {
            wanted = false;
            // The far forms take over before the near meshes are let go, so there is no gap.
            // Clearing `wanted` first also makes a drawing still under way come to nothing.
            StandIn(true);
            for (auto &[renderer, parts] : forms)
                if (renderer) renderer->mesh = nullptr;
        }
    }

    void Draw() {
        std::vector<std::vector<DrawForm>> recipes;
        // The recipes are copied because the job may outlast this component, which can be unloaded
        // with its piece at any time.
        for (const auto &[renderer, parts] : forms)
            recipes.push_back(parts);
        const auto drawn = std::make_shared<std::vector<MeshPtr>>();
        Jobs::Run(
            [recipes = std::move(recipes), drawn] {
                for (const std::vector<DrawForm> &parts : recipes)
                    drawn->push_back(DrawNearForm(parts));
            },
            [self = Ref<NearForms>(this), drawn] {
                // By now the component may be gone or the visitor may have left; then the meshes
                // are dropped unused. Far forms give way only after the near meshes are in place.
                if (!self || !self->wanted) return;
                for (std::size_t i = 0; i < drawn->size(); i++)
                    if (self->forms[i].first) self->forms[i].first->mesh = (*drawn)[i];
                self->StandIn(false);
            });
    }

    bool wanted = false;
};

// Must be the last part, since it searches everything below the root. A renderer is recognised by
// its empty mesh, whose pointer is the key in `nearForms`; once that mesh were replaced, the
// renderer could not be matched any more.
void AddNearForms(SceneObject &root, const Piece &piece, MapStreamerBlock *, int) {
    if (!App::Options().drawing) return;
    auto &near = root.Add<NearForms>();
    std::set<const MeshRenderer *> later;
    std::set<const Mesh *> windows; // a few at a time: they are rich, and show close by only
    for (const auto &[middle, mesh] : piece.shopWindows)
        windows.insert(mesh.get());
    // Shop windows first: each gets a NearForms of its own at its middle. Levels found here need
    // at least one entry, as the first is read without a test.
    for (DetailLevels *one : root.AllBelow<DetailLevels>()) {
        const std::vector<Ref<MeshRenderer>> &first = one->levels[0].renderers;
        if (first.empty() || !windows.contains(first.front()->mesh.get())) continue;
        MeshRenderer &shown = *first.front();
        one->Object().Add<NearForms>([&](NearForms &own) {
            // Windows show within 34 m, so they are drawn from 74 m and dropped beyond 94 m, which
            // leaves 40 m of approach for the job to finish.
            own.comes = shopWindowsWithin + 40, own.leaves = shopWindowsWithin + 60;
            own.forms.emplace_back(shown, piece.nearForms.at(shown.mesh));
            own.levels = {*one};
            own.StandIn(true);
        });
    }
    // All other near forms share the root's component and its wider distances. Windows are
    // skipped, or they would be drawn twice.
    for (MeshRenderer *one : root.AllBelow<MeshRenderer>()) {
        const auto form = piece.nearForms.find(one->mesh);
        if (form == piece.nearForms.end() || windows.contains(one->mesh.get())) continue;
        near.forms.emplace_back(one, form->second);
        later.insert(one);
    }
    // Levels whose nearest form has yet to be drawn are held at their farthest one, or there would
    // be holes until the job is done.
    for (DetailLevels *one : root.AllBelow<DetailLevels>())
        if (std::any_of(one->levels[0].renderers.begin(), one->levels[0].renderers.end(),
                [&](const Ref<MeshRenderer> &renderer) { return later.contains(renderer.Get()); }))
            near.levels.emplace_back(one);
    near.StandIn(true);
}

// Keeps pieces for the rest of the run, by number and holiday. Callers share the same object, so
// nobody may change it after it was made.
std::shared_ptr<Piece> KeptPiece(int number, holidays::Holiday holiday) {
    static std::mutex lock;
    static auto &kept = *new std::map<std::pair<int, holidays::Holiday>, std::shared_ptr<Piece>>;
    {
        std::lock_guard held(lock);
        if (const auto found = kept.find({number, holiday}); found != kept.end()) return found->second;
    }
    // Made without holding the lock, so that different pieces can be made at once. Two jobs asking
    // for the same one may both make it; the later result stays in the map, and both are valid.
    std::shared_ptr<Piece> made = MakePiece(number, holiday);
    std::lock_guard held(lock);
    return kept[{number, holiday}] = std::move(made);
}

/// What a piece looks like, computed beside the game.
std::future<std::shared_ptr<Piece>> ShapesOf(int number) {
    auto promise = std::make_shared<std::promise<std::shared_ptr<Piece>>>();
    // The holiday is read now, by the caller, and not when the job gets its turn. The job shares
    // the promise, which therefore lives on after this function returns.
    Jobs::Run([promise, number, holiday = holidays::Today()] {
        try {
            promise->set_value(keepsPieces ? KeptPiece(number, holiday) : MakePiece(number, holiday));
        } catch (...) {
            // A failure travels through the future and is thrown again at whoever calls `get`.
            promise->set_exception(std::current_exception());
        }
    });
    return promise->get_future();
}

/// Builds one piece, a part in each slice, as soon as its shapes are ready.
class PieceBuilder {
public:
    explicit PieceBuilder(int number) : number(number) {}

    // Returns true as long as it wants another slice. Slice 0 starts the job and resets `step`, so
    // the same builder can load its piece again after it was unloaded. If the shapes are ready by
    // slice 4, the five parts run in slices 4 to 8, and slice 8 returns false.
    bool Build(Scene &scene, int slice) {
        if (slice == 0) {
            shapes = ShapesOf(number);
            step = 0;
            return true;
        }
        if (step == 0) {
            if (!Jobs::IsReady(shapes)) return true;
            // A future can be read once. That holds because `step` moves on in this same slice, so
            // this branch is not entered again.
            piece = shapes.get();
            root = &SceneObject::New(PieceName(number), nullptr, &scene);
            root->SetPosition(piece->middle);
            block = root->Add<MapStreamerBlock>();
            block->id = number;
        }
        // Houses need the surface from the ground, the holiday needs the block's props and the
        // lake, and near forms need all renderers. Surroundings has the same list, and the two
        // must be kept alike.
        static constexpr void (*parts[])(SceneObject &, const Piece &, MapStreamerBlock *, int){
            BuildGround, BuildHouses, BuildThings, BuildHoliday, AddNearForms};
        parts[step](*root, *piece, block.Get(), number);
        if (++step < static_cast<int>(std::size(parts))) return true;
        // The builder lives as long as the registered scene, so it must let go of the piece here.
        // Meshes are shared and recipes were copied, so what was built keeps what it uses.
        piece = nullptr;
        return false;
    }

private:
    int number, step = 0;
    std::future<std::shared_ptr<Piece>> shapes;
    std::shared_ptr<Piece> piece;
    Ref<SceneObject> root;
    Ref<MapStreamerBlock> block;
};

}

// Painted on first use, once: if several threads ask, the others wait until it is finished.
// RegisterPieceScenes asks early in a job to spare the game that wait.
std::shared_ptr<Material> CityMaterial() {
    // Never destroyed: the pictures are closed before the program's own objects.
    static const auto &material = *new auto([] {
        const Atlas atlas = MakeAtlas();
        atlas.day->keepsPixels = atlas.night->keepsPixels = false;
        auto made = std::make_shared<Material>(Material::Kind::Lit, Color{}, atlas.day);
        made->SetTexture("_GlowTex", atlas.night);
        made->SetNumber("_Grain", atlas.crisp);
        return made;
    }());
    return material;
}

// Lakes and the sea share this one material, so a change to it shows on both.
std::shared_ptr<Material> WaterMaterial() {
    static const auto &material = *new auto([] {
        auto made = std::make_shared<Material>(Material::Kind::Water, Color{0.13f, 0.46f, 0.60f, 0.66f});
        made->twoSided = true; // swimmers see it from below
        made->SetVector("WaveSpeed", {20, 16, 0, 0});
        made->SetNumber("_WaveScale", 0.15f);
        return made;
    }());
    return material;
}

void RegisterPieceScenes() {
    // The city grows and is painted while the menu shows.
    lettering::Prepare();
    // The answer is not used; the call is made for the work behind it, so that later questions
    // about pieces need not wait.
    Jobs::Run([] { PieceIsEmpty(0); });
    Jobs::Run([] { CityMaterial(); });
    for (int i = 0; i < PieceCount(); i++) {
        // Each scene has one builder for all its loadings, and the builder holds the state of the
        // one under way. A piece can therefore not be built twice at the same time.
        auto builder = std::make_shared<PieceBuilder>(i);
        Scenes::Register(
            PieceName(i), SceneBuilder([builder](Scene &scene, int slice) { return builder->Build(scene, slice); }));
    }
}

void ListPieces(SceneStreamer &scenes, MapStreamer &map) {
    for (int i = 0; i < PieceCount(); i++) {
        if (PieceIsEmpty(i)) continue;
        SceneInfo info;
        info.name = info.sceneAssetReference = PieceName(i);
        info.position = PieceMiddle(i);
        scenes.scenes.push_back(std::move(info));
    }
    // The outermost come last: they are seldom wanted, so the first pass ends with everything there.
    constexpr Vec3 middle{60, 0, 200};
    // Sorts the whole list, including scenes that were in it before. Equal distances keep their
    // order.
    std::stable_sort(scenes.scenes.begin(), scenes.scenes.end(), [&](const SceneInfo &a, const SceneInfo &b) {
        return SquaredDistance(a.position, middle) < SquaredDistance(b.position, middle);
    });
    // Block ids are piece numbers, so there is a slot for every number, including the empty pieces
    // that were left out above.
    const auto slots = static_cast<std::size_t>(PieceCount());
    map.blocks.resize(slots);
    map.terrains.resize(slots);
    map.buildings.resize(slots);
    map.props.resize(slots);
}

void GuardPieces(SceneObject &root, MapStreamer &map) {
    for (int i = 0; i < PieceCount(); i++) {
        if (PieceIsEmpty(i)) continue;
        SceneObject &object = root.AddChild("Block trigger");
        object.SetLayer(layer::BlockGuard);
        object.SetPosition(PieceMiddle(i));
        auto &box = object.Add<BoxCollider>();
        // The box reaches from 10 m below the piece's middle to 50 m above it and is as wide as
        // the piece, so neighbouring triggers meet at their edges.
        box.Set({0, 20, 0}, {PieceSize, 60, PieceSize});
        box.SetTrigger(true);
        auto &trigger = object.Add<MapStreamerBlockTrigger>();
        trigger.blockId = i;
        map.blockTriggers.emplace_back(trigger);
    }
}

// Starts the jobs for all chosen pieces at once. Distance counts to a piece's middle, so a piece
// whose edge alone lies within reach is left out.
Surroundings::Surroundings(Vec3 place, float within) {
    for (int i = 0; i < PieceCount(); i++)
        if (!PieceIsEmpty(i) && Distance(Flat(PieceMiddle(i)), Flat(place)) <= within)
            coming.emplace_back(i, ShapesOf(i));
}

// True means call again, whether a piece was built or the next one is not ready yet. Pieces are
// taken in the order of their numbers, so a slow one holds up those behind it.
bool Surroundings::BuildNext(Scene &scene) {
    if (coming.empty()) return false;
    if (!Jobs::IsReady(coming.front().second)) return true;
    const int number = coming.front().first;
    const std::shared_ptr<Piece> piece = coming.front().second.get();
    // The number and the piece were taken out before this, because removing the entry destroys its
    // future.
    coming.pop_front();
    SceneObject &root = SceneObject::New(PieceName(number), nullptr, &scene);
    root.SetPosition(piece->middle);
    for (auto build : {BuildGround, BuildHouses, BuildThings, BuildHoliday, AddNearForms})
        build(root, *piece, nullptr, number);
    return !coming.empty();
}

// Holds the caller until everything stands, giving other threads a chance between tries. With no
// piece in reach it returns at once.
void BuildSurroundings(Scene &scene, Vec3 place, float within) {
    Surroundings all(place, within);
    while (all.BuildNext(scene))
        std::this_thread::yield();
}

void PrepareNavigation() {
    if (Navigation::IsReady()) return;
    // The outer pointer is shared by both functions: the job fills the inner one, and the second
    // function, run afterwards, moves the source out of it.
    auto source = std::make_shared<std::shared_ptr<NavSource>>();
    Jobs::Run([source] { *source = MakeNavSource(); }, [source] { Navigation::Build(std::move(**source)); });
}

void BuildSea(Scene &scene) {
    // The sea lies still for players near its own middle; that is far out, so it is alive on every shore.
    SceneObject &sea = SceneObject::New("Sea", nullptr, &scene);
    sea.SetPosition({60, 0, -4000});
    // The meshes hold places in the world, so they return to the origin although the sea's object
    // stands far out.
    SceneObject &surface = AtOrigin(sea, "Surface", layer::Water);
    AddRenderer(surface, MakeSea(), WaterMaterial()).castsShadow = false;
    surface.Add<WaterBasic>();
    const MeshPtr bed = MakeSeaBed();
    AddRenderer(AtOrigin(sea, "Bed", layer::Terrain), bed).castsShadow = false;
    AddSolid(sea, "Solid bed", layer::Terrain, bed, tag::Sand);
    SceneObject &plain = AtOrigin(sea, "Open sea bed", layer::Terrain);
    plain.SetTag(tag::Sand);
    // Each box is 1 m thick and centred half a metre below the depth, which puts its top exactly
    // at -7.1. The first one, from (-1500, -1200) to (1500, -300), becomes 3000 by 900 m around x
    // 0, z -750.
    for (auto [low, high] : OpenSeaBed)
        plain.Add<BoxCollider>().Set(
            OnGround((low + high) * 0.5f, OpenSeaDepth - 0.5f), {high.x - low.x, 1, high.y - low.y});
}

}
