/*
 * Plays the robbery of one business from the street to the win screen. Rob runs its five stages in
 * order, each relying on where the one before left the player, and TakeAll picks the steps that
 * suit the business. The robber member walks, aims and waits, while the robbery's heistStep tells
 * how far the game has come. When hasty is set, ways, work and collecting are cut short, but the
 * last part of each is left to the game's own rules.
 */
#include "content/tour/robberies.h"

#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "content/tour/road.h"
#include "core/businesses.h"
#include "core/player_data.h"
#include "engine/app.h"
#include "engine/ui.h"
#include "heists/heists_manager.h"
#include "heists/robber_blue_corp.h"
#include "heists/robber_death_wish.h"
#include "heists/robber_shop.h"
#include "heists/robber_vault.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/objectives_ui.h"
#include "ui/win_screen_ui.h"

#include <algorithm>
#include <stdexcept>

namespace content {

using namespace game;

namespace {

constexpr int Smg = 4;
constexpr Vec3 ToFeet{0, -1, 0};

// Buildings are indexed by business number, as are the heists in RobberyOf, so both lists must
// keep that order.
const city::OpenBuilding &BuildingOf(int business) {
    return city::TheCity().openBuildings.at(static_cast<std::size_t>(business));
}

/// The nearest place on the pavement where the robbery counts as left.
Vec3 PlaceAway(Vec3 from) {
    // Spots up to this distance are passed over, since Escape waits for the robbery to count as
    // left. Zero stands for none found yet, and is returned if no spot is far enough.
    constexpr float Away = 108;
    Vec3 nearest = Zero;
    for (const city::Spot &spot : city::TheCity().crewSpots)
        if (Distance(spot.position, from) > Away &&
            (nearest == Zero || Distance(spot.position, from) < Distance(nearest, from)))
            nearest = spot.position + ToFeet;
    return nearest;
}

BusinessRobbery &RobberyOf(int business) {
    return HeistsManager::Instance->heists.at(static_cast<std::size_t>(business)).robberHeist->Need<BusinessRobbery>();
}

}

RobberyPlay::RobberyPlay(Tour &tour, int business, See see)
    : robbery(RobberyOf(business)), robber(tour), weapon(Smg), tour(tour), business(business), see(std::move(see)) {}

void RobberyPlay::Rob() {
    GoThere();
    GoIn();
    TakeAll();
    Escape();
    Finish();
}

void RobberyPlay::GoThere() {
    const city::DoorPlace &door = FrontDoor(business);
    const Vec3 out = FromAngles(0, door.outside.yaw, 0) * Forward;
    // Five metres out from the door, turned round to look at it.
    Appear(tour, door.outside.position + out * 5.0f, {0, door.outside.yaw + 180, 0});
    tour.Wait(1);
    // Tells GoIn that he came as an ordinary passer-by, so a robbery that already runs when he
    // enters is an error.
    unsuspected = true;
    Prepare();
    Look("street", "before " + BuildingOf(business).name);
}

void RobberyPlay::Prepare() {
    robber.PutWeaponAway();
    constexpr int Price = 2500, Rounds = 900;
    // Tops up instead of setting: with 1000 he gets the full 2500 and ends at 3500, with 2500 or
    // more he gets nothing. The money must be there before the tools are bought.
    if (player::Money() < Price) PlayerData::Instance->GivePlayerMoney(Price);
    // Just the missing rounds are added: 300 become 900 by adding 600.
    if (const int rounds = PlayerData::Instance->GetWeaponAmmo(weapon); rounds < Rounds)
        PlayerData::Instance->AdjustWeaponAmmo(weapon, Rounds - rounds);
    if (business == business::CentralBank || business == business::Casino) robber.Buy("C4");
    if (business == business::BetCenter || business == business::JewelryStore) robber.Buy("Drill");
}

void RobberyPlay::GoIn() {
    // These places are entered unarmed, like a customer, and the robbery is expected once he arms
    // himself inside. Elsewhere he comes in armed.
    const bool shop = business::IsGasStation(business) || business == business::BetCenter ||
                      business == business::JewelryStore || business == business::WatchShop;
    if (!shop) robber.Arm(weapon);
    robber.EnterBusiness(business);
    if (shop) {
        const bool wanted = robber.skill.mortal; // maybe before he comes in: then it begins at once
        // Fails only if he came through GoThere and is not mortal; in the other cases the robbery
        // may rightly run already.
        if (robbery.heistRunning && unsuspected && !wanted) throw std::runtime_error("looking around is no robbery");
        Look("customer", "inside, like any customer");
        robber.Arm(weapon);
    }
    robber.WaitUntil("the robbery", 5, [&] { return robbery.heistRunning; });
    Look("robbery", "the robbery has begun");
}

void RobberyPlay::TakeAll() {
    // A business that is not listed passes through without any action.
    switch (business::Number(business)) {
    case business::CentralBank:
    case business::Casino:
        OpenVault();
        break;
    case business::BetCenter:
        DrillSafe();
        break;
    case business::JewelryStore:
        // The drill is started first and works while he smashes the cases; SmashCases then returns
        // to the safe.
        DrillSafe();
        SmashCases();
        break;
    case business::WatchShop:
        SmashCases();
        break;
    case business::BlueCorp:
        HackConsole();
        break;
    case business::StationA:
    case business::StationB:
        FightThroughStation();
        break;
    case business::GasStation:
    case business::SecondGasStation:
        EmptyTills();
        break;
    }
}

void RobberyPlay::OpenVault() {
    const BusinessPlaces &places = robbery.places;
    robber.WalkTo(places.plantBombObjective, 0.4f);
    robber.Wait(4);
    // A point 30 percent of the way from the bomb to the cash, so he looks at the door between
    // them.
    robber.Face(Lerp(places.plantBombObjective, places.collectObjective, 0.3f) + Up * 0.5f);
    Look("planting", "he plants the bomb at the vault");
    Work("the planted bomb", places.plantBombObjective, VaultRobbery::WaitForBlast);
    const HeistZone &lobby = places.objectiveTrigger; // from its far end one sees the door fly
    const Vec3 end = lobby.centre + Vec3(business == business::CentralBank ? lobby.size.x * 0.3f : 0.6f, 0, 0);
    robber.WalkTo(end, 0.8f);
    robber.armed = false; // he wants to see this
    robber.Face(places.plantBombObjective + Up * 0.4f);
    robber.WaitUntil("the blast", 12, [&] { return robbery.heistStep == VaultRobbery::VaultOpen; });
    // The step changes at the blast; a moment later the door is in the air for the picture.
    robber.Wait(0.35f);
    Look("blast", "the vault door flies");
    robber.armed = true;
    robber.Wait(1.5f);
    robber.WalkTo(places.collectObjective);
    robber.Wait(2);
    Look("vault", "the bag fills");
    // Unhurried, he gives SWAT time to arrive before their picture.
    if (!hasty) robber.Wait(30);
    Look("swat", "SWAT have come");
    FillBag("the empty vault", [&] { return robbery.heistStep == VaultRobbery::Escape; });
    Look("emptied", "nothing is left");
}

void RobberyPlay::Go(Vec3 place, float near, float mostSeconds) {
    if (hasty) {
        // Limits the height to half a metre above his own, so that a high centre does not lift
        // him: his 3 and a place at 5 give 3.5, and 4.5 with the metre added below.
        const float height = std::min(place.y, PlayerPosition::Instance->GetPlayerPosition(true).y + 0.5f);
        PlayerPosition::Instance->SetPlayerPosition({place.x, height + 1, place.z}, false, false);
        robber.Wait(0.2f);
    }
    // Runs in both cases: after the jump it covers what is left of the way.
    robber.WalkTo(place, near, mostSeconds);
}

void RobberyPlay::StayAt(Vec3 place) {
    constexpr float Reach = 1;
    // Measured on the flat. He goes back once he is more than 1 metre off, and then to within 0.3,
    // so small shoves do not make him walk to and fro.
    if (Distance(Flat(place), Flat(player::Place())) > Reach) robber.WalkTo(place, 0.3f);
}

/// Whoever pushes him away makes him begin anew.
void RobberyPlay::Work(const std::string &what, Vec3 place, int nextStep) {
    robber.WaitUntil(what, 60, [&] {
        // Called at every poll, so the waiting itself keeps him at his work.
        StayAt(place);
        // Lifts the progress to nine tenths while an action runs; the game finishes the rest and
        // changes the step itself.
        if (hasty && robbery.actionRoutine) robbery.actionProgress = std::max(robbery.actionProgress, 0.9f);
        return robbery.heistStep >= nextStep;
    });
}

void RobberyPlay::FillBag(const std::string &until, const std::function<bool()> &full) {
    if (hasty) {
        // Waits for the first cash, so that collecting has really begun before the counters are
        // raised.
        robber.WaitUntil("cash", 10, [&] { return full() || robbery.cashTakenHere > 0; });
        // Stops at 97 percent, so the game takes the last of it and ends the step: of 10000 with
        // 200 taken, 9500 are added. All three counters get the same amount and stay in step with
        // each other.
        const float most = static_cast<float>(robbery.totalCashAvailable) * 0.97f - robbery.cashTakenHere;
        for (float *counted : {&robbery.cashTakenHere, &robbery.totalCashStolen, &robbery.cashNotShared})
            *counted += most;
    }
    robber.WaitUntil(until, 130, full);
}

void RobberyPlay::DrillSafe() {
    const BusinessPlaces &places = robbery.places;
    robber.WalkTo(places.plantDrillObjective, 0.3f);
    robber.Wait(3);
    Look("mounting", "he mounts the drill on the safe");
    Work("the drill", places.plantDrillObjective, SafeRobbery::Drilling);
    robber.Wait(2);
    Look("drilling", "the drill works");
    // The drill goes on without him; SmashCases does the rest of the safe, including its picture
    // and the bag.
    if (business == business::JewelryStore) return; // the jewels come first
    robber.WaitUntil("the open safe", 80, [&] { return robbery.heistStep == RobberBetCenter::SafeOpen; });
    robber.Wait(2.5f);
    FaceSafe();
    Look("safe", "the safe is open");
    // The condition also walks him back to the safe, since a fight may push him away while the bag
    // fills.
    FillBag("the empty safe", [&] {
        StayAt(places.plantDrillObjective);
        return robbery.heistStep == RobberBetCenter::Escape;
    });
}

// The cast holds for the businesses with a safe, the bet center and the jewelry store; do not call
// it for others.
void RobberyPlay::FaceSafe() { robber.Face(static_cast<SafeRobbery &>(robbery).theCash->Position() + Up * 0.5f); }

void RobberyPlay::EmptyCase(const GlassData &glass) {
    const auto left = [&] {
        return std::count_if(glass.jewellery.begin(), glass.jewellery.end(),
            [](const JewelleryData &jewel) { return !jewel.destroyed; });
    };
    // Makes further rounds cheap: a case that is already empty costs no walk.
    if (left() == 0) return;
    Go(glass.zone.centre, 0.3f);
    robber.Face(glass.jewellery.front().jewel);
    const auto offered = [] { // in view, and not that of a case beside him
        const ObjectivesUI &ui = *ObjectivesUI::Instance;
        // The button's place on the screen is checked too, because it can count as visible while
        // it lies outside the picture.
        const float across = ui.buttonRect->ToScreen({0, 0}).x;
        return ui.ObjectiveButtonVisible() && across > 0 && across < static_cast<float>(App::ScreenWidth());
    };
    for (float waited = 0; !offered(); waited += 0.1f) {
        // Not a failure: after about 3 seconds without the button he leaves this case, and
        // SmashCases comes back to it.
        if (waited > 3) return; // he fights: the next round
        robber.Wait(0.1f);
    }
    // Compares addresses, so the caller must pass the case itself and not a copy.
    const bool first = &glass == &static_cast<ShopRobbery &>(robbery).cases.jewelleryData[0];
    robber.armed = robber.armed && !first; // he wants to see this one
    const auto press = [&] {
        // Disarmed just for the turn, then set back to what it was. The tap follows only if he
        // really faces the case and the button is still offered.
        const bool armed = std::exchange(robber.armed, false); // enemies would turn him round
        const bool faces = robber.Face(glass.jewellery.front().jewel);
        robber.armed = armed;
        robber.LetGo();
        if (faces && offered()) tour.Tap("Objective button");
    };
    press();
    if (first) Look("glass", "the glass breaks");
    // Set whatever it was before, which also undoes the disarming for the first case.
    robber.armed = true;
    // One press may not empty the case, so he looks every 0.4 seconds and presses again, at most
    // 12 times.
    for (int tries = 0; left() > 0 && tries < 12; ++tries) {
        robber.Wait(0.4f);
        if (offered()) press();
    }
}

/// Fighting may push him away from a case: then he comes back to it.
void RobberyPlay::SmashCases() {
    auto &shop = static_cast<ShopRobbery &>(robbery);
    // Up to four rounds over all cases, ending early once every piece is taken; pieces left after
    // that are an error.
    for (int round = 0; round < 4 && shop.cases.jewelsStolen != shop.cases.Count(); ++round)
        for (const GlassData &glass : shop.cases.jewelleryData)
            EmptyCase(glass);
    if (shop.cases.jewelsStolen != shop.cases.Count())
        throw std::runtime_error(
            fmt::format("only {} of {} pieces were taken", shop.cases.jewelsStolen, shop.cases.Count()));
    Look("looted", "all cases are empty");
    if (business != business::JewelryStore) return;
    robber.WalkTo(robbery.places.plantDrillObjective, 0.3f);
    // At least this step, not exactly it, because the drill may have got further while he was at
    // the cases.
    robber.WaitUntil("the open safe", 60, [&] { return robbery.heistStep >= RobberJewelryStore::SafeOpen; });
    robber.Wait(2);
    FaceSafe();
    Look("safe", "the safe is open");
    FillBag("the empty safe", [&] {
        StayAt(robbery.places.plantDrillObjective);
        return robbery.heistStep == RobberJewelryStore::Escape;
    });
}

void RobberyPlay::HackConsole() {
    robber.WalkTo(robbery.places.startHackingObjective, 0.4f);
    robber.Wait(5);
    Look("hacking", "he hacks the console");
    // Work brings him back to the console until the copying starts; after that FillBag just waits
    // for the data.
    Work("access", robbery.places.startHackingObjective, RobberBlueCorp::CopyData);
    if (!hasty) robber.Wait(20);
    Look("copying", "the data is copied, and the FBI come");
    FillBag("all data", [&] { return robbery.heistStep == RobberBlueCorp::Escape; });
}

void RobberyPlay::EmptyTills() {
    robber.WalkTo(robbery.places.cashRegister1, 0.3f);
    robber.Wait(5);
    robber.Face(static_cast<RobberGasStore &>(robbery).registers[0].drawer->Position());
    Look("till", "the first till");
    // He stays until the game itself moves on to the second till; walking off earlier would leave
    // the first one unfinished.
    robber.WaitUntil("the first till's end", 25, [&] { return robbery.heistStep == RobberGasStore::SecondTill; });
    robber.WalkTo(robbery.places.cashRegister2, 0.3f);
    robber.WaitUntil("the second till's end", 25, [&] { return robbery.heistStep == RobberGasStore::Escape; });
    Look("tills", "both tills are empty");
}

void RobberyPlay::FightThroughStation() {
    const BusinessPlaces &places = robbery.places;
    // Taken in this order, each to within 3 metres, with a pause for the fight before the picture.
    for (const HeistZone *room : {&places.customTrigger1, &places.customTrigger2, &places.customTrigger3}) {
        robber.WalkTo(room->centre, 3);
        robber.Wait(3);
        Look("room", "the next room is guarded");
    }
    robber.WalkTo(places.collectTrigger.centre, 2);
    if (!hasty) robber.Wait(20);
    Look("evidence", "the evidence room");
    FillBag("the empty room", [&] { return robbery.heistStep == RobberDeathWish::Emptied; });
}

void RobberyPlay::Escape() {
    robber.LeaveBusiness(business);
    Go(PlaceAway(robbery.places.centre), 3, 120);
    // The robbery ceases to be available once he is far enough, which is why PlaceAway's distance
    // matters.
    robber.WaitUntil("being away", 5, [&] { return !robbery.heistAvailable; });
    Look("away", "far enough: now the police must lose him");
    // Ends the pursuit at once instead of playing it out; Finish expects the win screen right
    // after this.
    Singleplayer::Instance->ClearWantedLevel(true, false);
}

void RobberyPlay::Finish() {
    // Held controls are released and he is disarmed first, so that nothing interferes with the
    // taps on the win screen.
    robber.LetGo();
    robber.armed = false;
    const WinScreenUI &win = *WinScreenUI::Instance;
    if (!win.IsVisible()) throw std::runtime_error("there is no win screen");
    // The screen is visible before it can be closed; the button becomes active when the
    // celebration is over.
    tour.WaitUntil("the end of the celebration", 40, [&] { return win.closeButton->IsActive(); });
    Look("win", "the win screen");
    tour.Tap("Close");
    tour.Wait(0.5f);
    if (tour.Shows("Later")) tour.Tap("Later"); // whether he likes the game
}

}
