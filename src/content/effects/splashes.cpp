/*
 * Watches the heights of the player, the crew, the people about and the spawned vehicles at each
 * step, and throws up water where one passes from above height 0 to 0 or below. The splashes are
 * six copies made at the start and used in turn, so a seventh within two seconds takes over the
 * oldest.
 */
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "content/effects/effects.h"
#include "content/scenes/game_scene.h"
#include "engine/time.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "world/small_components.h"

#include <map>

namespace content {

namespace {

/// Water flies up wherever somebody or a vehicle falls into the sea.
class Splashes : public Component {
    void OnCreated() override {
        for (Ref<SelfDisable> &splash : pool)
            splash = effects::Impact("Water").Copy(&Object()).Get<SelfDisable>();
    }

    void OnStep() override {
        // Takes the last step's heights and leaves an empty map, so whoever is gone or far up is
        // forgotten. The pointers serve as keys and are never followed.
        std::map<const SceneObject *, float> before = std::exchange(heights, {});
        const auto watch = [&](const SceneObject &one, float halfLength = 0) {
            constexpr float Near = 2.5f;               // metres above the water
            // A fall from 0.05 to -0.05 m in a step of 0.02 s is 5 m/s and splashes.
            constexpr float Slowest = 2, Fastest = 60; // metres a second: faster ones were put there
            const Vec3 place = one.Position();
            if (place.y > Near || !one.IsActiveInTree()) return;
            heights[&one] = place.y;
            const auto was = before.find(&one);
            // Seen for the first time or already under: no crossing, no splash.
            if (was == before.end() || was->second <= 0 || place.y > 0) return;
            const float speed = (was->second - place.y) / Time::Step;
            if (speed < Slowest || speed > Fastest) return;
            // A vehicle gets three, in the middle and 1.6 m before and behind; a person's zero
            // length ends the loop after one.
            for (const float along : {0.0f, halfLength, -halfLength}) {
                const Vec3 at = place + one.ForwardAxis() * along;
                pool[next]->Spawn({at.x, 0, at.z}, Lasts);
                next = (next + 1) % std::size(pool);
                if (halfLength == 0) break;
            }
        };
        watch(*PlayerController::Instance->Player);
        if (const SinglePlayerCharacters *crew = SinglePlayerCharacters::Instance.Get())
            for (const Ref<Player3RDCharacter> &member : crew->playerCharacters)
                watch(member->characterInfo->Object());
        if (const ActorsManager *others = ActorsManager::Instance.Get())
            for (const Ref<AICharacter> &person : others->activePeds)
                if (person) watch(person->Object());
        for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
            if (entry->vehicleInfo) watch(entry->vehicleInfo->Object(), 1.6f);
    }

    static constexpr float Lasts = 2; // seconds
    Ref<SelfDisable> pool[6];
    std::size_t next = 0;
    std::map<const SceneObject *, float> heights; // of whoever is near the water
};

void MakeSplashes(GameScene &game) { SceneObject::New("Splashes", nullptr, &game.scene).Add<Splashes>(); }

const ScenePart part{69, MakeSplashes};

}

}
