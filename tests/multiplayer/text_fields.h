/*
 * Turns the fields of a message into text and back by visiting them as MessageFields. One object
 * serves one direction: Print gathers words in printed, Fill takes them from values. The message's
 * own Fields decides the order in both cases, so a text must list its values in exactly that
 * order.
 */
#pragma once

#include "multiplayer/protocol/net_msg.h"

#include <iomanip>
#include <memory>
#include <sstream>

#include <fmt/core.h>

namespace game {

/// A message's values as text: numbers, and texts in quotation marks. "old" leaves a value as it was.
class TextFields : public MessageFields {
public:
    static std::string Print(NetMsg &message, Sender sender) {
        TextFields printer(sender);
        message.Fields(printer);
        return printer.printed;
    }
    static void Fill(NetMsg &message, Sender sender, const std::string &values) {
        TextFields reader(sender);
        // Has to be set before Fields is called, because each Take looks at it to choose its
        // direction.
        reader.reading = true;
        reader.values.str(values);
        message.Fields(reader);
    }

    bool Reading() const override { return reading; }
    // Not a count: 1000 only means that at least one more word follows, and 0 that none does.
    // Skipping blanks changes the stream, hence the cast in a const method.
    int Left() const override {
        // A value may stand for four bytes; only lists and optional parts ask.
        return const_cast<std::istringstream &>(values) >> std::ws && !values.eof() ? 1000 : 0;
    }
    void Drop() override {}
    void SkipRest() override {}
    bool Good() const override { return true; }
    void Mark(int) override {}
    void Block(bool patient, const std::function<void()> &fields) override {
        // A patient block is passed over only when reading has run out of words; otherwise its
        // fields are visited.
        if (!patient || !reading || Left() > 0) fields();
    }

private:
    explicit TextFields(Sender sender) : MessageFields(sender) {}

    // A quoted text may contain blanks, so it is recognised by its first character and read whole.
    // False means that the caller must not touch its value.
    bool Next(std::string &word) {
        if (values >> std::ws; values.peek() == '"')
            values >> std::quoted(word);
        else
            values >> word;
        if (word == "old") return false;
        return true;
    }
    void Print(const std::string &text) { printed += (printed.empty() ? "" : " ") + text; }

    void Take(int &value, Whole form) override {
        std::string word;
        // A byte prints as 0 to 255, so a value of -1 shows as 255.
        if (!reading)
            Print(std::to_string(form == Whole::Byte ? value & 0xFF : value));
        else if (Next(word))
            value = std::stoi(word);
    }
    void Take(float &value, Real) override {
        std::string word;
        // Nine significant digits are enough to get the same float back.
        if (!reading)
            Print(fmt::format("{:.9g}", value));
        else if (Next(word))
            value = std::stof(word);
    }
    void Take(std::string &value, Text, int, int) override {
        std::string word;
        if (!reading) {
            std::ostringstream quoted;
            quoted << std::quoted(value);
            Print(quoted.str());
        } else if (Next(word)) {
            value = word;
        }
    }

    bool reading = false;
    std::istringstream values;
    std::string printed;
};

}
