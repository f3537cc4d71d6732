#pragma once

#include "core/game.h"

namespace game {

class MapStreamerProp;
class MapStreamerProps;

/// Dresses a part of the map for Christmas, or takes the holiday's things out before the streamer uses them.
class ChristmasMapUpdate : public Component {
public:
    // What the part has; the others are none
    Ref<MapStreamerProps> blockProps;
    std::vector<Ref<MapStreamerProp>> christmasProps;       // the last ones of the block
    std::vector<std::shared_ptr<Material>> winterMaterials; // snow lies on what faces up
    Ref<SceneObject> water, ice, snowingParticles, fireworksBuyArea;

private:
    void OnStart() override;
};

/// The lamps of all trees change their colours together.
class ChristmasTreeLights : public Component {
public:
    Ref<MeshRenderer> lightsRenderer;
    float changeInterval = 1; // seconds
    int colors = 5;
    Vec2 colorOffset{0.029f, 0}; // on the picture
    float lastChangeTime = 0;    // game time
    int colorIndex = 0;

private:
    void OnFrame() override;
};

class SnowCannon : public Component {
public:
    Ref<SceneObject> propeller;  // may be none
    float propellerSpeed = 1000; // degrees a second

private:
    void OnFrame() override;
};

}
