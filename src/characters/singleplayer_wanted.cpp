/*
 * Raises, maintains and ends the player's wanted level. SetWantedLevel puts an area around him;
 * UpdateWanted then counts down his escape, draws and shrinks the area, looks for police who see
 * him and renews the patrols. A sighting centres the area on him at full size, which cancels the
 * escape, so lastSeenTime controls most of the flow. While he is unwanted, long burnouts,
 * carjacking or taking a police vehicle can start a chase if police notice. ClearWantedLevel ends
 * it and tells the waiting robberies.
 */
#include "characters/singleplayer.h"

#include "characters/actors_manager.h"
#include "characters/single_player_characters.h"
#include "core/game_colors.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "houses/house_heists.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "traffic/traffic_manager.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "ui/stats_ui.h"
#include "ui/win_screen_ui.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>

namespace game {

namespace {

constexpr int PatrolsUnwanted = 2, PatrolsAtTwoStars = 3, PatrolsAtThreeStars = 4; // police cars in the traffic
constexpr int KillsForTwoStars = 8, KillsForThreeStars = 25;
// Once outside the area he is free after 100 / 5 = 20 seconds at level one, and after about 33
// seconds at levels two and three.
constexpr float EscapePerSecond = 5, EscapePerSecondAtMoreStars = 3; // of 100
// For two seconds after a sighting the circle moves with him, then it stands still, and after more
// than five it may begin to shrink.
constexpr float FollowedFor = 2, HiddenFor = 5;                      // seconds after the last sighting
constexpr float DrawnPerSecond = 50, ShrinkPerSecond = 2;            // metres
constexpr float HeadOfMarker = 0.4f;             // metres above the middle of the sphere that marks him
constexpr float LookPause = 2;                   // seconds
constexpr float SeenFromAfar = 20;               // metres above the sea: roofs and helicopters
constexpr float FBIPause = 15, FBIReturns = 120; // seconds
constexpr float SuspiciousBurnout = 5;           // seconds
constexpr float GpsCheck = 120;                  // seconds

bool InPoliceVehicle() {
    const VehicleInfo *vehicle = player::Car();
    return vehicle && vehicle->IsPoliceVehicle();
}

// Takes a pointer to a member, so callers just name the colour. A cop's arrow keeps the colour
// that it has.
void ColorArrow(Color GameColors::*color) {
    if (!player::IsCop()) Tell(&MapUIManager::SetPlayerArrowColor, (*GameColors::Instance).*color);
}

void AllowPatrols(int count) {
    if (TrafficManager *traffic = TrafficManager::Instance.Get()) traffic->maxPoliceCars = count;
}

}

// Becoming wanted, and free again

void Singleplayer::SetWantedLevel(int level) {
    // Kills are counted anew for each chase, not for each level.
    if (wantedLevel == 0) wantedKills = 0;
    ColorArrow(level > 0 ? &GameColors::robberRed : &GameColors::robberGrey);
    // Must be set before UpdateWantedArea, which takes the radius from it and calls back here when
    // it finds level zero; in the other order the two would call each other without end.
    wantedLevel = level;
    if (level > 0) UpdateWantedArea(false);
    Tell(&StatsUI::SetWantedLevel, level);
    Tell(&MapUIManager::ShowWantedArea);
    Tell(&ActorsManager::SetupCopIcons);
    // During a robbery the area keeps its size; otherwise each call lets it shrink, even one that
    // repeats the current level.
    if (!robberyActive) areaShrinking = true;
    // Level one leaves the limit alone. ClearWantedLevel puts it back to two.
    if (level == 2) AllowPatrols(PatrolsAtTwoStars);
    if (level >= 3) AllowPatrols(PatrolsAtThreeStars);
    if (InPoliceVehicle()) StartGpsTracking();
    // Raised last, so that listeners find the level, the area and the patrols already settled.
    OnWantedLevelChangeEvent();
}

void Singleplayer::ClearWantedLevel(bool animate, bool died) {
    wantedLevel = 0;
    ColorArrow(&GameColors::robberGrey);
    Tell(&StatsUI::ClearWantedLevel, animate);
    Tell(&MapUIManager::HideWantedArea);
    fbiCar = nullptr;
    // Starts the waiting times afresh, so that a later chase does not count time from this one.
    lastSeenTime = lastFbiCheck = Time::Now();
    escapeProgress = 0;
    StopGpsTracking();
    AllowPatrols(PatrolsUnwanted);
    Tell(&ActorsManager::ClearChasingCops);
    Tell(&VehicleStreamer::ClearChasingCops);
    AfterWantedEscape(died);
    OnWantedLevelChangeEvent();
}

/// Tells the robberies that waited for it, and the player how it ended.
void Singleplayer::AfterWantedEscape(bool died) {
    const int loot = died ? 0 : SinglePlayerCharacters::Instance->LootOfPlayer(); // until it is paid out
    // The list is moved out before anybody is told. A receiver that adds or removes an
    // announcement in OnWantedEscape then changes the emptied member and not the list being
    // walked.
    const std::vector<Ref<SceneObject>> announces = std::exchange(wantedEscapeAnnounces, {});
    if (!announces.empty() && !player::IsCop()) {
        if (loot > 0) Tell(&WinScreenUI::Clear);
        for (const Ref<SceneObject> &receiver : announces)
            if (receiver) receiver->Send("OnWantedEscape", died);
        if (loot > 0)
            Tell(&WinScreenUI::Show, "Robbery Complete", "You are richer!", loot);
        else
            Tell(&ObjectivesUI::ShowNotification, "<color=red>Robbery Failed!</color>",
                died ? "You died during the robbery!" : "You left the robbery with no money!", 7);
    }
    Tell(&StatsUI::ClearHeistMoney);
}

void Singleplayer::AddWantedEscapeAnnounce(SceneObject &object) { wantedEscapeAnnounces.emplace_back(object); }

// An object that was never added is ignored; of one added twice a single entry goes.
void Singleplayer::RemoveWantedEscapeAnnounce(SceneObject &object) {
    const auto found = std::find(wantedEscapeAnnounces.begin(), wantedEscapeAnnounces.end(), &object);
    if (found != wantedEscapeAnnounces.end()) wantedEscapeAnnounces.erase(found);
}

void Singleplayer::SetRobberyInProgress(bool inProgress, int minimumLevel) {
    robberyActive = inProgress;
    // Ending a robbery leaves the level and the area as they are; shrinking begins again through
    // ShrinkArea or the next SetWantedLevel.
    if (!inProgress) return;
    // The level is never lowered here: a minimum of 2 for a player at level 3 keeps 3.
    SetWantedLevel(std::max(minimumLevel, wantedLevel));
    // SetWantedLevel does not touch this flag while a robbery is active, so shrinking left over
    // from an earlier chase has to be stopped here.
    areaShrinking = false;
    CharacterInfo *player = player::Himself();
    const Vec3 place = GameManager::Instance->Player->Position();
    Tell(&ActorsManager::AlertPeds, player, place, true);
    VehicleStreamer::Instance->AlertCopCars(player, place, true);
}

void Singleplayer::OnPlayerKill() {
    if (player::IsCop() || wantedLevel < 1 || robberyActive) return;
    // The count goes on across the levels: 8 kills bring level two, and 17 more make the 25 for
    // level three.
    ++wantedKills;
    if (wantedLevel == 1 && wantedKills >= KillsForTwoStars)
        SetWantedLevel(2);
    else if (wantedLevel == 2 && wantedKills >= KillsForThreeStars)
        SetWantedLevel(3);
}

// The area in which he is looked for

void Singleplayer::UpdateWantedArea(bool keepSeenTime) {
    // SetWantedLevel calls this method again with level one in place, after which the steps below
    // simply run a second time.
    if (wantedLevel == 0) SetWantedLevel(1);
    wantedAreaCenter = player::Place();
    // The area is centred on him again, so an escape under way has to start over, and any
    // shrinking is undone.
    escapeProgress = 0;
    wantedRange = baseWantedRange + wantedRangePerLevel * static_cast<float>(wantedLevel - 1);
    Tell(&StatsUI::UpdateWantedLevel, 100);
    // DrawWantedArea keeps the old time when it fixes the area, so that the wait before shrinking
    // still counts from the real sighting.
    if (!keepSeenTime) lastSeenTime = Time::Now();
}

bool Singleplayer::InWantedArea(Vec3 point) const {
    // The comparison is strict, so an area shrunk to zero holds nobody, not even a player standing
    // at its centre.
    return SquaredDistance(wantedAreaCenter, point) < wantedRange * wantedRange;
}

bool Singleplayer::PlayerInWantedArea() const { return InWantedArea(player::Place()); }

void Singleplayer::UpdateWanted() {
    if (wantedLevel < 1) {
        UpdateBurnout();
        return;
    }
    // Comes first because it can clear the level, and nothing of the chase may be drawn or sent
    // after that.
    UpdateEscape();
    if (wantedLevel < 1) return; // free
    smoothRange = MoveTowards(smoothRange, wantedRange, DrawnPerSecond * Time::Delta());
    DrawWantedArea();
    if (areaShrinking && Time::Now() - lastSeenTime > HiddenFor) {
        ShrinkWantedArea();
        SendFBI();
    }
    UpdateWantedVisibility();
    UpdateReinforcement();
}

void Singleplayer::UpdateEscape() {
    if (!player::Lives()) return; // the dead escape nobody
    const bool inside = PlayerInWantedArea();
    if (escapeProgress > 0) {
        if (inside) {
            escapeProgress = 0;
            Tell(&StatsUI::UpdateWantedLevel, 100);
            return;
        }
        const float left =
            escapeProgress - Time::Delta() * (wantedLevel == 1 ? EscapePerSecond : EscapePerSecondAtMoreStars);
        // While he is at work in a house the last step is not taken: the progress stays just above
        // zero, and he gets free once the work ends.
        if (left <= 0 && HouseHeists::Instance && HouseHeists::Instance->PlayerIsAtWork()) return;
        escapeProgress = left;
        Tell(&StatsUI::UpdateWantedLevel, std::max(0.0f, escapeProgress));
        if (escapeProgress <= 0) ClearWantedLevel(true, false);
    } else if (!inside) {
        escapeProgress = 100;
    }
}

void Singleplayer::DrawWantedArea() {
    // The circle is drawn around him, but wantedAreaCenter itself stays at the place of the last
    // update until he is lost.
    if (Time::Now() - lastSeenTime < FollowedFor) {
        areaFollowsPlayer = true;
        Tell(&MapUIManager::UpdateWantedArea, player::Place(), smoothRange);
        return;
    }
    // Renewing the time of sighting makes the circle follow him for two more seconds, after which
    // this runs again. The five seconds without a sighting are thus not reached, and the area does
    // not shrink.
    if (gpsTracked) {
        UpdateWantedArea(false);
        return;
    }
    if (areaFollowsPlayer) { // it stays where he was last
        UpdateWantedArea(true);
        areaFollowsPlayer = false;
    }
    Tell(&MapUIManager::UpdateWantedArea, wantedAreaCenter, smoothRange);
}

// This is how hiding on the spot leads to freedom: at level one 100 m are gone after 50 seconds,
// he then counts as outside, and the 20 seconds of escape begin.
void Singleplayer::ShrinkWantedArea() { wantedRange = std::max(0.0f, wantedRange - ShrinkPerSecond * Time::Delta()); }

// Who sees him

bool Singleplayer::Sees(const SceneObject &cop) const {
    const Vec3 player = player::Place();
    if (SquaredDistance(cop.Position(), player) >= copSightRange * copSightRange) return false;
    // High up no ray is cast: any cop within range sees him.
    if (player.y > SeenFromAfar) return true;
    // The ray starts above the cop's position and ends at the player's head. Meeting nothing at
    // all counts as not seen.
    const Hit first = Physics::Line(cop.Position() + Up, player + Up * HeadOfMarker, copSightMask);
    return first && first.Object().Tag() == tag::PlayerPosition;
}

/// People first when he walks, cars first when he drives.
bool Singleplayer::FindWatcher(int &iconId) {
    VehicleStreamer &vehicles = *VehicleStreamer::Instance;
    // The search stops at the first cop who sees him, so iconId still belongs to that cop when it
    // returns true.
    const auto inVehicles = [&] {
        for (int i = 0; i < vehicles.LoadedVehiclesCount(); ++i)
            if (const SceneObject *cop = vehicles.GetOnDutyCop(i, iconId); cop && Sees(*cop)) return true;
        return false;
    };
    const auto onFoot = [&] {
        ActorsManager &actors = *ActorsManager::Instance;
        const int counts[]{actors.LoadedPedsCount(), actors.LoadedActorsCount()};
        for (int list = 0; list < 2; ++list)
            for (int i = 0; i < counts[list]; ++i)
                if (const SceneObject *cop = actors.GetOnDutyCop(i, list + 1, iconId); cop && Sees(*cop)) return true;
        return false;
    };
    // The second group is searched just when the first has no watcher, which saves rays.
    return player::Rides() ? inVehicles() || onFoot() : onFoot() || inVehicles();
}

void Singleplayer::UpdateWantedVisibility() {
    if (Time::Now() - lastSightCheck <= LookPause) return;
    VehicleStreamer::Instance->AlertCopCars();
    lastSightCheck = Time::Now();
    int iconId = -1;
    playerSpotted = FindWatcher(iconId);
    if (!playerSpotted) return;
    // Has to be tested before UpdateWantedArea renews the time. The icon is left out if something
    // else, such as a new level, renewed it within the last two seconds.
    if (Time::Now() - lastSeenTime > LookPause) Tell(&MapUIManager::ShowSpottedIcon, iconId);
    UpdateWantedArea(false);
    // A sighting also restarts the 15 seconds that he must stay hidden before agents are sent.
    lastFbiCheck = Time::Now();
}

// More police

/// Agents come for somebody who hides on foot at two or three stars.
void Singleplayer::SendFBI() {
    const float now = Time::Now();
    if (wantedLevel < 2 || now - lastFbiCheck <= FBIPause || now - lastFbiDispatch <= FBIReturns) return;
    // These returns leave the times alone, so the conditions are tested again at the next update.
    if (!PlayerInWantedArea() || PlayerController::Instance->playerState != PlayerState::OnFoot) return;
    if (VehicleStreamer::Instance->CopsOnDuty() > 0) return;
    if (!fbiCar) {
        fbiCar = TrafficManager::Instance->RequestFBICar(player::Himself());
        // Stamped just when a car was really found; a failed request is tried again after 15
        // seconds instead of 120.
        if (fbiCar) lastFbiDispatch = now;
    }
    lastFbiCheck = now;
}

// With stampDispatch the pause of 120 seconds counts from now instead of from the moment the car
// was sent.
void Singleplayer::ClearFBIIntervention(bool stampDispatch) {
    lastFbiCheck = Time::Now();
    if (fbiCar && stampDispatch) lastFbiDispatch = Time::Now();
    fbiCar = nullptr;
}

// Without the first test a null vehicle would match an empty fbiCar.
bool Singleplayer::IsFromFBIIntervention(const VehicleInfo *vehicle) const { return vehicle && fbiCar == vehicle; }

bool Singleplayer::IsIdlePatrol(CarAI *driver) const {
    return driver && driver->IsCopCar() && driver->vehicleInfo && driver->vehicleInfo->trafficVehicle &&
           !driver->CopOnDuty() && driver->aiPoliceChase->cops.empty();
}

/// When every police car of the traffic is idle, one makes room for a fresh one.
void Singleplayer::UpdateReinforcement() {
    if (!sendReinforcement || Time::Now() - lastReinforcementCheck <= reinforcementCheckInterval) return;
    lastReinforcementCheck = Time::Now();
    TrafficManager &traffic = *TrafficManager::Instance;
    int idle = 0;
    Ref<CarAI> first;
    for (const std::shared_ptr<VehicleData> &entry : VehicleStreamer::Instance->spawnedVehicles) {
        // A spawned entry can be without a vehicle; IsIdlePatrol turns the resulting null away.
        examinedCopCar = entry->vehicleInfo ? entry->vehicleInfo->carAI : nullptr;
        if (!IsIdlePatrol(examinedCopCar.Get())) continue;
        ++idle;
        if (!first) first = examinedCopCar;
    }
    // One busy car is enough to stop this: with three active police cars and two idle ones nothing
    // is released. The release waits until the loop is over, since it may change the list being
    // walked.
    if (!first || idle != traffic.activePoliceVehicles) return;
    traffic.Release(*first->vehicleInfo);
}

// His vehicle

void Singleplayer::UpdateBurnout() {
    const PlayerController &player = *PlayerController::Instance;
    if (player.playerState != PlayerState::InVehicle) return;
    if (!player.carController || player.carController->Burnout != BurnoutState::Partial) {
        burnoutTime = 0;
        return;
    }
    burnoutTime += Time::Delta();
    if (burnoutTime <= SuspiciousBurnout) return;
    // If no police car notices, the time starts again, so they are asked about once in five
    // seconds of burnout.
    if (VehicleStreamer::Instance->SoftAlertCopCars(player::Himself()) >= 1)
        SetWantedLevel(1);
    else
        burnoutTime = 0;
}

void Singleplayer::OnPlayerEnterVehicle(VehicleInfo *vehicle, bool carjacked) {
    if (player::IsCop() || !vehicle) return;
    if (wantedLevel == 0 && (carjacked || vehicle->IsPoliceVehicle())) {
        CharacterInfo *player = player::Himself();
        int cops = ActorsManager::Instance->SoftAlertCops(player);
        cops += VehicleStreamer::Instance->SoftAlertCopCars(player);
        if (cops > 0) SetWantedLevel(1);
    }
    // Also covers a player who was wanted before he got in, for whom SetWantedLevel is not called
    // here.
    if (wantedLevel > 0 && vehicle->IsPoliceVehicle()) StartGpsTracking();
}

void Singleplayer::OnPlayerExitVehicle(VehicleInfo *) {
    if (gpsTracked) StopGpsTracking();
}

void Singleplayer::StartGpsTracking() {
    gpsTracked = true;
    // Both SetWantedLevel and entering a vehicle can lead here for the same car; stopping the old
    // routine keeps a single one running.
    Stop(gpsRoutine);
    Start(gpsRoutine, GpsTrackingRoutine());
}

void Singleplayer::StopGpsTracking() {
    Stop(gpsRoutine);
    gpsTracked = false;
}

static void WarnOfGps() {
    const Color blue = GameColors::Instance->copBlue;
    Tell(&ObjectivesUI::ShowNotification, Colored("This vehicle is tracked by <b><color=red>GPS</color></b>!", blue),
        "You can't escape the police in this vehicle!", 15);
}

Routine Singleplayer::GpsTrackingRoutine() {
    WarnOfGps();
    co_await Seconds(GpsCheck);
    if (!gpsTracked) co_return;
    // The check is made once, not in a loop. Still in a police vehicle, he is warned again and
    // tracking stays on until he gets out or the level is cleared.
    if (InPoliceVehicle())
        WarnOfGps();
    else
        gpsTracked = false;
}

}
