#pragma once

#include "multiplayer/protocol/net_msg.h"

/// What the server sends is taken where its subject stands. A constant in that source says which message or command it
/// hears, and what follows:
///
///     const Hears<KillMessage> kill([](const KillMessage &message) { … });
///
/// Each has one taker; a second one stops the program at its start. It is called whether or not a city stands, so it
/// asks for every `Instance` anew.
namespace game {

/// Takes a message as it came, for whoever reads it in his own way.
class HearsBytes {
public:
    HearsBytes(int message, std::function<void(std::span<const std::uint8_t>)> taker);
};

/// Takes sound messages; a damaged one is dropped whole.
template <class Message> class Hears : HearsBytes {
public:
    explicit Hears(void (*taker)(const Message &))
        : HearsBytes(Message::Number, [taker](std::span<const std::uint8_t> bytes) {
              Message message;
              if (message.Deserialize(bytes)) taker(message);
          }) {}
};

/// Takes a command: `server_command` says what its argument and its values are.
class Obeys {
public:
    Obeys(int command, void (*taker)(int argument, int value));
    Obeys(int command, void (*taker)(const std::vector<int> &values));
};

/// The argument is a player's number, and he is there.
class ObeysOfPlayer {
public:
    ObeysOfPlayer(int command, void (*taker)(int player, int value));
};

bool Deliver(std::span<const std::uint8_t> bytes); // false: nobody takes such a message or command

}
