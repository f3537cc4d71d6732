#include "multiplayer/text_fields.h"

#include "engine/text.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "multiplayer/protocol/world_messages.h"

#include <fstream>
#include <map>

#include <gtest/gtest.h>

namespace game {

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

namespace {

using Bytes = std::vector<std::uint8_t>;

std::string Shown(const Bytes &bytes) {
    std::string text;
    for (int byte : bytes)
        text += fmt::format("{:02X} ", byte);
    return text;
}

Bytes ReadBytes(const std::string &text) {
    std::istringstream words(text);
    Bytes bytes;
    for (int byte; words >> std::hex >> byte;)
        bytes.push_back(static_cast<std::uint8_t>(byte));
    return bytes;
}

}

/// Each line: message, sender, direction, values : bytes. The file's head explains it.
TEST(ProtocolTest, EveryMessageIsWrittenAndReadByteForByte) {
    std::ifstream file(TEST_FILES "/examples.txt");
    int count = 0;
    for (std::string line; std::getline(file, line);) {
        const std::size_t colon = line.rfind(" : ");
        if (line.empty() || line[0] == '#') continue;
        SCOPED_TRACE(line.substr(0, 200));
        std::istringstream head(line.substr(0, colon + 1));
        std::string name, sender, direction, values;
        head >> name >> sender >> direction;
        std::getline(head, values);
        const Bytes bytes = ReadBytes(line.substr(colon + 3));
        const NetMsg::Sender from = sender == "server" ? NetMsg::Sender::Server : NetMsg::Sender::Client;
        count++;

        if (name == "PingServerMessage") {
            PingServerMessage message;
            EXPECT_TRUE(message.Deserialize(bytes));
            EXPECT_EQ(fmt::format(" {} {} ", message.OP, message.value), values);
            EXPECT_EQ(Shown(message.Serialize()), Shown(bytes));
            continue;
        }
        if (name == "ShownText") {
            std::u16string text;
            for (std::size_t i = 0; i + 1 < bytes.size(); i += 2)
                text += static_cast<char16_t>(bytes[i] | bytes[i + 1] << 8);
            std::istringstream expected(values);
            std::string shown;
            expected >> std::quoted(shown);
            EXPECT_EQ(ShownText(engine::ToUtf8(text)), shown);
            continue;
        }
        const auto written = NewMessage(name), read = NewMessage(name);
        ASSERT_TRUE(written);
        TextFields::Fill(*written, from, values);
        if (direction != "<") {
            EXPECT_EQ(Shown(written->Serialize(from)), Shown(bytes));
        }
        if (direction == ">") continue;
        EXPECT_TRUE(read->Deserialize(bytes, from));
        EXPECT_EQ(TextFields::Print(*read, from), TextFields::Print(*written, from));
        if (direction == "=") {
            EXPECT_EQ(Shown(read->Serialize(from)), Shown(bytes));
        }
    }
    EXPECT_GE(count, 140);
}

}
