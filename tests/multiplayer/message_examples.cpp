/*
 * Reads message examples from text files and makes empty or prepared messages from class names.
 * ReadLines drops blank lines and comments, ReadExamples cuts each remaining line into its parts,
 * and the name found there can be handed to NewMessage.
 */
#include "multiplayer/message_examples.h"

#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "multiplayer/protocol/world_messages.h"

#include <fstream>
#include <map>

namespace game {

// The macro turns the class name into the key and a lambda without captures into a plain function
// pointer, so one map holds them all. A class is found only if it has an entry here; two are
// written out because their constructors are given arguments.
std::unique_ptr<NetMsg> NewMessage(const std::string &name) {
#define MESSAGE(type)                                                                                                  \
    {                                                                                                                  \
#type, []() -> std::unique_ptr < NetMsg> { return std::make_unique<type>(); }                                  \
    }
    static const std::map<std::string, std::unique_ptr<NetMsg> (*)()> all{MESSAGE(ServerCommandMessage),
        MESSAGE(ClientCommandMessage), MESSAGE(JoinRequestMessage), MESSAGE(ServerInfoMessage),
        MESSAGE(PlayerInfoListMessage), MESSAGE(PlayerStatusListMessage), MESSAGE(HeistMoneyListMessage),
        MESSAGE(PingListMessage), MESSAGE(ClientReportMessage), MESSAGE(ShootingInfoMessage), MESSAGE(KillMessage),
        MESSAGE(PlayerHealthMessage), MESSAGE(WeaponsDataMessage), MESSAGE(GrenadeThrowMessage),
        MESSAGE(GrenadeConfirmationMessage), MESSAGE(GrenadeExplosionMessage), MESSAGE(VehicleListMessage),
        MESSAGE(VehicleActionMessage), MESSAGE(FiretruckCannonMessage), MESSAGE(ChatMessage), MESSAGE(PrivateMessage),
        MESSAGE(PlayerReportMessage), MESSAGE(ClanListMessage), MESSAGE(ClanRanksMessage),
        MESSAGE(ClanMemberRanksMessage), MESSAGE(AdminCommandMessage), MESSAGE(BannedPlayersMessage),
        MESSAGE(TeleportMessage), MESSAGE(ObjectStatusListMessage), MESSAGE(ObjectStatusRequestMessage),
        MESSAGE(HeistsUpdateMessage), MESSAGE(PropertyOfferMessage), MESSAGE(GrimReaperUpdateMsg),
        MESSAGE(CandySpawnMessage),
        {"PositionsUpdateMessage",
            []() -> std::unique_ptr<NetMsg> { return std::make_unique<PositionsUpdateMessage>(24); }},
        {"HouseHeistsDataMessage", []() -> std::unique_ptr<NetMsg> {
             // Houses 0, 21 and 34 get their own layout; the other 49 keep the default.
             std::vector<HouseHeistsDataMessage::Layout> houses(52);
             houses[0] = {5, 1};
             houses[21] = {8, 0};
             houses[34] = {9, 1};
             return std::make_unique<HouseHeistsDataMessage>(houses);
         }}};
#undef MESSAGE
    const auto found = all.find(name);
    return found == all.end() ? nullptr : found->second();
}

std::vector<std::string> ReadLines(const std::string &name) {
    std::ifstream file(TEST_FILES "/" + name);
    std::vector<std::string> lines;
    // Only a # in the first column drops a line, so the reasons at the ends of examples survive.
    for (std::string line; std::getline(file, line);)
        if (!line.empty() && line[0] != '#') lines.push_back(line);
    return lines;
}

std::vector<MessageExample> ReadExamples(const std::string &name) {
    std::vector<MessageExample> examples;
    for (const std::string &line : ReadLines(name)) {
        MessageExample &one = examples.emplace_back();
        // Searching from the end lets the values contain " : " themselves. In "A server d 5 : 0a
        // ff  # why" the marks are at 20 and 12, so the bytes are the 5 characters from 15.
        // Without a reason the bytes run to the end of the line, but " : " is required.
        const std::size_t why = line.rfind("  # "), colon = line.rfind(" : ", why);
        std::istringstream head(line.substr(0, colon + 1)), bytes(line.substr(colon + 3, why - colon - 3));
        std::string sender;
        one.line = line;
        head >> one.name >> sender >> one.direction;
        // Keeps the blanks around the values: " 5 " in that example.
        std::getline(head, one.values);
        one.from = sender == "server" ? NetMsg::Sender::Server : NetMsg::Sender::Client;
        // Read as int, since a std::uint8_t would take single characters instead of hexadecimal
        // numbers.
        for (int byte; bytes >> std::hex >> byte;)
            one.bytes.push_back(static_cast<std::uint8_t>(byte));
    }
    return examples;
}

}
