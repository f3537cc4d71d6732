/*
 * Runs the police answer to a robbery as a chain of steps kept in heistStep. StartHeist is called
 * again at each stage and picks the next method by that step; a method sets the new step before it
 * starts the routine that waits for the next stage. On duty, one routine counts down the time to
 * get there, and after arrival another looks for victory or flight. Win, Fail, the player's death
 * and ForceEndHeist all meet in EndHeist, which lifts the limits on police cars, walkers and
 * reinforcements and closes the business.
 */
#include "heists/business_defence.h"

#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "heists/heist_begin_scene.h"
#include "heists/heists_manager.h"
#include "houses/door.h"
#include "menu/loading_screen.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "traffic/traffic_manager.h"
#include "ui/dialogs_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "ui/win_screen_ui.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "world/sky_manager.h"
#include "world/small_components.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr int Cops = Number(Team::Cops);
constexpr int DialogTime = 15, TimeToGetThere = 60;     // seconds
constexpr float ArrivalRadius = 30, EscapeRadius = 150; // metres from the middle of the business
constexpr float CopGuardRadius = 3;                     // metres around his checkpoint
constexpr float ComesAt = 11;                           // metres a second, of the police car in the first picture
constexpr Vec3 Away{1555, 1555, 1555};                  // where cars nobody drives go

Color Blue() { return GameColors::Instance->copBlue; }

std::string InBlue(const std::string &text) { return Colored(text, Blue()); }

void ShowTimeLeft(int seconds) {
    constexpr float Opacity = 210.0f / 255;
    Tell(&ObjectivesUI::ShowObjectiveTimer, GameController::TimeToString(seconds, true),
        Blue().WithAlpha(Blue().a * Opacity));
}

void StopObjective() {
    GameManager::Instance->StopObjective();
    Tell(&ObjectivesUI::HideObjectiveTimer);
    Tell(&MapUIManager::HideObjective);
}

void TargetEachOther(AICharacter &a, AICharacter &b) {
    a.aiAggressive->AddTarget(*b.characterInfo);
    b.aiAggressive->AddTarget(*a.characterInfo);
}

/// The one whose body this is.
Ref<AICharacter> TakeOut(std::vector<Ref<AICharacter>> &from, const CharacterInfo *who) {
    const auto found = std::find_if(
        from.begin(), from.end(), [&](const Ref<AICharacter> &one) { return one && one->characterInfo.Get() == who; });
    // Somebody not in the list has been dismissed or counted already; the null tells the death
    // handlers to leave their counters alone.
    if (found == from.end()) return nullptr;
    // Copied first, because erase destroys the element that found points to.
    const Ref<AICharacter> taken = *found;
    from.erase(found);
    return taken;
}

}

BusinessDefence::BusinessDefence(Terms terms) : BusinessMission(terms.doors), terms(terms) {}

void BusinessDefence::OnSetUp() {
    BusinessMission::OnSetUp();
    Receive("StartHeist", &BusinessDefence::StartHeist);
    Receive("StartPressed", &BusinessDefence::StartPressed);
    Receive("CopsSpawned", &BusinessDefence::CopsSpawned);
    Receive("ObjectiveAreaEntered", &BusinessDefence::OnObjectiveReached);
    Receive("OnPlayerRespawned", &BusinessDefence::OnPlayerRespawned);
}

// Offering the response

BusinessMission::Offer BusinessDefence::Offered() const {
    constexpr int StartsHeist = 2;
    return {Team::Cops, Dollars(terms.reward), StartsHeist};
}

void BusinessDefence::MakeHeistAvailable() {
    // EndHeist leaves heistStep where it was, so it is this opening that makes a new response
    // possible, by going back to Idle.
    if (std::exchange(heistAvailable, true)) return;
    if (heistIconId != -1) Tell(&MapUIManager::ShowHeistIcon, heistIconId);
    heistRunning = false;
    heistStep = Idle;
    playerArrived = false;
    EmployWorker();
    // Takes back the hiding pose that BringPlayer gave him.
    Pose(OtherAnimation::None);
}

void BusinessDefence::MakeHeistUnavailable() {
    if (!std::exchange(heistAvailable, false)) return;
    if (heistIconId != -1) Tell(&MapUIManager::HideHeistIcon, heistIconId);
    OnUnavailable();
    // Police still here may leave by themselves. After Fail the cars and lists are empty already,
    // and this call finds nothing to do.
    ClearHeistActors(true);
    // Actors cleared away are no longer in the lists, so the death handlers would not count them
    // down.
    copsAlive = robbersAlive = 0;
}

void BusinessDefence::OnDoor(Door &door) {
    door.FastClose();
    door.UnlockDoor();
}

void BusinessDefence::ResetHeistElements() {
    for (const Ref<Door> &door : doors)
        if (door) OnDoor(*door);
}

void BusinessDefence::HideWorker() { Pose(OtherAnimation::Hide); }

// The response, step by step

void BusinessDefence::StartHeist() {
    // Calls come from WaitForPlayerReady, WaitForLoadingTitle, the StartHeist message,
    // StartPressed and the end of the dialog's countdown. One that comes late, when the player is
    // on duty, falls to the default and changes nothing.
    switch (heistStep) {
    case Idle:
        return BringPlayer();
    case PlayerComes:
        return SendCars();
    case TitleShown:
        return ShowBeginScene();
    case SceneShown:
        return ShowDialog();
    case DialogShown:
        return SendPlayer();
    default:
        break;
    }
}

void BusinessDefence::BringPlayer() {
    if (!heistAvailable) return;
    heistRunning = true;
    playerArrived = false;
    startTimeOfDay = SkyManager::Instance->GetTime();
    ResetHeistElements();
    HideWorker();
    Tell(&HeistsManager::OnHeistStarted, heistId);
    if (heistIconId != -1) Tell(&MapUIManager::HideHeistIcon, heistIconId);
    Tell(&MapUIManager::RemoveMarker); // he has one place to go to now
    GameManager &game = *GameManager::Instance;
    // The place is chosen before the respawn that is to use it.
    game.SetNextSpawn(beginScene->playerSpawn->Position(), beginScene->playerSpawn->Angles());
    game.RespawnForHeist(0);
    Tell(&ActorsManager::SetPedsRestrictedArea, places.centre);
    // Must be set before the routine starts. Start runs it up to its first wait, so if the player
    // is ready already, StartHeist is called from inside Start and has to find this step.
    heistStep = PlayerComes;
    Start(WaitForPlayerReady());
}

Routine BusinessDefence::WaitForPlayerReady() {
    while (!GameManager::Instance->playerReady())
        co_await Seconds(0.5f);
    StartHeist();
}

void BusinessDefence::SendCars() {
    GameManager::Instance->RespawnForHeist(1);
    // The limit is given in the name of this business, and EndHeist lifts it by the same
    // reference. Reinforcements, switched off next, come back there too.
    Tell(&TrafficManager::LimitPoliceCars, *this, 0);
    Singleplayer::Instance->sendReinforcement = false;
    // Without a streamer both cars stay null; ShowBeginScene and ClearHeistActors test for that,
    // and the robbery goes on without them.
    if (VehicleStreamer *streamer = VehicleStreamer::Instance.Get()) {
        const HeistSpot &from = places.policeCarsSpawn, &getaway = places.robbersCarSpawn;
        policeCar =
            streamer->SpawnVehicle(static_cast<int>(terms.policeCar), from.position, from.angles.y, true, true, true);
        robbersCar = streamer->SpawnVehicle(terms.robbersCar, getaway.position, getaway.angles.y, true, false, true);
        if (robbersCar) robbersCar->SetColor(terms.robbersColour);
    }
    heistStep = TitleShown;
    constexpr float TitleTime = 4, TitleFade = 1.5f;
    const float now = SkyManager::Instance->GetTime();
    const int later = static_cast<int>(24 - std::abs(startTimeOfDay - now));
    GameController::Instance->loading->ShowLoadingTitle(std::to_string(later) + " hours later", TitleTime, TitleFade);
    // The title has to be up before this starts, as the routine takes a title that is not showing
    // for one that has ended.
    Start(WaitForLoadingTitle());
    Start(PlaceRobbers());
}

Routine BusinessDefence::WaitForLoadingTitle() {
    while (GameController::Instance->loading->ShowingLoadingTitle())
        co_await NextFrame();
    StartHeist();
}

/// One at a time while the title covers the screen, as each needs a body.
Routine BusinessDefence::PlaceRobbers() {
    // With three robbers the last is placed after 0.4 seconds, well within the 4 seconds of the
    // title.
    for (std::size_t number = 0; number < RobbersAtAlarm(); number++) {
        AddRobber(number, false, PostOf(number));
        co_await Seconds(0.2f);
    }
}

void BusinessDefence::AddRobber(std::size_t number, bool streamIn, Post post) {
    // A number beyond the spawn places makes at() throw, so RobbersAtAlarm must not exceed their
    // count.
    const HeistSpot &place = places.robbersSpawns.at(number);
    AICharacter *robber =
        ActorsManager::Instance->CreateStaticActor(terms.robbers, place.position, place.angles, streamIn);
    // A robber who could not be made is neither listed nor counted; otherwise robbersAlive could
    // not fall to 0 and the fight could not be won.
    if (!robber) return;
    robbers.emplace_back(*robber);
    // Goes first, as the lines below work through aiAggressive.
    robber->MakeAggressive(player::Himself(), post.weapon);
    robber->aiAggressive->SetProtectedArea(place.position, post.guardRadius, true);
    // Zero or less leaves the shooting distance as it is.
    if (post.shootingDistance > 0) robber->aiAggressive->SetShootingDistance(post.shootingDistance);
    robber->aiAggressive->increasedAggressivity = true;
    robber->OnDeathTriggerOnce.Add(this, &BusinessDefence::OnRobberDied);
    ++robbersAlive;
}

void BusinessDefence::ShowBeginScene() {
    beginScene->BeginScene(Object());
    GameController::Instance->loading->HideLoadingScreen();
    heistStep = SceneShown;
    // Without a length it rings at full volume until EndHeist silences it.
    RingAlarm();
    CarAI *driver = policeCar ? policeCar->carAI.Get() : nullptr;
    if (!driver) return;
    driver->SetEnabled(true);
    driver->MakeCopOnDuty(policeCarsCheckpoint.Get());
    driver->rigidBody->SetVelocity(driver->ForwardAxis() * ComesAt);
    if (!driver->aiPoliceChase) return;
    driver->aiPoliceChase->forcePathFind = true;
    // Gives the chase the object on which CopsSpawned is received; ClearHeistActors takes it back
    // when the police drive off.
    driver->aiPoliceChase->waitToSpawnCops = Object();
    PreparePoliceCar(*driver->aiPoliceChase);
}

void BusinessDefence::ShowDialog() {
    heistStep = DialogShown;
    Input::Allow(*PlayerController::Instance);
    const std::string reward = Dollars(terms.reward);
    const std::string text =
        "  Active armed robbery at the <color=#487AD7>" + std::string(About().name) +
        "</color>! Make sure you are fully equipped and hurry to help your team catching the robbers!\n\nYou have "
        "<color=#487AD7>1 minute</color> to get to the robbery!\nMission completion reward: <color=#487AD7>" +
        reward + "</color>!";
    // One clock serves both waits: 75 seconds, of which the dialog may use 15. If nobody presses,
    // it hands over 60; a press after 5 seconds leaves 70 for the way.
    countdown = TimeToGetThere + DialogTime;
    if (DialogsUI *dialogs = DialogsUI::Instance.Get()) {
        dialogs->ShowCopHeistDialog(
            &Object(), beginScene->uiCamera.Get(), "Armed Robbery", text, About().stars, heistComplete);
        dialogs->UpdateCopHeistCountdown(GameController::TimeToString(countdown, true));
    }
    Start(countdownRoutine, Countdown(DialogTime));
    Tell(&SinglePlayerCharacters::ForceUpdateTeammates);
}

void BusinessDefence::StartPressed() {
    // At 60 the dialog's time is used up and Countdown moves on by itself, so a press is no longer
    // needed.
    if (countdown > TimeToGetThere) StartHeist();
}

void BusinessDefence::SendPlayer() {
    Tell(&DialogsUI::HideCopHeistDialog);
    beginScene->EndScene();
    GameManager &game = *GameManager::Instance;
    game.RespawnForHeist(4);
    game.WaitForPlayerRespawn(&Object());
    // The dialog's countdown has to end and the step has to change before the next one starts,
    // because Countdown chooses by heistStep what it shows and how it ends.
    Stop(countdownRoutine);
    heistStep = OnDuty;
    // Shown at once, as the new countdown ticks for the first time a second later.
    ShowTimeLeft(countdown);
    Tell(&MapUIManager::ShowObjective, places.centre, Blue());
    game.SetObjective(&Object(), places.centre, ArrivalRadius, colors::White, true);
    Start(countdownRoutine, Countdown(countdown));
}

// Takes the number of ticks by value, so lowering the countdown field does not shorten the loop,
// even when both begin equal as in SendPlayer.
Routine BusinessDefence::Countdown(int endTime) {
    for (int ticks = 0; ticks < endTime; ticks++) {
        co_await Seconds(1);
        --countdown;
        const std::string left = GameController::TimeToString(countdown, true);
        if (heistStep == DialogShown) Tell(&DialogsUI::UpdateCopHeistCountdown, left);
        if (heistStep == OnDuty && player::Lives()) ShowTimeLeft(countdown); // his death hides it; a teammate goes on
    }
    // The else matters: StartHeist moves the step on to OnDuty, and a separate second test would
    // then fail the mission at once.
    if (heistStep == DialogShown)
        StartHeist();
    else if (heistStep == OnDuty)
        Fail("The robbers have escaped!", 7, true);
}

// At the robbery

void BusinessDefence::OnObjectiveReached() {
    if (playerArrived || heistStep != OnDuty) return;
    // Having arrived, the player can no longer run out of time; distance, death and the number of
    // robbers decide from here.
    Stop(countdownRoutine);
    // Start runs the check up to its first wait. If no robber is left by now, Win has already run
    // when it returns, and heistRunning is false.
    Start(progressRoutine, CheckHeistProgress());
    if (!heistRunning) return; // the others were faster: won already
    playerArrived = true;
    StopObjective();
    Notify(InBlue("Shoot to kill!"),
        "The robbers are inside the\n" + std::string(terms.inside ? terms.inside : About().name) +
            ", armed and dangerous!",
        7);
    // Fills the spawn places left over from the alarm: with five places and three robbers so far,
    // numbers 3 and 4. The police already here are set against the newcomers, since CopsSpawned
    // could only match them with the robbers of its time.
    for (std::size_t number = RobbersAtAlarm(); number < places.robbersSpawns.size(); number++) {
        AddRobber(number, true, {.weapon = 2, .guardRadius = 60});
        for (const Ref<AICharacter> &cop : cops)
            if (cop && !robbers.empty()) TargetEachOther(*cop, *robbers.back());
    }
    // Ends the guarding of checkpoints that CopsSpawned set up for those who came before the
    // player.
    for (const Ref<AICharacter> &cop : cops)
        if (cop && cop->characterInfo->IsAlive())
            cop->aiAggressive->ChangeObjective(AggressiveObjective::SeekAndDestroy);
    OnArrived();
}

/// Looks once a second whether they are all dead, or he has lost them.
Routine BusinessDefence::CheckHeistProgress() {
    for (;;) {
        const GameManager &game = *GameManager::Instance;
        while (!game.playerReady()) // killed, and on his way to the next life: lost when he is there
            co_await NextFrame();
        const SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
        // With a teammate left whom the player can take over, the check goes on.
        if (!game.playerCharacterInfo->IsAlive() && crew.AvailableForControlCount() == 0)
            co_return; // lost when he comes back
        // Comes before the count of robbers, so a player too far away fails even if the last
        // robber has just fallen. Squares are compared: 160 metres give 25600 against 22500. The
        // check starts only on arrival, as the way there may begin farther off than that.
        if (SquaredDistance(game.playerPosition->position(), places.centre) > EscapeRadius * EscapeRadius) {
            Fail(terms.escaped, 7, false);
            co_return;
        }
        if (robbersAlive == 0) {
            Win();
            co_return;
        }
        co_await Seconds(1);
    }
}

void BusinessDefence::Win() {
    PlayerData::Instance->GivePlayerMoney(terms.reward);
    Tell(&SinglePlayerCharacters::GiveMoneyToNearbyTeammates, terms.reward, SinglePlayerCharacters::SharesWithin);
    // The money is paid for every victory, but stars are saved only when they are more than
    // before, so a repeat leaves the record alone.
    if (heistComplete < About().stars) {
        heistComplete = About().stars;
        PlayerData::Instance->SetHeistComplete(Cops, heistId, About().stars);
        if (heistIconId != -1) MapUIManager::Instance->UpdateHeistIconInfo(heistIconId, About().stars);
    }
    if (WinScreenUI *screen = WinScreenUI::Instance.Get()) {
        const char *name = terms.finished ? terms.finished : About().name;
        screen->Clear();
        screen->AddGrandHeistComplete(name, About().stars, About().stars, "You worked perfectly with your team!");
        screen->Show(
            "Mission Complete!", "You cleared the " + std::string(name) + " of all the robbers!", terms.reward);
    }
    heistRunning = false;
    EndHeist();
}

void BusinessDefence::Fail(const char *text, float seconds, bool outOfTime) {
    Notify("<color=red>Mission Failed!</color>", text, seconds);
    heistRunning = false;
    // Clears with false before EndHeist comes to clear with true: the police are streamed out
    // instead of being left to leave, and the later call finds the lists empty.
    ClearHeistActors(false);
    EndHeist();
    if (outOfTime) GameManager::Instance->OnCopHeistTimeoutAds();
}

void BusinessDefence::OnPlayerRespawned() {
    if (heistStep == Idle) return;
    Notify("<color=red>Mission Failed!</color>", "You were killed and the robbers escaped!", 8);
    // Nothing is cleared beforehand as in Fail, so the police are left to leave by themselves.
    EndHeist();
}

// Those who fight

void BusinessDefence::CopsSpawned(Ref<CarAIPoliceChase> chase) {
    // A car may unload after the end, and cops listed then would miss the clearing that has
    // already taken place.
    if (!chase || !heistRunning) return;
    for (std::size_t i = 0; i < chase->cops.size(); i++) {
        const Ref<AICharacter> &cop = chase->cops[i];
        if (!cop) continue;
        cops.push_back(cop);
        // The index counts empty entries too, so each cop keeps the checkpoint of his own place in
        // the car. Those beyond the last checkpoint, or coming after the player, get none.
        if (!playerArrived && i < places.copCheckpoints.size())
            cop->aiAggressive->SetProtectedArea(places.copCheckpoints[i].position, CopGuardRadius, true);
        for (const Ref<AICharacter> &robber : robbers)
            if (robber) TargetEachOther(*cop, *robber);
        cop->OnDeathTriggerOnce.Add(this, &BusinessDefence::OnCopDied);
        ++copsAlive;
    }
}

void BusinessDefence::OnCopDied(CharacterInfo *victim) {
    const Ref<AICharacter> cop = TakeOut(cops, victim);
    if (!cop) return;
    constexpr float BodyStays = 60; // seconds
    --copsAlive;
    Tell(&ActorsManager::DisposeActor, *cop, false, true);
    cop->SetDisposeBodyTime(BodyStays);
}

void BusinessDefence::OnRobberDied(CharacterInfo *victim) {
    const Ref<AICharacter> robber = TakeOut(robbers, victim);
    if (!robber) return;
    // The victory is not declared here: CheckHeistProgress sees the 0 at its next look, a second
    // later at most while the player is ready. Before he arrives no check runs, so a fight won by
    // the others waits for him.
    --robbersAlive;
    Tell(&ActorsManager::DeleteFromMemory, *robber);
    Tell(&ActorsManager::DisposeActor, *robber, false, true);
}

// The end

void BusinessDefence::DismissCar(Ref<VehicleInfo> &car, bool letCopsLeave) {
    const Ref<VehicleInfo> leaving = std::exchange(car, nullptr);
    if (!leaving) return;
    Tell(&VehicleStreamer::CacheVehicle, *leaving);
    const CharacterInfo *player = player::Himself();
    // Moved away only if the police are not to leave in it, somebody is at the wheel and the
    // player is not inside; with no player at all the last condition holds as well.
    if (!letCopsLeave && leaving->GetDriver() && (!player || player->GetVehicle() != leaving.Get()))
        leaving->SetVehiclePosition(Away, Zero);
}

void BusinessDefence::ClearHeistActors(bool letCopsLeave) {
    // Read before DismissCar, which empties policeCar, because the driver is still needed to send
    // the car off.
    CarAI *driver = policeCar ? policeCar->carAI.Get() : nullptr;
    DismissCar(policeCar, letCopsLeave);
    if (letCopsLeave && driver && driver->CopOnDuty() && driver->aiPoliceChase) {
        driver->aiPoliceChase->SetTarget(policeCarsReturnCheckpoint.Get());
        driver->aiPoliceChase->waitToSpawnCops = nullptr;
    }
    DismissCar(robbersCar, letCopsLeave);
    // The member is emptied before anybody is disposed of, so a death reported meanwhile finds
    // nobody in TakeOut and lowers no counter.
    for (const Ref<AICharacter> &robber : std::exchange(robbers, {})) {
        if (!robber) continue;
        Tell(&ActorsManager::DeleteFromMemory, *robber);
        Tell(&ActorsManager::DisposeActor, *robber, true, true);
    }
    for (const Ref<AICharacter> &cop : std::exchange(cops, {}))
        if (cop) Tell(&ActorsManager::DisposeActor, *cop, !letCopsLeave, true);
}

void BusinessDefence::EndHeist() {
    // Either routine stopped below may be the very one running, as Countdown can end in Fail and
    // CheckHeistProgress in Win or Fail.
    heistRunning = false;
    StopObjective();
    Stop(countdownRoutine);
    SilenceAlarm();
    Tell(&TrafficManager::LiftPoliceLimit, *this);
    Singleplayer::Instance->sendReinforcement = true;
    // Pairs with WaitForPlayerRespawn in SendPlayer: a respawn after the end is no longer this
    // business's concern.
    GameManager::Instance->respawnListener = nullptr;
    Tell(&ActorsManager::UnrestrictPeds);
    MakeHeistUnavailable();
    Stop(progressRoutine);
    Tell(&HeistsManager::OnHeistEnded);
}

void BusinessDefence::ForceEndHeist() {
    // Whatever showed when the player was called away
    if (heistStep == SceneShown || heistStep == DialogShown) beginScene->EndScene();
    if (heistStep == DialogShown) Tell(&DialogsUI::HideCopHeistDialog);
    EndHeist();
    // WaitForPlayerReady, WaitForLoadingTitle and PlaceRobbers were started without a handle, so
    // EndHeist cannot stop them. Left running, they would call StartHeist or add robbers to a
    // robbery that is over.
    StopAllRoutines();
}

}
