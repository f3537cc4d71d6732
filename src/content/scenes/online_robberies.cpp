/*
 * Sets up the online robberies under one common object. MakeOnlineRobberies goes through the
 * business numbers and chooses the kind of robbery for each. Add then builds the business from its
 * places and terms: an MPHeist with the shared state, marked spots as children, a trigger zone,
 * alarm lamps, and last the chosen kind, which carries the same heistId. The two station robberies
 * are also stored in MPHeists, so that it can reach them directly.
 */
#include "content/scenes/online_robberies.h"

#include "content/businesses/places.h"
#include "content/effects/robbery_signs.h"
#include "content/icons/businesses.h"
#include "content/people/catalogue.h"
#include "core/businesses.h"
#include "core/layers.h"
#include "engine/physics.h"
#include "heists/mp_businesses.h"
#include "heists/mp_heists.h"
#include "player/the_player.h"

namespace content {

using namespace game;

namespace {

/// A business: how its robbery stands, what one sees of it, and the zone that says who is inside.
template <class Kind> Kind &Add(SceneObject &root, int business) {
    const BusinessPlaces places = PlacesOf(business);
    // The business number is the index here, so the table has to keep the order of the numbers.
    const RobberyTerms &terms = onlineRobberies[static_cast<std::size_t>(business)];
    SceneObject &object = root.AddChild("Robbery " + std::to_string(business));
    object.SetPosition(places.centre);
    object.SetLayer(layer::Trigger);
    // Makes a named child at a spot, so that the robbery can refer to a place in the scene instead
    // of bare numbers.
    const auto mark = [&](const char *name, const HeistSpot &spot) -> SceneObject & {
        SceneObject &place = object.AddChild(name);
        place.SetPose(spot.position, FromAngles(spot.angles));
        return place;
    };
    object.Add<MPHeist>([&](MPHeist &heist) {
        heist.heistId = business;
        heist.heistName = business::facts[business].name;
        heist.minCrew = terms.minCrew;
        heist.currentMoney = terms.moneyMax;
        heist.highRiskArea = mark("High risk", {places.centre});
        // The scale is a width, hence twice the radius: a radius of 10 would give 20.
        heist.highRiskArea->SetLocalScale(Vec3(2 * HighRiskRadius));
        heist.robbersIconSprite = icons::ForBusiness(business, false);
        heist.copsIconSprite = icons::ForBusiness(business, true);
        // As many looks as there are places for clerks, so each place can have its own.
        heist.heistActorCharacter = LooksOf(PersonRole::Clerk, static_cast<int>(places.heistActorSpawn.size()));
        for (const HeistSpot &spot : places.heistActorSpawn)
            heist.heistActorSpawn.emplace_back(mark("Clerk", spot));
        heist.mainTrigger = object.Add<BoxCollider>([&](BoxCollider &box) {
            // The zone is given in the world but the box wants it relative to its object, which
            // stands at the centre. With a centre at x = 100 and a zone around 103, the box is
            // shifted by 3.
            box.Set(places.heistTrigger.centre - places.centre, places.heistTrigger.size);
            box.SetTrigger(true);
            // Starts disabled; nobody counts as inside until it is enabled.
            box.SetEnabled(false);
        });
    });
    // The lamps ask this anew whenever they need it. The heist is captured by reference, and it
    // has to be added before it can be found here.
    AddAlarmLamps(object, business, [&heist = object.Need<MPHeist>()] { return heist.IsRunning() && player::IsCop(); });
    return object.Add<Kind>([&](Kind &kind) {
        kind.heistId = business;
        kind.places = places;
        kind.sounds = SoundsOf(business);
    });
}

}

void MakeOnlineRobberies(SceneObject &root) {
    SceneObject &all = root.AddChild("Robberies");
    MPHeists &heists = all.Add<MPHeists>();
    // There is no default case: a business number not named below would get no robbery.
    for (int number = 0; number < business::Count; ++number)
        switch (business::Number(number)) {
        case business::GasStation:
        case business::SecondGasStation:
            Add<MPGasStoreHeist>(all, number);
            break;
        case business::BetCenter:
            Add<MPBetCenterHeist>(all, number);
            break;
        case business::JewelryStore:
            Add<MPJewelryStoreHeist>(all, number);
            break;
        case business::Casino:
        case business::CentralBank:
            Add<MPVaultHeist>(all, number);
            break;
        case business::WatchShop:
            Add<MPWatchShopHeist>(all, number);
            break;
        case business::BlueCorp:
            Add<MPBlueCorpHeist>(all, number);
            break;
        case business::StationA:
            // Both stations share one kind, so the references are what tells A from B.
            heists.mpDeathWishHeistA = Add<MPDeathWishHeist>(all, number);
            break;
        case business::StationB:
            heists.mpDeathWishHeistB = Add<MPDeathWishHeist>(all, number);
            break;
        }
}

}
