/*
 * Leads from the start into the main menu and from there into the city, and fades the menu music
 * in and out. The public methods check and set state at once, then start a routine that does the
 * slow part over many frames behind the loading screen. Each kind of work has its own handle,
 * which tells whether a load is under way or lets a fade be replaced by the next one. The
 * musicPlaying flag ties the fades to the methods that ask for them.
 */
#include "core/game_controller.h"

#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/rehearsal.h"
#include "engine/scene.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "menu/loading_screen.h"
#include "menu/main_menu.h"
#include "menu/main_menu_characters.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "world/halloween_decorations.h"
#include "world/scene_streamer.h"

namespace game {

namespace {

constexpr float MenuFrameRate = 300, FadeSpeed = 0.5f; // volume a second

/// A load is held back until it is complete, then allowed to come alive.
bool Arrived(SceneLoad &load) {
    // The loading loops call this once a frame, so Allow may be repeated until the load reports
    // that it is done.
    if (load.Progress() >= 0.9f) load.Allow(true);
    return load.Done();
}

}

void GameController::OnCreated() {
    // A scene that brings a second controller must not replace the first, which holds the running
    // routines and the chosen team.
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
    Object().SurviveSceneChanges();
}

void GameController::OnStart() {
    mainMenuLoadedTimes = 0;
    loading->ShowLoadingScreen();
    Start(startRoutine, StartUp());
    FillBadWords();
}

// Scenes

Routine GameController::StartUp() {
    co_await NextFrame();
    SceneLoad load = Scenes::LoadInBackground("CharacterGeneratorRuntime", LoadMode::Only, false);
    while (!Arrived(load))
        co_await NextFrame();
    LoadMainMenu();
}

void GameController::LoadMainMenu() {
    if (menuRoutine.Running()) return; // it is on its way
    // This has to happen before the scene changes, while the game manager that knows the team
    // still exists.
    if (GameManager::Instance && PlayerData::Instance) PlayerData::Instance->UpdateWeaponsData(Number(player::Team()));
    Time::SetTargetFrameRate(MenuFrameRate);
    Environment::Get().detailed = Setting(BoolSetting::HighGraphics);
    EndOldHolidays();
    loading->ShowLoadingScreen();
    Start(menuRoutine, ToMainMenu());
}

Routine GameController::ToMainMenu() {
    co_await NextFrame();
    SceneLoad load = Scenes::LoadInBackground("MainMenu", LoadMode::Only, false);
    if (Ref<SceneStreamer> city = SceneStreamer::Instance) { // all of it at once would stop the loading screen
        city->ReduceSceneDistance();
        city->scenesPerFrame = static_cast<int>(city->scenes.size());
        // The menu load is not allowed to finish during this loop, because Arrived is first called
        // after it. The body waits a frame before the first look at the list, and city is tested
        // again each time since the object may be gone after a wait.
        do
            co_await NextFrame();
        while (city && !city->unloadingScenes.empty());
    }
    while (!Arrived(load))
        co_await NextFrame();
    Rehearsal::Begin();
    MainMenu::Instance->characters->CreatePlayerCharacters();
    // Both conditions must hold before the loading screen goes: the characters are ready and the
    // rehearsal has run out.
    while (!MainMenu::Instance->characters->CharactersReady() || Rehearsal::Running())
        co_await NextFrame();
    MainMenu::Instance->characters->ShowCharacters();
    Rehearsal::End();
    co_await NextFrame(); // the first picture of a scene takes longest
    loading->HideLoadingScreen();
    MainMenu::Instance->ManualStart();
    // The stored volume is a percentage: 50 becomes 0.5.
    Sound::SetVolume(static_cast<float>(PlayerData::Instance->audioVolume) / 100);
    PlayAudio(GameSound::MainMenu, 1);
}

void GameController::LoadSingleplayer(int team) {
    if (cityRoutine.Running()) return;
    isSingleplayer = true;
    isMultiplayer = false;
    // Kept here because this object outlives the scene change and the city can read the choice
    // afterwards.
    tmpTeam = team;
    EndOldHolidays();
    loading->ShowLoadingScreen();
    Start(cityRoutine, ToCity());
}

/// The city's own game manager takes over from there.
Routine GameController::ToCity() {
    co_await NextFrame();
    SceneLoad load = Scenes::LoadInBackground("CityMainScene", LoadMode::Only, false);
    while (!Arrived(load))
        co_await NextFrame();
    if (load.Failed()) LoadMainMenu();
    Rehearsal::Begin();
}

void GameController::ReduceSceneDistance() {
    if (!SceneStreamer::Instance) return;
    SceneStreamer::Instance->ReduceSceneDistance();
    Log::Info("Scenes distance reduced");
}

void GameController::UnloadHouseInteriorsScene() { Tell(&SceneStreamer::ForceUnloadHouseInteriors); }

// Music and sounds

void GameController::PlayAudio(GameSound sound, float volume) {
    if (sound == GameSound::MainMenu) {
        if (!Setting(BoolSetting::Music)) return;
        // Fades in both directions share one handle. Two of them at once would pull the volume
        // against each other.
        musicRoutine.Stop(); // it may still be fading out
        Start(musicRoutine, FadeInMusic(volume));
        return;
    }
    if (!Setting(BoolSetting::Sound)) return;
    soundsAudioSource->SetEnabled(true);
    // The list has no entry for the menu music, so numbers shift down by one: DeathSound, 1, plays
    // entry 0. MainMenu has returned above, otherwise its 0 would wrap to a huge index.
    const auto clip = static_cast<std::size_t>(sound) - 1;
    // The volume passed in counts for BlindSound; the other sounds play at full volume.
    if (clip < audioList.size() && audioList[clip])
        soundsAudioSource->PlayOnce(audioList[clip], sound == GameSound::BlindSound ? volume : 1);
}

Routine GameController::FadeInMusic(float volume) {
    musicAudioSource->SetEnabled(true);
    musicAudioSource->volume = 0;
    musicAudioSource->loop = true;
    musicAudioSource->clip = mainMenuMusic;
    musicAudioSource->Play();
    // Set when the fade begins, so a stop or a reduction asked for during the fade still takes
    // effect.
    musicPlaying = true;
    while (musicAudioSource->volume < volume) {
        // At half a unit a second, a fade from silence to 1 takes about two seconds whatever the
        // frame rate.
        musicAudioSource->volume += FadeSpeed * Time::Delta();
        co_await NextFrame();
    }
    // The last step may overshoot, so the exact target is set at the end.
    musicAudioSource->volume = volume;
}

void GameController::StopMainMenuMusic() {
    if (!musicPlaying) return;
    musicRoutine.Stop();
    Start(musicRoutine, FadeOutMusic(0, true));
}

void GameController::ReduceMainMenuMusic(float minValue) {
    if (!musicPlaying) return;
    musicRoutine.Stop();
    Start(musicRoutine, FadeOutMusic(minValue, false));
}

Routine GameController::FadeOutMusic(float lowest, bool stop) {
    // The loop counts in its own variable, which may drop below zero, while the source gets the
    // clamped value. Music that is already at or below the target is left as it is.
    for (float volume = musicAudioSource->volume; volume > lowest;) {
        volume -= FadeSpeed * Time::Delta();
        musicAudioSource->volume = std::max(volume, 0.0f);
        co_await NextFrame();
    }
    // Music that was merely reduced is still playing, so musicPlaying stays on and a later stop
    // can end it.
    if (!stop) co_return;
    musicAudioSource->Stop();
    musicAudioSource->volume = 1;
    musicPlaying = false;
}

void GameController::MuteMusic(bool mute) {
    musicAudioSource->mute = mute;
    // Music that was started and then muted simply becomes audible again. A new start is needed
    // when none is playing, and it waits for the menu if the loading screen is up.
    if (!mute && !musicPlaying && !loading->IsShown()) PlayAudio(GameSound::MainMenu, 1);
}

}
