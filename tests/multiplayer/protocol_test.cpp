/*
 * Checks each message listed in examples.txt against its class in both directions. The listed
 * values are filled into a fresh message that must serialize to the listed bytes, and the bytes
 * are read into a second message that must hold the same values. PingServerMessage and ShownText
 * take branches of their own, past NewMessage and TextFields.
 */
#include "multiplayer/message_examples.h"

#include "engine/text.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/world_messages.h"

#include <gtest/gtest.h>

namespace game {

static std::string Shown(const std::vector<std::uint8_t> &bytes) {
    std::string text;
    for (int byte : bytes)
        text += fmt::format("{:02X} ", byte);
    return text;
}

TEST(ProtocolTest, EveryMessageIsWrittenAndReadByteForByte) {
    const std::vector<MessageExample> examples = ReadExamples("examples.txt");
    EXPECT_GE(examples.size(), 147u);
    for (const MessageExample &one : examples) {
        SCOPED_TRACE(one.line.substr(0, 200));
        if (one.name == "PingServerMessage") {
            PingServerMessage message;
            EXPECT_TRUE(message.Deserialize(one.bytes));
            EXPECT_EQ(fmt::format(" {} {} ", message.OP, message.value), one.values);
            EXPECT_EQ(Shown(message.Serialize()), Shown(one.bytes));
            continue;
        }
        if (one.name == "ShownText") {
            std::u16string text;
            // The low byte comes first: 41 00 gives U+0041. An odd byte at the end is left out.
            for (std::size_t i = 0; i + 1 < one.bytes.size(); i += 2)
                text += static_cast<char16_t>(one.bytes[i] | one.bytes[i + 1] << 8);
            std::istringstream expected(one.values);
            std::string shown;
            expected >> std::quoted(shown);
            EXPECT_EQ(ShownText(engine::ToUtf8(text)), shown);
            continue;
        }
        const auto written = NewMessage(one.name), read = NewMessage(one.name);
        // An ASSERT, because the next line dereferences the pointer.
        ASSERT_TRUE(written) << "its class is missing in message_examples.cpp";
        TextFields::Fill(*written, one.from, one.values);
        // The direction picks the checks: "<" skips the writing, ">" skips the reading, and "="
        // also wants the message just read to serialize to the same bytes.
        if (one.direction != "<") {
            EXPECT_EQ(Shown(written->Serialize(one.from)), Shown(one.bytes));
        }
        if (one.direction == ">") continue;
        EXPECT_TRUE(read->Deserialize(one.bytes, one.from));
        EXPECT_EQ(TextFields::Print(*read, one.from), TextFields::Print(*written, one.from));
        if (one.direction == "=") {
            EXPECT_EQ(Shown(read->Serialize(one.from)), Shown(one.bytes));
        }
    }
}

}
