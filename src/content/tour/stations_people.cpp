/*
 * Takes the player through everything two simulated clients can do with him on a server.
 * MeetPeople starts the server, joins it, brings in both clients and hands them to Talk and then
 * Befriend; afterwards it takes supplies and clears up. The steps share the screen, so each has to
 * leave its dialogs closed for the next one's taps to find their buttons. Results are judged
 * partly by pictures and partly by checks on what a client heard or on the relation stored in the
 * player list.
 */
#include "content/tour/online.h"
#include "content/tour/road.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/scene.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "player/game_manager.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"
#include "ui/players_list_dialog.h"
#include "ui/rewards_dialog.h"
#include "world/sky_manager.h"

/// Talking to the other players of a server, and what one can do with them.
namespace content {

using namespace game;
using services::BareClient, services::GameServer;

namespace {

constexpr Vec3 Quarter{168, 4.2f, 262};

// Goes through the focused input: the tap must give the field focus, and without a focused input
// the text would have nowhere to go, hence the throw. It does not submit, so callers can picture
// or abandon the text.
void Type(Tour &tour, const char *field, const char *text) {
    tour.Tap(field);
    TextInput *input = TextInput::Focused();
    if (!input) throw std::runtime_error(std::string("nothing is typed into ") + field);
    input->Type(text);
    tour.Wait(0.3f);
}

// Both clients must already have their numbers, since the death messages at the end use them. The
// chat is open between the two taps on its key and closed again on return.
void Talk(Tour &tour, BareClient &joris, BareClient &amina) {
    tour.Picture("street", "the chat is closed");
    joris.Say("bank in two minutes?");
    tour.Wait(0.2f);
    // The markup tag tests whether a player can change how his line is drawn on other screens.
    amina.Say("<size=900>I am large");
    tour.Wait(2.2f);
    joris.Say("\u0E2A\u0E27\u0E31\u0E2A\u0E14\u0E35 \u0645\u0631\u062D\u0628\u0627");
    tour.Wait(0.5f);
    tour.Picture("latest", "what they say fades after a while");
    tour.Tap("Chat");
    Type(tour, "Chat text", "somebody needs drills?");
    tour.Picture("chat", "he writes to all");
    TextInput::Focused()->Submit();
    tour.Wait(0.5f);
    // Looks at the newest line only, so nobody else may speak between the submit and this check.
    // The test for empty comes first because back() needs an element.
    Expect(!joris.heard.empty() && joris.heard.back() == "somebody needs drills?", "they don't hear him");
    // Follows the first message after about 0.8 seconds of waiting (0.5 here, 0.3 in Type), soon
    // enough to count as spam.
    Type(tour, "Chat text", "me again");
    TextInput::Focused()->Submit();
    tour.Wait(0.3f);
    tour.Picture("spam", "he is told off");
    Type(tour, "Chat text", "half a sen");
    // Counted while the unfinished text is still in the field; if closing the chat sent it, the
    // count would grow by one.
    const std::size_t heard = joris.heard.size();
    tour.Tap("Chat");
    tour.Wait(0.5f);
    Expect(joris.heard.size() == heard, "half a sentence was sent");
    Tell(&MultiplayerUI::AddDeathMessage, joris.number, 2, amina.number);
    Tell(&MultiplayerUI::AddDeathMessage, amina.number, 11, joris.number);
    tour.Wait(0.2f);
    tour.Picture("deaths", "who killed whom");
}

/// Rows have one name: the tour gives this one his own.
void TapPlayer(Tour &tour, int number) {
    PlayersListDialog &list = *PlayersDialogs::Instance->playersListDialog;
    for (std::size_t i = 0; i < list.rows.Count(); ++i) {
        PlayersListRowInfo &row = list.rows[i];
        // A player may have rows with other actions, so the number alone does not settle which row
        // opens his information.
        if (row.selectId != number || row.selectAction != PlayersListRowInfo::RowSelectAction::PlayerInfo) continue;
        row.Object().SetName("His row");
        tour.Tap("His row");
        // The shared name goes back on at once; otherwise a later search for another player would
        // leave two rows called "His row".
        row.Object().SetName("Player");
        tour.Wait(0.3f);
        return;
    }
    throw std::runtime_error("he is not in the list");
}

// Starts from the street with no dialog open and ends with the information of that player on the
// screen.
void OpenInformation(Tour &tour, int number) {
    tour.Tap("Small map");
    tour.Wait(0.3f);
    tour.Tap("Players");
    tour.Wait(0.3f);
    TapPlayer(tour, number);
}

void Befriend(Tour &tour, BareClient &joris) {
    // A reference, so the waits below see each change that arrives for this player; a copy would
    // stay as it was.
    MPPlayerData &him = MPClient::Instance->playersList->GetPlayerData(joris.number);
    tour.Tap("Small map");
    tour.Wait(0.5f);
    tour.Picture("map", "below lie the keys for online play");
    tour.Tap("Players");
    tour.Wait(0.5f);
    tour.Picture("list", "everybody on the server");
    TapPlayer(tour, joris.number);
    tour.Picture("information", "what one can do with him");
    tour.Tap("Add friend");
    tour.Wait(0.5f);
    // The pause before this lets the request reach him first; his answer names the player whose
    // request he accepts.
    joris.Command(client_command::Friendship, MPClient::Instance->myPlayerId, client_command::AcceptsFriendship);
    tour.WaitUntil("his answer", 5, [&] { return him.isFriend == relation::Friends; });

    OpenInformation(tour, joris.number);
    tour.Picture("friend", "they are friends");
    tour.Tap("Private message");
    Type(tour, "Private text", "back door, not the front one!");
    tour.Tap("Send message");
    PrivateMessage answer;
    answer.player = MPClient::Instance->myPlayerId;
    answer.text = "why?";
    joris.Send(answer);
    tour.Wait(0.5f);
    // Left unsent on purpose: the dialog is closed with half a sentence in it.
    Type(tour, "Private text", "cops in fr");
    tour.Picture("private", "they write to each other");
    tour.Tap("Close messages");
    // The same message is used again with a new text. It is sent a second after the dialog was
    // closed, so it arrives unread.
    answer.text = "where are you?";
    tour.Wait(1);
    joris.Send(answer);
    tour.Wait(1.2f);
    tour.Picture("unread", "a message has come");
    tour.Tap("Small map");
    tour.Wait(1.2f);
    tour.Picture("waiting", "the map says so");
    tour.Tap("Messages");
    tour.Wait(0.3f);
    tour.Picture("oldest", "it is opened");
    tour.Tap("Close messages");

    OpenInformation(tour, joris.number);
    tour.Tap("Report player");
    Type(tour, "Report text", "He drives over his own team at the hospital again and again.");
    tour.Picture("report", "he is reported");
    tour.Tap("Send report");
    tour.Wait(1);
    tour.Picture("reported", "the answer stands in the chat");
    OpenInformation(tour, joris.number);
    tour.Tap("Block player");
    tour.Picture("block", "he is asked once more");
    tour.Tap("Confirm blocking");
    // Compares by order: Blocked itself does not end the wait, only a value above it does.
    tour.WaitUntil("the server's answer", 5, [&] { return him.isFriend > relation::Blocked; });
    tour.Wait(1);
    OpenInformation(tour, joris.number);
    tour.Picture("blocked", "nobody knows who he is");
    tour.Tap("Close information");
}

/// It speeds up the wait for the next supply.
void WatchVideo(Tour &tour) {
    // Looks among the robbers' rewards, so the player has to be on that team for the wait below to
    // end.
    const auto spedUp = [] {
        return PlayerData::Instance->multiplayerStats->HasReward(Number(Team::Robbers), RewardItemInfo::Grenades);
    };
    // The offer may be long in coming, hence 130 against the 5 allowed for the reward.
    tour.WaitUntil("a video", 130, [&] { return tour.Shows("Watch video"); });
    tour.Picture("video", "a video is offered");
    tour.Tap("Watch video");
    tour.WaitUntil("the reward", 5, spedUp);
    tour.Wait(0.3f);
    tour.Picture("rewarded", "the next supplies come sooner");
}

void MeetPeople(Tour &tour) {
    auto &server = NewOnline<GameServer>("Game server");
    const Stretch street = StretchNear(Quarter);
    JoinServer(tour, street.At(0, 6), street.Heading() - 90);
    SkyManager::Instance->SetTime(12, true);

    auto &joris = NewOnline<BareClient>("Joris", [](BareClient &one) { one.name = "Joris"; });
    auto &amina = NewOnline<BareClient>("Amina", [](BareClient &one) {
        one.name = "Amina";
        one.team = Team::Cops;
    });
    // A client's number is above zero once it has been admitted; spawning and all later steps rely
    // on it.
    tour.WaitUntil("the others", 10, [&] { return joris.number > 0 && amina.number > 0; });
    // The player stands at At(0, 6), so the two differ from him by 4 to either side and by 3 the
    // other way, and both fit into one picture.
    joris.Spawn(street.At(-4, 3), street.Heading());
    amina.Spawn(street.At(4, 3), street.Heading());
    tour.Wait(2);
    Talk(tour, joris, amina);
    Befriend(tour, joris);

    tour.Tap("Small map");
    tour.Wait(0.3f);
    tour.Tap("Rewards");
    tour.Wait(0.5f);
    tour.Picture("supplies", "free supplies");
    tour.Tap("Free grenade");
    tour.Wait(1);
    tour.Picture("taken", "one is taken");
    WatchVideo(tour);
    tour.Tap("Close supplies");
    tour.Tap("Close map");

    joris.Leave();
    amina.Leave();
    tour.Wait(1);
    // The clients go a second after leaving, which gives their farewell time to arrive. The server
    // is destroyed last because LeaveServer still deals with it.
    joris.Object().Destroy();
    amina.Object().Destroy();
    LeaveServer(tour);
    server.Object().Destroy();
}

const Tour::Station peopleStation{1211, "people", MeetPeople};

}

}
