/*
 * Measures the delay to each region's ping server, one at a time, while the main menu exists. A
 * routine steps once per frame: it opens a connection to the next unmeasured server, echoes the
 * server's messages and stores the result it sends. Results go into the list, the saved settings
 * and the menu's games page. underWay is an index into the list, so the connection must be closed
 * before the list is replaced.
 */
#include "multiplayer/ping_servers.h"

#include "engine/settings.h"
#include "engine/text.h"
#include "engine/time.h"
#include "menu/games_page.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/protocol/world_messages.h"

#include <algorithm>

namespace game {

namespace {

constexpr float ListLasts = 60, AnswerWithin = 5, Pause = 0.1f, AskAgain = 1; // seconds
// The order must match the channels listed in OpenPingConnection, since these values are used as
// channel numbers.
enum Channel : int { Reliable, Unreliable };

std::string KeyOf(int id) { return "ping_" + std::to_string(id); }

}

void PingServers::OnCreated() { Instance = this; }

// The list

bool PingServers::needToLoad() const { return !loaded() || Time::Now() - serversLoadTime > ListLasts; }

void PingServers::AddMPMainMenu(MPMainMenu &menu) {
    mpMainMenu = menu;
    ResumePingUpdate();
}

int PingServers::AddPingServers(const std::vector<std::string> &fields, int start) {
    constexpr int FieldsOfOne = 5;
    // A missing field reads as empty text instead of reaching past the end.
    const auto field = [&](int at) {
        return at >= 0 && at < static_cast<int>(fields.size()) ? fields[static_cast<std::size_t>(at)] : std::string();
    };
    ClosePingConnection();
    pingServersInfo.clear();
    serversLoadTime = Time::Now();
    // The first field is the count, then five follow per server. With 12 fields from 0 there is
    // room for (12 - 1) / 5 = 2, so a claimed 3 becomes 2 and the returned position is 11.
    const int there = (static_cast<int>(fields.size()) - start - 1) / FieldsOfOne;
    const int count = std::min(ToInt(field(start)), there); // it may claim more than it holds
    for (int i = 0, at = start + 1; i < count; i++, at += FieldsOfOne) {
        PingServerInfo server;
        server.id = ToInt(field(at));
        server.name = field(at + 1);
        server.totalServers = ToInt(field(at + 2));
        server.ip = field(at + 3);
        server.port = ToInt(field(at + 4));
        // The last saved ping stands in until a new one is measured; ping itself is left alone, so
        // the server is still due.
        server.tmpPing = Settings::GetInt(KeyOf(server.id));
        pingServersInfo.push_back(std::move(server));
    }
    return start + 1 + FieldsOfOne * std::max(count, 0);
}

void PingServers::TakeRegions(const std::vector<std::string> &fields) {
    // An empty answer keeps the known servers, but their online counts start again from 0 either
    // way.
    if (!fields.empty()) AddPingServers(fields, 0);
    for (PingServerInfo &server : pingServersInfo)
        server.onlineServers = 0;
}

// The pointer goes into the list and is lost when the list is refilled.
const PingServerInfo *PingServers::Find(int id) const {
    const auto found = std::ranges::find(pingServersInfo, id, &PingServerInfo::id);
    return found == pingServersInfo.end() ? nullptr : &*found;
}

std::string PingServers::GetServerHostname(int id) const { return Find(id) ? Find(id)->name : " "; }
int PingServers::GetServerPing(int id) const { return Find(id) ? Find(id)->ping : 0; }
int PingServers::GetServerTmpPing(int id) const { return Find(id) ? Find(id)->tmpPing : 0; }
void PingServers::IncreaseServersOnline(int id) {
    if (Find(id)) const_cast<PingServerInfo *>(Find(id))->onlineServers++;
}

// Measuring

void PingServers::ResumePingUpdate() {
    // A routine already running is kept, so repeated calls do not start a second one.
    if (mpMainMenu && !pingRoutine) Start(pingRoutine, Measure());
}

/// The measurement under way begins anew later.
void PingServers::PausePingUpdate() {
    if (!pingRoutine) return;
    pingRoutine.Stop();
    // Must precede the close, which forgets the place under way.
    if (underWay != NoServer) pingServersInfo[static_cast<std::size_t>(underWay)].ping = PingServerInfo::NotMeasured;
    ClosePingConnection();
}

Routine PingServers::Measure() {
    while (mpMainMenu) {
        MeasureNext();
        co_await NextFrame();
    }
    ClosePingConnection();
}

void PingServers::MeasureNext() {
    if (pingTimeout > 0) {
        pingTimeout -= Time::Delta();
        // A server that ran out of time keeps its UnderWay mark, so the search below passes on to
        // the next one.
        if (pingTimeout <= 0) ClosePingConnection();
    }
    if (transport) return PollPingConnection();
    if (!loaded() || Time::Now() <= nextPingTime) return;
    const auto next = std::ranges::find(pingServersInfo, PingServerInfo::NotMeasured, &PingServerInfo::ping);
    if (next != pingServersInfo.end()) return OpenPingConnection(static_cast<int>(next - pingServersInfo.begin()));
    // With nothing left to measure, the recommended list is refreshed about once a second.
    nextPingTime = Time::Now() + AskAgain;
    mpMainMenu->games->ListRecommendedServers(true);
}

void PingServers::OpenPingConnection(int place) {
    PingServerInfo &server = pingServersInfo[static_cast<std::size_t>(place)];
    server.ping = PingServerInfo::UnderWay;
    underWay = place;
    TransportSettings settings;
    settings.channels = {ChannelKind::Reliable, ChannelKind::Unreliable};
    settings.pingTimeout = 5000;
    settings.disconnectTimeout = 20000;
    settings.longestSendQueue = 128;
    settings.leastUpdateTimeout = settings.sendDelay = 10;
    transport = std::make_unique<TransportHost>(settings);
    connectionId = transport->Connect(server.ip, server.port);
    // Also ends a failed Connect: the transport stays until these 5 seconds have run out, and then
    // the next server has its turn.
    pingTimeout = AnswerWithin;
    if (connectionId < 0) Log::Warning("Network error is occurred: {}", "a ping server's address is unusable");
}

// Clears the connection's state but not the server's ping, which the caller must set. Without a
// transport it does nothing, so it may be called twice.
void PingServers::ClosePingConnection() {
    if (!transport) return;
    transport.reset();
    connected = false;
    underWay = NoServer;
    pingTimeout = 0;
    nextPingTime = Time::Now() + Pause;
}

void PingServers::PollPingConnection() {
    const TransportEvent event = transport->Next();
    if (event.kind == TransportEvent::Kind::Connected) connected = true;
    // This destroys the transport, so nothing below may use it after a disconnect.
    if (event.kind == TransportEvent::Kind::Disconnected) ClosePingConnection();
    PingServerMessage message;
    if (event.kind == TransportEvent::Kind::Data && connected && message.Deserialize(event.data))
        HandlePingMessage(message);
}

void PingServers::HandlePingMessage(const PingServerMessage &message) {
    switch (message.OP) {
    case PingServerMessage::Hello:
        // A greeting of 0 is answered with 1; other values get no answer, which keeps the greeting
        // from going back and forth.
        if (message.value == 0) SendPingMessage(PingServerMessage::Hello, 1, Reliable);
        break;
    case PingServerMessage::Unreliable:
        SendPingMessage(message.OP, message.value, Unreliable);
        break;
    case PingServerMessage::Reliable:
        SendPingMessage(message.OP, message.value, Reliable);
        break;
    case PingServerMessage::Result: {
        // Taken before the close, which resets underWay.
        const int place = underWay;
        ClosePingConnection();
        if (place == NoServer) break;
        PingServerInfo &server = pingServersInfo[static_cast<std::size_t>(place)];
        server.ping = server.tmpPing = std::max(message.value, 1); // 0 would mean: not measured
        Settings::SetInt(KeyOf(server.id), server.ping);
        if (mpMainMenu) mpMainMenu->games->UpdateServersPing(server.id);
    }
    }
}

// Needs an open transport, so replies must go out before any close.
void PingServers::SendPingMessage(int number, int value, int channel) {
    PingServerMessage message;
    message.OP = number;
    message.value = value;
    transport->Send(connectionId, channel, message.Serialize());
}

}
