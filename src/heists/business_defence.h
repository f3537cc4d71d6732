#pragma once

#include "heists/business_places.h"

namespace game {

class CarAIPoliceChase;
class HeistBeginScene;
class SpecialObject;

/// The cops' side of one business: robbers are inside, a police car drives up, and the player has a minute to get there
/// and a fight to win. He hears of it on the big map, begins at a place near by, and sees it first through the begin
/// scene's camera.
///
/// Told by name: the orders of the heists manager, "StartHeist" by the map and the begin scene, "StartPressed" by the
/// dialog, "CopsSpawned" with a `Ref<CarAIPoliceChase>`, "ObjectiveAreaEntered" by the player's objective and
/// "OnPlayerRespawned" when he comes back from the dead.
class BusinessDefence : public Component {
public:
    // Set with the scene
    int heistId = -1;
    SpritePtr iconSprite;
    BusinessPlaces places;
    Ref<HeistBeginScene> beginScene;
    Ref<SceneObject> policeCarsCheckpoint, policeCarsReturnCheckpoint; // where the car drives, and goes in the end
    ClipPtr alarmClip;

    int heistComplete = 0; // stars the cops have earned here
    bool heistCreated = false, heistAvailable = false;
    bool heistRunning = false; // until the response is over
    int heistStep = 0;         // 1 and 2 he is brought there, 3 begin scene, 4 dialog, 5 on his way and there
    bool playerArrived = false;
    int heistIconId = -1;
    float startTimeOfDay = 0; // hours
    Ref<AICharacter> worker;
    std::vector<Ref<AICharacter>> robbers, cops; // alive
    int robbersAlive = 0, copsAlive = 0;
    Ref<VehicleInfo> policeCar, robbersCar;
    int countdown = 0; // seconds to get there
    RoutineHandle countdownRoutine, progressRoutine;
    std::vector<Ref<Door>> doors;

    // From the heists manager
    void CreateHeist();
    void RemoveHeist();
    void MakeHeistAvailable();
    void MakeHeistUnavailable();
    void ForceEndHeist();
    void OnElementCreated(Ref<SpecialObject> element);

    // The response
    void StartHeist(); // and every next step of it
    void EndHeist();

protected:
    /// Where the k-th robber's place is, how he is armed and what he guards.
    struct Post {
        int weapon = -1;            // of his kit, from 1; -1: any
        float guardRadius = 15;     // metres around where he appears
        float shootingDistance = 0; // metres; 0: the usual
    };
    struct Terms {
        const char *title;            // on the map and in the dialog
        const char *finished = title; // on the win screen
        const char *inside = title;   // where the robbers are
        int reward, stars, doors;
        VehicleType policeCar;
        int robbersCar, robbersColour; // model, number of its paint
        CharacterConfigType robbers;
        const char *escaped = "The robbers have escaped!";
    };
    explicit BusinessDefence(Terms terms);

    // What each business has of its own
    virtual Post PostOf(std::size_t robber) const = 0;
    virtual std::size_t RobbersAtAlarm() const { return places.robbersSpawns.size(); } // the others come on arrival
    virtual void TakePiece(SpecialObject &) {}                                         // all but doors
    virtual void ResetHeistElements();
    virtual void PreparePoliceCar(CarAIPoliceChase &) {}
    virtual void OnArrived() {}
    virtual void OnUnavailable() {}
    virtual void EmployWorker(); // when the business opens; replaces one who died
    virtual void HideWorker();
    void AddRobber(std::size_t number, bool streamIn, Post post);
    void DismissWorker();
    bool HasWorker() const { return !places.workerSpawn.empty(); }

    const Terms terms;

private:
    void OnSetUp() override;
    void OnCreated() override;

    void StartPressed();
    void CopsSpawned(Ref<CarAIPoliceChase> chase);
    void OnObjectiveReached();
    void OnPlayerRespawned();
    void OnRobberDied(CharacterInfo *victim);
    void OnCopDied(CharacterInfo *victim);
    void OnWorkerDied(CharacterInfo *victim);

    // The steps
    void BringPlayer();
    void SendCars();
    void ShowBeginScene();
    void ShowDialog();
    void SendPlayer();
    void Fail(const char *text, float seconds, bool outOfTime);
    void Win();
    void ClearHeistActors(bool letCopsLeave);
    void DismissCar(Ref<VehicleInfo> &car, bool letCopsLeave);

    Routine WaitForPlayerReady();
    Routine WaitForLoadingTitle();
    Routine PlaceRobbers();
    Routine Countdown(int endTime);
    Routine CheckHeistProgress();

    int trafficPolice = -1; // in the streets before the response; -1: unchanged
    Ref<SoundSource> alarm;
};

}
