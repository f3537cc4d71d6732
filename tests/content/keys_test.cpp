/*
 * Looks through the buttons of the menu and the city for ones that do nothing, can't be reached
 * from a keyboard or are open to touch when they should be covered. Nothing is pressed: the tests
 * read listeners, key names and child objects, or ask where a finger could touch. The same search
 * runs in the menu and again in the city, because each has its own buttons.
 */
#include "content/whole_game.h"
#include "core/items.h"
#include "engine/ui.h"
#include "engine/ui_frame.h"
#include "menu/hold_to_load.h"
#include "ui/control_info.h"
#include "ui/dialogs_ui.h"
#include "ui/game_screen.h"
#include "ui/map_ui_manager.h"
#include "ui/vehicle_siren_ui.h"
#include "weapons/weapon_shop.h"
#include "weapons/weaps_manager.h"

using namespace game;

namespace {

// Joins the names from the root down, as in "Menu/Page/Ok", so that a failure tells equal names
// apart and whole branches can be excused by their beginning.
std::string WayTo(const SceneObject &object) {
    const SceneObject *above = object.Parent();
    return (above ? WayTo(*above) + "/" : "") + object.Name();
}

void EveryKeyIsHeard() {
    for (const Button *button : Scenes::Main().All<Button>()) {
        // A button that is held instead of pressed may have no listener of its own, as HoldToLoad
        // handles it.
        if (!button->Pressed.Empty() || button->Get<HoldToLoad>()) continue;
        const std::string way = WayTo(button->Object());
        // Dragged, covered by the whole small map's key, and the pattern of which colours are made
        const bool isNone =
            way.starts_with("Controls editor") || way.starts_with("Small map") || way.ends_with("Swatch");
        EXPECT_TRUE(isNone) << "nobody hears " << way;
    }
}

}

TEST_F(WholeGame, NoKeyIsDead) {
    EveryKeyIsHeard();
    ToCity(Team::Robbers);
    EveryKeyIsHeard();
    for (const CoversGame *dialog : Scenes::Main().All<CoversGame>())
        EXPECT_TRUE(std::ranges::any_of(dialog->Object().AllBelow<Button>(),
            [](const Button *button) { return std::ranges::count(button->keys, "Escape") > 0; }))
            << "Esc does not lead out of " << WayTo(dialog->Object());
    // Gathers what a desk player must drive by keys: the controls except look pads, and the
    // buttons on both siren panels. Each needs a child named "Key".
    std::vector<const Component *> driven;
    for (const ControlInfo *control : Scenes::Main().All<ControlInfo>())
        if (!control->isLookpad) driven.push_back(control);
    for (const VehicleSirenUI *siren : Scenes::Main().All<VehicleSirenUI>())
        for (const auto &panel : {siren->policeSirenPanel.panel, siren->ambulanceSirenPanel.panel})
            std::ranges::copy(panel->AllBelow<Button>(), std::back_inserter(driven));
    for (const Component *control : driven)
        EXPECT_TRUE(control->Object().Find("Key")) << "at a desk nothing presses " << WayTo(control->Object());
}

TEST_F(WholeGame, AQuestionKeepsFingersFromThePageBehindIt) {
    ToCity(Team::Robbers);
    WeapsManager &weapons = *WeapsManager::Instance;
    // A frame passes first, so that a page or question opened just before is in place. No place to
    // touch means that something covers the key.
    const auto reaches = [](const SceneObject &key) {
        PassFrame();
        return PlaceToTouch(key).has_value();
    };
    const auto ask = [] { DialogsUI::Instance->ShowSmallDialog("You don't have enough money!", "Ok", ""); };
    weapons.ShowWeapsMenu();
    weapons.ShowWeapsShop();
    const SceneObject &medKit = weapons.weapsShopPanel->GetWeaponShopInfo(item::MedKit)->Object();
    EXPECT_TRUE(reaches(medKit));
    ask();
    EXPECT_FALSE(reaches(medKit)) << "he pays for what lies behind the question";
    weapons.HideWeapsMenu();
    // This time the question comes up without the shop behind it, and the small map has to stay
    // within reach.
    ask();
    EXPECT_TRUE(reaches(*MapUIManager::Instance->miniMapMask->Object().Parent())) << "he can't leave a pump";
}
