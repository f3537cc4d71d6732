/*
 * Turns the state of online robberies into what the player sees, hears and is told. A changed
 * status enters at ElementStatusChanged, which finds the loaded piece and passes it to the
 * business's ShowPiece; NextWork reads the same statuses from MPObjects to pick the next place to
 * go. StartHeist, OnObjectiveReached and OnHeistReset follow the robbery as a whole, whose step
 * and crew live in the MPHeist that OnSetUp fetches. HasJustChanged tells a change to be played
 * from a state to be shown at once. The constructors give the shared code its texts, piece numbers
 * and commands.
 */
#include "heists/mp_businesses.h"

#include "core/game_colors.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "heists/heist_props.h"
#include "heists/mp_heists.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_objects.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/client_commands.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/interact_area.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/objectives_ui.h"
#include "ui/stats_ui.h"
#include "ui/weaps_stats_ui.h"
#include "world/small_components.h"

#include <utility>

namespace game {

namespace {

constexpr float AlarmSeconds = 45;

bool IsPlayer(const SceneObject &object) { return object.Tag() == tag::Player; }

MPPlayerData &Player() { return MPClient::Instance->myPlayerData(); }

}

void MPBusinessHeist::OnSetUp() {
    heistInfo = Get<MPHeist>();
    // Both sides now know each other. The later methods use heistInfo unchecked, so an MPHeist has
    // to sit on the same object.
    if (heistInfo) heistInfo->business = this;
}

void MPBusinessHeist::OnStart() { heistInfo->Setup(Object()); }

// Who stands in it

void MPBusinessHeist::OnTriggerEnter(Collider &other) {
    if (!IsPlayer(other.Owner())) return;
    MPHeists::Instance->currentHeistInfo = heistId;
    Tell(&WeapsStatsUI::UpdateHeistInfoButton);
    Tell(&WeapsStatsUI::ShowHeistInfoButton);
    if (PlayerMayRob()) OnCrewInside(true);
}

void MPBusinessHeist::OnTriggerLeave(Collider &other) {
    if (!IsPlayer(other.Owner())) return;
    // If the player has already stepped into another business, its number stands here and must
    // stay.
    if (MPHeists::Instance->currentHeistInfo == heistId) MPHeists::Instance->currentHeistInfo = -1;
    Tell(&WeapsStatsUI::HideHeistInfoButton);
    OnCrewInside(false);
}

bool MPBusinessHeist::PlayerMayRob() const {
    return heistInfo->IsRunning() && heistInfo->IsMember(MPClient::Instance->myPlayerId);
}

// How it goes

void MPBusinessHeist::StartHeist() {
    heistInfo->startCrewCount = heistInfo->CrewCount();
    heistInfo->heistStep = MPHeist::UnderWay;
    if (terms.clerksHide) PoseClerks(OtherAnimation::Hide);
    RingAlarm(AlarmSeconds);
    // The step, the clerks and the alarm are handled whether or not the player belongs to the
    // crew; what follows is for members.
    if (!heistInfo->IsMember(MPClient::Instance->myPlayerId)) return;
    Tell(&DialogsUI::HideRobberHeistDialog);
    Notify(Colored("Robbery Started!", GameColors::Instance->robberGreen), terms.begins, 5);
    OnCrewInside(true);
}

void MPBusinessHeist::OnObjectiveReached() {
    if (heistInfo->heistStep == MPHeist::Finished) {
        const Color money = GameColors::Instance->heistMoneyColor();
        const std::string share = Colored(Dollars(heistInfo->Share()), money);
        Tell(&StatsUI::SetHeistMoney, static_cast<int>(Player().heistMoney), true);
        Tell(&DialogsUI::HideRobberHeistDialog);
        OnCrewInside(false);
        return Notify(share, "Escape the police to keep the\n" + share + " that you stole!", 5);
    }
    // The first notice for the current step is shown. With goesOn the step moves up by one right
    // away, so a following call does not find the same notice again.
    for (const Notice &notice : terms.notices) {
        if (notice.step != heistInfo->heistStep) continue;
        Notify(Colored(notice.title, GameColors::Instance->robberGreen), notice.text, notice.seconds);
        if (notice.goesOn) heistInfo->heistStep++;
        return;
    }
}

void MPBusinessHeist::OnHeistReset() {
    SilenceAlarm();
    OnCrewInside(false);
    if (terms.clerksHide) PoseClerks(OtherAnimation::None);
}

void MPBusinessHeist::PoseClerks(OtherAnimation pose) {
    for (const Ref<MPHeistActor> &clerk : heistInfo->heistActors)
        if (clerk && clerk->IsActiveAndEnabled() && clerk->animations()) clerk->animations()->PlayOtherAnimation(pose);
}

void MPBusinessHeist::HearMoney(bool piece) { piece ? PlaySound(sounds.jewels, player::Place()) : HearNotes(); }

// Its pieces

void MPBusinessHeist::ElementStatusChanged(int element) {
    // An element is an index into heistElements, which gives the object's index in mpObjects.
    // Element numbers out of range are ignored here, while StatusOf lets at() throw.
    if (element < 0 || element >= static_cast<int>(heistInfo->heistElements.size())) return;
    const int object = heistInfo->heistElements[static_cast<std::size_t>(element)];
    MPObject &state = MPObjects::Instance->mpObjects.at(static_cast<std::size_t>(object));
    if (state.specialObject) ShowPiece(state.specialObject->Object(), state);
}

int MPBusinessHeist::StatusOf(int element) const {
    const int object = heistInfo->heistElements.at(static_cast<std::size_t>(element));
    return MPObjects::Instance->mpObjects.at(static_cast<std::size_t>(object)).status;
}

// Vaults

MPVaultHeist::MPVaultHeist()
    : MPBusinessHeist({.begins = "Find and blow up the vault door!",
          .notices = {{MPHeist::BombPlanted, "Bomb Planted!", "20 seconds until detonation!", 5, true},
              {MPHeist::VaultOpen, "Vault open!", "Now you can collect the money from the vault!", 6, true}}}) {}

void MPVaultHeist::ShowPiece(SceneObject &piece, MPObject &state) {
    using namespace pieces::vault;
    const bool fresh = state.HasJustChanged();
    switch (state.elementId) {
    case pieces::vault::Door:
        return piece.SetActive(state.status == 0);
    case Charges:
        // Whatever the new status is, a running countdown ends first, so removed charges fall
        // silent. Status 1 begins a countdown if it is new, then the charges are shown like the
        // money.
        Stop(fuse);
        if (state.status == 1 && fresh) Start(fuse, CountDown());
        [[fallthrough]];
    case Money:
    case Bare:
        return piece.SetActive(state.status == 1);
    case Explosion:
        if (state.status == 0) return piece.SetActive(false);
        if (state.status != 1 || !fresh) return;
        piece.SetActive(true);
        if (auto *blast = piece.GetBelow<TheExplosion>()) blast->Explode();
        state.status = 0; // plays once
        return;
    case Fragments: {
        auto *door = piece.GetBelow<VaultDoorPieces>();
        if (!door) return;
        if (state.status == 0) return door->Hide();
        // A new blast plays in full; an older 1, or a 2, puts the door straight into its end
        // state. Both ways leave 2 behind, so a piece that loads again does not explode again.
        if (state.status == 1 && fresh) {
            door->Explode();
            Start(Land());
        } else {
            door->ShowAsAlreadyExploded();
        }
        state.status = 2;
        return;
    }
    default:
        return;
    }
}

std::optional<Vec3> MPVaultHeist::NextWork() const {
    using namespace pieces::vault;
    // Money on show comes first. Otherwise an intact door without charges is the goal, and while
    // the charges burn there is nowhere to go.
    if (StatusOf(Money) == 1) return places.collectObjective;
    if (StatusOf(pieces::vault::Door) == 0 && StatusOf(Charges) == 0) return places.plantBombObjective;
    return {};
}

/// The last five seconds are one sound.
Routine MPVaultHeist::CountDown() {
    constexpr int Beeps = 15;
    PlaySound(sounds.chargeSet, places.plantBombObjective);
    // Passes 0 to 14 beep at seconds 1 to 15, and pass 15 plays the closing sound at second 16.
    for (int second = 0; second <= Beeps; ++second) {
        co_await Seconds(1);
        PlaySound(second < Beeps ? sounds.chargeBeep : sounds.chargeCountdown, places.plantBombObjective);
    }
}

Routine MPVaultHeist::Land() {
    co_await Seconds(0.9f);
    PlaySound(sounds.vaultLands, places.collectObjective);
}

void MPVaultHeist::OnHeistReset() {
    MPBusinessHeist::OnHeistReset();
    PlayerPosition &player = *PlayerPosition::Instance;
    if (!places.vaultTrigger.Contains(player.position())) return;
    const HeistSpot &out = places.ejectPos;
    const Vec3 aside = FromAngles(out.angles) * Right;
    // The remainder gives -2 to 2: player 7 lands on the spot itself, player 8 stands 0.6 units to
    // the right, player 10 stands 1.2 to the left. Ids that differ by 5 share a place.
    const int beside = MPClient::Instance->myPlayerId % 5 - 2; // or all would stand in one another
    player.SetPlayerPosition(out.position + aside * (0.6f * static_cast<float>(beside)) + Up, out.angles, false, false);
}

// Shops

void MPShopHeist::OnSetUp() {
    MPBusinessHeist::OnSetUp();
    Receive("OnCustomTriggerEnter", &MPShopHeist::OnCustomTriggerEnter);
    Receive("OnCustomTriggerExit", &MPShopHeist::OnCustomTriggerExit);
    Receive("OnButtonPress", &MPShopHeist::OnButtonPress);
}

void MPShopHeist::OnCreated() {
    Business::OnCreated();
    cases.jewelleryData = places.jewelleryData;
    // Each case gets its own zone, whose trigger is what OnCustomTriggerEnter stores and
    // UpdateButton passes to Select.
    for (GlassData &glass : cases.jewelleryData)
        glass.glassTrigger = AddZone("Before a case", glass.zone, glass.Above());
}

void MPShopHeist::OnCrewInside(bool inside) {
    cases.SetOpen(inside);
    if (!inside) LeaveCase();
}

void MPShopHeist::ShowPiece(SceneObject &piece, MPObject &state) {
    // A firstOfSafe of 0 means there is no safe. The test has just an upper bound, so the numbers
    // of the cases have to lie above those of the safe.
    if (parts.firstOfSafe > 0 && state.elementId - parts.firstOfSafe <= pieces::safe::Notes)
        return ShowSafe(piece, state);
    cases.Take(*state.specialObject, parts.cases);
    if (state.elementId == parts.cases.panes) cases.ShowBroken(state.status, state.HasJustChanged());
    if (state.elementId == parts.cases.goods) cases.ShowTaken(state.status);
    UpdateButton();
}

void MPShopHeist::ShowSafe(SceneObject &piece, const MPObject &state) {
    switch (state.elementId - parts.firstOfSafe) {
    case pieces::safe::Door:
        safe.TakeDoor(piece);
        // An opening still under way would go on moving the door after CloseDoor, or run beside a
        // new one.
        Stop(safeDoorRoutine);
        if (state.status == 0) return safe.CloseDoor();
        if (state.HasJustChanged()) PlaySound(sounds.safeOpens, places.plantDrillObjective);
        return Start(safeDoorRoutine, safe.OpenSafeDoor());
    case pieces::safe::Drill:
        // Taking the piece comes first, as theDrill is used right below. Status 0 hides the drill,
        // 2 hangs it up and runs it, and anything else leaves it lying still.
        safe.TakeDrill(piece);
        if (state.status == 0) return safe.theDrill->HideDrill();
        safe.theDrill->ShowDrill();
        if (state.status == 2) {
            safe.HangDrill();
            safe.theDrill->StartDrill();
        } else {
            safe.theDrill->StopDrill();
            LayDrill(safe);
        }
        return;
    default:
        return piece.SetActive(state.status == 1);
    }
}

void MPShopHeist::OnCustomTriggerEnter(std::vector<Ref<SceneObject>> who) {
    // The robbery can end while the player is still inside, so the right to rob is tested again
    // and the cases are closed if it is gone.
    if (!PlayerMayRob()) return OnCrewInside(false);
    if (who.size() < 2 || !who[0] || !IsPlayer(*who[0])) return;
    currentGlassTrigger = who[1]->Get<CustomTrigger>();
    UpdateButton();
}

void MPShopHeist::OnCustomTriggerExit(std::vector<Ref<SceneObject>> who) {
    if (!PlayerMayRob()) OnCrewInside(false);
    if (who.size() > 1 && who[0] && IsPlayer(*who[0])) LeaveCase();
}

std::optional<Vec3> MPShopHeist::NextWork() const {
    const int safe = parts.firstOfSafe;
    // The safe is worth a visit when its drill is still hidden (0) or its money shows (1).
    // Otherwise, as during the drilling, the nearest full case is the goal, and with no such case
    // there is none.
    if (safe > 0 && (StatusOf(safe + pieces::safe::Drill) == 0 || StatusOf(safe + pieces::safe::Money) == 1))
        return places.plantDrillObjective;
    const GlassData *glass = cases.NearestFull(player::Place());
    return glass ? std::optional(glass->zone.centre) : std::nullopt;
}

void MPShopHeist::UpdateButton() {
    if (currentGlassTrigger) cases.Select(*currentGlassTrigger, Object());
}

void MPShopHeist::LeaveCase() {
    cases.Leave();
    currentGlassTrigger = nullptr;
}

/// The case shows the answer, and with it the next thing to do.
void MPShopHeist::OnButtonPress() {
    if (!PlayerMayRob()) return OnCrewInside(false);
    if (cases.selectedGlass == -1) return;
    Tell(&ObjectivesUI::HideObjectiveButton);
    // Nothing is taken locally; the result comes back as a status. A selectedJewel of -1 is sent
    // as it is, without going through OfAll.
    MPClient::Instance->SendClientMessage(parts.command, cases.selectedGlass,
        cases.selectedJewel == -1 ? -1 : cases.OfAll(cases.selectedGlass, cases.selectedJewel));
}

static std::vector<MPBusinessHeist::Notice> SafeNotices() {
    return {{MPHeist::DrillMounted, "Drill Mounted!", "Wait for the safe to break!", 5},
        {MPHeist::SafeOpen, "The safe is open!", "Now you can collect the money from the safe!", 6}};
}

MPBetCenterHeist::MPBetCenterHeist()
    : MPShopHeist({.begins = "Find the safe and mount the drill!", .notices = SafeNotices()},
          {.firstOfSafe = pieces::safe::FirstAtBets, .safeDoor = SafeAtBets}) {}

MPJewelryStoreHeist::MPJewelryStoreHeist()
    : MPShopHeist({.begins = "Open the safe and steal the jewelry!", .notices = SafeNotices()},
          {.firstOfSafe = pieces::safe::FirstAtJewels,
              .safeDoor = SafeAtJewels,
              .cases = pieces::Jewels,
              .command = client_command::JewelryStore}) {}

void MPJewelryStoreHeist::LayDrill(DrilledSafe &drilled) { drilled.LayDrill(DrillAtJewels); }

MPWatchShopHeist::MPWatchShopHeist()
    : MPShopHeist(
          {.begins = "Steal all the watches!"}, {.cases = pieces::Watches, .command = client_command::WatchShop}) {}

// Gas stations

MPGasStoreHeist::MPGasStoreHeist() : MPBusinessHeist({.begins = "Steal from the cash registers!"}) {}

void MPGasStoreHeist::ShowPiece(SceneObject &piece, MPObject &state) {
    using namespace pieces::tills;
    if (state.elementId != Drawer && state.elementId != SecondDrawer) return piece.SetActive(state.status == 1);
    Till &till = registers[state.elementId - Drawer];
    if (till.drawer != &piece) till.opened = false; // its street has come anew
    till.TakeDrawer(piece);
    if (state.status != 1) return till.Close();
    // The flag is set and its old value tested in one go; a repeated status 1 for the same drawer
    // then does not open it a second time.
    if (std::exchange(till.opened, true)) return;
    if (state.HasJustChanged())
        PlaySound(sounds.till, state.elementId == Drawer ? places.cashRegister1 : places.cashRegister2);
    Start(till.OpenDrawer());
}

/// The nearer till, unless it is empty.
std::optional<Vec3> MPGasStoreHeist::NextWork() const {
    using namespace pieces::tills;
    // A till has work while it is shut (0), or while its notes are still there (1).
    const bool first = StatusOf(Drawer) == 0 || StatusOf(Notes) == 1,
               second = StatusOf(SecondDrawer) == 0 || StatusOf(SecondNotes) == 1;
    const auto away = [](Vec3 till) { return Distance(till, player::Place()); };
    // With both tills worth a visit at 3 and 5 units the nearer wins, and equal distances go to
    // the second. With one left it is chosen however far it is.
    if (first && (!second || away(places.cashRegister1) < away(places.cashRegister2))) return places.cashRegister1;
    return second ? std::optional(places.cashRegister2) : std::nullopt;
}

// Offices

MPBlueCorpHeist::MPBlueCorpHeist()
    : MPBusinessHeist({.begins = "Find the servers room!",
          .notices = {{MPHeist::AccessGranted, "Access granted!", "Wait in servers room until all data is copied!", 5,
              true}},
          .clerksHide = false}) {}

void MPBlueCorpHeist::ShowPiece(SceneObject &piece, MPObject &state) {
    enum { Idle = 0, Works = 1, Done = 2 };
    if (state.elementId == pieces::servers::Console) {
        auto *console = piece.GetBelow<ConsoleHacking>();
        if (!console) return;
        if (state.status == Done && state.HasJustChanged()) PlaySound(sounds.consoleDone, piece.Position());
        // ConsoleHacking reads this flag each frame: off it blinks, on it runs code.
        console->hacking = state.status == Works;
        piece.SetActive(state.status != Done);
    } else if (state.elementId == pieces::servers::Screen) {
        auto *screen = piece.GetBelow<ConsoleCopying>();
        if (!screen) return;
        screen->SetEnabled(state.status == Works);
        piece.SetActive(state.status != Idle); // at 2 nobody is there, and the copying waits
    }
}

std::optional<Vec3> MPBlueCorpHeist::NextWork() const {
    constexpr int Done = 2;
    return StatusOf(pieces::servers::Console) == Done ? places.collectTrigger.centre : places.startHackingObjective;
}

// Police stations

MPDeathWishHeist::MPDeathWishHeist() : MPBusinessHeist({.begins = "Find the evidence room!", .clerksHide = false}) {}

bool MPDeathWishHeist::InProgress() const {
    // A step that has begun does not count once the crew is empty; the comparison relies on the
    // steps being numbered in order.
    return heistInfo->heistStep >= MPHeist::Begins && heistInfo->CrewCount() >= 1;
}

std::optional<Vec3> MPDeathWishHeist::NextWork() const {
    return StatusOf(pieces::evidence::Money) == 0 ? std::optional(places.collectTrigger.centre) : std::nullopt;
}

void MPDeathWishHeist::ShowPiece(SceneObject &piece, MPObject &state) {
    // The statuses run the other way from the vault's money: at 0 the evidence money is still
    // there, and at 1 the bare piece takes its place.
    if (state.elementId == pieces::evidence::Money) piece.SetActive(state.status == 0);
    if (state.elementId == pieces::evidence::Bare) piece.SetActive(state.status == 1);
}

}
