#pragma once

#include "core/game.h"

namespace game {

class SpecialObject;

/// The robbery of one business: the player commits it as a robber, or stops it as a cop.
struct HeistInfo {
    bool heistActive = false; // has been started at least once
    Ref<SceneObject> robberHeist, copHeist;
};

/// Lists the robberies of the businesses, offers those of the player's team and hands them their pieces as the city
/// comes and goes. Speaks to them by messages: "CreateHeist", "RemoveHeist", "MakeHeistAvailable",
/// "MakeHeistUnavailable", "ForceEndHeist" and "OnElementCreated" with a `Ref<SpecialObject>`.
class HeistsManager : public Component {
public:
    enum Side : int { RobberSide = 1, CopSide = 2 };

    static inline Ref<HeistsManager> Instance;

    std::vector<HeistInfo> heists;                       // by the number of the business; set with the scene
    std::vector<Ref<SpecialObject>> activeHeistElements; // in the order in which they came

    // Pieces of the businesses
    void HeistElementCreated(SpecialObject &element);
    void HeistElementUnloaded(SpecialObject &element);
    void ReloadHeistElements(int heistId, int side);

    // From the robberies
    void OnHeistStarted(int heistId);
    void OnHeistEnded();                                                           // by cops only
    void UpdateHeistsAvailability(int heistId, bool available, int exceptHeistId); // -1: all, but for one

    // From the game
    void CreateHeists(Team team);
    void RemoveAllHeists();
    void OnPlayerChangeTeam();

private:
    void OnCreated() override;
    void OnStart() override;
};

}
