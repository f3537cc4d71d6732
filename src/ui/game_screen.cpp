/*
 * Keeps the set of those who cover the game. Each newcomer hides what lies beneath, and only when
 * the last has gone is it shown again.
 */
#include "ui/game_screen.h"

#include "engine/holders.h"
#include "player/character_info.h"
#include "player/player_controller.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/stats_ui.h"

namespace game {

namespace {

Holders &Covers() {
    // Never destroyed, so components that close at the very end can still uncover.
    static auto &covers = *new Holders;
    return covers;
}

}

bool GameScreen::Covered() { return Covers().Any(); }

void GameScreen::Cover(const Component &by) {
    Covers().Add(by);
    Tell(&PlayerController::HideControlsCanvases);
    Tell(&StatsUI::HideStats);
    Tell(&MapUIManager::HideMiniMap);
    Tell(&MultiplayerUI::HideMultiplayerUI);
}

void GameScreen::Uncover(const Component &by, bool show) {
    // Without this, someone who never covered the game could bring the controls back.
    if (!Covers().Has(by)) return;
    Covers().Remove(by);
    PlayerController *player = PlayerController::Instance.Get();
    if (!show || Covered() || !player || !player->IsActiveAndEnabled()) return; // the whole game may be closing
    player->ShowControlsCanvases();
    if (!player->playerCharacterInfo->IsAlive()) return; // the rest comes back with him
    Tell(&StatsUI::ShowStats);
    Tell(&MapUIManager::ShowMiniMap);
    Tell(&MultiplayerUI::ShowMultiplayerUI);
}

}
