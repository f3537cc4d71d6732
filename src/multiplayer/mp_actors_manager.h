#pragma once

#include "core/game.h"

namespace game {

class MPHeistActor;

/// The people in the businesses of the online game. They are seen near the player only.
class MPActorsManager : public Component {
public:
    static inline Ref<MPActorsManager> Instance;

    std::vector<Ref<CharacterInfo>> heistActors;
    bool streamingActive = false;
    float actorsStreamDistance = 200; // metres; squared from the start on
    static constexpr float checkRate = 0.25f;
    float checkAccumulator = 0;
    int actorCursor = 0;

    MPHeistActor *CreateHeistActor(const std::string &look, Vec3 position, Vec3 angles); // none: no such look
    void Stream(bool on) { streamingActive = on; }
    void ForceUnstreamAll();

private:
    void OnCreated() override { Instance = this; }
    void OnStart() override { actorsStreamDistance *= actorsStreamDistance; }
    void OnFrame() override;
};

}
