#pragma once

#include "engine/math.h"

#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>
#include <vector>

namespace game {

/// Every message is described once: as its fields, in their order and with their forms. Whoever reads, writes or prints
/// one goes through that description, and either takes the values or fills them in.
class MessageFields {
public:
    enum class Sender { Client, Server };
    virtual ~MessageFields() = default;

    virtual bool Reading() const = 0; // values are filled in
    bool FromServer() const { return sender == Sender::Server; }
    virtual int Left() const = 0;  // bytes still to be read; when writing, none
    virtual void Drop() = 0;            // what was read makes no sense
    virtual void SkipRest() = 0;
    virtual bool Good() const = 0; // nothing was missing so far

    // Numbers
    template <class T> void Byte(T &value) { Number(value, Whole::Byte); }
    template <class T> void SignedByte(T &value) { Number(value, Whole::SignedByte); }
    template <class T> void Short(T &value) { Number(value, Whole::Short); }
    template <class T> void UnsignedShort(T &value) { Number(value, Whole::UnsignedShort); }
    template <class T> void Int(T &value) { Number(value, Whole::Int); }
    void Flag(bool &value) { Number(value, Whole::Flag); }
    void Float(float &value) { Take(value, Real::Float); }
    void Tenths(float &value) { Take(value, Real::Tenths); }
    void Hundredths(float &value) { Take(value, Real::Hundredths); }
    void Degrees(float &value) { Take(value, Real::Degrees); }
    void Time(float &value) { Take(value, Real::Time); }               // hundredths of the sender's clock
    void NearestTime(float &value) { Take(value, Real::NearestTime); } // not cut but rounded
    void Revs(float &value) { Take(value, Real::Revs); }
    void Vector(engine::Vec3 &value) { Float(value.x), Float(value.y), Float(value.z); }

    // Texts
    void ShortText(std::string &value, int most = 255) { Take(value, Text::Short, most, most); }
    void WideText(std::string &value, int most) { Take(value, Text::Wide, most, most); }
    void FixedText(std::string &value, int length) { Take(value, Text::Fixed, length, length); }
    void PlainRest(std::string &value, int most) { Take(value, Text::PlainRest, most, most); }
    void TextRest(std::string &value) { Take(value, Text::Rest, 255, 255); } // an empty one travels as a single 0
    void WideRest(std::string &value, int mostWritten, int mostRead) {
        Take(value, Text::WideRest, mostWritten, mostRead);
    }

    // What is no value but must be there
    virtual void Mark(int byte) = 0;
    /// A length, and in it some fields. A patient reader keeps the old values of what is missing or too short.
    virtual void Block(bool patient, const std::function<void()> &fields) = 0;
    /// Whether an optional part follows; when writing, the caller knows.
    bool Follows(bool written) const { return Reading() ? Left() > 0 : written; }

    // Lists: `each` describes one entry
    template <class T, class Each> void List(std::vector<T> &list, Each each) {
        int count = static_cast<int>(list.size());
        Byte(count);
        Entries(list, count, each);
    }
    template <class T, class Each> void Entries(std::vector<T> &list, int count, Each each) {
        if (Reading()) list.clear();
        for (int i = 0; i < count && Good(); i++) {
            if (Reading()) list.emplace_back();
            each(list[static_cast<std::size_t>(i)]);
        }
    }
    /// To the end of the message. Fewer bytes than the least are no entry.
    template <class T, class Each> void Rest(std::vector<T> &list, Each each, int least = 1) {
        if (Reading()) list.clear();
        for (std::size_t i = 0; Reading() ? Good() && Left() >= least : i < list.size(); i++) {
            if (Reading()) list.emplace_back();
            each(list[i]);
        }
    }

protected:
    enum class Whole { Byte, SignedByte, Short, UnsignedShort, Int, Flag };
    enum class Real { Float, Tenths, Hundredths, Degrees, Time, NearestTime, Revs };
    enum class Text { Short, Wide, Fixed, Rest, PlainRest, WideRest };
    explicit MessageFields(Sender sender) : sender(sender) {}

    virtual void Take(int &value, Whole form) = 0;
    virtual void Take(float &value, Real form) = 0;
    virtual void Take(std::string &value, Text form, int mostWritten, int mostRead) = 0;

private:
    template <class T> void Number(T &value, Whole form) {
        int whole = static_cast<int>(value);
        Take(whole, form);
        if (Reading()) value = static_cast<T>(whole);
    }

    Sender sender;
};

}
