#pragma once

#include "heists/business_places.h"

namespace game {

class CarAIPoliceChase;
enum class CharacterTask : int;
class CustomTrigger;
class SpecialObject;

/// What is heard of a robbery, beside its machines.
struct HeistSounds {
    ClipPtr alarm;                                  // rings on
    ClipPtr chargeSet, chargeBeep, chargeCountdown; // the last lasts five seconds and ends with the blast
    ClipPtr vaultLands, till, safeOpens, consoleDone;
    std::vector<ClipPtr> cash, jewels; // a bundle, a piece
};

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
    HeistSounds sounds;

    int heistComplete = 0; // stars earned so far
    bool heistCreated = false, heistAvailable = false;
    bool heistRunning = false; // until it is settled: also after they have left with the money
    int heistIconId = -1;
    int heistStep = 0;                       // 0: not begun
    int totalCashAvailable = 0;              // where cash is being collected
    float cashTakenHere = 0;                 // of that
    float totalCashStolen = 0;               // everywhere
    float cashNotShared = 0;                 // since the crew last shared
    std::vector<int> teamCash, teamCashLost; // by the number of the crew's member
    Ref<AICharacter> worker;
    std::vector<Ref<Door>> doors;
    Ref<BoxCollider> heistTrigger;
    float actionProgress = 0; // 0 to 1: of planting, mounting, drilling, hacking
    bool toolNeeded = false;  // he stands there without it
    RoutineHandle collectRoutine, progressRoutine, actionRoutine;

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

protected:
    struct Terms {
        const char *title, *reward; // on the map
        const char *finished;       // on the win screen
        int stars;                  // most
        int wantedLevel;            // at least, from the start on
        int doors;
        float leaveRadius = 100;      // metres; who is farther away has left
        const char *rushed = "money"; // what was left behind
    };
    explicit BusinessRobbery(Terms terms);

    // What each business has of its own
    virtual std::string Title() const { return terms.title; }
    virtual std::string RewardText() const { return terms.reward; }
    virtual void MakeZones() = 0;
    virtual void Reset(bool offered) = 0;             // zones, pieces and amounts as before a robbery
    virtual void TakePiece(SpecialObject &piece) = 0; // all but doors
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
    virtual void EmployWorker();
    void EmployWorker(CharacterConfigType kind);
    void DismissWorker();
    void OnWorkerStreamOut(); // for whom may run far away

    // The world
    CustomTrigger &AddZone(const char *name, const HeistZone &zone);
    void SetObjective(Vec3 place, float radius, bool hideMarker = false);
    void StopObjective();
    AICharacter *SendAgainstPlayer(CharacterConfigType kind, const HeistSpot &from, int weapon);
    static void GuardCircle(AICharacter *actor, Vec3 centre, float radius);
    void CallSwatCar(float afterSeconds, bool protect); // with four officers; `protect`: tells when they are out
    void CallFbiCar(float afterSeconds);
    void ClearTheStreets(int mostPoliceCars); // while everything happens inside
    static void SendReinforcement(bool on);   // new patrols while he is wanted
    static void LimitPoliceCars();            // in the streets, as the wanted level says
    static bool IsIdlePatrol(const VehicleInfo &vehicle);
    void PlaySound(const ClipPtr &clip, Vec3 place);

    // Working and collecting
    void StartAction(const char *label, CharacterTask task, float speed); // by hand: ends when he leaves or dies
    void StopAction();
    virtual void OnActionStopped() {}
    void Collect(float seconds);
    void LeaveCollecting(float noticeSeconds);
    void ShareCash();
    void ShareCash(int amount);
    std::string PlayerCashText(bool each) const;

    static std::string Green(const std::string &text);
    static void Notify(const std::string &title, const std::string &text, float seconds);

    const Terms terms;

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnTriggerEnter(Collider &other) override;

    void OnCustomTriggerEnter(std::vector<Ref<SceneObject>> who);
    void OnCustomTriggerExit(std::vector<Ref<SceneObject>> who);
    void OnPlayerExitInterior();
    void CopsSpawned(Ref<CarAIPoliceChase> chase);
    void OnWorkerDied(CharacterInfo *victim);
    void LetWorkerGo(bool streamOut);
    bool AnotherRuns() const;
    void WatchTeammatesMoney(const std::vector<int> &members);
    void OnTeammateMoneyLost(int member);

    void LockDoors(bool locked);
    void PayOut();
    Routine CallCar(VehicleType kind, float seconds, bool protect);
    Routine CheckHeistProgress();
    Routine CollectCash(int maximum, float time);
    Routine RunActionProgress(float speed);
    Routine RingAlarm();

    void TakeObjectiveBack();

    struct Objective {
        Vec3 place;
        float radius;
        bool hideMarker;
    };
    std::optional<Objective> objective; // there is one marker for all robberies: it is with the nearest
    Ref<SoundSource> alarm, effects;
    RoutineHandle alarmRoutine;
};

}
