/*
 * Plays robberies of businesses from joining a crew to the reopening of the place, with bare
 * clients against a game server in one world. A test invites robbers, sends their commands, lets
 * time pass and then compares the server's own state with what the clients were told. Much rests
 * on two spans: a crew gathers until fifteen seconds after the last has joined, and the waits of
 * 301 seconds bring a finished business back to its open state.
 */
#include "services/robberies.h"

#include "content/businesses/places.h"
#include "core/businesses.h"
#include "core/items.h"
#include "engine/clock.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/world_messages.h"
#include "multiplayer/shared_objects.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "services/purse.h"
#include "services/things.h"
#include "services/wanted.h"
#include "support/world.h"

using namespace services;

namespace {

/// Robbers without a city on a server that has run for a year and knows where everything stands.
class OnlineRobberyTest : public World {
protected:
    // What one client has been told, kept apart from what the server holds, so that a test can
    // compare both. The listener set in Invite fills it; steps grows with each update about a
    // single heist, repeats included, so announcements can be counted.
    struct Robber {
        BareClient &client;
        std::vector<int> steps; // of the robbery, as he was told
        int money = 0;          // the whole loot, likewise
        int bag = 0;            // how full it is shown, in percent
        int escaped = 0;
        int help = 0;   // what he heard last about his own revival
        int things = 0; // messages about their states
        HeistData heist;
    };

    OnlineRobberyTest() {
        engine::Clock::now = 365 * 24 * 3600;
        server = &SceneObject::New("server").Add<GameServer>();
        for (int business = 0; business < business::Count; business++) {
            server->places.robberies.push_back(content::PlacesOf(business));
            server->places.businesses.push_back(server->places.robberies.back().centre); // time stands still there
        }
        PassFrame(); // it listens
    }
    // Takes a second of the world's time to let him join and spawn. The purchases of C4 and drill
    // are merely sent at the end, so the caller's next Pass must let them through. Inviting a name
    // again makes a new Robber with a fresh record.
    Robber &Invite(const char *name, Vec3 place) {
        auto &client = SceneObject::New(name).Add<BareClient>([&](BareClient &one) { one.name = name; });
        Robber &robber = *robbers.emplace_back(std::make_unique<Robber>(client));
        client.overhears = [&robber](std::span<const std::uint8_t> bytes) {
            if (HeistsUpdateMessage update; update.Deserialize(bytes) && update.heists.size() == 1) {
                robber.heist = update.heists[0];
                robber.steps.push_back(robber.heist.heistStep);
            }
            if (ObjectStatusListMessage states; states.Deserialize(bytes)) robber.things++;
            if (ServerCommandMessage order; order.Deserialize(bytes)) {
                if (order.command == server_command::HeistMoney) {
                    robber.money = order.values[0];
                    robber.bag = order.argument;
                }
                // Orders about another's revival must not touch help, since in one test two
                // robbers lie dead together and hear different values.
                if (order.command == server_command::Revive && order.argument == robber.client.number)
                    robber.help = order.values[0];
                robber.escaped += order.command == server_command::Escaped;
            }
        };
        Pass(0.5f);
        client.Spawn(place, 0);
        Pass(0.5f);
        const Guest &guest = GuestOf(robber);
        Progress rich = server->records->ProgressOf(guest.account, Team::Robbers);
        rich.money = 1000000;
        server->records->Keep(guest.account, Team::Robbers, rich);
        for (int item : {item::C4, item::Drill})
            client.Command(client_command::Buys, 1, item);
        return robber;
    }
    // Needs a connected client, for the result of Find is dereferenced at once.
    Guest &GuestOf(const Robber &robber) { return *server->Find(robber.client.number); }
    const BusinessPlaces &Places(int business) const {
        return server->places.robberies.at(static_cast<std::size_t>(business));
    }
    const HeistState &State(int business) const { return server->robberies->StateOf(business); }
    int Shown(int business, int element) const { return server->things->StatusOf(ObjectOf(business, element)); }
    // Gives up without a word after 300 frames and leaves him walking, so a longer way needs
    // further time from the caller.
    void Go(Robber &robber, Vec3 place) {
        robber.client.Walk({place}, 8);
        for (int i = 0; i < 300 && !robber.client.Arrived(); i++)
            PassFrame();
    }
    void Join(Robber &robber, int business) { robber.client.Command(client_command::Crew, 1, business); }

    /// Does whatever one does there until all is taken.
    void Rob(Robber &robber, int business) {
        // One sequence serves every business: a Zero position, a Zero size or an empty list stands
        // for something this one doesn't have and is skipped. The robbery must be under way and
        // the robber in its crew, or the server refuses his commands at the cases.
        const BusinessPlaces &places = Places(business);
        const auto over = [&] { return State(business).heistStep == HeistState::Finished; };
        for (Vec3 place : {places.plantBombObjective, places.plantDrillObjective, places.startHackingObjective})
            if (place != Zero) Go(robber, place);
        // jewel isn't set back for the next case, because the goods are numbered through the whole
        // shop. If the first case holds 0, 1 and 2, the second begins with 3.
        for (int glass = 0, jewel = 0; glass < static_cast<int>(places.jewelleryData.size()); glass++) {
            const GlassData &one = places.jewelleryData[static_cast<std::size_t>(glass)];
            Pass(business == business::JewelryStore && glass == 0 ? 15 : 0); // the drill is mounted first
            Go(robber, one.zone.centre);
            Pass(0.2f);
            const int command =
                business == business::JewelryStore ? client_command::JewelryStore : client_command::WatchShop;
            // The value -1 means the glass itself, which has to break before the goods behind it
            // can be taken.
            robber.client.Command(command, glass, -1);
            Pass(0.2f);
            for (std::size_t i = 0; i < one.jewellery.size(); i++)
                robber.client.Command(command, glass, jewel++);
            Pass(0.2f);
        }
        if (places.plantDrillObjective != Zero) Go(robber, places.plantDrillObjective);
        if (places.plantBombObjective != Zero || places.startHackingObjective != Zero) Pass(35);
        if (places.collectTrigger.size != Zero) Go(robber, places.collectTrigger.centre);
        for (Vec3 till : {places.cashRegister1, places.cashRegister2}) {
            if (till == Zero) continue;
            Go(robber, till);
            Pass(21);
        }
        for (int i = 0; i < 300 && !over(); i++)
            Pass(1);
        // A failure here returns from Rob alone; the calling test goes on, and its later checks
        // may fail in its wake.
        ASSERT_TRUE(over()) << business;
    }

    GameServer *server = nullptr;
    // Pointers, so that a Robber stays where he is while the vector grows; his listener and the
    // tests keep references to him.
    std::vector<std::unique_ptr<Robber>> robbers;
};

}

TEST_F(OnlineRobberyTest, ACrewOfTwoSharesWhatEachBusinessHas) {
    // Lowest and highest stake by business number, which is why the count of rows must match.
    // Equal bounds mean that the stake doesn't vary.
    constexpr int dollars[][2]{{2000, 2500}, {2000, 2500}, {20000, 40000}, {17700, 27700}, {60000, 60000},
        {60000, 60000}, {9600, 9600}, {45000, 45000}, {75000, 75000}, {75000, 75000}};
    static_assert(std::size(dollars) == business::Count);
    for (int business = 0; business < business::Count; business++) {
        SCOPED_TRACE(business::facts[business].name);
        const Vec3 inside = Places(business).heistTrigger.centre;
        Robber &ada = Invite("Ada", inside), &max = Invite("Max", inside);
        Join(ada, business);
        // Ada has waited 19 seconds and Max 14 when it must still gather, so the second to join
        // starts the wait anew. Two more seconds take Max to 16 and past the limit.
        Pass(5);
        Join(max, business);
        Pass(14);
        EXPECT_EQ(State(business).heistStep, HeistState::Gathers) << "fifteen seconds after the last has joined";
        EXPECT_EQ(State(business).CrewCount(), 2);
        Pass(2);
        EXPECT_EQ(std::ranges::count(max.steps, 2), 1) << "told once";
        EXPECT_GT(GuestOf(ada).wanted, 50);
        // Copied before anything is taken, so that the later comparison shows the full amount
        // brought out. Of a stake of 45000 each gets 22500 as loot, while Max is told the whole
        // 45000.
        const int stake = State(business).currentMoney;
        Rob(ada, business);
        EXPECT_GE(stake, dollars[business][0]);
        EXPECT_LE(stake, dollars[business][1]);
        EXPECT_EQ(State(business).currentMoney, stake) << "all of it";
        EXPECT_EQ(max.money, stake) << "the other hears of it, too";
        EXPECT_EQ(GuestOf(ada).loot, stake / 2);
        EXPECT_EQ(GuestOf(max).loot, stake / 2);
        for (int event : {4, 5, 6})
            EXPECT_LE(std::ranges::count(ada.steps, event), 1) << event;
        for (Robber *robber : {&ada, &max})
            robber->client.Leave();
        Pass(301);
        EXPECT_EQ(State(business).heistStep, HeistState::Open);
        EXPECT_EQ(State(business).CrewCount(), 0);
        for (int element = 0; ObjectOf(business, element) != -1; element++)
            EXPECT_EQ(Shown(business, element), 0) << "whole again: " << element;
    }
}

TEST_F(OnlineRobberyTest, WhoMayNotTakesNothing) {
    const Vec3 inside = Places(business::WatchShop).heistTrigger.centre;
    Robber &ada = Invite("Ada", inside), &eve = Invite("Eve", inside);
    Join(eve, business::CentralBank);
    Pass(0.2f);
    EXPECT_EQ(State(business::CentralBank).CrewCount(), 0) << "she stands elsewhere";
    EXPECT_EQ(eve.steps.back(), 0) << "but her key lives again";
    GuestOf(eve).info.playerTeam = Number(Team::Cops);
    Join(eve, business::WatchShop);
    Pass(0.2f);
    EXPECT_EQ(State(business::WatchShop).CrewCount(), 0) << "a cop joins the robbers";
    GuestOf(eve).info.playerTeam = Number(Team::Robbers);
    const GlassData &first = Places(business::WatchShop).jewelleryData[0];
    Go(ada, first.zone.centre);
    // Answers with both states in one number, the panes in the thousands. Each state has one bit
    // for a piece: pane 0 gives 1 and watch 1 gives 2, so 1 * 1000 + 2 = 1002.
    const auto press = [&](Robber &robber, int glass, int watch) {
        const int before = robber.things;
        robber.client.Command(client_command::WatchShop, glass, watch);
        Pass(0.2f);
        EXPECT_GT(robber.things, before) << "refused or not, his button waits for an answer";
        return Shown(business::WatchShop, pieces::Watches.panes) * 1000 +
               Shown(business::WatchShop, pieces::Watches.goods);
    };
    EXPECT_EQ(press(ada, 0, -1), 0) << "before it has begun";
    Join(ada, business::WatchShop);
    Pass(16);
    // The order matters, as each row starts from what the last one left. Four refusals keep 0, the
    // glass brings 1000, watch 5 behind another pane changes nothing, watch 1 adds 2, and asking
    // for it again adds no more.
    struct {
        const char *what;
        Robber &who;
        int glass, watch, shown;
    } cases[]{{"through the glass", ada, 0, 0, 0}, {"another case", ada, 3, -1, 0}, {"no case", ada, 99, -1, 0},
        {"a stranger", eve, 0, -1, 0}, {"the glass", ada, 0, -1, 1000}, {"a watch of another case", ada, 0, 5, 1000},
        {"a watch", ada, 0, 1, 1002}, {"the same watch", ada, 0, 1, 1002}};
    for (const auto &one : cases)
        EXPECT_EQ(press(one.who, one.glass, one.watch), one.shown) << one.what;
    EXPECT_EQ(GuestOf(ada).loot, first.jewellery[1].cashValue) << "paid once";
    EXPECT_EQ(GuestOf(eve).loot, 0);
}

TEST_F(OnlineRobberyTest, ThreeGetTwentyThousandEachWhereMoneyCounts) {
    for (const ServerType type : {ServerType::Public, ServerType::Private}) {
        server->info.serverType = type;
        const Vec3 inside = Places(business::CentralBank).heistTrigger.centre;
        std::vector<Robber *> crew;
        std::vector<int> before;
        for (const char *name : {"Ada", "Max", "Eve"})
            Join(*crew.emplace_back(&Invite(name, inside)), business::CentralBank);
        Pass(16);
        // Read after the purchases have gone through, so that the difference at the end is the
        // share alone: 20000 for each of the three, 60000 together.
        for (const Robber *one : crew)
            before.push_back(server->purse->Money(GuestOf(*one)));
        Rob(*crew[0], business::CentralBank);
        for (Robber *one : crew)
            one->client.Walk({inside + Vec3(900, 0, 0)}, 8);
        Pass(300);
        for (std::size_t i = 0; i < crew.size(); i++) {
            EXPECT_EQ(crew[i]->escaped, 1);
            EXPECT_EQ(server->purse->Money(GuestOf(*crew[i])) - before[i], type == ServerType::Public ? 20000 : 0);
            crew[i]->client.Leave();
        }
        Pass(301);
    }
}

TEST_F(OnlineRobberyTest, WhoWaitedInVainJoinsElsewhere) {
    const Vec3 bank = Places(business::CentralBank).heistTrigger.centre,
               bets = Places(business::BetCenter).heistTrigger.centre,
               watches = Places(business::WatchShop).heistTrigger.centre;
    Robber &ada = Invite("Ada", bank);
    Join(ada, business::CentralBank);
    Pass(5);
    // Ada keeps a place in the bank's crew but stands elsewhere. Max's fifteen seconds run out
    // during the 20 below, and still the bank only gathers.
    ada.client.Walk({bets}, 8);
    Pass(25);
    Join(Invite("Max", bank), business::CentralBank);
    Pass(20);
    EXPECT_EQ(State(business::CentralBank).heistStep, HeistState::Gathers) << "it doesn't begin with one who has gone";
    Join(ada, business::BetCenter);
    Pass(2);
    ada.client.Walk({watches}, 8); // next door, so that his place at the bets is still kept
    Pass(10);
    // Twelve seconds after joining the bets, thus still within the gathering there. The new place
    // must replace the old one: 16 seconds later the watches are under way and the bets open.
    Join(ada, business::WatchShop);
    Pass(16);
    EXPECT_EQ(State(business::BetCenter).heistStep, HeistState::Open);
    EXPECT_EQ(State(business::WatchShop).heistStep, HeistState::UnderWay);
}

TEST_F(OnlineRobberyTest, ItEndsWhenNobodyIsLeft) {
    const Vec3 inside = Places(business::BetCenter).heistTrigger.centre;
    Robber &ada = Invite("Ada", inside), &max = Invite("Max", inside);
    // No time passes between the commands, so they follow one another at once, and the last word,
    // leaving, has to win.
    for (int i = 0; i < 3; i++) { // joins, leaves and joins within a second
        Join(ada, business::BetCenter);
        ada.client.Command(client_command::Crew, 2, business::BetCenter);
    }
    Pass(16);
    EXPECT_EQ(State(business::BetCenter).heistStep, HeistState::Open) << "nobody is left to begin";
    Join(ada, business::BetCenter);
    Join(max, business::BetCenter);
    Pass(17);
    EXPECT_EQ(State(business::BetCenter).heistStep, HeistState::UnderWay);
    max.client.Leave();
    Pass(1);
    EXPECT_EQ(ada.heist.heistStep, HeistState::UnderWay) << "no event";
    EXPECT_EQ(State(business::BetCenter).CrewCount(), 1);
    Go(ada, inside + Vec3(120, 0, 0));
    Pass(20);
    EXPECT_EQ(ada.heist.heistStep, HeistState::Finished);
    EXPECT_EQ(ada.heist.crew, HeistState().crew) << "it brought nothing, so nobody reads of a share";
    Pass(301);
    EXPECT_EQ(State(business::BetCenter).heistStep, HeistState::Open);
}

TEST_F(OnlineRobberyTest, ItEndsWithTheWholeCrewDead) {
    const Vec3 inside = Places(business::CentralBank).heistTrigger.centre;
    Robber &ada = Invite("Ada", inside), &max = Invite("Max", inside);
    Join(ada, business::CentralBank);
    Join(max, business::CentralBank);
    Pass(17);
    // Reports a death and asks for help twice. The request after 1 second must leave help
    // unchanged, which the second round checks first; the one after 1 + 0.5 + 7 = 8.5 seconds is
    // the one that may be answered.
    const auto die = [&](Robber &robber) {
        PlayerHealthMessage fall;
        fall.cause = PlayerHealthMessage::OwnReport;
        fall.players = {{robber.client.number, 0, 0}};
        robber.client.Send(fall);
        const int before = robber.help;
        for (const float lies : {1, 7}) {
            EXPECT_EQ(robber.help, before) << "it is too early to ask for help";
            Pass(lies);
            robber.client.Command(client_command::WaitsForRevive, 0, 0);
            Pass(0.5f);
        }
    };
    constexpr int NobodyLeft = -2000, Respawns = -1000;
    die(ada);
    EXPECT_EQ(State(business::CentralBank).heistStep, HeistState::UnderWay);
    EXPECT_EQ(ada.help, 150);
    die(max);
    EXPECT_EQ(ada.help, NobodyLeft);
    EXPECT_EQ(max.help, Respawns);
    Pass(25);
    EXPECT_EQ(State(business::CentralBank).heistStep, HeistState::Finished);
    EXPECT_EQ(State(business::CentralBank).CrewCount(), 0);
    Pass(301);
    ada.client.Spawn(inside, 0);
    Pass(0.5f);
    Join(ada, business::CentralBank);
    Pass(0.5f);
    EXPECT_EQ(State(business::CentralBank).heistStep, HeistState::Gathers) << "the next one can begin";
}

TEST_F(OnlineRobberyTest, AnArrestClosesTheBag) {
    constexpr int Petrol = 0;
    Robber &ada = Invite("Ada", Places(Petrol).heistTrigger.centre);
    Join(ada, Petrol);
    Pass(16);
    Go(ada, Places(Petrol).cashRegister1);
    Pass(5);
    EXPECT_GT(ada.bag, 0);
    // Called directly instead of having a cop make the arrest. Ada was the whole crew, so the
    // robbery has to finish with it.
    server->robberies->OnArrested(GuestOf(ada));
    Pass(2);
    EXPECT_EQ(ada.bag, 0);
    EXPECT_EQ(State(Petrol).CrewCount(), 0);
    EXPECT_EQ(ada.heist.heistStep, HeistState::Finished);
}

TEST_F(OnlineRobberyTest, WhoLosesHisConnectionFindsHisPlaceAndHisShareAgain) {
    constexpr int Earlier = 500; // dollars, from a house
    const Vec3 inside = Places(business::WatchShop).heistTrigger.centre;
    // One absence on each side of the 60 seconds for which a place is kept.
    for (const float away : {30.0f, 70.0f}) {
        Robber &ada = Invite("Ada", inside), &max = Invite("Max", inside);
        server->wanted->AddLoot(GuestOf(max), Earlier);
        Join(ada, business::WatchShop);
        Join(max, business::WatchShop);
        Pass(16);
        const auto steal = [&](int glass, int watch) {
            Go(ada, Places(business::WatchShop).jewelleryData[static_cast<std::size_t>(glass)].zone.centre);
            for (int what : {-1, watch})
                ada.client.Command(client_command::WatchShop, glass, what);
            Pass(0.3f);
        };
        steal(0, 0);
        // Breaks the connection without a goodbye. max.client must not be used from here on;
        // whoever comes back is again.
        max.client.Object().Destroy();
        Pass(away / 2);
        EXPECT_EQ(State(business::WatchShop).CrewCount(), 1);
        EXPECT_GT(GuestOf(ada).wanted, 0);
        steal(1, 3);
        Pass(away / 2);
        Robber &again = Invite("Max", inside + Vec3(300, 0, 0));
        const bool inTime = away < 60;
        EXPECT_EQ(State(business::WatchShop).IsMember(again.client.number), inTime);
        EXPECT_EQ(again.steps, inTime ? std::vector<int>({2, 3, 3}) : std::vector<int>());
        // Two watches are worth 600 together, so half is 300, and in time Max has 500 + 300 = 800.
        // Too late, even the earlier 500 are lost, and Ada's half stays 300 instead of taking in
        // his.
        EXPECT_EQ(GuestOf(again).loot, inTime ? Earlier + 300 : 0)
            << "half of two watches, one of them taken meanwhile";
        EXPECT_EQ(again.client.orders[server_command::SafeLoot].size(), inTime) << "his game pays what it knows of";
        EXPECT_EQ(GuestOf(ada).loot, 300);
        for (Robber *robber : {&ada, &again})
            robber->client.Leave();
        Pass(302);
        ASSERT_EQ(State(business::WatchShop).heistStep, HeistState::Open);
    }
}

TEST_F(OnlineRobberyTest, WhoComesBackAloneRobsOn) {
    const Vec3 inside = Places(business::WatchShop).heistTrigger.centre;
    Robber &ada = Invite("Ada", inside);
    Join(ada, business::WatchShop);
    Pass(16);
    ada.client.Object().Destroy();
    Pass(20);
    // Joining and spawning take one second, and 300 away isn't at the shop. So the robbery
    // survives the return itself but not six more seconds of absence.
    Invite("Ada", inside + Vec3(300, 0, 0));
    EXPECT_EQ(State(business::WatchShop).heistStep, HeistState::UnderWay) << "he is on his way to the door";
    Pass(6);
    EXPECT_EQ(State(business::WatchShop).heistStep, HeistState::Finished) << "he went elsewhere";
}
