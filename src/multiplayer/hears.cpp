/*
 * Holds one table of takers for messages and one for server commands, both looked up by number.
 * The constructors fill them as the constants in other files are made, and Deliver then picks the
 * taker by the first byte, or by the command's number.
 */
#include "multiplayer/hears.h"

#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/joining_messages.h"

#include <cstdlib>

namespace game {

namespace {

/// By their numbers, which are bytes. Made by the first who enters himself.
template <class What> using Takers = std::array<std::function<void(What)>, 256>;

Takers<std::span<const std::uint8_t>> &OfMessages() {
    // Local to the function because the order in which files make their constants is not fixed:
    // the table must exist for whichever comes first.
    static Takers<std::span<const std::uint8_t>> takers;
    return takers;
}

Takers<const ServerCommandMessage &> &OfCommands() {
    static Takers<const ServerCommandMessage &> takers;
    return takers;
}

template <class All, class Taker> void Enter(All &takers, int number, Taker taker, const char *what) {
    // A number outside 0 to 255, negative ones included, makes at() throw.
    auto &place = takers.at(static_cast<std::size_t>(number));
    if (place) {
        fmt::print(stderr, "{} {} is taken twice\n", what, number);
        std::abort();
    }
    place = std::move(taker);
}

void EnterCommand(int command, std::function<void(const ServerCommandMessage &)> taker) {
    Enter(OfCommands(), command, std::move(taker), "command");
}

}

HearsBytes::HearsBytes(int message, std::function<void(std::span<const std::uint8_t>)> taker) {
    Enter(OfMessages(), message, std::move(taker), "message");
}

Obeys::Obeys(int command, void (*taker)(int, int)) {
    EnterCommand(command, [taker](const ServerCommandMessage &order) { taker(order.argument, order.values.front()); });
}

Obeys::Obeys(int command, void (*taker)(const std::vector<int> &)) {
    EnterCommand(command, [taker](const ServerCommandMessage &order) { taker(order.values); });
}

ObeysOfPlayer::ObeysOfPlayer(int command, void (*taker)(int, int)) {
    EnterCommand(command, [taker](const ServerCommandMessage &order) {
        if (Client().playersList->IsPlayerConnected(order.argument)) taker(order.argument, order.values.front());
    });
}

// Needs at least one byte. False means only that nobody takes the number: a command that cannot be
// read is dropped and still gives true.
bool Deliver(std::span<const std::uint8_t> bytes) {
    if (bytes[0] == ServerCommandMessage::Number) {
        ServerCommandMessage order;
        if (!order.Deserialize(bytes)) return true;
        const auto &taker = OfCommands().at(static_cast<std::size_t>(order.command));
        if (taker) taker(order);
        return taker != nullptr;
    }
    const auto &taker = OfMessages()[bytes[0]];
    if (taker) taker(bytes);
    return taker != nullptr;
}

}
