/*
 * Shows the colour of one checkpoint on the lamps of a post and plays the matching sound for
 * walkers. On being enabled the post takes over the checkpoint's present colour and registers
 * there as lightsController, through which later changes reach SetColor. A destroyed post goes
 * dark and silent but still keeps currentColor up to date.
 */
#include "traffic/traffic_light.h"

#include "core/player_data.h"
#include "engine/sound.h"
#include "traffic/road_intersection.h"
#include "traffic/traffic_lights_manager.h"
#include "traffic/traffic_manager.h"
#include "world/lightmaps.h"

namespace game {

RoadCheckpoint *TrafficLight::Checkpoint() const {
    const TrafficManager *traffic = TrafficManager::Instance.Get();
    // A negative index turns into a huge number here, so the two range checks below refuse it as
    // well.
    const auto junction = static_cast<std::size_t>(intersectionId),
               checkpoint = static_cast<std::size_t>(nearestCheckpoint);
    if (!traffic || junction >= traffic->intersections.size()) return nullptr;
    const auto &checkpoints = traffic->intersections[junction]->checkpoints;
    return checkpoint < checkpoints.size() ? checkpoints[checkpoint].Get() : nullptr;
}

void TrafficLight::OnEnabled() {
    RoadCheckpoint *checkpoint = Checkpoint();
    if (!checkpoint) return;
    SetColor(checkpoint->getTrafficColor());
    checkpoint->lightsController = this;
}

void TrafficLight::OnDisabled() {
    RoadCheckpoint *checkpoint = Checkpoint();
    // Another post may have registered at the same checkpoint meanwhile; its entry has to stay.
    if (checkpoint && checkpoint->lightsController == this) checkpoint->lightsController = nullptr;
}

void TrafficLight::SetColor(TrafficColor color) {
    currentColor = color;
    const bool stands = !destroyInfo || !destroyInfo->IsDestroyed();
    const auto show = [&](const Ref<SceneObject> &lamp, TrafficColor of) {
        if (lamp) lamp->SetActive(stands && color == of);
    };
    show(greenLight, TrafficColor::Green);
    show(yellowLight, TrafficColor::Yellow);
    show(redLight, TrafficColor::Red);
    if (!walkers) return;
    const ClipPtr &told = color == TrafficColor::Red ? walkClip : waitClip;
    if (!stands || !Setting(BoolSetting::Sound)) return walkers->Stop();
    if (walkers->IsPlaying() && walkers->clip == told) return; // yellow goes on as green did
    walkers->clip = told;
    walkers->Play();
}

}
