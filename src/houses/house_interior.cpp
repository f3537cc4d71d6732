/*
 * Builds the inside of a house from its data over many frames, then hides it until it is needed.
 * Objects are placed first, and doors, interact areas and drawers refer to them by their index in
 * objectList. What stands still is then grouped by material and room and merged into a few meshes,
 * while doors, things in drawers and others marked skipCombine keep their own renderers. At the
 * end the parts get layers and states, and HouseHeists puts its records onto the loot and safes.
 * Pictures of what can be stolen are made by a separate routine, which waits until the house is
 * active.
 */
#include "houses/house_interior.h"

#include "appearance/preview_generator.h"
#include "characters/waiting_spots.h"
#include "core/game_controller.h"
#include "core/layers.h"
#include "engine/graphics.h"
#include "houses/door.h"
#include "houses/house_creator.h"
#include "houses/house_heists.h"
#include "houses/house_loot.h"
#include "houses/house_safe.h"
#include "player/interact_area.h"
#include "player/interactable_object.h"
#include "world/small_components.h"

#include <map>
#include <tuple>

namespace game {

namespace {

constexpr int ObjectsPerFrame = 5;

/// Whether a drawer has the thing behind its front.
bool Holds(const InteractableObject &drawer, const SceneObject &thing) {
    if (drawer.states.size() < 2) return false;
    // The way from the shut to the open position gives the direction in which the drawer comes
    // out; a drawer that hardly moves has none, and the division by its length below would fail.
    const Vec3 travel = drawer.states[1].position - drawer.states[0].position;
    const float length = glm::length(travel);
    if (length < 0.01f) return false;
    constexpr float Deeper = 1.4f, Slack = 0.02f; // it does not come out all the way
    const BoxCollider &front = *drawer.Get<BoxCollider>();
    const Vec3 place = drawer.Object().ToLocal(thing.Position()), way = travel / length;
    const Vec3 half = front.Size() * 0.5f, away = place - front.Centre();
    // Splits the offset from the front's centre into a depth along the way and a rest across it.
    // With the way (0, 0, 1), a length of 0.4 and an offset of (0.1, 0, -0.2), the depth is 0.2
    // and the rest (0.1, 0, 0). The thing is held, since 0.2 is below 0.4 * 1.4 = 0.56, if the
    // front's half width is at least 0.08.
    const float behind = -glm::dot(away, way);
    const Vec3 aside = glm::abs(away + way * behind);
    return behind > -Slack && behind < length * Deeper && aside.x <= half.x + Slack && aside.y <= half.y + Slack &&
           aside.z <= half.z + Slack;
}

GeneratePreview *PreviewOf(const HouseObject &object) {
    if (object.houseLoot && object.houseLoot->preview) return object.houseLoot->preview.Get();
    return object.houseSafe ? object.houseSafe->preview.Get() : nullptr;
}

}

void HouseInterior::StartLoadingInteriorObjects() { Start(LoadObjectsRoutine()); }

// The order of the steps matters. All objects must be in the list before doors and areas look them
// up, and drawers must be filled before Groups runs, because FillDrawer marks things that may not
// be merged. The waits between steps spread the work, so other code can see a house half built;
// fullyLoaded tells when it is done.
Routine HouseInterior::LoadObjectsRoutine() {
    objectList.resize(data->objects.size());
    staticColliders = Object().AddChild("Static Colliders");
    co_await NextFrame();

    for (std::size_t number = 0; number < objectList.size(); ++number) {
        PlaceObject(number);
        if (number % ObjectsPerFrame == ObjectsPerFrame - 1) co_await NextFrame();
    }
    co_await NextFrame();
    for (const HeistInteriorFixture &record : data->doors)
        HangDoor(record);
    co_await NextFrame();
    for (const HeistLootSpot &spot : data->interactAreas)
        AddInteractArea(spot);
    co_await NextFrame();

    const std::vector<Group> groups = Groups();
    for (std::size_t i = 0; i < groups.size(); ++i) {
        const Vec3 middle = Gather(groups[i]);
        co_await NextFrame();
        // A single object keeps its own renderers, which Gather left on, so there is nothing to
        // merge.
        if (groups[i].size() < 2) continue; // stays as it is
        Combine(groups[i], middle, false);
        co_await NextFrame();
        Combine(groups[i], middle, true);
        co_await NextFrame();
    }

    RegisterWaitingSpots();
    co_await NextFrame();
    for (const Ref<HouseObject> &object : objectList)
        SetLayers(*object);
    co_await NextFrame();
    Tell(&HouseCreator::AsignMpObjectsData, interiorId);
    ReadyParts();
    co_await NextFrame();
    if (HouseCreator::Instance && HouseCreator::Instance->style) HouseCreator::Instance->style->Finish(*this);
    // Set before the call below, which returns at once for an interior that is not fully loaded.
    fullyLoaded = true;
    Tell(&HouseHeists::SyncHouseHeistObjects, interiorId);
    Object().SetActive(false);
}

void HouseInterior::PlaceObject(std::size_t number) {
    const HouseCreator &creator = *HouseCreator::Instance;
    const HeistPropPlacement &placement = data->objects[number];
    SceneObject &copy = creator.models.at(static_cast<std::size_t>(placement.modelId))
                            .Copy(&Object(), placement.position, FromAngles(placement.rotation),
                                [&](SceneObject &root) { root.SetLocalScale(placement.scale); });
    HouseObject &object = copy.Need<HouseObject>();
    object.objectId = static_cast<int>(number);
    object.roomId = placement.roomId;
    object.materialIndex = placement.materialIndex;
    // The place in the list is the same as in the data, and it is also the objectId by which the
    // heist records find the thing.
    objectList[number] = object;
    if (creator.style) creator.style->Dress(object, interiorId);
    if (object.skipCombine || object.door) { // a thing of its own
        const std::shared_ptr<Material> material = MaterialOf(object);
        if (material && object.renderer) object.renderer->materials = {material};
        for (const Ref<MeshRenderer> &part : object.childsRenderers)
            if (material) part->materials = {material};
    }
    if (object.skipCombine) {
        copy.SetActive(true);
        return;
    }
    // The colliders move under one common parent; those of a skipCombine thing stayed with it,
    // through the return above.
    for (const Ref<SceneObject> &collider : object.colliders)
        collider->SetParent(staticColliders.Get());
}

/// What the creator has for it, in this house's colours.
std::shared_ptr<Material> HouseInterior::MaterialOf(const HouseObject &object) const {
    const HouseCreator &creator = *HouseCreator::Instance;
    const std::shared_ptr<Material> plain = creator.GetMaterial(object.materialType, object.materialIndex);
    if (!plain || !creator.style) return plain;
    // Each plain material is painted once per house and then reused, so objects with the same
    // material share one instance and not a new copy each.
    for (const auto &[from, own] : painted)
        if (from == plain) return own;
    painted.emplace_back(plain, creator.style->Paint(plain, interiorId));
    return painted.back().second;
}

void HouseInterior::HangDoor(const HeistInteriorFixture &record) {
    HouseObject &object = *objectList.at(static_cast<std::size_t>(record.objectIndex));
    Door &door = *object.door;
    // Positions and rotations are separate lists, so a door may have only one kind of movement.
    // Each open value must have its partner at the same place, as at() throws otherwise.
    for (std::size_t leaf = 0; leaf < record.movePos.size(); ++leaf) {
        door.doors.at(leaf).movePos = record.movePos[leaf];
        door.doors.at(leaf).openPos = record.openPos.at(leaf);
    }
    for (std::size_t leaf = 0; leaf < record.moveRot.size(); ++leaf) {
        door.doors.at(leaf).moveRot = record.moveRot[leaf];
        door.doors.at(leaf).openRot = record.openRot.at(leaf);
    }
    if (record.hasTeleport) {
        door.teleport = Object().AddChild("Teleport", record.teleportPosition, FromAngles(record.teleportRotation));
    }
    // Doors are left out of the groups, so Gather does not switch them on and it has to happen
    // here.
    object.Object().SetActive(true);
    interiorDoors.emplace_back(door);
}

void HouseInterior::AddInteractArea(const HeistLootSpot &spot) {
    SceneObject &copy =
        interactAreaTemplate.Copy(&Object(), spot.position, FromAngles(0, spot.yaw, 0), [&](SceneObject &root) {
            root.SetLocalScale(spot.scale);
            root.Need<BoxCollider>().Set(spot.triggerCenter, spot.triggerSize);
            InteractArea &area = root.Need<InteractArea>();
            // The numbers come in pairs of an object and one of its parts: 12, 0, 12, 1 names the
            // first two parts of object 12. An odd number at the end is ignored.
            for (std::size_t i = 0; i + 1 < spot.parts.size(); i += 2)
                area.interactableObjects.push_back(
                    objectList.at(static_cast<std::size_t>(spot.parts[i]))
                        ->interactableObjects.at(static_cast<std::size_t>(spot.parts[i + 1])));
        });
    InteractArea &area = copy.Need<InteractArea>();
    interactAreas.emplace_back(area);

    for (const Ref<InteractableObject> &drawer : area.interactableObjects)
        FillDrawer(*drawer);
}

/// What lies in a drawer comes out with it.
void HouseInterior::FillDrawer(InteractableObject &drawer) {
    constexpr float Near = 1.5f; // squared metres
    for (const Ref<HouseObject> &thing : objectList) {
        SceneObject &object = thing->Object();
        // The cheap tests come first and Holds last. The limit is on the squared distance, so it
        // reaches about 1.22 metres. Only things directly under the house are taken, so one that
        // already lies in a drawer is not moved to another.
        if (SquaredDistance(object.Position(), drawer.Position()) > Near || object.Parent() != &Object() ||
            thing->door || thing->houseSafe || (!thing->houseLoot && !thing->interactableObjects.empty()) ||
            !Holds(drawer, object))
            continue;
        object.SetParent(&drawer.Object());
        if (thing->houseLoot) continue;
        // A merged mesh would stay behind when the drawer opens, so the thing is kept out of the
        // groups. It then misses what Gather does for the others, and gets its material and is
        // switched on here.
        thing->skipCombine = true;
        if (const std::shared_ptr<Material> material = MaterialOf(*thing); material && thing->renderer)
            thing->renderer->materials = {material};
        object.SetActive(true);
    }
}

// Merging

std::vector<HouseInterior::Group> HouseInterior::Groups() const {
    // The room is part of the key, so a merged mesh does not reach over several rooms. Objects of
    // one group share a material, which lets a single renderer draw them.
    std::map<std::tuple<HouseMaterialType, int, int>, Group> groups;
    for (const Ref<HouseObject> &object : objectList)
        if (!object->door && !object->skipCombine)
            groups[{object->materialType, object->materialIndex, object->roomId}].push_back(object);
    std::vector<Group> list;
    for (auto &[key, group] : groups)
        list.push_back(std::move(group));
    return list;
}

// Returns the average of the local positions: objects at x = 1, 3 and 8 give 4. In a group of two
// or more the renderers are switched off, since the merged mesh will draw them, but the objects
// themselves are switched on so that their other components work.
Vec3 HouseInterior::Gather(const Group &group) {
    const std::shared_ptr<Material> material = MaterialOf(*group.front());
    Vec3 middle = Zero;
    for (const Ref<HouseObject> &object : group) {
        middle += object->Object().LocalPosition() / static_cast<float>(group.size());
        const bool alone = group.size() == 1;
        if (object->renderer) {
            if (alone && material) object->renderer->materials = {material};
            object->renderer->SetEnabled(alone);
        }
        if (object->glassRenderer) {
            object->glassRenderer->SetEnabled(alone);
            if (alone) object->glassRenderer->materials = {HouseCreator::Instance->windowsGlassMaterial};
        }
        for (const Ref<MeshRenderer> &part : object->childsRenderers)
            if (material) part->materials = {material};
        object->Object().SetActive(true);
    }
    return middle;
}

void HouseInterior::Combine(const Group &group, Vec3 middle, bool glass) {
    std::vector<std::pair<const Mesh *, Mat4>> pieces;
    // Brings each piece into the space of a holder standing at the middle. An object at x = 5 with
    // the middle at 4 lands at 1 in the mesh, and the holder's own position puts it back at 5.
    const Mat4 toMiddle = glm::inverse(glm::translate(Object().Matrix(), middle));
    for (const Ref<HouseObject> &object : group)
        if (const MeshRenderer *renderer = (glass ? object->glassRenderer : object->renderer).Get();
            renderer && renderer->mesh)
            pieces.emplace_back(renderer->mesh.get(), toMiddle * renderer->Object().Matrix());
    // Many groups may have no glass; they get no empty holder.
    if (pieces.empty()) return;
    std::shared_ptr<Material> material =
        glass ? HouseCreator::Instance->windowsGlassMaterial : MaterialOf(*group.front());
    // Without a material from the creator, the first object's own is used for the whole mesh.
    if (!material && !group.front()->renderer->materials.empty()) material = group.front()->renderer->materials.front();
    SceneObject &holder = roomCenterTemplate.Copy(&Object(), middle);
    MeshRenderer &renderer = *holder.Need<HouseRoomCenter>().meshRenderer;
    renderer.mesh = Mesh::Merge(pieces);
    renderer.materials = {material};
    combinedMeshes.push_back(renderer.mesh);
}

// The last touches

void HouseInterior::RegisterWaitingSpots() {
    if (data->waitingSpots.empty() || !Alone() || !WaitingSpots::Instance) return;
    WaitingSpots &keeper = *WaitingSpots::Instance;
    // The first position goes to the group itself and the others become its spots, so five
    // positions make four spots. The group's id is not its place in the list, hence the lookup
    // below.
    waitingSpotsGroupId = keeper.AddGroup(data->waitingSpots.front(), false);
    std::vector<SpotInfo> spots;
    for (std::size_t i = 1; i < data->waitingSpots.size(); ++i) {
        SpotInfo spot;
        spot.position = data->waitingSpots[i];
        spots.push_back(spot);
    }
    keeper.AddSpots(keeper.GetGroupListIndex(waitingSpotsGroupId), spots);
}

void HouseInterior::SetLayers(HouseObject &object) {
    const auto collidersTo = [&](int layer) {
        for (const Ref<SceneObject> &collider : object.colliders)
            collider->SetLayer(layer);
    };
    switch (object.materialType) {
    case HouseMaterialType::Props:
        collidersTo(layer::InteriorProps);
        for (const Ref<InteractableObject> &part : object.interactableObjects)
            part->Object().SetLayer(layer::InteriorProps);
        break;
    case HouseMaterialType::Other:
        if (object.door) {
            object.Object().SetLayer(layer::Default);
            for (const DoorInfo &leaf : object.door->doors)
                if (leaf.doorTransform) leaf.doorTransform->SetLayer(layer::Default);
            break;
        }
        if (object.houseLoot) {
            object.Object().SetLayer(layer::Default);
            object.houseLoot->cashInteractable->Object().SetLayer(layer::Default);
            break;
        }
        // Unlike doors and loot, a safe does not leave the switch here: its colliders still get
        // the props layer below.
        if (HouseSafe *safe = object.houseSafe.Get()) {
            object.Object().SetLayer(layer::Default);
            safe->safeDoor->Object().SetLayer(layer::Default);
            for (SceneObject *bundle : safe->cash->Children())
                bundle->SetLayer(layer::Default);
        }
        collidersTo(layer::InteriorProps);
        break;
    default:
        collidersTo(layer::InteriorCollider);
    }
}

/// Online the server tells the state of what can be used; alone all is shut.
void HouseInterior::ReadyParts() {
    if (Online()) return;
    // Loot is passed over because its state comes from the heist records, which are synced after
    // this step.
    for (const Ref<HouseObject> &object : objectList)
        if (!object->houseLoot)
            for (const Ref<InteractableObject> &part : object->interactableObjects)
                part->TransitionToState(0, true);
}

void HouseInterior::SetMpId(int object, int number) {
    SpecialObject *shared = objectList.at(static_cast<std::size_t>(object))->specialObject.Get();
    if (!shared) return; // the picture before a safe has its number as a part
    // The number is set before the component is switched on, so it never runs enabled with an old
    // one.
    shared->objectId = number;
    shared->SetEnabled(true);
}

void HouseInterior::SetMpId(int object, int part, int number) {
    const HouseObject &host = *objectList.at(static_cast<std::size_t>(object));
    SpecialObject &shared = *host.interactableObjects.at(static_cast<std::size_t>(part))->specialObject;
    shared.objectId = number;
    shared.SetEnabled(true);
}

// Pictures of what can be stolen

void HouseInterior::OnEnabled() {
    if (std::exchange(lootPreviewPending, false)) StartLootPreviewGeneration();
}

// A house that is not active only notes the wish, and OnEnabled starts the pictures when it is
// switched on. A new request stops a running routine first, so two do not work on the same list.
void HouseInterior::StartLootPreviewGeneration() {
    if (!Object().IsActiveInTree()) {
        lootPreviewPending = true;
        return;
    }
    Stop(lootPreviewRoutine);
    Start(lootPreviewRoutine, LootPreviewRoutine());
}

Routine HouseInterior::LootPreviewRoutine() {
    for (std::size_t number = 0; number < objectList.size(); ++number) {
        const Ref<GeneratePreview> wanted = PreviewOf(*objectList[number]);
        if (!wanted || !HouseCreator::Instance) continue;
        const HouseObject &object = *objectList[number];
        // Things with the same model and material index get the same id, so a picture made for one
        // serves the others.
        wanted->previewId = object.modelId + PreviewGenerator::houseObjectId +
                            object.materialIndex * PreviewGenerator::houseObjectMaterialId;
        if (wanted->generatedPreview) continue;
        if (!PreviewGenerator::Instance->HavePreview(wanted.Get())) {
            // What was stolen is pictured whole all the same: from another copy of its model
            const Ref<SceneObject> copy = HouseCreator::Instance->models.at(static_cast<std::size_t>(object.modelId))
                                              .Copy(&HouseCreator::Instance->Object());
            HouseObject &model = copy->Need<HouseObject>();
            // The copy takes over the materials of the thing in the house, so the picture shows
            // the colours it has there.
            if (object.renderer && model.renderer) model.renderer->materials = object.renderer->materials;
            for (std::size_t part = 0; part < model.childsRenderers.size(); ++part)
                model.childsRenderers[part]->materials = object.childsRenderers.at(part)->materials;
            const Ref<GeneratePreview> picture = PreviewOf(model);
            picture->previewId = wanted->previewId;
            PreviewGenerator::Instance->AddForGenerate(picture.Get());
            while (picture && !PreviewGenerator::Instance->HavePreview(picture.Get()))
                co_await NextFrame();
            // Both are tested again because the copy or the house may have been destroyed during
            // the wait. The picture is handed over to the real thing before the copy goes.
            if (picture && wanted) {
                wanted->generatedPreview = PreviewGenerator::Instance->PictureOf(wanted->previewId);
                PreviewGenerator::Instance->ReplaceGenerated(picture.Get(), wanted.Get());
            }
            if (copy) copy->Destroy();
            continue;
        }
        wanted->generatedPreview = PreviewGenerator::Instance->PictureOf(wanted->previewId);
    }
}

}
