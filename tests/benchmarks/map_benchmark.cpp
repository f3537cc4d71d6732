/*
 * Measures what the small map costs in a frame when the player and eighty icons on it move at
 * once. The world, the map and the icons are made first and the jobs waited for, so that the timed
 * part holds only new positions, the map's own frame hook and the interface phase, not a whole
 * frame.
 */
#include "benchmarks/benchmark.h"

#include "content/scenes/screen.h"
#include "engine/app.h"
#include "engine/jobs.h"
#include "support/stand_ins.h"
#include "ui/map_ui_manager.h"

using namespace content;

BENCHMARK("map: eighty people on the small map") {
    const EmptyWorld world(true);
    AddStandIns();
    GameScene game{Scenes::ForNew()};
    MakeMap(game);
    MapUIManager &map = *MapUIManager::Instance;
    SceneObject &player = SceneObject::New("player");
    map.playerPosition = player;
    Jobs::WaitForAll();
    App::RunFrame(0.02f);
    map.ShowMiniMap();
    for (int i = 0; i < 80; ++i)
        map.CreateMPlayerIcon(1, colors::Blue, 0.5f);
    map.ShowObjective({900, 3, 0}, colors::Blue);
    float turned = 0;
    Report("all move and the map turns, a frame",
        Median(200,
            [&] {
                turned += 3;
                player.SetPose({turned, 3, 0}, FromAngles(0, turned, 0));
                // A loose grid that travels with the player: person 10 lies at x = turned + 20 -
                // 80 and z = -30.
                for (int i = 0; i < 80; ++i)
                    map.SetMPlayerPosition(i,
                        {turned + static_cast<float>(i % 9) * 20 - 80, 3, static_cast<float>(i) - 40}, true, true,
                        false);
                static_cast<Component &>(map).OnFrame();
                phase::UpdateInterface();
            }),
        "ms");
}
