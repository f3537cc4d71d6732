/*
 * Stops drawing the root canvases below a given order and remembers them for `Show`.
 */
#include "ui/hidden_layers.h"

#include "engine/scene.h"
#include "engine/ui.h"

namespace game {

void HiddenLayers::HideBelow(int order, const std::vector<const Canvas *> &kept) {
    for (const Scene *scene : Scenes::All()) {
        for (const SceneObject *root : scene->Roots()) {
            Canvas *layer = root->Get<Canvas>();
            // Layers already out of the picture are not noted, so `Show` doesn't bring up what
            // somebody else had hidden.
            if (!layer || !layer->drawn || layer->order >= order) continue;
            if (std::find(kept.begin(), kept.end(), layer) != kept.end()) continue;
            layer->drawn = false;
            hidden.emplace_back(layer);
        }
    }
}

void HiddenLayers::Show() {
    for (const Ref<Canvas> &layer : hidden)
        if (layer) layer->drawn = true;
    hidden.clear();
}

}
