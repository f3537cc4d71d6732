#pragma once

#include "heists/business_fittings.h"
#include "heists/business_robbery.h"
#include "heists/display_cases.h"

namespace game {

/// A shop where one may look around: it is robbed once somebody of the crew shows a weapon or is wanted, a grenade
/// rolls in, or the player goes where customers have no business.
class ShopRobbery : public BusinessRobbery {
public:
    bool intruderInside = false;
    int intrudersCount = 0;           // of the crew
    Ref<CustomTrigger> heistTrigger2; // the rooms behind
    DisplayCases cases;               // some shops have none

protected:
    using BusinessRobbery::BusinessRobbery;
    void MakeZones() override;
    void Reset(bool offered) override;
    void OnZoneEntered(CustomTrigger &zone) override;
    virtual bool SeemsRobbed() const { return false; } // for a reason of its own, once somebody is inside
    virtual void OnLooted() {}                         // after each press

private:
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerStay(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
    void OnZoneLeft(CustomTrigger &zone) override;
    void OnButtonPress() override;
    bool Threatens(Collider &other) const;
};

/// Two tills, one after the other; the man behind them is armed.
class RobberGasStore : public ShopRobbery {
public:
    enum Step : int { FirstTill = FirstStep, FirstEmptied, SecondTill, SecondEmptied, Escape };

    RobberGasStore();

    Till registers[2];
    Ref<SceneObject> registersEmptied;

private:
    void Reset(bool offered) override;
    void TakePiece(SpecialObject &piece) override;
    void EmployWorker() override;
    bool SeemsRobbed() const override;
    void Begin() override;
    void OnObjectiveReached() override;
    void OnObjectiveLeft() override;
    int StarsWithoutLoss() const override;
    void Empty(int number);
};

class RobberWatchShop : public ShopRobbery {
public:
    RobberWatchShop();

    float robberyStartTime = 0, lastSwatCheckTime = 0, swatCheckInterval = 30; // seconds
    int swatCarsCalled = 0;

private:
    std::string RewardText() const override;
    void TakePiece(SpecialObject &piece) override;
    void Begin() override;
    void EverySecond() override;
    void OnCarSent() override { ++swatCarsCalled; }
    void OnLooted() override;
    void OnLeaving() override;
    void CallOffPolice() override;
    int StarsWithoutLoss() const override;
};

/// A shop with a safe that has to be drilled open.
class SafeRobbery : public ShopRobbery {
public:
    enum : int { Mount = FirstStep, Drilling }; // then each shop has its own steps

    DrilledSafe safe;
    Ref<SceneObject> theCash, theCashChange;
    float drillProgress = 0;
    RoutineHandle drillRoutine;

protected:
    SafeRobbery(Terms terms, DrilledSafe::DoorTurn door) : ShopRobbery(terms), safe(door) {}

    void Reset(bool offered) override;
    void TakeSafePiece(SpecialObject &piece, int number); // of `pieces::safe`
    void OnObjectiveLeft() override;
    void MountDrill();
    void Drill(const char *meanwhile, float noticeSeconds, float speed);
    virtual void OnDrilling() {}
    void OpenSafe();
    void EmptySafe(const std::string &next);

private:
    virtual void LayDrill() { safe.LayDrill(places.plantDrillObjective); } // beside the open safe
    virtual int CollectingStep() const = 0;
    Routine RunDrillProgress(float speed);
};

class RobberBetCenter : public SafeRobbery {
public:
    enum Step : int { Heard = Drilling + 1, Drilled, SafeOpen, Emptied, Escape };

    RobberBetCenter();
    Ref<CustomTrigger> heistTrigger3; // the ways out of the safe's room, once it is empty

private:
    void MakeZones() override;
    void Reset(bool offered) override;
    void TakePiece(SpecialObject &piece) override;
    void Begin() override;
    void OnZoneEntered(CustomTrigger &zone) override;
    void OnObjectiveReached() override;
    void OnDrilling() override;
    void OnCopsSpawned(CarAIPoliceChase &chase) override;
    int CollectingStep() const override { return SafeOpen; }
    int StarsWithoutLoss() const override;
};

class RobberJewelryStore : public SafeRobbery {
public:
    enum Step : int { Drilled = Drilling + 1, SafeOpen, Emptied, Escape };

    RobberJewelryStore();

private:
    void Reset(bool offered) override;
    void TakePiece(SpecialObject &piece) override;
    void Begin() override;
    void OnObjectiveReached() override;
    void OnCopsSpawned(CarAIPoliceChase &chase) override;
    void OnLooted() override;
    void CallOffPolice() override;
    int CollectingStep() const override { return SafeOpen; }
    void LayDrill() override;
    int StarsWithoutLoss() const override;
};

}
