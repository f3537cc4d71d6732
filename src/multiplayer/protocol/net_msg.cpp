/*
 * Turns messages into bytes and back. Serialize puts the number first and hands a Writer to the
 * message's Fields; Deserialize checks the number and hands a Reader to the same Fields. The form
 * that comes with a value picks its encoding, so a case in the Writer's Take functions must match
 * its counterpart in the Reader's. Failures while reading the fields are collected and reported at
 * the end through Good.
 */
#include "multiplayer/protocol/net_msg.h"

#include "engine/text.h"
#include "engine/transport.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

using engine::CutToUtf16Length;
using engine::MessageReader;
using engine::MessageWriter;

constexpr float Tenth = 10, Hundredth = 100; // to the unit

/// What ASCII lacks becomes a question mark for each of its UTF-16 units.
std::string Ascii(const std::string &text, int most) {
    std::string plain;
    // One unit gives one byte: é becomes one question mark, an emoji beyond the basic plane two.
    // So the cut below counts UTF-16 units and splits nothing.
    for (char16_t unit : engine::ToUtf16(text))
        plain += unit < 128 ? static_cast<char>(unit) : '?';
    return plain.substr(0, static_cast<std::size_t>(most));
}

/// At most so many bytes, never through a character.
std::string CutToBytes(const std::string &text, int most) {
    std::size_t end = std::min(text.size(), static_cast<std::size_t>(most));
    // Steps back from a continuation byte. For "aé", the bytes 61 C3 A9, and a limit of 2, end
    // goes from 2 to 1 and "a" is left.
    while (end > 0 && end < text.size() && (static_cast<unsigned char>(text[end]) & 0xC0) == 0x80)
        end--;
    return text.substr(0, end);
}

std::string Readable(std::string_view bytes) { return engine::ToUtf8(engine::ToUtf16(bytes)); }

class Writer : public MessageFields {
public:
    explicit Writer(Sender sender) : MessageFields(sender) {}
    MessageWriter bytes;

private:
    bool Reading() const override { return false; }
    int Left() const override { return 0; }
    void Drop() override {}
    void SkipRest() override {}
    bool Good() const override { return true; }
    void Mark(int byte) override { bytes.Byte(byte); }

    void Block(bool, const std::function<void()> &fields) override {
        // The fields write into a fresh buffer, as their length is known only afterwards but
        // stands before them. It is one byte, so a block must not exceed 255 bytes. An Int goes
        // out as a 4 and its four bytes.
        MessageWriter outside = std::exchange(bytes, {});
        fields();
        bytes = std::move(outside.Byte(static_cast<int>(bytes.Data().size())).Bytes(bytes.Data()));
    }

    void Take(int &value, Whole form) override {
        switch (form) {
        case Whole::Byte:
        case Whole::SignedByte:
            bytes.Byte(value);
            break;
        case Whole::Flag:
            bytes.Byte(value ? 1 : 0);
            break;
        case Whole::Short:
        case Whole::UnsignedShort:
            bytes.Short(value);
            break;
        case Whole::Int:
            bytes.Int(value);
        }
    }

    /// Cut toward zero, but with a hundredth of a step more: what a reader made of 53 hundredths is the float just
    /// below 0.53, and must become 53 again when it is passed on.
    static int Cut(float value, float scale) { return Limited(static_cast<double>(value) * scale, 0.01); }
    // Converting NaN, infinity or a number beyond int is undefined in C++, so the first two become
    // 0 and the rest is clamped. The addition follows the sign: -0.53 times 100 is about
    // -52.999997, and with 0.01 more it is cut to -53.
    static int Limited(double value, double more = 0) {
        if (!std::isfinite(value)) return 0;
        return static_cast<int>(std::clamp(value + std::copysign(more, value), -2e9, 2e9));
    }

    void Take(float &value, Real form) override {
        switch (form) {
        case Real::Float:
            bytes.Float(value);
            break;
        case Real::Tenths:
            bytes.Short(Cut(value, Tenth));
            break;
        case Real::Hundredths:
        case Real::Time:
            bytes.Short(Cut(value, Hundredth));
            break;
        // 1.237 seconds go out as 124, where Time would send 123.
        case Real::NearestTime:
            bytes.Short(Limited(std::nearbyint(static_cast<double>(value) * Hundredth)));
            break;
        case Real::Degrees:
        case Real::Revs:
            bytes.Short(Limited(value));
        }
    }

    void Take(std::string &value, Text form, int most, int) override {
        switch (form) {
        case Text::Short: {
            // A server's text stays UTF-8, a client's becomes ASCII. The length is taken after the
            // cut, so it counts the bytes really sent.
            const std::string text = FromServer() ? CutToBytes(value, most) : Ascii(value, most);
            bytes.Byte(static_cast<int>(text.size())).Text(text);
            break;
        }
        case Text::Fixed:
            // Spaces are added before the cut, so "F00" fills a length of 6 with three of them. No
            // length is sent; the reader must know it.
            bytes.Text(CutToBytes(value + std::string(static_cast<std::size_t>(most), ' '), most));
            break;
        case Text::Rest:
            bytes.Text(value.empty() ? std::string(1, '\0') : CutToBytes(value, most));
            break;
        case Text::PlainRest:
            bytes.Text(Ascii(value, most));
            break;
        case Text::Wide:
        case Text::WideRest:
            const std::u16string units = engine::ToUtf16(CutToUtf16Length(value, most));
            if (form == Text::Wide) bytes.Byte(static_cast<int>(units.size()));
            for (char16_t unit : units)
                bytes.Short(unit);
        }
    }
};

class Reader : public MessageFields {
public:
    Reader(std::span<const std::uint8_t> data, Sender sender) : MessageFields(sender), bytes(data) {}
    bool Good() const override { return bytes.Good() && !dropped; }

private:
    bool Reading() const override { return true; }
    int Left() const override { return bytes.Left(); }
    void Drop() override { dropped = true; }
    void SkipRest() override { bytes.Skip(bytes.Left()); }
    void Mark(int byte) override {
        if (bytes.Byte() != byte) Drop();
    }

    void Block(bool patient, const std::function<void()> &fields) override {
        int length = 0;
        // A patient reader passes over zero lengths until a block or the end comes, and at the end
        // the values stay as they are. Otherwise one length is read, and a 0 drops the message.
        while (length == 0 && (!patient || bytes.Left() > 0)) {
            length = bytes.Byte();
            if (!patient) break; // an empty one is no block
        }
        if (length == 0) {
            if (!patient) Drop();
            return;
        }
        const std::span<const std::uint8_t> inside = bytes.Bytes(length);
        if (!bytes.Good()) return;
        // The outer reader already stands behind the block here, so what the fields leave unread
        // cannot shift the next one.
        const MessageReader outside = std::exchange(bytes, MessageReader(inside));
        wasPatient = patient;
        fields();
        wasPatient = false;
        // Putting the outer reader back loses the inner one's failure, so a block that is not
        // patient must pass it on through Drop.
        const bool good = patient || bytes.Good();
        bytes = outside;
        if (!good) Drop();
    }

    void Take(int &value, Whole form) override {
        const int needed = form == Whole::Int ? 4 : form == Whole::Short || form == Whole::UnsignedShort ? 2 : 1;
        // A block of 2 bytes for an Int leaves the old value, and reading goes on with the next
        // block.
        if (wasPatient && bytes.Left() < needed) return;
        switch (form) {
        case Whole::Byte:
            value = bytes.Byte();
            break;
        case Whole::SignedByte:
            value = bytes.SignedByte();
            break;
        case Whole::Flag:
            value = bytes.Flag();
            break;
        case Whole::Short:
            value = bytes.Short();
            break;
        case Whole::UnsignedShort:
            value = bytes.UnsignedShort();
            break;
        case Whole::Int:
            value = bytes.Int();
        }
    }

    void Take(float &value, Real form) override {
        if (wasPatient && bytes.Left() < (form == Real::Float ? 4 : 2)) return;
        switch (form) {
        case Real::Float:
            value = bytes.Float();
            break;
        case Real::Tenths:
            value = static_cast<float>(bytes.Short()) / Tenth;
            break;
        case Real::Hundredths:
            value = static_cast<float>(bytes.Short()) / Hundredth;
            break;
        case Real::Degrees:
            value = bytes.Short();
            break;
        case Real::Time:
        case Real::NearestTime:
            // Read as unsigned, so 40000 is 400 seconds and not a negative time; the form reaches
            // to 655.35.
            value = static_cast<float>(bytes.UnsignedShort()) / Hundredth;
            break;
        case Real::Revs:
            value = bytes.UnsignedShort();
        }
    }

    void Take(std::string &value, Text form, int, int most) override {
        switch (form) {
        case Text::Short:
            value = Readable(bytes.Text(bytes.Byte()));
            break;
        case Text::Fixed:
            value = Readable(bytes.Text(most));
            break;
        case Text::Rest:
            value = bytes.Left() == 1 ? "" : Readable(bytes.Text(bytes.Left()));
            break;
        case Text::PlainRest:
            // Bytes beyond the limit stay unread, which Deserialize does not count as damage.
            value = Readable(bytes.Text(std::min(bytes.Left(), most)));
            break;
        case Text::Wide:
        case Text::WideRest:
            // Without a sent count, an odd last byte is ignored: 7 bytes left give 3 units.
            const int units = form == Text::Wide ? bytes.Byte() : std::min(bytes.Left() / 2, most);
            // Only a sent count can fail here, such as 20 units with 30 bytes left. The value then
            // stays as it was.
            if (units > most || units * 2 > bytes.Left()) return Drop();
            std::u16string text;
            for (int i = 0; i < units; i++)
                text += static_cast<char16_t>(bytes.UnsignedShort());
            value = engine::ToUtf8(text);
        }
    }

    MessageReader bytes;
    // Once set, dropped stays set, so Good is false for the rest of the message.
    bool dropped = false, wasPatient = false;
};

}

std::vector<std::uint8_t> NetMsg::Serialize(Sender sender) const {
    Writer writer(sender);
    writer.bytes.Byte(OP);
    const_cast<NetMsg *>(this)->Fields(writer); // a writer takes the values and leaves them as they are
    return {writer.bytes.Data().begin(), writer.bytes.Data().end()};
}

bool NetMsg::Deserialize(std::span<const std::uint8_t> bytes, Sender sender) {
    if (bytes.empty() || bytes[0] != OP) return false;
    Reader reader(bytes.subspan(1), sender);
    Fields(reader);
    // The values were filled in directly, so after a false the message may hold old and new ones
    // mixed.
    return reader.Good();
}

void PlayerHealthEntry::Fields(MessageFields &fields) {
    fields.Byte(player);
    fields.Byte(health);
    fields.Byte(armour);
}

}
