/*
 * Feeds sound, broken and randomly damaged bytes to the client and to the server and watches
 * whether more changes than should. FillClient() and FillServer() build the same starting state
 * again and again, Client(), Server() and OfOthers() print the state as text, and the tests
 * compare these texts before and after a message. State carries over from one message to the next
 * within a test, so both sides are refilled between comparisons. The texts show only what they
 * print: something new that messages can change has to be added to them, or its damage goes
 * unnoticed.
 */
#include "multiplayer/message_examples.h"
#include "multiplayer/online.h"
#include "services/people.h"
#include "services/robberies.h"
#include "services/things.h"

#include "core/key_value_answer.h"
#include "core/player_stats_parser.h"
#include "core/vehicles.h"
#include "core/web_service.h"
#include "engine/json.h"
#include "engine/random.h"
#include "engine/text.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_property_owners.h"
#include "multiplayer/ping_servers.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "multiplayer/protocol/world_messages.h"
#include "multiplayer/shared_objects.h"

#include <chrono>
#include <fstream>

#include <fmt/ranges.h>

namespace game {

namespace {

constexpr int Players = 24, Reader = 3, Clan = 7;

/// Takes entry `number`, counted from 1, out of the message's list.
void LeaveOut(NetMsg &message, int number) {
    // The entry must exist, as erasing past the end is undefined. A message type without a line
    // below stays whole.
    const auto from = [=](auto &list) { list.erase(list.begin() + number - 1); };
    if (auto *players = dynamic_cast<PlayerInfoListMessage *>(&message)) from(players->players);
    if (auto *status = dynamic_cast<PlayerStatusListMessage *>(&message)) from(status->players);
    if (auto *money = dynamic_cast<HeistMoneyListMessage *>(&message)) from(money->players);
    if (auto *vehicles = dynamic_cast<VehicleListMessage *>(&message)) from(vehicles->vehicles);
    if (auto *health = dynamic_cast<PlayerHealthMessage *>(&message)) from(health->players);
    if (auto *members = dynamic_cast<ClanMemberRanksMessage *>(&message)) from(members->members);
    if (auto *objects = dynamic_cast<ObjectStatusListMessage *>(&message)) from(objects->objects);
    if (auto *wanted = dynamic_cast<ObjectStatusRequestMessage *>(&message)) from(wanted->objects);
    if (auto *heists = dynamic_cast<HeistsUpdateMessage *>(&message)) from(heists->heists);
    if (auto *weapons = dynamic_cast<WeaponsDataMessage *>(&message)) from(weapons->robbers);
    if (auto *shooting = dynamic_cast<ShootingInfoMessage *>(&message))
        shooting->hits.empty() ? from(shooting->health) : from(shooting->hits);
    // Players and pings are parallel lists, so both lose the same entry and the rest stay paired.
    if (auto *ping = dynamic_cast<PingListMessage *>(&message)) from(ping->players), from(ping->pings);
    // A State message has its list in the seats of its first vehicle, which must be there; other
    // kinds list the vehicles.
    if (auto *action = dynamic_cast<VehicleActionMessage *>(&message))
        action->kind == VehicleActionMessage::State ? from(action->vehicles[0].seats) : from(action->vehicles);
    if (auto *reaper = dynamic_cast<GrimReaperUpdateMsg *>(&message)) reaper->hasHit = false;
    // The counts are kept beside the lists and have to go down with them. Players are taken if
    // there are any, otherwise vehicles: entry 2 of three players leaves the first and third and a
    // playerCount of 2.
    if (auto *places = dynamic_cast<PositionsUpdateMessage *>(&message)) {
        const bool player = places->playerCount > 0;
        player ? from(places->players) : from(places->vehicles);
        (player ? places->playerCount : places->vehicleCount)--;
    }
}

/// Of memory in use.
double Megabytes() {
    // The second number of statm is the resident part in pages, taken here as 4096 bytes: 2560
    // pages give 10. If the file cannot be opened, the result is 0.
    double all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * 4096 / (1 << 20);
}

/// Broken characters may be shown as any mark or not at all.
std::string WithoutMarks(std::string text) { return engine::Replace(std::move(text), "\uFFFD", ""); }

}

/// A full server with twenty driven cars; the player at this device is number 3, in a clan, and no administrator.
class DamagedMessagesTest : public OnlineTest {
protected:
    void SetUp() override {
        Join();
        SceneObject &asleep = New("asleep");
        asleep.SetActive(false);
        client->charactersStreamer = asleep.Add<MPCharactersStreamer>();
        server->SetEnabled(false); // it is only asked
        // Accounts are made once, since FillServer() runs many times and only hands them out
        // again.
        for (int number = 1; number <= Players; number++)
            accounts.push_back(server->records->Welcome(fmt::format("Guest {}", number)));
        FillClient();
        FillServer();
    }

    // Empties the lists before filling them, so whatever a message added is gone and a second call
    // gives the very same text from Client().
    void FillClient() {
        client->playersList->ResetAll();
        client->vehiclesList->ResetAll();
        client->clanList.Clear();
        client->clanList.AddOrUpdateClan({.clanId = Clan, .name = "Owls", .tag = "OWL"});
        client->myPlayerId = Reader;
        for (int number = 1; number <= Players; number++) {
            client->playersList->AddPlayer(number);
            MPPlayerData &player = client->playersList->GetPlayerData(number);
            player.mpPlayerInfo->playerName = "Player " + std::to_string(number);
            player.mpPlayerInfo->isSpawned = 1;
            player.health = 70;
        }
        client->myPlayerInfo()->playerClan = Clan;
        client->myClanInfo = client->clanList.FindClanById(Clan);
        client->myClanInfo->members.assign(Players, {});
        for (int number = 1; number <= 20; number++) {
            client->vehiclesList->AddVehicle(number, vehicle::Saloon, {0, 0, static_cast<float>(number)}, Zero, 0);
            client->vehiclesList->GetVehicleInfo(number)->seats[0] = 4;
        }
    }

    // Guests are destroyed and made anew, so a Guest pointer from before must not be used after
    // this. Robberies and account records are not reset here: a crew once formed remains, and
    // money lost stays lost.
    void FillServer() {
        server->guests.clear();
        server->things = std::make_unique<services::Things>(*server);
        server->people->talk.clear();
        for (int number = 1; number <= Players; number++) {
            services::Guest &guest = server->guests.emplace_back();
            guest.connection = 1000 + number;
            guest.info = MPPlayerInfo(number);
            guest.info.isSpawned = 1;
            guest.info.playerTeam = Number(Team::Robbers);
            guest.account = accounts.at(static_cast<std::size_t>(number - 1));
        }
        server->info.serverType = ServerType::Private; // where nobody earns by fighting
        server->vehicles.ResetAll();
        for (int number = 1; number <= 20; number++) {
            server->vehicles.AddVehicle(number, vehicle::Saloon, Zero, Zero, 0);
            // The driver is player 4 and not Reader, so the reader's messages come from someone
            // who has no say over these cars.
            server->vehicles.GetVehicleInfo(number)->seats[0] = 4;
            server->vehicles.GetVehicleInfo(number)->SetAuthority(4);
        }
    }

    /// All that messages can change.
    std::string Client() const {
        std::string text;
        for (int number = 1; number <= Players; number++) {
            MPPlayerData &player = client->playersList->GetPlayerData(number);
            text +=
                fmt::format("\nplayer {}: {} {} {} {} {} {} {} {} {} {} {} {}", number, player.isFriend, player.health,
                    player.armour, player.wanted, player.inVehicle, player.currentHouseInterior, player.drugged,
                    player.heistMoney, player.waitingRevive, player.lastPing, player.clanInvites, player.lastShooting);
            if (player.mpPlayerInfo) {
                PlayerInfoListMessage info;
                info.players = {*player.mpPlayerInfo};
                // The copy gets 1023, the ten lowest bits set, so that the printed fields do not
                // depend on the value left in the player's own data.
                info.players[0].changes = 1023;
                text += TextFields::Print(info, NetMsg::Sender::Server);
            }
            const Vec3 place = player.newestPosition().position;
            text += fmt::format(" at {} {} {}", place.x, place.y, place.z);
        }
        // Goes through all slots and not just the twenty filled ones, so a vehicle that a message
        // creates shows up as well.
        for (int number = 0; number < MPVehiclesList::Slots; number++)
            if (const auto vehicle = client->vehiclesList->GetVehicleInfo(number)) text += Shown(*vehicle);
        for (const auto &clan : client->clanList.clanList)
            text +=
                fmt::format("\nclan {} {} {} {} {}", clan->clanId, clan->name, clan->tag, clan->color, clan->updates);
        for (const ClanMember &member : client->myClanInfo->members)
            text += fmt::format(" {}:{}", member.playerId, member.rank);
        return text + fmt::format("\n{} {} {} {} {}", client->myClanInfo->rankCount, client->serverInfo.index,
                          client->serverInfo.gameName, client->IsConnected(), Told());
    }
    static std::string Shown(const MPVehicleInfo &vehicle) {
        const Vec3 place = vehicle.vehiclePositions[0].position;
        return fmt::format("\nvehicle {}: {} {} {} {} {} at {} {} {}", vehicle.vehicleId, fmt::join(vehicle.seats, " "),
            vehicle.authority(), vehicle.siren, vehicle.fuelInfo.fuel, vehicle.color, place.x, place.y, place.z);
    }
    /// An administrator's: it is answered even when it is refused, or his page would wait.
    static bool IsOrder(const std::vector<std::uint8_t> &bytes) {
        // Commands count as orders by range, both ends included, so the order of their numbers
        // matters: one placed between MakesAdmin and RemovesVehicle is taken for an order as well.
        constexpr int Orders = 25, Commands = 2;
        if (bytes.size() < 2) return false;
        return bytes[0] == Orders || (bytes[0] == Commands && bytes[1] >= client_command::MakesAdmin &&
                                         bytes[1] <= client_command::RemovesVehicle);
    }
    /// What messages of the reader must never change: everybody else's, what belongs to robberies, and money only ever
    /// grows less.
    std::string OfOthers() const {
        std::string text = server->info.gameName;
        for (const services::Guest &guest : server->guests) {
            int money = 0;
            for (const Team team : {Team::Robbers, Team::Cops})
                money += server->records->ProgressOf(guest.account, team).money;
            // Reader may change himself, so his line is left out and only his money is checked:
            // both teams together must not exceed 4000. The check runs whenever the text is made.
            if (guest.Number() == Reader)
                EXPECT_LE(money, 4000);
            else
                text += fmt::format("\n{}: {} {} {} {} {}", guest.Number(), guest.info.playerName, guest.info.isAdmin,
                    guest.house, money, server->robberies->CrewOf(guest).size());
        }
        for (const auto &[object, status] : server->things->Statuses())
            if (SharedObjectAt(object).type == MPObjectType::Other) text += fmt::format(" {}={}", object, status);
        for (int number = 1; number <= 20; number++)
            text += fmt::format(" {}", server->vehicles.GetVehicleInfo(number)->seats[0]);
        return text;
    }
    // In the order of the guests: number 1 has accounts[0].
    std::vector<int> accounts;

    std::string Server() const {
        std::string text = fmt::format(
            "{} {} {}", server->info.gameName, server->things->Statuses().size(), server->people->talk.size());
        for (const services::Guest &guest : server->guests)
            text += fmt::format("\n{}: {} {} {} {} {} {}", guest.Number(), guest.info.playerName, guest.info.isAdmin,
                guest.health, guest.armour, guest.weapon, guest.house);
        for (int number = 0; number < MPVehiclesList::Slots; number++)
            if (const auto vehicle = server->vehicles.GetVehicleInfo(number)) text += Shown(*vehicle);
        return text;
    }
};

/// Each line: message, sender, what must happen : bytes  # why. The file's head explains it.
TEST_F(DamagedMessagesTest, DamageChangesNothingElse) {
    // Sound messages are noticed: player 4 becomes a cop, and player 3 takes up weapon 2.
    const std::string client = Client(), server = Server();
    this->client->HandleMessage(std::vector<std::uint8_t>{5, 1, 4, 2, 0, 1});
    this->server->Take(*this->server->Find(Reader), std::vector<std::uint8_t>{2, 1, 0, 2, 0, 0, 0});
    // This check and the one after refilling are both needed before the loop: the first proves
    // that the texts notice a change, the second that refilling takes it back fully. Otherwise
    // equal texts would prove nothing about a damaged message.
    ASSERT_TRUE(Client() != client && Server() != server);
    FillClient();
    FillServer();
    ASSERT_TRUE(Client() == client && Server() == server);
    for (const MessageExample &one : ReadExamples("broken.txt")) {
        SCOPED_TRACE(one.line.substr(0, 200));
        const bool fromServer = one.from == NetMsg::Sender::Server;
        const auto message = NewMessage(one.name);
        const auto handle = [&](const std::vector<std::uint8_t> &bytes) {
            if (fromServer)
                this->client->HandleMessage(bytes);
            else
                this->server->Take(*this->server->Find(Reader), bytes);
            return fromServer ? Client() : Server();
        };
        if (one.name == "PingServerMessage") {
            EXPECT_FALSE(PingServerMessage().Deserialize(one.bytes));
        } else if (one.direction == "drop") {
            const std::string before = fromServer ? Client() : Server();
            // A dropped message must leave the state as it was and send nothing in return. `sent`
            // is a copy, so it keeps the value from before.
            const auto sent = this->server->sent;
            EXPECT_EQ(handle(one.bytes), before);
            if (!IsOrder(one.bytes)) {
                EXPECT_EQ(this->server->sent, sent) << "it was answered";
            }
        } else if (one.direction == "skip") {
            // Here `values` is the number of the bad entry. With "2" and three entries, the raw
            // bytes must lead to the same state as the message written again with only entries 1
            // and 3. Both runs start from a fresh fill, or the second would build on the first.
            ASSERT_TRUE(message->Deserialize(one.bytes, one.from));
            const std::string whole = handle(one.bytes);
            FillClient();
            FillServer();
            LeaveOut(*message, std::stoi(one.values));
            EXPECT_EQ(handle(message->Serialize(one.from)), whole);
        } else {
            // For the remaining directions the damage is tolerated: the fields read must equal
            // those written in the example. Handling comes afterwards without a comparison, as the
            // state may change.
            const auto expected = NewMessage(one.name);
            TextFields::Fill(*expected, one.from, one.values);
            EXPECT_TRUE(message->Deserialize(one.bytes, one.from));
            EXPECT_EQ(WithoutMarks(TextFields::Print(*message, one.from)),
                WithoutMarks(TextFields::Print(*expected, one.from)));
            handle(one.bytes);
        }
        FillClient();
        FillServer();
    }
}

TEST_F(DamagedMessagesTest, TheOtherSideKnowsEveryMessage) {
    for (const MessageExample &one : ReadExamples("examples.txt")) {
        if (!NewMessage(one.name)) continue;
        EXPECT_TRUE(one.from == NetMsg::Sender::Server ? client->HandleMessage(one.bytes)
                                                       : server->Take(*server->Find(Reader), one.bytes))
            << one.name;
        FillClient();
        FillServer();
    }
    // Goes through the commands up to End, which is excluded, with the other fields at their
    // defaults, so a command without an example is tried too.
    for (ServerCommandMessage order; order.command < server_command::End; order.command++) {
        EXPECT_TRUE(client->HandleMessage(order.Serialize(NetMsg::Sender::Server))) << "command " << order.command;
        FillClient();
    }
}

/// Examples with random damage, through every reader. For a second here; `./check fuzz MINUTES` goes on longer.
TEST_F(DamagedMessagesTest, RandomDamageBreaksNothing) {
    // Unset means one second; "0.5" gives 30. Text that is not a number reads as 0, and the loop
    // does not run at all.
    const char *minutes = std::getenv("FUZZ_MINUTES");
    const double seconds = minutes ? std::strtod(minutes, nullptr) * 60 : 1;
    const std::vector<MessageExample> examples = ReadExamples("examples.txt");
    MPPropertyOwners &owners = New("owners").Add<MPPropertyOwners>();
    PingServers &regions = New("regions").Add<PingServers>();
    MPPlayerStats stats(1);
    // Sound answers of different shapes: lists, JSON behind the 1337, a refusal and bracketed
    // pairs. A damaged one goes to all the readers below, whatever its shape, as a reader must
    // also get over an answer meant for another.
    const std::vector<std::string> answers{"1337,52,10,1,0,500000,0,1,2,800000,1,47,1,Max,1,COP,2255FF,2,0,1200000,0",
        R"(1337{"clanId":7,"updates":3,"motto":"By night","description":"We fly.","member_count":12,"totalLevel":420})",
        "1338You are not allowed to do that", "0,No", "1337,2,1,Here,1,127.0.0.1,7701,2,There,9,127.0.0.1,7702,0,0",
        "(valid=1337)(id=52)(robber_money=100)(robber_weapons=-122,4,5)(robber_rewards=1,2,3)(nickname=Ada %1one%2)"};
    using Form = ServiceAnswer::Form;
    const std::vector<Form> forms{Form::Fields, Form::Json, Form::Done, Form::Value, Form::Result, Form::Lists};
    // The fixed seed repeats the same damage on every run; a longer run only goes further along
    // the same sequence.
    Random random(7);
    const auto damage = [&](auto &bytes) {
        for (int times = random.Inclusive(1, 4); times > 0 && !bytes.empty(); times--) {
            const auto at = static_cast<std::size_t>(random.Below(static_cast<int>(bytes.size())));
            switch (random.Below(5)) {
            case 0:
                // `at` is below the size, so a cut takes at least one byte: six bytes cut at 2
                // leave two.
                bytes.resize(at);
                break;
            case 1:
                bytes.insert(bytes.end(), bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(at));
                break;
            default:
                using Byte = std::decay_t<decltype(bytes[0])>;
                // Three of five cases overwrite one byte. 255 comes up often, which turns a
                // one-byte count or length into its largest.
                bytes[at] = static_cast<Byte>(random.Chance(0.3f) ? 255 : random.Below(256));
            }
        }
    };
    using Clock = std::chrono::steady_clock;
    const auto since = [](Clock::time_point when) {
        return std::chrono::duration<double>(Clock::now() - when).count();
    };
    const Clock::time_point begun = Clock::now();
    // A crew that Reader is not in gives his messages something of others to spoil: OfOthers()
    // then shows 2 for both players.
    for (const int robber : {5, 6})
        server->Take(*server->Find(robber), ClientCommandMessage(client_command::Crew, 1, 0).Serialize());
    ASSERT_EQ(server->robberies->CrewOf(*server->Find(5)), (std::vector{5, 6}));
    const std::string before = OfOthers();
    long long count = 0;
    double longest = 0, early = 0;
    while (since(begun) < seconds) {
        const Clock::time_point round = Clock::now();
        for (int i = 0; i < 1000; i++, count++) {
            if (random.Below(10) == 0) {
                std::string text = random.Pick(answers);
                damage(text);
                const ServiceAnswer answer(text, random.Pick(forms));
                owners.ReadOwners(answer);
                std::string motto;
                Json(answer.data).Read("motto", motto);
                regions.AddPingServers(answer.fields, 1);
                PlayerStatsParser::Parse(text, stats);
                continue;
            }
            const MessageExample &example = random.Pick(examples);
            std::vector<std::uint8_t> bytes = example.bytes;
            damage(bytes);
            // Reader is looked up anew for each message: should an earlier one have made him
            // leave, his messages are skipped until the next refill.
            if (example.from == NetMsg::Sender::Server)
                client->HandleMessage(bytes);
            else if (services::Guest *guest = server->Find(Reader))
                server->Take(*guest, bytes);
        }
        longest = std::max(longest, since(round));
        // The last sample falls within the first third, when lasting buffers should have grown; on
        // a long run, memory may end up less than 64 megabytes above it.
        if (since(begun) < seconds / 3) early = Megabytes();
        // Must come before the refill, which would put the guests and cars right again and hide
        // the change.
        EXPECT_EQ(OfOthers(), before);
        PassFrame();
        FillClient();
        FillServer();
    }
    // A damaged count that makes a reader loop or allocate for long shows as a slow round.
    EXPECT_LT(longest, 5) << "seconds for a thousand";
    if (minutes) {
        EXPECT_LT(Megabytes() - early, 64);
    }
    if (minutes) fmt::print("{} damaged messages and answers; the slowest thousand took {:.2f} s\n", count, longest);
}

}
