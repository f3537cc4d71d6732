#pragma once

#include "heists/business_places.h"

namespace game {

class SpecialObject;

/// The robber's side of one business: offers the robbery, counts what is taken, shares it with the crew, notices when
/// they have left, and settles it once the police have lost them. What has to be done inside is each business's own.
///
/// Told by name: the orders of the heists manager, "ObjectiveAreaEntered" and "ObjectiveAreaExited" by the player's
/// objective, "OnCustomTriggerEnter" and "OnCustomTriggerExit" by its zones, "OnButtonPress" by the objective button,
/// "OnWantedEscape" with whether he died when the wanted state ends, "CopsSpawned" with a `Ref<CarAIPoliceChase>` by a
/// police car whose officers have got out, and "OnPlayerExitInterior".
class BusinessRobbery : public Component {
public:
    // Set with the scene
    int heistId = -1;
    SpritePtr iconSprite;
    BusinessPlaces places;

    int heistComplete = 0; // stars earned so far
    bool heistCreated = false, heistAvailable = false;
    bool heistRunning = false; // until it is settled: also after they have left with the money
    int heistIconId = -1;
    int heistStep = 0;          // 0: not begun
    int totalCashAvailable = 0; // of what is being collected
    float totalCashStolen = 0, cashNotShared = 0;
    std::vector<int> teamCash, teamCashLost; // by the number of the crew's member
    Ref<AICharacter> worker;
    std::vector<Ref<Door>> doors;
    RoutineHandle collectRoutine, progressRoutine;

    // From the heists manager
    void CreateHeist();
    void RemoveHeist();
    void MakeHeistAvailable();
    void MakeHeistUnavailable();
    void ForceEndHeist();
    void OnElementCreated(Ref<SpecialObject> element);

    // The robbery
    void StartHeist();
    void EndHeist();
    void OnWantedEscape(bool died);
};

}
