#include "content/scenes/game_scene.h"

#include "content/sounds/menu_music.h"
#include "content/sounds/world_sounds.h"
#include "core/addressables_manager.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/production_error_log.h"
#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/sound.h"
#include "engine/ui.h"
#include "menu/loading_screen.h"
#include "multiplayer/mp_client.h"

namespace content {

namespace {

/// Covers everything while scenes change.
LoadingScreen& MakeLoadingScreen(SceneObject& controller)
{
    SceneObject& canvas = ui::NewCanvas("Loading screen", &controller, 1000);
    UiRect& background = ui::NewImage(canvas, "Night", {0.5f, 0.5f}, {0, 0}, {0, 0}, {0.05f, 0.07f, 0.13f}).Object().Need<UiRect>();
    background.Fill();
    SceneObject& view = background.Object();

    // A skyline with lit windows, the city that is about to appear
    for (int i = 0; i < 24; ++i) {
        const float height = 40 + static_cast<float>((i * 73) % 97), width = 34;
        Image& tower = ui::NewImage(view, "Tower", {0.5f, 0}, {(static_cast<float>(i) - 11.5f) * (width + 2), height / 2}, {width, height}, {0.09f, 0.12f, 0.21f});
        for (int window = 0; window < 9; ++window) {
            if ((i * 31 + window * 17) % 5 > 1) continue;
            ui::NewImage(tower.Object(), "Window", {0.5f, 1}, {static_cast<float>(window % 3 - 1) * 9, -10 - static_cast<float>(window / 3) * 11}, {4, 5}, {1, 0.82f, 0.42f, 0.9f});
        }
    }
    Label& title = ui::NewLabel(view, "Title", {0.5f, 0.5f}, {0, 60}, {700, 90}, "TARVELLO", 72);
    title.bold = true;
    ui::NewLabel(view, "Text", {0.5f, 0.5f}, {0, 4}, {500, 30}, "Loading …", 20, Label::Align::Middle, {0.75f, 0.8f, 0.9f});

    LoadingScreen& screen = canvas.Add<LoadingScreen>();
    screen.view = view;
    return screen;
}

SoundSource& MakeSource(SceneObject& parent, const char* name)
{
    SoundSource& source = parent.AddChild(name).Add<SoundSource>();
    source.placed = 0;
    return source;
}

/// Music is computed beside the game. Whoever opens the menu sooner hears it as soon as it is there.
void MakeSounds(GameController& controller)
{
    if (!App::Options().sound) return;
    const auto music = std::make_shared<ClipPtr>();
    const auto sounds = std::make_shared<std::vector<ClipPtr>>();
    Jobs::Run([=] {
        *sounds = {WorldSounds::Death(), WorldSounds::MissionComplete(Team::Cops), WorldSounds::MissionComplete(Team::Robbers), WorldSounds::Blinded()};
        *music = MakeMenuMusic();
    }, [=, game = Ref(controller)] {
        if (!game) return;
        game->audioList = *sounds;
        game->mainMenuMusic = *music;
        if (!game->musicPlaying) return;
        game->musicAudioSource->clip = *music;
        game->musicAudioSource->Play();
    });
}

}

void BuildStartScene(Scene& scene)
{
    SceneObject::New("Player data", nullptr, &scene).Add<PlayerData>();
    SceneObject::New("Assets", nullptr, &scene).Add<AddressablesManager>();

    SceneObject& controller = SceneObject::New("Game controller", nullptr, &scene);
    controller.Add<MPClient>();
    controller.Add<ProductionErrorLog>();
    controller.Add<GameColors>();
    GameController& game = controller.Add<GameController>();
    game.loading = MakeLoadingScreen(controller);
    game.musicAudioSource = MakeSource(controller, "Music");
    game.soundsAudioSource = MakeSource(controller, "Sounds");
    game.mainDialog = controller.Add<MainDialog>();
    MakeSounds(game);
}

}
