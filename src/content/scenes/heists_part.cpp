#include "content/scenes/game_scene.h"

#include "content/businesses/places.h"
#include "content/icons/businesses.h"
#include "content/people/catalogue.h"
#include "content/sounds/robbery_sounds.h"
#include "heists/heists_manager.h"
#include "heists/robber_blue_corp.h"
#include "heists/robber_death_wish.h"
#include "heists/robber_shop.h"
#include "heists/robber_vault.h"

namespace content {

namespace {

template <class Robbery> SceneObject &Add(SceneObject &root, int business, Alarm alarm) {
    SceneObject &object = root.AddChild("Robbery " + std::to_string(business));
    object.Add<Robbery>([&](Robbery &robbery) {
        robbery.heistId = business;
        robbery.iconSprite = icons::ForBusiness(business, false);
        robbery.places = PlacesOf(business);
        if (robbery.places.workerCharacters.empty())
            robbery.places.workerCharacters = LooksOf(PersonRole::Clerk, 8);
        robbery.sounds = {.alarm = RobberySounds::AlarmRings(alarm),
            .chargeSet = RobberySounds::ChargeSet(),
            .chargeBeep = RobberySounds::ChargeBeep(),
            .chargeCountdown = RobberySounds::ChargeCountdown(),
            .vaultLands = RobberySounds::VaultSlams(),
            .till = RobberySounds::Till(),
            .safeOpens = RobberySounds::DrillBreaksThrough(),
            .consoleDone = RobberySounds::ConsoleDone(),
            .cash = RobberySounds::Cash(),
            .jewels = RobberySounds::Jewels()};
    });
    return object;
}

/// The robberies of the ten businesses, when one plays alone.
void MakeHeists(Scene &scene) {
    SceneObject &root = SceneObject::New("Heists", nullptr, &scene);
    SceneObject *const robberies[]{
        &Add<RobberGasStore>(root, 0, Alarm::Whoop),
        &Add<RobberGasStore>(root, 1, Alarm::Whoop),
        &Add<RobberBetCenter>(root, 2, Alarm::Bell),
        &Add<RobberJewelryStore>(root, 3, Alarm::Bell),
        &Add<RobberCasino>(root, 4, Alarm::Buzzer),
        &Add<RobberBank>(root, 5, Alarm::TwoTone),
        &Add<RobberWatchShop>(root, 6, Alarm::Bell),
        &Add<RobberBlueCorp>(root, 7, Alarm::TwoTone),
        &Add<RobberDeathWish>(root, 8, Alarm::Buzzer),
        &Add<RobberDeathWish>(root, 9, Alarm::Buzzer),
    };
    root.Add<HeistsManager>([&](HeistsManager &manager) {
        for (SceneObject *robbery : robberies)
            manager.heists.push_back({.robberHeist = *robbery});
    });
}

}

static const SingleplayerPart part{20, MakeHeists};

}
