#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/game_manager.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/scene.h"
#include "houses/house_creator.h"
#include "houses/house_heists.h"
#include "houses/house_interior.h"
#include "houses/house_loot.h"
#include "houses/house_object.h"
#include "houses/house_safe.h"
#include "player/character_info.h"
#include "player/fp_camera_look.h"
#include "player/fp_weapon_list.h"
#include "player/interact_area.h"
#include "player/interactable_object.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "ui/objectives_ui.h"

#include <stdexcept>

namespace content {

using namespace engine;
using namespace game;

namespace {

constexpr float Eyes = 0.65f; // above the player's middle

int HouseOfPlayer() { return GameManager::Instance->PlayerInHouseInterior(); }

void Expect(bool so, const char *otherwise) {
    if (!so) throw std::runtime_error(otherwise);
}

void EnterHouse(Tour &tour, int number, std::size_t door = 0) {
    const city::House &house = city::TheCity().houses.at(static_cast<std::size_t>(number));
    const city::Spot &wall = house.doors.at(door);
    const Vec3 out = FromAngles(0, wall.yaw, 0) * Forward;
    Appear(tour, wall.position + out * 0.9f + Up * 1.1f, {0, wall.yaw + 180, 0});
    tour.WaitUntil("the house to be built", 30,
        [number] { return HouseCreator::Instance && HouseCreator::Instance->IsInteriorLoaded(number); });
    tour.Wait(1);
    tour.Picture("front-door", "before a front door: the house behind it stands ready");
    tour.Tap("Door handle");
    tour.Wait(1.5f);
    Expect(HouseOfPlayer() == number, "the front door leads elsewhere");
}

/// The space from which a thing can be used.
const BoxCollider &AreaOf(const InteractableObject &thing) {
    for (const Ref<InteractArea> &area : HouseCreator::Instance->Interior(HouseOfPlayer())->interactAreas)
        for (const Ref<InteractableObject> &other : area->interactableObjects)
            if (other == &thing) return area->Object().Need<BoxCollider>();
    throw std::runtime_error("the thing can't be used from anywhere");
}

/// Stands where it can be seen, looks at it and does what is offered.
void Use(Tour &tour, const InteractableObject &thing, const char *name, const char *seen) {
    const Vec3 middle = thing.objCollider->Bounds().Centre();
    const BoxCollider &area = AreaOf(thing);
    const Hit floor = Physics::Ray(middle, -Up, 4, Bits(layer::InteriorCollider));
    if (!floor) throw std::runtime_error("the thing hangs over nothing");
    const float height = floor.point.y + 1.05f;
    for (float metres = std::max(0.7f, (height + Eyes - middle.y) * 0.75f); metres < 2.5f; metres += 0.3f)
        for (int turn = 0; turn < 16; ++turn) {
            const Vec3 aside = FromAngles(0, 22.5f * static_cast<float>(turn), 0) * Vec3(0, 0, metres);
            const Vec3 place = Vec3(middle.x, height, middle.z) + aside, eye = place + Up * Eyes;
            const Hit sight =
                Physics::Ray(eye, glm::normalize(middle - eye), 5, SeenLayers & ~Bits(layer::PlayerPosition));
            if (!sight || &sight.collider->Object() != &thing.Object()) continue;
            if (!area.Contains({place.x, area.Bounds().Centre().y, place.z})) continue;
            if (!Physics::InCapsule(place + Up * 0.5f, place - Up * 0.5f, 0.32f,
                    Bits(layer::Default, layer::InteriorCollider, layer::InteriorProps))
                     .empty())
                continue;
            const Vec3 angles = ToAngles(LookRotation(middle - eye));
            PlayerPosition::Instance->SetPlayerPosition(place, {0, angles.y, 0}, false, false);
            GameManager::Instance->Player->Need<FP_CameraLook>().rotationY =
                angles.x > 180 ? 360 - angles.x : -angles.x;
            tour.Wait(1.5f); // who has just appeared is noticed a little later
            tour.WaitUntil(
                "an action to be offered", 4, [] { return ObjectivesUI::Instance->ObjectiveButtonVisible(); });
            tour.Picture(name, seen);
            tour.Tap("Objective button");
            tour.Wait(0.8f);
            return;
        }
    throw std::runtime_error("the thing can't be seen from anywhere");
}

void RobHouse(Tour &tour) {
    BeginAnew(tour);
    EnterHouse(tour, 0);
    tour.Picture("inside", "the robbery has begun: in the hall of a house");
    const HouseInterior &house = *HouseCreator::Instance->Interior(0);
    for (const HouseLootData &loot : HouseHeists::Instance->houseHeists.at(0).loot) {
        const HouseLoot &object = *house.objectList.at(static_cast<std::size_t>(loot.objectId))->houseLoot;
        if (auto *drawer = object.Object().Parent()->Get<InteractableObject>())
            Use(tour, *drawer, "drawer", "a drawer that may hold something");
        Use(tour, *object.cashInteractable, "loot", "loot");
        Expect(object.houseLootState == HouseLootState::Stolen, "the loot is still there");
    }
}

const Tour::Station robStation{1100, "houses: rob", RobHouse};

}

}
