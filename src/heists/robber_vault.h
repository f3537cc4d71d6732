#pragma once

#include "heists/business_fittings.h"
#include "heists/business_robbery.h"

namespace game {

/// A vault that is blown open: find it, plant a bomb, collect while SWAT storm the building.
class VaultRobbery : public BusinessRobbery {
public:
    enum Step : int { PlantBomb = FirstStep, Planted, WaitForBlast, VaultOpen, Emptied, Escape };

    Ref<CustomTrigger> objectiveTrigger, collectTrigger; // before the vault, in it
    Vault vault;
    bool swatCalled = false; // when he first set foot in the vault
    RoutineHandle blowRoutine, swatWaveRoutine;

protected:
    using BusinessRobbery::BusinessRobbery;
    virtual void GuardVault() = 0; // those of SWAT who wait for him there
    virtual void OnVaultOpen() {}
    AICharacter *SendSwat(const HeistSpot &from, int weapon = -1);
    void OnZoneLeft(CustomTrigger &zone) override;

private:
    void MakeZones() override;
    void Reset(bool offered) override;
    void TakePiece(SpecialObject &piece) override { vault.Take(piece); }
    void OnObjectiveReached() override;
    void OnObjectiveLeft() override;
    void OnZoneEntered(CustomTrigger &zone) override;
    void AnswerAlarm();
    Routine BlowVaultDoor();
    Routine SpawnSwatWave(int numberOfSwats, float timer);
};

class RobberBank : public VaultRobbery {
public:
    RobberBank();

private:
    void Begin() override;
    void GuardVault() override;
};

class RobberCasino : public VaultRobbery {
public:
    RobberCasino();

private:
    void Begin() override;
    void GuardVault() override;
    void OnVaultOpen() override;
    void OnZoneLeft(CustomTrigger &zone) override;
};

}
