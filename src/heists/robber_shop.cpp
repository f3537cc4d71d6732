/*
 * Runs the robberies of shops as a sequence of steps: triggers keep track of who is inside and
 * start the heist, Begin opens it, and in the shops with tills or a safe OnObjectiveReached does
 * the work of the current heistStep and sets the next goal. Cash is taken through Collect and
 * ShareCash, jewels through OnButtonPress, which ends in OnLooted. Where there is a safe, a drill
 * routine raises heistStep itself and calls OnObjectiveReached again, so the order of the step
 * constants matters. Reset undoes all this for the next offer and has to stop that routine.
 */
#include "heists/robber_shop.h"

#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "core/game_colors.h"
#include "core/items.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "heists/heist_props.h"
#include "houses/door.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/interact_area.h"
#include "player/the_player.h"
#include "traffic/car_ai_police_chase.h"
#include "traffic/traffic_manager.h"
#include "ui/death_ui.h"
#include "ui/first_steps.h"
#include "ui/objectives_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/character_weapons.h"
#include "weapons/weaps_manager.h"
#include "world/small_components.h"

namespace game {

namespace {

constexpr float SmallMarker = 0.7f; // metres
constexpr float InCompany = 30;     // metres to the player: a mate who is not out yet when he has got away robs nobody

bool IsPlayer(const Collider &other) { return GameManager::Instance->Player == &other.Owner(); }

bool IsTeammate(const Collider &other) {
    return other.Owner().Tag() == tag::Character && SinglePlayerCharacters::Instance->IsTeammate(&other.Owner());
}

bool IsGrenade(const Collider &other) { return other.Owner().Tag() == tag::Grenade; }

}

// Who is inside, and when it becomes a robbery

void ShopRobbery::MakeZones() {
    // A shop without rooms behind has a zero size here and keeps heistTrigger2 null, which is why
    // Reset tests it.
    if (places.heistTrigger2.size != Zero) heistTrigger2 = AddZone("Behind the counter", places.heistTrigger2);
    cases.jewelleryData = places.jewelleryData;
    for (GlassData &glass : cases.jewelleryData)
        glass.glassTrigger = AddZone("Before a case", glass.zone, glass.Above());
}

void ShopRobbery::Reset(bool offered) {
    intruderInside = false;
    intrudersCount = 0;
    if (heistTrigger2) heistTrigger2->Object().SetActive(offered);
    cases.SetOpen(false);
    // Restored for an offer, or while no heist has been created; otherwise a withdrawn robbery
    // leaves the cases as they are.
    if (offered || !heistCreated) cases.Restore();
}

// Crew members are counted, so that the shop stays occupied until the last of them leaves. A
// grenade marks it as entered without being counted, which lets OnTriggerStay start the robbery
// with nobody inside.
void ShopRobbery::OnTriggerEnter(Collider &other) {
    if (!heistAvailable) return;
    if (IsGrenade(other)) intruderInside = true;
    const bool player = IsPlayer(other);
    if (!player && !IsTeammate(other)) return;
    intruderInside = true;
    ++intrudersCount;
    if (!player) return;
    cases.SetOpen(true);
    if (!heistRunning && !WeapsManager::Instance->CurrentWeapon()) Tell(&FirstSteps::StandsUnarmed);
}

void ShopRobbery::OnTriggerLeave(Collider &other) {
    if (!heistAvailable) return;
    const bool player = IsPlayer(other);
    if (!player && !IsTeammate(other)) return;
    // Somebody who came in while no heist was available was not counted, yet may leave now: the
    // count would go from 0 to -1, so it is put back to 0.
    if (--intrudersCount < 1) {
        intrudersCount = 0;
        intruderInside = false;
    }
    if (player) cases.SetOpen(false);
}

// Judged while somebody stays and not just on entry, so that a weapon drawn after a peaceful
// entrance still starts the robbery.
void ShopRobbery::OnTriggerStay(Collider &other) {
    if (heistAvailable && intruderInside && !heistRunning && Threatens(other)) StartHeist();
}

// The worker is ruled out first, so his own weapon never counts. A mate matters only while the
// player is within 30 metres of the shop's centre: at 40 metres he starts nothing, even when the
// player is wanted. After that a wanted level of 1 or the shop's own reason is enough, and failing
// both, a weapon in hand decides, the player's taken from WeapsManager and a mate's from his
// CharacterInfo.
bool ShopRobbery::Threatens(Collider &other) const {
    if (worker && &worker->Object() == &other.Owner()) return false;
    if (IsGrenade(other)) return true;
    const bool player = IsPlayer(other);
    if (!player && (!IsTeammate(other) || Distance(player::Place(), places.centre) > InCompany)) return false;
    if (player::WantedLevel() >= 1) return true;
    if (SeemsRobbed()) return true;
    if (player) return WeapsManager::Instance->CurrentWeapon();
    const auto *member = other.Owner().Get<CharacterInfo>();
    return member && member->weapons && member->weapons->currentWeapon;
}

// Behind the counter and before the cases

void ShopRobbery::OnZoneEntered(CustomTrigger &zone) {
    if (heistTrigger2 == &zone) { // also by the back door, when he has entered the shop with the same step
        if (!heistRunning) StartHeist();
    } else if (intruderInside) {
        // Reached for the zones before the cases, and without effect until somebody has entered
        // the shop itself.
        cases.Select(zone, Object());
    }
}

void ShopRobbery::OnZoneLeft(CustomTrigger &zone) {
    // FindGlass gives -1 for a zone without a case, such as the one behind the counter; leaving
    // that one must not drop the selection.
    if (cases.FindGlass(zone) != -1) cases.Leave();
}

void ShopRobbery::OnButtonPress() {
    if (cases.selectedGlass == -1) return;
    // Reaching into a case is a robbery even without a weapon, so the heist starts before the
    // piece is credited. Press may yield null; then nothing is added, but OnLooted still runs.
    if (!heistRunning) StartHeist();
    if (const JewelleryData *jewel = cases.Press(Object())) {
        totalCashStolen += static_cast<float>(jewel->cashValue);
        loot.Share(jewel->cashValue);
        Tell(&DeathUI::ShowKillReward, Dollars(jewel->cashValue), GameColors::Instance->heistMoneyColor(), 2.0f);
        PlaySound(sounds.jewels, jewel->jewel);
    }
    OnLooted();
}

// Gas station

RobberGasStore::RobberGasStore() : ShopRobbery({.reward = "$3000 - $5000", .wantedLevel = 1, .doors = 3}) {}

void RobberGasStore::EmployWorker() {
    if (worker) return;
    Employ(CharacterConfigType::HeistActorAggresive);
    // Added after Employ has produced a worker; the early return above keeps the handler from
    // being added again for the same man.
    if (worker) worker->characterInfo->OnCharacterStreamOut.Add(this, &RobberGasStore::OnWorkerStreamOut);
}

void RobberGasStore::Reset(bool offered) {
    ShopRobbery::Reset(offered);
    if (offered) totalCashAvailable = Random::Shared().Below(1500, 2500);
    if (!offered) DismissWorker();
    for (Till &till : registers) {
        Show(till.cash, false);
        till.Close();
    }
    Show(registersEmptied, false);
}

void RobberGasStore::TakePiece(SpecialObject &piece) {
    using namespace pieces::tills;
    SceneObject &object = piece.Object();
    const int number = piece.elementId;
    // The subtraction turns a piece number into a till index, so the numbers of the second till
    // must directly follow those of the first. Drawers return early and stay visible, while other
    // pieces are hidden until their step shows them.
    if (number == Drawer || number == SecondDrawer) return registers[number - Drawer].TakeDrawer(object);
    if (number == Notes || number == SecondNotes) registers[number - Notes].cash = object;
    if (number == Coins) registersEmptied = object;
    object.SetActive(false);
}

/// Customers use the front door.
bool RobberGasStore::SeemsRobbed() const { return doors[1] && doors[1]->IsOpen(); }

void RobberGasStore::Begin() {
    constexpr float Unhurt = 100;
    if (worker) {
        worker->characterInfo->animations->PlayOtherAnimation(OtherAnimation::None); // he doesn't hide
        // Only an unhurt worker turns on the player here; at 99 he is left as he is.
        if (worker->characterInfo->health->GetHealth() == Unhurt) worker->MakeAggressive(player::Himself(), 1);
    }
    SetObjective(places.cashRegister1, SmallMarker);
    Tell(&FirstSteps::RobsTill);
}

void RobberGasStore::OnObjectiveReached() {
    switch (heistStep) {
    case FirstTill:
        Empty(0);
        break;
    case FirstEmptied:
        Show(registers[0].cash, false);
        // Shared before the two amounts below are overwritten, because the second till counts from
        // zero towards a total of its own.
        ShareCash();
        cashTakenHere = 0;
        totalCashAvailable = Random::Shared().Below(500, 1500);
        Notify(PlayerCashText(true), "Move to the next cash\nregister to steal more!", 5);
        // Moved on before the new objective is set, so that arriving there is handled as
        // SecondTill and not as FirstEmptied again.
        heistStep = SecondTill;
        SetObjective(places.cashRegister2, SmallMarker);
        break;
    case SecondTill:
        Tell(&ObjectivesUI::HideNotification);
        Empty(1);
        break;
    case SecondEmptied:
        StopObjective();
        ShareCash();
        Show(registers[1].cash, false);
        Show(registersEmptied, true);
        Notify(PlayerCashText(true), "Escape the police to keep the\n" + PlayerCashText(false) + " you stole!", 5);
        heistStep = Escape;
        break;
    default:
        break;
    }
}

void RobberGasStore::Empty(int number) {
    Till &till = registers[number];
    // The exchange sets the flag and returns its old value, so the drawer opens once. Coming back
    // to a half-emptied till skips this part and goes on to Collect.
    if (!std::exchange(till.opened, true)) {
        Show(till.cash, true);
        PlaySound(sounds.till, number == 0 ? places.cashRegister1 : places.cashRegister2);
        Start(till.OpenDrawer());
    }
    Collect(20);
}

void RobberGasStore::OnObjectiveLeft() {
    // Without a running collectRoutine there is nothing to break off, and in the other steps
    // leaving the marker has no effect.
    if ((heistStep == FirstTill || heistStep == SecondTill) && collectRoutine) LeaveCollecting(0);
}

// Escape is set after the second till is emptied, so one till alone earns no star.
int RobberGasStore::StarsWithoutLoss() const { return heistStep == Escape ? 1 : 0; }

// Watch shop

RobberWatchShop::RobberWatchShop() : ShopRobbery({.reward = "", .wantedLevel = 2, .doors = 3, .rushed = "watches"}) {}

std::string RobberWatchShop::RewardText() const { return Dollars(cases.Worth()); }

void RobberWatchShop::TakePiece(SpecialObject &piece) { cases.Take(piece, pieces::Watches); }

void RobberWatchShop::Begin() {
    SendReinforcement(false);
    robberyStartTime = Time::Now();
    swatCarsCalled = 0;
    Notify(Green("Robbery Started!"), "Steal all the watches!", 5);
}

void RobberWatchShop::EverySecond() {
    if (Time::Now() - lastSwatCheckTime <= swatCheckInterval) return;
    lastSwatCheckTime = Time::Now();
    constexpr int MostCars = 3;
    // The first test can pass right after the start, because Begin leaves lastSwatCheckTime alone.
    // With a start at 500 and a check at 501, only 1 second has passed and no car is called; the
    // next check that counts comes after 531, and then only if no cops are on duty.
    if (Time::Now() - robberyStartTime > swatCheckInterval && VehicleStreamer::Instance->CopsOnDuty() == 0 &&
        swatCarsCalled <= MostCars)
        CallSwatCar(5, false);
}

void RobberWatchShop::OnLooted() {
    if (cases.jewelsStolen == cases.Count())
        Notify(
            Green("Escape the police!"), "Escape the police to keep the\n" + PlayerCashText(false) + " you stole!", 5);
}

/// Idle patrols no longer count, so that fresh ones come after him.
void RobberWatchShop::OnLeaving() {
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
        if (entry->vehicleInfo && IsIdlePatrol(*entry->vehicleInfo))
            TrafficManager::Instance->Release(*entry->vehicleInfo);
}

void RobberWatchShop::CallOffPolice() {
    ShopRobbery::CallOffPolice();
    TrafficManager::Instance->LiftPoliceLimit(*this);
}

// The second star needs the last watch: nine of ten cases give one star.
int RobberWatchShop::StarsWithoutLoss() const { return cases.jewelsStolen == cases.Count() ? 2 : 1; }

// A safe

void SafeRobbery::Reset(bool offered) {
    ShopRobbery::Reset(offered);
    // Stopped before anything else is reset, or the routine would go on raising drillProgress and,
    // on reaching 1, push heistStep forward in a robbery that is already over.
    Stop(drillRoutine);
    drillProgress = 0;
    safe.CloseDoor();
    if (safe.theDrill) {
        safe.theDrill->StopDrill();
        safe.theDrill->HideDrill();
        safe.HangDrill();
    }
    Show(theCash, false);
    Show(theCashChange, false);
}

// The number is relative to the shop's first safe piece. One that matches nothing is ignored, so
// the jewelry store can pass its jewels through here as well.
void SafeRobbery::TakeSafePiece(SpecialObject &piece, int number) {
    SceneObject &object = piece.Object();
    if (number == pieces::safe::Door) {
        safe.TakeDoor(object);
        // A door that arrives in mid-robbery is not shut, since the safe may already be open.
        if (!heistRunning) safe.CloseDoor();
    } else if (number == pieces::safe::Drill) {
        safe.TakeDrill(object);
        safe.theDrill->HideDrill();
    } else if (number == pieces::safe::Money || number == pieces::safe::Notes) {
        (number == pieces::safe::Money ? theCash : theCashChange) = object;
        object.SetActive(false);
    }
}

void SafeRobbery::MountDrill() {
    // Without a drill the step stays at Mount, so he can come back with one; OnObjectiveLeft
    // withdraws the request when he walks away.
    if (FP_WeaponList::Instance->HaveDrill() < 1) {
        Tell(&WeapsManager::AskForTool, int(item::Drill));
        toolNeeded = true;
        return;
    }
    StartAction("MOUNTING DRILL", CharacterTask::Drilling, 0.1f);
}

void SafeRobbery::Drill(const char *meanwhile, float noticeSeconds, float speed) {
    FP_WeaponList::Instance->UseUpDrill();
    StopObjective();
    Notify("Drill Mounted!", meanwhile, noticeSeconds);
    if (safe.theDrill) {
        safe.theDrill->ShowDrill();
        safe.theDrill->StartDrill();
    }
    Start(drillRoutine, RunDrillProgress(speed));
}

// The speed is the share drilled per second: 0.015 takes about 67 seconds, 0.02 takes 50.
// OnDrilling runs after each gain and before the loop tests for the end, so it also sees the last
// value.
Routine SafeRobbery::RunDrillProgress(float speed) {
    for (drillProgress = 0; drillProgress < 1;) {
        drillProgress += Time::Delta() * speed;
        if (safe.theDrill) safe.theDrill->progress = drillProgress;
        OnDrilling();
        co_await EndOfFrame();
    }
    drillProgress = 0;
    // Must land on Drilled. The jewelry store comes from Drilling, the bet center from Heard,
    // which OnDrilling has set by then; a new step in between needs the same care.
    ++heistStep;
    OnObjectiveReached();
}

void SafeRobbery::OpenSafe() {
    if (safe.theDrill) {
        safe.theDrill->StopDrill();
        LayDrill();
    }
    Show(theCash, true);
    PlaySound(sounds.safeOpens, places.plantDrillObjective);
    Start(safe.OpenSafeDoor());
}

void SafeRobbery::EmptySafe(const std::string &next) {
    StopObjective();
    ShareCash();
    Notify(PlayerCashText(true), next, 5);
    Show(theCash, false);
    Show(theCashChange, true);
}

void SafeRobbery::OnObjectiveLeft() {
    if (heistStep == Mount) {
        toolNeeded = false;
        StopAction();
    } else if (heistStep == CollectingStep()) {
        LeaveCollecting(7);
    }
}

// Bet Center

RobberBetCenter::RobberBetCenter()
    : SafeRobbery({.reward = "$20000 - $40000", .wantedLevel = 2, .doors = 2}, SafeAtBets) {}

void RobberBetCenter::MakeZones() {
    SafeRobbery::MakeZones();
    heistTrigger3 = AddZone("Ways out", places.heistTrigger3);
}

void RobberBetCenter::Reset(bool offered) {
    SafeRobbery::Reset(offered);
    // Stays off until the safe is emptied; Emptied switches it on.
    heistTrigger3->Object().SetActive(false);
    if (offered) totalCashAvailable = Random::Shared().Below(20000, 40000);
}

void RobberBetCenter::TakePiece(SpecialObject &piece) {
    TakeSafePiece(piece, piece.elementId - pieces::safe::FirstAtBets);
}

void RobberBetCenter::Begin() { SetObjective(places.plantDrillObjective, SmallMarker); }

void RobberBetCenter::OnZoneEntered(CustomTrigger &zone) {
    if (heistTrigger3 == &zone)
        Tell(&Singleplayer::ClearDeadCopCar); // fresh patrols look for him at once
    else
        SafeRobbery::OnZoneEntered(zone);
    // Tested after the zone has been handled, so that the entry which starts the robbery can
    // switch off its own zone too.
    if (heistRunning) zone.Object().SetActive(false); // each tells once
}

void RobberBetCenter::OnObjectiveReached() {
    switch (heistStep) {
    case Mount:
        MountDrill();
        break;
    case Drilling:
        Drill("Wait for the safe to break!", 5, 0.015f);
        SendReinforcement(false);
        break;
    // Comes from OnDrilling while the drill still turns, so it leaves the objective and heistStep
    // untouched.
    case Heard:
        CallSwatCar(10, false);
        break;
    case Drilled:
        Notify(Green("The safe is open!"), "Now you can collect the money!", 6);
        OpenSafe();
        // The same spot is the goal twice, first for mounting and now for collecting; heistStep
        // tells the two visits apart.
        heistStep = SafeOpen;
        SetObjective(places.plantDrillObjective, SmallMarker);
        CallSwatCar(15, true);
        break;
    case SafeOpen:
        Tell(&ObjectivesUI::HideNotification);
        Collect(60);
        break;
    case Emptied:
        SendReinforcement(true);
        heistTrigger3->Object().SetActive(true);
        EmptySafe("Escape the police to keep the money!");
        heistStep = Escape;
        break;
    default:
        break;
    }
}

/// Somebody hears it after a while.
void RobberBetCenter::OnDrilling() {
    constexpr float Loud = 0.1f;
    // At 0.015 per second the mark of 0.1 is passed after about 7 seconds. Setting Heard makes the
    // step test fail from then on, so the call below happens once per drilling.
    if (heistStep != Drilling || drillProgress <= Loud) return;
    heistStep = Heard;
    OnObjectiveReached();
}

void RobberBetCenter::OnCopsSpawned(CarAIPoliceChase &chase) {
    // Cops and posts are paired by index up to the shorter list: with four cops and three posts
    // the fourth gets no area. The last argument is a point 2 metres ahead of the post, in the
    // direction of its angles.
    for (std::size_t i = 0; i < std::min(chase.cops.size(), places.swatProtectPos.size()); ++i) {
        const HeistSpot &post = places.swatProtectPos[i];
        if (chase.cops[i] && chase.cops[i]->aiAggressive)
            chase.cops[i]->aiAggressive->SetProtectedArea(
                post.position, 5, true, post.position + FromAngles(post.angles) * Forward * 2.0f);
    }
}

int RobberBetCenter::StarsWithoutLoss() const {
    // Anything short of the full amount costs a star: 29999 out of 30000 gives one.
    return totalCashStolen >= static_cast<float>(totalCashAvailable) ? 2 : 1;
}

// Jewelry store

RobberJewelryStore::RobberJewelryStore()
    : SafeRobbery({.reward = "$15000 - $30000", .wantedLevel = 2, .doors = 4}, SafeAtJewels) {}

void RobberJewelryStore::Reset(bool offered) {
    SafeRobbery::Reset(offered);
    if (offered) totalCashAvailable = Random::Shared().Below(10000, 20000);
}

void RobberJewelryStore::TakePiece(SpecialObject &piece) {
    TakeSafePiece(piece, piece.elementId - pieces::safe::FirstAtJewels);
    cases.Take(piece, pieces::Jewels);
}

void RobberJewelryStore::Begin() {
    SetObjective(places.plantDrillObjective, SmallMarker);
    // Two cars while he drills; raised to three when the safe opens, and lifted again in
    // CallOffPolice.
    TrafficManager::Instance->LimitPoliceCars(*this, 2);
    SendReinforcement(false);
}

void RobberJewelryStore::OnObjectiveReached() {
    switch (heistStep) {
    case Mount:
        MountDrill();
        break;
    case Drilling:
        Drill("Go and steal the jewellery\nuntil the safe opens!", 10, 0.02f);
        break;
    case Drilled:
        Notify(Green("The safe is open!"), "", 5);
        SetObjective(places.plantDrillObjective, SmallMarker, true);
        OpenSafe();
        heistStep = SafeOpen;
        CallSwatCar(15, true);
        // If the cases are already empty, OnLooted has called this car before the safe opened.
        if (cases.jewelsStolen < cases.Count()) CallSwatCar(120, false);
        TrafficManager::Instance->LimitPoliceCars(*this, 3);
        SendReinforcement(true);
        break;
    case SafeOpen:
        Tell(&ObjectivesUI::HideNotification);
        Collect(40);
        break;
    case Emptied:
        EmptySafe(cases.jewelsStolen == cases.Count() ? "Escape the police to keep the money!"
                                                      : "There is more jewellery to steal!");
        heistStep = Escape;
        break;
    default:
        break;
    }
}

void RobberJewelryStore::LayDrill() { safe.LayDrill(DrillAtJewels); }

void RobberJewelryStore::OnCopsSpawned(CarAIPoliceChase &chase) {
    for (std::size_t i = 0; i < std::min(chase.cops.size(), places.swatProtectPos.size()); ++i)
        if (chase.cops[i] && chase.cops[i]->aiAggressive)
            chase.cops[i]->aiAggressive->SetProtectedArea(places.swatProtectPos[i].position, 3, true);
}

void RobberJewelryStore::OnLooted() {
    // Acts once the last case is emptied. Before the safe is open that brings a SWAT car;
    // afterwards the text depends on the cash still in the safe. This is measured by
    // cashTakenHere, because OnButtonPress adds the jewels to totalCashStolen.
    if (cases.jewelsStolen != cases.Count()) return;
    if (heistStep < SafeOpen) {
        CallSwatCar(120, false);
    } else if (cashTakenHere < static_cast<float>(totalCashAvailable)) {
        Notify(Green("The safe is open!"), "Collect the money or escape the police!", 6);
    } else {
        Notify(
            Green("Escape the police!"), "Escape the police to keep the\n" + PlayerCashText(false) + " you stole!", 5);
    }
}

void RobberJewelryStore::CallOffPolice() {
    SafeRobbery::CallOffPolice();
    TrafficManager::Instance->LiftPoliceLimit(*this);
}

int RobberJewelryStore::StarsWithoutLoss() const {
    // Both halves are needed for two stars: every case emptied, and the safe too, since Escape
    // follows Emptied.
    return cases.jewelsStolen == cases.Count() && heistStep == Escape ? 2 : 1;
}

}
