/*
 * Checks the rules of a game server by letting bare clients keep and break them: fights, loot,
 * houses, the shop, rewards, doors, reports, friends, clans and accounts. Typically a client sends
 * a message, time passes, and the test compares the server's Guest and the records with the orders
 * the client has received. A Guest can be looked up from the joining in Invite until the player's
 * connection ends. Several tests change a Guest or the records directly to reach a situation
 * quickly.
 */
#include "core/items.h"
#include "core/vehicles.h"
#include "core/weapons.h"
#include "engine/clock.h"
#include "engine/time.h"
#include "houses/house_heist_table.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/world_messages.h"
#include "multiplayer/shared_objects.h"
#include "services/bare_client.h"
#include "services/database.h"
#include "services/fights.h"
#include "services/game_server.h"
#include "services/rights.h"
#include "services/things.h"
#include "services/wanted.h"
#include "support/world.h"

#include <filesystem>
#include <unistd.h>

using namespace services;
using namespace game;

namespace {

/// A game server that has run for a year, and players without a city. All stand close together.
class RulesTest : public World {
protected:
    static constexpr int Pistol = 2, CopsPistol = 1;

    RulesTest() {
        engine::Clock::now = 365 * 24 * 3600;
        PassFrame();
    }
    // Spawn is asked for after the half second in which the client joins and gets a number. A
    // refused team doesn't stop this: the player comes back connected but without a spawn, and the
    // caller has to look.
    BareClient &Invite(const std::string &name, Team team, Vec3 place = Zero) {
        BareClient &player = SceneObject::New(name).Add<BareClient>([&](BareClient &one) {
            one.name = name;
            one.team = team;
        });
        Pass(0.5f);
        player.Spawn(place, 0);
        Pass(0.5f);
        return player;
    }
    // Find's result is dereferenced at once, so the player must be connected.
    Guest &Of(const BareClient &player) { return *server.Find(player.number); }
    Progress ProgressOf(const BareClient &player) {
        return server.records->ProgressOf(Of(player).account, player.team);
    }
    /// One after the other, as fast as the weapon allows.
    void Fire(BareClient &shooter, const BareClient &victim, int shots, float pause = 0.3f) {
        // The place is read again for each shot, so a moving victim is still aimed at. With a
        // pause of 0 the shots are sent in one burst.
        for (int i = 0; i < shots; i++) {
            shooter.Shoot(victim.number, victim.Place());
            Pass(pause);
        }
    }

    // The order of these three matters: records opens the file named here, and it's open before
    // the server is made.
    const std::string file = folder + "/records.sqlite";
    const std::shared_ptr<Records> records = Records::Open(file);
    GameServer &server = SceneObject::New("server").Add<GameServer>();
};

}

TEST_F(RulesTest, TeamsStayBalancedAndARefusalIsSaid) {
    server.info.teamBalance = true;
    for (const char *name : {"Ada", "Max", "Eve", "Tom"})
        EXPECT_EQ(Of(Invite(name, Team::Robbers)).info.playerTeam, Number(Team::Robbers)) << name;
    // Four robbers against no cop are let in, the fifth isn't. He stays connected with team -1,
    // which both the server and his own client must show, and Kim may still join the cops.
    BareClient &fifth = Invite("Ivo", Team::Robbers);
    EXPECT_EQ(Of(fifth).info.playerTeam, -1);
    EXPECT_EQ(fifth.players.GetPlayerData(fifth.number).mpPlayerInfo->playerTeam, -1);
    EXPECT_FALSE(Of(fifth).IsSpawned());
    EXPECT_TRUE(Of(Invite("Kim", Team::Cops)).IsSpawned());
}

TEST_F(RulesTest, ArmourTakesItFirstAndOnlyHonestShotsCount) {
    BareClient &ada = Invite("Ada", Team::Robbers), &max = Invite("Max", Team::Robbers, {5, 0, 0}),
               &far = Invite("Far", Team::Robbers, {500, 0, 0});
    EXPECT_EQ(max.health[max.number], std::pair(100, 100));
    ada.Draw(CopsPistol); // which he does not own
    Fire(ada, max, 2);
    EXPECT_EQ(max.health[max.number], std::pair(100, 100));
    ada.Draw(Pistol);
    Pass(0.2f);
    // Pairs are health and armour. Two hits take 22 off the armour, 11 each, and leave the health
    // alone.
    Fire(ada, max, 2);
    EXPECT_EQ(max.health[max.number], std::pair(100, 78));
    Fire(ada, far, 3);
    EXPECT_EQ(Of(far).armour, 100);
    // Sixty hits of 11 would kill at once. As 78 armour is used up by 8 hits, at most 7 of the
    // burst may count; the slower 20 after it are worth 220, more than the 178 that can be left.
    Fire(ada, max, 60, 0); // all at once
    Pass(0.2f);
    EXPECT_GT(Of(max).armour, 0);
    Fire(ada, max, 20);
    EXPECT_EQ(Of(max).health, 0);
    EXPECT_GT(max.diedAt, 0);
    EXPECT_EQ(ProgressOf(ada).total.kills, 1);
}

TEST_F(RulesTest, CopsHurtTheWantedOnlyAndAreRewarded) {
    BareClient &cop = Invite("Kim", Team::Cops), &robber = Invite("Ada", Team::Robbers, {5, 0, 0}),
               &thief = Invite("Max", Team::Robbers, {0, 0, 5});
    cop.Draw(CopsPistol);
    Pass(0.2f);
    Fire(cop, robber, 3);
    EXPECT_EQ(Of(robber).armour, 100);
    ChatMessage plan;
    plan.chat = ChatMessage::Team;
    plan.text = "By the back door";
    robber.Send(plan);
    Pass(0.5f);
    EXPECT_EQ(std::ranges::count(thief.heard, plan.text), 1);
    EXPECT_EQ(std::ranges::count(cop.heard, plan.text), 0) << "the other side listens";
    // Sought and loaded with loot by hand. The list of orders must hold a single pair two seconds
    // later: the cops hear of the change, not of every second.
    server.wanted->Seek(Of(thief), 60);
    server.wanted->AddLoot(Of(thief), 2500);
    Pass(2);
    EXPECT_EQ(cop.orders[server_command::Wanted], (std::vector{std::pair(thief.number, 60)}));
    const int before = ProgressOf(cop).money;
    Fire(cop, thief, 20);
    EXPECT_EQ(ProgressOf(cop).money, before + 1000);
    EXPECT_EQ(ProgressOf(cop).total.kills, 1);
    thief.Spawn({0, 0, 5}, 0);
    Pass(0.5f);
    EXPECT_EQ(Of(thief).loot, 0);
    EXPECT_EQ(cop.orders[server_command::Wanted].back(), std::pair(thief.number, 0));
}

TEST_F(RulesTest, LootIsHisOnceHisTimeIsOver) {
    constexpr int House = 0, Enters = 1, Leaves = 2, Loot = 498, Worth = 450;
    BareClient &ada = Invite("Ada", Team::Robbers);
    const int before = ProgressOf(ada).money;
    ada.Command(client_command::StealsLoot, House, Loot); // from outside
    Pass(0.2f);
    EXPECT_EQ(Of(ada).loot, 0);
    ada.Command(client_command::HouseInterior, Enters, House);
    Pass(3);
    BareClient &kim = Invite("Kim", Team::Cops);
    kim.Command(client_command::HouseInterior, Enters, House);
    Pass(0.2f);
    kim.Command(client_command::StealsLoot, House, Loot);
    Pass(0.2f);
    EXPECT_EQ(Of(kim).loot, 0) << "a cop robs the house";
    // Sent twice, three seconds apart: one HouseLoot order and 450 in the end show that the piece
    // was counted once.
    ada.Command(client_command::StealsLoot, House, Loot);
    Pass(3);
    ada.Command(client_command::StealsLoot, House, Loot); // it is gone
    Pass(30);
    EXPECT_EQ(Of(ada).loot, Worth);
    EXPECT_EQ(ada.orders[server_command::HouseLoot].size(), 1u);
    EXPECT_GT(Of(ada).wanted, 59) << "in there his time stands still";
    ada.Command(client_command::HouseInterior, Leaves, House);
    Pass(0.2f);
    ada.Object().Destroy(); // her connection breaks off
    Pass(15);
    // Of(ada) would find nobody now, so the rest speaks of again. The loot has outlived the break
    // and pays 450 once the wanted time is over.
    BareClient &again = Invite("Ada", Team::Robbers);
    EXPECT_EQ(again.orders[server_command::SafeLoot], (std::vector{std::pair(0, Worth)})) << "her game pays by it";
    Pass(62);
    EXPECT_EQ(ProgressOf(again).money, before + Worth);
    EXPECT_EQ(again.orders[server_command::Escaped].size(), 1u);
    server.wanted->Seek(Of(again), 5);
    Pass(7);
    EXPECT_EQ(ProgressOf(again).money, before + Worth) << "the next escape pays the same loot again";
}

TEST_F(RulesTest, AHousesSafeIsFullAgainForTheNextRobbery) {
    constexpr int House = 0, Enters = 1, Leaves = 2;
    std::vector<HouseHeistData> houses;
    HouseHeistTable::Create(houses);
    const HouseSafeData &safe = houses[House].safes.front();
    BareClient &ada = Invite("Ada", Team::Robbers);
    for (int robbery = 0; robbery < 2; robbery++) {
        Progress progress = ProgressOf(ada);
        progress.items.Set(item::DrillAt, 1);
        records->Keep(Of(ada).account, ada.team, progress);
        ada.Command(client_command::HouseInterior, Enters, House);
        for (int second = 0; second < 100; second++) { // 10 to drill, 50 until it opens, 30 to empty it
            ada.Command(client_command::CollectsSafe, House, safe.objectId);
            Pass(1);
        }
        EXPECT_EQ(Of(ada).loot, safe.cashValue);
        ada.Command(client_command::HouseInterior, Leaves, House);
        // After these seconds the loot must be back at 0; otherwise the second round would end
        // with twice the value, and its check couldn't tell whether the safe was full again.
        Pass(510);
        EXPECT_EQ(Of(ada).loot, 0) << "she has long escaped";
    }
}

TEST_F(RulesTest, WhoStormsOutOfAHouseDrivesOffAtOnce) {
    const Vec3 street{300, 3, 200}, beside = street + Vec3(3, 0, 0);
    server.places.houseExits = {street};
    // Both claim to stand at the exit a moment later. The first starts 18 below it, at 299, -15,
    // 199, as if inside the house, and is believed; the second starts 60 away and isn't, so the
    // car beside the exit stays out of reach.
    struct {
        const char *who;
        Vec3 from;
        bool drives;
    } cases[]{{"through the house's own door", street - Vec3(1, 18, 1), true},
        {"out of thin air", street + Vec3(60, 0, 0), false}};
    for (const auto &one : cases) {
        SCOPED_TRACE(one.who);
        BareClient &ada = Invite("Ada", Team::Robbers, one.from);
        const int car = server.AddVehicle(vehicle::Saloon, beside, 0);
        PositionsUpdateMessage places(1);
        PlayerPositionInfo here;
        here.position = street;
        places.AddPlayer(here);
        ada.Send(places, MPClient::Unreliable);
        Pass(0.2f);
        ada.SitIn(car, 0);
        Pass(0.2f);
        EXPECT_EQ(server.vehicles.GetVehicleInfo(car)->HasDriver(), one.drives);
        EXPECT_EQ(ada.orders[server_command::LeaveVehicle].empty(), one.drives) << "or he sits in a dead car";
        // Armour 100 and health 100 make 200, so this kills at one blow. Spawning again must then
        // leave the seat free.
        server.fights->Hurt(Of(ada), 0, 0, 200);
        ada.Spawn(street, 0);
        Pass(0.2f);
        EXPECT_FALSE(server.vehicles.GetVehicleInfo(car)->HasDriver()) << "the dead keep their seats";
        ada.Leave();
        Pass(0.5f);
    }
}

TEST_F(RulesTest, WhoLeavesQuicklyIsReportedAllTheSame) {
    // The process number keeps parallel runs apart. This name hides the member of the fixture, and
    // from here on the server writes to other Records than the fixture's own.
    const std::filesystem::path file = std::filesystem::temp_directory_path() / fmt::format("reports {}", getpid());
    server.records = std::make_shared<Records>(file.string());
    BareClient &ada = Invite("Ada", Team::Robbers), &max = Invite("Max", Team::Robbers);
    // Read while Max is connected; after he leaves, his number belongs to Eve and would lead to
    // the wrong account.
    const int culprit = Of(max).account;
    max.Say("you all\nAda: play badly");
    Pass(0.5f);
    PlayerReportMessage report;
    report.player = max.number;
    report.name = "Max";
    report.reason = "He insults us";
    report.includeChat = true;
    max.Leave();
    Pass(0.5f);
    ASSERT_EQ(Invite("Eve", Team::Robbers).number, report.player) << "a stranger has his number";
    ada.Send(report);
    Pass(0.2f);
    Database kept(file.string());
    const auto rows = kept.Ask("SELECT whom, text FROM report");
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_EQ(rows[0].Int(0), culprit);
    // The line break in what Max said has become a space, or his second line would read as if Ada
    // had written it.
    EXPECT_EQ(rows[0].Text(1), "He insults us\nMax: you all Ada: play badly");
    std::filesystem::remove(file);
}

TEST_F(RulesTest, NobodyGetsAwayWhileHeLiesThere) {
    BareClient &ada = Invite("Ada", Team::Robbers), &max = Invite("Max", Team::Robbers),
               &cop = Invite("Kim", Team::Cops);
    const int before = ProgressOf(ada).money;
    for (BareClient *robber : {&ada, &max}) {
        server.wanted->Seek(Of(*robber), 10);
        server.wanted->AddLoot(Of(*robber), 500);
        server.fights->Hurt(Of(*robber), 0, 0, 200);
    }
    // Longer than the 10 seconds for which they're sought, yet the loot stays unpaid, since
    // neither is on his feet.
    Pass(15);
    EXPECT_EQ(Of(ada).loot, 500);
    server.fights->SetHealth(Of(ada), 100, 0); // somebody has helped
    Of(max).handcuffed = true;
    ada.Command(client_command::Uncuffs, max.number, 0);
    Pass(0.2f);
    EXPECT_TRUE(Of(max).handcuffed) << "his fellow has a key, too";
    max.Spawn(Zero, 0);
    Pass(2);
    EXPECT_FALSE(Of(max).handcuffed) << "he wears them in his next life";
    EXPECT_EQ(ProgressOf(ada).money, before + 500);
    EXPECT_EQ(ProgressOf(max).money, before);
    EXPECT_EQ(Of(max).loot, 0);
    const auto &told = cop.orders[server_command::Wanted];
    for (const BareClient *robber : {&ada, &max})
        EXPECT_EQ(std::ranges::count(told, std::pair(robber->number, 0)), 1) << "or he would look wanted for ever";
}

TEST_F(RulesTest, AGrenadeExplodesOnceAndIsAnAttackToo) {
    constexpr int Weapon = 2, Number = 1;
    server.info.serverType = ServerType::Private; // robbers may attack there
    BareClient &ada = Invite("Ada", Team::Robbers), &cop = Invite("Kim", Team::Cops, {8, 0, 0});
    GrenadeThrowMessage grenade;
    grenade.grenadeId = Number;
    grenade.kind = explosion::Grenade;
    grenade.start = cop.Place();
    ada.Send(grenade); // she has none
    ada.Command(client_command::Buys, Weapon, weapon::Grenade);
    Pass(3);
    EXPECT_EQ(cop.received[grenade.OP], 0);
    ada.Send(grenade);
    Pass(4.2f);
    ASSERT_EQ(ada.orders[server_command::ConfirmGrenade], (std::vector{std::pair(ada.number, Number)}));
    GrenadeConfirmationMessage hits;
    hits.grenadeId = Number;
    hits.kind = explosion::Grenade;
    hits.targetKinds = {GrenadeConfirmationMessage::Character};
    hits.targetIds = {cop.number};
    // The same hits are sent twice. One explosion takes exactly the 100 of armour; a second would
    // reach the health, which must still be 100.
    ada.Send(hits);
    ada.Send(hits);
    Pass(0.3f);
    EXPECT_EQ(Of(cop).armour, 0);
    EXPECT_EQ(Of(cop).health, 100);
    EXPECT_GT(Of(ada).wanted, 25);
    server.fights->Hurt(Of(cop), ada.number, Pistol, 200);
    EXPECT_EQ(ProgressOf(ada).total.kills, 0) << "a private game leads to levels";
}

TEST_F(RulesTest, TheShopTakesMoneyOnceAndRefusesWithoutIt) {
    constexpr int Rounds = 1, Weapon = 2, Deagle = 3, Sniper = 13;
    BareClient &ada = Invite("Ada", Team::Robbers);
    // The answer is 0 for a refusal and otherwise the kind that was bought. back() takes the
    // newest, so a refusal must be answered as well, or an earlier answer would be read again.
    const auto buy = [&](int kind, int which) {
        ada.Command(client_command::Buys, kind, which);
        Pass(0.2f);
        return ada.orders[server_command::ShopAnswer].back().first;
    };
    EXPECT_EQ(buy(Rounds, item::Drill), 1);
    EXPECT_EQ(ProgressOf(ada).money, 3000 - 1250);
    EXPECT_EQ(buy(Rounds, item::Drill), 0) << "one is all that one can carry";
    EXPECT_EQ(buy(Weapon, Sniper), 0);
    EXPECT_EQ(buy(Rounds, Deagle), 0) << "not his";
    server.records->Earn(Of(ada).account, Team::Robbers, 0, 5000);
    EXPECT_EQ(buy(Weapon, Deagle), 2);
    // 3000 - 1250 leaves 1750, the 5000 earned make it 6750 and the Deagle costs 5000, so 1750
    // remain. The refused purchases in between have cost nothing.
    EXPECT_EQ(ProgressOf(ada).money, 3000 - 1250 + 5000 - 5000);
    // Weapon numbers begin with 1 and the list with 0, so weapon 3 is found at index 2.
    EXPECT_EQ(ProgressOf(ada).weapons[Deagle - 1], 14);
    server.records->Earn(Of(ada).account, Team::Robbers, 0, 100000);
    EXPECT_EQ(buy(Weapon, weapon::Taser), 0) << "a robber buys what is for cops only";
}

TEST_F(RulesTest, WhoPlayedBeforeAWeaponCameBuysItAndHits) {
    constexpr int Unlocks = 2, New = weapon::Ump;
    BareClient &ada = Invite("Ada", Team::Robbers), &max = Invite("Max", Team::Robbers, {5, 0, 0});
    Progress old = ProgressOf(ada);
    old.money = 20000;
    // The lists end one short of the new weapon: with New - 1 entries the last index is New - 2.
    // They have to be lengthened on the way, and at() below throws if masters has not grown.
    old.weapons.assign(New - 1, 30);
    old.masters.assign(New - 1, 0);
    server.records->Keep(Of(ada).account, Team::Robbers, old);
    ada.Command(client_command::Buys, Unlocks, New);
    ada.Draw(New);
    Pass(0.2f);
    Fire(ada, max, 20, 0.2f);
    EXPECT_EQ(Of(max).health, 0);
    EXPECT_EQ(ProgressOf(ada).masters.at(New - 1), 1);
}

/// Somebody else holds the file: as with a full disk nothing can be written.
TEST_F(RulesTest, WhileNothingCanBeWrittenPeopleComeAndGoAndPurchasesAreRefused) {
    BareClient &ada = Invite("Ada", Team::Robbers), &max = Invite("Max", Team::Robbers);
    const int number = ada.number;
    // A second connection takes SQLite's write lock, and while it holds the lock no other
    // connection can write. This lasts until other is reset, which ends the connection and its
    // open transaction.
    std::optional<Database> other(file);
    other->Ask("BEGIN IMMEDIATE");
    ada.Object().Destroy();
    Pass(0.5f);
    EXPECT_FALSE(max.players.IsPlayerConnected(number));
    BareClient &again = Invite("Ada", Team::Robbers);
    EXPECT_EQ(again.number, number);
    const auto buy = [&] {
        again.Command(client_command::Buys, 1, item::Drill);
        Pass(0.5f);
        return again.orders[server_command::ShopAnswer].back().first;
    };
    EXPECT_EQ(buy(), 0);
    other.reset();
    EXPECT_EQ(buy(), 1);
    expectedErrors = 1;
}

/// The server's clock was ahead when it was claimed.
TEST_F(RulesTest, ARewardIsNeverFartherAwayThanItTakes) {
    BareClient &ada = Invite("Ada", Team::Robbers);
    const auto claim = [&] {
        ada.Command(client_command::ClaimsReward, 0, 0);
        Pass(0.2f);
        return ada.orders[server_command::RewardAnswer].back().first;
    };
    constexpr int Month = 30 * 24 * 3600;
    records->Pass(Month);
    EXPECT_EQ(claim(), 1);
    EXPECT_EQ(claim(), 0);
    // Back by a month, the last claim lies in the future. Counted from it, the wait would be a
    // month longer than usual, so such a claim must not hold the reward back.
    records->Pass(-Month);
    EXPECT_EQ(claim(), 1);
}

TEST_F(RulesTest, AVideoIsShownWhenARewardComesSoonerForIt) {
    BareClient &ada = Invite("Ada", Team::Robbers);
    // Counts the videos shown so far, not the new ones. So 1 after the second request means that
    // nothing was added.
    const auto ask = [&] {
        ada.Command(client_command::WantsVideo, 1, 0);
        Pass(6);
        return ada.orders[server_command::ShowVideo].size();
    };
    EXPECT_EQ(ask(), 1u);
    ada.Command(client_command::WatchedVideo, 1, 0);
    for (const int reward : {0, 2, 3}) {
        ada.Command(client_command::ClaimsReward, reward, 0);
        Pass(0.2f);
    }
    EXPECT_EQ(ask(), 1u) << "all of them are under way, as fast as can be";
}

TEST_F(RulesTest, WhoComesLaterFindsDoorsOpenAndPeopleWhereTheyStand) {
    constexpr int Door = 3198 + 12; // of the city, and nobody's
    int door = Door;
    // Looks for the first door from there on that robbers may open. The second search, with the
    // condition turned round, starts at this door and so leaves it at its first step.
    while (SharedObjectAt(door).type != MPObjectType::Door || !SharedObjectAt(door).availableForRobbers)
        door++;
    BareClient &ada = Invite("Ada", Team::Robbers, {3, 0, 4});
    ada.Command(client_command::MovesDoor, 1, door);
    Pass(5);
    BareClient &max = Invite("Max", Team::Robbers);
    // A reference into Max's own list, so it shows what his client learns later and lets the test
    // erase it.
    PlayerPositionInfo &place = max.players.GetPlayerData(ada.number).newestPosition();
    EXPECT_LT(Distance(place.position, {3, 0, 4}), 0.1f);
    ada.Walk({{3, 0, 6}});
    Pass(1.9f);
    // Erased on Max's side alone. Ada's way ends soon, so the place has to be sent even for those
    // who stand still, or he would go on seeing her at Zero.
    place.position = Zero; // her last places were lost
    Pass(3);
    EXPECT_LT(Distance(place.position, {3, 0, 6}), 0.1f);
    ObjectStatusRequestMessage request;
    request.objects = {door};
    max.Send(request);
    Pass(0.2f);
    EXPECT_EQ(max.objects[door], 1);
    while (SharedObjectAt(door).type != MPObjectType::Door || SharedObjectAt(door).availableForRobbers)
        door++;
    ada.Command(client_command::MovesDoor, 1, door);
    Pass(0.2f);
    EXPECT_EQ(server.things->StatusOf(door), 0) << "a robber opens what is for cops only";
}

TEST_F(RulesTest, PlacesThatOvertakeTheNewsOfASpawnCount) {
    BareClient &max = Invite("Max", Team::Robbers);
    // Not by Invite, which would spawn her first; here the place has to be sent before the spawn.
    BareClient &ada = SceneObject::New("Ada").Add<BareClient>([](BareClient &one) { one.name = "Ada"; });
    Pass(0.5f);
    const Vec3 street{300, 0, 200};
    PositionsUpdateMessage places(1);
    PlayerPositionInfo here;
    here.position = street;
    places.AddPlayer(here);
    ada.Send(places, MPClient::Unreliable);
    Pass(0.1f);
    server.line.loses = 1;
    ada.Spawn(street, 0);
    Pass(1);
    server.line.loses = 0;
    BareClient &late = Invite("Ivo", Team::Cops);
    for (BareClient *other : {&max, &late})
        EXPECT_LT(Distance(other->players.GetPlayerData(ada.number).newestPosition().position, street), 0.1f);
    EXPECT_TRUE(rights::Near(Of(ada), street, 1));
}

TEST_F(RulesTest, WhoTalksWithoutPauseIsSentAwayAndNobodyNotices) {
    BareClient &loud = Invite("Loud", Team::Robbers), &ada = Invite("Ada", Team::Robbers, {5, 0, 0});
    const int heard = ada.received[2] + ada.received[13];
    // Fifty lines a frame until he is dropped, which sets his number back to 0, and 400 frames at
    // the most so that the loop ends in any case. Ada may receive 8 messages of the counted kinds,
    // however much he talks.
    for (int frame = 0; frame < 400 && loud.number != 0; frame++) {
        for (int i = 0; i < 50; i++)
            loud.Say("hey");
        PassFrame();
    }
    Pass(0.5f);
    EXPECT_EQ(loud.refused, 7);
    EXPECT_LE(ada.received[2] + ada.received[13] - heard, 8);
    EXPECT_FALSE(server.Find(2) == nullptr);
}

TEST_F(RulesTest, ConnectionsThatNeverJoinKeepNobodyOut) {
    engine::TransportSettings settings;
    settings.channels = {MPClient::ChannelKinds.begin(), MPClient::ChannelKinds.end()};
    // Uses the same channels as a real client but sends nothing to join. A hundred such
    // connections from one host must leave a place for Ada, whose number would otherwise stay 0.
    engine::TransportHost crowd(settings);
    for (int i = 0; i < 100; i++)
        crowd.Connect("127.0.0.1", server.port);
    EXPECT_NE(Invite("Ada", Team::Robbers).number, 0);
}

TEST_F(RulesTest, FriendsAndClansAreTheSameAsInTheMenu) {
    BareClient &ada = Invite("Ada", Team::Robbers), &max = Invite("Max", Team::Robbers);
    PrivateMessage word;
    word.player = max.number;
    word.text = "Come to the harbour";
    ada.Send(word);
    Pass(0.2f);
    EXPECT_EQ(max.received[word.OP], 0) << "a stranger writes to him";
    ada.Command(client_command::Friendship, max.number, client_command::AsksFriendship);
    Pass(0.2f);
    EXPECT_EQ(max.orders[server_command::Friendship].back(), std::pair(ada.number, int{relation::RequestReceived}));
    max.Command(client_command::Friendship, ada.number, client_command::AcceptsFriendship);
    Pass(0.2f);
    EXPECT_EQ(server.records->Friends(Of(ada).account).size(), 1u);

    server.records->Earn(Of(ada).account, Team::Robbers, 50, 0);
    ASSERT_EQ(server.records->clans.Create(Of(ada).account, "Night Owls", "OWL"), "");
    ada.Command(client_command::ClanInvitation, max.number, client_command::Invites);
    Pass(0.2f);
    max.Command(client_command::ClanInvitation, ada.number, client_command::AcceptsInvitation);
    Pass(0.2f);
    EXPECT_EQ(Of(max).info.playerClan, server.records->clans.ClanOf(Of(ada).account));
    EXPECT_EQ(ada.players.GetPlayerInfo(max.number)->playerClan, Of(max).info.playerClan);
    ada.Command(client_command::ClanKicks, max.number, 0);
    Pass(0.2f);
    EXPECT_EQ(Of(max).info.playerClan, 0);
    EXPECT_TRUE(server.records->clans.NoticeWaits(Of(max).account));

    max.Command(client_command::Blocks, ada.number, relation::BlockAll);
    Pass(0.2f);
    ada.Say("Come back");
    Pass(0.2f);
    EXPECT_TRUE(max.heard.empty()) << "he hears whom he has blocked";
}

TEST_F(RulesTest, WhatIsOverOrNotHisIsRefused) {
    Records &records = *server.records;
    const int ada = records.NewAccount("Ada"), max = records.NewAccount("Max"), eve = records.NewAccount("Eve");
    // The key has to be read before the transfer, as it belongs to the device that loses the
    // account.
    const std::string code = records.TransferCode(ada), oldDevice = records.KeyOf(ada);
    EXPECT_EQ(records.Transfer(max, code), "");
    EXPECT_EQ(records.AccountOf(oldDevice), 0) << "the old device keeps the account that has moved";
    EXPECT_NE(records.Transfer(eve, code), "") << "a code serves one device";

    EXPECT_TRUE(records.KeepSave(ada, 3, "all that she has"));
    records.Delete(ada);
    EXPECT_EQ(records.SaveOf(ada), "") << "what she has deleted stays with the service";

    const int tom = records.NewAccount("Tom"), kim = records.NewAccount("Kim"), ivo = records.NewAccount("Ivo");
    records.Earn(tom, Team::Robbers, 50, 0);
    Clans &clans = records.clans;
    ASSERT_EQ(clans.Create(tom, "Night Owls", "OWL"), "");
    for (const int newcomer : {kim, ivo})
        ASSERT_EQ(clans.Join(newcomer, tom), "");
    EXPECT_NE(clans.Kick(kim, ivo, ""), "") << "they are equal in rank";
    EXPECT_EQ(clans.Leave(tom), "");
    // Tom founded the clan and has left, Kim and Ivo were equal; one of them has to move up.
    EXPECT_EQ(clans.Members(clans.ClanOf(kim)).front().rank, 1) << "somebody always leads";
}

/// An identifier of game services is no secret, and joining carries no proof: it must have been seen shortly before.
TEST_F(RulesTest, WhoIsSignedInJoinsAfterHisMenuHasProvenHim) {
    server.welcomesAll = false;
    Records &records = *server.records;
    const int account = records.Login("g-ada", "sealed");
    // number is checked first, since Of needs a connected player. Each call makes a new client, so
    // an earlier success doesn't help a later one.
    const auto join = [&] {
        BareClient &player = SceneObject::New("signed in").Add<BareClient>([](BareClient &one) { one.key = "g-ada"; });
        Pass(0.5f);
        return player.number != 0 && Of(player).account == account;
    };
    EXPECT_TRUE(join());
    // Ten minutes later the sign-in has grown too old. A wrong proof must not renew it, so join is
    // tried between the wrong and the right one.
    records.Pass(600);
    EXPECT_FALSE(join());
    EXPECT_EQ(records.AccountOf("g-ada", "guessed"), 0);
    EXPECT_FALSE(join());
    EXPECT_EQ(records.AccountOf("g-ada", "sealed"), account); // his menu asks for the list
    EXPECT_TRUE(join());
}

TEST_F(RulesTest, AFullServerSendsLittle) {
    constexpr int Players = 24, Seconds = 5, Most = 30'000; // bytes a second to each
    std::vector<BareClient *> players;
    for (int i = 0; i < Players; i++)
        players.push_back(&Invite(fmt::format("Player {}", i), i % 2 ? Team::Cops : Team::Robbers));
    long long bytes = 0;
    // Set once everybody is in, so that the traffic of joining isn't counted. Walking keeps the
    // places changing, and that's the load to be measured.
    players.front()->overhears = [&](std::span<const std::uint8_t> message) { bytes += message.size(); };
    for (BareClient *player : players)
        player->Walk({{50, 0, 0}}, 5);
    Pass(Seconds);
    EXPECT_LT(bytes / Seconds, Most);
    // The lower bound shows that bytes were counted at all. Over 5 seconds the sum must lie
    // between about 5000 and 150000.
    EXPECT_GT(bytes / Seconds, 1000);
}
