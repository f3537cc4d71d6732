/*
 * Checks which requests of the player leave the client as messages and which it holds back. The
 * fixture joins a server and records what that server overhears, apart from three routine opcodes.
 * Sent() lets time pass, empties the record and reduces it to numbers that a test can compare.
 * Tests that need the bytes themselves read the record after Pass and clear it by hand.
 */
#include "multiplayer/online.h"

#include "core/vehicles.h"
#include "engine/time.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/world_messages.h"

namespace game {

/// What leaves the device when the player asks for something.
class RequestsTest : public OnlineTest {
protected:
    void SetUp() override {
        Join();
        client->playersList->AddPlayer(2);
        other = &client->playersList->GetPlayerData(2);
        // Set only after Join, so that the messages of joining stay out of the record.
        server->overhears = [this](std::span<const std::uint8_t> bytes) {
            constexpr int Ping = 24, Positions = 6, OwnRecord = 5;
            if (bytes[0] != Ping && bytes[0] != Positions && bytes[0] != OwnRecord)
                sent.emplace_back(bytes.begin(), bytes.end());
        };
    }
    /// What has been sent since the last call; commands by their numbers, other messages by minus their opcode.
    std::vector<int> Sent() {
        // Gives waiting messages time to go out. Tests that measure time have to count these 0.3
        // seconds too.
        Pass(0.3f);
        std::vector<int> numbers;
        // The exchange empties the record while its old contents are read. A message starting with
        // 2 is a command whose number is the next byte; one with opcode 25 becomes -25, so the two
        // kinds cannot be confused.
        for (const auto &bytes : std::exchange(sent, {}))
            numbers.push_back(bytes[0] == 2 ? bytes[1] : -bytes[0]);
        return numbers;
    }
    using List = std::vector<int>;

    MPPlayerData *other = nullptr;
    std::vector<std::vector<std::uint8_t>> sent;
};

TEST_F(RequestsTest, FriendshipsAndBlocksAreAskedForOnce) {
    // Each of these standings already rules out a new request, so nothing may leave.
    for (const int standing : {relation::Friends, relation::RequestSent, relation::BlockAll}) {
        other->isFriend = standing;
        client->SendFriendRequest(2);
    }
    EXPECT_EQ(Sent(), List());
    other->isFriend = relation::None;
    client->SendFriendRequest(2);
    client->SendFriendRequest(2);
    // The first call sets the standing to RequestSent, which is one of those refused above, so the
    // second sends nothing.
    EXPECT_EQ(Sent(), List{client_command::Friendship});
    EXPECT_EQ(other->isFriend, relation::RequestSent);

    other->isFriend = relation::RequestReceived;
    client->SendFriendRequestResponse(2, false);
    // Turning a request down only resets the standing on this side; no message goes out.
    EXPECT_EQ(Sent(), List());
    EXPECT_EQ(other->isFriend, relation::None);
    client->SendBlockRequest(2, 25);
    client->SendBlockRequest(2, 25);
    client->SendFriendRequest(99); // nobody
    EXPECT_EQ(std::ranges::count(Sent(), client_command::Blocks), 1);
}

TEST_F(RequestsTest, OneClanRequestWaitsAtATime) {
    client->SendClanPromoteAction(2, 2); // without a clan
    EXPECT_EQ(Sent(), List());
    client->myClanInfo->clanId = 7;
    client->SendClanPromoteAction(2, 2);
    client->SendClanPromoteAction(2, 1);
    // The second promotion finds the first still waiting in clanAction. Setting that to None by
    // hand, as below, stands for the server's answer and lets the next action through.
    EXPECT_EQ(Sent(), List{client_command::ClanPromotes});
    client->myPlayerData().clanAction = clan_action::None;
    client->SendClanKickAction(2, "");
    client->myPlayerData().clanAction = clan_action::None;
    client->SendClanKickAction(2, "never there");
    // The two kicks leave in different forms, one as a command and one as a message of its own
    // with opcode 25.
    EXPECT_EQ(Sent(), (List{client_command::ClanKicks, -25}));
    client->SendClanInvitation(2);
    client->SendClanInvitation(2);
    EXPECT_EQ(Sent(), List{client_command::ClanInvitation});
    // An invitation alone does not change the clan that the client notes for the other player.
    EXPECT_EQ(other->mpPlayerInfo->playerClan, -1);
}

namespace {
struct Buyer : Component {
    std::vector<int> answers; // -1: none came
    void OnSetUp() override { Receive("OnMPResponse", &Buyer::Answered); }
    // Real answers lie between 0 and 255, so -1 can stand for an empty one.
    void Answered(std::optional<std::uint8_t> answer) { answers.push_back(answer ? *answer : -1); }
};
}

TEST_F(RequestsTest, APurchaseWithoutAnAnswerFailsAfterTenSeconds) {
    Buyer &buyer = New("buyer").Add<Buyer>();
    server->SetEnabled(false); // says nothing
    EXPECT_TRUE(client->SendWeaponShopCommand(1, 4, buyer.Object()));
    Pass(5);
    // After 5 seconds the first purchase still waits and blocks this one. At 11 seconds it has
    // failed, the buyer has been told so once, and a new purchase is accepted.
    EXPECT_FALSE(client->SendWeaponShopCommand(1, 5, buyer.Object()));
    EXPECT_EQ(buyer.answers, List());
    Pass(6);
    EXPECT_TRUE(client->SendWeaponShopCommand(1, 5, buyer.Object()));
    EXPECT_EQ(buyer.answers, List{-1});
}

TEST_F(RequestsTest, ObjectsAreAskedForTogether) {
    client->RequestMPObjectStatus(3);
    Pass(0.3f);
    client->RequestMPObjectStatus(4);
    // Sent() adds its own 0.3 seconds, so 0.6 seconds after the first request both numbers are
    // still being collected. The next 0.5 seconds bring them out in one message.
    EXPECT_EQ(Sent(), List());
    Pass(0.5f);
    ASSERT_EQ(sent.size(), 1u);
    ObjectStatusRequestMessage request;
    ASSERT_TRUE(request.Deserialize(sent[0], NetMsg::Sender::Client));
    EXPECT_EQ(request.objects, (decltype(request.objects){3, 4}));
    sent.clear();
    for (int i = 0; i < 600; i++)
        client->RequestMPObjectStatus(i);
    Pass(1);
    // 600 numbers make 255 + 255 + 90.
    EXPECT_EQ(sent.size(), 3u) << "a message holds 255";
}

TEST_F(RequestsTest, WeaponsAndVehiclesTellWhatCounts) {
    client->SendWeaponReload(30, true);
    Pass(0.2f);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0], (std::vector<std::uint8_t>{2, client_command::Reloaded, 0, 40, 0, 0, 0}));
    sent.clear();
    client->vehiclesList->AddVehicle(5, vehicle::PoliceSaloon, Zero, Zero, 0);
    client->SendVehicleSirenChange(5, 1); // somebody else drives it
    EXPECT_EQ(Sent(), List());
    // The same call is made before and after this line, so the authority alone decides whether the
    // siren message goes out.
    client->vehiclesList->GetVehicleInfo(5)->SetAuthority(1);
    client->SendVehicleSirenChange(5, 1);
    EXPECT_EQ(Sent(), List{-10});
}

}
