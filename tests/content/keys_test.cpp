#include "content/whole_game.h"
#include "engine/ui.h"
#include "menu/hold_to_load.h"
#include "ui/game_screen.h"

using namespace game;

namespace {

std::string WayTo(const SceneObject &object) {
    const SceneObject *above = object.Parent();
    return (above ? WayTo(*above) + "/" : "") + object.Name();
}

void EveryKeyIsHeard() {
    for (const Button *button : Scenes::Main().All<Button>()) {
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
}
