#pragma once

#include "core/game.h"
#include "traffic/road_checkpoint.h"

namespace game {

class LightHitDestroy;

/// The lamps of one post. It only shows what its checkpoint says.
class TrafficLight : public Component {
public:
    Ref<SceneObject> lights; // holds the three
    Ref<SceneObject> redLight, yellowLight, greenLight;
    Ref<SoundSource> walkers;   // tells people at the kerb whether cars stand
    ClipPtr waitClip, walkClip; // what they hear
    TrafficColor currentColor = TrafficColor::Red;
    int intersectionId = 0;    // among `TrafficManager::intersections`
    int nearestCheckpoint = 0; // among the junction's checkpoints
    Ref<LightHitDestroy> destroyInfo;

    void SetColor(TrafficColor color);

private:
    void OnEnabled() override;
    void OnDisabled() override;
    RoadCheckpoint *Checkpoint() const;
};

}
