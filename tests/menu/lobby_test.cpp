/*
 * Leads a client into the lobby of a local server with team balance on, and checks how the lobby
 * takes a full side, a refusal, an outdated character and a silent server. SetUp goes as far as
 * the choice of sides; the tests then tap or call the lobby and read its rows, keys and loading
 * sign. They share the client singleton and the server object, which a test may silence.
 */
#include "content/whole_game.h"

#include "content/tour/online.h"
#include "content/tour/road.h"
#include "core/player_data.h"
#include "engine/ui.h"
#include "menu/team_lobby.h"
#include "multiplayer/mp_client.h"
#include "services/bare_client.h"
#include "services/game_server.h"

using namespace game;

namespace {

class LobbyTest : public WholeGame {
protected:
    void SetUp() override {
        server = &content::NewOnline<services::GameServer>("Game server");
        server->info.teamBalance = true;
        PassFrame(); // it listens
        MPClient::Instance->ConnectToServer(
            "127.0.0.1", services::GameServer::Port, 24, 1, services::GameServer::Transport);
        tour.WaitUntil("the lobby", 120, [&] { return tour.Shows("Join the cops") && !content::Loading(); });
        tour.Wait(1);
    }
    // Doesn't check for null: it may be called from the lobby's appearance until the city is
    // reached, where teamLobby is gone.
    static TeamLobby &Lobby() { return *MPClient::Instance->teamLobby; }
    content::Tour tour{{}};
    services::GameServer *server = nullptr;
};

}

TEST_F(LobbyTest, TheFullerSideIsClosedAndARefusalGivesTheKeysBack) {
    constexpr int Crowd = 4; // more than the other side may have
    for (int i = 0; i < Crowd; i++) {
        auto &robber = content::NewOnline<services::BareClient>("Other player");
        tour.WaitUntil("another player", 10, [&] { return robber.number > 0; });
        robber.Spawn(Zero, 0);
    }
    tour.Wait(1);
    EXPECT_EQ(Lobby().robberRows.size(), std::size_t(Crowd));
    EXPECT_EQ(Lobby().robbersJoinButton.text->Text(), "FULL");
    EXPECT_FALSE(Lobby().robbersJoinButton.button->usable);

    // The robbers' key is unusable by now, so the handler is called directly. Until the refusal
    // comes back, the cops' key is locked too.
    Lobby().OnTeamSelected(Number(Team::Robbers)); // a moment before he saw that
    EXPECT_FALSE(Lobby().copsJoinButton.button->usable);
    EXPECT_TRUE(Lobby().loadingUI->IsEnabled());
    tour.Wait(1);
    EXPECT_TRUE(Lobby().copsJoinButton.button->usable);
    EXPECT_FALSE(Lobby().loadingUI->IsEnabled());

    PlayerData::Instance->SetCurrentMpCharacter(Number(Team::Cops), 99); // it is no longer there
    tour.Tap("Join the cops");
    tour.WaitUntil("the characters", 20, [&] { return tour.Shows("Play"); });
    EXPECT_EQ(Lobby().currentCharacter, 0);
    tour.Wait(2.2f);
    tour.Tap("Previous character");
    tour.Wait(1);
    // From 0 one step back wraps round: with five characters it would lead to 4.
    const int last = static_cast<int>(Lobby().selectionCharacters.size()) - 1;
    EXPECT_EQ(Lobby().currentCharacter, last);
    tour.Tap("Play");
    tour.WaitUntil("the city", 120, content::InCity);
    EXPECT_EQ(PlayerData::Instance->GetCurrentMpCharacter(Number(Team::Cops)), last) << "it is offered first next time";
    EXPECT_FALSE(MPClient::Instance->teamLobby);
}

TEST_F(LobbyTest, WhoHearsNothingFromTheServerMayChooseAgain) {
    server->quiet = true;
    tour.Tap("Join the cops");
    // The lobby has to give up waiting within this time, so that the same tap works again.
    tour.Wait(11);
    server->quiet = false;
    tour.Tap("Join the cops");
    tour.WaitUntil("the characters", 20, [&] { return tour.Shows("Play"); });
}
