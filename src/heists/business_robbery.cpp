/*
 * Runs the robbery of one business from the player's side. Once it is available, his stepping into
 * the trigger starts it; timed actions and cash collecting then each raise heistStep and call
 * OnObjectiveReached, which carries on from the new step. Meanwhile a routine checks once a second
 * whether he has gone beyond the leave radius. Leaving ends the robbery on the spot, but stolen
 * money is paid out only when OnWantedEscape reports that he got away alive. That call also makes
 * the business available again, which resets the cash and the step.
 */
#include "heists/business_robbery.h"

#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "core/game_colors.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "heists/heists_manager.h"
#include "houses/door.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/interact_area.h"
#include "player/player_objective.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "traffic/traffic_manager.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "ui/win_screen_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "world/small_components.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr int Robbers = Number(Team::Robbers);
constexpr float AlarmSeconds = 45; // until somebody turns it down

// The first entry is who touched the zone; the callers take the zone itself from the second, hence
// their check of the size.
bool IsPlayer(const std::vector<Ref<SceneObject>> &who) {
    return !who.empty() && who[0] && who[0] == GameManager::Instance->Player;
}

/// Seen from outside.
void ShowAtWork(CharacterTask task) {
    if (CharacterAnimations *body = GameManager::Instance->playerCharacterInfo->animations.Get()) body->SetTask(task);
}

/// It has led him here.
void TakeMarkerFrom(Vec3 place) {
    constexpr float Near = 30; // metres
    MapUIManager *map = MapUIManager::Instance.Get();
    if (!map || !map->MarkerActive()) return;
    const Vec2 marked = map->GetMarkerWorldPosition();
    // The marker has no height of its own, so it borrows that of the place and only the distance
    // on the ground counts: 20 m away it goes, 40 m away it stays.
    if (Distance({marked.x, place.y, marked.y}, place) < Near) map->RemoveMarker();
}

}

BusinessRobbery::BusinessRobbery(Terms terms) : BusinessMission(terms.doors), terms(terms) {}

void BusinessRobbery::OnSetUp() {
    BusinessMission::OnSetUp();
    Receive("OnWantedEscape", &BusinessRobbery::OnWantedEscape);
    Receive("ObjectiveAreaEntered", &BusinessRobbery::OnObjectiveReached);
    Receive("ObjectiveAreaExited", &BusinessRobbery::OnObjectiveLeft);
    Receive("OnCustomTriggerEnter", &BusinessRobbery::OnCustomTriggerEnter);
    Receive("OnCustomTriggerExit", &BusinessRobbery::OnCustomTriggerExit);
    Receive("OnButtonPress", &BusinessRobbery::OnButtonPress);
    Receive("OnPlayerExitInterior", &BusinessRobbery::OnPlayerExitInterior);
    Receive("CopsSpawned", &BusinessRobbery::CopsSpawned);
}

void BusinessRobbery::OnCreated() {
    Object().SetLayer(layer::Trigger);
    Object().SetPosition(places.centre);
    heistTrigger = Object().Add<BoxCollider>([this](BoxCollider &box) {
        // The object already stands at the centre, so the box is given relative to it: a zone
        // centred at x = 12 in a business at x = 10 gets the offset 2.
        box.Set(places.heistTrigger.centre - places.centre, places.heistTrigger.size);
        box.SetTrigger(true);
        box.SetEnabled(false);
    });
    MakeZones();
    Business::OnCreated();
}

// Offering the robbery

BusinessMission::Offer BusinessRobbery::Offered() const {
    constexpr int MarksIt = 1;
    return {Team::Robbers, RewardText(), MarksIt};
}

void BusinessRobbery::MakeHeistAvailable() {
    // A second call while available changes nothing, so a running robbery cannot lose its cash or
    // step this way.
    if (std::exchange(heistAvailable, true)) return;
    heistRunning = false;
    EmployWorker();
    Pose(OtherAnimation::None);
    heistStep = 0;
    totalCashStolen = cashTakenHere = cashNotShared = 0;
    toolNeeded = false;
    Reset(true);
    LockDoors(false);
    heistTrigger->SetEnabled(true); // whoever is inside already is noticed in the next step
}

void BusinessRobbery::MakeHeistUnavailable() {
    if (!std::exchange(heistAvailable, false)) return;
    Pose(OtherAnimation::None);
    heistTrigger->SetEnabled(false);
    Reset(false);
    // heistAvailable is false by now, and LockDoors relies on that to shut the doors. With
    // heistCreated unset they are shut but not locked.
    LockDoors(heistCreated);
}

// Unlocking needs an available robbery: LockDoors(false) without one only shuts the doors and
// leaves their locks as they are.
void BusinessRobbery::LockDoors(bool locked) {
    for (const Ref<Door> &door : doors) {
        if (!door) continue;
        if (!heistAvailable) door->FastClose();
        if (locked) {
            door->LockDoor();
        } else if (heistAvailable) {
            door->UnlockDoor();
        }
    }
}

void BusinessRobbery::OnDoor(Door &door) {
    if (heistAvailable) return;
    door.FastClose();
    door.LockDoor();
}

/// Who has run out of sight during the robbery does not stand at his counter again before it is over.
void BusinessRobbery::OnWorkerStreamOut() {
    if (heistRunning) DismissWorker();
}

// The robbery

void BusinessRobbery::OnTriggerEnter(Collider &other) {
    // heistRunning keeps him from starting it anew each time he steps out and in again.
    if (heistAvailable && !heistRunning && &other.Owner() == &PlayerPosition::Instance->Object()) StartHeist();
}

void BusinessRobbery::StartHeist() {
    heistRunning = true;
    Pose(OtherAnimation::Hide);
    Tell(&Singleplayer::SetRobberyInProgress, true, terms.wantedLevel);
    Tell(&Singleplayer::AddWantedEscapeAnnounce, Object());
    TakeMarkerFrom(Position());
    // Loot and step have to be fresh before Begin, which sets up the first step.
    loot.Clear();
    heistStep = FirstStep;
    Begin();
    RingAlarm(AlarmSeconds);
    Start(progressRoutine, CheckHeistProgress());
    Tell(&HeistsManager::OnHeistStarted, heistId);
}

/// Watches once a second whether they have left.
Routine BusinessRobbery::CheckHeistProgress() {
    for (;;) {
        while (!GameManager::Instance->playerReady()) // killed, and on his way to the next life: that is no escape
            co_await NextFrame();
        const SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
        // With him dead and no one of the crew left to take over, the watch ends without EndHeist,
        // and cash and state stay as they are for OnWantedEscape.
        if (!player::Lives() && crew.AvailableForControlCount() == 0) co_return; // settled when he comes back
        if (SquaredDistance(player::Place(), Position()) > terms.leaveRadius * terms.leaveRadius) break;
        EverySecond();
        TakeObjectiveBack();
        if (toolNeeded && player::Lives()) OnObjectiveReached(); // he may have bought it where he stands
        co_await Seconds(1);
    }
    // Has to come before the notice, because PlayerCashText reads the shares in loot and not the
    // cash still unshared.
    if (collectRoutine) ShareCash(); // he was taken away in the middle of it
    // With money heistRunning stays true after EndHeist, and OnWantedEscape knows by it that there
    // is something to pay. Without money it is cleared here, so that call merely opens the
    // business again.
    if (totalCashStolen > 0) {
        Notify(
            Green("Escape the police!"), "Escape the police to keep the\n" + PlayerCashText(false) + " you stole!", 5);
        OnLeaving();
    } else {
        Notify("<color=red>Robbery Failed!</color>", "You left the robbery with no money!", 7);
        heistRunning = false;
    }
    EndHeist();
}

void BusinessRobbery::EndHeist() {
    StopObjective();
    // Wanted area and police are shared by all robberies, so they are left alone while another one
    // still needs them.
    if (!AnotherRuns()) {
        Tell(&Singleplayer::SetRobberyInProgress, false, 0);
        Tell(&Singleplayer::ShrinkArea, true);
        CallOffPolice();
    }
    Tell(&ObjectivesUI::HideCashLoading);
    Stop(collectRoutine);
    StopAction();
    SilenceAlarm();
    MakeHeistUnavailable();
    // CheckHeistProgress itself calls EndHeist, so its own routine is stopped last, when
    // everything else is done.
    Stop(progressRoutine);
}

/// He may rob the shop next door while the drill works.
bool BusinessRobbery::AnotherRuns() const {
    const HeistsManager &manager = *HeistsManager::Instance;
    return std::any_of(manager.heists.begin(), manager.heists.end(), [&](const HeistInfo &heist) {
        const auto *other = heist.robberHeist ? heist.robberHeist->Get<BusinessRobbery>() : nullptr;
        // Both flags are needed: a robbery he has left with money still has heistRunning set, but
        // is no longer available and does not count.
        return other && other != this && other->heistAvailable && other->heistRunning;
    });
}

void BusinessRobbery::CallOffPolice() { SendReinforcement(true); }

// Pays nothing out. StopAllRoutines also ends the waiting CallCar routines, for which no handle is
// kept.
void BusinessRobbery::ForceEndHeist() {
    EndHeist();
    Tell(&Singleplayer::RemoveWantedEscapeAnnounce, Object());
    StopAllRoutines();
}

// Settling it

void BusinessRobbery::OnWantedEscape(bool died) {
    if (heistRunning) {
        // Comes before MakeHeistAvailable, which sets the stolen cash back to zero. Whoever died
        // gets nothing.
        if (!died && totalCashStolen > 0) PayOut();
        EndHeist();
    }
    MakeHeistAvailable();
}

// Of 10000 dollars, all of them give 3 stars, 5000 give 2 and 4999 give 1.
int BusinessRobbery::StarsWithoutLoss() const {
    const auto all = static_cast<float>(totalCashAvailable);
    return totalCashStolen >= all ? 3 : totalCashStolen >= all / 2 ? 2 : 1;
}

void BusinessRobbery::PayOut() {
    Tell(&SinglePlayerCharacters::RewardEveryoneHeistMoney);
    const int losers = loot.Losers();
    // Losing teammates costs one star however many they are: a full haul with two lost gives 3 - 1
    // = 2.
    const int stars = StarsWithoutLoss() - (losers > 0 ? 1 : 0);
    // Only a better result than the one on record is saved; the win screen shows this run's stars
    // in any case.
    if (stars > heistComplete) {
        heistComplete = stars;
        PlayerData::Instance->SetHeistComplete(Robbers, heistId, stars);
        MapUIManager::Instance->UpdateHeistIconInfo(heistIconId, stars);
    }
    const std::string cross = "<color=red><b>x</b></color> ";
    std::string remark = "Everything went smoothly! You robbed them of everything!";
    if (stars < About().stars)
        remark = losers == 0   ? cross + "You rushed and left " + terms.rushed + " behind!"
                 : losers == 1 ? cross + "You left a teammate behind and lost some money!"
                               : cross + "You left your teammates behind and lost some money!";
    Tell(&WinScreenUI::AddGrandHeistComplete, terms.finished ? terms.finished : About().name, stars, About().stars,
        remark);
}

// What the zones tell

void BusinessRobbery::OnCustomTriggerEnter(std::vector<Ref<SceneObject>> who) {
    if (heistAvailable && IsPlayer(who) && who.size() > 1) OnZoneEntered(who[1]->Need<CustomTrigger>());
}

void BusinessRobbery::OnCustomTriggerExit(std::vector<Ref<SceneObject>> who) {
    if (heistAvailable && IsPlayer(who) && who.size() > 1) OnZoneLeft(who[1]->Need<CustomTrigger>());
}

// Takes back what ClearTheStreets has switched off.
void BusinessRobbery::OnPlayerExitInterior() { TrafficManager::Instance->requestCars = true; }

void BusinessRobbery::SetObjective(Vec3 place, float radius, bool hideMarker) {
    // Kept here as well, so that TakeObjectiveBack can set it again after another robbery has
    // replaced it in the game.
    objective = {place, radius, hideMarker};
    GameManager::Instance->SetObjective(
        &Object(), place, radius, hideMarker ? colors::Black : colors::Green, hideMarker);
}

void BusinessRobbery::StopObjective() {
    objective.reset();
    GameManager &game = *GameManager::Instance;
    // The game has one objective for all, so it is stopped only if it belongs to this robbery.
    if (game.playerObjective->objectiveOwner == &Object()) game.StopObjective();
}

/// From another robbery that has ended, or from which he has come back.
void BusinessRobbery::TakeObjectiveBack() {
    GameManager &game = *GameManager::Instance;
    const Ref<SceneObject> owner = game.playerObjective->objectiveOwner;
    if (!objective || owner == &Object()) return;
    const Vec3 player = game.playerPosition->position();
    // The nearer robbery has the objective. If the owner is 40 m from the player and this one 25
    // m, it changes hands; at equal distance it stays. Without an owner it is taken at once.
    if (owner && Distance(player, owner->Position()) <= Distance(player, Position())) return;
    game.StopObjective();
    SetObjective(objective->place, objective->radius, objective->hideMarker);
}

// Working with the hands

void BusinessRobbery::StartAction(const char *label, CharacterTask task, float speed) {
    toolNeeded = false;
    ShowAtWork(task);
    Tell(&ObjectivesUI::ShowBasicLoading, label, GameColors::Instance->robberRed);
    // The speed is the share of the work done in a second: 0.1 takes 10 seconds.
    Start(actionRoutine, RunActionProgress(speed));
}

void BusinessRobbery::StopAction() {
    // Lets EndHeist call this at any time: OnActionStopped is told only of work that was broken
    // off, not of work that was finished.
    if (!actionRoutine) return;
    Stop(actionRoutine);
    actionProgress = 0;
    ShowAtWork(CharacterTask::None);
    Tell(&ObjectivesUI::HideBasicLoading);
    OnActionStopped();
}

Routine BusinessRobbery::RunActionProgress(float speed) {
    for (actionProgress = 0; actionProgress < 1;) {
        // Death breaks the work off without raising heistStep, so the step remains to be done from
        // the start.
        if (!player::Lives()) {
            StopAction();
            co_return;
        }
        actionProgress += Time::Delta() * speed;
        Tell(&ObjectivesUI::UpdateBasicLoading, actionProgress);
        co_await EndOfFrame();
    }
    actionProgress = 0;
    ShowAtWork(CharacterTask::None);
    Tell(&ObjectivesUI::HideBasicLoading);
    // Raised first, so that OnObjectiveReached acts on the next step. The bar and the pose are
    // cleared before that too, since it may start new work.
    ++heistStep;
    OnObjectiveReached();
}

// Collecting cash

void BusinessRobbery::Collect(float seconds) {
    // cashTakenHere survives the stop, so collecting goes on where it was left and takes only the
    // time that remains.
    Stop(collectRoutine);
    Start(collectRoutine, CollectCash(totalCashAvailable, seconds));
}

Routine BusinessRobbery::CollectCash(int maximum, float time) {
    constexpr float Bundle = 0.2f; // shares in which the bag fills, and a bundle is heard
    const auto all = static_cast<float>(maximum);
    // ShareCash hands out whole dollars and drops the rest; this brings the rest back. With 1000.6
    // stolen and 1000 shared, 0.6 is carried over, so another 500.5 makes 501 to share and 1501 in
    // all.
    cashNotShared += totalCashStolen - std::trunc(totalCashStolen);
    while (cashTakenHere < all && player::Lives()) {
        // The amount depends on the time passed, not on the frame rate: 9000 dollars in 30 seconds
        // are 6 dollars in a frame of 0.02 seconds.
        const float fill = cashTakenHere / all, taken = Time::Delta() * all / time;
        totalCashStolen += taken;
        cashTakenHere += taken;
        cashNotShared += taken;
        // The second value moves in whole bundles: at a fill of 0.47 it is 0.4.
        if (ShowsCashBar()) Tell(&ObjectivesUI::ShowCashLoading, fill, std::trunc(fill / Bundle) * Bundle);
        HearNotes();
        co_await EndOfFrame();
    }
    Tell(&ObjectivesUI::HideCashLoading);
    // The loop also ends when he dies, and then the step is not done. A maximum of 0 counts as
    // collected at once.
    if (cashTakenHere >= all) AllCollected();
}

void BusinessRobbery::AllCollected() {
    ++heistStep;
    OnObjectiveReached();
}

void BusinessRobbery::LeaveCollecting(float noticeSeconds) {
    Stop(collectRoutine);
    // Shared before the notice, whose text shows the player's part of the loot.
    ShareCash();
    Tell(&ObjectivesUI::HideCashLoading);
    if (noticeSeconds > 0)
        Notify(PlayerCashText(true), "There is more!\nKeep collecting or escape the police!", noticeSeconds);
}

void BusinessRobbery::ShareCash() {
    loot.Share(static_cast<int>(cashNotShared));
    // Emptied so that a second call shares nothing twice.
    cashNotShared = 0;
}

std::string BusinessRobbery::PlayerCashText(bool each) const {
    return Colored(Dollars(loot.OfPlayer()), GameColors::Instance->heistMoneyColor()) +
           (each && loot.Carriers() > 1 ? " each" : "");
}

// The police

AICharacter *BusinessRobbery::SendAgainstPlayer(CharacterConfigType kind, const HeistSpot &from, int weapon) {
    // Null if nobody could be spawned. GuardCircle accepts that, so the result can be passed
    // straight on.
    AICharacter *actor = ActorsManager::Instance->SpawnTempActor(kind, from.position, from.angles);
    if (actor) actor->MakeAggressive(player::Himself(), weapon);
    return actor;
}

void BusinessRobbery::SendReinforcement(bool on) { Singleplayer::Instance->sendReinforcement = on; }

void BusinessRobbery::GuardCircle(AICharacter *actor, Vec3 centre, float radius) {
    if (actor && actor->aiAggressive) actor->aiAggressive->SetProtectedArea(centre, radius, true);
}

void BusinessRobbery::CallSwatCar(float afterSeconds, bool protect) {
    Start(CallCar(VehicleType::SwatCar, afterSeconds, protect));
}

void BusinessRobbery::CallFbiCar(float afterSeconds) { Start(CallCar(VehicleType::FBICar, afterSeconds, false)); }

/// Asks again and again, as long as the robbery runs.
Routine BusinessRobbery::CallCar(VehicleType kind, float seconds, bool protect) {
    constexpr float Again = 5;
    constexpr int Officers = 4;
    // Only the first wait is the caller's; after a failure it is 5 seconds. Called with 20, it
    // asks at 20, 25, 30 and so on until it gets one car.
    for (VehicleInfo *car = nullptr; !car; seconds = Again) {
        co_await Seconds(seconds);
        TrafficManager &traffic = *TrafficManager::Instance;
        // Checked after each wait, as the robbery may have ended meanwhile; no car is sent then.
        if (!heistAvailable || !heistRunning) co_return;
        CharacterInfo *player = player::Himself();
        car = kind == VehicleType::FBICar ? traffic.RequestFBICar(player) : traffic.RequestSwatCar(player);
        if (!car) continue;
        CarAIPoliceChase &chase = *car->carAI->aiPoliceChase;
        chase.copsToSpawn = Officers;
        if (protect) chase.waitToSpawnCops = Object();
        OnCarSent();
    }
}

void BusinessRobbery::CopsSpawned(Ref<CarAIPoliceChase> chase) {
    if (chase) OnCopsSpawned(*chase);
}

/// No new cars as long as he is inside, and idle police cars make room for those who come.
void BusinessRobbery::ClearTheStreets(int mostPoliceCars) {
    TrafficManager::Instance->requestCars = false;
    GameManager::Instance->waitForInteriorExit = Object();
    VehicleStreamer &streamer = *VehicleStreamer::Instance;
    std::vector<int> idle;
    // The numbers are gathered first and unstreamed together, so the list does not change while it
    // is walked through. The search stops as soon as mostPoliceCars are found.
    for (int number = 0; number < streamer.LoadedVehiclesCount() && static_cast<int>(idle.size()) < mostPoliceCars;
         ++number)
        if (const VehicleInfo *vehicle = streamer.spawnedVehicles[static_cast<std::size_t>(number)]->vehicleInfo.Get();
            vehicle && IsIdlePatrol(*vehicle))
            idle.push_back(number);
    streamer.ForceUnstream(idle);
}

bool BusinessRobbery::IsIdlePatrol(const VehicleInfo &vehicle) {
    const CarAI *driver = vehicle.carAI.Get();
    // aiPoliceChase is looked at last, once the driver is known to be in a cop car. A car whose
    // cops are out counts as busy.
    return driver && driver->IsCopCar() && vehicle.trafficVehicle && !driver->CopOnDuty() &&
           driver->aiPoliceChase->cops.empty();
}

// Telling the player

std::string BusinessRobbery::Green(const std::string &text) { return Colored(text, GameColors::Instance->robberGreen); }

}
