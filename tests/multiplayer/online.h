/*
 * Sets up the client side of a multiplayer game by hand: controller, dialog, player data and
 * client, each on an object that survives scene changes. Serve() and Invite() add the other side
 * when a test wants it, and everything advances only as the test lets frames pass.
 */
#pragma once

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/settings.h"
#include "engine/ui.h"
#include "menu/main_dialog.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "support/world.h"

namespace game {

/// A client without a city, and a game server in the same program.
class OnlineTest : public World {
protected:
    OnlineTest() {
        // The change to the city finds a scene of this name that builds nothing.
        Scenes::Register("CityMainScene", [](Scene &) {});
        controller = &New("controller").Add<GameController>();
        controller->SetEnabled(false); // no scenes to go through
        controller->Object().Add<GameColors>();
        controller->mainDialog = dialog = &controller->Object().Add<MainDialog>();
        dialog->SetEnabled(false);
        dialog->layer = New("layer");
        dialog->dialog = ui::NewRect(*dialog->layer, "dialog", {0.5f, 0.5f}, {0, 0}, {0, 0});
        dialog->reviewDialog = dialog->layer->AddChild("review");
        for (Ref<Label> *label : {&dialog->titleText, &dialog->messageText, &dialog->buttonText})
            *label = ui::NewLabel(*dialog->layer, "text", {0.5f, 0.5f}, {0, 0}, {0, 0}, "", 12);
        // Hidden at first, so Told() stays empty until a message is shown.
        dialog->layer->SetActive(false);
        player = &New("progress").Add<PlayerData>();
        client = &New("client").Add<MPClient>();
    }

    /// Outlives the change to the city.
    static SceneObject &New(const char *name) {
        SceneObject &object = SceneObject::New(name);
        object.SurviveSceneChanges();
        return object;
    }
    // Let a frame pass before connecting. Tests reach the server through the pointer kept here,
    // which is null until this call.
    services::GameServer &Serve() { return *(server = &New("server").Add<services::GameServer>()); }
    void Connect(int port = services::GameServer::Port) {
        client->ConnectToServer("127.0.0.1", port, 24, 1, services::GameServer::Transport);
    }
    // For tests that start with a joined client. It enters first and so has number 1, and the next
    // guest gets 2. A failed ASSERT leaves Join(), not the test that called it.
    void Join() {
        Serve();
        PassFrame(); // it listens
        Connect();
        Pass(1);
        ASSERT_EQ(client->myPlayerId, 1);
    }
    services::BareClient &Invite(const std::string &name) {
        return New("guest").Add<services::BareClient>([&](services::BareClient &one) { one.name = name; });
    }
    /// What the player was told last; empty when nothing.
    std::string Told() const { return dialog->IsActive() ? dialog->titleText->Text() : ""; }

    GameController *controller = nullptr;
    MainDialog *dialog = nullptr;
    PlayerData *player = nullptr;
    MPClient *client = nullptr;
    services::GameServer *server = nullptr;
};

}
