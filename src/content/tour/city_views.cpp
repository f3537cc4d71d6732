/*
 * Takes the tour's pictures of the city from a table of viewpoints, in two ways. Views at street
 * level are taken in a running game, through a second camera laid over the player's and with the
 * buttons hidden. Views marked as whole are taken in a scene of their own that BuildView sets up
 * without a game. LookAtCity does the former first, while the game it began is still there for
 * LookAtLife to use.
 */
#include "content/city/city.h"
#include "content/city/piece_scenes.h"
#include "content/scenes/game_scene.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "engine/graphics.h"
#include "engine/scene.h"
#include "engine/ui.h"
#include "world/sky_manager.h"

#include <utility>

namespace content {

using namespace engine;

namespace {

struct View {
    const char *name, *seen;
    Vec3 from;
    float yaw, pitch, fieldOfView;
    bool whole = false; // everything at once, without fog
};

constexpr View views[]{
    {"centre", "the centre at noon", {18, 5, 128}, 8, 0, 62},
    {"crossing", "the busiest crossing", {165.8f, 8, 260}, 318, 8, 66},
    {"coast-road", "the coast road and the beach", {215, 9, -338}, 290, 6, 66},
    {"suburb", "the suburb", {440.5f, 7, 196}, 300, 6, 62},
    {"bank", "the Central Bank from the square", {27, 5, 256}, 26, 0, 56},
    {"whole-city", "the whole city from the air", {-380, 430, -640}, 30, 33, 58, true},
};

// Tells BuildView which view to build, since a scene's builder is handed nothing but the scene. It
// has to be set before the scene is loaded.
const View *wanted = &views[0];

void BuildView(Scene &scene) {
    const View &view = *wanted;
    city::BuildSea(scene);
    Environment::Get().sky = std::make_shared<Material>(Material::Kind::Sky); // not what the last game left
    Environment::Get().sky->SetNumber("_Clouds", 0.5f);
    AddDaylight(scene);
    city::BuildSurroundings(scene, view.from, view.whole ? 3000 : 340);
    // The environment is shared by all scenes, so what is switched off here stays off until
    // LookAtCity switches it on again at its end.
    Environment::Get().fog = !view.whole;
    Environment::Get().shadows = !view.whole;
    SceneObject &eye = SceneObject::New("Eye", nullptr, &scene);
    eye.SetPose(view.from, FromAngles(view.pitch, view.yaw, 0));
    auto &camera = eye.Add<Camera>();
    camera.fieldOfView = view.fieldOfView;
    // The view of the whole city hangs 430 high and some 745 away from the origin, so a far plane
    // of 400 would cut the city off.
    camera.farPlane = view.whole ? 2500 : 400;
}

/// In a game that goes on, for the sake of its people and cars, but without its buttons.
void LookAtLife(Tour &tour, const View &view) {
    // The player himself is put on the ground below the viewpoint before the wait for people and
    // cars there.
    Appear(tour, OnGround({view.from.x, view.from.z}) + Up, {0, view.yaw, 0});
    game::SkyManager::Instance->SetTime(12, true);
    AwaitStreetLife(tour, view.from, view.yaw);
    std::vector<Canvas *> hidden;
    for (const Scene *scene : Scenes::All())
        for (Canvas *canvas : scene->All<Canvas>(false))
            if (std::exchange(canvas->drawn, false)) hidden.push_back(canvas);
    SceneObject &eye = SceneObject::New("Eye", nullptr, Scenes::All().back());
    eye.SetPose(view.from, FromAngles(view.pitch, view.yaw, 0));
    eye.Add<Camera>([&](Camera &camera) {
        camera.order = 1000; // covers what the player sees
        camera.fieldOfView = view.fieldOfView;
        camera.farPlane = 400;
    });
    // Time for a frame with the new camera and without the canvases before the picture is taken.
    tour.Wait(0.1f);
    tour.Picture(view.name, view.seen);
    // The eye has to go before the next view, as its order keeps it in front of the player's
    // camera.
    eye.Destroy();
    for (Canvas *canvas : hidden)
        canvas->drawn = true;
}

}

/// The city's sights, the whole of it without a game.
static void LookAtCity(Tour &tour) {
    BeginAnew(tour);
    for (const View &view : views)
        if (!view.whole) LookAtLife(tour, view);
    game::SkyManager::Instance->SetTime(12, false);
    Scenes::Register("City view", std::function<void(Scene &)>(BuildView));
    for (const View &view : views) {
        if (!view.whole) continue;
        wanted = &view;
        Scenes::Load("City view");
        tour.Wait(0.1f);
        tour.Picture(view.name, view.seen);
    }
    Environment::Get().fog = Environment::Get().shadows = true;
}

const Tour::Station theCityStation{1000, "the city", LookAtCity};

}
