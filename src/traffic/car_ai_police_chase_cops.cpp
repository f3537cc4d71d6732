/*
 * Puts the officers of a chase on the street beside their car, takes them aboard again and gives
 * them up when the car goes. DeployCops creates a crew or lets out the one that rode along, then
 * stops the car and sets copsInVehicle to 0. EnterCar and OnCopDeath both lead to GoOnWhenAboard,
 * which starts the car again once that count equals the size of cops. OnVehicleUnstreamed sets a
 * car bound for a checkpoint down there; otherwise the crew is cleared unless the car is static.
 */
#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/singleplayer.h"
#include "core/layers.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "player/character_info.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"

#include <algorithm>

namespace game {

namespace {

constexpr int NoSeat = -1;

/// Beside the car, one door after the other.
class Exits {
public:
    explicit Exits(VehicleInfo &vehicle) : vehicle(vehicle) {}

    void Next(bool asBefore) {
        const int seats = static_cast<int>(vehicle.seats.size());
        // The first call asks for seat (-1 + 1) % seats = 0, later ones for the seat after the one
        // returned, and past the last it begins at 0 again. The vehicle must have at least one
        // seat, or the remainder is undefined.
        last = vehicle.GetExitPosition((last + 1) % seats, position, angles, asBefore ? last : NoSeat);
        constexpr float SeatHeight = 2.5f; // metres, at most
        if (const NavPoint ground = Navigation::Nearest(position, SeatHeight)) position = ground.position;
        if (!HasRoom(position)) LookAround();
    }
    Vec3 position = Zero, angles = Zero;

private:
    /// Whoever appeared within another car or against a lamp would push it away.
    static bool HasRoom(Vec3 feet) {
        constexpr float Body = 0.32f, Low = 0.5f, High = 1.5f; // metres
        // Characters count as well, so a place where one officer already stands is refused to the
        // next.
        return Physics::InCapsule(feet + Up * Low, feet + Up * High, Body,
            Bits(layer::Default, layer::StreetProps, layer::VehicleCollider, layer::Character))
            .empty();
    }
    void LookAround() {
        constexpr float Nearest = 2, Farthest = 6, OnMesh = 0.5f; // metres
        // Tries twelve directions on each ring from 2 to 6 metres, beginning a quarter turn from
        // the nose. The first fit wins, so nearer rings go first. If none of the 60 places will
        // do, position stays as it was.
        for (float far = Nearest; far <= Farthest; far += 1)
            for (float turn = 90; turn < 450; turn += 30) {
                const Vec3 beside = vehicle.Position() + vehicle.Rotation() * FromAngles(0, turn, 0) * Forward * far;
                const NavPoint ground = Navigation::Nearest(beside, OnMesh);
                if (!ground || !HasRoom(ground.position)) continue;
                position = ground.position;
                return;
            }
    }

    VehicleInfo &vehicle;
    int last = NoSeat;
};

CharacterConfigType CrewOf(VehicleType type) {
    switch (type) {
    case VehicleType::FBICar:
        return CharacterConfigType::FBI;
    case VehicleType::SwatCar:
        return CharacterConfigType::SWAT;
    default:
        return CharacterConfigType::StreetCop;
    }
}

/// By the officer's number in the car; -1 leaves him the best he has.
int WeaponOf(CharacterConfigType kind, int number) {
    if (kind == CharacterConfigType::FBI) return number + 1;
    if (kind == CharacterConfigType::SWAT) return -1;
    // Of two street officers at wanted level 2, number 0 gets 1 and number 1 gets 2; below that
    // level both get 1.
    const bool serious = player::WantedLevel() >= 2;
    return serious && number % 2 == 1 ? 2 : 1;
}

}

// Out

void CarAIPoliceChase::DeployCops(bool temporary) {
    CharacterInfo *victim = targetKind == ChaseTargetKind::Checkpoint ? nullptr : targetCharacter.Get();
    if (cops.empty()) {
        CreateCops(victim, temporary);
    } else { // they rode along
        Exits exits(*carAI->vehicleInfo);
        for (const Ref<AICharacter> &cop : cops) {
            exits.Next(false);
            if (cop) ActorsManager::Instance->SpawnActor(*cop, exits.position, exits.angles);
        }
        // The chase gives them up as soon as they are out: the list is empty afterwards, so the
        // car does not wait for them and the next deployment creates a new crew.
        if (temporary) ClearCops();
    }
    carController->PowerEngine(false);
    carAI->DisableCarAI();
    copsInVehicle = 0;
    // Emptied before the call, so a handler may subscribe again for the next time without being
    // wiped out afterwards.
    const auto told = std::exchange(OnCopsSpawnedEvent, {});
    told(this);
    if (const Ref<SceneObject> waiting = std::exchange(waitToSpawnCops, nullptr))
        waiting->Send("CopsSpawned", Ref<CarAIPoliceChase>(this));
}

AICharacter *CarAIPoliceChase::CreateCop(Vec3 position, Vec3 angles, bool temporary) {
    ActorsManager &actors = *ActorsManager::Instance;
    const CharacterConfigType kind = CrewOf(carAI->vehicleInfo->vehicleType);
    if (temporary) return actors.SpawnTempActor(kind, position, angles);
    if (targetKind == ChaseTargetKind::Checkpoint)
        return actors.CreateStaticActor(kind, position, angles, IsActiveAndEnabled());
    return actors.CreateManagedActor(kind, position, angles, true);
}

void CarAIPoliceChase::CreateCops(CharacterInfo *victim, bool temporary) {
    const CharacterConfigType kind = CrewOf(carAI->vehicleInfo->vehicleType);
    Exits exits(*carAI->vehicleInfo);
    for (int i = 0; i < copsToSpawn; ++i) {
        exits.Next(true);
        AICharacter *cop = CreateCop(exits.position, exits.angles, temporary);
        // The number is used up all the same: if number 0 could not be created, the next is still
        // number 1 and armed as such.
        if (!cop) continue;
        cop->MakeAggressive(victim, WeaponOf(kind, i));
        if (protectCarDistance > 0 && cop->aiAggressive)
            cop->aiAggressive->SetProtectedArea(cop->Position(), protectCarDistance, true);
        // Temporary officers are not entered in cops and get no tie to the car, so nothing here
        // waits for their return.
        if (temporary) continue;
        if (cop->aiAggressive) cop->aiAggressive->hasVehicle = this;
        cop->OnDeathTriggerOnce.Add(this, &CarAIPoliceChase::OnCopDeath);
        cops.emplace_back(*cop);
    }
}

// In again

void CarAIPoliceChase::EnterCar(AICharacter &cop) {
    // To be called once for each officer who gets in. The count does not look at who he is, so a
    // second call for the same one would let the car leave without his partner.
    ++copsInVehicle;
    Tell(&ActorsManager::StreamOutActor, cop, true);
    GoOnWhenAboard();
}

void CarAIPoliceChase::GoOnWhenAboard() {
    // Without the test for 0 an empty crew would count as complete, 0 being equal to 0, and the
    // car would drive off with nobody.
    if (copsInVehicle == 0 || copsInVehicle != static_cast<int>(cops.size())) return;
    carController->selfDrive = true;
    carController->PowerEngine(true);
    carAI->SetEnabled(true);
    if (targetCharacter) carAI->MakeCopOnDuty(&targetCharacter->Object());
}

void CarAIPoliceChase::OnCopDeath(CharacterInfo *dead) {
    const auto cop = std::find_if(
        cops.begin(), cops.end(), [&](const Ref<AICharacter> &one) { return one && one->characterInfo == dead; });
    if (cop == cops.end()) return;
    // Keeps a reference beyond the erase, which drops the one in the list; the disposal still
    // needs him.
    const Ref<AICharacter> gone = *cop;
    cops.erase(cop);
    ActorsManager::Instance->DisposeActor(*gone, false, true);
    // A death can complete the crew: if one of two is aboard and the other dies, the size falls to
    // 1, equals the count, and the car goes on. So this has to come after the erase.
    GoOnWhenAboard();
    if (cops.empty()) EndFBIIntervention();
}

void CarAIPoliceChase::ClearCops() {
    // The list is taken away first, so whatever a disposal sets off already finds cops empty.
    for (const Ref<AICharacter> &cop : std::exchange(cops, {})) {
        if (!cop) continue;
        if (AIAggressive *fighter = cop->aiAggressive.Get()) {
            if (fighter->hasVehicle && fighter->hasVehicle != this) continue; // somebody let him go: he has a new car
            fighter->hasVehicle = nullptr;
        }
        const bool aboard = !cop->Object().IsActive(); // nobody else would send him back
        ActorsManager::Instance->DisposeActor(*cop, aboard, true);
    }
}

void CarAIPoliceChase::EndFBIIntervention() {
    if (Singleplayer::Instance->IsFromFBIIntervention(carAI->vehicleInfo.Get()))
        Singleplayer::Instance->ClearFBIIntervention(true);
}

// The car leaves the world

void CarAIPoliceChase::OnVehicleUnstreamed(bool isStatic) {
    if (chaseTarget && targetKind == ChaseTargetKind::Checkpoint) { // it arrives unseen
        carAI->vehicleInfo->SetVehiclePosition(chaseTarget->Position(), chaseTarget->Angles());
        // Cleared before the event, so a second unstreaming does not arrive once more. targetKind
        // stays Checkpoint, so officers deployed below have no victim.
        chaseTarget = nullptr;
        const auto told = std::exchange(OnArriveAtCheckpointEvent, {});
        told(this);
        // Asked after the event, so a handler that sets it is still heeded.
        if (waitToSpawnCops) DeployCops(false);
        return;
    }
    if (isStatic) return;
    ClearCops();
    copsInVehicle = 0;
    EndFBIIntervention();
}

}
