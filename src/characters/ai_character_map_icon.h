#pragma once

#include "core/game.h"

namespace engine {
class NavAgent;
}

namespace game {

/// The dot of a computer character on the map.
class AICharacterMapIcon : public Component {
public:
    int IconId = -1; // -1: none
    Ref<CharacterInfo> characterInfo;
    Ref<NavAgent> agent;
    float updateTimer = 0; // seconds

    void SetupIcon(Color colour);
    void DeleteIcon();
    void UpdateIconStatus();
    void IconPositionUpdate(bool forced);
    void IconPositionUpdate(Vec3 position, bool forced, bool inVehicle, bool everyStep);

private:
    void OnSetUp() override;
    void OnCreated() override;
};

/// Shows the dot of those who help the police without being cops, while the player is wanted.
class AIOtherCopMapIcon : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    Ref<AICharacterMapIcon> aiMapIcon;

private:
    void OnSetUp() override;
    void OnCreated() override;
    void HandleStreamIn();
};

}
