/*
 * Sets up the reaper who haunts the mansion: the ground he walks on, the places he can appear at
 * and the figure himself. MakeReaper hangs the three below one object and hands
 * GrimReaperController its body, agent, sounds and places. MansionGround watches the mansion's
 * interior and lays or removes a navigation patch as that comes and goes. The patch and the
 * reaper's agent share one area number, which ties his paths to that floor.
 */
#include "content/scenes/game_scene.h"

#include "characters/grim_reaper_controller.h"
#include "content/houses/plans.h"
#include "content/people/reaper_figure.h"
#include "content/sounds/holiday_sounds.h"
#include "core/areas.h"
#include "core/layers.h"
#include "core/tags.h"
#include "core/world_numbers.h"
#include "engine/mesh.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/settings.h"
#include "engine/sound.h"
#include "houses/door.h"
#include "houses/house_creator.h"
#include "houses/house_interior.h"
#include "houses/house_interiors_data.h"
#include "world/halloween_decorations.h"

namespace content {

namespace {

/// Makes the mansion's floors walkable while its inside stands.
class MansionGround : public Component {
private:
    // Acts when the interior and the patch disagree: a loaded interior without a patch gets one,
    // and a patch whose interior has gone is destroyed. If navigation is not ready, the patch
    // stays null, so the next step tries again.
    void OnStep() override {
        const HouseInterior *inside = HouseCreator::Instance ? HouseCreator::Instance->Interior(Mansion) : nullptr;
        const bool stands = inside && inside->fullyLoaded;
        if (stands == static_cast<bool>(patch)) return;
        if (patch) patch->Object().Destroy();
        patch = stands && Navigation::IsReady() ? &Lay(*inside) : nullptr;
    }

    /// From all that is solid in there.
    NavPatch &Lay(const HouseInterior &inside) {
        // Gathers the solid shapes into one surface, with their corners already moved by the
        // matrix of the object they belong to.
        NavSource source;
        NavSource::Surface &solid = source.surfaces.emplace_back();
        solid.area = area::MansionInterior;
        const auto add = [&](const Mesh &mesh, const Mat4 &place) {
            // A mesh counts its corners from 0, but here they share one list. With 24 corners
            // stored already, a triangle 0, 1, 2 becomes 24, 25, 26.
            const auto first = static_cast<std::uint32_t>(solid.vertices.size());
            for (Vec3 corner : mesh.positions)
                solid.vertices.push_back(Vec3(place * glm::vec4(corner, 1)));
            for (const auto &part : mesh.parts)
                for (std::uint32_t corner : part)
                    solid.triangles.push_back(first + corner);
        };
        for (const Collider *collider : inside.Object().AllBelow<Collider>()) {
            // Triggers block nobody, and a door taken as solid would close its doorway to the path
            // for good, even when it stands open.
            if (collider->IsTrigger() || collider->Object().GetAbove<Door>()) continue;
            // Boxes and meshes are the two shapes understood here; a collider of another kind adds
            // nothing to the ground.
            if (const auto *box = dynamic_cast<const BoxCollider *>(collider)) {
                Mesh block;
                block.AddBox(box->Centre(), box->Size());
                add(block, collider->Object().Matrix());
            } else if (const auto *form = dynamic_cast<const MeshCollider *>(collider); form && form->GetMesh()) {
                add(*form->GetMesh(), collider->Object().Matrix());
            }
        }
        return Object().AddChild("Ground").Add<NavPatch>([&](NavPatch &made) { made.source = std::move(source); });
    }

    Ref<NavPatch> patch;
};

/// In the middle of each large room.
void AddSpawns(SceneObject &root, const HouseInteriorLayout &layout) {
    constexpr float Large = 18; // square metres
    const houses::Plan &plan = houses::PlanOf(Mansion);
    for (const houses::Plan::Room &room : plan.rooms) {
        // A room made of several areas is measured by its first one, which also gives the spot. An
        // area of 4 by 4 is 16 and falls short; 4 by 5 is 20 and gets a place.
        const houses::Plan::Area &floor = room.floors.front();
        const Vec2 size = floor.high - floor.low, middle = (floor.low + floor.high) * 0.5f;
        if (size.x * size.y < Large) continue;
        const Vec3 place = layout.ToWorld({middle.x, plan.FloorOf(room.storey), middle.y});
        // Turned by 90 degrees where the plan is longer in x than in y: 6 by 4 gives 90, 4 by 6
        // and a square give 0.
        root.AddChild(room.kind).SetPose(place, FromAngles(0, size.x > size.y ? 90.0f : 0, 0));
    }
}

void MakeReaper(GameScene &game) {
    if (!HouseInteriorsData::Instance && game.scene.All<HouseInteriorsData>().empty()) return;
    const HouseInteriorsData &houses = *game.scene.All<HouseInteriorsData>().front();
    SceneObject &home = SceneObject::New("Haunted mansion", nullptr, &game.scene);
    home.Add<MansionGround>();
    SceneObject &spawns = home.AddChild("Reaper's places");
    AddSpawns(spawns, houses.interiorData.at(Mansion));

    SceneObject &root = home.AddChild("Reaper");
    // Out of season he is built all the same, but stays switched off.
    root.SetActive(IsHalloween());
    root.SetTag(tag::GrimReaper);
    root.SetLayer(layer::Character);
    // Without a large room there is no place to take, and he stays where he was made.
    if (spawns.ChildCount() > 0) root.SetPosition(spawns.Child(0).Position());
    GrimReaperController &reaper = root.Add<GrimReaperController>();
    reaper.spawnsRoot = spawns;
    reaper.rigidBody = root.Add<Body>([](Body &body) {
        body.SetKinematic(true);
        body.SetGravity(false);
        body.smooth = true;
    });
    reaper.collider = root.Add<CapsuleCollider>([](CapsuleCollider &capsule) {
        capsule.SetRadius(0.35f);
        capsule.SetHeight(2);
        capsule.SetCentre({0, 1.05f, 0});
    });
    reaper.navAgent = root.Add<NavAgent>([](NavAgent &agent) {
        // Must be the area that MansionGround gives its patch, or the agent finds no floor to walk
        // on.
        agent.areas = AreaBit(area::MansionInterior);
        agent.speed = 4.2f; // walkers outrun him
        agent.turnSpeed = 240;
        // The agent works out the way but leaves the object where it is; moving it falls to other
        // code.
        agent.movesObject = false;
    });
    const Person person = BuildReaper(root, reaper.belongings);
    reaper.renderers = {person.renderer};
    reaper.animator = person.animator;
    // Has to follow BuildReaper, since the layer is handed down to the parts of the finished
    // model.
    person.model->SetLayerBelow(layer::Character);

    SceneObject &mist = root.AddChild("Mist", {0, 1, 0});
    AddMist(mist);
    reaper.blackMyst = mist.Add<HalloweenBlackMyst>();
    // Two sources at head height, so that the looping breath can go on while a scream or a swing
    // sounds from the other.
    const auto voice = [&](const char *name) {
        return &root.AddChild(name, {0, 1.7f, 0}).Add<SoundSource>([](SoundSource &source) {
            source.nearest = 3;
            source.farthest = 45;
        });
    };
    reaper.sfxAudio = voice("Voice");
    reaper.breathAudio = voice("Breath");
    reaper.breathAudio->clip = HolidaySounds::ReaperBreathes();
    reaper.breathAudio->loop = true;
    reaper.scream1Clip = HolidaySounds::ReaperScreams();
    reaper.scream2Clip = HolidaySounds::ReaperShrieks();
    reaper.swingClip = HolidaySounds::ScytheSwings();
    reaper.hitClip = HolidaySounds::ScytheHits();
}

const ScenePart part{90, MakeReaper};

}

}
