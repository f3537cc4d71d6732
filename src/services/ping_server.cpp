/*
 * Times a round trip for each connection: it greets, waits for a greeting in return, notes the
 * time and sends a second message, whose return gives the result in milliseconds. OnFrame drives
 * all of it from the transport's events, and `asked` keeps the start times between frames.
 */
#include "services/ping_server.h"

#include "engine/time.h"
#include "multiplayer/protocol/world_messages.h"

#include <cmath>

namespace services {

using namespace engine;
using game::PingServerMessage;

void PingServer::OnStart() {
    TransportSettings settings;
    settings.channels = {ChannelKind::Reliable, ChannelKind::Unreliable};
    settings.mostConnections = 100;
    settings.ownThread = false;
    settings.onlyHere = true;
    transport = std::make_unique<TransportHost>(settings, port);
}

/// Greeting and answer first, so that the connection is warm; then the measured round.
void PingServer::OnFrame() {
    const auto send = [&](int connection, int number, int value) {
        PingServerMessage message;
        message.OP = number;
        message.value = value;
        transport->Send(connection, 0, message.Serialize());
    };
    transport->Serve();
    for (TransportEvent event = transport->Next(); event.kind != TransportEvent::Kind::None;
         event = transport->Next()) {
        PingServerMessage message;
        // Silence still empties the event queue; it only leaves what was in it unanswered.
        if (silent) continue;
        if (event.kind == TransportEvent::Kind::Connected) send(event.connection, PingServerMessage::Hello, 0);
        // Otherwise a later connection with the same number could be measured from the old start.
        if (event.kind == TransportEvent::Kind::Disconnected) asked.erase(event.connection);
        if (event.kind != TransportEvent::Kind::Data || !message.Deserialize(event.data)) continue;
        if (message.OP == PingServerMessage::Hello) {
            asked[event.connection] = Time::Precise();
            send(event.connection, PingServerMessage::Reliable, 1);
        } else if (message.OP == PingServerMessage::Reliable && asked.contains(event.connection)) {
            // 0.0426 seconds go out as 43. A return without a noted start is ignored.
            const double seconds = Time::Precise() - asked[event.connection];
            send(event.connection, PingServerMessage::Result, static_cast<int>(std::lround(seconds * 1000)));
        }
    }
    transport->Serve();
}

}
