#pragma once

#include "core/game.h"

namespace game {

class CharacterHealth;
class HalloweenBlackMyst;
class GrimReaperUpdateMsg;

/// The apparition in the Halloween mansion. Playing alone he hunts the player and the crew; online the server says what
/// he does.
class GrimReaperController : public Component {
public:
    static inline Ref<GrimReaperController> Instance;

    Ref<CharacterInfo> characterInfo; // playing alone only
    Ref<CharacterHealth> characterHealth;
    std::shared_ptr<GrimReaperUpdateMsg> updateMsg; // the last one received

    void GetHit(float damage, bool updateHealth);
    void OnStateUpdateReceived();
    void OnMultiplayerGiveDamage();
    void CandyFoundPause();
};

}
