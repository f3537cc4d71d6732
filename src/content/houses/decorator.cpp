#include "content/houses/decorator.h"

#include "content/houses/models.h"
#include "content/houses/plans.h"
#include "content/houses/recipes.h"
#include "content/houses/tastes.h"
#include "content/sounds/house_sounds.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/sound.h"
#include "houses/house_interior.h"
#include "houses/house_interiors_data.h"

#include <algorithm>
#include <cmath>

namespace content::houses {

namespace {

constexpr int Lists = 8; // materials of each kind
constexpr int Fridges[]{159, 388}, Clock = 494;
constexpr int Stairs[]{0, 466}, FirstSteps[]{406, 467};

std::shared_ptr<Material> Surface(std::shared_ptr<Texture> texture, Color color = {}) {
    return std::make_shared<Material>(Material::Kind::Lit, color, std::move(texture));
}

const HouseInteriorLayout &LayoutOf(int house) {
    return HouseInteriorsData::Instance->interiorData.at(static_cast<std::size_t>(house));
}

template <std::size_t N> bool IsOneOf(int number, const int (&list)[N]) {
    return std::find(list, list + N, number) != list + N;
}

template <class List> const auto &Of(const List &list, int number) {
    return list[static_cast<std::size_t>(number) % list.size()];
}

std::uint32_t Packed(Color color) {
    return static_cast<std::uint32_t>(color.r * 255) << 16 | static_cast<std::uint32_t>(color.g * 255) << 8 |
           static_cast<std::uint32_t>(color.b * 255);
}

}

Decorator::Decorator(HouseCreator &creator, const Surfaces &surfaces) : glows(surfaces.glows) {
    for (int i = 0; i < Lists; ++i) {
        creator.wallType1Materials.push_back(Surface(Of(surfaces.wallpapers, i)));
        tiles.push_back(Surface(Of(surfaces.wallTiles, i)));
        floors.push_back(Surface(Of(surfaces.floors, i)));
        floors.back()->shine = i == 7 ? 0.35f : i % 2 ? 0.22f : 0.12f;
        creator.ceilingMaterials.push_back(Surface(nullptr));
        props.push_back(Surface(nullptr));
    }
    creator.wallType2Materials = tiles;
    creator.floorMaterials = floors;
    creator.propsMaterials = props;
    creator.windowsGlassMaterial = std::make_shared<Material>(Material::Kind::Unlit, Color{}, surfaces.daylight);
    creator.models = MakeModels(props.front());
}

std::shared_ptr<Material> Decorator::Furniture(int house) {
    std::weak_ptr<Material> &kept = furniture[house];
    if (std::shared_ptr<Material> known = kept.lock()) return known;
    auto made = Surface(MakeSheet(TasteOf(house).dyes));
    made->SetTexture("_GlowTex", glows);
    made->glow = {1, 1, 1};
    kept = made;
    return made;
}

std::shared_ptr<Material> Decorator::Paint(const std::shared_ptr<Material> &material, int house) {
    const auto in = [&](const std::vector<std::shared_ptr<Material>> &list) {
        return std::find(list.begin(), list.end(), material) != list.end();
    };
    if (in(props)) return Furniture(house);
    return in(floors) ? MainFloor(house) : material;
}

/// One floor runs through the house; bathrooms and kitchens have tiles on it.
std::shared_ptr<Material> Decorator::MainFloor(int house) {
    std::weak_ptr<Material> &kept = mainFloors[house];
    if (std::shared_ptr<Material> known = kept.lock()) return known;
    std::array<int, Lists> counts{};
    for (const HeistPropPlacement &object : LayoutOf(house).objects)
        if (KindOf(object.modelId).recipe == Recipe::Plate && object.rotation.z == 0)
            ++counts[static_cast<std::size_t>(object.materialIndex)];
    const auto pattern = static_cast<std::size_t>(std::max_element(counts.begin(), counts.end()) - counts.begin());
    auto own = std::make_shared<Material>(*floors[pattern]);
    own->SetColor(TasteOf(house).floor);
    kept = own;
    return own;
}

void Decorator::Dress(HouseObject &object, int house) {
    const Taste &taste = TasteOf(house);
    const Plan &plan = PlanOf(house);
    SceneObject &place = object.Object();
    switch (object.materialType) {
    case HouseMaterialType::WallType1:
    case HouseMaterialType::WallType2: {
        // A panel has the colour of the room that it looks into
        const ModelKind &kind = KindOf(object.modelId);
        const Vec3 before =
            place.LocalPosition() +
            place.LocalRotation() * (Vec3(kind.low.x + kind.size.x / 2, 0.5f, 0.35f) * place.LocalScale());
        const int room = plan.RoomAt(before);
        const Color color = object.materialType == HouseMaterialType::WallType2 || room < 0
                                ? (room < 0 ? taste.walls[0] : taste.tiles)
                                : taste.WallOf(plan.rooms[static_cast<std::size_t>(room)].kind, room);
        object.renderer->mesh = Papered(object, color);
        break;
    }
    case HouseMaterialType::Floor:
        LayFloor(object);
        break;
    case HouseMaterialType::Other: {
        const std::shared_ptr<Material> material = Furniture(house);
        if (object.renderer) object.renderer->materials = {material};
        for (const Ref<MeshRenderer> &part : object.childsRenderers)
            part->materials = {material};
        break;
    }
    default:
        break;
    }
    if (!IsOneOf(object.modelId, Stairs)) return;
    // The first steps lie before the foot of the stairs, whichever way those were put
    for (const HeistPropPlacement &other : LayoutOf(house).objects)
        if (IsOneOf(other.modelId, FirstSteps) && std::abs(other.position.y - place.LocalPosition().y + 1.28f) < 0.2f) {
            const Vec3 away =
                Inverse(place.LocalRotation()) * (other.position - place.LocalPosition()) / place.LocalScale();
            if (away.x > 0) place.SetLocalRotation(place.LocalRotation() * FromAngles(0, 180, 0));
            return;
        }
}

std::shared_ptr<Mesh> Decorator::Papered(const HouseObject &object, Color color) {
    std::weak_ptr<Mesh> &kept = papered[{object.modelId, Packed(color)}];
    if (std::shared_ptr<Mesh> known = kept.lock()) return known;
    auto mesh = std::make_shared<Mesh>(*object.renderer->mesh);
    for (std::size_t i = 0; i < mesh->positions.size(); ++i)
        if (mesh->places[i].y <= PaintedShare + 0.001f) mesh->colors[i] = mesh->colors[i] * color;
    kept = mesh;
    return mesh;
}

/// Planks run the same way through the whole house.
void Decorator::LayFloor(HouseObject &object) {
    auto mesh = std::make_shared<Mesh>(*object.renderer->mesh);
    const SceneObject &place = object.Object();
    for (std::size_t i = 0; i < mesh->positions.size(); ++i) {
        const Vec3 at = place.LocalPosition() + place.LocalRotation() * (mesh->positions[i] * place.LocalScale());
        mesh->places[i] = Vec2(at.z, at.x) / FloorPattern;
    }
    object.renderer->mesh = mesh;
}

// The last touches

namespace {

float FloorBelow(const HeistPropPlacement &object, const HouseInterior &house) {
    const Plan &plan = PlanOf(house.interiorId);
    return plan.FloorOf(object.position.y > plan.FloorOf(1) - 0.2f ? 1 : 0);
}

/// Balusters and a handrail round the opening above the stairs.
void AddRailings(HouseInterior &house, const Plan &plan, const std::shared_ptr<Material> &material) {
    auto mesh = std::make_shared<Mesh>();
    Joiner joiner(*mesh);
    SceneObject &object = house.Object().AddChild("Railing");
    object.SetLayer(layer::InteriorCollider);
    const float floor = plan.FloorOf(1);
    constexpr float Height = 0.95f, Thick = 0.05f;
    for (const Plan::Rail &rail : plan.rails) {
        const Vec2 along = rail.to - rail.from;
        const float length = glm::length(along);
        const Vec2 step = along / length;
        const auto at = [&](float far, float height) {
            return Vec3(rail.from.x + step.x * far, floor + height, rail.from.y + step.y * far);
        };
        const Vec3 half = step.x != 0 ? Vec3(length / 2, 0, Thick / 2) : Vec3(Thick / 2, 0, length / 2),
                   middle = at(length / 2, 0);
        joiner.Board(middle - half + Vec3(0, Height - 0.05f, 0), middle + half + Vec3(0, Height, 0), Dye::Wood);
        joiner.Board(middle - half, middle + half + Vec3(0, 0.04f, 0), Dye::White);
        for (float far = 0.08f; far < length; far += 0.16f)
            joiner.Board(at(far, 0.04f) - Vec3(0.013f, 0, 0.013f), at(far, Height - 0.05f) + Vec3(0.013f, 0, 0.013f),
                Dye::White, side::All & ~side::Top & ~side::Bottom);
        for (const float far : {0.0f, length}) {
            joiner.Board(at(far, 0) - Vec3(0.045f, 0, 0.045f), at(far, Height + 0.06f) + Vec3(0.045f, 0, 0.045f),
                Dye::White, side::All & ~side::Bottom);
            joiner.Ball(at(far, Height + 0.10f), {0.05f, 0.05f, 0.05f}, Dye::Wood, 4, 7);
        }
        object.Add<BoxCollider>().Set(middle + Vec3(0, Height / 2, 0), half * 2.0f + Vec3(0.04f, Height, 0.04f));
    }
    auto &renderer = object.Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.materials = {material};
    renderer.castsShadow = false;
}

/// Tiles where it gets wet.
void AddTiles(HouseInterior &house, const Plan &plan, const std::shared_ptr<Material> &plain) {
    auto mesh = std::make_shared<Mesh>();
    for (const Plan::Room &room : plan.rooms) {
        if (room.kind != "bathroom" && room.kind != "washroom" && room.kind != "kitchen" && room.kind != "pantry")
            continue;
        const float y = plan.FloorOf(room.storey) + 0.003f;
        for (const Plan::Area &area : room.floors)
            mesh->AddQuad({area.low.x, y, area.low.y}, {area.low.x, y, area.high.y}, {area.high.x, y, area.high.y},
                {area.high.x, y, area.low.y}, {}, 0, area.low / FloorPattern, area.high / FloorPattern);
    }
    const Taste &taste = TasteOf(house.interiorId);
    auto material = std::make_shared<Material>(*plain);
    material->SetColor(Lerp(taste.tiles, colors::White, 0.4f));
    auto &renderer = house.Object().AddChild("Tiles").Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.materials = {material};
    renderer.castsShadow = false;
}

/// The light that furniture and walls keep from the floor, painted once for each storey.
class FloorShadows {
public:
    FloorShadows(const HouseInteriorLayout &layout, float floor) : layout(layout), floor(floor) {
        low = Vec2(layout.areaCenter.x, layout.areaCenter.z) - Vec2(layout.areaSize.x, layout.areaSize.z) / 2.0f;
        const Vec2 size{layout.areaSize.x, layout.areaSize.z};
        cell = std::max(0.07f, std::max(size.x, size.y) / 512);
        width = static_cast<int>(size.x / cell) + 1;
        height = static_cast<int>(size.y / cell) + 1;
        dark.assign(static_cast<std::size_t>(width * height), 0);
        ground = dark;
    }

    std::shared_ptr<Texture> Paint() {
        for (const HeistPropPlacement &object : layout.objects) {
            const ModelKind &kind = KindOf(object.modelId);
            const bool flat = kind.recipe == Recipe::Plate;
            const Vec3 least = kind.low * object.scale, most = kind.High() * object.scale;
            const float foot = object.position.y + std::min(least.y, most.y), tall = std::abs(most.y - least.y);
            if (flat) {
                if (std::abs(object.position.y - floor) < 0.05f) Cover(ground, object, least, most, 1, 0);
            } else if (kind.recipe == Recipe::Wall) {
                if (std::abs(object.position.y - floor) < 0.05f)
                    Cover(dark, object, least, most + Vec3(0, 0, 0.06f), 0.85f, 0);
            } else if (kind.recipe != Recipe::Door && kind.recipe != Recipe::Curtain && kind.recipe != Recipe::Window &&
                       foot > floor - 0.05f && foot < floor + 0.16f && tall > 0.04f && object.rotation.x == 0 &&
                       object.rotation.z == 0) {
                const bool legs = kind.recipe == Recipe::Table || kind.recipe == Recipe::Chair;
                Cover(dark, object, least, most, legs ? 0.42f : std::min(0.9f, 0.5f + tall), 0.02f);
            }
        }
        for (int pass = 0; pass < 2; ++pass)
            Soften();
        auto texture = std::make_shared<Texture>(width, height, std::vector<std::uint8_t>(), true, false);
        std::vector<std::uint8_t> &pixels = texture->Pixels();
        for (int row = 0; row < height; ++row)
            for (int column = 0; column < width; ++column) {
                const auto from = static_cast<std::size_t>((height - 1 - row) * width + column);
                std::uint8_t *pixel = &pixels[static_cast<std::size_t>(row * width + column) * 4];
                pixel[0] = pixel[1] = pixel[2] = 0;
                pixel[3] = static_cast<std::uint8_t>(
                    255 * 0.62f * std::min(1.0f, dark[from]) * (ground[from] > 0 ? 1.0f : 0.0f));
            }
        texture->keepsPixels = false;
        return texture;
    }

    void AddTo(Mesh &mesh, float above) const {
        const Vec2 high = low + Vec2(static_cast<float>(width), static_cast<float>(height)) * cell;
        const float y = floor + above;
        mesh.AddQuad({low.x, y, low.y}, {low.x, y, high.y}, {high.x, y, high.y}, {high.x, y, low.y});
    }

private:
    using Field = std::vector<float>;

    void Cover(
        Field &field, const HeistPropPlacement &object, Vec3 least, Vec3 most, float strength, float grow) const {
        const Quat turn = FromAngles(object.rotation);
        const Vec3 middle = object.position + turn * ((least + most) * 0.5f),
                   half = glm::abs(most - least) * 0.5f + grow;
        const Vec3 right = turn * Right, ahead = turn * Forward;
        const float reach = std::hypot(half.x, half.z);
        const int x0 = std::max(0, static_cast<int>((middle.x - reach - low.x) / cell)),
                  x1 = std::min(width - 1, static_cast<int>((middle.x + reach - low.x) / cell) + 1);
        const int z0 = std::max(0, static_cast<int>((middle.z - reach - low.y) / cell)),
                  z1 = std::min(height - 1, static_cast<int>((middle.z + reach - low.y) / cell) + 1);
        for (int z = z0; z <= z1; ++z)
            for (int x = x0; x <= x1; ++x) {
                const Vec2 away =
                    low + (Vec2(static_cast<float>(x), static_cast<float>(z)) + 0.5f) * cell - Vec2(middle.x, middle.z);
                if (std::abs(away.x * right.x + away.y * right.z) > half.x ||
                    std::abs(away.x * ahead.x + away.y * ahead.z) > half.z)
                    continue;
                float &at = field[static_cast<std::size_t>(z * width + x)];
                at = std::max(at, strength);
            }
    }

    /// Spreads by a running mean along rows and columns.
    void Soften() {
        const int reach = std::max(1, static_cast<int>(0.11f / cell + 0.5f));
        Field line;
        const auto pass = [&](int count, int length, int stride, int next) {
            line.resize(static_cast<std::size_t>(length));
            for (int i = 0; i < count; ++i) {
                float *first = &dark[static_cast<std::size_t>(i * next)];
                float sum = 0;
                for (int k = -reach; k < length; ++k) {
                    if (k + reach < length) sum += first[(k + reach) * stride];
                    if (k - reach - 1 >= 0) sum -= first[(k - reach - 1) * stride];
                    if (k >= 0) line[static_cast<std::size_t>(k)] = sum / static_cast<float>(2 * reach + 1);
                }
                for (int k = 0; k < length; ++k)
                    first[k * stride] = line[static_cast<std::size_t>(k)];
            }
        };
        pass(height, width, 1, width);
        pass(width, height, width, 1);
    }

    const HouseInteriorLayout &layout;
    float floor, cell;
    Vec2 low;
    int width, height;
    Field dark, ground;
};

/// Painted beside the game's thread: they may come a little later than the house.
void AddShadows(HouseInterior &house, float floor) {
    SceneObject &object = house.Object().AddChild("Shadows");
    auto &renderer = object.Add<MeshRenderer>();
    renderer.castsShadow = false;
    const auto shadows = std::make_shared<FloorShadows>(*house.data, floor);
    const auto texture = std::make_shared<std::shared_ptr<Texture>>();
    const Ref<MeshRenderer> target = renderer;
    Jobs::Run([shadows, texture] { *texture = shadows->Paint(); },
        [shadows, texture, target] {
            if (!target) return;
            auto mesh = std::make_shared<Mesh>();
            shadows->AddTo(*mesh, 0.012f);
            auto material = std::make_shared<Material>(Material::Kind::Unlit, Color{}, *texture);
            material->order = 2600;
            target->mesh = mesh;
            target->materials = {material};
        });
}

/// Before sofas and beside beds.
void AddRugs(HouseInterior &house, const std::shared_ptr<Material> &material) {
    constexpr int Coffee[]{313, 314, 316, 317}, Beds[]{111, 112, 113};
    auto mesh = std::make_shared<Mesh>();
    Joiner joiner(*mesh);
    const auto rug = [&](const HeistPropPlacement &object, Vec3 at, Vec2 half, int pattern) {
        const Quat turn = FromAngles(0, object.rotation.y, 0);
        const Vec3 middle = object.position + turn * at;
        constexpr Dye bands[][4]{{Dye::Cloth3, Dye::Linen, Dye::Cloth4, Dye::Linen},
            {Dye::Linen, Dye::Cloth1, Dye::Linen, Dye::Cloth2}, {Dye::Cloth4, Dye::Cloth3, Dye::Linen, Dye::Cloth4}};
        for (int band = 0; band < 4; ++band) {
            constexpr float Widths[]{0, 0.10f, 0.16f, 0.42f};
            const Vec2 size = half - Widths[band];
            if (std::min(size.x, size.y) <= 0.05f) break;
            const float y = 0.004f + 0.0015f * static_cast<float>(band) - object.position.y + FloorBelow(object, house);
            joiner.Sheet(middle + turn * Vec3(-size.x, y, -size.y), middle + turn * Vec3(-size.x, y, size.y),
                middle + turn * Vec3(size.x, y, size.y), middle + turn * Vec3(size.x, y, -size.y), bands[pattern][band],
                0.95f);
        }
    };
    for (const HeistPropPlacement &object : house.data->objects) {
        if (IsOneOf(object.modelId, Coffee)) rug(object, Zero, {0.85f, 1.25f}, house.interiorId % 3);
        if (IsOneOf(object.modelId, Beds) && object.scale.x > 0)
            rug(object, {0.55f, 0, 0}, {0.75f, KindOf(object.modelId).size.x / 2 + 0.55f},
                (house.interiorId + object.roomId) % 3);
    }
    if (mesh->positions.empty()) return;
    auto &renderer = house.Object().AddChild("Rugs").Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.materials = {material};
    renderer.castsShadow = false;
}

void AddHum(SceneObject &object, const ClipPtr &clip, float farthest) {
    object.Add<SoundSource>([&](SoundSource &source) {
        source.clip = clip;
        source.loop = source.playOnStart = true;
        source.nearest = 1;
        source.farthest = farthest;
        source.linear = true;
    });
}

}

void Decorator::Finish(HouseInterior &house) {
    const Plan &plan = PlanOf(house.interiorId);
    AddRailings(house, plan, Furniture(house.interiorId));
    constexpr int TilePatterns[]{1, 3, 5, 1};
    AddTiles(house, plan, floors[static_cast<std::size_t>(TilePatterns[house.interiorId % 4])]);
    AddRugs(house, Furniture(house.interiorId));
    for (int storey = 0; storey < 2; ++storey)
        AddShadows(house, plan.FloorOf(storey));
    for (const Ref<HouseObject> &object : house.objectList)
        if (IsOneOf(object->modelId, Fridges))
            AddHum(object->Object(), HouseSounds::Fridge(), 6);
        else if (object->modelId == Clock)
            AddHum(object->Object(), HouseSounds::Clock(), 5);
}

}
