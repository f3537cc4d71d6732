/*
 * Picks the moments for interstitials, banners and rewarded videos from the state of the game.
 * UpdateInterstitials runs from the frame update and limits itself by time, while the respawn and
 * heist methods are called at their own events; they share the timestamps on CustomAdsManager. For
 * rewarded videos, RewardsVideoAvailable answers whether one can be offered, and GiveReward
 * changes the timers and reports to the server.
 */
#include "core/game_controller.h"
#include "player/game_manager.h"

#include "admin/movie_camera.h"
#include "ads/custom_ads_manager.h"
#include "characters/single_player_characters.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/client_commands.h"
#include "player/character_info.h"
#include "player/the_player.h"

// When adverts may appear, and what a watched video gives. The advert service only loads and shows them.
namespace game {

namespace {

constexpr float CheckInterval = 300, FirstAfter = 900, NextAfter = 59940; // seconds

}

void GameManager::UpdateInterstitials() {
    CustomAdsManager *adverts = CustomAdsManager::Instance.Get();
    // The body runs at most once in 300 seconds, because the time is taken anew on each pass,
    // whether or not an advert follows.
    if (!adverts || Time::Now() - adverts->ensureInterstitialReadyTime <= CheckInterval) return;
    adverts->ensureInterstitialReadyTime = Time::Now();

    const bool alone = GameController::Instance->isSingleplayer;
    const bool privateServer =
        GameController::Instance->isMultiplayer && MPClient::Instance->serverInfo.serverType == ServerType::Private;
    if (alone || privateServer) {
        // A last time of 0 means none has been shown yet. At 1000 seconds the first may come, as
        // 1000 > 900; if it is recorded at 1000, the next has to wait until after 60940.
        bool may =
            Time::Now() - adverts->lastInterstitialTime > (adverts->lastInterstitialTime == 0 ? FirstAfter : NextAfter);
        if (alone) {
            // A cop counts as busy while he has enemies, a robber while he is wanted, so no advert
            // breaks into a chase.
            const bool hunted =
                SinglePlayerCharacters::Instance && !SinglePlayerCharacters::Instance->playerEnemies.empty();
            may = may && !(playerTeam == Team::Cops ? hunted : IsPlayerWanted());
        }
        const bool filming = !alone && MovieCamera::Filming();
        if (may && !filming) adverts->ShowInterstitialAd(0.5f);
    }
    // Asked for even when nothing was shown, and also on servers that are not private, where this
    // method shows none itself.
    adverts->RequestInterstitialAd(30);
}

void GameManager::ShowRespawnAdvert() {
    if (CustomAdsManager *adverts = CustomAdsManager::Instance.Get()) {
        const bool longAgo =
            adverts->lastInterstitialTime == 0 || Time::Now() - adverts->lastInterstitialTime > CheckInterval;
        // Spawn raises spawnCount before calling this, so 1 is the first spawn and passes without
        // an advert.
        if (spawnCount > 1 && !skipRespawnAdvert && longAgo) adverts->ShowInterstitialAd(0);
        adverts->RequestInterstitialAd(20);
    }
    // PlaceAtSpawn sets the flag for one respawn; clearing it here, even without an advert
    // manager, keeps it from reaching the next.
    skipRespawnAdvert = false;
}

void GameManager::OnCopHeistTimeoutAds() {
    if (!CustomAdsManager::Instance) return;
    CustomAdsManager::Instance->ShowInterstitialAd(4);
    CustomAdsManager::Instance->RequestInterstitialAd(60);
}

bool GameController::CanViewBannerAd() {
    if (!isMultiplayer || !Multiplayer::Instance || !Multiplayer::Instance->isSpawned || !GameManager::Instance)
        return false;
    const CharacterInfo &player = *GameManager::Instance->playerCharacterInfo;
    return (player.InVehicle() && player.GetVehicleSeat() > 0) || !player.IsAlive();
}

bool GameController::RewardsVideoAvailable() {
    if (!isMultiplayer || !Multiplayer::Instance || !Multiplayer::Instance->isSpawned) return false;
    // The request below sets delayRewardsVideo, so after one at 100 seconds the answer stays false
    // until 160, even if the video has loaded sooner.
    if (Time::Now() - delayRewardsVideo < 60 || !MPClient::Instance->IsConnected()) return false;
    const MPPlayerStats *stats = PlayerData::Instance->multiplayerStats.get();
    if (!MPClient::Instance->serverInfo.allowRewardedAds || !stats || !stats->HasRewardReady(Number(player::Team())))
        return false;
    CustomAdsManager *adverts = CustomAdsManager::Instance.Get();
    if (!adverts) return false;
    if (adverts->RewardedAvailable()) return true;
    if (Time::Now() - adverts->lastRewardedRequest > 60) {
        adverts->RequestRewardedAd();
        delayRewardsVideo = Time::Now();
    }
    return false;
}

/// Shortens the waiting for the team's timed rewards and tells the server by how much each.
void GameController::GiveReward() {
    if (!MPClient::Instance->IsConnected() || !GameManager::Instance || !PlayerData::Instance->multiplayerStats) return;
    MPPlayerStats &stats = *PlayerData::Instance->multiplayerStats;
    const int team = Number(player::Team()), now = MPClient::Instance->currentMsTimestamp();
    stats.AdjustRewardEntries(now);
    // The leading 1 keeps zeros at the front: claims of 0, 2 and 1 give 10, 102 and 1021. A
    // definition of the other team adds a 0, so each digit's place matches its index. An int has
    // room for nine such digits.
    int digits = 1;
    const auto &definitions = TimedRewardDefinitions::All();
    for (int i = 0; i < static_cast<int>(definitions.size()); ++i) {
        const TimedRewardDefinition &definition = definitions[static_cast<std::size_t>(i)];
        int claims = 0;
        if (team == 0 ? definition.forRobbers : definition.forCops) {
            const int remaining = stats.GetRewardProgress(team, i);
            // With HasReward true, a remaining value of 200 gives 1 claim and 300 gives none,
            // which leaves the entry alone. With it false, 40 gives 1 and 5 gives 2.
            claims = stats.HasReward(team, i) ? (remaining <= 240 ? 1 : 0) : remaining >= 11 ? 1 : 2;
            if (claims > 0) {
                stats.AddRewardClaimState(team, i, claims);
                stats.SetRewardProgress(team, i, now + remaining / 4);
            }
        }
        digits = digits * 10 + claims;
    }
    stats.AdjustRewardEntries(now);
    MPClient::Instance->SendClientMessage(client_command::WatchedVideo, 1, digits);
}

}
