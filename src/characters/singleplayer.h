/*
 * Keeps the whole state of the single-player game in one component, shared by the methods for the
 * team, the shots and the wanted level. SingleplayerUpdate is the regular entry and leads to
 * UpdateWanted for a robber who is not paused. A wanted level goes with an area around the place
 * he was last seen: leaving it starts a countdown in escapeProgress, being seen moves the area
 * back around him, and the end of the countdown clears the level.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;
class VehicleInfo;
struct TargetHitInfo;

/// The single-player game: sets up a team's content, deals out the player's shots, keeps his wanted level.
class Singleplayer : public Component {
public:
    static inline Ref<Singleplayer> Instance;

    Event<> OnWantedLevelChangeEvent;
    int readyToSetupPlayer = 0; // city managers that have started
    float lastRegenTime = 0;
    bool robberyActive = false;
    int wantedLevel = 0, wantedKills = 0; // 0 not wanted, 1 to 3
    // Zero while he is inside the area, 100 when he is first found outside, then counting down.
    // Zero therefore means that no escape is running.
    float escapeProgress = 0;
    // Receivers of OnWantedEscape. The list is emptied when the wanted level is cleared, so each
    // has to be added again for the next chase.
    std::vector<Ref<SceneObject>> wantedEscapeAnnounces;
    Vec3 wantedAreaCenter = Zero;
    // wantedRange decides who is inside: 100, 150 or 200 m at levels 1 to 3 before it shrinks.
    // smoothRange trails it for the map alone.
    float wantedRange = 0, baseWantedRange = 100, wantedRangePerLevel = 50, smoothRange = 0; // metres
    float lastSeenTime = 0;
    // areaFollowsPlayer remembers that the drawn circle was moving with him, so that its centre is
    // fixed once when he is lost.
    bool areaFollowsPlayer = false, areaShrinking = false, gpsTracked = false;
    RoutineHandle gpsRoutine;
    float burnoutTime = 0;
    std::uint32_t copSightMask = 0;
    bool playerSpotted = false;
    float lastSightCheck = 0, copSightRange = 100;
    bool sendReinforcement = true;
    float reinforcementCheckInterval = 45, lastReinforcementCheck = 0;
    Ref<CarAI> examinedCopCar;
    // While this is set no second car is requested; clearing the wanted level empties it.
    Ref<VehicleInfo> fbiCar; // sent while he is wanted
    float lastFbiCheck = 0, lastFbiDispatch = 0;

    // The game of a team
    void SingleplayerUpdate();
    void SetPlayerTeam(Team team);
    void ChangePlayerTeam();
    void PauseSingleplayer();
    void ResumeSingleplayer();

    // The player's shots
    void OnPlayerShoot(const std::vector<TargetHitInfo> &hits, bool stun);
    void ApplyGrenadeExplosionDamage(std::vector<TargetHitInfo> hits);
    void ApplyStunGrenadeExplosionDamage(Vec3 point, std::vector<TargetHitInfo> hits);

    // Wanted by the police
    int PlayerWantedLevel() const { return wantedLevel; }
    void SetWantedLevel(int level);
    void ClearWantedLevel(bool animate, bool died);
    void UpdateWantedArea(bool keepSeenTime);
    bool PlayerInWantedArea() const;
    bool InWantedArea(Vec3 point) const;
    void OnPlayerKill();
    void OnPlayerEnterVehicle(VehicleInfo *vehicle, bool carjacked);
    void OnPlayerExitVehicle(VehicleInfo *vehicle);
    void UpdateWantedVisibility();
    void SetRobberyInProgress(bool inProgress, int minimumLevel);
    bool RobberyInProgress() const { return robberyActive; }
    void ShrinkArea(bool shrinks) { areaShrinking = shrinks; }
    void AddWantedEscapeAnnounce(SceneObject &object);
    void RemoveWantedEscapeAnnounce(SceneObject &object);
    void AfterWantedEscape(bool died);
    // Forgets the last check, so the next one need not wait out the rest of the interval.
    void ClearDeadCopCar() { lastReinforcementCheck = 0; }
    void ClearFBIIntervention(bool stampDispatch);
    bool IsFromFBIIntervention(const VehicleInfo *vehicle) const;
    void UpdateWanted();

private:
    bool paused = false; // between two lives nobody escapes

    void OnCreated() override;
    void OnStart() override;
    void RegenerateHealth();
    void WearOffDrugs();
    void ApplyHits(const std::vector<TargetHitInfo> &hits, bool stun, bool taser);
    bool ApplyHit(const TargetHitInfo &hit, bool stun, bool taser);
    void OnPlayerDamaged(CharacterInfo *attacker);

    // The steps of being wanted
    void UpdateBurnout();
    void UpdateEscape();
    void DrawWantedArea();
    void ShrinkWantedArea();
    void SendFBI();
    bool FindWatcher(int &iconId);
    bool Sees(const SceneObject &cop) const;
    void UpdateReinforcement();
    bool IsIdlePatrol(CarAI *driver) const;
    void StartGpsTracking();
    void StopGpsTracking();
    Routine GpsTrackingRoutine();
};

}
