/*
 * Takes a picture of the inside of each business and shows it on the map's panels. AddPreviews
 * hands out sprites at once, while their textures are still one flat colour; the photographer
 * later fills the same textures, so no sprite has to be exchanged. For each business a job builds
 * the mesh, and a later frame with the big map open takes the picture. The album outlives a game,
 * so the next one goes on where the last stopped.
 */
#include "content/businesses/inside.h"
#include "content/city/city.h"
#include "content/scenes/game_scene.h"
#include "core/layers.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/ui.h"
#include "ui/map_ui_manager.h"

namespace content {

namespace {

constexpr int Width = 366, Height = 114; // pixels

/// From one letter of the floor plan towards another, 1.7 m high.
struct View {
    Vec2 from, to;
};
// By the number of the business, in the order of openBuildings. Its length also decides how many
// pictures are taken.
constexpr std::array<View, 10> Views{{{{14, 9}, {5, 4}}, {{14, 9}, {5, 4}}, {{17.5f, 8.8f}, {5, 4.5f}},
    {{9.5f, 14}, {9.5f, 4}}, {{11, 16}, {4, 8}}, {{14.5f, 17.6f}, {14.5f, 8}}, {{15.5f, 11}, {3, 4}},
    {{17.5f, 15.8f}, {8, 12}}, {{16.5f, 22.4f}, {16.5f, 16}}, {{16.5f, 22.4f}, {16.5f, 16}}}};

/// Kept from game to game: each picture that is taken delays a frame.
struct Album {
    std::array<std::shared_ptr<Texture>, Views.size()> pictures;
    // How many are done, and so also the index of the next.
    std::size_t taken = 0;

    Album() {
        for (std::shared_ptr<Texture> &picture : pictures) {
            picture = std::make_shared<Texture>(Width, Height, std::vector<std::uint8_t>{}, true, false);
            for (int i = 0; i < Width * Height; ++i)
                picture->SetPixel(i % Width, i / Width, {0.20f, 0.24f, 0.33f});
        }
    }
};
Album &TheAlbum() {
    static Album album;
    return album;
}

/// Photographs the businesses for their panels on the map, one after the other while the player looks at it.
class BusinessPhotographer : public Component {
    void OnFrame() override {
        if (album.taken >= Views.size() || !Get<MapUIManager>()->BigMapActive()) return;
        // One step for each frame: a finished mesh is photographed, otherwise a job is started,
        // once. If the map closes in between, the mesh waits until it opens again.
        if (rooms) {
            Photograph();
            rooms = nullptr;
            ++album.taken;
            working = false;
        } else if (!std::exchange(working, true)) {
            // A box that both functions share: the job fills it, and the second one empties it
            // afterwards.
            auto made = std::make_shared<std::shared_ptr<Mesh>>();
            const city::OpenBuilding &building = city::TheCity().openBuildings[album.taken];
            Jobs::Run([made, &building] { *made = DrawInside(building); },
                [made, self = Ref<BusinessPhotographer>(this)] {
                    // The game may have ended meanwhile. The mesh is then dropped, and as the
                    // count has not moved, the next game's photographer starts with the same
                    // business.
                    if (self) self->rooms = std::move(*made);
                });
        }
    }

    void Photograph() {
        const city::OpenBuilding &building = city::TheCity().openBuildings[album.taken];
        const bool closed = !building.plan->entries.empty();
        SceneObject &set = Object().AddChild("Photograph");
        // The mesh has the world's coordinates, so its object must stand at the origin whatever
        // its parent does.
        set.SetPose(Zero, NoRotation);
        set.Add<MeshRenderer>([&](MeshRenderer &inside) {
            inside.mesh = rooms;
            inside.materials = InsideMaterials();
            inside.lightmap = InsideLight(closed);
        });
        // Light and camera keep to this layer, so the city does not get into the picture.
        set.SetLayer(layer::Pictures);
        set.AddChild("Light", Zero, LookRotation({-0.30f, -0.90f, 0.25f})).Add<Light>([&](Light &light) {
            light.kind = Light::Kind::Parallel;
            light.layers = Bit(layer::Pictures);
            light.strength = closed ? 0.5f : 0.01f;
        });
        const View &view = Views[album.taken];
        const Vec3 from = building.OnLetter(view.from.x, view.from.y).position + Up * 1.7f,
                   to = building.OnLetter(view.to.x, view.to.y).position + Up * 1.5f;
        Camera &camera = set.AddChild("Camera").Add<Camera>([&](Camera &made) {
            made.layers = Bit(layer::Pictures);
            made.fieldOfView = 38;
            made.background = Camera::Background::Colour;
            // Takes its one picture by request and must not draw to the screen.
            made.SetEnabled(false);
        });
        camera.Object().SetPose(from, LookRotation(to - from));
        Texture &picture = *album.pictures[album.taken];
        // Copied into the texture that the sprites already hold.
        picture.Pixels() = camera.TakePicture(Width, Height)->Pixels();
        picture.Changed();
        set.SetActive(false);
        set.Destroy();
    }

    Album &album = TheAlbum();
    bool working = false;
    std::shared_ptr<Mesh> rooms;
};

void AddPreviews(GameScene &game) {
    MapUIManager &map = *game.scene.All<MapUIManager>().front();
    map.heistInfo.preview->color = colors::White;
    map.Object().Add<BusinessPhotographer>();
    // The order is that of the businesses' numbers.
    for (const std::shared_ptr<Texture> &picture : TheAlbum().pictures) {
        Sprite sprite;
        sprite.texture = picture;
        map.previewSprites.push_back(std::make_shared<Sprite>(sprite));
    }
}

const ScenePart part{77, [](GameScene &) {}, AddPreviews};

}

}
