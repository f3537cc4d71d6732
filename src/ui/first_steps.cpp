/*
 * Twice a second `OnFrame` looks at the player's state, ends advice that is done or out of place,
 * and gives at most one new piece. Events from outside, such as a parked car or a paid robbery,
 * only leave a note in `found`, `share` or `known`; the next looks decide whether and when it is
 * told. `Advise` shows the notice, opens the frame that `Invites` reports to the keys, and marks
 * the step in `known`, which is kept in the settings. All steps pass `MayAdvise` first, so a step
 * is told again only after `Know(step, false)`.
 */
#include "ui/first_steps.h"

#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "core/businesses.h"
#include "core/game_colors.h"
#include "core/items.h"
#include "core/player_data.h"
#include "core/weapons_catalog.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "heists/business.h"
#include "heists/heists_manager.h"
#include "houses/door.h"
#include "houses/house_exterior.h"
#include "houses/interiors.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/player_3rd_character.h"
#include "player/the_player.h"
#include "ui/characters_dialog.h"
#include "ui/death_ui.h"
#include "ui/dialogs_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "ui/win_screen_ui.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

namespace game {

namespace {

constexpr const char *Key = "firstSteps";
constexpr float Near = 15; // metres around what he is told of; a gas station is 17 long

// The step's number is its place in the saved bits: `Shop` is 7, so its bit is 128.
int BitOf(FirstSteps::Step step) { return 1 << static_cast<int>(step); }

/// Told in a fight and on the run, and only there.
bool IsUrgent(FirstSteps::Step step) {
    using enum FirstSteps::Step;
    // `Ammo` is here so that it may break into a running frame. `OnFrame` gives it in calm too,
    // and therefore exempts it from the check for advice out of place.
    return step == Till || step == Arms || step == Out || step == Ammo;
}
bool InDanger() { return player::Wanted() || !SinglePlayerCharacters::Instance->playerEnemies.empty(); }

/// Not while he is dead, looks at a page or celebrates.
bool SeesCity() {
    // There may be no win screen at all, which counts as no celebration.
    const WinScreenUI *celebration = WinScreenUI::Instance.Get();
    return player::Lives() && MapUIManager::Instance->MiniMapActive() && !(celebration && celebration->IsVisible());
}

int FirstPurchase() { return player::IsCop() ? item::Armour : item::Drill; }
int FirstPrice() { return WeaponsCatalog::Item(FirstPurchase()).magPrice; }
bool HasFirstPurchase() {
    FP_WeaponList &things = *FP_WeaponList::Instance;
    return (player::IsCop() ? things.HaveArmours() : things.HaveDrill()) > 0;
}

/// Not even a spare round is left for it.
const WeaponInfo *EmptyWeapon() {
    // Empty hands, handcuffs and grenades give null: none of them counts as a weapon out of
    // rounds. One with 0 in the magazine and 5 in reserve is not empty either.
    const WeaponInfo *weapon = WeapsManager::Instance->CurrentWeapon();
    const bool needsRounds = weapon && !weapon->isHandcuffs && !weapon->isGrenade;
    return needsRounds && weapon->ammo == 0 && weapon->GetReserveAmmo() == 0 ? weapon : nullptr;
}

FirstSteps::Step HowToBegin() { return player::IsCop() ? FirstSteps::Step::Call : FirstSteps::Step::City; }

}

void FirstSteps::OnCreated() {
    Instance = this;
    constexpr int All = ~0;
    // ~0 sets the bit of each step, so `MayAdvise` turns them all down.
    known = Settings::GetInt(Key, player::Stars() > 0 ? All : 0); // who has robbed before knows his way
}

bool FirstSteps::Invites(std::initializer_list<Step> steps) {
    const FirstSteps *self = Instance.Get();
    // Advice given with a frame of 0 seconds never invites, as `framedUntil` is then already
    // reached.
    return self && Time::Now() < self->framedUntil && std::ranges::count(steps, self->current) > 0;
}

int FirstSteps::ThingToBuy() {
    // A tool needed at this moment goes before the advice; the other two count only while their
    // frame lasts.
    if (const int needed = WeapsManager::Instance->NeededTool(); needed != 0) return needed;
    if (Invites({Step::Shop})) return FirstPurchase();
    const WeaponInfo *empty = Invites({Step::Ammo}) ? EmptyWeapon() : nullptr;
    return empty ? empty->weapIndex : 0;
}

void FirstSteps::Know(Step step, bool knows) {
    // The settings are written only on a change. `OnFrame` may repeat the same call at each look
    // while a page stays open.
    const int before = std::exchange(known, knows ? known | BitOf(step) : known & ~BitOf(step));
    if (known != before) Settings::SetInt(Key, known);
}

bool FirstSteps::MayAdvise(Step step) const {
    // Ordinary steps wait until the frame of the last one has run out; `Weapon` and the urgent
    // ones may replace it. No step replaces a notice that is still on the screen, whoever put it
    // there.
    return !(known & BitOf(step)) && (Time::Now() >= framedUntil || step == Step::Weapon || IsUrgent(step)) &&
           SeesCity() && !ObjectivesUI::Instance->NotificationVisible();
}

void FirstSteps::Advise(
    Step step, const std::string &title, const std::string &info, float noticeSeconds, float frameSeconds) {
    // Kept with its colour, because `EndAdvice` compares it with the text on the label.
    told = Colored(title, GameColors::Instance->teamColor());
    ObjectivesUI::Instance->ShowNotification(told, info, noticeSeconds);
    Know(step);
    current = step;
    // `IsDone` measures from here whether he has walked away from the place that `Weapon` was
    // about.
    toldAt = player::Place();
    framedUntil = Time::Now() + frameSeconds;
}

/// He has done what he was told, or it is too late for it.
void FirstSteps::EndAdvice() {
    framedUntil = 0;
    ObjectivesUI &screen = *ObjectivesUI::Instance;
    // By now another part of the game may have put up its own notice; that one has a different
    // title and stays.
    if (screen.NotificationVisible() && screen.notificationTitle->Text() == told) screen.HideNotification();
    // An empty title tells `OnFrame` that there is no advice left to end.
    told.clear();
}

// What he comes upon

void FirstSteps::ComeUpon(Step step, Vec3 place) {
    // There is room for one find: a newer one takes the place of an older one not yet told, while
    // a known one changes nothing.
    if (known & BitOf(step)) return;
    found = step;
    foundAt = place;
}

void FirstSteps::StandsUnarmed() {
    if (!HasRobbed()) ComeUpon(Step::Weapon, player::Place());
}
void FirstSteps::Parked(Vec3 place) { ComeUpon(Step::Garage, place); }
void FirstSteps::SeesHouse(const HouseExterior &house) {
    const auto &doors = house.interiorConfig->exteriorDoors;
    // The front door is the place from which his distance is measured later, not the middle of the
    // house.
    if (!player::IsCop() && !doors.empty()) ComeUpon(Step::House, doors.front()->Position());
}
void FirstSteps::RobsTill() {
    if (!HasRobbed()) ComeUpon(Step::Till, player::Place());
}
void FirstSteps::IsPaid(int dollars, bool withMates) {
    // `Paid` has no words of its own. Its bit lets `HasRobbed` see a robbery that brought no star.
    Know(Step::Paid);
    // The sum waits here until `TellOfShare` gets its turn; a later robbery before that replaces
    // it.
    if (withMates && !(known & BitOf(Step::Share))) share = dollars;
}

void FirstSteps::TakesControl() {
    // The advice to buy was reckoned with the money and things of the one he leaves. It is
    // withdrawn and forgotten, so that `TellOfMoney` can judge afresh for the mate.
    if (!Invites({Step::Shop})) return;
    EndAdvice();
    Know(Step::Shop, false);
}

// A house stays noted when he is too far off, so it can be told when he comes back. Anything else
// is dropped: a car parked 16 metres away is forgotten, a house 30 metres away is not.
bool FirstSteps::IsAtFound() {
    constexpr float DoorInSight = 25; // metres; some gardens are larger
    const bool house = found == Step::House;
    if (found && Distance(foundAt, player::Place()) <= (house ? DoorInSight : Near)) return true;
    if (!house) found.reset(); // he has gone on
    return false;
}

void FirstSteps::TellOfFound() {
    constexpr float AsLongAsItTakes = 120; // seconds
    // `found` must hold a step here, which `IsAtFound` has made sure of. If he rides or the step
    // has to wait, it stays noted for the next look.
    if (player::Rides() || !MayAdvise(*found)) return;
    const Step step = *found;
    found.reset();
    if (step == Step::Garage) return Advise(step, "Parked!", "It stands here in your next game, too.", 5, 0);
    if (step == Step::House) return Advise(step, "ROB THIS HOUSE?", "Go in by its red door!", 5, 0);
    // With a weapon already in hand the find is dropped without a word. Its bit stays clear, so
    // the next shop can bring it up again.
    if (step == Step::Weapon && !WeapsManager::Instance->CurrentWeapon())
        Advise(step, "ROB THIS PLACE?", "Take a weapon in your hand!", 5, AsLongAsItTakes);
}

// In a fight, and on the run

/// Shots find him, and he does not get away.
bool FirstSteps::IsHitInStandingCar() {
    constexpr float Stands = 0.5f; // metres from look to look
    const CharacterHealth &body = *player::Himself()->health;
    // `exchange` keeps the new value and hands back the old one, so each call compares with the
    // call before. Falling from 100 to 80 while moving 0.3 metres in a car counts as hit; the same
    // loss over 2 metres does not.
    const float before = std::exchange(health, body.GetHealth() + body.GetArmour());
    const Vec3 place = std::exchange(lastPlace, player::Place());
    return player::Rides() && health < before && Distance(place, lastPlace) < Stands;
}

void FirstSteps::TellInDanger() {
    // Asked before any return below, since it also renews the health and place for the next
    // comparison.
    const bool hit = IsHitInStandingCar();
    // While a till waits for its turn, the other two steps wait behind it.
    if (found == Step::Till) {
        if (!MayAdvise(Step::Till)) return;
        found.reset();
        return Advise(Step::Till, "The clerk is armed!", "Shoot back, then empty the till\nbehind the counter!", 6, 0);
    }
    if (hit && MayAdvise(Step::Out))
        return Advise(Step::Out, "You are an easy target!", "Get out and fight back!", 5, 15);
    // Only on foot; in a car the advice is to get out first.
    if (!player::Rides() && !WeapsManager::Instance->CurrentWeapon() && MayAdvise(Step::Arms))
        Advise(Step::Arms, player::IsCop() ? "The robbers are armed!" : "The police are armed!",
            "Take a weapon in your hand!", 5, 60);
}

// In the street

void FirstSteps::TellOfShare() {
    // The share is set to 0 only once the notice may be shown. A refusal keeps it for the next
    // look, and after the telling `OnFrame` can go on to `TellOfMoney`.
    if (MayAdvise(Step::Share))
        Advise(Step::Share, Dollars(std::exchange(share, 0)) + " for each of you!",
            "Take control of a mate\nto spend his share!", 7, 12);
}

/// Where the drill is needed that he was told to buy.
void FirstSteps::TellOfSafe() {
    // Only for someone who was told to buy the drill; without that notice the safe would come out
    // of nowhere.
    if (!(known & BitOf(Step::Shop)) || !MayAdvise(Step::Safe)) return;
    const auto &bets = HeistsManager::Instance->heists[business::BetCenter].robberHeist->Need<BusinessMission>();
    // Marked before the notice, which says that the mark is there.
    MapUIManager::Instance->MarkHeist(bets.heistIconId);
    Advise(Step::Safe, "The " + std::string(business::facts[business::BetCenter].name) + " is marked!",
        "The map leads you to its safe.", 7, 0);
}

/// What the first money is for.
void FirstSteps::TellOfMoney() {
    // Status 0 of the robbers' heist there. For a cop this is false, so he is never sent to the
    // safe.
    const bool betsUntouched =
        !player::IsCop() && PlayerData::Instance->GetHeistStatus(Number(Team::Robbers), business::BetCenter) == 0;
    // With the drill in hand and the place untouched, the next step is the safe, not the shop.
    if (betsUntouched && HasFirstPurchase()) return TellOfSafe();
    const int money = player::Money(), price = FirstPrice();
    // Having exactly the price is enough. The purchase is suggested only while he lacks it.
    if (money < price || HasFirstPurchase() || !MayAdvise(Step::Shop)) return;
    const std::string title = "You have " + Dollars(money) + "!";
    if (player::IsCop())
        Advise(Step::Shop, title, "Armour for " + Dollars(price) + " helps\nin the next fight!", 8, 60);
    else if (betsUntouched)
        Advise(Step::Shop, title,
            "A drill for " + Dollars(price) + " opens the safe\nof the " + business::facts[business::BetCenter].name +
                "!",
            8, 60);
}

void FirstSteps::TellHowToBegin() {
    const bool mapKnown = PlayerData::Instance->GetTutorialStatus() & 1; // until then a finger points at it
    // With 0 the notice appears without a frame.
    const float frame = mapKnown ? 60 : 0;
    if (player::IsCop()) {
        if (MayAdvise(Step::Call))
            Advise(Step::Call, "Robberies are reported!", "Open the map and answer a call!", 7, frame);
    } else if (MayAdvise(Step::City)) {
        Advise(Step::City, "Rob the city!", "Open the map and pick a place!", 7, frame);
    } else if (mapKnown && !player::Rides() && CrewWaits() && MayAdvise(Step::Crew)) {
        // Comes only after `City`: while that is still unknown, whatever holds it back holds this
        // back too.
        Advise(Step::Crew, "Your crew is waiting!", "Tell them to follow you!", 6, 20);
    }
}

bool FirstSteps::HasRobbed() const {
    // A payment proves a first success only for a robber; a cop needs a star.
    return player::Stars() > 0 || (!player::IsCop() && (known & BitOf(Step::Paid)));
}

// Whether the player has followed the advice, so that notice and frame can go before their time.
// `OnFrame` also asks it about steps not told yet, to learn what he found out alone.
bool FirstSteps::IsDone(Step step) const {
    switch (step) {
    case Step::Weapon:
        // Walking more than 15 metres away counts as declining.
        return WeapsManager::Instance->CurrentWeapon() || Distance(toldAt, player::Place()) > Near;
    case Step::Arms:
        return WeapsManager::Instance->CurrentWeapon();
    case Step::Crew:
    case Step::Share:
        // Both lead to the same dialog, where mates are commanded and control is changed.
        return DialogsUI::Instance->charactersDialog->IsActiveAndEnabled();
    case Step::Call:
    case Step::City:
        return MapUIManager::Instance->BigMapActive();
    case Step::Shop:
        // Also over when his money no longer covers the price, as he could not follow it any more.
        return HasFirstPurchase() || player::Money() < FirstPrice();
    case Step::Out:
        return !player::Rides();
    case Step::Ammo:
        return !EmptyWeapon();
    default:
        // The other steps have no frame; their notice ends by its own time, by death, or when
        // danger begins or ends.
        return false;
    }
}

/// Somebody stands calmly a little way off.
bool FirstSteps::CrewWaits() const {
    // This `Near` hides the one at the top of the file. A mate counts between 15 and 60 metres,
    // both ends excluded.
    constexpr float Left = 15, Near = 60; // metres
    const CharacterInfo *himself = player::Himself();
    return std::ranges::any_of(SinglePlayerCharacters::Instance->playerCharacters, [&](const auto &member) {
        const AICharacter *mind = member ? member->characterAI.Get() : nullptr;
        // A missing member has no mind either, so this test must come before `member` is used.
        if (!mind || member->characterInfo == himself || !member->characterInfo->IsAlive()) return false;
        const float away = Distance(member->Position(), player::Place());
        return mind->GetActiveAI() != ActiveAIType::Aggressive && away > Left && away < Near;
    });
}

void FirstSteps::OnFrame() {
    constexpr float Pause = 0.5f, Settled = 4; // seconds
    if (Time::Now() < nextLook) return;
    nextLook = Time::Now() + Pause;
    const bool danger = InDanger();
    // Calm advice in danger, or urgent advice in calm. If the police turn up after "Rob the
    // city!", danger is true and `City` is not urgent, so it ends.
    const bool tooLate = current != Step::Ammo && danger != IsUrgent(current);
    if (!told.empty() && (IsDone(current) || !player::Lives() || tooLate)) EndAdvice();
    for (const Step step : {Step::Crew, HowToBegin()})
        if (IsDone(step)) Know(step); // he has found it by himself
    // Stands after the loop above on purpose: if he has the map open while in danger, the first
    // step still ends up unknown and is told again afterwards.
    if ((danger || DeathUI::Instance->DeathScreenVisible()) && !HasRobbed()) Know(HowToBegin(), false);
    // Renewed at each look that is not calm, so the 4 seconds for `TellHowToBegin` must pass
    // without a break.
    if (danger || !SeesCity()) calmSince = Time::Now();
    if (!SeesCity()) return;
    // Before the split into danger and calm, because it matters in both.
    if (EmptyWeapon() && MayAdvise(Step::Ammo))
        return Advise(Step::Ammo, "No ammunition left!", "Take another weapon,\nor get more in the shop!", 6, 60);
    if (danger) return TellInDanger();
    // From here on the first case that applies takes the whole look, even if its notice has to
    // wait. A share not yet told thus holds back the advice on money.
    if (IsAtFound()) return TellOfFound();
    if (share > 0) return TellOfShare();
    if (HasRobbed()) return TellOfMoney(); // he knows his way
    if (Time::Now() - calmSince >= Settled && !player::Inside()) TellHowToBegin();
}

}
