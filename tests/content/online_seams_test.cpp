#include "content/whole_game.h"

#include "content/tour/online.h"
#include "content/tour/road.h"
#include "core/game_manager.h"
#include "engine/input.h"
#include "engine/text.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/commands.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "ui/game_screen.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"
#include "ui/players_list_dialog.h"
#include "ui/stats_ui.h"

#include <stdexcept>

using namespace content;
using namespace game;
using services::BareClient, services::GameServer;

namespace {

Tour fingers{""};
GameServer *server = nullptr;
BareClient *other = nullptr;

bool Try(const char *control) {
    try {
        fingers.Tap(control);
        fingers.Wait(0.2f);
        return true;
    } catch (const std::runtime_error &) {
        return false;
    }
}
PlayerController &Player() { return *PlayerController::Instance; }
bool Lives() { return Player().playerCharacterInfo->IsAlive() && GameManager::Instance->playerReady(); }

void OpenList() { Try("Small map"), Try("Players"); }
void OpenInformation() {
    OpenList();
    PlayersListDialog &list = *PlayersDialogs::Instance->playersListDialog;
    for (std::size_t i = 0; i < list.rows.Count(); ++i)
        if (list.rows[i].selectId == other->number) list.rows[i].PlayerSelected();
}

struct Doing {
    const char *what;
    void (*begin)();
};
const Doing doings[]{
    {"he chats", [] { Try("Chat"), Try("Chat text"); }},
    {"he reads who is there", OpenList},
    {"he looks at somebody", OpenInformation},
    {"he reports somebody", [] { OpenInformation(), Try("Report player"), Try("Report text"); }},
    {"he blocks somebody", [] { OpenInformation(), Try("Block player"); }},
    {"he looks for supplies", [] { Try("Small map"), Try("Rewards"); }},
    {"somebody wants to be his friend",
        [] {
            other->Command(client_command::Friendship, MPClient::Instance->myPlayerId, client_command::AsksFriendship);
            fingers.Wait(1.5f);
            Try("Small map"), Try("Requests");
        }},
};

struct Incident {
    const char *what;
    void (*happen)();
};
const Incident incidents[]{
    {"nothing happens", [] {}},
    {"a taser hits him", [] { Player().StartTaserOnPlayer(1); }},
    {"he is put elsewhere", [] { GameManager::Instance->TeleportPlayer(player::Place(), false); }},
    {"he dies", [] { Player().playerCharacterInfo->health->TakeDamage(500, Zero, nullptr, true); }},
    {"the other leaves",
        [] {
            other->Leave();
            fingers.Wait(0.5f);
            other->Object().Destroy();
            other = &NewOnline<BareClient>("other");
        }},
};

/// Which layers of the game show: all or none.
std::string Shown() {
    const Canvases &all = Player().canvases;
    std::string shown;
    if (all.FirstPersonView->IsEnabled() || all.ThirdPersonView->IsEnabled()) shown += "controls ";
    if (StatsUI::Instance->statsShown) shown += "statistics ";
    if (MapUIManager::Instance->MiniMapActive()) shown += "map ";
    if (MultiplayerUI::Instance->IsVisible()) shown += "chat ";
    return shown;
}

class OnlineSeamsTest : public WholeGame {};

}

/// Whatever is open, anything may happen: nothing lies over it, and a little later he plays on with all that he had.
TEST_F(OnlineSeamsTest, WhatIsOpenClosesAndTheGameIsBack) {
    server = &NewOnline<GameServer>("server");
    const Stretch street = StretchNear({168, 4.2f, 262});
    JoinServer(fingers, street.At(0, 7), street.Heading() - 90);
    other = &NewOnline<BareClient>("other");
    fingers.WaitUntil("another player", 10, [] { return other->number > 0; });
    const std::string all = "controls statistics map chat ";
    ASSERT_EQ(Shown(), all);
    for (const Doing &doing : doings)
        for (const Incident &incident : incidents) {
            const std::string story = std::string(doing.what) + ", and " + incident.what;
            doing.begin();
            const bool covered = GameScreen::Covered();
            EXPECT_EQ(covered, &doing != doings) << story;
            incident.happen();
            for (int i = 0; i < 10; ++i) {
                fingers.Wait(0.2f);
                EXPECT_TRUE(!GameScreen::Covered() || Shown().empty()) << story << ": " << Shown();
            }
            fingers.WaitUntil("his life", 60, Lives);
            for (const char *way : {"Chat", "Close players", "Close information", "Cancel", "Close information",
                     "Close supplies", "Close dialog", "Close map"})
                if ((way != std::string("Chat") || MultiplayerUI::Instance->ChatOpen())) Try(way);
            fingers.Wait(0.5f);
            EXPECT_EQ(Shown(), all) << story;
            EXPECT_TRUE(Input::IsEnabled()) << story;
            EXPECT_FALSE(PlayersDialogs::Instance->canvasPlayersList->IsEnabled()) << story;
            fingers.WaitUntil("the other", 10, [] { return other->number > 0; });
        }
    OpenInformation();
    server->HangUp();
    fingers.WaitUntil("the news", 20, [] { return fingers.Shows("OK"); });
    fingers.Tap("OK"); // above whatever is open
    fingers.WaitUntil("the menu", 60, InMenu);
}
