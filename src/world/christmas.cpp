/*
 * Sets the map's Christmas dressing once at the start, or takes it out when the season is off, and
 * moves the tree lights' colours and a cannon's propeller frame by frame.
 */
#include "world/christmas.h"

#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "world/halloween_decorations.h"
#include "world/map_streamer.h"

namespace game {

void ChristmasMapUpdate::OnStart() {
    const bool on = IsChristmas();
    for (const std::shared_ptr<Material> &material : winterMaterials)
        material->SetNumber("_Snow", on ? 1.0f : 0.0f);
    if (fireworksBuyArea) fireworksBuyArea->SetActive(on);
    if (!on) {
        if (blockProps) {
            auto &props = blockProps->props;
            // As many props go from the end as christmasProps holds: 50 with 8 of them leave 42.
            // The minimum keeps the unsigned subtraction from wrapping round when the block's list
            // is the shorter one.
            props.resize(props.size() - std::min(props.size(), christmasProps.size()));
        }
        Object().SetActive(false);
        return;
    }
    if (water) water->SetActive(false);
    if (ice) ice->SetActive(true);
    if (snowingParticles && PlayerData::Instance->GetBoolSetting(BoolSetting::HighGraphics))
        snowingParticles->SetActive(true);
}

void ChristmasTreeLights::OnFrame() {
    if (Time::Now() - lastChangeTime <= changeInterval) return;
    lastChangeTime = Time::Now();
    if (++colorIndex >= colors) colorIndex = 0;
    lightsRenderer->materials.at(0)->textureOffset = colorOffset * static_cast<float>(colorIndex);
}

void SnowCannon::OnFrame() {
    if (propeller)
        propeller->SetLocalRotation(propeller->LocalRotation() * FromAngles(-Time::Delta() * propellerSpeed, 0, 0));
}

}
