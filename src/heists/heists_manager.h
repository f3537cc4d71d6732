#pragma once

#include "core/game.h"

namespace game {

class SpecialObject;

/// Keeps the robberies of the businesses.
class HeistsManager : public Component {
public:
    static inline Ref<HeistsManager> Instance;
    void HeistElementCreated(SpecialObject &element);
    void HeistElementUnloaded(SpecialObject &element);
    void CreateHeists(Team team);
    void OnPlayerChangeTeam();
    void RemoveAllHeists();

private:
    void OnCreated() override { Instance = *this; }
    void OnStart() override;
};

}
