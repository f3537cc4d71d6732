#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// What somebody lets out when he is frightened, hurt, or has a suspect before his gun.
class Voice : public Component {
public:
    Ref<SoundSource> mouth;

    static void Prepare(); // all that is said, while the game loads: a first scream would halt it for 60 ms

private:
    void OnCreated() override;
    void OnFrame() override;
    void CryOut(CharacterInfo *attacker);
    bool Say(const std::vector<ClipPtr> &takes, float quietFor, float apart = 0.2f); // seconds; between any two voices

    Ref<AICharacter> mind;
    Ref<CharacterInfo> info;
    bool afraid = false, screams = false, chases = false, callsNext = false;
    int cries = 0;                      // since he took fright
    float nextLook = 0, quietUntil = 0; // game time
};

}
