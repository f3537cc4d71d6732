#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

enum class ChannelKind { Reliable, Unreliable, NewestOnly, ReliableInOrder };

struct TransportSettings {
    std::vector<ChannelKind> channels;
    int mostConnections = 1;
    int pingTimeout = 5000, disconnectTimeout = 5000; // milliseconds
    int longestSendQueue = 0;                         // messages; 0: no limit
    int leastUpdateTimeout = 10, sendDelay = 0;       // milliseconds
    bool ownThread = true;   // without it `Serve` does the work: cheaper, for programs that never load scenes
    bool alwaysReal = false; // over the network even while the clock is driven by hand
    bool onlyHere = false;   // nobody on another machine reaches it, nor does it reach anybody there
};

struct TransportEvent {
    enum class Kind { None, Connected, Data, Disconnected };
    Kind kind = Kind::None;
    int connection = -1;
    int channel = 0;
    std::vector<std::uint8_t> data;
    bool failed = false; // a connection that never came up, or broke off
};

/// One end of connections over UDP. The network runs in a thread of its own, which keeps connections alive and queues
/// without loss while scenes load; what the unreliable channels have held back for more than a second is dropped.
/// While the clock is driven by hand, both ends meet in this program instead, and messages take game time.
class TransportHost {
public:
    explicit TransportHost(const TransportSettings &settings, int port = 0); // 0: any, for clients
    ~TransportHost();

    int Connect(const std::string &address, int port); // connection number, -1 when the address is unusable
    void Disconnect(int connection);
    bool Send(int connection, int channel, std::span<const std::uint8_t> data);
    TransportEvent Next(); // the next event, or kind None
    void Serve();          // without a thread: takes what has arrived and sends what waits
    int Port() const;

private:
    struct Wire;
    struct Line;
    std::unique_ptr<Wire> wire;
    std::unique_ptr<Line> line; // while the clock is driven by hand
};

/// Reads a received message, least significant byte first. Reading past the end gives zeros and marks the message as
/// broken: test `Good()` before acting on it.
class MessageReader {
public:
    explicit MessageReader(std::span<const std::uint8_t> data) : data(data) {}

    std::uint8_t Byte();
    std::int8_t SignedByte() { return static_cast<std::int8_t>(Byte()); }
    bool Flag() { return Byte() == 1; }
    std::uint16_t UnsignedShort();
    std::int16_t Short() { return static_cast<std::int16_t>(UnsignedShort()); }
    std::int32_t Int();
    float Float(); // not-a-number and infinity read as 0
    std::string Text(int bytes);
    std::span<const std::uint8_t> Bytes(int count);
    void Skip(int bytes) { Bytes(bytes); }

    int Left() const { return static_cast<int>(data.size()) - at; }
    int At() const { return at; }
    bool Good() const { return !broken; }

private:
    std::span<const std::uint8_t> data;
    int at = 0;
    bool broken = false;
};

class MessageWriter {
public:
    MessageWriter() { data.reserve(64); } // enough for most
    MessageWriter &Byte(int value);
    MessageWriter &Short(int value);
    MessageWriter &Int(std::int32_t value);
    MessageWriter &Float(float value);
    MessageWriter &Text(const std::string &text); // the bytes only, no length
    MessageWriter &Bytes(std::span<const std::uint8_t> bytes);
    std::span<const std::uint8_t> Data() const { return data; }

private:
    std::vector<std::uint8_t> data;
};

}
