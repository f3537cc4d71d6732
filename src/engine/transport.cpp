/*
 * Carries messages between programs over ENet, or between two hosts in one program while the clock
 * is driven by hand. The game's calls leave orders in a queue; `Work`, or `Serve` when there is no
 * thread, carries them out, and what the library reports goes into a second queue that `Next`
 * empties. One mutex guards both queues, and an eventfd wakes the thread. `Line` replaces all this
 * with a list of events sorted by game time. At the end of the file, the reader and writer turn
 * numbers into bytes and back.
 */
#include "engine/transport.h"

#include "engine/app.h"
#include "engine/clock.h"
#include "engine/log.h"

#include <atomic>
#include <bit>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

#include <enet/enet.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

namespace engine {

using SteadyTime = std::chrono::steady_clock::time_point;
static constexpr auto StaleAfter = std::chrono::seconds(1);
static constexpr int LongestMessage = 64 << 10;    // bytes
static constexpr enet_uint32 LongestGoodbye = 200; // milliseconds for the last messages to arrive
// Messages of one connection, while a scene loads: more than anybody sends during the longest break. Who sends more is
// cut off, and the others don't notice.
static constexpr int MostWaiting = 600;
static constexpr int Room = 1 << 20; // bytes that the system keeps until they are read; it may allow less

/// Only its own thread touches the library's host and peers; the game's thread leaves orders and takes events.
struct TransportHost::Wire {
    struct Order {
        enum class Kind { Connect, Disconnect, Send } kind;
        int connection;
        std::string address;
        int port = 0;
        int channel = 0;
        ENetPacket *packet = nullptr;
    };
    struct Arrival {
        // `at` is when the event was queued, from which its age is measured. `sender` is held only
        // to be counted, and is empty for events that aren't data.
        TransportEvent event;
        SteadyTime at;
        std::shared_ptr<void> sender;
    };
    struct Connection {
        // Owned by the `data` pointer of its peer, from `Remember` until `Forget` or the end of
        // `Work`. A peer without one is unknown to the game.
        int number = 0;
        bool connected = false, leaving = false;
        enet_uint32 begun = 0;
        std::shared_ptr<void> sender = std::make_shared<int>(); // each of his messages that waits holds it, too
    };

    TransportSettings settings;
    ENetHost *host = nullptr;
    int port = 0;
    bool connects = false; // itself: then it accepts nobody

    std::mutex lock; // for the next three
    std::deque<Order> orders;
    std::deque<Arrival> arrivals;
    SteadyTime lastTidied{};
    // Changed with the lock held, too: the game's `Connect` and the guests that the network thread
    // accepts draw from the same numbers.
    int lastNumber = 0;

    // Packets between `Pack` and the moment the library frees them, which for reliable ones is
    // after the other side has confirmed them. The game's thread counts up, and the packet's
    // callback counts down.
    std::atomic<int> unsent = 0;
    std::atomic<bool> ending = false, finished = false;
    std::map<int, ENetPeer *> peers;
    enet_uint32 lastLooked = 0;
    std::thread thread;
    int bell = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK); // rung when there is something to do

    ~Wire() { close(bell); }

    void Ring() const { eventfd_write(bell, 1); }

    /// With the lock held.
    void Leave(Order order) {
        // When orders already wait, the bell has been rung for them, or `Work` is holding them
        // back and looks again by itself.
        if (orders.empty()) Ring();
        orders.push_back(std::move(order));
    }

    bool IsReliable(int channel) const {
        ChannelKind kind = settings.channels.at(static_cast<std::size_t>(channel));
        return kind == ChannelKind::Reliable || kind == ChannelKind::ReliableInOrder;
    }

    bool IsStale(const Arrival &arrival) const {
        return arrival.event.kind == TransportEvent::Kind::Data && !IsReliable(arrival.event.channel) &&
               std::chrono::steady_clock::now() - arrival.at > StaleAfter;
    }

    void Tell(TransportEvent event, std::shared_ptr<void> sender = {}) {
        std::lock_guard held(lock);
        const SteadyTime now = std::chrono::steady_clock::now();
        // Keeps old unreliable messages from piling up while the game takes nothing. Once a second
        // is enough, as `Next` tests each event again.
        if (now - lastTidied > StaleAfter) {
            lastTidied = now;
            std::erase_if(arrivals, [this](const Arrival &one) { return IsStale(one); });
        }
        arrivals.push_back({std::move(event), now, std::move(sender)});
    }

    static Connection *Of(ENetPeer *peer) { return static_cast<Connection *>(peer->data); }

    void Remember(ENetPeer *peer, int number) {
        peer->data = new Connection{number, false, false, enet_time_get()};
        peers[number] = peer;
        auto longest = static_cast<enet_uint32>(settings.disconnectTimeout);
        enet_peer_timeout(peer, 0, longest, longest);
        // A quarter of the time limit lets several pings get lost before the connection counts as
        // silent. With the defaults that is min(5000, 5000 / 4) = 1250 milliseconds; the least is
        // 50.
        enet_peer_ping_interval(peer,
            static_cast<enet_uint32>(std::max(std::min(settings.pingTimeout, settings.disconnectTimeout / 4), 50)));
    }

    void Forget(ENetPeer *peer, bool failed) {
        std::unique_ptr<Connection> connection(Of(peer));
        if (!connection) return;
        // The library uses its peers again. With the pointer left in place, `Handle` would take
        // the next guest for this connection.
        peer->data = nullptr;
        peers.erase(connection->number);
        // The game has asked for this end itself, so it isn't told.
        if (connection->leaving) return;
        TransportEvent event;
        event.kind = TransportEvent::Kind::Disconnected;
        event.connection = connection->number;
        // An end before the connection came up counts as failed, however it came about.
        event.failed = failed || !connection->connected;
        Tell(std::move(event));
    }

    /// Nothing stops the system when it looks for a name, which may take ten seconds. A game that ends doesn't wait.
    bool Find(const std::string &name, ENetAddress &address) const {
        if (enet_address_set_host_ip(&address, name.c_str()) == 0) return true;
        const auto found = std::make_shared<std::promise<bool>>();
        const auto place = std::make_shared<ENetAddress>();
        std::future<bool> answer = found->get_future();
        // The thread may outlive this call and the whole `Wire`, so it holds its own copies of the
        // name and of both shared pointers, and nothing of this object.
        std::thread([=] { found->set_value(enet_address_set_host(place.get(), name.c_str()) == 0); }).detach();
        // Waits in short pieces to notice `ending`. The network thread does nothing else
        // meanwhile.
        while (answer.wait_for(std::chrono::milliseconds(20)) != std::future_status::ready)
            if (ending) return false;
        address = *place;
        return answer.get();
    }

    void Carry(Order &order) {
        if (order.kind == Order::Kind::Connect) {
            // Set before the search for the name, and never taken back: from the first order to
            // connect, `Handle` turns guests away.
            connects = true;
            ENetAddress address{};
            ENetPeer *peer = nullptr;
            if (Find(order.address, address)) {
                address.port = static_cast<enet_uint16>(order.port);
                // Null when all of the host's peers are in use. That ends like a name that isn't
                // found, with an event that says failed.
                peer = enet_host_connect(host, &address, settings.channels.size(), 0);
            }
            if (peer) {
                Remember(peer, order.connection);
                return;
            }
            TransportEvent event;
            event.kind = TransportEvent::Kind::Disconnected;
            event.connection = order.connection;
            event.failed = true;
            Tell(std::move(event));
            return;
        }
        auto found = peers.find(order.connection);
        if (order.kind == Order::Kind::Disconnect) {
            if (found == peers.end()) return;
            Of(found->second)->leaving = true;
            // The library first sends what is queued for the peer. Until the end is confirmed it
            // stays in `peers`, marked as leaving.
            enet_peer_disconnect_later(found->second, 0);
            // One that never came up is gone at once, and the library uses its place again.
            if (found->second->state == ENET_PEER_STATE_DISCONNECTED) Forget(found->second, false);
            return;
        }
        // The library takes the packet over only when sending succeeds. Otherwise it must be
        // destroyed here, which also runs its callback and so corrects `unsent`. This is the way
        // of messages for a connection that is gone or not up yet.
        if (found == peers.end() ||
            enet_peer_send(found->second, static_cast<enet_uint8>(order.channel), order.packet) != 0)
            enet_packet_destroy(order.packet);
    }

    ENetPacket *Pack(int channel, std::span<const std::uint8_t> data) {
        ChannelKind kind = settings.channels.at(static_cast<std::size_t>(channel));
        // Both reliable kinds are sent alike. Unsequenced messages may arrive in any order; with
        // no flag, the library drops one that comes after a newer one.
        enet_uint32 flags = IsReliable(channel)               ? ENET_PACKET_FLAG_RELIABLE
                            : kind == ChannelKind::Unreliable ? ENET_PACKET_FLAG_UNSEQUENCED
                                                              : 0;
        ENetPacket *packet = enet_packet_create(data.data(), data.size(), flags);
        // The callback runs whenever the library frees the packet, at the latest when the host is
        // destroyed. So the `Wire` must live until then.
        packet->userData = this;
        packet->freeCallback = [](ENetPacket *sent) { static_cast<Wire *>(sent->userData)->unsent--; };
        unsent++;
        return packet;
    }

    void Handle(ENetEvent &happened) {
        if (happened.type == ENET_EVENT_TYPE_CONNECT) {
            // A peer from `Connect` got its record when the order was carried out, so one without
            // is a guest from outside.
            if (!Of(happened.peer)) {
                if (connects || ending) {
                    enet_peer_reset(happened.peer);
                    return;
                }
                std::unique_lock held(lock);
                int number = ++lastNumber;
                held.unlock();
                Remember(happened.peer, number);
            }
            Of(happened.peer)->connected = true;
            // The library would throw unreliable messages away when answer times vary.
            enet_peer_throttle_configure(happened.peer, 5000, ENET_PEER_PACKET_THROTTLE_SCALE, 0);
            TransportEvent event;
            event.kind = TransportEvent::Kind::Connected;
            event.connection = Of(happened.peer)->number;
            // The game may have given the connection up while it was still coming up.
            if (!Of(happened.peer)->leaving) Tell(std::move(event));
        } else if (happened.type == ENET_EVENT_TYPE_DISCONNECT) {
            Forget(happened.peer, false);
        } else if (happened.type == ENET_EVENT_TYPE_RECEIVE) {
            TransportEvent event;
            event.kind = TransportEvent::Kind::Data;
            event.channel = happened.channelID;
            event.data.assign(happened.packet->data, happened.packet->data + happened.packet->dataLength);
            enet_packet_destroy(happened.packet);
            Connection *connection = Of(happened.peer);
            // `IsReliable` throws for a channel that the settings don't have, so such a message
            // must not get into the queue.
            if (!connection || connection->leaving || event.channel >= static_cast<int>(settings.channels.size()))
                return;
            event.connection = connection->number;
            Tell(std::move(event), connection->sender);
            // The connection holds `sender` once and each waiting message once more. So the count
            // is 601 when the 600th message waits, and that one cuts the sender off.
            if (connection->sender.use_count() <= MostWaiting) return;
            // Before the reset, so that the game hears of it as a failure. What has already
            // arrived can still be read.
            Forget(happened.peer, true);
            enet_peer_reset(happened.peer);
        }
    }

    /// The library doubles its pause before each repetition: after a break what was said would arrive seconds late.
    static void RepeatSoon(ENetPeer *peer) {
        constexpr enet_uint32 LongestPause = 300; // milliseconds
        ENetList &sent = peer->sentReliableCommands;
        for (ENetListIterator at = enet_list_begin(&sent); at != enet_list_end(&sent); at = enet_list_next(at)) {
            // The list node is the first member of the command, so both have the same address.
            auto *command = reinterpret_cast<ENetOutgoingCommand *>(at);
            command->roundTripTimeout = std::min(command->roundTripTimeout, LongestPause);
            // The library looks at the commands again only when `nextTimeout` has come, so the
            // shorter pause must show there, too. A command sent at 10000 with a pause of 1200 is
            // now due at 10300 instead of 11200.
            if (at == enet_list_begin(&sent)) peer->nextTimeout = command->sentTime + command->roundTripTimeout;
        }
    }

    /// The library notices a silent peer only when it next repeats a message, which may be late.
    void LookAfterPeers() {
        constexpr enet_uint32 Every = 50; // milliseconds
        KeepTime();
        if (enet_time_get() - lastLooked < Every) return;
        lastLooked = enet_time_get();
        for (auto next = peers.begin(); next != peers.end();) {
            // Steps on first, because `Forget` erases this entry from the map, and an iterator
            // that stood on it would be lost.
            ENetPeer *peer = next++->second; // it may be forgotten
            // Zero until the first answer. A connection that is still coming up is measured from
            // its beginning.
            enet_uint32 heard = peer->lastReceiveTime != 0 ? peer->lastReceiveTime : Of(peer)->begun;
            // The signed difference survives the wrap of the 32-bit time. A peer heard 10
            // milliseconds in the future, after the time was set back, gives -10 and not a huge
            // age.
            if (static_cast<std::int32_t>(enet_time_get() - heard) < settings.disconnectTimeout) {
                RepeatSoon(peer);
                continue;
            }
            Forget(peer, true);
            enet_peer_reset(peer);
        }
    }

    /// The library goes by the device's clock: whoever sets it would break every connection.
    static void KeepTime() {
        constexpr int Slack = 20; // milliseconds
        const auto passed = std::chrono::steady_clock::now().time_since_epoch();
        const auto right =
            static_cast<enet_uint32>(std::chrono::duration_cast<std::chrono::milliseconds>(passed).count());
        // Small differences stay, so that the library's time isn't moved at every call. The cast
        // keeps the comparison right when the 32 bits wrap, after about 49 days.
        if (std::abs(static_cast<std::int32_t>(enet_time_get() - right)) > Slack) enet_time_set(right);
    }

    /// Sends and takes what there is. False when there is more.
    bool Serve() {
        KeepTime();
        constexpr int AtOnce = 1000;
        ENetEvent event;
        for (int i = 0; i < AtOnce; i++) {
            // With a wait of 0 it also sends what is queued and repeats what wasn't confirmed. An
            // error ends the round just as silence does.
            if (enet_host_service(host, &event, 0) <= 0) return true;
            Handle(event);
        }
        return false;
    }

    /// False when nothing has arrived or is to be sent by then.
    bool Sleep(int milliseconds) const {
        // Either a datagram or the bell ends the wait. A negative time waits without limit.
        pollfd watched[] = {{host->socket, POLLIN, 0}, {bell, POLLIN, 0}};
        return poll(watched, std::size(watched), milliseconds) > 0;
    }

    /// False when there was nothing to do.
    bool CarryOrders() {
        KeepTime();
        std::deque<Order> taken;
        {
            std::lock_guard held(lock);
            // Orders are carried out without the lock. `Carry` may look for a name for seconds,
            // and it calls `Tell`, which takes the same lock and would wait for itself forever.
            taken.swap(orders);
        }
        for (Order &order : taken)
            Carry(order);
        return !taken.empty();
    }

    void Work() {
        constexpr int UntilWoken = -1, Idle = 50, Second = 1000; // milliseconds
        constexpr enet_uint32 Many = 50;                         // datagrams that no honest guests send within a pause
        // A second in the past, so that the loop doesn't begin as if flooded.
        enet_uint32 lastSent = enet_time_get(), flooded = lastSent - Second;
        const int pause = std::clamp(settings.leastUpdateTimeout, 1, 10);
        for (bool woken = false;;) {
            eventfd_t rung;
            // Silenced before the orders are taken. The other way round, an order left in between
            // would lose its ring, and with no peers the thread might sleep on without end.
            eventfd_read(bell, &rung);
            // Read once, before the orders: the destructor sets it after the game's last order, so
            // the last round still carries everything out. That round also ignores `sendDelay`.
            bool last = ending;
            // Orders are gathered until `sendDelay` has passed since the last ones went out. With
            // 0 they go at once.
            bool waits = !last && static_cast<int>(enet_time_get() - lastSent) < settings.sendDelay;
            if (!waits && CarryOrders()) lastSent = enet_time_get();
            if (last) break;
            const enet_uint32 before = host->totalReceivedPackets;
            const bool done = Serve();
            LookAfterPeers();
            if (host->totalReceivedPackets - before > Many) flooded = enet_time_get();
            // On a full server something always comes: it is handled together. But a flood would meanwhile take all the
            // room that the system has.
            if (woken && done && enet_time_get() - flooded >= Second)
                std::this_thread::sleep_for(std::chrono::milliseconds(pause));
            // With more to take it only looks. While orders are held back or packets are
            // unconfirmed it comes back soon, since the library repeats only when it is called.
            // With idle peers, 50 milliseconds are enough for pings and time limits; without peers
            // nothing falls due, and only the bell or a datagram matters.
            woken = Sleep(!done ? 0 : waits || unsent > 0 ? pause : peers.empty() ? UntilWoken : Idle);
        }
        for (auto &[number, peer] : peers) {
            Of(peer)->leaving = true;
            enet_peer_disconnect_later(peer, 0);
        }
        // `Handle` erases each peer when its end is confirmed, so this usually stops early.
        // Whoever doesn't answer costs 200 milliseconds, not the whole time limit.
        for (enet_uint32 begun = enet_time_get(); !peers.empty() && enet_time_get() - begun < LongestGoodbye;) {
            Sleep(5);
            Serve();
        }
        for (auto &[number, peer] : peers) {
            delete Of(peer);
            enet_peer_reset(peer);
        }
        // Frees the packets that are left, whose callbacks still count down `unsent` in this
        // object.
        enet_host_destroy(host);
        // Last of all, so that whoever sees it set can join the thread almost without waiting.
        finished = true;
    }
    void Begin() {
        thread = std::thread([this] { Work(); });
    }
};

/// Both ends in one program, with messages that are on their way for some game time: so tests and the tour see the same
/// at any speed.
struct TransportHost::Line {
    static constexpr double Way = 0.03;       // seconds
    static inline std::map<int, Line *> open; // by port

    struct End {
        Line *line;
        int connection;
    };
    // Stays valid because `TransportHost` declares `wire` before `line`, so the line is destroyed
    // first.
    const Wire &wire; // for its settings
    int port, lastNumber = 0;
    std::map<int, End> peers;                     // by connection
    std::multimap<double, TransportEvent> coming; // by the time when they arrive

    // Without a wanted port it begins at 50000. A port that is taken moves it on: the second such
    // host gets 50001.
    Line(const Wire &wire, int wanted) : wire(wire), port(wanted ? wanted : 50000) {
        while (open.contains(port))
            port++;
        open[port] = this;
    }
    ~Line() {
        while (!peers.empty())
            Disconnect(peers.begin()->first);
        open.erase(port);
    }

    // Events for the same moment keep the order in which they were put in. As the way takes
    // equally long for all, messages arrive as they were sent.
    void Tell(TransportEvent event, double after = Way) { coming.emplace(Clock::now + after, std::move(event)); }

    int Connect(int to) {
        const int number = ++lastNumber;
        const auto found = open.find(to);
        // Nobody there, itself or a full host: each looks like silence, as on a real network. The
        // failure comes after the time limit, with the default after 5 seconds of game time.
        if (found == open.end() || found->second == this || found->second->IsFull()) {
            Tell({TransportEvent::Kind::Disconnected, number, 0, {}, true}, wire.settings.disconnectTimeout / 1000.0);
            return number;
        }
        Line &other = *found->second;
        // Each side counts its own connections, so the two ends of one usually know it by
        // different numbers.
        const int theirs = ++other.lastNumber;
        peers[number] = {&other, theirs};
        other.peers[theirs] = {this, number};
        Tell({TransportEvent::Kind::Connected, number});
        other.Tell({TransportEvent::Kind::Connected, theirs});
        return number;
    }
    bool IsFull() const { return static_cast<int>(peers.size()) >= wire.settings.mostConnections; }

    void Disconnect(int connection) {
        // Also takes back the failure of a connection that never came up, which has no entry in
        // `peers`.
        std::erase_if(coming, [&](const auto &one) { return one.second.connection == connection; });
        const auto found = peers.find(connection);
        if (found == peers.end()) return;
        const End other = found->second;
        peers.erase(found);
        other.line->peers.erase(other.connection);
        // Takes the same way as messages, so what was sent before still arrives first.
        other.line->Tell({TransportEvent::Kind::Disconnected, other.connection});
    }

    void Send(int connection, int channel, std::span<const std::uint8_t> data) {
        const auto found = peers.find(connection);
        if (found == peers.end()) return;
        const End &other = found->second;
        other.line->Tell({TransportEvent::Kind::Data, other.connection, channel, {data.begin(), data.end()}});
    }

    TransportEvent Next() {
        while (!coming.empty() && coming.begin()->first <= Clock::now) {
            // Taking the node out of the map allows its event to be moved instead of copied. It
            // has left the queue even when it turns out stale.
            auto arrived = coming.extract(coming.begin());
            TransportEvent &event = arrived.mapped();
            const bool stale = event.kind == TransportEvent::Kind::Data && !wire.IsReliable(event.channel) &&
                               Clock::now - arrived.key() > std::chrono::duration<double>(StaleAfter).count();
            if (!stale) return std::move(event);
        }
        return {};
    }
};

TransportHost::TransportHost(const TransportSettings &settings, int port) : wire(std::make_unique<Wire>()) {
    wire->settings = settings;
    // So channel 0 exists, and the library isn't given a count of 0, which to it means as many as
    // possible.
    if (wire->settings.channels.empty()) wire->settings.channels = {ChannelKind::Reliable};
    if (App::Options().handDriven && !settings.alwaysReal) {
        line = std::make_unique<Line>(*wire, port);
        return;
    }
    // The library is set up once for the whole program, by the first host that needs it.
    static const bool started = enet_initialize() == 0;
    ENetAddress own{settings.onlyHere ? htonl(INADDR_LOOPBACK) : ENET_HOST_ANY, static_cast<enet_uint16>(port)};
    if (started) {
        wire->host = enet_host_create(&own, static_cast<std::size_t>(std::max(settings.mostConnections, 1)),
            wire->settings.channels.size(), 0, 0);
    }
    if (!wire->host) {
        Log::Error("the network cannot be used (port {})", port);
        // The object remains usable without a network: `Connect` gives -1, `Send` gives false, and
        // `Next` has nothing to tell.
        return;
    }
    wire->host->maximumPacketSize = LongestMessage;
    enet_socket_set_option(wire->host->socket, ENET_SOCKOPT_RCVBUF, Room);
    ENetAddress bound{};
    // For port 0 the system has chosen one, so the real number is asked for.
    enet_socket_get_address(wire->host->socket, &bound);
    wire->port = bound.port;
    if (settings.ownThread) wire->Begin();
}

/// The last messages still go out, while the game goes on.
TransportHost::~TransportHost() {
    // Holds the wires whose threads still say goodbye after their hosts are gone. Each new
    // farewell clears away the finished ones, and the end of the program waits for the rest.
    struct Leaving {
        std::vector<std::unique_ptr<Wire>> wires;
        ~Leaving() { Finish(true); }
        void Finish(bool all) {
            std::erase_if(wires, [all](const std::unique_ptr<Wire> &one) {
                if (!all && !one->finished) return false;
                // Joined before the wire is erased, since its thread uses it to the end.
                one->thread.join();
                return true;
            });
        }
    };
    static Leaving leaving;
    wire->ending = true;
    wire->Ring();
    // Without a thread of its own the host gets one now, just for the goodbye. From here on the
    // game's thread leaves the library's host alone.
    if (wire->host && !wire->thread.joinable()) wire->Begin();
    leaving.Finish(false);
    if (wire->thread.joinable()) leaving.wires.push_back(std::move(wire));
}

int TransportHost::Connect(const std::string &address, int port) {
    if (address.empty() || port <= 0 || port > 65535) return -1;
    if (line) return line->Connect(port);
    if (!wire->host) return -1;
    std::lock_guard held(wire->lock);
    int number = ++wire->lastNumber;
    // The number is given out at once, and the outcome follows as an event, Connected or
    // Disconnected.
    wire->Leave({Wire::Order::Kind::Connect, number, address, port});
    return number;
}

void TransportHost::Disconnect(int connection) {
    if (line) return line->Disconnect(connection);
    std::lock_guard held(wire->lock);
    wire->Leave({Wire::Order::Kind::Disconnect, connection});
    // Under the same lock as the order, what has arrived from this connection and wasn't read is
    // dropped.
    std::erase_if(wire->arrivals, [&](const Wire::Arrival &one) { return one.event.connection == connection; });
}

bool TransportHost::Send(int connection, int channel, std::span<const std::uint8_t> data) {
    // The test of the channel also keeps `Pack` from throwing.
    if (channel < 0 || channel >= static_cast<int>(wire->settings.channels.size()) || std::ssize(data) > LongestMessage)
        return false;
    if (line) {
        line->Send(connection, channel, data);
        return true;
    }
    if (!wire->host) return false;
    // Counts the packets of all connections together, with those that were sent but not confirmed.
    if (wire->settings.longestSendQueue > 0 && wire->unsent >= wire->settings.longestSendQueue) return false;
    ENetPacket *packet = wire->Pack(channel, data);
    std::lock_guard held(wire->lock);
    wire->Leave({Wire::Order::Kind::Send, connection, {}, 0, channel, packet});
    // Means only that the message is queued. If the connection isn't up when its turn comes, it is
    // dropped without a word.
    return true;
}

void TransportHost::Serve() {
    if (line || !wire->host || wire->settings.ownThread) return;
    // Orders first, so that the library sends them within this same call.
    wire->CarryOrders();
    wire->Serve();
    wire->LookAfterPeers();
}

TransportEvent TransportHost::Next() {
    if (line) return line->Next();
    std::lock_guard held(wire->lock);
    while (!wire->arrivals.empty()) {
        Wire::Arrival arrival = std::move(wire->arrivals.front());
        wire->arrivals.pop_front();
        // Otherwise a game that takes one event a frame would live in the past after every loaded scene.
        if (!wire->IsStale(arrival)) return std::move(arrival.event);
    }
    return {};
}

int TransportHost::Port() const { return line ? line->port : wire->port; }

// Messages

std::span<const std::uint8_t> MessageReader::Bytes(int count) {
    if (broken || count < 0 || count > Left()) {
        broken = true;
        // Jumps to the end, and `broken` stays set, so later reads fail as well. With 3 bytes
        // left, `Int` gives 0 and leaves none, instead of reading half a number.
        at = static_cast<int>(data.size());
        return {};
    }
    at += count;
    // A view into the message, not a copy: it lasts only as long as the bytes that the reader was
    // given.
    return data.subspan(static_cast<std::size_t>(at - count), static_cast<std::size_t>(count));
}

std::uint8_t MessageReader::Byte() {
    auto bytes = Bytes(1);
    return bytes.empty() ? 0 : bytes[0];
}

std::uint16_t MessageReader::UnsignedShort() {
    auto bytes = Bytes(2);
    return bytes.empty() ? 0 : static_cast<std::uint16_t>(bytes[0] | bytes[1] << 8);
}

std::int32_t MessageReader::Int() {
    auto bytes = Bytes(4);
    if (bytes.empty()) return 0;
    // The highest byte is made unsigned first, as 0x80 or more shifted by 24 doesn't fit an int.
    return static_cast<std::int32_t>(
        bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<std::uint32_t>(bytes[3]) << 24);
}

float MessageReader::Float() {
    auto value = std::bit_cast<float>(Int());
    // Such values would spread through whatever is calculated with them. The message still counts
    // as good.
    return std::isfinite(value) ? value : 0;
}

std::string MessageReader::Text(int bytes) {
    auto text = Bytes(bytes);
    return {text.begin(), text.end()};
}

MessageWriter &MessageWriter::Byte(int value) {
    data.push_back(static_cast<std::uint8_t>(value));
    return *this;
}

// Keeps the low 16 bits, lowest byte first: 0x1234 becomes 34 12, and -2 becomes FE FF, which
// `MessageReader::Short` reads as -2 again.
MessageWriter &MessageWriter::Short(int value) { return Byte(value).Byte(value >> 8); }
MessageWriter &MessageWriter::Int(std::int32_t value) { return Short(value).Short(value >> 16); }
MessageWriter &MessageWriter::Float(float value) { return Int(std::bit_cast<std::int32_t>(value)); }
MessageWriter &MessageWriter::Text(const std::string &text) {
    // As no length is written, the reader must learn it another way, such as from a number sent
    // before or from `Left()`.
    return Bytes({reinterpret_cast<const std::uint8_t *>(text.data()), text.size()});
}

MessageWriter &MessageWriter::Bytes(std::span<const std::uint8_t> bytes) {
    data.insert(data.end(), bytes.begin(), bytes.end());
    return *this;
}

}
