#pragma once

#include "characters/crew_loot.h"
#include "heists/business.h"

namespace game {

class CarAIPoliceChase;
enum class CharacterTask : int;
class CustomTrigger;

/// The robber's side of one business: offers the robbery, counts what is taken, shares it with the crew, notices when
/// they have left, and settles it once the police have lost them. What has to be done inside is each business's own.
///
/// Told by name: the orders of the heists manager, "ObjectiveAreaEntered" and "ObjectiveAreaExited" by the player's
/// objective, "OnCustomTriggerEnter" and "OnCustomTriggerExit" by its zones, "OnButtonPress" by the objective button,
/// "OnWantedEscape" with whether he died when the wanted state ends, "CopsSpawned" with a `Ref<CarAIPoliceChase>` by a
/// police car whose officers have got out, and "OnPlayerExitInterior".
class BusinessRobbery : public BusinessMission {
public:
    static constexpr int FirstStep = 1;

    int totalCashAvailable = 0; // where cash is being collected
    float cashTakenHere = 0;    // of that
    float totalCashStolen = 0;  // everywhere
    float cashNotShared = 0;    // since the crew last shared
    CrewLoot loot;
    Ref<BoxCollider> heistTrigger;
    float actionProgress = 0; // 0 to 1: of planting, mounting, drilling, hacking
    bool toolNeeded = false;  // he stands there without it
    RoutineHandle collectRoutine, progressRoutine, actionRoutine;

    // From the heists manager
    void MakeHeistAvailable() override;
    void MakeHeistUnavailable() override;
    void ForceEndHeist() override;

    // The robbery; it runs until it is settled, also after they have left with the money
    void StartHeist();
    void EndHeist();
    void OnWantedEscape(bool died);

protected:
    struct Terms {
        const char *reward;             // on the map
        const char *finished = nullptr; // on the win screen, when it is called otherwise there
        int wantedLevel;                // at least, from the start on
        int doors;
        float leaveRadius = 100;      // metres; who is farther away has left
        const char *rushed = "money"; // what was left behind
    };
    explicit BusinessRobbery(Terms terms);

    // What each business has of its own
    virtual std::string RewardText() const { return terms.reward; }
    virtual void MakeZones() = 0;
    virtual void Reset(bool offered) = 0; // zones, pieces and amounts as before a robbery
    virtual void Begin() = 0;
    virtual void OnObjectiveReached() {} // also when a step is done
    virtual void OnObjectiveLeft() {}
    virtual void OnZoneEntered(CustomTrigger &) {}
    virtual void OnZoneLeft(CustomTrigger &) {}
    virtual void OnButtonPress() {}
    virtual void EverySecond() {}
    virtual void AllCollected(); // goes on to the next step
    virtual bool ShowsCashBar() const { return true; }
    virtual void OnLeaving() {} // with the money
    virtual void OnCopsSpawned(CarAIPoliceChase &) {}
    virtual void OnCarSent() {}
    virtual int StarsWithoutLoss() const;
    virtual void CallOffPolice();
    void OnWorkerStreamOut(); // for whom may run far away

    // The world
    void SetObjective(Vec3 place, float radius, bool hideMarker = false);
    void StopObjective();
    AICharacter *SendAgainstPlayer(CharacterConfigType kind, const HeistSpot &from, int weapon);
    static void GuardCircle(AICharacter *actor, Vec3 centre, float radius);
    void CallSwatCar(float afterSeconds, bool protect); // with four officers; `protect`: tells when they are out
    void CallFbiCar(float afterSeconds);
    void ClearTheStreets(int mostPoliceCars); // while everything happens inside
    static void SendReinforcement(bool on);   // new patrols while he is wanted
    static bool IsIdlePatrol(const VehicleInfo &vehicle);

    // Working and collecting
    void StartAction(const char *label, CharacterTask task, float speed); // by hand: ends when he leaves or dies
    void StopAction();
    virtual void OnActionStopped() {}
    void Collect(float seconds);
    void LeaveCollecting(float noticeSeconds);
    void ShareCash();
    std::string PlayerCashText(bool each) const;

    static std::string Green(const std::string &text);

    const Terms terms;

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnTriggerEnter(Collider &other) override;

    void OnCustomTriggerEnter(std::vector<Ref<SceneObject>> who);
    void OnCustomTriggerExit(std::vector<Ref<SceneObject>> who);
    void OnPlayerExitInterior();
    void CopsSpawned(Ref<CarAIPoliceChase> chase);
    Offer Offered() const override;
    void OnWithdrawn() override { MakeHeistAvailable(); } // one that has ended is still locked and looks robbed
    void OnDoor(Door &door) override;
    bool AnotherRuns() const;

    void LockDoors(bool locked);
    void PayOut();
    Routine CallCar(VehicleType kind, float seconds, bool protect);
    Routine CheckHeistProgress();
    Routine CollectCash(int maximum, float time);
    Routine RunActionProgress(float speed);

    void TakeObjectiveBack();

    struct Objective {
        Vec3 place;
        float radius;
        bool hideMarker;
    };
    std::optional<Objective> objective; // there is one marker for all robberies: it is with the nearest
};

}
