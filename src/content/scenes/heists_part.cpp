#include "content/scenes/game_scene.h"

#include "content/businesses/places.h"
#include "content/icons/businesses.h"
#include "content/people/catalogue.h"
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
        if (robbery.places.workerCharacters.empty()) robbery.places.workerCharacters = LooksOf(PersonRole::Clerk, 8);
        robbery.sounds = SoundsOf(business);
    });
    return object;
}

/// The robberies of the ten businesses, when one plays alone.
void MakeHeists(Scene &scene) {
    SceneObject &root = SceneObject::New("Heists", nullptr, &scene);
    SceneObject *const robberies[]{
        &Add<RobberGasStore>(root, 0),
        &Add<RobberGasStore>(root, 1),
        &Add<RobberBetCenter>(root, 2),
        &Add<RobberJewelryStore>(root, 3),
        &Add<RobberCasino>(root, 4),
        &Add<RobberBank>(root, 5),
        &Add<RobberWatchShop>(root, 6),
        &Add<RobberBlueCorp>(root, 7),
        &Add<RobberDeathWish>(root, 8),
        &Add<RobberDeathWish>(root, 9),
    };
    root.Add<HeistsManager>([&](HeistsManager &manager) {
        for (SceneObject *robbery : robberies)
            manager.heists.push_back({.robberHeist = *robbery});
    });
}

}

static const SingleplayerPart part{20, MakeHeists};

}
