#pragma once

#include "multiplayer/text_fields.h"

namespace game {

/// A line of examples.txt or broken.txt. The heads of the files explain them.
struct MessageExample {
    std::string line, name, direction, values;
    NetMsg::Sender from = NetMsg::Sender::Server;
    std::vector<std::uint8_t> bytes;
};
std::vector<MessageExample> ReadExamples(const std::string &file);
std::vector<std::string> ReadLines(const std::string &file); // without comments and empty ones

/// A new message of the class of that name; none for other names.
std::unique_ptr<NetMsg> NewMessage(const std::string &name);

}
