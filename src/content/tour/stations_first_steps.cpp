/*
 * Plays a newcomer who follows the hints on the screen, and checks that each hint comes when it is
 * due and ends once he has obeyed it. FollowAdvice starts with the hints forgotten and goes
 * through a robber's first minutes, then a cop's, and leaves the longer episodes to the functions
 * above it. AwaitAdvice waits for the spoken advice, while FirstSteps::Invites tells whether a
 * control is being pointed out. All episodes share one running game, its money and its record of
 * robberies, so each depends on what the one before it left behind.
 */
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "content/tour/defences.h"
#include "content/tour/errand.h"
#include "content/tour/road.h"
#include "content/tour/robberies.h"
#include "content/tour/tour.h"
#include "core/businesses.h"
#include "core/game_colors.h"
#include "core/items.h"
#include "core/player_data.h"
#include "core/vehicles.h"
#include "core/weapons.h"
#include "engine/settings.h"
#include "engine/ui.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/the_player.h"
#include "ui/first_steps.h"
#include "ui/objectives_ui.h"
#include "vehicles/vehicle_streamer.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

#include <algorithm>

namespace content {

using namespace game;

namespace {

using Step = FirstSteps::Step;

// A part of the title is enough, so " for each of you!" fits any share and "You have $" any sum.
// The notification must also be visible, as an old title may still be in the text. The short pause
// afterwards lets it settle before a picture is taken.
void AwaitAdvice(Tour &tour, const std::string &title, float mostSeconds) {
    tour.WaitUntil(title, mostSeconds, [&] {
        return ObjectivesUI::Instance->NotificationVisible() &&
               ObjectivesUI::Instance->notificationTitle->Text().find(title) != std::string::npos;
    });
    tour.Wait(0.4f);
}

/// With bare hands, as he is; and what he hears when it was too much for him.
void AnswerFirstCall(Tour &tour) {
    DefencePlay(tour, business::GasStation).TakeCall();
    AwaitAdvice(tour, "The robbers are armed!", 5);
    tour.Picture("bare hands", "a cop on his way to his first fight");
    // The text of an Expect says what is wrong when its condition does not hold.
    Expect(FirstSteps::Invites({Step::Arms}), "nothing shows where the weapons are");
    // Far more damage than a fight would do at once, so that he falls here and the advice after a
    // defeat is due.
    player::Himself()->health->TakeDamage(500, Zero, nullptr, true);
    tour.WaitUntil("the next life", 60, [] { return InCity() && player::Lives(); });
    tour.Wait(0.5f);
    tour.Picture("defeat", "how it ended");
    AwaitAdvice(tour, "Robberies are reported!", 20);
}

/// His weapon is missing among his own until he has rounds for it.
void FireLastRound(Tour &tour) {
    Errand cop(tour);
    cop.Arm(weapon::CopShotgun);
    PlayerData &data = *PlayerData::Instance;
    // Adds the negative of what he has: with 12 rounds in reserve it adds -12 and leaves 0. The
    // refill has to come after this, or it would still find rounds to load.
    data.AdjustWeaponAmmo(weapon::CopShotgun, -data.GetWeaponAmmo(weapon::CopShotgun));
    WeapsManager::Instance->CurrentWeapon()->RefillFromReserve();
    AwaitAdvice(tour, "No ammunition left!", 10);
    tour.Tap("Weapons");
    tour.Tap("Shop");
    tour.Wait(0.7f);
    tour.Picture("empty", "where he gets more");
    // The shop must lead to the very weapon that ran dry, not just to any ammunition.
    Expect(FirstSteps::ThingToBuy() == weapon::CopShotgun, "nothing leads to what he needs");
    tour.Tap("CopShotgun");
    tour.Wait(0.7f);
    Expect(!FirstSteps::Invites({Step::Ammo}), "he has bought some, and is still told to");
    tour.Tap("Close shop");
    tour.Tap("Empty hands");
}

/// Who stands still in a car is an easy mark.
void SitInFire(Tour &tour) {
    BeginAnew(tour);
    const Stretch street = StretchNear(player::Place());
    // Set down 0.3 metres above the road, so that it does not begin stuck in the ground.
    TakeWheel(tour, *VehicleStreamer::Instance->SpawnVehicle(
                        vehicle::Hatchback, street.At(0, 0) + Up * 0.3f, street.Heading(), true, true, false));
    Singleplayer::Instance->SetWantedLevel(1);
    tour.WaitUntil("the way out of the car", 10, [] {
        // The condition itself does the harm: each time it is asked he loses another half point,
        // until the way out is shown. That keeps him under fire without anybody having to shoot.
        player::Himself()->health->TakeDamage(0.5f, Zero, nullptr, true);
        return FirstSteps::Invites({Step::Out});
    });
    tour.Wait(0.3f);
    tour.Picture("easy mark", "which key leads out of the fire");
    Singleplayer::Instance->ClearWantedLevel(true, false);
}

/// Until he knows what it is for.
void WinFirstMoney(Tour &tour) {
    // Starts over as a robber, since the episodes before this one were not played for money.
    BeginAnew(tour);
    RobberyPlay(tour, business::GasStation).Rob();
    AwaitAdvice(tour, " for each of you!", 5);
    tour.Picture("share", "where the rest of the loot is");
    PlayerData::Instance->robberJobsStatus = {}; // as if he had lost a mate, and with him the only star
    AwaitAdvice(tour, "You have $", 30);
    tour.Picture("money", "what he can do with his share");
    Expect(FirstSteps::ThingToBuy() == item::Drill, "nothing leads to the drill");
    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    PlayerData &data = *PlayerData::Instance;
    data.GivePlayerMoney(7, Number(Team::Robbers), 1);
    // A copy, because the next line changes the record. With the Bet Center marked as robbed there
    // is no safe left for the drill to open, so the shop must not be suggested; putting the copy
    // back makes the advice due again.
    const auto robbed = data.robberJobsStatus;
    data.SetHeistComplete(Number(Team::Robbers), business::BetCenter, 1);
    // Index 1 is the second of the crew, the same one who was given the money above.
    crew.TakeControl(*crew.playerCharacters[1]);
    tour.Wait(3);
    Expect(!FirstSteps::Invites({Step::Shop}), "he is told how to open a safe that he has emptied");
    data.robberJobsStatus = robbed;
    // The sum is read after the change of character, so the title has to name exactly what this
    // one owns.
    AwaitAdvice(tour, "You have " + Dollars(player::Money()) + "!", 3);
    tour.Tap("Weapons");
    tour.Tap("Shop");
    tour.Wait(0.7f);
    tour.Picture("first purchase", "the drill that the next safe needs");
    tour.Tap("Drill");
    tour.Tap("Close shop");
    tour.Tap("Empty hands");
    AwaitAdvice(tour, "The Bet Center is marked!", 5);
    tour.Picture("safe", "the small map shows where to go with it");
    data.robberJobsStatus = {}; // what comes next is a newcomer's, too
    BeginAnew(tour);
}

/// What a newcomer is told, who does only what the screen suggests.
void FollowAdvice(Tour &tour) {
    // Has to come before the game begins, or hints learned in earlier play would be held back. It
    // is done only once, so later calls of BeginAnew do not bring back what he has already
    // learned.
    Settings::Remove("firstSteps");
    BeginAnew(tour);
    AwaitAdvice(tour, "Rob the city!", 10);
    tour.Picture("city", "how he begins");
    WeapsManager &weapons = *WeapsManager::Instance;
    Errand robber(tour);
    const city::Spot &street = FrontDoor(business::GasStation).outside;
    // Half a turn from the spot's own direction, so 90 becomes 270 and he looks at the door. The
    // spot before the house further down is used as it is.
    Appear(tour, street.position, {0, street.yaw + 180, 0});
    robber.EnterBusiness(business::GasStation);
    AwaitAdvice(tour, "ROB THIS PLACE?", 10);
    tour.Picture("unarmed", "he stands in the first shop with empty hands");
    Expect(FirstSteps::Invites({Step::Weapon}), "nothing shows where the weapons are");
    tour.Tap("Weapons");
    tour.Wait(0.7f);
    tour.Picture("choice", "any of these will do");
    Expect(!tour.Shows("Touch the shop"), "a finger leads him from his weapons to the shop");
    tour.Tap("Pistol2");
    // A tap only asks for the weapon; the clerk's advice is awaited once it is really in his hand.
    tour.WaitUntil("a weapon in hand", 5, [&] { return weapons.CurrentWeapon() != nullptr; });
    AwaitAdvice(tour, "The clerk is armed!", 3);
    tour.Picture("clerk", "whom to fear, and where the money is");
    Expect(!FirstSteps::Invites({Step::Weapon}), "he has taken a weapon, and is still told to");

    BeginAnew(tour);
    tour.Tap("Small map");
    tour.Wait(1);
    tour.Tap("Close map");
    const Stretch way = StretchNear(player::Place());
    // Once any notification shows, the rest of the walk can be spared. It is cleared right after
    // the two walks.
    robber.spared = [] { return ObjectivesUI::Instance->NotificationVisible(); };
    // Both distances count from where he started, so the second walk leads 70 metres back and ends
    // on the other side.
    for (const float far : {35.0f, -35.0f}) // one of them leads away from his mates
        robber.WalkTo(way.At(far));
    robber.spared = nullptr;
    robber.LetGo();
    AwaitAdvice(tour, "Your crew is waiting!", 3);
    tour.Picture("crew", "his crew stands behind him");
    tour.Tap("Characters");
    tour.Wait(0.7f);
    tour.Picture("orders", "their orders");
    Expect(!FirstSteps::Invites({Step::Crew}), "he has opened the page, and is still told to");
    tour.Tap("Close characters");
    const city::Spot door = BeforeHouse(7, 0, 9);
    Appear(tour, door.position, {0, door.yaw, 0});
    AwaitAdvice(tour, "ROB THIS HOUSE?", 10);
    tour.Picture("house", "a house that opens");

    // The result is used without a look at the end of the list, so the city must have an open
    // building of exactly this name.
    const auto garage = std::ranges::find(city::TheCity().openBuildings, "Garage", &city::OpenBuilding::name);
    const Vec2 middle = garage->area.centre, back = garage->area.Back();
    VehicleStreamer::Instance->SpawnVehicle(vehicle::Hatchback, OnGround(middle) + Up * 0.3f, 0, true, true, false);
    // Measured from the middle towards the front, facing the back wall. With a half depth of 5 he
    // first stands 13 metres from the middle, 8 outside; the second time it is 4, a metre inside.
    Appear(tour, OnGround(middle - back * (garage->area.half.y + 8)) + Up, {0, YawOf(city::OnGround(back, 0)), 0});
    tour.Wait(5); // until nobody speaks of the house
    tour.Picture("garage", "where cars are kept for the next game");
    Appear(tour, OnGround(middle - back * (garage->area.half.y - 1)) + Up, {0, YawOf(city::OnGround(back, 0)), 0});
    AwaitAdvice(tour, "Parked!", 20);

    BeginAnew(tour, "Cops");
    AwaitAdvice(tour, "Robberies are reported!", 20);
    tour.Picture("calls", "a cop hears of calls");
    tour.Tap("Small map");
    tour.Wait(1);
    Expect(!FirstSteps::Invites({Step::Call}), "he looks at the map, and is still told to");
    tour.Tap("Close map");
    // The first two episodes go on with the cop's game begun above and must stay directly behind
    // it; the other two begin anew by themselves.
    AnswerFirstCall(tour);
    FireLastRound(tour);
    SitInFire(tour);
    WinFirstMoney(tour);
}

const Tour::Station station{22, "first steps", FollowAdvice};

}

}
