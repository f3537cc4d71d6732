#pragma once

#include "multiplayer/protocol/message_fields.h"

#include <span>

namespace game {

/// A message of the game server's network: its number, then its fields.
class NetMsg {
public:
    using Sender = MessageFields::Sender;
    static constexpr int Longest = 1024; // bytes

    virtual ~NetMsg() = default;
    const std::uint8_t OP;

    virtual void Fields(MessageFields &fields) = 0;
    std::vector<std::uint8_t> Serialize(Sender sender = Sender::Client) const;
    /// False when the message is damaged: then it must be dropped whole.
    bool Deserialize(std::span<const std::uint8_t> bytes, Sender sender = Sender::Server);

protected:
    explicit NetMsg(int number) : OP(static_cast<std::uint8_t>(number)) {}
};

/// Health and armour of a player.
struct PlayerHealthEntry {
    int player = 0, health = 0, armour = 0; // player 0: nobody, or the sender
    void Fields(MessageFields &fields);
};

}
