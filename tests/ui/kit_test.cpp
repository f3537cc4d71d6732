/*
 * Checks that a box from the interface kit takes its height from the rows that are shown in it.
 */
#include "support/world.h"

#include "content/scenes/kit.h"

namespace content {

class KitTest : public World {};

TEST_F(KitTest, APageGrowsAndShrinksWithItsRows) {
    SceneObject &box = kit::Box(kit::Layer(Scenes::Main(), "layer", 1), "Page", 300);
    SceneObject &list = kit::Column(box, "Rows");
    std::vector<SceneObject *> rows;
    for (int i = 0; i < 5; ++i)
        rows.push_back(&kit::Across(list, "Row"));
    // Shows the first `count` of the five rows and hides the others. The size is read after a
    // frame, in which the layout catches up.
    const auto heightWith = [&](std::size_t count) {
        for (std::size_t i = 0; i < rows.size(); ++i)
            rows[i]->SetActive(i < count);
        PassFrame();
        return box.Need<UiRect>().Size().y;
    };
    const float three = heightWith(3);
    EXPECT_FLOAT_EQ(heightWith(5), three + 2 * kit::Row);
    EXPECT_FLOAT_EQ(heightWith(3), three);
}

}
