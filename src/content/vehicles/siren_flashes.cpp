/*
 * Drives the siren lamps of a standing vehicle: FlashSirens switches them on once, then a
 * component resizes their flares in every frame.
 */
#include "content/vehicles/siren_flashes.h"

#include "engine/graphics.h"
#include "engine/time.h"

namespace content {

namespace {

/// All shine all the time and flash in turn.
class Flashes : public Component {
public:
    std::vector<Ref<Flare>> lamps; // the first half on the left

private:
    void OnFrame() override {
        const float beat = std::fmod(Time::Now(), 0.9f);
        for (std::size_t i = 0; i < lamps.size(); ++i) {
            const bool left = i < lamps.size() / 2;
            // Left shines from 0 to 0.45 s, right from there to 0.9. Each half flashes three
            // times: 0.1 s large, 0.05 s small.
            lamps[i]->size = (beat < 0.45f) == left && std::fmod(beat, 0.15f) < 0.1f ? 1.9f : 0.8f;
        }
    }
};

}

void FlashSirens(const VehicleTree &tree) {
    tree.root.Add<Flashes>([&](Flashes &flashes) {
        for (SceneObject *lamp : tree.sirenLights) {
            lamp->SetActive(true);
            flashes.lamps.emplace_back(*lamp->GetBelow<Flare>());
        }
    });
}

}
