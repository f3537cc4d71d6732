#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// What somebody lets out when he is frightened, hurt, or has a suspect before his gun.
class Voice : public Component {
public:
    Ref<SoundSource> mouth;

private:
    void OnCreated() override;
    void OnFrame() override;
    void CryOut(CharacterInfo *attacker);
    void Say(const std::vector<ClipPtr> &takes, float quietFor);

    Ref<AICharacter> mind;
    Ref<CharacterInfo> info;
    bool afraid = false, screams = false, chases = false;
    float nextLook = 0, quietUntil = 0; // game time
};

}
