/*
 * Shows the player where to go with a flat disc, an upright beam and an arrow, which are built
 * once and then moved, tinted, shown and hidden as needed. Each late frame picks a place: the
 * objective's own or, while that is idle, one worked out from the state of the running robberies.
 * When the place changes, the marker is settled on the floor and the nearest robbery piece beside
 * it is looked up. After that the colour moves between green and gold by the player's distance,
 * the upright parts turn to the camera and the piece pulses in the same colour.
 */
#include "content/effects/objective_place.h"

#include "core/layers.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "heists/heists_manager.h"
#include "heists/mp_businesses.h"
#include "heists/mp_heists.h"
#include "heists/robber_shop.h"
#include "multiplayer/mp_client.h"
#include "player/player_objective.h"
#include "player/the_player.h"
#include "world/small_components.h"

namespace content {

namespace {

constexpr Color Green{0.20f, 1, 0.38f}, Gold{1, 0.80f, 0.22f};
constexpr float DiscWide = 2.7f, LightWide = 2, LightHigh = 2, ArrowWide = 0.4f; // metres

/// White, and as opaque as a function of the place says: x from -1 to 1, y from -1 below to 1 above.
std::shared_ptr<Texture> Paint(const std::function<float(float x, float y)> &opacity,
    const std::function<float(float x, float y)> &brightness = {}) {
    constexpr int Size = 128;
    std::vector<std::uint8_t> pixels;
    for (int row = 0; row < Size; ++row)
        for (int column = 0; column < Size; ++column) {
            // Samples lie at pixel centres and row 0 is the top: the first pixel has x = -0.992
            // and y = 0.992.
            const float x = (static_cast<float>(column) + 0.5f) / Size * 2 - 1,
                        y = 1 - (static_cast<float>(row) + 0.5f) / Size * 2;
            const auto shade = static_cast<std::uint8_t>(255 * (brightness ? Clamp01(brightness(x, y)) : 1));
            for (int part = 0; part < 3; ++part)
                pixels.push_back(shade);
            // The clamp is needed, as the functions below leave the range from 0 to 1: in a corner
            // of its square Disc gives about -0.5.
            pixels.push_back(static_cast<std::uint8_t>(255 * Clamp01(opacity(x, y))));
        }
    return std::make_shared<Texture>(Size, Size, std::move(pixels), true, false);
}

/// A bright rim, faint within, a halo without.
float Disc(float x, float y) {
    constexpr float RimFrom = 0.88f, RimTo = 0.97f, Reach = DiscWide / 2; // metres
    const float r = std::sqrt(x * x + y * y) * Reach;
    if (r < RimFrom) return Lerp(0.12f, 0.40f, r / RimFrom);
    if (r < RimTo) return 0.95f;
    return 0.35f * (1 - (r - RimTo) / (Reach - RimTo));
}

/// Rises out of the floor softly, or one sees where it begins.
float Beam(float x, float y) {
    const float height = (y + 1) / 2, begins = Clamp01(height / 0.12f);
    // A smooth step over the lowest 12% of the height, then a fade towards the top and both sides.
    // In the middle at height 0.12 this gives 0.6 * 1 * 0.83 = 0.5.
    return 0.6f * begins * begins * (3 - 2 * begins) * std::pow(1 - height, 1.5f) * (1 - x * x) * (1 - x * x);
}

/// Points down; how far inside its outline, 1 at the edge of the dark rim.
float ArrowDepth(float x, float y) {
    // The tip is at (0, -0.85), the upper corners at x = -0.9 and 0.9, y = 0.85. The lesser of the
    // distances to the slanted sides and to the top counts.
    const float side = (y + 0.85f) / 1.7f - std::abs(x) / 0.9f, above = 0.85f - y;
    return std::min(side, above) * 6;
}

/// Where a robbery goes on before its rules set a marker: one gets there through other rooms first.
std::optional<Vec3> NextWork() {
    for (const HeistInfo &heist : HeistsManager::Instance->heists) {
        const BusinessRobbery *robbery = heist.robberHeist ? heist.robberHeist->Get<BusinessRobbery>() : nullptr;
        if (!robbery || !robbery->heistRunning || !robbery->heistAvailable || robbery->collectRoutine) continue;
        const BusinessPlaces &places = robbery->places;
        // A shop without a full case gives no place and does not try the branches below; the loop
        // goes on to the next robbery.
        if (const auto *shop = dynamic_cast<const ShopRobbery *>(robbery)) {
            if (const GlassData *nearest = shop->cases.NearestFull(player::Place())) return nearest->zone.centre;
        } else if (places.customTrigger1.size != Zero && robbery->totalCashStolen == 0) {
            return places.collectTrigger.centre;
        } else if (robbery->heistStep == BusinessRobbery::FirstStep) {
            // Zero means that the business has no such place. The bomb goes before the hacking if
            // both are set.
            for (const Vec3 place : {places.plantBombObjective, places.startHackingObjective})
                if (place != Zero) return place;
        }
    }
    return {};
}

/// Online no marker is ever set.
std::optional<Vec3> NextWorkOnline() {
    const MPHeists *heists = MPHeists::Instance.Get();
    const MPHeist *heist =
        heists ? heists->HeistInfo(heists->FindPlayerHeistId(MPClient::Instance->myPlayerId)) : nullptr;
    return heist && heist->IsRunning() ? heist->business->NextWork() : std::nullopt;
}

class ObjectivePlace : public Component {
public:
    Ref<PlayerObjective> objective;

private:
    void OnCreated() override {
        // Each part gets a material of its own, since the light fades out by its alpha while the
        // disc stays.
        const auto part = [&](const char *name, std::shared_ptr<Texture> picture, Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
            auto mesh = std::make_shared<Mesh>();
            mesh->AddQuad(a, b, c, d);
            auto material = std::make_shared<Material>(Material::Kind::Unlit, Green, std::move(picture));
            material->order = 2600;
            material->twoSided = true;
            return Ref(Object().AddChild(name).Add<MeshRenderer>([&](MeshRenderer &renderer) {
                renderer.mesh = mesh;
                renderer.materials = {material};
                renderer.castsShadow = false;
            }));
        };
        const auto upright = [&](const char *name, std::shared_ptr<Texture> picture, float wide, float low,
                                 float high) {
            const float half = wide / 2;
            return part(name, std::move(picture), {-half, low, 0}, {-half, high, 0}, {half, high, 0}, {half, low, 0});
        };
        constexpr float Half = DiscWide / 2;
        disc = part("Disc", Paint(Disc), {-Half, 0, -Half}, {-Half, 0, Half}, {Half, 0, Half}, {Half, 0, -Half});
        light = upright("Light", Paint(Beam), LightWide, 0, LightHigh);
        arrow = upright("Arrow",
            Paint([](float x, float y) { return ArrowDepth(x, y) + 0.5f; },
                [](float x, float y) { return ArrowDepth(x, y) - 0.6f; }),
            ArrowWide, 0, ArrowWide);
        Show(false);
    }

    void OnLateFrame() override {
        constexpr float Largest = 3, Reached = 1.05f, Turns = 0.25f; // metres, seconds
        const Camera *eye = Camera::Main();
        std::optional<Vec3> work;
        // An active objective with an owner decides alone: if its trigger has a radius of 3 m or
        // more, nothing is shown and no robbery is asked for a place.
        if (objective->Object().IsActiveInTree() && objective->objectiveOwner) {
            if (objective->triggerCollider->Radius() < Largest) work = objective->Position();
        } else {
            work = HeistsManager::Instance ? NextWork() : NextWorkOnline();
        }
        const bool shows = eye && work;
        if (shows != shown) Show(shows);
        if (!shows) return Gleam(nullptr);
        const Vec3 place = *work;
        if (place != standsAt) Settle(place);

        const bool there = player::Lives() && Distance(Flat(player::Place()), Flat(place)) < Reached;
        // The full change takes 0.25 s: at 60 frames a second gold moves by 0.067 a frame, so 15
        // frames. Leaving runs it backwards at the same pace.
        gold = MoveTowards(gold, there ? 1.0f : 0.0f, Time::Delta() / Turns);
        const Color color = Lerp(Green, Gold, gold);
        for (const Ref<MeshRenderer> &part : {disc, light, arrow})
            part->materials[0]->SetColor(color);
        // Must follow the loop, which has just given the light the opaque colour.
        light->materials[0]->SetColor(color.WithAlpha(1 - gold));
        // Show switches the arrow on with the rest, so this has to come after it in the frame.
        arrow->SetEnabled(gold < 0.5f);
        FaceEye(*eye);
        Gleam(piece.Get());
    }

    void Show(bool on) {
        shown = on;
        for (const Ref<MeshRenderer> &part : {disc, light, arrow})
            part->SetEnabled(on);
        // A place that no objective has, so that the next showing settles again even where the
        // marker stood before. The floor or the pieces may have changed meanwhile.
        if (!on) standsAt = {9999, 9999, 9999};
    }

    /// On the floor below, beside the thing that one works at.
    void Settle(Vec3 place) {
        constexpr float Deep = 3, Above = 0.03f, Near = 2; // metres
        standsAt = place;
        const Hit floor = Physics::Ray(
            place, -Up, Deep, Bits(layer::Default, layer::Terrain, layer::InteriorCollider, layer::Buildings));
        // Without a floor within 3 m the marker goes 1 m below the place. The 3 cm keep the disc
        // from flickering in the floor's surface.
        Object().SetPosition((floor ? floor.point : place - Up) + Up * Above);
        Gleam(nullptr);
        piece = nullptr;
        if (!HeistsManager::Instance) return;
        float least = Near;
        for (const Ref<SpecialObject> &element : HeistsManager::Instance->activeHeistElements) {
            if (!element || element->door || !element->Object().IsActiveInTree()) continue;
            MeshRenderer *look = element->Object().GetBelow<MeshRenderer>();
            // An element without a mesh counts as 2 m away, which the test below refuses, so
            // `piece` is never set to nothing here.
            const float distance = look ? Distance(look->Bounds().Centre(), place) : Near;
            // Compares with the marker's new height, so the position must be set before this loop.
            // Things whose top is less than 0.3 m above it are passed over.
            const bool lies = look && look->Bounds().high.y < Position().y + 0.3f;
            if (distance >= least || lies) continue;
            // Each find narrows the search: with pieces at 1.5, 0.8 and 1 m, the second replaces
            // the first and the third is refused.
            least = distance;
            piece = look;
        }
    }

    void FaceEye(const Camera &eye) {
        constexpr float High = 1.95f, Bobs = 0.12f, Beat = 1.1f, Full = 7, Least = 0.8f, Most = 2.2f; // metres, seconds
        const Vec3 way = Flat(eye.Position() - Position());
        // Straight above or below the marker there is no direction to turn to; the last pose
        // stays.
        if (Length(way) < 0.1f) return;
        const Quat turned = LookRotation(-way);
        light->Object().SetRotation(turned);
        arrow->Object().SetRotation(turned);
        // Grows with distance so that the arrow stays readable: 1 at 7 m, never under 0.8 (nearer
        // than 5.6 m) nor over 2.2 (beyond 15.4 m).
        const float size = Clamp(Length(way) / Full, Least, Most);
        arrow->Object().SetLocalScale(Vec3(size));
        arrow->Object().SetLocalPosition(Up * (High + Bobs * std::sin(Time::Now() * 6.283f / Beat)));
    }

    /// The thing beats softly; what gleamed before is as it was.
    void Gleam(MeshRenderer *now) {
        constexpr float Low = 0.10f, High = 0.45f, Beat = 1.1f; // seconds
        if (gleams && gleams != now) gleams->OwnMaterial().glow = {0, 0, 0, 1};
        gleams = now;
        if (!now) return;
        // The same sine as the arrow's bobbing, so the piece is brightest when the arrow is
        // highest.
        const float glow = Lerp(Low, High, 0.5f + 0.5f * std::sin(Time::Now() * 6.283f / Beat));
        const Color color = Lerp(Green, Gold, gold) * glow;
        now->OwnMaterial().glow = color.WithAlpha(1);
    }

    // `piece` is what Settle chose, `gleams` what is lit at present; Gleam needs the latter to put
    // out the old one.
    Ref<MeshRenderer> disc, light, arrow, piece, gleams;
    Vec3 standsAt{9999, 9999, 9999};
    float gold = 0; // 1: he stands there
    bool shown = false;
};

}

// Give it an object apart from the objective's own: Settle moves `object`, and a shared one would
// drag along the very position that is read each frame.
void MarkObjective(SceneObject &object, PlayerObjective &objective) {
    object.Add<ObjectivePlace>([&](ObjectivePlace &place) { place.objective = objective; });
}

}
