#pragma once

#include "heists/business.h"

namespace game {

class CarAIPoliceChase;
class HeistBeginScene;

/// The cops' side of one business: robbers are inside, a police car drives up, and the player has a minute to get there
/// and a fight to win. He hears of it on the big map, begins at a place near by, and sees it first through the begin
/// scene's camera.
///
/// Told by name: the orders of the heists manager, "StartHeist" by the map and the begin scene, "StartPressed" by the
/// dialog, "CopsSpawned" with a `Ref<CarAIPoliceChase>`, "ObjectiveAreaEntered" by the player's objective and
/// "OnPlayerRespawned" when he comes back from the dead.
class BusinessDefence : public BusinessMission {
public:
    // Set with the scene
    Ref<HeistBeginScene> beginScene;
    Ref<SceneObject> policeCarsCheckpoint, policeCarsReturnCheckpoint; // where the car drives, and goes in the end

    enum Step : int { Idle, PlayerComes, TitleShown, SceneShown, DialogShown, OnDuty }; // the last also on his way

    bool playerArrived = false;
    float startTimeOfDay = 0;                    // hours
    std::vector<Ref<AICharacter>> robbers, cops; // alive
    int robbersAlive = 0, copsAlive = 0;
    Ref<VehicleInfo> policeCar, robbersCar;
    int countdown = 0; // seconds to get there
    RoutineHandle countdownRoutine, progressRoutine;

    // From the heists manager
    void MakeHeistAvailable() override;
    void MakeHeistUnavailable() override;
    void ForceEndHeist() override;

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
        const char *finished = nullptr; // on the win screen, when it is called otherwise there
        const char *inside = nullptr;   // where the robbers are, likewise
        int reward, doors;
        VehicleType policeCar;
        int robbersCar, robbersColour; // model, number of its paint
        CharacterConfigType robbers;
        const char *escaped = "The robbers have escaped!";
    };
    explicit BusinessDefence(Terms terms);

    // What each business has of its own
    virtual Post PostOf(std::size_t robber) const = 0;
    virtual std::size_t RobbersAtAlarm() const { return places.robbersSpawns.size(); } // the others come on arrival
    virtual void ResetHeistElements();
    virtual void PreparePoliceCar(CarAIPoliceChase &) {}
    virtual void OnArrived() {}
    virtual void OnUnavailable() {}
    virtual void HideWorker();
    void AddRobber(std::size_t number, bool streamIn, Post post);

    const Terms terms;

private:
    void OnSetUp() override;
    Offer Offered() const override;
    void OnDoor(Door &door) override;

    void StartPressed();
    void CopsSpawned(Ref<CarAIPoliceChase> chase);
    void OnObjectiveReached();
    void OnPlayerRespawned();
    void OnRobberDied(CharacterInfo *victim);
    void OnCopDied(CharacterInfo *victim);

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
};

}
