#pragma once

#include "houses/house_heist_table.h"

namespace game {

class GeneratePreview;
class HouseObject;
class InteractableObject;
class TheDrill;

/// A safe. A drill opens it; who stands before it then empties it.
class HouseSafe : public Component {
public:
    // Set with the model
    std::string safeName;
    Ref<game::HouseObject> houseObject;
    Ref<Body> safeDoor;
    Ref<TheDrill> theDrill;
    Ref<SceneObject> cash, singleCash;      // what lies in the full and in the emptied safe
    Ref<SceneObject> drillCrackedLocation; // where the drill hangs once the door is open
    Ref<GeneratePreview> preview;

    HouseSafeState houseSafeState = HouseSafeState::Unavailable;
    int interiorId = -1;
    int cashValue = 0;
    float availableCash = 0, currentStolenCash = 0; // the second: during this stay
    Ref<InteractableObject> interactableBlocker;    // its cover
    Vec3 drillHomePosition = Zero, drillHomeRotation = Zero;
    float mountProgress = 0;
    float lastDrillNoticeTime = 0;
    bool collectRequested = false;
    float lastCollectRequestTime = 0;
    bool hiddenByInteractable = false;

    void SetState(HouseSafeState state);
    bool HiddenByInteractable() const;
    void SubscribeHeistMoneyLost(const std::vector<int> &members);
};

}
