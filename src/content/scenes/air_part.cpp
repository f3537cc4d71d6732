/*
 * Plays five looping sounds around the player and shapes the scene only through their volumes. A
 * few times a second one component samples the ground, the sky and the people nearby, and writes
 * the volume each sound should have into a shared array. Every frame it moves the real volumes
 * towards that array, so a change is heard as a slow blend.
 */
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "content/city/city.h"
#include "content/scenes/game_scene.h"
#include "content/sounds/street_sounds.h"
#include "content/sounds/voices.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "world/sky_manager.h"

/// What is heard when nothing happens: the distant city, the sea near its shores, birds by day, crickets on lawns at
/// night, and people who talk.
namespace content {

namespace {

class QuietAir : public Component {
public:
    // The order is a contract: the clips in MakeAir and the list assigned to wanted in LookAround
    // are matched to it by position alone.
    enum Kind { City, Sea, Crickets, Birds, People, Count };
    std::array<Ref<SoundSource>, Count> sources;

private:
    void OnFrame() override {
        constexpr float Often = 0.4f, Slowly = 1.2f; // seconds; a second for a change to be complete
        if (Time::Now() >= nextLook) {
            nextLook = Time::Now() + Often;
            LookAround();
        }
        for (std::size_t i = 0; i < Count; ++i) {
            SoundSource &source = *sources[i];
            // The step is linear: a change from 0 to 1 takes 1.2 seconds, one from 0.4 to 0 takes
            // 0.4.
            source.volume = MoveTowards(source.volume, wanted[i], Time::Delta() / Slowly);
            source.mute = !Setting(BoolSetting::Sound);
        }
    }

    void LookAround() {
        // Without a player the last wanted volumes stay as they are.
        if (!PlayerPosition::Instance) return;
        const Vec3 ears = player::Place();
        const city::City &town = city::TheCity();
        constexpr std::array<float, 4> Rings{6, 20, 45, 80};
        constexpr int Directions = 8;
        float sea = 0, green = 0;
        for (std::size_t ring = 0; ring < Rings.size(); ++ring)
            for (int i = 0; i < Directions; ++i) {
                const Vec3 way = FromAngles(0, 360.0f * static_cast<float>(i) / Directions, 0) * Forward * Rings[ring];
                const city::Ground *ground = town.GroundAt({ears.x + way.x, ears.z + way.z});
                // A point without ground counts as sea. The nearest ring that has one decides: 1
                // at 6 metres, then 0.72, 0.44 and 0.16 at 80.
                if (!ground) sea = std::max(sea, 1 - static_cast<float>(ring) * 0.28f);
                if (ground && ring < 2 &&
                    (ground->surface == city::Surface::Grass || ground->surface == city::Surface::Woods))
                    green += 1.0f / (2 * Directions);
            }
        const float open = Environment::Get().outdoors > 0.5f ? 1 : 0.3f; // walls keep most of it out
        const bool night = SkyManager::Instance && SkyManager::Instance->LightsOn();
        constexpr float InStreets = 0.35f; // birds, against those of a park
        // Birds lose twice behind walls: with green at 0.5 they get 0.675 outdoors, but 0.3 * 0.3
        // of that indoors, about 0.06.
        wanted = {open, sea * open, night ? green * open : 0, night ? 0 : Lerp(InStreets, 1, green) * open * open,
            open < 1 ? 0 : Talk(ears)};
    }

    /// Nobody chats beside somebody who is afraid.
    static float Talk(Vec3 ears) {
        constexpr float Near = 14, Crowd = 8, Most = 0.4f; // metres, people
        if (!ActorsManager::Instance) return 0;
        float people = 0;
        for (const Ref<AICharacter> &one : ActorsManager::Instance->activePeds) {
            if (!one || Distance(one->Position(), ears) > Near) continue;
            // Comes after the test of distance, so a frightened person farther than 14 metres away
            // silences nobody.
            if (one->IsPedAlerted()) return 0;
            ++people;
        }
        // One person alone has nobody to talk to. Two give 0.1, four give 0.2, and from eight on
        // it stays at 0.4.
        return people < 2 ? 0 : Most * std::min(people / Crowd, 1.0f);
    }

    std::array<float, Count> wanted{};
    float nextLook = 0;
};

void MakeAir(GameScene &game) {
    SceneObject &object = SceneObject::New("Quiet air", nullptr, &game.scene);
    QuietAir &air = object.Add<QuietAir>();
    const std::array<ClipPtr, QuietAir::Count> clips{StreetSounds::CityAir(), StreetSounds::Surf(),
        StreetSounds::Crickets(), StreetSounds::Birds(), Voices::Murmur()};
    for (std::size_t i = 0; i < clips.size(); ++i)
        air.sources[i] = object.Add<SoundSource>([&](SoundSource &source) {
            source.clip = clips[i];
            source.loop = source.playOnStart = true;
            source.placed = 0;
            source.volume = 0;
        });
}

const ScenePart part{66, MakeAir};

}

}
