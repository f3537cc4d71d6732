#include "support/world.h"

#include "content/scenes/kit.h"

namespace content {

class KitTest : public World {};

TEST_F(KitTest, APageGrowsAndShrinksWithItsRows) {
    SceneObject &box = kit::Box(kit::Layer(Scenes::Main(), "layer", 1), "Page", 300);
    kit::List &list = kit::Column(box, "Rows").Add<kit::List>();
    list.make = [](SceneObject &rows) -> SceneObject & { return kit::Across(rows, "Row"); };
    const auto heightWith = [&](int count) {
        list.Show(count, [](SceneObject &, int) {});
        PassFrame();
        return box.Need<UiRect>().Size().y;
    };
    const float three = heightWith(3);
    EXPECT_FLOAT_EQ(heightWith(5), three + 2 * kit::Row);
    EXPECT_FLOAT_EQ(heightWith(3), three);
}

}
