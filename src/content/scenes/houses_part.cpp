/*
 * Puts the triggers and doors of houses and garages into the game scene, without building the
 * houses themselves. For each house in the city it makes an interior config from the catalogue's
 * layout, a wide trigger around the walls, and front doors that lead to that config. The config
 * comes first, because the outer trigger and the doors refer to it. Garages get a numbered trigger
 * each, and `Connect` tells the streamers the name of the scene that holds the interiors.
 */
#include "content/scenes/game_scene.h"

#include "content/city/city.h"
#include "content/houses/house_scene.h"
#include "core/layers.h"
#include "core/tags.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "houses/door.h"
#include "houses/garage_save_space.h"
#include "houses/house_exterior.h"
#include "houses/house_heists.h"
#include "houses/house_interiors_data.h"
#include "houses/interiors.h"
#include "world/scene_streamer.h"

namespace content {

namespace {

// Wide enough for a house to be built while one walks up to it, and never six houses at once
constexpr float Surroundings = 14, MansionSurroundings = 45, Tall = 14; // metres

// Shared by the areas of houses, doors and garages; middle and size are counted from the object
// itself.
BoxCollider &AddVolume(SceneObject &object, const char *tagged, Vec3 middle, Vec3 size) {
    object.SetLayer(layer::Trigger);
    object.SetTag(tagged);
    return object.Add<BoxCollider>([&](BoxCollider &box) {
        box.Set(middle, size);
        box.SetTrigger(true);
    });
}

HouseExterior &AddExterior(SceneObject &object, InteriorConfig &inside, Vec3 middle, Vec3 size) {
    AddVolume(object, tag::House, middle, size);
    HouseExterior &exterior = object.Add<HouseExterior>();
    exterior.interiorConfig = inside;
    return exterior;
}

// Id and trigger are set before `InteriorRegister` is added, so the config is complete by then.
InteriorConfig &AddInside(SceneObject &house, int number, const HouseInteriorLayout &layout) {
    SceneObject &object = house.AddChild("Inside");
    object.SetPose(layout.position, FromAngles(layout.rotation));
    InteriorConfig &inside = object.Add<InteriorConfig>();
    inside.interiorId = number;
    inside.interiorTrigger = AddVolume(object, tag::Untagged, layout.areaCenter, layout.areaSize);
    object.Add<InteriorRegister>();
    return inside;
}

/// The door in the wall.
void AddFrontDoor(SceneObject &house, InteriorConfig &inside, const city::Spot &wall, const houses::Arrival &arrival) {
    SceneObject &object = house.AddChild("Front door");
    object.SetPose(wall.position, FromAngles(0, wall.yaw, 0));
    Door &door = object.Add<Door>();
    door.interiorConfig = inside;
    door.waitForInterior = door.wantedOnEnter = true;
    door.teleport = object.AddChild("Arrival");
    door.teleport->SetPose(arrival.position, FromAngles(0, arrival.yaw, 0));
    // The link goes both ways: the door holds the config and the config lists the door.
    inside.exteriorDoors.emplace_back(door);
    // The door area spans 0 to 1.8 along z and 0 to 2.2 in height. The doorstep reaches from -0.5
    // to 3.5 along z, so someone coming from the front is on it before reaching the door.
    AddVolume(object.AddChild("Door area"), tag::Door, {0, 1.1f, 0.9f}, {1.8f, 2.2f, 1.8f});
    AddExterior(object.AddChild("Doorstep"), inside, {0, 1.1f, 1.5f}, {4, 3, 4}).doorstep = true;
}

void MakeHouses(GameScene &game) {
    SceneObject &root = SceneObject::New("Houses", nullptr, &game.scene);
    HouseInteriorsData &catalogue = root.Add<HouseInteriorsData>();
    root.Add<HouseHeists>();
    if (catalogue.interiorData.empty()) catalogue.LoadInteriorsData();
    for (const city::House &house : city::TheCity().houses) {
        // `at` throws when the catalogue has no layout for the number, rather than reading past
        // its end.
        const HouseInteriorLayout &layout = catalogue.interiorData.at(static_cast<std::size_t>(house.number));
        SceneObject &object = root.AddChild("House " + std::to_string(house.number));
        InteriorConfig &inside = AddInside(object, house.number, layout);

        // The box starts as a point in the first part, so a house needs at least one part, and
        // then grows over the corners of them all.
        Box ground{
            city::OnGround(house.parts.front().area.centre, 0), city::OnGround(house.parts.front().area.centre, 0)};
        for (const city::Massing &part : house.parts)
            for (const Vec2 corner : part.area.Corners())
                ground.Include(city::OnGround(corner, 0));
        const float around = house.number == Mansion ? MansionSurroundings : Surroundings;
        SceneObject &surroundings = object.AddChild("Surroundings", ground.Centre());
        // A house 10 by 8 gets a trigger 38 by 36, 14 more on each side; the middle is lifted by
        // half of `Tall` so that the trigger stands on the ground.
        AddExterior(surroundings, inside, {0, Tall / 2, 0}, ground.Size() + Vec3(2 * around, Tall, 2 * around));

        const std::vector<houses::Arrival> arrivals = houses::ArrivalsOf(house.number, layout);
        // Doors and arrivals are paired by index; what one list has beyond the other is left out.
        for (std::size_t i = 0; i < std::min(arrivals.size(), house.doors.size()); ++i)
            AddFrontDoor(object, inside, house.doors[i], arrivals[i]);
    }
}

void MakeGarages(GameScene &game) {
    SceneObject &root = SceneObject::New("Garages", nullptr, &game.scene);
    int number = 0;
    for (const city::Footprint &area : city::TheCity().garages) {
        SceneObject &object =
            root.AddChild("Garage", city::OnGround(area.centre, 0), FromAngles(0, city::YawTowards(area.Back()), 0));
        GarageSaveSpace &garage = object.Add<GarageSaveSpace>();
        // Ids follow the order of the city's list, so a changed order gives the garages other ids.
        garage.garageId = number++;
        garage.trigger = AddVolume(object, tag::Untagged, {0, 4, 0}, {area.half.x * 2, 8, area.half.y * 2});
    }
}

/// Houses come later, when one walks up to them. What their walls, ceilings and furniture are drawn like is known to
/// the graphics driver before.
void RehearseSurfaces(SceneObject &root) {
    const auto picture = [](bool repeat) {
        return std::make_shared<Texture>(4, 4, std::vector<std::uint8_t>{}, true, repeat);
    };
    const auto like = [](std::shared_ptr<Texture> texture) {
        return std::make_shared<Material>(Material::Kind::Lit, Color{}, std::move(texture));
    };
    // The samples differ in what they carry: a repeating picture, none, or one that does not
    // repeat plus a glow. A surface drawn in another way needs its own sample here.
    const auto wall = like(picture(true)), ceiling = like(nullptr), furniture = like(picture(false));
    furniture->SetTexture("_GlowTex", picture(false));
    SceneObject &samples = root.AddChild("Samples of surfaces");
    samples.SetActive(false);
    samples.Add<MeshRenderer>([&](MeshRenderer &renderer) { renderer.materials = {wall, ceiling, furniture}; });
}

void Make(GameScene &game) {
    MakeHouses(game);
    RehearseSurfaces(SceneObject::New("Rehearsal", nullptr, &game.scene));
    MakeGarages(game);
}

void Connect(GameScene &game) {
    for (SceneStreamer *streamer : game.scene.All<SceneStreamer>())
        streamer->houseInteriorsScene.name = streamer->houseInteriorsScene.sceneAssetReference = houses::SceneName;
}

const ScenePart part{85, Make, Connect};

}

}
