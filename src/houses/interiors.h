/*
 * Declares an inside with its trigger and surroundings, two components that enrol such insides,
 * and the manager that keeps them by number. The registers look for their configs during set-up
 * and pass them on when they start.
 */
#pragma once

#include "core/game.h"

namespace game {

class Door;
class MapStreamerBuilding;

/// An inside that can be entered.
class InteriorConfig : public Component {
public:
    // Also the place in the manager's table; a config with a number below 0 is not registered.
    int interiorId = -1;
    Ref<SceneObject> interior; // shown while the player is inside
    std::vector<Ref<Door>> exteriorDoors;
    Ref<BoxCollider> interiorTrigger;
    std::vector<Ref<MapStreamerBuilding>> keepBuildingsStreamed;
    Color skyColor{0.75f, 0.75f, 0.75f}, equatorColor{1, 1, 1};

private:
    void OnTriggerEnter(Collider &other) override;
};

class InteriorRegister : public Component {
public:
    Ref<InteriorConfig> interiorConfig;

private:
    void OnSetUp() override;
    void OnStart() override;
};

class InteriorRegisterMultiple : public Component {
public:
    // Searched for below this object only when empty, so one entry set beforehand turns the search
    // off.
    std::vector<Ref<InteriorConfig>> interiorConfigs;

private:
    void OnSetUp() override;
    void OnStart() override;
};

class InteriorsManager : public Component {
public:
    static inline Ref<InteriorsManager> Instance;

    std::vector<Ref<InteriorConfig>> interiors; // by number, with gaps
    InteriorConfig *Interior(int number) const;
    void RegisterInterior(InteriorConfig *config);
    void RegisterInteriors(const std::vector<Ref<InteriorConfig>> &configs);

private:
    void OnCreated() override;
};

}
