/*
 * Declares the defence missions, one class for each place, all built on BusinessDefence. Their
 * overrides are private, so outside callers reach them through the base, and what a place does not
 * override stays as the base has it. VaultDefence stands in between for the bank and the casino
 * and holds the charge.
 */
#pragma once

#include "heists/business_defence.h"
#include "heists/business_fittings.h"

namespace game {

/// Where there is a vault, the robbers' charge goes off ten seconds after the player has come near it.
class VaultDefence : public BusinessDefence {
public:
    Vault vault;
    // Made in OnStart, armed by a reset, switched off by the player's entry or when the mission
    // becomes unavailable.
    Ref<BoxCollider> bombTrigger;

protected:
    using BusinessDefence::BusinessDefence;

private:
    void OnStart() override;
    void OnTriggerEnter(Collider &other) override;
    void TakePiece(SpecialObject &piece) override { vault.Take(piece); }
    void ResetHeistElements() override;
    void OnUnavailable() override;
    Routine BlowVaultDoor();

    // Kept so that OnUnavailable can stop the countdown.
    RoutineHandle blast;
};

class CopBank : public VaultDefence {
public:
    CopBank();

private:
    Post PostOf(std::size_t robber) const override;
    // Needs at least two spawn places, as it takes two from an unsigned count.
    std::size_t RobbersAtAlarm() const override;
};

class CopCasino : public VaultDefence {
public:
    CopCasino();

private:
    Post PostOf(std::size_t robber) const override;
    void OnArrived() override;
};

class CopJewelryStore : public BusinessDefence {
public:
    CopJewelryStore();

private:
    Post PostOf(std::size_t robber) const override;
    void TakePiece(SpecialObject &piece) override;
};

class CopWatchShop : public BusinessDefence {
public:
    CopWatchShop();

private:
    Post PostOf(std::size_t robber) const override;
};

class CopBetCenter : public BusinessDefence {
public:
    CopBetCenter();

private:
    Post PostOf(std::size_t robber) const override;
    void TakePiece(SpecialObject &piece) override;
};

class CopBlueCorp : public BusinessDefence {
public:
    CopBlueCorp();

private:
    Post PostOf(std::size_t robber) const override;
    void TakePiece(SpecialObject &piece) override;
    void PreparePoliceCar(CarAIPoliceChase &chase) override;
};

/// Its clerk flees during a response and comes back once the player is far away.
class CopGasStore : public BusinessDefence {
public:
    CopGasStore();

private:
    Post PostOf(std::size_t robber) const override;
    void TakePiece(SpecialObject &piece) override;
    // Only starts the wait; the hiring follows in SpawnWorkerWhenAway.
    void EmployWorker() override;
    void HideWorker() override;
    void OnUnavailable() override;
    Routine SpawnWorkerWhenAway();
};

}
