/*
 * Builds a set of robberies under one root object. `Add` makes a child for a business and fills
 * its robbery with the id, icon, places and sounds found by the business number. The manager on
 * the root then receives the finished objects as its list of heists, so they have to be made
 * before it.
 */
#include "content/scenes/game_scene.h"

#include "content/businesses/places.h"
#include "content/icons/businesses.h"
#include "content/people/catalogue.h"
#include "core/businesses.h"
#include "heists/heists_manager.h"
#include "heists/robber_blue_corp.h"
#include "heists/robber_death_wish.h"
#include "heists/robber_shop.h"
#include "heists/robber_vault.h"

namespace content {

namespace {

template <class Robbery> SceneObject &Add(SceneObject &root, int business) {
    SceneObject &object = root.AddChild("Robbery " + std::to_string(business));
    object.Add<Robbery>([&](Robbery &robbery) {
        robbery.heistId = business;
        robbery.iconSprite = icons::ForBusiness(business, false);
        robbery.places = PlacesOf(business);
        // A business that names no workers borrows the looks of clerks.
        if (robbery.places.workerCharacters.empty()) robbery.places.workerCharacters = LooksOf(PersonRole::Clerk, 8);
        robbery.sounds = SoundsOf(business);
    });
    return object;
}

/// The robberies of the ten businesses, when one plays alone.
void MakeHeists(Scene &scene) {
    SceneObject &root = SceneObject::New("Heists", nullptr, &scene);
    SceneObject *const robberies[]{
        &Add<RobberGasStore>(root, business::GasStation),
        &Add<RobberGasStore>(root, business::SecondGasStation),
        &Add<RobberBetCenter>(root, business::BetCenter),
        &Add<RobberJewelryStore>(root, business::JewelryStore),
        &Add<RobberCasino>(root, business::Casino),
        &Add<RobberBank>(root, business::CentralBank),
        &Add<RobberWatchShop>(root, business::WatchShop),
        &Add<RobberBlueCorp>(root, business::BlueCorp),
        &Add<RobberDeathWish>(root, business::StationA),
        &Add<RobberDeathWish>(root, business::StationB),
    };
    // A new business without a robbery here stops the build; only the number is compared, not
    // which business stands in which place.
    static_assert(std::size(robberies) == business::Count);
    root.Add<HeistsManager>([&](HeistsManager &manager) {
        for (SceneObject *robbery : robberies)
            manager.heists.push_back({.robberHeist = *robbery});
    });
}

}

static const SingleplayerPart part{20, MakeHeists};

}
