/*
 * Measures what a thousand labels cost the interface in a frame when none, one or all of them
 * change, and what a touch costs among them. The same labels serve throughout, and the cases run
 * from the cheapest to the dearest.
 */
#include "benchmarks/benchmark.h"

#include "engine/app.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "engine/ui.h"

using namespace engine;

BENCHMARK("interface: a thousand labels") {
    const EmptyWorld world(true);
    SceneObject &canvas = ui::NewCanvas("canvas", nullptr, 0);
    std::vector<Label *> labels;
    for (int i = 0; i < 1000; i++) {
        // Ten columns and a hundred rows; label 999 is at 760, 439.6. The rows are closer than the
        // labels are high, so they overlap.
        const Vec2 place(40 + i % 10 * 80, 4 + i / 10 * 4.4f);
        labels.push_back(
            &ui::NewLabel(canvas, "label", {0, 0}, place, {80, 10}, "<color=yellow>Player</color> " + ToText(i), 8));
    }
    // The first update has all the new labels to deal with, so it is kept out of the measurement.
    phase::UpdateInterface();
    Report("unchanged, a frame", Median(50, [] { phase::UpdateInterface(); }), "ms");
    int changes = 0;
    Report("one changes, a frame",
        Median(50,
            [&] {
                // The last digit differs from the one before in each run, so the text really
                // changes.
                labels[500]->SetText("Player " + ToText(++changes % 10));
                phase::UpdateInterface();
            }),
        "ms");
    Report("all change, a frame",
        Median(20,
            [&] {
                changes++;
                for (Label *label : labels)
                    label->SetText("<b>Robber</b> " + ToText(changes % 10));
                phase::UpdateInterface();
            }),
        "ms");
    Report("to touch something",
        Median(50,
            [] {
                Input::FingerDown(0, {640, 360});
                Input::FingerUp(0);
            }) /
            2,
        "ms");
}
