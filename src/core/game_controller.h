#pragma once

#include "core/game.h"

namespace game {

class AdsConsent;
class LoadingScreen;
class MainDialog;

/// Carries the player from the start through the menu into a game and back. One instance, which survives every scene
/// change.
class GameController : public Component {
public:
    enum class GameSound : int {
        MainMenu = 0,
        DeathSound = 1,
        copsMissionComplete = 2,
        robbersMissionComplete = 3,
        BlindSound = 4
    };

    static inline Ref<GameController> Instance;

    // Set with the scene
    Ref<LoadingScreen> loading;
    Ref<AdsConsent> adsConsent;
    Ref<MainDialog> mainDialog;
    Ref<SoundSource> musicAudioSource, soundsAudioSource;
    ClipPtr mainMenuMusic;
    std::vector<ClipPtr> audioList; // death, cops' mission complete, robbers' mission complete, blinding

    int mainMenuLoadedTimes = 0;
    bool isSingleplayer = false, isMultiplayer = false; // both off in the menu
    bool musicPlaying = false;
    int tmpTeam = -1, tmpCharacter = -1; // chosen for the next game, -1 none
    std::vector<std::string> badWords;
    float delayRewardsVideo = 0; // time of the last rewarded video asked for

    // The way through the scenes
    void LoadMainMenu();
    void LoadSingleplayer(int team);
    void ReduceSceneDistance();
    void UnloadHouseInteriorsScene();

    // Music and sounds
    void PlayAudio(GameSound sound, float volume);
    void StopMainMenuMusic();
    void ReduceMainMenuMusic(float minValue);
    void MuteMusic(bool mute);
    bool PlayingMusic() const { return musicPlaying; }

    // Words, numbers and levels as the whole game shows them
    bool BadWordFilter(const std::string &text) const;
    static std::string TimeToString(int seconds, bool spaced);
    static std::string TimeToStringFull(int seconds);
    static std::string ShortMoney(int amount, int decimals);
    static std::string ShortMoney(const std::string &amount, int decimals);
    static int ClanTrophies(int a, int b);
    static int ClanTrophies(const std::string &a, const std::string &b);
    static int GetLevelFromStats(int stats, int firstStep, int stepIncrease, int startLevel);
    static void GetStatsForNextLevel(int stats, int &remaining, float &progress, int firstStep, int stepIncrease);
    static int WeapSortIndex(int weapon);

    // Adverts
    bool CanViewBannerAd();
    bool RewardsVideoAvailable();
    void GiveReward();

private:
    void OnCreated() override;
    void OnStart() override;
    void FillBadWords();
    Routine StartUp();
    Routine ToMainMenu();
    Routine ToCity();
    Routine FadeInMusic(float volume);
    Routine FadeOutMusic(float lowest, bool stop);

    RoutineHandle startRoutine, menuRoutine, cityRoutine, musicRoutine;
};

/// How the game is played at present; neither in the menu.
inline bool Alone() { return GameController::Instance && GameController::Instance->isSingleplayer; }
inline bool Online() { return GameController::Instance && GameController::Instance->isMultiplayer; }

}
