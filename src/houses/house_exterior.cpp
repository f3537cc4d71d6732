/*
 * Gets a house's inside built when the player comes near and links it to the interior's
 * configuration. StartInteriorLoading links a finished one at once; otherwise a routine loads the
 * shared scene if needed, asks HouseCreator for the house and waits until it is complete. The
 * creator lives in that scene and can vanish during any wait, so it is looked up anew after each.
 */
#include "houses/house_exterior.h"

#include "engine/physics.h"
#include "engine/time.h"
#include "houses/house_creator.h"
#include "houses/house_interior.h"
#include "houses/interiors.h"
#include "player/game_manager.h"
#include "world/scene_streamer.h"

namespace game {

namespace {

constexpr float LongestSceneWait = 10; // seconds

bool SceneReady() { return HouseCreator::Instance && SceneStreamer::Instance->IsHouseInteriorsSceneLoaded(); }

}

void HouseExterior::OnTriggerStay(Collider &other) {
    // This is called again and again while he stands there; the routine's handle and the linked
    // interior keep it from starting more than one loading.
    if (doorstep && !loadingRoutine && !interiorConfig->interior && GameManager::Instance->Player == &other.Object())
        StartInteriorLoading();
}

int HouseExterior::InteriorId() const { return interiorConfig->interiorId; }

void HouseExterior::LinkLoadedInterior() {
    // A house still being built is not linked, so a set interior means a complete one.
    if (!HouseCreator::Instance || !HouseCreator::Instance->IsInteriorLoaded(InteriorId())) return;
    interiorConfig->interior = HouseCreator::Instance->Interior(InteriorId())->Object();
}

void HouseExterior::StartInteriorLoading() {
    if (HouseCreator *creator = HouseCreator::Instance.Get()) {
        if (creator->IsInteriorLoaded(InteriorId())) {
            LinkLoadedInterior();
            return;
        }
        // One that is being built already has its place among those that there may be
        if (!creator->IsInteriorLoading(InteriorId()) && SceneStreamer::Instance->MaxHouseInteriorsReached())
            SceneStreamer::Instance->ForceUnloadHouseInteriors();
    }
    Start(loadingRoutine, LoadInterior());
}

Routine HouseExterior::LoadInterior() {
    if (!SceneReady()) {
        Tell(&SceneStreamer::LoadHouseInteriorsScene, Position());
        // Time is taken off frame by frame, so after about 10 seconds the wait is given up and the
        // check below ends the routine if there is no creator.
        for (float timeout = LongestSceneWait; !SceneReady() && timeout > 0; timeout -= Time::Delta())
            co_await NextFrame();
    }
    if (!HouseCreator::Instance) co_return;
    co_await Seconds(1);
    // Another caller may have begun this house during the pause; it is then only waited for.
    if (HouseCreator::Instance && !HouseCreator::Instance->IsInteriorLoaded(InteriorId()) &&
        !HouseCreator::Instance->IsInteriorLoading(InteriorId()))
        HouseCreator::Instance->LoadInterior(InteriorId());
    // The loop also ends when the house itself is removed. Linking then finds nothing complete and
    // does nothing.
    while (HouseCreator::Instance && HouseCreator::Instance->IsInteriorLoading(InteriorId()))
        co_await NextFrame();
    if (HouseCreator::Instance)
        LinkLoadedInterior();
    else
        StartInteriorLoading(); // the scene was taken down meanwhile
}

}
