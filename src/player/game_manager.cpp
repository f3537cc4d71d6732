/*
 * Takes the player through spawning, death and return, alone or online. SpawnPlayer places and
 * resets him at once and starts the Spawn routine, which waits for ground and characters and sets
 * ready near its end. A death while ready starts the Death routine, which counts down on the death
 * screen and leads back to SpawnPlayer, unless the screen has been hidden or a revive is awaited.
 * Meanwhile the frame update handles drowning, buttons, the current mode and adverts.
 */
#include "player/game_manager.h"

#include "admin/movie_camera.h"
#include "ads/ads_consent.h"
#include "ads/custom_ads_manager.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "core/game_controller.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/random.h"
#include "engine/rehearsal.h"
#include "engine/time.h"
#include "heists/mp_businesses.h"
#include "heists/mp_heists.h"
#include "menu/loading_screen.h"
#include "menu/menu_button.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/multi_player_characters.h"
#include "multiplayer/multiplayer.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_camera_look.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "ui/dialogs_ui.h"
#include "ui/floating_shops.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "ui/players_dialogs.h"
#include "ui/stats_ui.h"
#include "ui/underwater_ui.h"
#include "ui/weaps_stats_ui.h"
#include "weapons/weaps_manager.h"
#include "world/map_streamer.h"
#include "world/scene_streamer.h"
#include "world/sky_manager.h"

namespace game {

namespace {

constexpr float HazardInterval = 0.2f, SafeAfterSpawn = 10; // seconds
constexpr float GroundSearch = 10;                          // metres below the player
constexpr int GroundTries = 10;                             // seconds until another spawn point is tried

int RandomStart(const std::vector<Ref<SceneObject>> &points) {
    return Random::Shared().Below(static_cast<int>(points.size()));
}
// The cursor may run past the end: with 5 points, 7 gives 7 % 5 = 2. The list needs at least one
// point, as a remainder by zero is undefined.
SceneObject &PointAt(const std::vector<Ref<SceneObject>> &points, int cursor) {
    return *points.at(static_cast<std::size_t>(cursor) % points.size());
}

}

void GameManager::OnCreated() {
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
}

void GameManager::OnStart() {
    playerCharacterInfo->health->OnDeath.Add(this, &GameManager::OnPlayerDeath);
    Time::SetTargetFrameRate(Setting(BoolSetting::Fps) ? 30 : 300);
    Environment::Get().detailed = Setting(BoolSetting::HighGraphics);
    spawnCount = 0;
    // Each team starts at a random point; from there the cursor moves on by one with each spawn
    // that uses it.
    robberSpawnCursor = RandomStart(robberSpawns);
    copSpawnCursor = RandomStart(copSpawns);
    if (Setting(BoolSetting::LowGraphics) && specularityLight) specularityLight->SetEnabled(false);
    if (Online())
        Multiplayer::Instance->SetEnabled(true);
    else if (Alone())
        Singleplayer::Instance->SetEnabled(true);
    // VehicleCollider is in both masks, so a vehicle is a target and an obstacle at once.
    explosionTargetMask = Bits(layer::Character, layer::VehicleCollider);
    explosionBlockMask = Bits(layer::VehicleCollider, layer::Default, layer::InteriorCollider, layer::Terrain);
    if (Online() || Alone())
        Scenes::LoadInBackground(Online() ? "MultiplayerOnly" : "SingleplayerOnly", LoadMode::OnTop);
    if (GameController::Instance->adsConsent) GameController::Instance->adsConsent->NeedConsent();
}

void GameManager::OnFrame() {
    CheckHazards();
    UpdateButtons();
    if (Alone())
        Singleplayer::Instance->SingleplayerUpdate();
    else if (Online())
        Multiplayer::Instance->MultiplayerUpdate();
    UpdateInterstitials();
}

/// Whoever is too deep in the water drowns; armour does not help.
void GameManager::CheckHazards() {
    // At 20 a check, five checks add up to 100, which takes about a second on foot; at 10 a check
    // in a vehicle it takes about two.
    if (Time::Now() - lastHazardCheckTime <= HazardInterval) return;
    lastHazardCheckTime = Time::Now();
    if (playerPosition && !playerPosition->IsFrozen() && playerCharacterInfo->IsAlive()) {
        float damage = 0;
        if (playerCharacterInfo->InVehicle()) {
            const SceneObject *seat = playerCharacterInfo->GetVehicleSeatTransform();
            if (seat && seat->Position().y < drowning::Seated) damage = 10;
        } else if (playerPosition->position().y < drowning::OnFoot && !MovieCamera::Filming() && !PlayerInInterior()) {
            damage = 20;
        }
        if (damage > 0) playerCharacterInfo->health->TakeDamage(damage, Zero, nullptr, true);
    }
    // Stands outside the player's own conditions, so the other characters are still checked when
    // he is dead or frozen, at the same interval.
    if (Alone()) SinglePlayerCharacters::Instance->WaterDamage();
}

void GameManager::UpdateButtons() {
    buttonCount = static_cast<int>(uiFPButtons.size());
    for (buttonIndex = 0; buttonIndex < buttonCount;) {
        // Taken anew in each round, since erasing invalidates iterators. After an erase the index
        // stays, because the next button has moved into the gap: in A, empty, B, the B lands at
        // index 1 and is updated next.
        const auto button = uiFPButtons.begin() + buttonIndex;
        if (*button) {
            (*button)->ButtonUpdate();
            ++buttonIndex;
        } else {
            uiFPButtons.erase(button);
            --buttonCount;
        }
    }
}

// Teams

void GameManager::SetupPlayer() {
    // Whatever is not the number for cops becomes robbers, including the -1 that stands for no
    // choice.
    SetPlayerTeam(GameController::Instance->tmpTeam == Number(Team::Cops) ? Team::Cops : Team::Robbers);
}

void GameManager::SetPlayerTeam(Team team) {
    // Set before SpawnPlayer, which picks the spawn list by it.
    playerTeam = team;
    Tell(&StatsUI::HideStats);
    if (Alone())
        Singleplayer::Instance->SetPlayerTeam(team);
    else if (Online())
        Multiplayer::Instance->SetPlayerTeam(team);
    SpawnPlayer(true);
}

void GameManager::ChangePlayerTeam() {
    playerController->TogglePlayerControllable(false, true, false);
    if (Alone()) {
        Singleplayer::Instance->ChangePlayerTeam();
        // SetPlayerTeam also respawns him, so the mode has to finish its own change before this
        // call. Online the rest is left to Multiplayer.
        SetPlayerTeam(playerTeam == Team::Cops ? Team::Robbers : Team::Cops);
    } else if (Online() && GameController::Instance->tmpTeam != -1 && GameController::Instance->tmpCharacter != -1) {
        Multiplayer::Instance->ChangePlayerTeam();
    }
}

// Spawning

void GameManager::SetNextSpawn(Vec3 position, Vec3 rotation) {
    nextSpawnPosition = position;
    nextSpawnRotation = rotation;
}

// Holds a single listener: a later call replaces an earlier one that has not been told yet.
void GameManager::WaitForPlayerRespawn(SceneObject *object) { respawnListener = object; }

// Looks at the cursor without moving it. A place given to SetNextSpawn and the change of police
// station in PlaceAtSpawn are not taken into account.
Vec3 GameManager::GetNextPlayerSpawn() const {
    return playerTeam == Team::Robbers ? PointAt(robberSpawns, robberSpawnCursor).Position()
                                       : PointAt(copSpawns, copSpawnCursor).Position();
}

void GameManager::PlaceAtSpawn() {
    // Zero means that no place was set, so the exact origin cannot be asked for. Clearing both
    // values makes the place serve one spawn, after which the cursors count again.
    if (nextSpawnPosition != Zero) {
        playerPosition->SetPlayerPosition(nextSpawnPosition, nextSpawnRotation, false, false);
        nextSpawnPosition = nextSpawnRotation = Zero;
        return;
    }
    const SceneObject *point = nullptr;
    if (playerTeam == Team::Robbers) {
        point = &PointAt(robberSpawns, robberSpawnCursor++);
    } else {
        // The first two points lie at the police stations: one that is being robbed leaves its place to the other.
        int index = copSpawnCursor++ % static_cast<int>(copSpawns.size());
        if (Online() && MPHeists::Instance && index < 2) {
            const bool robbed[] = {MPHeists::Instance->mpDeathWishHeistA->InProgress(),
                MPHeists::Instance->mpDeathWishHeistB->InProgress()};
            // With the cursor at 0 and only the first station robbed, index becomes 1.
            if (robbed[index]) index = 1 - index;
            // By now index points to the other station if the first choice was robbed, so this
            // holds only when both are being robbed.
            if (robbed[index]) skipRespawnAdvert = true;
        }
        point = &PointAt(copSpawns, index);
    }
    playerPosition->SetPlayerPosition(point->Position(), point->Angles(), false, false);
}

void GameManager::SpawnPlayer(bool autoStart) {
    // Held back together with the block triggers while he is moved; Spawn turns both on again
    // after its wait for ground.
    playerPosition->UpdatePosition(false);
    Tell(&MapStreamer::EnableBlockTriggers, false);
    // Lies in the future, so the difference in CheckHazards stays negative and no drowning damage
    // comes for about ten seconds.
    lastHazardCheckTime = Time::Now() + SafeAfterSpawn;
    PlaceAtSpawn();

    // Must be asked before the state is overwritten below, or he would never be taken out of the
    // vehicle.
    if (playerController->playerState == PlayerState::InVehicle) playerController->RemoveFromVehicle(false);
    playerController->playerState = PlayerState::OnFoot;
    Tell(&MPVehiclesStreamer::HurryStreamOut); // before the street beneath them goes
    playerController->ToggleHeadColliders(false);
    playerController->ResetInputs();
    playerController->weaponBeforeTaser = 0;
    playerController->fP_CameraLook->rotationY = 0; // not into the sky, where his last shots have pushed it

    Tell(&DeathUI::HideDeathScreen);
    Tell(&UnderwaterUI::HideUnderwaterEffect);
    Tell(&ObjectivesUI::HideAll);
    Tell(&FloatingShopsCanvas::HideAll);
    Tell(&WeapsStatsUI::HideHouseHeistButton);
    Tell(&CustomAdsManager::HideBannerAd);

    // Until Spawn sets it again, OnPlayerDeath ignores any death.
    ready = false;
    GameController::Instance->loading->ShowLoadingScreen();
    Tell(&SceneStreamer::Stream, true);
    // Ends a spawn still under way, so that two routines do not move and release the same player.
    spawnRoutine.Stop();
    Start(spawnRoutine, Spawn(autoStart));
    SetPlayerHealth(100, 100);
    playerCharacterInfo->health->drugged = 0;
    if (Alone()) SkyManager::Instance->SetTime(static_cast<float>(Random::Shared().Inclusive(1, 22)), false);
}

/// Waits behind the loading screen until the city stands around the player, then lets him go.
Routine GameManager::Spawn(bool autoStart) {
    playerController->TurnPlayerOffCompletely();
    co_await Seconds(1);
    // Without these layers a body, a vehicle or the water surface cannot pass for ground.
    constexpr LayerMask ground = AllLayers & ~Bits(layer::Character, layer::Water, layer::Vehicle);
    std::vector<Vec3> tried;
    for (int tries = 0;;) {
        const bool streamed = SceneStreamer::Instance->IsReady();
        if (streamed && Physics::Ray(playerPosition->position(), -Up, GroundSearch, ground)) break;
        // Counts only looks made while the streamer is ready, so slow loading uses up no tries.
        // Ten misses, a second apart, lead to another point with a fresh count; when none is left
        // the spawn goes on where he stands.
        if (streamed && ++tries >= GroundTries) {
            if (!TryNextGround(tried)) break;
            tries = 0;
        }
        co_await Seconds(1);
    }

    Tell(&MapStreamer::EnableBlockTriggers, true);
    playerController->SetPlayerInterior(nullptr);
    Tell(&MapStreamer::ShowAllNear);
    playerPosition->UpdatePosition(true);
    if (Alone()) {
        Singleplayer::Instance->ClearWantedLevel(false, true);
        SinglePlayerCharacters::Instance->RespawnPlayerCharacters(playerPosition->GetPlayerPosition());
        SinglePlayerCharacters::Instance->playerEnemies.clear();
        while (!SinglePlayerCharacters::Instance->CharactersReady())
            co_await NextFrame();
    } else if (Online()) {
        MultiPlayerCharacters::Instance->RespawnPlayerCharacter(playerPosition->GetPlayerPosition());
        while (!MultiPlayerCharacters::Instance->CharacterReady())
            co_await NextFrame();
    }

    // spawnCount rises only at the end of a spawn with autoStart, so heist spawns before the first
    // of those still count as 0 here.
    if (spawnCount == 0) Rehearsal::Begin(); // people and cars have come since
    while (Rehearsal::Running())
        co_await NextFrame();
    Rehearsal::End();

    SetPlayerHealth(100, 100); // his body, too, which has been begun anew
    // The listener is cleared before the message goes out, so a handler that registers again is
    // not wiped.
    if (respawnListener) std::exchange(respawnListener, nullptr)->Send("OnPlayerRespawned");
    playerController->weapsManager->OnRespawn();
    playerController->SafeTaserStop();
    playerController->PlayAnimation(OtherAnimation::None);
    // Without autoStart he stays without control, and the game screen and the loading screen are
    // left to the caller; RespawnForHeist gives back control and the game screen in step 4.
    if (autoStart) {
        if (Alone()) Singleplayer::Instance->ResumeSingleplayer();
        playerController->TogglePlayerControllable(true, false, false);
        ShowGameScreen();
        co_await Seconds(0.25f);
        GameController::Instance->loading->HideLoadingScreen();
    } else {
        playerController->DisablePlayerView();
    }
    if (!playerCharacterInfo->IsAlive()) { // hit behind the loading screen
        SetPlayerHealth(100, 100);
        playerCharacterInfo->TriggerRevive();
    }
    Tell(&SceneStreamer::ReleaseMemory);
    // Follows the check for a death behind the loading screen with no wait in between. A wait
    // there would let a death slip past both that check and OnPlayerDeath.
    ready = true;
    if (Online()) Multiplayer::Instance->OnSpawned();
    if (autoStart) {
        ++spawnCount;
        ShowRespawnAdvert();
    }
    GameController::Instance->StopMainMenuMusic();
}

/// A piece of the city may never come: then the nearest spawn point that has not been tried serves.
bool GameManager::TryNextGround(std::vector<Vec3> &tried) {
    const Vec3 here = playerPosition->position();
    // His position is noted, not the spawn point, so a place from SetNextSpawn is covered too. The
    // comparison below therefore allows a distance of less than one metre.
    tried.push_back(here);
    const SceneObject *nearest = nullptr;
    for (const Ref<SceneObject> &point : playerTeam == Team::Robbers ? robberSpawns : copSpawns) {
        const bool old = std::any_of(
            tried.begin(), tried.end(), [&](Vec3 place) { return SquaredDistance(place, point->Position()) < 1; });
        // Measured from where he stands now, so after a second failure the search goes on from the
        // second point, not from the first.
        if (!old && (!nearest || SquaredDistance(here, point->Position()) < SquaredDistance(here, nearest->Position())))
            nearest = point.Get();
    }
    Log::Warning("No ground below the spawn point at ({:.0f}, {:.0f}); {}", here.x, here.z,
        nearest ? "another one is taken" : "no other is left");
    if (nearest) playerPosition->SetPlayerPosition(nearest->Position(), nearest->Angles(), false, false);
    return nearest != nullptr;
}

void GameManager::ShowGameScreen() {
    Tell(&MapUIManager::ShowMiniMap);
    Tell(&StatsUI::ShowStats);
    Tell(&MultiplayerUI::ShowMultiplayerUI);
}

void GameManager::HideGameScreen() {
    Tell(&DialogsUI::HideAllDialogs);
    Tell(&PlayersDialogs::HideAdminPanel, false);
    if (MapUIManager::Instance) {
        MapUIManager::Instance->HideMiniMap();
        MapUIManager::Instance->HideBigMap(false);
    }
    Tell(&StatsUI::HideStats);
    Tell(&MultiplayerUI::HideMultiplayerUI);
    if (Online()) Tell(&ObjectivesUI::HideHoldButton);
}

// Death and return

void GameManager::OnPlayerDeath() {
    if (!ready) return; // behind the loading screen: he will stand there unharmed
    if (MovieCamera::Filming()) playerController->ToggleMovieCamera(false); // he dies in his own body
    HideGameScreen();
    Tell(&ObjectivesUI::HideNotification);
    playerController->TogglePlayerControllable(false, true, true);
    playerCharacterInfo->health->drugged = 0;
    // Has to be visible before the Death routine runs, because that routine ends as soon as it
    // finds the screen hidden.
    Tell(&DeathUI::ShowDeathScreen, 0);
    GameController::Instance->PlayAudio(GameController::GameSound::DeathSound, 1);
    deathRoutine.Stop();
    Start(deathRoutine, Death());
}

Routine GameManager::Death() {
    float waiting = 0;
    if (Alone()) {
        const bool nobodyLeft = SinglePlayerCharacters::Instance->AvailableForControlCount() == 0;
        // With no other character to take over there is nothing to choose, so the wait drops from
        // 16 to 6 seconds and the respawn button is switched off.
        waiting = nobodyLeft ? 6 : 16;
        if (DeathUI::Instance && DeathUI::Instance->respawnButton)
            DeathUI::Instance->respawnButton->SetInteractable(!nobodyLeft);
        if (nobodyLeft && CustomAdsManager::Instance) CustomAdsManager::Instance->ShowInterstitialAd(3);
    } else if (Online()) {
        waiting = 8;
        Tell(&CustomAdsManager::ShowInterstitialAd, 4);
    }
    for (float elapsed = 0; elapsed < waiting;) {
        elapsed += Time::Delta();
        co_await NextFrame();
        // Without a death screen the time still runs, and the respawn comes at the end.
        if (!DeathUI::Instance) continue;
        if (!DeathUI::Instance->DeathScreenVisible()) co_return; // he is back already
        DeathUI::Instance->ShowDeathScreen(elapsed);
        // The choice of characters appears after the first second, so it is given 15 of the 16
        // seconds.
        if (Alone() && elapsed > 1) DeathUI::Instance->ShowDeathScreenCharacters(waiting - 1);
    }
    // The routine ends here without a respawn; the way back is then a call to RevivePlayer or
    // RespawnNow from elsewhere.
    if (Online() && MPClient::Instance->ShouldWaitForRevive()) co_return;
    RespawnNow();
}

void GameManager::RespawnNow() {
    // The pause is lifted in Spawn, which resumes single-player when autoStart is true, as it is
    // here.
    if (Alone())
        Singleplayer::Instance->PauseSingleplayer();
    else if (Online())
        Multiplayer::Instance->AfterPlayerDeath();
    SpawnPlayer(true);
}

// Brings him back where he fell, without a new spawn or a loading screen. Hiding the death screen
// also ends a Death routine that is still counting.
void GameManager::RevivePlayer() {
    if (DeathUI::Instance && !DeathUI::Instance->DeathScreenVisible()) return; // help came after he chose to respawn
    playerController->ToggleHeadColliders(false);
    playerController->ResetInputs();
    Tell(&DeathUI::HideDeathScreen);
    Tell(&ObjectivesUI::HideAll);
    // He returns with full health but no armour, whereas a spawn gives 100 of both.
    SetPlayerHealth(100, 0);
    playerCharacterInfo->TriggerRevive(); // his body gets up with him
    playerController->TogglePlayerControllable(true, false, false);
    ShowGameScreen();
    if (Online() && StatsUI::Instance) StatsUI::Instance->ShowHeistMoney();
    Tell(&CustomAdsManager::HideBannerAd);
}

// Steps 0, 1 and 4 act and other numbers do nothing. Step 0 spawns without autoStart, so Spawn
// resumes nothing and gives no control; steps 1 and 4 do that.
void GameManager::RespawnForHeist(int step) {
    if (step == 0) {
        Tell(&Singleplayer::PauseSingleplayer);
        playerController->TogglePlayerControllable(false, true, false);
        SpawnPlayer(false);
    } else if (step == 1) {
        Tell(&Singleplayer::ResumeSingleplayer);
    } else if (step == 4) {
        playerController->TogglePlayerControllable(true, false, false);
        ShowGameScreen();
    }
}

void GameManager::SetPlayerHealth(float health, float armour) {
    // -1 means that no armour value is given, while 0 is passed on as an amount, as RevivePlayer
    // does.
    if (armour == -1)
        playerCharacterInfo->health->SetHealth(health);
    else
        playerCharacterInfo->health->SetHealth(health, armour);
}

void GameManager::SetPlayerArmour(float armour) { playerCharacterInfo->health->SetArmour(armour); }

// Alone the wanted level decides, online the time left; in neither mode he is not wanted.
bool GameManager::IsPlayerWanted() const {
    if (Alone()) return player::WantedLevel() != 0;
    return Online() && Multiplayer::Instance->wantedTimeLeft > 0;
}

}
