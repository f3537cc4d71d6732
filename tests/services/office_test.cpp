/*
 * Runs a real GameServer and several bare clients in one world and checks what players may order
 * in a private game. An order goes out as a client's message, a short time is passed, and the
 * result is read from the server's state and from what the clients overheard. The server also
 * refuses orders that follow too soon on one of the same kind, so the longer pauses between orders
 * are needed. Refused orders are answered like obeyed ones, which is why the lists of answers
 * count both.
 */
#include "services/office.h"

#include "core/vehicles.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "support/world.h"

using namespace services;

namespace {

// These numbers must match the first value of the server's AdminAnswer, which names the page that
// the answer belongs to.
constexpr int SettingsPage = 0, AdminsPage = 1, KicksPage = 2, BansPage = 3, TimePage = 4, VehiclePage = 5,
              PaintPage = 6, RemovalPage = 7, PlacesPage = 8;

/// A private game with its founder Ada, and whoever else comes.
class OfficeTest : public World {
protected:
    struct Player {
        BareClient &client;
        std::vector<int> answers; // pages
        std::string dismissal;
        std::vector<int> bans;
        int seat = -1;        // the vehicle that he is to sit in
        Vec3 put = Zero;      // where he was moved to
        std::string password; // that he was told
    };

    OfficeTest() {
        server = &SceneObject::New("server").Add<GameServer>([](GameServer &made) {
            made.info.serverType = ServerType::Private;
            made.info.gamePassword = "fox42";
        });
        PassFrame(); // it listens
        // The first to come becomes the founder, so Ada must join before anybody else.
        ada = &Invite("Ada");
    }
    Player &Invite(const char *name) {
        auto &client = SceneObject::New(name).Add<BareClient>([&](BareClient &one) {
            one.name = name;
            one.password = "fox42";
        });
        // Each player is allocated separately, so references to him, such as the one kept by the
        // listener below, stay valid when the vector grows.
        Player &player = *players.emplace_back(std::make_unique<Player>(client));
        // Set before time passes, so that the messages sent during joining are heard as well.
        client.overhears = [&player](std::span<const std::uint8_t> bytes) { Hear(player, bytes); };
        Pass(0.5f);
        // The number stays 0 for a client that was not let in, and such a one cannot enter the
        // world.
        if (client.number != 0) client.Spawn({0, 3, 0}, 0);
        Pass(0.5f);
        return player;
    }
    // The type of a message is found by trial: Deserialize succeeds for the matching one, and the
    // rest leave the player's notes as they are.
    static void Hear(Player &player, std::span<const std::uint8_t> bytes) {
        if (ServerCommandMessage order; order.Deserialize(bytes)) {
            // Just the page is noted, not whether the order was granted; the tests look at the
            // server for that.
            if (order.command == server_command::AdminAnswer) player.answers.push_back(order.values.at(0));
            if (order.command == server_command::SitInVehicle) player.seat = order.values.at(0);
        }
        if (AdminCommandMessage told; told.Deserialize(bytes)) player.dismissal = told.data.GetValue<std::string>(1);
        if (TeleportMessage told; told.Deserialize(bytes)) player.put = told.position;
        if (ServerInfoMessage told; told.Deserialize(bytes)) player.password = told.serverInfo.gamePassword;
        if (BannedPlayersMessage told; told.Deserialize(bytes)) {
            // A Replace message carries the full list, so earlier entries go first; other kinds
            // change the list entry by entry.
            if (told.kind == BannedPlayersMessage::Replace) player.bans.clear();
            for (const auto &entry : told.players) {
                if (told.kind == BannedPlayersMessage::Remove)
                    std::erase(player.bans, entry.number);
                else
                    player.bans.push_back(entry.number);
            }
        }
    }
    static void Order(Player &from, int command, std::vector<DnmValue> values) {
        AdminCommandMessage message(command);
        message.data.values = std::move(values);
        from.client.Send(message);
        // Time for the order to reach the server and for the answer to come back.
        Pass(0.3f);
    }
    static void Command(Player &from, int command, int argument, int value = 0) {
        from.client.Command(command, argument, value);
        Pass(0.3f);
    }
    // The small settings are sent as bytes; a plain int would give the value another type.
    static std::uint8_t Byte(int value) { return static_cast<std::uint8_t>(value); }
    // With the default of 2 for deathmatch the server sets NoKilling, while 3 is out of range and
    // is refused.
    static void Settings(Player &from, const std::string &name, const std::string &password, int deathmatch = 2) {
        Order(from, AdminCommandMessage::GameSettings,
            {name, password, Byte(deathmatch), Byte(1), Byte(0), Byte(1), Byte(1), Byte(0), Byte(0), Byte(0)});
    }
    static void SendAway(Player &from, const Player &whom, bool forGood, const std::string &reason) {
        // The first byte tells a ban, 2, from a mere dismissal, 1.
        Order(from, AdminCommandMessage::KickOrBan, {Byte(forGood ? 2 : 1), Byte(whom.client.number), reason});
    }

    GameServer *server = nullptr;
    std::vector<std::unique_ptr<Player>> players;
    Player *ada = nullptr;
};

}

TEST_F(OfficeTest, AnswersEveryOrderAndObeysAdministratorsOnly) {
    Player &max = Invite("Max");
    const std::string name = server->info.gameName;
    EXPECT_EQ(max.password, ""); // he knows it, but need not be told
    EXPECT_EQ(ada->password, "fox42");

    Settings(max, "Night drive", "");
    EXPECT_EQ(server->info.gameName, name);
    // Each row has one fault: a name that is too short, a password with a forbidden sign, and a
    // deathmatch number beyond the last.
    for (const auto &[wrongName, password, deathmatch] :
        {std::tuple{"x", "", 0}, {"Fine name", "no!", 0}, {"Fine name", "", 3}}) {
        Settings(*ada, wrongName, password, deathmatch);
        // Without this pause the next order could be refused for its haste and not for its
        // contents.
        Pass(3);
    }
    EXPECT_EQ(server->info.gameName, name);
    Settings(*ada, "Quiet town", "bird7");
    EXPECT_EQ(server->info.gameName, "Quiet town");
    EXPECT_EQ(server->info.deathmatchType, DeathmatchType::NoKilling);
    EXPECT_TRUE(server->info.hideNicknames);
    // Valid in itself, but it follows directly on a granted one.
    Settings(*ada, "Too soon", "");
    EXPECT_EQ(server->info.gameName, "Quiet town");

    // 18:50 is 18.83 hours; the tolerance covers what the clock has run since. The settings order
    // just refused does not hold up this one.
    Order(*ada, AdminCommandMessage::TimeWeather, {18, 50, 10});
    EXPECT_NEAR(server->info.gameTime, 18.85f, 0.05f);
    EXPECT_NEAR(server->info.gameTimeSpeed, 0.111f, 1e-4f);

    Command(max, client_command::MakesAdmin, max.client.number);
    EXPECT_FALSE(server->Find(max.client.number)->info.isAdmin);
    Command(*ada, client_command::MakesAdmin, max.client.number);
    EXPECT_TRUE(server->Find(max.client.number)->info.isAdmin);
    // The password, changed in the meantime, is told to him once he becomes an administrator.
    EXPECT_EQ(max.password, "bird7");
    Pass(2);
    Command(max, client_command::UnmakesAdmin, ada->client.number); // the founder stays one
    EXPECT_TRUE(server->Find(ada->client.number)->info.isAdmin);
    // All three of Max's orders were refused, and each was answered.
    EXPECT_EQ(max.answers, (std::vector{SettingsPage, AdminsPage, AdminsPage}));
    // Five answers for settings: three faulty orders, the granted one and the hasty one.
    EXPECT_EQ(ada->answers,
        (std::vector{SettingsPage, SettingsPage, SettingsPage, SettingsPage, SettingsPage, TimePage, AdminsPage}));
    SendAway(max, *ada, true, "My town now");
    EXPECT_EQ(ada->dismissal, "") << "whom she has appointed throws the founder out";
}

TEST_F(OfficeTest, NobodyElseGivesOrders) {
    Player &max = Invite("Max"), &eve = Invite("Eve");
    const float hour = server->info.gameTime;
    // The hour asked for is at least 5 away from the present one: 3 if it is past 12, otherwise
    // 18. Obedience would thus far exceed the tolerance of 0.5.
    Order(max, AdminCommandMessage::TimeWeather, {static_cast<int>(hour) > 12 ? 3 : 18, 50, 10});
    EXPECT_NEAR(server->info.gameTime, hour, 0.5f) << "anybody changes the time";
    Order(max, AdminCommandMessage::SpawnVehicle, {vehicle::Saloon, 2.0f, 3.0f, 0.0f, 90.0f});
    TeleportMessage away;
    away.player = eve.client.number;
    away.position = {100, 3, 200};
    max.client.Send(away);
    Pass(3);
    EXPECT_EQ(max.seat, -1) << "anybody brings vehicles";
    EXPECT_EQ(eve.put, Zero) << "anybody moves people";
    SendAway(max, eve, true, "Go");
    EXPECT_EQ(eve.dismissal, "") << "anybody throws people out";
    // A genuine ban is needed here, so that Max has an existing number to try to lift.
    SendAway(*ada, eve, true, "Insults us");
    ASSERT_EQ(ada->bans.size(), 1u);
    Command(max, client_command::LiftsBan, ada->bans[0]);
    EXPECT_EQ(ada->bans.size(), 1u) << "anybody lifts bans";
}

TEST_F(OfficeTest, KeepsOutWhoIsBannedUntilThatIsLifted) {
    Player &max = Invite("Max");
    SendAway(*ada, max, false, "Blocks the hospital"); // who had his number until now was meant
    EXPECT_EQ(max.dismissal, "");
    Pass(3);
    // The same order is granted now that Max has had his number for more than 3 seconds.
    SendAway(*ada, max, false, "Blocks the hospital");
    EXPECT_EQ(max.dismissal, "Blocks the hospital");
    // A dismissal leaves no ban behind, so he can join again right away.
    EXPECT_TRUE(ada->bans.empty());
    Player &again = Invite("Max");
    // Everything below addresses him by his number, which would mean nobody if it were 0.
    ASSERT_NE(again.client.number, 0);
    Pass(3);
    SendAway(*ada, again, true, "Does it again");
    ASSERT_EQ(ada->bans.size(), 1u);
    Player &third = Invite("Max");
    // He is turned away while joining and told the reason, so he gets no number.
    EXPECT_EQ(third.client.number, 0);
    EXPECT_EQ(third.dismissal, "You are banned from this game.");
    Command(*ada, client_command::LiftsBan, ada->bans[0]);
    EXPECT_TRUE(ada->bans.empty());
    EXPECT_NE(Invite("Max").client.number, 0);
    // The order that came too early is answered too, and bans are answered on the same page as
    // dismissals.
    EXPECT_EQ(ada->answers, (std::vector{KicksPage, KicksPage, KicksPage, BansPage}));
}

TEST_F(OfficeTest, BringsPaintsAndRemovesVehiclesAndMovesPeople) {
    Player &max = Invite("Max");
    const auto bring = [&](float away) {
        Order(*ada, AdminCommandMessage::SpawnVehicle, {vehicle::Saloon, away, 3.0f, 0.0f, 90.0f});
        Pass(3);
    };
    bring(50);
    EXPECT_EQ(ada->seat, -1); // too far away
    bring(2);
    // The server tells her to sit in the new vehicle, and that is how the test learns its number.
    ASSERT_GT(ada->seat, 0);
    const int car = ada->seat;
    // A colour other than the present one, since otherwise neither refusal nor success could be
    // seen.
    const int color = server->vehicles.GetVehicleInfo(car)->color == 2 ? 1 : 2;
    Command(*ada, client_command::PaintsVehicle, color, car);
    EXPECT_NE(server->vehicles.GetVehicleInfo(car)->color, color); // she does not sit in it
    ada->client.SitIn(car, 0);
    // The server must have taken note of her seat, and the refused order must lie far enough back.
    Pass(2);
    Command(*ada, client_command::PaintsVehicle, color, car);
    EXPECT_EQ(server->vehicles.GetVehicleInfo(car)->color, color);
    // She still sits in the car when it is removed.
    Command(*ada, client_command::RemovesVehicle, car);
    EXPECT_FALSE(server->vehicles.IsVehicleCreated(car));

    TeleportMessage message;
    message.player = max.client.number;
    message.position = {100, 3, 200};
    ada->client.Send(message);
    Pass(0.5f);
    EXPECT_EQ(max.put, Vec3(100, 3, 200));
    // Both the refused and the granted order count for vehicles and for paint; moving somebody is
    // answered on the page of places.
    EXPECT_EQ(ada->answers, (std::vector{VehiclePage, VehiclePage, PaintPage, PaintPage, RemovalPage, PlacesPage}));
}
