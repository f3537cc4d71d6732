#pragma once

#include "houses/house_heist_table.h"

namespace game {

class GeneratePreview;
class HouseObject;
class InteractableObject;
class TheDrill;

/// A safe. A drill opens it; who stands before it then empties it. Its own collider is the space before it.
class HouseSafe : public Component {
public:
    // Set with the model
    std::string safeName;
    Ref<HouseObject> houseObject;
    Ref<Body> safeDoor;
    Ref<TheDrill> theDrill;
    Ref<SceneObject> cash, singleCash;     // what lies in the full and in the emptied safe
    Ref<SceneObject> drillCrackedLocation; // where the drill hangs once the door is open
    Ref<GeneratePreview> preview;

    HouseSafeState houseSafeState = HouseSafeState::Unavailable;
    int interiorId = -1, cashValue = 0;
    float availableCash = 0, currentStolenCash = 0; // the second: during this stay
    bool hiddenByInteractable = false;
    Ref<InteractableObject> interactableBlocker; // its cover
    Vec3 drillHomePosition = Zero, drillHomeRotation = Zero;
    float mountProgress = 0, lastDrillNoticeTime = 0;
    bool collectRequested = false;
    float lastCollectRequestTime = 0;

    void SetState(HouseSafeState state);
    bool HiddenByInteractable() const;
    void BookCash(); // what was taken during this stay

private:
    void OnStart() override;
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerStay(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
    void OnDisabled() override;

    void OpenBlocker();
    void PlaceDrill(bool cracked, bool running);
    void SetDoor(float yaw);
    bool BlockerIsReady() const; // open and at rest, or absent
    void AskForDrill();
    void MountDrill();
    void TakeCash();
    void RequestCollect();
    void HideBars();
    Routine OpenDoorRoutine();
    void EndSwing();
    RoutineHandle doorRoutine;
};

}
