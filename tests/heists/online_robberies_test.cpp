/*
 * Plays the online bank robbery with a game server, bare clients and one complete game side by
 * side. The bare clients buy explosives, join the crew and walk to the money by commands, while
 * the complete game shows what a player would see. One test lets the player come when the vault is
 * already open and stay until the bank closes; the other makes him the third of the crew and
 * follows his loot. Messages need time to arrive, so a command is followed by a short wait before
 * its effect is read.
 */
#include "content/businesses/places.h"
#include "content/online_city.h"
#include "content/tour/online.h"
#include "content/whole_game.h"
#include "core/businesses.h"
#include "core/items.h"
#include "core/player_data.h"
#include "core/weapons.h"
#include "engine/physics.h"
#include "engine/ui.h"
#include "heists/heist_props.h"
#include "heists/mp_businesses.h"
#include "heists/mp_heists.h"
#include "heists/robber_heist_dialog.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_objects.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/world_messages.h"
#include "player/character_animations.h"
#include "player/player_position.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "services/robberies.h"
#include "ui/objectives_ui.h"
#include "ui/weaps_stats_ui.h"
#include "world/small_components.h"

using namespace game;

namespace {

/// Others have opened its vault before the player comes to the server.
class RobbedBank : public WholeGame {
protected:
    RobbedBank() {
        // The hook is static and would outlast this test. It is set just for this server, kept for
        // one frame so that the server can set itself up, and then cleared.
        services::GameServer::furnish = content::FurnishServer;
        server = &content::NewOnline<services::GameServer>("Game server");
        PassFrame();
        services::GameServer::furnish = nullptr;
    }
    /// Two others open the vault, and take a little.
    void OpenVault() {
        std::vector<services::BareClient *> crew;
        for (const char *name : {"Max", "Nora"}) {
            auto &one = content::NewOnline<services::BareClient>(name);
            crew.push_back(&one);
            Pass(0.5f);
            one.Spawn(places.plantBombObjective, 0);
            Pass(0.5f);
            const services::Guest &guest = *server->Find(one.number);
            // The money has to be on the account before the explosive is bought. It is booked on
            // the server directly, under the account that belongs to the client's number.
            server->records->Earn(guest.account, Team::Robbers, 0, 10000);
            one.Command(client_command::Buys, 1, item::C4);
            one.Command(client_command::Crew, 1, business::CentralBank);
        }
        // Fifty seconds in all, after which the vault must be open.
        Pass(16 + 13 + 21);
        // Only one of the two goes to the money, and only for four seconds, so that the robbery is
        // still under way when the player joins.
        crew[0]->Walk({places.collectTrigger.centre}, 6);
        Pass(4);
    }
    // Finds a piece of the bank by way of its object number, which is also its place in the list.
    // An entry without a loaded object gives null, and a number beyond the list throws. The
    // callers use the result at once, so ask only for pieces that are there.
    SceneObject *Piece(int element) const {
        const int object = ObjectOf(business::CentralBank, element);
        const auto &entry = MPObjects::Instance->mpObjects.at(static_cast<std::size_t>(object));
        return entry.specialObject ? &entry.specialObject->Object() : nullptr;
    }
    static void Stand(Vec3 place) {
        PlayerPosition::Instance->SetPlayerPosition(place, Zero, true, false);
        Pass(3);
    }

    content::Tour fingers{""};
    services::GameServer *server = nullptr;
    const BusinessPlaces places = content::PlacesOf(business::CentralBank);
};

}

TEST_F(RobbedBank, IsFoundOpenByLateComersAndPutsThemOutWhenItCloses) {
    OpenVault();
    // This is the server's own record. The heist read further down is the player's copy, and the
    // test compares what both say.
    const HeistState &state = server->robberies->StateOf(business::CentralBank);
    ASSERT_EQ(state.heistStep, HeistState::UnderWay);
    content::JoinServer(fingers, places.copCheckpoints[0].position, 0);
    Pass(1);
    const MPHeist &heist = *MPHeists::Instance->HeistInfo(business::CentralBank);
    EXPECT_EQ(heist.heistStep, HeistState::UnderWay);
    EXPECT_EQ(heist.CrewCount(), 2);
    Stand(places.ejectPos.position);
    EXPECT_FALSE(ObjectivesUI::Instance->NotificationVisible()) << "it is none of his";
    EXPECT_FALSE(Piece(pieces::vault::Door)->IsActive());
    EXPECT_TRUE(Piece(pieces::vault::Money)->IsActive());
    // A late comer must see the result without the event: the door at its end position, but no
    // fragments, which a real blast would have switched on.
    const auto &door = *Piece(pieces::vault::Fragments)->GetBelow<VaultDoorPieces>();
    EXPECT_LT(Distance(door.mainDoor->Position(), door.endPos), 0.1f) << "it lies there";
    EXPECT_FALSE(door.pieces[0]->Object().IsActive()) << "without a blast";
    for (const Ref<MPHeistActor> &clerk : heist.heistActors)
        EXPECT_EQ(clerk->animations()->CurrentOtherAnimation(), OtherAnimation::Hide);
    heist.business->ElementStatusChanged(0); // a door: nothing of his
    fingers.Tap("Robbery");
    Pass(1.2f);
    EXPECT_EQ(RobberHeistDialog::Instance->someInfo->Text(), "The robbery has already started! Come later!");
    fingers.Tap("Close robbery");

    // With nobody left in the crew, the robbery has to finish on the server and then in the
    // player's game.
    for (services::BareClient *other : server->Object().Scene().All<services::BareClient>())
        other->Leave();
    Pass(2);
    EXPECT_EQ(heist.heistStep, MPHeist::Finished);
    // He waits at the loot while the bank is closed, so that there is somebody to put out when it
    // opens again.
    Stand(places.collectObjective - Up);
    Pass(300);
    EXPECT_EQ(heist.heistStep, HeistState::Open);
    EXPECT_FALSE(places.vaultTrigger.Contains(PlayerPosition::Instance->position())) << "he is put out";
    EXPECT_TRUE(Piece(pieces::vault::Door)->IsActive());
    EXPECT_FALSE(Piece(pieces::vault::Money)->IsActive());
    for (const Ref<MPHeistActor> &clerk : heist.heistActors)
        EXPECT_EQ(clerk->animations()->CurrentOtherAnimation(), OtherAnimation::None);

    // Disabled comes first, so the button has to go off and then come back, which a button that
    // never changes could not do.
    for (HeistsMode mode : {HeistsMode::Disabled, HeistsMode::Allow}) { // an administrator changes his mind
        server->info.heistsMode = mode;
        server->TellSettings();
        Pass(0.5f);
        EXPECT_EQ(WeapsStatsUI::Instance->heistInfoButton->IsEnabled(), mode == HeistsMode::Allow);
    }
}

TEST_F(RobbedBank, PaysAThirdToEachAndHisGameCountsAlike) {
    content::JoinServer(fingers, places.plantBombObjective, 0);
    std::vector<services::BareClient *> mates;
    for (const char *name : {"Max", "Nora"}) {
        services::BareClient &one = *mates.emplace_back(&content::NewOnline<services::BareClient>(name));
        Pass(0.5f);
        one.Spawn(places.plantBombObjective, 0);
        Pass(0.5f);
        server->records->Earn(server->Find(one.number)->account, Team::Robbers, 0, 10000);
        one.Command(client_command::Buys, 1, item::C4);
        one.Command(client_command::Crew, 1, business::CentralBank);
    }
    MPClient &client = *MPClient::Instance;
    const services::Guest &himself = *server->Find(client.myPlayerId);
    // He joins last, as the third of the crew. During the robbery he stays where he is and only
    // the two others fetch the money, so his loot is a share and not what he carried out himself.
    client.SendClientMessage(client_command::Crew, 1, business::CentralBank);
    Pass(16 + 13 + 21);
    for (services::BareClient *mate : mates)
        mate->Walk({places.collectTrigger.centre}, 6);
    Pass(70);
    ASSERT_EQ(server->robberies->StateOf(business::CentralBank).heistStep, HeistState::Finished);
    // A third of 60000. The server's record and the player's own game are compared with the same
    // sum.
    EXPECT_EQ(himself.loot, 20000);
    float &carried = client.myPlayerData().heistMoney;
    EXPECT_EQ(carried, 20000);

    PlayerData &purse = *PlayerData::Instance;
    const int before = purse.GetPlayerMoney();
    // Tells the server's word that he has escaped, and returns what he has gained since the start,
    // not since the last call. A second result of 20000 therefore means that nothing was added.
    const auto escape = [&] {
        server->Command(himself, server_command::Escaped, 0, 0);
        Pass(0.3f);
        return purse.GetPlayerMoney() - before;
    };
    EXPECT_EQ(escape(), 20000);
    EXPECT_EQ(escape(), 20000) << "the next escape pays the same loot again";
    // A copy of the server's state with the step set back makes his game believe that a new
    // robbery gathers; the server's own state does not change.
    HeistsUpdateMessage again;
    again.heists = {server->robberies->StateOf(business::CentralBank).SerializeHeistData()};
    again.heists[0].heistStep = HeistState::Gathers;
    server->Send(himself, again);
    server->Command(himself, server_command::HeistMoney, 5, 3000);
    Pass(0.3f);
    // A third of the 3000 just announced. Had the old loot been kept, it would be 21000.
    EXPECT_EQ(carried, 1000) << "the second robbery begins with the loot of the first";
    // Set only now, with 1000 in the bag, so that a payment would show as 21000.
    client.serverInfo.serverType = ServerType::Private;
    EXPECT_EQ(escape(), 20000) << "a private game pays real money";
    // Read before the message that names him as the killer, because the count must stay as it is.
    const int kills = purse.multiplayerStats->robberKills;
    KillMessage kill;
    kill.killer = client.myPlayerId;
    kill.victim = mates[0]->number;
    kill.weapon = weapon::M4;
    server->Send(himself, kill);
    Pass(0.3f);
    EXPECT_EQ(purse.multiplayerStats->robberKills, kills) << "a private game leads to real levels";

    // Far enough from the bank that no robbery may count as his current one, which is written as
    // -1.
    Stand(places.copCheckpoints[0].position + Vec3(0, 0, 150));
    EXPECT_EQ(MPHeists::Instance->currentHeistInfo, -1) << "he is still in the bank that he has left";
}
