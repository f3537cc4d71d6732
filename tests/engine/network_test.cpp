/*
 * Exercises the web client, the asset store, the transport and the message format inside one
 * process, against a local HTTP server, other transport hosts and a small relay. Web answers,
 * loaded assets and transport events can come later than the calls that cause them, so a test
 * starts its work and then runs frames through Await until the result is there. Transport tests
 * change the fixture's shared settings before they build their hosts from them. What one host
 * sends comes out of the other's Next as events, whose bytes MessageReader takes apart in the
 * order MessageWriter put them together.
 */
#include "services/http_server.h"
#include "support/world.h"

#include "engine/assets.h"
#include "engine/jobs.h"
#include "engine/transport.h"
#include "engine/web.h"

#include <enet/enet.h>

namespace engine {

/// Frames go by until something has happened, at most for some seconds.
static bool Await(const std::function<bool()> &happened) {
    // A thousand rounds of 5 ms make at least five seconds. The condition is asked before each
    // frame, so one that already holds costs no frame. Running out of time gives false and fails
    // nothing by itself: the caller has to check.
    for (int i = 0; i < 1000; i++) {
        if (happened()) return true;
        App::RunFrame(0.01f);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return false;
}

class WebTest : public World {};

TEST_F(WebTest, FieldsArriveEncodedAndAnswersComeBack) {
    services::HttpServer server(
        [](const services::HttpServer::Request &request, const services::HttpServer::Reply &reply) {
            // The echo puts method, path, decoded field and raw body side by side, so one string
            // shows both what the server understood and what was sent. A GET has no body, hence
            // the blank at the end of its expected answer.
            reply({request.method + " " + request.script + " " + request.Field("name") + " " + request.body,
                request.script == "/lost" ? 404 : 200});
        });
    WebAnswer get = Web::Get(server.Address("/a"), {{"name", "Zoë & co"}, {"x", "1=2"}});
    WebAnswer post = Web::Post(server.Address("/b"), {{"name", "a+b c"}});
    WebAnswer lost = Web::Get(server.Address("/lost"));
    // This answer is let go at once, perhaps with its request still under way. The three that are
    // kept must come back all the same.
    Web::Get(server.Address("/dropped"));
    ASSERT_TRUE(Await([&] { return get.Done() && post.Done() && lost.Done(); }));
    EXPECT_EQ(get.Body(), "GET /a Zoë & co ");
    // The body is checked as it was sent: form decoding reads a bare plus as a blank, so the plus
    // has to travel as %2B for the server to get "a+b c" back.
    EXPECT_EQ(post.Body(), "POST /b a+b c name=a%2Bb%20c");
    EXPECT_TRUE(get.Succeeded() && !lost.Succeeded() && lost.Status() == 404);
}

TEST_F(WebTest, WhoConnectsAndSaysNothingShutsNobodyOut) {
    services::HttpServer server([](const auto &, const services::HttpServer::Reply &reply) { reply({"here"}); });
    // ENet wants the host in network byte order but the port in the machine's own. The scheme, the
    // loopback address in digits and the colon take 17 characters, so the port begins right behind
    // them.
    ENetAddress address{htonl(INADDR_LOOPBACK), static_cast<enet_uint16>(std::stoi(server.Address("").substr(17)))};
    std::vector<ENetSocket> silent;
    for (int i = 0; i < 100; i++) {
        // The sockets are kept in the vector so that the hundred connections stay open until the
        // answer has come.
        silent.push_back(enet_socket_create(ENET_SOCKET_TYPE_STREAM));
        enet_socket_connect(silent.back(), &address);
    }
    const WebAnswer answer = Web::Get(server.Address());
    ASSERT_TRUE(Await([&] { return answer.Done(); }));
    EXPECT_EQ(answer.Body(), "here");
    for (const ENetSocket one : silent)
        enet_socket_destroy(one);
}

TEST_F(WebTest, OnlyEncryptedAddressesLeaveTheMachine) {
    // Plain http is accepted for this machine, as the tests above show, so what counts is the real
    // host. In the second address "localhost" is merely a user name before the @, and in the third
    // the loopback digits are the beginning of a longer name.
    const char *refused[] = {"http://example.com/", "http://localhost@example.com/", "http://127.0.0.1.example.com/",
        "file:///etc/passwd", "ftp://localhost/", ""};
    for (const char *address : refused) {
        WebAnswer answer = Web::Get(address);
        // No frame runs in between: a refusal is complete when Get returns.
        EXPECT_TRUE(answer.Done() && !answer.Succeeded()) << address;
        expectedErrors++;
    }
}

TEST_F(WebTest, AssetsAreMadeOnceAndShared) {
    // Static, so that the maker can use it without a capture and it outlives the test's own scope;
    // atomic, so that it may be counted on whichever thread runs the maker.
    static std::atomic<int> made;
    Assets::Register<int>("number", [] { return std::make_shared<int>(++made); });
    std::vector<std::shared_ptr<int>> got;
    // The three loads are asked for before a frame has run, and must share one making. The vector
    // has no lock, so this counts on the callbacks running on the test's own thread.
    for (int i = 0; i < 3; i++)
        Assets::Load<int>("number", [&](std::shared_ptr<int> number) { got.push_back(number); });
    ASSERT_TRUE(Await([&] { return got.size() == 3; }));
    EXPECT_TRUE(got[0] == got[2] && got[0] == Assets::Get<int>("number") && made == 1);
    Assets::DropUnused();
    // The pointers in got still hold the asset, so dropping leaves it alone. Once they are cleared
    // nobody does, and the next Get has to make number 2.
    EXPECT_EQ(*Assets::Get<int>("number"), 1);
    got.clear();
    Assets::DropUnused();
    EXPECT_EQ(*Assets::Get<int>("number"), 2);
    Assets::Load<int>("nowhere", [&](std::shared_ptr<int> number) { got.push_back(number); });
    // For a name without a maker the callback gets null before Load returns. As got was cleared,
    // this is its first entry.
    EXPECT_EQ(got.at(0), nullptr);
    expectedErrors = 1;
}

class TransportTest : public World {
protected:
    // A channel's place in this list is the number given to Send: 0 and 3 are the reliable ones, 2
    // keeps to the newest message.
    TransportSettings settings{
        {ChannelKind::Reliable, ChannelKind::Unreliable, ChannelKind::NewestOnly, ChannelKind::ReliableInOrder}, 4, 500,
        1000};

    TransportTest() { settings.alwaysReal = true; }

    // The event is taken from the host inside the condition and kept, as asking Next again would
    // give the following one. After a timeout its kind is None, which fails the caller's
    // comparison.
    static TransportEvent Event(TransportHost &host) {
        TransportEvent event;
        Await([&] { return (event = host.Next()).kind != TransportEvent::Kind::None; });
        return event;
    }
};

TEST_F(TransportTest, ReliableMessagesWaitWhileTheGameLoadsAndOldStatesAreDropped) {
    TransportHost server(settings), client(settings);
    int connection = client.Connect("127.0.0.1", server.Port());
    EXPECT_EQ(Event(client).kind, TransportEvent::Kind::Connected);
    int guest = Event(server).connection;
    for (int i = 0; i < 100; i++) {
        MessageWriter message;
        server.Send(guest, i % 4, message.Int(i).Data());
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(1300)); // longer than the connection may be silent
    MessageWriter fresh;
    server.Send(guest, 2, fresh.Int(1000).Data());
    std::vector<int> received;
    while (received.empty() || received.back() != 1000) {
        TransportEvent event = Event(client);
        // A timeout arrives here as kind None and ends the test, so the loop cannot wait forever
        // for the 1000.
        ASSERT_EQ(event.kind, TransportEvent::Kind::Data);
        received.push_back(MessageReader(event.data).Int());
    }
    // Each channel got 25 of the 100 messages. The two reliable ones deliver their 50, the old
    // ones on channels 1 and 2 are gone, and the fresh one makes 51.
    EXPECT_EQ(received.size(), 51u);

    client.Disconnect(connection);
    TransportEvent left = Event(server);
    EXPECT_TRUE(left.kind == TransportEvent::Kind::Disconnected && left.connection == guest && !left.failed);
}

TEST_F(TransportTest, ConnectionsThatNeverComeUpAreReported) {
    TransportHost client(settings);
    EXPECT_EQ(client.Connect("", 1), -1);
    // A number above -1 means just that the attempt has begun; its failure comes later as an
    // event. That this is the first event also shows that the refused call before it left none.
    int connection = client.Connect("127.0.0.1", 9);
    TransportEvent event = Event(client);
    EXPECT_TRUE(event.kind == TransportEvent::Kind::Disconnected && event.connection == connection && event.failed);
}

TEST_F(TransportTest, WhoFloodsTheServerIsCutOffAndTheOthersAreHeard) {
    TransportHost server(settings), loud(settings), quiet(settings);
    // Clients join one after the other, so the server's next event must belong to the one that
    // just connected. The pair holds the client's number for the connection and the server's,
    // which need not be equal.
    const auto join = [&](TransportHost &client) {
        const int connection = client.Connect("127.0.0.1", server.Port());
        EXPECT_EQ(Event(client).kind, TransportEvent::Kind::Connected);
        return std::pair(connection, Event(server).connection);
    };
    const auto [toServer, loudGuest] = join(loud);
    const auto [alsoToServer, quietGuest] = join(quiet);
    for (int i = 0; i < 5000; i++)
        loud.Send(toServer, 0, MessageWriter().Int(i).Data());
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    quiet.Send(alsoToServer, 0, MessageWriter().Int(7).Data());
    int before = 0;
    bool cutOff = false;
    TransportEvent event = Event(server);
    // Counts what the server still hands out for the loud client, its disconnection included, and
    // stops at the first event of another connection. Fewer than 1000 of the 5000 messages may
    // come before the quiet client is heard.
    for (; event.connection == loudGuest; event = Event(server)) {
        before++;
        cutOff |= event.kind == TransportEvent::Kind::Disconnected;
    }
    EXPECT_TRUE(cutOff);
    EXPECT_LT(before, 1000);
    EXPECT_TRUE(event.kind == TransportEvent::Kind::Data && event.connection == quietGuest);
}

/// Carries everything between one client and a server, until the line is cut.
class Relay {
public:
    // Atomic because the test sets it while the relay's thread reads it.
    std::atomic<bool> cut = false;
    int port = 0;

    explicit Relay(int server) {
        // Port 0 lets the system pick a free one, which is read back into the same variable after
        // binding.
        ENetAddress here{ENET_HOST_ANY, 0};
        enet_address_set_host(&to, "127.0.0.1");
        to.port = static_cast<enet_uint16>(server);
        enet_socket_bind(socket, &here);
        enet_socket_get_address(socket, &here);
        // Without a time limit the thread could sit in the receive call for good, and the
        // destructor, which waits for it, would hang.
        enet_socket_set_option(socket, ENET_SOCKOPT_RCVTIMEO, 20);
        port = here.port;
        thread = std::jthread([this](const std::stop_token &ending) {
            std::array<char, 4096> bytes;
            for (ENetAddress client{}, from{}; !ending.stop_requested();) {
                ENetBuffer buffer{bytes.data(), bytes.size()};
                const int length = enet_socket_receive(socket, &from, &buffer, 1);
                // During a break datagrams are still taken from the socket and thrown away, not
                // kept for later. What gets through afterwards has therefore been sent again.
                if (length <= 0 || cut) continue;
                // Both sides are on this machine, so the port alone tells them apart. Whoever is
                // not the server is taken for the client and remembered as the target of the
                // answers, so one relay serves one client.
                if (from.port != to.port) client = from;
                buffer.dataLength = static_cast<std::size_t>(length);
                enet_socket_send(socket, from.port == to.port ? &client : &to, &buffer, 1);
            }
            enet_socket_destroy(socket);
        });
    }

private:
    ENetAddress to{};
    ENetSocket socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    // Declared last, so it is destroyed first: that asks the thread to stop and waits for it while
    // the other members it uses still exist.
    std::jthread thread;
};

TEST_F(TransportTest, WhatWasSaidDuringABreakArrivesAsSoonAsItIsOver) {
    settings.disconnectTimeout = 5000;
    TransportHost server(settings), client(settings);
    Relay relay(server.Port());
    const int connection = client.Connect("127.0.0.1", relay.port);
    EXPECT_EQ(Event(client).kind, TransportEvent::Kind::Connected);
    // Both ends must be connected before the line is cut, or the break would hit the greeting
    // instead of the message.
    EXPECT_EQ(Event(server).kind, TransportEvent::Kind::Connected);
    relay.cut = true;
    client.Send(connection, 0, MessageWriter().Int(1).Data());
    std::this_thread::sleep_for(std::chrono::milliseconds(1800)); // between the library's second repetition and third
    relay.cut = false;
    const auto mended = std::chrono::steady_clock::now();
    EXPECT_EQ(Event(server).kind, TransportEvent::Kind::Data);
    // ENet doubles the wait with each repetition, so after a long break the next one could be far
    // off. The message has to arrive sooner than that.
    EXPECT_LT(std::chrono::steady_clock::now() - mended, std::chrono::milliseconds(700));
}

TEST_F(TransportTest, SettingTheDevicesClockBreaksNoConnection) {
    settings.ownThread = false; // nobody looks at the clock while it is set
    TransportHost server(settings), client(settings);
    // Without threads of their own the hosts work when served, and a reply needs both ends, so
    // each round serves both and then asks one.
    const auto next = [&](TransportHost &host) {
        TransportEvent event;
        Await([&] {
            server.Serve();
            client.Serve();
            return (event = host.Next()).kind != TransportEvent::Kind::None;
        });
        return event;
    };
    client.Connect("127.0.0.1", server.Port());
    EXPECT_EQ(next(client).kind, TransportEvent::Kind::Connected);
    const int guest = next(server).connection;
    for (const int hours : {1, -2, 1}) {
        // A negative step wraps in the unsigned type and still sets the clock back. The three
        // steps add up to zero, which leaves the process-wide clock as it was found.
        enet_time_set(enet_time_get() + static_cast<enet_uint32>(hours * 3600 * 1000)); // what the library sees of it
        server.Send(guest, 0, MessageWriter().Int(hours).Data());
        EXPECT_EQ(MessageReader(next(client).data).Int(), hours);
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}

/// As the server's program does, which sleeps between two frames.
TEST_F(TransportTest, WithoutAThreadItWorksWheneverItIsServed) {
    constexpr int Many = 30;
    settings.ownThread = false;
    settings.mostConnections = Many;
    std::vector<std::unique_ptr<TransportHost>> hosts;
    // Host 0 is the server and the other 30 are clients, exactly as many as it admits.
    for (int i = 0; i <= Many; i++)
        hosts.push_back(std::make_unique<TransportHost>(settings));
    for (int i = 1; i <= Many; i++)
        hosts[static_cast<std::size_t>(i)]->Connect("127.0.0.1", hosts[0]->Port());
    int arrived = 0, lost = 0;
    for (int frame = 0; frame < 40; frame++) {
        for (const auto &host : hosts) {
            host->Serve();
            for (TransportEvent event = host->Next(); event.kind != TransportEvent::Kind::None; event = host->Next()) {
                if (event.kind == TransportEvent::Kind::Connected && host != hosts[0])
                    host->Send(event.connection, 0, MessageWriter().Int(1).Data());
                arrived += event.kind == TransportEvent::Kind::Data;
                lost += event.kind == TransportEvent::Kind::Disconnected;
            }
            // Served a second time so that what was just sent need not wait for the next frame.
            host->Serve();
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_EQ(arrived, Many);
    EXPECT_EQ(lost, 0);
}

TEST_F(TransportTest, MessagesTakeGameTimeWhileTheClockIsDrivenByHand) {
    settings.alwaysReal = false;
    TransportHost server(settings, 7777), client(settings);
    client.Connect("127.0.0.1", 9);
    const int connection = client.Connect("127.0.0.1", 7777);
    Pass(0.1f);
    // The second attempt reports first: the one to port 9 needs longer to fail.
    EXPECT_EQ(client.Next().connection, connection);
    const int guest = server.Next().connection;
    server.Send(guest, 0, MessageWriter().Int(7).Data());
    // No game time has passed since the sending, so nothing may have arrived yet.
    EXPECT_EQ(client.Next().kind, TransportEvent::Kind::None);
    Pass(0.1f);
    EXPECT_EQ(MessageReader(client.Next().data).Int(), 7);
    Pass(1);
    EXPECT_TRUE(client.Next().failed); // nobody listens at port 9
    client.Disconnect(connection);
    Pass(0.1f);
    EXPECT_EQ(server.Next().kind, TransportEvent::Kind::Disconnected);
}

TEST(Messages, ShortOnesAreBrokenAsAWhole) {
    MessageWriter writer;
    // The values sit at the edges: 200 does not fit a signed byte, -70000 does not fit 16 bits,
    // and "hé" is three bytes of UTF-8, just the limit given to Text below.
    writer.Byte(200).Short(-2).Int(-70000).Float(1.5f).Text("hé").Float(NAN);
    MessageReader reader(writer.Data());
    EXPECT_EQ(reader.Byte(), 200);
    EXPECT_EQ(reader.Short(), -2);
    EXPECT_EQ(reader.Int(), -70000);
    EXPECT_EQ(reader.Float(), 1.5f);
    EXPECT_EQ(reader.Text(3), "hé");
    // Not-a-number is read as 0, and the reader stays good, unlike after the read past the end
    // that follows.
    EXPECT_EQ(reader.Float(), 0);
    EXPECT_TRUE(reader.Good() && reader.Left() == 0);
    EXPECT_EQ(reader.Byte(), 0);
    EXPECT_FALSE(reader.Good());

    MessageReader other(writer.Data());
    EXPECT_EQ(other.Text(1000), "");
    // Once a read has failed the next one gives 0 too, so a damaged message does not go on
    // yielding fields from the wrong places.
    EXPECT_EQ(other.Byte(), 0);
    EXPECT_FALSE(other.Good());
    EXPECT_TRUE(MessageReader(writer.Data()).Bytes(-1).empty());
}

}
